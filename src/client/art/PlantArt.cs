using Engine;
using static Art.Brushwork;

namespace Art;

/// <summary>The kinds of large trees, whose outlines differ at first sight.</summary>
internal enum Tree
{
    /// <summary>A round head of leaves on a trunk.</summary>
    Broad,

    /// <summary>A fir, higher and darker than all others.</summary>
    Tall,

    /// <summary>A bush in blossom or in the colours of autumn.</summary>
    Low,
}

/// <summary>Builds bushes and trees. Each has few large forms: a dark foot and a head that the sun lights, as many small balls look like fruit.</summary>
internal static class PlantArt
{
    /// <summary>The angle from one leaf, blossom or clump around a round form to the next, with which they never stand in rows.</summary>
    private const float Golden = 2.39996f;

    private static readonly Color _sun = Color.Rgb(0xE6D86A), _bark = Color.Rgb(0x5E4634);

    /// <summary>Builds a bush of broad leaves: dark ones that hang outwards, and paler ones above them that catch the sun.</summary>
    internal static void Bush(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        using var place = s.At(at, yaw: dice.Next(360), scale: size);
        for (var i = 0; i < 6; i++) Leaf(s, land.Leaf.Dark(0.04f + i % 2 * 0.1f), i * 60 + dice.Next(-8, 9), 52, 1.3f, 0.44f);
        for (var i = 0; i < 4; i++) Leaf(s, land.Leaf.Mix(_sun, 0.2f + i % 2 * 0.14f), i * 90 + 20 + dice.Next(-8, 9), 22, 1.35f, 0.4f);
    }

    /// <summary>Builds the bush as it looks around a unit that hides in it: a ring of tufts within the rim of the unit's side, lower in front than behind the shoulders. It is open where the unit's bar lies.</summary>
    internal static void Parted(Solid s, Land land, Random dice)
    {
        foreach (var (around, size) in new[] { (4, 0.5f), (-46, 0.54f), (52, 0.5f), (-92, 0.42f), (97, 0.46f), (-138, 0.4f), (134, 0.36f) })
        {
            var (x, z) = MathF.SinCos(around * MathF.PI / 180);
            using var place = s.At(new(1.14f * x, 0, 1.04f * z), yaw: around, scale: size);
            for (var i = 0; i < 5; i++) Leaf(s, land.Leaf.Dark(0.1f + i % 2 * 0.1f), i * 72 + dice.Next(-12, 13), 54, 1.25f, 0.48f);
            for (var i = 0; i < 3; i++) Leaf(s, land.Leaf.Mix(_sun, 0.12f), i * 120 + 20 + dice.Next(-12, 13), 24, 1.2f, 0.42f);
        }
    }

    /// <summary>What fire leaves of a bush, as seen by the player: bare black twigs in flakes of ash, whose ends still glow. The middle is free for whoever stands there.</summary>
    internal static readonly Lazy<Mesh> Twigs = new(static () =>
    {
        var (s, dice) = (new Solid(), new Random(5));
        Paint coal = new(Color.Rgb(0x46342E), 0), ash = new(Color.Rgb(0x857A72), 0), ember = new(Color.Rgb(0xFF6A1E), 0, 0.8f);
        foreach (var (x, z, size) in new[] { (-0.95f, 0.6f, 1.1f), (0.95f, 0.55f, 1), (0.05f, 1.05f, 0.8f) })
        {
            using var place = s.At(new(x, 0, z), scale: size);
            s.Ball(ash, default, 0.44f, 0.05f, 0.28f, 8);
            for (var i = -1; i <= 1; i++)
            {
                Vector3 fork = new(i * 0.24f, 0.5f + dice.NextSingle() * 0.2f, 0), end = fork + new Vector3(i * 0.2f + 0.06f, 0.42f, 0);
                s.Horn(coal, 0.09f, 0.035f, new(i * 0.08f, 0, 0), fork, end);
                s.Horn(coal, 0.05f, 0.02f, fork, fork + new Vector3(i < 0 ? 0.2f : -0.2f, 0.24f, 0));
                s.Horn(ember, 0.06f, 0.035f, Vector3.Lerp(fork, end, 0.7f), end);
            }
        }
        return s.Bake("Twigs", 1.6f);
    });

