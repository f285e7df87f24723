/*
 * Connects passive abilities and effects to their visuals, mostly by the choice of a base class
 * and its constructor arguments. Shows names the types that a class serves, and overrides adapt
 * single hooks: Show plays the main part as a coroutine, MakeReady prepares the units, Animate
 * picks the animation, and IsAlwaysSeen and IsHidden judge from the messages whether the display
 * is wanted. A Show without yield does its own work at the moment of the call, one with yield only
 * when it is stepped through. The caster's view can vanish during a wait, so several methods test
 * it again.
 */
using System.Collections;
using Art;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Abilities that need only a few lines, by name. All others have a file of their own.

[Shows(TriggeredAbilityType.Ambush)]
public sealed class AmbushVisuals : SummoningFromGroundVisuals;

/// <summary>
/// Without a body the class inherits its whole display and only binds it to the type in Shows. An
/// ability gets a look of its own by overriding Show or one of the properties, as other classes
/// here do.
/// </summary>
[Shows(TriggeredAbilityType.AncientFury)]
public sealed class AncientyFuryVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.AnvilShield)]
public sealed class AnvilShieldVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.ArcaneShield), Shows(EffectType.ArcaneShield)]
public sealed class ArcaneShieldVisuals : BlessingVisuals
{
    protected override IEnumerator Show()
    {
        // The method has no yield, so the shield is added as soon as Show is called, before the
        // inherited coroutine exists and not at its first step.
        AddShield();
        return base.Show();
    }
}

/// <summary>Smoke covers the ground around the unit, including empty tiles, and then all units there are hurt at the same time.</summary>
[Shows(TriggeredAbilityType.ArchContaminator)]
public sealed class ArchContaminatorVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Seconds after each cloud, including the last one. With six surrounding tiles the strikes
    /// come about 6 * 0.05 = 0.3 seconds after the first cloud.
    /// </summary>
    private const float SmokeStaggerDelay = 0.05f;

    protected override IEnumerator Show()
    {
        if (Caster.IsNullOrDisposed()) yield break;
        Crash(Caster, 0.9f);
        Utils.Effects.Camera.PlayMinorCameraShake();
        // With false the tiles aren't limited to those where a unit could be added, so occupied
        // ones get smoke as well.
        foreach (var tile in Utils.Board.Tiles.GetSurroundingTiles(Caster.EntityId, onlyCanAddUnit: false))
        {
            ShowAt(tile, "cloud", 0.8f);
            yield return Utils.Flow.Wait.WaitForSeconds(SmokeStaggerDelay);
        }
        // There is no yield in this loop, and that is what lets the hits fall together. It runs
        // over a copy, so a change of HitTargets during a strike can't break it.
        foreach (var target in HitTargets.ToArray()) Strike(target);
    }
}

[Shows(TriggeredAbilityType.ArmorSmith)]
public sealed class ArmorSmithVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.ArmouredMight)]
public sealed class ArmouredMightVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.AuraOfTheStars)]
public sealed class AuraOfTheStarsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // Only the glare needs the caster's view. Smite is outside the condition and runs even if
        // the caster is gone.
        if (!Caster.IsNullOrDisposed()) Utils.Effects.Particles.ShowParticle(Caster, UnitViewPivotPoint.Head, AbilityArt.Effect("glare", Element, 0.7f));
        return Smite();
    }
}

[Shows(TriggeredAbilityType.BarbedOvipositor)]
public sealed class BarbedOvipositorVisuals : SurfacingVisuals;

[Shows(TriggeredAbilityType.BashorDovozJaws), Shows(EffectType.BashorDovozJaws_CounterAttack)]
public sealed class BashorDovozJawsVisuals : StrikingBackVisuals
{
    protected override IEnumerator MakeReady()
    {
        // The attacker first ends his own attack, because he can't play both reactions.
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        // The inherited preparation comes last, so that the answer can't begin while a target is
        // still busy.
        yield return base.MakeReady();
    }
}

[Shows(TriggeredAbilityType.BattleTinkerer)]
public sealed class BattleTinkererVisuals : StyledPassiveVisuals;

/// <summary>The hit comes first, and then the affected units become furious.</summary>
[Shows(TriggeredAbilityType.BeaconOfRage)]
public sealed class BeaconOfRageVisuals : StyledPassiveVisuals
{
    private const float Delay = 0.35f;
    protected override IEnumerator Show() => Arouse(Delay);
}

/// <summary>
/// Both types share one class, so a change here affects both abilities.
/// </summary>
[Shows(TriggeredAbilityType.BigBadaBoomReworked, TriggeredAbilityType.BigBadaBoom)]
public sealed class BigBadaBoomVisuals : BurstingVisuals;

[Shows(TriggeredAbilityType.BirdClaw), Shows(EffectType.BirdClaw_CounterAttack)]
public sealed class BirdClawVisuals : StrikingBackVisuals;

[Shows(TriggeredAbilityType.BladeSpin)]
public sealed class BladeSpinVisuals : AnsweringVisuals
{
    /// <summary>
    /// Sweep takes the place of the inherited Show, while the preparation still comes from
    /// AnsweringVisuals.
    /// </summary>
    protected override IEnumerator Show() => Sweep();
}

/// <summary>
/// Only an effect type is named here, so the class serves the effect and not a triggered ability.
/// </summary>
[Shows(EffectType.Bleeding)]
public sealed class BleedingAbilityVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.BombsAway)]
public sealed class BombsAwayVisuals() : StyledPassiveVisuals(acts: true)
{
    protected override IEnumerator Show() => Bombard();
}

/// <summary>The machine breaks from inside with several hits.</summary>
[Shows(TriggeredAbilityType.BossAdjutant_Old, TriggeredAbilityType.BossAdjutant), Shows(EffectType.BossAdjutant)]
public sealed class BossAdjutantVisuals : StyledPassiveVisuals
{
    private const float DelayBetweenDamages = 0.12f;
    protected override IEnumerator Show() => Pulse(Caster, DelayBetweenDamages);
}

