/*
 * Builds two groups of hits from two sets of configured values, runs them as one attack and sets
 * the caster's health afterwards, all in one atomic group.
 */
namespace KalnBattle;

/// <summary>Strikes twice, and then sets the caster's health to the configured value.</summary>
public sealed class UlcrathAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public DamageProfileType? GetAttack1DamageProfile() => Config.GetDamageProfile();
    public DamageProfileType? GetAttack2DamageProfile() => Config.GetDamageProfile2();
    public int GetAttack1Hits() => GetHits();
    public int GetAttack2Hits() => GetHits2();
    /// <summary>
    /// Gives the average, while the attack itself is built with the full MinMaxDamage formula.
    /// </summary>
    public IAmountFormula GetAttack1Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula GetAttack2Damage(AbilityState abilityState) => MinMaxDamage2Average(abilityState);
    public IAmountFormula GetResultHP(AbilityState abilityState) => Variable(Var.hp, abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var first = GetHitGroup(MinMaxDamage(abilityState), GetAttack1DamageProfile(), GetAttack1Hits());
        var second = GetHitGroup(MinMaxDamage2(abilityState), GetAttack2DamageProfile(), GetAttack2Hits());
        ExecuteAtomic(
            DSL.Attack(DSL.Group(first, DSL.None(), GroupType.Ability_Attack) & DSL.Group(second, DSL.None(), GroupType.Ability_Attack))
            & GetSetHealthBehaviour(GetResultHP(abilityState)),
            entities, GroupType.Ulcrath_AtomicGroup);
    }

    /// <summary>
    /// Without a profile the group stays empty, so a missing second profile leaves a single strike.
    /// The weapon is announced before its damage.
    /// </summary>
    private AbilityBehaviour GetHitGroup(IAmountFormula damage, DamageProfileType? profile, int hits) => profile == null
        ? DSL.Nothing()
        : DSL.InformWeapon(profile, isMelee: true)
            & DSL.AttackDamage(DSL.Caster, DSL.Target, damage, DSL.Direct(profile), DSL.Direct(hits), AbilityType);

    /// <summary>
    /// A caster without health left is skipped, so the value can't bring it back. The maximum is
    /// raised first when it is too low: with hp 500 and a maximum of 400 both become 500, while
    /// with hp 300 the maximum stays at 400.
    /// </summary>
    private AbilityBehaviour GetSetHealthBehaviour(IAmountFormula hp) => DSL.If(
        DSL.StatAmount(DSL.Owner, StatType.Health),
        DSL.If(
            DSL.AmountIsGreater(hp, DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum)),
            DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Maximum), ChangeStatMode.Set, hp))
        & DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Set, hp));
}
