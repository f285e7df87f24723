using System.Diagnostics.CodeAnalysis;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Tells now and then how fast the game runs and how much memory it takes.</summary>
public sealed class PerformanceTracker(ITrackingService tracking, CommonTrackingEventsService common)
{
    private const double SecondsBetween = 120;

    private double _began = -1, _last, _longest;
    private int _frames;

    /// <summary>Once a frame.</summary>
    /// <param name="now">Seconds since any moment.</param>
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

/// <summary>Tells which reminders the player has seen.</summary>
public sealed class LocalNotificationTracker(ITracking tracking)
{
    /// <param name="fireTimeMs">When it was due. Nobody has to know when somebody was away.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "Whoever reminds knows both.")]
    public void TrackLocalNotification(string id, long fireTimeMs) => tracking.OnLocalNotificationShown(id);
}

/// <summary>Those who watch the game for its makers.</summary>
public sealed class GameTrackingServices(ITracking tracking, ITrackingService service, CommonTrackingEventsService common)
{
    public readonly SocialTracker socialTracker = new(tracking);
    public readonly LocalNotificationTracker localNotificationTracker = new(tracking);
    public readonly PerformanceTracker performanceTracker = new(service, common);
}