    /// <param name="around">The direction in which the leaf grows, in degrees.</param>
    /// <param name="lean">How far it leans outwards, in degrees.</param>
    internal static void Leaf(Solid s, Color color, float around, float lean, float length, float wide)
    {
        using var place = s.At(default, yaw: around, pitch: lean);
        s.Loft(new(color, 0), 6, new(-0.05f, 0.1f, 0.06f), new(length * 0.5f, wide, 0.07f, Dz: 0.05f), new(length * 0.78f, wide * 0.7f, 0.05f, Dz: 0.16f), new(length, 0.03f, 0.02f, Dz: 0.34f));
    }

    /// <summary>Builds one of the large trees around a board. They have few forms, as a wood consists of many of them.</summary>
    internal static void Great(Solid s, Land land, string theme, Tree kind, Random dice)
    {
        var own = dice.NextSingle();
        var leaf = land.Leaf.Mix(land.Side, own * 0.2f);
        using var turned = s.At(default, yaw: dice.Next(-20, 21));
        var isNight = theme == "voyamere";
        if (kind != Tree.Low || theme == "arctic")
        {
            Paint bark = new(isNight ? land.Stone.Light(0.2f) : _bark.Mix(land.Side, 0.3f), 0);
            s.Loft(bark, 8, new(-0.1f, 0.42f, 0.42f, Fold: 0.3f), new(0.35f, 0.24f, 0.24f), new(1.4f, 0.2f, 0.2f));
        }
        if (theme == "arctic") Pointed(s, leaf, Color.Rgb(0xB4C6DC).Mix(land.Around, 0.5f), own);
        else if (kind == Tree.Tall)
        {
            var needles = leaf.Mix(Color.Rgb(isNight ? 0x2C6C9A : 0x2A7450), 0.62f);
            Pointed(s, needles, needles.Mix(_sun, 0.16f + own * 0.1f), own, 5);
        }
        else if (kind == Tree.Broad) Crown(s, isNight ? leaf.Dark(0.06f) : leaf.Mix(Color.Rgb(own < 0.5f ? 0x86AC3C : 0x4C9440), 0.4f), new(0, 2.1f, 0), 1.3f, own < 0.5f ? 1 : -1.08f);
        else
        {
            // Half of the bushes are in blossom, the others have turned red and golden.
            var isRed = own < 0.5f;
            var head = isNight ? Color.Rgb(0x8A66C0) : isRed ? Color.Rgb(0xD07A38) : leaf.Mix(Color.Rgb(0x5CA05A), 0.4f);
            Crown(s, head.Mix(land.Side, 0.12f), new(0, 0.62f, 0), 0.92f, isRed ? 1.1f : -1.1f, 0.8f);
            for (var i = 0; i < 13 && !isRed; i++)
            {
                var (up, (z, x)) = (0.9f - i * 0.065f, MathF.SinCos(i * Golden));
                var around = MathF.Sqrt(1 - up * up);
                s.Ball(new(Color.Rgb(i % 3 == 0 ? 0xFFD9E4 : 0xF2A6BE), Leafy), new(x * around * 1.2f, 0.62f + up * 0.98f, MathF.Abs(z) * around * 1.06f), 0.13f, 0.12f, 0.13f, 6);
            }
        }
    }

    /// <summary>The round parts of a head of leaves: their places and sizes.</summary>
    private static readonly (Vector3 At, float Half)[] _clouds =
    [
        (default, 0.72f), (new(0.78f, -0.1f, 0), 0.46f), (new(-0.74f, -0.08f, 0.04f), 0.54f), (new(-0.3f, -0.16f, 0.5f), 0.5f), (new(0.4f, -0.12f, 0.46f), 0.54f),
        (new(0.56f, 0.38f, 0), 0.48f), (new(-0.46f, 0.42f, 0), 0.54f), (new(0.1f, 0.66f, 0), 0.5f),
    ];

