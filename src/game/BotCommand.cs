using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>Lets <see cref="AutoBot"/> play. The same number repeats the same game, frame by frame, also before a window or for a picture.</summary>
public sealed partial class BotCommand : WindowCommand
{
    private const string Everything = "all";
    /// <summary>How long a visit lasts before the game is closed, in frames.</summary>
    private const int ShortestVisit = 100, LongestVisit = 4000;
    private const int DaysInGuild = 7;
    /// <summary>A frame that takes longer has got stuck, on whatever machine.</summary>
    private static readonly TimeSpan _longestFrame = TimeSpan.FromMinutes(3);

    public override string Name => "bot";
    public override string Help => "plays the game through its screens by itself, without a display, and tells what went wrong";
    [Option("what it is to do, such as shop or all, several with commas between, each in a game that has just started; 'help' lists them", "NAME,NAME")] public string Program { get; set; } = AutoBotProgram.Free.Name;
    [Option("battles to play, where it is about battles", "N", Max = 10_000)] public int Battles { get; set; } = 3;
    [Option("repeats the game that this number draws", "S", Min = 0)] public int Seed { get; set; } = 1;
    [Option("closes the game N times, at any moment, and goes on with the same player", "N", Min = 0, Max = 1000)] public int Restarts { get; set; }
    [Option("goes on with the player of this folder, and keeps it there", "FOLDER")] public string? Player { get; set; }
    [Option("plays on this server, such as game.example.org, in place of this machine", "ADDRESS")] public string? Server { get; set; }
    [Option("begins each program from this template of the server, which takes the key of an administrator", "NAME")] public string? Template { get; set; }
    [Option("plays by the rules of this build, whatever others the server names")] public bool OwnRules { get; set; }
    [Option("wins each battle by the developers' cheat soon after it has begun")] public bool CheatWin { get; set; }
    [Option("begins with a player who has come past N battles of the campaigns, with the heroes that people have by then, and has been in a guild for a week", "N", Min = 0, Max = 1000)] public int Won { get; set; }
    [Option("one player lives so many days, visits the game twice each day, and takes all that there is to take", "N", Max = 1000)] public int? Days { get; set; }
    [Option("the day on which it begins; without one each seed has a day of its own", "YYYY-MM-DD")] public string? Date { get; set; }
    [Option("these live events of the content run from the first day on, whatever the calendar says", "NAME,NAME")] public string? Events { get; set; }
    [Option("writes what became of each program in the form that build servers show", "FILE")] public string? Report { get; set; }
    [Option("shows it in a window")] public bool Watch { get; set; }

    private readonly GameClock _clock = new();
    private AutoBot _bot = null!;
    private LocalPlayer _player = null!;
    private bool _hasBegun;
    /// <summary>When the present visit began, and how many frames the bot had played before.</summary>
    private DateTime _visit;
    private int _framesBefore;
    private TimeSpan _awayBefore;

    public override int Run()
    {
        if (Program == "help")
        {
            foreach (var program in AutoBotProgram.All) Console.WriteLine($"{program.Name,-20}{program.Help}{(program.IsOnlyByName ? $"; not among '{Everything}'" : "")}");
            return 0;
        }
        var programs = Program == Everything
            ? Array.FindAll(AutoBotProgram.All, it => !it.IsOnlyByName) : [.. Program.Split(',')
                .SelectMany(name => AutoBotProgram.Find(name).ToList() is { Count: > 0 } found ? found : throw new CommandException($"there is no program '{name}'; --program help lists them"))];
        if (Events != null && Server != null) throw new CommandException("--events and --server exclude each other: a server has its own calendar");
        if (Template != null && string.IsNullOrEmpty(BuildSettings.Current.adminAuthenticationKey)) throw new CommandException("--template needs the key of an administrator, which this build has not");
        _bot = new(Seed) { CheatWin = CheatWin };
        // Recordings are kept only where somebody watches in a window.
        ReplayFiles.KeepsPlayedBattles = false;
        // Each number also has its own date, so that all events have their turn.
        Arrive(Date is null ? new DateTime(2027, 1, 1, 12, 0, 0, DateTimeKind.Utc).AddDays(Seed % 365)
            : DateOnly.TryParseExact(Date, "yyyy-MM-dd", out var day) ? day.ToDateTime(new(12, 0), DateTimeKind.Utc) : throw new CommandException($"'{Date}' is no day; write it like 2027-03-01"));
        if (Days is { } days) return LiveOn(days);
        var isSeen = Watch || Hidden;
        if (isSeen && (programs.Length > 1 || Restarts > 0)) throw new CommandException("a window shows one program, from one start of the game");
        var began = DateTime.Now;
        List<TestReport> reports = [];
        using var watch = WatchFrames();
        var own = Player == null && (programs.Length > 1 || Restarts > 0 || Won > 0) ? Player = FolderLock.TakeNew("kaln-bot") : null;
        try
        {
            MakePlayer();
            Random dice = new(Seed);
            foreach (var program in programs)
            {
                var start = System.Diagnostics.Stopwatch.GetTimestamp();
                _bot.Begin(program with { Sequences = [.. GetFirstSteps(), .. program.Sequences] }, Battles);
                if (isSeen) base.Run();
                else
                {
                    for (var left = Restarts; left > 0 && !_bot.IsDone; left--) PlayOn(dice.Next(ShortestVisit, LongestVisit));
                    if (!_bot.IsDone) PlayOn(int.MaxValue);
                }
                reports.Add(new(program.Name, System.Diagnostics.Stopwatch.GetElapsedTime(start), _bot.Fault, string.Join('\n', _bot.Lines)));
                if (_bot.Fault is { } fault) Console.Error.WriteLine(fault);
            }
        }
        finally
        {
            if (own != null) Directory.Delete(own, true);
        }
        if (Report is { } file) TestReports.Write(file, $"{Name}-{Seed}", began, reports);
        Console.WriteLine($"{TestReports.ToText($"{Name}-{Seed}", began, reports)}\n{_bot.Report()}\nthe process holds {Performance.GetProcessMb()} MB, {GC.GetTotalMemory(true) >> 20} of them objects");
        return reports.TrueForAll(it => it.Fault == null) ? 0 : 1;
    }

