using Engine;

namespace Art;

/// <summary>Builds the landmarks by which a battle's place is remembered. Their fronts look along the z axis. High ones are about 5 wide, wide ones 12.</summary>
internal static class LandmarkArt
{
    internal delegate void Maker(Solid s, Land land, Random dice);

    /// <param name="IsWide">Whether it lies before the board, where it must not be higher than 3.</param>
    internal sealed record Landmark(Maker Make, bool IsWide = false);

    private static readonly Landmark[] _all =
    [
        new(Tower), new(Skeleton, true), new(Lighthouse), new(Spire), new(Mill), new(Face), new(Ship, true),
        new(Skull, true), new(Forge), new(Airship, true), new(Oak), new(Gate), new(Toadstool), new(Bell, true),
    ];

    internal static Landmark Of(int arrangement) => _all[arrangement % _all.Length];

    internal static bool HasSails(int arrangement) => Of(arrangement).Make == Mill;

    /// <summary>The middle of the windmill's sails, which turn and so are no part of it.</summary>
    internal static readonly Vector3 Hub = new(0, 4.3f, 1.7f);

    private static Paint Bone(Land land) => new(Color.Rgb(0xD8CCB0).Mix(land.Around, 0.32f), 0);
    private static Paint Stone(Land land) => new(land.Stone.Light(0.14f), 0);
    private static Paint Dark(Land land) => new(land.Side.Dark(0.45f), 0);

    /// <summary>A watchtower that sinks into the ground on one side.</summary>
    private static void Tower(Solid s, Land land, Random dice)
    {
        using var lean = s.At(new(0.6f, -0.4f, 0), roll: 11);
        s.Loft(Stone(land), 10, new(0, 1.75f, 1.75f), new(0.8f, 1.45f, 1.45f), new(5.6f, 1.2f, 1.2f));
        s.Loft(Stone(land) with { Color = land.Stone }, 10, new(5.4f, 1.25f, 1.25f), new(5.8f, 1.75f, 1.75f), new(6.5f, 1.75f, 1.75f), new(6.5f, 1.3f, 1.3f), new(6.1f, 1.2f, 1.2f));
        for (var i = 0; i < 7; i++)
            using (s.At(default, yaw: i * 51 + 10)) if (i != 4) s.Block(Stone(land), new(0, 6.4f, 1.5f), 0.8f, 0.8f, 0.5f, 0.06f);
        s.Block(Dark(land), new(0, 0.8f, 1.4f), 0.95f, 1.5f, 0.2f, 0.05f);
        s.Block(Dark(land), new(0.1f, 3.6f, 1.22f), 0.5f, 1, 0.2f, 0.05f);
    }

    /// <summary>The bones of a beast that was longer than a ship.</summary>
    private static void Skeleton(Solid s, Land land, Random dice)
    {
        var bone = Bone(land);
        s.Horn(bone, 0.42f, 0.12f, new(3.2f, 0.6f, 0), new(0.5f, 1, 0.1f), new(-2.5f, 0.8f, 0), new(-5.2f, 0.2f, -0.5f), new(-7.4f, 0.1f, 0.3f));
        for (var i = 0; i < 6; i++)
        {
            var (x, long_) = (2.5f - i * 1.05f, 2.5f - MathF.Abs(i - 2) * 0.35f);
            foreach (var side in new[] { -1, 1 }) s.Horn(bone, 0.24f, 0.07f, new(x, 0.9f, 0), new(x - 0.1f, 1.1f, side * long_ * 0.6f), new(x - 0.35f, 0.35f, side * long_), new(x - 0.6f, -0.2f, side * long_ * 0.95f));
        }
        using (s.At(new(4.9f, 0, 0.4f), yaw: 30, scale: 0.85f)) Skull(s, land, dice);
    }

