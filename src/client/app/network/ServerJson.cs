using System.Globalization;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Converts records for the server: keys are the names of the members, enumerations are written by name, times are milliseconds since 1970, and missing values are left out.</summary>
public static class ServerJson
{
    public static readonly JsonSerializerSettings Settings = new()
    {
        NullValueHandling = NullValueHandling.Ignore, DateParseHandling = DateParseHandling.None, ObjectCreationHandling = ObjectCreationHandling.Replace,
        MaxDepth = 64, Converters = { new StringEnumConverter(), new MillisecondsConverter() },
    };

    public static readonly JsonSerializer Serializer = JsonSerializer.Create(Settings);

    public static JToken ToToken(object value) => value as JToken ?? JToken.FromObject(value, Serializer);
    public static string ToText(object value) => JsonConvert.SerializeObject(value, Settings);

    /// <exception cref="JsonException">It is no such record.</exception>
    public static T? Read<T>(string text) => JsonConvert.DeserializeObject<T>(text, Settings);

    /// <summary>Whether the exception means that a text is no valid record.</summary>
    public static bool IsUnreadable(Exception e) =>
        e is JsonException or FormatException or InvalidCastException or ArgumentException or OverflowException or NullReferenceException or KeyNotFoundException;

    private sealed class MillisecondsConverter : JsonConverter
    {
        public override bool CanConvert(Type type) => type == typeof(DateTime) || type == typeof(DateTime?);

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
            writer.WriteValue(((DateTime)value!).ToMillisSince1970Long());

        public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer) =>
            reader.Value == null ? null : Convert.ToInt64(reader.Value, CultureInfo.InvariantCulture).ToDateTimeUtcFromUnixMs();
    }
}
