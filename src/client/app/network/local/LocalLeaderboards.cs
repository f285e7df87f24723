/*
 * Computes the ranking tables of live events on demand from the saved player data, the event's
 * configuration and the clock, so no table is stored. Answer serves table requests and match
 * reports, AddTo puts the states into the player's data, and CatchUp pays daily rewards into the
 * inbox; all of them build a Table for one event run. The context keeps two things between calls:
 * the started matches, written at a start and used up by the report of the end, and the day from
 * which each event still owes daily rewards. Places count from 0, and a tie puts the player
 * behind.
 */
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The ranking tables of live events. The player's score and claimed rewards are in his progress, and the scores of others grow with the time.</summary>
public sealed class LocalLeaderboards : ILocalFeature
{
    private const string PaidKey = "dailyPayouts", MatchesKey = "startedMatches", Reimburse = "REIMBURSE_SYNC_PVP_START_LOCATION";
    /// <summary>
    /// The player comes on top of the 49 others, so a table reports 50 participants. Others also
    /// divides the score curve in GetOthers, so changing it shifts the scores below the best one.
    /// </summary>
    private const int Others = 49, SeenAtTop = 10, SeenAround = 5, MostStarted = 10;

    /// <summary>
    /// Remembers the type under which a battle began, because Rate takes the type from here and not
    /// from the report of the end.
    /// </summary>
    private sealed record Match(int battleId, SyncPvpMatchType matchType);

