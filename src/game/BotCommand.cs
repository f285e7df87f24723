using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>Plays the whole game as a person does, by taps. The same number repeats the same game, frame by frame, also before a window or for a picture.</summary>
public sealed class BotCommand : WindowCommand
{
    const float Frame = 1 / 30f;

    public override string Name => "bot";
    public override string Help => "plays the game through its screens by itself, without a display, and tells what went wrong";
    [Option("battles to play", "N", Max = 10_000)] public int Battles { get; set; } = 3;
    [Option("repeats the game that this number draws", "S", Min = 0)] public int Seed { get; set; } = 1;
    [Option("goes on with the player of this folder, and keeps it there", "FOLDER")] public string? Player { get; set; }
    [Option("plays on this server, such as game.example.org, in place of this machine", "ADDRESS")] public string? Server { get; set; }
    [Option("begins with a player who has won the first N battles already, and has been in a guild for a week", "N", Max = 60)] public int Won { get; set; }
    [Option("shows it in a window")] public bool Watch { get; set; }

    Bot bot = null!;

    public override int Run()
    {
        if (Watch || Hidden) base.Run();
        else
        {
            using World world = new(new(Size.Width, Size.Height));
            Art.ArtFamilies.Define();
            ContentTexts.Start(Folders.Content);
            Open(world);
            while (!bot.IsDone) world.Step(Frame);
        }
        Console.WriteLine(bot.Report());
        foreach (var fault in bot.Faults.Take(3)) Console.Error.WriteLine(fault);
        return bot.Faults.Count == 0 ? 0 : 1;
    }

    protected override void Open(World world)
    {
        // Each number also has a day of its own, so that all events have their turn.
        var start = new DateTime(2027, 1, 1, 12, 0, 0, DateTimeKind.Utc).AddDays(Seed % 365);
        TimeManager.SetTimeTravel(0, start);
        Seeds.Repeat(Seed);
        bot = new(world, Seed, Battles);
        world.Quitting += () => bot.Leave();
        Title.OpenGame(Player, Server, Won > 0 ? Advance : null);
        // Otherwise it would depend on the machine how many frames the computer thinks.
        Globals.Get().MaxAITimePerFrame = int.MaxValue;
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        world.FrameEnded += () =>
        {
            if (Clock.Frame % 30 == 0) TimeManager.SetTimeTravel(0, start.AddSeconds(Clock.Frame * Frame) + bot.Away);
            if (!bot.IsDone) bot.EndFrame();
            if (bot.IsDone) world.Quit();
        };

        void Advance(LocalPlayer player)
        {
            TimeManager.SetTimeTravel(0, start.AddDays(-7));
            MadeUpPlayer.WinBattles(player, Won);
            if (player.Progression.FeatureUnlocker.HasUnlockedGuilds() && !player.Progression.guildProgression.IsInGuild()) MadeUpPlayer.JoinGuild(player);
            TimeManager.SetTimeTravel(0, start);
        }
    }
}

/// <summary>
/// Looks for what can be tapped, and taps what is proposed or what it has tapped least. It also swipes through lists and goes back. Battles are led by the
/// computer.
/// </summary>
sealed class Bot
{
    /// <summary>In frames: between two taps, until nothing has happened for too long, and until a battle has lasted too long.</summary>
    const int Pause = 12, Patience = 1800, LongestBattle = 60_000;
    const int MostTapsBetweenBattles = 1000, TapsOfAVisit = 150, TapsToTell = 12, SwipeSteps = 5;
    static readonly TimeSpan pauseBetweenVisits = TimeSpan.FromHours(8);
    const float SwipeShare = 0.3f;
    const string Swipe = "swipe ", BackKey = "the back key", QuitButton = "UI/QuitGamePopup_QuitButton", Tabs = "UI/Tabs_Battle", StartButton = "StartBattle";

