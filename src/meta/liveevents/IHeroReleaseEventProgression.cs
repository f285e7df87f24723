using System.Diagnostics.CodeAnalysis;
using KalnBattle;

namespace KalnMeta;

/// <summary>The event that brings a new hero.</summary>
public interface IHeroReleaseEventProgression
{
    bool GetVisibleLiveEventComponent([NotNullWhen(true)] out HeroReleaseEventModuleData? moduleData);
    bool IsUnlockableUnit(string unitId);

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();
    bool CanClaimScorePointReward();

    /// <summary>The list comes from the pool, and the caller gives it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards();

    /// <returns>None while no event is visible.</returns>
    UnitRarity? GetUnlockableUnitBaseRarity(string unitId);

    /// <returns>None when quests keep the icon.</returns>
    string? ReplaceQuestIconIfNeeded(string questIcon);
}
