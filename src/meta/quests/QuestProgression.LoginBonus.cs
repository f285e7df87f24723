/*
 * Runs the daily login bonus: whether it can be claimed now, the claim itself, and the fetch of
 * the next week. The number of claimed rewards doubles as the index of the next one, so it moves
 * with claims and not with the calendar. A day is the span between two spawn times from the
 * server, not a calendar day of the device. Once the renewal time comes, the week is fetched, and
 * fetched again with growing delays until a different renewal time arrives.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A week of rewards, one for each day on which the player comes. A missed day does not cost a reward.</summary>
public sealed partial class QuestProgression
{
    private readonly List<IDailyLoginBonusClaimedListener> _dailyLoginBonusClaimedListeners = [];

    /// <summary>
    /// Read anew on each use, so a week that has just been fetched takes effect at once.
    /// </summary>
    private IDailyLoginBonusData? DailyLoginBonus => _questProgressionData.GetDailyLoginBonus();

    public bool CanDailyLoginBonusBeClaimedToday()
    {
        if (!IsOperational() || DailyLoginBonus is not { } bonus || AreAllDailyLoginBonusesClaimed(bonus)) return false;
        // A week in which nothing was claimed yet needs no look at the current day.
        if (bonus.GetClaimedAt() is not { } claimedAt) return true;
        PutCurrentDay(out var start, out _);
        // The last claim must lie before the start of the current day. If the day began at 00:00,
        // a claim at 23:00 the evening before allows a new one, and a claim at 08:00 today does
        // not. If the start is unknown, the failed check returns true and the result is false.
        return !_contract.Check(start != null, "Unable to check if DLB was already claimed, start of the current day couldn't be determined") && claimedAt < start;
    }

    private static bool AreAllDailyLoginBonusesClaimed(IDailyLoginBonusData bonus) => bonus.GetAmountClaimed() >= bonus.GetRewardCount();

    /// <returns>Null if there are no further rewards today.</returns>
    public DailyLoginBonusRewardDto? GetTodaysDailyLoginBonus()
    {
        // Require returns true when its condition fails, so a call on a day without a claimable
        // bonus is reported and gives null.
        if (_contract.Require(CanDailyLoginBonusBeClaimedToday(), "Tried to access today's daily login bonus after it was already claimed")
            || DailyLoginBonus is not { } bonus
            || _contract.Require(!AreAllDailyLoginBonusesClaimed(bonus), "Tried to access today's daily login bonus after the entire week was already claimed")) return null;
        // The count serves as the index: after two claims, index 2 is the third reward.
        return bonus.GetReward(bonus.GetAmountClaimed());
    }

    public LootResult? ClaimDailyLoginBonus(out int questXp)
    {
        AddBreadcrumb("Claim daily login bonus");
        // Set first, as the early returns below also have to leave a value. It stays 0 if nothing
        // is claimed.
        questXp = 0;
        if (DailyLoginBonus is not { } bonus)
        {
            _contract.Check(false, "Unable to claim daily login bonus: DLB data is missing");
            return null;
        }
        if (_contract.Check(CanDailyLoginBonusBeClaimedToday(), "Trying to claim daily login bonus, although it can't be claimed today")) return null;
        // Must be read before the claim, which increments the count and would make this return the
        // next day's reward.
        DailyLoginBonusRewardDto? today = GetTodaysDailyLoginBonus();
        if (_contract.Check(today != null, "Can't claim daily login bonus, today's bonus is unknown")) return null;
        questXp = today!.xp;
        LootResult loot = _services.Claim(
            random =>
            {
                // The time blocks a second claim today, and the count moves on to the next reward.
                // Both are needed, since the count alone would let the player claim several
                // rewards in one day.
                bonus.SetClaimedAt(_timeSource.GetServerTime());
                bonus.IncrementAmountClaimed();
                _questProgressionData.AddQuestXp(today.xp);
                return _lootProgression.ProcessRewardsLocally(random, [new(LootSource.Quest, today.reward ?? "")], null, null, LootSource.Chest, null);
            },
            (_, seed) =>
            {
                _questEventHandler.ClaimedLoginBonus();
                _gameEventService.ClaimDailyLoginBonus(seed, _questEvents.ClaimQuestChanges(), Await<ClaimDailyLoginBonusResponseDto>(OnClaimDailyLoginBonus));
            });
        // Loops over a copy, so a listener may register another one during the call without
        // breaking the loop.
        foreach (IDailyLoginBonusClaimedListener listener in _dailyLoginBonusClaimedListeners.ToArray()) listener.HandleOnDailyLoginBonusClaimed();
        return loot;
    }

    private void OnClaimDailyLoginBonus(ClaimDailyLoginBonusResponseDto? response, Error? error)
    {
        const string Call = "CLAIM_DAILY_LOGIN_BONUS";
        if (CheckIfResponseIsValid(Call, response?.quests, error)) StoreQuestsFromResponse(response?.quests, $"{Call} response");
        // Saves after an error too. The claim was already applied locally and is not taken back
        // here.
        SaveQuestProgression();
    }

    // The next week

    private void ScheduleFetchQuestsForDailyLoginBonus()
    {
        // Without data there is no renewal time to wait for, so the chain of fetches ends here
        // with a report.
        if (DailyLoginBonus is not { } bonus)
        {
            _contract.Check(false, "Can't schedule replacement for daily login bonus, missing data");
            return;
        }
        _logger.Log($"Scheduling replacement for daily login bonus at {bonus.GetRenewedAt()}", LogTopic.Quests, LogLevel.Info);
        _timeScheduler.ScheduleCallback(bonus.GetRenewedAt(), () => FetchNewDailyLoginBonus(0));
    }

    private void FetchNewDailyLoginBonus(int retries)
    {
        LogDebug("Fetching new daily login bonus week");
        // Remembered before the fetch, because a changed renewal time is the sign that a new week
        // has arrived.
        Timestamp<Milliseconds, Server>? old = DailyLoginBonus?.GetRenewedAt();
        FetchQuests((response, error) => OnFetchQuestsForDailyLoginBonus(old, retries, response, error));
    }

    private void OnFetchQuestsForDailyLoginBonus(Timestamp<Milliseconds, Server>? old, int retries, FetchQuestsResponseDto? response, Error? error)
    {
        // An error does not end the attempts: it is reported, and then the retry at the end is
        // scheduled as for an unchanged week.
        if (error != null)
        {
            _contract.Require(false, "Error while fetching daily login bonus", StackDict.New("message", error.message, "code", error.errorCode));
        }
        else
        {
            OnFetchQuests(response, error);
            // Without an old time there is nothing to compare, so the first answer is accepted. If
            // the bonus has vanished, this is true as well, and the scheduling reports the missing
            // data.
            if (old == null || DailyLoginBonus?.GetRenewedAt() != old)
            {
                ScheduleFetchQuestsForDailyLoginBonus();
                return;
            }
            LogDebug("Got same renewal date for DLB, will try to fetch again");
        }
        // The old time may be long past. Without the present time, the server would be asked again and again without a pause.
        Timestamp<Milliseconds, Server> now = _timeSource.GetServerTime();
        // Counts from the later of the two times. If the old one passed an hour ago, the first
        // retry comes 3 seconds from now and the next one 6 seconds after that attempt. A missing
        // old time compares as false and leads to the present time.
        _timeScheduler.ScheduleCallback((old > now ? old.Value : now) + GetRetryDelay(retries), () => FetchNewDailyLoginBonus(retries + 1));
    }

    /// <summary>
    /// Takes the same path as the scheduled fetch, so an unchanged renewal time leads to retries
    /// here too.
    /// </summary>
    public void HackFetchDailyLoginBonus()
    {
        LogDebug("Fetching DLB manually (hack)");
        FetchNewDailyLoginBonus(0);
    }

    // For the pages

    public List<DailyLoginBonusItemDto> GetDailyLoginBonusItems()
    {
        List<DailyLoginBonusItemDto> items = [];
        // Without bonus data the comparison with null is false, so the list stays empty.
        for (int i = 0; i < DailyLoginBonus?.GetRewardCount(); i++)
        {
            DailyLoginBonusRewardDto day = DailyLoginBonus.GetReward(i);
            items.Add(new(
                i < DailyLoginBonus.GetAmountClaimed() ? DailyLoginBonusState.Claimed : DailyLoginBonusState.Unclaimed,
                _lootProgression.CalculatePossibleReward(day.reward ?? "", LootSource.Quest, null, null), day.xp));
        }
        return items;
    }

    /// <summary>
    /// The count of claimed rewards is the position of the next one. Null means that nothing can be
    /// claimed now.
    /// </summary>
    public int? GetIndexOfClaimableDailyLoginBonus() => CanDailyLoginBonusBeClaimedToday() ? DailyLoginBonus?.GetAmountClaimed() : null;
    public string? GetDailyLoginBonusIconId() => DailyLoginBonus?.GetIcon();
    public DateTime? GetDateForNextDailyLoginBonusWeek() => DailyLoginBonus?.GetRenewedAt().ToDateTime();

    /// <summary>
    /// This is the end of the current day, null with a report if no later spawn time is known. It
    /// does not look at how many rewards are left.
    /// </summary>
    public Timestamp<Milliseconds, Server>? GetDateForNextDailyLoginBonusDay()
    {
        if (!IsOperational()) return null;
        PutCurrentDay(out _, out var end);
        _contract.Check(end != null, "Can't determine next quest spawn date, since we ran out of midnights");
        return end;
    }

    /// <summary>
    /// False without bonus data, because a comparison with null is false. The same holds for
    /// IsDailyLoginBonusBeingReplaced.
    /// </summary>
    public bool HasDailyLoginBonusWhichEndsLaterThan(DateTime date) => date < GetDateForNextDailyLoginBonusWeek();

    public bool IsDailyLoginBonusBeingReplaced() => _timeSource.GetServerTime() > DailyLoginBonus?.GetRenewedAt();
    public IDailyLoginBonusModel? GetDailyLoginBonusModel() => DailyLoginBonus == null ? null : new DailyLoginBonusModel(this);

    public void RegisterClaimedDailyLoginBonusListener(IDailyLoginBonusClaimedListener listener)
    {
        AddBreadcrumb("Register claim-daily-login-bonus listener");
        // A listener that registers twice is still called just once for a claim.
        if (!_dailyLoginBonusClaimedListeners.Contains(listener)) _dailyLoginBonusClaimedListeners.Add(listener);
    }
}
