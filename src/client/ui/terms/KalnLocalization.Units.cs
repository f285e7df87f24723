/*
 * Builds the terms for units, factions, classes, ranks, rarities, stats and affinities, and offers
 * many of them as translated strings or directly on a label. Methods ending in Term compute the
 * key; their string counterparts mostly translate it through HudTexts, and the overloads with a
 * label call Show. Unit texts go through GetUnitVisualId and faction texts mostly through Faction,
 * and both read the shared _unitProgression, so the same id can give another term once that is
 * set. Known adds a check that a unit's name is translated.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Units
    {
        /// <summary>
        /// A null rarity is shown as Common. The overload below does the same for the other rarity
        /// enum, so a bare null argument is ambiguous and needs a cast.
        /// </summary>
        public static string ColouredRarityNameTerm(UnitRarity? rarity) => $"UnitDetails/ColouredRarityName_{rarity ?? UnitRarity.Common}";
        public static string ColouredRarityNameTerm(Rarity? rarity) => $"UnitDetails/ColouredRarityName_{rarity ?? Rarity.Common}";

        /// <summary>
        /// The switch binds tighter than the plus, so the prefix applies to every case: ExtraHits
        /// gives "S/Hits", and Armor and FixedArmor both give "S/Armor". A stat that isn't listed
        /// uses its enum name.
        /// </summary>
        public static string StatNameTerm(StatType statType) => "S/" + statType switch
        {
            StatType.Attack => "Damage", StatType.Armor or StatType.FixedArmor => "Armor", StatType.CriticalChance => "Crit_Chance",
            StatType.CriticalDamage => "Crit_Damage", StatType.ExtraHits => "Hits", _ => $"{statType}",
        };

        public static string UnitShortName(string unitId) => HudTexts.Get(UnitShortNameTerm(unitId));
        public static string ClassName(UnitClass unitClass) => HudTexts.Get(ClassNameTerm(unitClass));
        public static string ClassNameTerm(UnitClass unitClass) => $"UnitDetails/UnitClass_{unitClass}";

        /// <summary>The text about the class against which a unit does more damage; null when there is none.</summary>
        internal static Words? ClassBonus(UnitClass unitClass) =>
            StaticBattleRules.Class.StrongAgainst(unitClass) != null && Globals.Get()?.globalValues?.classBonus is > 0 and var bonus ? new($"UnitDetails/ClassBonus_{unitClass}", ("BONUS", bonus)) : null;

        /// <summary>The text about enemies with an opposed affinity, for which another bonus replaces that of the class; null when there is none.</summary>
        internal static Words? AffinityBonus(UnitClass unitClass, UnitAffinity affinity) =>
            ClassBonus(unitClass) != null && Enum.GetValues<UnitAffinity>().Where(it => StaticBattleRules.Affinity.IsOpposing(affinity, it)).ToArray() is [var first, var second]
                ? new("UnitDetails/AffinityBonus", ("BONUS", Globals.Get()?.globalValues?.affinityBonus ?? 0), ("FIRST", AffinityNameTerm(first)), ("SECOND", AffinityNameTerm(second))) : null;

        public static string GrandAllianceTooltipNameTerm(string grandAllianceId) => $"Keywords/Alliance_{grandAllianceId}";
        public static string GrandAllianceNameTerm(string grandAllianceId) => $"UnitDetails/Grand_Alliance_{grandAllianceId}";
        public static string GrandAllianceName(string grandAllianceId) => HudTexts.Get(GrandAllianceNameTerm(grandAllianceId));
        public static string FactionName(string factionId) => HudTexts.Get(FactionNameTerm(factionId));
        public static void FactionName(Localize label, string factionId) => label.Show(FactionNameTerm(factionId));
        public static void FactionNameWithIcon(Localize label, string factionId) => label.Show(FactionNameWithIconTerm(factionId));
        public static void StylizedFactionName(Localize label, string factionId) => label.Show(StylizedFactionNameTerm(factionId));
        public static void FactionDescription(Localize label, string factionId) => label.Show(FactionDescriptionTerm(factionId));
        /// <summary>
        /// Unlike the unit's names, this term isn't checked for a translation, so a missing
        /// description gives neither a warning nor a replacement. The same holds for the location,
        /// title and quote.
        /// </summary>
        public static string UnitDescriptionTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_Description";
        public static string LaurelLocationTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_LaurelLocation";
        public static string RankName(int rank) => HudTexts.Get(RankNameTerm(rank));
        /// <summary>
        /// The number goes into the key unchecked: rank 3 gives "UnitDetails/Rank_3", and a rank
        /// without a text still gives a term.
        /// </summary>
        public static string RankNameTerm(int rank) => $"UnitDetails/Rank_{rank}";
        public static string RankNameWithIconTerm(int rank) => $"UnitDetails/Rank_{rank}_WithIcon";
        public static string AffinityNameTerm(UnitAffinity affinity) => AffinityNameTermByString($"{affinity}");
        /// <summary>
        /// Takes the affinity as text, for callers that don't have the enum value; it must be
        /// spelled like the enum name to reach the same term.
        /// </summary>
        public static string AffinityNameTermByString(string affinity) => $"UnitDetails/Affinity_{affinity}";
        public static string StylizedAffinityNameTerm(UnitAffinity affinity) => $"UnitDetails/Affinity_Stylized_{affinity}";
        public static void UnitDescription(Localize label, string unitId) => label.Show(UnitDescriptionTerm(unitId));
        public static void UnitShortName(Localize label, string unitId) => label.Show(UnitShortNameTerm(unitId));
        public static void ColouredRarityName(Localize label, UnitRarity? rarity) => label.Show(ColouredRarityNameTerm(rarity));
        public static void UnitQuote(Localize label, string unitId) => label.Show(UnitQuoteTerm(unitId));
        public static void UnitTitle(Localize label, string unitId) => label.Show(UnitTitleTerm(unitId));
        public static string UnitTitleTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_Title";
        /// <summary>
        /// The raw name has a key of its own, apart from that of WeaponDamageProfileNameTerm, so
        /// each needs its own translation.
        /// </summary>
        public static string WeaponDamageProfileRawNameTerm(DamageProfileType damageProfileType) => $"UnitDetails/DamageProfile_Raw_{damageProfileType}_Name";
        public static void WeaponDamageRawProfileName(Localize label, DamageProfileType damageProfileType) =>
            label.Show(WeaponDamageProfileRawNameTerm(damageProfileType));
        public static string WeaponDamageProfileNameTerm(DamageProfileType damageProfileType) => $"UnitDetails/DamageProfile_{damageProfileType}_Name";
        public static string WeaponDamageProfileTooltipTerm(DamageProfileType damageProfileType) => $"Keywords/DMG_{damageProfileType}";
        /// <summary>
        /// Built without Faction, so the term depends on the id alone and not on whether the
        /// faction is unlocked.
        /// </summary>
        public static void FactionAllianceInfo(Localize label, string factionId) => label.Show($"UnitDetails/Faction_AllianceInfo_{factionId}");
        public static string UnitQuoteTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_Quote";
        public static void UnitLongName(Localize label, string unitId) => label.Show(UnitNameTerm(unitId));

        /// <summary>The id for the texts of a unit. Units with the same look share them.</summary>
        public static string GetUnitVisualId(string? unitId)
        {
            // Missing progression is logged as an error but doesn't stop the method, which goes on
            // with the id it was given.
            if (_unitProgression is null) KalnViewLogger.Log("UnitProgression not set, can't get unit visual Id", LogTopic.Localization, LogLevel.Error);
            // The unit's own id is used when there is no progression or when the lookup returns
            // null. The conversion for the universe comes last, so it applies to a visual id and
            // to a plain one alike. The exclamation mark only silences the compiler: a null id
            // still reaches the lookup.
            return UnitNamingConventions.GetUnitIdForUniverse(_unitProgression?.GetVisualUnitId(unitId!) ?? unitId);
        }

        public static string UnitNameTerm(string unitId) => Known(unitId, "Name", "Unit name not translated yet");
        /// <summary>
        /// Accepts a null id, which then takes the same path through GetUnitVisualId and Known as
        /// any other.
        /// </summary>
        public static string UnitShortNameTerm(string? unitId) => Known(unitId, "ShortName", "Unit short name not translated yet");
        /// <summary>
        /// For a faction F this gives "UnitDetails/Faction_F", or "UnitDetails/Faction_Generic"
        /// while F is locked. Without progression, a faction counts as unlocked and gets its own
        /// text.
        /// </summary>
        public static string FactionNameTerm(string factionId) => Faction("Faction_", factionId, "Faction_Generic");
        /// <summary>
        /// While locked, this shares the generic text of the stylized name, so there is no separate
        /// generic entry for the icon version.
        /// </summary>
        public static string FactionNameWithIconTerm(string factionId) => Faction("FactionIcon_Stylized_", factionId, "Faction_Stylized_Generic");
        public static string StylizedFactionNameTerm(string factionId) => Faction("Faction_Stylized_", factionId, "Faction_Stylized_Generic");
        public static string FactionDescriptionTerm(string factionId) => Faction("Faction_Description_", factionId, "Faction_Description_Generic");
        public static string QuestTypeNameTerm(string questType) => $"Keywords/QuestType_{questType}";
        /// <summary>
        /// Uses Translate and not HudTexts, and the result can be null, so callers must handle a
        /// quest type without a text.
        /// </summary>
        public static string? QuestTypeName(string questType) => Translate(QuestTypeNameTerm(questType));

        /// <summary>
        /// Returns a term that has a translation, or else one shared replacement, so labels don't
        /// end up with an untranslated unit key. The kind is the ending of the key, such as
        /// "ShortName".
        /// </summary>
        private static string Known(string? unitId, string kind, string warning)
        {
            var term = $"Units/{GetUnitVisualId(unitId)}_{kind}";
            // A translation of only white space counts as missing, just like an empty one.
            if (!string.IsNullOrWhiteSpace(Translate(term))) return term;
            // The warning carries the id that was asked for, which can differ from the visual id
            // in the term that lacks a translation.
            KalnViewLogger.Log(warning, LogTopic.Localization, LogLevel.Warning, StackDict.New("unitId", unitId));
            return "Units/NotLocalized";
        }

        /// <summary>The term for a text of a faction. Locked factions share one.</summary>
        private static string Faction(string text, string factionId, string locked) =>
            "UnitDetails/" + (_unitProgression is { } units && !units.IsFactionUnlocked(factionId) ? locked : text + factionId);
    }
}
