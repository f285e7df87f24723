/*
 * Defines when, and how often, effects such as CounterAttackEffect may act.
 */
namespace KalnBattle;

public enum ActivationFrequency { Automatic = 0, OncePerTurn = 1, OncePerRound = 2 }

public enum TurnsEnabled { Player = 0, Enemy = 1, Both = 2 }
