using Engine;

namespace Art;

/// <summary>
/// Paints what goes over several tiles of a board, so that they are one piece of land: growth, drifts, a worn path, and the shade around hills. It is one flat mesh in the layer that stands still.
/// </summary>
internal static class BoardGroundArt
{
    /// <summary>In a plan: a tile on which nothing is painted, such as water. All others are told by their height.</summary>
    internal const char Bare = '-';

    /// <summary>In a plan: a tile on the plain with rocks, which throw a shade.</summary>
    internal const char Rocks = '.';

    /// <summary>The number of parts into which the radius of a tile is divided, and how high the paint lies over it.</summary>
    private const int Parts = 6;
    private const float Over = 0.025f, Reach = TileArt.Radius - 0.08f, ReachOnHill = TileArt.Radius - 0.48f;

    /// <summary>How far the shade reaches from a hill: farther than its top hides of the ground behind it.</summary>
    private const float Shade = 1.5f;

    /// <summary>How strongly the second ground covers the first.</summary>
    private const float Moss = 0.7f;

    /// <summary>How far light from the side throws the shade of a hill, for each unit of its height.</summary>
    private static readonly Vector2 _cast = new(0.95f, 0.8f);

    /// <summary>What covers a theme's ground in patches, and how strongly. On the board there is a second ground beside the first: moss, lichen or ice.</summary>
    internal sealed record Coat(Color Growth, float Thick, Color Drift, float Deep, Color Path, float Worn, Color Second);

    internal static Coat Of(string theme) => theme.ToLowerInvariant() switch
    {
        "temperate" => new(Color.Rgb(0x2F5E24), 0.34f, Color.Rgb(0xE8DC8A), 0.26f, Color.Rgb(0xD8BE84), 0.45f, Color.Rgb(0x6EAE4E)),
        "arctic" => new(Color.Rgb(0x56667A), 0.20f, Color.Rgb(0xF0F2F6), 0.34f, Color.Rgb(0x5C6A7C), 0.20f, Color.Rgb(0x90A4DA)),
        "voyamere" => new(Color.Rgb(0x1E7C86), 0.34f, Color.Rgb(0xC8B4F6), 0.20f, Color.Rgb(0xC8B0EA), 0.36f, Color.Rgb(0x58BDB4)),
        "mars" => new(Color.Rgb(0x6E4038), 0.20f, Color.Rgb(0xE8B890), 0.20f, Color.Rgb(0xE8C0A4), 0.34f, Color.Rgb(0x8FB058)),
        _ => new(Color.Rgb(0x7A7A2C), 0.30f, Color.Rgb(0xFFF0C8), 0.34f, Color.Rgb(0xFFF2D0), 0.5f, Color.Rgb(0x8DB65C)),
    };

    /// <summary>Returns how densely plants grow at a place: above 0 there is a patch of them.</summary>
    private static float Growth(Vector2 at, int seed) => Maths.Perlin(at.X * 0.13f + seed % 97, at.Y * 0.13f + seed % 61) * 0.85f + Maths.Perlin(at.X * 0.5f + seed % 53, at.Y * 0.5f) * 0.15f - 0.57f;

    private static float Drift(Vector2 at, int seed) => Growth(at + new Vector2(170, 90), seed + 11);

    private static (string Of, Task<(Mesh Paint, Mesh? Litter)> Made)? _next;

    /// <summary>Starts to make the ground of a board on another core.</summary>
    internal static void Prepare(string board) => _next = (board, Task.Run(() => Bake(board)));

