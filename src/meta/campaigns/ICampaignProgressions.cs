using KalnBattle;

namespace KalnMeta;

/// <summary>The player's progress in all campaigns that are always there.</summary>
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

    /// <returns>The campaigns that wait to be opened by the player; null when there are none.</returns>
    Queue<ICampaignProgression>? GetPendingUnlockCampaignProgressions();
    bool IsCampaignUnlocked(CampaignType campaignType, string campaignId);
    string? GetLastPlayedCampaignId(CampaignType campaignType);
    void SetLastPlayedCampaign(CampaignType campaignType, string campaignId);
    string? GetLastViewedCampaignId(CampaignType campaignType);

    /// <summary>Notes the campaign whose map was open. It is saved with the next change.</summary>
    void SetLastViewedCampaign(CampaignType campaignType, string campaignId);

    /// <summary>The campaign linked to this one: a campaign's elite version, or the campaign to which an elite version belongs.</summary>
    ICampaignProgression? GetLinkedCampaign(CampaignType campaignType, string campaignId);

    /// <summary>The list comes from a pool, and the caller has to give it back.</summary>
    List<ICampaignProgression> GetCampaignsAllowingDeploymentOfAnyFaction(HashSet<string> factionIds);

    /// <inheritdoc cref="GetCampaignsAllowingDeploymentOfAnyFaction"/>
    List<ICampaignProgression> GetCampaignsWithEnemiesOfAnyFaction(HashSet<string> factionIds);
}
