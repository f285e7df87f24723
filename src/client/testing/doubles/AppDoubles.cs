/*
 * Stands in for services around the whole app: clocks, scheduler, tutorials, back key, tracking,
 * settings and inbox. Most of these doubles have no members of their own and leave every call to
 * TestDouble. The time source reads two replaceable clocks, one for the server and one for the
 * client. The inbox builds its letters from constants at each request, and its lookups all start
 * from that same list.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Uses the device's clock.</summary>
public class TestTimeSource : TestDouble<ITimeSource>
{
    /// <summary>
    /// Two separate delegates let a scene set the clocks apart, for instance to show a device that
    /// runs ahead; they must not be null, as they are called without a check.
    /// </summary>
    public Func<DateTime> _GetServerTime = () => DateTime.UtcNow, _GetClientTime = () => DateTime.UtcNow;

    public DateTime GetServerTimeUtcAsDateTime() => _GetServerTime();
    public DateTime CurrentClientTimeUtc() => _GetClientTime();
    /// <summary>
    /// Derived from the server clock, so replacing that delegate moves this too. One and a half
    /// seconds after the Unix epoch gives 1500; fractions of a millisecond are cut off.
    /// </summary>
    public Timestamp<Milliseconds, Server> GetServerTime() => new((long)(_GetServerTime() - DateTime.UnixEpoch).TotalMilliseconds);
    /// <summary>
    /// Only the exact type Client selects the client clock; any other environment gets the
    /// server's.
    /// </summary>
    public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment => typeof(TEnv) == typeof(Client) ? _GetClientTime() : _GetServerTime();
}

/// <summary>Never runs a planned action.</summary>
public class TestTimeScheduler : TestDouble<ITimeScheduler>;

[Refuses("HasForceMove IsValidAction HasForceSelectUnit HasResetForcedUnitSelection HasForceAttackUnit HasFinishBattleCompletion CompleteStep")]
public class TestTutorialManager : TestDouble<ITutorialManager>
{
    public bool _IsTutorialActive = true;

    public Action? OnTutorialStarted { get; set; }
    public Action? OnTutorialFinished { get; set; }
    public Action? OnTutorialFinishedOneShot { get; set; }
}

public class TestMetaGameTutorialStarter : TestDouble<IMetaGameTutorialStarter>;

/// <summary>Has no stack, so that the back key has no effect.</summary>
public class TestBackButtonManager : TestDouble<IBackButtonManager>;

/// <summary>Tracks nothing.</summary>
public class TestTracking : TestDouble<ITracking>;

public class TestQualitySettingsProvider : TestDouble<IQualitySettingsProvider>;

public class TestGameConfigReload : TestDouble<IGameConfigReload>;

/// <summary>An inbox with seven letters: some that can't be read, two with news, and two with gifts, one of which was claimed.</summary>
[Refuses("ClaimInboxItems GetInboxItemsGroupedByDay SetAllLoyaltyProgramMilestoneRewardsSeen HasUnseenLoyaltyProgramMilestoneRewardsInInbox")]
public class TestInboxProgression : TestDouble<IInboxProgression>
{
    private const string Sender = "Testquill Studios", Gift = "Here is a gift for ya!", Filler = "blablablablabalablablablabalbalbalablablaba";

    /// <summary>
    /// The repeated filler makes the bodies several lines long: eight for the news and six for the
    /// apology.
    /// </summary>
    private static readonly string _news = string.Join('\n', ["Its finally here!", "The new update 30.2.1!", "It contains 10 new collectible heroes!", .. Enumerable.Repeat(Filler, 5)]),
        _apology = string.Join('\n', ["sos so sososoos sorry!", "What have we done?!", .. Enumerable.Repeat(Filler, 4)]);

    /// <summary>
    /// Each call creates new letters whose ages count back from the present, so a change made to a
    /// returned letter is gone at the next call. The first three have only an id. Letters 4 and 6
    /// are unread, 5 and 7 are read, and only 7 is claimed, which covers the states a list has to
    /// show.
    /// </summary>
    public List<IInboxItem> GetInboxItems() =>
    [
        new UnknownInboxItem { id = new("1") }, new SubscriptionClaimableInboxItem { id = new("2") }, new DelayedRewardsInboxItem { id = new("3") },
        new InfoUserInboxItem { id = new("4"), createdAt = Before(TimeSpan.FromDays(1)), sender = Sender, title = "A new update!", body = _news },
        new InfoUserInboxItem { id = new("5"), createdAt = Before(TimeSpan.FromHours(1)), read = true, sender = Sender, title = "We are really sorry!", body = _apology },
        new RewardedInfoUserInboxItem { id = new("6"), createdAt = Before(TimeSpan.FromMinutes(1)), sender = Sender, title = Gift, body = _apology, rewards = Rewards(10, 100, "upgArmC002", "I_Crit_E001") },
        new RewardedInfoUserInboxItem
        {
            id = new("7"), createdAt = Before(TimeSpan.FromHours(60)), read = true, claimed = true, sender = Sender, title = Gift, body = _apology, rewards = Rewards(1000, 10, "upgArmC004", "I_Crit_L001"),
        },
    ];

    /// <summary>
    /// The filtered overload is not supported; code under test has to use the one without
    /// arguments.
    /// </summary>
    public IEnumerable<IInboxItem> GetInboxItems(IEnumerable<InboxItemType> _) => throw new NotImplementedException();

    /// <summary>Returns the letters with a text.</summary>
    public IEnumerable<IUserInboxItem> GetUserInboxItems() => GetInboxItems().OfType<ATextInboxItem>();

    /// <summary>
    /// Ids run from "1" to "7"; any other gives null.
    /// </summary>
    public IInboxItem? GetInboxItem(InboxItemGUID id) => GetInboxItems().Find(it => it.id == id);
    public int GetUserItemsCount() => 1;
    public List<LootReward> ClaimInboxItem() => [];
    /// <summary>
    /// Calls back before it returns, so a waiting screen goes on at once, and the letters stay the
    /// same.
    /// </summary>
    public void FetchNewState(Action? onFinished) => onFinished?.Invoke();

    private static long Before(TimeSpan time) => (long)(DateTime.Now - time - DateTime.UnixEpoch).TotalMilliseconds;

    /// <summary>
    /// The order is gold, gems, two of the upgrade, one item: letter 6 holds 10 gold, 100 gems, two
    /// upgArmC002 and one I_Crit_E001.
    /// </summary>
    private static List<RewardDto> Rewards(int gold, int gems, string upgrade, string item) =>
    [
        Reward.ForResource(ResourceType.gold, gold).ToRewardDto(), Reward.ForResource(ResourceType.gems, gems).ToRewardDto(), Reward.ForUpgrade(upgrade, 2).ToRewardDto(), Reward.ForItem(new(item), 1).ToRewardDto(),
    ];
}
