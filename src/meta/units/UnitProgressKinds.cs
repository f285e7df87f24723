/*
 * Names the outcomes of upgrade checks and the lock, reset and item choices of units, with fixed
 * numbers.
 */
namespace KalnMeta;

/// <summary>
/// CanAbilityBeUpgraded returns Used both for a locked ability and for one at its highest level.
/// </summary>
public enum OperationRequirements
{
    Invalid = 0,
    Ready = 1,
    Used = 2,
    MissingObject = 3,
    MissingResources = 4,
    MissingExtraRequirements = 5,
    MissingDependencies = 6,
    IsAtMaxRank = 7,
    MissingWeapon = 8,
    MissingShield = 9,
}

public enum ImprovementType { None = 0, NotEnoughResources = 1, MissingRequirements = 2, Available = 3 }

public enum UnitLockedType { Unlocked = 0, Locked = 1, ComingSoon = 2 }

public enum UnitResetError
{
    OutOfResources = 0,
    UnitNotOwned = 1,
    UnitCurrentlyPartOfHRE = 2,
    UnitCurrentlyPartOfLEG = 3,
}

public enum AutomaticItemLevel { None = 0, One = 1, MaxedOut = 2 }
