/*
 * Builds two maps for the shop, both keyed by display location: the products shown there and the
 * panels placed there. Setup fills the products first, because the panels are derived from the
 * places that received products and from their parents. The constructor subscribes to progression,
 * configuration and sync events and builds once; later notifications reach ScheduleRefresh, which
 * just raises two flags. A getter rebuilds stale maps on demand, while Step, run once per frame by
 * a scene object, rebuilds if still needed and raises OnPlacedProductsRefreshed. Dispose undoes
 * the subscriptions and destroys that scene object.
 */
using System.Globalization;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Knows the products and parts in each place of the shop, and their order. After a change it is updated once in the next frame, or earlier when it is asked.</summary>
public sealed class ProductViewsManager : IOfferRemovedListener, IOfferUnlockedListener, IOfferUpdatedListener, IMerchantRefreshStateListener, IDisposable
{
    private const char Separator = '@';
    private const int TilesInRow = 3, TileSpacing = 12, WideHeight = 300;

    /// <summary>The factor by which the id of a row is made from its height and the number of places. Products with the same id share rows.</summary>
    private const int RowIdFactor = 100;

    private sealed class Steps : Behaviour
    {
        public Action OnStep { get; set; } = () => { };
        protected override void OnFrame() => OnStep();
    }

    /// <summary>
    /// Panels are stored under the place that contains them, products under the place they are
    /// shown in. A place without products has no entry in _products.
    /// </summary>
    private readonly Dictionary<string, List<UiLayoutComposerPlacedObject>> _panelContainers = [], _products = [];
    private readonly KalnWidgets _widgets;
    private readonly UserProgression _player;
    private readonly ProductViewsConfig _views;
    private readonly Steps _steps;
    private long? _lastOfferRemovedUpdateId, _lastOfferUnlockedUpdateId, _lastOfferUpdatedUpdateId;
    /// <summary>
    /// _needsRefresh means the maps are stale and is lowered by Setup; _hasChanged means the event
    /// is still owed and is lowered by Step. Two flags are needed because a getter may rebuild
    /// first: the next Step then skips Setup but still tells the subscribers.
    /// </summary>
    private bool _needsRefresh, _hasChanged;

    /// <summary>Called in the frame after a change.</summary>
    public event Action OnPlacedProductsRefreshed = () => { };

    /// <summary>The parameters that all texts of the shop can use.</summary>
    public FunctionalStringReplaceParameters GlobalParameters { get; }

    public ProductViewsManager(KalnWidgets widgets, UserProgression player)
    {
        (_widgets, _player, _views) = (widgets, player, ((ViewsConfig)player.ViewsConfig).ProductViewsConfig);
        GlobalParameters = new(KalnViewLogger.Logger ?? new NullLogger()) { StringFunctions = { ["viewLock"] = IsViewLockOpen, ["if"] = it => IfFunction(it) ? "TRUE" : "FALSE" } };
        _steps = new SceneObject("ShopViews") { KeepAcrossScenes = true }.Add<Steps>();
        _steps.OnStep = Step;
        var products = player.productsProgression;
        products.AddMerchantStateChangesListener(this);
        _lastOfferRemovedUpdateId = products.AddOfferRemovedListener(this, _lastOfferRemovedUpdateId);
        _lastOfferUnlockedUpdateId = products.AddOfferUnlockedListener(this, _lastOfferUnlockedUpdateId);
        _lastOfferUpdatedUpdateId = products.AddOfferUpdatedListener(this, _lastOfferUpdatedUpdateId);
        products.OnRealMoneyProductPurchased += HandleOnPurchased;
        products.SubscribeToInAppPurchaseProductsReceived(ScheduleRefresh);
        player.LiveEventsProgression.OnLiveEventOrOfferModuleAdded += HandleOnModuleAdded;
        player.guildProgression.OnGuildJoinedOrLeaved += HandleOnGuildChanged;
        player.BattlePassProgression.OnPremiumUnlocked += ScheduleRefresh;
        player.adsProgression.OnRewardedVideoAvailabilityChanged += HandleOnVideoChanged;
        _views.OnConfigRefreshed += ScheduleRefresh;
        GlobalEvents.onGameStateSynced += ScheduleRefresh;
        // Fills the maps before the constructor returns. Setup itself raises no event, so readers
        // get this first state through the getters.
        Setup();
    }

