/*
 * Makes the widgets that the configuration names and puts them into places of a template or of the
 * shop. MenuSystems keeps one KalnWidgets for the present player and replaces it when the player
 * changes. Most widgets come from the pool of an IWidgetOwner and are tracked under that owner,
 * often inside a FittedPlace that scales them to the room available. For the shop, a display
 * location is turned into placed objects, those without content are dropped, and UiLayoutComposer
 * lays out the rest with a context that carries the owner, the dictionary of made objects and the
 * excluded product.
 */
using System.Collections;
using System.Globalization;
using System.Xml;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Null until Widgets is first read. Read the property instead, as this field may still belong
    /// to the previous player.
    /// </summary>
    private KalnWidgets? _widgets;

    /// <summary>The widgets for the present player.</summary>
    public KalnWidgets Widgets
    {
        get
        {
            // The comparison with true covers both cases: no widgets yet, where the left side is
            // null, and widgets of another player, where it is false.
            if (_widgets?.IsOf(Player) != true)
            {
                // The old instance is disposed before it is replaced, as the reference to it, and
                // with it to its ProductViewsManager, is dropped in the next step.
                _widgets?.Dispose();
                _widgets = new(this, Player);
            }
            return _widgets;
        }
    }
}

/// <summary>The data with which a place of the shop is filled.</summary>
/// <param name="TrackingReference">The owner of the widgets that are taken from the pool.</param>
/// <param name="InstantiatedObjects">The objects that were made, by <see cref="ProductViewsManager.FormatInstantiatedProductObjectId"/> or by the name of the place.</param>
/// <param name="ExceptProductId">A product that is left out, as it is shown elsewhere; null for none.</param>
public sealed class KalnPlacedObjectInstantiatorContext(IWidgetOwner trackingReference, Dictionary<string, SceneObject> instantiatedObjects, string? exceptProductId = null) : UiLayoutComposerCustomContextData
{
    public readonly IWidgetOwner TrackingReference = trackingReference;
    /// <summary>
    /// This is the caller's own dictionary and not a copy, so entries added while nested parts are
    /// filled are visible to the caller.
    /// </summary>
    public readonly Dictionary<string, SceneObject> InstantiatedObjects = instantiatedObjects;
    public readonly string? ExceptProductId = exceptProductId;
}

/// <summary>Makes the widgets that the configuration names: templates, rewards, resources, and parts of the shop.</summary>
public sealed partial class KalnWidgets : IDisposable
{
    /// <summary>
    /// The size for which reward widgets are laid out. FittedPlace scales them from it, so a change
    /// alters their proportions in each place. Widgets with a name add SignSize to the height: 159
    /// + 44 = 203.
    /// </summary>
    private const float RewardWidth = 150, RewardHeight = 159, SignSize = 44;
    /// <summary>
    /// Compared exactly, with case; any other kind gives the plain reward widget.
    /// </summary>
    private const string NamedRewards = "named";

    private readonly MenuSystems _menus;
    private readonly UserProgression _player;
    private readonly BremOfferComposer _offerComposer;

    public ProductViewsManager ProductViewsManager { get; }
    public BremUiComposer UiComposer { get; }

    public KalnWidgets(MenuSystems menus, UserProgression player)
    {
        (_menus, _player) = (menus, player);
        // The order matters: the offer composer takes the UiComposer made here. Both UiComposer
        // and ProductViewsManager receive this object while it is still being built, so their
        // constructors must not rely on properties that are set later.
        UiComposer = new(this, player.LootProgression);
        _offerComposer = new(UiComposer, player);
        ProductViewsManager = new(this, player);
    }

    /// <summary>
    /// Looked up in the menus at each use, so a replaced executor is picked up.
    /// </summary>
    private IViewCommandExecutor Commands => _menus.viewCommandExecutor;
    private ProductViewsConfig Views => ((ViewsConfig)_player.ViewsConfig).ProductViewsConfig;

    internal bool IsOf(UserProgression player) => _player == player;
    public void Dispose() => ProductViewsManager.Dispose();
    public BremOfferComposer GetOfferComposer() => _offerComposer;

