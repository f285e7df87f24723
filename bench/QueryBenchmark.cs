/*
 * Times questions about distance, neighbours, sight and movement on a board built by hand. Run
 * connects BattleQuery, MovementQuery and Pathfinders itself, without a running battle, and
 * NoEffects answers for the effects, so that these add next to nothing to the times. The order in
 * which the three are created and initialised matters, because they refer to each other.
 */
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace Kaln.Bench;

/// <summary>The questions about the board that the computer player asks for every tile it considers.</summary>
public sealed class QueryBenchmark : IBenchmark
{
    private int _result;

    public string Name => "queries";

    public void Run(Meter meter)
    {
        var board = new TestBoard(13, 14);
        IEntity ann = board.AddPlayer(TeamId.Team1_Default), bob = board.AddPlayer(TeamId.Team2_DefaultEnemy);
        IEntity center = board.Tile(6, 6), far = board.Tile(9, 9);
        // One unit stands on a single tile and one on three, for the two kinds of movement search
        // below.
        IEntity unit = board.AddUnit(ann, center), large = board.AddUnit(ann, board.Tile(3, 3), board.Tile(3, 4), board.Tile(4, 4));
        // The enemies stand in column 8, on rows 0, 2, 4, 6 and 8, two columns away from the
        // center.
        for (int row = 0; row < 5; row++) board.AddUnit(bob, board.Tile(8, 2 * row));
        foreach (var walker in new[] { unit, large }) walker.GetComponent<MovementComponent>().Initialize(3);

        var configuration = new BattleConfiguration();
        var effects = new NoEffects();
        var pathfinders = new Pathfinders();
        // The query and the movement need each other, so the query is created first and learns of
        // the movement in Initialize. The pathfinders are likewise handed over before their Init.
        // Nothing may be asked until all three steps are done.
        var query = new BattleQuery(board.State, configuration);
        var movement = new MovementQuery(board.State, effects, pathfinders, new NullLogger(), query, configuration);
        // What is null here isn't available to the query, so a new measurement must not depend on
        // it.
        query.Initialize(movement, null!, effects, null!, null!, null!, configuration, null!, [], configuration.Victory, configuration.Turn);
        pathfinders.Init(new NullLogger(), query, effects, board.State, movement);

        meter.Measure("distance", count => { for (int i = 0; i < count; i++) _result += query.GetDistance(center, far); });
        meter.Measure("adjacent tiles", count => { for (int i = 0; i < count; i++) _result += query.GetAdjacentTiles(center).Count; });
        meter.Measure("tiles within 3", count => { for (int i = 0; i < count; i++) _result += query.GetSurroundingTiles(center, 3).Count; });
        meter.Measure("adjacent enemies", count => { for (int i = 0; i < count; i++) _result += query.GetAdjacentEnemies(center, unit).Count; });
        // The five enemies make sure that there is a nearest one; without any, null would end the
        // benchmark.
        meter.Measure("nearest enemy", count => { for (int i = 0; i < count; i++) _result += (int)query.GetNearestEnemy(unit)!.Id; });
        meter.Measure("line of sight", count => { for (int i = 0; i < count; i++) _result += movement.GetTilesObscuringTerrain(center, far, 2).Count; });
        meter.Measure("movable tiles", count => { for (int i = 0; i < count; i++) _result += movement.GetMovableTilesFor(unit).Count; });
        meter.Measure("movable positions, 3 tiles", count => { for (int i = 0; i < count; i++) _result += movement.GetMovablePositionsFor(large).Count; });
    }

    /// <summary>
    /// Answers as in a battle where no effect is active, so the rules run their usual course
    /// without finding one.
    /// </summary>
    private sealed class NoEffects : IEffectsQuery
    {
        public EffectWithTarget? GetEffectTargetingEntity(IEntity entity, EffectType effectType) => null;
        public bool IsEffectTarget(IEntity target, EffectType effectType, bool onlyActive = false) => false;
        public bool IsTargetOfOneOfEffects(IEntity target, ICollection<EffectType> effectTypes, bool onlyActive = false) => false;
        public bool IsOwnerOfOneOfEffects(IEntity entity, ICollection<EffectType> effectTypes, bool onlyActive = false) => false;
        /// <summary>
        /// The lists are new for each call, so they count among the measured bytes.
        /// </summary>
        public OrderedSet<EffectWithTarget> GetAllEffectsTargetingEntity(IEntity entity) => [];
        public List<EffectWithTarget> GetActiveEffectsWithTargets(IEntity? owner = null) => [];
        public List<EffectWithTarget> GetEffectsBySourceEntity(IEntity source) => [];
        /// <summary>
        /// There is no effect to return, so a measurement that gets here stops at once.
        /// </summary>
        public IEffect GetEffect(EffectType effectType) => throw new NotSupportedException();
    }
}
