/*
 * Finds the live events that carry a module of type T and answers questions about their time and
 * state. The common base caches the list of these events on first use and drops it when events,
 * config or player state change. On top of it, one subclass picks a single event out of the
 * visible or active ones, and the other serves several events by their id. The list is cached but
 * the time is not, so an event can become active or end between two calls without any notice.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>The base of features that exist while a live event has a certain module. The events are kept until they change; which of them is active is asked each time.</summary>
public abstract class ALiveEventBasedProgression<T> where T : LiveEventProgressionDataModule
{
    protected readonly ILiveEventsProgression _liveEventsProgression;
    protected readonly ITimeSource _timeSource;
    protected readonly IKalnLogger _logger;
    /// <summary>
    /// Null means that the events must be read again; an empty list is a valid answer and is kept.
    /// </summary>
    private List<LiveEventProgressionData>? _liveEventsWithComponentType;

    protected ALiveEventBasedProgression(
        ILiveEventsProgression liveEventsProgression, IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData,
        ITimeSource timeSource, IKalnLogger logger)
    {
        (_liveEventsProgression, _timeSource, _logger) = (liveEventsProgression, timeSource, logger);
        liveEventsProgression.OnLiveEventRemoved += Invalidate;
        // The cache is dropped before the hook runs, so an override that reads LiveEvents gets the
        // new event. The hook is called for additions without the module too, so an override has
        // to cope with events of other kinds.
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += liveEvents =>
        {
            if (liveEvents.HasComponent<T>()) Invalidate();
            OnLiveEventOrOfferComponentAddedInternal(liveEvents);
        };
        // A new config or player state drops the list whatever it contains, since the kept events
        // may be out of date.
        gameConfigUpdatedEvents.OnPostGameConfigUpdate += Invalidate;
        userProgressionData.OnSyncedPlayerState += Invalidate;
    }

    /// <summary>All events with the module, whatever their time.</summary>
    protected List<LiveEventProgressionData> LiveEvents => _liveEventsWithComponentType ??= _liveEventsProgression.GetAllLiveEventsWithModuleOfType<T>();

    /// <summary>Called when the events have changed, for subclasses that keep something of theirs.</summary>
    protected virtual void OnLiveEventCacheInvalidated() { }
    protected virtual void OnLiveEventOrOfferComponentAddedInternal(List<LiveEventProgressionData> liveEvents) { }

    private void Invalidate()
    {
        // Cleared before the hook, so that a subclass which reads LiveEvents there fills the cache
        // anew.
        _liveEventsWithComponentType = null;
        OnLiveEventCacheInvalidated();
    }
}

/// <summary>A feature with one live event at a time. Without an event the answers are null, false or 0.</summary>
public interface ILiveEventBasedProgression<T> where T : LiveEventProgressionDataModule
{
    /// <summary>
    /// The visible variants do not ask whether the feature is unlocked, unlike the active ones.
    /// </summary>
    bool GetVisibleLiveEventComponent([NotNullWhen(true)] out T? module);
    bool GetVisibleLiveEvent([NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out T? module);

    /// <summary>Gives the module of the active event; none also while the feature is locked.</summary>
    bool GetActiveLiveEventComponent([NotNullWhen(true)] out T? module);

    /// <inheritdoc cref="GetActiveLiveEventComponent"/>
    bool GetActiveLiveEvent([NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out T? module);
    bool IsLiveEventVisible();
    bool IsLiveEventActive();
    /// <summary>
    /// Describes the visible event, also while the feature is locked, and is Inactive without one.
    /// </summary>
    LiveEventState GetLiveEventState();
    bool HasLiveEventState(params LiveEventState[] states);
    LiveEventId? GetCurrentLiveEventId();
    TimeSpan GetSeasonTimePassed();

    /// <returns>1 without an event.</returns>
    int GetSeasonDurationInDays();
}

/// <inheritdoc cref="ILiveEventBasedProgression{T}"/>
public abstract class SingleLiveEventBasedProgression<T>(
    ILiveEventsProgression liveEventsProgression, IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource,
    IKalnLogger logger)
    : ALiveEventBasedProgression<T>(liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger), ILiveEventBasedProgression<T>
    where T : LiveEventProgressionDataModule
{
    /// <summary>
    /// Asked anew for each question about the active event, so unlocking the feature takes effect
    /// without dropping the cache.
    /// </summary>
    public abstract bool IsUnlocked();

    public virtual bool GetVisibleLiveEventComponent([NotNullWhen(true)] out T? module) => GetVisibleLiveEvent(out _, out module);
    /// <summary>
    /// Gives false and two nulls if no event is visible. The other questions about state, id and
    /// time are answered from this one, so an override changes them as well.
    /// </summary>
    public virtual bool GetVisibleLiveEvent([NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out T? module) =>
        // The empty list is passed on directly, because units ask this very often.
        Choose(LiveEvents.Count == 0 ? LiveEvents : _liveEventsProgression.FilterByCurrentlyVisibleLiveEvents(LiveEvents), out liveEvent, out module);
    public virtual bool GetActiveLiveEventComponent([NotNullWhen(true)] out T? module) => GetActiveLiveEvent(out _, out module);
    /// <summary>
    /// While the feature is locked the candidates are an empty list, so the answer is the same as
    /// without an event.
    /// </summary>
    public virtual bool GetActiveLiveEvent([NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out T? module) =>
        Choose(IsUnlocked() ? _liveEventsProgression.FilterByCurrentlyActiveLiveEvents(LiveEvents) : [], out liveEvent, out module);

    public virtual bool IsLiveEventVisible() => GetVisibleLiveEvent(out _, out _);
    public virtual bool IsLiveEventActive() => GetActiveLiveEvent(out _, out _);
    public virtual LiveEventState GetLiveEventState() => Visible?.GetState(_timeSource) ?? LiveEventState.Inactive;
    /// <summary>
    /// Without a visible event this is true if Inactive is among the given states.
    /// </summary>
    public virtual bool HasLiveEventState(params LiveEventState[] states) => states.Contains(GetLiveEventState());
    public virtual LiveEventId? GetCurrentLiveEventId() => Visible?.liveEventId;
    public virtual TimeSpan GetSeasonTimePassed() => Visible?.GetTimePassed(_timeSource) ?? TimeSpan.Zero;
    public virtual int GetSeasonDurationInDays() => Visible?.GetTotalDays() ?? 1;
    public virtual TimeSpan GetTimeLeft() => Visible?.GetTimeLeft(_timeSource) ?? TimeSpan.Zero;

    public virtual void RemoveAllLiveEventsWithCurrentComponent()
    {
        // Runs over a copy, because removing an event can change the list and drop the cache
        // during the loop.
        foreach (LiveEventProgressionData liveEvent in LiveEvents.ToList()) _liveEventsProgression.RemoveLiveEvent(liveEvent);
    }

    private LiveEventProgressionData? Visible => GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent : null;

    /// <summary>Chooses the last event that has not ended, or the first one when all have.</summary>
    private bool Choose(List<LiveEventProgressionData> candidates, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out T? module)
    {
        // More than one candidate is logged as an error, but the choice below still gives one, so
        // the feature goes on working.
        if (candidates.Count > 1) _logger.LogError(LogTopic.LiveEvent, "There is more than 1 event running of the type {0}", typeof(T).Name);
        // With A ended and B and C running, C is chosen; with all three ended it is A. An empty
        // list gives null, and then the module is null too.
        liveEvent = candidates.FindLast(candidate => candidate.HasActiveTimeLeft(_timeSource)) ?? candidates.FirstOrDefault();
        module = liveEvent?.GetComponent<T>();
        return module != null;
    }
}

/// <summary>A feature with several live events at once.</summary>
public interface IMultiLiveEventBasedProgression<T> where T : LiveEventProgressionDataModule
{
    /// <summary>
    /// An id that is not among the events with the module gives zero here and Inactive for the
    /// state, without an error.
    /// </summary>
    TimeSpan GetTimeLeft(LiveEventId liveEventId);

    /// <returns>Zero once the event has begun.</returns>
    TimeSpan GetTeaserTimeLeft(LiveEventId liveEventId);
    LiveEventState GetLiveEventState(LiveEventId liveEventId);
    List<LiveEventId> GetVisibleLiveEvents();
}

/// <inheritdoc cref="IMultiLiveEventBasedProgression{T}"/>
public class MultiLiveEventBasedProgression<T>(
    ILiveEventsProgression liveEventsProgression, IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource,
    IKalnLogger logger)
    : ALiveEventBasedProgression<T>(liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger), IMultiLiveEventBasedProgression<T>
    where T : LiveEventProgressionDataModule
{
    /// <summary>
    /// This and the methods below look the event up by its id in the cached list, whether or not it
    /// is visible at the moment.
    /// </summary>
    public virtual TimeSpan GetTimeLeft(LiveEventId liveEventId) => Find(liveEventId)?.GetTimeLeft(_timeSource) ?? TimeSpan.Zero;
    public virtual TimeSpan GetTeaserTimeLeft(LiveEventId liveEventId) => Find(liveEventId)?.GetTeaserTimeLeft(_timeSource) ?? TimeSpan.Zero;
    public virtual LiveEventState GetLiveEventState(LiveEventId liveEventId) => Find(liveEventId)?.GetState(_timeSource) ?? LiveEventState.Inactive;
    public virtual List<LiveEventId> GetVisibleLiveEvents() =>
        _liveEventsProgression.FilterByCurrentlyVisibleLiveEvents(LiveEvents).ConvertAll(liveEvent => liveEvent.liveEventId);
    /// <summary>
    /// An unknown id gives null here and not a default time, so callers can tell it from a real
    /// end.
    /// </summary>
    public virtual DateTime? GetEndDate(LiveEventId liveEventId) => Find(liveEventId)?.activeTimeSlot.end;

    /// <summary>
    /// No lock is checked here, so a subclass whose feature can be locked has to ask for that
    /// itself. The result is false if there are no pairs, and the list is then empty, not null.
    /// </summary>
    protected bool GetActiveLiveEvents(out List<(LiveEventProgressionData LiveEvent, T Module)> pairs) =>
        WithModules(_liveEventsProgression.FilterByCurrentlyActiveLiveEvents(LiveEvents), out pairs);
    protected bool GetVisibleLiveEvents(out List<(LiveEventProgressionData LiveEvent, T Module)> pairs) =>
        WithModules(_liveEventsProgression.FilterByCurrentlyVisibleLiveEvents(LiveEvents), out pairs);

    /// <summary>Finds an event, whatever its time.</summary>
    protected bool TryGetLiveEvent(LiveEventId liveEventId, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out T? module)
    {
        // On false the module is null, so neither value should be used.
        liveEvent = Find(liveEventId);
        module = liveEvent?.GetComponent<T>();
        return module != null;
    }

    /// <summary>
    /// Searches just the events with a module of type T; the id of any other event is not found.
    /// </summary>
    private LiveEventProgressionData? Find(LiveEventId liveEventId) => LiveEvents.Find(liveEvent => liveEvent.liveEventId == liveEventId);

    private static bool WithModules(List<LiveEventProgressionData> liveEvents, out List<(LiveEventProgressionData, T)> pairs)
    {
        // The module cannot be missing, because the lists passed in are filtered from LiveEvents,
        // which holds events with this module. A caller with another list would get null modules
        // in the pairs.
        pairs = liveEvents.ConvertAll(liveEvent => (liveEvent, liveEvent.GetComponent<T>()!));
        return pairs.Count > 0;
    }
}