[Shows(TriggeredAbilityType.CallGnawerSwarms_Spawn, TriggeredAbilityType.CallGnawerSwarms_Spawn2, TriggeredAbilityType.CallGnawerSwarms_Spawn3)]
public sealed class CallGnawerSwarms_SpawnVisuals : SurfacingVisuals;

[Shows(TriggeredAbilityType.CallInReinforcements)]
public sealed class CallInReinforcementsVisuals() : SummoningVisuals(Arrival.OnFoot, apart: 0);

[Shows(TriggeredAbilityType.CarnoxideGuns)]
public sealed class CarnOxideGunsVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.ChampionOfTheFeast)]
public sealed class ChampionOfTheFeastVisuals() : StrikingBackVisuals(attacks: true);

[Shows(TriggeredAbilityType.ControlEdict)]
public sealed class ControlEdictVisuals() : SummoningVisuals(Arrival.OnFoot, acts: true);

/// <summary>A swing that hits all neighbours of the target.</summary>
[Shows(TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage)]
public sealed class CorranditeGreatswordNormalAttackVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Sweep();
}

[Shows(TriggeredAbilityType.CosmicHorror)]
public sealed class CosmicHorrorVisuals : SummoningGrowingVisuals;

[Shows(TriggeredAbilityType.CrackwispField)]
public sealed class CrackwispFieldVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.CrimsonPriest)]
public sealed class CrimsonPriestVisuals() : BlessingVisuals(acts: true);

[Shows(TriggeredAbilityType.CursedOfTheWalkingRot)]
public sealed class CursedOfTheWalkingRotVisuals() : SummoningVisuals(apart: 0);

/// <summary>Removes the bonus that the weapon has gained, after enough of its shots have hit.</summary>
[Shows(TriggeredAbilityType.DaemonicOrdnance_Crit)]
public sealed class DaemonicOrdnance_RemoveCritChanceVisuals() : StyledPassiveVisuals(acts: true)
{
    /// <summary>
    /// Only a loss of critical chance counts, at any depth of the group. A change of -20 forces the
    /// display and +20 doesn't, nor does a step without the tag, because its value is read as 0.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangeStats).Exists(step => step.Tags.GetValueOrDefault(TagKey.UnitStats_CritChance_Modification_Change) < 0);

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayDefaultCameraShake();
        ShowAt(Caster, "dust", 1.4f);
        // An iterator needs at least one yield. This one ends the coroutine at once, so nothing
        // waits for the shake or the dust.
        yield break;
    }
}

[Shows(TriggeredAbilityType.DeathToTheFalseSovereign)]
public sealed class DeathToTheFalseSovereignVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.DestroyerHive)]
public sealed class DestroyerHiveVisuals : StyledPassiveVisuals
{
    /// <summary>Waits until the attacker has ended his own attack.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        // Spread starts only when all targets are idle, so that the attacker's own animation and
        // the damage to him don't overlap.
        yield return Spread();
    }
}

[Shows(TriggeredAbilityType.Detonation)]
public sealed class DetonationVisuals : BurstingVisuals;

[Shows(TriggeredAbilityType.Devour)]
public sealed class DevourVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.DovozHound)]
public sealed class DovozHoundVisuals : SummoningOnFootVisuals;

/// <summary>
/// The four colours share one class, and nothing in Show asks for the colour.
/// </summary>
[Shows(TriggeredAbilityType.DragonEggRed, TriggeredAbilityType.DragonEggBlue, TriggeredAbilityType.DragonEggGreen, TriggeredAbilityType.DragonEggBlack)]
public sealed class DragonEggVisuals : StyledPassiveVisuals
{
    private const float BreakEggDelay = 0.3f;

    protected override IEnumerator Show()
    {
        // The wait stands before the test of the caster, because the caster's view may vanish
        // during these 0.3 seconds.
        yield return Utils.Flow.Wait.WaitForSeconds(BreakEggDelay);
        if (!Caster.IsNullOrDisposed())
        {
            // The bar of the old unit is hidden, because two bars on the same tile would be confusing.
            Caster.HideHealthAndArmorBar(1);
            Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        }
        // The summoning is outside the condition, so the new unit appears even if the view of the
        // egg is already gone.
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>The unit moves without an order.</summary>
[Shows(TriggeredAbilityType.EagerAbility)]
public sealed class EagerAbilityVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// One position change is enough, in this group or in a nested one. If the unit doesn't move,
    /// the display isn't forced.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangePosition).Count > 0;
}

[Shows(EffectType.EchoesFromTheVoid_Revive), Shows(TriggeredAbilityType.EchoesFromTheVoid)]
public sealed class EchoesFromTheVoidVisuals : RevivingVisuals;

[Shows(TriggeredAbilityType.EggLayer)]
public sealed class EggLayerVisuals : SummoningFromCasterVisuals;

/// <summary>
/// The four colours share one class, so the arrival from the caster is changed for all of them at
/// once.
/// </summary>
[Shows(TriggeredAbilityType.EggLayingRed, TriggeredAbilityType.EggLayingBlue, TriggeredAbilityType.EggLayingGreen, TriggeredAbilityType.EggLayingBlack)]
public sealed class EggLayingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.FromCaster);
}

[Shows(EffectType.Electrified_CounterAttack)]
public sealed class ElectrifiedCounterAttackVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // The attacker first ends his own attack.
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        yield return Chain();
    }
}

[Shows(TriggeredAbilityType.ElectroShock)]
public sealed class ElectroShockVisuals : StyledPassiveVisuals;

