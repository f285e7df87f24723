/*
 * Plays the blow, waits 0.1 seconds, and shows dust on the ice tiles just before the ice messages
 * run.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The ground freezes at once with the hit.</summary>
[Shows(ActiveAbilityType.GreatFrostAxe)]
public sealed class GreatFrostAxeVisuals : StyledAbilityVisuals
{
    private const float IceTileDelay = 0.1f;

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        yield return Utils.Flow.Wait.WaitForSeconds(IceTileDelay);
        // There is no wait between the tiles, so the dust rises on all of them in one step.
        foreach (var tile in GetEffectRefreshingTiles(EffectType.Ice)) ShowAt(tile, "dust", 0.8f);
        Utils.Flow.Execute.ExecuteEffectRefreshMessages(EffectType.Ice);
    }
}