    // Templates and rewards

    /// <returns>Null for an unknown template, which is logged.</returns>
    public SceneObject? InstantiateNamedTemplate(string id, Transform root) => NamedTemplates.Instantiate(id, root);

    /// <param name="rewardId">The name of the reward, followed by a colon and the amount; without an amount none is shown.</param>
    public void InstantiateRewardWidget(string rewardId, Transform locator, IWidgetOwner owner)
    {
        // "gold:5" gives ("gold", 5), while "gold" and "gold:x" both give the amount 0. Parts
        // after a second colon are ignored. The invariant culture keeps the result independent of
        // the player's language.
        var (name, amount) = rewardId.Split(':') is [var first, var second, ..] ? (first, int.TryParse(second, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0) : (rewardId, 0);
        // The id is put together again, so a name without an amount is looked up with ":0". The
        // amount 0 then also hides the number on the widget.
        var reward = _player.LootProgression.CalculatePossibleReward(new PossibleRewardString($"{name}:{amount}")).Reward;
        if (reward == null) return;
        Take<RewardWidget>(locator, owner, RewardHeight).Show(
            reward, new() { AmountVisibility = amount == 0 ? RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount : RewardWidget.Options.AmountVisibilityOptions.ShowAmountDependingOnReward });
    }

    /// <param name="rewardWidgetType">The kind of widget; "named" has the name above the picture.</param>
    public void InstantiateRewardWidget(PossibleReward possibleReward, string rewardWidgetType, bool hideAmount, Transform locator, IWidgetOwner owner)
    {
        // Set for a reward of type Hero with an id, otherwise null. The null is used below to tell
        // heroes from other rewards.
        var hero = possibleReward.Reward is { Type: RewardType.Hero, Id: { } id } ? _player.UnitProgression.GetUnit(id) : null;
        var isUnlocked = hero?.IsUnlocked() == true;
        // A hero has its amount hidden whatever hideAmount says, and is greyed out when the player
        // has already unlocked it.
        RewardWidget.Options options = new()
        {
            AmountVisibility = hero != null || hideAmount ? RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount : RewardWidget.Options.AmountVisibilityOptions.ShowAmountDependingOnReward,
            ShowGreyedOut = isUnlocked, ShowGreenWish = true,
        };
        // A named hero is shown as the unit itself, so the tooltip of the reward has to be
        // attached here. Reward cannot be null at that point, because hero is set just when the
        // pattern above has matched it.
        if (rewardWidgetType == NamedRewards && hero != null) Take<RewardWidgetWrapper>(locator, owner, RewardHeight + SignSize).Show(
            hero, isUnlocked, (card, _) => RewardWidget.ShowTooltip(card.SceneObject, possibleReward.Reward!, LootSource.Chest, null, owner.TooltipManager, _player));
        else if (rewardWidgetType == NamedRewards) Take<RewardWidgetWrapper>(locator, owner, RewardHeight + SignSize).Show(possibleReward, isUnlocked, options);
        else Take<RewardWidget>(locator, owner, RewardHeight).Show(possibleReward, options);
    }

    /// <summary>
    /// The template is requested in the same size as the FittedPlace, so that the scale computed
    /// there suits the widget. The owner must be a Component and must have a pool, as the cast and
    /// the pool access depend on it.
    /// </summary>
    private static T Take<T>(Transform locator, IWidgetOwner owner, float height) where T : PoolableWidget => owner.WidgetPool!.GetTrackedInstance(
        (Component)owner, owner.GuiId, owner.WidgetPool.GetTemplate<T>(RewardWidth, height), FittedPlace.Create(locator, RewardWidth, height));

    /// <summary>Shows several rewards in turn on one tile.</summary>
    public void InstantiateRewardWidgetRotatingItems(IReadOnlyList<PossibleReward> possibleRewards, Transform locator, IWidgetOwner owner)
    {
        // The tile is added directly and does not come from the pool itself; it is handed the
        // owner's pool for the rewards it shows.
        var tile = Shape.New<RectTransform>("Rotating", "", FittedPlace.Create(locator, RewardWidth, RewardHeight)).SceneObject.Add<RewardCycleThrough>();
        tile.RectTransform.SizeDelta = new(RewardWidth, RewardHeight);
        tile.Init(owner.WidgetPool, owner.TooltipManager);
        // The rewards are copied into a new collection, so later changes to the caller's list do
        // not reach the tile.
        tile.Show([.. possibleRewards], owner.GuiId);
    }

    /// <summary>Makes the nested places for rewards that the configuration describes.</summary>
    public void InstantiateConfigurableRewardList(DynamicRewardLayout? layout, Transform locator)
    {
        // Walks along subConfig2 by the loop and into subConfig1 by recursion. The locator moves
        // inwards as headers and grids are made, and the loop keeps it. If a layout has a grid,
        // its subConfig1 and then its subConfig2 are therefore both placed inside that grid. What
        // the recursion does to its own locator does not come back here.
        for (; layout != null; layout = layout.subConfig2)
        {
            // Made before the header and the grid, so it comes before them among the children of
            // the place.
            if (!string.IsNullOrEmpty(layout.backgroundPrefab)) InstantiateNamedTemplate(layout.backgroundPrefab, locator);
            if (layout.header)
            {
                var items = layout.scroll ? InstantiateOfferItemsVerticallyScrollableWidget(locator, "") : InstantiateOfferItemsWidget(locator, "");
                // The widget was made with an empty prefix and so has an unmarked header; this
                // mark lets text commands find it.
                if (!string.IsNullOrEmpty(layout.textLocatorId)) items.Header?.Mark(layout.textLocatorId);
                locator = items.ItemsRoot;
            }
            if (layout.grid is { } grid)
            {
                // The fixed axis decides which count is given. Horizontal with a count of 3 gives
                // 0 rows and 3 columns, filled along the horizontal axis; Vertical with 3 gives 3
                // rows and 0 columns. The grid takes 0 as "use the other count".
                var (isAcross, isDown) = (grid.fixedAxis == DynamicGridAxis.Horizontal, grid.fixedAxis == DynamicGridAxis.Vertical);
                // The scroll flag is passed on as the last setting, which lets the cells keep
                // their size when they need more room than the area has.
                locator = InstantiateDataDrivenGridLayout(
                    new(isDown ? grid.fixedCount : 0, isAcross ? grid.fixedCount : 0, isAcross, grid.scaleToFit, grid.widthPadding, grid.heightPadding, grid.spacingX, grid.spacingY, grid.cellAspect, layout.scroll),
                    locator);
            }
            // Marks the innermost place reached so far: the grid if there is one, else the root of
            // the items, else the place that was passed in.
            if (!string.IsNullOrEmpty(layout.itemLocatorId)) locator.Mark(layout.itemLocatorId);
            if (layout.subConfig1 != null) InstantiateConfigurableRewardList(layout.subConfig1, locator);
        }
    }

    public Transform InstantiateDataDrivenGridLayout(DataDrivenGridLayoutGroup.Settings settings, Transform locator)
    {
        var grid = Shape.New<RectTransform>("Grid", "", locator).Stretch();
        // GridLayout has to be added first, because Setup in the next step looks it up on the same
        // object and does nothing useful without it.
        grid.SceneObject.Add<GridLayout>().ChildAlignment = Align.MiddleCenter;
        // Setup fits the grid while it still has no children. The cells get their real size from a
        // later Fit, either in the late part of a frame or on demand.
        grid.SceneObject.Add<DataDrivenGridLayoutGroup>().Setup(settings);
        return grid;
    }

    /// <param name="locatorPrefix">The prefix of the names by which texts find the header.</param>
    public OfferItemsWidget InstantiateOfferItemsWidget(Transform locator, string locatorPrefix) => CreateOfferItems(locator, locatorPrefix, parent => Shape.New<RectTransform>("Items", "", parent));

    /// <inheritdoc cref="InstantiateOfferItemsWidget"/>
    public OfferItemsWidget InstantiateOfferItemsVerticallyScrollableWidget(Transform locator, string locatorPrefix) => CreateOfferItems(locator, locatorPrefix, parent => Scroll(parent).RectTransform);

    /// <summary>
    /// Both kinds of item list share this code and differ in createRoot, which makes the plain or
    /// the scrollable root below the header.
    /// </summary>
    private static OfferItemsWidget CreateOfferItems(Transform locator, string locatorPrefix, Func<EngineObject, RectTransform> createRoot)
    {
        var stack = Stack(locator, 8).Stretch();
        var it = stack.SceneObject.Add<OfferItemsWidget>();
        it.Header = Text("", "caption", stack);
        // With the prefix "bonus_" the header is marked as "bonus_header". An empty prefix leaves
        // it unmarked, so that the caller can choose a mark.
        if (locatorPrefix != "") it.Header.Mark($"{locatorPrefix}header");
        it.ItemsRoot = createRoot(stack);
        // Lets the items take the height that the header leaves in the stack. The component is
        // reused if the root already has one.
        it.ItemsRoot.GetOrAddComponent<LayoutElement>().FlexibleHeight = 1;
        return it;
    }

    /// <summary>
    /// The type of the chest decides the colour of the picture. It is stretched over the place with
    /// its aspect ratio kept.
    /// </summary>
    public void InstantiateChest(string chestType, Transform locator) => Parts.Picture(Art.ThingArt.Get("chest", ChestLook.ColorOf(chestType)), locator, Align.MiddleCenter, 0, 0, 10, 10).Stretch().KeepAspect = true;

    // Explanations

    /// <param name="contentXml">The content, see <see cref="DynamicTooltipParser"/>.</param>
    public void InstantiateToolTipWidget(string contentXml, Transform locator)
    {
        // The sign is made before the content is read, so it stays visible when the XML is
        // malformed; it then has no tooltip and the error is logged.
        var sign = Sign("info", "text", locator, SignSize);
        try
        {
            // Parsed once here and reused for each tap, so that malformed content is reported when
            // the shop is built and not on the first tap.
            DynamicTooltipDefinition rows = new(DynamicTooltipParser.Parse(contentXml));
            sign.Tell(() => sign.Tooltips()?.ShowDynamicTooltip(sign.SceneObject, ArrowPosition.Up, rows, replaceExistingTooltip: true));
        }
        catch (XmlException e) { ComposerLog.Error($"A tooltip cannot be read: {e.Message} {contentXml}"); }
    }

    /// <summary>
    /// The list is captured and not copied, so the popup gets its content as it is at the time of
    /// the tap.
    /// </summary>
    public ButtonWidget InstantiateDropTableInspectorWidget(List<PossibleReward> possibleRewards, string headerText, DropTablePopupVisualType visualType, Transform locator) =>
        CreateButton(locator, () => Commands.ShowDropChancesPopup(possibleRewards, headerText, visualType));

    public ButtonWidget InstantiateBattlePassDropTableInspectorWidget(Transform locator) => CreateButton(locator, Commands.ShowBattlePassPremiumDropChancesPopup);

    /// <summary>
    /// The tap runs through OnButtonPressed, so code that holds the returned widget can trigger the
    /// same action as a tap.
    /// </summary>
    private static ButtonWidget CreateButton(Transform locator, Action onPressed)
    {
        var sign = Sign("search", "text", locator, SignSize).NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances);
        var it = sign.SceneObject.Add<ButtonWidget>();
        it.Init(onPressed);
        sign.Tap(it.OnButtonPressed);
        return it;
    }

