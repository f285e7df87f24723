using KalnBattle;

namespace KalnMeta;

/// <summary>What all battle modes report when a battle ends.</summary>
public sealed class CompleteLocationParameterHelper(
    IBattleStatisticQuery statistics, TempBattleData battleData, int seed, AccumulatedBattleEndHealthDto heroHp, AccumulatedBattleEndHealthDto enemyHp,
    Dictionary<string, int> unitsXp, List<QuestChangeDto>? taskProgress, List<TrackerChangeDto>? trackerChanges, string? replay, List<Reward>? rewards)
{
    public int TurnsPlayed => statistics.GetTurnsStartedByPlayer();

    /// <summary>Milliseconds up to now.</summary>
    public long BattleDuration => battleData.GetBattleDuration();
    public int Seed => seed;
    public AccumulatedBattleEndHealthDto HeroHp => heroHp;
    public AccumulatedBattleEndHealthDto EnemyHp => enemyHp;
    public Dictionary<string, int> UnitsXp => unitsXp;
    public List<QuestChangeDto>? TaskProgress => taskProgress;
    public List<TrackerChangeDto>? TrackerChanges => trackerChanges;
    public string? Replay => replay;
    public List<Reward>? Rewards => rewards;
    public List<HeroDetailDto> HeroDetails => battleData.Units ?? [];
    public HeroDetailDto? MachineOfWarDetails => battleData.MachineOfWar;
    public int BattleId => battleData.BattleId;
    public int LootMultiplierPct => 0;
    public int UnitsKilled => statistics.GetDefeatedUnitsCount();
    public int MachinesOfWarAmmoUsed => statistics.GetHumanPlayerAmmoUsed();
    public int Score => statistics.GetHumanPlayerScore();
    public int NewReinforcementShield => statistics.GetHumanPlayerNewReinforcementShield();
}
