namespace KalnBattle;

// Words for selections.
public partial class DSLFactory
{
    public TargetsSelector Entity(IEntity? entity) => new EntitySelector(_state, entity!);

    // Those that conditions need
    public TargetsSelector Units(ITargetsSelector entities, bool unique, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsOnTilesSelector(_state, entities, unique, selectionType);

    public TargetsSelector MainTileOfUnits(ITargetsSelector units) => new UnitsMainTilesSelector(units, _state);
    public TargetsSelector AdjacentTiles(ITargetsSelector origin) => new AdjacentTilesSelector(_state, _battleQuery, origin);

    /// <summary>The units around, without those of the origin.</summary>
    public TargetsSelector AdjacentUnits(ITargetsSelector origin, bool unique, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        Units(AdjacentTiles(origin), unique, selectionType) - origin;

    public TargetsSelector Enemies(
        ITargetsSelector of, ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsByTeamSelector(_state, of, entities, false, selectionType);

    public TargetsSelector Friends(
        ITargetsSelector of, ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsByTeamSelector(_state, of, entities, true, selectionType);

    public TargetsSelector MechanicalUnits(ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new MechanicalUnitsSelector(_state, entities, selectionType);

    public TargetsSelector NonSteppableOrObjectUnits(
        TargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        entities & UnitsWithoutTrait(entities, UnitTrait.Steppable, selectionType) & UnitsWithoutTrait(entities, UnitTrait.Object, selectionType);

    public TargetsSelector UnitsWithoutTrait(
        ITargetsSelector entities, UnitTrait trait, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsWithTraitSelector(_state, entities, trait, false, selectionType);

    /// <inheritdoc cref="PickRandomAmountSelector"/>
    public TargetsSelector PickRandomly(
        ITargetsSelector entities, IAmountFormula amount, bool allowDuplicates = false, int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false) =>
        new PickRandomAmountSelector(_state, entities, amount, _random, allowDuplicates, maxDuplicatesAllowed, includeTaunt);

    /// <inheritdoc cref="PickRandomAmountSelector"/>
    public TargetsSelector PickRandomly(ITargetsSelector entities, int amount, bool allowDuplicates, int maxDuplicatesAllowed, bool includeTaunt) =>
        new PickRandomAmountSelector(_state, entities, amount, _random, allowDuplicates, maxDuplicatesAllowed, includeTaunt);
}
