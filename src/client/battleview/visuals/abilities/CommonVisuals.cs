using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// What many abilities have in common. Most of them are one line then: their element, their thing, and how.

/// <summary>Others join because somebody calls them.</summary>
public abstract class CallingVisuals(Arrival way = Arrival.FromGround) : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(way);
}

/// <summary>So bright that the screen's edges flash as the caster lets go.</summary>
public abstract class FlashingVisuals(Move move = Move.None) : StyledAbilityVisuals(move)
{
    protected override void Animate()
    {
        base.Animate();
        Utils.Effects.UI.ShowFlashVignette(Caster, Element);
    }
}

/// <summary>Around the caster from one to the next. Each blow has a swing of its own, so that nobody is hurt while the weapon is elsewhere.</summary>
[Shows(ActiveAbilityType.FlailSwing, ActiveAbilityType.GauntletsOfSarmane)]
public class SwingingVisuals : StyledAbilityVisuals
{
    private const float AfterBlow = 0.05f;

    protected override IEnumerator Show()
    {
        foreach (var blow in HitTargets.Where(IsLeft).OrderBy(target => AngleOf(PlaceOf(target))).ToArray())
        {
            yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(PlaceOf(blow), Gesture.Cut, 0.8f));
            Crash(PlaceOf(blow), 0.6f);
            Strike(blow, "burst", 0.85f);
            yield return Utils.Flow.Wait.WaitForSeconds(AfterBlow);
        }
    }
}

/// <summary>A bird of prey that its master lets go.</summary>
public abstract class FalconryVisuals : StyledAbilityVisuals
{
    private const float RiseTime = 0.3f, Smallest = 0.2f;

    /// <summary>From the master's arm into the air. It grows on its way, as if it came closer to the eye.</summary>
    protected IEnumerator TakeOff(Vector3 to, Vector3 way, float size)
    {
        if (Caster!.IsNullOrDisposed()) yield break;
        var from = Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position;
        var bird = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), from, Turn.Towards(way), true, size * Smallest);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(RiseTime, share =>
            {
                if (bird != null) (bird.Transform.Position, bird.Transform.LocalScale) = (Vector3.Lerp(from, to, share), new(size * float.Lerp(Smallest, 1, share)));
            });
        }
        finally
        {
            EffectPool.Release(bird);
        }
    }

    /// <summary>Towards the last one in line.</summary>
    protected Vector3 Way => Caster!.IsNullOrDisposed() || HitTargets.Select(PlaceOf).LastOrDefault(place => place != null) is not { } last ? default
        : ((last.Position - Caster.Position) with { Y = 0 }).NormalizedOrZero();
}

/// <summary>Others join.</summary>
public abstract class SummoningVisuals(Arrival way = Arrival.FromGround) : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Summon(way);
}

/// <summary>The fallen get up.</summary>
[Shows(
    TriggeredAbilityType.TaintedMedivark, TriggeredAbilityType.EchoesFromTheVoid, TriggeredAbilityType.RebuildingProtocols, TriggeredAbilityType.SynapticImperative,
    TriggeredAbilityType.EnvAmbushResurrect)]
[Shows(EffectType.Medivark_Revive, EffectType.TaintedMedivark_Revive, EffectType.TimeFlux_Revive, EffectType.EchoesFromTheVoid_Revive)]
public class RevivingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Revive();
}

/// <summary>It bursts, mostly as it dies.</summary>
[Shows(
    TriggeredAbilityType.Explosive, TriggeredAbilityType.LandMine, TriggeredAbilityType.Detonation, TriggeredAbilityType.Explodes, TriggeredAbilityType.FloatingDeath,
    TriggeredAbilityType.ItsGonnaBlow, TriggeredAbilityType.PutridExplosion_Ability, TriggeredAbilityType.Volatile, TriggeredAbilityType.BigBadaBoom,
    TriggeredAbilityType.BigBadaBoomReworked)]
public class BurstingVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "explosion";

    protected override IEnumerator Show()
    {
        // It also says when it is laid, and bursts later.
        if (HitTargets.Count == 0 && !Caster!.IsNullOrDisposed() && !Caster.IsDead()) yield break;
        yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(Caster, Gesture.Spring));
        yield return Wave(Caster);
    }
}

