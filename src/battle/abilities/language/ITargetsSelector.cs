namespace KalnBattle;

/// <summary>
/// Selects entities, in an order. A returned list may belong to the selector, so callers must not change it. All methods except <see cref="Select"/> skip null entities, and replace a tile or a foot by the unit on it.
/// </summary>
public interface ITargetsSelector
{
    List<IEntity> Select(in AbilityEntities entities = default);

    /// <summary>Adds the selected entities to a list of the caller. Selectors call each other in this way, so that a combination of many does not need a list for each.</summary>
    void Collect(List<IEntity> selected, in AbilityEntities entities);

    IEntity? SelectFirst(in AbilityEntities entities = default);

    /// <summary>The number of entities, including repeated and null ones.</summary>
    int Count(in AbilityEntities entities = default);

    List<IEntity> SelectAllUnits(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);
    List<IEntity> SelectUniqueUnits(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <summary>The selected units and machines.</summary>
    List<IEntity> SelectAllActors(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <inheritdoc cref="SelectAllActors"/>
    List<IEntity> SelectUniqueActors(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <inheritdoc cref="Collect"/>
    void CollectUnits(List<IEntity> units, in AbilityEntities entities, UnitSelectionType selectionType, bool unique);

    /// <inheritdoc cref="Collect"/>
    void CollectActors(List<IEntity> actors, in AbilityEntities entities, UnitSelectionType selectionType, bool unique);

    IEntity? SelectUnit(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);
    IEntity? SelectActor(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);
    IEntity? SelectMachine(in AbilityEntities entities = default, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <summary>All tiles that the entities stand on.</summary>
    List<IEntity> SelectTiles(in AbilityEntities entities = default);

    /// <inheritdoc cref="SelectTiles"/>
    List<IEntity> SelectUniqueTiles(in AbilityEntities entities = default);

    /// <inheritdoc cref="Collect"/>
    void CollectTiles(List<IEntity> tiles, in AbilityEntities entities);

    IEntity? SelectTile(in AbilityEntities entities = default);

    /// <summary>The effects that the entities own.</summary>
    List<IEntity> SelectEffects(in AbilityEntities entities = default);

    bool ReturnsOnlyTiles { get; }
}
