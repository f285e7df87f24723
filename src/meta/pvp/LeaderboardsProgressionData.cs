/*
 * Keeps the player's leaderboards in a form that can be saved, converted from the server's player
 * state. SyncFromPlayerState replaces whole entries, while UpdateLeaderboard refreshes one entry
 * and can hold on to schedules whose final position is already fixed. Both run the same static
 * converters, which turn Unix milliseconds into UTC dates, sort the schedules by their end and
 * work out the ranges of positions for the rewards. Downloaded tables live apart from this in
 * leaderboardsCache, which is not serialised and gets its entries from GetOrCreateLeaderboard.
 */
using Newtonsoft.Json;
using KalnCore;

namespace KalnMeta;

/// <summary>A period of a leaderboard, with a score and rewards of its own.</summary>
public class LeaderboardRewardScheduleData
{
    /// <summary>
    /// The key by which UpdateLeaderboard matches an incoming schedule to the stored one.
    /// </summary>
    public string? rewardScheduleId;
    /// <summary>The position, counted from 0.</summary>
    public long? position;
    public long score;
    public long numParticipants;
    public List<LeaderboardTierRewardConfigDto> positionRewards = [];
    /// <summary>The chest for the final position.</summary>
    public string? claimableReward;
    /// <summary>
    /// Once this is true in a stored schedule, UpdateLeaderboard can keep that object instead of
    /// the incoming one, depending on a feature toggle.
    /// </summary>
    public bool finalPositionFixed;
    public bool claimed;
    public DateTime finalPositionAvailableOn;
    /// <summary>
    /// The sort key of the converted list. A timestamp that converts to null becomes DateTime's
    /// default, the earliest date, so such a schedule comes first.
    /// </summary>
    public DateTime endsOn;
    /// <summary>Whether this is the main schedule, which is used when all others have ended.</summary>
    public bool mainSchedule;
    /// <summary>
    /// Left out of the JSON, so it is null after loading until a server state is converted again.
    /// </summary>
    [JsonIgnore] public DateTime? lastUpdated;
    /// <summary>
    /// GetLeaderboardRewardSchedules does not fill this, so a freshly converted schedule has null
    /// here.
    /// </summary>
    public string? cacheId;
}

public class LeaderboardProgressionData
{
    public string? leaderboardId;
    /// <summary>
    /// Not serialised: null after loading until the next sync or update, and also when the state
    /// has no period.
    /// </summary>
    [JsonIgnore] public PeriodProgressionData? period;
    /// <summary>The schedules in the order in which they end.</summary>
    public List<LeaderboardRewardScheduleData>? leaderboardRewardSchedules = [];

    /// <summary>
    /// Returns the first match, or null if there is no list or no schedule with this id.
    /// </summary>
    public LeaderboardRewardScheduleData? GetLeaderboardRewardScheduleData(string rewardScheduleId) =>
        leaderboardRewardSchedules?.Find(schedule => schedule.rewardScheduleId == rewardScheduleId);
}

/// <summary>The rewards that a leaderboard pays regularly while it runs.</summary>
public class PeriodProgressionData
{
    public SchedulerConfig? scheduler;
    public List<LeaderboardPeriodRewardConfigDto> positionRewards = [];
    /// <summary>
    /// Null rather than empty when the state holds no results, whereas positionRewards becomes an
    /// empty list.
    /// </summary>
    public List<PeriodResultProgressionData>? results;
    public DateTime? rewardsStartTime;

    public List<LeaderboardPeriodRewardConfigDto> GetPositionRewards() => positionRewards;
}

public class PeriodResultProgressionData
{
    public int season;
    public int leagueIndex;
    public int highestPosition;
    public string? rewardId;
    public DateTime endTime;
}

public class SchedulerConfig
{
    public TimeSpan openDuration;
    public TimeSlot activeTimeSlot;
    public bool skipResetCooldownForNewSlot;
}

/// <summary>The latest downloaded tables.</summary>
public class Leaderboards
{
    /// <summary>
    /// Starts as an empty handler, so it can be invoked without a null check.
    /// </summary>
    public Action<string, PvpLeaderboardDto> onGetLeaderboard = (_, _) => { };
    public Dictionary<string, LeaderboardData> leaderboards = [];
}

public class LeaderboardData
{
    public PvpLeaderboardDto? leaderboard;
    public DateTime? lastUpdated;
    public bool isWaitingForRequestedData;
}

public interface ILeaderboardsProgressionData
{
    /// <summary>
    /// Raised once per SyncFromPlayerState, after the loop over the state. UpdateLeaderboard and
    /// Reset do not raise it.
    /// </summary>
    event Action? OnSyncedLeaderboardsFromPlayerState;
    IEnumerable<string> GetLeaderboardIds();
    LeaderboardProgressionData? GetLeaderboardProgression(string leaderboardId);
    void UpdateLeaderboard(string leaderboardId, LeaderboardPlayerStateDto? state);

