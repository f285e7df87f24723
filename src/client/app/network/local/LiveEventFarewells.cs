using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Sends messages at the end of live events: how far the player has come in a hero's event, and the rewards that he hasn't collected in time.</summary>
public sealed class LiveEventFarewells : ILocalFeature
{
    /// <summary>The value of the last points, in the currency for which the home screen exchanges them.</summary>
    private const int ValueOfPoint = 10;

    public IReadOnlyList<string> Events => [];
    public object? Answer(string type, JObject data, LocalContext context) => null;

    /// <summary>Handles events that ended while the game was closed, because they are forgotten soon.</summary>
    public void Start(LocalContext context) => CatchUp(context);

    public void CatchUp(LocalContext context)
    {
        SendWhatWasLeft(context);
        // The game is woken at the end of an event, so that the message comes at once.
        if (context.Save.liveEvents.GetLiveEvents().Select(GetEndOfCollecting).Where(end => end >= context.Now).Min() is { } next) context.Wake(next.AddSeconds(1));
        foreach (var liveEvent in context.Save.liveEvents.GetLiveEvents().Where(it => it.GetState(context.TimeSource) is LiveEventState.Grace or LiveEventState.Inactive))
        {
            PayBundle(liveEvent, context);
            if (Write(liveEvent, context.Config) is not { } letter) continue;
            (letter.id, letter.createdAt) = (new(LocalContext.GetId($"farewell/{liveEvent.liveEventId.GetStringValue()}")), context.Now.ToMillisSince1970Long());
            LocalInbox.Add(context, letter);
        }
    }

    /// <summary>Battle passes close as soon as they are over.</summary>
    private static DateTime? GetEndOfCollecting(LiveEventProgressionData liveEvent) =>
        liveEvent.HasComponent<BattlePassEventModuleData>() ? liveEvent.activeTimeSlot.end : liveEvent.visibleUntil ?? liveEvent.activeTimeSlot.end;

    private static void SendWhatWasLeft(LocalContext context)
    {
        foreach (var liveEvent in context.Save.liveEvents.GetLiveEvents().Where(it => GetEndOfCollecting(it) < context.Now))
        {
            var closed = liveEvent.GetComponent<BattlePassEventModuleData>()?.progressRewardsDetails?.Where(lane => lane.locked).Select(lane => lane.moduleUUID).ToList() ?? [];
            LootCalculator loot = new(context.Config, new NullLogger());
            TradeLastPoints(liveEvent, context, loot);
            // The points of finished quests can still raise the level of a pass.
            var ofQuests = GetFinishedQuests(liveEvent).SelectMany(quest => quest.rewards ?? []).Select(loot.GetRewardDto).ToLookup(reward => reward is { type: RewardType.Xp, id: Reward.BattlePassXpId });
            var points = ofQuests[true].Sum(reward => reward.amount);
            List<RewardDto> rewards =
            [
                .. Sum(liveEvent.GetAllComponents<TieredProgressRewardsEventModuleData>().Where(track => !closed.Contains(track.uuid))
                    .SelectMany(track => TieredProgressRewardsProgression.GetUnclaimedRewards(liveEvent, track, context.Config.loot, points))
                    .SelectMany(reward => reward.TryGetChestId(context.Config.loot, out var chest) ? context.Config.loot.chests[chest.GetStringValue()!][0].rewards : [reward.GetStringValue()!])
                    .Concat(GetMilestones(liveEvent, context)).Concat(GetGiftsOfReturn(liveEvent))
                    .Concat(LocalLeaderboards.GetUnopenedChests(context, liveEvent.liveEventId).SelectMany(chest => context.Config.loot.chests[chest][0].rewards))
                    .Select(loot.GetRewardDto).Concat(ofQuests[false]).Select(reward => KeepForLater(reward, liveEvent)).OfType<RewardDto>()),
            ];
            if (rewards.Count == 0) continue;
            LocalInbox.Add(context, new RewardedInfoUserInboxItem
            {
                id = new(LocalContext.GetId($"left/{liveEvent.liveEventId.GetStringValue()}")), type = nameof(InboxItemType.userRewardedInfo), createdAt = context.Now.ToMillisSince1970Long(), icon = "gift",
                senderKey = LiveEventRun.Read(liveEvent.liveEventId, context.Content.Server)?.TitleTerm ?? "Letters/sender_quartermaster", titleKey = "Letters/left_title", bodyKey = "Letters/left_body", rewards = rewards,
            });
        }
    }

