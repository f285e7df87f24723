using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Battles that a server has to allow. It is asked while the scene loads; a start that is pressed before the answer waits for it, with a start button that shows so. What happens in
/// which order is decided by the <see cref="IBattleLoadingState"/>s.
/// </summary>
public abstract class AGameModeSource(GameModeServices services) : APlayerGameModeSource(services)
{
    private IBattleLoadingState? _loadingState;

    /// <summary>Which one waits for its answer; none otherwise.</summary>
    private object? _question;

    // For whoever derives

    /// <summary>Asks whether the battle may begin. Without a question of its own a mode's battles need nobody's leave.</summary>
    /// <param name="onFinish">To be called once.</param>
    protected virtual void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish)
    {
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        onFinish(new StartBattleSuccessResult(battle));
    }

    /// <summary>The match runs.</summary>
    protected abstract void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId);
    protected virtual GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new();
    protected virtual void HandleShowBattleInternal() { }
    protected virtual void InitInternal(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView) { }

    protected internal virtual void HandleBattleLoadedWhileLoadBattleGameEventUnfinished() { }
    protected internal virtual void HandleBattleLoadedAndLoadBattleGameEventFinished() { }
    protected internal virtual void HandleLoadBattleGameEventError(StartBattleErrorResult result) => HandleStartBattleGameEventErrorAndGoToMeta();

    // The way into the battle

    public sealed override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        InitInternal(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
    }

    public sealed override void HandleBattleStartedLoading() => State_BattleLoading();

    public sealed override BattleConfiguration? LoadBattle(bool isRestart = false)
    {
        // A refusal may come at once.
        BeginAttempt();
        // So does the next battle of a tester, which takes the place of one that has begun.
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
        // Whoever comes here without a loading screen has asked nobody yet.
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

    // What the states do and lead to

    internal void SendLoadBattleGameEventIfNecessary()
    {
        if (_question != null) return;
        Services.Logger.AddBreadcrumb(LogTopic.BattleSetup, "Sending LOAD_BATTLE game event for gameMode: {0}", BattleGameMode);
        var question = _question = new();
        SendLoadBattleGameEventInternal(result =>
        {
            // The player has left, and may have begun anew.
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