    /// <summary>Where quests send players. Nothing happens when the way is closed.</summary>
    static readonly Dictionary<string, Action<IViewCommandExecutor>> links = new()
    {
        ["a link to the arena"] = it => it.GoToPvpGameModeFromQuestQuickLinksPopup(), ["a link to the waves"] = it => it.GoToWavesGameModeFromQuestQuickLinksPopup(),
        ["a link to the beach"] = it => it.GoToTreasureBeachGameModeFromQuestQuickLinksPopup(), ["a link to the guild's boss"] = it => it.GoToGuildBossGameModeFromQuestQuickLinksPopup(),
        ["a link to the hero event"] = it => it.GoToLinearHeroEventFromQuestQuickLinksPopup(), ["a link to the legendary event"] = it => it.GoToLegendaryEventFromQuestQuickLinksPopup(),
        ["a link to live matches"] = it => it.GoToSyncPvpEventFromQuestQuickLinksPopup(),
        ["a link to the guild's war"] = it =>
        {
            if (Globals.Get().userProgression.guildProgression.IsInGuild()) it.ToGuildWars(true);
        },
    };
    static readonly Vector2[] places = [new(0.5f), new(0.25f, 0.5f), new(0.75f, 0.5f), new(0.5f, 0.2f), new(0.5f, 0.8f)];

    readonly Random dice;
    readonly int battles;
    readonly Dictionary<string, int> taps = [];
    readonly List<string> last = [];
    readonly Queue<Finger> gesture = [];
    readonly SortedSet<string> missing = new(StringComparer.Ordinal);
    /// <summary>Pages that it has not come to.</summary>
    SortedSet<ScreenType>? unseen;
    readonly long start = System.Diagnostics.Stopwatch.GetTimestamp();
    /// <summary>A battle that is tried again has the same view.</summary>
    KalnRunner? battle;
    int begun, ended, battleBegan, sinceBattle, next, since, frames;

