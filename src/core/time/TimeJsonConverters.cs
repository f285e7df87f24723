/*
 * Reads and writes structs that wrap a long as plain JSON integers. Each sealed converter hands
 * its open generic type to LongJsonConverter, which then accepts every closed form of it. Writing
 * relies on ILongConvertible and reading on a public constructor that takes a long, so a type
 * served here needs both.
 */
using System.Collections.Concurrent;
using System.Globalization;
using Newtonsoft.Json;

namespace KalnCore;

public interface ILongConvertible
{
    long ToLong();
}

/// <summary>Writes a time as its bare count.</summary>
public sealed class TimeJsonConverter() : LongJsonConverter(typeof(Time<>));

/// <summary>Writes a time stamp as its bare count.</summary>
public sealed class TimestampJsonConverter() : LongJsonConverter(typeof(Timestamp<,>));

public abstract class LongJsonConverter(Type genericType) : JsonConverter
{
    /// <summary>
    /// Shared by both converters and keyed by the closed type, such as Time&lt;Seconds&gt;, so the
    /// reflection lookup is not repeated for each value.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, Func<long, object>> _constructors = new();

    public override bool CanConvert(Type objectType)
    {
        var type = Nullable.GetUnderlyingType(objectType) ?? objectType;
        return type.IsGenericType && type.GetGenericTypeDefinition() == genericType;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value == null) writer.WriteNull();
        else writer.WriteValue(((ILongConvertible)value).ToLong());
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        // Fractions and quoted numbers are refused too, since their tokens are not Integer.
        if (reader.TokenType != JsonToken.Integer)
            throw new InvalidCastException($"{reader.Path} must be an integer, not {reader.TokenType}");
        var count = Convert.ToInt64(reader.Value, CultureInfo.InvariantCulture);
        return _constructors.GetOrAdd(Nullable.GetUnderlyingType(objectType) ?? objectType, MakeConstructor)(count);
    }

    private static Func<long, object> MakeConstructor(Type type)
    {
        // Asking for the long parameter matters for Timestamp, which also has a constructor that
        // takes a Time.
        var constructor = type.GetConstructor([typeof(long)])!;
        return value => constructor.Invoke([value]);
    }
}