    public void InstantiateResourceWidget(ResourceCategory resourceCategory, string id, Transform locator, bool isTappable, IWidgetOwner owner)
    {
        var place = FittedPlace.Create(locator, RewardWidth, RewardWidth);
        // The place returned by FittedPlace is the inner one; its parent is the outer object under
        // the locator. Moving that to index 0 puts the picture before the other children of the
        // locator.
        place.Parent!.SiblingIndex = 0;
        var widget = owner.WidgetPool!.GetTrackedInstance((Component)owner, owner.GuiId, owner.WidgetPool.GetTemplate<ResourceWidget>(RewardWidth, RewardWidth), place);
        widget.Show(resourceCategory, id, 0, new() { HideAmount = true, ShowTooltipOnClick = true });
        // The widget is set up with a tooltip on click in either case. Whether taps reach it is
        // decided here: without blocking raycasts they pass through to what lies behind.
        place.GetOrAddComponent<CanvasGroup>().BlocksRaycasts = isTappable;
    }

    /// <summary>
    /// A resource type is treated as a resource of the Global category, with its configuration name
    /// as the id.
    /// </summary>
    public void InstantiateResourceTypeWidget(ResourceType resourceType, Transform locator, IWidgetOwner owner) =>
        InstantiateResourceWidget(ResourceCategory.Global, resourceType.ToConfigString(), locator, isTappable: false, owner);

