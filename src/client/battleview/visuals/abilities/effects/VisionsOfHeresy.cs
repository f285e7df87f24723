/*
 * Shows the unit's effect at once and without a fade, in place of the base's receive step.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.VisionsOfHeresy_ExtraPierceMelee, EffectType.VisionsOfHeresy_ExtraPierceRanged)]
public sealed class VisionsOfHeresyEffectVisuals : DefaultUnitEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        ShowEffect(fadeIn: false);
        yield break;
    }
}
