/*
 * Shows the buttons with which a player pays for a redemption match, and keeps them up to date
 * while they are visible. The base class stores the chosen units, listens for changes and sets
 * timers; these lead back to its parameterless Show, which drops the old listeners, adds new ones,
 * asks the derived class for the state and draws it. The derived classes supply the order of the
 * checks, the texts for a tap and the look of each state. InitServices has to run before Show. A
 * separate small behaviour switches objects together with the canvases above them.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// Base class for buttons that start a redemption match and pay its token. While the button is visible it follows the event, the connection and the prices, and shows what is missing; a tap explains it.
/// </summary>
/// <typeparam name="TState">The states of the button: reasons why no match can start, the most important first, and those in which it can.</typeparam>
public abstract class SyncPvpRedemptionButton<TState> : Behaviour where TState : struct, Enum
{
    /// <summary>The looks of the button, by the parts that it shows.</summary>
    private enum Look { TextBelow = 0, TimerOrDisabled = 1, TitleOnly = 2, TextForMachine = 3 }

    internal ImageDisabler ImageDisabler = null!;
    internal RectTransform FlyoutAnchor = null!;

    /// <summary>The part with the title and the price.</summary>
    protected RectTransform Head = null!;
    internal Localize UnitsToBringText = null!;
    internal SceneObject BottomText = null!, MachineOfWarCheckmark = null!;
    /// <summary>
    /// Build leaves both lists empty, so that ShowState can switch them before anybody has filled
    /// them.
    /// </summary>
    internal SceneObject[] ToShowWhenPurchasePossible = null!, ToShowWhenPurchaseImpossible = null!;
    internal SimpleCooldownClockTimer Timer = null!;
    internal Image MachineOfWarIcon = null!;
    protected readonly List<CallbackId> callbackIds = [];
    protected ITimeScheduler _timeScheduler = null!;
    protected ITimeSource _timeSource = null!;
    protected ISyncPvpProgression _syncPvpProgression = null!;
    protected IConnectionService _connectionService = null!;
    protected IFlyoutManager _flyoutManager = null!;
    private Action? _onValidButtonTapped;
    private int _minUnitsToBring, _amountOfSelectedUnits;
    private bool _supportsMachinesOfWar, _hasMachineOfWarSelected, _isFactionWar;

    /// <summary>
    /// The state of the last refresh. A tap acts on this value without checking anew, so whatever
    /// changes the outcome of DetermineState has to lead to a Show.
    /// </summary>
    public TState CurrentState { get; private set; }

    /// <param name="isFactionWar">Whether a faction is chosen instead of single heroes.</param>
    public void Show(int minUnitsToBring, int amountOfSelectedUnits, Action? onValidButtonTapped, bool supportsMachinesOfWar, bool hasMachineOfWarSelected, bool isFactionWar = false)
    {
        (_minUnitsToBring, _amountOfSelectedUnits, _onValidButtonTapped, _isFactionWar) = (minUnitsToBring, amountOfSelectedUnits, onValidButtonTapped, isFactionWar);
        (_supportsMachinesOfWar, _hasMachineOfWarSelected) = (supportsMachinesOfWar, hasMachineOfWarSelected);
        Show();
    }

    public void Hide()
    {
        // A timer or listener left behind would call Show and make the hidden button appear again.
        CancelRefreshes();
        SceneObject.SetActive(false);
    }

    public void HandleOnButtonTapped()
    {
        if (IsReady(CurrentState)) _onValidButtonTapped?.Invoke();
        else if (GetExplanation(CurrentState) is { } term) _flyoutManager.ShowGenericMessage(text => text.Show(term, ("NEEDED", _minUnitsToBring)), FlyoutAnchor.SceneObject);
    }

    protected void InitServices(ITimeSource timeSource, ITimeScheduler timeScheduler, ISyncPvpProgression syncPvpProgression, IConnectionService? connectionService, IFlyoutManager? flyoutManager) =>
        (_timeSource, _timeScheduler, _syncPvpProgression, _connectionService, _flyoutManager) = (timeSource, timeScheduler, syncPvpProgression, connectionService!, flyoutManager!);

    protected void Show()
    {
        SceneObject.SetActive(true);
        // Every refresh comes through here again. Without dropping the old listeners first, three
        // refreshes would leave three of them, and the next change would run Show three times.
        CancelRefreshes();
        GlobalEvents.onConnectivityChanged += Refresh;
        FollowOthers();
        // At the end of the event the button redraws itself without a tap. An event without an end
        // gets no timer.
        if (_syncPvpProgression.TryGetActiveLiveEvent(out var liveEvent, out _, out _) && liveEvent?.GetEndTime() is { } end)
            _timeScheduler.ScheduleCallback(new(end.ToMillisSince1970Long()), Show, callbackIds);
        // The button is updated when the refills change, even if there are some left, as the price changes, too.
        _timeScheduler.ScheduleCallback(RefillAvailableAt, Show, callbackIds);
        ShowState(DetermineState());
    }

    protected bool HasActiveEvent => _syncPvpProgression.TryGetActiveLiveEvent(out _, out _, out _);
    protected string MissingUnitsTerm => _isFactionWar ? TermOf(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Title) : "UI/StartBattleButton_MinUnitsNotReached_Flyout";
    protected bool IsBelowMinimum => _amountOfSelectedUnits < _minUnitsToBring;
    /// <summary>
    /// True at exactly the minimum: with 5 needed, 4 units are already caught by IsBelowMinimum, 5
    /// without a machine lack one, and 6 do not count as lacking it.
    /// </summary>
    protected bool LacksMachineOfWar => _supportsMachinesOfWar && _amountOfSelectedUnits == _minUnitsToBring && !_hasMachineOfWarSelected;

    /// <summary>Adds listeners for what only this button depends on. <see cref="CancelRefreshes"/> removes them.</summary>
    protected virtual void FollowOthers() { }

    /// <summary>Whether the token can be paid at the moment.</summary>
    protected abstract bool IsRefillAllowed { get; }
    protected abstract Timestamp<Milliseconds, Server> RefillAvailableAt { get; }
    /// <summary>
    /// Runs on each refresh and returns one state, so when several reasons apply the order of the
    /// checks decides which one the player sees.
    /// </summary>
    protected abstract TState DetermineState();
    protected abstract bool IsReady(TState state);

    /// <returns>The term that a tap shows; null when something else was opened.</returns>
    protected abstract string? GetExplanation(TState state);
    /// <summary>
    /// Has to call one of the look methods below, because they reset the bottom text, the title
    /// position and the timer left by the previous state.
    /// </summary>
    protected abstract void ShowCurrentState();

    /// <summary>
    /// An override has to call this base method and remove what its FollowOthers added. The null
    /// check is for a button that is destroyed before InitServices ran.
    /// </summary>
    protected virtual void CancelRefreshes()
    {
        GlobalEvents.onConnectivityChanged -= Refresh;
        _timeScheduler?.RemoveCallbacks(callbackIds, clearCallbackList: true);
    }

    protected override void OnDestroyed() => CancelRefreshes();
    protected void Refresh(bool _) => Show();

    // The looks of the states

    protected void ShowMissingUnits()
    {
        ShowLook(Look.TextBelow);
        if (_isFactionWar) KalnLocalization.SyncPvp.SyncPvP_SelectFaction_NoFactionSelected(UnitsToBringText);
        else KalnLocalization.Ui.Battle_UnitDeployment_MinUnitAmountNotReached(UnitsToBringText, _minUnitsToBring, _supportsMachinesOfWar);
        ShowMachineOfWar();
    }

    protected void ShowMissingMachineOfWar()
    {
        ShowLook(Look.TextForMachine);
        KalnLocalization.Ui.Battle_UnitDeployment_MaxUnitAmountNotReached(UnitsToBringText, _amountOfSelectedUnits, _minUnitsToBring, _supportsMachinesOfWar);
        ShowMachineOfWar();
    }

    protected void ShowTimer(Func<TimeSpan> getTimeLeft)
    {
        ShowLook(Look.TimerOrDisabled, hasTimer: true);
        // Has to follow ShowLook, which switches the timer off.
        Timer.SceneObject.SetActive(true);
        Timer.Show(getTimeLeft);
    }

    protected void ShowDisabled() => ShowLook(Look.TimerOrDisabled);

    protected void ShowTitle(bool isReady)
    {
        ShowLook(Look.TitleOnly);
        if (isReady) ShowMachineOfWar();
    }

    /// <summary>
    /// The difference is worked out at each call of the function, so the clock can count down:
    /// 90000 milliseconds left give a time span of 1:30.
    /// </summary>
    protected void ShowRefillTimer() => ShowTimer(() => TimeSpan.FromMilliseconds((RefillAvailableAt - _timeSource.GetServerTime()).TotalMilliseconds()));

    private void ShowState(TState state)
    {
        // Comes first, as ShowCurrentState reads CurrentState and gets no parameter.
        CurrentState = state;
        MachineOfWarIcon.SceneObject.SetActive(_supportsMachinesOfWar);
        // Off by default; the looks that know of a chosen machine switch it on again through
        // ShowMachineOfWar.
        MachineOfWarCheckmark.SetActive(false);
        ShowCurrentState();
        ImageDisabler.SetEnabled(IsReady(state));
        ToShowWhenPurchasePossible.SetActive(IsReady(state));
        ToShowWhenPurchaseImpossible.SetActive(!IsReady(state));
    }

    /// <summary>
    /// Resets the parts that the looks share. The title moves down by 18 when nothing stands below
    /// it, that is for TitleOnly and for TimerOrDisabled without a timer; &amp;&amp; binds before
    /// || in that condition.
    /// </summary>
    private void ShowLook(Look look, bool hasTimer = false)
    {
        BottomText.SetActive(look is Look.TextBelow or Look.TextForMachine);
        // The title is centred when there is no text below it.
        Head.AnchoredPosition = new(0, look == Look.TitleOnly || look == Look.TimerOrDisabled && !hasTimer ? -18 : 0);
        Timer.SceneObject.SetActive(false);
    }

    private void ShowMachineOfWar()
    {
        if (!_supportsMachinesOfWar) return;
        MachineOfWarIcon.Color = Theme.Color(_hasMachineOfWarSelected ? "white" : "muted-30");
        MachineOfWarCheckmark.SetActive(_hasMachineOfWarSelected);
    }

    /// <returns>The button, to which derived classes add their own parts.</returns>
    protected Button Build(string title, string style)
    {
        // The widths come from the size at this moment, so it has to be set before OnCreated calls
        // Build. A button 400 wide gets a title of 280 and a bottom text of 370.
        var size = RectTransform.SizeDelta;
        var button = Shape.New<Button>("Button", style, this).Stretch();
        button.Clicked.Add(HandleOnButtonTapped);
        ImageDisabler = button.SceneObject.Add<ImageDisabler>();
        FlyoutAnchor = button.RectTransform;
        Head = At(Shape.New<RectTransform>("Head", "", button), Align.UpperCenter, 0, 0, size.X, 70);
        var words = LabelExtensions.Term("Title", "heading.center", Head, Align.UpperCenter, 0, -10, size.X - 120, 60);
        words.Show(title);
        words.Label.Color = Theme.Color("white");
        UnitsToBringText = LabelExtensions.Term("UnitsToBring", "caption.center", button, Align.LowerCenter, 0, 14, size.X - 30, 40);
        (UnitsToBringText.Label.Color, UnitsToBringText.Label.MaxSize, UnitsToBringText.Label.MinSize) = (Theme.Color("white"), UnitsToBringText.Label.FontSize, UnitsToBringText.Label.FontSize * 0.8f);
        BottomText = UnitsToBringText.SceneObject;
        Timer = SimpleCooldownClockTimer.Create(button, Align.LowerCenter, 0, 12, 190);
        MachineOfWarIcon = Sign("truck", "white", button, Align.MiddleRight, -16, 12, 46);
        MachineOfWarCheckmark = Sign("check", "green+45", MachineOfWarIcon, Align.LowerRight, 8, -10, 34).SceneObject;
        (ToShowWhenPurchasePossible, ToShowWhenPurchaseImpossible) = ([], []);
        return button;
    }
}

/// <summary>Pays for the token by a video.</summary>
public sealed class SyncPvpRedemptionAdButton : SyncPvpRedemptionButton<SyncPvpRedemptionAdButton.State>
{
    public enum State
    {
        /// <summary>
        /// The numbers follow the order of the checks in DetermineState, apart from the last two,
        /// where the lack of a machine is looked at before Ok.
        /// </summary>
        EventIsOver = 0, MinUnitsToBringNotReached = 1, ExhaustedGlobalAdPool = 2, ExhaustedRedemptionAdRefillPool = 3, AdCurrentlyNotAvailable = 4, Offline = 5, Ok = 6,
        OkWithoutMachineOfWar = 7,
    }

    private IAdsProgression _adsProgression = null!;

    public void Init(
        ITimeSource timeSource, ITimeScheduler timeScheduler, ISyncPvpProgression syncPvpProgression, IAdsProgression adsProgression, IConnectionService? connectionService,
        IFlyoutManager? flyoutManager)
    {
        InitServices(timeSource, timeScheduler, syncPvpProgression, connectionService, flyoutManager);
        _adsProgression = adsProgression;
    }

    protected override bool IsRefillAllowed => _syncPvpProgression.IsAllowedToWatchAdToRefillRedemptionToken();
    protected override Timestamp<Milliseconds, Server> RefillAvailableAt => _syncPvpProgression.TimestampAtWhichRefillByAdsBecomesAvailableAgain();

    /// <summary>
    /// The first reason that applies wins. With 3 of 5 units and no connection the result is
    /// MinUnitsToBringNotReached, and Offline appears once enough units are chosen and a video
    /// could be watched.
    /// </summary>
    protected override State DetermineState() =>
        !HasActiveEvent ? State.EventIsOver : IsBelowMinimum ? State.MinUnitsToBringNotReached
        : !_adsProgression.GetAdsTokenProgression().CanSpendDefaultAmount() ? State.ExhaustedGlobalAdPool
        : !IsRefillAllowed ? State.ExhaustedRedemptionAdRefillPool : !_adsProgression.IsAdAvailable() ? State.AdCurrentlyNotAvailable
        : !_connectionService.IsOnline() ? State.Offline : LacksMachineOfWar ? State.OkWithoutMachineOfWar : State.Ok;

    /// <summary>
    /// A missing machine is a hint and no obstacle: the button still starts the match.
    /// </summary>
    protected override bool IsReady(State state) => state is State.Ok or State.OkWithoutMachineOfWar;

    /// <summary>
    /// The last case serves the three states in which no video can be had. The ready states do not
    /// get here, as a tap asks for an explanation just when the button is not ready.
    /// </summary>
    protected override string GetExplanation(State state) => state switch
    {
        State.EventIsOver => TermOf(KalnLocalization.SyncPvp.GameModeButtonEventEndedFlyout),
        State.MinUnitsToBringNotReached => MissingUnitsTerm,
        State.Offline => "UI/SyncPvp_BeOnline",
        _ => "UI/Ads_Failure_Flyout",
    };

    protected override void ShowCurrentState()
    {
        switch (CurrentState)
        {
            case State.MinUnitsToBringNotReached: ShowMissingUnits(); break;
            // Handed over as a method, so that the clock can ask for the remaining time again and
            // again.
            case State.ExhaustedGlobalAdPool: ShowTimer(_adsProgression.GetAdsTokenProgression().TimeUntilNextReset); break;
            case State.ExhaustedRedemptionAdRefillPool: ShowRefillTimer(); break;
            case State.AdCurrentlyNotAvailable or State.Offline: ShowDisabled(); break;
            case State.OkWithoutMachineOfWar: ShowMissingMachineOfWar(); break;
            default: ShowTitle(CurrentState == State.Ok); break;
        }
    }

    protected override void CancelRefreshes()
    {
        base.CancelRefreshes();
        // The counterpart of FollowOthers. Before Init there is no progression yet, but
        // OnDestroyed may already come here.
        if (_adsProgression != null) _adsProgression.OnRewardedVideoAvailabilityChanged -= Refresh;
    }

    protected override void FollowOthers() => _adsProgression.OnRewardedVideoAvailabilityChanged += Refresh;
    protected override void OnCreated() => Build("UI/SyncPvp_Redemption_PlayButton_Ads", "button.green");
}

/// <summary>Pays for the token with gems.</summary>
public sealed class SyncPvpRedemptionGemsButton : SyncPvpRedemptionButton<SyncPvpRedemptionGemsButton.State>
{
    /// <summary>
    /// The numbers do not give the order of the checks: Offline is 4, yet DetermineState looks at
    /// it before CantAfford, which is 3.
    /// </summary>
    public enum State { EventIsOver = 0, MinUnitsToBringNotReached = 1, ExhaustedRedemptionGemRefillPool = 2, CantAfford = 3, Offline = 4, Ok = 5, OkWithoutMachineOfWar = 6 }

    internal TextLabel GemsCostText = null!;
    private IResourceProgression _resourceProgression = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;

    public void Init(
        ITimeSource timeSource, ITimeScheduler timeScheduler, ISyncPvpProgression syncPvpProgression, IConnectionService? connectionService, IFlyoutManager? flyoutManager,
        IResourceProgression resourceProgression, IViewCommandExecutor viewCommandExecutor)
    {
        InitServices(timeSource, timeScheduler, syncPvpProgression, connectionService, flyoutManager);
        (_resourceProgression, _viewCommandExecutor) = (resourceProgression, viewCommandExecutor);
    }

    protected override bool IsRefillAllowed => _syncPvpProgression.IsAllowedToUseGemsToRefillRedemptionToken();
    protected override Timestamp<Milliseconds, Server> RefillAvailableAt => _syncPvpProgression.TimestampAtWhichRefillByGemsBecomesAvailableAgain();

    /// <summary>
    /// The connection is checked before the price, so a player who is offline and short of gems is
    /// first told to go online.
    /// </summary>
    protected override State DetermineState() =>
        !HasActiveEvent ? State.EventIsOver : IsBelowMinimum ? State.MinUnitsToBringNotReached : !IsRefillAllowed ? State.ExhaustedRedemptionGemRefillPool
        : !_connectionService.IsOnline() ? State.Offline : !_resourceProgression.HasResourceAmount(ResourceType.gems, _syncPvpProgression.GetRedemptionGemCost()) ? State.CantAfford
        : LacksMachineOfWar ? State.OkWithoutMachineOfWar : State.Ok;

    protected override bool IsReady(State state) => state is State.Ok or State.OkWithoutMachineOfWar;

    protected override string? GetExplanation(State state)
    {
        if (state == State.CantAfford)
        {
            // The popup takes the place of the flyout; null keeps HandleOnButtonTapped from
            // opening one as well.
            _viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gems);
            return null;
        }
        return state switch
        {
            State.EventIsOver => TermOf(KalnLocalization.SyncPvp.GameModeButtonEventEndedFlyout),
            State.MinUnitsToBringNotReached => MissingUnitsTerm,
            State.ExhaustedRedemptionGemRefillPool => "UI/SyncPvp_Redemption_PlayButton_Gems_OutOfAttempts",
            _ => "UI/SyncPvp_BeOnline",
        };
    }

    protected override void ShowCurrentState()
    {
        switch (CurrentState)
        {
            case State.MinUnitsToBringNotReached: ShowMissingUnits(); break;
            case State.ExhaustedRedemptionGemRefillPool: ShowRefillTimer(); break;
            case State.Offline: ShowDisabled(); break;
            case State.OkWithoutMachineOfWar: ShowMissingMachineOfWar(); break;
            default: ShowTitle(CurrentState == State.Ok); break;
        }
        // Written in every state, as the price may have changed since the last refresh.
        GemsCostText.Text = $"{_syncPvpProgression.GetRedemptionGemCost()}";
    }

    protected override void OnCreated()
    {
        Build("UI/SyncPvp_Redemption_PlayButton_Gems", "button.info");
        // Being part of Head, the price moves along when ShowLook centres the title.
        var cost = At(Shape.New<RectTransform>("Cost", "", Head), Align.UpperCenter, 130, -15, 110, 50);
        Sign(RewardWidget.SignOf(ResourceType.gems), cost.NameAtRest("Resources/gems_Plural"), Align.MiddleLeft, 0, 0, 42);
        GemsCostText = Text("", "number", cost, Align.MiddleLeft, 48, 0, 70, 46);
    }
}

/// <summary>Switches objects on and off together with the canvas above them.</summary>
public sealed class ToggleOnCanvasVisibility : Behaviour
{
    internal List<SceneObject> objectsToToggle = [];
    /// <summary>
    /// Null until the first frame, so that the first comparison differs and the objects are set
    /// once at the start.
    /// </summary>
    private bool? _isVisible;

    protected override void OnFrame()
    {
        var isVisible = true;
        // Begins at this object and climbs to the root. A parent without a canvas does not matter;
        // a single disabled canvas is enough to hide, even if the ones between are enabled.
        for (var above = Transform; above != null; above = above.Parent) isVisible &= above.SceneObject.Get<Canvas>() is not { Enabled: false };
        // Objects are switched on a change alone, so one that is added to the list later keeps its
        // state until the next change.
        if (isVisible == _isVisible) return;
        _isVisible = isVisible;
        objectsToToggle.SetActive(isVisible);
    }
}