    /// <summary>Adds the video of an offer with its button. Does nothing for an offer without one.</summary>
    public void InstantiateOfferVideo(string offerVideoId, Transform locator)
    {
        // Checked first, so that an offer without a playable video gets neither the component nor
        // the button.
        if (!OfferVideo.CanPlayVideo(offerVideoId)) return;
        var video = locator.SceneObject.Add<OfferVideo>();
        video.Setup(offerVideoId);
        At(Act("", "button.icon", locator, video.ToggleVideo, "play"), Align.LowerRight, 0, 0, 76, 76).NameAtRest("UI/OutOfStaminaPopup_Video").SceneObject.Name = nameof(OfferVideo);
    }

    // Offers and parts of the shop

    /// <returns>Null when the configuration does not show the offer there any more.</returns>
    public static BremTemplateOfferWidget CreateOfferWidget(IWidgetOwner owner, Transform parent) =>
        owner.WidgetPool!.GetTrackedInstance((Component)owner, owner.GuiId, owner.WidgetPool.GetTemplate<BremTemplateOfferWidget>(), parent);

    /// <summary>Makes a mere picture of an offer, which leads to the place where it can be bought.</summary>
    public static void CreateCarouselOfferWidget(OfferProduct offer, string displayLocation, IWidgetOwner owner, Transform parent, Action onTapped) =>
        CreateOfferWidget(owner, parent).Stretch().Show(offer, screenType: null, displayLocation, onTapped);

