/*
 * Names a resource by its category together with an id, where a global resource uses the config
 * name of its ResourceType as the id.
 */
namespace KalnMeta;

/// <summary>An amount of one resource.</summary>
public record struct ResourceAmount(ResourceCategory Category, string? Id, int Amount)
{
    public ResourceAmount(ResourceType resourceType, int amount) : this(ResourceCategory.Global, resourceType.ToConfigString(), amount) { }

    /// <summary>An unknown category counts as the global one.</summary>
    public ResourceAmount(ResourceConfigDto config)
        : this(NamingConventions_Resources.GetResourceCategory(config.category) ?? ResourceCategory.Global, config.id, config.amount) { }

    /// <summary>
    /// Looks at the id alone, not at the category.
    /// </summary>
    public readonly ResourceType? GetResourceType() => NamingConventions_Resources.GetResourceType(Id);
    public readonly bool IsLegendaryEventShards() => Category == ResourceCategory.Global && Id == ResourceType.legendaryEventShards.ToConfigString();

    /// <summary>
    /// Multiplies in long and clamps, so 2,000,000,000 * 2 gives 2,147,483,647 instead of wrapping
    /// to a negative amount.
    /// </summary>
    public static ResourceAmount operator *(ResourceAmount amount, int factor) => amount with { Amount = (int)Math.Clamp((long)amount.Amount * factor, int.MinValue, int.MaxValue) };

    public override readonly string ToString() => $"ResourceAmount({Amount}x {Category} {Id})";
}
