namespace KalnMeta;

/// <summary>What guild wars ask of the player's guild.</summary>
public interface IGuildWarDelegate
{
    string? GetCurrentGuildId();
    void CacheGuild(DisplayableGuild displayableGuild);
}

/// <summary>The seasons and rewards of guild wars. In a season preparation and war take turns, with pauses between them and after the last war.</summary>
public interface IGuildWarProgression
{
    // Rewards, the oldest first

    GuildWarEndOfWarRewardDto? GetNextClaimableEndOfWarReward();

    /// <summary>The result of the last war whose reward was claimed; null when the player fought it for another guild.</summary>
    GuildWarEndOfWarRewardDto? GetLastWar();
    GuildWarEndOfSeasonRewardDto? GetNextClaimableEndOfSeasonReward();

    /// <returns>Null when there was nothing to claim or the chest was empty.</returns>
    LootResult? ClaimEndOfWarReward(int season, int phase);

    /// <inheritdoc cref="ClaimEndOfWarReward"/>
    LootResult? ClaimEndOfSeasonReward(int season);

    /// <param name="onFinish">Gets the chest; null when the guild's position is unknown or gives none.</param>
    void GetEndOfSeasonRewardAtCurrentPosition(Action<string?, ChestId?> onFinish);

    // Time

    TimeSpan? GetTimeTilNextSeasonStart();
    TimeSpan? GetTimeTilSeasonEnd();
    TimeSpan GetSeasonTimePassed();
    int GetSeasonDurationInDays();
    GuildWarEligibilityDto GetGuildWarEligibilityConfig();

    /// <returns>Zero when the season has no further war.</returns>
    TimeSpan GetTimeTilNextWarStart();

    /// <param name="onFinish">Gets the ranking or an error; neither without a guild.</param>
    void FetchSeasonLeaderboard(int season, Action<FetchResult<GetGuildWarLeaderboardResponseDataDto>> onFinish);
    GuildWarSeasonDto? GetCurrentSeasonConfig();
    GuildWarSeasonDto? GetPreviousSeasonConfig();
    bool IsWaitingForWarPhase(out TimeSpan? timeSpan);
    bool IsWaitingForPreparationPhase(out TimeSpan? timeSpan);
    bool IsWaitingForEndOfSeason(out TimeSpan? timeSpan);

    /// <summary>The guild's last known position in this season.</summary>
    int? CurrentLeaderboardPosition { get; }
    bool HasStatusAccordingToSchedule(GuildWarsStatus status);
    int? GetCurrentSeason();

    /// <summary>Whether the present phase is the last of its kind in the season.</summary>
    bool IsLastPhaseOfSeason(GuildWarsStatus status);
    TimeSpan? GetScheduledPhaseTimeLeft();
    List<GuildWarScheduleEntryDto> GetSchedule();

    /// <param name="onFinished">Gets null after an error.</param>
    void FetchActivityLogs(bool previousWar, Action<GetGuildWarActivityLogsResponseDto?> onFinished);
}
