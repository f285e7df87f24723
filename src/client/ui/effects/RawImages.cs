using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>An image of what a camera sees. Its texture exists as long as the image.</summary>
public sealed class RawImageRt : RawImage
{
    private const float LeastScale = 0.1f;

    public Camera? RenderCamera;
    public bool UseDynamicResolution, UseAntiAliasing, DisableCameraWhenOffscreen, UseDepth = true;

    /// <summary>Pixels</summary>
    public int RenderWidth = 1024, RenderHeight = 512;

    /// <summary>The number of pixels for each canvas unit, with UseDynamicResolution.</summary>
    public float ResolutionScale = 1;
    private RenderTexture? _rt;

    /// <summary>Makes the texture again, after the camera or the size has changed.</summary>
    public void CreateRT()
    {
        if (RenderCamera == null) return;
        ReleaseRt();
        if (UseDynamicResolution) CalculateRtSize();
        // Renders twice as many pixels, which are smoothed when the image is scaled down.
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

    /// <summary>Whether any part of the image lies within its canvas.</summary>
    public bool IsVisible() => IsVisible(this);

    internal static bool IsVisible(RawImage image)
    {
        if (image.SceneObject.GetInParents<Canvas>(true) is not { } canvas) return false;
        var (all, own) = (GetScreenSpaceRect(canvas.RectTransform), GetScreenSpaceRect(image.RectTransform));
        return own.Max.Y > all.Y && own.X < all.Max.X && own.Max.X > all.X && own.Y < all.Max.Y;
    }

    /// <summary>The rectangle in pixels from the upper left corner.</summary>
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

/// <summary>Belongs to an image whose texture is repeated in its original size instead of being stretched.</summary>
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

/// <summary>Shows a 3D stage within a page: what its camera sees fades in on an image. While the image is hidden nothing is rendered.</summary>
public sealed class RenderCameraToRawImage : Behaviour
{
    private const float LeastScale = 0.1f, PlainScale = 0.75f, SecondsToFadeIn = 0.4f;

    public RawImage? TargetRawImage;
    public Camera? RenderCamera;
    public bool UseDynamicResolution, UseAntiAliasing, DisableCameraWhenOffscreen;

    /// <summary>Whether the image is shown and hidden together with this component, without a call of <see cref="Show"/>.</summary>
    public bool UseOnEnable;

    /// <summary>Pixels</summary>
    public int RenderWidth = 1024, RenderHeight = 512;

    /// <summary>The number of pixels for each canvas unit, when the image's size decides.</summary>
    public float ResolutionScale = 1;
    private RenderTexture? _rt;
    private Tween? _fade;
    private Routine? _rest;
    private bool _isShown, _isRendering;

    /// <summary>The settings that the texture was made for.</summary>
    private (bool HasFineUnits, bool IsSmooth) _quality;

    public void Show() => EnableRendering(_isShown = true);
    public void Hide() => EnableRendering(_isShown = false);

    public void SetResolutionScale(float resolutionScale)
    {
        if (resolutionScale == ResolutionScale) return;
        ResolutionScale = resolutionScale;
        if (UseDynamicResolution && _isRendering) EnableRendering(true);
    }

    public void EnableAA(bool enableAA) => UseAntiAliasing = enableAA;

    /// <summary>Keeps the present picture without rendering it again.</summary>
    public void PauseRendering(bool pauseRendering)
    {
        Stop(_rest);
        if (!_isRendering || RenderCamera is not { } camera) return;
        camera.Enabled = true;
        if (pauseRendering) _rest = Run(Rest());

        IEnumerator Rest()
        {
            yield return null;
            camera.Enabled = false;
        }
    }

    protected override void OnEnabled()
    {
        if (UseOnEnable) Show();
    }

    protected override void OnDisabled()
    {
        if (UseOnEnable) Hide();
    }

    protected override void OnFrame()
    {
        if (DisableCameraWhenOffscreen && _isShown && TargetRawImage is { } image && RawImageRt.IsVisible(image) != _isRendering) EnableRendering(!_isRendering);
        else if (_rt != null && _quality != (RenderSettings.HasFineUnits, RenderSettings.IsSmooth)) EnableRendering(true);
    }

    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit) Release();
    }

