using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// How somebody joins the battle.
public abstract partial class AbilityMoves
{
    /// <summary>Whoever joins, one after the other.</summary>
    /// <param name="within">Only those of this group.</param>
    /// <param name="then">What each does before the next one comes.</param>
    /// <param name="apart">So many seconds later the next one comes, though this one is still on his way.</param>
    protected IEnumerator Summon(Arrival way = Arrival.FromGround, GroupMessage? within = null, Func<GroupMessage, IEnumerator>? then = null, float? apart = null)
    {
        var inAir = 0;
        Vector3? flownFrom = null;
        List<GroupMessage> arrivals = [.. (within ?? RootGroup).GetGroupMessagesRecursively(GroupType.AddUnit).Where(group => !group.WasExecuted && IsOwn(group))];
        if (arrivals.Count > 0 && !Caster!.IsNullOrDisposed()) Utils.Actions.Animate.SummoningTimeline(Caster);
        foreach (var arrival in arrivals)
        {
            // Nobody is in a fight while he still flies.
            if (inAir > 0 && Utils.Flow.Execute.CheckIfMessagesToExecuteBefore(arrival.Parent!, arrival)) yield return Utils.Flow.Wait.WaitWhile(() => inAir > 0);
            yield return PlayWhatComesBefore(arrival);
            var (tile, spawn) = (Utils.Board.Tiles.GetSpawnTile(arrival), Utils.Actions.Spawn);
            var untilNext = arrival == arrivals[^1] ? null : apart;
            // Where nobody called them, the sign is theirs.
            if (Caster!.IsNullOrDisposed()) ShowSign(Sign, tile);
            switch (way)
            {
                case Arrival.OnFoot or Arrival.FromAround when apart != null:
                    ShowAt(tile, "dust");
                    yield return WalkIn(arrival, way == Arrival.FromAround, untilNext ?? WalkTime);
                    break;
                case Arrival.OnFoot or Arrival.FromAround:
                    ShowAt(tile, "dust");
                    yield return spawn.SpawnAndWaitForUnitWalkIn(arrival, WalkTime, selectRandomInsteadOfClosestToCaster: way == Arrival.FromAround || Caster!.IsNullOrDisposed());
                    break;
                case Arrival.FromSide:
                    ShowAt(tile, "dust");
                    yield return spawn.WaitForSpawnUnitCorrectFacing(arrival, walkInTime: WalkTime);
                    yield return Utils.Flow.Wait.WaitForSeconds(untilNext ?? WalkTime);
                    break;
                case Arrival.FromSky:
                    yield return FallIn(arrival, tile, untilNext);
                    break;
                case Arrival.FromFar or Arrival.FromCaster:
                    yield return LeapIn(arrival, tile, isNear: way == Arrival.FromCaster && !Caster!.IsNullOrDisposed(), untilNext);
                    break;
                case Arrival.OutOfCaster when !Caster!.IsNullOrDisposed():
                    yield return spawn.SpawnUnitWithMoveFromParent(arrival, AbilityArt.Effect("burst", Element, 0.8f), time: HopTime);
                    yield return Utils.Flow.Wait.WaitForSeconds(HopTime);
                    break;
                case Arrival.OverLand when CasterUnit is { IsDisposed: false } parent:
                    yield return WalkFrom(parent, arrival, untilNext);
                    break;
                case Arrival.OnWings or Arrival.InFlock:
                    yield return spawn.WaitForSpawnUnitWithFadeIn(arrival, returnValueCallback: unit =>
                    {
                        inAir++;
                        if (flownFrom == null || way == Arrival.OnWings) flownFrom = BeyondBoard(unit);
                        Utils.Flow.Wait.StartManagedCoroutine(FlyIn(unit, flownFrom.Value, () =>
                        {
                            inAir--;
                            Crash(tile, 0.7f);
                        }));
                    });
                    yield return Utils.Flow.Wait.WaitForSeconds(BetweenFlights);
                    break;
                case Arrival.Growing or Arrival.Thrown:
                    if (way == Arrival.Thrown) yield return Throw(tile);
                    ShowAt(tile, "cloud", 0.9f);
                    yield return spawn.SpawnUnitWithScaleIn(arrival, useRootAsOrigin: true);
                    yield return Utils.Flow.Wait.WaitForSeconds(untilNext ?? ArrivalTime);
                    break;
                default:
                    ShowAt(tile, "warp", 1.05f);
                    yield return Utils.Flow.Wait.WaitForSeconds(arrival == arrivals[0] ? ArrivalTime : apart ?? ArrivalTime);
                    yield return spawn.SpawnUnitWithRaiseFromGround(arrival);
                    Crash(tile, 0.7f);
                    break;
            }
            // Nothing flies there any more.
            if (tile != null) _told.Add(tile);
            if (Utils.Board.Units.Get(arrival) is not { IsDisposed: false } newcomer) continue;
            _told.Add(newcomer);
            Utils.Actions.Animate.SpawnTimeline(newcomer);
            if (then != null) yield return then(arrival);
        }
        if (inAir > 0) yield return Utils.Flow.Wait.WaitWhile(() => inAir > 0);
        if (arrivals.Count > 0 && !Caster!.IsNullOrDisposed()) Utils.Actions.Animate.SummonEndTimeline(Caster);
    }

