using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What shoots, burns, or falls from the sky

/// <summary>What it bites off, it keeps.</summary>
[Shows(ActiveAbilityType.SpiritLeech)]
public sealed class SpiritLeechVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        IBoardElementView[] bitten = [.. HitTargets.Select(PlaceOf)!];
        yield return Blow();
        yield return Draw(bitten);
    }
}

/// <summary>A whirl over each victim, and one over each place that will be ice.</summary>
[Shows(ActiveAbilityType.Stormcaller)]
public sealed class StormcallerVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.05f;
    protected override IEnumerator Show() => Bombard(Pause, withGround: true);
}

[Shows(ActiveAbilityType.StormOfWrath)]
public sealed class StormOfWrathVisuals : FlashingVisuals
{
    protected override IEnumerator Show() => Hop();
}

[Shows(ActiveAbilityType.ChainLightning)]
public sealed class ChainLightningVisuals() : FlashingVisuals(Move.Chain);

/// <summary>It leaps on over machines of its own side, which it spares.</summary>
[Shows(ActiveAbilityType.ArcScourge)]
public sealed class ArcScourgeVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Chain(Utils.Stream.Info.GetUnitList(GetInfoMessages().FindAll(step => step.Tags.ContainsKey(TagKey.Custom_Unit_Id)), TagKey.Custom_Unit_Id));
}

/// <summary>Two fly side by side at each who was marked, and the mark comes down on the next one.</summary>
[Shows(ActiveAbilityType.TwinSeekerMissileSystem)]
public sealed class TwinSeekerMissileSystemVisuals : StyledAbilityVisuals
{
    [FromView] public float DelayBetweenProjectiles = 0.05f;

    protected override IEnumerator Show()
    {
        yield return Launch(DelayBetweenProjectiles);
        ShowThing("target", GetInitialTarget(), Gesture.Sink, 0.55f);
    }
}

/// <summary>Both barrels at once.</summary>
[Shows(ActiveAbilityType.EntropyCannons)]
public sealed class EntropyCannonsVisuals : StyledAbilityVisuals
{
    [FromView] public float Duration = 0.9f;
    protected override IEnumerator Show() => Hold(Duration);
}

/// <summary>It bursts where it lands, and its splinters hold whom they reach.</summary>
[Shows(ActiveAbilityType.FestrangMortar)]
public sealed class FestrangMortarVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } place) yield break;
        yield return Throw(place);
        Crash(place);
        yield return Splinter(place, [
            .. GetEffectRefreshingUnits(EffectType.Pinned), .. GetEffectRefreshingUnits(EffectType.Contaminated), .. GetEffectRefreshingTiles(EffectType.Pinned), .. GetEffectRefreshingTiles(EffectType.Contaminated),
        ]);
    }
}

/// <summary>Flies over all, and burns whom he passes with light from above.</summary>
[Shows(ActiveAbilityType.LightOfCaldreth)]
public sealed class LightOfCaldrethVisuals : StyledAbilityVisuals
{
    private const float Height = 5;
    protected override IEnumerator Show() => Pass(Height, "column", shines: true);
}

/// <summary>Bombs for all whom it passes. One does not go off.</summary>
[Shows(ActiveAbilityType.AirshipStrike_Attack)]
public sealed class AirshipStrike_AttackVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "bombard";

    protected override IEnumerator Show()
    {
        yield return Flyby();
        yield return Summon(Arrival.FromSky);
    }
}

[Shows(ActiveAbilityType.BarkBlast)]
public sealed class BarkBlastVisuals() : StyledAbilityVisuals(Move.Salvo)
{
    protected override string SoundName => "leaf";
}

/// <summary>All around freezes, and then it comes down on whoever stands there.</summary>
[Shows(ActiveAbilityType.Blizzard)]
public sealed class BlizzardVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        foreach (var tile in GetEffectRefreshingTiles(EffectType.Ice))
        {
            ShowAt(tile, "dust", 0.8f);
            PlayGround(tile);
        }
    }
}

/// <summary>A cone of breath, of which something stays on the ground.</summary>
public abstract class BossBreathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Breathe();
}