/// <summary>Somebody takes a blow that was meant for another.</summary>
[Shows(TriggeredAbilityType.IntegratedCircuits, TriggeredAbilityType.Lifewards, TriggeredAbilityType.SynapticBacklash, TriggeredAbilityType.TheWrathfulDead_Overkill)]
[Shows(EffectType.HazeOfCorruption_DamageTransfer)]
public class DivertingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Divert();
}

/// <summary>The caster strikes by himself: he turns, and all waits until his clip lets go.</summary>
public abstract class AnsweringVisuals : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);
    protected override void Animate() => Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();

    protected override IEnumerator MakeReady()
    {
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        yield return LetGo();
    }
}

/// <summary>Light goes to all whom it helps.</summary>
[Shows(
    TriggeredAbilityType.CrimsonPriest, TriggeredAbilityType.Ironbark, TriggeredAbilityType.LifeblossomSacrifice, TriggeredAbilityType.Regeneration,
    TriggeredAbilityType.SelfRepairMechanism, TriggeredAbilityType.SerathonsBlessing, TriggeredAbilityType.SupplyCrate, TriggeredAbilityType.TakeThis,
    TriggeredAbilityType.TreeAncientHeal, TriggeredAbilityType.ArcaneShield, TriggeredAbilityType.FabricatorClawArray, TriggeredAbilityType.MendingMetalRepair,
    TriggeredAbilityType.RelentlessMarch)]
[Shows(EffectType.ArcaneShield)]
public class BlessingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Bless();
}

/// <summary>An answer from near.</summary>
[Shows(TriggeredAbilityType.BirdClaw, TriggeredAbilityType.PrimalInstinct, TriggeredAbilityType.QuickSlash, TriggeredAbilityType.BashorDovozJaws, TriggeredAbilityType.SnappingClaw)]
[Shows(EffectType.BirdClaw_CounterAttack, EffectType.GuardAttack, EffectType.BashorDovozJaws_CounterAttack)]
public class StrikingBackVisuals : AnsweringVisuals
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>Pieces fly on from whom the attack has hit, also to where nobody stands.</summary>
[Shows(TriggeredAbilityType.ForceOfNature, TriggeredAbilityType.Grenadier, TriggeredAbilityType.RockLob, TriggeredAbilityType.Shrapnel)]
public class FlyingOnVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Scatter(RootGroup.Parent is { InitialTarget: { } hit } ? Views.GetBoardElementView(hit) : GetInitialTarget());
}

/// <summary>Those who are moved are gone here, and there again.</summary>
[Shows(TriggeredAbilityType.ShadewalkerAbility, TriggeredAbilityType.ShiftingSandsMovement)]
public class SteppingVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;
    protected override IEnumerator Show() => Swap();
}

/// <summary>Somebody of light stands beside the victims, strikes with the caster's weapon, and is gone.</summary>
public abstract class HauntingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Haunt();
}

/// <summary>Whoever has the effect stands differently until it is gone.</summary>
public abstract class PosingEffectVisuals(string pose) : StyledEffectVisuals
{
    protected virtual string Pose => pose;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (!TargetUnit!.IsNullOrDisposed()) TargetUnit.SetAnimatorParameter(Pose, true);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!TargetUnit!.IsNullOrDisposed() && !HasAnotherEffect) TargetUnit.SetAnimatorParameter(Pose, false);
        return base.LoseEffectInternal();
    }
}

/// <summary>Something that the unit has about its body until the effect is gone.</summary>
public abstract class WearingEffectVisuals : StyledEffectVisuals
{
    private SceneObject? _worn;

    protected abstract SceneObject? PutOn(UnitView? unit);

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (_worn == null && !TargetUnit!.IsNullOrDisposed()) _worn = PutOn(TargetUnit);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!HasAnotherEffect) TakeOff();
        return base.LoseEffectInternal();
    }

    /// <summary>The next unit may get the same body.</summary>
    protected override void OnDestroyed() => TakeOff();

    protected virtual void TakeOff()
    {
        if (_worn != null) EffectPool.Release(_worn);
        _worn = null;
    }
}

// Abilities that differ in nothing but what their content says.

