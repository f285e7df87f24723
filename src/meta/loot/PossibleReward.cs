namespace KalnMeta;

/// <summary>Further data about the source of a reward, for sources that need more than a name.</summary>
public interface IAdditionalLootSourceData;

public interface IReward;

/// <summary>A reward that the player may get.</summary>
public struct PossibleReward : IReward
{
    public Reward? Reward;
    public LootSource Source;
    public bool HasProbability;
    /// <summary>The chance in percent; a fraction of 1 where it was computed from drop tables.</summary>
    public double Probability;
    public double ProbabilityWithMercySystem;
    public double ProbabilityDiffFromOneMercyMiss;
    public int MercyActivationThreshold;
    public bool IsUsingMercySystem;
    public int MinAmount;
    public int MaxAmount;
    public IAdditionalLootSourceData? AdditionalLootSourceData;
    /// <summary>The points or resources that a milestone needs.</summary>
    public Reward? Cost;

    public readonly bool IsAmountVariable => MinAmount != MaxAmount;
    public readonly double ProbabilityFromMercySystem => ProbabilityWithMercySystem - Probability;
    public readonly double GetProbability() => HasProbability ? Probability : 100;

    /// <summary>A copy whose chance is in percent. For rewards of drop tables, whose chance is a fraction of 1.</summary>
    public readonly PossibleReward InPercent() => this with { Probability = Probability * 100 };
}

/// <summary>A reward for reaching an amount of points or resources.</summary>
public struct MilestoneReward
{
    public Reward Reward;
    /// <summary>The points or resources that have to be reached.</summary>
    public Reward Cost;

    public readonly PossibleReward ToPossibleReward() => new() { Reward = Reward.CreateCopy(), Cost = Cost.CreateCopy(), Source = LootSource.Chest };
}
