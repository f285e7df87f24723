/*
 * Fixes the numbers of the board's directions, layouts, obstacles, path kinds and spawn points.
 */
namespace KalnBattle;

/// <summary>
/// Numbered clockwise in sixths of a turn, so opposite sides differ by three: North is 0 and South
/// is 3.
/// </summary>
public enum Edge { North = 0, North_East = 1, South_East = 2, South = 3, South_West = 4, North_West = 5 }

public enum RelativeDirection { Forward = 0, ForwardRight = 1, BackwardRight = 2, Backward = 3, BackwardLeft = 4, ForwardLeft = 5 }

public enum RotationDirection { Clockwise = 0, Anticlockwise = 1 }

public enum HexLayout { EvenQ = 0, OddQ = 1 }

public enum WalkableType { Walkable = 0, Blocking = 1, Hole = 2 }

public enum TileBlockingType { Enter = 0, EnterAndExit = 1 }

/// <summary>
/// Reasons combine as bits: Terrain with Unit gives 5.
/// </summary>
[Flags]
public enum BlockReason { None = 0, Terrain = 1, TerrainEnterAndExit = 2, Unit = 4 }

public enum PathfinderType
{
    Walk = 0,
    IgnoreTerrain = 1,
    Beeline = 2,
    Fly = 3,
    TeleportStrikeWalk = 4,
    TeleportStrikeFly = 5,
    FlarretsStrikeWalk = 6,
    FlarretsStrikeFly = 7,
    FearOfTheUnseenWalk = 8,
    FearOfTheUnseenFly = 9,
}

public enum SpawnPointType { Default = 0, BossSummonSpawn = 1, Special_1 = 7, Special_2 = 8, Special_3 = 9, WaveComplete = 10 }
