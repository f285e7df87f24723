using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What strikes from near, shoots, or falls from the sky

/// <summary>A claw at the end of a cord, which its owner throws.</summary>
[Shows(ActiveAbilityType.CordClaw)]
public sealed class CordClawVisuals : StyledAbilityVisuals
{
    protected override bool IsHurled => true;
    protected override IEnumerator Show() => Salvo(0.1f);
}

/// <summary>Two claws close around the victim, and throw off all who stand near.</summary>
[Shows(ActiveAbilityType.CrushingClaws)]
public sealed class CrushingClawsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        Push();
    }
}

/// <summary>One attack after the other, and then its price or its reward.</summary>
[Shows(ActiveAbilityType.Ulcrath)]
public sealed class UlcrathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Suffer();
    }
}

/// <summary>The blade shows for which kind of attack it is held from now on.</summary>
[Shows(ActiveAbilityType.CorranditeGreatsword)]
public sealed class CorranditeGreatswordVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var isStrike = RootGroup.GetGroupMessage(GroupType.Effect_Refresh)?.Source == nameof(EffectType.CorranditeGreatswordStrike);
        Utils.Actions.Animate.SetAnimatorAbilityBool(Caster, "Strike", isStrike);
        ShowThing(Caster, isStrike ? Gesture.Fall : Gesture.Round);
        yield return Utils.Flow.Wait.WaitForSeconds(PropMotion.TimesOf(Gesture.Round).Ends);
    }
}

[Shows(ActiveAbilityType.BasiliskBarrage)]
public sealed class BasiliskBarrageVisuals : StyledAbilityVisuals
{
    [FromView] public float StaggerDelay = 0.2f;
    protected override IEnumerator Show() => Bombard(StaggerDelay);
}

[Shows(ActiveAbilityType.IncendiaryShells)]
public sealed class IncendiaryShellsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

/// <summary>A hail of shots that nobody can count, the shooter among its victims.</summary>
[Shows(ActiveAbilityType.PokkaPokkaPokka)]
public sealed class PokkaPokkaPokkaVisuals : StyledAbilityVisuals
{
    [FromView] public float shakeAmount = 0.5f;
    private const float Pause = 0.03f;
    private const int LeastShots = 9;

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayMinorCameraShake(shakeAmount);
        // Most of them find nobody.
        if (HitTargets.Count > 0) yield return Spray(PlaceOf(HitTargets[0]), LeastShots - HitTargets.Count, 0.05f);
        yield return Salvo(Pause);
        yield return Suffer();
    }
}

[Shows(ActiveAbilityType.Gloomdart)]
public sealed class GloomdartVisuals : StyledAbilityVisuals
{
    private const float WholeTime = 0.135f, LeastPause = 0.01f;
    protected override IEnumerator Show() => Salvo(WholeTime / Math.Max(1, HitTargets.Count) + LeastPause);
}

/// <summary>It bursts where it lands, and sets fire to what lies around.</summary>
[Shows(ActiveAbilityType.DaemonicOrdnance)]
public sealed class DaemonicOrdnanceVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Lay("crash", fromFirst: true);
}

[Shows(ActiveAbilityType.BrazierOfHolyFire)]
public sealed class BrazierOfHolyFireVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Lay("burst");
}

[Shows(ActiveAbilityType.WelmarisCherub)]
public sealed class WelmarisCherubVisuals() : StyledAbilityVisuals(Move.Beam);

/// <summary>A craft crosses the board and drags its ray over all who stand in line.</summary>
[Shows(ActiveAbilityType.DarkTalonStrike)]
public sealed class DarkTalonStrikeVisuals : StyledAbilityVisuals
{
    [FromView] public float DarkTalonFlyTime = 1;
    protected override IEnumerator Show() => Flyby(DarkTalonFlyTime);
}

[Shows(ActiveAbilityType.BringerOfDespair)]
public sealed class BringerOfDespairVisuals() : StyledAbilityVisuals(Move.Spread);

[Shows(ActiveAbilityType.FlailSwing)]
public sealed class FlailSwingVisuals : SwingingVisuals;

/// <summary>Whatever flies off reaches those around as well.</summary>
[Shows(ActiveAbilityType.GarrotvineCannon)]
public sealed class GarrotvineCannonVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.MartialInspiration)]
public sealed class MartialInspirationVisuals : BlowAbilityVisuals;

/// <summary>Marks the places that will burn. No ray yet: it would seem to have missed.</summary>
[Shows(ActiveAbilityType.AnnihilatorBeam)]
public sealed class AnnihilatorBeamVisuals : AimAbilityVisuals
{
    /// <summary>The ray will come from above, where the player looks from.</summary>
    protected override IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowardsPlayer();
}

/// <summary>Blow upon blow on one, and then one for everybody around at the same time.</summary>
[Shows(ActiveAbilityType.BloodyFury)]
public sealed class BloodyFuryVisuals : StyledAbilityVisuals
{
    /// <summary>Seconds for all blows on the first victim, however many there are.</summary>
    [FromView] public float AttackDuration = 0.6f;

    protected override IEnumerator Show()
    {
        if (HitTargets.FirstOrDefault(IsLeft) is not { } first) yield break;
        yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(PlaceOf(first)));
        Crash(PlaceOf(first), 0.85f);
        var onFirst = HitTargets.FindAll(target => IsLeft(target) && target.EntityId == first.EntityId);
        var lives = true;
        foreach (var target in onFirst)
        {
            lives &= !Kills(target);
            Strike(target, "slash", 0.85f);
            // Nobody goes on for long at somebody who has fallen.
            if (lives) yield return Utils.Flow.Wait.WaitForSeconds(AttackDuration / onFirst.Count);
        }
        foreach (var target in HitTargets.ToArray()) Strike(target, "slash");
    }
}

/// <summary>A cry that comes again and again, for everybody at once.</summary>
[Shows(ActiveAbilityType.DeathScream)]
public sealed class DeathScreamVisuals : PulseAbilityVisuals;

/// <summary>Nothing but an attack with a step after it.</summary>
[Shows(ActiveAbilityType.DevoutPush)]
public sealed class DevoutPushVisuals : StyledAbilityVisuals;
