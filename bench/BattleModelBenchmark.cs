/*
 * Times single look-ups on entities, and path searches, on a board built by hand and without a
 * running battle. Run prepares the board once, and then each operation works on the same few
 * entities. Every answer goes into _result, which gives the calls a visible effect.
 */
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace Kaln.Bench;

/// <summary>The look-ups that rules make all the time, and searches over a board of the usual size.</summary>
public sealed class BattleModelBenchmark : IBenchmark
{
    /// <summary>
    /// Keeps the measured calls from being dropped as useless. The sum itself has no meaning and
    /// isn't shown.
    /// </summary>
    private int _result;

    public string Name => "model";

    public void Run(Meter meter)
    {
        var board = new TestBoard(13, 14);
        var state = board.State;
        IEntity ann = board.AddPlayer(TeamId.Team1_Default), bob = board.AddPlayer(TeamId.Team2_DefaultEnemy);
        IEntity from = board.Tile(0, 0), to = board.Tile(12, 13), unit = board.AddUnit(ann, from), enemy = board.AddUnit(bob, board.Tile(6, 6));
        // Column 4 gets holes in rows 0 to 11, which leaves only rows 12 and 13 of it as they
        // were. Five more enemies stand in column 7, on rows 0, 2, 4, 6 and 8.
        for (int row = 0; row < 12; row++)
        {
            board.Tile(4, row).GetComponent<TileMovementComponent>().WalkableType = WalkableType.Hole;
            if (row < 5) board.AddUnit(bob, board.Tile(7, 2 * row));
        }
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Hero);

        meter.Measure("component", count => { for (int i = 0; i < count; i++) _result += unit.GetComponent<HealthComponent>().RemainingValue; });
        meter.Measure("component by id", count => { for (int i = 0; i < count; i++) _result += unit.GetComponent<HealthComponent>(HealthComponent.ComponentId).RemainingValue; });
        meter.Measure("component, if there is one", count => { for (int i = 0; i < count; i++) if (unit.TryGetComponent(out TileComponent? _)) _result++; });
        meter.Measure("entity by id", count => { for (int i = 0; i < count; i++) if (state.Get(unit.Id) != null) _result++; });
        meter.Measure("stat", count => { for (int i = 0; i < count; i++) _result += unit.GetStat(StatType.Attack, StatPart.Current); });
        meter.Measure("trait", count => { for (int i = 0; i < count; i++) if (unit.HasTrait(UnitTrait.Flying)) _result++; });
        meter.Measure("flag", count => { for (int i = 0; i < count; i++) if (unit.HasFlag(UnitFlag.Moved)) _result++; });
        meter.Measure("alive", count => { for (int i = 0; i < count; i++) if (unit.IsAlive(state)) _result++; });
        meter.Measure("enemy", count => { for (int i = 0; i < count; i++) if (unit.IsEnemy(enemy, state)) _result++; });
        meter.Measure("unit on a tile", count => { for (int i = 0; i < count; i++) if (from.GetUnit(state) != null) _result++; });

        var walk = new WalkPathfinder();
        walk.Init(new NullLogger(), null!, null!, state);
        // The path has to exist: a null result would end the benchmark with an exception. So keep
        // a gap in column 4.
        meter.Measure("path across the board", count => { for (int i = 0; i < count; i++) _result += walk.FindPath(unit, from, to)!.Count; });
        // The tiles are disposed of in each round, and that is part of the measured time.
        meter.Measure("reachable tiles, 4 steps", count => { for (int i = 0; i < count; i++) using (var tiles = walk.FindReachableTiles(from, 4)) _result += tiles.Count; });
        // 99 steps are far more than either side of the board, 13 by 14, so the limit plays no
        // part.
        meter.Measure("reachable tiles, all", count => { for (int i = 0; i < count; i++) using (var tiles = walk.FindReachableTiles(from, 99)) _result += tiles.Count; });
    }
}
