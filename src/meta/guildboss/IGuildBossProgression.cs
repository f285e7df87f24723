using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Is told when something changes. It asks the progression for the details.</summary>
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

    /// <param name="guildStateDto">The guild's new state; null fetches it.</param>
    void RefreshGuildState(GetGuildStateResponseDto? guildStateDto);
    void LoadInitialGuildState();
    void CacheGuild(DisplayableGuild displayableGuild);
    bool IsMemberOfCurrentGuild(string? userId);
}

/// <summary>The guild boss, which the members of a guild fight together for a season. The server owns the health of all encounters.</summary>
public interface IGuildBossProgression
{
    void AddGuildBossStateChangeListener(IGuildBossStateChangedListener listener);
    void RemoveGuildBossStateChangeListener(IGuildBossStateChangedListener listener);
    GuildBossLogicState GetCurrentState();
    bool IsCurrentSeasonRunning();
    bool IsAfterSeasonEnd();

    /// <summary>Whether the player has done damage recently.</summary>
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

    /// <summary>The rewards of all bosses in any season, also for players without a guild.</summary>
    IEnumerable<ChestId> GetAllBossRewards();
    GuildBossBattleEndPerformanceTextKeys GetBattleEndPerformanceTextKeys(int totalDamageDealtToBoss, int bossHealthAtEndOfBattle);
    GuildBossEncounterModel? GetCurrentBossEncounter();
    GuildBossTierModel? GetCurrentTier();
    CurrentGuildBossSetDto? GetCurrentGuildBossSet();
    List<IUnitModel> GetAllGuildBossNpcsAtMaxLevel();

    // Battles

    bool LoadBattleIsOnlineOnly();

    /// <summary>Spends a token and prepares a battle.</summary>
    void LoadBattle(EncounterIndex encounterIndex, Action<IStartBattleResult>? onFinish);
    bool WasLastLoadedBattleAcknowledgedByServer();
    void StartBattle(List<string> lineupUnitIds, int lineupIndex, TempBattleData battleData, EncounterIndex encounterIndex, string? machineOfWarUnitId);
    LootResult CompleteLocation(
        BattleEnd end, int damageDealt, int remainingBossHp, BattleOutcome battleOutcome, int roundsPlayed, int amountOfRoundsRemaining, bool wereMaxRoundsReached);
    GuildBossConfiguration? GetGuildBossBattleConfiguration(EncounterIndex encounterIndex);

    // Rewards

    /// <returns>Null when there is nothing to claim.</returns>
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

    /// <returns>The damage; 0 when no bomb could be used.</returns>
    int DealBombDamage(SetIndex setIndex, EncounterIndex encounterIndex);
    (int Min, int Max)? GetMinMaxBombDamage();
    IGuildBossBattleTokenProgression BattleTokens { get; }
    IGuildBossBattleTokenProgression BombTokens { get; }

    // For developers

    /// <summary>Deals damage like a bomb, without using one.</summary>
    void CheatDealDamage(int damageAmount, EncounterIndex encounterIndex);

    /// <summary>Defeats all bosses before the given one. This can't be undone.</summary>
    void CheatForwardToIndex(TierIndex tierIndex, SetIndex setIndex);

    // The season

    /// <summary>The start of the next season, or of the present one if that has not begun yet.</summary>
    Timestamp<Milliseconds, Server>? GetTimestampOfNextSeasonStart();
    Timestamp<Milliseconds, Server>? GetSeasonEndTimestamp();
    Timestamp<Milliseconds, Server>? GetSeasonToggleTimestamp();
    int? GetSeasonId();
    string? GetSeasonConfigId();

    /// <param name="callback">Gets the members' results for the set, and its boss; both are null when they are unknown.</param>
    void GetGuildBossSetData(TierIndex tierIndex, SetIndex setIndex, Action<List<GuildBossPlayerContributionSummary>?, string?> callback);

    /// <summary>The members who are in a battle now, without the player.</summary>
    IEnumerable<GuildBossFightingPlayerData> GetCurrentlyFightingPlayers(EncounterIndex encounterIndex);

    /// <summary>Asks the server for rewards that can be claimed.</summary>
    void FetchRewards();
    string? GetMetaTutorialId();
    List<PossibleReward> GetPossibleRewards();
    string? GetFeaturedHeroId();
    List<string> GetDeployableUnits(EncounterIndex encounterIndex);
    bool IsDeployableUnit(EncounterIndex encounterIndex, string unitId);
    string? GetBossFactionId();

    /// <summary>For how long after dealing damage the player counts as active.</summary>
    TimeSpan GetContributionThreshold();
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);

    /// <summary>The units of the current season.</summary>
    GuildBossUnitsGlobalConfig? GetGuildBossUnitsConfig();
    bool IsParagoth(string? unitId);
}
