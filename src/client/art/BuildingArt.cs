/*
 * Builds one mesh per pair of building kind and side from simple solids, and wraps it in a new
 * scene object for each caller. A request goes through the cache, which on a miss bakes a
 * six-sided base plate and then runs the maker registered for the kind. Makers draw into the solid
 * they are handed, on a floor at y = 0 with the front towards negative z, and share helpers for
 * towers, roofs and flags. Each placement from s.At holds until it is disposed, so nesting and
 * scope decide where a shape lands.
 */
using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>Makes the models of the buildings in the zones of a guild war. Each kind is known by its outline; roofs and flags have the colour of the side.</summary>
public static class BuildingArt
{
    /// <summary>
    /// Only Side and Light depend on the side and on ruin; the other four are the same for both
    /// sides, so a maker must use one of these two to show whose building it is.
    /// </summary>
    private readonly record struct Paints(Paint Side, Paint Stone, Paint Wall, Paint Dark, Paint Gold, Paint Light);

    /// <summary>The kind for a destroyed building, whatever it was before.</summary>
    public const string Ruin = "ruin";

    /// <summary>
    /// Threads that miss at once may each create a Lazy, but only the stored one is read, so a mesh
    /// is baked once per key. An exception while baking is kept too and thrown again on later
    /// requests for that key.
    /// </summary>
    private static readonly ConcurrentDictionary<(string Kind, bool IsEnemy), Lazy<Mesh>> _made = new();

    /// <summary>
    /// A new kind needs only an entry here and a maker; it then appears in Kinds as well. Makers
    /// should stay within the base plate, whose coloured top has a radius of about 1.6 before
    /// scaling.
    /// </summary>
    private static readonly Dictionary<string, Action<Solid, Paints>> _makers = new()
    {
        ["trenches"] = Trenches, ["gate"] = Gate, ["watchtower"] = Watchtower, ["depot"] = Depot, ["armoury"] = Armoury, ["hospital"] = Hospital, ["beacon"] = Beacon,
        ["headquarters"] = Headquarters, [Ruin] = Fallen,
    };

    /// <summary>
    /// This is a view of the keys, not a copy, and it includes Ruin.
    /// </summary>
    public static IReadOnlyCollection<string> Kinds => _makers.Keys;

    /// <summary>Returns the model of a building, about as large as a tile. Its front looks towards the nearer end of the depth axis.</summary>
    /// <param name="kind">One of <see cref="Kinds"/>; an unknown kind looks like trenches.</param>
    public static SceneObject Get(string kind, bool isEnemy)
    {
        SceneObject whole = new(kind);
        // The mesh is shared by all objects of the same kind and side, so changing it through one
        // would change the others. An unknown kind is cached under its own name, with its own copy
        // of the trenches.
        whole.AddPart(_made.GetOrAdd((kind, isEnemy), static key => new(() => Bake(key.Kind, key.IsEnemy))).Value, Materials.Scenery);
        return whole;
    }

    private static Mesh Bake(string kind, bool isEnemy)
    {
        Solid s = new(0.8f);
        // The scale stays open to the end of the method and so covers plate and building alike:
        // the trenches' pole, 2.1 high on a floor at 0.2, ends at (0.2 + 2.1) * 1.15 = 2.645.
        using var size = s.At(default, scale: 1.15f);
        var isRuin = kind == Ruin;
        // A ruin keeps the hue of its side, only much darker, and shows it on the ground alone, as
        // its maker uses no side paint.
        var side = (isEnemy ? Palette.Enemy : Palette.Own).Dark(isRuin ? 0.55f : 0.08f);
        Paints paints = new(new(side, 0.2f, isRuin ? 0 : 0.25f), new(Color.Rgb(0x6F7897), 0.1f), new(Color.Rgb(0xA9B2CC), 0.1f), new(Color.Rgb(0x2C3350), 0.1f), new(Palette.Gold, 0.5f, 0.2f), new(side.Light(0.2f), 0.1f, 0.6f));
        // The ground has the colour of the side, which can be seen from afar.
        using (s.At(default, yaw: 30))
        {
            s.Loft(paints.Dark, 6, new(-0.1f, 1.84f, 1.84f), new(0.1f, 1.84f, 1.84f), new(0.16f, 1.78f, 1.78f));
            s.Loft(paints.Side, 6, new(0.1f, 1.66f, 1.66f), new(0.2f, 1.62f, 1.62f));
        }
        // The floor is raised to 0.2, the top of the coloured plate, so that makers can count from
        // zero.
        using (s.At(new(0, 0.2f, 0))) (_makers.GetValueOrDefault(kind) ?? Trenches)(s, paints);
        return s.Bake($"Building {kind}");
    }

