/*
 * Defines enums that give each member an explicit number, so adding or moving a member leaves the
 * other numbers alone. AbilityConfiguration keeps one AttackRangeType, which starts as None, and
 * counts the remaining uses of a behaviour by TutorialAbilityBehaviour.
 */
namespace KalnBattle;

public enum AbilityLocaParamType
{
    extraDmg = 0,
    BondedUnit = 1,
    SourceUnit = 2,
    HpPct = 3,
    DefenseBonus = 4,
    dmgReduction = 5,
    dmgPctReduction = 6,
    dmgPctReduction_2 = 7,
    healthPct = 8,
    dmgPct = 9,
    extraHit = 10,
    dmgReductionPct = 11,
    extraDmgPct = 12,
    nrOfSummonsCurrent = 13,
    nrOfProjectilesCurrent = 14,
    rangeCurrent = 15,
    summonHpCurrent = 16,
    nrOfHitsCurrent = 17,
    chanceCurrent = 18,
    nrOfTilesCurrent = 19,
    nrOfKillsCurrent = 20,
    extraDmgCurrent = 21,
    dmgReductionCurrent = 22,
    nrOfAttacksCurrent = 23,
    extraHpCurrent = 24,
    healthPctCurrent = 25,
    hp = 26,
    extraDmgPctCurrent = 27,
}

public enum AttackRangeType { None = 0, Melee = 1, Ranged = 2, Normal = 3 }

public enum TutorialAbilityBehaviour { ForceRebuildingProtocols = 0 }
