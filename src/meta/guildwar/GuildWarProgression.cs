/*
 * Answers questions about guild war seasons and phases, pays out war and season rewards, and
 * fetches leaderboards and logs. Seasons and schedule come from GuildWarProgressionData and are
 * compared with the server's time at each call, so no phase is stored here. The phase queries look
 * only at the current season and find nothing between seasons. Claims run through services.Claim,
 * which takes one step for the local change and one for the server request. Leaderboard answers
 * also update the remembered position and the guild cache.
 */
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IGuildWarProgression"/>
public sealed class GuildWarProgression(
    GuildWarProgressionData guildWarProgressionData, MetaServices services, IProductProgression productProgression, IResourceProgression resourceProgression,
    IGuildWarDelegate guildWarDelegate, IGuildProgression guildProgression) : IGuildWarProgression
{
    /// <summary>A power level that nobody reaches: without an answer of the server there are no wars.</summary>
    private const int MinPowerLevelWhileUnknown = 99;

    /// <summary>
    /// An entry exists exactly while a request for that guild and season is running, and holds the
    /// callbacks waiting for it.
    /// </summary>
    private readonly Dictionary<(string Guild, int Season), List<Action<FetchResult<GetGuildWarLeaderboardResponseDataDto>>>> _waitingForLeaderboard = [];
    /// <summary>
    /// Kept with its guild and season, because a position means nothing without them. A failed
    /// fetch leaves it as it was.
    /// </summary>
    private (string Guild, int Season, int Position)? _place;

    /// <summary>
    /// After a change of guild or season the stored position no longer matches and the result is
    /// null. A position from season 4 is not shown in season 5.
    /// </summary>
    public int? CurrentLeaderboardPosition => _place is var (guild, season, position) && guild == guildProgression.GetCurrentGuildId() && season == GetCurrentSeason() ? position : null;

    private DateTime Now => services.Time.GetServerTimeUtcAsDateTime();
    private long NowInMilliseconds => Now.ToMillisSince1970Long();

    // Rewards

    public GuildWarEndOfWarRewardDto? GetNextClaimableEndOfWarReward() => guildWarProgressionData.GetNextClaimableEndOfWarReward();
    /// <summary>
    /// Shows the last war only if it belongs to the player's present guild. A recorded guild id
    /// decides; without one the guild's name is compared.
    /// </summary>
    public GuildWarEndOfWarRewardDto? GetLastWar() => guildWarProgressionData.lastWar is { } war
        && (guildWarProgressionData.guildOfLastWar is { } guild ? guild == guildProgression.GetCurrentGuildId() : HasNameOfGuild(war)) ? war : null;

    /// <summary>
    /// Past names count too, so a renamed guild still recognises its war. Without a guild the
    /// result is false.
    /// </summary>
    private bool HasNameOfGuild(GuildWarEndOfWarRewardDto war) => guildProgression.GetCurrentGuildState()?.HasOrHadName(war.yourGuildName) == true;

    public GuildWarEndOfSeasonRewardDto? GetNextClaimableEndOfSeasonReward() => guildWarProgressionData.GetNextClaimableEndOfSeasonReward();

    public LootResult? ClaimEndOfWarReward(int season, int phase)
    {
        // An unknown or already removed reward ends here, before anything is changed or sent.
        if (guildWarProgressionData.GetClaimableEndOfWarReward(season, phase) is not { } reward) return null;
        return services.Claim(
            random =>
            {
                guildWarProgressionData.RemoveGuildWarEndOfWarReward(season, phase);
                // Records the guild's id only if the name in the reward fits it. Otherwise null is
                // stored, and GetLastWar goes back to comparing names.
                guildWarProgressionData.guildOfLastWar = HasNameOfGuild(reward) ? guildProgression.GetCurrentGuildId() : null;
                LootResult? loot = OpenChest(random, reward.rewardId);
                // Without currency the loot is that of the chest alone, and null if there is no
                // chest either.
                if (reward.guildWarCurrency <= 0) return loot;
                loot ??= LootResult.Empty();
                loot.Rewards.Add(new() { Reward = Reward.ForResource(ResourceType.guildWarCurrency, reward.guildWarCurrency), Source = LootSource.Base });
                // The entry added above only reports the currency in the loot; this call adds it
                // to the player's resources.
                resourceProgression.AddResourceLocally(ResourceType.guildWarCurrency, reward.guildWarCurrency);
                return loot;
            },
            (_, seed) => services.Server.ClaimGuildWarEndOfWarReward(season, phase, seed, services.QuestChanges.ClaimQuestChanges()));
    }

    public LootResult? ClaimEndOfSeasonReward(int season)
    {
        // A season has one reward to look up, so no phase is needed, and its loot comes from the
        // chest alone.
        if (guildWarProgressionData.GetClaimableEndOfSeasonReward(season) is not { } reward) return null;
        return services.Claim(
            random =>
            {
                guildWarProgressionData.RemoveGuildWarEndOfSeasonReward(season);
                return OpenChest(random, reward.rewardId);
            },
            (_, seed) => services.Server.ClaimGuildWarEndOfSeasonReward(season, seed, services.QuestChanges.ClaimQuestChanges()));
    }

    private LootResult? OpenChest(IRandomGenerator random, string? chestId) =>
        chestId != null ? productProgression.GetChestLootResult(random, new(chestId), LootSource.Chest) : null;

    public void GetEndOfSeasonRewardAtCurrentPosition(Action<string?, ChestId?> onFinish)
    {
        if (GetCurrentSeasonConfig() is not { } season)
        {
            onFinish(null, null);
            return;
        }
        FetchSeasonLeaderboard(season.season, result =>
        {
            // An error or a missing leaderboard gives null, which fails the comparison below, so
            // no tier is found.
            int? position = result.HasError() ? null : result.Data?.leaderboard?.guildPosition;
            // Both ends of a tier count: position 7 fits a tier from 5 to 10, since 5 <= 7 and 10
            // is not below 7. The negated form also lets a tier with a null maxPosition match, as
            // one without a lower end.
            var tier = season.endOfSeasonRewards?.Find(tier => position >= 0 && tier.position <= position && !(tier.maxPosition < position));
            if (tier != null) onFinish(productProgression.GetChestType(tier.chestId), tier.chestId);
            else onFinish(null, null);
        });
    }

    // Seasons

    /// <summary>The present season. For players it ends only when its results are out.</summary>
    public GuildWarSeasonDto? GetCurrentSeasonConfig()
    {
        long now = NowInMilliseconds;
        // The start belongs to the season and the end does not, so two seasons that meet at one
        // moment never both match.
        return guildWarProgressionData.Seasons?.Find(season => season.playerFacingSeasonStartDate <= now && now < season.seasonResultExpectedOn);
    }

    public GuildWarSeasonDto? GetPreviousSeasonConfig()
    {
        if (guildWarProgressionData.Seasons is not { } seasons) return null;
        long now = NowInMilliseconds;
        // Finds the season that follows the wanted one: the current season, or between seasons the
        // next to start. With three seasons and a time between the second and third, the index is
        // 2 and the second season is returned. Math.Min keeps the start index valid for an empty
        // list. The seasons must be in order of their start.
        int next = GetCurrentSeasonConfig() is { } current ? seasons.IndexOf(current) : seasons.FindIndex(Math.Min(1, seasons.Count), season => season.playerFacingSeasonStartDate >= now);
        return next > 0 ? seasons[next - 1] : null;
    }

    public int? GetCurrentSeason() => GetCurrentSeasonConfig()?.season;

    public TimeSpan? GetTimeTilNextSeasonStart()
    {
        long now = NowInMilliseconds;
        return guildWarProgressionData.Seasons?.Find(season => season.playerFacingSeasonStartDate >= now) is { } next ? Until(next.playerFacingSeasonStartDate) : null;
    }

    public TimeSpan? GetTimeTilSeasonEnd() => GetCurrentSeasonConfig() is { } season ? Until(season.seasonResultExpectedOn) : null;
    /// <summary>
    /// Until gives a negative span for a start in the past, so the sign is turned round.
    /// </summary>
    public TimeSpan GetSeasonTimePassed() => GetCurrentSeasonConfig() is { } season ? -Until(season.playerFacingSeasonStartDate) : TimeSpan.Zero;
    /// <summary>
    /// Days drops the remainder: 27 days and 23 hours count as 27.
    /// </summary>
    public int GetSeasonDurationInDays() =>
        GetCurrentSeasonConfig() is { } season ? TimeSpan.FromMilliseconds(season.seasonResultExpectedOn - season.playerFacingSeasonStartDate).Days : 0;

    public GuildWarEligibilityDto GetGuildWarEligibilityConfig() =>
        guildWarProgressionData.GuildWarEligibility ?? new() { minPowerLevel = MinPowerLevelWhileUnknown };

    // Phases

    public List<GuildWarScheduleEntryDto> GetSchedule() => guildWarProgressionData.WarSchedule ?? [];
    public TimeSpan? GetScheduledPhaseTimeLeft() => GetPhasesOfSeason().Find(IsRunning) is { } phase ? Until(phase.endDate) : null;
    public bool HasStatusAccordingToSchedule(GuildWarsStatus status) => GetPhasesOfSeason().Exists(phase => phase.type == status && IsRunning(phase));
    /// <summary>
    /// Takes the last entry of this type in the season, so it relies on the schedule being in order
    /// of time.
    /// </summary>
    public bool IsLastPhaseOfSeason(GuildWarsStatus status) => GetPhasesOfSeason().FindLast(phase => phase.type == status) is { } last && IsRunning(last);

    public TimeSpan GetTimeTilNextWarStart()
    {
        long now = NowInMilliseconds;
        // Zero means that no further war is planned this season. A war already running does not
        // count.
        return GetPhasesOfSeason().Find(phase => phase.type == GuildWarsStatus.War && now < phase.startDate) is { } war ? Until(war.startDate) : TimeSpan.Zero;
    }

    public bool IsWaitingForWarPhase(out TimeSpan? timeSpan) => IsWaitingForPhase(GuildWarsStatus.War, out timeSpan);
    public bool IsWaitingForPreparationPhase(out TimeSpan? timeSpan) => IsWaitingForPhase(GuildWarsStatus.Preparation, out timeSpan);

    public bool IsWaitingForEndOfSeason(out TimeSpan? timeSpan)
    {
        long now = NowInMilliseconds;
        // True once the last war on the season's schedule has ended, even if other phases follow
        // it.
        bool isWaiting = GetPhasesOfSeason().FindLast(phase => phase.type == GuildWarsStatus.War) is { } war && war.endDate <= now;
        timeSpan = isWaiting ? GetTimeTilSeasonEnd() : null;
        return isWaiting;
    }

    /// <summary>Whether one phase has ended and the next has not begun. Before the first phase that does not count as waiting.</summary>
    private bool IsWaitingForPhase(GuildWarsStatus status, out TimeSpan? timeSpan)
    {
        var phases = GetPhasesOfSeason();
        long now = NowInMilliseconds;
        // Index 0 is left out because it has no phase before it, so the default 0 can stand for
        // "none found". If a phase ends at 100 and the wanted one starts at 150, a time of 120
        // gives a wait of 30 milliseconds.
        int next = Enumerable.Range(0, phases.Count).FirstOrDefault(i => i > 0 && phases[i].type == status && phases[i - 1].endDate <= now && now < phases[i].startDate);
        timeSpan = next > 0 ? Until(phases[next].startDate) : null;
        return next > 0;
    }

    private List<GuildWarScheduleEntryDto> GetPhasesOfSeason() => GetCurrentSeason() is { } season ? GetSchedule().FindAll(phase => phase.season == season) : [];
    /// <summary>
    /// Both ends count as running, unlike the end of a season.
    /// </summary>
    private bool IsRunning(GuildWarScheduleEntryDto phase) => phase.startDate <= NowInMilliseconds && NowInMilliseconds <= phase.endDate;
    private TimeSpan Until(long time) => time.ToDateTimeUtcFromUnixMs() - Now;

    // Requests to the server

    public void FetchSeasonLeaderboard(int season, Action<FetchResult<GetGuildWarLeaderboardResponseDataDto>> onFinish)
    {
        if (guildProgression.GetCurrentGuildId() is not { } guildId)
        {
            // Without a guild the callback gets a default result at once, and no request is sent.
            onFinish(default);
            return;
        }
        // Further requests while one is running get the same answer.
        if (_waitingForLeaderboard.TryGetValue((guildId, season), out var waiting))
        {
            waiting.Add(onFinish);
            return;
        }
        // Entered before the request goes out, so that the answer finds its callbacks however
        // early it comes.
        _waitingForLeaderboard[(guildId, season)] = [onFinish];
        services.PlayerServer.GetGuildWarLeaderboard(guildId, season, (response, error) =>
        {
            // Removed before the callbacks run, so one of them may ask again and start a new
            // request without changing the list being looped over.
            _waitingForLeaderboard.Remove((guildId, season), out var all);
            var leaderboard = error == null ? response?.leaderboard : null;
            if (leaderboard != null)
            {
                // Stored before the callbacks run, so they already see the new position.
                _place = (guildId, season, leaderboard.guildPosition);
                CacheGuilds(leaderboard);
            }
            // A response without a leaderboard is passed on as null data, together with the error
            // if there is one.
            foreach (var answer in all ?? []) answer(new(leaderboard != null ? response : null, error));
        });
    }

    private void CacheGuilds(GuildWarLeaderboardDto leaderboard)
    {
        string? ownId = guildWarDelegate.GetCurrentGuildId();
        foreach (GuildWarLeaderboardEntryDto entry in (leaderboard.local ?? []).Concat(leaderboard.top ?? []))
        {
            // Entries without guild details are skipped. A guild in both lists is cached twice.
            if (entry.guildDetails is { } guild) guildWarDelegate.CacheGuild(new(guild, isMyGuild: guild.guildId == ownId));
        }
    }

    /// <summary>
    /// An error reaches the caller only as null; its code is not passed on.
    /// </summary>
    public void FetchActivityLogs(bool previousWar, Action<GetGuildWarActivityLogsResponseDto?> onFinished) =>
        services.Server.GetGuildWarActivityLogs(previousWar, (response, error) => onFinished(error == null ? response : null));
}
