/*
 * Rates a push by going through the enemy tiles that the ability yields for a target. Score counts
 * the units that can be moved and sums how much the worth of their tiles changes for them.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Pushes at least two enemies, or a single one to a worse tile.</summary>
public sealed class CobraPushPlaybook() : Playbook<CobraPushAbility>(ActiveAbilityType.CobraPush)
{
    private static readonly Fix64 _cobraSpawnUtility = 100000;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, Score);

    private Fix64? Score(AbilityEntities context)
    {
        int pushed = 0;
        var gain = Fix64.Zero;
        foreach (var tile in Ability.GetEnemyTiles(DSL.Target).SelectTiles(context))
        {
            // A unit counts only if its tile has a destination with room, it can be displaced and
            // the two tiles are adjacent.
            if (Ability.GetPushTargetTile(DSL.Entity(tile), DSL.Target).SelectTile(context) is not { } destination) continue;
            if (!destination.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) continue;
            if (tile.GetUnit(State) is not { } unit || !unit.IsDisplaceable() || !Query.AreEntitiesAdjacent(tile, destination)) continue;
            gain += GetValue(unit, destination) - GetValue(unit, tile);
            pushed++;
        }
        // A loss for the pushed units raises the score: one unit sent from a tile worth 5 to one
        // worth 2 gives 100000 + 3. A single unit that loses nothing yields null.
        return pushed >= 2 || pushed == 1 && gain < Fix64.Zero ? pushed * _cobraSpawnUtility - gain : null;
    }

    private Fix64 GetValue(IEntity unit, IEntity tile) => TileUtility.EvaluateMovement(new UtilityMovementCase(unit, tile, null, null, null));
}
