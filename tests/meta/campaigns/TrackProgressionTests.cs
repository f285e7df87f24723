/*
 * Tests two battle tracks with tokens: the waves, and the treasure beach where damage adds up over
 * several attempts. The constructor fills the tokens and sets up four heroes and the loot, and
 * NewWaves and NewBeach build the progressions on top of shared data and fakes. Local helpers
 * named Fight and Attempt complete a battle twice with the same result, so their expectations also
 * prove that it is paid once. What happened is read back from recorded calls, mainly through
 * LastCall, Taught and Counted. The last two tests cover reading the player's state from the
 * server and matching battle statistics to heroes.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>The waves and the treasure beach.</summary>
public class TrackProgressionTests
{
    /// <summary>
    /// Serves as both the maximum and the starting amount for waves and beach, and tests derive
    /// their expected counts from it.
    /// </summary>
    private const int Tokens = 9;

    private readonly TestLog _log = new();
    /// <summary>
    /// With at least three heroes needed per battle, one suitable hero leaves two missing.
    /// </summary>
    private readonly GlobalValuesDTO _globalValues = new() { wavesMaxStamina = Tokens, wavesMinUnitAmount = 3 };
    private readonly WavesProgressionData _wavesData = new();
    private readonly TreasureBeachProgressionData _beachData = new();
    private readonly Fake<IGameServices> _account = Fake<IGameServices>.New();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IBattleStatisticQuery> _statistics = Fake<IBattleStatisticQuery>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    private readonly Fake<IInboxProgression> _inbox = Fake<IInboxProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly List<string> _rolled = [];
    /// <summary>
    /// Read at every question, so a test can switch the feature off after the progression has been
    /// built.
    /// </summary>
    private bool _canHonor = true;

    public TrackProgressionTests()
    {
        _wavesData.BattleTokens.SetFullEnergy(Tokens);
        _beachData.BattleTokens.SetFullEnergy(Tokens);
        // Collects each table on its own, in the order of the rolls. Every roll yields 7
        // experience for the waves, whatever was in it.
        _loot.On(nameof(ILootProgression.ProcessBattleRewardsLocally), arguments =>
        {
            if (arguments[2] is List<Loot> loots) _rolled.AddRange(loots.Select(loot => loot.Table));
            return new LootResult { Rewards = [new() { Reward = Reward.ForWavesXp(7) }] };
        });
        // A percent sign in the reward text makes the reward one of chance.
        _loot.On(nameof(ILootProgression.CalculatePossibleReward), arguments => new PossibleReward { HasProbability = ((string)arguments[0]!).Contains('%') });
        // The heroes cover the cases of the filters: a has exactly the power that Config asks for,
        // b too little, c the wrong alliance. The fourth is unlocked but has no properties, so it
        // must turn up in none of the lists and cause no exception.
        Dictionary<string, (string? Alliance, int Power)> heroes = new() { ["a"] = ("Chaos", 50), ["b"] = ("Chaos", 10), ["c"] = ("Tharix", 90), ["new"] = (null, 90) };
        UnitProperties? Describe(string id) => heroes[id].Alliance is { } alliance ? new() { GrandAllianceId = alliance, FactionId = "F" } : null;
        // Rents a new set for each call, because the one who receives it may dispose it and so
        // return it to the pool.
        _units.On(nameof(IUnitProgression.GetIdsOfUnlockedUnits), _ =>
        {
            DisposableQMHashSet<string> ids = QMHashSetPool<string>.GetDisposable();
            foreach (string id in heroes.Keys) ids.Add(id);
            return ids;
        });
        _units.On(nameof(IUnitProgression.GetPropertiesForUnit), arguments => Describe((string)arguments[0]!));
        _units.On(nameof(IUnitProgression.GetPowerForUnit), arguments => heroes[(string)arguments[0]!].Power);
        _units.On(nameof(IUnitProgression.GetBattleLineup), _ => new[] { "a", "b" });
        _units.On(nameof(IUnitProgression.GetUnit), arguments => Fake<IUnitModel>.New().On("get_Id", _ => arguments[0])
            .On(nameof(IUnitModel.GetProperties), _ => Describe((string)arguments[0]!)).On(nameof(IUnitModel.GetCurrentProgressionLevel), _ => 4).Object);
        // Hero b is in the lineup twice on purpose: the server must hear each id once, while the
        // heroes that can be honoured keep the duplicate.
        _statistics.On(nameof(IBattleStatisticQuery.GetLineupOfPlayer), _ => new List<string> { "a", "b", "b" });
        _statistics.On(nameof(IBattleStatisticQuery.GetAliveMainUnitIdsOfPlayer), _ => new List<string> { "b" });
    }

    /// <summary>
    /// Works on the shared _wavesData, so progress belongs to the test and not to the instance. The
    /// config may be null.
    /// </summary>
    private WavesProgression NewWaves(WavesConfigDto? config) => new(
        _wavesData, BattleServices.Quiet with { Units = _units.Object, Loot = _loot.Object, Reconciliation = _reconciliation.Object, BattlePass = _pass.Object },
        MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object, Logger = _log, Account = _account.Object },
        Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedHonorYourHeroes), _ => _canHonor).Object, _inbox.Object, config, _globalValues);

    /// <summary>
    /// Takes one array per tier with one health value per battle: [1000], [500, 800] makes a first
    /// tier with one encounter and a second with two. All of them lie on a single track for Chaos.
    /// </summary>
    private TreasureBeachProgression NewBeach(params int[][] healthByTier) => new(
        _beachData, BattleServices.Quiet with { Units = _units.Object, Loot = _loot.Object, Reconciliation = _reconciliation.Object, BattlePass = _pass.Object },
        MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object, Logger = _log, Account = _account.Object }, new()
        {
            maxStamina = Tokens,
            tracks =
            [
                new()
                {
                    allowedGrandAlliance = "Chaos",
                    tiers = [.. healthByTier.Select(tier =>
                        new TreasureBeachTierConfigDto { battles = [.. tier.Select(health => new TreasureBeachBattleConfigDto { damageToNextEncounter = health, oneTimeRewards = ["once"] })] })],
                },
            ],
        },
        _globalValues);

    /// <summary>
    /// The names carry the wave number, g for the reward paid each time and o for the one paid
    /// once, so a roll can be read as a list of waves.
    /// </summary>
    private static WaveConfigDto Wave(int number) => new() { round = number, rewards = new() { guaranteed = [$"g{number}"], oneTime = [$"o{number}"] }, enemies = new() { [""] = ["foe"] } };

    /// <summary>
    /// Takes the number of battles of each tier: Config(2, 1) has two tiers with two battles and
    /// one. Each battle has three waves, and each tier asks for a hero power of 50.
    /// </summary>
    private static WavesConfigDto Config(params int[] battlesByTier) => new()
    {
        tracks = [new() { allowedGrandAlliance = "Chaos",
            tiers = [.. battlesByTier.Select(count =>
                new WaveTierConfigDto { minHeroPower = 50, battles = [.. Enumerable.Range(0, count).Select(_ => new WaveBattleConfigDto { waves = [Wave(0), Wave(1), Wave(2)] })] })] }],
    };

    /// <returns>What was rolled, and the waves that the server hears of.</returns>
    private (string Rolled, string Told) Fight(WavesProgression waves, int tier, int battle, params bool[] defeated)
    {
        // Leaves just the rolls of this fight in the result. The outcome follows from the waves:
        // one undefeated wave makes it a Fail, and no waves at all count as a Win.
        _rolled.Clear();
        BattleEnd end = new(new() { BattleId = 11 }, _statistics.Object, [], [], new() { ["b"] = 7 });
        // It pays once, however often somebody says that it is over.
        for (int i = 0; i < 2; i++) waves.CompleteLocation(
            end, 0, tier, battle, defeated.Contains(false) ? BattleOutcome.Fail : BattleOutcome.Win,
            new() { Waves = [.. defeated.Select(it => new WaveState { IsDefeated = it })] });
        // Picks the waves out of the recorded arguments by their type. Single fails the test if
        // the call ever carries two such arrays or none.
        return (string.Join(' ', _rolled), string.Join(' ', LastCall(nameof(IGameEventService.CompleteWavesLocation)).OfType<bool[]>().Single()));
    }

    /// <summary>
    /// Gives hero and amount of each experience grant over the whole test, as Fight doesn't clear
    /// these calls.
    /// </summary>
    private IEnumerable<string> Taught => _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Select(call => $"{call.Arguments[0]} {call.Arguments[1]}");

    /// <summary>What quests heard of battles.</summary>
    private IEnumerable<string> Counted(GameMode mode) => _quests.Calls.Where(call => call.Operation == nameof(IQuestEventHandler.BattleEnded) && mode.Equals(call.Arguments[0])).Select(call => $"{call.Arguments[1]}");

    /// <summary>
    /// Throws if the server was never called that way, so a missing call fails the test.
    /// </summary>
    private object?[] LastCall(string operation) => _events.Calls.Last(call => call.Operation == operation).Arguments;

    /// <summary>
    /// Writes a track as one line, for example "Open(Open Locked) Locked(Locked)": the tier first,
    /// its battles in brackets.
    /// </summary>
    private static string Statuses(IWavesProgression waves) => string.Join(' ', waves.GetTiers(0).Select(tier => $"{tier.Status}({string.Join(' ', tier.Battles.Select(battle => battle.Status))})"));

    [Fact]
    public void WavesPayOnceMoreTheFirstTimeAndLeadOn()
    {
        WavesProgression waves = NewWaves(Config(2, 1));
        // Two of three waves pay although the battle is lost, the one-time reward ahead of the
        // regular one. The server gets "True True": the undefeated wave at the end is cut off.
        Assert.Equal(("o0 g0 o1 g1", "True True"), Fight(waves, 0, 0, true, true, false));
        // One-time rewards are remembered per wave, so the next attempt at this battle pays o2 but
        // neither o0 nor o1.
        Assert.Equal([true, true, false], waves.GetBattle(0, 0, 0).Waves.Select(wave => wave.TryGetFirstOneTimeReward()!.Value.IsAlreadyCollected));
        // A battle that broke off has not been won.
        Fight(waves, 0, 0);
        Assert.Equal("Open(Open Locked) Locked(Locked)", Statuses(waves));
        Assert.Equal(("g0 g1 o2 g2", "True True True"), Fight(waves, 0, 0, true, true, true));
        Assert.Equal(7, waves.GetXpGainedFromLastCompletedLocation());
        // Later tiers stay locked, however low the place of their battles is.
        Assert.Equal("Open(Completed Open) Locked(Locked)", Statuses(waves));
        // An earlier battle does not lead back.
        Assert.Equal("g0 g1 g2", Fight(waves, 0, 0, true, true, true).Rolled);
        Fight(waves, 0, 1, true, true, true);
        Assert.Equal("Completed(Completed Completed) Open(Open)", Statuses(waves));
        Fight(waves, 1, 0, true, true, true);
        Assert.Equal("Completed(Completed Completed) Repeatable(Repeatable)", Statuses(waves));
        // A gap inside the list is kept, unlike one at the end, and wave 2 pays although wave 1
        // still stands. The last tier has become repeatable, so its one-time rewards are not paid
        // again.
        Assert.Equal(("g0 g2", "True False True"), Fight(waves, 1, 0, true, false, true));
        Assert.True(waves.GetOneTimeRewards(0, 1, 0, 2).Single().IsAlreadyCollected);

        object?[] told = LastCall(nameof(IGameEventService.CompleteWavesLocation));
        // The duplicate b of the lineup is gone, and the list of survivors holds b alone.
        Assert.Equal(["a b", "b", "a b"], told.OfType<List<string>>().Select(ids => string.Join(' ', ids)));
        int fights = _events.Calls.Count(call => call.Operation == nameof(IGameEventService.CompleteWavesLocation));
        // The reconciliation data is cleared at both completions of each fight, the repeated one
        // included, hence twice the number of fights. Five victories score points: four with all
        // waves defeated, and the fight without waves, whose outcome was Win although it didn't
        // lead on.
        Assert.Equal((2 * fights, 5), (_reconciliation.Calls.Count, _pass.Calls.Count(call => call.Operation == nameof(IBattlePassProgression.AddScorePointsForVictory))));
        Assert.Equal(Enumerable.Repeat("b 7", fights), Taught);
        Assert.Equal(["Fail", "Win", "Win", "Win", "Win", "Win", "Fail"], Counted(GameMode.Waves));
        Assert.Empty(_log.Lines);
    }

    [Fact]
    public void HeroesNeedPowerAndTheRightAlliance()
    {
        WavesProgression waves = NewWaves(Config(1));
        // The minimum of 50 is inclusive, so a with exactly 50 may play. Hero c is listed under
        // the wrong alliance and not under power, so no hero is in two lists.
        Assert.Equal(["a"], waves.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(0, 0));
        Assert.Equal(["b"], waves.GetUnitIdsOfHeroesWithoutEnoughPowerToPlayTier(0, 0));
        Assert.Equal(["c"], waves.GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(0));
        Assert.Equal(2, waves.GetMissingUnitAmountToPlayTier(0, 0));
        TreasureBeachProgression beach = NewBeach([[1]]);
        // The beach knows no minimum of power, so b is allowed as well.
        Assert.Equal(["a", "b"], beach.GetUnitIdsOfHeroesAllowedToPlayTier(0));
        Assert.Equal(["c"], beach.GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(0));
        // A trait without a track gives null, be it another alliance or no alliance at all, and
        // that isn't logged as an error.
        Assert.Equal((0, null, null), (waves.GetTrackIndexForFactionTrait(UnitTrait.Chaos), beach.GetTrackIndexForFactionTrait(UnitTrait.Tharix), waves.GetTrackIndexForFactionTrait(UnitTrait.Flying)));
        Assert.Empty(_log.Lines);

        // Indices out of range don't throw. They give a harmless default and one log line each, in
        // the order of the three calls.
        Assert.Equal(("", 0, WaveStatus.Locked), (waves.GetGrandAllianceId(-1), waves.GetNumberOfTiers(5), waves.GetTierWaveStatus(0, 1)));
        Assert.Equal(
            ["Error Precondition in WavesProgression. Track index can't be < 0", "Error Precondition in WavesProgression. Track index can't be bigger than amount of tracks!",
                "Error Precondition in WavesProgression. Tier index can't be bigger than amount of tiers!"],
            _log.Lines);
        // A missing config means no tiers.
        Assert.Empty(NewWaves(null).GetTiers(0));
    }

    [Fact]
    public void BattlesCostATokenEach()
    {
        WavesProgression waves = NewWaves(Config(1));
        TreasureBeachProgression beach = NewBeach([[1]]);
        List<bool> answers = [];
        // Accepts the first start and refuses the others. It reads the number of answers before
        // its own callback adds the next one, so 0 means the first.
        _events.On(nameof(IGameEventService.StartWavesLocation), arguments =>
        {
            ((EventCallback<StartWavesLocationResponseDto>)arguments[^1]!)(null, answers.Count == 0 ? null : new());
            return null;
        });
        // Runs once more than there are tokens. Nine starts reach the server, of which eight are
        // refused; the tenth stops at the empty token count, with a log line and the answer false.
        for (int i = 0; i <= Tokens; i++) waves.StartLocation(0, 0, 0, ["a"], new(), answers.Add);
        Assert.Equal([true, .. Enumerable.Repeat(false, Tokens)], answers);
        // Those that the server refuses may have cost nothing.
        Assert.Equal(Enumerable.Repeat(nameof(IGameServices.SyncGameState), Tokens - 1), _account.Calls.Select(call => call.Operation));
        // A refused start isn't paid back here; the game state is synchronised instead, which
        // explains the eight syncs. The tenth start made no server call.
        Assert.Equal((0, Tokens), (waves.GetBattleTokenProgression().GetCurrentAmount(), _events.Calls.Count));
        beach.StartLocation(0, ["a"], new() { LineupIndex = 3 }, null);
        // The beach has tokens of its own, still full after the waves have used up theirs.
        Assert.Equal(Tokens - 1, beach.GetBattleTokenProgression().GetCurrentAmount());
        // Nine starts of waves and one of the beach are noted for reconciliation, the refused ones
        // too.
        Assert.Equal(Tokens + 1, _reconciliation.Calls.Count(call => call.Operation == nameof(IBattleReconciliationProgression.StartBattle)));
        // Lineups are stored by mode and track; the beach adds the lineup index, here 3.
        Assert.Equal(["waves0", "tb0_3"], _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Select(call => call.Arguments[0]).Distinct());
        Assert.Equal(["Error Precondition in WavesProgression. Out of battle tokens"], _log.Lines);
    }

    /// <summary>
    /// The cases probe the edges of the ranges. Upper limits are inclusive, so tier 1 with
    /// progression 2 still gets A and progression 3 gets B. A progression above the last limit,
    /// such as 9, falls back to the last entry of its tier range.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "A")]
    [InlineData(1, 2, "A")]
    [InlineData(0, 3, "B")]
    [InlineData(0, 9, "B")]
    [InlineData(2, 9, "C")]
    [InlineData(7, -1, "C")]
    public void TheRewardOfAHeroFollowsFromTierAndProgression(int tier, int progression, string expected)
    {
        WavesConfigDto config = Config(1);
        // The placeholder of the hero appears twice to show that all its occurrences are replaced.
        // The percent sign must lead to the loot source Chance.
        RewardByProgressionIndexConfigDto Range(int max, string reward) => new() { maxProgressionIndex = max, rewards = [new(reward + "_[factionId]_[heroId]_[heroId]%")] };
        config.honorYourHeroes = new()
        {
            rewardsByTier = [new() { maxTierIndex = 1, rewardsByProgressionIndex = [Range(2, "A"), Range(4, "B")] }, new() { maxTierIndex = int.MaxValue, rewardsByProgressionIndex = [Range(0, "C")] }],
        };
        WavesProgression waves = NewWaves(config);
        // The reward depends on the current tier of the track, which may lie beyond the single
        // tier of this config.
        _wavesData.SetCurrentTier(0, tier);
        IUnitModel hero = Fake<IUnitModel>.New().On("get_Id", _ => "h").On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = "F" })
            .On(nameof(IUnitModel.GetCurrentProgressionLevel), _ => progression).Object;
        Assert.Single(waves.CalculatePossibleRewardsOfHonorYourHeroes(0, hero));
        Assert.Equal((expected + "_F_h_h%", LootSource.Chance), ((string)_loot.Calls[^1].Arguments[0]!, (LootSource)_loot.Calls[^1].Arguments[1]!));
        _canHonor = false;
        Assert.Empty(waves.CalculatePossibleRewardsOfHonorYourHeroes(0, hero));
    }

    [Fact]
    public void OneHeroOfANewVictoryIsHonored()
    {
        WavesProgression waves = NewWaves(Config(2, 1));
        List<Type> answers = [];
        void Claim(string id) => waves.ClaimRewardsOfHonorYourHeroes(_units.Object.GetUnit(id), answer => answers.Add(answer.GetType()));
        Fight(waves, 0, 0, true, true, true);
        Assert.True(waves.HasUnclaimedRewardsOfHonorYourHeroes());
        // A fight that isn't won takes away the choice left from the victory before, so the claim
        // that follows is answered with an error.
        Fight(waves, 0, 1, true, true, false);
        Assert.False(waves.HasUnclaimedRewardsOfHonorYourHeroes());
        Claim("a");
        Fight(waves, 0, 1, true, true, true);
        Claim("c");
        // The lineup of the latest victory is offered, with its duplicate. Hero c isn't part of
        // it, so the claim for c fails without a call to the server.
        Assert.Equal(["a", "b", "b"], _wavesData.HonorYourHeroesData!.Units.Select(unit => unit.UnitId));
        Assert.DoesNotContain(_events.Calls, call => call.Operation == nameof(IGameEventService.ClaimRewardsOfHonorYourHeroes));

        // One at a time: the second tap comes before the answer.
        for (int i = 0; i < 2; i++) Claim("a");
        ((EventCallback<DelayedRewardResponseDto>)Assert.Single(_events.Calls, call => call.Operation == nameof(IGameEventService.ClaimRewardsOfHonorYourHeroes)).Arguments[^1]!)(null, new());
        // The four errors are: a after the lost fight, c outside the lineup, the second tap while
        // the first is pending, and the server's refusal of the first.
        Assert.Equal(Enumerable.Repeat(typeof(ErrorDelayedRewardsResponseResult), 4), answers);
        answers.RemoveRange(2, 2);
        _log.Lines.Clear();
        // The first win in tier 1 is a new victory and opens a new choice.
        Fight(waves, 1, 0, true, true, true);

        _events.On(nameof(IGameEventService.ClaimRewardsOfHonorYourHeroes), arguments =>
        {
            // The choice must already be closed while the answer is on its way, or a further tap
            // could claim it twice.
            Assert.False(waves.HasUnclaimedRewardsOfHonorYourHeroes());
            ((EventCallback<DelayedRewardResponseDto>)arguments[^1]!)(new() { inboxItem = new() }, null);
            return null;
        });
        Claim("a");
        Assert.Equal([typeof(ErrorDelayedRewardsResponseResult), typeof(ErrorDelayedRewardsResponseResult), typeof(SuccessfulDelayedRewardsResponseResult)], answers);
        // The reward arrives as one item in the inbox.
        Assert.Single(_inbox.Calls);
        // Winning it once more honours nobody.
        Fight(waves, 1, 0, true, true, true);
        Assert.False(waves.HasUnclaimedRewardsOfHonorYourHeroes());
        Assert.Empty(_log.Lines);
    }

    [Fact]
    public void DamageAddsUpUntilTheNextEncounterBegins()
    {
        TreasureBeachProgression beach = NewBeach([1000], [500, 800]);
        // Plays one attempt with the given damage and sums up the result. The enemy starts with
        // 2000 health whatever the encounter has, so the damage must come from the difference and
        // not from the health left. The second completion may neither roll nor count again.
        string Attempt(int damage)
        {
            _rolled.Clear();
            _reconciliation.Calls.Clear();
            BattleEnd end = new(new(), _statistics.Object, [], [new() { startHP = 2000, remainingHP = 2000 - damage }], new() { ["b"] = 7 });
            TreasureBeachEndResult result = beach.CompleteLocation(end, 0, BattleOutcome.Fail, new(), null, true, null);
            // Otherwise the next start would report it as left.
            Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), Assert.Single(_reconciliation.Calls).Operation);
            beach.CompleteLocation(end, 0, BattleOutcome.Fail, new(), null, true, null);
            return $"{result.Status} {result.progressAtStartOfBattle}-{result.progressAfterBattle}/{result.fullProgress} {string.Join(' ', _rolled)}".Trim();
        }

        // The numbers are health left before, health left after and full health. A negative
        // damage, when the enemy ends with more than it started with, leaves the 400 unchanged.
        Assert.Equal("BattleHasProgressLeft 1000-400/1000", Attempt(600));
        Assert.Equal("BattleHasProgressLeft 400-400/1000", Attempt(-50));
        // 550 damage meets 400 health. The encounter ends at 0, the surplus of 150 is lost, and
        // the one-time reward is paid although the outcome says Fail: damage alone decides here.
        Assert.Equal("TierCompleted 400-0/1000 once", Attempt(550));
        // The damage to the only encounter of a tier does not count for the next tier.
        Assert.Equal("BattleCompleted 500-0/500 once", Attempt(500));
        Attempt(100);
        Assert.Equal(
            "Completed 1000/1000, Completed 500/500, Open 100/800",
            string.Join(", ", beach.GetTiers(0).SelectMany(tier => tier.Battles).Select(battle => $"{battle.Status} {battle.DamageDealt}/{battle.Health}")));
        // The neighbours of an encounter are found across the border between tiers. At both ends
        // of the track there is none, which is reported without a log line.
        Assert.Equal((1, 0), (beach.GetNextEncounter(0, 0, 0).Value!.TierIndex, beach.GetPreviousEncounter(0, 1, 0).Value!.TierIndex));
        Assert.Equal((800, 500), (beach.GetNextEncounter(0, 1, 0).Value!.Health, beach.GetPreviousEncounter(0, 1, 1).Value!.Health));
        Assert.False(beach.GetNextEncounter(0, 1, 1).HasValue() || beach.GetPreviousEncounter(0, 0, 0).HasValue());
        Assert.Empty(_log.Lines);

        // 700 damage is exactly what remains of 800 after the 100 from before, so the whole track
        // is done and there is no current tier any more.
        Attempt(700);
        Assert.Equal(TreasureBeachStatus.NotConfigured, beach.GetCurrentTier(0).Status);
        Assert.Equal("BattleHasProgressLeft 0-0/0", Attempt(10));
        // Seven attempts were made, but the one after the end of the track finds no encounter. It
        // grants no experience and is reported neither to quests nor to the server, which leaves
        // six.
        Assert.Equal(Enumerable.Repeat("b 7", 6), Taught);
        Assert.Equal(Enumerable.Repeat("Fail", 6), Counted(GameMode.TreasureBeach));
        Assert.Equal(6, _events.Calls.Count(call => call.Operation == nameof(IGameEventService.CompleteTreasureBeachLocation)));
        Assert.Empty(_pass.Calls);
    }

    [Theory, InlineData(BattleOutcome.Win, 1), InlineData(BattleOutcome.Fail, 0)]
    public void OnlyAVictoryAtTheBeachCountsForTheBattlePass(BattleOutcome outcome, int expected)
    {
        // No units and no damage are involved, so the outcome alone must decide about the points.
        NewBeach([1000]).CompleteLocation(new(new(), _statistics.Object, [], [], []), 0, outcome, new(), null, false, null);
        Assert.Equal(expected, _pass.Calls.Count(call => call.Operation == nameof(IBattlePassProgression.AddScorePointsForVictory)));
    }

    [Fact]
    public void WavesAndBeachGoOnWhereTheServerKnowsThePlayer()
    {
        // The second track is filled and the first left empty, so a mix-up of track indices would
        // show. The time stamp of the stamina is the current server time in milliseconds, written
        // as text.
        _wavesData.SyncFromPlayerState(new()
        {
            xp = 7, level = new(3), tracks = [new(), new() { currentTierIndex = 2, currentBattleIndex = 1, battleWavesProgress = [true, false] }],
            stamina = new() { currentAmount = 4, lastUpdatedThreshold = $"{TimeManager.ServerTimeUtc().ToMillisSince1970Long()}" },
            honorYourHeroes = new() { id = 5, trackIndex = 1, units = [new() { unitId = "a", progressionIndex = 6 }] },
        });
        Assert.Equal((2, 1, 7, 3), (_wavesData.GetCurrentTierIndex(1), _wavesData.GetCurrentBattleIndex(1), _wavesData.LevelData.xp, _wavesData.LevelData.level.GetValue()));
        Assert.Equal([true, false], _wavesData.GetCollectedOneTimeRewardsOfCurrentBattleByWave(1));
        Assert.True(_wavesData.TryGetHonorYourHeroesData(out HonorYourHeroesData? heroes));
        Assert.Equal((5, 1, "a", 6), (heroes.Id, heroes.TrackIndex, heroes.Units.Single().UnitId, heroes.Units.Single().ProgressionIndex));
        _beachData.SyncFromPlayerState(new()
        {
            tracks = [new() { currentTierIndex = 1, currentBattleIndex = 2, currentBattleDamageDealt = 30 }],
            stamina = new() { currentAmount = 3, lastUpdatedThreshold = $"{TimeManager.ServerTimeUtc().ToMillisSince1970Long()}" },
        });
        Assert.Equal((1, 2, 30), (_beachData.GetCurrentTierIndex(0), _beachData.GetCurrentBattleIndex(0), _beachData.GetCurrentBattleDamageDealt(0)));
        Assert.Equal((4, 3), (_wavesData.BattleTokens.energyWhenUpdated, _beachData.BattleTokens.energyWhenUpdated));
        // A state without heroes to honour removes those known before, instead of keeping them.
        _wavesData.SyncFromPlayerState(new());
        Assert.False(_wavesData.HasHonorYourHeroesData());
    }

    /// <summary>Units have other ids in a battle than in the collection.</summary>
    [Fact]
    public void TheServerHearsHowEachHeroFared()
    {
        // In the battle an id may carry a suffix after a colon, as in "a:Rare", and the part
        // before it has to find the hero. The unknown x must be skipped, and b, which is missing
        // from all tables but the last, gets zeros there.
        TempBattleData battle = new() { Units = [new("a", 1), new("b", 1)], MachineOfWar = new("m", 1) };
        battle.SetHeroesBattleStats(
            new Dictionary<string, List<int>> { ["a:Rare"] = [2], ["m"] = [1, 4] }, new Dictionary<string, int> { ["a:Rare"] = 50, ["x"] = 1 },
            new Dictionary<string, int> { ["a:Rare"] = 10, ["x"] = 1 }, new Dictionary<string, int> { ["b:borrowed"] = 70, ["m"] = 9 });
        Assert.Equal(
            [("a", 2, 50, 10, 0), ("b", 0, 0, 0, 70)], battle.Units.Select(hero => (hero.heroId, hero.abilityUsageCount, hero.remainingHp, hero.remainingHpPct, hero.damageDealt)));
        // The machine's two usage counts are its first and its second ability. If the machine were
        // missing, default would give three zeros and the comparison would fail.
        Assert.Equal((1, 4, 9), battle.MachineOfWar is { } machine ? (machine.abilityUsageCount, machine.secondaryAbilityUsageCount, machine.damageDealt) : default);
    }
}
