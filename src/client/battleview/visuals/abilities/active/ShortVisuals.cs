using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Abilities that need only a few lines, by name. All others have a file of their own.

[Shows(ActiveAbilityType.AberrantHypermorph)]
public sealed class AberrantHypermorphVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.Growing);
}

[Shows(ActiveAbilityType.AdaptiveStrategy)]
public sealed class AdaptiveStrategyVisuals() : AddressingVisuals(Move.Bless);

[Shows(ActiveAbilityType.AlphaWarrior)]
public sealed class AlphaWarriorVisuals() : CallingVisuals(Arrival.FromAround);

/// <summary>The ray jumps over machines of the caster's own side without harming them.</summary>
[Shows(ActiveAbilityType.ArcScourge)]
public sealed class ArcScourgeVisuals : StyledAbilityVisuals
{
    /// <summary>The ability uses the clip of a weapon.</summary>
    protected override void Animate() => Utils.Actions.Animate.PlayCasterAbilityAnimationNow(ABaseUnitView.AbilityAnimationType.Attack2, UnitTimelines.Type.Ability3);

    protected override IEnumerator Show() => Chain(Utils.Stream.Info.GetUnitList(GetInfoMessages().FindAll(step => step.Tags.ContainsKey(TagKey.Custom_Unit_Id)), TagKey.Custom_Unit_Id));
}

[Shows(ActiveAbilityType.AttemptedPossession)]
public sealed class AttemptedPossessionVisuals : CurseAbilityVisuals;

[Shows(ActiveAbilityType.BarkBlast)]
public sealed class BarkBlastVisuals() : StyledAbilityVisuals(Move.Salvo)
{
    protected override string SoundName => "leaf";
}

[Shows(ActiveAbilityType.BarrelOfBrew)]
public sealed class BarrelOfBrewVisuals : SplashAbilityVisuals;

[Shows(ActiveAbilityType.BasiliskBarrage)]
public sealed class BasiliskBarrageVisuals : StyledAbilityVisuals
{
    private const int HitsOfShell = 2;
    public float StaggerDelay = 0.2f;
    protected override IEnumerator Show() => Bombard(StaggerDelay, hitsOfShell: HitsOfShell);
}

/// <summary>Mines are thrown to their places. Where there are mines already, those explode one by one instead.</summary>
[Shows(ActiveAbilityType.BioMinefield)]
public sealed class BioMinefieldVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.Thrown, then: _ => Shake());

    private IEnumerator Shake()
    {
        Utils.Effects.Camera.PlayMinorCameraShake();
        yield break;
    }
}

/// <summary>A heavy hit at close range.</summary>
[Shows(ActiveAbilityType.BladeOfOstrevan)]
public sealed class BladeOfOstrevanVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Blow();
}

[Shows(ActiveAbilityType.BlightGrenades)]
public sealed class BlightGrenadesVisuals : SplashAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsAtLeastOneHitTarget);
}

[Shows(ActiveAbilityType.BloodChalice)]
public sealed class BloodChaliceVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.Bombardment)]
public sealed class BombardmentVisuals : BombardAbilityVisuals;

/// <summary>A cone of breath that leaves effects on the ground. The head swings from one side to the other.</summary>
public abstract class BossBreathVisuals() : AddressingVisuals(Move.Breathe)
{
    /// <summary>The order of the swing. In the stream the middle comes first, then the near and the far tile of each side.</summary>
    private static readonly int[] _swing = [4, 3, 0, 1, 2];
    protected override IEnumerator Show() => Breathe(order: _swing);
}

[Shows(ActiveAbilityType.BossBreathDarkness)]
public sealed class BossBreathDarknessVisuals : BossBreathVisuals;

[Shows(ActiveAbilityType.BossBreathFire)]
public sealed class BossBreathFireVisuals : BossBreathVisuals;

[Shows(ActiveAbilityType.BossBreathIce)]
public sealed class BossBreathIceVisuals : BossBreathVisuals;

[Shows(ActiveAbilityType.BossBreathSpider)]
public sealed class BossBreathSpiderVisuals : BossBreathVisuals;