    private static void Trenches(Solid s, Paints p)
    {
        Paint sand = new(Color.Rgb(0xB08A55), 0), pale = new(Color.Rgb(0xCBA871), 0);
        for (var i = 0; i < 9; i++)
        {
            // The turn is undone at the end of each round, so the angles don't add up: nine steps
            // of 40 degrees close the ring. The pale sacks sit 0.3 to the side to cover the joints
            // of the lower row, and start at 0.36, a little inside its height of 0.42.
            using var place = s.At(default, yaw: i * 40);
            s.Block(sand, new(0, 0, 1.16f), 0.8f, 0.42f, 0.34f, 0.1f);
            s.Block(pale, new(0.3f, 0.36f, 1.14f), 0.62f, 0.3f, 0.3f, 0.09f);
            s.Horn(p.Dark, 0.1f, 0.02f, new Vector3(0, 0.2f, 1.2f), new Vector3(0, 0.8f, 1.62f));
        }
        Flag(s, p, default, 2.1f);
    }

    private static void Gate(Solid s, Paints p)
    {
        s.Block(p.Wall, new(0, 0, 0), 1.7f, 1.5f, 0.62f);
        s.Block(p.Dark, new(0, 0, -0.3f), 0.86f, 1.12f, 0.12f, 0.05f);
        s.Block(p.Gold, new(0, 1.12f, -0.31f), 1.1f, 0.14f, 0.14f, 0.04f);
        for (var i = -1; i <= 1; i++) s.Block(p.Wall, new(i * 0.5f, 1.46f, 0), 0.28f, 0.26f, 0.62f, 0.04f);
        // Only the tower at positive x is given; Both also makes its mirror image.
        s.Both(_ => Tower(s, p, new(1.06f, 0, 0), 0.5f, 2));
    }

    private static void Watchtower(Solid s, Paints p)
    {
        s.Both(_ =>
        {
            // Two legs here become four through Both. They lean inwards equally in x and z (0.62 *
            // 0.55 is about 0.34) and end at 2.1, just inside the cabin that starts at 2.05.
            foreach (var z in (ReadOnlySpan<float>)[-0.62f, 0.62f]) s.Limb(p.Dark, new(0.62f, 0, z), new(0.34f, 2.1f, z * 0.55f), 0.11f, 0.09f, 6);
        });
        s.Block(p.Stone, new(0, 1, 0), 1.1f, 0.12f, 1.1f, 0.04f);
        s.Block(p.Wall, new(0, 2.05f, 0), 1.5f, 0.62f, 1.5f);
        s.Block(p.Gold, new(0, 2.28f, -0.72f), 0.9f, 0.22f, 0.1f, 0.03f);
        Roof(s, p, new(0, 2.68f, 0), 1.16f, 0.85f);
    }

    private static void Depot(Solid s, Paints p)
    {
        s.Block(p.Wall, new(-0.2f, 0, 0.3f), 1.9f, 0.84f, 1.5f);
        using (s.At(new(-0.2f, 0.8f, 0.3f))) s.Loft(p.Side, 8, new(0, 1.08f, 0.86f, 8), new(0.34f, 1.04f, 0.72f, 8), new(0.62f, 1, 0.3f, 8));
        s.Block(p.Dark, new(-0.2f, 0, -0.42f), 0.9f, 0.66f, 0.1f, 0.03f);
        s.Block(p.Gold, new(0.92f, 0, -0.72f), 0.6f, 0.6f, 0.6f);
        s.Block(p.Stone, new(0.98f, 0.58f, -0.7f), 0.46f, 0.44f, 0.46f);
        s.Loft(p.Dark, 8, new(0, 0.3f, 0.3f, Dx: -1, Dz: -0.9f), new(0.32f, 0.36f, 0.36f, Dx: -1, Dz: -0.9f), new(0.64f, 0.3f, 0.3f, Dx: -1, Dz: -0.9f));
    }

