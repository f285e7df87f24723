using KalnCore;

namespace KalnMeta;

/// <summary>Reads drop tables and draws from them.</summary>
public interface ILootCalculator
{
    Reward[]? Calculate(
        IRandomGenerator random, PlayerStateInfo playerStateInfo, string dropTable, IBreadcrumbLogger? breadcrumbLogger, LiveEventId? liveEventId = null);

    /// <summary>The reward with a certain name; an unknown reward for a name that does not exist.</summary>
    Reward GetRewardBySpecificName(string dropTable, int amount, LiveEventId? liveEventId = null);

    /// <returns>Empty for a reward that has no name.</returns>
    string GetConfigStringFromReward(Reward reward);
    LootReward? CalculateLootMultiplierReward(List<LootReward> loot, LootBonus bonus);
    PossibleReward CalculatePossibleReward(
        string productIdOrTable, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData, LiveEventId? liveEventId = null);
    DropTableInfo GetDropTableInfo(string dropTable);
    RewardDropRequirements? GetRewardDropRequirementsRewardInDropTable(string rewardConfigString, string dropTableId);
}
