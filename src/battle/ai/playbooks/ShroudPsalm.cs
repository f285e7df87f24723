using KalnCore;

namespace KalnBattle.AI;

/// <summary>Considers the ability half of the time, and prefers to use it after a move.</summary>
public sealed class ShroudPsalmPlaybook() : Playbook<ShroudPsalmAbility>(ActiveAbilityType.ShroudPsalm)
{
    protected override Fix64 GetUseProbability(IEntity unit) => Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        Fix64 utility = casterPosition != caster.GetUnitPosition(State) ? 2 : 1;
        return ScoreTargets(caster, casterPosition, _ => utility, minUtility: 1, fromWholePosition: true);
    }
}
