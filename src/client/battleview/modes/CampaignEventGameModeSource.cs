using KalnMeta;

namespace KalnClient;

public sealed partial class CampaignEventGameModeSource
{
    /// <summary>One battle of a campaign event, as its preview hands it on.</summary>
    /// <param name="AvailableUnits">The player's own heroes that may take part, held down to the battle's rarity.</param>
    /// <param name="GetUpdatedSourceData">The same battle after its state has changed.</param>
    /// <param name="PassOfferLocaKeyName">What the event's pass is called.</param>
    public sealed record SourceData(
        string CampaignId,
        CampaignEventBattleData Config,
        List<IUnitModel> AvailableUnits,
        List<IUnitModel> BorrowableUnits,
        List<IUnitModel> Enemies,
        IUnitModel? Boss,
        CampaignBattleRestrictions Restrictions,
        Func<SourceData?> GetPreviousSourceData,
        Func<SourceData?> GetNextSourceData,
        Func<SourceData?> GetUpdatedSourceData,
        CampaignEventsProgressPointsConfigEntryDto PointsConfig,
        Func<bool> HasEnoughStaminaToPlayBattle,
        Func<bool> HasRemainingAttemptsToPlayBattle,
        Func<bool> IsEventRunning,
        string? PassOfferLocaKeyName,
        string tieredRewardTheme);
}
