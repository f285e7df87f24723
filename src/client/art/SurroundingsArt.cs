using Engine;

namespace Art;

/// <summary>
/// Builds the land around a board: its ground with patches and a path, a few large groups of things in the corners, and small things nearer to the board. Each land has its own groups; the arrangement's number draws which of them stand where.
/// </summary>
internal static class SurroundingsArt
{
    /// <summary>How far the ground reaches beyond the board. It is very wide, as wide windows see far to both sides when the camera is far away.</summary>
    private const float Wide = 110, Deep = 60;

    private const int Cells = 56;

    /// <summary>The size of the corner groups, and their distances from the corners of the board.</summary>
    private const float GroupSize = 2.7f, Aside = 1.7f, Behind = 3;

    private delegate void Maker(Solid s, Land land, Random dice);

    private sealed record Wares(Maker[] Groups, Maker[] Small);

    private static readonly Wares _desert = new([Ruin, Camp, Bones, Boulders, Arch], [Stone, Stone, Bush, Crate, Drum, Skull]),
        _meadow = new([Grove, Fence, Camp, Ruin, Logs, Boulders], [Stone, Bush, Bush, Stump, Stump, Crate]),
        _snow = new([Firs, Firs, Camp, Ruin, Crystals, Boulders], [Stone, Stone, Stump, Drum, Fir, Crate]),
        _night = new([Crystals, Arch, Ruin, Mushrooms, Crystals, Boulders], [Stone, Crystal, Crystal, Drum, Mushroom, Bush]),
        _rust = new([Bones, Spikes, Banners, Ruin, Camp, Spikes], [Stone, Spike, Skull, Crate, Drum, Stone]);

    private static Wares Of(string theme) => theme.ToLowerInvariant() switch { "temperate" => _meadow, "arctic" => _snow, "voyamere" => _night, "mars" => _rust, _ => _desert };

    internal static (Mesh Ground, Mesh Standing) Bake(string theme, Vector2 board, float floor, int arrangement)
    {
        var (land, wares, dice, half, standing) = (Land.Get(theme), Of(theme), new Random(Palette.Hash(theme) + arrangement * 31), board / 2, new Solid());
        // Things here are paler than those on the board, which have a meaning.
        var quiet = land with { Stone = land.Stone.Mix(land.Around, 0.3f), Leaf = land.Leaf.Mix(land.Around, 0.4f), Top = land.Top.Mix(land.Around, 0.4f) };
        // At each end a path leads away from the middle, where a machine of war may stand.
        Vector2[][] paths = [Path(half, dice, 1), Path(half, dice, -1)];
        List<(Vector2 At, float Size)> taken = [(new(0, half.Y + 3.5f), 3), (new(0, -half.Y - 3.5f), 3)];
        var groups = wares.Groups.OrderBy(_ => dice.Next()).ToArray();
        var next = 0;
        foreach (var end in new[] { 1, -1 })
            foreach (var side in new[] { 1, -1 })
                Group(new(side * (half.X + Aside), end * (half.Y + Behind)), 1);
        // What lies farther away is seen in wide windows only.
        for (var i = 0; i < 40; i++)
        {
            var at = new Vector2((dice.NextSingle() * 2 - 1) * (half.X + 26), (dice.NextSingle() * 2 - 1) * (half.Y + 30));
            if (Away(at, half) > 8) Group(at, 1 + dice.NextSingle() * 0.3f);
        }
        for (var i = 0; i < 90; i++)
        {
            var at = new Vector2((dice.NextSingle() * 2 - 1) * (half.X + 12), (dice.NextSingle() * 2 - 1) * (half.Y + 12));
            if (Away(at, half) is not (> 1.6f and var away) || !IsFree(at, 1.5f)) continue;
            taken.Add((at, 1.8f));
            // Near the board all is low, so that it hides no tile.
            using (standing.At(new(at.X, floor, at.Y), yaw: dice.Next(360), scale: MathF.Min(1.3f, 0.8f + away * 0.08f))) wares.Small[dice.Next(wares.Small.Length)](standing, quiet, dice);
        }
        return (Floor(land, half, floor - 0.1f, paths, dice.Next(200)), standing.Bake("Scenery", 1.6f));

        void Group(Vector2 at, float size)
        {
            if (!IsFree(at, GroupSize)) return;
            taken.Add((at, GroupSize));
            using (standing.At(new(at.X, floor, at.Y), yaw: dice.Next(-25, 26), scale: size)) groups[next++ % groups.Length](standing, quiet, dice);
        }
        bool IsFree(Vector2 at, float size) => taken.TrueForAll(other => Vector2.Distance(other.At, at) > other.Size + size - 0.6f) && !paths.Any(path => Off(at, path) < size + 0.5f);
    }

