/*
 * Answers true to reject an ActiveAbilityMessage whose caster is missing, spent or finished with
 * its turn, or whose target is invalid; other messages pass.
 */
namespace KalnBattle;

/// <summary>Rejects abilities that can no longer be used.</summary>
public class InputInterceptor(IMatchState state, IBattleQuery query) : IMessageInputInterceptor
{
    public bool Intercept(IInputMessage message, IMatchState _)
    {
        // Unwraps AI containers to any depth, because the checks need the innermost message.
        var inner = message;
        while (inner is AiContainerMessage { Message: { } contained }) inner = contained;
        if (inner is not ActiveAbilityMessage ability) return false;
        if (state.Get(ability.CasterId) is not { } caster) return true;
        return caster.HasFlag(UnitFlag.ActiveAbilityUsed)
            || query.GetInvalidTargetReason(
                caster, caster.GetUnitPosition(state), state.Get(ability.TargetId), ability.ActiveAbilityType).Type != TargetingRule.None
            || caster.HasFlag(UnitFlag.TurnFinished);
    }
}
