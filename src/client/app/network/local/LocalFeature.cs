using System.Security.Cryptography;
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// Replaces the server for a feature of the game. Implementations are found automatically and need a constructor without arguments. They store nothing in themselves, because all data is in the context.
/// </summary>
/// <remarks>They don't manage the player's own progress, since the client has already applied each event. An answer contains only data that the client can't calculate. Most events need no feature and get an empty answer.</remarks>
public interface ILocalFeature
{
    /// <summary>The types of the events that it answers, such as "FETCH_QUESTS".</summary>
    IReadOnlyList<string> Events { get; }

    /// <param name="data">The data of the event, by the names of the parameters in <see cref="IGameEventService"/>.</param>
    /// <returns>The record for the client; null for "ok".</returns>
    /// <exception cref="LocalRefusal">The event changes nothing, and whoever sent it hears why.</exception>
    object? Answer(string type, JObject data, LocalContext context);

    /// <summary>Called once before all events. The stored data may be missing or older than the player's progress, which is always right. So it can be restored from there.</summary>
    void Start(LocalContext context) { }

    /// <summary>Adds the feature's parts to the player's full state. The client keeps its own data for missing parts.</summary>
    void AddTo(HeroPlayerStateDto state, LocalContext context) { }

    /// <summary>Handles the player's progress in quests, which can come with any event.</summary>
    void HearOfQuests(IReadOnlyList<QuestChangeDto> changes, LocalContext context) { }

    /// <summary>Called from time to time while the game is running. It carries out the actions of others since the last call, such as those of guild members.</summary>
    void CatchUp(LocalContext context) { }
}

/// <param name="code">The code by which the client knows the reason, such as "not_available".</param>
public sealed class LocalRefusal(string code, string message = "") : Exception(message)
{
    public string Code => code;
}

/// <summary>The data for answering an event. Its changes and messages are kept only if the event succeeds.</summary>
/// <param name="state">The stored data of all features, by key.</param>
/// <param name="save">The player's data, which must not be changed.</param>
public sealed class LocalContext(JObject state, GameContent content, UserProgressionData save, ITimeSource time)
{
    private readonly Dictionary<string, JToken> _changes = [];
    private readonly List<(ChannelType Channel, EventDto? Event)> _pushed = [];
    private readonly List<(ChannelType Channel, long After, string Type)> _silenced = [];
    private readonly Dictionary<string, object> _lent = [];
    private readonly HashSet<string> _kept = [];

    public GameContent Content => content;
    public GameConfigDto Config => content.Config;
    /// <summary>The key for the player's first day.</summary>
    internal const string FirstDayKey = "firstDay";

    public UserProgressionData Save => save;
    public ITimeSource TimeSource => time;

    /// <summary>The present time. It follows the developers' time travel, so that tests can skip weeks.</summary>
    public DateTime Now => time.GetServerTimeUtcAsDateTime();

    /// <summary>
    /// Whether the time is in the future because the clock was wrong and has been set back. Such data would have no effect until then. If the clock shows a time before the player's first day, the clock itself is wrong, and the answer is false.
    /// </summary>
    public bool IsAhead(DateTime happened) => happened > Now.AddDays(1) && IsClockBelievable;
    public bool IsClockBelievable => Now >= Get<DateTime?>(FirstDayKey);

    /// <summary>A random text for each player, on which all random values depend.</summary>
    public string Seed => (string?)state["seed"] ?? "";

    /// <summary>Long texts. They are written at once, even if the event is refused afterwards.</summary>
    public LocalTexts Texts { get; internal init; } = new(null);

    /// <summary>The player's ID for the client.</summary>
    public string UserId { get; internal init; } = "";

    /// <summary>A copy of the player with his progress, to calculate his strength. It must not be changed, and is null during the start of the game.</summary>
    public UserProgression? Player => FindPlayer();
    internal Func<UserProgression?> FindPlayer { private get; init; } = static () => null;

    /// <summary>Returns how a live match has ended for the player. Null without a match service that knows it better than the client.</summary>
    public Func<string, GameEndedPayloadDto>? GetMatchEnd { get; internal init; }

    /// <summary>Whether the event is from before the start of the game, which may have ended without saving its effect.</summary>
    public bool IsFromEarlierStart { get; internal init; }

    /// <summary>Whether a repeated event may get a different answer, so that the first one needn't be stored.</summary>
    public bool CanAnswerAgain { get; set; }

    internal Dictionary<Type, object> Shared { private get; init; } = [];
    internal bool HasChanges => _changes.Count > 0 || _kept.Count > 0 || _pushed.Count > 0;