/// <summary>The attacker gets health from his target.</summary>
[Shows(TriggeredAbilityType.EnhancementLifeSteal), Shows(EffectType.EnhancementLifeSteal_Effect)]
public sealed class EnhancementLifeStealVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Each info step, also in nested groups, names a unit in Target_Id. The sequence keeps the
    /// order of the steps, and a unit named in two steps comes twice.
    /// </summary>
    protected override IEnumerator Show() => Draw(GetStepMessagesRecursively(StepType.Info).Select(step => Utils.Stream.Info.GetUnit(step, TagKey.Target_Id)!));
}

[Shows(TriggeredAbilityType.EnvAllyAndEnemyNpcs)]
public sealed class EnvAllyAndEnemyNpcsVisuals() : SummoningVisuals(Arrival.FromSide, apart: 0);

[Shows(TriggeredAbilityType.EnvAmbushResurrect)]
public sealed class EnvAmbushResurrectVisuals : RevivingVisuals;

[Shows(TriggeredAbilityType.EnvCapturePointShield)]
public sealed class EnvCapturePointShieldVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // AddShield gets no step here, in contrast to EnvStartProtectionVisuals, which passes one
        // step for each unit. It runs before the inherited Show is called.
        AddShield();
        return base.Show();
    }
}

[Shows(TriggeredAbilityType.EnvDovozSmash)]
public sealed class EnvDovozSmashVisuals() : SummoningVisuals(Arrival.FromSide);

[Shows(TriggeredAbilityType.EnvHeraldsOfDoom)]
public sealed class EnvHeraldsOfDoomVisuals : SummoningFromGroundVisuals;

[Shows(TriggeredAbilityType.EnvStartProtection)]
public sealed class EnvStartProtectionVisuals : StyledPassiveVisuals
{
    /// <summary>The shields are created without any other effect, because the ability works at the start of the battle.</summary>
    protected override IEnumerator ExecuteInternal()
    {
        // Several stat changes can concern the same unit, so DistinctBy keeps the first step for
        // each EntityId. For example, steps for the units 4, 4 and 7 give two shields. The tag
        // only has to be present; its value isn't tested here.
        foreach (var step in GetStepMessages(step => step.Type == StepType.ChangeStats && step.Tags.ContainsKey(TagKey.UnitStats_RemainingShield)).DistinctBy(step => step.EntityId)) AddShield(step);
        // The inherited execution isn't replaced but only preceded, so the shields are added
        // before it is called.
        return base.ExecuteInternal();
    }
}

[Shows(TriggeredAbilityType.EnvThinVeil)]
public sealed class EnvThinVeilVisuals() : SummoningVisuals(apart: 0.075f);

/// <summary>A craft crosses the board and fires at all units below.</summary>
[Shows(TriggeredAbilityType.EnvValkyrieStrike), Shows(EffectType.EnvValkyrieStrike)]
public sealed class EnvValkyrieStrikeVisuals : StyledPassiveVisuals
{
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Flyby();
}

[Shows(TriggeredAbilityType.Explodes)]
public sealed class ExplodesVisuals : BurstingVisuals;

[Shows(TriggeredAbilityType.Explosive)]
public sealed class ExplosiveVisuals : BurstingVisuals;

[Shows(TriggeredAbilityType.ExplosiveMaladies)]
public sealed class ExplosiveMaladiesVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Spread();
}

[Shows(TriggeredAbilityType.FabricatorClawArray)]
public sealed class FabricatorClawArrayVisuals() : BlessingVisuals(acts: true);

/// <summary>The unit moves away after a hit.</summary>
[Shows(TriggeredAbilityType.FearOfDeathAbility), Shows(EffectType.FearOfDeath_Move)]
public sealed class FearOfDeathVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The move can lie in a nested group, so the search has to be recursive. A hit without a move
    /// doesn't force the display.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessagesRecursively(StepType.ChangePosition).Count > 0;
}

[Shows(TriggeredAbilityType.FearedInterrogator)]
public sealed class FearedInterrogatorVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.FeederTendrils)]
public sealed class FeederTendrilsVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.FinalJustice)]
public sealed class FinalJusticeVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.EnvFireTileDamage)]
public sealed class FireDamageVisuals : StyledPassiveVisuals;

/// <summary>Fire jumps from the target to its neighbours.</summary>
[Shows(TriggeredAbilityType.FireOfAbsolution)]
public sealed class FireOfAbsolutionVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Wave();
}

[Shows(TriggeredAbilityType.FloatingDeath)]
public sealed class FloatingDeathVisuals : BurstingVisuals;

[Shows(TriggeredAbilityType.ForceOfNature)]
public sealed class ForceOfNatureVisuals : FlyingOnVisuals;

[Shows(TriggeredAbilityType.FuelledByFury)]
public sealed class FuelledByFuryVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.FuryOfTheAncients), Shows(EffectType.FuryOfTheAncients)]
public sealed class FuryOfTheAncientsVisuals : HauntingVisuals;

[Shows(TriggeredAbilityType.GazeOfOstrevan)]
public sealed class GazeOfOstrevanVisuals() : StyledPassiveVisuals(acts: true)
{
    protected override IEnumerator Show() => Curse();
}

[Shows(TriggeredAbilityType.Gloomdart_Reset)]
public sealed class Gloomdart_ResetVisuals : StyledPassiveVisuals;

/// <summary>Throws another grenade at a further target.</summary>
[Shows(TriggeredAbilityType.Grenadier)]
public sealed class GrenadierVisuals : FlyingOnVisuals;

[Shows(TriggeredAbilityType.GrimRetribution), Shows(EffectType.GrimRetribution_CounterAttack)]
public sealed class GrimRetributionVisuals() : AnsweringVisuals(attacks: true)
{
    protected override IEnumerator Show() => Salvo(0, actsForEach: true);
}

[Shows(EffectType.GuardAttack)]
public sealed class GuardAttackVisuals() : StrikingBackVisuals(attacks: true)
{
    protected override void Animate()
    {
        // The guard pose is an animator parameter that keeps its value until it is set again. It
        // is switched off before the attack animation starts, because the unit would otherwise
        // still be marked as guarding during its blow.
        Caster.SetAnimatorParameter(GuardVisuals.GuardPositionAnimatorParameterName, false);
        base.Animate();
    }
}

