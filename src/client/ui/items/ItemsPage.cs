/*
 * Puts the item menus into chosen situations for testing, by changing the player's data and then
 * opening the menu in question. States holds the situations by name, and Controls offers settings
 * and buttons that work on MadeUp.Menus. Most situations are built from the small helpers at the
 * end: Give creates an item, Wear equips it, Finish raises it to its last level and Pay hands out
 * resources. Their order matters, as an item has to exist before it is worn or upgraded, and the
 * menu opens on the data as it is then.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Equipping, improving and melting down items, in different situations.</summary>
internal sealed class ItemsPage : MenuPage
{
    /// <summary>
    /// The keys of entries in States. "Full" and "FullBurn" are written there directly.
    /// </summary>
    internal const string Nothing = "Nothing", First = "First", Better = "Better", Forge = "Forge", Ascend = "Ascend", TooRare = "TooRare", Burn = "Burn", Missing = "Missing", Choose = "Choose", Inventory = "Inventory",
        Materials = "Materials", Tokens = "Tokens", Slot = "Slot", FullChoice = "FullChoice";

    /// <summary>The last letters of items' ids, by rarity.</summary>
    private const string Endings = "CUREL";

    /// <summary>
    /// _rarity is the place in Endings of the items on offer and runs from 1, since the item given
    /// up comes from the place before it. _kinds may exceed the number of configured items, as its
    /// readers cap it.
    /// </summary>
    private int _rarity = 1, _missing = 40, _kinds = 1000;

    public override string Name => "items";

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("An item to choose", [.. Enum.GetNames<ItemRarity>().Skip(1)], () => _rarity - 1, to =>
        {
            // The list leaves out the first rarity, so its entry 0 stands for _rarity 1.
            _rarity = to + 1;
            OfferChoice(MadeUp.Menus);
        }),
        new DebugNumber("Scrap that is missing", 0, 500, () => _missing, to => _missing = to),
        new DebugButton("Melt items for it", () => MadeUp.Menus.itemEquipment.Get()!.ShowForBurn(_missing > 0 ? _missing : null, null, null)),
        new DebugNumber("Kinds of items where there are many", 0, Content.Config.items.Count, () => Math.Min(_kinds, Content.Config.items.Count), to => _kinds = to), new DebugButton("Show that", Again),
        new DebugToggle("What is worn can be taken off", () => Player.Settings.IsFeatureToggleEnabled(FeatureToggle.UnequipItems), isOn =>
        {
            // The toggle is set before the refresh, so that the menus redraw with the new value.
            Player.Settings.SetFeatureToggle(FeatureToggle.UnequipItems, isOn);
            MadeUp.Menus.Refresh();
        }) { Note = "Players only put on something else." },
    ];

    protected override (string Name, Action<MenuSystems> Open)[] States =>
    [
        (Nothing, menus => Open(menus)),
        (First, menus =>
        {
            // Given but not put on, so that the page has something to offer for the slot.
            Give(menus, "itemCritC");
            Open(menus);
        }),
        (Better, menus =>
        {
            // itemCritC comes twice on purpose of the list: one is worn by the next line, and one
            // more stays beside the better ones.
            foreach (var item in (string[])["itemCritC", "itemCritU", "itemCritC", "itemCritR"]) Give(menus, item);
            Wear(menus, "itemCritC");
            Open(menus);
        }),
        (Forge, menus =>
        {
            Pay(menus);
            // Wear returns the equipped model, and it is this one that the popup gets.
            menus.itemEquipment.Get()!.ShowForItem(Wear(menus, Give(menus, "itemCritC")), null);
        }),
        (Ascend, menus =>
        {
            Pay(menus);
            // At its last level and not worn, with resources at hand from Pay.
            menus.itemEquipment.Get()!.ShowForItem(Finish(menus, Give(menus, "itemGuardC")), null);
        }),
        (TooRare, menus =>
        {
            Pay(menus);
            // Put on first and then upgraded, so the popup gets the model that the last upgrade
            // returned.
            menus.itemEquipment.Get()!.ShowForItem(Finish(menus, Wear(menus, Give(menus, "itemCritC"))), null);
        }),
        (Burn, menus =>
        {
            // Includes duplicates, of which one itemCritC is then worn, so the popup meets worn
            // and spare copies of the same item.
            foreach (var item in (string[])["itemCritC", "itemCritC", "itemCritC", "itemCritC", "itemCritU", "itemGuardC", "itemBlockR", "itemBlockC", "itemBoostCritC", "itemBoostCritC"]) Give(menus, item);
            Wear(menus, "itemCritC");
            menus.viewCommandExecutor.ShowItemBurningPopup(null, null);
        }),
        (Missing, menus =>
        {
            foreach (var item in (string[])["itemGuardC", "itemBlockC", "itemBlockC"]) Give(menus, item);
            // Only gold is added, unlike in Pay, so this adds neither dust nor ascension
            // resources.
            menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 5_000);
            menus.itemEquipment.Get()!.ShowForItem(Give(menus, "itemCritR"), null);
        }),
        (Choose, OfferChoice),
        (Tokens, menus =>
        {
            Pay(menus);
            // Takes back the 5 of each rarity that Pay has just added, which leaves its gold and
            // dust. Both numbers have to change together.
            foreach (var rarity in Enum.GetNames<ItemRarity>()) menus.Player.resourceProgression.ReduceResourceLocally(ResourceCategory.ItemAscensionResource, rarity, 5);
            menus.itemEquipment.Get()!.ShowForItem(Finish(menus, Give(menus, "itemGuardC")), null);
        }),
        (Inventory, menus =>
        {
            Grow();
            foreach (var item in (string[])["itemCritC", "itemCritC", "itemCritAltU", "itemGuardC", "itemGuardR", "itemBlockL", "itemBlockC", "itemBoostCritE", "itemBoostCritC"]) Give(menus, item);
            menus.viewCommandExecutor.ToInventoryTab(true);
        }),
        ("Full", menus =>
        {
            Grow();
            Hoard(menus);
            menus.viewCommandExecutor.ToInventoryTab(true);
        }),
        (FullChoice, menus =>
        {
            Hoard(menus);
            Open(menus);
        }),
        ("FullBurn", menus =>
        {
            Hoard(menus);
            menus.viewCommandExecutor.ShowItemBurningPopup(null, null);
        }),
        (Materials, menus =>
        {
            Grow();
            menus.viewCommandExecutor.ToInventoryTab(true);
            menus.inventory.Get()!.ChangeTab(InventoryScreen.InventoryTab.Ascension);
        }),
        (Slot, menus =>
        {
            // The worn item stands first, because items[0] is the one chosen below.
            List<IItemModel> items = [Wear(menus, Give(menus, "itemCritC")), .. ((string[])["itemCritC", "itemCritU", "itemBlockC"]).Select(item => Give(menus, item))];
            var slot = menus.itemAscensionSelection.Get()!;
            slot.Init((_, _) => slot.AnimateHide());
            slot.Show(1, items);
            // Acts as a tap on the worn item. There is no widget to pass, so the handler has to
            // manage without one on this path.
            slot.HandleOnItemClicked(null!, items[0], default);
        }),
    ];

    /// <summary>
    /// With _rarity 1, itemCritC is given up for itemCritU or itemGuardU; with 4, the last place in
    /// Endings, itemCritE for itemCritL or itemGuardL.
    /// </summary>
    private void OfferChoice(MenuSystems menus) => menus.viewCommandExecutor.ShowItemAscensionScreen(new()
    {
        id = new("choice"), oldItemConfigId = new($"itemCrit{Endings[_rarity - 1]}"), itemConfigIdA = new($"itemCrit{Endings[_rarity]}"), itemConfigIdB = new($"itemGuard{Endings[_rarity]}"),
    }, null);

    /// <summary>
    /// Finds a hero whose first slot takes critical items, as Wear always uses Slot1. First throws
    /// if no unlocked hero fits.
    /// </summary>
    private static IUnitModel Hero(MenuSystems menus) => menus.Player.UnitProgression.GetUnlockedUnits().First(unit => unit.GetEligibleItemCategory(ItemSlot.Slot1) == ItemType.I_Crit);

    private static void Open(MenuSystems menus)
    {
        // The hero's page has to be open before its slot is tapped.
        menus.navigation.ToHeroDetails([Hero(menus)], 0);
        menus.heroDetails.Get()!.HandleOnItemTapped(ItemSlot.Slot1);
    }

    /// <summary>Gives the player more than a hundred items, or fewer kinds if a tester wants that.</summary>
    private void Hoard(MenuSystems menus)
    {
        // Three copies of each kind: 40 kinds make 120 items. Take stops at the end when _kinds is
        // larger than the configuration.
        foreach (var item in Content.Config.items.Keys.Take(_kinds))
            for (var i = 0; i < 3; i++) menus.Player.itemProgression.CreateAndGetInventoryItem(item);
    }

    private static IItemModel Give(MenuSystems menus, string item) => menus.Player.itemProgression.CreateAndGetInventoryItem(new(item))!;
    /// <summary>
    /// Looks up the copy with number 1, so that item must have been given before.
    /// </summary>
    private static void Wear(MenuSystems menus, string item) => Wear(menus, menus.Player.itemProgression.GetItem(new ItemInventoryId(new(item), new(1)))!);
    /// <summary>
    /// Callers should go on with the returned model, which comes from the equipping result.
    /// </summary>
    private static IItemModel Wear(MenuSystems menus, IItemModel item) => menus.Player.UnitProgression.EquipItem(Hero(menus).Id, ItemSlot.Slot1, (ItemInventoryId)item.ItemId!).Item!;

    /// <summary>
    /// Each upgrade returns the model to continue with, and its id is used for the next step. An
    /// item already at its last level comes back as it is.
    /// </summary>
    private static IItemModel Finish(MenuSystems menus, IItemModel item)
    {
        while (!item.IsMaxLevel()) item = menus.Player.itemProgression.UpgradeItem(item.ItemId!)!;
        return item;
    }

    private static void Pay(MenuSystems menus)
    {
        // The cap is ignored so that the full 60,000 arrive.
        foreach (var resource in (ResourceType[])[ResourceType.gold, ResourceType.dust]) menus.Player.resourceProgression.AddResourceLocally(resource, 60_000, ignoreResourceCap: true);
        foreach (var rarity in Enum.GetNames<ItemRarity>()) menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.ItemAscensionResource, rarity, 5);
    }
}
