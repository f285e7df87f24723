namespace KalnMeta;

/// <summary>A time slot whose start and end are optional. At the moment of its end, both InSlot and HasEnded are true.</summary>
public record struct TimeSlot(DateTime? start, DateTime? end)
{
    public readonly bool InSlot(DateTime time) => HasStarted(time) && (end == null || time <= end);
    public readonly bool HasStarted(DateTime time) => start == null || time >= start;
    public readonly bool HasEnded(DateTime time) => end != null && time >= end;

    /// <summary>The length of the slot; zero when the start or the end is missing.</summary>
    public readonly TimeSpan GetTimespan() => end - start ?? TimeSpan.Zero;

    public override readonly string ToString() => $"start: {start}, end: {end}";
}
