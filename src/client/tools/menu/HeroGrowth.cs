using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>How good a hero is to be, as far as his rarity allows.</summary>
/// <param name="Step">Through stars and rarities, from 0. None leaves them as they are.</param>
/// <param name="Level">Of experience, and of those abilities that are there.</param>
/// <param name="Rank">From 0.</param>
/// <param name="Items">For places where nothing is worn.</param>
public sealed record HeroGrowth(int? Step, int Level, int Rank, ItemRarity? Items = null, int ItemLevel = 1);

public static class HeroGrowthTools
{
    /// <summary>Heroes grow at once, or become less. Those who have not joined do.</summary>
    public static void Grow(this LocalPlayer player, IEnumerable<string> heroIds, HeroGrowth growth)
    {
        foreach (var id in heroIds) player.Grow(id, growth);
        player.Progression.playerProgression.UpdatePowerLevelLocally();
        MadeUpPlayer.Claim(player.Progression);
        player.Keep();
    }

    private static void Grow(this LocalPlayer player, string id, HeroGrowth growth)
    {
        var units = player.Progression.UnitProgression;
        if (!units.HasUnitUnlocked(id))
        {
            player.Progression.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, id, 1);
            units.AscentOrEvolveOrUnlockUnit(id);
        }
        var hero = player.Data.units.units[id];
        var step = hero.progressionIndex = Math.Clamp(growth.Step ?? hero.progressionIndex, 0, units.GetMaxProgressionLevel(id));
        (hero.xp, hero.xpLevel, hero.rank) = (0, new(1), Math.Clamp(growth.Rank, 0, units.GetMaxRankForProgressionIndex(step, id)));
        hero.upgrades.Clear();
        units.GrantXpLocally(id, units.GetXpForUnit(id).MaxXpForNextLevels!.Take(growth.Level - 1).Sum());
        Level ability = new(Math.Min(growth.Level, units.GetMaxAbilityLevelForProgressionIndex(step, id).GetValue()));
        hero.primaryAbility = step >= units.ProgressionLevelNeededToUnlockPrimaryAbility(false) ? ability : Level.CreateLocked();
        hero.secondaryAbility = step >= units.ProgressionLevelNeededToUnlockSecondaryAbility(false) ? ability : Level.CreateLocked();
        if (growth.Items is { } rarity) player.Equip(id, rarity, growth.ItemLevel);
    }

    private static void Equip(this LocalPlayer player, string id, ItemRarity rarity, int level)
    {
        var units = player.Progression.UnitProgression;
        var allowed = (UnitRarity)Math.Min((int)rarity, (int)units.GetRarity(id));
        foreach (var item in units.GetFirstEquippableItemForEachSlotForUnitFromConfig(id, allowed, ItemLevelOption.MaxLevel))
        {
            if (units.GetItemSlotForItemType(id, item.ItemType()) is not { } slot || units.HasItemEquipped(id, slot)) continue;
            ItemInventoryId made = new(item.ConfigId, new(Math.Min(level, item.MaxLevel().GetValue())));
            player.Data.items.AddItemToInventory(made, 1);
            units.EquipItem(id, slot, made);
        }
    }
}