    /// <summary>The finished quests of a pass, even if their day or week has ended, and those for returning players.</summary>
    private static IEnumerable<QuestData> GetFinishedQuests(LiveEventProgressionData liveEvent) =>
        liveEvent.HasComponent<BattlePassEventModuleData>() || liveEvent.HasComponent<WelcomeBackEventData>() ? GetQuests(liveEvent).Where(IsFinished) : [];

    private static IEnumerable<QuestData> GetQuests(LiveEventProgressionData liveEvent) => liveEvent.GetAllComponents<QuestsEventModuleData>().SelectMany(module => module.GetQuests());
    private static bool IsFinished(QuestData quest) => quest is { claimedAt: null, locked: false, tasks.Count: > 0 } && quest.tasks.TrueForAll(task => task.amount >= task.target);

    /// <summary>The gifts for returning players: the welcome gift, or the last one if all tasks are done. Quests are removed when their reward is claimed.</summary>
    private static IEnumerable<string> GetGiftsOfReturn(LiveEventProgressionData liveEvent)
    {
        var welcome = liveEvent.GetComponent<WelcomeBackEventData>();
        var gift = welcome?.welcomeReward is { claimedAt: null } first ? first
            : GetQuests(liveEvent).All(quest => quest.claimedAt != null || IsFinished(quest) || quest.name == welcome?.optionalQuestId) ? welcome?.questsCompleteReward : null;
        return gift is { claimedAt: null, rewards: { } rewards } ? rewards.Select(reward => reward.GetStringValue()!) : [];
    }

    /// <summary>The milestones of a hero's event and of the event for a new hero, whose points count in a table.</summary>
    private static IEnumerable<string> GetMilestones(LiveEventProgressionData liveEvent, LocalContext context)
    {
        if (liveEvent.TryGetComponent<LinearHeroEventModuleData>(out var linear))
            return (FindRoad(linear, context.Config)?.milestones ?? []).Skip((linear.highestClaimedMilestone ?? -1) + 1).TakeWhile(it => it.scorePoints <= linear.GetTotalAccumulatedScore())
                .SelectMany(it => context.Config.loot.chests[it.chestId.GetStringValue()!][0].rewards);
        if (!liveEvent.TryGetComponent<HeroReleaseEventModuleData>(out var release)) return [];
        var points = context.Save.leaderboards.GetLeaderboardProgression(liveEvent.GetLeaderboardId() ?? "")?.leaderboardRewardSchedules?.Find(it => it.mainSchedule)?.score ?? 0;
        return release.scorePointConfig.rewards.Skip(release.currentScorePointTier).TakeWhile(it => it.scorePoints <= points).Select(it => it.reward);
    }

    /// <summary>Returns the part of a legendary event's reward that has a value after the event. Shards are kept like collected ones, but coins are lost like all unspent ones.</summary>
    private static RewardDto? KeepForLater(RewardDto reward, LiveEventProgressionData liveEvent) => !liveEvent.TryGetComponent<LegendaryHeroEventDataModule>(out var legend) ? reward : reward.id switch
    {
        nameof(ResourceType.legendaryEventCurrency) => null,
        nameof(ResourceType.legendaryEventShards) => new() { type = reward.type, resourceCategory = ResourceCategory.LegendaryEventShardsInternal, id = legend.unlockableHero.heroId, amount = reward.amount },
        _ => reward,
    };

