using Engine;
using KalnCore;

namespace KalnClient;

/// <inheritdoc cref="IBackButtonManager"/>
/// <remarks>Only the topmost element gets the back button, or the speaker of a tutorial. While a tutorial is active nothing else can be closed. An element that closes has to unregister itself.</remarks>
public sealed class BackButtonManager(ITutorialManager? tutorialManager) : IBackButtonManager
{
    /// <summary>The registered elements, the topmost one last.</summary>
    private readonly List<IBackButtonControlled> _backButtonControlled = [];
    private readonly OrderedSet<IBackButtonStackListener> _listeners = [];

    private IBackButtonControlled? Top
    {
        get
        {
            // Elements may have been destroyed with their scene while they were open.
            while (_backButtonControlled.Count > 0 && _backButtonControlled[^1] is EngineObject top && top == null) _backButtonControlled.RemoveAt(_backButtonControlled.Count - 1);
            return _backButtonControlled.Count > 0 ? _backButtonControlled[^1] : null;
        }
    }
    private bool IsBlocked => tutorialManager?.IsTutorialInSight() == true;

    /// <summary>Whether the topmost element lies above tutorials, like the developers' menu.</summary>
    private bool LiesOverLessons => Top is ITemporarilyHideable top && top.SortingOrder() > KalnTutorialHud.Order;

    /// <summary>Whether the button was pressed during loading and still has to be handled.</summary>
    private bool _waits;

    /// <summary>Whether popups are being closed because another page opens. That must not count as an answer to a question.</summary>
    internal bool IsClosing { get; private set; }

    /// <summary>Has to be called once a frame.</summary>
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
        // Elements may have been destroyed with their scene while they were open.
        _backButtonControlled.RemoveAll(static it => it is EngineObject gone && gone == null);
        var place = _backButtonControlled.Count;
        if (place > 0 && _backButtonControlled[^1].ShouldBeAlwaysOnTop) place--;
        while (place > 0 && LiesOver(_backButtonControlled[place - 1], element)) place--;
        _backButtonControlled.Insert(place, element);
        OnChanged();
    }

    /// <summary>Whether another element is drawn above this one. The button is meant for the visible one, so that a page that opens behind a popup has to wait.</summary>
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

    /// <summary>Tooltips are closed as well: one may still be open, as it only closes at the end of a tap.</summary>
    public bool TryToCloseAllPopupsByPressingBackButtonForAll() => !IsBlocked && PressWhile(top => top.IsPopup || top is ITooltipManager, "Wasn't able to close all popups.");

    private void OnChanged()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnBackButtonStackChanged();
        if (Globals.Get()?.settings?.IsFeatureToggleEnabled(KalnMeta.FeatureToggle.AutoSortPopups) == true) SortPopups();
    }

    /// <summary>Puts the popups above each other in the order in which the back button closes them, even if others were opened later.</summary>
    private void SortPopups()
    {
        KalnBasePopup? below = null;
        foreach (var popup in _backButtonControlled.OfType<KalnBasePopup>().Where(static it => it != null && it.Get<Canvas>() != null))
        {
            MenuSystems.PutOver(popup, below);
            below = popup;
        }
    }

    /// <returns>False when an element has stayed on top although its back button was pressed.</returns>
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
