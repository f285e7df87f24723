namespace KalnMeta;

/// <summary>Live events that give more of a resource or of experience.</summary>
public interface IResourceBonusCalculator
{
    /// <returns>What comes on top.</returns>
    int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource);

    /// <inheritdoc cref="GetResourceBonusAmount"/>
    int GetXpBonusAmount(string xpId, LootSource lootSource);
    void OnPreResourceApplied(ResourceType resourceType);
}

/// <summary>Live events that give more of certain rewards.</summary>
public interface IRewardBonusCalculator
{
    /// <returns>What comes on top.</returns>
    int GetRewardBonusAmount(Reward reward);
    void OnPreRewardApplied(Reward reward);
}
