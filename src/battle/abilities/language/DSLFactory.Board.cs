namespace KalnBattle;

// Methods that select tiles, and units by their position.
public partial class DSLFactory
{
    // Tiles of the board
    public TargetsSelector AllTiles() => _allTiles;

    /// <summary>All tiles that the entities stand on.</summary>
    public TargetsSelector Tiles(ITargetsSelector entities) => new TilesOfSelector(entities, _state);

    public TargetsSelector MainTileOfUnits(ITargetsSelector units) => new UnitsMainTilesSelector(units, _state);
    public TargetsSelector CenterTiles(ITargetsSelector entities) => new CenterTilesSelector(_state, _battleQuery, entities);
    public TargetsSelector EdgeTiles(ITargetsSelector entities) => new EdgeTilesSelector(_state, _battleQuery, entities);
    public TargetsSelector CornerTiles(ITargetsSelector entities) => new CornerTilesSelector(_state, _battleQuery, entities);
    public TargetsSelector TilesAtRow(ITargetsSelector tiles, IAmountFormula height) => new TilesAtRowSelector(tiles, _state, height);
    public TargetsSelector SpawnPointTilesOfPlayer(ITargetsSelector player) => new SpawnPointsTilesSelector(player, _state, _battleQuery);

    /// <summary>The first tile of each platform on which a boss can stand.</summary>
    public TargetsSelector MainTileFromBossPlatform() => new MainTileFromBossPlatformSelector(_state, _battleQuery);

    public TargetsSelector TilesWithEnemies(ITargetsSelector of) => Tiles(Enemies(of, _allAliveUnits));

    /// <summary>The tile farthest from all enemies of the unit.</summary>
    public TargetsSelector SafestTiles(ITargetsSelector tiles, ITargetsSelector unit) => new SafestTileSelector(_state, _battleQuery, tiles, unit);

    /// <param name="secondaryOrdering">The order of tiles at the same distance.</param>
    public TargetsSelector NearestFreeTilesAmount(
        ITargetsSelector origin, ITargetsSelector tiles, IAmountFormula amount, IComparer<IEntity>? secondaryOrdering = null) =>
        new NearestFreeTilesAmountSelector(_state, _battleQuery, origin, tiles, amount, secondaryOrdering);

    // Surrounding tiles and units. Tiles on which no unit can walk are left out.
    public TargetsSelector AdjacentTiles(ITargetsSelector origin) => new AdjacentTilesSelector(_state, _battleQuery, origin);

    /// <summary>The tiles next to both origins.</summary>
    public TargetsSelector AdjacentTilesIntersection(ITargetsSelector origin1, ITargetsSelector origin2) => AdjacentTiles(origin1) & AdjacentTiles(origin2);

