using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Decides which recorded actions of a match count, and carries them out in a battle. The players' games and the match service use the same rules, so that their battles come to the same end.
/// </summary>
/// <param name="isPlayedHere">Whether somebody plays in this battle, so that it has already executed his actions. Otherwise it only follows the record.</param>
public sealed class SynchronousRules(KalnRunner runner, SyncPvpConfiguration configuration, bool isPlayedHere, IKalnLogger logger)
{
    private readonly IMatchState _state = runner.Match.GetState();
    private readonly IMessageInputInterceptor[] _interceptors = [new PlayerRightsInterceptor(runner.Match.GetState(), logger), new InputInterceptor(runner.Match.GetState(), runner.InternalBattleQuery)];

    /// <summary>Whether a turn has ended and the next one waits for the service.</summary>
    public bool IsWaitingForTurn => _state.IsMatchRunning() && _state.GetMatchTurn().CurrentTurnStage is TurnStage.Change;

    /// <summary>Whether the computer has its turn, such as with an army of its own. All recorded actions come after it.</summary>
    public bool IsTurnOfComputer => _state.IsMatchRunning() && !IsWaitingForTurn && _state.GetCurrentPlayer().GetPlayerComponent() is { Type: PlayerType.AI };

    /// <summary>
    /// Whether the battle has already ended the turn that the action ends, because its last unit has acted. The service may have ended the turn just then, too.
    /// </summary>
    public bool IsDone(GameActionData action) => action.gameMessage is EndTurnMessage && (action.skipGameAction || IsByService(action)) && IsWaitingForTurn;

    /// <summary>
    /// Whether the sender may do this. Players may act in their own turn, and the service begins turns and ends those that take too long. Anything else is an attempt to cheat, or the battles on the two devices differ.
    /// </summary>
    public bool IsAllowed(GameActionData action)
    {
        if (!_state.IsMatchRunning() || GetPlayer(action.userId) is not { } player) return false;
        if (action.gameMessage is StartTurnMessage) return action.responseData != null && IsByService(action) && IsWaitingForTurn;
        if (IsDone(action)) return true;
        if (IsWaitingForTurn) return false;
        // The service ends the turn of whoever acts, though it may not know that the other one has no units left.
        if (IsByService(action)) return action.gameMessage is EndTurnMessage;
        if (_state.GetCurrentPlayerId() != player) return false;
        // Whoever says that his turn has ended by itself ends it, even if units could still act. Otherwise the service would begin a turn that never comes.
        if (action.skipGameAction) return action.gameMessage is EndTurnMessage;
        if (isPlayedHere && IsMyTurn || !GameActionData.IsOfPlayer(action.gameMessage) || IsForced(action.gameMessage)) return false;

        runner.InvalidateCaches();
        if (_interceptors.Any(rule => rule.Intercept(GetMessage(action), _state))) return false;
        MessageValidator validator = new(_state, runner.InternalBattleQuery);
        validator.Listen(action.gameMessage, _state, player);
        foreach (var finding in validator.GetInvalidMessages()) logger.Log($"Invalid action: {finding}", LogTopic.SyncPvp, LogLevel.Warning);
        return validator.GetInvalidMessages().Count == 0;
    }

    public void Apply(GameActionData action) => runner.Apply(GetMessage(action));

    /// <summary>In each battle one of the two counts as the player on this device, whose messages come as they are.</summary>
    private IInputMessage GetMessage(GameActionData action) =>
        IsMyTurn && action.gameMessage is not StartTurnMessage ? action.gameMessage : new ExternalPlayerMessage(action.gameMessage);

    /// <summary>Whether it is the turn of the player who counts as the one on this device.</summary>
    public bool IsMyTurn => _state.GetCurrentPlayerId() == configuration.Me.PlayerId;

    private PlayerId? GetPlayer(string userId) =>
        userId == configuration.Player1.UserId ? configuration.Player1.PlayerId : userId == configuration.Player2.UserId ? configuration.Player2.PlayerId : null;

    private static bool IsByService(GameActionData action) => string.IsNullOrEmpty(action.hash);

    /// <summary>Whether no game sends the message: it leaves out the flags, which each battle calculates itself, or has a negative id. Ids are indexes of a list, so that would cause an exception.</summary>
    private static bool IsForced(IInputMessage? message) => message switch
    {
        MoveUnitMessage move => move.SkipFlags || move.UnitId < 0,
        ActiveAbilityMessage ability => ability.SkipFlags || ability.CasterId < 0 || ability.TargetId < 0,
        FinishUnitTurnMessage finish => finish.UnitId < 0,
        _ => false,
    };
}
