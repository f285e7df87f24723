/*
 * Names the stats of a unit, the parts of a stat that can be read or changed, and the kinds of
 * configured unit adjustment; Stat pairs a StatType with a StatPart, and UnitModifier holds a
 * UnitModificationType.
 */
namespace KalnBattle;

public enum StatType
{
    Attack = 0,
    Movement = 1,
    Range = 2,
    Defense = 3,
    Armor = 4,
    Health = 5,
    Shield = 6,
    BlockChance = 7,
    BlockDamage = 8,
    CriticalChance = 9,
    CriticalDamage = 10,
    DamageType = 11,
    TurnsStarted = 12,
    PassiveAbilityLevel = 13,
    PassiveAbilityVariableMultiplierPercentage = 14,
    EvasionChance = 15,
    FixedArmor = 16,
    ExtraHits = 17,
    ActiveAbilityLevel = 18,
    ActiveAbilityVariableMultiplierPercentage = 19,
    NumberOfMembers = 20,
    ExtraPierceMelee = 21,
    ExtraPierceRanged = 22,
    ExtraHitsMelee = 23,
    ExtraRange = 24,
    ExtraMaxDamage = 25,
}

/// <summary>
/// The numbers are explicit, so moving a member within the list leaves its value unchanged.
/// </summary>
public enum StatPart
{
    Current = 0,
    CurrentPct = 1,
    Maximum = 2,
    Initial = 3,
    Missing = 4,
    Modification = 5,
    ResetModification = 6,
    Override = 7,
    RemoveOverride = 8,
    MultiplierModification = 9,
}

public enum UnitModificationType { Stat = 0, AbilityVariable = 1, AbilityConstant = 2, InitialSpawnAmountDecrease = 3 }
