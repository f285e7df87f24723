/*
 * Draws a flow between the place a unit has left and the unit itself, on top of the picture that
 * the base class puts there. The base's receive step first calls Cleanup and then starts Appear as
 * a routine, and both calls land in the overrides below. Appear lets the base finish its delay,
 * sets one end of the flow at the base's effect and ties the other to the unit, so that the flow
 * follows it.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows time flowing from the unit's former place to the unit.</summary>
[Shows(EffectType.TimeFlux_Revive)]
public sealed class TimeFluxEffectVisual : PhantasmEffectVisuals
{
    public SceneObject? flowSourceEffect, flowEffect;
    /// <summary>
    /// _flowTarget stands at the former place and carries the flow; _flowSource is the end at the
    /// unit, at which the flow aims.
    /// </summary>
    private SceneObject _flowSource = null!, _flowTarget = null!;

    protected override Element Element => Element.Plasma;

    internal override void SetArt(Element element) => flowEffect = AbilityArt.LastingEffect("flow", element, 1);

    /// <summary>Without the unit there is nothing to show.</summary>
    protected override IEnumerator ReceiveEffectInternal()
    {
        if (Utils.Board.Units.Get(TagKey.Effect_SourceId) != null) yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator Appear(UnitView? source, Quaternion? rotation)
    {
        yield return base.Appear(source, rotation);
        // The base has waited for fadeInDelay, so the unit may be gone by now.
        if (_effectInstance == null || flowEffect == null || source!.IsNullOrDisposed()) yield break;
        _flowTarget = Utils.Effects.Instantiate.InstantiateEffectAt(flowEffect, _effectInstance.Transform.Position);
        // Without a template the end is an empty object.
        _flowSource = flowSourceEffect != null ? Utils.Effects.Instantiate.InstantiateEffectAt(flowSourceEffect, source!.Position) : new("Flow source");
        _flowSource.Transform.Position = source!.Position;
        _flowSource.Transform.SetParent(source.GetPivotPoint(UnitViewPivotPoint.Base));
        foreach (var follower in _flowTarget.GetInChildren<LookAtPoint>(inactive: true)) follower.target = _flowSource.Transform;
        foreach (var follower in _flowTarget.GetInChildren<ScaleByDistance>(inactive: true)) follower.Target = _flowSource.Transform;
    }

    protected override void Cleanup()
    {
        // The base stops Appear first, so no new ends can turn up after these are destroyed.
        base.Cleanup();
        Destroy(_flowTarget);
        Destroy(_flowSource);
        (_flowSource, _flowTarget) = (null!, null!);
    }
}
