/*
 * Lists the items by category, lets the player select stacks or parts of them, and shows the dust
 * and gold that the selection would bring. Show starts with an empty selection, while ShowAgain
 * refills the list and keeps what still exists. Taps, the slider and the button for common items
 * all change _selected, and then ShowHighlighted and UpdateBurningResourceUi bring the lower part,
 * the bar and the popup's sums up to date. The last tapped item is tracked apart from the
 * selection, since an item can be highlighted without being selected. The burning itself is left
 * to the command executor, which asks for confirmation.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The melting pot, which turns items into dust.</summary>
internal sealed class ItemBurningPanel : AItemPanel, IWidgetOwner
{
    private const float ListHeight = 720, WideListHeight = 780;

    /// <summary>
    /// Holds the items that are listed now, each with its tile. ShowItems lets only items with an
    /// ItemId in, on which ShowAgain relies.
    /// </summary>
    private readonly Dictionary<IItemModel, ItemWidget> _itemWidgetsMap = [];

    /// <summary>How many items of each stack are selected.</summary>
    private readonly Dictionary<ItemInventoryId, int> _selected = [];

    private WidgetList<InventoryWidgetContainer> _widgetContainers = null!;
    private ScrollRect _scroll = null!;
    private SceneObject _amountRow = null!, _below = null!, _chosen = null!;
    private TextLabel _noItemsText = null!, _sideNoteText = null!, _highlightedRarity = null!, _highlightedName = null!, _highlightedText = null!, _wearer = null!, _sliderAmount = null!, _gain = null!;
    private WidgetList<ComparableStatWidget> _stats = null!;
    private Slider _slider = null!;
    private RectProgressBar _dustBar = null!;
    private CostButton _burnButton = null!;
    /// <summary>
    /// _lastHighlighted is the item that was tapped last. It stays when a second tap takes the item
    /// out of the selection again.
    /// </summary>
    private IItemModel? _forItem, _lastHighlighted;
    private int? _dustNeeded;
    private BurnItemUiSource _source;

    /// <summary>
    /// The panel uses the pool of the popup but is an owner of its own. The statistics are tracked
    /// under the panel and the sections under the popup, so ShowHighlighted can return the
    /// statistics without emptying the list.
    /// </summary>
    public IWidgetPool WidgetPool => _popup.WidgetPool;
    public GuiId GuiId => _popup.GuiId;
    public ITooltipManager TooltipManager => _menus.TooltipManager;

    /// <param name="dustNeeded">The dust that an upgrade still needs; null when there is no such upgrade.</param>
    /// <param name="forItem">The item that needs the dust, which can't be melted down itself.</param>
    public void Show(BurnItemUiSource source, int? dustNeeded, IItemModel? forItem)
    {
        (_source, _dustNeeded, _forItem, _lastHighlighted) = (source, dustNeeded, forItem, null);
        // This has to come before the two updates below, which read the selection for the texts
        // and sums.
        _selected.Clear();
        ShowItems();
        ShowHighlighted();
        UpdateBurningResourceUi();
    }

    /// <summary>Fills the panel again. The selection is kept, as far as the items still exist.</summary>
    public void ShowAgain()
    {
        // The id is remembered rather than the model, because the map is filled again and may then
        // hold another object for the same item.
        var highlighted = _lastHighlighted?.ItemId;
        ShowItems();
        // Drops ids that have no tile any more, for example those of burnt stacks. ToList finishes
        // the comparison before the first removal, so that the loop doesn't change the dictionary
        // it is reading.
        foreach (var id in _selected.Keys.Except(_itemWidgetsMap.Keys.Select(item => item.ItemId).OfType<ItemInventoryId>()).ToList()) _selected.Remove(id);
        // Becomes null when the item is gone, and the lower part then asks for a choice again or
        // tells that the common items are chosen.
        _lastHighlighted = _itemWidgetsMap.Keys.FirstOrDefault(item => item.ItemId!.Equals(highlighted));
        foreach (var (item, tile) in _itemWidgetsMap)
        {
            if (item == _lastHighlighted) tile.ShowHighlighted(true);
            if (item.ItemId is not ItemInventoryId id || !_selected.TryGetValue(id, out var amount)) continue;
            // A stack may have shrunk in the meantime: with 5 selected and 3 left, 3 stay
            // selected.
            _selected[id] = Math.Min(amount, item.Amount);
            tile.ShowCheckmark(true);
        }
        ShowHighlighted();
        UpdateBurningResourceUi();
    }

    /// <summary>
    /// Only adds sections. Those of an earlier filling are tracked under the popup and have to be
    /// returned before this runs again, or they would be listed twice.
    /// </summary>
    private void ShowItems()
    {
        SceneObject.SetActive(true);
        _popup.SetTopBar(KalnLocalization.Ui.ItemEquipmentPopup_BurnPanel_Title, KalnLocalization.Tooltips.ItemBurning);
        _itemWidgetsMap.Clear();
        foreach (var (category, items) in Player.itemProgression.GetAllItemsByCategory().OrderBy(it => it.Key))
        {
            // FindAll makes a new list, so that the sorting in the section leaves the list of the
            // progression as it is. The item that needs the dust is left out by its id.
            var shown = items.FindAll(item => item.ItemId != null && !item.ItemId.Equals(_forItem?.ItemId));
            // A category can become empty by the filter, for example when its only item is the one
            // that needs the dust. It then gets no section.
            if (shown.Count == 0) continue;
            const ItemWidget.Options options = ItemWidget.Options.ShowDustGainedWhenBurned | ItemWidget.Options.HideGreenDot;
            foreach (var (item, tile) in _widgetContainers.Add().ShowItems(category, shown, options, HandleOnItemSelected, ItemWidget.Options.ShowDarkOverlay | ItemWidget.Options.ShowGrey)) _itemWidgetsMap[item] = tile;
        }
        _noItemsText.SceneObject.SetActive(_itemWidgetsMap.Count == 0);
        _scroll.SceneObject.SetActive(_itemWidgetsMap.Count > 0);
        // The note names both the item and the amount, so it needs both.
        _sideNoteText.SceneObject.SetActive(_forItem != null && _dustNeeded != null);
        // The lower part is also shown without any items when it tells how much dust is missing.
        _below.SetActive(_itemWidgetsMap.Count > 0 || _sideNoteText.SceneObject.ActiveSelf);
        _chosen.SetActive(_itemWidgetsMap.Count > 0);
        _burnButton.SceneObject.SetActive(_itemWidgetsMap.Count > 0);
        if (_forItem != null && _dustNeeded is { } needed)
            _sideNoteText.Say(KalnLocalization.Ui.ItemUpgradePopup_Burning_Salvage_Note, needed, _forItem.ConfigId);
    }

    /// <summary>Sets the height of the list. Has to be called when the popup has its final width.</summary>
    public void Fit() => _scroll.FitHeight(PageLayout.IsWide ? WideListHeight : ListHeight);

    /// <summary>
    /// The sums in the popup come from this panel, so they go back to 0 with it. The selection
    /// itself stays until the next Show.
    /// </summary>
    public void Hide()
    {
        SceneObject.SetActive(false);
        _popup.ShowActionAmounts(0, 0);
    }

    /// <summary>Selects a whole stack, or nothing of it. For equipped items only a message is shown.</summary>
    private void HandleOnItemSelected(ItemWidget widget, IItemModel? item, ItemWidget.Options options)
    {
        if (item == null) return;
        if (_lastHighlighted != null && _itemWidgetsMap.TryGetValue(_lastHighlighted, out var before)) before.ShowHighlighted(false);
        _lastHighlighted = item;
        // This follows the removal of the old highlight, since both can concern the same tile.
        widget.ShowHighlighted(true);
        // Only an ItemInventoryId can enter the selection. An item with another kind of id is
        // highlighted but gets no check mark.
        if (item.ItemId is ItemInventoryId id)
        {
            // Remove tells whether the stack was selected. If it was, it is now out; if not, the
            // whole amount goes in, and the slider can lower it afterwards.
            if (!_selected.Remove(id)) _selected[id] = item.Amount;
            widget.ShowCheckmark(_selected.ContainsKey(id));
        }
        ShowHighlighted();
        UpdateBurningResourceUi(animate: item.ItemId is ItemInventoryId);
    }

    private void HandleOnSliderChanged()
    {
        // The slider never takes a stack out of the selection, as at least 1 remains. The upper
        // limit matters for a single item, where the slider goes to 2 but only 1 can be burnt.
        if (_lastHighlighted?.ItemId is ItemInventoryId id && _selected.ContainsKey(id)) _selected[id] = Math.Clamp((int)_slider.Value, 1, _lastHighlighted.Amount);
        ShowSliderAmount();
        UpdateBurningResourceUi(animate: true);
    }

    private void HandleOnSelectAllCommonButtonPressed()
    {
        // This only adds to the selection: stacks of other rarities stay selected, and a common
        // stack that was lowered with the slider is set to its full amount again.
        foreach (var (item, widget) in _itemWidgetsMap)
        {
            if (item.Rarity() != ItemRarity.Common || item.ItemId is not ItemInventoryId id) continue;
            _selected[id] = item.Amount;
            widget.ShowCheckmark(true);
        }
        ShowHighlighted();
        UpdateBurningResourceUi(animate: true);
    }

    private void OnBurnButtonPressed()
    {
        if (_selected.Count > 0) _menus.viewCommandExecutor.BurnItemsWithConfirmation(new(_selected), _source, null, _popup.HandleOnItemsDusted, _popup.DustAfterBurning);
        else _menus.FlyoutManager.ShowGenericMessage("UI/ItemBurning_ChooseFirst", _burnButton.SceneObject);
    }

    /// <summary>Shows the last tapped item, and how many of it are selected.</summary>
    private void ShowHighlighted()
    {
        // No item was tapped, so that the selection can only come from the button for all common items.
        _highlightedName.Say(_lastHighlighted is { } item ? KalnLocalization.Items.ItemNameTerm(item.ConfigId) : _selected.Count > 0 ? "UI/ItemBurning_AllCommonChosen" : "UI/ItemBurning_ChooseFirst");
        _highlightedRarity.Say(_lastHighlighted is { } shown ? KalnLocalization.Items.NewColouredRarityNameTerm(shown.Rarity()) : "");
        var isChosen = _lastHighlighted?.ItemId is ItemInventoryId id && _selected.ContainsKey(id);
        if (_lastHighlighted != null) _highlightedText.Say(KalnLocalization.Ui.ItemUpgradePopup_Burning_Salvage_Amount, _lastHighlighted.DustGainedWhenBurned());
        else _highlightedText.Say("");
        var wearer = _lastHighlighted?.ItemId is { } worn ? Player.UnitProgression.GetUnitWithItemEquipped(worn) : null;
        _wearer.SceneObject.SetActive(wearer != null);
        if (wearer != null) _wearer.Say("UI/Item_WornBy", ("NAME", KalnLocalization.Units.UnitShortNameTerm(wearer.Id)));
        WidgetPool.ReturnAllTrackedInstances(this);
        foreach (var (stat, value) in _lastHighlighted?.StatsAsDictionary() ?? []) _stats.Add().ShowStat(stat, value, ComparableStatWidget.IsSeparateChance(stat));
        _amountRow.SetActive(isChosen);
        // Past this point the highlighted item has an ItemInventoryId and an entry in _selected,
        // on which the cast and the lookup below rest.
        if (!isChosen) return;
        (_slider.Whole, _slider.Min, _slider.Max) = (true, 1, Math.Max(2, _lastHighlighted!.Amount));
        // For a single item there is nothing to choose.
        _slider.Interactable = _lastHighlighted.Amount > 1;
        // Set silently, so that HandleOnSliderChanged doesn't run in the middle of this update. A
        // single item has the range 1 to 2 and gets the value 2, which draws the slider as full.
        _slider.SetSilently(_slider.Interactable ? _selected[(ItemInventoryId)_lastHighlighted.ItemId!] : _slider.Max);
        ShowSliderAmount();
    }

    /// <summary>
    /// The smaller value hides the raised maximum of a single item: the slider stands at 2, the
    /// amount is 1, and 1 of 1 is written.
    /// </summary>
    private void ShowSliderAmount() => _sliderAmount.Text = Numbers.Write(Math.Min((int)_slider.Value, _lastHighlighted?.Amount ?? 0), _lastHighlighted?.Amount ?? 0);

    /// <summary>
    /// The button, the bar and the popup show the sum of all selected stacks, while _gain shows
    /// only the part of the highlighted one. The bar moves only after input by the player; Show and
    /// ShowAgain set it at once.
    /// </summary>
    private void UpdateBurningResourceUi(bool animate = false)
    {
        var items = Player.itemProgression;
        var (dust, gold) = (_selected.Sum(it => items.DustGainedWhenDusting(it.Key, it.Value)), _selected.Sum(it => items.GoldGainedWhenDusting(it.Key, it.Value)));
        // Zero when nothing is highlighted, or when the highlighted item isn't selected.
        var highlighted = _lastHighlighted?.ItemId is ItemInventoryId id && _selected.TryGetValue(id, out var amount) ? items.DustGainedWhenDusting(id, amount) : 0;
        _gain.Text = KalnLocalization.Ui.ItemUpgradePopup_Burning_ResourceGain(highlighted);
        _burnButton.Show(Cost.Of(ResourceType.dust, dust), Cost.Of(ResourceType.gold, gold));
        _burnButton.ShowReady(_selected.Count > 0);
        _dustBar.SceneObject.SetActive(_dustNeeded != null);
        if (_dustNeeded is { } needed)
        {
            _dustBar.Init(needed);
            // Has to be read before the animation moves the bar, since the callback runs at its
            // end. If 100 are needed and the bar goes from 80 to 120, this is false and the
            // callback adds no sound to that of the bar itself.
            var wasFull = _dustBar.CurrentProgress >= needed;
            if (animate) _dustBar.AnimateToValue(dust, () =>
            {
                if (dust < needed) SoundPlayer.Instance?.OnMeterFinishedFilling();
                // The bar has a sound only when it becomes full, so that this one is for a bar that was full before.
                else if (wasFull) SoundPlayer.Instance?.OnMeterFilledUp();
            });
            else _dustBar.ImmediatelySetValue(dust);
            // While nothing is selected the bar tells how much dust is needed.
            if (dust == 0) _dustBar.Text.Say(KalnLocalization.Ui.ItemUpgradePopup_Burning_Bar_Needed, needed);
            else _dustBar.Text.Say(Numbers.Write(dust, needed));
        }
        // This also runs with an empty selection, so that deselecting the last stack brings the
        // popup back to 0.
        _popup.ShowActionAmounts(dust, gold);
    }

    protected override void Build(ColumnLayout columns)
    {
        var all = Stack(columns, 16);
        _noItemsText = Text("UI/ItemBurning_Nothing", "body.center", all).In("muted+30");
        var list = Scroll(all, spacing: 22);
        // Scroll returns the stack with the contents; the ScrollRect sits on its parent.
        _scroll = list.Transform.Parent!.Get<ScrollRect>()!;
        _widgetContainers = new(_popup, list);
        var below = Stack(columns, 18);
        _below = below.SceneObject;
        _sideNoteText = Text("", "body", below);
        _dustBar = Progress(Row(below), "bar.fill", 44);
        _dustBar.LightsUpWhenFull = _dustBar.IsHeard = true;
        var chosen = Row(below, 16, "line");
        _chosen = chosen.SceneObject;
        // The item is looked up at the moment of the tap, so the tooltip follows the highlight
        // without being set again.
        var words = Stack(chosen, 2).Grow().Tell(() =>
        {
            if (_lastHighlighted != null) _menus.TooltipManager?.ShowItemInfo(_highlightedName.SceneObject, ArrowPosition.Down, _lastHighlighted);
        });
        _highlightedRarity = Text("", "caption", words);
        _highlightedName = Text("", "heading", words);
        _highlightedText = Text("", "caption", words).In("muted+30");
        _wearer = Text("", "caption", words).In("muted+30");
        _stats = new(this, words);
        Act("UI/ItemBurning_AllCommon", "button", chosen, HandleOnSelectAllCommonButtonPressed);
        var amount = Row(below, 20);
        _amountRow = amount.SceneObject;
        _slider = Shape.New<Slider>("Amount", "bar", amount).Grow();
        _sliderAmount = Text("", "number", amount);
        Sign(RewardWidget.SignOf(ResourceType.dust), amount, 38);
        _gain = Text("", "number", amount);
        _slider.Changed.Add(_ => HandleOnSliderChanged());
        // Uses the same condition as OnBurnButtonPressed, so the explanation and the refusal
        // agree.
        _burnButton = CostButton.Create(KalnLocalization.Ui.ItemEquipmentPopup_BurnPanel_Title, "button.primary", below, OnBurnButtonPressed).TellWhyNot(() => _selected.Count > 0 ? null : "UI/ItemBurning_ChooseFirst");
    }
}
