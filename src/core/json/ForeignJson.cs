using System.Buffers;
using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>
/// Reads JSON that others may have written: recordings, messages of live matches, and content from elsewhere. No unmodified game writes values beyond the limits here, so a text with such values is refused: it is probably meant to freeze or crash the game that reads it.
/// </summary>
public static class ForeignJson
{
    /// <summary>The limit for all numbers without a limit of their own. Sums and products of such numbers do not overflow in the rules.</summary>
    private const double MostOfAnything = 1_000_000;

    /// <summary>The most records and lists in one text. The longest battles have about ten thousand, those for testing all abilities 200,000. A record can be written with two letters, but takes hundreds of bytes in memory.</summary>
    private const int MostRecords = 500_000;

    /// <summary>The most names, values and records in one text. Battles for testing all abilities have more than three million.</summary>
    private const int MostParts = 6_000_000;

    /// <summary>The same for a part of the text that is read into a tree, which takes up to ten times as much memory. Only messages are read that way, and the longest have some hundreds.</summary>
    private const int MostPartsInTree = 200_000;

    private const int LongestReason = 500, LongestNumber = 10_000;
    private static readonly SearchValues<char> _numberLetters = SearchValues.Create("0123456789.+-xXabcdefABCDEF");

    private static readonly (double, double) _natural = (0, MostOfAnything);

    private static readonly Dictionary<string, (double Least, double Most)> _limits = new(StringComparer.OrdinalIgnoreCase)
    {
        // The power of a unit is calculated from the roots of these values, so they must not be negative.
        ["Health"] = _natural, ["Damage"] = _natural, ["Armor"] = _natural, ["FixedArmor"] = _natural, ["Shield"] = _natural, ["CritChance"] = _natural, ["CritDamage"] = _natural,
        ["BlockChance"] = _natural, ["BlockDamage"] = _natural, ["Range"] = _natural, ["Movement"] = _natural,
        ["RngSeed"] = (long.MinValue, long.MaxValue), ["seed"] = (long.MinValue, long.MaxValue),
        ["Timestamp"] = (0, long.MaxValue), ["StartingTimestamp"] = (0, long.MaxValue), ["turnStartedTimestamp"] = (0, long.MaxValue),
        // A few days in milliseconds.
        ["millisSpent"] = (0, 1e9), ["timeBankLeft"] = (0, 1e9),
        ["turnSeconds"] = _natural, ["timeBankSeconds"] = _natural,
        // Each member and each hit is displayed by itself, so their number must be small.
        ["NumberOfMembers"] = (0, 100), ["nrOfMembers"] = (0, 100), ["Hits"] = (0, 100),
    };

    /// <param name="name">The name of the JSON member, in upper or lower case.</param>
    public static bool IsPossible(string name, double number)
    {
        var (least, most) = _limits.GetValueOrDefault(name, (-MostOfAnything, MostOfAnything));
        return number >= least && number <= most;
    }

    /// <exception cref="JsonException">It is no JSON of this kind.</exception>
    /// <exception cref="InvalidDataException">No game writes this.</exception>
    public static T? Read<T>(string json, JsonSerializerSettings? settings = null)
    {
        for (var at = 0; at + LongestNumber <= json.Length; at += LongestNumber)
            if (!json.AsSpan(at, LongestNumber).ContainsAnyExcept(_numberLetters)) throw new InvalidDataException("No game writes such a number.");
        using Reader reader = new(json);
        var serializer = JsonSerializer.CreateDefault(settings);
        serializer.CheckAdditionalContent = true;
        // No game writes references between records, which could lead in circles.
        serializer.MetadataPropertyHandling = MetadataPropertyHandling.Ignore;
        try { return serializer.Deserialize<T>(reader); }
        // The message repeats what could not be read, which may be the whole text.
        catch (JsonException e) when (e.Message.Length > LongestReason) { throw new JsonReaderException($"{e.Message[..LongestReason]}…"); }
    }

    /// <summary>Reads the object that begins here. If the text is from others, the limits hold for the tree as well.</summary>
    internal static JTokenReader ReadTree(JsonReader reader) => reader is Reader foreign ? foreign.ReadTree() : new(JObject.Load(reader));

    /// <summary>Counts and checks what is read. Texts within the text count as well, because messages are written as such and are read later.</summary>
    private sealed class Limits
    {
        private int _records, _parts;
        private string _name = "";

        /// <summary>The number of parts at which the present tree is too large.</summary>
        private int _end = MostParts;

        public void BeginTree() => _end = Math.Min(MostParts, _parts + MostPartsInTree);
        public void EndTree() => _end = MostParts;

        public void Count(JsonReader reader)
        {
            _parts++;
            if (reader.TokenType is JsonToken.StartObject or JsonToken.StartArray) _records++;
            else if (reader is { TokenType: JsonToken.String, Value: string text } && text.StartsWith('{'))
            {
                var records = text.Count('{') + text.Count('[');
                _records += records;
                _parts += records + text.Count(',');
            }
            if (_records > MostRecords || _parts > _end) throw new InvalidDataException("No game writes so much.");
            Check(reader);
        }

        public void Check(JsonReader reader)
        {
            if (reader.TokenType == JsonToken.PropertyName) _name = (string)reader.Value!;
            else if (reader.TokenType is JsonToken.Integer or JsonToken.Float && !IsPossible(_name, reader.Value is BigInteger huge ? (double)huge : Convert.ToDouble(reader.Value)))
                throw new InvalidDataException($"No game writes {reader.Value} for '{_name}'.");
        }
    }

    private sealed class Reader(string json) : JsonTextReader(new StringReader(json))
    {
        // Replacing a member takes the longer the more there are.
        private static readonly JsonLoadSettings _loading = new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error };

        private readonly Limits _limits = new();

        public JTokenReader ReadTree()
        {
            _limits.BeginTree();
            var tree = JObject.Load(this, _loading);
            _limits.EndTree();
            return new Tree(tree);
        }

        public override bool Read()
        {
            var hasRead = base.Read();
            _limits.Count(this);
            return hasRead;
        }

        // The serializer calls these methods for members of such types, even for numbers that are written as texts.
        public override bool? ReadAsBoolean() => Counted(base.ReadAsBoolean());
        public override byte[]? ReadAsBytes() => Counted(base.ReadAsBytes());
        public override DateTime? ReadAsDateTime() => Counted(base.ReadAsDateTime());
        public override DateTimeOffset? ReadAsDateTimeOffset() => Counted(base.ReadAsDateTimeOffset());
        public override string? ReadAsString() => Counted(base.ReadAsString());
        public override int? ReadAsInt32() => Counted(base.ReadAsInt32());
        public override double? ReadAsDouble() => Counted(base.ReadAsDouble());
        public override decimal? ReadAsDecimal() => Counted(base.ReadAsDecimal());

        private T Counted<T>(T value)
        {
            _limits.Count(this);
            return value;
        }
    }

    private sealed class Tree(JObject json) : JTokenReader(json)
    {
        private readonly Limits _limits = new();

        public override bool Read()
        {
            var hasRead = base.Read();
            _limits.Check(this);
            return hasRead;
        }

        public override int? ReadAsInt32() => Checked(base.ReadAsInt32());
        public override double? ReadAsDouble() => Checked(base.ReadAsDouble());
        public override decimal? ReadAsDecimal() => Checked(base.ReadAsDecimal());

        private T Checked<T>(T value)
        {
            _limits.Check(this);
            return value;
        }
    }
}
