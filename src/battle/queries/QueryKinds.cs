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
}

public enum Corner { NorthWest = 0, NorthEast = 1, West = 2, East = 3, SouthWest = 4, SouthEast = 5 }

public enum DistanceType { Simple = 0, PathLength = 1 }
