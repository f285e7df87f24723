using System.Collections.Concurrent;
using Engine;
using KalnBattle;
using KalnClient;

namespace Art;

/// <summary>The colours of a theme: tile top and side, the land around the board, leaves, stone and water, and the stony ground on hills.</summary>
internal sealed record Land(Color Top, Color Side, Color Around, Color Leaf, Color Stone, Color Water, Color High)
{
    private static readonly Land _sand = Of(0xBE9768, 0x76543A, 0x866A50, 0x6C9440, 0x8F8590, 0x1F6F6C), _meadow = Of(0x7C8C56, 0x584C38, 0x566448, 0x4E8A3C, 0x8A8F92, 0x2B6F70),
        _snow = Of(0x979FA8, 0x52637A, 0x687A90, 0x5D8C84, 0x8C9BB0, 0x2A6070), _night = Of(0x6C6092, 0x3E3458, 0x4C426E, 0x3FA08E, 0x73688F, 0x1C5A62),
        _rust = Of(0x8E6C58, 0x633A32, 0x945238, 0x8C8A48, 0x8A6A62, 0x7A9A3A);

    /// <summary>Returns the colours of a board's theme; an unknown one looks like the first.</summary>
    public static Land Get(string theme) => theme.ToLowerInvariant() switch { "temperate" => _meadow, "arctic" => _snow, "voyamere" => _night, "mars" => _rust, _ => _sand };

    /// <summary>Returns the colours of a board's tiles, which are lighter than the land around them, and of the rocks on them, which are lighter still.</summary>
    /// <param name="isSecond">Whether for the second ground, which lies on some groups of tiles and is as light as the first.</param>
    internal static Land OfBoard(string theme, bool isSecond = false)
    {
        var land = Get(theme);
        var (top, second, stone, high) = land == _meadow ? (0x94A25E, 0xC09E6A, 0x94949A, 0xAEAE92) : land == _snow ? (0xA8ABAC, 0x96A2B8, 0x5E7096, 0xB4ACA2) : land == _night ? (0x7487A2, 0x48968C, 0x9A98B0, 0xC0B08C)
            : land == _rust ? (0xB68C66, 0x8E9A52, 0x88889A, 0xAA988C) : (0xC89C5E, 0x90A64C, 0x94909C, 0xB2AC86);
        return land with { Top = Color.Rgb(isSecond ? second : top), Stone = Color.Rgb(stone), High = Color.Rgb(high) };
    }

    /// <summary>Whether snow lies on everything that stands here.</summary>
    public bool HasSnow => Side == _snow.Side;

    private static Land Of(int top, int side, int around, int leaf, int stone, int water) =>
        new(Color.Rgb(top), Color.Rgb(side), Color.Rgb(around), Color.Rgb(leaf), Color.Rgb(stone), Color.Rgb(water), Color.Rgb(top).Mix(Color.Rgb(stone), 0.35f).Light(0.08f));
}

/// <summary>Builds the models of tiles and of the land around them. Hexagons have a radius of 2 and two corners on the x axis, so that columns are 3 apart; their top lies at height 0.</summary>
public static class TileArt
{
    public const float Radius = 2, Column = 3, Row = 3.4641016f;

    /// <summary>Returns the place of a tile. Odd columns are shifted by half a row.</summary>
    public static Vector3 At(int column, int row, float height = 0) => new(Column * column, height, Row * row + (column & 1) * Row / 2);

    private const float Inner = Radius - 0.045f;

    /// <summary>The height of water and mud.</summary>
    private const float Level = -0.15f;

    /// <summary>The depth of the boards in a trench and of the earth below them, and the height of the planks of a bridge.</summary>
    private const float Dug = 0.4f, Deep = 0.55f, Planks = 0.08f;

    /// <summary>The styles of tiles on a board.</summary>
    internal const int FirstGround = 1, SecondGround = 2;

    /// <summary>Returns the height at which one stands on a tile.</summary>
    internal static float Footing(string tileId) => tileId switch { "Trench" => -Dug, "Bridge" => Planks, _ => 0 };

    /// <summary>The number of points of a bank between the middles of two edges.</summary>
    private const int Steps = 6;
    private static readonly Color _mud = Color.Rgb(0x4E4A2C), _gilded = Color.Rgb(0xFFD294), _hay = Color.Rgb(0xCBA24E), _sunlit = Color.Rgb(0xFFF2DA);

    /// <summary>The id of the models around a country: the first is its ground, the others are repeated all over it.</summary>
    private const string Around = "(around)";
    private const int RocksAround = 2, ShrubsAround = 4, KindsAround = 8;

    /// <summary>A country that is seen from afar has hundreds of tiles, which need only a quarter of the triangles.</summary>
    private const float FarDetail = 0.6f, FarOutline = 0.08f;
    private static readonly Vector2 _countrySize = new(58, 64);

    private static readonly ConcurrentDictionary<(string Theme, string Id, int Kind, bool IsFar), Lazy<(Mesh Ground, Mesh? Standing, Mesh? Water)>> _made = new();

    private static Lazy<(Mesh Ground, Mesh? Standing, Mesh? Water)> Model((string Theme, string Id, int Kind, bool IsFar) key) => _made.GetOrAdd(key, static k => new(() => Bake(k.Theme, k.Id, k.Kind, k.IsFar)));

    /// <summary>Makes the models of a country on other cores; <see cref="GetFar"/> then only waits for those that are not ready.</summary>
    internal static Task PrepareFar(string theme, IEnumerable<string> tileIds, int variations) => Task.WhenAll(
        tileIds.SelectMany(id => Enumerable.Range(0, variations).Select(variation => KeyOf(theme, id, 0, variation, isFar: true)))
            .Concat(Enumerable.Range(0, KindsAround).Select(kind => KeyOf(theme, Around, 0, kind, isFar: true)))
            .Select(key => Task.Run(() => Model(key).Value)));

    /// <summary>Starts to make a model on another core; <see cref="Get(string, string, int, int)"/> then only waits if it is not ready.</summary>
    internal static void Prepare(string theme, string tileId, int style, int variation) => Task.Run(() => Model(KeyOf(theme, tileId, style, variation)).Value);

    /// <summary>Returns a tile. There is a model for every name; styles and variations of one tile differ in colour and plants.</summary>
    public static SceneObject Get(string theme, string tileId, int style, int variation) =>
        Get(KeyOf(theme, tileId, style, variation), $"Hex_S{style}_{tileId}_{variation + 1:D2}");

    /// <summary>Returns a tile of a country.</summary>
    internal static SceneObject GetFar(string theme, string tileId, int variation) => Get(KeyOf(theme, tileId, 0, variation, isFar: true), tileId);

    /// <summary>Returns the land around a country.</summary>
    internal static SceneObject GetAround(string theme)
    {
        var (whole, dice) = (new SceneObject("Vignette"), new Random(Palette.Hash(theme) + 1));
        whole.AddPart(Find(KeyOf(theme, Around, 0, 0, isFar: true)).Ground, Materials.Ground, "Ground");
        foreach (var at in PlacesAround(_countrySize, dice))
        {
            var kind = dice.Next(9) switch { 0 or 1 => 1 + dice.Next(RocksAround), 2 => 1 + RocksAround, _ => KindsAround - 1 - dice.Next(ShrubsAround) };
            var size = 0.8f + dice.NextSingle() * 0.5f;
            var part = whole.AddPart(Find(KeyOf(theme, Around, 0, kind, isFar: true)).Ground, Materials.Scenery, "Standing").Transform;
            (part.LocalPosition, part.LocalScale, part.LocalAngles) = (at with { Y = LandAround * (1 - size) }, new(size), new(0, dice.Next(360), 0));
        }
        return whole;
    }

    private static SceneObject Get((string Theme, string Id, int Kind, bool IsFar) key, string name) => Assemble(Find(key), name);

    private static (Mesh Ground, Mesh? Standing, Mesh? Water) Find((string Theme, string Id, int Kind, bool IsFar) key)
    {
        while (true)
        {
            var mesh = Model(key);
            if (mesh.Value.Ground != null) return mesh.Value;
            _made.TryRemove(new(key, mesh));
        }
    }

    /// <summary>Makes the meshes of one tile outside of a board. The caller has to destroy them.</summary>
    internal static (Mesh Ground, Mesh? Standing, Mesh? Water) Shape(string theme, string tileId) => Bake(theme.ToLowerInvariant(), tileId, 0, isFar: false);

    internal static SceneObject Assemble((Mesh Ground, Mesh? Standing, Mesh? Water) shape, string name)
    {
        var tile = new SceneObject(name);
        tile.AddPart(shape.Ground, Materials.Ground, "Ground");
        if (shape.Water is { } water) tile.AddPart(water, Materials.Water, "Water");
        if (shape.Standing is { } standing) tile.AddPart(standing, Materials.Scenery, "Standing");
        return tile;
    }

    /// <summary>Forgets the meshes of a tile. Tiles on a board keep them; they are made anew for the next one.</summary>
    internal static void Forget(string theme, string tileId, int style, int variation) => _made.TryRemove(KeyOf(theme, tileId, style, variation), out _);

    private static (string, string, int, bool) KeyOf(string theme, string tileId, int style, int variation, bool isFar = false) =>
        (theme.ToLowerInvariant(), tileId, !isFar && Forms(tileId) ? variation : (style * 31 + variation) & 7 | (style == SecondGround ? SecondGround << 3 : 0) | (isFar ? 0 : variation & (InTown | OnFarm)), isFar);

