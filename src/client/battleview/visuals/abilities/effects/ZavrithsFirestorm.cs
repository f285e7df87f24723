using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Circle by circle it goes out with a last flash, which burns whoever stands there.</summary>
[Shows(EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle)]
public sealed class ZavrithsFirestorm_EffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator LoseEffectInternal()
    {
        this.ShowAt(TargetTile, "burst", Element);
        if (TargetTile != null) Utils.Effects.Camera.PlayMinorCameraShake();
        return base.LoseEffectInternal();
    }
}
