using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The values that heroes are to get, as far as their rarity allows.</summary>
/// <param name="Step">The number of the star, counted through all rarities from 0. Null to leave it as it is.</param>
/// <param name="Level">The level of the hero and of the unlocked abilities.</param>
/// <param name="Rank">The rank, from 0.</param>
/// <param name="Items">The rarity of the items for empty slots; null for no items.</param>
/// <param name="MayFall">Whether heroes above the step are lowered to it.</param>
public sealed record HeroGrowth(int? Step, int Level, int Rank, ItemRarity? Items = null, int ItemLevel = 1, bool MayFall = true);

public static class HeroGrowthTools
{
    /// <summary>Gives heroes these values at once, whether they are higher or lower than before. Locked heroes are unlocked.</summary>
    public static void Grow(this LocalPlayer player, IEnumerable<string> heroIds, HeroGrowth growth)
    {
        string[] heroes = [.. heroIds];
        player.Progression.UnitProgression.Grow(heroes, growth);
        if (growth.Items is { } rarity)
            foreach (var id in heroes) player.Equip(id, rarity, growth.ItemLevel);
        player.Progression.playerProgression.UpdatePowerLevelLocally();
        MadeUpPlayer.Claim(player.Progression);
        player.Keep();
    }

    /// <summary>Gives heroes all of these values but the items.</summary>
    public static void Grow(this IUnitProgression units, string[] heroIds, HeroGrowth growth)
    {
        units.Cheat_EvolveUnits(heroIds, growth.Step ?? 0, allowDowngrading: growth is { Step: not null, MayFall: true });
        units.Cheat_XpLevelOnUnits(heroIds, growth.Level);
        units.Cheat_ApplyRankToUnits(heroIds, growth.Rank);
        units.Cheat_ActiveAbilityOnUnits(heroIds, growth.Level);
        units.Cheat_PassiveAbilityOnUnits(heroIds, growth.Level);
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