    /// <summary>A skull with horns, half in the ground, that looks up.</summary>
    private static void Skull(Solid s, Land land, Random dice)
    {
        var (bone, dark) = (Bone(land), Dark(land));
        using var up = s.At(new(0, 0.5f, 0), pitch: -20, scale: 0.92f);
        s.Ball(bone, new(0, 1.3f, 0), 1.75f, 1.3f, 1.3f, 12);
        s.Loft(bone, 8, new(-0.35f, 0.8f, 0.5f, 3, Dz: 1), new(1, 1.15f, 0.9f, 3, Dz: 0.5f));
        s.Both(_ =>
        {
            using (s.At(new(0.72f, 1.3f, 1.15f), pitch: 80)) s.Loft(dark, 10, new(-0.2f, 0.5f, 0.5f), new(0.22f, 0.46f, 0.46f));
            s.Horn(bone, 0.46f, 0.05f, new(1.2f, 1.9f, 0), new(2.5f, 2, 0), new(3.3f, 2.6f, 0), new(3.3f, 3.5f, 0));
        });
        foreach (var x in new[] { -0.22f, 0.22f }) s.Block(dark, new(x, 0.1f, 1.42f), 0.2f, 0.5f, 0.2f, 0.03f);
    }

    /// <summary>The oldest tree of the land.</summary>
    private static void Oak(Solid s, Land land, Random dice)
    {
        using var whole = s.At(default, scale: 0.87f);
        Paint bark = new(Color.Rgb(0x6E5540).Mix(land.Side, 0.3f), 0);
        s.Loft(bark, 10, new(-0.1f, 1.5f, 1.5f, Fold: 0.3f), new(0.7f, 0.85f, 0.85f, Fold: 0.12f), new(3.2f, 0.65f, 0.65f));
        s.Limb(bark, new(0, 2.4f, 0), new(1.9f, 4.1f, 0), 0.4f, 0.25f, 6);
        s.Limb(bark, new(0, 2.2f, 0), new(-1.8f, 3.8f, 0.2f), 0.4f, 0.25f, 6);
        foreach (var (x, y, z, size, light) in new[] { (-1.9f, 4, 0f, 1.5f, 0f), (1.9f, 4.2f, 0f, 1.45f, 0.03f), (0f, 4.3f, 0.9f, 1.7f, 0.06f), (0f, 5.8f, -0.2f, 1.75f, 0.12f) })
            PlantArt.Crown(s, land.Leaf.Light(light), new(x, y, z), size);
    }

    /// <summary>A crystal as high as a tower, with its children.</summary>
    private static void Spire(Solid s, Land land, Random dice)
    {
        Paint glass = new(Color.Rgb(0x9ADCE8).Mix(land.Around, 0.25f), 0.3f, 0.12f), deep = new(Color.Rgb(0x6FA8D0).Mix(land.Around, 0.3f), 0.3f, 0.08f);
        foreach (var (x, z, lean, high, wide) in new[] { (0f, 0f, -5f, 7.2f, 1.15f), (1.3f, 0.5f, -24f, 4.4f, 0.75f), (-1.2f, 0.4f, 20f, 4.9f, 0.8f), (0.3f, 1.2f, 8f, 2.4f, 0.6f) })
            using (s.At(new(x, -0.2f, z), roll: lean))
                s.Loft(wide > 0.78f ? glass : deep, 6, new(0, wide * 0.7f, wide * 0.7f), new(high * 0.7f, wide, wide), new(high, 0.03f, 0.03f));
    }

