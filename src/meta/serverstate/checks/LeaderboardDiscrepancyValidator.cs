/*
 * Pairs leaderboards by id, then the reward schedules inside each pair by theirs, and compares
 * nothing but the score. Entries that only one side has are passed over without a warning.
 */
using static KalnMeta.DiscrepancyValidatorUtils;

namespace KalnMeta;

/// <summary>Compares the player's scores in the leaderboards that both the server and the client know.</summary>
public static class LeaderboardDiscrepancyValidator
{
    /// <summary>
    /// Null on either side returns false and logs nothing.
    /// </summary>
    public static bool CheckForLeaderboardDiscrepancies(
        LeaderboardsPlayerStateDto? serverLeaderboards, Dictionary<string, LeaderboardProgressionData>? clientLeaderboards) =>
        serverLeaderboards != null && clientLeaderboards != null && CheckPairs(
            serverLeaderboards.leaderboards, clientLeaderboards.Values, server => server.leaderboardId, client => client.leaderboardId, _ => false, _ => false, CheckLeaderboard);

    /// <summary>
    /// A score of 120 on the server against 100 on the client is logged and returns true; ranks are
    /// not compared.
    /// </summary>
    private static bool CheckLeaderboard(LeaderboardPlayerStateDto server, LeaderboardProgressionData client) => CheckPairs(
        server.rewardSchedules, client.leaderboardRewardSchedules, schedule => schedule.rewardScheduleId, schedule => schedule.rewardScheduleId, _ => false, _ => false,
        (serverSchedule, clientSchedule) => Validate(
            clientSchedule.score, serverSchedule.score, $"leaderboards.rewardSchedules.score for rewardSchedule: {serverSchedule.rewardScheduleId}"));
}
