using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Tracers from both sides of the board cross over everybody's head, and rain down.</summary>
[Shows(TriggeredAbilityType.EnvFlakFire)]
public sealed class EnvFlakFireVisuals : StyledPassiveVisuals
{
    private const int NumberOfProjectiles = 14;
    private const float FlakFireRate = 0.05f, Far = 16, Up = 9;

    protected override IEnumerator Show()
    {
        if (HitTargets.Count == 0) yield break;
        var middle = GetHitTargetsCenter();
        for (var i = 0; i < NumberOfProjectiles; i++)
        {
            Vector3 across = new(i % 2 == 0 ? Far : -Far, 0, Rng.Range(-6f, 6f));
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, Thing), middle + across, middle - across * 0.6f + new Vector3(0, Up, 0));
            yield return Utils.Flow.Wait.WaitForSeconds(FlakFireRate);
        }
        yield return Bombard(FlakFireRate);
    }
}
