using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows the stance of the greatsword: its tip burns for single hits, and a light circles around the unit for sweeps.</summary>
[Shows(EffectType.CorranditeGreatswordStrike, EffectType.CorranditeGreatswordSweep)]
public sealed class CorranditeGreatswordStanceVisuals : WearingEffectVisuals
{
    protected override SceneObject? PutOn(UnitView? unit)
    {
        var light = EffectType == EffectType.CorranditeGreatswordStrike ? AbilityArt.LastingEffect("blaze", Element.Energy, 0.3f) : AbilityArt.LastingEffect("aura", Element.Holy, 0.5f);
        return Utils.Effects.Instantiate.InstantiateEffectOn(light, unit, UnitViewPivotPoint.WeaponTip);
    }
}
