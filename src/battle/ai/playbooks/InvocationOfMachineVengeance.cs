/*
 * Gives all targets from one position the same utility: 2 after a move, 1 from where the caster
 * stands now. Both meet the minimum, so a move is preferred but not required.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to use the ability after a move.</summary>
public sealed class InvocationOfMachineVengeancePlaybook()
    : Playbook<InvocationOfMachineVengeanceAbility>(ActiveAbilityType.InvocationOfMachineVengeance)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        Fix64 utility = casterPosition != caster.GetUnitPosition(State) ? 2 : 1;
        return ScoreTargets(caster, casterPosition, _ => utility, minUtility: 1, fromWholePosition: true);
    }
}