    /// <summary>Builds a head of leaves. It is one soft body, out of which round clumps bulge that melt into each other, so that only its outer edge is drawn.</summary>
    /// <param name="wide">How far the round parts lie to the sides. Below 0 the head is mirrored.</param>
    /// <param name="high">How far the upper ones rise.</param>
    internal static void Crown(Solid s, Color leaf, Vector3 at, float size, float wide = 1, float high = 1)
    {
        const int sides = 56, lines = 28, clumps = 26;
        const float firm = 22;
        using var place = s.At(at, scale: size);
        var parts = _clouds.Select(c => (At: c.At * new Vector3(wide, c.At.Y > 0 ? high : 1, 1), c.Half)).ToArray();
        var tops = Enumerable.Range(0, clumps).Select(i => Way(-0.6f + (i + 0.5f) * 1.6f / clumps, i * Golden)).ToArray();
        s.Skin(new(leaf, Crowned), [.. Enumerable.Range(0, lines).Select(k => Enumerable.Range(0, sides).Select(i => Outside(Way(MathF.Sin(-0.75f + k * 2.316f / (lines - 1)), i * MathF.Tau / sides))).ToArray())]);

        static Vector3 Way(float up, float turn) => MathF.Sqrt(1 - up * up) is var around && MathF.SinCos(turn) is var (z, x) ? new(x * around, up, z * around) : default;

        // Returns the place of the surface in a direction.
        Vector3 Outside(Vector3 way) =>
            way * (MathF.Log(parts.Sum(part => MathF.Exp(firm * Far(way, part)))) / firm - 0.08f + 0.24f * tops.Max(top => MathF.Max(0, 1 - 11 * (1 - Vector3.Dot(way, top)))));

        // Returns how far a round part reaches in a direction.
        static float Far(Vector3 way, (Vector3 At, float Half) part) =>
            Vector3.Dot(way, part.At) is var along && along * along - part.At.LengthSquared() + part.Half * part.Half is >= 0 and var rest ? along + MathF.Sqrt(rest) : 0;
    }

    /// <summary>Builds a fallen trunk along the x axis, with moss and a few mushrooms on it.</summary>
    internal static void Log(Solid s, Land land)
    {
        Paint bark = new(Color.Rgb(0xA07650).Mix(land.Side, 0.1f), Leafy), wood = new(Color.Rgb(0xD8B080), Leafy), moss = new(land.Leaf.Mix(_sun, 0.15f), Leafy);
        using var turned = s.At(default, yaw: 32);
        using (s.At(new(1.9f, 0.42f, 0), roll: 90)) s.Loft(bark, 20, new(0, 0.4f, 0.4f, Fold: 0.1f), new(1.9f, 0.46f, 0.46f, Fold: 0.1f), new(3.8f, 0.52f, 0.52f, Fold: 0.1f));
        s.Limb(bark, new(0.7f, 0.6f, 0), new(1.15f, 1.25f, 0.1f), 0.17f, 0.13f, 6);
        using (s.At(new(-1.91f, 0.4f, 0), roll: 90))
            foreach (var (far, up, paint) in new[] { (0.46f, 0f, wood), (0.3f, 0.03f, wood with { Color = wood.Color.Dark(0.22f) }), (0.2f, 0.06f, wood) }) s.Loft(paint, 12, new(up, far, far), new(up + 0.04f, far, far));
        foreach (var (x, size) in new[] { (-1f, 0.42f), (-0.5f, 0.3f), (1.5f, 0.34f) }) s.Ball(moss, new(x, 0.78f, 0.14f), size, 0.12f, 0.3f, 10);
        foreach (var (x, z, size) in new[] { (-0.2f, 0.85f, 0.42f), (0.3f, 1.05f, 0.3f), (-0.65f, 1.1f, 0.26f), (2.3f, 0.3f, 0.34f) }) Toadstool(s, new(x, 0, z), size);
    }

