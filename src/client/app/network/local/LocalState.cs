using System.Runtime.CompilerServices;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// The stored data of the local back end, in a single file with a copy. If it can't be read, it is renamed, and a new state is created from the player's progress.
/// </summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
internal sealed class LocalState
{
    private const string FileName = "localbackend.json", VersionKey = "version", SeenKey = "seen", ChannelsKey = "channels", SeedKey = "seed", NothingToTell = "Dummy";
    private const int Version = 1, MostKept = 200;

    /// <summary>The greatest sizes of stored answers and messages. All of them are written again with each change, so they have to be small.</summary>
    private const int LettersOfSeen = 60_000, LettersOfChannel = 250_000;

    /// <summary>The number of answers that are kept whatever their size. The client sends at most that many events at once.</summary>
    private const int LeastKept = 20;

    private readonly string? _folder;

    /// <summary>At first true, so that each start replaces a damaged file or copy.</summary>
    private bool _hasChanged = true;

    public bool HasChanged => _hasChanged && _folder is not null;

    /// <summary>The sizes of the answers, which are stored because calculating them takes longer than the answer itself.</summary>
    private readonly ConditionalWeakTable<JToken, object> _lettersOfSeen = new();

    /// <summary>The stored values. Each feature has its own keys.</summary>
    public JObject Values { get; }
    public LocalTexts Texts { get; }

    public LocalState(string? folder)
    {
        (_folder, Texts) = (folder, new(folder is null ? null : Path.Combine(folder, "texts")));
        Values = (folder is null ? null : Read(PathOf("")) ?? Read(PathOf(NetworkFile.BackupEnding))) ?? [];
        Values[SeedKey] ??= Seeds.Next().ToString();
        Values[VersionKey] = Version;
    }

    private string PathOf(string ending) => Path.Combine(_folder!, FileName + ending);

