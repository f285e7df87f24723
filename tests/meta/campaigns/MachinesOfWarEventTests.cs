/*
 * Tests the machines-of-war live event from choosing a machine to ending the run, against a
 * recording fake server, a settable clock and fake loot. The constructor builds one event with two
 * tiers and hands the same data objects to the progression under test, so tests read its effects
 * straight from the event module. Tests that need a run call Choose first, which selects the
 * machine and starts the run with either a flat battle list or a node map. Fight then starts and
 * completes one battle and checks the bookkeeping that all battles share. The states of map nodes
 * are also tested apart, on a hand-made map without a run.
 */
using KalnBattle;
using KalnCore;
using State = KalnMeta.MachineOfWarMapNodeState;

namespace KalnMeta.Tests;

public class MachinesOfWarEventTests
{
    private const string Machine = "machine", Ability = nameof(TriggeredAbilityType.PutridExplosion_Ability);
    private static readonly DateTime _start = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    private readonly TestLog _log = new();
    private readonly List<string> _sent = [];
    private readonly List<string> _rolled = [];
    private readonly List<Reward> _loot = [];
    private readonly Purse _purse = new() { ["raidTicket"] = 2 };
    private readonly UserProgressionData _data = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    private readonly Fake<IQuestEvents> _quests = Fake<IQuestEvents>.New();
    /// <summary>
    /// Chest claims get an empty result rather than null, so that null in the chest tests stands
    /// for a refused claim.
    /// </summary>
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), _ => LootResult.Empty());
    private readonly Fake<IAbstractStaminaProgression> _stamina = Fake<IAbstractStaminaProgression>.New();
    private readonly LiveEventProgressionData _event;
    private readonly MachinesOfWarEventModuleData _module;
    private readonly UnitsStateEventModuleData _units = new();
    private readonly MachinesOfWarEventProgression _mow;
    private readonly List<MowEventActionResult> _results = [];
    private readonly Fake<IQuestEventHandler> _handler = Fake<IQuestEventHandler>.New();
    private readonly Fake<IModifierProgression> _modifiers = Fake<IModifierProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IUnitProgression> _heroes = Fake<IUnitProgression>.New().On(nameof(IUnitProgression.GetPropertiesForUnit), _ => new UnitProperties { FactionId = "f" });
    private readonly Fake<IUserProgressionSave> _saves = Fake<IUserProgressionSave>.New();
    /// <summary>
    /// While an answer is null, the fake server calls back with an error in its place. Choose fills
    /// both answers, so a test that skips Choose sees its requests fail.
    /// </summary>
    private SelectMowEventUnitResponseDto? _selectAnswer;
    private StartMowEventRunResponseDto? _runAnswer;
    /// <summary>
    /// The fake clock reads this field at each call, so a test can move time after the progression
    /// has been built. It starts one day into the ten-day slot.
    /// </summary>
    private DateTime _now = _start.AddDays(1);

    public MachinesOfWarEventTests()
    {
        // Tier 0 has a chest and a visual suffix, tier 1 has neither. The chest belongs to battle
        // b1, which is the second battle that Choose hands out, so battle index 0 has no chest in
        // the flat layout.
        _module = new()
        {
            type = LiveEventModuleType.MowEvent,
            mowConfig = new()
            {
                mows =
                [
                    new()
                    {
                        unitId = Machine, visualId = "look", allowedFactions = ["f"], tierChestBattleIds = ["b1"], eventVersion = 2,
                        tiers = [new() { tier = 0, rarity = Rarity.Rare, chests = [new("chest")], visualIdSuffix = "gold" }, new() { tier = 1 }],
                    },
                ],
                enhancements = new()
                {
                    ["heal"] = new() { type = MachineOfWarEventEnhancementType.Heal, unitAmount = 1 },
                    ["all"] = new() { type = MachineOfWarEventEnhancementType.HitBoost, abilityId = Ability, stacks = true },
                    ["one"] = new() { type = MachineOfWarEventEnhancementType.LifeSteal, abilityId = Ability, unitAmount = 2 },
                    ["odd"] = new() { type = MachineOfWarEventEnhancementType.Summons, abilityId = Ability.ToLowerInvariant() },
                },
            },
        };
        // The event runs for ten days and stays visible for one more. Between day 10 and day 11 it
        // is therefore over but still present, which the bonus test relies on.
        _event = new()
        {
            liveEventId = new("e"), activeTimeSlot = new(_start, _start.AddDays(10)), visibleUntil = _start.AddDays(11), components = [_module, _units],
        };
        _data.liveEvents.liveEvents.Add(_event);

        // The callback runs before the call returns, so results can be checked directly after
        // SelectUnit or StartRun. Exactly one of answer and error is non-null.
        _server.On(nameof(IGameEventService.SelectMowEventUnit), arguments =>
        {
            ((EventCallback<SelectMowEventUnitResponseDto>)arguments[2]!)(_selectAnswer, _selectAnswer == null ? new() : null);
            return null;
        });
        _server.On(nameof(IGameEventService.StartMowEventRun), arguments =>
        {
            ((EventCallback<StartMowEventRunResponseDto>)arguments[2]!)(_runAnswer, _runAnswer == null ? new() : null);
            return null;
        });
        Fake<ITimeSource> time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        // A bonus amount comes back unchanged. Each roll adds one string with its loot tables in
        // order, so _rolled shows both how many rolls there were and what each of them contained.
        // The rewards are taken from _loot at the time of the roll, so a test may fill it after
        // construction.
        Fake<ILootProgression> loot = Fake<ILootProgression>.New().On(nameof(ILootProgression.AddResourceBonusAmount), arguments => arguments[0])
            .On(nameof(ILootProgression.ProcessBattleRewardsLocally), arguments =>
            {
                _rolled.Add(string.Join(' ', ((List<Loot>)arguments[2]!).Select(loot => loot.Table)));
                return new LootResult { Rewards = [.. _loot.Select(reward => new LootReward { Reward = reward })] };
            });
        // The event list gets a placeholder for saving, while the progression under test gets
        // _saves. The saves counted there thus exclude those that the event list asks for itself.
        LiveEventsProgression events = new(_data.liveEvents, Placeholder.Of<IUserProgressionSave>(), time.Object, _server.Object, _log, null);
        _mow = new(
            events,
            MetaServices.Quiet with
            {
                State = _data, Server = _server.Object, Quests = _handler.Object, Time = time.Object, Logger = _log, Random = new RandomGenerator(), QuestChanges = _quests.Object, Save = _saves.Object,
            },
            Fake<ILiveEventsStaminaProgression>.New().On(nameof(ILiveEventsStaminaProgression.GetStaminaProgression), _ => _stamina.Object).Object, loot.Object,
            Placeholder.Of<IFeatureUnlocker>(), _products.Object, Placeholder.Of<ITrackerProgression>(), _pass.Object,
            _reconciliation.Object, _purse.Fake.Object, _modifiers.Object);
        _mow.Init(_heroes.Object);
    }

    /// <summary>
    /// The number becomes the battle id, which must match the ids in Map and in tierChestBattleIds.
    /// Each star has a table of its own, so a roll shows which stars were paid.
    /// </summary>
    private static LinearBattleLevelConfigurationDto Battle(int number) => new()
    {
        battleId = $"b{number}", enemies = ["x", "y"], loot = new() { Base = ["base"], star1 = "s1", star2 = "s2", star3 = "s3" },
    };

    /// <summary>
    /// Both enemies start unhurt with different health, 9 and 5, so a mix-up of the two would show.
    /// The node index matters for the map layout; in the flat layout both levels keep 0.
    /// </summary>
    private static BattleLevelProgressDto Level(int node = 0) => new()
    {
        nodeIndex = node, level = new(), enemies = [new() { unitId = "x", startHP = 9, remainingHP = 9, isBoss = true }, new() { unitId = "y", startHP = 5, remainingHP = 5 }],
    };

    private static UnitStateDto Hero(string id) => new() { unitInfo = new() { id = id }, maxHp = 10, remainingHp = 10, power = 3 };

    /// <summary>battle 0 → heal 1 or all 2 → all 3 → one 4 → chest 5 → battle 6</summary>
    private static List<MapNodeDto> Map() =>
    [
        new MowEventBattleNodeDto { battleId = "b0" },
        new MowEventEnhancementNodeDto { enhancementId = "heal", exclusiveWith = [2] },
        new MowEventEnhancementNodeDto { enhancementId = "all", exclusiveWith = [1] },
        new MowEventEnhancementNodeDto { enhancementId = "all" },
        new MowEventEnhancementNodeDto { enhancementId = "one" },
        new MowEventChestNodeDto { chestId = new("chest") },
        new MowEventBattleNodeDto { battleId = "b1" },
    ];

    /// <summary>
    /// Brings the event into a running state: machine chosen, tier 0 started, heroes a, b and c at
    /// full health. It demands that _results holds exactly its own two successes, so it has to come
    /// first in a test and can be used once.
    /// </summary>
    private void Choose(bool map)
    {
        List<LinearBattleLevelConfigurationDto> battles = [Battle(0), Battle(1)];
        List<MapNodeDto> nodes = Map();
        // Gives for each node the index of the node that opens it. Nodes 1 and 2 both follow
        // battle 0, but the rest of the way hangs on 2, so whoever picks the heal at 1 closes
        // everything from 3 on.
        int[] from = [-1, 0, 0, 2, 3, 4, 5];
        for (int i = 0; i < nodes.Count; i++)
        {
            (nodes[i].index, nodes[i].nodeDepth) = (i, i);
            nodes[i].type = nodes[i] switch { MowEventBattleNodeDto => MapNodeType.incursionBattle, MowEventChestNodeDto => MapNodeType.chest, _ => MapNodeType.incursionEnhancement };
            if (i > 0) nodes[i].unlockedBy = [new() { index = from[i] }];
        }
        // One entry per tier, the second left empty because no test starts tier 1. Which of the
        // two fields is filled decides whether the run uses the flat list or the map.
        _selectAnswer = map ? new() { battleConfigForSelectedMowV2 = [new() { battles = battles, mapNodes = nodes }, new()] } : new() { battleConfigForSelectedMow = [new() { battles = battles }, new()] };
        _mow.SelectUnit(Machine, _results.Add);
        // On the map the levels carry the indices of the two battle nodes, 0 and 6, and not the
        // numbers of the battles.
        _runAnswer = new() { levels = map ? [Level(0), Level(6)] : [Level(), Level()], units = [Hero("a"), Hero("b"), Hero("c")] };
        _mow.StartRun(0, _results.Add);
        Assert.Equal([MowEventActionResult.Success, MowEventActionResult.Success], _results);
        // Drops the calls for selecting and starting, so that Count sees what happens during the
        // run alone.
        _server.Calls.Clear();
    }

    /// <summary>
    /// Plays one battle with heroes a and b; the arrays hold the health left to them and to the
    /// enemies x and y. In the map layout the battle argument is a node index, so the second battle
    /// is 6 and not 1.
    /// </summary>
    private LootResult Fight(int battle, BattleOutcome outcome, int stars, int[] heroes, int[] enemies, bool surrendered = false)
    {
        TempBattleData data = new() { BattleId = 7, Units = [new("a", 1) { remainingHp = heroes[0] }, new("b", 1) { remainingHp = heroes[1] }] };
        _mow.StartBattle(battle, data);
        Assert.Equal((nameof(IGameEventService.StartMachinesOfWarEventLocation), nameof(IBattleReconciliationProgression.StartBattle)), (_server.Calls[^1].Operation, _reconciliation.Calls[^1].Operation));
        // The enemies come without ids, so they have to be matched to x and y by position.
        // Experience is given to hero a alone, which makes one grant per battle the expected
        // count.
        BattleEnd end = new(
                data, Placeholder.Of<IBattleStatisticQuery>(), [new() { unitId = "a", startHP = 10, remainingHP = heroes[0] }, new() { unitId = "b", startHP = 10, remainingHP = heroes[1] }],
                [.. enemies.Select(health => new BattleEndHealthDto { remainingHP = health })], new() { ["a"] = 5 });
        (int counted, int points, int learnt) = (_handler.Calls.Count, _pass.Calls.Count, CountLessons());
        LootResult result = _mow.CompleteBattle(end, outcome, surrendered, _event.liveEventId, battle, 0, stars, false);
        if (!surrendered) Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        // It pays once, however often somebody says that it is over.
        if (!surrendered) _mow.CompleteBattle(end, outcome, surrendered, _event.liveEventId, battle, 0, stars, false);
        // Compares call counts from before and after, so earlier battles in the same test don't
        // matter. Quests and experience count once for a battle that was really fought, battle
        // pass points once for a win, and a surrender counts for nothing. The second completion
        // above must leave these numbers as they are.
        Assert.Equal((surrendered ? 0 : 1, outcome == BattleOutcome.Win ? 1 : 0, surrendered ? 0 : 1), (_handler.Calls.Count - counted, _pass.Calls.Count - points, CountLessons() - learnt));
        return result;

        int CountLessons() => _heroes.Calls.Count(call => call.Operation == nameof(IUnitProgression.GrantXpLocally));
    }

    private int Count(string operation) => _server.Calls.Count(call => call.Operation == operation);

    [Fact]
    public void NodesOpenAndCloseWithTheWayThatIsTaken()
    {
        // 0 and 1 are a fork; 2 follows 0, 3 follows 1, 4 both.
        List<MapNodeDto> map =
        [
            new() { index = 0, exclusiveWith = [1] }, new() { index = 1, exclusiveWith = [0] }, new() { index = 2, nodeDepth = 1, unlockedBy = [new() { index = 0 }] },
            new() { index = 3, nodeDepth = 1, unlockedBy = [new() { index = 1 }] }, new() { index = 4, nodeDepth = 2, unlockedBy = [new() { index = 0 }, new() { index = 1 }] },
        ];
        // Index 5 lies beyond the map and gives Unknown. With nothing completed, just the two
        // nodes without a predecessor are available.
        Assert.Equal([State.Available, State.Available, State.NotReached, State.NotReached, State.NotReached, State.Unknown], GetStates());
        // Completing 1 discards its rival 0 and with it 2, whose one predecessor is 0. Node 4
        // opens although 0 is discarded, because one completed predecessor is enough.
        Assert.Equal([State.Discarded, State.Completed, State.Discarded, State.Available, State.Available, State.Unknown], GetStates(1));

        // Sets up rivals of different depth: 4 at depth 2 excludes 2 at depth 1, and 2 also names
        // 99, which doesn't exist.
        map[2].type = map[3].type = MapNodeType.incursionBattle;
        (map[2].exclusiveWith, map[4].exclusiveWith) = ([3, 4, 99], [2]);
        // Node 4 is deepest and brings its rival 2 along, whatever the depth of 2. The rivals of 2
        // aren't followed any further, else 3 would be in the list.
        Assert.Equal([4, 2], MachineOfWarEventMapNodeStateCalculator.GetNodesWithHighestDepth(map));
        // The deepest battles are at depth 1. Node 4 was not made a battle and 99 is no node, so
        // neither appears.
        Assert.Equal([2, 3], MachineOfWarEventMapNodeStateCalculator.GetBattleNodesWithHighestDepthWhichIncludesABattle(map));

        State[] GetStates(params int[] completed) =>
            [.. Enumerable.Range(0, 6).Select(node => MachineOfWarEventMapNodeStateCalculator.CalculateNodeState(map, node, completed.Contains))];
    }

    [Fact]
    public void ARunKeepsWoundsAndStarsAndEndsWithItsLastBattle()
    {
        Choose(map: false);
        // Starting the run makes one stamina call, with the amount 1. The visual id is the
        // machine's look joined with the suffix of the tier.
        Assert.Equal((1, 15, "look_gold"), ((int)_stamina.Calls.Single().Arguments[0]!, MachinesOfWarEventProgression.BATTLES_PER_TIER, _mow.GetVisualId(0)));
        Fight(0, BattleOutcome.Fail, 0, [4, 0], [0, 3]);
        // A lost battle doesn't lead on, and b drops out of the lineup with 0 health. The two
        // heroes still standing, a and c, are too few to continue; the next fight reports b with 1
        // health, and the run is active again.
        Assert.Equal((0, "a"), (_mow.GetCurrentBattleIndex(0), _mow.GetLineup().Single()));
        Assert.Equal(["x 9/0", "y 5/3"], _module.currentRun!.levels![0].enemies!.Select(enemy => $"{enemy.unitId} {enemy.startHP}/{enemy.remainingHP}"));
        Assert.Equal(RunStatus.NotEnoughUnitsLeft, _mow.IsRunOver());

        // Wins the same battle with 2, 3 and 1 stars. Tables of stars are rolled for newly earned
        // stars alone: s1 and s2 first, then s3, then none, while base is rolled every time, also
        // for the defeat before.
        Fight(0, BattleOutcome.Win, 2, [4, 1], [0, 0]);
        Fight(0, BattleOutcome.Win, 3, [4, 1], [0, 0]);
        Fight(0, BattleOutcome.Win, 1, [4, 1], [0, 0]);
        Assert.Equal(["base", "base s1 s2", "base s3", "base"], _rolled);
        Assert.NotEqual(true, _module.currentRun.levels[0].level!.lightningVictory);
        // The best result is kept, so the last win with 1 star leaves 3. The maximum of 6 is two
        // battles with three stars each.
        Assert.Equal((RunStatus.RunActive, (3, 6), 3), (_mow.IsRunOver(), _mow.GetStarProgress(0), _module.GetProgressForChosenUnit()!.tiers![0].levels![0].stars));
        // Whoever has any health left goes on.
        Assert.Equal((1, "a b"), (_mow.GetCurrentBattleIndex(0), string.Join(' ', _mow.GetLineup())));

        // Without a ticket the raid is refused before the server hears of it, which is why a
        // single raid is counted below. The raid that succeeds takes one of the two tickets.
        int tickets = _purse["raidTicket"];
        _purse["raidTicket"] = 0;
        Assert.Null(_mow.RaidLocation(0, 1));
        _purse["raidTicket"] = tickets;
        Assert.NotNull(_mow.RaidLocation(0, 1));
        Assert.Equal(1, Count(nameof(IGameEventService.RaidMachinesOfWarEventLocation)));
        // A raid rolls the base table without any stars and reports to quests and battle pass
        // through calls of its own, not through those for a battle.
        Assert.Equal(("base", nameof(IBattlePassProgression.AddScorePointsForRaid), nameof(IQuestEventHandler.LocationRaided)), (_rolled[^1], _pass.Calls[^1].Operation, _handler.Calls[^1].Operation));
        Assert.Equal((1, 0, RunStatus.BattlesCompleted), (_purse["raidTicket"], _module.currentRun.levels[1].enemies![0].remainingHP, _mow.IsRunOver()));
        int saves = _saves.Calls.Count;
        _mow.EndRun();
        _mow.EndRun();
        // The second EndRun neither saves nor calls the server. Both battles of tier 0 are done,
        // so the highest reached tier moves on to 1.
        Assert.Equal((1, 1, 1, RunStatus.Unknown), (_saves.Calls.Count - saves, _mow.GetHighestReachedTierForChosenUnit(), Count(nameof(IGameEventService.EndMowEventRun)), _mow.IsRunOver()));
        // Lineup and stars outlive the run.
        Assert.Equal(("a b", (3, 6)), (string.Join(' ', _mow.GetLineup()), _mow.GetStarProgress(0)));
    }

    [Fact]
    public void WhoLeavesBeforeTheBattleGetsNothingAndLosesNothing()
    {
        Choose(map: false);
        // Fight reports both heroes with 0 health here, yet the units must keep their 10: the
        // state at the end of a surrendered battle is thrown away.
        Assert.Empty(Fight(0, BattleOutcome.Retreat, 0, [0, 0], [0, 0], surrendered: true).Rewards);
        Assert.Equal(nameof(IBattleReconciliationProgression.AbortCurrentBattle), _reconciliation.Calls.Last().Operation);
        Assert.Equal((0, 0, 0), (_rolled.Count, _quests.Calls.Count, Count(nameof(IGameEventService.EndMachinesOfWarEventLocation))));
        Assert.All(_units.units, unit => Assert.Equal(10, unit.remainingHp));

        // Without the surrender flag a retreat is a finished battle. The server hears of it once,
        // but nothing is rolled, as the enemies still have their full 9 and 5 health.
        Fight(0, BattleOutcome.Retreat, 0, [0, 0], [9, 5]);
        Assert.Equal((0, 1), (_rolled.Count, Count(nameof(IGameEventService.EndMachinesOfWarEventLocation))));
    }

    [Fact]
    public void ChestsOpenOnceARun()
    {
        Choose(map: false);
        // In the flat layout the argument is a battle index. Index 0 is b0, which isn't among
        // tierChestBattleIds, so the claim fails with a log line.
        Assert.Null(_mow.ClaimTieredChest(0));
        Assert.Contains("Failed to find chest index for battleIndex: 0", _log.Lines.Single());
        Assert.NotNull(_mow.ClaimTieredChest(1));
        Assert.Null(_mow.ClaimTieredChest(1));
        Assert.Equal((1, true), (Count(nameof(IGameEventService.ClaimMachineOfWarEventTieredChest)), _mow.GetBattleChests(0)[1].Collected));
        _mow.EndRun();
        Assert.Null(_mow.ClaimTieredChest(1));
    }

    [Fact]
    public void EnhancementsAreClaimedAlongTheWayAndEndWithTheRun()
    {
        Choose(map: true);
        // Progress on the map is keyed by node index, hence 0 and 6.
        Assert.Equal([0, 6], _module.GetProgressForChosenUnit()!.tiers![0].levelsV2!.Keys);
        Assert.Equal([1, 2], _mow.GetNodesUnlockedBy(0));
        // Node 2 is still closed before battle 0 is won, so this claim must have no effect at all.
        _mow.ApplyGenericEnhancement([], 0, 2);
        Assert.Empty(_mow.GetActiveEnhancements());
        Assert.Equal(State.NotReached, _mow.GetEnhancementState(0, 2).MapNodeState);
        Fight(0, BattleOutcome.Win, 1, [4, 0], [0, 0]);
        // The second tap finds the node already claimed. Taking 2 also shuts its rival 1, so the
        // heal that follows returns nobody.
        for (int tap = 0; tap < 2; tap++) _mow.ApplyGenericEnhancement([], 0, 2);
        Assert.Empty(_mow.ApplyHealEnhancement(["a"], 0, 1));
        _mow.ApplyGenericEnhancement([], 0, 3);
        _mow.ApplyGenericEnhancement(["a", "b"], 0, 4);
        // Three claims reach the server, for the nodes 2, 3 and 4. The stackable enhancement was
        // taken at 2 and 3, which gives 2. The one bound to heroes yields 0 with false and 2 with
        // true, after one claim for two heroes.
        Assert.Equal((3, 2, 0, 2), (
            Count(nameof(IGameEventService.ClaimMachineOfWarEnhancement)), _mow.GetEnhancementStack(MachineOfWarEventEnhancementType.HitBoost, false),
            _mow.GetEnhancementStack(MachineOfWarEventEnhancementType.LifeSteal, false), _mow.GetEnhancementStack(MachineOfWarEventEnhancementType.LifeSteal, true)));
        Assert.Equal(["a", "b"], _mow.GetActiveEnhancements()["one"].Units!);
        // Battles ask for them elsewhere.
        Assert.Equal(3, _modifiers.Calls.Count(call => call.Operation == nameof(IModifierProgression.OnModifiersChanged)));
        // What the run has gathered must survive being saved and loaded.
        Assert.Equal(GetSaved(_event), GetSaved(SavedDataJson.Deserialize<LiveEventProgressionData>(SavedDataJson.Serialize(_event))!));

        Assert.Equal((State.Available, false), (_mow.GetFinalBattleChestV2(0)!.MapNodeState, _mow.GetFinalBattleChestV2(0)!.BattleChest.Collected));
        // Here the argument is the node index of the chest, not a battle index as in
        // ClaimTieredChest.
        Assert.NotNull(_mow.ClaimTieredChestV2(5));
        Assert.Null(_mow.ClaimTieredChestV2(5));
        // The search for the next battle skips enhancements and the chest and lands on node 6.
        // That node has depth 6, and leaving out the one chest before it makes 5.
        Assert.Equal((6, 5), (_mow.GetNextBattleConfigV2(0, 0)!.NodeIndex, _mow.GetMaxNodeDepth(0, excludeChests: true)));
        Fight(6, BattleOutcome.Win, 1, [4, 0], [0, 0]);
        Assert.Equal((RunStatus.BattlesCompleted, true), (_mow.IsRunOver(), _mow.GetCompletedTiers(Machine)[0]));
        _mow.EndRun();
        Assert.Empty(_event.GetComponent<ModifierEventModuleData>()!.modifiers!);
        // Ending the run removes the modifiers and announces that as well, as the fourth change
        // after the three claims.
        Assert.Equal(4, _modifiers.Calls.Count(call => call.Operation == nameof(IModifierProgression.OnModifiersChanged)));

        static string GetSaved(LiveEventProgressionData liveEvent)
        {
            MachinesOfWarEventModuleData module = liveEvent.GetComponent<MachinesOfWarEventModuleData>()!;
            return string.Join(' ', [
                .. liveEvent.GetComponent<ModifierEventModuleData>()!.modifiers!, .. module.battleConfigForSelectedMowV2![0].mapNodes!, .. module.currentRun!.claimedNodesIndices!,
                module.eventProgress![0].tiers![0].levelsV2![0].stars,
            ]);
        }
    }

    /// <summary>Else the next run would be over at its start.</summary>
    [Fact]
    public void AChestOfAnEarlierRunIsPassedOnlyOnTheWay()
    {
        Choose(map: true);
        // Node 5 counts as claimed from an earlier run. It must not open battle 6 until the way
        // has led past the enhancements; from then on it is passed as completed, but can't be
        // claimed again.
        _module.currentRun!.claimedTieredRewards = [5];
        Assert.Equal((State.NotReached, State.NotReached), (_mow.GetNodeState(5), _mow.GetNodeState(6)));
        Fight(0, BattleOutcome.Win, 1, [4, 0], [0, 0]);
        foreach (int gift in new[] { 2, 3, 4 }) _mow.ApplyGenericEnhancement(["a"], 0, gift);
        Assert.Equal((State.Completed, State.Available), (_mow.GetNodeState(5), _mow.GetNodeState(6)));
        Assert.Null(_mow.ClaimTieredChestV2(5));
    }

    [Fact]
    public void HealingRestoresThoseWhoArePicked()
    {
        Choose(map: true);
        Fight(0, BattleOutcome.Win, 1, [4, 0], [0, 0]);
        UnitModelWithHealth healed = Assert.Single(_mow.ApplyHealEnhancement(["b"], 0, 1));
        Assert.Equal(("b", 10, State.Discarded), (healed.UnitModel.Id, healed.RemainingHealth, _mow.GetNodeState(2)));
        // Hero a wasn't picked and keeps its wounds, b is back at its maximum, and c never fought.
        Assert.Equal([4, 10, 10], _units.units.Select(unit => unit.remainingHp));
        // One battle of two does not lead on.
        Assert.False(_mow.GetCompletedTiers(Machine)[0]);
        _mow.EndRun();
        Assert.Equal(0, _mow.GetHighestReachedTierForChosenUnit());
        UnitModelWithHealth strong = new(healed.UnitModel, 10, 10, power: 30, isNpc: false);
        // The power of a lineup is a plain sum: 30 + 30 = 60, and 90 with the machine. No heroes
        // and no machine give 0 and no exception.
        Assert.Equal((60, 90, 0), (PowerOf(null, strong, strong), PowerOf(strong, strong, strong), PowerOf(null)));

        static int PowerOf(UnitModelWithHealth? machine, params List<UnitModelWithHealth> units) => (units, machine).GetLineupPower();
    }

    [Fact]
    public void TheBonusCountsForTheChosenMachineUntilTheEventEnds()
    {
        Choose(map: false);
        // Of these rewards the unknown one with 4 carries the bonus. It counts as one payout and
        // applies to loot from this event, while the Base source gets 0.
        _loot.AddRange([Reward.ForResource(ResourceCategory.Shards, Machine, 1), Reward.ForResource(ResourceCategory.Shards, Machine, 1), Reward.ForUnknown("mowEcBonus", 4)]);
        Fight(0, BattleOutcome.Win, 1, [4, 4], [0, 0]);
        Assert.Equal((1, 4, 0), (_mow.GetNumBonusPayouts(), GetBonus(LootSource.MachinesOfWar), GetBonus(LootSource.Base)));
        // Half a day past the end the event is still visible, but its bonus is gone.
        _now = _start.AddDays(10.5);
        Assert.Equal((0, RunStatus.EventIsOver), (GetBonus(LootSource.MachinesOfWar), _mow.IsRunOver()));

        int GetBonus(LootSource source) => _mow.GetResourceBonusAmount(ResourceType.unknown, Machine, source);
    }

    [Fact]
    public void WhoeverAsksTheServerAlwaysGetsAnAnswer()
    {
        // Two ways to fail: first the server answers with errors, then, on day 20, the event is
        // long past. All four requests must still call back, or a caller would wait forever.
        _mow.SelectUnit(Machine, _results.Add);
        _mow.StartRun(0, _results.Add);
        _now = _start.AddDays(20);
        _mow.SelectUnit(Machine, _results.Add);
        _mow.StartRun(0, _results.Add);
        Assert.Equal(Enumerable.Repeat(MowEventActionResult.Failure, 4), _results);
        Assert.Null(_mow.GetCurrentTier());
    }
}
