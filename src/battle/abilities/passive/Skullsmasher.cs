/*
 * Links a kill to later stuns through an effect on the owner: the first ability adds it, and the
 * second looks for it on an attack before it stuns the target.
 */
namespace KalnBattle;

/// <summary>After a kill, the owner's attacks stun their targets.</summary>
public sealed class Skullsmasher_ActivateStunAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Overkills count as kills, but steppable deaths and the destruction of objects do not, so
    /// breaking an obstacle gives no stun.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.HasTrait(DSL.Target, UnitTrait.Object) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Skullsmasher_StunEffect);
}

public sealed class Skullsmasher_TriggerStunAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsActor & DSL.HasEffect(DSL.Owner, EffectType.Skullsmasher_StunEffect);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, DSL.Target);
}

public sealed class Skullsmasher_DamageEffectAbility() : OwnerEffect(EffectType.Skullsmasher_ExtraDamage);