[Shows(ActiveAbilityType.BrazierOfHolyFire)]
public sealed class BrazierOfHolyFireVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.1f;

    /// <summary>If only one tile burns, additional flames fall on it, with more of them for a daemon.</summary>
    protected override IEnumerator Show()
    {
        var ground = GetEffectRefreshingTiles(EffectType.Fire).ToArray();
        for (var more = ground.Length != 1 ? 0 : Utils.Board.Units.HasTrait(GetInitialTarget()!, UnitTrait.Daemon) ? 3 : 1; more > 0 && !Caster.IsNullOrDisposed(); more--)
        {
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, ground[0].Position);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        yield return Lay("burst");
        // The damage comes from the flames, so there is no further shot.
        if (ground.Length > 0) yield return Pulse(GetInitialTarget());
    }
}

[Shows(ActiveAbilityType.BrimflareMissileRack)]
public sealed class BrimflareMissileRackVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(0.1f, fromBothSides: true);
}

[Shows(ActiveAbilityType.BringerOfDespair)]
public sealed class BringerOfDespairVisuals() : StyledAbilityVisuals(Move.Spread)
{
    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayMinorCameraShake();
        return base.Show();
    }
}

[Shows(ActiveAbilityType.CallGnawerSwarms, ActiveAbilityType.CallGnawerSwarms2, ActiveAbilityType.CallGnawerSwarms3)]
public sealed class CallGnawerSwarmsVisuals : CallingOnFootVisuals;

[Shows(ActiveAbilityType.Catalyst)]
public sealed class CatalystVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.ChainLightning)]
public sealed class ChainLightningVisuals() : FlashingVisuals(Move.Chain);

[Shows(ActiveAbilityType.CombatRestoratives)]
public sealed class CombatRestorativesVisuals : BlessAbilityVisuals;

/// <summary>A claw on a cord, which its owner throws.</summary>
[Shows(ActiveAbilityType.CordClaw)]
public sealed class CordClawVisuals : StyledAbilityVisuals
{
    protected override bool IsHurled => true;
    protected override IEnumerator Show() => Salvo(0.1f);
}

[Shows(ActiveAbilityType.CrusadeOfWrath)]
public sealed class CrusadeOfWrathVisuals() : AddressingVisuals(Move.Bless);

[Shows(ActiveAbilityType.CrushingToss)]
public sealed class CrushingTossVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Toss();
        yield return SlashQuickly();
    }
}

[Shows(ActiveAbilityType.CursedArrow)]
public sealed class CursedArrowVisuals() : StyledAbilityVisuals(Move.Ricochet);

/// <summary>The shell explodes where it lands and sets fire to the tiles around.</summary>
[Shows(ActiveAbilityType.DaemonicOrdnance)]
public sealed class DaemonicOrdnanceVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("crash", fromFirst: true, startles: HitTargets.Count == 0);
        // On burning tiles the new fire does damage, so there is no further shot.
        yield return Pulse(GetInitialTarget());
    }
}

[Shows(ActiveAbilityType.DanceOfDaggers)]
public sealed class DanceOfDaggersVisuals : StyledAbilityVisuals
{
    protected override void Animate() => AttackAsAlways();
    protected override IEnumerator Show() => Blow(Gesture.Round);
}

/// <summary>A craft crosses the board, and its ray hits all units in a line.</summary>
[Shows(ActiveAbilityType.DarkTalonStrike)]
public sealed class DarkTalonStrikeVisuals : StyledAbilityVisuals
{
    public float DarkTalonFlyTime = 1;
    protected override IEnumerator Show() => Flyby(DarkTalonFlyTime, AnyCorner);
}

/// <summary>A cry that is repeated and hits all units at the same time.</summary>
[Shows(ActiveAbilityType.DeathScream)]
public sealed class DeathScreamVisuals : PulseAbilityVisuals;

[Shows(ActiveAbilityType.DefendTheDivineWork)]
public sealed class DefendTheDivineWorkVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.DevourAttack)]
public sealed class DevourAttackVisuals : BlowAbilityVisuals
{
    protected override void Animate() => AttackAsAlways();
}

/// <summary>A normal attack that is followed by a step.</summary>
[Shows(ActiveAbilityType.DevoutPush)]
public sealed class DevoutPushVisuals : StyledAbilityVisuals;

[Shows(ActiveAbilityType.Duel)]
public sealed class DuelVisuals : CurseAbilityVisuals;

[Shows(ActiveAbilityType.EarlyWarningOverride)]
public sealed class EarlyWarningOverrideVisuals() : CallingVisuals(Arrival.InFlock);

