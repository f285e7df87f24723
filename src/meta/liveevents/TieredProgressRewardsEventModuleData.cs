/*
 * Records which tiers of a reward track are claimed, while points are read and changed through a
 * separate interface, whose uuid argument picks the track.
 */
namespace KalnMeta;

/// <summary>Tells the points for tracks of rewards. A source can give each of its tracks other points.</summary>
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
        // Each index is stored once, because the cost of claimed tiers is summed over this list.
        if (!claimedIndices.Contains(index)) claimedIndices.Add(index);
    }

    /// <summary>
    /// Removes the value, not the position; an absent index changes nothing.
    /// </summary>
    public void SetTierIndexUnclaimed(int index) => claimedIndices.Remove(index);
    public int? GetHighestClaimedTierIndex() => claimedIndices.Count > 0 ? claimedIndices.Max() : null;
}
