/*
 * Raises something at the place of each target, then strikes, and only then lets the base bring
 * the new units.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The ground rises, and new units come.</summary>
[Shows(TriggeredAbilityType.DaUpheevin)]
public sealed class DaUpheevinVisuals() : SummoningVisuals(Arrival.OnFoot, apart: 0)
{
    protected override IEnumerator Show()
    {
        var time = 0f;
        // Keeps the time of the last thing only; without targets it stays 0.
        foreach (var place in HitTargets.Select(PlaceOf).Distinct()) time = ShowThing(place, Gesture.Spring);
        yield return Utils.Flow.Wait.WaitForSeconds(time);
        yield return Blow(Gesture.Lie);
        yield return base.Show();
    }
}
