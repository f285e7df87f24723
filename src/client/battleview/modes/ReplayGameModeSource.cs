/*
 * Plays a recorded battle back on the board, one recorded step after another, with controls either
 * for a developer or for a viewer. Init resets the playback, HandleShowBattle creates the
 * ReplayRunner, which must exist before the developer's hud is set up, and HandleStartMatch lets
 * steps run. From then on a loop goes from RunNextStep through OnFinishedStep to
 * RunNextAutomaticStep, which schedules another step while Mode allows it. Mode, IsPlaying and
 * _waitingForNextMessage are the shared state that decides whether a step may begin. Turns of
 * players who weren't recorded are left to the computer, and the recording waits meanwhile.
 */
#nullable disable annotations // there is a battle only between its start and its end
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Shows a recorded battle. What the recorded players did comes from the recording, a step at a time; the computer's turns between are played anew and come
/// out the same.
/// </summary>
public abstract class AReplayGameModeSource : APlainGameModeSource, IGameModeHud
{
    private readonly IUnitProgression _unitProgression;
    private readonly IKalnLogger _logger;
    private readonly ReplayMode _startMode;
    private KalnRunner _runner;
    private IMessageQueueStatusProvider _messageQueueStatus;
    private Action _cancelNextMessage;
    /// <summary>
    /// _startedMatch holds back all steps but the deployment until HandleStartMatch.
    /// _waitingForNextMessage is true from the scheduling of a step to its callback, so that no
    /// second one is scheduled.
    /// </summary>
    private bool _startedMatch, _waitingForNextMessage;

    protected AReplayGameModeSource(Replay replay, IUnitProgression unitProgression, IKalnLogger logger, MenuSystems menuSystems, ReplayMode startReplayMode)
    {
        (Replay, _unitProgression, _logger, MenuSystems, _startMode, Mode) = (replay.ShallowClone(), unitProgression, logger, menuSystems, startReplayMode, startReplayMode);
        menuSystems.unitDeploymentHud?.Try(deployment => deployment.Hide());
        // Nobody is there to begin the turns.
        replay.BattleConfiguration!.Turn.IsStartTurnAutomaticAfterHuman = true;
    }

    public override GameModeOptions Options { get; } = new() { OnlyAllowInspection = true };
    public override string Name => "Replay";
    public override GameMode BattleGameMode => Replay.MetaData?.Mode ?? GameMode.Replay;
    public override bool ControlsRunner => true;
    public override bool SkipFinishBattleProcess => true;
    public override bool IsSurrenderTreatedAsDefeat => true;

    protected Replay Replay { get; }
    protected MenuSystems MenuSystems { get; }
    protected KalnMainView MainView { get; private set; }
    protected IReplayRunner ReplayRunner { get; private set; }
    protected ReplayMode Mode { get; private set; }

    /// <summary>A step is being shown.</summary>
    protected bool IsPlaying { get; private set; }

    /// <summary>Where <see cref="ReplayMode.UntilStep"/> ends.</summary>
    protected int UntilStepAmount { get; set; }

    /// <summary>The first step that comes out differently from the recording; -1 for none, and none until it was looked for.</summary>
    protected int? DivergenceStep { get; set; }

