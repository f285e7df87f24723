/*
 * Shows single widgets of items, upgrades and shop products on sheets of the gallery. Each scene
 * overrides Show, which places its widgets in the sheet's body and fills them from the test data
 * of BaseTest or from an invented world. The last two scenes also set buttons on the sheet, which
 * change the widgets that are already there.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows an item of each rarity.</summary>
internal sealed class ItemWidgetScene : BaseTest
{
    private const float Size = 180;

    public override string Name => "item_widget_test";

    protected override void Show(GallerySheet sheet)
    {
        var row = At(Row(sheet.Body, 20), Align.UpperCenter, 0, 0, 1000, Size);
        foreach (var rarity in Enum.GetValues<ItemRarity>())
        {
            // The widget is taken before the items are searched, so a rarity without items still
            // takes up a place in the row, with nothing shown in it.
            var widget = _widgetPool.GetInstance(GuiId.Inventory, _widgetPool.GetTemplate<ItemWidget>(Size, Size), row.Transform).Size(Size, Size);
            // The last item of each rarity is shown.
            foreach (var (id, item) in GameConfig.items)
                if (item.rarity == rarity) widget.Show(_itemProgression.GetItem(id)!);
        }
    }
}

/// <summary>Shows how an upgrade displays its amount: that of the player or another one, and that there may be more.</summary>
internal sealed class UpgradeWidgetScene : BaseTest
{
    private const float Size = 150;

    /// <summary>
    /// Amount is what the player owns and Override what is passed for display instead. The second
    /// entry passes 2 while the player has 0; the last passes null, so the 2 owned counts.
    /// </summary>
    private static readonly (int Amount, int? Override, bool IsVariable)[] _amounts = [(0, 1, false), (0, 2, false), (0, 1, true), (0, 1, true), (1, null, false), (2, null, false)];

    public override string Name => "upgrade_widget_test";

    protected override void Show(GallerySheet sheet)
    {
        var (row, upgrade) = (At(Row(sheet.Body, 16), Align.UpperCenter, 0, 0, 1000, Size), SomeRandomUpgradeId());
        foreach (var (amount, shown, isVariable) in _amounts)
        {
            // All widgets share one upgrade, so its amount has to be set before each is shown.
            // After the loop it stays at 2.
            _upgradeAmounts[upgrade] = amount;
            _widgetPool.GetInstance(GuiId.Inventory, _widgetPool.GetTemplate<UpgradeWidget>(Size, Size), row.Transform).Size(Size, Size)
                .Show(_upgradeProgression._GetUpgrade!(upgrade), null, UpgradeWidget.Options.None, shown, isVariable);
        }
    }
}

/// <summary>Shows a slot for an upgrade that can be applied.</summary>
internal sealed class UnitUpgradeWidgetScene : BaseTest
{
    private const float Size = 180;

    public override string Name => "unit_upgrade_widget_test";

    protected override void Show(GallerySheet sheet)
    {
        var (hero, id) = (SomeRandomUnitId(), SomeRandomUpgradeId());
        var (upgrade, model) = (new UnitUpgrade { UpgradeId = id, Improvement = ImprovementType.Available }, GetUpgrade(id).Object);
        // Replies Green(1) whatever it is asked, so the slot does not depend on what the player
        // really owns.
        var canBePutIn = TestDouble.New<TestImprovementCalculator>(it => it._GetUnitUpgradeState = (_, _) => ImprovementState.Green(1));
        var widget = At(UnitUpgradeWidget.Create(sheet.Body, Size), Align.MiddleCenter, 0, 0, Size, Size).Init(canBePutIn.Object, _ => { }, _ => { });
        ShowIt();
        // Putting it in uses a copy marked as applied. The first upgrade stays as it was, so Show
        // it can bring back the earlier state.
        sheet.Controls =
        [
            new DebugButton("Show it", ShowIt), new DebugButton("Put it in", () => widget.ShowAsApplied(hero, upgrade with { Applied = true }, model)), new DebugButton("Hide it", widget.Hide),
        ];

        void ShowIt() => widget.Show(hero, upgrade, model);
    }
}

/// <summary>Shows every kind of product of the shop. A tap buys one of them.</summary>
internal sealed class ShopProductWidgetsScene : BaseTest
{
    private const int Stock = 2, Columns = 3;

    public override string Name => "meta_shop_product_widgets_test";

    protected override void Show(GallerySheet sheet)
    {
        var menus = new MadeUpWorld(new(Content, folder: null), Content).Menus;
        List<ShopProduct> products =
            [.. CreateMerchantProducts(), new RealMoneyShopProduct { displayPrice = "12.99£", icon = Some(Art.ThingArt.Names), localizationKey = "UI/PowerLevelUp_Max_Stamina" }];
        var template = menus.WidgetPool.GetTemplate<ShopProductWidget>(ShopProductWidget.Width, ShopProductWidget.Height);
        List<ShopProductWidget> widgets = [];
        for (var i = 0; i < products.Count; i++)
        {
            var widget = menus.WidgetPool.GetInstance(GuiId.Shop, template, sheet.Body);
            widgets.Add(widget);
            // The columns lie at -1, 0 and 1 around the middle. The minus binds before the
            // division, which cuts toward zero: the fifth product, with i = 4, gets column 0 and
            // row -1, the middle of the second row.
            At(widget, Align.UpperCenter, (i % Columns - 1) * (ShopProductWidget.Width + 12), -i / Columns * (ShopProductWidget.Height + 12), ShopProductWidget.Width, ShopProductWidget.Height);
            widget.Show(products[i], OnTap);
        }
        sheet.Controls =
        [
            new DebugButton("Others", sheet.Again), new DebugButton("New stock", () =>
            {
                foreach (var widget in widgets) SetStock(widget, Stock);
            }),
        ];
    }

    /// <summary>
    /// Each tap takes one away, from 2 to 1 to 0, and the next one fills up to 2 again. A product
    /// without a count fails the pattern and also gets 2.
    /// </summary>
    private static void OnTap(ShopProductWidget widget) => SetStock(widget, (widget.CurrentProduct as MerchantShopProduct)?.purchasesLeft is > 0 and var left ? left - 1 : Stock);

    private static void SetStock(ShopProductWidget widget, int? left)
    {
        // A product for real money has no count to set, so a tap or new stock leaves its widget as
        // it is.
        if (widget.CurrentProduct is not MerchantShopProduct product || left == null) return;
        (product.purchasesLeft, product.maxPurchases) = (left.Value, Stock);
        // The count was changed in the product itself, so the widget is shown again with it, and
        // OnTap is passed along once more.
        widget.Show(product, OnTap);
    }
}
