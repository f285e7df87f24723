namespace Draw;

/// <summary>What lies on the tiles: ranges, the chosen unit, the sides' rings. And the light of attacks.</summary>
public static class Overlay
{
    static Vector3 Lift(Vector3 p, float y) => p with { Y = p.Y + y };

    /// <summary>A range as one area: a quiet fill on each tile and one bright line around all of them.</summary>
    public static Light[] Range(IReadOnlySet<(int Column, int Row)> tiles, Color color, float fill = 0.42f)
    {
        Light body = new(), line = new(true);
        foreach (var (column, row) in tiles)
        {
            var c = Lift(HexTile.Centre(column, row), 0.03f);
            body.Fill(HexTile.Outline(c, 1.84f), c, color.Fade(fill * 0.6f), color.Fade(fill));
            body.Band(HexTile.Outline(c, 1.84f), HexTile.Outline(c, 1.76f), color.Light(0.45f).Fade(0.75f), color.Light(0.3f).Fade(0.55f));
            for (var i = 0; i < 6; i++)
            {
                if (tiles.Contains(HexTile.Neighbour(column, row, i))) continue;
                Vector3 a = HexTile.Corner(i), b = HexTile.Corner(i + 1);
                body.Band([c + a * 1.97f, c + b * 1.97f], [c + a * 1.84f, c + b * 1.84f], color.Light(0.55f), color.Light(0.35f), false);
                line.Band([c + a * 1.97f, c + b * 1.97f], [c + a * 1.30f, c + b * 1.30f], color.Fade(0.26f), color.Fade(0), false);
            }
        }
        return [body, line];
    }

    /// <summary>The ring that tells a unit's side. Nothing else on the board uses these two colours as a ring.</summary>
    public static Light[] SideRing(Vector3 at, Side side, float radius = 1.34f)
    {
        var (c, color) = (Lift(at, 0.05f), Theme.Of(side));
        var ring = new Light();
        ring.Fill(HexTile.Outline(c, radius), c, color.Dark(0.55f).Fade(0.40f), color.Dark(0.25f).Fade(0.55f));
        ring.Band(HexTile.Outline(c, radius + 0.05f), HexTile.Outline(c, radius - 0.15f), color.Light(0.25f), color);
        ring.Band(HexTile.Outline(c, radius + 0.11f), HexTile.Outline(c, radius + 0.05f), Theme.Ink.Fade(0.55f), Theme.Ink.Fade(0.55f));
        return [ring];
    }

    /// <summary>The chosen unit: a bright gold frame with six corner marks and a soft column of light.</summary>
    public static Light[] Selected(Vector3 at)
    {
        var c = Lift(at, 0.07f);
        Light frame = new(), glow = new(true);
        for (var i = 0; i < 6; i++)
        {
            Vector3 k = HexTile.Corner(i), a = Vector3.Lerp(k, HexTile.Corner(i - 1), 0.30f), b = Vector3.Lerp(k, HexTile.Corner(i + 1), 0.30f);
            frame.Band([c + a * 1.92f, c + k * 1.92f, c + b * 1.92f], [c + a * 1.66f, c + k * 1.66f, c + b * 1.66f], Theme.Gold.Light(0.4f), Theme.Gold, false);
        }
        glow.Band(HexTile.Outline(c, 1.92f), HexTile.Outline(Lift(c, 2.1f), 1.98f), Theme.Gold.Fade(0.30f), Theme.Gold.Fade(0));
        glow.Glow(c, new(2.3f, 0, 0), new(0, 0, 2.3f), Theme.Gold.Fade(0.22f));
        return [frame, glow];
    }

    /// <summary>A bolt from a weapon to its target: a coloured sheath that also shows on bright ground, and a thin hot core.</summary>
    public static Light[] Beam(Scene scene, Vector3 from, Vector3 to, Color color, int seed = 1)
    {
        Light body = new(), light = new(true);
        var along = Vector3.Normalize(to - from);
        var side = Vector3.Normalize(Vector3.Cross(along, Vector3.Cross(scene.Right, scene.Up)));
        body.Ribbon([from, to], _ => side * 0.62f, _ => color.Fade(0.75f));
        light.Ribbon([from, to], _ => side * 0.26f, _ => color.Fade(0.8f));
        light.Ribbon([from, to], _ => side * 0.08f, _ => color.Light(0.7f));
        var dice = new Random(seed);
        for (var k = 0; k < 3; k++)
        {
            var path = Enumerable.Range(0, 20).Select(i => Vector3.Lerp(from, to, i / 19f) + side * (i is 0 or 19 ? 0 : (dice.NextSingle() - 0.5f) * 1.2f)).ToArray();
            light.Ribbon(path, _ => side * 0.07f, _ => color.Light(0.35f).Fade(0.8f));
        }
        light.Glow(from, scene.Right * 0.8f, scene.Up * 0.8f, color.Light(0.1f));
        return [body, light];
    }

    /// <summary>A hit: coloured flash with a small hot middle, rays, a ring on the ground, sparks.</summary>
    public static Light[] Impact(Scene scene, Vector3 at, Color color, float size = 1, int seed = 3)
    {
        Light body = new(), light = new(true);
        var (x, y, dice) = (scene.Right * size, scene.Up * size, new Random(seed));
        var ground = at with { Y = 0.08f };
        var ring = Enumerable.Range(0, 49).Select(i => ground + new Vector3(MathF.Cos(i * MathF.Tau / 48), 0, MathF.Sin(i * MathF.Tau / 48)) * 2.5f * size).ToArray();
        body.Glow(ground, new(3.4f * size, 0, 0), new(0, 0, 3.4f * size), color.Dark(0.25f).Fade(0.65f));
        body.Ribbon(ring, t => Vector3.Normalize(ring[(int)(t * 48)] - ground) * 0.30f * size, _ => color.Light(0.25f));
        body.Glow(at, x * 2.1f, y * 2.1f, color.Fade(0.7f));
        light.Glow(at, x * 1.2f, y * 1.2f, color.Fade(0.8f));
        light.Glow(at, x * 0.55f, y * 0.55f, color.Light(0.8f));
        for (var i = 0; i < 14; i++)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / 14 + dice.NextSingle() * 0.3f);
            var (dir, wide) = (x * c + y * s, (x * -s + y * c) * 0.11f);
            light.Ribbon([at + dir * 0.5f, at + dir * (1.6f + dice.NextSingle() * 1.7f)], t => wide * (1 - t * 0.8f), t => color.Light(0.3f).Fade(1 - t * 0.8f));
        }
        for (var i = 0; i < 24; i++)
        {
            var (p, r) = (at + x * (dice.NextSingle() - 0.5f) * 5.5f + y * (dice.NextSingle() - 0.35f) * 4.2f, 0.07f + dice.NextSingle() * 0.12f);
            body.Glow(p, scene.Right * r * 1.6f, scene.Up * r * 1.6f, color);
            light.Glow(p, scene.Right * r, scene.Up * r, color.Light(0.6f));
        }
        return [body, light];
    }
}
