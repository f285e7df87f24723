using KalnBattle;

namespace KalnMeta;

/// <summary>A battle's place in a campaign event.</summary>
public readonly record struct CampaignEventBattleLocation(CampaignEventDifficultyMode DifficultyMode, int NodeIndex)
{
    public CampaignEventBattleLocation GetPrev() => this with { NodeIndex = NodeIndex - 1 };
    public CampaignEventBattleLocation GetNext() => this with { NodeIndex = NodeIndex + 1 };
    public override string ToString() => $"{DifficultyMode}_{NodeIndex}";
}

/// <summary>A battle of a campaign event, as it is configured.</summary>
public record CampaignEventBattleConfigData
{
    public CampaignEventBattleLocation Location { get; init; }
    public string BoardId { get; init; } = null!;
    public int SpawnPointsSet { get; init; }
    /// <summary>By player.</summary>
    public List<List<string>> Enemies { get; init; } = [];
    public List<TeamId> PlayerTeams { get; init; } = [];
    /// <summary>Without a level.</summary>
    public string? BossId { get; init; }

    public static CampaignEventBattleConfigData FromDto(CampaignConfigDto campaignBattleConfigDto, CampaignEventDifficultyMode difficultyMode, CampaignNodeDto campaignNodeDto) => new()
    {
        Location = new(difficultyMode, campaignNodeDto.index), BoardId = campaignBattleConfigDto.boardId, SpawnPointsSet = campaignBattleConfigDto.spawnPointsSet,
        Enemies = [.. campaignBattleConfigDto.units], PlayerTeams = campaignBattleConfigDto.playerTeams, BossId = campaignBattleConfigDto.boss,
    };

    /// <summary>Free places stay, the boss does not.</summary>
    public IEnumerable<(TeamId Team, List<string?> Units)> GetPlayers() => Enemies.Select((_, i) => (GetTeamForPlayer(i), GetEnemies(i, true, true).ToList()));

    public TeamId GetTeamForPlayer(int playerIndex) => PlayerTeams[playerIndex];

    public IEnumerable<string?> GetEnemies(int playerIndex, bool allowNullEntries, bool excludeBoss) =>
        Enemies[playerIndex].Where(unit => (allowNullEntries || !string.IsNullOrWhiteSpace(unit)) && !(excludeBoss && IsBoss(unit)));

    public (string Unit, TeamId Team)? GetBoss()
    {
        for (int i = 0; i < Enemies.Count; i++)
        {
            if (Enemies[i].Find(IsBoss) is { } unit) return (unit, GetTeamForPlayer(i));
        }
        return null;
    }

    private bool IsBoss(string? unit) => !string.IsNullOrEmpty(BossId) && UnitNamingConventions.GetUnitIdWithoutLevel(unit) == BossId;
}
