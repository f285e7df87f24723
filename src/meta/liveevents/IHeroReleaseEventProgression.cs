using System.Diagnostics.CodeAnalysis;
using KalnBattle;

namespace KalnMeta;

/// <summary>The event that brings a new hero.</summary>
public interface IHeroReleaseEventProgression
{
    bool GetVisibleLiveEventComponent([NotNullWhen(true)] out HeroReleaseEventModuleData? moduleData);
    bool IsUnlockableUnit(string unitId);

    /// <returns>None while no event is visible.</returns>
    UnitRarity? GetUnlockableUnitBaseRarity(string unitId);
}
