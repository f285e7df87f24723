/*
 * Presents the end of a battle as one flat report. Most properties read through End from the
 * battle, its statistics and the health lists at each access, so they follow later changes there.
 * The duration is instead taken once, when the report is created.
 */
namespace KalnMeta;

/// <summary>What all battle modes report to the server when a battle ends; <see cref="BattleEnd.TakeReport"/> makes it.</summary>
public sealed record CompleteLocationParameterHelper(
    BattleEnd End, int Seed, List<QuestChangeDto>? TaskProgress, List<TrackerChangeDto>? TrackerChanges, List<Reward>? Rewards, int LootMultiplierPct)
{
    public int TurnsPlayed => End.Statistics.GetTurnsStartedByPlayer();

    /// <summary>In milliseconds.</summary>
    public long BattleDuration { get; init; } = End.Battle.GetBattleDuration();
    /// <summary>
    /// Summed anew at each read.
    /// </summary>
    public AccumulatedBattleEndHealthDto HeroHp => BattleEndHealthTools.Accumulate(End.Heroes);
    public AccumulatedBattleEndHealthDto EnemyHp => BattleEndHealthTools.Accumulate(End.Enemies);
    public Dictionary<string, int> UnitsXp => End.Xp;
    public string? Replay => End.Replay;
    /// <summary>
    /// Without units this is an empty list, so readers need no null check.
    /// </summary>
    public List<HeroDetailDto> HeroDetails => End.Battle.Units ?? [];
    public HeroDetailDto? MachineOfWarDetails => End.Battle.MachineOfWar;
    public int BattleId => End.Battle.BattleId;
    public int UnitsKilled => End.Statistics.GetDefeatedUnitsCount();
    public int MachinesOfWarAmmoUsed => End.Statistics.GetHumanPlayerAmmoUsed();
    public int Score => End.Statistics.GetHumanPlayerScore();
    public int NewReinforcementShield => End.Statistics.GetHumanPlayerNewReinforcementShield();
}
