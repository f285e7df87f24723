using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <param name="hasError">Whether the server has refused the start of the match.</param>
public delegate void SyncPvpBattleStarted(bool hasError);

/// <summary>The units that a faction adds to a match of a faction war.</summary>
public readonly record struct ExtraSummons(int Amount, IUnitModel Unit, TriggeredAbilityConfigId AbilityConfigId, StatefulAbilityConfiguration AbilityConfig);

/// <summary>Live matches against other players.</summary>
public interface ISyncPvpProgression : IExplicitLeaderboardProgression
{
    // Heroes and factions

    int GetRequiredUnitAmount(SyncPvpRuleSet ruleSet);
    bool IsFactionWar();
    List<SyncPvpEventFactionDto>? GetAllowedFactions();
    ExtraSummons? GetFactionSummons(string factionId, UnitRarity rarityBid);

    /// <summary>The faction of the first unit.</summary>
    string? GetFactionId(List<IUnitModel> units);
    int GetExtraPointsForFaction(SyncPvpEventFactionDto allowedFaction);

    /// <summary>0 outside faction wars.</summary>
    int GetExtraPointsForPartiallyOwnedFaction();

    /// <inheritdoc cref="GetExtraPointsForPartiallyOwnedFaction"/>
    int GetExtraPointsForFullyOwnedFaction();
    UnitRarity GetHighestRarityAllowed();

    /// <summary>The highest rarity bid for which the player has enough heroes.</summary>
    UnitRarity GetHighestRarityEligible(SyncPvpRuleSet ruleSet);

    /// <summary>The lowest rank with which a hero can fight at the rarity.</summary>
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

    /// <summary>The delay in seconds.</summary>
    long DelayBeforeShowingBattleEndScreen();
    bool TryGetVisibleLiveEvent(
        out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent);
    bool TryGetActiveLiveEvent(
        out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent);
    BattleSetConfigDto? GetBattleSetWaveForInfested(string boardId, UnitRarity rarityBid);

    /// <summary>Whether the filter matches an enemy that the event adds to matches that can be played.</summary>
    bool HasEnemyMatchingFilter(SyncPvpEventModuleData syncPvpComponent, IUnitFilter enemyFilter);
    void StartCurrentLiveEventIfNecessary();
    IAbstractStaminaProgression? GetStaminaProgression();
    DraftConfigDto? GetDraftConfig();
    AbilitiesConfiguration? GetEnvironmentAbilitiesConfig();
    int GetAmountOfAllClaimableRewards();

    // A match

    TempBattleData LoadSyncPvpBattle();

    /// <param name="opponentOnServer">The opponent's name if a server remembers how the match ends; null for matches that are decided at once.</param>
    void StartSyncPvpBattle(
        TempBattleData battleData, List<IUnitModel> playerUnits, IUnitModel? machineOfWarUnit, string matchId, SyncPvpMatchType matchType, LiveEventId? liveEventId,
        SyncPvpBattleStarted? startBattleCallback, string? opponentOnServer = null);

    /// <summary>Gives back the cost of a match that was started but does not count.</summary>
    void ReimbursePlayCost(LiveEventId? liveEventId, string matchId, SyncPvpMatchType syncPvpMatchType, int battleId);

    /// <returns>A task that completes with the server's answer.</returns>
    Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> CompleteSyncPvpBattle(
        BattleEnd end, string matchId, LiveEventId? liveEventId, SyncPvpMatchType matchType);

    /// <inheritdoc cref="CompleteSyncPvpBattle"/>
    Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> FailSyncPvpBattle(
        BattleEnd end, string matchId, LiveEventId? liveEventId, SyncPvpMatchType matchType, int score, bool isSurrender);

    // Matches whose end the player has not heard

    /// <summary>Called when the player leaves a match over a server without having heard its end.</summary>
    void LeaveUndecided(BattleEnd end, string matchId, int score);

    /// <summary>The matches that the player has left and whose end the server still has to tell.</summary>
    List<UndecidedMatch> GetUndecidedMatches();

    /// <summary>Completes, fails or repays a match that was left, as its end says.</summary>
    /// <returns>Completed with the server's answer, which may never come.</returns>
    Task Decide(UndecidedMatch match, bool hasWon, GameEndedReason reason);

    /// <summary>Takes the server's answer to the report of a match that was sent before the game was started again.</summary>
    /// <param name="answer">Null if the report was refused, or if the player's state contains already what the match has brought.</param>
    void HearLateAnswer(string? matchId, FinishLocationLeaderboardUpdatesResponseDto? answer);

    /// <summary>Sends the recording of a match in which the battles on the two devices differ.</summary>
    void MatchDiscrepancy(string matchId, List<string> playerIds, string replay);
    void TryHandleLingeringGames();

    // The time of the turns of a match

    /// <param name="clock">The clock of all times here.</param>
    void InitMatch(SyncPvpConfiguration syncPvpConfiguration, TurnClock clock);
    void StartTurnTimer(string userId, DateTime turnStartedAt);

    /// <param name="turnEndedAtMillis">In milliseconds since 1970.</param>
    /// <returns>The turn that has ended; null when none had begun.</returns>
    PlayerTurnState? StopTurnTimer(string userId, long turnEndedAtMillis);

    /// <returns>The start of the last turn plus the given duration, in milliseconds since 1970.</returns>
    long GetLastTurnEndedAt(long millisSpent);

    /// <summary>Called when the player on this device has no time left, again and again until the turn ends.</summary>
    Action? OnPlayerTimeout { get; set; }
    TimeBankData? GetTimeBankDataForUser(string userId);
    void UpdateTimeBankDatas(List<TimeBankData>? timeBankDatas);

    /// <summary>Called when the match is over.</summary>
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

    /// <summary>The most points of the redemption pool that a single match can win back.</summary>
    int GetMaxPossiblePointsForRedemption(UnitRarity rarity);
    void CheatSetRedemptionPool(int newValue);
    void CheatResetRedemptionTokenPurchaseTier();
    void CheatSetPoints(int points);
}
