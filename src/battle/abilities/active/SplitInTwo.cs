/*
 * Spawns one unit on a random tile beside the caster and derives its stats from those of the
 * caster. CreateBehaviour draws the tile from FreeAdjacentTiles, and the local FromCaster turns
 * each pair of stat parts into an override.
 */
namespace KalnBattle;

/// <summary>Spawns a second half of the caster, with the health and armour that the caster has lost.</summary>
public sealed class SplitInTwoAbility() : ADeprecatedActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.CasterHasFreeAdjacentTile
        | TargetingRule.AddCasterIfAtLeastOneFreeTileInRange),
    AbilityAttackType.Others)
{
    /// <summary>
    /// A tile with a steppable unit counts as free here.
    /// </summary>
    public TargetsSelector FreeAdjacentTiles() => DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Caster));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // A caster with 30 of 100 health gets a half with 70 of 100, because Missing of the one
        // becomes Current of the other. Attack is taken over whole.
        return DSL.Spawn(DSL.Caster, DSL.PickRandomly(FreeAdjacentTiles(), 1), Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStatsFormulas =
            [
                FromCaster(StatType.Health, StatPart.Current, StatPart.Missing), FromCaster(StatType.Health, StatPart.Maximum, StatPart.Maximum),
                FromCaster(StatType.Armor, StatPart.Current, StatPart.Missing), FromCaster(StatType.Armor, StatPart.Maximum, StatPart.Maximum),
                FromCaster(StatType.Attack, StatPart.Initial, StatPart.Initial),
            ],
        });

        StatModifierFormula FromCaster(StatType stat, StatPart part, StatPart castersPart) => new(stat, part, DSL.StatAmount(DSL.Caster, stat, castersPart));
    }
}
