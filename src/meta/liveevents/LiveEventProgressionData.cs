using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>What the home screen can show one after the other.</summary>
public interface IPointOfInterestCarouselData;

/// <summary>A live event of the player. Its state goes by its times alone.</summary>
public class LiveEventProgressionData : IPointOfInterestCarouselData
{
    public LiveEventId liveEventId;
    public LiveEventConfigId liveEventConfigId;
    public DateTime? visibleUntil;
    public TimeSlot activeTimeSlot;
    public List<LiveEventProgressionDataModule>? components;
    /// <summary>The player has opened it.</summary>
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

    // No time is ever negative, and without the bound it is zero.

    public TimeSpan GetTimeLeft(ITimeSource timeSource) => Between(timeSource.GetServerTimeUtcAsDateTime(), activeTimeSlot.end);
    public TimeSpan GetVisibleTimeLeft(ITimeSource timeSource) => Between(timeSource.GetServerTimeUtcAsDateTime(), visibleUntil);
    public TimeSpan GetTeaserTimeLeft(ITimeSource timeSource) => Between(timeSource.GetServerTimeUtcAsDateTime(), activeTimeSlot.start);
    public TimeSpan GetTimePassed(ITimeSource timeSource) => Between(activeTimeSlot.start, timeSource.GetServerTimeUtcAsDateTime());
    public TimeSpan GetTotalTime(ITimeSource timeSource) => HasEndTime() ? Between(activeTimeSlot.start, activeTimeSlot.end) : GetTimePassed(timeSource);

    /// <summary>Which week or day it is, and how many whole ones there are. In a shorter last one the first number is higher, and pages show neither.</summary>
    public (int Current, int Total) GetPeriod(ITimeSource timeSource, int days) =>
        ((int)(GetTimePassed(timeSource).TotalDays / days) + 1, (int)(GetTotalTime(timeSource).TotalDays / days));

    public int GetTotalDays() => Between(activeTimeSlot.start, activeTimeSlot.end).Days;
    public bool HasEndTime() => activeTimeSlot.end != null;
    public DateTime? GetEndTime() => activeTimeSlot.end;
    public bool HasActiveTimeLeft(ITimeSource timeSource) => GetTimeLeft(timeSource) > TimeSpan.Zero;

    /// <summary>The event's own leaderboard has its id.</summary>
    public string? GetLeaderboardId() => liveEventId.GetStringValue();

    public override string ToString() => $"LiveEventProgressionData({liveEventId} {liveEventConfigId})";

    private static TimeSpan Between(DateTime? from, DateTime? until) => until - from is { } time && time > TimeSpan.Zero ? time : TimeSpan.Zero;
}

public static class LiveEventExtensions
{
    public static bool HasComponent<T>(this List<LiveEventProgressionData>? liveEvents) => liveEvents?.Exists(liveEvent => liveEvent.HasComponent<T>()) == true;
}