/// <summary>Fires both barrels at the same time.</summary>
[Shows(ActiveAbilityType.EntropyCannons)]
public sealed class EntropyCannonsVisuals : StyledAbilityVisuals
{
    public float Duration = 0.9f;
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsAtLeastOneHitTarget);
    protected override IEnumerator Show() => Hold(Duration);
}

/// <summary>The caster's shade attacks one target after the other.</summary>
[Shows(ActiveAbilityType.Executioner)]
public sealed class ExecutionerVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => HauntInTurn(Gesture.Fall);
}

[Shows(ActiveAbilityType.ExemplarOfHate)]
public sealed class ExemplarOfHateVisuals : CurseAbilityVisuals;

[Shows(ActiveAbilityType.FeederTendrils_NormalAttack)]
public sealed class FeederTendrils_NormalAttackVisuals : SpecialNormalAttackVisuals;

[Shows(ActiveAbilityType.FightingRetreat)]
public sealed class FightingRetreatVisuals : CurseAbilityVisuals;

[Shows(ActiveAbilityType.FireAndReposition)]
public sealed class FireAndRepositionVisuals : ShotAbilityVisuals;

[Shows(ActiveAbilityType.FireBreath)]
public sealed class FireBreathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Breathe("blaze");
}

/// <summary>The summoned device faces away from its owner, to guard his back.</summary>
[Shows(ActiveAbilityType.FireSpitter)]
public sealed class FireSpitterVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.FromSky, then: arrival =>
        Utils.Board.Units.Get(arrival) is { } spitter && !Caster.IsNullOrDisposed() ? Utils.Actions.Rotate.WaitForUnitRotation(spitter, 2 * spitter.Position - Caster.Position) : Enumerable.Empty<object>().GetEnumerator());
}

[Shows(ActiveAbilityType.FlailSwing)]
public sealed class FlailSwingVisuals : SwingingVisuals
{
    protected override void Animate() => AttackAsAlways();
}

[Shows(ActiveAbilityType.FloodOfCrabs)]
public sealed class FloodOfCrabsVisuals() : AddressingVisuals(Move.None)
{
    protected override IEnumerator Show() => Swarm();
}

[Shows(ActiveAbilityType.ForwardSpotter)]
public sealed class ForwardSpotterVisuals : CallingOnFootVisuals;

[Shows(ActiveAbilityType.FoulInfusion)]
public sealed class FoulInfusionVisuals : BlessAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayDefaultCameraShake();
        return base.Show();
    }
}

/// <summary>The potion comes out of the unit that drank it, together with the last hit.</summary>
[Shows(EffectType.FoulInfusion_ExtraHits)]
public sealed class FoulInfusionAttackEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator WaitForAttack()
    {
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, AWeaponAttackAbilityVisualsBase.FIRE_REMAINING_EVENT, delay1Frame: true);
        this.ShowAt(TargetUnit, "burst", Element, 0.6f);
    }
}

[Shows(ActiveAbilityType.FragBomb)]
public sealed class FragBombVisuals : SplashAbilityVisuals;

[Shows(ActiveAbilityType.FrostSpikes)]
public sealed class FrostSpikesVisuals : BombardAbilityVisuals;

/// <summary>Splinters hit the units around the target.</summary>
[Shows(ActiveAbilityType.GarrotvineCannon)]
public sealed class GarrotvineCannonVisuals : SplashAbilityVisuals
{
    protected override void Animate() => AttackAsAlways();
}

/// <summary>The caster hits around himself, farther than his arms can reach. The effect is shown on empty tiles, too.</summary>
[Shows(ActiveAbilityType.GauntletsOfSarmane)]
public sealed class GauntletsOfSarmaneVisuals : SwingingVisuals
{
    private const int Reach = 2;
    private const float ArcTime = 0.4f;

    protected override IEnumerator Show()
    {
        if (HitTargets.Exists(IsLeft) && !Caster.IsNullOrDisposed()) Utils.Flow.Wait.StartManagedCoroutine(SweepGround());
        return base.Show();
    }

    private IEnumerator SweepGround()
    {
        var free = Utils.Board.Tiles.GetSurroundingTiles(Caster.EntityId, distance: Reach).OrderBy(AngleOf).ToArray();
        foreach (var tile in free)
        {
            ShowAt(tile, "dust", 0.5f);
            yield return Utils.Flow.Wait.WaitForSeconds(ArcTime / free.Length);
        }
    }
}

