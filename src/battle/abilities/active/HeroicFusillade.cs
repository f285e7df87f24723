
/*
 * Brings the caster next to its target if it is not there yet, and then shoots at the enemies
 * around the target that are not obscured. Moving and shooting are two separate Execute calls, so
 * the second one works with the position that the first one has produced. The target check and the
 * move both read Const.range, so they must be changed together.
 */
namespace KalnBattle;

/// <summary>Runs to the target and shoots at all enemies around it. Critical damage rises with the number of free tiles there.</summary>
public sealed class HeroicFusilladeAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.DirectTargetAttack)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // A distance below 2 means that the caster is already beside the target and needs no path.
        if (BattleQuery.GetMinDistance(casterTiles, targetTiles) < 2) return TargetingRule.None;
        var options = new MovementOptions { OverrideRange = Config.GetNumberConstant(Const.range) };
        foreach (var tile in BattleQuery.GetSurroundingTiles(targetTiles, 1, onlyWalkable: true, onlyMovable: true, includeCenter: true))
            if (MovementQuery.IsInMovementRange(caster, tile, ignoreUnitFlags: true, options))
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var free = DSL.CanAddUnit(DSL.SurroundingTiles(DSL.TargetTiles, includeCenter: true));
        var reachable = free & DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, Constant(Const.range), ignoreFlags: true);
        Execute(
            DSL.If(
                !DSL.IsSurrounding(DSL.Owner, DSL.Target, DSL.One),
                DSL.MoveUnit(DSL.Owner, DSL.First(DSL.SortTilesByUtility(reachable, DSL.Owner, UtilityType.Tile), 1))),
            entities);

        var criticalDamage = new Stat(StatType.CriticalDamage, StatPart.Current);
        // The target's surroundings and its own tiles are counted where a unit could be added and
        // the owner has a clear view. With Var.extraCritDmg at 10 and four such tiles, the bonus
        // is 40.
        var room = DSL.Count(DSL.Unobscured(DSL.Owner, free));
        // Cached so that Remove takes off exactly what Add has put on. The shots may kill units
        // and thereby free more tiles, which would change a fresh count.
        var extraCritDamage = DSL.Cache(DSL.Multiply(Variable(Var.extraCritDmg, abilityState), room));
        var targets = DSL.Unobscured(DSL.Owner, DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.TargetTiles, 1, unique: true, includeCenter: true)));
        // The owner may have died during the move, in which case nothing is fired.
        Execute(
            DSL.If(
                DSL.OwnerIsAlive(),
                DSL.ChangeStat(DSL.Owner, criticalDamage, ChangeStatMode.Add, extraCritDamage)
                + Strike(targets, MinMaxDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Projectile))
                + DSL.ChangeStat(DSL.Owner, criticalDamage, ChangeStatMode.Remove, extraCritDamage)),
            entities);
    }
}