    public void Dispose()
    {
        var products = _player.productsProgression;
        products.RemoveMerchantStateChangesListener(this);
        products.RemoveOfferRemovedListener(this);
        products.RemoveOfferUnlockedListener(this);
        products.RemoveOfferUpdatedListener(this);
        products.OnRealMoneyProductPurchased -= HandleOnPurchased;
        products.UnSubscribeToInAppPurchaseProductsReceived(ScheduleRefresh);
        _player.LiveEventsProgression.OnLiveEventOrOfferModuleAdded -= HandleOnModuleAdded;
        _player.guildProgression.OnGuildJoinedOrLeaved -= HandleOnGuildChanged;
        _player.BattlePassProgression.OnPremiumUnlocked -= ScheduleRefresh;
        _player.adsProgression.OnRewardedVideoAvailabilityChanged -= HandleOnVideoChanged;
        _views.OnConfigRefreshed -= ScheduleRefresh;
        GlobalEvents.onGameStateSynced -= ScheduleRefresh;
        if (_steps != null) EngineObject.Destroy(_steps.SceneObject);
    }

    /// <summary>
    /// Cheap enough to call for each notification: ten changes within a frame, with no getter call
    /// in between, lead to one Setup and one event.
    /// </summary>
    public void ScheduleRefresh() => _needsRefresh = _hasChanged = true;

    public void HandleOnOfferRemoved(OfferGUID? offerGUID, long updateId)
    {
        _lastOfferRemovedUpdateId = updateId;
        ScheduleRefresh();
    }

    public void HandleOnOfferUnlocked(OfferGUID? offerGUID, long updateId)
    {
        _lastOfferUnlockedUpdateId = updateId;
        ScheduleRefresh();
    }

    public void HandleOnOfferUpdated(OfferGUID? offerGUID, long updateId)
    {
        _lastOfferUpdatedUpdateId = updateId;
        ScheduleRefresh();
    }

    public void OnMerchantProductStateChanged(string merchantId, ShopCategoryState state) => ScheduleRefresh();

    // Products and parts by place

    public List<UiLayoutComposerPlacedObject>? GetPanelContainersInDisplayLocation(string displayLocation) => Refreshed(_panelContainers).GetValueOrDefault(displayLocation);
    /// <summary>
    /// Null for a place without products. The list is the stored one and not a copy, so callers
    /// must not change it; a rebuild makes new lists, so one fetched earlier keeps its old
    /// contents.
    /// </summary>
    public List<UiLayoutComposerPlacedObject>? GetProductsInDisplayLocation(string displayLocation) => Refreshed(_products).GetValueOrDefault(displayLocation);

    /// <summary>The objects in a place. Parts of the shop come before products.</summary>
    public List<UiLayoutComposerPlacedObject> GetPlacedObjectsInDisplayLocation(string displayLocation) =>
        [.. GetPanelContainersInDisplayLocation(displayLocation) ?? [], .. GetProductsInDisplayLocation(displayLocation) ?? []];

    public static string FormatInstantiatedProductObjectId(string productId, string displayLocation) => $"{productId}{Separator}{displayLocation}";

    /// <param name="displayLocation">The place; null when the id is that of a part of the shop.</param>
    public static void ParseInstantiatedProductObjectId(string objectId, out string productId, out string? displayLocation)
    {
        // "gems@home" gives "gems" and "home". The id of a panel is its bare place, such as
        // "home", which gives one piece and so a null place. Product ids and places must not
        // contain the separator, as just the first two pieces are read.
        var pieces = objectId.Split(Separator);
        (productId, displayLocation) = (pieces[0], pieces.Length > 1 ? pieces[1] : null);
    }

    /// <summary>
    /// The flag is lowered first, so a getter called during the build would not start another.
    /// Products must be placed before panels, as the keys of _products decide which panels exist.
    /// </summary>
    public void Setup()
    {
        _needsRefresh = false;
        _panelContainers.Clear();
        _products.Clear();
        var visible = _player.productsProgression.GetVisibleProducts();
        PlaceProducts(visible);
        PlacePanelContainers(_products.Keys);
    }

    /// <summary>
    /// Callers pass the map before it is known to be fresh. That works because Setup refills the
    /// same instance instead of replacing it.
    /// </summary>
    private Dictionary<string, List<UiLayoutComposerPlacedObject>> Refreshed(Dictionary<string, List<UiLayoutComposerPlacedObject>> map)
    {
        if (_needsRefresh) Setup();
        return map;
    }

    private void Step()
    {
        if (!_hasChanged) return;
        // Lowered before the event, so that a subscriber calling ScheduleRefresh gets another
        // round in the next frame instead of losing it.
        _hasChanged = false;
        if (_needsRefresh) Setup();
        OnPlacedProductsRefreshed();
    }