    /// <summary>The next one may come while this one is still on his way.</summary>
    private IEnumerator WalkIn(GroupMessage arrival, bool fromAround, float untilNext)
    {
        yield return Utils.Actions.Spawn.WaitForSpawnUnitWithFadeIn(arrival, returnValueCallback: unit =>
        {
            Utils.Actions.Spawn.ActivateSummonTrailEffect(unit);
            var origin = fromAround ? Utils.Board.Tiles.GetRandomFreeTileSurroundingSpawnLocation(arrival) : Utils.Board.Tiles.GetClosestFreeTileToCaster(arrival);
            Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Move.MoveUnitVisuallyFromTileCoroutine(unit, origin, WalkTime));
        });
        yield return Utils.Flow.Wait.WaitForSeconds(untilNext);
    }

    /// <summary>Over whatever lies between.</summary>
    /// <param name="untilNext">In seconds; none to wait until he is there.</param>
    private IEnumerator WalkFrom(UnitView parent, GroupMessage arrival, float? untilNext)
    {
        UnitView? child = null;
        yield return Utils.Actions.Spawn.WaitForSpawnUnitWithFadeIn(arrival, returnValueCallback: unit =>
            Utils.Actions.Move.MoveUnitVisually(child = unit, Utils.Board.Paths.GetIgnoreTerrainPath(parent, unit)));
        if (untilNext is { } pause) yield return Utils.Flow.Wait.WaitForSeconds(pause);
        else yield return Utils.Flow.Wait.WaitForIdle(child!);
    }

    /// <summary>Out of the sky onto his place.</summary>
    /// <param name="untilNext">In seconds; none to wait until he is there.</param>
    private IEnumerator FallIn(GroupMessage arrival, TileView? tile, float? untilNext)
    {
        // Nobody lands on somebody who still stands.
        if (GetStepMessage(StepType.DirectlyKillUnit) != null) yield return Utils.Flow.Wait.WaitForSeconds(DeathTime);
        Utils.Effects.Instantiate.CreateObject(AbilityArt.Effect("aim", Element), MiddleOf(arrival, tile), BattleShape.ToPlayer, true, this.Closeness);
        yield return Utils.Actions.Spawn.SpawnUnitWithRaiseFromGround(arrival, time: FallTime, startOffset: SkyHeight, returnValueCallback: unit =>
        {
            unit.UpdateScale(SizeInSky);
            unit.Transform.scaleTo(FallTime, 1f);
        });
        if (untilNext is { } pause)
        {
            Utils.Flow.Wait.StartManagedCoroutine(TouchDown());
            yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
        else yield return TouchDown();

        IEnumerator TouchDown()
        {
            yield return Utils.Flow.Wait.WaitForSeconds(FallTime);
            Crash((IBoardElementView?)Utils.Board.Units.Get(arrival) ?? tile);
        }
    }

    /// <param name="isNear">From the caster, with a hop; else from beyond the board.</param>
    /// <param name="untilNext">In seconds; none to wait until he is there.</param>
    private IEnumerator LeapIn(GroupMessage arrival, TileView? tile, bool isNear, float? untilNext)
    {
        var isFlying = false;
        yield return Utils.Actions.Spawn.WaitForSpawnUnitWithFadeIn(arrival, returnValueCallback: unit =>
        {
            isFlying = true;
            // The arc ends as high as it begins, and the caster may stand higher or lower.
            var start = isNear ? Caster.Position with { Y = unit.Position.Y } : BeyondBoard(unit);
            if (isNear) ShowAt(Caster, "burst", 0.8f);
            Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Move.MoveInArcCoroutine(
                unit, start, unit.Position, isNear ? HopTime : FlightTime, isNear ? HopHeight : FlightHeight, 1.2f, GetInitialTarget(), () =>
                {
                    isFlying = false;
                    Crash(tile, isNear ? 0.6f : 0.8f);
                }));
        });
        if (untilNext is { } pause) yield return Utils.Flow.Wait.WaitForSeconds(pause);
        else yield return Utils.Flow.Wait.WaitWhile(() => isFlying);
    }

    /// <summary>Where whoever flies in comes from.</summary>
    protected virtual Vector3 BeyondBoard(AUnitView unit) => Utils.Actions.Move.GetFlyStartPositionTopBottom(unit);

    /// <summary>Over the whole board, from the side that is farther away.</summary>
    /// <param name="beyond">How far behind the edge, as a share of the board; less than 0 is before it.</param>
    protected Vector3 FindFarSide(AUnitView unit, float beyond)
    {
        var board = Views.GetBoardRect();
        var isOnLeft = unit.Position.X < (board.Min.X + board.Max.X) / 2;
        return new(isOnLeft ? board.Max.X + board.Size.X * beyond : board.Min.X - board.Size.X * beyond, unit.Position.Y, board.Min.Y + board.Size.Y * Rng.Range(0f, 1f));
    }

    /// <summary>Whoever falls from there may come from near the eye.</summary>
    protected virtual float SizeInSky => 1;

    /// <summary>Where somebody who covers several tiles will stand.</summary>
    private Vector3 MiddleOf(GroupMessage arrival, TileView? first)
    {
        var tiles = arrival.GetStepMessage(StepType.AddUnit) is { } step ? Views.GetTileViews(step.ParseUnitFeetTileIds()) : [];
        return tiles.Count < 2 ? first?.PositionWithOffset ?? default : tiles.Aggregate(default(Vector3), (sum, tile) => sum + tile.PositionWithOffset) / tiles.Count;
    }
}
