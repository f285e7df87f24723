using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Scores something that the computer might do. One answer takes microseconds: the search is spread over frames between the
/// cases, not within them.
/// </summary>
public interface IUtility
{
    void Init(JudgeServices services, UtilityConfig config);
    Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase);

    /// <param name="utilityAttackCase">With a repair prediction.</param>
    Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase);

    Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase);

    /// <summary>How much the unit should be the next to act.</summary>
    Fix64 EvaluateUnit(IEntity unit);

    /// <summary>Scales the sum that the utility is part of.</summary>
    Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase);
}

public interface IUtilitiesDatabase
{
    IUtility GetUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType);
    UtilityConfig GetUtilityConfig(UtilityType utilityType, UtilityConfigCollectionType utilityCollectionType);
}
