/*
 * Plays the shot, then lays a "ring" whose source is the initial target, read before the shot
 * begins.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.WebChuck)]
public sealed class WebChuckVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var victim = GetInitialTarget();
        yield return Shot();
        yield return Lay("ring", source: victim);
    }
}
