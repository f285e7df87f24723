namespace KalnClient;

/// <summary>An element that the back key can reach.</summary>
public interface IBackButtonControlled
{
    /// <summary>The key was pressed while this element was on top.</summary>
    void HandleOnBackButtonPressed();
    bool WouldUnregisterFromManagerIfBackButtonWerePressed();
    bool IsPopup { get; }

    /// <summary>Stays above elements that register later.</summary>
    bool ShouldBeAlwaysOnTop { get; }
}

public interface IBackButtonManager
{
    void Register(IBackButtonControlled element);
    void Unregister(IBackButtonControlled element);
    bool TryToCloseAllPopupsByPressingBackButtonForAll();
    bool IsTopMostElement(IBackButtonControlled element);
}