[Shows(ActiveAbilityType.GetEmGrubbs)]
public sealed class GetEmGrubbsVisuals : CallingOnFootVisuals;

/// <summary>Throws a hook on a chain.</summary>
[Shows(ActiveAbilityType.GetOverHere)]
public sealed class GetOverHereVisuals : ReelAbilityVisuals;

[Shows(ActiveAbilityType.GlimbrassCage)]
public sealed class GlimbrassCageVisuals() : AddressingVisuals(Move.Curse);

[Shows(ActiveAbilityType.Gloomdart)]
public sealed class GloomdartVisuals : FiringAroundVisuals
{
    private const float WholeTime = 0.135f, LeastPause = 0.01f;
    protected override IEnumerator Show() => Salvo(WholeTime / Math.Max(1, HitTargets.Count) + LeastPause);
}

/// <summary>The chain pulls the target closer, and then the shooter to the target's former place.</summary>
[Shows(ActiveAbilityType.GrapnelLauncher)]
public sealed class GrapnelLauncherVisuals : ReelAbilityVisuals
{
    /// <summary>The caster has flown past the target, so he turns back to it.</summary>
    protected override IEnumerator Show()
    {
        yield return base.Show();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
    }
}

[Shows(ActiveAbilityType.HadesAutocannons)]
public sealed class HadesAutocannonsVisuals : StyledAbilityVisuals
{
    private const float BetweenShakes = 0.1f;
    public float ArcTime = 0.4f;

    protected override IEnumerator Show()
    {
        Utils.Flow.Wait.StartManagedCoroutine(Utils.Effects.Camera.PlayRepeatedCameraShakes(AbilityVisualsUtils.CameraShake.Default, BetweenShakes, (int)(ArcTime / BetweenShakes)));
        return Rake(ArcTime, around: 2, closes: true);
    }
}

[Shows(ActiveAbilityType.HammerOfWrath)]
public sealed class HammerOfWrathVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    protected override IEnumerator Show() => Leap();
}

/// <summary>Fires one shot after the other. Each one waits for the impact of the previous one.</summary>
[Shows(ActiveAbilityType.HellfireShells)]
public sealed class HellfireShellsVisuals : StyledAbilityVisuals
{
    public float DelayBetweenProjectile = 0.1f;
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectile, waitsForEach: true);
}

/// <summary>A quick hit with a knife.</summary>
[Shows(ActiveAbilityType.HitAndRun)]
public sealed class HitAndRunVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "slash";
    protected override void Animate() => AttackAsAlways();
    protected override IEnumerator Show() => Blow();
}

[Shows(ActiveAbilityType.HolyBolt)]
public sealed class HolyBoltVisuals : ShotAbilityVisuals;

[Shows(ActiveAbilityType.HolyBrothers)]
public sealed class HolyBrothersVisuals() : CallingVisuals(Arrival.FromFar, apart: 0);

/// <summary>Two blades meet, and the two units can attack only each other. The hits belong to the attack that follows.</summary>
[Shows(ActiveAbilityType.HolyDuel)]
public sealed class HolyDuelVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(GetInitialTarget(), Gesture.Close));
    }
}

/// <summary>The cry strengthens dark creatures and weakens all others.</summary>
[Shows(ActiveAbilityType.HornOfDespair)]
public sealed class HornOfDespairVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Resound();
}

[Shows(ActiveAbilityType.IncendiaryShells)]
public sealed class IncendiaryShellsVisuals : StyledAbilityVisuals
{
    protected override void Animate() => AttackAsAlways();
    protected override IEnumerator Show() => Salvo(0.12f);
}

/// <summary>The caster summons the next unit after the previous one has attacked.</summary>
[Shows(ActiveAbilityType.Incursion)]
public sealed class IncursionVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(then: CallNext);

    private IEnumerator CallNext(GroupMessage arrival)
    {
        if (RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Where(IsOwn).SkipWhile(other => other != arrival).ElementAtOrDefault(1) is not { } next) yield break;
        yield return PlayWhatComesBefore(next);
        if (!HasFallen) yield return LetGo();
    }
}

