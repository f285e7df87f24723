namespace KalnMeta;

/// <summary>A live event of the player.</summary>
public class LiveEventProgressionData
{
    public LiveEventId liveEventId;
    public LiveEventConfigId liveEventConfigId;
    public DateTime? visibleUntil;
    public TimeSlot activeTimeSlot;
    public List<LiveEventProgressionDataModule>? components;
    /// <summary>The player has opened it.</summary>
    public bool started;
    public bool claimed;

    public override string ToString() => $"LiveEventProgressionData({liveEventId} {liveEventConfigId})";
}
