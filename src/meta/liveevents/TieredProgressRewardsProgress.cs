using KalnCore;

namespace KalnMeta;

/// <summary>Where the player stands on a track of rewards.</summary>
public record TieredProgressRewardsProgress
{
    public bool HasClaimableReward { get; init; }
    public PossibleRewardStringOrChestId FinalReward { get; init; }
    /// <summary>The final one when all others are reached.</summary>
    public PossibleRewardStringOrChestId NextRewardToClaim { get; init; }
    public CurrentProgression CurrentProgression { get; init; }
    public CurrentProgression UncappedProgression { get; init; }
    public bool UncappedProgressionIsEndless { get; init; }
    /// <summary>The points of each tier.</summary>
    public List<int> RatingDeltas { get; init; } = [];
}
