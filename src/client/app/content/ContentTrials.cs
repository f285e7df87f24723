using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The versions of the content. Null stands for a built-in part.</summary>
public sealed record ContentChoice(string? Game = null, string? MultiConfig = null, string? Global = null, string? Packages = null)
{
    [JsonIgnore] public bool IsBuiltIn => Game is null && Global is null && Packages is null;
}

/// <summary>Newer content is on trial until the game has started with it. If a start fails for any reason, the next one returns to the last good content.</summary>
/// <param name="build">The build; results of other builds are ignored.</param>
/// <param name="folder">The folder, relative to the data folder.</param>
public sealed class ContentTrials(string build, string folder)
{
    /// <summary>The failed starts after which good content is given up. There is more than one, because the reason may be a power failure.</summary>
    private const int MostFailuresOfGood = 2;

    /// <summary>The seconds that a player has to wait before closing the game counts as a failure.</summary>
    private const double PatienceInSeconds = 10;

    private readonly Lock _lock = new();
    private Record? _record;

    /// <summary>Whether the game is starting with newer content and isn't ready yet.</summary>
    public bool IsRunning { get; private set; }

    private sealed class Record
    {
        public string? build;
        public ContentChoice? good, begun;
        /// <summary>Whether the trial began at a start and not in a running game.</summary>
        public bool isStart;
        public int failuresOfGood;
        /// <summary>The combinations that have worked or failed. Versions are judged together, because some of them fit only certain others.</summary>
        public List<ContentChoice> sound = [], failing = [];
    }

    private string FileName => Path.Combine(folder, "content_trials.json");

    private Record Known
    {
        get
        {
            if (_record is not null) return _record;
            _record = NetworkFile.Read<Record>(FileName);
            if (_record?.build != build) _record = new() { build = build };
            // The last trial was never reported as successful, so it has failed.
            if (_record.begun is { } begun) Fail(_record, begun);
            return _record;
        }
    }

    /// <summary>The last content with which the game has started.</summary>
    public ContentChoice Good => Ask(it => it.good) ?? new();

    public bool IsOnTrial => Ask(it => it.begun) is not null;
    public bool IsFailing(ContentChoice choice) => !choice.IsBuiltIn && Ask(it => it.failing.Contains(choice));
    public bool IsSound(ContentChoice choice) => choice.IsBuiltIn || Ask(it => it.sound.Contains(choice));
    public void MarkAsSound(ContentChoice choice) => Change(it => it.sound.Add(choice));

    /// <param name="isStart">Whether the game is starting, instead of changing its content while it is running.</param>
    public void Begin(ContentChoice choice, bool isStart)
    {
        IsRunning = !choice.IsBuiltIn;
        if (choice.IsBuiltIn && !IsOnTrial) return;
        Change(it => (it.begun, it.isStart) = (choice.IsBuiltIn ? null : choice, isStart));
    }

    /// <summary>Ends the trial successfully, because the player is in the game.</summary>
    public void Succeed()
    {
        IsRunning = false;
        Change(it =>
        {
            if (it.isStart && it.begun is not null) (it.good, it.failuresOfGood) = (it.begun, 0);
            it.begun = null;
        });
    }

    public void Fail(ContentChoice choice) => Change(it => Fail(it, choice));

    /// <summary>Ends the trial when the game is closed. The content is not to blame if it had too little time.</summary>
    /// <param name="waited">The seconds for which the player has waited.</param>
    public void Leave(double waited)
    {
        if (IsRunning && waited < PatienceInSeconds) Change(it => it.begun = null);
        IsRunning = false;
    }

    /// <summary>Ends the trial after an error during the start.</summary>
    public void FailRunning()
    {
        if (!IsRunning) return;
        Change(it =>
        {
            if (it.begun is { } begun) Fail(it, begun);
        });
        IsRunning = false;
    }

    private void Fail(Record record, ContentChoice choice)
    {
        record.begun = null;
        if (choice.IsBuiltIn) return;
        var isGood = choice == record.good;
        if (isGood && ++record.failuresOfGood < MostFailuresOfGood)
        {
            Save(record);
            return;
        }
        QMLogger.LogWarning($"The game does not work with {choice}");
        record.failing.Add(choice);
        if (isGood) record.good = null;
        Save(record);
    }

    private T Ask<T>(Func<Record, T> question)
    {
        lock (_lock) return question(Known);
    }

    private void Change(Action<Record> change)
    {
        lock (_lock)
        {
            change(Known);
            Save(Known);
        }
    }

    private void Save(Record record) => NetworkFile.Write(FileName, ServerJson.ToText(record));
}
