using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The linear hero event: a row of battles around one hero. Each star opens the next battle, and the best scores of all battles add up to chests.</summary>
public interface ILinearHeroEventProgression : ILiveEventBasedProgression<LinearHeroEventModuleData>
{
    // The event

    /// <summary>Asks the server to start the event when its time has come.</summary>
    void StartCurrentLiveEventIfNecessary();
    bool IsCurrentEventActive();
    string? GetHeroId();
    string? GetHeroFactionId();
    string? GetTutorialId();
    string? GetVisualId();
    string? GetVisualId(LiveEventConfigId liveEventConfigId);
    ILinearHeroEventBattleTokenProgression GetBattleTokenProgression();

    /// <returns>Null without an event.</returns>
    LinearHeroEventScoreConfig? GetLinearHeroEventScoreConfig();

    /// <summary>What the event's bundle gives for each star.</summary>
    List<PossibleReward> GetStarRewardsOfBundleBonusOffer();

    /// <summary>What the bundle will give at the end of the event for the stars that the player has now.</summary>
    List<PossibleReward> GetBundleBonus();
    int GetTotalStars();

    // The battles. For an unknown battle the answers are null, false or 0.

    IReadOnlyList<ILinearHeroEventTierModel> GetTiers();
    bool HasUnlockedTier(int tierIndex);
    bool HasUnlockedEncounter(LinearHeroEventEncounterId encounterId);

    /// <returns>"0" when no battle is open.</returns>
    LinearHeroEventEncounterId GetLatestUnlockedEncounterId();
    NullableRef<ILinearHeroEventEncounterModel> GetNextEncounter(ILinearHeroEventEncounterModel currentEncounter);
    NullableRef<ILinearHeroEventEncounterModel> GetPreviousEncounter(ILinearHeroEventEncounterModel currentEncounter);
    int GetBattleIndex(LinearHeroEventEncounterId encounterId);
    Rarity GetTierRarity(LinearHeroEventEncounterId encounterId);
    int GetCurrentStars(LinearHeroEventEncounterId encounterId);
    int GetCurrentHighScore(LinearHeroEventEncounterId encounterId);
    int GetMaxPossibleHighScore(LinearHeroEventEncounterId encounterId);

    /// <summary>The rewards that the player can still get from a victory.</summary>
    List<PossibleReward> GetRewardsForLocation(LinearHeroEventEncounterId encounterId);
    string? GetBoardId(LinearHeroEventEncounterId encounterId);
    int GetSpawnPointsCount(LinearHeroEventEncounterId encounterId);
    int GetSpawnPointSetIndex(LinearHeroEventEncounterId encounterId);
    int? GetTurnsForLightningVictory(LinearHeroEventEncounterId encounterId);
    List<BattleObjective>? GetLinearHeroEventBattleObjectives(LinearHeroEventEncounterId encounterId);

    // Who fights

    string[]? GetEnemyIds(LinearHeroEventEncounterId encounterId);
    int GetAccumulatedPowerOfEnemyUnits(LinearHeroEventEncounterId encounterId);
    /// <summary>The power of the strongest heroes with the event's hero, who always takes part.</summary>
    int GetAccumulatedPowerOfStrongestPlayerUnitsIncludingEventHero(LinearHeroEventEncounterId encounterId, int amountOfUnits);
    int GetDifficultyIndexForEncounter(LinearHeroEventEncounterId encounterId, int maxAmountOfPlayerUnitsToBring);
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);

    /// <summary>The id under which the event's hero is lent.</summary>
    string? GetHeroAsNpcId(LinearHeroEventEncounterId encounterId);

    /// <summary>The id under which the event's hero fights: the player's own hero if he has him, otherwise the lent one.</summary>
    string? GetEventHeroIdDependingOnIfUnitIsUnlocked(LinearHeroEventEncounterId encounterId);

    /// <summary>The heroes who may fight, limited to the strength of the tier, with the event's hero last. The caller has to give the list back.</summary>
    List<IUnitModel> GetAllUnitsUsableInEncounter(LinearHeroEventEncounterId encounterId);

    /// <returns>Null when all factions may fight.</returns>
    List<string>? GetDeployableFactions();
    DeploymentRestrictions GetDeploymentRestrictions(LinearHeroEventEncounterId encounterId);
    DeploymentRestrictions GetDeploymentRestrictionsOfLatestUnlockedEncounter();

    // Battles

    bool LoadBattleIsOnlineOnly();

    /// <summary>Notes from where the player comes. The server is told with the next battle.</summary>
    void SetBattleSourceForNextBattle(StartBattleSource startBattleSource);

    /// <returns>Null when the battle is locked or the player has no token.</returns>
    TempBattleData? StartLocation(
        LinearHeroEventEncounterId encounterId, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted);
    LinearHeroEventScoreBreakdown GetLinearHeroEventScoreBreakdown(
        LinearHeroEventEncounterId encounterId, int stars, List<BattleObjective>? reachedObjectives, bool hasLightningVictory,
        float averageHealthOfPlayerHeroesLeftAtEndOfBattle);
    LootResult CompleteLocation(
        BattleEnd end, LinearHeroEventEncounterId encounterId, ILootBattleState battleState, int stars, bool hasLightningVictory, int score);
    void FailLocation(BattleEnd end, LinearHeroEventEncounterId encounterId, bool isSurrender);

    /// <summary>The result of the last victory, until the next battle begins.</summary>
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

    /// <summary>Claims a milestone. The number of the last claimed one is saved, so all earlier ones count as claimed.</summary>
    /// <returns>Empty when it can't be claimed.</returns>
    List<LootReward> ClaimMilestone(int milestoneIndex);
    IChestTiers GetMilestoneChestTiers();
}
