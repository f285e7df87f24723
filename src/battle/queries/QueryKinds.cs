/*
 * Defines numbered choices for the battle's queries, such as the key that GetEffectConfig takes.
 * Every member carries an explicit value, so moving or inserting a line renumbers nothing.
 */
namespace KalnBattle;

public enum EffectConfigType
{
    pinnedDmgReductionPct = 0,
    pinnedMovementReduction = 1,
    StunnedDmgReductionPct = 2,
    StunnedMovement = 3,
    lumivexDmgBonusPct = 4,
    IceCritDmgBonusPct = 5,
    ContaminatedArmorReductionPct = 6,
    MachineVengeanceExtraPct = 7,

    // Modifiers of effects that only tests use. No configuration contains them.
    TestAdditionModifier = 8,
    TestMultiplyModifier = 9,
    TestMultiplyModifier2 = 10,
    TestCappedModifier = 11,
    TestCappedModifierMax = 12,
    TestCappedModifier2 = 13,
    TestCappedModifierMax2 = 14,
    TestAdditionDefenderModifier = 15,
    TestMultiplyDefenderModifier = 16,
    TestCappedDefenderModifier = 17,
    TestCappedDefenderModifierMax = 18,
}

/// <summary>
/// Opposite corners add up to 5, for example NorthEast (1) and SouthWest (4).
/// </summary>
public enum Corner { NorthWest = 0, NorthEast = 1, West = 2, East = 3, SouthWest = 4, SouthEast = 5 }

public enum DistanceType { Simple = 0, PathLength = 1 }
