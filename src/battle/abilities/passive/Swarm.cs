namespace KalnBattle;

/// <summary>Lowers the number of the owner's hits by one for each lost member of the squad. At least one hit remains.</summary>
public sealed class SwarmAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        ((DSL.On(EventTriggerType.UnitRepaired) | DSL.On(EventTriggerType.UnitHealed) | DSL.On(EventTriggerType.UnitRevived)
            | DSL.On(EventTriggerType.UnitMemberDeath, ownerNeedsToBeAlive: false)) & DSL.OwnerIsTarget)
        | DSL.OnOwnerAbilityInit;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var lost = DSL.Min(
            DSL.Subtract(DSL.StatAmount(DSL.Owner, StatType.NumberOfMembers, StatPart.Initial), DSL.One),
            DSL.StatAmount(DSL.Owner, StatType.NumberOfMembers, StatPart.Missing));
        return DSL.AddOrUpdateStaticStatModifierEffect(DSL.Owner, EffectType.Swarm_HitReduction, StatType.ExtraHits, DSL.Negative(lost));
    }
}
