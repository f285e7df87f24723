using KalnBattle;

namespace KalnMeta;

/// <summary>One campaign. Its battles count from 0.</summary>
public interface ICampaignProgression
{
    CampaignType CampaignType { get; }
    string CampaignId { get; }
    GameMode GameMode { get; }

    /// <summary>It has no battle yet.</summary>
    bool IsLocked();
    int GetNumberOfLocations();

    /// <summary>The one after the last that was reached.</summary>
    bool IsAtLocation(int locationIndex);
    int GetStarsOfLocation(int locationIndex);

    /// <summary>None once the screens after it have been seen.</summary>
    LastCampaignBattleDto? GetLastCampaignBattleData();

    /// <summary>Every battle but the introduction with all stars.</summary>
    bool HasCompletedCampaign();

    /// <summary>The introduction gives stars to everybody.</summary>
    int GetTotalAmountOfStarsClaimedExcludingTutorialLevels();

    /// <inheritdoc cref="GetTotalAmountOfStarsClaimedExcludingTutorialLevels"/>
    int GetMaxAmountOfStars();

    /// <summary>Finished with the last battle, completed with all stars.</summary>
    CampaignLockedState GetCampaignLockedState();
    int GetLastLocationIndexReached(
        bool capToMaxLocationIndex = false, bool capToLockedLevelsForPlayers = false, bool ignoreIfLastLevelWasMarkedAsReachedByPlayer = false);
    bool IsLocationReached(int locationIndex);
    bool HasWonLocation(int locationIndex);

    /// <summary>Gives the loot of a battle that was won, opens the next one, and tells quests and the server.</summary>
    /// <param name="unitsXp">What each hero gains.</param>
    /// <param name="lootMultiplier">Percent of gold on top.</param>
    LootResult CompleteLocation(
        TempBattleData battleData, int locationIndex, int turnsPlayed, int stars, bool hasLightningVictory, string? serializedReplay,
        List<BattleEndHealthDto> heroHealth, List<BattleEndHealthDto> enemyHealth, Dictionary<string, int> unitsXp, IBattleStatisticQuery battleStatisticQuery,
        int lootMultiplier, int difficultyIndex, int enemyPower);

    /// <summary>The first try may give something even so.</summary>
    /// <inheritdoc cref="CompleteLocation"/>
    LootResult FailLocation(
        TempBattleData battleData, bool isSurrender, int locationIndex, int turnsPlayed, string? serializedReplay, List<BattleEndHealthDto> heroHealth,
        List<BattleEndHealthDto> enemyHealth, Dictionary<string, int> unitsXp, int lootMultiplier, IBattleStatisticQuery battleStatisticQuery);

    /// <summary>The player has seen the battle that was opened last.</summary>
    void MarkAllPendingLocationsAsReached();
    List<PossibleReward> GetRewardsForLocation(int locationIndex);

    /// <summary>Without the stars that the player has.</summary>
    List<PossibleReward> PossibleRewardsLeftForLocation(int locationIndex);
    PossibleReward GetChanceRewardForLocation(int locationIndex);

    CampaignStarChestStateForPart GetCampaignStarChestStateForPart(int partIndex);
    int GetUnclaimedStarChestsAmount();

    /// <summary>From 0 to 3.</summary>
    /// <param name="playerUnits">None measures the strongest heroes that are allowed.</param>
    int GetDifficultyIndex(int locationIndex, List<string>? playerUnits);
    CampaignConfigDto? GetCampaignBattle(int locationIndex);
    List<CampaignConfigDto> GetCampaignBattles();

    /// <summary>The heroes whom a battle demands, and then those whose factions the campaign is for.</summary>
    /// <param name="locationIndex">None asks for the campaign.</param>
    List<CampaignUnit> GetDeployableUnits(int? locationIndex, bool onlyUnlocked);
}

/// <summary>A hero for a campaign.</summary>
public sealed class CampaignUnit
{
    public string Id = "";
    public bool Required, Unlocked;
}

/// <param name="IsFinished">All chests of the part are claimed.</param>
public readonly record struct CampaignStarChestStateForPart(
    bool IsFinished, bool IsPendingClaim, int AmountClaimed, int AmountOfStars, List<CampaignStarChestPartConfigDto> StarsForPartConfig);
