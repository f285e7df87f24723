using KalnCore;

namespace KalnMeta;

/// <summary>The player's progress on a track of rewards.</summary>
public record TieredProgressRewardsProgress
{
    public bool HasClaimableReward { get; init; }
    public PossibleRewardStringOrChestId FinalReward { get; init; }
    /// <summary>The next reward; the last one when all others are claimed.</summary>
    public PossibleRewardStringOrChestId NextRewardToClaim { get; init; }
    public CurrentProgression CurrentProgression { get; init; }
    public CurrentProgression UncappedProgression { get; init; }
    public bool UncappedProgressionIsEndless { get; init; }
    /// <summary>The points between one tier and the next.</summary>
    public List<int> RatingDeltas { get; init; } = [];

    /// <summary>The points that a level needs. Each round of an endless tier counts as a level.</summary>
    public int GetPointsOf(int level) => RatingDeltas.Count == 0 ? 0 : RatingDeltas[Math.Min(level, RatingDeltas.Count - 1)];

    /// <summary>All points that the player has gained.</summary>
    public int GetTotalPoints() => GetTotalPoints(UncappedProgression);

    /// <summary>The total of points at a place on the track.</summary>
    public int GetTotalPoints(CurrentProgression at) => Enumerable.Range(0, at.level).Sum(GetPointsOf) + at.progressOnLevel;

    /// <summary>Whether a reward can be claimed while the progress already shows the level after it. After the last reward there is no such level.</summary>
    public bool IsBehindReward => HasClaimableReward && CurrentProgression is { level: > 0, progressOnLevel: 0 };

    /// <summary>The progress to be shown: the bar stays full until the reward is claimed.</summary>
    public CurrentProgression GetShownProgression() => IsBehindReward
        ? new() { level = CurrentProgression.level - 1, progressOnLevel = GetPointsOf(CurrentProgression.level - 1) } : CurrentProgression;

    /// <summary>Whether all tiers are reached, claimed or not.</summary>
    public bool HasCompletedAllUncapped() => HasCompletedAll(UncappedProgression);

    /// <summary>Whether all tiers are reached and claimed.</summary>
    public bool HasCompletedAllCapped() => HasCompletedAll(CurrentProgression);

    /// <summary>Whether there is nothing left to win or to claim. The next reward is then only the last one again.</summary>
    public bool HasGivenAll() => !HasClaimableReward && HasCompletedAllCapped();

    private bool HasCompletedAll(CurrentProgression at) =>
        !UncappedProgressionIsEndless && RatingDeltas.Count > 0 && RatingDeltas.Count == at.level + 1 && at.progressOnLevel == RatingDeltas[^1];
}