    /// <summary>Each turn waits to be played.</summary>
    protected bool PauseOnTurnStart { get; set; }

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView)
    {
        (_runner, MainView, _startedMatch) = (runner, mainView, false);
        // A step still scheduled from a former battle would otherwise run in the new one.
        _cancelNextMessage?.Invoke();
        (_cancelNextMessage, _waitingForNextMessage) = (null, false);
        SetPlaying(false);
        // The hook behind SetMode runs here already, so a developer's replay that starts with
        // UntilDivergence searches for the divergence before the battle is shown.
        SetMode(_startMode);
    }

    public override void Init(IMessageQueueStatusProvider messageQueueStatus) => _messageQueueStatus = messageQueueStatus;

    public override void HandleShowBattle()
    {
        ReplayRunner = new ReplayRunner(_logger, _runner, Replay, timeSource: null);
        ReplayRunner.InitializeBattle();
    }

    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        // Set before HandleStartMatchInternal, which may already ask for a step and would be
        // refused.
        _startedMatch = true;
        SetTemporaryReplayHudVisibility(true);
        HandleStartMatchInternal();
        continueMatchStart();
    }

    public override void HandleTurnStarted()
    {
        // Only the mode changes, so a step under way is still shown to its end.
        if (PauseOnTurnStart && Mode != ReplayMode.StepByStep) SetMode(ReplayMode.StepByStep);
    }

    public override void HandleLastMessageInQueueProcessed() => OnFinishedStep();
    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        MenuSystems.kalnGameHud.Get()?.SetupGameModeHud(this);
        SetupReplayHud();
    }

    public override void CloseHud() => MenuSystems.kalnGameHud.Get()?.RemoveGameModeHud();
    /// <summary>
    /// Recorded players act through the recording alone; the computer must not move them as well.
    /// Without a list of recorded players nobody is kept from it.
    /// </summary>
    public override bool PreventAIControl(PlayerId playerId) => Replay.RecordedPlayerIds?.Contains(playerId) == true;
    public override bool PreventHumanControl(PlayerId playerId) => false;
    public override BattleConfiguration LoadBattle(bool isRestart = false) => Replay.BattleConfiguration;

    /// <summary>A hero is shown as it was when the battle was recorded, not as the player has it now.</summary>
    public override IUnitModel GetUnitModel(string unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        Replay.MetaData?.UnitMetaData?.TryGetValue(unitId, out var recorded) == true
            ? new ReplayUnitModel(unitId, _unitProgression, recorded.progressionIndex, recorded.rank)
            : _unitProgression.GetUnitOfAnyKind(UnitNamingConventions.GetUnitIdWithoutLevel(unitId));

    public override void ProcessFinishBattle(BattleEndReason endReason, IBattleStatisticQuery battleStatisticQuery) => MainView.SaveReplayToFiles();
    public override ReplayMetaData GetReplayMetaData() => Replay.MetaData;
    public override string GetBoardId() => Replay.BattleConfiguration!.Board.Id;

    /// <summary>
    /// Without a MainView, an end that FinishLater still has waiting is dropped too.
    /// </summary>
    public override void Dispose() => (_runner, MainView) = (null, null);

    // What the player asks for

    protected void ContinueInMode(ReplayMode mode)
    {
        // EvaluateMode puts the mode back to StepByStep if its end is already reached. That is why
        // the code below tests Mode and not the parameter.
        SetMode(mode);
        EvaluateMode();
        // OnFinishedStep reads the new mode when the step under way is over, and goes on from
        // there.
        if (IsPlaying) return;
        if (Mode == ReplayMode.StepByStep) RunNextStep();
        else RunNextAutomaticStep();
    }

    /// <summary>The step under way is shown to its end.</summary>
    protected void Pause() => SetMode(ReplayMode.StepByStep);

    protected abstract void HandleStartMatchInternal();
    protected abstract void SetupReplayHud();
    protected abstract void UpdateReplayHud();
    protected virtual void SetTemporaryReplayHudVisibility(bool visible) { }
    protected virtual void HandleOnModeChange() => UpdateReplayHud();

    /// <returns>False when no step was left.</returns>
    protected virtual bool RunNextStepInternal() => ReplayRunner.RunNextStep(runSimulationRequests: false, runRemainingAi: true);

    /// <summary>What was done before the battle began is there at once.</summary>
    protected void RunDeployment()
    {
        // Steps run directly and not through RunNextStep, so neither IsPlaying nor the message
        // queue holds them up. The step is peeked before it runs, so that the test below sees the
        // one just played: the StartBattleMessage itself is still run, then the loop ends.
        while (ReplayRunner.PeekNextStep() is { } next)
        {
            RunNextStepInternal();
            if (next is StartBattleMessage) break;
        }
    }

    /// <summary>
    /// True while the match runs and the current player isn't a recorded one. A recorded step must
    /// not start then, as it would fall into the computer's turn. Without a runner, a state or a
    /// current player it is false.
    /// </summary>
    private bool IsAiPlaying =>
        _runner?.Match.GetState() is { } state && state.IsMatchRunning() && state.GetCurrentPlayer()?.GetPlayerComponent() is { } player && !PreventAIControl(player.PlayerId);

    private void RunNextStep()
    {
        // RunNextStepInternal has an effect, so it comes last and runs only if nothing forbids a
        // step. When it finds no step left, nothing more is scheduled, and the automatic playback
        // ends.
        if (!_startedMatch || _waitingForNextMessage || IsAiPlaying || !RunNextStepInternal()) return;
        // With an UntilStepAmount of 3, the step that brings NextStepIndex to 3 changes the mode
        // to StepByStep here, so no other is scheduled after it.
        EvaluateMode();
        SetPlaying(true);
        // If the queue is already idle, there is no last message to wait for, and IsPlaying would
        // stay true. A missing status provider counts as idle.
        if (_messageQueueStatus?.IsIdle != false) OnFinishedStep();
    }

    private void OnFinishedStep()
    {
        // IsPlaying stays true through a computer's turn, so the controls treat it like a step
        // under way until a later report of the queue.
        if (!IsAiPlaying) SetPlaying(false);
        RunNextAutomaticStep();
    }

    private void RunNextAutomaticStep()
    {
        if (!_startedMatch || _waitingForNextMessage || IsAiPlaying || Mode == ReplayMode.StepByStep) return;
        _waitingForNextMessage = true;
        _cancelNextMessage = MenuSystems.kalnGameHud.Get()?.CallCallbackInSeconds(
            () =>
            {
                // Cleared first, because RunNextStep refuses to run while it is set. The mode is
                // then read again, as Pause may have been called since the scheduling.
                _waitingForNextMessage = false;
                if (Mode != ReplayMode.StepByStep && ReplayRunner.NextStepIndex < GetEnd()) RunNextStep();
            },
            0, () => _waitingForNextMessage = false);
    }

    private void EvaluateMode()
    {
        // Both modes form one pattern, to which the comparison applies, so UntilEnd isn't ended
        // here. A DivergenceStep of -1 lies below every index, so without a difference
        // UntilDivergence ends at once.
        if (Mode is ReplayMode.UntilStep or ReplayMode.UntilDivergence && ReplayRunner.NextStepIndex >= GetEnd()) SetMode(ReplayMode.StepByStep);
    }

    /// <summary>The step before which the mode waits.</summary>
    private int GetEnd() => Mode switch
    {
        ReplayMode.UntilStep => UntilStepAmount,
        ReplayMode.UntilDivergence => DivergenceStep ?? int.MaxValue,
        _ => int.MaxValue,
    };

    private void SetMode(ReplayMode mode)
    {
        Mode = mode;
        HandleOnModeChange();
    }

    private void SetPlaying(bool isPlaying)
    {
        IsPlaying = isPlaying;
        UpdateReplayHud();
    }

    // What lies over the board makes room for what the player looks at.
    public virtual void HandleShowTileInfoHud() => SetTemporaryReplayHudVisibility(false);
    public virtual void HandleShowUnitInfoBar() => SetTemporaryReplayHudVisibility(false);
    public void HandleShowDamageInfoHud() => SetTemporaryReplayHudVisibility(false);
    public void HandleShowAbilityInfoBar() => SetTemporaryReplayHudVisibility(false);
    public void HandleHideKalnInfoBarHud() => SetTemporaryReplayHudVisibility(true);
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback?.Invoke();
    public virtual void HandleStartTurn(bool isHuman, int turns) { }
    public virtual void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
}

