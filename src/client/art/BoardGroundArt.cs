using Engine;

namespace Art;

/// <summary>
/// Makes one piece of land of a board's tiles: groups of them have a second ground, with a fringe where both meet, small things lie about, and hills throw a shade. All of it is in the layer that stands still.
/// </summary>
internal static class BoardGroundArt
{
    /// <summary>In a plan: a tile on which nothing is painted, such as water. All others are told by their height.</summary>
    internal const char Bare = '-';

    /// <summary>In a plan: a tile on the plain with rocks, which throw a shade.</summary>
    internal const char Rocks = '.';

    /// <summary>In a plan: a tile on the plain with a low wall, which throws a shade.</summary>
    internal const char Wall = ',';

    /// <summary>The number of parts into which the radius of a tile is divided, and how high the paint lies over it.</summary>
    private const int Parts = 6;
    private const float Over = 0.025f, Reach = TileArt.Radius;

    /// <summary>How far the shade reaches from a hill: farther than its top hides of the ground behind it.</summary>
    private const float Shade = 1.5f;

    /// <summary>The second ground covers up to this part of a board, in groups of so many tiles.</summary>
    private const float Share = 0.3f;
    private const int Fewest = 4, Most = 8;

    /// <summary>How far light from the side throws the shade of a hill, for each unit of its height.</summary>
    private static readonly Vector2 _cast = new(0.95f, 0.8f);

    /// <summary>The light on the paler tiles.</summary>
    private static readonly Color _sun = Color.Rgb(0xFFF0D0);

    /// <summary>What lies thinly over a board in large patches. As the one is nearly white and the other nearly black, the colours below stay clean.</summary>
    private static readonly Color _warm = Color.Rgb(0xFFE8A0), _moon = Color.Rgb(0xD4E4FF), _cool = Color.Rgb(0x2A1E58);

    /// <summary>What covers the ground around a theme's boards in patches, and how strongly.</summary>
    internal sealed record Coat(Color Growth, float Thick, Color Drift, float Deep, Color Path, float Worn);

    internal static Coat Of(string theme) => theme.ToLowerInvariant() switch
    {
        "temperate" => new(Color.Rgb(0x2F5E24), 0.34f, Color.Rgb(0xE8DC8A), 0.26f, Color.Rgb(0xD8BE84), 0.45f),
        "arctic" => new(Color.Rgb(0x56667A), 0.20f, Color.Rgb(0xF0F2F6), 0.34f, Color.Rgb(0x5C6A7C), 0.20f),
        "voyamere" => new(Color.Rgb(0x1E7C86), 0.34f, Color.Rgb(0xC8B4F6), 0.20f, Color.Rgb(0xC8B0EA), 0.36f),
        "mars" => new(Color.Rgb(0x6E4038), 0.20f, Color.Rgb(0xE8B890), 0.20f, Color.Rgb(0xE8C0A4), 0.34f),
        _ => new(Color.Rgb(0x7A7A2C), 0.30f, Color.Rgb(0xFFF0C8), 0.34f, Color.Rgb(0xFFF2D0), 0.5f),
    };

    /// <summary>Returns the colours of what lies flat on trodden ground: leaves, or mushrooms that glow at night.</summary>
    private static (bool IsGlowing, Color[] Colors) Fallen(string theme) => theme.ToLowerInvariant() switch
    {
        "voyamere" => (true, [Color.Rgb(0x7CE6DC), Color.Rgb(0xB4A4F4)]),
        "arctic" => (false, [Color.Rgb(0x8C7C7C), Color.Rgb(0x7088A0)]),
        "mars" => (false, [Color.Rgb(0x94503A), Color.Rgb(0x9A8C44)]),
        _ => (false, [Color.Rgb(0xB8642E), Color.Rgb(0xC88C30), Color.Rgb(0x8C8C3C)]),
    };

    /// <summary>Returns the tiles with the second ground: calm groups with the first one between them. They are numbered as on the board, whose first column is land.</summary>
    internal static HashSet<(int Column, int Row)> Second(int seed, string[] plan)
    {
        var dice = new Random(seed);
        (int Column, int Row)[] free = [.. from column in Enumerable.Range(1, plan.Length) from row in Enumerable.Range(0, plan[0].Length) where IsPlain(plan, column, row) select (column, row)];
        var left = (int)(plan.Length * plan[0].Length * Share);
        HashSet<(int Column, int Row)> all = [];
        for (var tries = 0; tries < 30 && left >= Fewest && free.Length > 0; tries++)
        {
            // Groups lie well apart.
            var start = dice.GetItems(free, 6).MaxBy(tile => all.Select(other => Vector3.Distance(TileArt.At(tile.Column, tile.Row), TileArt.At(other.Column, other.Row))).DefaultIfEmpty().Min());
            if (!IsFree(start)) continue;
            HashSet<(int, int)> group = [start];
            for (var size = Math.Min(left, dice.Next(Fewest, Most + 1)); group.Count < size;)
            {
                // Tiles with many neighbours in the group come first, so that it becomes no stripe.
                var next = group.SelectMany(Around).Distinct().Where(tile => !group.Contains(tile) && IsPlain(plan, tile.Column, tile.Row) && IsFree(tile)).ToArray();
                if (next.Length == 0) break;
                group.Add(next.MaxBy(tile => Around(tile).Count(group.Contains) + dice.NextSingle() * 1.2f));
            }
            if (group.Count < Fewest) continue;
            all.UnionWith(group);
            left -= group.Count;
        }
        return all;

        bool IsFree((int, int) tile) => !all.Contains(tile) && !Around(tile).Any(all.Contains);
        static IEnumerable<(int Column, int Row)> Around((int Column, int Row) tile) => Enumerable.Range(0, 6).Select(edge => MarkArt.Neighbour(tile.Column, tile.Row, edge));
    }

    private static bool IsPlain(string[] plan, int column, int row) => plan.ElementAtOrDefault(column - 1)?.ElementAtOrDefault(row) is '0' or Rocks or Wall;

    private static (string Of, Task<(Mesh Paint, Mesh? Litter)> Made)? _next;

    /// <summary>Starts to make the ground of a board on another core.</summary>
    internal static void Prepare(string board) => _next = (board, Task.Run(() => Bake(board)));

    /// <param name="board">The theme, a number that draws the patches with the arrangement around the board after an @, and for each column the tiles of its rows, by height or <see cref="Bare"/>, with slashes between them.</param>
    internal static SceneObject Make(string board)
    {
        var (paint, litter) = _next is { } next && next.Of == board ? next.Made.GetAwaiter().GetResult() : Bake(board);
        _next = null;
        var whole = new SceneObject("Paint");
        whole.AddPart(paint, Materials.Paint, "Paint");
        if (litter != null) whole.AddPart(litter, Materials.Ground, "Litter");
        return whole;
    }

