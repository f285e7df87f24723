#nullable disable annotations // nothing found is null
namespace KalnBattle;

/// <summary>
/// Selects entities, in an order. Lists may be the selector's own: never change one that you did not build.
/// All but <see cref="Select"/> pass over absent entities, and take a tile or a foot for the unit on it.
/// </summary>
public interface ITargetsSelector
{
    List<IEntity> Select(in AbilityEntities entities = default);
    IEntity SelectFirst(in AbilityEntities entities = default);

    /// <summary>The number of entities, with repeated and absent ones.</summary>
    int Count(in AbilityEntities entities = default);

    List<IEntity> SelectAllUnits(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);
    List<IEntity> SelectUniqueUnits(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <summary>Units and machines.</summary>
    List<IEntity> SelectAllActors(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <inheritdoc cref="SelectAllActors"/>
    List<IEntity> SelectUniqueActors(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);

    IEntity SelectUnit(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);
    IEntity SelectActor(in AbilityEntities entities = default, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable);
    IEntity SelectMachine(in AbilityEntities entities = default, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable);

    /// <summary>All tiles that the entities stand on.</summary>
    List<IEntity> SelectTiles(in AbilityEntities entities = default);

    /// <inheritdoc cref="SelectTiles"/>
    List<IEntity> SelectUniqueTiles(in AbilityEntities entities = default);

    IEntity SelectTile(in AbilityEntities entities = default);

    /// <summary>The effects that the entities own.</summary>
    List<IEntity> SelectEffects(in AbilityEntities entities = default);

    bool ReturnsOnlyTiles { get; }
}
