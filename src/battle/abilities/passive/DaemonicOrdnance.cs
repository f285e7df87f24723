namespace KalnBattle;

// The extra chance of critical hits that a machine gains with every use of its weapon. It is lost after a certain number of critical hits in one turn.

public sealed class DaemonicOrdnance_AddCritChance : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.DaemonicOrdnance_ExtraCritChance, StatType.CriticalChance, DSL.Zero);
}

public sealed class DaemonicOrdnance_RemoveCritChance : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitPostAbility) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.AmountIsEqualOrGreater(DSL.CriticalHitsThisTurn(DSL.Owner), DSL.Direct(GetHits2())),
        DSL.RemoveEffect(DSL.Owner, EffectType.DaemonicOrdnance_ExtraCritChance));
}
