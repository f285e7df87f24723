using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Scores something that the computer might do. One answer takes microseconds, except that about the next unit: the search is spread over
/// frames between the cases, and within them only there.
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

    /// <summary>The same, to be stepped to its end. The last step is the answer, 0 without one.</summary>
    IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit);

    /// <summary>Scales the sum that the utility is part of.</summary>
    Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase);
}

public interface IUtilitiesDatabase
{
    IUtility GetUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType);
    UtilityConfig GetUtilityConfig(UtilityType utilityType, UtilityConfigCollectionType utilityCollectionType);
}
