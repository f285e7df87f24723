using KalnMeta;

namespace KalnClient;

/// <summary>The data of a campaign event's battle that its preview gives to the battle.</summary>
/// <param name="AvailableUnits">The player's heroes that may take part, capped at the battle's rarity.</param>
/// <param name="GetUpdatedSourceData">Gets the same battle after its state has changed.</param>
/// <param name="PassOfferLocaKeyName">The term for the name of the event's pass.</param>
public sealed record CampaignEventSourceData(
    string CampaignId, CampaignEventBattleData Config, List<IUnitModel> AvailableUnits, List<IUnitModel> BorrowableUnits, List<IUnitModel> Enemies, IUnitModel? Boss,
    CampaignBattleRestrictions Restrictions, Func<CampaignEventSourceData?> GetPreviousSourceData, Func<CampaignEventSourceData?> GetNextSourceData, Func<CampaignEventSourceData?> GetUpdatedSourceData,
    CampaignEventsProgressPointsConfigEntryDto PointsConfig, Func<bool> HasEnoughStaminaToPlayBattle, Func<bool> HasRemainingAttemptsToPlayBattle, Func<bool> IsLastDay, Func<bool> IsEventRunning,
    string? PassOfferLocaKeyName, string tieredRewardTheme);
