namespace KalnMeta;

/// <summary>What live events count.</summary>
public interface ITrackerProgression : IQuestEventHandler
{
    /// <summary>Hands over what the server does not know yet, to be sent with the next event.</summary>
    List<TrackerChangeDto> ClaimTrackerChanges();
}
