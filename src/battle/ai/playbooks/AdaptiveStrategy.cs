using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the target with the most adjacent friends that are no heroes, which must be at least two.</summary>
public sealed class AdaptiveStrategyPlaybook() : Playbook<AdaptiveStrategyAbility>(ActiveAbilityType.AdaptiveStrategy)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var followers = DSL.Friends(DSL.Caster, DSL.UnitsWithoutTrait(DSL.AdjacentUnits(DSL.Target, unique: true), UnitTrait.Hero));
        return ScoreTargets(caster, casterPosition, context => followers.SelectAllUnits(context).Count is var count and >= 2 ? count : (Fix64?)null);
    }
}
