namespace KalnMeta;

/// <summary>The event at the summoning portal.</summary>
public interface ISummoningPortalEventProgression
{
    bool HasAnyActivePortalEvent();
}
