/*
 * Lays a "ring" first and lets the summoned units grow only when that is done.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.SporeMineLauncher)]
public sealed class SporeMineLauncherVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}
