using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Leads to one screen, for tests of a single command or screen.</summary>
public sealed class TestMenu<T> : IExternalMenu<T> where T : Screen
{
    private readonly Action<T>? _init;
    private T? _prefab, _instance;

    /// <param name="isTemplate">Whether the screen is a template, which is copied when it is first needed.</param>
    /// <param name="init">Prepares the screen before its first use.</param>
    public TestMenu(T screen, bool isTemplate = false, Action<T>? init = null)
    {
        _init = init;
        if (isTemplate) _prefab = screen;
        else SetInstance(screen);
    }

    public void SetInstance(T instance)
    {
        _instance = instance;
        _init?.Invoke(instance);
    }

    public T? Get() => _instance != null ? _instance : null;
    public T? GetOrCreate(bool canCreate) => Get();

    public T? Get(Transform parent)
    {
        if (Get() == null && _prefab != null) SetInstance(EngineObject.Clone(_prefab));
        if (Get() is not { } it) return null;
        it.Transform.SetParent(parent, false);
        (it.Transform.LocalPosition, it.Transform.LocalScale) = (default, Vector3.One);
        ((RectTransform)it.Transform).Stretch();
        return it;
    }

    public bool Try(Action<T>? doIfInstantiated = null)
    {
        if (Get() is not { } it) return false;
        doIfInstantiated?.Invoke(it);
        return true;
    }

    public bool IsInstantiated() => Get() != null;
    public bool IsOpen() => Get()?.SceneObject.ActiveSelf == true;
    public ScreenStatus GetScreenStatus() => !IsInstantiated() ? ScreenStatus.NotInitialised : IsOpen() ? ScreenStatus.Enabled : ScreenStatus.Disabled;
    public UnloadingTimePreference GetUnloadBehavior() => default;
    public HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => IsInstantiated() ? KalnClient.HasImplementedUnloadBehavior.Yes : KalnClient.HasImplementedUnloadBehavior.No;
    public CanBeUnloaded CanBeUnloaded() => Get()?.CanBeUnloaded() ?? KalnClient.CanBeUnloaded.No_NotImplemented;
    public string LogHint() => Get()?.LogHint() ?? (_prefab != null ? _prefab.SceneObject.Name : "Unknown");

    /// <summary>Does nothing: the scene that shows the screen hides it as well.</summary>
    public void Hide() { }

    /// <summary>Removes the screen. No other one is created afterwards.</summary>
    public void Unload()
    {
        if (Get() is not { } gone) return;
        _prefab = _instance = null;
        gone.Unload();
        EngineObject.Destroy(gone.SceneObject);
    }
}
