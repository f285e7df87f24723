/*
 * Reads, adds, spends and crafts resources on top of the saved amounts in
 * IResourcesProgressionData. Gains meet in Add and spending meets in Reduce; both log a
 * breadcrumb, change the data and then save, and Reduce also reports to the quests. Crafting
 * scales a recipe by the requested amount, tests it in CanCraft and pays through the same two
 * paths. Recipes and caps come from the configuration and can be replaced through UpdateConfig
 * while the amounts stay.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Changes the player's resources. Usual gains above a resource's cap are lost.</summary>
public class ResourceProgression : IResourceProgression
{
    private readonly IResourcesProgressionData _resourcesProgressionData;
    private readonly IUserProgressionSave _progressionSave;
    private readonly IGameEventService _gameEventService;
    private readonly IKalnLogger _logger;
    private readonly IQuestEventHandler _questEventHandler;
    /// <summary>
    /// Null when the configuration has no crafting; GetRecipe then finds nothing, and crafting ends
    /// in NoRecipeCraftResourceResult.
    /// </summary>
    private ResourceCraftingDto? _config;
    /// <summary>
    /// The greatest amounts by resource id alone, without the category. An id without an entry has
    /// no limit.
    /// </summary>
    private Dictionary<string, int> _globalResourceCaps = [];

    public ResourceProgression(
        IResourcesProgressionData resourcesProgressionData, IGameEventService gameEventService, IUserProgressionSave progressionSave, IKalnLogger logger,
        IQuestEventHandler questEventHandler, ResourceCraftingDto? config, Dictionary<string, int>? resourceCaps)
    {
        (_resourcesProgressionData, _gameEventService, _progressionSave) = (resourcesProgressionData, gameEventService, progressionSave);
        (_logger, _questEventHandler) = (logger, questEventHandler);
        UpdateConfig(config, resourceCaps);
    }

    /// <summary>
    /// Replaces both settings together; missing caps become an empty dictionary, so lookups need no
    /// null test. Amounts already above a new cap are left as they are.
    /// </summary>
    public void UpdateConfig(ResourceCraftingDto? config, Dictionary<string, int>? globalResourceCaps) => (_config, _globalResourceCaps) = (config, globalResourceCaps ?? []);

    // Reading the amounts

    public int GetResourceAmount(ResourceType resourceType) => _resourcesProgressionData.GetResourceAmount(resourceType);
    public int GetResourceAmount(ResourceCategory category, string resource) => _resourcesProgressionData.GetResourceAmount(category, resource);
    public IReadOnlyDictionary<string, int> GetAllAmountsOfCategory(ResourceCategory category) => _resourcesProgressionData.GetAllAmountsOfCategory(category);
    public bool HasResourceAmount(List<ResourceAmount> resources) => resources.TrueForAll(HasResourceAmount);
    public bool HasResourceAmount(ResourceAmount resource) => HasResourceAmount(resource.Category, resource.Id!, resource.Amount);
    public bool HasResourceAmount(ResourceType resourceType, int amount) => HasResourceAmount(ResourceCategory.Global, resourceType.ToConfigString(), amount);
    /// <summary>Whether the player can pay an amount. Negative amounts can't be paid. A negative stock, as a broken state can have, counts as 0, so that free products can still be claimed.</summary>
    public bool HasResourceAmount(ResourceCategory category, string resource, int amount) => amount >= 0 && Math.Max(0, GetResourceAmount(category, resource)) >= amount;
    public bool HasGlobalResourceCap(string resourceTypeId) => _globalResourceCaps.ContainsKey(resourceTypeId);
    public int? GetGlobalResourceCap(string resourceTypeId) => _globalResourceCaps.TryGetValue(resourceTypeId, out int cap) ? cap : null;

    // Gaining and spending

    public void AddResourceLocally(ResourceType resourceType, int amount, bool ignoreResourceCap = false) =>
        Add(ResourceCategory.Global, resourceType.ToConfigString(), amount, ignoreResourceCap, resourceType);

    public void AddResourceLocally(ResourceAmount resourceAmount, bool ignoreResourceCap = false) =>
        AddResourceLocally(resourceAmount.Category, resourceAmount.Id!, resourceAmount.Amount, ignoreResourceCap);

    public void AddResourceLocally(ResourceCategory category, string resource, int amount, bool ignoreResourceCap = false) =>
        Add(category, resource, amount, ignoreResourceCap, null);

    private void Add(ResourceCategory category, string resource, int amount, bool ignoreResourceCap, ResourceType? type)
    {
        if (amount == 0) return;
        int current = GetResourceAmount(category, resource);
        int added = ignoreResourceCap ? amount : ProcessGlobalResourceCap(resource, current, amount);
        if (ignoreResourceCap) Breadcrumb("Add resource (ignoring resource cap)", type, resource, category, ("amount", amount));
        else if (added == amount) Breadcrumb("Add resource", type, resource, category, ("amount", amount), ("current", current));
        else
        {
            string what = added == 0 ? "No resource added due to resource cap" : "Add resource with adjusted amount due to resource cap";
            Breadcrumb(what, type, resource, category, ("amount", amount), ("current", current), ("cappedAmount", added));
            if (added == 0) return;
        }
        _resourcesProgressionData.AddResource(category, resource, added);
        Save();
    }

    public void ReduceResourceLocally(ResourceType resourceType, int amount) =>
        Reduce(ResourceCategory.Global, resourceType.ToConfigString(), amount, resourceType);

    public void ReduceResourceLocally(ResourceAmount resourceAmount) =>
        ReduceResourceLocally(resourceAmount.Category, resourceAmount.Id!, resourceAmount.Amount);

    public void ReduceResourceLocally(ResourceCategory category, string resource, int amount) => Reduce(category, resource, amount, null);

    /// <summary>
    /// The shared path of spending. A negative amount passes through as a refund: with 20 held, -5
    /// leaves 25, and the quests receive -5 too. The cap is not consulted.
    /// </summary>
    private void Reduce(ResourceCategory category, string resource, int amount, ResourceType? type)
    {
        if (amount == 0) return;
        Breadcrumb("Reduce resource", type, resource, category, ("amount", amount), ("current", GetResourceAmount(category, resource)));
        _questEventHandler.ReduceResource(category, resource, amount);
        _resourcesProgressionData.ReduceResource(category, resource, amount);
        Save();
    }

    /// <summary>
    /// Overwrites the amount as given, with no cap, no lower limit and no report to the quests.
    /// </summary>
    public void SetResourceLocally(ResourceType resourceType, int amount)
    {
        Breadcrumb("Set resource amount: {0}, amount: {1}, current: {2}", resourceType, amount, GetResourceAmount(resourceType));
        _resourcesProgressionData.SetResource(resourceType, amount);
        Save();
    }

    public void Cheat_UpdateResourceAmount(ResourceType resourceType, int amount) => Cheat_UpdateResourceAmount(ResourceCategory.Global, resourceType.ToConfigString(), amount);

    /// <summary>Sets an amount. The change does not count for quests, and may exceed the cap.</summary>
    public void Cheat_UpdateResourceAmount(ResourceCategory category, string resourceId, int amount)
    {
        // Raises the target to at least 0 and turns it into a difference: with 30 held, a target
        // of 10 gives -20, and the second branch removes 20.
        int change = Math.Max(0, amount) - GetResourceAmount(category, resourceId);
        if (change > 0) _resourcesProgressionData.AddResource(category, resourceId, change);
        else _resourcesProgressionData.ReduceResource(category, resourceId, -change);
        Save();
    }

    // Crafting

    public ResourceAmount GetCraftResult(ResourceAmount recipeAmount) =>
        GetRecipe(recipeAmount) is { } recipe ? new ResourceAmount(recipe.resource) * recipeAmount.Amount : recipeAmount with { Amount = 0 };

    /// <summary>Returns the price in gems. A resource without a recipe costs more than any player has.</summary>
    public ResourceCost GetCraftCost(ResourceAmount recipeAmount) =>
        GetRecipe(recipeAmount) is { } recipe ? CreateCost(recipe.cost, recipeAmount.Amount) : new(new(ResourceType.gems, int.MaxValue), 0);

    /// <summary>
    /// Gives an empty list when there is no recipe. The entries also carry the stock at this
    /// moment, so they are outdated once a resource changes.
    /// </summary>
    public List<ResourceCost> GetCraftIngredients(ResourceAmount recipeAmount)
    {
        List<ResourceCost> costs = ListPool<ResourceCost>.Get();
        foreach (ResourceConfigDto ingredient in GetRecipe(recipeAmount)?.ingredients ?? []) costs.Add(CreateCost(ingredient, recipeAmount.Amount));
        return costs;
    }

    public ICraftResourceResult CanCraft(ResourceAmount recipeAmount)
    {
        // A negative amount is refused here, because its costs would be negative too: HasAmount
        // would hold even for an empty stock, and Reduce would pay them out.
        if (GetRecipe(recipeAmount) == null || recipeAmount.Amount < 0) return new NoRecipeCraftResourceResult();
        List<ResourceCost> ingredients = GetCraftIngredients(recipeAmount);
        List<ResourceAmount> missing = ListPool<ResourceAmount>.Get();
        foreach (ResourceCost cost in ingredients)
        {
            if (!cost.HasAmount) missing.Add(cost.ResourceAmount);
        }
        ListPool<ResourceCost>.Release(ingredients);
        // The list now belongs to the result and is not released, since the pool could otherwise
        // hand it out again while the result still refers to it.
        if (missing.Count > 0) return new MissingIngredientsCraftResourceResult(missing);
        ListPool<ResourceAmount>.Release(missing);
        // Ingredients are tested before the price, so a player who lacks both is told of the
        // ingredients.
        return GetCraftCost(recipeAmount).HasAmount ? new SuccessCraftResourceResult() : new NotEnoughGoldCraftResourceResult();
    }

    /// <summary>
    /// Tests everything before the first payment, so a refusal leaves the stocks untouched. After
    /// that come the ingredients, the price, the result and the event; payments and gains other
    /// than 0 save one by one.
    /// </summary>
    public ICraftResourceResult Craft(ResourceAmount recipeAmount, bool fromWhereToFind)
    {
        ICraftResourceResult possible = CanCraft(recipeAmount);
        if (possible is not SuccessCraftResourceResult) return possible;
        // Fetched anew, because CanCraft has already released its own list.
        List<ResourceCost> ingredients = GetCraftIngredients(recipeAmount);
        ResourceAmount cost = GetCraftCost(recipeAmount).ResourceAmount, result = GetCraftResult(recipeAmount);
        Breadcrumb("craft resource: {0}, from: {1}, cost: {2}", result, string.Join(", ", ingredients.Select(ingredient => ingredient.ResourceAmount)), cost);
        foreach (ResourceCost ingredient in ingredients) ReduceResourceLocally(ingredient.ResourceAmount);
        ListPool<ResourceCost>.Release(ingredients);
        ReduceResourceLocally(cost);
        AddResourceLocally(result);
        // Sends the requested recipe amount, not the scaled result: a recipe that yields 5,
        // requested twice, is reported as 2 and adds 10.
        _gameEventService.CraftResource(recipeAmount, fromWhereToFind);
        return possible;
    }

    /// <summary>
    /// Compares category and id exactly, including letter case, and takes the first match. The
    /// amount plays no part in the search.
    /// </summary>
    private ResourceCraftingRecipeDto? GetRecipe(ResourceAmount resourceToCraft) =>
        _config?.recipes.Find(recipe => recipe.resource.category == resourceToCraft.Category.ToConfigString() && recipe.resource.id == resourceToCraft.Id);

    /// <summary>
    /// Scales a configured amount and pairs it with the stock: 3 per craft, made 4 times, needs 12,
    /// and with 10 held HasAmount is false.
    /// </summary>
    private ResourceCost CreateCost(ResourceConfigDto config, int times)
    {
        ResourceAmount amount = new ResourceAmount(config) * times;
        return new(amount, GetResourceAmount(amount.Category, amount.Id!));
    }

    /// <summary>
    /// Adds in long, since two large ints could overflow and slip below the cap. With a cap of 100,
    /// a gain of 25 gives 10 when 90 are held, and 0 when 120 are held, so an excess from
    /// ignoreResourceCap is kept.
    /// </summary>
    private int ProcessGlobalResourceCap(string resource, int current, int amount) =>
        _globalResourceCaps.TryGetValue(resource, out int cap) && (long)current + amount > cap ? Math.Max(0, cap - current) : amount;

    private void Save() => _progressionSave.Save(UserProgressionSaveType.All);
    /// <summary>
    /// Takes the calls that bring their own format. Calls with a type, an id and a category bind to
    /// the more specific overload below, which writes for example "Reduce resource: gold, amount:
    /// 5, current: 20".
    /// </summary>
    private void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Resources, format, args);

    /// <param name="type">The global resource; null for the category and the id.</param>
    private void Breadcrumb(string what, ResourceType? type, string resource, ResourceCategory category, params (string Name, int Value)[] numbers) => Breadcrumb(
        "{0}: {1}{2}", what, type?.ToString() ?? $"{resource}, cat: {category}", string.Concat(numbers.Select(number => $", {number.Name}: {number.Value}")));
}
