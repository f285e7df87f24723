namespace KalnMeta;

public static class LootCalculatorExtensions
{
    /// <param name="name">One that needs no roll, such as "gold:500".</param>
    public static RewardDto GetRewardDto(this ILootCalculator lootCalculator, string name)
    {
        DropTableInfo info = lootCalculator.GetDropTableInfo(name);
        Reward reward = lootCalculator.GetRewardBySpecificName(info.RewardId, info.MinAmount);
        return new() { type = reward.Type, id = reward.Id, amount = reward.Amount, resourceCategory = reward.ResourceCategory };
    }
}
