/*
 * Describes how attacks that were aimed earlier look when they go off. Each class gives
 * DelayedAbilityVisuals an element, often also a thing and a pose, and a Show that picks one of
 * the inherited patterns, such as Salvo, Bombard, Beam, Sweep or Wave. Show is not an iterator in
 * these classes: it hands back the routine of the pattern, and the caller steps through that. To
 * change the look of an attack, change these values; to change a pattern, change the base class,
 * which affects the others that use it.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What goes off a turn after it was aimed

/// <summary>Light from the sky, also where nobody stands any more.</summary>
public sealed class AnnihilatorBeam_AttackVisuals : DelayedAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "bolt";
    protected override IEnumerator Show() => Smite();
}

/// <summary>Rockets of a craft that nobody sees.</summary>
public sealed class ValkyrieStrike_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// Passed to Bombard in place of the default that the other Bombard attacks here rely on.
    /// </summary>
    [FromView] public float RocketStaggerDelay = 0.1f;
    protected override Element? Own => Element.Steel;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Bombard(RocketStaggerDelay);
}

public sealed class SeekerMissileFrequencyLock_AttackVisuals : DelayedAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Bombard();
}

public sealed class TargetingProtocols_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// A far longer pause than the 0.04 and 0.03 that other attacks here give to Salvo, so these
    /// shots can be told apart.
    /// </summary>
    [FromView] public float DelayBetweenShots = 0.15f;
    protected override Element? Own => Element.Energy;
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}

public sealed class GazeOfOstrevan_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// The beam attacks set no Thing, unlike those that throw or swing something.
    /// </summary>
    protected override Element? Own => Element.Psychic;
    protected override IEnumerator Show() => Beam();
}

/// <summary>Two rails side by side. Whoever moved away is missed, and sees it.</summary>
public sealed class HeavyRailRifle_AttackVisuals : DelayedAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "dart";

    protected override IEnumerator Show()
    {
        // The choice is made when Show is called and not at the first step of the routine, so
        // HitTargets has to be filled by then.
        if (HitTargets.Count > 0) return Shot();
        // The unit named by the tag goes first. If there is none, the initial target is tried;
        // "as" binds more tightly than "??", so the cast applies to that target alone. A target
        // that is not a UnitView gives null, and Miss is called with it.
        return Miss(Utils.Stream.Info.GetUnit(TagKey.Damage_Safe_Target_Unit_Id) ?? GetInitialTarget() as UnitView);
    }
}

/// <summary>Everything at once, to all sides.</summary>
public sealed class GunnersKillOnSight_AttackVisuals : DelayedAbilityVisuals
{
    private const float Pause = 0.04f;
    protected override Element? Own => Element.Steel;
    protected override string Thing => "shell";
    protected override IEnumerator Show() => Salvo(Pause);
}

public sealed class NeedsMorePokka_AttackVisuals : DelayedAbilityVisuals
{
    private const float Pause = 0.03f;
    protected override string Pose => "LoadingIdle";
    protected override Element? Own => Element.Fire;
    protected override string Thing => "shell";
    protected override IEnumerator Show() => Salvo(Pause);
}

/// <summary>Straight through all who stand on the way.</summary>
public sealed class HereWeCome_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// Of the attacks here this is the one that sets RunsFirst, which goes with Charge: the unit
    /// itself moves instead of sending something.
    /// </summary>
    protected override bool RunsFirst => true;
    protected override string Pose => "ChargeIdle";
    protected override Element? Own => Element.Nature;
    protected override string Thing => "fist";
    protected override IEnumerator Show() => Charge();
}

public sealed class PoundThemToDust_AttackVisuals : DelayedAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "hammer";
    protected override IEnumerator Show() => Bombard();
}

public sealed class OverwhelmingWrath_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// Handed to Sweep explicitly, while the scythe attack further down leaves the time to the
    /// default.
    /// </summary>
    private const float Time = 0.4f;
    protected override string Pose => "AbilityIdle";
    protected override Element? Own => Element.Blood;
    protected override string Thing => "axe";
    protected override IEnumerator Show() => Sweep(Time);
}

public sealed class TheLantern_AttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "LoadingIdle";
    protected override Element? Own => Element.Holy;
    protected override IEnumerator Show() => Beam();
}

/// <summary>Out of the ground, ring by ring.</summary>
public sealed class TheWailingDoomStrikes_DelayedAttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "Strikes";
    protected override Element? Own => Element.Blood;
    protected override string Thing => "spike";
    /// <summary>
    /// Wave gets the caster and not a hit target, so this call needs no entry in HitTargets.
    /// </summary>
    protected override IEnumerator Show() => Wave(Caster);
}

public sealed class TheWailingDoomSweeps_DelayedAttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// Shares its element with the attack before it; pose, thing and pattern set the two apart.
    /// </summary>
    protected override string Pose => "Sweeps";
    protected override Element? Own => Element.Blood;
    protected override string Thing => "scythe";
    protected override IEnumerator Show() => Sweep();
}

public sealed class TheWrathOfUlveshUnleashed_AttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "Unleashed";
    protected override Element? Own => Element.Fire;
    protected override string Thing => "flame";
    protected override IEnumerator Show() => Wave(Caster);
}
