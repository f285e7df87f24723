namespace KalnBattle;

// Selectors of tiles by direction, shape and height. They select nothing when their starting point is missing.

/// <summary>The tiles next to the target that are farther from the source than the target.</summary>
public sealed class AllTilesBehindSelector(IMatchState state, IBattleQuery query, ITargetsSelector sourceSelector, ITargetsSelector targetSelector)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        IEntity? source = sourceSelector.SelectTile(entities), target = targetSelector.SelectTile(entities);
        return source != null && target != null ? query.GetAllTilesBehind(source, target) : [];
    }
}

/// <param name="untilBlocker">Whether the line ends before a tile that is not walkable, or whose elevation differs from that of the start by 2 or more.</param>
/// <param name="changePositionPerTile">Whether each tile's elevation is compared with that of the previous tile instead of the start.</param>
public sealed record TilesBehindInLineSettings(bool untilBlocker = false, bool changePositionPerTile = false);

/// <summary>The tiles from the start toward another tile and on behind it, without the start.</summary>
public sealed class TilesBehindInLineSelector : TargetsSelector
{
    private readonly IBattleQuery _query;
    private readonly ITargetsSelector _sourceTileSelector;
    private readonly ITargetsSelector? _directionTileSelector;
    private readonly IVectorFormula? _direction;
    private readonly TilesBehindInLineSettings _settings;
    private readonly IAmountFormula? _maxAmountFormula;

    public TilesBehindInLineSelector(
        IMatchState state, IBattleQuery query, ITargetsSelector sourceTileSelector, ITargetsSelector directionTileSelector,
        TilesBehindInLineSettings? settings = null, IAmountFormula? maxAmountFormula = null)
        : this(state, query, sourceTileSelector, settings, maxAmountFormula) => _directionTileSelector = directionTileSelector;

    public TilesBehindInLineSelector(
        IMatchState state, IBattleQuery query, ITargetsSelector sourceTileSelector, IVectorFormula direction, TilesBehindInLineSettings? settings = null,
        IAmountFormula? maxAmountFormula = null)
        : this(state, query, sourceTileSelector, settings, maxAmountFormula) => _direction = direction;

    private TilesBehindInLineSelector(
        IMatchState state, IBattleQuery query, ITargetsSelector sourceTileSelector, TilesBehindInLineSettings? settings, IAmountFormula? maxAmountFormula)
        : base(state)
    {
        _query = query;
        _sourceTileSelector = sourceTileSelector;
        _settings = settings ?? new();
        _maxAmountFormula = maxAmountFormula;
    }

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        if (_sourceTileSelector.SelectTile(entities) is not { } start) return [];
        var towards = _directionTileSelector != null ? _directionTileSelector.SelectTile(entities)
            : _direction?.Calculate(entities) is { } vector ? _query.GetTileInDirection(start, vector)
            : null;
        return towards != null
            ? _query.GetTilesBehind(start, towards, _settings.untilBlocker, _settings.changePositionPerTile, _maxAmountFormula?.Calculate(entities))
            : [];
    }
}

/// <summary>The tile straight behind the target.</summary>
public sealed class TileBehindTargetFromSourceDirectionSelector(
    IMatchState state, IBattleQuery query, ITargetsSelector targetTileSelector, ITargetsSelector sourceTileSelector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        IEntity? source = sourceTileSelector.SelectTile(entities), target = targetTileSelector.SelectTile(entities);
        return source != null && target != null ? query.GetTileBehindTargetFromSourceDirection(source, target) : [];
    }
}

/// <summary>The tile behind the target when it is in a straight line, otherwise the two tiles on either side of the line.</summary>
public sealed class TileBehindFilledSelector(IMatchState state, IBattleQuery query, ITargetsSelector originSelector, ITargetsSelector targetSelector)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        IEntity? origin = originSelector.SelectFirst(entities), target = targetSelector.SelectFirst(entities);
        return origin != null && target != null ? query.GetTilesBehindFilled(origin, target, checkElevation: true) : [];
    }
}

/// <summary>The tiles at the end of a vector, whatever lies between.</summary>
public sealed class TileFromVectorSelector(IMatchState state, IBattleQuery query, ITargetsSelector startTilesSelector, IVectorFormula vector)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var tiles = new List<IEntity>();
        if (vector.Calculate(entities) is not { } offset) return tiles;
        foreach (var start in startTilesSelector.SelectTiles(entities))
            if (query.GetTileInDirection(start, offset) is { } tile)
                tiles.Add(tile);
        return tiles;
    }
}

/// <summary>The targets whose direction differs from a given one by a number of degrees. Targets without a direction are left out.</summary>
/// <param name="filterAboveOut">Whether to keep the targets that differ by at most this number; otherwise those that differ by at least it.</param>
public sealed class FilterByDirectionSelector(
    ITargetsSelector fromSelector, IVectorFormula fromVectorFormula, ITargetsSelector targetsSelector, IAmountFormula maxDirection, bool filterAboveOut,
    IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var targets = targetsSelector.Select(entities);
        var kept = new List<IEntity>();
        if (fromSelector.SelectFirst(entities).GetMainTile(State) is not { } from || fromVectorFormula.Calculate(entities) is not { } vector) return kept;
        int threshold = maxDirection.Calculate(entities);
        foreach (var target in targets)
        {
            if (target.GetMainTile(State) is not { } tile || from.GetCoordinates().DirectionTo(tile.GetCoordinates()) is not { } edge) continue;
            int angle = edge.GetAngleTo(vector.Direction);
            if (filterAboveOut ? angle <= threshold : angle >= threshold) kept.Add(target);
        }
        return kept;
    }
}

