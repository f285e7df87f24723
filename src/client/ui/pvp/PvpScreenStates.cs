using KalnMeta;

namespace KalnClient;

/// <summary>What the arena's page does in one part of the season. Each time that part begins, a new object is made.</summary>
public abstract class PvpScreenState
{
    protected IMenu<PvpScreen> _pvpScreen = null!;
    protected IPvpProgression _pvpProgression = null!;
    protected IViewCommandExecutor _viewCommandExecutor = null!;
    protected PvpScreenStateMachine _stateMachine = null!;
    private PvpSeasonCycleStep? _lastSeasonCycleStep;

    internal string Name => GetType().Name;
    protected PvpScreen Screen => _pvpScreen.Get()!;

    /// <summary>Whether the screen is visible. It may have been destroyed with its scene.</summary>
    protected bool IsScreenVisible => _pvpScreen.IsInstantiated() && !Screen.IsHidden();

    public void Init(PvpScreenStateMachine stateMachine, IMenu<PvpScreen> pvpScreen, IPvpProgression pvpProgression, IViewCommandExecutor viewCommandExecutor) =>
        (_stateMachine, _pvpScreen, _pvpProgression, _viewCommandExecutor) = (stateMachine, pvpScreen, pvpProgression, viewCommandExecutor);

    public abstract void Enter();

    /// <summary>Called instead of <see cref="Enter"/> when the state is the present one already.</summary>
    public virtual void Stay() { }

    public virtual void Exit() { }
    public virtual void OnTimedRefresh() { }
    public abstract void OnShowDuelsTab();
    public abstract void OnShowPvpScreen();
    public virtual void OnHidePvpScreen() { }

    public void OnPvpDataUpdated(List<PvpEncounterProgressionData>? pvpEncounters)
    {
        if (!IsScreenVisible) return;
        Screen.UpdateSeason();
        Screen.UpdatePvpEncounters(pvpEncounters);
    }

    protected void CheckForNewState()
    {
        var step = _pvpProgression.GetSeasonCycleStep();
        if (step == _lastSeasonCycleStep) return;
        _lastSeasonCycleStep = step;
        PvpScreenStateMachine.LogStateMachineAction($"Season cycle changed to: {step}");
        _stateMachine.OnSeasonCycleStepChanged(step);
    }
}

public sealed class InitialLoadingState : PvpScreenState
{
    public override void Enter()
    {
        if (_pvpProgression.DidFetchPvpDataInThisSession())
        {
            _stateMachine.DetermineStateFromPvpData();
            _stateMachine.UpdateFromPvpData(_pvpProgression.GetLatestOpponents());
            return;
        }
        Screen.ShowFullScreenLoading();
        _stateMachine.FetchPvpDataAndDetermineStateAsyncNoTask();
    }

    public override void Exit() => Screen.HideFullscreenLoadingOrErrorState();
    public override void OnShowDuelsTab() => Screen.ShowFullScreenLoading();

    public override void OnShowPvpScreen()
    {
        _stateMachine.SetJustOpened(true);
        Enter();
    }
}

public sealed class SeasonRunningState : PvpScreenState
{
    public override void Enter()
    {
        Screen.ShowSeasonRunning();
        _stateMachine.FetchPvpDataAndShowErrorIfNeededAsyncNoTask();
        Screen.ShowPanel();
    }

    public override void OnTimedRefresh() => CheckForNewState();
    public override void OnShowDuelsTab() => Screen.ShowDuelsScreen();

    public override void OnShowPvpScreen()
    {
        _stateMachine.SetJustOpened(true);
        Enter();
    }
}

/// <summary>The season is ending: no battles are possible, and the places are being counted.</summary>
public sealed class SeasonEndingState : PvpScreenState
{
    public override void Enter() => Screen.ShowSeasonEnding();
    public override void OnTimedRefresh() => CheckForNewState();
    public override void OnShowDuelsTab() => Screen.ShowDuelsScreen();

    public override void OnShowPvpScreen()
    {
        _stateMachine.SetJustOpened(true);
        Screen.ShowSeasonEnding();
        // The open tab may have to change, as data that were still loading will not come any more.
        Screen.ShowPanel();
    }
}

/// <summary>The next season should have begun. The server is asked until it has closed this one.</summary>
public sealed class SeasonDidEndState : PvpScreenState
{
    private const int MaxFetches = 10;

    /// <summary>The seconds after the first request. The pause grows by this after each further one, as many players ask at the same time.</summary>
    private const float SecondsOfPatience = 1;

    private bool _isTryingToFetchSeasonResult;
    private CancellationTokenSource _cancellationTokenSource = new();

    public override void Enter()
    {
        _cancellationTokenSource = new();
        Screen.ShowSeasonDidEnd();
        Screen.ShowFullScreenLoading();
        FetchSeasonEndState();
    }

    public override void Exit()
    {
        _cancellationTokenSource.Cancel();
        Screen.HideFullscreenLoadingOrErrorState();
    }

    public override void OnShowDuelsTab() => Screen.ShowFullScreenLoading();
    public override void OnHidePvpScreen() => _cancellationTokenSource.Cancel();

    public override void OnTimedRefresh()
    {
        if (!_isTryingToFetchSeasonResult) CheckForNewState();
    }

    public override void OnShowPvpScreen()
    {
        _stateMachine.SetJustOpened(true);
        // After a return to the page the waiting goes on.
        Enter();
        _stateMachine.FetchPvpDataAndDetermineStateAsyncNoTask();
    }

