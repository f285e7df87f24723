using Engine;

namespace KalnClient;

public interface IMenu : IHideable, IUnloadable
{
    ScreenStatus GetScreenStatus();
    bool IsInstantiated();
    UnloadingTimePreference GetUnloadBehavior();
}

/// <summary>A handle for a menu, which is made when it is first asked for.</summary>
public interface IMenu<out T> : IMenu
{
    /// <summary>The menu; null when it can't be made.</summary>
    T? Get();

    /// <summary>The menu; null when it does not exist and must not be made.</summary>
    T? GetOrCreate(bool canCreate);

    /// <returns>Whether the menu exists.</returns>
    bool Try(Action<T>? doIfInstantiated = null);
}

/// <summary>A menu that can be loaded in the background.</summary>
public interface IAsyncMenu<out T> : IMenu
{
    void GetAsync(Action<T>? onLoaded);
}

/// <summary>A menu that can be put into another screen.</summary>
public interface IExternalMenu<out T> : IMenu<T>
{
    /// <summary>Gets the menu and moves it into the parent.</summary>
    T? Get(Transform parent);
}

/// <summary>A menu whose owner may not exist yet, so that it is looked up each time.</summary>
public sealed class MenuFromAction<T>(Func<IMenu<T>> wrappedMenu) : IMenu<T>
{
    public T? Get() => wrappedMenu().Get();
    public T? GetOrCreate(bool canCreate) => wrappedMenu().GetOrCreate(canCreate);
    public bool Try(Action<T>? doIfInstantiated) => wrappedMenu().Try(doIfInstantiated);
    public ScreenStatus GetScreenStatus() => wrappedMenu().GetScreenStatus();
    public bool IsInstantiated() => wrappedMenu().IsInstantiated();
    public UnloadingTimePreference GetUnloadBehavior() => wrappedMenu().GetUnloadBehavior();
    public void Hide() => wrappedMenu().Hide();
    public HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => wrappedMenu().HasImplementedUnloadBehavior();
    public CanBeUnloaded CanBeUnloaded() => wrappedMenu().CanBeUnloaded();
    public void Unload() => wrappedMenu().Unload();
    public string LogHint() => wrappedMenu().LogHint();
}