/// <summary>For developers: goes on by a step, to a step, or to where the battle takes another course than the recorded one.</summary>
public sealed class DebugReplayGameModeSource(Replay replay, IUnitProgression unitProgression, IKalnLogger logger, MenuSystems menuSystems, ReplayMode startReplayMode)
    : AReplayGameModeSource(replay, unitProgression, logger, menuSystems, startReplayMode)
{
    private readonly IKalnLogger _logger = logger;

    public override void CloseHud()
    {
        MenuSystems.replayHud.Try(hud => hud.Hide());
        base.CloseHud();
    }

    protected override void SetupReplayHud()
    {
        // The callback for the step only stores the number. It has to come before ContinueInMode,
        // which compares it with the current position at once.
        MenuSystems.replayHud.Get()!.Show(
            ContinueInMode, Pause, isOn => PauseOnTurnStart = isOn, step => UntilStepAmount = step, ReplayRunner.RemainingSteps);
        UpdateReplayHud();
    }

    protected override void HandleStartMatchInternal()
    {
        UpdateReplayHud();
        if (Mode != ReplayMode.StepByStep) ContinueInMode(Mode);
    }

    protected override void HandleOnModeChange()
    {
        // The search plays a whole battle, so its result is kept, even a -1. It happens within
        // SetMode so that the EvaluateMode call that follows in ContinueInMode already finds it.
        if (Mode == ReplayMode.UntilDivergence) DivergenceStep ??= FindDivergence();
        UpdateReplayHud();
    }

    protected override void SetTemporaryReplayHudVisibility(bool visible) => MenuSystems.replayHud.Try(hud => hud.SetTemporaryVisibility(visible));

    protected override void UpdateReplayHud() => MenuSystems.replayHud.Try(hud =>
    {
        // Init updates the hud before HandleShowBattle has created the first runner.
        if (ReplayRunner == null) return;
        hud.UpdateRemainingSteps(ReplayRunner.RemainingSteps);
        if (ReplayRunner.PeekNextStep() is { } next)
        {
            // Null and -1 fail the pattern and mark nothing. With a divergence at 7, step 6 is
            // shown plainly, while 7 and all later steps are marked.
            var isDifferent = DivergenceStep is >= 0 and var divergence && ReplayRunner.NextStepIndex >= divergence;
            hud.ShowNextStep($"#{ReplayRunner.NextStepIndex} {(isDifferent ? "[DIVERGENCE] " : "")}{next}");
            hud.SetPlayButtonVisibility(!IsPlaying && Mode == ReplayMode.StepByStep);
        }
        if (!IsPlaying) hud.SetButtonsEnabled(true);
        if (DivergenceStep is { } known) hud.DivergenceEnable(known != -1);
    });

    /// <summary>Plays the whole battle once more, unseen.</summary>
    private int FindDivergence()
    {
        // A separate runner leaves the position of the shown replay alone. The arguments below
        // match those of the base RunNextStepInternal, so that both runs are made under the same
        // conditions.
        ReplayRunner again = new(_logger, Replay, timeSource: null);
        again.RunAllSteps(runSimulationRequests: false, runRemainingAi: true);
        var steps = again.GetValidationReplay()?.Messages ?? [];
        // A message that the new run lacks counts as empty output. If 8 were recorded and only the
        // first 5 came again, all equal, the result is 5 as long as the sixth recorded one has
        // output. Messages beyond the recorded ones aren't compared.
        for (var i = 0; i < Replay.Messages.Count; i++)
            if (Replay.Messages[i].OutputStream != (i < steps.Count ? steps[i].OutputStream : "")) return i;
        return -1;
    }
}

