using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// The arrivals of new units
public abstract partial class AbilityMoves
{
    /// <summary>Shows the new units one after the other.</summary>
    /// <param name="within">The group to which the arrivals are limited; null for all.</param>
    /// <param name="then">The action of each unit before the next one comes.</param>
    /// <param name="apart">The seconds after which the next unit comes, even if this one is still on its way; null to wait for it.</param>
    protected IEnumerator Summon(Arrival way = Arrival.FromGround, GroupMessage? within = null, Func<GroupMessage, IEnumerator>? then = null, float? apart = null)
    {
        var inAir = 0;
        Vector3? flownFrom = null;
        List<GroupMessage> arrivals = [.. (within ?? RootGroup).GetGroupMessagesRecursively(GroupType.AddUnit).Where(group => !group.WasExecuted && IsOwn(group))];
        if (arrivals.Count > 0 && !Caster!.IsNullOrDisposed()) Utils.Actions.Animate.SummoningTimeline(Caster);
        foreach (var arrival in arrivals)
        {
            // The unit can't fight as long as it is flying.
            if (inAir > 0 && Utils.Flow.Execute.CheckIfMessagesToExecuteBefore(arrival.Parent!, arrival)) yield return Utils.Flow.Wait.WaitWhile(() => inAir > 0);
            yield return PlayWhatComesBefore(arrival);
            var (tile, spawn) = (Utils.Board.Tiles.GetSpawnTile(arrival), Utils.Actions.Spawn);
            var untilNext = arrival == arrivals[^1] ? null : apart;
            // If the caster is gone, the new unit gets the sign.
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
                    ShowAt(tile, "erupt");
                    yield return spawn.SpawnUnitWithRaiseFromGround(arrival);
                    break;
            }
            // The tile is noted as done, so that no light flies there any more.
            if (tile != null) _told.Add(tile);
            if (Utils.Board.Units.Get(arrival) is not { IsDisposed: false } newcomer) continue;
            _told.Add(newcomer);
            Utils.Actions.Animate.SpawnTimeline(newcomer);
            if (then != null) yield return then(arrival);
        }
        if (inAir > 0) yield return Utils.Flow.Wait.WaitWhile(() => inAir > 0);
        if (arrivals.Count > 0 && !Caster!.IsNullOrDisposed()) Utils.Actions.Animate.SummonEndTimeline(Caster);
    }

    /// <summary>Lets a unit walk in. The next one may come while it is still on its way.</summary>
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

    /// <summary>Lets a unit walk from the given one to its place, over everything between.</summary>
    /// <param name="untilNext">The seconds until the next unit comes; null to wait until this one has arrived.</param>
    private IEnumerator WalkFrom(UnitView parent, GroupMessage arrival, float? untilNext)
    {
        UnitView? child = null;
        yield return Utils.Actions.Spawn.WaitForSpawnUnitWithFadeIn(arrival, returnValueCallback: unit =>
            Utils.Actions.Move.MoveUnitVisually(child = unit, Utils.Board.Paths.GetIgnoreTerrainPath(parent, unit)));
        if (untilNext is { } pause) yield return Utils.Flow.Wait.WaitForSeconds(pause);
        else yield return Utils.Flow.Wait.WaitForIdle(child!);
    }

    /// <summary>Lets a unit fall from the sky to its place.</summary>
    /// <param name="untilNext">The seconds until the next unit comes; null to wait until this one has arrived.</param>
    private IEnumerator FallIn(GroupMessage arrival, TileView? tile, float? untilNext)
    {
        // If a unit stands there, its death is played first.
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

    /// <param name="isNear">Whether the unit jumps from the caster. Otherwise it comes from beyond the board.</param>
    /// <param name="untilNext">The seconds until the next unit comes; null to wait until this one has arrived.</param>
    private IEnumerator LeapIn(GroupMessage arrival, TileView? tile, bool isNear, float? untilNext)
    {
        var isFlying = false;
        yield return Utils.Actions.Spawn.WaitForSpawnUnitWithFadeIn(arrival, returnValueCallback: unit =>
        {
            isFlying = true;
            // The start gets the height of the destination, because an arc ends as high as it begins.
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

    /// <summary>The place beyond the board from which a flying unit comes.</summary>
    protected virtual Vector3 BeyondBoard(AUnitView unit) => Utils.Actions.Move.GetFlyStartPositionTopBottom(unit);

    /// <summary>The starting point of a unit that flies over the whole board, which is on the farther side.</summary>
    /// <param name="beyond">The distance behind the edge as a share of the board; negative for a point before it.</param>
    protected Vector3 FindFarSide(AUnitView unit, float beyond)
    {
        var board = Views.GetBoardRect();
        var isOnLeft = unit.Position.X < (board.Min.X + board.Max.X) / 2;
        return new(isOnLeft ? board.Max.X + board.Size.X * beyond : board.Min.X - board.Size.X * beyond, unit.Position.Y, board.Min.Y + board.Size.Y * Rng.Range(0f, 1f));
    }

    /// <summary>The scale of a unit at the beginning of its fall. It can be larger, as if it were near the camera.</summary>
    protected virtual float SizeInSky => 1;

    /// <summary>The centre of the tiles that the new unit will cover.</summary>
    private Vector3 MiddleOf(GroupMessage arrival, TileView? first)
    {
        var tiles = arrival.GetStepMessage(StepType.AddUnit) is { } step ? Views.GetTileViews(step.ParseUnitFeetTileIds()) : [];
        return tiles.Count < 2 ? first?.PositionWithOffset ?? default : tiles.Aggregate(default(Vector3), (sum, tile) => sum + tile.PositionWithOffset) / tiles.Count;
    }
}
