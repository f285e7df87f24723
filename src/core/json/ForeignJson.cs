using System.Numerics;
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>
/// Reads what somebody else may have written: recordings, and what is said in live matches. No game writes anything beyond these limits: it was made to freeze, end or fill the one that reads it.
/// They hold for content from elsewhere, too.
/// </summary>
public static class ForeignJson
{
    /// <summary>All sums and products of the rules have room for such numbers.</summary>
    private const double MostOfAnything = 1_000_000;

    /// <summary>Records and lists. The longest battles have some ten thousand, and two letters are enough for one that takes hundreds of bytes.</summary>
    private const int MostRecords = 500_000;

    private static readonly (double, double) _natural = (0, MostOfAnything);

    private static readonly Dictionary<string, (double Least, double Most)> _limits = new(StringComparer.OrdinalIgnoreCase)
    {
        // A unit's power is reckoned from them by roots.
        ["Health"] = _natural, ["Damage"] = _natural, ["Armor"] = _natural, ["FixedArmor"] = _natural, ["Shield"] = _natural, ["CritChance"] = _natural, ["CritDamage"] = _natural,
        ["BlockChance"] = _natural, ["BlockDamage"] = _natural, ["Range"] = _natural, ["Movement"] = _natural,
        ["RngSeed"] = (long.MinValue, long.MaxValue), ["seed"] = (long.MinValue, long.MaxValue),
        ["Timestamp"] = (0, long.MaxValue), ["StartingTimestamp"] = (0, long.MaxValue), ["turnStartedTimestamp"] = (0, long.MaxValue),
        // Milliseconds of some days.
        ["millisSpent"] = (0, 1e9), ["timeBankLeft"] = (0, 1e9),
        ["turnSeconds"] = _natural, ["timeBankSeconds"] = _natural,
        // Each one is shown by itself.
        ["NumberOfMembers"] = (0, 100), ["nrOfMembers"] = (0, 100), ["Hits"] = (0, 100),
    };

    /// <param name="name">Of a member, in any case.</param>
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

        // Members that are numbers are read by these, also where they are written as texts.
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
