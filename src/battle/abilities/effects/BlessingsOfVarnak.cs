namespace KalnBattle;

/// <summary>Gives more damage, and protects from psychic damage. Both grow with the number of units defeated in melee.</summary>
public sealed class BlessingsOfVarnak_ModifiersEffect() : BonusEffect(TriggeredAbilityType.BlessingsOfVarnak)
{
    protected override EffectBonus? AttackDamage =>
        PercentMore(DSL.Multiply(Constant(Const.extraDmgPct), ScaledReductionBasedOnKilledInMelee(Config, DSL)), OwnerAttacks, by: DSL.Caster);

    protected override EffectBonus? DefenceDamage => PercentLess(
        DSL.Multiply(Constant(Const.dmgPctReduction), ScaledReductionBasedOnKilledInMelee(Config, DSL)),
        OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic), by: DSL.Caster);

    /// <summary>The factor for the configured percentages: the number of units defeated in melee, up to a limit.</summary>
    public static IAmountFormula ScaledReductionBasedOnKilledInMelee(AbilityConfiguration config, DSLFactory dsl) => dsl.Min(
        dsl.UnitsDefeatedIn(dsl.AllAliveUnits() + dsl.AllDeadUnits(), melee: true), dsl.Direct(config.GetNumberConstant(Const.nrOfHeroes)));
}
