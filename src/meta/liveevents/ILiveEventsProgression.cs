using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>All live events of the player. An event can be visible before and after the time in which it is active.</summary>
public interface ILiveEventsProgression
{
    /// <summary>Raised with the events that are new or have got a new offer.</summary>
    event Action<List<LiveEventProgressionData>>? OnLiveEventOrOfferModuleAdded;
    event Action? OnLiveEventRemoved;
    event Action<QuestId>? OnLiveEventQuestAdded;

    /// <summary>Events that have ended while the game was closed. They are removed, but features may still have to settle something.</summary>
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

    /// <summary>Fetches all events from the server.</summary>
    void FetchAllLiveEvents();
    LiveEventProgressionData? GetVisibleLiveEventFromLeaderboardId(string leaderboardId);
    bool RemoveLiveEvent(LiveEventProgressionData liveEvent);
    bool IsLiveEventActiveNow(LiveEventId liveEventId);
    void AddModuleToEvent(LiveEventProgressionData liveEvent, LiveEventModuleDto moduleDto);

    /// <summary>For developers: removes events that have not begun. After travelling back in time they would otherwise come twice.</summary>
    void Cheat_RemoveAllNonActiveLiveEvents();
}

/// <summary>Is told when the player opens an event for the first time.</summary>
public interface ILiveEventChangeListener
{
    void HandleLiveEventStarted(LiveEventProgressionData liveEvent);
}
