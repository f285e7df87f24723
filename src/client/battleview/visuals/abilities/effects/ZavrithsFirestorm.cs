using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The fire goes out ring by ring with a last flash, which burns the units there.</summary>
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
