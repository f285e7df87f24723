namespace KalnMeta;

/// <summary>Turns what the player does into points of live events.</summary>
public interface ITrackerProgression : IQuestEventHandler
{
    /// <summary>Sets the units, which are made later.</summary>
    void Init(IUnitProgression unitProgression);

    /// <summary>The changes that the server has not been told; each is returned once.</summary>
    List<TrackerChangeDto> ClaimTrackerChanges();
}
