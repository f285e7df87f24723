namespace KalnBattle;

// Behaviours that make units act on their own, as they would for the computer player.

/// <summary>Makes units use an ability, one after the other.</summary>
public sealed class PerformAIAbilityUnitBehaviour : AbilityBehaviour
{
    private readonly ITargetsSelector _unit;
    private readonly ActiveAbilityType _abilityType;
    private readonly Func<IEntity, ActiveAbilityType>? _getAbilityType;
    private readonly bool _allowOnlyMove;
    private readonly IAmountFormula? _overrideMovement;
    private readonly ITargetsSelector? _utilityEntity;
    private readonly ITargetsSelector? _movementTiles;
    private readonly Func<(IEntity Unit, IEntity UtilityEntity), UtilityDefinition?>? _customUtility;

    /// <param name="allowOnlyMove">Whether a unit without a target may just move.</param>
    /// <param name="overrideMovement">The movement range; null for the unit's own.</param>
    /// <param name="utilityEntity">A further entity for the utility, besides the unit.</param>
    public PerformAIAbilityUnitBehaviour(
        ITargetsSelector unit, ActiveAbilityType abilityType, bool allowOnlyMove, IAmountFormula? overrideMovement, ITargetsSelector? utilityEntity,
        Func<(IEntity Unit, IEntity UtilityEntity), UtilityDefinition?>? customUtility)
        : this(unit, null, allowOnlyMove, overrideMovement, utilityEntity, customUtility) => _abilityType = abilityType;

    /// <inheritdoc cref="PerformAIAbilityUnitBehaviour(ITargetsSelector, ActiveAbilityType, bool, IAmountFormula, ITargetsSelector, Func{ValueTuple{IEntity, IEntity}, UtilityDefinition})"/>
    public PerformAIAbilityUnitBehaviour(
        ITargetsSelector unit, Func<IEntity, ActiveAbilityType>? getAbilityType, bool allowOnlyMove, IAmountFormula? overrideMovement,
        ITargetsSelector? utilityEntity, Func<(IEntity Unit, IEntity UtilityEntity), UtilityDefinition?>? customUtility)
    {
        _unit = unit;
        _getAbilityType = getAbilityType;
        _allowOnlyMove = allowOnlyMove;
        _overrideMovement = overrideMovement;
        _utilityEntity = utilityEntity;
        _customUtility = customUtility;
    }

    /// <param name="movementTiles">The tiles to which the units may move.</param>
    public PerformAIAbilityUnitBehaviour(ITargetsSelector unit, Func<IEntity, ActiveAbilityType> getAbilityType, ITargetsSelector movementTiles) =>
        (_unit, _getAbilityType, _movementTiles) = (unit, getAbilityType, movementTiles);

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var utilityEntity = _utilityEntity?.SelectFirst(entities);
        var movementTiles = _movementTiles?.SelectTiles(entities);
        foreach (var unit in _unit.SelectUniqueUnits(entities, UnitSelectionType.OnlyAlive))
        {
            var abilityType = _getAbilityType?.Invoke(unit) ?? _abilityType;
            var range = _overrideMovement?.Calculate(entities with { Actor = unit });
            if (movementTiles != null) processor.ComputerAbilityAction(unit, abilityType, movementTiles);
            else processor.ComputerAbilityAction(unit, abilityType, _allowOnlyMove, range, _customUtility?.Invoke((unit, utilityEntity!)));
        }
        return default;
    }
}

/// <summary>Makes units take the action of a whole turn, one after the other or as a group.</summary>
/// <param name="forced">Whether units that have acted already act as well.</param>
public sealed class PerformAIActionBehaviour(ITargetsSelector selector, bool actAsAGroup, bool forced) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var units = selector.SelectUniqueUnits(entities);
        if (!actAsAGroup) foreach (var unit in units) processor.ComputerAction(unit, forced);
        else if (units.Count > 0) processor.ComputerAction(units, forced);
        return default;
    }
}

/// <summary>Makes units move.</summary>
/// <param name="overrideUtility">The utility for the choice of the tile; null for the usual one.</param>
public sealed class PerformAIMovementBehaviour(ITargetsSelector unit, IAmountFormula range, UtilityDefinition? overrideUtility = null) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var steps = range.Calculate(entities);
        foreach (var mover in unit.SelectUniqueUnits(entities)) processor.ComputerMovementAction(mover, steps, overrideUtility);
        return default;
    }
}
