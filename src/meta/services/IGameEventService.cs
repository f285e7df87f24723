/*
 * Passes what the player does in battles, progression, shop, guilds and live events on to the
 * server. The reporting methods return nothing, so a caller learns a result only through the
 * callback, and a method that takes none offers it no result here. Battles share a path: some
 * modes are loaded first, then a start call brings the battle id and the units, and a closing call
 * brings a report helper and names the place again. Seeds and quest changes travel in the same
 * call, so they must belong to the same local change.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Reports the player's actions to the server. The caller has already changed the state and asked for a save; the server repeats the draws from the seed. Events are queued and sent later; a callback gets the result.
/// </summary>
public interface IGameEventService
{
    /// <summary>Whether there is a connection now.</summary>
    bool IsOnline();

    /// <summary>
    /// The battle id is passed here, but the calls that complete or fail the location take none as
    /// a separate argument. They name the place by location index, campaign type and campaign id,
    /// so these three must stay the same through the battle.
    /// </summary>
    void StartCampaignLocation(
        int locationIndex, int lineupIndex, int battleId, StartBattleSource battleSource, List<HeroDetailDto>? units, bool whereToFind,
        CampaignType campaignType, string campaignId, EventCallback? callback);
    void CompleteCampaignLocation(
        CompleteLocationParameterHelper report, int locationIndex, int stars, bool gotLightningVictory, bool whereToFind, CampaignType campaignType, string campaignId, int difficultyIndex,
        EventCallback<NoDataResponseDto>? callback);
    /// <summary>
    /// A lost battle has its own method, which takes no stars, lightning victory or difficulty.
    /// Report a loss here and not as a completion with zero stars.
    /// </summary>
    void FailCampaignLocation(
        CompleteLocationParameterHelper report, int locationIndex, CampaignType campaignType, string campaignId, EventCallback<NoDataResponseDto>? callback);
    /// <summary>
    /// A raid has no start call, and so takes neither battle id nor units. This one event carries
    /// the seed, the rewards and the progress; the rewards must be those drawn from this seed, as
    /// the server repeats the draw.
    /// </summary>
    void RaidCampaignLocation(
        int locationIndex, int seed, List<QuestChangeDto>? taskProgress, List<TrackerChangeDto>? trackerChanges, bool whereToFind, CampaignType campaignType,
        string campaignId, List<Reward>? rewards, int difficultyIndex, EventCallback<RaidCampaignLocationResponseDto>? callback);
    void ClaimCampaignStarsChest(int partIndex, int seed, CampaignType campaignType, string campaignId, List<QuestChangeDto>? taskProgress);
    void UnlockCampaign(CampaignType campaignType, string campaignId, bool isCheat);
    void Cheat_ResetCampaignLevelTokens(CampaignType campaignType, string campaignId, int locationIndex);
    /// <summary>
    /// Serves several game modes, so the mode is an argument and the live event is null for battles
    /// outside of one. There is no report helper: the battle is described by its id, start time,
    /// used ammo and heroes. The start is a plain DateTime, whose type does not name the server's
    /// clock as Timestamp does.
    /// </summary>
    void AbortLocation(
        int battleId, GameMode gameMode, LiveEventId? liveEventId, DateTime battleStartedOn, int munitionsAmmoUsed, List<HeroDetailDto>? heroDetails);
    void StartTreasureBeachLocation(int trackIndex, List<HeroDetailDto>? units, int battleId, EventCallback? callback);
    /// <summary>
    /// This mode has no separate method for a failure; the outcome argument tells how the battle
    /// ended. The loot state is handed over as the battle's own interface, not as a DTO.
    /// </summary>
    void CompleteTreasureBeachLocation(
        CompleteLocationParameterHelper report, int trackIndex, bool maxTurnsReached, int outcome, ILootBattleState battleState, int damageDealt, string? lootBreadcrumbs);
    void StartWavesLocation(
        int trackIndex, int tierIndex, int battleIndex, List<HeroDetailDto>? units, bool whereToFind, int battleId,
        EventCallback<StartWavesLocationResponseDto>? callback);
    /// <summary>
    /// Track, tier and battle index together name the place and must equal those of the start. All
    /// three are ints, so the compiler does not notice if they are swapped. The completed waves are
    /// flags by position here, while the survival event lists ints.
    /// </summary>
    void CompleteWavesLocation(
        CompleteLocationParameterHelper report, int trackIndex, int tierIndex, int battleIndex, int outcome, bool[] completedWaves, List<string> lineup, List<string> spawned,
        List<string> died);
    void ClaimWavesLevelUp(int seed, List<QuestChangeDto>? taskProgress);
    void Cheat_ForwardWaves(int trackIndex, int tierIndex, int battleIndex);
    void Cheat_WavesLevel(Level level, int xp);
    /// <summary>
    /// Takes no seed, unlike most claims with a random reward, so the caller has no draw to share;
    /// the reward comes with the response.
    /// </summary>
    void ClaimRewardsOfHonorYourHeroes(int id, string unitId, EventCallback<DelayedRewardResponseDto>? callback);
    void StartCampaignEventLocation(
        int locationIndex, int battleId, StartBattleSource battleSource, List<HeroDetailDto>? units, bool cameFromWhereToFind, string campaignId,
        LiveEventId liveEventId, int lineupIndex, EventCallback? callback);
    /// <summary>
    /// Needs both ids: the live event and the campaign within it. Unlike the failure below, it also
    /// carries mastery level and score breakdown, so the score has to be worked out before this
    /// call.
    /// </summary>
    void CompleteCampaignEventLocation(
        CompleteLocationParameterHelper report, int locationIndex, int stars, bool gotLightningVictory, bool cameFromWhereToFind, string campaignId,
        int difficultyIndex, LiveEventId liveEventId, int masteryLevel, CampaignEventBattleScoreBreakdownDto scoreBreakdown);
    void FailCampaignEventLocation(
        CompleteLocationParameterHelper report, int locationIndex, bool cameFromWhereToFind, string campaignId, int difficultyIndex,
        LiveEventId liveEventId);
    /// <summary>
    /// Skips the battle but still sends a score breakdown, as a completed battle does, so a raid
    /// must have its score ready too.
    /// </summary>
    void RaidCampaignEventLocation(
        int locationIndex, int seed, List<QuestChangeDto>? taskProgress, List<TrackerChangeDto>? trackerChanges, List<Reward>? rewards, bool whereToFind,
        string campaignId, LiveEventId liveEventId, int difficultyIndex, CampaignEventBattleScoreBreakdownDto scoreBreakdown, bool lightningRaid);
    void SelectCampaignEvent(LiveEventId liveEventId, string campaignId, EventCallback<SelectCampaignEventResponseDto>? callback);
    /// <summary>
    /// The parameter campaignEventId has the same type as liveEventId in the methods above; it is
    /// not the campaign id, which is passed separately as a string.
    /// </summary>
    void CheatCampaignEventSetCompletedBattleIndex(int battleIndex, LiveEventId campaignEventId, string campaignId);
    void CheatCampaignEventResetCampaignState(LiveEventId campaignEventId);
    void GetPvps(int playerPosition, string? leaguesVersion, bool forceOpponentRefresh, EventCallback<GetPvpEncountersResponseDto>? callback);
    /// <summary>
    /// Ties a battle id to the chosen encounter before the battle starts. The start call below
    /// takes only the battle id, so it must be the one loaded here, or the server can't tell which
    /// opponent is meant.
    /// </summary>
    void LoadPvpLocation(
        PvpEncounterId pvpEncounterId, int battleId, int playerPosition, int opponentRating, int opponentPosition, bool canAge,
        EventCallback<NoDataResponseDto>? callback);
    void StartPvpLocation(int battleId, List<HeroDetailDto>? units, HeroDetailDto? machineOfWarDetails);
    /// <summary>
    /// Victory and failure are separate methods with the same parameters and response type, so the
    /// choice of method is what tells the result apart.
    /// </summary>
    void CompletePvpLocation(
        CompleteLocationParameterHelper report, PvpEncounterId pvpEncounterId, int difficultyIndex, EventCallback<FinishPvpLocationResponseDto>? callback);
    void FailPvpLocation(
        CompleteLocationParameterHelper report, PvpEncounterId pvpEncounterId, int difficultyIndex, EventCallback<FinishPvpLocationResponseDto>? callback);
    void ClaimPvpSeasonEndReward(int seed, EventCallback? callback, List<QuestChangeDto>? taskProgress);
    void ClaimPvpTierUpReward(int tierIndex, int playerPosition, int seed, EventCallback? callback, List<QuestChangeDto>? taskProgress);
    void StartSyncPvpLocation(
        int battleId, string matchId, LiveEventId liveEventId, SyncPvpMatchType matchType, List<HeroDetailDto>? units, HeroDetailDto? machineOfWarDetails,
        EventCallback? callback);
    /// <summary>
    /// Names the battle by match and battle id. The live event may be null here, although the start
    /// of such a battle requires one.
    /// </summary>
    void ReimburseSyncPvpLocationCost(LiveEventId? liveEventId, string matchId, int battleId);
    void CompleteSyncPvpLocation(
        CompleteLocationParameterHelper report, string matchId, int score, LiveEventId liveEventId, EventCallback<FinishLocationLeaderboardUpdatesResponseDto>? callback);
    /// <summary>
    /// A score is sent for a defeat as well. Giving up is reported here with isSurrender, not by a
    /// method of its own.
    /// </summary>
    void FailSyncPvpLocation(
        CompleteLocationParameterHelper report, string matchId, int score, LiveEventId liveEventId, bool isSurrender,
        EventCallback<FinishLocationLeaderboardUpdatesResponseDto>? callback);
    void PurchaseSyncPvpEventRedemptionStaminaWithAdWatch(LiveEventId liveEventId);
    void PurchaseSyncPvpEventRedemptionStaminaWithResources(LiveEventId liveEventId, int index, QuillmarkProductId productId);
    /// <summary>
    /// A friendly battle has no start call here, so this is its first report. Victory and defeat
    /// share the method and differ by outcome.
    /// </summary>
    void CompleteFriendlyLocation(CompleteLocationParameterHelper report, int outcome, string opponentId);
    void UploadBattleReplay(string mode, string uploadId, string category, List<string> affectedUsers, string? replay);
    void GetGuildBossContributions(int season, TierIndex tierIndex, SetIndex setIndex, EventCallback<GetGuildBossContributionsResponseDto>? callback);
    /// <summary>
    /// First of three steps: load, start, complete. Guild, set, encounter and game round are
    /// repeated in each of them and must stay the same; the battle id links only the first two.
    /// </summary>
    void LoadGuildBossLocation(
        string guildId, GuildBossSetId setId, int encounterId, string gameRoundId, int battleId, bool canAge, EventCallback<NoDataResponseDto>? callback);
    void StartGuildBossLocation(
        string guildId, GuildBossSetId setId, int encounterId, string gameRoundId, int battleId, List<HeroDetailDto>? units,
        HeroDetailDto? machineOfWarDetails);
    void CompleteGuildBossLocation(
        CompleteLocationParameterHelper report, string guildId, GuildBossSetId setId, int encounterId, string gameRoundId, int damageDealt, bool maxTurnsReached, int roundsPlayed,
        int nrOfTurnsRemaining, int goldEarned, List<string> lineup, int damageBracketIndex);
    void ClaimGuildBossReward(
        string guildId, GuildBossSetId setId, int seed, List<QuestChangeDto>? taskProgress, EventCallback<GetGuildStateResponseDto>? callback);
    void ClaimGuildBossSeasonEndReward(int seed, List<QuestChangeDto>? taskProgress);
    /// <summary>
    /// The damage is worked out by the caller and sent with the seed, so both must come from the
    /// same use of the bomb. The response brings the guild's state, which other members can change
    /// as well.
    /// </summary>
    void UseGuildBossBomb(
        int damageDealt, int seed, string guildId, GuildBossSetId setId, EncounterIndex encounterIndex, List<QuestChangeDto>? taskProgress,
        EventCallback<GetGuildStateResponseDto>? callback);
    void Cheat_RefillGuildBossBombTokens();
    void Cheat_RefillGuildBossBattleTokens();
    void GetGuildWarStatus(string guildWarId, EventCallback<GetGuildWarStatusResponseDto>? callback);
    /// <summary>
    /// The war is chosen by the flag alone, without an id, unlike in the methods around it.
    /// </summary>
    void GetGuildWarActivityLogs(bool previousWar, EventCallback<GetGuildWarActivityLogsResponseDto>? callback);
    void FetchGuildWarPreparationData(string guildWarId, EventCallback<FetchGuildWarPreparationDataResponseDto>? callback);
    void FetchGuildWarBattlefieldLevelGuildDistribution(string guildWarId, EventCallback<FetchGuildWarBattlefieldLevelGuildDistributionResponseDto>? callback);
    void PickBattlefieldLevel(string guildWarId, int battlefieldLevel);
    /// <summary>
    /// Entries may be null, so a lineup with gaps can keep its positions. Don't filter the nulls
    /// out: in [a, null, b] the unit b stands at index 2, and without the null it would move to
    /// index 1.
    /// </summary>
    void SetDefensiveLineups(string guildWarId, List<List<string?>> lineups, List<string?> machineOfWarLineups);
    void SwapGuildWarZones(string guildWarId, string zoneId1, string zoneId2);
    /// <summary>
    /// Describes two places, each by zone, part and user. Either user may be null, so a place
    /// without a member can take part in the move.
    /// </summary>
    void MoveGuildWarMember(string guildWarId, string zoneId1, int partIndex1, string? userId1, string zoneId2, int partIndex2, string? userId2);
    void OccupyGuildWarZonePart(string guildWarId, string zoneId, int partIndex, EventCallback? callback);
    /// <summary>
    /// Names neither zone nor part, so the place has to follow from the player's own position in
    /// the war.
    /// </summary>
    void LeaveGuildWarZonePart(string guildWarId);
    /// <summary>
    /// The place is given down to the slot, as one zone part can hold several lineups. The same
    /// four values, from war to slot, return in the start, completion and abandonment.
    /// </summary>
    void LoadGuildWarsLocation(
        string guildWarId, string zoneId, int partIndex, int slotIndex, int battleId, List<string> buffAbilityIds, bool isCheat, EventCallback? callback);
    void StartGuildWarsLocation(
        string guildWarId, string zoneId, int partIndex, int slotIndex, int battleId, List<HeroDetailDto>? heroDetails, HeroDetailDto? machineOfWarDetails,
        EventCallback? callback);
    /// <summary>
    /// Sends the opponents' health at the end of the battle, so a lineup that was only partly
    /// beaten can be described too.
    /// </summary>
    void CompleteGuildWarsLocation(
        CompleteLocationParameterHelper report, string guildWarId, string zoneId, int partIndex, int slotIndex, List<BattleEndHealthDto> opponentDetails, Rarity rarityCap,
        EventCallback<CompleteGuildWarLocationResponseDto>? callback);
    void AbandonGuildWarsLocation(string guildWarId, string zoneId, int partIndex, int slotIndex);
    void MarkGuildWarTarget(string guildWarId, string zoneId, GuildWarTargetId targetId);
    /// <summary>
    /// Needs no zone, so the target id alone has to identify the mark within the war.
    /// </summary>
    void RemoveGuildWarTarget(string guildWarId, GuildWarTargetId targetId);
    void SetGuildWarAutoOptIn(string guildWarId, bool autoOptIn);
    void SetGuildWarAutoPickBattlefieldLevel(string guildWarId, bool autoPickBattlefieldLevel);
    void SetTeamWipeoutSeen(string guildWarId, int teamIndex, int wipeIndexSeen);
    void ClaimGuildWarEndOfWarReward(int season, int phase, int seed, List<QuestChangeDto>? taskProgress);
    void ClaimGuildWarEndOfSeasonReward(int season, int seed, List<QuestChangeDto>? taskProgress);
    /// <summary>
    /// The type arguments of Timestamp fix the unit and the clock: milliseconds by the server's
    /// time. Convert a local time before passing it. The times and the battlefield level may be
    /// left null.
    /// </summary>
    void Cheat_StartGuildWarsEvent(
        string guildId1, string guildId2, Timestamp<Milliseconds, Server>? startsOn, Timestamp<Milliseconds, Server>? endsOn, int? battlefieldLevel,
        bool autoOptIn, EventCallback? callback);
    void Cheat_EndGuildWar(string guildWarId);
    void Cheat_UnexhaustGuildWarsUnits(string guildWarId, List<string>? units);
    void Cheat_SetGuildWarAttempts(string guildWarId, int? attempts);
    void Cheat_StartGuildWarsPrepEvent(
        string guildId, Timestamp<Milliseconds, Server>? startsOn, Timestamp<Milliseconds, Server>? endsOn, int? battlefieldLevel, EventCallback? callback);
    void Cheat_RandomizeGuildWarPrepWarZones(string guildWarId);
    void Cheat_GuildWarPrepDeployMembers(string guildWarId);
    void Cheat_SetGuildWarPrepEventEnded(string guildWarId, Timestamp<Milliseconds, Server>? endsOn);
    void Cheat_RevealGuildWarZones(string guildWarId, int teamIndex);
    void Cheat_DefeatGuildWarLineUps(string guildWarId, string zoneId, int partIndex, List<int> slotIndices);
    void GetLiveEvents(EventCallback<GetLiveEventsResponseDto>? callback);
    void StartLiveEvent(LiveEventId liveEventId, EventCallback<StartLiveEventResponseDto>? callback);
    /// <summary>
    /// The stamina was already granted on the caller's side; this only tells the amount. The
    /// methods of the linear hero event take no live event id, in contrast to those of the other
    /// live events.
    /// </summary>
    void StartLinearHeroEvent(int grantedStamina);
    void StartLinearHeroEventLocation(
        LinearHeroEventEncounterId encounterId, List<HeroDetailDto>? units, int lineupIndex, int battleId, StartBattleSource battleSource, bool whereToFind,
        EventCallback? callback);
    void CompleteLinearHeroEventLocation(
        CompleteLocationParameterHelper report, LinearHeroEventEncounterId encounterId, int score, int stars, bool gotLightningVictory, bool whereToFind, ILootBattleState battleState);
    void FailLinearHeroEventLocation(CompleteLocationParameterHelper report, LinearHeroEventEncounterId encounterId);
    void ClaimLinearHeroEventMilestone(int index, int seed, bool isCheat, List<QuestChangeDto>? taskProgress);
    void PurchaseLinearHeroEventStamina(bool isAdRefresh);
    void PurchaseLiveEventStamina(LiveEventId liveEventId, bool isAdRefresh);
    /// <summary>
    /// Lane, tier and battle number name the place and are repeated in the start and the
    /// completion.
    /// </summary>
    void LoadLegendaryEventLocation(int battleId, LiveEventId liveEventId, int lane, int tier, int battleNr, EventCallback? callback);
    void StartLegendaryEventLocation(int battleId, LiveEventId liveEventId, int lane, int tier, int battleNr, List<HeroDetailDto>? units);
    /// <summary>
    /// Points, lane, tier and battle number are four ints in a row, and the live event comes after
    /// them, not before as in the start call. Named arguments help to keep them apart.
    /// </summary>
    void CompleteLegendaryEventLocation(
        CompleteLocationParameterHelper report, int points, int lane, int tier, int battleNr, LiveEventId liveEventId, LegendaryEventProgressUpdateDto progressUpdate);
    /// <summary>
    /// Identified by the component of a live event and not by the event's own id, which the cheat
    /// below takes. The seed may be null, for rewards without a draw by the caller.
    /// </summary>
    void ClaimTieredProgressRewards(
        LiveEventComponentUuid liveEventModuleUUID, int index, int? seed, bool isCheat, EventCallback<ClaimTieredProgressRewardResponseDto>? callback,
        List<QuestChangeDto>? taskProgress);
    void Cheat_SetTieredProgressRewardProgress(LiveEventId liveEventId, int points);
    void FinishBattlePass(EventCallback? callback);
    void ClaimClaimableReward(LiveEventId liveEventId, string claimableRewardId);
    void SelectMowEventUnit(LiveEventId liveEventId, string unitId, EventCallback<SelectMowEventUnitResponseDto>? callback);
    void StartMowEventRun(LiveEventId liveEventId, int tier, EventCallback<StartMowEventRunResponseDto>? callback);
    void EndMowEventRun(LiveEventId liveEventId);
    void StartMachinesOfWarEventLocation(LiveEventId liveEventId, int battleId, int battleIndex, List<HeroDetailDto>? heroDetails);
    /// <summary>
    /// Takes no separate battle id; the event and the battle index must therefore match those of
    /// the start.
    /// </summary>
    void EndMachinesOfWarEventLocation(
        CompleteLocationParameterHelper report, LiveEventId liveEventId, int battleIndex, List<BattleEndHealthDto> opponentDetails, int stars,
        bool gotLightningVictory);
    void RaidMachinesOfWarEventLocation(
        LiveEventId liveEventId, int battleIndex, int seed, List<QuestChangeDto>? taskProgress, List<TrackerChangeDto>? trackerChanges,
        List<Reward>? rewards);
    void ClaimMachineOfWarEventTieredChest(LiveEventId liveEventId, int chestIndex, List<QuestChangeDto>? taskProgress, int seed);
    void ClaimMachineOfWarEnhancement(LiveEventId liveEventId, int nodeIndex, List<string> units);
    void StartLiveEventSurvivalLocation(
        LiveEventId liveEventId, int battleId, List<HeroDetailDto>? heroDetails, bool isOnlineOnly,
        EventCallback<StartSurvivalLocationResponseDto>? callback);
    /// <summary>
    /// Besides the completed waves, it sends the actions for waves and heroes, so these have to be
    /// collected during the battle. The score breakdown may be null.
    /// </summary>
    void EndLiveEventSurvivalLocation(
        CompleteLocationParameterHelper report, LiveEventId liveEventId, List<int> completedWaves, List<SurvivalWaveActionDto> waveActions,
        List<SurvivalHeroActionDto> heroActions, SurvivalScoreBreakdownDto? scores);
    void Cheat_SurvivalBoost(LiveEventId liveEventId, string boost, int amount);

    /// <summary>
    /// Methods that can raise a unit's strength require a SendPlayerPowerConcern, so a caller can't
    /// leave it out unnoticed.
    /// </summary>
    void ApplyUpgrade(string unitId, int upgradeIndex, List<QuestChangeDto>? taskProgress, SendPlayerPowerConcern concern);
    void CraftUpgrade(string upgradeId, bool isCheat);
    void CheatAddUpgrade(string upgradeId, int amount);
    void PromoteUnit(string unitId, List<QuestChangeDto>? taskProgress, SendPlayerPowerConcern concern);
    void EvolveUnit(string unitId, SendPlayerPowerConcern concern, List<QuestChangeDto>? taskProgress, bool directAscension);
    /// <summary>
    /// The response is a delayed one, so don't treat the unit's reset as finished when this method
    /// returns. The preview below has a response type of its own.
    /// </summary>
    void ResetUnit(string unitId, bool isCheat, EventCallback<DelayedUnitResetResponseDto>? callback);
    void PreviewResetUnit(string unitId, EventCallback<UnitResetPreviewResponseDto>? callback);
    void ConsumeXpBook(string unitId, string xpBookId, List<QuestChangeDto>? taskProgress);
    void UpgradeAbility(string unitId, bool isActive, List<QuestChangeDto>? taskProgress, SendPlayerPowerConcern concern);
    void EquipItem(string unitId, ItemSlot slot, ItemUID itemId, ItemInventoryId? itemInventoryId, SendPlayerPowerConcern concern);
    /// <summary>
    /// Only the slot is named, not the item, whereas equipping needs the item's id and takes a
    /// concern as well.
    /// </summary>
    void UnequipItem(string unitId, ItemSlot slot);
    void UpgradeItem(AItemId item, bool isCheat, SendPlayerPowerConcern concern);
    void DustItems(List<DustedItemDto> items, BurnItemUiSource source);
    /// <summary>
    /// First of two steps. The response brings a draft, and the player's choice from it is sent
    /// with ClaimAscendItem, which needs the id of the inbox item and the chosen configuration.
    /// </summary>
    void AscendItem(AItemId item, EventCallback<DelayedItemAscensionDraftResponseDto>? callback);
    void ClaimAscendItem(InboxItemGUID inboxItemId, ItemConfigId itemConfigId, ItemUID? itemId, SendPlayerPowerConcern concern);
    void Cheat_UnitStats(List<CheatUnitStatDto> cheatUnitStats, List<QuestChangeDto>? taskProgress);
    void Cheat_GenerateEquipment(string unitId, ItemRarity rarity, int level);
    void ConvertUnitShardsToElderShopCurrency(string unitId, int amountOfShardsToConvert);
    void CraftResource(ResourceAmount recipe, bool whereToFind);
    void Debug_GetUnitStats(
        Dictionary<string, UnitPlayerStateDto> units, ItemsDto items, Rarity rarity,
        EventCallback<GetUnitStatsResponseDto>? callback);
    void ClaimPowerLevelUp(int seed, List<QuestChangeDto>? taskProgress, SendPlayerPowerConcern concern);
    void ChangePlayerName(string name);
    void ChangePlayerAvatar(AvatarData avatar);
    void ChangePlayerProfile(string theme, string ornament);
    void RegisterFunnelStep(string funnelStepId);
    void MarkAsSeen(string key);
    void AcceptTerms(TermsOfServiceType termsOfServiceType, int termsAccepted);
    void AddTimedReminderTimestamp(string reminderId, Timestamp<Milliseconds, Server> timestamp);
    void SetLanguageCode(string languageCode, bool isDeviceDefault);
    void SetDeviceIdentifiers(string advertisingId, string installId);
    void UpdatePushToken(string pushNotificationToken, EventCallback? callback);
    void RefreshState(EventCallback<RefreshStateResponseDto>? callback);
    void RequestAccountDeletion();
    /// <summary>
    /// Deletion by request has separate calls to confirm and to cancel. Only the confirmation has a
    /// callback, so only there can the caller wait for the server.
    /// </summary>
    void ConfirmUserRequestToBeForgotten(EventCallback? callback, bool isCheat);
    void CancelUserRequestToBeForgotten();
    /// <summary>
    /// The seed may be null, for products without a draw by the caller; the reward then can come by
    /// the callback. The price is sent along and must be the one the caller has charged.
    /// </summary>
    void PurchaseProduct(
        int? seed, QuillmarkProductId productId, ResourceType costType, int costAmount, int amount, bool requiresOnline, string? context, bool whereToFind,
        TrackPurchaseLocationConcern concern, string? breadcrumbs, EventCallback<DelayedRewardResponseDto>? callback, List<QuestChangeDto>? taskProgress);
    void GetMerchantProducts(string merchantId, bool forceRefresh, bool adRefresh, EventCallback<GetMerchantProductsResponseDto>? callback);
    /// <summary>
    /// The seed is required here, and there is no callback: the caller has to know the content of
    /// the purchase before it calls.
    /// </summary>
    void PurchaseMerchantProduct(
        int seed, MerchantProductId productId, string merchantId, bool whereToFind, List<QuestChangeDto>? taskProgress, int purchasesLeft);
    void UnlockProduct(OfferGUID id, TrackPurchaseLocationConcern concern, EventCallback? callback);
    void PurchaseOfferProduct(OfferGUID id, bool whereToFind, int seed, string? breadcrumbs, List<QuestChangeDto>? taskProgress, bool adPurchase);
    void ShowOfferProduct(OfferGUID productId);
    void ClaimDelayedPurchase(InboxItemGUID inboxItemId);
    /// <summary>
    /// Refers to the inbox item in which the delayed rewards wait, so its id must be known first.
    /// Takes no seed.
    /// </summary>
    void ClaimDelayedRewards(InboxItemGUID inboxItemId, List<QuestChangeDto>? taskProgress);
    void PurchaseStaminaTier(int index, QuillmarkProductId? productId, bool isAdRefresh);
    /// <summary>
    /// Seed and response are both optional, so the draw can be made by the caller or come from the
    /// server. The cost is a map, as one summon may take several currencies.
    /// </summary>
    void SummonFromPortal(
        int? seed, string portalId, bool whereToFind, List<QuestChangeDto>? taskProgress, bool isCheat, Dictionary<string, int> cost,
        LiveEventId? liveEventId, EventCallback<SummonFromPortalResponseDto>? callback);
    /// <summary>
    /// Sends the chosen reward itself together with its index in the draft and the table it came
    /// from. The three must belong to the same draft.
    /// </summary>
    void ClaimDraftRewards(string sourceDropTable, int sourceAmount, Reward reward, int draftChoice, List<QuestChangeDto>? taskProgress);
    void Cheat_SetMercyState(string mercyKey, int mercyMisses);
    void CreateGuild(
        string name, string? description, string icon, string? countryCode, int minLevelCriteria, GuildJoinType guildJoinType,
        List<QuestChangeDto>? taskProgress, EventCallback<GetGuildStateResponseDto>? callback);
    /// <summary>
    /// Has no way to mark a field as unchanged, so pass the present values of those that the player
    /// did not edit.
    /// </summary>
    void EditGuild(
        string guildId, string name, string? description, string icon, string? countryCode, int minLevelCriteria, GuildJoinType guildJoinType,
        EventCallback? callback);
    void ApplyJoinGuild(string guildId, bool isCheat, List<QuestChangeDto>? taskProgress, EventCallback<GetGuildStateResponseDto>? callback);
    void RequestToJoinGuild(string guildId, EventCallback? callback);
    void CancelJoinGuildRequest(string guildId, EventCallback? callback);
    /// <summary>
    /// Only the applicant is named, so the guild has to follow from the player who answers.
    /// </summary>
    void AcceptJoinGuildRequest(string userId, EventCallback? callback);
    void RejectJoinGuildRequest(string userId, EventCallback? callback);
    void GetJoinGuildRequests(string guildId, EventCallback<GetJoinGuildRequestResponseDto>? callback);
    void GetGuildState(string guildId, bool includeRank, EventCallback<GetGuildStateResponseDto>? callback);
    /// <summary>
    /// The request id is chosen by the caller, not returned by the server. It must be unique, since
    /// donations refer to the request by this id alone.
    /// </summary>
    void GuildCreateGiftRequest(string requestId, string type, string giftId, int amount, EventCallback<GetGuildStateResponseDto>? callback);
    void GuildDonateToGiftRequest(string requestId, List<QuestChangeDto>? taskProgress, EventCallback<GetGuildStateResponseDto>? callback);
    void ClaimGuildLevelUp(string guildId, int guildLevel);
    void ClaimGuildQuest(QuestId questId, EventCallback? callback);
    void FetchQuestParticipants(QuestId questId, EventCallback<FetchQuestParticipantsResponseDto>? callback);
    void FetchQuests(EventCallback<FetchQuestsResponseDto>? callback);
    /// <summary>
    /// Names only the old quest; its replacement is known no sooner than the response, so keep the
    /// old one until then.
    /// </summary>
    void ReplaceQuest(QuestId questId, EventCallback<ReplaceQuestResponseDto>? callback);
    void ClaimQuest(QuestId questId, int seed, bool isCheat, List<QuestChangeDto>? taskProgress, EventCallback<ClaimQuestResponseDto>? callback);
    void ClaimDailyLoginBonus(int seed, List<QuestChangeDto>? taskProgress, EventCallback<ClaimDailyLoginBonusResponseDto>? callback);
    /// <summary>
    /// The caller supplies the quest's id, and later claims use it. Predecessor, live event and end
    /// time are null for quests without them.
    /// </summary>
    void AddQuest(QuestName questName, QuestId questId, QuestId? predecessorQuestId, LiveEventId? liveEventId, Timestamp<Milliseconds, Server>? validUntil);
    void ClaimQuestLevelUp(int seed, List<QuestChangeDto>? taskProgress);
    void ClaimAchievement(AchievementId id, int counterValue, bool isCheat);
    void GetLeaderboardState(string leaderboardId, EventCallback<GetLeaderboardStateResponseDto>? callback);
    void ClaimLeaderboardReward(string leaderboardId, string rewardScheduleId, int seed, List<QuestChangeDto>? taskProgress);
    void ClaimLeaderboardTierReward(string leaderboardId, int tier, int seed);
    void Cheat_SetLoyaltyTierAndPoints(int tier, int pointsOnTier, int unclaimedPoints);
    void Cheat_AddUnclaimedLoyaltyPoints(int points);
    void Cheat_ClaimUnclaimedLoyaltyPoints();
    void Cheat_ClaimLoyaltyMilestone(string milestoneId);
    void FetchInbox(List<string> typeFilters, EventCallback<FetchInboxResponseDto>? callback);
    void ReadInboxItem(InboxItemGUID inboxItemId);
    void DeleteInboxItem(InboxItemGUID inboxItemId);
    /// <summary>
    /// Selects either one item by its id or several by their types; both are nullable, so a caller
    /// fills in the one it needs.
    /// </summary>
    void ClaimInboxItem(InboxItemGUID? inboxItemId, List<string>? inboxItemTypes);
    void FetchReferralState(EventCallback<FetchReferralResponseDto>? callback);
    void RegisterInstallReferrer(string referralCode, EventCallback<RegisterInstallReferrerResponseDto>? callback);
    void RedeemPromoCode(string code, EventCallback<RedeemPromoCodeResponseDto>? callback);
    void UpdateNewsPostDetails(string entryId);
    void AssignToExperimentGroup(string experimentId, int groupIndex, bool forcedIntoControlGroup, bool isCheat);
    void AcknowledgeExperimentGroup(string experimentId, int groupIndex);
    void Cheat_GetAllExperiments(EventCallback<GetAllExperimentsResponseDto>? callback);
    /// <summary>
    /// The units differ: the offset is in seconds, the frozen time in milliseconds. One hour is
    /// 3600 in the first and 3600000 in the second.
    /// </summary>
    void SetDebugData(
        long? offsetBySeconds, Timestamp<Milliseconds, Server>? frozenInTimeAt, Dictionary<string, string>? segments, bool suppressLiveEventEvaluation);

    /// <summary>Whether queued events are being sent.</summary>
    bool IsProcessGameEvents();
    /// <summary>
    /// Flips the switch and can't set it to a given value, so two calls cancel each other out. Read
    /// IsProcessGameEvents first to reach a certain state.
    /// </summary>
    bool ToggleProcessGameEvents();

    /// <summary>Whether the next answer will be dropped, to test what happens then.</summary>
    bool IsIgnoringFirstGameEventResponse();
    /// <summary>
    /// Also flips; a second call before an answer arrives takes the first one back.
    /// </summary>
    bool ToggleIgnoringFirstGameEventResponse();
}
