/*
 * Builds a CampaignProgression for each configured campaign outside events and answers questions
 * that span them. The constructor fills a dictionary by type and then by id, and the entries stay
 * the same afterwards. Lookups go through GetCampaigns and GetCampaign, which give null for what
 * is not configured, while totals and searches over all types run through IterateOverAllCampaigns.
 * The last played and last viewed ids are kept in the same CampaignsProgressionData from which
 * each campaign gets its own state.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The player's progress in all campaigns that are always there. Campaigns of events have their own progression.</summary>
public sealed class CampaignProgressions : ICampaignProgressions, ICampaignProgressionsChecks
{
    /// <summary>
    /// The inner dictionary is ordered, so campaigns keep the order of the configuration, on which
    /// their index and searches for a first match depend.
    /// </summary>
    private readonly Dictionary<CampaignType, OrderedDictionary<string, ICampaignProgression>> _campaignProgressions = [];
    private readonly CampaignsProgressionData _campaignsProgressionData;
    private readonly IUserProgressionSave _userProgressionSave;

    /// <param name="shouldCheckForDiscrepancies">Whether the loot of raids is compared with what the server has rolled.</param>
    public CampaignProgressions(
        CampaignsProgressionData campaignsProgressionData, CampaignsConfigDto campaignsConfig, GlobalValuesDTO globalValuesConfig,
        BattleServices battleServices, MetaServices services, IStaminaProgression staminaProgression, IFeatureUnlocker featureUnlocker,
        IHeroReleaseEventProgression heroReleaseEventProgression, ITutorialStatus tutorialStatus, bool shouldCheckForDiscrepancies = false)
    {
        (_campaignsProgressionData, _userProgressionSave) = (campaignsProgressionData, services.Save);
        // Has to be set before the loop, which compares ids with it. The configuration must hold
        // at least one standard campaign, or this line throws.
        FunnelCampaignId = campaignsConfig[CampaignType.Standard][0].id;
        foreach (var (type, campaigns) in campaignsConfig)
        {
            // Event campaigns get no entry, so lookups for that type give null and counts give 0.
            if (type == CampaignType.Event) continue;
            _campaignProgressions[type] = [];
            foreach (CampaignBattlesConfig campaign in campaigns)
            {
                bool isFunnel = type == CampaignType.Standard && campaign.id == FunnelCampaignId;
                // Count is read before the new entry is stored, so the first campaign of a type
                // gets index 0 and the second 1. The campaign receives this object while it is
                // still being filled: a lookup made during construction finds only campaigns built
                // earlier.
                _campaignProgressions[type][campaign.id] = new CampaignProgression(
                    type, this, campaignsProgressionData.GetOrAdd(type, campaign), campaign, globalValuesConfig, battleServices, services, staminaProgression,
                    featureUnlocker, heroReleaseEventProgression, tutorialStatus, _campaignProgressions[type].Count, isFunnel, shouldCheckForDiscrepancies);
            }
        }
    }

    /// <summary>The campaign with which everybody begins.</summary>
    public string FunnelCampaignId { get; }

    /// <summary>Updates the battles of the campaigns that there are; none is added or removed.</summary>
    public void UpdateConfigs(CampaignsConfigDto battlesCampaigns, GlobalValuesDTO gameConfigGlobalValues)
    {
        foreach (var (type, campaigns) in battlesCampaigns)
        {
            // Events and ids that were unknown at construction give null here and are skipped. A
            // campaign missing from the new configuration keeps its old battles.
            foreach (CampaignBattlesConfig campaign in campaigns) GetCampaign(type, campaign.id)?.UpdateConfig(campaign, gameConfigGlobalValues);
        }
    }

    public void Reset()
    {
        foreach (ICampaignProgression campaign in IterateOverAllCampaigns()) campaign.Reset();
    }

    public IReadOnlyDictionary<string, ICampaignProgression>? GetCampaigns(CampaignType campaignType) => _campaignProgressions.GetValueOrDefault(campaignType);
    /// <summary>
    /// Indexes without a null check, because the constructor has stored a campaign under exactly
    /// this type and id.
    /// </summary>
    public ICampaignProgression GetFunnelCampaign() => _campaignProgressions[CampaignType.Standard][FunnelCampaignId];
    public ICampaignProgression? GetCampaign(CampaignType campaignType, string campaignId) => GetCampaigns(campaignType)?.GetValueOrDefault(campaignId);
    public int GetUnlockedCampaignAmount(CampaignType campaignType) => GetCampaigns(campaignType)?.Values.Count(campaign => !campaign.IsLocked()) ?? 0;
    /// <summary>
    /// Evaluated lazily: each enumeration walks the dictionaries again, so filters see the
    /// campaigns' state at that moment.
    /// </summary>
    public IEnumerable<ICampaignProgression> IterateOverAllCampaigns() => _campaignProgressions.Values.SelectMany(campaigns => campaigns.Values);
    public int GetTotalAmountOfStarsClaimedExcludingTutorialLevels() =>
        IterateOverAllCampaigns().Sum(campaign => campaign.GetTotalAmountOfStarsClaimedExcludingTutorialLevels());
    public int GetUnclaimedStarChestsAmount(CampaignType campaignType) => GetCampaigns(campaignType)?.Values.Sum(campaign => campaign.GetUnclaimedStarChestsAmount()) ?? 0;

    public void MarkAllPendingLocationsAsReached()
    {
        foreach (ICampaignProgression campaign in IterateOverAllCampaigns()) campaign.MarkAllPendingLocationsAsReached();
    }

    /// <summary>
    /// Takes the first battle found in configuration order. SetLastPlayedCampaign clears the
    /// battles of other campaigns, which keeps this choice unambiguous.
    /// </summary>
    public LastCampaignBattleDto? GetLastCampaignBattleData(CampaignType campaignType) =>
        GetCampaigns(campaignType)?.Values.Select(campaign => campaign.GetLastCampaignBattleData()).FirstOrDefault(battle => battle != null);

    /// <summary>
    /// The queue is a snapshot, so opening a campaign later does not remove it from a queue already
    /// handed out.
    /// </summary>
    public Queue<ICampaignProgression>? GetPendingUnlockCampaignProgressions() =>
        new Queue<ICampaignProgression>(IterateOverAllCampaigns().Where(campaign => campaign.HasPendingUnlock())) is { Count: > 0 } pending ? pending : null;

    /// <summary>
    /// An unknown campaign yields null, which is not equal to false, and so counts as not unlocked.
    /// </summary>
    public bool IsCampaignUnlocked(CampaignType campaignType, string campaignId) => GetCampaign(campaignType, campaignId)?.IsLocked() == false;

    // The campaigns that the player has played and viewed last

    public string? GetLastPlayedCampaignId(CampaignType campaignType) => _campaignsProgressionData.lastPlayedCampaignId.GetValueOrDefault(campaignType);
    public string? GetLastViewedCampaignId(CampaignType campaignType) => _campaignsProgressionData.lastViewedCampaignId.GetValueOrDefault(campaignType);
    public void SetLastViewedCampaign(CampaignType campaignType, string campaignId) => _campaignsProgressionData.lastViewedCampaignId[campaignType] = campaignId;

    public void SetLastPlayedCampaign(CampaignType campaignType, string campaignId)
    {
        _campaignsProgressionData.lastPlayedCampaignId[campaignType] = campaignId;
        // Only the last campaign keeps its last battle, so that the map opens where the player fought last.
        foreach (ICampaignProgression other in IterateOverAllCampaigns())
            if (other.CampaignType != campaignType || other.CampaignId != campaignId) other.ResetLastCampaignBattleData();
        // Saves once after the loop, so that the new id and the effects of the resets are written
        // together.
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    // An elite campaign belongs to the one that has to be completed first

    public ICampaignProgression? GetLinkedCampaign(CampaignType campaignType, string campaignId) =>
        campaignType.IsElite() ? GetCampaignFromEliteCampaign(campaignType, campaignId) : GetEliteCampaignFor(campaignType, campaignId);

    /// <summary>
    /// Only the first entry of completedCampaigns names the base campaign; further entries are
    /// ignored. A missing or empty list gives null.
    /// </summary>
    public ICampaignProgression? GetCampaignFromEliteCampaign(CampaignType campaignType, string campaignId) =>
        GetCampaign(campaignType, campaignId)?.UnlockConditionsConfig?.completedCampaigns is [var first, ..] ? GetCampaign(first.campaignType, first.campaignId ?? "") : null;

    /// <summary>
    /// No link is stored in this direction, so the elite campaigns are searched for one whose base
    /// is this very object. The check for null matters: an unknown campaign would otherwise match
    /// an elite one without a base, as null equals null.
    /// </summary>
    public ICampaignProgression? GetEliteCampaignFor(CampaignType campaignType, string campaignId) => GetCampaign(campaignType, campaignId) is { } campaign
        ? IterateOverAllCampaigns().FirstOrDefault(
            elite => elite.CampaignType.IsElite() && GetCampaignFromEliteCampaign(elite.CampaignType, elite.CampaignId) == campaign)
        : null;

    public List<ICampaignProgression> GetCampaignsAllowingDeploymentOfAnyFaction(HashSet<string> factionIds) =>
        ListPool<ICampaignProgression>.Get(IterateOverAllCampaigns().Where(campaign => campaign.AllowsDeploymentOfAnyFaction(factionIds)));
    public List<ICampaignProgression> GetCampaignsWithEnemiesOfAnyFaction(HashSet<string> factionIds) =>
        ListPool<ICampaignProgression>.Get(IterateOverAllCampaigns().Where(campaign => campaign.HasEnemiesOfAnyFaction(factionIds)));

    /// <summary>
    /// A missing list gives null, which differs from false, so no conditions means fulfilled, as
    /// does an empty list. A condition on an unknown campaign fails.
    /// </summary>
    public bool FulfilsCampaignUnlockConditions(List<CompletedCampaignUnlockCondition>? campaignUnlockConditions) => campaignUnlockConditions?.TrueForAll(condition =>
        GetCampaign(condition.campaignType, condition.campaignId ?? "") is { } campaign && !campaign.IsLocked() && campaign.HasCompletedCampaign()) != false;

    /// <summary>
    /// Levels count from 1 but battles from 0, so level 3 asks for battle 2. No requirement, or a
    /// level of 0 or less, counts as reached; an unknown campaign does not.
    /// </summary>
    public bool IsLocationReached(UnitEligibilityRequirementsCampaign? requirement) => requirement is not { level: > 0 }
        || GetCampaign(requirement.campaignType, requirement.campaignId ?? "")?.IsLocationReached(requirement.level - 1) == true;
}
