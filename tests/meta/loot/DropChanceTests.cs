/*
 * Checks how drop tables, chests and mercy counters become the chances a player is shown. The
 * constructor builds a small set of tables and a loot calculator over it, and hands both to the
 * chance calculator, with fakes answering for the player. Tests ask for a tree of entries, which
 * Text turns into one line to compare. xUnit makes a new instance for each test case, so a test
 * may change misses or tables without touching the next.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class DropChanceTests
{
    /// <summary>
    /// Misses by counter name. The fake progression hands out this same dictionary, so the
    /// calculators read what a test writes here after construction.
    /// </summary>
    private readonly Dictionary<string, int> _misses = [];
    private readonly GameConfigDto _config;
    private readonly DropChanceCalculator _chances;
    private readonly LootCalculator _loot;

    public DropChanceTests()
    {
        _config = new()
        {
            globalValues = new(),
            loot = new()
            {
                chests = [],
                dropTables = new()
                {
                    ["roll"] = Table("randomRoll", Skip, Entry("gold", 2, 4, weight: 1), Entry("gems", 1, 1, weight: 3)),
                    ["one"] = Table("randomRoll", Skip, Entry("gold", 2, 4, weight: 1)),
                    ["deep"] = Table("dropAll", Deep, Entry("gold", 5, 0), Entry("roll", 1, 1, type: "dropTable")),
                    ["stop"] = new() { type = "randomRoll", detailedProbabilities = Stop, hardcodedDrops = ["gold"], rewards = [Entry("gold", 1, 1, weight: 1)] },
                    ["mix"] = Table("randomRoll", Skip, Entry("deep", 1, 1, weight: 1, type: "dropTable"), Entry("stop", 2, 3, weight: 1, type: "dropTable")),
                    ["many"] = Table("dropAll", Skip, Entry("roll", 2, 3, type: "dropTable")),
                    ["power"] = Table("powerLevel", Skip, Entry("gold", 1, 1, level: 1), Entry("gold", 3, 3, level: 3), Entry("gold", 9, 9, level: 9)),
                    ["loop"] = Table("randomRoll", Deep, Entry("loop", 1, 1, weight: 1, type: "dropTable"), Entry("gold", 1, 1, weight: 1)),
                    ["mercy"] = new()
                    {
                        type = "mercy", detailedProbabilities = Deep, mercy = new() { counterName = "m", threshold = 1 },
                        rewards = [new() { type = "reward", reward = "gems", amountMin = 1, weight = 1, isMercyTarget = true },
                            new() { type = "reward", reward = "gold", amountMin = 1, weight = 9, mercyWeightAdjustment = -3 }],
                    },
                },
                dropTableRewardViews = new() { ["mix"] = new() { detailedProbabilities = Stop } },
            },
        };
        _loot = new(_config, new TestLog());
        Fake<ILootProgression> progression = Fake<ILootProgression>.New().On(nameof(ILootProgression.GetMercyMissState), _ => _misses);
        _loot.Initialize(progression.Object);
        // Level 4 lies between the "power" entries for 3 and 9, so the one for 3 applies. The
        // chest's rewards come from the fake, since the config has no chests.
        _chances = new(
            _loot, Fake<IPlayerProgression>.New().On(nameof(IPlayerProgression.GetPowerLevel), _ => new Level(4)).Object,
            Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestConfigRewards), _ => new[] { "one", "gems:3%1/4" }).Object,
            Placeholder.Of<IUnitProgression>(), progression.Object, _config, Placeholder.Of<INewPlayerBoostProgression>());
    }

    /// <summary>
    /// Skip puts a table's contents in its place, Deep shows the table with its contents nested
    /// below, and Stop shows the table alone.
    /// </summary>
    private const DropTableProbabilityHandling Skip = DropTableProbabilityHandling.SkipStep, Deep = DropTableProbabilityHandling.GoDeeper, Stop = DropTableProbabilityHandling.StopHere;

    private static DropTableConfigDto Table(string type, DropTableProbabilityHandling handling, params List<KalnRewardConfigDto> rewards) =>
        new() { type = type, detailedProbabilities = handling, rewards = rewards };
    /// <summary>
    /// A maximum of 0, as for gold in "deep", is shown as the minimum, 5-5. Only a level above 0
    /// sets a requirement.
    /// </summary>
    private static KalnRewardConfigDto Entry(string reward, int min, int max, int weight = 0, int level = 0, string type = "reward") =>
        new() { type = type, reward = reward, amountMin = min, amountMax = max, weight = weight, minPowerLevel = level > 0 ? new(level) : default };

    private static string Text(IEnumerable<DropChanceEntry> entries) => string.Join(", ", entries.Select(entry =>
        $"{entry.Id} {entry.MinAmount}-{entry.MaxAmount} {entry.Probability}{(entry.HasHardcodedDrops ? "!" : "")}{(entry.Entries != null ? $" ({Text(entry.Entries)})" : "")}"));

    /// <summary>
    /// Where a table is skipped, its chance and amount are multiplied into its contents: "roll%1/2"
    /// gives gold 0.5 × 0.25 = 0.125, and "many" gives gold 2 × 2 to 3 × 4. Below a nested table
    /// chances are relative to it, so gold in "deep" stays at 1 although "deep" has 0.5. The entry
    /// of "loop" that leads back to itself is left out, and gold keeps its 0.5.
    /// </summary>
    [Theory]
    [InlineData("gold:5%1/4", "gold 5-5 0.25")]
    [InlineData("roll%1/2", "gold 2-4 0.125, gems 1-1 0.375")]
    [InlineData("one:3", "gold 6-12 1")]
    [InlineData("roll:3", "gold 6-12 0.25, gems 3-3 0.75")]
    [InlineData("many", "gold 4-12 0.25, gems 2-3 0.75")]
    [InlineData("stop:3", "stop 3-3 1!")]
    [InlineData("mix", "deep 1-1 0.5 (gold 5-5 1, gold 2-4 0.25, gems 1-1 0.75), stop 2-3 0.5!")]
    [InlineData("power", "gold 3-3 1")]
    [InlineData("loop", "loop 1-1 1 (gold 1-1 0.5)")]
    public void TablesAreShownWithTheChancesOfWhatIsInThem(string table, string expected) => Assert.Equal(expected, Text(_chances.BuildDropChanceTree(table, false, false)));

    [Fact]
    public void ChestsAndRewardListsShowTheirTables()
    {
        Assert.Equal("gold 2-4 1, gems 3-3 0.25", Text(_chances.BuildDropChanceTree(new ChestId("c"), false)));
        // The reward view of "mix" says Stop and wins over the table's own Skip here, though not
        // in the tree.
        Assert.Equal("mix 1-1 1", Text(_chances.GetRewardList("mix")));
        // The list is flat, yet chances are not multiplied by that of "deep": its gold stays at 1,
        // not 0.5.
        Assert.Equal(["gold 1", "gold 0.25", "gems 0.75", "stop 0.5"], _chances.GetPossibleRewards("mix", LootSource.Chest).Select(possible => $"{possible.Reward!.Id} {possible.Probability}"));
        // No player progression is passed, and the entry for level 1 comes out, not the one for
        // level 3.
        Assert.Equal("gold 1-1 1", Text(PossibleRewardUtil.GetRewardList(_loot, _config, "power")));
        Assert.Equal(["gold 2-4", "gems 1-1"], PossibleRewardUtil.CalculatePossibleRewards(_loot, [new("gold:2-4%1/2"), new("gems")]).Select(possible => $"{possible.Reward!.Id} {possible.MinAmount}-{possible.MaxAmount}"));
        Assert.Empty(PossibleRewardUtil.CalculatePossibleRewards(_loot, null));
        Assert.Equal("gems", _chances.BuildDropChanceTree("mix", false, false).FindDropChanceEntry("gems")?.Id);
    }

    /// <summary>
    /// The losing entry weighs 9 and loses 3 with each miss: the chance is 1/10, then 1/7, and
    /// after three misses 1/1. The fourth roll in a row is therefore certain.
    /// </summary>
    [Theory]
    [InlineData(0, 0.1, 4, false)]
    [InlineData(1, 1 / 7.0, 3, false)]
    [InlineData(3, 1, 1, true)]
    public void MissesMakeAHitCertain(int misses, double chance, int rollsLeft, bool isNext)
    {
        _misses["m"] = misses;
        DropChanceEntry entry = _chances.BuildDropChanceTree("mercy", true, false).FindDropChanceEntry("mercy")!;
        DropChanceWithMercyDetails details = entry.MercyDetails!;
        Assert.Equal((misses >= 1, 4, rollsLeft, isNext), (details.isMercySystemActive, details.totalRollsForGuaranteedHit, details.rollsLeftForGuaranteedHit, details.isNextRollGuaranteedHit));
        Assert.Equal(chance, details.chanceOfHit, 6);
        Assert.Equal(chance - 0.1, details.chanceOfHitFromMercySystem, 6);
        Assert.Equal(chance, entry.Entries![0].Probability, 6);
    }

    [Fact]
    public void NothingIsPromisedThatNeverBecomesCertain()
    {
        // Without an adjustment the losing weight stays 9 however often the player misses, so no
        // number of rolls makes a hit certain, and both counts are 0.
        _config.loot.dropTables["mercy"].rewards[1].mercyWeightAdjustment = null;
        DropChanceWithMercyDetails details = _chances.BuildDropChanceTree("mercy", true, false)[0].MercyDetails!;
        Assert.Equal((0, 0, false), (details.totalRollsForGuaranteedHit, details.rollsLeftForGuaranteedHit, details.isNextRollGuaranteedHit));
    }

    [Fact]
    public void EqualLinesAreShownAsOne()
    {
        // Certain lines of one resource are summed, 5 + 10 + 5 = 20. Uncertain ones are not: two
        // equal lines of one gem become a multiplier of 2, and the line of two gems stays apart.
        List<DropChanceEntry> entries = [Line("gold", 5, 1), Line("gems", 1, 0.5), Line("gold", 10, 1), Line("gems", 1, 0.5), Line("gold", 5, 1), Line("gems", 2, 0.5)];
        Assert.Equal(
            ["gold 20-20 x1 +2", "gems 1-1 x2 +1", "gems 2-2 x1 +1"],
            DropChanceCalculator.GetStackedEntries(entries).Select(line => $"{line.Entry.Id} {line.Entry.MinAmount}-{line.Entry.MaxAmount} x{line.AmountMultiplier} +{line.AmountAdditive}"));

        static DropChanceEntry Line(string id, int amount, double probability) =>
            new() { Id = id, Reward = Reward.ForResource(ResourceCategory.Global, id, amount), MinAmount = amount, MaxAmount = amount, Probability = probability };
    }
}
