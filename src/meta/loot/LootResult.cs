namespace KalnMeta;

/// <summary>Something to roll: a drop table or the name of a reward.</summary>
public record struct Loot(LootSource Source, string Table);

/// <summary>A reward that the player got.</summary>
public struct LootReward : IReward
{
    public Reward? Reward;
    /// <summary>Where a new item went.</summary>
    public ItemInventoryId? ItemId;
    public LootSource Source;
    public IAdditionalLootSourceData? AdditionalLootSourceData;

    /// <summary>Stable while the program runs, and no longer.</summary>
    public readonly int GetHashCodeOfContentIgnoringAmount() =>
        Reward == null ? (int)Source : unchecked(Reward.GetHashCodeOfContentIgnoringAmount() * 397) ^ (int)Source;

    /// <summary>Its amount can change without that of this one.</summary>
    public readonly LootReward CreateCopy() => this with { Reward = Reward?.CreateCopy() };
}

public class LootResult
{
    public List<LootReward> Rewards = [];
    /// <summary>How it was rolled, from callers that record it.</summary>
    public string? Breadcrumbs;

    public static LootResult Empty() => new();
}

public struct RewardResult
{
    public RewardType RewardType;
    public static RewardResult ForAnyReward(RewardType rewardType) => new() { RewardType = rewardType };
    /// <summary>Where a new item went.</summary>
    public ItemInventoryId? ItemId;

    public static RewardResult ForItem(ItemInventoryId itemId) => new() { RewardType = RewardType.Item, ItemId = itemId };
}

/// <summary>The loot before and after heroes that the player has became something else.</summary>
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
