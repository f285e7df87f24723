/*
 * Turns pasted, loaded or fetched text into a recorded battle, describes it, and hands it to one
 * of three ways of playing it or to a validator that repeats it unseen. The text passes through
 * SetInput into _input, and most actions read it again with TryGetReplayFromInput, which also
 * strips what surrounds the recording. Validation runs on background threads, which never touch
 * the labels: they leave a status under _lock, and OnFrame shows it. Both Init methods have to be
 * called before the buttons are used, as they supply the callbacks, the progression and the list's
 * handlers.
 */
using System.Text;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets a developer examine a recorded battle, repeat it without showing it, and play it.</summary>
public sealed class ReplayContainer : Behaviour
{
    /// <summary>
    /// The caption of the button in OnCreated names this number too, so change both together.
    /// </summary>
    private const int DeterminismRunCount = 1000;

    /// <summary>The size of the stack, as battles need deeper calls than the usual one allows.</summary>
    internal const int StackSize = 16 << 20;

    /// <summary>The characters that are shown of a recording and of the information about it. A recording can have a million of them, which no label can hold.</summary>
    private const int ShownInput = 26, ShownInfo = 20_000;

    /// <summary>The greatest length of an id, as ids are typed by hand.</summary>
    private const int LongestId = 64;

    private const string NoInput = "Paste a replay data string in the textfield.";

    internal InputField replayInput = null!;
    internal TextLabel replayInfo = null!;
    internal SceneObject morePlayVariantContainer = null!, moreUtilitiesContainer = null!, ReplayDetail = null!;
    internal ReplayListContainer ReplayList = null!;
    private Action<Replay> _startReplayBattle = null!, _startTrailerReplay = null!;
    private Func<Replay, bool> _startUserReplayBattle = null!;
    private IReplayProgression _replayProgression = null!;
    /// <summary>
    /// The complete text. The input field may show only a shortened form of it, so read this and
    /// not the field.
    /// </summary>
    private string _input = "";

    /// <summary>The whole text that is shown, as the panel only has room for its beginning; null for another text.</summary>
    private string? _json;

    /// <summary>
    /// Guards _status, _replayToValidate and both thread fields, which the buttons, OnFrame and the
    /// workers share.
    /// </summary>
    private readonly object _lock = new();
    /// <summary>
    /// Not null while the worker runs. Each worker clears its own field under the lock when it
    /// ends, which allows the next start.
    /// </summary>
    private Thread? _validationThread, _determinismValidationThread;
    private Replay _replayToValidate = null!;
    /// <summary>
    /// Volatile, as the determinism loop reads it without the lock while another thread sets it.
    /// </summary>
    private volatile bool _isGone;
    /// <summary>
    /// Null when there is nothing new to show.
    /// </summary>
    private string _status = null!;

    /// <summary>The information about the recording that is shown.</summary>
    public string Info => replayInfo.Text;

    public void Init(Action<Replay> startReplayBattle, Func<Replay, bool> startUserReplayBattle, Action<Replay> startTrailerReplay) =>
        (_startReplayBattle, _startUserReplayBattle, _startTrailerReplay) = (startReplayBattle, startUserReplayBattle, startTrailerReplay);

    public void Init(IReplayProgression replayProgression)
    {
        _replayProgression = replayProgression;
        ReplayList.Init(SetReplay, Report);
    }

    public void Show()
    {
        SceneObject.SetActive(true);
        morePlayVariantContainer.SetActive(false);
        moreUtilitiesContainer.SetActive(false);
        OnAnalyzeReplay();
        OnShowReplayDetail();
    }

    public void Hide() => SceneObject.SetActive(false);

    public void SetReplay(string text)
    {
        SetInput(text);
        OnAnalyzeReplay();
        // The analysis may have cut _input down to the bare recording, so the list is given that
        // and not the text that came in.
        ReplayList.UpdateSelected(_input);
    }

    /// <summary>Shows a status. Can be called on any thread.</summary>
    public void RequestStatusUpdate(string status)
    {
        lock (_lock) _status = status;
    }

    // The actions of the buttons

    public void OnPasteFromClipboard() => SetReplay(Devices.Clipboard);

    public void OnAnalyzeReplay()
    {
        if (TryGetReplayFromInput() is { } replay) SetInfo(Describe(replay));
    }

