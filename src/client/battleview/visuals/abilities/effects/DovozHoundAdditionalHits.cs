/*
 * Plays one attack animation for the whole group of additional hits. The unit turns to the victim,
 * comes to rest, and strikes; the hit effect appears on the "fire" event. The damage messages are
 * not executed here.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Turns the unit to its target and plays the attack. The hits themselves follow.</summary>
[Shows(EffectType.DovozHound_AdditionalHits)]
public sealed class DovozHoundAdditionalHitsEffectVisuals : AdditionalHitsVisuals
{
    public SceneObject DamageFX = null!;

    internal override void SetArt(Element element) => DamageFX = AbilityArt.Effect("burst", element);

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        // The first message names the victim for the turn and the effect, even if there are more
        // hits.
        var victim = Utils.Board.Units.Get(damage[0].EntityId);
        if (TargetUnit.IsNullOrDisposed()) yield break;
        yield return Utils.Actions.Rotate.WaitForUnitRotation(TargetUnit, victim);
        // The attack starts from rest, so it does not cut into an animation still playing.
        yield return Utils.Flow.Wait.WaitForIdle(TargetUnit);
        Utils.Actions.Animate.StartPassiveAbilityAnimation(TargetUnit);
        // Holds the burst back until the animation reaches its strike.
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, "fire", delay1Frame: true);
        Utils.Effects.Instantiate.CreateHitEffectForUnit(DamageFX, CreateObjectPosition.TargetChest, victim);
    }
}
