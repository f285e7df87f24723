using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Tells the computer whether, where and on which target a unit should use an active ability. The calls for a unit have this order: ShouldEvaluate for the
/// unit, and for all its positions; then ShouldEvaluate and <see cref="Evaluate"/> for each position; finally <see cref="ResetCaches"/>.
/// </summary>
public interface IPlaybook
{
    /// <summary>Whether the uses are scored by their predicted results, so that they can be compared with those of other abilities.</summary>
    bool IsComparable { get; }

    /// <summary>Whether the playbook also serves casters without a tile, such as machines.</summary>
    bool CanHandleNullCasterTile { get; }

    void Init(JudgeServices services);

    /// <summary>Whether the unit should consider the ability at all. The answer may draw a random number.</summary>
    bool ShouldEvaluate(IEntity unit);

    /// <inheritdoc cref="ShouldEvaluate(IEntity)"/>
    bool ShouldEvaluate(IEntity unit, ICollection<UnitPosition> actionTiles);

    bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions);

    /// <summary>The possible uses from one position; null or an empty bucket when there are none.</summary>
    Bucket<UnitAction>? Evaluate(IEntity caster, UnitPosition casterPosition, UtilityDefinition? customUtility);

    /// <summary>Narrows the positions to which a unit with the ability may move. At least one position has to remain.</summary>
    void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles);

    void ResetCaches();
}

/// <summary>Tells the computer how much a passive ability adds to the utility of its owner's moves, attacks and repairs. The weights come from the utility that asks.</summary>
public interface ITriggeredAbilityPlaybook
{
    void Init(JudgeServices services);

    /// <inheritdoc cref="IPlaybook.FilterMovementTiles"/>
    void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles);

    Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig);

    /// <summary>The utility that the ability adds to an attack. The case may lack a prediction, and its target may be a tile.</summary>
    Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig);

    /// <summary>The utility that an ability of the repairing unit adds.</summary>
    Fix64 CalculateRepairUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig);

    /// <summary>The utility that an ability of the repaired unit adds.</summary>
    Fix64 CalculateRepairUtilityForTarget(UtilityAttackCase utilityCase, UtilityConfig utilityConfig);
}

/// <summary>Tells how much the special behaviour of one kind of unit adds to the utility of its actions.</summary>
public interface IUnitSpecificBehaviourPlaybook : ITriggeredAbilityPlaybook;
