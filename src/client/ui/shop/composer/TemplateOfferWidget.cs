/*
 * Shows a shop offer whose look comes from configuration. BremTemplateOfferWidget is the pooled
 * shell: Build adds a TemplateOfferWidget to its own scene object, and LoadOffer drives it through
 * LoadOffer, InitializeParameters and Rebuild in that order, since the later steps use what the
 * earlier ones have stored. Rebuild composes the layout, finds the frame with button and timer,
 * and places the rewards. Afterwards game state updates lead to another Rebuild or to the lighter
 * RefreshProduct, and OnFrame keeps the timer and ad state current. Returning to the pool ends the
 * subscription and clears the offer.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>An offer with the look that the configuration defines.</summary>
public sealed class BremTemplateOfferWidget : BaseShopOfferWidget
{
    private TemplateOfferWidget _templateOfferWidget = null!;

    public override bool IsVisible() => _templateOfferWidget.IsOfferVisible;
    public override Transform GetRewardAnimationAnchorForProduct(ShopProduct product) => _templateOfferWidget.Transform;

    /// <summary>
    /// The subscription must end here, because the widget lives on in the pool and would still be
    /// called for an offer it no longer shows.
    /// </summary>
    public override void ReturnToPool()
    {
        GlobalEvents.RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, OnGameStateUpdated);
        base.ReturnToPool();
        _templateOfferWidget.UnloadOffer();
    }

    protected override void Build()
    {
        this.Mark("offer_root");
        SceneObject.Add<LayoutElement>();
        Shape.New<RectTransform>("Layout", "", this).Stretch().Mark("layout_root");
        // The sound is controlled by the shop, which plays it while the offer is visible.
        var shimmer = SceneObject.Add<AudioSource>();
        (shimmer.Clip, shimmer.Loop, shimmer.Volume) = (Art.SoundArt.Get("offerShimmerLoop"), true, 0.5f);
        _templateOfferWidget = SceneObject.Add<TemplateOfferWidget>();
        // Init must run before an offer is loaded, as Player and Widgets are read through the
        // menus it stores. HandleOnShown is called back when the offer is first seen.
        _templateOfferWidget.Init(this, Menus, HandleOnShown);
    }

    protected override void LoadOffer()
    {
        // Removing first keeps a single subscription when a second offer is loaded without a
        // return to the pool in between.
        GlobalEvents.RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, OnGameStateUpdated);
        GlobalEvents.AddGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, OnGameStateUpdated);
        _templateOfferWidget.LoadOffer(CurrentOfferProduct, DisplayLocation);
        _templateOfferWidget.InitializeParameters();
        _templateOfferWidget.Rebuild();
        // Has to follow Rebuild, which finds the frame that holds the button. Without a frame the
        // location is null.
        SetPurchaseButtonFlyoutLocation(_templateOfferWidget.ColoredButton?.Transform);
    }

    protected override void OnDestroyed()
    {
        GlobalEvents.RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, OnGameStateUpdated);
        base.OnDestroyed();
    }

    /// <summary>The offer changes when the player can pay for it or has unlocked one of its heroes.</summary>
    private void OnGameStateUpdated()
    {
        // If the unlocked units lead to a product in the mapping, rewards and texts may differ, so
        // the offer is composed anew; otherwise updating the ad button, price and timer is enough.
        if (Player.productsProgression.FindUnitRealMoneyProductFromUnitsUnlocked(CurrentOfferProduct.unitRMPMapping) != null) _templateOfferWidget.Rebuild();
        else _templateOfferWidget.RefreshProduct();
    }
}

/// <summary>Fills the template of an offer: texts, price and time by commands, rewards by filters.</summary>
public sealed class TemplateOfferWidget : Behaviour
{
    /// <summary>
    /// Values with a meaning of their own: NoRewards as a reward widget type skips the configured
    /// reward layout, and NoButton as onPressed hides the purchase button.
    /// </summary>
    private const string Popup = "HomePopup", NoRewards = "none", NoButton = "-";

    private BremTemplateOfferWidget _owner = null!;
    private MenuSystems _menus = null!;
    private Action? _onOfferShown;
    private OfferProduct? _currentOfferProduct;
    private string _displayLocation = "";
    private ProductViewLayoutConfig? _productViewLayoutConfig;
    private ProductViewConfig? _productViewConfig;
    /// <summary>
    /// _localParameters belongs to this offer and is filled by InitializeParameters, Rebuild and
    /// the timer; _parameters combines it with those of the view, the layout and the whole shop.
    /// New values are written to the first and usually read through the second.
    /// </summary>
    private StringReplaceParameters _localParameters = new();
    private CompositeStringReplaceParameters _parameters = new();
    /// <summary>
    /// The composed frame with button and timer. While it is null, because Rebuild has not run or
    /// found none, the update methods skip their work.
    /// </summary>
    private ComponentBasedOfferWidget? _frame;
    /// <summary>
    /// Cached result for the green dot. Loading or unloading an offer clears it, so that a pooled
    /// widget does not show the state of its previous offer.
    /// </summary>
    private ImprovementState? _lastImprovementState;
    private readonly IntervalScheduler _everySecond = new(1);

    /// <summary>Whether the player has seen the offer.</summary>
    public bool IsOfferVisible { get; private set; }

    /// <summary>The button to buy the offer.</summary>
    public Button? ColoredButton => _frame?.PurchaseButton;

    private UserProgression Player => _menus.Player;
    private KalnWidgets Widgets => _menus.Widgets;

    public void Init(BremTemplateOfferWidget owner, MenuSystems? menus, Action onOfferShown) => (_owner, _menus, _onOfferShown) = (owner, menus!, onOfferShown);

    public void LoadOffer(OfferProduct currentOfferProduct, string displayLocation)
    {
        (_currentOfferProduct, _displayLocation, IsOfferVisible, _lastImprovementState) = (currentOfferProduct, displayLocation, false, null);
        SceneObject.Name = $"Offer - {currentOfferProduct.offerConfigId}";
        var state = currentOfferProduct.GetPurchaseState(Now);
        var views = ((ViewsConfig)Player.ViewsConfig).ProductViewsConfig;
        // A sold out offer keeps its previous look when it has none for this state.
        if (!views.HasViewConfigForDisplayLocation(currentOfferProduct, displayLocation, state)) state = PurchasableState.IsPurchasable;
        views.GetProductViewLayoutConfig(currentOfferProduct, displayLocation, state, out _productViewLayoutConfig, out _productViewConfig);
        if (_productViewLayoutConfig == null || _productViewConfig == null)
            ComposerLog.Error($"Missing visual config for product {currentOfferProduct.TryGetProductId()} at display location {displayLocation} and product purchase state {state}");
        SeenWatcher.Watch(this, () => SetVisible(true));
    }

    /// <returns>The parameters of this offer only.</returns>
    public StringReplaceParameters InitializeParameters()
    {
        // A fresh set per load, so that values of the previous offer don't linger. The same object
        // goes into the combined set and is filled afterwards, here and in Rebuild.
        _localParameters = new();
        if (_productViewConfig == null || _productViewLayoutConfig == null) return _localParameters;
        _parameters = new(_productViewConfig.parameters, _productViewLayoutConfig.parameters, _localParameters, Widgets.ProductViewsManager.GlobalParameters);
        Widgets.GetOfferComposer().SetupDynamicOfferParameters(_localParameters, _parameters, _currentOfferProduct!);
        return _localParameters;
    }

    public void Rebuild()
    {
        if (_currentOfferProduct is not { } offer || _productViewConfig is not { } view || _productViewLayoutConfig is not { } layout) return;
        // Rebuild can run repeatedly for one loaded offer, so the widgets of the last run go back
        // to the pool before new ones are requested.
        _owner.WidgetPool.ReturnAllTrackedInstances(_owner);
        var composer = Widgets.GetOfferComposer();
        composer.GetPossibleRewards(offer.rewards?.Concat(GetRewardsBehindPass(offer.rewards)), offer.GetUnitIdsInMapping(), offer.productId, _localParameters, includeBonusRewards: false, out var items, out var all);
        // The offer also contains rewards that come at the end of the event.
        if (IsEventBundle) items.AddRange(Player.LinearHeroEventProgression.GetStarRewardsOfBundleBonusOffer().Select(it => new PossibleRewardItem(it, [it.Reward?.Id ?? ""])));
        // Counted after the star rewards were added: four rewards and two star rewards give 6.
        // Hidden rewards are still included, as they are filtered out further down. These
        // parameters must be set before composing, which receives them.
        _localParameters.AddOrReplaceParameter("reward_count", items.Count);
        _localParameters.AddOrReplaceParameter("first_reward_amount", items.Count > 0 ? items[0].possibleReward?.Reward?.Amount ?? 0 : 0);
        _localParameters.AddOrReplaceParameter("skip_purchase_confirmation", KalnLocalization.GetCompositeText(layout.skipPurchaseConfirmation, view.parameters));
        composer.SetupDynamicOfferParameters(_localParameters, _parameters, offer);
        UiComposerCommandDebug.Tell($"Build product {offer.TryGetProductId()}");

        UiComposer composed;
        // The event id is global during composing, so that checks such as viewLock know the event
        // of this offer. The finally block removes it even if composing throws; otherwise the id
        // would leak into texts resolved later.
        StringReplaceParametersGlobals.PushParameter(StringReplaceParametersGlobals.LiveEventId, offer.liveEventId.GetStringValue() ?? "");
        try { composed = composer.Compose(layout, view, _localParameters, _parameters, Transform, _owner); }
        finally { StringReplaceParametersGlobals.PopParameter(StringReplaceParametersGlobals.LiveEventId); }
        _frame = this.GetInChildren<ComponentBasedOfferWidget>(inactive: true).FirstOrDefault();
        _frame?.Init(_owner.OnPurchaseOffer, _owner.OnPurchaseOfferWithAd);
        // A sold out offer keeps its button, which UpdatePrice then disables; in states other than
        // these two it is hidden.
        _frame?.PurchaseButton.SceneObject.SetActive(layout.onPressed != NoButton && offer.GetPurchaseState(Now) is PurchasableState.IsPurchasable or PurchasableState.IsOutOfStock);

        var locators = composed.GetLocators();
        if (layout.rewardViewConfig is { rewardWidgetType: not NoRewards } rewardView && locators.TryGetLocators("layout_rewards", out var places))
        {
            places[0].Clear();
            Widgets.InstantiateConfigurableRewardList(rewardView.layout, places[0]);
            composed.AddLocators(UiComposerLocatorsCollector.Collect(places[0]));
        }
        locators.GetLocators("layout_primary_items", "layout_items", out var primary);
        locators.TryGetLocators("layout_secondary_items", out var secondary);
        List<Transform> tooltips = [];
        if (IsOn(layout.showRewardDetailsPopupWidget)) locators.TryGetLocators("layout_tooltip", out tooltips);
        InstantiateRewards(items.FindAll(it => it.possibleReward?.Reward?.IsUnknownOrHidden() != true), all, primary, secondary, tooltips);
        if (locators.TryGetLocators("layout_tooltip", out var explained)) ShowInfo(explained[0]);
        if (locators.TryGetLocators("layout_event_emblem", out var emblems)) ShowEmblem(emblems[0]);
        UiComposerTextCommandHandler texts = new(BremUiComposer.GetComposeText());
        foreach (var (id, text) in (ReadOnlySpan<(string, string)>)[
            ("layout_items_text", layout.otherItemsText), ("layout_primary_header", layout.featuredItemsText), ("layout_secondary_header", layout.otherItemsText)])
            if (locators.TryGetLocators(id, out var labels))
                foreach (var label in labels) texts.UpdateLocator(label, text, _parameters);
        // While the video is running, the rewards and banners are hidden.
        foreach (var video in this.GetInChildren<OfferVideo>(inactive: true))
            foreach (var id in (ReadOnlySpan<string>)["layout_rewards", "layout_banner_group"])
                if (locators.TryGetLocators(id, out var covering)) video.HideWhilePlaying.AddRange(covering.Select(it => it.SceneObject).Where(it => it.ActiveSelf));
        RefreshProduct();
        ShowGreenDot();
    }

    /// <summary>Shows the emblem of the hero that arrives with the offer's event. It is left out on the event's own page.</summary>
    private void ShowEmblem(Transform place)
    {
        var isOfArrival = _displayLocation.StartsWith("hre", StringComparison.Ordinal) && _menus.navigation.GetCurrentScreen() != ScreenType.HeroReleaseEvent;
        var faction = isOfArrival ? Player.HeroReleaseEventProgression.GetFactionId() : null;
        place.SceneObject.SetActive(!string.IsNullOrEmpty(faction));
        if (place.SceneObject.ActiveSelf) place.Get<Image>()!.Sprite = KalnVisuals.FactionSprite(faction);
    }

    /// <summary>The rewards that come at once with a battle pass in the offer: those of the premium lane for tiers that the player has completed already.</summary>
    private IEnumerable<PossibleRewardString> GetRewardsBehindPass(List<PossibleRewardString> offered)
    {
        // Yields nothing unless the offer contains a premium pass, the loot configuration is
        // loaded and a pass event is visible. After that it takes the first tiers up to the last
        // completed level: level 3 gives the premium rewards of the first three tiers, level 0
        // none. Tiers without a reward string are skipped.
        if (!Player.LootProgression.CalculatePossibleRewards(offered).Exists(static it => it.Reward?.Type is RewardType.BattlePassPremium or RewardType.BattlePassPremiumStarter)
            || Globals.Get()?.gameConfigData?.gameConfigDto?.loot is not { } loot || Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent() is not { } pass) yield break;
        foreach (var tier in pass.GetPremiumTieredProgressRewardModels().Take(pass.GetLastCompletedTierLevel().GetValue()))
            if (tier?.GetPossibleRewardStringOrChestId()?.TryGetPossibleRewardString(loot, out var reward) == true) yield return reward;
    }

    private bool IsEventBundle => _currentOfferProduct?.visualId == LinearHeroEventConfigDataDto.BundleBonusDto.OfferVisualId;

    /// <summary>Adds a button with further details, for offers that have more to tell than there is room for.</summary>
    private void ShowInfo(Transform place)
    {
        if (IsEventBundle && Player.LinearHeroEventProgression.GetHeroId() is { } heroId)
        {
            Pieces.Sign("info", "text", place, 44).Explain((title, description) =>
            {
                KalnLocalization.LinearHeroEvent.Inbox_BonusOffer_InfoTooltip_Title(title);
                KalnLocalization.LinearHeroEvent.Inbox_BonusOffer_InfoTooltip_TitleDescription(description, heroId);
            });
            return;
        }
        var id = _currentOfferProduct!.offerConfigId.GetStringValue();
        var (title, description) = ($"Offers/SpecialOffer_InfoButtonTooltip_Title_{id}", $"Offers/SpecialOffer_InfoButtonTooltip_Description_{id}");
        // An offer gets this sign if a title exists for it in the texts; the description is not
        // checked. The offer id "x" leads to the key that ends in "Title_x".
        if (Terms.Has(title)) Pieces.Sign("info", "text", place, 44).Explain(title, description);
    }

    public void SetVisible(bool visible)
    {
        // Passes on the first sighting after a load and ignores the rest, as well as false.
        // LoadOffer resets the mark, so a reused widget reports again.
        if (!visible || IsOfferVisible) return;
        IsOfferVisible = true;
        _onOfferShown?.Invoke();
    }

    /// <summary>Updates the time and the number of offers left.</summary>
    public void RefreshProduct()
    {
        if (_currentOfferProduct == null || _frame == null || _productViewLayoutConfig == null) return;
        UpdatePayWithAd(_frame);
        UpdatePrice(_frame);
        UpdateTimerTexts(_frame);
    }

    public void UnloadOffer()
    {
        _lastImprovementState = null;
        (_currentOfferProduct, IsOfferVisible) = (null, false);
        SeenWatcher.Watch(this, null);
    }

    /// <summary>Whether the offer can be shown together with others in a popup.</summary>
    public static bool CanShowOfferWithOthersOnInterstitialPopup(OfferProduct offerProduct, ProductViewsConfig? productViewsConfig, DateTime serverNow)
    {
        // The answer is false in one case: a popup view exists for the current state and sets
        // dontShowGroupedIntersticial. A missing configuration, or a layout that can't be
        // resolved, allows grouping.
        var state = offerProduct.GetPurchaseState(serverNow);
        return productViewsConfig?.HasViewConfigForDisplayLocation(offerProduct, Popup, state) != true
            || !productViewsConfig.GetProductViewLayoutConfig(offerProduct, Popup, state, out _, out var view) || !view!.dontShowGroupedIntersticial;
    }

    protected override void OnFrame()
    {
        // The price is left out here, since it follows the player's resources and is updated with
        // the game state instead. The time left runs down without such an update.
        if (_frame == null || _currentOfferProduct == null || !_everySecond.IsScheduled()) return;
        UpdatePayWithAd(_frame);
        UpdateTimerTexts(_frame);
    }

    private DateTime Now => Player.TimeSource.GetServerTimeUtcAsDateTime();
    /// <summary>
    /// The configured text may contain parameters or functions, so it is resolved before the
    /// comparison; whatever does not resolve to "true" counts as off.
    /// </summary>
    private bool IsOn(string text) => string.Equals(KalnLocalization.GetCompositeText(text, _parameters), "true", StringComparison.OrdinalIgnoreCase);
    private bool Is(string parameter) => string.Equals(_parameters.GetParameterValue(parameter), "true", StringComparison.OrdinalIgnoreCase);

    // Rewards

    private void GetFilteredRewards(List<PossibleRewardItem> items, out List<PossibleRewardItem> featured, out List<PossibleRewardItem> others)
    {
        // Splits the rewards into featured and others. Say A matches the featured filter, C the
        // hidden one and B neither: without further filters the result is featured [A] and others
        // [B]. With no featured filter, the rewards meant for others, here [A, B], are returned as
        // featured, and others is empty.
        var (featuredFilter, hidden, shown, prioritized) = (
            Filter(_productViewLayoutConfig!.featuredItems), Filter(_productViewLayoutConfig.hiddenItems), Filter(_productViewLayoutConfig.shownItems), Filter(_productViewLayoutConfig.prioritizedItems));
        HashSet<PossibleRewardItem> used = [];
        featured = featuredFilter == null ? [] : items.FindAll(it => featuredFilter.Match(it.tags, null));
        used.UnionWith(featured);
        // Prioritized rewards come first and match by reward id or by tags. They skip the shown
        // filter but not the hidden one.
        others = prioritized == null ? [] : items.FindAll(it => !IsHidden(it) && (prioritized.Match([it.possibleReward?.Reward?.Id ?? ""], null) || prioritized.Match(it.tags, null)));
        used.UnionWith(others);
        others.AddRange(items.Where(it => !used.Contains(it) && !IsHidden(it) && shown?.Match(it.tags, null) != false));
        if (featuredFilter == null) (featured, others) = (others, []);

        bool IsHidden(PossibleRewardItem item) => hidden?.Match(item.tags, null) == true;
        FiltersConfig? Filter(string id) => Player.productsProgression.GetFiltersConfig(KalnLocalization.GetCompositeText(id, _parameters));
    }

    private void InstantiateRewards(List<PossibleRewardItem> items, List<PossibleReward> all, List<Transform> primary, List<Transform> secondary, List<Transform> tooltips)
    {
        var (layout, type) = (_productViewLayoutConfig!, _productViewLayoutConfig!.rewardViewConfig?.rewardWidgetType ?? "");
        var (isRotating, hideAmounts) = (IsOn(layout.useRotatingItemsWidget), IsOn(layout.hideAmounts));
        foreach (var place in tooltips)
            Widgets.InstantiateDropTableInspectorWidget(all, KalnLocalization.GetCompositeText(_parameters.GetParameterValue("header_text"), _parameters), DropTablePopupVisualType.Offer, place);
        GetFilteredRewards(items, out var featured, out var others);
        foreach (var place in primary) place.Clear();
        foreach (var place in secondary) place.Clear();
        if (isRotating)
        {
            Rotate(featured, primary);
            if (secondary.Count == 0 && featured.Count == 0) Rotate(others, primary);
            if (secondary.Count == 0 || featured.Count == 0) return;
            Rotate(others, primary);
            Place(others, secondary);
            return;
        }
        // With secondary places and at least one featured reward, both lists are shown, in
        // separate places. Without secondary places the others take the primary ones, but just
        // when nothing is featured.
        Place(featured, primary);
        if (secondary.Count == 0 && featured.Count == 0) Place(others, primary);
        if (secondary.Count > 0 && featured.Count > 0) Place(others, secondary);

        // For a chest its contents are shown instead of the chest.
        void Place(List<PossibleRewardItem> some, List<Transform> places)
        {
            foreach (var item in some)
                if (item.possibleReward is { } possible)
                    foreach (var place in places) Widgets.InstantiateRewardWidget(possible, type, hideAmounts, place, _owner);
        }

        // A place gets one widget with the whole list, where Place makes one per reward: three
        // rewards and two places give 2 widgets here and 6 there. An empty list makes none.
        void Rotate(List<PossibleRewardItem> some, List<Transform> places)
        {
            var rewards = some.Select(it => it.possibleReward).OfType<PossibleReward>().ToList();
            if (rewards.Count == 0) return;
            foreach (var place in places) Widgets.InstantiateRewardWidgetRotatingItems(rewards, place, _owner);
        }
    }

    // Price and time

    private void UpdatePayWithAd(ComponentBasedOfferWidget frame)
    {
        var offer = _currentOfferProduct!;
        var canWatch = offer.payWithAd && offer.GetPurchaseState(Now) == PurchasableState.IsPurchasable && Player.adsProgression.IsAdAvailable();
        // An offer without a cost has no price to pay instead, which isOnly tells the frame.
        frame.ShowAd(canWatch, isOnly: canWatch && offer.cost == null);
    }

    private void UpdatePrice(ComponentBasedOfferWidget frame)
    {
        // An offer without a cost counts as not payable. This affects just the look: the button
        // stays interactive unless the offer is sold out, so a player lacking resources can still
        // press it.
        var canPay = _currentOfferProduct?.cost is { } cost && Player.resourceProgression.HasResourceAmount(cost.resourceType, cost.amount);
        var isSold = Is("show_out_of_stock") || _currentOfferProduct?.GetPurchaseState(Now) == PurchasableState.IsOutOfStock;
        frame.Look(isSold ? "button.off" : Is("has_real_money_price") || Is("skip_purchase_confirmation") ? "button.green" : "button.turquoise", canPay);
        frame.PurchaseButton.Interactable = !isSold;
    }

    private void UpdateTimerTexts(ComponentBasedOfferWidget frame)
    {
        var left = Player.productsProgression.GetTimeLeftForOffer(_currentOfferProduct!.offerProductId);
        var text = _productViewLayoutConfig?.timerText ?? "";
        // The group is hidden when no text is configured or no time is left, and the early return
        // then avoids formatting a span that is zero or negative.
        frame.TimeLeftGroup.SetActive(text != "" && left > TimeSpan.Zero);
        if (text == "" || left <= TimeSpan.Zero) return;
        _localParameters.AddOrReplaceParameter("TIME_LEFT", TimeStringUtil.GetPrimaryTimeLeft(left));
        frame.TimeLeftText.Text = KalnLocalization.GetCompositeText(text, _localParameters);
    }

    /// <summary>
    /// The state is computed in the callback, when the widget asks for it, and then kept in
    /// _lastImprovementState. After UnloadOffer there is no offer, and a default state is given.
    /// </summary>
    private void ShowGreenDot()
    {
        if (_frame == null) return;
        // The frame of an offer may exist for a moment after the offer has ended.
        ImprovementWidget.SetUp(
            _frame.GreendotContainer, () => _lastImprovementState ??= _currentOfferProduct is { } offer ? Player.ImprovementCalculator.GetForOffer(offer, _displayLocation) : default, showNumber: false);
    }
}
