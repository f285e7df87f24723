using Engine;

namespace KalnClient;

public interface IMenu : IHideable, IUnloadable
{
    ScreenStatus GetScreenStatus();
    bool IsInstantiated();
    UnloadingTimePreference GetUnloadBehavior();
}

/// <summary>Reaches a menu, which is made when it is first asked for.</summary>
public interface IMenu<out T> : IMenu
{
    /// <summary>None when it cannot be made.</summary>
    T? Get();

    /// <summary>None when it is not there and may not be made.</summary>
    T? GetOrCreate(bool canCreate);

    /// <returns>Whether the menu was there.</returns>
    bool Try(Action<T>? doIfInstantiated = null);
}

/// <summary>For whoever need not have the menu at once.</summary>
public interface IAsyncMenu<out T> : IMenu
{
    void GetAsync(Action<T>? onLoaded);
}

/// <summary>A menu that somebody else has room for.</summary>
public interface IExternalMenu<out T> : IMenu<T>
{
    /// <summary>It moves there if it is elsewhere.</summary>
    T? Get(Transform parent);
}

/// <summary>A menu of somebody who may not exist yet: it is looked for each time.</summary>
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