    private static void Toadstool(Solid s, Vector3 at, float size)
    {
        using var place = s.At(at, scale: size);
        Paint pale = new(Color.Rgb(0xF4E8D2), Leafy);
        s.Loft(pale, 8, new(-0.1f, 0.36f, 0.36f), new(1, 0.26f, 0.26f));
        s.Loft(new(Color.Rgb(0xD0523E), Leafy), 12, new(0.85f, 0.9f, 0.9f), new(1.1f, 0.92f, 0.92f), new(1.5f, 0.6f, 0.6f), new(1.66f, 0.1f, 0.1f));
        foreach (var (x, y, z) in new[] { (-0.4f, 1.4f, 0.45f), (0.3f, 1.36f, 0.6f), (0.1f, 1.66f, 0.05f) }) s.Ball(pale, new(x, y, z), 0.17f, 0.1f, 0.15f, 6);
    }

    /// <summary>Lays small leaves or straws on the side of a round form that the viewer sees, each over the one below it.</summary>
    /// <param name="long">The length of a leaf.</param>
    /// <param name="half">Half its width.</param>
    internal static void Strokes(Solid s, Color color, float wide, float high, int count, float @long, float half)
    {
        for (var i = 0; i < count; i++)
        {
            // The places wind around the form from its top, all equally far apart.
            var (up, (z, x)) = (1 - (i + 0.5f) * 1.25f / count, MathF.SinCos(i * Golden));
            var around = MathF.Sqrt(1 - up * up);
            var at = new Vector3(x * around * wide, up * high, z * around * wide) * 1.02f;
            if (up * 0.8f + around * z * 0.6f < 0) continue;
            var normal = Vector3.Normalize(new(x * around / wide, up / high, z * around / wide));
            var down = Vector3.Normalize(new Vector3(x, 0, z) - normal * Vector3.Dot(new(x, 0, z), normal) - new Vector3(0, 0.01f, 0));
            var (side, from, tip, middle) = (Vector3.Cross(down, normal), at - down * @long / 2, at + down * @long / 2 + normal * 0.05f, at + normal * 0.01f);
            s.Strip(new(color.Dark(0.14f * (1 - up)).Mix(_sun, 0.12f * up + i % 3 * 0.05f), Leafy), [from, middle + side * -half], [middle + side * half, tip]);
        }
    }

    /// <summary>Builds a round cushion of leaves, which bulges softly. It is open below, where nobody looks.</summary>
    private static void Cloud(Solid s, Color leaf, Vector3 at, float wide, float high)
    {
        const int sides = 16, lines = 7;
        using var place = s.At(at);
        s.Skin(new(leaf, Leafy), [.. Enumerable.Range(0, lines).Select(k => Enumerable.Range(0, sides).Select(i =>
        {
            var (turn, (up, around)) = (i * MathF.Tau / sides, MathF.SinCos(-0.8f + k * 2.366f / (lines - 1)));
            return new Vector3(MathF.Cos(turn) * around * wide, up * high, MathF.Sin(turn) * around * wide) * (1 + 0.07f * around * MathF.Sin(turn * 4 + k * 1.5f + at.X * 5));
        }).ToArray())]);
    }

    /// <summary>Builds a palm that leans to the side.</summary>
    internal static void Palm(Solid s, Land land, float lean)
    {
        Vector3 top = new(lean, 3, 0);
        Paint bark = new(Color.Rgb(0x9A7450).Mix(land.Side, 0.2f), 0);
        s.Horn(bark, 0.3f, 0.17f, default, new(lean * 0.25f, 1.1f, 0), new(lean * 0.6f, 2.1f, 0), top);
        for (var i = 0; i < 9; i++)
        {
            var (z, x) = MathF.SinCos(i * MathF.Tau / 9 + 0.3f);
            Paint leaf = new(i % 2 == 0 ? land.Leaf.Mix(_sun, 0.22f) : land.Leaf.Dark(0.12f), Leafy);
            s.Sheet(leaf, leaf, 5, 2, 0.05f, (u, v) =>
            {
                var (wide, along) = ((v - 0.5f) * 0.85f * MathF.Sin(0.35f + u * 2.7f), u * 1.9f);
                return top + new Vector3(x * along - z * wide, 0.1f + 0.9f * u - 1.5f * u * u - MathF.Abs(wide) * 0.5f, z * along + x * wide);
            });
        }
        foreach (var x in new[] { -0.2f, 0.16f }) s.Ball(new(bark.Color.Dark(0.35f), Leafy), top + new Vector3(x, -0.16f, 0.24f), 0.18f, 0.2f, 0.18f, 8);
    }

