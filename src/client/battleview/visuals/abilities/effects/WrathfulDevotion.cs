/*
 * Lets flames rise from the mesh of the unit's body and holds them until their timeline has run
 * out, even if the effect is lost sooner. Receiving notes the time and reshapes the first particle
 * system found; losing waits for the rest.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>A fire burns on the unit's whole body, at least for the duration of its own timeline.</summary>
[Shows(EffectType.WrathfulDevotionKilled_Visual, EffectType.WrathfulDevotionTeleported_Visual)]
public sealed class WrathfulDevotionEffectVisuals : DefaultUnitEffectVisuals
{
    private float _startTime;

    protected override IEnumerator ReceiveEffectInternal()
    {
        _startTime = Clock.Now;
        yield return base.ReceiveEffectInternal();
        if (_effectInstance != null && _effectInstance.GetInChildren<ParticleSystem>(inactive: true) is [var flames, ..])
            flames.Shape = new() { Kind = "Mesh", Mesh = TargetUnit?.UnitSceneObject?.Get<SkinnedMeshRendererReference>()?.Renderer };
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (TargetUnit == null || _effectInstance is not { } shown || shown == null || HasAnotherEffect) yield break;
        // With a timeline of 3 seconds, a loss after 1 second waits 2 more, and one after 4 gives
        // -1 and fades at once. Without a timeline the duration counts as 0.
        var left = (shown.GetInChildren<TimelinePlayer>(inactive: true).FirstOrDefault()?.Duration ?? 0) - (Clock.Now - _startTime);
        if (left > 0) yield return Utils.Flow.Wait.WaitForSeconds((float)left);
        FadeAndDestroyEffect(shown);
    }
}
