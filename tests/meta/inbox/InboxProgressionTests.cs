/*
 * These tests check how InboxProgression claims, deletes, merges and counts inbox items over an
 * InboxProgressionData that the test fills directly. Most of them put items in, act through the
 * inbox and then compare the remaining items with the calls recorded by the faked event service,
 * loot and listener. The central rule is that local knowledge, such as a claimed id or a read
 * flag, outlives late or outdated copies from the server. The fixture's stored purchase must be in
 * the data before the inbox is built, since it stands for one already known.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class InboxProgressionTests
{
    private readonly InboxProgressionData _data = new();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IInboxChangeListener> _listener = Fake<IInboxChangeListener>.New();
    private readonly Fake<ITimeSource> _time = Fake<ITimeSource>.New();
    private readonly TestLog _log = new();
    private readonly InboxProgression _inbox;

    public InboxProgressionTests()
    {
        // This purchase does not count as unseen, and it does not appear among the user items
        // either, so tests can expect an empty list while it is stored.
        _data.AddItem(new DelayedPurchaseInboxItem { id = new("old purchase"), webStorePurchase = true });
        _inbox = new(
            _data, Placeholder.Of<IUserProgressionSave>(), _loot.Object, _events.Object, Placeholder.Of<ILiveEventsProgression>(), _time.Object, _log);
        _inbox.RegisterInboxChangedListener(_listener.Object);
        // Each claim that gets as far as the loot yields exactly one reward, so the number of
        // rewards tells how many claims went through.
        _loot.On(nameof(ILootProgression.ProcessRewardsLocally), _ => new LootResult { Rewards = [new()] });
    }

    private static RewardedInfoUserInboxItem Message(string id, bool read = false, bool claimed = false) =>
        new() { id = new(id), type = "userRewardedInfo", read = read, claimed = claimed };

    [Fact]
    public void ARewardIsClaimedOnce()
    {
        _data.AddItem(Message("a"));
        Assert.Single(_inbox.ClaimInboxItem(new("a"))!);
        Assert.Null(_inbox.ClaimInboxItem(new("a")));
        Assert.Null(_inbox.ClaimInboxItem(new("none")));
        // Claiming an unread item also marks it as read, which makes two events. The repeated
        // claim and the unknown id add none.
        Assert.Equal(["ClaimInboxItem", "ReadInboxItem"], _events.Calls.Select(call => call.Operation));
        Assert.Equal(["HandleOnInboxItemChanged"], _listener.Calls.Select(call => call.Operation));
        // The claimed item stays in the inbox and in the count for false, but drops out of the
        // count for true.
        Assert.Equal((1, 0), (_inbox.GetUserItemsCount(false), _inbox.GetUserItemsCount(true)));
        // Its copy may come late, from a purchase or from a server that has not heard of it yet.
        _inbox.RemoveInboxItemLocally(new("a"));
        _inbox.AddInboxItemLocallyIfNotExistent(Message("a"));
        Assert.Empty(_inbox.GetUserInboxItems());
        // This sync merges instead of replacing. "a" is still known as claimed after its removal
        // and is kept out, while "b" enters once, however often it is added afterwards.
        _data.SyncFromPlayerState(new() { items = [Message("a"), Message("b")] }, fullReplace: false);
        for (int i = 0; i < 2; i++) _inbox.AddInboxItemLocallyIfNotExistent(Message("b"));
        Assert.Equal(["b"], _inbox.GetUserInboxItems().Select(item => item.id.GetStringValue()));
    }

    [Fact]
    public void SeveralAreClaimedWithOneEventWhateverHappensMeanwhile()
    {
        _data.AddItem(new GuildRewardClaimableInboxItem { id = new("g1"), type = "guildRewardClaimable", read = true });
        _data.AddItem(new GuildRewardClaimableInboxItem { id = new("g2"), type = "guildRewardClaimable", read = true });
        // The listener removes each item as soon as it is told of it, so the claim must not depend
        // on walking the live list.
        _listener.On(nameof(IInboxChangeListener.HandleOnInboxItemChanged), arguments =>
        {
            _inbox.RemoveInboxItemLocally(((IInboxItem)arguments[0]!).id);
            return null;
        });
        Assert.Equal(2, _inbox.ClaimInboxItems(InboxItemTypeExtensions.GetGuildInboxItemTypes()).Count);
        // The one event names the requested types, including guildSubscriptionClaimable, of which
        // there was no item.
        Assert.Equal(["guildSubscriptionClaimable", "guildRewardClaimable"], (List<string>)Assert.Single(_events.Calls).Arguments[1]!);
        Assert.Empty(_inbox.GetUserInboxItems());
    }

    /// <summary>Three draws that win 2 gems, 5 gold and 4 gems, and what luck has no part in.</summary>
    [Fact]
    public void EachDrawOfALetterCounts()
    {
        RewardedInfoUserInboxItem letter = Message("a");
        // The drop table with amount 3 must be split into three entries before it is resolved,
        // because the fake below swaps each entry for one win. Left whole, it would take only the
        // first win from the queue.
        letter.rewards = [new() { type = RewardType.DropTable, id = "urn", amount = 3 }, new() { type = RewardType.Resource, id = "gold", amount = 1, resourceCategory = ResourceCategory.Global }];
        _data.AddItem(letter);
        Queue<Reward> wins = new([Reward.ForResource(ResourceType.gems, 2), Reward.ForResource(ResourceType.gold, 5), Reward.ForResource(ResourceType.gems, 4)]);
        _loot.On(nameof(ILootProgression.ResolveDroptableRewards), arguments => ((List<Reward>)arguments[0]!).ConvertAll(reward => reward.IsDropTable() ? wins.Dequeue() : reward));
        _inbox.ClaimInboxItem(new("a"));
        List<Reward> given = _loot.Calls.Where(call => call.Operation == nameof(ILootProgression.ProcessRewardsLocally)).SelectMany(call => call.Arguments.OfType<List<Reward>>()).Single();
        // Equal resources are added up: gems 2 + 4 = 6, and gold 5 from a draw plus the fixed 1 =
        // 6.
        Assert.Equal(["gems 6", "gold 6"], given.Select(reward => $"{reward.Id} {reward.Amount}"));
    }

    /// <summary>Under a clock that was set back they would have just come for days.</summary>
    [Fact]
    public void LettersFromTimeToComeAreAsOldAsTheyWere()
    {
        var now = new DateTime(2027, 3, 1, 12, 0, 0, DateTimeKind.Utc);
        _time.On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => now);
        RewardedInfoUserInboxItem first = Message("a"), second = Message("b");
        (first.createdAt, second.createdAt) = (now.AddDays(3).ToMillisSince1970Long(), now.AddDays(5).ToMillisSince1970Long());
        // The newest letter, five days ahead, is moved to now and the other keeps its distance, 3
        // - 5 = -2 days. Syncing the same letters a second time must not move them any further.
        for (int i = 0; i < 2; i++) _data.SyncFromPlayerState(new() { items = [first, second] }, fullReplace: false);
        Assert.Equal([now.AddDays(-2), now], _inbox.GetUserInboxItems().Select(item => item.GetDateTime()));
    }

    [Fact]
    public void OnlyReadMessagesAreDeleted()
    {
        foreach (string id in new[] { "a", "b", "c" }) _data.AddItem(Message(id, read: id != "b"));
        _inbox.DeleteAllReadInboxItems();
        Assert.Equal("b", Assert.Single(_inbox.GetUserInboxItems()).id.GetStringValue());
        // One event is sent for each deleted item; the unread "b" causes none.
        Assert.Equal(["DeleteInboxItem", "DeleteInboxItem"], _events.Calls.Select(call => call.Operation));
    }

    [Fact]
    public void PurchasesAreNewUntilTheyWereSeen()
    {
        Assert.False(_inbox.HasUnseenWebPurchasesInInbox());
        DelayedPurchaseInboxItem purchase = new() { id = new("new purchase"), webStorePurchase = true };
        // Adding the same purchase twice must not leave a second unseen mark, or removing it once
        // would not clear the flag below.
        _inbox.AddInboxItemLocallyIfNotExistent(purchase);
        _inbox.AddInboxItemLocallyIfNotExistent(purchase);
        Assert.True(_inbox.HasUnseenWebPurchasesInInbox());
        // Never shown, then gone.
        _inbox.RemoveInboxItemLocally(new("old purchase"));
        _inbox.RemoveInboxItemLocally(new("new purchase"));
        Assert.False(_inbox.HasUnseenWebPurchasesInInbox());
        // Removal also dropped what was known of this purchase, so it counts as new when the
        // server sends it again.
        _data.SyncFromPlayerState(new() { items = [purchase] }, fullReplace: true);
        Assert.True(_inbox.HasUnseenWebPurchasesInInbox());
        _inbox.SetAllWebStorePurchasesSeen();
        Assert.False(_inbox.HasUnseenWebPurchasesInInbox());
    }

    [Fact]
    public void AFetchKeepsWhatWasClaimedMeanwhile()
    {
        // Local and server state differ on purpose: "a" is claimed only here, "c" is read only
        // here and claimed only on the server, and "b" is known only to the server.
        _data.AddItem(Message("a", claimed: true));
        _data.AddItem(Message("c", read: true));
        Error? error = new() { errorCode = "no", message = "way" };
        FetchInboxResponseDto answer = new() { inboxDTO = new() { items = [Message("a"), Message("b"), Message("c", claimed: true)] } };
        // Answers inside the call itself, with the error while it is set and with the inbox once
        // the test has cleared it.
        _events.On(nameof(IGameEventService.FetchInbox), arguments =>
        {
            ((EventCallback<FetchInboxResponseDto>)arguments[1]!)(error == null ? answer : null, error);
            return null;
        });
        int finished = 0;
        _inbox.FetchNewState(() => finished++);
        // The failed fetch leaves the two local items as they were.
        Assert.Equal(2, _inbox.GetUserInboxItems().Count());
        error = null;
        _inbox.FetchNewState(() => finished++);
        // Somebody has claimed the last one on another device.
        Assert.Equal([true, false, true], _inbox.GetUserInboxItems().Cast<IRewardedInboxItem>().Select(item => item.claimed));
        // The server's copy of "c" is unread, but the local read flag is kept, just as the claim
        // of "a" is.
        Assert.Equal([false, false, true], _inbox.GetUserInboxItems().Select(item => item.read));
        // The callback runs after a failure too, so a caller waiting for it does not hang. Only
        // the failure is logged.
        Assert.Equal(2, finished);
        Assert.Single(_log.Lines);
    }
}
