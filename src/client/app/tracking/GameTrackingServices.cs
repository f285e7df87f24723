using System.Diagnostics.CodeAnalysis;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Reports the frame rate and the use of memory from time to time.</summary>
public sealed class PerformanceTracker(ITrackingService tracking, CommonTrackingEventsService common)
{
    private const double SecondsBetween = 120;

    private double _began = -1, _last, _longest;
    private int _frames;

    /// <summary>Has to be called once a frame.</summary>
    /// <param name="now">The seconds since a fixed moment.</param>
    public void Update(double now)
    {
        if (_began < 0) (_began, _last) = (now, now);
        (_longest, _last) = (Math.Max(_longest, now - _last), now);
        if (now - _began < SecondsBetween)
        {
            _frames++;
            return;
        }
        common.TrackFps((int)(_frames / (now - _began)), (int)(1 / _longest), "");
        tracking.Track("Memory", new { managedHeapMb = Performance.GetManagedHeapUsedMb(), totalMb = Performance.GetTotalAllocatedMb(), processMb = Performance.GetProcessMb() });
        (_began, _longest, _frames) = (now, 0, 0);
    }
}

/// <summary>Reports which reminders were shown to the player.</summary>
public sealed class LocalNotificationTracker(ITracking tracking)
{
    /// <param name="fireTimeMs">The time at which it was due. It isn't reported, because it would show when the player was away.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "Whoever reminds knows both.")]
    public void TrackLocalNotification(string id, long fireTimeMs) => tracking.OnLocalNotificationShown(id);
}

/// <summary>The services that report the use of the game.</summary>
public sealed class GameTrackingServices(ITracking tracking, ITrackingService service, CommonTrackingEventsService common)
{
    public readonly SocialTracker socialTracker = new(tracking);
    public readonly LocalNotificationTracker localNotificationTracker = new(tracking);
    public readonly PerformanceTracker performanceTracker = new(service, common);
}