    public void OnLoadLastReplay()
    {
        // Emptied first, so that a failed search does not leave an earlier recording in the field
        // beside its message.
        SetInput("");
        // Only the last entry counts. If it is empty, the message appears, even if earlier entries
        // have content.
        if (ReplayFiles.LoadLastReplays() is [.., { Content: not "" } last]) SetReplay(last.Content);
        else ShowInfo("Cannot find a local replay.");
    }

    public void OnLoadDeterminismReplay()
    {
        SetInput("");
        if (ReplayFiles.LoadDeterminismReplay() is { } file) SetReplay(file.Content);
        else ShowInfo("Cannot find a determinism replay.");
    }

    public void OnShowReplayList()
    {
        ReplayDetail.SetActive(false);
        ReplayList.Show(_input);
    }

    public void OnShowReplayDetail()
    {
        ReplayList.Hide();
        ReplayDetail.SetActive(true);
    }

    public void OnMorePlayVariants() => Flip(morePlayVariantContainer, moreUtilitiesContainer);
    public void OnMoreUtilities() => Flip(moreUtilitiesContainer, morePlayVariantContainer);
    /// <summary>
    /// The complete JSON is copied while it is on view, even if the label shows only its beginning.
    /// Otherwise, or with the list open, it is the recording.
    /// </summary>
    public void OnCopyResultToClipboard() => Devices.Clipboard = (ReplayDetail.ActiveSelf ? _json : null) ?? _input;

    /// <summary>Opens a report with the information that is shown here, such as the result of a test.</summary>
    public void OnReport()
    {
        // This also reduces _input to the recording, so the report below gets no surrounding text.
        // If nothing can be read, the reason is already on view.
        if (TryGetReplayFromInput() == null) return;
        moreUtilitiesContainer.SetActive(false);
        Report(_input);
    }

    private static void Report(string recording)
    {
        if (Globals.Get()?.menuSystems.reportsPopup.Get() is not { } form) return;
        // The form opens only when the picture has arrived, so that it does not cover what the
        // picture should show.
        new SceneObject("Shutter").Add<InMemoryScreenCapture>().Take(picture =>
        {
            form.Show(picture);
            form.SetReplay(recording);
        });
    }

    public void OnShowJson()
    {
        if (string.IsNullOrWhiteSpace(_input))
        {
            ShowInfo(NoInput);
            return;
        }
        // The input itself is the first version, so the list is never empty and read[0] holds the
        // error for the whole text.
        var read = GetReplayStringVersions(_input).Select(text => ReplaySerializer.DeserializeReplay(text)).ToList();
        var json = read.Find(version => version.Json != null).Json;
        ShowInfo(json ?? "Could not deserialize replay data string.\n\n" + read[0].Error);
        // Has to follow ShowInfo, which sets _json to null.
        _json = json;
    }

    public void OnValidate()
    {
        if (TryGetReplayFromInput() is not { } replay) return;
        OnShowReplayDetail();
        lock (_lock)
        {
            _replayToValidate = replay;
            // A running worker looks for another recording before it ends, so leaving the new one
            // in _replayToValidate is enough.
            if (_validationThread != null) return;
            _validationThread = Begin(RunValidation);
        }
    }

    public void OnValidateDeterminism()
    {
        lock (_lock)
        {
            // A second tap during a test is ignored. The worker keeps the recording it was given,
            // so later input does not disturb it.
            if (_determinismValidationThread != null || TryGetReplayFromInput() is not { } replay) return;
            OnShowReplayDetail();
            _determinismValidationThread = Begin(() => RunDeterminismValidation(replay));
        }
    }

    public void OnPost()
    {
        // The text is sent as it stands in _input, without a check that it can be read.
        ShowInfo("Posting replay..");
        _replayProgression.PostTestReplay(
            _input, new() { ["testField"] = "testValue" }, (result, id) => ShowInfo($"{result} (check logs for more details)\n\n replayId: {id}"));
    }

    public void OnFetch()
    {
        // Here the input is taken as an id and not as a recording.
        ShowInfo($"Fetching replay with id {_input}..");
        _replayProgression.FetchTestReplay(_input, (result, replay) =>
        {
            // The recording is put into the field, so that it can be played and copied at once.
            if (!string.IsNullOrEmpty(replay)) SetInput(replay);
            ShowInfo($"{result} (check logs for more details)\n\n replay: {replay}");
        });
    }