    private void EnableRendering(bool doEnable)
    {
        if (TargetRawImage is not { } image)
        {
            KalnViewLogger.Log("Target image is null", LogTopic.UI, LogLevel.Error);
            return;
        }
        Stop(_rest);
        Release();
        (image.Enabled, _isRendering) = (doEnable, doEnable);
        if (RenderCamera is not { } camera)
        {
            if (doEnable) KalnViewLogger.Log($"renderScene's camera is null ({SceneObject.Name})", LogTopic.UI, LogLevel.Error);
            return;
        }
        camera.Enabled = doEnable;
        if (!doEnable) return;
        CreateTexture(image, camera);
        image.Color = image.Color.WithAlpha(SceneObject.ActiveInHierarchy ? 0 : 1);
        if (SceneObject.ActiveInHierarchy) _fade = Tween.To(image, () => image.Color.A, alpha => image.Color = image.Color.WithAlpha(alpha), 1f, SecondsToFadeIn);
    }

    private void CreateTexture(RawImage image, Camera camera)
    {
        _quality = (RenderSettings.HasFineUnits, RenderSettings.IsSmooth);
        if (UseDynamicResolution)
        {
            var size = image.RectTransform.Rect.Size * MathF.Max(ResolutionScale, LeastScale) * (RenderSettings.HasFineUnits ? 1 : PlainScale);
            (RenderWidth, RenderHeight) = ((int)size.X, (int)size.Y);
        }
        // Renders twice as many pixels, which are smoothed when the image is scaled down.
        var finer = UseAntiAliasing && RenderSettings.IsSmooth ? MathF.Sqrt(2) : 1;
        _rt = new(Math.Max(1, (int)(RenderWidth * finer)), Math.Max(1, (int)(RenderHeight * finer)), depth: true) { Name = nameof(RenderCameraToRawImage) };
        _rt.Create();
        image.Texture = camera.Target = _rt;
    }

    private void Release()
    {
        _fade?.Destroy();
        if (_rt == null) return;
        if (RenderCamera is { } camera && camera.Target == _rt) camera.Target = null;
        if (TargetRawImage != null) TargetRawImage.Texture = null;
        _rt.Release();
        _rt = null;
    }
}

/// <summary>Lets an animation distort what an image shows.</summary>
public sealed class UIFxShaderControl : Behaviour
{
    private static readonly int _distortion = Shader.Id("_DistortionMult");

    public float DistortionMultiplier;
    private Image? _image;

    protected override void OnEnabled() => _image = Get<Image>();
    protected override void OnFrame() => _image?.Material?.Set(_distortion, DistortionMultiplier);
}

/// <summary>Tells the material of a graphic where each point lies in its rectangle, from 0 to 1, whichever part of a texture is drawn there.</summary>
public sealed class UIImageUVs : GraphicEffect
{
    /// <summary>The rectangle to use instead of the graphic's own.</summary>
    public bool UseCustomRect;
    public Rect CustomRect;

    /// <summary>Has to be called after a change of these values.</summary>
    public void UpdateUVs() => Get<Graphic>()?.Refill();

    public override void Change(Graphic graphic, QuadList quads)
    {
        var size = (UseCustomRect ? CustomRect : RectTransform.Rect).Size;
        var corner = -RectTransform.Pivot * size;
        for (var i = 0; i < quads.Corners.Count; i++)
        {
            var vertex = quads.Corners[i];
            vertex.Uv2 = (new Vector2(vertex.Position.X, vertex.Position.Y) - corner) / size;
            quads.Corners[i] = vertex;
        }
    }
}
