global using KalnBattle.AI;

// The numbers of abilities, which nearly every ability and effect names.
global using Const = KalnBattle.AbilityConstantType;
global using Var = KalnBattle.AbilityVariableType;
