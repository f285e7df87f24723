using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Tells the computer whether, where and on whom to use one active ability. For each unit it is asked in this order: the gates for the
/// unit and for all its positions; for each position the gate and <see cref="Evaluate"/>; and <see cref="ResetCaches"/> at the end.
/// </summary>
public interface IPlaybook
{
    /// <summary>Its uses are scored by what they would do, and so compare with those of other abilities.</summary>
    bool IsComparable { get; }

    /// <summary>Also serves casters without a tile, such as machines.</summary>
    bool CanHandleNullCasterTile { get; }

    void Init(JudgeServices services);

    /// <summary>May draw a random number.</summary>
    bool ShouldEvaluate(IEntity unit);

    /// <inheritdoc cref="ShouldEvaluate(IEntity)"/>
    bool ShouldEvaluate(IEntity unit, ICollection<UnitPosition> actionTiles);

    bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions);

    /// <summary>The uses from one position; none or an empty bucket when there are none.</summary>
    Bucket<UnitAction>? Evaluate(IEntity caster, UnitPosition casterPosition, UtilityDefinition? customUtility);

    /// <summary>Narrows the positions to which a unit with the ability may move. Never leave none.</summary>
    void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles);

    void ResetCaches();
}

/// <summary>
/// Tells the computer how much a passive ability adds to the worth of its owner's moves, attacks and repairs. The weights are those of
/// the utility that asks.
/// </summary>
public interface ITriggeredAbilityPlaybook
{
    void Init(JudgeServices services);

    /// <inheritdoc cref="IPlaybook.FilterMovementTiles"/>
    void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles);

    Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig);

    /// <summary>Must stand a case without a prediction, and a tile as target.</summary>
    Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig);

    /// <summary>For an ability of the one who repairs.</summary>
    Fix64 CalculateRepairUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig);

    /// <summary>For an ability of the one who is repaired.</summary>
    Fix64 CalculateRepairUtilityForTarget(UtilityAttackCase utilityCase, UtilityConfig utilityConfig);
}

/// <summary>The same for the ways of one particular unit.</summary>
public interface IUnitSpecificBehaviourPlaybook : ITriggeredAbilityPlaybook;
