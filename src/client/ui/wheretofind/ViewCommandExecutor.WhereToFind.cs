/*
 * Takes the player from a popup about a missing thing to the battle, shop or game mode that gives
 * it. Each way passes on where the player came from or how to refresh the popups left open. Before
 * a battle ComeBackTo makes the game return to the hero's page; the refresh methods undo this, as
 * the popups are then still there. Links from quests go through GoIf, which opens a page only if
 * its condition holds and reports that to the caller.
 */
using KalnMeta;
using static KalnMeta.WhereToFindSource;

namespace KalnClient;

// The ways from a missing thing to the places that give it
public sealed partial class ViewCommandExecutor
{
    private const string MerchantPlace = "merchant";

    public void ShowWhereToFindResourcePopup(
        ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent, Action? onBackButton, Action? onClose,
        bool closeAllPopups, bool animateShow)
    {
        // Hides the hero progression popup before the new one appears, but only with this toggle
        // on. Try leaves it to the menu whether there is a popup to hide.
        if (MemoryGameConfigToggles.closeHeroProgressionInfoImmediately) menus.heroProgressionInfo.Try(popup => popup.Hide());
        if (closeAllPopups)
        {
            // All popups close, so the back button must not return to the recipes that led here.
            _craftHistory.Stack.Clear();
            menus.BackButtonManager?.TryToCloseAllPopupsByPressingBackButtonForAll();
        }
        // This must come after the closing above, or the new popup would be closed along with the
        // others.
        menus.whereToFindResource.Get()!.Show(origin, resourceCategory, resourceId, hideParent, onBackButton, onClose, animateShow);
    }

    // Battles. After a battle the player returns to the hero; without one the popup is still open.

    public void GoToBattlePreviewPopupFromFindUpgradePopup(
        string sourceHeroId, IUpgradeModel sourceUpgrade, CampaignBattleRewardLocation location, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath)
    {
        // The return is set before the preview opens. It is also passed as a callback, because
        // RefreshUpgradePopups clears it, and the command can then set it again.
        ComeBackTo(sourceHeroId);
        new ShowCampaignBattlePreviewPopupCommand(menus, () => ComeBackTo(sourceHeroId)).Execute(
            location.CampaignId, location.LocationIndex, location.CampaignType, Upgrades, RefreshUpgradePopups, RefreshUpgradePopups, sourceUpgrade, craftableUpgradeIngredientPath);
    }

    public void GoToBattlePreviewPopupFromWhereToFindResourcePopup(string? sourceHeroId, ResourceCategory resourceCategory, string resourceId, CampaignBattleRewardLocation location)
    {
        // The same course as for upgrades, but the resource popups are refreshed, and there may be
        // no hero to return to.
        ComeBackTo(sourceHeroId);
        new ShowCampaignBattlePreviewPopupCommand(menus, () => ComeBackTo(sourceHeroId)).Execute(
            location.CampaignId, location.LocationIndex, location.CampaignType, Resources, RefreshResourcePopups, RefreshResourcePopups);
    }

    /// <summary>
    /// Here the return is not set at once: only the callback given to the command does it.
    /// </summary>
    public void GoToCampaignEventBattlePreviewPopupFromFindUpgradePopup(
        string? sourceHeroId, CampaignEventBattleData campaignEventBattleData, IUpgradeModel? upgrade, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath) =>
        new ShowCampaignEventBattlePreviewPopupCommand(menus, () => ComeBackTo(sourceHeroId)).Execute(
            campaignEventBattleData, _ => { }, RefreshUpgradePopups, upgrade, craftableUpgradeIngredientPath, null);

    public bool GoToBattlePreviewPopupFromQuestQuickLinksPopup(CampaignBattleRewardLocation location)
    {
        // No hero is involved, so no return is set, and a refresh touches only the quest screen.
        // The result is always true, which tells the caller that the link led somewhere.
        Self.ShowCampaignBattlePreviewPopup(location.CampaignId, location.LocationIndex, location.CampaignType, QuestQuickLinks, RefreshQuests, RefreshQuests);
        return true;

        // If the quest screen is not visible there is nothing to refresh.
        void RefreshQuests() => Navigation.GetIfVisible(ScreenType.Quests)?.Refresh();
    }

