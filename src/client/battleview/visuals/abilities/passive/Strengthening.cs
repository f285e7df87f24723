/*
 * Gives passive abilities, and in some cases the effects of the same name, their look on the
 * battlefield. The Shows attributes tie a class to the triggers it answers, and one class may name
 * several. The classes build on StyledPassiveVisuals or BlessingVisuals: those with an empty body
 * take everything from their base, while the others replace Show, a coroutine that plays the
 * sequence, or IsAlwaysSeen, or both. What is shown comes from the Caster and from the messages in
 * Utils.Stream, so overrides that touch units directly first allow for one that is missing or
 * disposed.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What makes stronger or weaker without a blow, and what only tells that it is at work

/// <summary>A step aside, from where a picture of him stays for a moment.</summary>
[Shows(TriggeredAbilityType.BattleFocus), Shows(EffectType.BattleFocus)]
public sealed class BattleFocusVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => OwnMoves().Count > 0;

    /// <summary>
    /// The closing yield break is what makes this an iterator: nothing below runs until the
    /// coroutine is first advanced, and then all three effects start in that one step without
    /// waiting for each other.
    /// </summary>
    protected override IEnumerator Show()
    {
        ShowAt(Caster, "dust");
        this.ShowThingAt(Caster, "focus", Element, 0.6f);
        // Of may give no spawner, in which case the after-image is left out and the rest still
        // shows.
        SpawnAfterImage.Of(Caster, Element)?.SpawnSingleAfterImage();
        yield break;
    }
}

/// <summary>Each head is one more on the belt.</summary>
[Shows(TriggeredAbilityType.HeadClaimer)]
public sealed class HeadClaimerVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// With no yield of its own this is a plain method, so the count goes up as soon as Show is
    /// called, before the coroutine from the base takes its first step.
    /// </summary>
    protected override IEnumerator Show()
    {
        // Reads the present count and writes it back one higher, so 2 becomes 3; without a caster
        // nothing is counted, yet the base visuals still play.
        Caster?.SetVisualStat(VisualUnitStat.HeadClaimerActivations, Caster.GetVisualStat(VisualUnitStat.HeadClaimerActivations) + 1);
        return base.Show();
    }
}

[Shows(TriggeredAbilityType.RealityUnbound)]
public sealed class RealityUnboundVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
}

/// <summary>Seen when it reaches further than before, also where nobody stands yet.</summary>
[Shows(TriggeredAbilityType.StandVigil)]
public sealed class StandVigilVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The number comes from the current stream info and must exceed 1: a value of 1 gives false, 2
    /// gives true.
    /// </summary>
    protected override bool IsAlwaysSeen => Utils.Stream.Info.GetInt(TagKey.Custom_Data) > 1;
}

/// <summary>Something inside gives way, blow after blow.</summary>
[Shows(TriggeredAbilityType.BossAdjutant_Old, TriggeredAbilityType.BossAdjutant), Shows(EffectType.BossAdjutant)]
public sealed class BossAdjutantVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Handed to Pulse as the gap between blows; a larger value stretches the whole sequence.
    /// </summary>
    private const float DelayBetweenDamages = 0.12f;
    protected override IEnumerator Show() => Pulse(Caster, DelayBetweenDamages);
}

/// <summary>So strong a blow hurts whoever strikes it.</summary>
[Shows(TriggeredAbilityType.PowerTrip)]
public sealed class PowerTripVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // Everything after this needs a living view of the caster, so a missing or disposed one
        // ends the sequence before its stat changes are run here.
        if (Caster!.IsNullOrDisposed()) yield break;
        Caster.PlayOnlyHitAnimation();
        ShowAt(Caster, "burst", 0.8f);
        // The hit animation and burst are already under way when the caster's stat change messages
        // run one after another; the coroutine ends only once they are done.
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(Utils.Stream.Messages.GetStatChangeMessages(Caster));
    }
}

/// <summary>What holds the blow back stands between the two for a moment.</summary>
[Shows(TriggeredAbilityType.ImpossibleForm), Shows(EffectType.ImpossibleForm, EffectType.ImpossibleForm_Visual)]
public sealed class ImpossibleFormVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => Attacker != null;
    /// <summary>
    /// Looks up the unit named as caster in the first info message, which is the one striking,
    /// whereas Caster is the unit that holds the blow back. The lookup is repeated on each access.
    /// </summary>
    private UnitView? Attacker => Utils.Stream.Info.GetUnit(GetInfoMessage(0), TagKey.Caster_Id);

    protected override IEnumerator Show()
    {
        // Keeps the attacker in a local, so the unit that was checked is the same one used below;
        // both ends are needed, since the shine runs from one to the other.
        if (Attacker is not { IsDisposed: false } attacker || Caster!.IsNullOrDisposed()) yield break;
        ShowAt(Caster, "ward");
        Shine(StyledVisualsExtensions.MiddleOf(Caster), attacker, 0.8f);
    }
}

/// <summary>
/// An empty body is enough here: the attribute picks the trigger and the base supplies the whole
/// sequence.
/// </summary>
[Shows(TriggeredAbilityType.AncientFury)]
public sealed class AncientyFuryVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.AnvilShield)]
public sealed class AnvilShieldVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.ArcaneShield), Shows(EffectType.ArcaneShield)]
public sealed class ArcaneShieldVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.ArmouredMight)]
public sealed class ArmouredMightVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.BeaconOfRage)]
public sealed class BeaconOfRageVisuals : StyledPassiveVisuals;

/// <summary>Its shots have cooled the barrel down.</summary>
[Shows(TriggeredAbilityType.DaemonicOrdnance_Crit)]
public sealed class DaemonicOrdnance_RemoveCritChanceVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.DeathToTheFalseSovereign)]
public sealed class DeathToTheFalseSovereignVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.HelveriBanner)]
public sealed class HelveriBannerVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.Vastreel), Shows(EffectType.Vastreel)]
public sealed class VastreelVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.CarnoxideGuns)]
public sealed class CarnOxideGunsVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.ElectroShock)]
public sealed class ElectroShockVisuals : StyledPassiveVisuals;
/// <summary>
/// The empty parameter list is there so that acts can be passed to the base constructor;
/// ShockAssaultVisuals does the same with its own base.
/// </summary>
[Shows(TriggeredAbilityType.FabricatorClawArray)]
public sealed class FabricatorClawArrayVisuals() : BlessingVisuals(acts: true);
[Shows(TriggeredAbilityType.FearedInterrogator)]
public sealed class FearedInterrogatorVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.FeederTendrils)]
public sealed class FeederTendrilsVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.FuelledByFury)]
public sealed class FuelledByFuryVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.Gloomdart_Reset)]
public sealed class Gloomdart_ResetVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.HazeOfCorruption)]
public sealed class HazeOfCorruptionVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.MasterAnnihilator)]
public sealed class MasterAnnihilatorVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.MendingMetalRepair)]
public sealed class MendingMetalRepairVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.Neuroparasite), Shows(EffectType.Neuroparasite)]
public sealed class NeuroparasiteVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.FinalJustice)]
public sealed class FinalJusticeVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.CrackwispField)]
public sealed class CrackwispFieldVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.RelentlessMarch)]
public sealed class RelentlessMarchVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.ShockAssault)]
public sealed class ShockAssaultVisuals() : StyledPassiveVisuals(acts: true);
[Shows(TriggeredAbilityType.Skullsmasher)]
public sealed class SkullsmasherVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.Swarm)]
public sealed class SwarmVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.TaleOfTheWarriorBred)]
public sealed class TaleOfTheWarriorBredVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.TimeFlux)]
public sealed class TimeFluxVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.TwistedScience)]
public sealed class TwistedScienceVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.UnstoppableFerocity)]
public sealed class UnstoppableFerocityVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.WeakerRearArmour)]
public sealed class WeakerRearArmourVisuals : StyledPassiveVisuals;
