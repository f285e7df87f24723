namespace KalnBattle;

/// <summary>Makes the owner stronger after each turn in which it neither moved nor used an ability.</summary>
public sealed class StarPowerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.ActiveAbilityUsed)
        & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.StarPower_Effect, AbilityStateReference, DSL.Owner);
}
