namespace KalnMeta;

/// <summary>What guild wars ask of the player's guild.</summary>
public interface IGuildWarDelegate
{
    string? GetCurrentGuildId();
    void CacheGuild(DisplayableGuild displayableGuild);
}

/// <summary>
/// Seasons and rewards of guild wars. In a season phases of preparation and of war take turns; between them, and after the last war, guilds wait.
/// </summary>
public interface IGuildWarProgression
{
    // Rewards, the oldest first

    GuildWarEndOfWarRewardDto? GetNextClaimableEndOfWarReward();

    /// <summary>How the last war ended whose reward was taken. None where the player fought it for another guild.</summary>
    GuildWarEndOfWarRewardDto? GetLastWar();
    GuildWarEndOfSeasonRewardDto? GetNextClaimableEndOfSeasonReward();

    /// <returns>None when there was nothing to claim, or nothing in it.</returns>
    LootResult? ClaimEndOfWarReward(int season, int phase);

    /// <inheritdoc cref="ClaimEndOfWarReward"/>
    LootResult? ClaimEndOfSeasonReward(int season);

    /// <param name="onFinish">Gets the chest, or none when the guild's position is not known or worth nothing.</param>
    void GetEndOfSeasonRewardAtCurrentPosition(Action<string?, ChestId?> onFinish);

    // Time

    TimeSpan? GetTimeTilNextSeasonStart();
    TimeSpan? GetTimeTilSeasonEnd();
    TimeSpan GetSeasonTimePassed();
    int GetSeasonDurationInDays();
    GuildWarEligibilityDto GetGuildWarEligibilityConfig();

    /// <returns>Zero when the season has no more.</returns>
    TimeSpan GetTimeTilNextWarStart();

    /// <param name="onFinish">Gets neither data nor error without a guild.</param>
    void FetchSeasonLeaderboard(int season, Action<FetchResult<GetGuildWarLeaderboardResponseDataDto>> onFinish);
    GuildWarSeasonDto? GetCurrentSeasonConfig();
    GuildWarSeasonDto? GetPreviousSeasonConfig();
    bool IsWaitingForWarPhase(out TimeSpan? timeSpan);
    bool IsWaitingForPreparationPhase(out TimeSpan? timeSpan);
    bool IsWaitingForEndOfSeason(out TimeSpan? timeSpan);

    /// <summary>The guild's in this season, as last heard.</summary>
    int? CurrentLeaderboardPosition { get; }
    bool HasStatusAccordingToSchedule(GuildWarsStatus status);
    int? GetCurrentSeason();

    /// <summary>The last phase of this kind is under way.</summary>
    bool IsLastPhaseOfSeason(GuildWarsStatus status);
    TimeSpan? GetScheduledPhaseTimeLeft();
    List<GuildWarScheduleEntryDto> GetSchedule();

    /// <param name="onFinished">Gets none on an error.</param>
    void FetchActivityLogs(bool previousWar, Action<GetGuildWarActivityLogsResponseDto?> onFinished);
}
