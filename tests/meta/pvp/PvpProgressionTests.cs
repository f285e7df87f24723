/*
 * Takes PvpProgression, its saved data and PvpServerResponseTranslator through seasons, tier
 * rewards, opponents and battles, with fakes for the server and the neighbouring progressions. A
 * test usually fills _data through Apply or by hand and calls Create, which builds a progression
 * around the same data and fakes. Effects are then read from _data, from _gems or from the calls
 * that the fakes recorded. Server answers arrive through callbacks, which a test either keeps and
 * calls later or lets the fake call at once. Season times are offsets from the current server
 * time, so the tests do not depend on a calendar date.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class PvpProgressionTests
{
    /// <summary>
    /// Not readonly, because one test replaces it with the copy read from JSON. A progression keeps
    /// the object it was created with, so Create has to come after such a replacement.
    /// </summary>
    private PvpProgressionData _data = new();
    private readonly TestLog _log = new();
    private readonly Fake<IGameServices> _account = Fake<IGameServices>.New();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IPlayerEventService> _players = Fake<IPlayerEventService>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IOnlineFeatureDecider> _online = Fake<IOnlineFeatureDecider>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    private readonly Fake<IHeroReleaseEventProgression> _heroEvent = Fake<IHeroReleaseEventProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    /// <summary>
    /// Serves as the balance of every resource, since the fakes below ignore which one is named.
    /// Spent ammunition therefore lowers it just as a paid refresh does.
    /// </summary>
    private int _gems = 100;
    private bool _hasMachines = true;

    /// <summary>
    /// Each call makes a new progression without memory of its own, around the current _data. A
    /// test can thus create a second one to see what follows from the saved state alone.
    /// </summary>
    private PvpProgression Create()
    {
        var products = Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), _ => new LootResult { Rewards = [new()] });
        var resources = Fake<IResourceProgression>.New().On(nameof(IResourceProgression.ReduceResourceLocally), arguments => _gems -= (int)arguments[1]!)
            .On(nameof(IResourceProgression.AddResourceLocally), arguments => _gems += (int)arguments[1]!)
            .On(nameof(IResourceProgression.GetResourceAmount), _ => _gems);
        return new(
            _data, MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object, PlayerServer = _players.Object, Random = new RandomGenerator(), Logger = _log, Time = new TimeSource(), Account = _account.Object },
            BattleServices.Quiet with
            {
                Units = _units.Object, Resources = resources.Object, Reconciliation = _reconciliation.Object, Products = products.Object,
                OnlineFeatures = _online.Object, BattlePass = _pass.Object,
            },
            _heroEvent.Object, new() { pvpRefreshCost = 30, pvpMaxStamina = 2, pvpStaminaRegenerationTime = 1000, pvpStaminaRegenerationAmount = 1 },
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedMachinesOfWar), _ => _hasMachines).Object);
    }

    /// <summary>Hours from now; the next season starts an hour after the end.</summary>
    private static SeasonDataDto Season(double start, double end, int wins = 0, int? position = null) => new()
    {
        wins = wins, playerPosition = position, seasonStartedOn = In(start), seasonEndOn = In(end), seasonTogglesOn = In(end), nextSeasonStartOn = In(end + 1),
        leagueConfig = new()
        {
            leagueVisualId = "v", overPositionPromoted = 3, underPositionDemoted = 12,
            tiers = [.. new[] { 2, 3, 5 }.Select((victories, i) => new PvpTierDto { ratingDelta = victories, reward = new() { chestId = new($"c{i}") } })],
        },
    };

    /// <summary>
    /// Negative hours lie in the past. The result is in milliseconds, the unit in which the season
    /// fields carry their times.
    /// </summary>
    private static long In(double hours) => TimeManager.ServerTimeUtc().AddHours(hours).ToMillisSince1970Long();

    /// <summary>
    /// Season numbers become text keys, as the server sends them. The opponent's lineup names
    /// "gone", which is missing from its units, so that one test can watch how an unknown unit is
    /// dropped.
    /// </summary>
    private static PvpStateDto State(int season, params (int Number, SeasonDataDto Data)[] seasons) => new()
    {
        season = new() { season = season }, seasonData = seasons.ToDictionary(entry => $"{entry.Number}", entry => entry.Data), encounterSetId = "set",
        pvpEncounters = [new() { boardId = "b", opponent = new() { units = new() { units = new() { ["u"] = new() { xpLevel = 3 } }, lineup = new() { ["pp"] = ["u", "gone"] } } } }],
    };

    private void Apply(PvpStateDto state) => PvpServerResponseTranslator.ApplyPvpState(state, _data, _log);

    [Fact]
    public void SeasonsFollowTheServerAndAreSaved()
    {
        // Season 7 is over and season 8 then arrives, but the client stays at 7 until it is done
        // with it. The repeated data for season 7 raises the wins from 4 to 5, whereas the
        // position of 4 is kept although the server now says 2.
        Apply(State(7, (7, Season(-9, -2, wins: 4, position: 4))));
        Apply(State(8, (7, Season(-9, -2, wins: 5, position: 2)), (8, Season(-1, 5))));
        Assert.Equal((7, 8, 4, 5), (_data.clientSeasonNumber, _data.latestSeasonNumber, _data.seasons[7].playerPosition, _data.seasons[7].numVictories));

        // The -1 stands for no position and must not overwrite the 2. As 2 lies below the
        // promotion limit of 3, the status asserted later is Up.
        PvpServerResponseTranslator.ApplyPlayerPosition(2, _data);
        PvpServerResponseTranslator.ApplyPlayerPosition(-1, _data);
        _data.pvpLeagues = [new() { leagueVisualId = "first" }, new() { leagueVisualId = "second" }];
        _data.seasons[8].AddUnclaimedVictory();
        string json = SavedDataJson.Serialize(_data);
        _data = SavedDataJson.Deserialize<PvpProgressionData>(json)!;
        Assert.Equal(json, SavedDataJson.Serialize(_data));
        // Read from the loaded copy: the victory added before saving is now among the visible
        // ones.
        Assert.Equal((2, 1, LeagueChangeStatus.Up), (_data.seasons[8].playerPosition, _data.seasons[8].GetVisibleVictories(), _data.seasons[8].GetPlayerLeagueChangeStatus()));

        // The client moves on by itself, as nothing is left to claim.
        PvpProgression pvp = Create();
        Assert.Equal(PvpSeasonCycleStep.Running, pvp.GetSeasonCycleStep());
        Assert.Equal([8], _data.seasons.Keys);
        // Index 9 lies beyond the two leagues and still gives a league instead of failing.
        Assert.Equal(["second", "second", "second"], new[] { 0, 1, 9 }.Select(pvp.GetLeagueVisualId));

        // When the server names an earlier season, the client goes back with it and drops the data
        // of season 8.
        Apply(State(6, (6, Season(-1, 5))));
        Assert.Equal((6, 6), (_data.clientSeasonNumber, Assert.Single(_data.seasons).Key));
    }

    /// <summary>
    /// The pairs are start and end in hours from now, and the next season starts one hour after the
    /// end. An end half an hour ago is still Ending, because the next start is half an hour away;
    /// an end two hours ago is DidEnd, because that start has passed.
    /// </summary>
    [Theory]
    [InlineData(1, 9, PvpSeasonCycleStep.BeforeStart)]
    [InlineData(-1, 9, PvpSeasonCycleStep.Running)]
    [InlineData(-5, -0.5, PvpSeasonCycleStep.Ending)]
    [InlineData(-5, -2, PvpSeasonCycleStep.DidEnd)]
    public void TheSeasonGoesThroughItsSteps(double start, double end, PvpSeasonCycleStep expected)
    {
        Apply(State(7, (7, Season(start, end))));
        Assert.Equal(expected, Create().GetSeasonCycleStep());
        // A result that waits to be claimed outranks the times: in each of the four cases the step
        // becomes PendingSeasonEndReward.
        _data.seasonResults.Add(new() { season = 6 });
        Assert.Equal(PvpSeasonCycleStep.PendingSeasonEndReward, Create().GetSeasonCycleStep());
    }

    [Fact]
    public void WithoutASeasonThereIsNothingToClaim()
    {
        // No state was applied, so there is no current season. Victories are then ignored, counts
        // are 0, the tier index is -1 and claims come back empty, all without an exception.
        PvpProgression pvp = Create();
        pvp.AddUnclaimedVictory();
        pvp.ClaimAllVictories();
        Assert.Equal((0, 0, -1, null), (pvp.GetVisibleVictories(), pvp.GetActualVictories(), pvp.GetTierIndex(3), pvp.GetCurrentUnclaimedTier()));
        Assert.Empty(pvp.ClaimTierUpReward());
        Assert.Equal(LeagueChangeStatus.Stay, new Season(1) { playerPosition = 5 }.GetPlayerLeagueChangeStatus());
    }

    /// <summary>
    /// Both limits are exclusive. With 3 and 12, position 2 rises and 13 falls, while 3 and 12
    /// themselves stay.
    /// </summary>
    [Theory]
    [InlineData(2, 3, 12, LeagueChangeStatus.Up)]
    [InlineData(3, 3, 12, LeagueChangeStatus.Stay)]
    [InlineData(12, 3, 12, LeagueChangeStatus.Stay)]
    [InlineData(13, 3, 12, LeagueChangeStatus.Down)]
    public void TheFirstRiseAndTheLastFall(int position, int promoted, int demoted, LeagueChangeStatus expected) => Assert.Equal(
        expected, new Season(1) { playerPosition = position, leagueConfig = new() { overPositionPromoted = promoted, underPositionDemoted = demoted } }.GetPlayerLeagueChangeStatus());

    [Fact]
    public void TiersThatAreReachedAtOncePayOneAfterTheOther()
    {
        // The tiers need 2, 3 and 5 victories on top of each other, so they are reached at 2, 5
        // and 10. The 11 victories added below pass all three at once.
        Apply(State(7, (7, Season(-1, 9))));
        PvpProgression pvp = Create();
        for (int i = 0; i < 11; i++) pvp.AddUnclaimedVictory();
        // A tuple is evaluated from left to right, so each pair shows the claim first and the last
        // claimed tier after it. The fourth claim finds nothing and leaves the tier at 2.
        Assert.Equal([(1, 0), (1, 1), (1, 2), (0, 2)], new int[4].Select(_ => (pvp.ClaimTierUpReward().Count, pvp.GetCurrentSeason()!.GetLastClaimedTier()!.Value)));
        Assert.False(pvp.HasUnclaimedVictories());
    }

    [Fact]
    public void VictoriesFillTiersThatPayOnce()
    {
        // Four wins known to the server already passed the first tier at 2, yet no reward is
        // offered for it. Two more make 6, which passes the second tier at 5 and offers "c1".
        Apply(State(7, (7, Season(-1, 9, wins: 4))));
        PvpProgression pvp = Create();
        Assert.False(pvp.HasUnclaimedTierUpReward());
        pvp.AddUnclaimedVictory();
        pvp.AddUnclaimedVictory();
        // Visible victories stay at 4 until the claim, while the actual ones are 6 at once. After
        // the claim both agree.
        Assert.Equal((4, 6, "c1", false), (pvp.GetVisibleVictories(), pvp.GetActualVictories(), pvp.GetCurrentUnclaimedTier()!.chestId.GetStringValue(), pvp.GetCurrentUnclaimedTier()!.isLastTier));
        Assert.Single(pvp.ClaimTierUpReward());
        Assert.Empty(pvp.ClaimTierUpReward());
        Assert.Equal((6, 1), (pvp.GetVisibleVictories(), pvp.GetCurrentSeason()!.GetLastClaimedTier()));
        // The index is that of the tier being filled: 1 victory is in tier 0, 2 and 4 are in tier
        // 1, and 5 is in tier 2. Beyond the last limit it stays at 2.
        Assert.Equal([0, 1, 1, 2, 2], new[] { 1, 2, 4, 5, 99 }.Select(pvp.GetTierIndex));
        // A reward sent by the server for tier 1 is ignored, since that tier was claimed above.
        // For tier 2 it counts even though 6 victories fall short of 10, and it too pays once.
        _data.tierReward = new() { tierIndex = 1, reward = new() { chestId = new("server") } };
        Assert.False(pvp.HasUnclaimedTierUpReward());
        _data.tierReward.tierIndex = 2;
        Assert.True(pvp.GetCurrentUnclaimedTier()!.isLastTier);
        Assert.Equal([1, 0], new int[2].Select(_ => pvp.ClaimTierUpReward().Count));
    }

    [Fact]
    public void SeasonsThatWereMissedAreClaimedTogether()
    {
        // Season 5 is already claimed, so its 100 points must not show up, and the null entry has
        // to be skipped. Seasons 6, 7 and 8 remain.
        PvpStateDto state = State(9, (9, Season(-1, 9)));
        state.seasonResults =
        [
            new() { season = 5, hasClaimed = true, finalPoints = 100 },
            new() { season = 6, finalPoints = 1, finalPosition = 3, newLeagueIndex = 1, seasonReward = new() { reward = new() { chestId = new("old") } } },
            null, new() { season = 7, finalPoints = 2, finalPosition = 9, newLeagueIndex = 2 }, new() { season = 8, finalPoints = 4, newLeagueIndex = 3 },
        ];
        Apply(state);
        PvpProgression pvp = Create();
        PvpClaimedSeasonEndResult end = pvp.GetPendingSeasonEnd()!;
        // The three open seasons are merged: 1 + 2 + 4 = 7 trophies, with two of them counted as
        // missed. The chest and position 3 are those of season 6, the league index 3 that of
        // season 8.
        Assert.Equal(("old", 2, 7, 3, 3), (end.ChestId, end.AmountOfMissedSeasons, end.TrophiesGained, end.FinalPosition, end.NewLeagueIndex));
        Assert.Single(pvp.ClaimPendingSeasonEnd(end)!.Rewards);
        // The same result object is handed in again. It pays nothing, and the server hears of one
        // claim for all the seasons together.
        Assert.Null(pvp.ClaimPendingSeasonEnd(end));
        Assert.Null(pvp.GetPendingSeasonEnd());
        Assert.Single(_events.Calls, call => call.Operation == nameof(IGameEventService.ClaimPvpSeasonEndReward));
    }

    [Fact]
    public async Task OpponentsArePaidForOnceAndOnlyWhenTheyCome()
    {
        EventCallback<GetPvpEncountersResponseDto>? answer = null;
        _events.On(nameof(IGameEventService.GetPvps), arguments => answer = (EventCallback<GetPvpEncountersResponseDto>)arguments[3]!);
        PvpProgression pvp = Create();
        // The price of 30 is taken when the request leaves, before any answer. The second call
        // joins the open request and gets the same task, so the balance is 70 and not 40.
        var refresh = pvp.RefreshOpponentsAsync();
        Assert.Same(refresh, pvp.RefreshOpponentsAsync());
        Assert.Equal(70, _gems);
        // An error gives the 30 back and does not count as having fetched the data in this
        // session.
        answer!(null, new());
        Assert.Equal((true, 100, false), ((await refresh).HasError(), _gems, pvp.DidFetchPvpDataInThisSession()));

        PvpStateDto damaged = State(7, (7, Season(-1, 9)));
        // The answer itself carries no error, but a level of -1 makes its state unusable. That has
        // to end like a refusal, with an error and the gems returned.
        damaged.pvpEncounters![0].opponent!.units!.units!["u"].xpLevel = -1;
        refresh = pvp.RefreshOpponentsAsync();
        answer(new() { pvpState = damaged }, null);
        Assert.Equal((true, 100), ((await refresh).HasError(), _gems));

        // Without a connection the leaderboard refuses, which does not matter to the state.
        var state = pvp.RefreshPvpDataAsync();
        // Refreshing the data costs nothing, unlike new opponents, so the balance is still 100.
        answer!(new() { pvpState = State(7, (7, Season(-1, 9))) }, null);
        PvpData data = (await state).Data;
        Assert.Equal(100, _gems);
        PvpEncounterProgressionData encounter = Assert.Single(pvp.GetLatestOpponents()!);
        // An encounter is identified by the id of its set and its index in the list, here 0.
        Assert.Equal(("set", new PvpEncounterId("set", 0)), (data.encounterSetId, encounter.encounterId));
        // The lineup names "u" and "gone". The unknown one is left out and logged, and the profile
        // is still shown with the other.
        Assert.Equal("u", Assert.Single(encounter.opponent.GetPublicProfileLineup(_units.Object, Placeholder.Of<IItemProgression>(), _log)).Id);
        Assert.Contains("Error PvpOpponentProgressionData.GetPublicProfileLineup: unknown unitId", _log.Lines);
    }

    [Fact]
    public async Task BetweenSeasonsTheLeaderboardIsFetchedOnce()
    {
        // The season ended half an hour ago and the next one has not begun. The position of 4
        // would by itself mean Stay.
        Apply(State(7, (7, Season(-5, -0.5, position: 4))));
        _players.On(nameof(IPlayerEventService.IsConnected), _ => true).On(nameof(IPlayerEventService.GetPvpLeaderboard), arguments =>
        {
            ((EventCallback<GetPvpLeaderboardResponseDto>)arguments[0]!)(new() { leaderboard = new() { local = [new() { userId = "a" }] } }, null);
            return null;
        });
        PvpProgression pvp = Create();
        // The second round is served from the first answer. The third forces a new fetch, which
        // makes two calls in all.
        for (int i = 0; i < 3; i++) Assert.Single((await pvp.RequestLeaderboardAsync(forceRefresh: i == 2)).Data!.localPlayers);
        Assert.Equal(2, _players.Calls.Count(call => call.Operation == nameof(IPlayerEventService.GetPvpLeaderboard)));
        // The fetched table names no rank for the player, and this replaces the Stay that position
        // 4 would give.
        Assert.Equal(LeagueChangeStatus.Unranked, pvp.GetCurrentSeason()!.GetPlayerLeagueChangeStatus());
    }

    [Fact]
    public async Task ProfilesUpToTheFirstErrorAreHandedOver()
    {
        // The fake answers at once and sends "b" a profile together with an error, so the error
        // has to win over the data.
        _players.On(nameof(IPlayerEventService.GetPlayerProfile), arguments =>
        {
            ((EventCallback<PlayerInfoResponseDto>)arguments[1]!)(new(), (string)arguments[0]! == "b" ? new() { errorCode = "b" } : null);
            return null;
        });
        var result = await Create().GetPlayerProfilesAsync(["a", "b", "c"]);
        // The result carries both the profiles collected so far and the error that ended the
        // collection. The answer for "a" names no user, so its userId must come from the id that
        // was asked for.
        Assert.Equal(("a", "b"), (Assert.Single(result.Data!).userId, result.Error!.errorCode));
    }

    /// <summary>
    /// The second flag is tried with the first one set, where the caller still waits for the server
    /// and a refusal can reach it.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void ABattleCostsATokenAndWaitsForTheServerIfItMust(bool isOnlineOnly, bool isRefused)
    {
        // Exactly one token, so that the second attempt further down has nothing to spend.
        _data.BattleTokens.SetFullEnergy(1);
        _online.On(nameof(IOnlineFeatureDecider.IsLoadBattleCallOnlineOnly), _ => isOnlineOnly);
        EventCallback<NoDataResponseDto>? answer = null;
        _events.On(nameof(IGameEventService.LoadPvpLocation), arguments => answer = (EventCallback<NoDataResponseDto>)arguments[^1]!);
        PvpProgression pvp = Create();
        List<IStartBattleResult> results = [];
        pvp.LoadPvpBattle(new("set", 0), 5, 6, results.Add);
        // If the call may be made offline, the result comes before any answer; otherwise the
        // caller hears nothing yet. The battle is registered for reconciliation either way.
        Assert.Equal(isOnlineOnly ? 0 : 1, results.Count);
        Assert.Single(_reconciliation.Calls, call => call.Operation == nameof(IBattleReconciliationProgression.StartBattle));
        answer!(null, isRefused ? new() : null);
        // Still a single result: the answer must not report a second time to a caller that has
        // already started.
        Assert.Equal(isRefused, Assert.Single(results) is StartBattleErrorResult);
        // A refused battle never began, so its record is cleared again.
        Assert.Equal(isRefused ? 1 : 0, _reconciliation.Calls.Count(call => call.Operation == nameof(IBattleReconciliationProgression.ClearReconciliationData)));
        // The token may not be gone.
        Assert.Equal(isRefused ? [nameof(IGameServices.SyncGameState)] : [], _account.Calls.Select(call => call.Operation));

        // The token is spent locally even after a refusal, until a sync restores the state. This
        // attempt therefore fails on the spot and sends nothing to the server.
        pvp.LoadPvpBattle(new("set", 0), 5, 6, results.Add);
        Assert.IsType<StartBattleErrorResult>(results[1]);
        Assert.Single(_events.Calls);
    }

    [Fact]
    public async Task AVictoryMakesTheLineupThatOthersFight()
    {
        Apply(State(7, (7, Season(-1, 9, position: 4))));
        HeroReleaseEventModuleData module = new() { scorePointConfig = new() { pvpScorePointsDifficultyMultiplier = 10 } };
        _heroEvent.On(nameof(IHeroReleaseEventProgression.GetActiveLiveEventComponent), arguments =>
        {
            // Writing into the argument list is how the fake hands the module back through the
            // parameter; returning true says that one was found.
            arguments[0] = module;
            return true;
        }).On(nameof(IHeroReleaseEventProgression.AddScorePoints), _ => new LootReward());
        _units.On(nameof(IUnitProgression.GetPowerBracket), _ => 5).On(nameof(IUnitProgression.GetMaxDifficultyIndex), _ => 3);
        _events.On(nameof(IGameEventService.CompletePvpLocation), arguments =>
        {
            // The callback is found by its type, so the test does not depend on its place among
            // the arguments. The new position of 1 replaces the 4 and is checked at the end.
            arguments.OfType<EventCallback<FinishPvpLocationResponseDto>>().Single()(new() { pvp = new() { newPosition = 1 } }, null);
            return null;
        });
        var statistics = Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetAmountOfMainUnitsDeadOfPlayer), _ => 1)
            .On(nameof(IBattleStatisticQuery.GetHumanPlayerAmmoUsed), _ => 3);
        PvpProgression pvp = Create();
        // Two wins, the first with four units and the second with five, to show that just the full
        // lineup is stored.
        foreach (string units in new[] { "abcd", "abcde" })
        {
            BattleEnd end = new(new(), statistics.Object, [], [], units.ToDictionary(unit => $"{unit}", _ => 10), LootMultiplier: 100);
            var (loot, answer) = pvp.CompletePvpBattle(end, new("set", 0), difficultyIndex: 2, enemyPower: 9);
            // Completing the same battle a second time must not pay again. The totals at the end
            // would expose it, since ammunition, experience and quests are counted there as well.
            Assert.Empty(pvp.CompletePvpBattle(end, new("set", 0), difficultyIndex: 2, enemyPower: 9).Loot.Rewards);
            Assert.Single(loot.Rewards);
            Assert.False((await answer).HasError());
        }
        // Otherwise the next start would report the last one as left.
        Assert.Equal(2, _reconciliation.Calls.Count(call => call.Operation == nameof(IBattleReconciliationProgression.ClearReconciliationData)));
        Assert.Equal([32, GameMode.PvP, 45, 11, 5], _heroEvent.Calls.Find(call => call.Operation == nameof(IHeroReleaseEventProgression.AddScorePoints)).Arguments[..5]);
        // Single proves that the win with four units stored no lineup.
        object?[] lineup = _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Arguments;
        Assert.Equal(("pp", "abcde"), (lineup[0], string.Concat((string[])lineup[1]!)));
        Assert.Equal((true, 1), (pvp.WasLastBattleWon(), pvp.GetCurrentSeason()!.GetCurrentPosition()));
        // Ammunition is paid for like the gems of this test.
        Assert.Equal([BattleOutcome.Win, BattleOutcome.Win], _quests.Calls.Where(call => call.Operation == nameof(IQuestEventHandler.BattleEnded)).Select(call => call.Arguments[1]));
        // Each win costs 3 for ammunition, which leaves 94, and moves the battle pass once.
        // Experience is granted per unit, 4 + 5 = 9 times.
        Assert.Equal((100 - 2 * 3, 2, 9), (_gems, _pass.Calls.Count, _units.Calls.Count(call => call.Operation == nameof(IUnitProgression.GrantXpLocally))));
    }

    /// <summary>
    /// A defeat still grants experience and costs ammunition, but does not touch the battle pass.
    /// Giving up differs from losing just in the outcome that the quests receive.
    /// </summary>
    [Theory, InlineData(false, BattleOutcome.Fail), InlineData(true, BattleOutcome.Retreat)]
    public void HeroesLearnFromADefeat(bool isSurrender, BattleOutcome outcome)
    {
        var statistics = Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetHumanPlayerAmmoUsed), _ => 3);
        Create().FailPvpBattle(new(new(), statistics.Object, [], [], new() { ["hero"] = 10 }), new("set", 0), 0, isSurrender);
        Assert.Equal(["hero", 10], _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments);
        Assert.Equal((outcome, 100 - 3, 0), (_quests.Calls.Single().Arguments[1], _gems, _pass.Calls.Count));
    }

    [Fact]
    public void AFriendlyMatchIsMadeFromTheProfile()
    {
        bool fails = false;
        // The flag is read at each call, so switching it later turns the same fake from a profile
        // into an error.
        _players.On(nameof(IPlayerEventService.GetPlayerProfile), arguments =>
        {
            PlayerInfoResponseDto profile = new()
            {
                friendlyMatchInfo = new() { mapId = "m", spawnPointSetId = 2 }, heroInfo = new() { player = new() { name = "Ann" }, units = new() { units = new() { ["u"] = new() { xpLevel = 1 } } } },
            };
            ((EventCallback<PlayerInfoResponseDto>)arguments[1]!)(fails ? null : profile, fails ? new() : null);
            return null;
        });
        FriendlyMatchProgression friendly = new(
            _units.Object, _events.Object, _players.Object, Placeholder.Of<IQuestEvents>(), Placeholder.Of<ITrackerProgression>(), new RandomGenerator());
        List<FriendlyMatchConfig> configs = [];
        int errors = 0;
        friendly.GenerateFriendlyMatchConfig("ann", configs.Add, () => errors++);
        fails = true;
        friendly.GenerateFriendlyMatchConfig("ann", configs.Add, () => errors++);
        FriendlyMatchConfig config = Assert.Single(configs);
        // The first request produced the config and the second one just the error. The profile
        // holds units but no lineup, which gives an empty lineup instead of a failure.
        Assert.Equal((1, "m", 2, 0), (errors, config.boardId, config.spawnPointsSet, config.lineup.Count));
        friendly.CompleteFriendlyBattle(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["hero"] = 10 }), BattleOutcome.Win, "ann");
        Assert.Equal(["hero", 10], _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments);
        // The profile has no avatar, so the default one is used. The user id is the one that was
        // asked for, and the display name comes from the profile.
        Assert.Equal(("ann", "Ann", AvatarData.CreateDefault()), (config.opponentProgressionData.userId, config.opponentProgressionData.displayName, config.opponentProgressionData.avatar));
    }

    /// <summary>Only a whole lineup is proposed the next time. Others meet whoever won last, or the strongest.</summary>
    [Fact]
    public void LineupsOfTheArenaAreRemembered()
    {
        // These two stand in for the stored lineups, by key. The fakes write and read them, so
        // what one call stores the next can find, and an unknown key gives an empty lineup or
        // null.
        Dictionary<string, string[]> lineups = [];
        Dictionary<string, string> machines = [];
        _units.On(nameof(IUnitProgression.SetBattleLineupLocally), arguments => lineups[(string)arguments[0]!] = (string[])arguments[1]!)
            .On(nameof(IUnitProgression.SetBattleMachineOfWarLineupLocally), arguments => machines[(string)arguments[0]!] = (string)arguments[1]!)
            .On(nameof(IUnitProgression.GetBattleLineup), arguments => lineups.GetValueOrDefault((string)arguments[0]!, []))
            .On(nameof(IUnitProgression.GetBattleMachineOfWarLineup), arguments => machines.GetValueOrDefault((string)arguments[0]!))
            .On(nameof(IUnitProgression.GetStrongestPlayerUnits), _ => new List<string> { "strong" }).On(nameof(IUnitProgression.GetStrongestMachine), _ => "strongest")
            .On(nameof(IUnitProgression.GetUnit), arguments => Fake<IUnitModel>.New().On("get_" + nameof(IUnitModel.Id), _ => arguments[0]).Object);
        PvpProgression pvp = Create();
        // Nothing is stored yet, so the strongest units and machine are proposed.
        Assert.Equal(("strong", "strongest"), (pvp.GetBattleLineup().Single(), pvp.GetBattleLineupMachineOfWar()));
        TempBattleData battle = new();
        // Two units are not a whole lineup, so starting with them stores nothing.
        pvp.StartPvpBattle(battle, ["a", "b"], null);
        Assert.Empty(lineups);
        pvp.StartPvpBattle(battle, ["a", "b", "c", "d", "e"], "machine");
        Assert.Equal(("abcde", "machine"), (string.Concat(lineups[UnitsDto.PVP_LINEUP_KEY]), machines[UnitsDto.PVP_LINEUP_KEY]));
        Assert.Equal(("abcde", "machine"), (string.Concat(battle.Units!.Select(hero => hero.heroId)), battle.MachineOfWar?.heroId));
        // The lineup is stored at the start but not proposed until a battle was won with it.
        Assert.Equal("strong", pvp.GetBattleLineup().Single());
        pvp.CompletePvpBattle(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], "abcde".ToDictionary(unit => $"{unit}", _ => 1)), new("set", 0), 0, 0);
        Assert.Equal(("abcde", "machine"), (string.Concat(pvp.GetBattleLineup()), pvp.GetBattleLineupMachineOfWar()));
        // The stored machine remains, but without the unlocked feature none may be proposed.
        _hasMachines = false;
        Assert.Null(pvp.GetBattleLineupMachineOfWar());
        // Who gave up the next one has not won the last one.
        Assert.True(pvp.WasLastBattleWon());
        pvp.StartPvpBattle(new(), ["a"], null);
        Assert.False(pvp.WasLastBattleWon());
    }
}
