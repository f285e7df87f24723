using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient;

/// <summary>A small 3D scene with its own camera, whose picture is shown within a screen. While no screen shows it nothing is rendered.</summary>
public sealed class RenderTextureScene : Behaviour
{
    private const int BytesOfPixel = 4, BytesOfDepth = 2;

    public Camera? RenderCamera;
    private readonly List<RenderTextureSceneDisplay> _renderTextureDisplays = [];
    private RenderTextureSceneManager? _manager;
    private RenderTexture? _rt;
    private bool _hasDepth;

    internal RenderTextureSceneManager.RenderTextureSceneConfig Config { get; private set; }

    /// <summary>The texture, which is made when it is first needed. Null without a camera.</summary>
    public RenderTexture? Rt
    {
        get
        {
            if (_rt == null) CreateRT(Config.Width, Config.Height, useDepth: false);
            return _rt;
        }
    }

    /// <summary>Replaces the texture by one of this size.</summary>
    public void CreateRT(int width, int height, bool useDepth)
    {
        if (RenderCamera == null)
        {
            KalnViewLogger.Log($"renderScene's camera is null ({SceneObject.Name})", LogTopic.UI, LogLevel.Error);
            return;
        }
        ReleaseRt();
        (_rt, _hasDepth) = (new(width, height, useDepth), useDepth);
        _rt.Create();
        RenderCamera.Target = _rt;
    }

    public float Width => CalculateWidthUsingCamera();

    /// <summary>The width of what the camera sees at its farthest distance.</summary>
    public float CalculateWidthUsingCamera() => RenderCamera is not { } camera || camera == null ? 0
        : 2 * camera.Aspect * (camera.Orthographic ? camera.Size : camera.Far * MathF.Tan(float.DegreesToRadians(camera.FieldOfView) / 2));

    /// <summary>The width of a box around all objects and the world's origin.</summary>
    public float CalculateWidthUsingBoundingBox()
    {
        var (left, right) = (0f, 0f);
        foreach (var renderer in GetInChildren<Renderer>()) (left, right) = (MathF.Min(left, renderer.Bounds.Min.X), MathF.Max(right, renderer.Bounds.Max.X));
        return right - left;
    }

    /// <summary>The memory that the texture takes, in kilobytes.</summary>
    public int GetMemoryKb() => _rt == null ? Memory(Config.Width, Config.Height, BytesOfPixel) : Memory(_rt.Width, _rt.Height, _hasDepth ? BytesOfPixel + BytesOfDepth : BytesOfPixel);
    private static int Memory(int width, int height, int bytes) => (int)MathF.Round(width * height * bytes / 1024f);

    /// <summary>Prepares a scene that is already part of its screen.</summary>
    public void Init(int width, int height) => Init(new(null, width, height), null);

    internal void Init(RenderTextureSceneManager.RenderTextureSceneConfig config, RenderTextureSceneManager? manager) => (Config, _manager) = (config, manager);

    internal void EnableRendering(RenderTextureSceneDisplay display)
    {
        if (_renderTextureDisplays.Contains(display))
        {
            KalnViewLogger.Log($"Tried to add display twice to renderTextureScene! ({SceneObject.Name})", LogTopic.UI, LogLevel.Info);
            return;
        }
        _renderTextureDisplays.Add(display);
        if (RenderCamera != null) RenderCamera.Enabled = true;
    }

    internal void DisableRendering(RenderTextureSceneDisplay display)
    {
        if (!_renderTextureDisplays.Remove(display))
        {
            KalnViewLogger.Log($"Tried to disable display that has not been added!  ({SceneObject.Name})", LogTopic.UI, LogLevel.Info);
            return;
        }
        if (_renderTextureDisplays.Count > 0) return;
        ReleaseRt();
        if (RenderCamera != null) RenderCamera.Enabled = false;
        _manager?.ReturnRenderTextureScene(this);
    }

    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit) ReleaseRt();
    }

    public void ReleaseRt()
    {
        if (RenderCamera != null) RenderCamera.Target = null;
        if (_rt != null)
        {
            _rt.Release();
            if (KalnMeta.MemoryGameConfigToggles.destroyRenderTexturesAfterRelease) Destroy(_rt);
        }
        _rt = null;
    }
}