    /// <summary>Builds a few tall mushrooms that shine at night.</summary>
    internal static void Mushrooms(Solid s, Land land)
    {
        foreach (var (x, z, high, wide, color) in new[] { (0f, 0f, 2.5f, 1.05f, 0x3A9C9E), (1.1f, 0.5f, 1.5f, 0.7f, 0x8E5CB8), (-0.95f, 0.7f, 1.1f, 0.55f, 0x3A9C9E), (0.35f, 1.2f, 0.7f, 0.4f, 0x8E5CB8) })
            using (s.At(new(x, 0, z), roll: -x * 7))
            {
                Paint cap = new(Color.Rgb(color).Mix(land.Around, 0.1f), Leafy);
                s.Loft(new(Color.Rgb(0xD8CCE8).Mix(land.Around, 0.2f), Leafy), 8, new(-0.1f, wide * 0.34f, wide * 0.34f), new(high * 0.5f, wide * 0.2f, wide * 0.2f), new(high, wide * 0.22f, wide * 0.22f));
                s.Loft(cap with { Color = cap.Color.Dark(0.4f) }, 12, new(high - 0.12f, wide * 0.3f, wide * 0.3f), new(high - 0.08f, wide * 0.96f, wide * 0.96f));
                s.Loft(cap, 12, new(high - 0.1f, wide, wide), new(high + wide * 0.2f, wide * 0.94f, wide * 0.94f), new(high + wide * 0.5f, wide * 0.6f, wide * 0.6f), new(high + wide * 0.62f, 0.03f, 0.03f));
                foreach (var (dx, dz, size) in new[] { (-0.45f, 0.45f, 0.2f), (0.3f, 0.6f, 0.15f), (0.4f, -0.1f, 0.22f), (-0.2f, -0.25f, 0.16f) })
                    s.Ball(new(cap.Color.Light(0.6f), Leafy, 0.5f), new(dx * wide, high + wide * (0.58f - 0.5f * (dx * dx + dz * dz)), dz * wide), size * wide, 0.08f, size * wide, 8);
            }
    }

    /// <summary>Builds a bed of dark soil with sunflowers, of which the tall ones stand behind the others.</summary>
    /// <param name="half">Half the length of the bed.</param>
    internal static void Bed(Solid s, Land land, float half, Random dice)
    {
        Color soil = Color.Rgb(0x6A4A34).Mix(land.Around, 0.2f);
        s.Loft(new(soil, Leafy), 14, new(-0.1f, half + 0.35f, 0.85f, 3), new(0.1f, half + 0.2f, 0.7f, 3), new(0.16f, half - 0.1f, 0.4f, 3));
        var side = dice.Next(2) * 2 - 1;
        foreach (var (x, z, size) in new[] { (-0.66f, -0.2f, 0.95f), (0f, -0.4f, 1.12f), (0.72f, -0.1f, 0.76f), (-0.28f, 0.35f, 0.62f), (0.4f, 0.45f, 0.54f) })
            using (s.At(new((x * side + dice.NextSingle() * 0.14f - 0.07f) * half, 0.1f, z), yaw: dice.Next(-16, 17), roll: dice.Next(-5, 6), scale: size)) Sunflower(s, land);
    }