    public IReadOnlyList<string> Events => ["GET_LEADERBOARD", "GET_LEADERBOARD_STATE", "START_SYNC_PVP_LOCATION", "COMPLETE_SYNC_PVP_LOCATION", "FAIL_SYNC_PVP_LOCATION", Reimburse];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        if (type == "START_SYNC_PVP_LOCATION")
        {
            // A missing type is stored as None, for which Rate gives no points.
            Match match = new((int?)data["battleId"] ?? 0, data["matchType"]?.ToObject<SyncPvpMatchType>(ServerJson.Serializer) ?? SyncPvpMatchType.None);
            // The end of one match may become known only after another one.
            context.Set(MatchesKey, GetStarted(context).TakeLast(MostStarted - 1).Append(match));
            return null;
        }
        // Starts have returned above, so whatever isn't a table request reports the end of a
        // match. The two kinds name the event in different fields.
        var isTable = type.StartsWith("GET_", StringComparison.Ordinal);
        if (!isTable) CheckEnd(type, data, context);
        if (type == Reimburse) return null;
        var id = (string?)data[isTable ? "leaderboardId" : "liveEventId"];
        var table = LocalLiveEvents.GetVisible(context).Where(run => run.Family.leaderboard != null && run.Id.GetStringValue() == id).Select(run => new Table(context, run, run.Family.leaderboard!)).FirstOrDefault();
        // Of the two reports that get here, only the completed one begins with C, so the first
        // letter tells a victory from a defeat. An event without a visible table gives an empty
        // update instead of a refusal.
        if (!isTable) return new FinishLocationLeaderboardUpdatesResponseDto { leaderboardUpdates = table == null ? [] : new() { [id!] = Rate(context, table, data, type[0] == 'C') } };
        if (table == null) throw new LocalRefusal("no_such_leaderboard");
        return type == "GET_LEADERBOARD" ? new GetPvpLeaderboardResponseDto { leaderboard = table.GetRows() } : new GetLeaderboardStateResponseDto { leaderboard = table.GetState() };
    }

    private static List<Match> GetStarted(LocalContext context) => context.Get<List<Match>>(MatchesKey) ?? [];

    /// <summary>Refuses reports that do not agree with the match service.</summary>
    private static void CheckEnd(string type, JObject data, LocalContext context)
    {
        // Without a match service, or when it has no end for this match, the report is taken as it
        // comes.
        if (context.GetMatchEnd?.Invoke((string?)data["matchId"] ?? "") is not { } end) return;
        // The letter is the first one of the event type that fits the end: R for an aborted match,
        // even if a winner is named, C if the player won, and F otherwise.
        var expected = end.endReason == GameEndedReason.Aborted ? 'R' : end.winnerUserId == context.UserId ? 'C' : 'F';
        if (type[0] != expected) throw new LocalRefusal("other_match_end", $"The match ended as {end.endReason}, won by {end.winnerUserId}");
    }

    /// <summary>Weeks may have ended while the game was closed.</summary>
    public void AddTo(HeroPlayerStateDto state, LocalContext context) =>
        state.leaderboards = new() { leaderboards = [.. LocalLiveEvents.GetVisible(context).Where(run => run.Family.leaderboard != null).Select(run => new Table(context, run, run.Family.leaderboard!).GetState())] };

    /// <summary>Returns the chests for the player's places that he has not opened, including those of events that have ended.</summary>
    internal static IEnumerable<string> GetUnopenedChests(LocalContext context, LiveEventId id) => LiveEventRun.Read(id, context.Content.Server) is not { Family.leaderboard: { } config } run ? []
        : new Table(context, run, config).GetState().rewardSchedules!.Select(schedule => schedule.rewardId).OfType<string>();

    /// <summary>Sends the daily rewards for the player's place at the end of each day.</summary>
    public void CatchUp(LocalContext context)
    {
        // Maps the ID of an event to its first day that isn't settled yet.
        var (paid, today) = (context.Get<Dictionary<string, DateTime>>(PaidKey) ?? [], context.Now.Date);
        Dictionary<string, DateTime> now = [];
        var seen = LocalLiveEvents.GetVisible(context).ToList();
        // The player still gets the rewards for the last days of events that have ended in his absence.
        var gone = paid.Keys.Select(id => LiveEventRun.Read(new(id), context.Content.Server)).OfType<LiveEventRun>().Where(run => run.VisibleUntil < context.Now && !seen.Exists(it => it.Id == run.Id)).ToList();
        foreach (var run in seen.Concat(gone).Where(run => run.Family.leaderboard is { dailyRewards.Count: > 0 }))
        {
            var id = run.Id.GetStringValue()!;
            Table table = new(context, run, run.Family.leaderboard!);
            // An event without an entry begins with today, so its first pass pays nothing. With an
            // entry for the 3rd and today being the 5th, the 3rd and the 4th are paid, and today
            // waits until it is over.
            for (var day = paid.GetValueOrDefault(id, today); day < today; day = day.AddDays(1))
            {
                // The place is the one at the midnight that ends the day. Days outside the event
                // and days without points bring nothing, and they aren't tried again, because the
                // entry moves on to today.
                if (day < run.Start || day >= run.End || table.GetPosition(day.AddDays(1)) is not { } position) continue;
                // Takes the last entry that starts at or before the place, so the list must be
                // sorted by rising position. With entries at 0, 3 and 10, place 5 gets the reward
                // of entry 3.
                if (run.Family.leaderboard!.dailyRewards.FindLast(reward => reward.position <= position)?.rewardId is not { } reward) continue;
                LocalInbox.Add(context, WritePayout(context, run, day.AddDays(1), position, reward));
            }
            // An ended event gets no new entry, so it is settled here once and then forgotten.
            if (!gone.Contains(run)) now[id] = today;
        }
        // An empty result must also be stored if there were entries before, or ended events would
        // be paid again.
        if (now.Count + paid.Count > 0) context.Set(PaidKey, now);
    }

    /// <param name="at">The time at which the place counted.</param>
    private static AUserInboxItem WritePayout(LocalContext context, LiveEventRun run, DateTime at, int position, string reward)
    {
        var (release, season) = (run.GetModule(LiveEventModuleType.HeroReleaseEvent), run.GetModule(LiveEventModuleType.SeasonalEvent));
        // The event's bonus is included here, because claiming a message adds none.
        var saved = context.Save.liveEvents.GetLiveEvent(run.Id);
        // Bonuses in the player's own data come before those of the content, which are searched
        // only if neither component supplies a list. A seasonal component replaces the weeks of a
        // hero release.
        var known = saved?.GetComponent<HeroReleaseEventModuleData>()?.ecBonuses?.Select(week => week.details.ecBonus);
        if (saved?.GetComponent<SeasonalEventModuleData>() is { } own) known = [own.ecBonus];
        // The colon keeps a resource from matching another one whose ID merely begins with the
        // same letters. The bonus must be active at the time of the payout, not at the time when
        // the message is written.
        var bonus = (known?.OfType<LiveEventECBonusDto>() ?? (release ?? season)?.SelectTokens("$..ecBonus").Select(it => it.ToObject<LiveEventECBonusDto>(ServerJson.Serializer)!))?
            .FirstOrDefault(it => reward.StartsWith($"{it.resourceId}:", StringComparison.Ordinal) && EventCurrencyTimeSlot.GetActiveTimeSlot(it.validFrom, it.validUntil)?.InSlot(at) == true);
        LootCalculator loot = new(context.Config, new NullLogger());
        List<RewardDto> rewards = [loot.GetRewardDto(reward)];
        if (bonus != null) rewards.Add(loot.GetRewardDto($"{bonus.resourceId}:{bonus.amount}"));
        AUserInboxItem letter = release != null
            ? new HreDailyRewardInboxItem { type = nameof(InboxItemType.hreDailyReward), unitId = (string?)release["unlockableHero"]?["heroId"], position = position, rewards = rewards }
            : new SeasonalEventDailyRewardInboxItem
            {
                type = nameof(InboxItemType.seasonalEventDailyReward), theme = (string?)season?["theme"], position = position, icon = "trophy", senderKey = run.TitleTerm,
                titleKey = "LiveEvents/payout_title", bodyKey = "LiveEvents/payout_body", rewards = rewards,
            };
        // The date shows the day to which the message belongs.
        (letter.id, letter.createdAt) = (new(LocalContext.GetId($"payout/{run.Id.GetStringValue()}/{at.AddDays(-1):yyyyMMdd}")), at.ToMillisSince1970Long());
        return letter;
    }

    /// <summary>Calculates the change of the ranking after a live match.</summary>
    private static FinishLocationLeaderboardUpdateResponseDto Rate(LocalContext context, Table table, JObject data, bool isWon)
    {
        var module = table.Matches;
        // A defeat brings less than the points that would have won the match.
        var score = Math.Clamp((int?)data["score"] ?? 0, 0, SyncPvpProgression.AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN - (isWon ? 0 : 1));
        var config = context.Config.liveEvents?.kalnLiveEventConfigs?.OfType<SyncPvpEventConfigDataDto>().FirstOrDefault(it => it.eventName == module?.liveEventConfigId);
        var started = GetStarted(context);
        // A report without a battle ID finds no match and therefore brings no points.
        var match = started.Find(it => it.battleId == (int?)data["battleId"]);
        // Each match counts once.
        if (match != null) context.Set(MatchesKey, started.Where(it => it != match));
        // The stored type decides. A repeated report finds no match any more and ends in the last
        // case with 0. For a redemption with 7 points left, a rating of 12 brings 7.
        var gained = match?.matchType switch
        {
            SyncPvpMatchType.Ranked => GetRating(),
            // The match replaces a lost one, and gives at most the points that are left from it.
            SyncPvpMatchType.Redemption => Math.Min(GetRating(), module?.redemption.points ?? 0),
            _ => 0,
        };
        var before = module?.points ?? 0;
        // This only reports the change; the saved points aren't written here. Both places are
        // measured against the others' present scores, so they differ only by the points gained.
        return new() { previousScore = before, currentScore = before + gained, previousPosition = table.GetPositionOf(before), currentPosition = table.GetPositionOf(before + gained) };

        // The extras for rarity and faction belong to victories only, while a defeat has a fixed
        // extra of its own.
        int GetRating() => score + (isWon ? (config?.ratingPointsExtraForVictory ?? 0) + GetExtraForRarity() + GetExtraForFaction() : config?.ratingPointsExtraForDefeat ?? 0);

        // The computer always accepts the player's higher rarity.
        int GetExtraForRarity() => config?.ratingPointsExtraForVictoryPerRarityCap?.GetValueOrDefault(context.Save.syncPvp.GetPreviousRarityBid() ?? default) ?? 0;

        // Returns the additional points for a victory with heroes of the right faction.
        int GetExtraForFaction()
        {
            if (config is not { factionWar: true, factionWarData: { } war } || war.factions?.Find(it => it.units.Contains((string?)data["heroDetails"]?.FirstOrDefault()?["heroId"] ?? "")) is not { } faction) return 0;
            var owned = faction.units.Count(context.Save.units.HasUnit);
            // Full ownership is tested first, so a faction smaller than the threshold for the
            // partial bonus can still bring the full one.
            return owned == faction.units.Count ? war.extraPointsForFullyOwnedFaction : owned >= SyncPvpProgression.OWNED_UNITS_IN_FACTION_FOR_PARTIAL_BONUS ? war.extraPointsForPartiallyOwnedFaction : 0;
        }
    }

    /// <summary>The ranking table of an event.</summary>
    private sealed class Table(LocalContext context, LiveEventRun run, LiveEventLeaderboardDto config)
    {
        private readonly string _id = run.Id.GetStringValue()!;

        /// <summary>Null if the event has no live matches.</summary>
        public SyncPvpEventModuleData? Matches => context.Save.liveEvents.GetLiveEvent(run.Id)?.GetComponent<SyncPvpEventModuleData>();

        /// <summary>
        /// Splits the event into equal periods, counted from 0. With 21 days and 3 periods, period
        /// 0 ends after 7 days and period 2 after 21. The 1.0 keeps the division from dropping
        /// fractions of a day.
        /// </summary>
        private DateTime GetEnd(int period) => run.Start.AddDays((run.Family.days ?? 0) * (period + 1.0) / config.periods);
        /// <summary>
        /// The moment of an end still belongs to the period that ends, so a payout at that midnight
        /// uses the right table. After the last end, the last period stays.
        /// </summary>
        private int GetPeriod(DateTime at) => Enumerable.Range(0, config.periods).FirstOrDefault(period => at <= GetEnd(period), config.periods - 1);
        private LeaderboardRewardScheduleData? GetKnown(int period) => context.Save.leaderboards.GetLeaderboardProgression(_id)?.GetLeaderboardRewardScheduleData($"{period}");
        /// <summary>
        /// Takes the higher of the period's saved score and the current match points, and 0 if both
        /// are missing.
        /// </summary>
        private int GetScore(int period) => (int)Math.Clamp(Math.Max(GetKnown(period)?.score ?? 0, Matches?.points ?? 0), 0, int.MaxValue);

        /// <summary>The scores of the others, beginning with the best.</summary>
        private List<(LocalNeighbour Who, int Score)> GetOthers(int period, DateTime at)
        {
            // Points of earlier weeks also count in the later ones, for all players.
            var passed = (config.startPct + (100 - config.startPct) * Math.Clamp((at - run.Start) / (GetEnd(0) - run.Start), 0, period + 1)) / 100;
            // The factor passed grows by the same amount in each period and stops at the end of
            // the requested one, so the scores of a past period stay fixed. With startPct 20 it is
            // 0.6 halfway through period 0, 1 at its end and 1.8 at the end of period 1.
            return LocalNeighbour.Draw(context, _id, Others).ConvertAll(who =>
            {
                // The square makes scores fall quickly behind the top. With bestScore 1000 and a
                // factor of 0.6, place 0 has 600 points and place 7 has 440.
                var share = 1 - (double)who.Place / Others;
                return (who, (int)(config.bestScore * share * share * passed));
            });
        }

        /// <summary>
        /// Also gives a place for 0 points, unlike GetPosition, because Rate needs one before the
        /// first match.
        /// </summary>
        public int GetPositionOf(int score) => GetOthers(GetPeriod(context.Now), context.Now).Count(other => other.Score >= score);

        /// <returns>Null without points.</returns>
        public int? GetPosition(DateTime at) => GetPeriod(at) is var period && GetScore(period) is > 0 and var score ? GetOthers(period, at).Count(other => other.Score >= score) : null;

        public LeaderboardPlayerStateDto GetState() => new()
        {
            leaderboardId = _id,
            period = config.dailyRewards.Count == 0 ? null : new()
            {
                rewards = config.dailyRewards, positionRewardStartTime = run.Start.ToMillisSince1970(),
                scheduler = new() { start = run.Start.ToMillisSince1970Long(), end = GetEnd(config.periods - 1).ToMillisSince1970Long(), duration = (long)TimeSpan.FromDays(1).TotalMilliseconds },
            },
            rewardSchedules = [.. Enumerable.Range(0, config.periods).Select(period =>
            {
                // Each period is ranked by itself, so a player can have chests waiting from
                // several of them.
                var (known, end, score) = (GetKnown(period), GetEnd(period), GetScore(period));
                var isOver = context.Now >= end;
                var position = GetOthers(period, context.Now).Count(other => other.Score >= score);
                return new LeaderboardRewardScheduleDto
                {
                    rewardScheduleId = $"{period}", score = score, rank = position, numParticipants = Others + 1, rewards = config.rewards, mainSchedule = period == config.periods - 1, endsOn = end.ToMillisSince1970(),
                    finalPositionAvailableOn = end.ToMillisSince1970(), lastUpdatedOn = context.Now.ToMillisSince1970(), finalPositionFixed = isOver, claimed = known?.claimed == true,
                    // A player without points has no place.
                    rewardId = isOver && score > 0 && known?.claimed != true ? config.rewards.FindLast(reward => reward.positionAbsolute <= position)?.rewardId : null,
                };
            })],
        };

        public PvpLeaderboardResponseDto GetRows()
        {
            var period = GetPeriod(context.Now);
            var (score, others) = (GetScore(period), GetOthers(period, context.Now));
            var position = others.Count(other => other.Score >= score);
            // Others from the player's place on move down by one to make room for his row. This
            // and the insertion below need the list to be sorted by place.
            var rows = others.ConvertAll(other => LocalArena.ToRow(other.Who, other.Score, other.Who.Place + (other.Who.Place < position ? 0 : 1)));
            if (score > 0) rows.Insert(position, LocalArena.GetOwnRow(context, score, position));
            // The local group has up to five rows on each side of the player: place 20 shows rows
            // 15 to 25, and place 2 shows rows 0 to 10.
            return new()
            {
                myRank = score > 0 ? position : null, myPoints = score, topPlayersTopGroup = [.. rows.Take(SeenAtTop)], topPlayersLocalGroup = [.. rows.Take(SeenAtTop)],
                local = [.. rows.Skip(Math.Max(0, position - SeenAround)).Take(2 * SeenAround + 1)], topPlayersOpponentData = [],
            };
        }
    }
}
