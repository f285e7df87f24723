/*
 * Shows blows, shots and other effects that mostly follow on something another unit did. The Shows
 * attributes tie a class to trigger or effect types, and its base class decides how much is left
 * to do. Where Show is overridden, it mostly picks one inherited move, such as Blow, Salvo or
 * Sweep, or puts a step before the base's own Show. Steps that are yielded run one after the
 * other, so their order is part of the picture. Classes without a body leave everything to their
 * base.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Blows and shots that answer what others do

/// <summary>What the attacker sent at somebody else flies to the caster.</summary>
[Shows(TriggeredAbilityType.DrawFire)]
public sealed class DrawFireVisuals : DivertingVisuals
{
    protected override IEnumerator Show()
    {
        // Caster_Id in the transfer step is read as the attacker, while Caster is the unit that
        // draws the fire. The light needs both of them on the board; the blow follows in either
        // case, and doesn't wait for the light.
        if (GetStepMessage(StepType.TransferDamage) is { } transfer && Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id) is { IsDisposed: false } attacker && !Caster!.IsNullOrDisposed())
            Shine(StyledVisualsExtensions.MiddleOf(attacker), Caster, 1.2f);
        return Blow(Gesture.Lie);
    }
}

/// <summary>Nobody commands it any more: it goes for its own.</summary>
[Shows(TriggeredAbilityType.TheBetrayer), Shows(EffectType.TheBetrayer)]
public sealed class TheBetrayerVisuals : ExtraAttackVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;

    protected override IEnumerator Show()
    {
        // The run must be over before the extra attack starts, or the unit would strike while
        // still on its way.
        yield return Run();
        yield return base.Show();
    }
}

[Shows(TriggeredAbilityType.ChampionOfTheFeast)]
public sealed class ChampionOfTheFeastVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>
/// The trigger and the effect are of two different types, so each needs an attribute of its own.
/// Both lead to the same salvo.
/// </summary>
[Shows(TriggeredAbilityType.GrimRetribution), Shows(EffectType.GrimRetribution_CounterAttack)]
public sealed class GrimRetributionVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

/// <summary>One heavy blow at somebody big, or a sweep through all who are near.</summary>
[Shows(TriggeredAbilityType.LegacyOfCombat)]
public sealed class LegacyOfCombatVisuals : AnsweringVisuals
{
    private const float ArcTime = 0.4f;
    /// <summary>
    /// Counts units and not hits: three hits on one unit give 1 and a single Blow, while one hit
    /// each on two units gives 2 and a Sweep. An empty list gives 0 and so also ends in Blow.
    /// </summary>
    protected override IEnumerator Show() => HitTargets.DistinctBy(target => target.EntityId).Count() > 1 ? Sweep(ArcTime) : Blow(Gesture.Fall);
}

[Shows(TriggeredAbilityType.LightImUp)]
public sealed class LightImUpVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

[Shows(TriggeredAbilityType.SavageKiller)]
public sealed class SavageKillerVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Blow();
}

[Shows(TriggeredAbilityType.TanglithNet), Shows(EffectType.TanglithNet_CounterAttack)]
public sealed class TanglithNetVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

[Shows(TriggeredAbilityType.VisionsOfHeresy)]
public sealed class VisionsOfHeresyVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Salvo(0.2f);
}

[Shows(TriggeredAbilityType.DestroyerHive)]
public sealed class DestroyerHiveVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Spread();
}

[Shows(TriggeredAbilityType.FuryOfTheAncients), Shows(EffectType.FuryOfTheAncients)]
public sealed class FuryOfTheAncientsVisuals : HauntingVisuals;

[Shows(TriggeredAbilityType.GazeOfOstrevan)]
public sealed class GazeOfOstrevanVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Curse();
}

[Shows(TriggeredAbilityType.HeavyCoilPistol)]
public sealed class HeavyCoilPistolVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

[Shows(TriggeredAbilityType.LivingLightning)]
public sealed class LivingLightningVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Smite();
}

/// <summary>Ice shoots up where its blow fell.</summary>
[Shows(TriggeredAbilityType.LordOfTempests)]
public sealed class LordOfTempestsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // Only places marked as Ground get the rising thing; others in the list are passed over.
        // The time that ShowThing returns isn't used, so the burst doesn't wait for it.
        foreach (var (place, how, _) in GetConcerned())
            if (how == Concern.Ground) ShowThing(place, Gesture.Spring, 0.8f);
        yield return Lay("burst");
    }
}

[Shows(TriggeredAbilityType.MassiveReapingTalons)]
public sealed class MassiveReapingTalonsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Sweep();
}

[Shows(TriggeredAbilityType.RighteousRepugnance)]
public sealed class RighteousRepugnanceVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Sweep();
}

/// <summary>It strikes out of its own shadow.</summary>
[Shows(TriggeredAbilityType.Phantasm), Shows(EffectType.Phantasm)]
public sealed class PhantasmVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // Yielded first, so that the strike starts only when the change of place is over.
        yield return Teleport();
        yield return Smite();
    }
}

[Shows(TriggeredAbilityType.Phantyx)]
public sealed class PhantyxVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

[Shows(TriggeredAbilityType.PrehensilePincerTail)]
public sealed class PrehensilePincerTailVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>It bites, and what it has bitten off comes to it.</summary>
[Shows(TriggeredAbilityType.SoulHunger)]
public sealed class SoulHungerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // The places are put into an array before the blow. The query is lazy and would otherwise
        // run only when Draw reads it, after the blow, when the targets may have changed. Distinct
        // lets a place that was hit twice give only once.
        IBoardElementView[] bitten = [.. HitTargets.Select(PlaceOf).Distinct()!];
        yield return Blow();
        yield return Draw(bitten);
    }
}

[Shows(TriggeredAbilityType.ThessikExtraAttack)]
public sealed class ThessikExtraAttackVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>Riders pass over each victim in turn, but not over the host, who pays for them.</summary>
[Shows(TriggeredAbilityType.TheWildHost)]
public sealed class TheWildHostVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The host is the entity of RootGroup. Targets 7 and 7 with host 7 lead to the base's Show,
    /// while 7 and 9 lead to the flyby. TrueForAll is also true for an empty list, so without
    /// targets the base plays too.
    /// </summary>
    protected override IEnumerator Show() => HitTargets.TrueForAll(target => target.EntityId == RootGroup.EntityId) ? base.Show() : Flyby();
}

/// <summary>Burnt or poisoned by the ground.</summary>
[Shows(TriggeredAbilityType.OnFireDamageAbility)]
public sealed class OnFireDamageAbilityVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.OnToxicDamageAbility)]
public sealed class OnToxicDamageAbilityVisuals : StyledPassiveVisuals;

/// <summary>What the guns suffer who have pinned each other down: nobody fires.</summary>
[Shows(TriggeredAbilityType.FieldsOfFire)]
public sealed class FieldsOfFireVisuals : StyledPassiveVisuals;

/// <summary>What its victim did not need to die of.</summary>
[Shows(EffectType.HazeOfCorruption_DamageTransfer)]
public sealed class HazeOfCorruptionDamageVisuals : DivertingVisuals;
[Shows(TriggeredAbilityType.IntegratedCircuits)]
public sealed class IntegratedCircuitsVisuals : DivertingVisuals;
[Shows(TriggeredAbilityType.Lifewards)]
public sealed class LifewardsVisuals : DivertingVisuals;

/// <summary>Whoever attacked him has to face the answer.</summary>
[Shows(TriggeredAbilityType.MartialSuperiority), Shows(EffectType.MartialSuperiority_Visual)]
public sealed class MartialSuperiorityVisuals : ExtraAttackVisuals
{
    protected override IEnumerator Show()
    {
        // It is the first target that turns, with the caster as its aim, and the attack waits
        // until it has done so. The count is tested first because index 0 doesn't exist in an
        // empty list.
        if (HitTargets.Count > 0) yield return Utils.Actions.Rotate.WaitForUnitRotation(Utils.Board.Units.Get(HitTargets[0]), Caster);
        yield return base.Show();
    }
}

[Shows(TriggeredAbilityType.OptimizedGait)]
public sealed class OptimizedGaitVisuals : ExtraAttackVisuals;
[Shows(TriggeredAbilityType.Shrapnel)]
public sealed class ShrapnelVisuals : FlyingOnVisuals;
[Shows(TriggeredAbilityType.SynapticBacklash)]
public sealed class SynapticBacklashVisuals : DivertingVisuals;
[Shows(TriggeredAbilityType.TheWrathfulDead_Overkill)]
public sealed class TheWrathfulDead_OverkillVisuals : DivertingVisuals;
