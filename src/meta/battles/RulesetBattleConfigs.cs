/*
 * Carries the board and spawn points of a match, with one class for each rule set. Code that knows
 * only the interface can place the match; what a rule set needs beyond that is found on its own
 * class.
 */
namespace KalnMeta;

/// <summary>Where a match is played, and what its rules need.</summary>
public interface IRulesetBattleConfig
{
    string BoardId { get; }
    int SpawnPointSetIndex { get; }
}

/// <summary>
/// Adds no data: the type itself tells which rules apply.
/// </summary>
public sealed class TerritoriesRulesetBattleConfig(string boardId, int spawnPointSetIndex) : IRulesetBattleConfig
{
    public string BoardId { get; } = boardId;
    public int SpawnPointSetIndex { get; } = spawnPointSetIndex;
}

public sealed class BoostsRulesetBattleConfig(string boardId, int spawnPointSetIndex) : IRulesetBattleConfig
{
    public string BoardId { get; } = boardId;
    public int SpawnPointSetIndex { get; } = spawnPointSetIndex;
}

/// <summary>
/// Has to be given its waves by the caller, as it makes none itself.
/// </summary>
public sealed class InfestedRulesetBattleConfig(string boardId, int spawnPointSetIndex, BattleSetConfigDto battleSetConfig) : IRulesetBattleConfig
{
    public string BoardId { get; } = boardId;
    public int SpawnPointSetIndex { get; } = spawnPointSetIndex;

    /// <summary>The waves of the two armies that come over the board.</summary>
    public BattleSetConfigDto BattleSetConfig { get; } = battleSetConfig;
}

/// <summary>
/// The properties can't be reassigned, but the lists are the caller's own, so later changes to them
/// show here.
/// </summary>
public sealed class DraftRulesetBattleConfig(string boardId, int spawnPointSetIndex, List<int> player1DraftTurns, List<int> player2DraftTurns) : IRulesetBattleConfig
{
    public string BoardId { get; } = boardId;
    public int SpawnPointSetIndex { get; } = spawnPointSetIndex;
    public List<int> Player1DraftTurns { get; } = player1DraftTurns;
    public List<int> Player2DraftTurns { get; } = player2DraftTurns;
}
