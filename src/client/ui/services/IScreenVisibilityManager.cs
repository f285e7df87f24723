namespace KalnClient;

/// <summary>Need not be drawn while something covers it.</summary>
public partial interface ITemporarilyHideable
{
    void DisableRendering();
    void EnableRendering();

    /// <summary>The lowest lies behind all others.</summary>
    int SortingOrder();
}

/// <summary>Stops drawing what a screen covers wholly.</summary>
public partial interface IScreenVisibilityManager
{
    void Register(ITemporarilyHideable element);
    void Unregister(ITemporarilyHideable element);
}
