using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>Reads and writes JSON with the system's settings.</summary>
public static class Json
{
    /// <summary>How <see cref="SerializeIgnoreDefaults"/> writes dates. The start-up sets it before anything is loaded.</summary>
    public static DateFormatHandling DateFormatHandling { get; set; } = DateFormatHandling.IsoDateFormat;

    /// <summary>Parses JSON. A failure is logged with <paramref name="logHint"/> and thrown again.</summary>
    public static T? DeserializeObject<T>(string json, string logHint, params JsonConverter[] converters) =>
        Read(() => JsonConvert.DeserializeObject<T>(json, new JsonSerializerSettings { Converters = converters, DateFormatHandling = DateFormatHandling }), logHint);

    /// <summary>Runs a reader of the caller's own. A failure is logged and thrown again as well.</summary>
    public static T? Read<T>(Func<T?> read, string logHint)
    {
        try
        {
            return read();
        }
        catch (Exception e)
        {
            QMLogger.LogError($"Failed to deserialize object {logHint} because: {e.Message}");
            throw;
        }
    }

    /// <summary>Leaves out every member that holds its type's default value.</summary>
    public static string SerializeIgnoreDefaults<T>(T data, bool format = false) =>
        JsonConvert.SerializeObject(data, Formatting(format), new JsonSerializerSettings
        {
            DefaultValueHandling = DefaultValueHandling.Ignore,
            DateFormatHandling = DateFormatHandling,
        });

    /// <summary>Writes all members; dates always in the ISO form.</summary>
    public static string SerializeObject<T>(T data, bool format = false) => JsonConvert.SerializeObject(data, Formatting(format));

    private static Formatting Formatting(bool format) => format ? Newtonsoft.Json.Formatting.Indented : Newtonsoft.Json.Formatting.None;
}

public static class JsonExtensions
{
    /// <summary>True for a missing or null token, an array or object without elements, and the empty text.</summary>
    public static bool IsNullOrEmpty(this JToken? token) => token switch
    {
        null => true,
        JContainer container => !container.HasValues,
        JValue { Type: JTokenType.String } text => ((string?)text.Value)?.Length is null or 0,
        _ => token.Type == JTokenType.Null,
    };
}