[Shows(TriggeredAbilityType.HaveARefill)]
public sealed class HaveARefillVisuals : BlessingVisuals
{
    protected override string SoundName => "heal";
}

/// <summary>
/// The ability and its damage transfer have separate classes: this one keeps the inherited display,
/// and the effect type below goes to DivertingVisuals.
/// </summary>
[Shows(TriggeredAbilityType.HazeOfCorruption)]
public sealed class HazeOfCorruptionVisuals : StyledPassiveVisuals;

/// <summary>Passes on the damage that was not needed to kill the target.</summary>
[Shows(EffectType.HazeOfCorruption_DamageTransfer)]
public sealed class HazeOfCorruptionDamageVisuals : DivertingVisuals;

[Shows(TriggeredAbilityType.HeavyCoilPistol)]
public sealed class HeavyCoilPistolVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

[Shows(TriggeredAbilityType.HelveriBanner)]
public sealed class HelveriBannerVisuals : StyledPassiveVisuals;

/// <summary>A unit that hasn't moved gets armour.</summary>
[Shows(TriggeredAbilityType.HoldTheLine)]
public sealed class HoldTheLineVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// One unit with an armour change is enough; with an empty list the display isn't forced.
    /// </summary>
    protected override bool IsAlwaysSeen => GetRemainingArmorChangingUnits().Count > 0;
}

[Shows(TriggeredAbilityType.HostOfPlagues)]
public sealed class HostOfPlaguesVisuals() : SummoningVisuals(acts: true, apart: 0.2f);

/// <summary>The unit attacks one enemy after the other.</summary>
[Shows(TriggeredAbilityType.HyperAggression)]
public sealed class HyperAggressionVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Lie);
}

/// <summary>The copies look like the original unit but are transparent.</summary>
[Shows(TriggeredAbilityType.IllusionsOfZavrith)]
public sealed class IllusionsOfZavrithVisuals() : StyledPassiveVisuals(acts: true)
{
    protected override IEnumerator Show()
    {
        // Dim is handed to Summon as the step that follows an arrival. Machines come in groups of
        // another type, AddMachine, so the loop below plays and dims them itself.
        yield return Summon(Arrival.Growing, then: Dim);
        foreach (var machine in GetGroupMessages(GroupType.AddMachine))
        {
            // Whatever comes before the machine in the group is played first, so that the order of
            // the messages is kept. Then the machine's own group runs, and Dim comes last because
            // it needs the view of the arrived copy.
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesBefore(RootGroup, machine);
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(machine);
            yield return Dim(machine);
        }
    }

    private IEnumerator Dim(GroupMessage arrival)
    {
        // If there is no view for the arrival, or it is already disposed, the step is passed over
        // without an error.
        if (Utils.Board.Units.GetActor(arrival) is { IsDisposed: false } copy) copy.PooledView?.ReplaceMaterialOnMesh(Materials.Ghost, keepsSide: true);
        // Nothing is waited for here, but the callers need a coroutine, so the method is an
        // iterator that ends at once.
        yield break;
    }
}

[Shows(TriggeredAbilityType.InescapableAccuracy)]
public sealed class InescapableAccuracyVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
}

[Shows(TriggeredAbilityType.IntegratedCircuits)]
public sealed class IntegratedCircuitsVisuals : DivertingVisuals;

/// <summary>The unit gets the armour of the units around it.</summary>
[Shows(TriggeredAbilityType.IronAssembly)]
public sealed class IronAssemblyVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// At least two units are needed, because with one there is nobody else from whom armour could
    /// be drawn. Show asks for the list again and doesn't reuse this one.
    /// </summary>
    protected override bool IsAlwaysSeen => GetRemainingArmorChangingUnits().Count > 1;
    protected override IEnumerator Show() => Draw(GetRemainingArmorChangingUnits());
}

[Shows(TriggeredAbilityType.ItsGonnaBlow)]
public sealed class ItsGonnaBlowVisuals : BurstingVisuals;

/// <summary>The unit steps aside at great speed.</summary>
[Shows(TriggeredAbilityType.JestersPanoply)]
public sealed class JestersPanoplyVisuals : SteppingVisuals
{
    /// <summary>Waits for the end of the attack that the unit evades.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForIdle(Utils.Stream.Info.GetUnit(TagKey.Attacker_Id)!);
        // The waits run one after the other, the attacker first and then the caster, so that the
        // teleport doesn't cut off an animation of either.
        yield return Utils.Flow.Wait.WaitForCasterIsIdle();
        yield return Teleport();
    }

    /// <summary>For a normal movement only an image of the unit remains.</summary>
    protected override IEnumerator ExecuteInternal()
    {
        // The tag separates two cases. If it isn't set, the inherited execution runs; if it is
        // set, that is skipped and a single after-image stands for the ability.
        if (!Utils.Stream.Info.GetBoolean(TagKey.Is_Regular_Move)) return base.ExecuteInternal();
        SpawnAfterImage.Of(Caster, Element)?.SpawnSingleAfterImage();
        // The caller needs an enumerator to step through. An empty one ends at once, so the
        // movement isn't held up.
        return Enumerable.Empty<object>().GetEnumerator();
    }
}

[Shows(TriggeredAbilityType.LandMine)]
public sealed class LandMineVisuals : BurstingVisuals
{
    /// <summary>
    /// The bitwise or adds one flag to the inherited options. Passing the flag alone would lose all
    /// options that the base class has set.
    /// </summary>
    protected override AbilityVisualsConfig Config => new(base.Config.Options | AbilityVisualsOption.NeedsAtLeastOneHitTarget);
}

/// <summary>Makes a heavy attack on a large enemy, or two sweeps over all neighbours.</summary>
[Shows(TriggeredAbilityType.LegacyOfCombat)]
public sealed class LegacyOfCombatVisuals : AnsweringVisuals
{
    private const float ArcTime = 0.4f;

