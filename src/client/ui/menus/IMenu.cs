namespace KalnClient;

/// <summary>Reaches a menu, which is made when it is first asked for.</summary>
public interface IMenu<T>
{
    bool IsInstantiated();

    /// <summary>None when it cannot be made.</summary>
    T? Get();

    /// <returns>Whether the menu was there.</returns>
    bool Try(Action<T> doIfInstantiated);
}
