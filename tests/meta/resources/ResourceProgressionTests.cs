/*
 * Runs crafting, affordability, spending and gaining of resources against a real in-memory store,
 * with the other services faked. Each case writes amounts straight into the store, makes its call
 * and reads the store back. xunit builds a new instance for each case, so neither amounts nor
 * recorded quest calls carry over.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class ResourceProgressionTests
{
    private readonly ResourcesProgressionData _data = new();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly ResourceProgression _resources;

    public ResourceProgressionTests()
    {
        static ResourceConfigDto Some(ResourceCategory category, string id, int amount) => new() { category = category.ToConfigString(), id = id, amount = amount };
        // Another recipe has the same name among other resources.
        ResourceCraftingRecipeDto other = new() { resource = Some(ResourceCategory.Shards, "Rare", 1), cost = Some(ResourceCategory.Global, "gems", 1) };
        ResourceCraftingRecipeDto recipe = new()
        {
            resource = Some(ResourceCategory.ItemAscensionResource, "Rare", 2), cost = Some(ResourceCategory.Global, "gold", 10), ingredients = [Some(ResourceCategory.ItemAscensionResource, "Common", 3)],
        };
        _resources = new(
            _data, Placeholder.Of<IGameEventService>(), Placeholder.Of<IUserProgressionSave>(), new NullLogger(), _quests.Object, new() { recipes = [other, recipe] },
            new() { ["gems"] = 100 });
    }

    [Theory]
    [InlineData(20, 6, true)]
    [InlineData(19, 6, false)]
    [InlineData(20, 5, false)]
    public void WhatIsMadeIsPaidForInFull(int gold, int ingredients, bool isMade)
    {
        _data.SetResource(ResourceType.gold, gold);
        _data.SetResource(ResourceCategory.ItemAscensionResource, "Common", ingredients);
        // The 2 counts runs of the recipe, not pieces: 2 x 10 gold and 2 x 3 Common give 2 x 2 = 4
        // Rare. With one gold or one Common too few, nothing is taken or made.
        _resources.Craft(new(ResourceCategory.ItemAscensionResource, "Rare", 2), fromWhereToFind: false);
        Assert.Equal(isMade ? (0, 0, 4) : (gold, ingredients, 0), (_data.GetResourceAmount(ResourceType.gold), Get("Common"), Get("Rare")));

        int Get(string id) => _data.GetResourceAmount(ResourceCategory.ItemAscensionResource, id);
    }

    /// <summary>A state that somebody has changed by hand can hold any number, also as a price.</summary>
    [Theory]
    [InlineData(int.MinValue, int.MinValue, false), InlineData(5, -1, false), InlineData(int.MinValue, 0, true), InlineData(5, 5, true), InlineData(5, 6, false)]
    public void NobodyPaysLessThanNothing(int has, int price, bool canPay)
    {
        // Comparing the two numbers is not enough: a negative price is refused even when the
        // balance equals it, and a price of 0 can be paid from int.MinValue.
        _data.SetResource(ResourceType.gold, has);
        Assert.Equal(canPay, _resources.HasResourceAmount(ResourceType.gold, price));
    }

    /// <summary>Also above the cap, and where nothing was left.</summary>
    [Fact]
    public void WhatIsGivenBackWasNeverSpent()
    {
        // Reset empties the store in between, so all 130 must come back although an ordinary gain
        // stops at 100.
        _data.SetResource(ResourceType.gems, 130);
        _resources.ReduceResourceLocally(ResourceType.gems, 130);
        _data.Reset();
        _resources.GiveBackLocally(ResourceType.gems, 130);
        Assert.Equal(130, _data.GetResourceAmount(ResourceType.gems));
        // Spending is reported as a positive amount and giving back as a negative one, so the two
        // cancel out for quests.
        Assert.Equal([130, -130], _quests.Calls.Select(call => call.Arguments[2]));
    }

    /// <summary>
    /// The cap limits the gain, not the balance: 80 + 50 stops at 100, but 120 is neither raised
    /// nor cut down.
    /// </summary>
    [Theory]
    [InlineData(80, 15, false, 95)]
    [InlineData(80, 50, false, 100)]
    [InlineData(80, 50, true, 130)]
    [InlineData(120, 5, false, 120)]
    public void AGainFillsUpToTheCap(int before, int gained, bool ignoresCap, int after)
    {
        _data.SetResource(ResourceType.gems, before);
        _resources.AddResourceLocally(ResourceType.gems, gained, ignoresCap);
        Assert.Equal(after, _data.GetResourceAmount(ResourceType.gems));
    }
}
