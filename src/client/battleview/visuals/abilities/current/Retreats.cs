/*
 * Plays the exit of a guild boss at the end of a battle. ExecuteInternal shows the sign, waits,
 * hides the bars and selection marks, and then picks one way out by the boss's traits: flight,
 * portal, drive, column of light, or a run. The moving exits start a fade beside the movement,
 * timed so that both end together. FindWayOut supplies the goal for those that leave across the
 * board.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>A boss whom nobody has beaten leaves when the battle ends, each in the way of his kind.</summary>
[Shows(TriggeredAbilityType.GuildBossRunAway)]
public sealed class GuildBossRunAwayVisuals() : StyledPassiveVisuals(Element.Steel, "horn")
{
    private const float DelayBeforeRunAway = 0.7f, FadeTime = 0.3f, FlightTime = 1.5f, FlyHeight = 12, TeleportTime = 0.75f, EndDistance = 40, WalkTime = 1.6f, ChargeTime = 0.7f, DriveTime = 1.8f, WayOut = 12;

    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    protected override IEnumerator ExecuteInternal()
    {
        ShowSign();
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element));
        yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeRunAway);
        // The boss may have gone during the wait, and everything below needs a live view.
        if (Caster.IsNullOrDisposed()) yield break;
        Caster.HideHealthAndArmorBar(1);
        Caster.HideAllSelectionVisualizations();
        bool Is(UnitTrait trait) => Caster.Traits.Contains(trait);
        // The first match wins, so a flying daemon flies and does not use the portal. Hulking or
        // multi-tile bosses cover the same distance in 0.7 s where others take 1.6 s.
        yield return Is(UnitTrait.Flying) ? Fly() : Is(UnitTrait.Chaos) || Is(UnitTrait.Daemon) ? GoThroughPortal() : Is(UnitTrait.Mechanical) || Is(UnitTrait.Vehicle) ? Drive()
            : Is(UnitTrait.Dominion) ? Teleport(Caster) : Run(Is(UnitTrait.Hulking) || CasterUnit?.IsMultiTile == true ? ChargeTime : WalkTime);
    }

    private IEnumerator Fly()
    {
        ShowAt(Caster, "dust", 1.6f);
        Caster.SetAnimatorParameter("Move", true);
        // Starts before the move is awaited, so both run side by side: the fade begins at 1.5 -
        // 0.3 = 1.2 s and ends as the flight does.
        Fade(FlightTime - FadeTime);
        yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, FindWayOut(), FlightTime, FlyHeight, 1.6f);
    }

    private IEnumerator GoThroughPortal()
    {
        ShowAt(Caster, "warp", 1.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        Fade(0);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        ShowAt(Caster, "ring", 1.5f);
    }

    /// <summary>Up in a column of light.</summary>
    private IEnumerator Teleport(AUnitView boss)
    {
        ShowAt(boss, "column", 1.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        // Read once, so that start and end share the same base: the boss rises straight up by 40
        // units.
        var start = boss.Position;
        Fade(TeleportTime - FadeTime);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(boss, start, start + new Vector3(0, EndDistance, 0), TeleportTime);
    }

    /// <summary>It turns on the spot first.</summary>
    private IEnumerator Drive()
    {
        var goal = FindWayOut();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(goal);
        ShowAt(Caster, "dust", 1.6f);
        // Run turns the boss to the goal again and works the goal out anew, so the turn above is
        // there for its visible rotation.
        yield return Run(DriveTime);
    }

    private IEnumerator Run(float seconds)
    {
        // Drive gets here after a rotation that takes time, so the check made in ExecuteInternal
        // no longer suffices.
        if (Caster.IsNullOrDisposed()) yield break;
        var goal = FindWayOut();
        Caster.LookAt(goal);
        Caster.SetAnimatorParameter("Move", true);
        ShowAt(Caster, "dust", 1.3f);
        Fade(seconds - FadeTime);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, goal, seconds);
    }

    /// <summary>Away from those who stand against him.</summary>
    private Vector3 FindWayOut()
    {
        var enemies = Views.GetAllUnitViews().Where(unit => unit.IsFriend != Caster.IsFriend && !unit.IsDead()).Select(unit => unit.Position).ToArray();
        // Points from the average enemy position to the boss, flattened to the ground and cut to
        // length 1. With the boss at (3,0,4) and enemies at (1,0,4) and (5,0,0), the average is
        // (3,0,2), the direction (0,0,1) and the way out (3,0,16).
        var away = enemies.Length == 0 ? Vector3.UnitZ : ((Caster.Position - enemies.Aggregate(Vector3.Zero, (sum, at) => sum + at) / enemies.Length) with { Y = 0 }).NormalizedOrZero();
        // A boss standing exactly at the average has no direction, and without this fallback he
        // would stay on the spot.
        return Caster.Position + (away == default ? Vector3.UnitZ : away) * WayOut;
    }

    /// <summary>
    /// Returns at once; the fade runs as a coroutine of its own while the caller goes on to move
    /// the boss.
    /// </summary>
    private void Fade(float delay) => Utils.Flow.Wait.StartManagedCoroutine(FadeLater(delay));

    private IEnumerator FadeLater(float delay)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(delay);
        if (!Caster.IsNullOrDisposed()) Caster.PlayFinalFade(null, FadeTime);
    }
}
