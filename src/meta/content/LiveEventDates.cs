namespace KalnMeta;

/// <summary>One occurrence of a live event in the content's calendar.</summary>
/// <param name="Name">The name of the event's family.</param>
public record LiveEventDates(string Name, LiveEventFamilyDto Family, DateTime Start)
{
    /// <summary>The day on which the calendar begins, a Monday.</summary>
    public static readonly DateTime FirstDay = new(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public DateTime? End => Family.days is { } days ? Start.AddDays(days) : null;

    /// <summary>The event disappears a second early; otherwise it would still be there when the next one of its kind is announced.</summary>
    public DateTime? VisibleUntil => End?.AddDays(Family.daysToCollect).AddSeconds(-1);

    private DateTime VisibleFrom => Start.AddDays(-Family.announcedDays);

    public bool IsVisible(DateTime now) => !IsToCome(now) && !(now > VisibleUntil);

    /// <summary>Whether the event has not even been announced.</summary>
    public bool IsToCome(DateTime now) => now < VisibleFrom;

    /// <summary>The events that players see at a time.</summary>
    public static IEnumerable<LiveEventDates> GetSeen(ServerContentDto content, DateTime now) =>
        content.liveEvents.Select(it => GetLast(it.Key, it.Value, now)).OfType<LiveEventDates>().Where(it => it.IsVisible(now) && !it.HasToWait(content, now));

    /// <returns>The next start of the family's event; null when there is none.</returns>
    public static DateTime? GetNextStart(LiveEventFamilyDto family, DateTime now)
    {
        if (family.firstDay is not { } first) return null;
        var start = FirstDay.AddDays(first);
        if (start > now) return start;
        return family.everyDays > 0 ? start.AddDays((Math.Floor((now - start).TotalDays / family.everyDays) + 1) * family.everyDays) : null;
    }

    /// <summary>The event of a kind that runs now, or the next one. It is null if none comes within a year.</summary>
    public static LiveEventDates? FindNext(ServerContentDto content, LiveEventModuleType type, DateTime now) => Enumerable.Range(0, 366).Select(day => now.AddDays(day)).SelectMany(at => GetSeen(content, at)
        .Where(it => it.Start <= at && !(at >= it.End) && it.Family.modules.Exists(module => (string?)module["type"] == type.ToString()))).FirstOrDefault();

    /// <summary>Whether another event takes this one's place. An event that would be cut short by the other does not begin at all.</summary>
    private bool HasToWait(ServerContentDto content, DateTime now)
    {
        var until = VisibleUntil ?? now;
        return content.liveEvents.Where(it => it.Value.insteadOf == Name).Select(it => GetLast(it.Key, it.Value, until)).OfType<LiveEventDates>()
            .Any(other => other.VisibleFrom <= until && !(other.VisibleUntil < VisibleFrom));
    }

    /// <returns>The last occurrence that has been announced; null for a family without a calendar.</returns>
    private static LiveEventDates? GetLast(string name, LiveEventFamilyDto family, DateTime now)
    {
        if (family.firstDay is not { } first) return null;
        var start = FirstDay.AddDays(first);
        if (family.everyDays > 0) start = start.AddDays(Math.Floor(((now - start).TotalDays + family.announcedDays) / family.everyDays) * family.everyDays);
        return new(name, family, start);
    }
}
