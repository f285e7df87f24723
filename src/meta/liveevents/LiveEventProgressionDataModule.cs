using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A part of a live event of the player. Features find theirs by its class.</summary>
[JsonConverter(typeof(LiveEventProgressionDataComponentJsonConverter))]
public abstract class LiveEventProgressionDataModule
{
    /// <summary>How the event is shown.</summary>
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

    /// <summary>Called once, after the module came from the server.</summary>
    public virtual void Init(LiveEventId liveEventId, Contract contract) { }
}

public class UnknownEventModuleData : LiveEventProgressionDataModule;
