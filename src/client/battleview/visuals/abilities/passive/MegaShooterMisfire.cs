/*
 * Plays the caster's hit effect at once, unless its view is gone, and then the inherited burst.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.MegaShooterMisfire)]
public sealed class MegaShooterMisfireVisuals : BurstingVisuals
{
    protected override IEnumerator Show()
    {
        if (!Caster.IsNullOrDisposed()) Caster.PlayHitEffect();
        return base.Show();
    }
}
