using System.Numerics;
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>
/// Reads JSON that others may have written: recordings, messages of live matches, and content from elsewhere. No unmodified game writes values beyond the limits here, so a text with such values is refused: it is probably meant to freeze or crash the game that reads it.
/// </summary>
public static class ForeignJson
{
    /// <summary>The limit for all numbers without a limit of their own. Sums and products of such numbers do not overflow in the rules.</summary>
    private const double MostOfAnything = 1_000_000;

    /// <summary>The most records and lists in one text. The longest battles have about ten thousand. A record can be written with two letters, but takes hundreds of bytes in memory.</summary>
    private const int MostRecords = 500_000;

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
        using Reader reader = new(json);
        var serializer = JsonSerializer.CreateDefault(settings);
        serializer.CheckAdditionalContent = true;
        return serializer.Deserialize<T>(reader);
    }

    private sealed class Reader(string json) : JsonTextReader(new StringReader(json))
    {
        private int _records;
        private string _name = "";

        public override bool Read()
        {
            var hasRead = base.Read();
            Check();
            return hasRead;
        }

        // The serializer calls these methods for members that are numbers, even for numbers that are written as texts.
        public override int? ReadAsInt32() => Checked(base.ReadAsInt32());
        public override double? ReadAsDouble() => Checked(base.ReadAsDouble());
        public override decimal? ReadAsDecimal() => Checked(base.ReadAsDecimal());

        private T Checked<T>(T value)
        {
            Check();
            return value;
        }

        private void Check()
        {
            if (TokenType == JsonToken.PropertyName) _name = (string)Value!;
            else if (TokenType is JsonToken.StartObject or JsonToken.StartArray && ++_records > MostRecords) throw new InvalidDataException("No game writes so much.");
            else if (TokenType is JsonToken.Integer or JsonToken.Float && !IsPossible(_name, Value is BigInteger huge ? (double)huge : Convert.ToDouble(Value)))
                throw new InvalidDataException($"No game writes {Value} for '{_name}'.");
        }
    }
}
