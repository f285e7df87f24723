using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What shoots

/// <summary>Thrown at whoever, or whatever, stands there, and all around feel it.</summary>
[Shows(ActiveAbilityType.ExplosivePresents)]
public sealed class ExplosivePresentsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Throw(GetInitialTarget());
        yield return Wave();
    }
}

/// <summary>In a frenzy most shots go anywhere.</summary>
[Shows(ActiveAbilityType.FrenziedFiring)]
public sealed class FrenziedFiringVisuals : StyledAbilityVisuals
{
    private const int Strays = 16;
    private const float Reach = 4.5f, Pause = 0.04f;

    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0 && PlaceOf(HitTargets[0]) is { } aim && !Caster!.IsNullOrDisposed())
            for (var i = 0; i < Strays; i++)
            {
                if (Caster!.IsNullOrDisposed()) yield break;
                Vector3 beside = new(Engine.Rng.Range(-Reach, Reach), 0, Engine.Rng.Range(-Reach, Reach));
                Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, aim.Position + beside);
                yield return Utils.Flow.Wait.WaitForSeconds(Pause);
            }
        yield return Salvo(Pause);
    }
}

[Shows(ActiveAbilityType.HadesAutocannons)]
public sealed class HadesAutocannonsVisuals : StyledAbilityVisuals
{
    [FromView] public float ArcTime = 0.5f;
    protected override IEnumerator Show() => Rake(ArcTime);
}

/// <summary>Embers go ahead to all whom the blast will reach.</summary>
[Shows(ActiveAbilityType.HarbingerOfDestruction)]
public sealed class HarbingerOfDestructionVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Radiate([.. Utils.Board.Units.GetUnitsFromMessages(HitTargets)]);
        return Splash();
    }
}

[Shows(ActiveAbilityType.ShardgaleGrenadeLauncher)]
public sealed class ShardgaleGrenadeLauncherVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

/// <summary>A gale of them.</summary>
[Shows(ActiveAbilityType.Shardgale)]
public sealed class ShardgaleVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.03f;
    protected override bool IsHurled => true;
    protected override IEnumerator Show() => Salvo(Pause);
}

[Shows(ActiveAbilityType.BrimflareMissileRack)]
public sealed class BrimflareMissileRackVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

/// <summary>One shot after the other: the next one leaves when the last has landed.</summary>
[Shows(ActiveAbilityType.HellfireShells)]
public sealed class HellfireShellsVisuals : StyledAbilityVisuals
{
    private const float LongestFlight = 0.3f;
    protected override IEnumerator Show() => Salvo(LongestFlight);
}

/// <summary>It flies to the victim, and then goes round it wave after wave.</summary>
[Shows(ActiveAbilityType.PsychicMaelstrom)]
public sealed class PsychicMaelstromVisuals : StyledAbilityVisuals
{
    [FromView] public float DelayBetweenDamages = 0.1f;

    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } victim) yield break;
        yield return this.Send([(victim, "glare")], Element);
        yield return Pulse(victim, DelayBetweenDamages);
    }
}

/// <summary>A rocket for each blow, and for each place around the victim where nobody stands.</summary>
[Shows(ActiveAbilityType.QuiravelMissile)]
public sealed class QuiravelMissileVisuals() : StyledAbilityVisuals(Move.Salvo)
{
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.QuiravelMissile_Attack) ?? RootGroup;
}

/// <summary>Runs to the victim, and shoots at all around.</summary>
[Shows(ActiveAbilityType.HeroicFusillade)]
public sealed class HeroicFusilladeVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.05f;
    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return Salvo(Pause);
    }
}

/// <summary>The rockets that were called a turn ago, two at a time.</summary>
[Shows(TriggeredAbilityType.BrunhalRocketLauncher_Attack)]
public sealed class BrunhalRocketLauncher_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(inPairs: true);
}

[Shows(ActiveAbilityType.FireAndReposition)]
public sealed class FireAndRepositionVisuals : ShotAbilityVisuals;
[Shows(ActiveAbilityType.FragBomb)]
public sealed class FragBombVisuals : SplashAbilityVisuals;

/// <summary>The chain draws the victim closer, and then the shooter to where it was.</summary>
[Shows(ActiveAbilityType.GrapnelLauncher)]
public sealed class GrapnelLauncherVisuals : ReelAbilityVisuals;
[Shows(ActiveAbilityType.Rensketh)]
public sealed class RenskethVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.PlasmaCannon)]
public sealed class PlasmaCannonVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.PlasmaGrenade)]
public sealed class PlasmaGrenadeVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.PrecisionShot_Attack)]
public sealed class PrecisionShot_AttackVisuals : ShotAbilityVisuals;
