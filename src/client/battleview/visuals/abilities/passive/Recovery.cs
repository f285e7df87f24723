/*
 * Binds passive abilities to short variants of StyledPassiveVisuals and BlessingVisuals. A class
 * overrides only the hooks in which it differs: IsAlwaysSeen ties the display to a condition in
 * the group's messages, SoundName picks another sound, and Show replaces the inherited effect,
 * often by passing the affected units to Draw. Classes without a body take everything from their
 * base, some of them with acts set to true.
 */
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What makes stronger, heals, or only tells that it is at work

/// <summary>Whoever strikes disturbs them.</summary>
[Shows(TriggeredAbilityType.CloudOfFlies)]
public sealed class CloudOfFliesVisuals : StyledPassiveVisuals
{
    private const int Flies = 12;
    private const float Pace = 6;

    protected override IEnumerator Show() => Swarm(Flies, Pace);
}

/// <summary>Whoever is called hears why.</summary>
[Shows(TriggeredAbilityType.ListenUpMaggots)]
public sealed class ListenUpMaggotsVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
}

[Shows(TriggeredAbilityType.InescapableAccuracy)]
public sealed class InescapableAccuracyVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
}

/// <summary>Whoever stays where he is hardens.</summary>
[Shows(TriggeredAbilityType.HoldTheLine)]
public sealed class HoldTheLineVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// One unit with an armour change is enough to force the display.
    /// </summary>
    protected override bool IsAlwaysSeen => GetRemainingArmorChangingUnits().Count > 0;
}

/// <summary>A blow, and he gives way.</summary>
[Shows(TriggeredAbilityType.FearOfDeathAbility), Shows(EffectType.FearOfDeath_Move)]
public sealed class FearOfDeathVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The search is recursive, so a move in a nested group counts too. A blow without a move
    /// doesn't force the display.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangePosition).Count > 0;
}

/// <summary>Nobody told him to go.</summary>
[Shows(TriggeredAbilityType.EagerAbility)]
public sealed class EagerAbilityVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// One position change at any depth makes this true.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangePosition).Count > 0;
}

[Shows(TriggeredAbilityType.HaveARefill)]
public sealed class HaveARefillVisuals : BlessingVisuals
{
    protected override string SoundName => "heal";
}

/// <summary>Life flows from one to the others until all have the same.</summary>
[Shows(TriggeredAbilityType.Harmonize)]
public sealed class HarmonizeVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The list is built anew on each read. Union removes duplicates, so a unit whose health and
    /// armour both change appears once. For example, health changes for the caster and A, and
    /// armour changes for A and B, give A and B.
    /// </summary>
    private List<UnitView> Others => [.. GetRemainingHealthChangingUnits().Union(GetRemainingArmorChangingUnits()).Where(unit => unit != Caster)];
    protected override bool IsAlwaysSeen => Others.Count > 0;
    protected override IEnumerator Show() => this.Send([.. Others.Select(unit => ((IBoardElementView)unit, "bless"))], Element);
}

/// <summary>The armour of all around becomes its own.</summary>
[Shows(TriggeredAbilityType.IronAssembly)]
public sealed class IronAssemblyVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Two units are the least, because with one there is no second unit from which armour could
    /// come.
    /// </summary>
    protected override bool IsAlwaysSeen => GetRemainingArmorChangingUnits().Count > 1;
    protected override IEnumerator Show() => Draw(GetRemainingArmorChangingUnits());
}

[Shows(TriggeredAbilityType.LooterAbility)]
public sealed class LooterAbilityVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "coin";
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.LootInfo) != null;
    /// <summary>
    /// Select is lazy, so a unit is looked up by the step's Target_Id only when Draw reads the
    /// sequence.
    /// </summary>
    protected override IEnumerator Show() => Draw(GetStepMessages(StepType.LootInfo).Select(step => Utils.Stream.Info.GetUnit(step, TagKey.Target_Id)!));
}

