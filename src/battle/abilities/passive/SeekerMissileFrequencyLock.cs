/*
 * Fires at the target and clears the caster's aiming effect in the same behaviour. The damage is
 * booked under the active ability, not under this part.
 */
namespace KalnBattle;

public sealed class SeekerMissileFrequencyLock_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Caster, EffectType.SeekerMissileFrequencyLock_Aiming)
        & DSL.AttackWithAbilityDamage(
            DSL.Caster, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.HeavyRound), GetHits(),
            ActiveAbilityType.SeekerMissileFrequencyLock);
}
