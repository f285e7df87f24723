/*
 * Describes how each operation of the event services becomes an event for the server. Kinds gives
 * the event type and, for some, the settings; _shared writes arguments of certain types as keys of
 * the data, and _bodies then reshapes the data of single operations. The entries of _bodies read,
 * rename and remove keys that come from the arguments, so the data must be filled before they run.
 * Kinds uses plain strings and _bodies uses nameof, so renaming a service method means changing
 * its key in Kinds by hand. Two operations may share a type, as the two stamina purchases do;
 * their bodies tell them apart by isAdRefresh.
 */
using KalnBattle;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

public partial class GameEvents
{
    /// <summary>The events by operation. Operations that aren't listed send nothing.</summary>
    public static IReadOnlyDictionary<string, EventKind> Kinds { get; } = new Dictionary<string, EventKind>
    {
        ["StartCampaignLocation"] = new("START_LOCATION"),
        ["CompleteCampaignLocation"] = new("COMPLETE_LOCATION"),
        ["FailCampaignLocation"] = new("FAIL_LOCATION"),
        ["RaidCampaignLocation"] = new("RAID_LOCATION"),
        ["ClaimCampaignStarsChest"] = new("CLAIM_CAMPAIGN_STARS_CHEST"),
        ["UnlockCampaign"] = new("UNLOCK_CAMPAIGN"),
        ["Cheat_ResetCampaignLevelTokens"] = new("CHEAT_RESET_CAMPAIGN_LEVEL_TOKENS"),
        ["AbortLocation"] = new("ABORT_LOCATION"),
        ["StartTreasureBeachLocation"] = new("START_TREASURE_BEACH_LOCATION"),
        ["CompleteTreasureBeachLocation"] = new("COMPLETE_TREASURE_BEACH_LOCATION"),
        ["StartWavesLocation"] = new("START_WAVES_LOCATION"),
        ["CompleteWavesLocation"] = new("COMPLETE_WAVES_LOCATION"),
        ["ClaimWavesLevelUp"] = new("CLAIM_WAVES_LEVEL_UP"),
        ["Cheat_ForwardWaves"] = new("CHEAT_FORWARD_WAVES"),
        ["Cheat_WavesLevel"] = new("CHEAT_WAVES_LEVEL"),
        ["ClaimRewardsOfHonorYourHeroes"] = new("CLAIM_HONOR_YOUR_HEROES"),
        ["StartCampaignEventLocation"] = new("START_CAMPAIGN_EVENT_LOCATION"),
        ["CompleteCampaignEventLocation"] = new("COMPLETE_CAMPAIGN_EVENT_LOCATION"),
        ["FailCampaignEventLocation"] = new("FAIL_CAMPAIGN_EVENT_LOCATION"),
        ["RaidCampaignEventLocation"] = new("RAID_CAMPAIGN_EVENT_LOCATION"),
        // These are final choices or paid starts. If the player was told that they failed, they must not happen later.
        ["SelectCampaignEvent"] = new("SELECT_CAMPAIGN_EVENT", GameEventSettings.isOnlineOnly),
        ["CheatCampaignEventSetCompletedBattleIndex"] = new("CHEAT_CAMPAIGN_EVENT_SET_COMPLETED_BATTLE_INDEX"),
        ["CheatCampaignEventResetCampaignState"] = new("CHEAT_CAMPAIGN_EVENT_RESET_CAMPAIGN_STATE"),
        ["GetPvps"] = new("GET_PVP_STATE"),
        ["LoadPvpLocation"] = new("LOAD_PVP_LOCATION"),
        ["StartPvpLocation"] = new("START_PVP_LOCATION"),
        ["CompletePvpLocation"] = new("COMPLETE_PVP_LOCATION"),
        ["FailPvpLocation"] = new("FAIL_PVP_LOCATION"),
        ["ClaimPvpSeasonEndReward"] = new("CLAIM_PVP_SEASON_END_REWARD"),
        ["ClaimPvpTierUpReward"] = new("CLAIM_PVP_TIER_REWARD"),
        ["StartSyncPvpLocation"] = new("START_SYNC_PVP_LOCATION"),
        ["ReimburseSyncPvpLocationCost"] = new("REIMBURSE_SYNC_PVP_START_LOCATION"),
        ["CompleteSyncPvpLocation"] = new("COMPLETE_SYNC_PVP_LOCATION"),
        ["FailSyncPvpLocation"] = new("FAIL_SYNC_PVP_LOCATION"),
        ["PurchaseSyncPvpEventRedemptionStaminaWithAdWatch"] = new("PURCHASE_SYNC_PVP_REDEMPTION_TOKEN"),
        ["PurchaseSyncPvpEventRedemptionStaminaWithResources"] = new("PURCHASE_SYNC_PVP_REDEMPTION_TOKEN"),
        ["CompleteFriendlyLocation"] = new("COMPLETE_FRIENDLY_MATCH_LOCATION"),
        ["UploadBattleReplay"] = new("UPLOAD_BATTLE_REPLAY"),
        ["GetGuildBossContributions"] = new("GET_GUILD_BOSS_CONTRIBUTIONS"),
        ["LoadGuildBossLocation"] = new("LOAD_GUILD_BOSS_LOCATION"),
        ["StartGuildBossLocation"] = new("START_GUILD_BOSS_LOCATION"),
        ["CompleteGuildBossLocation"] = new("COMPLETE_GUILD_BOSS_LOCATION"),
        ["ClaimGuildBossReward"] = new("CLAIM_GUILD_BOSS_REWARD"),
        ["ClaimGuildBossSeasonEndReward"] = new("CLAIM_GUILD_SEASON_END_REWARD"),
        ["UseGuildBossBomb"] = new("GUILD_BOSS_BOMB_USAGE"),
        ["Cheat_RefillGuildBossBombTokens"] = new("CHEAT_REFILL_GUILD_BOSS_BOMB_STAMINA"),
        ["Cheat_RefillGuildBossBattleTokens"] = new("CHEAT_REFILL_GUILD_BOSS_STAMINA"),
        ["GetGuildWarStatus"] = new("GET_GUILD_WAR_STATUS"),
        ["GetGuildWarActivityLogs"] = new("GET_GUILD_WAR_ACTIVITY_LOGS"),
        ["FetchGuildWarPreparationData"] = new("FETCH_GUILD_WAR_PREPARATION_DATA"),
        ["FetchGuildWarBattlefieldLevelGuildDistribution"] = new("FETCH_GUILD_WAR_BATTLEFIELD_LEVEL_GUILD_DISTRIBUTION"),
        ["PickBattlefieldLevel"] = new("PICK_GUILD_WAR_BATTLEFIELD_LEVEL"),
        ["SetDefensiveLineups"] = new("SET_GUILD_WAR_DEFENSIVE_LINEUPS"),
        ["SwapGuildWarZones"] = new("SWAP_GUILD_WAR_ZONES"),
        ["MoveGuildWarMember"] = new("MOVE_GUILD_WAR_MEMBER"),
        ["OccupyGuildWarZonePart"] = new("OCCUPY_GUILD_WAR_ZONE_PART"),
        ["LeaveGuildWarZonePart"] = new("LEAVE_GUILD_WAR_ZONE_PART"),
        ["LoadGuildWarsLocation"] = new("LOAD_GUILD_WAR_LOCATION", GameEventSettings.canAge),
        ["StartGuildWarsLocation"] = new("START_GUILD_WAR_LOCATION", GameEventSettings.canAge),
        ["CompleteGuildWarsLocation"] = new("COMPLETE_GUILD_WAR_LOCATION"),
        ["AbandonGuildWarsLocation"] = new("ABANDON_GUILD_WAR_LOCATION"),
        ["MarkGuildWarTarget"] = new("MARK_GUILD_WAR_TARGET"),
        ["RemoveGuildWarTarget"] = new("REMOVE_GUILD_WAR_TARGET"),
        ["SetGuildWarAutoOptIn"] = new("SET_GUILD_WAR_AUTO_OPT_IN"),
        ["SetGuildWarAutoPickBattlefieldLevel"] = new("SET_GUILD_WAR_AUTO_PICK_BATTLEFIELD_LEVEL"),
        ["SetTeamWipeoutSeen"] = new("GUILD_WAR_WIPE_SEEN"),
        ["ClaimGuildWarEndOfWarReward"] = new("CLAIM_GUILD_WAR_END_OF_WAR_REWARD"),
        ["ClaimGuildWarEndOfSeasonReward"] = new("CLAIM_GUILD_WAR_END_OF_SEASON_REWARD"),
        ["Cheat_StartGuildWarsEvent"] = new("CHEAT_CREATE_GUILD_WAR_EVENT"),
        ["Cheat_EndGuildWar"] = new("CHEAT_END_GUILD_WAR"),
        ["Cheat_UnexhaustGuildWarsUnits"] = new("CHEAT_UNEXHAUST_GUILD_WAR_UNITS"),
        ["Cheat_SetGuildWarAttempts"] = new("CHEAT_SET_GUILD_WAR_ATTEMPTS"),
        ["Cheat_StartGuildWarsPrepEvent"] = new("CHEAT_CREATE_GUILD_WAR_PREP_EVENT"),
        ["Cheat_RandomizeGuildWarPrepWarZones"] = new("CHEAT_RANDOMIZE_GUILD_WAR_PREP_WARZONES"),
        ["Cheat_GuildWarPrepDeployMembers"] = new("CHEAT_GUILD_WAR_PREP_DEPLOY_MEMBERS"),
        ["Cheat_SetGuildWarPrepEventEnded"] = new("CHEAT_SET_GUILD_WAR_PREP_ENDED"),
        ["Cheat_RevealGuildWarZones"] = new("CHEAT_REVEAL_GUILD_WAR_ZONES"),
        ["Cheat_DefeatGuildWarLineUps"] = new("CHEAT_DEFEAT_GUILD_WAR_LINEUPS"),
        ["GetLiveEvents"] = new("GET_LIVE_EVENTS", GameEventSettings.resetRetryTimers),
        ["StartLiveEvent"] = new("START_LIVE_EVENT"),
        ["StartLinearHeroEvent"] = new("START_LINEAR_HERO_EVENT"),
        ["StartLinearHeroEventLocation"] = new("START_LINEAR_HERO_EVENT_LOCATION"),
        ["CompleteLinearHeroEventLocation"] = new("COMPLETE_LINEAR_HERO_EVENT_LOCATION"),
        ["FailLinearHeroEventLocation"] = new("FAIL_LINEAR_HERO_EVENT_LOCATION"),
        ["ClaimLinearHeroEventMilestone"] = new("CLAIM_LINEAR_HERO_EVENT_MILESTONE_REWARD"),
        ["PurchaseLinearHeroEventStamina"] = new("PURCHASE_LINEAR_HERO_EVENT_STAMINA"),
        ["PurchaseLiveEventStamina"] = new("PURCHASE_LIVE_EVENT_STAMINA"),
        ["LoadLegendaryEventLocation"] = new("LOAD_LEGENDARY_HERO_EVENT_LOCATION", GameEventSettings.canAge),
        ["StartLegendaryEventLocation"] = new("START_LEGENDARY_HERO_EVENT_LOCATION"),
        ["CompleteLegendaryEventLocation"] = new("COMPLETE_LEGENDARY_HERO_EVENT_LOCATION"),
        ["ClaimTieredProgressRewards"] = new("CLAIM_TIERED_PROGRESS_REWARDS"),
        ["Cheat_SetTieredProgressRewardProgress"] = new("CHEAT_SET_TIERED_PROGRESS_REWARD_PROGRESS"),
        ["FinishBattlePass"] = new("FINISH_BATTLE_PASS"),
        ["ClaimClaimableReward"] = new("CLAIM_CLAIMABLE_REWARD"),
        ["SelectMowEventUnit"] = new("SELECT_MOW_EVENT_UNIT", GameEventSettings.isOnlineOnly),
        ["StartMowEventRun"] = new("START_MOW_EVENT_RUN", GameEventSettings.isOnlineOnly),
        ["EndMowEventRun"] = new("END_MOW_EVENT_RUN"),
        ["StartMachinesOfWarEventLocation"] = new("START_MOW_EVENT_LOCATION"),
        ["EndMachinesOfWarEventLocation"] = new("COMPLETE_MOW_EVENT_LOCATION"),
        ["RaidMachinesOfWarEventLocation"] = new("RAID_MOW_EVENT_LOCATION"),
        ["ClaimMachineOfWarEventTieredChest"] = new("CLAIM_MOW_EVENT_TIERED_REWARD"),
        ["ClaimMachineOfWarEnhancement"] = new("CLAIM_MOW_EVENT_ENHANCEMENT"),
        ["StartLiveEventSurvivalLocation"] = new("START_SURVIVAL_EVENT_LOCATION"),
        ["EndLiveEventSurvivalLocation"] = new("COMPLETE_SURVIVAL_EVENT_LOCATION"),
        ["Cheat_SurvivalBoost"] = new("CHEAT_SURVIVAL_BOOST"),
        ["ApplyUpgrade"] = new("APPLY_UPGRADE"),
        ["CraftUpgrade"] = new("CRAFT_UPGRADE"),
        ["CheatAddUpgrade"] = new("CHEAT_ADD_UPGRADE"),
        ["PromoteUnit"] = new("PROMOTE"),
        ["EvolveUnit"] = new("EVOLVE"),
        ["ResetUnit"] = new("RESET_UNIT"),
        ["PreviewResetUnit"] = new("RESET_UNIT_PREVIEW"),
        ["ConsumeXpBook"] = new("CONSUME_XP_BOOK"),
        ["UpgradeAbility"] = new("UPGRADE_ABILITY"),
        ["EquipItem"] = new("EQUIP_ITEM"),
        ["UnequipItem"] = new("UNEQUIP_ITEM"),
        ["UpgradeItem"] = new("UPGRADE_ITEM"),
        ["DustItems"] = new("DUST_ITEMS"),
        ["AscendItem"] = new("ASCEND_ITEM_2"),
        ["ClaimAscendItem"] = new("CLAIM_ASCEND_ITEM"),
        ["Cheat_UnitStats"] = new("CHEAT_UNIT_STATS"),
        ["Cheat_GenerateEquipment"] = new("CHEAT_EQUIP_ITEM"),
        ["ConvertUnitShardsToElderShopCurrency"] = new("CONVERT_UNIT_SHARDS"),
        ["CraftResource"] = new("CRAFT_RESOURCE"),
        ["Debug_GetUnitStats"] = new("DEBUG_GET_UNIT_STATS"),
        ["ClaimPowerLevelUp"] = new("CLAIM_POWER_LEVEL_UP"),
        ["ChangePlayerName"] = new("CHANGE_PLAYER_NAME"),
        ["ChangePlayerAvatar"] = new("CHANGE_PLAYER_AVATAR"),
        ["ChangePlayerProfile"] = new("CHANGE_PLAYER_PROFILE"),
        ["RegisterFunnelStep"] = new("REGISTER_FUNNEL_STEP"),
        ["MarkAsSeen"] = new("ADD_SEEN"),
        ["AcceptTerms"] = new("ACCEPT_TERMS"),
        ["AddTimedReminderTimestamp"] = new("ADD_TIMED_REMINDER_TIMESTAMP"),
        ["SetLanguageCode"] = new("SET_LANGUAGE_CODE"),
        ["SetDeviceIdentifiers"] = new("SET_DEVICE_IDENTIFIERS"),
        ["UpdatePushToken"] = new("UPDATE_PUSH_TOKEN"),
        ["RefreshState"] = new("REFRESH_STATE"),
        ["RequestAccountDeletion"] = new("REQUEST_ACCOUNT_DELETION"),
        ["ConfirmUserRequestToBeForgotten"] = new("RTBF_CONFIRM_DELETION"),
        ["CancelUserRequestToBeForgotten"] = new("RTBF_CANCEL_DELETION"),
        ["PurchaseProduct"] = new("PURCHASE_PRODUCT"),
        ["GetMerchantProducts"] = new("GET_MERCHANT_PRODUCTS"),
        ["PurchaseMerchantProduct"] = new("PURCHASE_MERCHANT_PRODUCT"),
        ["UnlockProduct"] = new("UNLOCK_PRODUCT"),
        ["PurchaseOfferProduct"] = new("PURCHASE_OFFER_PRODUCT"),
        ["ShowOfferProduct"] = new("SHOW_OFFER_PRODUCT"),
        ["ClaimDelayedPurchase"] = new("CLAIM_DELAYED_PURCHASE"),
        ["ClaimDelayedRewards"] = new("CLAIM_DELAYED_REWARDS"),
        ["PurchaseStaminaTier"] = new("PURCHASE_STAMINA_TIER"),
        ["SummonFromPortal"] = new("SUMMON_FROM_PORTAL"),
        ["ClaimDraftRewards"] = new("CLAIM_DRAFT_REWARDS"),
        ["Cheat_SetMercyState"] = new("CHEAT_SET_MERCY_STATE"),
        ["CreateGuild"] = new("CREATE_GUILD"),
        ["EditGuild"] = new("EDIT_GUILD_2"),
        ["ApplyJoinGuild"] = new("JOIN_GUILD"),
        ["RequestToJoinGuild"] = new("APPLY_TO_GUILD"),
        ["CancelJoinGuildRequest"] = new("CANCEL_GUILD_JOIN_REQUEST"),
        ["AcceptJoinGuildRequest"] = new("ACCEPT_GUILD_JOIN_REQUEST"),
        ["RejectJoinGuildRequest"] = new("REJECT_GUILD_JOIN_REQUEST"),
        ["GetJoinGuildRequests"] = new("GET_JOIN_GUILD_REQUESTS"),
        ["GetGuildState"] = new("GET_GUILD_STATE"),
        ["GuildCreateGiftRequest"] = new("GUILD_CREATE_GIFT_REQUEST"),
        ["GuildDonateToGiftRequest"] = new("GUILD_DONATE_TO_GIFT_REQUEST"),
        ["ClaimGuildLevelUp"] = new("CLAIM_GUILD_LEVEL_UP"),
        ["ClaimGuildQuest"] = new("CLAIM_GUILD_QUEST"),
        ["FetchQuestParticipants"] = new("FETCH_QUEST_PARTICIPANTS"),
        ["FetchQuests"] = new("FETCH_QUESTS"),
        ["ReplaceQuest"] = new("REPLACE_QUEST"),
        ["ClaimQuest"] = new("CLAIM_QUEST"),
        ["ClaimDailyLoginBonus"] = new("CLAIM_DAILY_LOGIN_BONUS"),
        ["AddQuest"] = new("ADD_QUEST"),
        ["ClaimQuestLevelUp"] = new("CLAIM_QUEST_LEVEL_UP"),
        ["ClaimAchievement"] = new("CLAIM_ACHIEVEMENT"),
        ["GetLeaderboardState"] = new("GET_LEADERBOARD_STATE"),
        ["ClaimLeaderboardReward"] = new("CLAIM_LEADERBOARD_REWARD"),
        ["ClaimLeaderboardTierReward"] = new("CLAIM_LEADERBOARD_TIER_REWARD"),
        ["Cheat_SetLoyaltyTierAndPoints"] = new("CHEAT_SET_LOYALTY_TIER_AND_POINTS"),
        ["Cheat_AddUnclaimedLoyaltyPoints"] = new("CHEAT_ADD_LOYALTY_POINTS"),
        ["Cheat_ClaimUnclaimedLoyaltyPoints"] = new("CHEAT_CLAIM_UNCLAIMED_LOYALTY_POINTS", HasBody: true),
        ["Cheat_ClaimLoyaltyMilestone"] = new("CHEAT_CLAIM_LOYALTY_MILESTONE"),
        ["FetchInbox"] = new("FETCH_INBOX"),
        ["ReadInboxItem"] = new("READ_INBOX_ITEM"),
        ["DeleteInboxItem"] = new("DELETE_INBOX_ITEM"),
        ["ClaimInboxItem"] = new("CLAIM_INBOX_ITEM"),
        ["FetchReferralState"] = new("FETCH_REFERRAL", HasBody: true),
        ["RegisterInstallReferrer"] = new("REGISTER_INSTALL_REFERRER"),
        ["RedeemPromoCode"] = new("REDEEM_PROMO_CODE"),
        ["UpdateNewsPostDetails"] = new("UPDATE_NEWS_POST_DETAILS"),
        ["AssignToExperimentGroup"] = new("ASSIGN_TO_EXPERIMENT_GROUP"),
        ["AcknowledgeExperimentGroup"] = new("ACKNOWLEDGE_EXPERIMENT_GROUP"),
        ["Cheat_GetAllExperiments"] = new("CHEAT__LIST_ALL_EXPERIMENTS"),
        ["SetDebugData"] = new("SET_DEBUG_DATA"),
        ["Cheat_Reset"] = new("CHEAT_RESET_HERO"),
        ["Cheat_FastForwardBattles"] = new("CHEAT_FORWARD_CAMPAIGN_BATTLES"),
        ["Cheat_ListStateTransferUsers"] = new("ADMIN_LIST_STATE_TRANSFER_USERS", HasBody: true),
        ["Cheat_StateTransfer"] = new("CHEAT_INIT_STATE_TRANSFER"),
        ["GetPvpLeaderboard"] = new("GET_PVP_LEADERBOARD_2"),
        ["GetPvpTrophyLeaderboard"] = new("GET_PVP_TROPHY_LEADERBOARD"),
        ["GetLeaderboard"] = new("GET_LEADERBOARD"),
        ["GetPlayerProfile"] = new("GET_PLAYER_INFO"),
        ["GetTransferCode"] = new("GET_TRANSFER_CODE"),
        ["Cheat_SetTransferCode"] = new("CHEAT_SET_TRANSFER_CODE"),
        ["ListGuilds"] = new("LIST_GUILDS"),
        ["ViewGuild"] = new("VIEW_GUILD_2"),
        ["LeaveGuild"] = new("LEAVE_GUILD"),
        ["DisbandGuild"] = new("DISBAND_GUILD"),
        ["KickGuildMember"] = new("KICK_GUILD_MEMBER_2"),
        ["SetGuildMemberRole"] = new("SET_GUILD_MEMBER_ROLE"),
        ["SendGuildChatMessage"] = new("SEND_GUILD_CHAT_MESSAGE_2"),
        ["GetGuildSeasonLeaderboard"] = new("GET_GUILD_SEASON_LEADERBOARD"),
        ["GetGuildWarLeaderboard"] = new("GET_GUILD_WAR_LEADERBOARD"),
        ["PostReplay"] = new("POST_REPLAY"),
        ["FetchReplay"] = new("FETCH_REPLAY"),
        ["GetBattleVersions"] = new("GET_BATTLE_VERSIONS"),
        ["GameCenterConnect"] = new("GAME_CENTER_CONNECT"),
        ["GameCenterDisconnect"] = new("GAME_CENTER_DISCONNECT"),
        ["GoogleConnect"] = new("GOOGLE_CONNECT"),
        ["GooglePlayDisconnect"] = new("GOOGLE_DISCONNECT"),
        ["VellIdLogin"] = new("VELLID_LOGIN"),
        ["VellIdConnect"] = new("VELLID_CONNECT"),
        ["VellIdDisconnect"] = new("VELLID_DISCONNECT"),
        ["TransferCodeConnect"] = new("TRANSFER_CODE_CONNECT"),
    };

