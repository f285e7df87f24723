/*
 * Drives a GuildBossProgression through fakes and checks its phases, rewards, battles, bombs,
 * fighting players and leaderboard. The constructor wires the object to fake services whose
 * handlers read the fields of the test class when called, so a test moves the clock, the guild or
 * a switch by assigning a field. Most tests build a season with State, hand it over with Take,
 * call the progression and then compare results with what the fakes recorded. State objects are
 * shared with the progression, so a test may also change one in place after Take. Server answers
 * come back through stored or directly invoked callbacks, which lets a test choose their order.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class GuildBossProgressionTests
{
    /// <summary>
    /// The data is deliberately uneven. The season key is "S1" while State names "s1", so lookups
    /// must bridge the case. Modifiers are listed out of order, one names an entry that does not
    /// exist, and "armour" appears at 0 and at 100 lost health so that amounts can add up. Unit ids
    /// carry a suffix, as in "boss:5", which the results drop.
    /// </summary>
    private const string Config = """
        {
          "misc": { "attemptsStamina": { "maxStamina": 2 }, "bombStamina": { "maxStamina": 1 }, "guildBossContributionThreshold": 60 },
          "unitSets": { "other": {}, "u": { "boss": { "stats": [{}, {}] } } },
          "modifiers": {
            "armour": { "type": "bossStatDecrease", "target": "armour", "amount": 3 },
            "constant": { "type": "bossAbilityConstantDecrease", "target": "Roar", "subtarget": "range", "amount": 5 },
            "fewer": { "type": "unitAmountDecrease", "subtarget": "minion", "amount": 1 }
          },
          "guildBossSeasonDataConfigsGDTO": { "S1": {
            "unitSet": "u", "seasonEndRewards": [{ "position": 0 }, { "position": 3 }, { "position": 10 }],
            "tiers": [{ "tier": 0, "sets": [
              { "set": 0, "guildXp": 7, "chestId": "first", "encounters": [{ "unitId": "old:3" }] },
              { "set": 1, "guildXp": 9, "chestId": "c", "encounters": [
                { "encounterIndex": 0, "unitId": "boss:5", "npc1id": "dragonling", "npc2id": "egg", "boardId": "b", "disallowedFactions": ["red"], "modifiers": [
                  { "hpLost": 500, "modifier": "constant" }, { "hpLost": 0, "modifier": "armour" }, { "hpLost": 100, "modifier": "armour" },
                  { "hpLost": 50, "modifier": "missing" }, { "hpLost": 100, "modifier": "fewer" }] },
                { "encounterIndex": 1, "guildBossEncounterType": "Crystal", "unitId": "crystal:5" }] }] }, { "tier": 1, "sets": [] }]
          } }
        }
        """;
    /// <summary>
    /// The zero point of the season: State places the end, the toggle and the next start at 10, 11
    /// and 12 days after it.
    /// </summary>
    private static readonly DateTime _start = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Calls to the fakes in the order they came, so a comparison of the whole list also proves
    /// that nothing else was told.
    /// </summary>
    private readonly List<string> _told = [];
    /// <summary>
    /// Keeps the argument of each guild refresh: an answer that was passed on, or null when none
    /// was.
    /// </summary>
    private readonly List<GetGuildStateResponseDto?> _refreshed = [];
    /// <summary>
    /// Callbacks are only recorded here and never run by themselves. A test must move _now and then
    /// invoke the one it wants.
    /// </summary>
    private readonly List<(Timestamp<Milliseconds, Server> Time, Action Callback)> _scheduled = [];
    /// <summary>
    /// The tests keep their own reference to the data, because player state is synced into it
    /// directly and not through the progression.
    /// </summary>
    private readonly GuildBossProgressionData _data = new();
    private readonly GuildBossProgression _boss = new();
    private readonly TestLog _log = new();
    /// <summary>
    /// The expected gold fits a + c * damage^b: 100 damage gives 10 + 2 * 10 = 30, and 2500 gives
    /// 10 + 2 * 50 = 110. The 60 seconds bound how long a player counts as fighting.
    /// </summary>
    private readonly GlobalValuesDTO _values = new() { guildBossGoldFormulaVariables = new() { a = 10, b = 0.5f, c = 2 }, guildBossUiFightingPlayersTimeoutInSeconds = 60 };
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    /// <summary>
    /// Holds the callback of the latest LoadBattle, so that a test decides when the server answers
    /// and whether with an error. It is null until a battle has been loaded.
    /// </summary>
    private EventCallback<NoDataResponseDto>? _loadAnswer;
    /// <summary>
    /// One day into the season, so a test that leaves the clock alone finds it running.
    /// </summary>
    private DateTime _now = _start.AddDays(1);
    /// <summary>
    /// An empty string stands for being in no guild, as the IsInGuild handler below compares
    /// against it.
    /// </summary>
    private string _guild = "g";
    private bool _isOnlineOnly, _hasCredits, _isOnline = true;
    /// <summary>
    /// Null means that no hero event is active; the handler in the constructor turns that into a
    /// false result.
    /// </summary>
    private HeroReleaseEventModuleData? _release;
    private readonly Fake<IHeroReleaseEventProgression> _heroRelease = Fake<IHeroReleaseEventProgression>.New();
    /// <summary>
    /// IsConnected has no handler here, so leaderboard requests fail until a test adds one.
    /// </summary>
    private readonly Fake<IPlayerEventService> _players = Fake<IPlayerEventService>.New().On(nameof(IPlayerEventService.GetLoginUserId), _ => "me");

    /// <summary>
    /// xUnit creates a new instance for each test case, so this setup, the lists and the clock
    /// start afresh and no case sees the calls of another.
    /// </summary>
    public GuildBossProgressionTests()
    {
        // Loading a battle merely stores its callback, while contributions are answered inside the
        // call. A test of past sets therefore needs no further step, but a test of loading has to
        // invoke _loadAnswer.
        _events.On(nameof(IGameEventService.IsOnline), _ => _isOnline)
            .On(nameof(IGameEventService.LoadGuildBossLocation), arguments => _loadAnswer = (EventCallback<NoDataResponseDto>)arguments[^1]!)
            .On(nameof(IGameEventService.GetGuildBossContributions), arguments =>
            {
                ((EventCallback<GetGuildBossContributionsResponseDto>)arguments[^1]!)(new() { sets = [State().currentSet!] }, null);
                return null;
            });
        // The second handler assigns to arguments[0] to fill the out parameter, and the assigned
        // value doubles as the result: true when an event is set.
        _heroRelease.On(nameof(IHeroReleaseEventProgression.AddScorePoints), arguments => new LootReward { Reward = Reward.ForResource(ResourceType.scorePoints, (int)arguments[0]!) })
            .On(nameof(IHeroReleaseEventProgression.GetActiveLiveEventComponent), arguments => (arguments[0] = _release) != null);
        GuildBossConfigDto config = Json.DeserializeObject<GuildBossConfigDto>(Config, "config")!;
        // The player's power level is 3, so the tier that asks for 9 is passed over and the one
        // from level 1 applies, with brackets starting at 0, 1000 and 5000 damage. There are two
        // titles for three brackets, which forces the last title to serve twice.
        GuildBossBattlesConfigDto battles = new()
        {
            battleEndTiers = new()
            {
                titleTextKey = ["weak", "good"], subtitleTextKey = ["a", "b", "c"],
                tiers = [new() { conditions = new() { minPowerLevel = new(9) }, damageBrackets = [1] }, new() { conditions = new() { minPowerLevel = new(1) }, damageBrackets = [0, 1000, 5000] }],
            },
        };
        // The faction comes from the first letter: "r1" is red and "b1" is blue. That is enough to
        // try the disallowed factions and the name of the lineup.
        IUnitModel Unit(string id) => Fake<IUnitModel>.New().On("get_Id", _ => id)
            .On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = id[0] == 'r' ? "red" : "blue" }).Object;
        // Both forms of the server time come from _now, so they cannot drift apart when a test
        // moves the clock.
        Fake<ITimeSource> time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTime), _ => _now.ToMillisecondTimestamp<Server>())
            .On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        // Init must come before any other call on _boss, as it supplies the config and services
        // that the tests rely on.
        _boss.Init(
            _data,
            Fake<IGuildBossDelegate>.New().On(nameof(IGuildBossDelegate.IsInGuild), _ => _guild != "").On(nameof(IGuildBossDelegate.GetCurrentGuildId), _ => _guild)
                .On(nameof(IGuildBossDelegate.GetUserId), _ => "me").On(nameof(IGuildBossDelegate.IsMemberOfCurrentGuild), arguments => (string?)arguments[0] != "stranger")
                .On(nameof(IGuildBossDelegate.RefreshGuildState), arguments =>
                {
                    // The refresh is recorded twice: its argument here, and its place among the
                    // other calls in _told.
                    _refreshed.Add((GetGuildStateResponseDto?)arguments[0]);
                    return Tell("refresh");
                }).Object,
            config, _values, battles, new GameRoundGenerator(),
            MetaServices.Quiet with
            {
                Server = _events.Object, Time = time.Object, Random = new RandomGenerator(), Logger = _log,
                Quests = Fake<IQuestEventHandler>.New().On(nameof(IQuestEventHandler.BattleEnded), arguments => Tell($"{arguments[0]} {arguments[1]}"))
                    .On(nameof(IQuestEventHandler.GuildBombUsed), _ => Tell("bomb")).Object,
                PlayerServer = _players.Object,
                Scheduler = Fake<ITimeScheduler>.New().On(nameof(ITimeScheduler.ScheduleCallbackUnique), arguments =>
                {
                    _scheduled.Add(((Timestamp<Milliseconds, Server>)arguments[0]!, (Action)arguments[1]!));
                    return CallbackId.None;
                }).Object,
            },
            BattleServices.Quiet with
            {
                Loot = Fake<ILootProgression>.New().On(
                    nameof(ILootProgression.ProcessBattleRewardsLocally), arguments => new LootResult { Rewards = [new() { Reward = ((List<Reward>)arguments[1]!)[0] }] }).Object,
                Products = Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), arguments =>
                {
                    Tell($"chest {((ChestId)arguments[1]!).GetStringValue()}");
                    return LootResult.Empty();
                }).Object,
                Units = Fake<IUnitProgression>.New()
                    .On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => new List<IUnitModel> { Unit("r1"), Unit("b1") })
                    .On(nameof(IUnitProgression.GetUnit), arguments => Unit((string)arguments[0]!))
                    .On(nameof(IUnitProgression.GetUnitOfAnyKind), arguments => Unit((string)arguments[0]!))
                    .On(nameof(IUnitProgression.SetBattleLineupLocally), arguments => Tell($"lineup {arguments[0]}"))
                    .On(nameof(IUnitProgression.GrantXpLocally), arguments => Tell($"xp {arguments[0]} {arguments[1]}")).Object,
                Resources = Fake<IResourceProgression>.New().On(nameof(IResourceProgression.ReduceResourceLocally), arguments => Tell($"{arguments[0]} {arguments[1]}")).Object,
                BattlePass = Fake<IBattlePassProgression>.New().On(nameof(IBattlePassProgression.AddScorePointsForVictory), _ => Tell("pass")).Object,
                OnlineFeatures = Fake<IOnlineFeatureDecider>.New().On(nameof(IOnlineFeatureDecider.IsLoadBattleCallOnlineOnly), _ => _isOnlineOnly).Object,
                Reconciliation = _reconciliation.Object,
            },
            Fake<IPlayerProgression>.New().On(nameof(IPlayerProgression.GetPowerLevel), _ => new Level(3)).Object,
            config.misc, _heroRelease.Object,
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedGuildLevelXpCreditsAndShop), _ => _hasCredits).Object);
    }

    /// <summary>
    /// Returns null so that it can be the whole body of a handler whose result does not matter.
    /// </summary>
    private object? Tell(string what)
    {
        _told.Add(what);
        return null;
    }

    /// <summary>
    /// Builds new objects on each call, so changes in one state do not leak into another. The boss
    /// has lost 100 of 1000 health by default. Equal minimum and maximum bomb damage make the
    /// random roll certain to be 500, and loopIndex 1 means that the sets have been beaten once
    /// already.
    /// </summary>
    private static GuildBossGameModeDto State(int health = 900) => new()
    {
        tiers = [],
        season = new()
        {
            season = 4, seasonConfigId = new("s1"), seasonStartedOn = _start.ToMillisecondTimestamp<Server>(), seasonEndsOn = _start.AddDays(10).ToMillisecondTimestamp<Server>(),
            seasonTogglesOn = _start.AddDays(11).ToMillisecondTimestamp<Server>(), nextSeasonStartsOn = _start.AddDays(12).ToMillisecondTimestamp<Server>(),
        },
        currentSet = new()
        {
            set = new(1), setId = new("set"), minBombDamage = 500, maxBombDamage = 500, loopIndex = 1,
            encounters = [new() { enemyHp = 1000, enemyHpLeft = health }, new() { type = GuildBossEncounterType.Crystal, encounterId = 1, enemyHp = 300, enemyHpLeft = 300 }],
        },
    };

    /// <summary>
    /// The first call stores the state quietly and the second works out the phase and tells
    /// listeners, so both are needed in this order. The same object is returned, and later changes
    /// to it are seen by the progression.
    /// </summary>
    private GuildBossGameModeDto Take(GuildBossGameModeDto state)
    {
        _boss.UpdateGeneralGuildStateAndDontBroadcastChanges(state);
        _boss.UpdateCurrentStateAndBroadcastChanges();
        return state;
    }

    [Fact]
    public void ThePhaseFollowsFromGuildRewardsAndClock()
    {
        // Nothing has been taken yet, so there is no season to derive a phase from.
        Assert.Equal(GuildBossLogicState.InitialLoading, _boss.GetCurrentState());
        GuildBossGameModeDto broken = State();
        // A toggle that is not later than the end breaks the order of the season's dates. Such a
        // state is refused as a whole, which is why the season id stays null afterwards.
        broken.season!.seasonTogglesOn = broken.season.seasonEndsOn;
        Take(broken);
        Assert.Equal((GuildBossLogicState.InitialLoading, null), (_boss.GetCurrentState(), _boss.GetSeasonId()));

        // An hour before the start, the next season is the one in the state itself, so the
        // announced start is _start and not the later nextSeasonStartsOn.
        _now = _start.AddHours(-1);
        Take(State());
        Assert.Equal(GuildBossLogicState.NextSeasonDidNotStartYet, _boss.GetCurrentState());
        Assert.Equal(_start, _boss.GetTimestampOfNextSeasonStart()!.Value.ToDateTime());
        // The clock is moved to the exact boundary before the callback runs, so both bounds are
        // inclusive: at day 0 the season runs, at day 10 it is already ending. Single also fails
        // if the same moment was scheduled twice.
        foreach (var (days, expected) in (ReadOnlySpan<(int, GuildBossLogicState)>)[(0, GuildBossLogicState.SeasonRunning), (10, GuildBossLogicState.SeasonEnding)])
        {
            _now = _start.AddDays(days);
            _scheduled.Single(item => item.Time.ToDateTime() == _now).Callback();
            Assert.Equal(expected, _boss.GetCurrentState());
        }
        // At the start of the following season the known state is of no more use, so the callback
        // asks for a new one. The phase changes before it asked for none, as the single entry
        // shows.
        _scheduled.Single(item => item.Time.ToDateTime() == _start.AddDays(12)).Callback();
        Assert.Equal(["refresh"], _told);
        _guild = "";
        _boss.UpdateCurrentStateAndBroadcastChanges();
        Assert.Equal(GuildBossLogicState.NoGuild, _boss.GetCurrentState());
    }

    [Fact]
    public void EachRewardIsOpenedOnce()
    {
        Take(State());
        // Two season rewards wait at once, one from the earlier season 3 and one from the running
        // season 4. The attempts carry an amount above the maximum of 2 and a timestamp that is no
        // number; the sync has to get through both.
        _data.SyncFromPlayerState(new()
        {
            guildRewards = new() { [new("set")] = new() { guildBossRewardId = new("boss") } },
            guildSeasonRewards = [new() { guildBossRewardId = new("season3") }, new() { guildBossRewardId = new("season4") }],
            attempts = new() { currentAmount = 7, lastUpdatedThreshold = "soon" },
        });
        // The pending boss reward shows right after the sync, without another call to update the
        // state, and it comes before the season rewards.
        Assert.Equal(GuildBossLogicState.BossRewardPending, _boss.GetCurrentState());
        Assert.NotNull(_boss.ClaimBossReward());
        // The first claim uses the reward up at once, without waiting for the server. A second one
        // finds nothing and opens no chest, as the list at the end confirms.
        Assert.Null(_boss.ClaimBossReward());
        Assert.Equal(GuildBossLogicState.LoadingAfterClaimingBossReward, _boss.GetCurrentState());
        // Season rewards are opened one by one in their stored order: season 3 goes first, then
        // season 4 becomes the one on offer, then nothing is left.
        _boss.ClaimSeasonReward();
        _boss.UpdateCurrentStateAndBroadcastChanges();
        Assert.Equal("season4", _boss.GetSeasonEndReward()!.guildBossRewardId.GetStringValue());
        _boss.ClaimSeasonReward();
        Assert.Null(_boss.ClaimSeasonReward());
        // A refresh follows each season chest. None follows the boss chest, because no handler
        // answers that claim here and the phase remains one of waiting.
        Assert.Equal(["chest boss", "chest season3", "refresh", "chest season4", "refresh"], _told);
    }

    /// <summary>Nobody else would end the waiting.</summary>
    [Theory]
    [InlineData("g", false)]
    [InlineData("former", true)]
    public void TheStateOfAFormerGuildIsNoAnswerToAClaim(string guild, bool isFetched)
    {
        // The answer and the reward name the same guild, while the player stays in "g". For "g"
        // the answer is passed on as the new state; for "former" it must not replace the state of
        // the present guild, so a refresh without an answer is asked for.
        GetGuildStateResponseDto answer = new() { guild = new() { guildId = guild } };
        _events.On(nameof(IGameEventService.ClaimGuildBossReward), arguments =>
        {
            ((EventCallback<GetGuildStateResponseDto>)arguments[^1]!)(answer, null);
            return null;
        });
        // No season has been taken here: a claim needs just the stored reward.
        _data.SyncFromPlayerState(new() { guildRewards = new() { [new("set")] = new() { guildBossRewardId = new("boss"), guildId = guild } } });
        _boss.ClaimBossReward();
        // Single matters in both cases: one refresh must come, as none would leave the player
        // waiting, and a second would be superfluous.
        Assert.Same(isFetched ? null : answer, _refreshed.Single());
    }

    [Fact]
    public void ABossGrowsWeakerWithTheHealthThatItLost()
    {
        GuildBossGameModeDto state = Take(State(health: 950));
        // With 950 of 1000 health left, 50 is lost. The entry at 50 names an unknown modifier and
        // is dropped, the rest is sorted by lost health, and the current segment is the first
        // entry not yet reached. Just one of the two at 100 carries that mark.
        Assert.Equal(["0 True False", "100 False True", "100 False False", "500 False False"], _boss.GetModifiers(new(0), false).Select(it => $"{it.ActiveAtHpLost} {it.IsApplied} {it.IsCurrentSegment}"));
        // Exactly 100 lost is enough for the modifiers at 100, so the threshold is inclusive.
        state.currentSet!.encounters![0].enemyHpLeft = 900;
        Assert.Equal([0, 100, 100], _boss.GetModifiers(new(0), onlyApplied: true).Select(it => it.ActiveAtHpLost));
        // Now 600 is lost and every threshold is reached. The two armour entries merge into 3 + 3
        // = 6. A stat decrease keeps a positive amount while a constant decrease turns negative,
        // and "fewer" is left out because it concerns the boss's minions.
        state.currentSet.encounters[0].enemyHpLeft = 400;
        Assert.Equal(["Stat armour 6", "AbilityConstant Roar -5"], _boss.GetActiveBossUnitModifiers().Select(it => $"{it.ModificationType} {it.Id} {it.Amount}"));

        // Encounter 0 has modifiers for both the boss and its units. The crystal has none in the
        // config and yields null, not empty collections, so callers must allow for that.
        GuildBossConfiguration boss = _boss.GetGuildBossBattleConfiguration(new(0))!, crystal = _boss.GetGuildBossBattleConfiguration(new(1))!;
        // The egg comes from npc2id and the dragonling from npc1id, so mixing up the two fields
        // would show here.
        Assert.Equal(("egg", "dragonling", 1000, 400, "u"), (boss.EggUnitId, boss.DragonlingUnitId, boss.BossHealth, boss.RemainingBossHealth, boss.UnitSet));
        Assert.Equal((UnitModificationType.InitialSpawnAmountDecrease, 1), (boss.UnitModifiers!["minion"][0].ModificationType, boss.UnitModifiers["minion"][0].Amount));
        Assert.Equal((null, null), (crystal.BossModifiers, crystal.UnitModifiers));
        Assert.Null(_boss.GetGuildBossBattleConfiguration(new(2)));

        // Encounter 0 disallows red, which removes "r1". The crystal names no faction and leaves
        // both units.
        Assert.Equal(["b1"], _boss.GetDeployableUnits(new(0)));
        Assert.Equal(["r1", "b1"], _boss.GetDeployableUnits(new(1)));
        GuildBossEncounterModel model = _boss.GetCurrentBossEncounter()!;
        // On a repeated loop the current set is worth 0 guild xp, whereas the tier list still
        // shows the configured 7 of the first set.
        Assert.Equal(("boss", 400, 0, 7), (model.BossUnitId, model.RemainingHP, model.SetGuildXp, _boss.GetTiers()![0].Sets[0].GuildXp));
        // The guild learns from each boss once a season.
        state.currentSet.loopIndex = 0;
        // The model was fetched before loopIndex changed, so it reads the state when asked and
        // keeps no copy of this value.
        Assert.Equal(9, model.SetGuildXp);
        Assert.Equal("boss", Assert.Single(_boss.GetGuildBossUnitsConfig()!).Key);
        // Each reward reaches to one place before the next begins: starts at 0, 3 and 10 give ends
        // of 2 and 9, and the last has no end.
        Assert.Equal([2, 9, null], _boss.GetSeasonEndRewards("S1")!.Select(reward => reward.maxPosition));
    }

    /// <summary>
    /// The error count is a running total over the whole log. One is written before a season is
    /// known and two more once a state has been taken; repeated queries in the same situation add
    /// none.
    /// </summary>
    [Fact]
    public void MissingUnitsOfTheBossAreToldOnce()
    {
        GuildBossConfigDto config = Json.DeserializeObject<GuildBossConfigDto>(Config, "config")!;
        config.unitSets = [];
        _boss.UpdateGlobalConfig(config);
        Check(1);
        Take(State());
        Check(3);

        void Check(int errors)
        {
            // The query runs twice on purpose: both must return an empty result and not null, and
            // the second must stay silent.
            for (int i = 0; i < 2; i++) Assert.Empty(_boss.GetGuildBossUnitsConfig()!);
            Assert.Equal(errors, _log.Lines.Count(line => line.Contains("unit set", StringComparison.Ordinal)));
        }
    }

    /// <summary>
    /// A bracket begins at its own bound, so 999 is still 0 and 1000 is 1. When no health is left,
    /// the highest bracket is given whatever the damage, as with 1 damage in the last case. Bracket
    /// 2 has no title of its own and takes the last one, "good", but has its own subtitle "c".
    /// </summary>
    [Theory]
    [InlineData(999, 5, 0, "weak a")]
    [InlineData(1000, 5, 1, "good b")]
    [InlineData(7000, 5, 2, "good c")]
    [InlineData(1, 0, 2, "good c")]
    public void TheEndOfABattleIsPraisedByItsDamage(int damage, int health, int bracket, string texts)
    {
        Assert.Equal(bracket, _boss.GetHighestDamageBracket(damage, health));
        var (title, subtitle) = _boss.GetBattleEndPerformanceTextKeys(damage, health);
        Assert.Equal(texts, $"{title} {subtitle}");
    }

    /// <summary>
    /// The fixed 800 equals the default 900 health less 100 damage, so the figures agree for a
    /// battle of that size. The ammo of 2 and the xp of 7 for "b1" turn up again among the recorded
    /// calls.
    /// </summary>
    private LootResult Complete(int damage, bool wereMaxRoundsReached = false) => _boss.CompleteLocation(
        new(new(), Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetHumanPlayerAmmoUsed), _ => 2).Object, [], [], new() { ["b1"] = 7 }), damage, 800, BattleOutcome.Fail, 3, 0, wereMaxRoundsReached);

    [Fact]
    public void ABattleCostsATokenAndTakesItsDamageFromTheBoss()
    {
        GuildBossGameModeDto state = Take(State());
        // Without a loaded battle there is nothing to complete. It must also leave no trace, since
        // the list of server calls below contains one completion.
        Assert.Empty(Complete(100).Rewards);
        List<IStartBattleResult> results = [];
        // The battle is handed over before the server has replied, and one of the two tokens is
        // spent at once.
        _boss.LoadBattle(new(0), results.Add);
        TempBattleData battle = Assert.IsType<StartBattleSuccessResult>(results.Single()).Data;
        Assert.Equal((1, false), (_boss.BattleTokens.GetCurrentAmount(), _boss.WasLastLoadedBattleAcknowledgedByServer()));
        // A null response with an error object is a failure. It arrives after the caller already
        // has its battle, so no second result may follow.
        _loadAnswer!(null, new());
        Assert.Single(results);

        _boss.StartBattle(["b1"], 0, battle, new(0), "machine");
        Assert.Equal(("b1", "machine"), (battle.Units!.Single().heroId, battle.MachineOfWar?.heroId));
        // The damage of 100 pays 30 gold by the formula. This also uses the battle up, so the next
        // completion gives nothing and reports nothing.
        Reward reward = Complete(100, wereMaxRoundsReached: true).Rewards.Single().Reward!;
        Assert.Equal(("gold", 30), (reward.Id, reward.Amount));
        Assert.Empty(Complete(100).Rewards);
        Assert.Equal(
            [nameof(IGameEventService.LoadGuildBossLocation), nameof(IGameEventService.StartGuildBossLocation), nameof(IGameEventService.CompleteGuildBossLocation)],
            _events.Calls.Select(call => call.Operation).Where(name => name.EndsWith("GuildBossLocation", StringComparison.Ordinal)));
        // The lineup is saved under the faction of "b1" when the battle starts; the other entries
        // stem from its completion. Points for the pass, xp and the quest report are given
        // although the outcome is a failure.
        Assert.Equal(["lineup gb_blue", "pass", "xp b1 7", "GuildBoss Fail", "machinesOfWarAmmo 2"], _told);
        Assert.Equal(800, state.currentSet!.encounters![0].enemyHpLeft);
        Assert.Equal(("me", 100, 1), _boss.GetPlayerContributions().Select(it => (it.Player.userId, it.BossDamage, it.AmountOfBattles)).Single());
        Assert.True(_boss.IsActivePlayer());
        Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);

        // From here loading depends on the server: no result comes until the answer does.
        // Reconciliation data is recorded when the load begins and cleared when it fails, so that
        // no unfinished battle is left behind.
        _isOnlineOnly = true;
        _boss.LoadBattle(new(0), results.Add);
        Assert.Single(results);
        Assert.Equal(nameof(IBattleReconciliationProgression.StartBattle), _reconciliation.Calls[^1].Operation);
        _loadAnswer!(null, new());
        Assert.IsType<StartBattleErrorResult>(results[^1]);
        Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        // The failed load keeps its token, so 2 tokens went to 1 and now to 0.
        Assert.Equal(CanStartBattle.NoTokens, _boss.CanStartBattle());
        // Without a token the callback is still called, and at once: no server answer is given
        // here, yet the count rises from 2 to 3.
        _boss.LoadBattle(new(0), results.Add);
        Assert.Equal(3, results.Count);
    }

    [Fact]
    public void ABombHitsTheCurrentSetOnly()
    {
        GuildBossGameModeDto state = Take(State());
        // The current set is 1, so a bomb for set 0 does nothing and leaves the single bomb
        // unspent for the next call.
        Assert.Equal(0, _boss.DealBombDamage(new(0), new(1)));
        // The full 500 is returned and reported although the crystal has 300 health; its health
        // stops at 0.
        Assert.Equal(500, _boss.DealBombDamage(new(1), new(1)));
        Assert.Equal((0, CanDealBombDamage.CooldownNotOver), (state.currentSet!.encounters![1].enemyHpLeft, _boss.CanDealBombDamage()));
        // The one bomb is spent and the clock stands still, so a hit on the other encounter does
        // nothing, and the server hears of a single bomb.
        Assert.Equal(0, _boss.DealBombDamage(new(1), new(0)));
        Assert.Equal(["bomb"], _told);
        Assert.Equal(500, _events.Calls.Single(call => call.Operation == nameof(IGameEventService.UseGuildBossBomb)).Arguments[0]);
        GuildBossPlayerActivity activity = _boss.GetPlayerActivities().Single();
        Assert.Equal((GuildBossPlayerActivityType.BombDamage, 500, new EncounterIndex(1)), (activity.Type, activity.Value, activity.EncounterIndex));
    }

    [Fact]
    public void TheGuildIsSeenFighting()
    {
        GuildBossGameModeDto state = State();
        // One entry for each case: "a" began 59 seconds ago and counts, "late" has reached the
        // limit of 60, "unreadable" has a start that cannot be parsed and is kept, "done" has
        // finished, "me" is the player, and "stranger" is not in the guild.
        state.currentSet!.encounters![0].battleContributions =
        [
            new() { userId = "a", startedOn = _now.AddSeconds(-59).ToMillisSince1970() }, new() { userId = "late", startedOn = _now.AddSeconds(-60).ToMillisSince1970() },
            new() { userId = "unreadable", startedOn = "soon" }, new() { userId = "done", completedOn = "1", damageDealt = 20 }, new() { userId = "me" }, new() { userId = "stranger" },
        ];
        Fake<IGuildBossStateChangedListener> page = Fake<IGuildBossStateChangedListener>.New();
        // The listener is added before the state is taken, since it is the broadcast in Take that
        // reports the started encounters.
        _boss.AddGuildBossStateChangeListener(page.Object);
        Take(state);
        Assert.Contains(page.Calls, call => call.Operation == nameof(IGuildBossStateChangedListener.HandleOnGuildBossEncounterStarted));
        Assert.Equal(["a", "unreadable"], Fighting(0));
        GuildBossEventDto Event(string user, int encounter, int health = 0, string set = "set") =>
            new() { sourceUserId = user, setId = new(set), encounterId = new(encounter), currentHp = health, damageDealt = 10, guildBossEncounterType = (GuildBossEncounterType)encounter };

        // Events for another set or for an encounter outside the list of two must be ignored
        // without an exception, for they can refer to a set that is already over.
        foreach (GuildBossEventDto ignored in (GuildBossEventDto[])[Event("x", 0, set: "old"), Event("x", 2), Event("x", -1)]) _boss.ApplyEncounterStartedEvent(ignored, null);
        // A player fights in one place at a time: the start at encounter 1 takes "a" away from
        // encounter 0.
        _boss.ApplyEncounterStartedEvent(Event("a", 1), _now.ToMillisSince1970());
        Assert.Equal(["unreadable"], Fighting(0));
        Assert.Equal(["a"], Fighting(1));
        // The reported 950 is more than the known 900, so it is treated as outdated and health
        // does not rise. The event names encounter 0, yet "a" disappears from encounter 1, as
        // finishing removes the player wherever they were.
        _boss.ApplyEncounterCompletedEvent(Event("a", 0, health: 950), "2");
        Assert.Equal((900, 0), (state.currentSet.encounters[0].enemyHpLeft, Fighting(1).Length));
        // A negative health is cut to 0. The event's 10 damage is missing from the contributions
        // below, because the player's own battles are counted locally on completion and would
        // otherwise count twice.
        _boss.ApplyEncounterCompletedEvent(Event("me", 0, health: -5), "2");
        Assert.Equal(0, state.currentSet.encounters[0].enemyHpLeft);
        Assert.Equal(["done 20 1", "a 10 1"], _boss.GetPlayerContributions().Select(it => $"{it.Player.userId} {it.BossDamage} {it.AmountOfBattles}"));
        _boss.ApplyEncounterKilledEvent(Event("a", 1), null);
        // Encounter 0 already has no health, but its fighter stays listed until the kill event for
        // that encounter arrives. The kill of encounter 1 does not touch it.
        Assert.Equal(["unreadable"], Fighting(0));
        _boss.ApplyEncounterKilledEvent(Event("a", 0), null);
        Assert.Empty(Fighting(0));

        string[] Fighting(int encounter) => [.. _boss.GetCurrentlyFightingPlayers(new(encounter)).Select(player => player.UserId)];
    }

    /// <summary>What is known of the one that stands there needs no server.</summary>
    [Fact]
    public void PastSetsAreFetchedOnceForEachGuild()
    {
        Take(State());
        List<string?> bosses = [];
        // The second "g" is served from what was fetched, while "h" needs a request of its own, as
        // contributions belong to one guild. The boss name comes from the config, where "old:3"
        // stands.
        foreach (string guild in (string[])["g", "g", "h"])
        {
            _guild = guild;
            _boss.GetGuildBossSetData(new(0), new(0), (_, boss) => bosses.Add(boss));
        }
        Assert.Equal(["old", "old", "old"], bosses);
        List<GuildBossPlayerContributionSummary>? current = null;
        // Asking for the current set comes before the count is checked, so the total of 2 also
        // shows that it made no request.
        _boss.GetGuildBossSetData(_boss.GetCurrentGuildBossSet()!.tier, _boss.GetCurrentGuildBossSet()!.set, (known, _) => current = known);
        Assert.NotNull(current);
        Assert.Equal(2, _events.Calls.Count(call => call.Operation == nameof(IGameEventService.GetGuildBossContributions)));
    }

    /// <summary>Credits take the place of gold when the guild has a shop. An event for a new hero gives points by the damage, and by the tier of the boss who was fought.</summary>
    [Theory]
    [InlineData(false, false, 100, "gold 30")]
    [InlineData(true, false, 100, "guildCredits 30")]
    [InlineData(false, true, 100, "gold 30, scorePoints 1")]
    [InlineData(false, true, 2500, "gold 110, scorePoints 20")]
    public void ABattleAgainstTheBossPaysByItsDamage(bool hasCredits, bool isEvent, int damage, string expected)
    {
        _hasCredits = hasCredits;
        // The two rarities tell the tiers apart: the battle is loaded in tier 0, which reads the
        // Common row. 100 damage falls in bracket 0 and gives 1 point, 2500 in bracket 1 and gives
        // 20. The 7 of the other row would betray the tier of the later state.
        if (isEvent) _release = new() { scorePointConfig = new() { guildBossScorePointsDamageTableByRarity = new() { [Rarity.Common] = [1, 20, 300], [Rarity.Uncommon] = [7] } } };
        Take(State());
        _boss.LoadBattle(new(0), null);
        // Others fell the last boss of the tier meanwhile.
        GuildBossGameModeDto next = State();
        (next.currentSet!.tier, next.currentSet.setId) = (new(1), new("next"));
        Take(next);
        Assert.Equal(expected, string.Join(", ", Complete(damage).Rewards.Select(loot => $"{loot.Reward!.Id} {loot.Reward.Amount}")));
        Assert.Equal(isEvent ? 2 : 1, _boss.GetPossibleRewards().Count);
    }

    [Fact]
    public void NobodyIsSeenFightingWhatIsDeadOrForTooLong()
    {
        GuildBossGameModeDto state = Take(State());
        // Starts are reported for both encounters, but the one without health accepts none.
        state.currentSet!.encounters![1].enemyHpLeft = 0;
        for (int encounter = 0; encounter < 2; encounter++)
        {
            _boss.ApplyEncounterStartedEvent(new() { sourceUserId = $"{encounter}", setId = new("set"), encounterId = new(encounter) }, _now.ToMillisSince1970());
        }
        Assert.Equal(["0"], Fighting());
        // The limit is checked against the clock at each query: after 59 seconds the player is
        // still shown, after 60 no longer, and no event is needed in between.
        _now = _now.AddSeconds(59);
        Assert.Equal(["0"], Fighting());
        _now = _now.AddSeconds(1);
        Assert.Empty(Fighting());

        // ToList evaluates the query at once, before the clock is moved again.
        IEnumerable<string> Fighting() => Enumerable.Range(0, 2).SelectMany(encounter => _boss.GetCurrentlyFightingPlayers(new(encounter))).Select(player => player.UserId).ToList();
    }

    [Fact]
    public void WithoutTheServerNobodyFightsTheBoss()
    {
        Take(State());
        Assert.Equal((CanStartBattle.Yes, CanDealBombDamage.Yes), (_boss.CanStartBattle(), _boss.CanDealBombDamage()));
        // Being offline is the sole change, so it alone turns both answers from Yes to Offline.
        _isOnline = false;
        Assert.Equal((CanStartBattle.Offline, CanDealBombDamage.Offline), (_boss.CanStartBattle(), _boss.CanDealBombDamage()));
        // A bomb is no battle, and what it does to a crystal does nothing to the boss.
        _boss.DealBombDamage(new(1), new(1));
        GuildBossPlayerContributionSummary own = _boss.GetPlayerContributions().Single();
        // The bomb counts with its full 500 as crystal damage, not cut to the crystal's 300, and
        // raises neither boss damage nor the number of battles.
        Assert.Equal((500, 0, 0), (own.CrystalDamage, own.BossDamage, own.AmountOfBattles));
    }

    /// <summary>
    /// With 200 health lost both armour entries apply and add up to 3 + 3 = 6, while the constant
    /// modifier at 500 does not yet. The type decides the kind, the sign and whether it is a
    /// percentage: of these six, the plain variable decrease alone turns negative.
    /// </summary>
    [Theory]
    [InlineData("bossStatPctDecrease", "Stat 6%")]
    [InlineData("bossAbilityAllStatsPctDecrease", "AbilityVariable 6%")]
    [InlineData("bossAbilityConstantIncrease", "AbilityConstant 6")]
    [InlineData("bossAbilityVariableDecrease", "AbilityVariable -6")]
    [InlineData("bossAbilityVariableIncrease", "AbilityVariable 6")]
    [InlineData("bossAbilityVariablePctDecrease", "AbilityVariable 6%")]
    public void WhatAHurtBossLosesDependsOnTheModifier(string type, string expected)
    {
        // The replaced type occurs once in the text, in the armour entry, so the other modifiers
        // keep theirs.
        _boss.UpdateGlobalConfig(Json.DeserializeObject<GuildBossConfigDto>(Config.Replace("bossStatDecrease", type), "config"));
        Take(State(health: 800));
        UnitModifier modifier = Assert.Single(_boss.GetActiveBossUnitModifiers());
        Assert.Equal(expected, $"{modifier.ModificationType} {modifier.Amount}{(modifier.IsPercentage ? "%" : "")}");
    }

    [Fact]
    public async Task TheRanksOfGuildsAreAskedForAnewWhileTheyMove()
    {
        Take(State());
        // Not being connected ends in a result with an error, not in an exception or an endless
        // wait.
        Assert.NotNull((await _boss.RequestSeasonLeaderboardAsync(false)).Error);
        _players.On(nameof(IPlayerEventService.IsConnected), _ => true).On(nameof(IPlayerEventService.GetGuildSeasonLeaderboard), arguments =>
        {
            Tell("asked");
            ((EventCallback<GetGuildSeasonLeaderboardResponseDto>)arguments[1]!)(
                new() { leaderboard = new() { top = [new() { position = 2 }, new() { position = 1 }], previousWinners = [[new() { position = 4 }, new() { position = 3 }]] } }, null);
            return null;
        });
        _told.Clear();
        // During the season each request asks the server again. Before its start, the first
        // request still asks, the next is served from the stored ranks, and a forced one asks
        // regardless.
        foreach (var (days, isForced, asked) in ((int, bool, int)[])[(1, false, 1), (1, false, 2), (-1, false, 3), (-1, false, 3), (-1, true, 4)])
        {
            _now = _start.AddDays(days);
            GuildLeaderboardDto ranks = (await _boss.RequestSeasonLeaderboardAsync(isForced)).Data!.leaderboard!;
            // The server's lists arrive out of order, 2 before 1 and 4 before 3, and each is
            // sorted by position before it is handed out.
            Assert.Equal([1, 2, 3, 4], ranks.top!.Concat(ranks.previousWinners!.Single()).Select(guild => guild.position));
            Assert.Equal(asked, _told.Count(it => it == "asked"));
        }
        // Fighting players are kept in the same data object but must not be saved. The exact list
        // of names guards the saved format: a new property on the data would fail here until it is
        // excluded or expected.
        _data.AddCurrentlyFightingPlayer(new(new("set"), new(0), "a", default, _now));
        Assert.Equal(["guildProgressionPlayerState", "bombTokens", "battleTokens"], Newtonsoft.Json.Linq.JObject.Parse(SavedDataJson.Serialize(_data)).Properties().Select(it => it.Name));
    }

    [Fact]
    public async Task EachGuildHasRanksOfItsOwn()
    {
        List<(string Guild, EventCallback<GetGuildSeasonLeaderboardResponseDto> Answer)> asked = [];
        _players.On(nameof(IPlayerEventService.IsConnected), _ => true).On(nameof(IPlayerEventService.GetGuildSeasonLeaderboard), arguments =>
        {
            asked.Add(((string)arguments[0]!, (EventCallback<GetGuildSeasonLeaderboardResponseDto>)arguments[1]!));
            return null;
        });
        // Before the season starts ranks may be reused, which is what makes the count of requests
        // below meaningful.
        _now = _start.AddDays(-1);
        Take(State());
        _ = _boss.RequestSeasonLeaderboardAsync(false);
        _guild = "other";
        Task<FetchResult<GetGuildSeasonLeaderboardResponseDto>> own = _boss.RequestSeasonLeaderboardAsync(false);
        // The late answer for "g" arrives while "other" is waiting. It must not complete or
        // replace that request, so asking again returns the very same task.
        Answer(0, 3);
        Assert.Same(own, _boss.RequestSeasonLeaderboardAsync(false));
        Answer(1, 8);
        // Both the waiting task and a new request yield position 8, and the latter causes no
        // further call.
        foreach (var ranks in new[] { own, _boss.RequestSeasonLeaderboardAsync(false) }) Assert.Equal(8, (await ranks).Data!.leaderboard!.guildPosition);
        _guild = "g";
        // Back in "g" the server is asked a third time: the answer with position 3, which came
        // after the guild had changed, was not kept.
        _ = _boss.RequestSeasonLeaderboardAsync(false);
        Assert.Equal(["g", "other", "g"], asked.Select(it => it.Guild));

        void Answer(int request, int position) => asked[request].Answer(new() { leaderboard = new() { guildPosition = position, top = [new()] } }, null);
    }
}