    private static (Mesh, Mesh?) Bake(string board)
    {
        if (board.Split('/') is not [var theme, var number, .. var plan]) throw new ArgumentException($"This is no plan of a board: {board}");
        if (number.Split('@') is not [var drawn, var arrangement]) throw new ArgumentException($"This is no place of a board: {number}");
        var seed = int.Parse(drawn);
        return (Shading(theme, seed, plan, TraceOf(theme, int.Parse(arrangement))), Litter(theme, seed, plan) is { Empty: false } litter ? litter.Bake("Litter", ownShade: _ => 1) : null);
    }

    /// <summary>What lies flat on a board and tells where it is.</summary>
    private enum Trace { Slabs, Shells, Ears, Needles, Ruts, Shards }

    private static Trace TraceOf(string theme, int arrangement) => SurroundingsArt.PlaceOf(arrangement) switch
    {
        Place.Town => Trace.Slabs,
        Place.Causeway when SurroundingsArt.IsWalled(arrangement) => Trace.Slabs,
        _ when Land.Get(theme).HasSnow => Trace.Ruts,
        Place.Causeway => Trace.Shells,
        Place.Plain => Trace.Ears,
        Place.Forest => Trace.Needles,
        _ => Trace.Shards,
    };

    private static bool IsFirstOver(string theme) => theme.ToLowerInvariant() is "arctic" or "temperate";

    /// <summary>Returns how far the upper ground reaches over the edge of its tiles at a place.</summary>
    private static float Reaches(Vector3 at, int seed) =>
        0.03f + 0.3f * Soft(Maths.Perlin(at.X * 0.83f + seed % 97, at.Z * 0.83f) * 2.4f - 0.7f) + 0.16f * Soft(Maths.Perlin(at.X * 2.3f, at.Z * 2.3f + seed % 89) * 2.4f - 0.7f);

    /// <summary>Returns how worn the ground is at a place.</summary>
    private static float Wear(Vector2 at, int seed) => Maths.Perlin(at.X * 0.23f + seed % 61, at.Y * 0.23f + 40);

    /// <summary>Builds the small things on the ground: plants where it is green, and grass at the foot of hills. All of it lies near the rim of a tile, where nobody stands.</summary>
    private static Solid Litter(string theme, int seed, string[] plan)
    {
        var (litter, dice, second, below, over) = (new Solid(), new Random(seed), Second(seed, plan), Land.OfBoard(theme), Land.OfBoard(theme, isSecond: true));
        // Grass and snow lie over what is below them, wherever they are the first ground.
        var isFirstOver = IsFirstOver(theme);
        if (isFirstOver) (below, over) = (over, below);
        for (var column = 1; column <= plan.Length; column++)
            for (var row = 0; row < plan[0].Length; row++)
            {
                var (kind, draw, turn) = (plan[column - 1][row], dice.Next(12), dice.NextSingle() * 6);
                if (kind is Bare) continue;
                var middle = TileArt.At(column, row, Math.Max(0, kind - '0'));
                var isOver = second.Contains((column, row)) != isFirstOver;
                for (var edge = 0; edge < 6; edge++)
                {
                    var (c, r) = MarkArt.Neighbour(column, row, edge);
                    if (isOver && IsBorder(column, row, edge)) Fringe(column, row, middle, edge);
                    if (kind == '0' && plan.ElementAtOrDefault(c - 1)?.ElementAtOrDefault(r) > '0' && dice.Next(5) > 2) AtFoot(middle, edge);
                }
                if (kind is Rocks) continue;
                if (kind > '0')
                {
                    OnTop(middle, draw, turn);
                    continue;
                }
                var heart = middle + TileArt.Corner(turn) * 1.2f;
                // Most tiles stay empty: a few large clumps are calmer than one on each.
                if (isOver && !below.HasSnow)
                {
                    if (draw % 3 == 0) Grass(heart, 0.9f);
                    else if (draw % 3 == 1) Flower(heart);
                }
                else if (isOver && draw is 4 or 7) Grass(heart, 0.7f);
                else if (isOver && draw is 5 or 6) Steps(heart);
            }
        return litter;

        // The upper ground reaches over the edge of its tile in one uneven line, which runs on around the whole patch. Its lip is darker grass, or snow in the light.
        void Fringe(int column, int row, Vector3 middle, int edge)
        {
            const int steps = 14;
            var (from, to, outwards) = (TileArt.Corner(edge), TileArt.Corner(edge + 1), TileArt.Corner(edge + 0.5f));
            // At both ends it meets the line of the next edge, which may belong to another tile.
            var (first, last) = (IsBorder(column, row, edge + 5) ? from : from - TileArt.Corner(edge - 1), IsBorder(column, row, edge + 1) ? to : to - TileArt.Corner(edge + 2));
            Vector3[] Line(float more, float inwards = 0) => [.. Enumerable.Range(0, steps + 1).Select(i =>
            {
                var (part, at) = (i / (float)steps, middle + Vector3.Lerp(from, to, i / (float)steps) * TileArt.Radius);
                var way = part < 0.5f ? Vector3.Lerp(first, outwards, Soft(part * 3)) : Vector3.Lerp(last, outwards, Soft((1 - part) * 3));
                return at + way * (inwards > 0 ? -inwards : MathF.Max(0, Reaches(at, seed) + more)) + new Vector3(0, 0.014f, 0);
            })];
            var isSnow = below.HasSnow;
            Color lip = isSnow ? over.Top.Light(0.22f) : over.Top.Mix(over.Leaf, 0.35f).Dark(0.06f);
            litter.Strip(new(below.Top.Dark(isSnow ? 0.14f : 0.24f), 0), Line(0.07f), Line(0));
            litter.Strip(new(lip, 0), Line(0), Line(-0.1f));
            litter.Strip(new(over.Top, 0), Line(-0.1f), Line(0, 0.1f));
            // Here and there a tuft grows on it.
            if (!isSnow && dice.Next(5) < 2 && 0.2f + dice.NextSingle() * 0.6f is var along) Grass(middle + Vector3.Lerp(from, to, along) * TileArt.Radius + outwards * 0.06f + new Vector3(0, 0.02f, 0), 0.7f);
        }

        bool IsBorder(int column, int row, int edge) =>
            MarkArt.Neighbour(column, row, edge % 6) is var next && IsPlain(plan, column, row) && IsPlain(plan, next.Column, next.Row) && second.Contains((column, row)) != second.Contains(next);

        void OnTop(Vector3 middle, int draw, float turn)
        {
            if (draw is 1 or 7 or 8) Grass(middle + TileArt.Corner(turn) * 0.95f, 0.8f);
        }

        void AtFoot(Vector3 middle, int edge)
        {
            var (outwards, along) = (TileArt.Corner(edge + 0.5f), TileArt.Corner(edge + 2));
            Grass(middle + outwards * (TileArt.Row / 2 - 0.24f) + along * (dice.NextSingle() - 0.5f), 0.6f);
        }

        // Some animal has crossed the tile's rim.
        void Steps(Vector3 at)
        {
            for (var i = 0; i < 4; i++) litter.Ball(new(over.Top.Mix(over.Side, 0.45f), 0), at + new Vector3(i % 2 * 0.2f - 0.1f, 0, i * 0.3f - 0.45f), 0.07f, 0.02f, 0.11f, 8);
        }

        void Flower(Vector3 at)
        {
            for (var i = 0; i < 5; i++) litter.Ball(new(Color.Rgb(0xF0DCC8), 0), at + TileArt.Corner(i * 1.2f) * 0.17f, 0.11f, 0.02f, 0.11f, 6);
            litter.Ball(new(Color.Rgb(0xE8A838), 0), at, 0.1f, 0.05f, 0.1f, 6);
        }

        // A few broad blades are calmer than many thin ones.
        void Grass(Vector3 heart, float size)
        {
            using var flat = litter.In(TileArt.Lying(heart.Y));
            Paint blade = new(over.Leaf.Mix(over.Top, 0.3f).Dark(0.15f), 0);
            for (var i = -2; i <= 2; i++)
            {
                var (aside, high) = MathF.SinCos(i * 0.42f + (dice.NextSingle() - 0.5f) * 0.2f);
                litter.Horn(blade, 0.085f * size, 0.01f, heart + new Vector3(0, 0, i * 0.05f) * size, heart + new Vector3(0, high * 0.4f, aside * 0.3f) * size, heart + new Vector3(0, high * 0.72f, aside * 0.8f) * size);
            }
        }
    }