    private void PlaceProducts(ShopProductPlacementMap<ShopProduct> visible)
    {
        var now = _player.TimeSource.GetServerTimeUtcAsDateTime();
        foreach (var place in visible.GetDisplayLocationsWithProducts())
        {
            var panel = _views.GetPanelContainerViewConfigWithDisplayLocation(place);
            var widgetId = panel?.shopProductWidgetAssetId ?? "";
            var scale = KalnWidgets.ScaleOfTile(widgetId);
            List<UiLayoutComposerPlacedObject> placed = [];
            foreach (var product in visible.GetProductsInDisplayLocation(place) ?? [])
            {
                // Products that only real money could buy are left out.
                if (!product.CanBePaid(_player.adsProgression)) continue;
                UiLayoutComposerPlacementConfig? placement = null;
                var state = product.GetPurchaseState(now);
                // A product with a view configured for this place and state takes its row from
                // there. If the layout can't be resolved after all, the product is left out and
                // does not fall back to the legacy rows.
                if (_views.HasViewConfigForDisplayLocation(product, place, state))
                {
                    if (!_views.GetProductViewLayoutConfig(product, place, state, out _, out var view)) continue;
                    // With height 300 and 2 per row the id is 300 * 100 + 2 = "30002". Ids stay
                    // distinct as long as fewer than 100 products fit in a row.
                    placement = new(view!.priority ?? 0, widgetId, $"{view.height * RowIdFactor + view.numPerRow}", new(view.numPerRow, view.height, view.spacing));
                }
                // Legacy rows for products without a view. At a tile scale of 1.5 a narrow row
                // holds 3 / 1.5 = 2 tiles, at 1 it holds 3; the casts cut off fractions. A wide
                // row holds one product at height 300.
                placement ??= panel?.forcedNarrowLegacyLayout == true
                    ? new(0, widgetId, "narrow", new((int)(TilesInRow / scale), (int)(ShopProductWidget.Height * scale), TileSpacing)) : new(0, widgetId, "wide", new(1, WideHeight, 0));
                placed.Add(new(product, FormatInstantiatedProductObjectId(product.TryGetProductId(), place), place, null, InstantiateProduct, placement));
            }
            // An empty list must not be stored, since its key would make PlacePanelContainers add
            // a panel with nothing in it.
            if (placed.Count > 0) _products[place] = placed;
        }
    }

    /// <summary>Adds the parts of the shop that have products, or that contain such a part.</summary>
    private void PlacePanelContainers(IEnumerable<string> placesWithProducts)
    {
        // A copy of the keys, to which AddParents appends the containing panels. The next loop
        // runs over a further snapshot, because a list must not grow while foreach walks it.
        List<string> places = [.. placesWithProducts];
        foreach (var place in places.ToArray()) AddParents(place);
        var events = GetShopEvents();
        foreach (var place in places)
        {
            if (_views.GetPanelContainerViewConfigWithDisplayLocation(place) is not { } panel) continue;
            var (liveEventId, inside) = (GetLiveEventId(place, events, []), _views.GetDisplayLocationsUsedByDisplayLocation(place));
            foreach (var (parent, priority) in panel.placements)
            {
                if (inside.Contains(parent))
                {
                    // A part that contains itself would be filled endlessly.
                    ComposerLog.Error($"Display location {place} lies in itself.");
                    continue;
                }
                // A panel with several placements gets an entry under each parent, with its own
                // priority there. The parent needs no panel configuration itself, so the outermost
                // place ends up as a key too.
                if (!_panelContainers.TryGetValue(parent, out var placed)) _panelContainers[parent] = placed = [];
                placed.Add(new(panel, place, place, liveEventId, InstantiatePanelContainer, new(priority, panel.shopProductWidgetAssetId)));
            }
        }

        // Adds the parts that contain a place, one place after the other.
        void AddParents(string place)
        {
            foreach (var (parent, _) in _views.GetPanelContainerViewConfigWithDisplayLocation(place)?.placements ?? [])
            {
                // The Contains check avoids duplicates and also ends the recursion when placements
                // form a circle, as a place already listed is not visited again.
                if (_views.GetPanelContainerViewConfigWithDisplayLocation(parent) == null || places.Contains(parent)) continue;
                places.Add(parent);
                AddParents(parent);
            }
        }
    }

