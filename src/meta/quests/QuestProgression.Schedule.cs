/*
 * Predicts when claimed quests get their successors and fetches them at that time. The first spawn
 * time marks the start of the first known day, and the later ones are both day changes and moments
 * at which a quest is replaced. GetDateForNewQuestInternal matches claimed quests with these
 * times, and scheduling and display both rely on it. If it finds no time, the quests are fetched
 * at once, and then again later for as long as no time is found. The same days limit the player to
 * one replacement by choice. The code relies on the spawn times being in ascending order.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The server sends the times of new quests. At each of them it replaces one claimed quest, in the order of the claims.</summary>
public sealed partial class QuestProgression
{
    /// <summary>
    /// The delays run 3, 6, 12 seconds and so on. After seven doublings they stay at 3000 * 128 =
    /// 384000 ms, which is 6.4 minutes.
    /// </summary>
    private const int FirstRetryDelayInMs = 3000, MostDoublings = 7;

    public Timestamp<Milliseconds, Server>? GetStartOfFirstDayInSpawnTimes() =>
        _questProgressionData.GetQuestSpawnTimes() is [var first, ..] ? first : null;

    /// <returns>Null if no time is known.</returns>
    public int? GetNumberOfNextSpawnTimes() => _questProgressionData.GetQuestSpawnTimes() is { Count: > 0 } times ? times.Count - 1 : null;
    /// <summary>
    /// Index 0 is the second entry, as the first is only the start of the first day. Four entries
    /// give three next times, with indexes 0 to 2.
    /// </summary>
    public Timestamp<Milliseconds, Server>? GetNextSpawnTime(int index) =>
        index >= 0 && index < GetNumberOfNextSpawnTimes() ? _questProgressionData.GetQuestSpawnTimes()[index + 1] : null;

    /// <summary>
    /// Finds the day that contains the present. With times at hours 0, 24 and 48 and the present at
    /// hour 30, the result is 24 and 48. At hour 50 the start is 48 and the end is null. Both are
    /// null if no time is known or the first is not yet past.
    /// </summary>
    private void PutCurrentDay(out Timestamp<Milliseconds, Server>? start, out Timestamp<Milliseconds, Server>? end)
    {
        (start, end) = (null, null);
        Timestamp<Milliseconds, Server> now = _timeSource.GetServerTime();
        if (GetStartOfFirstDayInSpawnTimes() is not { } first || first >= now)
        {
            _contract.Check(
                false, "The first quest spawn date is later than the current server time",
                StackDict.New("startOfFirstDay", GetStartOfFirstDayInSpawnTimes(), "now", now));
            return;
        }
        List<Timestamp<Milliseconds, Server>> times = _questProgressionData.GetQuestSpawnTimes();
        for (int i = 0; i < times.Count; i++)
        {
            // Later matches overwrite earlier ones, so the last time before the present wins. At
            // exactly hour 24 the earlier day still counts.
            if (times[i] < now) (start, end) = (times[i], GetNextSpawnTime(i));
        }
    }

    public DateTime? GetDateForNewQuest(QuestId questId)
    {
        if (GetQuestData(questId) is not { } quest) return null;
        GetDateForNewQuestInternal(quest, out var time);
        return time?.ToDateTime();
    }

    /// <summary>
    /// Puts the claimed quests in the order of their claims and gives them one spawn time after
    /// another until it is this quest's turn. The time is null for any result other than Success.
    /// </summary>
    private ReplacementTimeResult GetDateForNewQuestInternal(IQuestData quest, out Timestamp<Milliseconds, Server>? replacementTime)
    {
        replacementTime = null;
        QuestStatus status = GetBasicQuestStatus(quest);
        if (status == QuestStatus.ClaimedAndWaitingToBeReplaced) return ReplacementTimeResult.NotApplicable;
        if (status != QuestStatus.Claimed || GetNumberOfNextSpawnTimes() is not { } count) return ReplacementTimeResult.MissingData;

        using DisposableList<IQuestData> claimed = ListPool<IQuestData>.GetDisposable();
        for (int i = 0; i < _questProgressionData.GetQuestCount(); i++)
        {
            IQuestData regular = _questProgressionData.GetQuest(i);
            // Only claimed quests use up a spawn time. Laundry lists are left out, so they do not
            // push other quests back.
            if (GetBasicQuestStatus(regular) != QuestStatus.Claimed || IsLaundryList(regular)) continue;
            // Quests that were claimed at the same time keep their order, as on the server.
            claimed.Insert(claimed.FindLastIndex(other => CompareQuestsByClaimDate(other, regular) <= 0) + 1, regular);
        }
        // The list of the day has a successor of its own, so it does not take the place of another quest.
        if (IsLaundryList(quest)) claimed.Insert(0, quest);
        int place = claimed.IndexOf(quest);
        // A claimed quest that is not among the regular ones, such as one from a live event, has
        // no place in the list.
        if (place < 0) return ReplacementTimeResult.Error;

        // Take claims at hours 10 and 30 and next times at 24, 48 and 72. Hour 24 goes to the
        // first quest and 48 to the second. If the second was claimed at hour 50, then 48 is
        // skipped for it and it gets 72. The index next can't pass place, since the loop returns
        // there, so it stays within the list.
        for (int i = 0, next = 0; i < count; i++)
        {
            Timestamp<Milliseconds, Server>? time = GetNextSpawnTime(i);
            if (_contract.Require(time != null, "Unable to get spawn time at spawn-time-index ", StackDict.New("index", i))) return ReplacementTimeResult.Error;
            // A time before the claim can't serve this quest, nor those behind it, which were
            // claimed later still. A time equal to the claim does count.
            if (time < claimed[next].GetClaimedAt()) continue;
            if (next++ < place) continue;
            replacementTime = time;
            CheckReplacementDateConsistency(quest, time, claimed);
            return ReplacementTimeResult.Success;
        }
        // There are more claimed quests ahead than known times, so new times are needed from the
        // server.
        return ReplacementTimeResult.PastKnownData;
    }

    private static int CompareQuestsByClaimDate(IQuestData a, IQuestData b) => ClaimTime(a).CompareTo(ClaimTime(b));
    private static long ClaimTime(IQuestData quest) => quest.GetClaimedAt()?.ToLong() ?? 0;

    private void CheckReplacementDateConsistency(IQuestData quest, Timestamp<Milliseconds, Server>? time, List<IQuestData> sortedQuests)
    {
        // A predicted time should not move between calls. The first call has nothing to compare
        // and only fills the cache.
        if (quest.GetCachedReplacementTime() is { } old && old != time)
        {
            _contract.Check(
                false, "Inconsistent timestamp for Quest", StackDict.New("id", quest.GetId(), "oldTimestamp", old, "newTimestamp", time));
            string quests = string.Join('\n', sortedQuests.Select((sorted, i) => $"{i}: {sorted.GetId()}"));
            _logger.Log($"Sorted quests:\n{quests}", LogTopic.Quests, LogLevel.Info);
        }
        // The new time is stored even if it differs, so one shift is reported once and not on each
        // later call.
        quest.SetCachedReplacementTime(time);
    }

    /// <summary>Whether a quest can be replaced: once a day, and not before the server has answered the last request.</summary>
    private bool CanReplaceAQuest()
    {
        // One quest that waits for the server's answer blocks the replacement of the others as
        // well.
        for (int i = 0; i < _questProgressionData.GetQuestCount(); i++)
        {
            if (GetBasicQuestStatus(_questProgressionData.GetQuest(i)) == QuestStatus.BeingReplacedByPlayer) return false;
        }
        if (_questProgressionData.GetLastReplacedAt() is { } lastReplacedAt)
        {
            PutCurrentDay(out var start, out var end);
            // Check returns true when its condition fails. If the day is not fully known, the
            // replacement is refused.
            if (_contract.Check(
                start != null && end != null, "Can't tell when day starts or ends",
                StackDict.New("dayBegan.HasValue", start.HasValue, "dayEnds.HasValue", end.HasValue)))
            {
                return false;
            }
            // Refuses if the last replacement lies within the current day. With a day from hour 24
            // to 48, one at hour 30 refuses and one at hour 20 allows.
            return !(start < lastReplacedAt) || !(lastReplacedAt < end);
        }
        if (_contract.Require(GetNumberOfNextSpawnTimes() != null, "Unable to get number of spawn dates")) return false;
        // The index is the last valid one. With a single known time it is -1, which gives null,
        // and the next check refuses.
        Timestamp<Milliseconds, Server>? lastDayChange = GetNextSpawnTime(GetNumberOfNextSpawnTimes()!.Value - 1);
        if (_contract.Require(lastDayChange != null, "Unable to get last day change")) return false;
        Timestamp<Milliseconds, Server> now = _timeSource.GetServerTime();
        // If no replacement was made before, it is enough that the known times reach up to the
        // present.
        return !_contract.Check(
            lastDayChange >= now, "The last quest spawn date is earlier than the current server time. Game might have been offline for a long time.",
            StackDict.New("lastDayChange", lastDayChange, "now", now));
    }

    // Downloading the successors of claimed quests

    private void ScheduleQuestReplacement(QuestId questId)
    {
        if (!_contract.Check(
            GetQuestData(questId) != null, "Can't schedule replacement for quest because it doesn't exist (anymore?)", StackDict.New("id", questId)))
        {
            ScheduleQuestReplacement(questId, 0);
        }
    }

    /// <param name="fetches">How many times the server was asked for this quest without naming a time for it.</param>
    private void ScheduleQuestReplacement(QuestId questId, int fetches)
    {
        // These quests don't wait for a spawn time. A quest that has gone in the meantime also
        // ends the chain of retries here.
        if (GetQuestData(questId) is not { } quest || quest.IsReplacedImmediatelyOnClaim() || IsLiveEventQuest(questId)) return;
        ReplacementTimeResult result = GetDateForNewQuestInternal(quest, out var replacementTime);
        if (replacementTime is { } time)
        {
            AddBreadcrumb("Schedule quest replacement: {0} at: {1}", questId, time);
            // When the time comes, the quests are simply fetched. The server decides what the new
            // quest is.
            _timeScheduler.ScheduleCallback(time, FetchQuests);
        }
        else if (fetches == 0)
        {
            _logger.Log(
                $"Unable to schedule replacement for {questId}, replacementTimeStatus is {result}. Will send FETCH_QUEST to get new spawn times",
                LogTopic.Quests, LogLevel.Warning);
            // The known times may just be outdated, so the first attempt asks without a delay.
            Fetch();
        }
        else
        {
            // The server has sent no new times. It is asked again at the last known time, or after a delay if that has passed.
            Timestamp<Milliseconds, Server> now = _timeSource.GetServerTime();
            // The pattern fails on an empty list, so the last entry is read below only if there is
            // one.
            bool isAhead = _questProgressionData.GetQuestSpawnTimes() is [.., var last] && last > now;
            // After the first fetch without a result, fetches is 1, so the delay starts at retry 0
            // with 3 seconds.
            _timeScheduler.ScheduleCallback(isAhead ? _questProgressionData.GetQuestSpawnTimes()[^1] : now + GetRetryDelay(fetches - 1), Fetch);
        }

        // The count rises with each fetch, which leads the next failed attempt into the delayed
        // branch and not into another request at once.
        void Fetch() => FetchQuests((response, error) => OnFetchQuestsAndRescheduleReplacement(questId, fetches + 1, response, error));
    }

    private void OnFetchQuestsAndRescheduleReplacement(QuestId questId, int fetches, FetchQuestsResponseDto? response, Error? error)
    {
        // Must run before the rescheduling, which needs the new spawn times from this answer.
        OnFetchQuests(response, error);
        if (error == null) ScheduleQuestReplacement(questId, fetches);
        else
        {
            // An error ends this chain: it is reported, and no further attempt is scheduled from
            // here.
            _contract.Check(
                false, "Got server error while fetching quests for rescheduling replacement", StackDict.New("message", error.message, "code", error.errorCode));
        }
    }

    private void ScheduleFetchQuestsForAllClaimedQuests()
    {
        for (int i = 0; i < _questProgressionData.GetQuestCount(); i++)
        {
            IQuestData quest = _questProgressionData.GetQuest(i);
            if (GetBasicQuestStatus(quest) != QuestStatus.Claimed) continue;
            ReplacementTimeResult status = GetDateForNewQuestInternal(quest, out var time);
            // A quest without a time is reported and skipped, and the loop goes on with the
            // others. Unlike ScheduleQuestReplacement, this sends no new request, so it can't
            // cause an endless round of fetches.
            if (!_contract.Check(
                time != null, "Unable to schedule replacement for quest after fetching quests", StackDict.New("id", quest.GetId(), "status", status)))
            {
                _timeScheduler.ScheduleCallback(time!.Value, FetchQuests);
            }
        }
    }

    /// <summary>Returns the delay, which doubles each time up to some minutes.</summary>
    private static Time<Milliseconds> GetRetryDelay(int retries) => new((long)FirstRetryDelayInMs << Math.Min(retries, MostDoublings));
}
