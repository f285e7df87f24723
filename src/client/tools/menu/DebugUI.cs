using System.Collections;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Tries out crashes and other failures, and shows data that players do not see.</summary>
public sealed class DebugUI : DebugPanel
{
    private const int FreezeSeconds = 30, PaceOfBot = 4, MinutesOfBot = 10, FillingSize = 100_000, FilesInAFrame = 50, HseAtOnce = 10, MissingAtOnce = 20, StepOfLoop = 25, Nowhere = 1 << 20;
    private const string Filling = "fill_disk";

    /// <summary>The ways to crash the process.</summary>
    private static readonly (string Category, Action Do)[] _crashes =
    [
        ("AccessViolation", () => Marshal.WriteByte(Nowhere, 0)), ("FatalError", () => Environment.FailFast("A developer wants to see a crash")),
        ("Abort", () => Marshal.GetDelegateForFunctionPointer<Action>(
            NativeLibrary.GetExport(OperatingSystem.IsWindows() ? NativeLibrary.Load("ucrtbase") : NativeLibrary.GetMainProgramHandle(), "abort"))()),
    ];

    /// <summary>Data that has to be part of the crash report.</summary>
    private static readonly StackDict<int, string, NoType, NoType, NoType> _crashData = StackDict.New("TestValue1", 1, "TestValue2", "crash");

    private static AutoBot? _bot;
    private static Routine? _filling;
    private string _code = "", _looked = "Page";

