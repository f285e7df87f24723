using Engine;

namespace KalnClient;

/// <summary>Leads to a screen that is there already, for whoever tries a command or a screen alone.</summary>
public sealed class TestMenu<T>(T instance) : IMenu<T> where T : Screen
{
    private T? _instance = instance;

    public T? Get() => _instance != null ? _instance : null;
    public T? GetOrCreate(bool canCreate) => Get();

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
    public string LogHint() => Get()?.LogHint() ?? "Unknown";

    /// <summary>Whoever has put the screen there hides it.</summary>
    public void Hide() { }

    public void Unload()
    {
        if (Get() is not { } gone) return;
        _instance = null;
        gone.Unload();
        EngineObject.Destroy(gone.SceneObject);
    }
}