    // The shop

    public void GoToShopFromFindUpgradePopup() => ToStore(true, new(MerchantPlace), Upgrades);
    /// <summary>
    /// With a product the shop is asked for that very product; the overload without one names the
    /// merchant's place instead.
    /// </summary>
    public void GoToShopFromFindUpgradePopup(ShopProduct shopProduct) => ToStore(false, new(Product: shopProduct), Upgrades);
    public void GoToShopFromWhereToFindResourcePopup() => ToStore(true, new(MerchantPlace), Resources);
    public void GoToShopFromWhereToFindResourcePopup(ShopProduct shopProduct) => ToStore(false, new(Product: shopProduct), Resources);
    public void GoToShopFromWhereToFindGoldPopup() => ToStore(true, new("gold"), Resources);
    public void GoToSummoningPortalFromFindUpgradePopup() => ToStore(true, new(SummoningPortalScreen.DisplayLocation), Upgrades);
    public void GoToSummoningPortalFromWhereToFindResourcePopup() => ToStore(true, new(SummoningPortalScreen.DisplayLocation), Resources);
    public void GoToSummoningPortalEventFromWhereToFindResourcePopup() => ToStore(true, new(SummoningPortalScreen.DisplayLocation, PortalView: 1), Resources);

    /// <summary>The configuration can name another page than the shop.</summary>
    public void GoToSomewhereFromWhereToFindResourcePopup(ShopProductWhereToFindResult whereToFindResult)
    {
        // The place and the product come from the same search result, and the view configuration
        // of the player decides what a tap does.
        var (product, place, views) = (whereToFindResult.shopProduct, whereToFindResult.displayLocation, (ViewsConfig)menus.Player.ViewsConfig);
        var offer = product as OfferProduct;
        // The configuration of the place comes first. Only without one is an offer asked for its
        // own link, which depends on its purchase state by server time, not by the clock of the
        // device. Any other product has no link.
        var link = views.PanelContainerViewsConfig.GetWhereToFindLocationConfigForDisplayLocation(place) is { } config ? config.OnPressed
            : offer == null ? null : views.ProductViewsConfig.GetOnPressed(offer, place, offer.GetPurchaseState(menus.Player.TimeSource.GetServerTimeUtcAsDateTime()));
        // No link, or an empty one, means the shop. Otherwise the link is followed with the offer,
        // or with the place when the product is not an offer, but never with both.
        if (string.IsNullOrEmpty(link)) GoToShopFromWhereToFindResourcePopup(product);
        else Self.ToDeepLinks(link, offer, offer == null ? place : null);
    }

    // Other modes

    public void GoToWavesGameModeFromWhereToFindResourcePopup(int? trackIndex) => ToWaves(true, Resources, trackIndex);
    public void GoToTreasureBeachGameModeFromWhereToFindResourcePopup() => ToTreasureBeach(true, DidNotComeFromWhereToFind, null);
    public void GoToGuildBossGameModeFromWhereToFindResourcePopup(bool forceShowLeaderboardTab) => ToGuildBoss(true, forceShowLeaderboardTab);
    public void GoToPvpGameModeFromWhereToFindResourcePopup() => ToPvp(true, false);
    public void GoToPvpGameModeLeaderboardsFromWhereToFindResourcePopup() => ToPvp(true, true);
    public void GoToSyncPvpGameModeFromWhereToFindResourcePopup() => ToSyncPvpEvent(false);
    public void GoToGuildQuestsFromWhereToFindResourcePopup() => ToGuildTab(true, GuildScreenTabType.Quests, null, null);

    // Links of quests. They return whether a page could be opened.