    /// <summary>Returns the distance of a point from the board.</summary>
    private static float Away(Vector2 at, Vector2 half) => Vector2.Max(Vector2.Abs(at) - half, default).Length();

    private static Vector2[] Path(Vector2 half, Random dice, int end)
    {
        var bend = dice.Next(2) * 2 - 1;
        return [new(0, end * (half.Y - 2)), new(bend * 0.6f, end * (half.Y + 3)), new(bend * 2.4f, end * (half.Y + 7)), new(bend * 4, end * (half.Y + 14)), new(-bend * 4, end * (half.Y + 70))];
    }

    /// <summary>Returns the distance of a point from a path.</summary>
    private static float Off(Vector2 at, Vector2[] path)
    {
        var least = float.MaxValue;
        for (var i = 0; i + 1 < path.Length; i++)
        {
            var way = path[i + 1] - path[i];
            least = MathF.Min(least, Vector2.Distance(at, path[i] + way * Math.Clamp(Vector2.Dot(at - path[i], way) / way.LengthSquared(), 0, 1)));
        }
        return least;
    }

    /// <summary>Makes the ground. Its colours change from corner to corner, so patches and paths cost nothing when it is drawn; the corners are closer together near the board.</summary>
    private static Mesh Floor(Land land, Vector2 half, float high, Vector2[][] paths, int part)
    {
        static float Spread(int i) => i * 2f / Cells - 1 is var t ? t * (0.3f + 0.7f * t * t * t * t) : 0;
        static float Smooth(float from, float to, float x) => Math.Clamp((x - from) / (to - from), 0, 1) is var t ? t * t * (3 - 2 * t) : 0;
        var (places, colors, triangles) = (new Vector3[(Cells + 1) * (Cells + 1)], new Color[(Cells + 1) * (Cells + 1)], new int[Cells * Cells * 6]);
        for (var i = 0; i <= Cells; i++)
            for (var j = 0; j <= Cells; j++)
            {
                var at = new Vector2(Spread(i) * (half.X + Wide), Spread(j) * (half.Y + Deep));
                var away = Away(at, half);
                var patch = Maths.Perlin(at.X * 0.13f + part, at.Y * 0.13f) * 0.65f + Maths.Perlin(at.X * 0.31f, at.Y * 0.31f + part) * 0.35f;
                var path = 1 - Smooth(0.7f, 1.7f, paths.Min(way => Off(at, way)) + (patch - 0.5f) * 0.8f);
                var color = land.Around.Mix(land.Side, 0.75f * Smooth(0.5f, 0.75f, patch)).Mix(land.Top, 0.28f * Smooth(0.5f, 0.25f, patch)).Mix(land.Top, 0.6f * path);
                (places[i * (Cells + 1) + j], colors[i * (Cells + 1) + j]) = (new(at.X, high, at.Y), color.Dark(0.1f + 0.34f * Smooth(2, 16, away)).WithAlpha(1));
            }
        for (var i = 0; i < Cells; i++)
            for (var j = 0; j < Cells; j++)
            {
                var (corner, k) = (i * (Cells + 1) + j, (i * Cells + j) * 6);
                int[] two = [corner, corner + 1, corner + Cells + 2, corner, corner + Cells + 2, corner + Cells + 1];
                two.CopyTo(triangles, k);
            }
        var up = Solid.Fold(Vector3.UnitY);
        return new() { Name = "Land", Vertices = places, Normals = [.. places.Select(_ => Vector3.UnitY)], Colors = colors, Uv = [.. places.Select(_ => new Vector4(0, 0, up.X, up.Y))], Triangles = triangles };
    }

    private static float More(this Random dice, float least, float most) => least + dice.NextSingle() * (most - least);

    private static Paint Masonry(Land land) => new(land.Stone.Mix(land.Side, 0.2f), 0.05f);
    private static Paint Wood(Land land) => new(Color.Rgb(0x77573A).Mix(land.Side, 0.35f), 0);

    // The groups fill a circle of their size around the origin.

