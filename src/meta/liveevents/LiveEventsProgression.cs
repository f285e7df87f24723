/*
 * Answers questions about the player's live events and carries out changes to them, on top of a
 * data object that holds the events themselves. State kept here is the configuration by name, the
 * listeners and the events that had ended at creation. The constructor already takes over the
 * configuration and clears out old events; Init with the resources and quests has to follow before
 * MarkLiveEventAsSeen is used, because the server's answer is written to them. Questions compare
 * an event's times with the server clock at the moment of the call, so an answer can change
 * without any change to the data. Later updates come through UpdateConfig and FetchAllLiveEvents,
 * which both remove events that are over.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="ILiveEventsProgression"/>
public sealed class LiveEventsProgression : ILiveEventsProgression
{
    /// <summary>
    /// The limit itself is excluded: an event starting in 29.9 days can be seen, one starting in
    /// exactly 30 can't yet.
    /// </summary>
    private const int MostDaysAnnounced = 30;

    private readonly LiveEventsProgressionData _liveEventsProgressionData;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly ITimeSource _timeSource;
    private readonly IGameEventService _gameEventService;
    private readonly IKalnLogger _logger;
    /// <summary>
    /// Rebuilt as a whole by UpdateConfig, so records should be looked up when needed and not kept
    /// across an update.
    /// </summary>
    private readonly Dictionary<LiveEventConfigId, LiveEventConfigDataDto> _liveEventConfigs = [];
    private readonly List<ILiveEventChangeListener> _liveEventChangeListeners = [];
    /// <summary>
    /// Null until Init has run. Both this and the quests are first touched in the answer to
    /// StartLiveEvent.
    /// </summary>
    private IResourceProgression _resourceProgression = null!;
    private IQuestProgression _questProgression = null!;

    public event Action<List<LiveEventProgressionData>>? OnLiveEventOrOfferModuleAdded;
    public event Action? OnLiveEventRemoved;
    public event Action<QuestId>? OnLiveEventQuestAdded;

    public LiveEventsProgression(
        LiveEventsProgressionData liveEventsProgressionData, IUserProgressionSave userProgressionSave, ITimeSource timeSource, IGameEventService gameEventService,
        IKalnLogger logger, LiveEventConfigDto? config)
    {
        (_liveEventsProgressionData, _userProgressionSave, _timeSource) = (liveEventsProgressionData, userProgressionSave, timeSource);
        (_gameEventService, _logger) = (gameEventService, logger);
        // Passes on the events of the data object, so that others can subscribe here without
        // knowing it. The lambdas read the current subscribers at each call, so those who
        // subscribe after construction are reached too.
        liveEventsProgressionData.OnLiveEventQuestAdded += quest => OnLiveEventQuestAdded?.Invoke(quest);
        liveEventsProgressionData.OnLiveEventOrOfferComponentAdded += liveEvents => OnLiveEventOrOfferModuleAdded?.Invoke(liveEvents);
        liveEventsProgressionData.OnLiveEventRemoved += () => OnLiveEventRemoved?.Invoke();
        // Must come before UpdateConfig, which removes exactly these events; afterwards the list
        // would be empty.
        EndedWhileAway = GetThoseBefore(Now);
        // Already removes and saves, so the fields for the data, the clock and the save have to be
        // set by now.
        UpdateConfig(config);
    }

    /// <summary>
    /// A separate list made at construction. The events in it are no longer part of the
    /// progression, and those that end later are not added.
    /// </summary>
    public IReadOnlyList<LiveEventProgressionData> EndedWhileAway { get; }

    /// <summary>The guild is not needed here so far.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "Whoever puts the features together introduces both to each other.")]
    public void Init(IGuildProgression guildProgression) { }

    /// <summary>Sets the parts of the player's state that are made later. Called before any event is opened.</summary>
    public void Init(IResourceProgression resourceProgression, IQuestProgression questProgression) =>
        (_resourceProgression, _questProgression) = (resourceProgression, questProgression);

    /// <summary>Adds a listener; they are called in the order in which they were added.</summary>
    public void SubscribeToLiveEventChanges(ILiveEventChangeListener listener)
    {
        // A second subscription of the same listener is ignored, so it is not told twice about one
        // event.
        if (!_liveEventChangeListeners.Contains(listener)) _liveEventChangeListeners.Add(listener);
    }

    /// <summary>Takes over the configuration and removes events that are over.</summary>
    public void UpdateConfig(LiveEventConfigDto? config)
    {
        // Runs for a null configuration too, which leaves the table empty; old events are still
        // removed below.
        _liveEventConfigs.Clear();
        foreach (LiveEventConfigDataDto record in config?.kalnLiveEventConfigs ?? [])
        {
            // The first record with a name wins. Later ones are logged and dropped, where the
            // indexer would silently replace the first and Add would throw.
            if (_liveEventConfigs.TryAdd(record.eventName, record)) continue;
            _logger.Log(
                "gameconfig.liveevents.kalnLiveEventConfigs has live event with duplicated event name", LogTopic.LiveEvent, LogLevel.Warning,
                StackDict.New("eventName", record.eventName));
        }
        RemoveThoseBefore(Now);
    }

    // Questions

    public HashSet<LiveEventId> GetCompletedOfferLiveEventIds() => [.. _liveEventsProgressionData.GetCompletedOfferLiveEventIds()];
    public List<LiveEventProgressionData> GetAllCurrentlyActiveLiveEvents() => FilterByCurrentlyActiveLiveEvents(LiveEvents);

    /// <summary>
    /// Gives a new list, empty for null, so callers may change it without touching the player's
    /// events.
    /// </summary>
    public List<LiveEventProgressionData> FilterByCurrentlyActiveLiveEvents(List<LiveEventProgressionData>? liveEvents)
    {
        // Taken once before the loop, because Now asks the clock at each use and the events should
        // be measured at one moment.
        DateTime now = Now;
        return liveEvents?.FindAll(liveEvent => liveEvent.activeTimeSlot.InSlot(now)) ?? [];
    }

    /// <summary>
    /// Being active is not enough to be visible: an event without a start or without visibleUntil
    /// is left out here, whatever its time slot says.
    /// </summary>
    public List<LiveEventProgressionData> FilterByCurrentlyVisibleLiveEvents(List<LiveEventProgressionData>? liveEvents)
    {
        DateTime now = Now;
        return liveEvents?.FindAll(liveEvent => IsVisible(liveEvent, now)) ?? [];
    }

    public List<LiveEventProgressionData> GetAllCurrentlyActiveLiveEventsWithModuleOfType<T>() =>
        FilterByCurrentlyActiveLiveEvents(GetAllLiveEventsWithModuleOfType<T>());
    public List<LiveEventProgressionData> GetAllCurrentlyVisibleLiveEventsWithModuleOfType<T>() =>
        FilterByCurrentlyVisibleLiveEvents(GetAllLiveEventsWithModuleOfType<T>());
    /// <summary>
    /// A module counts if it is a T or derived from it, so asking for the base class finds events
    /// with any module.
    /// </summary>
    public List<LiveEventProgressionData> GetAllLiveEventsWithModuleOfType<T>() => LiveEvents.FindAll(liveEvent => liveEvent.HasComponent<T>());
    /// <summary>
    /// One event can contribute several modules, so the result may be longer than the list of
    /// active events.
    /// </summary>
    public List<T> GetAllCurrentlyActiveModulesOfType<T>() => [.. GetAllCurrentlyActiveLiveEvents().SelectMany(liveEvent => liveEvent.GetAllComponents<T>())];
    public List<T> GetAllCurrentlyVisibleModulesOfType<T>() =>
        [.. FilterByCurrentlyVisibleLiveEvents(LiveEvents).SelectMany(liveEvent => liveEvent.GetAllComponents<T>())];

    public LiveEventProgressionData? GetLiveEvent(LiveEventId liveEventId) => _liveEventsProgressionData.GetLiveEvent(liveEventId);
    public bool IsLiveEventActiveNow(LiveEventId liveEventId) => GetLiveEvent(liveEventId) is { } liveEvent && IsLiveEventActiveNow(liveEvent);
    public bool IsLiveEventActiveNow(LiveEventProgressionData liveEvent) => liveEvent.activeTimeSlot.InSlot(Now);

    /// <summary>
    /// The cast makes a record of another class look like a missing one. Asking for a
    /// SyncPvpEventConfigDataDto with the id of a battle pass gives false and null.
    /// </summary>
    public bool TryGetLiveEventConfig<T>(LiveEventConfigId liveEventConfigId, [NotNullWhen(true)] out T? config) where T : LiveEventConfigDataDto =>
        (config = _liveEventConfigs.GetValueOrDefault(liveEventConfigId) as T) != null;

    public bool TryGetLiveEventConfig<T>(LiveEventProgressionDataModule module, [NotNullWhen(true)] out T? config) where T : LiveEventConfigDataDto
    {
        // Needed because the second half of the condition, which sets config, is skipped for a
        // module without a configuration id.
        config = null;
        return module.liveEventConfigId is { } id && TryGetLiveEventConfig(id, out config);
    }

    /// <summary>
    /// Both the id and the class must fit. An event whose module has the id but another class is
    /// passed over and the search goes on.
    /// </summary>
    public bool TryGetModule<T>(LiveEventComponentUuid uuid, [NotNullWhen(true)] out T? module) where T : class =>
        (module = LiveEvents.Select(liveEvent => liveEvent.GetComponent<T>(uuid)).FirstOrDefault(found => found != null)) != null;

    /// <summary>
    /// Compares the id only, whatever the class of the module, and copes with events that have no
    /// list of modules.
    /// </summary>
    public bool TryGetLiveEventOfModule(LiveEventComponentUuid uuid, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent) =>
        (liveEvent = LiveEvents.Find(candidate => candidate.components?.Exists(module => module.uuid == uuid) == true)) != null;

    /// <summary>
    /// Works without a table because an event's ranking has the event's own id, so the text is
    /// simply wrapped. Rankings of events that can't be seen give null.
    /// </summary>
    public LiveEventProgressionData? GetVisibleLiveEventFromLeaderboardId(string leaderboardId) =>
        GetLiveEvent(new(leaderboardId)) is { } liveEvent && IsVisible(liveEvent, Now) ? liveEvent : null;

    // Changes

    public void RemoveLiveEventWithComponentIfOnlyModule(LiveEventProgressionDataModule module)
    {
        // The pattern fits a list of exactly one element. An event with a second module stays, and
        // so does one whose only module is another object, even if the ids are the same.
        if (LiveEvents.Find(liveEvent => liveEvent.components is [var only] && only == module) is { } found) RemoveLiveEvent(found);
    }

    /// <summary>
    /// The answer is true in each case and says nothing about whether the event was in the list.
    /// </summary>
    public bool RemoveLiveEvent(LiveEventProgressionData liveEvent)
    {
        _liveEventsProgressionData.RemoveLiveEvent(liveEvent);
        Save();
        return true;
    }

    public void AddModuleToEvent(LiveEventProgressionData liveEvent, LiveEventModuleDto moduleDto)
    {
        _liveEventsProgressionData.AddModuleToEvent(liveEvent, moduleDto);
        // Subscribers expect a list, so the one event is wrapped. They are told after the module
        // has been added and can find it.
        OnLiveEventOrOfferModuleAdded?.Invoke([liveEvent]);
    }

    public void MarkLiveEventAsSeen(LiveEventId liveEventId)
    {
        // Collected before the flags change, since afterwards the condition would no longer find
        // them. The list also tells below whether this was the first time.
        List<LiveEventProgressionData> started = LiveEvents.FindAll(liveEvent => liveEvent.liveEventId == liveEventId && !liveEvent.started);
        started.ForEach(liveEvent => liveEvent.started = true);
        // Sent even if the event was already opened, so the amounts and quests are brought up to
        // date on later visits as well.
        _gameEventService.StartLiveEvent(liveEventId, (answer, error) =>
        {
            // The local mark stays when the server can't be reached; only the resources and quests
            // are not refreshed.
            if (error != null) return;
            // The answer holds the new total and not an increase: 120 shards set the amount to
            // 120. A missing number leaves the present amount alone.
            if (answer?.legendaryEventShards is { } shards) _resourceProgression.SetResourceLocally(ResourceType.legendaryEventShards, shards);
            if (answer?.legendaryEventCurrency is { } currency) _resourceProgression.SetResourceLocally(ResourceType.legendaryEventCurrency, currency);
            _questProgression.FetchQuests();
        });
        // From here on only a first opening counts; otherwise nothing was changed that needs
        // saving or telling.
        if (started.Count == 0) return;
        Save();
        foreach (LiveEventProgressionData liveEvent in started)
        {
            // Goes through a copy, so a listener may subscribe another one while being called.
            // Changing the list during the loop would otherwise throw.
            foreach (ILiveEventChangeListener listener in _liveEventChangeListeners.ToList()) listener.HandleLiveEventStarted(liveEvent);
        }
    }

    public void FetchAllLiveEvents() => _gameEventService.GetLiveEvents((answer, error) =>
    {
        // Without an answer the known events stay as they are, and old ones are not removed this
        // time either.
        if (error != null) return;
        _liveEventsProgressionData.SyncFromGetLiveEvents(answer?.liveEvents);
        // Some players leave the game open for weeks, so old events are removed here too. Events of the last day stay, because somebody may be looking at them.
        RemoveThoseBefore(Now.AddDays(-1));
        // Removing an event saves by itself, but often none is removed, and the events just
        // received have to be saved then too.
        Save();
    });

    public void Cheat_RemoveAllNonActiveLiveEvents()
    {
        // Fixed outside the lambda, so that each event is compared with the same time. Only events
        // still to start are forgotten, and it is saved only if the data object reports a change.
        DateTime now = Now;
        // Events that are over stay, because they may still have rewards.
        if (_liveEventsProgressionData.ForgetLiveEvents(liveEvent => liveEvent.activeTimeSlot.start > now)) Save();
    }

    private void RemoveThoseBefore(DateTime time)
    {
        // GetThoseBefore returns a list of its own, so removing events inside the loop does not
        // disturb it. Each removal saves separately.
        foreach (LiveEventProgressionData liveEvent in GetThoseBefore(time)) RemoveLiveEvent(liveEvent);
    }

    /// <summary>
    /// An event without visibleUntil is never among these, as a comparison with null is false. One
    /// that ends exactly at the given time isn't either, which agrees with IsVisible.
    /// </summary>
    private List<LiveEventProgressionData> GetThoseBefore(DateTime time) => LiveEvents.FindAll(liveEvent => liveEvent.visibleUntil < time);

    /// <summary>
    /// Fetched from the data object at each use and not stored, so no second list has to be kept in
    /// step.
    /// </summary>
    private List<LiveEventProgressionData> LiveEvents => _liveEventsProgressionData.GetLiveEvents();
    private DateTime Now => _timeSource.GetServerTimeUtcAsDateTime();

    /// <summary>Whether an event can be seen. Events are announced some days ahead; one that is still far away was fetched while the clock was ahead, and waits for its time.</summary>
    private static bool IsVisible(LiveEventProgressionData liveEvent, DateTime now) =>
        liveEvent.activeTimeSlot.start is { } start && (start - now).TotalDays < MostDaysAnnounced && liveEvent.visibleUntil >= now;

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
}
