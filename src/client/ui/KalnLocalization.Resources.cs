/*
 * Turns resources, amounts and time spans into terms and short texts. Descriptions and titles both
 * branch on the resource category: global resources have texts by their own id, while most others
 * share one text per category and name the unit, faction, rarity or alliance as a parameter. Event
 * shards also take parameters from the faction of the event. The title methods collect parameters
 * in a separate object, so that the term can be used without a label.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Resources, amounts and times
public static partial class KalnLocalization
{
    public static partial class Resources
    {
        /// <summary>
        /// Both limits are inclusive, and the division cuts off instead of rounding: 9999 stays as
        /// it is, 12,345 gives 12 thousands, 9,999,999 gives 9999 thousands and 10,000,000 gives 10
        /// millions. Negative amounts lie below the first limit and are written out in full.
        /// </summary>
        private const int LargestPlain = 9999, LargestInThousands = 9_999_999;

        /// <summary>Large amounts are shortened.</summary>
        public static string FormatAmount(int amount) =>
            amount <= LargestPlain ? amount.ToString(CultureInfo.InvariantCulture) : amount <= LargestInThousands ? Thousands_Format(amount / 1000, formatAsNumber: false) : Millions_Format(amount / 1_000_000);

        /// <summary>
        /// The flag decides whether the number goes through Numbers.Write or into the text as it
        /// is. FormatAmount turns it off.
        /// </summary>
        public static string Thousands_Format(int amount, bool formatAsNumber) => Replace(ScriptLocalization.Resources.Thousands_Format, formatAsNumber ? Numbers.Write(amount) : amount)!;
        public static string Millions_Format(int amount) => Replace(ScriptLocalization.Resources.Millions_Format, amount)!;

        /// <summary>
        /// The ending comes from the plural kind that the caller has already determined; no amount
        /// is looked at here.
        /// </summary>
        public static string ResourceNameTermByPluralType(string resourceName, PluralKind pluralType) => $"Resources/{resourceName}_{NameOf(pluralType)}";

        /// <param name="currentHreUnit">The hero of an event whose shards these are.</param>
        public static void ResourceDescription(Localize label, ResourceType resourceType, IUnitModel? currentHreUnit)
        {
            // Only event shards name a hero, and only if one is given. The parameter has to be in
            // the label before the description is shown.
            if (currentHreUnit != null && IsOfEvent($"{resourceType}")) label.SetParameter("UNIT", Units.UnitShortNameTerm(currentHreUnit.Id));
            ResourceDescriptionByString(label, $"{resourceType}");
        }

        /// <inheritdoc cref="ResourceDescription(Localize, ResourceType, IUnitModel?)"/>
        public static void ResourceDescription(Localize label, ResourceCategory resourceCategory, string resourceId, IUnitModel? currentHreUnit)
        {
            switch (resourceCategory)
            {
                case ResourceCategory.Global:
                    if (currentHreUnit != null && IsOfEvent(resourceId))
                    {
                        label.SetParameter("UNIT", Units.UnitShortNameTerm(currentHreUnit.Id));
                        // Adds the parameters of the event on top of the hero's name, using the
                        // hero's faction.
                        SetEventParametersManually(label, resourceId, currentHreUnit.GetProperties().FactionId);
                    }
                    ResourceDescriptionByString(label, resourceId);
                    break;
                // Here category and id together form the key, so each id has a description of its
                // own.
                case ResourceCategory.ItemAscensionResource: ResourceDescriptionByString(label, $"{resourceCategory}{resourceId}"); break;
                // Reached only by categories not listed above it. They share one description per
                // category, which takes the alliance as a parameter.
                case var _ when IsOfAlliance(resourceCategory): ResourceDescriptionByString(label, $"{resourceCategory}", Units.GrandAllianceNameTerm(resourceId)); break;
                // The id plays no part here: all resources of such a category have the same
                // description.
                default: ResourceDescriptionByString(label, $"{resourceCategory}"); break;
            }
        }

        public static void ResourceDescriptionByString(Localize label, string resourceName) => label.Show($"Resources/{resourceName}_Description");
        public static void ResourceDescriptionByString(Localize label, string resourceName, string grandAlliance) =>
            label.Show($"Resources/{resourceName}_Description", ("GRAND_ALLIANCE", grandAlliance));

        /// <summary>
        /// Does nothing without a faction or for a resource that is not one of the two event
        /// shards, so callers can pass in any global resource.
        /// </summary>
        public static void SetEventParametersManually(StringReplaceParameters parameters, string resourceId, string? factionId)
        {
            if (string.IsNullOrEmpty(factionId)) return;
            if (resourceId == nameof(ResourceType.hreShards)) HeroReleaseEventLocalizationParameterManager.SetParametersManually(parameters, factionId);
            else if (resourceId == nameof(ResourceType.legendaryEventShards)) LegendaryEventLocalizationParameterManager.SetParametersManually(parameters, factionId);
        }

        /// <summary>
        /// Collects into a fresh object first and then copies to the label, so that both overloads
        /// share the same choice of event.
        /// </summary>
        public static void SetEventParametersManually(Localize label, string resourceId, string? factionId)
        {
            StringReplaceParameters parameters = new();
            SetEventParametersManually(parameters, resourceId, factionId);
            ParametersToLocalize(parameters, label);
        }

        /// <param name="parameters">Takes what the term needs.</param>
        public static string ResourceTitleTerm(StringReplaceParameters parameters, ResourceCategory resourceCategory, string resourceId, int amount, string? eventFactionId)
        {
            // Global resources return at once with a term made from their id. The other cases only
            // add parameters and leave the switch for the shared term by category; a category
            // without a case gets there with nothing added.
            switch (resourceCategory)
            {
                case ResourceCategory.Global:
                    SetEventParametersManually(parameters, resourceId, eventFactionId);
                    return ResourceNameTermByString(resourceId, amount);
                case ResourceCategory.Laurel: parameters.AddOrReplaceParameter("UNIT_NAME", Units.UnitShortNameTerm(resourceId)); break;
                case ResourceCategory.FactionCoins: parameters.AddOrReplaceParameter("FACTION_NAME", Units.FactionNameTerm(resourceId)); break;
                case ResourceCategory.AffinityCoins: parameters.AddOrReplaceParameter("AFFINITY_NAME", Units.AffinityNameTermByString(resourceId)); break;
                case ResourceCategory.ItemAscensionResource: parameters.AddOrReplaceParameter("RARITY", Ui.RarityNameTerm(resourceId)); break;
                case var _ when IsOfAlliance(resourceCategory):
                    parameters.AddOrReplaceParameter("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(resourceId));
                    // The alliance is stored a second time under the name with brackets, so both
                    // names have to be kept in step.
                    parameters.AddOrReplaceParameter("[GRAND_ALLIANCE]", Units.GrandAllianceNameTerm(resourceId));
                    break;
            }
            return ResourceNameTermByString($"{resourceCategory}", amount);
        }

        /// <summary>
        /// The parameters object has to be filled by ResourceTitleTerm before TermToLocalize reads
        /// it; the order of the arguments, evaluated from left to right, sees to that.
        /// </summary>
        public static void ResourceTitle(Localize label, ResourceCategory resourceCategory, string resourceId, int amount, string? eventFactionId)
        {
            StringReplaceParameters parameters = new();
            TermToLocalize(ResourceTitleTerm(parameters, resourceCategory, resourceId, amount, eventFactionId), parameters, label);
        }

        /// <summary>
        /// Compares with the enum names, so ids have to match them exactly, including case.
        /// </summary>
        private static bool IsOfEvent(string resourceId) => resourceId is nameof(ResourceType.hreShards) or nameof(ResourceType.legendaryEventShards);
        private static bool IsOfAlliance(ResourceCategory category) => category.IsHeroAscensionOrb() || category.IsAbilityToken() || category == ResourceCategory.machinesOfWarToken;
    }

    public static partial class Time
    {
        /// <summary>
        /// Below one minute there is no largest unit, and the text becomes "&lt;" with the time of
        /// one minute. Zero and negative spans end here too.
        /// </summary>
        public static string DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(TimeSpan value) => Largest(value) ?? "<" + CompactTime(1, TimeStringUtil.TimeScale.Minutes);

        /// <summary>
        /// A scale outside the enum has no term, so the bare number is returned in the format of
        /// the current culture.
        /// </summary>
        public static string CompactTime(int value, TimeStringUtil.TimeScale timeScale) =>
            Enum.IsDefined(timeScale) ? HudTexts.Format($"UI/Time_{timeScale}", value) : value.ToString(CultureInfo.CurrentCulture);

        /// <summary>
        /// Only the largest unit that is at least 1 is shown and the rest is dropped: 1 day and 23
        /// hours gives 1 day, 59 minutes and 59 seconds gives 59 minutes. The order of the cases
        /// matters, as a span of days mostly has hours as well.
        /// </summary>
        private static string? Largest(TimeSpan value) => value switch
        {
            { Days: >= 1 } => CompactTime(value.Days, TimeStringUtil.TimeScale.Days),
            { Hours: >= 1 } => CompactTime(value.Hours, TimeStringUtil.TimeScale.Hours),
            { Minutes: >= 1 } => CompactTime(value.Minutes, TimeStringUtil.TimeScale.Minutes),
            _ => null,
        };
    }
}
