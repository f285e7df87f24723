using System.Diagnostics;
using Engine;
using KalnCore;

namespace KalnClient;

public enum TestRunState { NotStarted = 0, Running = 1, Succeeded = 2, Failed = 3 }

/// <summary>A check of the server, with its result in the last run.</summary>
public sealed class ServerCheck(AutoBotProgram program)
{
    public AutoBotProgram Program => program;
    public string Name => program.Name;

    /// <summary>Whether the check has to be chosen, as it takes long.</summary>
    public bool IsDefaultSkip => program.IsOnlyByName;
    public bool IsSkipped { get; internal set; } = program.IsOnlyByName;
    public TestRunState State { get; internal set; }
}

/// <summary>Runs the chosen checks one after the other in the open game. The choice is saved on this machine.</summary>
public sealed class ServerCheckRun
{
    private const string Preferences = "PlatformIntegrationTestPreferences.json";

    private readonly AutoBot _bot = new(seed: 1);
    private Action? _restore;
    private ServerCheck? _current;
    private long _startTime;
    private TimeSpan _lastRunTime;

    public IReadOnlyList<ServerCheck> Checks { get; } = [.. ServerChecks.All.Concat(ServerChecks.Longer).Select(static it => new ServerCheck(it))];
    public TestRunState State { get; private set; }
    public TimeSpan Duration => State == TestRunState.Running ? Stopwatch.GetElapsedTime(_startTime) : _lastRunTime;

    public ServerCheckRun()
    {
        if (SaveLoad.Exists(Preferences) && SaveLoad.LoadJson<SaveData>(Preferences)?.skippedTests is { } skipped)
            foreach (var check in Checks) check.IsSkipped = skipped.GetValueOrDefault(check.Name, check.IsSkipped);
    }

    /// <summary>Chooses a check or leaves it out, also while it is running.</summary>
    public void SetSkip(ServerCheck check, bool isSkipped)
    {
        check.IsSkipped = isSkipped;
        SaveLoad.SaveJsonIgnoreDefaults(Preferences, new SaveData { skippedTests = Checks.ToDictionary(static it => it.Name, static it => it.IsSkipped) });
    }

    public void RunAllTests()
    {
        if (State == TestRunState.Running)
        {
            QMLogger.LogError("Can't start test run, tests are already running.");
            return;
        }
        Globals.Get().gameServices.SyncErrors = 0;
        (State, _startTime, _current) = (TestRunState.Running, Stopwatch.GetTimestamp(), null);
        foreach (var check in Checks) check.State = TestRunState.NotStarted;
        // The checks run without cheats, like a player's game. The developer's settings are restored at the end.
        var (settings, uploads, sizes) = (Globals.Get().settings, Globals.Get().gameServices.logAutoUploadManager, BatchSizeAtRetry.normalBatchSize);
        var (cheats, isUploading) = (settings.IsCheatModeEnabled(), uploads?.shouldUploadLogs);
        _restore = () =>
        {
            settings.SetCheatMode(cheats);
            if (uploads != null) uploads.shouldUploadLogs = isUploading!.Value;
            BatchSizeAtRetry.normalBatchSize = sizes;
        };
        var world = World.Current;
        _bot.Enter(world);
        world.FrameEnded += Update;
        world.Quitting += () =>
        {
            if (State == TestRunState.Running) Complete(TestRunState.Failed);
        };

        void Update()
        {
            if (State == TestRunState.Running) Step();
            else world.FrameEnded -= Update;
        }
    }

    private void Step()
    {
        if (_current != null)
        {
            // The bot rests while this menu is open, as a developer wants to use it.
            if (AutoBotUtils.IsScreenOpened(Globals.Get().menuSystems.debugSettingsMenu)) _bot.Rest();
            else _bot.EndFrame();
            if (!_bot.IsDone && !_current.IsSkipped) return;
            _current.State = !_bot.IsDone ? TestRunState.NotStarted : _bot.Fault == null ? TestRunState.Succeeded : TestRunState.Failed;
        }
        _current = Checks.FirstOrDefault(static it => !it.IsSkipped && it.State == TestRunState.NotStarted);
        if (_current == null)
        {
            Complete(Checks.Any(static it => !it.IsSkipped && it.State == TestRunState.Failed) ? TestRunState.Failed : TestRunState.Succeeded);
            return;
        }
        _current.State = TestRunState.Running;
        // Popups over the page are closed, as these steps do not tap anything there.
        _bot.Begin(_current.Program with { Sequences = [.. _current.Program.Sequences.Select(static it => it with { IsLed = true })] }, battles: 1);
    }

    private void Complete(TestRunState state)
    {
        (_lastRunTime, State, _current) = (Duration, state, null);
        _bot.Leave();
        _restore?.Invoke();
        QMLogger.LogDebug($"TESTS - {(state == TestRunState.Succeeded ? "ALL TESTS COMPLETED SUCCESSFULLY" : "TESTS FAILED")} IN {(int)_lastRunTime.TotalSeconds}s");
    }

    private sealed class SaveData
    {
        public Dictionary<string, bool>? skippedTests;
    }
}
