using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What makes stronger or weaker without a blow, and what only tells that it is at work

[Shows(TriggeredAbilityType.AncientFury)]
public sealed class AncientyFuryVisuals() : StyledPassiveVisuals(Element.Fire, "totem");
public sealed class AnvilShieldVisuals() : StyledPassiveVisuals(Element.Cold, "shield");
public sealed class ArmouredMightVisuals() : StyledPassiveVisuals(Element.Steel, "gear");

/// <summary>A step aside, from where a picture of him stays for a moment.</summary>
[Shows(TriggeredAbilityType.BattleFocus)]
[Shows(EffectType.BattleFocus)]
public sealed class BattleFocusVisuals() : StyledPassiveVisuals(Element.Plasma, "boot")
{
    /// <summary>Nothing lies where he will no longer be.</summary>
    protected override string Sign => "";

    protected override bool IsAlwaysSeen => OwnMoves().Count > 0;

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "dust");
        this.ShowThingAt(Caster, "focus", Element, 0.6f);
        SpawnAfterImage.Of(Caster, Element)?.SpawnSingleAfterImage();
        yield break;
    }
}

public sealed class BeaconOfRageVisuals() : StyledPassiveVisuals(Element.Blood, "lantern");
[Shows(TriggeredAbilityType.CarnoxideGuns)]
public sealed class CarnOxideGunsVisuals() : StyledPassiveVisuals(Element.Toxic, "shell");
public sealed class CrackwispFieldVisuals() : StyledPassiveVisuals(Element.Energy, "flame");
public sealed class DeathToTheFalseSovereignVisuals() : StyledPassiveVisuals(Element.Holy, "crown");
public sealed class ElectroShockVisuals() : StyledPassiveVisuals(Element.Energy, "bolt");
public sealed class FearedInterrogatorVisuals() : StyledPassiveVisuals(Element.Psychic, "chain");
public sealed class FeederTendrilsVisuals() : StyledPassiveVisuals(Element.Toxic, "tendril");
public sealed class FinalJusticeVisuals() : StyledPassiveVisuals(Element.Holy, "hammer");
public sealed class FuelledByFuryVisuals() : StyledPassiveVisuals(Element.Fire, "flame");
public sealed class Gloomdart_ResetVisuals() : StyledPassiveVisuals(Element.Psychic, "dart");
[Shows(TriggeredAbilityType.GuardianOrganism)]
public sealed class GuardianOrganismGiftVisuals() : StyledPassiveVisuals(Element.Toxic, "organism");
public sealed class HazeOfCorruptionVisuals() : StyledPassiveVisuals(Element.Toxic, "skull");
/// <summary>Each head is one more on the belt.</summary>
public sealed class HeadClaimerVisuals() : StyledPassiveVisuals(Element.Holy, "skull")
{
    protected override IEnumerator Show()
    {
        Caster?.SetVisualStat(VisualUnitStat.HeadClaimerActivations, Caster.GetVisualStat(VisualUnitStat.HeadClaimerActivations) + 1);
        return base.Show();
    }
}

public sealed class HelveriBannerVisuals() : StyledPassiveVisuals(Element.Blood, "banner");
public sealed class MasterAnnihilatorVisuals() : StyledPassiveVisuals(Element.Fire, "eye");
public sealed class NeuroparasiteVisuals() : StyledPassiveVisuals(Element.Psychic, "bug");
public sealed class RealityUnboundVisuals() : StyledPassiveVisuals(Element.Psychic, "world")
{
    protected override bool IsAlwaysSeen => true;
}
public sealed class ShockAssaultVisuals() : StyledPassiveVisuals(Element.Energy, "horn");
public sealed class SkullsmasherVisuals() : StyledPassiveVisuals(Element.Blood, "hammer");

/// <summary>Seen when it reaches further than before, also where nobody stands yet.</summary>
public sealed class StandVigilVisuals() : StyledPassiveVisuals(Element.Holy, "lantern")
{
    protected override bool IsAlwaysSeen => Utils.Stream.Info.GetInt(TagKey.Custom_Data) > 1;
}

public sealed class SwarmVisuals() : StyledPassiveVisuals(Element.Nature, "bug");
public sealed class TaleOfTheWarriorBredVisuals() : StyledPassiveVisuals(Element.Steel, "book");
public sealed class TimeFluxVisuals() : StyledPassiveVisuals(Element.Plasma, "twister");
public sealed class TwistedScienceVisuals() : StyledPassiveVisuals(Element.Psychic, "vial");
public sealed class UnstoppableFerocityVisuals() : StyledPassiveVisuals(Element.Blood, "claw");
public sealed class VastreelVisuals() : StyledPassiveVisuals(Element.Plasma, "sword");
public sealed class WeakerRearArmourVisuals() : StyledPassiveVisuals(Element.Blood, "dart");

public sealed class ArcaneShieldVisuals() : BlessingVisuals(Element.Psychic, "shield");
public sealed class FabricatorClawArrayVisuals() : BlessingVisuals(Element.Energy, "claw");
public sealed class MendingMetalRepairVisuals() : BlessingVisuals(Element.Steel, "gear");
public sealed class RelentlessMarchVisuals() : BlessingVisuals(Element.Energy, "boot");

/// <summary>Its shots have cooled the barrel down.</summary>
[Shows(TriggeredAbilityType.DaemonicOrdnance_Crit)]
public sealed class DaemonicOrdnance_RemoveCritChanceVisuals() : StyledPassiveVisuals(Element.Fire, "shell");

/// <summary>Something inside gives way, blow after blow.</summary>
[Shows(TriggeredAbilityType.BossAdjutant, TriggeredAbilityType.BossAdjutant_Old)]
public sealed class BossAdjutantVisuals() : StyledPassiveVisuals(Element.Energy, "gear")
{
    private const float DelayBetweenDamages = 0.12f;
    protected override IEnumerator Show() => Pulse(Caster, DelayBetweenDamages);
}

/// <summary>So strong a blow hurts whoever strikes it.</summary>
public sealed class PowerTripVisuals() : StyledPassiveVisuals(Element.Plasma, "fist")
{
    protected override IEnumerator Show()
    {
        if (Caster!.IsNullOrDisposed()) yield break;
        Caster.PlayOnlyHitAnimation();
        ShowAt(Caster, "burst", 0.8f);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(Utils.Stream.Messages.GetStatChangeMessages(Caster));
    }
}

/// <summary>What holds the blow back stands between the two for a moment.</summary>
public sealed class ImpossibleFormVisuals() : StyledPassiveVisuals(Element.Psychic, "shield")
{
    protected override bool IsAlwaysSeen => Attacker != null;
    private UnitView? Attacker => Utils.Stream.Info.GetUnit(GetInfoMessage(0), TagKey.Caster_Id);

    protected override IEnumerator Show()
    {
        if (Attacker is not { IsDisposed: false } attacker || Caster!.IsNullOrDisposed()) yield break;
        ShowAt(Caster, "ward");
        Shine(StyledVisualsExtensions.MiddleOf(Caster), attacker, 0.8f);
    }
}
