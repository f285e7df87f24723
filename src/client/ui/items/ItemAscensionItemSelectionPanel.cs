/*
 * Shows a popup in which an item is picked for one of three places. Show lays out the items for a
 * place, HandleOnItemClicked makes the tapped one the selection, and HandleOnItemSelected passes
 * place and item to the callback from Init, without which a choice has no effect. Worn items can
 * be tapped and looked at, but WhyNot stops them at the last step. Clear resets the shared state
 * both before a showing and after the popup has hidden.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ItemAscensionItemSelectionPanel> itemAscensionSelection => field ??= Create<ItemAscensionItemSelectionPanel>();
}

/// <summary>Lets the player choose an item as material for an ascension, which needs three. Equipped items are shown, but can't be chosen.</summary>
public sealed class ItemAscensionItemSelectionPanel : PanelPopup
{
    private const int Slots = 3;
    private const float TileSize = 142;

    private readonly Dictionary<IItemModel, ItemWidget> _itemWidgets = [];
    private readonly List<Image> _slots = [];
    private Action<int, IItemModel>? _onItemSelected;
    private IItemModel? _selectedItemModel;
    private Localize _chooseText = null!;
    private SceneObject _itemCell = null!;
    private ItemHead _head = null!;
    private Button _choose = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<ItemWidget> _items = null!;

    /// <summary>The index of the place for which an item is chosen; null while the popup is closed.</summary>
    public int? ItemIndex { get; private set; }

    /// <param name="onItemSelected">Called with the place and the item.</param>
    public void Init(Action<int, IItemModel> onItemSelected) => _onItemSelected = onItemSelected;

    /// <param name="itemIndex">The index of the place, from 0. The first one needs a second copy of the item, the others any item of its kind.</param>
    public void Show(int itemIndex, List<IItemModel> selectableItems)
    {
        // Show may come while an earlier selection is still there. As this runs before the range
        // check, an index of 3 throws and leaves an emptied popup whose ItemIndex is null.
        Clear();
        if (itemIndex is < 0 or >= Slots) throw new ArgumentOutOfRangeException(nameof(itemIndex), itemIndex, "Only slots 0-2 configured");
        ItemIndex = itemIndex;
        foreach (var (i, slot) in _slots.Index()) slot.Color = Theme.Color(i == itemIndex ? "gold" : "muted/50");
        KalnLocalization.Ui.ItemUpgradePopup_Ascension_materials_text(_chooseText, itemIndex, selectableItems.Count == 0);
        _scroll.SceneObject.SetActive(selectableItems.Count > 0);
        // False sorts before true and OrderBy is stable, so worn items go to the end and the
        // others keep the caller's order.
        foreach (var item in selectableItems.OrderBy(IsWorn))
        {
            var tile = _itemWidgets[item] = _items.Add().Init(HandleOnItemClicked);
            tile.Show(item, options: ItemWidget.Options.HideGreenDot | (IsWorn(item) ? ItemWidget.Options.ShowDarkOverlay : ItemWidget.Options.None), isEquipped: IsWorn(item));
        }
        AnimateShow();
    }

    public void HandleOnItemClicked(ItemWidget widget, IItemModel? item, ItemWidget.Options options)
    {
        if (item == null) return;
        _chooseText.SceneObject.SetActive(false);
        _itemCell.SetActive(true);
        _head.Show(item);
        // This changes only the look. The refusal itself comes from WhyNot when the button is
        // tapped.
        _choose.Style(IsWorn(item) ? "button.off" : "button.green");
        // The old highlight is removed before the new one is set, so that a second tap on the
        // selected tile leaves it highlighted.
        if (_selectedItemModel != null && _itemWidgets.TryGetValue(_selectedItemModel, out var before)) before.ShowHighlighted(false);
        if (_itemWidgets.TryGetValue(item, out var chosen)) chosen.ShowHighlighted(true);
        _selectedItemModel = item;
    }

    public void HandleOnItemSelected()
    {
        // WhyNot is null for a free item, but also when nothing is selected, so the other branch
        // has to check the selection and the place itself.
        if (WhyNot() is { } reason) FlyoutManager.ShowGenericMessage(reason, _choose.SceneObject);
        else if (_selectedItemModel is { } item && ItemIndex is { } index) _onItemSelected?.Invoke(index, item);
    }

    /// <summary>
    /// The popup is cleared only when it has finished hiding, so that its contents don't vanish
    /// during the animation.
    /// </summary>
    protected override void OnFinishedHiding()
    {
        Clear();
        base.OnFinishedHiding();
    }

    protected override void Build()
    {
        var slots = Row(Body, 16);
        slots.ChildAlignment = Align.MiddleCenter;
        for (var i = 0; i < Slots; i++) _slots.Add(Sign("armor", "muted", slots, 56));
        _chooseText = Text("", "heading.center", Body).SceneObject.Add<Localize>();
        var cell = Stack(Body, 16, "line");
        _itemCell = cell.SceneObject;
        _head = ItemHead.Create(cell, this, Menus);
        _choose = Act("UI/Drafting_Choose", "button.green", cell, HandleOnItemSelected).TellWhyNot(WhyNot);
        var grid = Scroll(Body, TileSize, 14);
        // The marks reach out of the tiles.
        grid.Padding = new(8, 8, 10, 8);
        _scroll = grid.GetInParents<ScrollRect>(true)!;
        _items = new(this, grid, TileSize, TileSize);
    }

    /// <summary>
    /// Goes back to the state before the first tap, with the prompt in place of the item cell. The
    /// map is emptied together with the return of the tiles, since a returned tile may be used for
    /// another item.
    /// </summary>
    private void Clear()
    {
        (ItemIndex, _selectedItemModel) = (null, null);
        _itemWidgets.Clear();
        _scroll.ScrollToTop();
        _itemCell.SetActive(false);
        _chooseText.SceneObject.SetActive(true);
        ReturnAllTrackedInstancesToPool();
    }

    private bool IsWorn(IItemModel item) => GetWearer(item) != null;
    /// <summary>
    /// Gives null for no item, for an item without an id and for one that no hero wears, so IsWorn
    /// is false in all three cases.
    /// </summary>
    private IUnitModel? GetWearer(IItemModel? item) => item?.ItemId is { } id ? Menus.Player.UnitProgression.GetUnitWithItemEquipped(id) : null;
    private Action<Localize>? WhyNot() => GetWearer(_selectedItemModel) is { } wearer ? text => KalnLocalization.Tooltips.ItemEquipment_AlreadyEquippedByOtherUnit(text, wearer.Id) : null;
}
