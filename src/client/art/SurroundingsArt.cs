using Engine;

namespace Art;

/// <summary>
/// Builds the land around a board as one place: rock rises in steps behind one long side, a bank falls to water beyond the other, and a paved path leads from both ends of the board out of the picture. At one end it passes through a broken wall, at the other it passes a camp, a ruin or a grove. The arrangement's number draws what stands where.
/// </summary>
/// <remarks>In a wide window the rock lies at the far side of the board, where it hides nothing.</remarks>
internal static class SurroundingsArt
{
    /// <summary>How far from an end of the board its wall or its group stands.</summary>
    private const float Outside = 3.4f;

    private delegate void Maker(Solid s, Land land, Random dice);

    /// <param name="Main">The groups of which one stands at an end of the board.</param>
    /// <param name="Wild">What grows on the rock.</param>
    /// <param name="Small">The things that lie around a group.</param>
    /// <param name="Walls">What the path passes through at the other end.</param>
    private sealed record Wares(Maker[] Main, Maker[] Wild, Maker[] Small, Maker[] Walls);

    private static readonly Wares _desert = new([Camp, Ruin, Bones, Arch], [Bush, Stone], [Crate, Drum, Skull], [StoneWall, Palisade]),
        _meadow = new([Camp, Grove, Ruin, Logs, Fence], [Tree, Tree, Bush], [Stump, Crate, Bush], [Palisade, StoneWall]),
        _snow = new([Camp, Ruin, Crystals, Firs], [Fir, Fir, Fir, Stone], [Crate, Stump, Stone], [Palisade, StoneWall]),
        _night = new([Crystals, Ruin, Mushrooms, Arch], [Crystal, Crystal, Mushroom], [Crystal, Drum, Mushroom], [StoneWall]),
        _rust = new([Bones, Camp, Spikes], [Spike, Spike, Stone], [Skull, Crate, Spike], [Palisade, StoneWall]);

    private static Wares Of(string theme) => theme.ToLowerInvariant() switch { "temperate" => _meadow, "arctic" => _snow, "voyamere" => _night, "mars" => _rust, _ => _desert };

    /// <summary>Whether the group stands at the end with the board's last rows, and the wall at the other end.</summary>
    internal static bool HasCampAtFarEnd(int arrangement) => (arrangement & 1) != 0;

    /// <summary>The meshes of a land: its ground, the rock and the walls on it, the water, and everything that casts a shadow.</summary>
    internal sealed record Meshes(Mesh Ground, Mesh Rock, Mesh Water, Mesh Standing);

