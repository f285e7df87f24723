using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>All live events of the player. An event that is visible need not be active.</summary>
public interface ILiveEventsProgression
{
    /// <summary>Raised with the events that are new or have a new offer.</summary>
    event Action<List<LiveEventProgressionData>>? OnLiveEventOrOfferModuleAdded;
    event Action? OnLiveEventRemoved;
    event Action<QuestId>? OnLiveEventQuestAdded;

    /// <summary>They are removed, but may have left something to settle.</summary>
    IReadOnlyList<LiveEventProgressionData> EndedWhileAway { get; }

    HashSet<LiveEventId> GetCompletedOfferLiveEventIds();
    List<LiveEventProgressionData> GetAllCurrentlyActiveLiveEvents();
    List<LiveEventProgressionData> FilterByCurrentlyActiveLiveEvents(List<LiveEventProgressionData>? liveEvents);
    List<LiveEventProgressionData> FilterByCurrentlyVisibleLiveEvents(List<LiveEventProgressionData>? liveEvents);

    List<LiveEventProgressionData> GetAllCurrentlyActiveLiveEventsWithModuleOfType<T>();
    List<LiveEventProgressionData> GetAllCurrentlyVisibleLiveEventsWithModuleOfType<T>();
    List<LiveEventProgressionData> GetAllLiveEventsWithModuleOfType<T>();
    List<T> GetAllCurrentlyActiveModulesOfType<T>();
    List<T> GetAllCurrentlyVisibleModulesOfType<T>();

    void RemoveLiveEventWithComponentIfOnlyModule(LiveEventProgressionDataModule module);
    void MarkLiveEventAsSeen(LiveEventId liveEventId);
    LiveEventProgressionData? GetLiveEvent(LiveEventId liveEventId);
    bool TryGetLiveEventConfig<T>(LiveEventConfigId liveEventConfigId, [NotNullWhen(true)] out T? config) where T : LiveEventConfigDataDto;
    bool TryGetLiveEventConfig<T>(LiveEventProgressionDataModule module, [NotNullWhen(true)] out T? config) where T : LiveEventConfigDataDto;
    bool TryGetModule<T>(LiveEventComponentUuid uuid, [NotNullWhen(true)] out T? module) where T : class;
    bool TryGetLiveEventOfModule(LiveEventComponentUuid uuid, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent);

    /// <summary>Asks the server for all events.</summary>
    void FetchAllLiveEvents();
    LiveEventProgressionData? GetVisibleLiveEventFromLeaderboardId(string leaderboardId);
    bool RemoveLiveEvent(LiveEventProgressionData liveEvent);
    bool IsLiveEventActiveNow(LiveEventId liveEventId);
    void AddModuleToEvent(LiveEventProgressionData liveEvent, LiveEventModuleDto moduleDto);

    /// <summary>Those that have not begun. Whoever travels back in time would meet them twice.</summary>
    void Cheat_RemoveAllNonActiveLiveEvents();
}

/// <summary>Hears when the player opens an event for the first time.</summary>
public interface ILiveEventChangeListener
{
    void HandleLiveEventStarted(LiveEventProgressionData liveEvent);
}