    /// <summary>Whether neighbouring tiles of this kind form one stream or one hill. The variation of such a tile tells how: see <see cref="Joined"/>.</summary>
    internal static bool Forms(string tileId) => tileId is "Water" or "Swamp" or "Bridge" or "Hill" or "Trench";

    /// <summary>Whether a tile has a level top that reaches to all its edges.</summary>
    internal static bool IsLevel(string tileId) => tileId == "Hill" || !Forms(tileId) && tileId is not ("Chasm" or "BrokenIce" or "BrokenIceBlocker" or "Hole" or "Abyss");

    /// <summary>In the variation of a bridge: it leads over a swamp.</summary>
    private const int OverSwamp = 1 << 6;

    /// <summary>In the variation of a stream: from this bit on stands one more than the edge at which it leaves the board, or 0.</summary>
    private const int Leaves = 7;

    /// <summary>In the variation of a stream that leaves the board: the sea lies before the wall there.</summary>
    private const int ToSea = 1 << 10;

    /// <summary>Returns the variation of a stream or bridge on a board that stands in the sea, or on land. Only a stream that leaves over a long side differs.</summary>
    internal static int Surrounded(int variation, bool bySea) => variation & ~ToSea | (bySea && EndOf(variation) is 1 or 6 ? ToSea : 0);

    /// <summary>In the variation of a tile with rocks: people have left their things there instead.</summary>
    private const int InTown = 1 << 5, OnFarm = 1 << 6;

    /// <summary>Returns the variation of a tile with rocks on a board in such surroundings. Some rocks stay everywhere.</summary>
    internal static int Furnished(int variation, int arrangement) => variation & 7 | SurroundingsArt.PlaceOf(arrangement) switch { Place.Town => InTown, Place.Plain => OnFarm, _ => 0 };

    private static int EndOf(int variation) => variation >> Leaves & 7;

    /// <summary>Returns the variation of a tile whose kind <see cref="Forms"/> a whole with its neighbours: each bit stands for an edge beyond which it goes on.</summary>
    /// <param name="beyond">The kind of the tile beyond each edge, numbered as by <see cref="MarkArt.Neighbour"/>; null beyond the board.</param>
    internal static int Joined(string tileId, Func<int, string?> beyond)
    {
        var joined = 0;
        for (var edge = 0; edge < 6; edge++)
        {
            if (beyond(edge) is not { } other) continue;
            if (other == tileId || tileId == "Bridge" && other is "Water" or "Swamp" || other == "Bridge" && tileId is "Water" or "Swamp") joined |= 1 << edge;
            if (tileId == "Bridge" && other == "Swamp") joined |= OverSwamp;
        }
        if (tileId is not ("Water" or "Bridge") || int.PopCount(joined & 63) != 1 || (joined & OverSwamp) != 0) return joined;
        // A stream that would end at the rim of the board comes or goes there, if possible straight on.
        foreach (var turn in (ReadOnlySpan<int>)[3, 2, 4])
        {
            var edge = (int.TrailingZeroCount(joined & 63) + turn) % 6;
            if (beyond(edge) == null) return joined | 1 << edge | edge + 1 << Leaves;
        }
        return joined;
    }

    private static ((string, Vector2, int, bool) Of, Task<(SurroundingsArt.Meshes Land, Mesh Bank, Mesh Foot)> Made)? _land;

    /// <summary>Starts to make the land around a board on another core.</summary>
    internal static void PrepareSurroundings(string theme, Vector2 board, int variant)
    {
        var isAcross = SurroundingsArt.IsAcross;
        _land = ((theme, board, variant, isAcross), Task.Run(() => BakeAround(theme, board, variant, isAcross)));
    }

    /// <summary>Returns the land around a board, from its edge outwards, with the places of the two machines of war before and behind it.</summary>
    public static SceneObject Surroundings(string theme, Vector2 board, int variant)
    {
        // These meshes are not shared: they are destroyed with their board.
        var isAcross = SurroundingsArt.IsAcross;
        var (land, bank, foot) = _land is { } prepared && prepared.Of == (theme, board, variant, isAcross) ? prepared.Made.GetAwaiter().GetResult() : BakeAround(theme, board, variant, isAcross);
        _land = null;
        EffectPictures.SetGround(Land.Get(theme));
        var root = new SceneObject("Vignette");
        foreach (var (name, mesh, material) in new[] { ("Ground", land.Ground, Materials.Ground), ("Rock", land.Rock, Materials.Surroundings), ("Water", land.Water, Materials.Water), ("Standing", land.Standing, Materials.Surroundings) })
            root.AddPart(mesh, material, name).SceneObject.Add<LandFront>();
        var upright = root.Transform.Find("Standing")!.SceneObject.Add<UprightThings>();
        (upright.Theme, upright.Board, upright.Arrangement, upright.IsAcross) = (theme, board, variant, isAcross);
        root.AddPart(bank, Materials.Ground, "Bank");
        root.AddPart(foot, Materials.Mark, "Foot");
        foreach (var (name, z) in new[] { ("Bottom", -board.Y / 2 - 3.5f), ("Top", board.Y / 2 + 3.5f) })
        {
            var marker = new SceneObject($"MachineOfWar_{name}").Transform;
            marker.SetParent(root.Transform, false);
            marker.SceneObject.Add<MachineOfWarPositioning>().position = Enum.Parse<MachineOfWarPosition>(name);
            marker.LocalPosition = new(0, 0, z);
        }
        return root;
    }

    /// <summary>The height of the land around a board or a country, and of the objects on it.</summary>
    internal const float LandAround = -0.8f;

    private static (SurroundingsArt.Meshes Land, Mesh Bank, Mesh Foot) BakeAround(string theme, Vector2 board, int variant, bool isAcross)
    {
        var (bank, foot) = BoardFootArt.Bake(Land.Get(theme), ((int)MathF.Round((board.X - 1) / Column), (int)MathF.Round((board.Y - 1) / Row)), LandAround - 0.1f, new(variant));
        return (SurroundingsArt.Bake(theme, board, LandAround, variant, isAcross), bank, foot);
    }

    /// <summary>Makes one of the models around a country. A single one takes far less time than a model of all objects there.</summary>
    private static Mesh BakeAround(string theme, int kind)
    {
        var (land, dice, standing, at) = (Land.Get(theme), new Random(Palette.Hash(theme) + kind), new Solid(FarDetail), new Vector3(0, LandAround, 0));
        switch (kind)
        {
            case 0: return Floor(land, _countrySize);
            case <= RocksAround: Rocks(standing, land, at, dice); break;
            case < KindsAround - ShrubsAround: Ruin(standing, land, at, 3.2f, dice); break;
            default: Shrubs(standing, land, at, dice); break;
        }
        return standing.Bake("Scenery", 1.6f, small: FarOutline);
    }

    private static Mesh Floor(Land land, Vector2 board)
    {
        var (floor, ground) = (new Paint(land.Around.Dark(0.12f), 0), new Solid());
        // The ground is very wide, as wide windows see far to both sides when the camera is far away.
        ground.Sheet(floor, floor, 16, 16, 0.02f, (u, v) => new((u * 2 - 1) * (board.X / 2 + 110), LandAround - 0.1f, (v * 2 - 1) * (board.Y / 2 + 60)));
        return ground.Bake("Land", ownShade: _ => 1);
    }

    private static IEnumerable<Vector3> PlacesAround(Vector2 board, Random dice)
    {
        var half = board / 2;
        for (var i = 0; i < 150; i++)
        {
            var at = new Vector3((dice.NextSingle() * 2 - 1) * (half.X + 18), LandAround, (dice.NextSingle() * 2 - 1) * (half.Y + 22));
            if (MathF.Abs(at.X) < half.X + 1.5f && MathF.Abs(at.Z) < half.Y + 1.5f || MathF.Abs(at.X) < 5 && MathF.Abs(at.Z) < half.Y + 8) continue;
            yield return at;
        }
    }

    private static void Rocks(Solid s, Land land, Vector3 at, Random dice)
    {
        Rock(s, land, at, 0.9f + dice.NextSingle() * 1.2f, dice);
        Rock(s, land, at + new Vector3(1.3f, 0, 0.5f), 0.6f, dice);
    }

    private static void Shrubs(Solid s, Land land, Vector3 at, Random dice)
    {
        for (var k = 0; k < 2; k++) PlantArt.Bush(s, land, at + new Vector3(dice.NextSingle() * 2.4f, 0, dice.NextSingle() * 2.4f), 0.5f + dice.NextSingle() * 0.5f, dice);
    }

    private static readonly ConcurrentDictionary<(string Theme, bool IsDry), Lazy<Mesh>> _parted = new();

    /// <summary>Returns the plants of a tile as they stand around a unit, seen by the player; null for plants that do not part.</summary>
    internal static Mesh? Parted(string theme, string tileId) => tileId is not ("Shrub" or "DryBush") ? null : _parted.GetOrAdd((theme.ToLowerInvariant(), tileId == "DryBush"), static key => new(() =>
    {
        var (land, plants) = (Land.OfBoard(key.Theme), new Solid());
        PlantArt.Parted(plants, key.IsDry ? Withered(land) : land, new(5));
        return plants.Bake("Parted", 1.6f);
    })).Value;

