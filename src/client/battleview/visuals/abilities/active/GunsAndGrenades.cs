using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What shoots

public sealed class FireAndRepositionVisuals() : StyledAbilityVisuals(Element.Steel, "dart", Move.Shot);
public sealed class FragBombVisuals() : StyledAbilityVisuals(Element.Steel, "grenade", Move.Splash);

/// <summary>Thrown at whoever, or whatever, stands there, and all around feel it.</summary>
public sealed class ExplosivePresentsVisuals() : StyledAbilityVisuals(Element.Fire, "grenade")
{
    protected override IEnumerator Show()
    {
        yield return Throw(GetInitialTarget());
        yield return Wave();
    }
}

/// <summary>In a frenzy most shots go anywhere.</summary>
public sealed class FrenziedFiringVisuals() : StyledAbilityVisuals(Element.Steel, "gun")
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

/// <summary>The chain draws the victim closer, and then the shooter to where it was.</summary>
public sealed class GrapnelLauncherVisuals() : StyledAbilityVisuals(Element.Steel, "hook", Move.Reel);

public sealed class HadesAutocannonsVisuals() : StyledAbilityVisuals(Element.Fire, "skull")
{
    [FromView] public float ArcTime = 0.5f;
    protected override IEnumerator Show() => Rake(ArcTime);
}

/// <summary>Embers go ahead to all whom the blast will reach.</summary>
public sealed class HarbingerOfDestructionVisuals() : StyledAbilityVisuals(Element.Fire, "blast")
{
    protected override IEnumerator Show()
    {
        Radiate([.. Utils.Board.Units.GetUnitsFromMessages(HitTargets)]);
        return Splash();
    }
}


public sealed class ShardgaleGrenadeLauncherVisuals() : StyledAbilityVisuals(Element.Cold, "grenade")
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

/// <summary>A gale of them.</summary>
public sealed class ShardgaleVisuals() : StyledAbilityVisuals(Element.Cold, "crystal")
{
    protected override string Sign => Thing;
    private const float Pause = 0.03f;
    protected override bool IsHurled => true;
    protected override IEnumerator Show() => Salvo(Pause);
}

public sealed class BrimflareMissileRackVisuals() : StyledAbilityVisuals(Element.Psychic, "rocket")
{
    protected override IEnumerator Show() => Salvo(0.1f);
}


/// <summary>One shot after the other: the next one leaves when the last has landed.</summary>
public sealed class HellfireShellsVisuals() : StyledAbilityVisuals(Element.Fire, "dart")
{
    private const float LongestFlight = 0.3f;
    protected override IEnumerator Show() => Salvo(LongestFlight);
}

public sealed class RenskethVisuals() : StyledAbilityVisuals(Element.Plasma, "trident", Move.Splash);
public sealed class PlasmaCannonVisuals() : StyledAbilityVisuals(Element.Plasma, "shell", Move.Splash);
public sealed class PlasmaGrenadeVisuals() : StyledAbilityVisuals(Element.Plasma, "grenade", Move.Splash);
public sealed class PrecisionShot_AttackVisuals() : StyledAbilityVisuals(Element.Cold, "dart", Move.Shot);

/// <summary>It flies to the victim, and then goes round it wave after wave.</summary>
public sealed class PsychicMaelstromVisuals() : StyledAbilityVisuals(Element.Psychic, "tendril")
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
public sealed class QuiravelMissileVisuals() : StyledAbilityVisuals(Element.Nature, "rocket", Move.Salvo)
{
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.QuiravelMissile_Attack) ?? RootGroup;
}

/// <summary>Runs to the victim, and shoots at all around.</summary>
public sealed class HeroicFusilladeVisuals() : StyledAbilityVisuals(Element.Holy, "dart")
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
public sealed class BrunhalRocketLauncher_AttackVisuals() : DelayedAbilityVisuals(Element.Blood, "rocket")
{
    protected override IEnumerator Show() => Salvo(inPairs: true);
}
