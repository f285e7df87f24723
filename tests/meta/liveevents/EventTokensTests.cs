/*
 * Checks how the tokens of live events grow, are spent, are refilled and survive saving, and how
 * those of a linear hero event are bought. The constructor puts one running event with one stamina
 * module into the saved data, and Create builds a progression on such data. Tests alter the module
 * or the event directly and read the result through Amount. The clock is the real one, so times
 * are set relative to Now, and expected amounts must hold although a moment passes during the
 * test.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class EventTokensTests
{
    private static readonly LiveEventId _id = new("e");
    private static DateTime Now => TimeManager.ServerTimeUtc();

    private readonly UserProgressionData _data = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IAdsTokenProgression> _videos = Fake<IAdsTokenProgression>.New();
    private readonly StaminaEventModuleData _module = new()
    {
        uuid = new("m"), type = LiveEventModuleType.StaminaEventModule,
        staminaConfig = new() { maxStamina = 10, staminaRegenerationTime = 3600, staminaRegenerationAmount = 1, startStamina = 5 },
    };
    private readonly LiveEventProgressionData _event;
    private readonly LiveEventsStaminaProgression _tokens;

    public EventTokensTests()
    {
        _event = new() { liveEventId = _id, visibleUntil = Now.AddDays(1), activeTimeSlot = new(Now.AddDays(-1), Now.AddDays(1)), components = [_module] };
        _data.liveEvents.liveEvents.Add(_event);
        _tokens = Create(_data);
    }

    private LiveEventsStaminaProgression Create(UserProgressionData data)
    {
        TimeSource time = new();
        LiveEventsProgression events = new(data.liveEvents, Placeholder.Of<IUserProgressionSave>(), time, _server.Object, new TestLog(), null);
        return new(
            events, Placeholder.Of<IUserProgressionSave>(), new TestLog(), time, _server.Object,
            Fake<IAdsProgression>.New().On(nameof(IAdsProgression.GetAdsTokenProgression), _ => _videos.Object).Object, Placeholder.Of<IQuestEventHandler>());
    }

    /// <summary>
    /// The progression is looked up anew at each read, so changes to the module between two reads
    /// are seen.
    /// </summary>
    private int Amount => _tokens.GetStaminaProgression(_id)!.GetCurrentAmount();

    [Theory]
    [InlineData(149, StaminaGrantPolicy.GrantTokens, false, 9)]
    [InlineData(150, StaminaGrantPolicy.GrantTokens, false, 10)]
    [InlineData(150, StaminaGrantPolicy.None, false, 7)]
    [InlineData(150, StaminaGrantPolicy.GrantTokens, true, 3)]
    public void WhoComesLateGetsTokensForTheTimeMissed(int minutes, StaminaGrantPolicy policy, bool isForMachines, int expected)
    {
        _module.stamina = new() { currentAmount = 3, lastUpdatedThreshold = Now.ToMillisecondTimestamp<Server>().ToLong().ToString() };
        _module.staminaGrantTokensOnStartPolicy = policy;
        if (isForMachines) _event.components!.Add(new MachinesOfWarEventModuleData());
        // 150 minutes are two and a half intervals of growth, and the one minute between 149 and
        // 150 is worth a token under GrantTokens. Time that passes during the test adds to the
        // time missed, so it cannot push 150 back below that limit.
        _event.activeTimeSlot = new(Now.AddMinutes(-minutes), Now.AddDays(1));
        Assert.Equal(expected, _tokens.GetStaminaOnEntering(_id)!.GetCurrentAmount());
        // Asking for the amount on entering is a preview and must not change what is held. The
        // start of the event applies it.
        Assert.Equal(3, Amount);
        _tokens.HandleLiveEventStarted(_event);
        Assert.Equal(expected, Amount);
    }

    [Fact]
    public void TokensStaySpentUntilTheServerTellsAnew()
    {
        // Neither text is a number. Timestamps that cannot be read must not break the progression,
        // and 6 left after spending 4 shows that the full 10 were there.
        _module.stamina.lastUpdatedThreshold = "soon";
        _module.staminaRegenUntil = "later";
        IAbstractStaminaProgression held = _tokens.GetStaminaProgression(_id)!;
        Assert.True(held.Spend(4));
        // A second progression on data that was saved and read back stands for a restart. It finds
        // the same 6 tokens, here by the id of the component.
        UserProgressionData restarted = SavedDataJson.Deserialize<UserProgressionData>(SavedDataJson.Serialize(_data))!;
        Assert.Equal((6, 6), (Amount, Create(restarted).GetStaminaProgression(new LiveEventComponentUuid("m"))!.GetCurrentAmount()));

        // The new module has the same id but a maximum of 2. The object handed out earlier must
        // follow it after the sync instead of showing the old 6.
        _event.components = [new StaminaEventModuleData { uuid = _module.uuid, staminaConfig = new() { maxStamina = 2 } }];
        _tokens.PostSyncFromPlayerState();
        Assert.Equal(2, held.GetCurrentAmount());
        _event.components = [];
        Assert.Null(_tokens.GetStaminaProgression(_id));
    }

    [Fact]
    public void VideosGiveTokensSoOftenADay()
    {
        _tokens.GetStaminaProgression(_id)!.Spend(10);
        _tokens.GrantStaminaThroughAdWatch(_id);
        // Without a refresh configuration there is nothing to count, and the attempt before it has
        // no effect.
        Assert.Null(_tokens.UpdateAndGetCopyOfAdRefreshDetails(_id));
        _module.staminaAdRefresh = new() { maxDailyAttempts = 2 };
        _tokens.GrantStaminaThroughAdWatch(_id);
        // Attempts alone do not suffice. The fake does not yet confirm that a video token was
        // spent, so no stamina is granted and both attempts remain.
        Assert.Equal((0, 2), (Amount, _tokens.UpdateAndGetCopyOfAdRefreshDetails(_id)!.attempts.currentAmount));
        _tokens.GrantStaminaThroughAdWatch(_id);
        Assert.Equal(0, Amount);
        _videos.On(nameof(IAdsTokenProgression.SpendDefaultAmount), _ => true);
        _tokens.GrantStaminaThroughAdWatch(_id);
        _videos.On(nameof(IAdsTokenProgression.SpendDefaultAmount), _ => false);
        _tokens.UnlockFreeAdViewRefreshLocally(_id);
        // The free view pays for one of the two rounds and uses up the last attempt, so the other
        // changes nothing. Together with the video token that makes 2 tokens and two server calls,
        // the first marked true and the second false.
        for (int i = 0; i < 2; i++) _tokens.GrantStaminaThroughAdWatch(_id);
        Assert.Equal((2, 0), (Amount, _tokens.UpdateAndGetCopyOfAdRefreshDetails(_id)!.attempts.currentAmount));
        Assert.Equal([true, false], _server.Calls.Select(call => call.Arguments[1]));
    }

    [Fact]
    public void GemsFillAllTokensOfALinearHeroEvent()
    {
        Purse purse = new() { ["gems"] = 59 };
        LinearHeroEventBattleTokenProgressionData data = new();
        LinearHeroEventBattleTokenProgression tokens = new(
            data, _server.Object, purse.Fake.Object, new() { maxStamina = 3, staminaRegenerationTime = 3600, staminaRefillGemsCost = 20 }, Placeholder.Of<IQuestEventHandler>(), new TestLog());
        data.SetEnergy(2, 3);
        // Null leaves the configuration in force, as the price below still shows.
        tokens.UpdateConfig(null);
        tokens.RefillAllTokensByPayingWithResource();
        // A refill costs 3 * 20 = 60 gems for the full set, though just one token is missing, so
        // 59 are too few. With 61 one gem remains.
        Assert.Equal((2, 59), (tokens.GetCurrentAmount(), purse["gems"]));
        purse["gems"] = 61;
        tokens.RefillAllTokensByPayingWithResource();
        Assert.Equal((3, 1), (tokens.GetCurrentAmount(), purse["gems"]));
        tokens.RefillOneTokenAfterWatchingAd();
        // A video may lift the amount above the maximum of 3.
        Assert.Equal(4, tokens.GetCurrentAmount());
        // Whether a video paid.
        Assert.Equal([false, true], _server.Calls.Select(call => call.Arguments[0]));
    }

    /// <summary>Where an event says so, its tokens stop growing before it is over.</summary>
    [Theory, InlineData(10, 8, true), InlineData(-90, 6, false)]
    public void TokensGrowUntilTheirTime(int minutesToEnd, int expected, bool isGrowing)
    {
        static string Ms(DateTime time) => $"{time.ToMillisSince1970Long()}";
        // Five hours and five seconds give five whole intervals, so 3 grows to 8. If growth ended
        // 90 minutes ago, about three and a half hours count, and 3 grows to 6.
        _module.stamina = new() { currentAmount = 3, lastUpdatedThreshold = Ms(Now.AddHours(-5).AddSeconds(-5)) };
        _module.staminaRegenUntil = Ms(Now.AddMinutes(minutesToEnd));
        Assert.Equal((expected, isGrowing), (Amount, _tokens.GetStaminaProgression(_id)!.IsRegenerating()));
    }
}
