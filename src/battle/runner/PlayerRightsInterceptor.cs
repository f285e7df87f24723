/*
 * Filters messages by sender and by ownership. Intercept collects a reason from JudgeOrder, and
 * for external messages first from JudgeExternal; a null reason lets the message pass, any other
 * is logged and rejects it.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Rejects messages that a player has no right to send: commands to units of another player, and messages from another device that are no moves of the player there.</summary>
public sealed class PlayerRightsInterceptor(IMatchState state, IKalnLogger logger) : IMessageInputInterceptor
{
    public bool Intercept(IInputMessage message, IMatchState _)
    {
        // The external check comes first, so its reason wins when both would object.
        var reason = message is ExternalPlayerMessage { Message: var inner } ? JudgeExternal(inner) ?? JudgeOrder(inner) : JudgeOrder(message);
        if (reason == null) return false;
        logger.Log($"Message rejected: {reason}", LogTopic.BattleLogic, LogLevel.Warning, StackDict.New("message", message.ToString()));
        return true;
    }

    private IInvalidMessageReason? JudgeOrder(IInputMessage? message)
    {
        EntityId? unitId = message switch
        {
            MoveUnitMessage move => move.UnitId,
            ActiveAbilityMessage ability => ability.CasterId,
            FinishUnitTurnMessage finish => finish.UnitId,
            _ => null,
        };
        // Messages that order no unit, and orders outside a running match, are not judged here.
        if (unitId is not { } id || !state.IsMatchRunning()) return null;
        if (state.Get(id) is not { } unit) return new UnitDoesNotExistInvalidMessageReason(id, "unit");
        if (unit.GetCurrentOwnerEntityId() == state.GetCurrentPlayerEntityId()) return null;
        return new UnitOfInactivePlayerInvalidMessageReason(unit, "unit", state.GetCurrentPlayerId() ?? default);
    }

    private IInvalidMessageReason? JudgeExternal(IInputMessage? message)
    {
        // This is a list of what is allowed: a new message type is rejected from other devices
        // until it gets a case. Null content and a nested external message also end in the default
        // branch.
        switch (message)
        {
            case AddUnitMessage or AddMachineMessage or StartBattleMessage or StartTurnMessage:
                return null;
            case SurrenderMessage surrender:
                // Another device may not surrender for a player who is human on this one.
                return IsHere(state.Get(surrender.PlayerId)) ? new CheatInvalidMessageReason() : null;
            // Only forced actions leave out the flags, and each device calculates these itself.
            case MoveUnitMessage { SkipFlags: true } or ActiveAbilityMessage { SkipFlags: true }:
                return new CheatInvalidMessageReason();
            case MoveUnitMessage or ActiveAbilityMessage or FinishUnitTurnMessage or PickUnitMessage or RerollDraftOptionMessage or SkipToNextWaveMessage
                or EndTurnMessage:
                var player = state.IsMatchRunning() ? state.GetCurrentPlayer() : null;
                // Commands for the turn of a player on this device can't come from elsewhere.
                // Without a running match the player is null and nothing is rejected at this
                // point.
                return IsHere(player) ? new SkipEnemyTurnInvalidMessageReason(player.GetPlayerComponent()!.PlayerId) : null;
            default:
                return new CheatInvalidMessageReason();
        }
    }

    /// <summary>
    /// HumanAI counts as present just like Human; a missing player does not.
    /// </summary>
    private static bool IsHere(IEntity? player) => player.GetPlayerComponent() is { Type: PlayerType.Human or PlayerType.HumanAI };
}