    private async void FetchSeasonEndState()
    {
        _isTryingToFetchSeasonResult = true;
        var (token, season) = (_cancellationTokenSource.Token, _pvpProgression.GetCurrentSeason()?.GetSeasonNumber());
        try
        {
            for (var fetches = 1; IsOver(); fetches++)
            {
                PvpScreenStateMachine.LogStateMachineAction($"Fetch season end state (Season {season})");
                var result = await _stateMachine.FetchPvpDataAsync();
                if (IsCancelled()) return;
                if (!result.HasError() && !IsScreenVisible)
                {
                    PvpScreenStateMachine.LogStateMachineAction("Bailing out of refresh, since player left screen");
                    return;
                }
                if (result.HasError() || fetches == MaxFetches && IsOver())
                {
                    PvpScreenStateMachine.LogStateMachineAction(result.HasError() ? "Bailing out of refresh, since server went offline" : "Bailing out of refresh, retry limit hit");
                    _stateMachine.GoToState<ErrorState>();
                    return;
                }
                if (!IsOver()) break;
                await Engine.Clock.Delay(fetches * SecondsOfPatience);
                if (IsCancelled()) return;
            }
            if (IsScreenVisible) CheckForNewState();
        }
        catch (Exception e)
        {
            Engine.Log.Exception(e);
        }
        finally
        {
            // Another request may have been started.
            if (token == _cancellationTokenSource.Token) _isTryingToFetchSeasonResult = false;
        }

        bool IsOver() => _pvpProgression.GetSeasonCycleStep() == PvpSeasonCycleStep.DidEnd && _pvpProgression.GetCurrentSeason()?.GetSeasonNumber() == season;

        bool IsCancelled()
        {
            if (token.IsCancellationRequested) PvpScreenStateMachine.LogStateMachineAction("Bailing out of refresh, since it was cancelled");
            return token.IsCancellationRequested;
        }
    }
}

/// <summary>A season is over, and its reward can be claimed.</summary>
public sealed class SeasonEndRewardState : PvpScreenState
{
    private CancellationTokenSource _cancellationTokenSource = new();

    public override void Enter()
    {
        _cancellationTokenSource = new();
        Screen.ShowSeasonEndReward();
        ShowSeasonEndPopupAsync();
    }

    public override void OnShowDuelsTab() => Screen.ShowDuelsScreen();
    public override void OnHidePvpScreen() => _cancellationTokenSource.Cancel();

    public override void OnShowPvpScreen()
    {
        _stateMachine.SetJustOpened(true);
        Enter();
    }

    private async void ShowSeasonEndPopupAsync()
    {
        var token = _cancellationTokenSource.Token;
        if (!IsScreenVisible)
        {
            PvpScreenStateMachine.LogStateMachineAction("Can't show season end popup, screen is not open");
            return;
        }
        try
        {
            PvpScreenStateMachine.LogStateMachineAction("Showing season end popup");
            await _viewCommandExecutor.ShowPvpSeasonEndPopup();
            // If the page was left meanwhile, the new season is shown at the next visit.
            if (token.IsCancellationRequested || !IsScreenVisible) return;
            Screen.RefreshLeaderboardsIfOpen();
            PvpScreenStateMachine.LogStateMachineAction("Season end popup done");
            Screen.ShowSeasonRunning();
            Screen.ShowOpponentRefreshSpinner();
            var result = await _stateMachine.FetchPvpDataAsync();
            if (token.IsCancellationRequested)
                PvpScreenStateMachine.LogStateMachineAction("Aborting ShowSeasonEndPopupAsync of SeasonEndRewardState because the FetchPvpDataAsync returned after the screen got closed");
            else if (result.HasError()) _stateMachine.GoToState<ErrorState>();
            else _stateMachine.DetermineStateFromPvpData();
        }
        catch (Exception e)
        {
            Engine.Log.Exception(e);
        }
    }
}

/// <summary>After a battle, the new rating is shown before the next opponents.</summary>
public sealed class ShowingRatingIncreaseState : PvpScreenState
{
    public override void Enter()
    {
        Screen.ShowOpponentRefreshSpinner();
        if (_pvpProgression.WasLastBattleWon()) Screen.ShowTierProgress();
        _stateMachine.FetchPvpDataAndDetermineStateAsyncNoTask();
    }

    public override void OnShowDuelsTab() => Screen.ShowDuelsScreen();
    public override void OnShowPvpScreen() => Enter();
}

public sealed class InBattleState : PvpScreenState
{
    public override void Enter() { }
    public override void OnShowDuelsTab() { }

    public override void OnShowPvpScreen()
    {
        _stateMachine.SetJustOpened(false);
        if (!_pvpProgression.HasUnclaimedTierUpReward())
        {
            _stateMachine.GoToState<ShowingRatingIncreaseState>();
            return;
        }
        // The page opens the chest of a reached tier by itself. The opponents are loaded again, as the defeated one is not available any more.
        Screen.ShowOpponentRefreshSpinner();
        _stateMachine.DetermineStateFromPvpData();
    }
}

public sealed class ErrorState : PvpScreenState
{
    public override void Enter() => Screen.ShowError();
    public override void Stay() => Enter();
    public override void Exit() => Screen.HideFullscreenLoadingOrErrorState();
    public override void OnShowDuelsTab() => Screen.ShowError();

    /// <summary>Opening the page again starts another attempt.</summary>
    public override void OnShowPvpScreen() => _stateMachine.OnRetryConnectionTapped();
}
