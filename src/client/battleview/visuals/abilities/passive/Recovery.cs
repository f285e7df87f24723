using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What makes stronger, heals, or only tells that it is at work

public sealed class ArmorSmithVisuals() : StyledPassiveVisuals(Element.Steel, "hammer");
public sealed class BattleTinkererVisuals() : StyledPassiveVisuals(Element.Energy, "hammer");
/// <summary>Whoever strikes disturbs them.</summary>
public sealed class CloudOfFliesVisuals() : StyledPassiveVisuals(Element.Toxic, "black bee")
{
    private const int Flies = 12;
    private const float Pace = 6;

    protected override string Sign => Thing;
    protected override IEnumerator Show() => Swarm(Flies, Pace);
}

/// <summary>Whoever is called hears why.</summary>
public sealed class ListenUpMaggotsVisuals() : StyledPassiveVisuals(Element.Fire, "shout")
{
    protected override bool IsAlwaysSeen => true;
}

public sealed class InescapableAccuracyVisuals() : StyledPassiveVisuals(Element.Holy, "target")
{
    protected override bool IsAlwaysSeen => true;
}

public sealed class DevourVisuals() : StyledPassiveVisuals(Element.Blood, "jaw");
/// <summary>Whoever stays where he is hardens.</summary>
public sealed class HoldTheLineVisuals() : StyledPassiveVisuals(Element.Steel, "shield")
{
    protected override bool IsAlwaysSeen => GetRemainingArmorChangingUnits().Count > 0;
}

/// <summary>A blow, and he gives way.</summary>
[Shows(EffectType.FearOfDeath_Move)]
public sealed class FearOfDeathVisuals() : StyledPassiveVisuals(Element.Psychic, "despair")
{
    protected override string Sign => Thing;
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangePosition).Count > 0;
}

/// <summary>Nobody told him to go.</summary>
public sealed class EagerAbilityVisuals() : StyledPassiveVisuals(Element.Fire, "boot")
{
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangePosition).Count > 0;
}
public sealed class IgnivaneVisuals() : StyledPassiveVisuals(Element.Fire, "flame");
public sealed class LordOfTheHostVisuals() : StyledPassiveVisuals(Element.Holy, "banner");
public sealed class NightbannerVisuals() : StyledPassiveVisuals(Element.Psychic, "banner");
public sealed class ParthianArrowVisuals() : StyledPassiveVisuals(Element.Nature, "dart");
public sealed class PowerOfColdVisuals() : StyledPassiveVisuals(Element.Cold, "snow");
public sealed class PriorityReclamationVisuals() : StyledPassiveVisuals(Element.Energy, "drone");
public sealed class RoyalGuard_Summon_AttackVisuals() : StyledPassiveVisuals(Element.Holy, "sword");
public sealed class StarPowerVisuals() : StyledPassiveVisuals(Element.Holy, "star");
public sealed class TrophyTakerVisuals() : StyledPassiveVisuals(Element.Blood, "skull");
public sealed class VengeanceForTheSerathonVisuals() : StyledPassiveVisuals(Element.Fire, "gear");

public sealed class CrimsonPriestVisuals() : BlessingVisuals(Element.Blood, "book");
public sealed class IronbarkVisuals() : BlessingVisuals(Element.Nature, "shield");
public sealed class LifeblossomSacrificeVisuals() : BlessingVisuals(Element.Nature, "chalice");
public sealed class RegenerationVisuals() : BlessingVisuals(Element.Nature, "heart");
public sealed class SelfRepairMechanismVisuals() : BlessingVisuals(Element.Energy, "gear");
public sealed class SerathonsBlessingVisuals() : BlessingVisuals(Element.Holy, "halo");
public sealed class SupplyCrateVisuals() : BlessingVisuals(Element.Steel, "barrel");
public sealed class TakeThisVisuals() : BlessingVisuals(Element.Steel, "sword");
public sealed class TreeAncientHealVisuals() : BlessingVisuals(Element.Nature, "leaf");

public sealed class HaveARefillVisuals() : BlessingVisuals(Element.Holy, "barrel")
{
    protected override string SoundName => "heal";
}

/// <summary>Life flows from one to the others until all have the same.</summary>
public sealed class HarmonizeVisuals() : StyledPassiveVisuals(Element.Cold, "leaf")
{
    private List<UnitView> Others => [.. GetRemainingHealthChangingUnits().Union(GetRemainingArmorChangingUnits()).Where(unit => unit != Caster)];
    protected override bool IsAlwaysSeen => Others.Count > 0;
    protected override IEnumerator Show() => this.Send([.. Others.Select(unit => ((IBoardElementView)unit, "bless"))], Element);
}

/// <summary>The armour of all around becomes its own.</summary>
public sealed class IronAssemblyVisuals() : StyledPassiveVisuals(Element.Steel, "shield")
{
    protected override bool IsAlwaysSeen => GetRemainingArmorChangingUnits().Count > 1;
    protected override IEnumerator Show() => Draw(GetRemainingArmorChangingUnits());
}

public sealed class LooterAbilityVisuals() : StyledPassiveVisuals(Element.Holy, "chalice")
{
    protected override string SoundName => "coin";
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.LootInfo) != null;
    protected override IEnumerator Show() => Draw(GetStepMessages(StepType.LootInfo).Select(step => Utils.Stream.Info.GetUnit(step, TagKey.Target_Id)!));
}

/// <summary>Those it has summoned give their life for its own.</summary>
public sealed class MendSteedVisuals() : StyledPassiveVisuals(Element.Blood, "leaf")
{
    protected override IEnumerator Show()
    {
        IBoardElementView[] givers = [.. HitTargets.Select(PlaceOf)!];
        foreach (var target in HitTargets.ToArray()) Strike(target, "motes", 0.8f);
        yield return Draw(givers);
    }
}

/// <summary>The water around it freezes, and it grows with that.</summary>
public sealed class SlushVisuals() : StyledPassiveVisuals(Element.Cold, "snow")
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
    }
}
