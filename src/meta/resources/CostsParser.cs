namespace KalnMeta;

/// <summary>Reads costs from the configuration: the name of a resource, or a category and an id with "_" between them.</summary>
public static class CostsParser
{
    public static ResourceAmount? ParseCosts(string rawId, int amount)
    {
        if (NamingConventions_Resources.GetResourceType(rawId) is { } type) return new(type, amount);
        return rawId.Split('_') is [var name, var id] && NamingConventions_Resources.GetResourceCategory(name) is { } category ? new(category, id, amount) : null;
    }

    /// <summary>Unknown resources are left out.</summary>
    public static List<ResourceAmount> ParseCostsDictionary(Dictionary<string, int>? costDict)
    {
        List<ResourceAmount> costs = [];
        foreach (var (id, amount) in costDict ?? [])
        {
            if (ParseCosts(id, amount) is { } cost) costs.Add(cost);
        }
        return costs;
    }
}
