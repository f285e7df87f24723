/*
 * Answers questions about leaderboard schedules, scores and rewards from the shared progression
 * data, and keeps that data current. Lookups go through GetSchedules and IsRunning, so an unknown
 * leaderboard behaves like one without schedules. Local score changes are written into the
 * schedules and saved at once, while a claim also reports to the server. A timer for each
 * leaderboard asks for its state once the final position should be known; the answer updates the
 * data and sets the timers again.
 */
using KalnCore;

namespace KalnMeta;

/// <inheritdoc/>
public sealed class LeaderboardProgression : ILeaderboardProgression
{
    public Action<string, PvpLeaderboardDto> onGetLeaderboard = (_, _) => { };

    private readonly ILeaderboardsProgressionData _leaderboardsProgressionData;
    private readonly IProductProgression _productProgression;
    private readonly IQuestEvents _questEvents;
    private readonly IGameEventService _gameEventService;
    private readonly IPlayerEventService _playerEventService;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly ILootProgression _lootProgression;
    private readonly ILiveEventsProgression _liveEventsProgression;
    private readonly MetaServices _services;
    private readonly ITimeSource _timeSource;
    private readonly ITimeScheduler _timeScheduler;
    /// <summary>
    /// Keeps one request object per leaderboard, so that calls for the same id meet in the same
    /// object while different ids load independently.
    /// </summary>
    private readonly Dictionary<string, SingleRequest<PvpLeaderboardDto>> _leaderboardTaskPerId = [];
    /// <summary>
    /// Callbacks set by ScheduleNextRewardReadyToClaim, held so that its next run can remove them.
    /// </summary>
    private readonly List<CallbackId> _scheduledStateRequests = [];
    private TimeSpan _waitTimeBeforeClaimRequestInSeconds;

    public LeaderboardProgression(
        ILeaderboardsProgressionData leaderboardsProgressionData, IProductProgression productProgression, MetaServices services,
        ILiveEventsProgression liveEventsProgression, ILootProgression lootProgression, GlobalValuesDTO globalValues)
    {
        (_leaderboardsProgressionData, _productProgression, _gameEventService) = (leaderboardsProgressionData, productProgression, services.Server);
        (_playerEventService, _userProgressionSave, _liveEventsProgression) = (services.PlayerServer, services.Save, liveEventsProgression);
        (_services, _timeSource, _timeScheduler, _lootProgression, _questEvents) =
            (services, services.Time, services.Scheduler, lootProgression, services.QuestChanges);
        // Synced data can bring other schedules, so the timers are set again after each sync.
        leaderboardsProgressionData.OnSyncedLeaderboardsFromPlayerState += ScheduleNextRewardReadyToClaim;
        UpdateConfig(globalValues);
    }

    /// <summary>
    /// Affects timers set from now on; those already scheduled keep the moment computed with the
    /// earlier wait.
    /// </summary>
    public void UpdateConfig(GlobalValuesDTO globalValues) =>
        _waitTimeBeforeClaimRequestInSeconds = TimeSpan.FromSeconds(globalValues.waitTimeBeforeClaimRequestInSeconds);

    public bool HasLeaderboard(string leaderboardId) => _leaderboardsProgressionData.GetLeaderboardProgression(leaderboardId) != null;

    // Schedules

    /// <param name="fallbackMainSchedule">Whether the main schedule is returned if none is running.</param>
    public LeaderboardRewardScheduleData? GetCurrentRewardSchedule(string? leaderboardId, bool fallbackMainSchedule)
    {
        List<LeaderboardRewardScheduleData> schedules = GetSchedules(leaderboardId);
        // The first running schedule in list order wins. The fallback looks at mainSchedule alone,
        // so it can return one whose final position is already fixed.
        return schedules.Find(IsRunning) ?? (fallbackMainSchedule ? schedules.Find(schedule => schedule.mainSchedule) : null);
    }

    public List<LeaderboardRewardScheduleData> GetCurrentRewardSchedules(string? leaderboardId) => GetSchedules(leaderboardId).FindAll(IsRunning);
    /// <summary>
    /// FindIndex gives -1 if nothing runs, which Max raises to 0; the result alone therefore
    /// doesn't prove that a schedule is running or even exists.
    /// </summary>
    public int GetCurrentRewardScheduleIndex(string? leaderboardId) => Math.Max(0, GetSchedules(leaderboardId).FindIndex(IsRunning));
    public int GetRewardScheduleAmount(string? leaderboardId) => GetSchedules(leaderboardId).Count;

