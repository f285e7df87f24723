namespace KalnMeta;

/// <summary>Currencies and other resources. An id without an entry counts 0.</summary>
public interface IResourceProgression
{
    void AddResourceLocally(ResourceType resourceType, int amount, bool ignoreResourceCap = false);
    void AddResourceLocally(ResourceAmount resourceAmount, bool ignoreResourceCap = false);
    void AddResourceLocally(ResourceCategory category, string resource, int amount, bool ignoreResourceCap = false);
    void ReduceResourceLocally(ResourceType resourceType, int amount);
    void ReduceResourceLocally(ResourceCategory category, string resource, int amount);
    void SetResourceLocally(ResourceType resourceType, int amount);

    int GetResourceAmount(ResourceType resourceType);
    int GetResourceAmount(ResourceCategory category, string resource);

    /// <summary>The live amounts: not to be changed.</summary>
    IReadOnlyDictionary<string, int> GetAllAmountsOfCategory(ResourceCategory category);
    bool HasGlobalResourceCap(string resourceTypeId);
    int? GetGlobalResourceCap(string resourceTypeId);

    /// <summary>Whether the player has all of them.</summary>
    bool HasResourceAmount(List<ResourceAmount> resources);
    bool HasResourceAmount(ResourceType resourceType, int amount);
    bool HasResourceAmount(ResourceCategory category, string resource, int amount);

    /// <param name="recipeAmount">The resource to craft, and how often.</param>
    ICraftResourceResult Craft(ResourceAmount recipeAmount, bool fromWhereToFind);
    ICraftResourceResult CanCraft(ResourceAmount recipeAmount);
    ResourceAmount GetCraftResult(ResourceAmount recipeAmount);
    ResourceCost GetCraftCost(ResourceAmount recipeAmount);

    /// <summary>The list comes from the pool, and the caller gives it back.</summary>
    List<ResourceCost> GetCraftIngredients(ResourceAmount recipeAmount);
    void Cheat_UpdateResourceAmount(ResourceType resourceType, int amount);
    void Cheat_UpdateResourceAmount(ResourceCategory category, string resourceId, int amount);
}

/// <summary>What came, or would come, of crafting.</summary>
public interface ICraftResourceResult;

public readonly struct SuccessCraftResourceResult : ICraftResourceResult;

/// <summary>The player cannot pay, whatever the resource is.</summary>
public readonly struct NotEnoughGoldCraftResourceResult : ICraftResourceResult;

/// <summary>Names all that is needed of each.</summary>
public readonly struct MissingIngredientsCraftResourceResult(List<ResourceAmount> missingIngredients) : ICraftResourceResult
{
    public readonly List<ResourceAmount> MissingIngredients = missingIngredients;
}

public readonly struct NoRecipeCraftResourceResult : ICraftResourceResult;

public static class ResourceProgressionExtensions
{
    /// <summary>For what came to nothing, such as a purchase that a server refused: the player has not spent it, and no cap holds.</summary>
    public static void GiveBackLocally(this IResourceProgression resourceProgression, ResourceType resourceType, int amount) =>
        resourceProgression.ReduceResourceLocally(resourceType, -amount);

    /// <inheritdoc cref="GiveBackLocally(IResourceProgression, ResourceType, int)"/>
    public static void GiveBackLocally(this IResourceProgression resourceProgression, ResourceAmount paid) =>
        resourceProgression.ReduceResourceLocally(paid.Category, paid.Id!, -paid.Amount);

    public static bool HasGlobalResourceCap(this IResourceProgression resourceProgression, ResourceType resourceType) =>
        resourceProgression.HasGlobalResourceCap(resourceType.ToConfigString());

    public static int? GetGlobalResourceCap(this IResourceProgression resourceProgression, ResourceType resourceType) =>
        resourceProgression.GetGlobalResourceCap(resourceType.ToConfigString());

    /// <param name="cap">-1 when there is none.</param>
    public static bool TryGetGlobalResourceCap(this IResourceProgression resourceProgression, string resourceTypeId, out int cap)
    {
        int? found = resourceProgression.GetGlobalResourceCap(resourceTypeId);
        cap = found ?? -1;
        return found != null;
    }
}
