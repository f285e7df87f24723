using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Ui
    {
        /// <summary>Not every portal has words of its own.</summary>
        public static string SummoningPortalPurchaseButtonTerm(string portalId, bool isSummon10)
        {
            var own = $"Products/{portalId}_purchaseButton";
            return Terms.Has(own) ? own : isSummon10 ? "Products/summoningPortal10_purchaseButton" : "Products/summoningPortal1_purchaseButton";
        }

        /// <summary>In the player's language, for lists of chances.</summary>
        public static string DropChanceRewardTitleTranslation(Reward reward, int amount, UserProgression? player) =>
            RewardKinds.Of(reward).Title(reward.WithAmount(amount), player).Text;
    }
}
