namespace KalnMeta;

/// <summary>
/// Tracks of rewards that open one after the other as the player gains points. A track is known by the uuid of its module; where there is none,
/// the answer is none, false, 0 or empty.
/// </summary>
public interface ITieredProgressRewardsProgression : ILiveEventChangeListener
{
    /// <returns>One for each tier; none for a tier that gives nothing.</returns>
    IReadOnlyList<ITieredProgressRewardModel?> GetModels(LiveEventComponentUuid uuid);
    TieredProgressRewardsProgress? GetProgress(LiveEventComponentUuid uuid);
    IChestTiers? GetMilestoneChestTiers(LiveEventComponentUuid uuid);

    /// <param name="progress">All points ever gained, also those that claims have cost.</param>
    bool TryGetCurrentProgress(LiveEventComponentUuid uuid, out int progress);

    // Tiers count from 0. A last tier that is endless goes on under the numbers after it.

    bool IsClaimed(LiveEventComponentUuid uuid, int index);
    bool IsClaimable(LiveEventComponentUuid uuid, int index);
    bool IsEndless(LiveEventComponentUuid uuid, int index);
    bool PreviousRewardNeedsToBeClaimed(LiveEventComponentUuid uuid, int index);
    bool HasRequiredProgress(LiveEventComponentUuid uuid, int index);

    /// <param name="useUncappedEndlessTierRepeats">For an endless tier: what its next round needs, whatever the index.</param>
    int GetRequiredProgress(LiveEventComponentUuid uuid, int index, bool useUncappedEndlessTierRepeats);
    PossibleRewardStringOrChestId? GetPossibleReward(LiveEventComponentUuid uuid, int index);
    IPossibleChestOrDroptableReward? GetPossibleChestOrDroptableReward(LiveEventComponentUuid uuid, int index);
    IPossibleChestOrDroptableReward? GetNextRewardToClaim(PossibleRewardStringOrChestId nextRewardToClaim);

    /// <summary>Only the server can roll it.</summary>
    bool IsRewardOnlineOnly(LiveEventComponentUuid uuid, int index);

    /// <param name="onFinish">Called exactly once, at once or with the server's answer.</param>
    void Claim(LiveEventComponentUuid uuid, int index, Action<ITieredProgressRewardResult>? onFinish);
    List<int> GetClaimableRewards(LiveEventComponentUuid uuid);
    int GetAmountOfClaimableRewards(LiveEventComponentUuid uuid);
    (int EndlessTierIndex, int FirstPendingIndex, int Pending) GetAmountOfEndlessClaimableRewards(LiveEventComponentUuid uuid);

    /// <param name="claimable">Only those that can be claimed now.</param>
    List<PossibleReward> GetPossibleRewards(LiveEventComponentUuid uuid, bool claimable);

    /// <inheritdoc cref="GetPossibleRewards"/>
    List<ChestId> GetChestRewards(LiveEventComponentUuid uuid, bool claimable);
    bool ShouldDeductPointsOnClaim(LiveEventComponentUuid uuid);

    /// <summary>For developers.</summary>
    void CheatSetProgress(LiveEventComponentUuid uuid, int progress);
}

/// <summary>One tier of a track. It always tells the current state.</summary>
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

/// <summary>What came of a claim.</summary>
public interface ITieredProgressRewardResult;

/// <summary>The player has the rewards.</summary>
public sealed record OfflineTieredProgressRewardResult(List<LootReward> Rewards) : ITieredProgressRewardResult;

/// <summary>The rewards lie in the inbox, and the caller claims them there.</summary>
public sealed record OnlineTieredProgressRewardResult(DelayedRewards DelayedRewards) : ITieredProgressRewardResult;

public sealed record ErrorTieredProgressRewardResult : ITieredProgressRewardResult;
