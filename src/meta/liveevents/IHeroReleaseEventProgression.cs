using KalnBattle;

namespace KalnMeta;

/// <summary>The event that brings a new hero.</summary>
public interface IHeroReleaseEventProgression : ILiveEventBasedProgression<HeroReleaseEventModuleData>
{
    /// <summary>The faction of the event's hero.</summary>
    string? GetFactionId();

    /// <summary>For a battle that counts for the event. The others explain the points on the screen after the battle.</summary>
    LootReward AddScorePoints(
        int scorePoints, GameMode gameMode, int maxScorePoints, int minScorePoints, int powerScorePoints, Rarity currentGuildBossTierRarity);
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