    public void OnPlayReplay() => Play(_startReplayBattle);
    public void OnPlayerTrailerReplay() => Play(_startTrailerReplay);

    public void OnPlayUserReplay() => Play(replay =>
    {
        // The callback returns false for a mode that cannot be played this way.
        if (!_startUserReplayBattle(replay)) ShowInfo($"Replay cannot be played like a user because it is not developed for the GameMode {replay.MetaData?.Mode}");
    });

    protected override void OnFrame()
    {
        string status;
        // Taking and clearing in one step loses no status that arrives in between. Of several
        // since the last frame, only the newest is shown.
        lock (_lock) (status, _status) = (_status, null!);
        // SetInfo instead of ShowInfo, so that progress does not close the list while someone
        // looks through it.
        if (status != null) SetInfo(status);
    }

    protected override void OnDestroyed() => _isGone = true;

    private void Play(Action<Replay> start)
    {
        if (TryGetReplayFromInput() is not { } replay) return;
        // Text that can be deserialized may still describe a battle that cannot begin, so this is
        // checked before the scene is left to the callback.
        if (ReplayScene.CanBegin(replay)) start(replay);
        else ShowInfo("This recording is damaged: its battle cannot begin.");
    }

    private void ShowInfo(string text)
    {
        SetInfo(text);
        OnShowReplayDetail();
    }

    /// <summary>
    /// A text of 20,500 characters is cut to its first 20,000, followed by "... and 500 more
    /// characters". _json is dropped, as it belongs to the previous text.
    /// </summary>
    private void SetInfo(string text) => (replayInfo.Text, _json) = (text.Length <= ShownInfo ? text : $"{text[..ShownInfo]}\n\n... and {text.Length - ShownInfo} more characters", null);

    private void SetInput(string text)
    {
        (_input, _json) = (text, null);
        var recording = new ReplayFile("", text, default).Recording;
        // Up to 64 characters stay whole, so that a typed id remains editable. A recording of
        // 150,000 shows 26 characters and "(147 KB)". The change must be silent, as Changed leads
        // to SetReplay, which would take the shortened text for the input.
        replayInput.SetSilently(recording.Length <= LongestId ? text : $"{recording[..ShownInput]}... ({recording.Length / 1024 + 1} KB)");
    }

    private static void Flip(SceneObject it, SceneObject other)
    {
        // Opening one panel closes the other, and a second tap closes the open one.
        it.SetActive(!it.ActiveSelf);
        other.SetActive(false);
    }

    // Reading the input

    private Replay? TryGetReplayFromInput()
    {
        if (string.IsNullOrWhiteSpace(_input))
        {
            ShowInfo(NoInput);
            return null;
        }
        var error = "";
        // The versions are tried in order and the first that can be read wins. If none can, the
        // error of the last one is shown.
        foreach (var text in GetReplayStringVersions(_input))
        {
            var read = ReplaySerializer.DeserializeReplay(text);
            if (read.Replay is { } replay)
            {
                // The text around the recording is removed, so that it is neither sent nor copied.
                if (text != _input) SetInput(text);
                return replay;
            }
            error = read.Error;
        }
        ShowInfo($"Could not deserialize replay. Maybe it was created with an older version?\n\nError:\n{error}");
        return null;
    }

    /// <summary>Returns the parts of a text that may be the recording, as it may come from a file with a report, or from one or several messages of a chat.</summary>
    internal static IEnumerable<string> GetReplayStringVersions(string input)
    {
        const int MostLines = 5;
        const string Word = "Replay ", Part = "Battle_Replay_";
        // The versions are made lazily, so the costlier ones further down are built only if the
        // earlier ones were of no use.
        yield return input;
        if (new ReplayFile("", input, default).Recording is var recording && recording != input) yield return recording;
        // In a short message, the longest line is most likely the recording.
        if (input.Split('\n') is { Length: <= MostLines } lines) yield return lines.MaxBy(line => line.Length)!;
        if (input.Contains(Word)) yield return input.Replace(Word, "");
        if (!input.Contains(Part)) yield break;
        // Sorted by number, so the parts may be pasted in any order. "Battle_Replay_2", "CD",
        // "Battle_Replay_1", "AB" on four lines give "ABCD". Of two parts with the same number,
        // the later one counts.
        SortedDictionary<int, string> parts = [];
        foreach (var piece in input.Split(Part, StringSplitOptions.RemoveEmptyEntries))
        {
            // Each piece needs its number on the first line and its text on the second. Otherwise
            // no joined version is offered.
            if (piece.Split('\n') is not [var number, var text, ..] || !int.TryParse(number, out var index)) yield break;
            parts[index] = text;
        }
        yield return string.Concat(parts.Values).Split(' ', '\n', '\r').MaxBy(piece => piece.Length)!;
    }

