using KalnBattle;

namespace KalnMeta;

/// <summary>All campaigns.</summary>
public interface ICampaignProgressions
{
    IReadOnlyDictionary<string, ICampaignProgression>? GetCampaigns(CampaignType campaignType);

    /// <summary>The first campaign, which leads new players through the game.</summary>
    ICampaignProgression GetFunnelCampaign();
    ICampaignProgression? GetCampaign(CampaignType campaignType, string campaignId);
    int GetUnlockedCampaignAmount(CampaignType campaignType);
    IEnumerable<ICampaignProgression> IterateOverAllCampaigns();

    /// <inheritdoc cref="ICampaignProgression.GetTotalAmountOfStarsClaimedExcludingTutorialLevels"/>
    int GetTotalAmountOfStarsClaimedExcludingTutorialLevels();
    int GetUnclaimedStarChestsAmount(CampaignType campaignType);
    void MarkAllPendingLocationsAsReached();
    LastCampaignBattleDto? GetLastCampaignBattleData(CampaignType campaignType);

    /// <returns>None when no campaign waits for the player to open it.</returns>
    Queue<ICampaignProgression>? GetPendingUnlockCampaignProgressions();
    bool IsCampaignUnlocked(CampaignType campaignType, string campaignId);
    string? GetLastPlayedCampaignId(CampaignType campaignType);
    void SetLastPlayedCampaign(CampaignType campaignType, string campaignId);
    string? GetLastViewedCampaignId(CampaignType campaignType);

    /// <summary>Is written with the next save.</summary>
    void SetLastViewedCampaign(CampaignType campaignType, string campaignId);

    /// <summary>The elite campaign of another, or the one that an elite campaign belongs to.</summary>
    ICampaignProgression? GetLinkedCampaign(CampaignType campaignType, string campaignId);

    /// <summary>The list comes from the pool, and the caller gives it back.</summary>
    List<ICampaignProgression> GetCampaignsAllowingDeploymentOfAnyFaction(HashSet<string> factionIds);

    /// <inheritdoc cref="GetCampaignsAllowingDeploymentOfAnyFaction"/>
    List<ICampaignProgression> GetCampaignsWithEnemiesOfAnyFaction(HashSet<string> factionIds);
}
