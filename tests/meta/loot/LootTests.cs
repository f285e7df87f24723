/*
 * Runs the real loot progression and loot calculator over a small config and checks what a player
 * is given for a reference, a table or a single reward. The constructor joins the two with a real
 * resource progression and fakes for the rest; tests then script random numbers through _draws and
 * let Roll process a reference. Results are read from the returned loot, from the amounts in
 * _resources or from the calls the fakes have recorded. Many tests replace a fake's answer after
 * construction. xUnit gives each test case its own instance, so counters, urns and drafts start
 * afresh.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class LootTests
{
    /// <summary>
    /// Several tests compare these lines, since a reward that finds no place or a table with
    /// conflicting requirements leaves one here.
    /// </summary>
    private readonly TestLog _log = new();
    /// <summary>
    /// The real resource progression writes here, so caps and bonuses show in these amounts.
    /// </summary>
    private readonly ResourcesProgressionData _resources = new();
    /// <summary>
    /// Keeps what must last from one roll to the next, such as the misses of a mercy counter.
    /// </summary>
    private readonly LootProgressionData _data = new();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IPlayerProgression> _player = Fake<IPlayerProgression>.New();
    private readonly Fake<IUpgradeProgression> _upgrades = Fake<IUpgradeProgression>.New();
    private readonly Fake<IRandomGenerator> _random = Fake<IRandomGenerator>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    /// <summary>
    /// Numbers the random generator returns next, first in, first out. What one roll leaves unused
    /// goes to the next roll of the same test.
    /// </summary>
    private readonly List<int> _draws = [];
    /// <summary>
    /// This list and the next are handed over in the constructor while still empty. Tests add to
    /// them later, so the progression has to work on these very lists and not on copies.
    /// </summary>
    private readonly List<IRewardBonusCalculator> _rewardBonuses = [];
    private readonly List<IResourceBonusCalculator> _resourceBonuses = [];
    private readonly Fake<IConsumableProgression> _books = Fake<IConsumableProgression>.New();
    private readonly Fake<IWavesProgression> _waves = Fake<IWavesProgression>.New();
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<ISeasonalEventProgression> _season = Fake<ISeasonalEventProgression>.New();
    private readonly Fake<ILiveEventsSurvivalModuleProgression> _survival = Fake<ILiveEventsSurvivalModuleProgression>.New();
    private readonly Fake<IStaminaRewardHandler> _energy = Fake<IStaminaRewardHandler>.New();
    private readonly Fake<ILiveEventsProgression> _events = Fake<ILiveEventsProgression>.New();
    private readonly Fake<ITieredRewardLiveEventModulesHandler> _tracks = Fake<ITieredRewardLiveEventModulesHandler>.New();
    private readonly Fake<ICampaignProgressions> _campaigns = Fake<ICampaignProgressions>.New();
    private readonly Fake<ILiveEventsStaminaProgression> _tokens = Fake<ILiveEventsStaminaProgression>.New();
    private readonly Fake<IItemProgression> _items = Fake<IItemProgression>.New();
    private readonly Fake<IInboxProgression> _inbox = Fake<IInboxProgression>.New();
    private readonly LootProgression _loot;
    /// <summary>
    /// The fake clock reads this at each call, so a test may set it late. Unset, it is the first
    /// moment of year 1, long before the Unix epoch.
    /// </summary>
    private DateTime _now;
    private readonly LootCalculator _calculator;

    public LootTests()
    {
        // "bolt" is listed as an upgrade and ends at the upgrade progression, whereas gold and
        // gems are resources, with gems capped at 100. "loop" holds nothing but itself. "outer"
        // leads to "inner", and both set requirements, which is what the test of combined
        // requirements needs.
        GameConfigDto config = new()
        {
            upgrades = new() { ["bolt"] = new() },
            globalValues = new() { resourceCaps = new() { ["gems"] = 100 }, campaignMercyWeightAdjustment = new() { success = 1, threshold = 2 } },
            units = new() { heroConversion = new() { [UnitRarity.Rare] = new() { ["shards"] = 10 } } },
            loot = new()
            {
                chests = [],
                dropTables = new()
                {
                    ["roll"] = Table("randomRoll", Entry("gold", 1, weight: 1), Entry("bolt", 1, weight: 0), Entry("gems", 2, weight: 3)),
                    ["urn"] = Table("urnOfBalls", Entry("gold", 1, weight: 2), Entry("gems", 1, weight: 1)),
                    ["all"] = Table("dropAll", Entry("gold", 5), Entry("roll", 2, type: "dropTable")),
                    ["power"] = Table("powerLevel", Entry("gold", 1, level: 1), Entry("gold", 2, level: 3), Entry("gold", 9, level: 9)),
                    ["draft"] = Table("draft", Entry("gold", 0), Entry("gems", 3)),
                    ["emptyDraft"] = Table("draft", Entry("owned", 1, type: "dropTable")),
                    ["loop"] = Table("randomRoll", Entry("loop", 1, weight: 1, type: "dropTable")),
                    ["range"] = Table("dropAll", new KalnRewardConfigDto { type = "reward", reward = "gold", amountMin = 2, amountMax = 4 }),
                    ["outer"] = Table("randomRoll", new KalnRewardConfigDto { type = "dropTable", reward = "inner", minPowerLevel = new(5), heroUnlocked = "h1" }),
                    ["inner"] = Table("randomRoll", new KalnRewardConfigDto { type = "reward", reward = "gems", heroUnlocked = "h2" }, Entry("gold", 1, level: 3)),
                    ["first"] = new() { type = "randomRoll", hardcodedDrops = ["gold:7", "gems:3"], rewards = [Entry("gold", 1, weight: 1)] },
                    ["owned"] = new() { type = "dropAll", rewards = [new() { type = "reward", reward = "gold", amountMin = 1, heroUnlocked = "h1" }] },
                },
            },
        };
        // Calculator and progression need each other: the progression takes the calculator in its
        // constructor, and the calculator gets the progression through Initialize once that is set
        // up.
        _calculator = new(config, _log);
        // A hero the player already has is turned into shards: 10 for a Rare one by the config's
        // table, 20 for a machine of war by the second table given here.
        _loot = new(
            _data, _calculator, MetaServices.Quiet with { Quests = _quests.Object, Logger = _log, Time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now).Object }, Placeholder.Of<IQuestProgression>(), Placeholder.Of<INewPlayerBoostProgression>(),
            config.units.heroConversion, new() { [UnitRarity.Rare] = new() { ["shards"] = 20 } }, config.loot, 50, _tracks.Object);
        // A real one, so that the cap on gems is applied while amounts are added.
        ResourceProgression resources = new(
            _resources, Placeholder.Of<IGameEventService>(), Placeholder.Of<IUserProgressionSave>(), _log, Placeholder.Of<IQuestEventHandler>(), null,
            config.globalValues.resourceCaps);
        _loot.Initialize(
            TestFeatures.With(
                resources, _upgrades.Object, _player.Object, _units.Object, _books.Object, _waves.Object, _pass.Object, _season.Object, _survival.Object, _events.Object, _campaigns.Object, _tokens.Object, _items.Object, _inbox.Object),
            _energy.Object, _resourceBonuses, _rewardBonuses);
        _calculator.Initialize(_loot);
        _player.On(nameof(IPlayerProgression.GetPowerLevel), _ => new KalnCore.Level(4));
        // HasUnitUnlocked knows h1, but the list of unlocked ids holds only h2. The table "owned"
        // requires h1 and still comes out empty, so the requirements of entries are not answered
        // by HasUnitUnlocked. "emptyDraft" depends on this too.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), arguments => arguments[0] is "h1" or "machine").On(nameof(IUnitProgression.IsMachineOfWar), arguments => arguments[0] is "machine").On(nameof(IUnitProgression.IsPendingUnlock), arguments => arguments[0] is "waiting").On(nameof(IUnitProgression.GetBaseRarity), _ => UnitRarity.Rare)
            .On(nameof(IUnitProgression.GetUnlockedUnitIds), _ => new List<string> { "h2" });
        // Draws the highest number, unless the test has others.
        _random.On(nameof(IRandomGenerator.Next), arguments =>
        {
            // The second argument is the exclusive upper bound, so the default is the highest
            // number allowed, 4 for "gold:2-4". A scripted draw is returned as it is, not as an
            // offset from the lower bound, and is not checked against the range.
            int draw = _draws.Count == 0 ? (int)arguments[1]! - 1 : _draws[0];
            if (_draws.Count > 0) _draws.RemoveAt(0);
            return draw;
        });
    }

    private static DropTableConfigDto Table(string type, params List<KalnRewardConfigDto> rewards) => new() { type = type, rewards = rewards };
    /// <summary>
    /// The maximum stays unset, which makes the amount fixed. An amount of 0 counts as 1, as gold
    /// in "draft" shows.
    /// </summary>
    private static KalnRewardConfigDto Entry(string reward, int amount, int weight = 0, int level = 0, string type = "reward") =>
        new() { type = type, reward = reward, amountMin = amount, weight = weight, minPowerLevel = level > 0 ? new(level) : default };

    /// <summary>
    /// The draws are queued before the reference is processed, because the fake generator takes
    /// from them on the way. The rewards are also applied to the player, so each call changes
    /// _resources or the fakes' recorded calls when something is won.
    /// </summary>
    private List<string> Roll(string table, params int[] draws)
    {
        _draws.AddRange(draws);
        return Texts(_loot.ProcessRewardsLocally(_random.Object, [new(LootSource.Base, table)], null, null, LootSource.Chest, null));
    }

    /// <summary>
    /// Shows the source a reward ended with, which may differ from the one asked for: a converted
    /// hero carries HeroUnlockConversion.
    /// </summary>
    private static List<string> Texts(LootResult result) => result.Rewards.ConvertAll(loot => $"{loot.Reward!.Id} {loot.Reward.Amount} {loot.Source}");

    /// <summary>
    /// A chance hits when the draw is below its numerator: for "gold:5%1/4", 0 wins and 1 loses. In
    /// "roll", 0 falls on gold and 1 already on gems, as "bolt" weighs 0. A count repeats a dropAll
    /// table but multiplies a randomRoll one: "roll:3" draws once and gives 2 × 3 gems, while
    /// "all:2" gives gold 5 twice and uses the draws 0 and 3 for its inner "roll", whose results
    /// the entry's amount doubles. Level 4 takes the "power" entry for 3, and "loop" ends with
    /// nothing instead of running on.
    /// </summary>
    [Theory]
    [InlineData("gold:110", new int[0], "gold 110 Base")]
    [InlineData("gold:2-4", new[] { 3 }, "gold 3 Base")]
    [InlineData("gold:2-4", new int[0], "gold 4 Base")]
    [InlineData("range", new int[0], "gold 4 Base")]
    [InlineData("gold:5%1/4", new[] { 0 }, "gold 5 Base")]
    [InlineData("gold:5%1/4", new[] { 1 }, "")]
    [InlineData("roll", new[] { 0 }, "gold 1 Base")]
    [InlineData("roll:3", new[] { 1 }, "gems 6 Base")]
    [InlineData("all:2", new[] { 0, 3 }, "gold 5 Base, gold 2 Base, gold 5 Base, gems 4 Base")]
    [InlineData("power", new int[0], "gold 2 Base")]
    [InlineData("owned", new int[0], "")]
    [InlineData("loop", new int[0], "")]
    [InlineData("hero_h1", new int[0], "h1 10 HeroUnlockConversion")]
    [InlineData("hero_h3", new int[0], "h3 1 Base")]
    [InlineData("hero_waiting", new int[0], "waiting 10 HeroUnlockConversion")]
    [InlineData("hero_machine", new int[0], "machine 20 HeroUnlockConversion")]
    public void LootIsRolledAndGiven(string reference, int[] draws, string expected) => Assert.Equal(expected, string.Join(", ", Roll(reference, draws)));

    /// <summary>A new player finds in his first chests what he needs next.</summary>
    [Theory]
    [InlineData("gold:2-4%1/3", true)]
    [InlineData("draft:2", true)]
    [InlineData("roll:2", false)]
    public void OnlyTablesThatNobodyChoosesFromAreRolled(string reference, bool isDirect) => Assert.Equal(isDirect, _calculator.IsDirectReward(reference));

    /// <summary>
    /// Each call uses up one hardcoded drop, in order, and the position is kept between calls. From
    /// the third call on the table is rolled by weight.
    /// </summary>
    [Fact]
    public void TheFirstDrawsOfATableMayBeFixed() =>
        Assert.Equal(["gold 7 Base", "gems 3 Base", "gold 1 Base", "gold 1 Base"], Enumerable.Range(0, 4).SelectMany(_ => Roll("first")));

    /// <summary>
    /// At level 4 the table resolves to 2 gold, and the reward's own amount multiplies it, 2 × 3 =
    /// 6. A reward that is no table passes through in its place.
    /// </summary>
    [Fact]
    public void ATableThatWasWonThriceBringsThreeTimesAsMuch() => Assert.Equal(["gems 1", "gold 6"], _loot.ResolveDroptableRewards(
        [Reward.ForResource(ResourceType.gems, 1), Reward.ForRewardDto(new() { type = RewardType.DropTable, id = "power", amount = 3 })], _random.Object, null).ConvertAll(it => $"{it.Id} {it.Amount}"));

    /// <summary>Nobody pays for what he has, or for a pass that is over.</summary>
    [Theory]
    [InlineData(RewardType.Avatar), InlineData(RewardType.AvatarFrame), InlineData(RewardType.PlayerProfileTheme), InlineData(RewardType.PlayerProfileOrnament)]
    [InlineData(RewardType.BattlePassPremium), InlineData(RewardType.BattlePassPremiumStarter), InlineData(RewardType.BattlePassExtraPremium)]
    public void WhatThePlayerHasWouldGiveNothing(RewardType type)
    {
        // The fakes below read these locals when they are called, so assigning them later changes
        // the player's state.
        var (has, hoursLeft) = (false, 1);
        // The kind of asset asked for has to match the reward type. A theme that is looked up as
        // an ornament would count as not owned and fail the last check.
        _player.On(nameof(IPlayerProgression.IsAvatarUnlocked), _ => has ? AvatarUnlockType.Unlocked : AvatarUnlockType.Locked).On(nameof(IPlayerProgression.IsFrameUnlocked), _ => has)
            .On(nameof(IPlayerProgression.IsPlayerProfileAssetUnlocked), arguments => has && $"PlayerProfile{arguments[0]}" == $"{type}");
        var isExtra = type == RewardType.BattlePassExtraPremium;
        // For the extra pass the two flags are opposites: before it is bought only the ordinary
        // premium is set, afterwards only the extra one. A check that reads the wrong flag
        // therefore fails in both states.
        _pass.On(nameof(IBattlePassProgression.GetTimeLeft), _ => TimeSpan.FromHours(hoursLeft))
            .On(nameof(IBattlePassProgression.HasUnlockedPremium), _ => has != isExtra).On(nameof(IBattlePassProgression.HasUnlockedExtraPremium), _ => has == isExtra && has)
            .On(nameof(IBattlePassProgression.GetPremiumTieredProgressLiveEventProgressionDataComponent), _ => new TieredProgressRewardsEventModuleData())
            .On(nameof(IBattlePassProgression.GetExtraPremiumTieredProgressLiveEventProgressionDataComponent), _ => new TieredProgressRewardsEventModuleData());
        Reward reward = Reward.ForRewardDto(new() { type = type, id = "a", amount = 1 });
        // Nothing is owned and an hour is left, so the reward still has something to give.
        Assert.False(_loot.WouldGiveNothing(reward, new("pass")));
        hoursLeft = 0;
        // Once the time is up a pass gives nothing, while avatars, frames and profile items do not
        // depend on it.
        Assert.Equal(type.ToString().StartsWith("BattlePass"), _loot.WouldGiveNothing(reward, new("pass")));
        (has, hoursLeft) = (true, 1);
        Assert.True(_loot.WouldGiveNothing(reward, new("pass")));
    }

    /// <summary>The player has h1. "new" asks for nothing.</summary>
    [Theory]
    [InlineData(true, false, "h1 new")]
    [InlineData(false, true, "h3 new")]
    [InlineData(false, false, "new")]
    public void HeroesAreRolledOnlyForThoseWhoMayGetThem(bool whenOwned, bool whenMissing, string expected)
    {
        // Both heroes get the same requirements, so ownership alone decides: with
        // canDropIfHeroUnlocked h1 is left, with canDropIfHeroNotUnlocked h3, and with neither
        // only the unit that has no requirements.
        UnitEligibilityRequirements needed = new() { canDropIfHeroUnlocked = whenOwned, canDropIfHeroNotUnlocked = whenMissing };
        _units.On(nameof(IUnitProgression.GetLineupUnitsEligibility), _ => new Dictionary<string, UnitEligibilityRequirements?> { ["h1"] = needed, ["h3"] = needed, ["new"] = null });
        Assert.Equal(expected, string.Join(' ', _loot.GetEligibleUnits()));
    }

    /// <summary>Shards for those who have the hero may come at another time than the hero.</summary>
    [Theory]
    [InlineData(long.MinValue, 0L, "h1")]
    [InlineData(0L, long.MinValue, "h3")]
    public void HeroesAreRolledFromTheirTimeOn(long whenOwned, long whenMissing, string expected)
    {
        // The clock is not set here and stands in year 1. A timestamp of 0, the Unix epoch, is
        // thus still to come, while long.MinValue has passed. h1 is owned and follows the first
        // time, h3 is not and follows the second.
        UnitEligibilityRequirements needed = new() { canDropIfHeroUnlocked = true, canDropIfHeroNotUnlocked = true, timestampIfHeroUnlocked = whenOwned, timestampIfHeroNotUnlocked = whenMissing };
        _units.On(nameof(IUnitProgression.GetLineupUnitsEligibility), _ => new Dictionary<string, UnitEligibilityRequirements?> { ["h1"] = needed, ["h3"] = needed });
        Assert.Equal([expected], _loot.GetEligibleUnits());
    }

    /// <summary>What comes with the first of two copies of a hero, or with the last shards that were missing, has to count for the second.</summary>
    [Theory]
    [InlineData("hero h3, hero h3", "h3 1, h3 10")]
    [InlineData("hero h3, hero h4", "h3 1, h4 1")]
    [InlineData("hero h1, hero h3", "h1 10, h3 1")]
    [InlineData("shards h3 20, shards h3 20, hero h3", "h3 20, h3 20, h3 10")]
    [InlineData("shards h3 20, hero h3", "h3 20, h3 1")]
    public void AHeroWonTwiceAtOnceComesOnce(string won, string expected)
    {
        // Replaces the constructor's answer. The third argument carries shards that are won but
        // not yet applied, and 40 are enough here: after 20 + 20 the hero is pending and the copy
        // that follows becomes 10 shards, while after a single 20 it still comes as a hero.
        _units.On(nameof(IUnitProgression.IsPendingUnlock), arguments => arguments[2] is ResourceAmount { Amount: >= 40 });
        // Reads "hero h3" or "shards h3 20". What does not fit the first form is taken as shards
        // and needs a number in third place.
        List<Reward> rewards = [.. won.Split(", ").Select(it => it.Split(' ')).Select(it => it is ["hero", var hero]
            ? Reward.ForRewardDto(new() { type = RewardType.Hero, id = hero, amount = 1 }) : Reward.ForResource(ResourceCategory.Shards, it[1], int.Parse(it[2])))];
        // The order is kept and each reward is judged by those before it: of two copies of h3 the
        // first stays a hero and the second turns into shards.
        Assert.Equal(expected, string.Join(", ", _loot.DivideRewards(rewards).ResultAfterHeroUnlockConversion.Select(reward => $"{reward.Id} {reward.Amount}")));
    }

    /// <summary>A new kind needs a place where it is given, or it is lost with a line in the log.</summary>
    [Fact]
    public void EveryKindThatPlayersSeeIsGiven()
    {
        foreach (RewardType type in Enum.GetValues<RewardType>())
        {
            // One id has to serve for all kinds. Experience is sent on by its id, so this must be
            // one that is known there.
            Reward reward = Reward.ForRewardDto(new() { type = type, id = Reward.BattlePassXpId, amount = 1, resourceCategory = ResourceCategory.Global });
            // The loop runs over the enum, so a kind that is added is tried without a change here,
            // unless it counts as unknown or hidden.
            if (!reward.IsUnknownOrHidden()) _loot.ApplyReward(reward, false, LootSource.Chest);
        }
        Assert.Empty(_log.Lines);
    }

    [Fact]
    public void EachKindOfRewardReachesThePlayer()
    {
        Roll("gold:7");
        // More than the cap allows: 100 arrive and the other 50 are lost.
        Roll("gems:150");
        Roll("hero_h1");
        Roll("hero_h3");
        Roll("hero_h3");
        // The player has this one.
        _loot.ApplyReward(Reward.ForRewardDto(new() { type = RewardType.Hero, id = "h1", amount = 1 }), false, LootSource.Chest);
        // A hero applied directly, without a roll, leaves no pending unlock if the player has him.
        Assert.Equal(0, _resources.GetResourceAmount(ResourceCategory.PendingHeroUnlocks, "h1"));
        Roll("bolt:2");
        Assert.Equal(7, _resources.GetResourceAmount(ResourceType.gold));
        Assert.Equal(100, _resources.GetResourceAmount(ResourceType.gems));
        // These 10 come from the rolled hero alone; the one applied directly added no shards.
        Assert.Equal(10, _resources.GetResourceAmount(ResourceCategory.Shards, "h1"));
        // h3 was rolled twice, but his unlock is pending only once.
        Assert.Equal(1, _resources.GetResourceAmount(ResourceCategory.PendingHeroUnlocks, "h3"));
        Assert.Equal(["bolt", 2], _upgrades.Calls.Single(call => call.Operation == nameof(IUpgradeProgression.AddUpgradeLocally)).Arguments);
        // Five rolls, the hero applied directly and the upgrade make seven. Flushing also empties
        // the list, so the next call returns nothing.
        Assert.Equal(7, _loot.FlushRewards().Count);
        Assert.Empty(_loot.FlushRewards());

        // What was paid for is never cut.
        _loot.ApplyReward(Reward.ForResource(ResourceType.gems, 50), false, LootSource.Purchase);
        Assert.Equal(150, _resources.GetResourceAmount(ResourceType.gems));

        // The only option requires h1, which the list of unlocked ids lacks, and a draft without
        // options is not kept.
        Roll("emptyDraft");
        Assert.False(_loot.HasPendingDraft());
        Roll("draft:2");
        // The count multiplies each option: gold, whose amount of 0 counts as 1, gives 2, and gems
        // give 3 × 2 = 6.
        Assert.Equal(["gold 2", "gems 6"], _loot.GetNextPendingDraft()!.Rewards.ConvertAll(option => $"{option.id} {option.amount}"));
        // One is taken of each, the oldest first.
        Roll("draft:3");
        Assert.Equal([2, 3, 0], new int[3].Select(_ =>
        {
            // The amount has to be read before the draft is consumed. The third turn finds no
            // draft and yields 0.
            int amount = _loot.GetNextPendingDraft()?.SourceAmount ?? 0;
            if (_loot.HasPendingDraft()) _loot.ConsumePendingDraftReward();
            return amount;
        }));
    }

    /// <summary>Events that give more of something add 2 to all experience.</summary>
    [Theory]
    [InlineData(RewardType.XpBook, "book", LootSource.Chest, "AddXpBookLocally book 3")]
    [InlineData(RewardType.Xp, Reward.WavesXpId, LootSource.Chest, "AddXpLocally 5")]
    [InlineData(RewardType.Xp, Reward.BattlePassXpId, LootSource.Quest, "AddScorePointsForQuest 5")]
    [InlineData(RewardType.Xp, Reward.BattlePassXpId, LootSource.Chest, "AddScorePointsForPurchase 5")]
    [InlineData(RewardType.Xp, Reward.SeasonalEventXpId, LootSource.Chest, "AddEventPoints 5")]
    [InlineData(RewardType.Avatar, "a", LootSource.Chest, "UnlockPlayerAvatarLocally a")]
    [InlineData(RewardType.AvatarFrame, "a", LootSource.Chest, "UnlockPlayerAvatarFrameLocally a")]
    [InlineData(RewardType.PlayerProfileTheme, "a", LootSource.Chest, "UnlockPlayerProfileThemeLocally a")]
    [InlineData(RewardType.PlayerProfileOrnament, "a", LootSource.Chest, "UnlockPlayerProfileOrnamentLocally a")]
    [InlineData(RewardType.SeasonalPremium, "a", LootSource.Chest, "UnlockPremiumLocally")]
    [InlineData(RewardType.SurvivalBoost, "a", LootSource.Chest, "ApplyBoost reward")]
    [InlineData(RewardType.TieredRewardPoints, "a", LootSource.Chest, "ApplyReward reward")]
    [InlineData(RewardType.Stamina, "a", LootSource.Chest, "ApplyStaminaReward reward")]
    public void OtherRewardsReachWhereTheyCount(RewardType type, string id, LootSource source, string expected)
    {
        // Experience goes from 3 to 5 even though ApplyReward is called with false below. An XP
        // book is not experience itself and keeps its 3.
        _resourceBonuses.Add(Fake<IResourceBonusCalculator>.New().On(nameof(IResourceBonusCalculator.GetXpBonusAmount), _ => 2).Object);
        _loot.ApplyReward(Reward.ForRewardDto(new() { type = type, id = id, amount = 3 }), false, source);
        // The calls of all these receivers are joined, so a reward that reached a second one
        // besides the expected would fail the test too.
        Fake[] receivers = [_books, _waves, _pass, _season, _survival, _energy, _tracks, _player];
        Assert.Equal([expected], receivers.SelectMany(receiver => receiver.Calls).Select(call => string.Join(' ', call.Arguments.Select(it => it is Reward ? "reward" : it).Prepend(call.Operation))));
    }

    /// <summary>
    /// Each row sets one condition and leaves the others null, which asks for nothing.
    /// </summary>
    [Theory]
    [InlineData("hero", "hero", null, null, null, null)]
    [InlineData("eligible", null, "hero", null, null, null)]
    [InlineData("bought", null, null, "offer", null, null)]
    [InlineData("during", null, null, null, "event", null)]
    [InlineData("otherwise", null, null, null, null, "event")]
    public void EntriesOfATableAskAboutThePlayer(string name, string? unlocked, string? eligible, string? bought, string? running, string? notRunning)
    {
        KalnRewardConfigDto entry = new()
        {
            type = "reward", reward = name, heroUnlocked = unlocked, heroEligible = eligible, offerCompleted = new(bought), eventRunning = running, eventNotRunning = notRunning,
        };
        // "outer" leads to the same entry through another table, because a condition has to hold
        // there as well.
        Dictionary<string, DropTableConfigDto> tables = new() { ["it"] = Table("dropAll", entry), ["outer"] = Table("dropAll", Entry("it", 1, type: "dropTable")) };
        // Two players of the same level who differ in everything a row can ask for: heroes, offers
        // and running events.
        PlayerStateInfo has = new(new(1), ["hero"], ["hero"], [new("offer")], ["event"], null), lacks = new(new(1), [], [], [], [], null);
        foreach (string table in tables.Keys)
        {
            // The player who meets the condition gets one reward, the other none. Only
            // eventNotRunning turns this round, since there it is the player without the event who
            // gets it.
            Assert.Equal(notRunning == null ? (1, 0) : (0, 1), (LootCalculator.FindRewardsFromTables(table, tables, has).Count, LootCalculator.FindRewardsFromTables(table, tables, lacks).Count));
            // AllRewardsEligible meets whichever condition the row sets, eventNotRunning included.
            Assert.Single(LootCalculator.FindRewardsFromTables(table, tables, PlayerStateInfo.AllRewardsEligible));
        }
    }

    [Fact]
    public void WhoShowsRewardsCanAddTheBonusesOnThem()
    {
        var bonus = Fake<IRewardBonusCalculator>.New();
        // 3 more for gems and -1 for the rest. Dust stays at 2 below, so a negative bonus takes
        // nothing away.
        bonus.On(nameof(IRewardBonusCalculator.GetRewardBonusAmount), arguments => ((Reward)arguments[0]!).IsGemReward() ? 3 : -1);
        _rewardBonuses.Add(bonus.Object);
        LootResult loot = new() { Rewards = [new() { Reward = Reward.ForResource(ResourceType.gems, 2) }, new() { Reward = Reward.ForResource(ResourceType.dust, 2) }] };
        Assert.Equal([5, 2], _loot.AddRewardBonusAmount(loot, LootSource.Quest).Rewards.Select(it => it.Reward!.Amount));
        _resourceBonuses.Add(Fake<IResourceBonusCalculator>.New().On(nameof(IResourceBonusCalculator.GetResourceBonusAmount), arguments => arguments[0] is ResourceType.gems ? 4 : 0).Object);
        // The first turn, without bonuses, adds 2 gems. The second adds 2 and the resource bonus
        // of 4, but not the 3 of the reward bonus.
        foreach (bool applyBonuses in new[] { false, true }) _loot.ApplyReward(Reward.ForResource(ResourceType.gems, 2), applyBonuses, LootSource.Quest);
        // What is added to the reward itself counts only for those who read it there.
        Assert.Equal(2 + 2 + 4, _resources.GetResourceAmount(ResourceType.gems));
        Assert.Equal([2, 5], _quests.Calls.Where(call => call.Operation == nameof(IQuestEventHandler.RewardApplied)).Select(call => ((Reward)call.Arguments[0]!).Amount));
        // The quest handler gets two numbers that must not be mixed up: the reward with its reward
        // bonus, 2 + 3 = 5, and the amount that reached the resources, 2 + 4 = 6.
        Assert.Equal([2, 6], _quests.Calls.Where(call => call.Operation == nameof(IQuestEventHandler.RewardApplied)).Select(call => call.Arguments[1]));
    }

    /// <summary>
    /// Weights are numbers of balls here, two of gold and one of gems. Draw 0 takes the first ball
    /// left, so the three come out in order and the fourth roll finds a full urn again. What is
    /// left has to be kept between rolls.
    /// </summary>
    [Fact]
    public void AnUrnGivesEverythingOnceBeforeItIsFilledAnew()
    {
        Assert.Equal("gold 1 Base", Roll("urn", 0).Single());
        Assert.Equal("gold 1 Base", Roll("urn", 0).Single());
        Assert.Equal("gems 1 Base", Roll("urn", 0).Single());
        Assert.Equal("gold 1 Base", Roll("urn", 0).Single());
    }

    [Fact]
    public void MissesMakeAHitMoreLikely()
    {
        // The part before # names the counter of misses, as the last check shows; the rest is an
        // ordinary reference with a chance.
        const string Reference = "Standard_c1_5#gold%1/4";
        Assert.Equal(25, _loot.CalculatePossibleReward(Reference, LootSource.Chance, null, null).ProbabilityWithMercySystem);
        // Draw 3 is the highest of 0 to 3 and loses. One miss is still below the threshold of 2,
        // so the next roll has the plain chance as well.
        Assert.Empty(Roll(Reference, 3));
        Assert.Empty(Roll(Reference, 3));
        // Two misses: the chance weighs 1 more, and lost stays at 3.
        PossibleReward next = _loot.CalculatePossibleReward(Reference, LootSource.Chance, null, null);
        // In percent: 1 of 4 is 25, and 2 of 2 + 3 is 40. The plain chance stays readable beside
        // the raised one.
        Assert.Equal((25, 40, true), (next.Probability, next.ProbabilityWithMercySystem, next.IsUsingMercySystem));
        // Draw 1 wins only through the added weight, as the plain chance wins with 0 alone. The
        // hit then sets the counter back to 0.
        Assert.Single(Roll(Reference, 1));
        Assert.Equal(0, _data.GetMercyMisses("Standard_c1_5"));
    }

    /// <summary>
    /// The fast victory adds half of the Base gold, 5 for 10. The multiplier adds 20 percent of
    /// Base and star gold together, 22 for 110, and does not count the 5. Gems bring nothing extra.
    /// Fractions do not get lost: with 1 and 1, the shares 0.5 and 0.4 both become 1.
    /// </summary>
    [Theory]
    [InlineData(10, 100, 5, 22)]
    [InlineData(1, 1, 1, 1)]
    public void AFastVictoryGivesMoreGold(int usual, int star, int fast, int more)
    {
        LootResult result = _loot.ProcessBattleRewardsLocally(
            GameMode.Campaign, _random.Object, [new(LootSource.Base, $"gold:{usual}"), new(LootSource.Star1, $"gold:{star}"), new(LootSource.Base, "gems:50")], true, 20, LootSource.Chest, null);
        Assert.Equal([$"gold {usual} Base", $"gold {star} Star1", "gems 50 Base", $"gold {fast} LightningVictory", $"gold {more} LootMultiplier"], Texts(result));
        Assert.Equal(usual + star + fast + more, _resources.GetResourceAmount(ResourceType.gold));
        // Without a fast victory and with a multiplier of 0 the extra lines are left out rather
        // than given with an amount of 0.
        Assert.Equal(["gold 9 Base"], Texts(_loot.ProcessBattleRewardsLocally(GameMode.Campaign, _random.Object, [new(LootSource.Base, "gold:9")], false, 0, LootSource.Chest, null)));
    }

    /// <summary>
    /// Requirements add up on the way from "outer" to the reward. Of two levels the higher holds, 5
    /// over 3. Only one hero can be kept: for gems h1 from the outer table stays, and the clash
    /// with h2 is logged. A reward that neither table holds, such as "bolt", gives null.
    /// </summary>
    [Theory]
    [InlineData("gold", "5 h1")]
    [InlineData("gems", "5 h1", "Error Reward from drop table inner is configured with multiple heroUnlocked requirements implicitly.")]
    [InlineData("bolt", null)]
    public void ARewardRequiresWhatTheTablesOnTheWayToItRequire(string reward, string? required, params string[] faults)
    {
        RewardDropRequirements? found = _calculator.GetRewardDropRequirementsRewardInDropTable(reward, "outer");
        Assert.Equal(required, found == null ? null : $"{found.minPowerLevel} {found.heroUnlocked}");
        Assert.Equal(faults, _log.Lines);
    }

    [Theory, InlineData(GameMode.Campaign, 5), InlineData(GameMode.PvP, 0)]
    public void AnEventGivesMoreOfItsResourceInItsBattles(GameMode mode, int more)
    {
        // Half as much again of gold, and only in campaign battles: 50 percent of 10 is 5. Gems
        // are not named and stay at 50.
        GameModeExtraRewardEventModuleData bonus = new() { gameModes = [GameMode.Campaign], rewards = new() { resource = new() { category = ResourceCategory.Global, id = "gold", bonusPercentage = 50 } } };
        _events.On(nameof(ILiveEventsProgression.GetAllCurrentlyActiveModulesOfType), _ => new List<GameModeExtraRewardEventModuleData> { bonus });
        LootResult result = _loot.ProcessBattleRewardsLocally(mode, _random.Object, [new(LootSource.Base, "gold:10"), new(LootSource.Base, "gems:50")], false, 0, LootSource.Chest, null);
        // The first two lines are the rewards that were asked for, so what follows them is the
        // event's share, or nothing in PvP.
        Assert.Equal(more > 0 ? [$"gold {more} LiveEvent"] : [], Texts(result).Skip(2));
        Assert.Equal((10 + more, 50), (_resources.GetResourceAmount(ResourceType.gold), _resources.GetResourceAmount(ResourceType.gems)));
    }

    /// <summary>Some heroes drop only for those who have come far enough in a campaign.</summary>
    [Theory, InlineData(4, ""), InlineData(5, "h1")]
    public void SomeHeroesWaitForABattle(int won, string expected)
    {
        // The level counts from one and the battles from zero: level 5 needs location 4, which the
        // fake reports as won for 5 victories but not for 4.
        UnitEligibilityRequirements needed = new() { canDropIfHeroUnlocked = true, campaign = new() { campaignType = CampaignType.Standard, campaignId = "c", level = 5 } };
        _units.On(nameof(IUnitProgression.GetLineupUnitsEligibility), _ => new Dictionary<string, UnitEligibilityRequirements?> { ["h1"] = needed });
        // Other campaign ids get null, so the hero is found only if the requirement's own id is
        // looked up.
        _campaigns.On(nameof(ICampaignProgressions.GetCampaign), arguments => (string)arguments[1]! != "c" ? null
            : Fake<ICampaignProgression>.New().On(nameof(ICampaignProgression.HasWonLocation), location => (int)location[0]! < won).Object);
        Assert.Equal(expected, string.Join(' ', _loot.GetEligibleUnits()));
    }

    /// <summary>A product of the shop names no event: it is for the pass that is there.</summary>
    [Theory]
    [InlineData(RewardType.BattlePassPremium, "a", nameof(IBattlePassProgression.UnlockPremiumLocally), "now")]
    [InlineData(RewardType.BattlePassPremiumStarter, "a", nameof(IBattlePassProgression.UnlockPremiumLocally), "now")]
    [InlineData(RewardType.BattlePassExtraPremium, "a", nameof(IBattlePassProgression.UnlockExtraPremiumLocally), "now")]
    [InlineData(RewardType.BattlePassPremium, "a", nameof(IBattlePassProgression.UnlockPremiumLocally), "its own", "its own")]
    [InlineData(RewardType.LiveEventFeature, "stamina.staminaAdRefresh.freeAdViewRefresh", nameof(ILiveEventsStaminaProgression.UnlockFreeAdViewRefreshLocally), "its own", "its own")]
    public void WhatWasPaidForOpensInItsEvent(RewardType type, string id, string operation, string expected, string? ownEvent = null)
    {
        // The event that is visible now. It is used when the reward names none; a reward with its
        // own event opens there instead.
        _pass.On(nameof(IBattlePassProgression.GetModelOfCurrentlyVisibleEvent), _ => Fake<IBattlePassModel>.New().On(nameof(IBattlePassModel.GetLiveEventId), _ => new LiveEventId("now")).Object);
        _loot.ApplyReward(Reward.ForRewardDtoWithLiveEvent(new() { type = type, id = id, amount = 1 }, ownEvent == null ? null : new(ownEvent)), false, LootSource.Purchase);
        // Both fakes are searched, as premium passes open in one and the live event feature in the
        // other. The starter pass opens through the same call as the ordinary premium.
        Assert.Equal([new LiveEventId(expected)], _pass.Calls.Concat(_tokens.Calls).Single(call => call.Operation == operation).Arguments);
        Assert.Empty(_log.Lines);
    }

    [Fact]
    public void WhoWinsThreeOfAnItemHasThree()
    {
        // Each copy is created by a call of its own, so an amount of 3 has to lead to three calls.
        _loot.ApplyReward(Reward.ForRewardDto(new() { type = RewardType.Item, id = "sword", amount = 3 }), false, LootSource.Chest);
        Assert.Equal(3, _items.Calls.Count(call => call.Operation == nameof(IItemProgression.CreateAndGetInventoryItem)));
    }

    /// <summary>What a page shows is what the player got.</summary>
    [Fact]
    public void RewardsAreShownWithTheirBonusAndOfOneKindTogether()
    {
        // The bonus depends on the resource or, for shards, on the hero's id: 4 for gems, 1 for h1
        // and none for gold or h3.
        _resourceBonuses.Add(Fake<IResourceBonusCalculator>.New().On(nameof(IResourceBonusCalculator.GetXpBonusAmount), _ => 2)
            .On(nameof(IResourceBonusCalculator.GetResourceBonusAmount), arguments => arguments[0] is ResourceType.gems ? 4 : arguments[1] is "h1" ? 1 : 0).Object);
        LootReward Won(Reward reward, LootSource source = LootSource.Base) => new() { Reward = reward, Source = source };
        LootResult loot = new()
        {
            Rewards = [Won(Reward.ForResource(ResourceType.gems, 2)), Won(Reward.ForXp(Reward.BattlePassXpId, 5)), Won(Reward.ForResource(ResourceCategory.Shards, "h1", 3)), Won(Reward.ForResource(ResourceType.gold, 2))],
        };
        Assert.Equal(["gems 6 Base", "battlepass 7 Base", "h1 4 Base", "gold 2 Base"], Texts(_loot.AddResourceBonusAmount(loot, LootSource.Quest)));
        // The bonuses were written into this loot itself, which is why gems and experience still
        // carry them in the next check.
        loot.Rewards.AddRange([Won(Reward.ForResource(ResourceType.gold, 5)), Won(Reward.ForResource(ResourceType.gold, 1), LootSource.Star1), Won(Reward.ForResource(ResourceCategory.Shards, "h3", 3))]);
        // Lines are joined only if kind, id and source agree: gold from Base becomes 2 + 5 = 7,
        // while gold from Star1 stays apart, as do the shards of h3 from those of h1.
        Assert.Equal(["gems 6 Base", "battlepass 7 Base", "h1 4 Base", "gold 7 Base", "gold 1 Star1", "h3 3 Base"], Texts(new() { Rewards = loot.Rewards.GroupRewardsByTypeAndLootSource() }));
        // The list itself stays as it was.
        Assert.Equal(2, loot.Rewards[3].Reward!.Amount);
    }

    /// <summary>It pays afterwards what the week would have brought with it, and once.</summary>
    [Fact]
    public void ABonusOfANewHeroCountsForTheWholeWeek()
    {
        DateTime start = DateTime.UnixEpoch;
        // Day 1 lies within the bonus week, which ends at day 7, and within the release, which
        // runs for 14 days.
        _now = start.AddDays(1);
        EventCurrencyBonusDto week = new() { start = $"{start.ToMillisSince1970Long()}", end = $"{start.AddDays(7).ToMillisSince1970Long()}", details = new() { ecBonusPayouts = 3 } };
        LiveEventProgressionData release = new() { activeTimeSlot = new(start, start.AddDays(14)), components = [new HeroReleaseEventModuleData { ecBonuses = [week] }] };
        _events.On(nameof(ILiveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType), _ => new List<LiveEventProgressionData> { release });
        // Payouts that wait in the inbox are paid as they lie there.
        HreDailyRewardInboxItem Letter(int day, bool claimed = false) => new()
        {
            createdAt = start.AddDays(day).ToMillisSince1970Long(), claimed = claimed,
            rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "hreCurrency", amount = 40 }],
        };
        // Only the first letter is raised, from 40 to 45. The second is already claimed, and the
        // third was created on day 9, after the week had ended.
        List<IInboxItem> letters = [Letter(1), Letter(1, claimed: true), Letter(9)];
        _inbox.On(nameof(IInboxProgression.GetInboxItems), _ => letters);
        // The reward's type is Unknown, so it is its id that marks it as the bonus. The second
        // turn must change nothing.
        for (int i = 0; i < 2; i++) _loot.ProcessRewardLocally(Reward.ForRewardDto(new() { type = RewardType.Unknown, id = HeroReleaseEventProgression.EC_BONUS_REWARD_ID, amount = 5 }), LootSource.Inbox);
        // Three payouts at 5 each make 15, and the bonus is noted on the week. Counted twice it
        // would be 30.
        Assert.Equal((15, 5), (_resources.GetResourceAmount(ResourceType.hreCurrency), week.details.ecBonus?.amount));
        Assert.Equal([45, 40, 40], letters.ConvertAll(it => ((HreDailyRewardInboxItem)it).rewards!.Sum(reward => reward.amount)));
    }
}