    /// <summary>A ship that the sea has left on its side.</summary>
    private static void Ship(Solid s, Land land, Random dice)
    {
        Paint hull = new(Color.Rgb(0x8C6444).Mix(land.Side, 0.25f), 0), deck = new(Color.Rgb(0xB08A60).Mix(land.Around, 0.25f), 0), sail = new(Color.Rgb(0xE4DCC4).Mix(land.Around, 0.22f), 0);
        using var list = s.At(new(0, 0.3f, 0), pitch: 10);
        Vector3[] Line(float wide, float long_, float y) =>
            [.. new[] { (-1f, 0.7f), (-0.5f, 1), (0.3f, 1), (0.75f, 0.62f), (1.08f, 0), (0.75f, -0.62f), (0.3f, -1), (-0.5f, -1), (-1, -0.7f) }.Select(p => new Vector3(p.Item1 * long_, y + MathF.Pow(MathF.Abs(p.Item1), 3) * 0.5f, -p.Item2 * wide))];
        s.Skin(hull, Line(0.5f, 4.2f, -0.8f), Line(1.5f, 5.3f, 0.5f), Line(1.6f, 5.6f, 1.25f), Line(1.4f, 5.3f, 1.25f));
        s.Skin(deck, Line(1.4f, 5.3f, 1.25f), Line(1.35f, 5.2f, 0.95f), Line(0.01f, 3, 0.95f));
        s.Block(hull, new(-4, 0.9f, 0), 2, 1.15f, 2, 0.08f);
        s.Limb(hull, new(0.9f, 0.8f, 0), new(0.5f, 3.5f, 0), 0.22f, 0.16f, 6);
        s.Limb(hull, new(-1.6f, 2.9f, 0.2f), new(2.6f, 3.3f, 0.2f), 0.12f, 0.1f, 6);
        s.Sheet(sail, sail, 4, 2, 0.06f, (u, v) => new(-1.5f + u * 4, 2.9f + u * 0.4f - v * (1.7f + MathF.Sin(u * 8) * 0.4f), 0.3f + MathF.Sin(v * 3) * 0.7f));
    }

    /// <summary>The stone head of somebody whom nobody remembers.</summary>
    private static void Face(Solid s, Land land, Random dice)
    {
        var (stone, dark) = (Stone(land), new Paint(land.Side.Dark(0.25f), 0));
        using var sunk = s.At(new(0, -0.5f, 0), roll: -8, scale: 1.15f);
        s.Loft(stone, 12, new(0, 1.25f, 1.1f, 3.4f), new(1.2f, 1.5f, 1.25f, 3.4f), new(4.2f, 1.7f, 1.3f, 3.4f), new(5.2f, 1.45f, 1.1f, 3), new(5.6f, 0.9f, 0.7f, 3));
        s.Block(stone, new(0, 3.5f, 1.15f), 3.2f, 0.6f, 0.75f, 0.1f);
        s.Block(stone, new(0, 1.8f, 1.35f), 0.8f, 2, 0.9f, 0.1f, 0.6f);
        s.Both(_ =>
        {
            s.Block(dark, new(0.85f, 2.8f, 1.1f), 0.8f, 0.7f, 0.36f, 0.05f);
            s.Block(stone, new(1.75f, 2, 0), 0.4f, 1.8f, 0.8f, 0.08f);
        });
        s.Block(dark, new(0, 1.1f, 1.12f), 1.5f, 0.28f, 0.4f, 0.05f);
    }

    /// <summary>The chimney of an old forge, in which a fire still burns.</summary>
    private static void Forge(Solid s, Land land, Random dice)
    {
        var (stone, iron) = (new Paint(land.Stone.Dark(0.1f), 0), new Paint(land.Side.Dark(0.3f), 0.1f));
        s.Loft(stone, 8, new(-0.1f, 2.3f, 2, 4), new(1.9f, 2, 1.7f, 4), new(3, 1, 1, 3), new(6.6f, 0.8f, 0.8f));
        foreach (var high in new[] { 3.1f, 4.8f, 6.4f }) s.Loft(iron, 10, new(high, 1.08f, 1.08f), new(high + 0.35f, 1.06f, 1.06f));
        s.Ball(iron, new(0, 0.75f, 1.45f), 1.15f, 1.05f, 0.5f, 10);
        s.Ball(new(Color.Rgb(0xFF9A40), 0, 0.75f), new(0, 0.65f, 1.65f), 0.8f, 0.72f, 0.42f, 10);
    }