    public override string Name => "Tests";
    public override int Order => 45;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugToggle("AutoPlay", static () => _bot != null, SwitchBot) { Note = "The computer goes through all menus, improves heroes and fights, again and again", IsDangerous = true },
        new DebugButton($"Cheat add {HseAtOnce} HSE Points", () => CheatAddHSEPoints(HseAtOnce)) { Note = "To all events that can be seen at home." },
        new DebugHeading("Memory"),
        new DebugButton("Low Memory Warning Log", () => Globals.Get()?.OnLowMemoryWarning()) { Note = "From now on only few closed menus stay." },
        new DebugButton("Unload Unused Assets", UnloadUnusedAssets),
        new DebugButton("Force unload all unloadable UI", () => Menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true)),
        new DebugButton("Log the used packages", () => QMLogger.LogDebug($"Used bundles:{string.Concat(KalnAssets.UsedAssetBundles.Select(name => name + ","))}")),
        new DebugButton("Log the groups of assets", () => QMLogger.LogDebug($"Groups in use: {string.Join(", ", KalnAssets.UsedGroups)}")) { Note = "A group that stays after its page has closed was forgotten." },
        new DebugHeading("Texts"),
        new DebugToggle("Show localization terms", () => Terms.ShowsKeys, isOn =>
        {
            Terms.ShowsKeys = isOn;
            Menus.FollowLanguage();
        }) { Note = "What still reads as words has no text in this language" },
        new DebugToggle("Show missing localizations", () => Terms.WarnsOfMissed, isOn =>
        {
            Terms.WarnsOfMissed = isOn;
            Menus.FollowLanguage();
        }) { Note = "They warn where they stand" },
        new DebugButton("List missing localizations", () => Menus.messagePopup.Get()!.Show(
            Terms.Missed.Count == 0 ? "None was missing so far." : string.Join("\n", Terms.Missed.Order(StringComparer.Ordinal).Take(MissingAtOnce)))),
        new DebugHeading("Keyboard and layout"),
        new DebugButton("Type on the screen", () => Keyboard.Open("")) { Note = "Enter ends it, escape gives it up." },
        new DebugButton("Create test editor keyboard", () => Keyboard.CreateTestEditorKeyboard()),
        new DebugInput("An object of a page, by its name or path", () => _looked, text => _looked = text), new DebugButton("Log its layout", LogLayout),
        new DebugButton("Log the graphics of all canvases", () => QMLogger.LogDebug(DescribeGraphics())) { Note = "How many there are, and how many of them take touches." },
        new DebugHeading("Sounds and files"),
        new DebugText(() => $"Sounds that play: {SceneObject.FindAll<WwiseSoundManager>().Sum(it => it.GetNumPlayingEvents())}"),
        new DebugButton("Play all sounds in turn", () => SoundPlayer.Instance?.ToggleDebugSequence()) { Note = "The next tap ends it." },
        new DebugButton("Log file structure", LogFileStructure),
        .. Storage,
        new DebugButton("Test sharing", () =>
        {
            Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, "__text", "__title");
            Menus.messagePopup.Get()!.Show($"Share success: {Devices.Clipboard == "__text"}");
        }),
        new DebugHeading("Access codes"),
        new DebugInput("A code for testers", () => _code, text => _code = text),
        new DebugButton("Copy its seal", () => Devices.Clipboard = DebugPasswordManager.Seal(_code)) { Note = "It goes into access-codes.json in place of the code." },
        new DebugHeading("What goes wrong"),
        new DebugButton("Crash the client", CrashTheClient) { IsDangerous = true, NeedsSecondTap = true },
        new DebugButton("Crash the client natively", () =>
        {
            KalnViewLogger.Log("Forced native crash by user", LogTopic.General, LogLevel.Error, _crashData);
            _crashes[0].Do();
        }) { IsDangerous = true, NeedsSecondTap = true },
        new DebugButton("Test log errors", LogErrors) { IsDangerous = true },
        new DebugButton("Freeze", Freeze) { IsDangerous = true, NeedsSecondTap = true, Note = $"For {FreezeSeconds} s." },
        new DebugButton("Enter a recursive endless loop", EnterRecursiveEndlessLoop) { IsDangerous = true, NeedsSecondTap = true, Note = "Only what watches for freezes can end it." },
        .. _crashes.Select(crash => new DebugButton($"Crash: {crash.Category}", crash.Do)
            { IsDangerous = true, Question = $"This will trigger a {crash.Category} which should close the app and send a crash report." }),
        new DebugButton("Crash: Managed Exception", () => throw new ManuallyTriggeredDebugException())
            { IsDangerous = true, Question = "This will trigger an exception which should close the app and send a crash report." },
    ];

    private void CheatAddHSEPoints(int points)
    {
        var events = Menus.Player.HomeScreenEventProgression;
        foreach (var id in events.GetVisibleLiveEvents()) events.CheatAddEventPoints(id, points);
        Menus.Refresh();
    }

    private void UnloadUnusedAssets()
    {
        var began = Stopwatch.GetTimestamp();
        KalnAssets.UnloadUnused();
        Menus.messagePopup.Get()!.Show($"Unloading unused assets took {Stopwatch.GetElapsedTime(began)}");
    }

    private static void LogFileStructure()
    {
        QMLogger.LogDebug("Debug_LogFileStructure");
        try
        {
            // The list is logged as an error, so that it is also written where only errors are.
            QMLogger.LogError(ScanFolder(new(PathHelper.GetPersistentDataPath()), 0));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogError("Exception in Debug_LogFileStructure:");
            QMLogger.LogError($"{e}");
        }
    }

    private QuillmarkTouchScreenKeyboard Keyboard
    {
        get
        {
            if (SceneObject.FindAll<QuillmarkTouchScreenKeyboard>() is [var known, ..]) return known;
            var made = QuillmarkTouchScreenKeyboard.Create();
            made.onClose += (wasCancelled, text) => Menus.messagePopup.Get()!.Show(wasCancelled ? "Nothing was typed" : text);
            return made;
        }
    }

    private void LogLayout()
    {
        if (SceneObject.Find(_looked) is not { Transform: RectTransform } found) Menus.messagePopup.Get()!.Show($"No page has '{_looked}'");
        else found.GetOrAddComponent<RectTransformLogger>().Log();
    }

    internal static string DescribeGraphics()
    {
        var canvases = SceneObject.FindAll<Graphic>(inactive: true).GroupBy(static it => it.GetInParents<Canvas>(inactive: true))
            .Select(static it => (Name: it.Key?.SceneObject.Name, All: it.Count(), Touched: it.Count(static graphic => graphic.RaycastTarget))).ToList();
        return string.Join("\n", canvases.Select(static it => $"{it.Name}: {it.All}/{it.Touched}").Prepend($"GraphicsRegistry {canvases.Sum(static it => it.All)}/{canvases.Sum(static it => it.Touched)}"));
    }

    private static void LogErrors()
    {
        foreach (var reason in (string[])["PurchasingUnavailable", "AppNotKnown", "NoProductsAvailable"])
            Globals.Get().logger.Log($"Initialize failed: {reason}", LogTopic.Store, LogLevel.Error, reason);
        Globals.Get().logger.Log("Initialize failed: ...", LogTopic.Store, LogLevel.Error, "Just a Test!");
    }

    /// <summary>Reports two errors that the game survives, and then throws an exception that nothing catches.</summary>
    private static void CrashTheClient()
    {
        KalnViewLogger.Log("Forced crash by user", LogTopic.General, LogLevel.Error, _crashData);
        Globals.Get().logger.Log($"{new NullReferenceException()}", LogTopic.General, LogLevel.Error, "NoCrash");
        throw new ManuallyTriggeredDebugException("This is a test exception triggered from the debug screen because the 'Crash the client' button was pressed!");
    }

    private static void Freeze()
    {
        QMLogger.LogDebug($"Debug_Freeze: sleeping main thread for {FreezeSeconds} seconds");
        Thread.Sleep(TimeSpan.FromSeconds(FreezeSeconds));
        QMLogger.LogDebug("Debug_Freeze: woke up from sleep");
    }

    /// <summary>Keeps the thread busy, unlike one that sleeps.</summary>
    private static void EnterRecursiveEndlessLoop()
    {
        for (var began = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(began).TotalMilliseconds < StepOfLoop;) { }
        EnterRecursiveEndlessLoop();
    }

    /// <summary>Fills the storage, or empties it again, as a full disk disturbs other programs too.</summary>
    private IEnumerable<DebugElement> Storage => Directory.Exists(FillingFolder)
        ? [new DebugButton("Empty the storage again", () =>
        {
            Globals.Get().Stop(_filling);
            Directory.Delete(FillingFolder, recursive: true);
        }) { Note = "What has filled it goes." }]
        : [new DebugButton("Fill the storage", () => _filling = Globals.Get().Run(FillStorage(SaveLoad.SaveString)))
        { IsDangerous = true, Question = "This fills the whole disk, until you empty it here again. Do you want that?" }];

    private static string FillingFolder => SaveLoad.fullFilenameResolver.GetFullFilename(Filling);

    /// <summary>Fills the storage until there is no more room. The game goes on meanwhile.</summary>
    internal static IEnumerator FillStorage(Action<string, string> save)
    {
        string content = new('0', FillingSize);
        for (var index = 0; index < int.MaxValue; index++)
        {
            try
            {
                save($"{Filling}/FILL_{index}", content);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                yield break;
            }
            if (index % FilesInAFrame == 0) yield return null;
        }
    }

    /// <summary>Switches the bot on or off. After a failure, the bot goes on with its next task.</summary>
    private void SwitchBot(bool isOn)
    {
        var world = World.Current;
        if (_bot is { } last)
        {
            QMLogger.LogDebug("[AutoBot] STOP Automatic Testing Sequence");
            last.Leave();
            _bot = null;
        }
        if (!isOn) return;
        Menus.debugSettingsMenu.Hide();
        AutoBot bot = _bot = new(Environment.TickCount);
        QMLogger.LogDebug("Start AutoBot Sequence :robot_face:");
        QMLogger.LogDebug("[AutoBot] Start Automatic Testing Sequence");
        bot.Begin(AutoBotProgram.StandardMenus, battles: 1);
        bot.Enter(world);
        var (began, told) = (Stopwatch.GetTimestamp(), Stopwatch.GetTimestamp());
        world.FrameEnded += Play;
        world.Quitting += () => _bot = null;

        // The bot speeds the game up again in each frame, as battles and scenes set their own speed. A stopped clock is left alone.
        void Play()
        {
            if (_bot == bot)
            {
                // The bot rests while this menu is open, as a developer wants to use it.
                if (AutoBotUtils.IsScreenOpened(Globals.Get().menuSystems.debugSettingsMenu)) bot.Rest();
                else bot.EndFrame();
                if (!Display.KeepAwake) Display.KeepAwake = true;
                if (Clock.Scale is > 0 and < PaceOfBot) TimeScaler.SetTimeScale(PaceOfBot);
                if (bot.Fault is { } fault)
                {
                    QMLogger.LogWarning($"[AutoBot] It can't go on: {fault}");
                    bot.Forgive();
                }
                if (!bot.IsDone) return;
                if (Stopwatch.GetElapsedTime(told).TotalMinutes >= MinutesOfBot)
                {
                    QMLogger.LogDebug($"Running for {Stopwatch.GetElapsedTime(began).FastHourMinuteSecondFormat()}");
                    told = Stopwatch.GetTimestamp();
                }
                bot.Begin(AutoBotProgram.StandardMenus, battles: 1);
                return;
            }
            world.FrameEnded -= Play;
            Display.KeepAwake = false;
            TimeScaler.SetTimeScale(1);
        }
    }

    /// <summary>Returns the list of a folder's files. Subfolders come first.</summary>
    internal static string ScanFolder(DirectoryInfo folder, int depth)
    {
        if (!folder.Exists) return "";
        return string.Join("\n",
            (string[])[new string('\t', depth) + folder.Name, .. folder.GetDirectories().Select(it => ScanFolder(it, depth + 1)), .. folder.GetFiles().Select(it => new string('\t', depth + 1) + it.Name)]);
    }
}

/// <summary>An exception that is only thrown by this menu.</summary>
public sealed class ManuallyTriggeredDebugException(string message = "A developer wants to see an exception") : Exception(message);
