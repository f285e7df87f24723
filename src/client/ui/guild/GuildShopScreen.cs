/*
 * Builds the guild shop tab: a line with the claimable community reward above a scrolling list of
 * products. Populate, Activate and UpdateUi all lead to Show, which first undoes the previous
 * showing, then listens to the merchants, requests products and draws the shop. News from a
 * merchant only sets a flag, and the next frame calls Show again. Deactivate is the counterpart
 * that returns the widgets and stops listening.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The shop for guild coins, and the gifts that purchases of members have brought to all.</summary>
public sealed class GuildShopScreen : Behaviour, IGuildScreenTab, IWidgetOwner, IMerchantRefreshStateListener
{
    /// <summary>
    /// Placement selects what the shop container shows. Merchant is compared with the display
    /// location of the configured merchants and is also the default target for scrolling.
    /// </summary>
    private const string Placement = ShopPlaces.GuildShop, Merchant = "guildMerchant";

    private MenuSystems _menus = null!;
    private ScrollRect _scrollRect = null!;
    private StandaloneShopContainer _shop = null!;
    private Localize _communityRewardAmountLabel = null!, _shipmentDayText = null!;
    private Button _claimButton = null!;
    /// <summary>
    /// The first flag is true exactly while the listener is registered. The second collects
    /// notices, so that several within one frame cause a single rebuild.
    /// </summary>
    private bool _isShown, _needsRefresh;
    /// <summary>
    /// The guild and level for which products were last requested. It outlives Deactivate, so
    /// opening the tab again does not force another request.
    /// </summary>
    private (string? Guild, int? Level) _stockedFor;

    public IWidgetPool WidgetPool => _menus.WidgetPool;
    public GuiId GuiId { get; private set; }
    public ITooltipManager? TooltipManager => _menus.TooltipManager;

    /// <param name="parent">A layout in which the shop takes the remaining height.</param>
    public static GuildShopScreen Create(MenuSystems menus, GuiId guiId, EngineObject parent)
    {
        var place = Stack(parent);
        // The menus must be set right after this, because WidgetPool and TooltipManager read them.
        var it = place.SceneObject.Add<GuildShopScreen>();
        (it._menus, it.GuiId) = (menus, guiId);
        var rewards = Row(place, 18, "line");
        rewards.Padding = new(20, 16, 10, 10);
        Thing("chest", "rare", rewards, Align.MiddleCenter, 0, 0, 92).Flow();
        var words = Stack(rewards, 2).Grow();
        Text("UI/GuildCommunityRewardsPopup_Title", "heading", words);
        it._shipmentDayText = Text("", "caption", words).In("gold").SceneObject.Add<Localize>();
        words.Tap(menus.viewCommandExecutor.ShowGuildCommunityRewardsPopup);
        Sign(RewardWidget.SignOf(ResourceType.guildCredits), rewards, 44).NameAtRest("Resources/guildCredits_Plural");
        it._communityRewardAmountLabel = Text("", "number", rewards).NameAtRest("Resources/guildCredits_Plural").SceneObject.Add<Localize>();
        it._claimButton = Act("UI/QuestScreen_Claim", "button.green", rewards, it.HandleOnClaimRewardsTapped)
            .TellWhyNot(() => menus.Player.guildProgression.GetClaimableCommunityRewardResourceAmount(ResourceType.guildCredits) > 0 ? null : TermOf(KalnLocalization.Guilds.GuildCommunityRewardsPopup.GuildsRewardsFlyout_ClaimAll));
        ImprovementWidget.SetUp(it._claimButton, menus.Player.ImprovementCalculator.GetForUnclaimedGuildOfferRewards, showNumber: false);
        var goods = Scroll(place);
        it._scrollRect = goods.GetInParents<ScrollRect>(true)!;
        // The screen passes itself as the owner of the widgets, and Deactivate returns them to the
        // pool under the same owner.
        it._shop = new(it, goods, menus);
        return it;
    }

    public void Populate() => Show();
    public void Activate() => Show();
    public void UpdateUi() => Show();

    /// <summary>The merchant has new products.</summary>
    public void OnMerchantProductStateChanged(string merchantId, ShopCategoryState state) => _needsRefresh = true;

    public void Deactivate()
    {
        // Show and ResetScreen may call this when nothing is shown; the check keeps the listener
        // from being removed twice.
        if (!_isShown) return;
        WidgetPool.ReturnAllTrackedInstances(this);
        Products.RemoveMerchantStateChangesListener(this);
        _isShown = false;
    }

    public void ResetScreen() => Deactivate();

    /// <param name="displayLocation">The part of the shop; null for the merchant.</param>
    public void ScrollShopToOffers(string? productId, string? displayLocation)
    {
        // A product id takes precedence over the location. With neither, the target is
        // "guildMerchant". If nothing is found, the list stays where it is.
        var place = string.IsNullOrEmpty(productId) ? _shop.Find(displayLocation ?? Merchant) : _shop.FindProduct(productId);
        if (place != null) _scrollRect.ScrollVerticallyIntoViewAnimated(place);
    }

    public void HandleOnClaimRewardsTapped() => _menus.viewCommandExecutor.ClaimGuildCommunityRewards(_claimButton.Transform);

    protected override void OnFrame()
    {
        // A notice is left waiting while the tab is hidden; the next Show clears it, since it
        // rebuilds everything anyway.
        if (_isShown && _needsRefresh) Show();
    }

    protected override void OnDestroyed()
    {
        // Covers destruction while the tab is still shown. After Deactivate there is no
        // registration left to remove.
        if (_isShown && !Globals.ApplicationQuit) Products.RemoveMerchantStateChangesListener(this);
    }

    private IProductProgression Products => _menus.Player.productsProgression;

    private void Show()
    {
        // Makes repeated calls harmless: old widgets are returned and the listener is removed
        // before both are set up anew. The refresh flag is cleared before listening starts, so a
        // notice that arrives during the rest of Show is kept for the next frame.
        Deactivate();
        (_isShown, _needsRefresh) = (true, false);
        Products.FetchMerchantProductsIfNeeded();
        // Must come before the forced update below, so that its results are noticed.
        Products.AddMerchantStateChangesListener(this);
        AskWhatGuildAllows();
        _menus.Player.FeatureUnlocker.TryMark(Seen.GuildShop);
        _shop.Show(Placement);
        UpdateCommunityRewardsUI();
    }

    /// <summary>The range of products depends on the guild's level.</summary>
    private void AskWhatGuildAllows()
    {
        var now = (_menus.Player.guildProgression.GetCurrentGuildId(), _menus.Player.guildProgression.GetCurrentGuildState()?.Level.GetValue());
        // Going from level 3 to 4 in the same guild requests once, and later calls at level 4 stop
        // here. Without a guild, both values are null and equal the initial state, so nothing is
        // requested.
        if (now == _stockedFor) return;
        _stockedFor = now;
        // Only merchants displayed in the guild shop are updated. If any part of the configuration
        // is null, the list is empty.
        foreach (var (merchantId, _) in (Globals.Get()?.gameConfigData?.gameConfigDto?.shop?.merchants ?? []).Where(it => it.Value.displayLocation == Merchant)) Products.ForceUpdateMerchantProducts(merchantId);
    }

    public void UpdateCommunityRewardsUI()
    {
        var guild = _menus.Player.guildProgression;
        var amount = guild.GetClaimableCommunityRewardResourceAmount(ResourceType.guildCredits);
        KalnLocalization.Guilds.GuildCommunityRewardsPopup.RewardAmount(_communityRewardAmountLabel, amount);
        // An amount of 0 only greys the button; the reason for it comes from the check given to
        // TellWhyNot.
        _claimButton.Style(amount > 0 ? "button.green" : "button.off");
        var shipment = guild.GetNewestCurrentPlayerGuildSubscriptionClaimableInboxItem();
        _shipmentDayText.SceneObject.SetActive(shipment != null);
        if (shipment != null) KalnLocalization.Guilds.GuildCommunityRewardsPopup.SubscriptionReward(_shipmentDayText, shipment.latestScheduleInterval, shipment.intervalCount);
    }
}
