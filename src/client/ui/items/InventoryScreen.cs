/*
 * Shows what the player owns in four tabs, and for items also a head with the selected one, the
 * heroes it would improve and a button to the forge. Fill rebuilds the page for the current tab;
 * ShowItems records each tile in _itemWidgetsMap and then calls Choose, which fills the head. A
 * tap on a tile runs Choose and then opens the forge, whose callback updates _chosen before it
 * refreshes the page. _chosen thus outlives each refill, while _left carries it over a departure
 * and return by way of GetWayBack and Show.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<InventoryScreen> inventory => field ??= navigation.CreateMenu<InventoryScreen>(it => it.Init(Player));
}

/// <summary>The player's upgrades, items and resources for heroes. The selected one is shown large, with the heroes that could use it.</summary>
[Route(ScreenType.Inventory)]
public sealed class InventoryScreen : PageScreen
{
    /// <summary>
    /// The values are the positions of the tabs: Fill casts the tab index to this type and Show
    /// casts it back. Their order must match that of the labels passed to UI_Tabs.Create.
    /// </summary>
    public enum InventoryTab { Upgrades = 0, Items = 1, Shards = 2, Ascension = 3 }

    private const float CardWidth = 120;
    /// <summary>
    /// Limits the hero cards in the head. The rest are only counted: for 8 heroes there are 6 cards
    /// and "+2".
    /// </summary>
    private const int MostHeroes = 6;

    /// <summary>
    /// The tiles of the items now on the page. Its keys also serve as the list of shown items, from
    /// which the selection and the visible parts of the page are worked out.
    /// </summary>
    private readonly Dictionary<IItemModel, ItemWidget> _itemWidgetsMap = [];
    private UserProgression _player = null!;
    private UI_Tabs _tabs = null!;
    private SceneObject _betterFor = null!, _below = null!, _cheats = null!;
    private ItemHead _head = null!;
    private CostButton _forge = null!;
    private ImprovementWidget _improvement = null!;
    private ScrollRect _scroll = null!;
    private TextLabel _nothing = null!, _moreHeroes = null!;
    private WidgetList<InventoryWidgetContainer> _sections = null!;
    private WidgetList<WrappedHeroWidget> _heroes = null!;
    /// <summary>
    /// Remembers the cards in the head, so that Choose can return just these to the pool while the
    /// rest of the page stays.
    /// </summary>
    private readonly List<WrappedHeroWidget> _shownHeroes = [];
    /// <summary>
    /// _chosen is the selected item. _left holds a selection only from the moment a way back is
    /// taken until the next Show, which uses it up.
    /// </summary>
    private IItemModel? _chosen, _left;

    protected override string Title => "UI/Home_Inventory";
    protected internal override bool HasBanners => false;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithAmmo(ResourceBarContentType.Dust, ResourceBarContentType.Gold);

    public void Init(UserProgression player) => (_player, GuiId) = (player, GuiId.Inventory);

    public override void Show()
    {
        // A hidden page starts with the item from the way back, or with null when it was opened
        // otherwise, and ShowItems then picks one. A page that is already open keeps its
        // selection.
        if (IsHidden()) _chosen = _left;
        _left = null;
        _tabs.SetActiveTab((int)InventoryTab.Items);
        _scroll.ScrollToTop();
        base.Show();
        // A player who has found this page needs no tutorial about its place any more.
        if (_player.FeatureUnlocker.GetGlobalTutorials()?.InventoryMovedTutorial is { Length: > 0 } moved && !_player.FeatureUnlocker.HasSeenTutorial(moved)) _player.FeatureUnlocker.MarkTutorialAsSeen(moved);
    }

    /// <summary>After a return, the same item is selected.</summary>
    protected internal override Func<bool> GetWayBack()
    {
        // Copied now, as _chosen may have changed by the time the way back is taken.
        var (open, chosen) = (base.GetWayBack(), _chosen);
        return () =>
        {
            // Comes before the opening, because Show reads _left and then clears it.
            _left = chosen;
            return open();
        };
    }

    protected override void Build()
    {
        var card = Stack(Head, 18, "sheet");
        card.Padding = new(28, 28, 24, 26);
        _head = ItemHead.Create(card, this, Menus);
        // The heroes that could use the item have a row of their own, as they leave no room for text beside them.
        var better = Stack(card, 10, "line.gold");
        (better.Padding, _betterFor) = (new(20, 14, 10, 10), better.SceneObject);
        Text(KalnLocalization.Ui.ItemEquipmentPopup_BetterItemFor, "body", better);
        var heroes = Row(better, 10);
        // The height follows from the width by the proportions of the hero widget, so that
        // changing CardWidth scales the cards evenly.
        _heroes = new(this, Row(heroes, 10), CardWidth, CardWidth * WrappedHeroWidget.Shape);
        _moreHeroes = Text("", "heading", heroes);
        _forge = CostButton.Create("UI/Item_Forge", "button.primary", card, HandleOnForgeTapped, height: 112).TellWhyNot(() => KalnLocalization.Ui.WhyNoForge(_player.FeatureUnlocker));
        _forge.Show();
        // Belongs to the forge button. Choose gives it a new check for each selected item.
        _improvement = ImprovementWidget.SetUp(_forge, null, showNumber: false);

        // The labels are in the order of InventoryTab; a new tab needs its place in both and a
        // case in Fill.
        _tabs = UI_Tabs.Create(Body, _ => ChangeTab(), "UI/Inventory_Upgrades", "UI/HeroCollection_Items", "UI/Inventory_Shards", "UI/Inventory_Materials");
        var list = Scroll(Body, PageLayout.Width, 24);
        // The dots reach out of the tiles.
        list.Padding = new(0, 14, 14, 14);
        _scroll = list.Transform.Parent!.Get<ScrollRect>()!;
        _nothing = Text("UI/Inventory_NoItems", "body.center", list).In("muted+30");
        _sections = new(this, list);
        // The selected tab reaches out into the page.
        var below = Stack(Body);
        (below.Padding, _below) = (new(0, 0, 0, 24), below.SceneObject);
        Act(KalnLocalization.Ui.NotEnoughResources_Button_Burn, "button", below, () => ViewCommandExecutor.ShowItemBurningPopup(null, null), "fire");
        _cheats = Act("Fill the inventory", "button", Stack(Body), HandleOnCheatFillInventory).SceneObject;
    }

    protected override void Fill()
    {
        // The widgets were returned to the pool already.
        _itemWidgetsMap.Clear();
        // The cards are only forgotten here. If they stayed in the list, Choose would return them
        // to the pool a second time.
        _shownHeroes.Clear();
        var tab = (InventoryTab)_tabs.CurrentTab;
        var isItems = tab == InventoryTab.Items;
        UpdateCheats();
        // When no item is shown, the list uses the whole page.
        Head.SceneObject.SetActive(false);
        // Only ShowItems may switch this text on again, so that it doesn't linger on the other
        // tabs.
        _nothing.SceneObject.SetActive(false);
        switch (tab)
        {
            case InventoryTab.Upgrades: ShowUpgrades(); break;
            case InventoryTab.Items: ShowItems(); break;
            case InventoryTab.Shards: ShowShards(); break;
            case InventoryTab.Ascension: ShowMaterials(); break;
        }
        // Must follow the switch, as ShowItems fills the map. The button to burn items needs at
        // least one shown item whose id is an ItemInventoryId.
        _below.SetActive(isItems && _itemWidgetsMap.Keys.Any(item => item.ItemId is ItemInventoryId));
    }

    public void ChangeTab(InventoryTab tab) => _tabs.SetActiveTab((int)tab);

    /// <summary>Fills the inventory, for developers.</summary>
    public void HandleOnCheatFillInventory()
    {
        FlyoutManager.ShowGenericNonLocaMessage("Filling inventory, please wait", _cheats);
        // The page is refilled in the callback, since the items are not there before the call
        // reports back.
        _player.playerProgression.CheatFillInventory(_ =>
        {
            Menus.Campaign.Player.Keep();
            Refresh();
        });
    }

    /// <summary>The button is only shown with a server that accepts the changes; others would undo them.</summary>
    private void UpdateCheats() => _cheats.SetActive(Menus.Settings.IsCheatModeEnabled() && Menus.Campaign.Player.Services.IsBelieved);

    private void ChangeTab()
    {
        // Show sets the tab while the page may still be hidden; this keeps that from refreshing it
        // too early.
        if (IsHidden()) return;
        Refresh();
        // Without this, the new tab would keep the scroll offset of the one before.
        _scroll.NormalizedPosition = Vector2.One;
    }

    /// <summary>
    /// Builds a section per category, then selects an item. The old selection is found with Equals,
    /// so another object for the same item will do. Failing that, items that would improve a hero
    /// come first, then the higher rarity, then the higher level: a rare item that helps a hero
    /// wins over a legendary one that helps none.
    /// </summary>
    private void ShowItems()
    {
        foreach (var (category, items) in _player.itemProgression.GetAllItemsByCategory().OrderBy(it => it.Key))
            foreach (var (item, tile) in _sections.Add().ShowItems(category, items, ItemWidget.Options.None, (_, tapped, _) => HandleOnItemTapped(tapped!))) _itemWidgetsMap[item] = tile;
        _nothing.SceneObject.SetActive(_itemWidgetsMap.Count == 0);
        // Ends here without items, as the selection below calls First, which throws on an empty
        // sequence.
        if (_itemWidgetsMap.Count == 0) return;
        // For kinds of items that a hero could wear, a section is shown even when it is empty.
        var there = _itemWidgetsMap.Keys.Select(item => item.ItemType()).ToHashSet();
        // Collects the category for each slot of each unlocked hero, leaving out machines of war.
        // If heroes could wear kinds A, B and C and only A and C are there, one empty section for
        // B follows the filled ones.
        foreach (var kind in _player.UnitProgression.GetUnlockedUnits().Where(unit => !unit.IsMachineOfWar()).SelectMany(unit => Enum.GetValues<ItemSlot>().Select(unit.GetEligibleItemCategory)).Distinct().Order())
            if (!there.Contains(kind)) _sections.Add().Show(KalnVisuals.ItemSlotSprite(kind), headline => KalnLocalization.Ui.Inventory_Item_Slot(headline, kind), "UI/Inventory_NoneOfKind");
        // Selects the item that was selected before, or else the best one that a hero could use.
        Choose(_itemWidgetsMap.Keys.FirstOrDefault(item => item.Equals(_chosen))
            ?? _itemWidgetsMap.Keys.OrderByDescending(item => item.ItemId is ItemInventoryId && HeroesFor(item).Count > 0).ThenByDescending(item => item.Rarity()).ThenByDescending(item => item.Level().GetValue())
                .First());
    }

    /// <summary>Opens the item in the forge. It is also selected on the page behind.</summary>
    private void HandleOnItemTapped(IItemModel item)
    {
        // Has to come first, because HandleOnForgeTapped opens the forge for _chosen.
        Choose(item);
        HandleOnForgeTapped();
    }

    /// <summary>
    /// Moves the highlight and fills the head without rebuilding the list. The item must be a key
    /// of _itemWidgetsMap, or the lookup of its tile throws.
    /// </summary>
    private void Choose(IItemModel item)
    {
        // The earlier selection may have no tile any more, for instance after it was used up in
        // the forge, so a miss is accepted.
        if (_chosen != null && _itemWidgetsMap.TryGetValue(_chosen, out var before)) before.ShowHighlighted(false);
        _chosen = item;
        _itemWidgetsMap[item].ShowHighlighted(true);
        Head.SceneObject.SetActive(true);
        _head.Show(item, showsGain: true);
        // Other kinds of ids get an empty list, which hides the whole row of heroes.
        var heroes = item.ItemId is ItemInventoryId ? HeroesFor(item) : [];
        _betterFor.SetActive(heroes.Count > 0);
        _moreHeroes.Text = heroes.Count > MostHeroes ? $"+{heroes.Count - MostHeroes}" : "";
        // A tap on a tile comes here without Fill, so the cards of the item before are still in
        // use and would otherwise pile up.
        foreach (var card in _shownHeroes) WidgetPool.ReturnTrackedInstance(card);
        _shownHeroes.Clear();
        foreach (var hero in heroes.Take(MostHeroes))
        {
            var card = _heroes.Add();
            card.Load(new() { unitModel = hero, onHeroTapped = (_, unit) => ViewCommandExecutor.ToHeroCollectionTab(unit.Id) });
            _shownHeroes.Add(card);
        }
        // Looks switched off while the forge is locked. Otherwise the button stands out only when
        // no hero would gain from the item as it is.
        _forge.Look(!_player.FeatureUnlocker.HasUnlockedForge() ? "button.off" : heroes.Count > 0 ? "button" : "button.primary");
        // The check refers to this item, so it has to be replaced on each selection, before
        // UpdateState runs.
        _improvement.OnUpdateGreenDot = () => _player.ImprovementCalculator.GetForEquippedItem(item);
        _improvement.Hide();
        _improvement.UpdateState();
    }

    /// <summary>
    /// The strongest heroes come first, so that Choose shows those and cuts off the weaker ones.
    /// </summary>
    private List<IUnitModel> HeroesFor(IItemModel item) => [.. _player.UnitProgression.GetUnitsWhereItemWouldBeAnImprovement(item.ConfigId, item.Level()).OrderByDescending(hero => hero.GetPower())];

    private void HandleOnForgeTapped()
    {
        // The reason is null once the forge can be used. Until then a tap, also one on a tile,
        // shows the reason instead of opening anything.
        if (KalnLocalization.Ui.WhyNoForge(_player.FeatureUnlocker) is { } reason) FlyoutManager.ShowGenericMessage(reason, _forge.SceneObject);
        else ViewCommandExecutor.ShowItemUpgradePopup(_chosen!, _ =>
        {
            // Selects the improved item, as the old one does not exist any more.
            Menus.itemEquipment.Try(forge => _chosen = forge.Forged ?? _chosen);
            // Follows the change of _chosen, since the refill selects the item equal to it. If
            // nothing was forged and the old item is gone, ShowItems falls back to its own choice.
            Refresh();
        });
    }

    private void ShowUpgrades()
    {
        var upgrades = _player.UpgradeProgression.GetUpgrades().FindAll(upgrade => upgrade.GetAmount() > 0);
        // FindAll made a new list, so sorting does not disturb the one of the progression.
        upgrades.Sort(_player.UpgradeProgression.CompareWith);
        var section = _sections.Add();
        // The section is there even without upgrades and then carries a text; an empty description
        // means that there are tiles.
        section.Show(null, headline => headline.Show("UI/Inventory_Upgrades"), upgrades.Count == 0 ? "UI/Inventory_NoUpgrades" : "");
        foreach (var upgrade in upgrades)
            section.AddUpgrade().Show(upgrade, widget => ViewCommandExecutor.ShowWhereToFindUpgradePopup(widget.GetCurrentUpgrade(), () => { }), UpgradeWidget.Options.AmountBackground);
    }

    /// <summary>The shards of all heroes that can be unlocked, by faction.</summary>
    private void ShowShards()
    {
        var units = _player.UnitProgression;
        using var all = units.GetAllUnitsAndMachines();
        // Built once, so that the units need not be searched again for each faction. A faction
        // without units yields an empty sequence and no exception.
        var byFaction = all.ToLookup(unit => unit.GetProperties().FactionId);
        foreach (var faction in units.GetIdsOfUnlockableFactions())
        {
            var section = _sections.Add();
            section.Show(KalnVisuals.FactionSprite(faction), headline => KalnLocalization.Units.FactionName(headline, faction), byFaction[faction].Any() ? "" : "UI/InventoryScreen_Empty_Container_Shards");
            foreach (var unit in byFaction[faction].Where(unit => units.IsUnitReleasable(unit.Id)))
            {
                // Heroes without shards stay in the list with a grey tile, so that a tap can still
                // tell where to find them.
                var amount = _player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, unit.Id);
                section.AddResource().Show(
                    ResourceCategory.Shards, unit.Id, amount, new() { ShowGrey = amount == 0 }, () => ViewCommandExecutor.ShowWhereToFindResourcePopup(unit, ResourceCategory.Shards, unit.Id));
            }
        }
    }

    private void ShowMaterials()
    {
        // The names of the rarities serve as the ids of the resources. The first one is skipped
        // and gets no tile.
        ShowResources("UI/Inventory_ForgeTokens", Enum.GetNames<ItemRarity>().Skip(1).Select(rarity => (ResourceCategory.ItemAscensionResource, rarity)));
        ShowOfAlliances(
            "Loot/token", ResourceCategory.abilityTokenCommon, ResourceCategory.abilityTokenUncommon, ResourceCategory.abilityTokenRare, ResourceCategory.abilityTokenEpic,
            ResourceCategory.abilityTokenLegendary);
        ShowOfAlliances(
            "Loot/orb", ResourceCategory.heroAscensionOrbUncommon, ResourceCategory.heroAscensionOrbRare, ResourceCategory.heroAscensionOrbEpic, ResourceCategory.heroAscensionOrbLegendary);
        ShowOfAlliances("Resources/machinesOfWarToken_Plural_WithIcon", ResourceCategory.machinesOfWarToken);
        var books = _sections.Add();
        books.Show(null, headline => headline.Show("UI/Inventory_Books"));
        foreach (var book in _player.consumablesProgression.GetAllXpBooks())
        {
            var widget = books.AddXpBook();
            widget.Show(book, XpBookWidget.Options.AlwaysShowAmount | XpBookWidget.Options.DoNotShowAmountPrefix);
            // Books that the player lacks are shown as disabled. Init comes after both cases, so
            // that these too describe themselves on a tap.
            if (book.GetAmount() > 0) widget.Enable();
            else widget.Disable();
            widget.Init(_ => widget.Describe());
        }
        // The section for these tokens is only shown to players who have some, as most never do.
        var hasReset = _player.resourceProgression.GetResourceAmount(ResourceType.unitResetToken) > 0;
        // Without tokens the list of resources is empty, so no grey tile appears and the section
        // gets a text instead.
        ShowResources(
            "UI/ResourcesBar_UnitResetToken_Tooltip_Title", hasReset ? [(ResourceCategory.Global, ResourceType.unitResetToken.ToConfigString())] : [], hasReset ? "" : "UI/Inventory_NoResetToken");
        // Unlike the reset token, these two have tiles even at an amount of 0.
        ShowResources("UI/Inventory_ForPortal", new[] { ResourceType.summoningToken, ResourceType.specialSummoningToken }.Select(type => (ResourceCategory.Global, type.ToConfigString())));

        // Keeps each alliance together: for categories a and b and alliances X and Y, the tiles
        // are aX, bX, aY, bY. The alliance is the id of the resource.
        void ShowOfAlliances(string headline, params ResourceCategory[] categories) =>
            ShowResources(headline, GrandAlliance.GrandAlliances.SelectMany(alliance => categories.Select(category => (category, alliance))));
    }

    /// <summary>
    /// Adds one section with a tile for each resource, grey at an amount of 0. The sequence may be
    /// lazy, as it is read just once.
    /// </summary>
    private void ShowResources(string headline, IEnumerable<(ResourceCategory Category, string Id)> resources, string emptyDescription = "")
    {
        var section = _sections.Add();
        section.Show(null, text => text.Show(headline), emptyDescription);
        foreach (var (category, id) in resources)
        {
            var amount = _player.resourceProgression.GetResourceAmount(category, id);
            // Global resources get no tap action; for the others, a tap opens the popup that tells
            // where to find them.
            section.AddResource().Show(
                category, id, amount, new() { ShowGrey = amount == 0 }, category == ResourceCategory.Global ? null : () => ViewCommandExecutor.ShowWhereToFindResourcePopup(category, id));
        }
    }
}
