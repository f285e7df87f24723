namespace KalnBattle;

/// <summary>Also hits the target's friends next to it. All are hit more often when the caster has not moved.</summary>
public sealed class RenskethAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public new IAmountFormula GetHits() => GetHitFormula(DSL, Constant(Const.nrOfHits), Constant(Const.extraHit));
    public IAmountFormula GetInitialDamageAmount(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula GetSurroundingDamageAmount(AbilityState abilityState) => MinMaxDamage2Average(abilityState);

    public TargetsSelector GetSurroundingUnits() =>
        DSL.SurroundingUnits(DSL.CasterTiles, Constant(Const.range), unique: true, includeCenter: false)
        & DSL.Enemies(DSL.Caster, DSL.AdjacentFriends(DSL.Target, unique: true));

    /// <summary>A caster that has not moved hits more often.</summary>
    public static IAmountFormula GetHitFormula(DSLFactory dsl, IAmountFormula normalHits, IAmountFormula extraHits) =>
        dsl.If(dsl.HasFlag(dsl.Caster, UnitFlag.Moved), normalHits, dsl.Sum(normalHits, extraHits));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState), GetHits(), DamageProfileType.HeavyRound)
        & Strike(GetSurroundingUnits(), MinMaxDamage2(abilityState), GetHits(), DamageProfileType.HeavyRound),
        entities, GroupType.Ability_AtomicGroup);
}