    /// <summary>The settings whose last argument about cheats is only for the server's check, and not a part of the event.</summary>
    private static readonly HashSet<string> _cheatInSettings =
    [
        nameof(IGameEventService.LoadGuildWarsLocation), nameof(IAccountEventService.GameCenterConnect), nameof(IAccountEventService.GoogleConnect), nameof(IAccountEventService.VellIdLogin),
        nameof(IAccountEventService.VellIdConnect), nameof(IAccountEventService.TransferCodeConnect),
    ];

    /// <summary>The types of arguments that are written as several keys.</summary>
    private static readonly Dictionary<Type, Action<JObject, object>> _shared = new()
    {
        [typeof(SendPlayerPowerConcern)] = (data, value) => data["totalPlayerPower"] = ((SendPlayerPowerConcern)value).TotalPlayerPower.Get(),
        [typeof(TrackPurchaseLocationConcern)] = (data, value) =>
        {
            // As in the other entries, the cast relies on the value having been chosen by the type
            // that is the entry's key. Under a wrong key it would throw an InvalidCastException.
            // The place is asked for here, while the data is being built, and not when the
            // argument is created.
            var place = (TrackPurchaseLocationConcern)value;
            // A missing place causes an error in the log.
            data["locationType"] = place.LocationType.Get().ToString();
            // The ID is written as Get returns it, while the type above is turned into text first,
            // so the server reads the type by its textual form.
            data["locationId"] = place.LocationId.Get();
        },
        [typeof(CompleteLocationParameterHelper)] = (data, value) =>
        {
            // The result of a finished battle. Its Score and NewReinforcementShield are not among
            // the keys below; the entry of EndLiveEventSurvivalLocation in _bodies adds them for
            // the one event that needs them.
            var end = (CompleteLocationParameterHelper)value;
            // Merging puts the values next to the keys of the other arguments instead of into an
            // object of their own. With the default settings of Json.NET, a value replaces an
            // existing one of the same name, but a null doesn't, and an array is appended to an
            // existing array. The property names of the anonymous object are the names of the
            // keys, so renaming one changes the event, and also breaks the entries of _bodies that
            // look for "turnsPlayed", "seed" and others by name.
            data.Merge(ServerJson.ToToken(new
            {
                seed = end.Seed, battleDuration = end.BattleDuration, turnsPlayed = end.TurnsPlayed, taskProgress = end.TaskProgress, trackerChanges = end.TrackerChanges,
                heroDetails = end.HeroDetails, machineOfWarDetails = end.MachineOfWarDetails, unitsXp = end.UnitsXp, heroHP = end.HeroHp, enemyHP = end.EnemyHp, battleId = end.BattleId,
                lootMultiplierPct = end.LootMultiplierPct, rewards = end.Rewards, unitsKilled = end.UnitsKilled, machineOfWarAmmoUsed = end.MachinesOfWarAmmoUsed, replay = end.Replay,
            }));
            // An enemy that was removed by a cheat isn't beaten.
            if (end.End.IsCheat) data["isCheat"] = true;
        },
        [typeof(ResourceAmount)] = (data, value) =>
        {
            // In contrast to the other types here, the amount isn't spread over the data but stays
            // one object under the fixed key "recipe", whatever the parameter is called. Two such
            // arguments in one operation would therefore overwrite each other.
            var recipe = (ResourceAmount)value;
            // The category is converted to the text that the configuration uses, so the server
            // gets the same form as in its configuration data. An amount of 3 is written as an
            // object with the category, the ID and the number 3.
            data["recipe"] = ServerJson.ToToken(new ResourceConfigDto { category = recipe.Category.ToConfigString(), id = recipe.Id!, amount = recipe.Amount });
        },
        [typeof(ILootBattleState)] = (data, value) =>
        {
            // Only three values of the battle's state are sent, under fixed keys. A new member of
            // ILootBattleState doesn't reach the server until it gets a line here.
            var loot = (ILootBattleState)value;
            // The generated rewards and the rewards below are written separately, under keys of
            // their own, so neither list replaces the other in the event.
            data["generatedNpcLootRewards"] = ServerJson.ToToken(loot.GeneratedNpcLootRewards);
            // Like the generated rewards, these go through ServerJson, so that they get the same
            // format as the rest of the data for the server.
            data["npcLootRewards"] = ServerJson.ToToken(loot.NpcLootRewards);
            // The seed is a simple value that Json.NET converts by itself, so it needs no
            // ServerJson.
            data["npcLootRewardsSeed"] = loot.NpcLootRewardsSeed;
        },
        [typeof(AItemId)] = (data, value) => WriteItem(data, (AItemId)value),
        [typeof(ItemInventoryId)] = (data, value) => WriteItem(data, (ItemInventoryId)value),
        [typeof(PvpEncounterId)] = (data, value) => data.Merge(ServerJson.ToToken(value)),
    };