    /// <summary>
    /// A null or unknown id gives an empty list, which spares the callers a null check.
    /// </summary>
    private List<LeaderboardRewardScheduleData> GetSchedules(string? leaderboardId) =>
        Find(leaderboardId)?.leaderboardRewardSchedules ?? [];

    private LeaderboardProgressionData? Find(string? leaderboardId) =>
        leaderboardId == null ? null : _leaderboardsProgressionData.GetLeaderboardProgression(leaderboardId);

    /// <summary>
    /// Looks at the flag and not at dates: a schedule past its end still counts as running until
    /// its final position is fixed.
    /// </summary>
    private static bool IsRunning(LeaderboardRewardScheduleData schedule) => !schedule.finalPositionFixed;

    // Scores

    public long GetScorePoints(string? leaderboardId) =>
        GetCurrentRewardSchedule(leaderboardId, fallbackMainSchedule: true)?.score ?? 0;

    /// <summary>
    /// Adds the points to each running schedule, unlike SetHighScorePointsLocally, which changes
    /// the first one.
    /// </summary>
    public void AddScorePointsLocally(string leaderboardId, long scorePoints)
    {
        foreach (LeaderboardRewardScheduleData schedule in GetCurrentRewardSchedules(leaderboardId))
        {
            // A negative score counts as 0 before adding: -1 plus 50 points gives 50, not 49.
            schedule.score = Math.Max(0, schedule.score) + scorePoints;
            Save();
        }
    }

    public void SetHighScorePointsLocally(string leaderboardId, long scorePoints)
    {
        // Without a running schedule the score is dropped; falling back to the main one could
        // change a score whose position is already fixed.
        if (GetCurrentRewardSchedule(leaderboardId, fallbackMainSchedule: false) is not { } schedule) return;
        // Keeps the better result: with 120 stored, 90 changes nothing and 150 replaces it.
        schedule.score = Math.Max(0, Math.Max(schedule.score, scorePoints));
        Save();
    }

    // Rewards

    public List<LeaderboardTierRewardConfigDto> GetTierRewards(string? leaderboardId, bool fallbackMainSchedule) =>
        GetCurrentRewardSchedule(leaderboardId, fallbackMainSchedule)?.positionRewards ?? [];

    /// <summary>
    /// Each reward applies from its position up to the next entry's, which relies on a list in
    /// ascending order. With entries at 0, 1 and 10, position 5 gets the entry at 1. A position
    /// before the first entry gives null.
    /// </summary>
    public LeaderboardTierRewardConfigDto? GetTierRewardForPosition(string? leaderboardId, int position) =>
        GetTierRewards(leaderboardId, fallbackMainSchedule: false).FindLast(reward => reward.position <= position);

    /// <returns>Null for a position without a reward, or if nothing is paid any more.</returns>
    public LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(string? leaderboardId, int position) =>
        Find(leaderboardId)?.period is { } period && !HasEnded(period.scheduler) ? period.GetPositionRewards().FindLast(reward => reward.position <= position) : null;

    public PossibleReward? GetPossiblePeriodRewardForPosition(string? leaderboardId, int position) =>
        GetPeriodRewardForPosition(leaderboardId, position)?.rewardId is { } rewardId
            ? _lootProgression.CalculatePossibleReward(rewardId, LootSource.Chest, null, null) : null;

    /// <summary>
    /// Takes schedules that are no longer running, still unclaimed and have a reward id; a fixed
    /// position without a reward is left out.
    /// </summary>
    public List<LeaderboardRewardScheduleData> GetUnclaimedRewards(string leaderboardId) =>
        ListPool<LeaderboardRewardScheduleData>.Get(GetSchedules(leaderboardId).Where(
            schedule => schedule.finalPositionFixed && !schedule.claimed && !string.IsNullOrEmpty(schedule.claimableReward)));

