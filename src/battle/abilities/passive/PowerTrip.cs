namespace KalnBattle;

/// <summary>Follows a normal attack at full health: lowers the target's armour, and costs the owner health.</summary>
public sealed class PowerTrip_OnAttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(
            DSL.IsAlive(DSL.Target) & DSL.AmountIsGreaterThanZero(DSL.StatAmount(DSL.Target, StatType.FixedArmor, StatPart.Initial)),
            DSL.AddStaticStatModifierEffect(
                DSL.Target, EffectType.PowerTrip_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction, abilityState))))
        & DSL.If(
            DSL.IsAlive(DSL.Caster),
            DSL.ChangeStat(
                DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove,
                DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Maximum), Constant(Const.hpPct))));
}

/// <summary>The full health effect runs the whole ability with a custom event, which this part has to ignore.</summary>
public sealed class PowerTrip_InitAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom
            ? DSL.Nothing()
            : AddToOwner(EffectType.PowerTrip_IgnoreArmor) & AddToOwner(EffectType.PowerTrip_FullHealth);
}
