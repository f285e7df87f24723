namespace KalnMeta;

/// <summary>Materials of rank upgrades.</summary>
public interface IUpgradeProgression
{
    void AddUpgradeLocally(string upgradeId, int amount);

    /// <summary>Crafts it first where that is needed and possible.</summary>
    void ConsumeUpgradeLocally(string upgradeId);
    void CraftUpgrade(string upgradeId);
    OperationRequirements CanUpgradeBeCrafted(string upgradeId);
    void RemoveUpgradeLocally(string upgradeId, int amount);
    bool HasUpgrade(string upgradeId);
    UpgradeRarity GetRarityOf(string upgradeId);
    int GetAmount(string upgradeId);
    int GetGoldNeeded(string upgradeId);
    ItemStat GetItemStat(string upgradeId);
    List<IUpgradeModel> GetUpgrades();
    IUpgradeModel GetUpgrade(string upgrade);

    /// <summary>Whether the player has the gold for it.</summary>
    bool CanConsumeUpgrade(string upgradeId);

    /// <summary>Rarer ones first.</summary>
    int CompareWith(IUpgradeModel baseUpgrade, IUpgradeModel comparedUpgrade);
    bool IsCraftable(string upgradeId);
    bool IsIngredientForCraftableUpgrade(string upgradeId, string ingredientUpgradeId);

    /// <returns>None for an upgrade that cannot be crafted.</returns>
    List<UpgradeIngredient>? GetCraftableIngredients(string upgradeId);
    bool HasAllCraftableIngredients(string upgradeId);
    void CheatAddUpgrade(string upgradeId, int amount);
    void CheatClearUpgrades();
}

public readonly record struct UpgradeIngredient(string Id, int Amount);

public interface IUpgradeModel
{
    string Id { get; }
    UpgradeRarity GetRarity();
    ItemStat GetItemStat();
    int GetGoldNeeded();
    int GetAmount();
    bool IsCraftable();
    List<UpgradeIngredient>? GetCraftableIngredients();
    bool HasEnoughAmount(UpgradeIngredient ingredient);
}
