namespace KalnMeta;

/// <summary>More of one resource, for loot from certain sources.</summary>
public readonly struct LootBonus(
    ResourceCategory resourceCategory, string resourceId, int multiplierPercentage, LootSource lootBonusSource,
    IReadOnlyCollection<LootSource>? lootSourcesToApplyTo, IAdditionalLootSourceData? additionalLootSourceData)
{
    public LootBonus(
        ResourceType resourceType, int multiplierPercentage, LootSource lootBonusSource, IReadOnlyCollection<LootSource>? lootSourcesToApplyTo,
        IAdditionalLootSourceData? additionalLootSourceData)
        : this(ResourceCategory.Global, resourceType.ToConfigString(), multiplierPercentage, lootBonusSource, lootSourcesToApplyTo, additionalLootSourceData) { }

    public readonly IAdditionalLootSourceData? AdditionalLootSourceData = additionalLootSourceData;
    /// <summary>The source of what the bonus adds.</summary>
    public readonly LootSource LootBonusSource = lootBonusSource;
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly string ResourceId = resourceId;
    public readonly int MultiplierPercentage = multiplierPercentage;
    public readonly IReadOnlyCollection<LootSource>? LootSourcesToApplyTo = lootSourcesToApplyTo;

    public bool AppliesTo(LootSource lootSource) => LootSourcesToApplyTo?.Contains(lootSource) == true;
}