    /// <summary>Returns the latest downloaded table, and marks it as updated now.</summary>
    PvpLeaderboardDto GetOrCreateLeaderboard(string leaderboardId, DateTime clientNow);
}

/// <summary>The player's leaderboards, by their ids.</summary>
public class LeaderboardsProgressionData : ILeaderboardsProgressionData, ISavedRecord
{
    private const string SkipReplaceOfFixedSchedules = "skip_replace_of_fixed_leaderboard_schedules";

    public event Action? OnSyncedLeaderboardsFromPlayerState;
    public Dictionary<string, LeaderboardProgressionData> leaderboards = [];
    /// <summary>
    /// Reset empties the dictionary inside but keeps this instance, so a handler set in
    /// onGetLeaderboard stays.
    /// </summary>
    [JsonIgnore] public Leaderboards leaderboardsCache = new();

    public IEnumerable<string> GetLeaderboardIds() => leaderboards.Keys;
    public LeaderboardProgressionData? GetLeaderboardProgression(string leaderboardId) => leaderboards.GetValueOrDefault(leaderboardId);

    public void Reset()
    {
        leaderboards.Clear();
        leaderboardsCache.leaderboards.Clear();
    }

    /// <summary>
    /// Leaderboards missing from the state stay as they are, and those without an id are skipped.
    /// An entry that is present is built anew, so its fixed schedules are not carried over as they
    /// can be in UpdateLeaderboard.
    /// </summary>
    public void SyncFromPlayerState(LeaderboardsPlayerStateDto state)
    {
        foreach (LeaderboardPlayerStateDto leaderboard in state.leaderboards ?? [])
        {
            if (leaderboard.leaderboardId != null) leaderboards[leaderboard.leaderboardId] = GetLeaderboardProgressionData(leaderboard);
        }
        OnSyncedLeaderboardsFromPlayerState?.Invoke();
    }

    /// <summary>
    /// A null state changes nothing. An unknown id gets an entry first, so that the search for
    /// stored schedules has an object to work on.
    /// </summary>
    public void UpdateLeaderboard(string leaderboardId, LeaderboardPlayerStateDto? state)
    {
        if (state == null) return;
        if (!leaderboards.TryGetValue(leaderboardId, out LeaderboardProgressionData? leaderboard))
        {
            leaderboards[leaderboardId] = leaderboard = new() { leaderboardId = leaderboardId };
        }
        // Null when the state has no schedules; that null then replaces the stored list, whatever
        // the toggle says.
        List<LeaderboardRewardScheduleData>? schedules = GetLeaderboardRewardSchedules(state.rewardSchedules);
        // A stored schedule with a fixed final position is kept whole, with its score and rewards.
        // With A (fixed) and B stored and A, B and C incoming, the result is the old A and the new
        // B and C; a stored schedule that is not incoming drops out. This has to run before the
        // assignment below, as it searches the old list.
        if (schedules != null && FeaturePartsToggles.IsFeaturePartEnabled(SkipReplaceOfFixedSchedules))
        {
            // Claimed rewards stay claimed, as the server may not know about them yet.
            schedules = schedules.ConvertAll(schedule =>
                leaderboard.GetLeaderboardRewardScheduleData(schedule.rewardScheduleId!) is { finalPositionFixed: true } known ? known : schedule);
        }
        (leaderboard.leaderboardRewardSchedules, leaderboard.period) = (schedules, GetPeriod(state.period));
    }

    public PvpLeaderboardDto GetOrCreateLeaderboard(string leaderboardId, DateTime clientNow)
    {
        if (!leaderboardsCache.leaderboards.TryGetValue(leaderboardId, out LeaderboardData? data)) leaderboardsCache.leaderboards[leaderboardId] = data = new();
        // The time is set even if the table is new and empty, so a lastUpdated value does not
        // prove that there is data.
        data.lastUpdated = clientNow;
        // Later calls return the same instance, so callers can fill it in place.
        return data.leaderboard ??= new();
    }

    public static LeaderboardProgressionData GetLeaderboardProgressionData(LeaderboardPlayerStateDto state) => new()
    {
        leaderboardId = state.leaderboardId, leaderboardRewardSchedules = GetLeaderboardRewardSchedules(state.rewardSchedules), period = GetPeriod(state.period),
    };

