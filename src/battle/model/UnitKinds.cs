/*
 * Defines the enumerations by which battle code classifies units, their state and the ways to
 * select them, with explicit numbers that stay the same when members are reordered.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>
/// NONE is not 0, so a field that was not set reads as WAR.
/// </summary>
public enum UnitClass { WAR = 0, ROG = 1, MAG = 2, OBJ = 3, NONE = 4 }

/// <summary>
/// GetAffinityFromUnitId parses these names from unit ids, and faction ids are searched for them
/// with case respected, so renaming a member changes which ids match. An unset field reads as
/// Green.
/// </summary>
public enum UnitAffinity { Green = 0, Blue = 1, White = 2, Black = 3, Red = 4, None = 5 }

public enum UnitFaction
{
    Sarmanites = 0,
    Mirellan = 1,
    BelvoraOrdovar = 2,
    Nhorvane = 3,
    Vethrune = 4,
    Grukks = 5,
    Kelvardine = 6,
    Skorrani = 7,
    Sylvarin = 8,
    Vuo = 9,
    Umbrathi = 10,
    Azvarene = 11,
    Vharrids = 12,
    Hrossvinn = 13,
    Crevallon = 14,
    Vessikors = 15,
    HierantFerranthis = 16,
    Gorrumine = 17,
    Aurvane = 18,
}

public enum Rarity { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

[JsonConverter(typeof(DefaultEnumJsonParser), UnitRarity.Common)]
public enum UnitRarity { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

/// <summary>
/// The values are plain numbers and not bits: ArrivedAtFinalTile | ActiveAbilityUsed would be 3,
/// which is TurnFinished. No member has the number 7.
/// </summary>
public enum UnitFlag
{
    Moved = 0,
    ArrivedAtFinalTile = 1,
    ActiveAbilityUsed = 2,
    TurnFinished = 3,
    NoActionAvailable = 4,
    Automatic = 5,
    Dead = 6,
    Overkilled = 8,
    Fled = 9,
    PreventDeath = 10,
    PreventLoot = 11,
    Teleported = 12,
    PreventRevive = 13,
    Resurrected = 14,
    Downed = 15,
    DamagedMachine = 16,
    Untargetable = 17,
    DisableTriggers = 18,
    PreventOverkill = 19,
}

public enum UnitBonus { FirstAttackCritical = 0, FirstDefenseBlock = 1, ForceAbilityOnFirstTurn = 2 }

public enum UnitSpecificBehaviourType { Gavrusk = 0, Ostrevan = 1 }

public enum MachineOfWarPosition { None = 0, Top = 1, Bottom = 2 }

public enum SpawnSource
{
    Unknown = 0,
    InitialOperations = 1,
    Ability = 2,
    AfterTurn = 3,
    Drafting = 4,
    Deployment = 5,
    OceanWave = 6,
    Replace = 7,
}

public enum HealType { NonMechanical = 0, Mechanical = 1, Any = 2 }

/// <summary>
/// The values are bits, which UnitOrMachineFilter tests with a mask: UnitsAndMachines is 1 | 2 = 3
/// and passes both tests.
/// </summary>
public enum UnitFilterTarget { Unit = 1, Machine = 2, UnitsAndMachines = 3 }

public enum FilterOptions { None = 0, IncludeAttackerChildren = 1, IncludeAllUnitsAndMachinesOfPlayer = 2 }

/// <summary>
/// The last value combines the two before it: 1 | 2 = 3.
/// </summary>
public enum UnitSelectionType { Any = 0, OnlyAlive = 1, OnlyTargetable = 2, OnlyAliveAndTargetable = 3 }

public enum UnitTeamSelectionType { ByCurrentTeam = 0, ByOriginalTeam = 1 }

public enum UnitEffectType { Positive = 0, Negative = 1 }
