namespace KalnBattle;

/// <summary>Damage that would be an overkill of a friend also hits the owner. Damage from this ability is excluded: several owners would pass it on to each other without end.</summary>
public sealed class IntegratedCircuitsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false) & DSL.IsDamageEventOverkilledTarget() & DSL.AreFriends(DSL.Owner, DSL.Target)
        & !DSL.OwnerIsTarget & !DSL.TriggeringAbilityIs(TriggeredAbilityType.IntegratedCircuits);

    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, DSL.Direct(entities.InitialDamage!.Value), TriggeredAbilityType.IntegratedCircuits)
        & DSL.Inform(TagKey.Custom_Unit_Id, DSL.Target);
}
