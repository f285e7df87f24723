namespace KalnBattle;

// Single hits with attack damage that have no damage profile.

/// <summary>Counts as a regular attack.</summary>
public sealed class DevourAttackAbility : NormalAttackAbility
{
    public override AttackRangeType GetAttackRangeType() => Config.AttackRangeType;
}

/// <summary>A part of a worm's ability. It knows at how much health its victims are eaten, for the computer.</summary>
public sealed class WormAttackAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int Dmg(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public int DevourHpPct(AbilityState abilityState) => Config.GetVariableForLevel(Var.hpPct, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(Dmg(abilityState)), AbilityType);
}

/// <summary>Pulls the target to the caster.</summary>
public sealed class TongueStrikeAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var landing = DSL.First(DSL.SortByDistance(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.CasterTile)), DSL.Target), 1);
        return DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), ActiveAbilityType.TongueStrike)
            & DSL.If(
                DSL.IsInRange(DSL.Caster, DSL.Target, DSL.StatAmount(DSL.Caster, StatType.Range)) & DSL.AmountIsEqualOrGreater(landing, DSL.One),
                DSL.DisplaceUnit(DSL.Caster, DSL.Alive(DSL.Target), landing, knockbackDamage: true));
    }
}
