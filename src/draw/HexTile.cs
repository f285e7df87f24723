/*
 * Holds the geometry of a hexagonal board and builds the solid shapes of its tiles. Centre, At and
 * Steps work on column and row numbers in which odd columns lie half a tile further along z;
 * Neighbour and the shapes rest on Corner. Ground, Litter, Surface and Extras each add one layer
 * of a tile to a Solid, and Ruin adds scenery. Chance comes from seeded dice, so a seed gives the
 * same tile again, but one more draw in the middle changes whatever is drawn after it.
 */
namespace Draw;

/// <summary>
/// Ground cuts into Trench and Water, and treats other values as plain. Litter serves None and
/// Shrub, Extras serves Shrub, Trench and Rocks; a new value gets a plain tile with nothing on it
/// until they handle it.
/// </summary>
public enum Feature { None, Shrub, Trench, Rocks, Water }

/// <summary>Colours of a board: tile top and side, the land around it, leaves, stone and water.</summary>
public sealed record Land(Color Top, Color Side, Color Around, Color Leaf, Color Stone, Color Water)
{
    public static readonly Land Sand = new(Theme.Hex(0xBE9768), Theme.Hex(0x76543A), Theme.Hex(0x866A50), Theme.Hex(0x6C9440), Theme.Hex(0x8F8590), Theme.Hex(0x1B8798));
}

/// <summary>Flat-top hexagonal tiles of radius 2: columns 3 apart, every other column half a tile lower.</summary>
public static class HexTile
{
    /// <summary>
    /// Height is the distance between opposite sides, Radius times the square root of 3, and so
    /// also the distance between the centres of neighbours.
    /// </summary>
    public const float Radius = 2, Height = 3.4641f;

    /// <summary>
    /// The lowest bit is 1 for negative odd columns too, so the pattern goes on to the left of
    /// column 0.
    /// </summary>
    public static Vector3 Centre(int column, int row) => new(column * 3, 0, row * Height + (column & 1) * Height / 2);
    /// <summary>
    /// Undoes Centre. The nearest column is chosen first, because the shift of the rows depends on
    /// it.
    /// </summary>
    public static (int Column, int Row) At(Vector3 p) { var c = (int)MathF.Round(p.X / 3); return (c, (int)MathF.Round((p.Z - (c & 1) * Height / 2) / Height)); }
    /// <summary>
    /// Goes one Height through the middle of a side, which lies half a step past its corner. Side 0
    /// of tile (0, 0) leads to (3, 0, 1.732), which is tile (1, 0); side 1 leads to (0, 1).
    /// </summary>
    public static (int Column, int Row) Neighbour(int column, int row, int side) => At(Centre(column, row) + Corner(side + 0.5f) * Height);
    /// <summary>
    /// Corner 0 points along x, and each further one is 60 degrees on towards z. Fractions give
    /// directions in between, still of length 1, so they lie on the circle and not on the hexagon's
    /// edge.
    /// </summary>
    public static Vector3 Corner(float i) => new(MathF.Cos(i * MathF.PI / 3), 0, MathF.Sin(i * MathF.PI / 3));
    public static Vector3[] Outline(Vector3 centre, float radius) => [.. Enumerable.Range(0, 6).Select(i => centre + Corner(i) * radius)];
    public static int Steps((int Column, int Row) a, (int Column, int Row) b)
    {
        // Straightens the shifted columns into slanted axes, where one formula fits odd and even
        // columns. The division leaves no rest, as the odd bit is taken off first.
        static (int X, int Z) Axial((int C, int R) t) => (t.C, t.R - (t.C - (t.C & 1)) / 2);
        var (p, q) = (Axial(a), Axial(b));
        var (dx, dz) = (p.X - q.X, p.Z - q.Z);
        // From (0, 0) to (1, 1) the differences are 1 and 1, so (1 + 1 + 2) / 2 = 2 steps; to (1,
        // 0) they are 1 and 0, which gives 1.
        return (Math.Abs(dx) + Math.Abs(dz) + Math.Abs(dx + dz)) / 2;
    }

