using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>An image whose sprite comes later. Until then it is switched off or shows something else.</summary>
public sealed class DelayedImage : Behaviour
{
    public enum UnloadedHandling { DisableImageComponent = 0, DisableGameObject = 1, ShowPlaceholderImage = 2 }

    /// <summary>What comes and goes with the image.</summary>
    public ActivatableGameObjectsAndActions[] AdditionalObjects = [];
    public Image? Image;
    public SpriteRenderer? SpriteRenderer;
    public UnloadedHandling Handling;
    public SceneObject? GameObjectToDisable;
    private Sprite? _placeholderSprite;
    private bool _shown, _isFading;

    /// <summary>What the image had before anybody changed it; null while that is not known.</summary>
    private ValueTuple<Material?>? _initialMaterial;
    private Color? _initialColor;

    private FadeImage? _fadeImage => field ??= Get<FadeImage>();

    public Material? Material
    {
        get => Image?.Material ?? SpriteRenderer?.SharedMaterial;
        set
        {
            KeepMaterial();
            SetMaterial(value);
        }
    }

    public Color Color
    {
        get => Image?.Color ?? SpriteRenderer?.Color ?? Color.White;
        set
        {
            EndFade();
            _initialColor ??= Color;
            SetColor(value);
        }
    }

    /// <param name="fadeIn">Only images with a <see cref="FadeImage"/> can fade.</param>
    public void Show(Sprite? sprite, bool fadeIn)
    {
        if (sprite == null) KalnViewLogger.Log("sprite: The loaded sprite is null!", LogTopic.General, LogLevel.Error, StackDict.New("Path", RenderUtil.GetHierarchyString(Transform)));
        SetSprite(sprite);
        _shown = true;
        ExecuteLoadHandling();
        if (!fadeIn || _fadeImage == null) return;
        _fadeImage.FadeIn();
        _isFading = true;
    }

    /// <summary>Removes the sprite.</summary>
    /// <param name="isUnloadBeforeLoad">Whether another one follows, which keeps colour and material.</param>
    public void Clear(bool isUnloadBeforeLoad = false)
    {
        if (this == null || Image == null && SpriteRenderer == null) return;
        EndFade();
        if (!isUnloadBeforeLoad)
        {
            if (_initialMaterial is { } material) SetMaterial(material.Item1);
            if (_initialColor is { } color) SetColor(color);
        }
        SetSprite(Handling == UnloadedHandling.ShowPlaceholderImage ? _placeholderSprite : null);
        Switch(false);
    }

    /// <summary>Sets what is shown whenever there is no sprite.</summary>
    public void InitPlaceholder(Sprite? sprite)
    {
        _placeholderSprite = sprite;
        if (Handling != UnloadedHandling.ShowPlaceholderImage)
            KalnViewLogger.Log("DelayedImage: Handling not set to \"ShowPlaceholderImage\", placeholder won't be shown", LogTopic.General, LogLevel.Warning, StackDict.New("Path", RenderUtil.GetHierarchyString(Transform)));
    }

    /// <summary>Switches on what was off without a sprite.</summary>
    public void ExecuteLoadHandling() => Switch(true);

    public bool IsSpriteAssigned() => (Image != null ? Image.Sprite : SpriteRenderer?.Sprite) != null;
    public void DisableFadeOnEnable() => _fadeImage?.DisableFadeOnEnable();

    protected override void OnCreated()
    {
        if (!_shown && Handling == UnloadedHandling.DisableImageComponent) Switch(false);
        KeepMaterial();
    }

    private void Switch(bool on)
    {
        if (Handling == UnloadedHandling.DisableGameObject) GameObjectToDisable?.SetActive(on);
        if (Handling != UnloadedHandling.DisableImageComponent) return;
        if (Image != null) Image.Enabled = on;
        if (SpriteRenderer != null) SpriteRenderer.Enabled = on;
        foreach (var it in AdditionalObjects)
            if (on) it.Activate();
            else it.Deactivate();
    }

    /// <summary>Ends a fade where it leads to: otherwise its opacity would be taken for the image's own, or go on with the next sprite.</summary>
    private void EndFade()
    {
        if (_isFading) _fadeImage?.StopCurrentFade(reset: true);
        _isFading = false;
    }

    private void KeepMaterial() => _initialMaterial ??= new(Material);

    private void SetMaterial(Material? material)
    {
        if (Image != null) Image.Material = material;
        if (SpriteRenderer != null) SpriteRenderer.SharedMaterial = material;
    }

    private void SetColor(Color color)
    {
        if (Image != null) Image.Color = color;
        if (SpriteRenderer != null) SpriteRenderer.Color = color;
    }

    private void SetSprite(Sprite? sprite)
    {
        if (Image != null) Image.Sprite = sprite;
        if (SpriteRenderer != null) SpriteRenderer.Sprite = sprite;
    }
}
