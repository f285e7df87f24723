using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>It is seen under the foot of whoever trod on it before it stings.</summary>
[Shows(TriggeredAbilityType.SpikySting)]
public sealed class SpikyStingVisuals : StyledPassiveVisuals
{
    private const float LiesThere = 0.35f;

    protected override IEnumerator Show()
    {
        if (HitTargets.FirstOrDefault() is { } first) ShowThing(Thing, PlaceOf(first), Gesture.Lie, 0.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(LiesThere);
        yield return Blow();
    }
}
