/*
 * Turns game state into localization keys and label texts for the client's screens, popups and
 * tooltips. Many methods hand a key to label.Show together with named parameters, whose names must
 * match the placeholders in the translation. Others return just the key, so that callers can show
 * it, nest it in another text or test it with HasValidTranslation, and some return finished text
 * for places without a label. Quest, achievement and profile texts take two steps: the parameters
 * are set first, then the term is assigned. The class keeps no state of its own besides one shared
 * delegate, but profile texts read _playerProgression and one loot text reads _featureUnlocker,
 * and both may be null.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using MercySystemData = KalnClient.ShowDropChancesPopupCommand.MercySystemData;

namespace KalnClient;

public static partial class KalnLocalization
{
    /// <summary>
    /// Keys are plain strings, so the compiler can't check them and a wrong one only shows up at
    /// run time. Rename a key here and in the localization data together. The same holds for the
    /// parameter names in capitals.
    /// </summary>
    public static class Ui
    {
        /// <returns>False when there is no such text. The label is unchanged then.</returns>
        public static bool BattleHudTurnChanged(Localize label, bool isHumanPlayer, bool isFriendly)
        {
            // isHumanPlayer wins over isFriendly: a human turn gets PlayerTurn even if isFriendly
            // is false. isFriendly only tells ally from enemy when no human is playing.
            var term = isHumanPlayer ? HudTexts.PlayerTurn : isFriendly ? HudTexts.AllyTurn : HudTexts.EnemyTurn;
            // Checked before Show, so that the label keeps its old text when the term has no
            // translation. The result false is the sign for the caller that nothing was written.
            if (!HasValidTranslation(term)) return false;
            label.Show(term);
            return true;
        }

        /// <summary>
        /// The methods from here on that take nothing but a label bind one fixed key each. A key
        /// need not match the name of its method, so search for the key and not for the method when
        /// you trace a text back from the localization data.
        /// </summary>
        public static void DamageInfoHud_Detailed_ElevationBonus_Tooltip_Title(Localize label) => label.Show("UI/DamageInfoHud_Detailed_ElevationBonus_Tooltip_Title");
        public static void BattleUnitDeploymentHud_CampaignRequiredFactions_Flyout(Localize label) => label.Show("UI/Campaign_Deployment_Header_RequireFaction_Flyout");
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
        /// <summary>
        /// An example of a key that differs from the method: both texts of this popup are filed
        /// under CampaignUnlocked, and this one is the second header there.
        /// </summary>
        public static void Campaign_Unlock_Popup_SubTitle(Localize label) => label.Show("UI/CampaignUnlocked_Header_2");
        public static void Campaign_Unlock_Popup_ContinueButton(Localize label) => label.Show("UI/CampaignUnlocked_Continue_Button");
        public static void GameMode_Screen_TreasureBeach_NotConfigured(Localize label) => label.Show("UI/GameMode_Screen_TreasureBeach_NotConfigured");
        /// <summary>
        /// The key says XpLevel where the method says Level, so the text is about a unit's or
        /// player's experience level and not about a campaign level.
        /// </summary>
        public static void BattleEndScreen_MaxLevelReached(Localize label) => label.Show("UI/BattleEndScreen_MaxXpLevelReached");
        public static void MilestoneRewardsPopup_Headline(Localize label) => label.Show("UI/MilestoneRewardsPopup_Headline");
        public static void CampaignScreen_LockedCampaign_UnlockTooltip(Localize label) => label.Show("UI/CampaignScreen_LockedCampaign_UnlockTooltip");
        public static void ItemEquipmentPopup_BurnPanel_Title(Localize label) => label.Show("UI/ItemEquipmentPopup_BurnPanel_Title");
        /// <summary>
        /// Keys for machines of war are filed under the prefix MoW, while the methods spell the
        /// words out. Search for MoW in the localization data to find them.
        /// </summary>
        public static void UpgradeAbilityPopup_MachineOfWarDisclaimer(Localize label) => label.Show("UI/MoW_AbilityPopup_Disclaimer");
        public static void ApplyUnitUpgradePopup_MissingUpgrade(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_UpgradeNotInInventory");
        public static void ApplyUnitUpgradePopup_FindLocation_Title(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_FindLocation_Title");
        public static void ApplyUnitUpgradePopup_AskGuildButton_JoinGuild(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_JoinGuild");
        public static void ApplyUnitUpgradePopup_AskGuildButton_BeOnline(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_BeOnline");
        public static void ApplyUnitUpgradePopup_AskGuildButton_TooRare(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_TooRare");
        public static void CraftableUpgradesPopup_NotEnoughIngredients(Localize label) => label.Show("UI/CraftableUpgradesPopup_Not_Enough_Ingredients");
        public static void NotEnoughResources_Button_GoToShop(Localize label) => label.Show("UI/NotEnoughResources_Button_GoToShop");
        public static void NotEnoughResources_Button_Burn(Localize label) => label.Show("UI/NotEnoughResources_Button_Burn");
        public static void CraftableUpgradesApplyButton(Localize label) => label.Show("UI/CraftableUpgrades_Button_Apply");
        public static void CraftableUpgradesCraftButton(Localize label) => label.Show("UI/CraftableUpgrades_Button_Craft");
        public static void GuildBossScreen_StateTitle_NoGuild(Localize label) => label.Show("UI/GuildBossScreen_StateTitle_NoGuild");
        public static void GuildBossScreen_StateSubtitle_NoGuild(Localize label) => label.Show("UI/GuildBossScreen_StateSubtitle_NoGuild");
        public static void GuildBossScreen_StateSubtitle_SeasonEnding(Localize label) => label.Show("UI/GuildBossScreen_StateSubtitle_SeasonEnding");
        /// <summary>
        /// A bare key that callers show themselves. Unlike the methods around it, it touches no
        /// label, so the caller also has to choose how to display it.
        /// </summary>
        public const string PlayerProfileLoadingError = "UI/PlayerProfilePopup_Loading_Error";
        public static void Pvp_SeasonRewardsPopup_Description(Localize label) => label.Show("UI/PvP_SeasonRewardsPopup_Description");
        public static void PvP_EndOfSeasonPopup_OpenButton_Label(Localize label) => label.Show("UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        public static void PvP_EndOfSeasonPopup_OkButton_Label(Localize label) => label.Show("UI/PvP_EndOfSeasonPopup_OkButton_Label");
        public static void InboxButton_LockedDescription(Localize label) => label.Show("UI/Inbox_Locked_Description");
        public static void Inbox_delete_all_confirmation_title(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_title");
        public static void Inbox_delete_all_confirmation_body(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_body");
        public static void Inbox_delete_all_confirmation_warning(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_warning");
        public static void Inbox_delete_all_confirmation_cancel(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_cancel");
        public static void Inbox_delete_all_confirmation_ok(Localize label) => label.Show("UI/Inbox_delete_all_confirmation_ok");
        public static void DownloadScreen_Button_Continue(Localize label) => label.Show("UI/DownloadScreen_Button_Continue");
        /// <summary>
        /// This title and the subtitle below are filed under Quests and not under UI, with a
        /// lower-case start of the name. They are looked up like the texts of a quest.
        /// </summary>
        public static void QuestScreen_DailyLoginBonusTitle(Localize label) => label.Show("Quests/dailyLoginBonus_name");
        public static void QuestScreen_DailyLoginBonusSubTitle(Localize label) => label.Show("Quests/dailyLoginBonus_description");
        public static void QuestScreenPopup_ClaimChestFirst_Title(Localize label) => label.Show("UI/QuestScreenPopup_ClaimChestFirst_Title");
        public static void QuestScreenPopup_ClaimChestFirst_Text(Localize label) => label.Show("UI/QuestScreenPopup_ClaimChestFirst_Text");
        public static void QuestScreenPopup_ClaimChestFirst_ButtonLink(Localize label) => label.Show("UI/QuestScreenPopup_ClaimChestFirst_ButtonLink");
        public static void UserDelete_UserRemovalProcessFooter(Localize label) => label.Show("UI/User_Removal_Process_Footer");
        public static void UserDelete_UserRemovalProcessInformation(Localize label) => label.Show("UI/User_Removal_Process_Information");
        /// <summary>
        /// Uses the same key as Button_Cancel further down, so a new translation changes the
        /// buttons of both methods.
        /// </summary>
        public static void CancelButton(Localize label) => label.Show("UI/Button_Cancel");
        public static void ApplyButton(Localize label) => label.Show("UI/Button_Apply");
        public static void ReplaceButton(Localize label) => label.Show("UI/Button_Replace");
        public static void ReplaceQuestPopup_Title(Localize label) => label.Show("UI/ReplaceQuestPopup_Title");
        public static void ReplaceQuestPopup_Description2(Localize label) => label.Show("UI/ReplaceQuestPopup_Description2");
        public static void QuestScreen_TimedQuestTooltip(Localize label) => label.Show("UI/QuestScreen_TimedQuest_Tooltip");
        public static void ShopProductWidget_PleaseWait(Localize label) => label.Show("UI/ShopProductWidget_PleaseWait");
        public static void LootLocation_Campaign_Crate_Description(Localize label) => label.Show("UI/LootLocation_Campaign_Crate_Description");
        public static void LootLocation_Shop_Title(Localize label) => label.Show("UI/LootLocation_Shop_Title");
        public static void LootLocation_Offer_Title(Localize label) => label.Show("UI/LootLocation_Offer_Title");
        public static void LootLocation_HeroReleaseEvent_Title(Localize label) => label.Show("UI/LootLocation_HeroReleaseEvent_Title");
        /// <summary>
        /// Shares its key with the title method above, so the crate and the event itself are headed
        /// by the same words.
        /// </summary>
        public static void LootLocation_HeroReleaseEvent_Crate_Title(Localize label) => label.Show("UI/LootLocation_HeroReleaseEvent_Title");
        public static void LootLocation_SummoningPortal_Title(Localize label) => label.Show("UI/LootLocation_SummoningPortal_Title");
        public static void LootLocation_SummoningPortalProgressRewards_Title(Localize label) => label.Show("UI/LootLocation_SummoningPortalProgressRewards_Title");
        public static void LootLocation_WavesGameMode_Title(Localize label) => label.Show("UI/LootLocation_WavesGameMode_Title");
        /// <summary>
        /// The key shortens the mode to WavesGame, unlike WavesGameMode in the title above. The
        /// loot descriptions for shards and other rewards of Honor Your Heroes use the same short
        /// form.
        /// </summary>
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
        /// <summary>
        /// A key without a label method, like PlayerProfileLoadingError above. Callers get the term
        /// and not a translated text.
        /// </summary>
        public const string ShopScreen_Purchase_Purchasing_Term = "UI/ShopScreen_Purchase_Purchasing";
        public static void ShopScreen_ConfirmationPopup_MerchantProductNotAvailableAnymore(Localize label) => label.Show("UI/ShopScreen_ConfirmationPopup_MerchantProductNotAvailableAnymore");
        public static void ShopScreen_Categories_Title_Merchant(Localize label) => label.Show("UI/ShopScreen_Categories_Title_Merchant");
        public static void ShopScreen_Categories_Title_Chests(Localize label) => label.Show("UI/ShopScreen_Categories_Title_Chests");
        public static void ShopScreen_RealMoneyPurchasesDisabled_Description(Localize label) => label.Show("UI/ShopScreen_RealMoneyPurchasesDisabled_Description");
        public static void DroptableRewardPopup_Title_UltimateBattlePass(Localize label) => label.Show("UI/DroptableRewardPopup_Title_UltimateBattlePass");
        /// <summary>
        /// Borrows the heading for chances from the loot tooltip of the battle preview. A change to
        /// that translation also changes the labels written here.
        /// </summary>
        public static void PossibleReward(Localize label) => label.Show("UI/BattlePreviewPopup_LootTooltip_Title_Chance");
        public static void ElderShop_SellShardsPopup_NoShards(Localize label) => label.Show("UI/ElderShopSellPopup_NoShards");
        public static void Button_OK(Localize label) => label.Show("UI/Button_OK");
        /// <summary>
        /// The key belongs to the popup for quitting the game, so its wording may be more specific
        /// than the general name of this method suggests.
        /// </summary>
        public static void Button_Quit(Localize label) => label.Show("UI/QuitGamePopup_QuitButton");
        public static void Button_Cancel(Localize label) => label.Show("UI/Button_Cancel");
        public static void Button_Confirm(Localize label) => label.Show("UI/Button_Confirm");
        public static void Button_FindMore(Localize label) => label.Show("UI/Button_FindMore");
        /// <summary>
        /// The general names of this method and the next hide that both keys were written for the
        /// popup that connects the web shop. A change made for that popup reaches the other users
        /// of these buttons too.
        /// </summary>
        public static void Button_Connect(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopConnect_Button_Connect");
        public static void Button_LogIn(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopConnect_Button_LogIn");
        public static void MultiDevice_ExistingAccountWarning_Content(Localize label) => label.Show("UI/MultiDevice_ExistingAccountWarning_Content");
        public static void MultiDevice_TransferCodeExistingAccountWarning_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeExistingAccountWarning_Content");
        public static void MultiDevice_VellIdExistingAccountWarning_Content(Localize label) => label.Show("UI/MultiDevice_VellIdExistingAccountWarning_Content");
        /// <summary>
        /// Three titles share this key: the warning about an existing account here, and the failed
        /// and connecting popups for Google Play below. What has happened is told by the content
        /// text alone.
        /// </summary>
        public static void MultiDevice_ExistingAccountWarning_Title(Localize label) => label.Show("UI/MultiDevice_GooglePlayPopup_Title");
        public static void MultiDevice_GooglePlayFailed_Content(Localize label) => label.Show("UI/MultiDevice_GooglePlayFailed_Content");
        public static void MultiDevice_GooglePlayFailed_Title(Localize label) => label.Show("UI/MultiDevice_GooglePlayPopup_Title");
        public static void MultiDevice_GooglePlayConnecting_Title(Localize label) => label.Show("UI/MultiDevice_GooglePlayPopup_Title");
        public static void MultiDevice_GooglePlayConnecting_Content(Localize label) => label.Show("UI/MultiDevice_GooglePlayConnecting_Content");
        /// <summary>
        /// The popups for Game Center take the heading of its section as their title. The warning
        /// about an existing account and the failure popup use the same key, so rewording one
        /// rewords the section as well.
        /// </summary>
        public static void MultiDevice_GameCenterConnecting_Title(Localize label) => label.Show("UI/MultiDevice_GameCenterSection_Title");
        public static void MultiDevice_GameCenterConnecting_Content(Localize label) => label.Show("UI/MultiDevice_GameCenterConnecting_Content");
        /// <summary>
        /// The same key also heads the warning, the connected popup and the failure popup for
        /// transfer codes. Give a popup its own key before you change the title of just one.
        /// </summary>
        public static void MultiDevice_TransferCodeConnecting_Title(Localize label) => label.Show("UI/MultiDevice_TransferCodeSection_Title");
        public static void MultiDevice_TransferCodeConnecting_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeConnecting_Content");
        public static void MultiDeviceGameCenter_ExistingAccountWarning_Title(Localize label) => label.Show("UI/MultiDevice_GameCenterSection_Title");
        public static void MultiDevice_TransferCodeExistingAccountWarning_Title(Localize label) => label.Show("UI/MultiDevice_TransferCodeSection_Title");
        /// <summary>
        /// The title is just the name of the account platform, and the other popups for this
        /// platform reuse it. The state, such as connecting, failed or connected, has to come from
        /// the content method that is called along with it.
        /// </summary>
        public static void MultiDevice_VellIdExistingAccountWarning_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_TransferCodeConnected_Title(Localize label) => label.Show("UI/MultiDevice_TransferCodeSection_Title");
        public static void MultiDevice_ConnectedToVellId_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_ConnectedToVellId_Content(Localize label) => label.Show("UI/MultiDevice_ConnectedToVellId_Content");
        public static void MultiDevice_LoggedInToVellId_Content(Localize label) => label.Show("UI/MultiDevice_LoggedInToVellId_Content");
        public static void MultiDevice_VlelIdWebShop_LoggedIn_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VlelIdWebShop_LoggedIn_Content(Localize label) => label.Show("UI/MultiDevice_VlelIdWebShop_LoggedIn_Content");
        public static void MultiDevice_GameCenterFailed_Title(Localize label) => label.Show("UI/MultiDevice_GameCenterSection_Title");
        public static void MultiDevice_GameCenterFailed_Content(Localize label) => label.Show("UI/MultiDevice_GameCenterFailed_Content");
        public static void MultiDevice_TransferCodeFailed_Title(Localize label) => label.Show("UI/MultiDevice_TransferCodeSection_Title");
        public static void MultiDevice_TransferCodeFailed_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeFailed_Content");
        public static void MultiDevice_VellIdFailed_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        /// <summary>
        /// Connecting and logging in fail with different texts under one shared title. Pick this
        /// method or the next by the operation that was running.
        /// </summary>
        public static void MultiDevice_VellIdFailedConnect_Content(Localize label) => label.Show("UI/MultiDevice_VellIdFailed_Content");
        public static void MultiDevice_VellIdFailedLogIn_Content(Localize label) => label.Show("UI/MultiDevice_VellIdFailedLogin_Content");
        public static void MultiDevice_VellIdWebShopConnectFailed_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdWebShopConnectFailed_Content(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopConnectFailed_Content");
        /// <summary>
        /// Has no title method of its own among those for Game Center; the available titles for
        /// that service share the section heading.
        /// </summary>
        public static void MultiDevice_GameCenterOnAccountSwitchDone_Content(Localize label) => label.Show("UI/MultiDevice_GameCenterOnAccountSwitchDone_Content");
        public static void MultiDevice_TransferCodeOnAccountSwitchDone_Content(Localize label) => label.Show("UI/MultiDevice_TransferCodeOnAccountSwitchDone_Content");
        public static void MultiDevice_VellIdOnAccountSwitchDone_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdOnAccountSwitchDone_Content(Localize label) => label.Show("UI/MultiDevice_VellIdOnAccountSwitchDone_Content");
        public static void MultiDevice_VellIdConnecting_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdConnecting_Content(Localize label) => label.Show("UI/MultiDevice_VellIdConnecting_Content");
        public static void MultiDevice_VlelIdWebShop_VerifySession_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VlelIdWebShop_VerifySession_Content(Localize label) => label.Show("UI/MultiDevice_VlelIdWebShop_VerifySession_Content");
        public static void MultiDevice_VellIdWebShopSignIn_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdWebShopSignIn_Content(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopSignIn_Content");
        public static void MultiDevice_VellIdLogIn_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdLogIn_Content(Localize label) => label.Show("UI/MultiDevice_VellIdLogIn_Content");
        public static void MultiDevice_VellIdDisconnect_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdDisconnect_Content(Localize label) => label.Show("UI/MultiDevice_VellIdDisconnect_Content");
        public static void MultiDevice_VellIdFailedDisconnect_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdDisconnectFailed_Content(Localize label) => label.Show("UI/MultiDevice_VellIdDisconnectFailed_Content");
        /// <summary>
        /// The four club popups, for connecting, logging in, a failed login and opening, are headed
        /// by the title of the loyalty program. Their content keys are filed under LoyaltyProgram
        /// too, not under MultiDevice.
        /// </summary>
        public static void MultiDevice_VellIdGorvanitesClubConnect_Title(Localize label) => label.Show("UI/LoyaltyProgram_Title");
        /// <summary>
        /// The prompt for linking an account. The key for logging in, two methods below, is nearly
        /// the same and lacks only the word "connect", so the two are easily confused.
        /// </summary>
        public static void MultiDevice_VellIdGorvanitesClubConnect_Content(Localize label) => label.Show("UI/LoyaltyProgram_connect_update_prompt_description_club");
        public static void MultiDevice_VlelIdGorvanitesClubLogin_Title(Localize label) => label.Show("UI/LoyaltyProgram_Title");
        public static void MultiDevice_VlelIdGorvanitesClubLogin_Content(Localize label) => label.Show("UI/LoyaltyProgram_update_prompt_description_club");
        public static void MultiDevice_VellIdGorvanitesClubLoginFailed_Title(Localize label) => label.Show("UI/LoyaltyProgram_Title");
        public static void MultiDevice_VellIdGorvanitesClubLoginFailed_Content(Localize label) => label.Show("UI/LoyaltyProgram_login_failed_content");
        public static void MultiDevice_VellIdGorvanitesClubOpen_Title(Localize label) => label.Show("UI/LoyaltyProgram_Title");
        public static void MultiDevice_VellIdGorvanitesClubOpen_Content(Localize label) => label.Show("UI/LoyaltyProgram_open_content");
        public static void MultiDevice_VellIdConnectedState(Localize label) => label.Show("UI/MultiDevice_VellIdConnectedState");
        public static void MultiDevice_VellIdWebShopConnect_Title(Localize label) => label.Show("UI/VellId_Platform_Name");
        public static void MultiDevice_VellIdWebShopConnect_Content(Localize label) => label.Show("UI/MultiDevice_VellIdWebShopConnect_Content");
        /// <summary>
        /// The name is general, but the key is that of the button for Google Play. Button_Connect
        /// above has another key.
        /// </summary>
        public static void MultiDevice_Button_Connect(Localize label) => label.Show("UI/MultiDevice_ConnectToGooglePlayButton_Title");
        public static void GorvanelStore_LoginToPurchase_Title(Localize label) => label.Show("UI/GorvanelStore_LoginToPurchase_Title");
        /// <summary>
        /// Connecting and logging in have different contents here as well, while there is a title
        /// for logging in only.
        /// </summary>
        public static void GorvanelStore_ConnectToPurchase_Content(Localize label) => label.Show("UI/GorvanelStore_ConnectToPurchase_Content");
        public static void GorvanelStore_LoginToPurchase_Content(Localize label) => label.Show("UI/GorvanelStore_LoginToPurchase_Content");
        /// <summary>
        /// Borrows the content of the login popup, so opening the store and logging in are
        /// described by the same words.
        /// </summary>
        public static void GorvanelStore_Opening_Content(Localize label) => label.Show("UI/MultiDevice_VellIdLogIn_Content");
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
        public static void Waves_DeploymentHud_NotEnoughPower(Localize label) => label.Show("UI/Waves_DeploymentHud_NotEnoughPower_Flyout");
        public static void Waves_DeploymentHud_WrongGrandAlliance(Localize label) => label.Show("UI/Waves_DeploymentHud_WrongGrandAlliance_Flyout");
        public static void TreasureBeach_DeploymentHud_WrongGrandAlliance(Localize label) => label.Show("UI/TreasureBeach_DeploymentHud_WrongGrandAlliance_Flyout");
        /// <summary>
        /// Unlike the alliance texts for waves and Treasure Beach above, this key doesn't end in
        /// _Flyout.
        /// </summary>
        public static void LinearHeroEvent_DeploymentHud_WrongFaction(Localize label) => label.Show("UI/LinearHeroEvent_DeploymentHud_WrongFaction");
        public static void SyncPvp_EndOfEventRewardsPopup_title(Localize label) => label.Show("UI/SyncPvp_EndOfEventRewardsPopup_title");
        public static void SyncPvp_EndOfEventRewardsPopup_text(Localize label) => label.Show("UI/SyncPvp_EndOfEventRewardsPopup_text");
        public static void SyncPvp_Leaderboard_RewardChestButton(Localize label) => label.Show("UI/SyncPvp_Leaderboard_RewardChestButton");
        public static void TreasureBeach_LootTooltip_Title(Localize label) => label.Show("UI/TreasureBeach_LootTooltip_Title");
        public static void ApplyUnitUpgradePopup_CanAlsoBeUsedBy(Localize label) => label.Show("UI/ApplyUnitUpgradePopup_CanAlsoBeUsedBy");
        public static void ItemEquipmentPopup_BetterItemFor(Localize label) => label.Show("UI/ItemEquipmentPopup_BetterItemFor");
        public static void HonorYourHeroes_SelectUnitInfo(Localize label) => label.Show("UI/HonorYourHeroes_SelectUnitInfo");
        public static void HeroDetailScreen_MachinesOfWar_NotEnoughResources_Flyout(Localize label) => label.Show("UI/MoW_HeroDetailScreen_NotEnoughResources_Flyout");
        /// <summary>
        /// This key and the one for the ability popup further up both end in Disclaimer, but they
        /// are separate entries, so a new wording has to be made in both.
        /// </summary>
        public static void CraftableUpgradesPopup_NeededForAbilityUpgradeDisclaimer(Localize label) => label.Show("UI/MoW_CraftingPopup_Disclaimer");

        /// <param name="number">The battle's number, from 1.</param>
        /// <returns>The term, which may not exist, as not all battles have a name.</returns>
        public static string BattleNameTerm(string campaignId, int number) => $"Battles/{campaignId}_{number}_name";

        /// <summary>The term for a hint about a battle, which helps to choose heroes. It may not exist.</summary>
        public static string BattleIdeaTerm(string campaignId, int number) => $"Battles/{campaignId}_{number}_idea";

        /// <summary>
        /// The type comes before the id in the key, while the names of battles above contain only
        /// the id. Both parts go in exactly as they are, so an id with different casing gives a
        /// different key.
        /// </summary>
        public static string CampaignTitleTerm(string campaignId, CampaignType campaignType) => $"Campaigns/{campaignType}_{campaignId}_name";
        public static string CampaignDescriptionTerm(string campaignId, CampaignType campaignType) => $"Campaigns/{campaignType}_{campaignId}_description";
        /// <summary>
        /// Differs from the title above only by its ending, _locked_name instead of _name. A
        /// campaign that can be locked needs this additional entry in the localization data.
        /// </summary>
        public static string LockedCampaignTitleTerm(string campaignId, CampaignType campaignType) => $"Campaigns/{campaignType}_{campaignId}_locked_name";

        /// <summary>
        /// Takes a value that is a percentage already: 12.5 gives 12.50 and not 1,250. Zero and
        /// below give an empty string, so callers get no number for them. Very small chances still
        /// count as positive: 0.001 is rounded to two decimals and gives 0.00. The separators come
        /// from Numbers.Format, so they don't depend on the culture of the device.
        /// </summary>
        public static string FormatProbability(double percent) => percent <= 0 ? "" : percent.ToString("N2", Numbers.Format);

        public static string RarityNameTerm(Rarity rarity) => $"Upgrades/RarityName_{rarity}";
        /// <summary>
        /// The raw name has its own entry next to RarityName_ above. Take this one or the other by
        /// the key that the surrounding text expects, since they are translated separately.
        /// </summary>
        public static string RarityRawNameTerm(Rarity rarity) => $"Upgrades/RarityName_Raw_{rarity}";
        /// <summary>
        /// For callers that hold the rarity as text. It gives the same key as the overload for the
        /// enum only if the text is spelled exactly like the enum member, as both simply insert it.
        /// </summary>
        public static string RarityNameTerm(string rarity) => $"Upgrades/RarityName_{rarity}";
        /// <summary>
        /// Coloured names are filed under UnitDetails, the plain ones above under Upgrades. Adding
        /// a rarity therefore takes entries in both categories.
        /// </summary>
        public static string ColouredRarityNameTerm(Rarity rarity) => $"UnitDetails/ColouredRarityName_{rarity}";
        public static string ColouredRarityNameTerm(string rarity) => $"UnitDetails/ColouredRarityName_{rarity}";
        /// <summary>
        /// The base for several texts about slots: the title of the equipment panel nests this key,
        /// Inventory_Item_Slot shows it and ItemSlotName translates it. Change the pattern here and
        /// all of them follow.
        /// </summary>
        public static string ItemSlotNameTerm(ItemType itemSlotId) => $"UI/ItemSlot_{itemSlotId}";
        /// <summary>
        /// The bonus goes in as a bare number. A plus or percent sign has to be part of the
        /// translation.
        /// </summary>
        public static void DamageInfoHud_Detailed_ElevationBonus_Tooltip_Description(Localize title, int bonus) =>
            title.Show("UI/DamageInfoHud_Detailed_ElevationBonus_Tooltip_Description", ("BONUS", bonus));
        /// <summary>
        /// The placeholder is in lower case here. Parameter names are not uniform in this class, so
        /// copy them from the translation exactly as they stand.
        /// </summary>
        public static void HeroLineupPortrait_Amount(Localize title, int amount) => title.Show("UI/HeroLineupPortrait_Amount", ("amount", amount));
        /// <summary>
        /// Any speed other than Fastest and Faster gets the normal text. A speed added to the enum
        /// would thus be shown as normal until it has an arm of its own here.
        /// </summary>
        public static void PauseMenu_BattleSpeed(Localize button, BattleSpeed speed) =>
            button.Show(speed switch { BattleSpeed.Fastest => "UI/PauseMenu_BattleSpeed_Fastest", BattleSpeed.Faster => "UI/PauseMenu_BattleSpeed_Faster", _ => "UI/PauseMenu_BattleSpeed_Normal" });
        public static void BattleEndScreen_UnitXpGained(Localize label, int xpGainedFromBattle) =>
            label.Show("UI/BattleEndScreen_UnitXpGained", ("XP_GAINED", xpGainedFromBattle));
        /// <summary>
        /// Both keys take the same parameter, so the flag decides nothing but the sentence. The
        /// overload without a label has no variant for machines of war.
        /// </summary>
        public static void Battle_UnitDeployment_MinUnitAmountNotReached(Localize label, int amountNeeded, bool forMachinesOfWar) =>
            label.Show(forMachinesOfWar ? "UI/StartBattleButton_MoW_MinUnitsNotReached" : "UI/StartBattleButton_MinUnitsNotReached", ("NEEDED", amountNeeded));
        /// <summary>
        /// CURRENT is the number already placed and NEEDED the number that could be placed: with 3
        /// units on 5 fields the text gets 3 and 5.
        /// </summary>
        public static void Battle_UnitDeployment_MaxUnitAmountNotReached(Localize label, int amountPlaced, int amountPossible, bool forMachinesOfWar) =>
            label.Show(forMachinesOfWar ? "UI/StartBattleButton_MoW_MaxUnitsNotReached" : "UI/StartBattleButton_MaxUnitsNotReached", ("CURRENT", amountPlaced), ("NEEDED", amountPossible));
        /// <summary>
        /// For callers that need a string. Exactly 1 gives the singular text and all other amounts,
        /// 0 included, the plural one. This is simpler than the plural types used for campaign
        /// tokens, so languages with more forms have just these two here.
        /// </summary>
        public static string Battle_UnitDeployment_MinUnitAmountNotReached(int amountNeeded) => Replace(
            amountNeeded == 1 ? ScriptLocalization.UI.Battle_UnitDeployment_StartBattleButton_MinUnitsNotReached_Singular
                : ScriptLocalization.UI.Battle_UnitDeployment_StartBattleButton_MinUnitsNotReached, amountNeeded)!;
        /// <summary>
        /// The amounts are passed by position, without names. Their order, first placed and then
        /// possible, has to match the order in the translation.
        /// </summary>
        public static string Battle_UnitDeployment_MaxUnitAmountNotReached(int amountPlaced, int amountPossible) =>
            HudTexts.Format("UI/Battle_UnitDeployment_StartBattleButton_MaxUnitsNotReached", amountPlaced, amountPossible);
        /// <summary>
        /// The number of stars is the same for all required units; the units themselves are written
        /// by BattleUnitDeploymentHud_CampaignRequiredUnits into another label.
        /// </summary>
        public static void BattleUnitDeploymentHud_CampaignRequiredUnitsTooltipDescription(Localize label, int requiredStars) =>
            label.Show("UI/Campaign_Deployment_Header_RequiredUnits_Tooltip", ("STARS", requiredStars));
        /// <summary>
        /// The key comes from the tooltip about character restrictions, not from the battle preview
        /// that the method is named after.
        /// </summary>
        public static void BattlePreviewPopup_Spawnpoints(Localize label, int spawnpointAmount) =>
            label.Show("UI/CharacterRestrictions_Tooltip_Spawnpoints", ("AMOUNT", spawnpointAmount));
        /// <summary>
        /// THEME is itself a key, the campaign's title. BATTLE_INDEX goes in unchanged, without the
        /// + 1 that other methods add, so the caller has to pass the number that the player is to
        /// see.
        /// </summary>
        public static void BattlePreviewPopup_Title(Localize label, string campaignId, CampaignType campaignType, int battleIndex) =>
            label.Show("UI/BattlePreviewPopup_Title", ("THEME", CampaignTitleTerm(campaignId, campaignType)), ("BATTLE_INDEX", battleIndex));
        /// <summary>
        /// The index is part of the key, so each difficulty needs an entry of its own in the
        /// localization data and a new one needs no change here.
        /// </summary>
        public static void BattlePreviewPopup_DifficultyDescription(Localize label, int difficultyIndex) =>
            label.Show($"UI/BattlePreviewPopup_Difficulty_{difficultyIndex}");
        /// <summary>
        /// Returns finished text and has no label to keep up to date. The turns are passed by
        /// position.
        /// </summary>
        public static string BattlePreviewPopup_LightningVictory(int turnsNeededForLightningVictory) =>
            HudTexts.Format("UI/BattlePreviewPopup_LightningVictory", turnsNeededForLightningVictory);
        /// <summary>
        /// The count goes out under the name ROUNDS here, and as AMOUNT in the tooltip of the
        /// battle HUD below. The two translations can't be exchanged without renaming the
        /// placeholder.
        /// </summary>
        public static void BattlePreviewPopup_LightningVictory_TooltipDescription(Localize label, int turnsLeft) =>
            label.Show("UI/BattlePreviewPopup_LightningVictory_TooltipDescription", ("ROUNDS", turnsLeft));
        public static void BattleHUD_Tooltip_LightningVictory_TurnsLeft(Localize label, int turnsLeft) =>
            label.Show("UI/BattleHUD_Tooltip_LightningVictory_TurnsLeft", ("AMOUNT", turnsLeft));
        /// <summary>
        /// The type is inserted directly before CampaignUnlocked, so this text exists per type and
        /// not per campaign. A new campaign type needs its own entry.
        /// </summary>
        public static void Campaign_Unlock_Popup_Info(Localize label, CampaignType campaignType) => label.Show($"UI/{campaignType}CampaignUnlocked_Info");
        public static void GameMode_Screen_PowerLevel_Unlock(Localize label, Level powerLevelNeeded) =>
            label.Show("UI/GameMode_Screen_PowerLevel_Unlock", ("POWER_LEVEL_REQUIRED", powerLevelNeeded));
        /// <summary>
        /// The campaign's name goes in as a key and not as translated text, so that it follows the
        /// language like the sentence around it.
        /// </summary>
        public static void CampaignScreen_ComingSoon_Description(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show("UI/CampaignScreen_ComingSoon_Description", ("CAMPAIGN_NAME", CampaignTitleTerm(campaignId, campaignType)));
        /// <summary>
        /// CURRENT may be larger than REQUIRED, as nothing is limited here. A caller that wants to
        /// stop at the goal has to do so before.
        /// </summary>
        public static void CampaignScreen_StarChests_TierInfo(Localize label, int currentVictories, int requiredVictories) =>
            label.Show("UI/CampaignScreen_StarChests_TierInfo", ("CURRENT", currentVictories), ("REQUIRED", requiredVictories));
        /// <summary>
        /// This method and the next two show the keys that the Term methods above build. To place a
        /// campaign's name inside another text, pass the key from the Term method as a parameter
        /// instead.
        /// </summary>
        public static void CampaignTitle(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show(CampaignTitleTerm(campaignId, campaignType));
        public static void CampaignDescription(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show(CampaignDescriptionTerm(campaignId, campaignType));
        public static void LockedCampaignTitle(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show(LockedCampaignTitleTerm(campaignId, campaignType));
        public static void RaidRewardsScreen_RaidNumberText(Localize label, int raidNumber) =>
            label.Show("UI/RaidRewardsScreen_RaidNumberText", ("RAID_NUM", raidNumber));
        /// <summary>
        /// Both counts go in as they are, for example 12 and 45. The words or signs between them
        /// belong to the translation.
        /// </summary>
        public static void CampaignStarAmount(Localize label, int currentStars, int maxStars) =>
            label.Show("UI/Campaign_StarAmount", ("CURRENT_STARS", currentStars), ("MAX_STARS", maxStars));

        /// <summary>Writes the text beside the number of tokens.</summary>
        public static void CampaignBattleToken_AmountLeft(Localize label, int battleTokenAmount) =>
            label.Show($"UI/CampaignBattleToken_AmountLeft_{NameOf(GetSupportedPluralType(battleTokenAmount))}");

        /// <summary>
        /// The time comes ready for display. This only places it in the sentence and starts no
        /// countdown, so the caller repeats the call to keep it current.
        /// </summary>
        public static void CampaignBattleToken_Timer(Localize label, string formattedTime) =>
            label.Show("UI/CampaignBattleToken_TimerReset", ("TIME", formattedTime));
        /// <summary>
        /// CATEGORY is built here from the item type, as a key. The texts for equipping items
        /// further down take a string that the caller has prepared.
        /// </summary>
        public static void ItemEquipmentPopup_EquipmentPanel_Title(Localize title, ItemType itemType) =>
            title.Show("UI/ItemEquipmentPopup_EquipmentPanel_Title", ("CATEGORY", ItemSlotNameTerm(itemType)));
        public static void ItemEquipmentPopup_Ascension_LevelReached(Localize title, int currentLevel, int maxLevel) =>
            title.Show("UI/ItemEquipmentPopup_Ascension_LevelReached", ("CURRENT_LEVEL", currentLevel), ("MAX_LEVEL", maxLevel));
        /// <summary>
        /// LEVELS is the number of levels gained or to gain, as given by the caller; the texts with
        /// XP amounts below are separate methods.
        /// </summary>
        public static void HeroDetailsScreen_UnitXpProgressBarLevelUp(Localize label, int levels) =>
            label.Show("UI/HeroDetailsScreen_UnitXpProgressBarLevelUp", ("LEVELS", levels));
        /// <summary>
        /// Two plain numbers without separators, since they are passed as integers. ProgressBar
        /// further down can write large numbers with separators if that is needed.
        /// </summary>
        public static void HeroDetailsScreen_UnitXpProgressBar(Localize label, int currentXp, int maxXp) =>
            label.Show("UI/HeroDetailsScreen_UnitXpProgressBar", ("CURRENT_XP", currentXp), ("MAX_XP", maxXp));
        public static void HeroDetailsScreen_XpGainedFromBook(Localize label, int xpGained) =>
            label.Show("UI/HeroDetailsScreen_XpGainedFromBook", ("XP_GAINED", xpGained));
        /// <summary>
        /// Descriptions differ by type of damage, while ArmorNameTerm below returns one name for
        /// all types. A new damage type therefore needs a description but no new name.
        /// </summary>
        public static string ArmorDescriptionTerm(DamageType armorName) => $"UI/Unit_Stat_Description_Armor_{armorName}";
        /// <summary>
        /// Takes a string, so that the gain can be formatted in any way. The overload for an
        /// integer further down converts the number and ends here.
        /// </summary>
        public static string ItemUpgradePopup_Burning_ResourceGain(string resourceGain) =>
            HudTexts.Format("UI/ItemUpgradePopup_Burning_ResourceGain", resourceGain);
        public static void ItemUpgradePopup_Burning_Bar_Needed(Localize label, int dustNeeded) =>
            label.Show("UI/ItemUpgradePopup_Burning_Bar_Needed", ("DUST_NEEDED", dustNeeded));
        /// <summary>
        /// The key is part of the confirmation message for burning an item, although the method
        /// names only the amount.
        /// </summary>
        public static void ItemUpgradePopup_Burning_Salvage_Amount(Localize label, int dust) =>
            label.Show("UI/ItemUpgradePopup_Burning_ConfirmationMessage_Salvage_Amount", ("AMOUNT", dust));
        /// <summary>
        /// Calls the method of Items and not the RarityNameTerm of this class, because it holds an
        /// ItemRarity. The tooltip below does the same, so both name the rarity alike.
        /// </summary>
        public static void ItemUpgradePopup_Upgrade_RandomItem(Localize label, ItemRarity rarity) =>
            label.Show("UI/ItemUpgradePopup_Upgrade_RandomItem", ("RARITY", Items.RarityNameTerm(rarity)));
        public static void ItemUpgradePopup_Upgrade_RandomItem_Tooltip(Localize label, ItemRarity rarity) =>
            label.Show("UI/ItemUpgradePopup_Upgrade_RandomItem_Tooltip", ("RARITY", Items.RarityNameTerm(rarity)));
        /// <summary>
        /// The coloured name is nested as a key, so its colour comes from the translation of the
        /// rarity and not from this sentence.
        /// </summary>
        public static void UpgradeAbilityPopup_UnlockText(Localize label, UnitRarity rarityNeeded) =>
            label.Show("UI/UpgradeAbilityPopup_Unlock", ("REQUIRED_RARITY", Units.ColouredRarityNameTerm(rarityNeeded)));
        public static void UpgradeAbilityPopup_XpLevelRequirementMissing(Localize label, Level xpLevel) =>
            label.Show("UI/XpLevelRequirementMissing", ("LEVEL", xpLevel));
        public static void ApplyUnitUpgradePopup_UpgradeAmount(Localize label, int upgradeAmount) =>
            label.Show("UI/ApplyUnitUpgradePopup_UpgradeAmount", ("AMOUNT", upgradeAmount));
        /// <summary>
        /// The missing level has one key here and another in the ability popup above, though both
        /// take just LEVEL. A new wording has to be made in both.
        /// </summary>
        public static void ApplyUnitUpgradePopup_MissingXp(Localize label, Level xpLevel) =>
            label.Show("UI/ApplyUnitUpgradePopup_XpLevelRequirementMissing", ("LEVEL", xpLevel));
        /// <summary>
        /// The rank is turned into the key of its name, so the player sees a name and not the
        /// number.
        /// </summary>
        public static void ApplyUnitUpgradePopup_Title(Localize label, int unitRank) =>
            label.Show("UI/ApplyUnitUpgradePopup_Title", ("RANK", Units.RankNameTerm(unitRank)));
        /// <summary>
        /// Nothing is limited or compared: 7 owned of 5 needed is passed as 7 and 5.
        /// Ingredient_Amount further down is the one that picks another text when too few are
        /// owned.
        /// </summary>
        public static void ApplyUnitUpgradePopup_UpgradeIngredients(Localize label, int ownedAmount, int neededAmount) =>
            label.Show("UI/ApplyUnitUpgradePopup_UpgradeIngredients", ("OWNED_AMOUNT", ownedAmount), ("NEEDED_AMOUNT", neededAmount));
        /// <summary>
        /// The level is that of the player's power, at which guilds open. The text for a unit's
        /// level that is too low is two methods further down.
        /// </summary>
        public static void ApplyUnitUpgradePopup_AskGuildButton_UnlockGuilds(Localize label, Level unlockPowerLevel) =>
            label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_UnlockGuilds", ("POWER_LEVEL", unlockPowerLevel));
        /// <summary>
        /// The time left is finished text from the caller. While it runs, the caller has to write
        /// it again.
        /// </summary>
        public static void ApplyUnitUpgradePopup_AskGuildButton_Cooldown(Localize label, string timeLeft) =>
            label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_Cooldown", ("TIME_LEFT", timeLeft));
        public static void ApplyUnitUpgradePopup_AskGuildButton_NotReachedXpLevel(Localize label, int requiredXpLevel) =>
            label.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_NotReachedXpLevel", ("XP_LEVEL", requiredXpLevel));
        /// <summary>
        /// The key was made for a kill counter of the legendary event, but it serves here for any
        /// amount out of a maximum. Changing its translation changes all these places. An overload
        /// at the end of the missing resources takes strings, for numbers that are formatted
        /// already.
        /// </summary>
        public static void AmountMaxAmount(Localize label, int amount, int maxAmount) =>
            label.Show("UI/LegendaryEvent_Tooltip_KillsAmount", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        /// <summary>
        /// In this method and the next two the category is passed on as it comes. They differ by
        /// the state of the slot and the stock, which the caller has to judge: nothing available,
        /// something to equip or something to replace.
        /// </summary>
        public static void ItemEquipmentPopup_NoEquippableItems_NoAvailable_Text(Localize label, string categoryType) =>
            label.Show("UI/ItemEquipmentPopup_NoEquippableItems_NoAvailable_Text", ("CATEGORY", categoryType));
        public static void ItemEquipmentPopup_EquippableItems_EquipItem_Text(Localize label, string categoryType) =>
            label.Show("UI/ItemEquipmentPopup_EquippableItems_EquipItem_Text", ("CATEGORY", categoryType));
        public static void ItemEquipmentPopup_EquippableItems_ReplaceItem_Text(Localize label, string categoryType) =>
            label.Show("UI/ItemEquipmentPopup_EquippableItems_ReplaceItem_Text", ("CATEGORY", categoryType));
        /// <summary>
        /// Unlike the three methods above, this returns finished text, so the category is inserted
        /// by position and must be readable as it is.
        /// </summary>
        public static string ItemEquipmentPopup_EmptyState_Text(string categoryType) =>
            HudTexts.Format("UI/ItemEquipmentPopup_EmptyState_Text", categoryType);
        public static void ItemEquipmentPopup_MaxLevel_Label(Localize label, Level maxLevel) =>
            label.Show("UI/ItemEquipmentPopup_MaxLevel_Label", ("LEVEL", maxLevel));
        /// <summary>
        /// The resource is part of the key, with no parameter for its name. The string must be
        /// spelled as in the localization data, and a new resource needs its own description there.
        /// </summary>
        public static void NotEnoughResources_Description(Localize label, string resource) => label.Show($"UI/NotEnoughResources_{resource}_Description");
        /// <summary>
        /// A string for display, with the current amount first. Neither value is limited, so a
        /// current amount above the maximum appears as such.
        /// </summary>
        public static string StaminaTokens_Amount(int current, int max) => HudTexts.Format("UI/StaminaTokens_Amount", current, max);
        public static void EvolveUnitScreen_TrinketSlotUnlockedTooltip(Localize label, string unitId) =>
            label.Show("UI/HeroEvolveScreen_TrinketSlotUnlockedTooltip", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// One button with two wordings: isAscension picks ascending, otherwise it is promoting.
        /// Both keys take the same HERO_NAME, so the parameter stands outside of the choice.
        /// </summary>
        public static void HeroEvolveScreen_AscendHeroButton(Localize label, string unitId, bool isAscension) =>
            label.Show(isAscension ? "UI/HeroDetailsScreen_AscendHeroButton" : "UI/HeroDetailsScreen_PromoteHeroButton", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// WhyNoForge below wraps this call in a callback. The needed level is read from the
        /// unlocker when the callback runs and not when it is made.
        /// </summary>
        public static void ItemEquipmentPopup_ForgeButton_Locked_Flyout(Localize label, Level powerLevel) =>
            label.Show("UI/ItemEquipmentPopup_ForgeButton_Locked_Flyout", ("POWER_LEVEL_REQUIRED", powerLevel));
        /// <summary>
        /// Needed and owned amounts are two texts for two labels here;
        /// ApplyUnitUpgradePopup_UpgradeIngredients puts both into one.
        /// </summary>
        public static void CraftableUpgradesNeededAmount(Localize label, int amount) => label.Show("UI/CraftableUpgrades_Needed_Amount", ("AMOUNT", amount));
        public static void CraftableUpgradesOwnedAmount(Localize label, int amount) => label.Show("UI/CraftableUpgrades_Owned_Amount", ("AMOUNT", amount));

        /// <returns>Why the forge is locked; null when it is not.</returns>
        internal static Action<Localize>? WhyNoForge(IFeatureUnlocker unlocks) =>
            unlocks.HasUnlockedForge() ? null : label => ItemEquipmentPopup_ForgeButton_Locked_Flyout(label, unlocks.PowerLevelNeededToUnlockForge);

        /// <summary>
        /// The caller has already split the XP into the part that can be used and the part that
        /// would be lost. Nothing is calculated here, so the two numbers have to fit together when
        /// they come in.
        /// </summary>
        public static void HeroDetailsScreen_ApplyXpBook_NotAllXpAppliedWarningPopup_Description(Localize label, int usableXp, int wastedXp) =>
            label.Show("UI/HeroDetailsScreen_ApplyXpBook_NotAllXpAppliedWarningPopup_Description", ("USABLE_XP", usableXp), ("WASTED_XP", wastedXp));
        public static void GuildBossScreen_StateTitle_SeasonEnding(Localize title, int season) =>
            title.Show("UI/GuildBossScreen_StateTitle_SeasonEnding", ("SEASON", season));
        /// <summary>
        /// Before a season starts the title names its number and the subtitle below the time until
        /// then. They go to separate labels, so call both.
        /// </summary>
        public static void GuildBossScreen_StateTitle_SeasonDidNotStartYet_State(Localize title, int season) =>
            title.Show("UI/GuildBossScreen_StateTitle_SeasonDidNotStartYet_State", ("SEASON", season));
        public static void GuildBossScreen_StateSubtitle_SeasonDidNotStartYet_State(Localize title, string formattedTime) =>
            title.Show("UI/GuildBossScreen_StateSubtitle_SeasonDidNotStartYet_State", ("TIME", formattedTime));

        /// <summary>
        /// The flag picks the sentence only, and all three parameters are passed in both cases.
        /// bossNr is not raised by 1, so the caller counts from 1: the second of five bosses is 2
        /// and 5. The rarity goes in as the key of its coloured name.
        /// </summary>
        public static void GuildBossRewardPopup_SuccessMessage(Localize title, int bossNr, int bossNrMax, Rarity rarity, bool isParagoth) =>
            title.Show(isParagoth ? "UI/GuildBossRewardPopup_SuccessMessage_Paragoth"
                : "UI/GuildBossRewardPopup_SuccessMessage", ("boss_nr", bossNr), ("boss_nr_max", bossNrMax), ("tier_rarity", ColouredRarityNameTerm(rarity)));

        public static void PlayerProfile_Pvp_Unlock(Localize label, Level powerLevel) =>
            label.Show("UI/PlayerProfilePopup_League_Locked", ("POWER_LEVEL_REQUIRED", powerLevel));
        /// <summary>
        /// Both bounds are passed even when they are equal. The text with a single number is
        /// ForcedRewardAmount, two methods below.
        /// </summary>
        public static void PossibleRewardAmount(Localize label, int minRewardAmount, int maxRewardAmount) =>
            label.Show("UI/PossibleRewardAmount", ("REWARD_MIN_AMOUNT", minRewardAmount), ("REWARD_MAX_AMOUNT", maxRewardAmount));
        /// <summary>
        /// For a chance of 0 or less the parameter is an empty string, because FormatProbability
        /// gives no number then. The sentence around it is still shown.
        /// </summary>
        public static void Probability(Localize label, double probability) => label.Show("UI/Probability", ("PROBABILITY", FormatProbability(probability)));
        public static void ForcedRewardAmount(Localize label, int rewardAmount) => label.Show("UI/ForcedRewardAmount", ("REWARD_AMOUNT", rewardAmount));
        /// <param name="minPositionNeededToGetPromoted">The last place that rises, counted from 0. The text names the first one that does not.</param>
        public static void Pvp_LeagueUpDivider(Localize label, int minPositionNeededToGetPromoted) =>
            label.Show("UI/PvP_Screen_LeagueUpDivider", ("POSITION", minPositionNeededToGetPromoted + 2));
        /// <summary>
        /// The position counts from 0 and is the last one that stays. Adding 1 gives the place as
        /// players see it, and 1 more the first place that falls: for 19, place 20 still stays and
        /// the text names 21. It is the same sum as for the divider above.
        /// </summary>
        public static void Pvp_LeagueDownDivider(Localize label, int minPositionNeededToStay) =>
            label.Show("UI/PvP_Screen_LeagueDownDivider", ("POSITION", minPositionNeededToStay + 2));
        /// <summary>
        /// The league's name is resolved from its id before the call, while the rest of the title
        /// comes from the key.
        /// </summary>
        public static void Pvp_SeasonRewardsPopup_Title(Localize label, string leagueId) =>
            label.Show("UI/PvP_SeasonRewardsPopup_Title", ("LEAGUE_NAME", PvP.GetLeagueName(leagueId)));

        /// <param name="allVictories">The number of victories for the last chest.</param>
        public static void PVP_Screen_TierInfo(Localize label, int currentVictories, int requiredVictories, int allVictories)
        {
            // Compares with the goal of the last chest, not with that of the next one. If the last
            // chest needs 30, then 29 victories still show the counter towards requiredVictories.
            // From 30 on the text for having all chests is shown, which takes no numbers.
            if (currentVictories < allVictories) label.Show("UI/PVP_Screen_TierInfo", ("CURRENT", currentVictories), ("REQUIRED", requiredVictories));
            else label.Show("UI/PVP_Screen_TierInfo_All");
        }

        /// <summary>
        /// BattleEndScreen_Pvp_RatingChange below uses this key and the next one as well and picks
        /// between them by the sign. New parameters have to be added there too.
        /// </summary>
        public static void Pvp_RatingChangeOnVictory(Localize label, int ratingGain) => label.Show("UI/Pvp_RatingChangeOnVictory", ("RATING", ratingGain));
        /// <summary>
        /// The rating is passed with the sign that it comes with. Whether a loss shows a minus
        /// depends on the caller and the translation.
        /// </summary>
        public static void Pvp_RatingChangeOnDefeat(Localize label, int ratingGain) => label.Show("UI/Pvp_RatingChangeOnDefeat", ("RATING", ratingGain));
        /// <summary>
        /// Tiers count from 0 in the data and from 1 on the screen: tier 0 is shown as LEVEL 1.
        /// PowerLevelUpSequenceScreen_NewChestTier passes its tier unchanged, so check which count
        /// you hold before you call either.
        /// </summary>
        public static void ChestScreen_ChestTier(Localize label, int chestTier) => label.Show("UI/Chest_Tier", ("LEVEL", chestTier + 1));
        /// <summary>
        /// The guild boss and guild war seasons further down use this key too, with the season's id
        /// as a string. The wording must suit all three modes.
        /// </summary>
        public static void Pvp_Season(Localize label, int seasonStateSeason) => label.Show("UI/PVP_Screen_SeasonInfo", ("SEASON_NUMBER", seasonStateSeason));
        /// <summary>
        /// The locked buttons for quests, the inventory and achievements have one key each but
        /// share the parameter name POWER_LEVEL_REQUIRED, so their translations can be written
        /// after the same pattern.
        /// </summary>
        public static void QuestButton_LockedDescription(Localize label, Level powerLevel) =>
            label.Show("UI/QuestButton_Locked_Description", ("POWER_LEVEL_REQUIRED", powerLevel));
        public static void InventoryButton_LockedDescription(Localize label, Level powerLevel) =>
            label.Show("UI/InventoryButton_Locked_Description", ("POWER_LEVEL_REQUIRED", powerLevel));
        /// <summary>
        /// A guild's name is free text and not a key, so it goes through PlayerText.Of, as player
        /// names do below. The name may be null here. Note that the placeholder is in mixed case.
        /// </summary>
        public static void Inbox_Sender_GuildRequest(Localize label, string? guildName) => label.Show("Inbox/Sender_GuildRequest", ("GuildName", PlayerText.Of(guildName)));
        /// <summary>
        /// Only Accepted gives the text for approval. All other outcomes, also one that is added to
        /// the enum later, are reported as rejected. The body below makes the same choice, so
        /// change both together or title and body will disagree.
        /// </summary>
        public static void Inbox_Title_GuildRequest(Localize label, string? guildName, JoinOutcome joinOutcome) =>
            label.Show(joinOutcome switch { JoinOutcome.Accepted => "Inbox/Title_GuildRequest_Approved", _ => "Inbox/Title_GuildRequest_Rejected" }, ("GuildName", PlayerText.Of(guildName)));
        public static void Inbox_Body_GuildRequest(Localize label, string? guildName, JoinOutcome joinOutcome) =>
            label.Show(joinOutcome switch { JoinOutcome.Accepted => "Inbox/Body_GuildRequest_Approved", _ => "Inbox/Body_GuildRequest_Rejected" }, ("GuildName", PlayerText.Of(guildName)));
        /// <summary>
        /// The limits are passed by position, the lower one first. They are not checked here but
        /// only quoted, so they have to be the ones that the check of the name has used.
        /// </summary>
        public static string PlayerNameEdit_InvalidNameError(int minChars, int maxChars) =>
            HudTexts.Format("UI/PlayerNameEdit_InvalidNameError", minChars, maxChars);
        /// <summary>
        /// The size is finished text that includes its unit, since only this string is inserted.
        /// </summary>
        public static void DownloadScreen_Confirm_Description(Localize label, string size) =>
            label.Show("UI/DownloadScreen_Confirm_Description", ("SIZE", size));
        /// <summary>
        /// Writes a single number and starts no timer. For a countdown the caller has to call it
        /// again each second.
        /// </summary>
        public static void DownloadScreen_Button_Continue_Timer(Localize label, int secondsLeft) =>
            label.Show("UI/DownloadScreen_Button_Continue_Timer", ("SECONDS", secondsLeft));
        /// <summary>
        /// Turns the name of a task description into a full key. The detailed version below is
        /// filed under another category, and QuestQuickLinks_DetailedQuestTaskDescription falls
        /// back to this one when that has no text.
        /// </summary>
        public static string QuestTaskLocalizationTerm(string taskDescriptionLocalizationKey) => $"Quests/{taskDescriptionLocalizationKey}";
        public static string DetailedQuestTaskLocalizationTerm(string taskDescriptionLocalizationKey) =>
            $"MissionQuickLinks/TaskDetails_{taskDescriptionLocalizationKey}";
        public static void QuestType(Localize label, QuestType questType) => label.Show($"Quests/QuestType_{questType}");
        /// <summary>
        /// Built from the same enum name as the method above, so a quest type needs two entries:
        /// its name and the reason why it is locked.
        /// </summary>
        public static void QuestTypeLockedFlyout(Localize label, QuestType questType) => label.Show($"Quests/QuestType_{questType}_QuestLocked_Flyout");
        /// <summary>
        /// The name of a game mode as quests use it. The delegate for quest parameters translates
        /// this key, and FindGameModeNameTerm repeats the pattern for the elite and mirror
        /// campaigns. Keep the two patterns equal.
        /// </summary>
        public static string QuestGameModeTerm(GameMode gameMode) => $"Quests/Quest_GameMode_{gameMode}";
        /// <summary>
        /// The quest's title goes in as its key. Its own placeholders, such as a target amount, are
        /// not set by this call.
        /// </summary>
        public static void ReplaceQuestPopup_Description1(Localize label, string questTitleLocaKey) =>
            label.Show("UI/ReplaceQuestPopup_Description1", ("QUEST_TITLE", questTitleLocaKey));
        public static void QuestScreen_QuestLevel_Tooltip(Localize label, int xpNeededForLevelUp) =>
            label.Show("UI/QuestScreen_QuestLevel_Tooltip", ("XP_MISSING", xpNeededForLevelUp));
        public static void PowerLevelUpSequenceScreen_NewChestTier(Localize label, int chestTier) =>
            label.Show("UI/PowerLevelUpSequenceScreen_NewChestTier", ("CHEST_TIER", chestTier));
        /// <summary>
        /// The new maximum and the added part are both given by the caller. Nothing is summed up
        /// here, so the two have to be computed from the same level-up.
        /// </summary>
        public static void PowerLevelUpSequenceScreen_StaminaModification(Localize label, int maxStamina, int addtionalStamina) =>
            label.Show("UI/PowerLevelUp_Max_Stamina_Modification", ("MAX_STAMINA", maxStamina), ("STAMINA_ADDITION", addtionalStamina));
        public static void Notification_AdditionalMissionsAmount(Localize label, int amount) =>
            label.Show("UI/Notification_AdditionalMissionsAmount", ("AMOUNT", amount));
        /// <summary>
        /// The discount is a prepared string, so a percent sign must come either from it or from
        /// the translation, not from both.
        /// </summary>
        public static void Offer_campaign_discount_Text(Localize label, string discount) =>
            label.Show("Offers/Offer_campaign_discount_Text", ("PERCENT_OFF", discount));
        /// <summary>
        /// The offer's id ends the key, so each offer that shows an extra value needs its own
        /// entry. The rarity text below works in the same way.
        /// </summary>
        public static void SpecialOffer_ExtraValueText(Localize label, string offerConfigId) =>
            label.Show($"Offers/SpecialOffer_ExtraValueText_{offerConfigId}");
        public static void SpecialOffer_RarityText(Localize label, string offerConfigId) => label.Show($"Offers/SpecialOffer_RarityText_{offerConfigId}");
        /// <summary>
        /// Here the offer's id is a fixed part of the key, so the text is for one offer only. The
        /// methods above insert the id that they are given.
        /// </summary>
        public static void SpecialOffer_DescriptionText_offer_hre_ec_bonus(Localize label, int amount) =>
            label.Show("Offers/SpecialOffer_DescriptionText_offer_hre_ec_bonus", ("BONUS_REWARD_AMOUNT", amount));
        /// <summary>
        /// The key belongs to a general template for offers and doesn't contain an id, so offers
        /// with a limited stock share this sentence.
        /// </summary>
        public static void SpecialOffer_ScarcityText(Localize label, int purchasesLeft) =>
            label.Show("Offers/OfferTemplate_Stockpile_text", ("AMOUNT", purchasesLeft));
        public static void SpecialOffer_TimeLeftText(Localize label, string remainingTimeText) =>
            label.Show("Offers/SpecialOffer_RemainingTimeText", ("TIME_LEFT", remainingTimeText));
        /// <summary>
        /// The index counts from 0, so index 4 is shown as battle 5. The campaign type is part of
        /// the key, which allows a different sentence per type.
        /// </summary>
        public static void LootLocation_Battle_Title(Localize label, int locationIndex, CampaignType campaignType) =>
            label.Show($"UI/LootLocation_{campaignType}_Battle_Title", ("INDEX", locationIndex + 1));
        /// <summary>
        /// One sentence serves all campaign types here, unlike the title above. The type is only
        /// needed to build the key of the campaign's name.
        /// </summary>
        public static void LootLocation_Battle_Description(Localize label, string campaignId, CampaignType campaignType) =>
            label.Show("UI/LootLocation_Battle_Description", ("CAMPAIGN_TITLE", CampaignTitleTerm(campaignId, campaignType)));
        /// <summary>
        /// partNum is passed as it is, without the + 1 of the battle title, so it has to count from
        /// 1 for the player.
        /// </summary>
        public static void LootLocation_Campaign_Crate_Title(Localize label, string campaignId, CampaignType campaignType, int partNum) =>
            label.Show("UI/LootLocation_Campaign_Crate_Title", ("PART_NUM", partNum), ("CAMPAIGN_NAME", CampaignTitleTerm(campaignId, campaignType)));
        public static void LootLocation_HeroReleaseEvent_Description(Localize label, string factionId) =>
            label.Show("UI/LootLocation_HeroReleaseEvent_Description", ("FACTION", Units.FactionNameTerm(factionId)));
        /// <summary>
        /// The number of the event and the total fill the general names AMOUNT and MAX_AMOUNT: the
        /// second of three events gives 2 and 3. eventNum isn't raised by 1.
        /// </summary>
        public static void LootLocation_LegendaryHeroReleaseEvent_Title(Localize label, int eventNum, int eventsTotal) =>
            label.Show("UI/LootLocation_LegendaryHeroReleaseEvent_Title_Alternative", ("AMOUNT", eventNum), ("MAX_AMOUNT", eventsTotal));
        public static void LootLocation_Event_Description(Localize label) => label.Show("UI/LootLocation_Event_Crates_Description");
        /// <summary>
        /// Shards belong to one hero, so this text names the hero. For the other rewards of the
        /// mode the next method names the track instead, by the id of its alliance.
        /// </summary>
        public static void LootLocation_Waves_HonorYourHeroes_Shards_Description(Localize label, string heroId) =>
            label.Show("UI/LootLocation_WavesGameHonorYourHeroes_Shards_Description", ("HERO_NAME", Units.UnitShortNameTerm(heroId)));
        public static void LootLocation_Waves_HonorYourHeroes_Other_Description(Localize label, string grandAlliance) =>
            label.Show("UI/LootLocation_WavesGameHonorYourHeroes_Other_Description", ("TRACK_NAME", WavesTrackTerm(grandAlliance)));
        /// <summary>
        /// Uses the key of the tab on the waves screen, so a track has the same name in loot texts
        /// as on its tab. The ids of the grand alliances serve as track ids.
        /// </summary>
        public static string WavesTrackTerm(string wavesTrackId) => $"UI/WavesScreen_Tab_{wavesTrackId}";
        /// <summary>
        /// Returns the key and not the translated text, though the name doesn't say so. The caller
        /// has to show or translate it.
        /// </summary>
        public static string LootLocation_NotReached_Flyout() => "UI/ApplyUnitUpgradePopup_FindLocation_NotReachedFlyout";
        public static void LootLocation_Waves_NotReached_Flyout(Localize label, Level unlockLevel) =>
            label.Show("UI/LootLocation_WavesGameMode_NotReached", ("POWER_LEVEL", unlockLevel));
        public static void ProductCost(Localize label, int amount) => label.Show("UI/ProductCost", ("AMOUNT", amount));
        /// <summary>
        /// The key was named after a sticker for doubled gems, but the amount is a parameter, so it
        /// isn't tied to a factor of two.
        /// </summary>
        public static void ShopProductWidget_Badge(Localize label, int amount) => label.Show("UI/StoreSpecial_DoubleGems_Sticker", ("AMOUNT", amount));
        public static void ShopProductWidget_StockText(Localize label, int amount, int maxAmount) =>
            label.Show("UI/ShopProductWidget_Stock_Text", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        /// <summary>
        /// The price is a finished string with its currency. No number format is applied here,
        /// unlike ProductCost above, which inserts a plain amount.
        /// </summary>
        public static void ShopProductWidget_RealMoneyCost(Localize label, string displayPrice) =>
            label.Show("UI/ShopProductWidget_RealMoneyCost", ("DISPLAY_PRICE", displayPrice));
        public static void ConfirmPurchasePopup_YouOwnAmount(Localize label, int alreadyOwnedAmount) =>
            label.Show("UI/ConfirmPurchasePopup_YouOwnAmount", ("OWNED_AMOUNT", alreadyOwnedAmount));
        /// <summary>
        /// Ammunition has a maximum, so this text shows both values where the method above shows
        /// one. The owned amount fills MIN_AMOUNT: 12 owned of at most 50 gives 12 and 50.
        /// </summary>
        public static void ConfirmPurchasePopup_YouOwnAmount_MachinesOfWarAmmo(Localize label, int alreadyOwnedAmount, int maxAmount) =>
            label.Show("UI/MoW_Resource_Ammo_ShopConfirmation_Ownership", ("MIN_AMOUNT", alreadyOwnedAmount), ("MAX_AMOUNT", maxAmount));
        public static void ShopScreen_ConfirmationPopup_XpBook_Description(Localize label, int xpGained) =>
            label.Show("UI/ShopScreen_ConfirmationPopup_XpBook_Description", ("XP", xpGained));
        /// <summary>
        /// This text and the next take the same three values. The caller decides between them: this
        /// one is for promoting the unit, the other for unlocking it.
        /// </summary>
        public static void ShopScreen_ConfirmationPopup_ShardsForPromotion_Description(Localize label, int ownedAmount, int neededAmount, string unitId) =>
            label.Show("UI/ShopScreen_ConfirmationPopup_ShardsForPromotion_Description", ("OWNED", ownedAmount), ("REQUIRED", neededAmount), ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void ShopScreen_ConfirmationPopup_ShardsForUnlock_Description(Localize label, int ownedAmount, int neededAmount, string unitId) =>
            label.Show("UI/ShopScreen_ConfirmationPopup_ShardsForUnlock_Description", ("OWNED", ownedAmount), ("REQUIRED", neededAmount), ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void SummoningPortalConfirmationPopup_Token_Amount(Localize label, int amount) =>
            label.Show("UI/SummoningPortalConfirmationPopup_Token_Amount", ("AMOUNT", amount));
        /// <summary>
        /// The portal's id is inserted without any fallback, in this method and the next two. A
        /// portal without these entries gets no shared text, unlike with SummoningPortalTerm below.
        /// </summary>
        public static void ShopScreen_SummoningPortal_Decoration(Localize label, string portalId) => label.Show($"Products/{portalId}_shopDecoration");
        public static void ShopScreen_SummoningPortal_Description(Localize label, string portalId) => label.Show($"Products/{portalId}_description");
        public static void ShopScreen_SummoningPortalConfirmationPopup_Decoration(Localize label, string portalId) =>
            label.Show($"Products/{portalId}_confirmationDecoration");
        public static void SpecialSummoningPortal_Unlocks_In(Localize label, string formattedTime) =>
            label.Show("UI/SpecialSummoningPortal_Unlocks_In", ("TIME", formattedTime));
        /// <summary>
        /// Formats the chance in the same way as Probability above but puts it into the sentence of
        /// the loot tooltip. A chance of 0 leaves the parameter empty.
        /// </summary>
        public static void PossibleRewardWithProbability(Localize label, double lootRewardProbability) =>
            label.Show("UI/LootTooltip_ProbabilityReward", ("PROBABILITY", FormatProbability(lootRewardProbability)));
        /// <summary>
        /// Writes the text as it is, without a key. It is not translated here, so the caller has to
        /// provide it in the player's language.
        /// </summary>
        public static void Offers_FreeText(Localize label, string text) => label.SetRawText(text);
        public static void LinearHeroEvent_AdventureOffer_Subtitle(Localize label, string unitId) =>
            label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Subtitle", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// The amount is computed by the caller from the number of shards to sell; the headline and
        /// the text for having no shards are separate methods.
        /// </summary>
        public static void ElderShop_SellShardsPopup_AmountGained(Localize label, int maxAmountOfShardsToSell) =>
            label.Show("UI/ElderShop_SellShardsPopup_AmountGained", ("AMOUNT", maxAmountOfShardsToSell));
        public static void ElderShop_SellShardsPopup_Headline(Localize label, string unitId) =>
            label.Show("UI/ElderShopSellPopup_Header", ("CHARACTER", Units.UnitShortNameTerm(unitId)));
        public static void DraftRewardScreen_YouOwn(Localize label, int currentlyOwnedAmount) =>
            label.Show("UI/DraftRewardScreen_YouOwn", ("OWNED_AMOUNT", currentlyOwnedAmount));
        /// <summary>
        /// The key is that of a widget for costs, so the maximum goes out as NEEDED. For 12 of at
        /// most 50 the text gets CURRENT 12 and NEEDED 50.
        /// </summary>
        public static void ResourceBar_MachinesOfWarAmmo(Localize label, int currentAmmoAmount, int maxAmount) =>
            label.Show("UI/MoW_Cost_Widget", ("CURRENT", currentAmmoAmount), ("NEEDED", maxAmount));
        /// <summary>
        /// The account name is free text and not a key, so it goes through PlayerText.Of. The two
        /// methods below treat it in the same way, and a new service should do so too.
        /// </summary>
        public static void MultiDevice_ConnectedToGooglePlay_Content(Localize label, string username) =>
            label.Show("UI/MultiDevice_ConnectedToGooglePlay_Content", ("USER_NAME", PlayerText.Of(username)));
        public static void MultiDevice_ConnectedToGameCenter_Content(Localize label, string username) =>
            label.Show("UI/MultiDevice_ConnectedToGameCenter_Content", ("USER_NAME", PlayerText.Of(username)));
        public static void MultiDevice_StatusTextConnected(Localize label, string username) =>
            label.Show("UI/MultiDevice_StatusTextConnected", ("USER_NAME", PlayerText.Of(username)));
        /// <summary>Writes that linking an account keeps the player's progress safe, with the service of the device.</summary>
        public static void LoadingViewConnectHint(Localize label, DevicePlatform runtimePlatform) =>
            label.Show(runtimePlatform == DevicePlatform.Ios ? "UI/LoadingView_GameCenterTip_Text" : "UI/LoadingView_GooglePlayTip_Text");
        public static void Time_OneValue(Localize label, string formattedTime) => label.Show("UI/Time_OneValue", ("TIME", formattedTime));
        /// <summary>
        /// The id is inserted as the season's number, so it has to be readable for players. The key
        /// is shared with the arena, see Pvp_Season, which passes an integer.
        /// </summary>
        public static void GuildBoss_Season(Localize label, string seasonId) => label.Show("UI/PVP_Screen_SeasonInfo", ("SEASON_NUMBER", seasonId));
        public static void GuildWar_Season(Localize label, string seasonId) => label.Show("UI/PVP_Screen_SeasonInfo", ("SEASON_NUMBER", seasonId));
        /// <summary>
        /// The week fills a parameter with the general name AMOUNT and isn't raised by 1, so the
        /// caller counts weeks from 1. The title of the season's rewards does the same.
        /// </summary>
        public static void HeroReleaseScreen_Leaderboard_RewardChestButton(Localize label, int week) =>
            label.Show("UI/HeroReleaseScreen_Leaderboard_RewardChestButton", ("AMOUNT", week));
        public static void HeroReleaseScreen_SeasonRewardsPopup_title(Localize label, int week) =>
            label.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_title", ("AMOUNT", week));
        public static void HeroReleaseEvent_Interstitial_SubTitle(Localize label, string unitId) =>
            label.Show("UI/HeroReleaseEvent_Interstitial_SubTitle", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// The three score methods differ only in the unit that their translations add to the same
        /// amount. Take the one that fits how the event counts.
        /// </summary>
        public static void LinearHeroEvent_EventScore_LV(Localize label, int amount) => label.Show("UI/LinearHeroEvent_EventScore_LV", ("AMOUNT", amount));
        public static void LinearHeroEvent_EventScore(Localize label, int amount) => label.Show("UI/LinearHeroEvent_EventScore", ("AMOUNT", amount));
        public static void LinearHeroEvent_EventScore_Stars(Localize label, int amount) =>
            label.Show("UI/LinearHeroEvent_EventScore_Stars", ("AMOUNT", amount));
        /// <summary>
        /// The number travels as the parameter TEXT of the general key RawText, so that the label
        /// still gets its content through a term. Leaderboard_Position below uses SetRawText for a
        /// similar purpose.
        /// </summary>
        public static void SyncPVP_BPP_PointsToWin(Localize label, int pointsToWin) => label.Show("RawText", ("TEXT", pointsToWin));
        /// <summary>
        /// The seconds are shortened to a compact time first and then passed like the points above.
        /// The scale goes down to seconds, so short turns are not cut off.
        /// </summary>
        public static void SyncPVP_BPP_TurnTime(Localize label, int seconds) => label.Show("RawText", ("TEXT", Time.CompactTime(seconds, TimeStringUtil.TimeScale.Seconds)));
        /// <summary>
        /// Simply calls the method for the turn time, so that the two durations look alike. A
        /// change of the format there changes both.
        /// </summary>
        public static void SyncPVP_BPP_TimeBank(Localize label, int seconds) => SyncPVP_BPP_TurnTime(label, seconds);

        /// <param name="position">The place, counted from 0; negative for none.</param>
        public static void Leaderboard_Position(Localize label, int position)
        {
            // Only negative values mean unranked. 0 is the first place and is written as 1,
            // without a key, because a number needs no translation.
            if (position < 0) label.Show("UI/LiveEventLeaderboard_YourPosition_Unranked");
            else label.SetRawText($"{position + 1}");
        }

        /// <summary>
        /// Rounds up to whole days, so that a started day counts in full: 36 hours are 1.5 days and
        /// give 2, while 48 hours stay 2. The cast comes after the rounding and loses nothing.
        /// </summary>
        public static void Guild_Eligibility_Text(Localize text, TimeSpan guildBossContributionThreshold) =>
            text.Show("UI/Guild_Eligibility_Banner_Label", ("AMOUNT", (int)Math.Ceiling(guildBossContributionThreshold.TotalDays)));

        /// <summary>
        /// Fills two labels in one call. The body quotes the same threshold as the banner above.
        /// </summary>
        public static void Guild_Eligibility_Banner_Tooltip(Localize title, Localize description, TimeSpan guildBossContributionThreshold)
        {
            title.Show("UI/Guild_Eligibility_Banner_Tooltip_Title");
            // Repeats the rounding of Guild_Eligibility_Text. Change both together, or the banner
            // and its tooltip will name different numbers of days.
            description.Show("UI/Guild_Eligibility_Banner_Tooltip_Body", ("AMOUNT", (int)Math.Ceiling(guildBossContributionThreshold.TotalDays)));
        }

        /// <summary>
        /// The encounter's number is used without adding 1, so the entries in the localization data
        /// have to be numbered like the index itself: index 0 looks for a key that ends in _0.
        /// </summary>
        public static string GuildBossScreen_BattleName_Term(string bossType, EncounterIndex encounterIndex) => $"UI/GuildBossScreen_SupportingBattle_{bossType}_Battle_Name_{encounterIndex.GetIntValue()}";

        /// <summary>
        /// Shows the key that the overload above returns. In spite of its name it gives nothing
        /// back, so nest the other overload in texts.
        /// </summary>
        public static void GuildBossScreen_BattleName_Term(Localize label, string bossType, EncounterIndex encounterIndex) => label.Show(GuildBossScreen_BattleName_Term(bossType, encounterIndex));

        /// <summary>For an unknown kind of activity the label is unchanged.</summary>
        public static void GuildBossScreen_ActivityDamage(
            Localize label, string playerName, GuildBossPlayerActivityType damageType, string unitId, string bossType, GuildBossEncounterType encounterType, EncounterIndex encounterIndex)
        {
            // Damage to a boss has one sentence for all bosses. For other encounters the number is
            // part of the key: index 1 gives SupportingBattle_1. The kind of damage is put before
            // this part in the next step.
            var target = encounterType == GuildBossEncounterType.Boss ? "GuildBoss" : $"SupportingBattle_{encounterIndex.GetIntValue()}";
            // The names of the player, the boss and the battle are passed whichever sentence is
            // picked, so the translations are free to use any of them. The player's name is free
            // text, the other two are keys.
            label.Show(
                damageType switch
                {
                    GuildBossPlayerActivityType.BombDamage => $"UI/GuildBossScreen_ActivityDamageBomb_{target}",
                    GuildBossPlayerActivityType.BattleDamage => $"UI/GuildBossScreen_ActivityDamageBattle_{target}",
                    _ => "",
                },
                ("PLAYER_NAME", PlayerText.Of(playerName)), ("BOSS_NAME", Units.UnitShortNameTerm(unitId)), ("BATTLE_NAME", GuildBossScreen_BattleName_Term(bossType, encounterIndex)));
        }

        /// <returns>Null for game modes without a name for players.</returns>
        public static string? GetGameModeNameTerm(GameMode gameMode, string? legendaryEventFactionId)
        {
            // The lookup is a method of its own, so that a missing name is noticed in this one
            // place, whichever mode it is.
            var term = FindGameModeNameTerm(gameMode, legendaryEventFactionId);
            // A mode without a name causes a warning but no exception. The null goes on to the
            // caller, who has to decide what to show instead.
            if (term == null) KalnViewLogger.Log("Game mode name not translated", LogTopic.Localization, LogLevel.Warning, StackDict.New("gameMode", gameMode));
            return term;
        }

        /// <summary>
        /// The faction's id matters for legendary events alone, where it becomes part of the key;
        /// other modes ignore it. The elite and mirror campaigns have no titles of their own and
        /// borrow the names that quests use. Modes that are not listed return null, which
        /// GetGameModeNameTerm logs, so a new mode needs an arm here.
        /// </summary>
        private static string? FindGameModeNameTerm(GameMode gameMode, string? legendaryEventFactionId) => gameMode switch
        {
            GameMode.Campaign => "UI/GameMode_Screen_Campaign_Title", GameMode.PvP => "UI/GameMode_Screen_Pvp_Title", GameMode.Waves => "UI/GameMode_Screen_Waves_Title",
            GameMode.GuildBoss => "UI/GameMode_Screen_GuildBoss_Title", GameMode.TreasureBeach => "UI/GameMode_Screen_TreasureBeach_Title", GameMode.SyncPVP => "UI/SyncPvp_GameModeButton_Title",
            GameMode.LinearHeroEvent => "UI/LinearHeroEvent_GameModeButton_Headline", GameMode.LegendaryEvent => $"HRE/name_LEG_{legendaryEventFactionId}",
            GameMode.GuildWars => "UI/GuildWars_GameModeButton_Title", GameMode.MachinesOfWarEvent => "UI/MoWEvent_GameModeButton_Title", GameMode.Survival => "UI/Survival_MainScreen_Title",
            GameMode.CampaignEvent => "CampaignEvents/Ce_GameModeButton_Title_Campaign",
            GameMode.EliteCampaign or GameMode.MirrorCampaign or GameMode.MirrorEliteCampaign => $"Quests/Quest_GameMode_{gameMode}", _ => null,
        };

        /// <summary>
        /// The alliance is given by id and goes in as the key of its name. The similar text for
        /// Treasure Beach below has no power, since it takes none.
        /// </summary>
        public static void Waves_DeploymentHud_Info(Localize label, string grandAllianceId, int minPowerNeeded) =>
            label.Show("UI/Waves_DeploymentHud_Info", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)), ("POWER", minPowerNeeded));
        public static void TreasureBeach_DeploymentHud_Info(Localize label, string grandAllianceId) =>
            label.Show("UI/TreasureBeach_DeploymentHud_Info", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)));
        /// <summary>
        /// Two ways of joining have a text. For any other value the term is empty, so no criteria
        /// are named.
        /// </summary>
        public static void Guild_Join_Criteria(Localize text, GuildJoinType guildGuildJoinType) =>
            text.Show(guildGuildJoinType switch { GuildJoinType.REQUEST_TO_JOIN => "UI/GuildRequest_JoinCriteria_Request", GuildJoinType.AUTO_ACCEPT => "UI/Guilds_JoinCriteria_Open", _ => "" });
        public static void AscendUnitScreen_UnitName(Localize label, string unitId) =>
            label.Show("UI/AscendUnitScreen_UnitName", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void AscendUnitScreen_TrinketSlotUnlockedDescription(Localize label, string unitId) =>
            label.Show("UI/AscendUnitScreen_TrinketSlotUnlockedDescription", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// The ability's name is looked up through Abilities by its id and is then inserted, while
        /// heroes in the neighbouring texts go in as keys from Units.
        /// </summary>
        public static void AscendUnitScreen_PassiveAbilityUnlockedDescription(Localize label, string abilityId) =>
            label.Show("UI/AscendUnitScreen_PassiveAbilityUnlockedDescription", ("ABILITY", Abilities.GetName(abilityId)));
        public static void AscendUnitScreen_MaxXpLevelIncrease(Localize label, Level maxXpLevel, string unitId) =>
            label.Show("UI/AscendUnitScreen_MaxXpLevelIncrease", ("HERO_NAME", Units.UnitShortNameTerm(unitId)), ("MAX_XP_LEVEL", maxXpLevel));
        public static void Inventory_Item_Slot(Localize label, ItemType itemSlotId) => label.Show(ItemSlotNameTerm(itemSlotId));
        /// <summary>
        /// The cast carries over the number and not the name. ItemRarity and Rarity therefore have
        /// to give the same rarities the same values, or the button would name a wrong one.
        /// RarityNameTerm then builds the key from the name of the Rarity member.
        /// </summary>
        public static void ItemAscensionScreen_CTA(Localize label, ItemRarity itemRarity) =>
            label.Show("UI/ItemAscensionScreen_CTA", ("RARITY", RarityNameTerm((Rarity)itemRarity)));
        public static void HonorYourHeroes_AcceptUnitInfo(Localize label, string unitId) =>
            label.Show("UI/HonorYourHeroes_AcceptUnitInfo", ("NAME", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// A machine of war has two abilities, and the flag alone decides which heading is shown.
        /// The name of the ability isn't part of this text.
        /// </summary>
        public static void HeroDetailsScreen_MachineOfWarAbilityUpgrade_AbilityTitle(Localize label, bool isPrimaryAbility) =>
            label.Show(isPrimaryAbility ? "UI/HeroDetailsScreen_MachineOfWarAbilityUpgrade_PrimaryAbilityTitle" : "UI/HeroDetailsScreen_MachineOfWarAbilityUpgrade_SecondaryAbilityTitle");
        public static void AchievementsButton_LockedDescription(Localize label, Level powerLevel) =>
            label.Show("UI/Achievements_Locked_Description", ("POWER_LEVEL_REQUIRED", powerLevel));
        /// <summary>
        /// Milestones count from 0 and are shown from 1: index 0 of 5 gives CURRENT 1 and MAX 5.
        /// After the last one the caller must not pass an index of 5, as nothing is limited here.
        /// The key uses the id's string value.
        /// </summary>
        public static void AchievementTitle(Localize label, AchievementId id, int currentMilestoneIndex, int amountOfAllMilestones) =>
            label.Show($"Achievements/{id.GetStringValue()}_name", ("CURRENT", currentMilestoneIndex + 1), ("MAX", amountOfAllMilestones));

        /// <summary>
        /// The placeholders are named by the data: each key of the dictionary becomes the name of a
        /// parameter. A new placeholder in a description therefore needs an entry in the
        /// configuration but no new code, as long as its kind of value is known below.
        /// </summary>
        public static void AchievementDescription(Localize label, AchievementTaskId id, Dictionary<string, AchievementTaskTarget>? parameters)
        {
            // Null counts as an empty dictionary. The loop is then skipped, and just the term is
            // set.
            foreach (var (name, target) in parameters ?? [])
            {
                // The arms are tried from top to bottom, and the first property that is set wins:
                // a target with a rarity and an amount gives the rarity. Rarities, ranks and
                // resources become keys, the others plain numbers. The name of a resource depends
                // on a count, which is taken from the neighbouring entry "amount"; without one it
                // is 1, for the singular.
                var value = target switch
                {
                    { Rarity: { } rarity } => ColouredRarityNameTerm(rarity),
                    { Amount: { } amount } => $"{amount}",
                    // The first progression index already means one star.
                    { ProgressionIndex: { } steps } => $"{steps + 1}",
                    { XpLevel: { } level } => $"{level}",
                    { Rank: { } rank } => Units.RankNameWithIconTerm(rank),
                    { Resource: { } resource } => Resources.ResourceNameTermWithIcon(resource, parameters!.GetValueOrDefault("amount")?.Amount ?? 1),
                    _ => null,
                };
                // A target with none of the known properties is left out, so that no null is
                // written into the label.
                if (value != null) label.SetParameter(name, value);
            }
            // Comes after the loop, so that the parameters are in place by the time the label gets
            // its term.
            label.Term = $"Achievements/{id}_description";
        }

        /// <summary>
        /// The same key as ForcedRewardAmount above, but as finished text. It is a plain string, so
        /// it doesn't change when the language does.
        /// </summary>
        public static string ForcedRewardAmountTranslation(int amount) => HudTexts.Get("UI/ForcedRewardAmount", ("REWARD_AMOUNT", $"{amount}"));
        /// <summary>
        /// From 3 stars on the button offers to play again, as there is no star left to win. With 0
        /// to 2 it offers another try.
        /// </summary>
        public static void BattleEndScreen_RetryButton(Localize label, int starsEarned) =>
            label.Show(starsEarned > 2 ? "UI/BattleEndScreen_PlayAgain" : "UI/BattleEndScreen_Retry");

        /// <summary>
        /// A change of 0 has its own neutral text. The rating keeps its sign, so a loss of 12 is
        /// passed as -12. The changes of position below take the absolute value instead, so don't
        /// copy a translation from one to the other without checking for a minus.
        /// </summary>
        public static void BattleEndScreen_Pvp_RatingChange(Localize label, int ratingChange) => label.Show(
            ratingChange > 0 ? "UI/Pvp_RatingChangeOnVictory" : ratingChange < 0 ? "UI/Pvp_RatingChangeOnDefeat" : "UI/BattleEndScreen_Pvp_RatingChange_Neutral",
            ("RATING", ratingChange));

        /// <param name="position">The place, counted from 0.</param>
        public static void BattleEndScreen_Pvp_NewPosition(Localize label, int position) => label.Show("UI/BattleEndScreen_Pvp_NewPosition", ("POSITION", position + 1));

        public static void BattleEndScreen_Pvp_NewPositionTitle(Localize label) => label.Show("UI/BattleEndScreen_Pvp_NewPositionTitle");
        public static void BattleEndScreen_Pvp_PositionTitle(Localize label) => label.Show("UI/BattleEndScreen_Pvp_PositionTitle");

        /// <param name="climbed">The number of places that the player has risen; negative for a fall.</param>
        public static void SyncPvp_BES_PositionChange(Localize label, int climbed) => label.Show(
            climbed < 0 ? "UI/SyncPvp_BES_PositionChange_Negative" : "UI/SyncPvp_BES_PositionChange_Positive", ("POSITION_CHANGE", Math.Abs(climbed)));

        /// <summary>
        /// Gives the translated name, where ItemSlotNameTerm gives the key. The result can be null,
        /// as it comes straight from Translate.
        /// </summary>
        public static string? ItemSlotName(ItemType itemSlotId) => Translate(ItemSlotNameTerm(itemSlotId));
        /// <summary>
        /// The four texts for critical hits and blocks insert a whole number by position. Any sign
        /// or unit around it belongs to the translation.
        /// </summary>
        public static string CriticalChance(int critChance) => HudTexts.Format("UI/HeroDetailsScreen_UnitCriticalChance", critChance);
        public static string CriticalDamage(int critDamage) => HudTexts.Format("UI/HeroDetailsScreen_UnitCriticalDamage", critDamage);
        public static string BlockChance(int blockChance) => HudTexts.Format("UI/HeroDetailsScreen_UnitBlockChance", blockChance);
        public static string BlockDamage(int blockDamage) => HudTexts.Format("UI/HeroDetailsScreen_UnitBlockDamage", blockDamage);
        /// <summary>
        /// The caller picks this method or the next by the sign of the difference. The amount goes
        /// in unchanged, so a minus that comes in also goes out.
        /// </summary>
        public static string ComparableStatWidget_Positive(int amount) => HudTexts.Format("UI/ComparableStatWidget_Positive", amount);
        public static string ComparableStatWidget_Negative(int amount) => HudTexts.Format("UI/ComparableStatWidget_Negative", amount);
        /// <summary>
        /// Writes the number without separators and leaves the rest to the overload for strings,
        /// where the key is kept.
        /// </summary>
        public static string ItemUpgradePopup_Burning_ResourceGain(int resourceGain) => ItemUpgradePopup_Burning_ResourceGain($"{resourceGain}");

        /// <summary>The term for a unit's damage. It is the same for all types of damage.</summary>
        public static string DamageNameTerm(DamageType _) => "UnitDetails/Stat_dmg_name";

        /// <inheritdoc cref="DamageNameTerm"/>
        public static string ArmorNameTerm(DamageType _) => "UnitDetails/Stat_armor_name";

        /// <summary>
        /// The two keys name their placeholder differently, UNIT and HERO_NAME. That is why there
        /// are two calls and not one call with a choice of keys.
        /// </summary>
        public static void HeroShardsProgressBar_Unlock_Text(Localize label, string unitId, bool useHreText)
        {
            if (useHreText) label.Show("UI/HeroReleaseEvent_HeroDetailsScreen_UnlockText", ("UNIT", Units.UnitShortNameTerm(unitId)));
            else label.Show("UI/HeroShardsProgressBar_Unlock_Text", ("HERO_NAME", Units.UnitShortNameTerm(unitId)));
        }

        /// <summary>Writes what a hero needs the resource for. Some resources have no such text.</summary>
        public static void HeroDetailsScreen_AscendPromoteDescription(Localize label, ResourceCategory resourceCategory, ResourceType? resourceType, bool forMachinesOfWar)
        {
            // These two sentences are the result of several arms below. Promoting and ascending
            // share one, and there is another for machines of war.
            const string Rise = "UI/HeroDetailsScreen_PromoteAscendDescription", Machine = "UI/MoW_HeroDetailsScreen_WhereToFind_PromoteAscendDescription";
            // Decides first by category and, for global resources, by the resource itself. The
            // order of the inner arms matters: gold has its text even for a machine of war,
            // seasonal currencies are recognised by the prefix of their enum name, and what is
            // left depends on forMachinesOfWar. The arms with >= and <= rely on the order of the
            // enum: a category placed between the first and last orb or token is treated as one of
            // them. Null means that there is no text.
            var term = resourceCategory switch
            {
                ResourceCategory.Global => resourceType switch
                {
                    ResourceType.gold => "UI/WhereToFind_GoldDescription",
                    ResourceType.gems or ResourceType.summoningToken or ResourceType.guildCredits or ResourceType.specialSummoningToken => null,
                    { } type when $"{type}".StartsWith(SeasonalEventProgression.SEASONAL_EVENT_CURRENCY_PREFIX, StringComparison.Ordinal) => null,
                    ResourceType.machinesOfWarAmmo => Machine,
                    _ => forMachinesOfWar ? Machine : Rise,
                },
                ResourceCategory.Laurel => "UI/HeroDetailsScreen_PromoteDescription",
                ResourceCategory.FactionCoins or ResourceCategory.AffinityCoins or >= ResourceCategory.heroAscensionOrbUncommon and <= ResourceCategory.heroAscensionOrbLegendary =>
                    "UI/HeroDetailsScreen_AscendDescription",
                ResourceCategory.HeroEpicCoins or ResourceCategory.HeroLegendaryCoins => Rise,
                ResourceCategory.ItemAscensionResource => null,
                >= ResourceCategory.abilityTokenCommon and <= ResourceCategory.abilityTokenLegendary => "UI/WhereToFind_AbilityTokenDescription",
                ResourceCategory.machinesOfWarToken => Machine,
                _ => forMachinesOfWar ? Machine : Rise,
            };
            // Null is a valid result and not an error. The label is emptied then, so that the
            // description of a resource shown before doesn't stay.
            if (term != null) label.Show(term);
            else label.SetRawText("");
        }

        // Items

        /// <param name="itemIndex">The index of the material. The first one has to be the same item, the others only of the same kind.</param>
        /// <param name="none">Whether no material was chosen yet.</param>
        public static void ItemUpgradePopup_Ascension_materials_text(Localize text, int itemIndex, bool none) => text.Show("UI/ItemUpgradePopup_Ascension_materials_" + itemIndex switch
        {
            0 => "identical",
            1 or 2 => "same",
            _ => throw new ArgumentOutOfRangeException(nameof(itemIndex), itemIndex, "Only slots 0-2 configured"),
        } + (none ? "_none" : "_select"));

        /// <param name="resourceId">The id of the resource, which is the name of a rarity.</param>
        public static void ItemUpgradePopup_Ascension_Needed_Flyout_AscensionResource(Localize title, string resourceId)
        {
            // The name is checked first because Enum.Parse throws on unknown names and also
            // accepts numbers such as "2". The check respects upper and lower case. Anything that
            // isn't the exact name of a rarity is treated as Common.
            var rarity = Enum.GetNames<ItemRarity>().Contains(resourceId) ? Enum.Parse<ItemRarity>(resourceId) : ItemRarity.Common;
            // Built from the inside out: the rarity's name is translated, inserted into the plural
            // name of the resource, and that text fills the parameter. It is finished text, so it
            // stays in the language of this moment, even if the label's own term is translated
            // again later.
            title.Show(
                "UI/ItemUpgradePopup_Ascension_Needed_Flyout_AscensionResource",
                ("ASCENSION_RESOURCE", HudTexts.Format("Resources/ItemAscensionResource_Plural_two", HudTexts.Get(Items.RarityNameTerm(rarity)))));
        }

        /// <summary>
        /// The item's name is translated here, before it is passed. Names that are passed as keys
        /// elsewhere in the class are resolved by the label instead.
        /// </summary>
        public static void ItemUpgradePopup_Burning_Salvage_Note(Localize label, int dust, ItemConfigId itemConfigId) =>
            label.Show("UI/ItemUpgradePopup_Burning_Salvage_Note", ("AMOUNT", dust), ("ITEM", HudTexts.Get(Items.ItemNameTerm(itemConfigId))));

        // Missing resources

        public static void AmountMaxAmount(Localize label, string amount, string maxAmount) => label.Show("UI/LegendaryEvent_Tooltip_KillsAmount", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));

        /// <summary>
        /// The unlock level is the fixed number 15 in this call and is not read from the
        /// configuration. Both resources are named in the plural form Other, because the sentence
        /// gives no amounts. The first one is the preferred currency, the second the replacement.
        /// </summary>
        public static void NotEnoughSummoningPortalResourcesBeforeDLC_Description(Localize label, string preferredCostType, string fallbackCostType) => label.Show(
            "UI/NotEnoughSummoningPortalResourcesBeforeDLC_Description", ("UNLOCK_LEVEL", 15),
            ("PREFERRED_COST_TYPE", Resources.ResourceNameTermByPluralType(preferredCostType, PluralKind.Other)),
            ("FALLBACK_COST_TYPE", Resources.ResourceNameTermByPluralType(fallbackCostType, PluralKind.Other)));

        /// <summary>
        /// isSummon10 only matters for portals without their own text: SummoningPortalTerm first
        /// tries a key that doesn't contain the number of summons.
        /// </summary>
        public static void ShopScreen_SummoningPortal_PurchaseButton(Localize label, string portalId, bool isSummon10) => label.Show(SummoningPortalTerm(portalId, isSummon10, "purchaseButton"));

        /// <param name="key">The term for a portal with its own name; null for the usual one.</param>
        public static void ShopScreen_Categories_Title_SummoningPortal(Localize label, string? key) => label.Show(key ?? "UI/ShopScreen_Categories_Title_SummoningPortal");

        // Explains when the next certain hero comes. A portal can have its own text.
        public static void SpecialSummoningPortal_Tooltip_Description(Localize label, MercySystemData mercy) => ShowMercy(label, mercy, "UI/SpecialSummoningPortal_Tooltip_Description");
        /// <summary>
        /// An override replaces the sentence but not the values. ShowMercy passes its full set of
        /// parameters either way, so the text of a portal can use any of them.
        /// </summary>
        public static void DropChancesPopup_MercySystem_Tooltip_NotActive(Localize label, MercySystemData mercy, string? locaKeyOverride) =>
            ShowMercy(label, mercy, locaKeyOverride ?? "UI/DropChancesPopup_MercySystem_Tooltip_NotActive");
        /// <summary>
        /// For the state after the mercy system has started. The caller has to tell the two states
        /// apart, as the data is not examined here.
        /// </summary>
        public static void DropChancesPopup_MercySystem_Tooltip_Active(Localize label, MercySystemData mercy, string? locaKeyOverride) =>
            ShowMercy(label, mercy, locaKeyOverride ?? "UI/DropChancesPopup_MercySystem_Tooltip_Active");
        /// <summary>
        /// Passes one value only, the rise of the chance after another miss. An override for this
        /// text can't use the parameters of ShowMercy.
        /// </summary>
        public static void DropChancesPopup_MercySystem_Tooltip_Active_NextDrop(Localize label, double chanceOfHitIncreaseFromNextMiss, string? locaKeyOverride) => label.Show(
            locaKeyOverride ?? "UI/DropChancesPopup_MercySystem_Tooltip_Active_NextDrop", ("CHANCE_OF_HIT_INCREASE_FROM_NEXT_MISS", Numbers.Decimals(chanceOfHitIncreaseFromNextMiss)));
        /// <summary>
        /// Once the system is active only the rolls up to the certain hit are of interest. The
        /// banner for the time before, next below, also counts the rolls until it starts.
        /// </summary>
        public static void DropChancesPopup_MercySystem_Banner_Active(Localize label, int rollsLeftUntilHitGuaranteed, string? locaKeyOverride) =>
            label.Show(locaKeyOverride ?? "UI/DropChancesPopup_MercySystem_Banner_Active", ("ROLLS_LEFT_UNTIL_HIT_GUARANTEED", rollsLeftUntilHitGuaranteed));
        /// <summary>
        /// Two countdowns in one sentence: the rolls until the chance begins to rise, and those
        /// until a hit is certain. Both are counts of what is left and not totals, so they shrink
        /// with each miss.
        /// </summary>
        public static void DropChancesPopup_MercySystem_Banner_NotActive(Localize label, int rollsLeftUntilHitGuaranteed, int rollsUntilMercySystemActivates, string? locaKeyOverride) => label.Show(
            locaKeyOverride ?? "UI/DropChancesPopup_MercySystem_Banner_NotActive", ("ROLLS_LEFT_UNTIL_HIT_GUARANTEED", rollsLeftUntilHitGuaranteed),
            ("ROLLS_UNTIL_MERCY_SYSTEM_ACTIVATES", rollsUntilMercySystemActivates));

        /// <summary>
        /// The one place that fills the six values for mercy texts. The three chances are formatted
        /// with Numbers.Decimals, while the three counts go in as they are. Renaming a parameter
        /// here affects the usual texts as well as those that portals bring as overrides.
        /// </summary>
        private static void ShowMercy(Localize label, MercySystemData mercy, string term) => label.Show(
            term, ("CHANCE_OF_HIT_IN_NEXT_DROP", Numbers.Decimals(mercy.ChanceOfHitInNextDrop)), ("CHANCE_OF_HIT_WITHOUT_MERCY", Numbers.Decimals(mercy.ChanceOfHitWithoutMercy)),
            ("CHANCE_OF_HIT_ADDED_FROM_MERCY", Numbers.Decimals(mercy.ChanceOfHitAddedFromMercy)), ("MERCY_SYSTEM_ACTIVATION_THRESHOLD", mercy.MercySystemActivationThreshold),
            ("TOTAL_ROLLS_UNTIL_HIT_GUARANTEED", mercy.TotalRollsUntilHitGuaranteed), ("CURRENT_ROLLS_WITHOUT_HIT", mercy.CurrentRollsWithoutHit));

        /// <summary>The greeting at the first start.</summary>
        public static void PreConsentPopup_Headline(Localize label) => label.Show("UI/PreConsentPopup_Headline", ("GAME_NAME", "UI/GameName"));

        /// <summary>The term for a text of a portal. Portals without their own text share one.</summary>
        public static string SummoningPortalTerm(string portalId, bool isSummon10, string name)
        {
            // The portal's own key doesn't contain the number of summons, so a portal with its own
            // text uses it for one and for ten.
            var own = $"Products/{portalId}_{name}";
            // Without a valid translation the choice falls to a shared key: for the name
            // purchaseButton and ten summons this is Products/summoningPortal10_purchaseButton.
            // The shared key itself isn't checked.
            return HasValidTranslation(own) ? own : isSummon10 ? $"Products/summoningPortal10_{name}" : $"Products/summoningPortal1_{name}";
        }

        /// <param name="overriddenAmount">The amount; null for that of the reward. It decides between singular and plural.</param>
        public static string RewardTitleTerm(Reward reward, int? overriddenAmount, UserProgression? player) =>
            RewardKinds.Of(reward).Title(overriddenAmount is { } amount ? reward.WithAmount(amount) : reward, player).Term;

        /// <param name="parameters">Parameters to which those of the term are added.</param>
        public static string RewardTitleTerm(StringReplaceParameters parameters, Reward reward, UserProgression? player)
        {
            // Keeps the whole title and not just its term, because some titles have parameters.
            // The overload above returns the term alone, so use this one if the text may contain
            // placeholders.
            var title = RewardKinds.Of(reward).Title(reward, player);
            // Entries that the caller has already set stay, unless the title has a parameter of
            // the same name. In that case the value from the title wins.
            Add(parameters, title.Parameters);
            return title.Term;
        }

        /// <summary>Writes the name of a reward.</summary>
        /// <param name="player">The player, whose progress knows the names of drop tables and event points.</param>
        public static void RewardTitle(Localize label, Reward reward, UserProgression? player)
        {
            // A new collection for each call, so that nothing from another reward is mixed in.
            StringReplaceParameters parameters = new();
            // The inner call does two things: it returns the term and fills the parameters.
            // Arguments are evaluated before the outer call, so the collection is complete when
            // TermToLocalize receives it.
            TermToLocalize(RewardTitleTerm(parameters, reward, player), parameters, label);
        }

        /// <summary>The name that a reward has in lists of chances; null when it has none of its own.</summary>
        private static string? NameInLists(Reward reward) => reward is not { Type: RewardType.Resource, Id: { } id } ? null : reward.ResourceCategory switch
        {
            ResourceCategory.ItemAscensionResource => Translate(Loot.ItemAscensionResource(id)),
            ResourceCategory.AffinityCoins => Translate(Loot.ItemAffinityResource(id)),
            _ => null,
        };

        /// <summary>The translated name of a reward for lists of chances.</summary>
        public static string DropChanceRewardTitleTranslation(Reward reward, int amount, UserProgression? player)
        {
            // Goes from the special to the general. A few resources have a separate name for such
            // lists. Other resources are named with the amount, which decides the plural. XP for
            // quests gets an empty name, and the remaining rewards use their usual title with the
            // amount put in.
            var title = NameInLists(reward) ?? (reward.Type == RewardType.Resource ? ResourceRewards.Name(reward, amount).Text : reward is { Type: RewardType.Xp, Id: Reward.QuestXpId } ? ""
                : RewardKinds.Of(reward).Title(reward.WithAmount(amount), player).Text);
            // Reached for quest XP, which was set to an empty string above, and for any title that
            // turns out empty. The warning names the type, id and category, which is enough to
            // find the reward in the configuration.
            if (title.Length == 0)
            {
                KalnViewLogger.Log(
                    "Can't infer drop chance name for reward", LogTopic.Localization, LogLevel.Warning,
                    StackDict.New("reward.Type", reward.Type, "reward.Id", reward.Id, "reward.ResourceCategory", reward.ResourceCategory));
                // Returns the empty string and not null, so callers have to test for the length.
                // There are no placeholders to fill in it.
                return title;
            }
            // The names of events are filled in here, as the text is not shown by a label that would do so.
            var named = CampaignEventLocalizationParameterManager.ReplaceParametersManually(HeroReleaseEventLocalizationParameterManager.ReplaceParametersManually(title));
            // The text runs through four managers, for hero releases, campaign events, legendary
            // events and seasonal events, each working on the result of the one before. A new kind
            // of event whose names can occur in reward titles has to be added to this chain.
            return SeasonalEventEventLocalizationParameterManager.ReplaceParametersManually(LegendaryEventLocalizationParameterManager.ReplaceParametersManually(named))!;
        }

        /// <param name="unitId">The unit on a premium picture; null for none.</param>
        public static string AvatarNameTerm(string avatarId, string? unitId) =>
            PlayerAvatarWidget.AvatarToolTipTitleTerm(avatarId, unitId) is var title && HasValidTranslation(title) ? title
            : HasValidTranslation($"Avatars/avatar_{avatarId}_Name") ? $"Avatars/avatar_{avatarId}_Name" : "UI/PlayerProfilePopup_Portrait_Tooltip_Title";

        /// <summary>
        /// A premium picture has one shared title, whatever its id. Others use their own name if it
        /// is translated and a general title if not. AvatarNameTerm above is similar but returns a
        /// key, tries the title from the avatar widget first and ends with another general text.
        /// </summary>
        public static void AvatarTitle(Localize title, string avatarId, string? unitId, bool isPremium)
        {
            // Some pictures show no unit.
            if (!string.IsNullOrEmpty(unitId)) title.SetParameter("UNIT_NAME", Units.UnitShortNameTerm(unitId));
            // The unit's name is set before this, for premium pictures and others alike, so any of
            // the three titles may contain UNIT_NAME.
            title.Show(isPremium ? "Avatars/avatar_premium_Name" : HasValidTranslation($"Avatars/avatar_{avatarId}_Name") ? $"Avatars/avatar_{avatarId}_Name" : "Avatars/avatar_Name");
        }

        /// <summary>Writes how the player can get or has got a picture.</summary>
        public static void AvatarDescription(Localize description, AvatarConfigDto avatar, bool isUnlocked)
        {
            // For pictures that come with a unit, value holds the id of that unit. This case is
            // finished here, as it needs no source.
            if (avatar.condition == PlayerProgression.CONDITION_HAS_UNIT)
            {
                // A configuration without a value is passed on as an empty id and not as null.
                Tooltips.PlayerAvatar_Locked_ByUnit(description, avatar.value ?? "", isUnlocked);
                return;
            }
            // Conditions other than the two handled here write nothing, so the label keeps what it
            // had. A caller that reuses labels has to clear it before.
            if (avatar.condition != PlayerProgression.CONDITION_REWARDED) return;
            // For rewards the source and its status matter, as the source may be in the past or
            // still to come. Whether the picture is unlocked isn't passed here.
            Tooltips.PlayerAvatar_Locked_ByReward(description, avatar.source ?? "", avatar.GetAvatarSourceStatus(), avatar.avatarId);
        }

        /// <summary>
        /// The name comes from the configuration as a full key, so new decorations need no code.
        /// </summary>
        public static void PlayerProfileAssetTitle(Localize title, PlayerProfileAssetConfigDto asset)
        {
            // Before the term, because names may contain placeholders such as the unit or faction
            // of the decoration.
            SetPlayerProfileAssetParams(title, asset.type, asset.id);
            // A decoration without a configured name gets an empty term and causes no exception.
            title.Term = asset.locaName ?? "";
        }

        /// <summary>Writes how the player can get or has got a decoration. For one that was only available for some time it tells whether it still is.</summary>
        public static void PlayerProfileAssetDescription(Localize description, PlayerProfileAssetConfigDto asset, bool isUnlocked)
        {
            // The usual description from the configuration. It stays if the decoration isn't tied
            // to a limited source.
            var term = asset.locaUnlockInfo ?? "";
            // All three values have to be set. A source with only a start or only an end doesn't
            // count as limited, and the usual description is kept.
            if (asset is { source: { } source, sourceStartDate: not null, sourceEndDate: not null })
            {
                var status = asset.GetSourceStatus();
                // An unlocked decoration is described as if its source were over, even when the
                // dates say that it is still to come, since the player already has it. While the
                // source is running the status stays Current. For locked ones the dates decide
                // alone.
                if (isUnlocked && status != AvatarRewardSourceStatus.Current) status = AvatarRewardSourceStatus.Past;
                // An ornament from the source X gives PlayerProfile/ornament_source_X_ and then
                // the name of the status. The type is written in lower case, independent of the
                // device's culture, so the key is the same on all devices.
                term = $"PlayerProfile/{asset.type.ToString().ToLowerInvariant()}_source_{source}_{SourceName(status)}";
            }
            // Set after the term has been chosen but before it is assigned. Both possible texts
            // can therefore use the same placeholders.
            SetPlayerProfileAssetParams(description, asset.type, asset.id);
            description.Term = term;
        }

        /// <summary>Sets the parameters for a profile decoration. Does nothing for other rewards.</summary>
        public static void SetPlayerProfileAssetParamsIfNeeded(StringReplaceParameters parameters, RewardType rewardType, string id)
        {
            // Translates the type of reward into the type of decoration, as both enums name the
            // same things. Another kind of decoration needs its own branch here.
            if (rewardType == RewardType.PlayerProfileTheme) SetPlayerProfileAssetParams(parameters, PlayerProfileAssetType.Theme, id);
            else if (rewardType == RewardType.PlayerProfileOrnament) SetPlayerProfileAssetParams(parameters, PlayerProfileAssetType.Ornament, id);
        }

        /// <summary>
        /// For a label the parameters are collected first and then copied over. For other kinds of
        /// rewards the collection stays empty, so the copy brings nothing new.
        /// </summary>
        public static void SetPlayerProfileAssetParamsIfNeeded(Localize label, RewardType rewardType, string id)
        {
            StringReplaceParameters parameters = new();
            SetPlayerProfileAssetParamsIfNeeded(parameters, rewardType, id);
            ParametersToLocalize(parameters, label);
        }

        /// <summary>
        /// While _playerProgression is null, no configuration is found. Parameters then gets null
        /// and returns an empty list, so nothing is added and the placeholders stay unfilled. Calls
        /// for texts of decorations should therefore come after the player's data is loaded.
        /// </summary>
        public static void SetPlayerProfileAssetParams(StringReplaceParameters parameters, PlayerProfileAssetType assetType, string id) =>
            Add(parameters, Parameters(_playerProgression?.GetPlayerProfileAssetConfig(assetType, id)));

        /// <summary>
        /// The version for labels, with the same source of values as the one above. It doesn't
        /// assign a term, so the caller does that next, as the title and description methods show.
        /// </summary>
        public static void SetPlayerProfileAssetParams(Localize label, PlayerProfileAssetType assetType, string id)
        {
            StringReplaceParameters parameters = new();
            SetPlayerProfileAssetParams(parameters, assetType, id);
            ParametersToLocalize(parameters, label);
        }

        /// <summary>Replaces the parameters in a text that code puts together, which does not follow the language.</summary>
        public static string ReplacePlayerProfileAssetParams(string text, PlayerProfileAssetType assetType, string id)
        {
            // Each value is tried as a key first. FACTION_NAME holds a key and is translated;
            // TARGET_AMOUNT holds a number, for which the value itself is written when Translate
            // gives null. The results are put in one after another, each into the text from the
            // step before.
            foreach (var (name, value) in Parameters(_playerProgression?.GetPlayerProfileAssetConfig(assetType, id)))
                text = ReplaceParamInString(text, name, Translate($"{value}") ?? $"{value}");
            return text;
        }

        /// <summary>
        /// Accepts null for a title without parameters. Values become text by interpolation, so a
        /// null value ends up as an empty string. A name that exists already gets the new value.
        /// </summary>
        private static void Add(StringReplaceParameters parameters, (string Name, object? Value)[]? more)
        {
            foreach (var (name, value) in more ?? []) parameters.AddOrReplaceParameter(name, $"{value}");
        }

        /// <summary>The parameters for the texts of a decoration. Values are terms where possible, so that they follow the language.</summary>
        internal static (string Name, object? Value)[] Parameters(PlayerProfileAssetConfigDto? asset)
        {
            // A missing decoration and one without additional data are treated alike, with no
            // parameters. Callers needn't check for either.
            if (asset?.extraData is not { } extra) return [];
            List<(string, object?)> parameters = [];
            // The three tests are separate, so values can add up: an ornament for a faction can
            // also bring the name of a unit. Faction and campaign exclude each other, because both
            // compare the same type.
            if (extra.type == PlayerProfileAssetExtraDataType.FactionUnlock)
                parameters.AddRange([("TARGET_AMOUNT", extra.target), ("FACTION_NAME", Units.FactionNameTerm(extra.factionId ?? ""))]);
            // Only ornaments name their unit. A theme with a unit in its data gets no UNIT_NAME,
            // so don't use that placeholder in the texts of themes.
            if (asset.type == PlayerProfileAssetType.Ornament && !string.IsNullOrEmpty(extra.unitId)) parameters.Add(("UNIT_NAME", Units.UnitShortNameTerm(extra.unitId)));
            // The campaign's type is needed along with its id, since both are parts of the key.
            if (extra.type == PlayerProfileAssetExtraDataType.CampaignChest) parameters.Add(("CAMPAIGN", CampaignTitleTerm(extra.campaignId ?? "", extra.campaignType)));
            return [.. parameters];
        }

        /// <summary>
        /// Gives translated text and not a key, because ListWithAndOr joins several names into one
        /// phrase. The single game mode uses it too, so that both look the same. Null comes back if
        /// the translation has nothing.
        /// </summary>
        private static readonly Func<GameMode, string?> _translateGameMode = gameMode => GetTranslatedString(QuestGameModeTerm(gameMode));

        /// <summary>The term that tells what counts for a task, when its description leaves that open.</summary>
        public static string QuestCountsTerm(QuestTaskType task) => HasValidTranslation($"Quests/Counts_{task}") ? $"Quests/Counts_{task}" : "Quests/Counts";

        /// <summary>Sets all parameters that the texts of a quest can use. Those that the task does not define are left out.</summary>
        public static void QuestScreen_SetParameters(StringReplaceParameters targetParameters, int currentProgress, int maxProgress, TaskParametersDto? taskParameters)
        {
            // The two amounts are set even for a task without parameters, and with separators for
            // large numbers.
            Set("CURRENT_AMOUNT", Numbers.Write(currentProgress));
            Set("TARGET_AMOUNT", Numbers.Write(maxProgress));
            // Many tasks only count something, so missing parameters are normal. The amounts above
            // are already set at this point.
            if (taskParameters is not { } it) return;
            // From here on each field is tested on its own and skipped if it isn't set. Nothing is
            // removed either: a collection that was used for another quest keeps its old values
            // for the skipped names, so pass a new one.
            if (it.color is { } color) Set("COLOR", Units.StylizedAffinityNameTerm(color));
            if (it.heroId is { } hero)
            {
                // Heroes and units are offered with a long and a short name, so that a translation
                // can choose the one that fits the space. The prefix LONG_ marks the full name.
                Set("LONG_HERO_NAME", Units.UnitNameTerm(hero));
                Set("HERO_NAME", Units.UnitShortNameTerm(hero));
            }
            if (it.unitId is { } unit)
            {
                Set("LONG_UNIT_NAME", Units.UnitNameTerm(unit));
                Set("UNIT_NAME", Units.UnitShortNameTerm(unit));
            }
            if (it.unitClass is { } unitClass) Set("CLASS", Units.ClassName(unitClass));
            // This field is a string that can also be empty, so a test for null wouldn't be enough
            // here.
            if (!string.IsNullOrEmpty(it.missionType)) Set("QUEST_TYPE", Units.QuestTypeName(it.missionType));
            if (it.damageProfileType is { } damage)
            {
                // One value under two names, so texts may use either placeholder. Keep both when
                // you change the source of the value.
                Set("DAMAGE_TYPE", Units.WeaponDamageProfileRawNameTerm(damage));
                Set("DAMAGE_PROFILE_TYPE", Units.WeaponDamageProfileRawNameTerm(damage));
            }
            if (it.factionId is { } faction) Set("FACTION_NAME", Units.StylizedFactionNameTerm(faction));
            // The trait is an enum here, and the method wants an id. Its enum name serves as the
            // id, so it has to match the alliance's id exactly. GAME_MODE_TRACK below already has
            // the id as a string.
            if (it.factionTrait is { } alliance) Set("FACTION_TRAIT", Units.GrandAllianceNameTerm($"{alliance}"));
            if (it.trait is { } trait) Set("TRAIT", Traits.TraitNameTermStyled(trait));
            // Finished text, unlike the keys around it. It may be null, which the helper below
            // passes on.
            if (it.gameMode is { } gameMode) Set("GAME_MODE", _translateGameMode(gameMode));
            // Several modes become one phrase. ListWithAndOr gets the delegate and translates each
            // mode itself.
            if (it.gameModes is { } gameModes) Set("GAME_MODES", ListWithAndOr(gameModes, _translateGameMode));
            if (it.gameModeTrack is { } track) Set("GAME_MODE_TRACK", Units.GrandAllianceNameTerm(track));
            // Takes the number out of the Level type, so the text doesn't depend on how that type
            // writes itself.
            if (it.level is { } level) Set("LEVEL", $"{level.GetValue()}");
            // The same form of the rank, with its icon, as in the descriptions of achievements.
            if (it.rank is { } rank) Set("RANK", Units.RankNameWithIconTerm(rank));
            // Both the id and the type have to be set, because the key of the title contains both.
            // With only one of them CAMPAIGN is left out.
            if (it is { campaignId: { } campaignId, campaignType: { } campaignType }) Set("CAMPAIGN", CampaignTitleTerm(campaignId, campaignType));

            // Replaces a value of the same name, so the order of the lines above doesn't matter as
            // long as their names differ.
            void Set(string name, string? value) => targetParameters.AddOrReplaceParameter(name, value);
        }

        public static void QuestScreen_SetParameters(Localize label, int currentProgress, int maxProgress, TaskParametersDto? taskParameters)
        {
            // Uses a new collection, so no value of an earlier quest comes from here. The label
            // itself isn't cleared, however, and parameters that were set on it before stay unless
            // they are replaced.
            StringReplaceParameters parameters = new();
            QuestScreen_SetParameters(parameters, currentProgress, maxProgress, taskParameters);
            // Copies the values one by one and leaves the term alone. The callers assign it right
            // after this method.
            foreach (var (name, value) in parameters.stringParameters) label.SetParameter(name, value);
        }

        /// <summary>Writes the title of a quest.</summary>
        public static void QuestScreen_QuestLocalization(
            Localize label, int currentProgress, int maxProgress, int positionOfQuestInQuestChain, int totalQuestChainLength, string questTitleLocaKey, TaskParametersDto? taskParameters)
        {
            // The values of the task first, then the title, which adds the position in the chain.
            // Title and task have separate names for their parameters, so neither overwrites the
            // other.
            QuestScreen_SetParameters(label, currentProgress, maxProgress, taskParameters);
            QuestTitle(label, questTitleLocaKey, positionOfQuestInQuestChain, totalQuestChainLength);
        }

        /// <inheritdoc cref="QuestScreen_QuestLocalization(Localize, int, int, int, int, string, TaskParametersDto)"/>
        public static void QuestScreen_QuestLocalization(Localize label, IQuestModel quest)
        {
            // Only the first task provides progress and parameters. The title of a quest with
            // several tasks therefore can't mention the others.
            var first = quest.Tasks().FirstOrDefault();
            QuestScreen_QuestLocalization(
                label, first.CurrentProgress(), first.MaxProgress(), quest.GetPositionOfQuestInQuestChain(), quest.GetTotalQuestChainLength(), quest.GetLocalizationKey(), first.TaskParameters());
        }

        /// <summary>Writes the description of a task.</summary>
        public static void QuestScreen_QuestLocalization(Localize label, int currentProgress, int maxProgress, string taskDescriptionLocalizationKey, TaskParametersDto? taskParameters)
        {
            QuestScreen_SetParameters(label, currentProgress, maxProgress, taskParameters);
            // Descriptions get the prefix Quests/ here, while the key of a title is used as it
            // comes. Don't pass a full key to this overload.
            label.Term = QuestTaskLocalizationTerm(taskDescriptionLocalizationKey);
        }

        /// <summary>
        /// Expects the full key and the position as the player should see it, as nothing is added.
        /// Other parameters in the title have to be on the label already, which the first overload
        /// of QuestScreen_QuestLocalization takes care of.
        /// </summary>
        public static void QuestTitle(Localize label, string questTitleLocaKey, int positionOfQuestInQuestChain, int totalQuestChainLength) =>
            label.Show(questTitleLocaKey, ("CHAIN_POSITION", positionOfQuestInQuestChain), ("CHAIN_LENGTH", totalQuestChainLength));

        /// <summary>Writes the detailed description of a task, if there is one.</summary>
        public static void QuestQuickLinks_DetailedQuestTaskDescription(Localize label, int currentProgress, int maxProgress, string taskDescriptionLocalizationKey, TaskParametersDto? taskParameters)
        {
            QuestScreen_SetParameters(label, currentProgress, maxProgress, taskParameters);
            // The label tries the detailed text first and takes the normal description if there is
            // none. The parameters set above serve both.
            label.SetTermWithFallback(DetailedQuestTaskLocalizationTerm(taskDescriptionLocalizationKey), QuestTaskLocalizationTerm(taskDescriptionLocalizationKey));
        }

        /// <param name="numberFormat">Whether large numbers get separators.</param>
        public static void ProgressBar(Localize label, int current, int max, bool numberFormat) =>
            label.Show("UI/ProgressBarProgress", ("CURRENT", numberFormat ? Numbers.Write(current) : $"{current}"), ("MAX", numberFormat ? Numbers.Write(max) : $"{max}"));

        // Remaining times in one or two units

        public static void QuestScreen_QuestCompletedTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_QuestCompletedTimer", time1, time2);

        /// <summary>
        /// This and the next two pass only the first part of a key. The full keys end in _Short or
        /// _Long, so search for them without the ending.
        /// </summary>
        public static void QuestScreen_TimedQuestTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_TimedQuest_Timer", time1, time2);
        public static void QuestScreen_DailyLoginBonusRefreshTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_DLBRefreshTimer", time1, time2);
        public static void QuestScreen_DailyLoginBonusNextRewardTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_DLBNextReward", time1, time2);
        /// <summary>
        /// With one unit of time, so that time2 is null or empty, the short text is taken: "5h"
        /// alone gives _Short, "5h" and "12m" give _Long. TIME2 is passed in both cases, and the
        /// short text simply has no use for it. Each timer needs both entries.
        /// </summary>
        private static void Timer(Localize label, string term, string time1, string? time2) =>
            label.Show(string.IsNullOrEmpty(time2) ? $"{term}_Short" : $"{term}_Long", ("TIME1", time1), ("TIME2", time2));

        // Offers with texts of their own

        public static void SpecialOffer_TitleText(Localize label, string offerConfigId, string keyAddition) => Offer(label, "TitleText", offerConfigId, keyAddition);
        /// <summary>
        /// The four methods for titles, subtitles and the info button differ only in the middle
        /// part of the key. Offer puts it together.
        /// </summary>
        public static void SpecialOffer_SubtitleText(Localize label, string offerConfigId, string keyAddition) => Offer(label, "SubtitleText", offerConfigId, keyAddition);
        public static void SpecialOffer_InfoButtonTitleTooltip(Localize label, string offerConfigId, string keyAddition) => Offer(label, "InfoButtonTooltip_Title", offerConfigId, keyAddition);
        public static void SpecialOffer_InfoButtonDescriptionTooltip(Localize label, string offerConfigId, string keyAddition) => Offer(label, "InfoButtonTooltip_Description", offerConfigId, keyAddition);
        /// <summary>
        /// The addition follows directly after the kind of text, without a separator: TitleText,
        /// the addition _B and the id x give Offers/SpecialOffer_TitleText_B_x. An underscore in
        /// between has to come with the addition, and an empty addition leaves the usual key.
        /// </summary>
        private static void Offer(Localize label, string text, string offerConfigId, string keyAddition) => label.Show($"Offers/SpecialOffer_{text}{keyAddition}_{offerConfigId}");

        /// <returns>False for rewards without an amount. The label is unchanged then.</returns>
        public static bool RewardAmount(Localize label, RewardType rewardType, int rewardAmount)
        {
            // Decides by the type and not by a missing translation. A new type of reward that has
            // no amount has to be added to this list; otherwise the method looks for a key with
            // its name and returns true.
            if (rewardType is RewardType.BattlePassPremium or RewardType.Avatar or RewardType.AvatarFrame or RewardType.BattlePassExtraPremium or RewardType.BattlePassPremiumStarter) return false;
            label.Show($"UI/RewardAmount_{rewardType}", ("REWARD_AMOUNT", rewardAmount));
            return true;
        }

        /// <summary>
        /// The type in the key is fixed to Item. Writing it as an enum member ties the key to the
        /// name in code, so renaming the member changes the key as well.
        /// </summary>
        public static void VariableRewardAmount(Localize label, int rewardAmount) => label.Show($"UI/VariableRewardAmount_{RewardType.Item}", ("REWARD_AMOUNT", rewardAmount));
        /// <summary>
        /// Three steps: loot of any outcome has a heading of its own, then the title from the
        /// event's configuration is taken, and if any part of that is null, the heading for the
        /// source. A source therefore needs its own entry only if no event brings a title.
        /// </summary>
        public static string BattlePreviewPopup_LootTooltip_Title_Term(LootSource lootSource, IAdditionalLootSourceData? data) =>
            data is LootOfAnyOutcome ? "UI/BattlePreviewPopup_LootTooltip_Title_AnyOutcome"
            : (data as GameModeExtraRewardEventModuleData)?.config?.TitleLocaKey ?? $"UI/BattlePreviewPopup_LootTooltip_Title_{lootSource}";
        public static void BattlePreviewPopup_LootTooltip_Title(Localize label, LootSource lootSource, IAdditionalLootSourceData? data) =>
            label.Show(BattlePreviewPopup_LootTooltip_Title_Term(lootSource, data));
        /// <summary>
        /// Tests the same key that the method above shows, since both get it from the Term method.
        /// Callers can ask here before they show a heading.
        /// </summary>
        public static bool Has_BattlePreviewPopup_LootTooltip_Title_Localized(LootSource lootSource, IAdditionalLootSourceData? data) =>
            HasValidTranslation(BattlePreviewPopup_LootTooltip_Title_Term(lootSource, data));

        public static void BattlePreviewPopup_LootTooltip_Source_Title(Localize title, LootSource lootSource, DropTableType? rewardDropTableType, IAdditionalLootSourceData? data)
        {
            // The data of an event goes before the kind of loot: a hero release shows its own
            // name, and a live event the title from its configuration. Without either, drafts have
            // a common title and the rest is named by source. The faction's id may be missing and
            // is then passed as an empty string.
            if (data is HeroReleaseEventAdditionalLootSourceData release) HeroReleaseScreenLoca.Name(title, release.FactionId ?? "");
            else if (data is LiveEventProgressionDataModule { config.TitleLocaKey: { } term }) title.Show(term);
            else title.Show(rewardDropTableType == DropTableType.Draft ? "UI/DraftReward_Tooltip_Title" : $"UI/BattlePreviewPopup_LootTooltip_Title_{lootSource}");
        }

        /// <summary>
        /// Picks the most specific text that fits. What an event brings goes before drafts, and
        /// those go before the kind of source. For damage to a boss the text names guild credits
        /// once the feature for them is unlocked. Until then, and also while _featureUnlocker is
        /// null, it names gold.
        /// </summary>
        public static void BattlePreviewPopup_LootTooltip_Source_Description(
            Localize description, LootSource lootSource, DropTableType? rewardDropTableType, IAdditionalLootSourceData? data, double probability)
        {
            // The general key for a source. Several branches below use it, and it is also what
            // remains when none of them applies.
            var term = $"UI/BattlePreviewPopup_LootTooltip_Source_Description_{lootSource}";
            // Needs points in the configuration and one of the three star sources. A campaign
            // event without points, or with another source, goes on to the later branches and is
            // described like other loot.
            if (data is CampaignEventAdditionalLootSourceData { PointsConfig: { } points } && lootSource is LootSource.Star1 or LootSource.Star2 or LootSource.Star3)
            {
                // The last arm is for three stars, as the condition above lets no other source
                // through. Two stars give the text 2Stars with the amount from star2.
                var (stars, amount) = lootSource switch { LootSource.Star1 => ("1Star", points.star1), LootSource.Star2 => ("2Stars", points.star2), _ => ("3Stars", points.star3) };
                description.Show($"CampaignEvents/Ce_BPP_Tooltip_Info_{stars}", ("AMOUNT", amount));
            }
            else if (data is HeroReleaseEventAdditionalLootSourceData) description.Show("UI/HeroReleaseEvent_ShortDescription");
            else if (data is LiveEventProgressionDataModule { config.ShortDescriptionLocaKey: { } own }) description.Show(own);
            else if (rewardDropTableType == DropTableType.Draft) description.Show("UI/DraftReward_Tooltip_Body");
            else if (lootSource == LootSource.BossDamage) description.Show(term, ("REWARD", Resources.ResourceNameTerm(_featureUnlocker?.HasUnlockedGuildLevelXpCreditsAndShop() == true ? ResourceType.guildCredits : ResourceType.gold, 10)));
            else if (data is LootOfTable && lootSource == LootSource.Chance) description.Show("UI/RewardMaybe_Text", ("PROBABILITY", FormatProbability(probability)));
            // A reward that was won does not contain its probability any more.
            else if (lootSource == LootSource.Chance && probability <= 0) description.Show("UI/BattlePreviewPopup_LootTooltip_Source_Description_ChanceWon");
            else if (lootSource == LootSource.Chance)
                description.Show(
                    data is HonorYourHeroesAdditionalLootSourceData ? "UI/BattlePreviewPopup_LootTooltip_Source_Description_HonorYourHeroesChance" : term,
                    ("PROBABILITY", FormatProbability(probability)));
            else description.Show(term);
        }

        /// <summary>
        /// Shows the plain chance beside the one with the mercy system, and the part that the
        /// system adds. The threshold goes in as a count and the three chances formatted, as in
        /// ShowMercy, but under other parameter names.
        /// </summary>
        public static void BattlePreviewPopup_LootTooltip_Source_Mercy(Localize info, PossibleReward reward) => info.Show(
            "UI/BattlePreviewPopup_LootTooltip_Source_Description_Chance_Mercy", ("MERCY_ACTIVATION_THRESHOLD", reward.MercyActivationThreshold),
            ("PROBABILITY", Numbers.Decimals(reward.Probability)), ("PROBABILITY_WITH_MERCY_SYSTEM", Numbers.Decimals(reward.ProbabilityWithMercySystem)),
            ("PROBABILITY_FROM_MERCY_SYSTEM", Numbers.Decimals(reward.ProbabilityFromMercySystem)));

        /// <summary>
        /// The switch binds more tightly than the +, so the prefix UI/ is put before whichever name
        /// is picked, and the arms leave it out. Summoning and its progress share one text. A
        /// source without an arm gets the generic text, so a new one works at once and can get its
        /// own later.
        /// </summary>
        public static string GetDelayedRewardsArrivedTextTerm(DelayedRewardsInboxItem rewardsInboxItem) => "UI/" + rewardsInboxItem.source switch
        {
            DelayedRewardsSource.SummoningPortal or DelayedRewardsSource.SummoningProgress => "PurchaseSummoningPortalRewardsArrived_PopupText",
            DelayedRewardsSource.HonorYourHeroes => "HonorYourHeroes_DelayedRewardsArrived_Description",
            DelayedRewardsSource.Purchase => "PurchaseRewardsArrived_PopupText",
            DelayedRewardsSource.BattlePass => "BattlePass_DelayedRewardsArrived_Description",
            DelayedRewardsSource.SyncPvp => "SyncPvp_DelayedRewardsArrived_Description",
            DelayedRewardsSource.ResetUnit => "UnitReset_DelayedRewardsArrived_Description",
            DelayedRewardsSource.LoyaltyProgramMilestoneReward => "LoyaltyProgramRewardsArrived_PopupText",
            DelayedRewardsSource.HomeScreenEvent => "HomeScreenEvent_DelayedRewardsArrived_Description",
            DelayedRewardsSource.CampaignEvent => "CampaignEvent_DelayedRewardsArrived_Description",
            _ => "Generic_DelayedRewardsArrived_Description",
        };

        public static void DelayedRewardsArrivedText(Localize label, DelayedRewardsInboxItem rewardsInboxItem)
        {
            var term = GetDelayedRewardsArrivedTextTerm(rewardsInboxItem);
            // The context decides and not the source: a name is passed only if the item brings the
            // unit that was reset. Otherwise the text is shown without a parameter.
            if (rewardsInboxItem.context is DelayedRewardsInboxItemUnitResetContext { unitId: { } unitId }) label.Show(term, ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
            else label.Show(term);
        }

        /// <summary>
        /// The tier's number is used as the value of a UnitRarity, so the tiers have to be in the
        /// same order as the rarities. The set counts from 0 and is shown from 1: index 2 gives
        /// set_number 3.
        /// </summary>
        public static void GuildBossSeasonEndRewardPopup_SuccessMessage(Localize title, TierIndex tierIndex, SetIndex setIndex) => title.Show(
            "UI/GuildBossSeasonEndRewardPopup_SuccessMessage", ("tier_rarity", Units.ColouredRarityNameTerm((UnitRarity)tierIndex.GetIntValue())), ("set_number", setIndex.GetIntValue() + 1));
        /// <summary>
        /// Shows a full key that the caller got from the chest's data. The name of the tier is
        /// written separately, by ChestScreen_ChestTier.
        /// </summary>
        public static void ChestScreen_ChestName(Localize label, string chestNameLocalizationTerm) => label.Show(chestNameLocalizationTerm);

        // Seasons of the arena. The text for a time with one unit differs from that with two.

        public static void Pvp_EndOfSeasonPopup_LeagueChangeText(Localize label, PvpLeagueChange leagueChange, int amountOfMissedSeasons)
        {
            // Written out by hand because the enum members are in lower case and the keys are not.
            // An unknown value throws, since there is no neutral text for it: a new kind of change
            // needs an arm and an entry.
            var change = leagueChange switch
            {
                PvpLeagueChange.up => "Up", PvpLeagueChange.down => "Down", PvpLeagueChange.stay => "Stay", PvpLeagueChange.missed => "Missed",
                _ => throw new ArgumentOutOfRangeException(nameof(leagueChange), leagueChange, null),
            };
            // The number of missed seasons is passed for all four changes, so that there is only
            // one call.
            label.Show($"UI/PvP_EndOfSeasonPopup_SeasonChange_{change}_Description", ("AMOUNT", amountOfMissedSeasons));
        }

        /// <summary>
        /// Two choices form the key, so four entries are needed, for example TwoValues_Short. Only
        /// null counts as a missing second time; an empty string picks TwoValues, unlike in Timer
        /// above. A missing one is passed as an empty TIME2.
        /// </summary>
        public static void Pvp_SeasonClock(Localize label, int seasonNumber, string time1, string? time2, bool isShort) => label.Show(
            $"UI/PvP_Screen_SeasonEndClock_{(time2 == null ? "OneValue" : "TwoValues")}{(isShort ? "_Short" : "")}", ("SEASON_NUMBER", seasonNumber), ("TIME", time1), ("TIME2", time2 ?? ""));
        /// <summary>
        /// Works by the same rule for null as the clock above, but has no short form and doesn't
        /// name the season.
        /// </summary>
        public static void Pvp_SeasonEndingClock(Localize label, string time1, string? time2) =>
            label.Show($"UI/PVP_Screen_SeasonEnding_Time_{(time2 == null ? "OneValue" : "TwoValues")}", ("TIME", time1), ("TIME2", time2 ?? ""));
        /// <summary>
        /// Keep the spelling of each key: it is PVP here and in the method above, but PvP in the
        /// season clock before them.
        /// </summary>
        public static void Pvp_GameMode_SeasonEndingClock(Localize label, string time1, string? time2) =>
            label.Show($"UI/PVP_GameMode_SeasonEndingClock_{(time2 == null ? "OneValue" : "TwoValues")}", ("TIME", time1), ("TIME2", time2 ?? ""));
        /// <summary>
        /// Having exactly the needed amount is enough: 5 of 5 gives the normal text, 4 of 5 the one
        /// for missing ingredients. Both show the same two numbers.
        /// </summary>
        public static void Ingredient_Amount(Localize label, int owned, int needed) =>
            label.Show(owned < needed ? "UI/Ingredient_Amount_Missing" : "UI/Ingredient_Amount", ("AMOUNT", owned), ("NEEDED_AMOUNT", needed));

        /// <summary>
        /// Three kinds of resources have a sentence for portals. The others get NotLocalized, as in
        /// the descriptions for other places below. A new kind of loot from portals has to be added
        /// here.
        /// </summary>
        public static void LootLocation_SummoningPortal_Description(Localize label, ResourceCategory resourceCategory) => label.Show(
            resourceCategory == ResourceCategory.Shards ? "UI/LootLocation_SummoningPortal_Shards_Description"
            : resourceCategory.IsAbilityToken() ? "UI/LootLocation_SummoningPortal_AbilityToken_Description"
            : resourceCategory.IsHeroAscensionOrb() ? "UI/LootLocation_SummoningPortal_HeroAscensionOrb_Description" : NotLocalized);

        /// <param name="grandAlliance">The alliance whose waves are meant; null for all.</param>
        public static void LootLocation_Waves_Description(Localize label, ResourceCategory resourceCategory, string? grandAlliance)
        {
            // Shards have just a text that names the track. Ability tokens have two, one for all
            // waves and one for a single track, so a null alliance picks the general one there.
            // The test for other resources stands in between, so that the last two branches deal
            // with tokens only.
            if (resourceCategory == ResourceCategory.Shards) label.Show("UI/LootLocation_Waves_Shards_Description", ("TRACK_NAME", WavesTrackTerm(grandAlliance ?? "")));
            else if (!resourceCategory.IsAbilityToken()) label.Show(NotLocalized);
            else if (grandAlliance == null) label.Show("UI/LootLocation_Waves_AbilityToken_Description");
            else label.Show("UI/LootLocation_Waves_AbilityToken_Track_Description", ("TRACK_NAME", WavesTrackTerm(grandAlliance)));
        }

        /// <summary>
        /// The global category holds many currencies, so gold needs the additional condition. Other
        /// global resources go on to the last arm.
        /// </summary>
        public static void LootLocation_TreasureBeach_Description(Localize label, ResourceCategory resourceCategory, ResourceType? resourceType) => label.Show(resourceCategory switch
        {
            ResourceCategory.Shards => "UI/LootLocation_TreasureBeachGameMode_Shards_Description",
            ResourceCategory.ItemAscensionResource => "UI/LootLocation_TreasureBeachGameMode_ForgeTokens_Description",
            ResourceCategory.Global when resourceType == ResourceType.gold => "UI/LootLocation_TreasureBeachGameMode_Gold_Description",
            _ => NotLocalized,
        });

        public static void LootLocation_GuildBoss_Description(Localize label, ResourceCategory resourceCategory, ResourceType? resourceType)
        {
            // The description is empty for guild coins, as every boss brings them.
            if (resourceCategory == ResourceCategory.Global && resourceType == ResourceType.guildCredits) label.SetRawText("");
            else
                label.Show(
                    resourceCategory == ResourceCategory.Shards ? "UI/LootLocation_GuildBoss_Shards_Description"
                    : resourceCategory.IsHeroAscensionOrb() ? "UI/LootLocation_GuildBoss_HeroAscensionOrb_Description" : NotLocalized);
        }

        /// <summary>Only shards have a text, as the arena brings nothing else.</summary>
        public static void LootLocation_Pvp_Description(Localize label, ResourceCategory resourceCategory)
        {
            // Shards and hero ascension orbs have a text. For other resources the label isn't
            // touched, not even with NotLocalized as in the neighbouring methods, so a reused
            // label keeps its old text.
            if (resourceCategory == ResourceCategory.Shards) label.Show("UI/LootLocation_Pvp_Shards_Description");
            else if (resourceCategory.IsHeroAscensionOrb()) label.Show("UI/LootLocation_Pvp_HeroAscensionOrb_Description");
        }

        /// <summary>
        /// The flag separates an event that is still to come from one that is running. The event's
        /// name is found by its theme.
        /// </summary>
        public static void LootLocation_HomeScreenEvent_Description(Localize label, bool isTeaser, string theme) => label.Show(
            isTeaser ? "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Teaser_HSE" : "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Active_HSE", ("HSE_NAME", HomeScreenEvents.GetNameTerm(theme)));
        /// <summary>
        /// Two flags give four keys, and _Featured comes last, as in Active_Featured. A portal
        /// event thus needs no parameters.
        /// </summary>
        public static void LootLocation_SummoningPortalEvent_Description(Localize label, bool isTeaser, bool isFeaturedUnit) =>
            label.Show($"UI/SpecialSummoningPortal_WhereToFind_SubHeader_{(isTeaser ? "Teaser" : "Active")}{(isFeaturedUnit ? "_Featured" : "")}");
        /// <summary>
        /// Builds the same key as CampaignTitleTerm but translates it at once, so the flyout gets
        /// finished text. Translate may give null. If the pattern of the titles changes, this line
        /// has to change as well.
        /// </summary>
        public static void LootLocation_Campaign_NotReached_Flyout(Localize label, CampaignType campaignType, string campaignId) =>
            label.Show("UI/LootLocation_Campaign_NotReached", ("CAMPAIGN_NAME", Translate($"Campaigns/{campaignType}_{campaignId}_name")));

        /// <param name="questModel">The quest; null when no single quest is meant.</param>
        public static void LootLocation_Quests_Shards_Description(Localize label, WhereToFindQuestLocation location, IQuestModel? questModel)
        {
            // These two places can belong to a certain quest, and the title of that quest is then
            // shown with its own progress. For other places the quest is ignored and the place is
            // part of the key. Numbers outside of the enum write nothing.
            if (location is WhereToFindQuestLocation.RegularQuest or WhereToFindQuestLocation.BattlePassQuest)
            {
                // Without a single quest the general sentence is shown, which is the same for
                // regular and battle pass quests.
                if (questModel == null) label.Show("UI/LootLocation_Quests_Description");
                else QuestScreen_QuestLocalization(label, questModel);
            }
            else if (Enum.IsDefined(location)) label.Show($"UI/LootLocation_Quests_{location}_Description");
        }

        /// <summary>
        /// The caller provides the words and the rarity only the style, as Rarity_ with the name of
        /// the enum member. So any text can be coloured, not just the name of the rarity itself.
        /// </summary>
        public static void ColouredRarityText(Localize label, Rarity rarity, string text) =>
            label.Show("Upgrades/ColouredRarityName", ("RARITY", text), ("RARITY_STYLE", $"Rarity_{rarity}"));

        /// <summary>Writes what the shop sells. For resources without a text the label is emptied.</summary>
        /// <param name="resourceCategory">The category of the resource; null for an upgrade.</param>
        public static void LootLocation_Shop_Description(Localize label, ResourceCategory? resourceCategory, ResourceType? resourceType) => label.Show(resourceCategory switch
        {
            null => "UI/LootLocation_Shop_Upgrade_Description",
            ResourceCategory.ItemAscensionResource => "UI/LootLocation_Shop_ForgeTokens_Description",
            ResourceCategory.Global when resourceType == ResourceType.gold => "UI/LootLocation_Shop_Gold_Description",
            { } category when category.IsAbilityToken() => "UI/LootLocation_Shop_AbilityToken_Description",
            _ => NotLocalized,
        });

        // Requirements of battles

        public static void BattleUnitDeploymentHud_CampaignRequiredFactions(Localize label, IReadOnlyList<string> factions)
        {
            // The placeholders count from 1, so the first faction in the list is FACTION1. The
            // order in the list is the order in the sentence.
            for (var i = 0; i < factions.Count; i++) label.SetParameter($"FACTION{i + 1}", Units.StylizedFactionNameTerm(factions[i]));
            // The number of factions is part of the key, because a sentence for two names differs
            // from one for three. Each number that a campaign can ask for needs an entry, and a
            // list without elements looks for the one that ends in _0.
            label.Term = $"UI/Campaign_Deployment_Header_RequiredFactions_{factions.Count}";
        }

        public static void BattleUnitDeploymentHud_CampaignRequiredUnits(Localize label, IReadOnlyList<string> units)
        {
            // The same scheme as for factions: UNIT1 is the first unit in the list, given by its
            // short name to save space.
            for (var i = 0; i < units.Count; i++) label.SetParameter($"UNIT{i + 1}", Units.UnitShortNameTerm(units[i]));
            // The longest list that the campaigns use decides how many of these entries are
            // needed. A longer one needs a new translation but no change here.
            label.Term = $"UI/Campaign_Deployment_Header_RequiredUnits_{units.Count}";
        }

        /// <summary>
        /// Lets the caller find out whether there is a text before it opens the flyout. The key is
        /// repeated from DeploymentHud_NotEnoughUnits_Flyout above, so change both together.
        /// </summary>
        public static bool DeploymentHud_NotEnoughUnits_Flyout_isDefined() => HasValidTranslation("UI/DeploymentHud_NotEnoughUnits_Flyout");

        // Effects of modifiers

        public static void BattleEndScreen_Pvp_PositionChange(Localize label, int positionChange, string? leagueVisualId) => label.Show(
            positionChange < 0 ? "UI/BattleEndScreen_Pvp_PositionChange_Negative" : "UI/BattleEndScreen_Pvp_PositionChange_Positive",
            ("POSITION_CHANGE", Math.Abs(positionChange)), ("LEAGUE_NAME", PvP.GetLeagueName(leagueVisualId)));
        /// <summary>
        /// The term carries the sign and the number loses it: spending 5 comes in as -5 and gives
        /// the negative text with AMOUNT 5. An amount of 0 takes the negative text too, as only
        /// values above 0 count as a gain.
        /// </summary>
        public static void ResourcesBar_ActionAmount(Localize label, int amount) =>
            label.Show(amount > 0 ? "UI/ResourcesBar_Action_Amount_Positive" : "UI/ResourcesBar_Action_Amount_Negative", ("AMOUNT", Math.Abs(amount)));
    }
}
