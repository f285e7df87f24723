/*
 * Keeps one glow on the weapon tip from the moment the effect is received until it is lost, when
 * dust takes its place. Both coroutines share _glow: while it is set a glow is showing, and null
 * means that there is nothing to replace.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The barrel glows until it has fired, and then smokes.</summary>
[Shows(EffectType.PlasmaCannon_Visual)]
public sealed class PlasmaCannonEffectVisuals : StyledEffectVisuals
{
    private SceneObject? _glow;

    protected override IEnumerator ReceiveEffectInternal()
    {
        // A repeated receive keeps the glow that is there, so no glow is left without a reference
        // to fade it by.
        _glow ??= Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("aura", Element, 0.3f), TargetActor, UnitViewPivotPoint.WeaponTip);
        yield break;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // Dust needs both a glow that was shown and a bearer that still exists. The glow is faded
        // in either case.
        if (_glow != null && !TargetActor!.IsNullOrDisposed()) Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Effect("dust", Art.Element.Steel, 0.6f, 1), TargetActor, UnitViewPivotPoint.WeaponTip);
        Utils.Effects.Fade.FadeOutAndDestroy(_glow);
        // Lets the next receive make a new glow.
        _glow = null;
        yield break;
    }
}
