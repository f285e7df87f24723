using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Shells first, and then those who called them.</summary>
[Shows(TriggeredAbilityType.RadZoneCorps)]
public sealed class RadZoneCorpsVisuals() : StyledPassiveVisuals(acts: true)
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        yield return Summon(Arrival.OnFoot);
    }
}
