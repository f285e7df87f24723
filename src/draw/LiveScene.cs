namespace Draw;

/// <summary>Something that moves on the board. The mesh is shared; place and pose are set for each frame.</summary>
public sealed class Actor((Mesh Body, Mesh Shell) model, (Mesh, bool)[] ring, Vector4 idle, Color ink, float line)
{
    public readonly Mesh Body = model.Body, Shell = model.Shell;
    public readonly (Mesh, bool)[] Ring = ring;
    public readonly Vector4 Idle = idle;
    public readonly Color Ink = ink;
    public readonly float Line = line;
    public Vector3 At;
    /// <summary>Turn in radians; time with an offset, so that units do not breathe together; phase and length of a step; white flash of a hit.</summary>
    public float Turn, Time, Step, Stride, Flash, Size = 1.18f;
    public Matrix4x4 Place, Pose;

    /// <summary>Works out place and pose once for all passes.</summary>
    public void Prepare()
    {
        Place = Matrix4x4.CreateScale(Size) * Matrix4x4.CreateRotationY(Turn) * Matrix4x4.CreateTranslation(At);
        var (breath, slow, i) = (MathF.Sin(Time * 2.2f), MathF.Sin(Time * 1.1f), Idle);
        var (stepSin, stepCos) = MathF.SinCos(Step);
        Pose = new(i.X * 0.5f * breath, i.X * breath, i.W * MathF.Sin(Time * 1.7f), i.Y * 0.5f * slow,
            i.Y * MathF.Sin(Time * 2.2f - 0.9f), i.Y * MathF.Sin(Time * 1.1f + 0.6f), i.Z, Time * 2.6f,
            Stride * stepSin, Stride * 0.5f * stepCos, Stride * 0.12f * MathF.Abs(stepCos), 0, 0, 0, 0, 0);
    }
}

/// <summary>
/// Draws a battle in real time. What stands still is drawn once into a layer larger than the window; panning moves the window over it.
/// Units and effects go into a second layer at twice the size, and one pass puts both together.
/// </summary>
public sealed class LiveScene
{
    const int ShadeSize = 512;
    readonly Scene scene;
    readonly int width, height, margin;
    readonly RenderTexture2D still, moving, cast, shade;
    readonly Vector3 area;
    readonly Mesh spot;
    Vector2 pan;

    /// <summary>Area is the part of the ground that can receive shade: centre x, centre z, half size.</summary>
    public LiveScene(Scene scene, int width, int height, int margin, Vector3 area)
    {
        (this.scene, this.width, this.height, this.margin, this.area) = (scene, width, height, margin, area);
        still = Page.New((width + margin * 2) * 2, (height + margin * 2) * 2, depth: true);
        (moving, cast, shade) = (Page.New(width * 2, height * 2, depth: true), Page.New(ShadeSize, ShadeSize), Page.New(ShadeSize, ShadeSize));
        var under = new Light();
        under.Glow(default, new(1.9f, 0, 0), new(0, 0, 1.9f), new(0, 255, 0, 255));
        spot = under.Build();
    }

    /// <summary>Draws the still layer; needed once, and again when the ground or the ranges change.</summary>
    public void Refresh()
    {
        scene.Window = Matrix4x4.CreateScale((float)width / (width + margin * 2), (float)height / (height + margin * 2), 1);
        scene.Draw(still, Scene.Alpha.Ground);
    }

    /// <summary>Moves the view by pixels of the window, up to the margin. Half pixels are whole ones in the layers, so nothing shimmers.</summary>
    public void Pan(Vector2 by)
    {
        pan = new(MathF.Round(by.X * 2) / 2, MathF.Round(by.Y * 2) / 2);
        scene.Window = Matrix4x4.CreateTranslation(-2 * pan.X / width, 2 * pan.Y / height, 0);
    }

    public Vector2 Project(Vector3 at) => scene.Project(at, width, height);

    public void DrawUnits(ReadOnlySpan<Actor> actors)
    {
        foreach (var a in actors) a.Prepare();
        CastShade(actors);
        Raylib.BeginTextureMode(moving);
        Raylib.ClearBackground(new Color(0, 0, 0, 0));
        Rlgl.EnableDepthTest();
        var corner = new Vector2(margin + pan.X, margin - pan.Y) * 2;
        foreach (var s in (ReadOnlySpan<Shader>)[Shaders.Unit, Shaders.Hull, Shaders.Light]) { Shaders.Set(s, "uPan", corner); Shaders.Set(s, "uHide", 1f); }
        foreach (var a in actors) scene.DrawLights(a.Ring, Matrix4x4.CreateTranslation(a.At), 1, true, still.Depth);
        Rlgl.DisableColorBlend();
        scene.Illuminate(Shaders.Unit);
        foreach (var a in actors)
        {
            Shaders.Set(Shaders.Unit, "uModel", a.Place); Shaders.Set(Shaders.Unit, "uFlash", a.Flash);
            Shaders.Set(Shaders.Unit, "uPose", a.Pose);
            Shaders.Draw(Shaders.Unit, a.Body, still.Depth);
        }
        scene.BeginOutlines(true);
        foreach (var a in actors)
        {
            scene.Outline(a.Place, a.Ink, a.Line);
            Shaders.Set(Shaders.Hull, "uPose", a.Pose);
            Shaders.Draw(Shaders.Hull, a.Shell, still.Depth);
        }
        Rlgl.SetCullFace(1);
        Rlgl.EnableColorBlend();
    }