    internal IReadOnlyDictionary<string, JToken> Changes
    {
        get
        {
            foreach (var key in _kept) Set(key, _lent[key]);
            _kept.Clear();
            return _changes;
        }
    }

    internal IReadOnlyList<(ChannelType Channel, EventDto? Event)> Pushed => _pushed;
    internal IReadOnlyList<(ChannelType Channel, long After, string Type)> Silenced => _silenced;

    /// <summary>The messages in the order of their times, whatever the order of the features.</summary>
    internal IEnumerable<(ChannelType Channel, EventDto? Event)> GetPushedInOrder()
    {
        var chat = new Queue<EventDto>(_pushed.Where(IsTalk).Select(it => it.Event!).OrderBy(it => it.timestamp));
        return _pushed.Select(it => IsTalk(it) ? (it.Channel, chat.Dequeue()) : it);

        static bool IsTalk((ChannelType Channel, EventDto? Event) it) => it is { Channel: ChannelType.guildchat, Event: not null };
    }

    internal DateTime? WakeAt { get; private set; }

    /// <summary>Returns a copy of a value. Changes are kept only by <see cref="Set"/>.</summary>
    public T? Get<T>(string key) => (_changes.GetValueOrDefault(key) ?? state[key]) is { } value ? value.ToObject<T>(ServerJson.Serializer) : default;

    /// <summary>Returns a large value without copying it. All callers share the same object during an event, and their changes are kept if one of them calls <see cref="Keep"/>.</summary>
    public T? Lend<T>(string key) where T : class
    {
        if (!_lent.TryGetValue(key, out var value) && Get<T>(key) is { } read) _lent[key] = value = read;
        return (T?)value;
    }

    /// <inheritdoc cref="Lend"/>
    public void Keep(string key, object value)
    {
        _lent[key] = value;
        _kept.Add(key);
    }

    /// <summary>Returns an object that all events of a request share, so that none of them undoes the changes of another.</summary>
    public T Together<T>(Func<T> create) where T : class
    {
        if (!Shared.TryGetValue(typeof(T), out var value)) Shared[typeof(T)] = value = create();
        return (T)value;
    }

    internal void DropChanges()
    {
        _changes.Clear();
        _kept.Clear();
        _pushed.Clear();
        _silenced.Clear();
    }

    /// <summary>Stores a value permanently. Each feature has its own keys.</summary>
    public void Set(string key, object? value) => _changes[key] = value == null ? JValue.CreateNull() : JToken.FromObject(value, ServerJson.Serializer);

    /// <summary>Sends a message that the client has not requested.</summary>
    public void Push(ChannelType channel, string type, object? data = null) => Push(channel, new EventDto { type = type }, data);

    /// <param name="told">The sender and the time. Without a time it is the present one.</param>
    /// <returns>The number of the message. On the player's own channel the real one may be higher.</returns>
    public long Push(ChannelType channel, EventDto told, object? data = null)
    {
        if (data != null) told.data = new JRaw(ServerJson.ToText(data));
        _pushed.Add((channel, told));
        return GetLastNumber(channel);
    }

    /// <summary>Clears a channel that has a new purpose. Old messages aren't sent again, and the numbers continue.</summary>
    public void BeginAnew(ChannelType channel)
    {
        _pushed.RemoveAll(it => it.Channel == channel);
        _pushed.Add((channel, null));
    }

    /// <summary>Makes earlier messages ineffective, because the answer includes their content. If the client gets them again, they change nothing.</summary>
    public void Silence(ChannelType channel, long after, string type) => _silenced.Add((channel, after, type));

    /// <summary>Returns the last number, including the messages of this event.</summary>
    public long GetLastNumber(ChannelType channel) => LocalState.GetLastNumber(state, channel) + _pushed.Count(it => it.Channel == channel);

    /// <summary>Plans the next actions of others. Without a plan they are checked once a minute.</summary>
    public void Wake(DateTime at) => WakeAt = WakeAt < at ? WakeAt : at;

    /// <summary>Creates random numbers that depend only on the player and the name. A repeated event has to get the same answer, even after a restart.</summary>
    public static Random GetRandom(string name) => new(BitConverter.ToInt32(SHA256.HashData(Encoding.UTF8.GetBytes(name))));

    /// <inheritdoc cref="GetRandom"/>
    public static string GetId(string name) => new Guid(SHA256.HashData(Encoding.UTF8.GetBytes(name)).AsSpan(0, 16)).ToString();
}
