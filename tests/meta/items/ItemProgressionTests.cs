/*
 * These tests run ItemProgression on a small item configuration, with a Purse for the player's
 * resources and real saved data, so that costs, stacks and sent events can be compared after each
 * operation. They cover upgrading, turning items to dust, ascending with a delayed answer,
 * claiming the result, and sorting. Init must follow the constructor, as it hands over the purse
 * and the units. The progression works on the same configuration objects that the test holds, so
 * changing an entry in _config takes effect at once.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class ItemProgressionTests
{
    private static readonly ItemConfigId _sword = new("sword"), _better = new("better"), _best = new("best");

    private readonly Purse _purse = new() { ["gold"] = 100, ["dust"] = 100, ["stone"] = 1 };
    private readonly ItemProgressionData _saved = new();
    private readonly TestLog _log = new();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IInboxProgression> _inbox = Fake<IInboxProgression>.New();
    private readonly Fake<IGameServices> _syncer = Fake<IGameServices>.New();
    /// <summary>
    /// Sword, better and best share type and faction and differ in rarity, which makes them one
    /// ladder for ascension. Only Rare has ascension costs, so an Epic item cannot go on. The cost
    /// named "itemAscensionResource_stone" is paid from "stone" in the purse.
    /// </summary>
    private readonly GameConfigDto _config = new()
    {
        items = new()
        {
            [_sword] = Config(ItemRarity.Rare), [_better] = Config(ItemRarity.Epic), [_best] = Config(ItemRarity.Legendary),
            [new("star")] = Config(ItemRarity.Common, stars: 2),
        },
        globalValues = new() { dustRefundPct = 50, itemGoldRefundPct = 100, itemAscensionCosts = new() { [ItemRarity.Rare] = new() { ["gold"] = 10, ["itemAscensionResource_stone"] = 1 } } },
    };
    private readonly ItemProgression _items;

    public ItemProgressionTests()
    {
        _items = new(
            _config.items, _saved, MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object, Logger = _log, Account = _syncer.Object }, _config.globalValues, _inbox.Object,
            new ItemStatsFormula(_config));
        _items.Init(_purse.Fake.Object, _units.Object, Placeholder.Of<IPlayerProgression>());
    }

    /// <summary>
    /// Each entry holds the cost of reaching its level: 10 dust and 5 gold for level 2, 15 dust and
    /// no gold for level 3. Level 1 costs nothing.
    /// </summary>
    private static ItemConfigDto Config(ItemRarity rarity, int stars = 0) => new()
    {
        rarity = rarity, starLvl = stars, itemType = ItemType.Ring_All, allowedFactions = ["f"],
        levels = [Level(0, 0), Level(10, 5), Level(15, 0)],
    };

    private static ItemLevelConfigDto Level(int dust, int gold) => new() { stats = [], dustCost = dust, goldCost = gold };
    private static ItemInventoryId Stack(ItemConfigId id, int level) => new(id, new(level));
    /// <summary>
    /// A stack that does not exist counts as 0.
    /// </summary>
    private int AmountOf(ItemInventoryId id) => _items.GetItem(id)?.Amount ?? 0;

    [Fact]
    public void AnItemOfAStackIsRaisedToTheNextStack()
    {
        _saved.AddItemToInventory(Stack(_sword, 1), 2);
        Assert.Equal([(new ResourceAmount(ResourceType.dust, 10)), new(ResourceType.gold, 5)], _items.CostsForUpgrading(Stack(_sword, 1)));
        IItemModel item = _items.UpgradeItem(Stack(_sword, 1))!;
        // The returned model stands for the level 2 stack with its single item, while one item
        // remains at level 1. Paid were 10 dust and 5 gold.
        Assert.Equal((Stack(_sword, 2), 1, 1, 90, 95), (item.ItemId, item.Amount, AmountOf(Stack(_sword, 1)), _purse["dust"], _purse["gold"]));
        // The event names the stack the item came from, not the one it went to.
        Assert.Equal(Stack(_sword, 1), _events.Calls.Single().Arguments[0]);

        (_purse["gold"], _purse["dust"]) = (4, 10);
        // 4 gold is one short of the 5 needed; the exact amount is enough.
        Assert.Equal(OperationRequirements.MissingResources, _items.CanUpgrade(Stack(_sword, 1)));
        _purse["gold"] = 5;
        Assert.Equal(OperationRequirements.Ready, _items.CanUpgrade(Stack(_sword, 1)));
        _purse["dust"] = 5;
        // Going to level 3 takes 15 dust and 5 are there, so 10 are missing. The gold cost of 0 is
        // not listed.
        Assert.Equal([new(ResourceType.dust, 10)], item.MissingUpgradeCosts());
        Assert.Equal((OperationRequirements.MissingResources, null), (item.CanUpgrade(), _items.UpgradeItem(item.ItemId!)));
        _saved.AddItemToInventory(Stack(_sword, 3), 1);
        // Level 3 is the last one, so upgrading is invalid rather than too expensive, and there
        // are no costs.
        Assert.Equal((OperationRequirements.Invalid, 0), (_items.CanUpgrade(Stack(_sword, 3)), _items.CostsForUpgrading(Stack(_sword, 3)).Count));
        Assert.Single(_events.Calls);
        Assert.Single(_quests.Calls, call => call.Operation == nameof(IQuestEventHandler.ItemUpgraded));
    }

    [Fact]
    public void AnItemOnTheScreenFollowsItsStack()
    {
        _saved.AddItemToInventory(Stack(_sword, 2), 2);
        IItemModel item = _items.GetItem(Stack(_sword, 2))!, next = item.GetNextLevelItemModel()!;
        _items.UpgradeItem(item.ItemId!);
        // One item is left in the stack, so the model stays at level 2. After the second upgrade
        // the stack is empty and the model falls back to level 1, and the model of the next level
        // moves along with it.
        Assert.Equal((2, 3), (item.Level().GetValue(), next.Level().GetValue()));
        _items.UpgradeItem(item.ItemId!);
        Assert.Equal((1, 2), (item.Level().GetValue(), next.Level().GetValue()));

        IItemModel last = _items.GetItem(Stack(_sword, 3))!;
        // At the highest level the next level model stays at 3 instead of being null.
        Assert.Equal((true, 3), (last.IsMaxLevel(), last.GetNextLevelItemModel()!.Level().GetValue()));
        IItemModel rare = _items.GetCappedItem(last.ItemId!, ItemRarity.Rare)!, common = _items.GetCappedItem(last.ItemId!, ItemRarity.Common)!;
        // A Rare cap changes nothing for a Rare sword, so the capped model equals the plain one,
        // but not the other way round: the comparison is not symmetric.
        Assert.Equal((true, false, false), (rare.Equals(last), common.Equals(last), last.Equals(rare)));
        Assert.NotEqual(new ItemModel(_sword, _items), new ItemModel(_better, _items));
    }

    [Fact]
    public void OnlyItemsThatThereAreTurnToDust()
    {
        _saved.AddItemToInventory(Stack(_sword, 3), 2);
        _saved.AddItemToInventory(Stack(_sword, 2), 1);
        // Requests are cut to what exists: 2 of the 9, none of _best, and 1. A level 3 sword took
        // 10 + 15 = 25 dust, and half of that is rounded to 13 for each item before multiplying,
        // so two give 26 and not 25. The level 2 sword adds 5 dust. Gold comes back in full, 5 for
        // each of the three.
        Assert.Equal(new(5 * 2 + 5, 13 * 2 + 5), _items.DestroyItemsForDust(new() { [Stack(_sword, 3)] = 9, [Stack(_best, 1)] = 1, [Stack(_sword, 2)] = 1 }, BurnItemUiSource.Forge));
        Assert.Equal([2, 1], ((List<DustedItemDto>)_events.Calls.Single().Arguments[0]!).Select(item => item.amount));
        Assert.Equal((131, 115, 0), (_purse["dust"], _purse["gold"], AmountOf(Stack(_sword, 3))));
        // The stack is already used up, so the result is empty and neither event nor quest call is
        // added.
        Assert.Equal(default, _items.DestroyItemsForDust(new() { [Stack(_sword, 3)] = 1 }, BurnItemUiSource.Forge));
        Assert.Single(_events.Calls);
        Assert.Single(_quests.Calls, call => call.Operation == nameof(IQuestEventHandler.ItemDusted));
    }

    [Fact]
    public void AscensionGivesTheOldItemForAChoiceInTheInbox()
    {
        _saved.AddItemToInventory(Stack(_sword, 3), 1);
        _saved.AddItemToInventory(Stack(_sword, 2), 1);
        _saved.AddItemToInventory(Stack(_better, 3), 1);
        _saved.AddItemToInventory(Stack(_best, 1), 1);
        // The statuses follow the order in which the stacks were added. The level 1 _best reports
        // its rarity and not its level, so rarity is checked before level.
        Assert.Equal(
            [ItemAscensionStatus.OK, ItemAscensionStatus.ErrorItemNotAtMaxLevel, ItemAscensionStatus.ErrorNoAscensionCostsConfigured, ItemAscensionStatus.ErrorItemAtMaxRarity],
            _items.GetAllInventoryItems().Select(item => item.CanAscend()));

        // Something better of another kind is nothing to choose.
        _config.items[_better].itemType = default;
        _purse["stone"] = 0;
        // Both the stone and a matching target are missing here. The resources are reported first,
        // and the missing target shows only once the stone is back.
        Assert.Equal(ItemAscensionStatus.ErrorInsufficientResources, _items.GetItem(Stack(_sword, 3))!.CanAscend());
        _purse["stone"] = 1;
        Assert.Equal(ItemAscensionStatus.ErrorUnitCannotEquipAscendedItems, _items.GetItem(Stack(_sword, 3))!.CanAscend());
        _config.items[_better].itemType = ItemType.Ring_All;

        EventCallback<DelayedItemAscensionDraftResponseDto>? answer = null;
        // Keeps the callback so that the test can look at the state between request and answer.
        _events.On(nameof(IGameEventService.AscendItem), arguments => { answer = (EventCallback<DelayedItemAscensionDraftResponseDto>)arguments[1]!; return null; });
        List<object?> answers = [];
        Assert.Equal(ItemAscensionStatus.OK, _items.AscendItem(Stack(_sword, 3), answers.Add));
        // The item and its costs are gone as soon as the request is sent, before any answer.
        Assert.Equal((0, 90, 0), (AmountOf(Stack(_sword, 3)), _purse["gold"], _purse["stone"]));
        // The stack is empty by now, so a second try is refused, and its callback gets null at
        // once.
        Assert.Equal(ItemAscensionStatus.ErrorItemNotAtMaxLevel, _items.AscendItem(Stack(_sword, 3), answers.Add));
        DelayedItemAscensionDraftInboxItem draft = new();
        answer!(new() { inboxItem = draft }, null);
        // The null belongs to the refused second try, the draft to the first one.
        Assert.Equal([null, draft], answers);
        Assert.Empty(_syncer.Calls);
        // An error as answer makes the progression turn to the account service, which the
        // successful answer did not.
        answer(null, new());
        Assert.Single(_syncer.Calls);
    }

    [Fact]
    public void AnAscendedItemIsClaimedOnceAndWornIfThereIsRoom()
    {
        InboxItemGUID id = new("1");
        // The inbox has no item for this id yet, so nothing is given and no event is sent.
        Assert.Null(_items.ClaimAscendItem(id, _better, "hero"));
        _inbox.On(nameof(IInboxProgression.GetInboxItem), _ => new DelayedItemAscensionDraftInboxItem());
        // The faked EquipItem takes the instance out of the stack, so the claimed item must have
        // been put into the inventory before it is equipped.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), _ => true).On(nameof(IUnitProgression.GetItemSlotForItemType), _ => ItemSlot.Slot2)
            .On(nameof(IUnitProgression.EquipItem), arguments => (new UnitStats(), _items.CreateAndGetItemInstance((ItemInventoryId)arguments[2]!)));
        Assert.Equal(new ItemInstanceId(new(1)), _items.ClaimAscendItem(id, _better, "hero")!.ItemId);
        _units.On(nameof(IUnitProgression.HasItemEquipped), _ => true);
        // The slot is taken now, so the item stays in its stack; the same happens below when the
        // unit is not unlocked.
        Assert.Equal(Stack(_better, 1), _items.ClaimAscendItem(id, _better, "hero")!.ItemId);
        _units.On(nameof(IUnitProgression.HasItemEquipped), _ => false).On(nameof(IUnitProgression.HasUnitUnlocked), _ => false);
        Assert.Equal(Stack(_better, 1), _items.ClaimAscendItem(id, _better, "hero")!.ItemId);
        // The event carries the id of the worn instance, or null when the item was left in the
        // stack.
        Assert.Equal([new ItemUID(1), null, null], _events.Calls.Select(call => call.Arguments[2]));
        Assert.Equal([id, id, id], _inbox.Calls.Where(call => call.Operation == nameof(IInboxProgression.RemoveInboxItemLocally)).Select(call => call.Arguments[0]));
    }

    [Fact]
    public void AWornItemAscendsNoHigherThanItsUnit()
    {
        ItemInstanceId worn = new(new(1));
        _saved.AddItemInstance(worn, _sword, new(3));
        // Ascending turns the Rare sword into an Epic one, which a Rare unit may not wear. An Epic
        // unit may, provided that the target allows its faction.
        var unit = Fake<IUnitModel>.New().On(nameof(IUnitModel.GetRarity), _ => UnitRarity.Rare).On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = "f" });
        _units.On(nameof(IUnitProgression.GetUnitWithItemEquipped), _ => unit.Object);
        Assert.Equal(ItemAscensionStatus.ErrorUnitCannotEquipAscendedItemRarity, _items.GetItem(worn)!.CanAscend());
        unit.On(nameof(IUnitModel.GetRarity), _ => UnitRarity.Epic);
        Assert.Equal(ItemAscensionStatus.OK, _items.GetItem(worn)!.CanAscend());
        _config.items[_better].allowedFactions = [];
        Assert.Equal(ItemAscensionStatus.ErrorUnitCannotEquipAscendedItems, _items.GetItem(worn)!.CanAscend());
    }

    [Fact]
    public void TheBestItemsComeFirst()
    {
        IItemModel? star = _items.CreateAndGetInventoryItem(new("star")), epic = _items.CreateAndGetInventoryItem(_better);
        IItemModel low = _items.CreateAndGetInventoryItem(_sword)!, high = new ItemModel(_sword, _items, new Level(3));
        _saved.AddItemInstance(new(new(9)), _best, new(1));
        IItemModel worn = _items.GetItem(new ItemInstanceId(new(9)))!;
        // Best first: no item at all leads, then stars outrank rarity, as the Common star beats
        // the Epic item, then rarity, then level.
        IItemModel?[] order = [null, star, epic, high, low];
        // Compares neighbours in both directions, so a comparison that contradicts itself when the
        // sides are swapped would fail.
        for (int i = 1; i < order.Length; i++) Assert.Equal((-1, 1), (_items.CompareWith(order[i - 1], order[i]), _items.CompareWith(order[i], order[i - 1])));
        // The worn item is Legendary and would win by rarity, but both of these orders put stacks
        // before instances.
        Assert.Equal((-1, 1), (_items.SortWithEquippedSortedLast(low, worn), _items.SortWithStacksFirst(low, worn)));
    }

    [Fact]
    public void ItemsOutsideTheConfigurationAreNotShown()
    {
        // The stack is in the saved data but has no configuration entry, so it must be left out by
        // each way of reading items instead of causing an error.
        _saved.AddItemToInventory(Stack(new("gone"), 1), 1);
        Assert.Null(_items.CreateAndGetInventoryItem(new("gone")));
        Assert.Null(_items.GetItem(Stack(new("gone"), 1)));
        Assert.Empty(_items.GetAllInventoryItems());
        Assert.Empty(_items.GetAllItemsByCategory());
    }
}
