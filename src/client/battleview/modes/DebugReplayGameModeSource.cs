/*
 * Drives the replay HUD for developers on top of the shared replay source. The HUD buttons change
 * the mode or the pause settings, and UpdateReplayHud then shows the next step and the remaining
 * ones. DivergenceStep links the two halves: the search fills it, and the HUD uses it to mark
 * steps.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A replay for developers. It can advance by a step, to a given step, or to the first difference from the recording.</summary>
public sealed class DebugReplayGameModeSource(
    Replay replay, IUnitProgression? unitProgression, IKalnLogger? logger, MenuSystems? menuSystems, Settings? settings, ReplayMode startReplayMode)
    : AReplayGameModeSource(replay, unitProgression, logger, menuSystems, settings, startReplayMode, GameModeOptions.FromReplay(replay))
{
    public override void CloseHud()
    {
        MenuSystems.BattleMenus.replayHud.Try(hud => hud.Hide());
        base.CloseHud();
    }

    protected override void SetupReplayHud()
    {
        var hud = MenuSystems.BattleMenus.replayHud.Get()!;
        hud.Show(
            ContinueInMode, PauseAfterStep, isOn => PauseOnTurnStart = isOn, step => UntilStepAmount = step, ReplayRunner.RemainingSteps);
        UpdateReplayHud();

        // The buttons are disabled until the step is over.
        void PauseAfterStep()
        {
            hud.SetButtonsEnabled(false);
            Pause();
        }
    }

    protected override void HandleStartMatchInternal()
    {
        UpdateReplayHud();
        // Step by step waits for the play button, while the other modes start by themselves.
        if (Mode != ReplayMode.StepByStep) ContinueInMode(Mode);
    }

    protected override void HandleOnModeChange()
    {
        // The search replays the whole battle, so it runs only while no result is stored. A result
        // of -1 is stored too and prevents a second search.
        if (Mode == ReplayMode.UntilDivergence) DivergenceStep ??= FindDivergence();
        UpdateReplayHud();
    }

    protected override void SetTemporaryReplayHudVisibility(bool visible) => MenuSystems.BattleMenus.replayHud.Try(hud => hud.SetTemporaryVisibility(visible));

    protected override void UpdateReplayHud() => MenuSystems.BattleMenus.replayHud.Try(hud =>
    {
        if (ReplayRunner == null) return;
        hud.UpdateRemainingSteps(ReplayRunner.RemainingSteps);
        if (ReplayRunner.PeekNextStep() is { } next)
        {
            // With a first difference at 12, steps from 12 on are marked. Null and -1 fail the
            // pattern, so nothing is marked.
            var isDifferent = DivergenceStep is >= 0 and var divergence && ReplayRunner.NextStepIndex >= divergence;
            hud.ShowNextStep($"#{ReplayRunner.NextStepIndex} {(isDifferent ? "[DIVERGENCE] " : "")}{next}");
            hud.SetPlayButtonVisibility(!IsPlaying && Mode == ReplayMode.StepByStep);
        }
        if (!IsPlaying) hud.SetButtonsEnabled(true);
        // Null means not searched yet and leaves the HUD alone, while -1 means searched without
        // finding a difference.
        if (DivergenceStep is { } known) hud.DivergenceEnable(known != -1);
    });

    /// <summary>Plays the whole battle once more in the background, to find the first difference.</summary>
    private int FindDivergence()
    {
        var again = new ReplayValidator(new NullLogger(), false, null).RunReplay(Recording).Result.BattleResult?.ValidationResult.ValidationOutputStreams ?? [];
        // Two empty texts mean that the outputs are equal. FindIndex gives the first step that
        // differs, or -1.
        return Recording.Messages.FindIndex(step => new TextComparer(again.ElementAtOrDefault(step.Index), step.OutputStream).FindLineDifferences() is not (_, "", ""));
    }
}
