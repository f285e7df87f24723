using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The barrel glows until it has fired.</summary>
[Shows(EffectType.PlasmaCannon_Visual)]
public sealed class PlasmaCannonEffectVisuals : StyledEffectVisuals
{
    private SceneObject? _glow;

    protected override IEnumerator ReceiveEffectInternal()
    {
        _glow ??= Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("aura", Element, 0.3f), TargetActor, UnitViewPivotPoint.WeaponTip);
        yield break;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        Utils.Effects.Fade.FadeOutAndDestroy(_glow);
        _glow = null;
        yield break;
    }
}
