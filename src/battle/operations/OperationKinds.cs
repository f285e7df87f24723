/*
 * Names the modes and reasons that battle operations choose between, such as the direction of a
 * displacement or the scope of a heal. Each member has a written number, so reordering the names
 * leaves their values unchanged.
 */
namespace KalnBattle;

/// <summary>
/// Starts at 1, so an unset value of 0 matches none of the named policies.
/// </summary>
public enum InvalidTargetPolicy { Allow = 1, Skip = 2, Error = 3 }

/// <summary>
/// Has no member for 0 either, so a default value is not StartAbility.
/// </summary>
public enum ExecutionType { StartAbility = 1, ContinueAbility = 2 }

public enum UnitOverrideType { Hero = 0, NPC = 1, Summon = 2 }

public enum DisplaceDirection
{
    Pull = 0,
    Push = 1,
    PushFromBlacklist = 2,
    PushToPrioritizedTile = 3,
    AdjacentVector = 4,
    Direct = 5,
    Switch = 6,
    PullOnce = 7,
}

public enum DamageReason { Ability = 0, Knockback = 1, Steppable = 2 }

public enum DamageModifierSource { Elevation = 0, Class = 1, Effect = 2, RangedInMelee = 3, Sturdy = 4, Polearm = 5, Trench = 6 }

public enum RefreshEffectTrigger
{
    Forced = 0,
    Simulation = 1,
    Custom = 2,
    UnitStateChanged = 3,
    EffectsChanged = 4,
    UnitsChanged = 5,
    TurnChanged = 6,
    UnitPositionChanged = 7,
    MatchStart = 8,
}

public enum RefreshEffectType { Automatically = 0, ForceActivate = 1, ForceDeactivate = 2 }

public enum KillUnitStep { PreUnitRemove = 0, AfterUnitRemove = 1, AfterDeathTrigger = 2 }

public enum HealScope { Unit = 0, UnitMember = 1 }

public enum StatAddMode { FillUp = 0, Add = 1 }

public enum ChangeStatMode { Set = 0, FillUp = 1, Add = 2, Remove = 3, Modify = 4 }