[Shows(ActiveAbilityType.InspiredToGreatness)]
public sealed class InspiredToGreatnessVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.InvocationOfMachineVengeance)]
public sealed class InvocationOfMachineVengeanceVisuals() : CallingVisuals(Arrival.OnFoot, apart: 0)
{
    /// <summary>The new units get a light when all of them have arrived.</summary>
    protected override IEnumerator Show()
    {
        var arrivals = GetGroupMessagesRecursively(GroupType.AddUnit);
        yield return base.Show();
        foreach (var unit in Utils.Board.Units.GetUnitsFromMessages(arrivals)) ShowAt(unit, "aura");
    }
}

/// <summary>The caster is invisible while her shades attack, and then appears at another place.</summary>
[Shows(ActiveAbilityType.KissOfDeath)]
public sealed class KissOfDeathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Vanish(HauntEach(Thing));
}

[Shows(ActiveAbilityType.Klunkbomb)]
public sealed class KlunkbombVisuals : SplashAbilityVisuals;

/// <summary>The caster flies over all targets and burns them with light from above.</summary>
[Shows(ActiveAbilityType.LightOfCaldreth)]
public sealed class LightOfCaldrethVisuals : StyledAbilityVisuals
{
    private const float Height = 5;
    protected override IEnumerator Show() => Pass(Height, "column", shines: true, around: GetInitialTarget());
}

/// <summary>The machine shoots even if its user is dead.</summary>
[Shows(ActiveAbilityType.MachineTest)]
public sealed class MachineTestVisuals : ShotAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit);
    protected override IEnumerator TurnToAim() => Enumerable.Empty<object>().GetEnumerator();
}

[Shows(ActiveAbilityType.MartialInspiration)]
public sealed class MartialInspirationVisuals : BlowAbilityVisuals
{
    protected override void Animate() => AttackAsAlways();
}

[Shows(ActiveAbilityType.MasterOfTheTutelaries)]
public sealed class MasterOfTheTutelariesVisuals() : CallingVisuals(Arrival.OutOfCaster);

/// <summary>A light for all friends beside the caster.</summary>
[Shows(ActiveAbilityType.MightOfHeroes)]
public sealed class MightOfHeroesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Bless();
}

[Shows(ActiveAbilityType.MomentShackle)]
public sealed class MomentShackleVisuals : BlessAbilityVisuals
{
    private const float Shake = 0.75f;

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayDefaultCameraShake(Shake);
        return base.Show();
    }
}

[Shows(ActiveAbilityType.MurderousSwing)]
public sealed class MurderousSwingVisuals : StyledAbilityVisuals
{
    public float arcTime = 0.35f;
    protected override IEnumerator Show() => Sweep(arcTime);
}

[Shows(ActiveAbilityType.MyWillBeDone)]
public sealed class MyWillBeDoneVisuals : BlessAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayMinorCameraShake();
        return base.Show();
    }
}

/// <summary>Hits all targets at the same time in several waves.</summary>
[Shows(ActiveAbilityType.NaturesStrike)]
public sealed class NaturesStrikeVisuals : StyledAbilityVisuals
{
    private const float DelayBetweenProjectiles = 0.1f;
    protected override IEnumerator Show() => Volleys(DelayBetweenProjectiles);
}

[Shows(ActiveAbilityType.Nightripple)]
public sealed class NightrippleVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Wave(Caster);
}

[Shows(ActiveAbilityType.Heal)]
public sealed class NormalHealVisuals : BlessAbilityVisuals;

/// <summary>The arrow is fired from the unit's own bow instead of falling from the sky.</summary>
[Shows(ActiveAbilityType.ParthianArrowAttack)]
public sealed class ParthianArrowAttackVisuals : SpecialNormalAttackVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.NeedsAtLeastOneHitTarget);
    protected override void ShowBlow(IBoardElementView? struck) { }
}

/// <summary>Hits two neighbouring units at the same time.</summary>
[Shows(ActiveAbilityType.PellenorSplendora)]
public sealed class PellenorSplendoraVisuals() : AddressingVisuals(Move.Blow)
{
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

/// <summary>A single hit on the target, which harms all neighbours at the same time.</summary>
[Shows(ActiveAbilityType.Phantyx_NormalAttack)]
public sealed class Phantyx_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        if (index == 0) base.AttackTarget(index, delay, executeAllRemainingHits: true);
    }
}

[Shows(ActiveAbilityType.PinDown)]
public sealed class PinDownVisuals : ShotAbilityVisuals;

