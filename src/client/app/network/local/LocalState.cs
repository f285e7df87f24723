using System.Runtime.CompilerServices;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>What the local back end remembers, in one file. The former one stays beside it; one that cannot be read is set aside, and a new state begins from what the player has.</summary>
/// <param name="folder">Relative to the data folder; without one nothing is kept.</param>
internal sealed class LocalState
{
    private const string FileName = "localbackend.json", VersionKey = "version", SeenKey = "seen", ChannelsKey = "channels", SeedKey = "seed", NothingToTell = "Dummy";
    private const int Version = 1, MostKept = 200;

    /// <summary>All of it is written again with every change. A game that was killed asks for what it was told since it was saved.</summary>
    private const int LettersOfSeen = 60_000, LettersOfChannel = 250_000;

    /// <summary>However long they are: so many events go to the server at once.</summary>
    private const int LeastKept = 20;

    private readonly string? _folder;
    private bool _hasChanged;

    /// <summary>What was answered never changes, and writing all of it only to count takes longer than the answer.</summary>
    private readonly ConditionalWeakTable<JToken, object> _lettersOfSeen = new();

    /// <summary>By key; each feature has its own.</summary>
    public JObject Values { get; }
    public LocalTexts Texts { get; }

    public LocalState(string? folder)
    {
        (_folder, Texts) = (folder, new(folder is null ? null : Path.Combine(folder, "texts")));
        Values = (folder is null ? null : Read(PathOf("")) ?? Read(PathOf(NetworkFile.BackupEnding))) ?? [];
        if (Values[SeedKey] is null) (Values[SeedKey], _hasChanged) = (Seeds.Next().ToString(), true);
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
                // A newer game has written it, which may want it back.
                if (isWhole && (int?)values[VersionKey] is >= 1 and <= Version) return values;
            }
            catch (Exception e) when (ServerJson.IsUnreadable(e))
            {
                // It is set aside below.
            }
            NetworkFile.SetAside(name, text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{name} cannot be read: {e.Message}");
        }
        return null;
    }

    /// <summary>Nothing when nothing has changed. What could not be written goes with the next answer.</summary>
    public void Write()
    {
        if (_hasChanged) _hasChanged = _folder is not null && !NetworkFile.Write(PathOf(""), SavedDataDigest.Add(Values.ToString(Formatting.None)), keepsBackup: true);
    }

    public void Take(IReadOnlyDictionary<string, JToken> changes)
    {
        foreach (var (key, value) in changes)
        {
            if (JToken.DeepEquals(Values[key], value)) continue;
            (Values[key], _hasChanged) = (value, true);
        }
    }

    /// <summary>All but what makes sure that nothing is told twice.</summary>
    public void Forget()
    {
        foreach (var value in Values.Properties().Where(it => it.Name is not (VersionKey or SeenKey or ChannelsKey or SeedKey)).ToList()) value.Remove();
        _hasChanged = true;
    }

    // Events that come twice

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

    // Events that nobody has asked for, numbered without gaps

    public long GetLastNumber(ChannelType channel) => GetLastNumber(Values, channel);
    public static long GetLastNumber(JObject values, ChannelType channel) => (values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>().LastOrDefault()?.Value<long>("seq") ?? 0;

    public IEnumerable<EventDto> GetPushed(ChannelType channel, long after) =>
        (Values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>().Where(it => it.Value<long>("seq") > after).Select(it => it.ToObject<EventDto>(ServerJson.Serializer)!) ?? [];

    /// <summary>The clock was ahead and was set back since: all that was told in a channel moves back together, so that it is as old as it was, and what is told from now on comes after it.</summary>
    public void MoveBack(ChannelType channel, long now)
    {
        const string Time = "timestamp";
        var events = (Values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>().Where(it => it.Value<long?>(Time) > 0).ToList() ?? [];
        var ahead = events.Select(it => it.Value<long>(Time)).DefaultIfEmpty().Max() - now;
        if (ahead <= 0) return;
        foreach (var told in events) told[Time] = told.Value<long>(Time) - ahead;
        _hasChanged = true;
    }

    /// <summary>These events only move the number on when they come again.</summary>
    public void Silence(ChannelType channel, long after, string type)
    {
        foreach (var told in (Values[ChannelsKey]?[channel.ToString()] as JArray)?.OfType<JObject>() ?? [])
        {
            if (told.Value<long>("seq") <= after || (string?)told["type"] != type) continue;
            (told["type"], _hasChanged) = (NothingToTell, true);
        }
    }

    /// <param name="pushed">Gets its number. None forgets what was pushed, and leaves only the last number.</param>
    /// <param name="after">Numbers up to this one are taken.</param>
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

/// <summary>What is too long to be written again with every change: each text has a file of its own.</summary>
/// <param name="folder">Relative to the data folder; without one nothing is kept.</param>
public sealed class LocalTexts(string? folder)
{
    private readonly Dictionary<string, string> _texts = [];

    /// <returns>Whether it can be found from now on.</returns>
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
