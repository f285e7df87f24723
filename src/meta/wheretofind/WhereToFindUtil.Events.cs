/*
 * For one reward, given as an id and an optional category, this code finds the live events, battle
 * pass rewards and summoning portals that can give it, and appends an entry for each find to the
 * caller's result list. The Add methods do the appending. Most of the tests sit in methods beside
 * them that answer with a bool or a chance, and some of those are public so that others can ask
 * without building entries. Chests, drop tables and reward lists are searched by the matching
 * methods of the same class. The methods keep no state between calls: they read the player's
 * progressions and the time source, and pass results on through out parameters.
 */
using KalnCore;

namespace KalnMeta;

// The rewards of live events and summoning portals.
public sealed partial class WhereToFindUtil
{
    /// <summary>
    /// Both are names of shop display locations. LegendaryChests is used as it stands and also with
    /// a number from 1 to AmountOfNumberedLegendaryChests behind it, so the last one is
    /// "legendaryHeroEvent4".
    /// </summary>
    private const string LegendaryChests = "legendaryHeroEvent", HeroReleaseChests = "heroReleaseEvent";
    private const int AmountOfNumberedLegendaryChests = 4;

    /// <summary>
    /// A visible event may still be in another state, such as a teaser, so the state is checked as
    /// well. The campaign and linear hero methods use this as their gate.
    /// </summary>
    private bool HasLiveEventActive<T>(ILiveEventBasedProgression<T> progression) where T : LiveEventProgressionDataModule =>
        progression.GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) && liveEvent.GetState(timeSource) == LiveEventState.Active;

    /// <summary>Whether the chest that the event sells now holds the reward. An event sells its chests one after the other; chestTier is the index of the current one.</summary>
    private bool IsDroppedInEventChest(string rewardId, ResourceCategory? resourceCategory, string? displayLocation, int chestTier) => displayLocation != null
        && player.productsProgression.GetVisibleProductsInDisplayLocation(displayLocation).ElementAtOrDefault(chestTier) is ChestShopProduct product
        && player.productsProgression.GetChestIdForProduct(product.productId) is { } chest && IsDroppedFromChest(rewardId, resourceCategory, chest);

    /// <summary>
    /// Adds at most one entry, which always names a hero: the reward itself when the reward is such
    /// a hero, otherwise the hero of the running event whose chests hold the reward.
    /// </summary>
    private void AddFutureOrRunningLegendaryEventLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // The hero test comes first, so a hero who costs event shards gets an entry even when no
        // event runs. IsDroppedInLegCrates can set heroOfEvent and still return false, which is
        // why its result decides and not the id.
        string? hero = IsDroppedInFutureOrRunningLegendaryEvent(rewardId, resourceCategory) ? rewardId
            : IsDroppedInLegCrates(rewardId, resourceCategory, out string? heroOfEvent) ? heroOfEvent : null;
        // The entry needs the hero's faction, so an id without unit properties adds nothing.
        if (hero != null && player.UnitProgression.GetPropertiesForUnit(hero) is { } properties)
        {
            // IsInChests is false when the player looks for the hero or for the event's own
            // shards, and true for other things that merely lie in the event's chests.
            Add(result, new WhereToFind_LegendaryEventOfSpecificUnitLocation_Data(player.LegendaryEventProgression, hero, properties.FactionId)
            {
                IsInChests = hero != rewardId && rewardId != nameof(ResourceType.legendaryEventShards),
            });
        }
    }

    /// <summary>Whether the reward is a hero who costs shards of the legendary event. Such a hero can be won in a legendary event, now or later.</summary>
    public bool IsDroppedInFutureOrRunningLegendaryEvent(string rewardId, ResourceCategory? resourceCategory) => resourceCategory == ResourceCategory.Shards
        && player.UnitProgression.GetPropertiesForUnit(rewardId) != null && player.UnitProgression.GetUnitProgressionChangeOrUnlockCosts(rewardId) is { } costs
        && costs.Exists(way => way.Exists(cost => cost.Id == nameof(ResourceType.legendaryEventShards)));

    /// <summary>
    /// Needs an active event. The places are tried in the order shopSegmentId,
    /// "legendaryHeroEvent", then "legendaryHeroEvent1" to "legendaryHeroEvent4", because the later
    /// Prepend ends up in front. A null shopSegmentId does no harm, as IsDroppedInEventChest
    /// answers false for it.
    /// </summary>
    private bool IsDroppedInLegCrates(string rewardId, ResourceCategory? resourceCategory, out string? heroId)
    {
        heroId = null;
        if (!player.LegendaryEventProgression.GetActiveLiveEvent(out _, out LegendaryHeroEventDataModule? module)) return false;
        // Set before the chests are searched, so heroId is filled in whenever an event is active,
        // whatever the method returns.
        heroId = module.unlockableHero.heroId;
        return Enumerable.Range(1, AmountOfNumberedLegendaryChests).Select(i => LegendaryChests + i).Prepend(LegendaryChests).Prepend(module.shopSegmentId)
            .Any(place => IsDroppedInEventChest(rewardId, resourceCategory, place, module.currentEventChestTier));
    }

    private void AddHreCrates(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInHreCrates(rewardId, resourceCategory)) Add(result, new WhereToFind_HeroReleaseEventCrateLocation_Data());
    }

    /// <summary>
    /// This event sells its chests in one fixed display location. A chest tier past the end of the
    /// visible products finds no product and gives false.
    /// </summary>
    public bool IsDroppedInHreCrates(string rewardId, ResourceCategory? resourceCategory) =>
        player.HeroReleaseEventProgression.GetActiveLiveEvent(out _, out HeroReleaseEventModuleData? module)
        && IsDroppedInEventChest(rewardId, resourceCategory, HeroReleaseChests, module.currentEventChestTier);

    private void AddHreLeaderboardCrates(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInHreLeaderboardCrates(rewardId, resourceCategory)) Add(result, new WhereToFind_HeroReleaseEventLeaderboardCrateLocation_Data());
    }

    /// <summary>
    /// Looks at the chests of all tier rewards, not only at the tier that the player holds now. The
    /// active event is only a condition here; its data is not used.
    /// </summary>
    public bool IsDroppedInHreLeaderboardCrates(string rewardId, ResourceCategory? resourceCategory) =>
        player.HeroReleaseEventProgression.GetActiveLiveEvent(out _, out _)
        && player.HeroReleaseEventProgression.GetTierRewards().Exists(tier => IsDroppedFromChest(rewardId, resourceCategory, tier.chestId));

    /// <summary>
    /// IsByTheWay separates rewards that merely happen to lie in the event from those that
    /// IsForMachinesOfWar ties to it.
    /// </summary>
    private void AddMachinesOfWarEvent(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInMachinesOfWarEvent(rewardId, resourceCategory)) Add(result, new WhereToFind_MachineOfWarEvent_Location_Data { IsByTheWay = !IsForMachinesOfWar(rewardId, resourceCategory) });
    }

    /// <summary>
    /// &amp;&amp; binds tighter than ||, so the Shards category is required only for the unit test.
    /// Ammo is recognised by its id alone, whatever the category.
    /// </summary>
    private bool IsForMachinesOfWar(string rewardId, ResourceCategory? resourceCategory) =>
        resourceCategory == ResourceCategory.Shards && player.UnitProgression.IsMachineOfWar(rewardId)
        || resourceCategory == ResourceCategory.machinesOfWarToken || rewardId == nameof(ResourceType.machinesOfWarAmmo);

    /// <summary>
    /// Two kinds of event are searched: V2 events by the nodes of their map, others by their battle
    /// chests and battle configs. Both cover only the current tier.
    /// </summary>
    private bool IsDroppedInMachinesOfWarEvent(string rewardId, ResourceCategory? resourceCategory)
    {
        // This must stay ahead of the tier check: rewards made for machines of war count as
        // dropped even when there is no current tier.
        if (IsForMachinesOfWar(rewardId, resourceCategory)) return true;
        if (player.MachinesOfWarEventProgression.GetCurrentTier() is not { } tier) return false;
        if (player.MachinesOfWarEventProgression.IsV2())
        {
            // NodeIndex serves as the key for the chest and also as the location of the battle. A
            // chest node without a V2 chest, or a node of another type, gives nothing.
            return player.MachinesOfWarEventProgression.GetAllMapNodes(tier).Exists(node => node.MapNodeType switch
            {
                MapNodeType.chest => player.MachinesOfWarEventProgression.GetBattleChestV2(tier, node.NodeIndex) is { } chest
                    && IsDroppedFromChest(rewardId, resourceCategory, chest.BattleChest.ChestId),
                MapNodeType.incursionBattle => IsDroppedInBattle(node.NodeIndex),
                _ => false,
            });
        }
        // Here the battles have no nodes, so their locations are the positions 0 to Count - 1 in
        // the list of battle configs. With 3 configs, locations 0, 1 and 2 are asked.
        return player.MachinesOfWarEventProgression.GetBattleChests(tier).Values.Any(chest => IsDroppedFromChest(rewardId, resourceCategory, chest.ChestId))
            || Enumerable.Range(0, player.MachinesOfWarEventProgression.GetAllBattleConfigs(tier).Count).Any(IsDroppedInBattle);

        // Shared by both kinds of event. It looks for the exact reward, also inside drop tables,
        // and takes no account of chances or drop requirements.
        bool IsDroppedInBattle(int index) => DoRewardsIncludeResource(player.MachinesOfWarEventProgression.GetRewardsForLocation(tier, index), rewardId, resourceCategory);
    }

    // Seasonal events

    private void AddSeasonalEventMilestoneRewards(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // eventId is the theme of the event and becomes part of the text and icon keys in
        // AddSeasonalEvent.
        if (IsDroppedInSeasonalEventMilestoneRewards(rewardId, resourceCategory, out string eventId)) AddSeasonalEvent(result, "milestones", eventId);
    }

    private void AddSeasonalEventCrates(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInSeasonalEventCrates(rewardId, resourceCategory, out string eventId)) AddSeasonalEvent(result, "crates", eventId);
    }

    /// <summary>The ranking gives its reward every day, even to players who have all milestone rewards.</summary>
    private void AddSeasonalEventRanking(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // Only the reward for position 0 is tested. MatchReward also looks into a drop table, but
        // its chance is discarded because the entry shows none.
        if (player.SeasonalEventProgression.GetActiveLiveEvent(out _, out SeasonalEventModuleData? module)
            && player.SeasonalEventProgression.GetPossiblePeriodRewardForPosition(0) is { } reward && MatchReward(reward.Reward, rewardId, resourceCategory, out _))
        {
            // The title is that of the milestones, while the fixed description key replaces the
            // one that would be built from the theme. This entry is independent of the milestone
            // entry, so both can be added for one reward.
            AddSeasonalEvent(result, "milestones", module.theme ?? "", "UI/Survival_MainScreen_Tooltip_DailyPayout_Description");
        }
    }

    /// <summary>
    /// The keys are put together from what and eventId: "crates" with a theme "abc" gives the title
    /// key "SeasonalEvents/whereToFind_crates_title_abc". A new theme therefore needs texts and an
    /// icon under these names. A given description is used whole, without the theme behind it.
    /// </summary>
    private static void AddSeasonalEvent(List<WhereToFindData> result, string what, string eventId, string? description = null) => Add(result, new WhereToFind_GenericLocation_Data
    {
        TitleText = new() { Text = $"SeasonalEvents/whereToFind_{what}_title_{eventId}" },
        DescriptionText = new() { Text = description ?? $"SeasonalEvents/whereToFind_{what}_description_{eventId}" },
        ButtonLockedText = new() { Text = "SeasonalEvents/whereToFind_button_locked_" + eventId },
        OnGoToLink = "SeasonalEvent",
        IconId = "Events.seasonalEvent.GameModeSprite." + eventId,
    });

    /// <summary>
    /// Answers false once the event points have reached the maximum, since no milestone is left to
    /// earn. Before that, one milestone reward with a chance above 0 is enough.
    /// </summary>
    private bool IsDroppedInSeasonalEventMilestoneRewards(string rewardId, ResourceCategory? resourceCategory, out string eventId)
    {
        eventId = "";
        if (!player.SeasonalEventProgression.GetActiveLiveEvent(out _, out SeasonalEventModuleData? module)
            || player.SeasonalEventProgression.GetEventPoints() >= player.SeasonalEventProgression.GetMaximumEventPoints()
            || GetDropChanceFromPossibleRewardList(rewardId, resourceCategory, player.SeasonalEventProgression.GetMilestoneRewards()) <= 0) return false;
        eventId = module.theme ?? "";
        return true;
    }

    /// <summary>
    /// The display location comes from the event's module, not from a constant, and the chest tier
    /// picks the product that is on sale there now.
    /// </summary>
    private bool IsDroppedInSeasonalEventCrates(string rewardId, ResourceCategory? resourceCategory, out string eventId)
    {
        eventId = "";
        if (!player.SeasonalEventProgression.GetActiveLiveEvent(out _, out SeasonalEventModuleData? module)
            || !IsDroppedInEventChest(rewardId, resourceCategory, module.shopSegmentId, module.currentEventChestTier)) return false;
        eventId = module.theme ?? "";
        return true;
    }

    // The battle pass

    private void AddBattlePassLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // The two flags tell the entry which kind of pass the player would need. When both are
        // false, the reward is not tied to a single paid list.
        if (IsDroppedInBattlePass(rewardId, resourceCategory, out bool isPremiumReward, out bool isExtraPremiumReward))
        {
            Add(result, new WhereToFind_BattlePassRewardLocation_Data(isPremiumReward, isExtraPremiumReward, rewardId, resourceCategory));
        }
    }

    /// <param name="isPremiumReward">Whether the reward is among the premium rewards only.</param>
    public bool IsDroppedInBattlePass(string rewardId, ResourceCategory? resourceCategory, out bool isPremiumReward, out bool isExtraPremiumReward)
    {
        // The out parameters need values before the early return for a player without an active
        // pass.
        isPremiumReward = isExtraPremiumReward = false;
        if (!player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out IBattlePassModel? model)) return false;
        // Only rewards that remain are searched, so a reward whose last copy is gone from the
        // three lists is no longer reported.
        bool normal = IsDroppedInPossibleRewardList(rewardId, resourceCategory, model.GetAllRemainingNormalRewards());
        bool premium = IsDroppedInPossibleRewardList(rewardId, resourceCategory, model.GetAllRemainingPremiumRewards());
        bool extra = IsDroppedInPossibleRewardList(rewardId, resourceCategory, model.GetAllRemainingExtraPremiumRewards());
        (isPremiumReward, isExtraPremiumReward) = (premium && !normal && !extra, extra && !normal && !premium);
        // A flag is set only when its list is the sole one with the reward. Found in the premium
        // list alone, the flags are true and false; found in the premium and the extra list, both
        // flags are false although the method returns true.
        return normal || premium || extra;
    }

    // Summoning portals. A reward is only added when a portal gives it from power level 1 on.

    private static bool IsForBeginners(RewardDropRequirements? requirements) => requirements?.minPowerLevel.GetValue() <= 1;

    /// <summary>
    /// Without requirements this is false. It takes both settings to be off: a reward that drops
    /// only before or only after the hero is unlocked can still drop.
    /// </summary>
    private static bool CanNeverDrop(RewardDropRequirements? requirements) =>
        requirements?.heroEligibilityRequirements is { canDropIfHeroUnlocked: false, canDropIfHeroNotUnlocked: false };

    /// <summary>
    /// Missing requirements count as later, so a portal that does not give the reward is treated
    /// like one that gives it too late. A minimum power level of 1 is not later, 2 is.
    /// </summary>
    private static bool IsForLater(RewardDropRequirements? requirements) => requirements == null || requirements.minPowerLevel.GetValue() > 1;

    /// <summary>
    /// Returns null when the portal has no drop table or when the calculator finds no requirements
    /// for the reward. dropTable is assigned inside the condition, so it is set on both paths.
    /// </summary>
    private RewardDropRequirements? GetPortalRequirements(string portalId, string rewardId, ResourceCategory resourceCategory, out string? dropTable) =>
        (dropTable = player.productsProgression.GetSummoningPortalDropTableId(portalId)) == null
            ? null
            : lootCalculator.GetRewardDropRequirementsRewardInDropTable(ToRewardConfigString(rewardId, resourceCategory), dropTable);

    private void AddSummoningPortalLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (resourceCategory is not { } category) return;
        double chance = GetDropChanceFromSummoningPortal(rewardId, category, out RewardDropRequirements? requirements);
        // A chance of 0 alone does not rule the portal out. If the reward drops from power level 1
        // but the player misses another requirement, the chance is 0 and the entry is still added,
        // together with the unmet requirements.
        if (chance == 0 && IsForLater(requirements) || CanNeverDrop(requirements)) return;
        Add(result, new WhereToFind_SummoningPortalLocation(category, GetUnmetRewardDropRequirements(requirements)), chance);
    }

    /// <summary>
    /// The first portal that gives the reward from power level 1 decides; later portals are not
    /// tried, even if its chance is 0 for this player. If no portal does, dropRequirements holds
    /// what the last portal gave, possibly null, and the caller uses it to tell the two kinds of 0
    /// apart.
    /// </summary>
    public double GetDropChanceFromSummoningPortal(string rewardId, ResourceCategory resourceCategory, out RewardDropRequirements? dropRequirements)
    {
        dropRequirements = null;
        foreach (string portal in player.productsProgression.GetAllSummoningPortalIds())
        {
            dropRequirements = GetPortalRequirements(portal, rewardId, resourceCategory, out string? dropTable);
            // dropTable cannot be null here: GetPortalRequirements returns null without a table,
            // and IsForBeginners is false for null.
            if (IsForBeginners(dropRequirements)) return GetDropChanceOfRewardFromDropTable(dropTable!, rewardId, resourceCategory);
        }
        return 0;
    }

    /// <summary>
    /// Each visible portal event is judged on its own, so one reward can get several entries.
    /// </summary>
    private void AddSummoningPortalEventLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (resourceCategory is not { } category) return;
        foreach (LiveEventId liveEvent in player.SummoningPortalEventProgression.GetVisibleSummoningPortalEvents())
        {
            bool isDropped = IsDroppedInSummoningPortalEvent(
                rewardId, category, liveEvent, out RewardDropRequirements? requirements, out LiveEventState state, out TimeSpan timeRemaining,
                out SummoningPortalEventConfigModel? config);
            // For an event that is neither active nor a teaser the requirements stay null, which
            // IsForLater accepts, so it is skipped here too.
            if (!isDropped && IsForLater(requirements) || CanNeverDrop(requirements) || EndsBeforeHeroCanDrop(liveEvent, requirements)) continue;
            // An event without a config features nobody, because the comparison with true turns
            // null into false.
            bool isFeatured = config?.featuredHeroes.Contains(rewardId) == true;
            RewardDropRequirements? unmet = GetUnmetRewardDropRequirements(requirements);
            // Some portals give shards of a hero only to players who have the hero. The others can win the featured hero at the same portal, so nothing is unmet.
            if (isFeatured && unmet?.heroUnlocked == rewardId) unmet = null;
            Add(result, new WhereToFind_SummoningPortalEventLocation(category, rewardId, unmet, state, timeRemaining, config, isFeatured ? 1 : 0));
        }
    }

    /// <summary>
    /// Returns true at the first portal of the event that gives the reward from power level 1.
    /// Otherwise dropRequirements is left from the last portal tried, or null if none was.
    /// </summary>
    private bool IsDroppedInSummoningPortalEvent(
        string rewardId, ResourceCategory resourceCategory, LiveEventId liveEventId, out RewardDropRequirements? dropRequirements, out LiveEventState liveEventState,
        out TimeSpan timeRemaining, out SummoningPortalEventConfigModel? configModel)
    {
        (dropRequirements, configModel, timeRemaining) = (null, null, TimeSpan.Zero);
        liveEventState = player.SummoningPortalEventProgression.GetPortalEventState(liveEventId);
        // For other states the caller gets the state itself, but no time and no config.
        if (liveEventState is not (LiveEventState.Active or LiveEventState.Teaser)) return false;
        // In a teaser the time runs until the teaser ends, in an active event until the event
        // ends.
        timeRemaining = liveEventState == LiveEventState.Active
            ? player.SummoningPortalEventProgression.GetTimeLeft(liveEventId)
            : player.SummoningPortalEventProgression.GetTeaserTimeLeft(liveEventId);
        configModel = player.SummoningPortalEventProgression.GetPortalConfigModel(liveEventId);
        foreach (string portal in configModel?.GetPortalIds() ?? [])
        {
            dropRequirements = GetPortalRequirements(portal, rewardId, resourceCategory, out _);
            if (IsForBeginners(dropRequirements)) return true;
        }
        return false;
    }

    /// <summary>
    /// Keeps out an event that is over before the hero's shards start to drop. If the event ends in
    /// 2 days and the hero can drop in 3, this is true. Requirements that name no hero or have no
    /// eligibility data give false.
    /// </summary>
    private bool EndsBeforeHeroCanDrop(LiveEventId liveEventId, RewardDropRequirements? requirements)
    {
        if (requirements is not { heroEligibilityRequirements: { } eligibility, heroEligible: { Length: > 0 } hero }) return false;
        // There are two start times, in Unix milliseconds, and the one that counts depends on
        // whether the player already has the hero.
        long? canDropFrom = player.UnitProgression.HasUnitUnlocked(hero) ? eligibility.timestampIfHeroUnlocked : eligibility.timestampIfHeroNotUnlocked;
        return player.SummoningPortalEventProgression.GetEndDate(liveEventId) < canDropFrom.ToDateTimeUtcFromUnixMs();
    }

    // Tiered progress rewards

    /// <summary>The rewards that the player has not claimed yet or can claim endlessly, without the chests.</summary>
    private IEnumerable<PossibleReward> GetRemainingTieredRewards(LiveEventComponentUuid uuid) => player.TieredProgressRewardsProgression.GetModels(uuid)
        .Where(model => model != null && (!model.IsClaimed() || model.IsEndless())).Select(model => model!.GetPossibleChestOrDroptableReward())
        .OfType<PossibleDropTableReward>().Select(reward => reward.PossibleReward);

    /// <summary>
    /// Adds one entry per visible event that still has a matching tier reward. An event without
    /// module data or config is skipped, since the entry cannot be built.
    /// </summary>
    private void AddHomeScreenEventLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (resourceCategory is not { } category) return;
        foreach (LiveEventId liveEvent in player.HomeScreenEventProgression.GetVisibleLiveEvents())
        {
            if (player.HomeScreenEventProgression.GetTieredRewardEventModuleData(liveEvent) is not { } module ||
                player.HomeScreenEventProgression.GetConfig(liveEvent) is not { } config) continue;
            LiveEventState state = player.HomeScreenEventProgression.GetLiveEventState(liveEvent);
            // In the state Grace the event is still visible, but gives no more rewards.
            if (state == LiveEventState.Grace) continue;
            // Takes the first chance above 0 in the order of the tiers, not the highest one.
            // FirstOrDefault yields 0 when nothing matches, which the next check drops.
            double chance = GetRemainingTieredRewards(module.uuid).Select(possible => GetDropChanceFromPossibleReward(rewardId, category, possible)).FirstOrDefault(chance => chance > 0);
            if (chance <= 0) continue;
            TimeSpan timeLeft = state == LiveEventState.Teaser
                ? player.HomeScreenEventProgression.GetTeaserTimeLeft(liveEvent)
                : player.HomeScreenEventProgression.GetTimeLeft(liveEvent);
            Add(result, new WhereToFind_HomeScreenEventLocation(category, rewardId, state, timeLeft, config), chance);
        }
    }

    private void AddSummoningPortalProgressRewardsLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (resourceCategory is { } category && GetChanceOfDroppedInRemainingSummoningPortalProgressRewards(rewardId, category) is > 0 and var chance)
        {
            Add(result, new WhereToFind_SummoningPortalProgressLocation(category), chance);
        }
    }

    /// <summary>
    /// Stops at the first remaining tier that matches, so its chance is returned even if a later
    /// tier has a better one.
    /// </summary>
    private double GetChanceOfDroppedInRemainingSummoningPortalProgressRewards(string rewardId, ResourceCategory resourceCategory)
    {
        // Without progress data for the summoning component there is nothing to earn, so the tiers
        // are not read.
        if (player.TieredProgressRewardsProgression.GetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid) == null) return 0;
        foreach (PossibleReward possible in GetRemainingTieredRewards(TieredProgressRewardInstances.SummoningProgressComponentUuid))
        {
            if (MatchReward(possible.Reward, rewardId, resourceCategory, out double chance)) return chance;
        }
        return 0;
    }

    // Campaign events

    private void AddCampaignEventLocationIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // The first call makes sure that the event is in the state Active; the second supplies the
        // event whose remaining time the entries show.
        if (!HasLiveEventActive(player.CampaignEventProgression) || !player.CampaignEventProgression.GetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out _)) return;
        foreach (CampaignEventDifficultyMode mode in Enum.GetValues<CampaignEventDifficultyMode>())
        {
            foreach (CampaignEventBattleData battle in player.CampaignEventProgression.GetBattles(mode, null).Values)
            {
                // Only rewards still left at the battle count. Each battle with a match gets its
                // own entry, in each difficulty mode, and locked battles are listed too with their
                // state passed along.
                double chance = player.CampaignEventProgression.PossibleRewardsLeftForLocation(battle.Config.Location, null)
                    .Select(possible => GetDropChanceFromPossibleReward(rewardId, resourceCategory, possible)).FirstOrDefault(chance => chance > 0);
                if (chance > 0) Add(result, new WhereToFind_CampaignEventLocation(liveEvent.GetTimeLeft(timeSource), battle, battle.State.IsUnlocked), chance);
            }
        }
    }

    private void AddCampaignEventCrateIfDropped(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (!HasLiveEventActive(player.CampaignEventProgression) || !player.CampaignEventProgression.GetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out _)) return;
        // If there is no tiered progress, the comparison with true is false and the search goes
        // on.
        if (player.CampaignEventProgression.GetTieredRewardsProgress()?.HasGivenAll() == true) return;
        // Only the next reward is considered, not those behind it. A chest is opened up into its
        // possible rewards; no next reward gives an empty list and so no entry.
        List<PossibleReward> rewards = player.CampaignEventProgression.GetNextPossibleChestOrDroptableReward() switch
        {
            PossibleDropTableReward reward => [reward.PossibleReward],
            PossibleChestReward chest => player.productsProgression.GetPossibleChestRewards(chest.ChestId),
            _ => [],
        };
        // Add is called once per matching reward, so a chest that holds the reward twice leads to
        // two calls.
        foreach (double chance in rewards.Select(possible => GetDropChanceFromPossibleReward(rewardId, resourceCategory, possible)).Where(chance => chance > 0))
        {
            Add(result, new WhereToFind_CampaignEventCrate(liveEvent.GetTimeLeft(timeSource)), chance);
        }
    }

    // Linear hero events

    private void AddLinearHeroEventBattlesIfRunning(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // Unlike the crates below, each battle that can give the reward gets an entry of its own,
        // up to and including the first locked one.
        if (!HasLiveEventActive(player.LinearHeroEventProgression)) return;
        foreach (ILinearHeroEventTierModel tier in player.LinearHeroEventProgression.GetTiers())
        {
            // The index starts again at 0 in each tier, so the entry needs the rarity of the tier
            // as well to name the battle.
            foreach (var (index, encounter) in tier.GetEncounters().Index())
            {
                // A completed battle gives nothing more. It is skipped before the return below can
                // be reached, so it never ends the search.
                if (encounter.GetStatus() == LinearHeroEventStatus.Completed) continue;
                double chance = GetDropChanceFromPossibleRewardList(rewardId, resourceCategory, encounter.GetPossibleRewards());
                if (chance <= 0) continue;
                // The entry is added before the check for a locked battle, and that check leaves
                // all tiers. If the matching battles are completed, open, locked and locked, the
                // second and third are listed.
                Add(result, new WhereToFind_LinearHeroEventLocation_Data(
                    player.LinearHeroEventProgression, index, encounter.GetTierRarity(), LinearHeroEventLocationViewType.WhereToFind_Battles), chance);
                // One locked battle is enough.
                if (encounter.GetStatus() == LinearHeroEventStatus.Locked) return;
            }
        }
    }

    private void AddLinearHeroEventCratesIfRunning(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // One unclaimed milestone chest with the reward is enough, and however many there are, a
        // single entry without battle index or rarity is added.
        if (HasLiveEventActive(player.LinearHeroEventProgression) && player.LinearHeroEventProgression.GetMilestones().Any(
            milestone => !milestone.IsClaimed() && IsDroppedFromChest(rewardId, resourceCategory, milestone.GetChestId())))
        {
            Add(result, new WhereToFind_LinearHeroEventLocation_Data(player.LinearHeroEventProgression, null, null, LinearHeroEventLocationViewType.WhereToFind_Crates));
        }
    }
}
