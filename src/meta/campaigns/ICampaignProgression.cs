namespace KalnMeta;

/// <summary>One campaign. Its battles count from 0.</summary>
public interface ICampaignProgression
{
    int GetLastLocationIndexReached(
        bool capToMaxLocationIndex = false, bool capToLockedLevelsForPlayers = false, bool ignoreIfLastLevelWasMarkedAsReachedByPlayer = false);
    bool IsLocationReached(int locationIndex);
}