    /// <summary>An effect, prepared as meshes; between DrawUnits and Finish.</summary>
    public void DrawEffect((Mesh, bool)[] effect, in Matrix4x4 place, float strength) => scene.DrawLights(effect, place, strength, true, still.Depth);

    /// <summary>Seen from above: red holds the shadows, green a soft spot under each unit.</summary>
    void CastShade(ReadOnlySpan<Actor> actors)
    {
        Raylib.BeginTextureMode(cast);
        Raylib.ClearBackground(Color.Black);
        Rlgl.DisableBackfaceCulling(); Rlgl.DisableColorBlend();
        scene.Illuminate(Shaders.Shade); Shaders.Set(Shaders.Shade, "uArea", area); Shaders.Set(Shaders.Shade, "uContact", 0f);
        foreach (var a in actors) { Shaders.Set(Shaders.Shade, "uModel", a.Place); Shaders.Set(Shaders.Shade, "uPose", a.Pose); Shaders.Draw(Shaders.Shade, a.Body); }
        Raylib.EndTextureMode();
        Raylib.BeginTextureMode(shade);
        Raylib.BeginShaderMode(Shaders.Soften);
        Shaders.Set(Shaders.Soften, "uStep", new Vector2(1.2f / ShadeSize));
        Raylib.DrawTexturePro(cast.Texture, new(0, 0, ShadeSize, -ShadeSize), new(0, 0, ShadeSize, ShadeSize), default, 0, Color.White);
        Raylib.EndShaderMode();
        Rlgl.EnableColorBlend();
        Shaders.Set(Shaders.Light, "uView", new Matrix4x4(1 / area.Z, 0, 0, 0, 0, 0, 0, 0, 0, 1 / area.Z, 0, 0, -area.X / area.Z, -area.Y / area.Z, 0, 1));
        Shaders.Set(Shaders.Light, "uHide", 0f); Shaders.Set(Shaders.Light, "uStrength", 1f);
        Rlgl.SetBlendFactors(0x302, 1, 0x8006); Rlgl.SetBlendMode(BlendMode.Custom);
        foreach (var a in actors) { Shaders.Set(Shaders.Light, "uModel", Matrix4x4.CreateTranslation(a.At)); Shaders.Draw(Shaders.Light, spot); }
        Scene.Over(); Rlgl.EnableBackfaceCulling();
        Raylib.EndTextureMode();
    }

    /// <summary>Puts the layers together on the screen.</summary>
    public void Finish()
    {
        Rlgl.DisableDepthTest();
        Raylib.EndTextureMode();
        var s = Shaders.Compose;
        Rlgl.DisableColorBlend();
        Raylib.BeginShaderMode(s);
        Vector2 size = new(still.Texture.Width, still.Texture.Height), at = new Vector2(margin + pan.X, margin - pan.Y) * 2;
        Shaders.Set(s, "uWindow", new Vector4(width * 2 / size.X, height * 2 / size.Y, at.X / size.X, at.Y / size.Y));
        Shaders.Set(s, "uMoving", moving.Texture); Shaders.Set(s, "uShade", shade.Texture);
        SetGround(s);
        Raylib.DrawTexturePro(still.Texture, new(0, 0, size.X, -size.Y), new(0, 0, width, height), default, 0, Color.White);
        Raylib.EndShaderMode();
        Rlgl.EnableColorBlend();
    }

    /// <summary>Tells the shader which place of the shade lies under a pixel, as a projection of the flat ground.</summary>
    void SetGround(Shader s)
    {
        var v = scene.View;
        // Ground (x, z, 1) to the window (x, y, 1), then turned round.
        var toWindow = new Matrix4x4(v.M11, v.M12, v.M14, 0, v.M31, v.M32, v.M34, 0, v.M41, v.M42, v.M44, 0, 0, 0, 0, 1);
        Matrix4x4.Invert(toWindow, out var m);
        Vector3 Map(float x, float y, float one)
        {
            var g = new Vector3(x * m.M11 + y * m.M21 + one * m.M31, x * m.M12 + y * m.M22 + one * m.M32, x * m.M13 + y * m.M23 + one * m.M33);
            return new((g.X - area.X * g.Z) / (area.Z * 2) + g.Z / 2, (g.Y - area.Y * g.Z) / (area.Z * 2) + g.Z / 2, g.Z);
        }
        Shaders.Set(s, "uGroundX", Map(2, 0, 0)); Shaders.Set(s, "uGroundY", Map(0, 2, 0)); Shaders.Set(s, "uGround0", Map(-1, -1, 1));
    }
}