    private static void Ruin(Solid s, Land land, Random dice)
    {
        Column(s, land, new(-1.5f, 0, 0.9f), dice.More(2, 3));
        Column(s, land, new(1.3f, 0, 1.3f), dice.More(0.9f, 1.5f));
        using (s.At(new(0.2f, 0.42f, -1.2f), yaw: dice.Next(-20, 21), roll: 90)) s.Loft(Masonry(land), 12, new(-1.7f, 0.5f, 0.5f, Fold: 0.07f), new(1.5f, 0.45f, 0.45f, Fold: 0.07f), new(1.75f, 0.2f, 0.3f));
    }

    private static void Column(Solid s, Land land, Vector3 at, float high)
    {
        using var place = s.At(at);
        s.Block(Masonry(land), default, 1.6f, 0.35f, 1.6f, 0.08f);
        s.Loft(Masonry(land), 12, new(0.3f, 0.56f, 0.56f, Fold: 0.07f), new(high, 0.5f, 0.5f, Fold: 0.07f), new(high + 0.3f, 0.24f, 0.34f, Dx: 0.14f));
    }

    private static void Arch(Solid s, Land land, Random dice)
    {
        var high = dice.More(2.1f, 2.6f);
        foreach (var side in new[] { -1, 1 }) s.Block(Masonry(land), new(side * 1.35f, 0, 0.4f), 0.95f, high, 0.95f, 0.1f, 0.92f);
        s.Block(Masonry(land), new(-0.35f, high - 0.02f, 0.4f), 3.1f, 0.6f, 1.05f, 0.1f);
        s.Block(Masonry(land), new(1.9f, 0, -1.4f), 0.9f, 0.6f, 0.8f, 0.1f);
    }

    private static void Camp(Solid s, Land land, Random dice)
    {
        var cloth = new Paint(land.Top.Mix(Color.Rgb(0xD9C9A4), 0.45f).Dark(0.1f), 0);
        foreach (var (x, z, size) in new[] { (-1.1f, 0.9f, 1f), (1.5f, 1.3f, 0.75f) })
            using (s.At(new(x, 0, z), yaw: dice.Next(-30, 31), scale: size))
            {
                s.Loft(cloth, 8, new(0, 1.5f, 1.3f, 5), new(0.55f, 1.32f, 1.12f, 5), new(1.9f, 0.14f, 0.14f));
                s.Loft(cloth with { Color = cloth.Color.Dark(0.55f) }, 6, new(0, 0.42f, 0.1f, Dz: -1.28f), new(1.1f, 0.06f, 0.1f, Dz: -0.76f));
                s.Limb(Wood(land), new(0, 1.8f, 0), new(0, 2.2f, 0), 0.06f, 0.05f, 6);
            }
        using (s.At(new(0.4f, 0, -1.4f))) Crate(s, land, dice);
    }

    private static void Bones(Solid s, Land land, Random dice)
    {
        var bone = new Paint(Color.Rgb(0xCFC3A6).Mix(land.Around, 0.3f), 0.05f);
        s.Horn(bone, 0.15f, 0.08f, new(1.7f, 0.9f, 0), new(0.2f, 1.3f, 0), new(-1.4f, 0.8f, 0), new(-2.6f, 0, 0.3f));
        for (var i = 0; i < 4; i++)
        {
            var (x, wide) = (1.3f - i * 0.75f, 1.05f - i * 0.12f);
            foreach (var side in new[] { -1, 1 }) s.Horn(bone, 0.13f, 0.07f, new(x, 1.15f, 0), new(x - 0.1f, 0.95f, side * wide * 0.8f), new(x - 0.2f, 0, side * wide));
        }
        using (s.At(new(2.5f, 0, dice.More(-0.3f, 0.3f)), scale: 1.5f)) Skull(s, land, dice);
    }

    private static void Boulders(Solid s, Land land, Random dice)
    {
        TileArt.Rock(s, land, new(-0.5f, 0, 0.5f), 1.55f, dice);
        TileArt.Rock(s, land, new(1.5f, 0, -0.2f), 0.95f, dice);
        TileArt.Rock(s, land, new(-0.2f, 0, -1.5f), 0.55f, dice);
    }

    private static void Grove(Solid s, Land land, Random dice)
    {
        PlantArt.Tree(s, land, new(-0.9f, 0, 0.8f), 1.5f, dice);
        PlantArt.Tree(s, land, new(1.5f, 0, 0.4f), 1.1f, dice);
        using (s.At(new(0.2f, 0, -1.4f))) Stump(s, land, dice);
    }

