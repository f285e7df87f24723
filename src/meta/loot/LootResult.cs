namespace KalnMeta;

/// <summary>Something to roll: a drop table or the name of a reward.</summary>
public record struct Loot(LootSource Source, string Table);

/// <summary>A reward that the player got.</summary>
public struct LootReward
{
    public Reward? Reward;
    /// <summary>Where a new item went.</summary>
    public ItemInventoryId? ItemId;
    public LootSource Source;
    public IAdditionalLootSourceData? AdditionalLootSourceData;
}

public class LootResult
{
    public List<LootReward> Rewards = [];
    /// <summary>How it was rolled, from callers that record it.</summary>
    public string? Breadcrumbs;

    public static LootResult Empty() => new();
}
