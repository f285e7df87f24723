/*
 * Shakes the camera during the beam, then replays burst and hit animation up to three times on the
 * first hit target that is a unit.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The ray stays on its target, which plays its reaction for all that time.</summary>
[Shows(TriggeredAbilityType.GazeOfOstrevan_Attack)]
public sealed class GazeOfOstrevan_AttackVisuals : DelayedAbilityVisuals
{
    private const int ShakeRepetitions = 5, FakeHits = 3;
    private const float Pause = 0.15f, ShakeStrength = 1;

    protected override IEnumerator Show()
    {
        var victim = HitTargets.Select(PlaceOf).OfType<UnitView>().FirstOrDefault();
        // Without such a unit, neither shake nor beam is played.
        if (victim == null) yield break;
        Utils.Flow.Wait.StartManagedCoroutine(Utils.Effects.Camera.PlayRepeatedCameraShakes(AbilityVisualsUtils.CameraShake.Critical, Pause, ShakeRepetitions, ShakeStrength));
        yield return Beam();
        // Looks again before each round, so a dead or disposed victim ends the loop early.
        for (var i = 0; i < FakeHits && !victim.IsDisposed && !victim.IsDead(); i++)
        {
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
            ShowAt(victim, "burst", 0.7f);
            victim.PlayOnlyHitAnimation();
        }
    }
}
