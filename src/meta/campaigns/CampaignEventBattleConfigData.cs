using KalnBattle;

namespace KalnMeta;

/// <summary>A battle's place in a campaign event.</summary>
public readonly record struct CampaignEventBattleLocation(CampaignEventDifficultyMode DifficultyMode, int NodeIndex)
{
    public CampaignEventBattleLocation GetPrev() => this with { NodeIndex = NodeIndex - 1 };
    public CampaignEventBattleLocation GetNext() => this with { NodeIndex = NodeIndex + 1 };
    public override string ToString() => $"{DifficultyMode}_{NodeIndex}";
}

/// <summary>The stars that another battle of the same difficulty must have.</summary>
public record EventBattleUnlockCriteria(int BattleIndex, int Stars);

/// <summary>A battle of a campaign event, as it is configured.</summary>
public record CampaignEventBattleConfigData
{
    public CampaignEventBattleLocation Location { get; init; }
    /// <summary>The highest rarity of heroes that counts; borrowed heroes have it.</summary>
    public UnitRarity Rarity { get; init; }
    public CampaignBattleType CampaignBattleType { get; init; }
    public string? BattleId { get; init; }
    /// <summary>The battle's number as players see it.</summary>
    public string Number => BattleId?.TrimStart('0') ?? "";
    public string BoardId { get; init; } = null!;
    public int SpawnPointsSet { get; init; }
    public int Spawnpoints { get; init; }
    /// <summary>The enemies of each player.</summary>
    public List<List<string>> Enemies { get; init; } = [];
    public List<TeamId> PlayerTeams { get; init; } = [];
    public CampaignLevelLootConfigDto? Loot { get; init; }
    /// <summary>The number of turns within which a victory counts as fast.</summary>
    public int? LightningVictory { get; init; }
    public int DifficultyMultiplier { get; init; }
    public int StaminaCost { get; init; }
    /// <summary>How often the battle can be fought in a day.</summary>
    public int? MaxAttempts { get; init; }
    /// <summary>The conditions for the battle to open, all of which must hold.</summary>
    public List<EventBattleUnlockCriteria> UnlockCriteria { get; init; } = [];
    /// <summary>The boss's id without a level.</summary>
    public string? BossId { get; init; }
    /// <summary>The ids of tutorials, by the moment at which they begin.</summary>
    public Dictionary<string, string>? Tutorials { get; init; }
    public CampaignEventMasteryLootDto? MasteryLoot { get; init; }

    public static CampaignEventBattleConfigData FromDto(CampaignConfigDto campaignBattleConfigDto, CampaignEventDifficultyMode difficultyMode, CampaignNodeDto campaignNodeDto) => new()
    {
        Location = new(difficultyMode, campaignNodeDto.index), Rarity = campaignNodeDto.rarity, CampaignBattleType = campaignNodeDto.battleType,
        BattleId = campaignNodeDto.campaignBattleId, BoardId = campaignBattleConfigDto.boardId, SpawnPointsSet = campaignBattleConfigDto.spawnPointsSet,
        Spawnpoints = campaignBattleConfigDto.spawnpoints, Enemies = [.. campaignBattleConfigDto.units], PlayerTeams = campaignBattleConfigDto.playerTeams,
        Loot = campaignBattleConfigDto.loot, LightningVictory = campaignBattleConfigDto.lightningVictory,
        DifficultyMultiplier = campaignBattleConfigDto.difficultyMultiplier, StaminaCost = campaignBattleConfigDto.staminaCost,
        MaxAttempts = campaignBattleConfigDto.maxAttempts, BossId = campaignBattleConfigDto.boss, Tutorials = campaignBattleConfigDto.tutorials,
        UnlockCriteria = campaignNodeDto.unlockedBy?.ConvertAll(node => new EventBattleUnlockCriteria(node.index, node.stars)) ?? [], MasteryLoot = campaignNodeDto.loot,
    };

    /// <summary>The enemy sides of the battle. Free places are kept, the boss is left out.</summary>
    public IEnumerable<(TeamId Team, List<string?> Units)> GetPlayers() => Enemies.Select((_, i) => (GetTeamForPlayer(i), GetEnemies(i, true, true).ToList()));

    public TeamId GetTeamForPlayer(int playerIndex) => PlayerTeams[playerIndex];

    public IEnumerable<string?> GetEnemies(int playerIndex, bool allowNullEntries, bool excludeBoss) =>
        Enemies[playerIndex].Where(unit => (allowNullEntries || !string.IsNullOrWhiteSpace(unit)) && !(excludeBoss && IsBoss(unit)));

    /// <summary>The enemies of all players, without the boss.</summary>
    public IEnumerable<string?> GetAllEnemies(bool allowNullEntries, bool allowDoubleEntries)
    {
        IEnumerable<string?> all = Enumerable.Range(0, Enemies.Count).SelectMany(player => GetEnemies(player, allowNullEntries, excludeBoss: true));
        return allowDoubleEntries ? all : all.Distinct();
    }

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

/// <summary>How the player did in a battle of a campaign event.</summary>
public record CampaignEventBattleStateData
{
    public bool LightningVictoryAchieved { get; init; }
    public int Stars { get; init; }
    public Medal? Medal { get; init; }
    public bool IsUnlocked { get; init; }
    public int timesLost { get; init; }
    public int timesWon { get; init; }
}

/// <summary>A battle of a campaign event.</summary>
public record CampaignEventBattleData(LiveEventId LiveEventId, CampaignEventBattleConfigData Config)
{
    public required CampaignEventBattleStateData State { get; set; }
}
