/*
 * Plays an attack as one arc through all hit units. Messages that precede the attack and its blows
 * are executed first, because the arc itself plays the damage at each jump.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The shock jumps from one target to the next, beginning with the nearest.</summary>
[Shows(ActiveAbilityType.ElectroShock_NormalAttack)]
public sealed class ElectroShock_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>The point in front of the caster from which the shock starts.</summary>
    private static readonly Vector3 _beforeCaster = new(0, 0, 0.6f);

    protected override IEnumerator ExecuteInternal()
    {
        if (GetGroupMessage(GroupType.NormalAttack_AtomicDamage) is not { } attack) yield break;
        var flow = Utils.Flow;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget(false);
        ShowMark();
        Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
        yield return flow.Wait.WaitForGenericAnimationEvent(Caster, FIRE_REMAINING_EVENT, delay1Frame: true);
        // Copied into a list, so that the same blows serve both the messages before them and the
        // arc.
        var blows = HitTargets.Where(IsLeft).ToList();
        yield return flow.Execute.ExecuteAndWaitForMessagesBefore(MainGroup, attack, GetInfoMessage(0) is { } info ? [info] : null);
        yield return flow.Execute.ExecuteAndWaitForMessagesBefore(attack, blows);
        yield return flow.Execute.ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(attack);
        // Distance is measured from the point before the caster: of two units equally near to him,
        // the one in front is struck first.
        yield return Utils.Effects.Projectiles.WaitForJumpingArcToHitTargets(
            [.. Utils.Stream.Messages.SortByDistance(blows, Caster, useRealDistance: true, _beforeCaster)], AbilityArt.Projectile(Element), showDamageFlyoutOnHit: true, waitUntilProjectileHit: true);
    }
}
