using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The event with a line of battles for one hero. Each star opens the next battle, and the best scores of all add up to chests.</summary>
public interface ILinearHeroEventProgression : ILiveEventBasedProgression<LinearHeroEventModuleData>
{
    // The event

    /// <summary>Asks the server to start it when its time has come.</summary>
    void StartCurrentLiveEventIfNecessary();
    bool IsCurrentEventActive();
    string? GetHeroId();
    string? GetHeroFactionId();
    string? GetTutorialId();
    string? GetVisualId();
    string? GetVisualId(LiveEventConfigId liveEventConfigId);
    ILinearHeroEventBattleTokenProgression GetBattleTokenProgression();

    /// <returns>None without an event.</returns>
    LinearHeroEventScoreConfig? GetLinearHeroEventScoreConfig();

    /// <summary>What the event's offer gives for each star.</summary>
    List<PossibleReward> GetStarRewardsOfBundleBonusOffer();

    /// <summary>What it gives when the event is over, with the stars that the player has by now.</summary>
    List<PossibleReward> GetBundleBonus();
    int GetTotalStars();

    // The line of battles. What is asked about an unknown one is answered by none, false or 0.

    IReadOnlyList<ILinearHeroEventTierModel> GetTiers();
    bool HasUnlockedTier(int tierIndex);
    bool HasUnlockedEncounter(LinearHeroEventEncounterId encounterId);

    /// <returns>"0" when none is open.</returns>
    LinearHeroEventEncounterId GetLatestUnlockedEncounterId();
    NullableRef<ILinearHeroEventEncounterModel> GetNextEncounter(ILinearHeroEventEncounterModel currentEncounter);
    NullableRef<ILinearHeroEventEncounterModel> GetPreviousEncounter(ILinearHeroEventEncounterModel currentEncounter);
    int GetBattleIndex(LinearHeroEventEncounterId encounterId);
    Rarity GetTierRarity(LinearHeroEventEncounterId encounterId);
    int GetCurrentStars(LinearHeroEventEncounterId encounterId);
    int GetCurrentHighScore(LinearHeroEventEncounterId encounterId);
    int GetMaxPossibleHighScore(LinearHeroEventEncounterId encounterId);

    /// <summary>What a victory can still give.</summary>
    List<PossibleReward> GetRewardsForLocation(LinearHeroEventEncounterId encounterId);
    string? GetBoardId(LinearHeroEventEncounterId encounterId);
    int GetSpawnPointsCount(LinearHeroEventEncounterId encounterId);
    int GetSpawnPointSetIndex(LinearHeroEventEncounterId encounterId);
    int? GetTurnsForLightningVictory(LinearHeroEventEncounterId encounterId);
    List<BattleObjective>? GetLinearHeroEventBattleObjectives(LinearHeroEventEncounterId encounterId);

    // Who fights

    string[]? GetEnemyIds(LinearHeroEventEncounterId encounterId);
    int GetAccumulatedPowerOfEnemyUnits(LinearHeroEventEncounterId encounterId);
    /// <summary>The event's hero always fights.</summary>
    int GetAccumulatedPowerOfStrongestPlayerUnitsIncludingEventHero(LinearHeroEventEncounterId encounterId, int amountOfUnits);
    int GetDifficultyIndexForEncounter(LinearHeroEventEncounterId encounterId, int maxAmountOfPlayerUnitsToBring);
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);

    /// <summary>The event's hero as he is lent.</summary>
    string? GetHeroAsNpcId(LinearHeroEventEncounterId encounterId);

    /// <summary>Under which id the event's hero fights: his own for players who have him.</summary>
    string? GetEventHeroIdDependingOnIfUnitIsUnlocked(LinearHeroEventEncounterId encounterId);

    /// <summary>As strong as the tier allows, the event's hero last. The list is the caller's to release.</summary>
    List<IUnitModel> GetAllUnitsUsableInEncounter(LinearHeroEventEncounterId encounterId);

    /// <returns>None when all may fight.</returns>
    List<string>? GetDeployableFactions();
    DeploymentRestrictions GetDeploymentRestrictions(LinearHeroEventEncounterId encounterId);
    DeploymentRestrictions GetDeploymentRestrictionsOfLatestUnlockedEncounter();

    // Battles

    bool LoadBattleIsOnlineOnly();

    /// <summary>Tells the server how the next battle came about.</summary>
    void SetBattleSourceForNextBattle(StartBattleSource startBattleSource);

    /// <returns>None when the battle is locked or there is no token.</returns>
    TempBattleData? StartLocation(
        LinearHeroEventEncounterId encounterId, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted);
    LinearHeroEventScoreBreakdown GetLinearHeroEventScoreBreakdown(
        LinearHeroEventEncounterId encounterId, int stars, List<BattleObjective>? reachedObjectives, bool hasLightningVictory,
        float averageHealthOfPlayerHeroesLeftAtEndOfBattle);
    LootResult CompleteLocation(
        BattleEnd end, LinearHeroEventEncounterId encounterId, ILootBattleState battleState, int stars, bool hasLightningVictory, int score);
    void FailLocation(BattleEnd end, LinearHeroEventEncounterId encounterId, bool isSurrender);

    /// <summary>Of the last victory, until the next start.</summary>
    BattleStats? GetLastBattleStats();
    void ClearLastBattleStats();

    void CheatToState(LinearHeroEventEncounterId encounterId);

    // Milestones

    IReadOnlyList<ILinearHeroEventMilestoneModel> GetMilestones();
    MilestoneProgress GetMilestoneProgress();
    int GetNeededMilestoneProgress(int milestoneIndex);
    ChestId GetMilestoneChestId(int milestoneIndex);
    bool IsMilestoneClaimed(int milestoneIndex);
    bool IsMilestoneClaimable(int milestoneIndex);

    /// <summary>Counts for those before it, too.</summary>
    /// <returns>Empty when it cannot be claimed.</returns>
    List<LootReward> ClaimMilestone(int milestoneIndex);
    IChestTiers GetMilestoneChestTiers();
}
