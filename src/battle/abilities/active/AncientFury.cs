namespace KalnBattle;

/// <summary>In melee it strikes all enemies next to both, from afar those next to the target at the same distance.</summary>
public sealed class AncientFury_NormalAttackAbility() : Brem_NormalAttackAbility
{
    public TargetsSelector GetTargets() => GetTarget();

    protected override TargetsSelector GetTarget()
    {
        var range = DSL.MinDistance(DSL.CasterTiles, DSL.TargetTiles);
        var nearestTile = DSL.First(DSL.SortByDistance(DSL.CasterTiles, DSL.Tiles(DSL.Target)), 1);
        var nextToTarget = DSL.AdjacentUnits(DSL.Target, unique: true);
        return DSL.Target + DSL.ConditionalSelector(
            DSL.IsMeleeAttack(),
            DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true) & nextToTarget,
            nextToTarget & (
                DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTiles, range, unique: true) -
                DSL.SurroundingEnemies(DSL.Caster, nearestTile, DSL.Sum(range, DSL.MinusOne), unique: true)));
    }
}
