namespace KalnMeta;

/// <summary>Turns what the player does into points of live events.</summary>
public interface ITrackerProgression : IQuestEventHandler
{
    /// <summary>To be called once the units exist.</summary>
    void Init(IUnitProgression unitProgression);

    /// <summary>For the server. Each is handed out once.</summary>
    List<TrackerChangeDto> ClaimTrackerChanges();
}