    private static (Mesh, Mesh?, Mesh?) Bake(string theme, string id, int kind, bool isFar)
    {
        // Nobody should have to wait for them in a battle.
        if (!isFar) Parted(theme, id);
        if (id == Around) return (BakeAround(theme, kind), null, null);
        var land = isFar ? Land.Get(theme) : Land.OfBoard(theme, !Forms(id) && (kind >> 3 & 3) == SecondGround);
        var dice = new Random(Palette.Hash($"{theme}/{id}") + kind);
        Solid ground = new(), standing = new(isFar ? FarDetail : 1), water = new();
        // The camera looks along the depth axis, so high objects stand at the back, where they hide no unit.
        using (ground.In(Matrix4x4.CreateScale(1, 1, -1)))
        using (standing.In(Matrix4x4.CreateScale(1, 1, -1)))
        using (water.In(Matrix4x4.CreateScale(1, 1, -1)))
            Build(id, kind, land, ground, standing, water, dice, isFar);
        // The foot of a hill lies a whole step below its top, and is still seen.
        var dim = id == "Hill" ? 0.5f : id == "Chasm" ? 0.7f : 1.1f;
        var fromWall = id == "Trench" ? FromBank(edge => (kind >> edge & 1) != 0, 0.36f, 0.85f) : null;
        return (ground.Bake(id, ownShade: p => fromWall != null && p.Y < -0.3f && p.Y > -Deep - 0.1f ? 0.3f + 0.6f * fromWall(p) : Math.Clamp(1 + p.Y * dim, 0.25f, 1)), standing.Empty ? null : standing.Bake(id, 1.6f, small: isFar ? FarOutline : null), water.Empty
            ? null : water.Bake(id, ownShade: Forms(id) ? OfStream(kind) : Rim));
    }

    private static Func<Vector3, float> OfStream(int kind)
    {
        var (fromBank, end) = (FromBank(edge => (kind >> edge & 1) != 0), Corner(EndOf(kind) - 0.5f));
        return EndOf(kind) == 0 ? fromBank : p =>
        {
            var (away, aside) = (Vector3.Dot(p, end) - Row / 2, MathF.Abs(p.X * end.Z - p.Z * end.X));
            if (away < 0.02f) return fromBank(p);
            if ((kind & ToSea) != 0) return away < Rapids - 0.1f ? Math.Clamp((0.9f - aside) / 0.9f + 0.11f, 0, 1) : p.Y > Sea + 0.1f ? Math.Clamp((0.95f - aside) * 0.25f, 0.1f, 1) : 0.1f;
            // Falling water is nearly white. The pool below has foam where it comes in, and around its rim.
            return p.Y > Foot + 0.05f ? Math.Clamp((0.95f - aside) * 0.6f, 0.08f, 1)
                : MathF.Min(Math.Clamp((away - 0.3f) / 0.4f, 0.2f, 1), Math.Clamp(1.25f - new Vector2((away - PoolAway) / PoolLong, aside / PoolWide).Length(), 0.2f, 1));
        };
    }

    /// <summary>Returns a function that is 0 at the banks of a <see cref="Pool"/> and 1 far from them.</summary>
    private static Func<Vector3, float> FromBank(Func<int, bool> goesOn, float ends = 0.5f, float sides = 0.5f)
    {
        Vector3[] bank = [.. BankOf(goesOn, Steps, ends, sides).Where(at => at.Edge != at.Shore).Select(at => at.Shore)];
        return p => bank.Length == 0 ? 1 : Math.Clamp(bank.Min(at => new Vector2(p.X - at.X, p.Z - at.Z).Length()) / 0.9f + 0.11f, 0, 1);
    }

    /// <summary>Returns 0 at the edge of a tile and 1 in its middle.</summary>
    private static float Rim(Vector3 p) => Math.Clamp(1.15f - new Vector2(p.X, p.Z).Length() / Radius, 0, 1);

    /// <summary>The arrangements of rocks on a tile: a heap, one tall stone, flat slabs, and three small stones. Each stone has its place, from the back to the front and to the side, its width and its height.</summary>
    private static readonly (float X, float Z, float Wide, float High)[][] _rocks =
    [
        [(-0.35f, -0.35f, 1, 1), (0.7f, -0.1f, 0.72f, 0.72f), (0.05f, 0.7f, 0.52f, 0.52f), (-1, 0.5f, 0.36f, 0.36f)],
        [(0, 0.1f, 0.94f, 1), (0.7f, -0.8f, 0.42f, 0.36f)],
        [(-0.3f, 0.35f, 1.2f, 0.42f), (0.5f, -0.55f, 0.95f, 0.3f), (-0.5f, -0.95f, 0.42f, 0.4f)],
        [(-0.5f, 0.1f, 0.8f, 0.8f), (0.45f, -0.75f, 0.76f, 0.64f), (0.5f, 0.8f, 0.68f, 0.54f)],
    ];

    /// <summary>The arrangements of bushes on a tile: a large one with a small one, a single wide one, three small ones, and two slender ones. They stand where they hide nobody on the tiles behind.</summary>
    private static readonly (float X, float Z, float Wide, float High)[][] _bushes =
    [
        [(0.5f, -0.6f, 0.88f, 0.88f), (0, 0.85f, 0.58f, 0.58f)],
        [(0.25f, 0, 1.12f, 0.88f)],
        [(-0.45f, 0.1f, 0.54f, 0.54f), (0.5f, -0.8f, 0.58f, 0.55f), (0.6f, 0.75f, 0.5f, 0.48f)],
        [(-0.1f, -0.65f, 0.66f, 0.8f), (0.4f, 0.6f, 0.7f, 0.84f)],
    ];

    private static Matrix4x4 Stretched(float x, float z, float wide, float high) => Matrix4x4.CreateScale(wide, high, wide) * Matrix4x4.CreateTranslation(x, 0, z);

    /// <summary>Returns the variation of a tile with rocks or bushes. Neighbours never have the same arrangement, whatever their ground: <see cref="KeyOf"/> takes the style out again.</summary>
    internal static int Arranged(int column, int row, int style) => column + 3 * (row - (column >> 1)) + style & 7;

    /// <summary>Whether things stand on such a tile in one of several arrangements.</summary>
    internal static bool IsArranged(string tileId) => tileId is "Rock" or "Shrub" or "DryBush";

