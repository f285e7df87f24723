using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class GuildWars
    {
        public const string WarZone_Claim_InProgress_Term = "UI/GuildWars_WarZone_Claim_InProgress";
        public static void BattlefieldSelection_Info_Tooltip_Multiplier_Title(Localize label) => label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Multiplier_Title");
        public static void BattlefieldSelection_Info_Tooltip_Guilds_Title(Localize label) => label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Guilds_Title");
        public const string LoadingBattle = "UI/GuildWars_LoadingBattle";
        public static void BPP_DeploymentRestrictions_Disclaimer(Localize label) => label.Show("UI/GuildWars_BPP_DeploymentRestrictions_Disclaimer");
        public static string WarZoneNameTerm(string warZoneVisualId) => $"UI/GuildWars_WarZone_{warZoneVisualId}";
        public static void WarZoneView_InfoButton(Localize label, bool isPreparationPhase) =>
            label.Show(isPreparationPhase ? "UI/GuildWars_WarZone_InfoButton" : "UI/GuildWars_WarZone_InfoButton_Attack");
        public static string WarZone_Claim_Error_Term(ClaimWarZoneResult result) =>
            result switch { ClaimWarZoneResult.Occupied => "UI/GuildWars_WarZone_Claim_Occupied", _ => "UI/GuildWars_WarZone_Claim_GenericError" };
        public static string WarZoneTierTypeTerm(WarZoneTierType warZoneTierType) => $"UI/GuildWars_WarZoneTierType_{warZoneTierType}";
        public static void WarZoneTierType(Localize label, WarZoneTierType warZoneTierType) => label.Show(WarZoneTierTypeTerm(warZoneTierType));
        public static void BattlefieldSelection_Info_Tooltip_Guilds(Localize label, int amount) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Guilds", ("AMOUNT", amount));
        public static void BattlefieldSelection_Zones_Condition1(Localize label, int battlefieldEligibilityMinGuildLevel) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Condtition1", ("GUILD_LEVEL", battlefieldEligibilityMinGuildLevel));
        public static void BattlefieldSelection_Zones_Condition2(Localize label, int enlistedMembers, int battlefieldEligibilityMinOptedInPlayers) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Condtition2", ("ENLISTED_MEMBERS", enlistedMembers), ("TOTAL_MEMBERS", battlefieldEligibilityMinOptedInPlayers));
        public static void GuildWars_Buff_Tooltip_Info_AbilityName(Localize label, TriggeredAbilityType abilityType, int amount) =>
            label.Show("UI/GuildWars_Buff_Tooltip_Info_AbilityName", ("ABILITY", Abilities.GetNameTerm($"{abilityType}")), ("BUFF_AMOUNT", amount));
        public static string Buff_Tooltip_Info_Sources_Separator() => HudTexts.Get("UI/GuildWars_Buff_Tooltip_Info_Sources_Separator_incl_whitespace");
        public static void Buff_Tooltip_Description_Scope(Localize label, WarZoneBuffScope scope) =>
            label.Show(scope switch { WarZoneBuffScope.Local => "UI/GuildWars_Buff_Tooltip_Description_Local", WarZoneBuffScope.Regional => "UI/GuildWars_Buff_Tooltip_Description_Regional",
                WarZoneBuffScope.Global => "UI/GuildWars_Buff_Tooltip_Description_Global", _ => "" });
        public static void Season(Localize label, int season) => label.Show("UI/GuildWars_Season", ("SEASON", season));
        public static void GuildWars_Deploy_Rarity(Localize label, Rarity rarity) =>
            label.Show("UI/GuildWars_Deploy_Rarity", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
    }
}
