using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What bursts, strikes back, or flies on from whom it hit

/// <summary>It goes for one after the other.</summary>
public sealed class HyperAggressionVisuals() : StyledPassiveVisuals(Element.Blood, "rage")
{
    protected override IEnumerator Show() => Blow(Gesture.Lie);
}

public sealed class HuntersBeyondDeathVisuals() : StyledPassiveVisuals(Element.Energy, "bow");
public sealed class ExplosiveVisuals() : BurstingVisuals(Element.Fire, "grenade");
public sealed class LandMineVisuals() : BurstingVisuals(Element.Energy, "grenade");

public sealed class MegaShooterMisfireVisuals() : BurstingVisuals(Element.Fire, "shell")
{
    protected override IEnumerator Show()
    {
        if (!Caster!.IsNullOrDisposed()) Caster.PlayHitEffect();
        return base.Show();
    }
}


/// <summary>Whoever is there gives way before it comes down. The ground breaks when it does.</summary>
public sealed class FatalLandingAbilityVisuals() : StyledPassiveVisuals(Element.Steel, "fist")
{
    protected override AbilityVisualsConfig Config => new(base.Config.Options | AbilityVisualsOption.IgnoreHitTiles);
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        // The way begins when this is over.
        Run(Land(Caster));
        yield break;
    }

    private IEnumerator Land(AUnitView unit)
    {
        yield return Utils.Flow.Wait.WaitForMoveToFinish(unit, waitForNextMove: true);
        if (unit!.IsNullOrDisposed() || unit.IsDead()) yield break;
        Crash(unit, 0.8f);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound("impact"));
    }
}

/// <summary>Its wounds have the colour of the dragon.</summary>
[Shows(TriggeredAbilityType.DragonSlashRed, TriggeredAbilityType.DragonSlashBlue, TriggeredAbilityType.DragonSlashGreen, TriggeredAbilityType.DragonSlashBlack)]
public sealed class DragonSlashVisuals : StyledPassiveVisuals
{
    protected override Element? Own => DragonColor.Of(Name);
    protected override string Thing => DragonColor.Paint("claw", Name);
    protected override string Sign => DragonColor.Paint("dragon", Name);
}

[Shows(TriggeredAbilityType.BirdClaw)]
[Shows(EffectType.BirdClaw_CounterAttack)]
public sealed class BirdClawVisuals() : StrikingBackVisuals(Element.Steel, "claw");
[Shows(EffectType.GuardAttack)]
public sealed class GuardAttackVisuals() : StrikingBackVisuals(Element.Holy, "axe")
{
    protected override string Sign => "sentry";
}

public sealed class PrimalInstinctVisuals() : StrikingBackVisuals(Element.Nature, "claw")
{
    protected override string Sign => "sabretooth";
}

public sealed class QuickSlashVisuals() : StrikingBackVisuals(Element.Plasma, "sword");
[Shows(TriggeredAbilityType.BashorDovozJaws)]
[Shows(EffectType.BashorDovozJaws_CounterAttack)]
public sealed class BashorDovozJawsVisuals() : StrikingBackVisuals(Element.Blood, "jaw");
[Shows(TriggeredAbilityType.SnappingClaw)]
public sealed class SnappingClawVisuals() : StrikingBackVisuals(Element.Plasma, "jaw");

/// <summary>Swallowed.</summary>
public sealed class NomNomVisuals() : AnsweringVisuals(Element.Toxic, "jaw")
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(PlaceOf(HitTargets[0]), Gesture.Close));
        foreach (var target in HitTargets.ToArray()) yield return Swallow(target);
    }
}

public sealed class BladeSpinVisuals() : AnsweringVisuals(Element.Steel, "sword")
{
    protected override IEnumerator Show() => Sweep();
}

public sealed class ZingerVisuals() : AnsweringVisuals(Element.Fire, "rocket")
{
    [FromView] public float DelayBetweenProjectiles = 0.1f;
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}

public sealed class ForceOfNatureVisuals() : FlyingOnVisuals(Element.Nature, "leaf");

/// <summary>One more for somebody else.</summary>
public sealed class GrenadierVisuals() : FlyingOnVisuals(Element.Steel, "grenade");

public sealed class RockLobVisuals() : FlyingOnVisuals(Element.Steel, "rock");

/// <summary>Whatever it had loaded goes off with it.</summary>
public sealed class VolatileRocketsVisuals() : StyledPassiveVisuals(Element.Fire, "rocket")
{
    protected override bool StrikesInnerGroups => true;
    protected override IEnumerator Show() => Scatter(Caster);
}