    private static void Armoury(Solid s, Paints p)
    {
        s.Block(p.Stone, new(0, 0, 0.1f), 2.1f, 1.1f, 1.5f, 0.1f, 0.9f);
        s.Block(p.Side, new(0, 1.06f, 0.1f), 2.06f, 0.34f, 1.5f, 0.08f, 0.82f);
        using (s.At(new(0, 1.1f, -0.74f), pitch: 12))
        {
            s.Both(_ =>
            {
                // The roll lies inside Both, so the mirrored blade tilts the other way and the two
                // cross behind the shield.
                using var blade = s.At(new(0, 0.1f, 0), roll: 42);
                s.Block(p.Wall, new(0, -1.15f, 0), 0.2f, 2.4f, 0.08f, 0.03f, 0.7f);
                s.Block(p.Gold, new(0, -0.86f, 0), 0.62f, 0.12f, 0.14f, 0.03f);
            });
            s.Plate(p.Gold, 0.3f, 0.2f, 0.06f, new(-0.62f, 0.56f), new(-0.56f, -0.2f), new(0, -0.86f), new(0.56f, -0.2f), new(0.62f, 0.56f), new(0, 0.7f));
            // The smaller outline leaves the gold plate visible as a rim, 0.22 wide at the upper
            // corners.
            s.Plate(p.Side, 0.46f, 0.2f, 0.1f, new(-0.4f, 0.38f), new(-0.36f, -0.14f), new(0, -0.58f), new(0.36f, -0.14f), new(0.4f, 0.38f), new(0, 0.46f));
        }
    }

    private static void Hospital(Solid s, Paints p)
    {
        s.Block(p.Wall, new(0, 0, 0.1f), 2.2f, 0.9f, 1.5f);
        s.Block(p.Side, new(0, 0.86f, 0.1f), 2.3f, 0.24f, 1.6f, 0.08f, 0.9f);
        s.Block(p.Dark, new(0, 0, -0.64f), 0.5f, 0.62f, 0.1f, 0.03f);
        Paint cross = new(Color.White, 0, 0.9f);
        // The cross is white for either side, so the roof slab has to carry the side's colour. The
        // upright starts at 1, inside that slab, which ends at 1.1.
        s.Block(cross, new(0, 1, 0), 0.46f, 1.7f, 0.4f);
        s.Block(cross, new(0, 1.62f, 0), 1.5f, 0.46f, 0.4f);
    }

    private static void Beacon(Solid s, Paints p)
    {
        s.Loft(p.Stone, 6, new(0, 0.95f, 0.95f), new(0.4f, 0.9f, 0.9f), new(0.5f, 0.62f, 0.62f), new(1.9f, 0.4f, 0.4f));
        s.Loft(p.Side, 6, new(0.98f, 0.62f, 0.62f), new(1.24f, 0.58f, 0.58f));
        s.Loft(p.Gold, 8, new(1.86f, 0.42f, 0.42f), new(2.2f, 0.86f, 0.86f), new(2.32f, 0.84f, 0.84f));
        // The flame starts at 2.24, below the bowl's rim at 2.32, so that no gap shows between
        // them.
        s.Loft(new(Color.Rgb(0xFFB040), 0, 1), 8, new(2.24f, 0.5f, 0.5f), new(2.55f, 0.62f, 0.62f), new(3, 0.34f, 0.34f), new(3.5f, 0.03f, 0.03f));
    }

    private static void Headquarters(Solid s, Paints p)
    {
        s.Block(p.Wall, new(0, 0, 0), 2.1f, 0.95f, 2.1f);
        s.Block(p.Dark, new(0, 0, -1.02f), 0.6f, 0.68f, 0.12f, 0.04f);
        s.Both(_ =>
        {
            foreach (var z in (ReadOnlySpan<float>)[-0.98f, 0.98f]) Tower(s, p, new(0.98f, 0, z), 0.36f, 1.25f);
        });
        s.Loft(p.Stone, 6, new(0.9f, 0.7f, 0.7f), new(2.3f, 0.6f, 0.6f));
        s.Loft(p.Gold, 6, new(2.25f, 0.76f, 0.76f), new(2.5f, 0.76f, 0.76f));
        for (var i = 0; i < 6; i++)
        {
            using var place = s.At(default, yaw: i * 60);
            s.Horn(p.Gold, 0.16f, 0.02f, new Vector3(0, 2.4f, 0.62f), new Vector3(0, 3.05f, 0.72f));
        }
        // The pole starts inside the gold crown, which reaches from 2.25 to 2.5.
        Flag(s, p, new(0, 2.4f, 0), 1.6f);
    }

