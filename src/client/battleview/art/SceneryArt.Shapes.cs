using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>The meshes of the scenery, which are the same on all boards of a land.</summary>
internal static partial class SceneryArt
{
    /// <summary>Everything that the wind bends is one mesh, since a further mesh costs a frame as much as many vertices. All birds are one mesh, too. Masts and landmarks stand still.</summary>
    private sealed record Shapes(Mesh Wind, Mesh Birds, Mesh Mast, Mesh Landmark);

    private static readonly ConcurrentDictionary<string, Lazy<Shapes>> _made = new();

    private static Shapes ShapesOf(string land) => _made.GetOrAdd(land, static land => new(() => Shape(land))).Value;

    /// <summary>Starts to make the meshes of a land on another core.</summary>
    internal static void Prepare(string land) => Task.Run(() => ShapesOf(land));

    private static Shapes Shape(string land)
    {
        var (look, colors, wind, foot, dice) = (Of(land), Land.Get(land), new Solid(), new Solid(), new Random(7));
        for (wind.Bone = 0; wind.Bone < Plants; wind.Bone++) Plant(wind, wind.Bone, land, colors, dice);
        for (; wind.Bone < Plants + Flags; wind.Bone++)
        {
            // The flag has a stripe in the second colour. Some flags are pointed, and others end in two tails.
            wind.Sheet(new(look.Flag, 0), new(look.Flag.Dark(0.12f), 0), Cloth, 2, 0.05f, (u, v) => new(-u * (v == 0.5f ? Long - look.Notch : Long), (v - 0.5f) * High * (1 - look.Taper * u), 0));
            wind.Sheet(new(look.Sign, 0), new(look.Sign, 0), Cloth, 1, 0.07f, (u, v) => new(-u * (Long - look.Notch), (v - 0.5f) * High * 0.34f * (1 - look.Taper * u), 0));
        }
        Landmark(land, wind, foot);
        var whole = Skin("Wind", wind);
        Bend(whole);
        return new(whole, Skin("Birds", Flock(look)), Mast(), foot.Bake("Landmark", ownShade: _ => 1));
    }

    /// <summary>Bakes the shape to a mesh whose colours darken towards the ground.</summary>
    private static Mesh Skin(string name, Solid body) => body.Bake(name, ownShade: p => Math.Clamp(0.55f + p.Y * 0.4f, 0.5f, 1), pivots: new Vector3[body.Bone + 1]);

    /// <summary>Builds one of the kinds of plants that the wind bends. Each vertex is drawn three times: for the picture, the outlines and the shadow. So they have few of them.</summary>
    private static void Plant(Solid s, int kind, string land, Land colors, Random dice)
    {
        var (leaf, blossom, glows) = land switch
        {
            "temperate" => (colors.Leaf.Light(0.12f), Color.Rgb(0xFFE07A), 0),
            "arctic" => (colors.Leaf.Light(0.1f), Color.Rgb(0xE2566A), 0),
            "voyamere" => (Color.Rgb(0x3E8E96), Palette.Cyan.Light(0.25f), 0.9f),
            "mars" => (Color.Rgb(0x8A8A3C), Color.Rgb(0xFF9A4A), 0.5f),
            _ => (Color.Rgb(0x8C9C40), Color.Rgb(0xFFF0CC), 0),
        };
        for (var i = 0; i < 6; i++)
        {
            var (z, x) = MathF.SinCos(i * MathF.Tau / 6 + dice.NextSingle() * 0.5f);
            var high = (i % 2 == 0 ? 1.5f : 0.9f) + dice.NextSingle() * 0.3f;
            Vector3 way = new(x, 0, z), end = way * (i % 2 == 0 ? 0.5f : 0.95f) + new Vector3(0, high, 0);
            if (kind != 0 && i % 2 != 0)
            {
                PlantArt.Leaf(s, leaf.Dark(0.1f), 90 - MathF.Atan2(z, x) * 180 / MathF.PI, 62, 1.15f, 0.3f);
                continue;
            }
            s.Horn(new(leaf.Dark(i % 2 * 0.14f), 0), kind == 0 ? 0.2f : 0.07f, 0.03f, way * 0.12f, way * 0.3f + new Vector3(0, high * 0.6f, 0), end);
            if (kind == 0) continue;
            // Some bear broad flowers, others soft plumes, and the first kind has only broad leaves.
            using var top = s.At(end, yaw: -MathF.Atan2(z, x) * 180 / MathF.PI, roll: -16);
            if (kind == 1)
            {
                s.Loft(new(blossom, 0, glows), 10, new(-0.12f, 0.07f, 0.07f), new(0.14f, 0.38f, 0.38f, Fold: 0.24f), new(0.2f, 0.14f, 0.14f));
                s.Ball(new(Palette.Gold.Dark(0.15f), 0, glows), new(0, 0.18f, 0), 0.14f, 0.1f, 0.14f, 6);
            }
            else s.Loft(new(blossom.Mix(leaf, 0.12f), 0, glows * 0.6f), 6, new(-0.3f, 0.05f, 0.05f), new(0.1f, 0.19f, 0.19f), new(0.75f, 0.03f, 0.03f));
        }
    }

