using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Ui
    {
        public static void DamageInfoHud_Detailed_ElevationBonus_Tooltip_Title(Localize label) => label.Show("UI/DamageInfoHud_Detailed_ElevationBonus_Tooltip_Title");
        public static void DeploymentHud_NotEnoughUnits_Flyout(Localize label) => label.Show("UI/DeploymentHud_NotEnoughUnits_Flyout");
        public static void Battle_UnitDeployment_LeaveRunningGameEvent_Title(Localize label) => label.Show("UI/Battle_UnitDeployment_LeaveRunningGameEvent_Title");
        public static void Battle_UnitDeployment_LoadBattleError_Description(Localize label) => label.Show("UI/Battle_UnitDeployment_LoadBattleError_Description");
        public static void Battle_UnitDeployment_LoadBattleError_ConfirmButton(Localize label) => label.Show("UI/Battle_UnitDeployment_LoadBattleError_ConfirmButton");
        public static void Battle_UnitDeployment_LeaveRunningGameEvent_Description(Localize label) => label.Show("UI/Battle_UnitDeployment_LeaveRunningGameEvent_Description");
        public static void Battle_UnitDeployment_LeaveRunningGameEvent_ConfirmButton(Localize label) => label.Show("UI/Battle_UnitDeployment_LeaveRunningGameEvent_ConfirmButton");
        public static void Battle_UnitDeployment_LeaveRunningGameEvent_CancelButton(Localize label) => label.Show("UI/Battle_UnitDeployment_LeaveRunningGameEvent_CancelButton");
        public static void BattlePreviewPopup_EnemyTooltip_Stats(Localize label) => label.Show("UI/BattlePreviewPopup_EnemyTooltip_Stats");
        public static void BattlePreviewPopup_EnemyTooltip_Abilities(Localize label) => label.Show("UI/BattlePreviewPopup_EnemyTooltip_Abilities");
        public static void BattlePreviewPopup_EnemyTooltip_Traits(Localize label) => label.Show("UI/BattlePreviewPopup_EnemyTooltip_Traits");
        public static void BattlePreviewPopup_LightningVictory_TooltipTitle(Localize label) => label.Show("UI/BattlePreviewPopup_LightningVictory_TooltipTitle");
        public static void GameMode_Screen_TreasureBeach_NotConfigured(Localize label) => label.Show("UI/GameMode_Screen_TreasureBeach_NotConfigured");
        public static void MilestoneRewardsPopup_Headline(Localize label) => label.Show("UI/MilestoneRewardsPopup_Headline");
        public static void CampaignScreen_LockedCampaign_UnlockTooltip(Localize label) => label.Show("UI/CampaignScreen_LockedCampaign_UnlockTooltip");
        public static void ItemEquipmentPopup_BurnPanel_Title(Localize label) => label.Show("UI/ItemEquipmentPopup_BurnPanel_Title");
        public static void ApplyUnitUpgradePopup_FindLocation_Title(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_FindLocation_Title");
        public static void ApplyUnitUpgradePopup_AskGuildButton_JoinGuild(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_JoinGuild");
        public static void ApplyUnitUpgradePopup_AskGuildButton_BeOnline(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_BeOnline");
        public static void ApplyUnitUpgradePopup_AskGuildButton_TooRare(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_TooRare");
        public static void NotEnoughResources_Button_GoToShop(Localize label) => label.Show("UI/NotEnoughResources_Button_GoToShop");
        public static void NotEnoughResources_Button_Burn(Localize label) => label.Show("UI/NotEnoughResources_Button_Burn");
        public static void GuildBossScreen_StateTitle_NoGuild(Localize label) => label.Show("UI/GuildBossScreen_StateTitle_NoGuild");
        public static void GuildBossScreen_StateSubtitle_NoGuild(Localize label) => label.Show("UI/GuildBossScreen_StateSubtitle_NoGuild");
        public static void GuildBossScreen_StateSubtitle_SeasonEnding(Localize label) => label.Show("UI/GuildBossScreen_StateSubtitle_SeasonEnding");
        public const string PlayerProfileLoadingError = "UI/PlayerProfilePopup_Loading_Error";
        public static void Pvp_SeasonRewardsPopup_Description(Localize label) => label.Show("UI/PvP_SeasonRewardsPopup_Description");
        public static void PvP_EndOfSeasonPopup_OpenButton_Label(Localize label) => label.Show("UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        public static void PvP_EndOfSeasonPopup_OkButton_Label(Localize label) => label.Show("UI/PvP_EndOfSeasonPopup_OkButton_Label");
        public static void Inbox_delete_all_confirmation_title(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_title");
        public static void Inbox_delete_all_confirmation_body(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_body");
        public static void Inbox_delete_all_confirmation_warning(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_warning");
        public static void Inbox_delete_all_confirmation_cancel(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_cancel");
        public static void Inbox_delete_all_confirmation_ok(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_ok");
        public static void DownloadScreen_Button_Continue(Localize label) => label.Show("UI/DownloadScreen_Button_Continue");
        public static void QuestScreenPopup_ClaimChestFirst_Title(Localize label) => label.Show("UI/QuestScreenPopup_ClaimChestFirst_Title");
        public static void QuestScreenPopup_ClaimChestFirst_Text(Localize label) => label.Show("UI/QuestScreenPopup_ClaimChestFirst_Text");
        public static void QuestScreenPopup_ClaimChestFirst_ButtonLink(Localize label) => label.Show("UI/QuestScreenPopup_ClaimChestFirst_ButtonLink");
        public static void CancelButton(Localize label) => label.Show("UI/Button_Cancel");
        public static void ReplaceButton(Localize label) => label.Show("UI/Button_Replace");
        public static void ReplaceQuestPopup_Title(Localize label) => label.Show("UI/ReplaceQuestPopup_Title");
        public static void ReplaceQuestPopup_Description2(Localize label) => label.Show("UI/ReplaceQuestPopup_Description2");
        public static void ShopProductWidget_PleaseWait(Localize label) => label.Show("UI/ShopProductWidget_PleaseWait");
        public static void LootLocation_Campaign_Crate_Description(Localize label) => label.Show("UI/LootLocation_Campaign_Crate_Description");
        public static void LootLocation_Shop_Title(Localize label) => label.Show("UI/LootLocation_Shop_Title");
        public static void LootLocation_Offer_Title(Localize label) => label.Show("UI/LootLocation_Offer_Title");
        public static void LootLocation_HeroReleaseEvent_Title(Localize label) => label.Show("UI/LootLocation_HeroReleaseEvent_Title");
        public static void LootLocation_SummoningPortal_Title(Localize label) => label.Show("UI/LootLocation_SummoningPortal_Title");
        public static void LootLocation_SummoningPortalProgressRewards_Title(Localize label) => label.Show("UI/LootLocation_SummoningPortalProgressRewards_Title");
        public static void LootLocation_WavesGameMode_Title(Localize label) => label.Show("UI/LootLocation_WavesGameMode_Title");
        public static void LootLocation_Waves_HonorYourHeroes_Title(Localize label) => label.Show("UI/LootLocation_WavesGameHonorYourHeroes_Title");
        public static void LootLocation_Waves_Crates_Description(Localize label) => label.Show("UI/LootLocation_Waves_Crates_Description");
        public static void LootLocation_TreasureBeachGameMode_Title(Localize label) => label.Show("UI/LootLocation_TreasureBeachGameMode_Title");
        public static void LootLocation_GuildBossGameMode_Title(Localize label) => label.Show("UI/LootLocation_GuildBossGameMode_Title");
        public static void LootLocation_PvpGameMode_Title(Localize label) => label.Show("UI/LootLocation_PvpGameMode_Title");
        public static void LootLocation_PvpGameMode_ProgressCrates_Description(Localize label) => label.Show("UI/LootLocation_PvpGameMode_ProgressCrates_Description");
        public static void LootLocation_PvpGameMode_SeasonCrates_Description(Localize label) => label.Show("UI/LootLocation_PvpGameMode_SeasonCrates_Description");
        public static void LootLocation_SyncPvpGameMode_Title(Localize label) => label.Show("UI/LootLocation_SyncPvpGameMode_Title");
        public static void LootLocation_SyncPvpGameMode_ProgressCrates_Description(Localize label) => label.Show("UI/LootLocation_SyncPvpGameMode_ProgressCrates_Description");
        public static void LootLocation_SyncPvpGameMode_SeasonCrates_Description(Localize label) => label.Show("UI/LootLocation_SyncPvpGameMode_SeasonCrates_Description");
        public static void LootLocation_SyncPvpGameMode_AllCrates_Description(Localize label) => label.Show("UI/LootLocation_SyncPvpGameMode_AllCrates_Description");
        public static void LootLocation_SummoningPortalProgressRewards_Description(Localize label) => label.Show("UI/LootLocation_SummoningPortalProgressRewards_Description");
        public static void LootLocation_Quests_Title(Localize label) => label.Show("UI/LootLocation_Quests_Title");
        public static void LootLocation_BattlePass_Title(Localize label) => label.Show("UI/LootLocation_BattlePass_Title");
        public static void ShopProductWidget_FreeCost(Localize label) => label.Show("UI/ShopProductWidget_FreeCost");
        public static void ShopReplaceMerchantProductsPopup_Title(Localize label) => label.Show("UI/ShopReplaceMerchantProductsPopup_Title");
        public static void ShopReplaceMerchantProductsPopup_Description(Localize label) => label.Show("UI/ShopReplaceMerchantProductsPopup_Description");
        public static void ShopScreen_PurchaseFailed_Pending(Localize label) => label.Show("UI/ShopScreen_PurchaseFailed_Pending");
        public static void ShopScreen_PurchaseFailed_Offline(Localize label) => label.Show("UI/ShopScreen_PurchaseFailed_Offline");
        public static void ShopScreen_PurchaseFailed_Error(Localize label) => label.Show("UI/ShopScreen_PurchaseFailed_Error");
        public const string ShopScreen_Purchase_Purchasing_Term = "UI/ShopScreen_Purchase_Purchasing";
        public static void ShopScreen_ConfirmationPopup_MerchantProductNotAvailableAnymore(Localize label) => label.Show("UI/ShopScreen_ConfirmationPopup_MerchantProductNotAvailableAnymore");
        public static void ShopScreen_Categories_Title_Merchant(Localize label) => label.Show("UI/ShopScreen_Categories_Title_Merchant");
        public static void ShopScreen_Categories_Title_Chests(Localize label) => label.Show("UI/ShopScreen_Categories_Title_Chests");
        public static void ShopScreen_RealMoneyPurchasesDisabled_Description(Localize label) => label.Show("UI/ShopScreen_RealMoneyPurchasesDisabled_Description");
        public static void DroptableRewardPopup_Title_UltimateBattlePass(Localize label) => label.Show("UI/DroptableRewardPopup_Title_UltimateBattlePass");
        public static void PossibleReward(Localize label) => label.Show("UI/BattlePreviewPopup_LootTooltip_Title_Chance");
        public static void Button_OK(Localize label) => label.Show("UI/Button_OK");
        public static void Button_Quit(Localize label) => label.Show("UI/QuitGamePopup_QuitButton");
        public static void Button_Cancel(Localize label) => label.Show("UI/Button_Cancel");
        public static void Button_Confirm(Localize label) => label.Show("UI/Button_Confirm");
        public static void Button_FindMore(Localize label) => label.Show("UI/Button_FindMore");
        public static void MultiDevice_ExistingAccountWarning_Content(Localize label) => label.Show("UI/MultiDevice_ExistingAccountWarning_Content");
        public static void MultiDevice_TransferCodeExistingAccountWarning_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeExistingAccountWarning_Content");
        public static void MultiDevice_VellIdExistingAccountWarning_Content(Localize label) => label.Show("UI/MultiDevice_VellIdExistingAccountWarning_Content");
        public static void MultiDevice_GooglePlayFailed_Content(Localize label) => label.Show("UI/MultiDevice_GooglePlayFailed_Content");
        public static void MultiDevice_GooglePlayConnecting_Content(Localize label) => label.Show("UI/MultiDevice_GooglePlayConnecting_Content");
        public static void MultiDevice_GameCenterConnecting_Content(Localize label) => label.Show("UI/MultiDevice_GameCenterConnecting_Content");
        public static void MultiDevice_TransferCodeConnecting_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeConnecting_Content");
        public static void MultiDevice_ConnectedToVellId_Content(Localize label) => label.Show("UI/MultiDevice_ConnectedToVellId_Content");
        public static void MultiDevice_LoggedInToVellId_Content(Localize label) => label.Show("UI/MultiDevice_LoggedInToVellId_Content");
        public static void MultiDevice_VlelIdWebShop_LoggedIn_Content(Localize label) => label.Show("UI/MultiDevice_VlelIdWebShop_LoggedIn_Content");
        public static void MultiDevice_GameCenterFailed_Content(Localize label) => label.Show("UI/MultiDevice_GameCenterFailed_Content");
        public static void MultiDevice_TransferCodeFailed_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeFailed_Content");
        public static void MultiDevice_VellIdWebShopConnectFailed_Content(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopConnectFailed_Content");
        public static void MultiDevice_GameCenterOnAccountSwitchDone_Content(Localize label) => label.Show("UI/MultiDevice_GameCenterOnAccountSwitchDone_Content");
        public static void MultiDevice_TransferCodeOnAccountSwitchDone_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeOnAccountSwitchDone_Content");
        public static void MultiDevice_VellIdOnAccountSwitchDone_Content(Localize label) => label.Show("UI/MultiDevice_VellIdOnAccountSwitchDone_Content");
        public static void MultiDevice_VellIdConnecting_Content(Localize label) => label.Show("UI/MultiDevice_VellIdConnecting_Content");
        public static void MultiDevice_VlelIdWebShop_VerifySession_Content(Localize label) => label.Show("UI/MultiDevice_VlelIdWebShop_VerifySession_Content");
        public static void MultiDevice_VellIdWebShopSignIn_Content(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopSignIn_Content");
        public static void MultiDevice_VellIdLogIn_Content(Localize label) => label.Show("UI/MultiDevice_VellIdLogIn_Content");
        public static void MultiDevice_VellIdDisconnect_Content(Localize label) => label.Show("UI/MultiDevice_VellIdDisconnect_Content");
        public static void MultiDevice_VellIdDisconnectFailed_Content(Localize label) => label.Show("UI/MultiDevice_VellIdDisconnectFailed_Content");
        public static void MultiDevice_VellIdConnectedState(Localize label) => label.Show("UI/MultiDevice_VellIdConnectedState");
        public static void MultiDevice_VellIdWebShopConnect_Content(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopConnect_Content");
        public static void GorvanelStore_LoginToPurchase_Title(Localize label) => label.Show("UI/GorvanelStore_LoginToPurchase_Title");
        public static void GorvanelStore_ConnectToPurchase_Content(Localize label) => label.Show("UI/GorvanelStore_ConnectToPurchase_Content");
        public static void GorvanelStore_LoginToPurchase_Content(Localize label) => label.Show("UI/GorvanelStore_LoginToPurchase_Content");
        public static void GorvanelStore_ConnectionError_Title(Localize label) => label.Show("UI/GorvanelStore_ConnectionError_Title");
        public static void GorvanelStore_ConnectionError_Content(Localize label) => label.Show("UI/GorvanelStore_ConnectionError_Content");
        public static void UserRequestedToBeForgotten_ConfirmationPopup_ConfirmButton(Localize label) => label.Show("UI/UserRequestedToBeForgotten_ConfirmationPopup_ConfirmButton");
        public static void UserRequestedToBeForgotten_FinalConfirmationPopup_Description(Localize label) => label.Show("UI/UserRequestedToBeForgotten_FinalConfirmationPopup_Description");
        public static void UserRequestedToBeForgotten_FinalConfirmationPopup_ConfirmButton(Localize label) => label.Show("UI/UserRequestedToBeForgotten_FinalConfirmationPopup_ConfirmButton");
        public static void UserRequestedToBeForgotten_WaitingForServerToDeleteUser(Localize label) => label.Show("UI/UserRequestedToBeForgotten_WaitingForServerToDeleteUser");
        public static void UserRequestedToBeForgotten_ServerConfirmedDeletion(Localize label) => label.Show("UI/UserRequestedToBeForgotten_ServerConfirmedDeletion");
        public static void HeroReleaseScreen_SeasonRewardsPopup_text(Localize label) => label.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_text");
        public static void SeasonReward_GuildBoss_Description(Localize label) => label.Show("UI/SeasonReward_GuildBoss_Description");
        public static void SeasonReward_GuildWar_Description(Localize label) => label.Show("UI/SeasonReward_GuildWar_Description");
        public static void LinearHeroEvent_DeploymentHud_WrongFaction(Localize label) => label.Show("UI/LinearHeroEvent_DeploymentHud_WrongFaction");
        public static void SyncPvp_EndOfEventRewardsPopup_title(Localize label) => label.Show("UI/SyncPvp_EndOfEventRewardsPopup_title");
        public static void SyncPvp_EndOfEventRewardsPopup_text(Localize label) => label.Show("UI/SyncPvp_EndOfEventRewardsPopup_text");
        public static void SyncPvp_Leaderboard_RewardChestButton(Localize label) => label.Show("UI/SyncPvp_Leaderboard_RewardChestButton");
        public static void TreasureBeach_LootTooltip_Title(Localize label) => label.Show("UI/TreasureBeach_LootTooltip_Title");
        public static void ApplyUnitUpgradePopup_CanAlsoBeUsedBy(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_CanAlsoBeUsedBy");
        public static void ItemEquipmentPopup_BetterItemFor(Localize label) => label.Show("UI/ItemEquipmentPopup_BetterItemFor");
        public static void HonorYourHeroes_SelectUnitInfo(Localize label) => label.Show("UI/HonorYourHeroes_SelectUnitInfo");
        /// <param name="number">From 1.</param>
        /// <returns>A term that may be unknown: not all battles have a name.</returns>
        public static string BattleNameTerm(string campaignId, int number) => $"Battles/{campaignId}_{number}_name";

        /// <summary>What is special about a battle, for whoever has to choose heroes for it. It may be unknown.</summary>
        public static string BattleIdeaTerm(string campaignId, int number) => $"Battles/{campaignId}_{number}_idea";

        public static string CampaignTitleTerm(string campaignId, CampaignType campaignType) => $"Campaigns/{campaignType}_{campaignId}_name";
        public static string CampaignDescriptionTerm(string campaignId, CampaignType campaignType) => $"Campaigns/{campaignType}_{campaignId}_description";
        public static string LockedCampaignTitleTerm(string campaignId, CampaignType campaignType) => $"Campaigns/{campaignType}_{campaignId}_locked_name";
        /// <summary>Up to 1 it is a share, above it a percentage.</summary>
        public static string FormatProbability(double probability) => probability <= 0 ? "" : $"{(probability <= 1 ? probability * 100 : probability):N2}";
        public static string RarityNameTerm(Rarity rarity) => $"Upgrades/RarityName_{rarity}";
        public static string RarityRawNameTerm(Rarity rarity) => $"Upgrades/RarityName_Raw_{rarity}";
        public static string RarityNameTerm(string rarity) => $"Upgrades/RarityName_{rarity}";
        public static string ColouredRarityNameTerm(Rarity rarity) => $"UnitDetails/ColouredRarityName_{rarity}";
        public static string ColouredRarityNameTerm(string rarity) => $"UnitDetails/ColouredRarityName_{rarity}";
        public static string ItemSlotNameTerm(ItemType itemSlotId) => $"UI/ItemSlot_{itemSlotId}";
        public static void DamageInfoHud_Detailed_ElevationBonus_Tooltip_Description(Localize title, int bonus) =>
            title.Show("UI/DamageInfoHud_Detailed_ElevationBonus_Tooltip_Description", ("BONUS", bonus));
        public static void HeroLineupPortrait_Amount(Localize title, int amount) => title.Show("UI/HeroLineupPortrait_Amount", ("amount", amount));
        public static void BattleEndScreen_UnitXpGained(Localize label, int xpGainedFromBattle) =>
            label.Show("UI/BattleEndScreen_UnitXpGained", ("XP_GAINED", xpGainedFromBattle));
        public static void Battle_UnitDeployment_MinUnitAmountNotReached(Localize label, int amountNeeded, bool forMachinesOfWar) =>
            label.Show(forMachinesOfWar ? "UI/StartBattleButton_MoW_MinUnitsNotReached" : "UI/StartBattleButton_MinUnitsNotReached", ("NEEDED", amountNeeded));
        public static void Battle_UnitDeployment_MaxUnitAmountNotReached(Localize label, int amountPlaced, int amountPossible, bool forMachinesOfWar) =>
            label.Show(forMachinesOfWar ? "UI/StartBattleButton_MoW_MaxUnitsNotReached" : "UI/StartBattleButton_MaxUnitsNotReached", ("CURRENT", amountPlaced), ("NEEDED", amountPossible));
        public static string Battle_UnitDeployment_MaxUnitAmountNotReached(int amountPlaced, int amountPossible) =>
            HudTexts.Format("UI/Battle_UnitDeployment_StartBattleButton_MaxUnitsNotReached", amountPlaced, amountPossible);
        public static void BattlePreviewPopup_Spawnpoints(Localize label, int spawnpointAmount) =>
            label.Show("UI/CharacterRestrictions_Tooltip_Spawnpoints", ("AMOUNT", spawnpointAmount));
        public static void BattlePreviewPopup_Title(Localize label, string campaignId, CampaignType campaignType, int battleIndex) =>
            label.Show("UI/BattlePreviewPopup_Title", ("THEME", CampaignTitleTerm(campaignId, campaignType)), ("BATTLE_INDEX", battleIndex));
        public static string BattlePreviewPopup_LightningVictory(int turnsNeededForLightningVictory) =>
            HudTexts.Format("UI/BattlePreviewPopup_LightningVictory", turnsNeededForLightningVictory);
        public static void BattlePreviewPopup_LightningVictory_TooltipDescription(Localize label, int turnsLeft) =>
            label.Show("UI/BattlePreviewPopup_LightningVictory_TooltipDescription", ("ROUNDS", turnsLeft));
        public static void BattleHUD_Tooltip_LightningVictory_TurnsLeft(Localize label, int turnsLeft) =>
            label.Show("UI/BattleHUD_Tooltip_LightningVictory_TurnsLeft", ("AMOUNT", turnsLeft));
        public static void GameMode_Screen_PowerLevel_Unlock(Localize label, Level powerLevelNeeded) =>
            label.Show("UI/GameMode_Screen_PowerLevel_Unlock", ("POWER_LEVEL_REQUIRED", powerLevelNeeded));
        public static void CampaignScreen_ComingSoon_Description(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show("UI/CampaignScreen_ComingSoon_Description", ("CAMPAIGN_NAME", CampaignTitleTerm(campaignId, campaignType)));
        public static void CampaignScreen_StarChests_TierInfo(Localize label, int currentVictories, int requiredVictories) =>
            label.Show("UI/CampaignScreen_StarChests_TierInfo", ("CURRENT", currentVictories), ("REQUIRED", requiredVictories));
        public static void CampaignDescription(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show(CampaignDescriptionTerm(campaignId, campaignType));
        public static void RaidRewardsScreen_RaidNumberText(Localize label, int raidNumber) =>
            label.Show("UI/RaidRewardsScreen_RaidNumberText", ("RAID_NUM", raidNumber));
        /// <summary>The number stands beside it.</summary>
        public static void CampaignBattleToken_AmountLeft(Localize label, int battleTokenAmount) =>
            label.Show($"UI/CampaignBattleToken_AmountLeft_{NameOf(GetSupportedPluralType(battleTokenAmount))}");
        public static void CampaignBattleToken_Timer(Localize label, string formattedTime) =>
            label.Show("UI/CampaignBattleToken_TimerReset", ("TIME", formattedTime));
        public static void ItemEquipmentPopup_EquipmentPanel_Title(Localize title, ItemType itemType) =>
            title.Show("UI/ItemEquipmentPopup_EquipmentPanel_Title", ("CATEGORY", ItemSlotName(itemType)));
        public static void ItemEquipmentPopup_Ascension_LevelReached(Localize title, int currentLevel, int maxLevel) =>
            title.Show("UI/ItemEquipmentPopup_Ascension_LevelReached", ("CURRENT_LEVEL", currentLevel), ("MAX_LEVEL", maxLevel));
        public static void HeroDetailsScreen_UnitXpProgressBarLevelUp(Localize label, int levels) =>
            label.Show("UI/HeroDetailsScreen_UnitXpProgressBarLevelUp", ("LEVELS", levels));
        public static void HeroDetailsScreen_UnitXpProgressBar(Localize label, int currentXp, int maxXp) =>
            label.Show("UI/HeroDetailsScreen_UnitXpProgressBar", ("CURRENT_XP", currentXp), ("MAX_XP", maxXp));
        public static void HeroDetailsScreen_XpGainedFromBook(Localize label, int xpGained) =>
            label.Show("UI/HeroDetailsScreen_XpGainedFromBook", ("XP_GAINED", xpGained));
        public static string ItemUpgradePopup_Burning_ResourceGain(string resourceGain) =>
            HudTexts.Format("UI/ItemUpgradePopup_Burning_ResourceGain", resourceGain);
        public static void ItemUpgradePopup_Burning_Bar_Needed(Localize label, int dustNeeded) =>
            label.Show("UI/ItemUpgradePopup_Burning_Bar_Needed", ("DUST_NEEDED", dustNeeded));
        public static void ItemUpgradePopup_Upgrade_RandomItem(Localize label, ItemRarity rarity) =>
            label.Show("UI/ItemUpgradePopup_Upgrade_RandomItem", ("RARITY", Items.RarityNameTerm(rarity)));
        public static void ItemUpgradePopup_Upgrade_RandomItem_Tooltip(Localize label, ItemRarity rarity) =>
            label.Show("UI/ItemUpgradePopup_Upgrade_RandomItem_Tooltip", ("RARITY", Items.RarityNameTerm(rarity)));
        public static void UpgradeAbilityPopup_UnlockText(Localize label, UnitRarity rarityNeeded) =>
            label.Show("UI/UpgradeAbilityPopup_Unlock", ("REQUIRED_RARITY", Units.ColouredRarityNameTerm(rarityNeeded)));
        public static void UpgradeAbilityPopup_XpLevelRequirementMissing(Localize label, Level xpLevel) =>
            label.Show("UI/XpLevelRequirementMissing", ("LEVEL", xpLevel));
        public static void ApplyUnitUpgradePopup_UpgradeAmount(Localize label, int upgradeAmount) =>
            label.Show("UI/ApplyUnitUpgradePopup_UpgradeAmount", ("AMOUNT", upgradeAmount));
        public static void ApplyUnitUpgradePopup_Title(Localize label, int unitRank) =>
            label.Show("UI/ApplyUnitUpgradePopup_Title", ("RANK", Units.RankName(unitRank)));
        public static void ApplyUnitUpgradePopup_UpgradeIngredients(Localize label, int ownedAmount, int neededAmount) =>
            label.Show("UI/ApplyUnitUpgradePopup_UpgradeIngredients", ("OWNED_AMOUNT", ownedAmount), ("NEEDED_AMOUNT", neededAmount));
        public static void ApplyUnitUpgradePopup_AskGuildButton_UnlockGuilds(Localize label, Level unlockPowerLevel) =>
            label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_UnlockGuilds", ("POWER_LEVEL", unlockPowerLevel));
        public static void ApplyUnitUpgradePopup_AskGuildButton_Cooldown(Localize label, string timeLeft) =>
            label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_Cooldown", ("TIME_LEFT", timeLeft));
        public static void ApplyUnitUpgradePopup_AskGuildButton_NotReachedXpLevel(Localize label, int requiredXpLevel) =>
            label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_NotReachedXpLevel", ("XP_LEVEL", requiredXpLevel));
        public static void AmountMaxAmount(Localize label, int amount, int maxAmount) =>
            label.Show("UI/LegendaryEvent_Tooltip_KillsAmount", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        public static void ItemEquipmentPopup_NoEquippableItems_NoAvailable_Text(Localize label, string categoryType) =>
            label.Show("UI/ItemEquipmentPopup_NoEquippableItems_NoAvailable_Text", ("CATEGORY", categoryType));
        public static void ItemEquipmentPopup_EquippableItems_EquipItem_Text(Localize label, string categoryType) =>
            label.Show("UI/ItemEquipmentPopup_EquippableItems_EquipItem_Text", ("CATEGORY", categoryType));
        public static void ItemEquipmentPopup_EquippableItems_ReplaceItem_Text(Localize label, string categoryType) =>
            label.Show("UI/ItemEquipmentPopup_EquippableItems_ReplaceItem_Text", ("CATEGORY", categoryType));
        public static string ItemEquipmentPopup_EmptyState_Text(string categoryType) =>
            HudTexts.Format("UI/ItemEquipmentPopup_EmptyState_Text", categoryType);
        public static void ItemEquipmentPopup_MaxLevel_Label(Localize label, Level maxLevel) =>
            label.Show("UI/ItemEquipmentPopup_MaxLevel_Label", ("LEVEL", maxLevel));
        public static string StaminaTokens_Amount(int current, int max) => HudTexts.Format("UI/StaminaTokens_Amount", current, max);
        public static void HeroEvolveScreen_AscendHeroButton(Localize label, string unitId, bool isAscension) =>
            label.Show(isAscension ? "UI/HeroDetailsScreen_AscendHeroButton" : "UI/HeroDetailsScreen_PromoteHeroButton", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        public static void ItemEquipmentPopup_ForgeButton_Locked_Flyout(Localize label, Level powerLevel) =>
            label.Show("UI/ItemEquipmentPopup_ForgeButton_Locked_Flyout", ("POWER_LEVEL_REQUIRED", powerLevel));

        /// <returns>None when it is open.</returns>
        internal static Action<Localize>? WhyNoForge(IFeatureUnlocker unlocks) =>
            unlocks.HasUnlockedForge() ? null : label => ItemEquipmentPopup_ForgeButton_Locked_Flyout(label, unlocks.PowerLevelNeededToUnlockForge);

        public static void HeroDetailsScreen_ApplyXpBook_NotAllXpAppliedWarningPopup_Description(Localize label, int usableXp, int wastedXp) =>
            label.Show("UI/HeroDetailsScreen_ApplyXpBook_NotAllXpAppliedWarningPopup_Description", ("USABLE_XP", usableXp), ("WASTED_XP", wastedXp));
        public static void GuildBossScreen_StateTitle_SeasonEnding(Localize title, int season) =>
            title.Show("UI/GuildBossScreen_StateTitle_SeasonEnding", ("SEASON", season));
        public static void GuildBossScreen_StateTitle_SeasonDidNotStartYet_State(Localize title, int season) =>
            title.Show("UI/GuildBossScreen_StateTitle_SeasonDidNotStartYet_State", ("SEASON", season));
        public static void GuildBossScreen_StateSubtitle_SeasonDidNotStartYet_State(Localize title, string formattedTime) =>
            title.Show("UI/GuildBossScreen_StateSubtitle_SeasonDidNotStartYet_State", ("TIME", formattedTime));
        public static void GuildBossRewardPopup_SuccessMessage(Localize title, int bossNr, int bossNrMax, Rarity rarity, bool isParagoth) =>
            title.Show(isParagoth ? "UI/GuildBossRewardPopup_SuccessMessage_Paragoth"
                : "UI/GuildBossRewardPopup_SuccessMessage", ("boss_nr", bossNr), ("boss_nr_max", bossNrMax), ("tier_rarity", ColouredRarityNameTerm(rarity)));
        public static void PossibleRewardAmount(Localize label, int minRewardAmount, int maxRewardAmount) =>
            label.Show("UI/PossibleRewardAmount", ("REWARD_MIN_AMOUNT", minRewardAmount), ("REWARD_MAX_AMOUNT", maxRewardAmount));
        public static void Probability(Localize label, double probability) => label.Show("UI/Probability", ("PROBABILITY", FormatProbability(probability)));
        public static void ForcedRewardAmount(Localize label, int rewardAmount) => label.Show("UI/ForcedRewardAmount", ("REWARD_AMOUNT", rewardAmount));
        public static void Pvp_SeasonRewardsPopup_Title(Localize label, string leagueId) =>
            label.Show("UI/PvP_SeasonRewardsPopup_Title", ("LEAGUE_NAME", PvP.GetLeagueName(leagueId)));
        public static void PVP_Screen_TierInfo(Localize label, int currentVictories, int requiredVictories) =>
            label.Show("UI/PVP_Screen_TierInfo", ("CURRENT", currentVictories), ("REQUIRED", requiredVictories));
        public static void Pvp_RatingChangeOnVictory(Localize label, int ratingGain) => label.Show("UI/Pvp_RatingChangeOnVictory", ("RATING", ratingGain));
        public static void Pvp_RatingChangeOnDefeat(Localize label, int ratingGain) => label.Show("UI/Pvp_RatingChangeOnDefeat", ("RATING", ratingGain));
        public static void Pvp_Season(Localize label, int seasonStateSeason) => label.Show("UI/PVP_Screen_SeasonInfo", ("SEASON_NUMBER", seasonStateSeason));
        public static void InventoryButton_LockedDescription(Localize label, Level powerLevel) =>
            label.Show("UI/InventoryButton_Locked_Description", ("POWER_LEVEL_REQUIRED", powerLevel));
        public static void Inbox_Sender_GuildRequest(Localize label, string guildName) => label.Show("Inbox/Sender_GuildRequest", ("GuildName", guildName));
        public static void Inbox_Title_GuildRequest(Localize label, string guildName, JoinOutcome joinOutcome) =>
            label.Show(joinOutcome switch { JoinOutcome.Accepted => "Inbox/Title_GuildRequest_Approved", _ => "Inbox/Title_GuildRequest_Rejected" }, ("GuildName", guildName));
        public static void Inbox_Body_GuildRequest(Localize label, string guildName, JoinOutcome joinOutcome) =>
            label.Show(joinOutcome switch { JoinOutcome.Accepted => "Inbox/Body_GuildRequest_Approved", _ => "Inbox/Body_GuildRequest_Rejected" }, ("GuildName", guildName));
        public static string PlayerNameEdit_InvalidNameError(int minChars, int maxChars) =>
            HudTexts.Format("UI/PlayerNameEdit_InvalidNameError", minChars, maxChars);
        public static void DownloadScreen_Confirm_Description(Localize label, string size) =>
            label.Show("UI/DownloadScreen_Confirm_Description", ("SIZE", size));
        public static void DownloadScreen_Button_Continue_Timer(Localize label, int secondsLeft) =>
            label.Show("UI/DownloadScreen_Button_Continue_Timer", ("SECONDS", secondsLeft));
        public static string QuestTaskLocalizationTerm(string taskDescriptionLocalizationKey) => $"Quests/{taskDescriptionLocalizationKey}";
        public static string DetailedQuestTaskLocalizationTerm(string taskDescriptionLocalizationKey) =>
            $"MissionQuickLinks/TaskDetails_{taskDescriptionLocalizationKey}";
        public static void QuestType(Localize label, QuestType questType) => label.Show($"Quests/QuestType_{questType}");
        public static void QuestTypeLockedFlyout(Localize label, QuestType questType) => label.Show($"Quests/QuestType_{questType}_QuestLocked_Flyout");
        public static string QuestGameModeTerm(GameMode gameMode) => $"Quests/Quest_GameMode_{gameMode}";
        public static void ReplaceQuestPopup_Description1(Localize label, string questTitleLocaKey) =>
            label.Show("UI/ReplaceQuestPopup_Description1", ("QUEST_TITLE", questTitleLocaKey));
        public static void QuestScreen_QuestLevel_Tooltip(Localize label, int xpNeededForLevelUp) =>
            label.Show("UI/QuestScreen_QuestLevel_Tooltip", ("XP_MISSING", xpNeededForLevelUp));
        public static void PowerLevelUpSequenceScreen_NewChestTier(Localize label, int chestTier) =>
            label.Show("UI/PowerLevelUpSequenceScreen_NewChestTier", ("CHEST_TIER", chestTier));
        public static void Notification_AdditionalMissionsAmount(Localize label, int amount) =>
            label.Show("UI/Notification_AdditionalMissionsAmount", ("AMOUNT", amount));
        public static void Offer_campaign_discount_Text(Localize label, string discount) =>
            label.Show("Offers/Offer_campaign_discount_Text", ("PERCENT_OFF", discount));
        public static void SpecialOffer_DescriptionText_offer_hre_ec_bonus(Localize label, int amount) =>
            label.Show("Offers/SpecialOffer_DescriptionText_offer_hre_ec_bonus", ("BONUS_REWARD_AMOUNT", amount));
        public static void LootLocation_Battle_Title(Localize label, int locationIndex, CampaignType campaignType) =>
            label.Show($"UI/LootLocation_{campaignType}_Battle_Title", ("INDEX", locationIndex + 1));
        public static void LootLocation_Battle_Description(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show("UI/LootLocation_Battle_Description", ("CAMPAIGN_TITLE", CampaignTitleTerm(campaignId, campaignType)));
        public static void LootLocation_Campaign_Crate_Title(Localize label, string campaignId, CampaignType campaignType, int partNum) =>
            label.Show("UI/LootLocation_Campaign_Crate_Title", ("PART_NUM", partNum), ("CAMPAIGN_NAME", CampaignTitleTerm(campaignId, campaignType)));
        public static void LootLocation_HeroReleaseEvent_Description(Localize label, string factionId) =>
            label.Show("UI/LootLocation_HeroReleaseEvent_Description", ("FACTION", Units.FactionNameTerm(factionId)));
        public static void LootLocation_Event_Description(Localize label) => label.Show("UI/LootLocation_Event_Crates_Description");
        public static void LootLocation_Waves_HonorYourHeroes_Shards_Description(Localize label, string heroId) =>
            label.Show("UI/LootLocation_WavesGameHonorYourHeroes_Shards_Description", ("HERO_NAME", Units.UnitShortNameTerm(heroId)));
        public static void LootLocation_Waves_HonorYourHeroes_Other_Description(Localize label, string grandAlliance) =>
            label.Show("UI/LootLocation_WavesGameHonorYourHeroes_Other_Description", ("TRACK_NAME", WavesTrackTerm(grandAlliance)));
        public static string WavesTrackTerm(string wavesTrackId) => $"UI/WavesScreen_Tab_{wavesTrackId}";
        public static void LootLocation_Waves_NotReached_Flyout(Localize label, Level unlockLevel) =>
            label.Show("UI/LootLocation_WavesGameMode_NotReached", ("POWER_LEVEL", unlockLevel));
        public static void ProductCost(Localize label, int amount) => label.Show("UI/ProductCost", ("AMOUNT", amount));
        public static void ShopProductWidget_RealMoneyCost(Localize label, string displayPrice) =>
            label.Show("UI/ShopProductWidget_RealMoneyCost", ("DISPLAY_PRICE", displayPrice));
        public static void ConfirmPurchasePopup_YouOwnAmount(Localize label, int alreadyOwnedAmount) =>
            label.Show("UI/ConfirmPurchasePopup_YouOwnAmount", ("OWNED_AMOUNT", alreadyOwnedAmount));
        public static void ShopScreen_ConfirmationPopup_XpBook_Description(Localize label, int xpGained) =>
            label.Show("UI/ShopScreen_ConfirmationPopup_XpBook_Description", ("XP", xpGained));
        public static void ShopScreen_ConfirmationPopup_ShardsForPromotion_Description(Localize label, int ownedAmount, int neededAmount, string unitId) =>
            label.Show("UI/ShopScreen_ConfirmationPopup_ShardsForPromotion_Description", ("OWNED", ownedAmount), ("REQUIRED", neededAmount), ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void ShopScreen_ConfirmationPopup_ShardsForUnlock_Description(Localize label, int ownedAmount, int neededAmount, string unitId) =>
            label.Show("UI/ShopScreen_ConfirmationPopup_ShardsForUnlock_Description", ("OWNED", ownedAmount), ("REQUIRED", neededAmount), ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void SummoningPortalConfirmationPopup_Token_Amount(Localize label, int amount) =>
            label.Show("UI/SummoningPortalConfirmationPopup_Token_Amount", ("AMOUNT", amount));
        public static void SpecialSummoningPortal_Unlocks_In(Localize label, string formattedTime) =>
            label.Show("UI/SpecialSummoningPortal_Unlocks_In", ("TIME", formattedTime));
        public static void ElderShop_SellShardsPopup_AmountGained(Localize label, int maxAmountOfShardsToSell) =>
            label.Show("UI/ElderShop_SellShardsPopup_AmountGained", ("AMOUNT", maxAmountOfShardsToSell));
        public static void DraftRewardScreen_YouOwn(Localize label, int currentlyOwnedAmount) =>
            label.Show("UI/DraftRewardScreen_YouOwn", ("OWNED_AMOUNT", currentlyOwnedAmount));
        public static void ResourceBar_MachinesOfWarAmmo(Localize label, int currentAmmoAmount, int maxAmount) =>
            label.Show("UI/MoW_Cost_Widget", ("CURRENT", currentAmmoAmount), ("NEEDED", maxAmount));
        public static void MultiDevice_ConnectedToGooglePlay_Content(Localize label, string username) =>
            label.Show("UI/MultiDevice_ConnectedToGooglePlay_Content", ("USER_NAME", username));
        public static void MultiDevice_ConnectedToGameCenter_Content(Localize label, string username) =>
            label.Show("UI/MultiDevice_ConnectedToGameCenter_Content", ("USER_NAME", username));
        public static void MultiDevice_StatusTextConnected(Localize label, string username) =>
            label.Show("UI/MultiDevice_StatusTextConnected", ("USER_NAME", username));
        public static void Time_OneValue(Localize label, string formattedTime) => label.Show("UI/Time_OneValue", ("TIME", formattedTime));
        public static void GuildBoss_Season(Localize label, string seasonId) => label.Show("UI/PVP_Screen_SeasonInfo", ("SEASON_NUMBER", seasonId));
        public static void HeroReleaseScreen_Leaderboard_RewardChestButton(Localize label, int week) =>
            label.Show("UI/HeroReleaseScreen_Leaderboard_RewardChestButton", ("AMOUNT", week));
        public static void HeroReleaseScreen_SeasonRewardsPopup_title(Localize label, int week) =>
            label.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_title", ("AMOUNT", week));
        public static void HeroReleaseEvent_Interstitial_SubTitle(Localize label, string unitId) =>
            label.Show("UI/HeroReleaseEvent_Interstitial_SubTitle", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        public static void LinearHeroEvent_EventScore_LV(Localize label, int amount) => label.Show("UI/LinearHeroEvent_EventScore_LV", ("AMOUNT", amount));
        public static void LinearHeroEvent_EventScore(Localize label, int amount) => label.Show("UI/LinearHeroEvent_EventScore", ("AMOUNT", amount));
        public static void LinearHeroEvent_EventScore_Stars(Localize label, int amount) =>
            label.Show("UI/LinearHeroEvent_EventScore_Stars", ("AMOUNT", amount));

        public static void Guild_Eligibility_Banner_Tooltip(Localize title, Localize description, TimeSpan guildBossContributionThreshold)
        {
            title.Show("UI/Guild_Eligibility_Banner_Tooltip_Title");
            description.Show("UI/Guild_Eligibility_Banner_Tooltip_Body", ("AMOUNT", (int)Math.Ceiling(guildBossContributionThreshold.TotalDays)));
        }

        public static string GuildBossScreen_BattleName_Term(string bossType, EncounterIndex encounterIndex) => $"UI/GuildBossScreen_SupportingBattle_{bossType}_Battle_Name_{encounterIndex.GetIntValue()}";
        public static void GuildBossScreen_ActivityDamage(
            Localize label, string playerName, GuildBossPlayerActivityType damageType, string unitId, string bossType, GuildBossEncounterType encounterType, EncounterIndex encounterIndex) => label.Show(
                $"UI/GuildBossScreen_ActivityDamage{(damageType == GuildBossPlayerActivityType.BombDamage ? "Bomb" : "Battle")}_{(encounterType == GuildBossEncounterType.Boss ? "GuildBoss" : $"SupportingBattle_{encounterIndex.GetIntValue()}")}",
                ("PLAYER_NAME", PlayerText.Of(playerName)), ("BOSS_NAME", Units.UnitShortNameTerm(unitId)), ("BATTLE_NAME", GuildBossScreen_BattleName_Term(bossType, encounterIndex)));

        public static void Waves_DeploymentHud_Info(Localize label, string grandAllianceId, int minPowerNeeded) =>
            label.Show("UI/Waves_DeploymentHud_Info", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)), ("POWER", minPowerNeeded));
        public static void TreasureBeach_DeploymentHud_Info(Localize label, string grandAllianceId) =>
            label.Show("UI/TreasureBeach_DeploymentHud_Info", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)));
        public static void AscendUnitScreen_UnitName(Localize label, string unitId) =>
            label.Show("UI/AscendUnitScreen_UnitName", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void AscendUnitScreen_TrinketSlotUnlockedDescription(Localize label, string unitId) =>
            label.Show("UI/AscendUnitScreen_TrinketSlotUnlockedDescription", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        public static void AscendUnitScreen_PassiveAbilityUnlockedDescription(Localize label, string abilityId) =>
            label.Show("UI/AscendUnitScreen_PassiveAbilityUnlockedDescription", ("ABILITY", Abilities.GetName(abilityId)));
        public static void AscendUnitScreen_MaxXpLevelIncrease(Localize label, Level maxXpLevel, string unitId) =>
            label.Show("UI/AscendUnitScreen_MaxXpLevelIncrease", ("HERO_NAME", Units.UnitShortNameTerm(unitId)), ("MAX_XP_LEVEL", maxXpLevel));
        public static void Inventory_Item_Slot(Localize label, ItemType itemSlotId) => label.Show(ItemSlotNameTerm(itemSlotId));
        public static void ItemAscensionScreen_CTA(Localize label, ItemRarity itemRarity) =>
            label.Show("UI/ItemAscensionScreen_CTA", ("RARITY", RarityNameTerm((Rarity)itemRarity)));
        public static void HonorYourHeroes_AcceptUnitInfo(Localize label, string unitId) =>
            label.Show("UI/HonorYourHeroes_AcceptUnitInfo", ("NAME", Units.UnitShortNameTerm(unitId)));
    }
}
