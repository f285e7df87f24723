/*
 * Plays the shop through a LocalPlayer that keeps its state in a temporary folder, and checks
 * balances, shelves and rewards after purchases. Tests get their player from Start; a second Start
 * within one test opens the same folder again and so stands for a restart of the game. Balances
 * are set directly beforehand, so that the sums expected afterwards are exact. Some effects are
 * only read after player.Services.Settle(), and what a restart should find is first passed through
 * Update, Keep or Save.
 */
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>The shop of whoever plays without a server.</summary>
[Trait("Category", "Slow")]
public sealed class LocalShopTests : IDisposable
{
    /// <summary>
    /// Static, because xUnit builds a new instance of the class for each test case and the content
    /// would otherwise be loaded each time.
    /// </summary>
    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    private static readonly TrackPurchaseLocationConcern _concern = new(null);

    /// <summary>
    /// One folder per test case: rows of a theory do not see each other's saves, while repeated
    /// calls of Start in one case share them.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-shop").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// Returns the progression of a new player on the shared folder. The shelves must be filled
    /// when it returns, since callers read the merchant's goods at once; hence the fetch comes
    /// first and Settle after it.
    /// </summary>
    private UserProgression Start(out LocalPlayer player)
    {
        player = new(_content, _folder);
        player.Progression.FeatureUnlocker.ForceDownloadDLC();
        player.Progression.productsProgression.FetchMerchantProductsIfNeeded();
        player.Services.Settle();
        return player.Progression;
    }

    [Theory, InlineData("battlePass"), InlineData("battlePassStarter")]
    public void ABattlePassThatWasPaidForOpensItsLane(string name)
    {
        var progression = Start(out var player);
        var pass = MadeUpPlayer.BeginLiveEvent(player, name).liveEventId;
        var offer = progression.BattlePassProgression.GetPremiumProduct(pass)!;
        // Exactly the price is handed out, so a balance of 0 afterwards proves that it was taken
        // once and in full.
        progression.resourceProgression.SetResourceLocally(offer.cost!.resourceType, offer.cost.amount);
        Assert.False(progression.BattlePassProgression.HasUnlockedPremium(pass));
        progression.productsProgression.PurchaseOfferProduct(offer.offerProductId, adPurchase: false);
        Assert.Equal((true, 0), (progression.BattlePassProgression.HasUnlockedPremium(pass), progression.resourceProgression.GetResourceAmount(offer.cost.resourceType)));
    }

    /// <summary>On its last day it can still be seen, but no longer climbed.</summary>
    [Fact]
    public void NobodyPaysForABattlePassThatIsOver()
    {
        var progression = Start(out var player);
        var pass = MadeUpPlayer.BeginLiveEvent(player, "battlePass", daysAgo: 27.5).liveEventId;
        // The first paid lane is already open and gems are at hand, so the refusal has to come
        // from the age of the event. The balance must stay at 1000: a refused purchase costs
        // nothing.
        progression.BattlePassProgression.UnlockPremiumLocally(pass);
        progression.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        progression.productsProgression.PurchaseProduct(new("buyDeluxePass"), _concern, null);
        Assert.Equal((false, 1000), (progression.BattlePassProgression.HasUnlockedExtraPremium(pass), progression.resourceProgression.GetResourceAmount(ResourceType.gems)));
    }

    /// <summary>Also for whoever enters the event only then: from that moment on its tokens are counted.</summary>
    [Theory, InlineData(0.2), InlineData(3)]
    public void AFreeTokenIsOneMore(double daysAgo)
    {
        var progression = Start(out var player);
        var live = MadeUpPlayer.BeginLiveEvent(player, "legendary", daysAgo).liveEventId;
        // Counted before the event is marked as seen, so that entering it must neither add to nor
        // reset what the free token is compared with.
        var before = Count();
        // Without an attempt left the grant below would have nothing to draw on, so this is
        // checked first.
        Assert.True(progression.LiveEventsStaminaProgression.UpdateAndGetCopyOfAdRefreshDetails(live)!.attempts.currentAmount > 0);
        progression.LiveEventsProgression.MarkLiveEventAsSeen(live);
        progression.LiveEventsStaminaProgression.GrantStaminaThroughAdWatch(live);
        player.Services.Settle();
        Assert.Equal(before + 1, Count());

        // Looks the progression up again at each call, so the second count reads the state after
        // the grant.
        int Count() => progression.LiveEventsStaminaProgression.GetStaminaProgression(live)!.GetCurrentAmount();
    }

