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

    /// <summary>The rounds of an endless tier count on as levels of their own.</summary>
    public int GetPointsOf(int level) => RatingDeltas.Count == 0 ? 0 : RatingDeltas[Math.Min(level, RatingDeltas.Count - 1)];

    /// <summary>All points so far, through every level.</summary>
    public int GetTotalPoints() => GetTotalPoints(UncappedProgression);

    /// <summary>All points up to there.</summary>
    public int GetTotalPoints(CurrentProgression at) => Enumerable.Range(0, at.level).Sum(GetPointsOf) + at.progressOnLevel;

    /// <summary>Whether a reward waits, and the level is already the one after it. There is none after the last.</summary>
    public bool IsBehindReward => HasClaimableReward && CurrentProgression is { level: > 0, progressOnLevel: 0 };

    /// <summary>A way that has led to a reward stays full until that is claimed.</summary>
    public CurrentProgression GetShownProgression() => IsBehindReward
        ? new() { level = CurrentProgression.level - 1, progressOnLevel = GetPointsOf(CurrentProgression.level - 1) } : CurrentProgression;

    /// <summary>All points are there, claimed or not.</summary>
    public bool HasCompletedAllUncapped() => HasCompletedAll(UncappedProgression);

    /// <summary>All rewards are claimed as well.</summary>
    public bool HasCompletedAllCapped() => HasCompletedAll(CurrentProgression);

    /// <summary>Nothing is left to win, and nothing waits: the next reward is only the last one once more.</summary>
    public bool HasGivenAll() => !HasClaimableReward && HasCompletedAllCapped();

    private bool HasCompletedAll(CurrentProgression at) =>
        !UncappedProgressionIsEndless && RatingDeltas.Count > 0 && RatingDeltas.Count == at.level + 1 && at.progressOnLevel == RatingDeltas[^1];
}
