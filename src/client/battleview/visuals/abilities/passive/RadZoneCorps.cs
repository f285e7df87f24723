using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Shells fall first, and then the units arrive.</summary>
[Shows(TriggeredAbilityType.RadZoneCorps)]
public sealed class RadZoneCorpsVisuals() : StyledPassiveVisuals(acts: true)
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        yield return Summon(Arrival.OnFoot);
    }
}
