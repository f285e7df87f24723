namespace KalnBattle;

/// <summary>Raises the owner's maximum damage when an enemy takes psychic damage for the first time in a turn.</summary>
public sealed class RealityUnboundExtraMaxDamageAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.FinalDamage)
        & DSL.HasTakenDamageOfDamageProfileThisTurnAmountOfTimes(DSL.Target, DamageProfileType.Psychic, times: 1, UnitSelectionType.OnlyTargetable)
        & DSL.AreEnemies(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.Owner, EffectType.RealityUnbound_ExtraMaxDamage, StatType.ExtraMaxDamage, Variable(Var.extraMaxDmg, abilityState), turns: 1);
}
