using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>An action of the player, in the form in which it is stored and sent.</summary>
public sealed class GameEvent
{
    public string id = Guid.NewGuid().ToString();
    public string type = "";
    /// <summary>Missing if there is no data.</summary>
    public JToken? data;
    /// <summary>The device's time in milliseconds since 1970.</summary>
    public long createdOn;
    public string? gameConfigVersion, multiConfigVersion, universeVersion;
    public bool overrideGameConfig, overrideMultiConfig, isCheat;
    /// <summary>Whether the server may ignore the event if it arrives too late.</summary>
    public bool canAge;
    public GameEventMetaData? metaData;
}

public sealed class GameEventMetaData
{
    public List<GameEventReward>? rewards;
}

public sealed class GameEventReward
{
    public string? type, id, category;
    public int amount;
}

[Flags]
public enum GameEventSettings
{
    None = 0, isCheat = 1, canAge = 2,
    /// <summary>The event needn't wait for the pause after others have failed, because its caller is waiting.</summary>
    resetRetryTimers = 4,
    /// <summary>The event makes sense only now. Without an answer it is dropped.</summary>
    isOnlineOnly = 8,
}

public static class BatchSizeAtRetry
{
    /// <summary>The number of events in a request. It becomes smaller after each failure, so that the faulty event is found.</summary>
    public static List<int> normalBatchSize = [20, 10, 5, 2, 1];
}

/// <summary>The events in their order, until the server has answered them. They are kept after a restart, but their callbacks are not; <see cref="ClientAPI.TakeLateAnswer"/> gets their answers.</summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
/// <param name="mustBeKept">Returns whether an event has to be kept after a restart.</param>
public sealed class GameEventQueue(EnvironmentData environment, string? folder, Func<GameEvent, bool> mustBeKept)
{
    private readonly List<Entry> _entries = [];
    private bool _mustWrite;
    private string? _writtenFor, _written;

    public sealed record Entry(GameEvent Event, bool IsOnlineOnly, Action<JToken?, Error?>? Done)
    {
        /// <summary>The number of times that the server has answered the event with an internal error.</summary>
        public int Failures;
    }

    private sealed class Saved
    {
        public string? userId;
        public List<GameEvent>? events;
        /// <inheritdoc cref="_lost"/>
        public Dictionary<string, List<GameEvent>?>? lost;
    }

    /// <summary>The events of accounts that the server no longer knows but may find again.</summary>
    private Dictionary<string, List<GameEvent>?> _lost = [];

    public int Count => _entries.Count;
    public bool Contains(Entry entry) => _entries.Contains(entry);
    private string FileName => Path.Combine(folder!, $"gameevents_{environment.EnvironmentName}.json");

    /// <summary>Loads the events of this account, and not those of others. Events from before the first account belong to it.</summary>
    public void Load(string userId)
    {
        if (folder is null || NetworkFile.Read<Saved>(FileName) is not { } saved) return;
        var events = string.IsNullOrEmpty(saved.userId) || saved.userId == userId ? saved.events ?? [] : [];
        _lost = saved.lost ?? [];
        if (_lost.Remove(userId, out var found)) (events, _mustWrite) = ([.. found ?? [], .. events], true);
        _entries.InsertRange(0, events.Where(it => it is { id: not null, type: not null } && !_entries.Exists(entry => entry.Event.id == it.id)).Select(it => new Entry(it, false, null)));
    }

    /// <summary>Stores the events until the server knows the account again.</summary>
    public void KeepForLost(string userId)
    {
        if (_entries.Exists(MustBeKept)) _lost[userId] = GetKept();
    }

    /// <summary>Deletes the events of an account to which the player won't return.</summary>
    public void Forget(string userId) => _mustWrite |= _lost.Remove(userId);

    public void Add(Entry entry)
    {
        _entries.Add(entry);
        _mustWrite |= MustBeKept(entry);
    }

    public IReadOnlyList<Entry> Peek(int count) => _entries.GetRange(0, Math.Min(count, _entries.Count));

    public List<Entry> FindOnlineOnly() => _entries.FindAll(static entry => entry.IsOnlineOnly);

    public void Remove(IReadOnlyCollection<Entry> entries)
    {
        _mustWrite |= entries.Any(MustBeKept);
        _entries.RemoveAll(entries.Contains);
    }

    public void Clear()
    {
        _entries.Clear();
        _mustWrite = true;
    }

    // Events from before the account belong to it from now on, so the file changes.
    public bool HasChanged(string userId) => folder is not null && (_mustWrite || _writtenFor is not null && _writtenFor != userId && _entries.Exists(MustBeKept));

    /// <param name="always">Whether the file is written even without changes.</param>
    public void Write(string userId, bool always = false)
    {
        if (folder is null || !always && !HasChanged(userId)) return;
        _writtenFor = userId;
        var text = ServerJson.ToText(new Saved { userId = userId, events = GetKept(), lost = _lost.Count > 0 ? _lost : null });
        // The local back end has answered most events before they are written.
        _mustWrite = (always || text != _written) && !NetworkFile.Write(FileName, text);
        _written = _mustWrite ? null : text;
    }

    private List<GameEvent> GetKept() => [.. _entries.Where(MustBeKept).Select(entry => entry.Event)];
    private bool MustBeKept(Entry entry) => !entry.IsOnlineOnly && mustBeKept(entry.Event);
}
