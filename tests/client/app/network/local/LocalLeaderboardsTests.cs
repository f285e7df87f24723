/*
 * Checks that LocalLeaderboards accepts, out of the reports on the end of a match, the one that
 * agrees with what GetMatchEnd says, and answers the others with a LocalRefusal.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

public class LocalLeaderboardsTests
{
    private static readonly GameContent _content = GameContent.Load(Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!);

    /// <summary>Whatever a game says: nobody has won a match that he has lost, or gets back what it has cost.</summary>
    [Theory]
    [InlineData(GameEndedReason.Default, "me", "COMPLETE_SYNC_PVP_LOCATION"), InlineData(GameEndedReason.Disconnect, "other", "FAIL_SYNC_PVP_LOCATION")]
    [InlineData(GameEndedReason.Default, null, "FAIL_SYNC_PVP_LOCATION"), InlineData(GameEndedReason.Aborted, null, "REIMBURSE_SYNC_PVP_START_LOCATION")]
    public void AServerTakesOnlyTheReportThatFitsTheEndOfAMatch(GameEndedReason reason, string? winner, string expected)
    {
        LocalLeaderboards tables = new();
        // Without a winner, a Default end counts as a loss, while an Aborted one gives back the
        // cost.
        LocalContext context = new([], _content, new(), new TimeSource()) { UserId = "me", GetMatchEnd = _ => new() { endReason = reason, winnerUserId = winner } };
        // The types come from the tables themselves, so a report added there is tested too. Those
        // that begin with S are left out.
        foreach (var type in tables.Events.Where(type => type.Contains("SYNC_PVP") && type[0] != 'S'))
        {
            var refused = Record.Exception(() => tables.Answer(type, new JObject { ["matchId"] = "m" }, context));
            Assert.True(type == expected ? refused == null : refused is LocalRefusal, $"{type}: {refused}");
        }
    }
}
