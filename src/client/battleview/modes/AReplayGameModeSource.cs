using System.Diagnostics;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows a recorded battle. The recording contains the actions of human players. The turns of the computer are calculated again, with the same result.</summary>
public abstract class AReplayGameModeSource : APlainGameModeSource, IGameModeHud
{
    private readonly IUnitProgression _unitProgression = null!;
    private readonly IKalnLogger _logger = null!;
    private readonly ReplayMode _startMode;
    private KalnRunner _runner = null!;
    private IMessageQueueStatusProvider? _messageQueueStatus;
    private Action? _cancelNextMessage;
    private bool _startedMatch, _waitingForNextMessage;

    protected AReplayGameModeSource(
        Replay replay, IUnitProgression? unitProgression, IKalnLogger? logger, MenuSystems? menuSystems, Settings? settings, ReplayMode startReplayMode, GameModeOptions options)
    {
        (Recording, Replay, _unitProgression, _logger, MenuSystems, _startMode, Mode) =
            (replay, replay.ShallowClone(), unitProgression!, logger!, menuSystems!, startReplayMode, startReplayMode);
        Options = options;
        // Taps on units must not change the course of the battle.
        options.OnlyAllowInspection = true;
        menuSystems!.BattleMenus.unitDeploymentHud?.Try(deployment => deployment.Hide());
        var battle = Replay.BattleConfiguration = replay.BattleConfiguration!.ShallowClone();
        // There is no player to start the turns.
        battle.Turn = new() { UnitsOfTurnAbility = battle.Turn.UnitsOfTurnAbility, IsStartTurnAutomaticAfterHuman = true };
        if (replay.Speed is { } speed && UseReplaySpeed) settings!.SetGameSpeed(speed);
    }

    public override GameModeOptions Options { get; }
    public override string Name => "Replay";
    public override GameMode BattleGameMode => Replay.MetaData?.Mode ?? GameMode.Replay;
    public override bool ControlsRunner => true;
    public override bool SkipFinishBattleProcess => true;
    public override bool IsSurrenderTreatedAsDefeat => true;

    /// <summary>The recording as it was given.</summary>
    protected Replay Recording { get; }

    /// <summary>The recording with a battle that can be shown.</summary>
    protected Replay Replay { get; }

    /// <summary>Whether the battle has the speed at which it was played.</summary>
    protected virtual bool UseReplaySpeed => true;
    protected MenuSystems MenuSystems { get; } = null!;
    protected KalnMainView MainView { get; private set; } = null!;
    protected IReplayRunner ReplayRunner { get; private set; } = null!;
    protected ReplayMode Mode { get; private set; }

    /// <summary>Whether a step is being shown.</summary>
    protected bool IsPlaying { get; private set; }

    /// <summary>The last step for <see cref="ReplayMode.UntilStep"/>.</summary>
    protected int UntilStepAmount { get; set; }

    /// <summary>The first step with a different result than in the recording: -1 if there is none, null if it has not been searched yet.</summary>
    protected int? DivergenceStep { get; set; }