    /// <param name="instantiatedObjects">The dictionary to which the made objects are added.</param>
    /// <param name="exceptProductId">A product that is left out, as it is shown elsewhere; null for none.</param>
    public void InstantiateDisplayLocation(
        string displayLocation, Transform locator, bool ignoreLayoutConfig, IWidgetOwner owner, Dictionary<string, SceneObject> instantiatedObjects, string? exceptProductId = null)
    {
        // The excluded product is used twice: it filters the objects here, and the context carries
        // it on to nested panels.
        Instantiate(GetPlacedObjects(displayLocation, exceptProductId), locator, ignoreLayoutConfig, new(owner, instantiatedObjects, exceptProductId));
    }

    /// <summary>Fills a part of the shop by a coroutine, which adds one piece in each frame. Products that share rows are added together.</summary>
    public IEnumerator InstantiatePartsOfDisplayLocation(string displayLocation, Transform locator, IWidgetOwner owner, Dictionary<string, SceneObject> instantiatedObjects, string? exceptProductId)
    {
        // The sort is stable, so parts of equal priority keep their order from the configuration.
        // As this is a coroutine, the location is read when it is first advanced and not when the
        // method is called.
        List<UiLayoutComposerPlacedObject> parts = [.. GetPlacedObjects(displayLocation, exceptProductId).OrderBy(it => it.uiLayoutComposerPlacement.priority)];
        for (int begin = 0, end; begin < parts.Count; begin = end)
        {
            // Products with the same row id must be laid out in one call to share their rows. Just
            // neighbours after the sort are joined, so a part with another id between them splits
            // the group.
            var row = parts[begin].uiLayoutComposerPlacement.rowLayoutConfigId;
            // Moves end past the last part of the group. The row ids null, "a", "a", "b" give the
            // ranges 0 to 1, 1 to 3 and 3 to 4, thus three frames. A part without a row id stands
            // alone, even next to another without one.
            for (end = begin + 1; row != null && end < parts.Count && parts[end].uiLayoutComposerPlacement.rowLayoutConfigId == row;) end++;
            Instantiate(parts.GetRange(begin, end - begin), locator, ignoreLayoutConfig: false, new(owner, instantiatedObjects, exceptProductId));
            yield return null;
        }
    }

