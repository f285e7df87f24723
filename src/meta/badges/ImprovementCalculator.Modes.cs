using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class ImprovementCalculator
{
    public ImprovementState GetForBattleTab() => Combine(
        GetForWavesGameModeButton(), GetForCampaignGameModeButton(CampaignType.Standard, null), GetForCampaignGameModeButton(CampaignType.Mirror, null),
        GetForCampaignGameModeButton(CampaignType.Elite, null), GetForCampaignGameModeButton(CampaignType.EliteMirror, null), GetForGuildBossGameModeButton(),
        GetForTreasureBeachGameModeButton(), GetForHeroReleaseEventGameModeButton(), GetForSyncPvpEventGameModeButton(), GetForLegendaryEventGameModeButton(),
        GetForSeasonalEventGameModeButton(), GetForMachinesOfWarEventGameModeButton(), GetForGuildWarsGameModeButton(), GetForCampaignEventGameModeButton());

    public ImprovementState GetForWavesGameModeButton() => ImprovementState.Green(
        featureUnlocker.HasUnlockedWaves() && (!featureUnlocker.Has(Seen.WavesScreenAtLeastOnce) || wavesProgression.HasPendingLevelUp()));

    public ImprovementState GetForCampaignGameModeButton(CampaignType campaignType, string? campaignId)
    {
        int chests = campaignId == null
            ? campaignProgressions.GetUnclaimedStarChestsAmount(campaignType)
            : campaignProgressions.GetCampaign(campaignType, campaignId)?.GetUnclaimedStarChestsAmount() ?? 0;
        int unseen = campaignProgressions.GetCampaigns(campaignType)?.Keys.Count(id =>
            (campaignId == null || id == campaignId) && featureUnlocker.HasUnlockedCampaign(campaignType, id)
            && !featureUnlocker.Has(Seen.Campaign, [CampaignAddress.GetUniqueCampaignId(campaignType, id)])) ?? 0;
        return ImprovementState.Green(chests + unseen);
    }

    public ImprovementState GetForCampaign(CampaignType campaignType, string campaignId, int partIndex) => ImprovementState.Green(
        campaignProgressions.GetCampaign(campaignType, campaignId)?.GetCampaignStarChestStateForPart(partIndex).IsPendingClaim == true);
    public ImprovementState GetForGuildBossGameModeButton() => ImprovementState.Green(featureUnlocker.HasUnlockedGuildBoss() && !featureUnlocker.Has(Seen.GuildBossScreen));
    public ImprovementState GetForTreasureBeachGameModeButton() =>
        ImprovementState.Green(featureUnlocker.HasUnlockedTreasureBeach() && !featureUnlocker.Has(Seen.TreasureBeachScreen));

    public ImprovementState GetForHeroReleaseEventGameModeButton()
    {
        List<LeaderboardRewardScheduleData> rewards = heroReleaseEventProgression.GetUnclaimedRewards();
        bool hasReward = rewards.Exists(reward => !string.IsNullOrEmpty(reward.claimableReward));
        rewards.ReturnToPool();
        return Combine(
            ImprovementState.Green(hasReward), GetForChest(productProgression.GetHeroReleaseEventChestProduct()),
            ImprovementState.Green(heroReleaseEventProgression.CanClaimScorePointReward()));
    }

    public ImprovementState GetForSyncPvpEventGameModeButton() => ImprovementState.Green(syncPvpProgression.GetAmountOfAllClaimableRewards());
    public ImprovementState GetForSyncPvpEventBattleTab() => GetForSyncPvpEventGameModeButton();

    // There is nothing to collect outside the event's own screen.
    public ImprovementState GetForLinearHeroEventGameModeButton() => default;
    public ImprovementState GetForLinearHeroEventBattleTab() => default;

    public ImprovementState GetForMachinesOfWarEventGameModeButton() => ImprovementState.Green(
        featureUnlocker.HasUnlockedMachinesOfWar() && machinesOfWarEventProgression.GetLiveEventState() == LiveEventState.Active
        && IsNew(Seen.MachinesOfWarEvent, machinesOfWarEventProgression.GetCurrentLiveEventId()));

    public ImprovementState GetForCampaignEventGameModeButton()
    {
        if (campaignEventProgression.GetLiveEventState() != LiveEventState.Active) return default;
        return campaignEventProgression.CanClaimEventPointReward() || IsNew(Seen.CampaignEvent, campaignEventProgression.GetCurrentLiveEventId())
            ? ImprovementState.Green(1)
            : GetForCampaignEventExtremisCampaign();
    }

    public ImprovementState GetForCampaignEventExtremisCampaign()
    {
        string? campaignId = campaignEventProgression.GetEventCampaignId();
        return ImprovementState.Green(campaignEventProgression.IsExtremisUnlocked(campaignId) && !featureUnlocker.Has(Seen.CampaignEvent, [campaignId + "_extremisUnlocked"]));
    }

    // Legendary event

    public ImprovementState GetForLegendaryEventGameModeButton() => TryGetActiveLegendaryEvent(out _)
        ? Combine(
            ImprovementState.Green(legendaryEventProgression.CanClaimScorePointReward()), GetForCurrentLegendaryEvent(), GetForLegendaryEventChest(),
            GetForLegendaryEventScreenRefillTokens())
        : default;
    public ImprovementState GetForLegendaryEventBattleTab() => GetForLegendaryEventGameModeButton();
    public ImprovementState GetForLegendaryEventScreen() => GetForCurrentLegendaryEvent();
    public ImprovementState GetForCurrentLegendaryEvent() =>
        ImprovementState.Green(!featureUnlocker.Has(Seen.LegendaryEventAtLeastOnce, [legendaryEventProgression.GenerateUIEventId()]));
    public ImprovementState GetForLegendaryEventChest() => GetForChest(productProgression.GetLegendaryEventChestProduct());
    public ImprovementState GetForLegendaryEventScreenRefillTokens() =>
        GetForLegendaryEventScreenRefillTokensForFree().Combine(GetForLegendaryEventScreenRefillTokensWithAds());
    public ImprovementState GetForLegendaryEventScreenRefillTokensForFree() => GetForRefillTokens(isFree: true);
    public ImprovementState GetForLegendaryEventScreenRefillTokensWithAds() => showAds && adsProgression.IsAdAvailable() ? GetForRefillTokens(isFree: false) : default;

    // Seasonal event

    public ImprovementState GetForSeasonalEventGameModeButton() => featureUnlocker.HasUnlockedSeasonalEvent() && seasonalEventProgression.IsLiveEventActive()
        ? Combine(GetForSeasonalEventScreen(), GetForSeasonalEventChest(), GetForSeasonalEventQuests())
        : default;
    public ImprovementState GetForSeasonalEventBattleTab() => GetForSeasonalEventGameModeButton();
    public ImprovementState GetForSeasonalEventScreen() => ImprovementState.Green(IsNew(Seen.SeasonalEvent, seasonalEventProgression.GetLiveEventId()));
    public ImprovementState GetForSeasonalEventChest() => GetForChest(productProgression.GetSeasonalEventChestProduct());
    public ImprovementState GetForSeasonalEventQuests() => ImprovementState.Green(seasonalEventProgression.GetAmountOfClaimableQuests());

    // Guild wars

    public ImprovementState GetForGuildWarsGameModeButton()
    {
        if (!featureUnlocker.HasUnlockedGuildWar()) return default;
        bool needsAttention = !featureUnlocker.Has(Seen.GuildWar) || IsNewSeason(Seen.GuildWar)
            || guildWarProgression.GetNextClaimableEndOfSeasonReward() != null || guildWarProgression.GetNextClaimableEndOfWarReward() != null;
        return needsAttention ? ImprovementState.Green(1) : GetForGuildWarContinueButton().Combine(GetForGuildWarShopTab());
    }

    /// <summary>The player has not taken a place for the next war.</summary>
    public ImprovementState GetForGuildWarContinueButton() => ImprovementState.Green(
        guildWarsStateFetcher.GetSharedGuildWarsState() is (IGuildWarPreparationPhaseProgression preparation, GuildWarsStatus.Preparation) && preparation.GetMyWarZone() == null);
    public ImprovementState GetForGuildWarShopTab() => ImprovementState.Green(CountFreeProducts("guildWarsShopMerchant"));
    public ImprovementState GetForGuildWarsBattleFieldSelectionButton() => ImprovementState.Green(
        guildWarsStateFetcher.GetSharedGuildWarsState().State is IGuildWarPreparationPhaseProgression preparation && IsAdmin(preparation)
        && IsNewSeason(Seen.GuildWarBattleFieldSelection));
    public ImprovementState GetForGuildWarTargetEditButton() => ImprovementState.Green(
        guildWarsStateFetcher.GetSharedGuildWarsState() is (IGuildWarPhaseProgression war, GuildWarsStatus.War) && IsAdmin(war)
        && !featureUnlocker.Has(Seen.GuildWarTargetSelection));

    private bool TryGetActiveLegendaryEvent(out LiveEventId liveEventId)
    {
        liveEventId = default;
        if (!featureUnlocker.HasUnlockedLegendaryEvent() || !legendaryEventProgression.GetActiveLiveEvent(out var liveEvent, out _)) return false;
        liveEventId = liveEvent.liveEventId;
        return true;
    }

    private ImprovementState GetForRefillTokens(bool isFree) =>
        TryGetActiveLegendaryEvent(out LiveEventId id) && liveEventsStaminaProgression.UpdateAndGetCopyOfAdRefreshDetails(id) is { } details && details.freeAdViewRefresh == isFree
            ? ImprovementState.Green(details.attempts.currentAmount)
            : default;

    private ImprovementState GetForChest(ChestShopProduct? chest) => ImprovementState.Green(chest != null && productProgression.CanPurchaseProduct(chest.productId));
    private bool IsNew(Seen something, LiveEventId? liveEventId) => liveEventId is { } id && !featureUnlocker.Has(something, [id.GetStringValue() ?? ""]);
    private bool IsNewSeason(Seen something) =>
        guildWarProgression.GetCurrentSeason() is { } season && !featureUnlocker.Has(something, [season.ToString(CultureInfo.InvariantCulture)]);
    private bool IsAdmin(IGuildWarsSharedState state) => guildProgression.GetMyGuildMember() is { } member && member.role >= state.GetMinimumAdminRole();
}
