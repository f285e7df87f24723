using Engine;

namespace Art;

/// <summary>Where units are shown on their own: a podium before an evening sky, and the gate that summons them.</summary>
public static class StageArt
{
    /// <summary>Hexagonal steps with a shining edge; units stand at height 0.</summary>
    public static SceneObject Podium(Color edge)
    {
        var s = new Solid();
        var (stone, dark) = (new Paint(Color.Rgb(0x4A5890), 0.1f), new Paint(Color.Rgb(0x222C54), 0.1f));
        using (s.At(default, yaw: 30))
        {
            s.Loft(dark, 6, new(-1.2f, 3.4f, 3.4f), new(-0.72f, 3.3f, 3.3f), new(-0.66f, 3.1f, 3.1f));
            s.Loft(stone, 6, new(-0.7f, 2.6f, 2.6f), new(-0.12f, 2.5f, 2.5f), new(0, 2.36f, 2.36f));
            s.Loft(new(edge, 0, 0.9f), 6, new(-0.20f, 2.54f, 2.54f), new(-0.13f, 2.55f, 2.55f));
            for (var i = 0; i < 6; i++)
                using (s.At(default, yaw: i * 60))
                    s.Block(new(edge.Dark(0.3f), 0.6f), new(0, -0.66f, 2.86f), 0.5f, 0.34f, 0.3f, 0.05f, 0.7f);
        }
        return Whole("Podium", (s.Bake("Podium"), Materials.Ground));
    }

    /// <summary>A sky behind the stage, lighter towards the horizon; 80 wide, 20 behind the middle.</summary>
    public static SceneObject Backdrop(Color top, Color horizon)
    {
        var sky = new LightShape();
        static Vector3 P(float x, float y) => new(x, y, 20);
        var between = top.Mix(horizon, 0.45f);
        sky.Quad(P(-40, 40), P(40, 40), P(40, 14), P(-40, 14), top, top.Mix(horizon, 0.15f));
        sky.Quad(P(-40, 14), P(40, 14), P(40, 4), P(-40, 4), top.Mix(horizon, 0.15f), between);
        sky.Quad(P(-40, 4), P(40, 4), P(40, -6), P(-40, -6), between, horizon);
        sky.Glow(new(0, 5, 19.9f), new(14, 0, 0), new(0, 10, 0), horizon.Light(0.3f).WithAlpha(0.5f));
        return Whole("Backdrop", (sky.Build("Backdrop"), Materials.Mark));
    }

    /// <summary>A ring of stone around a disc of light, standing on the ground.</summary>
    public static SceneObject Portal(Color light)
    {
        var (ring, disc) = (new Solid(), new LightShape());
        var (stone, core) = (new Paint(Color.Rgb(0x59648C), 0.2f), new Paint(light, 0, 1));
        var path = Enumerable.Range(0, 25).Select(i => new Vector3(MathF.Cos(i * MathF.Tau / 24) * 2.6f, 2.9f + MathF.Sin(i * MathF.Tau / 24) * 2.6f, 0)).ToArray();
        ring.Horn(stone, 0.42f, 0.42f, path);
        for (var i = 0; i < 6; i++)
        {
            var (y, x) = MathF.SinCos((i + 0.5f) * MathF.Tau / 6);
            using (ring.At(new(x * 2.6f, 2.9f + y * 2.6f, 0), roll: (i + 0.5f) * 60 - 90)) { ring.Block(stone, new(0, -0.4f, 0), 0.8f, 1.0f, 1.1f, 0.1f, 0.8f); ring.Block(core, new(0, 0.0f, -0.55f), 0.26f, 0.34f, 0.1f, 0.03f); }
        }
        ring.Block(stone, new(0, -0.2f, 0), 4.4f, 0.5f, 2.4f, 0.12f);
        disc.Fill([.. path.SkipLast(1).Select(p => new Vector3(0, 2.9f, 0.05f) + (p - new Vector3(0, 2.9f, 0)) * 0.9f)], new(0, 2.9f, 0.05f), light.Light(0.7f), light.WithAlpha(0.55f));
        return Whole("Portal", (ring.Bake("Portal"), Materials.Scenery), (disc.Build("Portal light"), Materials.Glow));
    }

    static Mesh? low;

    /// <summary>A plain hexagon to stand on, one tile wide.</summary>
    public static SceneObject Base()
    {
        if (low == null)
        {
            var s = new Solid();
            using (s.At(default, yaw: 30))
                {
                s.Loft(new(Color.Rgb(0x3A4678), 0), 6, new(-0.3f, 1.9f, 1.9f), new(-0.07f, 1.9f, 1.9f), new(0, 1.84f, 1.84f));
                s.Loft(new(Color.Rgb(0x5468A8), 0), 6, new(-0.02f, 1.74f, 1.74f), new(0.01f, 1.74f, 1.74f));
            }
            low = s.Bake("Base", ownShade: _ => 1);
        }
        return Whole("Base", (low, Materials.Ground));
    }

    /// <summary>Reaches beyond every picture.</summary>
    public static SceneObject Floor(Color color, float depth = 0.25f)
    {
        var s = new Solid();
        s.Sheet(new(color, 0), new(color, 0), 8, 8, 0.02f, (u, v) => new((u * 2 - 1) * 120, -depth, (v * 2 - 1) * 120));
        return Whole("Floor", (s.Bake("Floor", ownShade: _ => 1), Materials.Ground));
    }

    static SceneObject Whole(string name, params (Mesh Mesh, Material Material)[] parts)
    {
        var whole = new SceneObject(name);
        foreach (var (mesh, material) in parts)
        {
            var o = new SceneObject(mesh.Name, typeof(MeshFilter), typeof(MeshRenderer));
            o.Transform.SetParent(whole.Transform, false);
            o.Get<MeshFilter>()!.SharedMesh = mesh;
            o.Get<MeshRenderer>()!.SharedMaterial = material;
        }
        return whole;
    }
}
