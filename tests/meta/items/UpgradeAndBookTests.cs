/*
 * Checks how upgrades are crafted, consumed and planned from their parts, and how experience books
 * are counted and found ready for use. The constructor wires an UpgradeProgression to saved
 * counts, a purse with 10 gold and a fake event service. A test sets counts and gold, calls the
 * progression, and then reads the purse, the counts and the recorded calls for the outcome. xUnit
 * builds a new instance for each test, so no state carries over. The tests of crafting plans and
 * books build a progression of their own but pay from the same purse.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class UpgradeAndBookTests
{
    private readonly Purse _purse = new() { ["gold"] = 10 };
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly UpgradeProgressionData _saved = new();
    private readonly UpgradeProgression _upgrades;

    public UpgradeAndBookTests() => _upgrades = new(
        _saved, Placeholder.Of<IUserProgressionSave>(), _purse.Fake.Object, new()
        {
            ["a"] = new() { rarity = "Common", gold = 1 },
            ["b"] = new() { rarity = "Common", gold = 1 },
            ["crafted"] = new() { rarity = "Legendary", gold = 7, crafting = [new() { id = "a", amount = 3 }, new() { id = "b", amount = 1 }] },
        },
        _events.Object, new NullLogger());

    [Fact]
    public void AnUpgradeIsCraftedFromOthersForGold()
    {
        _saved.AddUpgrade("a", 3);
        _purse["gold"] = 0;
        // Gold is 0 here too, yet the answer names the missing "b", so parts are judged ahead of
        // the price. "a" has no crafting list and is therefore Invalid.
        Assert.Equal((OperationRequirements.MissingDependencies, OperationRequirements.Invalid), (_upgrades.CanUpgradeBeCrafted("crafted"), _upgrades.CanUpgradeBeCrafted("a")));
        _saved.AddUpgrade("b", 2);
        // The parts suffice now, but the price of 7 is not covered. The attempt must fail without
        // telling the server.
        _upgrades.CraftUpgrade("crafted");
        Assert.Empty(_events.Calls);
        _purse["gold"] = 10;
        _upgrades.CraftUpgrade("crafted");
        // 10 - 7 leaves 3 gold, 3 - 3 leaves no "a", and 2 - 1 leaves one "b".
        Assert.Equal((3, 1, 0, 1), (_purse["gold"], _upgrades.GetAmount("crafted"), _upgrades.GetAmount("a"), _upgrades.GetAmount("b")));
        Assert.Equal("crafted", Assert.Single(_events.Calls, call => call.Operation == nameof(IGameEventService.CraftUpgrade)).Arguments[0]);
        // An id without configuration must not show up in the list, and neither does "a", whose
        // count is 0.
        _saved.AddUpgrade("given up", 1);
        Assert.Equal(["b", "crafted"], _upgrades.GetUpgrades().Select(upgrade => upgrade.Id).Order());
        Assert.True(_upgrades.CompareWith(_upgrades.GetUpgrade("crafted"), _upgrades.GetUpgrade("a")) < 0);
    }

    [Fact]
    public void WhatIsCraftedForAHeroIsPaidOnce()
    {
        _saved.AddUpgrade("a", 3);
        // "b" is missing, so neither gold nor "a" may be touched: there is no partial payment.
        _upgrades.ConsumeUpgradeLocally("crafted");
        Assert.Equal((10, 3), (_purse["gold"], _upgrades.GetAmount("a")));
        _saved.AddUpgrade("b", 1);
        _upgrades.ConsumeUpgradeLocally("crafted");
        // The crafted upgrade is used up at once. That leaves no entry in the save, and the 7 gold
        // are paid a single time.
        Assert.Equal((3, 0), (_purse["gold"], _saved.upgrades.Count));
        // One that is there is taken before anything is crafted.
        foreach (var (id, amount) in new[] { ("a", 3), ("b", 1), ("crafted", 1) }) _saved.AddUpgrade(id, amount);
        _upgrades.ConsumeUpgradeLocally("crafted");
        Assert.Equal(["a", "b"], _saved.upgrades.Keys.Order());
        Assert.Empty(_events.Calls);
    }

    [Theory]
    [InlineData(3, 1)]
    [InlineData(4, 0)]
    public void WhatTwoPartsAreMadeOfSufficesForBothOrIsMissing(int ore, int missing)
    {
        // Both halves share this recipe, so they compete for the same ore: 2 + 2 makes 4, and with
        // 3 in stock 1 is missing.
        UpgradeConfigDto part = new() { rarity = "Rare", gold = 2, crafting = [new() { id = "ore", amount = 2 }] };
        UpgradeProgression upgrades = new(
            _saved, Placeholder.Of<IUserProgressionSave>(), _purse.Fake.Object, new()
            {
                ["ore"] = new() { rarity = "Common", gold = 1 }, ["left"] = part, ["right"] = part,
                ["whole"] = new() { rarity = "Epic", gold = 7, crafting = [new() { id = "left", amount = 1 }, new() { id = "right", amount = 1 }] },
            },
            _events.Object, new NullLogger());
        _saved.AddUpgrade("ore", ore);
        // Without the whole itself its price of 7 stays out, which leaves 2 + 2 = 4 gold for the
        // halves, whether or not ore is missing.
        var plan = CraftingPlan.For(upgrades, "whole", includeItself: false);
        Assert.Equal((missing == 0, missing, 4), (plan.CanBeMade, plan.Missing.GetValueOrDefault("ore"), plan.Gold));
        if (!plan.CanBeMade) return;
        plan.CarryOut(upgrades);
        Assert.Equal((1, 1, 0), (upgrades.GetAmount("left"), upgrades.GetAmount("right"), upgrades.GetAmount("ore")));
    }

    [Fact]
    public void BooksAreCountedAlsoWithoutConfiguration()
    {
        UnlockProgressionData unlocks = new();
        ConsumableProgression books = new(
            new() { xpBooks = [new() { id = "rare", gold = 20, xpIncrease = 5, rarity = "Rare" }] }, new ConsumableProgressionData(), unlocks, _purse.Fake.Object,
            Placeholder.Of<IUserProgressionSave>(), new NullLogger());
        Assert.False(books.IsXpBookUnlocked());
        books.AddXpBookLocally("rare", 1);
        IXpBookModel book = books.GetAllXpBooks().Single();
        Assert.Equal((true, 1, 5, 20, XpBookRarity.Rare, false), (books.IsXpBookUnlocked(), book.GetAmount(), book.GetXp(), book.GetCost(), book.GetRarity(), book.CanAfford()));
        // The one book held costs 20, and the purse has 10.
        Assert.False(books.IsAnyXpBookReadyToBeUsed());
        books.AddXpBookLocally("unknown", 1);
        // A book without configuration still counts as ready, although the purse has not changed.
        Assert.True(books.IsAnyXpBookReadyToBeUsed());
        books.ConsumeXpBookLocally("unknown");
        Assert.False(books.IsAnyXpBookReadyToBeUsed());
    }
}
