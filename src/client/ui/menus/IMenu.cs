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
