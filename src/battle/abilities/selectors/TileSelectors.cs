/*
 * Selects tiles by position, distance, role on the board or fitness for a unit, and units by the
 * tiles they are near. The selectors nest: each takes its input from an inner selector or from the
 * match state and the battle query, then filters, widens or sorts it. Those based on
 * CollectingSelector append to a list that the caller owns, while the others override Select and
 * return a list. Amounts such as ranges are formulas, calculated anew on each call, so a selector
 * can be kept and reused as the battle changes.
 */
using KalnCore;

namespace KalnBattle;

// Selectors of tiles, and of the units on them.

public sealed class TilesOfSelector(ITargetsSelector selector, IMatchState state) : CollectingSelector(state)
{
    /// <summary>
    /// The inner selector appends straight to the caller's list, so what is already in it stays in
    /// front.
    /// </summary>
    public override void Collect(List<IEntity> selected, in AbilityEntities entities) => selector.CollectTiles(selected, entities);
}

public sealed class AllTilesSelector(IMatchState state, bool onlyEmpty) : TargetsSelector(state)
{
    public override bool ReturnsOnlyTiles => true;
    public override bool ReturnsOnlyUnique => true;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var tiles = State.GetAllWith<TileComponent>();
        // FindAll builds a new list, whereas without the filter the list from the state is
        // returned as it came.
        return onlyEmpty ? tiles.FindAll(tile => tile.IsEmpty()) : tiles;
    }
}

/// <summary>The walkable tiles next to the origin, without the origin's own.</summary>
public sealed class AdjacentTilesSelector(IMatchState state, IBattleQuery query, ITargetsSelector sourceSelector) : CollectingSelector(state)
{
    public override bool ReturnsOnlyTiles => true;

    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        // The list is borrowed from a pool and goes back when the method ends, so nothing may keep
        // a reference to it.
        using var sources = ListPool<IEntity>.GetDisposable();
        sourceSelector.CollectTiles(sources, entities);
        var tiles = query.GetAdjacentTiles(sources);
        // Needed when there are several sources: of two neighbouring tiles A and B, each is
        // adjacent to the other, so both would otherwise be in the result.
        tiles.ExceptWith(sources);
        selected.AddRange(tiles);
    }
}

/// <summary>The walkable tiles in range, including the origin's own.</summary>
/// <param name="onlyMovable">Whether only tiles count to which the unit of the origin could move.</param>
public sealed class SurroundingTilesSelector(
    IMatchState state, IBattleQuery query, ITargetsSelector originSelector, IAmountFormula range, bool onlyMovable) : TargetsSelector(state)
{
    /// <summary>
    /// Wraps a fixed range in a formula, so that both constructors lead to the same calculation.
    /// </summary>
    public SurroundingTilesSelector(IMatchState state, IBattleQuery query, ITargetsSelector originSelector, int range, bool onlyMovable) : this(
        state, query, originSelector, new DirectAmount(range), onlyMovable) { }

    public override bool ReturnsOnlyTiles => true;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        // The origins go to the query as they are selected, without being turned into tiles first,
        // because onlyMovable depends on the unit of the origin.
        var origins = originSelector.Select(entities);
        int radius = range.Calculate(entities);
        // The areas of several origins can overlap; the set keeps a shared tile once, at the place
        // where it was first found.
        var tiles = new OrderedSet<IEntity>();
        foreach (var origin in origins) tiles.AddRange(query.GetSurroundingTiles(origin, radius, false, true, onlyMovable, true));
        return tiles;
    }
}

/// <summary>The units on the tiles around the origin, each once; also those on the origin's tiles if wanted. It is faster than selecting the tiles first.</summary>
public sealed class SurroundingUnitsSelector(
    IMatchState state, IBattleQuery query, ITargetsSelector originSelector, IAmountFormula range, bool includeCenter, UnitSelectionType selectionType)
    : CollectingSelector(state)
{
    public override void Collect(List<IEntity> selected, in AbilityEntities entities)
    {
        using var origin = ListPool<IEntity>.GetDisposable();
        originSelector.CollectTiles(origin, entities);
        // The query knows only the area, so the selection type is checked here for each unit
        // before it reaches the caller's list.
        foreach (var unit in query.GetSurroundingUnits(origin, range.Calculate(entities), includeCenter))
            if (unit.MatchesUnitSelectionType(selectionType, State))
                selected.Add(unit);
    }
}

