/*
 * Gives code direct access to texts whose keys are known in advance, without a label. The nested
 * classes mirror the first part of the key and the property names the rest, so
 * Tiles.GrassDescription asks for "Tiles/GrassDescription". Each property calls HudTexts.Get anew
 * whenever it is read, and nothing is stored in these classes. A caller that keeps the returned
 * string therefore keeps that one result, unlike a label that was given a term. The keys are
 * literals: renaming a property does not change the lookup, but altering the literal does.
 */
namespace KalnClient;

/// <summary>Constants for terms that never change.</summary>
public static class ScriptLocalization
{
    /// <summary>
    /// These descriptions are fetched by key alone, without the ability's configuration or level.
    /// Values that KalnLocalization.SetAbilityParameters puts on a label do not reach strings read
    /// from here.
    /// </summary>
    public static class Abilities
    {
        public static string FirstAidHeal_CurrentLevelDescription => HudTexts.Get("Abilities/FirstAidHeal_CurrentLevelDescription");
        public static string SwampBlockMovement_Description => HudTexts.Get("Abilities/SwampBlockMovement_Description");
    }

    /// <summary>
    /// The key prefixes hre, leg and lhe differ by only a letter or two, and all properties have
    /// the same type. The compiler cannot notice when the wrong one is used, so compare the prefix
    /// and the start or end suffix carefully when adding a use.
    /// </summary>
    public static class LocalNotifications
    {
        public static string battle_pass_season_ending_soon => HudTexts.Get("LocalNotifications/battle_pass_season_ending_soon");
        public static string battle_pass_season_started => HudTexts.Get("LocalNotifications/battle_pass_season_started");
        public static string hre_end => HudTexts.Get("LocalNotifications/hre_end");
        public static string hre_start => HudTexts.Get("LocalNotifications/hre_start");
        /// <summary>
        /// Has its own key beside hre_end, so the caller decides whether a week or the whole event
        /// is meant.
        /// </summary>
        public static string hre_week_end => HudTexts.Get("LocalNotifications/hre_week_end");
        public static string leg_end => HudTexts.Get("LocalNotifications/leg_end");
        public static string leg_start => HudTexts.Get("LocalNotifications/leg_start");
        public static string lhe_end => HudTexts.Get("LocalNotifications/lhe_end");
        public static string lhe_start => HudTexts.Get("LocalNotifications/lhe_start");
        public static string lhe_tokens_full => HudTexts.Get("LocalNotifications/lhe_tokens_full");
        public static string seasonal_event_end => HudTexts.Get("LocalNotifications/seasonal_event_end");
        public static string seasonal_event_start => HudTexts.Get("LocalNotifications/seasonal_event_start");
    }

    public static class Resources
    {
        /// <summary>
        /// The plural form is fixed in the key. KalnLocalization.GetSupportedPluralType tells only
        /// One and Other apart, so it never leads to this form; code that wants it has to read this
        /// property explicitly.
        /// </summary>
        public static string ItemAscensionResource_Plural_two => HudTexts.Get("Resources/ItemAscensionResource_Plural_two");
        /// <summary>
        /// No number is passed with the key, here or in Thousands_Format. The caller chooses
        /// between the two by the size of its number and has to combine number and text itself.
        /// </summary>
        public static string Millions_Format => HudTexts.Get("Resources/Millions_Format");
        public static string Thousands_Format => HudTexts.Get("Resources/Thousands_Format");
    }

    /// <summary>
    /// One property stands for one kind of tile. There is no lookup by tile type here, so a new
    /// tile needs its own property, or a key composed elsewhere, before its description can be
    /// read.
    /// </summary>
    public static class Tiles
    {
        public static string BridgeDescription => HudTexts.Get("Tiles/BridgeDescription");
        public static string BrokenIceDescription => HudTexts.Get("Tiles/BrokenIceDescription");
        public static string GrassDescription => HudTexts.Get("Tiles/GrassDescription");
        public static string ShrubDescription => HudTexts.Get("Tiles/ShrubDescription");
    }

