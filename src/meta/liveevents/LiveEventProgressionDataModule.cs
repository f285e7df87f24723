using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A part of a live event. Each feature finds its own by the class.</summary>
[JsonConverter(typeof(LiveEventProgressionDataComponentJsonConverter))]
public abstract class LiveEventProgressionDataModule
{
    /// <summary>The configuration of the event's look.</summary>
    public class Config
    {
        public string? VisualId;
        public string? TitleLocaKey;
        public string? SubtitleLocaKey;
        public string? LongDescriptionLocaKey;
        public string? ShortDescriptionLocaKey;
        public string? PreviewSubtitleLocaKey;
        public string? PreviewTitleLocaKey;
    }

    public LiveEventComponentUuid uuid;
    public LiveEventModuleType type;
    public Config? config;
    public LiveEventConfigId? liveEventConfigId;

    /// <summary>Called once, after the module has come from the server.</summary>
    public virtual void Init(LiveEventId liveEventId, Contract contract) { }
}

public class UnknownEventModuleData : LiveEventProgressionDataModule;
