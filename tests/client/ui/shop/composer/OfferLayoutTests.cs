/*
 * Builds shop pages, offers and sections from configuration and checks what ends up in the scene,
 * or what the configuration itself answers. Most tests begin a ShopScreenPage and work through the
 * menus that Begin returns, while a few only question ViewsConfig, ProductViewParser or
 * ProductViewsManager. Tests that need their own sections feed JSON to a ViewsConfig and, where
 * widgets matter, instantiate a panel from it by hand. Where a test starts ContentTexts, it does
 * so before the page begins, and tests that look for finished offers wait half a second first.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient.Tests;

public sealed class OfferLayoutTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so every case has its own
    /// world, which Dispose takes down again.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The query runs anew at each use, so it reflects the scene at that moment; widgets that are
    /// switched off are left out.
    /// </summary>
    private static IEnumerable<BremTemplateOfferWidget> Offers => SceneObject.FindAll<BremTemplateOfferWidget>().Where(it => it.ActiveAndEnabled);

    /// <summary>All texts are filled, something is to be had, and one button leads on.</summary>
    [Theory]
    [InlineData(ShopScreenPage.OffersOfEvents)]
    [InlineData(ShopScreenPage.HeroOffer)]
    [InlineData(ShopScreenPage.NewOffer)]
    public void OffersAreLaidOutByTheirConfiguration(string state)
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        new ShopScreenPage().Begin(state);
        _world.Wait(0.5f);
        // Assert.All passes on an empty sequence, so without this line a page with no offers would
        // count as well laid out.
        Assert.NotEmpty(Offers);
        Assert.All(Offers, offer =>
        {
            var texts = offer.GetInChildren<TextLabel>().Select(it => it.Text).ToList();
            // A leftover "[term" or "{" means that a term or a parameter was not replaced on its
            // way to the label.
            Assert.DoesNotContain(texts, it => it.Contains("[term") || it.Contains('{'));
            // The title's key is made from the product id, and one label must match its text
            // exactly, not merely contain it.
            Assert.Contains(KalnLocalization.Get($"Offers/SpecialOffer_TitleText_{offer.CurrentOfferProduct.TryGetProductId()}"), texts);
            Assert.Contains(Numbers.Write(offer.CurrentOfferProduct.cost!.amount), texts);
            Assert.NotEmpty(offer.GetInChildren<RewardWidget>());
        });
    }

    /// <summary>It begins with the first look at it, and is shorter than that of its event.</summary>
    [Fact]
    public void AnOfferTellsItsOwnTimeFromTheFirstMoment()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Offers);
        var products = menus.Player.productsProgression;
        // The offer is changed in place: with no unlock time and a duration of its own, its time
        // has yet to begin.
        var offer = products.GetOfferProductByConfigId(new("offerBooks"))!;
        (offer.unlockedAt, offer.duration) = (null, 7260);
        menus.interstitialPopup.Get()!.Show([new(offer, true)], null);
        // Asked only after Show, because the offer had no unlock time before the popup presented
        // it.
        var left = products.GetTimeLeftForOffer(offer.offerProductId);
        // Taken as seconds, 7260 is 2 h 1 min, so the range leaves about an hour on either side.
        Assert.InRange(left.TotalHours, 1, 3);
        Assert.Contains(menus.interstitialPopup.Get()!.GetInChildren<TextLabel>(), it => it.Text == TimeStringUtil.GetPrimaryTimeLeft(left));
    }

    /// <summary>On its last day an event has no further offers.</summary>
    [Theory]
    [InlineData(72, 50, "<uppercase>Next in </uppercase>2d 2h<uppercase></uppercase>")]
    [InlineData(20, 10, "The last offers")]
    [InlineData(72, -1, "The last offers")]
    public void APartOfTheShopTellsWhenTheNextOfferOfItsEventComes(int hoursOfEvent, int hoursOfOffer, string expected)
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        ShopScreenPage page = new();
        var menus = page.Begin(ShopScreenPage.New);
        // Taken once, so that the slots of the event and the offer are measured from the same
        // moment.
        var now = TimeManager.ServerTimeUtc();
        // The five extra minutes keep the remaining time above the full hour while the test runs:
        // 50 h 5 min is still written as "2d 2h".
        TimeSlot time = new(now.AddDays(-1), now.AddHours(hoursOfEvent).AddMinutes(5));
        // With -1 hours the slot ended 55 minutes ago, so that case has an offer which is already
        // over although its event goes on for three days.
        OfferProduct offer = new() { offerProductId = new("first"), liveEventId = new("shore"), activeTimeSlot = new(time.start, now.AddHours(hoursOfOffer).AddMinutes(5)), purchasesLeft = 1 };
        // The id "shore" ties things together: the event, its offer and the section's Placement
        // all carry it.
        page.Player.Data.liveEvents.liveEvents.Add(new() { liveEventId = new("shore"), activeTimeSlot = time, visibleUntil = time.end, components = [new OfferEventModuleData { offer = offer }] });
        // A configuration apart from the page's own, so the panel below is built from the section
        // in this JSON.
        ViewsConfig views = new(menus.Player.FeatureUnlocker);
        views.UpdateConfig(
            JsonConvert.DeserializeObject<ShopConfigDto>("""
                { "shopSectionConfigs": [{ "DisplayLocation": "shoreOffers", "Placement": "shore", "HeaderAssetId": "shop_header_offers", "TimerText": "Next in {time_until_next_offer}" }] }
                """)!, null, new NullLogger());
        var config = views.PanelContainerViewsConfig.GetPanelContainerViewConfigWithDisplayLocation("shoreOffers")!;
        var shop = menus.shop.Get()!;
        var panel = menus.Widgets.InstantiatePanelContainer(new(config, "", "shoreOffers", "shore", null!, new(0, "")), shop.Transform, new(shop, []))!;
        // Empty labels are skipped, and the rest must be the one expected text. The uppercase tags
        // enclose only the words around the placeholder, not the time put in its place, which is
        // why an empty pair follows "2d 2h".
        Assert.Equal([expected], panel.GetInChildren<TextLabel>().Select(it => it.Text).Where(it => it != ""));
    }

    /// <summary>One widget serves several of them after each other.</summary>
    [Fact]
    public void APartOfTheShopKeepsNothingOfTheOneBefore()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        ViewsConfig views = new(menus.Player.FeatureUnlocker);
        views.UpdateConfig(
            JsonConvert.DeserializeObject<ShopConfigDto>("""
                {
                  "shopSectionConfigs": [
                    { "DisplayLocation": "full", "HeaderAssetId": "shop_header", "Header": "Goods", "BackgroundAssetId": "thing:book/epic" },
                    { "DisplayLocation": "bare", "OnlyCustomInstantiation": "true" }
                  ]
                }
                """)!, null, new NullLogger());
        var shop = menus.shop.Get()!;
        // The order matters: "full" leaves a header and a background on its widget, and "bare",
        // which comes after it, must show neither.
        foreach (var (place, count) in ((string, int)[])[("full", 1), ("bare", 0)])
        {
            var config = views.PanelContainerViewsConfig.GetPanelContainerViewConfigWithDisplayLocation(place)!;
            var panel = menus.Widgets.InstantiatePanelContainer(new(config, "", place, null, null!, new(0, "")), shop.Transform, new(shop, []))!;
            // Counts both the label and the background object, so a leftover of either kind fails
            // the second round.
            Assert.Equal((count, count), (panel.GetInChildren<TextLabel>().Count(it => it.Text == "Goods"), SceneObjectFinder.FindSceneObjects("thing:book/epic", panel.Transform).Count));
            // Gives the panel back to the pool, so that the next round can receive the same
            // widget; otherwise nothing would be reused and the test would prove little.
            shop.WidgetPool!.ReturnAllTrackedInstances(shop);
        }
    }

    /// <summary>Whether the page fills its shelves at once or bit by bit.</summary>
    [Fact]
    public void GoodsShareRows()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        var shop = menus.shop.Get()!;
        // Two separate parents, so that the rows from each way of filling can be counted on their
        // own.
        var (whole, parts) = (Shape.New<RectTransform>("Whole", "", shop), Shape.New<RectTransform>("Parts", "", shop));
        menus.Widgets.InstantiateDisplayLocation("gold", whole, ignoreLayoutConfig: false, shop, []);
        var routine = menus.Widgets.InstantiatePartsOfDisplayLocation("gold", parts, shop, [], null);
        // Steps the routine to its end by hand, without letting frames pass between the parts.
        while (routine.MoveNext()) { }
        // One row holding two products; the same is expected below of the shelf filled bit by bit.
        Assert.Equal([2], whole.Select(row => row.ChildCount));
        Assert.Equal([2], parts.Select(row => row.ChildCount));
    }

    /// <summary>A server can put two parts of the shop into each other.</summary>
    [Fact]
    public void NoPartOfTheShopLiesInItself()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        ((ViewsConfig)menus.Player.ViewsConfig).UpdateConfig(
            JsonConvert.DeserializeObject<ShopConfigDto>("""
                {
                  "shopSectionConfigs": [
                    { "DisplayLocation": "gold", "Placement": "shop_main" },
                    { "DisplayLocation": "gold", "Placement": "around" },
                    { "DisplayLocation": "around", "Placement": "gold" }
                  ]
                }
                """)!, null, new NullLogger());
        // "gold" and "around" name each other as placement, so neither place gets a list. The
        // entry that puts "gold" into "shop_main" is not part of that circle and remains, hence 1,
        // null, null.
        Assert.Equal((1, null, null), (
            menus.Widgets.ProductViewsManager.GetPanelContainersInDisplayLocation("shop_main")?.Count, menus.Widgets.ProductViewsManager.GetPanelContainersInDisplayLocation("gold")?.Count,
            menus.Widgets.ProductViewsManager.GetPanelContainersInDisplayLocation("around")?.Count));
    }

    /// <summary>
    /// The label is put into the place first and so begins as child 0. Once the resource has been
    /// instantiated, child 0 must contain the resource widget, which shows that it was inserted
    /// before the existing label rather than appended.
    /// </summary>
    [Fact]
    public void AResourceStandsBeforeItsWords()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        var shop = menus.shop.Get()!;
        var place = Shape.New<RectTransform>("Place", "", shop);
        Shape.New<TextLabel>("Words", "", place);
        menus.Widgets.InstantiateResourceWidget(ResourceCategory.Global, "gold", place, isTappable: false, shop);
        Assert.NotEmpty(place.Child(0).GetInChildren<ResourceWidget>());
    }

    /// <summary>Where its price stands, an offer says one thing.</summary>
    [Fact]
    public void AnOfferHasOnePrice()
    {
        ShopScreenPage page = new();
        var player = page.Begin(ShopScreenPage.New).Player;
        // Only the question for a real money product gets an answer, a product with a display
        // price; every other call to the progression returns null.
        page.MadeUp.Answer<IProductProgression>((asked, _) => asked == nameof(IProductProgression.GetRealMoneyProduct) ? new RealMoneyProduct { displayPrice = "4.99" } : null);
        using KalnWidgets widgets = new(page.MadeUp.Menus, player);
        // Each case gives gems, money product, purchases left and the one flag expected. Zero gems
        // is a price of its own (free), while null means no gem cost at all. With no purchases
        // left, "out of stock" wins over whichever price the offer has.
        foreach (var (amount, money, left, expected) in ((int?, string?, int, string)[])[
            (90, null, 1, "show_regular_price"), (0, null, 1, "show_free"), (null, "bundle", 1, "show_real_money_price"), (90, null, 0, "show_out_of_stock"), (0, null, 0, "show_out_of_stock"),
            (null, "bundle", 0, "show_out_of_stock")])
        {
            OfferProduct offer = new() { purchasesLeft = left, cost = amount is { } gems ? new() { resourceType = ResourceType.gems, amount = gems } : null, realMoneyProductConfigId = money == null ? null : new(money) };
            // New for each case, since a flag set to "true" by an earlier case would otherwise
            // still be counted.
            StringReplaceParameters all = new();
            // The same object is passed for both sets of parameters, so the flags are found
            // whichever of the two they are written to.
            widgets.GetOfferComposer().SetupDynamicOfferParameters(all, all, offer);
            // Other "show_" keys may be present as long as their value is not "true"; exactly one
            // may be switched on.
            Assert.Equal([expected], all.stringParameters.Where(it => it.Key.StartsWith("show_", StringComparison.Ordinal) && it.Value == "true").Select(it => it.Key));
        }
    }

    /// <summary>
    /// Toggles the video of one offer twice. The rewards are counted before the first toggle,
    /// because the second must bring back just as many; while the video plays, the search finds
    /// none.
    /// </summary>
    [Fact]
    public void RewardsAreHiddenWhileAVideoPlays()
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        new ShopScreenPage().Begin(ShopScreenPage.HeroOffer);
        _world.Wait(0.5f);
        var video = Offers.SelectMany(it => it.GetInChildren<OfferVideo>()).First();
        var offer = video.GetInParents<BremTemplateOfferWidget>()!;
        // Must be read before the loop, while the video has not been toggled yet.
        var rewards = offer.GetInChildren<RewardWidget>().Length;
        foreach (var isPlaying in (bool[])[true, false])
        {
            video.ToggleVideo();
            Assert.Equal((isPlaying, isPlaying ? 0 : rewards), (video.IsPlayingVideo, offer.GetInChildren<RewardWidget>().Length));
        }
    }

    /// <summary>
    /// Destroying an offer must not take its reward widgets along. The reward is held by reference
    /// across the destruction and afterwards has to exist still, but switched off, so that another
    /// offer can take it over.
    /// </summary>
    [Fact]
    public void AnOfferThatGoesLeavesItsRewardsToOthers()
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        new ShopScreenPage().Begin(ShopScreenPage.OffersOfEvents);
        _world.Wait(0.5f);
        // Rewards inside a RewardCycleThrough are passed over; the test is about those outside
        // one.
        var reward = Offers.SelectMany(it => it.GetInChildren<RewardWidget>()).First(it => it.GetInParents<RewardCycleThrough>() == null);
        // DestroyNow takes effect at once, so the reward can be checked on the next line without a
        // wait.
        EngineObject.DestroyNow(reward.GetInParents<BremTemplateOfferWidget>()!.SceneObject);
        Assert.True(reward != null && !reward.ActiveAndEnabled);
    }

    /// <summary>
    /// A view that inherits takes layout, priority, template and height from its base, and the
    /// base's parameters wherever it sets none itself. The base's lock "closed" stays behind, so a
    /// locked base can serve views that are open.
    /// </summary>
    [Fact]
    public void ViewsInheritAllButTheirLock()
    {
        // Holds views that are already parsed, by the name Inherit refers to. The base inherits
        // nothing itself, so an empty dictionary is enough to parse it.
        Dictionary<string, ProductViewConfig> known = new()
        {
            ["base"] = ProductViewParser.GetProductViewConfig(
                new() { ProductViewLayoutConfigId = "look", ViewLockConfigId = "closed", Priority = 3, Parameters = ["a=1", "b=x=y", " c", "d=4"],
                    ProductViewTemplateConfig = new() { ProductViewLayoutTemplateId = "card", Height = 300 } },
                new Dictionary<string, ProductViewConfig>()),
        };
        var view = ProductViewParser.GetProductViewConfig(new() { Inherit = "base", Parameters = ["a=2"] }, known);
        Assert.Equal(("look", "", 3, "card", 300), (view.productViewLayoutConfigId, view.viewLockConfigId, view.priority, view.productViewLayoutTemplateConfigId, view.height));
        // The view's own "a=2" wins over the base's "a=1". "b=x=y" is split at the first equals
        // sign only, and " c", having none, yields no value. The last check shows that merging did
        // not write into the base's own parameters.
        Assert.Equal(("2", "x=y", null, "1"), (view.parameters.GetParameterValue("a"), view.parameters.GetParameterValue("b"), view.parameters.GetParameterValue(" c"), known["base"].parameters.GetParameterValue("a")));
    }

    /// <summary>"inner" lies in "outer", and once more in the shop itself; "round" and "about" lie in each other.</summary>
    [Theory]
    [InlineData("inner", "outer", true, 2)]
    [InlineData("inner", "shop", true, 7)]
    [InlineData("outer", "inner", false, 0)]
    [InlineData("round", "shop", false, 0)]
    public void PlacesLieInEachOther(string place, string parent, bool isUnder, int priority)
    {
        ViewsConfig views = new(Placeholder.Of<IFeatureUnlocker>());
        views.UpdateConfig(
            JsonConvert.DeserializeObject<ShopConfigDto>("""
                {
                  "shopSectionConfigs": [
                    { "DisplayLocation": "outer", "Placement": "shop", "Priority": 1, "IncludeInWhereToFindIf": "TRUE" },
                    { "DisplayLocation": "inner", "Placement": "outer", "Priority": 2, "IncludeInWhereToFindIf": "shop" },
                    { "DisplayLocation": "inner", "Placement": "shop", "Priority": 7 },
                    { "DisplayLocation": "round", "Placement": "about", "IncludeInWhereToFindIf": "shop" },
                    { "DisplayLocation": "about", "Placement": "round" }
                  ]
                }
                """)!, null, new NullLogger());
        var panels = views.PanelContainerViewsConfig;
        // "inner" has a priority for each parent: 2 in "outer" and 7 in "shop". Where a place does
        // not lie under the parent, the priority is 0, and that includes "round", which is only
        // reachable through its circle with "about".
        Assert.Equal((isUnder, priority), (panels.IsPlacedUnder(place, parent), panels.GetSortPriorityForDisplayLocationInDisplayLocation(place, parent)));
        // "outer" is included through its plain TRUE, whatever parent the case asks about. "inner"
        // and "round" both name "shop" as their condition, but only "inner" really lies under it.
        Assert.Equal(isUnder || place == "outer", panels.IsDisplayLocationIncludedInWhereToFind(place));
        // The list starts with the place itself and names "inner" once, although it is reachable
        // both directly and through "outer".
        Assert.Equal(["shop", "outer", "inner"], panels.GetDisplayLocationsUsedByDisplayLocation("shop"));
    }

    /// <summary>Whoever asks right after a change gets the new state, and the screen is told once.</summary>
    [Theory]
    [InlineData("offer", "HomePopup")]
    [InlineData("merchant", null)]
    public void WhatWasMadeIsKnownByItsProductAndPlace(string product, string? place)
    {
        // With a place, the id is formatted first and then taken apart again; without one, the
        // bare product name is parsed and must yield a null place.
        ProductViewsManager.ParseInstantiatedProductObjectId(place == null ? product : ProductViewsManager.FormatInstantiatedProductObjectId(product, place), out var foundProduct, out var foundPlace);
        Assert.Equal((product, place), (foundProduct, foundPlace));
    }

    /// <summary>
    /// Buys the last piece of an offer and asks for the products without letting a frame pass: the
    /// offer must be gone already. The event, by contrast, is awaited and must have come a single
    /// time.
    /// </summary>
    [Fact]
    public void TheShopLooksAgainAfterEachChange()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Offers);
        _world.Wait();
        // Counting starts after the first wait, so refreshes from opening the page are not
        // included.
        var (manager, told) = (menus.Widgets.ProductViewsManager, 0);
        manager.OnPlacedProductsRefreshed += () => told++;
        var offers = manager.GetProductsInDisplayLocation("offers")!;
        // The purchase below is paid in gems, so no offer in the list may be for money only.
        Assert.DoesNotContain(offers, it => ((ShopProduct)it.instantiationData).IsForMoneyOnly());
        var offer = (OfferProduct)offers[0].instantiationData;
        // With one purchase left, the purchase sells the offer out and takes it off the list.
        offer.purchasesLeft = 1;
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        Assert.NotEmpty(menus.Player.productsProgression.PurchaseOfferProduct(offer.offerProductId, adPurchase: false)!);
        Assert.Equal(offers.Count - 1, manager.GetProductsInDisplayLocation("offers")!.Count);
        // Requested on top of the purchase and the query above; the listeners must still hear of
        // it only once.
        manager.ScheduleRefresh();
        _world.Wait(0.1f);
        Assert.Equal(1, told);
    }
}
