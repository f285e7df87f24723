using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Receives what players have seen.</summary>
    internal ITracking Tracking { get => field ??= LocalPlayer.Tracking; set; }
}

/// <summary>Reports that the player has seen an element, once each time it is shown: most of it has to be visible for some time, without anything above it.</summary>
public abstract class ElementSeenTracker : Behaviour, IBackButtonStackListener
{
    public const float DEFAULT_VISIBILITY_THRESHOLD = 0.8f;
    public const long DEFAULT_ATTENTION_DURATION_THRESHOLD_MS = 500;

    private enum State { Start = 0, Checking = 1, Done = 2 }

    private readonly IntervalScheduler _looks = new(0.1f);
    private IBackButtonManager? _backButtonManager;
    private RectTransform? _visibleArea, _element;
    private float _visibilityFractionThreshold;
    private long _attentionDurationThreshold;
    private State _state;
    private bool _isShown;
    private double _since;

    /// <param name="visibleArea">The visible area; null for that of the surrounding list. Outside of lists everything counts as visible.</param>
    /// <param name="visibilityFractionThreshold">The share of the element that has to be visible.</param>
    /// <param name="attentionDurationThreshold">How long the element has to be visible, in milliseconds.</param>
    public void Init(
        IBackButtonManager? backButtonManager, RectTransform? visibleArea = null, float visibilityFractionThreshold = DEFAULT_VISIBILITY_THRESHOLD,
        long attentionDurationThreshold = DEFAULT_ATTENTION_DURATION_THRESHOLD_MS)
    {
        (_backButtonManager, _visibleArea, _visibilityFractionThreshold, _attentionDurationThreshold) = (backButtonManager, visibleArea, visibilityFractionThreshold, attentionDurationThreshold);
        ResetState();
    }

    /// <summary>Sets the element to track. Null is ignored.</summary>
    public void SetTrackedElement(SceneObject? element)
    {
        if (element != null && element.Transform is RectTransform it) _element = it;
    }

    public void OnShow()
    {
        if (_element == null)
        {
            KalnViewLogger.Log("ScrollableElementTracker: No rect transform set, can't track!", LogTopic.UI, LogLevel.Warning);
            return;
        }
        if (_isShown) return;
        _isShown = true;
        _backButtonManager?.AddListener(this);
        TryBeginCheck();
    }

    /// <summary>Called when the element has its final place.</summary>
    public void OnLayoutDone() => TryBeginCheck();

    /// <summary>Called when the element is hidden. When it is shown again it is reported again.</summary>
    public void OnHide()
    {
        _isShown = false;
        _backButtonManager?.RemoveListener(this);
        ResetState();
    }

    /// <summary>Starts again, as the widget shows something else.</summary>
    public void ResetState() => _state = State.Start;

    /// <summary>Stops tracking, as the widget is used elsewhere.</summary>
    public abstract void Dispose();

    protected abstract void TrackThatElementWasSeen();
    protected virtual bool IsPopupHidingElement() => false;

    /// <summary>If the element was covered meanwhile, the time starts again.</summary>
    public void OnBackButtonStackChanged()
    {
        if (_state == State.Checking && !IsElementVisible()) ResetState();
        else TryBeginCheck();
    }

    protected override void OnLateFrame()
    {
        if (_state == State.Done || _element == null || !_looks.IsScheduled()) return;
        if (_state == State.Start) TryBeginCheck();
        else if (!IsElementVisible()) ResetState();
        else if ((Clock.RealNow - _since) * 1000 >= _attentionDurationThreshold)
        {
            _state = State.Done;
            TrackThatElementWasSeen();
        }
    }

    private void TryBeginCheck()
    {
        if (_state == State.Start && _element != null && IsElementVisible()) (_state, _since) = (State.Checking, Clock.RealNow);
    }

    private bool IsElementVisible() => !IsPopupHidingElement()
        && ((_visibleArea ?? this.GetInParents<ScrollRect>(true)?.RectTransform) is not { } area || UIElementVisibility.CalcVisibility(area, _element) >= _visibilityFractionThreshold);
}

/// <summary>Reports which offers and merchants' products were seen, on any page.</summary>
public sealed class OfferSeenTracker : ElementSeenTracker
{
    /// <summary>The products that were reported on a page. After a purchase the page is filled again, which must not report them again.</summary>
    private sealed class Told : Behaviour
    {
        public HashSet<string> Products { get; } = [];
        protected override void OnDisabled() => Products.Clear();
    }

