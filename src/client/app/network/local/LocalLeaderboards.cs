using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Tables of live events. The player's score and what was claimed stand in the player's progress; the others climb with the time.</summary>
public sealed class LocalLeaderboards : ILocalFeature
{
    private const int Others = 49, SeenAtTop = 10, SeenAround = 5;

    public IReadOnlyList<string> Events => ["GET_LEADERBOARD", "GET_LEADERBOARD_STATE"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var id = (string?)data["leaderboardId"];
        if (LocalLiveEvents.GetVisible(context).FirstOrDefault(run => run.Id.GetStringValue() == id) is not { Family.leaderboard: { } table } run) throw new LocalRefusal("no_such_leaderboard");
        return type == "GET_LEADERBOARD" ? new GetPvpLeaderboardResponseDto { leaderboard = GetTable(context, run, table) } : new GetLeaderboardStateResponseDto { leaderboard = GetState(context, run, table) };
    }

    private static DateTime GetEnd(LiveEventRun run, LiveEventLeaderboardDto table, int period) => run.Start.AddDays((run.Family.days ?? 0) * (period + 1.0) / table.periods);

    private static LeaderboardPlayerStateDto GetState(LocalContext context, LiveEventRun run, LiveEventLeaderboardDto table)
    {
        var id = run.Id.GetStringValue()!;
        return new()
        {
            leaderboardId = id,
            period = table.dailyRewards.Count == 0 ? null : new()
            {
                rewards = table.dailyRewards, positionRewardStartTime = run.Start.ToMillisSince1970(),
                scheduler = new() { start = run.Start.ToMillisSince1970Long(), end = (run.End ?? run.Start).ToMillisSince1970Long(), duration = (long)TimeSpan.FromDays(1).TotalMilliseconds },
            },
            rewardSchedules = [.. Enumerable.Range(0, table.periods).Select(period =>
            {
                var (known, end) = (GetKnown(context, id, period), GetEnd(run, table, period));
                var (score, isOver) = (known?.score ?? 0, context.Now >= end);
                var position = GetScores(context, run, table, period).Count(other => other.Score >= score);
                return new LeaderboardRewardScheduleDto
                {
                    rewardScheduleId = $"{period}", score = score, rank = position, numParticipants = Others + 1, rewards = table.rewards, mainSchedule = period == 0,
                    endsOn = end.ToMillisSince1970(), finalPositionAvailableOn = end.ToMillisSince1970(), lastUpdatedOn = context.Now.ToMillisSince1970(), finalPositionFixed = isOver,
                    claimed = known?.claimed == true,
                    // Whoever has no points has no place.
                    rewardId = isOver && score > 0 && known?.claimed != true ? table.rewards.FindLast(reward => reward.positionAbsolute <= position)?.rewardId : null,
                };
            })],
        };
    }

    private static LeaderboardRewardScheduleData? GetKnown(LocalContext context, string id, int period) =>
        context.Save.leaderboards.GetLeaderboardProgression(id)?.GetLeaderboardRewardScheduleData($"{period}");

    /// <summary>The first one is the best.</summary>
    private static List<(LocalNeighbour Who, int Score)> GetScores(LocalContext context, LiveEventRun run, LiveEventLeaderboardDto table, int period)
    {
        var (start, end) = (period == 0 ? run.Start : GetEnd(run, table, period - 1), GetEnd(run, table, period));
        var passed = Math.Clamp((context.Now - start) / (end - start), 0, 1);
        return LocalNeighbour.GetGroup(context, run.Id.GetStringValue()!, Others).ConvertAll(who =>
        {
            var share = 1 - (double)who.Place / Others;
            return (who, (int)(table.bestScore * share * share * passed));
        });
    }

    private static PvpLeaderboardResponseDto GetTable(LocalContext context, LiveEventRun run, LiveEventLeaderboardDto table)
    {
        var period = Enumerable.Range(0, table.periods).FirstOrDefault(period => context.Now < GetEnd(run, table, period), table.periods - 1);
        var score = (int)Math.Max(0, GetKnown(context, run.Id.GetStringValue()!, period)?.score ?? 0);
        var scores = GetScores(context, run, table, period);
        var position = scores.Count(other => other.Score >= score);
        var rows = scores.ConvertAll(other => LocalArena.ToRow(other.Who, other.Score, other.Who.Place + (other.Who.Place < position ? 0 : 1)));
        if (score > 0) rows.Insert(position, LocalArena.GetOwnRow(context, score, position));
        return new()
        {
            myRank = score > 0 ? position : null, myPoints = score, topPlayersTopGroup = [.. rows.Take(SeenAtTop)], topPlayersLocalGroup = [.. rows.Take(SeenAtTop)],
            local = [.. rows.Skip(Math.Max(0, position - SeenAround)).Take(2 * SeenAround + 1)], topPlayersOpponentData = [],
        };
    }
}
