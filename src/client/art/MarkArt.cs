using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>Makes the marks on tiles: ranges, the chosen unit, the rings of the sides. Each colour has one meaning.</summary>
public static class MarkArt
{
    /// <summary>The size of a side's tile and the width of its rim. It is smaller than the tile itself, so that a strip of ground parts neighbours.</summary>
    internal const float SideRadius = 1.88f, SideRim = 0.25f;

    /// <summary>The width over which a line fades at its borders: about a pixel.</summary>
    private const float Soft = 0.04f;

    /// <summary>The width of the lines of all marks.</summary>
    private const float Width = 0.17f;

    /// <summary>The distance of a hexagon's edge from its middle, as a share of that of its corners.</summary>
    private const float Slope = 0.8660254f;

    private static readonly ConcurrentDictionary<int, Mesh> _numbers = [];
    private static readonly ConcurrentDictionary<(bool IsOwn, bool IsFree, int Open), Mesh> _struck = [];

    /// <summary>The colour of the player's own aims: nearly white, so that it is neither a tile of his side nor one in reach.</summary>
    private static readonly Color _aim = Color.Rgb(0xC8E8FF);
    private static readonly Lazy<Mesh> _warning = new(MakeWarning), _sign = new(MakeAim), _sight = new(MakeSight);

    /// <summary>The strokes of each digit, as corners in a grid of 2 by 4 that is counted from its lower left. Those with a point are sharp, the others round.</summary>
    private static readonly string[][] _digits =
    [
        ["00 04 24 20 00"], ["03 14. 10"], ["04 24 22 02 00. 20"], ["04 24 20 00", "02 22"], ["04 02. 22", "24 20"], ["24 04. 02. 22 20 00"], ["24 04 00 20 22 02"], ["04 24. 10"], ["00 04 24 20 00", "02 22"], ["22 02 04 24 20 00"],
    ];