/// <summary>Keeps the scenes in a row far below the world, one for each template and size, as long as they are shown.</summary>
public sealed class RenderTextureSceneManager : Behaviour
{
    internal readonly record struct RenderTextureSceneConfig(SceneObject? Template, int Width, int Height);

    private const float Margin = 20;
    private static readonly Vector3 _origin = new(0, -1000, 0);

    private readonly Dictionary<RenderTextureSceneConfig, RenderTextureScene> _prefabToRenderTextureScenes = [];

    public static RenderTextureSceneManager Instance
    {
        get
        {
            if (SceneObject.FindAll<RenderTextureSceneManager>() is [var known, ..]) return known;
            var made = new SceneObject("RtSceneManager").Add<RenderTextureSceneManager>();
            made.Transform.Position = _origin;
            return made;
        }
    }

    public RenderTextureScene? GetRenderTextureScene(SceneObject template, int width, int height)
    {
        RenderTextureSceneConfig config = new(template, width, height);
        if (_prefabToRenderTextureScenes.TryGetValue(config, out var scene) && scene != null) return scene;
        if ((scene = Clone(template, Transform).Get<RenderTextureScene>()) == null) return null;
        scene.SceneObject.SetActive(true);
        scene.Init(config, this);
        _prefabToRenderTextureScenes[config] = scene;
        LayoutScenes();
        return scene;
    }

    internal void ReturnRenderTextureScene(RenderTextureScene scene)
    {
        _prefabToRenderTextureScenes.Remove(scene.Config);
        Destroy(scene.SceneObject);
        LayoutScenes();
    }

    /// <summary>Writes the memory of all textures into the object's name, for developers who inspect the scene.</summary>
    public void DisplayMemory() => SceneObject.Name = $"RtSceneManager [{_prefabToRenderTextureScenes.Values.Sum(scene => scene.GetMemoryKb())} kb]";

    /// <summary>Has to be called after cameras have changed.</summary>
    public void UpdateRenderTextureScenes() => LayoutScenes();

    /// <summary>Places the scenes so far apart that no camera sees the neighbouring one.</summary>
    public void LayoutScenes()
    {
        var x = _origin.X;
        foreach (var scene in _prefabToRenderTextureScenes.Values)
        {
            x += scene.Width + Margin;
            scene.Transform.Position = _origin with { X = x };
            x += scene.Width + Margin;
        }
        DisplayMemory();
    }
}

/// <summary>Shows a <see cref="RenderTextureScene"/> in an image.</summary>
public sealed class RenderTextureSceneDisplay : Behaviour
{
    private const float LeastScale = 0.1f;

    public RawImage? TargetRawImage;

    /// <summary>A template that is copied for this display.</summary>
    public SceneObject? RenderTextureScenePrefab;

    /// <summary>A scene that exists already; it is used instead of the template.</summary>
    public RenderTextureScene? DirectSceneReference;
    public bool UseDynamicResolution, DisableCameraWhenOffscreen;

    /// <summary>Pixels</summary>
    public int RenderWidth = 1024, RenderHeight = 512;

    /// <summary>The number of pixels for each canvas unit, when the image's size decides.</summary>
    public float ResolutionScale = 1;
    private RenderTextureScene? _renderTextureScene;

    public void Show(bool show)
    {
        if (show)
        {
            if (_renderTextureScene == null) Init();
            _renderTextureScene?.EnableRendering(this);
            return;
        }
        _renderTextureScene?.DisableRendering(this);
        Cleanup();
    }

    /// <summary>Finds the scene and shows its picture. Its camera is off until <see cref="Show"/>.</summary>
    public void Init()
    {
        if (TargetRawImage == null) return;
        if (UseDynamicResolution) CalculateRtSize();
        if (DirectSceneReference != null) (_renderTextureScene = DirectSceneReference).Init(RenderWidth, RenderHeight);
        else if (RenderTextureScenePrefab != null) _renderTextureScene = RenderTextureSceneManager.Instance.GetRenderTextureScene(RenderTextureScenePrefab, RenderWidth, RenderHeight);
        if (_renderTextureScene != null) TargetRawImage.Texture = _renderTextureScene.Rt;
    }

    /// <summary>Sets the resolution by the size of the image.</summary>
    public void CalculateRtSize()
    {
        if (TargetRawImage == null) return;
        var size = TargetRawImage.RectTransform.Rect.Size * MathF.Max(ResolutionScale, LeastScale);
        (RenderWidth, RenderHeight) = (Math.Max(1, (int)size.X), Math.Max(1, (int)size.Y));
    }

