/*
 * Exercises how numbered channel events are taken in and how an unfinished battle is reported
 * after a restart, with fakes in place of the services. Where the code under test registers its
 * handler through AddChannelEventListener, the test catches that handler, feeds it events by hand
 * and then reads the calls recorded on the fakes and the lines in _log. The catching callback
 * therefore has to be set before the factory or progression that registers is run. The battle test
 * keeps its save file in a local string that outlives each simulated start.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta.Tests;

public class ChannelTests
{
    /// <summary>
    /// xUnit builds a new instance of the class for each test case, so recorded calls and log lines
    /// start empty, and exact counts and Calls[^1] can be relied on.
    /// </summary>
    private readonly Fake<IChannelManager> _channels = Fake<IChannelManager>.New();
    private readonly TestLog _log = new();

    /// <summary>
    /// The expected number is the largest of 0, last and newest - backlog. With backlog 50 and last
    /// 30 the first update gets 80; a newest of 40 then gives 30, as 40 - 50 is lower, while a
    /// newest of 100 gives 100 - 50 = 50.
    /// </summary>
    [Theory]
    [InlineData(0, 40, 12, 40)]
    [InlineData(50, 40, 0, 0)]
    [InlineData(50, 40, 30, 30)]
    [InlineData(50, 100, 30, 50)]
    public void AChannelBeginsWithWhatWasMissed(int backlog, long newest, long last, long expected)
    {
        ChannelEventController controller = new(ChannelType.guild, _channels.Object, (_, _) => { }, _log, backlog);
        controller.UpdateChannel("id", last + backlog, false);
        Assert.Equal(expected, controller.UpdateChannel("id", newest, true).seq);
    }

    [Fact]
    public void AfterAGapEventsComeAgain()
    {
        List<(long, bool)> handled = [];
        var lost = 0;
        ChannelEventController controller = new(ChannelType.guild, _channels.Object, (channelEvent, isNew) => handled.Add((channelEvent.seq, isNew)), _log, 10, () => lost++);
        controller.UpdateChannel("id", 30, false);
        controller.UpdateChannel("id", 40, false);
        // The last update named 40 as the newest, so 35, within the backlog of 10, is handled as
        // not new, and 41 as new.
        Assert.True(controller.HandleOnChannelEventReceived(new() { seq = 35 }));
        Assert.True(controller.HandleOnChannelEventReceived(new() { seq = 41 }));
        // 43 straight after 41 leaves out 42: the event is refused, and the manager is called with
        // 41, the last number handled, and true.
        Assert.False(controller.HandleOnChannelEventReceived(new() { seq = 43 }));
        Assert.Equal([(35, false), (41, true)], handled);
        Assert.Equal([ChannelType.guild, 41L, true], _channels.Calls[^1].Arguments);
        // The server has it no more: asking for ever would bring nothing.
        Assert.Equal(0, lost);
        // Sent a second time, the same event is accepted despite the gap. The loss callback runs
        // once, and the latest call to the manager carries 43 and false.
        Assert.True(controller.HandleOnChannelEventReceived(new() { seq = 43 }));
        Assert.Equal(((43L, true), 1), (handled[^1], lost));
        Assert.Equal([ChannelType.guild, 43L, false], _channels.Calls[^1].Arguments);
    }

    /// <summary>Such an event only moves the channel's number on.</summary>
    [Fact]
    public void NothingToTellIsNoErrorOfAGuildWar()
    {
        // Has to come before the factories, or their registrations would go uncaught.
        var handlers = Listen();
        GuildWarsEventControllerFactory.Create(_channels.Object, Fake<IEventHandler<GuildWarsEventType>>.New().Object, _log, () => { });
        GuildWarsPreparationEventControllerFactory.Create(_channels.Object, Fake<IEventHandler<GuildWarsPreparationEventType>>.New().Object, _log, () => { });
        foreach (var handler in handlers) handler.HandleOnChannelEventReceived(new() { seq = 1, type = "Dummy" });
        // With no handlers the loop above would do nothing and the log would be empty anyway; the
        // count rules that out.
        Assert.Equal(2, handlers.Count);
        Assert.Empty(_log.Lines);
    }

    /// <summary>
    /// Both handlers get each event, guild channel first, so the expected list reads in pairs.
    /// GuildChatEvent is Ignore on the guild channel and Chat on the chat channel; GUILD_UPDATED is
    /// GuildUpdated and then Unknown. The lower-case name and null are Unknown on both.
    /// </summary>
    [Fact]
    public void ChatThatComesTwiceIsHandledOnce()
    {
        var handlers = Listen();
        var guild = Fake<IEventHandler<GuildEventType>>.New();
        GuildChannelEventControllerFactory.Create(_channels.Object, guild.Object, _log, 0, () => { });
        GuildChannelEventControllerFactory.CreateChat(_channels.Object, guild.Object, _log, 5);
        int seq = 0;
        foreach (string? type in new[] { "GuildChatEvent", "GUILD_UPDATED", "guildchatevent", null })
        {
            seq++;
            foreach (IChannelEventHandler handler in handlers) handler.HandleOnChannelEventReceived(new() { seq = seq, type = type });
        }
        Assert.Equal(
            [
                GuildEventType.Ignore, GuildEventType.Chat, GuildEventType.GuildUpdated, GuildEventType.Unknown, GuildEventType.Unknown, GuildEventType.Unknown,
                GuildEventType.Unknown, GuildEventType.Unknown,
            ], guild.Calls.Select(call => (GuildEventType)call.Arguments[0]!));
        // Five Unknown results leave just three lines, so not every Unknown is logged as an error.
        Assert.Equal(3, _log.Lines.Count);
        Assert.Equal("Error Receiving unknown channel event GUILD_UPDATED on guildchat channel", _log.Lines[0]);
    }

    [Fact]
    public void TheServerTellsThePlayerWhatToFetch()
    {
        UserProgressionData data = new() { lastUserChannelEventId = 7 };
        IChannelEventHandler? user = null;
        // Set before the constructor below, which is what registers the handler; otherwise user
        // would still be null in the loop.
        _channels.On(nameof(IChannelManager.AddChannelEventListener), arguments =>
        {
            user = (IChannelEventHandler)arguments[1]!;
            return null;
        });
        var save = Fake<IUserProgressionSave>.New();
        var inbox = Fake<IInboxProgression>.New();
        var war = Fake<IGuildWarPhaseProgression>.New();
        _ = new UserChannelProgression(
            _channels.Object, MetaServices.Quiet with { Logger = _log, State = data, Save = save.Object },
            TestFeatures.With(inbox.Object, war.Object), data.guildWar);
        data.PostSyncFromPlayerState();

        foreach (string json in new[]
        {
            """{"seq":7,"type":"NewInboxItemsAvailable"}""", """{"seq":8,"type":"NewInboxItemsAvailable"}""", """{"seq":9,"type":"OfALaterVersion"}""",
            """{"seq":10,"type":"GuildWarEndOfWarReward","content":"{","data":{"warReward":{"season":3}}}""",
            """{"seq":11,"type":"GuildWarEndOfWarReward","content":"{"}""", """{"seq":12,"type":"GuildWarEndOfWarReward"}""",
            """{"seq":13,"type":"GuildQuestClaimed","data":{"currentGuildLevel":-1}}""",
        }) user!.HandleOnChannelEventReceived(JsonConvert.DeserializeObject<EventDto>(json)!);

        // Events 7 and 8 both announce inbox items, but 7 equals lastUserChannelEventId and counts
        // as seen, so just 8 causes a fetch.
        Assert.Single(inbox.Calls);
        // Event 10 gives the reward from its data although its content is broken JSON. Events 11
        // and 12 have no data and add none.
        Assert.Equal(3, Assert.Single(data.guildWar.warRewards).season);
        Assert.Single(war.Calls);
        Assert.Equal(7, save.Calls.Count);
        Assert.Equal(["Error", "Warning", "Warning"], _log.Lines.Select(line => line.Split(' ')[0]).Where(level => level != "Info"));
    }

    [Fact]
    public void ABattleThatWasLeftIsReportedAtTheNextStart()
    {
        string? file = null;
        bool isFull = false;
        // Stands in for the disk: a failed save returns false and leaves the former content in
        // place.
        var files = Fake<IHashedProgressionSaveLoad>.New().On(nameof(IHashedProgressionSaveLoad.Save), arguments =>
        {
            if (!isFull) file = (string?)arguments[1];
            return !isFull;
        });
        files.On(nameof(IHashedProgressionSaveLoad.LoadAndValidateFile), arguments =>
        {
            // This argument is written, not read: it tells the caller that no file exists yet.
            arguments[1] = file == null;
            return file;
        });
        var events = Fake<IGameEventService>.New();
        // Acts as a restart of the game: a new progression reads whatever the last save left in
        // file, while events and _log carry on across starts.
        BattleReconciliationProgression Start()
        {
            BattleReconciliationProgression progression = new(BattleReconciliationProgressionData.Load(files.Object), _log, new TimeSource(), events.Object);
            progression.Init();
            return progression;
        }

        BattleReconciliationProgression battles = Start();
        battles.StartBattle(3, KalnBattle.GameMode.Waves, new("event"));
        // Battle 3 was never closed; the report below names 4, so the later start takes its place.
        battles.StartBattle(4, KalnBattle.GameMode.Waves, new("event"));
        for (int i = 0; i < 2; i++) battles.SpendMunitions(1);
        battles.UpdatePlayerUnitsHealth(new() { ["a"] = 50 }, new() { ["a"] = 25 });
        Assert.Single(_log.Lines);
        Assert.Equal(new(KalnBattle.GameMode.Waves), Start().LeftBattle);
        object?[] report = Assert.Single(events.Calls).Arguments;
        Assert.Equal([4, KalnBattle.GameMode.Waves, new LiveEventId("event"), 2], new[] { report[0], report[1], report[2], report[4] });
        // The 25 from the second dictionary is reported as it is; taken as a share of the 50 in
        // the first it would be 50.
        Assert.Equal(25, Assert.Single((List<HeroDetailDto>)report[5]!).remainingHpPct);
        // Content that loads but cannot be read as a battle must neither stop a start nor send a
        // second report.
        file = "damaged";
        Start().ClearReconciliationData();
        Start();
        Assert.Single(events.Calls);
        // Nobody's turn had come.
        Start().StartBattle(5, KalnBattle.GameMode.GuildWars, null);
        // No health update followed the start of battle 5, hence HasBegun is false. Battle 6 below
        // gets one, if only with empty dictionaries.
        battles = Start();
        Assert.Equal(new(KalnBattle.GameMode.GuildWars, HasBegun: false), battles.LeftBattle);
        // What was reported as the game closed is not reported again, and still told to the player, once.
        battles.StartBattle(6, KalnBattle.GameMode.GuildBoss, null);
        battles.UpdatePlayerUnitsHealth([], []);
        // Counted before giving up, so the later comparison shows that neither that step nor the
        // two starts after it send an event.
        var reported = events.Calls.Count;
        battles.GiveUpUnseen(battles.ClearReconciliationData);
        // Reading uses the record up: this start still finds the battle given up, the next finds
        // null.
        Assert.Equal(new(KalnBattle.GameMode.GuildBoss, IsGivenUp: true), Start().LeftBattle);
        Assert.Null(Start().LeftBattle);
        Assert.Equal(reported, events.Calls.Count);
        // The disk was full when the battle ended, and then no longer.
        battles.StartBattle(7, KalnBattle.GameMode.GuildBoss, null);
        // The first clear cannot be written, so the file still holds battle 7. The second has to
        // write again rather than take the battle as already cleared.
        isFull = true;
        battles.ClearReconciliationData();
        isFull = false;
        battles.ClearReconciliationData();
        Assert.Null(Start().LeftBattle);
    }

    /// <summary>Whoever will hear of a channel's events.</summary>
    private List<IChannelEventHandler> Listen()
    {
        // The list is returned empty and fills as handlers register, in the order of registration.
        List<IChannelEventHandler> handlers = [];
        _channels.On(nameof(IChannelManager.AddChannelEventListener), arguments =>
        {
            handlers.Add((IChannelEventHandler)arguments[1]!);
            return null;
        });
        return handlers;
    }
}