/// <summary>The tiles at exactly the distance from the centre, walkable or not.</summary>
public sealed class TilesAtDistanceSelector(
    IAmountFormula distance, ITargetsSelector centerTileSelector, IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    /// <summary>
    /// Without a centre tile the result is empty, and the distance is not calculated at all.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        centerTileSelector.SelectTile(entities) is { } center ? query.GetTilesAtDistance(center, distance.Calculate(entities)) : [];
}

public sealed class TilesAtRowSelector(ITargetsSelector tiles, IMatchState state, IAmountFormula row) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        // Calculated once before filtering, so that every tile is compared with the same row.
        int wanted = row.Calculate(entities);
        return tiles.SelectTiles(entities).FindAll(tile => tile.GetCoordinates().Row == wanted);
    }
}

/// <summary>The tiles nearest to the centre of the selection.</summary>
public sealed class CenterTilesSelector(IMatchState state, IBattleQuery battleQuery, ITargetsSelector tiles) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => battleQuery.GetCenterTiles(tiles.SelectTiles(entities));
}

public sealed class CornerTilesSelector(IMatchState state, IBattleQuery battleQuery, ITargetsSelector selector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => selector.SelectTiles(entities).FindAll(battleQuery.IsCornerTile);
}

public sealed class EdgeTilesSelector(IMatchState state, IBattleQuery battleQuery, ITargetsSelector selector) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => selector.SelectTiles(entities).FindAll(battleQuery.IsEdgeTile);
}

public sealed class SpawnPointsTilesSelector(ITargetsSelector playerSelector, IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    /// <summary>
    /// Uses the first selected player only. Each spawn point gives one item in the order of the
    /// query, and the points are expected to lie on the board, as the tile found is not checked for
    /// null.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        playerSelector.SelectFirst(entities) is { } player
            ? query.GetSpawnPointsForPlayer(player).ConvertAll(point => query.GetTileAt(point.Column, point.Row)!)
            : [];
}

/// <summary>The first tile of each platform on which a boss can stand.</summary>
public sealed class MainTileFromBossPlatformSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    /// <summary>
    /// Relies on every platform having at least one tile, since index 0 of an empty one would
    /// throw.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) => query.GetBossPlatforms().ConvertAll(platform => platform[0]);
}

public sealed class UnitsMainTilesSelector(ITargetsSelector unitSelector, IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// Gives one tile per unit, however many the unit covers. Units without a main tile are left
    /// out, so the result can be shorter than the selection and its positions need not match.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var tiles = new List<IEntity>();
        foreach (var unit in unitSelector.SelectAllUnits(entities, UnitSelectionType.Any))
            if (unit.GetMainTile(State) is { } tile)
                tiles.Add(tile);
        return tiles;
    }
}

public sealed class UnitsOnTilesSelector(IMatchState state, ITargetsSelector tilesSelector, bool unique, UnitSelectionType selectionType)
    : CollectingSelector(state)
{
    public override void Collect(List<IEntity> selected, in AbilityEntities entities) =>
        tilesSelector.CollectUnits(selected, entities, selectionType, unique);
}

/// <summary>The units next to a tile with the id.</summary>
public sealed class UnitsAdjacentToTileWithIdSelector(IMatchState state, IBattleQuery query, ITargetsSelector sourceSelector, string tileId)
    : TargetsSelector(state)
{
    /// <summary>
    /// Filters the units and not the tiles, so a unit is not repeated for touching several tiles
    /// with the id.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) => sourceSelector.SelectAllUnits(entities).FindAll(IsNextToTile);

    private bool IsNextToTile(IEntity unit)
    {
        // Tiles that are not walkable must be included, or a unit beside an obstacle with the id
        // would be missed. The ids are compared without regard to case, and the first match ends
        // the search.
        foreach (var tile in query.GetAdjacentTiles(unit, onlyWalkableTiles: false))
            if (string.Equals(tile.GetComponent<EntityComponent>().Id, tileId, StringComparison.OrdinalIgnoreCase))
                return true;
        return false;
    }
}

/// <summary>The tiles that the unit would cover with its main tile there; empty when it does not fit.</summary>
public sealed class TilesForUnitAtTileSelector(
    ITargetsSelector unitSelector, ITargetsSelector targetTileSelector, IMatchState matchState, IBattleQuery battleQuery) : TargetsSelector(matchState)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        IEntity? unit = unitSelector.SelectUnit(entities), tile = targetTileSelector.SelectTile(entities);
        // Both the unit and the tile are required; if either is missing, the query is not asked.
        return unit != null && tile != null ? battleQuery.GetTilesValidForUnitAtTile(unit, tile) : [];
    }
}

