/*
 * Copies a player state from the server into the UserProgressionData objects that the client plays
 * with. ApplyHeroDataFromServer is the entry: it checks the times, compares old and new values if
 * asked, and then passes section after section to the target's own SyncFromPlayerState or to an
 * Apply method here. The comparison needs the client's old values, so it runs before the copying.
 * Several Apply methods reset their target and refill it. For those, a null section leaves the
 * target alone, but a section that is present with a null collection inside empties it.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Replaces the client's saved state by the server's, which always wins. A section that the server leaves out stays as it is, except for a few, such as the guild, which are then emptied.
/// </summary>
public sealed class GameStateSynchronizerLogic(IKalnLogger metaLogger, UserProgressionData userProgressionData, IGameConfigData gameConfig)
{
    /// <param name="onSyncWarning">Called with a warning when the server's state differs from what the client had worked out.</param>
    /// <exception cref="FormatException">The state is unsound; nothing was changed.</exception>
    public void ApplyHeroDataFromServer(
        HeroPlayerStateDto hero, Action<string>? onSyncWarning, bool shouldCheckForDiscrepancy, bool skipNextDiscrepancyCheck)
    {
        metaLogger.AddBreadcrumb(LogTopic.General, "ApplyHeroDataFromServer");
        // The checks come before any change: an exception must not leave half of the new state behind.
        CheckTimes(hero);
        // Runs while data still holds the client's own values; after the lines below, the
        // comparison would find the server's values on both sides. The skip flag wins: with both
        // flags true nothing is compared.
        if (shouldCheckForDiscrepancy && !skipNextDiscrepancyCheck) CheckForDiscrepancies(hero, onSyncWarning);

        UserProgressionData data = userProgressionData;
        data.SyncFromPlayerState(hero.claimedStartState, hero.lastUserChannelEventId);
        if (hero.guildInfo != null) data.guilds.Init(hero.guildInfo);
        else data.guilds.Reset(maybeWasKicked: true);
        if (hero.player != null) ApplyPlayer(hero.player);
        if (hero.progress != null) ApplyProgress(hero.progress);
        if (hero.liveEvents != null) data.liveEvents.SyncFromPlayerState(hero.liveEvents);
        if (hero.products != null) data.products.SyncFromPlayerState(hero.products);
        // Called without a null check, because a state without debug data has to end an earlier
        // time travel.
        ApplyDebugData(hero.debugData);
        if (hero.stamina != null) ApplyStamina(hero.stamina);
        if (hero.resources != null) data.resources.SyncFromPlayerState(hero.resources);
        if (hero.units != null) ApplyUnits(hero.units);
        if (hero.items != null) ApplyItems(hero.items);
        if (hero.upgrades != null) ApplyUpgrades(hero.upgrades);
        if (hero.userFunnel != null) ApplyUserFunnel(hero.userFunnel);
        if (hero.loot != null) ApplyLoot(hero.loot);
        if (hero.leaderboards != null) ApplyLeaderboards(hero.leaderboards);
        if (hero.consumables != null) ApplyConsumables(hero.consumables);
        if (hero.unlocks != null) ApplyUnlocks(hero.unlocks);
        if (hero.inbox != null) data.inbox.SyncFromPlayerState(hero.inbox, fullReplace: true);
        if (hero.referralState != null) data.referral.SyncFromPlayerState(hero.referralState);
        if (hero.experiments != null) ApplyExperiments(hero.experiments);
        if (hero.suspension != null) data.suspension.SyncFromPlayerState(hero.suspension);
        // Loyalty and the transfer code are handed over even when null, so a state without a
        // transfer code clears the one that the client holds.
        data.loyalty.SyncFromPlayerState(hero.loyalty);
        data.transferCode = hero.transferCode;
        data.refreshState.SetNextStateRefreshTime(hero.nextRefreshTime.ToDateTimeUtcFromUnixMs());
    }

    /// <summary>Throws when a time of the state cannot be read. Attempts in the arena and at the guild boss are not checked: they stay as they are when their time is missing.</summary>
    private static void CheckTimes(HeroPlayerStateDto hero)
    {
        ProgressPlayerStateDto? progress = hero.progress;
        // Collects the times from all over the state before reading one of them. A missing section
        // gives null and a missing list gives no entries, so a state with just a few sections can
        // be gathered too. A new section with a time that its sync converts belongs in this list,
        // or a bad value would be noticed only halfway through the changes.
        IEnumerable<string?> times =
        [
            hero.player?.adViews?.lastUpdateAt, hero.player?.staminaTier?.lastUpdateAt, hero.stamina?.lastUpdatedThreshold,
            progress?.waves?.stamina?.lastUpdatedThreshold, progress?.treasureBeach?.stamina?.lastUpdatedThreshold,
            .. (progress?.campaigns ?? []).Values.SelectMany(campaigns => campaigns.Values).SelectMany(campaign => campaign.battles ?? [])
                .Select(battle => battle.tokens?.lastUpdateAt),
            .. (hero.liveEvents?.liveEvents ?? []).SelectMany(liveEvent => new[] { liveEvent.startsOn, liveEvent.endsOn, liveEvent.visibleUntil }),
        ];
        try
        {
            // The converted value is dropped: the call is made for its exception alone.
            foreach (string? time in times) time.ToDateTimeUtcFromUnixMs();
        }
        catch (Exception exception) when (exception is ArgumentException or OverflowException)
        {
            // Gives callers one exception type to catch and keeps the cause as the inner
            // exception. A FormatException from the conversion does not match the filter and
            // passes through as it is, which is already the documented type.
            throw new FormatException($"The server's state has a time that cannot be read: {exception.Message}", exception);
        }
    }

    /// <summary>
    /// Reports and changes nothing: whatever the checks find, the server's state is applied
    /// afterwards. A section that the server left out is not compared, since it will not be
    /// replaced either.
    /// </summary>
    private void CheckForDiscrepancies(HeroPlayerStateDto hero, Action<string>? onSyncWarning)
    {
        UserProgressionData data = userProgressionData;
        if (hero.progress?.quests is { } quests) Warn("quest", QuestProgressDiscrepancyValidator.CheckForQuestDiscrepancy(quests, data.quests));
        // Asks for the client's amounts once for each value of the enum, so each category has a
        // key here even if the player owns nothing in it. ToDictionary throws on a duplicate key,
        // so two names with the same value in ResourceCategory would break this line.
        Dictionary<ResourceCategory, Dictionary<string, int>> amounts =
            Enum.GetValues<ResourceCategory>().ToDictionary(category => category, data.resources.GetAllAmountsOfCategory);
        if (hero.liveEvents != null)
        {
            Warn("live event", LiveEventDiscrepancyValidator.CheckForLiveEventDiscrepancy(hero.liveEvents.liveEvents, data.liveEvents.liveEvents));
        }
        if (hero.resources != null) Warn("resource", ItemDiscrepancyValidator.CheckForResourceDiscrepancy(hero.resources, amounts));
        if (hero.items != null)
        {
            Warn("item", ItemDiscrepancyValidator.CheckForItemDiscrepancy(hero.items.items, data.items.items));
            Warn("item inventor", ItemDiscrepancyValidator.CheckForInventoryDiscrepancy(hero.items.inventory, data.items.inventory));
        }
        if (hero.upgrades != null)
        {
            // ValidateDictionary takes the client's dictionary first and the server's second, the
            // other way round from the checks above.
            Warn("upgrades", DiscrepancyValidatorUtils.ValidateDictionary("Player state hero.upgrades", data.upgrades.upgrades, hero.upgrades.upgradeAmount));
        }
        if (hero.loot != null)
        {
            Warn("mercy state", DiscrepancyValidatorUtils.ValidateDictionary("Player state hero.loot.mercy", data.loot.mercyMisses, hero.loot.mercyMisses));
        }
        // Does not go through Warn, so onSyncWarning hears nothing from this method about
        // leaderboards.
        if (hero.leaderboards != null) LeaderboardDiscrepancyValidator.CheckForLeaderboardDiscrepancies(hero.leaderboards, data.leaderboards.leaderboards);

        // Puts the area into the text: "quest" gives "Server-Client quest discrepancy found." and
        // so on. Without a callback the message is dropped.
        void Warn(string area, bool isDifferent)
        {
            if (isDifferent) onSyncWarning?.Invoke($"Server-Client {area} discrepancy found. More info in the logs. Let someone know.");
        }
    }

    /// <summary>
    /// Spreads one section over several targets, since ad views, the stamina shop, achievements and
    /// the newsfeed are held in objects of their own on the client.
    /// </summary>
    private void ApplyPlayer(PlayerDto player)
    {
        UserProgressionData data = userProgressionData;
        data.player.SyncFromPlayerState(player);
        // TryParse also accepts a number as text, such as "99", even if no member has that value,
        // so IsDefined has to confirm the result. Null, unknown names and undefined numbers all
        // end as null.
        data.qmTerms.rightToBeForgottenShowState = Enum.TryParse(player.rtbfstate, ignoreCase: true, out RtbfState state) && Enum.IsDefined(state) ? state : null;
        data.ads.SyncFromPlayerState(player.adViews);
        data.staminaShop.SyncFromPlayerState(player.staminaTier);
        data.achievements.SyncFromPlayerState(player.achievementCounters, player.claimedAchievements);
        data.newsfeed.SyncFromPlayerState(player.newsPostDetails);
    }

    private void ApplyProgress(ProgressPlayerStateDto progress)
    {
        UserProgressionData data = userProgressionData;
        if (progress.campaigns != null) ApplyCampaigns(progress.campaigns);
        // Quests, like the guild war below, are passed on even when null, so their own sync
        // decides what a missing value means. The other parts are skipped when they are missing.
        data.quests.SyncFromPlayerState(progress.quests, new("QuestProgression sync (player state)", LogTopic.Quests, metaLogger));
        if (progress.waves != null) data.waves.SyncFromPlayerState(progress.waves);
        if (progress.treasureBeach != null) data.treasureBeach.SyncFromPlayerState(progress.treasureBeach);
        if (progress.pvpState != null) data.pvp.SyncFromPlayerState(progress.pvpState);
        if (progress.syncPvpProgress != null) data.syncPvp.SyncFromPlayerState(progress.syncPvpProgress);
        data.guildWar.SyncFromPlayerState(progress.guildWarState);
        if (progress.guildState?.guildBoss is { } guildBoss) data.guildBoss.SyncFromPlayerState(guildBoss);
    }

    /// <summary>Campaigns that the server leaves out are emptied, not removed, since other objects hold references to them.</summary>
    private void ApplyCampaigns(CampaignProgressionPlayerStateDto campaigns)
    {
        CampaignsProgressionData data = userProgressionData.campaigns;
        foreach (var (type, held) in data.data)
        {
            foreach (var (id, campaign) in held)
            {
                // The comparison with true covers two cases: the server has no campaigns of this
                // type (null), or has the type but not this id (false). If the client holds A and
                // B and the server sends B, A is emptied here and B is left to the loop below.
                if (campaigns.GetValueOrDefault(type)?.ContainsKey(id) != true) campaign.SyncFromPlayerState(null, null);
            }
        }
        foreach (var (type, states) in campaigns)
        {
            // Makes sure that the indexer below finds the type. TryAdd leaves an existing entry
            // alone, so campaigns already held keep their objects.
            data.data.TryAdd(type, []);
            foreach (var (id, state) in states)
            {
                CampaignProgressionData? campaign = data.data[type].GetValueOrDefault(id);
                // A campaign that the client does not hold yet is created from its configuration.
                // If the configuration does not know the id either, campaign stays null and the
                // server's entry is skipped. The configuration must be loaded by the time such a
                // campaign arrives; for campaigns already held it is not read.
                if (campaign == null && gameConfig.gameConfigDto!.battles.campaigns.GetValueOrDefault(type)?.Find(entry => entry.id == id) is { } config)
                {
                    campaign = data.GetOrAdd(type, config);
                }
                campaign?.SyncFromPlayerState(state.battles, state.claimedStarChests?.starChestsClaimedPerPart);
            }
        }
    }

    private void ApplyDebugData(DebugDataDto? debugData)
    {
        DebugProgressionData data = userProgressionData.debug;
        // Missing debug data or time travel counts as offset 0 and no frozen time, which is the
        // normal clock. If the client was shifted by 3600 seconds, (0, null) differs from the held
        // pair and SetTimeTravel is called to undo the shift.
        var (offset, frozenAt) = (debugData?.timeTravel?.offsetBySeconds ?? 0, debugData?.timeTravel?.frozenInTimeAt.ToDateTimeUtcFromUnixMs());
        // SetTimeTravel is only called for new values: it would overwrite a clock that other code has set in TimeManager.
        if ((offset, frozenAt) != (data.offsetBySeconds, data.frozenInTimeAt)) data.SetTimeTravel(offset, frozenAt);
        data.SetSegments(debugData?.liveEvent?.segments);
        data.SetLiveEventSuppression(debugData?.liveEventEvaluation?.suppressLiveEventEvaluation ?? false);
    }

    /// <summary>Energy grows with time, so an amount that comes without its time is ignored.</summary>
    private void ApplyStamina(EnergyPlayerStateDto stamina) => userProgressionData.energy.SyncFromPlayerState(stamina);

    /// <summary>
    /// Rebuilds units and lineups from nothing, so a unit that the server no longer lists is not
    /// added again.
    /// </summary>
    private void ApplyUnits(UnitsDto units)
    {
        UnitProgressionData data = userProgressionData.units;
        data.Reset();
        foreach (var (id, unit) in units.units ?? [])
        {
            // Brings levels into range before they become Level values. An xpLevel of 0 is raised
            // to 1, the lowest level of a unit, while an ability may stay at 0, which means
            // locked; an ability of -1 becomes 0 as well.
            data.AddUnit(id).Initialize(
                id, unit.progressionIndex, unit.progressionIndexDirectionAscension, unit.xp, new(Math.Max(1, unit.xpLevel)), unit.rank,
                Level.CreateValidOrLockedLevel(Math.Max(0, unit.primaryAbility)), Level.CreateValidOrLockedLevel(Math.Max(0, unit.secondaryAbility)), unit.upgrades, unit.items);
        }
        // The spread makes a new list, so the held lineup and the server's object do not share
        // one.
        foreach (var (key, unitIds) in units.lineup ?? []) data.SetLineup(key, [.. unitIds]);
        foreach (var (key, unitId) in units.mowLineup ?? []) data.SetMachineOfWarLineup(key, unitId);
    }

    private void ApplyItems(ItemsDto items)
    {
        ItemProgressionData data = userProgressionData.items;
        data.Reset();
        // The key identifies the single piece and itemId its configuration, so two pieces of the
        // same kind stay separate entries. A level below 1 is raised to 1.
        foreach (var (id, item) in items.items ?? []) data.AddItemInstance(new(id), item.itemId, new(Math.Max(1, item.level)));
        // Stacks are keyed by item and level together: the same item at levels 2 and 3 makes two
        // stacks. Because of the lower limit, a stack of level 0 arrives under the key of level 1.
        foreach (ItemInventoryStateDto stack in items.inventory ?? []) data.AddItemToInventory(new(stack.itemId, new(Math.Max(1, stack.level))), stack.amount);
    }

    private void ApplyUpgrades(UpgradesDto upgrades)
    {
        // Has to come before the loop, or upgrades that the server no longer lists would stay. If
        // upgradeAmount is null, the loop adds nothing and the player ends up without upgrades.
        userProgressionData.upgrades.Reset();
        foreach (var (id, amount) in upgrades.upgradeAmount ?? []) userProgressionData.upgrades.AddUpgrade(id, amount);
    }

    private void ApplyUserFunnel(UserFunnelDto userFunnel)
    {
        userProgressionData.userFunnel.Reset();
        foreach (string step in userFunnel.funnelSteps ?? []) userProgressionData.userFunnel.AddFunnelStep(step);
    }

    private void ApplyLoot(LootDto loot)
    {
        LootProgressionData data = userProgressionData.loot;
        data.Reset();
        foreach (var (urn, drawn) in loot.urnOfBalls ?? [])
        {
            foreach (var (roll, count) in drawn.savedRolls ?? []) data.SetRolls(urn, roll, count);
        }
        foreach (PendingDraftReward draft in loot.pendingDraftRewards ?? []) data.AddPendingDraftReward(draft);
        // Copied into a new collection, so that later changes on the client do not reach into the
        // server's object.
        if (loot.mercyMisses != null) data.mercyMisses = new(loot.mercyMisses);
        // Leaves the method when there are no summoning rewards. Steps for other loot must
        // therefore stand above this line, or they would be skipped for such players.
        if (loot.summoningProgress is not { rewards: { } rewards } summoning) return;
        // The tiers come from the configuration, by the id inside the rewards. An unknown id costs
        // the player's summoning progress alone: it is logged, and the loot applied above stays.
        if (gameConfig.gameConfigDto!.loot.tieredProgressRewards?.GetValueOrDefault(rewards.progressRewardsConfigId) is { } tiers)
        {
            // The same rewards object goes into rewardComponent and into the progress. A missing
            // progress counts as 0 summonings on the current tier.
            data.summoningProgress = new() { rewardComponent = rewards, progress = new(summoning.progress?.currentTierSummoningCount ?? 0, tiers, rewards) };
        }
        else
        {
            metaLogger.Log($"Error finding tiered reward config, not parsing reward for: {rewards.progressRewardsConfigId}", LogTopic.Loot, LogLevel.Error);
        }
    }

    private void ApplyLeaderboards(LeaderboardsPlayerStateDto leaderboards)
    {
        userProgressionData.leaderboards.Reset();
        // A section without a list ends after the Reset, with no leaderboards held.
        if (leaderboards.leaderboards != null) userProgressionData.leaderboards.SyncFromPlayerState(leaderboards);
    }

    private void ApplyConsumables(PlayerState.ConsumablesDto consumables)
    {
        userProgressionData.consumables.Reset();
        foreach (var (type, amounts) in consumables.consumableAmount ?? [])
        {
            // A type whose amounts are null is treated like one without entries, so it does not
            // stop the types after it.
            foreach (var (id, amount) in amounts ?? []) userProgressionData.consumables.Add(type, id, amount);
        }
    }

    /// <summary>
    /// An empty list locks all features again, whereas a null list never reaches this method.
    /// </summary>
    private void ApplyUnlocks(List<string> unlocks)
    {
        userProgressionData.unlocks.Reset();
        foreach (string feature in unlocks) userProgressionData.unlocks.Unlock(feature);
    }

    private void ApplyExperiments(ExperimentsDto experiments)
    {
        userProgressionData.experiment.Reset();
        // Fills the list that the experiment object already holds, and makes a new ExperimentData
        // for each entry instead of keeping the server's object.
        userProgressionData.experiment.experiments.AddRange((experiments.experiments ?? []).Select(experiment => new ExperimentData
        {
            experimentId = experiment.experimentId, groupIndex = experiment.groupIndex, acknowledged = experiment.acknowledged,
        }));
    }
}
