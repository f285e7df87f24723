/*
 * Puts extreme numbers into the JSON of a recording and of a live match, and checks that the game
 * neither throws, hangs nor plays with values beyond a limit. Both tests build a valid text from a
 * real battle or match and give it to AssertNoneHarms, with a function that reads and plays such a
 * text. That function returns false for a refusal and true once it has played, and lets exceptions
 * escape, because the helper collects them for its report.
 */
using System.Text.RegularExpressions;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>Strangers may write anything for each number that they send. It is refused, or played with.</summary>
[Trait("Category", "Slow")]
public class OddValueTests
{
    /// <summary>
    /// The check is strict, so of the odd values just long.MaxValue, int.MaxValue and int.MinValue
    /// have to be refused. The others may be played with, as long as nothing throws or hangs. Seeds
    /// and timestamps may be of any size.
    /// </summary>
    private const int Limit = 1_000_000;
    private static readonly long[] _odd = [long.MaxValue, int.MaxValue, int.MinValue, Limit, -Limit, -1, 0];

    [Fact]
    public void OfARecording()
    {
        Replay? recorded = null;
        HeadlessBattle.Play(new MixedBattleSource(1, equal: true), 4, verify: false, randomPlayers: 1, keep: (replay, _) => recorded = replay);
        // Some rounds do what a whole battle does.
        recorded!.Messages.RemoveRange(6, recorded.Messages.Count - 6);
        AssertNoneHarms(JsonConvert.SerializeObject(new ReplayDto(recorded)), text =>
        {
            if (ReplaySerializer.DeserializeReplay(text).Replay is not { } replay || !ReplayScene.CanBegin(replay)) return false;
            new ReplayRunner(new NullLogger(), replay, null).RunAllSteps(false, false);
            return true;
        });
    }

    [Fact]
    public void OfALiveMatch()
    {
        var source = new ContentBattleSource(1);
        var (config, units) = (source.Content.Config, ContentBattles.CreateUnitProgression(source.Content, new UnitProgressionData()));
        BattleConfigBuilder builder = new(units, new(config, source.Content.Tiles), new NullLogger(), id => source.Content.Boards.Find(board => board.Id == id));
        LocalMatches matches = new(config, units, () => builder, new TimeSource(), new NullLogger(), Placeholder.Of<ILogUploadManager>());
        List<string> heroes = [.. config.units.lineup.Keys.Where(id => !units.IsMachineOfWar(id)).Take(5)];
        var match = matches.CreateGame(new() { player = new() { userId = "me", units = heroes } }, new() { player = new() { userId = "other", units = heroes } });
        match.matchId = "match";
        AssertNoneHarms(JsonConvert.SerializeObject(match), text =>
        {
            SyncMatchDefinition? created = null;
            SynchronousNetwork network = new(new NullLogger(), "") { OnCreateGameReceived = it => created = it };
            network.HandleOnMessageFromConnectionReceived(SyncMessageFormat.Write(new() { type = nameof(SyncMessageType.CreateGame), payload = new(text) }));
            if (created == null || !SyncPvpBattle.CanBePlayed(created, source.Content.Boards.Find(board => board.Id == created.mapId), SyncPvpProgression.CreateForOneMatch(units, config, new NullLogger()))) return false;
            var battle = new SyncPvpBattle(created.ToSyncPvpConfiguration(SyncPvpMatchType.Unranked, units), units).Create(SyncPvpProgression.CreateForOneMatch(units, config, new NullLogger()), builder);
            KalnRunner runner = new(battle, recordBattleQuerySimulationRequests: false);
            runner.Initialize(battle, created.seed, null, new() { RecordReplay = false }, new NullLogger());
            runner.StartMatch();
            runner.InputProcessor.Apply(new StartTurnMessage());
            var turn = runner.AiControl.RunComputerActionsForPlayer(runner.Match.GetState().GetCurrentPlayerEntityId());
            while (turn.MoveNext()) { }
            // False for a negative turnSeconds counts as a refusal, so int.MinValue there is not
            // reported as believed.
            return created.turnSeconds >= 0;
        });
    }

    /// <param name="tryOut">Tells whether the text was good enough to play with.</param>
    private static void AssertNoneHarms(string json, Func<string, bool> tryOut)
    {
        var mostMillis = 20_000;
        Assert.True(tryOut(json));
        // Numbers for one thing have one name; texts within the text count as well.
        var names = Regex.Matches(json, @"\\?""(\w+)\\?"":-?\d").Select(it => it.Groups[1].Value).Distinct().ToList();
        List<string> harms = [];
        foreach (var name in names)
            foreach (var value in _odd)
            {
                // Each place with that name changes at once, but only the whole part of its
                // number: with -1, 2.5 becomes -1.5. The optional backslash also finds names in
                // JSON that is quoted inside the JSON.
                var text = Regex.Replace(json, $@"(?<=""{name}\\?"":)-?\d+", $"{value}");
                // This stays if the thread does not end in time, otherwise the thread overwrites
                // it with null or with the harm. It is declared inside the loop, so a thread that
                // is left running can only change its own outcome.
                string? outcome = "takes too long";
                // No test could end what goes on for ever.
                Thread thread = new(() =>
                {
                    try
                    {
                        var isPlayed = tryOut(text);
                        outcome = isPlayed && Math.Abs((double)value) > Limit && !name.Contains("seed", StringComparison.OrdinalIgnoreCase) && !name.Contains("Timestamp") ? "is believed" : null;
                    }
                    catch (Exception e) { outcome = e.ToString(); }
                }, 16 << 20) { IsBackground = true };
                thread.Start();
                thread.Join(mostMillis);
                if (outcome != null) harms.Add($"{name} = {value}: {outcome}");
            }
        // A text with few numbers would pass without having tried much.
        Assert.True(names.Count > 20);
        Assert.True(harms.Count == 0, string.Join("\n", harms.Select(harm => harm.Split("\n")[0])));
    }
}
