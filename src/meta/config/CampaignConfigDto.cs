using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

/// <summary>A campaign with its battles.</summary>
public class CampaignBattlesConfig
{
    public string id = null!;
    public int lastPlayableLevel;
    public List<CampaignConfigDto> battles = [];
    public List<List<CampaignStarChestPartConfigDto>> starChests = [];
    public CampaignUnlockConditions? unlockConditions;
    public OfferConfigId? unlockOffer;
}

/// <summary>The campaigns by type, in the order of the document.</summary>
public class CampaignsConfigDto : Dictionary<CampaignType, List<CampaignBattlesConfig>>
{
    /// <summary>All permanent campaigns: the first one of each type, then the second ones and so on, so that battles keep their numbers when a campaign is added.</summary>
    public IEnumerable<(CampaignType Type, CampaignBattlesConfig Campaign)> InOrder =>
        this.Where(type => type.Key != CampaignType.Event).OrderBy(type => type.Key).SelectMany(type => type.Value.Select((campaign, place) => (type.Key, campaign, place)))
            .OrderBy(it => it.place).Select(it => (it.Key, it.campaign));

    public IEnumerable<CampaignBattlesConfig> GetAll() => Values.SelectMany(campaigns => campaigns);
    public IEnumerable<CampaignConfigDto> GetAllBattles() => GetAll().SelectMany(campaign => campaign.battles);

    /// <exception cref="KeyNotFoundException">There are no campaigns of this type.</exception>
    public CampaignBattlesConfig? GetCampaign(CampaignType campaignType, string? campaignId) => this[campaignType].Find(campaign => campaign.id == campaignId);
}

public class CampaignUnlockConditions
{
    public CampaignUnitConditions? requiredUnits;
    public List<CompletedCampaignUnlockCondition> completedCampaigns = [];
}

public class CampaignUnitConditions
{
    public List<string> allowedFactions = [];
    public int minUnitsFromAllowedFactions;
    public List<string> unlockedUnitIds = [];
}

public class CompletedCampaignUnlockCondition
{
    public CampaignType campaignType;
    public string? campaignId;
}

public class CampaignStarChestPartConfigDto
{
    public int stars;
    public string chestId = null!;
}

/// <summary>A battle of a campaign.</summary>
public class CampaignConfigDto
{
    public int campaignId;
    public string? battleId;
    public string? funnelStepIdBattleStart;
    public string? funnelStepIdBattleEnd;
    public string? funnelStepIdBattleWon;
    public string boardId = null!;
    public int spawnPointsSet;
    public int spawnpoints;
    public int staminaCost;
    public int lightningVictory;
    public int? maxAttempts;
    /// <summary>The boss's id without a level.</summary>
    public string? boss;
    public string? AbilitiesToHide;
    /// <summary>The factor for the enemies' power when the difficulty is rated, in percent.</summary>
    public int difficultyMultiplier;
    /// <summary>The units of each player, one for each place. An id may end with ":" and a level; an empty text keeps the place free.</summary>
    public List<List<string>> units = null!;
    /// <summary>The team of each player.</summary>
    public List<TeamId> playerTeams = null!;
    public List<string>? requiredUnits;
    public CampaignLevelLootConfigDto? loot;
    public Dictionary<string, string>? tutorials;
    /// <summary>The older form of <see cref="questIds"/>.</summary>
    public string? questId;
    public List<string>? questIds;

    public List<string> GetQuestNameToStartOnFirstWin() => !HasQuestToStartOnFirstWin() ? [] : HasQuestIds() ? [.. questIds!] : [questId!];
    public bool HasQuestIds() => questIds?.Count > 0;
    public bool HasQuestId() => !string.IsNullOrEmpty(questId);
    public bool HasQuestToStartOnFirstWin() => HasQuestIds() || HasQuestId();

    public TeamId GetTeamForPlayer(int playerIndex) => playerTeams[playerIndex];

    /// <param name="allowNullEntries">Whether free places are returned as null.</param>
    public IEnumerable<string?> GetEnemies(int playerIndex, bool allowNullEntries, bool excludeBoss)
    {
        foreach (string? unit in units[playerIndex])
        {
            if (!allowNullEntries && string.IsNullOrWhiteSpace(unit)) continue;
            if (excludeBoss && unit != null && IsBoss(unit)) continue;
            yield return unit;
        }
    }

    /// <summary>The enemy sides of the battle. Free places are kept, the boss is left out.</summary>
    public IEnumerable<(TeamId Team, List<string?> Units)> GetPlayers()
    {
        for (int i = 0; i < (units?.Count ?? 0); i++) yield return (GetTeamForPlayer(i), [.. GetEnemies(i, true, true)]);
    }

    public IEnumerable<string> GetAllAllies(TeamId ofTeam) => GetUnits(team => team == ofTeam);
    public IEnumerable<string> GetAllEnemies(TeamId ofTeam) => GetUnits(team => team != ofTeam);

    public (string Unit, TeamId Team)? GetBoss()
    {
        if (string.IsNullOrEmpty(boss)) return null;
        for (int i = 0; i < (units?.Count ?? 0); i++)
        {
            if (units![i].Find(unit => unit != null && IsBoss(unit)) is { } unit) return (unit, GetTeamForPlayer(i));
        }
        return null;
    }

    public override string ToString() => $"campaignId: {campaignId}, battleId: {battleId}, boardId: {boardId}";

    private bool IsBoss(string unit) => !string.IsNullOrEmpty(boss) && UnitNamingConventions.GetUnitIdWithoutLevel(unit) == boss;

    private IEnumerable<string> GetUnits(Func<TeamId, bool> ofTeam)
    {
        for (int i = 0; i < (units?.Count ?? 0); i++)
        {
            if (!ofTeam(GetTeamForPlayer(i))) continue;
            foreach (string? unit in GetEnemies(i, false, true)) yield return unit!;
        }
    }
}

public class CampaignLevelLootConfigDto
{
    public List<string>? Base;
    public string? star1;
    public string? star2;
    public string? star3;
    public string? chanceOf;
    public string? rewardEvenIfLost;
}
