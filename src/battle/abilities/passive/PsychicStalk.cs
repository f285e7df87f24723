/*
 * Sets tiles alight through an event trigger and grants lasting effects through a separate ability
 * with no trigger of its own. The trigger joins its conditions with &, so a melee attack or
 * another unit's attack starts no fire.
 */
namespace KalnBattle;

/// <summary>The owner's ranged attacks set the target's tiles on fire.</summary>
public sealed class PsychicStalk_ApplyFireTileAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnNormalAttackOrSmite() & DSL.OwnerIsCaster & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.TargetTiles);
}

public sealed class PsychicStalk_ExtraAttackDamageAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.PsychicStalk_ExtraAttackDamage) + AddToOwner(EffectType.PsychicStalk_VisualEffect);
}
