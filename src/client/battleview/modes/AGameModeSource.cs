using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A battle that a server has to allow. The server is asked while the scene is loading. If the player starts before the answer, the start button shows that it is waiting. The <see cref="IBattleLoadingState"/>s control the order of events.
/// </summary>
public abstract class AGameModeSource(GameModeServices services) : APlayerGameModeSource(services)
{
    private IBattleLoadingState? _loadingState;

    /// <summary>Identifies the request to load the battle that the server has not answered yet; null without one.</summary>
    private object? _question;

    // For subclasses

    /// <summary>Asks the server whether the battle may begin. By default the battle is allowed at once.</summary>
    /// <param name="onFinish">Has to be called once.</param>
    protected virtual void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish)
    {
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        onFinish(new StartBattleSuccessResult(battle));
    }

    /// <summary>Tells the server that the match has started.</summary>
    protected abstract void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId);
    protected virtual GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new();
    protected virtual void HandleShowBattleInternal() { }
    protected virtual void InitInternal(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) { }

    protected internal virtual void HandleBattleLoadedWhileLoadBattleGameEventUnfinished() { }
    protected internal virtual void HandleBattleLoadedAndLoadBattleGameEventFinished() { }
    protected internal virtual void HandleLoadBattleGameEventError(StartBattleErrorResult result) => HandleStartBattleGameEventErrorAndGoToMeta();

    // Loading the battle

    public sealed override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        InitInternal(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
    }

    public sealed override void HandleBattleStartedLoading() => State_BattleLoading();

    public sealed override BattleConfiguration? LoadBattle(bool isRestart = false)
    {
        // This has to come first, because a refusal may arrive at once.
        BeginAttempt();
        // A restart and a tester's next battle take the place of a running one, so the server is asked here.
        if (isRestart || _loadingState is BattleRunningState) State_BattleLoadedAndSendingGameEvent();
        return LoadBattleInternal(isRestart);
    }

    public sealed override void HandleShowBattle()
    {
        _loadingState?.HandleOnBattleLoaded();
        HandleShowBattleInternal();
    }

    public sealed override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        // If there was no loading screen, the server has not been asked yet.
        if (_loadingState == null) State_BattleLoadedAndSendingGameEvent();
        _loadingState!.HandleOnStartButtonPressed(new(continueMatchStart));
    }

    public sealed override bool PauseSurrender(Action continueSurrender)
    {
        if (_question == null)
        {
            State_BattleAborted();
            return false;
        }
        ViewCommandExecutor.ShowGenericMessagePopup(
            KalnLocalization.Ui.Battle_UnitDeployment_LeaveRunningGameEvent_Title,
            KalnLocalization.Ui.Battle_UnitDeployment_LeaveRunningGameEvent_Description,
            button1Config: Answer("Confirm", ButtonColor.Red, () =>
            {
                State_BattleAborted();
                continueSurrender();
            }),
            button2Config: Answer("Cancel", ButtonColor.Green, null));
        return true;

        GenericMessagePopup.ButtonConfig Answer(string name, ButtonColor color, Action? then) => new()
        {
            TextLocalize = text => text.Show($"UI/Battle_UnitDeployment_LeaveRunningGameEvent_{name}Button"), ButtonColor = color,
            OnButtonTapped = () =>
            {
                HideLeavePopup();
                then?.Invoke();
            },
        };
    }

    public sealed override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions()
    {
        var isOnlineOnly = Player.OnlineFeatureDecider.IsLoadBattleCallOnlineOnly(BattleGameMode);
        Services.Logger.AddBreadcrumb(LogTopic.BattleSetup, "Assuming isOnlineOnly: {0}", isOnlineOnly);
        var options = GetGameModeSpecificDeploymentHudOptionsInternal();
        (options.isOnlineOnly, options.supportsMachinesOfWar) = (isOnlineOnly, SupportsMachinesOfWar && HasUnlockedMachinesOfWar);
        return options;
    }

    // Methods for the loading states

    internal void SendLoadBattleGameEventIfNecessary()
    {
        if (_question != null) return;
        Services.Logger.AddBreadcrumb(LogTopic.BattleSetup, "Sending LOAD_BATTLE game event for gameMode: {0}", BattleGameMode);
        var question = _question = new();
        SendLoadBattleGameEventInternal(result =>
        {
            // The player may have left and started again meanwhile.
            if (question != _question) return;
            _question = null;
            Battle = result switch { StartBattleSuccessResult success => success.Data, StartBattleErrorResult error => error.Data, _ => Battle };
            _loadingState!.HandleOnBattleLoadingGameEventFinished(result);
        });
    }

    internal void SetDeploymentHudLoading(bool loading) => Services.DeploymentHud?.Try(hud =>
    {
        hud.UpdateStartButtonBusy(loading);
        hud.UpdateDisableInput(loading);
    });

    internal void HideLeavePopup() => ViewCommandExecutor.CloseGenericMessagePopup();

    internal void StartMatch(StartMatchData data)
    {
        var (lineupIndex, unitIds, machineOfWarUnitId) = data.StartMatch();
        SendStartBattleGameEvent(unitIds, lineupIndex, machineOfWarUnitId);
    }

    internal void State_BattleLoading() => ChangeState(new BattleLoadingState(this)).Enter();
    internal void State_BattleLoadingAndSendingGameEvent() => ChangeState(new BattleLoadingAndSendingGameEventState(this)).Enter();
    internal void State_BattleLoadingAndFinishedGameEvent(IStartBattleResult? result) => ChangeState(new BattleLoadingAndFinishedGameEventState(this, result));
    internal void State_BattleLoadedAndSendingGameEvent() => ChangeState(new BattleLoadedAndSendingGameEventState(this)).Enter();
    internal void State_BattleLoadedAndSendingGameEventWithSpinningButton(StartMatchData startMatch) =>
        ChangeState(new BattleLoadedAndSendingGameEventWithSpinningButtonState(this, startMatch)).Enter();
    internal void State_BattleLoadedAndFinishedGameEventState(IStartBattleResult? result) => ChangeState(new BattleLoadedAndFinishedGameEventState(this)).Enter(result);
    internal void State_BattleRunning(StartMatchData startMatch) => ChangeState(new BattleRunningState(this)).Enter(startMatch);

    internal void State_BattleAborted()
    {
        _question = null;
        ChangeState(new BattleAbortedState());
    }

    private T ChangeState<T>(T state) where T : IBattleLoadingState
    {
        Services.Logger.AddBreadcrumb(LogTopic.BattleSetup, "BattleLoadingStateMachine: Changing state to {0}", typeof(T).Name);
        _loadingState = state;
        return state;
    }
}