    /// <summary>Everybody has some to begin with, also those who have played since before there was any.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AmmunitionIsForWhoeverHasAMachineOfWar(bool hasMachine)
    {
        const string machine = "nhorvFerrogast", ammunition = nameof(ResourceType.machinesOfWarAmmo);
        Start(out var before);
        // The entry is removed, not set to 0, so the save looks like one from before this resource
        // existed. The second Start has to bring it to 200.
        before.Data.resources.GetAllAmountsOfCategory(ResourceCategory.Global).Remove(ammunition);
        // This pending unlock is what lets the next call unlock the machine. Without it the same
        // call is made and the machine stays locked.
        if (hasMachine) before.Progression.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, machine, 1);
        before.Progression.UnitProgression.AscentOrEvolveOrUnlockUnit(machine);
        before.Save.Save(UserProgressionSaveType.All);
        before.Update();

        var progression = Start(out _);
        var (shop, amounts) = (progression.productsProgression, progression.resourceProgression);
        // The first amount does not depend on owning a machine; only the offers and the chest
        // below do.
        Assert.Equal((hasMachine, 200), (progression.UnitProgression.HasUnitUnlocked(machine), amounts.GetResourceAmount(ResourceType.machinesOfWarAmmo)));
        Assert.Equal(hasMachine, shop.GetVisibleProductsInDisplayLocation("resources").OfType<RegularShopProduct>().Any(product => product.reward?.Id == ammunition));
        ChestId orders = new("chestOrders");
        Assert.Equal(hasMachine, shop.GetPossibleChestRewards(orders).Exists(possible => possible.Reward?.Id == "ammunition"));
        // Twice, which is more than anybody can carry.
        foreach (var expected in hasMachine ? (int[])[280, 300] : [200, 200])
        {
            // Opening the chest also books its content. With a machine the first one lifts 200 to
            // 280; another 80 would make 360, but the balance stops at 300. Without a machine both
            // leave it at 200.
            shop.GetChestLootResult(new RandomGenerator(), orders, LootSource.Chest);
            Assert.Equal(expected, amounts.GetResourceAmount(ResourceType.machinesOfWarAmmo));
        }
    }

    [Fact]
    public void EachRefillOfStaminaCostsMoreThanTheLast()
    {
        var progression = Start(out _);
        // The stamina is a number read before the purchases, while refills is the live object that
        // is asked again afterwards.
        var (refills, stamina) = (progression.StaminaShopProgression, progression.staminaProgression.GetCurrentAmount());
        progression.resourceProgression.SetResourceLocally(ResourceType.gems, 400);
        for (var i = 0; i < 4; i++) refills.PurchaseCurrentProduct(_concern, false, null);
        // Together the four calls take 300 of the 400 gems, add 180 stamina and use up the
        // refills.
        Assert.Equal((100, 0, stamina + 180), (progression.resourceProgression.GetResourceAmount(ResourceType.gems), refills.GetRemainingRefills(), progression.staminaProgression.GetCurrentAmount()));
    }

    /// <summary>The shop of the elders opens with the first hero who needs no more shards, and takes nothing but what these bring.</summary>
    [Fact]
    public void SpareShardsBuySomething()
    {
        var progression = Start(out var player);
        var (shop, hero) = (progression.productsProgression, progression.UnitProgression.GetUnlockedUnitIds()[0]);
        Assert.Empty(shop.GetVisibleProductsInDisplayLocation("elderShopMerchant"));
        // The shards are there before the shop opens, so that the sales tried in the loop fail for
        // another reason than an empty stock.
        progression.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero, 1000);
        // Each round hands the hero just what the next step costs and takes that step, until the
        // shop unlocks. A hero without listed costs gets nothing and is still moved on.
        while (!progression.FeatureUnlocker.HasUnlockedElderShop())
        {
            // As long as the shop is closed, a sale must bring nothing.
            Assert.Equal(0, progression.ElderShopProgression.SellShards(hero, 1).Gained.Amount);
            foreach (var cost in progression.UnitProgression.GetUnitProgressionChangeCostsOrNull(hero) ?? []) progression.resourceProgression.AddResourceLocally(cost);
            progression.UnitProgression.AscentOrEvolveOrUnlockUnit(hero);
        }
        // Now each shard brings one unit of the currency: 30 sold, 30 owned. The product bought
        // below must cost no more than that.
        progression.ElderShopProgression.SellShards(hero, 30);
        player.Services.Settle();
        Assert.Equal(30, progression.resourceProgression.GetResourceAmount(ResourceType.elderShopCurrency));
        var product = (MerchantShopProduct)shop.GetVisibleProductsInDisplayLocation("elderShopMerchant")[^1];
        Assert.NotEmpty(shop.PurchaseMerchantProduct(product.productId, product.merchantId!, out _)!);
        Assert.Equal(30 - (int)product.costAmount, progression.resourceProgression.GetResourceAmount(ResourceType.elderShopCurrency));
    }

    [Fact]
    public void ThePortalRollsOnceForEachToken()
    {
        var progression = Start(out _);
        var shop = progression.productsProgression;
        HashSet<string> kinds = [];
        var heroes = 0;
        foreach (var portal in shop.GetAllNonEventSummoningPortalIds())
        {
            for (var i = 0; i < 20; i++)
            {
                // Both balances are set anew in each round, so no summon depends on what earlier
                // ones have spent.
                progression.resourceProgression.SetResourceLocally(ResourceType.summoningToken, 4);
                progression.resourceProgression.SetResourceLocally(ResourceType.gems, 540);
                ISummoningPortalResult? result = null;
                // The answer comes through the callback, which must have run before the call
                // returns: a result that is still null fails the type check below.
                shop.SummonFromPortalIfAffordable(portal, null, false, answer => result = answer);
                var rewards = Assert.IsType<LocalSummoningPortalResult>(result).Rewards.ResultBeforeHeroUnlockConversion;
                // The number of rewards follows from the id: ten if it ends in 10, otherwise one.
                // Twenty rounds of each kind make 200 + 20 = 220 rolls.
                Assert.Equal(portal.EndsWith("10") ? 10 : 1, rewards.Count);
                heroes += rewards.Count(reward => reward.Type == RewardType.Hero);
                kinds.UnionWith(rewards.Select(reward => reward.Type.ToString()));
            }
        }
        // 220 rolls, of which no more than 15 in a row miss.
        Assert.InRange(heroes, 7, 60);
        // All four kinds have to turn up and no fifth may, so a new kind of reward in the drop
        // tables must be added here.
        Assert.Equal(["Hero", "Resource", "Upgrade", "XpBook"], kinds.Order());
        var root = progression.DropChanceCalculator.BuildDropChanceTree(shop.GetSummoningPortalDropTableId("summoningPortal10")!, true, false)
            .FindDropChanceEntry(shop.GetSummoningPortalMercyRoot("summoningPortal10")!)!;
        // Fifteen misses in a row are possible, and the sixteenth roll is certain to hit.
        Assert.Equal(16, root.MercyDetails!.totalRollsForGuaranteedHit);
        // Compared to six decimals, because a sum of floating point chances is seldom exactly 1.
        Assert.Equal(1, root.Entries!.Sum(entry => entry.Probability), 6);
    }

    [Fact]
    public void WhatAMerchantSoldDoesNotComeBack()
    {
        var first = Stock(Start(out var player))[0];
        Assert.NotNull(player.Progression.productsProgression.PurchaseMerchantProduct(first.productId, "merchant1", out _));
        // Comes before the second Start, which must find the purchase in the folder.
        player.Update();

        // The variable player now holds the second player, so the Settle calls in the loop below
        // act on that one.
        var progression = Start(out player);
        Assert.Equal(first.purchasesLeft - 1, Stock(progression)[0].purchasesLeft);
        progression.resourceProgression.SetResourceLocally(ResourceType.gems, 100);
        List<RefreshMerchantProductsResult> results = [];
        for (var i = 0; i < 4; i++)
        {
            progression.productsProgression.ManuallyRefreshMerchantProducts("merchant1", (result, _) => results.Add(result));
            player.Services.Settle();
        }
        Assert.Equal(
            [RefreshMerchantProductsResult.Success, RefreshMerchantProductsResult.Success, RefreshMerchantProductsResult.Success, RefreshMerchantProductsResult.OutOfRefreshAttempts], results);
        // Three refreshes at 20 gems take 60 of 100. The fourth could be paid for, so it is
        // refused for want of attempts alone, and it costs nothing.
        Assert.Equal(40, progression.resourceProgression.GetResourceAmount(ResourceType.gems));
        Assert.DoesNotContain(Stock(progression), product => product.productId == first.productId);

        static List<MerchantShopProduct> Stock(UserProgression progression) =>
            progression.productsProgression.GetVisibleProductsInDisplayLocation("merchant").ConvertAll(product => (MerchantShopProduct)product);
    }

    /// <summary>Whenever the game ends after a purchase, the next one knows all of it or nothing: what was paid, what it gave and what is left on the shelf.</summary>
    [Theory]
    [InlineData("product"), InlineData("chest"), InlineData("gift"), InlineData("merchant"), InlineData("refresh"), InlineData("shards")]
    public void APurchaseIsWholeAfterARestart(string kind)
    {
        // Five ways for the game to end, from doing nothing at all to settling and then keeping.
        // The rounds share one folder, so each begins with what the one before left behind.
        foreach (var end in (Action<LocalPlayer>[])[_ => { }, player => player.Keep(), player => player.Update(), player => player.Services.Settle(), player =>
        {
            player.Services.Settle();
            player.Keep();
        }])
        {
            var progression = Start(out var player);
            // Set again in each round, because the rounds before have spent some.
            foreach (var type in (ResourceType[])[ResourceType.gold, ResourceType.gems]) progression.resourceProgression.SetResourceLocally(type, 5000);
            var hero = progression.UnitProgression.GetUnlockedUnitIds()[0];
            if (kind == "shards")
            {
                while (!progression.FeatureUnlocker.HasUnlockedElderShop())
                {
                    foreach (var cost in progression.UnitProgression.GetUnitProgressionChangeCostsOrNull(hero) ?? []) progression.resourceProgression.AddResourceLocally(cost);
                    progression.UnitProgression.AscentOrEvolveOrUnlockUnit(hero);
                }
                // Added only after the climb, so that its steps cannot use up the shards meant for
                // sale.
                progression.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero, 30);
            }
            // The prepared state is settled and kept before the purchase. Otherwise a restart
            // could fall back to something older than the snapshot taken as before.
            player.Services.Settle();
            player.Keep();
            var shop = progression.productsProgression;
            var goods = shop.GetVisibleProductsInDisplayLocation("merchant").Cast<MerchantShopProduct>().ToList();
            var before = Tell(progression);
            switch (kind)
            {
                case "product": shop.PurchaseProduct(new("gold1"), _concern, null); break;
                case "chest": shop.PurchaseProduct(new("buyHero"), _concern, null); break;
                case "gift": Buy(goods.Find(it => it.costAmount == 0)); break;
                case "merchant": Buy(goods.Find(it => it.costAmount > 0 && !it.IsSold)!); break;
                case "refresh": shop.ManuallyRefreshMerchantProducts("merchant1", null); break;
                case "shards": progression.ElderShopProgression.SellShards(hero, 30); break;
            }
            // Taken right after the call, and once more after the ending, since settling may still
            // change what the player has. The next start must match one of the three snapshots
            // entirely.
            var after = Tell(progression);
            end(player);
            var settled = Tell(progression);
            var next = Tell(Start(out _));
            // New goods may come with the next start.
            if (kind == "refresh" && next.StartsWith("4980", StringComparison.Ordinal)) Assert.NotEqual(Shelf(before), Shelf(next));
            else Assert.True(new[] { before, after, settled }.Contains(next), $"\n{before}\n{after}\n{settled}\n{next}");

            // Nothing is bought if the product is null or sold out; the snapshots are then alike
            // and the comparison still holds. Anything else must be sold, or the test fails.
            void Buy(MerchantShopProduct? product)
            {
                // The gift of the day is gone in the second round.
                if (product is { IsSold: false }) Assert.NotNull(shop.PurchaseMerchantProduct(product.productId, product.merchantId!, out _));
            }
        }

        static string Shelf(string told) => told[told.IndexOf("shelf", StringComparison.Ordinal)..];

        // Puts the state into one comparable line: amounts in the order of the enum, then shards,
        // then the shelf with the purchases left. Shards are sorted by key, so the order in which
        // they are stored cannot make equal states differ.
        static string Tell(UserProgression progression)
        {
            var resources = progression.resourceProgression;
            return string.Join(' ', Enum.GetValues<ResourceType>().Select(type => resources.GetResourceAmount(type))) + " shards "
                + string.Join(' ', resources.GetAllAmountsOfCategory(ResourceCategory.Shards).OrderBy(it => it.Key, StringComparer.Ordinal).Select(it => $"{it.Key}:{it.Value}")) + " shelf "
                + string.Join(' ', progression.productsProgression.GetVisibleProductsInDisplayLocation("merchant")
                    .Select(it => it is MerchantShopProduct offered ? $"{offered.productId}:{offered.purchasesLeft}" : "empty"));
        }
    }

    /// <summary>New goods for gems bring no second gift, and take none away.</summary>
    [Fact]
    public void TheGiftOfTheDayComesOnceADay()
    {
        var progression = Start(out var player);
        progression.resourceProgression.SetResourceLocally(ResourceType.gems, 100);
        Refresh();
        // The first refresh happens before the gift is taken and must leave exactly one. The
        // second follows the purchase and must not bring another.
        var gift = Assert.Single(Gifts());
        Assert.NotNull(progression.productsProgression.PurchaseMerchantProduct(gift.productId, "merchant1", out _));
        Refresh();
        Assert.Empty(Gifts());

        void Refresh()
        {
            progression.productsProgression.ManuallyRefreshMerchantProducts("merchant1", null);
            player.Services.Settle();
        }

        // A gift is known by its price of 0, and the shelf is read anew at each call.
        List<MerchantShopProduct> Gifts() => [.. progression.productsProgression.GetVisibleProductsInDisplayLocation("merchant").Cast<MerchantShopProduct>().Where(it => it.costAmount == 0)];
    }
}
