/*
 * Describes a loot bonus as read-only data: which resource it raises, by what percentage, and for
 * which loot sources. It calculates no amounts itself; callers ask AppliesTo and then use the
 * fields.
 */
namespace KalnMeta;

/// <summary>A bonus that gives more of one resource in loot from certain sources.</summary>
public readonly struct LootBonus(
    ResourceCategory resourceCategory, string resourceId, int multiplierPercentage, LootSource lootBonusSource,
    IReadOnlyCollection<LootSource>? lootSourcesToApplyTo, IAdditionalLootSourceData? additionalLootSourceData)
{
    /// <summary>
    /// Shortcut for a global resource, whose id is the config string of its type.
    /// </summary>
    public LootBonus(
        ResourceType resourceType, int multiplierPercentage, LootSource lootBonusSource, IReadOnlyCollection<LootSource>? lootSourcesToApplyTo,
        IAdditionalLootSourceData? additionalLootSourceData)
        : this(ResourceCategory.Global, resourceType.ToConfigString(), multiplierPercentage, lootBonusSource, lootSourcesToApplyTo, additionalLootSourceData) { }

    public readonly IAdditionalLootSourceData? AdditionalLootSourceData = additionalLootSourceData;
    /// <summary>The source that is shown for the additional amount.</summary>
    public readonly LootSource LootBonusSource = lootBonusSource;
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly string ResourceId = resourceId;
    public readonly int MultiplierPercentage = multiplierPercentage;
    public readonly IReadOnlyCollection<LootSource>? LootSourcesToApplyTo = lootSourcesToApplyTo;

    /// <summary>
    /// A bonus without a list of sources applies to none, not to all. This also holds for a default
    /// value of the struct.
    /// </summary>
    public bool AppliesTo(LootSource lootSource) => LootSourcesToApplyTo?.Contains(lootSource) == true;
}
