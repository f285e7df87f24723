using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The saved amounts of all resources. All categories exist from the start.</summary>
public interface IResourcesProgressionData
{
    int GetResourceAmount(ResourceCategory category, string resourceId);
    int GetResourceAmount(ResourceType type);
    void SetResource(ResourceCategory category, string resourceId, int value);
    void SetResource(ResourceType type, int value);

    /// <summary>Adds an amount. The sum stays at the greatest possible number instead of overflowing.</summary>
    void AddResource(ResourceCategory category, string resourceId, int amount);
    void AddResource(ResourceType type, int amount);

    /// <summary>Reduces an amount, but not below 0.</summary>
    void ReduceResource(ResourceCategory category, string resourceId, int amount);
    void ReduceResource(ResourceType type, int amount);

    /// <summary>Returns the saved amounts themselves.</summary>
    Dictionary<string, int> GetAllAmountsOfCategory(ResourceCategory category);
    void Reset();

    /// <summary>Takes over the server's amounts. Categories that this version does not know are skipped.</summary>
    void SyncFromPlayerState(ResourcesDto? resources);
}

public class ResourcesProgressionData : IResourcesProgressionData, ISavedRecord, IMigratable
{
    [JsonProperty("_resources")] private readonly Dictionary<ResourceCategory, Dictionary<string, int>> _resources =
        Enum.GetValues<ResourceCategory>().ToDictionary(category => category, _ => new Dictionary<string, int>());

    public int GetResourceAmount(ResourceCategory category, string resourceId) => Of(category).GetValueOrDefault(resourceId);
    public int GetResourceAmount(ResourceType type) => GetResourceAmount(ResourceCategory.Global, type.ToConfigString());
    public void SetResource(ResourceCategory category, string resourceId, int value) => Of(category)[resourceId] = value;
    public void SetResource(ResourceType type, int value) => SetResource(ResourceCategory.Global, type.ToConfigString(), value);

    public void AddResource(ResourceCategory category, string resourceId, int amount) =>
        SetResource(category, resourceId, (int)Math.Clamp((long)GetResourceAmount(category, resourceId) + amount, int.MinValue, int.MaxValue));
    public void AddResource(ResourceType type, int amount) => AddResource(ResourceCategory.Global, type.ToConfigString(), amount);

    public void ReduceResource(ResourceCategory category, string resourceId, int amount)
    {
        int held = GetResourceAmount(category, resourceId), left = (int)Math.Clamp((long)held - amount, 0, int.MaxValue);
        if (left != held) SetResource(category, resourceId, left);
    }

    public void ReduceResource(ResourceType type, int amount) => ReduceResource(ResourceCategory.Global, type.ToConfigString(), amount);

    public Dictionary<string, int> GetAllAmountsOfCategory(ResourceCategory category) => Of(category);

    public void Reset()
    {
        foreach (var amounts in _resources.Values) amounts.Clear();
    }

    public void SyncFromPlayerState(ResourcesDto? resources)
    {
        Reset();
        foreach (var (name, amounts) in resources?.groupedCurrencies ?? [])
        {
            if (!Enum.TryParse(name, ignoreCase: true, out ResourceCategory category) || !Enum.IsDefined(category)) continue;
            foreach (var (id, amount) in amounts) SetResource(category, id, amount);
        }
    }

    /// <summary>Players from before there was ammunition get the same amount as new ones.</summary>
    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig)
    {
        const string ammunition = nameof(ResourceType.machinesOfWarAmmo);
        if (gameConfig.globalValues.initialResources?.TryGetValue(ammunition, out int amount) == true) Of(ResourceCategory.Global).TryAdd(ammunition, amount);
    }

    /// <summary>A state that was edited by hand may lack a category.</summary>
    private Dictionary<string, int> Of(ResourceCategory category) => _resources.TryGetValue(category, out var amounts) ? amounts : _resources[category] = [];
}

/// <summary>The event currency that a position on a leaderboard pays.</summary>
public readonly record struct SeasonRewardEventCurrencyData(int Amount, string? FactionId, string? ThemeId, ResourceType? ResourceType);
