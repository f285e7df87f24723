/*
 * Gives the labels of the Machines of War event their terms and the values that fill them. The
 * plain methods hand a fixed term to Show, while many of the enhancement methods build a term from
 * the enum name or look it up, since some kinds have no words. Where an ability lends numbers to
 * the text, SetAbilityParameters puts them on the label first, and ShowOrNothing then assigns the
 * term or clears the label when the term is null. Keep that order of parameters before term.
 * Nothing is stored here; the state lives on the labels passed in.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class MachinesOfWar
    {
        public static void WhereToFind_Title(Localize label) => label.Show("UI/LootLocation_MachinesOfWarEvent_Title");
        /// <summary>
        /// The caller picks between this and the NoEvent variant; nothing here checks whether the
        /// event is running.
        /// </summary>
        public static void WhereToFind_Description_RunningEvent(Localize label) => label.Show("UI/LootLocation_MachinesOfWarEvent_Description");
        public static void WhereToFind_Description_NoEvent(Localize label) => label.Show("UI/LootLocation_MachinesOfWarEvent_NotRunning_Description");
        public static void DeploymentHud_DeadUnitClicked_Flyout(Localize label) => label.Show("UI/MoW_Event_DeploymentHud_DeadUnitClicked_Flyout");
        /// <summary>
        /// Assigns Term on both labels directly and passes no values, so these two texts can't
        /// count on parameters from here. The campaign and start tooltips work the same way.
        /// </summary>
        public static void TierViewInfoTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/MoW_Tier_Screen_InfoTooltip_Title_general", "UI/MoW_Tier_Screen_InfoTooltip_Description_general");
        public static void CampaignViewInfoTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/MoW_Campaign_Screen_InfoTooltip_Title_general", "UI/MoW_Campaign_Screen_InfoTooltip_Description_general");
        public static void StartViewInfoTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/MoW_Event_Screen_InfoTooltip_Title_general", "UI/MoW_Event_Screen_InfoTooltip_Description_general");
        public static void EnhancementScalingDisclaimer(Localize label) => label.Show("UI/mow_enhancement_Summons_Scaling_Disclaimer");
        /// <summary>
        /// Borrows a term from the GuildWars group, so rewording that term changes this button too.
        /// </summary>
        public static void GameModeButton_Locked(Localize label, int level) =>
            label.Show("UI/GuildWars_GameModeButton_Status_UnlockCondition", ("LEVEL", level));
        /// <summary>
        /// The index counts from zero and the text from one, so tierIndex 0 is shown as 1.
        /// RARITY_STYLE takes the enum value itself, whereas RARITY takes the term of the coloured
        /// name.
        /// </summary>
        public static void TierRarity(Localize label, int tierIndex, Rarity tierRarity) =>
            label.Show("UI/MoW_Event_Screen_Campaign_TierLabel", ("RARITY_STYLE", tierRarity), ("RARITY", Ui.ColouredRarityNameTerm(tierRarity)), ("NUMBER", tierIndex + 1));
        public static void Tier(Localize label, int tierIndex, Rarity tierRarity) =>
            label.Show("UI/MoW_Event_Screen_Tier_Label", ("RARITY_STYLE", tierRarity), ("NUMBER", tierIndex + 1));
        public static void ConfirmationPopup_Description(Localize label, int minUnitsOfGrandAllianceNeeded) =>
            label.Show("UI/MoW_Event_StartConfirmationPopup_Description", ("UNIT_AMOUNT", minUnitsOfGrandAllianceNeeded));
        /// <summary>
        /// Both terms belong to the AscendUnitScreen group. Their spelling is part of the key and
        /// has to match the translation table, so don't correct it here alone.
        /// </summary>
        public static void AbilityStatIncrease(Localize label, int abilityModifier, bool IsPrimary) =>
            label.Show(IsPrimary ? "UI/AscendUnitScreen_ActiveAbilityEfectivenessIncrease" : "UI/AscendUnitScreen_PassiveAbilityEfectivenessIncrease", ("NUMBER", abilityModifier));
        public static void DeploymentHud_Description(Localize label, Rarity rarity) =>
            label.Show("UI/MoW_Event_DeploymentHud_Description", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        /// <summary>
        /// Leading zeros are cut from the battle id for display, so "07" is shown as 7 while "10"
        /// stays 10. The id is a string and must not be null; the tier is counted from one, as in
        /// the other labels.
        /// </summary>
        public static void BattleTitle(Localize label, Rarity rarity, int tierIndex, string battleId) =>
            label.Show("UI/MoW_BPP_Title", ("RARITY_STYLE", rarity), ("TIER_NUMBER", tierIndex + 1), ("NUMBER", battleId.TrimStart('0')));
        public static void CampaignViewUnitUnlockAtRarity(Localize label, UnitRarity unitRarity) =>
            label.Show("UI/MoW_Event_Screen_Campaign_Progress_Unlock", ("RARITY", Units.ColouredRarityNameTerm(unitRarity)));
        public static void GameModeButton_TeaserTime(Localize label, string formattedTime) =>
            label.Show("UI/MoWEvent_GameModeButton_event_time_countdown", ("TIME", formattedTime));
        public static void EcBonusLabel(Localize label, int ecBonusAmount) => label.Show("UI/MoW_Event_Screen_EcBonusLabel", ("AMOUNT", ecBonusAmount));

        /// <summary>
        /// The title shows the power of the tier's first battle, and the description the range from
        /// first to last. With tierIndex 2 the title's AMOUNT is 3.
        /// </summary>
        public static void TierPowerLevelTooltip(Localize title, Localize description, int firstBattleEnemyPower, int lastBattleEnemyPower, int tierIndex, Rarity tierRarity)
        {
            // The cast from Rarity to UnitRarity goes by number, so it names the right rarity only
            // while both enums number their values alike.
            title.Show("UI/MoW_TierScreen_PowerScore_Tooltip_Title", ("RARITY", Units.ColouredRarityNameTerm((UnitRarity)tierRarity)), ("AMOUNT", tierIndex + 1), ("POWERLEVEL_AMOUNT", Numbers.Write(firstBattleEnemyPower)));
            description.Show("UI/MoW_TierScreen_PowerScore_Tooltip_Description", ("MIN_AMOUNT", Numbers.Write(firstBattleEnemyPower)), ("MAX_AMOUNT", Numbers.Write(lastBattleEnemyPower)));
        }

        // Enhancements

        /// <param name="useUnitEffectTerm">The words of what lasts on a unit, not those of the gift on the map.</param>
        public static void EnhancementName(Localize label, MachineOfWarEventEnhancementType enhancementType, bool useUnitEffectTerm) =>
            ShowOrNothing(label, GetEnhancementNameTerm(enhancementType, useUnitEffectTerm));

        /// <inheritdoc cref="EnhancementName"/>
        /// <returns>None for a kind without words.</returns>
        public static string? GetEnhancementNameTerm(MachineOfWarEventEnhancementType enhancementType, bool useUnitEffectTerm) =>
            !useUnitEffectTerm ? $"UI/Mow_Meta_{enhancementType}_Name" : GetEffectTerm(enhancementType) is { } effect ? $"{effect}_Name" : null;

        /// <inheritdoc cref="EnhancementName"/>
        /// <param name="abilityConfig">Of the ability that it gives, for the numbers in the text.</param>
        public static void EnhancementDescription(Localize label, MachineOfWarEnhancementConfig enhancementConfig, StatefulAbilityConfiguration? abilityConfig, bool useUnitEffectTerm)
        {
            // A true result means that abilityConfig is not null, which is what permits the "!"
            // after the &&. UNIT_NAME is set just for abilities that carry a unitId constant.
            if (SetAbilityParameters(label, enhancementConfig, abilityConfig) && abilityConfig!.TryGetStringConstant(AbilityConstantType.unitId, out var unit))
                label.SetParameter("UNIT_NAME", Units.UnitNameTerm(unit));
            ShowOrNothing(label, GetEnhancementDescriptionTerm(enhancementConfig.Type, useUnitEffectTerm));
        }

        /// <inheritdoc cref="GetEnhancementNameTerm"/>
        public static string? GetEnhancementDescriptionTerm(MachineOfWarEventEnhancementType enhancementType, bool useUnitEffectTerm) =>
            !useUnitEffectTerm ? $"UI/Mow_Meta_{enhancementType}_Description" : GetEffectTerm(enhancementType) is { } effect ? $"{effect}_Description" : null;

        /// <summary>What it makes together with those that are there already; empty where there is nothing to add.</summary>
        /// <param name="stack">How often it was taken before.</param>
        public static void EnhancementDisclaimer(Localize label, MachineOfWarEnhancementConfig enhancementConfig, StatefulAbilityConfiguration? abilityConfig, int stack)
        {
            // The key ends in the enum name, so renaming an enum value also changes which
            // translation is looked up.
            var term = $"UI/mow_enhancement_disclaimer_{enhancementConfig.Type}";
            if (!HasTranslation(term))
            {
                // Clears the label rather than leaving it, so a label that is used again doesn't
                // keep the disclaimer of the enhancement shown before.
                ShowOrNothing(label, null);
                return;
            }
            // The totals count the enhancement on offer as well as those already taken, hence
            // stack + 1. With nrOfSummons 2 and stack 1, the parameter nrOfSummons_total becomes
            // 4; with stack 0 it equals the plain constant. Constants that the ability lacks are
            // skipped.
            if (SetAbilityParameters(label, enhancementConfig, abilityConfig))
                foreach (var constant in (AbilityConstantType[])[AbilityConstantType.nrOfSummons, AbilityConstantType.hpPct])
                    if (abilityConfig!.TryGetNumberConstant(constant, out var number)) label.SetParameter($"{constant}_total", $"{number * (stack + 1)}");
            ShowOrNothing(label, term);
        }

        /// <returns>False when there are no words for it; the label stays as it was then.</returns>
        public static bool EnhancementCtaText(Localize label, MachineOfWarEnhancementConfig enhancementConfig, StatefulAbilityConfiguration? abilityConfig)
        {
            var term = GetEnhancementCtaTerm(enhancementConfig.Type);
            // Tested before anything is written, which is how the label stays untouched when the
            // answer is false.
            if (!HasTranslation(term)) return false;
            // The result is ignored on purpose of flow: an enhancement without an ability still
            // shows its text, with UNIT_AMOUNT set below.
            SetAbilityParameters(label, enhancementConfig, abilityConfig);
            label.SetParameter("UNIT_AMOUNT", $"{enhancementConfig.UnitAmount}");
            ShowOrNothing(label, term);
            return true;
        }

        /// <summary>
        /// Builds the key without checking that it has a translation. EnhancementCtaText makes that
        /// check itself, and other callers need to do the same.
        /// </summary>
        public static string GetEnhancementCtaTerm(MachineOfWarEventEnhancementType enhancementType) => $"UI/mow_enhancement_cta_{enhancementType}";

        /// <summary>Empty for what was never taken.</summary>
        public static void EnhancementStackingText(Localize label, int existingStack)
        {
            // A stack of 0 turns into a null term below and so an empty label; from 1 upwards the
            // number fills AMOUNT.
            label.SetParameter("AMOUNT", $"{existingStack}");
            ShowOrNothing(label, existingStack == 0 ? null : "UI/MoW_ApplyEnhancement_stack");
        }

        /// <summary>
        /// Takes unit ids, turns them into short names through Units.UnitShortName and joins those
        /// into one value for UNITS.
        /// </summary>
        public static void EnhancementUnitInfo(Localize label, List<string> units) => label.Show("UI/Mow_Meta_Enhancement_Usage", ("UNITS", ListWithAnd(units, Units.UnitShortName)));

        /// <summary>When it works.</summary>
        public static void EnhancementInfo(Localize label, MachineOfWarEventEnhancementType enhancementType) => ShowOrNothing(label, GetEnhancementInfoTerm(enhancementType));

        /// <inheritdoc cref="GetEnhancementNameTerm"/>
        public static string? GetEnhancementInfoTerm(MachineOfWarEventEnhancementType enhancementType) => enhancementType switch
        {
            MachineOfWarEventEnhancementType.Resurrect or MachineOfWarEventEnhancementType.Heal => "UI/mow_enhancement_info_applies_meta",
            MachineOfWarEventEnhancementType.LifeSteal or MachineOfWarEventEnhancementType.HitBoost => "UI/mow_enhancement_info_applies_battle",
            MachineOfWarEventEnhancementType.Summons or MachineOfWarEventEnhancementType.Regeneration => "UI/mow_enhancement_info_applies_battleStart",
            _ => null,
        };

        /// <summary>
        /// Fills the numbers into the translated string here and writes the result as raw text,
        /// with no term on the label. The order matters: placed first, possible second. A null
        /// result from Replace becomes an empty text.
        /// </summary>
        public static void EnhancementConfirmButtonUnitAmount(Localize label, int amountPlaced, int amountPossible) =>
            label.SetRawText(Replace(ScriptLocalization.UI.mow_enhancement_confirm_button_unit_amount, amountPlaced, amountPossible) ?? "");

        /// <summary>
        /// Gives the stem of a key, to which the callers add "_Name" or "_Description": LifeSteal
        /// leads to "UnitEffects/EnhancementLifeSteal_Effect_Name". The null for unlisted kinds
        /// passes through the callers and ends as an empty label, so a new kind needs a line here
        /// to show its unit effect words.
        /// </summary>
        private static string? GetEffectTerm(MachineOfWarEventEnhancementType enhancementType) => enhancementType switch
        {
            MachineOfWarEventEnhancementType.Resurrect => "UnitEffects/Resurrect", MachineOfWarEventEnhancementType.Heal => "UnitEffects/Heal",
            MachineOfWarEventEnhancementType.LifeSteal => "UnitEffects/EnhancementLifeSteal_Effect", MachineOfWarEventEnhancementType.Summons => "UnitEffects/Summons",
            MachineOfWarEventEnhancementType.HitBoost => "UnitEffects/EnhancementHitBoost_Effect", MachineOfWarEventEnhancementType.Regeneration => "UnitEffects/Regenerate",
            _ => null,
        };

        /// <returns>False for a gift without an ability.</returns>
        private static bool SetAbilityParameters(Localize label, MachineOfWarEnhancementConfig enhancementConfig, StatefulAbilityConfiguration? abilityConfig)
        {
            // Both the configuration and the ability id are needed. Callers rely on true meaning
            // that abilityConfig is not null, so keep that check if this condition changes.
            if (abilityConfig == null || enhancementConfig.AbilityId is not { } ability) return false;
            // The class name is required: the private method of the same name hides the outer one
            // inside this nested class.
            KalnLocalization.SetAbilityParameters(label, ability, abilityConfig);
            return true;
        }

        private static void ShowOrNothing(Localize label, string? term)
        {
            // Runs after the callers have set their parameters and before the text or term is
            // assigned, in both branches.
            FixParametersNotBeingReplaced(label);
            if (term == null) label.SetRawText("");
            else label.Term = term;
        }
    }
}
