using KalnMeta;

namespace KalnClient;

/// <summary>The start that the player has requested.</summary>
public readonly record struct StartMatchData(ContinueStartMatchDelegate StartMatch);

/// <summary>A state in loading a battle, which depends on the progress of the scene and the server. Events that a state doesn't handle have no effect.</summary>
public interface IBattleLoadingState
{
    /// <param name="result">Null for a failure without details.</param>
    void HandleOnBattleLoadingGameEventFinished(IStartBattleResult? result) { }
    void HandleOnBattleLoaded() { }
    void HandleOnStartButtonPressed(StartMatchData startMatchData) { }
}

// An answer can arrive during the call that asks for it. So each state asks only after it has done everything else.

public sealed class BattleLoadingState(AGameModeSource source) : IBattleLoadingState
{
    public void Enter() => source.State_BattleLoadingAndSendingGameEvent();
}

public sealed class BattleLoadingAndSendingGameEventState(AGameModeSource source) : IBattleLoadingState
{
    public void Enter() => source.SendLoadBattleGameEventIfNecessary();
    public void HandleOnBattleLoadingGameEventFinished(IStartBattleResult? result) => source.State_BattleLoadingAndFinishedGameEvent(result);
    public void HandleOnBattleLoaded() => source.State_BattleLoadedAndSendingGameEvent();
}

public sealed class BattleLoadingAndFinishedGameEventState(AGameModeSource source, IStartBattleResult? startBattleResult) : IBattleLoadingState
{
    public void HandleOnBattleLoaded() => source.State_BattleLoadedAndFinishedGameEventState(startBattleResult);
}

public sealed class BattleLoadedAndSendingGameEventState(AGameModeSource source) : IBattleLoadingState
{
    public void Enter()
    {
        source.SetDeploymentHudLoading(false);
        source.HandleBattleLoadedWhileLoadBattleGameEventUnfinished();
        source.SendLoadBattleGameEventIfNecessary();
    }

    public void HandleOnBattleLoadingGameEventFinished(IStartBattleResult? result) => source.State_BattleLoadedAndFinishedGameEventState(result);
    public void HandleOnStartButtonPressed(StartMatchData startMatchData) => source.State_BattleLoadedAndSendingGameEventWithSpinningButton(startMatchData);
}

public sealed class BattleLoadedAndSendingGameEventWithSpinningButtonState(AGameModeSource source, StartMatchData startMatchData) : IBattleLoadingState
{
    public void Enter()
    {
        source.SetDeploymentHudLoading(true);
        source.HandleBattleLoadedWhileLoadBattleGameEventUnfinished();
        source.SendLoadBattleGameEventIfNecessary();
    }

    public void HandleOnBattleLoadingGameEventFinished(IStartBattleResult? result)
    {
        if (result is StartBattleSuccessResult) source.State_BattleRunning(startMatchData);
        else source.State_BattleLoadedAndFinishedGameEventState(result);
    }
}

public sealed class BattleLoadedAndFinishedGameEventState(AGameModeSource source) : IBattleLoadingState
{
    private bool _gameEventWasSuccessful;

    public void Enter(IStartBattleResult? result)
    {
        source.SetDeploymentHudLoading(false);
        source.HideLeavePopup();
        source.HandleBattleLoadedAndLoadBattleGameEventFinished();
        _gameEventWasSuccessful = result is StartBattleSuccessResult;
        if (result is StartBattleErrorResult error) source.HandleLoadBattleGameEventError(error);
    }

    /// <summary>Asks the server once more after a failure.</summary>
    public void HandleOnStartButtonPressed(StartMatchData startMatchData)
    {
        if (_gameEventWasSuccessful) source.State_BattleRunning(startMatchData);
        else source.State_BattleLoadedAndSendingGameEventWithSpinningButton(startMatchData);
    }
}

public sealed class BattleRunningState(AGameModeSource source) : IBattleLoadingState
{
    public void Enter(StartMatchData startMatchData)
    {
        // The popup is hidden first, because an immediate refusal would be shown in the same place.
        source.HideLeavePopup();
        source.HandleBattleLoadedAndLoadBattleGameEventFinished();
        source.StartMatch(startMatchData);
        source.SetDeploymentHudLoading(false);
    }
}

/// <summary>The player has left, so all later events are ignored.</summary>
public sealed class BattleAbortedState : IBattleLoadingState;
