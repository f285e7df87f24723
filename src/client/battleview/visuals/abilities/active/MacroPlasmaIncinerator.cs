/*
 * Plays a plasma attack and, in a separate class, the laying of plasma on tiles. The attack waits
 * for the caster's "fire" event, shoots at the nearest damage group and, once that shot is done,
 * sends one from the unit hit to each remaining target. Damage groups still open after that run
 * together, while the tile groups run one after another.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires a shot at the nearest target, from which a chain runs to the others.</summary>
[Shows(TriggeredAbilityType.MacroPlasmaIncinerator_Attack)]
public sealed class MacroPlasmaIncinerator_AttackVisuals : APassiveAbilityVisualsBase
{
    public ProjectileAnimationEventConfig projectileConfig = null!;

    internal override void SetArt(Element element) => projectileConfig = AbilityArt.Projectile(element);

    protected override IEnumerator ExecuteInternal()
    {
        var damage = GetGroupMessages(GroupType.Damage);
        Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, "fire", delay1Frame: true);
        if (Utils.Stream.Messages.SortByDistance(damage, Caster, useRealDistance: true) is [var nearest, .. var others])
        {
            // The flag is set before the spawn, because the callback of the projectile clears it
            // and ends the wait.
            var isFlying = true;
            Utils.Effects.Projectiles.SpawnProjectile(
                projectileConfig, Caster, nearest, true, new() { StartingPivot = UnitViewPivotPoint.WeaponTip2 }, _ => isFlying = false);
            yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
            if (Utils.Board.Units.Get(nearest) is not { } first) yield break;
            // Without other targets no callback would clear the flag, so it starts as false and
            // the wait ends at once. With targets A, B and C, A being nearest, both further shots
            // start from A's chest.
            isFlying = others.Count > 0;
            foreach (var other in others)
            {
                Utils.Effects.Projectiles.SpawnProjectile(
                    projectileConfig, first, other, true, new() { StartingPivot = UnitViewPivotPoint.Chest }, _ => isFlying = false);
            }
            yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
        }
        // Groups that have already run are left out, so none runs twice.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(damage.FindAll(group => !group.WasExecuted));
    }
}

/// <summary>Covers the ground with plasma, which burns units that enter it.</summary>
[Shows(ActiveAbilityType.MacroPlasmaIncinerator)]
public sealed class MacroPlasmaIncineratorVisuals : StyledAbilityVisuals
{
    /// <summary>There is no attack yet, so the caster only turns there.</summary>
    protected override bool RunsFirst => true;
    protected override IEnumerator Show() => Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(GetGroupMessages(EffectType.MacroPlasmaIncinerator_Tile));
}
