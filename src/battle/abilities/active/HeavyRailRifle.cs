/*
 * Deals no damage itself, but leaves one effect on the target and a matching one on the caster for
 * the later shot. Both are needed, as one marks whom and the other who.
 */
namespace KalnBattle;

/// <summary>Aims at a unit or machine. The shot follows later.</summary>
public sealed class HeavyRailRifleAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile | TargetingRule.TargetIsActor | TargetingRule.CasterHas2TurnsLeft),
    AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.HeavyRailRifle_PendingTarget, DSL.Target) & AddEffect(EffectType.HeavyRailRifle_PendingAttack, DSL.Caster), entities);
}
