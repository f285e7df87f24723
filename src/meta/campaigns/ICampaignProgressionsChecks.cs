/*
 * Lets callers test configured unlock conditions and level requirements without access to the
 * campaigns themselves.
 */
namespace KalnMeta;

/// <summary>Questions about all campaigns at once.</summary>
public interface ICampaignProgressionsChecks
{
    bool FulfilsCampaignUnlockConditions(List<CompletedCampaignUnlockCondition> campaignUnlockConditions);
    bool IsLocationReached(UnitEligibilityRequirementsCampaign unitEligibilityRequirementsCampaign);
}
