using KalnBattle;

namespace KalnMeta;

/// <summary>The event that brings a new hero. Battles give points, which count for a ranking and lead to milestones. Without a visible event the answers are null, 0, false or empty.</summary>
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

    /// <returns>Null when the level costs no shards of the event.</returns>
    int? GetNextLevelShardAmount();

    /// <summary>The type of the event's chests, which decides their look.</summary>
    string GetEventChestType();

    // Points

    bool CanClaimScorePointReward();
    LootResult ClaimScorePointReward();

    /// <summary>Adds the points of a battle. The other arguments are for the explanation on the battle's last page.</summary>
    LootReward AddScorePoints(
        int scorePoints, GameMode gameMode, int maxScorePoints, int minScorePoints, int powerScorePoints, Rarity currentGuildBossTierRarity);
    long GetScorePoints();

    /// <summary>The milestones' rewards, each with the points that it needs.</summary>
    List<PossibleReward> GetMilestoneRewards();

    // The leaderboard

    string? GetLeaderboardId();

    /// <summary>The list comes from a pool, and the caller has to give it back.</summary>
    List<LeaderboardRewardScheduleData> GetUnclaimedRewards();

    /// <summary>The present week, counted from 1.</summary>
    int GetCurrentWeek();
    int GetTotalWeeks();

    // Quests and more of the event's currency

    List<IQuestModel> GetQuests();
    int GetNumFragmentPayouts();
    bool HasActiveCurrencyBonus();

    /// <returns>The icon with the new hero's faction where there is one for each; otherwise the icon unchanged.</returns>
    string? ReplaceQuestIconIfNeeded(string questIcon);
}
