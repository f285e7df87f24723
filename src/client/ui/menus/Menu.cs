using Engine;
using KalnCore;

namespace KalnClient;

/// <inheritdoc cref="IMenu{T}"/>
/// <remarks>The menu is destroyed with its scene and made again when it is next needed, which takes a few milliseconds.</remarks>
public sealed class Menu<T>(Action<T>? initCallback = null, Action<T>? unloadCallback = null) : IExternalMenu<T>, IAsyncMenu<T> where T : Component
{
    private static readonly string _prefabName = $"menu:{typeof(T).Name}";
    private T? _menu;

    static Menu() => Recipes.Family(_prefabName, static _ => new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>());

    /// <summary>The menu to copy.</summary>
    internal static T Prefab => Recipes.Get<T>("", _prefabName)!;

    /// <summary>Called whenever the menu is asked for.</summary>
    internal Action<IMenu>? Accessed { get; init; }

    public bool IsInstantiated() => _menu != null;

    public T? Get()
    {
        if (_menu == null)
        {
            _menu = EngineObject.Clone(Prefab);
            DeletePrefab();
            initCallback?.Invoke(_menu);
        }
        Accessed?.Invoke(this);
        return _menu;
    }

    public T? Get(Transform parent)
    {
        if (Get() is not { } menu) return null;
        if (menu.Transform.Parent == parent) return menu;
        menu.Transform.SetParent(parent, false);
        menu.Transform.LocalRotation = Quaternion.Identity;
        return menu;
    }

    /// <summary>Makes the menu at once, as nothing has to be loaded.</summary>
    public void GetAsync(Action<T>? onLoaded)
    {
        if (Get() is { } menu) onLoaded?.Invoke(menu);
    }

    /// <summary>Releases the template, which is not needed as long as the menu exists.</summary>
    private void DeletePrefab()
    {
        if (!KalnMeta.MemoryGameConfigToggles.unloadMenuPrefabs) return;
        QMLogger.LogDebug($"Deleting UI prefab {LogHint()}", CommonLogCategory.General, LogTopic.MenuUnloading);
        Recipes.Forget("", _prefabName);
    }

    /// <remarks>A call that must not create the menu does not count as opening it.</remarks>
    public T? GetOrCreate(bool canCreate) => canCreate ? Get() : _menu != null ? _menu : null;

    public bool Try(Action<T>? doIfInstantiated = null)
    {
        if (_menu == null) return false;
        doIfInstantiated?.Invoke(_menu);
        return true;
    }

    public void Hide() => Try(it => (it as IHideable)?.Hide());

    public ScreenStatus GetScreenStatus() =>
        _menu == null ? ScreenStatus.NotInitialised : _menu is ITemporarilyHideable screen ? screen.ScreenStatus : _menu.SceneObject.ActiveSelf ? ScreenStatus.Enabled : ScreenStatus.Disabled;

    public UnloadingTimePreference GetUnloadBehavior() => MenuCatalogue.UnloadingOf(typeof(T));
    public bool IsOpen() => _menu != null && (_menu is not IScreenVisibility || GetScreenStatus() == ScreenStatus.Enabled);
    public HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => _menu != null && _menu is IUnloadable it ? it.HasImplementedUnloadBehavior() : KalnClient.HasImplementedUnloadBehavior.No;
    public CanBeUnloaded CanBeUnloaded() => _menu != null && _menu is IUnloadable it ? it.CanBeUnloaded() : KalnClient.CanBeUnloaded.No_NotImplemented;

    public void Unload()
    {
        if (_menu == null)
        {
            _menu = null;
            QMLogger.LogWarning($"Called Unload() on already destroyed Menu {typeof(T).Name}.");
            return;
        }
        var gone = _menu;
        _menu = null;
        (gone as IUnloadable)?.Unload();
        unloadCallback?.Invoke(gone);
        if (gone != null) EngineObject.Destroy(gone.SceneObject);
        DeletePrefab();
    }

    public string LogHint() => GetName();
    public string GetName() => $"Menu for {(_menu != null && _menu is IUnloadable it ? it.LogHint() : typeof(T).Name)}";
}