/// <summary>Those it has summoned give their life for its own.</summary>
[Shows(TriggeredAbilityType.MendSteed)]
public sealed class MendSteedVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // The places are collected before the first strike, so that Draw still has them if a
        // struck unit has left the board.
        IBoardElementView[] givers = [.. HitTargets.Select(PlaceOf)!];
        // The loop runs over a copy, so a change of HitTargets during a strike can't break it.
        foreach (var target in HitTargets.ToArray()) Strike(target, "motes", 0.8f);
        yield return Draw(givers);
    }
}

/// <summary>The water around it freezes, and it grows with that.</summary>
[Shows(TriggeredAbilityType.Slush)]
public sealed class SlushVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        // The tiles are asked for only after the ring has been laid, not when Show begins.
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
    }
}

[Shows(TriggeredAbilityType.ArmorSmith)]
public sealed class ArmorSmithVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.BattleTinkerer)]
public sealed class BattleTinkererVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.Devour)]
public sealed class DevourVisuals : StyledPassiveVisuals;

/// <summary>First the wounds close, and then the bark.</summary>
[Shows(TriggeredAbilityType.Ironbark)]
public sealed class IronbarkVisuals : BlessingVisuals
{
    [FromView] public float SecondsToWaitBetweenHealAndRepair = 0.3f;

    protected override IEnumerator Show()
    {
        yield return base.Show();
        // This is read after the inherited part, so that armour messages executed by then are left
        // out and don't play twice.
        var repairs = GetStepMessages(StepType.RestoreArmorInfo).FindAll(step => !step.WasExecuted);
        if (repairs.Count == 0) yield break;
        // The pause is made only if there was a heal; armour alone follows at once.
        if (GetStepMessage(StepType.HealInfo) != null) yield return Utils.Flow.Wait.WaitForSeconds(SecondsToWaitBetweenHealAndRepair);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(repairs);
        Caster?.PlayRepairEffect();
    }

    protected override void Heal(IMessage message)
    {
        // Armour steps are dropped here, so that they are left for Show. A message without a step
        // gives null, which differs from RestoreArmorInfo, and so it goes to the base.
        if (message.Step?.Type != StepType.RestoreArmorInfo) base.Heal(message);
    }
}

[Shows(TriggeredAbilityType.LifeblossomSacrifice)]
public sealed class LifeblossomSacrificeVisuals() : BlessingVisuals(acts: true);
[Shows(TriggeredAbilityType.Nightbanner)]
public sealed class NightbannerVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.ParthianArrow)]
public sealed class ParthianArrowVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.PowerOfCold)]
public sealed class PowerOfColdVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.Regeneration)]
public sealed class RegenerationVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.RoyalGuard_Summon_Attack)]
public sealed class RoyalGuard_Summon_AttackVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.CrimsonPriest)]
public sealed class CrimsonPriestVisuals() : BlessingVisuals(acts: true);
[Shows(TriggeredAbilityType.LordOfTheHost)]
public sealed class LordOfTheHostVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.PriorityReclamation), Shows(EffectType.PriorityReclamation)]
public sealed class PriorityReclamationVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.SelfRepairMechanism)]
public sealed class SelfRepairMechanismVisuals() : BlessingVisuals(acts: true);
[Shows(TriggeredAbilityType.SerathonsBlessing)]
public sealed class SerathonsBlessingVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.StarPower)]
public sealed class StarPowerVisuals() : StyledPassiveVisuals(acts: true);
[Shows(TriggeredAbilityType.SupplyCrate)]
public sealed class SupplyCrateVisuals() : BlessingVisuals(acts: true);
[Shows(TriggeredAbilityType.TakeThis)]
public sealed class TakeThisVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.TreeAncientHeal)]
public sealed class TreeAncientHealVisuals : BlessingVisuals;
[Shows(TriggeredAbilityType.TrophyTaker)]
public sealed class TrophyTakerVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.VengeanceForTheSerathon)]
public sealed class VengeanceForTheSerathonVisuals : StyledPassiveVisuals;
