using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class MachinesOfWar
    {
        public static void WhereToFind_Title(Localize label) => label.Show("UI/LootLocation_MachinesOfWarEvent_Title");
        public static void WhereToFind_Description_RunningEvent(Localize label) => label.Show("UI/LootLocation_MachinesOfWarEvent_Description");
        public static void WhereToFind_Description_NoEvent(Localize label) => label.Show("UI/LootLocation_MachinesOfWarEvent_NotRunning_Description");
        public static void DeploymentHud_DeadUnitClicked_Flyout(Localize label) => label.Show("UI/MoW_Event_DeploymentHud_DeadUnitClicked_Flyout");
        public static void TierViewInfoTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/MoW_Tier_Screen_InfoTooltip_Title_general", "UI/MoW_Tier_Screen_InfoTooltip_Description_general");
        public static void CampaignViewInfoTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/MoW_Campaign_Screen_InfoTooltip_Title_general", "UI/MoW_Campaign_Screen_InfoTooltip_Description_general");
        public static void StartViewInfoTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/MoW_Event_Screen_InfoTooltip_Title_general", "UI/MoW_Event_Screen_InfoTooltip_Description_general");
        public static void EnhancementScalingDisclaimer(Localize label) => label.Show("UI/mow_enhancement_Summons_Scaling_Disclaimer");
        public static void GameModeButton_Locked(Localize label, int level) =>
            label.Show("UI/GuildWars_GameModeButton_Status_UnlockCondition", ("LEVEL", level));
        public static void TierRarity(Localize label, int tierIndex, Rarity tierRarity) =>
            label.Show("UI/MoW_Event_Screen_Campaign_TierLabel", ("RARITY_STYLE", tierRarity), ("RARITY", Ui.ColouredRarityNameTerm(tierRarity)), ("NUMBER", tierIndex + 1));
        public static void Tier(Localize label, int tierIndex, Rarity tierRarity) =>
            label.Show("UI/MoW_Event_Screen_Tier_Label", ("RARITY_STYLE", tierRarity), ("NUMBER", tierIndex + 1));
        public static void ConfirmationPopup_Description(Localize label, int minUnitsOfGrandAllianceNeeded) =>
            label.Show("UI/MoW_Event_StartConfirmationPopup_Description", ("UNIT_AMOUNT", minUnitsOfGrandAllianceNeeded));
        public static void AbilityStatIncrease(Localize label, int abilityModifier, bool IsPrimary) =>
            label.Show(IsPrimary ? "UI/AscendUnitScreen_ActiveAbilityEfectivenessIncrease" : "UI/AscendUnitScreen_PassiveAbilityEfectivenessIncrease", ("NUMBER", abilityModifier));
        public static void DeploymentHud_Description(Localize label, Rarity rarity) =>
            label.Show("UI/MoW_Event_DeploymentHud_Description", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        public static void BattleTitle(Localize label, Rarity rarity, int tierIndex, string battleId) =>
            label.Show("UI/MoW_BPP_Title", ("RARITY_STYLE", rarity), ("TIER_NUMBER", tierIndex + 1), ("NUMBER", battleId.TrimStart('0')));
        public static void CampaignViewUnitUnlockAtRarity(Localize label, UnitRarity unitRarity) =>
            label.Show("UI/MoW_Event_Screen_Campaign_Progress_Unlock", ("RARITY", Units.ColouredRarityNameTerm(unitRarity)));
        public static void GameModeButton_TeaserTime(Localize label, string formattedTime) =>
            label.Show("UI/MoWEvent_GameModeButton_event_time_countdown", ("TIME", formattedTime));
        public static void EcBonusLabel(Localize label, int ecBonusAmount) => label.Show("UI/MoW_Event_Screen_EcBonusLabel", ("AMOUNT", ecBonusAmount));
        public static void TierPowerLevelTooltip(Localize title, Localize description, int firstBattleEnemyPower, int lastBattleEnemyPower, int tierIndex, Rarity tierRarity)
        {
            title.Show("UI/MoW_TierScreen_PowerScore_Tooltip_Title", ("RARITY", Units.ColouredRarityNameTerm((UnitRarity)tierRarity)), ("AMOUNT", tierIndex + 1), ("POWERLEVEL_AMOUNT", $"{firstBattleEnemyPower:N0}"));
            description.Show("UI/MoW_TierScreen_PowerScore_Tooltip_Description", ("MIN_AMOUNT", $"{firstBattleEnemyPower:N0}"), ("MAX_AMOUNT", $"{lastBattleEnemyPower:N0}"));
        }
        public static string GetEnhancementCtaTerm(MachineOfWarEventEnhancementType enhancementType) => $"UI/mow_enhancement_cta_{enhancementType}";
    }
}