public sealed class WreckageVisuals() : StyledPassiveVisuals(Element.Fire, "gear")
{
    protected override string SoundName => "explosion";

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "crash", 0.8f);
        yield return Scatter(Caster);
    }
}

public sealed class AuraOfTheStarsVisuals() : StyledPassiveVisuals(Element.Holy, "star")
{
    protected override IEnumerator Show() => Smite();
}

/// <summary>They leave the hive for whoever is near.</summary>
public sealed class BeeSwarmVisuals() : StyledPassiveVisuals(Element.Holy, "bee")
{
    protected override string SoundName => "bite";

    /// <summary>Whoever has only just come is still walking.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForAllHitTargetsAreIdle();
        yield return Swarm();
    }
}

public sealed class BombsAwayVisuals() : StyledPassiveVisuals(Element.Steel, "grenade")
{
    protected override IEnumerator Show() => Bombard();
}

public sealed class SkewerVisuals() : StyledPassiveVisuals(Element.Steel, "spear")
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

/// <summary>It is seen under the foot of whoever trod on it before it stings.</summary>
public sealed class SpikyStingVisuals() : StyledPassiveVisuals(Element.Psychic, "urchin")
{
    private const float LiesThere = 0.35f;

    protected override IEnumerator Show()
    {
        if (HitTargets.FirstOrDefault() is { } first) ShowThing(Thing, PlaceOf(first), Gesture.Lie, 0.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(LiesThere);
        yield return Blow();
    }
}

public sealed class PreCalibratedPurgeSolutionVisuals() : StyledPassiveVisuals(Element.Fire, "bolt")
{
    protected override IEnumerator Show() => Smite();
}

/// <summary>Shells first, and then those who called them.</summary>
public sealed class RadZoneCorpsVisuals() : StyledPassiveVisuals(Element.Toxic, "shell")
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        yield return Summon(Arrival.OnFoot);
    }
}

[Shows(EffectType.Electrified_CounterAttack)]
public sealed class ElectrifiedCounterAttackVisuals() : StyledPassiveVisuals(Element.Energy, "bolt")
{
    protected override string Sign => Thing;
    protected override IEnumerator Show() => Chain();
}

/// <summary>What one of the two suffers goes through the bond.</summary>
[Shows(TriggeredAbilityType.LifeBondAbility)]
[Shows(EffectType.LifeBond_Damage)]
public sealed class LifeBondAbilityVisuals() : StyledPassiveVisuals(Element.Blood, "chain")
{
    protected override IEnumerator Show() => Chain();
}

/// <summary>Healing that hurts enemies on its way.</summary>
[Shows(EffectType.Nightbanner_DamageHealerEffect)]
public sealed class NightbannerDamageHealerVisuals() : StyledPassiveVisuals(Element.Psychic, "banner")
{
    protected override IEnumerator Show() => Scatter(Caster);
}

/// <summary>What a blow took comes back from whom it struck.</summary>
[Shows(TriggeredAbilityType.EnhancementLifeSteal)]
[Shows(EffectType.EnhancementLifeSteal_Effect)]
public sealed class EnhancementLifeStealVisuals() : StyledPassiveVisuals(Element.Blood, "hammer")
{
    protected override IEnumerator Show() => Draw(GetStepMessagesRecursively(StepType.Info).Select(step => Utils.Stream.Info.GetUnit(step, TagKey.Target_Id)!));
}

/// <summary>The spirit itself strikes: nothing comes from where the body lies.</summary>
public sealed class SpiritBladeSamuraiVisuals() : HauntingVisuals(Element.Cold, "sword")
{
    protected override IEnumerator Show() => HauntEach();
}

public sealed class SpiritBladesVisuals() : HauntingVisuals(Element.Plasma, "sword")
{
    protected override IEnumerator Show() => HauntEach();
}

// What fire, thorns and wounds do to whoever has them

[Shows(TriggeredAbilityType.EnvFireTileDamage)]
public sealed class FireDamageVisuals() : StyledPassiveVisuals(Element.Fire, "");
[Shows(EffectType.Vines_Damage)]
public sealed class VinesDamageVisuals() : StyledPassiveVisuals(Element.Nature, "");
[Shows(EffectType.Bleeding)]
public sealed class BleedingAbilityVisuals() : StyledPassiveVisuals(Element.Blood, "");
