namespace KalnMeta;

/// <summary>Matches against players who are there.</summary>
public interface ISyncPvpProgression
{
    int GetAmountOfAllClaimableRewards();
    DraftConfigDto? GetDraftConfig();

    /// <summary>None outside faction wars.</summary>
    int GetExtraPointsForFullyOwnedFaction();

    /// <inheritdoc cref="GetExtraPointsForFullyOwnedFaction"/>
    int GetExtraPointsForPartiallyOwnedFaction();
}
