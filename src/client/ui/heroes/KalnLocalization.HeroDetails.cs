/*
 * Builds the interface texts for heroes, their items and missing resources. Members that return a
 * string have HudTexts format a term with one number, while the void methods fill a Localize label
 * with a term and named arguments. Names inside a text come from term helpers such as Units and
 * Items, and for items and rarities the term is turned into text first. Terms and placeholder
 * names are string literals, so each must match its localization entry exactly.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Heroes, their equipment, and what they lack
public static partial class KalnLocalization
{
    public static partial class Ui
    {
        /// <summary>
        /// UnitStatsWidget passes this method and the next three as delegates, so each has to keep
        /// taking one int and returning a string.
        /// </summary>
        public static string CriticalChance(int critChance) => HudTexts.Format("UI/HeroDetailsScreen_UnitCriticalChance", critChance);
        public static string CriticalDamage(int critDamage) => HudTexts.Format("UI/HeroDetailsScreen_UnitCriticalDamage", critDamage);
        public static string BlockChance(int blockChance) => HudTexts.Format("UI/HeroDetailsScreen_UnitBlockChance", blockChance);
        public static string BlockDamage(int blockDamage) => HudTexts.Format("UI/HeroDetailsScreen_UnitBlockDamage", blockDamage);
        /// <summary>
        /// Neither this method nor the next checks the sign of the amount; the caller picks the
        /// matching one.
        /// </summary>
        public static string ComparableStatWidget_Positive(int amount) => HudTexts.Format("UI/ComparableStatWidget_Positive", amount);
        public static string ComparableStatWidget_Negative(int amount) => HudTexts.Format("UI/ComparableStatWidget_Negative", amount);
        /// <summary>
        /// The interpolation makes the argument a string, so the call goes to the string overload
        /// instead of back to this one.
        /// </summary>
        public static string ItemUpgradePopup_Burning_ResourceGain(int resourceGain) => ItemUpgradePopup_Burning_ResourceGain($"{resourceGain}");

        /// <summary>
        /// The two terms name their placeholder differently, UNIT and HERO_NAME, so term and
        /// argument name must change together.
        /// </summary>
        public static void HeroShardsProgressBar_Unlock_Text(Localize label, string unitId, bool useHreText)
        {
            if (useHreText) label.Show("UI/HeroReleaseEvent_HeroDetailsScreen_UnlockText", ("UNIT", Units.UnitShortNameTerm(unitId)));
            else label.Show("UI/HeroShardsProgressBar_Unlock_Text", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        }

        /// <summary>What a hero needs the resource for. Some speak for themselves.</summary>
        public static void HeroDetailsScreen_AscendPromoteDescription(Localize label, ResourceCategory resourceCategory, ResourceType? resourceType, bool forMachinesOfWar)
        {
            const string Rise = "UI/HeroDetailsScreen_PromoteAscendDescription", Machine = "UI/MoW_HeroDetailsScreen_WhereToFind_PromoteAscendDescription";
            // The order of the arms matters: named currencies come before the prefix test, and a
            // null type fails that test and ends in the last arm. Gold thus keeps its own text
            // even for machines of war. The range arms take in every enum value between their two
            // ends, so moving a member of ResourceCategory can change its text.
            var term = resourceCategory switch
            {
                ResourceCategory.Global => resourceType switch
                {
                    ResourceType.gold => "UI/WhereToFind_GoldDescription",
                    ResourceType.gems or ResourceType.summoningToken or ResourceType.guildCredits or ResourceType.specialSummoningToken => null,
                    { } type when $"{type}".StartsWith(SeasonalEventProgression.SEASONAL_EVENT_CURRENCY_PREFIX, StringComparison.Ordinal) => null,
                    ResourceType.machinesOfWarAmmo => Machine,
                    _ => forMachinesOfWar ? Machine : Rise,
                },
                ResourceCategory.Laurel => "UI/HeroDetailsScreen_PromoteDescription",
                ResourceCategory.FactionCoins or ResourceCategory.AffinityCoins or >= ResourceCategory.heroAscensionOrbUncommon and <= ResourceCategory.heroAscensionOrbLegendary =>
                    "UI/HeroDetailsScreen_AscendDescription",
                ResourceCategory.HeroEpicCoins or ResourceCategory.HeroLegendaryCoins => Rise,
                ResourceCategory.ItemAscensionResource => null,
                >= ResourceCategory.abilityTokenCommon and <= ResourceCategory.abilityTokenLegendary => "UI/WhereToFind_AbilityTokenDescription",
                ResourceCategory.machinesOfWarToken => Machine,
                _ => forMachinesOfWar ? Machine : Rise,
            };
            // A null term means that nothing is said, and the label is emptied so that it keeps no
            // text of an earlier resource.
            if (term != null) label.Show(term);
            else label.SetRawText("");
        }

        // Items

        /// <param name="resourceId">The name of a rarity.</param>
        public static void ItemUpgradePopup_Ascension_Needed_Flyout_AscensionResource(Localize title, string resourceId)
        {
            // Checking the names first keeps Enum.Parse from throwing on an unknown name. The
            // comparison is case-sensitive, and a numeric string such as "2" is no name either, so
            // both end as Common.
            var rarity = Enum.GetNames<ItemRarity>().Contains(resourceId) ? Enum.Parse<ItemRarity>(resourceId) : ItemRarity.Common;
            title.Show(
                "UI/ItemUpgradePopup_Ascension_Needed_Flyout_AscensionResource",
                ("ASCENSION_RESOURCE", HudTexts.Format("Resources/ItemAscensionResource_Plural_two", HudTexts.Get(Items.RarityNameTerm(rarity)))));
        }

        public static void ItemUpgradePopup_Burning_Salvage_Note(Localize label, int dust, ItemConfigId itemConfigId) =>
            label.Show("UI/ItemUpgradePopup_Burning_Salvage_Note", ("AMOUNT", dust), ("ITEM", HudTexts.Get(Items.ItemNameTerm(itemConfigId))));

        // What is missing

        public static void AmountMaxAmount(Localize label, string amount, string maxAmount) => label.Show("UI/LegendaryEvent_Tooltip_KillsAmount", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));

        /// <summary>
        /// UNLOCK_LEVEL is the fixed number 15 here and follows no argument.
        /// </summary>
        public static void NotEnoughSummoningPortalResourcesBeforeDLC_Description(Localize label, string preferredCostType, string fallbackCostType) => label.Show(
            "UI/NotEnoughSummoningPortalResourcesBeforeDLC_Description", ("UNLOCK_LEVEL", 15),
            ("PREFERRED_COST_TYPE", Resources.ResourceNameTermByPluralType(preferredCostType, PluralKind.Other)),
            ("FALLBACK_COST_TYPE", Resources.ResourceNameTermByPluralType(fallbackCostType, PluralKind.Other)));
    }
}
