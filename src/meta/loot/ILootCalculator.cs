using KalnCore;

namespace KalnMeta;

/// <summary>Reads and rolls drop tables.</summary>
public interface ILootCalculator
{
    Reward[]? Calculate(
        IRandomGenerator random, PlayerStateInfo playerStateInfo, string dropTable, IBreadcrumbLogger? breadcrumbLogger, LiveEventId? liveEventId = null);

    /// <summary>The reward that a name stands for; an unknown one if it stands for none.</summary>
    Reward GetRewardBySpecificName(string dropTable, int amount, LiveEventId? liveEventId = null);

    /// <returns>Empty for a reward that has no name.</returns>
    string GetConfigStringFromReward(Reward reward);
    LootReward? CalculateLootMultiplierReward(List<LootReward> loot, LootBonus bonus);
    PossibleReward CalculatePossibleReward(
        string productIdOrTable, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData, LiveEventId? liveEventId = null);
    DropTableInfo GetDropTableInfo(string dropTable);
    RewardDropRequirements? GetRewardDropRequirementsRewardInDropTable(string rewardConfigString, string dropTableId);
}
