/*
 * Draws a pooled section with an icon, a headline, an optional text and one grid for its tiles.
 * Show returns the tiles of the last use and sets the head, so it has to run before tiles are
 * added. ShowItems calls it itself, while for AddResource, AddUpgrade and AddXpBook the caller
 * does so first. The four widget lists fill the same grid with tiles of the same size.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A titled section of things of one kind.</summary>
public sealed class InventoryWidgetContainer : PoolableWidget
{
    public const float TileSize = 142;
    private const float Between = 14;

    private Image _icon = null!;
    private Localize _headline = null!;
    private TextLabel _emptyDescription = null!;
    private WidgetList<ItemWidget> _items = null!;
    private WidgetList<ResourceWidget> _resources = null!;
    private WidgetList<UpgradeWidget> _upgrades = null!;
    private WidgetList<XpBookWidget> _books = null!;

    /// <param name="emptyDescription">The term that is shown when the section is empty; empty for sections that are hidden then.</param>
    public void Show(Sprite? icon, Action<Localize> headline, string emptyDescription = "")
    {
        // The section may still hold tiles from its last use. Without this call they would stay in
        // the grid beside the new ones.
        WidgetPool.ReturnAllTrackedInstances(this);
        _icon.SceneObject.SetActive(icon != null);
        _icon.Sprite = icon;
        headline(_headline);
        // This depends on the argument alone; nobody looks into the grid here, as tiles are added
        // only later.
        _emptyDescription.SceneObject.SetActive(emptyDescription != "");
        _emptyDescription.Say(emptyDescription);
    }

    /// <summary>Shows the items, the best ones first.</summary>
    /// <param name="wornOptions">Further options for equipped items, which come last when there are any.</param>
    /// <returns>The widget of each item.</returns>
    public Dictionary<IItemModel, ItemWidget> ShowItems(
        ItemType itemType, List<IItemModel> items, ItemWidget.Options options, Action<ItemWidget, IItemModel?, ItemWidget.Options> itemOnTappedCallback, ItemWidget.Options wornOptions = ItemWidget.Options.None)
    {
        Show(KalnVisuals.ItemSlotSprite(itemType), headline => KalnLocalization.Ui.Inventory_Item_Slot(headline, itemType));
        // Sorts the caller's own list in place, so its order has changed after the call.
        items.Sort(wornOptions == ItemWidget.Options.None ? Player.itemProgression.SortWithStacksFirst : Player.itemProgression.SortWithEquippedSortedLast);
        var worn = Player.UnitProgression.GetAllItemsEquippedByUnits();
        Dictionary<IItemModel, ItemWidget> result = [];
        foreach (var item in items)
        {
            // If the list held the same item twice, the later tile would replace the earlier one
            // in the result, though both would be in the grid.
            var tile = result[item] = _items.Add().Init(itemOnTappedCallback);
            tile.SceneObject.Name = $"Item_{item.ConfigId.GetStringValue()}_{item.Level()}";
            // An item without an id doesn't match the pattern and so counts as not worn.
            var isWorn = item.ItemId is { } id && worn.Contains(id);
            tile.Show(item, options: options | ItemWidget.Options.ForceShowAmount | (isWorn ? wornOptions : ItemWidget.Options.None), isEquipped: isWorn);
        }
        return result;
    }

    public ResourceWidget AddResource() => _resources.Add();
    public UpgradeWidget AddUpgrade() => _upgrades.Add();
    public XpBookWidget AddXpBook() => _books.Add();

    protected override void Build()
    {
        var stack = this.AsStack(10);
        var head = Row(stack, 12);
        _icon = Sign("box", "muted+20", head, 44);
        _headline = Text("", "heading", head).SceneObject.Add<Localize>();
        _emptyDescription = Text("", "body", stack).In("muted+20");
        var grid = Grid(stack, TileSize, Between);
        (_items, _resources) = (new(this, grid, TileSize, TileSize), new(this, grid, TileSize, TileSize));
        (_upgrades, _books) = (new(this, grid, TileSize, TileSize), new(this, grid, TileSize, TileSize));
    }
}
