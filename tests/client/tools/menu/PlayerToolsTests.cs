/*
 * Checks that a LocalPlayer keeps nothing of an earlier game, neither after Reset nor when it
 * takes over another state. The first test compares the whole saved data of a player who has
 * played and reset with that of a new one, through the recursive Differences. The second looks at
 * the event queue and the open battle around a TakeState that fails. Both players live in memory,
 * with no folder given.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

public sealed class PlayerToolsTests : IDisposable
{
    private static readonly GameContent _content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);

    private readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        // The shifted clock is static and would otherwise reach the tests that run later.
        TimeManager.SetTimeTravel(0, null);
        _world.Dispose();
    }

    [Fact]
    public void WhoeverBeginsAnewHasWhatANewPlayerHas()
    {
        LocalPlayer player = new(_content, folder: null), other = new(_content, folder: null);
        _ = other.Progression;
        // The body is empty because only running the sequence to its end matters.
        foreach (var _ in player.FastForward(CampaignType.Standard, "campaign1", 16)) { }
        MadeUpPlayer.JoinGuild(player);
        player.Travel(TimeSpan.FromDays(9));
        player.Reset();
        // Who joins a made-up guild has all of the game until it ends, merchants too.
        other.Progression.FeatureUnlocker.ForceDownloadDLC();
        other.FetchFirstState();
        var (left, expected) = (JToken.FromObject(player.Data), JToken.FromObject(other.Data));
        // What is drawn, and when it began
        string[] chance = ["quests.quests[", "player.name", "lastUserChannelEventId", "countdownStartedAt", "__data", "shopTokens"];
        // A part is looked for in the whole line, path and values alike.
        var differences = Differences(left, expected).Where(it => !chance.Any(it.Contains)).ToList();
        Assert.True(differences.Count == 0, string.Join("\n", differences));
        Assert.Equal((0, false), (player.Data.debug.offsetBySeconds, TimeManager.IsTimeTraveling()));
    }

    /// <summary>Otherwise the next one would be given what the one before had won.</summary>
    [Fact]
    public void WhoeverGoesOnFromAnotherStateLeavesNothingBehind()
    {
        LocalPlayer player = new(_content, folder: null);
        player.Progression.BattleReconciliationProgression.StartBattle(7, GameMode.Campaign, null);
        player.Services.clientApi.Debug_SetProcessGameEvents(false);
        player.Services.gameEventTools.Cheat_Reset();
        Assert.Equal(1, player.Services.GetGameEventQueueSize());
        // Both start with values that the assertion refuses, so the test also fails if no callback
        // is ever called.
        var (waiting, told) = (1, "");
        player.TakeState(answer =>
        {
            // Counted inside the request, which shows that the queue is emptied before the answer
            // comes, and so even when that answer is an error.
            waiting = player.Services.GetGameEventQueueSize();
            answer(new() { errorCode = "unknown_template" });
        }, error => told = error);
        Assert.Equal((0, "unknown_template", false), (waiting, told, player.Progression.BattleReconciliationProgression.IsBattleOpen));
    }

    /// <summary>
    /// Walks both trees together and gives one line for each place where they part.
    /// {"a":1,"b":[1,2]} against {"a":1,"b":[1,3]} gives only "b[1]: 2 / 3". A name that just one
    /// side has is told with an empty value for the other.
    /// </summary>
    private static IEnumerable<string> Differences(JToken left, JToken expected)
    {
        if (left is JObject a && expected is JObject b)
            return a.Properties().Select(it => it.Name).Union(b.Properties().Select(it => it.Name))
                .SelectMany(name => a[name] is { } x && b[name] is { } y ? Differences(x, y) : [$"{a.Path}.{name}: {a[name]} / {b[name]}"]);
        // Arrays of different length are not walked but fall through and are told whole.
        if (left is JArray c && expected is JArray d && c.Count == d.Count) return c.Zip(d).SelectMany(it => Differences(it.First, it.Second));
        return JToken.DeepEquals(left, expected) ? [] : [$"{left.Path}: {left} / {expected}"];
    }
}
