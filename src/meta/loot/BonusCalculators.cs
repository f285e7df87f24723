namespace KalnMeta;

/// <summary>A live event that gives more of a resource or more experience.</summary>
public interface IResourceBonusCalculator
{
    /// <returns>The additional amount.</returns>
    int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource);

    /// <inheritdoc cref="GetResourceBonusAmount"/>
    int GetXpBonusAmount(string xpId, LootSource lootSource);
    void OnPreResourceApplied(ResourceType resourceType);
}

/// <summary>A live event that gives more of certain rewards.</summary>
public interface IRewardBonusCalculator
{
    /// <returns>The additional amount.</returns>
    int GetRewardBonusAmount(Reward reward);
    void OnPreRewardApplied(Reward reward);
}