    /// <summary>Returns the colour for a meaning.</summary>
    public static Color Meaning(string name)
    {
        bool Is(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
        if (Is("Danger")) return Palette.Danger;
        if (Is("Attack") || Is("Target") || Is("Enemy")) return Palette.Enemy;
        if (Is("Ability") || Is("Cast")) return Palette.Violet;
        if (Is("Selected") || Is("Confirm")) return Palette.Gold;
        if (Is("Inspect") || Is("Ai")) return Color.White;
        if (Is("Help")) return Color.Rgb(0x35E052);
        // Light blue is kept for the ground in reach, so whoever can act has the deeper blue of his side.
        return Is("Move") ? Palette.Cyan : Palette.Own;
    }

    /// <summary>Makes a tint with a bright line around it.</summary>
    public static SceneObject Tile(string meaning)
    {
        var (color, body) = (Meaning(meaning), new LightShape());
        Glow(body, 1.98f, 0.03f, color, 0.5f, 0.2f);
        Line(body, 1.98f, 0.03f, color.Light(0.35f));
        return Make(meaning, body, null);
    }

    /// <summary>Makes the mark of a tile that a side holds. It has to be seen on ground of any colour, ice too.</summary>
    public static SceneObject Claim(string meaning)
    {
        var (color, body) = (Meaning(meaning), new LightShape());
        Glow(body, 1.9f, 0.03f, color.Dark(0.15f), 0.85f, 0.5f);
        // The rim is gold for both sides, and lies above a web or another thing on the tile.
        Line(body, 1.95f, 0.3f, Palette.Gold.Light(0.1f), 1.4f * Width);
        return Make(meaning, body, null);
    }

    /// <summary>Makes the mark of a tile on which something lies: a puddle with a dark shore, or light. It has no edges like a tile, or it would look like a tile in reach.</summary>
    public static SceneObject Ground(Color color, bool isLight)
    {
        var (body, dice, middle) = (new LightShape(), new Random(4), new Vector3(0, 0.02f, 0));
        Vector3[] inner = Blot(1.2f, 0.05f, middle), shore = Blot(1.5f, 0.07f, middle), end = Blot(1.72f, 0.07f, middle);
        var (calm, edge) = (color.Dark(isLight ? 0.05f : 0.22f), isLight ? color.Light(0.3f) : color.Dark(0.55f));
        body.Fill(inner, middle, calm.WithAlpha(isLight ? 0.3f : 0.7f), calm.WithAlpha(isLight ? 0.45f : 0.74f));
        body.Band(inner, shore, calm.WithAlpha(isLight ? 0.45f : 0.74f), edge.WithAlpha(0.72f));
        body.Band(shore, end, edge.WithAlpha(0.72f), edge.WithAlpha(0));
        for (var i = 0; i < 9 && !isLight; i++)
        {
            var (at, size) = (middle + Corner(i * 2.4f) * (0.5f + dice.NextSingle() * 0.75f), 0.07f + dice.NextSingle() * 0.13f);
            body.Fill([.. Blot(size, 0, at)], at, color.Light(0.1f).WithAlpha(0.9f), color.Light(0.35f).WithAlpha(0.75f));
        }
        return OnGround(body.Build("Ground"));
    }

    /// <summary>Makes the mark of a tile on which darkness lies: a deep shade that ends in a haze of its colour.</summary>
    public static SceneObject Gloom(Color color)
    {
        var (body, middle) = (new LightShape(), new Vector3(0, 0.02f, 0));
        Color dark = Palette.Ink.Mix(color, 0.15f).WithAlpha(0.78f), dusk = Palette.Ink.Mix(color, 0.5f).WithAlpha(0.66f);
        Vector3[] heart = Blot(0.85f, 0.06f, middle), shade = Blot(1.4f, 0.07f, middle);
        body.Fill(heart, middle, dark, dark);
        body.Band(heart, shade, dark, dusk);
        body.Band(shade, Blot(1.74f, 0.07f, middle), dusk, color.WithAlpha(0));
        return OnGround(body.Build("Ground"));
    }

    /// <summary>Makes a thing that covers the ground. The light of a unit lies over it, so that its tile keeps the colour of its side.</summary>
    private static SceneObject OnGround(Mesh body)
    {
        SceneObject ground = new("Ground");
        ground.AddPart(body, Materials.Mark, "Body").SortingOrder = -1;
        return ground;
    }

    /// <summary>Returns an uneven round outline, as of something that lies on the ground.</summary>
    internal static Vector3[] Blot(float radius, float rough, Vector3 middle)
    {
        const int points = 36;
        return [.. Enumerable.Range(0, points).Select(i => middle + Corner(i * 6f / points) * (radius + rough * (MathF.Sin(i * MathF.Tau * 5 / points + 1) + MathF.Sin(i * MathF.Tau * 8 / points))))];
    }

    /// <summary>Makes burnt ground. Where it lies, <see cref="Hearths.LieOn"/> fits it to its tile.</summary>
    public static SceneObject Embers() => OnGround(ScorchArt.Plain());

    /// <summary>Makes a sheet of ice: clear turquoise with corners, a bright edge, a gloss and white cracks, so that it is seen on snow, too.</summary>
    public static SceneObject Frost()
    {
        var (body, cracks, up) = (new LightShape(), new LightShape(), new Vector3(0, 0.02f, 0));
        Color clear = Color.Rgb(0x62C4C6), ice = Color.Rgb(0x92DEDC), edge = Color.Rgb(0xF0FEFF), deep = Color.Rgb(0x2E8CA4);
        Vector3[] inner = Floe(1.0f), outer = Floe(1.48f), rim = Floe(1.58f), end = Floe(1.68f);
        body.Fill(inner, up, clear.WithAlpha(0.75f), clear.WithAlpha(0.75f));
        body.Band(inner, outer, clear.WithAlpha(0.75f), ice.WithAlpha(0.8f));
        body.Band(outer, rim, edge.WithAlpha(0.95f), edge.WithAlpha(0.95f));
        body.Band(rim, end, deep.WithAlpha(0.6f), deep.WithAlpha(0));
        // The light falls slantwise over the ice, from wherever the player looks.
        foreach (var (at, wide, far) in new[] { (-0.45f, 0.16f, 0.95f), (-0.12f, 0.06f, 1.05f) })
        {
            Vector3 along = new(0.7071f, 0, 0.7071f), across = new(-0.7071f, 0, 0.7071f), middle = across * at + 2 * up;
            body.Quad(middle - along * far - across * wide, middle - along * far + across * wide, middle + along * far + across * wide, middle + along * far - across * wide, Color.White.WithAlpha(0.4f), Color.White.WithAlpha(0.4f));
        }
        Vector3 fork = new(-0.2f, 0, 0.15f), bend = new(0.45f, 0, 0.3f);
        Crack(new(-1.2f, 0, 0.45f), fork, 0.03f, 0.06f);
        Crack(fork, bend, 0.06f, 0.05f);
        Crack(bend, new(1.25f, 0, -0.05f), 0.05f, 0.01f);
        Crack(fork, new(0.1f, 0, -0.55f), 0.05f, 0.04f);
        Crack(new(0.1f, 0, -0.55f), new(-0.15f, 0, -1.2f), 0.04f, 0.01f);
        Crack(bend, new(0.55f, 0, 1.05f), 0.04f, 0.01f);
        var frost = OnGround(body.Build("Ground"));
        // The cracks are seen below a unit, too.
        var above = Make("Cracks", cracks, null);
        above.GetInChildren<MeshRenderer>()[0].SortingOrder = 1;
        above.Transform.SetParent(frost.Transform, false);
        return frost;

        Vector3[] Floe(float radius) => [.. Enumerable.Range(0, 9).Select(i => up + Corner(i / 1.5f + 0.12f * MathF.Sin(i * 2.3f)) * (radius * (1 + 0.05f * MathF.Sin(i * 4.1f))))];

        void Crack(Vector3 from, Vector3 to, float wide, float thin)
        {
            var across = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, to - from));
            cracks.Band([3 * up + from + across * wide, 3 * up + to + across * thin], [3 * up + from - across * wide, 3 * up + to - across * thin], Color.White.WithAlpha(0.85f), Color.White.WithAlpha(0.85f), false);
        }
    }

    /// <summary>Makes the mark of a tile that will be struck. All such tiles side by side have one thin line around them and one small sign, quieter than the figures.</summary>
    /// <param name="isOwn">Whether the player's own side strikes. Then pale stripes and crosshairs mark an aim; all other strikes have the colour of danger and a warning.</param>
    public static SceneObject Threat(bool isOwn)
    {
        SceneObject mark = new("Threat", typeof(MeshFilter), typeof(MeshRenderer), typeof(StruckTile)), sign = new("Sign", typeof(MeshFilter), typeof(MeshRenderer), typeof(FacingPlayer));
        // The mark is drawn over the light of the unit on the tile, so that it is seen there as plainly as on an empty tile.
        (mark.Get<MeshFilter>()!.SharedMesh, mark.Get<MeshRenderer>()!.SharedMaterial, mark.Get<MeshRenderer>()!.SortingOrder) = (Struck(isOwn, true, 0), Materials.Mark, 1);
        (mark.Get<StruckTile>()!.IsOwn, mark.Get<StruckTile>()!.Sign) = (isOwn, sign.Get<FacingPlayer>()!);
        sign.Transform.SetParent(mark.Transform, false);
        // The sign lies above the planks of a bridge.
        (sign.Transform.LocalPosition, sign.Transform.LocalScale) = (new(0, 0.2f, 0), new(isOwn ? 0.5f : 0.58f));
        (sign.Get<MeshFilter>()!.SharedMesh, sign.Get<MeshRenderer>()!.SharedMaterial, sign.Get<MeshRenderer>()!.SortingOrder) = ((isOwn ? _sign : _warning).Value, Materials.Mark, 2);
        return mark;
    }

    /// <summary>Returns the part of an area to be struck that lies on one tile.</summary>
    /// <param name="open">Has a bit for each edge beyond which the area continues.</param>
    internal static Mesh Struck(bool isOwn, bool isFree, int open) => _struck.GetOrAdd((isOwn, isFree, open), static it =>
    {
        var (shape, up) = (new LightShape(), new Vector3(0, 0.06f, 0));
        if (it.IsFree) Hatch(shape, 2, up.Y, it.IsOwn ? _aim.WithAlpha(0.3f) : Palette.Danger.WithAlpha(0.36f));
        // The line lies outside the rim of a unit's tile, whose colour stays visible.
        Border(shape, up, it.IsOwn ? _aim : Palette.Danger, edge => (it.Open >> edge & 1) != 0, it.IsOwn ? 0.1f : 0.15f);
        return shape.Build("Struck");
    });

    /// <summary>Makes crosshairs: a ring with four strokes across it, and a dot in the middle.</summary>
    private static Mesh MakeAim()
    {
        LightShape sign = new();
        foreach (var (more, high, tone) in new[] { (0.11f, 0.07f, Palette.Ink), (0, 0.09f, _aim) })
        {
            var up = new Vector3(0, high, 0);
            sign.Band(Round(0.72f + more), Round(0.54f - more), tone, tone);
            sign.Fill(Round(0.16f + more), up, tone, tone);
            for (var i = 0; i < 4; i++)
            {
                Vector3 along = Corner(i * 1.5f), across = Corner(i * 1.5f + 1.5f) * (0.1f + more), from = up + along * (0.4f - more), to = up + along * (1 + more);
                sign.Quad(from - across, to - across, to + across, from + across, tone, tone);
            }

            Vector3[] Round(float radius) => [.. Enumerable.Range(0, 24).Select(k => up + Corner(k / 4f) * radius)];
        }
        return sign.Build("Aim");
    }

    private static Mesh MakeWarning()
    {
        LightShape sign = new();
        foreach (var (size, round, high, tone) in new[] { (0.78f, 0.2f, 0.07f, Palette.Ink), (0.62f, 0.12f, 0.08f, Palette.Gold) })
        {
            Vector3 middle = new(0, high, -0.2f);
            sign.Fill([.. Enumerable.Range(0, 12).Select(i => middle + At(90 - i / 4 * 120, size - round) + At(90 - i / 4 * 120 + 60 - i % 4 * 40, round))], middle, tone, tone);
        }
        Stroke(0.18f, -0.2f, 0.09f, 0.06f);
        Stroke(-0.3f, -0.43f, 0.07f, 0.07f);
        return sign.Build("Warning");

        void Stroke(float from, float to, float wide, float narrow) =>
            sign.Quad(new(-wide, 0.09f, from), new(wide, 0.09f, from), new(narrow, 0.09f, to), new(-narrow, 0.09f, to), Palette.Ink, Palette.Ink);
        static Vector3 At(float degrees, float far) => MathF.SinCos(degrees * MathF.PI / 180) is var (sin, cos) ? new Vector3(cos, 0, sin) * far : default;
    }

    /// <summary>Makes the end of an area: a line along the edge ahead and the one to its left.</summary>
    public static SceneObject End(Color color)
    {
        var line = new LightShape();
        foreach (var (outer, inner, tone) in new[] { (2f, 1.9f, Palette.Ink), (1.9f, 1.62f, color) }) line.Band(Edges(outer), Edges(inner), tone, tone, false);
        return Make("End", line, null);

        static Vector3[] Edges(float radius) => [.. Enumerable.Range(1, 3).Select(i => Corner(i) * radius + new Vector3(0, 0.06f, 0))];
    }

    /// <summary>Makes a sight around a unit's feet: four thin arcs with a stroke inwards. Amber is seen on the tiles of both sides, but not as loud as white. It stays within its own tile.</summary>
    public static SceneObject Sight()
    {
        SceneObject sight = new("Sight", typeof(MeshFilter), typeof(MeshRenderer));
        sight.Get<MeshFilter>()!.SharedMesh = _sight.Value;
        sight.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return sight;
    }

    private static Mesh MakeSight()
    {
        const int steps = 8;
        LightShape body = new();
        foreach (var (tone, more, high) in new[] { (Palette.Ink.WithAlpha(0.4f), 0.04f, 0.06f), (Color.Rgb(0xFFB05A), 0, 0.07f) })
        {
            var up = new Vector3(0, high, 0);
            for (var i = 0; i < 4; i++)
            {
                var middle = i * 90f;
                Vector3[] Arc(float radius) => [.. Enumerable.Range(0, steps + 1).Select(k => up + At(middle - 32 - more * 20 + (64 + more * 40) * k / steps, radius))];
                body.Band(Arc(1.56f + more), Arc(1.43f - more), tone, tone, false);
                body.Band([up + At(middle - 3 - more * 36, 1.45f), up + At(middle + 3 + more * 36, 1.45f)], [up + At(middle - 3.5f - more * 45, 1.12f - more), up + At(middle + 3.5f + more * 45, 1.12f - more)], tone, tone,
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
        const float unit = 0.27f, step = 3.4f, share = 0.7f;
        LightShape shape = new();
        var digits = $"{number}";
        foreach (var (color, half) in new[] { (Palette.Ink, 0.2f), (Color.White, 0.09f) })
            for (var i = 0; i < digits.Length; i++)
                foreach (var stroke in _digits[digits[i] - '0'])
                {
                    var middle = 1 + step * (digits.Length - 1) / 2;
                    var places = stroke.Split(' ');
                    Vector3[] corners = [.. places.Select(it => new Vector3(it[0] - '0' + step * i - middle, 0, it[1] - '0' - 2) * unit)];
                    corners = Round(corners, places);
                    for (var k = 1; k < corners.Length; k++) Stroke(corners[k - 1], corners[k], half, color);
                }
        return shape.Build("Number");

        static Vector3[] Round(Vector3[] corners, string[] places)
        {
            const float cut = 0.17f;
            var isClosed = corners[0] == corners[^1];
            List<Vector3> path = isClosed ? [] : [corners[0]];
            for (var k = isClosed ? 0 : 1; k < corners.Length - 1; k++)
            {
                if (places[k].EndsWith('.'))
                {
                    path.Add(corners[k]);
                    continue;
                }
                var (at, before, after) = (corners[k], corners[k > 0 ? k - 1 : ^2], corners[k + 1]);
                Vector3 from = at + Vector3.Normalize(before - at) * cut, to = at + Vector3.Normalize(after - at) * cut;
                path.AddRange([from, (from + to + 2 * at) / 4, to]);
            }
            path.Add(isClosed ? path[0] : corners[^1]);
            return [.. path];
        }

        // The strokes overlap, so that corners are closed.
        void Stroke(Vector3 from, Vector3 to, float half, Color color)
        {
            var along = Vector3.Normalize(to - from) * half;
            Vector3 across = new(-along.Z, 0, along.X);
            shape.Quad(from - along * share - across, to + along * share - across, to + along * share + across, from - along * share + across, color, color);
        }
    }

    /// <summary>Marks several tiles as one area: a quiet fill on each, and one bright line around all of them. Columns and rows are those of the board.</summary>
    public static SceneObject Range(IReadOnlyCollection<(int Column, int Row)> tiles, string meaning)
    {
        var (color, body, all) = (Meaning(meaning), new LightShape(), tiles.ToHashSet());
        foreach (var (column, row) in tiles)
            Part(body, TileArt.At(column, row, 0.03f), color, edge => all.Contains(Neighbour(column, row, edge)));
        return Make(meaning, body, null);
    }

    /// <summary>Returns the parts of a range for single tiles. Each bit of an index stands for an edge beyond which the range continues.</summary>
    /// <param name="isOnSnow">Whether the lines and the fill are deeper, as pale ones would not be seen on snow.</param>
    public static Mesh[] RangeParts(string meaning, bool isOnSnow = false) => [.. Enumerable.Range(0, 1 << 6).Select(open =>
    {
        LightShape part = new();
        Part(part, new(0, 0.03f, 0), Meaning(meaning), edge => (open >> edge & 1) != 0, isOnSnow);
        return part.Build(meaning);
    })];

    /// <summary>
    /// Returns the parts of an area with one line around it, so that the ground and other marks can still be seen; the indices are those of <see cref="RangeParts"/>. The area has only a light tint, because a single enemy often reaches most of the board.
    /// </summary>
    /// <param name="isFilled">Whether the area is tinted. Otherwise the ground keeps its light.</param>
    public static Mesh[] BorderParts(string meaning, bool isFilled = true) => [.. Enumerable.Range(0, 1 << 6).Select(open =>
    {
        var (shape, color, up) = (new LightShape(), Meaning(meaning), new Vector3(0, 0.035f, 0));
        // The tint is redder than the line, or it would not be seen on sand.
        var shade = color.Mix(Palette.Enemy, 0.7f).WithAlpha(isFilled ? 0.07f : 0.03f);
        shape.Fill([.. Outline(2, 0).Select(p => up + p)], up, shade, shade);
        Border(shape, up, color, edge => (open >> edge & 1) != 0, 0.2f, shine: 0.3f);
        return shape.Build(meaning);
    })];

    /// <summary>
    /// Returns the border around a single tile in an area of <see cref="BorderParts"/>. The tile is not filled, so that the light of the unit on it still tells whether the unit can act.
    /// </summary>
    public static Mesh Rim(string meaning)
    {
        LightShape shape = new();
        Line(shape, 2, 0.035f, Meaning(meaning));
        return shape.Build(meaning);
    }

    /// <summary>Fills a tile with slanting stripes. Those of neighbours meet.</summary>
    private static void Hatch(LightShape shape, float radius, float height, Color color)
    {
        const float step = TileArt.Row / 4, half = step * 0.12f;
        // The stripes run from one corner to the opposite one, and end at the edges between the others.
        Vector3 along = Corner(1), across = Corner(2.5f), up = new(0, height, 0);
        for (var i = -2; i <= 2; i++)
        {
            Vector3 At(float away, int end) => up + across * away + along * (end * (radius - MathF.Abs(away) / MathF.Sqrt(3)));
            var (from, to) = (MathF.Max(i * step - half, -radius * Slope), MathF.Min(i * step + half, radius * Slope));
            if (from < to) shape.Quad(At(from, -1), At(from, 1), At(to, 1), At(to, -1), color, color);
        }
    }

    /// <summary>Adds a tile of a range: a breath of light that leaves the ground its colour, thin pale lines towards the other tiles, and a strong one where the range ends.</summary>
    private static void Part(LightShape body, Vector3 at, Color color, Func<int, bool> goesOn, bool isOnSnow = false)
    {
        // The thin lines cover the gaps between the tiles, which would be a second line beside each.
        const float seam = 0.06f;
        var deep = color.Mix(Palette.Own, 0.5f);
        var (light, thin, line) = isOnSnow ? (deep.WithAlpha(0.22f), deep.WithAlpha(0.7f), color.Mix(Palette.Own, 0.3f)) : (color.Light(0.65f).WithAlpha(0.15f), color.Light(0.5f).WithAlpha(0.75f), color.Light(0.3f));
        body.Fill([.. Outline(2, 0).Select(p => at + p)], at, light, light);
        var above = at + new Vector3(0, 0.003f, 0);
        for (var i = 0; i < 6; i++)
        {
            if (!goesOn(i)) continue;
            Vector3[] Along(float inwards) => [above + Corner(i) * (2 - inwards / Slope), above + Corner(i + 1) * (2 - inwards / Slope)];
            body.Band(Along(0), Along(seam), thin, thin, false);
            body.Band(Along(seam), Along(seam + Soft), thin, thin.WithAlpha(0), false);
        }
        Border(body, at + new Vector3(0, 0.005f, 0), line, goesOn, 0.2f, shine: 0.55f);
    }

    /// <summary>Adds the line around an area along the edges of one of its tiles. The lines of neighbours meet.</summary>
    /// <param name="shine">How strongly the line shines on the ground within the area.</param>
    private static void Border(LightShape shape, Vector3 at, Color color, Func<int, bool> goesOn, float width, float shine = 0)
    {
        for (var i = 0; i < 6; i++)
        {
            if (goesOn(i)) continue;
            if (shine > 0) shape.Band(Along(i, width), Along(i, width + 0.4f), color.WithAlpha(shine), color.WithAlpha(0), false);
            Line(shape, inwards => Along(i, inwards), color, width, false);
        }

        Vector3[] Along(int edge, float inwards)
        {
            var path = new Vector3[6];
            for (var k = 0; k < path.Length; k++)
            {
                var (corner, way) = k < 3 ? (edge, -1) : (edge + 1, 1);
                // Where the area goes on, its line turns at the edge between the two tiles.
                path[k] = at + (goesOn((k < 3 ? edge + 5 : edge + 1) % 6) ? Corner(corner) * 2 + (Corner(corner + way) - Corner(corner)) * (inwards / Slope) : Bend(2, inwards, corner, (k < 3 ? k : k - 5) * 0.25f));
            }
            return path;
        }
    }

    /// <summary>Returns the tile beyond an edge, which runs from the corner of the same number to the next one.</summary>
    public static (int Column, int Row) Neighbour(int column, int row, int edge) => edge switch
    {
        0 => (column + 1, row + (column & 1)), 1 => (column, row + 1), 2 => (column - 1, row + (column & 1)), 3 => (column - 1, row - 1 + (column & 1)), 4 => (column, row - 1), _ => (column + 1, row - 1 + (column & 1)),
    };

    /// <summary>Makes the ring that tells a unit's side.</summary>
    public static SceneObject SideRing(bool own)
    {
        SceneObject ring = new(own ? "Ring of own unit" : "Ring of enemy");
        ring.AddPart(Ring(own ? Palette.Own : Palette.Enemy), Materials.Mark, "Body");
        return ring;
    }

    /// <summary>Returns the plate below a unit: a clear rim in the colour of its side, and within it a tint through which grass, planks or snow are seen.</summary>
    /// <param name="isInAir">Whether it is for a unit that floats. A dark spot in the middle shows where it is.</param>
    /// <param name="isOnPlanks">Whether it is for a bridge, which has to be seen below the unit.</param>
    public static Mesh Ring(Color side, bool isInAir = false, bool isOnPlanks = false)
    {
        const float high = 0.05f;
        var ring = new LightShape();
        if (isOnPlanks)
        {
            Glow(ring, SideRadius, high, side, 0.22f, 0);
            Edge(ring, high, side);
            return ring.Build("Ring on planks");
        }
        // Dark boots stand out from a light plate.
        Glow(ring, SideRadius, high, side.Light(0.3f), 0.4f, 0.5f);
        if (isInAir) ring.Glow(new(0, high, 0), new(1.15f, 0, 0), new(0, 0, 1.15f), Palette.Ink.WithAlpha(0.36f));
        Edge(ring, high, side);
        return ring.Build("Ring");
    }

    /// <summary>Adds the rim of a side's tile. It has no dark line around it, which would join neighbours to one lump.</summary>
    internal static void Edge(LightShape shape, float height, Color color)
    {
        var dark = color.Dark(0.55f);
        Vector3[] At(float inwards) => Rounded(SideRadius, inwards, height);
        Vector3[] outer = At(0), from = At(Soft), to = At(SideRim - Soft);
        shape.Band(At(-Soft), outer, dark.WithAlpha(0), dark.WithAlpha(0.7f));
        shape.Band(outer, from, dark.WithAlpha(0.7f), color);
        shape.Band(from, to, color, color);
        shape.Band(to, At(SideRim), color, color.WithAlpha(0.5f));
    }

    /// <summary>The part of a unit's white mark that lies within the rim of its side.</summary>
    internal const string InnerLight = "Inner light";

    /// <summary>Makes a white mark for a unit's tile: a bright rim with soft light around it, and a veil within it for whoever can be aimed at. Neither hides the colours of the figure.</summary>
    public static SceneObject Halo()
    {
        const float high = 0.03f;
        var (rim, light, veil) = (new LightShape(), new LightShape(), new LightShape());
        Shimmer(rim, high, Color.White);
        rim.Band(Rounded(2, 0, high), Rounded(2, 0.06f, high), Color.White, Color.White);
        rim.Band(Rounded(2, 0.06f, high), Rounded(2, 0.06f + Soft, high), Color.White, Color.White.WithAlpha(0));
        // On snow only the light within the rim of the side is seen.
        light.Band(Rounded(SideRadius, SideRim, high), Rounded(SideRadius, SideRim + 0.06f, high), Color.White, Color.White);
        light.Band(Rounded(SideRadius, SideRim + 0.06f, high), Rounded(SideRadius, SideRim + 0.3f, high), Color.White.WithAlpha(0.6f), Color.White.WithAlpha(0));
        Glow(veil, 1.9f, high, Color.White, 0.7f, 0.4f);
        var halo = Make("Halo", rim, null);
        halo.AddPart(light.Build(InnerLight), Materials.Mark, InnerLight);
        halo.AddPart(veil.Build("Veil"), Materials.Mark, "Veil");
        return halo;
    }

    /// <summary>Adds soft light on the ground around a tile.</summary>
    private static void Shimmer(LightShape shape, float height, Color color) =>
        shape.Band(Rounded(2.35f, 0, height), Rounded(2, 0, height), color.WithAlpha(0), color.WithAlpha(0.6f));

    /// <summary>Makes the mark of the chosen unit: a golden frame, and soft light on the ground.</summary>
    public static SceneObject Chosen()
    {
        var (gold, frame, glow) = (Palette.Gold, new LightShape(), new LightShape());
        const float high = 0.07f;
        Shimmer(frame, high, gold);
        // The rim of the side is seen within the frame.
        Line(frame, 2.04f, high, gold.Light(0.1f), 1.2f * Width);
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
        var (tint, off, chosen, isAim) = (Shader.Id("_Color"), Is("Reset") || Is("Hide"), Is("Selected"), !Is("Select") && !Is("Usable") && !Is("Inspect"));
        // A unit's tile has the colour of its side already, so that its rim has to be nearly white, and stay so.
        var (color, rim, full) = (Meaning(name).Light(0.15f), Meaning(name).Light(0.75f), Meaning(name));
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
                    var (isChosen, isVeil) = (part.SceneObject.Name == "Chosen", part.SceneObject.Name == "Veil");
                    foreach (var renderer in part.GetInChildren<MeshRenderer>())
                    {
                        renderer.Enabled = !off && (!hasChosen || isChosen == chosen) && (isAim || !isVeil);
                        // The chosen one's gold must not turn pale.
                        renderer.Block[tint] = isChosen ? Color.White.WithAlpha(0.95f + 0.05f * wave) : isVeil ? full.WithAlpha(0.8f + 0.2f * wave)
                            : hasChosen ? rim.WithAlpha(0.88f + 0.12f * wave) : color.WithAlpha((0.8f + 0.2f * wave) * strength);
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

    private static void Line(LightShape shape, float radius, float height, Color color, float width = Width) => Line(shape, inwards => Rounded(radius, inwards, height), color, width, true);

    /// <summary>Adds a line with soft borders. A dark line around it lets it be seen on ground of its own colour.</summary>
    /// <param name="path">Returns the edge along which the line runs, moved inwards.</param>
    private static void Line(LightShape shape, Func<float, Vector3[]> path, Color color, float width, bool isClosed)
    {
        Vector3[] outer = path(0), from = path(Soft), to = path(width - Soft), inner = path(width);
        var edge = path(-0.07f);
        shape.Band(path(-0.11f), edge, Palette.Ink.WithAlpha(0), Palette.Ink.WithAlpha(0.8f), isClosed);
        shape.Band(edge, outer, Palette.Ink.WithAlpha(0.8f), Palette.Ink.WithAlpha(0.8f), isClosed);
        shape.Band(outer, from, color.Dark(0.5f).WithAlpha(0.8f), color, isClosed);
        shape.Band(from, to, color, color, isClosed);
        shape.Band(to, inner, color, color.WithAlpha(0.3f), isClosed);
    }

    /// <summary>Returns an outline with round corners, moved inwards.</summary>
    private static Vector3[] Rounded(float radius, float inwards, float height) =>
        [.. Enumerable.Range(0, 24).Select(i => Bend(radius, inwards, i / 4, i % 4 / 3f - 0.5f) + new Vector3(0, height, 0))];

    /// <summary>Returns a point of a round corner.</summary>
    /// <param name="turn">From -0.5 at the beginning of the corner to 0.5 at its end.</param>
    private static Vector3 Bend(float radius, float inwards, int corner, float turn)
    {
        var bend = MathF.Max(0.4f - inwards, 0.02f);
        return Corner(corner) * (radius - (inwards + bend) / Slope) + Corner(corner + turn) * bend;
    }

    private static Vector3 Corner(float i) => new(MathF.Cos(i * MathF.PI / 3), 0, MathF.Sin(i * MathF.PI / 3));
    private static Vector3[] Outline(float radius, float height) => [.. Enumerable.Range(0, 6).Select(i => Corner(i) * radius + new Vector3(0, height, 0))];

    private static SceneObject Make(string name, LightShape body, LightShape? glow)
    {
        var mark = new SceneObject(name);
        mark.AddPart(body.Build(name), Materials.Mark, "Body");
        if (glow != null) mark.AddPart(glow.Build(name), Materials.Glow, "Glow");
        return mark;
    }
}

/// <summary>Turns a sign on the ground, so that the player sees it upright. The camera stands at one of the board's four sides.</summary>
internal sealed class FacingPlayer : Behaviour
{
    private float? _turn;

    /// <summary>Whether somebody covers the sign, who shows it himself; null if nobody does.</summary>
    internal Func<bool>? IsCovered { get; set; }

    /// <summary>Whether this is the sign that stands for all tiles around it.</summary>
    internal bool IsForArea { get; set; }

    protected override void OnEnabled() => _turn = null;

    protected override void OnFrame()
    {
        Get<MeshRenderer>()!.Enabled = IsForArea && IsCovered?.Invoke() != true;
        if (Camera.Main is not { } camera) return;
        var turn = MathF.Round(camera.Transform.Angles.Y / 90) * 90;
        if (_turn == turn) return;
        (_turn, Transform.Rotation) = (turn, Turn.About(Vector3.UnitY, turn));
    }
}
