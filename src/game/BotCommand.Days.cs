using Engine;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln;

// One player for weeks
public sealed partial class BotCommand
{
    /// <summary>Of the day, in hours: one visit at noon, one over midnight.</summary>
    const double Noon = 12, Midnight = 23.97;
    const int DaysOfWeek = 7, DaysBetweenTours = 3, FramesOfPage = 25, FramesOfStart = 60;
    /// <summary>In KB. A player of any age keeps half of that, and as much again for some days before a guild war.</summary>
    const int MostSaved = 1200;
    const int MostWarnings = 100, WarningsOfDay = 5;

    static readonly string[] programsOfDays = ["modes", "guild", "events", "rewards", "places", "heroes", "shop", "portal", "campaign", "battles"];

    readonly List<string> faultsOfVisit = [];
    readonly Dictionary<string, int> warnings = [];
    World? world;

    int LiveOn(int days)
    {
        if (Watch || Hidden || Server != null || Restarts > 0) throw new CommandException("--days plays on this machine, without a window, and closes the game by itself");
        var own = Player == null ? Player = Directory.CreateTempSubdirectory("kaln-bot").FullName : null;
        var began = DateTime.Now;
        List<TestReport> reports = [];
        using var watch = WatchFrames();
        try
        {
            var first = visit.Date;
            for (var day = 0; day < days; day++)
            {
                // Who never closes the game must not miss anything either: it stays open for three weeks of four.
                var staysOpen = day / DaysOfWeek % 4 != 0 && (day + 1) / DaysOfWeek % 4 != 0;
                reports.Add(Visit(day, programsOfDays[day % programsOfDays.Length], first.AddDays(day).AddHours(Noon)));
                if (!staysOpen) CloseWorld();
                reports.Add(Visit(day, AutoBotProgram.Free.Name, first.AddDays(day).AddHours(Midnight)));
                if (!staysOpen) CloseWorld();
            }
        }
        finally
        {
            CloseWorld();
            if (own != null) Directory.Delete(own, true);
        }
        // Whoever says the same at each visit, and more than that, has got stuck.
        foreach (var (text, count) in warnings)
            if (count > MostWarnings + days * WarningsOfDay) reports.Add(new(text, default, $"{count} times: {text}", ""));
        if (Report is { } file) TestReports.Write(file, $"{Name}-{Seed}", began, reports);
        foreach (var (text, count) in warnings.OrderByDescending(it => it.Value).Take(20)) Console.WriteLine($"{count,6} x {text}");
        Console.WriteLine($"{string.Concat(reports.Where(it => it.Fault != null).Select(it => $"FAILED {it.Name}\n"))}{reports.Count(it => it.Fault == null)} of {reports.Count} went well\n{bot.Report()}");
        return reports.TrueForAll(it => it.Fault == null) ? 0 : 1;
    }

    TestReport Visit(int day, string program, DateTime planned)
    {
        var start = System.Diagnostics.Stopwatch.GetTimestamp();
        var name = $"day {day + 1}, {program}";
        faultsOfVisit.Clear();
        // Nobody goes back in time.
        Arrive(planned > clock.Now ? planned : clock.Now.AddMinutes(5));
        bot.Begin(AutoBotProgram.All.First(it => it.Name == program), Battles);
        if (world == null) OpenWorld();
        while (!bot.IsDone) world!.Step(AutoBot.Frame);
        if (bot.Fault is { } fault && faultsOfVisit.Count == 0) faultsOfVisit.Add(fault);
        try
        {
            if (RunningBattle.IsActive)
            {
                CloseWorld();
                OpenWorld();
                Pass(FramesOfStart);
            }
            new Harvest(player, faultsOfVisit.Add).Collect();
            // Pages learn what was taken when they open.
            Globals.Get().menuSystems.navigation.ShowScreenAndHideOthers(ScreenType.Home);
            if (program == AutoBotProgram.Free.Name && (day % DaysBetweenTours == DaysBetweenTours - 1 || day == Days - 1)) OpenPages();
        }
        catch (Exception e)
        {
            faultsOfVisit.Add($"{e}");
        }
        Judge(name);
        return new(name, System.Diagnostics.Stopwatch.GetElapsedTime(start), faultsOfVisit.Count == 0 ? null : string.Join("\n\n", faultsOfVisit), string.Join('\n', bot.Lines));
    }

    void OpenWorld()
    {
        world = new(new(Start.Width, Start.Height));
        Art.ArtFamilies.Define();
        ContentTexts.Start(Folders.Content);
        world.Logged += (kind, text, stack) =>
        {
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) faultsOfVisit.Add($"{text}\n{stack}");
            else if (kind == LogKind.Warning)
            {
                // Numbers and times differ each time.
                var sort = string.Concat(text.Where(it => !char.IsDigit(it)));
                sort = sort[..Math.Min(sort.Length, 160)];
                warnings[sort] = warnings.GetValueOrDefault(sort) + 1;
            }
        };
        Open(world);
    }

    void CloseWorld()
    {
        bot.Leave();
        world?.Dispose();
        world = null;
    }

    void Pass(int frames)
    {
        for (var i = 0; i < frames; i++) world!.Step(AutoBot.Frame);
    }

    void OpenPages()
    {
        var navigation = Globals.Get().menuSystems.navigation;
        foreach (var page in navigation.Pages.ToList())
        {
            var known = faultsOfVisit.Count;
            navigation.ShowScreenAndHideOthers(page);
            Pass(FramesOfPage);
            if (faultsOfVisit.Count > known) faultsOfVisit[known] = $"on the page {page}: {faultsOfVisit[known]}";
        }
        navigation.ShowScreenAndHideOthers(ScreenType.Home);
        Pass(FramesOfPage);
    }

    void Judge(string name)
    {
        var files = new DirectoryInfo(Player!).GetFiles("*.json");
        var saved = files.Sum(it => it.Length) >> 10;
        if (saved > MostSaved) faultsOfVisit.Add($"what is saved grows: {string.Join(", ", files.OrderByDescending(it => it.Length).Take(2).Select(it => $"{it.Name} has {it.Length >> 10} KB"))}");
        // Energy that was spent after it had grown leaves less than nothing of what there was before.
        foreach (var value in JObject.Parse(File.ReadAllText(Path.Combine(Player!, "user_progression_local.json"))).Descendants().OfType<JValue>())
            if (value.Type is JTokenType.Integer or JTokenType.Float && Convert.ToDouble(value.Value) < 0 && !value.Path.EndsWith(".energyWhenUpdated", StringComparison.Ordinal))
                faultsOfVisit.Add($"the saved state has {value.Value} at {value.Path}");
        Console.WriteLine($"{clock.Now:MM-dd HH:mm} {name}: battle {player.NextBattle}, power level {(int)player.Progression.playerProgression.GetPowerLevel()}, "
            + $"{player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold)} gold, {saved} KB saved, {GC.GetTotalMemory(true) >> 20} MB of objects");
        foreach (var fault in faultsOfVisit) Console.WriteLine($"FAILED {fault}");
    }
}
