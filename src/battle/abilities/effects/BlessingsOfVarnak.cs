namespace KalnBattle;

/// <summary>The more the units have killed in melee, the harder it hits and the less the mind harms it.</summary>
public sealed class BlessingsOfVarnak_ModifiersEffect() : BonusEffect(TriggeredAbilityType.BlessingsOfVarnak)
{
    protected override EffectBonus? AttackDamage =>
        PercentMore(DSL.Multiply(Constant(Const.extraDmgPct), ScaledReductionBasedOnKilledInMelee(Config, DSL)), OwnerAttacks, by: DSL.Caster);

    protected override EffectBonus? DefenceDamage => PercentLess(
        DSL.Multiply(Constant(Const.dmgPctReduction), ScaledReductionBasedOnKilledInMelee(Config, DSL)),
        OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic), by: DSL.Caster);

    /// <summary>How many times the percentages count.</summary>
    public static IAmountFormula ScaledReductionBasedOnKilledInMelee(AbilityConfiguration config, DSLFactory dsl) => dsl.Min(
        dsl.UnitsDefeatedIn(dsl.AllAliveUnits() + dsl.AllDeadUnits(), melee: true), dsl.Direct(config.GetNumberConstant(Const.nrOfHeroes)));
}
