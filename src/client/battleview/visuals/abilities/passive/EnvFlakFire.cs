using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shots from both sides of the board cross above the units and rain down.</summary>
[Shows(TriggeredAbilityType.EnvFlakFire)]
public sealed class EnvFlakFireVisuals : StyledPassiveVisuals
{
    private const int NumberOfProjectiles = 14, SmokeAmount = 8;
    private const float FlakFireRate = 0.05f, Far = 16, Up = 9, Shake = 0.15f;

    protected override IEnumerator Show()
    {
        if (HitTargets.Count == 0) yield break;
        var middle = GetHitTargetsCenter();
        Utils.Flow.Wait.StartManagedCoroutine(Smoke(middle));
        // The hits are played during the fire.
        var hits = Utils.Flow.Wait.StartManagedCoroutine(Bombard(FlakFireRate));
        for (var i = 0; i < NumberOfProjectiles; i++)
        {
            Vector3 across = new(i % 2 == 0 ? Far : -Far, 0, Rng.Range(-6f, 6f));
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, Thing), middle + across, middle - across * 0.6f + new Vector3(0, Up, 0));
            Utils.Effects.Camera.PlayCriticalAttackCameraShake(Shake);
            yield return Utils.Flow.Wait.WaitForSeconds(FlakFireRate);
        }
        yield return hits;
    }

    /// <summary>Lets smoke hang over the whole board for a while.</summary>
    private IEnumerator Smoke(Vector3 middle)
    {
        for (var i = 0; i < SmokeAmount; i++)
        {
            Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Effect("dust", Element, 1.6f, 1.4f), middle + new Vector3(Rng.Range(-6f, 6f), Up / 2, Rng.Range(-6f, 6f)));
            yield return Utils.Flow.Wait.WaitForSeconds(Rng.Range(0.05f, 0.15f));
        }
    }
}
