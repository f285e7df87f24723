using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>How the rewards of a product are laid out.</summary>
public class DynamicRewardLayout
{
    public bool header;
    public bool scroll;
    public string? textLocatorId;
    public string? itemLocatorId;
    public DynamicGridConfig? grid;
    public DynamicRewardLayout? subConfig1;
    public DynamicRewardLayout? subConfig2;
    public string? backgroundPrefab;

    /// <returns>Null for a text that cannot be read.</returns>
    public static DynamicRewardLayout? Parse(string json) => DeserializeObject<DynamicRewardLayout>(json);

    /// <inheritdoc cref="Parse"/>
    public static T? DeserializeObject<T>(string json, params JsonConverter[] converters)
    {
        try
        {
            return JsonConvert.DeserializeObject<T>(json, new JsonSerializerSettings { Converters = converters, DateFormatHandling = DateFormatHandling.IsoDateFormat });
        }
        catch (Exception exception)
        {
            QMLogger.LogError($"Can't deserialize DynamicRewardLayout json: {json}\n{exception.Message}");
            return default;
        }
    }
}

public enum DynamicGridAxis { Horizontal = 0, Vertical = 1 }

public class DynamicGridConfig
{
    /// <summary>The number of columns for the horizontal axis, or of rows for the vertical one.</summary>
    public int fixedCount;
    public DynamicGridAxis fixedAxis;
    public float widthPadding;
    public float heightPadding;
    public float cellAspect = 1;
    public float spacingX;
    public float spacingY;
    public bool scaleToFit;
}