    /// <summary>Whether the replay pauses at the beginning of each turn.</summary>
    protected bool PauseOnTurnStart { get; set; }

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView)
    {
        (_runner, MainView, _startedMatch) = (runner, mainView, false);
        _cancelNextMessage?.Invoke();
        (_cancelNextMessage, _waitingForNextMessage) = (null, false);
        SetPlaying(false);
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
        _startedMatch = true;
        SetTemporaryReplayHudVisibility(true);
        HandleStartMatchInternal();
        // The preparation is shown before the first step.
        if (_messageQueueStatus?.IsIdle == false) SetPlaying(true);
        continueMatchStart();
    }

    public override void HandleTurnStarted()
    {
        if (!PauseOnTurnStart) return;
        // The debugger stops at the beginning of the turn in which the error will happen.
        if (Debugger.IsAttached) Debugger.Break();
        if (Mode != ReplayMode.StepByStep) SetMode(ReplayMode.StepByStep);
    }

    public override void HandleLastMessageInQueueProcessed() => OnFinishedStep();
    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        MenuSystems.BattleMenus.kalnGameHud.Get()?.SetupGameModeHud(this);
        SetupReplayHud();
    }

    public override void CloseHud() => MenuSystems.BattleMenus.kalnGameHud.Get()?.RemoveGameModeHud();
    public override bool PreventAIControl(PlayerId playerId) => Replay.RecordedPlayerIds?.Contains(playerId) == true;
    public override bool PreventHumanControl(PlayerId playerId) => false;
    public override BattleConfiguration? LoadBattle(bool isRestart = false) => Replay.BattleConfiguration;

    /// <summary>Shows heroes as they were when the battle was recorded, not as the player has them now.</summary>
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false) =>
        _unitProgression.IsNpcConfig(unitId!) || _unitProgression.IsSummon(unitId!) ? _unitProgression.GetUnitOfAnyKind(unitId!)
        : new ReplayUnitModel(unitId!, _unitProgression, Recorded(unitId)?.progressionIndex ?? 0, Recorded(unitId)?.rank ?? 0);

    /// <summary>Saves the result, so that it can be compared with the recording. The file is replaced each time, so that other recordings are kept.</summary>
    public override void ProcessFinishBattle(BattleEndReason endReason, IBattleStatisticQuery battleStatisticQuery) =>
        ReplayFiles.SaveTempReplay(MainView.GetRecordedReplay(), MatchStateJson.Write(_runner.Match.GetState()));

    public override ReplayMetaData? GetReplayMetaData() => Replay.MetaData;
    public override string? GetBoardId() => Replay.BattleConfiguration!.Board.Id;

    public override void Dispose() => (_runner, MainView) = (null!, null!);

    // Controls for the player

    protected void ContinueInMode(ReplayMode mode)
    {
        SetMode(mode);
        EvaluateMode();
        if (IsPlaying) return;
        if (Mode == ReplayMode.StepByStep) RunNextStep();
        else RunNextAutomaticStep();
    }

    /// <summary>Pauses after the current step.</summary>
    protected void Pause() => SetMode(ReplayMode.StepByStep);

    protected abstract void HandleStartMatchInternal();
    protected abstract void SetupReplayHud();
    protected abstract void UpdateReplayHud();
    protected virtual void SetTemporaryReplayHudVisibility(bool visible) { }
    protected virtual void HandleOnModeChange() => UpdateReplayHud();

    /// <returns>False if no step was left.</returns>
    protected virtual bool RunNextStepInternal() => ReplayRunner.RunNextStep(runSimulationRequests: false, runRemainingAi: true);

    /// <summary>Runs all steps from before the battle at once.</summary>
    protected void RunDeployment()
    {
        while (ReplayRunner.PeekNextStep() is { } next && RunNextStepInternal() && next is not StartBattleMessage) { }
    }

    private ReplayUnitMetaData? Recorded(string? unitId) => Replay.MetaData?.UnitMetaData?.GetValueOrDefault(unitId ?? "");

    protected bool IsMatchRunning => _runner?.Match.GetState().IsMatchRunning() == true;

    private bool IsAiPlaying =>
        IsMatchRunning && _runner.Match.GetState() is { } state && state.GetCurrentPlayer()?.GetPlayerComponent() is { } player && !PreventAIControl(player.PlayerId);

    private void RunNextStep()
    {
        if (!_startedMatch || _waitingForNextMessage || IsAiPlaying || !RunNextStepInternal()) return;
        EvaluateMode();
        SetPlaying(true);
        if (_messageQueueStatus?.IsIdle != false) OnFinishedStep();
    }

    private void OnFinishedStep()
    {
        if (!IsAiPlaying) SetPlaying(false);
        RunNextAutomaticStep();
    }

    private void RunNextAutomaticStep()
    {
        if (!_startedMatch || _waitingForNextMessage || IsAiPlaying || Mode == ReplayMode.StepByStep) return;
        _waitingForNextMessage = true;
        _cancelNextMessage = MenuSystems.BattleMenus.kalnGameHud.Get()?.CallCallbackInSeconds(
            () =>
            {
                _waitingForNextMessage = false;
                if (Mode != ReplayMode.StepByStep && ReplayRunner.NextStepIndex < GetEnd()) RunNextStep();
            },
            0, () => _waitingForNextMessage = false);
    }

    private void EvaluateMode()
    {
        if (Mode is ReplayMode.UntilStep or ReplayMode.UntilDivergence && ReplayRunner.NextStepIndex >= GetEnd()) SetMode(ReplayMode.StepByStep);
    }

    /// <summary>The step before which the replay pauses in this mode.</summary>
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

    // Hides the controls over the board while the player reads about a tile.
    public virtual void HandleShowTileInfoHud() => SetTemporaryReplayHudVisibility(false);
    public virtual void HandleShowUnitInfoBar() => SetTemporaryReplayHudVisibility(false);
    public void HandleShowDamageInfoHud() => SetTemporaryReplayHudVisibility(false);
    public void HandleShowAbilityInfoBar() => SetTemporaryReplayHudVisibility(false);
    public void HandleHideKalnInfoBarHud() => SetTemporaryReplayHudVisibility(true);
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback?.Invoke();
    public virtual void HandleStartTurn(bool isHuman, int turns) { }
    public virtual void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
}
