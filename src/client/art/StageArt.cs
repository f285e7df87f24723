/*
 * Builds scenery in code: podium, hall, banners, portal, sky and floors. Each builder gathers
 * shapes in a Solid or a LightShape, turns them into meshes and hangs these as parts on a new
 * object, mostly through Whole, which the caller then has to place. Particles get a small
 * behaviour, Warm, that runs them ahead, and the portal's light gets one that turns it. The
 * builders do not call each other but share measures: the podium's foot meets the hall's floor,
 * and the banners fit its front pillars. Only the mesh of Base is kept between calls.
 */
using Engine;

namespace Art;

/// <summary>Builds the stages on which units are shown on their own: a podium before an evening sky, and the gate that summons them.</summary>
public static class StageArt
{
    /// <summary>Builds two hexagonal steps with a shining edge; units stand at height 0.</summary>
    /// <param name="shine">How much of the light lies on the top as well.</param>
    public static SceneObject Podium(Color edge, float shine = 0)
    {
        // The layers are stacked from the bottom up, and each begins slightly below the end of the
        // one before, such as -1.03 under -1.02, so that no gap shows between them.
        var s = new Solid();
        Paint top = new(Color.Lerp(Color.Rgb(0x7FA2F2), edge, shine), 0), step = new(Color.Rgb(0x3F62B4), 0), dark = new(Color.Rgb(0x222A4E), 0), light = new(edge.Light(0.35f), 0, 1), gold = new(Palette.Gold, 0, 0.55f);
        // The scale applies to all numbers below: the foot at -1.75 comes to about -1.30, the
        // height of the hall's floor. The top stays at 0, where units stand.
        using (s.At(default, yaw: 30, scale: 0.74f))
        {
            s.Loft(step, 6, new(-1.75f, 3.55f, 3.55f), new(-1.12f, 3.5f, 3.5f), new(-1.02f, 3.34f, 3.34f));
            s.Loft(light, 6, new(-1.03f, 3.12f, 3.12f), new(-0.94f, 3.06f, 3.06f));
            s.Loft(dark, 6, new(-1f, 2.86f, 2.86f), new(-0.30f, 2.70f, 2.70f));
            // This rim is wider than the dark block under it and the top above it, so it juts out
            // on both sides.
            s.Loft(gold, 6, new(-0.32f, 2.92f, 2.92f), new(-0.12f, 2.94f, 2.94f), new(-0.05f, 2.84f, 2.84f));
            s.Loft(top, 6, new(-0.07f, 2.83f, 2.83f), new(0, 2.80f, 2.80f));
        }
        // Sides grow darker downwards: a height of -1 gives 0.75. Just below -0.1 the formula
        // exceeds 1 and is cut to 1, so no seam shows where the two cases meet.
        return Whole("Podium", (s.Bake("Podium", ownShade: p => p.Y > -0.1f ? 1 : Math.Clamp(1.1f + p.Y * 0.35f, 0.4f, 1)), Materials.Ground));
    }

