/*
 * Sets a unit's move duration to 0 while the effect is active, or to 0.05 if it has a cloak, and
 * shows a warp at the start and at the end. Deactivation and loss both reset the duration, so that
 * a unit whose effect is lost without being deactivated does not keep it.
 */
using System.Collections;

namespace KalnClient;

/// <summary>The unit moves in no time, or in very little under a cloak.</summary>
public abstract class UnseenWayEffectVisuals : StyledEffectVisuals
{
    private const float CloakedMoveDuration = 0.05f;

    protected override IEnumerator ActivateEffectInternal()
    {
        if (TargetUnit is not { IsDisposed: false }) yield break;
        this.ShowAt(TargetUnit, "warp", Element);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element, strikes: false));
        TargetUnit.SetMoveDuration(TargetUnit.HasCloak() ? CloakedMoveDuration : 0);
    }

    protected override IEnumerator DeactivateEffectInternal()
    {
        if (TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.ResetMoveDuration();
        this.ShowAt(TargetUnit, "warp", Element);
    }

    protected override IEnumerator LoseEffectInternal()
    {
        TargetUnit?.ResetMoveDuration();
        return base.LoseEffectInternal();
    }
}
