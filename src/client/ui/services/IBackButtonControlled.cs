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

public interface IBackButtonStackListener
{
    void OnBackButtonStackChanged();
}

public interface IBackButtonManager
{
    void Register(IBackButtonControlled element);
    void Unregister(IBackButtonControlled element);

    /// <summary>Whether everything above this element would close by the key.</summary>
    bool CanReachEntityIfBackButtonWerePressedForAll(IBackButtonControlled entity);

    /// <summary>Closes all that lies above this element, or nothing where something would stay.</summary>
    bool TryToReachEntityByPressingBackButtonForAll(IBackButtonControlled entity);
    bool TryToCloseAllPopupsByPressingBackButtonForAll();
    bool IsTopMostElement(IBackButtonControlled element);
    void AddListener(IBackButtonStackListener listener);
    void RemoveListener(IBackButtonStackListener listener);
}