    /// <summary>A gate that has lost its wall and half of its arch.</summary>
    private static void Gate(Solid s, Land land, Random dice)
    {
        var stone = Stone(land);
        s.Block(stone, new(-1.7f, 0, 0), 1.3f, 4.8f, 1.3f, 0.1f, 0.9f);
        s.Block(stone, new(1.7f, 0, 0), 1.3f, 3.6f, 1.3f, 0.1f, 0.9f);
        s.Block(stone with { Color = land.Stone }, new(-1.7f, 4.7f, 0), 1.7f, 0.5f, 1.7f, 0.1f);
        foreach (var (x, y, roll) in new[] { (-1.35f, 5.1f, 15f), (-0.65f, 5.9f, -25f), (0.3f, 6.2f, -72f) })
            using (s.At(new(x, y, 0), roll: roll)) s.Block(stone, default, 1.15f, 1.2f, 1.2f, 0.1f);
        using (s.At(new(1, 0, 1.7f), yaw: 25, roll: 12)) s.Block(stone, default, 1.4f, 0.9f, 1, 0.1f);
    }

    /// <summary>A windmill without its sails.</summary>
    private static void Mill(Solid s, Land land, Random dice)
    {
        Paint wall = new(Color.Rgb(0xDCD2BC).Mix(land.Around, 0.3f), 0), roof = new(Color.Rgb(0x9A5540).Mix(land.Side, 0.3f), 0);
        s.Loft(wall, 8, new(0, 1.7f, 1.7f), new(4.3f, 1.1f, 1.1f));
        s.Loft(roof, 8, new(4.2f, 1.4f, 1.4f), new(4.5f, 1.35f, 1.35f), new(6, 0.1f, 0.1f));
        s.Block(Dark(land), new(0, 0, 1.6f), 0.9f, 1.4f, 0.2f, 0.04f);
        s.Limb(TownArt.Wood(land), new(0, Hub.Y, 0.8f), Hub, 0.2f, 0.16f, 6);
    }

    /// <summary>Builds the sails around the origin.</summary>
    internal static void Sails(Solid s, Land land)
    {
        Paint wood = new(Color.Rgb(0x6E523C), 0), cloth = new(Color.Rgb(0xEDE3CB).Mix(land.Around, 0.25f), 0);
        for (var i = 0; i < 4; i++)
            using (s.At(default, roll: i * 90))
            {
                s.Horn(wood, 0.11f, 0.08f, default, new(0, 3, 0));
                s.Sheet(cloth, cloth, 1, 1, 0.06f, (u, v) => new(0.1f + u * 0.72f, 0.75f + v * 2.2f, 0));
            }
    }

    /// <summary>A lighthouse without a keeper. Its lamp still burns.</summary>
    private static void Lighthouse(Solid s, Land land, Random dice)
    {
        Paint pale = new(Color.Rgb(0xD8D4C8).Mix(land.Around, 0.28f), 0), red = new(Color.Rgb(0x9A4C44).Mix(land.Around, 0.25f), 0);
        s.Loft(new(land.Stone, 0), 8, new(-0.6f, 2.2f, 2.2f), new(0.5f, 1.9f, 1.9f));
        for (var i = 0; i < 5; i++) s.Loft(i % 2 == 0 ? pale : red, 10, new(0.4f + i, 1.5f - i * 0.12f, 1.5f - i * 0.12f), new(1.4f + i, 1.38f - i * 0.12f, 1.38f - i * 0.12f));
        s.Loft(Dark(land), 10, new(5.4f, 1.25f, 1.25f), new(5.6f, 1.25f, 1.25f));
        s.Loft(new(Color.Rgb(0xFFE2A0), 0, 0.6f), 8, new(5.6f, 0.65f, 0.65f), new(6.4f, 0.65f, 0.65f));
        s.Loft(red, 8, new(6.35f, 0.95f, 0.95f), new(7.2f, 0.06f, 0.06f));
        s.Block(Dark(land), new(0, 0.5f, 1.35f), 0.8f, 1.2f, 0.2f, 0.04f);
    }

