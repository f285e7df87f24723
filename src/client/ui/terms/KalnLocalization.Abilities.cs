/*
 * Chooses the terms for an ability's name, type, level and descriptions, and puts them on labels
 * with the values they mention. Terms that belong to one ability are built from its corrected id
 * and a suffix, so an id has to pass CorrectAbilityId before it goes into a term. Level, real-time
 * and enemy descriptions go through Describe, which refills the label's parameters, sets the term
 * and then attaches the clickable links. For an unreleased ability, the name and the current-level
 * description come from shared coming-soon terms. The class has no state of its own; the label
 * holds the result.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Abilities
    {
        public static string CorrectAbilityId(string abilityId) => StaticAbilityVisualRules.CorrectAbilityIdForLoca(abilityId);

        /// <summary>
        /// Returns a term, not a text. The term is looked up first, so that an ability without a
        /// translation is logged with its id and gets the shared "Abilities/NotLocalized" term.
        /// </summary>
        public static string GetNameTerm(string abilityId)
        {
            var term = $"Abilities/{CorrectAbilityId(abilityId)}_Name";
            // A translation of only spaces counts as missing too, so that a label doesn't end up
            // blank.
            if (!string.IsNullOrWhiteSpace(Translate(term))) return term;
            KalnViewLogger.Log("Ability name not translated yet", LogTopic.Localization, LogLevel.Warning, StackDict.New("ability", abilityId));
            return "Abilities/NotLocalized";
        }

        /// <summary>
        /// An ability without a translation gets the text for "Abilities/NotLocalized" here,
        /// whereas HudTexts.AbilityName falls back to the id written as words.
        /// </summary>
        public static string GetName(string abilityId) => HudTexts.Get(GetNameTerm(abilityId));

        public static void AttackType(Localize label, AttackRangeType rangeType)
        {
            // For None the label keeps what it showed before, so a reused label has to be cleared
            // or hidden by the caller.
            if (rangeType != AttackRangeType.None) label.Show($"UI/AbilityClarification_{rangeType}");
        }

        public static void Level(Localize label, Level abilityLevel) => label.Show("Abilities/Level", ("LEVEL", abilityLevel));
        public static string ModificationsDescriptionTerm(string abilityId) => $"Abilities/{CorrectAbilityId(abilityId)}_ModificationsDescription";
        public static string CurrentLevelDescriptionTerm(string abilityId) => $"Abilities/{CorrectAbilityId(abilityId)}_CurrentLevelDescription";
        public static string RealtimeDataDescriptionTerm(string abilityId) => $"Abilities/{CorrectAbilityId(abilityId)}_RealtimeDataDescription";
        public static string NextLevelDescriptionTerm(string abilityId) => $"Abilities/{CorrectAbilityId(abilityId)}_NextLevelDescription";
        public static void Name(Localize label, string abilityId, bool isReleased, bool? isActive) => label.Show(isReleased ? GetNameTerm(abilityId) : ComingSoon(isActive) + "_Name");

        public static void Name(Localize label, IUnitAbility ability)
        {
            // For an ability that is neither active nor triggered the label is left unchanged.
            if (ability.IsActiveAbility || ability.IsTriggeredAbility) label.Show(GetNameTerm(ability.Id));
        }

        /// <summary>
        /// A machine of war is told apart only by isPrimary, and isActive is ignored for it. For
        /// other abilities it is the other way round.
        /// </summary>
        public static void AbilityType(Localize label, bool isActive, bool IsMachineOfWar, bool isPrimary) =>
            label.Show("UI/AbilityClarification_" + (IsMachineOfWar ? isPrimary ? "Primary" : "Secondary" : isActive ? "Active" : "Passive"));
        public static string? SwampBlockMovementDescription(int defenseBonus) => Replace(ScriptLocalization.Abilities.SwampBlockMovement_Description, defenseBonus);
        /// <summary>
        /// The inner call puts the translated "S/Health" into the text, and the outer one then
        /// fills in the percentage.
        /// </summary>
        public static string FirstAidHealDescription(int healBonus) =>
            ReplaceParamInString(ReplaceParamInString(ScriptLocalization.Abilities.FirstAidHeal_CurrentLevelDescription, "S/Health", Translate("S/Health")), "HealPercentage", $"{healBonus}");
        /// <summary>
        /// Only null counts as missing here, whereas GetNameTerm also turns down blank text.
        /// </summary>
        public static bool ModificationsDescriptionExists(string abilityId) => Translate(ModificationsDescriptionTerm(abilityId)) is not null;

        /// <summary>Parameters without a modification are set to 0.</summary>
        public static void ModificationsDescription(Localize label, string abilityId, Dictionary<AbilityVarOrConst, int>? activeAbilityVariableModifications)
        {
            // The dictionary holds only what is modified. Zeroing each variable and constant name
            // first keeps values of an ability shown earlier on this label from remaining.
            foreach (var name in (ReadOnlySpan<string>)[.. Enum.GetNames<AbilityVariableType>(), .. Enum.GetNames<AbilityConstantType>()]) label.SetParameter(name, "0");
            // A key names a variable or a constant; the variable wins, and a key with neither is
            // skipped. A munitionsCost constant with the value 2 sets the parameter
            // "munitionsCost" to "2". A null dictionary leaves all of them at 0.
            foreach (var (key, value) in activeAbilityVariableModifications ?? [])
                if ((key.VariableType?.ToString() ?? key.ConstantType?.ToString()) is { } name) label.SetParameter(name, value.ToString(CultureInfo.CurrentCulture));
            label.Term = ModificationsDescriptionTerm(abilityId);
        }

        public static void CurrentLevelDescription(
            Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId, bool isReleased, bool? isActive, string? variableValueOverride = null) =>
            CurrentLevelDescription(label, abilityId, abilityConfig, null, ownerUnitId, isReleased, isActive, variableValueOverride);

        public static void CurrentLevelDescription(
            Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, Dictionary<AbilityParam, int>? abilityRealtimeData, string? ownerUnitId, bool isReleased,
            bool? isActive, string? variableValueOverride)
        {
            if (isReleased) Describe(label, CurrentLevelDescriptionTerm(abilityId), abilityId, abilityConfig, abilityRealtimeData, ownerUnitId, variableValueOverride);
            else
            {
                // An unreleased ability doesn't pass through Describe, so the label's parameters
                // are neither cleared nor set. With isActive null the term is
                // "Abilities/ComingSoonPassive_CurrentLevelDescription".
                label.Term = ComingSoon(isActive) + "_CurrentLevelDescription";
                ClickableTextLinks.On(label.Label, abilityConfig);
            }
        }

        /// <summary>How much ammunition an ability uses; null for none.</summary>
        internal static Words? AmmoCost(StatefulAbilityConfiguration? abilityConfig) =>
            abilityConfig?.TryGetNumberConstant(AbilityConstantType.munitionsCost, out var cost) == true && cost > 0 ? new("UI/BattleHUD_Tooltip_AmmoCost", ("NEEDED", cost)) : null;

        /// <summary>
        /// The term is the same for each ability; the id only serves to set the parameters.
        /// </summary>
        public static void PowerUpShieldDescription(Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig) =>
            Describe(label, "Abilities/PowerUp_Shield_Description", abilityId, abilityConfig);

        public static void RealtimeDataDescription(
            Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, Dictionary<AbilityParam, int>? abilityRealtimeData, string? ownerUnitId) =>
            Describe(label, RealtimeDataDescriptionTerm(abilityId), abilityId, abilityConfig, abilityRealtimeData, ownerUnitId);

        public static void NextLevelDescription(Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId) =>
            Describe(label, NextLevelDescriptionTerm(abilityId), abilityId, abilityConfig, null, ownerUnitId);

        /// <summary>The usual text may address the player, so that an ability can have another one for enemies.</summary>
        public static void EnemyDescription(Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId)
        {
            var own = $"Abilities/{CorrectAbilityId(abilityId)}_EnemyDescription";
            // Without a text for enemies the current-level description is used, with the same
            // parameters.
            Describe(label, Terms.Has(own) ? own : CurrentLevelDescriptionTerm(abilityId), abilityId, abilityConfig, owner: ownerUnitId);
        }

        /// <summary>
        /// Null, when it isn't known whether the ability is active, counts as passive.
        /// </summary>
        private static string ComingSoon(bool? isActive) => isActive == true ? "Abilities/ComingSoonActive" : "Abilities/ComingSoonPassive";

        private static void Describe(
            Localize label, string term, string abilityId, StatefulAbilityConfiguration? abilityConfig, Dictionary<AbilityParam, int>? measured = null, string? owner = null, string? instead = null)
        {
            // Parameters stay on the label between calls. Without clearing them, a value that this
            // ability doesn't set would still come from the one before.
            label.Get<TermParameters>()?.Clear();
            SetAbilityParameters(label, abilityId, abilityConfig, owner, instead);
            SetAbilityRealtimeDataParameters(label, measured);
            label.Term = term;
            ClickableTextLinks.On(label.Label, abilityConfig);
        }

        /// <summary>Writes why an ability can't be upgraded. For one that can the label is unchanged.</summary>
        public static void UpgradeFlyout(Localize flyout, UpgradeAbilityPopupState popupState)
        {
            // Other states return without touching the label. Locked and MaxLevel are used in the
            // term as they are, while MissingXpLevel becomes
            // "UI/AbilityUpgradePopup_Error_XpLevel". Renaming one of the first two enum members
            // would therefore change its term.
            if (popupState is UpgradeAbilityPopupState.Locked or UpgradeAbilityPopupState.MaxLevel or UpgradeAbilityPopupState.MissingXpLevel)
                flyout.Show($"UI/AbilityUpgradePopup_Error_{(popupState == UpgradeAbilityPopupState.MissingXpLevel ? "XpLevel" : popupState)}");
        }
    }
}
