namespace KalnMeta;

/// <summary>The live events of the player, as the server ordered them.</summary>
public class LiveEventsProgressionData
{
    public List<LiveEventProgressionData> liveEvents = [];
    /// <summary>Offers that are over for the player.</summary>
    public List<LiveEventId> _completedOffers = [];

    public void Reset(bool resetUnsyncedValues)
    {
        liveEvents.Clear();
        _completedOffers.Clear();
    }
}
