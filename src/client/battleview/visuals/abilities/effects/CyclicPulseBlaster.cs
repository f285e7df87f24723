using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>More shots of a second barrel.</summary>
[Shows(EffectType.CyclicPulseBlaster_AdditionalHits)]
public sealed class CyclicPulseBlasterEffectVisuals : AdditionalHitsVisuals
{
    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        var flying = 0;
        foreach (var hit in damage)
        {
            if (hit.WasExecuted || TargetUnit.IsNullOrDisposed()) continue;
            flying++;
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Projectile(Element.Energy), TargetUnit, hit, true, new() { StartingPivot = UnitViewPivotPoint.WeaponTip2 }, onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }
}
