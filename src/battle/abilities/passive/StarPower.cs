namespace KalnBattle;

/// <summary>A turn of rest makes the owner stronger.</summary>
public sealed class StarPowerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.ActiveAbilityUsed)
        & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.StarPower_Effect, AbilityStateReference, DSL.Owner);
}