/// <summary>Lets a player watch a battle: play, pause, or one step after another.</summary>
public sealed class UserReplayGameModeSource(
    Replay replay, IReplayGameModeStrategy strategy, IUnitProgression unitProgression, IKalnLogger logger, MenuSystems menuSystems, Behaviour routineStarter)
    : AReplayGameModeSource(replay, unitProgression, logger, menuSystems, ReplayMode.StepByStep)
{
    /// <summary>The last picture stays for so long.</summary>
    private const float SecondsBeforeEnd = 3;
    /// <summary>
    /// Set once a regular end was captured. It prevents an end by surrender, and also drops one
    /// that is already waiting.
    /// </summary>
    private bool _matchFinished;

    public override string Name => "UserReplay";
    public override bool IsDangerZoneAllowed => strategy.AllowDangerZone;

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView)
    {
        _matchFinished = false;
        strategy.Init(state, runner.BattleQuery);
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
    }

    public override void CloseHud()
    {
        MenuSystems.userReplayHud.Try(hud => hud.Hide());
        base.CloseHud();
    }

    public override bool TryCaptureNormalFinish(BattleEndReason playerEndReason)
    {
        MenuSystems.userReplayHud.Try(hud => hud.Hide());
        _matchFinished = true;
        FinishLater(playerEndReason, isStillWanted: () => true);
        return true;
    }

    public override void HandleShowTileInfoHud() { }
    public override void HandleShowUnitInfoBar() { }
    public override void HandleStartTurn(bool isHuman, int turns) => strategy.HandleStartTurn(isHuman, turns);
    public override void HandleUnitHealthChanged(EntityId unitId, int remainingHp) => strategy.HandleUnitHealthChanged(unitId, remainingHp);

    protected override void SetupReplayHud()
    {
        MenuSystems.userReplayHud.Get()!.Show(
            () =>
            {
                // Between two steps IsPlaying is false although the playback goes on, so the mode
                // has to be tested as well.
                if (Mode == ReplayMode.UntilEnd || IsPlaying) Pause();
                else ContinueInMode(ReplayMode.UntilEnd);
            },
            () => ContinueInMode(ReplayMode.StepByStep));
        UpdateReplayHud();
    }

    protected override void HandleStartMatchInternal()
    {
        // The deployment comes first because a strategy may look for units on the board, as the
        // one for guild bosses does. The mode is still StepByStep, so the battle itself waits for
        // the viewer.
        RunDeployment();
        strategy.HandleGameStart();
        UpdateReplayHud();
    }

    protected override bool RunNextStepInternal()
    {
        // UntilEnd knows no last step: after it, the playback tries once more and arrives here. In
        // StepByStep the viewer has to ask for one more step to get here.
        if (ReplayRunner.RemainingSteps == 0)
        {
            // A battle that was left has no end of its own.
            if (Replay.Result?.EndReason is null or "" or nameof(BattleEndReason.Surrender) && !_matchFinished)
                FinishLater(BattleEndReason.Surrender, isStillWanted: () => !_matchFinished);
            return false;
        }
        if (ReplayRunner.RemainingSteps == 1) MenuSystems.kalnGameHud.Get()?.SetBlockPauseMenuInput();
        return base.RunNextStepInternal();
    }

    protected override void UpdateReplayHud() => MenuSystems.userReplayHud.Try(hud =>
    {
        // In UntilEnd the button pauses and stays enabled. If it is pressed during a step, the
        // mode is StepByStep but IsPlaying is still true, so both buttons are disabled until that
        // step is over.
        var isRunning = Mode == ReplayMode.UntilEnd;
        hud.UpdateUi(
            playButtonIsPause: isRunning, playButtonDisabled: IsPlaying && !isRunning, nextStepButtonDisabled: IsPlaying || isRunning,
            showPlayingStatus: IsPlaying || isRunning);
    });

    private void FinishLater(BattleEndReason reason, Func<bool> isStillWanted)
    {
        // Taken now and compared after the wait, so that after Dispose, or an Init with another
        // main view, the old battle's end is dropped.
        var view = MainView;
        routineStarter.Run(Finish());

        IEnumerator Finish()
        {
            yield return new WaitSeconds(SecondsBeforeEnd);
            // isStillWanted is asked only after the wait, so a regular end that comes within the
            // three seconds wins over one by surrender.
            if (view != null && view == MainView && isStillWanted()) view.ProcessFinishBattle(reason, isCheat: false);
        }
    }
}

/// <summary>What the mode of a recorded battle adds while a player watches it.</summary>
public interface IReplayGameModeStrategy
{
    bool AllowDangerZone { get; }
    void Init(IMatchState state, IBattleQuery query) { }
    void HandleGameStart() { }
    void HandleStartTurn(bool isHuman, int turns) { }
    void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
}

/// <summary>Nothing.</summary>
public sealed class CampaignReplayGameModeStrategy : IReplayGameModeStrategy
{
    public bool AllowDangerZone => true;
}
