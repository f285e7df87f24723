/*
 * Stands in for live event progression in tests, with one public list, liveEvents, as the state
 * behind its queries. A test fills the list directly or through AddDoubleGoldEvent, and the
 * queries by type filter or flatten it. No dates are checked, so an event counts as active for as
 * long as it is in the list.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Treats all of its live events as running.</summary>
[Refuses("FilterByCurrentlyVisibleLiveEvents GetAllLiveEventsWithModuleOfType TryGetLiveEventConfig RemoveLiveEvent Cheat_RemoveAllNonActiveLiveEvents AddModuleToEvent")]
public class TestLiveEventsProgression : TestDouble<ILiveEventsProgression>
{
    /// <summary>
    /// The gold bonus is a whole number of steps of 25, so a draw of 3 steps gives 75 percent.
    /// </summary>
    private const int BonusStep = 25, MostSteps = 9, VisibleMinutes = 5;

    public List<LiveEventProgressionData> liveEvents = [];

    /// <summary>
    /// Hands out the list itself, not a copy, so a caller that changes the result changes the
    /// double's state.
    /// </summary>
    public List<LiveEventProgressionData> GetAllCurrentlyActiveLiveEvents() => liveEvents;
    public List<LiveEventProgressionData> FilterByCurrentlyActiveLiveEvents() => liveEvents;
    public List<LiveEventProgressionData> GetAllCurrentlyActiveLiveEventsWithModuleOfType<T>() => liveEvents.FindAll(it => it.HasComponent<T>());
    public List<LiveEventProgressionData> GetAllCurrentlyVisibleLiveEventsWithModuleOfType<T>() => GetAllCurrentlyActiveLiveEventsWithModuleOfType<T>();
    public List<T> GetAllCurrentlyActiveModulesOfType<T>() => [.. liveEvents.SelectMany(it => it.GetAllComponents<T>())];
    public List<T> GetAllCurrentlyVisibleModulesOfType<T>() => GetAllCurrentlyActiveModulesOfType<T>();
    public bool IsLiveEventActiveNow() => true;
    public LiveEventProgressionData? GetLiveEvent() => null;

    /// <summary>
    /// Events without components are skipped, and the first event that holds the module wins. When
    /// none does, liveEvent is null and the result is false.
    /// </summary>
    public bool TryGetLiveEventOfModule(LiveEventComponentUuid uuid, out LiveEventProgressionData? liveEvent) =>
        (liveEvent = liveEvents.Find(it => it.components?.Exists(module => module.uuid == uuid) == true)) != null;

    /// <summary>Adds a live event with more gold for battles.</summary>
    public void AddDoubleGoldEvent() => liveEvents.Add(new()
    {
        visibleUntil = DateTime.Now.AddMinutes(VisibleMinutes),
        components = [CreateMoreGold(BonusStep * Rng.Range(1, MostSteps + 1))],
    });

    /// <summary>
    /// Sets the percentage unchanged and without a range check, so a test can call this directly
    /// for a fixed bonus instead of the random one.
    /// </summary>
    public static GameModeExtraRewardEventModuleData CreateMoreGold(int percentage) => new()
    {
        type = LiveEventModuleType.BattleEndReward,
        config = new()
        {
            VisualId = "goldtemple", TitleLocaKey = "LiveEvents/doublegold_title", LongDescriptionLocaKey = "LiveEvents/doublegold_desc_long",
            PreviewTitleLocaKey = "LiveEvents/doublegold_title", PreviewSubtitleLocaKey = "LiveEvents/doublegold_desc_long",
        },
        rewards = new() { resource = new() { bonusPercentage = percentage, category = ResourceCategory.Global, id = ResourceType.gold.ToConfigString() } },
    };
}

[Refuses(RefusesAttribute.All)]
public class TestLiveEventsSurvivalModuleProgression : TestDouble<ILiveEventsSurvivalModuleProgression>;
