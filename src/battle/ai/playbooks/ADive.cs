
namespace KalnBattle.AI;

/// <summary>Uses the dive only when it hits at least two units.</summary>
public abstract class ADivePlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : DiveAttackAbilityBase
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargetUnitsSelector().SelectUniqueUnits(context).Count - 1, minUtility: 1);
}
