/*
 * Plays the shows of abilities that work from afar: shots, volleys, beams, breaths, waves and
 * things that fall from the sky. Show picks the course by its choice of inherited helper, and Own
 * and Thing say in which element and with which figure it is played. Shows of several steps are
 * iterators, where a strike comes first and what remains of it, such as a summoned unit or a web
 * on the ground, comes after. Two of them note the places of their targets before they strike. The
 * boss breaths share one Show through an abstract class, and two attacks build on
 * SpecialNormalAttackVisuals instead.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What shoots, burns, or falls from the sky

/// <summary>What it bites off, it keeps.</summary>
public sealed class SpiritLeechVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "jaw";

    protected override IEnumerator Show()
    {
        // The places are taken before the blow and put into an array at once. A lazy query would
        // call PlaceOf only when Draw reads it, after the bite, when a victim may have moved or be
        // gone. With no target the array is empty, and both steps still run.
        IBoardElementView[] bitten = [.. HitTargets.Select(PlaceOf)];
        yield return Blow();
        yield return Draw(bitten);
    }
}

public sealed class StaffOfStarsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "star";
    protected override IEnumerator Show() => Splash();
}

public sealed class KlunkbombVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "grenade";
    protected override IEnumerator Show() => Splash();
}

/// <summary>First the ground freezes, then a whirl stands over each who is on ice.</summary>
public sealed class StormcallerVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "twister";

    protected override IEnumerator Show()
    {
        // Lay is told by name what to put down, so the ground gets a ring while the twister from
        // Thing is kept for Bombard(). The ice must lie first, because the whirls stand over those
        // who are on it.
        yield return Lay("ring");
        yield return Bombard();
    }
}

public sealed class StormOfWrathVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "bolt";
    /// <summary>
    /// ChainLightningVisuals and ArcScourgeVisuals make the same bare call, so a change to Chain()
    /// shows in all three; they differ in element or figure only.
    /// </summary>
    protected override IEnumerator Show() => Chain();
}

public sealed class ChainLightningVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "bolt";
    protected override IEnumerator Show() => Chain();
}

public sealed class ArcScourgeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "flail";
    protected override IEnumerator Show() => Chain();
}

/// <summary>All power in one shot.</summary>
public sealed class SuperchargeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "bolt";
    /// <summary>
    /// One shot, but played with Splash() like the grenades, not with Shot() like HolyBoltVisuals.
    /// </summary>
    protected override IEnumerator Show() => Splash();
}

public sealed class TwinSeekerMissileSystemVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// The pause handed to Salvo, shorter than the 0.08 of RocketBarrageVisuals. It is copied at
    /// the call, so a volley under way keeps the old value.
    /// </summary>
    [FromView] public float DelayBetweenProjectiles = 0.05f;
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}

public sealed class BlightGrenadesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "grenade";
    protected override IEnumerator Show() => Splash();
}

public sealed class EntropyCannonsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "shell";
    /// <summary>
    /// The figure does not settle the course: "shell" goes with Beam() here, with Bombard() in
    /// BombardmentVisuals and with Splash() in MegaShooterMayhemVisuals.
    /// </summary>
    protected override IEnumerator Show() => Beam();
}

/// <summary>It bursts where it lands, and its splinters hold whom they reach.</summary>
public sealed class FestrangMortarVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "shell";
    /// <summary>
    /// With fromFirst set, the cloud fits a shell that bursts in one spot and spreads from there;
    /// StormcallerVisuals leaves it out, as its ice has no such spot. The shell itself gets no step
    /// of its own here.
    /// </summary>
    protected override IEnumerator Show() => Lay("cloud", fromFirst: true);
}

/// <summary>Flies over all, and burns them while it lands.</summary>
public sealed class LightOfCaldrethVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "wings";

    protected override IEnumerator Show()
    {
        yield return Fly();
        // Called only when the sequence goes on after Fly(), so the burning belongs to the
        // landing. Swapped, it would burn before it takes off.
        yield return Beam();
    }
}

public sealed class AirshipStrike_AttackVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "ship";
    /// <summary>
    /// No flight time is given, so the helper's own holds; DarkDragonVisuals sets one.
    /// </summary>
    protected override IEnumerator Show() => Flyby();
}

public sealed class BarkBlastVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "leaf";
    /// <summary>
    /// Without a pause the helper's own spacing holds, as in RapidShotVisuals and
    /// EmptyTheNetVisuals.
    /// </summary>
    protected override IEnumerator Show() => Salvo();
}

public sealed class BarrelOfBrewVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "barrel";
    protected override IEnumerator Show() => Splash();
}

public sealed class BlizzardVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "snow";
    protected override IEnumerator Show() => Bombard();
}

public sealed class BombardmentVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "shell";
    protected override IEnumerator Show() => Bombard();
}

/// <summary>A cone of breath, of which something stays on the ground.</summary>
public abstract class BossBreathVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// The four boss breaths below add only Own and Thing, so a change here reaches them all.
    /// FireBreathVisuals and WebSprayVisuals call Breathe() for themselves and would not follow.
    /// Own and Thing are not set here, so a new breath that forgets one falls back on the base
    /// class.
    /// </summary>
    protected override IEnumerator Show() => Breathe();
}

public sealed class BossBreathDarknessVisuals : BossBreathVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "skull";
}

public sealed class BossBreathFireVisuals : BossBreathVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "flame";
}

public sealed class BossBreathIceVisuals : BossBreathVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "crystal";
}

public sealed class BossBreathSpiderVisuals : BossBreathVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "web";
}

/// <summary>It finds everybody who stands in the dark, and something steps out of it.</summary>
public sealed class CallToDarknessVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "eye";

    protected override IEnumerator Show()
    {
        yield return Smite();
        // Comes after Smite(), so the dark has found its victims before something steps out of it.
        yield return Summon();
    }
}

public sealed class CursedArrowVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "dart";
    /// <summary>
    /// The dart goes through Ricochet(), as the blade of SwordStormVisuals does, and not through
    /// the Shot() of a single bolt.
    /// </summary>
    protected override IEnumerator Show() => Ricochet();
}

/// <summary>A dragon flies over the line and breathes on it. Something dark takes the place of the dead.</summary>
public sealed class DarkDragonVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// Goes to Flyby as the time of the flight only; the summoning after it is not made longer or
    /// shorter by this.
    /// </summary>
    [FromView] public float DragonFlyTime = 1;
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "wings";

    protected override IEnumerator Show()
    {
        yield return Flyby(DragonFlyTime);
        // The places of the dead are free only once the breath has passed, so this has to stay
        // last.
        yield return Summon();
    }
}

/// <summary>The catch flies at everybody, and goes on fighting.</summary>
public sealed class EmptyTheNetVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "fish";

    protected override IEnumerator Show()
    {
        yield return Salvo();
        // The same catch that was thrown goes on fighting, so it may rise only after the volley.
        // Growing lets it come up where it is, as FromSky would look like a second throw.
        yield return Summon(Arrival.Growing);
    }
}

public sealed class FireBreathVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "flame";
    protected override IEnumerator Show() => Breathe();
}

public sealed class FloodOfCrabsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "bug";
    /// <summary>
    /// The caster is named as the one the wave goes out from, as in NightrippleVisuals; the helper
    /// takes it as an argument and could be given another.
    /// </summary>
    protected override IEnumerator Show() => Wave(Caster);
}

public sealed class FrostSpikesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "spike";
    protected override IEnumerator Show() => Bombard();
}

/// <summary>A hook on a chain.</summary>
public sealed class GetOverHereVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// RopeHookVisuals has the same chain and the same Shot(), so Steel against Nature is all that
    /// parts the two hooks.
    /// </summary>
    protected override Element? Own => Element.Steel;
    protected override string Thing => "chain";
    protected override IEnumerator Show() => Shot();
}

public sealed class HolyBoltVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "bolt";
    protected override IEnumerator Show() => Shot();
}

/// <summary>The caster's bird sweeps over a whole line.</summary>
public sealed class Kaln_StoopingFalconVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "wings";
    protected override IEnumerator Show() => Flyby();
}

/// <summary>A volley of its own weapons, as in any attack.</summary>
public sealed class SentinelDirectivesVisuals : SpecialNormalAttackVisuals
{
    /// <summary>
    /// Neither Own nor Show is set, so the element and the whole course come from the normal
    /// attack, and just the figure is swapped for a drone.
    /// </summary>
    protected override string Thing => "drone";
}

/// <summary>
/// An empty body will do because the base class has an answer of its own for Own, Thing and Show.
/// Were one of them made abstract there, this class would no longer compile.
/// </summary>
public sealed class TestDamageMachineVisuals : StyledAbilityVisuals;

/// <summary>What it takes from one, it shares with its own.</summary>
public sealed class LifeStealVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "skull";

    protected override IEnumerator Show()
    {
        // Noted before the beam for the same reason as in SpiritLeechVisuals: Draw must start from
        // where the victims stood when they were struck.
        IBoardElementView[] drained = [.. HitTargets.Select(PlaceOf)];
        yield return Beam();
        yield return Draw(drained);
        // Sharing comes last, since there is nothing to share until Draw has brought it in. The
        // order is strike, take, give.
        yield return Bless();
    }
}

/// <summary>They are what it shoots with.</summary>
public sealed class MegaShooterMayhemVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "shell";

    protected override IEnumerator Show()
    {
        yield return Splash();
        // They are the shells, so they arrive from the sky and only after the splash; another
        // arrival would break the link between shot and unit.
        yield return Summon(Arrival.FromSky);
    }
}

/// <summary>The rock stays where it fell.</summary>
public sealed class MeteoriteVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "rock";

    protected override IEnumerator Show()
    {
        yield return Bombard();
        // The rock has already come down in Bombard(), so no FromSky is asked for; that would let
        // it fall twice.
        yield return Summon();
    }
}

/// <summary>They come down on one after the other.</summary>
public sealed class MurderOfCrowsVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// A constant, so unlike DelayBetweenProjectiles in the rocket shows it cannot be set on an
    /// instance. At 0.1 it is the longest pause handed to Salvo here, which lets the crows be seen
    /// one by one.
    /// </summary>
    private const float Pause = 0.1f;
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "crow";
    protected override IEnumerator Show() => Salvo(Pause);
}

public sealed class NaturesStrikeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "bolt";
    /// <summary>
    /// The bolt comes by Smite(), as the light of MassHealVisuals does; HolyBoltVisuals has the
    /// same figure but shoots it.
    /// </summary>
    protected override IEnumerator Show() => Smite();
}

public sealed class NightrippleVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "moon";
    protected override IEnumerator Show() => Wave(Caster);
}

public sealed class RainOfIceVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Bombard();
}

public sealed class RapidShotVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Salvo();
}

public sealed class RocketBarrageVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// Only the starting value: the field is public and read when Show() is called, so it must be
    /// set before that.
    /// </summary>
    [FromView] public float DelayBetweenProjectiles = 0.08f;
    protected override Element? Own => Element.Fire;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}

public sealed class RopeHookVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "chain";
    protected override IEnumerator Show() => Shot();
}

/// <summary>The blade flies from one to the next.</summary>
public sealed class SwordStormVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "sword";
    protected override IEnumerator Show() => Ricochet();
}

/// <summary>Out, and back with whoever sticks to it.</summary>
public sealed class TongueStrikeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "tendril";
    /// <summary>
    /// Out and back are one Beam() here; there is no second step for the pull, so the way back is
    /// the helper's affair.
    /// </summary>
    protected override IEnumerator Show() => Beam();
}

public sealed class WebChuckVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "web";

    protected override IEnumerator Show()
    {
        yield return Shot();
        // The web must have flown before it can lie on the ground. What is laid is a ring and not
        // the "web" of Thing, and fromFirst lets it start where the shot went.
        yield return Lay("ring", fromFirst: true);
    }
}

public sealed class WebSprayVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "web";
    protected override IEnumerator Show() => Breathe();
}

public sealed class NormalBossAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>
    /// As with SentinelDirectivesVisuals, only the figure is replaced, so a change to the normal
    /// attack reaches bosses too.
    /// </summary>
    protected override string Thing => "fist";
}
