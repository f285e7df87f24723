using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The event that brings a new hero. Battles give points on its leaderboard, and the points lead to milestones. Without a visible event the answer is
/// none, 0, false or empty.
/// </summary>
public interface IHeroReleaseEventProgression : ILiveEventBasedProgression<HeroReleaseEventModuleData>, IResourceBonusCalculator, IExplicitLeaderboardProgression
{
    // The hero

    string? GetFactionId();
    string? GetFactionId(LiveEventProgressionData liveEvent);
    bool IsUnlockableUnit(string unitId);
    UnitRarity? GetUnlockableUnitBaseRarity(string unitId);
    UnitAffinity? GetUnlockableUnitAffinity();
    IUnitModel? GetUnlockableUnit();
    IUnitModel? GetUnlockableUnitNextLevel();

    /// <returns>None when it costs no shards of the event.</returns>
    int? GetNextLevelShardAmount();

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();

    // Points

    bool CanClaimScorePointReward();
    LootResult ClaimScorePointReward();

    /// <summary>For a battle that counts for the event. The others explain the points on the screen after the battle.</summary>
    LootReward AddScorePoints(
        int scorePoints, GameMode gameMode, int maxScorePoints, int minScorePoints, int powerScorePoints, Rarity currentGuildBossTierRarity);
    long GetScorePoints();

    /// <summary>Each with the points that it costs.</summary>
    List<PossibleReward> GetMilestoneRewards();

    // The leaderboard

    string? GetLeaderboardId();

    /// <summary>The list comes from the pool, and the caller gives it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards();

    /// <summary>From 1.</summary>
    int GetCurrentWeek();
    int GetTotalWeeks();

    // Quests and more of the event's currency

    List<IQuestModel> GetQuests();
    int GetNumFragmentPayouts();
    bool HasActiveCurrencyBonus();

    /// <returns>With the faction of the new hero, for icons that differ by it; all others as they are.</returns>
    string? ReplaceQuestIconIfNeeded(string questIcon);
}
