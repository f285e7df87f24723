using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The enemies of one kind in a wave.</summary>
/// <param name="AmountKilled">Null before the wave was fought.</param>
public readonly record struct WaveUnitState(IUnitModel Unit, int MaxAmount, int? AmountKilled, int PointsPerUnit)
{
    public bool IsInBattle() => AmountKilled != null;
    public bool IsDefeated() => AmountKilled >= MaxAmount;
    public int GetCurrentPoints() => (AmountKilled ?? 0) * PointsPerUnit;
    public int GetTotalPoints() => MaxAmount * PointsPerUnit;
}

/// <summary>A wave as the interface shows it.</summary>
/// <param name="Index">The index of the wave, counted from 0.</param>
/// <param name="Round">The round in which the wave comes.</param>
/// <param name="CurrentRound">Null outside a battle.</param>
/// <param name="ArmyAfterCompletion">The units that fight for the player once the wave is defeated.</param>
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

/// <summary>A wave of a survival battle, with its points and rewards.</summary>
/// <param name="ScoreForClearingWave">The points for clearing the wave, in addition to those for its enemies.</param>
/// <param name="Medal">The medal for clearing all waves up to this one.</param>
/// <param name="Rarity">The rarity of the player's heroes during the wave.</param>
public readonly record struct SurvivalWaveState(
    WaveState WaveState, int ScoreForClearingWave, Medal? Medal, List<PossibleReward>? MedalRewards, List<PossibleReward>? RarityUpgradeRewards, Rarity Rarity)
{
    /// <summary>Both the damage to an enemy and its death bring its points, so they count twice.</summary>
    public int GetMaxAchievablePointsForClearingTheWave() => ScoreForClearingWave + 2 * WaveState.GetTotalEnemyPoints();
}