    private static void Build(string id, int kind, Land land, Solid ground, Solid standing, Solid water, Random dice, bool isFar)
    {
        // On a board the ground is one, and painted as a whole: see BoardGroundArt.
        var vary = (dice.NextSingle() * 0.12f - 0.06f) * (isFar ? 1 : 0);
        var top = new Paint(vary > 0 ? land.Top.Light(vary) : land.Top.Mix(land.Side, -vary * 2.4f), 0);
        var (side, stone, wood) = (Rim(land), new Paint(land.Stone.Mix(land.Top, 0.4f), 0.05f), new Paint(Color.Rgb(0x8A6038).Mix(land.Side, 0.25f), 0));
        bool Is(params ReadOnlySpan<string> words)
        {
            foreach (var word in words)
                if (id.Contains(word, StringComparison.OrdinalIgnoreCase)) return true;
            return false;
        }

        // The model is built as in a mirror, so its edges are counted the other way round.
        bool GoesOn(int edge) => !isFar && Forms(id) && (kind >> 5 - (edge + 6) % 6 & 1) != 0;

        if (Is("Swamp", "Water", "River", "Pool", "Lake", "Bridge"))
        {
            var isSwamp = Is("Swamp") || Is("Bridge") && (kind & OverSwamp) != 0;
            Pool(land, top, isSwamp, ground, water, BankOf(GoesOn, isFar ? 2 : Steps));
            if (!isFar && EndOf(kind) is > 0 and var edge)
            {
                if (IsSpring(edge - 1)) Spring(standing, water, land, 6 - edge, dice);
                else if ((kind & ToSea) != 0) Mouth(standing, water, land, 6 - edge, dice);
                else Fall(standing, water, land, 6 - edge, dice);
            }
            if (Is("Bridge")) Bridge(standing, wood, dice, Flow(GoesOn));
            else if (isSwamp) Reeds(land, ground, standing, dice);
            return;
        }
        if (Is("Ice"))
        {
            // This is the water below the ice, which is seen when the ice breaks.
            using (ground.At(default, yaw: 30)) ground.Loft(top, 6, new(-1.2f, Inner, Inner), new(-0.09f, Inner, Inner), new(0, Inner - 0.11f, Inner - 0.11f), new(0, Inner - 0.26f, Inner - 0.26f),
                new(-0.42f, Inner - 0.34f, Inner - 0.34f));
            using (water.At(default, yaw: 30)) water.Loft(new(land.Water.Dark(0.35f), 2), 6, new(-0.31f, Inner - 0.3f, Inner - 0.3f), new(-0.3f, 1.0f, 1.0f), new(-0.29f, 0.02f, 0.02f));
            for (var i = 0; i < 5; i++)
                using (ground.At(Corner(i * 1.2f + dice.NextSingle() * 0.4f) * 1.18f + new Vector3(0, -0.3f, 0), yaw: dice.Next(360), roll: dice.Next(-7, 8)))
                    ground.Loft(Frost(land), 5, new(-0.05f, 0.40f, 0.30f), new(0.08f, 0.38f, 0.28f), new(0.11f, 0.32f, 0.23f));
            return;
        }
        if (Is("Chasm", "Hole", "Abyss"))
        {
            Hole(ground, land, top, dice);
            return;
        }
        if (Is("Trench"))
        {
            var flow = Flow(GoesOn);
            Trench(land, top, ground, BankOf(GoesOn, Steps, 0.36f, 0.85f), flow);
            // Only the long sides have sandbags; the ends are open.
            for (var i = 0; i < 6; i++)
                if (!GoesOn(i) && MathF.Abs(MathF.Sin((60 * i + 30 - flow) * MathF.PI / 180)) > 0.8f) Sandbags(standing, land, dice, i);
            return;
        }

        if (Is("Hill")) Hill(ground, land, top, GoesOn);
        else
            using (ground.At(default, yaw: 30))
            {
                // On a board the tiles touch, and the lines between them are painted: see BoardGroundArt.
                var (wide, edge) = isFar ? (Inner, 0.11f) : (Radius - 0.005f, 0.04f);
                ground.Loft(side, 6, new(-1.2f, wide, wide), new(-0.15f, wide, wide));
                ground.Loft(top, 6, new(-0.15f, wide, wide), new(edge * -0.8f, wide, wide), new(0, wide - edge, wide - edge));
            }
        var (arrangement, flip) = (isFar ? 0 : kind & 3, (kind & (isFar ? 1 : 4)) == 0 ? 1 : -1);
        if (Is("DryBush", "Dead"))
        {
            foreach (var (x, z, wide, high) in _bushes[arrangement])
                using (standing.In(Stretched(x, z * flip, wide, high))) DryBush(standing, land, default, 1, dice);
        }
        else if (Is("Shrub", "Bush", "Forest", "Tree", "Jungle"))
        {
            foreach (var (x, z, wide, high) in isFar ? [(-0.7f, -0.6f, 0.85f, 0.85f), (0.75f, 0.2f, 0.7f, 0.7f)] : _bushes[arrangement])
                using (standing.In(Stretched(x, z * flip, wide, high)))
                {
                    PlantArt.Bush(standing, land, default, 1, dice);
                    if (!isFar && arrangement < 2 && wide > 0.8f) Blossoms(standing, land, dice);
                }
            using var flat = ground.In(isFar ? Matrix4x4.Identity : Lying(0));
            for (var i = 0; i < (isFar ? 3 : 7); i++) Tuft(ground, land, new(dice.NextSingle() * 2.4f - 1.2f, 0, dice.NextSingle() * 2.2f - 1.1f), 0.34f, dice);
        }
        else if (Is("Rock", "Stone", "Mountain", "Block", "Wall"))
        {
            // Flat slabs of rock lie in towns and fields too.
            var (isTown, isFarm) = arrangement == 2 ? (false, false) : (!isFar && (kind & InTown) != 0, !isFar && (kind & OnFarm) != 0);
            foreach (var (x, z, wide, high) in _rocks[arrangement])
                using (standing.In(Stretched(x, z * flip, wide, isTown || isFarm ? wide : high)))
                {
                    if (isTown && wide < 0.6f) Barrel(standing, land);
                    else if (isTown) Crate(standing, land, dice);
                    else if (isFarm && wide < 0.4f) Tuft(standing, land with { Leaf = _hay, Top = _hay }, default, 0.9f, dice);
                    else if (isFarm) Bale(standing, land, dice);
                    else Rock(standing, land, default, 1, dice, isLit: !isFar);
                }
        }
        else if (Is("FirstAid", "Heal", "Supply"))
        {
            // The chest stands at the back, both in wide and in upright windows, so that it is seen behind whoever comes for help.
            Paint white = new(Color.Rgb(0xF4F6FF), 0.1f, 0.2f), green = new(Color.Rgb(0x18A63C), 0, 0.4f), box = new(Color.Rgb(0x8A5A34), 0.05f), iron = new(Color.Rgb(0x4A4C5C), 0.3f);
            using var chest = standing.At(new(-0.5f, 0, -0.3f), yaw: 8);
            standing.Block(box, default, 1.6f, 0.5f, 2, 0.06f);
            foreach (var z in new[] { -0.8f, 0.8f }) standing.Block(iron, new(0, -0.02f, z), 1.7f, 0.6f, 0.16f, 0.03f);
            standing.Block(white, new(0, 0.46f, 0), 1.46f, 0.1f, 1.4f, 0.04f);
            standing.Block(green, new(0, 0.53f, 0), 0.4f, 0.08f, 1.14f, 0.03f);
            standing.Block(green, new(0, 0.53f, 0), 1.14f, 0.08f, 0.4f, 0.03f);
        }
        else if (Is("Cover")) Wall(standing, ground, land, dice);
        else if (Is("Teleport", "Portal"))
        {
            standing.Horn(stone, 0.15f, 0.15f, [.. Enumerable.Range(0, 25).Select(i => new Vector3(MathF.Cos(i * MathF.Tau / 24), 0.02f, MathF.Sin(i * MathF.Tau / 24)) * 1.2f)]);
            ground.Loft(new(Palette.Cyan.Dark(0.25f), 0, 0.8f), 16, new(0, 1.2f, 1.2f), new(0.02f, 1.18f, 1.18f));
            ground.Loft(new(Palette.Cyan.Light(0.45f), 0, 1), 16, new(0.02f, 0.74f, 0.74f), new(0.04f, 0.7f, 0.7f));
        }
        else if (isFar && !Is("Hill")) Plain(ground, land, top.Color, kind, dice);
    }

    /// <summary>Builds what lies on the plain tiles of a country: some pebbles or some grass, or nothing. On boards both lie in groups that go over several tiles: see <see cref="BoardGroundArt"/>.</summary>
    private static void Plain(Solid ground, Land land, Color top, int kind, Random dice)
    {
        for (var i = kind switch { 3 => 5, 5 or 6 => 1, _ => 0 }; i > 0; i--) Pebble(ground, land, top, Spot(dice, 0.9f, 1.6f), dice);
        for (var i = kind switch { 1 => 3, 4 => 4, 6 => 1, _ => 0 }; i > 0; i--) Tuft(ground, land, Spot(dice, 0.9f, 1.5f), 0.26f, dice);
    }

    private static void Pebble(Solid s, Land land, Color top, Vector3 at, Random dice) => s.Ball(new(land.Stone.Mix(top, 0.45f), 0.05f), at, 0.1f + dice.NextSingle() * 0.1f, 0.08f, 0.12f, 6);

    /// <summary>Builds water or mud with its bank. Where it goes on in the next tile, the banks of both meet.</summary>
    private static void Pool(Land land, Paint top, bool isSwamp, Solid ground, Solid water, List<(Vector3 Edge, Vector3 Shore)> line)
    {
        Vector3[] Line(float inwards, float high) =>
            [.. line.Select(at => Vector3.Lerp(at.Edge, at.Shore, inwards) with { Y = at.Edge == at.Shore ? MathF.Min(high, Level - 0.05f) : high })];
        Vector3[] Inside(float inwards, float high) => [.. line.Select(at => (at.Shore * (1 - inwards)) with { Y = high })];
        var bank = new Paint(isSwamp ? _mud.Mix(land.Top, 0.35f) : land.Side.Mix(land.Top, 0.35f), 0);
        ground.Skin(Rim(land), Line(0, -1.2f), Line(0, -0.1f));
        ground.Skin(top, Line(0, -0.1f), Line(0.14f, 0), Line(0.55f, -0.01f));
        ground.Skin(bank, Line(0.55f, -0.01f), Line(1, Level + 0.01f), Inside(0.08f, Level - 0.2f));
        if (isSwamp) ground.Skin(new(_mud, 0.25f), Inside(0, Level), Inside(0.5f, Level), Inside(1, Level));
        else water.Skin(new(land.Water, 2), Inside(0, Level), Inside(0.3f, Level), Inside(0.6f, Level), Inside(1, Level));
    }

    /// <summary>The height of the pool below a <see cref="Fall"/>, its distance from the board, and half its length and width.</summary>
    private const float Foot = LandAround + 0.14f, PoolAway = 0.72f, PoolLong = 0.46f, PoolWide = 1.1f;

    /// <summary>Whether a stream that reaches the board's rim at an edge comes from there. All boards slope the same way.</summary>
    private static bool IsSpring(int edge) => edge is 2 or 3 or 4;

    /// <summary>Builds the place where a stream leaves the board: it falls over the rim into a basin of stones. It is small, as a wall may stand close to the board.</summary>
    private static void Fall(Solid standing, Solid s, Land land, int edge, Random dice)
    {
        Vector3 middle = Corner(edge + 0.5f), along = Corner(edge + 2);
        Vector3 At(float away, float aside, float high) => middle * (Row / 2 + away) + along * aside + new Vector3(0, high, 0);
        Sheet(s, land, At, (-0.02f, 0.9f, Level), (0.14f, 0.88f, Level - 0.02f), (0.3f, 0.86f, Level - 0.16f), (0.4f, 0.85f, Foot));
        Vector3[] Round(float size, float high) => [.. Enumerable.Range(0, 20).Select(i => MathF.SinCos(i * MathF.Tau / 20) is var (sin, cos) ? At(PoolAway + cos * PoolLong * size, sin * PoolWide * size, high) : default)];
        s.Skin(new(land.Water, 2), Round(1.1f, Foot), Round(0.8f, Foot), Round(0.5f, Foot), Round(0, Foot));
        Paint stone = new(land.Stone.Mix(land.Side, 0.25f), 0.05f);
        for (var i = -3; i <= 3; i++)
        {
            // The basin is open where the water comes in.
            var (sin, cos) = MathF.SinCos(i * 0.66f);
            using (standing.At(At(PoolAway + cos * PoolLong * 1.2f, sin * PoolWide * 1.15f, LandAround), yaw: dice.Next(360), scale: 0.8f))
                standing.Loft(stone with { Color = stone.Color.Light(dice.NextSingle() * 0.1f) }, 6, new(-0.1f, 0.44f, 0.34f), new(0.2f, 0.44f, 0.34f), new(0.34f, 0.28f, 0.2f));
        }
    }

