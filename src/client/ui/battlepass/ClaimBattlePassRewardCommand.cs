/*
 * Names the reward lanes that ViewCommandExecutor.ClaimBattlePassReward tells apart.
 */
namespace KalnClient;

public sealed partial class ClaimBattlePassRewardCommand
{
    public enum ClaimBattlePassTrackType { Normal = 0, Premium = 1, ExtraPremium = 2 }
}
