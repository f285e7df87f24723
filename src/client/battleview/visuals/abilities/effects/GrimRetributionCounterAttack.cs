/*
 * Lights the unit's weapon and plays its preparing timeline when the effect arrives, then puts the
 * light out when the last such effect ends. The light is a visual element under the name in Glow,
 * either the model's own or one created here.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The weapon glows until the unit has struck back.</summary>
[Shows(EffectType.GrimRetribution_CounterAttack)]
public sealed class GrimRetributionCounterAttackEffectVisuals : DefaultUnitEffectVisuals
{
    private const string Glow = "weapon_glow", AttackHappened = "AttackHappened";

    /// <summary>The light for models without one.</summary>
    public SceneObject? WeaponGlow;

    internal override void SetArt(Element element) => WeaponGlow = AbilityArt.LastingEffect("blaze", element, 0.3f);

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetUnit == null) yield break;
        if (TargetUnit.GetVisualElement(Glow) == null && Utils.Effects.Instantiate.InstantiateEffectOn(WeaponGlow, TargetUnit, UnitViewPivotPoint.WeaponTip) is { } made)
        {
            // The name is freed before the new light is registered under it.
            TargetUnit.RemoveVisualElement(Glow);
            TargetUnit.AddVisualElement(Glow, made);
        }
        // The element is looked up again, because creating the light may have given nothing.
        if (TargetUnit.GetVisualElement(Glow) != null) Utils.Effects.VisualElements.PlayParticleSystemsInVisualElement(TargetUnit, Glow);
        TargetUnit.PlayTimeline(UnitTimelines.Type.Ability2);
        yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (TargetUnit == null || HasAnotherEffect) yield break;
        if (TargetUnit.GetVisualElement(Glow) != null) Utils.Effects.VisualElements.StopParticleSystemsInVisualElement(TargetUnit, Glow);
        // The closing timeline plays only if the model's "AttackHappened" element is active at
        // this moment; otherwise only the light goes out.
        if (TargetUnit.GetVisualElement(AttackHappened) is { ActiveInHierarchy: true }) TargetUnit.PlayTimeline(UnitTimelines.Type.Ability1_2);
        yield return base.LoseEffectInternal();
    }
}
