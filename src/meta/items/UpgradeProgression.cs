/*
 * Answers which upgrades the player holds, what they cost and what they are made from, and carries
 * out adding, crafting, using and cheating. The amounts live in IUpgradeProgressionData, while the
 * facts about an upgrade come from the config dictionary, so an id can be known to one and not to
 * the other. Crafting and using go through AddUpgradeLocally and RemoveUpgradeLocally, which save
 * after each change. UpgradeModel binds one id to the progression and reads through it, so a model
 * keeps no amounts of its own.
 */
using KalnCore;

namespace KalnMeta;

public class UpgradeProgression(
    IUpgradeProgressionData upgradeProgressionData, IUserProgressionSave userProgressionSave, IResourceProgression resourceProgression,
    Dictionary<string, UpgradeConfigDto> upgradesConfig, IGameEventService gameEventService, IKalnLogger logger) : IUpgradeProgression
{
    /// <summary>
    /// UpdateConfig swaps the whole dictionary, so methods must read this field and not the
    /// constructor parameter, which stays at the first config. Indexing it with an unknown id
    /// throws a KeyNotFoundException.
    /// </summary>
    private Dictionary<string, UpgradeConfigDto> _upgradesConfig = upgradesConfig;

    public void UpdateConfig(Dictionary<string, UpgradeConfigDto> upgradesConfig) => _upgradesConfig = upgradesConfig;

    public bool HasUpgrade(string upgradeId) => upgradeProgressionData.HasUpgrade(upgradeId);
    /// <summary>
    /// HasUpgrade goes first because GetUpgradeAmount throws for an upgrade without an entry; here
    /// that becomes 0.
    /// </summary>
    public int GetAmount(string upgradeId) => HasUpgrade(upgradeId) ? upgradeProgressionData.GetUpgradeAmount(upgradeId) : 0;
    public int GetGoldNeeded(string upgradeId) => _upgradesConfig[upgradeId].gold;
    public ItemStat GetItemStat(string upgradeId) => _upgradesConfig[upgradeId].statType;
    public UpgradeRarity GetRarityOf(string upgradeId) => Enum.Parse<UpgradeRarity>(_upgradesConfig[upgradeId].rarity!);
    public IUpgradeModel GetUpgrade(string upgrade) => new UpgradeModel(upgrade, this);

    /// <summary>The player's upgrades. Those that newer content no longer has are left out, because nothing is known about them.</summary>
    public List<IUpgradeModel> GetUpgrades() =>
        [.. upgradeProgressionData.GetUpgrades().Where(upgrade => upgrade.Value > 0 && _upgradesConfig.ContainsKey(upgrade.Key)).Select(upgrade => GetUpgrade(upgrade.Key))];

    /// <summary>
    /// The compared upgrade stands on the left, so a sort with this puts higher rarity values
    /// first: a base of 3 against 1 gives a negative result.
    /// </summary>
    public int CompareWith(IUpgradeModel baseUpgrade, IUpgradeModel comparedUpgrade) => ((int)comparedUpgrade.GetRarity()).CompareTo((int)baseUpgrade.GetRarity());

    public bool IsCraftable(string upgradeId) => _upgradesConfig[upgradeId].crafting != null;
    public bool IsIngredientForCraftableUpgrade(string upgradeId, string ingredientUpgradeId) =>
        _upgradesConfig[upgradeId].crafting?.Exists(ingredient => ingredient.id == ingredientUpgradeId) == true;
    public List<UpgradeIngredient>? GetCraftableIngredients(string upgradeId) =>
        _upgradesConfig[upgradeId].crafting?.ConvertAll(ingredient => new UpgradeIngredient(ingredient.id, ingredient.amount));
    /// <summary>
    /// An upgrade without a recipe gives false, but an empty recipe gives true, since TrueForAll
    /// finds nothing that fails.
    /// </summary>
    public bool HasAllCraftableIngredients(string upgradeId) =>
        GetCraftableIngredients(upgradeId)?.TrueForAll(ingredient => new UpgradeModel(ingredient.Id, this).HasEnoughAmount(ingredient)) == true;
    public bool CanConsumeUpgrade(string upgradeId) => resourceProgression.HasResourceAmount(ResourceType.gold, GetGoldNeeded(upgradeId));

    /// <summary>
    /// The order of the checks decides which reason is reported: if both an ingredient and gold are
    /// missing, the answer is MissingDependencies.
    /// </summary>
    public OperationRequirements CanUpgradeBeCrafted(string upgradeId)
    {
        if (!IsCraftable(upgradeId)) return OperationRequirements.Invalid;
        if (!HasAllCraftableIngredients(upgradeId)) return OperationRequirements.MissingDependencies;
        return CanConsumeUpgrade(upgradeId) ? OperationRequirements.Ready : OperationRequirements.MissingResources;
    }

    public void AddUpgradeLocally(string upgradeId, int amount)
    {
        Breadcrumb("Add upgrade: {0}, amount: {1}", upgradeId, amount);
        upgradeProgressionData.AddUpgrade(upgradeId, amount);
        Save();
    }

    public void RemoveUpgradeLocally(string upgradeId, int amount)
    {
        Breadcrumb("Remove upgrade: {0}, amount: {1}", upgradeId, amount);
        upgradeProgressionData.RemoveUpgrade(upgradeId, amount);
        Save();
    }

    public void CraftUpgrade(string upgradeId)
    {
        Breadcrumb("Craft upgrade: {0}", upgradeId);
        // Checked again here, because the screen may show an older state.
        if (CanUpgradeBeCrafted(upgradeId) != OperationRequirements.Ready) return;
        ExchangeIngredients(upgradeId);
        PayGold(upgradeId);
        // Comes last, after the ingredients, the new upgrade and the gold are settled locally.
        gameEventService.CraftUpgrade(upgradeId, isCheat: false);
    }

    public void ConsumeUpgradeLocally(string upgradeId)
    {
        Breadcrumb("Consume upgrade: {0}", upgradeId);
        // Crafting costs nothing here: the gold is paid when the upgrade is used.
        if (!HasUpgrade(upgradeId) && HasAllCraftableIngredients(upgradeId)) ExchangeIngredients(upgradeId);
        // Leaves if none was held and none could be crafted. From 0 held with the ingredients at
        // hand, the count goes to 1 and, after the payment, back to 0.
        if (!HasUpgrade(upgradeId)) return;
        PayGold(upgradeId);
        RemoveUpgradeLocally(upgradeId, 1);
    }

    public void CheatAddUpgrade(string upgradeId, int amount)
    {
        // An amount below 1 becomes a removal with the sign turned: -3 removes 3. The event
        // service still gets the signed amount.
        if (amount < 1) RemoveUpgradeLocally(upgradeId, -amount);
        else AddUpgradeLocally(upgradeId, amount);
        gameEventService.CheatAddUpgrade(upgradeId, amount);
    }

    public void CheatClearUpgrades()
    {
        // GetUpgrades returns the live dictionary, which the calls change, so the loop runs over a
        // copy. An amount of 3 is passed on as -3, which leaves nothing and drops the entry.
        foreach (var (upgradeId, amount) in upgradeProgressionData.GetUpgrades().ToList()) CheatAddUpgrade(upgradeId, -amount);
    }

    private void ExchangeIngredients(string upgradeId)
    {
        // The recipe can't be null here, because both callers have checked the ingredients before.
        // With two ingredients this method saves three times, once for each removal and once for
        // the addition.
        foreach (UpgradeCraftingIngredientDto ingredient in _upgradesConfig[upgradeId].crafting!) RemoveUpgradeLocally(ingredient.id, ingredient.amount);
        AddUpgradeLocally(upgradeId, 1);
    }

    private void PayGold(string upgradeId) => resourceProgression.ReduceResourceLocally(ResourceType.gold, GetGoldNeeded(upgradeId));
    private void Save() => userProgressionSave.Save(UserProgressionSaveType.All);
    private void Breadcrumb(string format, params object?[] args) => logger.AddBreadcrumb(LogTopic.Upgrades, format, args);
}

