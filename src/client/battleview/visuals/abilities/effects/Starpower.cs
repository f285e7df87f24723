using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A star that is larger each time it grows.</summary>
[Shows(EffectType.StarPower_Effect)]
public sealed class StarpowerEffectVisuals : StyledEffectVisuals
{
    private const float First = 0.6f, Growth = 0.08f, Largest = 1.3f;

    protected override IEnumerator ReceiveEffectInternal()
    {
        TargetActor?.SetVisualStat(VisualUnitStat.StarPowerIntensity, 1);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        TargetActor?.SetVisualStat(VisualUnitStat.StarPowerIntensity, 0);
        return base.LoseEffectInternal();
    }

    protected override IEnumerator UpdateEffectInternal()
    {
        if (TargetActor is not { } bearer) yield break;
        var power = bearer.GetVisualStat(VisualUnitStat.StarPowerIntensity) + 1;
        bearer.SetVisualStat(VisualUnitStat.StarPowerIntensity, power);
        this.ShowThingAt(bearer, "star", Element, Math.Min(Largest, First + Growth * power));
    }
}