    private static Mesh Shading(string theme, int seed, string[] plan, Trace trace)
    {
        var (dice, second) = (new Random(seed), Second(seed, plan));
        // On snow strong patches would look like glare and dirt.
        var (light, most) = theme.ToLowerInvariant() switch { "arctic" => (Color.White, 0.4f), "voyamere" => (_moon, 1), _ => (_warm, 1) };
        var (land, board, isFirstOver, (isGlowing, fallen)) = (Land.Get(theme), Land.OfBoard(theme), IsFirstOver(theme), Fallen(theme));
        var earth = land.Side;
        var line = earth.Dark(0.3f);
        List<Vector2> rocks = [], walls = [];
        List<(Vector2 At, float High)> raised = [];
        for (var column = 0; column < plan.Length; column++)
            for (var row = 0; row < plan[column].Length; row++)
                if (plan[column][row] is > '0' and var high) raised.Add((Flat(TileArt.At(column + 1, row)), high - '0'));
                else if (plan[column][row] == Rocks) rocks.Add(Flat(TileArt.At(column + 1, row)));
                else if (plan[column][row] == Wall) walls.AddRange(Enumerable.Range(0, 8).Select(i => Flat(TileArt.At(column + 1, row) + Vector3.Lerp(TileArt.Corner(2 + i / 4), TileArt.Corner(3 + i / 4), i % 4 / 3f) * 1.5f) + _cast * 0.2f));
        List<Vector3> points = [];
        List<Color> colors = [];
        List<int> triangles = [];
        var grid = new int[Parts * 2 + 1, Parts * 2 + 1];
        for (var column = 0; column < plan.Length; column++)
            for (var row = 0; row < plan[column].Length; row++)
            {
                // Each tile is a little lighter or darker than the next.
                var tone = dice.NextSingle();
                if (plan[column][row] is Bare) continue;
                var high = Math.Max(0, plan[column][row] - '0');
                var at = TileArt.At(column + 1, row, high + Over);
                var ends = high > 0 ? Enumerable.Range(0, 6).Where(edge => MarkArt.Neighbour(column + 1, row, edge) is var next && !(plan.ElementAtOrDefault(next.Column - 1)?.ElementAtOrDefault(next.Row) - '0' >= high)).Select(edge => Flat(TileArt.Corner(edge + 0.5f))).ToArray() : [];
                bool[] round = [.. Enumerable.Range(0, 6).Select(edge => IsRound(column + 1, row, edge))];
                // On a hill the paint ends before the rim, and must not show where.
                float Inside(Vector2 from) => ends.Length == 0 ? 1 : ends.Min(way => Soft((TileArt.Row / 2 - Vector2.Dot(from, way) - 0.36f) / 0.6f));
                for (var i = -Parts; i <= Parts; i++)
                    for (var j = -Parts; j <= Parts; j++)
                    {
                        if (Math.Abs(i + j) > Parts) continue;
                        var point = at + (TileArt.Corner(0) * i + TileArt.Corner(1) * j) * (Reach / Parts);
                        grid[i + Parts, j + Parts] = points.Count;
                        points.Add(point);
                        var (calm, bend) = Bend(Flat(point - at), round);
                        var paint = Paint(Flat(point), high, (tone - 0.5f) * calm, bend);
                        colors.Add(paint.WithAlpha(paint.A * Inside(Flat(point - at))));
                    }
                for (var i = -Parts; i < Parts; i++)
                    for (var j = -Parts; j < Parts; j++)
                    {
                        if (Math.Abs(i + j + 1) > Parts) continue;
                        if (i + j >= -Parts) Add((i, j), (i + 1, j), (i, j + 1));
                        if (i + j + 2 <= Parts) Add((i + 1, j + 1), (i, j + 1), (i + 1, j));
                    }
            }
        (int Column, int Row, int High, Vector2 At)[] floor = [.. from column in Enumerable.Range(1, plan.Length) from row in Enumerable.Range(0, plan[0].Length) where FloorOf(column, row) >= 0 select (column, row, FloorOf(column, row), Flat(TileArt.At(column, row)))];
        Worn();
        var paved = trace == Trace.Slabs ? Paving() : [];
        if (trace is Trace.Ears or Trace.Ruts) Ruts();
        // Both tiles share a line, which has soft edges and is everywhere equally wide.
        for (var column = 1; column <= plan.Length; column++)
            for (var row = 0; row < plan[0].Length; row++)
                for (var edge = 0; edge < 6; edge++)
                    if (MarkArt.Neighbour(column, row, edge) is var next && IsPlain(plan, column, row) && (IsBare(next) || edge < 3 && IsPlain(plan, next.Column, next.Row) && second.Contains((column, row)) == second.Contains(next)))
                        Seam(column, row, edge);
        for (var column = 1; column <= plan.Length; column++)
            for (var row = 0; row < plan[0].Length; row++)
                if (plan[column - 1][row] is not Bare)
                {
                    Bevel(column, row);
                    if (FloorOf(column, row) >= 0) continue;
                    if (isFirstOver && land.HasSnow) Drifts(column, row);
                    else Blades(column, row);
                }
        Patches(paved);
        return new()
        {
            Name = "Paint", Vertices = [.. points], Colors = [.. colors], Triangles = [.. triangles], Uv = new Vector4[points.Count], Normals = [.. points.Select(_ => Vector3.UnitY)],
        };

        void Seam(int column, int row, int edge)
        {
            const float half = 0.015f, soft = 0.045f, strength = 0.55f;
            var (middle, from, to, outwards) = (TileArt.At(column, row, Over * 1.2f), TileArt.Corner(edge) * TileArt.Radius, TileArt.Corner(edge + 1) * TileArt.Radius, TileArt.Corner(edge + 0.5f));
            var along = (to - from) / TileArt.Radius;
            (from, to) = (from + along * Covered(column, row, edge + 5, middle + from), to - along * Covered(column, row, edge + 1, middle + to));
            foreach (var (away, alpha) in new[] { (-half - soft, 0), (-half, strength), (half, strength), (half + soft, 0) })
            {
                if (away > -half - soft) triangles.AddRange([points.Count - 2, points.Count - 1, points.Count + 1, points.Count - 2, points.Count + 1, points.Count]);
                points.AddRange([middle + from + outwards * away, middle + to + outwards * away]);
                colors.AddRange([line.WithAlpha(alpha), line.WithAlpha(alpha)]);
            }
        }

        // Where the upper ground reaches over the corner of three tiles, it hides the end of a line below it, and its own lines go on to its rim.
        float Covered(int column, int row, int beyond, Vector3 corner)
        {
            var third = MarkArt.Neighbour(column, row, beyond % 6);
            if (!IsPlain(plan, third.Column, third.Row) || second.Contains(third) == second.Contains((column, row))) return 0;
            var reaches = Reaches(corner, seed);
            return second.Contains(third) != isFirstOver ? reaches : 0.06f - reaches;
        }

        bool IsBare((int Column, int Row) tile) => plan.ElementAtOrDefault(tile.Column - 1)?.ElementAtOrDefault(tile.Row) is Bare;

        // Edges are round, except where another ground or a hill begins.
        bool IsRound(int column, int row, int edge) =>
            MarkArt.Neighbour(column, row, edge) is var next && IsPlain(plan, column, row)
            && (next.Column < 1 || next.Column > plan.Length || next.Row < 0 || next.Row >= plan[0].Length || IsBare(next) || IsPlain(plan, next.Column, next.Row) && second.Contains(next) == second.Contains((column, row)));

        // The whole top of a tile bends a little towards its round edges, and is lit as the sun meets it. Towards the others it becomes level and like its neighbour, so that no straight edge shows below the uneven one.
        static (float Calm, float Bend) Bend(Vector2 from, bool[] round)
        {
            const float wide = 0.9f;
            var (calm, bend, sum) = (1f, 0f, 0f);
            for (var edge = 0; edge < 6; edge++)
            {
                var outwards = Flat(TileArt.Corner(edge + 0.5f));
                var close = Math.Clamp(1 - (TileArt.Row / 2 - Vector2.Dot(from, outwards)) / wide, 0, 1);
                if (round[edge]) (bend, sum) = (bend - close * close * Vector2.Dot(outwards, Vector2.Normalize(_cast)), sum + close);
                else calm *= 1 - close;
            }
            return (calm, sum > 0 ? calm * bend / sum : 0);
        }

        // Along round edges runs a narrow light or shade.
        void Bevel(int column, int row)
        {
            var middle = TileArt.At(column, row, Over * 1.1f);
            for (var edge = 0; edge < 6; edge++)
            {
                if (!IsRound(column, row, edge)) continue;
                var (from, to) = (middle + TileArt.Corner(edge) * TileArt.Radius, middle + TileArt.Corner(edge + 1) * TileArt.Radius);
                var along = (to - from) / TileArt.Radius;
                Band(from + along * MathF.Max(0, Covered(column, row, edge + 5, from)), to - along * MathF.Max(0, Covered(column, row, edge + 1, to)), -TileArt.Corner(edge + 0.5f), 0.17f, 0.45f, 0.26f);
            }
        }

        // Draws the inner side of an edge, as the sun meets it. It becomes narrow towards both ends, so that no corner shows where another one begins.
        void Band(Vector3 from, Vector3 to, Vector3 inwards, float wide, float lit, float dim)
        {
            var sun = Vector2.Dot(Flat(inwards), Vector2.Normalize(_cast));
            var (color, end) = (sun > 0 ? light.WithAlpha(lit * sun) : line.WithAlpha(-dim * sun), (to - from) * 0.25f);
            Quad(from, to, to - end + inwards * wide, from + end + inwards * wide, color, color.WithAlpha(0));
        }

        void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color near, Color far)
        {
            var first = points.Count;
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            points.AddRange([a, b, c, d]);
            colors.AddRange([near, near, far, far]);
        }

