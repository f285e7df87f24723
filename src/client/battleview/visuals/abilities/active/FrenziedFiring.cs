/*
 * Shoots up to 16 stray projectiles around the first target, one every 0.04 seconds, and then
 * plays the hits through Salvo.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires wildly around the caster, with many shots that miss.</summary>
[Shows(ActiveAbilityType.FrenziedFiring)]
public sealed class FrenziedFiringVisuals : FiringAroundVisuals
{
    private const int Strays = 16;
    private const float Reach = 4.5f, Pause = 0.04f;

    protected override IEnumerator Show()
    {
        // Without a target that has a place, the strays are left out and only Salvo runs.
        if (HitTargets.Count > 0 && PlaceOf(HitTargets[0]) is { } aim && !Caster.IsNullOrDisposed())
            for (var i = 0; i < Strays; i++)
            {
                // The caster can be disposed of during a pause, and then Salvo is skipped too.
                if (Caster.IsNullOrDisposed()) yield break;
                Vector3 beside = new(Engine.Rng.Range(-Reach, Reach), 0, Engine.Rng.Range(-Reach, Reach));
                Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, aim.Position + beside);
                yield return Utils.Flow.Wait.WaitForSeconds(Pause);
            }
        yield return Salvo(Pause);
    }
}