    private static string Describe(Replay replay)
    {
        StringBuilder text = new();
        text.Append($"GameMode: {replay.MetaData?.Mode.ToString() ?? "-"}\nGameModeData: {replay.MetaData?.Data ?? "-"}\n");
        text.Append($"BattleId: {replay.BattleConfiguration?.Id ?? "-"}\nMapId: {replay.BattleConfiguration?.Board?.Id ?? "-"}\n");
        text.Append($"RngSeed: {replay.RngSeed}\nBattleSpeed: {replay.Speed?.ToString() ?? "null"}\nRecordedPlayerIndices: [{string.Join(", ", replay.RecordedPlayerIds ?? [])}]\n");
        text.Append($"\n\n{replay.Messages.Count} Steps:\n");
        // Steps are counted from 1, so the message at index 0 is "#1".
        for (var i = 0; i < replay.Messages.Count; i++) text.Append($"#{i + 1}: {replay.Messages[i]}\n");
        return text.ToString();
    }

    // Repeating without showing

    private static Thread Begin(Action work)
    {
        // A background thread does not keep the process alive when the game is closed.
        Thread thread = new(() => work(), StackSize) { IsBackground = true };
        thread.Start();
        return thread;
    }

    /// <summary>Repeats recordings until none waits. Of several requests in the meantime, only the last one is answered.</summary>
    private void RunValidation()
    {
        while (true)
        {
            Replay replay;
            lock (_lock)
            {
                (replay, _replayToValidate) = (_replayToValidate!, null!);
                // The check and the clearing of the field share one lock with OnValidate. A
                // request therefore either reaches this worker or finds null and starts a new one;
                // none gets lost between the two.
                if (replay == null || _isGone)
                {
                    _validationThread = null;
                    return;
                }
            }
            RequestStatusUpdate("Validating..");
            RequestStatusUpdate(Validate(replay, out _));
        }
    }

    private void RunDeterminismValidation(Replay replay)
    {
        var failed = 0;
        for (var run = 1; run <= DeterminismRunCount && !_isGone; run++)
        {
            var text = Validate(replay, out var result);
            // Without a result, the recording cannot be repeated at all, so further runs are
            // pointless and the reason is shown instead of a count.
            if (result == null)
            {
                RequestStatusUpdate(text);
                break;
            }
            if (!result.IsValid)
            {
                failed++;
                // Each invalid result is saved for later study. The test stops as soon as one
                // can't be kept.
                if (KeepDeterminismResult(result) is { } obstacle)
                {
                    RequestStatusUpdate(obstacle);
                    break;
                }
            }
            RequestStatusUpdate($"Validating determinism {run}/{DeterminismRunCount} failed: {failed}");
        }
        lock (_lock) _determinismValidationThread = null;
    }