    /// <summary>The height of the sea around a board.</summary>
    private const float Sea = LandAround - LandShape.Water;

    /// <summary>The distance from the board at which a stream becomes white before it falls into the sea.</summary>
    private const float Rapids = 0.85f;

    /// <summary>Builds the place where a stream leaves a board in the sea: between two rows of hewn stones it runs on over the wall, and falls into the water.</summary>
    private static void Mouth(Solid standing, Solid s, Land land, int edge, Random dice)
    {
        const float lip = 2.35f;
        Vector3 middle = Corner(edge + 0.5f), along = Corner(edge + 2);
        // It crosses the wall askew, and ends along it.
        float Askew(float aside) => -along.X / middle.X * aside;
        Vector3 At(float away, float aside, float high) => middle * (Row / 2 + away + Askew(aside) * Math.Clamp(away / lip, 0, 1)) + along * aside + new Vector3(0, high, 0);
        Sheet(s, land, At, (-0.02f, 0.9f, Level), (Rapids - 0.35f, 0.88f, Level - 0.01f), (Rapids, 0.88f, Level - 0.02f));
        // White water shines, as the wall below it would darken it.
        Sheet(s, land, At, 0.6f, (Rapids, 0.88f, Level - 0.02f), (1.6f, 0.88f, Level - 0.03f), (lip, 0.88f, Level - 0.04f));
        Sheet(s, land, At, (lip, 0.88f, Level - 0.04f), (lip + 0.2f, 0.9f, Level - 0.2f), (lip + 0.36f, 0.94f, Level - 0.7f), (lip + 0.44f, 1, Sea));
        Vector3[] Round(float size) => [.. Enumerable.Range(0, 24).Select(i => MathF.SinCos(i * MathF.Tau / 24) is var (sin, cos) && size * (i % 3 == 0 ? 0.86f : 1) is var far ? At(lip + 0.6f + cos * 0.62f * far, sin * 1.35f * far, Sea + 0.05f) : default)];
        s.Skin(new(land.Water, 2), Round(1), Round(0.5f), Round(0));
        foreach (var side in new[] { -1.12f, 1.12f })
        {
            const int stones = 3;
            var length = (lip + 0.06f + Askew(side) - 0.1f) / stones;
            for (var i = 0; i < stones; i++)
                using (standing.At(middle * (Row / 2 + 0.1f + (i + 0.5f) * length) + along * side + new Vector3(0, Sea - 0.2f, 0), yaw: -60 * edge - 120))
                    standing.Block(new(land.Stone.Mix(land.Side, 0.1f).Light(dice.NextSingle() * 0.1f), 0.05f), default, 0.46f, 0.2f - Sea + dice.NextSingle() * 0.08f, length - 0.05f, 0.07f, 0.96f);
        }
    }

    /// <summary>Builds the place where a stream reaches the board: it springs from a cleft between rocks.</summary>
    private static void Spring(Solid standing, Solid s, Land land, int edge, Random dice)
    {
        Vector3 middle = Corner(edge + 0.5f), along = Corner(edge + 2);
        Vector3 At(float away, float aside, float high) => middle * (Row / 2 + away) + along * aside + new Vector3(0, high, 0);
        Sheet(s, land, At, (-0.02f, 0.9f, Level), (0.16f, 0.8f, Level + 0.04f), (0.34f, 0.66f, 0.4f), (0.5f, 0.58f, 0.62f), (1.1f, 0.5f, 0.66f));
        standing.Ball(new(land.Side.Dark(0.7f), 0), At(1.2f, 0, 0.5f), 0.62f, 0.42f, 0.62f, 8);
        var wall = land with { Stone = land.Stone.Mix(land.Side, 0.3f) };
        foreach (var (away, aside, size) in new[] { (0.75f, -1.22f, 0.9f), (0.8f, 1.25f, 1f), (1.9f, -0.6f, 1.25f), (1.95f, 0.7f, 1.1f), (0.45f, -1.95f, 0.4f), (0.5f, 2.0f, 0.36f) }) Rock(standing, wall, At(away, aside, LandAround), size, dice);
        // A slab lies over the cleft.
        using (standing.At(At(1.25f, 0, 0.78f), yaw: -60 * edge - 120)) standing.Block(new(wall.Stone, 0.05f), default, 2.3f, 0.42f, 1.1f, 0.14f);
    }

    /// <summary>Builds water that runs over steps, each given by its distance from the board's edge, half its width and its height.</summary>
    private static void Sheet(Solid s, Land land, Func<float, float, float, Vector3> at, params ReadOnlySpan<(float Away, float Wide, float High)> steps) => Sheet(s, land, at, 0, steps);

    private static void Sheet(Solid s, Land land, Func<float, float, float, Vector3> at, float glow, params ReadOnlySpan<(float Away, float Wide, float High)> steps)
    {
        Vector3[] before = [];
        foreach (var (away, wide, high) in steps)
        {
            Vector3[] line = [.. Enumerable.Range(-3, 7).Select(i => at(away, i / 3f * wide, high))];
            if (before.Length > 0) s.Strip(new(land.Water, 2, glow), line, before);
            before = line;
        }
    }

    /// <summary>Builds a place dug into the earth, with boards on its floor. Where it goes on in the next tile, both are open.</summary>
    private static void Trench(Land land, Paint top, Solid ground, List<(Vector3 Edge, Vector3 Shore)> line, float flow)
    {
        Vector3[] Line(float inwards, float high) => [.. line.Select(at => Vector3.Lerp(at.Edge, at.Shore, inwards) with { Y = at.Edge == at.Shore ? -Deep : high })];
        Vector3[] Floor(float inwards) => [.. line.Select(at => (at.Shore * (1 - inwards)) with { Y = -Deep })];
        var brown = Color.Rgb(0x6A5240);
        Paint heap = new(top.Color.Light(0.22f), 0), wall = new(land.Side.Mix(brown, 0.6f).Dark(0.3f), 0), floor = new(land.Side.Mix(brown, 0.6f), 0), board = new(Color.Rgb(0x7E6752).Mix(land.Top, 0.15f), 0);
        ground.Skin(Rim(land), Line(0, -1.2f), Line(0, -0.1f));
        ground.Skin(top, Line(0, -0.1f), Line(0.14f, 0), Line(0.5f, 0));
        // What was dug out lies around the edge.
        ground.Skin(heap, Line(0.5f, 0), Line(0.68f, 0.12f), Line(0.88f, 0.13f), Line(0.95f, 0.02f));
        ground.Skin(wall, Line(0.95f, 0.02f), Line(1, -Deep));
        ground.Skin(floor, Floor(0), Floor(0.3f), Floor(1));
        using var place = ground.At(new(0, -Dug, 0), yaw: -flow);
        for (var i = -2; i <= 2; i++) ground.Block(board, new(i * 0.42f, -0.12f, 0), 0.3f, 0.12f, 1.1f, 0.02f);
    }

    /// <summary>Returns points around a tile: on its edge, and where the water begins. Both are the same where the water goes on beyond the edge.</summary>
    /// <param name="ends">The width of the bank where nothing goes on beyond any edge.</param>
    /// <param name="sides">The same at the two edges along the x axis.</param>
    private static List<(Vector3 Edge, Vector3 Shore)> BankOf(Func<int, bool> goesOn, int steps, float ends = 0.5f, float sides = 0.5f)
    {
        const float narrow = 0.1f;
        // A stream is everywhere as wide as where it leaves the tile.
        if (Enumerable.Range(0, 6).Any(goesOn)) ends = sides = 0.7f;
        // The shore runs through the middle of each bank, and straight over the edges beyond which the water goes on.
        List<(float Place, Vector3 At, Vector3 Way, bool IsOpen)> through = [];
        for (var i = 0; i < 6; i++)
        {
            Vector3 a = Corner(i) * Radius, b = Corner(i + 1) * Radius, along = (b - a) / Radius, inwards = -Vector3.Normalize(a + b);
            if (!goesOn(i)) through.Add((i + 0.5f, (a + b) / 2 + inwards * (i % 3 == 1 ? sides : ends), along, false));
            else
            {
                var (from, to) = (goesOn(i - 1) ? 0 : narrow, goesOn(i + 1) ? 0 : narrow);
                through.Add((i + from / Radius, a + along * from, -inwards, true));
                through.Add((i + 1 - to / Radius, b - along * to, inwards, true));
            }
        }
        List<(Vector3, Vector3)> line = [];
        for (var k = 0; k < through.Count; k++)
        {
            var (from, to) = (through[k], through[(k + 1) % through.Count]);
            if (to.Place <= from.Place) to.Place += 6;
            if (from.IsOpen)
            {
                // The bank ends on the edge itself, where it meets that of the next tile.
                var end = (Corner(MathF.Round(from.Place)) * Radius, from.At);
                if (from.Place >= MathF.Round(from.Place)) line.AddRange([end, (from.At, from.At)]);
                else line.AddRange([(from.At, from.At), end]);
            }
            if (from.IsOpen && to.IsOpen)
            {
                // Without a point between them, the middle of the water would have to be like its banks.
                if (Vector3.Distance(from.At, to.At) > 0.1f && Vector3.Lerp(from.At, to.At, 0.5f) is var half) line.Add((half, half));
                continue;
            }
            var (corner, far) = (MathF.Floor(to.IsOpen ? to.Place : from.Place + 0.9f), Vector3.Distance(from.At, to.At) * 1.07f);
            for (var n = from.IsOpen ? 1 : 0; n < steps; n++)
            {
                var (s, place) = (n / (float)steps, from.IsOpen ? float.Lerp(corner, to.Place, (n - 1f) / (steps - 1)) : to.IsOpen ? float.Lerp(from.Place, corner, n / (steps - 1f)) : float.Lerp(from.Place, to.Place, n / (float)steps));
                var before = (int)MathF.Floor(place + 0.001f);
                var part = MathF.Max(0, place - before);
                var edge = Vector3.Lerp(Corner(before), Corner(before + 1), part) * Inner;
                line.Add((edge, Vector3.Lerp(from.At, to.At, s * s * (3 - 2 * s)) + (from.Way * (s * (1 - s) * (1 - s)) - to.Way * (s * s * (1 - s))) * far));
            }
        }
        return line;
    }

