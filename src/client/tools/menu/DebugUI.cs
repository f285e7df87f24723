using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Tries out what should never happen, and looks at what players do not see.</summary>
public sealed class DebugUI : DebugPanel
{
    private const int FreezeSeconds = 30, BattlesOfBot = 3, FillingSize = 100_000, FilesInAFrame = 50;
    private const string Filling = "fill_disk";

    private static AutoBot? _bot;
    private static Routine? _filling;
    private string _code = "";

    public override string Name => "Tests";
    public override int Order => 45;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugToggle("Let the computer play", () => _bot is { IsDone: false }, SwitchBot) { Note = "It taps whatever it finds, and fights three battles", IsDangerous = true },
        new DebugHeading("Memory"),
        new DebugButton("Memory is short", Menus.HandleOnReceivedMemoryWarning) { Note = "From now on only few closed menus stay." },
        new DebugButton("Unload closed menus", () => Menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true)),
        new DebugButton("Unload unused assets", KalnAssets.UnloadUnused),
        new DebugButton("Log the used packages", () => QMLogger.LogDebug($"Used bundles:{string.Concat(KalnAssets.UsedPackages.Select(name => name + ","))}")),
        new DebugHeading("Sounds and files"),
        new DebugText(() => $"Sounds that play: {SceneObject.FindAll<WwiseSoundManager>().Sum(it => it.GetNumPlayingEvents())}"),
        new DebugButton("Play all sounds in turn", () => SoundPlayer.Instance?.ToggleDebugSequence()) { Note = "The next tap ends it." },
        new DebugButton("Log the player's folder", () => QMLogger.LogDebug(ScanFolder(new(PathHelper.GetPersistentDataPath()), 0))),
        .. Storage,
        new DebugHeading("Access codes"),
        new DebugInput("A code for testers", () => _code, text => _code = text),
        new DebugButton("Copy its seal", () => Devices.Clipboard = DebugPasswordManager.Seal(_code)) { Note = "It goes into access-codes.json in place of the code." },
        new DebugHeading("What goes wrong"),
        new DebugButton("Log an error", () => KalnViewLogger.Log("A developer wants to see an error", LogTopic.General, LogLevel.Error)) { IsDangerous = true },
        new DebugButton("Throw an exception", () => throw new ManuallyTriggeredDebugException()) { IsDangerous = true },
        new DebugButton($"Freeze for {FreezeSeconds} s", () => Thread.Sleep(TimeSpan.FromSeconds(FreezeSeconds))) { IsDangerous = true },
        new DebugButton("Crash", () => Environment.FailFast("A developer wants to see a crash")) { IsDangerous = true, Question = "This will close the game at once. Do you want that?" },
    ];

    /// <summary>A full disk would trouble more than the game, so all of it can be had back.</summary>
    private IEnumerable<DebugElement> Storage => Directory.Exists(FillingFolder)
        ? [new DebugButton("Empty the storage again", () =>
        {
            Globals.Get()!.Stop(_filling);
            Directory.Delete(FillingFolder, recursive: true);
        }) { Note = "What has filled it goes." }]
        : [new DebugButton("Fill the storage", () => _filling = Globals.Get()!.Run(FillStorage(SaveLoad.SaveString)))
        { IsDangerous = true, Question = "This fills the whole disk, until you empty it here again. Do you want that?" }];

    private static string FillingFolder => SaveLoad.fullFilenameResolver.GetFullFilename(Filling);

    /// <summary>Until there is no more room. The game goes on meanwhile.</summary>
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

    /// <summary>Ends when it is done, or when something went wrong.</summary>
    private void SwitchBot(bool isOn)
    {
        var world = World.Current;
        if (_bot is { } last)
        {
            last.Leave();
            world.FrameEnded -= last.EndFrame;
            _bot = null;
        }
        if (!isOn) return;
        Menus.debugSettingsMenu.Hide();
        AutoBot bot = _bot = new(Environment.TickCount);
        bot.Begin(AutoBotProgram.Free, BattlesOfBot);
        bot.Enter(world);
        world.FrameEnded += bot.EndFrame;
    }

    /// <summary>Folders come before files.</summary>
    internal static string ScanFolder(DirectoryInfo folder, int depth)
    {
        if (!folder.Exists) return "";
        return string.Join("\n",
            (string[])[new string('\t', depth) + folder.Name, .. folder.GetDirectories().Select(it => ScanFolder(it, depth + 1)), .. folder.GetFiles().Select(it => new string('\t', depth + 1) + it.Name)]);
    }
}

/// <summary>Nobody but a developer raises it.</summary>
public sealed class ManuallyTriggeredDebugException() : Exception("A developer wants to see an exception");
