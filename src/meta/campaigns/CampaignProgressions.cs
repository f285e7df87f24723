using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The campaigns of the configuration that the game began with; events have theirs elsewhere.</summary>
public sealed class CampaignProgressions : ICampaignProgressions, ICampaignProgressionsChecks
{
    readonly Dictionary<CampaignType, OrderedDictionary<string, ICampaignProgression>> _campaignProgressions = [];
    readonly string _funnelCampaignId;

    public CampaignProgressions(
        CampaignsProgressionData campaignsProgressionData, CampaignsConfigDto campaignsConfig, GlobalValuesDTO globalValuesConfig,
        ILootProgression lootProgression, IUnitProgression unitProgression, IUserProgressionSave userProgressionSave, IKalnLogger logger, IRandomGenerator random,
        IBattlePassProgression battlePassProgression, IBattleReconciliationProgression battleReconciliationProgression, IGameEventService gameEventService,
        IQuestEventHandler questEventHandler, IQuestEvents questEvents, IStaminaProgression staminaProgression, IProductProgression productProgression,
        IResourceProgression resourceProgression, IFeatureUnlocker featureUnlocker)
    {
        _funnelCampaignId = campaignsConfig[CampaignType.Standard][0].id;
        foreach (var (type, campaigns) in campaignsConfig)
        {
            if (type == CampaignType.Event) continue;
            _campaignProgressions[type] = [];
            foreach (CampaignBattlesConfig campaign in campaigns)
            {
                bool isFunnel = type == CampaignType.Standard && campaign.id == _funnelCampaignId;
                _campaignProgressions[type][campaign.id] = new CampaignProgression(
                    type, this, campaignsProgressionData.GetOrAdd(type, campaign), campaign, globalValuesConfig, lootProgression, unitProgression,
                    userProgressionSave, logger, random, battlePassProgression, battleReconciliationProgression, gameEventService, questEventHandler, questEvents,
                    staminaProgression, productProgression, resourceProgression, featureUnlocker, isFunnel);
            }
        }
    }

    /// <summary>Adds and removes no campaign.</summary>
    public void UpdateConfigs(CampaignsConfigDto battlesCampaigns, GlobalValuesDTO gameConfigGlobalValues)
    {
        foreach (var (type, campaigns) in battlesCampaigns)
        {
            foreach (CampaignBattlesConfig campaign in campaigns) (GetCampaign(type, campaign.id) as CampaignProgression)?.UpdateConfig(campaign, gameConfigGlobalValues);
        }
    }

    public IReadOnlyDictionary<string, ICampaignProgression>? GetCampaigns(CampaignType campaignType) => _campaignProgressions.GetValueOrDefault(campaignType);
    public ICampaignProgression GetFunnelCampaign() => _campaignProgressions[CampaignType.Standard][_funnelCampaignId];
    public ICampaignProgression? GetCampaign(CampaignType campaignType, string campaignId) => GetCampaigns(campaignType)?.GetValueOrDefault(campaignId);
    public int GetUnlockedCampaignAmount(CampaignType campaignType) => GetCampaigns(campaignType)?.Values.Count(campaign => !campaign.IsLocked()) ?? 0;
    public IEnumerable<ICampaignProgression> IterateOverAllCampaigns() => _campaignProgressions.Values.SelectMany(campaigns => campaigns.Values);
    public int GetTotalAmountOfStarsClaimedExcludingTutorialLevels() =>
        IterateOverAllCampaigns().Sum(campaign => campaign.GetTotalAmountOfStarsClaimedExcludingTutorialLevels());
    public int GetUnclaimedStarChestsAmount(CampaignType campaignType) => GetCampaigns(campaignType)?.Values.Sum(campaign => campaign.GetUnclaimedStarChestsAmount()) ?? 0;

    public bool FulfilsCampaignUnlockConditions(List<CompletedCampaignUnlockCondition>? campaignUnlockConditions) => campaignUnlockConditions?.TrueForAll(condition =>
        GetCampaign(condition.campaignType, condition.campaignId ?? "") is { } campaign && !campaign.IsLocked() && campaign.HasCompletedCampaign()) != false;

    public bool IsLocationReached(UnitEligibilityRequirementsCampaign? requirement) => requirement is not { level: > 0 }
        || GetCampaign(requirement.campaignType, requirement.campaignId ?? "")?.IsLocationReached(requirement.level - 1) == true;
}
