namespace KalnMeta;

/// <summary>
/// Tracks of rewards that open one after the other as the player gains points. A track is named by the uuid of its module. For an unknown track the answers are null, false, 0 or empty.
/// </summary>
public interface ITieredProgressRewardsProgression : ILiveEventChangeListener
{
    /// <returns>A model for each tier; null for a tier without a reward.</returns>
    IReadOnlyList<ITieredProgressRewardModel?> GetModels(LiveEventComponentUuid uuid);
    TieredProgressRewardsProgress? GetProgress(LiveEventComponentUuid uuid);
    IChestTiers? GetMilestoneChestTiers(LiveEventComponentUuid uuid);

    /// <param name="progress">All points ever gained, including those that claims have cost.</param>
    bool TryGetCurrentProgress(LiveEventComponentUuid uuid, out int progress);

    // Tiers are counted from 0. If the last tier is endless, its further rounds have the numbers after it.

    bool IsClaimed(LiveEventComponentUuid uuid, int index);
    bool IsClaimable(LiveEventComponentUuid uuid, int index);
    bool IsEndless(LiveEventComponentUuid uuid, int index);
    bool PreviousRewardNeedsToBeClaimed(LiveEventComponentUuid uuid, int index);
    bool HasRequiredProgress(LiveEventComponentUuid uuid, int index);

    /// <param name="useUncappedEndlessTierRepeats">Whether to tell, for an endless tier, what its next round needs, whatever the index.</param>
    int GetRequiredProgress(LiveEventComponentUuid uuid, int index, bool useUncappedEndlessTierRepeats);
    PossibleRewardStringOrChestId? GetPossibleReward(LiveEventComponentUuid uuid, int index);
    IPossibleChestOrDroptableReward? GetPossibleChestOrDroptableReward(LiveEventComponentUuid uuid, int index);
    IPossibleChestOrDroptableReward? GetNextRewardToClaim(PossibleRewardStringOrChestId nextRewardToClaim);

    /// <summary>Whether only the server can draw the reward.</summary>
    bool IsRewardOnlineOnly(LiveEventComponentUuid uuid, int index);

    /// <param name="onFinish">Called exactly once, either at once or with the server's answer.</param>
    void Claim(LiveEventComponentUuid uuid, int index, Action<ITieredProgressRewardResult>? onFinish);
    List<int> GetClaimableRewards(LiveEventComponentUuid uuid);
    int GetAmountOfClaimableRewards(LiveEventComponentUuid uuid);
    (int EndlessTierIndex, int FirstPendingIndex, int Pending) GetAmountOfEndlessClaimableRewards(LiveEventComponentUuid uuid);

    /// <param name="claimable">Whether to return only rewards that can be claimed now.</param>
    List<PossibleReward> GetPossibleRewards(LiveEventComponentUuid uuid, bool claimable);

    /// <inheritdoc cref="GetPossibleRewards"/>
    List<ChestId> GetChestRewards(LiveEventComponentUuid uuid, bool claimable);
    bool ShouldDeductPointsOnClaim(LiveEventComponentUuid uuid);

    /// <summary>For developers.</summary>
    void CheatSetProgress(LiveEventComponentUuid uuid, int progress);
}

/// <summary>One tier of a track in the form that screens use. It always shows the present state.</summary>
public interface ITieredProgressRewardModel
{
    bool IsClaimed();
    bool IsClaimable();
    bool IsEndless();
    int GetPendingEndlessAmount();
    bool PreviousRewardNeedsToBeClaimed();
    bool HasRequiredProgress();
    int GetNeededProgress();
    PossibleRewardStringOrChestId? GetPossibleRewardStringOrChestId();
    IPossibleChestOrDroptableReward? GetPossibleChestOrDroptableReward();
    bool IsRewardOnlineOnly();

    /// <inheritdoc cref="ITieredProgressRewardsProgression.Claim"/>
    void Claim(Action<ITieredProgressRewardResult>? onFinish);
}

/// <summary>The result of a claim.</summary>
public interface ITieredProgressRewardResult;

/// <summary>The player has got the rewards.</summary>
public sealed record OfflineTieredProgressRewardResult(List<LootReward> Rewards) : ITieredProgressRewardResult;

/// <summary>The rewards have come to the inbox, where the caller has to claim them.</summary>
public sealed record OnlineTieredProgressRewardResult(DelayedRewards DelayedRewards) : ITieredProgressRewardResult;

public sealed record ErrorTieredProgressRewardResult : ITieredProgressRewardResult;
