/*
 * Shows the forge for one item and passes the player's taps on. Create builds the views, Show
 * stores the item, and ShowWithLastItem fills either the upgrade or the ascension part. A tap on
 * upgrading goes to the popup, which runs the command, calls Show with the improved model and then
 * PlayUpgradeTimeline. The lists here belong to the popup, which empties them before it shows a
 * panel, so showing has to go through the popup or the widgets would be added twice.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The forge. It improves an item level by level, and turns it into an item of the next rarity after the last level.</summary>
internal sealed class ItemUpgradePanel : Behaviour
{
    private const float TileSize = 190, GoalSize = 120, CostSize = 150, FaceSize = 110, FactionSize = 72;

    private const ItemWidget.Options Plain = ItemWidget.Options.HideAmount | ItemWidget.Options.HideGreenDot;

    private ItemEquipmentPopup _popup = null!;
    private MenuSystems _menus = null!;
    private ItemHead _head = null!;
    private CostButton _upgradeButton = null!, _ascendButton = null!;
    private SceneObject _upgradeAvailable = null!, _ascensionAvailable = null!, _maxedOut = null!, _ascendHeroFirst = null!, _takes = null!, _road = null!;
    private TextLabel _levelReached = null!, _newRarity = null!, _maxLevel = null!;
    private Image _heroImage = null!;
    private TextLabel _heroTitle = null!, _heroDescription = null!;
    private RectProgressBar _progress = null!;
    private Localize _ascendToRandomItem = null!;
    private WidgetList<ItemWidget> _currentItem = null!, _newItem = null!, _goal = null!, _next = null!;
    private WidgetList<ResourceIngredientWidget> _costs = null!, _ahead = null!;
    private WidgetList<FactionWidget> _factions = null!;

    /// <summary>When the level was shown. A quick second tap is ignored, as the player has not read the next price yet and must not be led to more dust either.</summary>
    private Appearance _level;

    /// <summary>
    /// Null until the first Show. An upgrade yields a model that the popup passes to Show, so this
    /// must be replaced and not kept from before.
    /// </summary>
    public IItemModel Item { get; private set; } = null!;
    private UserProgression Player => _menus.Player;

    public static ItemUpgradePanel Create(ItemEquipmentPopup popup, EngineObject parent, MenuSystems? menus)
    {
        var stack = Stack(parent, 24);
        var it = stack.SceneObject.Add<ItemUpgradePanel>();
        (it._popup, it._menus) = (popup, menus!);
        // Build hands _popup and _menus to the views it creates, so both have to be assigned
        // before.
        it.Build(stack);
        return it;
    }

    public void Show(IItemModel item)
    {
        Item = item;
        ShowWithLastItem();
    }

    public void ShowWithLastItem()
    {
        SceneObject.SetActive(true);
        var (isMaxLevel, isLegendary) = (Item.IsMaxLevel(), Item.Rarity() == ItemRarity.Legendary);
        _popup.SetTopBar(title => title.Show("UI/Item_Forge"), KalnLocalization.Tooltips.ItemUpgrade);
        _head.Show(Item, showsGain: true);
        // Legendary is treated as the highest rarity, so there is no next one to ask for. The
        // popup hides this counter before it shows a panel, and here it simply stays hidden.
        if (!isLegendary) _popup.ShowTokens(Item.Rarity() + 1);
        foreach (var faction in Item.GetAllowedFactions()) _factions.Add().Show(faction);
        // The level decides first: below the last level the upgrade part shows, whatever the
        // rarity. At the last level the ascension part shows unless the item is legendary, so a
        // legendary item at its last level gets neither.
        _upgradeAvailable.SetActive(!isMaxLevel);
        _ascensionAvailable.SetActive(isMaxLevel && !isLegendary);
        _maxedOut.SetActive(isLegendary);
        if (!isMaxLevel)
        {
            ShowUpgrade(isLegendary);
            return;
        }
        // Cuts off effects that are still playing. The sound of the upgrade that led to the last
        // level is not lost, as the popup calls PlayUpgradeTimeline after this method.
        SoundPlayer.Instance?.StopPlaying(SoundCategory.Effect);
        if (!isLegendary) ShowAscension();
    }

    public void Hide() => SceneObject.SetActive(false);

    /// <summary>Plays an animation after an upgrade.</summary>
    public void PlayUpgradeTimeline()
    {
        // Starts the pause that HandleOnUpgradeItemButtonPressed checks. This is set after an
        // upgrade, not when the panel is merely opened.
        _level = Appearance.Now;
        SoundPlayer.Instance?.OnUnitItemUpgrade();
        _head.Celebrate();
    }

    private void ShowUpgrade(bool isLegendary)
    {
        _upgradeButton.Show([.. Item.UpgradeCosts().Select(cost => Cost.Of(cost, Player.resourceProgression))]);
        _upgradeButton.ShowReady(Item.CanUpgrade() == OperationRequirements.Ready);
        var (level, last) = (Item.Level().GetValue(), Item.MaxLevel().GetValue());
        // There is a next level here, as ShowWithLastItem calls this method only below the last
        // one.
        _next.Add().Init(null).Show(Item.GetNextLevelItemModel()!, options: Plain | ItemWidget.Options.HightlightLevel);
        // The bar leads to the next rarity. A legendary item has none, so the text with its last
        // level takes the place of the bar.
        _road.SetActive(!isLegendary);
        _maxLevel.SceneObject.SetActive(isLegendary);
        _maxLevel.Say(KalnLocalization.Ui.ItemEquipmentPopup_MaxLevel_Label, Item.MaxLevel());
        if (!isLegendary)
        {
            ShowSilhouette(_goal);
            _newRarity.Say(KalnLocalization.Items.ColouredRarityName, Item.Rarity() + 1);
            // The resource for the next rarity is shown in advance, as gathering it takes weeks.
            if (Item.AscensionCosts_AscensionResource() is { Amount: > 0 } later) _ahead.Add().Show(later);
        }
        // The bar counts the steps between levels, not the levels. With a last level of 10, level
        // 1 is 0 of 9 and leaves it empty, and level 4 is 3 of 9.
        _progress.Init(last - 1);
        _progress.ImmediatelySetValue(level - 1);
        _levelReached.Say(KalnLocalization.Ui.ItemEquipmentPopup_Ascension_LevelReached, level, last);
    }

    private void ShowAscension()
    {
        var (rarity, wearer) = (Item.Rarity() + 1, Item.ItemId is { } id ? Player.UnitProgression.GetUnitWithItemEquipped(id) : null);
        _currentItem.Add().Init(null).Show(Item, options: Plain);
        ShowSilhouette(_newItem);
        KalnLocalization.Ui.ItemUpgradePopup_Upgrade_RandomItem(_ascendToRandomItem, rarity);
        // An item that nobody wears can't fail this check, as no hero has to be able to wear the
        // result. Any other status than OK therefore implies a wearer, on which the block below
        // relies.
        var status = wearer == null ? ItemAscensionStatus.OK : Player.itemProgression.CanUnitEquipAscendedItem(wearer, Item);
        _ascendHeroFirst.SetActive(status != ItemAscensionStatus.OK);
        _takes.SetActive(status == ItemAscensionStatus.OK);
        if (status != ItemAscensionStatus.OK)
        {
            var reason = status == ItemAscensionStatus.ErrorUnitCannotEquipAscendedItems ? "Cant_Equip_" : "";
            _heroImage.Sprite = RewardWidget.PictureOf(wearer!.Id);
            _heroTitle.Say($"UI/ItemUpgradePopup_Ascension_{reason}Headline", ("NAME", KalnLocalization.Units.UnitShortNameTerm(wearer.Id)));
            _heroDescription.Say($"UI/ItemUpgradePopup_Ascension_{reason}Message", ("NAME", KalnLocalization.Units.UnitShortNameTerm(wearer.Id)));
            // The costs and the button stay unfilled, as they lie in the part that was hidden
            // above.
            return;
        }
        foreach (var cost in Item.AscensionCosts())
        {
            var tile = _costs.Add();
            tile.Show(cost, it => ItemAscensionCosts.Explain(it, tile.SceneObject, _menus));
        }
        _ascendButton.ShowReady(Item.CanAscend() == ItemAscensionStatus.OK);
    }

    /// <summary>Shows an unknown item of the next rarity, as the exact item is not decided yet.</summary>
    private void ShowSilhouette(WidgetList<ItemWidget> place)
    {
        // Callers must rule out legendary items, which have no next rarity. The local variable
        // also keeps the tooltip at the rarity shown, even if Item is replaced later.
        var rarity = Item.Rarity() + 1;
        place.Add().Init((widget, _, _) => _menus.TooltipManager.ShowDescription(
            widget.SceneObject, ArrowPosition.Down, text => KalnLocalization.Ui.ItemUpgradePopup_Upgrade_RandomItem_Tooltip(text, rarity))).Show(new MysteryItemModel(1, rarity, Item.ItemType()), options: Plain);
    }

    private void HandleOnUpgradeItemButtonPressed()
    {
        if (!_level.IsMeant) return;
        // Missing dust is handled here, with a way to the melting panel. Anything else goes to the
        // popup, which leaves this panel as it is when the command returns no improved item.
        if (Item.MissingUpgradeCosts().Exists(cost => cost.GetResourceType() == ResourceType.dust))
            _menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.dust, () => _popup.HandleOnDustingRequested(Item));
        else _popup.HandleOnUpgradeItem(Item);
    }

    private void HandleOnAscendClicked()
    {
        var missing = Item.AscensionCosts().FindAll(cost => !IsThere(cost));
        // Reports one shortage at a time, global resources first. If dust and an orb are both
        // missing, the popup for dust appears, and the orb's message comes on a later tap, once
        // the dust is there. Find returns a default value when nothing matches, which the test for
        // an amount above 0 sorts out. With nothing missing the confirmation opens.
        if (missing.Find(cost => cost.Category == ResourceCategory.Global) is { Amount: > 0 } common) ShowNotEnough(common);
        else if (missing is [var orb, ..]) _menus.FlyoutManager.ShowGenericMessage(text => KalnLocalization.Ui.ItemUpgradePopup_Ascension_Needed_Flyout_AscensionResource(text, orb.Id!), _ascendButton.SceneObject);
        else _menus.viewCommandExecutor.AscendItemWithConfirmationCommand(Item, null, _popup.HandleOnCloseTapped, _popup.HandleOnAscendedItem);
    }

    private bool IsThere(ResourceAmount cost) => Player.resourceProgression.HasResourceAmount(cost.Category, cost.Id!, cost.Amount);

    /// <summary>Leads to places where the missing resource is found.</summary>
    private void ShowNotEnough(ResourceAmount cost)
    {
        if (cost.GetResourceType() is not { } type) return;
        // Dust can be gained in this same popup by melting items, so its callback opens that panel
        // for the item. The callback for other resources closes the popup.
        _menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(type, type == ResourceType.dust ? () => _popup.HandleOnDustingRequested(Item) : _popup.HandleOnCloseTapped);
    }

    private void Build(VerticalLayout stack)
    {
        _head = ItemHead.Create(stack, _popup, _menus);
        _factions = new(_popup, Grid(stack, FactionSize, 10), FactionSize, FactionSize);

        var upgrade = Stack(stack, 20);
        _upgradeAvailable = upgrade.SceneObject;
        var way = Row(upgrade, 20);
        way.ChildAlignment = Align.MiddleCenter;
        // Each list gets a row of its own, so the places from left to right are fixed here and
        // don't depend on the order in which ShowUpgrade adds the tiles. It adds the goal before
        // the resource that stands to its left.
        _next = new(_popup, Row(way), GoalSize, GoalSize);
        var road = Stack(way, 8).Grow();
        _road = road.SceneObject;
        _ahead = new(_popup, Row(way), GoalSize, GoalSize);
        _goal = new(_popup, Row(way), GoalSize, GoalSize);
        _progress = Progress(road, "bar.fill.gold", 26);
        var reached = ExplainAscension(road);
        _levelReached = Text("", "caption", reached);
        Sign("right", "gold", reached, 26);
        _newRarity = Text("", "caption", reached);
        _maxLevel = Text("", "body", way).Grow();
        _upgradeButton = CostButton.Create("UI/Item_Improve", "button.primary", upgrade, HandleOnUpgradeItemButtonPressed);
        _upgradeButton.Breathe(0.012f);

        var ascension = Stack(stack, 20);
        _ascensionAvailable = ascension.SceneObject;
        var tiles = Row(ascension, 24);
        tiles.ChildAlignment = Align.MiddleCenter;
        _currentItem = new(_popup, Row(tiles), TileSize, TileSize);
        for (var i = 0; i < 3; i++) Sign("right", $"gold/{40 + i * 30}", tiles, 76);
        var next = Row(tiles);
        // The light is larger than the tile, 420 against 190, and must not widen the row, so the
        // layout ignores it. It is created before the tile and so lies behind it.
        Light("legendary/70", next, Align.MiddleCenter, 0, 0, 420, 420, "rays").Spin().SceneObject.Add<LayoutElement>().Ignore = true;
        _newItem = new(_popup, next, TileSize, TileSize);
        _ascendToRandomItem = Text("", "body", ExplainAscension(ascension)).In("gold+30").SceneObject.Add<Localize>();

        var takes = Stack(ascension, 20);
        _takes = takes.SceneObject;
        Text("UI/Item_ItTakes", "heading", takes);
        var costs = Row(takes, 20);
        costs.ChildAlignment = Align.MiddleCenter;
        _costs = new(_popup, costs, CostSize, CostSize);
        _ascendButton = CostButton.Create("UI/Item_Ascend", "button.primary", takes, HandleOnAscendClicked, height: 124);
        _ascendButton.SceneObject.Add<Irrevocable>();
        // Shown once without costs, as those stand in the tiles above. ShowAscension later changes
        // only whether the button looks ready.
        _ascendButton.Show();
        _ascendButton.Breathe(0.012f);

        var first = Row(ascension, 20, "line");
        _ascendHeroFirst = first.SceneObject;
        _heroImage = Shape.New<Image>("Face", "", first).Size(FaceSize, FaceSize);
        var words = Stack(first, 4).Grow();
        _heroTitle = Text("", "heading", words);
        _heroDescription = Text("", "body", words);

        var done = Stack(stack);
        _maxedOut = done.SceneObject;
        Text("UI/Item_MaxedOut", "body", ExplainAscension(done)).In("gold+30");

        static HorizontalLayout ExplainAscension(EngineObject place)
        {
            var row = Row(place, 12);
            row.ChildAlignment = Align.MiddleCenter;
            Sign("info", "muted+20", row, 40).Explain(KalnLocalization.Tooltips.ItemAscension);
            return row;
        }
    }
}
