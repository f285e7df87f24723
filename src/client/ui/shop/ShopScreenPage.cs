/*
 * Puts the shop into prepared situations for a debug menu. Each entry of States changes the
 * made-up player's data and opens the store tab through Open or the elder shop through OpenElders;
 * some then show a popup. Both openers settle the services before they switch pages, so data
 * written earlier is there when the page is filled, while states that buy goods or hand out shards
 * afterwards call Refresh. The buttons in Controls work on the menus open at that moment: they
 * show confirmation popups with fixed contents, end an offer or shorten the merchants' time.
 */
using KalnMeta;

namespace KalnClient;

public sealed class ShopScreenPage : MenuPage
{
    public const string New = "New", Rich = "Rich", Sold = "Sold out", Poor = "No gold", Elders = "Elder shop", Selling = "Selling shards", Offers = "Offers", NewOffer = "New offer", NewOffers = "Three new offers", OffersOfEvents = "Offers of events",
        HeroOffer = "Shards of a hero";

    private static readonly ProductCost _price = new() { resourceType = ResourceType.gems, amount = 40 };

    public override string Name => "shopscreen";

    protected override DebugElement[] Controls =>
    [
        new DebugHeading("What is asked before something is bought"),
        new DebugButton("A chest", () =>
        {
            var (products, chest) = (MadeUp.Menus.Player.productsProgression, new ChestId("chestStar"));
            // Both callbacks are empty, so confirming here starts no purchase; the popup is filled
            // from the configuration of the chest and a fixed price.
            MadeUp.Menus.confirmShopChestPurchasePopup.Get()!.Show(
                products.GetChestNameLocalizationTerm(chest), products.GetChestType(chest), 1, products.GetPossibleChestRewards(chest), _price, isOnlineOnly: false, () => { }, () => { });
        }),
        new DebugButton("An item", () => MadeUp.Menus.confirmShopItemOrUpgradePurchasePopup.Get()!.Show(Reward.ForItem(new("itemCritU"), 1), new() { resourceType = ResourceType.gold, amount = 1400 }, MadeUp.Menus.Player.UnitProgression.GetUnlockedUnits(), () => { })),
        new DebugButton("Gold", () => MadeUp.Menus.confirmShopPurchaseWithTextPopup.Get()!.Show(
            Reward.ForResource(ResourceType.gold, 300), new RegularShopProduct { costType = ResourceType.gems, costAmount = 2500, icon = "coins.3", localizationKey = "Shop/gold2" }, () => { })),
        new DebugHeading("While new offers are looked at"),
        new DebugButton("The last one ends", EndLastOffer),
        new DebugHeading("Merchants"),
        new DebugButton("Their time is nearly over", EndMerchants) { Note = "Ten seconds are left." },
    ];

