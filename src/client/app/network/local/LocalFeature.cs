using System.Security.Cryptography;
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// What a server would do for one feature of the game, for those who play on their own machine. Takes part by being there: it needs no list,
/// only a constructor without arguments. It keeps nothing itself; all that it remembers lies in the context.
/// </summary>
/// <remarks>
/// The player's own progress is not its business: the client has applied each event before it is told here. So an answer holds only what
/// the client cannot work out, and most events need no feature at all; they get an empty answer.
/// </remarks>
public interface ILocalFeature
{
    /// <summary>Types of the events that it answers, such as "FETCH_QUESTS".</summary>
    IReadOnlyList<string> Events { get; }

    /// <param name="data">What was sent, by the names of the parameters in <see cref="IGameEventService"/>.</param>
    /// <returns>The record that the client waits for; none for "ok".</returns>
    /// <exception cref="LocalRefusal">The event changes nothing, and whoever sent it hears why.</exception>
    object? Answer(string type, JObject data, LocalContext context);

    /// <summary>
    /// Once, before anybody asks. What is remembered may be gone or older than the player's progress, which always counts: this is the time to take over what it knows.
    /// </summary>
    void Start(LocalContext context) { }

    /// <summary>Adds its sections to the full state of the player. What is left out stays as the client has it.</summary>
    void AddTo(HeroPlayerStateDto state, LocalContext context) { }

    /// <summary>The player has done something for quests. Any event may tell of it.</summary>
    void HearOfQuests(IReadOnlyList<QuestChangeDto> changes, LocalContext context) { }

    /// <summary>Now and then while somebody plays: does what others would have done since, such as members of a guild.</summary>
    void CatchUp(LocalContext context) { }
}

/// <param name="code">What the client knows the reason by, such as "not_available".</param>
public sealed class LocalRefusal(string code, string message = "") : Exception(message)
{
    public string Code => code;
}

/// <summary>All that a feature works with while it answers one event. What it sets and pushes counts only when the answer succeeds.</summary>
/// <param name="state">By key, all that features remember.</param>
/// <param name="save">What the player has. To be read only.</param>
public sealed class LocalContext(JObject state, GameContent content, UserProgressionData save, ITimeSource time)
{
    private readonly Dictionary<string, JToken> _changes = [];
    private readonly List<(ChannelType Channel, EventDto? Event)> _pushed = [];
    private readonly List<(ChannelType Channel, long After, string Type)> _silenced = [];
    private readonly Dictionary<string, object> _lent = [];
    private readonly HashSet<string> _kept = [];

    public GameContent Content => content;
    public GameConfigDto Config => content.Config;
    /// <summary>When the player came.</summary>
    internal const string FirstDayKey = "firstDay";

    public UserProgressionData Save => save;
    public ITimeSource TimeSource => time;

    /// <summary>Moves with the time travel of developers, so tests can let weeks pass.</summary>
    public DateTime Now => time.GetServerTimeUtcAsDateTime();

    /// <summary>
    /// The clock was ahead when something happened, and was set back since: whatever waits for that time would stand still until then. A clock from before the player's first day is
    /// itself the wrong one, and everything waits for the right one.
    /// </summary>
    public bool IsAhead(DateTime happened) => happened > Now.AddDays(1) && IsClockBelievable;
    public bool IsClockBelievable => Now >= Get<DateTime?>(FirstDayKey);

    /// <summary>One for each player, to draw from.</summary>
    public string Seed => (string?)state["seed"] ?? "";

    /// <summary>At once, and also when the event is refused afterwards.</summary>
    public LocalTexts Texts { get; internal init; } = new(null);

    /// <summary>By which the client knows the player among others.</summary>
    public string UserId { get; internal init; } = "";

    /// <summary>The same player with everything that works on it, for those who have to know how strong somebody is. None while the game starts, and to be asked only.</summary>
    public UserProgression? Player => FindPlayer();
    internal Func<UserProgression?> FindPlayer { private get; init; } = static () => null;

    /// <summary>The event was sent before the game started. What the player's game did with it may not have been saved then.</summary>
    public bool IsFromEarlierStart { get; internal init; }

    /// <summary>Nothing depends on getting the same answer if the event comes twice, so it need not be remembered.</summary>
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

    /// <summary>What is said in a chat comes in the order in which it happened, whoever was asked first.</summary>
    internal IEnumerable<(ChannelType Channel, EventDto? Event)> GetPushedInOrder()
    {
        var chat = new Queue<EventDto>(_pushed.Where(IsTalk).Select(it => it.Event!).OrderBy(it => it.timestamp));
        return _pushed.Select(it => IsTalk(it) ? (it.Channel, chat.Dequeue()) : it);

        static bool IsTalk((ChannelType Channel, EventDto? Event) it) => it is { Channel: ChannelType.guildchat, Event: not null };
    }

    internal DateTime? WakeAt { get; private set; }

    /// <summary>A copy: only what is <see cref="Set"/> stays.</summary>
    public T? Get<T>(string key) => (_changes.GetValueOrDefault(key) ?? state[key]) is { } value ? value.ToObject<T>(ServerJson.Serializer) : default;

    /// <summary>For what is large: the same object for all who ask while one event is answered. What they do to it stays when one of them says <see cref="Keep"/>.</summary>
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

    /// <summary>The same object for all events that are answered together, so that none undoes what the one before has done.</summary>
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

    /// <summary>Remembers a value, also over a restart. Each feature has keys of its own.</summary>
    public void Set(string key, object? value) => _changes[key] = value == null ? JValue.CreateNull() : JToken.FromObject(value, ServerJson.Serializer);

    /// <summary>Tells the client of something that it did not ask for.</summary>
    public void Push(ChannelType channel, string type, object? data = null) => Push(channel, new EventDto { type = type }, data);

    /// <param name="told">Says who and when. Without a time it happens now.</param>
    /// <returns>The number that it will have, except for the player's own channel, which may be further already.</returns>
    public long Push(ChannelType channel, EventDto told, object? data = null)
    {
        if (data != null) told.data = new JRaw(ServerJson.ToText(data));
        _pushed.Add((channel, told));
        return GetLastNumber(channel);
    }

    /// <summary>The channel belongs to somebody else from now on: what was told before is not told again, and the numbers go on.</summary>
    public void BeginAnew(ChannelType channel)
    {
        _pushed.RemoveAll(it => it.Channel == channel);
        _pushed.Add((channel, null));
    }

    /// <summary>The answer contains what such events have told after that one. If the client hears them again, they do not add to it.</summary>
    public void Silence(ChannelType channel, long after, string type) => _silenced.Add((channel, after, type));

    /// <summary>With all that is pushed here.</summary>
    public long GetLastNumber(ChannelType channel) => LocalState.GetLastNumber(state, channel) + _pushed.Count(it => it.Channel == channel);

    /// <summary>Others do something then. Otherwise they are asked about once a minute.</summary>
    public void Wake(DateTime at) => WakeAt = WakeAt < at ? WakeAt : at;

    /// <summary>The same name draws the same, today and after a restart: an event that is told twice must get the same answer.</summary>
    public static Random GetRandom(string name) => new(BitConverter.ToInt32(SHA256.HashData(Encoding.UTF8.GetBytes(name))));

    /// <inheritdoc cref="GetRandom"/>
    public static string GetId(string name) => new Guid(SHA256.HashData(Encoding.UTF8.GetBytes(name)).AsSpan(0, 16)).ToString();
}
