/*
 * Ties a unit to the one it protects by adding a heavy penalty to places that are not beside it.
 * Movement and attack ratings both end in GetPositionUtility, so a place is judged alike whether
 * the unit only moves there or also attacks from it.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Allows only positions next to the unit that the owner protects, as long as there is room.</summary>
public sealed class SwornProtector_ProtectPlaybook() : TriggeredAbilityPlaybook<SwornProtector_ProtectAbility>(TriggeredAbilityType.SwornProtector_Protect)
{
    /// <summary>
    /// Kept as an int so that 1 can be added for the current tile.
    /// </summary>
    private static readonly int _nonAdjacentMalus = (int)BaseUtility.REJECT;

    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        GetPositionUtility(utilityCase.Mover, utilityCase.MovementTile);

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        GetPositionUtility(utilityCase.Caster, utilityCase.CasterTile);

    private int GetPositionUtility(IEntity caster, IEntity? tile)
    {
        // No penalty without a living parent to guard, nor for a tile that is already beside it.
        if (caster.GetParentUnit(State) is not { } parent || parent.IsDead(State) || Query.AreEntitiesAdjacent(tile, parent)) return 0;
        var current = caster.GetMainTile(State);
        // The unit's own tile counts as room although it is occupied. A protector already in place
        // is thus penalised for leaving, even when all other tiles around the parent are taken.
        bool hasRoom = Query.GetAdjacentTiles(parent).Exists(
            place => place.Equals(current)
                || place.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) && !place.IsTileReserved());
        if (!hasRoom) return 0;
        // When all reachable places are too far away, staying scores one point above the others,
        // so the unit does not wander off without purpose.
        return Equals(tile, current) ? _nonAdjacentMalus + 1 : _nonAdjacentMalus;
    }
}
