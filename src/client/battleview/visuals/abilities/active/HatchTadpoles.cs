/*
 * Waits for Lay to end before the summoned units arrive, growing.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.HatchTadpoles)]
public sealed class HatchTadpolesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}
