/*
 * Builds one behaviour that attacks first and then displaces the target to a free tile next to the
 * caster.
 */
namespace KalnBattle;

/// <summary>Pulls the target to the caster.</summary>
public sealed class TongueStrikeAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Sorting by distance to the target picks the nearest free tile. With no free tile the
        // selection is empty, and the count check below then leaves out the pull.
        var landing = DSL.First(DSL.SortByDistance(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.CasterTile)), DSL.Target), 1);
        return DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), ActiveAbilityType.TongueStrike)
            & DSL.If(
                DSL.IsInRange(DSL.Caster, DSL.Target, DSL.StatAmount(DSL.Caster, StatType.Range)) & DSL.AmountIsEqualOrGreater(landing, DSL.One),
                DSL.DisplaceUnit(DSL.Caster, DSL.Alive(DSL.Target), landing, knockbackDamage: true));
    }
}
