using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The campaigns of a live event, of which the player chooses one. Methods that take a campaign's id use the chosen campaign when it is null. Without an event, campaign or battle they answer null, false, 0 or an empty list.
/// </summary>
public interface ICampaignEventProgression : ILiveEventBasedProgression<CampaignEventModuleData>, ITieredRewardsSingleLiveEventBasedProgression<CampaignEventModuleData>
{
    /// <summary>Raised when a state of the server has been taken over.</summary>
    event Action? OnStateUpdated;

    // Campaigns

    string GetCampaignId(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId);
    string? GetEventCampaignId();
    bool HasSelectedCampaign();
    bool HasNewEventCampaign();
    string? GetNewEventCampaignId();
    List<string> GetSelectableCampaigns();
    string GetFactionId(string? eventCampaignId);

    /// <summary>Chooses a campaign. The callback comes in any case, also after an error.</summary>
    void SelectCampaignEvent(string campaignId, Action? onFinished);

    /// <summary>Whether the hardest battles are open.</summary>
    bool IsExtremisUnlocked(string? specifiedCampaignId);

    // Battles

    /// <summary>The battles of a difficulty by their ids.</summary>
    Dictionary<string, CampaignEventBattleData> GetBattles(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId);
    CampaignEventBattleData? GetBattle(CampaignEventBattleLocation location, string? specifiedCampaignId);
    Dictionary<string, CampaignEventBattleData> GetUnlockableBattles(string battleId, CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignEventId);
    bool HasNextBattle(CampaignEventBattleLocation location, string? specifiedCampaignId);
    bool HasPreviousBattle(CampaignEventBattleLocation location);

    /// <param name="playerUnits">The heroes whose power is compared; null for the strongest that the player can bring.</param>
    int GetDifficultyIndex(CampaignEventBattleLocation location, string? specifiedCampaignId, List<string>? playerUnits);

    /// <inheritdoc cref="GetDifficultyIndex"/>
    CampaignBattleInfo? GetBattleInfo(CampaignEventBattleLocation location, string? specifiedCampaignId, List<string>? playerUnits);
    List<IUnitModel> GetEnemies(CampaignEventBattleConfigData config);
    IUnitModel? GetBoss(CampaignEventBattleConfigData config);
    bool IsBattleOnlineOnly(CampaignEventBattleLocation location);

    // Heroes

    List<IUnitModel> GetCappedUnitsAllowedInBattle(CampaignEventBattleConfigData config, string? specifiedCampaignId);

    /// <summary>The heroes that the event lends, as good as the battle allows.</summary>
    List<IUnitModel> GetBorrowableUnits(CampaignEventBattleConfigData config, string? specifiedCampaignId);
    CampaignBattleRestrictions? GetBattleRestrictions(CampaignEventBattleLocation location, string? specifiedCampaignId);
    CampaignBattleRestrictions? GetCampaignRestrictions(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId);
    int GetCampaignEligibleUnitAmount(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId);

    // Playing

    /// <param name="callback">Is told whether the battle may begin.</param>
    void StartBattle(CampaignEventBattleLocation location, TempBattleData battleData, Action<bool>? callback);
    CampaignBattleResult CompleteBattle(
        BattleEnd end, CampaignEventBattleLocation location, int stars, bool gotLightningVictory, bool cameFromWhereToFind, int difficultyIndex,
        LiveEventId liveEventId, int masteryLevel, int enemyPower);
    void FailBattle(
        BattleEnd end, CampaignEventBattleLocation location, bool cameFromWhereToFind, int difficultyIndex, bool isSurrender, LiveEventId liveEventId,
        bool hasSurrenderedBeforeDeployment);

    /// <returns>Empty when the player can't pay for the raid.</returns>
    LootResult RaidLocation(CampaignEventBattleLocation location, bool cameFromWhereToFind, bool isLightningRaid);
    bool IsRaidingUnlocked(CampaignEventBattleLocation location, string? specifiedCampaignId);
    int GetRaidingTicketCost(bool isLightningRaid);
    bool HasStaminaToPlayBattle(CampaignEventBattleLocation location, string? specifiedCampaignId);
    bool HasTicketsToRaidBattle(CampaignEventBattleLocation location, bool isLightningRaid);

    /// <summary>The attempts that are left today at a battle of the chosen campaign.</summary>
    ICampaignTokenProgression? GetCampaignTokenProgression(CampaignEventBattleLocation location);

    // Rewards and points

    List<PossibleReward> PossibleRewardsLeftForLocation(CampaignEventBattleLocation location, string? specifiedCampaignId);
    PossibleReward? GetChanceRewardForLocation(CampaignEventBattleLocation location, string? specifiedCampaignId);
    CampaignEventsProgressPointsConfigEntryDto GetPointsConfig(CampaignEventBattleData battle);
    int GetNumBonusPayouts();
    bool IsBonusPayoutsActive();
    int GetPointsBonusAmount();
    string? TieredRewardTheme();
    List<ChestId> GetMilestoneChestRewards();
    OfferConfigId? GetUnlockOffer();
    OfferProduct? GetUnlockOfferProduct();
    OfferConfigId? GetPassOfferId();

    // Tutorials; an empty text means none.

    string GetTutorialToTrigger(CampaignEventBattleLocation location, string trigger);
    string GetTutorialToTriggerForScreen();
    string GetTutorialToTriggerForFirstBattleOpen();

    // For developers

    void CheatSetCompletedBattleIndex(CampaignEventBattleLocation untilLocation);
    void CheatResetCampaignState(string campaignEventId);
}
