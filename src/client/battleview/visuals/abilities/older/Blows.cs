/*
 * Plays the shows of abilities that strike at close range: blows, charges, dives, tosses and
 * attacks on all around. A class names its element in Own and its figure in Thing, and its Show
 * picks one or two inherited helpers that do the moving. Where Show returns a helper directly,
 * that enumerator is passed on as it is; where Show is an iterator, the order of the yields is the
 * order of the steps, and a later helper is not called until the sequence is resumed.
 * PewPewAttackVisuals differs: it builds on SpecialNormalAttackVisuals and replaces ShowMark, not
 * Show.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What strikes from near

/// <summary>Over the heads of all who stand on the way.</summary>
public sealed class SlashingDiveVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "claw";
    /// <summary>
    /// StoopingFalconVisuals makes the same call with 2, so either show can be tuned by its number
    /// without touching the shared helper.
    /// </summary>
    protected override IEnumerator Show() => Pass(3);
}

/// <summary>One attack after the other, and the blades never stand still.</summary>
public sealed class StormOfFlensingBladesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "saw";

    protected override IEnumerator Show()
    {
        // This call is not yielded, so nothing waits here: the saw is shown and Pulse() is called
        // in the same step. A yield between the two would part them.
        ShowThing(Caster, Gesture.Round, 1.2f);
        yield return Pulse();
    }
}

/// <summary>Whoever comes running strikes one, all others strike everybody around.</summary>
public sealed class TacticalPrecisionVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// Reaches only the Sweep branch of Show, so a new value leaves the charging blow as it is.
    /// </summary>
    [FromView] public float ArcTime = 0.3f;
    /// <summary>
    /// Read afresh from the shared stream info at each access and not kept, so the flag must
    /// already be right for this ability when Show() is called.
    /// </summary>
    private bool IsCharging => Utils.Stream.Info.GetBoolean(TagKey.Is_Charging);
    protected override Element? Own => Element.Energy;
    protected override string Thing => "spear";
    /// <summary>
    /// Show is no iterator, so the choice falls when it is called, and a later change of the flag
    /// does not switch a show that has begun. Flag true gives one falling blow; flag false gives
    /// Sweep(0.3), unless ArcTime was changed.
    /// </summary>
    protected override IEnumerator Show() => IsCharging ? Blow(Gesture.Fall) : Sweep(ArcTime);
}

/// <summary>The victim flies off, and the caster takes its place.</summary>
public sealed class ThunderousAssaultVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "hammer";

    protected override IEnumerator Show()
    {
        yield return Blow();
        // Must stay behind the blow: swapped, the victim would fly off before the hammer strikes.
        yield return Toss();
    }
}

public sealed class UnparalleledFerocityVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "claw";
    protected override IEnumerator Show() => Blow();
}

/// <summary>Nobody on the way stops it.</summary>
public sealed class UnstoppableMomentumReworkedVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// Goes with Rampage() below. The three charges that return Rampage() are also the ones that
    /// set this, so whoever changes one of the two should look at the other.
    /// </summary>
    protected override bool RunsFirst => true;
    protected override Element? Own => Element.Fire;
    protected override string Thing => "horn";
    protected override IEnumerator Show() => Rampage();
}

/// <summary>Two who stand near are struck at once.</summary>
public sealed class PellenorSplendoraVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "shield";
    /// <summary>
    /// Two may be struck, but there is one call and no loop over targets here; whom it reaches is
    /// left to the helper.
    /// </summary>
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

public sealed class MurderousSwingVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// Copied into Sweep at the call, so a new value counts from the next show on and not for one
    /// under way.
    /// </summary>
    [FromView] public float arcTime = 0.35f;
    protected override Element? Own => Element.Blood;
    protected override string Thing => "sword";
    protected override IEnumerator Show() => Sweep(arcTime);
}

/// <summary>A bite that drives back all around, and a snake stays.</summary>
public sealed class CobraPushVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "jaw";

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        // No arrival is named, so the helper decides how the snake comes; ForHonorVisuals and
        // DiveBombingVisuals name theirs.
        yield return Summon();
    }
}

public sealed class CrushingTossVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "fist";
    protected override IEnumerator Show() => Toss();
}

public sealed class DanceOfDaggersVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "sword";
    protected override IEnumerator Show() => Blow(Gesture.Round);
}

public sealed class DevourAttackVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "jaw";
    protected override IEnumerator Show() => Blow();
}

/// <summary>The last blow of a life. A ghost goes on.</summary>
public sealed class ForHonorVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "sword";

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        // The ghost takes over from a fighter who still has to strike, so it may come only after
        // the blow.
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>Lightning at everybody who stands near.</summary>
public sealed class RurevaVoDazazerVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "bolt";
    protected override IEnumerator Show() => Pulse();
}

/// <summary>Down on the victim and up again; somebody stays there.</summary>
public sealed class DiveBombingVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "wings";

    protected override IEnumerator Show()
    {
        yield return Dive();
        yield return Summon(Arrival.FromSky);
    }
}

/// <summary>A bird of prey strikes whom it passes.</summary>
[Shows(ActiveAbilityType.Brem_StoopingFalcon)]
public sealed class StoopingFalconVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "wings";
    /// <summary>
    /// Kaln_StoopingFalconVisuals is a class of its own, with Holy and Flyby(); a change here does
    /// not reach it.
    /// </summary>
    protected override IEnumerator Show() => Pass(2);
}

/// <summary>Rides the victim down, and stands where it stood.</summary>
public sealed class NobleChargeVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    /// <summary>
    /// The element is all that sets this show apart from UnstoppableMomentumReworkedVisuals, which
    /// has the same horn, run and rampage.
    /// </summary>
    protected override Element? Own => Element.Holy;
    protected override string Thing => "horn";
    protected override IEnumerator Show() => Rampage();
}

public sealed class TournamentChargeVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "spear";
    protected override IEnumerator Show() => Rampage();
}

public sealed class PinDownVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "spear";
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

public sealed class ProvokingSnapVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "jaw";

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Curse();
    }
}

public sealed class RazorClawsVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// UnparalleledFerocityVisuals has the same claw and the same plain Blow(), so Fire against
    /// Nature is what tells the two apart.
    /// </summary>
    protected override Element? Own => Element.Fire;
    protected override string Thing => "claw";
    protected override IEnumerator Show() => Blow();
}

/// <summary>The blow turns the striker to stone.</summary>
[Shows(ActiveAbilityType.RockForm)]
public sealed class RockformVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "rock";

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        // Here Bless() clothes the striker's own change, so it waits until the blow is dealt.
        yield return Bless();
    }
}

/// <summary>From below.</summary>
public sealed class WormAttackVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "jaw";

    protected override IEnumerator Show()
    {
        // The guard is for an attack that hit nobody: index 0 of an empty list would throw and end
        // the show before the bite. With no target the dust is left out and Blow still runs; with
        // three, dust rises at the first alone. The call is not yielded, so dust and bite start in
        // the same step.
        if (HitTargets.Count > 0) ShowAt(PlaceOf(HitTargets[0]), "dust", 1.6f);
        yield return Blow(Gesture.Close);
    }
}

/// <summary>An attack with the tongue.</summary>
[Shows(ActiveAbilityType.NormalAttack, ActiveAbilityType.Brem_NormalAttack, Unit = "umbraElstan")]
public sealed class PewPewAttackVisuals : SpecialNormalAttackVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "tendril";
    /// <summary>
    /// Changes only the mark; the course of the attack stays with the base class. It runs from the
    /// Head pivot of the caster, so the tongue leaves the head and not the feet, and it ends at the
    /// first hit target. Further targets get nothing from here.
    /// </summary>
    protected override void ShowMark() => Shine(Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, PlaceOf(HitTargets[0]), 1.3f);
}
