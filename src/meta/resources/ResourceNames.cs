/*
 * Builds the tables that turn enum members into configuration names and back, and sorts categories
 * by rarity and kind. GetConfigString computes a name, ToConfigString looks it up in a table built
 * once, and the Get methods go from text to enum, with null for a null or unknown name. The static
 * tables depend on each other in one direction: those of ResourceCategoryExtensions call
 * GetConfigString, which must therefore not use ToConfigString for a single enum value.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Translates between resources and their names in the configuration. Letter case matters.</summary>
public static class NamingConventions_Resources
{
    /// <summary>
    /// ToDictionary throws on a duplicate key, so two members must not end up with the same config
    /// name, or the class can't be initialised.
    /// </summary>
    private static readonly Dictionary<string, ResourceType> _resourceTypes = Enum.GetValues<ResourceType>().ToDictionary(GetConfigString);
    private static readonly Dictionary<string, ResourceCategory> _resourceCategories = Enum.GetValues<ResourceCategory>().ToDictionary(GetConfigString);
    /// <summary>
    /// GetValues repeats a value that has several names, and the repeated name would be a duplicate
    /// key; Distinct prevents that.
    /// </summary>
    private static readonly Dictionary<string, UnitAffinity> _unitAffinities = Enum.GetValues<UnitAffinity>().Distinct().ToDictionary(GetConfigString);

    public static string GetConfigString(ResourceType resourceType) => resourceType.ToString().ToLowerInvariantcaseFirstLetter();
    public static string GetConfigString(ResourceCategory resourceCategory) => resourceCategory.ToString().ToLowerInvariantcaseFirstLetter();
    public static string GetConfigString(UnitAffinity unitAffinity) => unitAffinity.ToString();

    /// <summary>Returns the reward name of a resource that is not global.</summary>
    public static string GetConfigString(ResourceCategory resourceCategory, string? rewardId) => $"{resourceCategory.ToConfigString()}_{rewardId}";

    public static ResourceType? GetResourceType(string? id) => id != null && _resourceTypes.TryGetValue(id, out var type) ? type : null;
    public static ResourceCategory? GetResourceCategory(string? id) => id != null && _resourceCategories.TryGetValue(id, out var category) ? category : null;
    public static UnitAffinity? GetUnitAffinity(string? id) => id != null && _unitAffinities.TryGetValue(id, out var affinity) ? affinity : null;
}

public static class ResourceCategoryExtensions
{
    private static readonly Dictionary<ResourceCategory, string> _resourceCategoryConfigNames =
        Enum.GetValues<ResourceCategory>().ToDictionary(category => category, NamingConventions_Resources.GetConfigString);
    private static readonly Dictionary<ResourceType, string> _resourceTypeConfigNames =
        Enum.GetValues<ResourceType>().ToDictionary(type => type, NamingConventions_Resources.GetConfigString);

    /// <summary>
    /// Throws KeyNotFoundException for a number that is not a defined member, such as one made by a
    /// cast.
    /// </summary>
    public static string ToConfigString(this ResourceCategory resourceCategory) => _resourceCategoryConfigNames[resourceCategory];
    public static string ToConfigString(this ResourceType resourceType) => _resourceTypeConfigNames[resourceType];

    /// <summary>
    /// Categories without a rarity of their own count as Common, as abilityTokenCommon does.
    /// </summary>
    public static Rarity ToRarity(this ResourceCategory resourceCategory) => resourceCategory switch
    {
        ResourceCategory.heroAscensionOrbUncommon or ResourceCategory.abilityTokenUncommon => Rarity.Uncommon,
        ResourceCategory.heroAscensionOrbRare or ResourceCategory.abilityTokenRare => Rarity.Rare,
        ResourceCategory.heroAscensionOrbEpic or ResourceCategory.abilityTokenEpic => Rarity.Epic,
        ResourceCategory.heroAscensionOrbLegendary or ResourceCategory.abilityTokenLegendary => Rarity.Legendary,
        _ => Rarity.Common,
    };

    public static bool IsAbilityToken(this ResourceCategory resourceCategory) =>
        resourceCategory is >= ResourceCategory.abilityTokenCommon and <= ResourceCategory.abilityTokenLegendary;

    public static bool IsHeroAscensionOrb(this ResourceCategory resourceCategory) =>
        resourceCategory is >= ResourceCategory.heroAscensionOrbUncommon and <= ResourceCategory.heroAscensionOrbLegendary;
}

public static class RarityExtensions
{
    /// <summary>
    /// The casts here keep the number and ignore the name, so the rarity enums must give equal
    /// rarities equal numbers.
    /// </summary>
    public static Rarity ToRarity(this UnitRarity rarity) => (Rarity)rarity;
    public static Rarity ToRarity(this ItemRarity rarity) => (Rarity)rarity;
    public static Rarity ToRarity(this UpgradeRarity rarity) => (Rarity)rarity;
    public static Rarity ToRarity(this XpBookRarity rarity) => (Rarity)rarity;
    public static UnitRarity ToUnitRarity(this Rarity rarity) => (UnitRarity)rarity;
}
