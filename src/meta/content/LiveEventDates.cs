namespace KalnMeta;

/// <summary>One time that a live event comes, by the calendar of the content.</summary>
/// <param name="Name">Of the family.</param>
public record LiveEventDates(string Name, LiveEventFamilyDto Family, DateTime Start)
{
    /// <summary>A Monday.</summary>
    public static readonly DateTime FirstDay = new(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public DateTime? End => Family.days is { } days ? Start.AddDays(days) : null;

    /// <summary>Ends a moment early, or two of a kind would be seen at once when the next one is announced.</summary>
    public DateTime? VisibleUntil => End?.AddDays(Family.daysToCollect).AddSeconds(-1);

    private DateTime VisibleFrom => Start.AddDays(-Family.announcedDays);

    public bool IsVisible(DateTime now) => !IsToCome(now) && !(now > VisibleUntil);

    /// <summary>It is not even announced yet.</summary>
    public bool IsToCome(DateTime now) => now < VisibleFrom;

    /// <summary>Those that are seen at a time.</summary>
    public static IEnumerable<LiveEventDates> GetSeen(ServerContentDto content, DateTime now) =>
        content.liveEvents.Select(it => GetLast(it.Key, it.Value, now)).OfType<LiveEventDates>().Where(it => it.IsVisible(now) && !it.HasToWait(content, now));

    /// <returns>When the calendar has one of the family next. None when it has not.</returns>
    public static DateTime? GetNextStart(LiveEventFamilyDto family, DateTime now)
    {
        if (family.firstDay is not { } first) return null;
        var start = FirstDay.AddDays(first);
        if (start > now) return start;
        return family.everyDays > 0 ? start.AddDays((Math.Floor((now - start).TotalDays / family.everyDays) + 1) * family.everyDays) : null;
    }

    /// <summary>Whether another event comes in its place. One that would be cut short by it does not even begin.</summary>
    private bool HasToWait(ServerContentDto content, DateTime now)
    {
        var until = VisibleUntil ?? now;
        return content.liveEvents.Where(it => it.Value.insteadOf == Name).Select(it => GetLast(it.Key, it.Value, until)).OfType<LiveEventDates>()
            .Any(other => other.VisibleFrom <= until && !(other.VisibleUntil < VisibleFrom));
    }

    /// <returns>The last one whose announcement has begun. None for a family that no calendar tells of.</returns>
    private static LiveEventDates? GetLast(string name, LiveEventFamilyDto family, DateTime now)
    {
        if (family.firstDay is not { } first) return null;
        var start = FirstDay.AddDays(first);
        if (family.everyDays > 0) start = start.AddDays(Math.Floor(((now - start).TotalDays + family.announcedDays) / family.everyDays) * family.everyDays);
        return new(name, family, start);
    }
}
