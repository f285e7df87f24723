using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>How good a hero is to be, as far as his rarity allows.</summary>
/// <param name="Step">Through stars and rarities, from 0. None leaves them as they are.</param>
/// <param name="Level">Of experience, and of those abilities that are there.</param>
/// <param name="Rank">From 0.</param>
/// <param name="Items">For places where nothing is worn.</param>
/// <param name="MayFall">Otherwise whoever is above the step stays there.</param>
public sealed record HeroGrowth(int? Step, int Level, int Rank, ItemRarity? Items = null, int ItemLevel = 1, bool MayFall = true);

public static class HeroGrowthTools
{
    /// <summary>Heroes grow at once, or become less. Those who have not joined do.</summary>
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

    /// <summary>All but what they wear.</summary>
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
