
namespace KalnBattle.AI;

/// <summary>Prefers targets that have summoned units of their own, and targets that could attack at once.</summary>
public sealed class AttemptedPossessionPlaybook() : Playbook<AttemptedPossessionAbility>(ActiveAbilityType.AttemptedPossession)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => 1 + (context.Target.GetChildrenUnits(State).Count > 0 ? 1 : 0)
            + (GetEligibleTargetsForNormalAttack(context.Target, context.TargetPosition).Count > 0 ? 1 : 0),
        minUtility: 1);
}