    /// <summary>
    /// Only the key is handed over, so amounts, names and other values cannot be supplied through
    /// these properties. Where a text has places for them, the caller can fill them afterwards, for
    /// example with KalnLocalization.Replace for "{0}" or ReplaceParamInString for "{[NAME]}".
    /// </summary>
    public static class UI
    {
        public static string ApplyUnitUpgradePopup_FindButton_Title => HudTexts.Get("UI/ApplyUnitUpgradePopup_FindButton_Title");
        public static string ApplyUnitUpgradePopup_MissingRequirementMessage => HudTexts.Get("UI/ApplyUnitUpgradePopup_MissingRequirementMessage");
        public static string ApplyUnitUpgradePopup_UpgradeNotInInventory => HudTexts.Get("UI/ApplyUnitUpgradePopup_UpgradeNotInInventory");
        /// <summary>
        /// Client error, server error and timeout have separate keys for ascending an item.
        /// UnitReset further down has only the last two, so code shared by both operations cannot
        /// assume the same set.
        /// </summary>
        public static string AscendItem_Connection_Message_Client_Error => HudTexts.Get("UI/AscendItem_Connection_Message_Client_Error");
        public static string AscendItem_Connection_Message_Server_Error => HudTexts.Get("UI/AscendItem_Connection_Message_Server_Error");
        public static string AscendItem_Connection_Message_Timeout => HudTexts.Get("UI/AscendItem_Connection_Message_Timeout");
        /// <summary>
        /// The property does not look at the state of the danger zone; the caller picks this one or
        /// BattleHUD_DangerZoneEnabled after the state is known.
        /// </summary>
        public static string BattleHUD_DangerZoneDisabled => HudTexts.Get("UI/BattleHUD_DangerZoneDisabled");
        public static string BattleHUD_DangerZoneEnabled => HudTexts.Get("UI/BattleHUD_DangerZoneEnabled");
        public static string BattlePreviewPopup_LightningVictory => HudTexts.Get("UI/BattlePreviewPopup_LightningVictory");
        public static string Battle_UnitDeployment_StartBattleButton_MaxUnitsNotReached => HudTexts.Get("UI/Battle_UnitDeployment_StartBattleButton_MaxUnitsNotReached");
        public static string Battle_UnitDeployment_StartBattleButton_MinUnitsNotReached => HudTexts.Get("UI/Battle_UnitDeployment_StartBattleButton_MinUnitsNotReached");
        /// <summary>
        /// The singular is a separate key, not a plural form found from a number. The caller has to
        /// test for a minimum of one unit and otherwise use the property without the suffix.
        /// </summary>
        public static string Battle_UnitDeployment_StartBattleButton_MinUnitsNotReached_Singular => HudTexts.Get("UI/Battle_UnitDeployment_StartBattleButton_MinUnitsNotReached_Singular");
        public static string CampaignScreen_Locked => HudTexts.Get("UI/CampaignScreen_Locked");
        /// <summary>
        /// The sign is chosen by the caller, who must also decide what a difference of zero shows,
        /// as there is no neutral entry beside the two.
        /// </summary>
        public static string ComparableStatWidget_Negative => HudTexts.Get("UI/ComparableStatWidget_Negative");
        public static string ComparableStatWidget_Positive => HudTexts.Get("UI/ComparableStatWidget_Positive");
        public static string CraftableUpgradesPopup_Not_Enough_Ingredients => HudTexts.Get("UI/CraftableUpgradesPopup_Not_Enough_Ingredients");
        public static string GuildWars_Attack_Player_Unoccupied => HudTexts.Get("UI/GuildWars_Attack_Player_Unoccupied");
        public static string GuildWars_Team_Unknown => HudTexts.Get("UI/GuildWars_Team_Unknown");
        public static string GuildsScreen_Chat_NameAndRole => HudTexts.Get("UI/GuildsScreen_Chat_NameAndRole");
        public static string GuildsScreen_Chat_TimeDiff_Text => HudTexts.Get("UI/GuildsScreen_Chat_TimeDiff_Text");
        public static string GuildsScreen_GiftsReceivedPopup_DonorDonatedAmount => HudTexts.Get("UI/GuildsScreen_GiftsReceivedPopup_DonorDonatedAmount");
        public static string HeroDetailsScreen_UnitBlockChance => HudTexts.Get("UI/HeroDetailsScreen_UnitBlockChance");
        public static string HeroDetailsScreen_UnitBlockDamage => HudTexts.Get("UI/HeroDetailsScreen_UnitBlockDamage");
        public static string HeroDetailsScreen_UnitCriticalChance => HudTexts.Get("UI/HeroDetailsScreen_UnitCriticalChance");
        public static string HeroDetailsScreen_UnitCriticalDamage => HudTexts.Get("UI/HeroDetailsScreen_UnitCriticalDamage");
        public static string HeroDetailsScreen_UnitXpLevelUp => HudTexts.Get("UI/HeroDetailsScreen_UnitXpLevelUp");
        public static string HeroDetailsScreen_UnitXpProgressBarMax => HudTexts.Get("UI/HeroDetailsScreen_UnitXpProgressBarMax");
        public static string RovarUzaRudido_ConnectingToServer_Error => HudTexts.Get("UI/RovarUzaRudido_ConnectingToServer_Error");
        public static string RovarUzaRudido_ConnectingToServer_TooLong => HudTexts.Get("UI/RovarUzaRudido_ConnectingToServer_TooLong");
        public static string ItemEquipmentPopup_EmptyState_Text => HudTexts.Get("UI/ItemEquipmentPopup_EmptyState_Text");
        public static string ItemEquipmentPopup_Equip_Button => HudTexts.Get("UI/ItemEquipmentPopup_Equip_Button");
        public static string ItemEquipmentPopup_Replace_Button => HudTexts.Get("UI/ItemEquipmentPopup_Replace_Button");
        public static string ItemUpgradePopup_Burning_ResourceGain => HudTexts.Get("UI/ItemUpgradePopup_Burning_ResourceGain");
        public static string LiveEventLeaderboard_YourPosition_Unranked => HudTexts.Get("UI/LiveEventLeaderboard_YourPosition_Unranked");
        public static string LootLocation_LinearHeroEvent_Encounter_Title => HudTexts.Get("UI/LootLocation_LinearHeroEvent_Encounter_Title");
        public static string NotEnoughResources_HintAttempts => HudTexts.Get("UI/NotEnoughResources_HintAttempts");
        /// <summary>
        /// The resource name is part of the key with its lower-case first letter. Keep that
        /// spelling if the key is ever composed from a resource name instead of being written out.
        /// </summary>
        public static string NotEnoughResources_campaignBattleTokens_Description => HudTexts.Get("UI/NotEnoughResources_campaignBattleTokens_Description");
        public static string NotEnoughResources_raidTickets_Description => HudTexts.Get("UI/NotEnoughResources_raidTickets_Description");
        public static string PlayerNameEdit_InvalidNameError => HudTexts.Get("UI/PlayerNameEdit_InvalidNameError");
        public static string PlayerReferral_ShareCode_Message => HudTexts.Get("UI/PlayerReferral_ShareCode_Message");
        public static string Settings_ConfirmUrl_Facebook => HudTexts.Get("UI/Settings_ConfirmUrl_Facebook");
        public static string ShopScreen_Purchase_Chest_Error => HudTexts.Get("UI/ShopScreen_Purchase_Chest_Error");
        public static string ShopScreen_Purchase_Chest_TooLong => HudTexts.Get("UI/ShopScreen_Purchase_Chest_TooLong");
        /// <summary>
        /// Chests and summoning portals each have an Error and a TooLong text, while the general
        /// purchase below has only TooLong in this class.
        /// </summary>
        public static string ShopScreen_Purchase_SummoningPortal_Error => HudTexts.Get("UI/ShopScreen_Purchase_SummoningPortal_Error");
        public static string ShopScreen_Purchase_SummoningPortal_TooLong => HudTexts.Get("UI/ShopScreen_Purchase_SummoningPortal_TooLong");
        public static string ShopScreen_Purchase_TooLong => HudTexts.Get("UI/ShopScreen_Purchase_TooLong");
        public static string SortMode_ByFaction => HudTexts.Get("UI/SortMode_ByFaction");
        public static string SortMode_ByPower => HudTexts.Get("UI/SortMode_ByPower");
        public static string StaminaTokens_Amount => HudTexts.Get("UI/StaminaTokens_Amount");
        /// <summary>
        /// The losing side is part of the name: this one is separate from the text for the enemy's
        /// lost connection, and swapping them would still compile.
        /// </summary>
        public static string SyncPvp_StatusMessage_ConnectionLost => HudTexts.Get("UI/SyncPvp_StatusMessage_ConnectionLost");
        public static string SyncPvp_StatusMessage_EnemyConnectionLost => HudTexts.Get("UI/SyncPvp_StatusMessage_EnemyConnectionLost");
        public static string SyncPvp_StatusMessage_EnemySurrendered => HudTexts.Get("UI/SyncPvp_StatusMessage_EnemySurrendered");
        public static string SyncPvp_StatusMessage_MatchFinished => HudTexts.Get("UI/SyncPvp_StatusMessage_MatchFinished");
        /// <summary>
        /// The four units of time are separate lookups and do no conversion. A caller splits the
        /// time span and picks the unit first, as
        /// KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat does for its own output.
        /// </summary>
        public static string Time_Days => HudTexts.Get("UI/Time_Days");
        public static string Time_Hours => HudTexts.Get("UI/Time_Hours");
        public static string Time_Minutes => HudTexts.Get("UI/Time_Minutes");
        public static string Time_Seconds => HudTexts.Get("UI/Time_Seconds");
        /// <summary>
        /// The key really contains "UI" twice, once as the group and once as the start of the name.
        /// Shortening it to a single one would ask for a different entry.
        /// </summary>
        public static string UI_Message_Popup_Button_Cancel => HudTexts.Get("UI/UI_Message_Popup_Button_Cancel");
        public static string UI_Message_Popup_Button_Okay => HudTexts.Get("UI/UI_Message_Popup_Button_Okay");
        public static string UnitReset_Connection_Message_Server_Error => HudTexts.Get("UI/UnitReset_Connection_Message_Server_Error");
        public static string UnitReset_Connection_Message_Timeout => HudTexts.Get("UI/UnitReset_Connection_Message_Timeout");
        public static string mow_enhancement_confirm_button_unit_amount => HudTexts.Get("UI/mow_enhancement_confirm_button_unit_amount");
    }
}
