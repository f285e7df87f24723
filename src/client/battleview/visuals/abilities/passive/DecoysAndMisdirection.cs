using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The old decoys explode first, and a new one appears in the smoke.</summary>
[Shows(TriggeredAbilityType.DecoysAndMisdirection)]
public sealed class DecoysAndMisdirectionVisuals() : SummoningVisuals(Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0)
        {
            var decoy = PlaceOf(HitTargets[0]);
            yield return Utils.Flow.Wait.WaitForSeconds(ShowThing("grenade", decoy, Gesture.Spring));
            ShowAt(decoy, "ring", 1.4f);
            yield return Smite();
        }
        yield return base.Show();
    }
}
