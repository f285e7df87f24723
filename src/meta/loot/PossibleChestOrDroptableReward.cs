/*
 * Turns a text that may name either something to draw or a chest into one of two result classes,
 * which callers tell apart by type.
 */
namespace KalnMeta;

/// <summary>A reward that one text names: a chest, or something to draw.</summary>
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
    /// <summary>
    /// The loot config decides: a text that it accepts as a possible reward is calculated with the
    /// chest source, and anything else is taken as a chest id and looked up for its chest type.
    /// </summary>
    public static IPossibleChestOrDroptableReward GetPossibleChestOrDroptableReward(
        this PossibleRewardStringOrChestId reward, LootConfigDto lootConfigDto, IProductProgression productProgression, ILootProgression lootProgression) =>
        reward.TryGetPossibleRewardString(lootConfigDto, out PossibleRewardString text)
            ? new PossibleDropTableReward { PossibleReward = lootProgression.CalculatePossibleReward(text.GetStringValue() ?? "", LootSource.Chest, null, null) }
            : new PossibleChestReward { ChestId = new(reward.GetStringValue()), ChestType = productProgression.GetChestType(new(reward.GetStringValue())) };
}
