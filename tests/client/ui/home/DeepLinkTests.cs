/*
 * Runs text links through the menus and checks which screen, popup or offer they end at. A test
 * page sets up a player and returns the menus, the link goes to the view command executor, and the
 * World then runs for a while before navigation and popups are read. xUnit makes a new instance
 * for each case, so each one gets its own World and disposes it afterwards. One test also calls
 * the parser directly, to compare the single steps it makes from a link.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class DeepLinkTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Links come from outside: what makes no sense leads nowhere, or as far as it does.</summary>
    [Theory]
    [InlineData("Shop", ScreenType.Shop)]
    [InlineData("Shop.summoningPortal", ScreenType.SummoningPortal)]
    [InlineData("Shop.nowhere", ScreenType.Shop)]
    [InlineData("Onslaught;Shop.offers", ScreenType.Shop)]
    [InlineData("Shop;Onslaught;", ScreenType.Waves)]
    [InlineData("HeroDetails.nobody", ScreenType.HeroCollection)]
    [InlineData("HeroDetails", ScreenType.HeroCollection)]
    [InlineData("Campaign", ScreenType.BattleCampaign)]
    [InlineData("Campaign.campaign1", ScreenType.BattleCampaign)]
    [InlineData("Campaign.campaign1.Event.-3", ScreenType.BattleCampaign)]
    [InlineData("CampaignBattle.campaign1.Standard.0", ScreenType.BattleCampaign)]
    [InlineData("CampaignBattle.campaign1.Standard.900", ScreenType.BattleCampaign)]
    [InlineData("CampaignBattle.nowhere.Elite.x", ScreenType.BattleCampaign)]
    [InlineData("BattlePassScreen", ScreenType.Home)]
    [InlineData("Onslaught", ScreenType.Waves)]
    [InlineData("SalvageRun", ScreenType.TreasureBeach)]
    [InlineData("ElderShop.elderShopMerchant", ScreenType.HeroCollection)]
    [InlineData("GuildShop", ScreenType.Guilds)]
    [InlineData("GuildBoss", ScreenType.GuildBoss)]
    [InlineData("LegendaryEventScreen", ScreenType.BattleGameModes)]
    [InlineData("SeasonalEvent", ScreenType.BattleGameModes)]
    [InlineData("ShowOffer;ShowShopPopup;;.", ScreenType.Shop)]
    [InlineData("ShowShopPopup.emptyShelf", ScreenType.Shop)]
    public void ALinkLeadsToItsPlace(string link, ScreenType screen)
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        _world.Wait();
        // Semicolons separate steps that are followed in turn, so the last one that makes sense
        // decides: "Onslaught;Shop.offers" ends in the shop, "Shop;Onslaught;" at the waves, and
        // the empty step at its end changes nothing.
        menus.viewCommandExecutor.ToDeepLinks(link);
        _world.Wait(0.5f);
        Assert.True(menus.navigation.IsScreenVisible(screen));
        Assert.True(menus.shopPopup.Get()!.IsHidden());
        // Among the cases above, just "CampaignBattle.campaign1.Standard.0" ends in ".0", so that
        // link must open a battle preview. Number 900, the "x" and the plain campaign links must
        // leave it closed.
        Assert.Equal(link.EndsWith(".0", StringComparison.Ordinal), SceneObject.FindAll<BattlePreviewPopup>().Any(it => !it.IsHidden()));
    }

    [Fact]
    public void ABattleThatIsYetToBeReachedLeadsToItsCampaign()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Rich);
        _world.Wait();
        menus.viewCommandExecutor.CheatCampaignUnlock(CampaignType.Standard, "campaign2");
        // Both links run in the same menus, so the second has to move the last viewed campaign
        // from campaign1 to campaign2. The screen alone would not tell the two apart.
        foreach (var (link, campaign) in (ReadOnlySpan<(string, string)>)[("Campaign.campaign1", "campaign1"), ("CampaignBattle.campaign2.Standard.7", "campaign2")])
        {
            menus.viewCommandExecutor.ToDeepLinks(link);
            _world.Wait(0.5f);
            Assert.Equal(campaign, menus.Player.campaignProgressions.GetLastViewedCampaignId(CampaignType.Standard));
        }
        Assert.DoesNotContain(SceneObject.FindAll<BattlePreviewPopup>(), it => !it.IsHidden());
    }

    [Theory, InlineData(CampaignType.Standard, null, true), InlineData(CampaignType.Elite, null, false), InlineData(CampaignType.Standard, "campaign2", false)]
    public void NewPlayersHearWhatOpensOtherCampaigns(CampaignType type, string? campaign, bool isOpen)
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        // The precondition of the cases that stay closed: if the download were already allowed,
        // there would be nothing to explain to this player.
        Assert.False(menus.Player.FeatureUnlocker.CanDownloadDLC());
        menus.viewCommandExecutor.ToCampaignOrShowFlyoutIfDlcNotDownloadedYet(menus.navigation.GetIfVisible(ScreenType.Home)!.RectTransform, true, type, campaign);
        _world.Wait();
        var reason = HudTexts.Get("UI/Campaign2_UnlockAfterLevel15_Flyout");
        // Exactly one of the two outcomes may occur: the campaign screen, or an active label with
        // the reason. Showing both or neither fails.
        Assert.Equal((isOpen, !isOpen), (menus.navigation.IsScreenVisible(ScreenType.BattleCampaign), SceneObject.FindAll<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text == reason)));
    }

    [Fact]
    public void AnOfferComesAlong()
    {
        var menus = new ShopScreenPage().Begin(ShopScreenPage.Offers);
        _world.Wait();
        var offer = menus.Player.productsProgression.GetVisibleDynamicProducts().GetProducts().OfType<OfferProduct>().First(it => it.cost != null);
        // "guild" fills both text arguments and "more" is dropped. HeroDetails names nothing, so
        // it takes the defaults "place" and "hero". The battle link takes no defaults and becomes
        // an address with 5, Elite and "one".
        Assert.Equal(
            [new("GuildShop", offer, "guild", "guild"), new("HeroDetails", offer, "place", "hero"), new("CampaignBattle", offer, campaignAddress: new(5, CampaignType.Elite, "one"))],
            ViewCommandExecutor.ParseDeepLinks("GuildShop.guild.more;HeroDetails;CampaignBattle.one.Elite.5", offer, "place", "hero"));
        menus.viewCommandExecutor.ToDeepLinks(ViewCommandExecutor.DeepLink_ShowOffer, offer);
        _world.Wait(0.5f);
        // Other offer widgets may exist on the pages behind, so the search keeps to the one that
        // has the popup among its parents.
        Assert.Equal(offer.offerProductId, SceneObject.FindAll<BremTemplateOfferWidget>().Single(it => it.GetInParents<InterstitialPopup>() != null).CurrentOfferProduct.offerProductId);
        menus.viewCommandExecutor.HideInterstitialPopup();
        _world.Wait();
        Assert.True(menus.interstitialPopup.Get()!.IsHidden());
    }
}
