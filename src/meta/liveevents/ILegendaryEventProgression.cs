using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The legendary event: lanes of wave battles, each closed to some factions, for the points and shards of one hero. Kills over all attempts, the most kills
/// in one battle and objectives give points. Lanes and battles count from 1. What is asked without an event is answered by none, 0, false or empty.
/// </summary>
public interface ILegendaryEventProgression : ILiveEventBasedProgression<LegendaryHeroEventDataModule>, IResourceBonusCalculator
{
    // The hero

    string? GetFactionId();
    bool IsUnlockableUnit(string unitId);
    IUnitModel? GetUnlockableUnit();
    IUnitModel? GetUnlockableUnitNextLevel();

    /// <returns>None when it costs no shards of the event.</returns>
    int? GetNextLevelShardAmount();

    // Who may fight. The lists of heroes come from the pool, and the caller gives them back.

    List<string> GetUnitIdsOfHeroesAllowedOnLane(int laneIndex);
    List<string> GetUnitIdsOfHeroesNotAllowedOnLane(int laneIndex);

    /// <summary>Only those that the player can have heroes of.</summary>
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

    /// <summary>The most kills in one battle.</summary>
    int GetCurrentEncounterHighScore(int laneIndex, int battleNr);

    /// <summary>The kills of all battles together.</summary>
    int GetCurrentEncounterProgress(int laneIndex, int battleNr);

    /// <summary>All enemies.</summary>
    int GetMaxPossibleEncounterPoints(int laneIndex, int battleNr);
    int GetRemainingEncounterScorePoints(int laneIndex, int battleNr);
    int GetMaxEncounterScorePoints(int laneIndex, int battleNr);
    int GetKillPointsForState(WavesBattleState? wavesBattleState);

    /// <summary>Also in those that are still locked.</summary>
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);

    bool LoadBattleIsOnlineOnly();

    /// <summary>Costs a battle token.</summary>
    void LoadBattle(int lane, int tier, int battleNr, Action<IStartBattleResult>? onFinish);
    void StartLegendaryEventBattle(TempBattleData battleData, List<string> unitIds, int lane, int tier, int battleNr);

    /// <param name="points">The kills.</param>
    LegendaryEventCompleteLocationBreakdown CompleteLocation(
        BattleEnd end, ILegendaryEventEncounterModel encounter, BattleOutcome battleOutcome, int points, List<BattleObjective> reachedObjectives, int lane, int tier,
        int battleNr, WavesBattleState? wavesBattleState);

    /// <summary>For the screen after the battle, once.</summary>
    LastBattle? GetAndClearLastBattle();
    IAbstractStaminaProgression? GetStaminaProgression();

    // Points and milestones

    int GetScorePoints();

    /// <summary>Of all battles.</summary>
    int GetMaximumScore();
    bool CanClaimScorePointReward();
    List<PossibleReward> GetMilestoneRewards();

    /// <summary>All points up to the end of the tier that comes next, or that can be claimed.</summary>
    int GetCurrentTierMaxScore();

    /// <summary>All points up to its beginning.</summary>
    int GetPreviousTierMaxScore();
    int GetPreviousScorePointMilestoneRewardAmount();
    int GetNextScorePointMilestoneRewardAmount();
    TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleData();
    LegendaryHeroEventDataModule? GetLegendaryHeroEventModuleData();

    // The event

    /// <summary>To be called when the player opens the event.</summary>
    void StartCurrentLiveEventIfNecessary();

    /// <returns>Different for each run of the event.</returns>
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

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();

    /// <summary>Where its chests are sold.</summary>
    string? GetShopSegmentId();
}

/// <summary>A battle of the legendary event. It always tells the current state.</summary>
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
/// <param name="PreviousKillPoints">Those before it.</param>
public sealed record LastBattle(int Lane, int Tier, int BattleNr, int PreviousKillPoints);
