
/*
 * Picks one eligible target at random and gives it a fixed utility of 1, without comparing
 * targets.
 */
namespace KalnBattle.AI;

public sealed class RandomAttackPlaybook() : Playbook<RandomAttackAbility>(ActiveAbilityType.RandomAttack)
{
    protected override bool ShouldEvaluateTarget(IEntity target) => true;

    /// <summary>
    /// When nobody is eligible the random pick yields no unit, and the empty bucket means that no
    /// action is proposed.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        DSL.PickRandomly(DSL.Entities(GetEligibleTargetsEntities(caster, casterPosition.MainTile)), 1).SelectUnit() is { } target
            ? GenerateBucket(casterPosition, target, 1)
            : new();
}
