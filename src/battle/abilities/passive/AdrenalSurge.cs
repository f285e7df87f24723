/*
 * Reacts just before a death that the owner causes, overkill included and steppable units
 * excluded, and adds the extraCritChance variable to the owner's critical chance.
 */
namespace KalnBattle;

/// <summary>Each kill raises the owner's chance of critical hits.</summary>
public sealed class AdrenalSurgeAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.AdrenalSurge, StatType.CriticalChance, Variable(Var.extraCritChance, abilityState));
}