    /// <summary>
    /// FindAll makes a new list, so the list held by the ProductViewsManager is not changed. The
    /// check follows nested locations, so a panel whose products are all excluded is dropped with
    /// its title.
    /// </summary>
    private List<UiLayoutComposerPlacedObject> GetPlacedObjects(string displayLocation, string? exceptProductId) =>
        ProductViewsManager.GetPlacedObjectsInDisplayLocation(displayLocation).FindAll(it => HasContent(it, exceptProductId));

    private static void Instantiate(List<UiLayoutComposerPlacedObject> placed, Transform locator, bool ignoreLayoutConfig, KalnPlacedObjectInstantiatorContext context)
    {
        // Nothing is laid out for an empty location, so the place stays as it was.
        if (placed.Count == 0) return;
        UiLayoutComposer.InstantiatePlacedObjects(placed, locator, ignoreLayoutConfig, context);
        // The layout is rebuilt first because Fit computes the cells from the present size of the
        // grid's area. Fitting afterwards gives right sizes in this frame, without waiting for the
        // late update; inactive grids are included.
        if (locator is RectTransform rect) Layout.RebuildNow(rect);
        foreach (var grid in locator.GetInChildren<DataDrivenGridLayoutGroup>(inactive: true)) grid.Fit();
    }

    /// <summary>Whether a part of the shop has products. Otherwise its title is left out, too.</summary>
    private bool HasContent(UiLayoutComposerPlacedObject placed, string? exceptProductId) => placed.instantiationData is ShopProduct product
        ? product.TryGetProductId() != exceptProductId || exceptProductId == null
        : ProductViewsManager.GetPlacedObjectsInDisplayLocation(placed.displayLocation).Exists(it => HasContent(it, exceptProductId));

    public SceneObject? InstantiatePanelContainer(UiLayoutComposerPlacedObject placedObject, Transform locator, KalnPlacedObjectInstantiatorContext context)
    {
        // Null tells the caller that the object is not a panel, so that other kinds can be tried.
        if (placedObject.instantiationData is not PanelContainerViewConfig config) return null;
        var owner = context.TrackingReference;
        var panel = owner.WidgetPool!.GetTrackedInstance((Component)owner, owner.GuiId, owner.WidgetPool.GetTemplate<PanelContainer>(), locator);
        // An empty live event id is turned into null, so that the panel has one form for "no
        // event". The same context goes on, so nested products share the owner, the dictionary and
        // the excluded product.
        panel.Setup(config, placedObject.displayLocation, string.IsNullOrEmpty(placedObject.liveEventId) ? null : placedObject.liveEventId, context);
        return panel.SceneObject;
    }

    /// <summary>The scale of a tile that the configuration asks for.</summary>
    internal static float ScaleOfTile(string shopProductWidgetAssetId)
    {
        // A large tile asks for one and a half times the space. An empty name means the normal
        // size; any other name is logged and gets the normal size as well.
        if (shopProductWidgetAssetId == "shop_product_large") return 1.5f;
        if (shopProductWidgetAssetId != "") ComposerLog.Error($"There is no tile named {shopProductWidgetAssetId}.");
        return 1;
    }