    /// <summary>Builds a hall that is open to the evening: a floor, pillars at both sides, and motes in the air.</summary>
    public static SceneObject Hall()
    {
        // Floor and pillars are kept apart because they need different materials and shading.
        var (pillars, floor) = (new Solid(), new Solid());
        Paint stone = new(Color.Rgb(0x3C54A8), 0.1f), foot = new(Color.Rgb(0x7E93D8), 0.1f), gold = new(Palette.Gold, 0.6f), tile = new(Color.Rgb(0x2E3A78), 0);
        // With u and v from 0 to 1 the floor spans -30 to 30 across and -18 to 16 in depth, where
        // the sky of Evening stands.
        floor.Sheet(tile, tile, 12, 12, 0.02f, (u, v) => new((u * 2 - 1) * 30, -1.30f, v * 34 - 18));
        pillars.Both(_ =>
        {
            // Only one side is listed, as Both makes the pair. The front pillar's 3.9 and 2.6 are
            // built into Banners as well, so move them together.
            foreach (var (x, z) in new[] { (3.9f, 2.6f), (5.3f, 9f) })
            {
                // A turn of 22.5 degrees is half the angle between two corners of an eight-sided
                // pillar.
                using var place = pillars.At(new(x, -1.30f, z), yaw: 22.5f);
                pillars.Loft(foot, 8, new(0, 1.25f, 1.25f), new(0.55f, 1.25f, 1.25f), new(0.75f, 1.0f, 1.0f));
                pillars.Loft(gold, 8, new(0.75f, 0.96f, 0.96f), new(0.95f, 0.96f, 0.96f));
                pillars.Loft(stone, 8, new(0.95f, 0.80f, 0.80f), new(26, 0.64f, 0.64f));
                // This ring sits at a height of about 7.3 once the floor's -1.30 is counted, which
                // is above the banners' top at 6.1.
                pillars.Loft(gold, 8, new(8.6f, 0.90f, 0.90f), new(8.85f, 0.90f, 0.90f));
            }
        });
        // The shade rises from 0.3 at the foot to 1 at a height of about 4.6, so the pillars come
        // out of the dark.
        var hall = Whole("Hall", (floor.Bake("Floor", ownShade: _ => 1), Materials.Ground), (pillars.Bake("Pillars", ownShade: p => Math.Clamp(0.45f + p.Y * 0.12f, 0.3f, 1)), Materials.Scenery));
        var motes = new SceneObject("Motes").Add<ParticleSystem>();
        motes.Transform.SetParent(hall.Transform, false);
        motes.Transform.LocalPosition = new(0, 2.5f, 0);
        // The colour over life starts and ends transparent, so motes fade in and out and do not
        // pop.
        motes.SharedMaterial = EffectPictures.Get(Spot.Glow, true);
        (motes.Loop, motes.Rate, motes.Life, motes.Size, motes.Speed, motes.Gravity) = (true, (5, 5), (5, 8), (0.07f, 0.2f), (0.05f, 0.25f), -0.03f);
        (motes.Shape, motes.ColorOverLife, motes.Color) =
            (new() { Kind = "Sphere", Radius = 5 }, new((0, Color.White.WithAlpha(0)), (0.3f, Color.White), (0.7f, Color.White), (1, Color.White.WithAlpha(0))), (Palette.Cyan.Light(0.3f), Palette.Gold.Light(0.4f)));
        // The air is full of motes from the first frame on.
        motes.SceneObject.Add<Warm>();
        return hall;
    }

    /// <summary>Hangs a faction's cloth on each of the front pillars of a hall.</summary>
    public static SceneObject Banners(Faction faction) => Banners(faction.Main, faction.Trim, faction.Glow);

    /// <summary>Makes the particles of a season in the air around a podium.</summary>
    public static SceneObject Falling(SeasonLook season)
    {
        var air = new SceneObject("Season").Add<ParticleSystem>();
        // A season whose particles fall starts them 7 up, so that they come down past the podium.
        // With a speed of zero or less they start around it.
        air.Transform.LocalPosition = new(0, season.Falls.Speed > 0 ? 7 : 0, 0);
        // Parse throws if the season's text is not exactly the name of a Spot, capitals included.
        air.SharedMaterial = EffectPictures.Get(Enum.Parse<Spot>(season.Falls.What), true);
        (air.Loop, air.Rate, air.Life, air.Size, air.Speed, air.Gravity) = (true, (9, 9), (7, 10), (0.16f, 0.34f), (0.05f, 0.3f), season.Falls.Speed);
        (air.Shape, air.ColorOverLife, air.Color) =
            (new() { Kind = "Sphere", Radius = 6 }, new((0, Color.White.WithAlpha(0)), (0.2f, Color.White), (0.8f, Color.White), (1, Color.White.WithAlpha(0))), (season.Light, season.Light.Light(0.4f)));
        // At a rate of 9, the 6 seconds run ahead give about 54 particles, and none has reached
        // the shortest life of 7 yet.
        air.SceneObject.Add<Warm>();
        return air.SceneObject;
    }

