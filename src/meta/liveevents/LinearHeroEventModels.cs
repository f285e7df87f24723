/*
 * Gives screens small objects for the tiers, encounters and milestones of the linear hero event,
 * along with plain carriers for battle results and the score calculation. Each model holds an
 * index or id and passes calls to the shared ILinearHeroEventProgression, which owns the state. A
 * tier also holds its list of encounters, and an encounter works out its status and remaining
 * score from the progression's answers. LinearHeroEventScoreCalculator stands apart: it keeps no
 * state and works only from its arguments.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Models of the linear hero event for screens. They ask the progression each time, so that they always show the present state.

public interface ILinearHeroEventTierModel
{
    int GetTierIndex();
    Rarity GetRarity();
    bool IsUnlocked();
    IReadOnlyList<ILinearHeroEventEncounterModel> GetEncounters();
    bool HasEncounter(LinearHeroEventEncounterId encounterId);
}

public interface ILinearHeroEventEncounterModel
{
    LinearHeroEventEncounterId GetEncounterId();
    int GetCurrentHighScore();
    int GetCurrentScoreLeft();
    int GetMaxPossibleHighScore();
    int GetCurrentStars();
    string? GetHeroId();
    string? GetHeroAsNpcId();
    string[]? GetEnemyIds();
    string? GetBoardId();
    List<PossibleReward> GetPossibleRewards();
    Rarity GetTierRarity();
    int GetBattleIndex();
    LinearHeroEventStatus GetStatus();
    int GetSpawnPointsCount();
    int GetSpawnPointSetIndex();
    int? GetTurnsForLightningVictory();
    int GetAccumulatedPowerOfEnemyUnits();
    LinearHeroEventScoreConfig? GetScoreConfig();
    List<BattleObjective>? GetBattleObjectives();
}

public interface ILinearHeroEventMilestoneModel
{
    bool IsClaimed();
    bool IsClaimable();
    ChestId GetChestId();
    List<LootReward> ClaimMilestone();
    int GetNeededProgress();
}

public sealed class LinearHeroEventTierModel(
    ILinearHeroEventProgression progression, int tierIndex, IReadOnlyList<ILinearHeroEventEncounterModel> encounters) : ILinearHeroEventTierModel
{
    public int GetTierIndex() => tierIndex;
    /// <summary>
    /// Tier numbers follow the numeric values of Rarity, so reordering that enum would change the
    /// rarity of tiers. The cast does no range check.
    /// </summary>
    public Rarity GetRarity() => (Rarity)tierIndex;
    public bool IsUnlocked() => progression.HasUnlockedTier(tierIndex);
    /// <summary>
    /// Returns the list given at construction. Its members do not change with the progression,
    /// though their answers do.
    /// </summary>
    public IReadOnlyList<ILinearHeroEventEncounterModel> GetEncounters() => encounters;
    public bool HasEncounter(LinearHeroEventEncounterId encounterId) => encounters.Any(encounter => encounter.GetEncounterId() == encounterId);
}

public sealed class LinearHeroEventEncounterModel(ILinearHeroEventProgression progression, LinearHeroEventEncounterId encounterId) : ILinearHeroEventEncounterModel
{
    public LinearHeroEventEncounterId GetEncounterId() => encounterId;
    public int GetCurrentHighScore() => progression.GetCurrentHighScore(encounterId);
    /// <summary>
    /// With a maximum of 900 and a best score of 650, 250 points are left. GetStatus relies on this
    /// reaching 0.
    /// </summary>
    public int GetCurrentScoreLeft() => GetMaxPossibleHighScore() - GetCurrentHighScore();
    public int GetMaxPossibleHighScore() => progression.GetMaxPossibleHighScore(encounterId);
    public int GetCurrentStars() => progression.GetCurrentStars(encounterId);
    /// <summary>
    /// The hero belongs to the event as a whole, so the encounter id is not passed; the same goes
    /// for GetScoreConfig.
    /// </summary>
    public string? GetHeroId() => progression.GetHeroId();
    public string? GetHeroAsNpcId() => progression.GetHeroAsNpcId(encounterId);
    public string[]? GetEnemyIds() => progression.GetEnemyIds(encounterId);
    public string? GetBoardId() => progression.GetBoardId(encounterId);
    public List<PossibleReward> GetPossibleRewards() => progression.GetRewardsForLocation(encounterId);
    public Rarity GetTierRarity() => progression.GetTierRarity(encounterId);
    public int GetBattleIndex() => progression.GetBattleIndex(encounterId);
    /// <summary>
    /// The lock is tested first, so a locked encounter is never shown as completed. Completion
    /// depends on points, not stars: an encounter with three stars and 50 points left is still
    /// open.
    /// </summary>
    public LinearHeroEventStatus GetStatus() => !progression.HasUnlockedEncounter(encounterId) ? LinearHeroEventStatus.Locked
        : GetCurrentScoreLeft() == 0 ? LinearHeroEventStatus.Completed : LinearHeroEventStatus.Open;
    public int GetSpawnPointsCount() => progression.GetSpawnPointsCount(encounterId);
    public int GetSpawnPointSetIndex() => progression.GetSpawnPointSetIndex(encounterId);
    public int? GetTurnsForLightningVictory() => progression.GetTurnsForLightningVictory(encounterId);
    public int GetAccumulatedPowerOfEnemyUnits() => progression.GetAccumulatedPowerOfEnemyUnits(encounterId);
    public LinearHeroEventScoreConfig? GetScoreConfig() => progression.GetLinearHeroEventScoreConfig();
    public List<BattleObjective>? GetBattleObjectives() => progression.GetLinearHeroEventBattleObjectives(encounterId);
}

/// <summary>
/// The index is not checked here; the progression must know a milestone with that number.
/// </summary>
public sealed class LinearHeroEventMilestoneModel(ILinearHeroEventProgression progression, int milestoneIndex) : ILinearHeroEventMilestoneModel
{
    public bool IsClaimed() => progression.IsMilestoneClaimed(milestoneIndex);
    public bool IsClaimable() => progression.IsMilestoneClaimable(milestoneIndex);
    public ChestId GetChestId() => progression.GetMilestoneChestId(milestoneIndex);
    /// <summary>
    /// Passes the claim straight on without asking IsClaimable first, so the progression decides
    /// what a claim gives.
    /// </summary>
    public List<LootReward> ClaimMilestone() => progression.ClaimMilestone(milestoneIndex);
    public int GetNeededProgress() => progression.GetNeededMilestoneProgress(milestoneIndex);
}

/// <summary>The player's progress towards the event's chests.</summary>
public class MilestoneProgress
{
    /// <summary>
    /// GetShownProgression passes this on as HasClaimableReward, so chests follow the same display
    /// rule as tiered rewards.
    /// </summary>
    public bool HasClaimableChest;
    public ChestId FinalChestId;
    /// <summary>The next chest; the last one when all are claimed.</summary>
    public ChestId NextChestToClaim;
    public CurrentProgression CurrentProgression;
    /// <summary>The points between one milestone and the next.</summary>
    public List<int> RatingDeltas = [];

    /// <inheritdoc cref="TieredProgressRewardsProgress.GetShownProgression"/>
    public CurrentProgression GetShownProgression() =>
        new TieredProgressRewardsProgress { HasClaimableReward = HasClaimableChest, CurrentProgression = CurrentProgression, RatingDeltas = RatingDeltas }.GetShownProgression();
}

/// <summary>The result of a victory, for the screens that follow it.</summary>
public class BattleStats
{
    public LinearHeroEventEncounterId EncounterId;
    public int CurrentStars, NewStars;
    /// <summary>The best score before this battle.</summary>
    public int CurrentScore;
    public int NewScore;
    /// <summary>The progress before this battle.</summary>
    public MilestoneProgress MilestoneProgress = new();
}

/// <summary>
/// Compares by value. The default equals tier 0, battle 0, which is a possible position, so use a
/// nullable where there may be none.
/// </summary>
public readonly record struct TierAndBattleIndex(int TierIndex, int BattleIndex);

/// <summary>Who may fight.</summary>
/// <param name="AllowedFactions">The factions that may fight; null for all.</param>
public readonly record struct DeploymentRestrictions(
    string? EventHeroId, IReadOnlyCollection<string>? AllowedFactions, IReadOnlyCollection<string>? EligibleUnitIds, IReadOnlyCollection<string>? IneligibleUnitIds);

public static class LinearHeroEventScoreCalculator
{
    /// <param name="averageHealthOfPlayerHeroesLeftAtEndOfBattle">From 0 to 1. A fast victory gives more points the more health is left.</param>
    public static LinearHeroEventScoreBreakdown CalculateScore(
        int stars, List<BattleObjective>? objectives, bool hasLightningVictory, float averageHealthOfPlayerHeroesLeftAtEndOfBattle, LinearHeroEventScoreConfig config)
    {
        // Without a star the breakdown stays at its defaults, so objectives and a fast victory
        // earn nothing by themselves.
        if (stars < 1) return new();
        // The share for a fast victory is cut down to a whole number: health 0.625 with 250
        // configured is 156.25, which gives 156. The clamp keeps an average outside 0 to 1 from
        // giving a negative or oversized share.
        LinearHeroEventScoreBreakdown score = new()
        {
            ScoreForStars = stars * config.ScoreForEachStar, ScoreForBattleObjectives = objectives,
            ScoreForLightningVictory = hasLightningVictory ? (int)(Math.Clamp(averageHealthOfPlayerHeroesLeftAtEndOfBattle, 0f, 1f) * config.ScoreForLightningVictory) : 0,
        };
        // Set after the initializer because it reads the parts stored there. Each objective in the
        // list adds its Score with no further test, and a null list adds 0. Three stars at 100
        // each, 156 for speed and 50 for objectives make 506.
        score.TotalScore = score.ScoreForStars + score.ScoreForLightningVictory + (objectives?.Sum(objective => objective.Score) ?? 0);
        return score;
    }

    /// <summary>
    /// Uses the same formula with the best inputs, so a change to the scoring carries over to the
    /// maximum. With the figures 100, 250 and 50 it gives 300 + 250 + 50 = 600. The 3 is the
    /// highest star count and must follow if that changes.
    /// </summary>
    public static LinearHeroEventScoreBreakdown CalculateMaximumPossibleScore(LinearHeroEventScoreConfig config, List<BattleObjective>? objectives) =>
        CalculateScore(3, objectives, hasLightningVictory: true, 1, config);
}
