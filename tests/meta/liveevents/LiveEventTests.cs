/*
 * Exercises the saved state of live events and what is derived from it: event phases, typed
 * modules, quests, modifiers and currency bonuses. Module and State build player states as the
 * server would send them, and the tests feed these to _saved through SyncFromPlayerState, which
 * takes a full state, or SyncFromGetLiveEvents, which adds what is new. Some tests also pass the
 * data through SavedDataJson to show that it survives saving. The last two build their events
 * directly and use a fake clock or fake events instead of a sync.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta.Tests;

public class LiveEventTests
{
    private readonly LiveEventsProgressionData _saved = new();

    /// <summary>
    /// Writes the type into the body as well as beside it, and passes the body on as compact JSON
    /// text.
    /// </summary>
    private static LiveEventModuleDto Module(string type, object body)
    {
        JObject json = JObject.FromObject(body);
        json["type"] = type;
        return new() { type = type, module = new(json.ToString(Formatting.None)) };
    }

    /// <summary>
    /// One event with id e; its times are Unix milliseconds given as strings.
    /// </summary>
    private static LiveEventsPlayerStateDto State(params LiveEventModuleDto[] modules) =>
        new() { liveEvents = [new() { liveEventId = new("e"), liveEventConfigId = "c", startsOn = "1000", endsOn = "2000", visibleUntil = "3000", modules = [.. modules] }] };

    /// <summary>
    /// Both ends of each span are inclusive: 1000 to 2000 is Active, 2001 to 3000 is Grace.
    /// </summary>
    [Theory]
    [InlineData(999, LiveEventState.Teaser)]
    [InlineData(1000, LiveEventState.Active)]
    [InlineData(2000, LiveEventState.Active)]
    [InlineData(2001, LiveEventState.Grace)]
    [InlineData(3000, LiveEventState.Grace)]
    [InlineData(3001, LiveEventState.Inactive)]
    public void AnEventGoesByItsTimes(long now, LiveEventState state)
    {
        var time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => now.ToDateTimeUtcFromUnixMs());
        _saved.SyncFromPlayerState(State());
        Assert.Equal(state, _saved.liveEvents[0].GetState(time.Object));
        // Without visibleUntil there is no grace period, so an event past its end goes straight to
        // Inactive; the other states stay as they were.
        _saved.liveEvents[0].visibleUntil = null;
        Assert.Equal(state == LiveEventState.Grace ? LiveEventState.Inactive : state, _saved.liveEvents[0].GetState(time.Object));
    }

    [Fact]
    public void ModulesAreSavedAsWhatTheyAre()
    {
        // Of these five modules three come back after saving. somethingNew and
        // linearBattleCollection leave no component, and do not disturb the others.
        _saved.SyncFromPlayerState(State(
            Module("campaignEvent", new { uuid = "u", selectedCampaign = new { selectedCampaignState = new { points = 5 } } }), Module("guildWarPrep", new { config = new { maxAttempts = 3 } }),
            Module("shopEvent", new { shopConfigId = "shop" }), Module("somethingNew", new { }), Module("linearBattleCollection", new { })));
        var read = SavedDataJson.Deserialize<LiveEventsProgressionData>(SavedDataJson.Serialize(_saved))!.liveEvents.Single();
        Assert.Equal(3, read.components!.Count);
        Assert.Equal(5, read.GetComponent<CampaignEventModuleData>(new LiveEventComponentUuid("u"))!.GetCurrentProgress(null));
        Assert.Equal((3, "shop"), (read.GetComponent<GuildWarsPreparationEventModuleData>()!.config!.maxAttempts, read.GetComponent<ShopEventModuleData>()!.displayLocation));
    }

    /// <summary>
    /// A new event is announced as a whole, without its quests one by one. Repeating a state raises
    /// nothing. The third state then brings quest b and an offer, each announced through its own
    /// event.
    /// </summary>
    [Fact]
    public void FetchedEventsAddOnlyWhatIsNew()
    {
        List<string> calls = [];
        _saved.OnLiveEventQuestAdded += id => calls.Add(id.GetStringValue()!);
        _saved.OnLiveEventOrOfferComponentAdded += events => calls.Add($"{events.Count} events");
        LiveEventModuleDto Quests(params string[] ids) => Module("QuestState", new { uuid = "q", quests = new { quests = ids.Select(id => new { id, name = id }) }, overrideRewards = new { b = new[] { "gold:1" } } });
        _saved.SyncFromGetLiveEvents(State(Quests("a")));
        _saved.SyncFromGetLiveEvents(State(Quests("a")));
        _saved.SyncFromGetLiveEvents(State(Quests("a", "b"), Module("offerProduct", new { id = "o" })));
        _saved.SyncFromGetLiveEvents(State(Quests("a", "b"), Module("offerProduct", new { id = "o" })));
        Assert.Equal(["1 events", "b", "1 events"], calls);
        // The reward comes from overrideRewards, keyed by quest id, and the event id is filled in
        // from the event around the module.
        QuestData quest = _saved.liveEvents[0].GetComponent<QuestsEventModuleData>()!.GetQuests()[1];
        Assert.Equal(("gold:1", "e"), (quest.rewards!.Single(), quest.liveEventId!.Value.GetStringValue()));
        // The event held an offer, so its id is kept in _completedOffers after removal.
        _saved.RemoveLiveEvent(_saved.liveEvents[0]);
        Assert.Equal((0, "e"), (_saved.liveEvents.Count, _saved._completedOffers.Single().GetStringValue()));
    }

    [Fact]
    public void AFullStateKeepsWhatWasNotSentYet()
    {
        LiveEventsPlayerStateDto Quests(int amount) => State(
            Module("QuestState", new { uuid = "q", nextQuests = new { daily = "soon" },
                quests = new { quests = new[] { new { id = "a", name = "a", tasks = new[] { new { type = "UpgradeItems", amount, target = 10 } } } } } }));
        _saved.SyncFromPlayerState(Quests(2));
        LiveEventsProgressionData read = SavedDataJson.Deserialize<LiveEventsProgressionData>(SavedDataJson.Serialize(_saved))!;
        QuestsEventModuleData module = read.liveEvents[0].GetComponent<QuestsEventModuleData>()!;
        // Progress made locally after loading: the amount rises from 2 to 5, of which 3 are still
        // to be reported.
        module.GetQuest(0).GetTask(0).AddAmount(3, updateBackendUnclaimedAmount: true);
        // The server's 4 replaces the old base of 2 and the 3 unreported are added again, which
        // makes 7.
        read.SyncFromPlayerState(Quests(4));
        IQuestData quest = read.liveEvents[0].GetComponent<QuestsEventModuleData>()!.GetQuest(0);
        Assert.Equal((7, 3, "e"), (quest.GetTask(0).GetAmount(), quest.GetTask(0).GetUnclaimedAmountForBackend(), quest.GetLiveEventId()!.Value.GetStringValue()));
        // Keeping unsynced values leaves the 3 in place. With the server's 9 that would be 12, so
        // the target of 10 caps the amount and the unreported part shrinks to 1. The quest fetched
        // before the reset shows the new values.
        read.Reset(resetUnsyncedValues: false);
        read.SyncFromPlayerState(Quests(9));
        Assert.Equal((10, 1), (quest.GetTask(0).GetAmount(), quest.GetTask(0).GetUnclaimedAmountForBackend()));
    }

    /// <summary>
    /// A number that cannot be parsed falls back to 0 and an explicit null leaves a non-null
    /// unlockRequirements. The rest of the module, and the module after it, are still read.
    /// </summary>
    [Fact]
    public void WhatCannotBeReadCostsNoMoreThanItself()
    {
        _saved.SyncFromPlayerState(State(
            Module("homeScreenEvent", new { uuid = "a", points = "many", theme = "t", unlockRequirements = (object?)null }), Module("shopEvent", new { shopConfigId = "s" })));
        HomeScreenEventModuleData module = _saved.liveEvents[0].GetComponent<HomeScreenEventModuleData>()!;
        Assert.Equal((0, "t", true), (module.points, module.theme, module.unlockRequirements != null));
        Assert.True(_saved.liveEvents[0].HasComponent<ShopEventModuleData>());
    }

    [Fact]
    public void ModifiersCountWhileTheirEventIsActive()
    {
        LiveEventProgressionData liveEvent = new()
        {
            liveEventId = new("e"),
            components =
            [
                new ModifierEventModuleData { modifiers =
                    [new ModifierConfig_UnitXp { type = ModifierType.unitXp, modifier = 2, gameModeRestrictions = new() { allowed = [GameMode.PvP] } }, new ModifierConfig_Unknown()] },
                new GameModeExtraRewardEventModuleData { rewards = new() { xpBonus = new() { bonusPercentage = 25 } } },
            ],
        };
        bool isActive = true;
        // IsLiveEventActiveNow reads isActive at each call, so the event can be switched off later
        // in the test.
        var events = Fake<ILiveEventsProgression>.New().On(nameof(ILiveEventsProgression.GetAllLiveEventsWithModuleOfType), _ => new List<LiveEventProgressionData> { liveEvent })
            .On(nameof(ILiveEventsProgression.GetLiveEvent), _ => liveEvent).On(nameof(ILiveEventsProgression.IsLiveEventActiveNow), _ => isActive);
        TestLog log = new();
        ModifierProgression modifiers = new(
            events.Object, [new LiveEventModifierSource(events.Object, Placeholder.Of<IFeatureUnlocker>())], new UserProgressionData(), Placeholder.Of<IGameConfigUpdatedEvents>(), log);
        modifiers.Init(Placeholder.Of<IUnitProgression>());
        // Nothing is collected before OnModifiersChanged, even though the event is active.
        Assert.Null(modifiers.GetActiveModifiers());
        modifiers.OnModifiersChanged();
        Assert.StartsWith("Error Unknown modifier", log.Lines.Single());
        // The unknown modifier is logged and dropped. PvP gets both others; Campaign gets just the
        // 25 percent bonus, which turns 100 into 125.
        Assert.Equal(2, modifiers.GetActiveModifiers(new Filter_GameMode(GameMode.PvP))!.Count);
        Assert.Equal(125, (int)modifiers.GetActiveModifiers<Modifier_UnitXp>(new Filter_GameMode(GameMode.Campaign)).Apply(100, default));
        // With this home screen module in the event the modifiers no longer apply, and no
        // OnModifiersChanged is needed for that.
        liveEvent.components.Add(new HomeScreenEventModuleData());
        Assert.Null(modifiers.GetActiveModifiers());
        // Has to go first, or the null below would say nothing about isActive.
        liveEvent.components.RemoveAt(2);
        isActive = false;
        Assert.Null(modifiers.GetActiveModifiers());
    }

    [Fact]
    public void ABonusIsComparedWeekByWeek()
    {
        EventCurrencyBonusDto client = new() { start = "1000", end = "2000" }, server = new() { start = "1000", end = "2000" };
        LiveEventProgressionData liveEvent = new() { activeTimeSlot = new(DateTime.UnixEpoch, null) };
        // Weeks count from 0 at the start of the event, so week 1 opens after 7 days; the bonus
        // stays valid until day 15. Both are in milliseconds, 86400000 to the day.
        EventCurrencyBonusDto.ActivateCurrencyBonusLocally(client, liveEvent, 1, 5);
        Assert.Equal((7 * 86400000L, 15 * 86400000L), (long.Parse(client.details.ecBonus!.validFrom!), long.Parse(client.details.ecBonus.validUntil!)));
        // This is the exact end of both bonuses, which still counts as inside.
        var time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => 2000L.ToDateTimeUtcFromUnixMs());
        // The server's entry holds no bonus and is passed over, so the client's 5 is found.
        Assert.Equal(5, EventCurrencyBonusDto.GetBonusPerPayout(ResourceType.hreCurrency, time.Object, [server, client]));
        Assert.False(server.IsActiveForCurrency(null, time.Object));
        EventCurrencyBonusDto.IncreasePayouts([client], time.Object);
        // One payout on the client against none on the server gives two messages: one for the
        // count, one for the missing bonus.
        Assert.Equal(
            ["Server (0) and client (1) has different ecBonusPayouts for bonus 0, in HRE.", "Client had active currency bonus but the Server does not."],
            EventCurrencyBonusDto.GetValidationErrors([client], [server], "HRE"));
        // With no server entry to compare payouts with, a single error remains.
        Assert.Single(EventCurrencyBonusDto.GetValidationErrors([client], [], "HRE"));
    }
}
