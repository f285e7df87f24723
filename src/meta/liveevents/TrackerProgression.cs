/*
 * Turns the tracker configs of live events into tracker objects, passes quest events to them and
 * collects the points they earn. Synced state, added or removed events and new game config each
 * rebuild the list through CreateTrackers, which asks every ITrackerSource for its configs.
 * Dispatch tells the active trackers, which add points through their source and report to
 * RecordChanges, and ClaimTrackerChanges hands the collected changes out. Init has to come before
 * the first rebuild, because trackers receive the unit progression when they are made.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A source of trackers, which also keeps their points.</summary>
public interface ITrackerSource
{
    TrackerSourceType SourceType { get; }

    /// <returns>The source's total points; null when it did not take them.</returns>
    int? AddPoints(string sourceId, int amount);
    bool IsActive(string sourceId);
    /// <summary>
    /// The keys are the source ids that later go into AddPoints and IsActive; one id can have
    /// several trackers.
    /// </summary>
    Dictionary<string, List<ATrackerConfig>> GetConfigs();
}

/// <summary>Makes the trackers again whenever events change. Which of them are active is asked each time something happens.</summary>
public sealed class TrackerProgression : AQuestEventDispatcher, ITrackerProgression
{
    /// <summary>
    /// Has the shape of ITrackerSource.AddPoints, so a tracker gets only the method and not the
    /// source. Null means the points were not taken, and then nothing is recorded.
    /// </summary>
    public delegate int? AddPointsDelegate(string sourceId, int points);
    public delegate bool IsActiveDelegate(string sourceId);
    public delegate void RecordChangesDelegate(ATracker tracker, int points, int totalPoints);

    private readonly List<ITrackerSource> _trackerSources;
    private readonly IKalnLogger _logger;
    /// <summary>
    /// Outlives rebuilds, because an entry is filled with plain values and does not refer to its
    /// tracker.
    /// </summary>
    private readonly List<TrackerChangeDto> _unclaimedChanges = [];
    /// <summary>
    /// Replaced as a whole and never altered in place, so a Dispatch during which a rebuild happens
    /// finishes with the old list instead of failing in its loop.
    /// </summary>
    private List<ATracker> _trackers = [];
    private IUnitProgression _unitProgression = null!;

    public TrackerProgression(
        ILiveEventsProgression liveEventsProgression, List<ITrackerSource> trackerSources, IUserProgressionData userProgressionData,
        IGameConfigUpdatedEvents gameConfigUpdatedEvents, IKalnLogger logger)
    {
        (_trackerSources, _logger) = (trackerSources, logger);
        // The constructor makes no trackers itself; the list stays empty until one of these four
        // events fires.
        userProgressionData.OnSyncedPlayerState += () => CreateTrackers("OnSyncedPlayerState");
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += _ => CreateTrackers("OnLiveEventOrOfferModuleAdded");
        liveEventsProgression.OnLiveEventRemoved += () => CreateTrackers("OnLiveEventRemoved");
        gameConfigUpdatedEvents.OnPostGameConfigUpdate += () => CreateTrackers("OnPostGameConfigUpdate");
    }

    public void Init(IUnitProgression unitProgression) => _unitProgression = unitProgression;

    public List<TrackerChangeDto> ClaimTrackerChanges()
    {
        Breadcrumb("claim {0} tracker changes for {1} trackers", _unclaimedChanges.Count, _trackers.Count);
        // Copied before the clearing, which would otherwise empty the caller's list too. A second
        // claim without new points returns an empty list.
        List<TrackerChangeDto> changes = [.. _unclaimedChanges];
        _unclaimedChanges.Clear();
        return changes;
    }

    protected override void Dispatch(Action<IQuestEventHandler> tell)
    {
        foreach (ATracker tracker in _trackers)
        {
            // Inactive trackers stay in the list and are only skipped, so one whose event becomes
            // active later needs no rebuild for it.
            if (tracker.IsActive()) tell(tracker);
        }
    }

    private void CreateTrackers(string reason)
    {
        Breadcrumb("{0}: CreateTrackers", reason);
        List<ATracker> trackers = [];
        foreach (ITrackerSource source in _trackerSources)
        {
            Dictionary<string, List<ATrackerConfig>> configs = source.GetConfigs();
            Breadcrumb("CreateTrackers - {0}:{1}", source.SourceType, configs.Count);
            foreach (var (sourceId, sourceConfigs) in configs)
            {
                foreach (ATrackerConfig config in sourceConfigs)
                {
                    Breadcrumb("CreateTrackers - Creating tracker for sourceId {0} of type {1}", sourceId, config.type);
                    if (Create(source, sourceId, config) is { } tracker) trackers.Add(tracker);
                }
            }
        }
        _trackers = trackers;
    }

    /// <summary>
    /// Makes the tracker that matches the config's class, or logs an error and returns null, which
    /// leaves out this one config while the rest go on. A new kind of config needs a case here as
    /// well as an entry in TrackerConfigJsonConverter.
    /// </summary>
    private ATracker? Create(ITrackerSource source, string sourceId, ATrackerConfig config)
    {
        switch (config)
        {
            case TrackerConfig_KillUnits kills:
                return new Tracker_KillUnits(source.SourceType, sourceId, source.AddPoints, source.IsActive, RecordChanges, _logger, kills, _unitProgression);
            case TrackerConfig_RaidBattles raids:
                return new Tracker_RaidBattles(source.SourceType, sourceId, source.AddPoints, source.IsActive, RecordChanges, _logger, raids, _unitProgression);
            case TrackerConfig_Unknown:
                _logger.LogError(LogTopic.Trackers, "Unknown {0} for live event {1}.{2} detected.", config, source.SourceType, sourceId);
                return null;
            default:
                _logger.LogError(LogTopic.Trackers, "Tracker {0} not yet implemented.", config.GetType().Name);
                return null;
        }
    }

    private void RecordChanges(ATracker tracker, int points, int totalPoints)
    {
        Breadcrumb("RecordChanges for sourceId {0} of type {1}. Points {2}, TotalPoints {3}", tracker.SourceId, tracker.Type, points, totalPoints);
        // Each deed gets its own entry: 5 points twice on a total of 100 leave two entries with
        // totals 105 and 110, not one of 10 points.
        _unclaimedChanges.Add(new()
        {
            sourceId = tracker.SourceId, sourceType = tracker.SourceType.ToString(), trackerType = tracker.Type.ToString(), points = points, totalPoints = totalPoints,
        });
    }

    private void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Trackers, format, args);
}

/// <summary>Finds the trackers of live events. Their points lead to the events' rewards.</summary>
public sealed class LiveEventTrackerSource(ILiveEventsProgression liveEventsProgression, IFeatureUnlocker featureUnlocker, IKalnLogger logger) : ITrackerSource
{
    public TrackerSourceType SourceType => TrackerSourceType.liveEvent;

    public int? AddPoints(string sourceId, int amount)
    {
        if (liveEventsProgression.GetLiveEvent(new(sourceId)) is not { } liveEvent)
        {
            Breadcrumb("FAILED to add points to live event {0} as live event was NOT FOUND!", sourceId);
            return null;
        }
        if (!liveEvent.TryGetComponent<ITieredProgressRewardsEventProgress>(out var progress))
        {
            Breadcrumb("FAILED to add points to live event {0} as only TieredProgressRewardsEventProgress is supported!", sourceId);
            return null;
        }
        Breadcrumb("Add {0} points to live event {1}", amount, sourceId);
        progress.AddCurrentProgress(amount, null);
        // Read after the adding, so that the reported total is the one that follows this deed.
        return progress.GetCurrentProgress(null);
    }

    public bool IsActive(string sourceId) => liveEventsProgression.IsActiveForPlayer(new(sourceId), featureUnlocker);

    public Dictionary<string, List<ATrackerConfig>> GetConfigs()
    {
        Dictionary<string, List<ATrackerConfig>> configs = [];
        foreach (LiveEventProgressionData liveEvent in liveEventsProgression.GetAllLiveEventsWithModuleOfType<TrackerEventModuleData>())
        {
            // Events without a tracker list are left out. Assigning by key lets a later event with
            // the same id replace an earlier one, where Add would throw.
            if (liveEvent.GetComponent<TrackerEventModuleData>()?.trackers is { } trackers) configs[liveEvent.liveEventId.GetStringValue() ?? ""] = trackers;
        }
        return configs;
    }

    private void Breadcrumb(string format, params object?[] args) => logger.AddBreadcrumb(LogTopic.Trackers, format, args);
}
