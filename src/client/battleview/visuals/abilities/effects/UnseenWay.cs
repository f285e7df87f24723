using System.Collections;

namespace KalnClient;

/// <summary>Its way there takes no time.</summary>
public abstract class UnseenWayEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator ActivateEffectInternal()
    {
        if (TargetUnit is not { IsDisposed: false }) yield break;
        this.ShowAt(TargetUnit, "warp", Element);
        TargetUnit.SetMoveDuration(0);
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
