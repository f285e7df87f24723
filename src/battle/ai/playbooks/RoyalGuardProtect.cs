
/*
 * Narrows the owner's movement to positions chosen around its parent unit's main tile.
 */
namespace KalnBattle.AI;

/// <summary>Keeps the owner close to the unit that it protects.</summary>
public sealed class RoyalGuardProtectPlaybook() : TriggeredAbilityPlaybook<RoyalGuardProtectAbility>(TriggeredAbilityType.RoyalGuard_Summon_Protect)
{
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        // Without a living parent on the board there is no anchor, and the tiles stay as they
        // were.
        if (unit.GetParentUnit(State) is { } parent && !parent.IsDead(State) && parent.GetMainTile(State) is { } anchor)
            MovementFilters.NarrowToAnchors(unit, [anchor], ref allMovementTiles, Query, Pathfinders);
    }
}
