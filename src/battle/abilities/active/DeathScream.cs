/*
 * Runs in a fixed order: the main strike on the target, the second strike on its neighbours, and
 * last the chance to stun.
 */
namespace KalnBattle;

/// <summary>Also hits the enemies next to the target, and may stun them all.</summary>
public sealed class DeathScreamAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.IfRangedCaster,
        TargetingRule.TargetIsEnemy | TargetingRule.CasterHasCompletedOneTurn | TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.Others)
{
    public TargetsSelector GetAdjacentTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.Target, unique: true));

    /// <summary>
    /// Maybe wraps a single effect step for the joined set, so one roll decides for the target and
    /// its neighbours together.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Strike(DSL.Target, MinMaxDamage(abilityState))
        & SecondStrike(GetAdjacentTargets(), abilityState)
        & DSL.Maybe(
            DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Target + GetAdjacentTargets(), DSL.TurnsFromRounds(1)), Constant(Const.stunChance)),
        entities);
}
