/*
 * Keeps the player's live events in memory and brings them in line with two kinds of server
 * answer. SyncFromPlayerState replaces the whole list but carries quest state over from the
 * earlier events, while SyncFromGetLiveEvents adds what is missing to the present ones. Both build
 * events through CreateLiveEvent, which turns each module's JSON into a component. Reset(false)
 * puts the current events aside, so that the next full sync can still find their quests. Listeners
 * hear of additions and removals through the events declared here, but a full sync raises none of
 * them.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The player's live events, in the server's order.</summary>
public class LiveEventsProgressionData : ISavedRecord
{
    private static readonly Contract _contract = new("CreateLiveEventComponent", LogTopic.LiveEvent, null);

    /// <summary>
    /// Events that Reset(false) has put aside. FindEarlier reads them so that a full sync can take
    /// over their quest state, and that sync then empties the list. GetLiveEvent and GetLiveEvents
    /// do not show them.
    /// </summary>
    private List<LiveEventProgressionData> _earlierLiveEvents = [];

    public List<LiveEventProgressionData> liveEvents = [];
    /// <summary>Events whose offer the player has used up.</summary>
    public List<LiveEventId> _completedOffers = [];

    public event Action<QuestId>? OnLiveEventQuestAdded;

    /// <summary>Raised with the events that are new or have got a new offer.</summary>
    public event Action<List<LiveEventProgressionData>>? OnLiveEventOrOfferComponentAdded;
    /// <summary>
    /// Carries no event, and is raised once per call however many events went, so a listener has to
    /// read the list again.
    /// </summary>
    public event Action? OnLiveEventRemoved;

    public List<LiveEventId> GetCompletedOfferLiveEventIds() => _completedOffers;
    /// <summary>
    /// Hands out the list itself, which the syncs change in place. Code that loops over it while
    /// something adds or removes events breaks its loop.
    /// </summary>
    public List<LiveEventProgressionData> GetLiveEvents() => liveEvents;
    public LiveEventProgressionData? GetLiveEvent(LiveEventId liveEventId) => liveEvents.Find(liveEvent => liveEvent.liveEventId == liveEventId);

    public void RemoveLiveEvent(LiveEventProgressionData liveEvent)
    {
        // The offer is noted as used up even if the event is no longer in the list. The removal
        // goes by id, so another object with the same id will do.
        if (liveEvent.HasComponent<OfferEventModuleData>()) AddCompletedOffer(liveEvent.liveEventId);
        if (liveEvents.RemoveAll(other => other.liveEventId == liveEvent.liveEventId) > 0) OnLiveEventRemoved?.Invoke();
    }

    /// <summary>Removes events without a trace, so that they can come again.</summary>
    /// <returns>Whether any event was removed.</returns>
    public bool ForgetLiveEvents(Predicate<LiveEventProgressionData> isForgotten)
    {
        if (liveEvents.RemoveAll(isForgotten) == 0) return false;
        OnLiveEventRemoved?.Invoke();
        return true;
    }

    public void AddModuleToEvent(LiveEventProgressionData liveEvent, LiveEventModuleDto moduleDto) =>
        liveEvent.AddComponent(CreateLiveEventComponent(moduleDto, liveEvent.liveEventId, liveEvent.activeTimeSlot));

    /// <summary>Replaces all events by those of the server.</summary>
    public void SyncFromPlayerState(LiveEventsPlayerStateDto dto)
    {
        // All events are read before any is replaced, so that an error loses nothing.
        List<LiveEventProgressionData> read = dto.liveEvents?.ConvertAll(CreateLiveEvent) ?? [];
        // Has to run before the two lists below are emptied, because FindEarlier searches both of
        // them.
        foreach (LiveEventProgressionData liveEvent in read)
        {
            foreach (QuestsEventModuleData quests in liveEvent.GetAllComponents<QuestsEventModuleData>())
            {
                // Modules are matched by event id and uuid together. One without an earlier
                // counterpart keeps the state that the server sent.
                if (FindEarlier(liveEvent.liveEventId)?.GetComponent<QuestsEventModuleData>(quests.uuid) is { } earlier) quests.TakeOver(earlier, _contract);
            }
        }
        _earlierLiveEvents = [];
        liveEvents.Clear();
        liveEvents.AddRange(read);
        _completedOffers.Clear();
        // Goes through AddCompletedOffer, so an id that the server sends twice is stored once.
        foreach (LiveEventId id in dto.completedOffers ?? []) AddCompletedOffer(id);
    }

    /// <summary>Adds new events and modules; present ones keep their state.</summary>
    public void SyncFromGetLiveEvents(LiveEventsPlayerStateDto? dto)
    {
        List<LiveEventProgressionData> addedOrUpdated = [];
        foreach (LiveEventPlayerStateDto server in dto?.liveEvents ?? [])
        {
            // The search includes events added earlier in this loop. If the answer lists one id
            // twice, the first entry creates the event and the second is merged into it.
            if (GetLiveEvent(server.liveEventId) is not { } liveEvent)
            {
                QMLogger.LogDebug($"Adding new live event: {server.liveEventId}", LogTopic.LiveEvent);
                liveEvents.Add(liveEvent = CreateLiveEvent(server));
                addedOrUpdated.Add(liveEvent);
            }
            else if (AddNewComponentsForExistingLiveEvent(liveEvent, server)) addedOrUpdated.Add(liveEvent);
        }
        // Waits until the loop is over, so listeners find the complete list. New quests alone do
        // not put an event in here; they are announced one by one through OnLiveEventQuestAdded.
        if (addedOrUpdated.Count > 0) OnLiveEventOrOfferComponentAdded?.Invoke(addedOrUpdated);
    }

    void ISavedRecord.Reset() => Reset(resetUnsyncedValues: true);

    /// <param name="resetUnsyncedValues">Whether to forget also what the server has not been told. Otherwise it is added to the server's next state.</param>
    public void Reset(bool resetUnsyncedValues)
    {
        // The current events come first, so a search finds the newest state. A second Reset(false)
        // before the next sync loses nothing: the live list is empty by then and the events put
        // aside are copied again.
        _earlierLiveEvents = resetUnsyncedValues ? [] : [.. liveEvents, .. _earlierLiveEvents];
        _completedOffers.Clear();
        if (liveEvents.Count == 0) return;
        liveEvents.Clear();
        // Features keep their events until they are told of a change.
        OnLiveEventRemoved?.Invoke();
    }

    private LiveEventProgressionData? FindEarlier(LiveEventId id) => GetLiveEvent(id) ?? _earlierLiveEvents.Find(liveEvent => liveEvent.liveEventId == id);

    /// <returns>Whether the event has got a new offer.</returns>
    private bool AddNewComponentsForExistingLiveEvent(LiveEventProgressionData liveEvent, LiveEventPlayerStateDto server)
    {
        bool hasNewOffer = false;
        foreach (LiveEventModuleDto dto in server.modules ?? [])
        {
            // For a present event, just quests and offers are read from the server. Other kinds,
            // and a type that ParseType cannot read, match no case and leave the local state
            // alone.
            switch (ParseType(dto))
            {
                case LiveEventModuleType.QuestState when CreateLiveEventComponent(dto, server.liveEventId, GetTimeSlot(server)) is QuestsEventModuleData quests:
                    AddNewQuestsForExistingLiveEvent(liveEvent, quests);
                    break;
                case LiveEventModuleType.OfferProduct when CreateLiveEventComponent(dto, server.liveEventId, GetTimeSlot(server)) is OfferEventModuleData offer:
                    // Offers are the same when their product ids are equal. Two without a product
                    // id count as equal too, so such an offer is not added again and again.
                    if (liveEvent.GetAllComponents<OfferEventModuleData>().Exists(own => own.offer?.offerProductId == offer.offer?.offerProductId)) break;
                    liveEvent.AddComponent(offer);
                    hasNewOffer = true;
                    break;
            }
        }
        return hasNewOffer;
    }

    private void AddNewQuestsForExistingLiveEvent(LiveEventProgressionData liveEvent, QuestsEventModuleData server)
    {
        List<QuestsEventModuleData> modules = liveEvent.GetAllComponents<QuestsEventModuleData>();
        // A first quest module is taken over whole, and OnLiveEventQuestAdded is not raised for
        // its quests.
        if (modules.Count == 0)
        {
            QMLogger.LogDebug("No existing quest module found, adding all quests in server module.", LogTopic.LiveEvent);
            liveEvent.AddComponent(server);
        }
        foreach (QuestsEventModuleData module in modules)
        {
            if (module.uuid != server.uuid)
            {
                QMLogger.LogWarning(
                    "UUID Mismatch (or more than one quest state component) for live event quest components for live event: "
                    + $"{liveEvent.liveEventId}, client event: {module.uuid}, server event:{server.uuid}", LogTopic.LiveEvent);
                continue;
            }
            module.nextQuests = server.nextQuests;
            // Quests that the player has keep their progress: with own quests 1 and 2 and server
            // quests 2 and 3, just 3 is added. ToList settles the choice before the first
            // AddQuest, so neither adding nor a listener disturbs the loop.
            foreach (QuestData quest in server.GetQuests().Where(quest => !module.GetQuests().Exists(own => own.id == quest.id)).ToList())
            {
                QMLogger.LogDebug($"New live event quest found, adding: {quest.id}", LogTopic.LiveEvent);
                module.AddQuest(quest);
                OnLiveEventQuestAdded?.Invoke(quest.id);
            }
        }
    }

    private void AddCompletedOffer(LiveEventId liveEventId)
    {
        if (!_completedOffers.Contains(liveEventId)) _completedOffers.Add(liveEventId);
    }

    /// <summary>
    /// OfType drops the nulls that CreateLiveEventComponent returns, so an unknown module
    /// disappears while its event stays.
    /// </summary>
    private static LiveEventProgressionData CreateLiveEvent(LiveEventPlayerStateDto dto)
    {
        TimeSlot timeSlot = GetTimeSlot(dto);
        return new()
        {
            liveEventId = dto.liveEventId, liveEventConfigId = new(dto.liveEventConfigId), started = dto.started, claimed = dto.claimed, activeTimeSlot = timeSlot,
            visibleUntil = dto.visibleUntil.ToDateTimeUtcFromUnixMs(),
            components = [.. dto.modules?.Select(module => CreateLiveEventComponent(module, dto.liveEventId, timeSlot)).OfType<LiveEventProgressionDataModule>() ?? []],
        };
    }

    /// <returns>Null for a kind of module that this version does not know.</returns>
    private static LiveEventProgressionDataModule? CreateLiveEventComponent(LiveEventModuleDto moduleDto, LiveEventId liveEventId, TimeSlot timeSlot)
    {
        if (ParseType(moduleDto) is not { } type) return null;
        // A module without a payload is read as an empty object and so gets default values instead
        // of failing.
        string json = moduleDto.module?.ToString() ?? "{}";
        // Offers take a path of their own: the JSON fills a product dto, which ProductConfigParser
        // turns into the offer. They return here and do not pass through Init below.
        if (type == LiveEventModuleType.OfferProduct)
        {
            OfferProductDto offer = new();
            LiveEventComponentHelper.Fill(offer, json);
            return new OfferEventModuleData { type = type, offer = ProductConfigParser.GetOfferProduct(offer, liveEventId, timeSlot) };
        }
        LiveEventProgressionDataModule module = LiveEventComponentHelper.ParseDtoData(type, json);
        if (module is UnknownEventModuleData) return null;
        module.type = type;
        module.Init(liveEventId, _contract);
        return module;
    }

    /// <summary>
    /// Upper and lower case do not matter. A missing or unknown name gives null, which callers
    /// treat as a module to skip.
    /// </summary>
    private static LiveEventModuleType? ParseType(LiveEventModuleDto moduleDto) => Enum.TryParse(moduleDto.type, ignoreCase: true, out LiveEventModuleType type) ? type : null;
    private static TimeSlot GetTimeSlot(LiveEventPlayerStateDto dto) => new(dto.startsOn.ToDateTimeUtcFromUnixMs(), dto.endsOn.ToDateTimeUtcFromUnixMs());
}