    /// <summary>Exchanges the points that were not enough for a further reward.</summary>
    private static void TradeLastPoints(LiveEventProgressionData liveEvent, LocalContext context, LootCalculator loot)
    {
        if (liveEvent.GetComponent<HomeScreenEventModuleData>() is not { } home || !Enum.TryParse<ResourceType>(home.tradeInResourceCurrency, out var currency)
            || liveEvent.GetComponent<TieredProgressRewardsEventModuleData>() is not { } track) return;
        var points = TieredProgressRewardsProgression.GetLeftOverPoints(liveEvent, track, context.Config.loot);
        if (points <= 0) return;
        LocalInbox.Add(context, new HomeScreenEventEndConversionInboxItem
        {
            id = new(LocalContext.GetId($"traded/{liveEvent.liveEventId.GetStringValue()}")), type = nameof(InboxItemType.homeScreenEndConversion), createdAt = context.Now.ToMillisSince1970Long(),
            theme = home.theme, liveEventId = liveEvent.liveEventId, liveEventConfigId = liveEvent.liveEventConfigId, tradeInResourceCurrency = currency, leftOverPoints = points,
            rewards = [loot.GetRewardDto($"{currency}:{points * ValueOfPoint}")],
        });
    }

    /// <summary>Pays the additional rewards for stars, which the bundle of a hero's event gives even for earlier ones.</summary>
    private static void PayBundle(LiveEventProgressionData liveEvent, LocalContext context)
    {
        if (!liveEvent.TryGetComponent<LinearHeroEventModuleData>(out var linear) || FindRoad(linear, context.Config) is not { offerBundleBonus: { } bonus } road
            || !liveEvent.GetAllComponents<OfferEventModuleData>().Exists(it => it.offer is { visualId: LinearHeroEventConfigDataDto.BundleBonusDto.OfferVisualId, purchasesLeft: < 1 })) return;
        LootCalculator loot = new(context.Config, new NullLogger());
        var perStar = Enumerable.Repeat(bonus.rewardsPerStar ?? [], linear.GetTotalCurrentStarAmount()).SelectMany(rewards => rewards);
        LocalInbox.Add(context, new LinearHeroEventBonusOfferInboxItem
        {
            id = new(LocalContext.GetId($"bundle/{liveEvent.liveEventId.GetStringValue()}")), type = nameof(InboxItemType.lheEndBonus), createdAt = context.Now.ToMillisSince1970Long(), unitId = road.unitId,
            rewards = [.. Sum((bonus.guaranteedRewards ?? []).Concat(perStar).Select(reward => loot.GetRewardDto(reward.GetStringValue()!)))],
        });
    }

    private static IEnumerable<RewardDto> Sum(IEnumerable<RewardDto> rewards) => rewards.GroupBy(reward => (reward.type, reward.id, reward.resourceCategory))
        .Select(same => new RewardDto { type = same.Key.type, id = same.Key.id, resourceCategory = same.Key.resourceCategory, amount = same.Sum(reward => reward.amount) });

    private static LinearHeroEventConfigDataDto? FindRoad(LinearHeroEventModuleData linear, GameConfigDto config) =>
        config.liveEvents?.kalnLiveEventConfigs?.OfType<LinearHeroEventConfigDataDto>().FirstOrDefault(it => it.eventName == linear.liveEventConfigId);

    /// <returns>Null for players without points, and for other events.</returns>
    private static AUserInboxItem? Write(LiveEventProgressionData liveEvent, GameConfigDto config)
    {
        if (liveEvent.TryGetComponent<LinearHeroEventModuleData>(out var linear))
        {
            var road = FindRoad(linear, config);
            var most = road?.milestones.Max(it => it.scorePoints) ?? 0;
            var points = Math.Min(linear.GetTotalAccumulatedScore(), most);
            return points <= 0 ? null : new LinearHeroEventEndInfoInboxItem { type = nameof(InboxItemType.lheEndInfo), unitId = road!.unitId, amount = points, maxAmount = most };
        }
        if (liveEvent.TryGetComponent<LegendaryHeroEventDataModule>(out var legend) && liveEvent.TryGetComponent<TieredProgressRewardsEventModuleData>(out var track))
        {
            var most = config.loot.tieredProgressRewards?.GetValueOrDefault(track.progressRewardsConfigId)?.Max(tier => tier.requiredProgress) ?? 0;
            var points = Math.Min(legend.GetCurrentProgress(null), most);
            return points <= 0 ? null : new LegendaryEventEndInfoInboxItem { type = nameof(InboxItemType.legEndInfo), unitId = legend.unlockableHero.heroId, points = points, maxPoints = most };
        }
        return null;
    }
}
