using System.Collections;
using System.Diagnostics;
using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace KalnClient;

// The computer's turns, which are calculated in slices between frames, so that the battle doesn't stop
public sealed partial class KalnGameViews
{
    private const float SecondsToTakeBack = 2.5f;

    /// <summary>The computer's present turn; null without one.</summary>
    private IEnumerator? _computerTurn;

    /// <summary>The time that is left to whoever has let the computer play by mistake.</summary>
    private float _secondsToTakeBack;

    /// <summary>Whether the computer has done nothing yet since the player has pressed its button.</summary>
    public bool IsComputerWaiting => IsAutoPlayActive && _secondsToTakeBack > 0;

    public int SecondsToTakeBackLeft => (int)MathF.Ceiling(_secondsToTakeBack);

    /// <summary>Calculates the whole turn at once.</summary>
    public void RunComputerActionsNow()
    {
        var steps = _runner.AiControl.RunComputerActionsForPlayer(CurrentPlayerEntityId);
        while (steps.MoveNext()) { }
    }

    private void QueueComputerActions()
    {
        if (_computerTurn != null || IsLogicPaused || !IsCurrentPlayerAiControlled || IsPersonChoosing) return;
        _computerTurn = RunComputerActionsForCurrentPlayerInMultipleFrames();
        _routineStarter.Run(RunComputerActionsForCurrentPlayerSequentially());
    }

    /// <summary>
    /// Calculates a slice in each frame, except while the battle is paused. A player who takes back control leads all units that have not acted yet. After his choice the plan is made anew.
    /// </summary>
    private IEnumerator RunComputerActionsForCurrentPlayerSequentially()
    {
        var player = CurrentPlayerEntityId;
        var isPersons = _humanPlayerEntityIds.Contains(player);
        while (!isPersons || IsPlayerAiControlled(player) && !IsPersonChoosing)
        {
            if (!IsPaused && !(isPersons && IsComputerWaiting) && !ThinkOneSlice()) break;
            yield return null;
        }
        _computerTurn = null;
        if (!isPersons) yield break;
        // Units that have acted under the computer are not grey yet, and a touch may have removed the grey from others, so all are updated.
        while (!IsUpToDate) yield return null;
        foreach (var view in _unitViews.Values)
            if (view.PlayerEntityId == CurrentPlayerEntityId && _state.Get(view.Id)?.HasFlag(UnitFlag.TurnFinished) == true) view.UpdateTurnFinished(true);
    }

    private bool ThinkOneSlice()
    {
        var player = CurrentPlayerEntityId;
        try
        {
            return _computerTurn!.MoveNext();
        }
        catch (Exception e)
        {
            GiveUpComputerTurn(player, e);
            return false;
        }
    }

    /// <summary>Passes the turn on after an error, because the same calculation would fail again.</summary>
    private void GiveUpComputerTurn(EntityId player, Exception e)
    {
        HandleException(e);
        _logger.Log(
            "The computer's turn failed: " + e.Message, LogTopic.AI, LogLevel.Error, StackDict.New("player", player.ToString(), "exception", e.ToString()));
        if (_state.IsMatchRunning() && _state.GetCurrentPlayerEntityId() == player) _runner.Apply(new EndTurnMessage());
    }

    /// <summary>Takes as many steps as fit into each frame, but at least one.</summary>
    private IEnumerator RunComputerActionsForCurrentPlayerInMultipleFrames()
    {
        var (frames, steps) = (1, 0);
        var total = TimeSpan.Zero;
        var budget = TimeSpan.FromMilliseconds(_visualBattleQuery.MaxAITimePerFrame);
        var start = Stopwatch.GetTimestamp();
        var calculation = _runner.AiControl.RunComputerActionsForPlayer(CurrentPlayerEntityId);
        while (calculation.MoveNext())
        {
            steps++;
            if (IsPlayingForPerson && calculation.Current is ComputerStep.Acting) continue;
            if (Stopwatch.GetElapsedTime(start) < budget && !IsAhead(calculation.Current) && !IsPersonChoosing) continue;
            do
            {
                total += Stopwatch.GetElapsedTime(start);
                yield return null;
                frames++;
                start = Stopwatch.GetTimestamp();
            }
            while (IsAhead(calculation.Current));
        }
        if (steps == 0) yield break;
        total += Stopwatch.GetElapsedTime(start);
        KalnViewLogger.Log($"Finished AI calculations and moves ({steps} steps) in {total.TotalMilliseconds:0}ms over {frames} frames.", LogTopic.AI, LogLevel.Info);
    }

    private bool IsPlayingForPerson => IsAutoPlayActive && _humanPlayerEntityIds.Contains(CurrentPlayerEntityId);

    /// <summary>Whether a person has to choose a new unit. The computer doesn't do that for him, and could only end the turn.</summary>
    private bool IsPersonChoosing => _state.GetCurrentPlayer().GetPlayerComponent() is { Type: PlayerType.Human } && _visualBattleQuery.IsUnitBeingChosen();

    /// <summary>
    /// Whether the next action has to wait until the view is up to date. A player can only stop actions that have not happened yet, so the computer must not be ahead of what he sees.
    /// </summary>
    private bool IsAhead(object? step) => step is ComputerStep.Decided && IsPlayingForPerson && !IsUpToDate;
}
