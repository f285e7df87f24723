namespace KalnBattle;

/// <summary>In melee, also strikes all enemies next to both caster and target. From a distance, also strikes enemies next to the target that are as far away as the target.</summary>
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