    /// <summary>The tile's ground: a prism with a broken edge; trenches and water are cut in.</summary>
    public static void Ground(Solid s, Land land, Vector3 at, Feature feature, int seed)
    {
        // Between -0.09 and 0.09: above 0 the top gets up to 9 % white, below 0 up to about 22 %
        // of the side's colour, so that equal tiles differ a little.
        var vary = new Random(seed).NextSingle() * 0.18f - 0.09f;
        var top = new Paint(vary > 0 ? land.Top.Mix(Color.White, vary) : land.Top.Mix(land.Side, -vary * 2.4f), 0);
        var side = new Paint(land.Side, 0);
        const float r = Radius - 0.045f;
        using var place = s.At(at, yaw: 30);
        switch (feature)
        {
            case Feature.Water:
                // The rim is at -0.04 and the bed at -0.30, so the water that Surface lays at
                // -0.16 stands between them. Change these heights together.
                s.Loft(new(land.Stone.Mix(land.Top, 0.5f), 0), 6, new(-1.2f, r, r), new(-0.1f, r, r), new(-0.04f, r - 0.10f, r - 0.10f), new(-0.30f, r - 0.34f, r - 0.34f));
                break;
            case Feature.Trench:
                s.Loft(top, 6, new(-1.2f, r, r), new(-0.09f, r, r), new(0, r - 0.11f, r - 0.11f), new(0, r - 0.36f, r - 0.36f), new(-0.50f, r - 0.50f, r - 0.50f));
                s.Loft(side, 6, new(-0.52f, r - 0.5f, r - 0.5f), new(-0.49f, r - 0.5f, r - 0.5f));
                // Five planks 0.44 apart and 0.36 wide leave gaps of 0.08. The outer ones are
                // shorter, 2.5, 2.14 and 1.78, because the floor narrows.
                for (var i = -2; i <= 2; i++) s.Block(new(land.Side.Mix(land.Top, 0.35f), 0), new(i * 0.44f, -0.49f, 0), 0.36f, 0.09f, 2.5f - Math.Abs(i) * 0.36f, 0.03f);
                break;
            default:
                s.Loft(top, 6, new(-1.2f, r, r), new(-0.09f, r, r), new(0, r - 0.11f, r - 0.11f));
                break;
        }
    }

    /// <summary>Pebbles and grass near the corners keep the plain from looking empty; shrubs have grass at their feet.</summary>
    public static void Litter(Solid s, Land land, Vector3 at, Feature feature, int seed)
    {
        using var place = s.At(at);
        var dice = new Random(seed + 1);
        if (feature == Feature.Shrub) for (var i = 0; i < 14; i++) Tuft(s, land, new(dice.NextSingle() * 2.4f - 1.2f, 0, dice.NextSingle() * 2.2f - 1.1f), 0.34f, dice);
        if (feature != Feature.None) return;
        // Of the eight equally likely numbers from -3 to 4 four are not above 0, so half of the
        // plain tiles stay bare.
        for (var i = dice.Next(-3, 5); i > 0; i--)
        {
            var p = Corner(dice.Next(6) + dice.NextSingle() * 0.4f) * (1.25f + dice.NextSingle() * 0.35f);
            if (dice.Next(3) > 0) Tuft(s, land, p, 0.26f, dice);
            else s.Ball(new(land.Stone.Mix(land.Top, 0.4f), 0), p, 0.13f + dice.NextSingle() * 0.08f, 0.09f, 0.12f, 6);
        }
    }

    static void Tuft(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        for (var i = 0; i < 4; i++)
        {
            // The blades are 1.6 radians apart, about a quarter turn, and each is turned by up to
            // 1 radian more. SinCos gives the sine first, hence z before x.
            var (z, x) = MathF.SinCos(i * 1.6f + dice.NextSingle());
            s.Horn(new(land.Leaf.Mix(land.Top, 0.15f + dice.NextSingle() * 0.3f), 0), 0.05f, 0.01f, at, at + new Vector3(x * 0.3f, 0.7f, z * 0.3f) * size, at + new Vector3(x * 0.8f, 1.1f, z * 0.8f) * size);
        }
    }

    /// <summary>The water surface of one tile; the shade of its points says how far the shore is.</summary>
    public static void Surface(Solid s, Land land, Vector3 at)
    {
        // At 1.98 the surface is wider than the ground's 1.955, so that neighbouring water tiles
        // nearly meet. The inner rings lie at the same height and only add points.
        using (s.At(at, yaw: 30)) s.Loft(new(land.Water, 2), 6, new(-0.16f, 1.98f, 1.98f), new(-0.16f, 1.0f, 1.0f), new(-0.16f, 0.02f, 0.02f));
    }

