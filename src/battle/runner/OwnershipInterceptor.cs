/*
 * Guards a running match against unit orders out of turn. Intercept extracts the ordered unit,
 * compares its current owner with the current player, and returns true after logging a warning if
 * they differ or the unit is missing. Messages without such a unit pass.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Rejects orders to units that do not belong to the player whose turn it is, wherever the orders come from.</summary>
public sealed class OwnershipInterceptor(IMatchState state, IKalnLogger logger) : IMessageInputInterceptor
{
    public bool Intercept(IInputMessage message, IMatchState _)
    {
        if (!state.IsMatchRunning() || GetUnitId(message) is not { } unitId) return false;
        var unit = state.Get(unitId);
        if (unit != null && unit.GetCurrentOwnerEntityId() == state.GetCurrentPlayerEntityId()) return false;
        IInvalidMessageReason reason = unit == null
            ? new UnitDoesNotExistInvalidMessageReason(unitId, "unit")
            : new UnitOfInactivePlayerInvalidMessageReason(unit, "unit", state.GetCurrentPlayerId() ?? default);
        logger.Log($"Message rejected: {reason}", LogTopic.BattleLogic, LogLevel.Warning, StackDict.New("message", message.ToString()));
        return true;
    }

    /// <summary>
    /// External messages are unwrapped recursively, so an order is judged by its content; null
    /// content gives null and passes.
    /// </summary>
    static EntityId? GetUnitId(IInputMessage? message) => message switch
    {
        ExternalPlayerMessage external => GetUnitId(external.Message),
        MoveUnitMessage move => move.UnitId,
        ActiveAbilityMessage ability => ability.CasterId,
        FinishUnitTurnMessage finish => finish.UnitId,
        _ => null,
    };
}
