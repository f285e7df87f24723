namespace KalnMeta;

/// <summary>A time with an optional start and end. At its end it is still in the slot.</summary>
public record struct TimeSlot(DateTime? start, DateTime? end)
{
    public readonly bool InSlot(DateTime time) => HasStarted(time) && (end == null || time <= end);
    public readonly bool HasStarted(DateTime time) => start == null || time >= start;

    public override readonly string ToString() => $"start: {start}, end: {end}";
}
