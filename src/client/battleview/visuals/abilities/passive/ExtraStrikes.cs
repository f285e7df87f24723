/*
 * Binds passive abilities and effects to the way their strikes look. The Shows attribute names
 * what a class is for, and its base class supplies the motions, such as Blow, Chain, Scatter or
 * Bombard. Show picks one of them, or puts a few steps before it; a class without a body takes
 * everything from its base. Targets come from HitTargets and the source from Caster. Show returns
 * an enumerator: a yielded step holds back the next one, while a plain call such as ShowAt lets
 * the code run on at once.
 */
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What bursts, strikes back, or flies on from whom it hit

/// <summary>It goes for one after the other.</summary>
[Shows(TriggeredAbilityType.HyperAggression)]
public sealed class HyperAggressionVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Lie);
}

[Shows(TriggeredAbilityType.MegaShooterMisfire)]
public sealed class MegaShooterMisfireVisuals : BurstingVisuals
{
    /// <summary>
    /// There is no yield here, so the hit effect plays as soon as Show is called and not at the
    /// first step of the returned enumerator. A caster that is null or disposed skips only this
    /// effect; the burst is still shown.
    /// </summary>
    protected override IEnumerator Show()
    {
        if (!Caster!.IsNullOrDisposed()) Caster.PlayHitEffect();
        return base.Show();
    }
}

/// <summary>Whoever is there gives way before it comes down. The ground breaks when it does.</summary>
[Shows(TriggeredAbilityType.FatalLandingAbility)]
public sealed class FatalLandingAbilityVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The flag is added to the inherited options with a bitwise or, so that whatever the base has
    /// set stays in force.
    /// </summary>
    protected override AbilityVisualsConfig Config => new(base.Config.Options | AbilityVisualsOption.IgnoreHitTiles);
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        // The way begins when this is over.
        Run(Land(Caster));
        // Makes this method an iterator that ends at once. Waiting for Land here would block the
        // ability, and with it the very move that Land waits for.
        yield break;
    }

    private IEnumerator Land(AUnitView unit)
    {
        // The move hasn't started yet when this runs, so waitForNextMove is needed. Otherwise a
        // unit that stands still could count as having arrived, and the crash would come too
        // early.
        yield return Utils.Flow.Wait.WaitForMoveToFinish(unit, waitForNextMove: true);
        // The unit can die or be disposed during the wait. Then neither the crash nor its sound is
        // played.
        if (unit!.IsNullOrDisposed() || unit.IsDead()) yield break;
        Crash(unit, 0.8f);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound("impact"));
    }
}

/// <summary>Swallowed.</summary>
[Shows(TriggeredAbilityType.NomNom)]
public sealed class NomNomVisuals : AnsweringVisuals
{
    protected override IEnumerator Show()
    {
        // ShowThing returns how long its gesture takes, and that time is waited before anybody is
        // swallowed. The thing appears only at the first target; without targets both steps are
        // left out.
        if (HitTargets.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(PlaceOf(HitTargets[0]), Gesture.Close));
        // The loop goes over a copy, because it is suspended during each Swallow and a change to
        // HitTargets in the meantime would break a running enumeration.
        foreach (var target in HitTargets.ToArray()) yield return Swallow(target);
    }
}

[Shows(TriggeredAbilityType.BladeSpin)]
public sealed class BladeSpinVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Sweep();
}

[Shows(TriggeredAbilityType.Zinger)]
public sealed class ZingerVisuals : AnsweringVisuals
{
    /// <summary>
    /// In seconds, and handed to Salvo unchanged. The 0.1 is the default of a field that is public
    /// and marked FromView, so don't rely on it as a constant.
    /// </summary>
    [FromView] public float DelayBetweenProjectiles = 0.1f;
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}

/// <summary>Whatever it had loaded goes off with it.</summary>
[Shows(TriggeredAbilityType.VolatileRockets)]
public sealed class VolatileRocketsVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Set here in addition to Scatter. WreckageVisuals and NightbannerDamageHealerVisuals scatter
    /// from the caster too, but keep the inherited value.
    /// </summary>
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator Show() => Scatter(Caster);
}

[Shows(TriggeredAbilityType.Wreckage)]
public sealed class WreckageVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "explosion";

    protected override IEnumerator Show()
    {
        // The crash isn't waited for, so the scattering begins together with it.
        ShowAt(Caster, "crash", 0.8f);
        yield return Scatter(Caster);
    }
}

[Shows(TriggeredAbilityType.AuraOfTheStars)]
public sealed class AuraOfTheStarsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Smite();
}

/// <summary>They leave the hive for whoever is near.</summary>
[Shows(TriggeredAbilityType.BeeSwarm)]
public sealed class BeeSwarmVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "bite";

    /// <summary>Whoever has only just come is still walking.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        yield return Swarm();
    }
}

[Shows(TriggeredAbilityType.BombsAway)]
public sealed class BombsAwayVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// No delay is passed, so the pace is the one Bombard has by itself, unlike in
    /// EnvArtillerySupportVisuals.
    /// </summary>
    protected override IEnumerator Show() => Bombard();
}

[Shows(TriggeredAbilityType.Skewer)]
public sealed class SkewerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