/// <summary>A cloud that drifts from one target to the next.</summary>
[Shows(ActiveAbilityType.PlagueWind, ActiveAbilityType.GavrusksPlagueWind)]
public sealed class PlagueWindVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Spread();
}

[Shows(ActiveAbilityType.PlasmaCannon)]
public sealed class PlasmaCannonVisuals : SplashAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsAtLeastOneHitTarget);
}

[Shows(ActiveAbilityType.PlasmaGrenade)]
public sealed class PlasmaGrenadeVisuals : SplashAbilityVisuals;

[Shows(ActiveAbilityType.PrecisionShot_Attack)]
public sealed class PrecisionShot_AttackVisuals : ShotAbilityVisuals
{
    /// <summary>The caster uses the clip of his normal weapon.</summary>
    protected override void Animate() => Utils.Actions.Animate.PlayCasterAbilityAnimationNow(ABaseUnitView.AbilityAnimationType.Attack2, UnitTimelines.Type.NormalAttack);
}

[Shows(ActiveAbilityType.PrecisionShot_Aim)]
public sealed class PrecisionShot_AimVisuals : PreparingVisuals;

/// <summary>The weapon swings there and back, and hits all targets that it passes.</summary>
[Shows(ActiveAbilityType.ProperKilly_NormalAttack)]
public sealed class ProperKilly_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    private const float SwingTime = 0.35f;

    protected override void ShowBlow(IBoardElementView? struck) { }

    protected override void OnCasterAnimationEventInternal(string eventName)
    {
        GroupMessage[] swings = [.. RootGroup.GetGroupMessagesRecursively([GroupType.ProperKilly_Attack1, GroupType.ProperKilly_Attack2])];
        if (swings.Length == 0) base.OnCasterAnimationEventInternal(eventName);
        else if (_shotsFired++ == 0) Utils.Flow.Wait.StartManagedCoroutine(Swing(swings));
    }

    private IEnumerator Swing(GroupMessage[] swings)
    {
        foreach (var swing in swings) yield return Reap(SwingTime, swing, isBack: swing.Type == GroupType.ProperKilly_Attack2);
    }
}

/// <summary>Fires a rocket for each hit, and for each empty tile around the target.</summary>
[Shows(ActiveAbilityType.QuiravelMissile)]
public sealed class QuiravelMissileVisuals : StyledAbilityVisuals
{
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.QuiravelMissile_Attack) ?? RootGroup;
    protected override IEnumerator Show() => Salvo(fromBothSides: true);
}

/// <summary>Summons a drone or attacks normally.</summary>
[Shows(ActiveAbilityType.RK36SniperDroneSquadAttack)]
public sealed class RK36SniperDroneSquadAttackVisuals : SpecialNormalAttackVisuals
{
    private bool BringsDrone => RootGroup.GetGroupMessage(GroupType.AddUnit) != null;

    protected override GroupMessage? GetMainGroup() => BringsDrone ? FindBlows() : base.GetMainGroup();
    protected override IEnumerator ExecuteInternal() => BringsDrone ? Act() : base.ExecuteInternal();

    /// <summary>The caster's own shot only marks the target for the drone.</summary>
    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is { } victim && GetEffectMessage(EffectType.Lumivex) != null)
            yield return this.Send([(victim, "aim")], Element, _ => Utils.Flow.Execute.ExecuteEffectRefreshMessages(EffectType.Lumivex));
        yield return Summon(Arrival.FromFar);
    }
}

[Shows(ActiveAbilityType.ReapingScythe)]
public sealed class ReapingScytheVisuals : StyledAbilityVisuals
{
    private const float ArcDuration = 0.3f;
    protected override IEnumerator Show() => Reap(ArcDuration);
}

/// <summary>Hits one target after the other, beginning with the chosen one.</summary>
[Shows(ActiveAbilityType.ReapingTalons)]
public sealed class ReapingTalonsVisuals : BlowAbilityVisuals;

/// <summary>The weapon swings over all units in the group.</summary>
[Shows(ActiveAbilityType.Rensketh)]
public sealed class RenskethVisuals : StyledAbilityVisuals
{
    public float ArcTime = 0.4f;
    protected override IEnumerator Show() => Rake(ArcTime, leftToRight: false, shakes: true);
}

/// <summary>Shows only a light, because a symbol would hide the revealed unit.</summary>
[Shows(ActiveAbilityType.Reveal)]
public sealed class RevealVisuals : CurseAbilityVisuals;