    /// <summary>
    /// Only the first hit target decides, even if there are several. Without targets the value is
    /// false, which selects the sweeps. It is worked out anew on each read, and Animate and Show
    /// both depend on it.
    /// </summary>
    private bool IsOneBlow => HitTargets.Count > 0 && PlaceOf(HitTargets[0]) is { } victim && Utils.Board.Units.HasTrait(victim, UnitTrait.BigTarget);

    protected override void Animate()
    {
        // The animation has to fit the branch that Show takes, so both ask the same property: the
        // inherited animation goes with the single blow, the active ability with the sweeps.
        if (IsOneBlow) base.Animate();
        else Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();
    }

    protected override IEnumerator Show()
    {
        if (IsOneBlow)
        {
            yield return Blow(Gesture.Fall);
            // The coroutine ends here, so that no sweep follows the heavy blow.
            yield break;
        }
        // The targets that pass IsLeft are divided at random into two groups. Either can be empty,
        // for example when there is only one target, and an empty group gets no swing.
        var (first, second) = Utils.Stream.Messages.GetRandomMessages(0.5f, [.. HitTargets.Where(IsLeft)]);
        if (first.Count > 0) yield return Swing(first, ArcTime);
        // The first swing is waited for, so the second one can't begin before it has ended.
        if (second.Count > 0) yield return Swing(second, ArcTime);
    }
}

/// <summary>A disease that spreads from one unit to the next.</summary>
[Shows(TriggeredAbilityType.LethalMiasma)]
public sealed class LethalMiasmaVisuals() : StyledPassiveVisuals(acts: true)
{
    protected override IEnumerator Show() => Spread();
}

/// <summary>Damage to one of the two units passes through their bond.</summary>
[Shows(TriggeredAbilityType.LifeBondAbility), Shows(EffectType.LifeBond_Damage)]
public sealed class LifeBondAbilityVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Chain();
}

[Shows(TriggeredAbilityType.Lifeblossom)]
public sealed class LifeblossomVisuals : SummoningGrowingVisuals;

[Shows(TriggeredAbilityType.LifeblossomSacrifice)]
public sealed class LifeblossomSacrificeVisuals() : BlessingVisuals(acts: true);

/// <summary>The light to the protector is shown only for the first hit of an attack, because the others take the same way.</summary>
[Shows(TriggeredAbilityType.Lifewards)]
public sealed class LifewardsVisuals : DivertingVisuals
{
    /// <summary>
    /// Only a value of 1 in the first target's damage step keeps the light. A value of 0, a missing
    /// tag, which is read as 0, and a missing damage step, which gives null, all hide it. Without
    /// targets the count test makes the result false.
    /// </summary>
    protected override bool IsHidden => HitTargets.Count > 0 && HitTargets[0].GetStepMessage(StepType.UnitDamaged)?.Tags.GetValueOrDefault(TagKey.Attack_Is_First_Hit) != 1;
}

[Shows(TriggeredAbilityType.LightImUp)]
public sealed class LightImUpVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

/// <summary>The ability is always shown, because it explains why the units act.</summary>
[Shows(TriggeredAbilityType.ListenUpMaggots)]
public sealed class ListenUpMaggotsVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
}

[Shows(TriggeredAbilityType.LivingLightning)]
public sealed class LivingLightningVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // Radiate and the caster's animation start at the moment of the call, and nothing here
        // waits for them. The returned Smite is stepped through afterwards.
        Radiate([.. Utils.Board.Units.GetUnitsFromMessages(HitTargets)]);
        // A fallen caster plays no animation, but the light and the hits still come.
        if (!HasFallen) Caster.StartPassiveAbilityTimeline();
        return Smite();
    }
}

[Shows(TriggeredAbilityType.LooterAbility)]
public sealed class LooterAbilityVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "coin";
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.LootInfo) != null;
    /// <summary>
    /// The steps that force the display also supply its units: IsAlwaysSeen needs at least one
    /// LootInfo step, and each such step gives the unit named in its Target_Id, in the order of the
    /// messages.
    /// </summary>
    protected override IEnumerator Show() => Draw(GetStepMessages(StepType.LootInfo).Select(step => Utils.Stream.Info.GetUnit(step, TagKey.Target_Id)!));
}

[Shows(TriggeredAbilityType.LordOfTheHost)]
public sealed class LordOfTheHostVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.MassiveReapingTalons)]
public sealed class MassiveReapingTalonsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Sweep();
}

[Shows(TriggeredAbilityType.MasterAnnihilator)]
public sealed class MasterAnnihilatorVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.MasterOfTheTutelaries_Summon)]
public sealed class MasterOfTheTutelaries_SummonVisuals() : SummoningVisuals(Arrival.OutOfCaster, acts: true);

[Shows(EffectType.Medivark_Revive)]
public sealed class MedivarkReviveVisuals() : RevivingVisuals(acts: true);

[Shows(TriggeredAbilityType.MendingMetalRepair)]
public sealed class MendingMetalRepairVisuals : BlessingVisuals;

[Shows(TriggeredAbilityType.Neuroparasite), Shows(EffectType.Neuroparasite)]
public sealed class NeuroparasiteVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.Nightbanner)]
public sealed class NightbannerVisuals : StyledPassiveVisuals;

/// <summary>Heals friends and hurts enemies on the way of the light.</summary>
[Shows(EffectType.Nightbanner_DamageHealerEffect)]
public sealed class NightbannerDamageHealerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Scatter(Caster);
}

/// <summary>The units are thrown to their places.</summary>
[Shows(TriggeredAbilityType.OiWatchIt)]
public sealed class OiWatchItVisuals() : SummoningVisuals(Arrival.Thrown);

