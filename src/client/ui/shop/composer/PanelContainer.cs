/*
 * Builds one section of the shop from a pooled widget, then keeps its timers and refresh buttons
 * current. Build creates the fixed skeleton; Setup binds it to a display location, has Compose run
 * the configured view commands and look up the timer texts, and lets Menus.Widgets fill the
 * products into _container. After that OnFrame repeats the time, text and button updates, paced by
 * _everySecond. These steps share _localParameters, which they write and then read through
 * _allParameters when a text is made. An empty _merchantId stands for a section without a
 * merchant, and an empty _timerText for one without a timer text.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A part of the shop with its title, its products and the remaining time. For a merchant it shows when new products come, and a button to get them at once for a price.</summary>
public sealed class PanelContainer : PoolableWidget
{
    private const float RefreshWidth = 360, RefreshHeight = 116, HeaderHeight = 56;
    private static readonly TimeSpan _oneDay = TimeSpan.FromDays(1);

    private RectTransform _ground = null!, _header = null!, _container = null!;
    private SceneObject _refreshGroup = null!;
    private CostButton _replaceButton = null!;
    private Button _adReplaceButton = null!;
    /// <summary>
    /// Looked up anew by Compose and null when the composed views have no such locator, so each use
    /// has to allow for null.
    /// </summary>
    private TextLabel? _resetTimerText, _nextOfferTimerText;
    private SceneObject? _noNextOfferTimerGroup;
    private CompositeStringReplaceParameters _allParameters = new();
    private StringReplaceParameters _localParameters = new();
    private string _timerText = "", _merchantId = "";
    /// <summary>
    /// Both times as formatted text without tags. SetTimesLeft can thus wrap them for one text and
    /// put the plain form back without computing them again.
    /// </summary>
    private (string NextOffer, string Event) _timesLeft = ("", "");
    private LiveEventId? _liveEventId;
    private ShopCategoryState _lastShopCategoryState;
    /// <summary>
    /// _canRefresh starts as true to match the "button" style that Build gives _replaceButton.
    /// UpdateMerchantButtons changes the style only when this value changes, so the two must stay
    /// in step.
    /// </summary>
    private bool _hideTimer = true, _canRefresh = true;
    private readonly IntervalScheduler _everySecond = new(1);

    private IProductProgression Products => Player.productsProgression;

    /// <param name="liveEventId">The event to which the part belongs; null for none.</param>
    public void Setup(PanelContainerViewConfig config, string displayLocation, string? liveEventId, KalnPlacedObjectInstantiatorContext context)
    {
        _container.Clear();
        var views = ((ViewsConfig)Player.ViewsConfig).ProductViewsConfig;
        (_localParameters, _timerText, _hideTimer, _lastShopCategoryState) = (new(), config.timerText, true, ShopCategoryState.Loading);
        _merchantId = Products.GetMerchantIdFromDisplayLocation(displayLocation);
        SceneObject.Name = $"PanelContainer - {displayLocation}";
        // Needs _merchantId from above. It also runs without a merchant, as it then hides the
        // buttons that an earlier use may have left visible.
        UpdateMerchantButtons();
        var products = views.GetDisplayLocationsUsedByDisplayLocation(displayLocation).SelectMany(Products.GetVisibleProductsInDisplayLocation).ToList();
        UpdatePanelContainerParameters(products, config.showDoubleAmountBanner ? Products.GetDoubleValueBannerLimit() : null, _localParameters);
        // Must follow the creation of _localParameters: later updates write there and expect the
        // values to be found through this composite.
        _allParameters = new(config.parameters, _localParameters, Menus.Widgets.ProductViewsManager.GlobalParameters);

        // Read before the push below, so it is the event of the surroundings. The section's own id
        // goes first, and an empty id counts as no event.
        var around = StringReplaceParametersGlobals.GetParameter(StringReplaceParametersGlobals.LiveEventId);
        _liveEventId = (liveEventId ?? around) is { Length: > 0 } id ? new LiveEventId(id) : null;
        // Makes the event known to everything composed and instantiated inside the try block. The
        // finally block pops it under the same condition, even after an exception, so the pushes
        // and pops stay balanced.
        if (liveEventId != null) StringReplaceParametersGlobals.PushParameter(StringReplaceParametersGlobals.LiveEventId, liveEventId);
        try
        {
            // Comes before Compose, so that the view commands already find has_next_offer and the
            // times among the parameters.
            UpdateTimeParameters();
            Compose(config);
            if (_container.Get<VerticalLayout>() is { } list) (list.Padding, list.Spacing) = (new(config.padLeft, config.padRight, config.padTop, config.padBottom), config.spacing);
            if (!config.onlyCustomInstantiation)
                Menus.Widgets.InstantiateDisplayLocation(displayLocation, _container, ignoreLayoutConfig: false, this, context.InstantiatedObjects, context.ExceptProductId);
        }
        finally
        {
            if (liveEventId != null) StringReplaceParametersGlobals.PopParameter(StringReplaceParametersGlobals.LiveEventId);
        }
        // The interval begins anew here, and the text is written at once instead of waiting for
        // the first tick.
        _everySecond.Restart();
        UpdateTimerText();
    }

    /// <summary>Updates the button to replace the products, and its price.</summary>
    public void UpdateMerchantButtons()
    {
        var (cost, type) = (Products.GetMerchantRefreshCost(_merchantId), Products.GetMerchantRefreshCostType(_merchantId));
        // Without a merchant both are false. Paying needs a cost as well as its type, which is why
        // both can be unwrapped below once canPay is true.
        var (canPay, canWatch) = (_merchantId != "" && cost != null && type != null, _merchantId != "" && Products.CanRefreshMerchantWithAdWatch(_merchantId) && Player.adsProgression.IsAdAvailable());
        _replaceButton.SceneObject.SetActive(canPay);
        _adReplaceButton.SceneObject.SetActive(canWatch);
        _refreshGroup.SetActive(canPay || canWatch);
        if (_merchantId == "") return;
        if (canPay) _replaceButton.Show(Cost.Of(new(type!.Value, cost!.Value), Player.resourceProgression));
        var perDay = Products.GetNumDailyMerchantRefreshes(_merchantId);
        _replaceButton.Words.Say(perDay switch { null => "UI/Shop_Button_Refresh", 1 => "UI/Shop_Button_RefreshOncePerDay", _ => "UI/Shop_Button_RefreshPerDay" }, ("NUM_TIMES", perDay));
        // The button is grey when no replacement is left, and a tap then tells so.
        var canRefresh = Products.HasMerchantProductRefreshesLeft(_merchantId);
        if (_canRefresh != canRefresh) _replaceButton.Look(canRefresh ? "button" : "button.off");
        _canRefresh = canRefresh;
        RefreshButtonByCategoryState(_adReplaceButton, Products.GetMerchantCategoryState(_merchantId));
    }

    /// <param name="doubleValueBannerLimit">The number of products with double value from which on a banner is shown; null for no banner.</param>
    public static void UpdatePanelContainerParameters(IReadOnlyList<ShopProduct>? products, int? doubleValueBannerLimit, StringReplaceParameters parameters)
    {
        // With a limit of 3, two double value products give "false" and three give "true". A limit
        // of 0 is met even by an empty list, while a null list or limit gives "false".
        var hasDouble = products != null && doubleValueBannerLimit != null && products.Count(it => it is RealMoneyShopProduct { doubleValue: true }) >= doubleValueBannerLimit;
        parameters.AddOrReplaceParameter("has_doublevalue", hasDouble ? "true" : "false");
        parameters.AddOrReplaceParameter("has_realmoneyproducts", products?.Any(it => it is RealMoneyShopProduct or OfferProduct { realMoneyProductConfigId: not null }) == true ? "true" : "false");
    }

    /// <summary>Computes the time until the event ends, and until its next offer.</summary>
    public void UpdateTimeParameters()
    {
        var (nextOffer, end) = (TimeSpan.Zero, (TimeSpan?)null);
        if (_liveEventId is { } id && Player.LiveEventsProgression.GetLiveEvent(id) is { visibleUntil: { } visibleUntil } liveEvent)
        {
            var now = Player.TimeSource.GetServerTimeUtcAsDateTime();
            foreach (var module in liveEvent.GetAllComponents<OfferEventModuleData>())
            {
                // An offer that is out of stock still counts, so the countdown goes on after it is
                // sold out. If several offers match, the last one sets the time.
                if (module.offer is not { } offer || offer.GetPurchaseState(now) is not (PurchasableState.IsPurchasable or PurchasableState.IsOutOfStock)) continue;
                (nextOffer, _hideTimer) = (Products.GetTimeLeftForOffer(offer.offerProductId), false);
            }
            // On the last day no further offer follows.
            if (visibleUntil - now < _oneDay) _hideTimer = true;
            // Stays null when no event was found. The event's time then falls back to nextOffer,
            // which is zero in that case.
            end = liveEvent.GetTimeLeft(Player.TimeSource);
        }
        _localParameters.AddOrReplaceParameter("has_next_offer", _hideTimer ? "FALSE" : "TRUE");
        _timesLeft = (TimeStringUtil.GetPrimaryTimeLeft(nextOffer), TimeStringUtil.GetPrimaryTimeLeft(end ?? nextOffer));
        SetTimesLeft("", "");
    }

    /// <summary>
    /// Writes both times into the parameters, with the given text around each. Callers that pass
    /// tags must call it again with empty strings, or the tags stay in the parameters for other
    /// texts.
    /// </summary>
    private void SetTimesLeft(string before, string after)
    {
        _localParameters.AddOrReplaceParameter("time_until_next_offer", before + _timesLeft.NextOffer + after);
        _localParameters.AddOrReplaceParameter("TIME_LEFT", before + _timesLeft.Event + after);
    }

    /// <summary>
    /// Relies on UpdateTimeParameters having run, as it reads _hideTimer and the stored times, and
    /// on Compose for the labels. The next offer's text and the group that says there is none are
    /// shown in turn, by the same flag.
    /// </summary>
    public void UpdateTimerText()
    {
        if (_timerText != "" && _resetTimerText != null)
        {
            if (_merchantId != "") _localParameters.AddOrReplaceParameter("time_until_reset", TimeStringUtil.GetPrimaryTimeLeft(GetTimeUntilReset()));
            _resetTimerText.Text = KalnLocalization.GetCompositeText(_timerText, _allParameters);
        }
        if (_nextOfferTimerText != null)
        {
            _nextOfferTimerText.SceneObject.SetActive(!_hideTimer);
            if (!_hideTimer)
            {
                // The text is written in capitals, except for the units of the time.
                SetTimesLeft("</uppercase>", "<uppercase>");
                // The tags around the time close and reopen the outer pair. A text "Next in"
                // followed by a time of "3h" becomes "<uppercase>Next in
                // </uppercase>3h<uppercase></uppercase>", which leaves the h small.
                _nextOfferTimerText.Text = $"<uppercase>{KalnLocalization.GetCompositeText(_timerText, _allParameters)}</uppercase>";
                SetTimesLeft("", "");
            }
        }
        _noNextOfferTimerGroup?.SetActive(_hideTimer);
    }

    /// <summary>Shows whether the products can be replaced. Not while the merchant's products are being loaded.</summary>
    public void RefreshButtonByCategoryState(Button refreshButton, ShopCategoryState shopCategoryState)
    {
        _lastShopCategoryState = shopCategoryState;
        // All three conditions must hold: the category is loaded and valid, an advertisement is
        // available, and the merchant has a replacement left.
        refreshButton.Interactable = _lastShopCategoryState == ShopCategoryState.Valid && Player.adsProgression.IsAdAvailable() && Products.HasMerchantProductRefreshesLeft(_merchantId);
    }

    public void OnRefreshButton() => ViewCommandExecutor.ShowReplaceShopMerchantOffersConfirmationPopup(_merchantId, _replaceButton.Transform);
    public void OnRefreshWithAdButton() => ViewCommandExecutor.ExecuteAdReplaceShopMerchantOffers(_merchantId, _adReplaceButton.Transform);

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        _merchantId = "";
    }

    protected override void Build()
    {
        this.AsStack(12);
        _ground = Shape.New<RectTransform>("Ground", "", this).Stretch().Mark("layout_promotional_asset_root");
        // Keeps the ground out of the stack's layout, so that it can stretch behind the whole
        // widget instead of taking a row of its own.
        _ground.SceneObject.Add<LayoutElement>().Ignore = true;
        _header = Row(this).RectTransform;
        _header.Mark("layout_header_group").SceneObject.Add<LayoutElement>().PreferredHeight = HeaderHeight;
        _container = Stack(this, 12).RectTransform;
        var below = Row(this);
        (below.ChildAlignment, _refreshGroup) = (Align.MiddleCenter, below.SceneObject);
        _replaceButton = CostButton.Create("UI/Shop_Button_Refresh", "button", below, OnRefreshButton, RefreshWidth, RefreshHeight)
            .TellWhyNot(() => _canRefresh ? null : KalnClient.ViewCommandExecutor.SayNoRefreshIsLeft(Products, _merchantId));
        _adReplaceButton = Act("UI/Shop_Button_Refresh", "button", below, OnRefreshWithAdButton, "play");
    }

    protected override void OnFrame()
    {
        // Goes on only if there is a merchant or a timer text, and the interval has passed. With
        // both strings empty the scheduler is not even asked.
        if (_merchantId == "" && _timerText == "" || !_everySecond.IsScheduled()) return;
        // Once the event is gone nothing is updated any more, and the last texts and buttons stay
        // as they are.
        if (_liveEventId is { } id && Player.LiveEventsProgression.GetLiveEvent(id) == null) return;
        // The times go first, because the text is made from them and from _hideTimer.
        UpdateTimeParameters();
        UpdateTimerText();
        UpdateMerchantButtons();
    }

    private void Compose(PanelContainerViewConfig config)
    {
        (_resetTimerText, _nextOfferTimerText, _noNextOfferTimerGroup) = (null, null, null);
        // The widget may have shown another part of the shop before.
        _ground.Clear();
        _header.Clear();
        // Undoes the hiding at the end of an earlier call, which happens when the header got no
        // children.
        _header.SceneObject.SetActive(true);
        // With onlyCustomInstantiation just the single viewCommandsConfig is run, or nothing if it
        // is null. Setup then also skips the usual products.
        IEnumerable<ViewCommandsConfig> commands = !config.onlyCustomInstantiation ? config.viewCommandsConfigs : config.viewCommandsConfig is { } own ? [own] : [];
        var locators = Menus.Widgets.UiComposer.Compose(Transform, commands, _allParameters, this).GetLocators();
        if (locators.TryGetLocators("pa_merchant_reset_timer_text", out var reset)) _resetTimerText = reset[0].Get<TextLabel>();
        if (locators.TryGetLocators("pa_next_offer_timer_text", out var next)) _nextOfferTimerText = next[0].Get<TextLabel>();
        if (locators.TryGetLocators("pa_no_next_offer_timer_group", out var none)) _noNextOfferTimerGroup = none[0].SceneObject;
        _resetTimerText?.SceneObject.SetActive(_timerText != "");
        _nextOfferTimerText?.SceneObject.SetActive(_timerText != "");
        // Hidden only until UpdateTimerText, which Setup calls after composing, sets it by
        // _hideTimer.
        _noNextOfferTimerGroup?.SetActive(false);
        // Has to follow the composing, which may fill the header. An empty one would otherwise
        // still take up its preferred height in the stack.
        _header.SceneObject.SetActive(_header.ChildCount > 0);
        // Without a text the plate around the time is hidden.
        if (locators.TryGetLocators("pa_timer_group", out var groups)) groups[0].SceneObject.SetActive(_timerText != "");
    }

    /// <summary>The time until the merchant has new products; zero while they are being loaded.</summary>
    private TimeSpan GetTimeUntilReset() => Products.GetReplacementTimeForMerchant(_merchantId) is { } until && until > Player.TimeSource.GetServerTime()
        ? TimeSpan.FromMilliseconds(until.ToLong() - Player.TimeSource.GetServerTime().ToLong()) : TimeSpan.Zero;
}