/// <summary>Darkness follows the first blow. It finds everybody who stands in it, and something steps out.</summary>
[Shows(ActiveAbilityType.CallToDarkness)]
public sealed class CallToDarknessVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "curse";

    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0)
        {
            ShowThing(PlaceOf(HitTargets[0]), Gesture.Sink, 0.6f);
            Strike(HitTargets[0], "shadow", 1.1f);
        }
        ShowAt(Caster, "dusk");
        foreach (var tile in GetEffectRefreshingTiles(EffectType.Darkness))
        {
            ShowAt(tile, "shadow", 1.2f);
            PlayGround(tile);
        }
        yield return Utils.Flow.Wait.WaitForSeconds(0.25f);
        foreach (var target in HitTargets.ToArray()) Strike(target, "shadow");
        yield return this.Send([.. RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Select(Utils.Board.Tiles.GetSpawnTile).OfType<TileView>().Select(tile => ((IBoardElementView)tile, "shadow"))],
            Element);
        yield return Summon();
    }
}

[Shows(ActiveAbilityType.CursedArrow)]
public sealed class CursedArrowVisuals() : StyledAbilityVisuals(Move.Ricochet);

/// <summary>A dragon flies over the line and breathes on it. Something dark takes the place of the dead.</summary>
[Shows(ActiveAbilityType.DarkDragon)]
public sealed class DarkDragonVisuals : StyledAbilityVisuals
{
    [FromView] public float DragonFlyTime = 1;

    protected override IEnumerator Show()
    {
        yield return Flyby(DragonFlyTime);
        yield return Summon();
    }
}

/// <summary>The catch flies at everybody, and goes on fighting.</summary>
[Shows(ActiveAbilityType.EmptyTheNet)]
public sealed class EmptyTheNetVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Volleys();
        yield return Summon(Arrival.Growing);
    }
}

[Shows(ActiveAbilityType.FireBreath)]
public sealed class FireBreathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Breathe("blaze");
}

[Shows(ActiveAbilityType.FloodOfCrabs)]
public sealed class FloodOfCrabsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Swarm();
}

/// <summary>The caster's bird sweeps over a whole line.</summary>
[Shows(ActiveAbilityType.Kaln_StoopingFalcon)]
public sealed class Kaln_StoopingFalconVisuals : FalconryVisuals
{
    private const float Height = 5, Beyond = 9, FlightTime = 0.6f, Size = 1.3f;

    protected override IEnumerator Show()
    {
        var way = Way;
        if (way == default) yield break;
        var targets = HitTargets.Where(target => IsLeft(target) && PlaceOf(target) != null).ToList();
        var (start, size) = (Caster.Position + way + new Vector3(0, Height, 0), Size * this.Closeness);
        var end = start + way * (targets.Max(target => Vector3.Dot(PlaceOf(target).Position - start, way)) + Beyond);
        yield return TakeOff(start, way, size);
        var bird = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(way), true, size);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(FlightTime, share =>
            {
                var at = Vector3.Lerp(start, end, share);
                if (bird != null) bird.Transform.Position = at;
                foreach (var target in targets.FindAll(target => share >= 1 || Vector3.Dot(at - PlaceOf(target).Position, way) >= 0))
                {
                    Shine(at, PlaceOf(target), 1.3f);
                    Crash(PlaceOf(target), 0.85f);
                    Strike(target, "burst", 0.8f);
                    targets.Remove(target);
                }
            });
        }
        finally
        {
            EffectPool.Release(bird);
        }
    }
}

/// <summary>What it takes from one, it shares with its own.</summary>
[Shows(ActiveAbilityType.LifeSteal)]
public sealed class LifeStealVisuals : FlashingVisuals
{
    private const float SpeedOfDrained = 0.2f;

    protected override IEnumerator Show()
    {
        IBoardElementView[] drained = [.. HitTargets.Select(PlaceOf)!];
        yield return Beam();
        // Whoever is drained moves like in a dream, until he has got over it.
        if (drained is [UnitView victim, ..] && !victim.IsNullOrDisposed() && !victim.IsDead()) Utils.Effects.Fade.FadeInWithSpeed(victim, SpeedOfDrained, 1);
        yield return Draw(drained);
        yield return Bless();
    }
}

