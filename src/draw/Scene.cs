using System.Runtime.InteropServices;

namespace Draw;

/// <summary>Flat light without shading: overlays on tiles, rings, beams, sparks. Edges fade by themselves.</summary>
public sealed class Light(bool additive = false)
{
    public readonly bool Additive = additive;
    readonly List<(Vector3 At, Color Color, Vector2 Fade)> points = [];

    void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color near, Color far, Vector2 fa, Vector2 fb, Vector2 fc, Vector2 fd) =>
        points.AddRange([(a, near, fa), (b, near, fb), (c, far, fc), (a, near, fa), (c, far, fc), (d, far, fd)]);

    /// <summary>A sharp triangle or convex outline filled around its centre.</summary>
    public void Fill(ReadOnlySpan<Vector3> outline, Vector3 centre, Color inner, Color outer)
    {
        for (var i = 0; i < outline.Length; i++)
            points.AddRange([(centre, inner, default), (outline[i], outer, default), (outline[(i + 1) % outline.Length], outer, default)]);
    }

    /// <summary>A band between two outlines of equal length.</summary>
    public void Band(ReadOnlySpan<Vector3> a, ReadOnlySpan<Vector3> b, Color ca, Color cb, bool closed = true)
    {
        for (var i = 0; i < a.Length - (closed ? 0 : 1); i++) { var j = (i + 1) % a.Length; Quad(a[i], a[j], b[j], b[i], ca, cb, default, default, default, default); }
    }

    /// <summary>A soft glow in the plane of two axes.</summary>
    public void Glow(Vector3 at, Vector3 x, Vector3 y, Color color) =>
        Quad(at - x - y, at + x - y, at + x + y, at - x + y, color, color, new(-1, -1), new(1, -1), new(1, 1), new(-1, 1));

    /// <summary>A soft ribbon along a path; across gives its half width at each point (0 to 1 along the path).</summary>
    public void Ribbon(ReadOnlySpan<Vector3> path, Func<float, Vector3> across, Func<float, Color> color)
    {
        for (var i = 0; i + 1 < path.Length; i++)
        {
            var (s, t) = (i / (path.Length - 1f), (i + 1) / (path.Length - 1f));
            Quad(path[i] - across(s), path[i] + across(s), path[i + 1] + across(t), path[i + 1] - across(t), color(s), color(t), new(-1, 0), new(1, 0), new(1, 0), new(-1, 0));
        }
    }

    public Mesh Build()
    {
        var mesh = new Mesh(points.Count, points.Count / 3);
        mesh.AllocVertices(); mesh.AllocColors(); mesh.AllocTexCoords();
        for (var i = 0; i < points.Count; i++)
            (mesh.VerticesAs<Vector3>()[i], mesh.ColorsAs<Color>()[i], mesh.TexCoordsAs<Vector2>()[i]) = points[i];
        Raylib.UploadMesh(ref mesh, false);
        return mesh;
    }
}

/// <summary>The mood of a place: key light, sky and ground light, rim, far colour.</summary>
public sealed record Mood(Vector3 Key, Vector3 KeyColor, Vector3 Sky, Vector3 Ground, Vector3 Rim, Vector3 Haze)
{
    public static readonly Mood Day = new(new(-0.52f, 0.74f, 0.42f), new(1.20f, 1.08f, 0.90f), new(0.40f, 0.47f, 0.68f), new(0.30f, 0.22f, 0.20f), new(0.75f, 0.90f, 1.15f), new(0.20f, 0.17f, 0.25f));
    public static readonly Mood Stage = new(new(-0.48f, 0.58f, 0.66f), new(1.22f, 1.10f, 0.96f), new(0.30f, 0.38f, 0.66f), new(0.22f, 0.16f, 0.26f), new(0.70f, 1.15f, 1.60f), new(0.05f, 0.07f, 0.15f));
}

/// <summary>Draws solids and lights with one camera: three light bands, rim light, soft ground shade, dark outline, glow.</summary>
public sealed class Scene(Mood mood)
{
    sealed record Item(Mesh Mesh, Matrix4x4 Place, bool Ground, Color Outline, float Width);
    readonly List<Item> items = [];
    readonly List<(Mesh Mesh, bool Additive)> lights = [];
    Vector3 eye, target; float fov, aspect;
    /// <summary>The square of ground that receives shade: centre x, centre z, half size.</summary>
    public Vector3 ShadeArea = new(0, 0, 20);

    /// <summary>Units have the full outline; scenery takes a thinner one, so that units stand out.</summary>
    public void Add(Mesh mesh, Matrix4x4 place, Color? outline = null, float width = 1) => items.Add(new(mesh, place, false, outline ?? Theme.Ink, width));
    public void AddGround(Mesh mesh, Matrix4x4 place) => items.Add(new(mesh, place, true, default, 0));
    public void Add(params IEnumerable<Light> parts) { foreach (var light in parts) lights.Add((light.Build(), light.Additive)); }

