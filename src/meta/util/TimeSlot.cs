namespace KalnMeta;

/// <summary>A time with an optional start and end. At its end it is still in the slot, and has ended.</summary>
public record struct TimeSlot(DateTime? start, DateTime? end)
{
    public readonly bool InSlot(DateTime time) => HasStarted(time) && (end == null || time <= end);
    public readonly bool HasStarted(DateTime time) => start == null || time >= start;
    public readonly bool HasEnded(DateTime time) => end != null && time >= end;

    /// <summary>Zero unless it has both ends.</summary>
    public readonly TimeSpan GetTimespan() => end - start ?? TimeSpan.Zero;

    public override readonly string ToString() => $"start: {start}, end: {end}";
}