    private static Mesh Mast()
    {
        var mast = new Solid();
        mast.Limb(new(Color.Rgb(0x5B4634), 0.1f), default, new(0, Pole, 0), 0.09f, 0.07f, 6);
        mast.Ball(new(Palette.Gold, 0.5f), new(0, Pole + 0.08f, 0), 0.14f, 0.14f, 0.14f, 6);
        mast.Loft(new(Color.Rgb(0x6E6A72), 0), 6, new(0, 0.4f, 0.4f), new(0.22f, 0.28f, 0.28f));
        return mast.Bake("Mast", ownShade: _ => 1);
    }

    /// <summary>Shapes the foot of a landmark, and the parts that move above it with bones of their own.</summary>
    private static void Landmark(string land, Solid moving, Solid foot)
    {
        Paint stone = new(Color.Rgb(0x6E6A78), 0.05f), iron = new(Color.Rgb(0x3A3C4C), 0.3f);
        switch (land)
        {
            case "arctic" or "mars":
                foot.Loft(stone, 6, new(0, 0.62f, 0.62f), new(0.3f, 0.5f, 0.5f), new(0.9f, 0.3f, 0.3f));
                foot.Loft(iron, 8, new(0.85f, 0.35f, 0.35f), new(1.25f, 0.74f, 0.74f), new(1.36f, 0.74f, 0.74f));
                foot.Loft(new(Color.Rgb(0xFF7A2B), 0, 0.9f), 8, new(1.3f, 0.62f, 0.62f), new(1.44f, 0.4f, 0.4f));
                break;
            case "voyamere":
                foot.Loft(stone, 6, new(0, 1f, 1f), new(0.35f, 0.8f, 0.8f));
                foot.Loft(new(Palette.Violet, 0, 0.9f), 6, new(0.34f, 0.5f, 0.5f), new(0.4f, 0.45f, 0.45f));
                for (var i = 0; i < Shards; i++, moving.Bone++)
                    moving.Loft(new(i == 0 ? Palette.Cyan : Palette.Violet.Light(0.2f), 0.3f, 0.7f), 6, new(-0.5f, 0.03f, 0.03f), new(0.1f, 0.24f, 0.24f), new(0.6f, 0.03f, 0.03f));
                break;
        }
        LandmarkArt.Sails(moving, Land.Get(land));
    }

    /// <summary>The birds of a flock as one shape. Each bird has three bones: its body and both wings.</summary>
    private static Solid Flock(Look look)
    {
        var body = new Solid();
        Paint feathers = new(look.Bird, 0), light = new(look.Bird.Light(0.2f), 0);
        for (var i = 0; i < Birds; i++)
        {
            body.Bone = i * 3;
            body.Limb(feathers, new(0, 0, -0.42f), new(0, 0, 0.30f), 0.06f, 0.13f, 6);
            using (body.At(new(0, 0.02f, 0.3f), pitch: 90)) body.Loft(light, 6, new(0, 0.13f, 0.13f), new(0.24f, 0.04f, 0.04f));
            foreach (var side in new[] { -1, 1 })
            {
                body.Bone++;
                body.Sheet(feathers, light, 3, 1, 0.05f, (u, v) => new(side * u * 1.1f, 0.12f * MathF.Sin(u * 3), 0.22f - 0.2f * u - v * (0.48f - 0.36f * u)));
            }
        }
        return body;
    }

    /// <summary>Binds each vertex of the flags, which are still flat, to the nearest bone of its flag.</summary>
    private static void Bend(Mesh mesh)
    {
        var (corners, bones) = (mesh.Vertices, mesh.Bones!);
        for (var i = 0; i < corners.Length; i++)
        {
            // A flag gets several bones instead of one, so the bones behind the flags move up.
            if (bones[i] >= Plants + Flags) bones[i] += (byte)(Flags * (Cloth - 1));
            if (bones[i] < Plants || bones[i] >= Plants + Flags) continue;
            var bone = Math.Clamp((int)MathF.Round(-corners[i].X * Cloth / Long), 0, Cloth - 1);
            corners[i].X += bone * Long / Cloth;
            bones[i] = (byte)(Plants + (bones[i] - Plants) * Cloth + bone);
        }
        (mesh.Vertices, mesh.Bones) = (corners, bones);
    }
}
