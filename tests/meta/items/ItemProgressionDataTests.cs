/*
 * These tests cover how saved items move between stacks, counted by config id and level, and
 * single instances with their own id, and that unit data survives being written to JSON and read
 * back. The first test is one chain in which each step relies on the amounts left by the step
 * before.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class ItemProgressionDataTests
{
    private static readonly ItemInventoryId _stack = new(new("i"), new(2));

    [Fact]
    public void ItemsMoveBetweenStacksAndUnits()
    {
        ItemProgressionData items = new();
        items.AddItemToInventory(_stack, 3);
        Assert.Equal(1, items.CreateItemInstance(_stack)!.itemUID.GetIntValue());
        items.AddItemInstance(new(new(7)), new("i"), new(1));
        // New ids go above the highest in use, so 8 follows the added 7.
        Assert.Equal(8, items.CreateItemInstance(_stack)!.itemUID.GetIntValue());
        // Two of the three became instances, so this upgrade takes the last one and the stack
        // disappears.
        Assert.Equal(new ItemInventoryId(new("i"), new(3)), items.Upgrade(_stack));
        Assert.Null(items.GetItem(_stack));
        Assert.Null(items.CreateItemInstance(_stack));

        UnitProgressData unit = new() { items = { [ItemSlot.Slot1] = new(7) } };
        // Only 7 is worn. The instances 1 and 8 go back to the level 2 stack, which makes 2.
        items.MigrateIfNeeded(new() { ["u"] = unit });
        Assert.Equal([7], items.items.Keys.Select(id => id.GetIntValue()));
        Assert.Equal(2, items.inventory.Single(stack => stack.level == new Level(2)).amount);
        items.RemoveItem(new ItemInstanceId(new(7)), 1);
        items.RemoveItem(_stack, 2);
        Assert.Equal([new Level(3)], items.GetAllItems().Select(item => item.level));
    }

    [Fact]
    public void UnitsAreSavedWithAllTheyHave()
    {
        UnitProgressionData saved = new();
        saved.AddUnit("u").Initialize("u", 3, 5, 100, new(4), 2, new(3), default, [1, 2], new() { [ItemSlot.Slot3] = new(7) });
        saved.SetLineup("pvp", ["u"]);
        UnitProgressionData read = SavedDataJson.Deserialize<UnitProgressionData>(SavedDataJson.Serialize(saved))!;
        IUnitProgressData unit = read.GetUnit("u");
        Assert.Equal((5, 4, 3, true), (unit.progressionIndexDirectionAscension, unit.xpLevel.GetValue(), unit.primaryAbility.GetValue(), unit.secondaryAbility.IsLocked));
        Assert.Equal((7, "u"), (unit.items[ItemSlot.Slot3].GetIntValue(), read.GetLineup("pvp").Single()));
    }
}
