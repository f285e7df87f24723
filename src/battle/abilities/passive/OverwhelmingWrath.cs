/*
 * Takes the pending mark off the caster and attacks. The mark sits on the caster itself, so the
 * targets come from adjacency, not from the mark.
 */
namespace KalnBattle;

public sealed class OverwhelmingWrath_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Caster, EffectType.OverwhelmingWrath_PendingTarget)
        & DSL.AttackWithAttackDamage(
            DSL.Caster, DSL.AdjacentEnemies(DSL.Caster, unique: true), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing),
            GetHits(), ActiveAbilityType.OverwhelmingWrath);
}
