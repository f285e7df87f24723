namespace KalnMeta;

/// <summary>One campaign. Its battles count from 0.</summary>
public interface ICampaignProgression
{
    int GetLastLocationIndexReached(
        bool capToMaxLocationIndex = false, bool capToLockedLevelsForPlayers = false, bool ignoreIfLastLevelWasMarkedAsReachedByPlayer = false);
    bool IsLocationReached(int locationIndex);
    bool HasWonLocation(int locationIndex);
    CampaignStarChestStateForPart GetCampaignStarChestStateForPart(int partIndex);
    int GetUnclaimedStarChestsAmount();

    /// <summary>From 0 to 3.</summary>
    /// <param name="playerUnits">None measures the strongest heroes that are allowed.</param>
    int GetDifficultyIndex(int locationIndex, List<string>? playerUnits);
    CampaignConfigDto? GetCampaignBattle(int locationIndex);
}

/// <param name="IsFinished">All chests of the part are claimed.</param>
public readonly record struct CampaignStarChestStateForPart(
    bool IsFinished, bool IsPendingClaim, int AmountClaimed, int AmountOfStars, List<CampaignStarChestPartConfigDto> StarsForPartConfig);
