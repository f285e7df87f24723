namespace KalnMeta;

/// <summary>The phase in which guilds fight.</summary>
public interface IGuildWarPhaseProgression : IGuildWarsSharedState
{
    bool IsGuildWarActive();
    void OnWarPhaseCheatRemoved(LiveEventId liveEventId);
}
