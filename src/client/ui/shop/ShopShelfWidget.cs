/*
 * Fills one shelf of the shop with tiles and offers, and keeps a merchant's countdown running.
 * Build makes the empty layout once, and Show then fills it for a display location, which also
 * decides whether the time and the refresh button appear. OnFrame rewrites the time about once a
 * second for the merchant that Show has stored. Purchases and refreshes are handed to
 * ViewCommandExecutor. The second widget is a fixed card that leads to the quests and the battle
 * tab.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>One part of the shop under its name. A merchant's tells when there are new goods, and brings them at once for a price.</summary>
public sealed class ShopShelfWidget : PoolableWidget
{
    private const float RefreshWidth = 360, RefreshHeight = 116;

    private TextLabel _title = null!;
    private Fact _time = null!;
    private WidgetList<ShopProductWidget> _products = null!;
    private WidgetList<ComponentBasedOfferWidget> _offers = null!;
    private CostButton _refresh = null!;
    private SceneObject _refreshRow = null!;
    /// <summary>
    /// Empty when the shelf belongs to no merchant; OnFrame then does nothing.
    /// </summary>
    private string _merchantId = "";
    /// <summary>
    /// The value of Clock.RealNow from which the time is written again.
    /// </summary>
    private double _next;
    /// <summary>
    /// Holds the product tiles by product id for Find. Offers are not entered, so Find returns null
    /// for them.
    /// </summary>
    private readonly Dictionary<string, ShopProductWidget> _tiles = [];

    public string DisplayLocation { get; private set; } = "";

    public void Show(string displayLocation, string title, IEnumerable<ShopProduct> products)
    {
        (DisplayLocation, _merchantId) = (displayLocation, Player.productsProgression.GetMerchantIdFromDisplayLocation(displayLocation));
        _title.Say(title);
        _tiles.Clear();
        foreach (var product in products)
        {
            if (product is OfferProduct offer)
            {
                // What only money could buy is not shown.
                if (offer.cost != null) _offers.Add().Show(offer, ScreenType.Shop, displayLocation);
                continue;
            }
            var tile = _products.Add();
            tile.Show(product, Buy);
            // If an id comes twice, both tiles are shown and Find returns the later one.
            _tiles[product.TryGetProductId()] = tile;
        }
        var isMerchant = _merchantId != "";
        _time.SceneObject.SetActive(isMerchant);
        var (price, type) = (Player.productsProgression.GetMerchantRefreshCost(_merchantId), Player.productsProgression.GetMerchantRefreshCostType(_merchantId));
        // Both the price and its currency have to be known. A price of 0 still shows the button,
        // as just null hides it.
        _refreshRow.SetActive(isMerchant && price != null && type != null);
        if (isMerchant && price != null && type != null) _refresh.Show(Cost.Of(new(type.Value, price.Value), Player.resourceProgression));
        // Resetting the mark makes the call below write the time at once; otherwise a reused shelf
        // could show the former merchant's time for up to a second.
        _next = 0;
        OnFrame();
    }

    /// <returns>None when it does not lie here.</returns>
    public ShopProductWidget? Find(string productId) => _tiles.GetValueOrDefault(productId);

    protected override void Build()
    {
        this.AsStack(12);
        var head = Row(this);
        _title = Text("", "heading", head).Grow();
        _time = Fact.Create("clock", "muted+20", head).Explain("UI/ShopScreen_NewGoods_Tooltip_Title", "UI/ShopScreen_NewGoods_Tooltip_Description");
        _offers = new(this, Stack(this, 12));
        _products = new(this, Grid(this, 300, 12), ShopProductWidget.Width, ShopProductWidget.Height);
        var below = Row(this);
        (below.ChildAlignment, _refreshRow) = (Align.MiddleCenter, below.SceneObject);
        // The merchant is read when the button is tapped, not when it is built, so the same button
        // serves whichever merchant Show has set last.
        _refresh = CostButton.Create(
            "UI/Shop_Button_Refresh", "button", below, () => ViewCommandExecutor.ShowReplaceShopMerchantOffersConfirmationPopup(_merchantId, _refresh.Transform), RefreshWidth, RefreshHeight);
    }

    protected override void OnFrame()
    {
        if (_merchantId == "" || Clock.RealNow < _next) return;
        // Reckoned from now and not from the former mark, so after a long frame the time is
        // written once instead of catching up.
        _next = Clock.RealNow + 1;
        var (products, now) = (Player.productsProgression, Player.TimeSource.GetServerTime());
        // Both times are in milliseconds: an end 90,000 after now leaves 1 minute 30 seconds. A
        // missing or past end gives zero, never a negative time.
        var left = products.GetReplacementTimeForMerchant(_merchantId) is { } until && until > now ? TimeSpan.FromMilliseconds(until.ToLong() - now.ToLong()) : TimeSpan.Zero;
        _time.Say(false, "UI/ShopScreen_NewGoods", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(left)));
    }

    /// <summary>
    /// After a purchase from a merchant just this tile is updated, with the product it holds by
    /// then, and the rest of the shelf stays as it is.
    /// </summary>
    private void Buy(ShopProductWidget tile) => ViewCommandExecutor.BuyShopProductIfPossible(
        tile.CurrentProduct!, new(DisplayLocation, null), afterMerchantPurchase: () => tile.UpdateShopProduct(tile.CurrentProduct), flyoutPosition: tile.GetRewardAnimationAnchor());
}

/// <summary>Gems are not sold: here stands where they come from.</summary>
public sealed class GemSourcesWidget : PoolableWidget
{
    /// <summary>
    /// Nothing here depends on the player, so all of it is made once and there is no Show to call.
    /// </summary>
    protected override void Build()
    {
        this.AsStack(12);
        Text("UI/ShopScreen_Categories_Title_Gems", "heading", this);
        var card = Row(this, 20, "line");
        (card.Padding, card.ChildAlignment) = (new(24, 24, 20, 20), Align.MiddleLeft);
        Parts.Thing("gems.3", "rare", card, Align.MiddleLeft, 0, 0, 180).Flow();
        var words = Stack(card, 14).Grow();
        Text("UI/ShopScreen_Gems_Description", "body", words).Wrap = true;
        var ways = Row(words, 12);
        ways.ExpandWidth = true;
        Act("UI/Home_Quests", "button.info", ways, () => ViewCommandExecutor.ToQuests(true), "quest");
        Act("UI/Tabs_Battle", "button.info", ways, () => ViewCommandExecutor.ToBattleTab(true), "sword");
    }
}
