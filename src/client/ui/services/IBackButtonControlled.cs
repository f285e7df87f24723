namespace KalnClient;

/// <summary>An element that can get the back button.</summary>
public interface IBackButtonControlled
{
    /// <summary>Called when the button was pressed while this element was on top.</summary>
    void HandleOnBackButtonPressed();
    bool WouldUnregisterFromManagerIfBackButtonWerePressed();
    bool IsPopup { get; }

    /// <summary>Whether the element stays above those that register later.</summary>
    bool ShouldBeAlwaysOnTop { get; }
}

public interface IBackButtonStackListener
{
    void OnBackButtonStackChanged();
}

public interface IBackButtonManager
{
    void Register(IBackButtonControlled element);
    void Unregister(IBackButtonControlled element);

    /// <summary>Whether the back button would close everything above this element.</summary>
    bool CanReachEntityIfBackButtonWerePressedForAll(IBackButtonControlled entity);

    /// <summary>Closes everything above the element. Closes nothing when something would stay open.</summary>
    bool TryToReachEntityByPressingBackButtonForAll(IBackButtonControlled entity);
    bool TryToCloseAllPopupsByPressingBackButtonForAll();
    bool IsTopMostElement(IBackButtonControlled element);
    void AddListener(IBackButtonStackListener listener);
    void RemoveListener(IBackButtonStackListener listener);
}
