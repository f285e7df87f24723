/*
 * Shows three abilities step by step instead of through one ready move. Each lets the caster play
 * an animation and waits for its event, "fire" or "heal", before any damage or repair is executed,
 * so that the numbers appear with the gesture. The two attacks collect their damage groups before
 * that animation begins.
 */
using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>One shot at the nearest target, and from there a chain to the others.</summary>
[Shows(TriggeredAbilityType.MacroPlasmaIncinerator_Attack)]
public sealed class MacroPlasmaIncinerator_AttackVisuals : APassiveAbilityVisualsBase
{
    [FromView] public ProjectileAnimationEventConfig projectileConfig = null!;

    protected override IEnumerator ExecuteInternal()
    {
        var damage = GetGroupMessages(GroupType.Damage);
        Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, "fire", delay1Frame: true);
        // Sorted by real distance, the first group becomes the start of the chain. An empty list
        // does not match, and the code goes on to the last line.
        if (Utils.Stream.Messages.SortByDistance(damage, Caster, useRealDistance: true) is [var nearest, .. var others])
        {
            var isFlying = true;
            Utils.Effects.Projectiles.SpawnProjectile(
                projectileConfig, Caster, nearest, true, new() { StartingPivot = UnitViewPivotPoint.WeaponTip2 }, _ => isFlying = false);
            // The callback of the projectile clears the flag, which holds the coroutine here until
            // the nearest target is reached.
            yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
            if (Utils.Board.Units.Get(nearest) is not { } first) yield break;
            // With a single target no further projectile would clear the flag, so it has to be
            // false from the start, or the wait below would never end.
            isFlying = others.Count > 0;
            foreach (var other in others)
            {
                Utils.Effects.Projectiles.SpawnProjectile(
                    projectileConfig, first, other, true, new() { StartingPivot = UnitViewPivotPoint.Chest }, _ => isFlying = false);
            }
            // All projectiles share one flag, so the first to land ends this wait.
            yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
        }
        // Groups that were already executed are left out, so no hit is played twice.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(damage.FindAll(group => !group.WasExecuted));
    }
}

/// <summary>A charged sun releases its damage in pulses.</summary>
[Shows(TriggeredAbilityType.SolarAtomizer_PendingAttack)]
public sealed class SolarAtomizer_AttackVisuals : APassiveAbilityVisualsBase
{
    /// <summary>
    /// Seconds for all pulses together: with three pulses each lasts about 0.17.
    /// </summary>
    [FromView] public float Duration = 0.5f;
    private const int Pulses = 3;
    private const float Shake = 0.5f;

    protected override GroupMessage? GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup);

    protected override IEnumerator ExecuteInternal()
    {
        // Grouped by entity, so that each pulse can take one blow from every unit's own list.
        var damage = Utils.Stream.Messages.GetMessagesByEntity(GetGroupMessages(GroupType.Damage));
        var tiles = GetTileViewsFromEffectGroup(GetGroupMessages(GroupType.Effect_Refresh));
        Utils.Actions.Animate.SetAnimatorParameter(Caster, "ChargeIdle", false);
        // Without tiles there is no centre to turn to, and the caster keeps his direction.
        if (tiles.Count > 0) yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(tiles));
        if (Caster.GetVisualElement("solarIdle") != null) Utils.Effects.VisualElements.StopParticleSystemsInVisualElement(Caster, "solarIdle");
        Utils.Actions.Animate.PlayCasterAbilityAnimationNow(ABaseUnitView.AbilityAnimationType.AuxiliaryAbility, UnitTimelines.Type.Ability1_2);
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, "fire", delay1Frame: true);
        Utils.Effects.Camera.PlayCriticalAttackCameraShake(Shake);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound("explosion"));
        // Pulse n plays the nth blow of each unit. A unit with two blows is struck in pulses 0 and
        // 1, and in pulse 2 only the tiles flare.
        for (var pulse = 0; pulse < Pulses; pulse++)
        {
            foreach (var tile in tiles) ShowAt(tile, pulse == 0 ? "column" : "burst", 0.9f);
            foreach (var messages in damage.Values)
            {
                if (pulse < messages.Count && messages[pulse].Group is { } blow) Strike(blow);
            }
            Utils.Effects.Camera.PlayCriticalAttackCameraShake(Shake);
            yield return Utils.Flow.Wait.WaitForSeconds(Duration / Pulses);
        }
    }
}

/// <summary>A repair whose current strikes back at enemies beside it.</summary>
[Shows(ActiveAbilityType.Repair_GalvanicField)]
public sealed class Repair_GalvanicFieldVisuals : AActiveAbilityVisualsBase
{
    protected override IEnumerator ExecuteInternal()
    {
        ShowSign();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        // Without a target only the light and the dome are left out; the animation and the repair
        // still follow.
        if (GetInitialTarget() is { } machine)
        {
            Shine(StyledVisualsExtensions.MiddleOf(Caster), machine, 1.2f);
            ShowAt(machine, "dome", 1.1f);
        }
        Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, "heal", delay1Frame: true);
        // Held back until the "heal" event, so that the repair does not show before the gesture.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(GetStepMessages(StepType.RepairInfo));
    }
}