        // Something large once stood or led here: of its floor a few patches are left, which pay no heed to the tiles and crumble into the ground around them.
        List<Vector2> Paving()
        {
            const float apart = 9, wide = 1.42f, deep = 1.12f;
            const int fewest = 6;
            var own = new Random(seed);
            // They lie where there is most room.
            var places = floor.OrderByDescending(tile => Enumerable.Range(0, 6).Count(edge => MarkArt.Neighbour(tile.Column, tile.Row, edge) is var next && FloorOf(next.Column, next.Row) == tile.High) + own.NextSingle()).ToArray();
            List<Vector2> hearts = [];
            var tries = 8;
            foreach (var (_, _, high, heart) in places)
            {
                if (hearts.Count == Math.Clamp(floor.Length / 12, 1, 3) || tries == 0) break;
                if (hearts.Any(other => Vector2.Distance(other, heart) < apart)) continue;
                tries--;
                List<(Vector2 At, List<Vector2> Shape, float Tone, float Strength, bool IsSunken)> stones = [];
                var (turn, size) = (own.NextSingle() * MathF.Tau, 2.3f + own.NextSingle() * 0.7f);
                var (sin, cos) = MathF.SinCos(turn);
                Vector2 along = new(cos, sin), across = new(-sin, cos);
                var shift = Enumerable.Range(0, 400).Select(_ => new Vector2(own.NextSingle() - 0.5f, own.NextSingle() - 0.5f) * 0.62f).ToArray();
                // The stones lie in rows, each of them nearest to its own middle.
                Vector2 Middle(int i, int j) => heart + along * ((i + (j & 1) * 0.5f + shift[(i + 10) * 20 + j + 10].X) * wide) + across * ((j + shift[(i + 10) * 20 + j + 10].Y) * deep);
                for (var i = -5; i <= 5; i++)
                    for (var j = -6; j <= 6; j++)
                    {
                        var (middle, draw, tone) = (Middle(i, j), own.NextSingle(), own.NextSingle());
                        var away = middle - heart;
                        // How much is left of the floor here: everything in the middle, nothing beyond the rim.
                        var left = 1.15f - new Vector2(Vector2.Dot(away, along) / 1.35f, Vector2.Dot(away, across)).Length() / size + (Maths.Perlin(middle.X * 0.5f + seed % 71, middle.Y * 0.5f + 3) - 0.5f) * 0.8f;
                        if (left < 0.08f || draw > 0.5f + left * 1.8f || draw < 0.05f || HighOf(middle) != high) continue;
                        List<Vector2> stone = [middle + new Vector2(-2, -2), middle + new Vector2(2, -2), middle + new Vector2(2, 2), middle + new Vector2(-2, 2)];
                        for (var k = -2; k <= 2; k++)
                            for (var l = -1; l <= 1; l++)
                                if ((k, l) != (0, 0) && Middle(i + k, j + l) is var other && Vector2.Normalize(other - middle) is var way) stone = Cut(stone, way, Vector2.Dot((middle + other) / 2, way) - 0.035f);
                        if (stone.Count < 3) continue;
                        // Their corners are worn off, and at the rim they lie loose.
                        var (whole, mid) = (Soft(left * 2.4f), Heart(stone));
                        stone = [.. stone.SelectMany((point, i) => new[] { Vector2.Lerp(point, stone[(i + stone.Count - 1) % stone.Count], 0.14f), Vector2.Lerp(point, stone[(i + 1) % stone.Count], 0.14f) }).Select(point => mid + (point - mid) * (0.8f + 0.2f * whole))];
                        if (stone.All(point => HighOf(point) == high)) stones.Add((mid, stone, tone, 0.45f + 0.55f * whole, draw < 0.05f + 0.1f * whole));
                    }
                // A few stones alone would look like a mark.
                stones = [.. stones.Where(stone => stones.Count(other => Vector2.DistanceSquared(other.At, stone.At) < 3.6f) > 2)];
                if (stones.Count < fewest) continue;
                hearts.Add(heart);
                foreach (var (_, shape, tone, strength, isSunken) in stones) Stone(shape, high + Over * 1.05f, tone, strength, isSunken);
            }
            return hearts;
        }

