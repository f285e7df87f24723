using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>Something that the home screen can show in its row of cards.</summary>
public interface IPointOfInterestCarouselData;

/// <summary>A live event of the player. Whether it is announced, active or over follows from its times alone.</summary>
public class LiveEventProgressionData : IPointOfInterestCarouselData
{
    public LiveEventId liveEventId;
    public LiveEventConfigId liveEventConfigId;
    public DateTime? visibleUntil;
    public TimeSlot activeTimeSlot;
    public List<LiveEventProgressionDataModule>? components;
    /// <summary>Whether the player has opened the event.</summary>
    public bool started;
    public bool claimed;

    public List<T> GetAllComponents<T>() => components?.OfType<T>().ToList() ?? [];
    public T? GetComponent<T>() where T : class => components?.OfType<T>().FirstOrDefault();
    public T? GetComponent<T>(LiveEventComponentUuid uuid) where T : class => components?.Find(module => module.uuid == uuid && module is T) as T;
    public bool TryGetComponent<T>([NotNullWhen(true)] out T? module) where T : class => (module = GetComponent<T>()) != null;
    public bool TryGetComponent<T>(LiveEventComponentUuid uuid, [NotNullWhen(true)] out T? module) where T : class => (module = GetComponent<T>(uuid)) != null;
    public bool HasComponent<T>() => components?.Exists(module => module is T) == true;

    public void AddComponent(LiveEventProgressionDataModule? module)
    {
        if (module != null) (components ??= []).Add(module);
    }

    public LiveEventState GetState(ITimeSource timeSource)
    {
        DateTime now = timeSource.GetServerTimeUtcAsDateTime();
        if (now < activeTimeSlot.start) return LiveEventState.Teaser;
        if (activeTimeSlot.InSlot(now)) return LiveEventState.Active;
        return now <= visibleUntil ? LiveEventState.Grace : LiveEventState.Inactive;
    }

    // These times are never negative, and 0 for an event without such a limit.

    public TimeSpan GetTimeLeft(ITimeSource timeSource) => Between(timeSource.GetServerTimeUtcAsDateTime(), activeTimeSlot.end);
    public TimeSpan GetVisibleTimeLeft(ITimeSource timeSource) => Between(timeSource.GetServerTimeUtcAsDateTime(), visibleUntil);
    public TimeSpan GetTeaserTimeLeft(ITimeSource timeSource) => Between(timeSource.GetServerTimeUtcAsDateTime(), activeTimeSlot.start);
    public TimeSpan GetTimePassed(ITimeSource timeSource) => Between(activeTimeSlot.start, timeSource.GetServerTimeUtcAsDateTime());
    public TimeSpan GetTotalTime(ITimeSource timeSource) => HasEndTime() ? Between(activeTimeSlot.start, activeTimeSlot.end) : GetTimePassed(timeSource);

    /// <summary>The present week or day, and the number of whole ones. In a shorter last one the first number exceeds the second, and pages then show neither.</summary>
    public (int Current, int Total) GetPeriod(ITimeSource timeSource, int days) =>
        ((int)(GetTimePassed(timeSource).TotalDays / days) + 1, (int)(GetTotalTime(timeSource).TotalDays / days));

    public int GetTotalDays() => Between(activeTimeSlot.start, activeTimeSlot.end).Days;
    public bool HasEndTime() => activeTimeSlot.end != null;
    public DateTime? GetEndTime() => activeTimeSlot.end;
    public bool HasActiveTimeLeft(ITimeSource timeSource) => GetTimeLeft(timeSource) > TimeSpan.Zero;

    /// <summary>The id of the event's ranking, which is the event's own id.</summary>
    public string? GetLeaderboardId() => liveEventId.GetStringValue();

    public override string ToString() => $"LiveEventProgressionData({liveEventId} {liveEventConfigId})";

    private static TimeSpan Between(DateTime? from, DateTime? until) => until - from is { } time && time > TimeSpan.Zero ? time : TimeSpan.Zero;
}

public static class LiveEventExtensions
{
    public static bool HasComponent<T>(this List<LiveEventProgressionData>? liveEvents) => liveEvents?.Exists(liveEvent => liveEvent.HasComponent<T>()) == true;
}
