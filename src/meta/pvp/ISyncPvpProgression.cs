namespace KalnMeta;

/// <summary>Matches against players who are there.</summary>
public interface ISyncPvpProgression
{
    int GetAmountOfAllClaimableRewards();
}