/// <summary>The next tile in the circle around the centre for each tile, if the board has it.</summary>
public sealed class NextTileInCircleSelector(
    IMatchState state, IBattleQuery battleQuery, ITargetsSelector fromTile, ITargetsSelector aroundTile, RotationDirection direction) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var starts = fromTile.SelectTiles(entities);
        var next = new List<IEntity>();
        if (aroundTile.SelectTile(entities) is not { } center) return next;
        foreach (var start in starts)
            if (center.GetCoordinates().DirectionTo(start.GetCoordinates()) is { } edge &&
                battleQuery.GetTileInDirection(start, new(edge.Next(direction).Next(direction), 1)) is { } tile)
                next.Add(tile);
        return next;
    }
}

/// <summary>The tiles that a unit crosses on a straight path to the target, and those that it covers there.</summary>
public sealed class TilesInLineFromUnitSelector(
    ITargetsSelector unitSelector, ITargetsSelector targetsSelector, ITargetsSelector unitTileSelector, IMatchState state, IBattleQuery query)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        IEntity? unit = unitSelector.SelectUnit(entities), destination = targetsSelector.SelectTile(entities);
        var start = unitTileSelector.SelectTiles(entities);
        if (unit == null || destination == null || start.Count == 0) return [];
        var tiles = new List<IEntity>(query.GetTilesBetweenInLineFromUnit(new UnitPosition(start), destination));
        foreach (var tile in query.GetTilesValidForUnitAtTile(unit, destination))
            if (!tiles.Contains(tile))
                tiles.Add(tile);
        return tiles;
    }
}

/// <summary>A path over the board, described by the turn at each tile.</summary>
public readonly record struct SelectablePathDefinition(
    ITargetsSelector StartTile, IVectorFormula StartOrientation, IEnumerable<PathDefinitionNode> Nodes, bool IncludeStartTile);

public sealed class TilesInPathSelector(IMatchState state, IBattleQuery query, SelectablePathDefinition pathDefinition) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var start = pathDefinition.StartTile.SelectTile(entities);
        var orientation = pathDefinition.StartOrientation.Calculate(entities);
        return start != null && orientation != null
            ? query.GetTilesFromPath(new()
            {
                StartTile = start,
                StartOrientation = orientation.Value,
                Nodes = pathDefinition.Nodes,
                IncludeStartTile = pathDefinition.IncludeStartTile,
            })
            : [];
    }
}

/// <summary>A diamond of tiles that begins with its near corner.</summary>
public sealed class TilesInDiamondShapeSelector(
    ITargetsSelector start, IVectorFormula direction, IAmountFormula sideLength, IBattleQuery query, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var tile = start.SelectTile(entities);
        var vector = direction.Calculate(entities);
        int length = sideLength.Calculate(entities);
        return tile != null && vector != null ? query.GetTilesInDiamondShape(tile, vector.Value, length) : [];
    }
}

/// <summary>A triangle: the start and its two neighbours at a <see cref="Corner"/>.</summary>
public sealed class TilesInTriangleShapeSelector(ITargetsSelector start, IAmountFormula cornerDirection, IBattleQuery query, IMatchState state)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        start.SelectTile(entities) is { } tile ? query.GetTilesInTriangleShape(tile, (Corner)cornerDirection.Calculate(entities)) : [];
}

/// <summary>The cone in front of a boss's platform of three tiles, two rows deep.</summary>
public sealed class TilesInConeShapeForBossPlatformSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.CasterTiles is { Count: >= 3 } platform ? query.GetTilesInConeShape(platform[0], platform[1], platform[2], 2) : [];
}

/// <summary>A wide cone of tiles in front of a boss with three tiles. The target tile is at its back.</summary>
public sealed class TilesInConeShapeForBossWideSelector(
    IMatchState state, IBattleQuery query, ITargetsSelector bossTiles, ITargetsSelector targetTile, int length) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var boss = bossTiles.SelectTiles(entities);
        if (boss.Count != 3 || targetTile.SelectTile(entities) is not { } target) return [];
        if (boss.Find(tile => !tile.IsAdjacentTo(target)) is not { } main) return [];
        var edges = new List<IEntity>(query.GetAdjacentTiles(boss)).FindAll(tile => query.GetDistance(tile, target) >= 3);
        return edges.Count < 2 ? [] : query.GetTilesInConeShape(main, edges[0], edges[1], length + 1).FindAll(tile => !boss.Contains(tile));
    }
}

/// <summary>The tiles whose elevation exceeds that of the previous tile in the list by at least this number; for a negative number, those that lie lower by at least as much.</summary>
public sealed class TilesAfterElevationChangeSelector(IMatchState state, ITargetsSelector selector, int elevationChange) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var tiles = selector.SelectTiles(entities);
        var changed = new List<IEntity>();
        for (int i = 1; i < tiles.Count; i++)
        {
            int change = tiles[i].GetTileElevation() - tiles[i - 1].GetTileElevation();
            if (elevationChange > 0 && change >= elevationChange || elevationChange < 0 && change <= elevationChange) changed.Add(tiles[i]);
        }
        return changed;
    }
}

public sealed class TilesOnSameElevationSelector(IMatchState state, ITargetsSelector compareTile, ITargetsSelector tiles, int allowedDifference)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        compareTile.SelectTile(entities) is { } reference
            ? tiles.SelectTiles(entities).FindAll(tile => tile.GetElevationDifference(reference) <= allowedDifference)
            : [];
}

/// <summary>The tiles that can't be entered from the previous tile in the list.</summary>
public sealed class BlockingBridgesSelector(IMatchState state, ITargetsSelector tiles) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var chain = tiles.SelectTiles(entities);
        var broken = new List<IEntity>();
        for (int i = 1; i < chain.Count; i++)
            if (!chain[i].IsNeighbourOf(chain[i - 1]))
                broken.Add(chain[i]);
        return broken;
    }
}