    /// <summary>The operations whose data differs from their arguments.</summary>
    private static readonly Dictionary<string, Action<JObject, object?[]>> _bodies = new()
    {
        [nameof(IGameEventService.StartPvpLocation)] = (data, _) => data["matchId"] = "",
        [nameof(IGameEventService.CompleteFriendlyLocation)] = (data, _) => data.Remove("outcome"),
        [nameof(IGameEventService.CompleteGuildBossLocation)] = (data, _) =>
        {
            // The server expects the number of rounds under the name "turnsPlayed". A value that
            // the battle's result has already written there is overwritten: with turnsPlayed 9 and
            // roundsPlayed 4, the event says turnsPlayed 4. The copy has to come before the
            // removal below, or there would be nothing left to copy.
            data["turnsPlayed"] = data["roundsPlayed"];
            // The count is sent under one name only. Json.NET has copied the token, because it
            // already belonged to another property, so the removal doesn't affect "turnsPlayed".
            data.Remove("roundsPlayed");
        },
        [nameof(IGameEventService.CompleteGuildWarsLocation)] = (data, _) =>
        {
            // Takes out seven keys that CompleteLocationParameterHelper writes for battles in
            // general. Others, such as "battleId", "unitsKilled" and "replay", stay in the event.
            // Removing a key that doesn't exist does nothing, so a key that is renamed in _shared
            // but not here would be sent without any error.
            foreach (var key in new[] { "seed", "battleDuration", "turnsPlayed", "heroHP", "enemyHP", "lootMultiplierPct", "rewards" }) data.Remove(key);
        },
        [nameof(IGameEventService.EndLiveEventSurvivalLocation)] = (data, arguments) =>
        {
            // Reads the argument itself, because the score and the shield are missing from the
            // data that _shared wrote. The argument is found by its type, so its position among
            // the parameters doesn't matter; if there is none, or it is null, First throws an
            // InvalidOperationException.
            var report = arguments.OfType<CompleteLocationParameterHelper>().First();
            (data["score"], data["newReinforcementShield"]) = (report.Score, report.NewReinforcementShield);
        },
        [nameof(IGameEventService.PurchaseSyncPvpEventRedemptionStaminaWithAdWatch)] = (data, _) => data.Merge(JObject.Parse("{'isAdRefresh': true, 'isCheat': false}")),
        [nameof(IGameEventService.PurchaseSyncPvpEventRedemptionStaminaWithResources)] = (data, _) => data.Merge(JObject.Parse("{'isAdRefresh': false, 'isCheat': false}")),
        [nameof(IGameEventService.Cheat_GenerateEquipment)] = (data, arguments) => data["rarity"] = (int)(ItemRarity)arguments[1]!,
        [nameof(IGameEventService.PreviewResetUnit)] = (data, _) => data["isCheat"] = false,
        [nameof(IGameEventService.MarkAsSeen)] = (data, _) => data.ReplaceAll(new JProperty("seen", new JArray(data["key"]!))),
        [nameof(IGameEventService.GetGuildState)] = (data, _) =>
        {
            // The event asks the opposite question, so the value is turned round: includeRank true
            // becomes excludeRank false. The key "includeRank" must be there, since the cast
            // throws without it. It comes from the parameter's name, so renaming the parameter
            // would break this line.
            data["excludeRank"] = !(bool)data["includeRank"]!;
            // Must follow the line above, which still reads the key. Afterwards the event contains
            // only the negated form.
            data.Remove("includeRank");
        },
        [nameof(IGameEventService.PurchaseProduct)] = (data, _) =>
        {
            // Collects the details of the purchase in an object of their own, while the other
            // arguments stay at the top level. For example, costAmount 5 and amount 1 leave the
            // top level and become purchaseContext with costAmount 5 and amount 1.
            JObject context = [];
            foreach (var key in new[] { "context", "costType", "costAmount", "amount" })
            {
                // Skips a key that isn't in the data, so the context doesn't get an empty entry
                // for it. A key that is there with a JSON null is still a token, so it is moved
                // like the others.
                if (data[key] is not { } value) continue;
                // The loop runs over the fixed names and not over the data, so keys can be removed
                // while it runs. The token stays available in the local variable.
                data.Remove(key);
                // Each value keeps its name inside the new object. The argument "context" thus
                // ends up one level deeper, as the entry "context" of "purchaseContext".
                context[key] = value;
            }
            // Written even if none of the four keys was found; the event then has an empty object
            // here rather than no key. It is added after the loop, when the moved keys are gone
            // from the top level.
            data["purchaseContext"] = context;
        },
        [nameof(IGameEventService.AddQuest)] = (data, _) =>
        {
            // Divides by 1000, which turns milliseconds into seconds. The division is between
            // whole numbers and drops the rest, so 90500 becomes 90. Without an end time the key
            // stays absent, and no 0 is written that could be taken for a time.
            if (data["validUntil"] is { } until) data["validUntil"] = (long)until / 1000;
        },
        [nameof(IGameEventService.SetDebugData)] = (data, _) => data.ReplaceAll((object[])[
            new JProperty("timeTravel", new JObject
            {
                ["offsetBySeconds"] = data["offsetBySeconds"], ["updatePlayerActivity"] = false, ["frozenInTimeAt"] = data["frozenInTimeAt"],
            }),
            new JProperty("liveEvent", new JObject { ["segments"] = data["segments"] }),
            new JProperty("liveEventEvaluation", new JObject { ["suppressLiveEventEvaluation"] = data["suppressLiveEventEvaluation"] })]),
    };

