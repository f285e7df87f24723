namespace KalnMeta;

/// <summary>A reward that is told by one text: a chest or something to roll.</summary>
public abstract class IPossibleChestOrDroptableReward;

public class PossibleChestReward : IPossibleChestOrDroptableReward
{
    public string? ChestType;
    public ChestId ChestId;
}

public class PossibleDropTableReward : IPossibleChestOrDroptableReward
{
    public PossibleReward PossibleReward;
}

public static class PossibleRewardStringOrChestIdExtensions
{
    public static IPossibleChestOrDroptableReward GetPossibleChestOrDroptableReward(
        this PossibleRewardStringOrChestId reward, LootConfigDto lootConfigDto, IProductProgression productProgression, ILootProgression lootProgression) =>
        reward.TryGetChestId(lootConfigDto, out ChestId chestId)
            ? new PossibleChestReward { ChestId = chestId, ChestType = productProgression.GetChestType(chestId) }
            : new PossibleDropTableReward { PossibleReward = lootProgression.CalculatePossibleReward(reward.GetStringValue() ?? "", LootSource.Chest, null, null) };
}
