using System.Diagnostics;
using System.Xml.Linq;
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public sealed class BotTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-bot").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>By taps alone, from a new player's first battle on, also when the game is closed on the way. No error is logged.</summary>
    // A process of its own: the bot has a clock of its own.
    [Fact, Trait("Category", "Slow")]
    public void TheGameCanBePlayed()
    {
        var file = Path.Combine(_folder, "report.xml");
        using var play = Process.Start(new ProcessStartInfo(Path.Combine(Folders.Root, "play"),
            ["bot", "--program", "free,shop", "--battles", "2", "--restarts", "1", "--report", file]) { RedirectStandardError = true })!;
        var errors = play.StandardError.ReadToEnd();
        play.WaitForExit();
        Assert.Equal((0, ""), (play.ExitCode, errors));
        Assert.Equal(["free", "shop"], XDocument.Load(file).Root!.Elements("testcase").Select(it => (string?)it.Attribute("name")));
    }

    /// <summary>Whoever goes step by step comes to a battle of each kind, and out of it again.</summary>
    [Fact, Trait("Category", "Slow"), Trait("Seconds", "25")]
    public void BattlesAreFoundWithoutTaps()
    {
        var file = Path.Combine(_folder, "report.xml");
        using var play = Process.Start(new ProcessStartInfo(Path.Combine(Folders.Root, "play"), ["bot", "--program", "raid-and-onslaught,any-battle,lhe", "--won", "60", "--battles", "1", "--report", file])
            { RedirectStandardError = true })!;
        var errors = play.StandardError.ReadToEnd();
        play.WaitForExit();
        Assert.Equal((0, ""), (play.ExitCode, errors));
        Assert.All(XDocument.Load(file).Root!.Elements("testcase"), it => Assert.Matches("battle [0-9]+ begins", it.Value));
    }

    /// <summary>Nothing is given twice or owed, and no page or late answer gets in the way. Longer lives are for people who have the time.</summary>
    [Fact, Trait("Category", "Slow"), Trait("Seconds", "25")]
    public void ADayPasses()
    {
        using var play = Process.Start(new ProcessStartInfo(Path.Combine(Folders.Root, "play"), ["bot", "--days", "1", "--battles", "1", "--won", "25", "--player", _folder]) { RedirectStandardError = true,
            RedirectStandardOutput = true })!;
        var errors = play.StandardError.ReadToEndAsync();
        var told = play.StandardOutput.ReadToEnd();
        play.WaitForExit();
        Assert.True(play.ExitCode == 0, told + errors.Result);
    }

    /// <summary>A fight would take many times as long.</summary>
    [Fact]
    public void BattlesCanBeWonByACheat()
    {
        using var world = GameWorld.Open();
        var content = GameContent.Load(Folders.Content);
        LocalPlayer player = new(content, folder: null);
        KalnApplication.Open(content, player);
        AutoBot bot = new(1) { CheatWin = true };
        bot.Begin(AutoBotProgram.All.First(it => it.Name == "campaign"), 1);
        bot.Enter(world);
        for (var frames = 0; frames < 900 && !bot.IsDone; frames++)
        {
            world.Step(AutoBot.Frame);
            bot.EndFrame();
        }
        Assert.Null(bot.Fault);
        Assert.Equal(CampaignProgression.MAX_STARS, player.Progression.campaignProgressions.GetFunnelCampaign().GetStarsOfLocation(0));
    }

    [Fact]
    public void NobodyWaitsForEver()
    {
        using var world = GameWorld.Open();
        var content = GameContent.Load(Folders.Content);
        KalnApplication.Open(content, new(content, folder: null));
        // Whatever was before it came is no waiting.
        for (var i = 0; i < 60; i++) world.Step(AutoBot.Frame);
        AutoBot bot = new(1);
        bot.Begin(AutoBotProgram.Free, 1);
        bot.Enter(world);
        var frames = 0;
        for (; frames < 3000 && !bot.IsDone; frames++)
        {
            world.Step(AutoBot.Frame);
            foreach (var control in SceneObject.FindAll<Selectable>()) control.Interactable = false;
            bot.EndFrame();
        }
        Assert.Contains("waited 60 s for anything to tap, on the page Home", bot.Fault, StringComparison.Ordinal);
        Assert.InRange(frames * AutoBot.Frame, 60, 62);
    }

    [Fact]
    public void AReportBearsWhateverWasLogged()
    {
        var file = Path.Combine(_folder, "report.xml");
        TestReports.Write(file, "suite", DateTime.UnixEpoch, [new("good", TimeSpan.FromSeconds(1.5), null, ""), new("bad", default, "1 < 2 \u0001\nhere ]]>", "<log>")]);
        Assert.Equal((byte)'<', File.ReadAllBytes(file)[0]);
        var suite = XDocument.Load(file).Root!;
        Assert.Equal(("2", "1", "1.500"), ((string?)suite.Attribute("tests"), (string?)suite.Attribute("failures"), (string?)suite.Attribute("time")));
        var bad = suite.Elements().Last();
        Assert.Equal(("1 < 2 ?", "1 < 2 ?\nhere ]]>", "<log>"), ((string?)bad.Element("failure")!.Attribute("message"), bad.Element("failure")!.Value, bad.Element("system-out")!.Value));
    }
}
