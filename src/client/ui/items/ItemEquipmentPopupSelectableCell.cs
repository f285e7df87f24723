/*
 * Fills one row of the list in which a hero's item is chosen: the tile, the statistics against the
 * worn item and a button. Build creates the lasting views, and Show fills them, again and again if
 * the cell is reused. Show also stores the item, status and callback that a later tap or tooltip
 * reads, so it must come first. The cell equips nothing itself but hands itself and the status to
 * the callback.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An item that can be equipped, compared with the present one.</summary>
public sealed class ItemEquipmentPopupSelectableCell : PoolableWidget
{
    private const float TileSize = 136, ButtonWidth = 152, ButtonHeight = 92;

    private WidgetList<ItemWidget> _tile = null!;
    private WidgetList<ComparableStatWidget> _stats = null!;
    private Localize _name = null!, _rarity = null!, _reason = null!;
    private TextLabel _id = null!;
    private SceneObject _lock = null!;
    private Button _equipButton = null!;
    private ImprovementWidget _improvementWidget = null!;
    private Action<ItemEquipmentPopupSelectableCell, ItemEquipmentStatus>? _handleOnEquipTapped;
    private ItemEquipmentStatus _status;

    public IItemModel Item { get; private set; } = null!;

    /// <param name="unit">The hero who would wear the item.</param>
    /// <param name="worn">The present item, for the comparison; null in an empty slot.</param>
    /// <param name="isBest">Whether the item is the best choice.</param>
    public void Show(IUnitModel unit, IItemModel item, IItemModel? worn, ItemEquipmentStatus status, bool isBest, Action<ItemEquipmentPopupSelectableCell, ItemEquipmentStatus> handleOnEquipTapped)
    {
        // Returns the tile and rows of the last item first, as the Add calls below would otherwise
        // put the new ones beside them.
        WidgetPool.ReturnAllTrackedInstances(this);
        (Item, _status, _handleOnEquipTapped) = (item, status, handleOnEquipTapped);
        SceneObject.Name = $"ItemEquipmentPopupCell_{item.ConfigId.GetStringValue()}";
        // One status alone counts as free, and any other gives the locked look. A null wearer
        // therefore doesn't mean that the item is free.
        var (isFree, wearer) = (status == ItemEquipmentStatus.Unequipped_canBeEquipped, status == ItemEquipmentStatus.AlreadyEquippedByOtherUnit ? GetWearer(item) : null);
        _tile.Add().Init(null).Show(
            item, options: ItemWidget.Options.ForceShowAmount | ItemWidget.Options.HideGreenDot | (wearer == null ? ItemWidget.Options.None : ItemWidget.Options.ShowGrey | ItemWidget.Options.ShowDarkOverlay),
            isEquipped: wearer != null);
        _lock.SetActive(!isFree);
        // The tile was added to the same row after the lock, so the lock moves to the end to be
        // drawn over it.
        _lock.Transform.SiblingIndex = int.MaxValue;
        _name.Show(KalnLocalization.Items.ItemNameTerm(item.ConfigId));
        KalnLocalization.Items.ColouredRarityName(_rarity, item.Rarity());
        _id.SceneObject.SetActive(Menus.Settings.IsCheatModeEnabled());
        _id.Text = item.ConfigId.GetStringValue() ?? "";
        _reason.SceneObject.SetActive(!isFree);
        if (!isFree) ShowReason(_reason);
        var other = worn?.StatsAsDictionary();
        var stats = unit.GetStats();
        var (now, then) = (stats.ToDictionary(), isFree ? GetStatsWith(unit, item, worn) : null);
        foreach (var (stat, value) in item.StatsAsDictionary())
        {
            // A separate chance is tested first and shows the hero's value before and after. In
            // the last case the item is compared with the worn one: if that gives 30 and this one
            // 50, Compare gets 30, or 0 if the worn item lacks the statistic.
            var row = _stats.Add();
            row.ShowStat(stat, value, stats.DamageType, stats.ArmorType, ComparableStatWidget.IsSeparateChance(stat));
            if (then != null && ComparableStatWidget.IsSeparateChance(stat)) row.ShowChance(now[stat], then[stat]);
            // In an empty slot the difference would repeat the item's own value, so that the hero's value before and after is shown.
            else if (then != null && worn == null && now.TryGetValue(stat, out var before) && then.TryGetValue(stat, out var after)) row.ShowChange(before, after);
            else row.Compare(other?.GetValueOrDefault(stat) ?? 0);
        }
        // Replacing also loses what only the worn item gives. If that has A 20 and B 5 and the new
        // one has only A 30, the loop above shows A and this one adds a loss of 5 for B. An empty
        // slot gives no rows here. For a separate chance the loss is the hero's own difference.
        foreach (var (stat, value) in other?.Where(it => !item.StatsAsDictionary().ContainsKey(it.Key)) ?? [])
            _stats.Add().ShowLoss(stat, then != null && ComparableStatWidget.IsSeparateChance(stat) ? now[stat] - then[stat] : value);
        this.Style(!isFree ? "line.off" : isBest ? "line.gold" : "line");
        _equipButton.Style(!isFree ? "button.off" : isBest ? "button.primary" : "button").Size(ButtonWidth, ButtonHeight);
        _equipButton.GetInChildren<TextLabel>(inactive: true)[0].In(!isFree ? "muted" : isBest ? "goldText" : "text")
            .Say(worn == null ? "UI/ItemEquipmentPopup_Equip_Button" : "UI/ItemEquipmentPopup_Replace_Button");
        // The callback captures this unit and item, so a reused cell needs it replaced before
        // UpdateState. A locked item gets none.
        _improvementWidget.OnUpdateGreenDot = !isFree ? null : () => Player.ImprovementCalculator.GetForReplacementItem(unit.Id, item);
        _improvementWidget.Hide();
        _improvementWidget.UpdateState();
    }

    public void DisplayTooltip() => TooltipManager?.ShowTitle(_equipButton.SceneObject, ArrowPosition.Down, ShowReason, useOldText: false);

    protected override void Build()
    {
        var row = this.AsRow(18, "line");
        var place = Row(row);
        _tile = new(this, place, TileSize, TileSize);
        _lock = Sign("lock", "text", place, Align.MiddleCenter, 0, 0, TileSize * 0.42f).SceneObject;
        // Takes the lock out of the row's layout, so that it lies on the tile instead of getting a
        // column beside it.
        _lock.Add<LayoutElement>().Ignore = true;
        var words = Stack(row, 2).Grow();
        _name = Text("", "heading", words).SceneObject.Add<Localize>();
        _rarity = Text("", "caption", words).SceneObject.Add<Localize>();
        _id = Text("", "caption", words).In("muted+20");
        _reason = Text("", "caption", words).In("enemy+45").SceneObject.Add<Localize>();
        _stats = new(this, words);
        _equipButton = Act("UI/ItemEquipmentPopup_Equip_Button", "button", row, HandleOnEquipTapped).Size(ButtonWidth, ButtonHeight);
        _improvementWidget = ImprovementWidget.SetUp(_equipButton, null, showNumber: false, x: 14, y: 30);
    }

    /// <summary>Writes why the hero can't equip the item.</summary>
    private void ShowReason(Localize text)
    {
        // A status without a case, or a wearer that is no longer found, leaves the text as it was.
        switch (_status)
        {
            case ItemEquipmentStatus.Unequipped_cantBeEquipped_progressionLevelTooLow:
                KalnLocalization.Tooltips.ItemEquipment_Locked(text, Item.Rarity());
                break;
            case ItemEquipmentStatus.Unequipped_cantBeEquipped_cantApplyItemBonus_WeaponNeeded: KalnLocalization.Tooltips.ItemEquipment_NeedsWeapon(text); break;
            case ItemEquipmentStatus.Unequipped_cantBeEquipped_cantApplyItemBonus_ShieldNeeded: KalnLocalization.Tooltips.ItemEquipment_NeedsShield(text); break;
            case ItemEquipmentStatus.AlreadyEquippedByOtherUnit when GetWearer(Item) is { } wearer:
                KalnLocalization.Tooltips.ItemEquipment_AlreadyEquippedByOtherUnit(text, wearer.Id);
                break;
        }
    }

    private Dictionary<ItemStat, int> GetStatsWith(IUnitModel unit, IItemModel item, IItemModel? worn)
    {
        var units = Player.UnitProgression;
        var items = units.GetCappedItemModelsOfUnit(unit.Id, (ItemRarity)units.GetRarity(unit.Id));
        // The statistics are calculated from the whole set, not from the item alone. With A, B and
        // C worn and B to be replaced, the index is 1 and the list becomes A, new, C. An empty
        // slot gives -1, and the item is appended.
        var place = worn == null ? -1 : items.FindIndex(it => Equals(it.ItemId, worn.ItemId));
        if (place < 0) items.Add(item);
        else items[place] = item;
        return units.GetStats(unit.Id, units.GetCurrentProgressionIndex(unit.Id), unit.GetRank(), items).ToDictionary();
    }

    private IUnitModel? GetWearer(IItemModel item) => item.ItemId is { } id ? Player?.UnitProgression.GetUnitWithItemEquipped(id) : null;
    private void HandleOnEquipTapped() => _handleOnEquipTapped?.Invoke(this, _status);
}
