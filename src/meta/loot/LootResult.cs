namespace KalnMeta;

/// <summary>Something to draw: a drop table or the name of a reward.</summary>
public record struct Loot(LootSource Source, string Table);

/// <summary>A reward that the player got.</summary>
public struct LootReward : IReward
{
    public Reward? Reward;
    /// <summary>The stack to which a new item was added.</summary>
    public ItemInventoryId? ItemId;
    public LootSource Source;
    public IAdditionalLootSourceData? AdditionalLootSourceData;

    /// <summary>A hash that is only valid while the program runs.</summary>
    public readonly int GetHashCodeOfContentIgnoringAmount() =>
        Reward == null ? (int)Source : unchecked(Reward.GetHashCodeOfContentIgnoringAmount() * 397) ^ (int)Source;

    /// <summary>A copy whose reward can be changed without changing this one.</summary>
    public readonly LootReward CreateCopy() => this with { Reward = Reward?.CreateCopy() };
}

public class LootResult
{
    public List<LootReward> Rewards = [];
    /// <summary>A record of how the loot was drawn, for callers that ask for it.</summary>
    public string? Breadcrumbs;

    public static LootResult Empty() => new();
}

public struct RewardResult
{
    public RewardType RewardType;
    public static RewardResult ForAnyReward(RewardType rewardType) => new() { RewardType = rewardType };
    /// <summary>The stack to which a new item was added.</summary>
    public ItemInventoryId? ItemId;

    public static RewardResult ForItem(ItemInventoryId itemId) => new() { RewardType = RewardType.Item, ItemId = itemId };
}

/// <summary>The loot before and after heroes whom the player already had were turned into resources.</summary>
public class DetailedLootResult
{
    public LootResult ResultBeforeHeroUnlockConversion = LootResult.Empty();
    public LootResult ResultAfterHeroUnlockConversion = LootResult.Empty();
}

/// <inheritdoc cref="DetailedLootResult"/>
public class DetailedRewardResult
{
    public List<Reward> ResultBeforeHeroUnlockConversion = [];
    public List<Reward> ResultAfterHeroUnlockConversion = [];

    public DetailedRewardResult() { }

    public DetailedRewardResult(DetailedLootResult loot)
    {
        ResultBeforeHeroUnlockConversion.AddRange(loot.ResultBeforeHeroUnlockConversion.Rewards.Select(reward => reward.Reward!));
        ResultAfterHeroUnlockConversion.AddRange(loot.ResultAfterHeroUnlockConversion.Rewards.Select(reward => reward.Reward!));
    }
}

public record ChestRewardResult(ChestId ChestId, List<LootReward> Rewards);
