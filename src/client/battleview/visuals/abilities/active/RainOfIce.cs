/*
 * Drops ice on the empty tiles around the first remaining target, then leaves the hits to Bombard.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Ice falls on all tiles around the first target.</summary>
[Shows(ActiveAbilityType.RainOfIce)]
public sealed class RainOfIceVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.FirstOrDefault(IsLeft) is { } first)
        {
            // Nothing waits for these falls, so Bombard begins while they still run.
            foreach (var tile in Utils.Board.Tiles.GetSurroundingTiles(first.EntityId, onlyCanAddUnit: false))
                if (!tile.HasUnitId()) ShowThing(tile, Gesture.Fall, 0.6f);
        }
        return Bombard();
    }
}