/// <summary>Damage from burning or poisoned ground.</summary>
[Shows(TriggeredAbilityType.OnFireDamageAbility)]
public sealed class OnFireDamageAbilityVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.OnToxicDamageAbility)]
public sealed class OnToxicDamageAbilityVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.OptimizedGait)]
public sealed class OptimizedGaitVisuals : ExtraAttackVisuals;

[Shows(TriggeredAbilityType.ParthianArrow)]
public sealed class ParthianArrowVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.Phantyx)]
public sealed class PhantyxVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

[Shows(TriggeredAbilityType.PileIn)]
public sealed class PileInVisuals() : SummoningVisuals(Arrival.OnFoot, acts: true);

[Shows(TriggeredAbilityType.Possession)]
public sealed class PossessionVisuals() : SummoningVisuals(Arrival.Growing, acts: true);

[Shows(TriggeredAbilityType.PowerOfCold)]
public sealed class PowerOfColdVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.PreCalibratedPurgeSolution)]
public sealed class PreCalibratedPurgeSolutionVisuals() : StyledPassiveVisuals(acts: true)
{
    /// <summary>
    /// Seconds handed to Smite, which other classes here call without a delay.
    /// </summary>
    private const float DelayBetweenDamages = 0.1f;
    protected override IEnumerator Show() => Smite(DelayBetweenDamages);
}

[Shows(TriggeredAbilityType.PrehensilePincerTail)]
public sealed class PrehensilePincerTailVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow();
}

[Shows(TriggeredAbilityType.PrimalInstinct)]
public sealed class PrimalInstinctVisuals() : StrikingBackVisuals(attacks: true);

[Shows(TriggeredAbilityType.PriorityReclamation), Shows(EffectType.PriorityReclamation)]
public sealed class PriorityReclamationVisuals() : StyledPassiveVisuals(acts: true)
{
    /// <summary>
    /// A RemoveUnitFromTiles step marks the case in which the caster takes a unit apart. MakeReady
    /// uses this property as its switch, and FindAim and Show look for the same step, so the
    /// condition must stay the same in all four.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.RemoveUnitFromTiles) != null;

    /// <summary>The caster has no animation for the loss of a drone.</summary>
    protected override IEnumerator MakeReady()
    {
        if (IsAlwaysSeen) yield return base.MakeReady();
    }

    /// <summary>
    /// A removed unit takes precedence over the inherited aim. If the board has no view for it, the
    /// result is null and the base isn't asked.
    /// </summary>
    protected override IBoardElementView? FindAim() => GetStepMessage(StepType.RemoveUnitFromTiles) is { } taken ? Utils.Board.Units.Get(taken) : base.FindAim();

    /// <summary>If the caster takes a unit apart, its parts are drawn in before they strengthen the others.</summary>
    protected override IEnumerator Show()
    {
        var taken = GetStepMessages(StepType.RemoveUnitFromTiles);
        // All removed units are drawn in, while FindAim turns to a single one. ConvertAll looks
        // them up before Draw is called, so the list is complete when the drawing begins.
        return taken.Count == 0 ? base.Show() : Draw(taken.ConvertAll(step => (IBoardElementView)Utils.Board.Units.Get(step)!));
    }
}

[Shows(TriggeredAbilityType.PutridExplosion_Ability)]
public sealed class PutridExplosion_AbilityVisuals : BurstingVisuals;

[Shows(TriggeredAbilityType.QuickSlash)]
public sealed class QuickSlashVisuals() : StrikingBackVisuals(attacks: true);

/// <summary>Lights fly from the caster to the places where the units come out of the ground.</summary>
[Shows(TriggeredAbilityType.RaiseSkeletons)]
public sealed class RaiseSkeletonsVisuals() : SummoningVisuals(Arrival.FromGround, acts: true)
{
    protected override IEnumerator Show()
    {
        // The list pattern takes the first AddUnit group at any depth, so one light is thrown, to
        // the spawn tile of that unit. If the caster has fallen or no unit is added, the throw is
        // left out and the inherited summoning still runs.
        if (!HasFallen && GetGroupMessagesRecursively(GroupType.AddUnit) is [var first, ..]) yield return Throw(Utils.Board.Tiles.GetSpawnTile(first));
        yield return base.Show();
    }
}

[Shows(TriggeredAbilityType.RealityUnbound)]
public sealed class RealityUnboundVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
}

[Shows(TriggeredAbilityType.RebuildingProtocols)]
public sealed class RebuildingProtocolsVisuals : RevivingVisuals;

[Shows(TriggeredAbilityType.Regeneration)]
public sealed class RegenerationVisuals : BlessingVisuals;

[Shows(TriggeredAbilityType.Reinforcements)]
public sealed class ReinforcementsVisuals() : SummoningVisuals(apart: 0.1f);

[Shows(TriggeredAbilityType.RelentlessMarch)]
public sealed class RelentlessMarchVisuals : BlessingVisuals;

[Shows(TriggeredAbilityType.RighteousRepugnance)]
public sealed class RighteousRepugnanceVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Sweep();
}

[Shows(TriggeredAbilityType.RockLob)]
public sealed class RockLobVisuals : FlyingOnVisuals;

[Shows(TriggeredAbilityType.RoyalGuard)]
public sealed class RoyalGuardVisuals : SummoningOnFootVisuals;

[Shows(TriggeredAbilityType.RoyalGuard_Summon_Attack)]
public sealed class RoyalGuard_Summon_AttackVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.RoyalGuard_Summon_Protect)]
public sealed class RoyalGuardProtectVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // A swap needs two position changes, one for each unit. Any other number is logged as an
        // error, but the swap is still played.
        if (GetStepMessages(StepType.ChangePosition).Count != 2) KalnViewLogger.Log("switchPositionMessages is not 2 in guard protect!", LogTopic.BattleVisuals, LogLevel.Error);
        // The swap is waited for, so that the caster turns to the attacker from his new place.
        yield return SwapInArc();
        // The caster has come to take the hit, so he faces the attacker.
        if (Utils.Stream.Info.GetUnit(GetInfoMessage(0), TagKey.Caster_Id) is { IsDisposed: false } attacker && !Caster.IsNullOrDisposed()) Caster.LookAt(attacker);
    }
}

