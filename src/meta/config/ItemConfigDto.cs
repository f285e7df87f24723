/*
 * Data shapes for item settings: items with their levels and stats, upgrade costs, stat cap
 * multipliers and XP books, holding values only, without checks or calculations.
 */
namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class ItemConfigDto
{
    public ItemType itemType;
    public ItemRarity rarity;
    public int starLvl;
    public List<ItemLevelConfigDto> levels = null!;
    public List<string> allowedFactions = null!;
    public ItemConfigId nextInSeries;
}

public class ItemLevelConfigDto
{
    public Dictionary<ItemStat, int> stats = null!;
    public int dustCost;
    public int goldCost;
}

/// <summary>
/// Being a dictionary itself, it takes its keys straight from the configuration object, with no
/// member in between.
/// </summary>
public class ItemStatCapMultipliersDto : Dictionary<string, List<int>>;

public class UpgradeConfigDto
{
    public string? rarity;
    public int gold;
    public ItemStat statType;
    public List<UpgradeCraftingIngredientDto>? crafting;
}

public class UpgradeCraftingIngredientDto
{
    public string id = null!;
    public int amount;
}

public class ConsumablesDto
{
    public List<XpBookDto> xpBooks = null!;
}

public class XpBookDto
{
    public string id = null!;
    public int xpIncrease;
    public int gold;
    public string? rarity;
}