    protected override (string, Action<MenuSystems>)[] States => [
        (New, menus => Open(menus)),
        ("Something waits at the portal", menus =>
        {
            menus.Player.TieredProgressRewardsProgression.CheatSetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid, 23);
            Open(menus);
        }),
        (Rich, menus =>
        {
            Give(menus, 184_250, 1_320);
            Open(menus);
        }),
        (Sold, menus =>
        {
            // The gems are ten times those of the rich state, as the loop below pays for
            // everything the merchants have and ignores what each purchase reports.
            Give(menus, 184_250, 13_200);
            Open(menus);
            var products = menus.Player.productsProgression;
            // Has to follow Open, which fetches the merchants' goods. The number of purchases is
            // copied into a counter first, so a product with 3 left is bought three times, even if
            // its own count falls meanwhile.
            foreach (var product in products.GetVisibleProductsInDisplayLocation("merchant").OfType<MerchantShopProduct>())
                for (var left = product.purchasesLeft; left > 0; left--) products.PurchaseMerchantProduct(product.productId, product.merchantId!, out _);
            // The page was filled before the purchases, so it has to be filled again to show them.
            menus.Refresh();
        }),
        (Poor, menus =>
        {
            Give(menus, 0, 0);
            Open(menus);
            menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gold);
        }),
        (Offers, menus =>
        {
            AddOffers();
            Open(menus);
        }),
        (NewOffer, menus =>
        {
            AddOffers();
            Open(menus);
            // True stands for the start of a session, which lets offers through that were shown
            // before or that may not appear during a running session.
            menus.viewCommandExecutor.ShowOfferInterstitialPopupIfNecessary(true);
        }),
        (NewOffers, menus =>
        {
            // Set up before the popup opens, because showing an offer is recorded by
            // UpdateOfferShownAt; the first argument of that call is the id of the offer.
            MadeUp.Answer<IProductProgression>((asked, given) =>
            {
                if (asked == nameof(IProductProgression.UpdateOfferShownAt)) Engine.Log.Write(Engine.LogKind.Log, $"Offer {given[0]} was shown.");
                return null;
            });
            // Makes three offers that cost gems, as one of the three that AddOffers brings by
            // itself has no price.
            AddOffers(("offerHeroShards", 60, "shards_sarmaVessant:30"));
            Open(menus);
            menus.viewCommandExecutor.ShowOfferInterstitialPopupIfNecessary(true);
            Engine.Tween.Pause(SecondsOfSecondOffer).OnDone(() =>
            {
                // Other menus may have taken the place of these during the pause; then nothing is
                // ended.
                if (MadeUp.Menus == menus) EndOffer(1);
            });
        }),
        (OffersOfEvents, menus =>
        {
            Give(menus, 184_250, 1_320);
            foreach (var name in (string[])["dailyOffer", "dailyGift"]) MadeUpPlayer.BeginLiveEvent(Player, name, daysAgo: 0);
            Open(menus);
        }),
        ("A portal of an event", menus =>
        {
            MadeUpPlayer.BeginLiveEvent(Player, "specialPortal");
            Open(menus);
        }),
        (HeroOffer, menus =>
        {
            Give(menus, 184_250, 1_320);
            MadeUpPlayer.BeginLiveEvent(Player, "dailyOffer", daysAgo: 0);
            Open(menus);
            // The command looks the offer up by its configuration id. If there is none, if it may
            // not be shown or if a tutorial runs, no popup opens and just the callback is called.
            menus.viewCommandExecutor.ShowSingleOfferInterstitialPopup(new("offerHeroShards"), () => { });
        }),
        (Elders, menus => OpenElders(menus, ElderShopScreen.BUY_TAB_INDEX)),
        (Selling, menus => OpenElders(menus, ElderShopScreen.SELL_TAB_INDEX)),
        ("Selling many shards", menus =>
        {
            var units = menus.Player.UnitProgression;
            // The ids are collected into an array before anything is raised, because the filter
            // asks for locked heroes and would no longer find them after the evolving below.
            string[] heroes = [.. units.GetAllUnitsForCollectionScreen().Where(unit => unit.IsLocked() && !unit.IsMachineOfWar()).Take(Sellers - 1).Select(unit => unit.Id)];
            OpenElders(menus, ElderShopScreen.SELL_TAB_INDEX);
            units.Cheat_EvolveUnits(heroes, int.MaxValue, allowDowngrading: false);
            // The first three heroes get no shards, and counting starts anew after them. The
            // multiplication binds tighter than the shift, so each amount is a quarter of the one
            // before, rounded down: 1399, 349, 87, 21.
            foreach (var (i, hero) in heroes.Skip(SellersOfNothing).Index()) menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero, MostShards >> i * 2);
            menus.Refresh();
        }),
        ("How many shards", menus =>
        {
            OpenElders(menus, ElderShopScreen.SELL_TAB_INDEX);
            // Takes the first unlocked hero, by the same rule as OpenElders, which has just given
            // its hero 70 shards to sell.
            menus.viewCommandExecutor.ShowElderShopSellShardsPopup(menus.Player.UnitProgression.GetUnlockedUnitIds()[0]);
        }),
        ("An upgrade", menus => AskForUpgrade(menus, menus.Player.UnitProgression.GetUnitsWithUpgradeAvailable(Upgrade))),
        ("An upgrade for many", menus =>
        {
            Grow();
            // Takes up to nine unlocked heroes without asking whether the upgrade fits them,
            // unlike the state above.
            AskForUpgrade(menus, [.. menus.Player.UnitProgression.GetUnlockedUnits().Where(hero => !hero.IsMachineOfWar()).Take(9)]);
        }),
    ];

    private const string Upgrade = "upgDmgC001";
    private const float SecondsOfSecondOffer = 5;
    /// <summary>
    /// The eight sellers are the hero raised by OpenElders and up to seven locked ones, of which
    /// the first three stay without shards.
    /// </summary>
    private const int Sellers = 8, SellersOfNothing = 3, MostShards = 1399;

    private void AskForUpgrade(MenuSystems menus, List<IUnitModel> heroes)
    {
        Give(menus, 184_250, 1_320);
        Open(menus);
        menus.confirmShopItemOrUpgradePurchasePopup.Get()!.Show(Reward.ForUpgrade(Upgrade, 1), new() { resourceType = ResourceType.gold, amount = 500 }, heroes, () => { });
    }

    /// <summary>
    /// Counts from the end, so with three priced offers it ends the third; without any it does
    /// nothing.
    /// </summary>
    internal void EndLastOffer() => EndOffer(^1);

    /// <summary>Ends an offer, as if its time was over.</summary>
    private void EndOffer(Index place)
    {
        // Places are counted after offers without a price are dropped, so they match what can be
        // bought for gems. A place outside the list yields null, and the method returns without a
        // change.
        if (Player.Progression.productsProgression.GetOffersThatNeedToBeShown(["HomePopup"]).Select(it => it.product).Where(it => it.cost != null).ElementAtOrDefault(place) is not { offerProductId: var id }) return;
        // The id is searched in all live events, since the offer does not tell here which one
        // holds it. Events without components are passed over.
        foreach (var liveEvent in Player.Data.liveEvents.liveEvents) liveEvent.components?.RemoveAll(it => it is OfferEventModuleData { offer: { } offer } && offer.offerProductId == id);
        // The popup is told after the data has changed, so that it does not find the ended offer
        // there again.
        MadeUp.Menus.interstitialPopup.Get()!.HandleOnOfferRemoved(id, 0);
    }

    private void EndMerchants()
    {
        // Needs merchants in the player's data, which Open fetches. The end is reckoned from the
        // server's time, as the countdown on the shelf is, and 10,000 milliseconds give the ten
        // seconds of the note.
        foreach (var merchant in Player.Data.products.merchants!.Values) merchant.availableUntil = Player.Progression.TimeSource.GetServerTime() + new KalnCore.Time<KalnCore.Milliseconds>(10_000);
        MadeUp.Menus.Refresh();
    }

    /// <summary>
    /// Sets the amounts instead of adding to them, so the result does not depend on what the player
    /// had, and 0 leaves nothing.
    /// </summary>
    private static void Give(MenuSystems menus, int gold, int gems)
    {
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, gold);
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, gems);
    }

    /// <summary>Adds an event with two offers, and one that only real money could buy.</summary>
    private void AddOffers(params (string Config, int Gems, string Reward)[] others)
    {
        // The slot began in 1970 and ends in 20 days, so the offers are running whatever the
        // present date is.
        TimeSlot time = new(DateTime.UnixEpoch, KalnCore.TimeManager.ServerTimeUtc().AddDays(20));
        Player.Data.liveEvents.liveEvents.Add(new()
        {
            liveEventId = new("offers"), activeTimeSlot = time, visibleUntil = time.end,
            components = [.. new[] { ("offerHeroShards", 80, "shards_sarmaMarrec:30"), ("offerBooks", 40, "xpBookRare:5"), ("offerBattlePass", 0, "gold:9000") }.Concat(others).Select((it, i) => new OfferEventModuleData
            {
                offer = new()
                {
                    offerProductId = new($"{it.Item1}{(i > 2 ? i : "")}"), offerConfigId = new(it.Item1), liveEventId = new("offers"), activeTimeSlot = time, purchasesLeft = 2, rewards = [new(it.Item3), new("gold:1000")],
                    cost = it.Item2 > 0 ? new() { resourceType = ResourceType.gems, amount = it.Item2 } : null,
                },
            })],
        });
    }

    /// <summary>
    /// The order counts: the download and the merchants' goods are requested first, then the
    /// services settle, and the tab is opened last.
    /// </summary>
    private void Open(MenuSystems menus)
    {
        menus.Player.FeatureUnlocker.ForceDownloadDLC();
        menus.Player.productsProgression.FetchMerchantProductsIfNeeded();
        Player.Services.Settle();
        menus.viewCommandExecutor.ToStoreTab(false);
    }

    /// <summary>Raises a hero so far that the elder shop is unlocked.</summary>
    private void OpenElders(MenuSystems menus, int tab)
    {
        var player = menus.Player;
        player.FeatureUnlocker.ForceDownloadDLC();
        var hero = player.UnitProgression.GetUnlockedUnitIds()[0];
        // Each round hands out what the next step costs and then takes that step, so the player's
        // own stock does not matter. There is no other way out of the loop: raising this one hero
        // has to unlock the elder shop in the end.
        while (!player.FeatureUnlocker.HasUnlockedElderShop())
        {
            foreach (var cost in player.UnitProgression.GetUnitProgressionChangeCostsOrNull(hero) ?? []) player.resourceProgression.AddResourceLocally(cost);
            player.UnitProgression.AscentOrEvolveOrUnlockUnit(hero);
        }
        // Added after the loop, so that no step of the raising can use these shards up.
        player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero, 70);
        player.resourceProgression.SetResourceLocally(ResourceType.elderShopCurrency, 20);
        player.productsProgression.FetchMerchantProductsIfNeeded();
        Player.Services.Settle();
        menus.viewCommandExecutor.GoToElderShop(true, tab);
    }
}