[Shows(TriggeredAbilityType.SavageKiller)]
public sealed class SavageKillerVisuals() : AnsweringVisuals(attacks: true)
{
    protected override IEnumerator Show() => Blow();
}

[Shows(TriggeredAbilityType.ScreamerInvocation)]
public sealed class ScreamerInvocationVisuals() : SummoningVisuals(Arrival.FromCaster, acts: true);

[Shows(TriggeredAbilityType.SelfRepairMechanism)]
public sealed class SelfRepairMechanismVisuals() : BlessingVisuals(acts: true);

[Shows(TriggeredAbilityType.SerathonsBlessing)]
public sealed class SerathonsBlessingVisuals : BlessingVisuals;

[Shows(TriggeredAbilityType.SerpentsVengeance)]
public sealed class SerpentVengeanceVisuals() : SummoningVisuals(Arrival.FromCaster, acts: true);

[Shows(TriggeredAbilityType.ShadewalkerAbility)]
public sealed class ShadewalkerAbilityVisuals : SteppingVisuals
{
    /// <summary>A light flies to the unit's destination before it appears there.</summary>
    protected override IEnumerator Show()
    {
        // All three have to be found: a move step, a unit whose view isn't disposed, and the tile
        // where the move ends. If one is missing, the turn and the light are left out and the
        // inherited Show still plays.
        if (GetStepMessage(StepType.ChangePosition) is { } step && Utils.Board.Units.Get(step) is { IsDisposed: false } unit && Utils.Board.Tiles.GetTileFromMoveMessage(step) is { } end)
        {
            yield return Utils.Actions.Rotate.WaitForUnitRotation(unit, end);
            // The turn is waited for but the flight isn't, so the inherited Show begins while the
            // light may still be on its way.
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), StyledVisualsExtensions.MiddleOf(unit), StyledVisualsExtensions.MiddleOf(end));
        }
        yield return base.Show();
    }
}

/// <summary>The unit sinks into the sand and comes up at another place.</summary>
[Shows(TriggeredAbilityType.ShiftingSandsMovement)]
public sealed class ShiftingSandsMovementVisuals : SteppingVisuals
{
    protected override IEnumerator Show() => Dig();
}

[Shows(TriggeredAbilityType.ShockAssault)]
public sealed class ShockAssaultVisuals() : StyledPassiveVisuals(acts: true);

[Shows(TriggeredAbilityType.Shrapnel)]
public sealed class ShrapnelVisuals : FlyingOnVisuals;

[Shows(TriggeredAbilityType.Skewer)]
public sealed class SkewerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

[Shows(TriggeredAbilityType.Skullsmasher)]
public sealed class SkullsmasherVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.SnappingClaw)]
public sealed class SnappingClawVisuals : StrikingBackVisuals;

[Shows(TriggeredAbilityType.SorcerousFacade_Switch)]
public sealed class SorcerousFacade_SwitchVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Swap();
}

/// <summary>A spirit attacks the targets, and nothing comes from the dead body.</summary>
[Shows(TriggeredAbilityType.SpiritBladeSamurai)]
public sealed class SpiritBladeSamuraiVisuals : HauntingVisuals
{
    protected override IEnumerator Show() => HauntEach();
}

/// <summary>
/// The display is the same as for SpiritBladeSamurai, so a change that should keep the two alike
/// has to be made in both.
/// </summary>
[Shows(TriggeredAbilityType.SpiritBlades)]
public sealed class SpiritBladesVisuals : HauntingVisuals
{
    protected override IEnumerator Show() => HauntEach();
}

[Shows(TriggeredAbilityType.Split)]
public sealed class SplitVisuals() : SummoningVisuals(Arrival.Growing, apart: 0);

/// <summary>Shown when the range has grown, also on empty tiles.</summary>
[Shows(TriggeredAbilityType.StandVigil)]
public sealed class StandVigilVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
    /// <summary>
    /// A value of 1 or less hides the ability, and 2 is the first that doesn't. IsAlwaysSeen is
    /// true without a condition, so this is the only limit that the class sets.
    /// </summary>
    protected override bool IsHidden => Utils.Stream.Info.GetInt(TagKey.Custom_Data) <= 1;
}

[Shows(TriggeredAbilityType.StarPower)]
public sealed class StarPowerVisuals() : StyledPassiveVisuals(acts: true);

[Shows(TriggeredAbilityType.SupplyCrate)]
public sealed class SupplyCrateVisuals() : BlessingVisuals(acts: true);

[Shows(TriggeredAbilityType.Swarm)]
public sealed class SwarmVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.SynapticBacklash)]
public sealed class SynapticBacklashVisuals : DivertingVisuals;

[Shows(TriggeredAbilityType.SynapticImperative)]
public sealed class SynapticImperativeVisuals() : RevivingVisuals(acts: true);

[Shows(TriggeredAbilityType.SynapticLinchpin)]
public sealed class SynapticLinchpinVisuals() : SummoningVisuals(Arrival.FromAround, acts: true);

[Shows(EffectType.TaintedMedivark_Revive), Shows(TriggeredAbilityType.TaintedMedivark)]
public sealed class TaintedMedivarkVisuals() : RevivingVisuals(acts: true);

[Shows(TriggeredAbilityType.TakeThis)]
public sealed class TakeThisVisuals : BlessingVisuals;

[Shows(TriggeredAbilityType.TaleOfTheWarriorBred)]
public sealed class TaleOfTheWarriorBredVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// One ChangeAbility step in the group is enough to hide the visuals, whatever other steps
    /// there are.
    /// </summary>
    protected override bool IsHidden => GetStepMessage(StepType.ChangeAbility) != null;
}

