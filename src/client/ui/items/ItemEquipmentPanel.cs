/*
 * Shows what a hero wears in one slot beside the items that could replace it, and lets the player
 * equip, take off or forge. Show stores the slot, the hero and two callbacks, and ShowWithLastUnit
 * builds everything from these, so it can also serve as a refresh. A tap on a cell or on the
 * button for taking off goes to a callback, which does the change, and then the popup is
 * refreshed. When the slot is empty and nothing fits, FindItemToSeek picks an item whose places
 * are shown instead of a list.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The item that a hero wears in a slot, and the others that could be worn there.</summary>
internal sealed class ItemEquipmentPanel : AItemPanel
{
    /// <param name="EquipmentStatus">Whether the hero can equip the item.</param>
    private readonly record struct ShowItemInfo(IItemModel Item, ItemEquipmentStatus EquipmentStatus);

    private const float SilhouetteSize = 190, ListHeight = 760, WideListHeight = 780;
    private const int MostPlaces = 3;

    private ItemHead _equipped = null!;
    private SceneObject _equippedState = null!, _emptyState = null!, _noEquippableItems = null!;
    private Image _itemSlotSprite = null!;
    private TextLabel _emptyStateText = null!, _equipOrReplaceItemText = null!, _noItemsAvailableText = null!;
    private Button _unequipButton = null!;
    private CostButton _forgeButton = null!;
    private ImprovementWidget _forgeImprovement = null!;
    private ScrollRect _list = null!;
    private WhereToFindScreen _places = null!;
    private WidgetList<ItemEquipmentPopupSelectableCell> _cells = null!;
    private Func<ItemSlot, IItemModel, IItemModel?>? _onEquipItem;
    private Action<ItemSlot, IItemModel>? _onUnequipItem;
    private ItemSlot _itemSlot;
    private IUnitModel _currentUnit = null!;
    /// <summary>
    /// Read anew at each filling. The handlers and the sorting work with this value, so it has to
    /// be set before GetEquippableItems runs.
    /// </summary>
    private IItemModel? _equippedItem;

    /// <summary>When an item was last equipped or taken off. The list changes by that, so that the second of two quick taps would equip another item, mostly the previous one.</summary>
    private Appearance? _changed;

    /// <param name="onEquipItem">Equips the item and returns it as it is worn now; null when nothing has changed.</param>
    public void Show(ItemSlot slot, IUnitModel currentUnit, Func<ItemSlot, IItemModel, IItemModel?> onEquipItem, Action<ItemSlot, IItemModel> onUnequipItem)
    {
        (_itemSlot, _currentUnit, _onEquipItem, _onUnequipItem) = (slot, currentUnit, onEquipItem, onUnequipItem);
        ShowWithLastUnit();
        // Only a new Show goes to the top. A refresh after equipping leaves the scroll position
        // alone.
        _list.ScrollToTop();
    }

    /// <summary>
    /// Needs an earlier Show, which sets the hero and the slot. Cells are only added here; the
    /// earlier ones are tracked under the popup and have to be returned before.
    /// </summary>
    public void ShowWithLastUnit()
    {
        SceneObject.SetActive(true);
        var category = _currentUnit.GetEligibleItemCategory(_itemSlot);
        var categoryName = KalnLocalization.Ui.ItemSlotNameTerm(category);
        _popup.SetTopBar(title => KalnLocalization.Ui.ItemEquipmentPopup_EquipmentPanel_Title(title, category));
        // The hero's item only supplies the id; the model that is shown and compared comes from
        // the item progression.
        _equippedItem = _currentUnit.GetItem(_itemSlot) is { } worn ? Player.itemProgression.GetItem(worn.ItemId) : null;
        var items = GetEquippableItems();
        ShowEquippedItem(_equippedItem, category);
        _noEquippableItems.SetActive(items.Count == 0);
        _list.SceneObject.SetActive(items.Count > 0);
        _equipOrReplaceItemText.SceneObject.SetActive(items.Count > 0);
        _equipOrReplaceItemText.Say(_equippedItem == null ? "UI/ItemEquipmentPopup_EquippableItems_EquipItem_Text" : "UI/ItemEquipmentPopup_EquippableItems_ReplaceItem_Text", ("CATEGORY", categoryName));
        _noItemsAvailableText.Say(
            _equippedItem == null ? "UI/ItemEquipmentPopup_NoEquippableItems_NoAvailable_Text" : "UI/ItemEquipmentPopup_NoOtherItems", ("CATEGORY", categoryName));
        // The places lie inside _noEquippableItems, so they can be seen only when the slot is
        // empty and the list is empty too.
        _places.SceneObject.SetActive(_equippedItem == null);
        // The search goes through the configured items of several rarities, so it runs only when
        // its result will be seen.
        if (items.Count == 0 && _equippedItem == null) _places.ShowForItem(_currentUnit, FindItemToSeek(), _popup.ImmediatelyHide, MostPlaces);
        // The main button is the next sensible step: equipping a better item, or else improving the present one.
        var hasBetter = Player.UnitProgression.HasBetterItemAvailable(_currentUnit.Id, _itemSlot);
        _forgeButton.Look(!Player.FeatureUnlocker.HasUnlockedForge() ? "button.off" : hasBetter ? "button" : "button.primary");
        // Only the first cell can get the flag for a better item, because the sorting puts an item
        // that is better and can be equipped at the front.
        foreach (var (i, info) in items.Index()) _cells.Add().Show(_currentUnit, info.Item, _equippedItem, info.EquipmentStatus, hasBetter && i == 0, HandleOnEquipItemTapped);
    }

    /// <summary>Sets the height of the list. Has to be called when the popup has its final width.</summary>
    public void Fit() => _list.FitHeight(PageLayout.IsWide ? WideListHeight : ListHeight);

    public void Hide() => SceneObject.SetActive(false);

    /// <summary>
    /// Sorts the items: first those that the hero can equip, then those that lack something, then those of other heroes. Within each group items that are better than the present one come first, and among equal ones those that lower no statistic.
    /// </summary>
    private List<ShowItemInfo> GetEquippableItems()
    {
        List<ShowItemInfo> items = [.. Player.UnitProgression.GetEquippableItemsOfUnitForSlot(_currentUnit.Id, _itemSlot).Select(it => new ShowItemInfo(it.Key, it.Value))];
        // Each key decides only between items that are equal in the keys before it. True comes
        // first for the better items because of the descending order, while the last key is
        // ascending and puts items that take nothing away first.
        return
        [
            .. items.OrderBy(it => Rank(it.EquipmentStatus)).ThenByDescending(it => Player.UnitProgression.IsBetterThanEquippedItem(_currentUnit.Id, it.Item))
                .ThenBy(it => it.Item, Comparer<IItemModel>.Create((a, b) => a.CompareWith(b))).ThenBy(it => TakesAway(it.Item.StatsAsDictionary())),
        ];

        // A statistic that the other item lacks counts as 0: if the worn item has 10 of it, then
        // 10 > 0 and the item takes something away. With an empty slot the result is false for
        // every item.
        bool TakesAway(Dictionary<ItemStat, int> stats) => _equippedItem?.StatsAsDictionary().Any(worn => worn.Value > stats.GetValueOrDefault(worn.Key)) == true;

        // Gives 0 to items that can be equipped, 1 to a status that IsItemMissing accepts, 2 to
        // other obstacles and 3 to items of other heroes.
        static int Rank(ItemEquipmentStatus status) => status switch
        {
            ItemEquipmentStatus.Unequipped_canBeEquipped => 0, ItemEquipmentStatus.AlreadyEquippedByOtherUnit => 3, _ => status.IsItemMissing() ? 1 : 2,
        };
    }

    /// <summary>The best item that the hero could equip and that can be found somewhere now.</summary>
    private ItemConfigId FindItemToSeek()
    {
        List<WhereToFindData> places = [];
        ItemConfigId? sought = null;
        var (faction, category) = (_currentUnit.GetProperties().FactionId ?? "", _currentUnit.GetEligibleItemCategory(_itemSlot));
        // Starts at the hero's own rarity and goes down to Common, so that the first hit is the
        // best one. The cast by number needs both enums to count their steps alike. A hero without
        // a rarity is treated as Common, which gives a single round.
        for (var rarity = (ItemRarity)(int)(_currentUnit.GetRarity() ?? UnitRarity.Common); rarity >= ItemRarity.Common; rarity--)
        {
            foreach (var item in Player.itemProgression.GetAllItemModelsEquippableFromConfig(faction, category, rarity, null))
            {
                // Overwritten in each round, so that a search without a hit still returns an item,
                // namely the last one looked at.
                sought = item.ConfigId;
                // The list keeps growing from item to item. The earlier entries are all locked, or
                // the method would have returned already, so an unlocked place belongs to the
                // present item.
                Player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, item.ConfigId.GetStringValue()!, null, _currentUnit);
                if (places.Exists(place => place.IsUnlocked(Player.FeatureUnlocker))) return item.ConfigId;
            }
        }
        // The default value is returned only if no rarity in the range has a fitting item.
        return sought ?? default;
    }

    private void ShowEquippedItem(IItemModel? item, ItemType category)
    {
        _equippedState.SetActive(item != null);
        _emptyState.SetActive(item == null);
        _unequipButton.SceneObject.SetActive(item != null && Player.FeatureUnlocker.CanUnequipItems());
        if (item == null)
        {
            _itemSlotSprite.Sprite = KalnVisuals.ItemSlotSprite(category);
            _emptyStateText.Say(() => KalnLocalization.Ui.ItemEquipmentPopup_EmptyState_Text(KalnLocalization.Ui.ItemSlotName(category) ?? "") ?? "");
            return;
        }
        _equipped.Show(item, showsWearer: false);
        // The function holds this one item, so it is set again at each filling. While the forge is
        // locked there is none, and no improvement is looked for.
        _forgeImprovement.OnUpdateGreenDot = !Player.FeatureUnlocker.HasUnlockedForge() ? null : () => Player.ImprovementCalculator.GetForEquippedItem(item);
        // Takes away the mark of the previous item before the state is worked out for this one.
        _forgeImprovement.Hide();
        _forgeImprovement.UpdateState();
    }

    private void HandleOnEquipItemTapped(ItemEquipmentPopupSelectableCell cell, ItemEquipmentStatus status)
    {
        // Before the first change the field is null, so the pattern doesn't match and the tap goes
        // through.
        if (_changed is { IsRead: false }) return;
        if (status != ItemEquipmentStatus.Unequipped_canBeEquipped)
        {
            // The cell tells why its item can't be equipped, and the callback isn't called.
            cell.DisplayTooltip();
            return;
        }
        // Null means that nothing has changed. There is then no sound and no refresh, and since
        // _changed isn't renewed, the next tap isn't held back.
        if (_onEquipItem?.Invoke(_itemSlot, cell.Item) == null) return;
        _changed = Appearance.Now;
        SoundPlayer.Instance?.OnUnitItemEquip();
        _popup.Refresh();
        // Comes after the refresh, so that the head already shows the new item when it celebrates.
        _equipped.Celebrate();
    }

    private void HandleOnUnequipItemTapped()
    {
        // Once the refresh has shown the empty slot, a further tap that still arrives here does
        // nothing.
        if (_equippedItem == null) return;
        _onUnequipItem?.Invoke(_itemSlot, _equippedItem);
        _changed = Appearance.Now;
        _popup.Refresh();
    }

    /// <summary>
    /// The button lies in _equippedState, which is active only while an item is worn, so
    /// _equippedItem isn't null here.
    /// </summary>
    private void HandleOnUpgradeItemTapped()
    {
        if (KalnLocalization.Ui.WhyNoForge(Player.FeatureUnlocker) is { } reason) _menus.FlyoutManager.ShowGenericMessage(reason, _forgeButton.SceneObject);
        else _popup.HandleOnUpgradeItemTapped(_equippedItem!);
    }

    protected override void Build(ColumnLayout columns)
    {
        var worn = Stack(columns, 20);
        var equipped = Stack(worn, 20);
        _equippedState = equipped.SceneObject;
        _equipped = ItemHead.Create(equipped, _popup, _menus).Explain(TermOf(KalnLocalization.Tooltips.ItemEquipment_EquippedSlot));
        var buttons = Row(equipped, 16);
        _unequipButton = Act("UI/Item_TakeOff", "button", buttons, HandleOnUnequipItemTapped);
        // The reason comes from the same WhyNoForge that the tap handler asks, so the explanation
        // and the refusal can't differ.
        _forgeButton = CostButton.Create("UI/Item_Forge", "button.primary", buttons, HandleOnUpgradeItemTapped, height: 112).Grow().TellWhyNot(() => KalnLocalization.Ui.WhyNoForge(Player.FeatureUnlocker));
        _forgeButton.Show();
        _forgeImprovement = ImprovementWidget.SetUp(_forgeButton, null, showNumber: false);
        var empty = Stack(worn, 14);
        (empty.ChildAlignment, _emptyState) = (Align.UpperCenter, empty.SceneObject);
        var place = Row(empty);
        place.ChildAlignment = Align.MiddleCenter;
        var slot = Shape.New<Image>("Slot", "slot", place).Size(SilhouetteSize, SilhouetteSize);
        slot.Explain(TermOf(KalnLocalization.Tooltips.ItemEquipment_EmptySlot));
        _itemSlotSprite = Sign("ring", "muted/60", slot, Align.MiddleCenter, 0, 0, SilhouetteSize * 0.62f);
        _emptyStateText = Text("", "body.center", empty);

        var others = Stack(columns, 12);
        _equipOrReplaceItemText = Text("", "heading", others);
        var list = Scroll(others);
        _list = list.Transform.Parent!.Get<ScrollRect>()!;
        // Tracked under the popup rather than the panel, so that it is the popup that returns the
        // cells before a new filling.
        _cells = new(_popup, list);
        var none = Stack(others, 16);
        _noEquippableItems = none.SceneObject;
        _noItemsAvailableText = Text("", "body.center", none).In("muted+30");
        _places = WhereToFindScreen.Create(_popup, _menus, none);
    }
}
