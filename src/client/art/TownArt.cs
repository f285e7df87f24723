using Engine;

namespace Art;

/// <summary>Builds what people have left behind around a board. Fronts look along the z axis, and stand on the origin.</summary>
internal static class TownArt
{
    internal static Paint Masonry(Land land) => new(land.Stone.Mix(land.Side, 0.15f), 0);
    internal static Paint Wood(Land land) => new(Color.Rgb(0x8A6A4A).Mix(land.Side, 0.35f), 0);

    /// <summary>Builds the front of a house: whole with its roof, or broken off above the door.</summary>
    internal static void Front(Solid s, Land land, float wide, Random dice)
    {
        var (half, high, isWhole) = (wide / 2, 1.9f + dice.NextSingle() * 0.9f, dice.Next(3) > 0);
        Paint wall = new(land.Top.Mix(land.Stone, 0.5f).Light(0.1f), 0), dark = new(land.Side.Dark(0.35f), 0), roof = new(Color.Rgb(dice.Next(2) == 0 ? 0x8A5A50 : 0x5C7080).Mix(land.Side, 0.4f), 0);
        if (isWhole)
        {
            using (s.At(new(0, 0, -2.6f))) s.Slab(wall, wall, 2.6f, 0.05f, new(-half, 0), new(half, 0), new(half, high), new(0, high + half * 0.8f), new(-half, high));
            using (s.At(new(0, 0, -2.9f)))
                s.Slab(roof, roof, 3.4f, 0.05f, new(-half - 0.35f, high - 0.3f), new(-half, high - 0.15f), new(0, high + half * 0.8f), new(half, high - 0.15f), new(half + 0.35f, high - 0.3f), new(half + 0.2f, high + 0.2f), new(0, high + half * 0.8f + 0.45f), new(-half - 0.2f, high + 0.2f));
        }
        else using (s.At(new(0, 0, -0.7f))) s.Slab(wall, wall, 0.7f, 0.05f, new(-half, 0), new(half, 0), new(half, high + 0.9f), new(half * 0.5f, high + 0.3f), new(half * 0.2f, high * 0.75f), new(-half * 0.4f, high * 0.6f), new(-half * 0.7f, high * 0.9f), new(-half, high * 0.8f));
        s.Block(dark, new(-half * 0.35f, 0, 0), 0.95f, 1.35f, 0.1f, 0.03f);
        s.Block(dark, new(half * 0.5f, 0.85f, 0), 0.7f, 0.7f, 0.1f, 0.03f);
    }

    internal static void Well(Solid s, Land land)
    {
        s.Loft(Masonry(land), 10, new(-0.1f, 1.35f, 1.35f), new(0.8f, 1.3f, 1.3f), new(0.85f, 1, 1));
        s.Loft(new(land.Side.Dark(0.5f), 0), 10, new(0.84f, 1, 1), new(0.87f, 0.95f, 0.95f));
        s.Both(_ => s.Limb(Wood(land), new(1.15f, 0.7f, 0), new(1.15f, 2.4f, 0), 0.11f, 0.1f, 6));
        s.Plate(Wood(land) with { Color = land.Side.Mix(Color.Rgb(0x8A4A3C), 0.3f) }, 1.5f, 0.1f, 0, new(-1.6f, 2.2f), new(1.6f, 2.2f), new(0, 3.2f));
    }

    /// <summary>Builds a long fence with a gap.</summary>
    internal static void Fence(Solid s, Land land, float wide)
    {
        var count = (int)(wide / 2.2f);
        for (var i = 0; i <= count; i++)
        {
            var x = (i - count / 2f) * 2.2f;
            s.Block(Wood(land), new(x, 0, 0), 0.26f, 1.15f, 0.26f, 0.04f);
            if (i == count || i == count / 2) continue;
            foreach (var high in new[] { 0.42f, 0.85f }) s.Block(Wood(land), new(x + 1.1f, high, 0), 2.2f, 0.16f, 0.1f, 0.03f);
        }
    }
}
