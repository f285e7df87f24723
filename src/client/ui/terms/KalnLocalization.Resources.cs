using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Resources
    {
        /// <summary>The ending of names that have a form for one and another for all other amounts.</summary>
        internal static string Plural(int amount) => Terms.Plural(Terms.Language, amount) == PluralKind.One ? "One" : "Plural";
        public static string ResourceNameTerm(ResourceType resourceType, int resourceAmount) => ResourceNameTermByString($"{resourceType}", resourceAmount);
        public static string ResourceNameTermWithIcon(ResourceType resourceType, int resourceAmount) => ResourceNameTermWithIconByString($"{resourceType}", resourceAmount);
        public static string ResourceNameTermByString(string resourceName, int resourceAmount) => $"Resources/{resourceName}_{Plural(resourceAmount)}";
        public static string ResourceNameTermWithIconByString(string resourceName, int resourceAmount) => $"Resources/{resourceName}_{Plural(resourceAmount)}_WithIcon";
        public static string TieredRewardPointsTermByAmount(string? theme, int amount) => $"Resources/TieredRewardPoints_{theme}_{Plural(amount)}";
        public static string StaminaTitleTerm(string staminaId) => $"UI/Stamina_{(staminaId == "stamina" ? "campaign" : staminaId)}_Tooltip_Title";
        public static string StaminaDescriptionTerm(string staminaId) => $"UI/Stamina_{(staminaId == "stamina" ? "campaign" : staminaId)}_Tooltip_Description";
        public static void Shards(Localize label, string unitId) => label.Show("Resources/Shards_Plural", ("UNIT", Units.UnitShortNameTerm(unitId)));
        public static void ShardsDescription(Localize label, string unitId) => label.Show("Resources/Shards_Description", ("UNIT", Units.UnitShortNameTerm(unitId)));
        public static string XpTitleTerm(string rewardId) => $"Resources/xp_{rewardId}_Title";
        public static string XpDescriptionTerm(string rewardId) => $"Resources/xp_{rewardId}_Description";
    }
}