    /// <summary>
    /// Takes the colours of cloth, border and emblem. Positions are those of the hall, so the
    /// result belongs at the same origin as the hall.
    /// </summary>
    public static SceneObject Banners(Color color, Color edge, Color light)
    {
        // The cloth's sides end at low, and its tip hangs 0.5 deeper, at 2.4.
        const float half = 0.56f, top = 6.1f, low = 2.9f;
        Paint main = new(color, 0.05f), trim = new(edge, 0.2f), glow = new(light, 0, 0.8f), gold = new(Palette.Gold, 0.6f);
        return Whole("Banners", (Hang(-3.9f).Bake("Left banner"), Materials.Scenery), (Hang(3.9f).Bake("Right banner"), Materials.Scenery));

        Solid Hang(float x)
        {
            Solid cloth = new();
            // The front pillar's axis is at 2.6 and its shaft is at most 0.8 thick to each side,
            // so 1.68 puts the cloth just before it.
            using (cloth.At(new(x, 0, 1.68f)))
            {
                // The second number grows from layer to layer, 0.05, 0.08, 0.13 and 0.18, so each
                // lies before the last and they do not share a surface. The main cloth is 0.09
                // smaller at the sides, which leaves the trim as a border.
                cloth.Plate(trim, 0.05f, 0.01f, 0, new(-half, low), new(0, low - 0.5f), new(half, low), new(half, top), new(-half, top));
                cloth.Plate(main, 0.08f, 0.01f, 0, new(-half + 0.09f, low + 0.06f), new(0, low - 0.36f), new(half - 0.09f, low + 0.06f), new(half - 0.09f, top), new(-half + 0.09f, top));
                // The rod covers the top edge, where cloth and trim end at the same height.
                cloth.Block(gold, new(0, top - 0.04f, 0), half * 2 + 0.3f, 0.13f, 0.16f, 0.03f);
            }
            using (cloth.At(new(x, 4.6f, 1.68f)))
            {
                cloth.Plate(trim, 0.13f, 0.03f, 0, Hexagon(0.36f));
                cloth.Plate(glow, 0.18f, 0.03f, 0, Hexagon(0.24f));
            }
            return cloth;
        }

        // The first corner points up. The minus sign makes the corners run anticlockwise, the same
        // way round as the cloth's outline above.
        static Vector2[] Hexagon(float radius) => [.. Enumerable.Range(0, 6).Select(i => new Vector2(MathF.Sin(-i * MathF.Tau / 6) * radius, MathF.Cos(i * MathF.Tau / 6) * radius))];
    }

    /// <summary>
    /// Must be added to an object that already has a ParticleSystem, as it fetches that without a
    /// test for null.
    /// </summary>
    private sealed class Warm : Behaviour
    {
        protected override void OnStarted()
        {
            var motes = Get<ParticleSystem>()!;
            motes.Simulate(6, false, true);
            // Play goes on from the state that Simulate has reached.
            motes.Play();
        }
    }

