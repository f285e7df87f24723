using KalnBattle;

namespace KalnClient;

/// <summary>A game mode, or the rules of a live match between two players.</summary>
public readonly struct GameModeOrRuleSet : IEquatable<GameModeOrRuleSet>
{
    /// <summary>The value of the first rules, far above those of all modes.</summary>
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

/// <summary>A board with one of its sets of starting places.</summary>
public sealed record BoardIdWithSpawnpointSet(string BoardId, int SpawnpointSet);

/// <summary>An entry in the list of boards.</summary>
/// <param name="Id">The text of the entry.</param>
/// <param name="CustomData">Further data that the battle needs.</param>
public sealed record SandboxBattleOption(string Id, BoardIdWithSpawnpointSet Board, object? CustomData = null)
{
    public SandboxBattleOption(string boardId, int spawnPointsSet) : this(new BoardIdWithSpawnpointSet(boardId, spawnPointsSet)) { }
    public SandboxBattleOption(BoardIdWithSpawnpointSet board) : this($"{board.BoardId}_{board.SpawnpointSet}", board) { }
    public SandboxBattleOption(string id, string boardId, int spawnPointsSet) : this(id, new BoardIdWithSpawnpointSet(boardId, spawnPointsSet)) { }
}
