using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>The seasonal event.</summary>
public interface ISeasonalEventProgression
{
    bool GetVisibleLiveEventComponent([NotNullWhen(true)] out SeasonalEventModuleData? moduleData);

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();

    /// <summary>Where its chests are sold.</summary>
    string? GetShopSegmentId();

    /// <returns>None while no event is visible.</returns>
    LiveEventId? GetLiveEventId();
    bool IsLiveEventActive();
    int GetAmountOfClaimableQuests();
    void AddEventPoints(int eventPoints);
    void UnlockPremiumLocally();
}