        // Smaller patches of bare earth, and of bare rock on hills, have clear edges, as if cut out of the growth.
        void Worn()
        {
            const int parts = 8;
            foreach (var (column, row, high, middle) in floor)
            {
                var ends = Enumerable.Range(0, 6).Where(edge => MarkArt.Neighbour(column, row, edge) is var next && FloorOf(next.Column, next.Row) != high).Select(edge => Flat(TileArt.Corner(edge + 0.5f))).ToArray();
                var color = high > 0 ? board.High.Light(0.1f).WithAlpha(0.28f) : earth.WithAlpha(0.06f * most);
                (Vector2 At, float Left) At(int i, int j)
                {
                    var from = Flat(TileArt.Corner(0) * i + TileArt.Corner(1) * j) * (Reach / parts);
                    var (at, room) = (middle + from, ends.Select(way => TileArt.Row / 2 - Vector2.Dot(from, way)).DefaultIfEmpty(9).Min());
                    return (at, Maths.Perlin(at.X * 0.33f + 17, at.Y * 0.33f + seed % 43) * 0.88f + Maths.Perlin(at.X * 1.1f + seed % 37, at.Y * 1.1f) * 0.12f - (high > 0 ? 0.52f : 0.56f) - MathF.Max(0, 1.1f - room) * 0.4f);
                }
                for (var i = -parts; i < parts; i++)
                    for (var j = -parts; j < parts; j++)
                    {
                        if (Math.Abs(i + j + 1) > parts) continue;
                        if (i + j >= -parts) Part(At(i, j), At(i + 1, j), At(i, j + 1));
                        if (i + j + 2 <= parts) Part(At(i + 1, j + 1), At(i, j + 1), At(i + 1, j));
                    }

                void Part(params ReadOnlySpan<(Vector2 At, float Left)> corners)
                {
                    List<Vector2> shape = [], brink = [];
                    for (var k = 0; k < 3; k++)
                    {
                        var (from, to) = (corners[k], corners[(k + 1) % 3]);
                        if (from.Left >= 0) shape.Add(from.At);
                        if (from.Left >= 0 == to.Left >= 0) continue;
                        brink.Add(Vector2.Lerp(from.At, to.At, from.Left / (from.Left - to.Left)));
                        shape.Add(brink[^1]);
                    }
                    if (shape.Count > 2) Flake(shape, high, color);
                    if (brink.Count < 2 || high == 0) return;
                    // What grows around it throws a thin shade on it.
                    var inwards = Vector2.Normalize(Heart(shape) - (brink[0] + brink[1]) / 2);
                    if (Vector2.Dot(inwards, _cast) > 0) Stroke(brink[0], brink[1], high, 0.035f, earth.WithAlpha(0.16f));
                }
            }
        }

        // Draws a flat convex piece with clear edges.
        void Flake(List<Vector2> shape, int high, Color color)
        {
            var first = points.Count;
            points.AddRange(shape.Select(point => new Vector3(point.X, high + Over * 1.15f, point.Y)));
            colors.AddRange(Enumerable.Repeat(color, shape.Count));
            for (var i = 2; i < shape.Count; i++) triangles.AddRange([first, first + i - 1, first + i]);
        }

        void Stroke(Vector2 from, Vector2 to, int high, float half, Color color)
        {
            var aside = Vector2.Normalize(new(from.Y - to.Y, to.X - from.X)) * half;
            Flake([from - aside, to - aside, to + aside, from + aside], high, color);
        }