public class UpgradeModel(string upgradeId, IUpgradeProgression upgradeProgression) : IUpgradeModel
{
    public string Id => upgradeId;
    public UpgradeRarity GetRarity() => upgradeProgression.GetRarityOf(upgradeId);
    public ItemStat GetItemStat() => upgradeProgression.GetItemStat(upgradeId);
    public int GetGoldNeeded() => upgradeProgression.GetGoldNeeded(upgradeId);
    public int GetAmount() => upgradeProgression.GetAmount(upgradeId);
    public bool IsCraftable() => upgradeProgression.IsCraftable(upgradeId);
    public List<UpgradeIngredient>? GetCraftableIngredients() => upgradeProgression.GetCraftableIngredients(upgradeId);
    public bool HasEnoughAmount(UpgradeIngredient ingredient) => ingredient.Id == upgradeId && GetAmount() >= ingredient.Amount;
}

/// <summary>The chain of crafted upgrades between the one that a hero needs and an ingredient that is missing for it.</summary>
public class CraftableUpgradeIngredientPath
{
    public IUpgradeModel? UpgradeToCraft;

    /// <summary>The upgrades to craft in between with their amounts, the nearest to the missing ingredient first.</summary>
    public List<UpgradeIngredient> UpgradeIngredientPath = [];
    public UpgradeIngredient TargetUpgradeIngredient;
}
