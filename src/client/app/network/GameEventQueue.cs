using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Something that the player has done, as it is written to disk and sent.</summary>
public sealed class GameEvent
{
    public string id = Guid.NewGuid().ToString();
    public string type = "";
    /// <summary>Absent where there is nothing to tell.</summary>
    public JToken? data;
    /// <summary>Milliseconds since 1970, by the device's clock.</summary>
    public long createdOn;
    public string? gameConfigVersion, multiConfigVersion, universeVersion;
    public bool overrideGameConfig, overrideMultiConfig, isCheat;
    /// <summary>The server may drop it when it comes too late.</summary>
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
    /// <summary>Somebody waits for it, so it does not wait for others that failed.</summary>
    resetRetryTimers = 4,
    /// <summary>Makes sense only now: without an answer it is dropped.</summary>
    isOnlineOnly = 8,
}

public static class BatchSizeAtRetry
{
    /// <summary>After each failure fewer events go at once, so that a bad one is found.</summary>
    public static List<int> normalBatchSize = [20, 10, 5, 2, 1];
}

/// <summary>Events in the order in which they happened, until the server has answered them. They outlive a restart; those who wait for an answer do not.</summary>
/// <param name="folder">Relative to the data folder; without one nothing is kept.</param>
/// <param name="mustBeKept">Tells whether an event has to outlive a restart.</param>
public sealed class GameEventQueue(EnvironmentData environment, string? folder, Func<GameEvent, bool> mustBeKept)
{
    private const int FramesAfterFailure = 300;

    private readonly List<Entry> _entries = [];
    private bool _mustWrite;
    private int _pause;
    private string? _writtenFor;

    public sealed record Entry(GameEvent Event, bool IsOnlineOnly, Action<JToken?, Error?>? Done)
    {
        /// <summary>How often the server has answered it with a failure of its own.</summary>
        public int Failures;
    }

    private sealed class Saved
    {
        public string? userId;
        public List<GameEvent>? events;
        /// <inheritdoc cref="_lost"/>
        public Dictionary<string, List<GameEvent>?>? lost;
    }

    /// <summary>By account: the server does not know it any more, and may find it again.</summary>
    private Dictionary<string, List<GameEvent>?> _lost = [];

    public int Count => _entries.Count;
    public bool Contains(Entry entry) => _entries.Contains(entry);
    private string FileName => Path.Combine(folder!, $"gameevents_{environment.EnvironmentName}.json");

    /// <summary>Those of another account are not sent in the name of this one. What was done before there was an account belongs to the first one.</summary>
    public void Load(string userId)
    {
        if (folder is null || NetworkFile.Read<Saved>(FileName) is not { } saved) return;
        var events = string.IsNullOrEmpty(saved.userId) || saved.userId == userId ? saved.events ?? [] : [];
        _lost = saved.lost ?? [];
        if (_lost.Remove(userId, out var found)) (events, _mustWrite) = ([.. found ?? [], .. events], true);
        _entries.InsertRange(0, events.Where(it => it is { id: not null, type: not null } && !_entries.Exists(entry => entry.Event.id == it.id)).Select(it => new Entry(it, false, null)));
    }

    /// <summary>What the server has not heard of waits until it knows the account again.</summary>
    public void KeepForLost(string userId)
    {
        if (_entries.Exists(MustBeKept)) _lost[userId] = GetKept();
    }

    /// <summary>Nobody goes back to it.</summary>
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

    /// <summary>Once a frame at most, and only what has changed.</summary>
    public void Write(string userId)
    {
        // What was done before there was an account belongs to it from then on.
        _mustWrite |= _writtenFor is not null && _writtenFor != userId && _entries.Exists(MustBeKept);
        if (folder is null || !_mustWrite || _pause-- > 0) return;
        _writtenFor = userId;
        _mustWrite = !NetworkFile.Write(FileName, ServerJson.ToText(new Saved { userId = userId, events = GetKept(), lost = _lost.Count > 0 ? _lost : null }));
        // A full disk may have room again.
        _pause = _mustWrite ? FramesAfterFailure : 0;
    }

    private List<GameEvent> GetKept() => [.. _entries.Where(MustBeKept).Select(entry => entry.Event)];
    private bool MustBeKept(Entry entry) => !entry.IsOnlineOnly && mustBeKept(entry.Event);
}