[Shows(
    ActiveAbilityType.AdaptiveStrategy, ActiveAbilityType.Catalyst, ActiveAbilityType.CombatRestoratives, ActiveAbilityType.CrusadeOfWrath, ActiveAbilityType.DefendTheDivineWork,
    ActiveAbilityType.Heal_TwistedScience, ActiveAbilityType.BloodChalice, ActiveAbilityType.Repair, ActiveAbilityType.BattleTinkererRepair, ActiveAbilityType.WarHowl,
    ActiveAbilityType.SorcerousFacade, ActiveAbilityType.Heal, ActiveAbilityType.RoyalFanfare, ActiveAbilityType.FoulInfusion, ActiveAbilityType.InspiredToGreatness,
    ActiveAbilityType.MomentShackle, ActiveAbilityType.MyWillBeDone, ActiveAbilityType.RevitalizingMalignancy, ActiveAbilityType.ShroudPsalm)]
public sealed class BlessAbilityVisuals() : StyledAbilityVisuals(Move.Bless);

[Shows(
    ActiveAbilityType.TargetingProtocols, ActiveAbilityType.TheWrathOfUlveshUnleashed, ActiveAbilityType.ValkyrieStrike, ActiveAbilityType.ZavrithsFirestorm,
    ActiveAbilityType.AnnihilatorBeam, ActiveAbilityType.HereWeCome, ActiveAbilityType.GunnersKillOnSight, ActiveAbilityType.HeavyRailRifle,
    ActiveAbilityType.BrunhalRocketLauncher, ActiveAbilityType.NeedsMorePokka, ActiveAbilityType.PrecisionShot_Aim, ActiveAbilityType.SeekerMissileFrequencyLock)]
public sealed class AimAbilityVisuals() : StyledAbilityVisuals(Move.Aim);

[Shows(
    TriggeredAbilityType.RaiseSkeletons, TriggeredAbilityType.Ambush, TriggeredAbilityType.CallGnawerSwarms_Spawn, TriggeredAbilityType.CallGnawerSwarms_Spawn2,
    TriggeredAbilityType.CallGnawerSwarms_Spawn3, TriggeredAbilityType.CursedOfTheWalkingRot, TriggeredAbilityType.HostOfPlagues, TriggeredAbilityType.Reinforcements,
    TriggeredAbilityType.SpiritualLeader, TriggeredAbilityType.TheWrathfulDead, TriggeredAbilityType.VuzarAzevEzaduZadirEraRurez, TriggeredAbilityType.EnvThinVeil,
    TriggeredAbilityType.EnvHeraldsOfDoom)]
public sealed class SummoningFromGroundVisuals : SummoningVisuals;

[Shows(
    ActiveAbilityType.FragBomb, ActiveAbilityType.Rensketh, ActiveAbilityType.PlasmaCannon, ActiveAbilityType.PlasmaGrenade, ActiveAbilityType.GarrotvineCannon,
    ActiveAbilityType.StaffOfStars, ActiveAbilityType.Klunkbomb, ActiveAbilityType.Supercharge, ActiveAbilityType.BlightGrenades, ActiveAbilityType.BarrelOfBrew)]
public sealed class SplashAbilityVisuals() : StyledAbilityVisuals(Move.Splash);

[Shows(
    ActiveAbilityType.SupremeCommander, ActiveAbilityType.InvocationOfMachineVengeance, ActiveAbilityType.AlphaWarrior, ActiveAbilityType.CallGnawerSwarms,
    ActiveAbilityType.CallGnawerSwarms2, ActiveAbilityType.CallGnawerSwarms3, ActiveAbilityType.CultDemagogue, ActiveAbilityType.ForwardSpotter, ActiveAbilityType.GetEmGrubbs,
    ActiveAbilityType.ZibbTank, ActiveAbilityType.SendInTheNextWave)]
public sealed class CallingOnFootVisuals() : CallingVisuals(Arrival.OnFoot);

[Shows(
    TriggeredAbilityType.PowerUp_Armor, TriggeredAbilityType.PowerUp_Damage, TriggeredAbilityType.PowerUp_Healing, TriggeredAbilityType.PowerUp_Health,
    TriggeredAbilityType.PowerUp_Hits, TriggeredAbilityType.PowerUp_MeleeHits, TriggeredAbilityType.PowerUp_ReactivateAbility, TriggeredAbilityType.PowerUp_Reinforcement,
    TriggeredAbilityType.PowerUp_ReinforcementShield)]
[Shows(EffectType.PowerUp_Armor, EffectType.PowerUp_Damage, EffectType.PowerUp_Health, EffectType.PowerUp_Hits, EffectType.PowerUp_MeleeHits)]
public sealed class PowerUpVisuals : APowerUpVisuals;

