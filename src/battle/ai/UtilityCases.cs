namespace KalnBattle.AI;

public struct UtilityAttackCase;

public struct UtilityMovementCase;