        // A cart has crossed the board where least was in its way.
        void Ruts()
        {
            const float step = 0.3f;
            var own = new Random(seed + 2);
            var end = TileArt.At(0, plan[0].Length).Z;
            Vector2 Way(float start, float along) => new(start + MathF.Sin(along * 0.16f + seed % 6) * 1.3f, along);
            var ways = Enumerable.Range(0, 12).Select(_ => TileArt.Column * (1.5f + own.NextSingle() * (plan.Length - 2)));
            var way = ways.MaxBy(start => Enumerable.Range(0, (int)end).Count(along => IsOpen(Way(start, along))));
            for (var along = -TileArt.Radius; along < end; along += step)
                foreach (var side in new[] { -0.6f, 0.6f })
                {
                    var (from, to) = (Way(way + side, along), Way(way + side, along + step));
                    if (!IsOpen(from) || !IsOpen(to)) continue;
                    Stroke(from, to, 0, 0.15f, line.WithAlpha(0.12f));
                    Stroke(from + new Vector2(0.16f, 0), to + new Vector2(0.16f, 0), 0, 0.03f, light.WithAlpha(0.35f));
                    Stroke(from - new Vector2(0.14f, 0), to - new Vector2(0.14f, 0), 0, 0.03f, line.WithAlpha(0.2f));
                }
        }

        bool IsOpen(Vector2 at)
        {
            for (var column = 1; column <= plan.Length; column++)
                for (var row = 0; row < plan[0].Length; row++)
                    if (plan[column - 1][row] == '0' && Away(at - Flat(TileArt.At(column, row))) <= 0) return true;
            return false;
        }

        // Returns the height of the floor at a place, or -1 where nothing can lie: near what is higher, lower or overgrown.
        int HighOf(Vector2 at)
        {
            foreach (var (column, row, high, middle) in floor)
            {
                if (Away(at - middle) > 0) continue;
                for (var edge = 0; edge < 6; edge++)
                    if (MarkArt.Neighbour(column, row, edge) is var next && FloorOf(next.Column, next.Row) != high
                        && TileArt.Row / 2 - Vector2.Dot(at - middle, Flat(TileArt.Corner(edge + 0.5f))) < (high > 0 ? 0.6f : IsPlain(plan, next.Column, next.Row) ? 0.5f : 0.2f)) return -1;
                return high;
            }
            return -1;
        }

        // No larger part of the ground stays plain: where no floor is left, it is trodden, or thin grass grows. Nothing there looks as if it stood in the way.
        void Patches(List<Vector2> taken)
        {
            const float apart = 3.9f;
            var own = new Random(seed + 1);
            foreach (var (_, _, high, middle) in floor.OrderBy(_ => own.Next()).ToArray())
            {
                // They lie between tiles, so that nobody hides a whole one.
                var heart = middle + Flat(TileArt.Corner(own.Next(6))) * 1.6f;
                if (Enumerable.Range(0, 6).Any(way => HighOf(heart + Flat(TileArt.Corner(way)) * 0.8f) != high) || taken.Any(other => Vector2.Distance(other, heart) < apart)) continue;
                taken.Add(heart);
                if (taken.Count % (trace == Trace.Slabs ? 2 : 3) != 1) Trodden(heart, high, own);
                else Sprouts(heart, high, own);
            }
        }

        // In a hollow lies what tells of the place, or a few leaves that the wind has left, or small mushrooms glow there.
        void Trodden(Vector2 heart, int high, Random own)
        {
            Stain(heart, high, earth, 0.36f);
            var turn = own.NextSingle() * 6;
            for (var i = 0; i < 6; i++)
            {
                // They lie apart from each other.
                var (at, color, size) = (heart + Flat(TileArt.Corner(turn + i * 2.4f)) * (0.25f + i * 0.24f), fallen[i % fallen.Length], 0.8f + own.NextSingle() * 0.5f);
                if (HighOf(at) != high) continue;
                if (trace == Trace.Shells)
                {
                    if (i % 2 == 0) Shell(at, high, size, own.NextSingle() * 6, isStar: i == 2);
                }
                else if (trace == Trace.Ears && i % 2 == 0) Ear(at, high, size, own.NextSingle() * 6);
                else if (trace == Trace.Needles && high == 0) Needles(at, high, own);
                else if (trace == Trace.Shards) Shard(at, high, color, size * (i % 3 == 0 ? 1.2f : 0.7f), own.NextSingle() * 6);
                else if (isGlowing) Mushroom(at, high, color, size * 0.1f);
                else Leaf(new(at.X, high + Over * 1.25f, at.Y), color, size, own.NextSingle() * 6);
            }
        }

        void Shell(Vector2 at, int high, float size, float turn, bool isStar)
        {
            Vector2 Point(float angle, float far) => at + Flat(TileArt.Corner(turn + angle)) * (far * size);
            Color color = isStar ? Color.Rgb(0xD07C50) : Color.Rgb(0xF2D8B4), dark = color.Mix(earth, 0.45f);
            for (var i = 0; i < 5; i++)
            {
                if (isStar)
                {
                    var (left, tip, right) = (Point(i * 1.2f - 0.6f, 0.16f), Point(i * 1.2f, 0.42f), Point(i * 1.2f + 0.6f, 0.16f));
                    Flake([at, left, tip], high, color.WithAlpha(0.8f));
                    Flake([at, tip, right], high, color.Dark(0.1f).WithAlpha(0.8f));
                    continue;
                }
                var (from, to) = (Point(i * 0.36f, 0.36f), Point(i * 0.36f + 0.36f, 0.36f));
                Flake([at, from, Point(i * 0.36f + 0.18f, 0.4f), to], high, color.WithAlpha(0.85f));
                Stroke(at, to, high, 0.018f, dark.WithAlpha(0.7f));
            }
        }

        void Ear(Vector2 at, int high, float size, float turn)
        {
            Vector2 along = Flat(TileArt.Corner(turn)) * size, across = new(-along.Y, along.X);
            var color = Color.Rgb(0xD8A43C).Mix(earth, 0.2f);
            Stroke(at - along * 0.5f, at, high, 0.022f, color.Dark(0.2f).WithAlpha(0.8f));
            for (var i = 0; i < 4; i++)
                foreach (var side in new[] { -1, 1 })
                {
                    var foot = at + along * (i * 0.11f);
                    Flake([foot, foot + along * 0.06f + across * (side * 0.1f), foot + along * 0.2f + across * (side * 0.07f)], high, (side < 0 ? color.Dark(0.2f) : color).WithAlpha(0.9f));
                }
        }

        void Needles(Vector2 at, int high, Random own)
        {
            var color = land.Leaf.Dark(0.35f).WithAlpha(0.45f);
            for (var i = 0; i < 3; i++)
            {
                var (foot, turn) = (at + Flat(TileArt.Corner(i * 2)) * 0.35f, own.NextSingle() * 6);
                foreach (var side in new[] { 0, 0.45f }) Stroke(foot, foot + Flat(TileArt.Corner(turn + side)) * 0.36f, high, 0.02f, color);
            }
        }

