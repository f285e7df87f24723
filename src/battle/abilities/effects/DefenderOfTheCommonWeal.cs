namespace KalnBattle;

/// <param name="isDrone">Whether the effect belongs to a drone, which helps the units that its master does not reach.</param>
public sealed class DefenderOfTheCommonWeal_ExtraDmgEffect(bool isDrone) : BonusEffect(TriggeredAbilityType.DefenderOfTheCommonWeal)
{
    public override int Priority => isDrone ? 0 : 100;

    protected override TargetsSelector Targets =>
        DefenderOfTheCommonWealAbility.GetBaseBuffTargetSelector(DSL, isDrone, EffectType.DefenderOfTheCommonWeal_ExtraDmg);

    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar);
}

/// <summary>Gives a chance of extra hits in ranged attacks. The chance grows with the turns of the unit that added the effect, or of a drone's master.</summary>
/// <param name="isDrone">Whether the effect belongs to a drone, which helps the units that its master does not reach.</param>
public sealed class DefenderOfTheCommonWeal_ExtraHitsEffect(bool isDrone) : BonusEffect(TriggeredAbilityType.DefenderOfTheCommonWeal)
{
    public override int Priority => isDrone ? 0 : 100;

    protected override TargetsSelector Targets => DSL.UnitsFromFaction(
        DefenderOfTheCommonWealAbility.GetBaseBuffTargetSelector(DSL, isDrone, EffectType.DefenderOfTheCommonWeal_ExtraHits), UnitFaction.Vuo);

    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), OwnerAttacksFromAfar & DSL.Maybe(GetCurrentExtraHitChance(DSL.Effect)));

    private IAmountFormula GetCurrentExtraHitChance(TargetsSelector effect) =>
        DSL.Min(DSL.OneHundred, DSL.Multiply(Constant(Const.chance), DSL.UnitTurnsStarted(GetTurnsUnitSelector(effect))));

    private TargetsSelector GetTurnsUnitSelector(TargetsSelector effect) =>
        DefenderOfTheCommonWealAbility.GetTurnsUnitSelector(DSL, DSL.EffectSource(effect));
}
