/*
 * Walks through one player's progression, kind by kind, and hands every claim to Take or TakeAll.
 * Take claims one reward, notes what the player holds with Count, claims the same reward again and
 * compares. TakeAll repeats a claim until nothing more waits, within a limit that all its loops
 * share. Settle is called after claims, so that their effects are in place before the state is
 * read again. Mistakes go to the callback and do not stop the walk, so one run can report several.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Claims all rewards that wait for a player, each of them twice, to test that nothing is given a second time.</summary>
/// <param name="fail">Called with each mistake.</param>
public sealed class Harvest(LocalPlayer player, Action<string> fail)
{
    /// <summary>The greatest number of claims, as there must be an end.</summary>
    private const int Most = 1500;

    private readonly UserProgression _progression = player.Progression;
    /// <summary>
    /// The budget is shared by all TakeAll loops and is not refilled between them: the 1500th
    /// successful claim of this object is reported as endless, whichever kind it belongs to.
    /// </summary>
    private int _left = Most;

    public void Collect()
    {
        player.Services.Settle();
        CollectQuests();
        CollectCampaigns();
        // ToList copies the ids first, since a claim may change the inbox while it is walked. A
        // null result counts as nothing given, so Take makes no second claim for it.
        foreach (var letter in _progression.InboxProgression.GetInboxItems().OfType<IRewardedInboxItem>().Select(it => it.id).ToList())
            Take("a letter", () => _progression.InboxProgression.ClaimInboxItem(letter)?.Count ?? 0);
        CollectEvents();
        if (_progression.guildProgression.IsInGuild()) CollectGuild();
        if (_progression.pvpProgression.HasLeagueData()) CollectArena();
        var levels = _progression.playerProgression;
        TakeAll("power levels", levels.HasUnclaimedPowerLevelUp, () => levels.ClaimPowerLevelUp());
        MadeUpPlayer.GoOn(player);
        player.Keep();
        // The returned amounts are not needed here. The call is made for its check, which reports
        // any amount below zero after the player has gone on.
        Count();
    }

    private void CollectQuests()
    {
        var quests = _progression.questProgression;
        if (quests.CanDailyLoginBonusBeClaimedToday())
        {
            quests.ClaimDailyLoginBonus(out _);
            player.Services.Settle();
            // The bonus has no second claim. It is enough to ask whether it is offered again after
            // the first one has settled.
            if (quests.CanDailyLoginBonusBeClaimedToday()) fail("the login bonus waits again at once");
        }
        foreach (var quest in quests.GetRegularQuestModels().Where(it => it.IsClaimable()).Select(it => it.Id).ToList()) Take("a quest", () => quests.ClaimQuest(quest)?.Rewards.Count ?? 0);
        TakeAll("quest levels", quests.HasPendingQuestLevelUp, () => quests.ClaimPendingQuestLevelUp());
        var achievements = _progression.AchievementProgression;
        // Each achievement is claimed until the answer is null, so one with several rewards in a
        // row is emptied before the next one's turn.
        foreach (var achievement in achievements.GetAllAchievements().ToList()) TakeAll("achievements", () => achievements.ClaimReward(achievement.Id, isCheat: false) != null);
    }

    private void CollectCampaigns()
    {
        // The lambdas below capture the loop variable itself. This works because TakeAll has
        // finished with them before the part changes.
        foreach (var campaign in _progression.campaignProgressions.IterateOverAllCampaigns().Where(it => !it.IsLocked()).ToList())
            for (int part = 0; part < campaign.Parts; part++)
                TakeAll("star chests", () => campaign.GetCampaignStarChestStateForPart(part).IsPendingClaim, () => campaign.ClaimStarChestForPart(part));
    }

    private void CollectEvents()
    {
        var events = _progression.LiveEventsProgression;
        var tracks = _progression.TieredProgressRewardsProgression;
        // An event can be both active and visible; Distinct keeps it from being visited twice. The
        // copy allows claims to change the lists behind it.
        foreach (var liveEvent in events.GetAllCurrentlyActiveLiveEvents().Concat(events.FilterByCurrentlyVisibleLiveEvents(player.Data.liveEvents.liveEvents)).Distinct().ToList())
        {
            // Shortens the id for messages: "abc_12" becomes "abc", and an id without an
            // underscore stays whole.
            string name = liveEvent.liveEventId.GetStringValue()!.Split('_')[0];
            foreach (var quest in _progression.questProgression.GetLiveEventQuestModels(liveEvent.liveEventId).Where(it => it.IsClaimable()).Select(it => it.Id).ToList())
                Take($"a quest of {name}", () => _progression.questProgression.ClaimQuest(quest)?.Rewards.Count ?? 0);
            foreach (var track in liveEvent.GetAllComponents<TieredProgressRewardsEventModuleData>())
            {
                // Skips a track that the battle pass lists as a locked lane. Without a battle pass
                // the chain yields null, which is not true, so the track is claimed as usual.
                if (liveEvent.GetComponent<BattlePassEventModuleData>()?.progressRewardsDetails?.Exists(lane => lane.moduleUUID == track.uuid && lane.locked) == true) continue;
                foreach (var index in tracks.GetClaimableRewards(track.uuid).ToList())
                {
                    // The result comes through a callback, so the count is read after Settle. It
                    // starts at 0 in each call; otherwise the second claim could seem to give what
                    // the first one gave.
                    Take($"a reward of {name}", () =>
                    {
                        int given = 0;
                        tracks.Claim(track.uuid, index, result => given = (result as OfflineTieredProgressRewardResult)?.Rewards.Count ?? 0);
                        player.Services.Settle();
                        return given;
                    });
                }
            }
            if (liveEvent.GetLeaderboardId() is not { } table) continue;
            foreach (var reward in _progression.leaderboardProgression.GetUnclaimedRewards(table).ToList())
                Take($"the place in {name}", () => _progression.leaderboardProgression.ClaimLeaderboardReward(table, reward.rewardScheduleId!).Rewards.Count);
        }
        var release = _progression.HeroReleaseEventProgression;
        TakeAll("a new hero's gifts", release.CanClaimScorePointReward, () => release.ClaimScorePointReward());
        var road = _progression.LinearHeroEventProgression;
        // This return leaves the whole method, so anything added for other events has to stand
        // above it.
        if (!road.IsCurrentEventActive()) return;
        // Tries all milestones, reached or not. One that gives nothing is dropped by Take after
        // the first claim.
        for (int i = 0; i < road.GetMilestones().Count; i++) Take("a milestone", () => road.ClaimMilestone(i).Count);
    }

    private void CollectGuild()
    {
        var guild = _progression.guildProgression;
        foreach (var quest in _progression.guildQuestProgression.GetQuestModels().Where(it => it.Status() == QuestStatus.FinishedButNotClaimed).Select(it => it.Id).ToList())
            Take("a guild quest", () => _progression.guildQuestProgression.ClaimQuest(quest)?.Rewards.Count ?? 0);
        TakeAll("guild levels", () => guild.ClaimGuildLevelUp() is not null);
        Take("the guild's gifts", () => guild.ClaimGuildInboxItems().Count);
        var boss = _progression.guildBossProgression;
        TakeAll("the boss's rewards", () => boss.GetCurrentState() == GuildBossLogicState.BossRewardPending, () => boss.ClaimBossReward());
        TakeAll("the boss's seasons", () => boss.GetCurrentState() == GuildBossLogicState.SeasonRewardPending, () => boss.ClaimSeasonReward());
        var wars = _progression.GuildWarProgression;
        // The war is looked up once, before both claims. Looked up inside the lambda, the second
        // claim could name the next war and seem to be a reward given twice.
        if (wars.GetNextClaimableEndOfWarReward() is { } war) Take("a war", () => wars.ClaimEndOfWarReward(war.season, war.phase)?.Rewards.Count ?? 0);
        if (wars.GetNextClaimableEndOfSeasonReward() is { } season) Take("a season of wars", () => wars.ClaimEndOfSeasonReward(season.season)?.Rewards.Count ?? 0);
    }

    private void CollectArena()
    {
        var arena = _progression.pvpProgression;
        // The task is not awaited: Settle is expected to finish it, and a task that is still open
        // afterwards is reported.
        var answer = arena.RefreshPvpDataAsync();
        player.Services.Settle();
        if (!answer.IsCompleted) fail("the arena does not answer");
        if (arena.GetSeasonCycleStep() == PvpSeasonCycleStep.PendingSeasonEndReward && arena.GetPendingSeasonEnd() is { } end)
        {
            Take("a season of the arena", () => arena.ClaimPendingSeasonEnd(end)?.Rewards.Count ?? 0);
            // Loads the arena again after the season's end was claimed, so that the leagues below
            // are judged by the new data.
            _ = arena.RefreshPvpDataAsync();
            player.Services.Settle();
        }
        TakeAll("the arena's leagues", arena.HasUnclaimedTierUpReward, () => arena.ClaimTierUpReward());
    }

    /// <summary>
    /// Makes the second claim only if the first gave something. Example: the first returns 3
    /// rewards, the second 0, and the amounts stay equal, so all is well. If the second returns 0
    /// but an amount rises from 100 to 150, the message shows the entry with 150.
    /// </summary>
    private void Take(string what, Func<int> claim)
    {
        int given = claim();
        player.Services.Settle();
        if (given <= 0) return;
        // Counted after the first claim, so that its rewards belong to both sides of the
        // comparison and only the second claim can make a difference.
        var before = Count();
        given = claim();
        player.Services.Settle();
        var after = Count();
        if (given > 0 || !before.SequenceEqual(after)) fail($"{what} was given twice: {string.Join(", ", after.Except(before))}");
    }

    /// <summary>
    /// Joins question and claim into the single function that the other overload repeats; a false
    /// answer to the question ends the loop.
    /// </summary>
    private void TakeAll(string what, Func<bool> isWaiting, Action claim) => TakeAll(what, () =>
    {
        if (!isWaiting()) return false;
        claim();
        player.Services.Settle();
        return true;
    });

    private void TakeAll(string what, Func<bool> claim)
    {
        while (claim())
        {
            if (--_left > 0) continue;
            fail($"there is no end of {what}");
            return;
        }
    }

    /// <summary>Returns the amounts of everything that the player has.</summary>
    private SortedDictionary<string, long> Count()
    {
        // The fixed order matters, as Take compares two of these dictionaries entry by entry.
        SortedDictionary<string, long> held = new(StringComparer.Ordinal);
        foreach (var category in Enum.GetValues<ResourceCategory>().Where(it => it != ResourceCategory.Unknown))
            foreach (var (id, amount) in _progression.resourceProgression.GetAllAmountsOfCategory(category)) Add($"{category} {id}", amount);
        foreach (var upgrade in _progression.UpgradeProgression.GetUpgrades()) Add($"upgrade {upgrade.Id}", upgrade.GetAmount());
        foreach (var book in _progression.consumablesProgression.GetAllXpBooks()) Add($"book {book.Id}", book.GetAmount());
        foreach (var item in _progression.itemProgression.GetAllInventoryItems()) Add($"item {item.ConfigId.GetStringValue()}", item.Amount);
        return held;

        void Add(string name, long amount)
        {
            // Zero is left out, so that an entry with 0 equals a missing one. Amounts under the
            // same name are added up, as for two stacks of one item.
            if (amount != 0) held[name] = held.GetValueOrDefault(name) + amount;
            if (amount < 0) fail($"the player has {amount} of {name}");
        }
    }
}