[Shows(TriggeredAbilityType.TanglithNet), Shows(EffectType.TanglithNet_CounterAttack)]
public sealed class TanglithNetVisuals() : AnsweringVisuals(attacks: true)
{
    /// <summary>Turns the two units to each other, except a large target, which has to stay aligned with its tiles.</summary>
    protected override IEnumerator MakeReady()
    {
        // Without targets the method ends before the turns and before LetGo, which also makes the
        // index 0 below valid.
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        // The target turns only after the caster has done so, and only if it has a view, its
        // rotation on a hit isn't switched off and it stands on a single tile.
        if (Utils.Board.Units.Get(HitTargets[0]) is { } victim && !victim.GetVisualNoRotationOnHit() && !victim.IsMultiTile) yield return Utils.Actions.Rotate.WaitForUnitRotation(victim, Caster);
        // The target first ends its own attack.
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        yield return LetGo();
    }

    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

/// <summary>The unit moves underground. Digging has another sound than the way between gates.</summary>
[Shows(TriggeredAbilityType.TeleportTile)]
public sealed class TeleportTileVisuals : SteppingVisuals
{
    /// <summary>
    /// Both ends must be gates for the inherited sound. From a gate to a plain tile, or the other
    /// way round, the result is dust. The start is the tile with the group's EntityId; the end
    /// comes from the move step and is looked up only if the start is a gate.
    /// </summary>
    protected override string SoundName => IsGate(Views.GetTileView(RootGroup.EntityId)) && IsGate(Utils.Board.Tiles.GetTileFromMoveMessage(GetStepMessage(StepType.ChangePosition)!)) ? base.SoundName : "dust";
    protected override IEnumerator Show() => Dig();
    /// <summary>
    /// A missing tile counts as no gate, because the comparison of null with true is false.
    /// </summary>
    private static bool IsGate(TileView? tile) => tile?.IsTeleportTile() == true;
}

/// <summary>Riders pass over each target in turn, but not over the host, who pays with health.</summary>
[Shows(TriggeredAbilityType.TheWildHost)]
public sealed class TheWildHostVisuals : StyledPassiveVisuals
{
    private const float Duration = 0.5f;

    /// <summary>
    /// TrueForAll is true for an empty list, so the count is tested first. If the host has the id
    /// 5, a hit on 5 alone is hidden, but hits on 5 and 8 are shown.
    /// </summary>
    protected override bool IsHidden => HitTargets.Count > 0 && HitTargets.TrueForAll(target => target.EntityId == RootGroup.EntityId);

    /// <summary>Turns the caster to the middle of all targets instead of the first one.</summary>
    protected override IEnumerator MakeReady()
    {
        if (HitTargets.Count == 0 || HasFallen) yield break;
        // The caster ends its current animation first, so that the turn doesn't start in the
        // middle of it.
        yield return Utils.Flow.Wait.WaitForCasterIsIdle();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(HitTargets));
        // The test is repeated, because the caster may fall during the wait or the turn.
        if (!HasFallen) yield return LetGo();
    }

    protected override void Animate() => Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
    protected override IEnumerator Show() => FlyOverEach(Duration);
}

/// <summary>
/// Overkill has its own type and class: it is diverted, while the class below summons units for
/// TheWrathfulDead itself.
/// </summary>
[Shows(TriggeredAbilityType.TheWrathfulDead_Overkill)]
public sealed class TheWrathfulDead_OverkillVisuals : DivertingVisuals;

[Shows(TriggeredAbilityType.TheWrathfulDead)]
public sealed class TheWrathfulDeadVisuals() : SummoningVisuals(acts: true, apart: 0.1f);

[Shows(TriggeredAbilityType.ThessikExtraAttack)]
public sealed class ThessikExtraAttackVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow();
}

[Shows(TriggeredAbilityType.TimeFlux)]
public sealed class TimeFluxVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.TreeAncientHeal)]
public sealed class TreeAncientHealVisuals : BlessingVisuals;

[Shows(TriggeredAbilityType.TrophyTaker)]
public sealed class TrophyTakerVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.TwistedScience)]
public sealed class TwistedScienceVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.TwyrraOstelle)]
public sealed class TwyrraOstelleVisuals() : SummoningVisuals(Arrival.FromSky);

[Shows(TriggeredAbilityType.UnstoppableFerocity)]
public sealed class UnstoppableFerocityVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.Vastreel), Shows(EffectType.Vastreel)]
public sealed class VastreelVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.VengeanceForTheSerathon)]
public sealed class VengeanceForTheSerathonVisuals : BlessingVisuals;

[Shows(EffectType.Vines_Damage)]
public sealed class VinesDamageVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.VisionsOfHeresy)]
public sealed class VisionsOfHeresyVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Salvo(0.2f);
}

[Shows(TriggeredAbilityType.Volatile)]
public sealed class VolatileVisuals : BurstingVisuals;

/// <summary>The loaded rockets explode together with the unit.</summary>
[Shows(TriggeredAbilityType.VolatileRockets)]
public sealed class VolatileRocketsVisuals : StyledPassiveVisuals
{
    private const float DelayBetweenProjectiles = 0.2f;
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator Show() => Scatter(Caster, DelayBetweenProjectiles);
}

[Shows(TriggeredAbilityType.VuzarAzevEzaduZadirEraRurez)]
public sealed class VuzarAzevEzaduZadirEraRurezVisuals() : SurfacingVisuals(apart: 0);

[Shows(TriggeredAbilityType.WeakerRearArmour)]
public sealed class WeakerRearArmourVisuals : StyledPassiveVisuals;

[Shows(TriggeredAbilityType.Zinger)]
public sealed class ZingerVisuals : AnsweringVisuals
{
    /// <summary>
    /// This is a public field and not a constant as in VolatileRocketsVisuals, so the delay can be
    /// set for each instance.
    /// </summary>
    public float DelayBetweenProjectiles = 0.2f;
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}
