/*
 * Offers one check per kind of action; in OnlineFeatureDecider a product's answer is that of its
 * chest, and false without one.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Tells which features need a connection.</summary>
public interface IOnlineFeatureDecider
{
    bool IsLoadBattleCallOnlineOnly(GameMode gameMode);
    bool IsSummoningPortalOnlineOnly();
    bool IsTieredProgressRewardClaimingOnlineOnly(PossibleRewardStringOrChestId reward);
    bool IsChestOnlineOnly(ChestId chestId);
    bool IsProductOnlineOnly(QuillmarkProductId productId);
}
