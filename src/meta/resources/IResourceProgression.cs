namespace KalnMeta;

/// <summary>The player's currencies and other resources. A resource without an entry counts as 0.</summary>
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

    /// <summary>Returns the saved amounts themselves, which must not be changed.</summary>
    IReadOnlyDictionary<string, int> GetAllAmountsOfCategory(ResourceCategory category);
    bool HasGlobalResourceCap(string resourceTypeId);
    int? GetGlobalResourceCap(string resourceTypeId);

    /// <summary>Whether the player has all of these amounts.</summary>
    bool HasResourceAmount(List<ResourceAmount> resources);
    bool HasResourceAmount(ResourceType resourceType, int amount);
    bool HasResourceAmount(ResourceCategory category, string resource, int amount);

    /// <param name="recipeAmount">The resource to craft, and how many of it.</param>
    ICraftResourceResult Craft(ResourceAmount recipeAmount, bool fromWhereToFind);
    ICraftResourceResult CanCraft(ResourceAmount recipeAmount);
    ResourceAmount GetCraftResult(ResourceAmount recipeAmount);
    ResourceCost GetCraftCost(ResourceAmount recipeAmount);

    /// <summary>Returns the ingredients. The list comes from the pool, and the caller has to return it.</summary>
    List<ResourceCost> GetCraftIngredients(ResourceAmount recipeAmount);
    void Cheat_UpdateResourceAmount(ResourceType resourceType, int amount);
    void Cheat_UpdateResourceAmount(ResourceCategory category, string resourceId, int amount);
}

/// <summary>The result of crafting, or of a test whether it is possible.</summary>
public interface ICraftResourceResult;

public readonly struct SuccessCraftResourceResult : ICraftResourceResult;

/// <summary>The player can't pay the costs, whatever resource they are in.</summary>
public readonly struct NotEnoughGoldCraftResourceResult : ICraftResourceResult;

/// <summary>Lists each ingredient with the whole amount that is needed.</summary>
public readonly struct MissingIngredientsCraftResourceResult(List<ResourceAmount> missingIngredients) : ICraftResourceResult
{
    public readonly List<ResourceAmount> MissingIngredients = missingIngredients;
}

public readonly struct NoRecipeCraftResourceResult : ICraftResourceResult;

public static class ResourceProgressionExtensions
{
    /// <summary>Returns a cost to the player after a failure, such as a purchase that a server refused. It no longer counts as spent, and may exceed the cap.</summary>
    public static void GiveBackLocally(this IResourceProgression resourceProgression, ResourceType resourceType, int amount) =>
        resourceProgression.ReduceResourceLocally(resourceType, -amount);

    /// <inheritdoc cref="GiveBackLocally(IResourceProgression, ResourceType, int)"/>
    public static void GiveBackLocally(this IResourceProgression resourceProgression, ResourceAmount paid) =>
        resourceProgression.ReduceResourceLocally(paid.Category, paid.Id!, -paid.Amount);

    public static bool HasGlobalResourceCap(this IResourceProgression resourceProgression, ResourceType resourceType) =>
        resourceProgression.HasGlobalResourceCap(resourceType.ToConfigString());

    public static int? GetGlobalResourceCap(this IResourceProgression resourceProgression, ResourceType resourceType) =>
        resourceProgression.GetGlobalResourceCap(resourceType.ToConfigString());

    /// <param name="cap">The greatest amount; -1 for no limit.</param>
    public static bool TryGetGlobalResourceCap(this IResourceProgression resourceProgression, string resourceTypeId, out int cap)
    {
        int? found = resourceProgression.GetGlobalResourceCap(resourceTypeId);
        cap = found ?? -1;
        return found != null;
    }
}