    public void Look(Vector3 from, Vector3 at, float fieldOfView, float widthToHeight) => (eye, target, fov, aspect) = (from, at, fieldOfView, widthToHeight);
    public Vector3 Right => Vector3.Normalize(Vector3.Cross(target - eye, Vector3.UnitY));
    public Vector3 Up => Vector3.Normalize(Vector3.Cross(Right, target - eye));
    /// <summary>Moves or scales the finished view on the screen. Panning this way changes no perspective, so a still layer can be moved instead of drawn again.</summary>
    public Matrix4x4 Window = Matrix4x4.Identity;
    public Matrix4x4 View => Matrix4x4.CreateLookAt(eye, target, Vector3.UnitY) * Matrix4x4.CreatePerspectiveFieldOfView(fov * MathF.PI / 180, aspect, 2, 400) * Window;

    /// <summary>Where a point of the scene appears in a picture of the given size.</summary>
    public Vector2 Project(Vector3 at, float width, float height)
    {
        var p = Vector4.Transform(new Vector4(at, 1), View);
        return new((p.X / p.W + 1) * width / 2, (1 - p.Y / p.W) * height / 2);
    }

    /// <summary>Takes up the page that was being drawn before a scene was rendered in between.</summary>
    public static Action? Resume;

    const int SrcAlpha = 0x302, OneMinusSrcAlpha = 0x303, AddUp = 0x8006, Largest = 0x8008;

    /// <summary>The usual blending. It also keeps the alpha of a page right, so that the page can be laid over another one (premultiplied).</summary>
    public static void Over()
    {
        Rlgl.SetBlendFactorsSeparate(SrcAlpha, OneMinusSrcAlpha, 1, OneMinusSrcAlpha, AddUp, AddUp);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
    }

    /// <summary>Renders at twice the size, so that edges come out smooth. A cut-out keeps its background clear and has no glow around it.</summary>
    public RenderTexture2D Render(int width, int height, bool cutOut = false)
    {
        var big = Page.New(width * 2, height * 2, depth: true);
        Draw(big, cutOut ? Alpha.Solid : Alpha.Glow);
        var done = Finish(big, width, height, cutOut);
        Raylib.UnloadRenderTexture(big);
        Resume?.Invoke();
        return done;
    }

    /// <summary>What the alpha of a drawn scene holds: how much a point glows, 1 for all that is solid, 1 for ground only.</summary>
    public enum Alpha { Glow, Solid, Ground }

    public void Draw(RenderTexture2D to, Alpha alpha)
    {
        var shade = items.Any(i => i.Ground) ? RenderShade() : default;
        Raylib.BeginTextureMode(to);
        Raylib.ClearBackground(new Color(0, 0, 0, 0));
        Rlgl.EnableDepthTest(); Rlgl.DisableColorBlend();
        var solid = Shaders.Solid;
        Illuminate(solid);
        Shaders.Set(solid, "uHaze", mood.Haze); Shaders.Set(solid, "uArea", ShadeArea); Shaders.Set(solid, "uAlpha", (float)alpha);
        foreach (var item in items)
        {
            Shaders.Set(solid, "uModel", item.Place); Shaders.Set(solid, "uGround", item.Ground ? 1f : 0f);
            Shaders.Draw(solid, item.Mesh, shade.Texture);
        }
        BeginOutlines(alpha == Alpha.Solid);
        foreach (var item in items.Where(i => !i.Ground)) { Outline(item.Place, item.Outline, item.Width); Shaders.Draw(Shaders.Hull, item.Mesh); }
        Rlgl.SetCullFace(1);
        DrawLights(CollectionsMarshal.AsSpan(lights), Matrix4x4.Identity);
        Rlgl.EnableColorBlend(); Rlgl.DisableDepthTest();
        Raylib.EndTextureMode();
        if (shade.Id != 0) Raylib.UnloadRenderTexture(shade);
    }

    /// <summary>An outline is the solid's inner side, drawn a little larger.</summary>
    public void BeginOutlines(bool solid)
    {
        Shaders.Set(Shaders.Hull, "uView", View); Shaders.Set(Shaders.Hull, "uEye", eye); Shaders.Set(Shaders.Hull, "uAlpha", solid ? 1f : 0f);
        Rlgl.SetCullFace(0);
    }

    /// <summary>Sets place, width and colour of the next outline. The width is the same on the screen at any distance.</summary>
    public void Outline(in Matrix4x4 place, Color ink, float width)
    {
        Shaders.Set(Shaders.Hull, "uModel", place); Shaders.Set(Shaders.Hull, "uWidth", 0.00105f * width * fov / 24);
        Shaders.Set(Shaders.Hull, "uInk", new Vector3(ink.R, ink.G, ink.B) / 255);
    }

