using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>The names of a package and of an asset in it.</summary>
public sealed record AssetBundleReference(string AssetBundleName, string AssetName);

/// <summary>Shows an object by reference: a copy of its template stands in a container until another one is shown or nobody needs it any more.</summary>
public sealed class GameObjectFromAssetBundle : Behaviour
{
    /// <summary>Where the object stands; null for this one.</summary>
    public Transform? Container;
    public bool UnloadWhenDisabled;

    /// <summary>Called with each object of the interface.</summary>
    public Action<RectTransform>? OnRectTransformWasLoaded;
    private CancellationTokenSource? _cancellationTokenSource;
    private SceneObject? _currentGameObject;

    /// <summary>An <see cref="AssetReference"/> or an <see cref="AssetBundleReference"/>.</summary>
    private object? _current;
    private string? _assetBundleGroup;
    private bool _preventGroupFromuUloading;

    /// <param name="assetReference">The template; null to leave everything as it is.</param>
    /// <param name="onAssetLoaded">Gets the object, also when it is there already. While it is being loaded, only the first caller is told.</param>
    public void Show(AssetReference<SceneObject>? assetReference, string? assetBundleGroup, Action<SceneObject>? onAssetLoaded = null, bool isSync = false) => Show(
        assetReference, assetBundleGroup, onAssetLoaded, isSync,
        group => KalnAssets.LoadAsset<SceneObject>(assetReference, group), (group, onLoaded, onAborted) => KalnAssets.LoadAssetAsync(assetReference, group, onLoaded, onAborted));

    /// <inheritdoc cref="Show(AssetReference{SceneObject}, string, Action{SceneObject}, bool)"/>
    public void Show(string assetBundleName, string assetName, string? assetBundleGroup, Action<SceneObject>? onAssetLoaded = null, bool isSync = false) =>
        Show(new AssetBundleReference(assetBundleName, assetName), assetBundleGroup, onAssetLoaded, isSync);

    /// <inheritdoc cref="Show(AssetReference{SceneObject}, string, Action{SceneObject}, bool)"/>
    public void Show(AssetBundleReference? assetBundleReference, string? assetBundleGroup, Action<SceneObject>? onAssetLoaded = null, bool isSync = false) => Show(
        assetBundleReference, assetBundleGroup, onAssetLoaded, isSync,
        group => KalnAssets.LoadAsset<SceneObject>(assetBundleReference!.AssetBundleName, assetBundleReference.AssetName, group),
        (group, onLoaded, onAborted) => KalnAssets.LoadAssetAsync(assetBundleReference!.AssetBundleName, assetBundleReference.AssetName, group, onLoaded, onAborted));

    public void Unload()
    {
        if (Globals.ApplicationQuit) return;
        _cancellationTokenSource?.Cancel();
        _cancellationTokenSource?.Dispose();
        DestroyNow(_currentGameObject);
        var group = _assetBundleGroup;
        (_cancellationTokenSource, _currentGameObject, _current, _assetBundleGroup) = (null, null, null, null);
        if (!_preventGroupFromuUloading) KalnAssets.UnloadAssetBundleGroup(group ?? "");
    }

    /// <summary>Leaves the group to the caller from now on, who may have loaded other things into it.</summary>
    public void PreventGroupFromUnloading() => _preventGroupFromuUloading = true;

    public bool IsGameObjectLoaded() => _currentGameObject != null;
    public Transform GetContainer() => Container ?? Transform;

    protected override bool HoldsSomething => _current != null;
    protected override void OnDestroyed() => Unload();
    protected override void OnDisabled()
    {
        if (UnloadWhenDisabled) Unload();
    }

    private void Show(
        object? reference, string? group, Action<SceneObject>? onShown, bool isSync,
        Func<string, SceneObject?> load, Action<string, Action<SceneObject?>, Action> loadLater)
    {
        if (reference is null) return;
        if (reference.Equals(_current))
        {
            if (_currentGameObject != null) onShown?.Invoke(_currentGameObject);
            return;
        }
        Unload();
        (_current, _assetBundleGroup) = (reference, group);
        if (isSync)
        {
            SetLoaded(load(group ?? ""), onShown);
            return;
        }
        var token = (_cancellationTokenSource = new()).Token;
        loadLater(group ?? "", template => { if (!token.IsCancellationRequested) SetLoaded(template, onShown); }, () => { if (!token.IsCancellationRequested) Unload(); });
    }

    private void SetLoaded(SceneObject? template, Action<SceneObject>? onShown)
    {
        if (template == null)
        {
            var names = _current as AssetBundleReference;
            KalnViewLogger.Log("GameObjectFromAssetBundle: loadedGO is null!", LogTopic.General, LogLevel.Error, StackDict.New(
                "assetBundleName", names?.AssetBundleName, "assetName", names?.AssetName, "_currentAssetReference", $"{_current as AssetReference}", "Path", RenderUtil.GetHierarchyString(Transform)));
            Unload();
            return;
        }
        _currentGameObject = Clone(template, GetContainer());
        if (_currentGameObject.Transform is RectTransform place) OnRectTransformWasLoaded?.Invoke(place);
        onShown?.Invoke(_currentGameObject);
    }
}

/// <summary>Shows an object as soon as its place is there, if the object is on the device. Otherwise the place stays empty.</summary>
public sealed class LoadGameObjectFromAssetBundleIfPossible : Behaviour
{
    public GameObjectFromAssetBundle GameObjectFromAssetBundle = null!;
    public AssetReference<SceneObject>? AssetBundleReference;
    public GuiId GuiIdForAssetBundleGroup;
    public bool LoadOnAwake, LoadOnEnable, UnloadOnDisable;

    private string _assetBundleGroup => field ??= NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup(GuiIdForAssetBundleGroup);

    public void LoadIfPossible()
    {
        if (KalnAssets.IsAssetBundleAvailable(AssetBundleReference)) GameObjectFromAssetBundle.Show(AssetBundleReference, _assetBundleGroup);
    }

    protected override void OnCreated()
    {
        if (LoadOnAwake) LoadIfPossible();
    }

    protected override void OnEnabled()
    {
        if (LoadOnEnable) LoadIfPossible();
    }

    protected override void OnDisabled()
    {
        if (UnloadOnDisable) GameObjectFromAssetBundle.Unload();
    }
}
