global using KalnBattle.AI;

// Short names for the configured values of abilities, which nearly every ability and effect uses.
global using Const = KalnBattle.AbilityConstantType;
global using Var = KalnBattle.AbilityVariableType;
