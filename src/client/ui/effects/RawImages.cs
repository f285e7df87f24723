using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Shows what a camera sees, in a picture of its own that is there as long as the image is.</summary>
public sealed class RawImageRt : RawImage
{
    private const float LeastScale = 0.1f;

    [FromView(Optional = true)] public Camera? RenderCamera;
    [FromView] public bool UseDynamicResolution, UseAntiAliasing, DisableCameraWhenOffscreen, UseDepth = true;

    /// <summary>Pixels.</summary>
    [FromView] public int RenderWidth = 1024, RenderHeight = 512;

    /// <summary>Pixels to a unit of the image, where its size decides.</summary>
    [FromView] public float ResolutionScale = 1;
    private RenderTexture? _rt;

    /// <summary>In place of the picture that it has, for a camera or a size that came later.</summary>
    public void CreateRT()
    {
        if (RenderCamera == null) return;
        ReleaseRt();
        if (UseDynamicResolution) CalculateRtSize();
        // Twice as many points, which are mixed as the image shrinks them.
        var finer = UseAntiAliasing ? MathF.Sqrt(2) : 1;
        _rt = new(Math.Max(1, (int)(RenderWidth * finer)), Math.Max(1, (int)(RenderHeight * finer)), UseDepth) { Name = nameof(RawImageRt) };
        _rt.Create();
        Texture = RenderCamera.Target = _rt;
    }

    public void ReleaseRt()
    {
        if (_rt == null) return;
        if (RenderCamera != null) RenderCamera.Target = null;
        _rt.Release();
        Texture = _rt = null;
    }

    public void CalculateRtSize()
    {
        ResolutionScale = MathF.Max(ResolutionScale, LeastScale);
        var size = RectTransform.Rect.Size * ResolutionScale;
        (RenderWidth, RenderHeight) = ((int)size.X, (int)size.Y);
    }

    public void EnableRendering(bool on)
    {
        if (RenderCamera == null || RenderCamera.Enabled == on) return;
        RenderCamera.Enabled = on;
        if (on) RenderCamera.Background = Color.Black;
    }

    /// <summary>Whether any of it lies within its canvas.</summary>
    public bool IsVisible()
    {
        if (SceneObject.GetInParents<Canvas>(true) is not { } canvas) return false;
        var (all, own) = (GetScreenSpaceRect(canvas.RectTransform), GetScreenSpaceRect(RectTransform));
        return own.Max.Y > all.Y && own.X < all.Max.X && own.Max.X > all.X && own.Y < all.Max.Y;
    }

    /// <summary>In pixels from the upper left corner.</summary>
    public static Rect GetScreenSpaceRect(RectTransform rectangle) => rectangle.OnScreen() is var seen ? seen with { Y = Display.Size.Y - seen.Max.Y } : default;

    protected override void OnEnabled()
    {
        CreateRT();
        EnableRendering(true);
    }

    protected override void OnDisabled()
    {
        EnableRendering(false);
        ReleaseRt();
    }

    protected override void OnFrame()
    {
        if (DisableCameraWhenOffscreen) EnableRendering(IsVisible());
    }

    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit) ReleaseRt();
    }
}

/// <summary>Beside an image whose texture is to be repeated in its own size instead of stretched.</summary>
public sealed class AdjustRawImageSettingsForTiling : Behaviour
{
    private RawImage? _image;

    public void AdjustUvRect()
    {
        if ((_image ??= Get<RawImage>()) is { Texture: { } texture } image) image.Uv = new(default, RectTransform.Rect.Size / new Vector2(texture.Width, texture.Height));
    }

    protected override void OnStarted() => AdjustUvRect();
    protected override void OnRectChanged() => AdjustUvRect();
}
