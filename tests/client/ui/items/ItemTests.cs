/*
 * Plays the item pages in a simulated window and checks what wearing, improving, melting and
 * ascending do to the player's belongings, the hero's figures and the labels on screen. A test
 * creates a World, opens an ItemsPage in a named state, lets time pass with Wait, then taps
 * buttons by name or calls their handlers directly. Costs and yields are measured by taking a
 * Wealth before and after and subtracting the two. The table of deals holds such differences for
 * whole chains of steps, and one test walks through it with a new World for each row.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ItemTests
{
    /// <summary>
    /// These names are also joined into strings that are split at spaces, so none may contain one.
    /// They begin with "UI/" and not with "Item_", and so the loop over the deals taps them twice.
    /// </summary>
    private const string Melt = "UI/ItemEquipmentPopup_BurnPanel_Title", Improve = "UI/Item_Improve", Ascend = "UI/Item_Ascend", PutOn = "UI/ItemEquipmentPopup_Equip_Button";

    /// <summary>All that can be paid, lost or won at the forge. A choice that waits in the inbox counts as an item.</summary>
    private readonly record struct Wealth(int Items, int Levels, int Dust, int Gold, int Tokens)
    {
        /// <summary>
        /// The result holds plain numbers, so a snapshot taken early stays as it was while the
        /// player goes on to pay and win.
        /// </summary>
        public static Wealth Of(UserProgression player)
        {
            var items = player.itemProgression.GetAllItemsByCategory().SelectMany(it => it.Value).ToList();
            // A stack counts with its amount, and its level is multiplied by it: three items of
            // level 2 are 3 items and 6 levels. A draft in the inbox adds one item but no level,
            // so choosing from it later changes the levels and not the items.
            return new(
                items.Sum(item => item.Amount) + player.InboxProgression.GetInboxItems().OfType<DelayedItemAscensionDraftInboxItem>().Count(),
                items.Sum(item => item.Amount * item.Level().GetValue()), player.resourceProgression.GetResourceAmount(ResourceType.dust),
                player.resourceProgression.GetResourceAmount(ResourceType.gold), player.resourceProgression.GetResourceAmount(ResourceCategory.ItemAscensionResource, "Uncommon"));
        }

        /// <summary>
        /// Later minus earlier, so what was paid comes out negative: 90 dust after 100 gives -10.
        /// </summary>
        public static Wealth operator -(Wealth a, Wealth b) => new(a.Items - b.Items, a.Levels - b.Levels, a.Dust - b.Dust, a.Gold - b.Gold, a.Tokens - b.Tokens);
    }

    /// <summary>Steps are buttons, each tapped twice at once but for those that choose something.</summary>
    private static readonly (string State, string[] Steps, Wealth Change)[] _deals =
    [
        (ItemsPage.First, [PutOn], default),
        (ItemsPage.Forge, [Improve], new(0, 1, -10, -100, 0)),
        (ItemsPage.Missing, [Improve], default),
        (ItemsPage.Burn, [Melt], default),
        (ItemsPage.Burn, ["Item_itemCritC_1", Melt, "UI/UI_Message_Popup_Button_Cancel"], default),
        (ItemsPage.Burn, ["Item_itemCritC_1", Melt, Confirm], new(-3, -3, 15, 75, 0)),
        (ItemsPage.Burn, ["Item_itemCritC_1", Melt, Confirm, Confirm], new(-3, -3, 15, 75, 0)),
        // What wants the dust is no part of it.
        (ItemsPage.Missing, [Improve, "UI/Button_OK", "Item_itemCritR_1", Melt, Confirm], default),
        (ItemsPage.Missing, [Improve, "UI/Button_OK", "Item_itemBlockC_1", Melt, Confirm], new(-2, -2, 10, 50, 0)),
        (ItemsPage.Burn, ["UI/ItemBurning_AllCommon", Melt, Confirm], new(-7, -7, 35, 175, 0)),
        (ItemsPage.TooRare, [Ascend], default),
        (ItemsPage.Ascend, [Ascend, "UI/UI_Message_Popup_Button_Cancel"], default),
        (ItemsPage.Ascend, [Ascend, Confirm, Answer, Choose], new(0, -4, -50, -500, -2)),
        (ItemsPage.Ascend, [Ascend, Confirm, Silence, Answer], new(0, -5, -50, -500, -2)),
    ];

    /// <summary>
    /// Answer and Silence are no buttons. The loop over the deals catches them before it looks for
    /// one: the first settles the services, the second lets six seconds pass without settling them.
    /// The two ascensions that go through differ by one level, -4 against -5, because in the second
    /// the draft is still unchosen and adds no level.
    /// </summary>
    private const string Confirm = "Confirm", Answer = "(answer)", Silence = "(silence)", Choose = "Choose_itemGuardU";

    [Fact]
    public void DevelopersFillTheInventoryAtOnce()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.Inventory);
        var player = menus.Player;
        menus.inventory.Get()!.HandleOnCheatFillInventory();
        // The categories come from the slots of the first unlocked unit. Each must be a key of the
        // inventory, whatever the number of items under it.
        Assert.All(Enum.GetValues<ItemSlot>().Select(player.UnitProgression.GetUnlockedUnits()[0].GetEligibleItemCategory), kind => Assert.True(player.itemProgression.GetAllItemsByCategory().ContainsKey(kind)));
        Assert.All(player.consumablesProgression.GetAllXpBooks(), book => Assert.True(book.GetAmount() >= 20));
    }

    /// <summary>The scene has a switch for what players cannot do.</summary>
    [Fact]
    public void TestersTakeOffWhatIsWorn()
    {
        using World world = new(new(540, 960));
        // The scene's sheet number is one higher than the number that GallerySheet takes.
        GallerySheet sheet = new(TestScenes.Find("meta_equip_item")!.Value.Sheet - 1, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform);
        ItemsPage page = new();
        page.Open(sheet);
        var (units, hero) = (page.Player.Progression.UnitProgression, page.MadeUp.Menus.heroDetails.Get()!.GetCurrentUnit().Id);
        // Single makes the test fail if the sheet has no such toggle or more than one, so a second
        // toggle needs another way to pick this one.
        sheet.Controls.OfType<DebugToggle>().Single().Set(true);
        world.Wait();
        // The first tap must really equip the item, or the later check for an empty slot would
        // prove nothing.
        world.Tap(PutOn);
        Assert.True(units.HasItemEquipped(hero, ItemSlot.Slot1));
        world.Wait();
        world.Tap("UI/Item_TakeOff");
        Assert.False(units.HasItemEquipped(hero, ItemSlot.Slot1));
    }

    [Fact]
    public void WhoeverHasFoundTheInventoryNeedsNoLessonAboutItsPlace()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.First);
        var unlocks = menus.Player.FeatureUnlocker;
        var lessons = unlocks.GetGlobalTutorials();
        // The lesson gets a name of the test's own, and the next line makes sure that it does not
        // count as seen beforehand. Only the way to the inventory lies between the two checks.
        lessons.InventoryMovedTutorial = "moved";
        Assert.False(unlocks.HasSeenTutorial("moved"));
        menus.navigation.ToInventory();
        // Taken back before the last assertion, so that the name does not stay in the settings
        // when that assertion fails.
        lessons.InventoryMovedTutorial = null;
        Assert.True(unlocks.HasSeenTutorial("moved"));
    }

    [Theory, InlineData(ItemsPage.First), InlineData(ItemsPage.Better)]
    public void TheChanceThatAnItemWillMakeIsToldBefore(string state)
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(state);
        world.Wait();
        var hero = menus.heroDetails.Get()!.GetCurrentUnit();
        // The chance has to be read before the tap, since the same hero is asked again afterwards
        // for the second half of the expected text.
        var before = hero.GetStats().CritChance;
        // The promise is read while the item is still unworn. This takes the first active label
        // with an arrow, so another such label ahead of it would be compared instead. If the
        // chance goes from 5 to 8, the label must have said "5% → 8%".
        var told = SceneObject.FindAll<TextLabel>().First(it => it.ActiveAndEnabled && it.Text.Contains('→')).Text;
        world.Tap(PutOn);
        Assert.Equal($"{before}% → {hero.GetStats().CritChance}%", told);
    }

    /// <summary>Of two that are equally rare, one takes nothing away. Something better may still do so.</summary>
    [Theory]
    [InlineData("itemGuardC", "itemGuardAltU itemGuardU", "itemGuardU", false)]
    [InlineData("itemBoostCritC", "itemBoostCritAltU", "itemBoostCritAltU", true)]
    public void TheFirstItemIsBetterAndTellsWhatItTakes(string worn, string others, string first, bool takesSomething)
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.Inventory);
        var (items, units) = (menus.Player.itemProgression, menus.Player.UnitProgression);
        // Pays for the four upgrades below. The cap is ignored so that the whole amount arrives.
        foreach (var resource in (ResourceType[])[ResourceType.gold, ResourceType.dust]) menus.Player.resourceProgression.AddResourceLocally(resource, 60_000, ignoreResourceCap: true);
        var kind = items.GetItem(new ItemConfigId(worn)).ItemType();
        // The hero needs a slot for critical items and one for the kind under test. First throws
        // if nobody unlocked has both.
        var hero = units.GetUnlockedUnits().First(unit => unit.GetEligibleItemCategory(ItemSlot.Slot1) == ItemType.I_Crit && SlotOf(unit) != null);
        units.EquipItem(hero.Id, ItemSlot.Slot1, (ItemInventoryId)items.CreateAndGetInventoryItem(new("itemCritC"))!.ItemId!);
        var slot = SlotOf(hero)!.Value;
        var item = units.EquipItem(hero.Id, slot, (ItemInventoryId)items.CreateAndGetInventoryItem(new(worn))!.ItemId!).Item!;
        // The worn item starts one level below the first one asked about. In each round a copy of
        // the next level is an improvement, and once the worn item has reached that level it no
        // longer is: at level 1 a copy of level 2 helps, at level 2 it does not.
        for (var level = 2; level <= 5; level++)
        {
            // Better by its level alone.
            Assert.Contains(units.GetUnitsWhereItemWouldBeAnImprovement(new(worn), new(level)), unit => unit.Id == hero.Id);
            item = items.UpgradeItem(item.ItemId!)!;
            Assert.DoesNotContain(units.GetUnitsWhereItemWouldBeAnImprovement(new(worn), new(level)), unit => unit.Id == hero.Id);
        }
        // Clears away what the page's state brought along, so that a leftover cannot take the
        // first cell of the popup.
        items.DestroyItemsForDust(items.GetAllInventoryItems().ToDictionary(other => (ItemInventoryId)other.ItemId!, other => other.Amount), default);
        // In the first row of data the expected item is created last, so the order of creation
        // cannot be what puts it in front.
        foreach (var other in others.Split(' ')) items.CreateAndGetInventoryItem(new(other));
        menus.navigation.ToHeroDetails([hero], 0);
        menus.heroDetails.Get()!.HandleOnItemTapped(slot);
        world.Wait();
        // Inactive cells are passed over, since only those on screen tell what the player is
        // offered first.
        var cell = SceneObject.FindAll<ItemEquipmentPopupSelectableCell>().First(it => it.ActiveAndEnabled);
        Assert.Equal(first, cell.Item.ConfigId.GetStringValue());
        Assert.Equal(takesSomething, cell.GetInChildren<TextLabel>().Any(it => it.ActiveAndEnabled && it.Text.Contains("Negative", StringComparison.Ordinal)));

        // The cast to a nullable slot matters: without it FirstOrDefault would give the enum's
        // default value for a unit that has no fitting slot, and the search for a hero could not
        // tell the difference.
        ItemSlot? SlotOf(IUnitModel unit) => Enum.GetValues<ItemSlot>().Where(it => unit.GetEligibleItemCategory(it) == kind).Select(it => (ItemSlot?)it).FirstOrDefault();
    }

    [Fact]
    public void WhatWasChosenForMeltingStaysWhenThePopupIsFilledAgain()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.Burn);
        var before = Wealth.Of(menus.Player);
        world.Wait();
        world.Tap("Item_itemCritC_1");
        // Refilling comes between the choice and the melting. If it dropped the choice, the three
        // items would stay and the difference would be zero.
        menus.Refresh();
        world.Wait();
        world.Tap(Melt);
        world.Tap(Confirm);
        Assert.Equal(new(-3, -3, 15, 75, 0), Wealth.Of(menus.Player) - before);
    }

    /// <summary>To that of the page, or of whoever wanted the dust. Gold flies beside it.</summary>
    [Theory, InlineData(ItemsPage.Inventory, "UI/NotEnoughResources_Button_Burn UI/ItemBurning_AllCommon"), InlineData(ItemsPage.Missing, $"{Improve} UI/Button_OK Item_itemBlockC_1")]
    public void DustFliesToOneCounter(string state, string steps)
    {
        using World world = new(new(1280, 720));
        new ItemsPage().Begin(state);
        world.Wait();
        foreach (var step in steps.Split(' ')) world.Tap(step);
        world.Tap(Melt);
        // Sends the click straight to the one matching button. Single also makes sure that there
        // is no second one.
        Taps.Buttons(Confirm).Single().Clicked.Send();
        // A set, so that a counter met in many frames is held once and two different ones are told
        // apart.
        HashSet<ResourceBarWidget> counters = [];
        // Thirty steps of a thirtieth make one second. Looking after each step also catches
        // particles that live only for a part of it.
        for (var i = 0; i < 30; i++)
        {
            world.Step(1 / 30f);
            // Particles are matched to the counter above them in the tree, and those of gold are
            // dropped by its type. Particles without such a parent would end the test with an
            // exception.
            counters.UnionWith(SceneObject.FindAll<AttractedParticles>().Select(it => it.GetInParents<ResourceBarWidget>(true)!).Where(it => it.ResourceType == ResourceBarContentType.Dust));
        }
        Assert.Single(counters);
    }

    [Fact]
    public void WhatSomebodyWearsIsNoMaterial()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.Slot);
        world.Wait();
        var slot = menus.itemAscensionSelection.Get()!;
        List<(int, ItemRarity)> taken = [];
        // The callback notes what the popup hands over, so a refused item shows as a missing
        // entry.
        slot.Init((index, item) => taken.Add((index, item.Rarity())));
        // Fetched after Init, so that the tiles are those that belong to this opening.
        var tiles = slot.GetInChildren<ItemWidget>();
        // Who can be taken stands first.
        foreach (var tile in (ReadOnlySpan<ItemWidget>)[tiles[^1], tiles[1]])
        {
            // The last tile is worn by somebody and must add nothing to the list. The one at index
            // 1 is free and must arrive with that index, so two attempts leave a single entry.
            tile.HandleOnTapped();
            slot.HandleOnItemSelected();
        }
        Assert.Equal([(1, ItemRarity.Uncommon)], taken);
    }

    [Fact]
    public void TheCountersOfTheForgeExplainThemselves()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.TooRare);
        world.Wait();
        foreach (var counter in menus.itemEquipment.Get()!.GetInChildren<ResourceBarWidget>())
        {
            counter.OnTapped!();
            world.Wait();
            // A counter that is neither dust nor gold is expected to explain the ascension
            // resource.
            var title = counter.ResourceType switch { ResourceBarContentType.Dust => "Resources/dust_One", ResourceBarContentType.Gold => "Resources/gold_One", _ => "UI/ResourcesBar_ItemAscension_Tooltip_Title" };
            Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == title);
        }
    }

    /// <summary>What an item can become, what the bar counts, and how much there is of what is about to be paid.</summary>
    [Theory]
    [InlineData(ItemsPage.Forge, "", "Items/ColouredRarityName")]
    [InlineData(ItemsPage.Missing, $"{Improve} UI/Button_OK", "UI/ItemUpgradePopup_Burning_Bar_Needed")]
    [InlineData(ItemsPage.Ascend, Ascend, "UI/ResourcesBar_ItemAscension_Tooltip_Title")]
    public void TheForgeTellsWhatItIsAbout(string state, string steps, string term)
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(state);
        world.Wait();
        // Splitting an empty text gives one empty step, which would be looked for as a button.
        // Removing empty entries lets the first row of data run without a tap.
        foreach (var step in steps.Split(' ', StringSplitOptions.RemoveEmptyEntries)) world.Tap(step);
        world.Wait();
        // In this state the term is in the explanation of a price, which opens when the first
        // resource of the confirmation is clicked.
        if (state == ItemsPage.Ascend) menus.forgeConfirmation.Get()!.GetInChildren<ResourceWidget>()[0].OnClick();
        world.Wait();
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == term);
    }

    [Fact]
    public void WhoeverHasNothingToMeltStillLearnsHowMuchIsMissing()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.Nothing);
        // The item is made on the spot and handed in as the one that wants the 120 dust. Although
        // the player now owns it, the popup must say that there is nothing to melt.
        menus.itemEquipment.Get()!.ShowForBurn(120, menus.Player.itemProgression.CreateAndGetInventoryItem(new("itemCritC")), null);
        world.Wait();
        foreach (var term in (string[])["UI/ItemBurning_Nothing", "UI/ItemUpgradePopup_Burning_Salvage_Note", "UI/ItemUpgradePopup_Burning_Bar_Needed"])
            Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == term);
    }

    [Fact]
    public void WhateverIsPaidGivesSomethingAndNothingIsGivenTwice()
    {
        // The amounts follow from the rows: melting gives 5 dust and 25 gold an item, so 3 items
        // give 15 and 75, and 7 give 35 and 175. A second tap or a second Confirm must not raise
        // them.
        foreach (var (state, steps, change) in _deals)
        {
            using World world = new(new(540, 960));
            ItemsPage page = new();
            var player = page.Begin(state).Player;
            world.Wait();
            // Answers still open from the start of the page are brought in before the first
            // snapshot, or they would be counted as part of the deal.
            page.Player.Services.Settle();
            var before = Wealth.Of(player);
            foreach (var step in steps)
            {
                // A step whose button is not there is passed over without an error. A repeated
                // Confirm may therefore find nothing, and a misspelt step shows only through the
                // change in wealth.
                if (step == Answer) page.Player.Services.Settle();
                else if (step == Silence) world.Wait(6);
                else if (Taps.Buttons(step).FirstOrDefault() is { } button)
                {
                    // Kept from before the first tap, so that the second lands on the same spot
                    // even if the button has gone or something else has opened there.
                    var place = button.RectTransform.OnScreen().Center;
                    EventRouter.TapAt(place);
                    world.Wait(0.1f);
                    if (!step.StartsWith("Item_", StringComparison.Ordinal)) EventRouter.TapAt(place);
                }
                world.Wait();
            }
            // State and steps stand on both sides only so that a failure names the row it comes
            // from.
            Assert.Equal((state, string.Join(", ", steps), change), (state, string.Join(", ", steps), Wealth.Of(player) - before));
        }
    }

    [Fact]
    public void WhatIsWornCountsInTheNextBattle()
    {
        using World world = new(new(540, 960));
        var menus = new ItemsPage().Begin(ItemsPage.First);
        world.Wait();
        var hero = menus.heroDetails.Get()!.GetCurrentUnit();
        // Built before the item is put on, because the later comparison needs the figures without
        // it.
        var before = BattleConfigBuilder.GetUnitConfiguration(hero);
        Assert.Equal(ImprovementLevel.Green, menus.Player.ImprovementCalculator.GetForUnitItem(hero.Id, ItemSlot.Slot1).Level);
        world.Tap(PutOn);
        var after = BattleConfigBuilder.GetUnitConfiguration(hero);
        Assert.True(after.CritDamage > before.CritDamage && after.CritChance > before.CritChance && after.Power > before.Power);
        // Once the item is worn, the slot no longer announces an improvement, while before the tap
        // it was green.
        Assert.Equal(ImprovementLevel.None, menus.Player.ImprovementCalculator.GetForUnitItem(hero.Id, ItemSlot.Slot1).Level);
    }
}