[Shows(ActiveAbilityType.RevitalizingMalignancy)]
public sealed class RevitalizingMalignancyVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.RighteousRepugnance_NormalAttack)]
public sealed class RighteousRepugnanceNormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void ShowBlow(IBoardElementView? struck) => ShowThing(Caster, Gesture.Round, 0.7f);
}

[Shows(ActiveAbilityType.RocketBarrage)]
public sealed class RocketBarrageVisuals : FiringAroundVisuals
{
    public float DelayBetweenProjectiles = 0.2f;
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}

[Shows(ActiveAbilityType.RopeHook)]
public sealed class RopeHookVisuals : ReelAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return base.Show();
        yield return SlashQuickly();
    }
}

[Shows(ActiveAbilityType.RoyalFanfare)]
public sealed class RoyalFanfareVisuals : BlessAbilityVisuals;

/// <summary>Dazzles all units nearby.</summary>
[Shows(ActiveAbilityType.RurevaVoDazazer)]
public sealed class RurevaVoDazazerVisuals : PulseAbilityVisuals;

[Shows(ActiveAbilityType.ScarabHive)]
public sealed class ScarabHiveVisuals() : CallingVisuals(Arrival.FromCaster, apart: 0);

/// <summary>A new unit jumps out of the caster, who plays no animation.</summary>
[Shows(ActiveAbilityType.ScarabSummon)]
public sealed class ScarabSummonVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    protected override IEnumerator TurnToAim() => Enumerable.Empty<object>().GetEnumerator();
    protected override IEnumerator Show() => Summon(Arrival.OutOfCaster);
}

[Shows(TriggeredAbilityType.SeekerMissileFrequencyLock_Attack)]
public sealed class SeekerMissileFrequencyLock_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show() => Seek();
}

[Shows(ActiveAbilityType.SeekerMissileFrequencyLock)]
public sealed class SeekerMissileFrequencyLockVisuals : AimAbilityVisuals;

[Shows(ActiveAbilityType.SendInTheNextWave)]
public sealed class SendInTheNextWaveVisuals() : AssaultVisuals(Arrival.OnFoot, apart: 0.05f);

/// <summary>Fires a salvo with the normal weapons.</summary>
[Shows(ActiveAbilityType.SentinelDirectives)]
public sealed class SentinelDirectivesVisuals : SpecialNormalAttackVisuals;

[Shows(ActiveAbilityType.ShadeAttack_Attack)]
public sealed class ShadeAttack_AttackVisuals : CallingFromCasterVisuals
{
    protected override void Animate() => AttackAsAlways();
}

[Shows(ActiveAbilityType.ShardgaleGrenadeLauncher)]
public sealed class ShardgaleGrenadeLauncherVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(0.1f, fromBothSides: true);
}

[Shows(ActiveAbilityType.ShroudPsalm)]
public sealed class ShroudPsalmVisuals() : AddressingVisuals(Move.Bless);

/// <summary>The blade flies from target to target and returns to the caster.</summary>
[Shows(ActiveAbilityType.SilentDeath)]
public sealed class SilentDeathVisuals : StyledAbilityVisuals
{
    private const string Waits = "AbilityIdle";

    protected override IEnumerator Show()
    {
        if (Caster.IsNullOrDisposed()) yield break;
        Caster.SetAnimatorParameter(Waits, true);
        try
        {
            yield return Ricochet(returns: true);
        }
        finally
        {
            if (!Caster.IsNullOrDisposed()) Caster.SetAnimatorParameter(Waits, false);
        }
    }
}

/// <summary>The caster jumps over all units in his way.</summary>
[Shows(ActiveAbilityType.SlashingDive)]
public sealed class SlashingDiveVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Pass(3);
}

[Shows(ActiveAbilityType.SorcerousFacade)]
public sealed class SorcerousFacadeVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.Shamblors)]
public sealed class SpawnShamblorsVisuals() : AssaultVisuals(Arrival.FromGround, apart: 0.2f);

[Shows(ActiveAbilityType.SpawnSkitterlings, ActiveAbilityType.SpawnSkitterlings2, ActiveAbilityType.SpawnSkitterlings3)]
public sealed class SpawnSkitterlingsVisuals() : CallingVisuals(Arrival.OverLand, apart: 0.1f);