    private static JObject? Read(string name)
    {
        try
        {
            if (SaveLoad.Load(name) is not { } text) return null;
            try
            {
                var isWhole = SavedDataDigest.Check(text, out var json);
                using JsonTextReader reader = new(new StringReader(json)) { DateParseHandling = DateParseHandling.None, MaxDepth = 64 };
                var values = JObject.Load(reader);
                // A newer version has written the file and may need it again.
                if (isWhole && (int?)values[VersionKey] is >= 1 and <= Version) return values;
            }
            catch (Exception e) when (ServerJson.IsUnreadable(e))
            {
                // The file is renamed below.
            }
            NetworkFile.SetAside(name, text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{name} cannot be read: {e.Message}");
        }
        return null;
    }

    /// <summary>Writes all changes. After an error they are written with the next answer.</summary>
    /// <param name="always">Whether the file is written even without changes.</param>
    public void Write(bool always = false)
    {
        if (_folder is null || !_hasChanged && !always) return;
        var text = SavedDataDigest.Add(Values.ToString(Formatting.None));
        _hasChanged = !NetworkFile.Write(PathOf(""), text);
        NetworkFile.Write(PathOf(NetworkFile.BackupEnding), text, isDurable: false);
    }

    public void Take(IReadOnlyDictionary<string, JToken> changes)
    {
        foreach (var (key, value) in changes)
        {
            if (JToken.DeepEquals(Values[key], value)) continue;
            (Values[key], _hasChanged) = (value, true);
        }
    }

    /// <summary>Deletes everything except the data that prevents repeated messages.</summary>
    public void Forget()
    {
        foreach (var value in Values.Properties().Where(it => it.Name is not (VersionKey or SeenKey or ChannelsKey or SeedKey)).ToList()) value.Remove();
        _hasChanged = true;
    }

    // Events that are sent twice

    public GameEventResult? GetSeen(string id) => (Values[SeenKey] as JArray)?.OfType<JObject>().FirstOrDefault(it => (string?)it["id"] == id)?.ToObject<GameEventResult>(ServerJson.Serializer);

    public void Remember(GameEventResult result)
    {
        if (Values[SeenKey] is not JArray seen) Values[SeenKey] = seen = [];
        seen.Add(ServerJson.ToToken(result));
        DropOldest(seen, LettersOfSeen, it => (int)_lettersOfSeen.GetValue(it, static it => CountLetters(it)));
        _hasChanged = true;
    }

    private static int CountLetters(JToken it) => it.ToString(Formatting.None).Length;

    private static void DropOldest(JArray all, int mostLetters, Func<JToken, int> countLetters)
    {
        var (kept, letters) = (0, 0);
        while (kept < Math.Min(all.Count, MostKept) && ((letters += countLetters(all[all.Count - 1 - kept])) <= mostLetters || kept < LeastKept)) kept++;
        while (all.Count > kept) all.RemoveAt(0);
    }

    // Messages that the client has not requested, which are numbered without gaps

    public long GetLastNumber(ChannelType channel) => GetLastNumber(Values, channel);
    public static long GetLastNumber(JObject values, ChannelType channel) => (values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>().LastOrDefault()?.Value<long>("seq") ?? 0;

    public IEnumerable<EventDto> GetPushed(ChannelType channel, long after) =>
        (Values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>().Where(it => it.Value<long>("seq") > after).Select(it => it.ToObject<EventDto>(ServerJson.Serializer)!) ?? [];

    /// <summary>Corrects the times of a channel after the clock was set back. All messages keep their age, and new ones come after them.</summary>
    public void MoveBack(ChannelType channel, long now)
    {
        const string Time = "timestamp";
        var events = (Values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>().Where(it => it.Value<long?>(Time) > 0).ToList() ?? [];
        var ahead = events.Select(it => it.Value<long>(Time)).DefaultIfEmpty().Max() - now;
        if (ahead <= 0) return;
        foreach (var told in events) told[Time] = told.Value<long>(Time) - ahead;
        _hasChanged = true;
    }

    /// <summary>Makes these messages ineffective. If they are sent again, they only advance the number.</summary>
    public void Silence(ChannelType channel, long after, string type)
    {
        foreach (var told in (Values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>() ?? [])
        {
            if (told.Value<long>("seq") <= after || (string?)told["type"] != type) continue;
            (told["type"], _hasChanged) = (NothingToTell, true);
        }
    }

    /// <param name="pushed">The message, which gets its number here. Null deletes all messages and keeps only the last number.</param>
    /// <param name="after">The last number that is already in use.</param>
    public void Push(ChannelType channel, EventDto? pushed, long after)
    {
        if (Values[ChannelsKey] is not JObject channels) Values[ChannelsKey] = channels = [];
        if (channels[channel.ToString()] is not JArray events) channels[channel.ToString()] = events = [];
        var number = Math.Max(GetLastNumber(channel), after) + 1;
        if (pushed is null) events.Clear();
        pushed ??= new() { type = NothingToTell };
        pushed.seq = number;
        events.Add(ServerJson.ToToken(pushed));
        DropOldest(events, LettersOfChannel, CountLetters);
        _hasChanged = true;
    }
}

/// <summary>Stores long texts in files of their own, so that they aren't written again with each change.</summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
public sealed class LocalTexts(string? folder)
{
    private readonly Dictionary<string, string> _texts = [];

    /// <returns>Whether the text was stored.</returns>
    public bool Keep(string id, string text)
    {
        if (folder is not null) return NetworkFile.Write(PathOf(id), text);
        _texts[id] = text;
        return true;
    }

    public string? Find(string id) => folder is null ? _texts.GetValueOrDefault(id) : NetworkFile.Find(PathOf(id));

    public void Drop(string id)
    {
        if (folder is null) _texts.Remove(id);
        else SaveLoad.Delete(PathOf(id));
    }

    private string PathOf(string id) => Path.Combine(folder!, $"{id}.txt");
}
