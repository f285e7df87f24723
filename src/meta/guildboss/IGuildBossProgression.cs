using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Hears of what changes. All details are asked of the progression.</summary>
public interface IGuildBossStateChangedListener
{
    void HandleOnGuildBossStateChanged();
    void HandleOnGuildBossHealthUpdated();
    void HandleOnEncountersChanged();
    void HandleOnGuildBossEncounterStarted();
    void HandleOnGuildBossEncounterCompleted();
    void HandleOnGuildBossEncounterKilled();
}

/// <summary>What the guild boss asks of the player's guild.</summary>
public interface IGuildBossDelegate
{
    string? GetCurrentGuildId();
    string? GetUserId();
    GuildMember? GetMember(string? userId);
    bool IsInGuild();

    /// <param name="guildStateDto">None fetches it.</param>
    void RefreshGuildState(GetGuildStateResponseDto? guildStateDto);
    void LoadInitialGuildState();
    void CacheGuild(DisplayableGuild displayableGuild);
    bool IsMemberOfCurrentGuild(string? userId);
}

/// <summary>The guild boss, against whom all members of a guild fight for a season. The server owns the health of all encounters.</summary>
public interface IGuildBossProgression
{
    void AddGuildBossStateChangeListener(IGuildBossStateChangedListener listener);
    void RemoveGuildBossStateChangeListener(IGuildBossStateChangedListener listener);
    GuildBossLogicState GetCurrentState();
    bool IsCurrentSeasonRunning();
    bool IsAfterSeasonEnd();

    /// <summary>The player did something not long ago.</summary>
    bool IsActivePlayer();
    Task<FetchResult<GetGuildSeasonLeaderboardResponseDto>> RequestSeasonLeaderboardAsync(bool forceRefresh);
    void UpdateCurrentStateAndBroadcastChanges();
    void UpdateGeneralGuildStateAndDontBroadcastChanges(GuildBossGameModeDto? guildBossGameModeDto);

    // The ladder

    List<GuildBossTierModel>? GetTiers();
    string? GetGuildBossUnitId(TierIndex tierIndex, SetIndex setIndex, string? seasonConfigId, EncounterIndex encounterIndex);
    string? GetGuildBossType(TierIndex tierIndex, SetIndex setIndex, string? seasonConfigId, EncounterIndex encounterIndex);
    List<GuildBossSeasonEndRewardConfigDto>? GetSeasonEndRewards(string? seasonConfigId);
    int GetSeasonEndingSoonNotificationOffsetInSeconds();
    ChestId? GetBossReward(TierIndex tierIndex, SetIndex setIndex);

    /// <summary>What bosses leave behind in any season, also for whoever is in no guild.</summary>
    IEnumerable<ChestId> GetAllBossRewards();
    GuildBossBattleEndPerformanceTextKeys GetBattleEndPerformanceTextKeys(int totalDamageDealtToBoss, int bossHealthAtEndOfBattle);
    GuildBossEncounterModel? GetCurrentBossEncounter();
    GuildBossTierModel? GetCurrentTier();
    CurrentGuildBossSetDto? GetCurrentGuildBossSet();
    List<IUnitModel> GetAllGuildBossNpcsAtMaxLevel();

    // Battles

    bool LoadBattleIsOnlineOnly();

    /// <summary>Spends a token.</summary>
    void LoadBattle(EncounterIndex encounterIndex, Action<IStartBattleResult>? onFinish);
    bool WasLastLoadedBattleAcknowledgedByServer();
    void StartBattle(List<string> lineupUnitIds, int lineupIndex, TempBattleData battleData, EncounterIndex encounterIndex, string? machineOfWarUnitId);
    LootResult CompleteLocation(
        BattleEnd end, int damageDealt, int remainingBossHp, BattleOutcome battleOutcome, int roundsPlayed, int amountOfRoundsRemaining, bool wereMaxRoundsReached);
    GuildBossConfiguration? GetGuildBossBattleConfiguration(EncounterIndex encounterIndex);

    // Rewards

    /// <returns>None when nothing waits.</returns>
    LootResult? ClaimBossReward();
    ChestId? GetLatestBossReward();

    /// <inheritdoc cref="ClaimBossReward"/>
    LootResult? ClaimSeasonReward();
    GuildSeasonRewardPlayerStateDto? GetSeasonEndReward();
    GuildBossRewardPlayerStateDto? GetPendingBossReward();

    // What the guild does. The times are milliseconds since 1970.

    void ApplyEncounterStartedEvent(GuildBossEventDto guildBossEventDto, string? eventTime);
    void ApplyEncounterCompletedEvent(GuildBossEventDto guildBossEventDto, string? eventTime);
    void ApplyEncounterKilledEvent(GuildBossEventDto guildBossEventDto, string? eventTime);

    // Bombs

    CanDealBombDamage CanDealBombDamage();
    CanStartBattle CanStartBattle();

    /// <returns>The damage; 0 when it was not possible.</returns>
    int DealBombDamage(SetIndex setIndex, EncounterIndex encounterIndex);
    (int Min, int Max)? GetMinMaxBombDamage();
    IGuildBossBattleTokenProgression BattleTokens { get; }
    IGuildBossBattleTokenProgression BombTokens { get; }

    // For developers

    /// <summary>As a bomb would, but without one.</summary>
    void CheatDealDamage(int damageAmount, EncounterIndex encounterIndex);

    /// <summary>All bosses before that one fall, one after the other. There is no way back.</summary>
    void CheatForwardToIndex(TierIndex tierIndex, SetIndex setIndex);

    // The season

    /// <summary>That of the season itself before it begins.</summary>
    Timestamp<Milliseconds, Server>? GetTimestampOfNextSeasonStart();
    Timestamp<Milliseconds, Server>? GetSeasonEndTimestamp();
    Timestamp<Milliseconds, Server>? GetSeasonToggleTimestamp();
    int? GetSeasonId();
    string? GetSeasonConfigId();

    /// <param name="callback">Gets what the members did to the set, and its boss; none and none when that is not known.</param>
    void GetGuildBossSetData(TierIndex tierIndex, SetIndex setIndex, Action<List<GuildBossPlayerContributionSummary>?, string?> callback);

    /// <summary>Without the player.</summary>
    IEnumerable<GuildBossFightingPlayerData> GetCurrentlyFightingPlayers(EncounterIndex encounterIndex);

    /// <summary>Asks the server for rewards that wait.</summary>
    void FetchRewards();
    string? GetMetaTutorialId();
    List<PossibleReward> GetPossibleRewards();
    string? GetFeaturedHeroId();
    List<string> GetDeployableUnits(EncounterIndex encounterIndex);
    bool IsDeployableUnit(EncounterIndex encounterIndex, string unitId);
    string? GetBossFactionId();

    /// <summary>How long an own deed makes the player count as active.</summary>
    TimeSpan GetContributionThreshold();
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);

    /// <summary>The units of the current season.</summary>
    GuildBossUnitsGlobalConfig? GetGuildBossUnitsConfig();
    bool IsParagoth(string? unitId);
}