[Shows(
    ActiveAbilityType.Duel, ActiveAbilityType.EnemyOfTheCrown, ActiveAbilityType.GlimbrassCage, ActiveAbilityType.AttemptedPossession, ActiveAbilityType.ExemplarOfHate,
    ActiveAbilityType.FightingRetreat, ActiveAbilityType.OverwhelmingWrath, ActiveAbilityType.Reveal)]
public sealed class CurseAbilityVisuals() : StyledAbilityVisuals(Move.Curse);

[Shows(
    TriggeredAbilityType.RoyalGuard, TriggeredAbilityType.CallInReinforcements, TriggeredAbilityType.ControlEdict, TriggeredAbilityType.DovozHound, TriggeredAbilityType.PileIn,
    TriggeredAbilityType.SwornProtector, TriggeredAbilityType.SynapticLinchpin, TriggeredAbilityType.EnvGarrison)]
public sealed class SummoningOnFootVisuals() : SummoningVisuals(Arrival.OnFoot);

[Shows(
    TriggeredAbilityType.Lifeblossom, TriggeredAbilityType.KelpwenEggEvolution, TriggeredAbilityType.KelpwenTadpoleEvolution, TriggeredAbilityType.KelpwenFrogEvolution,
    TriggeredAbilityType.KelpwenNpcEggEvolution, TriggeredAbilityType.KelpwenNpcTadpoleEvolution, TriggeredAbilityType.KelpwenNpcFrogEvolution,
    TriggeredAbilityType.BarbedOvipositor, TriggeredAbilityType.CosmicHorror, TriggeredAbilityType.IllusionsOfZavrith, TriggeredAbilityType.Possession, TriggeredAbilityType.Split)]
public sealed class SummoningGrowingVisuals() : SummoningVisuals(Arrival.Growing);

[Shows(
    TriggeredAbilityType.EggLayer, TriggeredAbilityType.SerpentsVengeance, TriggeredAbilityType.MasterOfTheTutelaries_Summon, TriggeredAbilityType.OiWatchIt,
    TriggeredAbilityType.ScreamerInvocation)]
public sealed class SummoningFromCasterVisuals() : SummoningVisuals(Arrival.FromCaster);

[Shows(ActiveAbilityType.BloodyFury, ActiveAbilityType.MartialInspiration, ActiveAbilityType.DevourAttack, ActiveAbilityType.RazorClaws)]
public sealed class BlowAbilityVisuals() : StyledAbilityVisuals(Move.Blow);

[Shows(ActiveAbilityType.Shamblors, ActiveAbilityType.Toadstool, ActiveAbilityType.TreeAncient, ActiveAbilityType.Incursion)]
public sealed class CallingFromGroundVisuals : CallingVisuals;

[Shows(ActiveAbilityType.ShadeAttack_Attack, ActiveAbilityType.SplitInTwo, ActiveAbilityType.MasterOfTheTutelaries, ActiveAbilityType.ScarabHive)]
public sealed class CallingFromCasterVisuals() : CallingVisuals(Arrival.FromCaster);

[Shows(ActiveAbilityType.FireAndReposition, ActiveAbilityType.PrecisionShot_Attack, ActiveAbilityType.HolyBolt)]
public sealed class ShotAbilityVisuals() : StyledAbilityVisuals(Move.Shot);

[Shows(ActiveAbilityType.GrapnelLauncher, ActiveAbilityType.GetOverHere, ActiveAbilityType.RopeHook)]
public sealed class ReelAbilityVisuals() : StyledAbilityVisuals(Move.Reel);

[Shows(ActiveAbilityType.Bombardment, ActiveAbilityType.FrostSpikes, ActiveAbilityType.RainOfIce)]
public sealed class BombardAbilityVisuals() : StyledAbilityVisuals(Move.Bombard);

[Shows(ActiveAbilityType.DeathScream, ActiveAbilityType.RurevaVoDazazer)]
public sealed class PulseAbilityVisuals() : StyledAbilityVisuals(Move.Pulse);

[Shows(ActiveAbilityType.HolyBrothers, ActiveAbilityType.UnleashGrindomat)]
public sealed class CallingFromFarVisuals() : CallingVisuals(Arrival.FromFar);
