/*
 * Drives UnitProgression through the life of a player's units: unlocking, experience, upgrades,
 * abilities, steps, items, resets, and what other game modes see of them. The constructor wires it
 * to recording fakes, a small configuration and a dictionary of owned resources. A test changes
 * these, calls an operation, and checks the saved unit, what was spent, and which calls reached
 * the server, the quests and the player's power. StatsFormula and UnitProgression share the
 * configuration objects, so a test may edit them after construction. xUnit makes a new instance
 * for each case, which keeps such edits apart.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class UnitProgressionTests
{
    /// <summary>
    /// The fakes record each call in Calls. An operation that no test has set up with On answers
    /// with a default, so a check such as CanAfford says no until it is told otherwise.
    /// </summary>
    private readonly Fake<IResourceProgression> _resources = Fake<IResourceProgression>.New();
    private readonly Fake<IUpgradeProgression> _upgrades = Fake<IUpgradeProgression>.New();
    private readonly Fake<IConsumableProgression> _books = Fake<IConsumableProgression>.New();
    private readonly Fake<IItemProgression> _items = Fake<IItemProgression>.New();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly Fake<IPlayerProgression> _player = Fake<IPlayerProgression>.New();
    private readonly Fake<IHeroReleaseEventProgression> _heroRelease = Fake<IHeroReleaseEventProgression>.New();
    private readonly Fake<IQuestProgression> _ownQuests = Fake<IQuestProgression>.New();
    private readonly Fake<ILegendaryEventProgression> _legend = Fake<ILegendaryEventProgression>.New();
    private readonly UnitProgressionData _saved = new();
    /// <summary>
    /// Heroes have two steps: step 0 allows rank 1, step 1 allows rank 2 and is Rare. The
    /// experience thresholds are totals, so 100, 300 and 600 open levels 2, 3 and 4. The hero's
    /// first rank has six upgrades of 1 health each, and the last of its slots asks for level 3.
    /// Several tests rest on these numbers, so a change here moves their expected values.
    /// </summary>
    private readonly GameConfigDto _config = new()
    {
        upgrades = new() { ["hp"] = new() { statType = UnitStats.HealthStat } },
        units = new()
        {
            lineup = new()
            {
                ["hero"] = new()
                {
                    FactionId = "f", GrandAllianceId = "Chaos", traits = [UnitTrait.Hero], activeAbilities = ["FirstAidHeal"], passiveAbilities = ["p"], stats = new() { Health = 100 },
                    upgrades = [["hp", "hp", "hp", "hp", "hp", "hp"], []], upgradesStatIncrease = [[1, 1, 1, 1, 1, 1]], itemSlots = [default, default, default],
                    releaseStatus = "1000",
                },
                ["machine"] = new() { FactionId = "f", traits = [UnitTrait.MachineOfWar], stats = new(), upgrades = [] },
            },
            npc = new()
            {
                ["npc"] = new()
                {
                    FactionId = "f", traits = [], activeAbilities = ["p"], loot = [["a"], ["b"]],
                    stats = [new() { Health = 1, AbilityLevel = new(1) }, new() { Health = 2, AbilityLevel = new(2), ProgressionIndex = 1 }],
                },
            },
            summons = new() { ["summon"] = new() { FactionId = "f", traits = [], Movement = 3 } },
            factions = new() { ["f"] = new() { traits = [UnitTrait.Chaos], unlockTimestamp = 2000 } },
            xpLevels = [100, 300, 600],
            upgradeSlots = new() { xpLevelRequirements = [[new(1), new(1), new(1), new(1), new(1), new(3)]] },
            abilityUpgradeCosts = [new() { ["gold"] = 500, ["abilityTokenCommon"] = 1 }, new() { ["gold"] = 500 }, []],
            abilityUpgradeCostsMoW = [],
            abilities = new() { ["p"] = new() { variables = new() { ["hpPct"] = ["1", "2", "3", "4", "5"] } } },
            heroProgressionSteps =
            [
                new() { stars = 1, maxRank = 1, maxXpLevel = new(4), UnitStatMultiplierPct = 100, AbilityStatMultiplierPct = 100, abilityPowerMultiplier = 1 },
                new() { stars = 2, maxRank = 2, maxXpLevel = new(4), rarity = UnitRarity.Rare, UnitStatMultiplierPct = 200, AbilityStatMultiplierPct = 150, abilityPowerMultiplier = 2,
                    costs = new() { ["shards"] = 10, ["gold"] = 5 } },
            ],
            heroProgressionStepsMoW = [new() { maxXpLevel = new(1), UnitStatMultiplierPct = 100 }],
            heroConversion = new() { [UnitRarity.Common] = new() { ["shards"] = 10 }, [UnitRarity.Rare] = new() { ["shards"] = 50 } },
            heroConversionMoW = new() { [UnitRarity.Common] = [] },
            abilityPowerCurve = new() { active = [10, 20], passive = [10, 20, 30, 40] }, traitPowerModifiers = [], abilityPowerModifiers = [], damageProfiles = [],
        },
        globalValues = new()
        {
            supportedUnits = ["hero", "machine"], passiveAbilityUnlockProgressionRequirement = 1, firstAidRecovery = 33,
            battleDifficultyFactors = new() { ["Easy"] = 80, ["Normal"] = 100, ["Hard"] = 120 },
        },
    };
    private readonly UnitProgression _units;
    /// <summary>
    /// Amounts by the text that Key builds. A missing entry counts as 0 when it is checked but
    /// throws when it is reduced, so paying for something without owning any of it fails the test.
    /// </summary>
    private readonly Dictionary<string, int> _owned = [];

    public UnitProgressionTests()
    {
        // Both operations have overloads, and the fake sees only an array of arguments, so the
        // shape of the array tells them apart. A check gets a list of costs or one category, id
        // and amount; a payment gets those three or a ResourceType with an amount, which is booked
        // as Global.
        _resources.On(nameof(IResourceProgression.HasResourceAmount), arguments => arguments[0] is List<ResourceAmount> all
            ? all.TrueForAll(cost => _owned.GetValueOrDefault(Key(cost.Category, cost.Id)) >= cost.Amount)
            : _owned.GetValueOrDefault(Key((ResourceCategory)arguments[0]!, (string)arguments[1]!)) >= (int)arguments[2]!)
            .On(nameof(IResourceProgression.ReduceResourceLocally), arguments => arguments is [ResourceType type, int amount]
                ? _owned[Key(ResourceCategory.Global, type.ToConfigString())] -= amount
                : _owned[Key((ResourceCategory)arguments[0]!, (string)arguments[1]!)] -= (int)arguments[2]!);
        // The server's clock stands at 1500. The hero's release at 1000 has passed, while the
        // unlocking of his faction at 2000 is still ahead.
        var time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTime), _ => new Timestamp<Milliseconds, Server>(1500));
        StatsFormula stats = new(_config, new ItemStatsFormula(_config));
        _units = new(
            _saved,
            TestFeatures.With(
                _upgrades.Object, _resources.Object, _items.Object,
                _books.Object, _heroRelease.Object, _legend.Object, _player.Object, _ownQuests.Object),
            _config.units, new Dictionary<string, GuildBossUnitsGlobalConfig>(), [], _config.globalValues,
            MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object, Logger = new NullLogger(), Time = time.Object }, stats, new BremPowerFormula(_config.units));
    }

    private static string Key(ResourceCategory category, string? id) => $"{category} {id}";
    /// <summary>
    /// Counts how often the player's power was refreshed. Tests compare it with the number of
    /// server events, since an operation that is reported has to refresh the power as well.
    /// </summary>
    private int PowerUpdates => _player.Calls.Count(call => call.Operation == nameof(IPlayerProgression.UpdatePowerLevelLocally));

    /// <summary>
    /// Puts the unit straight into the saved data, past costs, events and quests, so that the
    /// counts of calls still begin at zero when the test starts to act.
    /// </summary>
    private IUnitProgressData Own(string id, int index = 0)
    {
        IUnitProgressData unit = _saved.AddUnit(id);
        unit.Initialize(index, 0, 1);
        return unit;
    }

    /// <summary>
    /// A total of 350 passes 100 and 300, so the hero is at level 3 with 50 of the 300 that lead on
    /// to 600. Step 0 ends at level 4, hence 250 are left.
    /// </summary>
    [Fact]
    public void ExperienceEndsAtTheLevelOfTheStep()
    {
        IUnitProgressData hero = Own("hero");
        UnitXp first = _units.GetXpForUnit("hero");
        _units.GrantXpLocally("hero", 350);
        Assert.Equal((350, 3), (hero.xp, hero.xpLevel.GetValue()));
        UnitXp xp = _units.GetXpForUnit("hero");
        Assert.Equal((50, 300, 250, true), (xp.CurrentXp, xp.MaxXpForLevel, xp.RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity, xp.HasNextLevel));
        // What is told before it is granted comes out the same.
        Assert.Equivalent(xp, first.After(350), strict: true);
        // A book that teaches nothing is kept.
        _books.On(nameof(IConsumableProgression.GetAmountOfBook), _ => 1).On(nameof(IConsumableProgression.CanAfford), _ => true);
        Assert.Equal(OperationRequirements.Ready, _units.CanXpBookBeConsumed("hero", "book"));
        // 350 + 1000 is cut to 600, the total for level 4, where the step ends. No level follows,
        // so MaxXpForLevel is 0, and the next book is refused although the player has it and can
        // afford it.
        _units.GrantXpLocally("hero", 1000);
        Assert.Equal(OperationRequirements.MissingExtraRequirements, _units.CanXpBookBeConsumed("hero", "book"));
        Assert.Equal((600, 4, 0), (hero.xp, hero.xpLevel.GetValue(), _units.GetXpForUnit("hero").MaxXpForLevel));
        Assert.Equivalent(_units.GetXpForUnit("hero"), xp.After(1000), strict: true);
    }

    [Fact]
    public void ABookIsPaidForAndReadOnce()
    {
        IUnitProgressData hero = Own("hero");
        // The fake sets the worth of the book at 120 experience and its price at 30, which leaves
        // 20 of the 50 gold. Single further down also fails if the book is taken or reported
        // twice.
        _books.On(nameof(IConsumableProgression.GetAmountOfBook), _ => 1).On(nameof(IConsumableProgression.CanAfford), _ => true)
            .On(nameof(IConsumableProgression.GetXpIncreaseFromBook), _ => 120).On(nameof(IConsumableProgression.GetCostOfBook), _ => 30);
        _owned[Key(ResourceCategory.Global, "gold")] = 50;
        _units.ConsumeXpBook("hero", "book");
        Assert.Equal((120, 20), (hero.xp, _owned[Key(ResourceCategory.Global, "gold")]));
        Assert.Equal(["book"], _books.Calls.Single(call => call.Operation == nameof(IConsumableProgression.ConsumeXpBookLocally)).Arguments);
        Assert.Equal(["hero", "book"], _events.Calls.Single(call => call.Operation == nameof(IGameEventService.ConsumeXpBook)).Arguments[..2]);
    }

    /// <summary>
    /// The threshold of level 2 rises from 100 to 150 while the hero is at that level. The
    /// migration lifts his experience to 150 and does not take the level away. Later the table ends
    /// long before his level 4; with no threshold left to compare with, his 600 must stay and
    /// nothing may throw.
    /// </summary>
    [Fact]
    public void DearerLevelsAreMadeUpFor()
    {
        IUnitProgressData hero = Own("hero");
        _units.GrantXpLocally("hero", 100);
        _config.units.xpLevels = [150, 300, 600];
        _units.RunMigrations();
        Assert.Equal((150, 2), (hero.xp, hero.xpLevel.GetValue()));
        _units.GrantXpLocally("hero", 450);
        _config.units.xpLevels = [150];
        _units.RunMigrations();
        Assert.Equal(600, hero.xp);
    }

    [Fact]
    public void WhatCannotBePaidIsNotDone()
    {
        IUnitProgressData hero = Own("hero");
        // The passive ability opens at step 1. At step 0 it is still locked, and that is answered
        // with Used.
        Assert.Equal(OperationRequirements.Used, _units.CanAbilityBeUpgraded("hero", isPrimary: false));
        _books.On(nameof(IConsumableProgression.GetAmountOfBook), _ => 1);
        // The player has a book, but CanAfford is not set up and says no. This call and the five
        // after it have to return quietly, without an event for the server and without a change to
        // the hero.
        _units.ConsumeXpBook("hero", "book");
        _units.ApplyUpgrade("hero", 0);
        _units.UpgradeAbility("hero", isPrimary: false);
        _units.AscentOrEvolveOrUnlockUnit("hero");
        _units.AscentOrEvolveOrUnlockUnit("machine");
        _units.ResetUnit("hero", null, null);
        Assert.Empty(_events.Calls);
        Assert.Equal((0, 0, 0), (hero.xp, hero.upgrades.Count, hero.progressionIndex));

        // With a token the same reset goes through. It spends that one token, gives back the item,
        // and sets the level and the first ability to 1, not to 0.
        _owned[Key(ResourceCategory.Global, "unitResetToken")] = 1;
        hero.EquipItem(ItemSlot.Slot1, new(new(7)));
        _units.ResetUnit("hero", null, null);
        Assert.Equal([ResourceType.unitResetToken, 1], _resources.Calls.Single(call => call.Operation == nameof(IResourceProgression.ReduceResourceLocally)).Arguments);
        // What the hero wore is the player's again.
        Assert.Equal([new ItemInstanceId(new(7))], _items.Calls.Single(call => call.Operation == nameof(IItemProgression.CreateInventoryItem)).Arguments[..1]);
        Assert.Empty(hero.items);
        Assert.Equal((1, 1), (hero.xpLevel.GetValue(), hero.primaryAbility.GetValue()));
    }

    /// <summary>
    /// An ability may not rise above the hero's level, so at level 1 this is told before any cost.
    /// Among the costs a missing token goes first, as MissingDependencies, even if the gold is
    /// short too; MissingResources means that only the gold is missing.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 0, OperationRequirements.MissingExtraRequirements)]
    [InlineData(2, 0, 0, OperationRequirements.MissingDependencies)]
    [InlineData(2, 0, 1, OperationRequirements.MissingResources)]
    [InlineData(2, 500, 0, OperationRequirements.MissingDependencies)]
    [InlineData(2, 500, 1, OperationRequirements.Ready)]
    public void AnAbilityNeedsALevelAndItsCosts(int xpLevel, int gold, int tokens, OperationRequirements answer)
    {
        // Step 1 is needed here, since below it the passive ability is locked and the answer would
        // be Used in each row.
        IUnitProgressData hero = Own("hero", 1);
        if (xpLevel > 1) _units.GrantXpLocally("hero", 100);
        _owned[Key(ResourceCategory.Global, "gold")] = gold;
        // Tokens are booked under the hero's grand alliance and not under his id or faction, so
        // the key is "Chaos".
        _owned[Key(ResourceCategory.abilityTokenCommon, "Chaos")] = tokens;
        Assert.Equal(answer, _units.CanAbilityBeUpgraded("hero", isPrimary: false));
        _units.UpgradeAbility("hero", isPrimary: false);
        // Gold was entered before the tokens, so First reads the gold and Last the tokens. Ready
        // must take the whole price of 500 and 1, while any other answer must take nothing, not
        // even the part that the player could pay.
        Assert.Equal(answer == OperationRequirements.Ready ? (2, 0, 0) : (1, gold, tokens), (hero.secondaryAbility.GetValue(), _owned.Values.First(), _owned.Values.Last()));
        int times = answer == OperationRequirements.Ready ? 1 : 0;
        Assert.Equal((times, times, times), (_quests.Calls.Count(call => call.Operation == nameof(IQuestEventHandler.UpgradedAnAbility)), _events.Calls.Count, PowerUpdates));
    }

    [Fact]
    public void AHeroIsUnlockedPromotedAndEvolved()
    {
        List<string> added = [], evolved = [];
        _units.OnNewUnitAdded += added.Add;
        _units.OnUnitEvolved += evolved.Add;
        // Unlocking takes the 10 shards of the Common row in heroConversion, and the player has
        // none yet. An amount that is passed along counts as if it were owned already, so the next
        // call says yes while _owned is still empty.
        Assert.False(_units.IsPendingUnlock("hero"));
        Assert.True(_units.IsPendingUnlock("hero", null, new(ResourceCategory.Shards, "hero", 10)));
        _owned[Key(ResourceCategory.Shards, "hero")] = 10;
        Assert.True(_units.IsPendingUnlock("hero", ResourceCategory.PendingHeroUnlocks));
        _config.units.lineup["hero"].unlockQuestIds = [new("first steps")];
        _units.UnlockAllPendingUnits();
        IUnitProgressData hero = _saved.GetUnit("hero");
        // The first ability starts at level 1. The second starts at 0, which stands for locked,
        // because it opens at step 1.
        Assert.Equal((1, 0), (hero.primaryAbility.GetValue(), hero.secondaryAbility.GetValue()));
        Assert.Equal([0], _owned.Values);

        _upgrades.On(nameof(IUpgradeProgression.HasUpgrade), _ => true).On(nameof(IUpgradeProgression.CanConsumeUpgrade), _ => true);
        // Slot 5 asks for level 3. The 300 experience granted next bring the hero just there.
        Assert.Equal(OperationRequirements.MissingExtraRequirements, _units.CanUpgradeBeApplied("hero", 5));
        _units.GrantXpLocally("hero", 300);
        // ApplyUpgrade returns what the statistics gained: 1 the first time, and 0 for a slot that
        // is already filled. The repeated call must not use up an upgrade either, which is why six
        // are counted below and not seven.
        Assert.Equal(1, _units.ApplyUpgrade("hero", 0).Health);
        Assert.Equal(0, _units.ApplyUpgrade("hero", 0).Health);
        for (int i = 1; i < 6; i++) _units.ApplyUpgrade("hero", i);
        // Promotion raises the rank to 1 and empties the slots for the next rank. That is the
        // highest rank of step 0, and the second call must change nothing.
        for (int i = 0; i < 2; i++) _units.PromoteUnit("hero");
        Assert.Equal((1, 0), (hero.rank, hero.upgrades.Count));
        Assert.Equal(6, _upgrades.Calls.Count(call => call.Operation == nameof(IUpgradeProgression.ConsumeUpgradeLocally)));

        (_owned[Key(ResourceCategory.Shards, "hero")], _owned[Key(ResourceCategory.Global, "gold")]) = (10, 5);
        // The method that unlocks a unit also takes an owned one to its next step. Step 1 costs 10
        // shards and 5 gold, makes the hero Rare, and opens his second ability at level 1.
        _units.AscentOrEvolveOrUnlockUnit("hero");
        Assert.Equal((1, 1, UnitRarity.Rare), (hero.progressionIndex, hero.secondaryAbility.GetValue(), _units.GetRarity("hero")));
        Assert.Equal([0, 0], _owned.Values);
        // With a single value left in its table the ability has no level to rise to. That is
        // answered with Used, the same as for a locked ability.
        _config.units.abilities["p"].variables!["hpPct"] = ["1"];
        Assert.Equal(OperationRequirements.Used, _units.CanAbilityBeUpgraded("hero", isPrimary: false));
        // There is no step after the last one.
        (_owned[Key(ResourceCategory.Shards, "hero")], _owned[Key(ResourceCategory.Global, "gold")]) = (10, 5);
        _units.AscentOrEvolveOrUnlockUnit("hero");
        Assert.Equal((1, 10), (hero.progressionIndex, _owned[Key(ResourceCategory.Shards, "hero")]));
        Assert.Equal(["hero", "hero"], added.Concat(evolved));
        // A hero brings quests of his own once.
        Assert.Equal(new QuestName("first steps"), _ownQuests.Calls.Single(call => call.Operation == nameof(IQuestProgression.AddQuest)).Arguments[0]);
        // Unlocking is reported to the server as EvolveUnit too. The experience granted above
        // appears only among the quests: it sends no event and refreshes no power, so the two
        // counts stay equal.
        Assert.Equal(["EvolveUnit", .. Enumerable.Repeat("ApplyUpgrade", 6), "PromoteUnit", "EvolveUnit"], _events.Calls.Select(call => call.Operation));
        Assert.Equal(_events.Calls.Count, PowerUpdates);
        Assert.Equal(
            ["HeroUnlocked", "HeroXpLevelChanged", .. Enumerable.Repeat("AppliedAnUpgrade", 6), "HeroRankChanged", "HeroProgressionIndexChanged"], _quests.Calls.Select(call => call.Operation));
        // The six upgrades of the completed rank belong to the base that step 1 multiplies: (100 +
        // 6) * 200 / 100 = 212. An unknown id gives a health of 0 and no exception.
        Assert.Equal((106 * 2, 0), (_units.GetStats("hero").Health, _units.GetStats("nobody").Health));
    }

    /// <summary>A token is of no use yet where the hero's level holds the ability back.</summary>
    [Theory]
    [InlineData(ResourceCategory.abilityTokenCommon, "Chaos", 1, 0, 1, 0)]
    [InlineData(ResourceCategory.abilityTokenCommon, "Chaos", 1, 100, 1, 1)]
    [InlineData(ResourceCategory.abilityTokenCommon, "Order", 1, 100, 0, 0)]
    [InlineData(ResourceCategory.Shards, "hero", 0, 0, 1, 1)]
    [InlineData(ResourceCategory.Shards, "hero", 1, 0, 0, 0)] // as many stars as there are
    [InlineData(ResourceCategory.Global, "gold", 0, 0, 0, 0)]
    public void ResourcesKnowWhoNeedsThem(ResourceCategory category, string id, int index, int xp, int needing, int ableToUseIt)
    {
        // The player owns no resources in these rows, yet some units count as able. The stricter
        // question is about level and step, not about whether the price can be paid. Tokens count
        // for units of their own alliance only.
        Own("hero", index);
        _units.GrantXpLocally("hero", xp);
        Assert.Equal((needing, ableToUseIt), (Count(false), Count(true)));
        int Count(bool onlyIfAble) => _units.GetUnitsWhichNeedResource(category, id, onlyIfAble).Count;
    }

    [Fact]
    public void AnEventsHeroStartsAtItsRarity()
    {
        // The operation hands its result out through a parameter. The fake passes that as
        // arguments[0], and what is written there goes back to the caller.
        _heroRelease.On(nameof(IHeroReleaseEventProgression.GetVisibleLiveEventComponent), arguments =>
        {
            arguments[0] = new HeroReleaseEventModuleData { unlockableHero = new() { heroId = "hero", baseRarity = UnitRarity.Rare } };
            return true;
        });
        // The hero is not owned, so his rarity comes from the event and not from step 0. The first
        // step that is Rare has index 1, and that is the level he is shown at.
        Assert.Equal((UnitRarity.Rare, 1), (_units.GetRarity("hero"), _units.GetProgressionLevel("hero")));
    }

    [Fact]
    public void UnitsOfTheComputerGoByTheirLevel()
    {
        // An id may carry a level and an affinity after colons. Level 7 lies past the two that are
        // configured, so the last one counts for the statistics, the loot table and also the level
        // that is reported, 2.
        IUnitModel last = _units.GetUnitOfAnyKind("npc:7:Red");
        Assert.Equal(("npc", 2, 2, UnitAffinity.Red), (last.Id, last.GetStats().Health, last.GetLevel(), last.GetProperties().Affinity));
        Assert.Equal([UnitTrait.Chaos, UnitTrait.NPC], last.GetProperties().Traits);
        Assert.Equal("b", _units.GetNpcLoot("npc", (UnitLevel)7).Single().Table);
        // A level that is not a number falls back to the first one, with a health of 1, and does
        // not throw.
        Assert.Equal((1, 2), (_units.GetNpcUnit("npc:x").GetStats().Health, _units.GetAllNpcsAtLevel(9).Single().GetStats().Health));
        Assert.True(last.GetPower() > _units.GetNpcUnit("npc").GetPower());
        StatefulAbilityConfiguration ability = new(new AbilityState(1));
        // The statistics of a summoned unit come from two places: its movement of 3 from the
        // summons table, and its armor of 40 from a variable of the ability that calls it. The 40
        // has to arrive as FixedArmor and leave Armor at 0.
        ability.Add(AbilityConstantType.unitId, "summon");
        ability.Add(AbilityVariableType.summonArmor, [40]);
        var (stats, id) = _units.GetSummonStats(0, ability)!.Value;
        Assert.Equal(("summon", 40, 0, 3), (id, stats.FixedArmor, stats.Armor, stats.Movement));
        Assert.Null(_units.GetSummonStats(2, ability));
    }

    [Fact]
    public void AbilitiesWithoutConfigurationAreBuiltIn()
    {
        // FirstAidHeal is not in the table of abilities; its percentage is taken from
        // firstAidRecovery. After UpdateConfig the new 44 has to show, so an ability built from
        // the earlier values must not be kept.
        Assert.Equal(33, _units.GetAbilityConfig("FirstAidHeal")!.GetNumberConstant(AbilityConstantType.HealPercentage));
        _config.globalValues.firstAidRecovery = 44;
        _units.UpdateConfig(_config.units, _config.globalValues);
        Assert.Equal(44, _units.GetAbilityConfig("FirstAidHeal")!.GetNumberConstant(AbilityConstantType.HealPercentage));
        Assert.Null(_units.GetAbilityConfig("nothing"));
    }

    /// <summary>
    /// The index is the number of factors that the enemies' power, as a percentage of the player's,
    /// has reached. 90 passes only 80 and gives 1, while 120 reaches 80, 100 and 120 and gives 3;
    /// an equal value counts as reached.
    /// </summary>
    [Theory]
    [InlineData(50, 0)]
    [InlineData(90, 1)]
    [InlineData(120, 3)]
    public void ABattleIsAsHardAsItsPower(int enemies, int difficulty) => Assert.Equal(difficulty, _units.GetDifficultyIndexForPower(enemies, 100));

    [Fact]
    public void HeroesAndFactionsOpenInTime()
    {
        Assert.Equal((UnitLockedType.Locked, true, false), (_units.GetLockedType("hero"), _units.IsUnitReleasable("hero"), _units.IsFactionUnlocked("f")));
        // One millisecond after the clock is already the future, so the hero turns from Locked,
        // which is released but not owned, to ComingSoon.
        _config.units.lineup["hero"].releaseStatus = "1501";
        Assert.Equal((UnitLockedType.ComingSoon, false), (_units.GetLockedType("hero"), _units.IsUnitReleasable("hero")));
        Assert.Equal("", _units.GetLatestFaction());
        // The player's power is 0 here. The result has to be the hardest index, 3, and not a
        // failed division.
        Assert.Equal(3, _units.GetDifficultyIndexForPower(1, 0));
        // The table is out of order. 150 passes only 100, which gives bracket 1. The caller's list
        // must keep 300 in front, so it cannot be sorted in place.
        List<int> table = [300, 100, 200];
        Assert.Equal((1, 300), (_units.GetPowerBracket(150, table), table[0]));
    }

    [Fact]
    public void ACappedUnitStaysAtTheStep()
    {
        Own("hero", 1);
        // The saved hero stands at step 1, where his health would be 200. Seen through the cap he
        // has the stars and the multiplier of step 0, so it is 100, and the saved unit is not
        // changed for it.
        UnitModelCappedAtProgressionIndex capped = new(_units, _units.GetUnit("hero"), 0);
        Assert.Equal((true, 0, 1, 100), (capped.IsCapped, capped.GetCurrentProgressionLevel(), capped.GetCurrentStarLevel(), capped.GetStats().Health));
        // The override replaces the health that the formula gives and is not added to it. The
        // rarity follows the step passed in, 0, and not the saved step 1.
        UnitModelWithOverride preview = new(_units.GetUnit("hero"), 0, _units, statOverrides: [new(UnitStats.HealthStat, 5000)], isBorrowed: true);
        Assert.Equal((5000, true, UnitRarity.Common), (preview.GetStats().Health, ((IUnitModel)preview).IsBorrowed, preview.GetRarity()));
    }

    [Fact]
    public void UnitsOfOtherModesAreAsTheirSourceTells()
    {
        TestLog log = new();
        // The level is stated as 3 although 600 experience are enough for 4. PvpUnitModel has to
        // show the level that the record tells and not work it out again.
        Own("hero", 1).Initialize("hero", 1, null, 600, new(3), 1, new(2), new(2), null, new() { [ItemSlot.Slot1] = new(7) });
        IUnitModel[] units =
        [
            new HotseatUnitModel("hero", _units, UnitRarity.Rare), new ReplayUnitModel("hero", _units, 0, 0), new SummonUnitModel("summon", _units),
            new PvpUnitModel(_saved.GetUnit("hero"), [], _units, _items.Object, log),
            new CalculatedStatsUnitModel(new() { id = "hero", progressionIndex = 1, xpLevel = new(3) }, default, _units, isNpc: true),
        ];
        // The values are level, stars, ability multiplier, rarity and number of costs. Hotseat and
        // replay units have a multiplier of 250, although the steps are configured with 100 and
        // 150. The last model shows level 1 although its record says 3. An empty list of costs is
        // not the same as none: the first two models give an empty list, the others null.
        Assert.Equal(
            [(3, 2, 250, UnitRarity.Rare, 0), (1, 1, 250, UnitRarity.Common, 0), (1, 0, 100, null, null), (3, 2, 150, UnitRarity.Rare, null), (1, 2, 150, UnitRarity.Rare, null)],
            units.Select(unit => (
                unit.GetLevel(), unit.GetCurrentStarLevel(), unit.GetAbilityVariablesMultiplierPercentage(), unit.GetRarity(), unit.GetUnitProgressionChangeCosts()?.Count)));
        // An item of which the opponent's record tells nothing is left out.
        Assert.Equal((_units.GetStats("hero", 1, 1, [], []).Health, 1), (units[3].GetStats().Health, log.Lines.Count));
    }

    /// <summary>Events hold strong heroes back, and leave all others as they are.</summary>
    [Theory, InlineData(0, 0, 2, 2, 0), InlineData(1, 1, 4, 3, 1)]
    public void RankAndAbilitiesOfACappedUnitEndAtTheStep(int step, int rank, int level, int abilities, int upgrades)
    {
        (_config.units.heroProgressionSteps[0].maxRank, _config.units.heroProgressionSteps[0].maxXpLevel) = (0, new(2));
        (_config.units.lineup["hero"].upgrades[1], _config.units.lineup["hero"].activeAbilities, _config.units.abilities["a"]) = (["hp"], ["a"], new());
        // The hero is at step 1 with rank 1, level 4 and both abilities at 3, while step 0 has
        // just been narrowed to rank 0 and level 2. The abilities follow the capped level, so 3
        // becomes 2. A cap at step 1 allows all that he has and changes nothing.
        Own("hero").Initialize("hero", 1, null, 600, new(4), 1, new(3), new(3), null, null);
        UnitModelCappedAtProgressionIndex capped = new(_units, _units.GetUnit("hero"), step);
        // At the cap of step 0 no upgrades are listed, although six are configured for rank 0: the
        // hero is at the highest rank of that step, so there is nothing left to fill.
        Assert.Equal((rank, level, upgrades), (capped.GetRank(), capped.GetLevel(), capped.GetUpgrades().Count));
        Assert.Equal((abilities, abilities), (capped.GetPrimaryAbility().Level.GetValue(), capped.GetSecondaryAbility().Level.GetValue()));
        // What is shown is what fights.
        Assert.Equal((abilities, abilities), (capped.GetPrimaryAbilityConfig().AbilityState.Level.GetValue(), capped.GetSecondaryAbilityConfig().AbilityState.Level.GetValue()));
    }

    /// <summary>One that can be made is missing its parts, not money.</summary>
    [Theory]
    [InlineData(true, false, false, OperationRequirements.Ready)]
    [InlineData(false, true, true, OperationRequirements.Ready)]
    [InlineData(false, true, false, OperationRequirements.MissingDependencies)]
    [InlineData(true, true, false, OperationRequirements.Ready)]
    [InlineData(false, false, true, OperationRequirements.MissingObject)]
    public void AnUpgradeIsThereOrCanBeMade(bool isThere, bool isCraftable, bool hasParts, OperationRequirements answer)
    {
        Own("hero");
        // An upgrade that is owned is Ready whatever its parts are. Otherwise it has to be
        // craftable first: parts for something that cannot be made give MissingObject.
        // CanConsumeUpgrade says yes in each row, so money plays no role in the answers.
        _upgrades.On(nameof(IUpgradeProgression.HasUpgrade), _ => isThere).On(nameof(IUpgradeProgression.IsCraftable), _ => isCraftable)
            .On(nameof(IUpgradeProgression.HasAllCraftableIngredients), _ => hasParts).On(nameof(IUpgradeProgression.CanConsumeUpgrade), _ => true);
        Assert.Equal(answer, _units.CanUpgradeBeApplied("hero", 0));
    }

    [Fact]
    public void AnItemIsSwappedOnlyForAnother()
    {
        IUnitProgressData hero = Own("hero");
        hero.EquipItem(ItemSlot.Slot1, new(new(7)));
        // GetItem is not set up and finds nothing for the new item. The swap has to stop before
        // the worn item is taken off, or the hero would lose it and get nothing in return.
        _units.EquipItem("hero", ItemSlot.Slot1, new(new("i"), new(1)));
        Assert.True(hero.HasItemEquipped(new ItemInstanceId(new(7))));
        Assert.DoesNotContain(_items.Calls, call => call.Operation == nameof(IItemProgression.CreateInventoryItem));
    }

    /// <summary>
    /// Writes costs as text, so that a whole list with its order can be compared at once. Null and
    /// an empty list both give an empty text.
    /// </summary>
    private static string Show(IEnumerable<ResourceAmount>? costs) => string.Join(", ", (costs ?? []).Select(cost => $"{cost.Category} {cost.Id} {cost.Amount}"));

    /// <summary>While there is an event for a hero, its shards take the place of his own.</summary>
    [Theory]
    [InlineData("", "Shards hero 10, Global gold 5")]
    [InlineData("release", "Global hreShards 20")]
    [InlineData("legend", "Global legendaryEventShards 30")]
    public void TheEventOfAHeroDecidesWhatHeCosts(string running, string expected)
    {
        // Each event has its own price: the release event is paid by the general steps, the
        // legendary one by the steps listed for this hero alone. The plain costs of step 1 remain
        // beside them.
        _config.units.heroProgressionSteps[0].ascensionCosts = new() { ["hreShards"] = 4 };
        _config.units.heroProgressionSteps[1].ascensionCosts = new() { ["hreShards"] = 20 };
        _config.units.heroProgressionStepsPerUnit = new()
        {
            ["hero"] = [new() { ascensionCosts = new() { ["legendaryEventShards"] = 15 } }, new() { rarity = UnitRarity.Rare, ascensionCosts = new() { ["legendaryEventShards"] = 30 } }],
        };
        _heroRelease.On(nameof(IHeroReleaseEventProgression.IsUnlockableUnit), _ => running == "release").On(nameof(IHeroReleaseEventProgression.GetUnlockableUnitBaseRarity), _ => UnitRarity.Rare);
        _legend.On(nameof(ILegendaryEventProgression.IsUnlockableUnit), arguments => running == "legend" && arguments[0] is "hero");
        // Whoever is new there has to be paid for up to the rarity that he comes with.
        string unlock = string.Join(" | ", _units.GetUnitUnlockCosts("hero")!.Select(Show));
        // The release event brings the hero as Rare, so the prices of all steps up to there are
        // added: 4 + 20 = 24. When it is not running, this offer must not stand first.
        Assert.Equal(running == "release", unlock.StartsWith("Global hreShards 24 |"));
        // The parts between the bars are separate ways to get the hero, and one of them is enough.
        // These four are offered in each row, whether an event is running or not.
        Assert.Contains("Global legendaryEventShards 15 | LegendaryEventShardsInternal hero 15 | PendingHeroUnlocks hero 1 | Shards hero 10", unlock);
        Own("hero");
        // Once owned at step 0, the hero pays for step 1 alone, so the release event asks for 20
        // and no longer for 24.
        Assert.Equal(expected, Show(_units.GetUnitProgressionChangeCostsOrNull("hero")));
    }

    [Theory]
    [InlineData("", 0, UnitResetError.OutOfResources)]
    [InlineData("release", 1, UnitResetError.UnitCurrentlyPartOfHRE)]
    [InlineData("legend", 1, UnitResetError.UnitCurrentlyPartOfLEG)]
    [InlineData("absent", 1, UnitResetError.UnitNotOwned)]
    public void NotEveryHeroCanBeReset(string what, int tokens, UnitResetError expected)
    {
        // The hero has gained a level, so there is something to take back and the refusal has to
        // come from the condition in the row.
        if (what != "absent") Own("hero").Initialize("hero", 0, null, 100, new(2), 0, new(1), default, null, null);
        _owned[Key(ResourceCategory.Global, "unitResetToken")] = tokens;
        _heroRelease.On(nameof(IHeroReleaseEventProgression.IsUnlockableUnit), _ => what == "release");
        _legend.On(nameof(ILegendaryEventProgression.IsUnlockableUnit), _ => what == "legend");
        // A refusal reaches the caller through the callback and not as an exception. It must also
        // leave the token alone and tell the server nothing.
        UnitResetError? error = null;
        _units.ResetUnit("hero", null, reason => error = reason);
        Assert.Equal((expected, tokens), (error, _owned.Values.Single()));
        Assert.Empty(_events.Calls);
    }

    /// <summary>The hero is of the faction f, rare, and never blocks. He strikes critically where that must not count.</summary>
    [Theory]
    [InlineData("f", ItemRarity.Rare, "", OperationRequirements.Ready)]
    [InlineData("g", ItemRarity.Common, "", OperationRequirements.Invalid)]
    [InlineData("f", ItemRarity.Epic, "", OperationRequirements.MissingExtraRequirements)]
    [InlineData("f", ItemRarity.Common, "crit", OperationRequirements.MissingWeapon)]
    [InlineData("f", ItemRarity.Common, "block", OperationRequirements.MissingShield)]
    public void AHeroWearsOnlyWhatIsForHim(string faction, ItemRarity rarity, string bonus, OperationRequirements expected)
    {
        // The hero can strike critically here but cannot block. An item with a block bonus must
        // still be refused, since a critical chance gives that bonus nothing to add to.
        if (bonus == "block") _config.units.lineup["hero"].stats.CritChance = 10;
        IUnitProgressData hero = Own("hero", 1);
        ItemInstanceId old = new(new(7)), worn = new(new(8));
        hero.EquipItem(ItemSlot.Slot1, old);
        ItemInventoryId stack = new(new("i"), new(1));
        IItemModel Item(AItemId id) => Fake<IItemModel>.New().On("get_ItemId", _ => id).On(nameof(IItemModel.Rarity), _ => rarity)
            .On(nameof(IItemModel.Stats), _ => new UnitDynamicStats { CritChanceBonus = bonus == "crit" ? 5 : 0, BlockDamageBonus = bonus == "block" ? 5 : 0 }).Object;
        // GetItem knows stacks only. Putting on an item from a stack makes an instance of it, here
        // with id 8, and it is this id that has to be saved on the hero and not the id of the
        // stack.
        _items.On(nameof(IItemProgression.GetItem), arguments => arguments[0] is ItemInventoryId id ? Item(id) : null)
            .On(nameof(IItemProgression.CanItemBeEquippedByFaction), arguments => (string)arguments[1]! == faction)
            .On(nameof(IItemProgression.CreateAndGetItemInstance), _ => Item(worn)).On(nameof(IItemProgression.GetAllItemsEquippableByFactionAndType), _ => new List<IItemModel> { Item(stack) });
        Assert.Equal(expected, _units.CanItemBeEquipped("hero", Item(stack)));
        // The fake offers the item in each row, whatever the faction. It is left to
        // UnitProgression to sort out what the hero cannot wear, by the same rules as
        // CanItemBeEquipped.
        Assert.Equal(expected == OperationRequirements.Ready, UnitProgression.HasAnyItemsThatCanBeEquippedNow(_units.GetEquippableItemsOfUnitForSlot("hero", ItemSlot.Slot1)));
        _units.EquipItem("hero", ItemSlot.Slot1, stack);
        bool isWorn = expected == OperationRequirements.Ready;
        Assert.Equal(isWorn ? worn : old, hero.GetEquippedItem(ItemSlot.Slot1));
        // What the new one takes the place of is the player's again.
        Assert.Equal(isWorn ? [old] : [], _items.Calls.Where(call => call.Operation == nameof(IItemProgression.CreateInventoryItem)).Select(call => (ItemInstanceId)call.Arguments[0]!));
        Assert.Equal((isWorn ? 1 : 0, isWorn ? 1 : 0), (_events.Calls.Count(call => call.Operation == nameof(IGameEventService.EquipItem)), PowerUpdates));

        // The second call finds the slot empty and must neither give back an item nor send an
        // event. Where the swap worked, two items return in all: 7 when it was replaced, and 8
        // here. In the other rows only 7 does.
        for (int i = 0; i < 2; i++) _units.UnequipItem("hero", ItemSlot.Slot1);
        Assert.Null(hero.GetEquippedItem(ItemSlot.Slot1));
        Assert.Equal((isWorn ? 2 : 1, 1), (_items.Calls.Count(call => call.Operation == nameof(IItemProgression.CreateInventoryItem)), _events.Calls.Count(call => call.Operation == nameof(IGameEventService.UnequipItem))));
    }

    /// <summary>An ability of a machine grows with the step that it has reached, and takes parts besides.</summary>
    [Fact]
    public void AMachinesAbilityGrowsWithItsStep()
    {
        _config.units.lineup["machine"].activeAbilities = ["m"];
        _config.units.abilities["m"] = new() { variables = new() { ["hpPct"] = ["1", "2", "3", "4"] }, upgrades = [["part"], ["part", "part"]] };
        _config.units.abilityUpgradeCostsMoW = [new() { ["gold"] = 5 }, new() { ["gold"] = 7 }, new() { ["gold"] = 9 }];
        // The machine's own level ends at 1, yet its ability may reach 3. The limit comes from the
        // step's maxAbilityLevel, unlike a hero's, whose abilities are held back by his level.
        _config.units.heroProgressionStepsMoW[0].maxAbilityLevel = new(3);
        IUnitProgressData machine = Own("machine");
        bool hasParts = false;
        _upgrades.On(nameof(IUpgradeProgression.HasUpgrade), _ => hasParts);
        _owned[Key(ResourceCategory.Global, "gold")] = 100;
        Assert.Equal(OperationRequirements.MissingDependencies, _units.CanAbilityBeUpgraded("machine", isPrimary: true));
        hasParts = true;
        // Level 2 takes 5 gold and one part, level 3 takes 7 gold and two parts. The third call
        // meets the limit of the step and must charge nothing, so 100 - 12 = 88 gold remain and
        // three parts are gone.
        for (int i = 0; i < 3; i++) _units.UpgradeAbility("machine", isPrimary: true);
        Assert.Equal((3, 88, OperationRequirements.MissingExtraRequirements), (machine.primaryAbility.GetValue(), _owned.Values.Single(), _units.CanAbilityBeUpgraded("machine", isPrimary: true)));
        Assert.Equal(3, _upgrades.Calls.Count(call => call.Operation == nameof(IUpgradeProgression.RemoveUpgradeLocally)));
        Assert.Empty(_units.AbilityUpgradeCosts("machine", isPrimary: true).Upgrades);
    }

    [Theory]
    [InlineData("3", true)]
    [InlineData("0", false)]
    [InlineData(null, false)]
    public void OnlyAMachineWhoseShotsCostSomethingNeedsAmmunition(string? cost, bool isNeeded)
    {
        // The ability "p" is also the hero's passive one and has the same cost. Owning only the
        // hero must still give false, because the shots of machines alone count, and a machine
        // counts only once it is owned.
        _config.units.lineup["machine"].activeAbilities = ["p"];
        if (cost != null) _config.units.abilities["p"].constants = new() { ["munitionsCost"] = cost };
        Own("hero");
        Assert.False(_units.NeedsAmmunition());
        Own("machine");
        Assert.Equal(isNeeded, _units.NeedsAmmunition());
    }

    [Fact]
    public void AStepBringsTheNextRankAndThePlaceForATrinket()
    {
        // Rank 1 gets one upgrade and a slot that asks for level 1. Step 0 allows no rank above 1,
        // so a hero at that rank is shown no upgrades and is told IsAtMaxRank. Step 1 allows rank
        // 2, and the same upgrade appears without any change of rank.
        _config.units.lineup["hero"].upgrades[1] = ["hp"];
        _config.units.upgradeSlots.xpLevelRequirements.Add([new(1)]);
        _config.globalValues.trinketUnlockProgressionRequirement = 1;
        Own("hero").Initialize("hero", 0, null, 0, new(1), 1, new(1), default, null, null);
        // Nobody is told to put on what has no place yet.
        _config.units.lineup["hero"].itemSlots = [default, default, ItemType.Trinket_All];
        IItemModel trinket = Fake<IItemModel>.New().On(nameof(IItemModel.ItemType), _ => ItemType.Trinket_All).Object;
        Assert.False(_units.IsBetterThanEquippedItem("hero", trinket));
        Assert.Equal((true, 0, false, OperationRequirements.IsAtMaxRank), (_units.IsMaxRank("hero"), _units.GetUpgradesForUnit("hero").Count, _units.HasTrinketSlotUnlocked("hero"), _units.CanUpgradeBeApplied("hero", 0, "hp", false)));
        (_owned[Key(ResourceCategory.Shards, "hero")], _owned[Key(ResourceCategory.Global, "gold")]) = (10, 5);
        _units.AscentOrEvolveOrUnlockUnit("hero");
        Assert.Equal((false, 1, true), (_units.IsMaxRank("hero"), _units.GetUpgradesForUnit("hero").Count, _units.HasTrinketSlotUnlocked("hero")));
        Assert.True(_units.IsBetterThanEquippedItem("hero", trinket));
    }

    /// <summary>Whoever defends a zone or fights in a live match has no ability that his owner has not unlocked.</summary>
    [Theory, InlineData(0, true), InlineData(1, false)]
    public void AKeptUnitHasOnlyTheAbilitiesThatItHad(int step, bool isLocked)
    {
        Own("hero", step);
        IUnitModel hero = _units.GetUnit("hero");
        // At step 0 the passive ability has level 0. The lock has to survive in each form that the
        // unit takes: the saved state, the unit that is sent, and the model built again from that
        // state. If one of them raised 0 to 1, the unit would fight with an ability that its owner
        // lacks.
        UnitProgressionStateDto kept = new(hero);
        UnitDto sent = new(hero);
        IUnitModel defender = new CalculatedStatsUnitModel(kept, default, _units, isNpc: false);
        Assert.Equal(
            (isLocked, isLocked, isLocked, false),
            (kept.passiveAbilityLevel.IsLocked, sent.passiveAbilityLevel.IsLocked, defender.GetPassiveAbilities()!.Single().IsLocked, kept.activeAbilityLevel.IsLocked));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    [InlineData(-1, false)]
    public void ABetterItemIsOfferedInPlaceOfTheWornOne(int order, bool isBetter)
    {
        Own("hero").EquipItem(ItemSlot.Slot1, new ItemInstanceId(new(7)));
        IItemModel item = Placeholder.Of<IItemModel>();
        // Only a comparison above 0 makes the offered item better, so an equal one is not
        // proposed. The machine is not owned, and the answer for it is false whatever the
        // comparison says.
        _items.On(nameof(IItemProgression.GetItem), _ => Placeholder.Of<IItemModel>()).On(nameof(IItemProgression.CompareWith), _ => order);
        Assert.Equal((isBetter, false), (_units.IsBetterThanEquippedItem("hero", item), _units.IsBetterThanEquippedItem("machine", item)));
    }

    [Theory]
    [InlineData(ResourceCategory.Shards, "hero", 1, 0, true)]
    [InlineData(ResourceCategory.Shards, "machine", 1, 0, false)]
    [InlineData(ResourceCategory.Global, "gold", 1, 0, false)] // Everybody needs it.
    [InlineData(ResourceCategory.abilityTokenCommon, "Chaos", 1, 1, false)]
    [InlineData(ResourceCategory.abilityTokenCommon, "Chaos", 2, 0, false)] // The ability is still locked.
    [InlineData(ResourceCategory.abilityTokenCommon, "Chaos", 2, 1, true)]
    public void AResourceTellsWhoNeedsIt(ResourceCategory category, string id, int level, int step, bool isNeeded)
    {
        // The three rows with tokens differ in one condition each: level 1 holds the ability back,
        // step 0 keeps it locked, and only level 2 at step 1 lets the hero use a token. Shards of
        // the machine find nobody, as the player does not own it.
        Own("hero", step);
        if (level > 1) _units.GrantXpLocally("hero", 100);
        Assert.Equal(isNeeded ? ["hero"] : [], _units.GetUnitsWhichNeedResource(category, id, onlyIncludeIfAllOtherRequirementsAreMet: true).Select(unit => unit.Id));
    }

    /// <summary>An ability without numbers that grow has but one level, and holds nobody back.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AHeroIsFullyGrownWhenNothingCanRise(bool canAbilityRise)
    {
        if (!canAbilityRise) _config.units.abilities["p"].variables = [];
        // The hero has no experience and can still count as fully grown, so his level is not asked
        // for. What counts is the last step of the rarity, its highest rank, finished items, and
        // abilities that cannot rise any more.
        IUnitProgressData hero = Own("hero", 1);
        while (hero.rank < 2) hero.Promote();
        hero.EquipItem(ItemSlot.Slot1, new ItemInstanceId(new(7)));
        hero.EquipItem(ItemSlot.Slot2, new ItemInstanceId(new(8)));
        // The place for a trinket would open at step 2, which does not exist here. The empty third
        // slot must therefore not keep the hero from being complete.
        _config.globalValues.trinketUnlockProgressionRequirement = 2;
        _items.On(nameof(IItemProgression.GetItem), _ => Fake<IItemModel>.New().On(nameof(IItemModel.Rarity), _ => ItemRarity.Rare).On(nameof(IItemModel.IsMaxLevel), _ => true).Object);
        Assert.Equal(
            (!canAbilityRise, canAbilityRise),
            (_units.IsUnitMaxedOutAtRarity("hero", UnitRarity.Rare), _units.GetUnitsWhichNeedResource(ResourceCategory.abilityTokenCommon, "Chaos", onlyIncludeIfAllOtherRequirementsAreMet: false).Count > 0));
    }

    /// <summary>Where an event holds a hero back before the step that brings its place, his trinket does not count.</summary>
    [Theory, InlineData(ItemRarity.Common, 1), InlineData(ItemRarity.Rare, 2)]
    public void ATrinketCountsWhereItsPlaceIsThere(ItemRarity rarity, int items)
    {
        // The place for the trinket opens at step 1. A cap at Common ends at step 0, so only the
        // item in the first slot counts; a cap at Rare reaches step 1 and both count.
        _config.globalValues.trinketUnlockProgressionRequirement = 1;
        IUnitProgressData hero = Own("hero", 1);
        hero.EquipItem(ItemSlot.Slot1, new ItemInstanceId(new(7)));
        hero.EquipItem(ItemSlot.Slot3, new ItemInstanceId(new(8)));
        // The fake gives an item only for the rarity of the row. If another cap were passed on,
        // nothing would be found and the count would be 0.
        _items.On(nameof(IItemProgression.GetCappedItem), arguments => Equals(arguments[1], rarity) ? Placeholder.Of<IItemModel>() : null);
        Assert.Equal(items, _units.GetCappedItemModelsOfUnit("hero", rarity).Count);
    }
}
