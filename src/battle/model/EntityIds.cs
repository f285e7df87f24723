namespace KalnBattle;

public enum EntityId { NO_ENTITY = 0 }

/// <summary>The place of a player in the match; it has no named members.</summary>
public enum PlayerId { }

public enum TeamId { Environment = 0, Team1_Default = 1, Team2_DefaultEnemy = 2, Team3 = 3 }

/// <summary>The dense index of a component class; it has no named members.</summary>
public enum ComponentId { }

public enum EntityType
{
    Tile = 0,
    Unit = 1,
    Match = 2,
    Effect = 3,
    Player = 4,
    UnitFoot = 5,
    Machine = 6,
    MachinePlatform = 7,
    EnvironmentAbility = 8,
}

public enum EntityPool
{
    AliveUnits = 0,
    DeadUnits = 1,
    PlayingEffects = 3,
    EffectsToSimulate = 4,
    Tiles = 5,
    AliveMachines = 6,
    MachinePlatforms = 7,
    AllUnits = 8,
    DestroyedMachines = 9,
}
