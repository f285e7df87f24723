using KalnMeta;

namespace KalnClient;

public sealed partial class ShowCampaignEventCampaignViewCommand
{
    /// <summary>How things stood when a battle began, so that the map can show what it has changed.</summary>
    /// <param name="UnlockableBattles">Still locked, and this battle helps to open them.</param>
    public sealed record BeforeBattleData(
        CampaignEventBattleConfigData Config,
        int Stars,
        Medal? Medal,
        bool LightningVictoryAchieved,
        Dictionary<string, CampaignEventBattleData> UnlockableBattles,
        TieredProgressRewardsProgress? TieredProgressRewardsProgress,
        IPossibleChestOrDroptableReward? PossibleChestOrDroptableReward,
        bool IsExtremisUnlocked,
        bool WasRaiding);
}
