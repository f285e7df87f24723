/*
 * Checks the survival event module: what a battle costs to start, what it pays at its end, how
 * boosts add up and which units may take part. The constructor scripts one event under _id whose
 * module is the same _module on each lookup, so the high score and shields carry over between
 * battles of one test. EndBattle is the shared way to finish a battle, and the loot fake only
 * notes the sources in _loot. Other fakes record calls, and several assertions rest on their
 * number and order.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class SurvivalTests
{
    private static readonly LiveEventId _id = new("e");

    private readonly TestLog _log = new();
    private readonly Fake<IGameServices> _account = Fake<IGameServices>.New();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly Fake<IAbstractStaminaProgression> _tokens = Fake<IAbstractStaminaProgression>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly List<LootSource> _loot = [];
    private readonly SurvivalEventModuleData _module = new()
    {
        survivalConfig = new()
        {
            featuredHeroId = "hero", battleSetId = "set", statBoostPct = 5, statBoostAffectedStats = [new("hp"), new("dmg")],
            bronzeMedalWave = 2, silverMedalWave = 4, goldMedalWave = 6, platinumMedalWave = 8,
            bronzeMedalReward = "b", silverMedalReward = "s", goldMedalReward = "g", platinumMedalReward = "p",
            rarityCapMilestones = new() { [Rarity.Common] = "c", [Rarity.Epic] = "e" },
        },
    };
    /// <summary>
    /// Waves are indexed from 0 while the medal thresholds are counts, so waves 0 and 1 together
    /// earn the bronze medal at 2. Rare, at index 2, has no entry in rarityCapMilestones.
    /// </summary>
    private readonly BattleSetConfigDto _battleSet = new()
    {
        waves = [new() { rarityUpgradeOnCompletion = Rarity.Common }, new(), new() { rarityUpgradeOnCompletion = Rarity.Rare }, new() { rarityUpgradeOnCompletion = Rarity.Epic }],
        disallowedFactions = ["f"],
    };
    private readonly LiveEventsSurvivalModuleProgression _survival;

    public SurvivalTests()
    {
        // Any other id gives null, which is how the tests get an unknown event.
        var events = Fake<ILiveEventsProgression>.New().On(
            nameof(ILiveEventsProgression.GetLiveEvent), arguments => arguments[0]!.Equals(_id) ? new LiveEventProgressionData { liveEventId = _id, components = [_module] } : null);
        var loot = Fake<ILootProgression>.New().On(nameof(ILootProgression.ProcessBattleRewardsLocally), arguments =>
        {
            _loot.AddRange(((List<Loot>)arguments[2]!).Select(entry => entry.Source));
            return LootResult.Empty();
        });
        _survival = new(
            MetaServices.Quiet with { Server = _server.Object, Quests = _quests.Object, Random = new RandomGenerator(), Logger = _log, Account = _account.Object }, _reconciliation.Object,
            events.Object, _pass.Object, Placeholder.Of<ITrackerProgression>(), new() { ["set"] = [_battleSet] },
            Fake<ILiveEventsStaminaProgression>.New().On(nameof(ILiveEventsStaminaProgression.GetStaminaProgression), _ => _tokens.Object).Object, loot.Object);
        _survival.Init(_units.Object);
    }

    private void EndBattle(int score, List<int> waves, bool beforeDeployment = false)
    {
        // Each call builds a new end with 125 shield, so it counts as a battle of its own, while
        // the loop below reports the same end twice.
        BattleEnd end = new(new(), Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetHumanPlayerScore), _ => score)
            .On(nameof(IBattleStatisticQuery.GetHumanPlayerNewReinforcementShield), _ => 125).Object,
            [], [], new() { ["own"] = 3, ["lent"] = 3 });
        // It pays once, however often somebody says that it is over.
        for (int i = 0; i < 2; i++)
            _survival.CompleteBattle(end, BattleOutcome.Fail, beforeDeployment, _id, _battleSet, waves, null, [new(1, 2, SurvivalWaveTrackingDataActionType.Defeated)], null, null);
    }

    [Theory]
    [InlineData(new[] { 5, 1, 0, 3, 2 }, new[] { LootSource.SurvivalMedalBronze, LootSource.SurvivalMedalSilver, LootSource.SurvivalRarityEpic })]
    [InlineData(new[] { 0, 1, 2, 4, 3, 5, 6, 7 }, new[] { LootSource.SurvivalMedalBronze, LootSource.SurvivalMedalSilver, LootSource.SurvivalMedalGold, LootSource.SurvivalMedalPlatinum, LootSource.SurvivalRarityEpic })]
    [InlineData(new[] { 2, 3 }, new[] { LootSource.SurvivalRarityEpic })]
    [InlineData(new int[0], new LootSource[0])]
    public void MedalsAreForWavesWithoutAGap(int[] waves, LootSource[] expected)
    {
        // Medals follow the unbroken run from wave 0, in whatever order the waves are given: 5, 1,
        // 0, 3, 2 lacks 4, so the run is four long and stops at silver. Rarity needs no run, as 2
        // and 3 alone give Epic. Only the highest milestone reached pays, so Common from wave 0 is
        // passed over.
        EndBattle(0, [.. waves]);
        Assert.Equal(expected, _loot);
    }

    [Fact]
    public void TheBestScoreStaysAndShieldsAddUp()
    {
        List<int> scores = [];
        _survival.OnCompleteBattle += (_, score) => scores.Add(score);
        Assert.Null(_survival.GetHighscore(_id));
        // Only "own" counts as unlocked, so "lent" must get no experience although both appear in
        // the battle's end.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), arguments => arguments[0] is "own");
        EndBattle(70, []);
        Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        EndBattle(30, []);
        // The 30 does not lower the 70, whereas the shield grows by 125 with each battle.
        Assert.Equal((70, 250), (_survival.GetHighscore(_id), _survival.GetReinforcementShield(_id)));
        AbilityConfiguration shield = new(AbilityConstantType.shieldPct, 100);
        _units.On(nameof(IUnitProgression.GetAbilityConfig), _ => new StatefulAbilityConfiguration(default, shield));
        Assert.Equal((2, 100), _survival.GetReinforcementShieldInfo(_id));

        // Whoever gives up before anybody was deployed has paid, too.
        EndBattle(0, [0, 1], beforeDeployment: true);
        Assert.Equal([70, 30, 0], scores);
        // The abandoned battle still reaches quests and battle pass, but not the server, and its
        // two waves bring no bronze medal. The counts also show that the repeated report in
        // EndBattle adds nothing.
        Assert.Equal((3, 2, 0, 3), (_quests.Calls.Count, _server.Calls.Count, _loot.Count, _pass.Calls.Count));
        Assert.Equal(["own", "own", "own"], _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Select(call => call.Arguments[0]));
        // An abandoned battle closes with an abort, where a finished one clears the reconciliation
        // data.
        Assert.Equal(nameof(IBattleReconciliationProgression.AbortCurrentBattle), _reconciliation.Calls[^1].Operation);
    }

    [Fact]
    public void ABattleCostsATokenAndTheServerSaysWhatIsLeft()
    {
        Error? error = null;
        // The lambda reads error when it is called, so setting it later turns the same script into
        // a failure. The response is sent along even then, and the error must win.
        _server.On(nameof(IGameEventService.StartLiveEventSurvivalLocation), arguments =>
        {
            ((EventCallback<StartSurvivalLocationResponseDto>)arguments[^1]!)(new() { stamina = new() { currentAmount = 4, lastUpdatedThreshold = "1000" } }, error);
            return null;
        });
        List<bool> answers = [];
        _survival.StartBattle(null, new(), answers.Add);
        _survival.StartBattle(new("other"), new(), answers.Add);
        // A missing or unknown event is refused before a token is spent.
        Assert.Empty(_tokens.Calls);
        _survival.StartBattle(_id, new() { Units = [new("a", 1)] }, answers.Add);
        error = new();
        _survival.StartBattle(_id, new(), answers.Add);
        Assert.Equal([false, false, true, false], answers);
        Assert.Equal(nameof(IGameServices.SyncGameState), _account.Calls.Single().Operation);
        Assert.All(_tokens.Calls.Where(call => call.Operation == nameof(IAbstractStaminaProgression.Spend)), call => Assert.Equal(1, call.Arguments[0]));
        Assert.Contains(_reconciliation.Calls, call => call.Operation == nameof(IBattleReconciliationProgression.StartBattle));
        // The token is spent before the server replies. Success then sets the amount the server
        // reports; the failed start has no such step and syncs the game state instead.
        Assert.Equal(["Spend", "SetEnergy", "Spend"], _tokens.Calls.Select(call => call.Operation));
        // The featured hero is looked up by its configured id with "survival_" in front.
        Assert.Equal("survival_hero", _units.Calls[0].Arguments[0]);
    }

    [Fact]
    public void EachBoostRewardIsOneStack()
    {
        _survival.ApplyBoost(Reward.ForSurvivalBosst("stats", 5, null));
        _survival.ApplyBoost(Reward.ForSurvivalBosst("stats", 5, new("other")));
        // A reward without an event and one for an unknown event each leave a log line and no
        // boost.
        Assert.Equal((0, 2), (_survival.GetBoosts(_id).Count, _log.Lines.Count));
        for (int i = 0; i < 2; i++) _survival.ApplyBoost(Reward.ForSurvivalBosst("stats", 5, _id));
        _survival.CHEAT_ApplyBoost(_id, "stats", -3);
        _survival.CHEAT_ApplyBoost(_id, "luck", 1);
        var (name, boosts) = _survival.GetBoosts(_id).Single();
        // Two rewards of 5 make 10; neither the negative cheat nor the unknown name "luck" changes
        // that.
        Assert.Equal(("stats", 2, 10), (name, boosts.Count, ((SurvivalBoostStatPct)boosts[0]).GetTotalIncrease()));
    }

    [Fact]
    public void TheHeroOfTheEventComesLast()
    {
        // The fake goes by method names, so the property Id has to be scripted as its getter,
        // get_Id, while methods need no prefix.
        IUnitModel Unit(string id, string faction = "g", bool isMachine = false) => Fake<IUnitModel>.New().On("get_" + nameof(IUnitModel.Id), _ => id)
            .On(nameof(IUnitModel.IsMachineOfWar), _ => isMachine).On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = faction }).Object;
        _units.On(nameof(IUnitProgression.GetUnlockedUnits), _ => new List<IUnitModel> { Unit("hero"), Unit("a"), Unit("b", "f"), Unit("m", isMachine: true) })
            .On(nameof(IUnitProgression.GetUnit), arguments => Unit((string)arguments[0]!));
        // The hero stands first in the unlocked list, so its last place here must come from the
        // sorting under test.
        Assert.Equal(["a", "b", "m", "hero"], _survival.GetUnlockedUnits(_module.survivalConfig!).Select(unit => unit.Id));
        // The battle set bars faction "f", which removes b, and m drops out as a machine of war.
        Assert.Equal(["a", "hero"], _survival.GetAllowedUnits(_module.survivalConfig!, _survival.GetCurrentBattleSet(_id)!).Select(unit => unit.Id));
    }
}
