using Engine;
using Color = Raylib_cs.Color;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>Draws each frame of a world onto a page, which is then shown in the window and can be read back.</summary>
internal sealed class Painter(World world)
{
    private const int MostLayers = 3;

    private readonly CanvasPainter _canvases = new();
    private readonly Dictionary<Engine.Camera, SceneView> _views = [];
    private readonly bool _slowCard = Engine.Camera.IsCostly = IsSlow();
    private readonly RenderTexture2D[] _glows = new RenderTexture2D[2];
    private readonly HashSet<Engine.Camera> _drawn = [];

    /// <summary>The scene views that were drawn last, the latest at the end.</summary>
    private readonly List<SceneView> _lately = [];
    private RenderTexture2D _page, _scene, _target;
    private RenderTexture _screen = new(1, 1);
    private bool _isKept;

    public void Paint()
    {
        CardMemory.FreeDropped();
        Scratch.EndFrame();
        var (width, height, isNew) = ((int)world.ScreenSize.X, (int)world.ScreenSize.Y, false);
        if (_page.Texture.Width != width || _page.Texture.Height != height)
        {
            EngineObject.DestroyNow(_screen);
            _page = CardPage.Of(_screen = new RenderTexture(width, height) { Name = "Screen" }).Page;
            isNew = true;
        }
        var cameras = world.Live<Engine.Camera>();
        if (!isNew && Pace.IsHolding)
        {
            // While a new menu page is not shown yet, only the parts of its scene that stand still are drawn, and only once all of them are there.
            if (!Pace.IsOwed) PrepareScenes(cameras, height);
            if (Pace.IsOwed && Pace.KeepsPicture())
            {
                FrameEnd.Skip();
                return;
            }
        }
        var graphics = GraphicList.Collect(world);
        foreach (var camera in cameras) if (camera.Type == CameraType.Base && camera.Target is not null) DrawInto(camera, graphics);
        FreeViews();
        // The picture of a calm scene is kept, and every second frame shows it again.
        var isCalm = _slowCard && AreCalm(cameras);
        var isReused = _isKept = isCalm && !_isKept && !isNew && _scene.Texture.Width == width && _scene.Texture.Height == height;
        if (isCalm && (_scene.Texture.Width != width || _scene.Texture.Height != height))
        {
            if (_scene.Id != 0) Raylib.UnloadRenderTexture(_scene);
            _scene = Page.New(width, height);
        }
        _target = isCalm ? _scene : _page;
        if (!isReused) DrawScenes(cameras, graphics, width, height);
        if (isCalm)
        {
            if (!isReused) Raylib.EndTextureMode();
            _target = _page;
            Resume();
            Blending.Usual();
            if (!isReused) Screens.Put(_scene.Texture);
        }
        // Canvases that no camera shows lie in front of everything.
        _canvases.PaintAbove(graphics, world.ScreenSize, _drawn, _page, isNew, isReused ? _scene.Texture : null);
        Raylib.EndTextureMode();
        if (!isNew && Pace.KeepsPicture())
        {
            FrameEnd.Skip();
            return;
        }

        Raylib.BeginDrawing();
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(_page.Texture, new(0, 0, width, -height), new(0, 0, width, height), default, 0, Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
        FrameEnd.Show();
    }

    /// <summary>Fills the window with the last picture after its size has changed, because the next one can take a second.</summary>
    public void ShowLast(int width, int height)
    {
        if (_page.Id == 0 || width < 1 || height < 1) return;
        var (last, part) = Stretched(width, height);
        Raylib.BeginDrawing();
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(last, new(part.X, part.Y, part.Width, -part.Height), new(0, 0, width, height), default, 0, Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
        Raylib.SwapScreenBuffer();
    }

    /// <summary>Gives the system the picture that <see cref="ShowLast"/> will show, so that it can be seen even earlier.</summary>
    public unsafe void PrepareGround(int width, int height)
    {
        if (_page.Id == 0 || width < 1 || height < 1) return;
        var (last, part) = Stretched(width, height);
        var whole = Scratch.Take(width, height);
        // The picture is turned upside down, because the system reads the upper row first.
        Put(last, part, whole, isTurned: true);
        var pixels = (byte*)Rlgl.ReadTexturePixels(whole.Texture.Id, width, height, PixelFormat.UncompressedR8G8B8A8);
        for (var i = 0; i < width * height * 4; i += 4) (pixels[i], pixels[i + 2]) = (pixels[i + 2], pixels[i]);
        Scratch.Return(ref whole);
        WindowGround.Fill(pixels, width, height);
        Raylib.MemFree(pixels);
    }

    /// <summary>
    /// The last picture, and the part of it that fills a window of another size. A little stretching is not noticed; for a window of quite another shape the picture is blurred until only its colours are left.
    /// </summary>
    private (Texture2D Picture, Rect Part) Stretched(int width, int height)
    {
        const float mostPulled = 0.1f;
        const int least = 5;
        var part = Covering(new(_page.Texture.Width, _page.Texture.Height), new(width, height));
        if (part.Width * part.Height >= (1 - mostPulled) * _page.Texture.Width * _page.Texture.Height) return (_page.Texture, new(0, 0, _page.Texture.Width, _page.Texture.Height));
        var (from, size) = (_page.Texture, part.Size);
        // The picture is halved again and again and then doubled twice, which leaves no visible edges.
        List<Vector2> steps = [];
        while (MathF.Min(size.X, size.Y) > 2 * least) steps.Add(size /= 2);
        foreach (var step in (List<Vector2>)[.. steps, size * 2, size * 4, size * 8, size * 16])
        {
            var next = Scratch.Take((int)step.X, (int)step.Y);
            Put(from, part, next);
            (from, part) = (next.Texture, new(default, new Vector2(next.Texture.Width, next.Texture.Height)));
            Scratch.Return(ref next);
        }
        return (from, part);
    }

    private static void Put(Texture2D from, Rect part, RenderTexture2D to, bool isTurned = false)
    {
        Raylib.BeginTextureMode(to);
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(from, new(part.X, part.Y, part.Width, isTurned ? part.Height : -part.Height), new(0, 0, to.Texture.Width, to.Texture.Height), default, 0, Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
        Raylib.EndTextureMode();
    }

    /// <summary>The largest part in the middle of a picture that has the proportions of the window.</summary>
    internal static Rect Covering(Vector2 picture, Vector2 window)
    {
        var part = window * MathF.Min(picture.X / window.X, picture.Y / window.Y);
        return new((picture - part) / 2, part);
    }

    /// <summary>Kept because a new delegate in each frame would be garbage.</summary>
    private Action Resume => field ??= () => Raylib.BeginTextureMode(_target);

    /// <summary>Whether there is a scene, and all cameras that show it are calm and have been drawn before.</summary>
    private bool AreCalm(List<Engine.Camera> cameras)
    {
        var any = false;
        for (var i = 0; i < cameras.Count; i++)
        {
            var camera = cameras[i];
            if (!OnScreen(camera) || IsCovered(cameras, i)) continue;
            if (!camera.Calm) return false;
            _isKept |= !_drawn.Contains(camera) || View(camera).IsDrawing;
            any = true;
        }
        return any;
    }

    private static bool OnScreen(Engine.Camera camera) => camera.Type == CameraType.Base && camera.Target is null;

    /// <summary>Whether a later camera covers the whole scene of this one, such as the stage on which a battle ends.</summary>
    private static bool IsCovered(List<Engine.Camera> cameras, int index)
    {
        var own = cameras[index].Viewport;
        for (var i = index + 1; i < cameras.Count; i++)
            if (OnScreen(cameras[i]) && cameras[i].Viewport is var other && other.Min.X <= own.Min.X && other.Min.Y <= own.Min.Y && other.Max.X >= own.Max.X && other.Max.Y >= own.Max.Y) return true;
        return false;
    }

    private void PrepareScenes(List<Engine.Camera> cameras, int height)
    {
        for (var i = 0; i < cameras.Count; i++)
            if (OnScreen(cameras[i]) && !IsCovered(cameras, i)) View(cameras[i]).Draw(cameras[i], At(cameras[i], height), null, _slowCard);
    }

    private void DrawScenes(List<Engine.Camera> cameras, List<GraphicItem> graphics, int width, int height)
    {
        Resume();
        Blending.Usual();
        _drawn.Clear();
        // Without a scene the menus that were drawn before stay on the page.
        if (cameras.Exists(static camera => OnScreen(camera))) Raylib.ClearBackground(Color.Black);
        for (var i = 0; i < cameras.Count; i++)
        {
            var camera = cameras[i];
            if (!OnScreen(camera) || IsCovered(cameras, i)) continue;
            var view = View(camera);
            view.Draw(camera, At(camera, height), Resume, _slowCard);
            _drawn.Add(camera);
            _lately.Remove(view);
            _lately.Add(view);
        }
        if (_drawn.Count > 0 && RenderSettings.HasPostEffects) Glow(width, height);
        foreach (var camera in cameras)
            if (OnScreen(camera)) Finish(camera, graphics, height);
    }

    /// <summary>Draws the canvases of a camera, and then the cameras of its stack, each with its own canvases.</summary>
    private void Finish(Engine.Camera camera, List<GraphicItem> graphics, int height)
    {
        _canvases.Paint(graphics, world.ScreenSize, camera);
        foreach (var over in camera.Stack)
        {
            if (over is not { ActiveAndEnabled: true }) continue;
            View(over).DrawAlone(over, At(over, height), Resume);
            _canvases.Paint(graphics, world.ScreenSize, over);
            _drawn.Add(over);
        }
    }

    private static Rectangle At(Engine.Camera camera, int height) => camera.Pixels is var p ? new(p.X, height - p.Y - p.Height, p.Width, p.Height) : default;

    private SceneView View(Engine.Camera camera) => _views.TryGetValue(camera, out var view) ? view : _views[camera] = new();

    /// <summary>Frees the views that were not used lately: each menu page has its own stage, and most are not opened again.</summary>
    private void FreeViews()
    {
        while (_lately.Count > MostLayers)
        {
            _lately[0].GiveLayer();
            _lately.RemoveAt(0);
        }
        foreach (var (camera, view) in _views)
            if (camera == null) { view.Free(); _views.Remove(camera!); _lately.Remove(view); }
    }

    /// <summary>Draws a camera that the game renders by hand, outside the frame. With a replacement for all shaders it draws distances: 0 near, 1 far.</summary>
    public void Draw(Engine.Camera camera, Engine.Shader? replacement) => DrawInto(camera, GraphicList.Collect(world), replacement is not null);

    private void DrawInto(Engine.Camera camera, List<GraphicItem> graphics, bool distance = false)
    {
        if (camera.Target is not { } target || target == null) return;
        var (to, size) = (CardPage.Of(target).Page, new Vector2(target.Width, target.Height));
        void Open() => Raylib.BeginTextureMode(to);
        var back = distance ? Engine.Color.White : camera.Background;
        Open();
        Raylib.ClearBackground(new Color((byte)(back.R * back.A * 255), (byte)(back.G * back.A * 255), (byte)(back.B * back.A * 255), (byte)(back.A * 255)));
        Raylib.EndTextureMode();
        View(camera).DrawAlone(camera, At(camera, target.Height), Open, distance);
        if (distance) { Raylib.EndTextureMode(); return; }
        Open();
        _canvases.Paint(graphics, size, camera);
        foreach (var over in camera.Stack)
        {
            if (over is not { ActiveAndEnabled: true }) continue;
            View(over).DrawAlone(over, At(over, target.Height), Open);
            Open();
            _canvases.Paint(graphics, size, over);
        }
        Raylib.EndTextureMode();
    }

    /// <summary>Makes bright places shine into their surroundings.</summary>
    private void Glow(int width, int height)
    {
        foreach (ref var small in _glows.AsSpan())
            if (small.Texture.Width != Math.Max(1, width / 4) || small.Texture.Height != Math.Max(1, height / 4))
            {
                if (small.Id != 0) Raylib.UnloadRenderTexture(small);
                small = Page.New(Math.Max(1, width / 4), Math.Max(1, height / 4));
            }
        Raylib.EndTextureMode();
        Screens.Pass(SceneShaders.Bright, _target.Texture, _glows[0], "uStep", new(1f / width, 1f / height));
        Screens.Pass(SceneShaders.Spread, _glows[0].Texture, _glows[1], "uStep", new(4f / width, 0));
        Screens.Pass(SceneShaders.Spread, _glows[1].Texture, _glows[0], "uStep", new(0, 4f / height));
        Resume();
        Blending.OnSolid(adds: true);
        Raylib.DrawTexturePro(_glows[0].Texture, new(0, 0, _glows[0].Texture.Width, -_glows[0].Texture.Height), new(0, 0, width, height), default, 0, new Color(255, 255, 255, 210));
        Blending.Usual();
    }

    /// <summary>Whether the machine draws without a graphics card, which takes ten times as long.</summary>
    private static bool IsSlow() => CardName() is var name && (name.Contains("llvmpipe") || name.Contains("softpipe") || name.Contains("SwiftShader") || name.Contains("Software"));

    public Texture Capture()
    {
        var picture = new Texture((int)world.ScreenSize.X, (int)world.ScreenSize.Y);
        if (_page.Id == 0) picture.Fill(Engine.Color.Black);
        else Read(_page.Texture, picture.Own(), opaque: true);
        return picture;
    }

    public static void Read(RenderTexture texture, byte[] pixels) => Read(CardPage.Of(texture).Page.Texture, pixels, opaque: false);

    /// <summary>Reads a page; its rows run from the bottom up, as in textures.</summary>
    private static unsafe void Read(Texture2D from, byte[] pixels, bool opaque)
    {
        var data = (byte*)Rlgl.ReadTexturePixels(from.Id, from.Width, from.Height, PixelFormat.UncompressedR8G8B8A8);
        new ReadOnlySpan<byte>(data, Math.Min(pixels.Length, from.Width * from.Height * 4)).CopyTo(pixels);
        Raylib.MemFree(data);
        if (opaque) for (var i = 3; i < pixels.Length; i += 4) pixels[i] = 255;
        // Cameras leave colours multiplied by their alpha, which is taken back here.
        else for (var i = 0; i < pixels.Length; i += 4)
            if (pixels[i + 3] is > 0 and < 255 and var a) for (var k = 0; k < 3; k++) pixels[i + k] = (byte)Math.Min(255, pixels[i + k] * 255 / a);
    }

    [System.Runtime.InteropServices.DllImport("libGL.so.1", EntryPoint = "glGetString")]
    private static extern unsafe sbyte* GetText(uint name);

    public static string CardName() => Describe(0x1F01);
    public static string DriverVersion() => Describe(0x1F02);

    private static unsafe string Describe(uint name)
    {
        try { return new(GetText(name)); }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException) { return "unknown"; }
    }
}
