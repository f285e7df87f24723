using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>One kind of enemy in a wave.</summary>
/// <param name="AmountKilled">None before the wave was fought.</param>
public readonly record struct WaveUnitState(IUnitModel Unit, int MaxAmount, int? AmountKilled, int PointsPerUnit)
{
    public bool IsInBattle() => AmountKilled != null;
    public bool IsDefeated() => AmountKilled >= MaxAmount;
    public int GetCurrentPoints() => (AmountKilled ?? 0) * PointsPerUnit;
    public int GetTotalPoints() => MaxAmount * PointsPerUnit;
}

/// <summary>One wave as the interface shows it.</summary>
/// <param name="Index">From 0.</param>
/// <param name="Round">When it comes.</param>
/// <param name="CurrentRound">None outside a battle.</param>
/// <param name="ArmyAfterCompletion">What stands by the player from then on.</param>
public readonly record struct WaveState(
    int Index, int Round, int? CurrentRound, IReadOnlyList<WaveUnitState> Enemies, OneTimeReward? OneTimeReward = null, PossibleReward? RecurringReward = null,
    Rarity? RarityUpgradeOnCompletion = null, List<string>? ArmyAfterCompletion = null)
{
    public bool IsDefeated() => Enemies.All(enemy => enemy.IsDefeated());
    public bool IsInBattle() => CurrentRound != null;
    public bool IsOngoing() => CurrentRound >= Round;
    public int GetTotalEnemyPoints() => Enemies.Sum(enemy => enemy.GetTotalPoints());
    public int GetCurrentPoints() => Enemies.Sum(enemy => enemy.GetCurrentPoints());
    public int GetTotalMaxEnemies() => Enemies.Sum(enemy => enemy.MaxAmount);
    public int GetTotalEnemiesKilled() => Enemies.Sum(enemy => enemy.AmountKilled ?? 0);
}

/// <summary>A wave of a survival battle, with all that it is worth.</summary>
/// <param name="ScoreForClearingWave">On top of that for its enemies.</param>
/// <param name="Medal">Earned by clearing every wave up to this one.</param>
/// <param name="Rarity">That of the player's heroes while they fight it.</param>
public readonly record struct SurvivalWaveState(
    WaveState WaveState, int ScoreForClearingWave, Medal? Medal, List<PossibleReward>? MedalRewards, List<PossibleReward>? RarityUpgradeRewards, Rarity Rarity)
{
    /// <summary>The damage to an enemy counts as much as its death.</summary>
    public int GetMaxAchievablePointsForClearingTheWave() => ScoreForClearingWave + 2 * WaveState.GetTotalEnemyPoints();
}
