using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Shown when the effect has been used, as the unit leaves the dry bushes.</summary>
[Shows(EffectType.DesertStrider_ExtraMovement)]
public sealed class DesertStriderEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator DeactivateEffectInternal()
    {
        if (TargetUnit is not { IsDisposed: false } unit) yield break;
        this.ShowAt(unit, "dust", Element, 1.3f);
        AbilitySigns.Show(Views, unit, "camel", Element);
    }
}