/// <summary>They are what it shoots with.</summary>
[Shows(ActiveAbilityType.MegaShooterMayhem)]
public sealed class MegaShooterMayhemVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Splash();
        yield return Summon(Arrival.FromSky);
    }
}

/// <summary>The rock stays where it fell.</summary>
[Shows(ActiveAbilityType.Meteorite)]
public sealed class MeteoriteVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        yield return Summon();
    }
}

/// <summary>A crow for each blow: it flies through its victim, and away over the board.</summary>
[Shows(ActiveAbilityType.MurderOfCrows)]
public sealed class MurderOfCrowsVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.1f, Flight = 1.3f, Height = 1.6f, Reach = 15, Climb = 7;

    protected override IEnumerator Show()
    {
        var flying = 0;
        foreach (var target in HitTargets.Where(IsLeft).ToArray())
        {
            if (PlaceOf(target) is not { } place || Caster == null) continue;
            var (start, at) = (Caster.Position + new Vector3(0, Height * 2, 0), place.Position + new Vector3(0, Height, 0));
            var away = ((at - start) with { Y = 0 }).NormalizedOrZero() * Reach + new Vector3(0, Climb, 0);
            var body = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(away), true, this.Closeness);
            var crow = new SceneObject("Crow").Add<MurderOfCrowsBird>();
            (crow.birdTransform, crow.Time, crow.WaypointSpacing, crow.TargetReachedThreshold) = (body.Transform, Flight, 4, 1.3f);
            crow.SetTarget(at, start, at + away);
            flying++;
            crow.StartFlying(() =>
            {
                flying--;
                Strike(target);
            }).OnDone(() =>
            {
                EffectPool.Release(body);
                Destroy(crow.SceneObject);
            });
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        // A flight that ends with its battle strikes nobody any more.
        for (var left = Flight; flying > 0 && left > 0; left -= BattleTime.DeltaTime) yield return null;
    }
}

/// <summary>All at the same time, wave after wave.</summary>
[Shows(ActiveAbilityType.NaturesStrike)]
public sealed class NaturesStrikeVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Volleys();
}

[Shows(ActiveAbilityType.Nightripple)]
public sealed class NightrippleVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Wave(Caster);
}

/// <summary>Whoever kills shoots on, and does not get ready anew for each shot.</summary>
[Shows(ActiveAbilityType.RapidShot)]
public sealed class RapidShotVisuals : StyledAbilityVisuals
{
    private const int Arrows = 3;
    private const float Pause = 0.08f;

    private bool ShootsOn
    {
        get
        {
            for (IMessage? at = RootGroup.Parent; at != null; at = at.Parent)
                if (at.Group is { Type: GroupType.Ability_Power, Source: nameof(ActiveAbilityType.RapidShot) }) return true;
            return false;
        }
    }

    protected override void Announce()
    {
        if (!ShootsOn) base.Announce();
    }

    protected override IEnumerator ExecuteInternal() => ShootsOn ? ShootAgain() : base.ExecuteInternal();

    private IEnumerator ShootAgain()
    {
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(SoundName, Element));
        yield return Show();
    }

    /// <summary>One arrow after the other at the same victim. The last one goes home.</summary>
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Spray(PlaceOf(HitTargets[0]), Arrows - 1, Pause);
        yield return Salvo();
    }
}

[Shows(ActiveAbilityType.RocketBarrage)]
public sealed class RocketBarrageVisuals : StyledAbilityVisuals
{
    [FromView] public float DelayBetweenProjectiles = 0.08f;
    protected override IEnumerator Show() => Salvo(DelayBetweenProjectiles);
}

/// <summary>From each hand a row of blades.</summary>
[Shows(ActiveAbilityType.SwordStorm)]
public sealed class SwordStormVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Storm();
}

/// <summary>Out, and back with whoever sticks to it.</summary>
[Shows(ActiveAbilityType.TongueStrike)]
public sealed class TongueStrikeVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "bite";

    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) Shine(Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, PlaceOf(HitTargets[0]), 1.3f);
        yield return Reel(Thing, swallows: true);
    }
}

