/*
 * Plays through the shop, its confirmation popups, the elders' shop and the offer popup, mostly by
 * tapping a simulated screen. A test usually begins a ShopScreenPage in a named state, which hands
 * back the menus, lets the world settle, finds a tile with Tile or a button with Taps, and taps it
 * with TapTwice. Amounts are noted with Has beforehand and compared afterwards. The searches go
 * over the whole scene and not over one page, so conditions must be narrow enough, and tiles are
 * looked up anew after moving between pages.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ShopScreenTests : IDisposable
{
    /// <summary>
    /// Text key by which the button that confirms a purchase is found. Most tests take the last
    /// match, so they do not depend on there being only one.
    /// </summary>
    private const string Confirm = "UI/ShopProductWidget_FreeCost";
    /// <summary>
    /// xUnit makes a new instance of the class for each test and each row of a theory, so none sees
    /// the scene of another, and Dispose ends the world afterwards. Tests that need another shape
    /// set Display.Size before they begin the page.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Reads the amount of this moment, so a test has to keep the earlier value itself.
    /// </summary>
    private static int Has(MenuSystems menus, ResourceType type) => menus.Player.resourceProgression.GetResourceAmount(type);
    /// <summary>
    /// Skips tiles that are inactive or have no product. First throws if nothing matches, so a
    /// missing tile fails the test here and not at a later check.
    /// </summary>
    private static ShopProductWidget Tile(Func<ShopProduct, bool> isIt) => SceneObject.FindAll<ShopProductWidget>().First(it => it.ActiveAndEnabled && it.CurrentProduct is { } product && isIt(product));

    /// <summary>Two fingers, or one that is too fast.</summary>
    private void TapTwice(Component it)
    {
        // The place is taken once, before the first tap, and no time passes between the two. The
        // second tap therefore lands on whatever the first one has brought to that spot, which is
        // how a double payment would come about.
        var place = it.RectTransform.OnScreen().Center;
        EventRouter.TapAt(place);
        EventRouter.TapAt(place);
        _world.Wait();
    }

    [Fact]
    public void TheGiftOfTheDayIsGivenOnce()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        _world.Wait();
        var gift = (MerchantShopProduct)Tile(it => it is MerchantShopProduct { costAmount: 0 }).CurrentProduct!;
        // The reward is measured in its own kind, whatever that is today, so the test does not
        // depend on which gift the merchant has.
        var (gold, gems, before) = (Has(menus, ResourceType.gold), Has(menus, ResourceType.gems), gift.reward!.GetCurrentlyOwnedAmount(menus.Player));
        Assert.Contains(Tile(it => it == gift).GetInChildren<Localize>(), it => it.Term == RewardKinds.Of(gift.reward!).Title(gift.reward!, menus.Player).Term);
        TapTwice(Tile(it => it is MerchantShopProduct { costAmount: 0 }));
        Assert.Equal(before + gift.reward!.Amount, gift.reward!.GetCurrentlyOwnedAmount(menus.Player));
        // Gold may rise, since the gift itself can be gold, but neither currency may fall.
        Assert.True(Has(menus, ResourceType.gold) >= gold && Has(menus, ResourceType.gems) == gems);
        // The tile may stay as a sold one or vanish; only a free one that can still be taken must
        // not be left.
        Assert.DoesNotContain(SceneObject.FindAll<ShopProductWidget>(), it => it.ActiveAndEnabled && it.CurrentProduct is MerchantShopProduct { costAmount: 0, IsSold: false });
    }

    [Fact]
    public void ASignTurnsUntilTheGoodsAreThere()
    {
        new ShopScreenPage().Begin(ShopScreenPage.New);
        _world.Wait();
        var tile = Tile(it => it is ChestShopProduct);
        var product = tile.CurrentProduct;
        // The same tile goes from goods to nothing and back, so Show has to clear away what the
        // call before it put up. A sign left turning over real goods would fail the last check.
        tile.Show(new EmptyShopProduct(), null);
        Assert.Single(tile.GetInChildren<Turning>());
        tile.Show(product, null);
        Assert.Empty(tile.GetInChildren<Turning>());
    }

    /// <summary>A wide window shows pages larger than battles.</summary>
    [Theory, InlineData(540, 960), InlineData(1600, 900)]
    public void WhyThereAreNoOtherGoodsIsToldBesideTheButton(int width, int height)
    {
        Display.Size = new(width, height);
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        _world.Wait();
        var commands = menus.viewCommandExecutor;
        foreach (var ask in (Action<Transform>[])
            [it => commands.ShowReplaceShopMerchantOffersConfirmationPopup("", it), it => commands.ExecuteAdReplaceShopMerchantOffers("", it), it => commands.ExecuteAdRefillLinearHeroEventToken(it, () => { })])
        {
            // Three refusals are asked for in turn, each with a button as the anchor beside which
            // its words should appear.
            var button = Taps.Buttons("Buy").First().RectTransform;
            var place = button.OnScreen();
            ask(button);
            _world.Wait(0.2f);
            var words = Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled).OnScreen;
            Assert.InRange(place.Center.X, words.Min.X, words.Max.X);
            // The words may stand above or below, so the smaller of the two gaps counts. With a
            // button from 100 to 160 and words from 170 to 210 the gaps are 10 and 110, and 10 is
            // near enough.
            Assert.InRange(MathF.Min(MathF.Abs(words.Min.Y - place.Max.Y), MathF.Abs(place.Min.Y - words.Max.Y)), 0, 30);
            // Long enough for the words to go. If they stayed, the next round would find two
            // flyouts where Assert.Single allows one.
            _world.Wait(3);
        }
    }

    [Fact]
    public void WhatMayLieInAFreeChestIsSeenBeforeItOpens()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        _world.Wait();
        var chest = menus.Player.productsProgression.GetChestIdForProduct(((ChestShopProduct)Tile(it => it is ChestShopProduct).CurrentProduct!).productId)!.Value;
        var opened = 0;
        // The callback that counts is the one for confirming. Showing the popup must leave it at
        // 0, and two quick taps on the button must bring it to 1, not 2.
        menus.confirmShopChestPurchasePopup.Get()!.Show(
            "UI/ShopScreen_Title", null, 0, menus.Player.productsProgression.GetPossibleChestRewards(chest), new() { resourceType = ResourceType.gems }, false, () => opened++, () => { });
        _world.Wait();
        Assert.Equal(0, opened);
        TapTwice(Taps.Buttons(Confirm).Last());
        Assert.Equal(1, opened);
    }

    /// <summary>A picture, or the chest itself, which turns.</summary>
    [Fact]
    public void TheServerLearnsHowAnOfferWasSeen()
    {
        var products = new ShopScreenPage().Begin(ShopScreenPage.New).Player.productsProgression;
        // Goes through the enum itself, by name, so a place that is added without its mapping
        // fails here without a new test row.
        Assert.All(Enum.GetValues<OfferSeenLocationId>(), place => Assert.Equal((int)place, products.GetOfferSeenLocationIdValueFromOfferSeenLocationId($"{place}")));
    }

    [Fact]
    public void AChestIsSeenInOneOfTwoWays()
    {
        var popup = new ShopScreenPage().Begin(ShopScreenPage.New).genericChestContentPopup.Get()!;
        var chest = ChestContentWidget.Create(Pieces.Layer("Chest"), popup);
        // The model comes twice, with the picture in between, on one and the same widget. This
        // checks both changes, so neither look may leave remains of the other.
        foreach (var (mode, isModel) in ((ChestContentWidget.ChestVisualisationMode, bool)[])[(ChestContentWidget.ChestVisualisationMode.ShopModel, true), (ChestContentWidget.ChestVisualisationMode.Image, false), (ChestContentWidget.ChestVisualisationMode.ShopModel, true)])
        {
            chest.Show("UI/ShopScreen_Title", "chest_silver", 0, [], mode);
            _world.Wait();
            // A raw image counts only while it has a texture, but an Image counts by merely being
            // there. The model therefore gives (1, 0) and the picture (0, 1).
            Assert.Equal((isModel ? 1 : 0, isModel ? 0 : 1), (chest.GetInChildren<RawImage>().Count(it => it.Texture != null), chest.GetInChildren<Image>().Length));
        }
    }

    /// <summary>Who follows a plus sees the end of the list, and would miss the portal at its beginning from then on.</summary>
    [Fact]
    public void AfterAWayToOneShelfTheShopBeginsAsBefore()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        _world.Wait();
        var list = menus.shop.Get()!.GetInChildren<ScrollRect>()[0];
        var before = list.NormalizedPosition.Y;
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ToStoreTab("gems");
        _world.Wait(2);
        // Makes sure that the list really moved. Without this the last check would also pass if
        // the way to the gems did nothing at all.
        Assert.True(list.NormalizedPosition.Y < before - 0.1f);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ToStoreTab(true);
        _world.Wait();
        Assert.Equal(before, list.NormalizedPosition.Y, 0.01f);
    }

    /// <summary>Products of the catalogue, chests, goods of the merchant, and what stands on the stage.</summary>
    [Fact]
    public void EachPurchaseIsPaidOnceHoweverOftenItIsTapped()
    {
        foreach (var isIt in (Func<ShopProduct, bool>[])[
            it => it is RegularShopProduct, it => it is ChestShopProduct { costType: ResourceType.gems }, it => it is MerchantShopProduct { costAmount: > 0, chestId: null, IsSold: false, costType: ResourceType.gold }])
        {
            var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
            _world.Wait();
            var tile = Tile(isIt);
            menus.viewCommandExecutor.ToStoreTab(tile.CurrentProduct!);
            _world.Wait();
            // Looked up again after the way to its shelf, so that the taps go to a widget that
            // shows such a product now. The price is read from this one too.
            tile = Tile(isIt);
            var product = (IngameCurrencyShopProduct)tile.CurrentProduct!;
            var (type, before) = (product.costType, Has(menus, product.costType));
            TapTwice(tile);
            // The first two taps only bring up the question. Nothing may be paid until it is
            // confirmed, and then the price goes off once.
            Assert.Equal(before, Has(menus, type));
            TapTwice(Taps.Buttons(Confirm).Last());
            Assert.Equal(before - product.costAmount, Has(menus, type));
            // All rounds share one world and Tile searches the whole scene, so the menus of this
            // round are put away before the next page begins.
            menus.HideAllMenus();
        }
    }

    [Theory, InlineData(ShopScreenPage.Poor, "enemy+35"), InlineData(ShopScreenPage.Rich, "white")]
    public void APriceTellsWhetherThePlayerCanPayIt(string state, string color)
    {
        new ShopScreenPage().Begin(state);
        _world.Wait();
        var tile = Tile(it => it is RegularShopProduct { costType: ResourceType.gems, costAmount: < 1000 });
        // The label is recognised by its text alone, so the tile has to write the price just as
        // Numbers.Write does, or First finds nothing.
        var price = Numbers.Write((int)((RegularShopProduct)tile.CurrentProduct!).costAmount);
        Assert.Equal(Theme.Color(color), tile.GetInChildren<TextLabel>().First(it => it.Text == price).Color);
    }

    [Fact]
    public void TheQuestionShowsTheHeapThatWasChosen()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        _world.Wait();
        var product = (RegularShopProduct)Tile(it => it.icon == "coins.3").CurrentProduct!;
        var popup = menus.confirmShopPurchaseWithTextPopup.Get()!;
        // The reward is a single coin while the product is a heap, so the picture can be right
        // only if the popup takes it from the product and not from the amount.
        popup.Show(Reward.ForResource(ResourceType.gold, 1), product, () => { });
        Assert.Contains(popup.GetInChildren<RewardWidget>().Single().GetInChildren<Image>(), it => it.Sprite == product.Look(menus.Player).Picture);
    }

    [Fact]
    public void WhoElseCanUseAnUpgradeIsOneTapAway()
    {
        var popup = new ShopScreenPage().Begin("An upgrade for many").confirmShopItemOrUpgradePurchasePopup.Get()!;
        _world.Wait();
        // The number on the label and the units in its explanation have to agree: +4 must open on
        // four of them.
        Explanation.Of(popup.GetInChildren<TextLabel>().Single(it => it.Text == "+4"))!.ShowAtRest();
        Assert.Equal(4, SceneObject.FindAll<DynamicTooltipUnitGridUnitWidget>().Count(it => it.ActiveAndEnabled));
    }

    [Theory, InlineData(3, 0), InlineData(2, 1)]
    public void NobodyPaysForWhatHasNoRoom(int owned, int bought)
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        _world.Wait();
        ((ResourceProgression)menus.Player.resourceProgression).UpdateConfig(null, new() { [nameof(ResourceType.machinesOfWarAmmo)] = 3 });
        // With a limit of 3 and a reward of 2, owning 3 leaves no room, so confirming does
        // nothing. Owning 2 leaves room for one, so the purchase goes through, but the popup has
        // to say that only some of it fits.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.machinesOfWarAmmo, owned);
        var count = 0;
        menus.confirmShopPurchaseWithTextPopup.Get()!.Show(Reward.ForResource(ResourceType.machinesOfWarAmmo, 2), new ProductCost { resourceType = ResourceType.gold, amount = 10 }, () => count++);
        _world.Wait();
        Assert.Equal(bought > 0, menus.confirmShopPurchaseWithTextPopup.Get()!.GetInChildren<Localize>().Any(it => it.Term == "UI/ConfirmPurchasePopup_OnlySomeFit"));
        TapTwice(Taps.Buttons(Confirm).Last());
        Assert.Equal(bought, count);
    }

    [Theory, InlineData(true, 0), InlineData(false, 1)]
    public void NobodyPaysForAFaceThatIsTheirs(bool isOwned, int bought)
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        var (player, count) = (menus.Player.playerProgression, 0);
        // The comparison reads from the left: whether the face is unlocked is worked out first and
        // then compared with isOwned. For false this picks a face with any status other than
        // Unlocked.
        var face = player.GetAllAvatars().First(it => player.IsAvatarUnlocked(it.avatarId) == AvatarUnlockType.Unlocked == isOwned).avatarId;
        menus.confirmShopPurchaseWithTextPopup.Get()!.Show(Reward.ForPlayerAvatar(face), new ProductCost { resourceType = ResourceType.gold, amount = 10 }, () => count++);
        _world.Wait();
        TapTwice(Taps.Buttons(Confirm).Last());
        Assert.Equal(bought, count);
    }

    [Fact]
    public void WhoLacksGoldIsLedToIt()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Poor);
        _world.Wait();
        _world.Tap("UI/Button_OK");
        Assert.True(menus.notEnoughResourcesPopup.Get()!.IsHidden());
        // The window is 960 high, and a centre between 90 and 640 counts as being led to the gold.
        // The same range is used for each way that leads here.
        Assert.InRange(Gold().RectTransform.OnScreen().Center.Y, 90, 640);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.GoToShopFromWhereToFindGoldPopup();
        _world.Wait();
        var gold = Gold();
        Assert.InRange(gold.RectTransform.OnScreen().Center.Y, 90, 640);

        // What costs gems has no answer in the shop but how to earn them.
        TapTwice(gold);
        _world.Tap(Confirm);
        Assert.False(menus.notEnoughResourcesPopup.Get()!.IsHidden());
        Assert.Equal(0, Has(menus, ResourceType.gold));
        _world.Tap("UI/Button_OK");
        Assert.InRange(SceneObject.FindAll<GemSourcesWidget>().First(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center.Y, 90, 640);

        // Only gold from the catalogue counts, not what the merchant sells. A product without a
        // reward gives null, which is not true and so is passed over.
        static ShopProductWidget Gold() => Tile(it => it.TryGetReward()?.IsResourceReward(ResourceType.gold) == true && it is RegularShopProduct);
    }

    [Fact]
    public void ShardsAreSoldOnce()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Selling);
        _world.Wait();
        var hero = menus.Player.UnitProgression.GetUnlockedUnitIds()[0];
        // Noted before the sale, because afterwards the excess is 0 and the coins due could no
        // longer be worked out from it.
        var (shards, coins) = (menus.Player.ElderShopProgression.GetExcessShards(hero).Amount, Has(menus, ResourceType.elderShopCurrency));
        menus.viewCommandExecutor.ShowElderShopSellShardsPopup(hero);
        _world.Wait(0.3f);
        // The second of two quick taps was meant for the hero's card.
        _world.Tap("UI/ElderShopSellPopup_SellFor");
        // A tap this soon after the popup appears must sell nothing. The later pair of taps sells
        // the whole excess, and only once.
        Assert.Equal(shards, menus.Player.ElderShopProgression.GetExcessShards(hero).Amount);
        TapTwice(Taps.Buttons("UI/ElderShopSellPopup_SellFor").Last());
        Assert.Equal((0, coins + menus.Player.ElderShopProgression.ElderCurrencyGainedForSellingShards(shards).Amount),
            (menus.Player.ElderShopProgression.GetExcessShards(hero).Amount, Has(menus, ResourceType.elderShopCurrency)));
        Assert.Contains(menus.elderShop.Get()!.GetInChildren<Localize>(), it => it.Term == "UI/ElderShopScreen_NothingToSell");
    }

    [Fact]
    public void WhoeverHasFoundTheEldersIsNotLedThereOnceMore()
    {
        const string Way = "wayToElders";
        ShopScreenPage page = new();
        var menus = page.Begin(ShopScreenPage.Elders);
        RefusalTests.Change<IElderShopProgression>(page, nameof(IElderShopProgression.GetTutorialIdForAfterSeeingUnlockPopup), Way);
        // Shows that the way was still unseen, so that the last check can only pass because the
        // elders' shop was shown.
        Assert.False(menus.Player.FeatureUnlocker.HasSeenTutorial(Way));
        menus.elderShop.Get()!.Show();
        Assert.True(menus.Player.FeatureUnlocker.HasSeenTutorial(Way));
    }

    /// <summary>Whoever lacks the coins for it sells shards first.</summary>
    [Fact]
    public void WhatIsWantedFromTheEldersIsFoundAsSoonAsTheirGoodsAreSeen()
    {
        // A wide and low window leaves little room for the list, so that some goods lie outside
        // it. The check before leaving makes sure that the wanted one is among them.
        Display.Size = new(960, 440);
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Elders);
        _world.Wait();
        var wanted = SceneObject.FindAll<ShopProductWidget>().Where(it => it.ActiveAndEnabled).MinBy(it => it.RectTransform.OnScreen().Center.Y)!.CurrentProduct!.TryGetProductId();
        Assert.False(IsSeen());
        menus.viewCommandExecutor.ToHome(false);
        // Opens on the selling tab although the wanted product is among the goods to buy. The wish
        // has to be kept until the player changes the tab, and only then can the list move to it.
        menus.viewCommandExecutor.GoToElderShop(true, ElderShopScreen.SELL_TAB_INDEX, wanted);
        _world.Wait();
        _world.Tap("UI/ElderShopScreen_BuyTabName");
        _world.Wait();
        Assert.True(IsSeen());

        bool IsSeen()
        {
            var tile = Tile(it => it.TryGetProductId() == wanted);
            // Seen means that the middle of the tile lies within the frame of its list, so a tile
            // cut off at the edge can still count.
            return tile.GetInParents<ScrollRect>()!.RectTransform.OnScreen().Contains(tile.RectTransform.OnScreen().Center);
        }
    }

    /// <summary>It gives all that is in it, for one price, and what only money could buy is not there.</summary>
    [Fact]
    public void AnOfferIsPaidOnceAndThenOver()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.NewOffer);
        _world.Wait();
        var offers = SceneObject.FindAll<BremTemplateOfferWidget>().Where(it => it.ActiveAndEnabled).ToList();
        Assert.All(offers, it => Assert.NotNull(it.CurrentOfferProduct.cost));
        // An offer can stand in the shop as well as in the popup, so the widget is chosen by its
        // parent.
        var widget = offers.First(it => it.GetInParents<InterstitialPopup>() != null);
        var offer = widget.CurrentOfferProduct;
        var (gems, gold, left) = (Has(menus, ResourceType.gems), Has(menus, ResourceType.gold), offer.purchasesLeft);
        _world.Wait(0.5f);
        TapTwice(widget.GetInChildren<Button>().First(it => it.SceneObject.Name == "Buy"));
        TapTwice(Taps.Buttons(Confirm).Last(it => it.GetInParents<ConfirmShopPurchaseWithMultipleRewardsPopup>(true) != null));
        // One price, one content and one purchase are expected from four taps. The offer object is
        // the one noted before, so its count must be read from it anew while the earlier value is
        // kept in left.
        Assert.Equal((gems - offer.cost!.amount, gold + 1000, left - 1), (Has(menus, ResourceType.gems), Has(menus, ResourceType.gold), offer.purchasesLeft));
        Assert.True(menus.interstitialPopup.Get()!.IsHidden());
    }

    /// <summary>Each session begins with all of them, and later only what may disturb does.</summary>
    [Theory, InlineData(true, false, true), InlineData(false, false, false), InlineData(false, true, true)]
    public void OffersComeByThemselvesOnlyWhereTheyMay(bool isStart, bool mayDisturb, bool isShown)
    {
        ShopScreenPage page = new();
        var menus = page.Begin(ShopScreenPage.Offers);
        // The same flag is set on all offers, so one that is left over cannot decide the outcome.
        // At the start of a session it makes no difference; later it alone decides.
        foreach (var offer in page.Player.Data.liveEvents.liveEvents.SelectMany(it => it.components ?? []).OfType<OfferEventModuleData>()) offer.offer!.showDuringRunningSession = mayDisturb;
        // The order within the pair matters: the left part tries to open the popup, and only then
        // does the right part look whether it is hidden.
        Assert.Equal((isShown, !isShown), (menus.viewCommandExecutor.ShowOfferInterstitialPopupIfNecessary(isStart), menus.interstitialPopup.Get()!.IsHidden()));
    }

    /// <summary>The gate is a part of it.</summary>
    [Theory, InlineData(1, ScreenType.Shop, ScreenType.SummoningPortal, ScreenType.Shop), InlineData(2, ScreenType.SummoningPortal, ScreenType.Home, ScreenType.Shop)]
    public void TheShopIsOpenedOnceUntilItIsLeft(int times, params ScreenType[] pages)
    {
        var menus = new KalnHomePage().Begin("Rich");
        var told = 0;
        menus.Tracking = Answers.Create<ITracking>((question, _) =>
        {
            if (question == nameof(ITracking.OnStoreTabOpened)) told++;
            return null;
        });
        // From the shop to the portal and back is one visit, so 1 is told. From the portal to home
        // and on to the shop is 2, since home ends the first visit.
        foreach (var page in pages) menus.navigation.ShowScreenAndHideOthers(page);
        Assert.Equal(times, told);
    }

    /// <summary>One beside the other, with an end to both sides. Whoever comes back to one has seen it again.</summary>
    [Fact]
    public void EachNewOfferHasAPage()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.NewOffer);
        var popup = menus.interstitialPopup.Get()!;
        _world.Wait();
        List<string> told = [];
        // Listens only after the popup has opened and settled, so the first sight of the first
        // offer is not in the list.
        menus.Tracking = Answers.Create<ITracking>((question, arguments) =>
        {
            if (question == nameof(ITracking.OfferSeen)) told.Add($"{arguments[0]}");
            return null;
        });
        var (pages, snap) = (popup.GetInChildren<InfiniteScrollRect>().Single(), popup.GetInChildren<InfiniteScrollRectSnap>().Single());
        List<int> seen = [];
        // Beginning at page 0, a turn back stays at 0, a turn forward reaches 1, another stays at
        // 1 because there is no third page, and a turn back returns to 0.
        foreach (Action turn in (Action[])[snap.PreviousScreen, snap.NextScreen, snap.NextScreen, snap.PreviousScreen])
        {
            turn();
            _world.Wait();
            seen.Add(pages.CurrentIndex());
        }
        Assert.Equal([0, 1, 1, 0], seen);
        // Both lists must also be equally long, so each turn tells of exactly one sight, even one
        // that runs against an end and stays on its page.
        Assert.Equal(seen, told.Select(offer => offer == told[0] ? 0 : 1));
        Assert.Equal(2, popup.GetInChildren<BremTemplateOfferWidget>().Length);
        popup.CheatMarkAllAsSeen();
        _world.Wait();
        Assert.True(popup.IsHidden());
    }

    [Fact]
    public void AnOfferThatEndsWhileThePageTurnsLeavesTheOtherOne()
    {
        ShopScreenPage page = new();
        var popup = page.Begin(ShopScreenPage.NewOffer).interstitialPopup.Get()!;
        _world.Wait();
        popup.GetInChildren<InfiniteScrollRectSnap>().Single().NextScreen();
        // No time passes after the turn is asked for, so the offer ends while the pages are still
        // moving. The page that is left has to come to rest in the middle all the same.
        page.EndLastOffer();
        _world.Wait(2);
        var pages = popup.GetInChildren<InfiniteScrollRect>().Single();
        Assert.Equal(pages.RectTransform.OnScreen().Center.X, popup.GetInChildren<BremTemplateOfferWidget>().Single().RectTransform.OnScreen().Center.X, 1f);
    }

    /// <summary>Also when the finger goes back a little at last.</summary>
    [Fact]
    public void AnOfferThatIsDraggedNearerThanTheFirstOneStays()
    {
        var popup = new ShopScreenPage().Begin(ShopScreenPage.NewOffer).interstitialPopup.Get()!;
        _world.Wait();
        var pages = popup.GetInChildren<InfiniteScrollRect>().Single();
        var (middle, width) = (pages.RectTransform.OnScreen().Center, pages.RectTransform.OnScreen().Width);
        for (var i = 0; i <= 60; i++)
        {
            // Part of the width the finger has gone to the left. It grows by 0.04 a step to 0.8 at
            // step 20, rests there until step 55, then goes back to 0.6 at step 60. The finger
            // thus starts 0.4 right of the middle and is lifted 0.2 left of it, while moving
            // right, and the second page must still win.
            var share = i < 55 ? Math.Min(i, 20) * 0.04f : 0.8f - (i - 55) * 0.04f;
            Devices.Simulate(new Finger(0, middle + new Vector2((0.4f - share) * width, 0), i == 0 ? TouchPhase.Began : i == 60 ? TouchPhase.Ended : TouchPhase.Moved));
            _world.Step();
        }
        _world.Wait();
        Assert.Equal(1, pages.CurrentIndex());
    }

    [Fact]
    public void AnOfferThatEndsTakesItsPageWithIt()
    {
        ShopScreenPage page = new();
        var popup = page.Begin(ShopScreenPage.NewOffer).interstitialPopup.Get()!;
        // The first ending leaves one page and an open popup; the second takes the last page, and
        // an empty popup has to close by itself.
        foreach (var (left, isOver) in new[] { (1, false), (0, true) })
        {
            page.EndLastOffer();
            _world.Wait();
            Assert.Equal((left, isOver), (popup.GetInChildren<BremTemplateOfferWidget>().Length, popup.IsHidden()));
        }
    }

    /// <summary>The next one would not come by itself any more.</summary>
    [Fact]
    public void AnOfferThatIsBoughtBringsNoOtherBeforeTheClosingPopupIsGone()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.NewOffer);
        _world.Wait();
        var products = menus.Player.productsProgression;
        var popup = menus.interstitialPopup.Get()!;
        var offer = popup.GetInChildren<BremTemplateOfferWidget>()[0].CurrentOfferProduct;
        // Which of the two offers comes first is left open, so the other is found by exclusion. It
        // is then marked as never shown, so that a time in lastShownAt would give away that it was
        // brought up.
        var other = ((string[])["offerHeroShards", "offerBooks"]).Select(id => products.GetOfferProductByConfigId(new(id))!).Single(it => it != offer);
        (offer.purchasesLeft, other.lastShownAt) = (1, null);
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        // The popup is already closing, but not gone, when the purchase comes. This is the moment
        // at which the other offer could be shown to nobody and yet be noted as seen.
        popup.AnimateHide();
        Assert.NotNull(products.PurchaseOfferProduct(offer.offerProductId, adPurchase: false));
        _world.Wait();
        Assert.Null(other.lastShownAt);
    }

    /// <summary>It comes up on the way to a page, or out of the news at home.</summary>
    [Theory, InlineData(false, OfferSeenLocationType.Campaign), InlineData(true, OfferSeenLocationType.MainPage)]
    public void AnOfferTellsWhereItWasFound(bool isFromNews, OfferSeenLocationType place)
    {
        ShopScreenPage page = new();
        var menus = page.Begin(ShopScreenPage.NewOffer);
        _world.Wait();
        var offer = SceneObject.FindAll<BremTemplateOfferWidget>().First(it => it.GetInParents<InterstitialPopup>() != null).CurrentOfferProduct;
        List<OfferSeenLocationType> told = [];
        page.MadeUp.Answer<IProductProgression>((asked, with) =>
        {
            if (asked == nameof(IProductProgression.UnlockOffer)) told.Add(((TrackPurchaseLocationConcern)with[1]!).LocationType.Get());
            return null;
        });
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, null, false);
        menus.viewCommandExecutor.ShowInterstitialPopup(new OfferThatNeedsToBeShown(offer, false), isFromNews, null);
        // The place may be told more than once, but it has to be told, and no other place may be
        // among the answers.
        Assert.Equal([place], told.Distinct());
    }

    [Fact]
    public void AnOfferThatNothingShowsOpensNoEmptyPopup()
    {
        var popup = new ShopScreenPage().Begin(ShopScreenPage.Offers).interstitialPopup.Get()!;
        var isOver = false;
        // Nothing waits before the check, so the callback has to be called within Show itself.
        // Whoever waits for the popup to end could otherwise not go on.
        popup.Show([new(new() { offerConfigId = new("unheardOf"), visualId = "unheardOf" }, true)], () => isOver = true);
        Assert.True(isOver && popup.IsHidden());
    }

    [Fact]
    public void AnOfferThatEndsWhileThePlayerThinksAboutItCostsNothing()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.NewOffer);
        _world.Wait(1.5f);
        var widget = SceneObject.FindAll<BremTemplateOfferWidget>().First(it => it.ActiveAndEnabled && it.GetInParents<InterstitialPopup>() != null);
        var gems = Has(menus, ResourceType.gems);
        TapTwice(widget.GetInChildren<Button>().First(it => it.SceneObject.Name == "Buy"));
        // The question is already open when the offer's time is moved into the past. Confirming
        // therefore has to look at the time again, keep the gems and tell the player with a
        // message.
        widget.CurrentOfferProduct.activeTimeSlot = new(DateTime.UnixEpoch, DateTime.UnixEpoch.AddDays(1));
        TapTwice(Taps.Buttons(Confirm).Last(it => it.GetInParents<ConfirmShopPurchaseWithMultipleRewardsPopup>(true) != null));
        Assert.Equal(gems, Has(menus, ResourceType.gems));
        Assert.False(menus.genericMessagePopup.Get()!.IsHidden());
    }
}
