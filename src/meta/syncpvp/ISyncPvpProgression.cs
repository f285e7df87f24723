using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <param name="hasError">The server did not count the start.</param>
public delegate void SyncPvpBattleStarted(bool hasError);

/// <summary>What a faction brings into a match of a faction war.</summary>
public readonly record struct ExtraSummons(int Amount, IUnitModel Unit, TriggeredAbilityConfigId AbilityConfigId, StatefulAbilityConfiguration AbilityConfig);

/// <summary>Matches against players who are there.</summary>
public interface ISyncPvpProgression : IExplicitLeaderboardProgression
{
    // What may be brought

    int GetRequiredUnitAmount(SyncPvpRuleSet ruleSet);
    bool IsFactionWar();
    List<SyncPvpEventFactionDto>? GetAllowedFactions();
    ExtraSummons? GetFactionSummons(string factionId, UnitRarity rarityBid);

    /// <summary>That of the first unit.</summary>
    string? GetFactionId(List<IUnitModel> units);
    int GetExtraPointsForFaction(SyncPvpEventFactionDto allowedFaction);

    /// <summary>None outside faction wars.</summary>
    int GetExtraPointsForPartiallyOwnedFaction();

    /// <inheritdoc cref="GetExtraPointsForPartiallyOwnedFaction"/>
    int GetExtraPointsForFullyOwnedFaction();
    UnitRarity GetHighestRarityAllowed();

    /// <summary>The highest bid for which the player has enough heroes.</summary>
    UnitRarity GetHighestRarityEligible(SyncPvpRuleSet ruleSet);

    /// <summary>Below it a hero cannot fight at this rarity.</summary>
    int GetMinRank(UnitRarity rarity);
    List<IUnitModel> GetAvailableUnits(UnitRarity unitRarity, Predicate<IUnitModel>? filter = null);
    List<IUnitModel>? GetUnitsForFaction(string factionId, UnitRarity rarity);
    string[] GetBattleLineup();
    string? GetMachineOfWarBattleLineup();
    UnitRarity? GetPreviousRarityBid();
    void SetPreviousRarityBid(UnitRarity rarityBid);

    // The event and its settings

    bool IsSandboxActive();
    int GetDefaultTurnSeconds();
    int GetDefaultTimeBankSeconds();

    /// <summary>Seconds.</summary>
    long DelayBeforeShowingBattleEndScreen();
    bool TryGetVisibleLiveEvent(
        out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent);
    bool TryGetActiveLiveEvent(
        out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent);
    BattleSetConfigDto? GetBattleSetWaveForInfested(string boardId, UnitRarity rarityBid);

    /// <summary>Among the enemies that the event itself brings into the battles that may be played.</summary>
    bool HasEnemyMatchingFilter(SyncPvpEventModuleData syncPvpComponent, IUnitFilter enemyFilter);
    void StartCurrentLiveEventIfNecessary();
    IAbstractStaminaProgression? GetStaminaProgression();
    DraftConfigDto? GetDraftConfig();
    AbilitiesConfiguration? GetEnvironmentAbilitiesConfig();
    int GetAmountOfAllClaimableRewards();

    // A match

    TempBattleData LoadSyncPvpBattle();
    void StartSyncPvpBattle(
        TempBattleData battleData, List<IUnitModel> playerUnits, IUnitModel? machineOfWarUnit, string matchId, SyncPvpMatchType matchType, LiveEventId? liveEventId,
        SyncPvpBattleStarted? startBattleCallback);

    /// <summary>Gives back what the start has cost.</summary>
    void ReimbursePlayCost(LiveEventId? liveEventId, string matchId, SyncPvpMatchType syncPvpMatchType, int battleId);

    /// <returns>Completes with the server's answer.</returns>
    Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> CompleteSyncPvpBattle(
        BattleEnd end, string matchId, LiveEventId? liveEventId, SyncPvpMatchType matchType);

    /// <inheritdoc cref="CompleteSyncPvpBattle"/>
    Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> FailSyncPvpBattle(
        BattleEnd end, string matchId, LiveEventId? liveEventId, SyncPvpMatchType matchType, int score, bool isSurrender);

    /// <summary>Sends the recording of a match that went two ways.</summary>
    void MatchDiscrepancy(string matchId, List<string> playerIds, string replay);
    void TryHandleLingeringGames();

    // The time of the turns of a match

    void InitMatch(SyncPvpConfiguration syncPvpConfiguration);
    void StartTurnTimer(string userId, DateTime turnStartedAt);

    /// <param name="turnEndedAtMillis">Since 1970.</param>
    /// <returns>The turn that ended; none when none had begun.</returns>
    PlayerTurnState? StopTurnTimer(string userId, long turnEndedAtMillis);

    /// <returns>When a turn ended that took so long. Milliseconds since 1970.</returns>
    long GetLastTurnEndedAt(long millisSpent);

    /// <summary>The player on this device has no time left. Called again and again until the turn ends.</summary>
    Action? OnPlayerTimeout { get; set; }
    TimeBankData? GetTimeBankDataForUser(string userId);
    void UpdateTimeBankDatas(List<TimeBankData>? timeBankDatas);

    /// <summary>The match is over.</summary>
    void Finish();

    // Points and tokens

    int GetVictoryPointsToWin();
    int GetMaxPossiblePointsForWin(UnitRarity rarity);
    int GetMinPossiblePointsForDefeat();
    int GetMaxPossiblePointsForDefeat();
    bool HasUnclaimedRedemptionToken();
    bool IsAllowedToUseGemsToRefillRedemptionToken();
    bool IsAllowedToWatchAdToRefillRedemptionToken();
    Timestamp<Milliseconds, Server> TimestampAtWhichRefillByAdsBecomesAvailableAgain();
    Timestamp<Milliseconds, Server> TimestampAtWhichRefillByGemsBecomesAvailableAgain();
    int GetRedemptionGemCost();
    void RefillRedemptionTokenAfterWatchingAd();
    void RefillRedemptionTokenWithResources();
    int GetCurrentRedemptionPoolAmount();

    /// <summary>What a single match can win back of it.</summary>
    int GetMaxPossiblePointsForRedemption(UnitRarity rarity);
    void CheatSetRedemptionPool(int newValue);
    void CheatResetRedemptionTokenPurchaseTier();
    void CheatSetPoints(int points);
}
