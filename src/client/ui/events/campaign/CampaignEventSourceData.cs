using KalnMeta;

namespace KalnClient;

/// <summary>One battle of a campaign event, as its preview hands it on.</summary>
/// <param name="AvailableUnits">The player's own heroes that may take part, held down to the battle's rarity.</param>
/// <param name="GetUpdatedSourceData">The same battle after its state has changed.</param>
/// <param name="PassOfferLocaKeyName">What the event's pass is called.</param>
public sealed record CampaignEventSourceData(
    string CampaignId, CampaignEventBattleData Config, List<IUnitModel> AvailableUnits, List<IUnitModel> BorrowableUnits, List<IUnitModel> Enemies, IUnitModel? Boss,
    CampaignBattleRestrictions Restrictions, Func<CampaignEventSourceData?> GetPreviousSourceData, Func<CampaignEventSourceData?> GetNextSourceData, Func<CampaignEventSourceData?> GetUpdatedSourceData,
    CampaignEventsProgressPointsConfigEntryDto PointsConfig, Func<bool> HasEnoughStaminaToPlayBattle, Func<bool> HasRemainingAttemptsToPlayBattle, Func<bool> IsLastDay, Func<bool> IsEventRunning,
    string? PassOfferLocaKeyName, string tieredRewardTheme);