    private static void Firs(Solid s, Land land, Random dice)
    {
        PlantArt.Fir(s, land, new(-1, 0, 0.7f), 1.5f, dice);
        PlantArt.Fir(s, land, new(1.3f, 0, 0.9f), 1.15f, dice);
        PlantArt.Fir(s, land, new(0.3f, 0, -1.2f), 0.8f, dice);
    }

    private static void Fence(Solid s, Land land, Random dice)
    {
        for (var i = 0; i < 4; i++) s.Block(Wood(land), new(-2.4f + i * 1.5f, 0, 0.9f), 0.2f, 1.15f, 0.2f, 0.04f);
        foreach (var high in new[] { 0.45f, 0.85f }) s.Limb(Wood(land), new(-2.6f, high, 0.9f), new(high > 0.5f ? 1 : 2.3f, high - (high > 0.5f ? 0.1f : 0), 0.9f), 0.07f, 0.07f, 6);
        var hay = new Paint(Color.Rgb(0xC9A84E).Mix(land.Around, 0.25f), 0);
        s.Loft(hay, 10, new(0, 1, 1), new(0.6f, 1.1f, 1.1f, Fold: 0.05f), new(1.35f, 0.62f, 0.62f, Fold: 0.08f), new(1.7f, 0.1f, 0.1f));
    }

    private static void Logs(Solid s, Land land, Random dice)
    {
        foreach (var (x, y) in new[] { (-0.75f, 0.38f), (0.05f, 0.38f), (-0.35f, 1.05f) })
            using (s.At(new(x, y, 0.4f), pitch: 90))
            {
                s.Loft(Wood(land), 8, new(-1.5f, 0.4f, 0.4f), new(1.5f, 0.38f, 0.38f));
                s.Loft(new(Color.Rgb(0xC59A62).Mix(land.Around, 0.2f), 0), 8, new(-1.53f, 0.3f, 0.3f), new(1.53f, 0.3f, 0.3f));
            }
        using (s.At(new(1.7f, 0, -0.9f))) Stump(s, land, dice);
        PlantArt.Tree(s, land, new(1.5f, 0, 1.7f), 1.15f, dice);
    }

    private static void Crystals(Solid s, Land land, Random dice)
    {
        foreach (var (x, z, size) in new[] { (-0.6f, 0.6f, 1.9f), (0.7f, 0.9f, 1.25f), (0.5f, -0.5f, 0.85f) })
            using (s.At(new(x, 0, z), scale: size)) Crystal(s, land, dice);
    }

    private static void Mushrooms(Solid s, Land land, Random dice)
    {
        foreach (var (x, z, size) in new[] { (-0.8f, 0.7f, 2.5f), (1.2f, 0.9f, 1.7f), (0.4f, -1, 1.1f) })
            using (s.At(new(x, 0, z), scale: size)) Mushroom(s, land, dice);
    }

    private static void Spikes(Solid s, Land land, Random dice)
    {
        foreach (var (x, z, size) in new[] { (-0.9f, 0.7f, 2.1f), (0.7f, 1, 1.5f), (1.5f, -0.6f, 1), (-0.4f, -1, 0.8f) })
            using (s.At(new(x, 0, z), yaw: dice.Next(360), scale: size)) Spike(s, land, dice);
    }

    private static void Banners(Solid s, Land land, Random dice)
    {
        // No banner has the colour of a side.
        var cloth = new Paint(Color.Rgb(0x54424A).Mix(land.Side, 0.2f), 0);
        foreach (var (x, high) in new[] { (-1.2f, 2.9f), (0.9f, 2.3f) })
        {
            s.Limb(Wood(land), new(x, 0, 0.6f), new(x, high, 0.6f), 0.09f, 0.07f, 6);
            s.Limb(Wood(land), new(x - 0.7f, high - 0.15f, 0.6f), new(x + 0.7f, high - 0.15f, 0.6f), 0.06f, 0.06f, 6);
            s.Sheet(cloth, cloth, 2, 2, 0.06f, (u, v) => new(x + (u - 0.5f) * 1.15f, high - 0.2f - v * (1.5f - MathF.Abs(u - 0.5f) * 0.7f), 0.5f - v * 0.12f));
        }
        TileArt.Rock(s, land, new(0, 0, -0.9f), 0.7f, dice);
    }

