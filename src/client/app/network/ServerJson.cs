using System.Globalization;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>How records go to a server and come back: keys as the members are called, enumerations by name, times as milliseconds since 1970, nothing for what is absent.</summary>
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

    /// <summary>What a converter throws over a text that is no such record, besides what the reader does.</summary>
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
