using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The legendary event: lanes of battles against waves, for points and shards of one hero. Each lane is closed to some factions. Points come from kills in all attempts, from the most kills in one battle, and from objectives. Lanes and battles are counted from 1. Without an event the answers are null, 0, false or empty.
/// </summary>
public interface ILegendaryEventProgression : ILiveEventBasedProgression<LegendaryHeroEventDataModule>, IResourceBonusCalculator
{
    // The hero

    string? GetFactionId();
    bool IsUnlockableUnit(string unitId);
    IUnitModel? GetUnlockableUnit();
    IUnitModel? GetUnlockableUnitNextLevel();

    /// <returns>Null when the level costs no shards of the event.</returns>
    int? GetNextLevelShardAmount();

    // Who may fight. The lists of heroes come from pools, and the caller has to give them back.

    List<string> GetUnitIdsOfHeroesAllowedOnLane(int laneIndex);
    List<string> GetUnitIdsOfHeroesNotAllowedOnLane(int laneIndex);

    /// <summary>The factions that are closed in a lane. Those of which the player can't have heroes are left out.</summary>
    List<string> GetDisallowedFactionsForLane(int laneIndex);
    int GetMissingUnitAmountToPlayLane(int laneIndex);
    int GetRequiredUnitAmountToPlay();
    string GetLaneFactionId(int laneIndex);
    string GetLineupKey(int laneIndex);

    // Battles

    List<ILegendaryEventEncounterModel> GetEncountersForLane(int laneIndex);
    ILegendaryEventEncounterModel? GetNextEncounter(ILegendaryEventEncounterModel encounter);
    ILegendaryEventEncounterModel? GetPreviousEncounter(ILegendaryEventEncounterModel encounter);
    bool HasUnlockedEncounter(int laneIndex, int battleNr);
    List<LegendaryEventObjective> GetObjectivesForBattle(int laneIndex, int battleNr);

    /// <summary>The most kills that the player has reached in one attempt.</summary>
    int GetCurrentEncounterHighScore(int laneIndex, int battleNr);

    /// <summary>The kills of all attempts together.</summary>
    int GetCurrentEncounterProgress(int laneIndex, int battleNr);

    /// <summary>The number of enemies in the battle, which is the most that one attempt can count.</summary>
    int GetMaxPossibleEncounterPoints(int laneIndex, int battleNr);
    int GetRemainingEncounterScorePoints(int laneIndex, int battleNr);
    int GetMaxEncounterScorePoints(int laneIndex, int battleNr);
    int GetKillPointsForState(WavesBattleState? wavesBattleState);

    /// <summary>Looks at the enemies of all battles, also of locked ones.</summary>
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);

    bool LoadBattleIsOnlineOnly();

    /// <summary>Prepares a battle, which costs a battle token.</summary>
    void LoadBattle(int lane, int tier, int battleNr, Action<IStartBattleResult>? onFinish);
    void StartLegendaryEventBattle(TempBattleData battleData, List<string> unitIds, int lane, int tier, int battleNr);

    /// <param name="points">The number of kills.</param>
    LegendaryEventCompleteLocationBreakdown CompleteLocation(
        BattleEnd end, ILegendaryEventEncounterModel encounter, BattleOutcome battleOutcome, int points, List<BattleObjective> reachedObjectives, int lane, int tier,
        int battleNr, WavesBattleState? wavesBattleState);

    /// <summary>The last battle, for the screen that follows it. It is returned once.</summary>
    LastBattle? GetAndClearLastBattle();
    IAbstractStaminaProgression? GetStaminaProgression();

    // Points and milestones

    int GetScorePoints();

    /// <summary>The most points that all battles can give.</summary>
    int GetMaximumScore();
    bool CanClaimScorePointReward();
    List<PossibleReward> GetMilestoneRewards();

    /// <summary>The points at the end of the next tier, or of the one that can be claimed.</summary>
    int GetCurrentTierMaxScore();

    /// <summary>The points at the beginning of that tier.</summary>
    int GetPreviousTierMaxScore();
    int GetPreviousScorePointMilestoneRewardAmount();
    int GetNextScorePointMilestoneRewardAmount();
    TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleData();
    LegendaryHeroEventDataModule? GetLegendaryHeroEventModuleData();

    // The event

    /// <summary>Called when the player opens the event.</summary>
    void StartCurrentLiveEventIfNecessary();

    /// <returns>An id that differs for each run of the event.</returns>
    string GenerateUIEventId();
    List<IQuestModel> GetQuests();
    int GetNumFragmentPayouts();
    bool HasActiveCurrencyBonus();
    int GetTotalDays();
    string? GetMetaTutorialId();
    int GetHeroEventOrdinal();
    int GetHeroEventMaxRuns();
    int GetFinalEventShardsPerLegShard();
    int GetFinalEventGoldPerLegCurrency();

    /// <summary>The type of the event's chests, which decides their look.</summary>
    string GetEventChestType();

    /// <summary>The part of the shop that sells the event's chests.</summary>
    string? GetShopSegmentId();
}

/// <summary>A battle of the legendary event in the form that screens use. It always shows the present state.</summary>
public interface ILegendaryEventEncounterModel
{
    int LaneIndex { get; }
    int BattleNr { get; }
    int TierIndex { get; }
    BattleSetConfigDto GetBattleConfig();

    /// <inheritdoc cref="ILegendaryEventProgression.GetUnitIdsOfHeroesAllowedOnLane"/>
    List<string> GetUnitIdsOfHeroesAllowedForEncounter();
    List<LegendaryEventObjective> GetObjectives();
    int GetCurrentProgress();
    int GetCurrentHighScore();
    int GetMaxPossibleHighScore();
    int GetRemainingScorePoints();
    int GetMaxScorePoints();
    LegendaryEventStatus GetStatus();
    int GetKillPointsForState(WavesBattleState? wavesBattleState);
}

/// <summary>The battle that was completed last.</summary>
/// <param name="PreviousKillPoints">The points for kills before this battle.</param>
public sealed record LastBattle(int Lane, int Tier, int BattleNr, int PreviousKillPoints);