    /// <returns>Null if there are none.</returns>
    public static List<LeaderboardRewardScheduleData>? GetLeaderboardRewardSchedules(List<LeaderboardRewardScheduleDto>? schedules) =>
        schedules is not { Count: > 0 } ? null : [.. schedules.Select(schedule => new LeaderboardRewardScheduleData
        {
            rewardScheduleId = schedule.rewardScheduleId, position = schedule.rank, score = schedule.score, numParticipants = schedule.numParticipants,
            positionRewards = GetTiers(schedule.rewards), claimableReward = schedule.rewardId, finalPositionFixed = schedule.finalPositionFixed,
            claimed = schedule.claimed, finalPositionAvailableOn = schedule.finalPositionAvailableOn.ToDateTimeUtcFromUnixMs() ?? default,
            endsOn = schedule.endsOn.ToDateTimeUtcFromUnixMs() ?? default, mainSchedule = schedule.mainSchedule,
            lastUpdated = schedule.lastUpdatedOn.ToDateTimeUtcFromUnixMs(),
        }).OrderBy(schedule => schedule.endsOn)];

    public static PeriodProgressionData? GetPeriod(PeriodStateDto? state)
    {
        if (state == null) return null;
        PeriodProgressionData period = new();
        ApplyPeriodState(state, period);
        return period;
    }

    /// <summary>
    /// Overwrites all four fields of the period, so a value missing from the state clears the old
    /// one.
    /// </summary>
    public static void ApplyPeriodState(PeriodStateDto state, PeriodProgressionData period)
    {
        (period.scheduler, period.results) = (GetScheduler(state.scheduler), GetPeriodResults(state.results));
        (period.positionRewards, period.rewardsStartTime) = (GetPeriodRewards(state.rewards), state.positionRewardStartTime.ToDateTimeUtcFromUnixMs());
    }

    public static SchedulerConfig? GetScheduler(SimpleSchedulerConfigDto? scheduler) => scheduler == null ? null : new()
    {
        openDuration = GetTimeSpan(scheduler.duration),
        activeTimeSlot = new(scheduler.start.ToDateTimeUtcFromUnixMs(), scheduler.end.ToDateTimeUtcFromUnixMs()),
        skipResetCooldownForNewSlot = scheduler.skipResetCooldownForNewSlot,
    };

    /// <summary>
    /// Calculates in whole ticks: 1500 milliseconds times 10,000 gives 15,000,000 ticks, or 1.5
    /// seconds.
    /// </summary>
    public static TimeSpan GetTimeSpan(long milliseconds) => new(milliseconds * TimeSpan.TicksPerMillisecond);

    public static List<PeriodResultProgressionData>? GetPeriodResults(List<PeriodResultDto>? results) =>
        results is { Count: > 0 } ? results.ConvertAll(GetPeriodResult) : null;

    public static PeriodResultProgressionData GetPeriodResult(PeriodResultDto result) => new()
    {
        season = result.season, leagueIndex = result.leagueIndex, highestPosition = result.highestPosition, rewardId = result.rewardId,
        endTime = result.endTime.ToDateTimeUtcFromUnixMs() ?? default,
    };

    public static List<LeaderboardPeriodRewardConfigDto> GetPeriodRewards(List<PvpPositionRewardConfigDto>? rewards)
    {
        List<LeaderboardPeriodRewardConfigDto> converted = rewards?.ConvertAll(GetPeriodReward) ?? [];
        // The index is the place in the server's list, counted from 0, and is separate from the
        // position at which the reward begins.
        for (int i = 0; i < converted.Count; i++) converted[i].index = i;
        SetMaxPositions(converted);
        return converted;
    }

    public static LeaderboardPeriodRewardConfigDto GetPeriodReward(PvpPositionRewardConfigDto reward) => new() { position = reward.position, rewardId = reward.rewardId };

    private static List<LeaderboardTierRewardConfigDto> GetTiers(List<LeaderboardRewardConfigDto>? rewards)
    {
        // A reward without an absolute position is taken to begin at 0. A null list gives an empty
        // one.
        List<LeaderboardTierRewardConfigDto> tiers =
            rewards?.ConvertAll(reward => new LeaderboardTierRewardConfigDto { position = reward.positionAbsolute ?? 0, chestId = new(reward.rewardId) }) ?? [];
        SetMaxPositions(tiers);
        return tiers;
    }

    /// <summary>Sets the end of each range of positions to the beginning of the next; the last has no end.</summary>
    private static void SetMaxPositions<T>(List<T> rewards) where T : ALeaderboardRewardConfigDto
    {
        // Expects the rewards in ascending order of position, as an end is taken from the
        // following element. Beginnings of 0, 3 and 10 give ends of 2 and 9, and the third
        // reward's maxPosition is left untouched. With one reward or none the loop does not run.
        for (int i = 0; i < rewards.Count - 1; i++) rewards[i].maxPosition = rewards[i + 1].position - 1;
    }
}
