using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>Makes the marks on tiles: ranges, the chosen unit, the rings of the sides. Each colour has one meaning.</summary>
public static class MarkArt
{
    /// <summary>A unit covers the middle of its own tile and a part of its neighbours' edges, so that the ring lies between the two.</summary>
    internal const float SideRadius = 1.9f;

    /// <summary>The width over which a line fades at its borders: about a pixel.</summary>
    private const float Soft = 0.04f;

    private static readonly ConcurrentDictionary<Color, Mesh> _sights = [];
    private static readonly ConcurrentDictionary<int, Mesh> _numbers = [];

    /// <summary>The strokes of each digit, as corners in a grid of 2 by 4 that is counted from its lower left.</summary>
    private static readonly string[][] _digits =
    [
        ["00 04 24 20 00"], ["03 14 10"], ["04 24 22 02 00 20"], ["04 24 20 00", "02 22"], ["04 02 22", "24 20"], ["24 04 02 22 20 00"], ["24 04 00 20 22 02"], ["04 24 10"], ["00 04 24 20 00", "02 22"], ["22 02 04 24 20 00"],
    ];

    /// <summary>Returns the colour for a meaning.</summary>
    public static Color Meaning(string name)
    {
        bool Is(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
        if (Is("Attack") || Is("Target") || Is("Enemy") || Is("Danger") || Is("Terror")) return Palette.Enemy;
        if (Is("Ability") || Is("Cast")) return Palette.Violet;
        if (Is("Selected") || Is("Confirm")) return Palette.Gold;
        if (Is("Inspect") || Is("Ai")) return Color.White;
        if (Is("Help")) return Color.Rgb(0x35E052);
        return Is("Move") || Is("Select") || Is("Usable") ? Palette.Cyan : Palette.Own;
    }

    /// <summary>Makes a quiet fill with a bright line around it. Danger is hatched.</summary>
    public static SceneObject Tile(string meaning)
    {
        var (color, body, line) = (Meaning(meaning), new LightShape(), new LightShape());
        var low = new Vector3(0, 0.03f, 0);
        if (meaning.Contains("Danger", StringComparison.OrdinalIgnoreCase) || meaning.Contains("Terror", StringComparison.OrdinalIgnoreCase))
            for (var i = -4; i <= 4; i++)
            {
                // The slanted strokes are as long as the tile is wide at their place.
                var (x, reach) = (i * 0.40f, MathF.Min(1.5f, (1.84f - MathF.Abs(i * 0.40f)) * 1.6f));
                body.Ribbon([low + new Vector3(x - reach * 0.35f, 0, -reach), low + new Vector3(x + reach * 0.35f, 0, reach)], _ => new(0.07f, 0, 0), _ => color.WithAlpha(0.75f));
            }
        else body.Fill(Outline(1.84f, 0.03f), low, color.WithAlpha(0.25f), color.WithAlpha(0.42f));
        body.Band(Outline(1.97f, 0.03f), Outline(1.84f, 0.03f), color.Light(0.55f), color.Light(0.35f));
        line.Band(Outline(1.97f, 0.04f), Outline(1.30f, 0.04f), color.WithAlpha(0.26f), color.WithAlpha(0));
        return Make(meaning, body, line);
    }

    /// <summary>Makes the mark of a tile that a side holds. It has to be seen on ground of any colour, ice too, so ink runs around it.</summary>
    public static SceneObject Claim(string meaning)
    {
        var (color, body, low) = (Meaning(meaning), new LightShape(), new Vector3(0, 0.03f, 0));
        body.Fill(Outline(1.78f, 0.03f), low, color.Dark(0.1f).WithAlpha(0.5f), color.Dark(0.2f).WithAlpha(0.85f));
        // The rim is gold for both sides, and lies above a web or another thing on the tile.
        const float rim = 0.3f;
        body.Band(Outline(1.97f, rim), Outline(1.78f, rim), Palette.Ink, Palette.Ink);
        body.Band(Outline(1.78f, rim), Outline(1.58f, rim), Palette.Gold.Light(0.3f), Palette.Gold);
        return Make(meaning, body, null);
    }

    /// <summary>Makes the mark of a tile on which something lies. It has no line around it, or it would look like a tile in reach.</summary>
    public static SceneObject Ground(Color color)
    {
        var body = new LightShape();
        body.Fill(Outline(1.62f, 0.02f), new(0, 0.02f, 0), color.WithAlpha(0.35f), color.WithAlpha(0.62f));
        body.Band(Outline(1.9f, 0.02f), Outline(1.62f, 0.02f), color.WithAlpha(0.15f), color.WithAlpha(0.62f));
        return Make("Ground", body, null);
    }

    /// <summary>
    /// Makes burnt ground with embers. It is dark, so that the flames are seen on any ground, also on rust and water, and whoever stands there keeps the colour of his side.
    /// </summary>
    public static SceneObject Embers()
    {
        var (body, up, dice) = (new LightShape(), new Vector3(0, 0.02f, 0), new Random(3));
        Color soot = Color.Rgb(0x1E1311), hot = Palette.Of(Element.Fire);
        body.Fill(Outline(1.7f, 0.02f), up, soot.WithAlpha(0.86f), soot.WithAlpha(0.8f));
        body.Band(Outline(1.93f, 0.02f), Outline(1.7f, 0.02f), soot.WithAlpha(0.1f), soot.WithAlpha(0.8f));
        Vector3[] inner = Around(0.8f), outer = Around(1.5f);
        for (var i = 0; i < inner.Length; i++)
        {
            if (i % 3 > 0) Crack(inner[i], inner[(i + 1) % inner.Length], 0.07f);
            Crack(inner[i], outer[i], 0.05f);
        }
        return Make("Ground", body, null);

        Vector3[] Around(float far) => [.. Enumerable.Range(0, 6).Select(_ => far * (0.75f + dice.NextSingle() * 0.4f)).Select((away, i) => 2 * up + Corner(i + dice.NextSingle() * 0.7f) * away)];

        void Crack(Vector3 from, Vector3 to, float half)
        {
            var across = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, to - from)) * half;
            body.Quad(from - across, from + across, to + across * 0.4f, to - across * 0.4f, hot.Light(0.25f), hot.Dark(0.45f));
        }
    }

    /// <summary>Makes white ground with a flake: pale blue is the colour of the tiles in reach.</summary>
    public static SceneObject Frost()
    {
        var (body, up, ink) = (new LightShape(), new Vector3(0, 0.02f, 0), Color.Rgb(0x4A6FA8).WithAlpha(0.8f));
        body.Fill(Outline(1.72f, 0.02f), up, Color.White.WithAlpha(0.6f), Color.White.WithAlpha(0.85f));
        for (var i = 0; i < 6; i++)
        {
            Stroke(default, Corner(i) * 1.25f);
            foreach (var side in (ReadOnlySpan<int>)[1, 5]) Stroke(Corner(i) * 0.75f, Corner(i) * 0.75f + Corner(i + side) * 0.36f);
        }
        return Make("Ground", body, null);

        void Stroke(Vector3 from, Vector3 to)
        {
            var across = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, to - from)) * 0.055f;
            body.Band([2 * up + from + across, 2 * up + to + across], [2 * up + from - across, 2 * up + to - across], ink, ink, false);
        }
    }

    /// <summary>Makes the mark of a tile that will be struck: blocks of ink and colour around the unit on it.</summary>
    public static SceneObject Threat(Color color)
    {
        const int blocks = 4;
        var (frame, up) = (new LightShape(), new Vector3(0, 0.06f, 0));
        for (var i = 0; i < 6 * blocks; i++)
        {
            Vector3 a = Edge(i), b = Edge(i + 1);
            var (outer, inner) = i % 2 == 0 ? (color.Light(0.3f), color) : (Palette.Ink, Palette.Ink.WithAlpha(0.8f));
            frame.Band([up + a * 1.96f, up + b * 1.96f], [up + a * 1.52f, up + b * 1.52f], outer, inner, false);
            // The walls of a trench hide the edge of its tile, so a second frame lies further inside.
            frame.Band([up + a * 1.26f, up + b * 1.26f], [up + a * 1.04f, up + b * 1.04f], outer, inner, false);
        }
        var mark = Make("Threat", frame, null);
        // The mark is drawn over the light of the unit on the tile, so that it is seen there as plainly as on an empty tile.
        mark.GetInChildren<MeshRenderer>()[0].SortingOrder = 1;
        return mark;

        static Vector3 Edge(int i) => Vector3.Lerp(Corner(i / blocks), Corner(i / blocks + 1), i % blocks / (float)blocks);
    }

    /// <summary>Makes the end of an area: a line along the edge ahead and the one to its left.</summary>
    public static SceneObject End(Color color)
    {
        var line = new LightShape();
        foreach (var (outer, inner, tone) in new[] { (2f, 1.9f, Palette.Ink), (1.9f, 1.62f, color) }) line.Band(Edges(outer), Edges(inner), tone, tone, false);
        return Make("End", line, null);

        static Vector3[] Edges(float radius) => [.. Enumerable.Range(1, 3).Select(i => Corner(i) * radius + new Vector3(0, 0.06f, 0))];
    }

    /// <summary>Makes a sight around a unit's feet: four arcs with a stroke inwards, on a thin line of ink.</summary>
    public static SceneObject Sight(Color color)
    {
        SceneObject sight = new("Sight", typeof(MeshFilter), typeof(MeshRenderer));
        sight.Get<MeshFilter>()!.SharedMesh = _sights.GetOrAdd(color, MakeSight);
        sight.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return sight;
    }

    private static Mesh MakeSight(Color color)
    {
        const int steps = 8;
        LightShape body = new();
        foreach (var (tone, more, high) in new[] { (Palette.Ink, 0.09f, 0.06f), (color, 0, 0.07f) })
        {
            var up = new Vector3(0, high, 0);
            for (var i = 0; i < 4; i++)
            {
                var middle = i * 90f;
                Vector3[] Arc(float radius) => [.. Enumerable.Range(0, steps + 1).Select(k => up + At(middle - 32 - more * 20 + (64 + more * 40) * k / steps, radius))];
                body.Band(Arc(2.02f + more), Arc(1.78f - more), tone, tone, false);
                body.Band([up + At(middle - 4 - more * 30, 1.8f), up + At(middle + 4 + more * 30, 1.8f)], [up + At(middle - 5 - more * 40, 1.36f - more), up + At(middle + 5 + more * 40, 1.36f - more)], tone, tone,
                    false);
            }
        }
        return body.Build("Sight");

        static Vector3 At(float degrees, float radius) => MathF.SinCos(degrees * MathF.PI / 180) is var (sin, cos) ? new Vector3(sin, 0, cos) * radius : default;
    }

    /// <summary>Returns the mesh of a number, which lies in the middle of a tile and is upright for an eye that looks along the depth axis.</summary>
    public static Mesh Number(int number) => _numbers.GetOrAdd(number, MakeNumber);

    private static Mesh MakeNumber(int number)
    {
        const float unit = 0.27f, step = 3.4f;
        LightShape shape = new();
        var digits = $"{number}";
        foreach (var (color, half) in new[] { (Palette.Ink, 0.2f), (Color.White, 0.09f) })
            for (var i = 0; i < digits.Length; i++)
                foreach (var stroke in _digits[digits[i] - '0'])
                {
                    var middle = 1 + step * (digits.Length - 1) / 2;
                    Vector3[] corners = [.. stroke.Split(' ').Select(it => new Vector3(it[0] - '0' + step * i - middle, 0, it[1] - '0' - 2) * unit)];
                    for (var k = 1; k < corners.Length; k++) Stroke(corners[k - 1], corners[k], half, color);
                }
        return shape.Build("Number");

        // The stroke is longer by half its width at both ends, so that corners are closed.
        void Stroke(Vector3 from, Vector3 to, float half, Color color)
        {
            var along = Vector3.Normalize(to - from) * half;
            Vector3 across = new(-along.Z, 0, along.X);
            shape.Quad(from - along - across, to + along - across, to + along + across, from - along + across, color, color);
        }
    }

    /// <summary>Marks several tiles as one area: a quiet fill on each, and one bright line around all of them. Columns and rows are those of the board.</summary>
    public static SceneObject Range(IReadOnlyCollection<(int Column, int Row)> tiles, string meaning)
    {
        var (color, body, line, all) = (Meaning(meaning), new LightShape(), new LightShape(), tiles.ToHashSet());
        foreach (var (column, row) in tiles)
            Part(body, line, TileArt.At(column, row, 0.03f), color, edge => all.Contains(Neighbour(column, row, edge)));
        return Make(meaning, body, line);
    }

    /// <summary>Returns the parts of a range for single tiles. Each bit of an index stands for an edge beyond which the range continues.</summary>
    public static Mesh[] RangeParts(string meaning) => [.. Enumerable.Range(0, 1 << 6).Select(open =>
    {
        LightShape part = new();
        Part(part, part, new(0, 0.03f, 0), Meaning(meaning), edge => (open >> edge & 1) != 0);
        return part.Build(meaning);
    })];

    /// <summary>
    /// Returns the parts of an area with one line around it and thin strokes inside, so that the ground and other marks can still be seen; the indices are those of <see cref="RangeParts"/>. The line is white outside and ink inside, and the area is darker, so that it is also seen on ground of its own colour.
    /// </summary>
    /// <param name="isFilled">Whether the area is darker than the ground around it. Otherwise the ground keeps its light, and the strokes are stronger.</param>
    public static Mesh[] BorderParts(string meaning, bool isFilled = true) => [.. Enumerable.Range(0, 1 << 6).Select(open =>
    {
        var (shape, color, up) = (new LightShape(), Meaning(meaning), new Vector3(0, 0.035f, 0));
        var shade = color.Dark(0.72f).WithAlpha(0.5f);
        if (isFilled) shape.Fill([.. Outline(2, 0).Select(p => up + p)], up, shade, shade);
        var stroke = isFilled ? color.Light(0.2f).WithAlpha(0.8f) : color.WithAlpha(0.7f);
        // The strokes continue from tile to tile.
        for (var i = -1; i <= 1; i++)
            shape.Quad(Slant(i - 0.05f, -1), Slant(i + 0.05f, -1), Slant(i + 0.05f, 1), Slant(i - 0.05f, 1), stroke, stroke);
        for (var i = 0; i < 6; i++)
        {
            if ((open >> i & 1) != 0) continue;
            Vector3 a = Corner(i), b = Corner(i + 1);
            shape.Band([up + a * 2.00f, up + b * 2.00f], [up + a * 1.88f, up + b * 1.88f], Color.White, Color.White, false);
            shape.Band([up + a * 1.88f, up + b * 1.88f], [up + a * 1.64f, up + b * 1.64f], color, color, false);
            shape.Band([up + a * 1.64f, up + b * 1.64f], [up + a * 1.53f, up + b * 1.53f], Palette.Ink.WithAlpha(0.85f), Palette.Ink.WithAlpha(0.85f), false);
        }
        return shape.Build(meaning);

        Vector3 Slant(float x, float end) => up + new Vector3(x + end * 0.3f, 0.002f, end * 0.52f);
    })];

    /// <summary>
    /// Returns the border around a single tile in an area of <see cref="BorderParts"/>. The tile is not filled, so that the light of the unit on it still tells whether the unit can act.
    /// </summary>
    public static Mesh Rim(string meaning)
    {
        var (shape, color) = (new LightShape(), Meaning(meaning));
        shape.Band(Outline(2, 0.035f), Outline(1.9f, 0.035f), Color.White, Color.White);
        shape.Band(Outline(1.9f, 0.035f), Outline(1.72f, 0.035f), color, color);
        return shape.Build(meaning);
    }

    /// <summary>
    /// Adds a tile of a range: a frame in one colour that hides the ground below it, and a pale veil inside. A fill in that colour would mix with the ground, and look like water on grass and like stone on rust.
    /// </summary>
    private static void Part(LightShape body, LightShape line, Vector3 at, Color color, Func<int, bool> goesOn)
    {
        Vector3[] Around(float radius) => [.. Outline(radius, 0).Select(p => at + p)];
        var (deep, veil) = (color.Mix(Palette.Own, 0.5f), color.Light(0.75f).WithAlpha(0.2f));
        body.Fill(Around(1.25f), at, veil, veil);
        body.Band(Around(1.74f), Around(1.25f), deep.WithAlpha(0.6f), veil);
        body.Band(Around(1.86f), Around(1.74f), color.Mix(Palette.Own, 0.25f), deep);
        for (var i = 0; i < 6; i++)
        {
            if (goesOn(i)) continue;
            Vector3 a = Corner(i), b = Corner(i + 1);
            body.Band([at + a * 2, at + b * 2], [at + a * 1.86f, at + b * 1.86f], Color.White, color.Light(0.6f), false);
            line.Band([at + a * 1.97f, at + b * 1.97f], [at + a * 1.30f, at + b * 1.30f], color.WithAlpha(0.26f), color.WithAlpha(0), false);
        }
    }

    /// <summary>Returns the tile beyond an edge, which runs from the corner of the same number to the next one.</summary>
    public static (int Column, int Row) Neighbour(int column, int row, int edge) => edge switch
    {
        0 => (column + 1, row + (column & 1)), 1 => (column, row + 1), 2 => (column - 1, row + (column & 1)), 3 => (column - 1, row - 1 + (column & 1)), 4 => (column, row - 1), _ => (column + 1, row - 1 + (column & 1)),
    };

    /// <summary>Makes the ring that tells a unit's side. No other mark fills a tile in these two colours.</summary>
    public static SceneObject SideRing(bool own, float radius = SideRadius) => Ring(own ? "Ring of own unit" : "Ring of enemy", own ? Palette.Own : Palette.Enemy, radius);

    /// <summary>Makes a ring. A white one takes its colour from its material.</summary>
    public static SceneObject Ring(string name, Color color, float radius = SideRadius)
    {
        var ring = new LightShape();
        Glow(ring, radius, 0.05f, color, 0.55f, 0.08f);
        Line(ring, radius, 0.05f, color, 0.17f);
        return Make(name, ring, null);
    }

    /// <summary>Makes the mark of the chosen unit: a golden frame, and soft light on the ground.</summary>
    public static SceneObject Chosen()
    {
        var (gold, frame, glow) = (Palette.Gold, new LightShape(), new LightShape());
        const float high = 0.07f;
        // Ink on both sides lets it be seen on sand, too.
        frame.Band(Outline(2.02f, high), Outline(1.94f, high), Palette.Ink.WithAlpha(0.85f), Palette.Ink.WithAlpha(0.85f));
        frame.Band(Outline(1.94f, high), Outline(1.66f, high), gold.Light(0.15f), gold);
        frame.Band(Outline(1.66f, high), Outline(1.6f, high), Palette.Ink.WithAlpha(0.7f), Palette.Ink.WithAlpha(0.7f));
        glow.Glow(new(0, high, 0), new(3.2f, 0, 0), new(0, 0, 3.2f), gold.WithAlpha(0.16f));
        return Make("Chosen", frame, glow);
    }

    /// <summary>
    /// Returns the clip of a white mark: a pulse in the colour of its name, quicker for units that can be attacked. "Reset" and "Hide" switch the mark off. The chosen unit has a mark of its own beside these.
    /// </summary>
    /// <param name="seconds">The length of a pulse; null for the usual one.</param>
    public static Clip Pulse(string name, float? seconds = null)
    {
        bool Is(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
        var (color, tint, off, chosen) = (Meaning(name).Light(0.15f), Shader.Id("_Color"), Is("Reset") || Is("Hide"), Is("Selected"));
        // The mark is weaker on ground that a text explains, as the ground has to be seen.
        var (length, strength) = (seconds ?? (Is("Attack") ? 0.8f : 1.6f), Is("Ground") ? 0.6f : 1);
        return new Clip(name, off ? 0.1f : length)
        {
            Wrap = off ? WrapMode.Once : WrapMode.Loop,
            Pose = (mark, time) =>
            {
                var wave = MathF.Sin(time / length * MathF.Tau);
                mark.LocalScale = new(off ? 1 : 1 + 0.03f * wave);
                var hasChosen = mark.Find("Chosen") != null;
                for (var i = 0; i < mark.ChildCount; i++)
                {
                    var part = mark.Child(i);
                    var isChosen = part.SceneObject.Name == "Chosen";
                    foreach (var renderer in part.GetInChildren<MeshRenderer>())
                    {
                        renderer.Enabled = !off && (!hasChosen || isChosen == chosen);
                        renderer.Block[tint] = (isChosen ? Color.White : color).WithAlpha((0.8f + 0.2f * wave) * strength);
                    }
                }
            },
        };
    }

    /// <summary>Adds a tint that is strongest at the edge and lets the ground show through in the middle.</summary>
    internal static void Glow(LightShape shape, float radius, float height, Color color, float edge, float middle)
    {
        Vector3[] outer = Rounded(radius, 0, height), half = Rounded(radius, 0.5f, height), inner = Rounded(radius, 1, height);
        shape.Band(outer, half, color.WithAlpha(edge), color.WithAlpha(middle + (edge - middle) * 0.35f));
        shape.Band(half, inner, color.WithAlpha(middle + (edge - middle) * 0.35f), color.WithAlpha(middle));
        shape.Fill(inner, new(0, height, 0), color.WithAlpha(middle), color.WithAlpha(middle));
    }

    /// <summary>Adds a line along the inner side of a rounded edge, with soft borders. A shade around it lets it be seen on ground of its own colour.</summary>
    internal static void Line(LightShape shape, float radius, float height, Color color, float width)
    {
        Vector3[] At(float inwards) => Rounded(radius, inwards, height);
        var shade = Palette.Ink;
        shape.Band(At(-0.1f), At(0), shade.WithAlpha(0), shade.WithAlpha(0.55f));
        shape.Band(At(0), At(Soft), color.Dark(0.5f).WithAlpha(0.6f), color);
        shape.Band(At(Soft), At(width - Soft), color, color);
        shape.Band(At(width - Soft), At(width), color, color.WithAlpha(0.3f));
    }

    /// <summary>Returns an outline with round corners, moved inwards.</summary>
    private static Vector3[] Rounded(float radius, float inwards, float height)
    {
        const int steps = 3;
        const float slope = 0.8660254f, round = 0.4f;
        var (bend, points) = (MathF.Max(round - inwards, 0.02f), new Vector3[6 * (steps + 1)]);
        var far = radius - (inwards + bend) / slope;
        for (var i = 0; i < points.Length; i++) points[i] = Corner(i / (steps + 1)) * far + Corner(i / (steps + 1) - 0.5f + i % (steps + 1) / (float)steps) * bend + new Vector3(0, height, 0);
        return points;
    }

    private static Vector3 Corner(float i) => new(MathF.Cos(i * MathF.PI / 3), 0, MathF.Sin(i * MathF.PI / 3));
    private static Vector3[] Outline(float radius, float height) => [.. Enumerable.Range(0, 6).Select(i => Corner(i) * radius + new Vector3(0, height, 0))];

    private static SceneObject Make(string name, LightShape body, LightShape? glow)
    {
        var mark = new SceneObject(name);
        Add("Body", body, Materials.Mark);
        if (glow != null) Add("Glow", glow, Materials.Glow);
        return mark;

        void Add(string part, LightShape shape, Material material)
        {
            var o = new SceneObject(part, typeof(MeshFilter), typeof(MeshRenderer));
            o.Transform.SetParent(mark.Transform, false);
            o.Get<MeshFilter>()!.SharedMesh = shape.Build(name);
            o.Get<MeshRenderer>()!.SharedMaterial = material;
        }
    }
}