    public bool GoToGuildBossGameModeFromQuestQuickLinksPopup(bool forceShowLeaderboardTab) =>
        GoIf(Unlocked.HasUnlockedGuildBoss() && Navigation.Has(ScreenType.GuildBoss), () => ToGuildBoss(true, forceShowLeaderboardTab));
    /// <summary>
    /// Both conditions must hold: the player has unlocked the mode, and the navigation has its
    /// screen. The other quest links to game modes follow the same pattern.
    /// </summary>
    public bool GoToTreasureBeachGameModeFromQuestQuickLinksPopup(int? trackIndex) =>
        GoIf(Unlocked.HasUnlockedTreasureBeach() && Navigation.Has(ScreenType.TreasureBeach), () => ToTreasureBeach(true, QuestQuickLinks, trackIndex));
    public bool GoToWavesGameModeFromQuestQuickLinksPopup(int? trackIndex) => GoIf(Unlocked.HasUnlockedWaves() && Navigation.Has(ScreenType.Waves), () => ToWaves(true, QuestQuickLinks, trackIndex));
    public bool GoToPvpGameModeFromQuestQuickLinksPopup() => GoIf(Unlocked.HasUnlockedPvp() && Navigation.Has(ScreenType.Pvp), () => ToPvp(true, false));
    public bool GoToLinearHeroEventFromQuestQuickLinksPopup() => GoIf(Unlocked.HasUnlockedLinearHeroEvent() && Navigation.Has(ScreenType.LinearHeroEvent), () => GoToLinearHeroEvent(true));
    public bool GoToLegendaryEventFromQuestQuickLinksPopup() => GoIf(Unlocked.HasUnlockedLegendaryEvent() && Navigation.Has(ScreenType.LegendaryEvent), () => ToLegendaryEvent(true));
    public bool GoToSyncPvpEventFromQuestQuickLinksPopup() => GoIf(Unlocked.HasUnlockedSyncPvp() && Navigation.Has(ScreenType.SyncPvpEvent), () => ToSyncPvpEvent(true));
    /// <summary>
    /// The hero pages have no condition, so these two links always go and return true.
    /// </summary>
    public bool GoToHeroCollectionTabFromQuestQuickLinksPopup() => GoIf(true, () => ToHeroCollectionTab(true));
    public bool GoToHeroDetailScreenFromQuestQuickLinksPopup(string unitId) => GoIf(true, () => ToHeroCollectionTab(unitId));
    /// <summary>
    /// Only the screen is checked here, not an unlocked feature. The guild opens on its chat.
    /// </summary>
    public bool GoToGuildsFromQuestQuickLinksPopup() => GoIf(Navigation.Has(ScreenType.Guilds), () => ToGuildTab(true, GuildScreenTabType.Chat, null, null));

    private IFeatureUnlocker Unlocked => menus.Player.FeatureUnlocker;

    /// <summary>
    /// Runs the way before it returns. When the condition is false nothing happens on the screen,
    /// and the caller has to deal with the false.
    /// </summary>
    private static bool GoIf(bool isOpen, Action go)
    {
        if (isOpen) go();
        return isOpen;
    }

    /// <summary>The id of the hero whose page the player has left for a battle.</summary>
    private string? _leftHero;

    /// <param name="heroId">The hero to return to after the battle; null when no hero needs the sought thing, and the game opens on its usual page.</param>
    private void ComeBackTo(string? heroId)
    {
        _leftHero = heroId;
        // An empty id is treated like null: it is remembered, but no return is set for it.
        if (!string.IsNullOrEmpty(heroId)) menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, heroId, false);
    }

    /// <summary>Fills the open popups anew, as a raid may have brought some of the sought resource.</summary>
    private void RefreshResourcePopups()
    {
        // The player is back at the popups without a battle, so the return to the hero must go, or
        // it would still apply the next time the game leaves a battle.
        menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        // A popup that does not exist gives null and is skipped, so the refresh can run whichever
        // of the three led here.
        menus.whereToFindResource.GetOrCreate(false)?.Refresh();
        menus.itemEquipment.GetOrCreate(false)?.Refresh();
        menus.upgradeAbility.GetOrCreate(false)?.Refresh();
    }

    private void RefreshUpgradePopups()
    {
        menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        menus.whereToFindResource.GetOrCreate(false)?.Refresh();
        // A recipe may have been opened from another recipe, and the flag lets the refresh go up
        // to that parent.
        menus.craftableUpgrades.GetOrCreate(false)?.Refresh(goToParentIfParentIsRefreshable: true);
        menus.applyUpgrade.GetOrCreate(false)?.Refresh();
    }
}