    /// <summary>Builds a ring of stone around turning light, which stands on the ground.</summary>
    public static SceneObject Portal(Color light)
    {
        var (ring, disc) = (new Solid(), new LightShape());
        Paint stone = new(Color.Rgb(0x59648C), 0.2f), core = new(light.Light(0.3f), 0, 1), gold = new(Palette.Gold, 0.6f);
        // The ring's radius of 2.6 and its thickness of 0.36 bring its lowest point to -0.06, so
        // it just touches the ground.
        var middle = new Vector3(0, 2.9f, 0);
        // There are 24 steps to a turn, so the last two of the 26 points repeat the first two and
        // close the ring with an overlap.
        var path = Enumerable.Range(0, 26).Select(i => middle + new Vector3(MathF.Cos(i * MathF.Tau / 24), MathF.Sin(i * MathF.Tau / 24), 0) * 2.6f).ToArray();
        ring.Horn(stone, 0.36f, 0.36f, path);
        for (var i = 0; i < 6; i++)
        {
            // SinCos gives the sine first, hence y before x. The half step puts the stones at 30,
            // 90, 150 degrees and so on.
            var (y, x) = MathF.SinCos((i + 0.5f) * MathF.Tau / 6);
            // The roll turns each stone's upward side away from the middle: the one at 90 degrees
            // stands at the top and has a roll of 0.
            using (ring.At(middle + new Vector3(x, y, 0) * 2.6f, roll: (i + 0.5f) * 60 - 90))
            {
                ring.Block(stone, new(0, -0.42f, 0), 0.74f, 0.9f, 1.0f, 0.1f, 0.8f);
                ring.Block(gold, new(0, -0.20f, -0.46f), 0.44f, 0.50f, 0.12f, 0.04f);
                ring.Block(core, new(0, -0.12f, -0.54f), 0.26f, 0.34f, 0.1f, 0.03f);
            }
        }
        ring.Block(stone, new(0, -0.1f, 0), 4.4f, 0.36f, 2.2f, 0.1f);
        ring.Block(gold, new(0, 0.24f, 0), 3.9f, 0.08f, 1.8f, 0.02f);
        // The light is dark in the middle and bright at the rim, with arms that wind inwards.
        for (var i = 0; i < 6; i++)
        {
            Vector3 P(float r, float a) => new(MathF.Cos(a) * r, MathF.Sin(a) * r, 0);
            for (var k = 0; k < 14; k++)
            {
                // Each piece ends at the radius and angle where the next begins, so an arm has no
                // gaps. The last radius is 2.32, a little beyond the ring's inner edge at 2.24,
                // and so the light's rim is hidden by stone. An arm is 0.42 wide, and arms are
                // about 1.05 apart.
                var (r, s, a, b) = (0.15f + k * 0.155f, 0.15f + (k + 1) * 0.155f, i * MathF.Tau / 6 + k * 0.17f, i * MathF.Tau / 6 + (k + 1) * 0.17f);
                // Opacity climbs from 0.10 in the middle to 0.59 at the rim.
                var (near, far) = (light.Light(0.15f).WithAlpha(0.10f + k * 0.035f), light.Light(0.25f).WithAlpha(0.10f + (k + 1) * 0.035f));
                disc.Quad(P(r, a), P(r, a + 0.42f), P(s, b + 0.42f), P(s, b), near, far);
            }
        }
        var portal = Whole("Portal", (ring.Bake("Portal"), Materials.Scenery));
        var back = new LightShape();
        // The two repeated points are dropped, as this outline needs each corner once. It lies
        // 0.12 behind the light, which shows against it.
        back.Fill([.. path.SkipLast(2).Select(p => p + new Vector3(0, 0, 0.12f))], middle + new Vector3(0, 0, 0.12f), light.Dark(0.72f), light.Dark(0.15f));
        portal.AddPart(back.Build("Portal ground"), Materials.Mark);
        var turning = portal.AddPart(disc.Build("Portal light"), Materials.Glow);
        // The light was built around its own origin and is moved only now; otherwise Turn would
        // swing it round the portal's foot.
        turning.Transform.LocalPosition = middle;
        turning.SceneObject.Add<Turn>();
        var sparks = new SceneObject("Sparks").Add<ParticleSystem>();
        sparks.Transform.SetParent(portal.Transform, false);
        (sparks.Transform.LocalPosition, sparks.Transform.LocalAngles) = (middle, new(90, 0, 0));
        // Speeds are negative, so sparks leave the circle of 2.3 inwards. Their size starts and
        // ends at 0, which hides their coming and going.
        sparks.SharedMaterial = EffectPictures.Get(Spot.Spark, true);
        (sparks.Loop, sparks.Rate, sparks.Life, sparks.Size, sparks.Speed, sparks.Shape, sparks.SizeOverLife) =
            (true, (16, 16), (0.8f, 1.6f), (0.2f, 0.45f), (-1.6f, -0.7f), new() { Kind = "Circle", Radius = 2.3f }, new((0, 0), (0.3f, 1), (1, 0)));
        sparks.Color = (light.Light(0.3f), light.Light(0.8f));
        return portal;
    }

    private sealed class Turn : Behaviour
    {
        /// <summary>
        /// The angle comes from the clock and is not added up, so it does not drift with the frame
        /// rate and all portals turn in step. One turn takes 9 seconds.
        /// </summary>
        protected override void OnFrame() => Transform.LocalAngles = new(0, 0, Clock.Now * -40 % 360);
    }

    /// <summary>The sky has nothing behind it, so it is drawn first and without blending.</summary>
    private static void Far(SceneObject sky, LightShape shape, string name, Material material, int order)
    {
        // The copy takes the new queue, so that other users of the shared material keep theirs.
        var own = EngineObject.Clone(material);
        own.Queue = 1000 + order;
        sky.AddPart(shape.Build(name), own);
    }

