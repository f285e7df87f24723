using System.ComponentModel;
using System.Globalization;
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>An identifier made of one text.</summary>
public interface IStringConvertible
{
    string? GetStringValue();
}

public static class IStringConvertibleExtensions
{
    public static bool IsNullOrEmpty(this IStringConvertible convertible) => string.IsNullOrEmpty(convertible.GetStringValue());

    /// <summary>The text form of a typed identifier: [OfferGUID:"abc"], or [OfferGUID:null].</summary>
    public static string ToIdentifierText<T>(this T identifier) where T : IStringConvertible =>
        identifier.GetStringValue() is { } value ? $"[{typeof(T).Name}:\"{value}\"]" : $"[{typeof(T).Name}:null]";
}

public static class JsonSerializationHelper
{
    /// <summary>
    /// True for a JSON null: <paramref name="result"/> is then empty for an optional type and a default value for a plain one.
    /// False when there is a value, which the converter has to read itself.
    /// </summary>
    public static bool HandleNullableType<T>(JsonReader reader, Type objectType, out T? result) where T : struct
    {
        result = null;
        if (reader.Value != null || reader.TokenType != JsonToken.Null) return false;
        if (Nullable.GetUnderlyingType(objectType) == null) result = default(T);
        return true;
    }
}

/// <summary>Writes an identifier as its text.</summary>
public abstract class StringJsonConverter<T> : JsonConverter where T : struct, IStringConvertible
{
    public override bool CanConvert(Type objectType) => typeof(T).IsAssignableFrom(objectType);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        writer.WriteValue(((IStringConvertible?)value)?.GetStringValue());

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (JsonSerializationHelper.HandleNullableType<T>(reader, objectType, out var result)) return result;
        if (reader.Value == null) throw new JsonSerializationException($"{reader.Path}: {reader.TokenType} is no {typeof(T).Name}");
        return MakeObject(Convert.ToString(reader.Value, CultureInfo.InvariantCulture));
    }

    protected abstract T MakeObject(string? value);
}

/// <summary>Writes an identifier or index as its number. A text with digits reads as well.</summary>
public abstract class NumberJsonConverter<T>(string name, Func<int, T> make, Func<T, int> getValue) : JsonConverter where T : struct
{
    public override bool CanConvert(Type objectType) => objectType == typeof(T) || objectType == typeof(T?);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value is T number) writer.WriteValue(getValue(number));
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

/// <summary>Lets an identifier be the key of a dictionary in JSON.</summary>
public abstract class StringTypeConverter<T> : TypeConverter where T : IStringConvertible
{
    public override bool CanConvertFrom(ITypeDescriptorContext? context, Type sourceType) => sourceType == typeof(string);

    public override object? ConvertFrom(ITypeDescriptorContext? context, CultureInfo? culture, object value) => MakeObject((string)value);

    public override object? ConvertTo(ITypeDescriptorContext? context, CultureInfo? culture, object? value, Type destinationType) =>
        value is IStringConvertible convertible
            ? convertible.GetStringValue()
            : throw new InvalidCastException($"{value?.GetType().Name ?? "null"} is not {nameof(IStringConvertible)}");

    protected abstract T MakeObject(string? value);
}
