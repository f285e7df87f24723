/*
 * Chooses the terms for a portal's texts, preferring a portal's own over shared ones, and gets the
 * name of a reward from its kind.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Ui
    {
        public static string SummoningPortalPurchaseButtonTerm(string portalId, bool isSummon10) => SummoningPortalTerm(portalId, isSummon10, "purchaseButton");

        /// <summary>Not every portal has words of its own.</summary>
        public static string SummoningPortalTerm(string portalId, bool isSummon10, string name)
        {
            // The own term is used whenever it exists, whatever isSummon10 says. The flag only
            // picks between the two shared terms, such as
            // "Products/summoningPortal10_purchaseButton" for true.
            var own = $"Products/{portalId}_{name}";
            return Terms.Has(own) ? own : isSummon10 ? $"Products/summoningPortal10_{name}" : $"Products/summoningPortal1_{name}";
        }

        /// <summary>In the player's language, for lists of chances.</summary>
        public static string DropChanceRewardTitleTranslation(Reward reward, int amount, UserProgression? player) =>
            RewardKinds.Of(reward).Title(reward.WithAmount(amount), player).Text;
    }
}
