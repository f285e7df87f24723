namespace KalnMeta;

/// <summary>Where rewards by progress take their points from. One source may answer each of its tracks differently.</summary>
public interface ITieredProgressRewardsEventProgress
{
    int GetCurrentProgress(LiveEventComponentUuid? uuid);
    void SetCurrentProgress(int progress, LiveEventComponentUuid? uuid);
    void AddCurrentProgress(int progress, LiveEventComponentUuid? uuid);
    string? GetTheme();
}

public class TieredProgressRewardsEventModuleData : LiveEventProgressionDataModule
{
    public TieredProgressRewardConfigId progressRewardsConfigId;
    public List<int> claimedIndices = [];
    public bool deductPointsOnClaim;
    public bool mustClaimInOrder;

    public void SetClaimedTierIndex(int index)
    {
        if (!claimedIndices.Contains(index)) claimedIndices.Add(index);
    }

    public void SetTierIndexUnclaimed(int index) => claimedIndices.Remove(index);
    public int? GetHighestClaimedTierIndex() => claimedIndices.Count > 0 ? claimedIndices.Max() : null;
}