    internal static Meshes Bake(string theme, Vector2 board, float floor, int arrangement)
    {
        var (wares, dice, standing) = (Of(theme), new Random(Palette.Hash(theme) + arrangement * 31), new Solid());
        var ground = new LandShape(Land.Get(theme), board / 2, floor, dice.Next(200));
        // Things here are darker and greyer than those on the board, which have a meaning.
        var (land, edge) = (ground.Quiet, ground.Edge);
        var camp = HasCampAtFarEnd(arrangement) ? 1 : -1;
        Group(new(edge.X * 0.46f, camp * (edge.Y + Outside)), Pick(wares.Main), 1.1f);
        for (var i = 0; i < 5; i++)
        {
            var at = new Vector2(edge.X * 0.46f + dice.More(-3.6f, 3.2f), camp * (edge.Y + Outside + dice.More(-2.6f, 4)));
            if (MathF.Abs(at.X - edge.X * 0.46f) > 2.4f || MathF.Abs(at.Y) > edge.Y + Outside + 2.4f) Group(at, Pick(wares.Small), 0.9f);
        }
        var wall = Pick(wares.Walls);
        // The wall follows the path on the side of the rock, and begins anew at the bank.
        foreach (var x in new[] { -2.7f, edge.X - 2.2f })
            using (standing.At(new(x, floor, -camp * (edge.Y + (x < 0 ? 1.9f : 2.6f))), yaw: camp * 90 + dice.Next(-4, 5))) wall(standing, land, dice);
        // The rock bears a few groups of plants, and nothing between them.
        for (var i = 0; i < 11; i++)
        {
            var heart = new Vector2(-edge.X - dice.More(2, 7), (i - 5 + dice.More(-0.3f, 0.3f)) * (edge.Y + 12) / 5);
            var kind = Pick(wares.Wild);
            for (var k = dice.Next(2, 5); k > 0; k--) Group(heart + new Vector2(dice.More(-1.6f, 1.6f), dice.More(-2, 2)), kind, dice.More(0.9f, 1.5f));
        }
        return new(ground.BakeFloor(dice), ground.BakeRock(dice), ground.BakeWater(), standing.Bake("Scenery", 1.6f));

        void Group(Vector2 at, Maker make, float size)
        {
            if (ground.IsFirm(at)) using (standing.At(new(at.X, ground.HeightAt(at), at.Y), yaw: dice.Next(-25, 26), scale: size)) make(standing, land, dice);
        }
        Maker Pick(Maker[] from) => from[dice.Next(from.Length)];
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

    // The walls begin at the path and lead along the x axis, until they are too broken to be seen.

    private static void StoneWall(Solid s, Land land, Random dice)
    {
        s.Block(Masonry(land), default, 1.25f, 2.9f, 1.25f, 0.12f, 0.9f);
        s.Block(Masonry(land), new(0, 2.85f, 0), 1.45f, 0.35f, 1.45f, 0.1f);
        for (var i = 0; i < 7; i++)
        {
            // Each piece of the wall has two rows of stones, and the upper one is gone in places.
            var (x, high) = (1.4f + i * 1.5f, i == 3 ? 0.45f : dice.More(0.9f, 1.3f));
            s.Block(Masonry(land), new(x, 0, 0), 1.56f, high, 0.95f, 0.08f);
            if (i != 3 && dice.Next(3) > 0) s.Block(Masonry(land) with { Color = Masonry(land).Color.Light(0.06f) }, new(x + dice.More(-0.3f, 0.3f), high - 0.02f, 0), 0.95f, 0.55f, 0.85f, 0.08f);
        }
        using (s.At(new(5.6f, 0, -1.2f), yaw: 30, roll: 8)) s.Block(Masonry(land), default, 0.9f, 0.6f, 0.7f, 0.08f);
    }

    private static void Palisade(Solid s, Land land, Random dice)
    {
        Paint wood = Wood(land), iron = new(land.Side.Dark(0.2f), 0.1f);
        foreach (var high in new[] { 0.7f, 1.35f }) s.Limb(iron, new(0, high, -0.3f), new(9.5f, high, -0.3f), 0.08f, 0.08f, 6);
        for (var i = 0; i < 17; i++)
        {
            var (x, high, wide) = (i * 0.58f, i == 0 ? 3 : dice.More(1.6f, 2.1f), i == 0 ? 0.42f : 0.31f);
            if (i is 8 or 9) high *= 0.4f;
            using (s.At(new(x, 0, 0), roll: dice.Next(-4, 5)))
                s.Loft(wood with { Color = wood.Color.Light(dice.NextSingle() * 0.12f) }, 6, new(-0.1f, wide, wide), new(high, wide * 0.92f, wide * 0.92f), new(high + wide * 1.5f, 0.03f, 0.03f));
        }
    }

    // The small things are low, and about as wide as half a tile.

    private static void Stone(Solid s, Land land, Random dice) => TileArt.Rock(s, land, default, dice.More(0.4f, 0.62f), dice);
    private static void Bush(Solid s, Land land, Random dice) => PlantArt.Bush(s, land, default, 0.8f, dice);
    private static void Tree(Solid s, Land land, Random dice) => PlantArt.Tree(s, land, default, 1, dice);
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