    /// <summary>Builds an evening sky with its sun and hills, 16 behind the middle.</summary>
    /// <param name="season">The season whose colours the sky has; null for the usual ones.</param>
    public static SceneObject Evening(SeasonLook? season = null)
    {
        Color Tone(Color color) => season == null ? color : color.Mix(season.Air, 0.55f);
        Color Shine(int color) => season == null ? Color.Rgb(color) : Color.Rgb(color).Mix(season.Light, 0.6f);
        Color night = Color.Rgb(0x141A45), dusk = Color.Rgb(0x3B2F78), rose = Color.Rgb(0xA1508E), sun = Color.Rgb(0xFF9A66), haze = Color.Rgb(0xFFC98A);
        const float wide = 60;
        var whole = new SceneObject("Sky");
        static Vector3 P(float x, float y, float z = 16) => new(x, y, z);
        LightShape sky = new(), halo = new(), disc = new();
        (float Y, Color Color)[] tones = [(26, night), (9, dusk), (5.2f, rose), (2.6f, sun), (-2, haze)];
        // Five tones make four bands. Neighbours share height and colour at their common edge, so
        // the sky has no seams. Keep the heights falling.
        for (var i = 0; i + 1 < tones.Length; i++) sky.Band([P(-wide, tones[i].Y), P(wide, tones[i].Y)], [P(-wide, tones[i + 1].Y), P(wide, tones[i + 1].Y)], Tone(tones[i].Color), Tone(tones[i + 1].Color), false);
        halo.Glow(P(0, 5.2f, 15.9f), new(9, 0, 0), new(0, 9, 0), Tone(Color.Rgb(0xFF8A5C)).WithAlpha(0.45f));
        // The fan's centre is off the sun's true middle, which is at 0 and 4.6, so its brightest
        // spot sits up and to the right.
        disc.Fill([.. Enumerable.Range(0, 64).Select(i => P(3.4f * MathF.Cos(i * MathF.Tau / 64), 4.6f + 3.4f * MathF.Sin(i * MathF.Tau / 64), 15.8f))], P(0.4f, 5.4f, 15.8f), Shine(0xFFE2AE), Shine(0xFFB684));
        Far(whole, sky, "Sky", Materials.Mark, 0);
        Far(whole, halo, "Halo", Materials.Glow, 1);
        Far(whole, disc, "Sun", Materials.Mark, 2);
        // The fixed seed gives the same hills at each call; a season changes only colours.
        var dice = new Random(5);
        for (var layer = 0; layer < 3; layer++)
        {
            // Each layer stands nearer than the last, and its higher order below draws it over
            // those behind it.
            var (hills, far) = (new LightShape(), 15.5f - layer * 1.2f);
            var color = Tone(Color.Rgb(0xA9568A).Mix(Color.Rgb(0x2A1F5C), layer / 2f));
            // Even points may rise far and odd ones little, which makes jagged peaks. The array
            // matters: crest is read twice below, and a lazy sequence would roll the dice again
            // and change the later layers.
            var crest = Enumerable.Range(0, 121).Select(i => P(i - wide, 3.0f - layer * 0.85f + (i % 2 == 0 ? 1.5f : 0.4f) * dice.NextSingle() * (1.5f - layer * 0.3f), far)).ToArray();
            hills.Band(crest, [.. crest.Select(p => p with { Y = -3 })], color.Light(0.08f), color.Mix(Color.Rgb(0xF08A70), 0.30f), false);
            Far(whole, hills, "Hills", Materials.Mark, 3 + layer);
        }
        return whole;
    }

    /// <summary>
    /// Every base shares this mesh, so changing it through one changes all of them.
    /// </summary>
    private static Mesh? _low;

    /// <summary>Builds a plain hexagon to stand on, one tile wide.</summary>
    public static SceneObject Base()
    {
        if (_low == null)
        {
            var s = new Solid();
            using (s.At(default, yaw: 30))
                {
                s.Loft(new(Color.Rgb(0x3A4678), 0), 6, new(-0.3f, 1.9f, 1.9f), new(-0.07f, 1.9f, 1.9f), new(0, 1.84f, 1.84f));
                // The lighter plate starts under the edge and ends 0.01 above it, so the two tops
                // never lie in one plane.
                s.Loft(new(Color.Rgb(0x5468A8), 0), 6, new(-0.02f, 1.74f, 1.74f), new(0.01f, 1.74f, 1.74f));
            }
            _low = s.Bake("Base", ownShade: _ => 1);
        }
        return Whole("Base", (_low, Materials.Ground));
    }

    /// <summary>Builds a floor that reaches beyond the edges of every picture.</summary>
    public static SceneObject Floor(Color color, float depth = 0.25f)
    {
        var s = new Solid();
        // A positive depth lowers the floor. The usual 0.25 is less than the 0.3 that a Base
        // reaches down, so the base stands in the floor without a gap.
        s.Sheet(new(color, 0), new(color, 0), 8, 8, 0.02f, (u, v) => new((u * 2 - 1) * 120, -depth, (v * 2 - 1) * 120));
        return Whole("Floor", (s.Bake("Floor", ownShade: _ => 1), Materials.Ground));
    }

    /// <summary>
    /// Each pair becomes one part in the order given, all with the same origin.
    /// </summary>
    private static SceneObject Whole(string name, params (Mesh Mesh, Material Material)[] parts)
    {
        var whole = new SceneObject(name);
        foreach (var (mesh, material) in parts) whole.AddPart(mesh, material);
        return whole;
    }
}
