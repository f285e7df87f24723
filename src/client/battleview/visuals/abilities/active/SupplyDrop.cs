using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>An airship crosses the board and drops the supplies.</summary>
[Shows(ActiveAbilityType.SupplyDrop)]
public sealed class SupplyDropVisuals() : CallingVisuals(Arrival.FromSky, apart: 0)
{
    private const float Height = 10, FromCorners = 0.4f;

    protected override IEnumerator Show()
    {
        // The flight is timed so that the airship is in the middle when the load falls.
        var (start, end) = Utils.Board.Geometry.GetRandomHorizontalLineAcrossBoard(
            Height, straight: true, Caster.Health % 2 == 0 ? AbilityVisualsUtils.BoardEdge.Left : AbilityVisualsUtils.BoardEdge.Right, FromCorners);
        var beyond = (end - start) * 0.6f;
        Utils.Flow.Wait.StartManagedCoroutine(PassAlong(new(start - beyond, end + beyond), "ship"));
        yield return Utils.Flow.Wait.WaitForSeconds(PassTimeOfShip / 2);
        yield return base.Show();
    }
}