    private MenuSystems? _menus;
    private ShopProduct? _product;
    private string _displayLocation = "";

    /// <summary>Tracks a product on a widget. A second call replaces the product.</summary>
    public static void Track(Component widget, ShopProduct product, string displayLocation, MenuSystems menus)
    {
        var it = widget.GetOrAddComponent<OfferSeenTracker>();
        (it._product, it._displayLocation, it._menus) = (product, displayLocation, menus);
        if (widget is PoolableWidget lent) lent.OnReturned += () => KalnShop.ClearTrackers<OfferSeenTracker>([it]);
        it.Init(menus.BackButtonManager);
        it.SetTrackedElement(widget.SceneObject);
        if (it.ActiveAndEnabled) it.OnShow();
    }

    protected override void OnEnabled()
    {
        if (_menus != null) OnShow();
    }

    protected override void OnDisabled() => OnHide();

    public override void Dispose() => (_menus, _product) = (null, null);

    /// <summary>Whether both track the same product at the same place. Two merchants can sell the same product.</summary>
    public bool IsSameAs(OfferSeenTracker other) => Followed == other.Followed;

    // The product with its merchant and place. Several parts of the shop may count as one place.
    private string Followed =>
        $"{_product?.TryGetProductId()}@{(_product as MerchantShopProduct)?.merchantId}@{_menus?.Player.productsProgression.GetOfferSeenLocationIdValueFromDisplayLocation(_displayLocation)}";

    private IBackButtonControlled? Screen => this.GetInParents<IBackButtonControlled>(true);

    protected override bool IsPopupHidingElement() => Screen is { } screen && _menus?.visualQuery.IsBackButtonControlledEntityOnTop(screen) == false;

    protected override void TrackThatElementWasSeen()
    {
        // A product that could not be bought is not reported.
        if (_product?.GetPurchaseState(_menus!.Player.TimeSource.GetServerTimeUtcAsDateTime()) != PurchasableState.IsPurchasable) return;
        if (Screen is Component screen && !screen.GetOrAddComponent<Told>().Products.Add(Followed)) return;
        var products = _menus!.Player.productsProgression;
        var name = products.GetOfferSeenLocationIdFromDisplayLocation(_displayLocation);
        var (type, id) = (OfferTrackingTools.GetLocationTypeForScreenType(_menus.visualQuery.GetCurrentScreen()), products.GetOfferSeenLocationIdValueFromOfferSeenLocationId(name));
        if (_product is OfferProduct offer) OfferTrackingTools.OfferSeen(_menus.Tracking, offer, type, id, name, products);
        else if (_product is MerchantShopProduct merchantProduct) OfferTrackingTools.OfferSeen(_menus.Tracking, merchantProduct, type, id, name, products);
    }
}

/// <summary>Reports offers that were seen.</summary>
public static class OfferTrackingTools
{
    private const string RealMoney = "realMoney";

    /// <summary>The value for products without an end.</summary>
    private const int Unknown = -1;

    public static void OfferSeen(ITracking tracking, OfferProduct offer, OfferSeenLocationType locationType, int locationIdValue, string locationIdName, IProductProgression products)
    {
        var (type, amount) = offer.realMoneyProductConfigId != null || offer.unitRMPMapping.Count > 0 ? (RealMoney, Unknown) : (offer.cost?.resourceType.ToConfigString(), offer.cost?.amount ?? 0);
        tracking.OfferSeen(
            offer.offerProductId, offer.realMoneyProductConfigId, 1, type, amount, offer.unlockedAt is { } since ? (int)(TimeManager.ServerTimeUtc() - since).TotalSeconds : Unknown,
            offer is { unlockedAt: not null, duration: not null } ? (int)products.GetTimeLeftForOffer(offer.offerProductId).TotalSeconds : Unknown, locationType, locationIdValue, locationIdName);
    }

    public static void OfferSeen(ITracking tracking, OfferProduct offer, ScreenType screen, int locationIdValue, string locationIdName, IProductProgression products) =>
        OfferSeen(tracking, offer, GetLocationTypeForScreenType(screen), locationIdValue, locationIdName, products);

