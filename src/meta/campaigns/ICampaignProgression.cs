using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>One campaign. Its battles count from 0.</summary>
public interface ICampaignProgression : ITutorialStatus
{
    CampaignType CampaignType { get; }
    string CampaignId { get; }
    GameMode GameMode { get; }

    /// <summary>Among those of its type.</summary>
    int CampaignIndex { get; }

    /// <summary>Newer battles, of the same campaign.</summary>
    void UpdateConfig(CampaignBattlesConfig config, GlobalValuesDTO globalValuesConfig);

    /// <summary>For a player who begins anew. The saved state is reset by itself.</summary>
    void Reset();

    /// <summary>The map shows so many battles at a time; the last of them is that of a boss.</summary>
    int LevelsPerPart { get; }
    int Parts { get; }
    int GetReachedPartIndex();

    /// <returns>None for a part that is not there.</returns>
    string? GetBossId(int part);

    /// <summary>The boss's.</summary>
    string? GetFactionId(int part);

    /// <summary>The list comes from the pool, and the caller gives it back.</summary>
    List<int> GetAllBossLocationIndices();
    bool AllowsDeploymentOfAnyFaction(HashSet<string> factionIds);

    /// <summary>In the first battle.</summary>
    bool HasEnemiesOfAnyFaction(HashSet<string> factionIds);

    /// <summary>It has no battle yet.</summary>
    bool IsLocked();
    int GetNumberOfLocations();

    /// <summary>From there on no battle opens, whatever else there is.</summary>
    int FIRST_LOCKED_LEVEL_FOR_PLAYERS { get; }

    /// <summary>The first battles, which introduce the game.</summary>
    int AMOUNT_OF_TUTORIAL_LEVELS { get; }
    int GetMaxConfiguredLocationIndex();

    /// <summary>The introduction to the game is not over.</summary>
    bool IsInCampaignTutorial();

    /// <summary>So many units of the player's can stand there.</summary>
    int GetSpawnPointsForLocation(int locationIndex);

    /// <param name="trigger">A moment of the battle.</param>
    /// <returns>Empty when there is none, or when it was shown.</returns>
    string GetTutorialToTrigger(int locationIndex, string trigger);

    /// <summary>Whether the player chooses who fights.</summary>
    bool IsDeploymentUnlocked(int locationIndex);

    /// <summary>A battle has to wait for the server.</summary>
    bool LoadBattleIsOnlineOnly();

    /// <summary>The one after the last that was reached.</summary>
    bool IsAtLocation(int locationIndex);

    int GetStarsOfLocation(int locationIndex);
    bool HasLightningVictory(int locationIndex);
    int GetTimesWon(int locationIndex);
    int GetTimesLost(int locationIndex);

    /// <summary>None once the screens after it have been seen.</summary>
    LastCampaignBattleDto? GetLastCampaignBattleData();
    void ResetLastCampaignBattleData();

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

    /// <summary>Pays for a battle and tells the server.</summary>
    /// <param name="onStartLocationCompleted">Hears whether it may begin.</param>
    /// <returns>To be handed back at its end. None when the player cannot pay or has not come so far.</returns>
    TempBattleData? StartLocation(int locationIndex, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted);

    /// <summary>Gives back what the start of a battle has cost that does not count.</summary>
    void TakeBackStart(int locationIndex);

    /// <summary>Is told to the server with the next start.</summary>
    void SetBattleSourceForNextBattle(StartBattleSource battleSource);

    /// <inheritdoc cref="SetBattleSourceForNextBattle"/>
    void SetWhereToFindSourceForNextBattle(WhereToFindSource whereToFindSource);

    /// <summary>Gives the loot of a battle that was won, opens the next one, and tells quests and the server.</summary>
    LootResult CompleteLocation(BattleEnd end, int locationIndex, int stars, bool hasLightningVictory, int difficultyIndex, int enemyPower);

    /// <summary>The first try may give something even so.</summary>
    /// <inheritdoc cref="CompleteLocation"/>
    LootResult FailLocation(BattleEnd end, int locationIndex, bool isSurrender);

    /// <summary>Gives what a battle gives each time, without a fight.</summary>
    /// <returns>Empty when the player cannot pay; none when he has not come so far.</returns>
    LootResult? RaidLocation(int locationIndex);

    /// <summary>The player has seen the battle that was opened last.</summary>
    void MarkAllPendingLocationsAsReached();
    List<PossibleReward> GetRewardsForLocation(int locationIndex);

    /// <summary>Without the stars that the player has.</summary>
    List<PossibleReward> PossibleRewardsLeftForLocation(int locationIndex);
    PossibleReward GetChanceRewardForLocation(int locationIndex);

    CampaignStarChestStateForPart GetCampaignStarChestStateForPart(int partIndex);
    int GetUnclaimedStarChestsAmount();
    bool AreAllStarChestsClaimedForPart(int partIndex);

    /// <returns>None when there is nothing to claim.</returns>
    LootResult? ClaimStarChestForPart(int partIndex);

    /// <summary>From 0 to 3.</summary>
    /// <param name="playerUnits">None measures the strongest heroes that are allowed.</param>
    int GetDifficultyIndex(int locationIndex, List<string>? playerUnits);
    int GetEnemyPower(int locationIndex);

    /// <summary>What a victory is worth to the event of a new hero.</summary>
    int CalculateHREScorePoints(
        int staminaCost, int enemyPower, int difficultyIndex, bool hasLightningVictory, int mainUnitsDeadOfPlayer, ScorePointConfig scorePointConfig);
    CampaignBattleInfo GetBattleInfo(int locationIndex);
    CampaignBattleRestrictions GetBattleRestrictions(int locationIndex);
    CampaignConfigDto? GetCampaignBattle(int locationIndex);
    List<CampaignConfigDto> GetCampaignBattles();

    /// <summary>The heroes whom a battle demands, and then those whose factions the campaign is for.</summary>
    /// <param name="locationIndex">None asks for the campaign.</param>
    List<CampaignUnit> GetDeployableUnits(int? locationIndex, bool onlyUnlocked);

    // What battles cost

    bool HasStaminaToPlayCampaignBattle(int locationIndex);
    bool HasTokensToPlayCampaignBattle(int locationIndex);
    bool HasTicketsToRaidBattle(int locationIndex);
    int GetTicketsCostToRaidLocation();

    /// <summary>Whether it was won so well that it need not be fought again.</summary>
    bool IsRaidEnabledForLocation(int locationIndex);

    /// <returns>None where attempts are not limited.</returns>
    ICampaignTokenProgression? GetTokenProgression(int locationIndex);
    void CheatResetTokens(int locationIndex);

    // How the campaign opens

    CampaignUnlockConditions? UnlockConditionsConfig { get; }

    /// <summary>What the shop offers while it is locked.</summary>
    OfferConfigId? GetUnlockOffer();

    /// <summary>It waits for the player to open it.</summary>
    bool HasPendingUnlock();

    /// <returns>False when it is open or not yet earned.</returns>
    bool UnlockCampaign();
    bool CHEAT_UnlockCampaign();

    /// <summary>A victory has opened another battle, which the player has not been shown.</summary>
    bool RecentlyUnlocked { get; }
    void SeenUnlock();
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
