/*
 * Finds enemies in a diamond of tiles behind the owner and gives them the bonus, which counts only
 * while they attack the owner.
 */
namespace KalnBattle;

/// <summary>Enemies behind the owner have a higher chance of critical hits on it, if they can hit critically at all.</summary>
public sealed class WeakerRearArmourEffect() : BonusEffect(TriggeredAbilityType.WeakerRearArmour)
{
    public static TargetsSelector GetTargetTiles(DSLFactory dsl)
    {
        var backward = dsl.RotateVector(dsl.UnitCurrentDirection(dsl.Owner), RelativeDirection.Backward);
        var first = dsl.TileFromVector(dsl.MainTileOfUnits(dsl.Owner), backward);
        // The diamond starts one tile behind the main tile, so it can overlap a larger owner,
        // whose tiles are taken out.
        return dsl.TilesInDiamondShape(first, backward, dsl.Direct(3)) - dsl.Tiles(dsl.Owner);
    }

    protected override TargetsSelector Targets
    {
        get
        {
            var enemies = DSL.Enemies(DSL.Owner, GetTargetTiles(DSL), onlyAlive: true);
            // Both stats must be above zero; otherwise the bonus would give a critical chance to a
            // unit that has none.
            return DSL.UnitsWithStatBiggerThan(enemies, StatType.CriticalChance, StatPart.Current, DSL.Zero)
                & DSL.UnitsWithStatBiggerThan(enemies, StatType.CriticalDamage, StatPart.Current, DSL.Zero);
        }
    }

    protected override EffectBonus? AttackCritChance =>
        Plus(Variable(Var.extraCritChance), when: OwnerAttacks & DSL.AreEqual(DSL.Target, SourceUnit), by: SourceUnit);
}
