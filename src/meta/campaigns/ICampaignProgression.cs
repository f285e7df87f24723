using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The player's progress in one campaign. Battles are counted from 0.</summary>
public interface ICampaignProgression : ITutorialStatus
{
    CampaignType CampaignType { get; }
    string CampaignId { get; }
    GameMode GameMode { get; }

    /// <summary>The campaign's place among those of its type.</summary>
    int CampaignIndex { get; }

    /// <summary>Takes over newer battles of the same campaign.</summary>
    void UpdateConfig(CampaignBattlesConfig config, GlobalValuesDTO globalValuesConfig);

    /// <summary>Begins anew after the saved state was reset.</summary>
    void Reset();

    /// <summary>The number of battles on a page of the map, which is one part; the last of them is against a boss.</summary>
    int LevelsPerPart { get; }
    int Parts { get; }
    int GetReachedPartIndex();

    /// <returns>Null for a part that does not exist.</returns>
    string? GetBossId(int part);

    /// <summary>The faction of a part's boss.</summary>
    string? GetFactionId(int part);

    /// <summary>The list comes from a pool, and the caller has to give it back.</summary>
    List<int> GetAllBossLocationIndices();
    bool AllowsDeploymentOfAnyFaction(HashSet<string> factionIds);

    /// <summary>Whether one of the factions is among the enemies of the first battle.</summary>
    bool HasEnemiesOfAnyFaction(HashSet<string> factionIds);

    /// <summary>Whether the player has no battle in the campaign yet.</summary>
    bool IsLocked();
    int GetNumberOfLocations();

    /// <summary>The index from which on battles stay closed for players, even if the configuration has more.</summary>
    int FIRST_LOCKED_LEVEL_FOR_PLAYERS { get; }

    /// <summary>The number of battles at the beginning that introduce the game.</summary>
    int AMOUNT_OF_TUTORIAL_LEVELS { get; }
    int GetMaxConfiguredLocationIndex();

    /// <summary>Whether the player has not finished the battles that introduce the game.</summary>
    bool IsInCampaignTutorial();

    /// <summary>The number of units that the player can place in a battle.</summary>
    int GetSpawnPointsForLocation(int locationIndex);

    /// <param name="trigger">The name of a moment in the battle.</param>
    /// <returns>The id of the tutorial; empty when there is none or it was shown already.</returns>
    string GetTutorialToTrigger(int locationIndex, string trigger);

    /// <summary>Whether the player may choose the heroes who fight.</summary>
    bool IsDeploymentUnlocked(int locationIndex);

    /// <summary>Whether a battle can only begin after the server has answered.</summary>
    bool LoadBattleIsOnlineOnly();

    /// <summary>Whether this is the newest battle that the player has reached.</summary>
    bool IsAtLocation(int locationIndex);

    int GetStarsOfLocation(int locationIndex);
    bool HasLightningVictory(int locationIndex);
    int GetTimesWon(int locationIndex);
    int GetTimesLost(int locationIndex);

    /// <summary>The result of the last battle; null after the screens that tell of it were shown.</summary>
    LastCampaignBattleDto? GetLastCampaignBattleData();
    void ResetLastCampaignBattleData();

    /// <summary>Whether every battle has all stars, except for those that introduce the game.</summary>
    bool HasCompletedCampaign();

    /// <summary>Leaves out the battles that introduce the game, since they give everybody stars.</summary>
    int GetTotalAmountOfStarsClaimedExcludingTutorialLevels();

    /// <inheritdoc cref="GetTotalAmountOfStarsClaimedExcludingTutorialLevels"/>
    int GetMaxAmountOfStars();

    /// <summary>Whether the campaign is locked, open, finished (last battle won) or completed (all stars).</summary>
    CampaignLockedState GetCampaignLockedState();
    int GetLastLocationIndexReached(
        bool capToMaxLocationIndex = false, bool capToLockedLevelsForPlayers = false, bool ignoreIfLastLevelWasMarkedAsReachedByPlayer = false);
    bool IsLocationReached(int locationIndex);
    bool HasWonLocation(int locationIndex);

    /// <summary>Pays for a battle and tells the server.</summary>
    /// <param name="onStartLocationCompleted">Is told whether the battle may begin.</param>
    /// <returns>Data to be passed back when the battle ends. Null when the player can't pay or has not reached the battle.</returns>
    TempBattleData? StartLocation(int locationIndex, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted);

    /// <summary>Gives back the cost of a battle that was started but does not count.</summary>
    void TakeBackStart(int locationIndex);

