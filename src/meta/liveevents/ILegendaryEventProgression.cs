using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>The legendary event.</summary>
public interface ILegendaryEventProgression
{
    bool GetVisibleLiveEventComponent([NotNullWhen(true)] out LegendaryHeroEventDataModule? moduleData);
    bool GetActiveLiveEvent([NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out LegendaryHeroEventDataModule? moduleData);
    bool IsUnlockableUnit(string unitId);

    /// <returns>None without an event.</returns>
    IAbstractStaminaProgression? GetStaminaProgression();

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();

    /// <summary>Where its chests are sold.</summary>
    string? GetShopSegmentId();
    bool CanClaimScorePointReward();

    /// <returns>Different for each run of the event.</returns>
    string GenerateUIEventId();
}
