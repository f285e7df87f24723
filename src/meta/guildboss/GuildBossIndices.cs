using System.Globalization;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Counts the tiers of a guild-boss season.</summary>
[JsonConverter(typeof(TierIndexJsonConverter))]
public readonly record struct TierIndex
{
    private readonly int _value;

    public TierIndex(int value) => _value = value;
    public int GetIntValue() => _value;
    public override string ToString() => $"[TierIndex:{_value}]";

    public sealed class TierIndexJsonConverter() : IndexJsonConverter<TierIndex>("tier index", value => new(value), index => index._value);
}

/// <summary>Counts the sets of a tier.</summary>
[JsonConverter(typeof(SetIndexJsonConverter))]
public readonly record struct SetIndex
{
    private readonly int _value;

    public SetIndex(int value) => _value = value;
    public int GetIntValue() => _value;
    public override string ToString() => $"[SetIndex:{_value}]";

    public sealed class SetIndexJsonConverter() : IndexJsonConverter<SetIndex>("set index", value => new(value), index => index._value);
}

/// <summary>Counts the encounters of a set; the boss comes first.</summary>
[JsonConverter(typeof(EncounterIndexJsonConverter))]
public readonly record struct EncounterIndex
{
    private readonly int _value;

    public EncounterIndex(int value) => _value = value;
    public int GetIntValue() => _value;
    public override string ToString() => $"[EncounterIndex:{_value}]";

    public sealed class EncounterIndexJsonConverter() : IndexJsonConverter<EncounterIndex>("encounter index", value => new(value), index => index._value);
}

/// <summary>An index is a JSON integer; a text with digits reads as well.</summary>
public abstract class IndexJsonConverter<T>(string name, Func<int, T> make, Func<T, int> getValue) : JsonConverter where T : struct
{
    public override bool CanConvert(Type objectType) => objectType == typeof(T) || objectType == typeof(T?);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value is T index) writer.WriteValue(getValue(index));
        else writer.WriteNull();
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (JsonSerializationHelper.HandleNullableType<T>(reader, objectType, out var result)) return result;
        return int.TryParse(Convert.ToString(reader.Value, CultureInfo.InvariantCulture), NumberStyles.Integer, CultureInfo.InvariantCulture, out int number)
            ? make(number)
            : throw new FormatException($"Unable to parse {reader.Value} to {name}");
    }
}
