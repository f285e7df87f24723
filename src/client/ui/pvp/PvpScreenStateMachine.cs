/*
 * Keeps one current PvpScreenState and passes the page's events to it: opening, hiding, timed
 * refreshes and the duels tab. GoToState changes the state, and DetermineStateFromPvpData picks it
 * from the season's step. FetchPvpDataAsync shares one running request among its callers and gives
 * the answer to the state that is current when it arrives. Init must come before any event, and
 * its first state is entered just when the page is shown.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>The state machine outlives the screen, which is destroyed with its scene.</summary>
    public PvpScreenStateMachine pvpScreenStateMachine
    {
        get
        {
            if (field != null) return field;
            // Stored before Init, so the same machine is returned if the property is read again
            // during it.
            field = new();
            field.Init(viewCommandExecutor, pvpScreen, Player.pvpProgression);
            return field;
        }
    }
}

/// <summary>Decides what the arena's page shows. It loads the server's data and follows the season from its start to its reward.</summary>
public sealed class PvpScreenStateMachine
{
    /// <summary>
    /// Allows the tier reward to open by itself once per visit. States set it when the page is
    /// opened, and InBattleState clears it.
    /// </summary>
    private bool _justOpenedScreenAndDidntComeFromBattle;
    private PvpScreenState _state = null!;
    private IMenu<PvpScreen> _pvpScreen = null!;
    private IPvpProgression _pvpProgression = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private Task<FetchResult<PvpData>>? _pvpDataTask;
    private CancellationTokenSource _cancelAllAsyncTasksTokenSource = new();

    public void Init(IViewCommandExecutor viewCommandExecutor, IMenu<PvpScreen> pvpScreen, IPvpProgression pvpProgression)
    {
        (_viewCommandExecutor, _pvpScreen, _pvpProgression) = (viewCommandExecutor, pvpScreen, pvpProgression);
        // SetState is used because there is no earlier state to exit. It does not call Enter, so
        // nothing is loaded yet.
        SetState<InitialLoadingState>();
    }

    public void OnShowPvpScreen()
    {
        _cancelAllAsyncTasksTokenSource.Cancel();
        // Renewed before the state is told, since the state may start a request at once and take
        // this token.
        _cancelAllAsyncTasksTokenSource = new();
        LogStateMachineAction($"OnShowPvpScreen for state {_state.Name}");
        _state.OnShowPvpScreen();
    }

    public void OnHidePvpScreen()
    {
        // The source stays cancelled until the next opening. A running request is not stopped, but
        // what follows it, such as the error state, is skipped.
        _cancelAllAsyncTasksTokenSource.Cancel();
        LogStateMachineAction($"OnHidePvpScreen for state {_state.Name}");
        _state.OnHidePvpScreen();
    }

    public void OnTimedRefresh() => _state.OnTimedRefresh();
    public void OnShowDuelsTab() => _state.OnShowDuelsTab();
    public void UpdateFromPvpData(List<PvpEncounterProgressionData>? pvpEncounters) => _state.OnPvpDataUpdated(pvpEncounters);

    public void OnRetryConnectionTapped()
    {
        // The loading cover is shown first, so that the player sees that another attempt is made.
        _pvpScreen.Get()!.ShowFullScreenLoading();
        FetchPvpDataAndDetermineStateAsyncNoTask();
    }

    /// <summary>Shows the preview of a battle. If the player declines, the opponents stay.</summary>
    public async void OnGoToBattle(PvpEncounter pvpEncounter, List<IUnitModel> models, IUnitModel? machineOfWar)
    {
        // InBattleState does nothing on entry; it waits for the page to be shown again after the
        // battle.
        if (await _viewCommandExecutor.ShowPvpBattlePreviewPopup(pvpEncounter, models, machineOfWar!) == PopupResult.Accepted) GoToState<InBattleState>();
        else DetermineStateFromPvpData();
    }

    public void DetermineStateFromPvpData()
    {
        LogStateMachineAction("Determine state from pvp data");
        if (_justOpenedScreenAndDidntComeFromBattle && _pvpProgression.HasUnclaimedTierUpReward())
        {
            LogStateMachineAction("Show pvp tier reward");
            // Cleared before the reward is shown, so that another call in the meantime does not
            // open it twice.
            _justOpenedScreenAndDidntComeFromBattle = false;
            _pvpScreen.Get()!.ShowTierReward();
        }
        OnSeasonCycleStepChanged(_pvpProgression.GetSeasonCycleStep());
    }

    // Methods for the states

    internal void SetJustOpened(bool isJustOpened) => _justOpenedScreenAndDidntComeFromBattle = isJustOpened;
    internal static void LogStateMachineAction(string action) => KalnViewLogger.Log(action, LogTopic.PvP, LogLevel.Info);

    internal void OnSeasonCycleStepChanged(PvpSeasonCycleStep step)
    {
        switch (step)
        {
            case PvpSeasonCycleStep.Running: GoToState<SeasonRunningState>(); break;
            case PvpSeasonCycleStep.Ending: GoToState<SeasonEndingState>(); break;
            case PvpSeasonCycleStep.DidEnd: GoToState<SeasonDidEndState>(); break;
            case PvpSeasonCycleStep.PendingSeasonEndReward: GoToState<SeasonEndRewardState>(); break;
            default: GoToState<ErrorState>(); break;
        }
    }

    /// <summary>Goes to a state. If it is the present one, only <see cref="PvpScreenState.Stay"/> is called.</summary>
    internal void GoToState<T>() where T : PvpScreenState, new()
    {
        if (_state is T)
        {
            LogStateMachineAction($"Already in state: {typeof(T).Name}");
            _state.Stay();
            return;
        }
        var before = _state;
        // The new state is in place before the old one exits, because Exit may call ShowPanel,
        // which asks the current state about the duels tab. From loading to a running season, the
        // new state thus answers with no cover; the old one would show loading again.
        SetState<T>();
        LogStateMachineAction($"{before.Name} -> {typeof(T).Name}");
        before.Exit();
        _state.Enter();
    }

    private void SetState<T>() where T : PvpScreenState, new()
    {
        _state = new T();
        _state.Init(this, _pvpScreen, _pvpProgression, _viewCommandExecutor);
    }

    /// <summary>Loads the data of the arena. Calls during a running request get the same answer.</summary>
    internal async Task<FetchResult<PvpData>> FetchPvpDataAsync()
    {
        if (_pvpDataTask is { } pending)
        {
            LogStateMachineAction("Already fetching pvp data");
            return await pending;
        }
        LogStateMachineAction("fetch pvp data");
        FetchResult<PvpData> result;
        // FetchOrFail turns exceptions into error results, so callers sharing the task can rely on
        // HasError.
        _pvpDataTask = FetchOrFail();
        try
        {
            result = await _pvpDataTask;
        }
        finally
        {
            // Cleared even on failure, or later calls would get the finished answer for good.
            _pvpDataTask = null;
        }
        // Just the caller that started the request passes on the data, so shared calls do not draw
        // them repeatedly.
        if (!result.HasError()) _state.OnPvpDataUpdated(result.Data.pvpEncounters);
        return result;
    }

    private async Task<FetchResult<PvpData>> FetchOrFail()
    {
        try
        {
            return await _pvpProgression.RefreshPvpDataAsync();
        }
        catch (Exception e)
        {
            Engine.Log.Exception(e);
            return new(default, new() { errorCode = "", message = e.Message });
        }
    }

    internal async Task<bool> FetchPvpDataAndShowErrorIfNeededAsync()
    {
        var token = _cancelAllAsyncTasksTokenSource.Token;
        var result = await FetchPvpDataAsync();
        // False means either that the page was left or that loading failed; just the failure leads
        // to the error state.
        if (token.IsCancellationRequested) return false;
        if (!result.HasError()) return true;
        GoToState<ErrorState>();
        return false;
    }

    internal async void FetchPvpDataAndShowErrorIfNeededAsyncNoTask() => await FetchPvpDataAndShowErrorIfNeededAsync();

    internal async void FetchPvpDataAndDetermineStateAsyncNoTask()
    {
        var token = _cancelAllAsyncTasksTokenSource.Token;
        if (await FetchPvpDataAndShowErrorIfNeededAsync() && !token.IsCancellationRequested) DetermineStateFromPvpData();
    }
}