        // A crystal, or a splinter of rock, that lies level with the ground: one of its sides is lit.
        void Shard(Vector2 at, int high, Color color, float size, float turn)
        {
            Vector2 along = Flat(TileArt.Corner(turn)) * (0.44f * size), across = new Vector2(-along.Y, along.X) * 0.55f;
            if (Vector2.Dot(across, _cast) < 0) across = -across;
            var stone = board.Stone.Mix(color, 0.45f);
            Flake([at - along, at - along * 0.4f - across, at + along * 0.5f - across, at + along], high, stone.Light(0.35f).WithAlpha(0.8f));
            Flake([at - along, at + along, at + along * 0.5f + across, at - along * 0.4f + across], high, stone.Mix(line, 0.2f).WithAlpha(0.8f));
        }

        void Leaf(Vector3 at, Color color, float size, float turn)
        {
            var (along, across) = (TileArt.Corner(turn) * (0.2f * size), TileArt.Corner(turn + 1.5f) * (0.08f * size));
            Quad(at + along, at + across, at - along, at - across, color, color.Dark(0.18f));
        }

        void Mushroom(Vector2 at, int high, Color color, float size)
        {
            Blob(at, high, size, color.WithAlpha(0.3f), size * 4);
            Blob(at, high, size, color, 0.03f);
            Blob(at - _cast * (size * 0.3f), high, size * 0.3f, Color.White.WithAlpha(0.7f), 0.03f);
        }

        // Draws a roundish spot with a soft rim.
        void Blob(Vector2 at, int high, float size, Color color, float soft)
        {
            const int corners = 9;
            var first = points.Count;
            points.Add(new(at.X, high + Over * 1.25f, at.Y));
            colors.Add(color);
            for (var i = 0; i < corners; i++)
            {
                var way = TileArt.Corner(i * 6f / corners) * (1 + 0.1f * MathF.Sin(i * 2.3f));
                points.AddRange([points[first] + way * size, points[first] + way * (size + soft)]);
                colors.AddRange([color, color.WithAlpha(0)]);
                var (here, next) = (first + 1 + i * 2, first + 1 + (i + 1) % corners * 2);
                triangles.AddRange([first, here, next, here, here + 1, next + 1, here, next + 1, next]);
            }
        }

        void Sprouts(Vector2 heart, int high, Random own)
        {
            Stain(heart, high, land.Leaf, 0.32f);
            for (var i = 0; i < 14; i++)
            {
                var foot = heart + Flat(TileArt.Corner(own.NextSingle() * 6)) * (MathF.Sqrt(own.NextSingle()) * 2);
                if (HighOf(foot) == high) Tuft(new(foot.X, high + Over * 1.1f, foot.Y), land.Leaf.Dark(0.2f).WithAlpha(0.5f), 0.65f + own.NextSingle() * 0.4f);
            }
        }

        // Draws a wide patch that fades out before anything higher, lower or overgrown.
        void Stain(Vector2 heart, int high, Color color, float strength)
        {
            const int rays = 24;
            var first = points.Count;
            points.Add(new(heart.X, high + Over * 1.05f, heart.Y));
            colors.Add(color.WithAlpha(strength));
            float[] free = [.. Enumerable.Range(0, rays).Select(i =>
            {
                var way = Flat(TileArt.Corner(i * 6f / rays));
                var far = 1.5f + Maths.Perlin(way.X * 1.6f + heart.X, way.Y * 1.6f + heart.Y) * 1.8f;
                while (far > 0.2f && HighOf(heart + way * far) != high) far -= 0.1f;
                return far;
            })];
            // Its rim bends gently around whatever it ends at.
            float[] least = [.. free.Select((_, i) => Near(free, i).Min())];
            for (var i = 0; i < rays; i++)
            {
                var (way, far) = (Flat(TileArt.Corner(i * 6f / rays)), Near(least, i).Average());
                foreach (var (part, alpha) in new[] { (0.4f, strength * 0.8f), (0.72f, strength * 0.36f), (1, 0) })
                {
                    points.Add(new(heart.X + way.X * far * part, high + Over * 1.05f, heart.Y + way.Y * far * part));
                    colors.Add(color.WithAlpha(alpha));
                }
                var (here, next) = (first + 1 + i * 3, first + 1 + (i + 1) % rays * 3);
                triangles.AddRange([first, here, next, here, here + 1, next + 1, here, next + 1, next, here + 1, here + 2, next + 2, here + 1, next + 2, next + 1]);
            }

            static IEnumerable<float> Near(float[] all, int i) => Enumerable.Range(i + all.Length - 2, 5).Select(k => all[k % all.Length]);
        }

        // Returns the height of a tile on which a floor can lie, or -1.
        int FloorOf(int column, int row) => (plan.ElementAtOrDefault(column - 1)?.ElementAtOrDefault(row) ?? Bare) switch
        {
            > '0' and var high => high - '0',
            '0' or Rocks or Wall when second.Contains((column, row)) == isFirstOver => 0,
            _ => -1,
        };

        void Stone(List<Vector2> shape, float high, float tone, float strength, bool isSunken)
        {
            const float joint = 0.17f;
            var (first, heart) = (points.Count, Heart(shape));
            var fill = isSunken ? earth.WithAlpha(0.08f * strength) : light.WithAlpha((0.2f + tone * 0.2f) * strength * most);
            points.Add(new(heart.X, high, heart.Y));
            points.AddRange(shape.Select(point => new Vector3(point.X, high, point.Y)));
            colors.AddRange(Enumerable.Repeat(fill, shape.Count + 1));
            for (var i = 0; i < shape.Count; i++)
            {
                var next = (i + 1) % shape.Count;
                triangles.AddRange([first, first + 1 + i, first + 1 + next]);
                var (from, to) = (points[first + 1 + i], points[first + 1 + next]);
                if (Vector3.Distance(from, to) < 0.05f) continue;
                var inwards = Vector3.Normalize(new(from.Z - to.Z, 0, to.X - from.X));
                // The worn corners need no light of their own, and a joint is drawn only once: by the stone that throws its shade there.
                if (!isSunken && i % 2 == 1) Band(from, to, inwards, 0.07f, 0.2f * strength * MathF.Sqrt(most), joint * 0.7f * strength);
                if (Vector2.Dot(Flat(inwards), _cast) < 0) Quad(from, to, to - inwards * 0.08f, from - inwards * 0.08f, earth.WithAlpha(joint * 1.6f * strength), earth.WithAlpha(0));
            }
        }

