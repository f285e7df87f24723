using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace KalnCore;

/// <summary>Writes an enumeration as its number.</summary>
public sealed class EnumIntJsonConverter<T> : JsonConverter where T : struct, System.Enum
{
    public override bool CanConvert(Type objectType) => objectType == typeof(T);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        writer.WriteValue(Convert.ToInt32(value, CultureInfo.InvariantCulture));

    public override object ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        var text = Convert.ToString(reader.Value, CultureInfo.InvariantCulture);
        return int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)
            ? System.Enum.ToObject(typeof(T), number)
            : throw new FormatException($"{reader.Path}: '{text}' is no number of {typeof(T).Name}");
    }
}

/// <summary>Writes an enumeration by member name; whatever does not read as a member becomes the fallback member.</summary>
public sealed class DefaultEnumJsonParser : StringEnumConverter
{
    private readonly int _default;

    public DefaultEnumJsonParser() => throw new InvalidOperationException("DefaultEnumJsonParser can only be used with a default value");
    public DefaultEnumJsonParser(int @default) => _default = @default;
    public DefaultEnumJsonParser(object @default) => _default = Convert.ToInt32(@default, CultureInfo.InvariantCulture);

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        try
        {
            return base.ReadJson(reader, objectType, existingValue, serializer);
        }
        catch (Exception)
        {
            reader.Skip();   // past the rest of an array or object, which would otherwise be read as the members after this one
            return System.Enum.ToObject(Nullable.GetUnderlyingType(objectType) ?? objectType, _default);
        }
    }
}
