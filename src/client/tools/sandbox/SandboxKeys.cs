using KalnBattle;

namespace KalnClient;

/// <summary>A game mode, or the rules of a match between two players who are both there.</summary>
public readonly struct GameModeOrRuleSet : IEquatable<GameModeOrRuleSet>
{
    /// <summary>Rules count from here, far behind all modes.</summary>
    public const int THRESHOLD = 0x3FFFFFFF;

    public readonly int Value;

    public GameModeOrRuleSet(GameMode? gameMode) => Value = (int)(gameMode ?? 0);
    public GameModeOrRuleSet(SyncPvpRuleSet? ruleSet) => Value = ruleSet is { } rules ? (int)rules + THRESHOLD : 0;

    public GameMode? GameMode => Value < THRESHOLD ? (GameMode)Value : null;
    public SyncPvpRuleSet? RuleSet => Value >= THRESHOLD ? (SyncPvpRuleSet)(Value - THRESHOLD) : null;

    public static implicit operator GameModeOrRuleSet(GameMode gameMode) => new(gameMode);
    public static implicit operator GameModeOrRuleSet(SyncPvpRuleSet ruleSet) => new(ruleSet);

    public bool Equals(GameModeOrRuleSet other) => Value == other.Value;
    public override bool Equals(object? obj) => obj switch
    {
        GameModeOrRuleSet other => Equals(other),
        GameMode gameMode => GameMode == gameMode,
        SyncPvpRuleSet ruleSet => RuleSet == ruleSet,
        _ => false,
    };
    public override int GetHashCode() => Value;
    public override string ToString() => GameMode?.ToString() ?? RuleSet?.ToString() ?? "None";
}

/// <summary>A board with one of its sets of places where units may stand.</summary>
public sealed record BoardIdWithSpawnpointSet(string BoardId, int SpawnpointSet);

/// <summary>A board to choose.</summary>
/// <param name="Id">Is shown.</param>
/// <param name="CustomData">What else the battle needs to know.</param>
public sealed record SandboxBattleOption(string Id, BoardIdWithSpawnpointSet Board, object? CustomData = null)
{
    public SandboxBattleOption(string boardId, int spawnPointsSet) : this(new BoardIdWithSpawnpointSet(boardId, spawnPointsSet)) { }
    public SandboxBattleOption(BoardIdWithSpawnpointSet board) : this($"{board.BoardId}_{board.SpawnpointSet}", board) { }
    public SandboxBattleOption(string id, string boardId, int spawnPointsSet) : this(id, new BoardIdWithSpawnpointSet(boardId, spawnPointsSet)) { }
}
