/*
 * Checks how ElderShopProgression sells shards and when it opens. The constructor surrounds it
 * with fakes that read and write the fields below at the moment of each call, so a test can change
 * _progress, _isUsed or _isUnlocked between two calls without building the shop anew. Effects are
 * read from the result and the fields, and from the calls that _events, _resources and _products
 * have recorded. xUnit makes a new instance for each test case, so shards sold in one are back in
 * the next.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class ElderShopTests
{
    private readonly Dictionary<string, int> _shards = new() { ["far"] = 30, ["near"] = 30, ["absent"] = 30, ["empty"] = 0 };
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New();
    private readonly Fake<IResourceProgression> _resources = Fake<IResourceProgression>.New();
    private readonly ElderShopProgression _shop;
    private int _progress = 5;
    private bool _isUnlocked, _isUsed = true;

    public ElderShopTests()
    {
        // "absent" is left out although it has 30 shards, which separates owning a hero from
        // having shards of it.
        string[] owned = ["far", "near", "empty"];
        _resources.On(nameof(IResourceProgression.GetResourceAmount), arguments => _shards[(string)arguments[1]!])
            .On(nameof(IResourceProgression.GetAllAmountsOfCategory), _ => _shards)
            .On(nameof(IResourceProgression.ReduceResourceLocally), arguments => _shards[(string)arguments[1]!] -= (int)arguments[2]!);
        _shop = new(
            new() { shardsToElderShopCurrencyConversionRate = 10, unitProgressionIndexNeeded = 5 },
            Fake<IUnitProgression>.New().On(nameof(IUnitProgression.HasUnitUnlocked), arguments => owned.Contains(arguments[0]))
                .On(nameof(IUnitProgression.GetProgressionLevel), arguments => (string)arguments[0]! == "near" ? 4 : _progress)
                .On(nameof(IUnitProgression.GetIdsOfUnlockedUnits), _ => new DisposableQMHashSet<string> { "far", "near", "empty" }).Object,
            _resources.Object,
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.UseElderShop), _ => _isUsed).On(nameof(IFeatureUnlocker.HasUnlockedElderShop), _ => _isUnlocked)
                .On(nameof(IFeatureUnlocker.UnlockElderShopLocally), _ => _isUnlocked = true).Object,
            _events.Object, _products.Object);
    }

    /// <summary>
    /// The amount is held between 0 and what is there: 50 asked of 30 sells 30, at 10 each for 300.
    /// With -4 nothing is sold, yet the event service is still called, unlike for a hero who is
    /// refused.
    /// </summary>
    [Theory]
    [InlineData("far", 50, 0, 300, true)]
    [InlineData("far", 10, 20, 100, true)]
    [InlineData("far", -4, 30, 0, true)]
    [InlineData("near", 10, 30, 0, false)]
    [InlineData("absent", 10, 30, 0, false)]
    [InlineData("empty", 10, 0, 0, false)]
    public void SellsShardsOfHeroesWhoHaveComeFarEnough(string unit, int amount, int left, int gained, bool isTold)
    {
        var result = _shop.SellShards(unit, amount);
        Assert.Equal((left, gained), (result.Shards.Amount, result.Gained.Amount));
        Assert.Equal(isTold, _events.Calls.Count == 1);
        Assert.Equal(gained, _resources.Calls.Where(call => call.Operation == nameof(IResourceProgression.AddResourceLocally)).Sum(call => ((ResourceAmount)call.Arguments[0]!).Amount));
    }

    [Fact]
    public void OpensWithTheFirstHeroWhoComesFarEnough()
    {
        // Only "far" counts: "near" stands at 4 of the 5 needed, and "empty" has no shards.
        Assert.Equal(1, _shop.GetAmountOfEligibleUnitsWithExcessShards());
        _progress = 4;
        _shop.Init();
        _shop.UnlockFeatureIfNecessaryAfterProgressionIndexChange("far");
        Assert.False(_isUnlocked);
        // Also while it is switched off, so that it is open at once when it comes.
        (_progress, _isUsed) = (5, false);
        _shop.Init();
        Assert.Equal((true, 0), (_isUnlocked, _shop.SellShards("far", 10).Gained.Amount));
        _isUsed = true;
        _isUnlocked = false;
        _shop.UnlockFeatureIfNecessaryAfterProgressionIndexChange("far");
        _shop.UnlockFeatureIfNecessaryAfterProgressionIndexChange("far");
        Assert.True(_isUnlocked);
        // One call in the whole test, though the shop opened twice and was asked again while open.
        Assert.Single(_products.Calls);
    }
}