/// <summary>The caster turns to the random tile where his double will appear, and the double turns to him.</summary>
[Shows(ActiveAbilityType.SplitInTwo)]
public sealed class SplitInTwoVisuals() : AddressingVisuals(Move.None)
{
    protected override IEnumerator Show() => Summon(Arrival.FromCaster, then: arrival => Utils.Actions.Rotate.WaitForUnitRotation(Utils.Board.Units.Get(arrival), Caster));
}

[Shows(ActiveAbilityType.StaffOfStars)]
public sealed class StaffOfStarsVisuals : SplashAbilityVisuals;

/// <summary>Several attacks in a row without a pause of the blades.</summary>
[Shows(ActiveAbilityType.StormOfFlensingBlades)]
public sealed class StormOfFlensingBladesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Storm(0.4f);
}

[Shows(ActiveAbilityType.StormOfWrath)]
public sealed class StormOfWrathVisuals : FlashingVisuals
{
    protected override IEnumerator Show() => Hop();
}

/// <summary>A whirlwind appears over each target, and over each tile that will turn to ice.</summary>
[Shows(ActiveAbilityType.Stormcaller)]
public sealed class StormcallerVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.05f;
    protected override IEnumerator Show() => Bombard(Pause, withGround: true);
}

[Shows(ActiveAbilityType.SummonIceElemental)]
public sealed class SummonIceElementalVisuals() : CallingVisuals(Arrival.Growing);

/// <summary>A single shot with full power.</summary>
[Shows(ActiveAbilityType.Supercharge)]
public sealed class SuperchargeVisuals : SplashAbilityVisuals
{
    /// <summary>The shot first gets its additional piercing.</summary>
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(GetEffectMessages(EffectType.Supercharge_ExtraPiercing));
        yield return base.Show();
    }
}

[Shows(ActiveAbilityType.SupremeCommander)]
public sealed class SupremeCommanderVisuals : CallingOnFootVisuals;

/// <summary>Throws a row of blades from each hand.</summary>
[Shows(ActiveAbilityType.SwordStorm)]
public sealed class SwordStormVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Storm();
}

[Shows(ActiveAbilityType.TestDamageMachine)]
public sealed class TestDamageMachineVisuals : StyledAbilityVisuals;

/// <summary>Two units change places in flames.</summary>
[Shows(ActiveAbilityType.TheQuickening)]
public sealed class TheQuickeningVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Rush();
}

[Shows(ActiveAbilityType.TournamentCharge)]
public sealed class TournamentChargeVisuals : StyledAbilityVisuals
{
    private const float UntilHalt = 0.2f;
    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        yield return Rampage("Charging");
        yield return Utils.Flow.Wait.WaitForSeconds(UntilHalt);
        ShowAt(Caster, "dust", 1.3f);
    }
}

[Shows(ActiveAbilityType.TreeAncient)]
public sealed class TreeAncientVisuals : CallingFromGroundVisuals;

[Shows(ActiveAbilityType.Heal_TwistedScience)]
public sealed class TwistedScience_HealVisuals : BlessAbilityVisuals;

[Shows(ActiveAbilityType.UnleashGrindomat)]
public sealed class UnleashGrindomatVisuals : CallingFromFarVisuals;

/// <summary>The charge isn't stopped by units in its way.</summary>
[Shows(ActiveAbilityType.UnstoppableMomentumReworked)]
public sealed class UnstoppableMomentumReworkedVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        yield return Rampage("Charging");
        ShowAt(Caster, "dust", 1.3f);
    }
}

[Shows(ActiveAbilityType.WarConstruct)]
public sealed class WarConstructVisuals : StyledAbilityVisuals;

[Shows(ActiveAbilityType.WarHowl)]
public sealed class WarHowlVisuals() : AddressingVisuals(Move.Bless);

[Shows(ActiveAbilityType.WebSpray)]
public sealed class WebSprayVisuals() : StyledAbilityVisuals(Move.Breathe);

[Shows(ActiveAbilityType.WelmarisCherub)]
public sealed class WelmarisCherubVisuals() : StyledAbilityVisuals(Move.Beam);

[Shows(ActiveAbilityType.ZavrithsFirestorm)]
public sealed class ZavrithsFirestormVisuals : AimAbilityVisuals;

[Shows(ActiveAbilityType.ZibbTank)]
public sealed class ZibbTankVisuals : CallingOnFootVisuals;