    /// <summary>What stands on the tile and casts shade. It leaves the middle free for a unit.</summary>
    public static void Extras(Solid s, Land land, Vector3 at, Feature feature, int seed)
    {
        var dice = new Random(seed);
        using var place = s.At(at);
        switch (feature)
        {
            case Feature.Shrub:
                var flip = dice.Next(2) * 2 - 1;                                  // high behind, low in front, never a closed ring
                foreach (var (x, z, size) in new[] { (-0.95f, -0.80f, 0.74f), (0.02f, -1.16f, 0.56f), (-1.34f, 0.10f, 0.46f), (1.12f, -0.42f, 0.42f), (1.02f, 0.78f, 0.50f), (0.52f, 1.18f, 0.30f) })
                    Shrub(s, land, new(x * flip, 0, z), size, dice);
                break;
            case Feature.Rocks:
                Rock(s, land, new(-0.35f, 0, -0.35f), 1.0f, dice); Rock(s, land, new(0.70f, 0, -0.10f), 0.72f, dice); Rock(s, land, new(0.05f, 0, 0.70f), 0.52f, dice); Rock(s, land, new(-1.0f, 0, 0.5f), 0.36f, dice);
                break;
            case Feature.Trench:
                for (var edge = 0; edge < 6; edge++)
                    for (var i = 0; i < 3; i++)
                    {
                        if (edge == 1) continue;                                          // the way in
                        // Three bags stand at 0.18, 0.50 and 0.82 of each edge. The factor 1.66
                        // puts them on the trench's flat lip, which Ground makes from 1.595 to
                        // 1.845.
                        var p = Vector3.Lerp(Corner(edge), Corner(edge + 1), 0.18f + i * 0.32f) * 1.66f;
                        var bag = new Paint(land.Top.Mix(land.Leaf, 0.30f).Light(0.06f + i % 2 * 0.08f), 0);
                        // Edge 0 runs 120 degrees from x towards z and each further edge 60 more;
                        // the negative yaw lays the bag's long side along it, give or take 6
                        // degrees. The middle bag carries a second one.
                        using (s.At(p, yaw: -60 * edge - 120 + dice.Next(-6, 7))) { s.Block(bag, new(0, -0.02f, 0), 0.56f, 0.27f, 0.34f, 0.09f); if (i == 1) s.Block(bag, new(0.1f, 0.22f, 0), 0.54f, 0.25f, 0.32f, 0.09f); }
                    }
                break;
        }
    }

    public static void Shrub(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        using var place = s.At(at, yaw: dice.Next(360));
        // Three balls stand around the foot, about 120 degrees apart, and the fourth sits on top
        // in the middle.
        for (var i = 0; i < 4; i++)
        {
            var leaf = land.Leaf.Mix(dice.Next(2) == 0 ? Theme.Hex(0x9DB04A) : Theme.Hex(0x44703F), dice.NextSingle() * 0.6f);
            var (z, x) = MathF.SinCos(i * 2.1f);
            var r = size * (i == 3 ? 0.72f : 0.56f + dice.NextSingle() * 0.14f);
            s.Ball(new(leaf, 0), i == 3 ? new(0, size * 0.62f, 0) : new(x * size * 0.52f, r * 0.5f, z * size * 0.52f), r, r * 0.9f, r, 9);
        }
    }

    public static void Rock(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        // Drawn anew at each call, from 0.8 to 1.2 times the size, so that no ring is regular.
        float R() => size * (0.8f + dice.NextSingle() * 0.4f);
        using (s.At(at, yaw: dice.Next(360), roll: dice.Next(-8, 9)))
            s.Loft(new(land.Stone.Mix(land.Top, dice.NextSingle() * 0.35f), 0.05f), 6, new(-0.1f, R() * 0.85f, R() * 0.75f), new(size * 0.55f, R() * 0.85f, R() * 0.7f, Dx: size * 0.05f), new(size * 1.15f, R() * 0.55f, R() * 0.45f, Dx: size * 0.12f), new(size * 1.5f, size * 0.22f, size * 0.18f, Dx: size * 0.1f));
    }

    /// <summary>A broken column, for the land around the board.</summary>
    public static void Ruin(Solid s, Land land, Vector3 at, float height, Random dice)
    {
        var stone = new Paint(land.Stone.Mix(land.Top, 0.45f), 0.05f);
        using var place = s.At(at, yaw: dice.Next(360), roll: dice.Next(-5, 6));
        s.Block(stone, default, 1.9f, 0.45f, 1.9f, 0.1f);
        // The shaft starts at 0.4, so height must be greater. The last ring, 0.35 higher, is
        // narrower and pushed aside, which makes the broken end.
        s.Loft(stone, 12, new(0.4f, 0.68f, 0.68f, Fold: 0.07f), new(height, 0.58f, 0.58f, Fold: 0.07f), new(height + 0.35f, 0.30f, 0.42f, Dx: 0.16f));
    }
}
