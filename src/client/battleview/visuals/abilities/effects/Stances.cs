/*
 * Shows effects that need a second object or some timing besides what their base makes: a flow
 * between two places, a glow on the weapon, flames that burn to their end. The overrides let the
 * base step run first where they need _effectInstance, since the base makes it. The glow is kept
 * on the unit as a named visual element, while the ends of the flow and the start time are fields
 * of their classes.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// Visuals of blessings, stances and ghosts. Those without a body show what their base shows.

[Shows(EffectType.ProtectorImperative)]
public sealed class ProtectorImperativeEffectVisuals : DefaultUnitEffectVisuals;
[Shows(EffectType.SereneUnifierStormOfFire, EffectType.SereneUnifierStormOfFire_Visual)]
public sealed class SereneUnifierStormOfFireEffectVisuals : DefaultUnitEffectVisuals;

/// <summary>Time flows from where the unit has stood to the unit.</summary>
[Shows(EffectType.TimeFlux_Revive)]
public sealed class TimeFluxEffectVisual : PhantasmEffectVisuals
{
    [FromView(Optional = true)] public SceneObject? flowSourceEffect, flowEffect;
    /// <summary>
    /// Both are null, in spite of their type, before Appear has got past its check and after
    /// Cleanup.
    /// </summary>
    private SceneObject _flowSource = null!, _flowTarget = null!;

    protected override Element Element => Element.Plasma;

    protected override IEnumerator Appear(UnitView? source, Quaternion? rotation)
    {
        yield return base.Appear(source, rotation);
        // The phantasm stays without a flow if there is no flowEffect, or if the source has gone
        // while the base step ran.
        if (_effectInstance == null || flowEffect == null || source!.IsNullOrDisposed()) yield break;
        _flowTarget = Utils.Effects.Instantiate.InstantiateEffectAt(flowEffect, _effectInstance.Transform.Position);
        // Without an effect of its own the end is a mere point.
        _flowSource = flowSourceEffect != null ? Utils.Effects.Instantiate.InstantiateEffectAt(flowSourceEffect, source!.Position) : new("Flow source");
        // Needed for the bare object, which is made without a position.
        _flowSource.Transform.Position = source!.Position;
        // Fastened to the unit, so the flow still begins at it when it moves.
        _flowSource.Transform.SetParent(source.GetPivotPoint(UnitViewPivotPoint.Base));
        // Inactive parts are included, so one that is switched on later also has its target.
        foreach (var follower in _flowTarget.GetInChildren<LookAtPoint>(inactive: true)) follower.target = _flowSource.Transform;
        foreach (var follower in _flowTarget.GetInChildren<ScaleByDistance>(inactive: true)) follower.Target = _flowSource.Transform;
    }

    protected override void Cleanup()
    {
        base.Cleanup();
        Destroy(_flowTarget);
        // This end hangs on the source unit and not on the phantasm, so it would stay behind on
        // the unit.
        Destroy(_flowSource);
        (_flowSource, _flowTarget) = (null!, null!);
    }
}

/// <summary>The weapon glows until the unit has struck back.</summary>
[Shows(EffectType.GrimRetribution_CounterAttack)]
public sealed class GrimRetributionCounterAttackEffectVisuals : DefaultUnitEffectVisuals
{
    private const string Glow = "weapon_glow", AttackHappened = "AttackHappened";

    /// <summary>For models that have no glow.</summary>
    [FromView(Optional = true)] public SceneObject? WeaponGlow;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetUnit == null) yield break;
        // A glow that the unit already has is used again, and WeaponGlow is instantiated only if
        // there is none. If that gives nothing either, the unit still plays its timeline.
        if (TargetUnit.GetVisualElement(Glow) == null && Utils.Effects.Instantiate.InstantiateEffectOn(WeaponGlow, TargetUnit, UnitViewPivotPoint.WeaponTip) is { } made)
        {
            TargetUnit.RemoveVisualElement(Glow);
            TargetUnit.AddVisualElement(Glow, made);
        }
        if (TargetUnit.GetVisualElement(Glow) != null) Utils.Effects.VisualElements.PlayParticleSystemsInVisualElement(TargetUnit, Glow);
        TargetUnit.PlayTimeline(UnitTimelines.Type.Ability2);
        yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // With another effect on the unit the glow, the timeline and the base step are all left as
        // they are.
        if (TargetUnit == null || HasAnotherEffect) yield break;
        // Only the particles stop. The element stays on the unit, where the next receive finds it
        // and plays it again.
        if (TargetUnit.GetVisualElement(Glow) != null) Utils.Effects.VisualElements.StopParticleSystemsInVisualElement(TargetUnit, Glow);
        if (TargetUnit.GetVisualElement(AttackHappened) is { ActiveInHierarchy: true }) TargetUnit.PlayTimeline(UnitTimelines.Type.Ability1_2);
        yield return base.LoseEffectInternal();
    }
}

/// <summary>Wrath burns on the whole body, at least as long as its own timeline takes.</summary>
[Shows(EffectType.WrathfulDevotionKilled_Visual, EffectType.WrathfulDevotionTeleported_Visual)]
public sealed class WrathfulDevotionEffectVisuals : DefaultUnitEffectVisuals
{
    private float _startTime;

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Taken before the base step, so the time which that step needs counts as time shown.
        _startTime = Clock.Now;
        yield return base.ReceiveEffectInternal();
        // Matches if there is at least one particle system, and changes only the first. It burns
        // on the target's first skinned mesh.
        if (_effectInstance != null && _effectInstance.GetInChildren<ParticleSystem>(inactive: true) is [var flames, ..])
            flames.Shape = new() { Kind = "Mesh", Mesh = TargetUnit?.SkinnedMeshRenderers.FirstOrDefault() };
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // The effect is held in a local, so what is faded after the wait is the one that was there
        // before it.
        if (TargetUnit == null || _effectInstance is not { } shown || shown == null || HasAnotherEffect) yield break;
        // With a timeline of 3 seconds, a loss after 1.2 seconds leaves 1.8 to wait, and one after
        // 4 seconds leaves -1 and fades at once. Without a timeline the duration counts as 0.
        var left = (shown.GetInChildren<TimelinePlayer>(inactive: true).FirstOrDefault()?.Duration ?? 0) - (Clock.Now - _startTime);
        if (left > 0) yield return Utils.Flow.Wait.WaitForSeconds((float)left);
        FadeAndDestroyEffect(shown);
    }
}
