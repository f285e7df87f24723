namespace KalnClient;

public enum DropTablePopupVisualType { GenericDropTable = 0, BattlePassPremium = 1, BattlePassExtraPremium = 2, Chest = 3, Offer = 4 }

public sealed partial class DropTablePopup
{
    /// <summary>Terms that an event uses in place of the usual ones.</summary>
    public sealed record DropTablePopupMercyLocaOverrides(
        string? MercySystemBannerNotActiveKey = null,
        string? MercySystemBannerActiveKey = null,
        string? MercySystemTooltipNotActiveKey = null,
        string? MercySystemTooltipActiveKey = null,
        string? mercySystemTooltipActiveNextDropKey = null);
}
