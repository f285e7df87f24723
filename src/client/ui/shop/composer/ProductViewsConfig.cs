/*
 * Decides how a product looks in a place of the shop, and whether it is shown there at all.
 * UpdateConfig rebuilds the lookup tables from the configuration and then raises
 * OnConfigRefreshed. A query goes by product id, place and purchase state to a list of
 * ProductViewConfig, picks one of them, and follows its layout id to a ProductViewLayoutConfig
 * that several products can share. Texts stay unresolved until a query fills in the parameters of
 * the look and, for names and links, those of the layout. Questions about the places themselves
 * are passed on to PanelContainerViewsConfig, which has to be loaded separately.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The look of a product in one place and one state, such as available or sold out.</summary>
public sealed class ProductViewConfig
{
    /// <summary>The id of the layout; empty for a product without one.</summary>
    public string productViewLayoutConfigId = "";
    public int? priority;

    /// <summary>The name of the template, see <see cref="NamedTemplates"/>.</summary>
    public string productViewLayoutTemplateConfigId = "";

    // Sizes in canvas units, and the number of products in a row.
    public int width, height, numPerRow, spacing;
    public bool excludeFromFind;

    /// <summary>Whether the offer is shown alone in a popup.</summary>
    public bool dontShowGroupedIntersticial;
    /// <summary>
    /// Empty means no lock. An id that is missing from the configured locks keeps the look closed.
    /// </summary>
    public string viewLockConfigId = "";
    public StringReplaceParameters parameters = new();
    public ViewCommandsConfig viewCommands = new();

    /// <summary>
    /// Makes a look that can be changed without touching its source. MemberwiseClone copies
    /// references, so the parameters must be cloned, or a replaced parameter would show up in both
    /// looks. Commands are not taken over: the copy starts with an empty set.
    /// </summary>
    internal ProductViewConfig Copy()
    {
        var copy = (ProductViewConfig)MemberwiseClone();
        (copy.parameters, copy.viewCommands) = (parameters.Clone(), new());
        return copy;
    }
}

/// <summary>The arrangement of rewards, and the kind of widget for each.</summary>
public sealed record RewardViewConfig(DynamicRewardLayout? layout, string rewardWidgetType);

/// <summary>A look that several products share. The values of each product are filled into its texts when they are shown.</summary>
public sealed class ProductViewLayoutConfig
{
    public readonly List<ViewCommandsConfig> viewCommandsConfigs = [];
    /// <summary>
    /// Missing texts are stored as empty ones, so readers test for an empty text and not for null.
    /// </summary>
    public readonly string offerVideoId, timerText, featuredItems, hiddenItems, shownItems, prioritizedItems;
    public readonly RewardViewConfig? rewardViewConfig;
    public readonly string featuredItemsText, otherItemsText, showRewardDetailsPopupWidget, useRotatingItemsWidget, hideAmounts, onPressed;
    public readonly WhereToFindLocationConfigDto? whereToFindLocationConfig;
    /// <summary>
    /// Kept as texts and not as booleans, since they are resolved with the parameters of a
    /// product's look before they are compared with true or false. One shared layout can thus give
    /// different answers for two products.
    /// </summary>
    public readonly string skipPurchaseConfirmation, showGreendotWhenNew;
    public readonly StringReplaceParameters parameters = new();

    /// <param name="namedCommands">Further commands, which are added to the usual ones.</param>
    public ProductViewLayoutConfig(
        ProductViewLayoutConfigDto config, ViewCommandsConfig? namedCommands, RewardViewConfig? rewardView, IReadOnlyDictionary<string, WhereToFindLocationConfigDto>? whereToFind)
    {
        rewardViewConfig = rewardView;
        (offerVideoId, timerText, featuredItems, hiddenItems) = (config.OfferVideoId ?? "", config.TimerText ?? "", config.FeaturedItems ?? "", config.HiddenItems ?? "");
        (shownItems, prioritizedItems, featuredItemsText, otherItemsText) = (config.ShownItems ?? "", config.PrioritizedItems ?? "", config.FeaturedItemsText ?? "", config.OtherItemsText ?? "");
        (showRewardDetailsPopupWidget, useRotatingItemsWidget, hideAmounts) = (config.ShowRewardDetailsPopup ?? "", config.UseRotatingItemsWidget ?? "", config.HideAmounts ?? "");
        (onPressed, skipPurchaseConfirmation, showGreendotWhenNew) = (config.OnPressed ?? "", config.SkipPurchaseConfirmation ?? "", config.ShowGreendotWhenNew ?? "");
        // An unknown id is logged and leaves the field null, but the layout can still be used. The
        // readonly field can be passed as an out argument because this is the constructor.
        if (!string.IsNullOrEmpty(config.WhereToFindLocationConfigId) && whereToFind?.TryGetValue(config.WhereToFindLocationConfigId, out whereToFindLocationConfig) != true)
            ComposerLog.Error($"Invalid WhereToFindLocationConfigId {config.WhereToFindLocationConfigId}.");
        ViewCommandsConfig generated = new();
        // GetCommands is an iterator, so its body runs here, while AddRange reads it.
        generated.uiComposerCommands.AddRange(GetCommands(config));
        viewCommandsConfigs.Add(generated);
        if (namedCommands != null) viewCommandsConfigs.Add(namedCommands);
        // The layout's texts are also stored as parameters under fixed names. GetProductName and
        // GetProductNameKey read header_text back, so that name must stay the same in all three
        // places.
        foreach (var (name, text) in (ReadOnlySpan<(string, string?)>)[
            ("header_text", config.HeaderTerm), ("marketing_callout_text", config.MarketingCallout), ("explanatory_text", config.ExplanatoryText), ("banner_text", config.BannerText),
            ("featured_items_text", config.FeaturedItemsText), ("other_items_text", config.OtherItemsText), ("stock_text", config.StockText), ("timer_text", config.TimerText)])
            parameters.AddOrReplaceParameter(name, text);
    }

    /// <summary>The links that a tap opens in addition to the purchase.</summary>
    public string GetOnPressed(ProductViewLayoutConfig layout, ProductViewConfig view) =>
        KalnLocalization.GetCompositeText(onPressed, new CompositeStringReplaceParameters(view.parameters, layout.parameters));

    /// <summary>
    /// Builds the commands from the shared configuration, once per layout. Texts in braces, such as
    /// {cost_text}, stand for values of the single product, which are not known yet at this point.
    /// </summary>
    private static IEnumerable<UiComposerTargetCommand> GetCommands(ProductViewLayoutConfigDto config)
    {
        // Cleared even when no background follows, so that earlier content does not stay; it has
        // to come before the template that fills the same locator.
        yield return BremUiComposer.CreateClearAndUnparentLocatorCommand("layout_promotional_asset_root");
        if (!string.IsNullOrEmpty(config.BackgroundAssetId)) yield return BremUiComposer.CreateInstantiateTemplateCommand("layout_promotional_asset_root", config.BackgroundAssetId);
        // Unlike the background, the banner has a fallback, so this command is issued for a layout
        // without a banner asset too.
        yield return BremUiComposer.CreateInstantiateTemplateCommand("layout_reward_banner_group", string.IsNullOrEmpty(config.BannerAssetId) ? "offer_rewardbanner_green" : config.BannerAssetId);
        yield return UiComposer.CreateTextCommand("layout_header_text", config.HeaderTerm);
        yield return UiComposer.CreateTextCommand("layout_marketing_text", config.MarketingCallout);
        // The toggle gets the same text as the label above, so the group and its label depend on
        // one value. The explanatory text and the banner follow the same pattern.
        yield return UiComposer.CreateToggleCommand("layout_marketing_group", config.MarketingCallout);
        yield return UiComposer.CreateTextCommand("layout_explanatory_text", config.ExplanatoryText);
        yield return UiComposer.CreateToggleCommand("layout_explanatory_group", config.ExplanatoryText);
        yield return UiComposer.CreateTextCommand("layout_banner_text", config.BannerText);
        yield return UiComposer.CreateToggleCommand("layout_banner_group", config.BannerText);
        yield return UiComposer.CreateTextCommand("layout_featured_items_text", config.FeaturedItemsText);
        yield return UiComposer.CreateTextCommand("layout_items_text", config.OtherItemsText);
        // The two item texts go to a second pair of locators as well. A change to where these
        // texts come from has to be made in both pairs.
        yield return UiComposer.CreateTextCommand("layout_primary_header", config.FeaturedItemsText);
        yield return UiComposer.CreateTextCommand("layout_secondary_header", config.OtherItemsText);
        yield return UiComposer.CreateTextCommand("layout_stock_text", config.StockText);
        // Without a configured stock text the locator gets no toggle at all, just the text command
        // above.
        if (!string.IsNullOrEmpty(config.StockText)) yield return UiComposer.CreateToggleCommand("layout_stock_text", "{has_stock_left}");
        yield return UiComposer.CreateToggleCommand("layout_real_money_spinner", "{waiting_for_real_money_price}");
        yield return UiComposer.CreateToggleCommand("layout_strikethrough_real_money_price", "{has_strikethrough_real_money_price}");
        yield return UiComposer.CreateTextCommand("layout_real_money_price", "{real_money_price}");
        yield return UiComposer.CreateTextCommand("layout_strikethrough_real_money_price", "{strikethrough_real_money_price}");
        yield return UiComposer.CreateTextCommand("layout_price", "{cost_text}");
        yield return BremUiComposer.CreateSetResourceTypeSpriteCommand("layout_price_icon", "{cost_resource_type}");
        // This toggle and the next three each have a parameter of their own, so whoever supplies
        // the values decides which of the price displays appear together.
        yield return UiComposer.CreateToggleCommand("layout_real_money_price", "{show_real_money_price}");
        yield return UiComposer.CreateToggleCommand("layout_price_group", "{show_regular_price}");
        yield return UiComposer.CreateToggleCommand("layout_price_free_group", "{show_free}");
        yield return UiComposer.CreateToggleCommand("layout_sold_group", "{show_out_of_stock}");
        if (!string.IsNullOrEmpty(config.OfferVideoId)) yield return BremUiComposer.CreateOfferVideoCommand("layout_video_root", config.OfferVideoId);
        if (!string.IsNullOrEmpty(config.ToolTipText)) yield return BremUiComposer.CreateTooltipXmlCommand("layout_tooltip", config.ToolTipHeaderText, config.ToolTipText);
    }
}

/// <summary>The looks of all products, by place, state and lock.</summary>
public sealed class ProductViewsConfig(IFeatureUnlocker featureUnlocker, PanelContainerViewsConfig panels) : IProductViewsConfig
{
    /// <summary>
    /// Key of the reward view for layouts that name none, or one that does not exist.
    /// </summary>
    private const string UsualRewardView = "default";

    /// <summary>The names of the states in the configuration.</summary>
    private enum PurchasableConfigState { NotStarted = 0, Purchasable = 1, OutOfStock = 2, Expired = 3 }

    private readonly Dictionary<string, ProductViewLayoutConfig> _layouts = [];

    // The looks by product and place. The first one whose lock is open is used.
    private readonly Dictionary<string, OrderedDictionary<string, Dictionary<PurchasableState, List<ProductViewConfig>>>> _views = [];
    private readonly Dictionary<string, RewardViewConfig> _rewardViews = [];
    /// <summary>
    /// Replaced as a whole by UpdateConfig. It is empty until then, so a look that names a lock
    /// counts as closed.
    /// </summary>
    private Dictionary<string, ClientLockConfigDto> _locks = [];

    /// <summary>
    /// Starts with an empty handler, so it can be raised without a null check.
    /// </summary>
    public event Action OnConfigRefreshed = () => { };

    /// <summary>
    /// Takes over a new configuration. The panels are not updated here; they have an update method
    /// of their own. Subscribers are called last, so that their queries already see the new locks,
    /// layouts and looks together.
    /// </summary>
    public void UpdateConfig(ShopConfigDto shop, ViewConfigsDto? views, ViewsConfig viewsConfig)
    {
        _locks = views?.viewLockConfigs ?? [];
        UpdateProductVisualConfigs(shop, viewsConfig);
        OnConfigRefreshed();
    }

    private void UpdateProductVisualConfigs(ShopConfigDto shop, ViewsConfig viewsConfig)
    {
        // The tables are emptied first, so that entries dropped from the configuration do not
        // survive a reload. The order of the loops below matters: layouts look up their reward
        // view while they are built, so the reward views must be complete by then.
        _layouts.Clear();
        _views.Clear();
        _rewardViews.Clear();
        foreach (var (id, config) in shop.productRewardViewConfigs ?? [])
            _rewardViews[id] = new(string.IsNullOrEmpty(config.ProductRewardViewConfig) ? null : DynamicRewardLayout.Parse(config.ProductRewardViewConfig), config.RewardWidget ?? "");
        // The reward view is searched by the layout's own id, then under the usual name, and is
        // null when neither exists. With the reward views "default" and "big", a layout that names
        // "big" gets that one, and a layout that names "huge" gets "default".
        foreach (var (id, config) in shop.productViewLayoutConfigs ?? [])
            _layouts[id] = new(
                config, viewsConfig.GetViewCommandsConfig(config.ViewCommandsConfigId),
                _rewardViews.GetValueOrDefault(config.ProductRewardViewConfigId ?? "") ?? _rewardViews.GetValueOrDefault(UsualRewardView), shop.whereToFindLocationConfigs);
        // Looks without a place, by product id. The table lives for this one pass and is filled
        // while the products are read, so the parser is handed just those that came earlier. The
        // order of products and entries in the configuration therefore matters.
        Dictionary<string, ProductViewConfig> inheritable = [];
        foreach (var (productId, configs) in shop.productViewConfigs ?? [])
        {
            // Registered even when the product turns out to have no entry with a place. Such a
            // product still counts as configured, so IsProductVisibleInDisplayLocation does not
            // use the fallback place for it.
            var places = _views[productId] = [];
            foreach (var config in configs)
            {
                // An entry without a place goes to the inheritable looks and not to _views, so no
                // query can find it by itself. The first one of a product stays; another is logged
                // and dropped.
                if (string.IsNullOrEmpty(config.DisplayLocationId))
                {
                    if (inheritable.ContainsKey(productId)) ComposerLog.Error($"Trying to add product twice to inheritableProductViewConfigs: {productId}");
                    else inheritable[productId] = ProductViewParser.GetProductViewConfig(config, inheritable);
                    continue;
                }
                if (!places.TryGetValue(config.DisplayLocationId, out var states)) places[config.DisplayLocationId] = states = [];
                // A missing or unknown state counts as purchasable. Entries with the same product,
                // place and state share one list in the order of the configuration, and that order
                // decides which look wins.
                var state = ParsePurchaseState(config.ProductState, productId) ?? PurchasableState.IsPurchasable;
                if (!states.TryGetValue(state, out var list)) states[state] = list = [];
                list.Add(ProductViewParser.GetProductViewConfig(config, inheritable));
            }
        }
    }

    // Finding the look

    /// <param name="layout">The shared layout; null when the look has none.</param>
    /// <returns>False for a product that is not shown there in this state, which is logged.</returns>
    public bool GetProductViewLayoutConfig(ShopProduct product, string displayLocation, PurchasableState state, out ProductViewLayoutConfig? layout, out ProductViewConfig? view) =>
        Find(product.TryGetProductId(), displayLocation, state, it => IsViewLockUnlocked(it.viewLockConfigId, product.TryGetLiveEventId()), out layout, out view);

    /// <summary>Finds the look for a product's name, which does not depend on locks.</summary>
    public bool GetProductViewLayoutConfig(string productId, string displayLocation, out ProductViewLayoutConfig? layout, out ProductViewConfig? view) =>
        Find(productId, displayLocation, PurchasableState.IsPurchasable, _ => true, out layout, out view);

    /// <returns>Null for a product without a layout in that place.</returns>
    public ProductViewLayoutConfig? FindLayout(ShopProduct product, string displayLocation, PurchasableState state) =>
        HasViewConfigForDisplayLocation(product, displayLocation, state) && GetProductViewLayoutConfig(product, displayLocation, state, out var layout, out _) ? layout : null;

    /// <summary>The links that a tap on the product opens in addition to the purchase.</summary>
    /// <returns>Null for a product without a layout in that place.</returns>
    public string? GetOnPressed(ShopProduct product, string displayLocation, PurchasableState state) =>
        HasViewConfigForDisplayLocation(product, displayLocation, state) && GetProductViewLayoutConfig(product, displayLocation, state, out var layout, out var view) ? layout?.GetOnPressed(layout, view!) : null;

    /// <summary>
    /// The search behind both GetProductViewLayoutConfig methods, which differ in the test they
    /// pass as applies. The first step that fails logs its reason and ends the chain. Take a list
    /// whose first look has a closed lock and whose second has none: the lock test picks the
    /// second, while the search by product name accepts the first.
    /// </summary>
    private bool Find(string productId, string displayLocation, PurchasableState state, Predicate<ProductViewConfig> applies, out ProductViewLayoutConfig? layout, out ProductViewConfig? view)
    {
        (layout, view) = (null, null);
        if (!_views.TryGetValue(productId, out var places)) ComposerLog.Error($"Missing ProductViewConfigs for product {productId}");
        else if (places.GetValueOrDefault(displayLocation)?.GetValueOrDefault(state) is not { } views)
            ComposerLog.Error($"Display location {displayLocation} for product {productId} is missing in the ProductViewConfigs.");
        else if ((view = views.Find(applies)) == null) ComposerLog.Error($"Missing ProductViewConfigs for product {productId}");
        else if (view.productViewLayoutConfigId != "" && !_layouts.TryGetValue(view.productViewLayoutConfigId, out layout))
            ComposerLog.Error($"Invalid ProductViewLayoutConfigId {view.productViewLayoutConfigId} for product {productId} in the ProductViewConfigs.");
        // A look without a layout id, or with an unknown one, still gives true together with a
        // null layout. Callers that need the layout have to test it as well.
        return view != null;
    }

    /// <summary>Whether a lock is open. An unknown lock stays closed.</summary>
    public bool IsViewLockUnlocked(string? viewLockId, LiveEventId? liveEventId) =>
        string.IsNullOrEmpty(viewLockId) || _locks.TryGetValue(viewLockId, out var conditions) && featureUnlocker.IsClientLockUnlocked(conditions, liveEventId);

    /// <summary>
    /// Null stands both for no lock and for an unknown one, though IsViewLockUnlocked tells them
    /// apart: the first is open, the second closed.
    /// </summary>
    public ClientLockConfigDto? GetViewLockConfig(string? viewLockId) => string.IsNullOrEmpty(viewLockId) ? null : _locks.GetValueOrDefault(viewLockId);

    // Places of products

    public bool HasValidViewConfig(ShopProduct product) => _views.ContainsKey(product.TryGetProductId());
    public bool HasViewConfigForDisplayLocation(ShopProduct product, string displayLocation) => HasViewConfigForDisplayLocation(product.TryGetProductId(), displayLocation);
    public bool HasViewConfigForDisplayLocation(string productId, string displayLocation) => _views.GetValueOrDefault(productId)?.ContainsKey(displayLocation) == true;
    /// <summary>
    /// Tests without logging, whereas Find reports a missing entry as an error, so callers ask here
    /// first when a product may have no look in the place. Locks are not considered: after a true
    /// result, Find can still come back without a look.
    /// </summary>
    public bool HasViewConfigForDisplayLocation(ShopProduct product, string displayLocation, PurchasableState state) =>
        _views.GetValueOrDefault(product.TryGetProductId())?.GetValueOrDefault(displayLocation)?.ContainsKey(state) == true;

    /// <summary>
    /// A product that is not in the configuration is shown in the fallback place alone, and there
    /// just while it is purchasable. For a configured product the fallback is ignored, and one open
    /// look for the place and state is enough.
    /// </summary>
    public bool IsProductVisibleInDisplayLocation(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation, string displayLocation)
    {
        var productId = product.TryGetProductId();
        if (!_views.TryGetValue(productId, out var places)) return displayLocation == fallbackDisplayLocation && purchasableState == PurchasableState.IsPurchasable;
        foreach (var view in places.GetValueOrDefault(displayLocation)?.GetValueOrDefault(purchasableState) ?? [])
        {
            // Looks are checked in order, so an unknown lock ends the search unless an open look
            // came before it. An open look followed by an unknown lock gives true; the other way
            // round the result is false, with an error in the log.
            if (view.viewLockConfigId != "" && !_locks.ContainsKey(view.viewLockConfigId))
            {
                ComposerLog.Error($"Invalid viewLockConfigId {view.viewLockConfigId} for product {productId}");
                return false;
            }
            if (IsViewLockUnlocked(view.viewLockConfigId, product.TryGetLiveEventId())) return true;
        }
        return false;
    }

    public List<string> GetDisplayLocationsWhereProductIsVisible(ShopProduct product, PurchasableState purchasableState, string? fallbackDisplayLocation)
    {
        // A configured product is tested in its own places, another one in the fallback place.
        // OfType drops a null fallback, which leaves the list empty.
        IEnumerable<string?> places = _views.TryGetValue(product.TryGetProductId(), out var own) ? own.Keys : [fallbackDisplayLocation];
        return [.. places.OfType<string>().Where(place => IsProductVisibleInDisplayLocation(product, purchasableState, fallbackDisplayLocation, place))];
    }

    // Data of products

    /// <summary>Whether the configuration defines a layout for the product.</summary>
    public bool IsProductDynamicallyConfigured(string productId) =>
        _views.GetValueOrDefault(productId)?.Values.Any(states => states.Values.Any(views => views.Exists(view => view.productViewLayoutConfigId != ""))) == true;

    /// <inheritdoc cref="IsProductDynamicallyConfigured(string)"/>
    public bool IsProductDynamicallyConfigured(ShopProduct product) => IsProductDynamicallyConfigured(product.TryGetProductId());

    /// <summary>
    /// False when there is no look or no layout. Otherwise the layout's text is resolved with the
    /// look's parameters and has to read "true", in upper or lower case.
    /// </summary>
    public bool ShouldShowGreenDotWhenNew(ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        HasViewConfigForDisplayLocation(product, displayLocation, purchasableState) && GetProductViewLayoutConfig(product, displayLocation, purchasableState, out var layout, out var view) && layout != null
        && IsTrue(layout.showGreendotWhenNew, view!);

    /// <summary>
    /// Inclusion is the default: the result is false just for a look that was found and has
    /// excludeFromFind set. A missing or locked look gives true, and null is not returned here.
    /// </summary>
    public bool? ShouldIncludeOfferInWhereToFind(ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        !HasViewConfigForDisplayLocation(product, displayLocation, purchasableState) || !GetProductViewLayoutConfig(product, displayLocation, purchasableState, out _, out var view) || !view!.excludeFromFind;

    /// <summary>
    /// Null when no look is open there, when the look has no layout, or when the layout has no such
    /// location.
    /// </summary>
    public WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForProductInDisplayLocation(ShopProduct product, string displayLocation, PurchasableState purchasableState) =>
        FindLayout(product, displayLocation, purchasableState)?.whereToFindLocationConfig;

    /// <param name="showConfirmationPopup">Whether the player is asked for confirmation before paying.</param>
    /// <returns>False when the configuration does not show the product there any more.</returns>
    public bool ValidateProductViewConfig(ShopProduct product, string displayLocation, DateTime serverNow, out bool showConfirmationPopup)
    {
        // Set before the early returns, so the player is asked unless the layout turns the
        // question off.
        showConfirmationPopup = true;
        // A product whose looks name no layout is not judged by its place; it passes with the
        // confirmation left on.
        if (!IsProductDynamicallyConfigured(product)) return true;
        // The state is worked out for the given server time, so a product whose state has changed
        // is searched under the new one. Without an open look for that state, or without a layout,
        // the result is false.
        if (!GetProductViewLayoutConfig(product, displayLocation, product.GetPurchaseState(serverNow), out var layout, out var view) || layout == null) return false;
        // The text says whether to skip the question, so it is compared with "false" to find out
        // whether to ask. An empty text or one that resolves to "False" keeps the popup; "true" or
        // anything else turns it off.
        if (layout.skipPurchaseConfirmation != "")
            showConfirmationPopup = string.Equals(KalnLocalization.GetCompositeText(layout.skipPurchaseConfirmation, view!.parameters), "false", StringComparison.OrdinalIgnoreCase);
        return true;
    }

    /// <summary>
    /// Reads header_text from the parameters of look and layout and resolves it with the same
    /// parameters. The purchasable look is used whatever state the product is in. The result is
    /// empty when Named finds nothing.
    /// </summary>
    public string GetProductName(string productId, string displayLocation) =>
        Named(productId, displayLocation) is { } parameters ? KalnLocalization.GetCompositeText(parameters.GetParameterValue("header_text"), parameters) : "";

    /// <returns>The term for the product's name; null for a product that is not shown there.</returns>
    public string? GetProductNameKey(string productId, string displayLocation)
    {
        if (Named(productId, displayLocation) is not { } parameters) return null;
        // A header_term is preferred, because the term can be taken from it directly. Otherwise
        // header_text is resolved with a callback that returns the term itself in place of a
        // translation.
        if (parameters.GetParameterValue("header_term") is { } named) return TextComposition.ExtractTerm(named);
        // Shared layouts only name a parameter that contains the term.
        return parameters.GetParameterValue("header_text") is { } text ? TextComposition.GetCompositeText(text, parameters, static (term, _) => term) : null;
    }

    /// <summary>
    /// Gives the parameters of look and layout as one set, or null when either is missing. The test
    /// before the search covers product and place but not the state, so a product that has just a
    /// sold out look there causes an error in the log and gives null.
    /// </summary>
    private CompositeStringReplaceParameters? Named(string productId, string displayLocation) =>
        !string.IsNullOrEmpty(displayLocation) && HasViewConfigForDisplayLocation(productId, displayLocation) && GetProductViewLayoutConfig(productId, displayLocation, out var layout, out var view)
        && layout != null ? new(view!.parameters, layout.parameters) : null;

    // Places

    public PanelContainerViewConfig? GetPanelContainerViewConfigWithDisplayLocation(string displayLocation) => panels.GetPanelContainerViewConfigWithDisplayLocation(displayLocation);
    /// <summary>
    /// Like its neighbours, this passes the question on to the panels, so that a user of the
    /// product looks can ask about places through the same object.
    /// </summary>
    public List<string> GetDisplayLocationsUsedByDisplayLocation(string displayLocation) => panels.GetDisplayLocationsUsedByDisplayLocation(displayLocation);
    public bool IsDisplayLocationIncludedInWhereToFind(string displayLocation) => panels.IsDisplayLocationIncludedInWhereToFind(displayLocation);
    public string GetOfferSeenLocationFromDisplayLocation(string? displayLocation) => panels.GetOfferSeenLocationFromDisplayLocation(displayLocation);

    /// <summary>
    /// Resolves the text with the look's parameters alone, without those of the layout.
    /// </summary>
    private static bool IsTrue(string text, ProductViewConfig view) => string.Equals(KalnLocalization.GetCompositeText(text, view.parameters), "true", StringComparison.OrdinalIgnoreCase);

    public static PurchasableState? ParsePurchaseState(string? text, string productId)
    {
        // A missing state is allowed and gives null without a log; the loader then takes
        // purchasable.
        if (string.IsNullOrEmpty(text)) return null;
        // Names are compared exactly, including case, and the cast carries over the number. The
        // numbers of PurchasableConfigState must therefore agree with those of PurchasableState.
        // "OutOfStock" becomes the state with the number 2, while "outofstock" is logged and gives
        // null.
        foreach (var state in Enum.GetValues<PurchasableConfigState>())
            if (state.ToString() == text) return (PurchasableState)state;
        ComposerLog.Error($"Invalid Product State {text} for product {productId}");
        return null;
    }
}