    private static void Fallen(Solid s, Paints p)
    {
        Paint burnt = new(Color.Rgb(0x4A4654), 0), ember = new(Color.Rgb(0xFF7A2B), 0, 1);
        foreach (var (x, z, high, turn, lean) in new[] { (-0.9f, 0.5f, 1.15f, 10f, 6f), (-0.2f, 0.95f, 0.7f, -8f, 0f), (0.85f, 0.6f, 0.95f, 35f, -9f), (0.6f, -0.7f, 0.4f, 70f, 14f), (-0.75f, -0.6f, 0.5f, -40f, -12f) })
        {
            // The slabs are sunk by 0.05 because a tilted one lifts one edge of its foot off the
            // ground.
            using var place = s.At(new(x, -0.05f, z), yaw: turn, roll: lean);
            s.Block(burnt, default, 0.62f, high, 0.36f, 0.06f, 0.72f);
        }
        s.Limb(p.Dark, new(-0.9f, 0.1f, -0.2f), new(0.8f, 0.5f, 0.3f), 0.1f, 0.08f, 6);
        s.Limb(p.Dark, new(0.5f, 0.05f, -0.9f), new(-0.1f, 0.75f, 0.5f), 0.09f, 0.07f, 6);
        foreach (var (x, z) in new[] { (0.1f, -0.3f), (-0.45f, 0.2f), (0.5f, 0.15f) }) s.Ball(ember, new(x, 0.06f, z), 0.2f, 0.12f, 0.2f, 6);
    }

    /// <summary>
    /// Parts overlap to hide their seams, and the roof grows with the width. For the gate, with 0.5
    /// and 2, the roof starts at 2.12, has a radius of 0.6 and rises 0.85 to 2.97.
    /// </summary>
    private static void Tower(Solid s, Paints p, Vector3 at, float wide, float high)
    {
        using var place = s.At(at);
        s.Loft(p.Stone, 8, new(0, wide * 1.1f, wide * 1.1f), new(high, wide * 0.94f, wide * 0.94f));
        s.Loft(p.Wall, 8, new(high - 0.06f, wide * 1.16f, wide * 1.16f), new(high + 0.16f, wide * 1.16f, wide * 1.16f));
        Roof(s, p, new(0, high + 0.12f, 0), wide * 1.2f, wide * 1.7f);
    }

    private static void Roof(Solid s, Paints p, Vector3 at, float wide, float high)
    {
        using var place = s.At(at);
        s.Loft(p.Side, 8, new(0, wide, wide), new(0.08f, wide * 0.98f, wide * 0.98f), new(high, 0.05f, 0.05f));
        s.Ball(p.Gold, new(0, high, 0), 0.1f, 0.12f, 0.1f, 6);
    }

    /// <summary>
    /// The cloth is measured down from the top of the pole, so a longer pole lifts it without
    /// enlarging it. Its lowest corner hangs 0.76 below the top, so the pole must be longer than
    /// that.
    /// </summary>
    private static void Flag(Solid s, Paints p, Vector3 at, float high)
    {
        using var place = s.At(at);
        s.Limb(p.Dark, default, new(0, high, 0), 0.07f, 0.05f, 6);
        // The flag has two cloths, so that it is seen from both ends of the country.
        for (var i = 0; i < 2; i++)
        {
            using var cloth = s.At(default, yaw: i * 90);
            s.Plate(p.Light, 0.08f, 0.1f, 0, new(0, high - 0.72f), new(0.5f, high - 0.62f), new(0.98f, high - 0.76f), new(0.98f, high - 0.1f), new(0.5f, high + 0.04f), new(0, high - 0.06f));
        }
    }
}
