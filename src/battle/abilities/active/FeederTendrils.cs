/*
 * Chooses the course of a normal attack by its weapon: a charge with a melee weapon gets its own
 * sequence, and other attacks go to ExecuteWithWeapon.
 */
namespace KalnBattle;

/// <summary>When the caster charges, it heals itself and pins the target before it attacks.</summary>
public sealed class FeederTendrils_NormalAttackAbility : Brem_NormalAttackAbility
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Without a weapon nothing is executed, not even the healing.
        if (FindAttackWeapon(entities) is not { } weapon) return;
        if (!weapon.IsMelee || !DSL.IsCharging(DSL.Owner, DSL.Target).ShouldTrigger(entities, EventTriggerType.Custom))
        {
            ExecuteWithWeapon(abilityState, entities, weapon);
            return;
        }
        // The charge is put together from single steps so that healing and pinning fit in between
        // the weapon information and the attack. The triggered abilities come last, after the
        // attack.
        ExecuteInformWeapon(weapon, entities, useSpecial: true);
        ExecuteAtomic(
            DSL.Heal(DSL.Owner, DSL.Owner, DSL.ConfigVar(Var.hpToHeal, abilityState, Config)) +
            DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target),
            entities, GroupType.Ability_AtomicGroup);
        ExecuteNormalAttack(abilityState, entities, weapon);
        ExecuteTriggerAbilities(entities, weapon);
    }
}
