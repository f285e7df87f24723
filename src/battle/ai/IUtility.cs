using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores something that the computer might do. The routines are to be stepped to their end; the last value counts.</summary>
public interface IUtility
{
    void Init(
        IMatchState state, IBattleQuery query, UtilityConfig config, DSLFactory dsl, IPathfinders pathfinders, IPseudoRNG random,
        PlaybookDatabase playbookDatabase);
    IEnumerator<Fix64> EvaluateAttackInSteps(UtilityAttackCase utilityAttackCase);
    IEnumerator<Fix64> EvaluateRepairInSteps(UtilityAttackCase utilityAttackCase);
    IEnumerator<Fix64> EvaluateMovementInSteps(UtilityMovementCase utilityMovementCase);
    IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit);
    Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase);
    Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase);
    Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase);
    Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase);
}

public interface IUtilitiesDatabase
{
    IUtility GetUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType);
    UtilityConfig GetUtilityConfig(UtilityType utilityType, UtilityConfigCollectionType utilityCollectionType);
}