    public LootResult ClaimLeaderboardReward(string leaderboardId, string rewardScheduleId)
    {
        LeaderboardRewardScheduleData? schedule = _leaderboardsProgressionData.GetLeaderboardProgression(leaderboardId)?.GetLeaderboardRewardScheduleData(rewardScheduleId);
        // Also stops a second claim of the same schedule, since the first one sets claimed and
        // clears the reward.
        if (schedule == null || schedule.claimed || string.IsNullOrEmpty(schedule.claimableReward)) return LootResult.Empty();
        // Built before Claim, because the callback below clears the id that it is made from.
        ChestId chest = new(schedule.claimableReward);
        // The first callback marks the schedule as claimed and draws the loot from the given
        // random source; the second reports the claim with the seed and the pending quest changes.
        return _services.Claim(
            random =>
            {
                (schedule.claimableReward, schedule.claimed) = (null, true);
                return _productProgression.GetChestLootResult(random, chest, LootSource.Chest);
            },
            (_, seed) => _gameEventService.ClaimLeaderboardReward(leaderboardId, rewardScheduleId, seed, _questEvents.ClaimQuestChanges()));
    }

    // The server

    public void RequestLeaderboardState(string? leaderboardId)
    {
        if (leaderboardId == null) return;
        _gameEventService.GetLeaderboardState(leaderboardId, (answer, error) =>
        {
            // After an error the stored schedules and the timers stay as they were.
            if (error != null) return;
            _leaderboardsProgressionData.UpdateLeaderboard(leaderboardId, answer?.leaderboard);
            // The leaderboard may be new, or another week may have begun.
            ScheduleNextRewardReadyToClaim();
        });
    }

    public Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(string? leaderboardId)
    {
        // Without an id or a connection the call is refused before a request object is created.
        if (leaderboardId == null || !_playerEventService.IsConnected()) return SingleRequest<PvpLeaderboardDto>.Refuse("Can't request leaderboard");
        if (!_leaderboardTaskPerId.TryGetValue(leaderboardId, out var request)) _leaderboardTaskPerId[leaderboardId] = request = new();
        return request.Send<GetPvpLeaderboardResponseDto>(callback => _playerEventService.GetLeaderboard(leaderboardId, callback), answer =>
        {
            PvpLeaderboardDto leaderboard = _leaderboardsProgressionData.GetOrCreateLeaderboard(leaderboardId, _timeSource.CurrentClientTimeUtc());
            // An answer without a table is treated as a blank response, so the parser doesn't
            // receive null.
            LeaderboardParser.UpdateLeaderboard(_playerEventService.GetLoginUserId(), leaderboard, answer?.leaderboard ?? new());
            return leaderboard;
        });
    }

    /// <summary>Schedules the moment at which each leaderboard's final position is known, so that its reward appears without a new state of the player.</summary>
    public void ScheduleNextRewardReadyToClaim()
    {
        // Runs after each sync and each state answer, so the earlier timers have to go first;
        // otherwise they would pile up and send the same request several times.
        _timeScheduler.RemoveCallbacks(_scheduledStateRequests, clearCallbackList: true);
        foreach (string leaderboardId in _leaderboardsProgressionData.GetLeaderboardIds())
        {
            // Only a running schedule still waits for its final position, so leaderboards without
            // one get no timer.
            if (GetCurrentRewardSchedule(leaderboardId, fallbackMainSchedule: false) is not { } schedule) continue;
            // With a final position due at 12:00:00 and a wait of 30 seconds, the request goes out
            // at 12:00:30.
            DateTime readyOn = schedule.finalPositionAvailableOn + _waitTimeBeforeClaimRequestInSeconds;
            // A moment already reached gets no timer. As the state answer leads back to this
            // method, scheduling it could repeat the request for as long as the position stays
            // open.
            if (_timeSource.GetServerTimeUtcAsDateTime() >= readyOn) continue;
            _timeScheduler.ScheduleCallback(readyOn.ToMillisecondTimestamp<Server>(), () =>
            {
                // Checked when the timer fires, not when it is set, so an event that is no longer
                // visible by then causes no request.
                if (_liveEventsProgression.GetVisibleLiveEventFromLeaderboardId(leaderboardId) != null) RequestLeaderboardState(leaderboardId);
            }, _scheduledStateRequests);
        }
    }

    /// <summary>Whether the schedule has ended. One without a length never ends.</summary>
    private bool HasEnded(SchedulerConfig? scheduler) =>
        scheduler?.activeTimeSlot is { } slot && slot.GetTimespan() > TimeSpan.Zero && slot.HasEnded(_timeSource.GetServerTimeUtcAsDateTime());

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
}