    /// <summary>Builds a sunflower that looks to the viewer.</summary>
    private static void Sunflower(Solid s, Land land)
    {
        Paint stem = new(land.Leaf.Dark(0.1f), Leafy);
        s.Limb(stem, default, new(0, 1.5f, 0), 0.08f, 0.07f, 5);
        s.Both(side =>
        {
            using var leaf = s.At(new(0, side > 0 ? 0.55f : 0.25f, 0));
            Leaf(s, land.Leaf.Light(side > 0 ? 0.1f : 0), 75, 62, 0.85f, 0.24f);
        });
        using var head = s.At(new(0, 1.6f, 0.1f), pitch: 65);
        s.Loft(new(Color.Rgb(0xF0BC40).Mix(land.Around, 0.1f), Leafy), 16, new(-0.06f, 0.3f, 0.3f), new(0, 0.62f, 0.62f, Fold: 0.2f), new(0.08f, 0.3f, 0.3f));
        s.Loft(new(Color.Rgb(0x7A4A2A), Leafy), 8, new(0.04f, 0.32f, 0.32f), new(0.16f, 0.24f, 0.24f), new(0.18f, 0.02f, 0.02f));
    }

    /// <summary>Builds a low cushion of leaves with large blossoms.</summary>
    internal static void Flowers(Solid s, Land land, Vector3 at, Color blossom, float size)
    {
        using var place = s.At(at, scale: size);
        Cloud(s, land.Leaf.Light(0.06f), new(0, 0.12f, 0), 0.62f, 0.4f);
        foreach (var (x, y, z) in new[] { (-0.36f, 0.42f, 0.2f), (0.02f, 0.6f, 0.08f), (0.4f, 0.4f, 0.16f), (0.06f, 0.3f, 0.5f) }) s.Ball(new(blossom, Leafy), new(x, y, z), 0.22f, 0.18f, 0.22f, 6);
    }

    /// <summary>Builds a well-kept bed: rows of flowers, the tall ones behind, in an edging of stones.</summary>
    /// <param name="half">Half the length of the bed.</param>
    internal static void Border(Solid s, Land land, float half)
    {
        s.Block(new(Color.Rgb(0x6A4A34).Mix(land.Around, 0.15f), Leafy), new(0, -0.1f, 0), half * 2, 0.24f, 1.9f, 0.08f);
        var count = (int)(half * 2 / 0.62f);
        for (var i = 0; i < count; i++)
        {
            var x = (i + 0.5f) * half * 2 / count - half;
            s.Block(new(land.Stone.Light(0.1f + i * 3 % 4 * 0.06f), Leafy), new(x, -0.1f, 1), half * 2 / count - 0.05f, 0.34f, 0.32f, 0.08f);
            Flowers(s, land, new(x, 0.1f, -0.5f + i % 2 * 0.12f), Color.Rgb(i % 3 == 0 ? 0xF6F0FF : 0xE8697E), 0.78f);
            if (i % 2 == 0) Flowers(s, land, new(x + 0.3f, 0.08f, 0.4f), Color.Rgb(0xFFD050), 0.62f);
        }
    }

    /// <summary>Builds a fir. Snow or the sun lies on the upper part of each row of branches.</summary>
    /// <param name="own">From 0 to 1, in which firs differ: in size, in tone, and in how much lies bare.</param>
    private static void Pointed(Solid s, Color needles, Color top, float own, int rows = 3)
    {
        var (size, bare) = (0.78f + 0.36f * (own * 7 % 1), 0.3f + 0.34f * (own * 3 % 1));
        using var place = s.At(default, scale: size);
        top = top.Mix(needles, 0.28f * own);
        for (var i = 0; i < rows; i++)
        {
            var (from, wide) = (0.55f + i * 0.85f, 1.2f - i * 0.84f / rows);
            using var turned = s.At(default, yaw: i * 20);
            var edge = wide * (1 - bare * 0.47f);
            s.Loft(new(needles.Dark(0.2f - i * 0.18f / rows), Leafy), 12, new(from, wide, wide, Fold: 0.16f), new(from + bare, edge, edge, Fold: 0.16f));
            s.Loft(new(top.Dark(0.1f - i * 0.15f / rows), Leafy), 12, new(from + bare, edge * 1.035f, edge * 1.035f, Fold: 0.16f), new(from + 1.4f, 0.04f, 0.04f));
        }
    }
}