    /// <summary>Notes from where the player comes. The server is told with the next battle that starts.</summary>
    void SetBattleSourceForNextBattle(StartBattleSource battleSource);

    /// <inheritdoc cref="SetBattleSourceForNextBattle"/>
    void SetWhereToFindSourceForNextBattle(WhereToFindSource whereToFindSource);

    /// <summary>Gives the loot of a battle that was won, opens the next one, and tells quests and the server.</summary>
    LootResult CompleteLocation(BattleEnd end, int locationIndex, int stars, bool hasLightningVictory, int difficultyIndex, int enemyPower);

    /// <summary>Ends a battle that was lost. The first attempt may give something all the same.</summary>
    /// <inheritdoc cref="CompleteLocation"/>
    LootResult FailLocation(BattleEnd end, int locationIndex, bool isSurrender);

    /// <summary>Raids a battle: gives its regular loot without a fight.</summary>
    /// <returns>Empty when the player can't pay; null when he has not reached the battle.</returns>
    LootResult? RaidLocation(int locationIndex);

    /// <summary>Notes that the player has seen the battle that was opened last.</summary>
    void MarkAllPendingLocationsAsReached();
    List<PossibleReward> GetRewardsForLocation(int locationIndex);

    /// <summary>The rewards of a battle without those for stars that the player already has.</summary>
    List<PossibleReward> PossibleRewardsLeftForLocation(int locationIndex);
    PossibleReward GetChanceRewardForLocation(int locationIndex);

    CampaignStarChestStateForPart GetCampaignStarChestStateForPart(int partIndex);
    int GetUnclaimedStarChestsAmount();
    bool AreAllStarChestsClaimedForPart(int partIndex);

    /// <returns>None when there is nothing to claim.</returns>
    LootResult? ClaimStarChestForPart(int partIndex);

    /// <summary>The difficulty from 0, easy, to 3.</summary>
    /// <param name="playerUnits">The heroes whose power is compared; null for the strongest that are allowed.</param>
    int GetDifficultyIndex(int locationIndex, List<string>? playerUnits);
    int GetEnemyPower(int locationIndex);

    /// <summary>The points that a victory gives for the event of a new hero.</summary>
    int CalculateHREScorePoints(
        int staminaCost, int enemyPower, int difficultyIndex, bool hasLightningVictory, int mainUnitsDeadOfPlayer, ScorePointConfig scorePointConfig);
    CampaignBattleInfo GetBattleInfo(int locationIndex);
    CampaignBattleRestrictions GetBattleRestrictions(int locationIndex);
    CampaignConfigDto? GetCampaignBattle(int locationIndex);
    List<CampaignConfigDto> GetCampaignBattles();

    /// <summary>The heroes whom a battle demands, followed by those of the factions for which the campaign is open.</summary>
    /// <param name="locationIndex">The battle; null to ask about the campaign in general.</param>
    List<CampaignUnit> GetDeployableUnits(int? locationIndex, bool onlyUnlocked);

    // What battles cost

    bool HasStaminaToPlayCampaignBattle(int locationIndex);
    bool HasTokensToPlayCampaignBattle(int locationIndex);
    bool HasTicketsToRaidBattle(int locationIndex);
    int GetTicketsCostToRaidLocation();

    /// <summary>Whether the battle was won well enough to be raided.</summary>
    bool IsRaidEnabledForLocation(int locationIndex);

    /// <returns>Null where attempts are not limited.</returns>
    ICampaignTokenProgression? GetTokenProgression(int locationIndex);
    void CheatResetTokens(int locationIndex);

    // How the campaign opens

    CampaignUnlockConditions? UnlockConditionsConfig { get; }

    /// <summary>The shop's offer that opens the campaign while it is locked.</summary>
    OfferConfigId? GetUnlockOffer();

    /// <summary>Whether the player has earned the campaign and not opened it yet.</summary>
    bool HasPendingUnlock();

    /// <returns>False when the campaign is already open or not yet earned.</returns>
    bool UnlockCampaign();
    bool CHEAT_UnlockCampaign();

    /// <summary>Whether a victory has opened a battle that the player has not been shown yet.</summary>
    bool RecentlyUnlocked { get; }
    void SeenUnlock();
}

/// <summary>A hero who may fight in a campaign.</summary>
public sealed class CampaignUnit
{
    public string Id = "";
    public bool Required, Unlocked;
}

/// <param name="IsFinished">Whether all chests of the part are claimed.</param>
public readonly record struct CampaignStarChestStateForPart(
    bool IsFinished, bool IsPendingClaim, int AmountClaimed, int AmountOfStars, List<CampaignStarChestPartConfigDto> StarsForPartConfig);
