/*
 * Names and describes resources and shortens their amounts. A name term is put together from the
 * resource and a plural ending chosen by the amount, while a description depends on the category,
 * the id and sometimes the hero of a running event. ResourceTitleTerm returns a term and fills the
 * parameters it needs, and ResourceTitle brings both to a label. The meaning of resourceId changes
 * with the category: it can be a resource name, a unit, a faction, an affinity, a rarity or a
 * grand alliance.
 */
using System.Globalization;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Resources
    {
        /// <summary>The ending of names that have a form for one and another for all other amounts.</summary>
        private static string Plural(int amount) => Terms.Plural(Terms.Language, amount) == PluralKind.One ? "One" : "Plural";

        /// <summary>
        /// The amount chooses the ending and isn't part of the text: hreShards gives
        /// "Resources/hreShards_One" when the language counts the amount as one, and
        /// "Resources/hreShards_Plural" otherwise.
        /// </summary>
        public static string ResourceNameTerm(ResourceType resourceType, int resourceAmount) => ResourceNameTermByString($"{resourceType}", resourceAmount);
        public static string ResourceNameTermWithIcon(ResourceType resourceType, int resourceAmount) => ResourceNameTermWithIconByString($"{resourceType}", resourceAmount);
        public static string ResourceNameTermByString(string resourceName, int resourceAmount) => $"Resources/{resourceName}_{Plural(resourceAmount)}";
        public static string ResourceNameTermWithIconByString(string resourceName, int resourceAmount) => $"Resources/{resourceName}_{Plural(resourceAmount)}_WithIcon";
        /// <summary>
        /// Takes its ending from GetSupportedPluralType rather than from Plural above, so these
        /// keys follow the names of PluralKind and not the pair One and Plural.
        /// </summary>
        public static string TieredRewardPointsTermByAmount(string? theme, int amount) => TieredRewardPointsTermByPluralType(theme, GetSupportedPluralType(amount));
        /// <summary>
        /// The id "stamina" is filed under "campaign" in the translations, giving
        /// "UI/Stamina_campaign_Tooltip_Title"; other ids are used unchanged. The description below
        /// needs the same mapping.
        /// </summary>
        public static string StaminaTitleTerm(string staminaId) => $"UI/Stamina_{(staminaId == "stamina" ? "campaign" : staminaId)}_Tooltip_Title";
        public static string StaminaDescriptionTerm(string staminaId) => $"UI/Stamina_{(staminaId == "stamina" ? "campaign" : staminaId)}_Tooltip_Description";
        public static void Shards(Localize label, string unitId) => label.Show("Resources/Shards_Plural", ("UNIT", Units.UnitShortNameTerm(unitId)));
        public static void ShardsDescription(Localize label, string unitId) => label.Show("Resources/Shards_Description", ("UNIT", Units.UnitShortNameTerm(unitId)));
        public static void XpTitle(Localize label, string rewardId) => label.Show(XpTitleTerm(rewardId));
        public static string XpTitleTerm(string rewardId) => $"Resources/xp_{rewardId}_Title";
        public static void XpDescription(Localize label, string rewardId) => label.Show(XpDescriptionTerm(rewardId));
        public static string XpDescriptionTerm(string rewardId) => $"Resources/xp_{rewardId}_Description";
        /// <summary>
        /// Both limits are inclusive. 9999 is written in full, 10,000 becomes 10 in the thousands
        /// format, 9,999,999 becomes 9999 in it, and 10,000,000 becomes 10 in the millions format.
        /// The division drops the remainder, so 12,999 is shown as 12 thousands and an amount is
        /// never rounded up.
        /// </summary>
        private const int LargestPlain = 9999, LargestInThousands = 9_999_999;

        /// <summary>Large amounts are shortened.</summary>
        public static string FormatAmount(int amount) =>
            amount <= LargestPlain ? amount.ToString(CultureInfo.InvariantCulture) : amount <= LargestInThousands ? Thousands_Format(amount / 1000, formatAsNumber: false) : Millions_Format(amount / 1_000_000);

        /// <summary>
        /// Expects an amount already divided by a thousand. formatAsNumber sends it through
        /// Numbers.Write first; FormatAmount turns that off.
        /// </summary>
        public static string Thousands_Format(int amount, bool formatAsNumber) => Replace(ScriptLocalization.Resources.Thousands_Format, formatAsNumber ? Numbers.Write(amount) : amount)!;
        public static string Millions_Format(int amount) => Replace(ScriptLocalization.Resources.Millions_Format, amount)!;
        /// <summary>
        /// For callers that know the plural kind already. The ending is the name of the kind, so it
        /// can differ from the One or Plural that the methods by amount produce.
        /// </summary>
        public static string ResourceNameTermByPluralType(string resourceName, PluralKind pluralType) => $"Resources/{resourceName}_{NameOf(pluralType)}";
        public static string ResourceNameTermWithIconByPluralType(string resourceName, PluralKind pluralType) => ResourceNameTermByPluralType(resourceName, pluralType) + "_WithIcon";

        /// <param name="currentHreUnit">The hero of an event whose shards these are.</param>
        public static void ResourceDescription(Localize label, ResourceType resourceType, IUnitModel? currentHreUnit)
        {
            // Event shards with a known hero get the longer key, such as
            // "Resources/hreShards_Description_Unit", and the hero's name. Without a hero, or for
            // other resources, the general description is used.
            if (currentHreUnit != null && IsOfEvent($"{resourceType}")) label.Show(DescriptionTerm($"{resourceType}", currentHreUnit.Id), ("UNIT", Units.UnitShortNameTerm(currentHreUnit.Id)));
            else ResourceDescriptionByString(label, $"{resourceType}");
        }

        /// <inheritdoc cref="ResourceDescription(Localize, ResourceType, IUnitModel?)"/>
        public static void ResourceDescription(Localize label, ResourceCategory resourceCategory, string resourceId, IUnitModel? currentHreUnit)
        {
            // For Global the id names the resource itself; in the other cases the category names
            // it, and the id adds a detail or isn't used.
            switch (resourceCategory)
            {
                case ResourceCategory.Global:
                    if (currentHreUnit != null && IsOfEvent(resourceId))
                    {
                        // The event's values are set from the hero's faction before Show assigns
                        // the term that may use them.
                        SetEventParametersManually(label, resourceId, currentHreUnit.GetProperties().FactionId);
                        label.Show(DescriptionTerm(resourceId, currentHreUnit.Id), ("UNIT", Units.UnitShortNameTerm(currentHreUnit.Id)));
                    }
                    else ResourceDescriptionByString(label, resourceId);
                    break;
                // Category and id are joined without a separator, so each id has a description key
                // of its own, unlike the other categories.
                case ResourceCategory.ItemAscensionResource: ResourceDescriptionByString(label, $"{resourceCategory}{resourceId}"); break;
                // The test is a method call, not a constant, hence the pattern with a guard. The
                // id is read as a grand alliance here.
                case var _ when IsOfAlliance(resourceCategory): ResourceDescriptionByString(label, $"{resourceCategory}", Units.GrandAllianceNameTerm(resourceId)); break;
                default: ResourceDescriptionByString(label, $"{resourceCategory}"); break;
            }
        }

        /// <param name="heroId">Whom the resource wins, if it is known.</param>
        internal static string DescriptionTerm(string resourceName, string? heroId) => $"Resources/{resourceName}_Description{(heroId == null ? "" : "_Unit")}";
        public static void ResourceDescriptionByString(Localize label, string resourceName) => label.Show($"Resources/{resourceName}_Description");
        /// <summary>
        /// The argument is the term of the alliance's name, as the caller above passes it, not the
        /// alliance's id.
        /// </summary>
        public static void ResourceDescriptionByString(Localize label, string resourceName, string grandAlliance) =>
            label.Show($"Resources/{resourceName}_Description", ("GRAND_ALLIANCE", grandAlliance));

        /// <summary>
        /// Each kind of event shard has its own manager. Without a faction, or for another
        /// resource, the parameters stay as they were, so callers can use this for any Global
        /// resource.
        /// </summary>
        public static void SetEventParametersManually(StringReplaceParameters parameters, string resourceId, string? factionId)
        {
            if (string.IsNullOrEmpty(factionId)) return;
            if (resourceId == nameof(ResourceType.hreShards)) HeroReleaseEventLocalizationParameterManager.SetParametersManually(parameters, factionId);
            else if (resourceId == nameof(ResourceType.legendaryEventShards)) LegendaryEventLocalizationParameterManager.SetParametersManually(parameters, factionId);
        }

        public static void SetEventParametersManually(Localize label, string resourceId, string? factionId)
        {
            // The managers fill a parameter set and not a label, so a fresh one is filled and then
            // copied over. With no faction it stays empty.
            StringReplaceParameters parameters = new();
            SetEventParametersManually(parameters, resourceId, factionId);
            ParametersToLocalize(parameters, label);
        }

        /// <param name="parameters">Takes what the term needs.</param>
        public static string ResourceTitleTerm(StringReplaceParameters parameters, ResourceCategory resourceCategory, string resourceId, int amount, string? eventFactionId)
        {
            // Fills the parameters as a side effect and returns the term; the two belong together,
            // and a caller that drops the parameters leaves the placeholders of the term unfilled.
            switch (resourceCategory)
            {
                case ResourceCategory.Global:
                    SetEventParametersManually(parameters, resourceId, eventFactionId);
                    // Returns early because a Global resource is named by its id, whereas the name
                    // below is built from the category.
                    return ResourceNameTermByString(resourceId, amount);
                case ResourceCategory.Laurel or ResourceCategory.HeroEpicCoins or ResourceCategory.HeroLegendaryCoins:
                    // The key is UNIT_NAME for these categories but UNIT for shards. Each must
                    // match the placeholder in its own translation.
                    parameters.AddOrReplaceParameter("UNIT_NAME", Units.UnitShortNameTerm(resourceId));
                    break;
                case ResourceCategory.Shards or ResourceCategory.LegendaryEventShardsInternal: parameters.AddOrReplaceParameter("UNIT", Units.UnitShortNameTerm(resourceId)); break;
                case ResourceCategory.FactionCoins: parameters.AddOrReplaceParameter("FACTION_NAME", Units.FactionNameTerm(resourceId)); break;
                case ResourceCategory.AffinityCoins: parameters.AddOrReplaceParameter("AFFINITY_NAME", Units.AffinityNameTermByString(resourceId)); break;
                case ResourceCategory.ItemAscensionResource: parameters.AddOrReplaceParameter("RARITY", Ui.RarityNameTerm(resourceId)); break;
                case var _ when IsOfAlliance(resourceCategory):
                    parameters.AddOrReplaceParameter("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(resourceId));
                    // The same value is stored under a second key that includes the square
                    // brackets; keep both entries in step.
                    parameters.AddOrReplaceParameter("[GRAND_ALLIANCE]", Units.GrandAllianceNameTerm(resourceId));
                    break;
            }
            // Categories without a case above also arrive here and get a name with no parameters
            // added.
            return ResourceNameTermByString($"{resourceCategory}", amount);
        }

        public static void ResourceTitle(Localize label, ResourceCategory resourceCategory, string resourceId, int amount, string? eventFactionId)
        {
            StringReplaceParameters parameters = new();
            // ResourceTitleTerm is evaluated first, as the first argument, so the parameters are
            // filled by the time TermToLocalize receives them.
            TermToLocalize(ResourceTitleTerm(parameters, resourceCategory, resourceId, amount, eventFactionId), parameters, label);
        }

        /// <summary>
        /// The theme of the event, not its id, selects the words, so events with the same theme
        /// share their point names.
        /// </summary>
        public static string TieredRewardPointsNameTerm(LiveEventConfigId liveEventConfigId, int amount) => TieredRewardPointsTermByAmount(ThemeOf(liveEventConfigId), amount);
        public static string TieredRewardPointsDescriptionTerm(LiveEventConfigId liveEventConfigId) => $"Resources/TieredRewardPoints_{ThemeOf(liveEventConfigId)}_Description";
        public static string TieredRewardPointsTermByPluralType(string? theme, PluralKind pluralType) => $"Resources/TieredRewardPoints_{theme}_{NameOf(pluralType)}";
        /// <summary>
        /// Gives null when there is no handler; the theme part of the term is then empty.
        /// </summary>
        private static string? ThemeOf(LiveEventConfigId liveEventConfigId) => _tieredRewardLiveEventModulesHandler?.GetTheme(liveEventConfigId);
        /// <summary>
        /// Compares the exact names of the enum values, case included, so ids must be spelled like
        /// ResourceType.
        /// </summary>
        private static bool IsOfEvent(string resourceId) => resourceId is nameof(ResourceType.hreShards) or nameof(ResourceType.legendaryEventShards);
        /// <summary>
        /// Gathers the categories whose id is a grand alliance. The title and the description both
        /// ask here, so a new category of that kind is added once.
        /// </summary>
        private static bool IsOfAlliance(ResourceCategory category) => category.IsHeroAscensionOrb() || category.IsAbilityToken() || category == ResourceCategory.machinesOfWarToken;
    }
}
