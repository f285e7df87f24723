namespace KalnMeta;

/// <summary>The phase in which guilds choose their defence.</summary>
public interface IGuildWarPreparationPhaseProgression : IGuildWarsSharedState
{
    bool IsPreparationPhaseActive();
    void OnPreparationPhaseCheatRemoved(LiveEventId liveEventId);
}