    /// <summary>The parts that belong to live events. If several events name the same part, the first one has it.</summary>
    private Dictionary<string, string> GetShopEvents()
    {
        Dictionary<string, string> events = [];
        foreach (var liveEvent in _player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents())
        {
            if (liveEvent.GetComponent<ShopEventModuleData>() is not { } shop) continue;
            if (string.IsNullOrEmpty(shop.displayLocation)) ComposerLog.Error($"Missing displayLocation/shopConfigId on ShopEvent component for {liveEvent.liveEventConfigId}");
            else events.TryAdd(shop.displayLocation, liveEvent.liveEventId.GetStringValue() ?? "");
        }
        return events;
    }

    /// <summary>
    /// Climbs through the first placement of each panel until a parent belongs to an event. With
    /// "offers" in "row", "row" in "eventTab" and an event on "eventTab", "row" misses and
    /// "eventTab" hits. The place itself is not looked up, and visited stops the climb in a circle,
    /// which yields null.
    /// </summary>
    private string? GetLiveEventId(string place, Dictionary<string, string> events, HashSet<string> visited) =>
        visited.Add(place) && _views.GetPanelContainerViewConfigWithDisplayLocation(place)?.placements is [var (parent, _), ..]
            ? events.GetValueOrDefault(parent) ?? GetLiveEventId(parent, events, visited) : null;

    private SceneObject? InstantiateProduct(UiLayoutComposerPlacedObject placed, Transform locator, UiLayoutComposerCustomContextData context) =>
        Note(placed, (KalnPlacedObjectInstantiatorContext)context, _widgets.InstantiateProduct(placed, locator, (KalnPlacedObjectInstantiatorContext)context));

    private SceneObject? InstantiatePanelContainer(UiLayoutComposerPlacedObject placed, Transform locator, UiLayoutComposerCustomContextData context) =>
        Note(placed, (KalnPlacedObjectInstantiatorContext)context, _widgets.InstantiatePanelContainer(placed, locator, (KalnPlacedObjectInstantiatorContext)context));

    /// <summary>
    /// Records the new object under its id in the current context and passes it on. TryAdd keeps
    /// the first object if an id comes twice.
    /// </summary>
    private static SceneObject? Note(UiLayoutComposerPlacedObject placed, KalnPlacedObjectInstantiatorContext context, SceneObject? made)
    {
        if (made != null && placed.objectId != "") context.InstantiatedObjects.TryAdd(placed.objectId, made);
        return made;
    }

    // Parameters for texts

    private string IsViewLockOpen(string viewLockId)
    {
        if (_views.GetViewLockConfig(viewLockId) is null)
        {
            ComposerLog.Error($"Could not find viewLock with id {viewLockId}");
            return "TRUE";
        }
        // Read from the global parameters, where TemplateOfferWidget.Rebuild pushes the event of
        // its offer while composing. Without an event the lock is checked with null.
        var liveEventId = StringReplaceParametersGlobals.GetParameter(StringReplaceParametersGlobals.LiveEventId);
        return _views.IsViewLockUnlocked(viewLockId, string.IsNullOrEmpty(liveEventId) ? null : new LiveEventId(liveEventId)) ? "TRUE" : "FALSE";
    }

    /// <summary>Compares two whole numbers. A single word is true when it is "true".</summary>
    public static bool IfFunction(string expression)
    {
        // The two-character signs must be tried before their one-character beginnings: if "<" came
        // first, "3<=5" would split into "3" and "=5", which is no number.
        foreach (var (sign, holds) in (ReadOnlySpan<(string, Func<int, int, bool>)>)[
            ("<=", (a, b) => a <= b), ("<", (a, b) => a < b), ("==", (a, b) => a == b), ("!=", (a, b) => a != b), (">=", (a, b) => a >= b), (">", (a, b) => a > b)])
        {
            if (!expression.Contains(sign, StringComparison.Ordinal)) continue;
            var sides = expression.Split(sign);
            // A side that is no whole number makes the result false, even for "!=": "a!=b" is
            // false. Spaces around the numbers are accepted, so "3 <= 5" is true.
            return int.TryParse(sides[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out var left) && int.TryParse(sides[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out var right)
                && holds(left, right);
        }
        return string.Equals(expression, "true", StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// These adapters drop the event's argument. They are named methods, not lambdas, so that
    /// Dispose can remove the same delegates again.
    /// </summary>
    private void HandleOnPurchased(RealMoneyProductConfigId product) => ScheduleRefresh();
    private void HandleOnModuleAdded(List<LiveEventProgressionData> liveEvents) => ScheduleRefresh();
    private void HandleOnGuildChanged(JoinOrLeave change) => ScheduleRefresh();
    private void HandleOnVideoChanged(bool isAvailable) => ScheduleRefresh();
}