    /// <summary>A toadstool under which a house would have room.</summary>
    private static void Toadstool(Solid s, Land land, Random dice)
    {
        Paint stem = new(Color.Rgb(0xDDD2BE).Mix(land.Around, 0.28f), 0), cap = new(Color.Rgb(0xA8524A).Mix(land.Around, 0.4f), 0);
        s.Loft(stem, 10, new(-0.1f, 1.1f, 1.1f), new(1.2f, 0.75f, 0.75f), new(4, 0.6f, 0.6f));
        s.Loft(stem with { Color = stem.Color.Dark(0.25f) }, 12, new(3.5f, 0.7f, 0.7f), new(3.7f, 2.3f, 2.3f));
        s.Loft(cap, 12, new(3.65f, 2.5f, 2.5f), new(4.1f, 2.55f, 2.55f), new(5.1f, 1.9f, 1.9f), new(5.7f, 0.8f, 0.8f));
        foreach (var (x, y, z, size) in new[] { (-1.3f, 4.55f, 1.75f, 0.5f), (0.6f, 4.5f, 2.1f, 0.42f), (1.6f, 4.9f, 0.9f, 0.4f), (-0.2f, 5.45f, 0.9f, 0.5f) }) s.Ball(stem, new(x, y, z), size, size * 0.8f, size * 0.5f, 8);
    }

    /// <summary>An airship that came down. Its skin has gone in the middle, where its ribs are seen.</summary>
    private static void Airship(Solid s, Land land, Random dice)
    {
        Paint skin = new(Color.Rgb(0xC9B48C).Mix(land.Around, 0.25f), 0), stripe = new(Color.Rgb(0x8C5A4C).Mix(land.Around, 0.25f), 0), frame = TownArt.Wood(land);
        using var down = s.At(new(0, 1.8f, -0.4f), yaw: 6, roll: 90);
        s.Loft(skin, 10, new(-5.6f, 0.2f, 0.2f), new(-4.6f, 1, 1), new(-2.6f, 1.6f, 1.6f), new(-0.9f, 1.75f, 1.75f));
        s.Loft(stripe, 10, new(-2.7f, 1.66f, 1.66f), new(-2, 1.76f, 1.76f));
        s.Loft(skin, 10, new(1.3f, 1.7f, 1.7f), new(3, 1.4f, 1.4f), new(4.8f, 0.5f, 0.5f));
        for (var i = 0; i < 5; i++)
            using (s.At(default, yaw: i * 72 + 20)) s.Limb(frame, new(0, -1.2f, 1.6f), new(0, 1.6f, 1.55f), 0.1f, 0.1f, 6);
        for (var i = 0; i < 3; i++)
            using (s.At(default, yaw: i * 120 + 90)) s.Plate(stripe, 0.14f, 0.1f, 0, new(0.5f, 3), new(1.9f, 4.4f), new(1.9f, 5.6f), new(0.3f, 4.9f));
    }

    /// <summary>The bell of a gate, which fell and cracked.</summary>
    private static void Bell(Solid s, Land land, Random dice)
    {
        Paint bronze = new(Color.Rgb(0x8FA08A).Mix(land.Around, 0.2f), 0.1f), old = bronze with { Color = bronze.Color.Dark(0.2f) };
        using var fallen = s.At(new(1.8f, 1, 0.3f), yaw: -25, roll: 76, scale: 0.82f);
        s.Loft(bronze, 14, new(0, 2.3f, 2.3f), new(0.5f, 2.05f, 2.05f), new(1.6f, 1.6f, 1.6f), new(3.2f, 1.4f, 1.4f), new(4, 0.95f, 0.95f), new(4.2f, 0.4f, 0.4f));
        s.Loft(old, 14, new(0.55f, 2.1f, 2.1f), new(0.85f, 1.98f, 1.98f));
        s.Loft(old, 14, new(2.9f, 1.5f, 1.5f), new(3.1f, 1.48f, 1.48f));
        s.Loft(Dark(land), 14, new(-0.06f, 1.9f, 1.9f), new(0, 1.95f, 1.95f));
        s.Ball(old, new(0.5f, -0.5f, 0), 0.55f, 0.6f, 0.55f, 8);
        s.Loft(old, 8, new(4.1f, 0.3f, 0.3f), new(5, 0.45f, 0.2f));
    }
}