    /// <summary>Releases the scene, which other displays may still show.</summary>
    public void Cleanup()
    {
        _renderTextureScene = null;
        if (TargetRawImage != null) TargetRawImage.Texture = null;
    }

    /// <summary>Whether any part of the image lies within its canvas.</summary>
    public bool IsVisible() => TargetRawImage is { } image && image.GetInParents<Canvas>(true) is { } canvas && (image.RectTransform.OnScreen(), canvas.RectTransform.OnScreen()) is var (seen, all)
        && seen.Min.X < all.Max.X && seen.Max.X > all.Min.X && seen.Min.Y < all.Max.Y && seen.Max.Y > all.Min.Y;

    protected override void OnEnabled() => Show(true);
    protected override void OnDisabled() => Show(false);

    protected override void OnFrame()
    {
        if (DisableCameraWhenOffscreen && IsVisible() != (_renderTextureScene != null)) Show(_renderTextureScene == null);
    }
}

/// <summary>Lets a camera release its texture while it is switched off.</summary>
public sealed class UnsetRenderTextureOnDestroy : Behaviour
{
    private Camera? _camera;
    private RenderTexture? _renderTexture;

    protected override void OnEnabled()
    {
        if (FindCamera() is not { } camera) return;
        camera.Enabled = true;
        if (_renderTexture != null) camera.Target ??= _renderTexture;
    }

    protected override void OnDisabled()
    {
        if (FindCamera() is { } camera) (camera.Enabled, camera.Target) = (false, null);
    }

    private Camera? FindCamera()
    {
        if (_camera == null && (_camera = Get<Camera>()) != null) _renderTexture = _camera.Target;
        return _camera;
    }
}

/// <summary>Turning models within a screen, each with a camera of its own.</summary>
public sealed class TurningThings : Behaviour
{
    private const float TurnSpeed = 30;
    private const int Pixels = 384;

    private readonly Dictionary<(string, string), SceneObject> _scenes = [];
    private RenderTextureSceneDisplay _display = null!;

    static TurningThings() => Recipes.Family("turning:", name => Art.ThingArt.Model(name.Split('/')[0], Engine.Views.Theme.Color(name.Split('/')[1])));

    public static TurningThings Create(EngineObject parent, float size)
    {
        var picture = Shape.New<RawImage>("Thing", "", parent).Size(size, size);
        var it = picture.SceneObject.Add<TurningThings>();
        it._display = picture.SceneObject.Add<RenderTextureSceneDisplay>();
        (it._display.TargetRawImage, it._display.RenderWidth, it._display.RenderHeight) = (picture, Pixels, Pixels);
        return it;
    }

    /// <param name="thing">A name of <see cref="Art.ThingArt.Names"/>.</param>
    /// <param name="color">The name of a colour.</param>
    public void Show(string thing, string color)
    {
        _display.Show(false);
        _display.RenderTextureScenePrefab = GetScene(thing, color);
        _display.Show(true);
    }

    private SceneObject GetScene(string thing, string color)
    {
        if (_scenes.TryGetValue((thing, color), out var known) && known != null) return known;
        SceneObject place = new($"Scene of {thing}");
        place.SetActive(false);
        place.Transform.SetParent(Transform, false);
        SceneObject model = null!;
        place.Add<GameObjectFromAssetBundle>().Show(
            new AssetReference<SceneObject> { guid = $"turning:{thing}/{color}" }, NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup(nameof(TurningThings)), shown => model = shown, isSync: true);
        if (!Camera.IsCostly)
        {
            var turn = model.Add<RotateOverTime>();
            (turn.AxisSelection, turn.RotationSpeed) = (RotateOverTime.Axis.y, TurnSpeed);
        }
        var scene = place.Add<RenderTextureScene>();
        scene.RenderCamera = new SceneObject("Camera").Add<Camera>();
        scene.RenderCamera.Transform.SetParent(place.Transform, false);
        (scene.RenderCamera.Transform.LocalPosition, scene.RenderCamera.Transform.LocalAngles) = (new(0, 3.1f, -6), new(18, 0, 0));
        (scene.RenderCamera.Far, scene.RenderCamera.FieldOfView, scene.RenderCamera.Background, scene.RenderCamera.Calm) = (20, 30, default, true);
        return _scenes[(thing, color)] = place;
    }
}
