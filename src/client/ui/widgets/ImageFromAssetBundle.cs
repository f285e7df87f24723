using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Shows pictures by reference. Each is loaded when it is asked for, and let go when another one is shown or nobody needs it any more.</summary>
public sealed class ImageFromAssetBundle : Behaviour
{
    public enum LoadStyleType { Async = 0, Sync = 1 }
    public enum ShowStyleType { Fade = 0, Instant = 1, InstantIfLoadedQuicklyElseFade = 2 }

    /// <summary>How long a picture may take that still comes without a fade.</summary>
    private const float ALLOWED_MS_BEFORE_FADE = 32;

    /// <summary>The seconds for which a replaced picture can be shown again without being loaded anew.</summary>
    private const float SecondsBeforeLoad = 1;

    public bool UnloadWhenDisabled, ShowDefaultSpriteOnAwake = true;
    public LoadStyleType LoadStyle = LoadStyleType.Sync;
    public ShowStyleType ShowStyle = ShowStyleType.Instant;
    public AssetReference<Sprite>? DefaultSprite;
    private string? _assetBundleGroup;
    private CancellationTokenSource? _cancellationTokenSource;
    private AssetReference<Sprite>? _currentAssetReference;
    private (int Frame, float Time) _loadingStart;
    private Action? _onSpriteIsShown;
    private bool _isInitialized;

    /// <summary>What is switched on with the picture. An image without one gets it here.</summary>
    private DelayedImage _delayedImage
    {
        get
        {
            if (field == null && (field = Get<DelayedImage>()) == null) (field = SceneObject.Add<DelayedImage>()).Image = Get<Image>();
            return field;
        }
    }

    public Material? Material { get => _delayedImage.Material; set => _delayedImage.Material = value; }
    public Color Color { get => _delayedImage.Color; set => _delayedImage.Color = value; }

    /// <param name="assetReference">The picture; null to leave everything as it is.</param>
    /// <param name="placeholderSprite">Shown until the picture comes, and when it is let go.</param>
    /// <param name="assetBundleGroupHint">Whoever reads the names of groups finds the image by it.</param>
    /// <param name="loadStyleType">Null for the image's own.</param>
    /// <param name="onSpriteIsShown">Called at once when the picture is there already.</param>
    public void Show(
        AssetReference<Sprite>? assetReference, Sprite? placeholderSprite = null, string? assetBundleGroupHint = null, LoadStyleType? loadStyleType = null, Action? onSpriteIsShown = null) =>
        Load(assetReference, placeholderSprite, null, assetBundleGroupHint, loadStyleType, onSpriteIsShown);

    /// <inheritdoc cref="Show"/>
    /// <param name="spriteIfAssetBundleDoesntExist">Shown in place of a picture that is not on the device.</param>
    public void ShowIfPossible(
        AssetReference<Sprite>? assetReference, Sprite? spriteIfAssetBundleDoesntExist = null, string? assetBundleGroupHint = null, LoadStyleType? loadStyleType = null, Action? onSpriteIsShown = null) =>
        Load(assetReference, null, spriteIfAssetBundleDoesntExist, assetBundleGroupHint, loadStyleType, onSpriteIsShown);

    public void ShowDefault()
    {
        if (DefaultSprite?.HasSourceAsset() == true) Show(DefaultSprite);
    }

    /// <summary>Shows a sprite that need not be loaded.</summary>
    public void ShowSprite(Sprite? sprite)
    {
        Unload();
        ShowLoaded(sprite);
    }

    public void Hide() => Unload();

    /// <param name="isUnloadBeforeLoad">Whether another picture follows.</param>
    /// <param name="gracePeriod">The seconds for which the picture stays in memory.</param>
    public void Unload(bool isUnloadBeforeLoad = false, float gracePeriod = 0)
    {
        if (Globals.ApplicationQuit) return;
        _cancellationTokenSource?.Cancel();
        _cancellationTokenSource?.Dispose();
        (_cancellationTokenSource, _onSpriteIsShown, _currentAssetReference) = (null, null, null);
        if (this != null) _delayedImage.Clear(isUnloadBeforeLoad);
        KalnAssets.UnloadAssetBundleGroup(_assetBundleGroup ?? "", isUnloadBeforeLoad && gracePeriod <= 0 ? SecondsBeforeLoad : gracePeriod);
        _assetBundleGroup = null;
    }

    protected override void OnCreated() => Initialize();
    protected override bool HoldsSomething => _assetBundleGroup != null;
    protected override void OnDestroyed() => Unload();
    protected override void OnDisabled()
    {
        if (UnloadWhenDisabled) Unload();
    }

    /// <summary>A picture may be asked for before the object is active for the first time.</summary>
    private void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        _delayedImage.DisableFadeOnEnable();
        if (ShowDefaultSpriteOnAwake) ShowDefault();
    }

    private void Load(AssetReference<Sprite>? reference, Sprite? placeholder, Sprite? substitute, string? groupHint, LoadStyleType? style, Action? onShown)
    {
        if (reference is null) return;
        Initialize();
        if (reference == _currentAssetReference)
        {
            if (_delayedImage.IsSpriteAssigned()) _delayedImage.ExecuteLoadHandling();
            _onSpriteIsShown = onShown;
            onShown?.Invoke();
            return;
        }
        // The placeholder comes with the unloading of the last picture.
        if (placeholder != null) _delayedImage.InitPlaceholder(placeholder);
        Unload(isUnloadBeforeLoad: true);
        (_onSpriteIsShown, _currentAssetReference, _loadingStart) = (onShown, reference, (Clock.Frame, Clock.RealNow));
        _assetBundleGroup = NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup(string.IsNullOrEmpty(groupHint) ? nameof(ImageFromAssetBundle) : $"{groupHint}.{nameof(ImageFromAssetBundle)}");
        if (substitute != null && !KalnAssets.IsAssetBundleAvailable(reference)) ShowLoaded(substitute);
        else if ((style ?? LoadStyle) == LoadStyleType.Sync) ShowLoaded(KalnAssets.LoadAsset<Sprite>(reference, _assetBundleGroup));
        else
        {
            var token = (_cancellationTokenSource = new()).Token;
            KalnAssets.LoadAssetAsync<Sprite>(reference, _assetBundleGroup, sprite => { if (!token.IsCancellationRequested) ShowLoaded(sprite); }, () => { if (!token.IsCancellationRequested) Hide(); });
        }
    }

    private void ShowLoaded(Sprite? sprite)
    {
        if (this == null) return;
        if (sprite == null)
            KalnViewLogger.Log("ImageFromAssetBundle: sprite is null!", LogTopic.General, LogLevel.Error, StackDict.New("assetReferenceInfo", _currentAssetReference?.ToString() ?? "[none]", "Path", RenderUtil.GetHierarchyString(Transform)));
        _delayedImage.Show(sprite, fadeIn: ShowStyle == ShowStyleType.Fade
            || ShowStyle == ShowStyleType.InstantIfLoadedQuicklyElseFade && Clock.Frame > _loadingStart.Frame && (Clock.RealNow - _loadingStart.Time) * 1000 > ALLOWED_MS_BEFORE_FADE);
        _onSpriteIsShown?.Invoke();
    }
}
