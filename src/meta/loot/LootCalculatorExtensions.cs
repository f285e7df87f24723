namespace KalnMeta;

public static class LootCalculatorExtensions
{
    /// <param name="name">The name of a reward that needs no draw, such as "gold:500".</param>
    public static RewardDto GetRewardDto(this ILootCalculator lootCalculator, string name)
    {
        DropTableInfo info = lootCalculator.GetDropTableInfo(name);
        Reward reward = lootCalculator.GetRewardBySpecificName(info.RewardId, info.MinAmount);
        return new() { type = reward.Type, id = reward.Id, amount = reward.Amount, resourceCategory = reward.ResourceCategory };
    }
}