    /// <summary>Lights are drawn without writing depth. In a layer the alpha says how much of what lies below is covered, otherwise how much glows.</summary>
    public void DrawLights(ReadOnlySpan<(Mesh Mesh, bool Additive)> lights, in Matrix4x4 place, float strength = 1, bool layer = false, Texture2D? hide = null)
    {
        Rlgl.EnableColorBlend(); Rlgl.DisableDepthMask(); Rlgl.DisableBackfaceCulling();
        Shaders.Set(Shaders.Light, "uView", View); Shaders.Set(Shaders.Light, "uModel", place); Shaders.Set(Shaders.Light, "uStrength", strength);
        foreach (var (mesh, additive) in lights)
        {
            if (layer) Rlgl.SetBlendFactorsSeparate(SrcAlpha, additive ? 1 : OneMinusSrcAlpha, additive ? 0 : 1, additive ? 1 : OneMinusSrcAlpha, AddUp, AddUp);
            else Rlgl.SetBlendFactorsSeparate(SrcAlpha, additive ? 1 : OneMinusSrcAlpha, additive ? SrcAlpha : 0, 1, AddUp, AddUp);
            Rlgl.SetBlendMode(BlendMode.CustomSeparate);
            Shaders.Draw(Shaders.Light, mesh, hide);
        }
        Over();
        Rlgl.EnableBackfaceCulling(); Rlgl.EnableDepthMask();
    }

    /// <summary>Sets camera and light of a shader for solids.</summary>
    public void Illuminate(Shader s)
    {
        Shaders.Set(s, "uView", View); Shaders.Set(s, "uEye", eye); Shaders.Set(s, "uKey", Vector3.Normalize(mood.Key));
        Shaders.Set(s, "uKeyColor", mood.KeyColor); Shaders.Set(s, "uSky", mood.Sky); Shaders.Set(s, "uBounce", mood.Ground); Shaders.Set(s, "uRim", mood.Rim);
    }

    /// <summary>Red holds the cast shadows, green the contact shade, both seen from above and softened.</summary>
    RenderTexture2D RenderShade()
    {
        const int size = 1536;
        var sharp = Page.New(size, size);
        Raylib.BeginTextureMode(sharp);
        Raylib.ClearBackground(Color.Black);
        Rlgl.DisableBackfaceCulling(); Rlgl.DisableDepthTest();
        Rlgl.SetBlendFactors(1, 1, Largest); Rlgl.SetBlendMode(BlendMode.Custom);
        Shaders.Set(Shaders.Shade, "uKey", Vector3.Normalize(mood.Key)); Shaders.Set(Shaders.Shade, "uArea", ShadeArea);
        foreach (var item in items.Where(i => !i.Ground))
            for (var contact = 0; contact < 2; contact++)
            {
                Shaders.Set(Shaders.Shade, "uModel", item.Place); Shaders.Set(Shaders.Shade, "uContact", (float)contact);
                Shaders.Draw(Shaders.Shade, item.Mesh);
            }
        Over(); Rlgl.EnableBackfaceCulling();
        Raylib.EndTextureMode();
        // Soft shade needs half the size only.
        var perUnit = 1 / (ShadeArea.Z * 2);
        var across = Pass(Shaders.Blur, sharp.Texture, size / 2, size, s => { Shaders.Set(s, "uStep", new Vector2(perUnit, 0)); Shaders.Set(s, "uReach", new Vector2(0.13f, 0.75f)); });
        var soft = Pass(Shaders.Blur, across.Texture, size / 2, size / 2, s => Shaders.Set(s, "uStep", new Vector2(0, perUnit)));
        Raylib.UnloadRenderTexture(sharp); Raylib.UnloadRenderTexture(across);
        return soft;
    }

    static RenderTexture2D Finish(RenderTexture2D big, int width, int height, bool cutOut)
    {
        if (cutOut) return Pass(Shaders.Copy, big.Texture, width, height);
        var bright = Pass(Shaders.Bright, big.Texture, width / 4, height / 4, s => Shaders.Set(s, "uStep", new Vector2(1f / width, 1f / height)));
        var aspect = (float)width / height;
        var a = Pass(Shaders.Blur, bright.Texture, width / 4, height / 4, s => { Shaders.Set(s, "uReach", new Vector2(0.032f)); Shaders.Set(s, "uStep", new Vector2(1, 0)); });
        var b = Pass(Shaders.Blur, a.Texture, width / 4, height / 4, s => Shaders.Set(s, "uStep", new Vector2(0, aspect)));
        var done = Pass(Shaders.Grade, big.Texture, width, height, s => Shaders.Set(s, "uGlow", b.Texture));
        foreach (var t in new[] { bright, a, b }) Raylib.UnloadRenderTexture(t);
        return done;
    }

    static RenderTexture2D Pass(Shader shader, Texture2D from, int width, int height, Action<Shader>? set = null)
    {
        var to = Page.New(width, height);
        Raylib.BeginTextureMode(to);
        Raylib.ClearBackground(new Color(0, 0, 0, 0));
        Rlgl.SetBlendFactors(1, 0, AddUp); Rlgl.SetBlendMode(BlendMode.Custom);
        Raylib.BeginShaderMode(shader);
        set?.Invoke(shader);
        Raylib.DrawTexturePro(from, new(0, 0, from.Width, -from.Height), new(0, 0, width, height), default, 0, Color.White);
        Raylib.EndShaderMode();
        Over();
        Raylib.EndTextureMode();
        return to;
    }
}