    /// <param name="board">The theme, a number that draws the patches, and for each column the tiles of its rows, by height or <see cref="Bare"/>, with slashes between them.</param>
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
        var seed = int.Parse(number);
        return (Cover(theme, seed, plan), Litter(Land.Get(theme), seed, plan) is { Empty: false } litter ? litter.Bake("Litter", ownShade: _ => 1) : null);
    }

    /// <summary>Builds the small things on the ground: grass where it grows, a few cracks and pebbles elsewhere, and stones at the foot of hills. All of it lies near the rim of a tile, where nobody stands.</summary>
    private static Solid Litter(Land land, int seed, string[] plan)
    {
        var (litter, dice) = (new Solid(), new Random(seed));
        for (var column = 0; column < plan.Length; column++)
            for (var row = 0; row < plan[column].Length; row++)
            {
                var (kind, draw, turn) = (plan[column][row], dice.Next(12), dice.NextSingle() * 6);
                if (kind is Bare or Rocks) continue;
                var middle = TileArt.At(column + 1, row, kind - '0');
                var heart = middle + TileArt.Corner(turn) * (kind > '0' ? 0.95f : 1.2f);
                // Most tiles stay empty: a few large clumps are calmer than one on each.
                var grown = Growth(Flat(middle), seed);
                if (grown > 0.02f)
                {
                    if (draw % 3 == 0) Grass(heart, 5, 1.5f);
                }
                else if (draw == 0) TileArt.Crack(litter, land.Top.Dark(0.2f), heart - TileArt.Corner(turn) * 0.4f, dice);
                else if (draw == 1) for (var i = 0; i < 3; i++) TileArt.Pebble(litter, land, land.Top, heart + TileArt.Corner(turn + i * 2) * (0.1f + i * 0.12f), dice);
                for (var edge = 0; edge < 6 && kind == '0'; edge++)
                    if (MarkArt.Neighbour(column + 1, row, edge) is var (c, r) && plan.ElementAtOrDefault(c - 1)?.ElementAtOrDefault(r) > '0' && dice.Next(5) > 2) AtFoot(middle, edge);
            }
        return litter;

        void AtFoot(Vector3 middle, int edge)
        {
            var (outwards, along) = (TileArt.Corner(edge + 0.5f), TileArt.Corner(edge + 2));
            var heart = middle + outwards * (TileArt.Row / 2 - 0.24f) + along * (dice.NextSingle() - 0.5f);
            if (dice.Next(2) == 0) Grass(heart, 3, 0.9f);
            else for (var i = 0; i < 2; i++) TileArt.Rock(litter, land, heart + (along * 0.36f - outwards * 0.06f) * i, 0.2f - i * 0.08f, dice);
        }

        void Grass(Vector3 heart, int count, float size)
        {
            using var flat = litter.In(TileArt.Lying(heart.Y));
            for (var i = 0; i < count; i++) TileArt.Tuft(litter, land, heart + TileArt.Corner(i * 2.3f) * (i * 0.09f * size), (0.4f - i * 0.05f) * size, dice);
        }
    }

    private static Mesh Cover(string theme, int seed, string[] plan)
    {
        var (coat, dice) = (Of(theme), new Random(seed));
        List<Vector2> rocks = [];
        List<(Vector2 At, float High)> raised = [];
        for (var column = 0; column < plan.Length; column++)
            for (var row = 0; row < plan[column].Length; row++)
                if (plan[column][row] is > '0' and var high) raised.Add((Flat(TileArt.At(column + 1, row)), high - '0'));
                else if (plan[column][row] == Rocks) rocks.Add(Flat(TileArt.At(column + 1, row)));
        List<Vector3> points = [];
        List<Color> colors = [];
        List<int> triangles = [];
        var grid = new int[Parts * 2 + 1, Parts * 2 + 1];
        var middle = (TileArt.At(0, 0).X + TileArt.At(plan.Length + 1, 0).X) / 2;
        var length = TileArt.Row * plan[0].Length;
        for (var column = 0; column < plan.Length; column++)
            for (var row = 0; row < plan[column].Length; row++)
            {
                // Each tile is a little lighter or darker than the next.
                var tone = dice.NextSingle();
                if (plan[column][row] is Bare) continue;
                var high = Math.Max(0, plan[column][row] - '0');
                var at = TileArt.At(column + 1, row, high + Over);
                for (var i = -Parts; i <= Parts; i++)
                    for (var j = -Parts; j <= Parts; j++)
                    {
                        if (Math.Abs(i + j) > Parts) continue;
                        var point = at + (TileArt.Corner(0) * i + TileArt.Corner(1) * j) * ((high > 0 ? ReachOnHill : Reach) / Parts);
                        grid[i + Parts, j + Parts] = points.Count;
                        points.Add(point);
                        // On a hill the paint ends before the rim, and must not show where.
                        var rim = high > 0 ? Math.Max(Math.Abs(i + j), Math.Max(Math.Abs(i), Math.Abs(j))) / (float)Parts : 0;
                        var paint = Paint(Flat(point), high, tone);
                        colors.Add(paint.WithAlpha(paint.A * Soft((1 - rim) * 2)));
                    }
                for (var i = -Parts; i < Parts; i++)
                    for (var j = -Parts; j < Parts; j++)
                    {
                        if (Math.Abs(i + j + 1) > Parts) continue;
                        if (i + j >= -Parts) Add((i, j), (i + 1, j), (i, j + 1));
                        if (i + j + 2 <= Parts) Add((i + 1, j + 1), (i, j + 1), (i + 1, j));
                    }
            }
        return new()
        {
            Name = "Paint", Vertices = [.. points], Colors = [.. colors], Triangles = [.. triangles], Uv = new Vector4[points.Count], Normals = [.. points.Select(_ => Vector3.UnitY)],
        };

        void Add((int I, int J) a, (int I, int J) b, (int I, int J) c)
        {
            foreach (var (i, j) in new[] { a, b, c }) triangles.Add(grid[i + Parts, j + Parts]);
        }

        Color Paint(Vector2 at, int high, float tone)
        {
            var paint = tone > 0.5f ? Color.White.WithAlpha((tone - 0.5f) * 0.10f) : Color.Black.WithAlpha((0.5f - tone) * 0.16f);
            // The path begins and ends in the middle, where that of the land around meets the board.
            var bend = 1 - MathF.Pow(MathF.Abs(at.Y * 2 / length - 1), 3);
            var trail = MathF.Abs(at.X - middle - (Maths.Perlin(at.Y * 0.13f + seed % 31, 3.3f) - 0.5f) * 9 * bend) + (Maths.Perlin(at.X * 0.9f, at.Y * 0.9f) - 0.5f) * 0.8f;
            // Hills stay bare, so that they are told from the plain.
            if (high == 0) paint = Cover(paint, coat.Second, Soft((Maths.Perlin(at.X * 0.1f + seed % 97, at.Y * 0.1f + seed % 61) * 0.93f + Maths.Perlin(at.X * 0.6f, at.Y * 0.6f) * 0.07f - 0.53f) / 0.07f) * Moss);
            paint = Cover(paint, coat.Drift, Soft(Drift(at, seed) / 0.16f) * coat.Deep * 1.5f);
            if (high == 0) paint = Cover(paint, coat.Path, Soft((1.3f - trail) / 0.9f) * coat.Worn);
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
                for (var t = 0f; t <= 1; t += 0.25f) cast = MathF.Max(cast, Soft(1.7f - Vector2.Distance(at, rock + _cast * t) / 0.85f));
            return MathF.Max(Soft(close) * 0.42f, cast * 0.46f);
        }
    }

    private static Vector2 Flat(Vector3 at) => new(at.X, at.Z);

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
