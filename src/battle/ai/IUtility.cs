using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Scores a possible action of the computer. Each answer takes microseconds, except the one about the next unit. The search is spread over frames, and pauses
/// between the cases; only the answer about the next unit can pause in its middle.
/// </summary>
public interface IUtility
{
    void Init(JudgeServices services, UtilityConfig config);
    Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase);

    /// <param name="utilityAttackCase">The case, which has a repair prediction.</param>
    Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase);

    Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase);

    /// <summary>How urgent it is that the unit acts next.</summary>
    Fix64 EvaluateUnit(IEntity unit);

    /// <summary>The same as EvaluateUnit, in steps. The last value is the answer; without any value it is 0.</summary>
    IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit);

    /// <summary>A factor for the sum that the utility is a part of; null when it does not change the sum.</summary>
    Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase);
}

public interface IUtilitiesDatabase
{
    IUtility GetUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType);
    UtilityConfig GetUtilityConfig(UtilityType utilityType, UtilityConfigCollectionType utilityCollectionType);
}