    /// <summary>Builds a place where the ground has fallen in: it reaches to a broken brink, below which ledges of rock lead down into the dark.</summary>
    private static void Hole(Solid ground, Land land, Paint top, Random dice)
    {
        const int parts = 5;
        var broken = Enumerable.Range(0, 6 * parts).Select(_ => dice.NextSingle()).ToArray();
        // Each line runs around the tile, this far from its edge and up to so much farther where more has broken off. The ledges are broken in other places than the brink.
        Vector3[] Line(float high, float inwards, float ragged = 0, int shift = 0) => [.. broken.Select((_, i) =>
            Vector3.Lerp(Corner(i / parts), Corner(i / parts + 1), i % parts / (float)parts) * (Radius - inwards - ragged * broken[(i + shift) % broken.Length]) + new Vector3(0, high, 0))];
        Color pale = land.Side.Mix(land.High, 0.55f), deep = Palette.Ink.Mix(land.Side, 0.4f);
        Vector3[] brink = Line(0, 0.14f, 0.3f), lip = Line(-0.05f, 0.17f, 0.3f), foot = Line(-0.3f, 0.2f, 0.3f), ledge = Line(-0.33f, 0.34f, 0.36f, 7), below = Line(-0.62f, 0.4f, 0.36f, 7), last = Line(-0.66f, 0.56f, 0.4f, 13);
        ground.Skin(Rim(land), Line(-1.2f, 0), Line(0, 0));
        ground.Skin(top, Line(0, 0), brink);
        ground.Skin(top with { Color = top.Color.Mix(_gilded, 0.45f) }, brink, lip);
        ground.Skin(new(pale, 0), lip, foot);
        ground.Skin(new(pale.Mix(land.Side, 0.35f), 0), foot, ledge);
        ground.Skin(new(land.Side, 0), ledge, below);
        ground.Skin(new(land.Side.Dark(0.25f), 0), below, last);
        ground.Skin(new(deep, 0), last, Line(-0.82f, 0.6f, 0.4f, 13), Line(-0.84f, Radius - 0.01f));
    }

    /// <summary>Builds one tile of a hill, whose wall rises in layers of rock to a worn rim. Where the hill goes on, the tiles touch, so that nothing shines through from below, and the rims of both meet.</summary>
    private static void Hill(Solid ground, Land land, Paint top, Func<int, bool> goesOn)
    {
        // From above the far side of a hill shows only by its rim, so the hill also has a ground of its own: thin growth on pale stone.
        top = top with { Color = land.High.Mix(land.Leaf.Mix(_hay, 0.42f), land.HasSnow ? 0.2f : 0.3f).Dark(0.02f) };
        Paint low = new(land.Side.Dark(0.3f), 0), dark = new(land.Side.Dark(0.12f), 0), pale = new(land.Side.Mix(land.High, 0.5f), 0), dull = new(land.Side.Mix(land.High, 0.25f), 0), seam = new(top.Color.Mix(land.Side, 0.45f), 0);
        // The parts of a line from one corner to the next. The first two lead round the corner.
        const int parts = 7;
        // Each line runs around the tile, this far from the edges at which the hill ends and from those beyond which it goes on. Corners that stand free are round, and the rock is rough between them.
        Vector3[] Line(float y, float fromEnd, float fromSeam = 0, float rough = 0)
        {
            var corners = Enumerable.Range(0, 6).Select(i =>
            {
                Vector3 at = Corner(i), next = Corner(i + 1) - at, last = Corner(i - 1) - at;
                var place = at * Radius + (next * (goesOn(i - 1) ? fromSeam : fromEnd) + last * (goesOn(i) ? fromSeam : fromEnd)) * 1.1547f + new Vector3(0, y, 0);
                var round = goesOn(i - 1) || goesOn(i) ? 0 : 0.34f;
                return (From: place + last * round, Middle: place + (last + next) * (round * 0.36f), To: place + next * round);
            }).ToArray();
            return [.. corners.SelectMany((corner, i) =>
            {
                var (to, outwards) = (corners[(i + 1) % 6].From, Corner(i + 0.5f) * (goesOn(i) ? 0 : rough));
                return new[] { corner.From, corner.Middle, corner.To, Vector3.Lerp(corner.To, to, 0.2f) + outwards, Vector3.Lerp(corner.To, to, 0.42f) - outwards, Vector3.Lerp(corner.To, to, 0.55f) + outwards * 0.7f, Vector3.Lerp(corner.To, to, 0.83f) - outwards * 0.8f };
            })];
        }
        // At the border of the board the wall goes down to the land around it.
        ground.Skin(low, Line(-2.4f, 0), Line(-0.78f, 0.03f));
        ground.Skin(dull, Line(-0.78f, 0.03f), Line(-0.74f, 0.09f, rough: 0.03f), Line(-0.52f, 0.1f, rough: 0.03f));
        ground.Skin(dark, Line(-0.52f, 0.1f, rough: 0.03f), Line(-0.44f, 0.13f, rough: 0.05f));
        ground.Skin(pale, Line(-0.44f, 0.13f, rough: 0.05f), Line(-0.2f, 0.15f, rough: 0.05f));
        ground.Skin(dark, Line(-0.2f, 0.15f, rough: 0.05f), Line(-0.14f, 0.18f, rough: 0.03f));
        ground.Skin(pale, Line(-0.14f, 0.18f, rough: 0.03f), Line(0, 0.25f));
        Brink(Line(0, 0.25f), Line(0, 0.32f));
        ground.Skin(top, Line(0, 0.32f), Line(0, 0.46f));
        ground.Skin(seam, Line(0, 0.46f), Line(0, 0.46f, 0.045f));
        ground.Skin(top, Line(0, 0.46f, 0.045f), Line(0, Row / 2, Row / 2));

        // The sun meets the brink at the far left, and at the near side grass hangs over it.
        void Brink(Vector3[] outer, Vector3[] inner)
        {
            for (var i = 0; i < outer.Length; i++)
            {
                var next = (i + 1) % outer.Length;
                var (from, to) = (outer[i], outer[next]);
                if (Vector3.Distance(from, to) < 0.02f) continue;
                var outwards = Vector3.Normalize(from + to - inner[i] - inner[next]);
                var sun = Vector3.Dot(outwards, new(-0.6f, 0, 0.8f));
                ground.Strip(top with { Color = sun > 0 ? top.Color.Mix(_sunlit, 0.45f * sun) : top.Color.Dark(-0.12f * sun) }, [from, to], [inner[i], inner[next]]);
                if (outwards.X < 0.3f || goesOn(i / parts) && i % parts > 1) continue;
                var blades = Math.Max(1, (int)(Vector3.Distance(from, to) / 0.19f));
                for (var blade = 0; blade < blades; blade++)
                {
                    var (left, right) = (Vector3.Lerp(from, to, blade / (float)blades), Vector3.Lerp(from, to, (blade + 1f) / blades));
                    var tip = (left + right) / 2 + outwards * 0.14f - new Vector3(0, 0.14f + 0.2f * ((i * 5 + blade * 3) % 4 / 3f), 0);
                    ground.Strip(top with { Color = top.Color.Mix(land.Leaf, 0.15f).Dark(0.06f) }, [Vector3.Lerp(tip, left, 0.25f), Vector3.Lerp(tip, right, 0.25f)], [left, right]);
                }
            }
        }
    }

    /// <summary>Returns the direction in which a stream flows through a tile, in degrees from the x axis.</summary>
    private static float Flow(Func<int, bool> goesOn)
    {
        var sum = Vector2.Zero;
        for (var i = 0; i < 6; i++)
            if (goesOn(i)) sum += new Vector2(MathF.Cos((2 * i + 1) * MathF.PI / 3), MathF.Sin((2 * i + 1) * MathF.PI / 3));
        return sum.Length() < 0.1f ? 0 : MathF.Atan2(sum.Y, sum.X) * 90 / MathF.PI;
    }

    /// <summary>Returns the direction, as an angle from the x axis in radians, in which the way or the stream runs through a trench or below a bridge.</summary>
    internal static float BoardsOf(int variation) => Flow(edge => (variation >> edge & 1) != 0) * MathF.PI / 180;

