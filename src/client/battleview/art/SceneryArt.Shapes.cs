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
        for (wind.Bone = 0; wind.Bone < Plants; wind.Bone++) Plant(wind, land, colors, dice);
        for (; wind.Bone < Plants + Flags; wind.Bone++)
        {
            // The flag has a stripe in the second colour and gets thinner towards its end.
            wind.Sheet(new(look.Flag, 0), new(look.Flag.Dark(0.12f), 0), Cloth, 2, 0.05f, (u, v) => new(-u * Long, (v - 0.5f) * High * (1 - 0.2f * u), 0));
            wind.Sheet(new(look.Sign, 0), new(look.Sign, 0), Cloth, 1, 0.07f, (u, v) => new(-u * Long, (v - 0.5f) * High * 0.34f, 0));
        }
        Landmark(land, wind, foot);
        var whole = Skin("Wind", wind);
        Bend(whole);
        return new(whole, Skin("Birds", Flock(look)), Mast(), foot.Bake("Landmark", ownShade: _ => 1));
    }

    /// <summary>Bakes the shape to a mesh whose colours darken towards the ground.</summary>
    private static Mesh Skin(string name, Solid body) => body.Bake(name, ownShade: p => Math.Clamp(0.55f + p.Y * 0.4f, 0.5f, 1), pivots: new Vector3[body.Bone + 1]);

    private static void Plant(Solid s, string land, Land colors, Random dice)
    {
        if (land == "arctic")
        {
            // Small firs under snow.
            Paint needles = new(colors.Leaf.Dark(0.25f), 0), snow = new(Color.Rgb(0xE4ECF6), 0.1f);
            s.Limb(new(Color.Rgb(0x5A4636), 0), default, new(0, 0.5f, 0), 0.1f, 0.09f, 5);
            for (var i = 0; i < 3; i++)
            {
                var (low, wide) = (0.35f + i * 0.5f, 0.78f - i * 0.2f);
                s.Loft(needles, 6, new(low, wide, wide), new(low + 0.3f, wide * 0.62f, wide * 0.62f));
                s.Loft(snow, 6, new(low + 0.28f, wide * 0.66f, wide * 0.66f), new(low + 0.72f, 0.04f, 0.04f));
            }
            return;
        }
        var (stem, tip) = land switch
        {
            "temperate" => (colors.Leaf.Light(0.12f), Color.Rgb(0xF4E3A0)),
            "voyamere" => (Color.Rgb(0x4E3F86), Palette.Cyan.Light(0.25f)),
            "mars" => (Color.Rgb(0x4A2A2C), Color.Rgb(0xFF8A3A)),
            _ => (Color.Rgb(0xC9A45C), Color.Rgb(0xE9D29A)),
        };
        var glows = land is "voyamere" or "mars" ? 0.9f : 0;
        for (var i = 0; i < 4; i++)
        {
            var (z, x) = MathF.SinCos(i * MathF.Tau / 4 + dice.NextSingle());
            var high = 1.1f + dice.NextSingle() * 0.9f;
            var end = new Vector3(x * 0.55f, high, z * 0.55f);
            // Each vertex is drawn three times: for the picture, the outlines and the shadow. So the plants have few of them.
            var (root, paint) = (new Vector3(x * 0.12f, 0, z * 0.12f), new Paint(stem.Mix(colors.Leaf, dice.NextSingle() * 0.4f), 0));
            if (i % 2 == 0) s.Horn(paint, 0.10f, 0.03f, root, new(x * 0.22f, high * 0.55f, z * 0.22f), end);
            else s.Horn(paint, 0.11f, 0.02f, root, end);
            if (i % 2 == 0) using (s.At(end)) s.Loft(new(tip, 0, glows), 6, new(-0.14f, 0.05f, 0.05f), new(0.04f, 0.10f, 0.10f));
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
