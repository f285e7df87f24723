/*
 * Works on the items kept in IInboxProgressionData and passes changes on. Reading, deleting or
 * claiming a single letter changes and saves the local state first, then tells the server and
 * after that the listeners. Rewards of a claim go through Draw to ILootProgression. New state
 * arrives in OnNewState, which corrects times and counters before listeners hear of it. Two
 * counters hold how many web purchases and loyalty rewards were seen; comparing them with the
 * present numbers shows whether there are unseen ones, so they must be limited whenever items go.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The player's inbox. Changes count at once and are sent to the server, whose inbox replaces this one whenever it comes.</summary>
public class InboxProgression : IInboxProgression
{
    private readonly IInboxProgressionData _inboxProgressionData;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly ILootProgression _lootProgression;
    private readonly IGameEventService _gameEventService;
    private readonly ILiveEventsProgression _liveEventsProgression;
    private readonly ITimeSource _timeSource;
    private readonly IKalnLogger _logger;
    private readonly Contract _contract;
    private readonly Publisher<IInboxChangeListener> _inboxChangeListeners = new();
    /// <summary>
    /// Counts, not ids, and held only in memory: the constructor starts each run with everything
    /// present marked as seen.
    /// </summary>
    private int _numWebPurchasesInInboxSeen, _numLoyaltyMilestoneRewardsInboxSeen;

    public InboxProgression(
        IInboxProgressionData inboxProgressionData, IUserProgressionSave userProgressionSave, ILootProgression lootProgression,
        IGameEventService gameEventService, ILiveEventsProgression liveEventsProgression, ITimeSource timeSource, IKalnLogger logger)
    {
        (_inboxProgressionData, _userProgressionSave, _lootProgression) = (inboxProgressionData, userProgressionSave, lootProgression);
        (_gameEventService, _liveEventsProgression, _timeSource, _logger) = (gameEventService, liveEventsProgression, timeSource, logger);
        _contract = new("InboxProgression", LogTopic.Inbox, logger);
        inboxProgressionData.RegisterOnNewState(OnNewState);
        MoveBack();
        SetAllWebStorePurchasesSeen();
        SetAllLoyaltyProgramMilestoneRewardsSeen();
    }

    /// <summary>
    /// The empty list for null is a new one, so adding to it would not change the inbox; use
    /// AddInboxItemLocallyIfNotExistent.
    /// </summary>
    public List<IInboxItem> GetInboxItems() => _inboxProgressionData.GetItems() ?? [];

    /// <summary>Letters in the inbox. Gifts from the guild are shown in its shop instead.</summary>
    public IEnumerable<IUserInboxItem> GetUserInboxItems() => GetInboxItems().OfType<IUserInboxItem>().Where(item => item is not IGuildRewardInboxItem);
    /// <summary>
    /// The result follows the order of the given types, not of the inbox, and a type given twice
    /// yields its items twice. It is evaluated lazily, so copy it before changing the inbox.
    /// </summary>
    public IEnumerable<IInboxItem> GetInboxItems(IEnumerable<InboxItemType> inboxItemTypes) =>
        inboxItemTypes.SelectMany(type => GetInboxItems().Where(item => item.type == $"{type}"));

    /// <summary>
    /// Days are cut in UTC: letters from 23:59 and 00:01 fall into two groups. Items that are no
    /// IUserInboxItem have no usable time and are dropped.
    /// </summary>
    public Dictionary<DateTime, List<IInboxItem>> GetInboxItemsGroupedByDay(IEnumerable<InboxItemType> inboxItemTypes) =>
        GetInboxItems(inboxItemTypes).OfType<IUserInboxItem>().GroupBy(item => item.GetDateTime().Date).ToDictionary(day => day.Key, day => day.ToList<IInboxItem>());

    public IInboxItem? GetInboxItem(InboxItemGUID id) => GetInboxItems().Find(item => item.id == id);
    public int GetUserItemsCount(bool onlyUnread) => GetUserInboxItems().Count(item => !onlyUnread || !item.read);

    public void AddInboxItemLocallyIfNotExistent(IInboxItem item)
    {
        // The second check keeps an item that was deleted or claimed away from coming back.
        // Neither the server nor the listeners are told of an addition.
        if (_inboxProgressionData.HasItem(item.id) || _inboxProgressionData.WasRemoved(item.id)) return;
        _inboxProgressionData.AddItem(item);
        Save();
    }

    public void RemoveInboxItemLocally(InboxItemGUID id)
    {
        // An item that was claimed before it arrived here is noted as well, so that it does not appear later.
        IInboxItem? item = GetInboxItem(id);
        // The item is looked up before its removal, because its kind decides which counter drops.
        // The removed item is taken as a seen one; with none seen the counter becomes -1, and
        // LimitSeen lifts it to 0.
        if (IsWebStorePurchase(item)) _numWebPurchasesInInboxSeen--;
        if (IsLoyaltyMilestoneReward(item)) _numLoyaltyMilestoneRewardsInboxSeen--;
        _inboxProgressionData.RemoveItem(id);
        LimitSeen();
        Save();
    }

    public void DeleteInboxItem(InboxItemGUID id)
    {
        RemoveInboxItemLocally(id);
        _gameEventService.DeleteInboxItem(id);
        Notify(listener => listener.HandleOnInboxItemRemoved(id));
    }

    public void DeleteAllReadInboxItems()
    {
        // Copied first, because each deletion changes the inbox that the query reads. Gifts from
        // the guild are not touched, as GetUserInboxItems leaves them out.
        foreach (IUserInboxItem item in GetUserInboxItems().Where(item => item.read).ToList()) DeleteInboxItem(item.id);
    }

    public void ReadInboxItem(InboxItemGUID id)
    {
        if (GetInboxItem(id) is { } item && Read(item)) Notify(listener => listener.HandleOnInboxItemChanged(item));
    }

    /// <summary>
    /// The server call is passed in as an action, so it is made only when Claim finds something to
    /// claim.
    /// </summary>
    public List<LootReward>? ClaimInboxItem(InboxItemGUID id) => Claim(GetInboxItem(id), () => _gameEventService.ClaimInboxItem(id, null));

    public List<LootReward> ClaimInboxItems(IEnumerable<InboxItemType> inboxItemTypes)
    {
        List<InboxItemType> types = [.. inboxItemTypes];
        // One message covers all the types, so Claim gets an empty action below. It is sent even
        // when no item matches.
        _gameEventService.ClaimInboxItem(null, types.ConvertAll(type => $"{type}"));
        // The list is copied, because rewards and listeners may change the inbox meanwhile.
        return [.. GetInboxItems(types).ToList().SelectMany(item => Claim(item, () => { }) ?? [])];
    }

    public void SetAllWebStorePurchasesSeen() => _numWebPurchasesInInboxSeen = GetInboxItems().Count(IsWebStorePurchase);
    public void SetAllLoyaltyProgramMilestoneRewardsSeen() => _numLoyaltyMilestoneRewardsInboxSeen = GetInboxItems().Count(IsLoyaltyMilestoneReward);
    /// <summary>
    /// With 2 seen and 3 present there is an unseen one. Only the numbers are compared, so it can't
    /// tell which.
    /// </summary>
    public bool HasUnseenWebPurchasesInInbox() => _numWebPurchasesInInboxSeen < GetInboxItems().Count(IsWebStorePurchase);
    public bool HasUnseenLoyaltyProgramMilestoneRewardsInInbox() => _numLoyaltyMilestoneRewardsInboxSeen < GetInboxItems().Count(IsLoyaltyMilestoneReward);

    public void FetchNewState(Action? onFinished = null) => _gameEventService.FetchInbox([], (answer, error) =>
    {
        // The state is taken over only when there is no error and the answer holds an inbox;
        // onFinished runs in each case, so callers can't take it as a sign of success.
        if (!_contract.Require(
            error == null, "Got server error when fetching inbox state", StackDict.New("errorMessage", error?.message, "errorCode", error?.errorCode))
            && answer?.inboxDTO != null)
        {
            _logger.AddBreadcrumb(LogTopic.Inbox, "Got result from fetching new state, syncing from player state now");
            _inboxProgressionData.SyncFromPlayerState(answer.inboxDTO, fullReplace: false);
            Save();
        }
        onFinished?.Invoke();
    });

    public void RegisterInboxChangedListener(IInboxChangeListener? listener)
    {
        if (listener != null) _inboxChangeListeners.Subscribe(listener);
    }

    public void UnregisterInboxChangedListener(IInboxChangeListener? listener)
    {
        if (listener != null) _inboxChangeListeners.Unsubscribe(listener);
    }

    /// <summary>
    /// Returns true only when the letter was unread, so the server hears of it once. Listeners are
    /// left to the caller, which lets Claim notify them a single time for both changes.
    /// </summary>
    private bool Read(IInboxItem item)
    {
        if (item is not IUserInboxItem { read: false } user) return false;
        user.read = true;
        Save();
        _gameEventService.ReadInboxItem(item.id);
        return true;
    }

    /// <returns>Null when there was nothing to claim.</returns>
    private List<LootReward>? Claim(IInboxItem? item, Action tellServer)
    {
        // Also covers an unknown id, where the item is null, and kinds without rewards.
        if (item is not IRewardedInboxItem { claimed: false } rewarded) return null;
        List<Reward> rewards = rewarded.GetConvertedRewards();
        EventCurrencyBonusDto.IncreaseHrePayoutsIfReleveant(rewards, _liveEventsProgression, _timeSource);
        // Marked before anyone is told, so that a listener which claims the same letter again gets
        // null and no second payout.
        rewarded.claimed = true;
        Save();
        tellServer();
        Read(item);
        Notify(listener => listener.HandleOnInboxItemChanged(item));
        // Handed out after the listeners have run, so they can't yet see the rewards in the
        // player's state.
        return _lootProgression.ProcessRewardsLocally(Draw(rewards), LootSource.Inbox, null, applyBonuses: false).Rewards;
    }

    /// <summary>Rewards that depend on chance are drawn only when the letter is claimed.</summary>
    private List<Reward> Draw(List<Reward> rewards)
    {
        if (!rewards.Exists(reward => reward.IsDropTable())) return rewards;
        RandomGenerator random = new();
        random.Initialize();
        // A drop table with amount 3 becomes three entries of amount 1, so each is drawn by
        // itself; amount 0 gives none. Equal results are then added up: draws of 5 gold, 5 gold
        // and 1 gem become 10 gold and 1 gem. Fixed rewards in the same letter are merged too.
        return [.. _lootProgression.ResolveDroptableRewards([.. rewards.SelectMany(reward => reward.IsDropTable() ? Enumerable.Repeat(reward.WithAmount(1), reward.Amount) : [reward])], random, null)
            .GroupBy(reward => (reward.Type, reward.Id, reward.ResourceCategory)).Select(same => same.First().WithAmount(same.Sum(reward => reward.Amount)))];
    }

    private void OnNewState()
    {
        // Both corrections come before the notification, so that listeners read proper times and
        // counters.
        MoveBack();
        LimitSeen();
        Notify(listener => listener.HandleOnAllInboxItemsUpdated());
    }

    /// <summary>Makes letters older that seem to come from the future, because the clock was ahead and has been set back. All are moved by the same time, so that their order stays.</summary>
    private void MoveBack()
    {
        List<IUserInboxItem> letters = [.. GetInboxItems().OfType<IUserInboxItem>().Where(item => item.createdAt > 0)];
        // Max would throw on an empty list.
        if (letters.Count == 0) return;
        long ahead = letters.Max(item => item.createdAt) - _timeSource.GetServerTimeUtcAsDateTime().ToMillisSince1970Long();
        // Small differences between clocks are normal.
        if (ahead < TimeSpan.MillisecondsPerHour) return;
        // If the newest letter is 3 hours ahead, all go back 3 hours and the newest then has the
        // present server time. This changes the items in place without saving them.
        foreach (IUserInboxItem letter in letters) letter.createdAt -= ahead;
    }

    /// <summary>The number of seen purchases can't exceed the number that is still in the inbox.</summary>
    private void LimitSeen()
    {
        // With 5 seen and 3 left after a new state, the counter becomes 3; otherwise the next two
        // arrivals would not show as unseen.
        _numWebPurchasesInInboxSeen = Math.Clamp(_numWebPurchasesInInboxSeen, 0, GetInboxItems().Count(IsWebStorePurchase));
        _numLoyaltyMilestoneRewardsInboxSeen = Math.Clamp(_numLoyaltyMilestoneRewardsInboxSeen, 0, GetInboxItems().Count(IsLoyaltyMilestoneReward));
    }

    private void Notify(Action<IInboxChangeListener> tell)
    {
        foreach (IInboxChangeListener listener in _inboxChangeListeners.IterateOverSubscribers()) tell(listener);
    }

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
    private static bool IsWebStorePurchase(IInboxItem? item) => item is DelayedPurchaseInboxItem { webStorePurchase: true };
    private static bool IsLoyaltyMilestoneReward(IInboxItem? item) => item is DelayedRewardsInboxItem { source: DelayedRewardsSource.LoyaltyProgramMilestoneReward };
}
