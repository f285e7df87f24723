/*
 * Decides whether a reward can be won from guild bosses, the arena, live matches, waves, campaign
 * star chests and quests, and appends a place to the given list for what it finds. An Add method
 * asks a check, often a public IsDropped method that can also be used alone, and leaves the list
 * as it is when the check fails. The checks read the player's progress at the time of the call and
 * pass chests or reward lists to shared drop helpers. Many search just the rewards still ahead by
 * skipping claimed or passed entries. AddAllLocationsWhereYouCanFindAReward calls the Add methods
 * and tests guild membership and the running season for them.
 */
using KalnBattle;

namespace KalnMeta;

// The rewards of the guild, the arena, live matches, chests, quests and waves.
public sealed partial class WhereToFindUtil
{
    // The guild

    private void AddGuildBossBattleLocation(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInGuildRaidsBattle(rewardId, resourceCategory)) Add(result, new WhereToFind_GuildBossLocation_Data());
    }

    /// <summary>
    /// Does not test guild membership itself. AddAllLocationsWhereYouCanFindAReward does so before
    /// it adds this place, so a direct caller has to decide whether membership matters.
    /// </summary>
    public bool IsDroppedInGuildRaidsBattle(string rewardId, ResourceCategory? resourceCategory) =>
        IsDroppedInPossibleRewardList(rewardId, resourceCategory, player.guildBossProgression.GetPossibleRewards());

    /// <summary>
    /// The check lines up the sets of all tiers as one sequence and skips to the active one. With
    /// sets A and B in the first tier and C in the second, an active B leaves B and C to search. If
    /// no set is active, or the tier list is null, nothing is left and no place is added.
    /// </summary>
    private void AddGuildBossCrateLocation(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInGuildRaidsCrate(rewardId, resourceCategory)) Add(result, new WhereToFind_GuildBossCrateLocation_Data());
    }

    /// <summary>Whether the reward is in the chest of a guild boss who is yet to be defeated.</summary>
    public bool IsDroppedInGuildRaidsCrate(string rewardId, ResourceCategory? resourceCategory) =>
        (player.guildBossProgression.GetTiers() ?? []).SelectMany(tier => tier.Sets.Select(set => (Tier: tier, Set: set))).SkipWhile(entry => !entry.Set.IsCurrentlyActiveSet)
        .Any(entry => player.guildBossProgression.GetBossReward(entry.Tier.Index, entry.Set.Index) is { } chest && IsDroppedFromChest(rewardId, resourceCategory, chest));

    private void AddGuildBossSeasonCrateLocation(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInGuildRaidsSeasonCrate(rewardId, resourceCategory)) Add(result, new WhereToFind_GuildBossSeasonCrateLocation_Data());
    }

    /// <summary>Searches the rewards of the season's leaderboard. Without a leaderboard, the method only requests it and returns false; a later call can then search it.</summary>
    public bool IsDroppedInGuildRaidsSeasonCrate(string rewardId, ResourceCategory? resourceCategory)
    {
        // A leaderboard object without data is treated like a missing one, so that its empty
        // rewards are not mistaken for a final answer.
        if (guildBossProgressionData.SeasonLeaderboardData is { } leaderboard && leaderboard.HasData())
        {
            // The comparison with true turns a null reward list into false.
            return leaderboard.seasonRewards?.Exists(reward => IsDroppedFromChest(rewardId, resourceCategory, reward.chestId)) == true;
        }
        _ = player.guildBossProgression.RequestSeasonLeaderboardAsync(forceRefresh: false);
        return false;
    }

    private void AddGuildMissionsLocation(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // No reward list is searched here. The id itself must be that of the guild credits, in the
        // Global category, so a null category gives no place.
        if (player.FeatureUnlocker.HasUnlockedGuildQuests() && resourceCategory == ResourceCategory.Global && rewardId == ResourceType.guildCredits.ToConfigString())
        {
            Add(result, new WhereToFind_GuildQuestsLocation_Data());
        }
    }

    // The arena

    private void AddPvpProgressChests(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInPvpProgressChest(rewardId, resourceCategory, out List<int> indices)) Add(result, new WhereToFind_PvpProgressChestLocation_Data(indices));
    }

    /// <summary>
    /// Searches the league tiers from the player's present tier upwards; the indices still count
    /// from the first tier of the season. With five tiers, a present index of 2 and the reward in
    /// tiers 1 and 3, the result is [3].
    /// </summary>
    public bool IsDroppedInPvpProgressChest(string rewardId, ResourceCategory? resourceCategory, out List<int> progressChestIndex)
    {
        // Math.Max turns a negative tier index into 0, so that the search then covers the whole
        // season. Without a season the list is empty rather than null, which lets callers read it
        // in either case.
        progressChestIndex = player.pvpProgression.GetCurrentSeason() is { } season
            ? GetPlacesWithReward(
                season.GetLeagueTiers().ConvertAll(tier => tier.reward), Math.Max(0, player.pvpProgression.GetTierIndex(player.pvpProgression.GetVisibleVictories())), rewardId, resourceCategory)
            : [];
        return progressChestIndex.Count > 0;
    }

    private void AddPvpSeasonChests(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInPvpSeasonChest(rewardId, resourceCategory, out List<int> indices)) Add(result, new WhereToFind_PvpSeasonChestLocation_Data(indices));
    }

    /// <summary>Whether the reward is in a chest that players get at the end of the season, depending on their position.</summary>
    public bool IsDroppedInPvpSeasonChest(string rewardId, ResourceCategory? resourceCategory, out List<int> chestIndices)
    {
        // The search starts at 0, unlike the one for progress chests, because the final position
        // is still open: what counts is the league, not the present rank. A missing season or
        // league configuration gives an empty list and false.
        chestIndices = player.pvpProgression.GetCurrentSeason() is { } season && player.pvpProgression.GetPvpLeagueConfigData(season.GetLeagueIndex()) is { } league
            ? GetPlacesWithReward(league.leagueSeasonEndPositions.ConvertAll(position => position.reward), 0, rewardId, resourceCategory)
            : [];
        return chestIndices.Count > 0;
    }

    /// <summary>
    /// Returns positions in the full list, because Skip is applied to the indices and not to the
    /// rewards. With four rewards, a first of 2 and hits at 1 and 3, the result is [3]. Entries
    /// without a reward or with an empty chest id are passed over before the chest is looked up,
    /// and a first beyond the end gives an empty list.
    /// </summary>
    private List<int> GetPlacesWithReward(List<KalnPvpRewardDto?> rewards, int first, string rewardId, ResourceCategory? resourceCategory) =>
        [.. Enumerable.Range(0, rewards.Count).Skip(first).Where(
            i => rewards[i]?.chestId is { } chest && !string.IsNullOrEmpty(chest.GetStringValue()) && IsDroppedFromChest(rewardId, resourceCategory, chest))];

    // Live matches

    private void AddSyncPvpChest(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // Even when an event is active, the module can be null. The season chests are then
        // searched alone.
        if (!player.SyncPvpProgression.TryGetActiveLiveEvent(out _, out _, out TieredProgressRewardsEventModuleData? module)) return;
        // Leaves out as many chests as the player has levels: at level 2 of five chests, the third
        // to the fifth are searched. Without any progress the level counts as 0 and no chest is
        // skipped.
        bool inProgressChests = module != null && player.TieredProgressRewardsProgression.GetMilestoneChestTiers(module.uuid) is { } tiers
            && tiers.Chests.Skip(player.TieredProgressRewardsProgression.GetProgress(module.uuid)?.CurrentProgression.level ?? 0)
                .Any(chest => IsDroppedFromChest(rewardId, resourceCategory, chest.ChestId));
        // Covers the chests of all tiers, whatever tier the player is in.
        bool inSeasonChests = player.SyncPvpProgression.GetTierRewards().Exists(tier => IsDroppedFromChest(rewardId, resourceCategory, tier.chestId));
        // Both results must be known before a place is chosen, since two hits are merged into one
        // place of their own kind instead of two entries.
        if (inProgressChests && inSeasonChests) Add(result, new WhereToFind_SyncPvpAllChestsLocation_Data());
        else if (inProgressChests) Add(result, new WhereToFind_SyncPvpProgressChestLocation_Data());
        else if (inSeasonChests) Add(result, new WhereToFind_SyncPvpSeasonChestLocation_Data());
    }

    // Chests

    private void AddWavesProgressChests(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInWavesProgressChest(rewardId, resourceCategory)) Add(result, new WhereToFind_WavesProgressChestReward_Data());
    }

    /// <summary>
    /// Tests just the first of the remaining chests, so a reward that waits in a later chest gives
    /// false. The list pattern also fails on an empty list, which covers a player who has claimed
    /// them all.
    /// </summary>
    public bool IsDroppedInWavesProgressChest(string rewardId, ResourceCategory? resourceCategory) =>
        player.FeatureUnlocker.HasUnlockedWaves() && player.WavesProgression.GetRemainingChests() is [var next, ..] && IsDroppedFromChest(rewardId, resourceCategory, next);

    /// <summary>
    /// Adds one place for each part of a campaign, however many of its chests hold the reward.
    /// </summary>
    private void AddCampaignChests(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (!IsDroppedInCampaignChest(rewardId, resourceCategory, out List<string> campaigns, out List<CampaignType> campaignTypes, out List<int> parts)) return;
        for (int i = 0; i < parts.Count; i++) Add(result, new WhereToFind_CampaignChestLocation_Data(campaigns[i], campaignTypes[i], parts[i]));
    }

    /// <summary>Finds the parts of campaigns with the reward in a star chest that is yet to be claimed. The three lists have an entry for each part, at the same index.</summary>
    public bool IsDroppedInCampaignChest(
        string rewardId, ResourceCategory? resourceCategory, out List<string> campaigns, out List<CampaignType> campaignTypes, out List<int> parts)
    {
        (campaigns, campaignTypes, parts) = ([], [], []);
        // Locked campaigns are left out, as the player cannot earn stars there yet.
        foreach (ICampaignProgression campaign in player.campaignProgressions.IterateOverAllCampaigns().Where(campaign => !campaign.IsLocked()))
        {
            // The bound is inclusive because the part reached last counts too: a reached index of
            // 2 checks parts 0, 1 and 2.
            for (int part = 0; part <= campaign.GetReachedPartIndex(); part++)
            {
                CampaignStarChestStateForPart state = campaign.GetCampaignStarChestStateForPart(part);
                // Skipping by the claimed amount relies on chests being claimed in the order of
                // the list. With three chests and one claimed, the last two are searched.
                // Comparing with true treats a part without a configuration like one without a
                // hit.
                if (state.StarsForPartConfig?.Skip(state.AmountClaimed).Any(chest => IsDroppedFromChest(rewardId, resourceCategory, new(chest.chestId))) != true) continue;
                // These three additions must stay together behind the continue. If one list missed
                // an entry, AddCampaignChests would pair a part with the wrong campaign.
                campaigns.Add(campaign.CampaignId);
                campaignTypes.Add(campaign.CampaignType);
                parts.Add(part);
            }
        }
        return parts.Count > 0;
    }

    // Quests

    private void AddMissionChest(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (IsDroppedInMissionChests(rewardId, resourceCategory)) Add(result, new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.MissionCrate));
    }

    /// <summary>
    /// Considers the chest of the next quest level alone; when there is no such chest, the answer
    /// is false.
    /// </summary>
    public bool IsDroppedInMissionChests(string rewardId, ResourceCategory? resourceCategory) =>
        player.questProgression.GetChestIdForNextQuestLevelUp() is { } chest && IsDroppedFromChest(rewardId, resourceCategory, chest);

    private void AddMissions(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory) =>
        AddQuests(result, GetMissionsThatDropReward(rewardId, resourceCategory, player.questProgression.GetRegularQuestModels()), WhereToFindQuestLocation.RegularQuest);

    private void AddBattlePassMissions(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // Without an active battle pass event there is no event id to look up quests by, so
        // nothing is added.
        if (!LiveEventHelperUtil.TryGetActiveBattlePassEvent(player.LiveEventsProgression, timeSource, out LiveEventProgressionData? liveEvent, out _, logger)) return;
        List<IQuestModel> quests = player.questProgression.GetLiveEventQuestModels(liveEvent.liveEventId);
        AddQuests(result, GetMissionsThatDropReward(rewardId, resourceCategory, quests), WhereToFindQuestLocation.BattlePassQuest);
    }

    /// <summary>
    /// Finished quests stay in until they are claimed, since their reward is still to be collected.
    /// The filter is lazy: status and rewards are read while AddQuests loops over the quests.
    /// </summary>
    private IEnumerable<IQuestModel> GetMissionsThatDropReward(string rewardId, ResourceCategory? resourceCategory, List<IQuestModel> quests) =>
        quests.Where(quest => quest.Status() is QuestStatus.Running or QuestStatus.FinishedButNotClaimed
            && GetDropChanceFromPossibleRewardList(rewardId, resourceCategory, quest.Rewards()) > 0);

    /// <summary>
    /// Each quest gets an entry of its own and travels with it, so that entries with the same
    /// questLocation can be told apart.
    /// </summary>
    private static void AddQuests(List<WhereToFindData> result, IEnumerable<IQuestModel> quests, WhereToFindQuestLocation questLocation)
    {
        foreach (IQuestModel quest in quests) Add(result, new WhereToFind_QuestLocation_Data(questLocation) { QuestModel = quest });
    }

    // Waves

    private void AddOnslaughtRewards(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        // The added data and the chance helpers need a definite category, so a null one ends the
        // search at once.
        if (resourceCategory is not { } category || !player.FeatureUnlocker.HasUnlockedWaves()) return;
        (int, int, int)? found = null;
        // Only the latest hit is remembered. That is enough as long as the iteration yields the
        // waves of a battle one after the other; a different order could add a battle twice.
        foreach (var (track, tier, battle, wave) in player.WavesProgression.IterateOverAllIndices())
        {
            // A battle is only added for its first wave with the reward.
            if (found == (track, tier, battle)) continue;
            // All chances of the first matching wave are added, even though found is already set
            // after the first. Two one-time rewards with chances of 0.5 and 0.2 in wave 3 give two
            // places, and wave 4 of that battle is then skipped.
            foreach (double chance in GetChancesInWave(track, tier, battle, wave))
            {
                Add(result, new WhereToFind_WavesLocation_Data(track, WhereToFindWavesLocationType.WaveReward, category, null, player.WavesProgression.GetGrandAllianceId(track)), chance);
                found = (track, tier, battle);
            }
        }

        // One chance for the regular rewards or, if they lack the reward, one for each one-time reward.
        List<double> GetChancesInWave(int track, int tier, int battle, int wave)
        {
            // The using declaration gives the rewards back on both ways out, the early return
            // below included.
            using var regular = player.WavesProgression.GetRegularRewards(track, tier, battle, wave);
            if (GetDropChanceFromPossibleRewardList(rewardId, category, regular) is > 0 and var chance) return [chance];
            using var oneTime = player.WavesProgression.GetOneTimeRewards(track, tier, battle, wave);
            // The collection expression builds the list before oneTime is disposed. Returning the
            // lazy query would make the caller read the rewards after their disposal. Collected
            // rewards are dropped, since they cannot be won again.
            return [.. oneTime.Where(reward => !reward.IsAlreadyCollected).Select(reward => GetDropChanceFromPossibleReward(rewardId, category, reward.Reward)).Where(chance => chance > 0)];
        }
    }

    /// <summary>
    /// Needs a category and unlocked heroes' honours, then checks track by track. Unlike the wave
    /// rewards, these places carry the reward id and no chance of their own.
    /// </summary>
    private void AddHonourYourWarriors(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory)
    {
        if (resourceCategory is not { } category || !player.FeatureUnlocker.HasUnlockedHonorYourHeroes()) return;
        for (int track = 0; track < player.WavesProgression.GetNumberOfTracks(); track++)
        {
            // Any stops at the first suitable tier, so a track is added once at most. A tier is
            // suitable if it is open and at least one hero with enough power for it would bring
            // the reward with a chance above 0.
            if (!Enumerable.Range(0, player.WavesProgression.GetNumberOfTiers(track)).Any(tier => CanHonor(track, tier))) continue;
            Add(result, new WhereToFind_WavesLocation_Data(
                track, WhereToFindWavesLocationType.HonorYourHeroes, category, rewardId, player.WavesProgression.GetGrandAllianceId(track)));
        }

        // Heroes are only honoured for the first victory, so the tier must still be open.
        bool CanHonor(int track, int tier) => player.WavesProgression.GetTierWaveStatus(track, tier) == WaveStatus.Open
            && player.WavesProgression.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(track, tier).Exists(hero => GetDropChanceFromPossibleRewardList(
                rewardId, category, player.WavesProgression.CalculatePossibleRewardsOfHonorYourHeroes(track, player.UnitProgression.GetUnit(hero))) > 0);
    }
}
