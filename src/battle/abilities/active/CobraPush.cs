/*
 * Hits the target, pushes it away together with enemies beside both it and the caster, and fills
 * the tiles they leave with summoned units. The tiles are gathered before the push, since later
 * steps need the places where the enemies stood.
 */
namespace KalnBattle;

/// <summary>Pushes the target away, with the enemies next to both it and the caster, and spawns units on their tiles.</summary>
public sealed class CobraPushAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Dead enemies count too, so that the tile of a target killed by the hit can still take a
    /// summon. The cache keeps the tiles after their units have moved.
    /// </summary>
    public TargetsSelector GetEnemyTiles(ITargetsSelector target)
    {
        var tiles = DSL.Tiles(target);
        var besides = DSL.AdjacentTiles(DSL.CasterTile) & DSL.AdjacentTiles(tiles);
        return DSL.Cache(DSL.Tiles(DSL.Enemies(DSL.Caster, tiles + besides, onlyAlive: false)));
    }

    public IVectorFormula GetPushVector(ITargetsSelector target) => DSL.VectorFromAdjacentTo(DSL.CasterTile, target);
    public TargetsSelector GetPushTargetTile(ITargetsSelector targetTile, ITargetsSelector target) => DSL.TileFromVector(targetTile, GetPushVector(target));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var targetTiles = DSL.Cache(DSL.Tiles(DSL.Target));
        var enemyTiles = GetEnemyTiles(targetTiles);
        var options = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Armor, StatPart.Initial, Var.summonArmor, abilityState),
                Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState),
                Stat(StatType.Health, StatPart.Initial, Var.summonHp, abilityState),
            ],
        };
        // The order matters: push and kill empty the tiles before the spawn. CanAddUnit then skips
        // a tile whose unit couldn't be moved. Only units on the target tiles take the hit, while
        // the others are just pushed.
        return DSL.AttackTiles(enemyTiles)
            & Hit(DSL.Units(targetTiles, unique: true), DmgDamage(abilityState))
            & DSL.DisplaceUnitInAdjacentDirection(
                DSL.Caster, DSL.Units(enemyTiles, unique: true, UnitSelectionType.OnlyTargetable), GetPushVector(DSL.Target))
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(enemyTiles))
            & DSL.Spawn(DSL.Caster, DSL.CanAddUnit(enemyTiles), Config.GetStringConstant(Const.unitId), options);
    }
}