    public Bot(World world, int seed, int battles)
    {
        (dice, this.battles) = (new(seed), battles);
        world.Logged += (kind, text, stack) =>
        {
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) Fail($"{text}\n{stack}");
            else if (kind == LogKind.Warning && text.EndsWith(" is not there yet", StringComparison.Ordinal)) missing.Add(text.Split(' ')[^5]);
        };
    }

    /// <summary>Whoever finds no way into a battle, mostly for lack of energy, comes back hours later.</summary>
    public TimeSpan Away { get; private set; }
    public List<string> Faults { get; } = [];
    public bool IsDone => Faults.Count > 0 || ended >= battles;

    public string Report() =>
        $"{ended} battles and {taps.Values.Sum()} taps on {taps.Count} things in {frames} frames, {System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalSeconds:0} s; the process holds {Environment.WorkingSet >> 20} MB, {GC.GetTotalMemory(true) >> 20} of them objects"
        + $"\nnever opened: {string.Join(", ", unseen ?? [])}"
        + (missing.Count == 0 ? "" : $"\nnobody has built: {string.Join(", ", missing)}");

    /// <summary>Nobody plays on in a game that has been left.</summary>
    public void Leave()
    {
        if (!IsDone) Fail("the game was left");
    }

    public void EndFrame()
    {
        (frames, since) = (Clock.Frame, since + 1);
        if (gesture.TryDequeue(out var finger)) Devices.Simulate(finger);
        if (Clock.Frame < next) return;
        next = Clock.Frame + Pause;
        var navigation = Globals.Get().menuSystems.navigation;
        (unseen ??= new(navigation.Pages)).Remove(navigation.GetCurrentScreen());
        if (IsFighting()) return;
        var found = Reachable();
        found.RemoveAll(it => it.Name.EndsWith(QuitButton, StringComparison.Ordinal));
        var isTappable = found.Count > 0;
        foreach (var list in SceneObject.FindAll<ScrollRect>())
            if (list.ActiveAndEnabled && list.SceneObject.GetInParents<Canvas>() != null) found.Add(($"{Swipe}{NameOf(list.Transform)}", list.RectTransform.OnScreen().Center, false));
        // At home it would ask whether to leave the game.
        if (navigation.GetCurrentScreen() != ScreenType.Home || KalnMainView.IsActive) found.Add((BackKey, default, false));
        if (found.Exists(it => it.Name.EndsWith(Tabs, StringComparison.Ordinal))) found.AddRange(links.Keys.Select(link => (link, default(Vector2), false)));
        // A hero in the hand wants a place on the board.
        if (SceneObject.FindAll<UnitDeploymentHud>().Any(it => !it.IsHidden() && it.HasUnitInHand)) found.AddRange(FreePlaces().Select(at => ("Place on the board", at, true)));
        if (!isTappable)
        {
            if (since > Patience) Fail("nothing can be tapped any more");
            return;
        }
        // Half the time it does what the screen proposes, or it would hardly ever get to a battle.
        var proposed = found.Where(it => it.IsProposed).ToList();
        var choice = (proposed.Count > 0 && dice.Next(2) == 0 ? proposed : found).OrderBy(it => taps.GetValueOrDefault(it.Name)).ThenBy(_ => dice.Next()).First();
        taps[choice.Name] = taps.GetValueOrDefault(choice.Name) + 1;
        last.Add($"  frame {Clock.Frame}: {choice.Name}");
        if (choice.Name == BackKey)
        {
            Devices.Simulate(Key.Escape, true);
            Devices.Simulate(Key.Escape, false);
        }
        else if (links.TryGetValue(choice.Name, out var follow)) follow(Globals.Get().menuSystems.viewCommandExecutor);
        else
        {
            Devices.Simulate(new Finger(0, choice.At, TouchPhase.Began));
            // Further down more often than back.
            Vector2 by = new(0, Display.Size.Y * (dice.Next(3) == 0 ? -SwipeShare : SwipeShare));
            if (choice.Name.StartsWith(Swipe, StringComparison.Ordinal))
                for (var step = 1; step <= SwipeSteps; step++) gesture.Enqueue(new(0, choice.At + by * step / SwipeSteps, step < SwipeSteps ? TouchPhase.Moved : TouchPhase.Ended));
            else Devices.Simulate(new Finger(0, choice.At, TouchPhase.Ended));
        }
        since = 0;
        if (++sinceBattle % TapsOfAVisit == 0) Away += pauseBetweenVisits;
        if (sinceBattle > MostTapsBetweenBattles) Fail($"no way was found into a battle in {MostTapsBetweenBattles} taps");
    }

    /// <summary>Hands the battle that has begun to the computer.</summary>
    bool IsFighting()
    {
        var view = SceneObject.FindAll<KalnMainView>().FirstOrDefault();
        if (view?.Runner is { } runner && runner != battle && runner.Match.GetState().IsMatchRunning())
        {
            view.GameViews.SetAutoPlayEnabled(true);
            (battle, ended, begun, battleBegan, sinceBattle) = (runner, begun, begun + 1, Clock.Frame, 0);
            Console.WriteLine($"frame {Clock.Frame}: battle {begun} begins");
        }
        if (view?.Runner is { } fought && fought == battle && !view.IsBattleOver())
        {
            since = 0;
            if (Clock.Frame - battleBegan > LongestBattle) Fail($"battle {begun} does not end");
            return true;
        }
        // Its result is looked at before the next one counts.
        if (view == null) ended = begun;
        return false;
    }

    void Fail(string fault) => Faults.Add($"frame {Clock.Frame}: {fault}\nthe last taps were\n{string.Join('\n', last.TakeLast(TapsToTell))}");

    /// <summary>Where a finger would hit something that works.</summary>
    static List<(string Name, Vector2 At, bool IsProposed)> Reachable()
    {
        List<(string, Vector2, bool)> found = [];
        foreach (var control in SceneObject.FindAll<Selectable>())
        {
            if (!control.Interactable || !control.ActiveAndEnabled || control.SceneObject.GetInParents<Canvas>() == null) continue;
            var place = control.RectTransform.OnScreen();
            foreach (var share in places)
            {
                Vector2 at = new(place.X + place.Width * share.X, place.Y + place.Height * share.Y);
                if (at.X < 0 || at.Y < 0 || at.X >= Display.Size.X || at.Y >= Display.Size.Y || !Hits(control, at)) continue;
                found.Add((NameOf(control.Transform), at, control.Get<Feel>()?.Breath > 0 || control.SceneObject.Name.StartsWith(StartButton, StringComparison.Ordinal)));
                break;
            }
        }
        return found;
    }

    static IEnumerable<Vector2> FreePlaces()
    {
        var camera = SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera");
        return SceneObject.FindAll<KalnMainView>()[0].GameViews.GetAllTiles().Where(tile => tile.ShowsSpawnPoint).Select(tile => camera.WorldToScreen(tile.Position)).Select(at => new Vector2(at.X, at.Y))
            .Where(at => EventRouter.RaycastAll(at).Count == 0);
    }

    static bool Hits(Selectable control, Vector2 at)
    {
        if (EventRouter.RaycastAll(at) is not [var top, ..]) return false;
        for (var it = top.Transform; it != null; it = it.Parent)
            if (it.SceneObject.Get<Selectable>() is { } first) return first == control;
        return false;
    }

    /// <summary>Rows of a list have the same one.</summary>
    static string NameOf(Transform it) => it.Parent is { } parent ? $"{NameOf(parent)}/{it.SceneObject.Name}" : it.SceneObject.Name;
}
