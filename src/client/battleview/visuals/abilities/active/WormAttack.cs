/*
 * Raises dust at the first hit target's place, if anything was hit, and then waits for a close
 * blow.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The worm attacks from below the ground.</summary>
[Shows(ActiveAbilityType.WormAttack)]
public sealed class WormAttackVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) ShowAt(PlaceOf(HitTargets[0]), "dust", 1.6f);
        yield return Blow(Gesture.Close);
    }
}