[Shows(ActiveAbilityType.WebChuck)]
public sealed class WebChuckVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var victim = GetInitialTarget();
        yield return Shot();
        yield return Lay("ring", source: victim);
    }
}

[Shows(ActiveAbilityType.WebSpray)]
public sealed class WebSprayVisuals() : StyledAbilityVisuals(Move.Breathe);

/// <summary>The claws of a dragon, in his colour; the fist of any other giant.</summary>
[Shows(ActiveAbilityType.NormalBossAttack)]
public sealed class NormalBossAttackVisuals : SpecialNormalAttackVisuals
{
    private string? Slash => Caster?.Abilities.Select(ability => ability.TriggeredAbility?.Type.ToString()).FirstOrDefault(name => name?.StartsWith("DragonSlash", StringComparison.Ordinal) == true);

    protected override Element? Own => Slash is { } name ? Looks.Of(name).Element : null;
    protected override string Thing => Slash is { } name ? Looks.Of(name).Thing : base.Thing;

    /// <summary>The wounds of a dragon's claws have a sign of their own.</summary>
    protected override string Sign => Slash is null ? Thing : "";
    protected override void ShowBlow(IBoardElementView? struck) => ShowStruck(struck, 0.9f);
}

[Shows(ActiveAbilityType.BlightGrenades)]
public sealed class BlightGrenadesVisuals : SplashAbilityVisuals;

/// <summary>A volley of its own weapons, as in any attack.</summary>
[Shows(ActiveAbilityType.SentinelDirectives)]
public sealed class SentinelDirectivesVisuals : SpecialNormalAttackVisuals;
[Shows(ActiveAbilityType.BarrelOfBrew)]
public sealed class BarrelOfBrewVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.Bombardment)]
public sealed class BombardmentVisuals : BombardAbilityVisuals;
[Shows(ActiveAbilityType.BossBreathDarkness)]
public sealed class BossBreathDarknessVisuals : BossBreathVisuals;
[Shows(ActiveAbilityType.BossBreathFire)]
public sealed class BossBreathFireVisuals : BossBreathVisuals;
[Shows(ActiveAbilityType.BossBreathIce)]
public sealed class BossBreathIceVisuals : BossBreathVisuals;
[Shows(ActiveAbilityType.BossBreathSpider)]
public sealed class BossBreathSpiderVisuals : BossBreathVisuals;
[Shows(ActiveAbilityType.FrostSpikes)]
public sealed class FrostSpikesVisuals : BombardAbilityVisuals;

/// <summary>A hook on a chain.</summary>
[Shows(ActiveAbilityType.GetOverHere)]
public sealed class GetOverHereVisuals : ReelAbilityVisuals;
[Shows(ActiveAbilityType.HolyBolt)]
public sealed class HolyBoltVisuals : ShotAbilityVisuals;

/// <summary>It falls on all the ground around the first victim.</summary>
[Shows(ActiveAbilityType.RainOfIce)]
public sealed class RainOfIceVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.FirstOrDefault(IsLeft) is { } first)
        {
            foreach (var tile in Utils.Board.Tiles.GetSurroundingTiles(first.EntityId, onlyCanAddUnit: false))
                if (!tile.HasUnitId()) ShowThing(tile, Gesture.Fall, 0.6f);
        }
        return Bombard();
    }
}

[Shows(ActiveAbilityType.RopeHook)]
public sealed class RopeHookVisuals : ReelAbilityVisuals;
[Shows(ActiveAbilityType.Klunkbomb)]
public sealed class KlunkbombVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.StaffOfStars)]
public sealed class StaffOfStarsVisuals : SplashAbilityVisuals;

/// <summary>All power in one shot.</summary>
[Shows(ActiveAbilityType.Supercharge)]
public sealed class SuperchargeVisuals : SplashAbilityVisuals;
[Shows(ActiveAbilityType.TestDamageMachine)]
public sealed class TestDamageMachineVisuals : StyledAbilityVisuals;
