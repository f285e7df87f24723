/*
 * The owner's critical hits with attack damage put fire on the caster's tile, while a second
 * ability gives the owner a critical damage modifier taken from the extraDmg variable.
 */
namespace KalnBattle;

/// <summary>A critical hit sets the owner's own tile on fire.</summary>
public sealed class MegaShooterMisfireAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsActor & DSL.AttackDamageIsCritical();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.CasterTile);
}

public sealed class MegaShooterMisfireAbility_AddEffect() : OwnerStatEffect(EffectType.MegaShooterMisfire_ExtraDmg, StatType.CriticalDamage, Var.extraDmg);
