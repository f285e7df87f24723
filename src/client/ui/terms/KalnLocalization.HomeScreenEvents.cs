/*
 * Writes the texts of themed home screen events: names, timers, inbox letters, and descriptions of
 * what is counted (trackers) and changed (modifiers). The theme is a part of several keys, so one
 * method serves all themes that have matching terms. For trackers and modifiers, the Get methods
 * collect named values and the Set methods put them on a label. Description combines both kinds:
 * it stores each value under a numbered prefix, adds each finished sentence as a further
 * parameter, and sets the label's term last. Ability values come from _unitProgression and are
 * left out when it is null.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class HomeScreenEvents
    {
        /// <summary>The amount that decides between singular and plural when the actual one is not known.</summary>
        private const int Many = 100, HundredthsOfPercent = 100;

        public static void Name(Localize label, string theme) => label.Show(GetNameTerm(theme));
        /// <summary>
        /// Returns the key, not the name. The letters and Info pass it as HSE_NAME and leave the
        /// translation to the label.
        /// </summary>
        public static string GetNameTerm(string theme) => $"HomeScreenEvents/HomeScreenEvent_{theme}_Name";
        public static void Timer(Localize label, string formattedTime) => label.Show("HomeScreenEvents/HomeScreenEvent_Timer", ("TIME", formattedTime));
        public static void Teaser(Localize label, string formattedTime) => label.Show("HomeScreenEvents/HomeScreenEvent_Teaser", ("TIME", formattedTime));

        /// <summary>Writes the time until the event ends, or until it begins.</summary>
        public static void Time(Localize label, bool isTeaser, string first, string? second)
        {
            // Both parts are joined into one line before the choice below, so the teaser and the
            // timer format time alike. The second part may be null.
            var time = TimeStringUtil.OneLineFormat(first, second);
            if (isTeaser) Teaser(label, time);
            else Timer(label, time);
        }

        public static void Inbox_HomeScreenEvent_EndConversion_Sender(Localize label, string theme) =>
            label.Show("Inbox/Inbox_HomeScreenEvent_EndConversion_Sender", ("HSE_NAME", GetNameTerm(theme)));
        public static void Inbox_HomeScreenEvent_EndConversion_Title(Localize label, string theme) =>
            label.Show("Inbox/Inbox_HomeScreenEvent_EndConversion_Title", ("HSE_NAME", GetNameTerm(theme)));
        public static void Inbox_HomeScreenEvent_EndConversion_Body(Localize label, string theme) => label.Show(
            "Inbox/Inbox_HomeScreenEvent_EndConversion_Body", ("HSE_POINTS_NAME", Resources.TieredRewardPointsTermByAmount(theme, Many)), ("HSE_NAME", GetNameTerm(theme)));

        /// <summary>
        /// No actual amount is known in this general text, so Many is passed to get the plural form
        /// of both the points and the currency.
        /// </summary>
        public static void Info(Localize label, string theme, string resourceId) => label.Show(
            "HomeScreenEvents/HomeScreenEvent_Info", ("HSE_POINTS_NAME", Resources.TieredRewardPointsTermByAmount(theme, Many)),
            ("TRADE_IN_CURRENCY", Resources.ResourceNameTermByString(resourceId, Many)));

        /// <summary>
        /// The level is unwrapped with GetValue, so the label receives the bare value as its
        /// parameter.
        /// </summary>
        public static void UnlockRequirements(Localize label, UnlockRequirements unlockRequirements) =>
            label.Show("HomeScreenEvents/HomeScreenEvent_unlock_requirement", ("POWER_LEVEL_REQUIRED", unlockRequirements.PowerLevel.GetValue()));

        // Texts about what is counted and what is changed during the event. They can be used alone, or as parts of a longer text with their values as parameters.

        public static void Description(string theme, Localize label, List<ATrackerConfig>? trackerConfigs, List<AModifierConfig>? modifierConfigs)
        {
            // Index counts from zero but the parameter names start at one, so the first tracker
            // fills TRACKER_1. A null list is treated as an empty one.
            foreach (var (i, tracker) in (trackerConfigs ?? []).Index())
            {
                // Sets the single values with a prefix, such as TRACKER_1_POINTS, so that several
                // trackers can share one label without overwriting each other.
                SetTrackerParams(label, tracker, $"TRACKER_{i + 1}_");
                // The tracker's own sentence uses names without a prefix, such as POINTS, so the
                // values are collected again without one. If the sentence has no translation,
                // TRACKER_1 is not set, but TRACKER_1_POINTS remains available.
                if (GetTranslatedString(tracker.locaKey, InWords(GetTrackerParams(tracker))) is { } text) label.SetParameter($"TRACKER_{i + 1}", text);
            }
            foreach (var (i, modifier) in (modifierConfigs ?? []).Index())
            {
                // Modifiers follow the same scheme with their own prefix and numbering, so
                // MODIFIER_1 and TRACKER_1 can appear in one description.
                SetModifierParams(label, modifier, $"MODIFIER_{i + 1}_");
                if (GetTranslatedString(modifier.locaKey, InWords(GetModifierParams(modifier))) is { } text) label.SetParameter($"MODIFIER_{i + 1}", text);
            }
            // Assigned after the parameters, so that they are already on the label when it looks
            // up this text.
            label.Term = $"HomeScreenEvents/HomeScreenEvent_{theme}_Description";
        }

        public static void TrackerDescription(Localize label, ATrackerConfig trackerConfig)
        {
            // Without a prefix, since the tracker's sentence stands alone on this label.
            SetTrackerParams(label, trackerConfig);
            label.Term = trackerConfig.locaKey ?? "";
        }

        public static void ModifierDescription(Localize label, AModifierConfig modifierConfig)
        {
            SetModifierParams(label, modifierConfig);
            label.Term = modifierConfig.locaKey ?? "";
        }

        public static void SetTrackerParams(Localize label, ATrackerConfig trackerConfig, string? paramPrefix = null) =>
            ParametersToLocalize(GetTrackerParams(trackerConfig, paramPrefix), label);

        public static StringReplaceParameters GetTrackerParams(ATrackerConfig trackerConfig, string? paramPrefix = null)
        {
            StringReplaceParameters parameters = new();
            parameters.AddParameter($"{paramPrefix}POINTS", $"{trackerConfig.points}");
            // The unit is added only for a kill tracker that names one. With a null or empty id
            // there is no UNIT parameter, so the sentence of such a tracker should not refer to
            // it.
            if (trackerConfig is TrackerConfig_KillUnits { unitId.Length: > 0 } kills) parameters.AddParameter($"{paramPrefix}UNIT", Units.UnitNameTerm(kills.unitId));
            return parameters;
        }

        public static void SetModifierParams(Localize label, AModifierConfig? modifierConfig, string? paramPrefix = null)
        {
            // Accepts a null config, for which GetModifierParams returns an empty set and the step
            // below is skipped.
            ParametersToLocalize(GetModifierParams(modifierConfig, paramPrefix), label);
            if (modifierConfig is ModifierConfig_BattleEnvironmentAbility { abilityId: { } ability } && _unitProgression?.GetAbilityConfig(ability) is { } config)
                SetAbilityParameters(label, ability, new(new AbilityState(1, 0), config));
        }

        public static StringReplaceParameters GetModifierParams(AModifierConfig? modifierConfig, string? paramPrefix = null)
        {
            StringReplaceParameters parameters = new();
            // Percentages are held in hundredths of a percent and must be divided for display:
            // 2500 becomes 25. Other modifiers are shown as they are.
            if (modifierConfig is AModifierConfigOperation operation)
                parameters.AddParameter($"{paramPrefix}MODIFIER", $"{(operation.percentageModifier ? operation.modifier / HundredthsOfPercent : operation.modifier)}");
            if (modifierConfig is not ModifierConfig_BattleEnvironmentAbility { abilityId: { } ability }) return parameters;
            parameters.AddParameter($"{paramPrefix}ABILITY", Abilities.GetNameTerm(ability));
            // Adds each constant of the ability under its own name, so its text can refer to it
            // directly. If the progression data or the ability's config is missing, the name
            // remains as the only ability parameter.
            foreach (var (constant, value) in _unitProgression?.GetAbilityConfig(ability)?.Constants ?? []) parameters.AddParameter($"{paramPrefix}{constant}", value);
            return parameters;
        }

        /// <summary>Translates the values, which a label would do by itself but a text does not.</summary>
        private static StringReplaceParameters InWords(StringReplaceParameters parameters)
        {
            // Loops over a copy because the body writes to the same parameters. A value without a
            // translation, such as the number 50, is kept as it is. The given object itself is
            // changed, which is harmless for the callers here because each passes a newly built
            // one.
            foreach (var (name, value) in parameters.stringParameters.ToArray()) parameters.AddOrReplaceParameter(name, GetTranslatedString(value) ?? value);
            return parameters;
        }
    }
}