    public static void OfferSeen(ITracking tracking, MerchantShopProduct product, OfferSeenLocationType locationType, int locationIdValue, string locationIdName, IProductProgression products)
    {
        var now = TimeManager.ServerTimeUtc();
        var (from, until) = (products.GetAvailableFromTimeForMerchant(product.merchantId ?? ""), products.GetReplacementTimeForMerchant(product.merchantId ?? ""));
        tracking.MerchantProductSeen(
            product.productId, GetTrackingHashForMerchantProduct(product, products), 1, product.costType.ToConfigString(), (int)product.costAmount,
            from is { } start ? (int)(now - start.ToDateTime()).TotalSeconds : Unknown, until is { } end ? (int)(end.ToDateTime() - now).TotalSeconds : Unknown, locationType, locationIdValue, locationIdName);
    }

    public static OfferSeenLocationType GetLocationTypeForScreenType(ScreenType screen)
    {
        switch (screen)
        {
            case ScreenType.Shop or ScreenType.SummoningPortal: return OfferSeenLocationType.Shop;
            // On these pages offers appear in popups.
            case ScreenType.Home or ScreenType.HeroCollection or ScreenType.HeroDetails or ScreenType.Upgrades or ScreenType.Items or ScreenType.Inventory or ScreenType.Inbox
                or ScreenType.DoduvAdo or ScreenType.Quests or ScreenType.Achievements or ScreenType.BattlePass or ScreenType.Pvp or ScreenType.SyncPvpEvent or ScreenType.Waves:
                return OfferSeenLocationType.MainPage;
            case ScreenType.BattleGameModes or ScreenType.BattleCampaign or ScreenType.BattleEliteCampaign or ScreenType.GuildBoss or ScreenType.TreasureBeach:
                return OfferSeenLocationType.Campaign;
            case ScreenType.Guilds: return OfferSeenLocationType.Guild;
            case ScreenType.ElderShop: return OfferSeenLocationType.ElderShop;
            case ScreenType.GuildWars: return OfferSeenLocationType.GuildWar;
            case ScreenType.MachinesOfWarEvent: return OfferSeenLocationType.MachinesOfWarEvent;
            case ScreenType.CampaignEvent: return OfferSeenLocationType.CampaignEvent;
            case ScreenType.HeroReleaseEvent: return OfferSeenLocationType.HeroReleaseEvent;
            case ScreenType.LegendaryEvent: return OfferSeenLocationType.LegendaryHeroReleaseEvent;
            case ScreenType.LinearHeroEvent: return OfferSeenLocationType.LinearHeroEvent;
            case ScreenType.SeasonalEvent: return OfferSeenLocationType.SeasonalEvent;
            default:
                KalnViewLogger.Log("Unable to get location type for screen type", LogTopic.General, LogLevel.Error, StackDict.New("screenType", screen));
                return OfferSeenLocationType.MainPage;
        }
    }

    public static OfferSeenLocationId GetLocationIdForOfferInterstitial(bool isShownFirstTime, bool wasOpenedFromNewsfeed) =>
        isShownFirstTime ? OfferSeenLocationId.FirstAction : wasOpenedFromNewsfeed ? OfferSeenLocationId.NewsFeed : OfferSeenLocationId.LaunchResume;

    /// <summary>A number for a merchant's product, as the ids of these products don't tell what they contain.</summary>
    public static long GetTrackingHashForMerchantProduct(MerchantShopProduct product, IProductProgression products) =>
        product.reward != null ? GetTrackingHashForReward(product.reward) : product.chestId is { } chest ? TrackingHash.GetHashForTracking($"{chest.GetStringValue()}:{products.GetChestTier(chest)}") : Unknown;

    public static long GetTrackingHashForReward(Reward? reward) => reward == null ? Unknown : TrackingHash.GetHashForTracking(GetTrackableStringForReward(reward));

    public static string GetTrackableStringForReward(Reward reward) => (reward.Type, reward.ResourceCategory) switch
    {
        (RewardType.Hero, _) or (RewardType.Resource, ResourceCategory.PendingHeroUnlocks) => "hero_",
        (RewardType.Resource, ResourceCategory.Laurel) => "laurel_",
        (RewardType.Resource, ResourceCategory.FactionCoins) => "factionCoins_",
        (RewardType.Resource, ResourceCategory.AffinityCoins) => "affinityCoins_",
        (RewardType.Resource, ResourceCategory.HeroEpicCoins) => "heroEpicCoins_",
        (RewardType.Resource, ResourceCategory.HeroLegendaryCoins) => "heroLegendaryCoins_",
        _ => "",
    } + reward.Id;
}

/// <summary>How the player has got to see an offer.</summary>
public enum OfferSeenLocationId { FirstAction = 0, LaunchResume = 1, NewsFeed = 2, Merchant = 3, CampaignUnlock = 8 }
