/*
 * Counts the level of the effect in the unit's StarPowerIntensity stat: receiving sets 1, each
 * update adds 1, and losing the last effect sets 0. SetPower is the one place that writes it, and
 * it also fits the worn light's stars to the level.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>A star that appears larger with each level. As long as the effect lasts, small stars rise from the unit, more of them with each level.</summary>
[Shows(EffectType.StarPower_Effect)]
public sealed class StarpowerEffectVisuals : WearingEffectVisuals
{
    private const float First = 0.6f, Growth = 0.08f, Largest = 1.3f, StarsOfLevel = 3;

    protected override SceneObject? PutOn(UnitView? unit) => Glow(unit);

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        // Follows the base step because the rate can be set only on a light that is already worn.
        SetPower(1);
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!HasAnotherEffect)
        {
            TargetActor?.PlayTimeline(UnitTimelines.Type.Generic1);
            SetPower(0);
        }
        return base.LoseEffectInternal();
    }

    protected override IEnumerator UpdateEffectInternal()
    {
        if (TargetActor is not { } bearer) yield break;
        var power = bearer.GetVisualStat(VisualUnitStat.StarPowerIntensity) + 1;
        SetPower(power);
        // Level 2 gives 0.6 + 0.08 * 2 = 0.76. Level 9 would give 1.32 and is held at 1.3.
        this.ShowThingAt(bearer, "star", Element, Math.Min(Largest, First + Growth * power));
    }

    private void SetPower(int power)
    {
        TargetActor?.SetVisualStat(VisualUnitStat.StarPowerIntensity, power);
        if (Worn is not { } light || light == null) return;
        // Systems that burst keep their own rate. For the others level 2 gives 2 * 3 = 6, and
        // level 0 stops new stars.
        foreach (var stars in light.GetInChildren<ParticleSystem>())
            if (stars.Burst == 0) stars.Rate = (StarsOfLevel * power, StarsOfLevel * power);
    }
}