    public SceneObject? InstantiateProduct(UiLayoutComposerPlacedObject placedObject, Transform locator, KalnPlacedObjectInstantiatorContext context)
    {
        // Null has two meanings here: data that is not a product is passed over silently, while a
        // product without a valid view is logged below.
        if (placedObject.instantiationData is not ShopProduct product) return null;
        // The time of the server is read once, so the check and the logged purchase state refer to
        // the same moment.
        var (place, now, owner) = (placedObject.displayLocation, _player.TimeSource.GetServerTimeUtcAsDateTime(), context.TrackingReference);
        if (!Views.ValidateProductViewConfig(product, place, now, out var showConfirmationPopup))
        {
            ComposerLog.Error($"Missing visual config for product {product.TryGetProductId()} at display location {place} and product purchase state {product.GetPurchaseState(now)}");
            return null;
        }
        // Offers have their own widget and leave here, so the tile scale further down does not
        // apply to them.
        if (product is OfferProduct offer)
        {
            var widget = BaseShopOfferWidget.LoadSpecialOffer(offer, place, owner, locator);
            OfferSeenTracker.Track(widget, offer, place, _menus);
            return widget.SceneObject;
        }
        var scale = ScaleOfTile(placedObject.uiLayoutComposerPlacement.shopProductWidgetAssetId);
        // A normal tile goes straight into the locator. A large one needs a FittedPlace, which
        // reserves the bigger space and scales the tile, still laid out at its fixed size, to fill
        // it.
        var parent = scale == 1 ? locator : FittedPlace.Create(locator, ShopProductWidget.Width, ShopProductWidget.Height, scale);
        var tile = owner.WidgetPool!.GetTrackedInstance((Component)owner, GuiId.Shop, owner.WidgetPool.GetTemplate<ShopProductWidget>(ShopProductWidget.Width, ShopProductWidget.Height), parent);
        // The action uses the tile's current product at the time of the tap, as the tile may have
        // been updated since. The display location and the need for a confirmation are fixed when
        // the tile is made.
        tile.Size(ShopProductWidget.Width, ShopProductWidget.Height).Show(product, it => Commands.BuyShopProductIfPossible(
            it.CurrentProduct!, new(place, ViewLoggerReporter.Instance), afterMerchantPurchase: () => it.UpdateShopProduct(it.CurrentProduct), showConfirmationPopup: showConfirmationPopup, flyoutPosition: it.GetRewardAnimationAnchor()));
        OfferSeenTracker.Track(tile, product, place, _menus);
        return tile.SceneObject;
    }
}

/// <summary>Scales a widget that was made for a fixed size to fit into a place of any size.</summary>
internal sealed class FittedPlace : Behaviour
{
    /// <summary>
    /// Null until Create has made the inner object, although the engine may report a changed rect
    /// before that.
    /// </summary>
    private RectTransform _inside = null!;
    private Vector2 _size;

    /// <param name="scale">The scale of the space that the place asks for.</param>
    public static RectTransform Create(EngineObject parent, float width, float height, float scale = 1)
    {
        // The outer object asks the layout for the scaled size, while the inner one keeps the
        // fixed size for which the widget was made. With a width of 150 and a scale of 1.5 the
        // outer asks for 225, and if it gets the room the inner is scaled by 1.5.
        var it = Shape.New<RectTransform>("Place", "", parent).Size(width * scale, height * scale).SceneObject.Add<FittedPlace>();
        // Set before _inside, because OnRectChanged divides by it as soon as _inside exists.
        it._size = new(width, height);
        it._inside = At(Shape.New<RectTransform>("Inside", "", it), Align.MiddleCenter, 0, 0, width, height);
        // Called by hand for the first scale, since earlier changes of the rect were skipped while
        // _inside was null.
        it.OnRectChanged();
        return it._inside;
    }

    protected override void OnRectChanged()
    {
        if (_inside == null) return;
        var share = RectTransform.Rect.Size / _size;
        // The smaller share is used so that the widget fits both ways without distortion: a 150 by
        // 159 widget in a place of 75 by 318 has the shares 0.5 and 2 and is scaled by 0.5. The
        // lower limit keeps the scale above zero while the place has no size yet.
        _inside.LocalScale = new(MathF.Max(0.01f, MathF.Min(share.X, share.Y)));
    }
}
