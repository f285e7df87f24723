using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit is already where it will arrive, but nobody can touch it.</summary>
public abstract class HalfThereEffectVisuals : StyledEffectVisuals
{
    private const float Seen = 0.35f, FadeTime = 0.25f, FlightTime = 0.5f, Height = 7;
    private SceneObject? _glow;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        if (TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.GetFadeEffect()?.SetAlphaAmount(Seen);
        _glow ??= Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("aura", Element, 0.9f), TargetUnit, UnitViewPivotPoint.Base);
    }

    protected override IEnumerator DeactivateEffectInternal() => Appear();

    protected override IEnumerator LoseEffectInternal()
    {
        yield return Appear();
        yield return base.LoseEffectInternal();
    }

    private IEnumerator Appear()
    {
        if (_glow == null) yield break;
        Utils.Effects.Fade.FadeOutAndDestroy(_glow);
        _glow = null;
        if (TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.PlayFadeIn(fadeTime: FadeTime);
        // Who can fly does not need a portal.
        if (TargetUnit.Traits.Contains(UnitTrait.Flying))
        {
            // From beyond the edge, and down.
            var place = TargetUnit.Position;
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(TargetUnit, Utils.Actions.Move.GetFlyStartPositionTopBottom(TargetUnit) + new Vector3(0, Height, 0), place, FlightTime);
            this.ShowAt(TargetUnit, "dust", Element, 1.3f);
        }
        else this.ShowAt(TargetUnit, "column", Element);
    }
}
