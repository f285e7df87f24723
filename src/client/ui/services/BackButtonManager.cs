using Engine;
using KalnCore;

namespace KalnClient;

/// <inheritdoc cref="IBackButtonManager"/>
/// <remarks>The key reaches only the element on top, or whoever is speaking. Nobody else closes anything while a tutorial is in sight. Whoever closes unregisters itself.</remarks>
public sealed class BackButtonManager(ITutorialManager? tutorialManager) : IBackButtonManager
{
    /// <summary>The last one is on top.</summary>
    private readonly List<IBackButtonControlled> _backButtonControlled = [];
    private readonly OrderedSet<IBackButtonStackListener> _listeners = [];

    private IBackButtonControlled? Top
    {
        get
        {
            // Menus go with their scene, open ones too.
            while (_backButtonControlled.Count > 0 && _backButtonControlled[^1] is EngineObject top && top == null) _backButtonControlled.RemoveAt(_backButtonControlled.Count - 1);
            return _backButtonControlled.Count > 0 ? _backButtonControlled[^1] : null;
        }
    }
    private bool IsBlocked => tutorialManager?.IsTutorialInSight() == true;

    /// <summary>Such as the developers' menu.</summary>
    private bool LiesOverLessons => Top is ITemporarilyHideable top && top.SortingOrder() > KalnTutorialHud.Order;

    /// <summary>The key was pressed while nobody could take it.</summary>
    private bool _waits;

    /// <summary>Somebody goes elsewhere and closes what lies in the way. That is no answer to a question that needs one.</summary>
    internal bool IsClosing { get; private set; }

    /// <summary>Called once a frame.</summary>
    public void Update()
    {
        if (KeyboardInputUtil.BackButtonDown()) _waits = !Loader.IsLoading() || Loader.IsPressMeantForNext;
        if (!_waits || Loader.IsLoading()) return;
        _waits = false;
        if (LiesOverLessons || tutorialManager?.TakeBackButton() != true) HandleOnBackButtonDown();
    }

    public void HandleOnBackButtonDown() => Top?.HandleOnBackButtonPressed();

    public void Register(IBackButtonControlled element)
    {
        if (_backButtonControlled.Contains(element)) return;
        // Menus go with their scene, open ones too.
        _backButtonControlled.RemoveAll(static it => it is EngineObject gone && gone == null);
        var place = _backButtonControlled.Count;
        if (place > 0 && _backButtonControlled[^1].ShouldBeAlwaysOnTop) place--;
        while (place > 0 && LiesOver(_backButtonControlled[place - 1], element)) place--;
        _backButtonControlled.Insert(place, element);
        OnChanged();
    }

    /// <summary>The key is meant for what is seen: a page that opens behind a popup waits for its turn.</summary>
    private static bool LiesOver(IBackButtonControlled other, IBackButtonControlled element) =>
        other is ITemporarilyHideable above && element is ITemporarilyHideable below && above.SortingOrder() > below.SortingOrder();

    public void Unregister(IBackButtonControlled element)
    {
        if (_backButtonControlled.Remove(element)) OnChanged();
    }

    public bool IsTopMostElement(IBackButtonControlled element) => Top == element;
    public void AddListener(IBackButtonStackListener listener) => _listeners.Add(listener);
    public void RemoveListener(IBackButtonStackListener listener) => _listeners.Remove(listener);

    public bool CanReachEntityIfBackButtonWerePressedForAll(IBackButtonControlled entity)
    {
        var index = _backButtonControlled.IndexOf(entity);
        return !IsBlocked && index >= 0 && _backButtonControlled.Skip(index + 1).All(above => above is EngineObject gone && gone == null || above.WouldUnregisterFromManagerIfBackButtonWerePressed());
    }

    public bool TryToReachEntityByPressingBackButtonForAll(IBackButtonControlled entity) =>
        CanReachEntityIfBackButtonWerePressedForAll(entity) && PressWhile(
            top => top != entity,
            $"Wasn't able to reach entity {entity} even though {nameof(CanReachEntityIfBackButtonWerePressedForAll)} said so. Betrayal!");

    /// <summary>An explanation may lie on them, as it only closes when the tap is over.</summary>
    public bool TryToCloseAllPopupsByPressingBackButtonForAll() => !IsBlocked && PressWhile(top => top.IsPopup || top is ITooltipManager, "Wasn't able to close all popups.");

    private void OnChanged()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnBackButtonStackChanged();
        if (Globals.Get()?.settings?.IsFeatureToggleEnabled(KalnMeta.FeatureToggle.AutoSortPopups) == true) SortPopups();
    }

    /// <summary>Whoever is closed first lies on top, also where others have opened later.</summary>
    private void SortPopups()
    {
        KalnBasePopup? below = null;
        foreach (var popup in _backButtonControlled.OfType<KalnBasePopup>().Where(static it => it != null && it.Get<Canvas>() != null))
        {
            MenuSystems.PutOver(popup, below);
            below = popup;
        }
    }

    /// <returns>False when an element stays on top though it was pressed.</returns>
    private bool PressWhile(Predicate<IBackButtonControlled> condition, string warning)
    {
        HashSet<(IBackButtonControlled, int)> pressed = [];
        while (Top is { } top && condition(top))
        {
            if (!pressed.Add((top, (top as KalnBasePopup)?.StepsBack ?? 0)))
            {
                KalnViewLogger.Log("[BackButtonManager] " + warning, LogTopic.UI, LogLevel.Warning);
                return false;
            }
            IsClosing = true;
            try { top.HandleOnBackButtonPressed(); }
            finally { IsClosing = false; }
        }
        return true;
    }
}
