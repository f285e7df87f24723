/*
 * Runs battles between computers on background threads while the popup's own frame loop does the
 * work that must stay on one thread. Restart starts the threads, and each of them takes
 * configurations from one queue, plays them with AutomaticBattleRunner and puts the results into a
 * second queue. OnFrame keeps the first queue filled, empties the second and flushes the logger.
 * Exceptions and failed validations both end in HandleFault, which saves, counts and reports them.
 * Init has to come before Show, and Show before a run, as building a configuration needs what both
 * of them store.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Plays many battles between computers without showing them, and keeps those with mistakes.</summary>
public sealed class HeadlessBattleRunnerPopup : KalnBasePopup
{
    /// <summary>
    /// A battle that reaches 200 turns comes back without recorded steps, exception or validation,
    /// so it raises the battle count but not the error count. Pause is in milliseconds.
    /// </summary>
    private const int Order = 800, MaxAmountOfAutomaticTurns = 200, Pause = 100;
    private const float Width = 960;

    internal Button StartButton = null!, StopButton = null!;
    public TextLabel InfoText = null!;
    internal TextLabel ThreadText = null!;
    internal InputField ThreadInput = null!;
    internal Toggle StopOnException = null!, SaveAllToFiles = null!, FindReplayBugs = null!, Validate = null!;
    public Slider ThreadSlider = null!;

    /// <summary>
    /// Filled by OnFrame and emptied by the battle threads; _resultsToProcess goes the opposite
    /// way. These two queues carry the work between the threads, so they have to be concurrent.
    /// </summary>
    private readonly ConcurrentQueue<BattleConfiguration> _configs = new();
    private readonly ConcurrentQueue<AutomaticBattleResult> _resultsToProcess = new();
    private readonly Stopwatch _stopwatch = new();
    /// <summary>
    /// The threads of the current run. Its count sets how many configurations OnFrame keeps
    /// waiting, so clearing it also ends the building of new ones.
    /// </summary>
    private readonly List<Thread> _threads = [];
    private AsyncLogger _logger = null!;
    private IUnitProgression _unitProgression = null!;
    private IGameConfigData _gameConfig = null!;
    private IEndlessBattleConfig _configuration = null!;
    /// <summary>
    /// _battleCount is raised by the battle threads, _battleWithErrorCount only while OnFrame
    /// handles results.
    /// </summary>
    private int _battleCount, _battleWithErrorCount;

    /// <summary>Cancels the current run. Each run has its own source, so that threads of an earlier one do not continue with it.</summary>
    private CancellationTokenSource? _running;

    public void Init(IKalnLogger? logger, IUnitProgression? unitProgression, IGameConfigData? gameConfig) =>
        (_logger, _unitProgression, _gameConfig) = (new(logger!), unitProgression!, gameConfig!);

    public void Show(IEndlessBattleConfig configuration)
    {
        _configuration = configuration;
        (ThreadSlider.Max, ThreadSlider.Min, ThreadSlider.Value) = (Environment.ProcessorCount, 1, 1);
        TellThreads();
        AnimateShow();
        UpdateUI();
    }

    public override void HandleOnCloseTapped()
    {
        Stop();
        base.HandleOnCloseTapped();
    }

    public void OnStartPressed() => Restart();
    public void OnStopPressed() => Stop();

    protected override void OnFrame()
    {
        // The queue is topped up to one waiting configuration for each thread. With 8 threads and
        // 5 waiting, 3 are built; after Stop the target is 0, but results that still arrive are
        // handled.
        UpdateUI();
        while (_configs.Count < _threads.Count) _configs.Enqueue(BuildConfig());
        while (_resultsToProcess.TryDequeue(out var result)) HandleResult(result);
        _logger.Flush();
    }

    protected override void OnDestroyed() => Stop();

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        var panel = Panel("panel", this, Align.MiddleCenter, 0, 0, Width, 980);
        (Content, panel.RaycastTarget) = (panel.RectTransform, true);
        Text("Battles without a window", "title", panel, Align.UpperLeft, 36, -28, 760, 76);
        var close = At(Shape.New<Button>("Close", "button", panel), Align.UpperRight, -24, -24, 84, 84);
        Sign("close", "text", close, Align.MiddleCenter, 0, 0, 48);
        close.Clicked.Add(HandleOnCloseTapped);
        InfoText = Text("", "body", panel, Align.UpperLeft, 40, -130, Width - 80, 250, Align.UpperLeft);
        StopOnException = Option("Stop at the first fault", 0);
        SaveAllToFiles = Option("Keep all recordings", 1);
        FindReplayBugs = Option("Repeat after every step (very slow)", 2);
        Validate = Option("Repeat every battle at its end", 3);
        // Validation starts switched on, so a battle that ends without an exception can still
        // count as faulty if its repetition differs.
        Validate.SetSilently(true);
        ThreadText = Text("Threads", "body", panel, Align.LowerLeft, 40, 176, 160, 60);
        ThreadSlider = At(Shape.New<Slider>("Threads", "", panel), Align.LowerLeft, 210, 176, Width - 400, 60);
        ThreadSlider.Whole = true;
        ThreadSlider.Changed.Add(_ => TellThreads());
        ThreadInput = SandboxLayout.Input("Threads, typed", panel, Align.LowerRight, -40, 172, 130);
        ThreadInput.Ended.Add(typed =>
        {
            // On a machine with 16 processors, 64 becomes 16 and 0 becomes 1. Text that is not a
            // whole number leaves the slider alone, and TellThreads then writes the old number
            // back.
            if (int.TryParse(typed, out var threads)) ThreadSlider.Value = Math.Clamp(threads, 1, Environment.ProcessorCount);
            TellThreads();
        });
        StartButton = Choice("START", "button.primary", OnStartPressed);
        StopButton = Choice("STOP", "button.danger", OnStopPressed);
        SceneObject.SetActive(false);

        Toggle Option(string text, int row) => SandboxLayout.Toggle(text, panel, Align.UpperLeft, 40, -390 - row * (SandboxLayout.Line + 12), Width - 80);

        Button Choice(string text, string style, Action onTap)
        {
            // Both buttons get the same place, which works because UpdateUI shows just one of them
            // at a time.
            var button = At(Shape.New<Button>(text, style, panel).Text(text), Align.LowerCenter, 0, 32, 380, 112);
            button.Clicked.Add(onTap);
            return button;
        }
    }

    private void TellThreads() => ThreadInput.SetSilently($"{(int)ThreadSlider.Value}");

    private void UpdateUI()
    {
        // _running alone decides whether a run is on. The thread controls are hidden meanwhile, as
        // only Restart reads the slider.
        var isRunning = _running != null;
        StartButton.SceneObject.SetActive(!isRunning);
        ThreadSlider.SceneObject.SetActive(!isRunning);
        ThreadText.SceneObject.SetActive(!isRunning);
        ThreadInput.SceneObject.SetActive(!isRunning);
        StopButton.SceneObject.SetActive(isRunning);
        // Whole seconds are used, so the rate stays 0 during the first second instead of dividing
        // by zero. 50 battles after 12,900 ms give 50 / 12, shown as 4.2.
        var seconds = _stopwatch.ElapsedMilliseconds / 1000;
        InfoText.Text = $"{(isRunning ? $"Running {_threads.Count} threads" : "Stopped")}\ntime: {seconds}s\nbattles/s since start: {(seconds == 0 ? 0 : _battleCount / (float)seconds):0.0}"
            + $"\nbattle count: {_battleCount}\nbattle with error count: {_battleWithErrorCount}";
    }

    private void Restart()
    {
        Stop();
        (_battleCount, _battleWithErrorCount, _running) = (0, 0, new());
        _stopwatch.Restart();
        // The threads capture this local token and not the field, which Stop sets to null and the
        // next Restart replaces.
        var stop = _running.Token;
        for (var i = 0; i < (int)ThreadSlider.Value; i++)
        {
            // Background threads do not keep the process alive when the program exits in the
            // middle of a battle.
            Thread thread = new(() => RunBattles(stop), ReplayContainer.StackSize) { IsBackground = true, Name = $"Battles {i + 1}" };
            _threads.Add(thread);
            thread.Start();
        }
        UpdateUI();
    }

    /// <summary>Stops the run. Battles that have begun are played to their end, and count.</summary>
    private void Stop()
    {
        // Cancelling also wakes threads that wait in RunBattles. They are not joined, so the frame
        // is not held up by battles still being played. Without a run this does nothing, so Stop
        // may be called repeatedly.
        _running?.Cancel();
        _running = null;
        _stopwatch.Stop();
        _threads.Clear();
        UpdateUI();
    }

    private void RunBattles(CancellationToken stop)
    {
        while (!stop.IsCancellationRequested)
        {
            if (_configs.TryDequeue(out var config))
            {
                // Several threads count at once, so a plain increment could lose some. The battle
                // counts when it begins, ahead of its result.
                Interlocked.Increment(ref _battleCount);
                // The toggles are read for each battle, so a change during a run applies from the
                // next battle on.
                _resultsToProcess.Enqueue(new AutomaticBattleRunner(_logger, config, MaxAmountOfAutomaticTurns, FindReplayBugs.On, Validate.On, null).Run());
            }
            // Waits between battles and while the queue is empty, but returns at once when the run
            // is cancelled.
            stop.WaitHandle.WaitOne(Pause);
        }
    }

    /// <summary>Builds the configuration on this thread, as the player's units may only be used here.</summary>
    private BattleConfiguration BuildConfig()
    {
        var universe = Globals.Get().currentKalnUniverse;
        BattleConfigBuilder builder = new(_unitProgression, new(_gameConfig.gameConfigDto!, universe!), _logger, universe.GetBoard);
        return builder.GetHotseatConfig(_configuration.GenerateSandboxBattleConfig());
    }

    /// <summary>
    /// Outlives a restart, so a fault seen in an earlier run of this popup is not reported again.
    /// </summary>
    private readonly HashSet<string> _reported = [];

    private void HandleResult(AutomaticBattleResult result)
    {
        if (result.Exception == null) _logger.Log($"Finished running automatic battle in {result.RunTimeInMs}ms.", LogLevel.Info);
        if (SaveAllToFiles.On) ReplayFiles.SaveAutoBattleReplay(result.Replay, $"{result.Exception}\n\n{(result.State is { } state ? MatchStateJson.Write(state) : "")}");
        if (result.Exception is { } exception) HandleFault(result, exception, $"{exception}");
        // The runner never returns an exception together with a validation result, so a battle
        // causes one fault at most. This exception is never thrown and has no stack trace, so
        // failed validations with the same reason count as the same fault.
        if (result.ValidationResult is { IsValid: false } invalid) HandleFault(result, new InvalidOperationException(Describe(invalid)), ReplayFiles.Write(invalid));
    }

    /// <param name="extraInfo">Further information that is saved with the recording.</param>
    private void HandleFault(AutomaticBattleResult result, Exception fault, string extraInfo)
    {
        _battleWithErrorCount++;
        ReplayFiles.SaveAutoBattleReplay(result.Replay, extraInfo);
        // A repeated mistake is only reported once. The stack trace is compared as well, as different mistakes can have the same message.
        var isNew = _reported.Add($"{fault.Message.Split('\n')[0]}{fault.StackTrace?.Split('\n')[0]}");
        // Only a new fault pays for serializing; for a repeated one the log entry has an empty
        // replay.
        var replay = isNew && result.Replay != null ? ReplaySerializer.SerializeReplay(result.Replay, optimize: false) : null;
        if (result.Exception != null) _logger.Log($"Failed running automatic battle after {result.RunTimeInMs}ms.\n\nException: {fault}\n\nReplay: {replay}", LogLevel.Error);
        if (isNew) ReportingTool.ReportBattleBugWithReplay(replay, "HeadlessRunner", result.Replay?.MetaData?.Mode ?? GameMode.Sandbox, fault, extraData: $"{fault}");
        if (StopOnException.On) Stop();
    }

    /// <summary>Describes a failed validation by the beginning of the differences, as the whole would be megabytes.</summary>
    internal static string Describe(ValidationResult result)
    {
        // Whole lines are compared here, while the validator accepts a recording that is just the
        // beginning of the repetition. "a\nb" against "a\nbc" passes there, yet leaves "b" and
        // "bc" as rests here.
        var (_, recorded, repeated) = new TextComparer(result.ReplayOutputStream, result.ValidationOutputStream).FindLineDifferences();
        var text = $"The battle went another way when it was repeated: {result.Reason}\nRecorded:\n{Start(recorded)}\nRepeated:\n{Start(repeated)}";
        if (result.InvalidMessages is { Count: > 0 } refused) text += $"\nRefused:\n{Start(string.Join('\n', refused))}";
        var (draws, drawnAgain) = (result.ReplayRngEvents ?? [], result.ValidationRngEvents ?? []);
        // Counts the equal draws at the start, which is also the index of the first difference. If
        // 3 of 5 recorded draws match, draws[3] is shown, against "nothing" if the repetition made
        // only 3. If all recorded draws match, or there are none, this part is left out.
        var first = draws.Zip(drawnAgain).TakeWhile(pair => pair.First == pair.Second).Count();
        return first == draws.Count ? text : $"{text}\nDrawn:\n{Tell(draws[first])}\nDrawn again:\n{(first < drawnAgain.Count ? Tell(drawnAgain[first]) : "nothing")}";

        static string Start(string text) => text[..Math.Min(text.Length, 1000)];
        static string Tell(RngEvent draw) => Start($"{draw.Event} = {draw.Output}\n{draw.StackTrace}");
    }
}