    /// <summary>Makes a player who has won as many battles as the option asks for, in the same way as "economy --before". On a server the battles are won later, by the game itself.</summary>
    private void MakePlayer()
    {
        if (Won == 0 || Server != null) return;
        if (Directory.Exists(Player) && Directory.EnumerateFileSystemEntries(Player).Any(static it => !Path.GetFileName(it).StartsWith('.'))) throw new CommandException($"{Player} holds a player already, who goes on without --won");
        var content = GameContent.Load(Folders.Content);
        var battles = OddsTable.Always(content).Battles.Count;
        if (Won >= battles) throw new CommandException($"there are {battles} battles, and one has to be left");
        EconomyCommand.LiveUntil(content, Won + 1, Player!, _visit.AddDays(-DaysInGuild));
    }

    private IEnumerable<AutoBotSequence> GetFirstSteps()
    {
        if (Template != null) yield return AutoBotProgram.LoadTemplate(Template);
        if (Server != null && Date != null) yield return AutoBotProgram.TimeTravel(_visit);
    }

    private void PlayOn(int frames)
    {
        using World world = new(new(Start.Width, Start.Height));
        Art.ArtFamilies.Define();
        ContentTexts.Start(Folders.Content);
        Open(world);
        while (!_bot.IsDone && Clock.Frame < frames)
        {
            world.Step(AutoBot.Frame);
            // Frames pass faster here than a server elsewhere can answer, so the bot waits in real time.
            if (Server != null && _bot.IsWaiting) Thread.Sleep(TimeSpan.FromSeconds(AutoBot.Frame));
        }
        _bot.Leave();
    }

    protected override void Open(World world)
    {
        TimeManager.Device = _clock;
        if (Won > 0 && !_hasBegun) _clock.Now = _visit.AddDays(-DaysInGuild);
        else PassTime();
        Seeds.Repeat(Seed + _bot.Frames);
        Rng.Seed(Seed + _bot.Frames);
        Title.OpenGame(Player, Server, Prepare, OwnRules);
        // Without a limit, the computer's thinking takes the same number of frames on each machine.
        Globals.Get().MaxAITimePerFrame = int.MaxValue;
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        _bot.Enter(world);
        world.FrameEnded += () =>
        {
            PassTime();
            _bot.EndFrame();
            if (_bot.IsDone && Days == null) world.Quit();
            else if (Capture != null && Clock.Frame >= Frames) _bot.Leave();
        };

        void Prepare(LocalPlayer player)
        {
            _player = player;
            if (_hasBegun) return;
            _hasBegun = true;
            if (Server != null) MadeUpPlayer.WinBattles(player, Math.Min(Won, player.BattleCount));
            // On a real server no made-up players would take part.
            if (Won > 0 && player.Services.localBackend != null && player.Progression.FeatureUnlocker.HasUnlockedGuilds() && !player.Progression.guildProgression.IsInGuild()) MadeUpPlayer.JoinGuild(player);
            PassTime();
            if (player.Services.localBackend != null)
            {
                // After a week away the quests of the new days are fetched first, as at a start of the game.
                player.Progression.questProgression.RefreshStaleStateIfNeeded();
                player.Services.Settle();
            }
            foreach (var name in Events?.Split(',') ?? [])
            {
                try { MadeUpPlayer.BeginLiveEvent(player, name, 0.1); }
                catch (ArgumentException e) { throw new CommandException(e.Message); }
            }
        }
    }

    private void Arrive(DateTime time) => (_visit, _framesBefore, _awayBefore, _clock.Now) = (time, _bot.Frames, _bot.Away, time);
    private void PassTime() => _clock.Now = _visit.AddSeconds((_bot.Frames - _framesBefore) * AutoBot.Frame) + (_bot.Away - _awayBefore);

    /// <summary>The device's clock as the game sees it: frames pass faster here than in reality.</summary>
    private sealed class GameClock : TimeProvider
    {
        public DateTime Now { get; set; }
        public override DateTimeOffset GetUtcNow() => Now;
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;
        public override long GetTimestamp() => Now.Ticks;
    }

    /// <summary>Ends the program when a frame never ends, since nothing else could tell of it.</summary>
    private Timer WatchFrames()
    {
        var last = -1;
        return new(_ =>
        {
            if (last == _bot.Frames)
            {
                Console.Error.WriteLine($"frame {last} has not ended for {_longestFrame.TotalMinutes:0} minutes; before that\n{string.Join('\n', _bot.Lines.TakeLast(10))}");
                Environment.Exit(1);
            }
            last = _bot.Frames;
        }, null, _longestFrame, _longestFrame);
    }
}
