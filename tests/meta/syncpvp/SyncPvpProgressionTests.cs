/*
 * Checks SyncPvpProgression, which books what a live event's battles cost, win and lose, with
 * faked services in place of the server and the player's other progressions. The constructor
 * builds one event whose module and config are shared objects, so a test changes them in place and
 * the progression sees it. Most tests script the answer of a fake, call one operation, then read
 * the recorded Calls or the module's points and tokens. Create builds further progressions from
 * saved data, which stands for a restart of the game. The battle operations report to the server
 * through callbacks, so a test that needs the outcome has its fake call them.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>
/// xUnit makes a new instance for each test case, so the fakes, the module and the saved data start
/// fresh in each. Only loops within one test have to clear them by hand.
/// </summary>
public class SyncPvpProgressionTests
{
    private static readonly LiveEventId _event = new("event");

    /// <summary>
    /// The pool of 10 points is the start from which the expected pools below are counted.
    /// </summary>
    private readonly SyncPvpEventModuleData _module = new() { liveEventConfigId = new("config"), redemption = new() { points = 10 } };
    /// <summary>
    /// Two shop tiers allow two paid refills per interval, and the test of the refills relies on
    /// exactly that number.
    /// </summary>
    private readonly SyncPvpEventConfigDataDto _config = new() { ratingPointsExtraForVictory = 2, redemptionShopTiers = [new("a"), new("b")], maxAdViewsPerRedemptionInterval = 1 };
    private readonly SyncPvpProgressionData _data = new();
    /// <summary>
    /// A hero whose GetRank gives 2 meets the 3 set here, and one that gives 1 does not, as the
    /// test of the stakes shows. Keep that step of one in mind when choosing ranks.
    /// </summary>
    private readonly GlobalValuesDTO _values = new() { syncPvpMinRankForRarity = new() { [UnitRarity.Rare] = 3 } };
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IGameServices> _account = Fake<IGameServices>.New();
    private readonly Fake<IAbstractStaminaProgression> _tokens = Fake<IAbstractStaminaProgression>.New();
    private readonly Fake<IResourceProgression> _resources = Fake<IResourceProgression>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    private readonly Fake<ILiveEventsProgression> _liveEvents = Fake<ILiveEventsProgression>.New();
    private readonly LiveEventProgressionData _current;
    private readonly SyncPvpProgression _progression;

    public SyncPvpProgressionTests()
    {
        // The module is put in by reference, so tests can assert on _module directly after the
        // progression has changed it.
        _current = new() { liveEventId = _event, components = [_module] };
        List<LiveEventProgressionData> events = [_current];
        // Both queries give the same list whatever the time slot says. A test about the event's
        // start therefore depends on the progression reading activeTimeSlot itself.
        _liveEvents.On(nameof(ILiveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType), _ => events)
            .On(nameof(ILiveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType), _ => events)
            .On(nameof(ILiveEventsProgression.TryGetLiveEventConfig), arguments =>
            {
                // The second argument is the out parameter: writing into the array is how the fake
                // hands the config back, and the returned true says that it was found.
                arguments[1] = _config;
                return true;
            });
        // The fakes are scripted before this call, because Create also runs Init on the new
        // progression.
        _progression = Create(_data);
    }

    /// <summary>
    /// Gives a progression that shares the fakes but works on the data passed in. Called with
    /// deserialized data, it shows what a restarted game would still know.
    /// </summary>
    private SyncPvpProgression Create(SyncPvpProgressionData data)
    {
        // Product a costs 5 and each other product 8, so the price tells which shop tier was used.
        SyncPvpProgression progression = new(
            BattleServices.Quiet with
            {
                Products = Fake<IProductProgression>.New().On(nameof(IProductProgression.GetProductCost), arguments => new ProductCost { amount = arguments[0]!.Equals(new QuillmarkProductId("a")) ? 5 : 8 }).Object,
                Resources = _resources.Object, Units = _units.Object, BattlePass = _pass.Object, Reconciliation = _reconciliation.Object,
            },
            MetaServices.Quiet with { Server = _server.Object, Quests = _quests.Object, Time = new TimeSource(), Account = _account.Object }, _liveEvents.Object, new UnlockProgressionData(),
            Placeholder.Of<ILeaderboardProgression>(),
            Fake<ILiveEventsStaminaProgression>.New().On(nameof(ILiveEventsStaminaProgression.GetStaminaProgression), _ => _tokens.Object).Object,
            Placeholder.Of<ITieredProgressRewardsProgression>(), Placeholder.Of<IAdsProgression>(), _values, null, null, data);
        progression.Init();
        return progression;
    }

    /// <summary>A turn of 30, and a bank of 60.</summary>
    [Theory]
    [InlineData(10, false, 60, 80)]
    [InlineData(30, true, 60, 60)]
    [InlineData(50, true, 40, 40)]
    [InlineData(100, true, 0, 0)]
    public void TheBankRunsDownOnceTheTurnsOwnTimeIsOver(long passed, bool usesBank, long bank, long total)
    {
        // The timer starts at 1000. After 10 the total is 20 of the turn plus 60 of the bank, so
        // 80. At exactly 30 the bank is already in use but still full. After 50 it has lost 20 and
        // holds 40, and after 100 both values stop at 0 instead of going to -10.
        TurnTimer timer = new(1000, 30, 60);
        Assert.Equal((usesBank, bank, total), (timer.UsingTimeBank(1000 + passed), timer.TimeBankMillisLeft(1000 + passed), timer.TotalMillisLeft(1000 + passed)));
    }

    /// <summary>The opponent's own device ends the other. A service that tells of no banks leaves them full.</summary>
    [Theory, InlineData("me", 80, 0), InlineData("me", 80, 0, false), InlineData("me", 91, 1), InlineData("enemy", 91, 0)]
    public void OnlyTheOwnTurnEndsWithItsTime(string whose, int secondsAgo, int expected, bool areBanksTold = true)
    {
        // Turn and bank make 90 seconds together: 80 seconds ago is still within them, 91 is not.
        // A counter rather than a flag also catches an end that is raised twice.
        var ends = 0;
        _progression.InitMatch(new(true, new() { UserId = "me" }, new() { UserId = "enemy" })
        {
            Seed = 1, BoardId = "", MatchId = "", Config = null, BattleHash = null, SpawnPointIndex = 0, MatchType = SyncPvpMatchType.Unranked, RuleSet = default, RarityCap = default,
            SupportsMachinesOfWar = false, IsFactionWar = false, TurnSeconds = 30, TimeBankSeconds = 60,
        }, new(isServiceWithinGame: false));
        // Null stands for a service that sends no banks. Were it read as empty banks, the turn
        // begun 80 seconds ago would be over after 30 and the case would fail.
        if (!areBanksTold) _progression.UpdateTimeBankDatas(null);
        _progression.OnPlayerTimeout += () => ends++;
        // The start is set back in time instead of waiting. The handler is attached before it, so
        // an end raised by this call or by Update is counted.
        _progression.StartTurnTimer(whose, TimeManager.Steady.UtcNow.AddSeconds(-secondsAgo));
        _progression.Update();
        Assert.Equal(expected, ends);
    }

    /// <summary>
    /// The pool starts at 10. A ranked defeat from 120 to 117 raises it to 19, and a ranked victory
    /// leaves it alone. A victory in a redemption match brings 8 points, from 100 to 108, and takes
    /// the same 8 out of the pool, which leaves 2. An unranked match moves neither.
    /// </summary>
    [Theory]
    [InlineData(SyncPvpMatchType.Ranked, false, 120, 117, 19)]
    [InlineData(SyncPvpMatchType.Ranked, true, 120, 125, 10)]
    [InlineData(SyncPvpMatchType.Redemption, true, 100, 108, 2)]
    [InlineData(SyncPvpMatchType.Unranked, false, 100, 100, 10)]
    public async Task WhatDefeatsTakeCanBeWonBack(SyncPvpMatchType type, bool hasWon, int before, int after, int pool)
    {
        // The update is keyed by the id of the event, so the key must equal the text in _event.
        // The new points come from the server's currentScore and are not worked out from the
        // battle.
        FinishLocationLeaderboardUpdatesResponseDto answer = new() { leaderboardUpdates = new() { ["event"] = new() { previousScore = before, currentScore = after } } };
        // Both endings get the same answer, so one test body serves victories and defeats.
        foreach (var operation in (string[])[nameof(IGameEventService.CompleteSyncPvpLocation), nameof(IGameEventService.FailSyncPvpLocation)])
        {
            _server.On(operation, arguments =>
            {
                // The callback is found by its type, since its place in the arguments may differ
                // between the two operations. It is called at once with a null error, which lets
                // the awaited result complete.
                arguments.OfType<EventCallback<FinishLocationLeaderboardUpdatesResponseDto>>().Single()(answer, null);
                return null;
            });
        }
        var statistics = Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetHumanPlayerAmmoUsed), _ => 3);
        BattleEnd end = new(new(), statistics.Object, [], [], new() { ["hero"] = 7 });
        var result = await (hasWon
            ? _progression.CompleteSyncPvpBattle(end, "m", _event, type)
            : _progression.FailSyncPvpBattle(end, "m", _event, type, 3, isSurrender: false));
        // The result must tell the pool before and after the battle, and the latter has to agree
        // with what the module now holds.
        Assert.Equal((after, 10, pool, pool), (_module.points, result.Data!.previousRedemptionPool, result.Data.currentRedemptionPool, _module.redemption.points));
        // The count goes from 0 to 1 with a victory and stays at 0 after a defeat.
        Assert.Equal(hasWon ? 1 : 0, _module.nrPlayedGames);
        // Heroes learn from each match; only victories count for the pass, and a friendly one for no quest.
        Assert.Equal(["hero", 7], _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments);
        // The 3 comes from the battle statistics. It is taken after victories and defeats alike,
        // and in unranked matches too.
        Assert.Equal([ResourceType.machinesOfWarAmmo, 3], _resources.Calls.Single(call => call.Operation == nameof(IResourceProgression.ReduceResourceLocally)).Arguments);
        Assert.Equal((hasWon ? 1 : 0, type == SyncPvpMatchType.Unranked ? 0 : 1), (_pass.Calls.Count, _quests.Calls.Count));
        // Otherwise the next start would report it as left.
        Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), Assert.Single(_reconciliation.Calls).Operation);
    }

    /// <summary>What a victory would have brought can be won back, with all of it.</summary>
    [Theory, InlineData(0, 6), InlineData(1, 2), InlineData(2, 0)]
    public async Task WhoHasMoreOfAFactionWinsMoreWithIt(int missing, int extra)
    {
        // Four heroes make the faction: with all of them the extra is 6, with three it is 2, with
        // two there is none.
        List<string> heroes = [.. Enumerable.Range(0, 4).Select(i => $"hero{i}")];
        (_config.factionWar, _config.factionWarData) = (true, new() { factions = [new() { factionId = "f", units = heroes }], extraPointsForFullyOwnedFaction = 6, extraPointsForPartiallyOwnedFaction = 2 });
        // The first heroes of the list are the ones missing: with missing at 1, hero0 is locked
        // and hero1 to hero3 are owned. An unknown id has index -1 and so counts as locked in each
        // case.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), arguments => heroes.IndexOf((string)arguments[0]!) >= missing);
        _server.On(nameof(IGameEventService.FailSyncPvpLocation), arguments =>
        {
            arguments.OfType<EventCallback<FinishLocationLeaderboardUpdatesResponseDto>>().Single()(new() { leaderboardUpdates = new() { ["event"] = new() } }, null);
            return null;
        });
        // The rule itself is checked first, then its effect on the pool, so a failure shows which
        // of the two is wrong.
        Assert.Equal(extra, _progression.GetExtraPointsForFaction(_config.factionWarData.factions[0]));
        // Both defeats differ only in the hero that fought. Subtracting the one with a stranger
        // removes what each ranked defeat adds to the pool, and leaves just the faction's share.
        Assert.Equal(extra, await Lose(heroes[0]) - await Lose("stranger"));

        async Task<int> Lose(string hero)
        {
            // The pool adds up over defeats, so it is emptied to measure each one alone.
            _module.redemption.points = 0;
            await _progression.FailSyncPvpBattle(new(new() { Units = [new(hero, 1)] }, Placeholder.Of<IBattleStatisticQuery>(), [], [], []), "m", _event, SyncPvpMatchType.Ranked, 3, isSurrender: false);
            return _module.redemption.points;
        }
    }

    [Theory, InlineData(SyncPvpMatchType.Ranked, 1), InlineData(SyncPvpMatchType.Redemption, 0), InlineData(SyncPvpMatchType.Unranked, 0)]
    public void OnlyRankedMatchesCostATokenOfTheEvent(SyncPvpMatchType type, int spent)
    {
        TempBattleData battle = new();
        // A property is scripted under the name of its getter, hence the prefix, while methods go
        // by their plain name.
        IUnitModel Unit(string id) => Fake<IUnitModel>.New().On("get_" + nameof(IUnitModel.Id), _ => id).Object;
        _progression.StartSyncPvpBattle(battle, [Unit("hero")], Unit("machine"), "m", type, _event, null);
        // They are reported even if the game ends in the match, and stand there the next time.
        Assert.Equal(("hero", "machine"), (battle.Units!.Single().heroId, battle.MachineOfWar?.heroId));
        Assert.Equal(nameof(IBattleReconciliationProgression.StartBattle), Assert.Single(_reconciliation.Calls).Operation);
        // The saved lineup holds the hero only; the machine is passed to the battle but does not
        // belong in this list.
        Assert.Equal(["hero"], (string[])_units.Calls.Single(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Arguments[1]!);
        Assert.Equal(spent, _tokens.Calls.Count(call => call.Operation == nameof(IAbstractStaminaProgression.Spend)));
    }

    /// <summary>Only the server knows what a match has cost that it refuses.</summary>
    [Theory, InlineData(true, 1), InlineData(false, 0)]
    public void ARefusedMatchAsksWhatThePlayerHas(bool isRefused, int expected)
    {
        // It starts as null, so a callback that is never called fails both cases instead of
        // passing for no error.
        bool? hasError = null;
        _server.On(nameof(IGameEventService.StartSyncPvpLocation), arguments =>
        {
            ((EventCallback)arguments[^1]!)(isRefused ? new() : null);
            return null;
        });
        _progression.StartSyncPvpBattle(new(), [], null, "m", SyncPvpMatchType.Redemption, _event, error => hasError = error);
        // A refusal leads to one request for the player's state, and an accepted start to none.
        Assert.Equal((isRefused, expected), (hasError, _account.Calls.Count(call => call.Operation == nameof(IGameServices.SyncGameState))));
    }

    [Theory, InlineData(false, 3), InlineData(true, 0)]
    public void OnlyWhoGivesUpLosesHisPoints(bool isSurrender, int expected)
    {
        // The task is not awaited, because the fake server gives no answer here. What is checked
        // below has to happen before any answer comes.
        _progression.FailSyncPvpBattle(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), "m", _event, SyncPvpMatchType.Ranked, 3, isSurrender);
        // The range picks the match id and the score. The score passed in is 3 both times, but a
        // surrender must send 0.
        Assert.Equal(["m", expected], _server.Calls.Single(call => call.Operation == nameof(IGameEventService.FailSyncPvpLocation)).Arguments[1..3]);
        Assert.Equal(isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, _quests.Calls.Single().Arguments[1]);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void AMatchThatTheServerBreaksOffCostsNothing(bool wasSeen)
    {
        // The module knows only the match called mine. Of the four entries, mine is refunded and
        // dropped, other was aborted too but is dropped without a refund, lost ended by surrender
        // and stays, and open is not committed and stays.
        _module.matchData.matchId = "mine";
        _module.currentBattle = new() { matchType = SyncPvpMatchType.Ranked, battleId = 7 };
        foreach (var (id, committed, reason) in (ValueTuple<string, bool, GameEndedReason>[])
            [("mine", true, GameEndedReason.Aborted), ("other", true, GameEndedReason.Aborted), ("lost", true, GameEndedReason.Surrender), ("open", false, GameEndedReason.Aborted)])
            _data.unclaimedMatches.Add(new() { matchId = id, committed = committed, matchEndState = new() { reason = reason } });
        // The game that was in the match has done so already when the server's list comes.
        if (wasSeen) _progression.ReimbursePlayCost(_event, "mine", SyncPvpMatchType.Ranked, 7);
        // When the match was already reimbursed above, this pass must not pay again: one refund,
        // one token and one clearing are expected either way.
        _progression.TryHandleLingeringGames();
        var refund = Assert.Single(_server.Calls, call => call.Operation == nameof(IGameEventService.ReimburseSyncPvpLocationCost));
        Assert.Equal([_event, "mine", 7], refund.Arguments);
        Assert.Single(_tokens.Calls, call => call.Operation == nameof(IAbstractStaminaProgression.Add));
        // Nor does the next start report it as left.
        Assert.Single(_reconciliation.Calls, call => call.Operation == nameof(IBattleReconciliationProgression.ClearReconciliationData));
        Assert.Equal(["lost", "open"], _data.unclaimedMatches.Select(match => match.matchId));
    }

    /// <summary>Whether the line broke or the game was ended: until the server has told the end, nothing is won, lost or given back. Then it is so once.</summary>
    [Theory]
    [InlineData(false, GameEndedReason.Aborted, nameof(IGameEventService.ReimburseSyncPvpLocationCost), 1), InlineData(true, GameEndedReason.Disconnect, nameof(IGameEventService.CompleteSyncPvpLocation), 0)]
    [InlineData(false, GameEndedReason.Default, nameof(IGameEventService.FailSyncPvpLocation), 0), InlineData(false, GameEndedReason.Surrender, nameof(IGameEventService.FailSyncPvpLocation), 0)]
    public void AMatchThatWasLeftEndsAsTheServerSays(bool hasWon, GameEndedReason reason, string expected, int tokens)
    {
        // True stands for a game that ended within the match, so nobody called LeaveUndecided.
        // False stands for a lost line, where the running game still records the match itself.
        foreach (var wasEnded in (bool[])[true, false])
        {
            // The fakes live through both rounds, so calls of the first would be counted again in
            // the second.
            _server.Calls.Clear();
            _tokens.Calls.Clear();
            TempBattleData battle = new() { BattleId = 7 };
            var progression = Create(_data);
            progression.StartSyncPvpBattle(battle, [], null, "m", SyncPvpMatchType.Ranked, _event, null, "Una");
            // A match that is still being played is not undecided yet; it becomes so by
            // LeaveUndecided or by TryKeep on the next start.
            Assert.Empty(progression.GetUndecidedMatches());
            if (!wasEnded) progression.LeaveUndecided(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["hero"] = 7 }), "m", 3);
            // Writing and reading the data back makes sure that the match survives in the save
            // itself, not just in memory.
            var saved = SavedDataJson.Deserialize<SyncPvpProgressionData>(SavedDataJson.Serialize(_data))!;
            // The start counts no such match as left, and the server's list of others changes nothing.
            if (wasEnded) Assert.True(saved.TryKeep(new() { battleId = 7, gameMode = GameMode.SyncPVP, munitions = new() { ammoUsed = 2 }, xp = new() { ["hero"] = 7 }, score = 3 }));
            // A player state that does not mention the match must not remove it.
            saved.SyncFromPlayerState(new());
            progression = Create(saved);
            var match = Assert.Single(progression.GetUndecidedMatches());
            // The opponent was saved at the start of the match. The ammo of 2 comes from the
            // record given to TryKeep, while LeaveUndecided reads it from the placeholder
            // statistics, which give 0.
            Assert.Equal(("Una", wasEnded ? 2 : 0, 3), (match.opponent, match.ammoUsed, match.score));
            _reconciliation.Calls.Clear();
            // Cleared just before the decision, so that the experience checked below can only come
            // from Decide. The server's calls are kept, which is why the start is expected among
            // them.
            _units.Calls.Clear();
            progression.Decide(match, hasWon, reason);
            // Heroes learn as much as in a match whose end was heard.
            Assert.Equal(reason is GameEndedReason.Aborted or GameEndedReason.Surrender ? [] : ["hero", 7], _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).SelectMany(call => call.Arguments));
            // Exactly one ending follows the start: a refund for an aborted match, otherwise
            // victory or defeat as the server told it.
            Assert.Equal([nameof(IGameEventService.StartSyncPvpLocation), expected], _server.Calls.Select(call => call.Operation));
            Assert.Equal(tokens, _tokens.Calls.Count(call => call.Operation == nameof(IAbstractStaminaProgression.Add)));
            Assert.Empty(progression.GetUndecidedMatches());
            // The player may be in another battle by then.
            Assert.Empty(_reconciliation.Calls);
            // The second round starts from the same object, which would otherwise still hold the
            // match of the first.
            _data.Reset();
        }
    }

    [Fact]
    public void EachRefillOfHalfADayIsDearer()
    {
        // The player can pay any price, so only the tiers limit the refills.
        _resources.On(nameof(IResourceProgression.HasResourceAmount), _ => true);
        Assert.Equal((5, true, true), (_progression.GetRedemptionGemCost(), _progression.IsAllowedToWatchAdToRefillRedemptionToken(), _progression.IsAllowedToUseGemsToRefillRedemptionToken()));
        _progression.RefillRedemptionTokenWithResources();
        // The second tier costs 8. The ad is no longer offered, although none was watched.
        Assert.Equal((8, false, true, true), (_progression.GetRedemptionGemCost(), _progression.IsAllowedToWatchAdToRefillRedemptionToken(),
            _progression.IsAllowedToUseGemsToRefillRedemptionToken(), _progression.HasUnclaimedRedemptionToken()));
        _progression.RefillRedemptionTokenWithResources();
        // The third call finds no tier left and must do nothing, which the lists below prove with
        // only two payments and two purchases.
        _progression.RefillRedemptionTokenWithResources();
        Assert.False(_progression.IsAllowedToUseGemsToRefillRedemptionToken());
        Assert.Equal([5, 8], _resources.Calls.Where(call => call.Operation == nameof(IResourceProgression.ReduceResourceLocally)).Select(call => (int)call.Arguments[1]!));
        // The server is told the index of the tier, counted from 0, and not the price.
        Assert.Equal([0, 1], _server.Calls.Where(call => call.Operation == nameof(IGameEventService.PurchaseSyncPvpEventRedemptionStaminaWithResources)).Select(call => (int)call.Arguments[1]!));
        // The match that they are for takes them.
        _progression.StartSyncPvpBattle(new(), [], null, "m", SyncPvpMatchType.Redemption, _event, null);
        Assert.False(_progression.HasUnclaimedRedemptionToken());
        // Another half day has begun while the player looked at the price.
        _module.redemption.tokenPurchaseTier.lastUpdateAt = "0";
        // Nothing asks for the price first, so the refill itself has to notice that a new interval
        // has begun. It starts again at the first tier, and the amount goes to 1 instead of 3.
        _progression.RefillRedemptionTokenWithResources();
        Assert.Equal((true, 1), (_progression.HasUnclaimedRedemptionToken(), _module.redemption.tokenPurchaseTier.currentAmount));
    }

    [Theory]
    [InlineData(null, false)]
    [InlineData(UnitRarity.Uncommon, false)]
    [InlineData(UnitRarity.Rare, true)]
    public void EnemiesOfTheEventAreThereUpToTheHighestStake(UnitRarity? maxRarityBid, bool expected)
    {
        // Only the stakes up to the highest bid count. Without a bid there are none, with Uncommon
        // only the set called gone, and with Rare also the one that has enemies.
        _config.rulesetData = new() { Boosts_Infested = new() { battleSets = new() { ["board"] = new() { [UnitRarity.Common] = "gone", [UnitRarity.Rare] = "set" } } } };
        // The set called gone is left undefined on purpose of the case: looking it up must give no
        // enemies and must not fail.
        _progression.UpdateConfig(new(), null, new() { ["set"] = [new() { waves = [new() { army2 = ["orc:3"] }] }] });
        _module.maxRarityBid = maxRarityBid;
        Assert.Equal(expected, _progression.HasEnemyMatchingFilter(_module, new UnitWithQuestUnitIdFilter("")));
    }

    /// <summary>Its start fills the tokens, so it comes before one is spent, and once.</summary>
    [Theory, InlineData(-1, false, 0), InlineData(1, false, 1), InlineData(1, true, 0)]
    public void TheFirstMatchBeginsTheEventInItsTime(int hours, bool isStarted, int expected)
    {
        // Minus one hour puts the start an hour ahead, so the event has not begun and must not be
        // marked. One hour puts it in the past.
        DateTime start = TimeManager.ServerTimeUtc().AddHours(-hours);
        (_current.activeTimeSlot, _current.started) = (new(start, start.AddDays(1)), isStarted);
        // It stays at -1 unless the event is marked. Otherwise it holds the number of calls on the
        // tokens at that moment, and 0 proves that none was spent before.
        int spentBefore = -1;
        _liveEvents.On(nameof(ILiveEventsProgression.MarkLiveEventAsSeen), _ => spentBefore = _tokens.Calls.Count);
        _progression.StartSyncPvpBattle(new(), [], null, "m", SyncPvpMatchType.Ranked, _event, null);
        Assert.Equal((expected, expected - 1), (_liveEvents.Calls.Count(call => call.Operation == nameof(ILiveEventsProgression.MarkLiveEventAsSeen)), spentBefore));
    }

    /// <summary>Neither machines nor heroes of a lower rank help.</summary>
    [Theory]
    [InlineData(SyncPvpRuleSet.Deathmatch, 5, UnitRarity.Rare)]
    [InlineData(SyncPvpRuleSet.Deathmatch, 4, UnitRarity.Common)]
    [InlineData(SyncPvpRuleSet.Draft, 7, UnitRarity.Rare)]
    [InlineData(SyncPvpRuleSet.Draft, 6, UnitRarity.Common)]
    public void AHigherStakeNeedsEnoughGoodHeroes(SyncPvpRuleSet ruleSet, int heroes, UnitRarity expected)
    {
        _module.maxRarityBid = UnitRarity.Rare;
        // Uncommon asks for the same rank as Rare, so whoever fails at Rare falls to Common and
        // not just one step.
        _values.syncPvpMinRankForRarity![UnitRarity.Uncommon] = 3;
        IUnitModel Unit(int rank, bool isMachine = false) => Fake<IUnitModel>.New().On(nameof(IUnitModel.GetRank), _ => rank).On(nameof(IUnitModel.IsMachineOfWar), _ => isMachine).Object;
        // A hero of rank 1 and a machine of rank 2 are always there. If either counted, 4 heroes
        // would be enough for a Deathmatch, which needs 5, and 6 for a Draft, which needs 7.
        _units.On(nameof(IUnitProgression.GetUnlockedUnits), _ => new List<IUnitModel>([Unit(1), Unit(2, isMachine: true), .. Enumerable.Range(0, heroes).Select(_ => Unit(2))]));
        Assert.Equal(expected, _progression.GetHighestRarityEligible(ruleSet));
    }

    /// <summary>A faction lends the heroes that the player lacks, if he has some of them.</summary>
    [Theory, InlineData(2, null), InlineData(3, 5)]
    public void AFactionFightsWithWhoeverHasSomeOfIt(int owned, int? heroes)
    {
        List<string> all = [.. Enumerable.Range(0, 5).Select(i => $"hero{i}")];
        (_config.factionWar, _config.factionWarData) = (true, new() { factions = [new() { factionId = "f", units = all }] });
        // Ownership depends on the place in the list, but GetUnit gives a model for each id, so
        // heroes that the player lacks can be lent.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), arguments => all.IndexOf((string)arguments[0]!) < owned)
            .On(nameof(IUnitProgression.GetUnit), arguments => Fake<IUnitModel>.New().On("get_" + nameof(IUnitModel.Id), _ => arguments[0]).On(nameof(IUnitModel.GetRank), _ => 2).Object);
        // With 3 of 5 owned, all 5 come back. With 2 the answer is null, not a shorter list.
        Assert.Equal(heroes, _progression.GetUnitsForFaction("f", UnitRarity.Rare)?.Count);
    }

    /// <summary>They are as strong as the stake allows.</summary>
    [Theory, InlineData("f", UnitRarity.Rare, 4), InlineData("f", UnitRarity.Common, null), InlineData("g", UnitRarity.Rare, null)]
    public void AFactionHasItsOwnHelpers(string faction, UnitRarity stake, int? level)
    {
        (_config.factionWar, _config.factionWarData) =
            (true, new() { factions = [new() { factionId = "f", units = ["hero"], abilityId = "EnvFactionSummons:Aurva", abilityLevelPerRarityCap = new() { [UnitRarity.Rare] = new(4) } }, new() { factionId = "g", units = [] }] });
        // The number of helpers comes from the ability's constants, while their level comes from
        // the faction's table of stakes.
        AbilityConfiguration two = new(AbilityConstantType.nrOfSummons, 2);
        two.Add(AbilityConstantType.unitId, "helper");
        // The fake passes on the state that it receives, so the level asserted below is the one
        // that the progression chose.
        _units.On(nameof(IUnitProgression.GetAbilityConfig), arguments => new StatefulAbilityConfiguration((AbilityState)arguments[1]!, two));
        var helpers = _progression.GetFactionSummons(faction, stake);
        // Faction f has a level for Rare only, so a Common stake gives null, and so does faction
        // g, which has no ability.
        Assert.Equal((level, level == null ? null : 2, level == null ? null : "EnvFactionSummons:Aurva"), (helpers?.AbilityConfig.AbilityState.Level.GetValue(), helpers?.Amount, helpers?.AbilityConfigId.ToConfigId()));
    }

    [Fact]
    public void TheRulesTellWhatAMatchCanBring()
    {
        (_config.ratingPointsExtraForDefeat, _config.ratingPointsExtraForVictoryPerRarityCap) = (1, new() { [UnitRarity.Rare] = 3 });
        // The table has an entry for Rare only: its 3 raises the most a victory can bring from 7
        // to 10, and Common gets nothing on top. A defeat brings between 1 and 5.
        Assert.Equal((7, 10, 1, 5), (_progression.GetMaxPossiblePointsForWin(UnitRarity.Common), _progression.GetMaxPossiblePointsForWin(UnitRarity.Rare),
            _progression.GetMinPossiblePointsForDefeat(), _progression.GetMaxPossiblePointsForDefeat()));
    }
}
