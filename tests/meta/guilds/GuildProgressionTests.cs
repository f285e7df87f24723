/*
 * Tests GuildProgression against fakes that record their calls, so that each test plays the server
 * itself. A test usually enters a guild with Join, acts on _guild, then fetches the callback of
 * the last matching server call with Callback and answers it with a state or an error. Push
 * delivers an event as the guild's channel would. The effects show in _told, in the recorded
 * calls, and in _gold, _credits and _pieces, which the resource and upgrade fakes read and change.
 * Many actions take effect locally before the answer, so the order of acting, answering and
 * checking matters.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta.Tests;

public class GuildProgressionTests
{
    private const string Me = "me";

    /// <summary>
    /// The same object is handed to _guild, so a test can move times or drop the state behind its
    /// back.
    /// </summary>
    private readonly GuildProgressionData _data = new();
    /// <summary>
    /// Times are in milliseconds, so the join cooldown of 3,600,000 is one hour. Amount and reward
    /// are set for Rare alone; a gift request for an upgrade of another rarity finds no entry.
    /// </summary>
    private readonly GlobalValuesDTO _values = new()
    {
        guildsMinNameLength = 3, guildsMaxNameLength = 8, guildsCreateGoldCost = 50, guildsAllowedNameChange = 1, guildJoinCooldown = 3_600_000,
        guildsGiftRequestAmount = new() { ["Rare"] = 6 }, guildsGiftRequestDonationReward = new() { ["Rare"] = 20 },
        guildsGiftRequestDonationRewardResourceType = ResourceType.guildCredits, maxPendingGuildJoinRequests = 3, guildJoinRequestCooldownAfterRejection = 1000,
    };
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IPlayerEventService> _playerEvents = Fake<IPlayerEventService>.New();
    private readonly Fake<IUpgradeProgression> _upgrades = Fake<IUpgradeProgression>.New();
    private readonly Fake<IResourceProgression> _resources = Fake<IResourceProgression>.New();
    private readonly Fake<IChannelManager> _channels = Fake<IChannelManager>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New();
    private readonly Fake<ITimeScheduler> _scheduler = Fake<ITimeScheduler>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IGuildWarPhaseProgression> _war = Fake<IGuildWarPhaseProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly Fake<IGuildBossProgression> _boss = Fake<IGuildBossProgression>.New();
    private readonly Fake<IInboxProgression> _inbox = Fake<IInboxProgression>.New();
    private readonly Fake<IGuildQuestProgression> _guildQuests = Fake<IGuildQuestProgression>.New();
    private readonly TestLog _log = new();
    /// <summary>
    /// Collects what the events and callbacks report, in order, so a test can check both the number
    /// and the sequence of them.
    /// </summary>
    private readonly List<string> _told = [];
    private readonly Dictionary<string, int> _pieces = new() { ["ore"] = 1, ["relic"] = 0 };
    private readonly GuildProgression _guild;
    /// <summary>
    /// The gold pays for founding one guild at 50 and leaves 10, too little for a second.
    /// </summary>
    private int _gold = 60, _credits;

    /// <summary>
    /// A chat view whose answer the test chooses: true means the message was shown and counts as
    /// read, false leaves it unread.
    /// </summary>
    private sealed class View(Func<IGuildChatMessage, bool> take) : IGuildChatMessageListener
    {
        public readonly List<GuildGiftingRequestChatMessage> Removed = [];
        public bool HandleOnGuildChatMessageReceived(IGuildChatMessage message) => take(message);
        public void RemoveGuildGiftingMessagesFrom(string userId) { }
        public void RemoveGuildGiftingMessage(GuildGiftingRequestChatMessage message) => Removed.Add(message);
    }

    public GuildProgressionTests()
    {
        _playerEvents.On(nameof(IPlayerEventService.GetLoginUserId), _ => Me);
        _features.On(nameof(IFeatureUnlocker.HasUnlockedGuilds), _ => true);
        // Whatever is not "relic" is Rare. Adding and removing work on _pieces, so a gift that is
        // taken back can be seen in the count.
        _upgrades.On(nameof(IUpgradeProgression.GetRarityOf), arguments => arguments[0] is "relic" ? UpgradeRarity.Epic : UpgradeRarity.Rare)
            .On(nameof(IUpgradeProgression.GetAmount), arguments => _pieces[(string)arguments[0]!])
            .On(nameof(IUpgradeProgression.AddUpgradeLocally), arguments => _pieces[(string)arguments[0]!] += (int)arguments[1]!)
            .On(nameof(IUpgradeProgression.RemoveUpgradeLocally), arguments => _pieces[(string)arguments[0]!] -= (int)arguments[1]!);
        // The check for enough looks at gold whatever type is asked, while the amount returned is
        // that of the credits; the tests need no other combination.
        _resources.On(nameof(IResourceProgression.HasResourceAmount), arguments => _gold >= (int)arguments[1]!)
            .On(nameof(IResourceProgression.GetResourceAmount), _ => _credits)
            .On(nameof(IResourceProgression.AddResourceLocally), arguments => Change((ResourceType)arguments[0]!, (int)arguments[1]!))
            .On(nameof(IResourceProgression.ReduceResourceLocally), arguments => Change((ResourceType)arguments[0]!, -(int)arguments[1]!));
        // The war knows a single zone, "z"; for other ids it returns null, as for a zone that does
        // not exist.
        _war.On(nameof(IGuildWarPhaseProgression.IsGuildWarActive), _ => true)
            .On(nameof(IGuildWarsSharedState.GetTeamData), _ => new GuildWarTeamDto())
            .On(nameof(IGuildWarPhaseProgression.GetWarZoneConfig), _ => new WarZoneConfigDto { visualId = "v" })
            .On(nameof(IGuildWarPhaseProgression.GetWarZone), arguments => arguments[0] is "z" ? new WarZoneDto { warZoneType = default(WarZoneType) } : null);
        // Two guild levels are configured: the first allows 20 members, the second needs 70 xp and
        // allows 25.
        _guild = new(
            _data, _boss.Object, _resources.Object, Placeholder.Of<IPlayerProgression>(), _upgrades.Object,
            MetaServices.Quiet with
            {
                Server = _events.Object, PlayerServer = _playerEvents.Object, Quests = _quests.Object, Time = new TimeSource(), Scheduler = _scheduler.Object, Logger = _log,
            },
            null, _values, [new() { improvements = [new() { type = GuildImprovementType.maxMembers, guildImprovementValue1 = 20 }] }, new() { xp = 70, improvements = [new() { type = GuildImprovementType.maxMembers, guildImprovementValue1 = 25 }] }],
            _channels.Object, _features.Object, _loot.Object, _inbox.Object, _guildQuests.Object);
        // The war parts are handed over after construction, and the tests subscribe before
        // anything happens, so no report is missed.
        _guild.Init(new(_war.Object, Placeholder.Of<IGuildWarPreparationPhaseProgression>()));
        _guild.OnGuildJoinedOrLeaved += what => _told.Add($"{what}");
        _guild.OnGuildJoinRequestsUpdated += () => _told.Add("requests");
    }

    /// <summary>
    /// Whatever is not gold goes to the credits, which are capped at 15. With 10 credits a reward
    /// of 20 therefore brings 5, and taking back must respect that. The null is there because a
    /// fake's handler has to return something.
    /// </summary>
    private object? Change(ResourceType type, int amount)
    {
        if (type == ResourceType.gold) _gold += amount;
        else _credits = Math.Min(_credits + amount, 15);
        return null;
    }

    /// <summary>
    /// A guild of two, the player first and "ann" second, with one place free. The player leads it
    /// unless another role is given. One level up with 5 gems waits to be claimed. The event
    /// numbers differ, 4, 8 and 9, so a test can tell which one was used.
    /// </summary>
    private static GetGuildStateResponseDto Answer(string id = "g", string role = "LEADER", params GiftingRequestDto[] gifts) => new()
    {
        guild = new()
        {
            guildId = id, name = "Wolves", guildSettings = new() { maxNumMembers = 3 }, extension = new() { giftingRequests = [.. gifts] },
            members = [new() { userId = Me, role = role, lastActivityOn = "" }, new() { userId = "ann", displayName = "NA", role = "MEMBER", lastActivityOn = "5" }],
            guildLevelUps = [new() { level = new(1), rewards = new() { rewards = [new() { type = RewardType.Resource, id = "gems", amount = 5 }] } }],
        },
        lastGuildEventId = 4, guildEventsState = new() { lastGuildEventId = 8, lastGuildChatEventId = 9 },
    };

    /// <summary>
    /// The creation time is the code of the first letter of the id, for example 97 for "a", which
    /// gives different gifts different times without a clock.
    /// </summary>
    private static GiftingRequestDto Gift(string id, string recipient, int received = 0) =>
        new() { id = id, recipient = recipient, receivedAmount = received, createdAt = id[0], reward = new() { id = "ore", amount = 6 } };

    /// <summary>Takes the callback of the last call of this name.</summary>
    private T Callback<T>(string operation) => _events.Calls.Concat(_playerEvents.Calls).Last(call => call.Operation == operation).Arguments.OfType<T>().Last();

    /// <summary>
    /// Answers at once with success. The guild the player ends up in is that of the answer, not the
    /// "g" that was asked for. Clearing _told afterwards lets a test see its own reports alone.
    /// </summary>
    private void Join(GetGuildStateResponseDto? answer = null)
    {
        _guild.JoinGuild("g", error => _told.Add($"joined {error?.errorCode}"));
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.ApplyJoinGuild))(answer ?? Answer(), null);
        _told.Clear();
    }

    /// <summary>
    /// By default the time follows the sequence number and the source is "ann", so an event counts
    /// as somebody else's unless the test passes Me.
    /// </summary>
    private void Push(GuildEventType type, long seq = 100, string? source = "ann", string? target = null, string? content = null, string? request = null, bool isNew = true, long? time = null) =>
        _guild.HandleEvent(type, new()
        {
            seq = seq, timestamp = time ?? seq, _content = content, requestId = request, sourceUser = new() { userId = source, displayName = "Ann" },
            targetUser = target == null ? null : new() { userId = target },
        }, isNew);

    [Fact]
    public void WhoFoundsAGuildPaysOnlyIfTheServerAgrees()
    {
        CanCreateOrEditGuild Create(string name) =>
            _guild.CreateGuild(new() { Name = name, Description = "a\n" + new string('b', 200) }, error => _told.Add($"{error?.errorCode}"));
        // Names are trimmed before they are measured: "  ab  " has 2 letters and is below 3, while
        // 9 letters are above 8.
        Assert.Equal([CanCreateOrEditGuild.GuildNameTooShort, CanCreateOrEditGuild.GuildNameTooLong], [Create("  ab  "), Create("123456789")]);
        // Exactly 8 letters are still allowed.
        Assert.Equal(CanCreateOrEditGuild.Yes, _guild.ValidateGuildDetails(new() { Name = "12345678" }).Result);
        Assert.Equal(CanCreateOrEditGuild.Yes, Create(" Wolves\n "));
        // The 50 gold are gone before the server has answered, so a second try meanwhile fails for
        // lack of resources.
        Assert.Equal((10, true), (_gold, _guild.IsCreatingGuild()));
        Assert.Equal(CanCreateOrEditGuild.NotEnoughResources, Create("Wolves"));
        // The server gets the trimmed name and a description without the line break, cut to 150
        // characters: one "a" and 149 times "b".
        Assert.Equal(["Wolves", "a" + new string('b', 149)], _events.Calls.Last(call => call.Operation == nameof(IGameEventService.CreateGuild)).Arguments[..2]);
        // Kept in a variable because the same callback is answered three times: with an error,
        // with an empty answer and with a guild.
        var answer = Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.CreateGuild));
        answer(null, new() { errorCode = "taken" });
        // An answer without a guild counts as a failure too. Both failures give 50 back, so 10
        // becomes 110.
        answer(new(), null);
        Assert.Equal((110, false, false), (_gold, _guild.IsCreatingGuild(), _guild.IsInGuild()));
        answer(Answer(), null);
        Assert.True(_guild.GetMyGuildMember()!.role == GuildMemberRole.Leader && _guild.GetJoinCooldown() > TimeSpan.Zero);
        // "Join" stands before the last, empty entry: the event is raised before the caller's
        // callback runs without an error.
        Assert.Equal(["taken", "BAD_RESPONSE_FROM_SERVER", "Join", ""], _told);
        Assert.Equal(nameof(IQuestEventHandler.JoinedGuild), Assert.Single(_quests.Calls).Operation);
        // With "ann" gone the leader is the last member, so leaving is allowed and disbands the
        // guild.
        Assert.True(_guild.GetCurrentGuildState()!.RemoveGuildMember("ann"));
        Assert.Equal(LeaveGuildResult.Ok, _guild.LeaveGuild(null));
        Assert.Equal(nameof(IPlayerEventService.DisbandGuild), _playerEvents.Calls[^1].Operation);
        // The channels begin where the state ends.
        var channels = (List<ChannelDefinition>)_channels.Calls.Last(call => call.Operation == nameof(IChannelManager.UpdateChannels)).Arguments[0]!;
        // The guild channel starts at 8, the number from guildEventsState, and not at the 4 beside
        // it.
        Assert.Equal([(ChannelType.guild, "g", 8), (ChannelType.guildchat, "g", 0)], channels.Select(channel => (channel.type, channel.id, channel.seq)));
    }

    [Fact]
    public void MembersComeAndGo()
    {
        Join();
        // A leader may not leave while others remain; he has to hand over the lead first.
        Assert.Equal(LeaveGuildResult.ErrorLeaderNotLastMember, _guild.LeaveGuild(null));
        Assert.True(_guild.SetGuildMemberRole("ann", GuildMemberRole.Leader, null));
        Callback<EventCallback>(nameof(IPlayerEventService.SetGuildMemberRole))(null);
        // Handing over the lead lowers the player to co-leader once the server has agreed.
        Assert.Equal(GuildMemberRole.CoLeader, _guild.GetMyGuildMember()!.role);
        // The player now stands below "ann" and is refused before the server is asked.
        Assert.False(_guild.SetGuildMemberRole("ann", GuildMemberRole.Officer, null));
        // The role is taken from the content, even though officer is a step down from co-leader.
        Push(GuildEventType.Promoted, target: Me, content: "OFFICER");
        Assert.Equal(GuildMemberRole.Officer, _guild.GetMyGuildMember()!.role);
        Assert.Equal(LeaveGuildResult.Ok, _guild.LeaveGuild(null));
        Assert.Equal(nameof(IPlayerEventService.LeaveGuild), _playerEvents.Calls[^1].Operation);

        // An event that is not new is history and must not throw the player out of the guild he is
        // in now.
        Push(GuildEventType.Kick, target: Me, isNew: false);
        Assert.True(_guild.IsInGuild());
        Push(GuildEventType.Kick, seq: 101, target: Me);
        // Being thrown out also empties the unread count, and _told shows a single "Leave" for it.
        Assert.True(!_guild.IsInGuild() && _guild.WasKicked() && _guild.GetUnconsumedChatMessageCount() == 0);
        Assert.Equal(["Leave"], _told);
        Join();
        // The player's own leaving ends the membership without marking him as kicked, although the
        // event comes from outside as well.
        Push(GuildEventType.Leave, source: Me);
        Assert.Equal((false, false), (_guild.IsInGuild(), _guild.WasKicked()));
        Assert.Equal(["Leave"], _told);
    }

    /// <summary>So many guilds can be tried out.</summary>
    [Fact]
    public void OnlyTheFirstGuildsCanBeChangedAtOnce()
    {
        _data.FreeGuildJoinCounter = 2;
        _guild.JoinGuild("full", null);
        // A refused join must not use up one of the free ones; otherwise the next join would
        // already start a cooldown.
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.ApplyJoinGuild))(null, new() { errorCode = "full" });
        Join();
        Assert.Null(_guild.GetJoinCooldown());
        // With the counter at 2, the first successful join has no cooldown and the one after this
        // leave has.
        Push(GuildEventType.Leave, source: Me);
        Join();
        // Moves the join half an hour into the past. Of one hour 30 minutes remain, slightly less
        // by the time of the check, hence the range.
        _data.lastJoinedAt -= 30 * 60000;
        Assert.InRange(_guild.GetJoinCooldown()!.Value, TimeSpan.FromMinutes(29), TimeSpan.FromMinutes(30));
    }

    [Fact]
    public void AStateThatDoesNotComeIsAskedForLaterAndLater()
    {
        Join();
        int Fetches() => _events.Calls.Count(call => call.Operation == nameof(IGameEventService.GetGuildState));
        // Answers the latest fetch with an error, which leaves that fetch finished and the next
        // one free to start.
        void Fail(string code) => Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GetGuildState))(null, new() { errorCode = code });
        _guild.RefreshGuildState(null);
        // A fetch is already on its way, so the second call does not send another.
        _guild.RefreshGuildState(null);
        Assert.Equal(1, Fetches());
        List<long> pauses = [];
        // A failure just schedules the next fetch; the count rises when the scheduled action is
        // run by hand at the end of the round.
        for (int i = 0; i < 12; i++)
        {
            Fail(GuildProgression.FETCH_GUILD_ERROR_GENERIC);
            Assert.Equal(i + 1, Fetches());
            var scheduled = _scheduler.Calls.Last(call => call.Operation == nameof(ITimeScheduler.ScheduleCallbackRelative)).Arguments;
            pauses.Add(((Time<Milliseconds>)scheduled[0]!).ToLong());
            ((Action)scheduled[1]!)();
        }
        // The pause doubles with each failure and stops at 300,000. After twelve failures plain
        // doubling would have reached 2,048,000.
        Assert.Equal([1000, 2000, 4000], pauses[..3]);
        Assert.Equal(300000, pauses[^1]);
        Fail("generic");
        // A new connection does not wait for the pause but fetches at once. The second report
        // finds that fetch running, so 13 fetches become 14 and not 15.
        _guild.HandleOnConnectionStatusChanged(ConnectionStatus.Connected);
        _guild.HandleOnConnectionStatusChanged(ConnectionStatus.Connected);
        Assert.Equal(14, Fetches());
        // This error is an answer, not a failure to reach the server: the player is no longer a
        // member, so he is treated as kicked.
        Fail(GuildProgression.FETCH_GUILD_ERROR_NOT_GUILD_MEMBER);
        Assert.True(_guild.WasKicked());

        // An answer about a guild that was left changes nothing.
        Join(Answer("h"));
        // The player is in "h" by now, so a late state of "g" must not bring the old guild back.
        _guild.RefreshGuildState(Answer("g"));
        Assert.Equal("h", _guild.GetCurrentGuildId());

        // Whoever waits for the first one waits on.
        _data.guildState = null;
        _guild.RefreshGuildState(null);
        Fail("generic");
        // The failure is not final as another fetch follows, so the loading state has to stay.
        Assert.True(_guild.IsLoadingInitialGuildState());
    }

    [Fact]
    public void WhatTheChatShowsCountsAsRead()
    {
        Join();
        Push(GuildEventType.Chat, 10, source: Me, content: "hi");
        // What the player wrote himself is not unread.
        Assert.Equal((0, null), (_guild.GetUnconsumedChatMessageCount(), _guild.GetFirstUnconsumedChatMessage()));
        // The messages come out of order and 13 comes twice. Three are unread, and the first by
        // number is 11, not the 12 that arrived first.
        foreach (int seq in new[] { 12, 11, 13, 13 }) Push(GuildEventType.Chat, seq, content: "hi");
        Assert.Equal((3, 11), (_guild.GetUnconsumedChatMessageCount(), _guild.GetFirstUnconsumedChatMessage()!.EventId));
        List<long> shown = [];
        View view = new(message =>
        {
            shown.Add(message.EventId);
            return message.EventId != 13;
        });
        // A new listener is given the kept messages right away, sorted by number and including
        // those already read.
        _guild.SetGuildChatMessageListener(view);
        Assert.Equal([10, 11, 12, 13], shown);
        // The view refused 13, so this one stays unread.
        Assert.Equal(1, _guild.GetUnconsumedChatMessageCount());
        // Removing a view that is not the current one must not cut off the current one, which
        // still gets 14.
        _guild.RemoveGuildChatMessageListener(new View(_ => true));
        Push(GuildEventType.Chat, 14);
        Assert.Equal(14, shown[^1]);

        // More than are kept.
        _guild.RemoveGuildChatMessageListener(view);
        // These 250 messages exceed the 200 that are kept, so some drop out unread. They can no
        // longer be shown and must not stay in the count.
        for (int seq = 15; seq < 265; seq++) Push(GuildEventType.Chat, seq, content: "hi");
        _guild.SetGuildChatMessageListener(new View(_ => true));
        Assert.Equal(0, _guild.GetUnconsumedChatMessageCount());
        // After a restart the server tells again what was read long ago.
        Push(GuildEventType.Chat, 12, content: "hi");
        // Message 12 has dropped out of the kept ones, so it looks new, but its number lies below
        // what was already read.
        Assert.Equal(0, _guild.GetUnconsumedChatMessageCount());
        // Somebody else leads the guild now.
        _guild.SetGuildChatMessageListener(new View(_ => false));
        // The player is named as the source here, yet the event counts as unread, unlike a chat
        // message of his own.
        Push(GuildEventType.InactiveLeader, 300, source: Me, target: "ann");
        Assert.Equal(1, _guild.GetUnconsumedChatMessageCount());
        // An empty text is refused before it is sent.
        Assert.False(_guild.SendGuildChatMessage("", null));
    }

    [Fact]
    public void AGiftThatTheServerRefusesComesBack()
    {
        Join(Answer("g", "MEMBER", Gift("a", "ann", 4)));
        // What others give each other is theirs.
        Push(GuildEventType.DonateToGiftRequest, request: "a", time: _data.LastSessionsLastDonationTimestamp + 1);
        // The request belongs to "ann", so it grows from 4 to 5 while the player's own ore stays
        // at 1.
        Assert.Equal((1, 5), (_pieces["ore"], _guild.GetCurrentGuildState()!.GiftingRequests[0].ReceivedAmount));
        _credits = 10;
        _guild.DonateToGiftRequest("a", (error, reward, type) => _told.Add($"{error?.errorCode} {reward} {type}"));
        // The first gift took the last ore at once, so the second fails although the server has
        // not answered yet.
        _guild.DonateToGiftRequest("a", (error, reward, type) => _told.Add($"{error?.errorCode} {reward} {type}"));
        Assert.Equal([" 20 guildCredits", "NOT_ENOUGH_RESOURCES 0 guildCredits"], _told);
        Assert.Equal([nameof(IQuestEventHandler.JoinedGuild), nameof(IQuestEventHandler.GuildDonatedToGiftRequest)], _quests.Calls.Select(call => call.Operation));
        // The credits go from 10 to the cap of 15, although the reward reported is 20.
        Assert.Equal((0, 15, 6), (_pieces["ore"], _credits, _guild.GetCurrentGuildState()!.GiftingRequests[0].ReceivedAmount));
        Assert.Equal(0, _guild.GetNotSeenGiftingRequestsCount());
        // The request is gone by then, also from the chat.
        View chat = new(_ => true);
        _guild.SetGuildChatMessageListener(chat);
        // The new state lacks the request, so its message has to leave the chat as well.
        _guild.RefreshGuildState(Answer());
        Assert.Equal("a", chat.Removed.Single().RequestId);
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GuildDonateToGiftRequest))(null, new());
        // The refusal takes back the 5 credits that really arrived, not the promised 20, and
        // returns the ore. It must cope with the request being gone.
        Assert.Equal((1, 10), (_pieces["ore"], _credits));
        // The quest was told of the gift at once and is told the opposite amount now, so the sum
        // is zero.
        Assert.Equal(0, _quests.Calls.FindAll(call => call.Operation == nameof(IQuestEventHandler.GuildDonatedToGiftRequest)).Sum(call => (int)call.Arguments[0]!));
        // The same refusal with the request still there: it rises to 5 with the gift and falls
        // back to 4.
        _guild.RefreshGuildState(Answer("g", "MEMBER", Gift("a", "ann", 4)));
        _guild.DonateToGiftRequest("a", null);
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GuildDonateToGiftRequest))(null, new());
        Assert.Equal(4, _guild.GetCurrentGuildState()!.GiftingRequests[0].ReceivedAmount);
    }

    [Fact]
    public void MembersAskForUpgradesAndGetThemFromOthers()
    {
        Join();
        List<string> errors = [];
        void Ask(string id, RewardType type = RewardType.Upgrade) => _guild.CreateGiftRequest(type, id, error => errors.Add($"{error?.errorCode}"));
        View view = new(_ => true);
        _guild.SetGuildChatMessageListener(view);
        Ask("ore", RewardType.Item);
        Ask("relic");
        // Requests that were refused locally must not start the cooldown.
        Assert.True(_guild.RemainingGiftingRequestCooldown() < TimeSpan.Zero);
        Ask("ore");
        Ask("ore");
        // The third entry is empty because success is reported before the server answers; the
        // cooldown then stops the fourth try.
        Assert.Equal(["NO_UPGRADE", "MISSING_RARITY", "", "REMAINING_COOLDOWN"], errors);
        GiftingRequest request = _guild.GetCurrentGuildState()!.GiftingRequests.Single();
        // A gift that is told twice is one gift.
        long known = _data.LastSessionsLastDonationTimestamp, given = known + 1;
        for (int i = 0; i < 2; i++) Push(GuildEventType.DonateToGiftRequest, request: request.Id, time: given);
        // Both events carry the same time, so the second is recognised: one ore is added to the
        // one the player had.
        Assert.Equal((2, 1), (_pieces["ore"], request.ReceivedAmount));
        // The caller hears a second time, now with the error. The request leaves the guild and the
        // chat again.
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GuildCreateGiftRequest))(null, new() { errorCode = "REFUSED" });
        Assert.Equal("REFUSED", errors[^1]);
        Assert.Empty(_guild.GetCurrentGuildState()!.GiftingRequests);
        Assert.Equal(request.Id, view.Removed.Single().RequestId);

        // Since the player joined, two members gave something, and one of them has left.
        GiftingRequestDto gift = Gift("m", Me, 3);
        long later = _data.LastSessionsLastDonationTimestamp + 5;
        // The gift at the known time is old and does not count. Three are newer, two from "ann"
        // and one from "bob".
        gift.donations = [new() { userId = "ann", donatedAt = known }, .. new[] { "ann", "ann", "bob" }.Select(id => new GiftingRequestDonationDto { userId = id, donatedAt = later })];
        _guild.RefreshGuildState(Answer("g", "MEMBER", gift));
        NewGuildDonationsToMe donations = _guild.GetNewGuildDonationsToMe()!.Value;
        // The total includes the gift from "bob", but he is not in the member list of the answer
        // and so is not named as a donor.
        Assert.Equal((3, 2, "ann"), (donations.Amount, donations.Donors.Single().Value, donations.Donors.Single().Key.UserId));
    }

    [Fact]
    public void AnUpgradeCanBeAskedForOnceInAWhile()
    {
        _values.guildGiftingRequestTimeoutInH = 8;
        _events.On(nameof(IGameEventService.IsOnline), _ => true);
        Assert.Equal(CanAskGuildForUpgrade.NotInGuild, Ask());
        Join();
        // An amount is set for Rare alone, and the two higher rarities are refused. Nothing has
        // been asked yet, so no cooldown hides the other reasons.
        Assert.Equal(
            [CanAskGuildForUpgrade.Yes, CanAskGuildForUpgrade.UpgradeTooRare, CanAskGuildForUpgrade.UpgradeTooRare, CanAskGuildForUpgrade.NotReachedXpLevel],
            [Ask(), Ask(UpgradeRarity.Epic), Ask(UpgradeRarity.Legendary), Ask(hasReachedLevel: false)]);
        _guild.SetRemainingGiftingRequestCooldown(TimeSpan.FromHours(2));
        // The clock runs on between setting and reading, so the rest may be slightly below 2
        // hours.
        Assert.InRange(_guild.RemainingGiftingRequestCooldown().TotalHours, 1.9, 2);
        Assert.Equal(CanAskGuildForUpgrade.CooldownNotOver, Ask());

        CanAskGuildForUpgrade Ask(UpgradeRarity rarity = UpgradeRarity.Rare, bool hasReachedLevel = true) =>
            _guild.CanAskGuildForUpgrade(Fake<IUpgradeModel>.New().On(nameof(IUpgradeModel.GetRarity), _ => rarity).Object, hasReachedLevel);
    }

    [Fact]
    public void LevelsOfTheGuildAreClaimedOneByOne()
    {
        List<string?> given = [];
        // Writes down the ids of the rewards handed out, so a reward given twice would show up
        // twice.
        _loot.On(nameof(ILootProgression.ProcessRewardsLocally), arguments =>
        {
            given.AddRange(((List<Reward>)arguments[0]!).Select(reward => reward.Id));
            return new LootResult();
        });
        Join();
        // Level 1 needs 70 xp for the next. Level 2 is the last one configured, so it needs 0 and
        // counts as the maximum.
        Assert.Equal([(70, false), (0, true)], new[] { 1, 2 }.Select(level => (_guild.GetGuildXpForNextLevel(new(level)), _guild.IsMaxGuildLevel(new(level)))));
        // A level beyond the list, such as 9, falls back to the last value known, 25.
        Assert.Equal([(20, null), (25, null), (25, null)], new[] { 1, 2, 9 }.Select(level => _guild.GetLastGuildImprovementValues(new(level), GuildImprovementType.maxMembers)));
        // An improvement that no level mentions yields 0 instead of failing.
        Assert.Equal((0, null), _guild.GetLastGuildImprovementValues(new(2), GuildImprovementType.bombDamage));
        Assert.Equal(20, _guild.ClaimGuildLevelUp()!.improvements.Single().guildImprovementValue1);
        // The server answers what it was asked before the claim.
        _guild.RefreshGuildState(Answer());
        // The state just received still offers the level that was claimed. It must not be given
        // again, so the gems come once and the server is asked once.
        Assert.Null(_guild.ClaimGuildLevelUp());
        Assert.Equal(["gems"], given);
        Assert.Equal(["g", 1], _events.Calls.Single(call => call.Operation == nameof(IGameEventService.ClaimGuildLevelUp)).Arguments[..2]);
    }

    [Fact]
    public void PlayersAskGuildsToTakeThem()
    {
        long now = new TimeSource().GetServerTime().ToLong();
        _features.On(nameof(IFeatureUnlocker.HasUnlockedGuilds), _ => false);
        // Asking is impossible until guilds are unlocked, whatever the requests look like.
        Assert.NotEqual(GuildJoinRequestResult.CanRequestJoin, _guild.CanSendRequestToJoinGuild("old"));
        _features.On(nameof(IFeatureUnlocker.HasUnlockedGuilds), _ => true);
        // The cooldown is 1000 milliseconds. "old" was refused 5 seconds ago and is over it; the
        // time of "recent" lies a minute ahead, so it cannot run out during the test.
        _data.joinRequests = [new() { guildId = "old", rejectedOn = now - 5000 }, new() { guildId = "recent", rejectedOn = now + 60000 }];
        Assert.Equal(
            [GuildJoinRequestResult.CanRequestJoin, GuildJoinRequestResult.CooldownAfterRejection],
            new[] { "old", "recent" }.Select(_guild.CanSendRequestToJoinGuild));
        // With "g" and "h" pending and "recent" still cooling down, the limit of 3 is reached for
        // a further guild.
        foreach (string guildId in new[] { "g", "h" }) _guild.RequestToJoinGuild(guildId, null);
        // What is pending can be taken back, and "old" no longer counts.
        Assert.Equal(
            [GuildJoinRequestResult.MaxPendingRequestsReached, GuildJoinRequestResult.PendingRequest], new[] { "x", "g" }.Select(_guild.CanSendRequestToJoinGuild));
        // Starts as null so that the check below also fails if the callback is not called at all.
        bool? wasPending = null;
        _guild.CancelJoinGuildRequest("h", null);
        Assert.Equal("h", _events.Calls.Single(call => call.Operation == nameof(IGameEventService.CancelJoinGuildRequest)).Arguments[0]);
        // Cancelling freed the place, so "h" can be asked again. The callback looks at the state
        // itself, to show that the request is withdrawn before the caller hears of the refusal.
        _guild.RequestToJoinGuild("h", _ => wasPending = _guild.CanSendRequestToJoinGuild("h") == GuildJoinRequestResult.PendingRequest);
        Callback<EventCallback>(nameof(IGameEventService.RequestToJoinGuild))(new());
        Assert.False(wasPending);
        _guild.OnGuildJoinRequestAcceptedUserEvent(new() { userId = Me, guildId = "g" });
        // Being accepted clears the pending request, while the refusal that is still cooling down
        // stays.
        Assert.Equal(["recent"], _data.joinRequests.Select(request => request.guildId));
        // The acceptance alone does not finish the join. The quest and the "Join" report wait
        // until the guild's state has been fetched.
        Assert.Empty(_quests.Calls);
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GetGuildState))(Answer(), null);
        Assert.Equal(["Join"], _told);
        Assert.Equal(nameof(IQuestEventHandler.JoinedGuild), Assert.Single(_quests.Calls).Operation);
        Assert.NotEqual(GuildJoinRequestResult.CanRequestJoin, _guild.CanSendRequestToJoinGuild("x"));

        // The other side
        _told.Clear();
        foreach (string user in new[] { "x", "x", "y" }) _guild.OnGuildJoinRequestNewApplicationUserEvent(new() { guildId = "g", userId = user, createdOn = 1 });
        Assert.Equal(2, _guild.GetPendingGuildJoinRequestsAmount());
        _guild.OnGuildJoinRequestRejectedUserEvent(new() { guildId = "g", userId = "x", rejectedOn = now + 60000 });
        // Four events came but three were reported: the repeated application of "x" changes
        // nothing. After the refusal "y" alone is pending.
        Assert.Equal((1, 3), (_guild.GetPendingGuildJoinRequestsAmount(), _told.Count));
        // Two members and a maximum of 2 make the guild full, so nobody can be accepted.
        _guild.GetCurrentGuildState()!.MaxMembersAmount = 2;
        Assert.False(_guild.AcceptJoinGuildRequest("x", null));
        _guild.GetCurrentGuildState()!.MaxMembersAmount = 3;
        // An applicant who was refused before can still be accepted.
        Assert.True(_guild.AcceptJoinGuildRequest("x", null));
        Callback<EventCallback>(nameof(IGameEventService.AcceptJoinGuildRequest))(new());
        // Accepting removes "x" from the list at once; the server's error puts the request back,
        // now at the end.
        Assert.Equal(["y", "x"], _guild.GetCurrentGuildState()!.JoinRequests.Select(request => request.userId));
    }

    [Fact]
    public void MembersMarkTargetsOfTheWarForAll()
    {
        Join();
        const string Marked = """{"warZoneId":"z","targetId":"none"}""";
        // Three events that must not reach the war: the player's own, one for the unknown zone
        // "q", and one with broken JSON.
        Push(GuildEventType.GuildWarTargetMarked, source: Me, content: Marked);
        Push(GuildEventType.GuildWarTargetMarked, content: Marked.Replace("z\"", "q\""));
        Push(GuildEventType.GuildWarTargetMarked, content: "{");
        Assert.DoesNotContain(_war.Calls, call => call.Operation == nameof(IGuildWarsSharedState.NotifyStateChange));
        Push(GuildEventType.GuildWarTargetMarked, content: Marked);
        // The order counts: the state change is announced after the target and the log entry are
        // in place, so listeners see both.
        Assert.Equal(
            [nameof(IGuildWarPhaseProgression.MarkTargetLocally), nameof(IGuildWarPhaseProgression.AddMarkTargetActivityLogLocally), nameof(IGuildWarsSharedState.NotifyStateChange)],
            _war.Calls.TakeLast(3).Select(call => call.Operation));
        // Broken content is logged as a warning and goes no further; the other ignored events
        // leave no such line.
        Assert.Single(_log.Lines, line => line.StartsWith("Warning Cannot deserialize GuildWarTargetMarkedChannelEventDto event content: "));
    }

    [Fact]
    public void TheChatsEventsAreHandledOnceThoughBothChannelsBringThem()
    {
        Join();
        _guild.HandleGuildStateChangeForChat();
        // Takes the listener that was registered first and feeds it directly, past the fake
        // channel manager.
        var guild = (IChannelEventHandler)_channels.Calls.Find(call => call.Operation == nameof(IChannelManager.AddChannelEventListener)).Arguments[1]!;
        guild.HandleOnChannelEventReceived(JsonConvert.DeserializeObject<EventDto>("""{"seq":9,"type":"GuildChatEvent","content":"hi"}""")!);
        // A chat event arriving here is passed over without being counted and without an error in
        // the log.
        Assert.Equal(0, _guild.GetUnconsumedChatMessageCount());
        Assert.DoesNotContain(_log.Lines, line => line.StartsWith("Error"));
    }

    [Fact]
    public void AGuildChangesItsNameOnlySoOften()
    {
        CanCreateOrEditGuild Edit(string name, string? text = null) => _guild.EditGuild(new() { Name = name, Description = text }, error => _told.Add($"{error?.errorCode}"));
        // Plays the server's answer to the latest edit; null means it agreed.
        void Tell(Error? error) => Callback<EventCallback>(nameof(IGameEventService.EditGuild))(error);
        Assert.Equal(CanCreateOrEditGuild.NotInGuild, Edit("Foxes"));
        Join();
        Assert.Equal([CanCreateOrEditGuild.GuildNameTooShort, CanCreateOrEditGuild.Yes], [Edit("ab"), Edit("Foxes")]);
        Tell(new() { errorCode = "taken" });
        GuildState guild = _guild.GetCurrentGuildState()!;
        // A refused edit leaves the old name and does not use up the one change allowed.
        Assert.Equal(("Wolves", 1), (guild.Name, _guild.GetNamesChangesLeft()));
        Edit("Foxes");
        Tell(null);
        Assert.Equal(("Foxes", 0), (guild.Name, _guild.GetNamesChangesLeft()));
        // Everything else can still be changed.
        Assert.Equal([CanCreateOrEditGuild.NameCannotBeChanged, CanCreateOrEditGuild.Yes], [Edit("Bears"), Edit("Foxes", "new")]);
        // This answers the edit with the unchanged name "Foxes". It sets the description and does
        // not count as a change of name.
        Tell(null);
        Assert.Equal(("Foxes", "new", 1), (guild.Name, guild.Description, guild.NameChangesAmount));
        // One entry for each answer of the server. Names refused locally are reported by the
        // return value, not by the callback.
        Assert.Equal(["taken", "", ""], _told);
    }

    [Fact]
    public void WhoLeavesIsOutOnlyWhenTheServerSaysSo()
    {
        Join(Answer("g", "MEMBER"));
        _guild.LeaveGuild(null);
        // While the answer is awaited the player is still a member and is marked as leaving.
        Assert.Equal((true, true), (_guild.IsInGuild(), _guild.IsLeavingGuild()));
        // A refusal ends the leaving but not the membership, so he can try again.
        Callback<EventCallback>(nameof(IPlayerEventService.LeaveGuild))(new());
        Assert.Equal((true, false), (_guild.IsInGuild(), _guild.IsLeavingGuild()));
        _guild.LeaveGuild(null);
        Callback<EventCallback>(nameof(IPlayerEventService.LeaveGuild))(null);
        // Going by his own wish must not look like being thrown out.
        Assert.Equal((false, false, false), (_guild.IsInGuild(), _guild.IsLeavingGuild(), _guild.WasKicked()));
        Assert.Equal(["Leave"], _told);
        // Somebody else's page tells when the player is no longer among the members.
        Join();
        _guild.ViewGuild("g", null, null);
        GetGuildStateResponseDto without = Answer();
        // The player stands first in the answer, so this takes him out of the member list.
        without.guild!.members!.RemoveAt(0);
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GetGuildState))(without, null);
        Assert.True(!_guild.IsInGuild() && _guild.WasKicked());
    }

    /// <summary>What others do is seen at once; the player's own deeds are known already, and chatting changes nothing but the chat.</summary>
    [Theory]
    [InlineData(GuildEventType.Leave, "ann", true, null)]
    [InlineData(GuildEventType.Join, "ann", true, null)]
    [InlineData(GuildEventType.Kick, "ann", false, null)]
    [InlineData(GuildEventType.Chat, "ann", false, null)]
    [InlineData(GuildEventType.Replay, "ann", false, null)]
    [InlineData(GuildEventType.GuildBossEncounterStarted, "ann", false, nameof(IGuildBossProgression.ApplyEncounterStartedEvent))]
    [InlineData(GuildEventType.GuildBossEncounterCompleted, "ann", false, nameof(IGuildBossProgression.ApplyEncounterCompletedEvent))]
    [InlineData(GuildEventType.GuildBossKilled, "ann", false, nameof(IGuildBossProgression.ApplyEncounterKilledEvent))]
    [InlineData(GuildEventType.GuildWarTargetRemoved, "ann", false, nameof(IGuildWarPhaseProgression.RemoveTargetLocally))]
    [InlineData(GuildEventType.GuildWarTargetRemoved, Me, false, null)]
    [InlineData(GuildEventType.GuildWarAutoPickBattlefieldLevelSet, "ann", false, nameof(IGuildWarsSharedState.SetAutoPickBattlefieldLevelLocally))]
    [InlineData(GuildEventType.GuildWarAutoPickBattlefieldLevelSet, Me, false, null)]
    public void AnEventOfTheGuildReachesWhomItConcerns(GuildEventType type, string source, bool asksAnew, string? told)
    {
        Join();
        // Joining itself calls these fakes; cleared, they hold just what the event causes.
        _boss.Calls.Clear();
        _war.Calls.Clear();
        Push(type, source: source, content: "{}");
        Assert.Equal(asksAnew ? 1 : 0, _events.Calls.Count(call => call.Operation == nameof(IGameEventService.GetGuildState)));
        // Keeps the calls that change something and leaves out queries and entries in the activity
        // log.
        Assert.Equal(told == null ? [] : [told], _boss.Calls.Concat(_war.Calls).Select(call => call.Operation).Where(it => it.StartsWith("Apply") || it.EndsWith("Locally") && !it.StartsWith("Add")));
    }

    [Fact]
    public void ARefusedPlayerWaitsAndMayBeTakenLater()
    {
        long now = new TimeSource().GetServerTime().ToLong();
        _values.guildJoinRequestCooldownAfterRejection = 60000;
        _guild.RequestToJoinGuild("g", null);
        // There is nothing to wait for while the request is pending; the minute starts with the
        // refusal.
        Assert.Equal(TimeSpan.Zero, _guild.GetTimeToWaitToRequestGuildJoinAgain("g"));
        _guild.OnGuildJoinRequestRejectedUserEvent(new() { userId = Me, guildId = "g", rejectedOn = now });
        Assert.InRange(_guild.GetTimeToWaitToRequestGuildJoinAgain("g").TotalSeconds, 50, 60);
        List<string?> refusals = [];
        // Both refusals are made locally: one for the running cooldown, the other because "x" was
        // not asked. The server has seen just the first request.
        _guild.RequestToJoinGuild("g", error => refusals.Add(error.errorCode));
        _guild.CancelJoinGuildRequest("x", error => refusals.Add(error.errorCode));
        Assert.Equal(["CooldownAfterRejection", "JOIN_REQUEST_DOESNT_EXIST"], refusals);
        Assert.Single(_events.Calls, call => call.Operation == nameof(IGameEventService.RequestToJoinGuild));
        // Somebody else of the guild was kinder.
        _guild.OnGuildJoinRequestAcceptedUserEvent(new() { userId = Me, guildId = "g" });
        // The acceptance also removes the refused request for this guild, cooldown or not.
        Assert.Empty(_data.joinRequests);

        // The other side: who is refused is off the list, and back on it when the server does not agree.
        Callback<EventCallback<GetGuildStateResponseDto>>(nameof(IGameEventService.GetGuildState))(Answer(), null);
        // An application to another guild must not land in this one's list.
        foreach (string guild in new[] { "other", "g" }) _guild.OnGuildJoinRequestNewApplicationUserEvent(new() { guildId = guild, userId = "x", createdOn = 1 });
        Assert.Equal(1, _guild.GetPendingGuildJoinRequestsAmount());
        _guild.RejectJoinGuildRequest("x", null);
        Assert.Equal(0, _guild.GetPendingGuildJoinRequestsAmount());
        Callback<EventCallback>(nameof(IGameEventService.RejectJoinGuildRequest))(new());
        // The refusal hides the applicant at once; the server's error brings him back.
        Assert.Equal(1, _guild.GetPendingGuildJoinRequestsAmount());
        // The user id matches but the guild does not, so the application stays.
        _guild.OnGuildJoinRequestCanceledUserEvent(new() { guildId = "other", userId = "x" });
        Assert.Equal(1, _guild.GetPendingGuildJoinRequestsAmount());
        _guild.OnGuildJoinRequestCanceledUserEvent(new() { guildId = "g", userId = "x" });
        Assert.Equal(0, _guild.GetPendingGuildJoinRequestsAmount());
        // Plain members are not bothered.
        _guild.OnGuildJoinRequestNewApplicationUserEvent(new() { guildId = "g", userId = "y", createdOn = 1 });
        // The application of "y" was received, yet the count is 0 because a plain member may not
        // decide on it.
        _guild.GetMyGuildMember()!.role = GuildMemberRole.Member;
        Assert.Equal(0, _guild.GetPendingGuildJoinRequestsAmount());
    }

    /// <summary>What members buy brings something for all, for some days.</summary>
    [Fact]
    public void GiftsForTheWholeGuildWaitInTheInbox()
    {
        long now = new TimeSource().GetServerTime().ToLong();
        // Each gift runs for 3 days and carries 5 gems beside 900 gold, so a sum that mixed up the
        // resources would be noticed.
        GuildSubscriptionClaimableInboxItem Gift(string owner, int day, long next, bool claimed = false) => new()
        {
            ownerId = owner, createdAt = day, latestScheduleInterval = day, intervalCount = 3, nextAvailableAt = next, claimed = claimed,
            rewards = [.. new[] { ("gems", 5), ("gold", 900) }.Select(it => new RewardDto { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = it.Item1, amount = it.Item2 })],
        };
        // The fake returns this very list, so items added or removed later are seen by _guild.
        List<IInboxItem> items = [Gift("ann", 3, now + 60000), Gift(Me, 1, now - 1, claimed: true), Gift(Me, 2, now - 1)];
        _inbox.On(nameof(IInboxProgression.GetInboxItems), _ => items);
        Join();
        // Two unclaimed gifts of 5 gems make 10. The one from "ann" counts although it opens a
        // minute later; the claimed one does not.
        Assert.Equal((true, 10), (_guild.HasUnclaimedOfferRewards(), _guild.GetClaimableCommunityRewardResourceAmount(ResourceType.gems)));
        Assert.Equal(2, _guild.GetNewestCurrentPlayerGuildSubscriptionClaimableInboxItem()!.latestScheduleInterval);
        // The last day is over.
        items.Add(Gift(Me, 3, now - 1));
        // Day 3 of 3 is the end of the subscription, so the newest gift no longer counts as a
        // running one.
        Assert.Null(_guild.GetNewestCurrentPlayerGuildSubscriptionClaimableInboxItem());
        items.RemoveAll(item => item is GuildSubscriptionClaimableInboxItem { claimed: false });
        Assert.Equal((false, 0), (_guild.HasUnclaimedOfferRewards(), _guild.GetClaimableCommunityRewardResourceAmount(ResourceType.gems)));
    }

    [Fact]
    public void TheChatKnowsMembersByTheNameOfToday()
    {
        Join();
        foreach (int seq in new[] { 11, 12 }) Push(GuildEventType.Chat, seq, content: "hi");
        _guild.SetAllMessagesConsumed();
        Assert.Equal((0, null), (_guild.GetUnconsumedChatMessageCount(), _guild.GetFirstUnconsumedChatMessage()));
        List<string> shown = [];
        _guild.SetGuildChatMessageListener(new View(message =>
        {
            shown.Add($"{message.EventId} {((GuildChatMessage)message).SourceUser!.Name}");
            return true;
        }));
        shown.Clear();
        GetGuildStateResponseDto answer = Answer();
        answer.guild!.members![1].displayName = "Anna";
        _guild.RefreshGuildState(answer);
        // A changed name sends the kept messages to the view again, with the name from the new
        // state.
        Assert.Equal(["11 Anna", "12 Anna"], shown);
        _guild.RefreshGuildState(answer);
        // The same state once more changes no name, so nothing is shown again.
        Assert.Equal(2, shown.Count);
    }

    [Fact]
    public void WhoIsThrownOutIsGoneWhenTheServerSaysSo()
    {
        Join();
        int Asked() => _events.Calls.Count(call => call.Operation == nameof(IGameEventService.GetGuildState));
        // The error comes first, so the check at the start of the second round shows that a failed
        // kick fetches no new state.
        foreach (Error? error in new[] { new Error(), null })
        {
            Assert.Equal(0, Asked());
            _guild.KickMemberFromGuild("g", "ann", answer => Assert.Same(error, answer));
            Callback<EventCallback<KickGuildMemberResponseDto>>(nameof(IPlayerEventService.KickGuildMember))(new(), error);
        }
        // Success fetches the state once, as the kicked member has to disappear from it.
        Assert.Equal(1, Asked());
    }

    [Fact]
    public void OfficersSeeWhoAsksAndWhoAsksAgain()
    {
        Join();
        void Apply(string user) => _guild.OnGuildJoinRequestNewApplicationUserEvent(new() { guildId = "g", userId = user, createdOn = 1 });
        Apply("x");
        List<JoinGuildRequestUser>? users = null;
        _guild.GetJoinGuildRequests("g", (found, _, _) => users = found);
        Callback<EventCallback<GetJoinGuildRequestResponseDto>>(nameof(IGameEventService.GetJoinGuildRequests))(
            new() { joinRequests = [new() { userId = "y", displayName = "Yva", createdOn = 5000 }, new() { userId = "z" }] }, null);
        // Times come in milliseconds, so 5000 is 5 seconds after the epoch. A missing name becomes
        // empty and a missing time the epoch itself.
        Assert.Equal(["Yva 5", " 0"], users!.Select(it => $"{it.user.displayName} {(it.appliedOn - DateTime.UnixEpoch).TotalSeconds}"));
        // The fetched list replaces the local one: "x" is not in it and is dropped, leaving "y"
        // and "z".
        Assert.Equal(2, _guild.GetPendingGuildJoinRequestsAmount());
        _guild.RejectJoinGuildRequest("y", null);
        // Applying again right after a refusal does not count, so "z" alone is pending.
        Apply("y");
        Assert.Equal(1, _guild.GetPendingGuildJoinRequestsAmount());
        // Moves the refusal to the distant past, beyond the cooldown of 1000 milliseconds. The new
        // application then counts.
        _guild.GetCurrentGuildState()!.JoinRequests.Single(request => request.userId == "y").rejectedOn = 1;
        Apply("y");
        // The old entry of "y" is not doubled: two are pending and two are in the list.
        Assert.Equal((2, 2), (_guild.GetPendingGuildJoinRequestsAmount(), _guild.GetCurrentGuildState()!.JoinRequests.Count));
    }

    [Theory, InlineData("ann", 1), InlineData(Me, 0)]
    public void WhatOthersDoForAQuestOfTheGuildCountsOnce(string source, int times)
    {
        Join();
        // Joining may already have called this fake, so the count starts anew here.
        _guildQuests.Calls.Clear();
        Push(GuildEventType.GuildQuestUpdated, source: source, content: """{"questId":"q","newAmount":3}""");
        // The player's own contribution is left out when its event comes back, or it would be
        // counted twice.
        Assert.Equal(times, _guildQuests.Calls.Count(call => call.Operation == nameof(IGuildQuestProgression.OnGuildQuestUpdatedGuildEvent)));
    }
}