    /// <summary>Builds a bridge from bank to bank. It is as wide as the plate of whoever stands there, so that planks are seen all around the feet, and only low beams border it.</summary>
    private static void Bridge(Solid standing, Paint wood, Random dice, float flow)
    {
        const float half = 1.5f, bend = 0.95f, end = 1.72f, halfAtEnd = 1.06f;
        using var place = standing.At(default, yaw: -flow);
        for (var i = -4; i <= 4; i++)
        {
            var z = i * 0.38f;
            var wide = half + (halfAtEnd - half) * Math.Max(0, (MathF.Abs(z) - bend) / (end - bend));
            standing.Block(wood with { Color = wood.Color.Light(dice.NextSingle() * 0.16f) }, new(0, Planks - 0.14f, z), 2 * wide, 0.14f, 0.35f, 0.03f);
        }
        var beam = wood with { Color = wood.Color.Dark(0.2f) };
        standing.Both(_ =>
        {
            standing.Horn(beam, 0.1f, 0.1f, new(halfAtEnd, 0.06f, -end), new(half, 0.06f, -bend), new(half, 0.06f, bend), new(halfAtEnd, 0.06f, end));
            foreach (var z in new[] { -end, end }) standing.Block(wood, new(halfAtEnd, -0.3f, z), 0.24f, 0.85f, 0.24f, 0.05f);
        });
    }

    /// <summary>Builds what grows in a swamp: reeds along the bank, and patches of green on the mud, which show that one can walk there.</summary>
    private static void Reeds(Land land, Solid ground, Solid standing, Random dice)
    {
        for (var i = 0; i < 7; i++)
        {
            var (at, size) = (Spot(dice, 0.2f, 1.15f) with { Y = Level - 0.02f }, 0.14f + dice.NextSingle() * 0.16f);
            ground.Loft(new(i % 2 == 0 ? _mud.Mix(land.Leaf, 0.55f) : _mud.Light(0.12f), 0), 8, new(Level - 0.02f, size * 1.3f, size, Dx: at.X, Dz: at.Z), new(Level + 0.02f, size * 1.2f, size * 0.9f, Dx: at.X, Dz: at.Z));
        }
        foreach (var turn in new[] { 0.2f, 1.9f, 3.2f, 4.6f })
            for (var i = 0; i < 3; i++)
            {
                var foot = Corner(turn + i * 0.16f) * (1.3f + dice.NextSingle() * 0.15f) + new Vector3(0, Level, 0);
                var tip = foot + new Vector3(dice.NextSingle() * 0.3f - 0.15f, 0.6f + dice.NextSingle() * 0.35f, dice.NextSingle() * 0.3f - 0.15f);
                standing.Horn(new(land.Leaf.Mix(_mud, 0.3f), 0), 0.05f, 0.035f, foot, tip);
                if (i != 1) standing.Limb(new(Color.Rgb(0x6B4426), 0), tip, tip + (tip - foot) * 0.3f, 0.075f, 0.07f, 6);
            }
    }

    /// <summary>Returns the colour of the walls around the board. They are darker than the land, in which they would be lost.</summary>
    private static Paint Rim(Land land) => new(land.Side.Dark(0.25f), 0);

    private static Paint Frost(Land land) => new(Color.Rgb(0x86AECA).Mix(land.Top, 0.15f), 0.2f);

    /// <summary>Makes thin ice over the whole of a pool, with cracks as a warning.</summary>
    internal static Mesh IceSheet()
    {
        var (sheet, dice) = (new Solid(), new Random(5));
        // The ice is turquoise, as pale blue is the colour of the tiles in reach. It is deeper in the middle, and a slanting light lies on it.
        Paint rim = new(Color.Rgb(0x9CBCBC), 0.2f), ice = new(Color.Rgb(0x76A6A4), 0.2f), gloss = new(Color.Rgb(0x8AB4B2), 0.2f), crack = new(Color.Rgb(0xD8E4E8), 0);
        const float wide = Inner - 0.27f;
        using (sheet.At(default, yaw: 30))
        {
            sheet.Loft(rim, 6, new(-0.12f, wide, wide), new(-0.05f, wide, wide), new(-0.048f, wide - 0.14f, wide - 0.14f));
            sheet.Loft(ice, 6, new(-0.048f, wide - 0.14f, wide - 0.14f), new(-0.04f, 0.02f, 0.02f));
        }
        foreach (var (at, thick, far) in new[] { (-0.55f, 0.34f, 1.9f), (-0.14f, 0.12f, 2.1f) })
            using (sheet.At(new(-at * 0.7071f, -0.04f, at * 0.7071f), yaw: -45)) sheet.Block(gloss, default, far, 0.008f, thick, 0.002f);
        for (var i = 0; i < 5; i++)
        {
            // Each crack runs outwards in a bend from near the middle.
            var (from, turn) = (new Vector3(0.12f, -0.03f, -0.08f), i * 72f + dice.Next(-14, 15));
            for (var k = 0; k < 3; k++)
            {
                var (z, x) = MathF.SinCos((turn += dice.Next(-34, 35)) * MathF.PI / 180);
                var to = from + new Vector3(x, 0, z) * 0.48f;
                using (sheet.At((from + to) / 2, yaw: -turn)) sheet.Block(crack, default, 0.5f, 0.02f, 0.06f - k * 0.014f, 0.005f);
                from = to;
            }
        }
        return sheet.Bake("Ice", ownShade: _ => 1);
    }

    private static Vector3 Spot(Random dice, float near, float far)
    {
        var (z, x) = MathF.SinCos(dice.NextSingle() * MathF.Tau);
        return new Vector3(x, 0, z) * (near + dice.NextSingle() * (far - near));
    }

    internal static Vector3 Corner(float i) => new(MathF.Cos(i * MathF.PI / 3), 0, MathF.Sin(i * MathF.PI / 3));

    /// <summary>Builds a low dry wall with flat slabs on it. It runs along two edges behind whoever stands on the tile, so that it crosses no figure.</summary>
    private static void Wall(Solid standing, Solid ground, Land land, Random dice)
    {
        const float inner = 1.36f, outer = 1.88f, step = 0.4f, top = 0.8f, cap = 0.17f;
        Color pale = Color.Rgb(0xBCB0A0).Mix(land.Stone, 0.3f), slab = land.HasSnow ? Color.Rgb(0xE0EAF6) : pale.Light(0.14f);
        for (var edge = 2; edge < 4; edge++)
        {
            // The joints of the upper stones lie over the middles of the lower ones.
            Course(edge, 0, step, 0, 0.36f, 0.68f, 1);
            Course(edge, step, top, 0, 0.2f, 0.52f, 0.82f, 1);
            Stone(edge, edge == 2 ? 0.1f : 0, edge == 2 ? 1 : 0.9f, 0, top, -0.14f, 0, pale.Dark(0.6f));
            ReadOnlySpan<float> joints = edge == 2 ? [0, 0.4f, 0.7f, 1] : [0, 0.26f, 0.62f, 1];
            for (var i = 0; i < 3; i++) Stone(edge, joints[i], joints[i + 1], top - 0.02f, top + cap - dice.NextSingle() * 0.07f, 0.03f + dice.NextSingle() * 0.05f, 0.02f, slab.Dark((edge + i) % 2 * 0.08f));
        }
        // Moss hangs over the rim of the slabs, and snow lies there where it is cold.
        Paint moss = new(land.HasSnow ? Color.Rgb(0xF4F8FC) : land.Leaf.Mix(land.Stone, 0.25f).Dark(0.1f), 0);
        foreach (var (place, away, size) in new[] { (2.2f, 1.36f, 0.15f), (2.3f, 1.38f, 0.2f), (2.4f, 1.34f, 0.14f), (2.36f, 1.52f, 0.13f), (3.6f, 1.36f, 0.13f), (3.7f, 1.37f, 0.17f), (3.05f, 1.78f, 0.17f), (3.15f, 1.84f, 0.13f) })
            standing.Ball(moss, On(place, away) + new Vector3(0, top + cap - 0.03f, 0), size, 0.1f, size, 8);
        // Stones have fallen from both ends.
        foreach (var (place, away, size) in new[] { (1.76f, 1.7f, 0.21f), (1.58f, 1.62f, 0.12f), (4.3f, 1.72f, 0.15f) })
            using (standing.At(On(place, away), yaw: dice.Next(90))) standing.Block(new(pale.Dark(dice.NextSingle() * 0.1f), 0), default, size * 2, size * 1.3f, size * 1.6f, 0.07f, 0.86f);
        using var flat = ground.In(Lying(0));
        for (var i = 0; i < 6; i++) Tuft(ground, land, On(2.1f + i * 0.36f, 1.28f), 0.3f, dice);

        static Vector3 On(float place, float away) => Vector3.Lerp(Corner(MathF.Floor(place)), Corner(MathF.Floor(place) + 1), place % 1) * away;

        void Course(int edge, float low, float high, params ReadOnlySpan<float> joints)
        {
            for (var i = 0; i + 1 < joints.Length; i++) Stone(edge, joints[i], joints[i + 1], low, high, dice.NextSingle() * -0.04f, 0.035f, pale.Dark((i + edge) % 2 * 0.14f + dice.NextSingle() * 0.08f));
        }

        void Stone(int edge, float from, float to, float low, float high, float wider, float gap, Color color)
        {
            const float worn = 0.05f;
            Vector3[] Line(float y, float less) =>
            [
                At(from + less / 2, outer + wider - less, y), At(to - less / 2, outer + wider - less, y), At(to - less / 2, inner - wider + less, y), At(from + less / 2, inner - wider + less, y),
            ];
            standing.Skin(new(color, 0), Line(low, gap), Line(high - worn, gap), Line(high, gap + worn), Line(high, (outer - inner) / 2 + wider));
            Vector3 At(float along, float away, float y) => (Vector3.Lerp(Corner(edge), Corner(edge + 1), along) * away) with { Y = y };
        }
    }

