using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The spikes are shown below the unit that has stepped on them, before they hurt it.</summary>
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
