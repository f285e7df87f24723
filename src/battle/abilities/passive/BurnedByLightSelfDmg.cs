namespace KalnBattle;

/// <summary>The owner loses half its initial health at the start of each turn, unless it stands in darkness.</summary>
public sealed class BurnedByLightSelfDmgAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & !DSL.HasEffect(DSL.Tiles(DSL.Owner), EffectType.Darkness);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.DirectDamage(
        DSL.Owner, DSL.Owner, DSL.Half(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial), RoundingRule.Ceil), AbilityType);
}