    // The small things are low, and about as wide as half a tile.

    private static void Stone(Solid s, Land land, Random dice) => TileArt.Rock(s, land, default, dice.More(0.4f, 0.62f), dice);
    private static void Bush(Solid s, Land land, Random dice) => PlantArt.Bush(s, land, default, 0.8f, dice);
    private static void Fir(Solid s, Land land, Random dice) => PlantArt.Fir(s, land, default, 0.6f, dice);
    private static void Drum(Solid s, Land land, Random dice) => s.Loft(Masonry(land), 12, new(-0.05f, 0.56f, 0.56f, Fold: 0.07f), new(dice.More(0.35f, 0.6f), 0.52f, 0.52f, Fold: 0.07f));
    private static void Spike(Solid s, Land land, Random dice) =>
        s.Loft(new(land.Stone.Mix(land.Side, 0.45f), 0.05f), 6, new(-0.05f, 0.42f, 0.36f), new(0.6f, 0.26f, 0.22f, Dx: 0.08f), new(1.3f, 0.02f, 0.02f, Dx: 0.3f));

    private static void Stump(Solid s, Land land, Random dice)
    {
        s.Loft(Wood(land), 8, new(-0.05f, 0.62f, 0.62f, Fold: 0.15f), new(0.25f, 0.44f, 0.44f), new(0.55f, 0.42f, 0.42f));
        s.Loft(new(Color.Rgb(0xC59A62).Mix(land.Around, 0.2f), 0), 8, new(0.54f, 0.34f, 0.34f), new(0.58f, 0.33f, 0.33f));
    }

    private static void Crate(Solid s, Land land, Random dice)
    {
        var box = Wood(land);
        s.Block(box with { Color = box.Color.Light(0.14f) }, default, 0.86f, 0.76f, 0.86f, 0.04f);
        foreach (var side in new[] { -1, 0, 1 }) s.Block(box with { Color = box.Color.Light(0.05f) }, new(side * 0.24f, 0.74f, 0), 0.2f, 0.06f, 0.7f, 0.02f);
        if (dice.Next(2) == 0) s.Loft(box, 8, new(0, 0.3f, 0.3f, Dx: 0.9f, Dz: 0.2f), new(0.35f, 0.38f, 0.38f, Dx: 0.9f, Dz: 0.2f), new(0.75f, 0.3f, 0.3f, Dx: 0.9f, Dz: 0.2f));
    }

    private static void Skull(Solid s, Land land, Random dice)
    {
        var bone = new Paint(Color.Rgb(0xCFC3A6).Mix(land.Around, 0.3f), 0.05f);
        s.Ball(bone, new(0, 0.3f, 0), 0.42f, 0.34f, 0.38f, 8);
        s.Block(bone, new(0.42f, 0.02f, 0), 0.5f, 0.26f, 0.36f, 0.06f);
        foreach (var side in new[] { -1, 1 }) s.Horn(bone, 0.1f, 0.02f, new(-0.05f, 0.45f, side * 0.3f), new(0, 0.75f, side * 0.62f), new(0.3f, 0.95f, side * 0.7f));
    }

    private static void Crystal(Solid s, Land land, Random dice)
    {
        var glass = new Paint(land.Water.Mix(land.Stone, 0.35f).Light(0.3f), 0.4f, 0.15f);
        foreach (var (lean, around, size) in new[] { (6, 0, 1f), (28, 130, 0.62f), (30, 250, 0.5f) })
            using (s.At(default, yaw: around + dice.Next(-20, 21), pitch: lean, scale: size))
                s.Loft(glass, 6, new(-0.1f, 0.2f, 0.2f), new(0.85f, 0.3f, 0.3f), new(1.35f, 0.02f, 0.02f));
    }

    private static void Mushroom(Solid s, Land land, Random dice)
    {
        s.Limb(new(Color.Rgb(0xB9B0CC).Mix(land.Around, 0.35f), 0), default, new(0.05f, 0.62f, 0), 0.14f, 0.1f, 6);
        using (s.At(new(0.05f, 0.55f, 0), roll: dice.Next(-8, 9))) s.Loft(new(land.Leaf.Mix(land.Around, 0.3f), 0.1f), 10, new(0, 0.5f, 0.5f), new(0.06f, 0.56f, 0.56f), new(0.26f, 0.38f, 0.38f), new(0.36f, 0.1f, 0.1f));
    }
}