/// <param name="unitTileSelector">The unit's tile; null for its current one.</param>
public sealed class MovableTilesInRangeSelector(
    IMatchState state, IBattleQuery battleQuery, ITargetsSelector unitSelector, ITargetsSelector unitTileSelector, IAmountFormula? overrideRange = null,
    bool ignoreFlags = false, bool ignoreUnitsOnTiles = false) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        if (unitSelector.SelectUnit(entities) is not { } unit) return [];
        // Without a tile selector the unit's current main tile is the start.
        var tile = unitTileSelector != null ? unitTileSelector.SelectTile(entities) : unit.GetMainTile(State);
        // A start that was asked for but not found gives no tiles. A missing current tile, by
        // contrast, is passed on to the query as null.
        if (tile == null && unitTileSelector != null) return [];
        // Without a formula OverrideRange stays null, which is not the same as a range of 0.
        var options = new MovementOptions { IgnoreUnitsOnTiles = ignoreUnitsOnTiles, OverrideRange = overrideRange?.Calculate(entities) };
        return battleQuery.GetMovableTilesFor(unit, tile, ignoreFlags, options);
    }
}

/// <summary>The free tiles nearest to the sources. The candidates are selected without the event's entities.</summary>
/// <param name="secondaryOrdering">The order of tiles at the same distance.</param>
public sealed class NearestFreeTilesAmountSelector(
    IMatchState state, IBattleQuery query, ITargetsSelector sourceSelector, ITargetsSelector tiles, IAmountFormula amount,
    IComparer<IEntity>? secondaryOrdering) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var sources = sourceSelector.SelectTiles(entities);
        var candidates = tiles.SelectTiles();
        // Like the candidates, the amount is calculated without the event's entities, so a formula
        // that needs them does not fit here; only the sources depend on the event.
        int count = amount.Calculate();
        // Only the free tiles are sorted, because on a crowded board there are few.
        var ordered = candidates
            .Where(tile => tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) && !tile.IsTileReserved()
                && !sources.Contains(tile))
            .OrderBy(tile => query.GetDistance(tile, sources));
        // The comparer only decides between tiles of equal distance. Without it they keep the
        // order of the candidates, because OrderBy is stable.
        if (secondaryOrdering != null) ordered = ordered.ThenBy(static tile => tile, secondaryOrdering);
        // The query runs only here. With distances 3, 1, 2 and a count of 2, the tiles at 1 and 2
        // are returned, in that order. A count above the number of free tiles gives all of them,
        // and 0 or less gives none.
        return [.. ordered.Take(count)];
    }
}

/// <summary>The tile whose nearest enemy is farthest away; among equal ones the last. Burning and marked tiles only count when there are no others. Nothing is selected without enemies.</summary>
public sealed class SafestTileSelector(IMatchState state, IBattleQuery battleQuery, ITargetsSelector tiles, ITargetsSelector unit) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        // The unit decides both whose enemies count and for whom the threats are judged, so
        // nothing can be chosen without it.
        if (unit.SelectFirst(entities) is not { } endangered) return [];
        var enemyTiles = new List<IEntity?>();
        foreach (var enemy in battleQuery.GetAllEnemiesOf(endangered.GetCurrentOwnerEntityId())) enemyTiles.Add(enemy.GetMainTile(State));

        if (enemyTiles.Count == 0) return [];

        IEntity? safest = null;
        // The lowest place that a tile can have, so the first tile always replaces it, even a
        // threatened one at distance 0.
        var best = (IsQuiet: false, Distance: 0);
        foreach (var tile in tiles.Select(entities))
        {
            // Stays at this value when no enemy has a main tile; then all distances are equal and
            // only the threats tell the tiles apart.
            int nearest = int.MaxValue;
            foreach (var enemyTile in enemyTiles)
                if (enemyTile != null)
                    nearest = Math.Min(nearest, battleQuery.GetDistance(tile, enemyTile));
            // Tuples compare their first item first, and false sorts before true, so being quiet
            // outweighs any distance: a quiet tile at 2 beats a threatened one at 6.
            var place = (IsQuiet: !Threats.IsWarnedOf(State, battleQuery, tile, endangered), Distance: nearest);
            // Only a worse place is skipped, so an equal one replaces the earlier choice. Of quiet
            // tiles at distances 2, 5 and 5, the third is taken.
            if (place.CompareTo(best) < 0) continue;
            (safest, best) = (tile, place);
        }
        return safest != null ? [safest] : [];
    }
}
