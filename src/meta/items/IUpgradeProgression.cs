namespace KalnMeta;

/// <summary>The upgrades with which heroes reach the next rank.</summary>
public interface IUpgradeProgression
{
    void AddUpgradeLocally(string upgradeId, int amount);

    /// <summary>Takes one piece of an upgrade, and crafts it before if necessary and possible.</summary>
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

    /// <summary>Whether the player has the gold to use the upgrade.</summary>
    bool CanConsumeUpgrade(string upgradeId);

    /// <summary>Orders upgrades, rarer ones first.</summary>
    int CompareWith(IUpgradeModel baseUpgrade, IUpgradeModel comparedUpgrade);
    bool IsCraftable(string upgradeId);
    bool IsIngredientForCraftableUpgrade(string upgradeId, string ingredientUpgradeId);

    /// <returns>Null for an upgrade that can't be crafted.</returns>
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
