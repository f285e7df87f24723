using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>By which versions a game goes; none of a part for what came with the game.</summary>
public sealed record ContentChoice(string? Game = null, string? MultiConfig = null, string? Global = null, string? Packages = null)
{
    [JsonIgnore] public bool IsBuiltIn => Game is null && Global is null && Packages is null;
}

/// <summary>
/// Newer content is on trial until the game has started with it. A start that never got that far, whatever ended it, is the last one with that content: the next goes back to the
/// last that was good.
/// </summary>
/// <param name="build">What was found out by another one means nothing.</param>
/// <param name="folder">Relative to the data folder.</param>
public sealed class ContentTrials(string build, string folder)
{
    /// <summary>A power failure may have ended one start with content that has always worked.</summary>
    private const int MostFailuresOfGood = 2;

    /// <summary>Whoever leaves before has not waited in vain.</summary>
    private const double PatienceInSeconds = 10;

    private readonly Lock _lock = new();
    private Record? _record;

    /// <summary>A game that starts goes by newer content, and is not in yet.</summary>
    public bool IsRunning { get; private set; }

    private sealed class Record
    {
        public string? build;
        public ContentChoice? good, begun;
        /// <summary>It began when the game did, and not in a game that ran already.</summary>
        public bool isStart;
        public int failuresOfGood;
        /// <summary>Versions that belong together only later may fail before, so each is judged with the others.</summary>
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
            // Nobody has said that it had started.
            if (_record.begun is { } begun) Fail(_record, begun);
            return _record;
        }
    }

    /// <summary>The last with which the game has started.</summary>
    public ContentChoice Good => Ask(it => it.good) ?? new();

    public bool IsOnTrial => Ask(it => it.begun) is not null;
    public bool IsFailing(ContentChoice choice) => !choice.IsBuiltIn && Ask(it => it.failing.Contains(choice));
    public bool IsSound(ContentChoice choice) => choice.IsBuiltIn || Ask(it => it.sound.Contains(choice));
    public void MarkAsSound(ContentChoice choice) => Change(it => it.sound.Add(choice));

    /// <param name="isStart">The game starts with it, and does not only go on.</param>
    public void Begin(ContentChoice choice, bool isStart)
    {
        IsRunning = !choice.IsBuiltIn;
        if (choice.IsBuiltIn && !IsOnTrial) return;
        Change(it => (it.begun, it.isStart) = (choice.IsBuiltIn ? null : choice, isStart));
    }

    /// <summary>The player is in the game.</summary>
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

    /// <summary>The game ends as it should, and what is on trial may have had no time.</summary>
    /// <param name="waited">For how long the player has waited to get in, in seconds.</param>
    public void Leave(double waited)
    {
        if (IsRunning && waited < PatienceInSeconds) Change(it => it.begun = null);
        IsRunning = false;
    }

    /// <summary>The game that starts has broken down over what is on trial.</summary>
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
