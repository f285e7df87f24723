/*
 * Works out the badges for the game modes and live events of the battle tab. GetForBattleTab joins
 * the answers of the single modes, which ask the player's progression for rewards, unseen screens
 * and unused refreshes. Nothing is stored here, so a badge follows the progression at once. The
 * badges in this half are green or empty, so joining them adds up their amounts. Badges for
 * something new rest on Seen marks, often with an event id or a season as argument, so that they
 * come back for the next one.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class ImprovementCalculator
{
    /// <summary>
    /// A null campaign id asks for the whole campaign type. The amounts add up: 1 for waves, 3 for
    /// standard campaigns and 2 for guild wars show as green 6.
    /// </summary>
    public ImprovementState GetForBattleTab() => Combine(
        GetForWavesGameModeButton(), GetForCampaignGameModeButton(CampaignType.Standard, null), GetForCampaignGameModeButton(CampaignType.Mirror, null),
        GetForCampaignGameModeButton(CampaignType.Elite, null), GetForCampaignGameModeButton(CampaignType.EliteMirror, null), GetForGuildBossGameModeButton(),
        GetForTreasureBeachGameModeButton(), GetForHeroReleaseEventGameModeButton(), GetForSyncPvpEventBattleTab(), GetForLinearHeroEventBattleTab(), GetForLegendaryEventBattleTab(),
        GetForSeasonalEventBattleTab(), GetForMachinesOfWarEventGameModeButton(), GetForGuildWarsGameModeButton(), GetForCampaignEventGameModeButton());

    public ImprovementState GetForWavesGameModeButton() => ImprovementState.Green(
        player.FeatureUnlocker.HasUnlockedWaves() && (!player.FeatureUnlocker.Has(Seen.WavesScreenAtLeastOnce) || player.WavesProgression.HasPendingLevelUp()));

    /// <summary>
    /// Adds unclaimed star chests and unseen campaigns, for one campaign or, with a null id, for
    /// the whole type.
    /// </summary>
    public ImprovementState GetForCampaignGameModeButton(CampaignType campaignType, string? campaignId)
    {
        int chests = campaignId == null
            ? player.campaignProgressions.GetUnclaimedStarChestsAmount(campaignType)
            : player.campaignProgressions.GetCampaign(campaignType, campaignId)?.GetUnclaimedStarChestsAmount() ?? 0;
        // A campaign counts while it is unlocked and has no Seen mark under the unique id made
        // from type and id. A null answer for the type counts as 0.
        int unseen = player.campaignProgressions.GetCampaigns(campaignType)?.Keys.Count(id =>
            (campaignId == null || id == campaignId) && player.FeatureUnlocker.HasUnlockedCampaign(campaignType, id)
            && !player.FeatureUnlocker.Has(Seen.Campaign, [CampaignAddress.GetUniqueCampaignId(campaignType, id)])) ?? 0;
        return ImprovementState.Green(chests + unseen);
    }

    public ImprovementState GetForCampaign(CampaignType campaignType, string campaignId, int partIndex) => ImprovementState.Green(
        player.campaignProgressions.GetCampaign(campaignType, campaignId)?.GetCampaignStarChestStateForPart(partIndex).IsPendingClaim == true);
    public ImprovementState GetForGuildBossGameModeButton() =>
        ImprovementState.Green(player.FeatureUnlocker.HasUnlockedGuildBoss() && !player.FeatureUnlocker.Has(Seen.GuildBossScreen));
    public ImprovementState GetForTreasureBeachGameModeButton() =>
        ImprovementState.Green(player.FeatureUnlocker.HasUnlockedTreasureBeach() && !player.FeatureUnlocker.Has(Seen.TreasureBeachScreen));

    /// <summary>
    /// Several rewards still count as 1, and so do the chest and the score reward, but each
    /// finished quest counts. A reward and 3 finished quests show as green 4.
    /// </summary>
    public ImprovementState GetForHeroReleaseEventGameModeButton()
    {
        // The event's quests also count the first battles, when the event can't be opened yet.
        if (!player.FeatureUnlocker.HasUnlockedHeroReleaseEvent()) return default;
        List<LeaderboardRewardScheduleData> rewards = player.HeroReleaseEventProgression.GetUnclaimedRewards();
        bool hasReward = rewards.Exists(reward => !string.IsNullOrEmpty(reward.claimableReward));
        // The list belongs to a pool, so it must not be read after this line.
        rewards.ReturnToPool();
        return Combine(
            ImprovementState.Green(hasReward), GetForChest(player.productsProgression.GetHeroReleaseEventChestProduct()),
            ImprovementState.Green(player.HeroReleaseEventProgression.CanClaimScorePointReward()), CountFinished(player.HeroReleaseEventProgression.GetQuests()));
    }

    public ImprovementState GetForSyncPvpEventGameModeButton() => ImprovementState.Green(player.SyncPvpProgression.GetAmountOfAllClaimableRewards());
    public ImprovementState GetForSyncPvpEventBattleTab() => GetForSyncPvpEventGameModeButton();

    // This event has nothing to collect outside its own screen.
    public ImprovementState GetForLinearHeroEventGameModeButton() => default;
    public ImprovementState GetForLinearHeroEventBattleTab() => default;

    public ImprovementState GetForMachinesOfWarEventGameModeButton() => ImprovementState.Green(
        player.FeatureUnlocker.HasUnlockedMachinesOfWar() && player.MachinesOfWarEventProgression.GetLiveEventState() == LiveEventState.Active
        && IsNew(Seen.MachinesOfWarEvent, player.MachinesOfWarEventProgression.GetCurrentLiveEventId()));

    /// <summary>
    /// Shows at most 1, because the reasons are tried in turn and not added up.
    /// </summary>
    public ImprovementState GetForCampaignEventGameModeButton()
    {
        if (!player.FeatureUnlocker.HasUnlockedCampaignEvent() || player.CampaignEventProgression.GetLiveEventState() != LiveEventState.Active) return default;
        return player.CampaignEventProgression.CanClaimEventPointReward() || IsNew(Seen.CampaignEvent, player.CampaignEventProgression.GetCurrentLiveEventId())
            ? ImprovementState.Green(1)
            : GetForCampaignEventExtremisCampaign();
    }

    public ImprovementState GetForCampaignEventExtremisCampaign()
    {
        string? campaignId = player.CampaignEventProgression.GetEventCampaignId();
        // The mark shares Seen.CampaignEvent with the event ids of IsNew. The suffix keeps the two
        // kinds of keys apart, so seeing the event does not hide this badge.
        return ImprovementState.Green(player.CampaignEventProgression.IsExtremisUnlocked(campaignId) && !player.FeatureUnlocker.Has(Seen.CampaignEvent, [campaignId + "_extremisUnlocked"]));
    }

    // Legendary event

    public ImprovementState GetForLegendaryEventGameModeButton() => TryGetActiveLegendaryEvent(out _)
        ? Combine(
            ImprovementState.Green(player.LegendaryEventProgression.CanClaimScorePointReward()), GetForCurrentLegendaryEvent(), GetForLegendaryEventChest(),
            GetForLegendaryEventScreenRefillTokens(), GetForLegendaryEventQuests())
        : default;
    public ImprovementState GetForLegendaryEventBattleTab() => GetForLegendaryEventGameModeButton();
    public ImprovementState GetForLegendaryEventScreen() => GetForCurrentLegendaryEvent();
    /// <summary>
    /// Does not check that an event is active. GetForLegendaryEventGameModeButton does so before it
    /// calls this.
    /// </summary>
    public ImprovementState GetForCurrentLegendaryEvent() =>
        ImprovementState.Green(!player.FeatureUnlocker.Has(Seen.LegendaryEventAtLeastOnce, [player.LegendaryEventProgression.GenerateUIEventId()]));
    public ImprovementState GetForLegendaryEventChest() => GetForChest(player.productsProgression.GetLegendaryEventChestProduct());
    public ImprovementState GetForLegendaryEventQuests() => CountFinished(player.LegendaryEventProgression.GetQuests());
    /// <summary>
    /// The two parts ask for opposite values of freeAdViewRefresh, so the same attempts are not
    /// counted twice.
    /// </summary>
    public ImprovementState GetForLegendaryEventScreenRefillTokens() =>
        GetForLegendaryEventScreenRefillTokensForFree().Combine(GetForLegendaryEventScreenRefillTokensWithAds());
    public ImprovementState GetForLegendaryEventScreenRefillTokensForFree() => GetForRefillTokens(isFree: true);
    /// <summary>
    /// Without ads in the build, or with none available now, these attempts do not count.
    /// </summary>
    public ImprovementState GetForLegendaryEventScreenRefillTokensWithAds() =>
        showAds && player.adsProgression.IsAdAvailable() ? GetForRefillTokens(isFree: false) : default;

    // Seasonal event

    public ImprovementState GetForSeasonalEventGameModeButton() => player.FeatureUnlocker.HasUnlockedSeasonalEvent() && player.SeasonalEventProgression.IsLiveEventActive()
        ? Combine(GetForSeasonalEventScreen(), GetForSeasonalEventChest(), GetForSeasonalEventQuests())
        : default;
    public ImprovementState GetForSeasonalEventBattleTab() => GetForSeasonalEventGameModeButton();
    public ImprovementState GetForSeasonalEventScreen() => ImprovementState.Green(IsNew(Seen.SeasonalEvent, player.SeasonalEventProgression.GetLiveEventId()));
    public ImprovementState GetForSeasonalEventChest() => GetForChest(player.productsProgression.GetSeasonalEventChestProduct());
    public ImprovementState GetForSeasonalEventQuests() => ImprovementState.Green(player.SeasonalEventProgression.GetAmountOfClaimableQuests());

    // Guild wars

    public ImprovementState GetForGuildWarsGameModeButton()
    {
        if (!player.FeatureUnlocker.HasUnlockedGuildWar()) return default;
        // These four reasons together give just 1 and hide the amounts below. The first mark has
        // no season and covers the first visit; the second is kept per season and brings the badge
        // back.
        bool needsAttention = !player.FeatureUnlocker.Has(Seen.GuildWar) || IsNewSeason(Seen.GuildWar)
            || player.GuildWarProgression.GetNextClaimableEndOfSeasonReward() != null || player.GuildWarProgression.GetNextClaimableEndOfWarReward() != null;
        // With no such reason, a missing war zone and 2 from CountFreeProducts give 1 + 2 = green
        // 3.
        return needsAttention ? ImprovementState.Green(1) : GetForGuildWarContinueButton().Combine(GetForGuildWarShopTab());
    }

    /// <summary>Shown while the player has no place for the next war.</summary>
    public ImprovementState GetForGuildWarContinueButton() => ImprovementState.Green(
        player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState() is (IGuildWarPreparationPhaseProgression preparation, GuildWarsStatus.Preparation) && preparation.GetMyWarZone() == null);
    public ImprovementState GetForGuildWarShopTab() => ImprovementState.Green(CountFreeProducts("guildWarsShopMerchant"));
    /// <summary>
    /// Looks at the type of the state, not at the status. The mark is kept per season, so the badge
    /// returns in the next one.
    /// </summary>
    public ImprovementState GetForGuildWarsBattleFieldSelectionButton() => ImprovementState.Green(
        player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State is IGuildWarPreparationPhaseProgression preparation && IsAdmin(preparation)
        && IsNewSeason(Seen.GuildWarBattleFieldSelection));
    /// <summary>
    /// Here the status must be War as well. The mark has no season, unlike the one for the
    /// battlefield selection.
    /// </summary>
    public ImprovementState GetForGuildWarTargetEditButton() => ImprovementState.Green(
        player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState() is (IGuildWarPhaseProgression war, GuildWarsStatus.War) && IsAdmin(war)
        && !player.FeatureUnlocker.Has(Seen.GuildWarTargetSelection));

    /// <summary>
    /// The id means something only when the answer is true; otherwise it is default.
    /// </summary>
    private bool TryGetActiveLegendaryEvent(out LiveEventId liveEventId)
    {
        liveEventId = default;
        if (!player.FeatureUnlocker.HasUnlockedLegendaryEvent() || !player.LegendaryEventProgression.GetActiveLiveEvent(out var liveEvent, out _)) return false;
        liveEventId = liveEvent.liveEventId;
        return true;
    }

    /// <summary>
    /// Shows the attempts that are left if the refresh is of the kind asked for. With 2 attempts
    /// and freeAdViewRefresh true, isFree true gives green 2 and isFree false gives none.
    /// </summary>
    private ImprovementState GetForRefillTokens(bool isFree) =>
        TryGetActiveLegendaryEvent(out LiveEventId id) && player.LiveEventsStaminaProgression.UpdateAndGetCopyOfAdRefreshDetails(id) is { } details && details.freeAdViewRefresh == isFree
            ? ImprovementState.Green(details.attempts.currentAmount)
            : default;

    /// <summary>Counts quests with rewards to claim, which are lost when the event ends.</summary>
    private static ImprovementState CountFinished(List<IQuestModel> quests) => ImprovementState.Green(quests.Count(quest => quest.Status() == QuestStatus.FinishedButNotClaimed));
    private ImprovementState GetForChest(ChestShopProduct? chest) =>
        ImprovementState.Green(chest != null && player.productsProgression.CanPurchaseProduct(chest.productId));
    /// <summary>
    /// Without an event id nothing is new. The id's text is the argument of the mark, so another
    /// event id shows the badge again.
    /// </summary>
    private bool IsNew(Seen something, LiveEventId? liveEventId) =>
        liveEventId is { } id && !player.FeatureUnlocker.Has(something, [id.GetStringValue() ?? ""]);
    /// <summary>
    /// The invariant culture gives a season the same text in any device language, so that a mark is
    /// found again.
    /// </summary>
    private bool IsNewSeason(Seen something) =>
        player.GuildWarProgression.GetCurrentSeason() is { } season && !player.FeatureUnlocker.Has(something, [season.ToString(CultureInfo.InvariantCulture)]);
    /// <summary>
    /// A player without a guild is no admin. Roles are compared by order, so the minimum role and
    /// those above it count.
    /// </summary>
    private bool IsAdmin(IGuildWarsSharedState state) => player.guildProgression.GetMyGuildMember() is { } member && member.role >= state.GetMinimumAdminRole();
}