        // The wind has drawn low waves into the snow.
        void Drifts(int column, int row)
        {
            var (middle, own) = (TileArt.At(column, row, Over * 1.05f), new Random(seed + column * 97 + row * 13));
            for (var i = own.Next(3); i > 0; i -= 2)
            {
                const int steps = 8;
                var (at, half, bow) = (middle + new Vector3(i * 1.1f - 1.7f + own.NextSingle() * 0.3f, 0, own.NextSingle() * 0.6f - 0.3f), 0.6f + own.NextSingle() * 0.4f, 0.08f + own.NextSingle() * 0.08f);
                Vector3 Along(int step) => (step * 2f / steps - 1) is var part ? at + new Vector3(MathF.Cos(part * 2.6f + i) * bow + part * 0.1f, 0, part * half) : at;
                for (var step = 0; step < steps; step++)
                {
                    var (from, to, start, end) = (Along(step), Along(step + 1), MathF.Sin(step * MathF.PI / steps), MathF.Sin((step + 1) * MathF.PI / steps));
                    Quad(from, to, to - new Vector3(0.4f * end, 0, 0), from - new Vector3(0.4f * start, 0, 0), light.WithAlpha(0.5f), light.WithAlpha(0));
                    Quad(from, to, to + new Vector3(0.3f * end, 0, 0), from + new Vector3(0.3f * start, 0, 0), line.WithAlpha(0.13f), line.WithAlpha(0));
                }
            }
        }

        // Short grass shows only as a few strokes of a brush.
        void Blades(int column, int row)
        {
            var (middle, own) = (TileArt.At(column, row, Over * 1.05f), new Random(seed + column * 97 + row * 13));
            var leaf = land.Leaf.Dark(0.25f);
            for (var i = own.Next(2, 6); i > 0; i--)
            {
                var foot = middle + TileArt.Corner(own.NextSingle() * 6) * (0.3f + own.NextSingle() * 1.1f);
                Tuft(foot, own.Next(3) == 0 ? light.WithAlpha(0.4f) : leaf.WithAlpha(0.42f), 0.95f + own.NextSingle() * 0.5f);
            }
            if (!isGlowing || own.Next(5) > 0) return;
            // They grow near the rim, where nobody hides them.
            var (heart, turn) = (Flat(middle + TileArt.Corner(own.NextSingle() * 6) * 1.15f), own.NextSingle() * 6);
            for (var i = 0; i < 3; i++) Mushroom(heart + Flat(TileArt.Corner(turn + i * 2.2f)) * 0.22f, 0, fallen[i % fallen.Length], 0.11f - i * 0.02f);
        }

        void Tuft(Vector3 foot, Color color, float size)
        {
            for (var blade = -1; blade <= 1; blade++)
            {
                var (root, tip) = (foot + new Vector3(0, 0, blade * 0.07f) * size, foot + new Vector3(blade == 0 ? -0.3f : -0.22f, 0, blade * 0.17f) * size);
                Quad(root - new Vector3(0, 0, 0.035f), root + new Vector3(0, 0, 0.035f), tip, tip, color, color);
            }
        }

        void Add((int I, int J) a, (int I, int J) b, (int I, int J) c)
        {
            foreach (var (i, j) in new[] { a, b, c }) triangles.Add(grid[i + Parts, j + Parts]);
        }

        Color Paint(Vector2 at, int high, float tone, float bend)
        {
            // The differences between tiles are slight, and stronger those between whole parts of the board, which go on over hills.
            var paint = high > 0 ? Palette.Ink.WithAlpha(0) : tone > 0 ? _sun.WithAlpha(tone * 0.16f) : Palette.Ink.WithAlpha(tone * -0.1f);
            var part = Maths.Perlin(at.X * 0.105f + seed % 53, at.Y * 0.105f + 9) * 0.8f + Maths.Perlin(at.X * 0.37f, at.Y * 0.37f + seed % 31) * 0.2f - 0.5f;
            paint = Cover(paint, part > 0 ? light : _cool, most * (part > 0 ? 0.16f : 0.12f) * Soft(MathF.Abs(part) * 4.5f));
            paint = Cover(paint, light, most * 0.15f * Soft((Wear(at, seed) - 0.56f) * 14));
            paint = Cover(paint, bend > 0 ? light : line, MathF.Abs(bend) * 0.22f);
            return Cover(paint, Palette.Ink, Dark(at, high));
        }

        float Dark(Vector2 at, int high)
        {
            var (close, cast) = (0f, 0f);
            foreach (var (hill, top) in raised)
            {
                if (top <= high || Vector2.DistanceSquared(hill, at) > 25) continue;
                close = MathF.Max(close, 1 - Away(at - hill) / Shade);
                for (var t = 0.25f; t <= 1; t += 0.25f) cast = MathF.Max(cast, Soft(0.5f - Away(at - hill - _cast * (t * (top - high))) / 0.5f));
            }
            foreach (var rock in rocks)
                for (var t = 0f; t <= 1; t += 0.25f) cast = MathF.Max(cast, Soft(1.9f - Vector2.Distance(at, rock + _cast * t) / 0.75f));
            foreach (var wall in walls) cast = MathF.Max(cast, Soft(1.8f - Vector2.Distance(at, wall) / 0.5f));
            return MathF.Max(Soft(close) * 0.54f, cast * 0.54f);
        }
    }

    private static Vector2 Flat(Vector3 at) => new(at.X, at.Z);

    private static Vector2 Heart(List<Vector2> shape) => shape.Aggregate(Vector2.Zero, (sum, point) => sum + point) / shape.Count;

    /// <summary>Returns the part of a convex shape that lies before a line.</summary>
    private static List<Vector2> Cut(List<Vector2> shape, Vector2 way, float at)
    {
        List<Vector2> part = [];
        for (var i = 0; i < shape.Count; i++)
        {
            var (from, to) = (shape[i], shape[(i + 1) % shape.Count]);
            var (a, b) = (at - Vector2.Dot(from, way), at - Vector2.Dot(to, way));
            if (a >= 0) part.Add(from);
            if (a >= 0 != b >= 0) part.Add(Vector2.Lerp(from, to, a / (a - b)));
        }
        return part;
    }

    /// <summary>Returns the distance from the edge of a tile around the origin, below 0 within it.</summary>
    private static float Away(Vector2 at)
    {
        var (x, y) = (MathF.Abs(at.X), MathF.Abs(at.Y));
        return MathF.Max(y, x * 0.8660254f + y * 0.5f) - TileArt.Row / 2;
    }

    private static float Soft(float x) => Math.Clamp(x, 0, 1) is var t ? t * t * (3 - 2 * t) : 0;

    /// <summary>Lays a transparent colour over another.</summary>
    private static Color Cover(Color below, Color color, float alpha)
    {
        var whole = alpha + below.A * (1 - alpha);
        return whole <= 0 ? below : below.Mix(color, alpha / whole).WithAlpha(whole);
    }
}
