using System.Collections;
using System.Diagnostics;
using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace KalnClient;

// The computer's turns: thought out in slices between frames, so that the battle goes on meanwhile
public sealed partial class KalnGameViews
{
    /// <summary>None while no turn of the computer is under way.</summary>
    private IEnumerator? _computerTurn;

    /// <summary>Thinks the whole turn at once.</summary>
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

    /// <summary>One slice a frame. Paused frames wait. Who takes command back leads all who have not begun to act, and after a choice all is thought out anew.</summary>
    private IEnumerator RunComputerActionsForCurrentPlayerSequentially()
    {
        var player = CurrentPlayerEntityId;
        var isPersons = _humanPlayerEntityIds.Contains(player);
        while (!isPersons || IsPlayerAiControlled(player) && !IsPersonChoosing)
        {
            if (!IsPaused && !ThinkOneSlice()) break;
            yield return null;
        }
        _computerTurn = null;
        if (!isPersons) yield break;
        // Nobody who was done under the computer has turned grey, and a touch gave colour back to those before.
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

    /// <summary>Thinking the same again would fail again, so that the turn passes on.</summary>
    private void GiveUpComputerTurn(EntityId player, Exception e)
    {
        HandleException(e);
        _logger.Log(
            "The computer's turn failed: " + e.Message, LogTopic.AI, LogLevel.Error, StackDict.New("player", player.ToString(), "exception", e.ToString()));
        if (_state.IsMatchRunning() && _state.GetCurrentPlayerEntityId() == player) _runner.Apply(new EndTurnMessage());
    }

    /// <summary>Each advance takes as many steps as fit into a frame, and at least one.</summary>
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

    /// <summary>Who comes for the fallen is no matter for the computer, which could only end the turn over the offers.</summary>
    private bool IsPersonChoosing => _state.GetCurrentPlayer().GetPlayerComponent() is { Type: PlayerType.Human } && _visualBattleQuery.IsUnitBeingChosen();

    /// <summary>A person can only take back what has not been done, so nothing is done before all until then was seen.</summary>
    private bool IsAhead(object? step) => step is ComputerStep.Decided && IsPlayingForPerson && !IsUpToDate;
}
