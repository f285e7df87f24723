/*
 * Fills the free tiles around adjacent enemies with two kinds of unit, and then lets the units of
 * the big kind act. One tile is set aside for a big one, and the others are decided by a roll.
 */
namespace KalnBattle;

/// <summary>Spawns tadpoles around the enemies next to the caster. At least one of them is big, and the big ones act at once.</summary>
public sealed class HatchTadpolesAbility() : ADeprecatedActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    private const int PercentOfSmallOnes = 75;

    /// <summary>
    /// A free tile that borders two enemies is listed once, so it gets one tadpole.
    /// </summary>
    public TargetsSelector AdjacentFreeTilesOfEnemies() => DSL.Unique(DSL.EmptyOrHasSteppableUnit(
        DSL.AdjacentTiles(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.CasterTile, unique: true)))));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Spawning fills these tiles, so they are cached for the later search for big ones.
        var tiles = DSL.Cache(AdjacentFreeTilesOfEnemies());
        // Cached so that the tile left out of the loop is the very one that gets the sure big
        // tadpole.
        var sureTile = DSL.Cache(DSL.PickRandomly(tiles, 1));
        StatModifier[] levels = [.. PassiveLevel(abilityState), .. ActiveLevel(abilityState)];
        // The threshold is 100 - 75 = 25: a roll of 25 hatches a small one, a roll of 24 a big
        // one.
        var isSmall = DSL.AmountIsEqualOrGreater(DSL.RandomAmount(0, 100), DSL.Direct(100 - PercentOfSmallOnes));
        return DSL.Foreach(tiles - sureTile, tile => DSL.If(isSmall, HatchSmall(tile), HatchBig(tile)))
            & HatchBig(sureTile)
            & DSL.PerformAIAction(DSL.UnitsWithId(tiles, Config.GetStringConstant(Const.unitId)), actAsAGroup: false, forced: true);

        AbilityBehaviour HatchSmall(TargetsSelector tile) =>
            DSL.Spawn(DSL.Caster, tile, Config.GetStringConstant(Const.unitId_2), new() { OverrideStats = [.. levels] });

        AbilityBehaviour HatchBig(TargetsSelector tile) => DSL.Spawn(DSL.Caster, tile, Config.GetStringConstant(Const.unitId), new()
        {
            OverrideStats =
            [
                Stat(StatType.Health, StatPart.Initial, Var.summonHp, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState),
                .. levels,
            ],
        });
    }
}