    /// <returns>The reason if the result could not be saved; null if it was.</returns>
    private static string? KeepDeterminismResult(ValidationResult result)
    {
        try
        {
            return ReplayFiles.SaveDeterminismResult(result) ? null : "Max determinism failures reached";
        }
        // An exception on this thread would end the game.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return $"The result can't be written: {e.Message}";
        }
    }

    /// <param name="result">Null for a recording that can't be repeated.</param>
    private static string Validate(Replay replay, out ValidationResult? result)
    {
        // Stays null if the battle throws, which tells the caller that the returned text is a
        // reason and not a verdict.
        result = null;
        try
        {
            // Result blocks until the battle is over, so call this only on a worker thread.
            result = new ReplayValidator(new NullLogger(), false, null).RunReplay(replay).Result.BattleResult?.ValidationResult;
        }
        catch (Exception e)
        {
            return $"The battle fails when it is repeated.\n\n{e}";
        }
        if (result == null) return "A tutorial cannot be repeated from its recording alone.";
        var text = result.IsValid ? "Replay is valid." : $"Replay is invalid.\nReason: {result.Reason}\nConfidence: {result.Confidence}\n\n";
        return result.InvalidMessages is { Count: > 0 } invalid ? $"{text}Invalid messages:\n\n{string.Concat(invalid.Select(message => $"{message}\n\n"))}" : text;
    }

    // The layout

    protected override void OnCreated()
    {
        // The height kept free for the two rows of buttons, which end at 136 and at 148 + 112 =
        // 260.
        const float Bottom = 284;
        replayInput = At(Shape.New<InputField>("Recording", "", this).Hint("Recording"), Align.UpperLeft, 0, 0, 716, 96);
        // Typed or pasted text is analyzed on each change, without a button.
        replayInput.Changed.Add(SetReplay);
        At(Shape.New<Button>("Paste", "button", this).Text("PASTE"), Align.UpperRight, -120, 0, 184, 96).Clicked.Add(OnPasteFromClipboard);
        var list = At(Shape.New<Button>("List", "button", this), Align.UpperRight, 0, 0, 108, 96);
        Sign("list", "text", list, Align.MiddleCenter, 0, 3, 52);
        list.Clicked.Add(() =>
        {
            if (ReplayList.IsShown) OnShowReplayDetail();
            else OnShowReplayList();
        });

        var detail = Shape.New<Image>("Detail", "well", this).Stretch(0, Bottom, 0, 120);
        ReplayDetail = detail.SceneObject;
        var text = Column(Shape.New<ScrollRect>("Info", "", detail).Stretch(20, 16, 20, 16), 0);
        replayInfo = Shape.New<TextLabel>("Text", "caption", text);
        (replayInfo.Wrap, replayInfo.Alignment) = (true, Align.UpperLeft);
        // Takes the same area as the details, so only one of them may be active at a time.
        ReplayList = Shape.New<RectTransform>("Replays", "", this).Stretch(0, Bottom, 0, 120).SceneObject.Add<ReplayListContainer>();

        var play = Row(0, 136);
        Choice("WATCH", "button.primary", play, 0, 600, OnPlayUserReplay);
        Choice("OTHER WAYS", "button", play, 616, 416, OnMorePlayVariants);
        var check = Row(148, 112);
        Choice("LAST BATTLE", "button", check, 0, 336, OnLoadLastReplay);
        Choice("CHECK", "button.info", check, 348, 336, OnValidate);
        Choice("MORE", "button", check, 696, 336, OnMoreUtilities);

        var ways = More(136);
        Choice("STEP BY STEP", "button.info", ways, 16, 492, OnPlayReplay);
        Choice("TRAILER", "button.info", ways, 524, 492, OnPlayerTrailerReplay);
        morePlayVariantContainer = ways.SceneObject;
        var more = More(256);
        Choice("CHECK 1000 TIMES", "button", more, 16, 492, OnValidateDeterminism, 128);
        Choice("LOAD CHECKED ONE", "button", more, 524, 492, OnLoadDeterminismReplay, 128);
        Choice("JSON", "button", more, 16, 190, OnShowJson);
        Choice("COPY", "button", more, 218, 190, OnCopyResultToClipboard);
        Choice("REPORT", "button", more, 420, 190, OnReport);
        Choice("SEND", "button", more, 622, 190, OnPost);
        Choice("FETCH", "button", more, 824, 190, OnFetch);
        moreUtilitiesContainer = more.SceneObject;

        RectTransform Row(float y, float height) => At(Shape.New<RectTransform>("Row", "", this), Align.LowerLeft, 0, y, 1032, height);
        // Lies over the lower edge of the details, as it starts at 280 and they start at 284.
        Image More(float height) => Panel("card", this, Align.LowerLeft, 0, Bottom - 4, 1032, height);

        // Buttons on a card, which is an Image, are raised by 16 as a margin. In the higher card,
        // the lower row thus covers 16 to 120, and the upper one starts at 128 + 16 = 144.
        static void Choice(string text, string style, EngineObject parent, float x, float width, Action onTap, float y = 0) =>
            At(Shape.New<Button>(text, style, parent).Text(text), Align.LowerLeft, x, y + (parent is Image ? 16 : 0), width, 104).Clicked.Add(onTap);
    }
}
