using Engine;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln;

// One player for weeks
public sealed partial class BotCommand
{
    /// <summary>When the two visits of a day begin, in hours: one at noon, one that lasts over midnight.</summary>
    private const double Noon = 12, Midnight = 23.97;
    private const int DaysOfWeek = 7, DaysBetweenTours = 3, FramesOfPage = 25, FramesOfStart = 60;
    /// <summary>The largest saved state that is no fault, in KB. A player of any age needs half of it, and as much again for some days before a guild war.</summary>
    private const int MostSaved = 1200;
    private const int MostWarnings = 100, WarningsOfDay = 5;

    private static readonly string[] _programsOfDays = ["modes", "guild", "events", "rewards", "places", "heroes", "shop", "portal", "campaign", "battles"];

    private readonly List<string> _faultsOfVisit = [];
    private readonly Dictionary<string, (int Count, string First)> _warnings = [];
    private World? _world;

    private int LiveOn(int days)
    {
        if (Watch || Hidden || Server != null || Restarts > 0) throw new CommandException("--days plays on this machine, without a window, and closes the game by itself");
        var own = Player == null ? Player = FolderLock.TakeNew("kaln-bot") : null;
        var began = DateTime.Now;
        List<TestReport> reports = [];
        using var watch = WatchFrames();
        try
        {
            MakePlayer();
            var first = _visit.Date;
            for (var day = 0; day < days; day++)
            {
                // In three weeks of four the game stays open between visits: such players must not miss anything either.
                var staysOpen = day / DaysOfWeek % 4 != 0 && (day + 1) / DaysOfWeek % 4 != 0;
                reports.Add(Visit(day, _programsOfDays[day % _programsOfDays.Length], first.AddDays(day).AddHours(Noon)));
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
        // A warning that comes at each visit, and more often than that, means that something has got stuck.
        foreach (var (text, (count, _)) in _warnings)
            if (count > MostWarnings + days * WarningsOfDay) reports.Add(new(text, default, $"{count} times: {text}", ""));
        if (Report is { } file) TestReports.Write(file, $"{Name}-{Seed}", began, reports);
        foreach (var (count, first) in _warnings.Values.OrderByDescending(it => it.Count).Take(20)) Console.WriteLine($"{count,6} x {first[..Math.Min(first.Length, 300)]}");
        Console.WriteLine($"{string.Concat(reports.Where(it => it.Fault != null).Select(it => $"FAILED {it.Name}\n"))}{reports.Count(it => it.Fault == null)} of {reports.Count} went well\n{_bot.Report()}");
        return reports.TrueForAll(it => it.Fault == null) ? 0 : 1;
    }

    private TestReport Visit(int day, string program, DateTime planned)
    {
        var start = System.Diagnostics.Stopwatch.GetTimestamp();
        var name = $"day {day + 1}, {program}";
        _faultsOfVisit.Clear();
        // The clock never goes back: a visit that lasted too long moves the next one.
        Arrive(planned > _clock.Now ? planned : _clock.Now.AddMinutes(5));
        _bot.Begin(AutoBotProgram.All.First(it => it.Name == program), Battles);
        if (_world == null) OpenWorld();
        while (!_bot.IsDone) _world!.Step(AutoBot.Frame);
        if (_bot.Fault is { } fault && _faultsOfVisit.Count == 0) _faultsOfVisit.Add(fault);
        try
        {
            if (RunningBattle.IsActive)
            {
                CloseWorld();
                OpenWorld();
                Pass(FramesOfStart);
            }
            new Harvest(_player, _faultsOfVisit.Add).Collect();
            // Pages are opened anew, because they learn only then what has been taken.
            Globals.Get().menuSystems.navigation.ShowScreenAndHideOthers(ScreenType.Home);
            if (program == AutoBotProgram.Free.Name && (day % DaysBetweenTours == DaysBetweenTours - 1 || day == Days - 1)) OpenPages();
        }
        catch (Exception e)
        {
            _faultsOfVisit.Add($"{e}");
        }
        Judge(name);
        return new(name, System.Diagnostics.Stopwatch.GetElapsedTime(start), _faultsOfVisit.Count == 0 ? null : string.Join("\n\n", _faultsOfVisit), string.Join('\n', _bot.Lines));
    }

    private void OpenWorld()
    {
        _world = new(new(Start.Width, Start.Height));
        Art.ArtFamilies.Define();
        ContentTexts.Start(Folders.Content);
        _world.Logged += (kind, text, stack) =>
        {
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) _faultsOfVisit.Add($"{text}\n{stack}");
            // Warnings while a game is torn down in the middle of a battle say nothing: some of its parts are gone by then.
            else if (kind == LogKind.Warning && _world != null)
            {
                // Warnings that differ only in numbers, names and times count as one; the first of them is told.
                var sort = string.Concat(text.Split(" [")[0].Where(it => !char.IsDigit(it)));
                _warnings[sort] = _warnings.TryGetValue(sort, out var known) ? known with { Count = known.Count + 1 } : (1, $"{_clock.Now:MM-dd HH:mm} {text.ReplaceLineEndings(" ")}");
            }
        };
        Open(_world);
    }

    private void CloseWorld()
    {
        _bot.Leave();
        var world = _world;
        _world = null;
        world?.Dispose();
    }

    private void Pass(int frames)
    {
        for (var i = 0; i < frames; i++) _world!.Step(AutoBot.Frame);
    }

    private void OpenPages()
    {
        var navigation = Globals.Get().menuSystems.navigation;
        foreach (var page in navigation.Pages.ToList())
        {
            if (page == ScreenType.BattlePass && !AutoBotProgram.HasBattlePass(_player.Progression)) continue;
            var known = _faultsOfVisit.Count;
            navigation.ShowScreenAndHideOthers(page);
            Pass(FramesOfPage);
            if (_faultsOfVisit.Count > known) _faultsOfVisit[known] = $"on the page {page}: {_faultsOfVisit[known]}";
        }
        navigation.ShowScreenAndHideOthers(ScreenType.Home);
        Pass(FramesOfPage);
    }

    private void Judge(string name)
    {
        var files = new DirectoryInfo(Player!).GetFiles("*.json");
        var saved = files.Sum(it => it.Length) >> 10;
        if (saved > MostSaved) _faultsOfVisit.Add($"what is saved grows: {string.Join(", ", files.OrderByDescending(it => it.Length).Take(2).Select(it => $"{it.Name} has {it.Length >> 10} KB"))}");
        // No amount may be below zero, except for energy as it was when its clock last ran: what has grown since then may be spent already.
        foreach (var value in JObject.Parse(File.ReadAllText(Path.Combine(Player!, "user_progression_local.json"))).Descendants().OfType<JValue>())
            if (value.Type is JTokenType.Integer or JTokenType.Float && Convert.ToDouble(value.Value) < 0 && !value.Path.EndsWith(".energyWhenUpdated", StringComparison.Ordinal))
                _faultsOfVisit.Add($"the saved state has {value.Value} at {value.Path}");
        // Several campaigns are open at once, and the first battle that is not won may lie in one that stays closed for weeks. So the next battle that is open is printed.
        var (won, next) = (_player.Progression.campaignProgressions.IterateOverAllCampaigns().Sum(it => Enumerable.Range(0, it.GetNumberOfLocations()).Count(it.HasWonLocation)), new LocalCampaign(_player).Next);
        Console.WriteLine($"{_clock.Now:MM-dd HH:mm} {name}: {won} of {_player.BattleCount} battles won, next {next.Campaign.id} {next.Index + 1}, power level {(int)_player.Progression.playerProgression.GetPowerLevel()}, "
            + $"{_player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold)} gold, {saved} KB saved, {GC.GetTotalMemory(true) >> 20} MB of objects");
        foreach (var fault in _faultsOfVisit) Console.WriteLine($"FAILED {fault}");
    }
}
