/*
 * Lets a player watch a recorded battle, either running to its end or one step at a time.
 * SetupReplayHud connects the HUD's buttons to the modes, RunNextStepInternal watches for the end
 * of the recording, and UpdateReplayHud derives the state of the buttons from Mode and IsPlaying.
 * A normal finish and a recording that runs out of steps both go through FinishLater, which keeps
 * the last picture for a while before the main view is told. Rules that depend on the kind of
 * replay come from the strategy.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A replay for players, who can play it, pause it, or advance it step by step.</summary>
public sealed class UserReplayGameModeSource(
    Replay replay, IReplayGameModeStrategy strategy, IUnitProgression? unitProgression, IKalnLogger? logger, MenuSystems? menuSystems, Settings? settings, Behaviour routineStarter)
    : AReplayGameModeSource(replay, unitProgression, logger, menuSystems, settings, ReplayMode.StepByStep, new())
{
    /// <summary>The time in seconds for which the last picture stays.</summary>
    private const float SecondsBeforeEnd = 3;
    /// <summary>
    /// Set when the steps have run out while the match still runs, so that a repeated call of
    /// RunNextStepInternal doesn't schedule a second finish. Init clears it for the next run.
    /// </summary>
    private bool _isLeaving;

    public override string Name => "UserReplay";
    protected override bool UseReplaySpeed => false;
    public override bool IsDangerZoneAllowed => strategy.GetOptions().AllowDangerZone;

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery,
        KalnMainView mainView)
    {
        _isLeaving = false;
        strategy.Init(state, runner.BattleQuery);
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
    }

    public override void CloseHud()
    {
        MenuSystems.BattleMenus.userReplayHud.Try(hud => hud.Hide());
        strategy.CloseHud();
        base.CloseHud();
    }

    public override bool TryCaptureNormalFinish(BattleEndReason playerEndReason)
    {
        MenuSystems.BattleMenus.userReplayHud.Try(hud => hud.Hide());
        // The main view is told only after the wait, although this method returns true at once.
        FinishLater(playerEndReason);
        return true;
    }

    public override void HandleShowTileInfoHud() { }
    public override void HandleShowUnitInfoBar() { }
    public override void HandleStartTurn(bool isHuman, int turns) => strategy.HandleStartTurn(isHuman, turns);
    public override void HandleUnitHealthChanged(EntityId unitId, int remainingHp) => strategy.HandleUnitHealthChanged(unitId, remainingHp);

    protected override void SetupReplayHud()
    {
        MenuSystems.BattleMenus.userReplayHud.Get()!.Show(
            () =>
            {
                if (Mode == ReplayMode.UntilEnd || IsPlaying) Pause();
                else ContinueInMode(ReplayMode.UntilEnd);
            },
            () => ContinueInMode(ReplayMode.StepByStep));
        UpdateReplayHud();
    }

    protected override void HandleStartMatchInternal()
    {
        RunDeployment();
        strategy.HandleGameStart();
        UpdateReplayHud();
    }

    protected override bool RunNextStepInternal()
    {
        if (ReplayRunner.RemainingSteps == 0)
        {
            // If the replay was left early, its end isn't shown.
            if (IsMatchRunning && !_isLeaving)
            {
                _isLeaving = true;
                FinishLater(BattleEndReason.Surrender);
            }
            return false;
        }
        if (ReplayRunner.RemainingSteps == 1) MenuSystems.BattleMenus.kalnGameHud.Get()?.SetBlockPauseMenuInput();
        return base.RunNextStepInternal();
    }

    protected override void UpdateReplayHud() => MenuSystems.BattleMenus.userReplayHud.Try(hud =>
    {
        // While a single step plays, Mode isn't UntilEnd but IsPlaying is true, so both buttons
        // are disabled. In UntilEnd the first button stays enabled as pause, and only the next
        // step is blocked.
        var isRunning = Mode == ReplayMode.UntilEnd;
        hud.UpdateUi(
            playButtonIsPause: isRunning, playButtonDisabled: IsPlaying && !isRunning, nextStepButtonDisabled: IsPlaying || isRunning,
            showPlayingStatus: IsPlaying || isRunning);
    });

    private void FinishLater(BattleEndReason reason)
    {
        // The view is remembered because MainView may be another one, or gone, when the wait is
        // over. The finish is then dropped instead of ending a different battle.
        var view = MainView;
        routineStarter.Run(Finish());

        IEnumerator Finish()
        {
            yield return new WaitSeconds(SecondsBeforeEnd);
            if (view != null && view == MainView) view.ProcessFinishBattle(reason, isCheat: false);
        }
    }
}