    /// <summary>Writes an item, by its own ID or by the kind of its stack.</summary>
    private static void WriteItem(JObject data, AItemId item)
    {
        // An item with an identity of its own is named by "itemId" alone, and a stack by its kind
        // and level together: a stack of level 3 gives "itemConfigId" and "level" 3, but no
        // "itemId". The level is converted to a number, so it isn't sent as a name. Any other kind
        // of ID, and null, writes nothing and causes no error, so a new subclass of AItemId needs
        // a branch here. The keys are fixed, so an event can carry one item of each form.
        if (item is ItemInstanceId instance) data["itemId"] = ServerJson.ToToken(instance.UID);
        else if (item is ItemInventoryId stack) (data["itemConfigId"], data["level"]) = (ServerJson.ToToken(stack.ConfigId), (int)stack.Level);
    }
}

/// <summary>The events that only developers' tools use.</summary>
public interface IGameEventTools
{
    /// <summary>Deletes all of the player's data on the server.</summary>
    void Cheat_Reset();
    /// <summary>
    /// The method's name is the key in Kinds, where it leads to CHEAT_FORWARD_CAMPAIGN_BATTLES. An
    /// operation without an entry there sends nothing, so after a rename that misses the table this
    /// call would have no effect and give no error. The same holds for the other methods of this
    /// interface.
    /// </summary>
    void Cheat_FastForwardBattles(CampaignType campaignType, string campaignId, int targetLevelIndex, int stars, bool autoPowerLevelUp);
    /// <summary>
    /// The callback is the only parameter, so no argument supplies data for the event; its entry in
    /// Kinds sets HasBody, as do those of FetchReferralState and Cheat_ClaimUnclaimedLoyaltyPoints.
    /// The type there begins with ADMIN and not with CHEAT, so types can't be derived from the
    /// names of the operations.
    /// </summary>
    void Cheat_ListStateTransferUsers(EventCallback<ListStateTransferUsersResponseDto>? callback);

    /// <summary>Copies another player's state to this player on the server.</summary>
    void Cheat_StateTransfer(string userIdToTransfer, string? sourceSystem, EventCallback? callback);
}
