namespace KalnBattle;

// Steps in which units act on their own, as they would for the computer player.

/// <summary>Units use an ability, one after the other.</summary>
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

    /// <param name="allowOnlyMove">A unit that finds no target may just move.</param>
    /// <param name="overrideMovement">Replaces the unit's movement.</param>
    /// <param name="utilityEntity">What the utility is told beside the unit.</param>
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

    /// <param name="movementTiles">Where the units may go.</param>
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

/// <summary>Units take a whole turn's action, one after the other or as a group.</summary>
/// <param name="forced">Also those that have acted already.</param>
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

/// <summary>Units move.</summary>
/// <param name="overrideUtility">How they choose their tile, if not as usual.</param>
public sealed class PerformAIMovementBehaviour(ITargetsSelector unit, IAmountFormula range, UtilityDefinition? overrideUtility = null) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var steps = range.Calculate(entities);
        foreach (var mover in unit.SelectUniqueUnits(entities)) processor.ComputerMovementAction(mover, steps, overrideUtility);
        return default;
    }
}
