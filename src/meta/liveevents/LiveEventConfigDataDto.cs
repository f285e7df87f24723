/*
 * Holds the configuration members common to the kinds of live event; the converter on the base
 * class picks the subclass while reading.
 */
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The configuration of a live event. Each kind of event has a subclass.</summary>
[JsonConverter(typeof(LiveEventConfigDataJsonConverter))]
public abstract class LiveEventConfigDataDto
{
    public LiveEventConfigId eventName;
    /// <summary>
    /// The converter reads this same JSON member to choose the class, while the field keeps the
    /// text as it was sent.
    /// </summary>
    [JsonProperty("eventType")] public string? eventType_webStore;
    [JsonProperty("resourceId")] public string? resourceId_webStore;
    [JsonProperty("theme")] public string? theme_webStore;
    [JsonProperty("visualId")] public string? visualId_webStore;
    [JsonProperty("shopConfigId")] public string? shopConfigId_webStore;
    [JsonProperty("unitRMPMapping")] public List<UnitRealMoneyProductDto>? unitRMPMapping_webStore;
}

public class UnknownLiveEventConfigDataDto : LiveEventConfigDataDto;
