namespace KalnClient;

/// <summary>Reveals what the player has got, one thing at a time, mostly out of a chest.</summary>
public sealed partial class KalnChestScreen
{
    public enum Style
    {
        FlyInChestAndWaitForOpening = 0,
        ShowChestImmediatelyAndOpenAutomatically = 1,
        NoChestShowRewardsOnly = 2,
        NoChestShowRewardsOnlyAndUseHeroUnlockScreen = 3,
        NoChestNoRewardsShowSummaryOnly = 4,
    }
}