    /// <summary>Builds sandbags along an edge. Edge 1 is the near one, 4 the far one.</summary>
    private static void Sandbags(Solid s, Land land, Random dice, int edge)
    {
        for (var i = 0; i < 3; i++)
        {
            var bag = new Paint(Color.Rgb(0x9E8C5A).Mix(land.Top, land.HasSnow ? 0.55f : 0.15f).Light(i % 2 * 0.08f), 0);
            // A full bag sags to all sides.
            using (s.At(Vector3.Lerp(Corner(edge), Corner(edge + 1), 0.18f + i * 0.32f) * 1.66f, yaw: -60 * edge - 120 + dice.Next(-6, 7)))
            {
                s.Loft(bag, 10, new(-0.02f, 0.24f, 0.14f, 4), new(0.08f, 0.31f, 0.21f, 4), new(0.18f, 0.28f, 0.17f, 4), new(0.24f, 0.2f, 0.09f, 4));
                if (land.HasSnow) s.Loft(new(land.Top.Light(0.2f), 0), 10, new(0.2f, 0.26f, 0.14f, 4), new(0.27f, 0.2f, 0.09f, 4));
            }
        }
    }

    /// <summary>Lays grass down as if painted on the ground, where it looks to the player as if it stood. So it crosses neither figures nor the tiles of their sides.</summary>
    internal static Matrix4x4 Lying(float floor) => Matrix4x4.Identity with { M21 = -0.76f, M22 = 0.03f, M41 = 0.76f * floor, M42 = 0.97f * floor };

    internal static void Tuft(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        for (var i = 0; i < 4; i++)
        {
            var (z, x) = MathF.SinCos(i * 1.6f + dice.NextSingle());
            s.Horn(new(land.Leaf.Mix(land.Top, 0.15f + dice.NextSingle() * 0.3f), 0), 0.05f, 0.01f, at, at + new Vector3(x * 0.3f, 0.7f, z * 0.3f) * size, at + new Vector3(x * 0.8f, 1.1f, z * 0.8f) * size);
        }
    }

    /// <summary>Puts a few blossoms, or berries where it is cold, among the leaves of a bush.</summary>
    private static void Blossoms(Solid s, Land land, Random dice)
    {
        Paint petal = new(land.HasSnow ? Color.Rgb(0xC8505A) : Color.Rgb(0xF2C8BC).Mix(land.Top, 0.12f), 0), heart = new(Color.Rgb(0xE0A040), 0);
        for (var i = 0; i < 4; i++)
        {
            var at = Corner(i * 1.5f + dice.NextSingle() * 0.5f) * (0.45f + dice.NextSingle() * 0.3f) + new Vector3(0, 0.98f, 0);
            if (land.HasSnow) s.Ball(petal, at, 0.11f, 0.11f, 0.11f, 6);
            else
            {
                for (var leaf = 0; leaf < 5; leaf++) s.Ball(petal, at + Corner(leaf * 1.2f) * 0.13f, 0.1f, 0.05f, 0.1f, 6);
                s.Ball(heart, at + new Vector3(0, 0.04f, 0), 0.08f, 0.06f, 0.08f, 6);
            }
        }
    }

    private static Land Withered(Land land) => land with { Leaf = Color.Rgb(0xB8703A).Mix(land.Side, 0.1f) };

    /// <summary>Builds a bush of withered leaves, out of which bare twigs stick.</summary>
    private static void DryBush(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        PlantArt.Bush(s, Withered(land), at, size, dice);
        for (var i = 0; i < 3; i++)
        {
            var (z, x) = MathF.SinCos(i * 2.1f + dice.NextSingle());
            s.Horn(new(Color.Rgb(0x7A4A2C), 0), 0.1f * size, 0.03f, at, at + new Vector3(x * 0.3f, 0.9f, z * 0.3f) * size, at + new Vector3(x * 0.8f, 1.6f, z * 0.8f) * size);
        }
    }

    /// <param name="isLit">Whether the sun, or snow, lies on the top, so that the rock stands out from the ground.</param>
    internal static void Rock(Solid s, Land land, Vector3 at, float size, Random dice, bool isLit = false)
    {
        float R() => size * (0.8f + dice.NextSingle() * 0.4f);
        using var place = s.At(at, yaw: dice.Next(360), roll: dice.Next(-8, 9));
        Paint stone = new(land.Stone.Mix(land.Top, isLit ? 0 : dice.NextSingle() * 0.35f), 0.05f);
        Ring foot = new(-0.1f, R() * 0.85f, R() * 0.75f), belly = new(size * 0.55f, R() * 0.85f, R() * 0.7f, Dx: size * 0.05f), shoulder = new(size * 1.15f, R() * 0.55f, R() * 0.45f, Dx: size * 0.12f), tip = new(size * 1.5f, size * 0.22f, size * 0.18f, Dx: size * 0.1f);
        if (!isLit) s.Loft(stone, 6, foot, belly, shoulder, tip);
        else
        {
            s.Loft(stone, 6, foot, belly, shoulder);
            s.Loft(stone with { Color = stone.Color.Light(land.HasSnow ? 0.6f : 0.25f) }, 6, shoulder, tip);
        }
    }

    /// <summary>Builds a box of planks, whose lid has a frame and a brace.</summary>
    private static void Crate(Solid s, Land land, Random dice)
    {
        const float half = 0.66f, high = 1.05f, board = 0.2f;
        Paint wood = new(Color.Rgb(0x9A6C40).Mix(land.Side, 0.12f), 0), frame = new(wood.Color.Light(0.26f), 0);
        using var place = s.At(default, yaw: dice.Next(-16, 17));
        s.Block(wood, default, half * 2, high, half * 2, 0.03f);
        foreach (var side in new[] { -1, 1 })
        {
            s.Block(frame, new(0, high - 0.04f, side * (half - board / 2 + 0.03f)), half * 2 + 0.06f, 0.12f, board, 0.02f);
            s.Block(frame, new(side * (half - board / 2 + 0.03f), high - 0.04f, 0), board, 0.12f, half * 2 + 0.06f, 0.02f);
            foreach (var other in new[] { -1, 1 }) s.Block(frame, new(side * (half - 0.06f), 0, other * (half - 0.06f)), board, high, board, 0.02f);
        }
        s.Block(frame, new(half - 0.02f, 0, 0), 0.1f, board, half * 2, 0.02f);
        using (s.At(new(0, high - 0.04f, 0), yaw: 45)) s.Block(frame, default, board, 0.09f, half * 2.2f, 0.02f);
        if (land.HasSnow) s.Block(new(land.Top.Light(0.35f), 0), new(-0.12f, high + 0.05f, 0.1f), half * 1.7f, 0.14f, half * 1.6f, 0.06f);
    }

    private static void Barrel(Solid s, Land land)
    {
        Paint wood = new(Color.Rgb(0xA06A3C).Mix(land.Side, 0.12f), 0), iron = new(Color.Rgb(0x4A4C5C), 0.2f);
        s.Loft(wood, 12, new(0, 0.62f, 0.62f), new(0.8f, 0.76f, 0.76f), new(1.6f, 0.62f, 0.62f));
        s.Loft(land.HasSnow ? new(land.Top.Light(0.35f), 0) : wood with { Color = wood.Color.Light(0.25f) }, 12, new(1.54f, 0.54f, 0.54f), new(1.62f, 0.52f, 0.52f));
        foreach (var high in new[] { 0.3f, 1.15f }) s.Loft(iron, 12, new(high, 0.75f, 0.75f), new(high + 0.18f, 0.76f, 0.76f));
    }

    /// <summary>Builds a bale of hay, held together by two strings.</summary>
    private static void Bale(Solid s, Land land, Random dice)
    {
        const float high = 0.86f;
        Paint hay = new(_hay.Mix(land.Side, 0.1f), 0), pale = new(hay.Color.Light(0.24f), 0), cord = new(Color.Rgb(0x8A5A30), 0);
        using var place = s.At(default, yaw: dice.Next(-18, 19));
        s.Block(hay, default, 1.15f, high, 1.7f, 0.12f);
        for (var i = 0; i < 9; i++)
            using (s.At(new(dice.NextSingle() * 0.8f - 0.4f, high - 0.01f, i * 0.17f - 0.68f), yaw: dice.Next(60, 121))) s.Block(pale, default, 0.05f, 0.03f, 0.34f, 0.01f);
        foreach (var z in new[] { -0.42f, 0.42f }) s.Block(cord, new(0, -0.02f, z), 1.2f, high + 0.05f, 0.09f, 0.02f);
        if (land.HasSnow) s.Block(new(land.Top.Light(0.35f), 0), new(-0.1f, high - 0.02f, 0), 0.8f, 0.14f, 1.4f, 0.06f);
    }

    /// <summary>Builds a broken column.</summary>
    private static void Ruin(Solid s, Land land, Vector3 at, float height, Random dice)
    {
        var stone = new Paint(land.Stone.Mix(land.Top, 0.45f), 0.05f);
        using var place = s.At(at, yaw: dice.Next(360), roll: dice.Next(-5, 6));
        s.Block(stone, default, 1.9f, 0.45f, 1.9f, 0.1f);
        s.Loft(stone, 12, new(0.4f, 0.68f, 0.68f, Fold: 0.07f), new(height, 0.58f, 0.58f, Fold: 0.07f), new(height + 0.35f, 0.30f, 0.42f, Dx: 0.16f));
    }
}