/// <summary>It is seen under the foot of whoever trod on it before it stings.</summary>
[Shows(TriggeredAbilityType.SpikySting)]
public sealed class SpikyStingVisuals : StyledPassiveVisuals
{
    private const float LiesThere = 0.35f;

    protected override IEnumerator Show()
    {
        // Only the first target gets the thing under its foot. With no targets the pattern fails
        // and nothing is placed, but the wait and the blow below still run.
        if (HitTargets.FirstOrDefault() is { } first) ShowThing(Thing, PlaceOf(first), Gesture.Lie, 0.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(LiesThere);
        yield return Blow();
    }
}

[Shows(TriggeredAbilityType.PreCalibratedPurgeSolution)]
public sealed class PreCalibratedPurgeSolutionVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Smite();
}

/// <summary>Shells first, and then those who called them.</summary>
[Shows(TriggeredAbilityType.RadZoneCorps)]
public sealed class RadZoneCorpsVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // Yielding each step keeps the order: the summoning isn't even started until the
        // bombardment has ended.
        yield return Bombard();
        yield return Summon(Arrival.OnFoot);
    }
}

[Shows(EffectType.Electrified_CounterAttack)]
public sealed class ElectrifiedCounterAttackVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Chain();
}

/// <summary>What one of the two suffers goes through the bond.</summary>
[Shows(TriggeredAbilityType.LifeBondAbility), Shows(EffectType.LifeBond_Damage)]
public sealed class LifeBondAbilityVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Chain();
}

/// <summary>Healing that hurts enemies on its way.</summary>
[Shows(EffectType.Nightbanner_DamageHealerEffect)]
public sealed class NightbannerDamageHealerVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Scatter(Caster);
}

/// <summary>What a blow took comes back from whom it struck.</summary>
[Shows(TriggeredAbilityType.EnhancementLifeSteal), Shows(EffectType.EnhancementLifeSteal_Effect)]
public sealed class EnhancementLifeStealVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The Info steps are collected from nested messages as well, and each is turned into the unit
    /// under its Target_Id. Nothing removes duplicates, so a unit named by two steps is passed to
    /// Draw twice.
    /// </summary>
    protected override IEnumerator Show() => Draw(GetStepMessagesRecursively(StepType.Info).Select(step => Utils.Stream.Info.GetUnit(step, TagKey.Target_Id)!));
}

/// <summary>The spirit itself strikes: nothing comes from where the body lies.</summary>
[Shows(TriggeredAbilityType.SpiritBladeSamurai)]
public sealed class SpiritBladeSamuraiVisuals : HauntingVisuals
{
    protected override IEnumerator Show() => HauntEach();
}

[Shows(TriggeredAbilityType.SpiritBlades)]
public sealed class SpiritBladesVisuals : HauntingVisuals
{
    protected override IEnumerator Show() => HauntEach();
}

// What fire, thorns and wounds do to whoever has them
[Shows(TriggeredAbilityType.BirdClaw), Shows(EffectType.BirdClaw_CounterAttack)]
public sealed class BirdClawVisuals : StrikingBackVisuals;
/// <summary>
/// Without a body the base class alone decides how this looks. Changing BurstingVisuals therefore
/// also changes LandMineVisuals, and MegaShooterMisfireVisuals after its hit effect.
/// </summary>
[Shows(TriggeredAbilityType.Explosive)]
public sealed class ExplosiveVisuals : BurstingVisuals;
[Shows(TriggeredAbilityType.ForceOfNature)]
public sealed class ForceOfNatureVisuals : FlyingOnVisuals;

/// <summary>One more for somebody else.</summary>
[Shows(TriggeredAbilityType.Grenadier)]
public sealed class GrenadierVisuals : FlyingOnVisuals;
[Shows(EffectType.GuardAttack)]
public sealed class GuardAttackVisuals : StrikingBackVisuals;
[Shows(TriggeredAbilityType.RockLob)]
public sealed class RockLobVisuals : FlyingOnVisuals;
[Shows(TriggeredAbilityType.LandMine)]
public sealed class LandMineVisuals : BurstingVisuals;
[Shows(TriggeredAbilityType.PrimalInstinct)]
public sealed class PrimalInstinctVisuals : StrikingBackVisuals;
[Shows(TriggeredAbilityType.QuickSlash)]
public sealed class QuickSlashVisuals : StrikingBackVisuals;
[Shows(TriggeredAbilityType.SnappingClaw)]
public sealed class SnappingClawVisuals : StrikingBackVisuals;
[Shows(TriggeredAbilityType.BashorDovozJaws), Shows(EffectType.BashorDovozJaws_CounterAttack)]
public sealed class BashorDovozJawsVisuals : StrikingBackVisuals;
/// <summary>
/// This class and the two after it derive directly from StyledPassiveVisuals, so they play its
/// default Show without a special motion.
/// </summary>
[Shows(EffectType.Bleeding)]
public sealed class BleedingAbilityVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.EnvFireTileDamage)]
public sealed class FireDamageVisuals : StyledPassiveVisuals;
[Shows(EffectType.Vines_Damage)]
public sealed class VinesDamageVisuals : StyledPassiveVisuals;
