/*
 * Runs ReplaysTool.LoadReplays against a scripted transport and checks that it repeats its request
 * until the lists are ready, then reports once. The routine runs on Globals, and each turn of the
 * loop lets the web sender and the world move on.
 */
using System.Text;
using Engine;

namespace KalnClient.Tests;

public class ReplaysToolTests
{
    /// <summary>The service takes a while to put the lists together.</summary>
    [Fact]
    public void RecordingsAreAskedForUntilTheyAreThere()
    {
        using World world = new(new(540, 960));
        new SettingsPage().Begin(SettingsPage.Account);
        var globals = new SceneObject("Globals").Add<Globals>();
        var web = (globals.gameServices = SettingsPage.MakeAccount()).webSender;
        // Neither "processing" nor an empty body may end the asking; the third answer does.
        Queue<string> answers = new(["""{"status":"processing"}""", "", """{"status":"ready","data":[{"name":"Arena","replays":[]}]}"""]);
        List<string> asked = [], heard = [];
        web.Line = _ => Answers.Create<IServerTransport>((_, arguments) =>
        {
            var request = (TransportRequest)arguments[0];
            asked.Add($"{request.Url} {request.Headers["Authorization"]}");
            TransportAnswer answer = new(200, Encoding.UTF8.GetBytes(answers.Dequeue()));
            return Answers.Create<ITransportCall>((_, _) => answer);
        });
        BuildSettings.Current = new() { replayServiceUrl = "https://{ENVIRONMENT}.example.org" };
        ReplaysTool.Init(web, "key");
        try
        {
            globals.Run(ReplaysTool.LoadReplays("me", "staging", (error, lists) => heard.Add($"{error} {lists?.data?[0].name}")));
            for (var i = 0; i < 30; i++)
            {
                web.Update();
                world.Step(0.1f);
            }
        }
        finally
        {
            // The settings and the tool's sender are static, so they are put back even if a step
            // throws.
            BuildSettings.Current = new();
            ReplaysTool.Init(null, null);
        }
        // The blank before the name is what an absent error leaves. A single entry shows that the
        // interim answers were not passed on.
        Assert.Equal([" Arena"], heard);
        Assert.Equal(Enumerable.Repeat("https://staging.example.org/replays/me Basic key", 3), asked);
    }
}
