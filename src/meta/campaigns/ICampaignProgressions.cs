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
}
