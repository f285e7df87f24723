/*
 * Fires a projectile from the second weapon tip for each damage message not yet executed. If the
 * unit is not idle, the shot waits for its animation event. The method ends when no projectile is
 * flying any more.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Additional shots from a second barrel.</summary>
[Shows(EffectType.CyclicPulseBlaster_AdditionalHits)]
public sealed class CyclicPulseBlasterEffectVisuals : AdditionalHitsVisuals
{
    /// <summary>
    /// Upper limit in seconds, so that an animation without the event cannot hold up the shots for
    /// good.
    /// </summary>
    private const float LongestWaitForShot = 0.5f;

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        var flying = 0;
        foreach (var hit in damage)
        {
            if (hit.WasExecuted || TargetUnit.IsNullOrDisposed()) continue;
            // The unit has to raise its weapon first.
            if (TargetUnit.State != UnitState.Idle)
            {
                // Clears earlier events first, so that one left from a previous shot does not
                // release this one too early.
                Utils.Flow.Wait.ClearAnimationEvents(TargetUnit, "fire2");
                yield return Utils.Flow.Wait.WaitForGenericAnimationEventAny(TargetUnit, ["fire2", "fire2_remaining"], LongestWaitForShot);
                // Checked again, because the unit may have gone during the wait.
                if (TargetUnit.IsNullOrDisposed()) continue;
            }
            // Counted up before the spawn and down in onFinish, which the wait at the end relies
            // on.
            flying++;
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Projectile(Element.Energy), TargetUnit, hit, true, new() { StartingPivot = UnitViewPivotPoint.WeaponTip2 }, onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }
}