    /// <summary>The units next to the origin, without those of the origin itself.</summary>
    public TargetsSelector AdjacentUnits(ITargetsSelector origin, bool unique, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        Units(AdjacentTiles(origin), unique, selectionType) - origin;

    public TargetsSelector AdjacentEnemies(ITargetsSelector unit, bool unique) => AdjacentEnemies(unit, unit, unique);

    /// <summary>The unit's enemies next to the tile.</summary>
    public TargetsSelector AdjacentEnemies(ITargetsSelector unit, ITargetsSelector unitTile, bool unique) => Enemies(unit, AdjacentUnits(unitTile, unique));

    public TargetsSelector AdjacentFriends(ITargetsSelector unit, bool unique, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        Friends(unit, AdjacentUnits(unit, unique, selectionType), selectionType);

    /// <summary>The unit's friends next to the tile.</summary>
    public TargetsSelector AdjacentFriends(ITargetsSelector unit, ITargetsSelector unitTile, bool unique) => Friends(unit, AdjacentUnits(unitTile, unique));

    public TargetsSelector SurroundingTiles(ITargetsSelector origin, bool includeCenter, int range = 1, bool onlyMovable = false) =>
        SurroundingTiles(origin, includeCenter, Direct(range), onlyMovable);

    /// <param name="onlyMovable">Whether only tiles count to which the unit of the origin could move.</param>
    public TargetsSelector SurroundingTiles(ITargetsSelector origin, bool includeCenter, IAmountFormula range, bool onlyMovable = false)
    {
        var tiles = new SurroundingTilesSelector(_state, _battleQuery, origin, range, onlyMovable);
        return includeCenter ? tiles : tiles - Tiles(origin);
    }

    public TargetsSelector SurroundingUnits(
        ITargetsSelector origin, int range, bool unique, bool includeCenter,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SurroundingUnits(origin, Direct(range), unique, includeCenter, unitSelectionType);

    public TargetsSelector SurroundingUnits(
        ITargetsSelector origin, IAmountFormula range, bool unique, bool includeCenter,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        unique
            ? new SurroundingUnitsSelector(_state, _battleQuery, origin, range, includeCenter, unitSelectionType)
            : Units(SurroundingTiles(origin, includeCenter, range), unique, unitSelectionType);

    public TargetsSelector SurroundingFriends(
        ITargetsSelector unit, int range, bool unique, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SurroundingFriends(unit, unit, range, unique, unitSelectionType);

    public TargetsSelector SurroundingFriends(
        ITargetsSelector unit, IAmountFormula range, bool unique, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        Friends(unit, SurroundingUnits(unit, range, unique, includeCenter: false, unitSelectionType), unitSelectionType);

    /// <summary>The unit's friends in range of the tile.</summary>
    public TargetsSelector SurroundingFriends(
        ITargetsSelector unit, ITargetsSelector unitTile, int range, bool unique,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        Friends(unit, SurroundingUnits(unitTile, range, unique, includeCenter: false, unitSelectionType), unitSelectionType);

    public TargetsSelector SurroundingEnemies(
        ITargetsSelector unit, int range, bool unique, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SurroundingEnemies(unit, unit, range, unique, unitSelectionType);

    public TargetsSelector SurroundingEnemies(
        ITargetsSelector unit, IAmountFormula range, bool unique, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SurroundingEnemies(unit, unit, range, unique, unitSelectionType);

    /// <summary>The unit's enemies in range of the tile.</summary>
    public TargetsSelector SurroundingEnemies(
        ITargetsSelector unit, ITargetsSelector unitTile, int range, bool unique,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SurroundingEnemies(unit, unitTile, Direct(range), unique, unitSelectionType);

    /// <summary>The unit's enemies in range of the tile.</summary>
    public TargetsSelector SurroundingEnemies(
        ITargetsSelector unit, ITargetsSelector unitTile, IAmountFormula range, bool unique,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        Enemies(unit, SurroundingUnits(unitTile, range, unique, includeCenter: false, unitSelectionType), unitSelectionType);

    public TargetsSelector UnitsAdjacentToWater(ITargetsSelector entities) =>
        new UnitsAdjacentToTileWithIdSelector(_state, _battleQuery, entities, "Water");

    /// <summary>The tiles at exactly this distance, walkable or not.</summary>
    public TargetsSelector TilesAtDistance(ITargetsSelector origin, IAmountFormula distance) =>
        new TilesAtDistanceSelector(distance, origin, _state, _battleQuery);

    public TargetsSelector NextTileClockwise(ITargetsSelector fromTile, ITargetsSelector aroundTile) =>
        new NextTileInCircleSelector(_state, _battleQuery, fromTile, aroundTile, RotationDirection.Clockwise);

    // Tiles for placing and moving units
    public TargetsSelector CanAddUnit(ITargetsSelector tiles) => CanAddUnit(tiles, False);

    /// <inheritdoc cref="CanAddUnitTileSelector"/>
    public TargetsSelector CanAddUnit(ITargetsSelector tiles, IAbilityTrigger isSteppable) => new CanAddUnitTileSelector(_state, tiles, isSteppable);

    public TargetsSelector FreeTilesOrAdjacentFreeTiles(ITargetsSelector tiles) => FreeTilesOrAdjacentFreeTiles(tiles, False);

    /// <summary>The free ones among the tiles or, when there are none, the free tiles around them.</summary>
    /// <param name="isSteppable">Whether the unit to place is steppable.</param>
    public TargetsSelector FreeTilesOrAdjacentFreeTiles(ITargetsSelector tiles, AbilityTrigger isSteppable) =>
        CanAddUnit(tiles, isSteppable).Otherwise(CanAddUnit(AdjacentTiles(tiles), isSteppable));

    public TargetsSelector RandomAdjacentFreeTile(ITargetsSelector origin, IAmountFormula amount) => PickRandomly(CanAddUnit(AdjacentTiles(origin)), amount);

    /// <summary>The free tiles nearest to the units. Equally near ones are in random order, with one draw for each free tile of the board.</summary>
    public TargetsSelector FreeTilesNearUnits(ITargetsSelector units, IAmountFormula amount) =>
        First(SortByFormula(Randomize(CanAddUnit(_allTiles)), MinDistance(ActiveTarget, units), ascending: true), amount);

    /// <inheritdoc cref="MovableTilesInRangeSelector"/>
    public TargetsSelector MovableTilesInRange(
        ITargetsSelector unitSelector, ITargetsSelector unitTileSelector, IAmountFormula? overrideRange = null, bool ignoreFlags = false,
        bool ignoreUnitsOnTiles = false) =>
        new MovableTilesInRangeSelector(_state, _battleQuery, unitSelector, unitTileSelector, overrideRange, ignoreFlags, ignoreUnitsOnTiles);

    /// <summary>The tiles that the unit would cover with its main tile there; empty when it does not fit.</summary>
    public TargetsSelector TilesForUnitAtTile(ITargetsSelector unit, ITargetsSelector targetTile) =>
        new TilesForUnitAtTileSelector(unit, targetTile, _state, _battleQuery);

    /// <summary>The free tiles next to the target that the caster can reach.</summary>
    public TargetsSelector TilesUnitCanMoveToChargeTarget(
        ITargetsSelector caster, ITargetsSelector casterTiles, ITargetsSelector target, IAmountFormula movementRange) =>
        CanAddUnit(AdjacentTiles(target)) & MovableTilesInRange(caster, casterTiles, movementRange);

    // Lines and directions
    /// <inheritdoc cref="TilesBehindInLineSelector"/>
    public TargetsSelector TilesBehindInLine(
        ITargetsSelector origin, ITargetsSelector direction, TilesBehindInLineSettings? settings = null, IAmountFormula? maxAmount = null) =>
        new TilesBehindInLineSelector(_state, _battleQuery, origin, direction, settings, maxAmount);

    /// <inheritdoc cref="TilesBehindInLineSelector"/>
    public TargetsSelector TilesBehindInLine(
        ITargetsSelector origin, IVectorFormula direction, TilesBehindInLineSettings? settings = null, IAmountFormula? maxAmount = null) =>
        new TilesBehindInLineSelector(_state, _battleQuery, origin, direction, settings, maxAmount);

    /// <param name="distance">The distance behind the origin; 0 for the first tile.</param>
    public TargetsSelector UnitBehindAtDistance(ITargetsSelector origin, ITargetsSelector direction, int distance, bool unique) =>
        Units(AtIndex(TilesBehindInLine(origin, direction), distance), unique);

    /// <summary>The target's friends next to it that are farther from the caster than the target.</summary>
    public TargetsSelector UnitsDirectlyBehind(ITargetsSelector casterTiles, ITargetsSelector target) =>
        Filter(
            Friends(target, AdjacentUnits(target, true)),
            AmountIsGreater(MinDistance(casterTiles, ActiveTarget), MinDistance(casterTiles, Tiles(target))));

    /// <summary>The tile straight behind the target.</summary>
    public TargetsSelector TileBehindTargetFromSourceDirection(ITargetsSelector target, ITargetsSelector source) =>
        new TileBehindTargetFromSourceDirectionSelector(_state, _battleQuery, target, source);

    /// <inheritdoc cref="TileBehindFilledSelector"/>
    public TargetsSelector TileBehindFilled(ITargetsSelector origin, ITargetsSelector target) =>
        new TileBehindFilledSelector(_state, _battleQuery, origin, target);

    /// <summary>The tiles next to the target that are farther from the origin than the target.</summary>
    /// <param name="direction">The target.</param>
    public TargetsSelector AllTilesBehind(ITargetsSelector origin, ITargetsSelector direction) =>
        new AllTilesBehindSelector(_state, _battleQuery, origin, direction);

    public TargetsSelector TileFromVector(ITargetsSelector startTile, IVectorFormula vectorFormula) =>
        new TileFromVectorSelector(_state, _battleQuery, startTile, vectorFormula);

    /// <inheritdoc cref="FilterByDirectionSelector"/>
    public TargetsSelector FilterByDirection(
        ITargetsSelector from, IVectorFormula fromDirection, ITargetsSelector targets, IAmountFormula thresholdDifference, bool filterAboveOut) =>
        new FilterByDirectionSelector(from, fromDirection, targets, thresholdDifference, filterAboveOut, _state);

    /// <inheritdoc cref="TilesInLineFromUnitSelector"/>
    /// <param name="unitTile">The unit's tile; null for its current one.</param>
    public TargetsSelector TilesInLineFromUnit(ITargetsSelector unit, ITargetsSelector target, ITargetsSelector? unitTile = null) =>
        new TilesInLineFromUnitSelector(unit, target, unitTile ?? unit, _state, _battleQuery);

    public TargetsSelector TilesInPath(SelectablePathDefinition pathDefinition) => new TilesInPathSelector(_state, _battleQuery, pathDefinition);

    // Shapes
    /// <summary>A diamond of tiles that begins with its near corner.</summary>
    public TargetsSelector TilesInDiamondShape(ITargetsSelector start, IVectorFormula direction, IAmountFormula sideLength) =>
        new TilesInDiamondShapeSelector(start, direction, sideLength, _battleQuery, _state);

    /// <summary>A triangle: the start and its two neighbours at a <see cref="Corner"/>.</summary>
    public TargetsSelector TilesInTriangleShape(ITargetsSelector start, IAmountFormula cornerDirection) =>
        new TilesInTriangleShapeSelector(start, cornerDirection, _battleQuery, _state);

    public TargetsSelector TilesInConeShapeForBossPlatform() => new TilesInConeShapeForBossPlatformSelector(_state, _battleQuery);

    public TargetsSelector TilesInConeShapeForBossWide(ITargetsSelector casterTiles, ITargetsSelector targetTile, int length) =>
        new TilesInConeShapeForBossWideSelector(_state, _battleQuery, casterTiles, targetTile, length);

    /// <inheritdoc cref="KalnBattle.VuzarAzevEzaduZadirEraRurezSelector"/>
    public TargetsSelector VuzarAzevEzaduZadirEraRurezSelector(ITargetsSelector cornerTiles, bool unoccupiedOnly, EffectType? withoutEffect = null) =>
        new VuzarAzevEzaduZadirEraRurezSelector(cornerTiles, _battleQuery, _state, unoccupiedOnly, _random, withoutEffect);

    // Tiles by type and content
    public TargetsSelector EmptyTiles(ITargetsSelector entities) => new EmptyTilesSelector(_state, entities);
    public TargetsSelector EmptyOrHasSteppableUnit(ITargetsSelector entities) => new EmptyOrHasSteppableUnitTilesSelector(_state, entities);
    public TargetsSelector Walkable(ITargetsSelector entities) => new WalkableTilesSelector(_state, entities, WalkableType.Walkable);
    public TargetsSelector Blocking(ITargetsSelector entities) => new WalkableTilesSelector(_state, entities, WalkableType.Blocking);
    public TargetsSelector Water(ITargetsSelector entities) => new WaterTilesSelector(_state, entities);
    public TargetsSelector TilesWithoutPowerUps(ITargetsSelector entities) => new TilesWithoutPowerUpsSelector(_state, entities);

    public TargetsSelector TilesWithTriggeredAbility(ITargetsSelector entities, TriggeredAbilityType triggeredAbilityType) =>
        new TilesWithTriggeredAbilitySelector(_state, entities, triggeredAbilityType);

    /// <inheritdoc cref="TilesAfterElevationChangeSelector"/>
    public TargetsSelector TilesAfterElevationChange(ITargetsSelector entities, int elevationChange) =>
        new TilesAfterElevationChangeSelector(_state, entities, elevationChange);

    public TargetsSelector TilesOnSameElevation(ITargetsSelector compareTile, ITargetsSelector filterTiles, int allowedDifference = 0) =>
        new TilesOnSameElevationSelector(_state, compareTile, filterTiles, allowedDifference);

    /// <inheritdoc cref="BlockingBridgesSelector"/>
    public TargetsSelector BlockingBridges(ITargetsSelector tiles) => new BlockingBridgesSelector(_state, tiles);

    // Tiles to attack from
    /// <summary>The tiles that are visible from any of the other tiles.</summary>
    public TargetsSelector UnobscuredTiles(ITargetsSelector fromAnyTiles, ITargetsSelector toTiles) =>
        new UnobscuredTilesSelector(_state, _entityServices.Movement, fromAnyTiles, toTiles);

    /// <inheritdoc cref="AttackTilesForTargetSelector"/>
    public TargetsSelector AttackTilesForTarget(ITargetsSelector tiles, ITargetsSelector target) =>
        new AttackTilesForTargetSelector(_state, _targetingQuery, _battleQuery, tiles, target);

    /// <inheritdoc cref="FilterTilesIfCanAttackTargetTileFromSelector"/>
    public TargetsSelector FilterTilesIfCanAttackTargetTileFrom(
        ITargetsSelector enemyOf, ITargetsSelector targetSelector, ITargetsSelector fromTileSelector) =>
        new FilterTilesIfCanAttackTargetTileFromSelector(_state, enemyOf, targetSelector, fromTileSelector, _battleQuery);

    /// <inheritdoc cref="TilesUnitCanAttackFromSelector"/>
    public TargetsSelector TilesUnitCanAttackFrom(ITargetsSelector tiles, ITargetsSelector enemyOf, string unitId, bool withMovement = false) =>
        new TilesUnitCanAttackFromSelector(_state, _battleQuery, tiles, enemyOf, unitId, withMovement);

    // Tiles stored by units
    public TargetsSelector TurnStartTile(ITargetsSelector unit) => new TurnStartTileSelector(_state, unit);
    public TargetsSelector PreviousTile(ITargetsSelector unit) => new PreviousTileSelector(_state, unit);

    /// <summary>The tile to which the unit is about to move.</summary>
    public TargetsSelector PendingMovingTile(ITargetsSelector unit) => new PendingMovingTileSelector(_state, unit);

    /// <summary>The unit's tile at the start of the current round.</summary>
    public TargetsSelector CurrentTurnStartTile(ITargetsSelector target) => new CurrentTurnStartTileSelector(_state, target);
}
