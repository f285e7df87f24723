using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The data about a finished battle for its game mode.</summary>
/// <param name="AbilitiesPerUnit">The number of times that each unit has used each of its abilities.</param>
/// <param name="LootMultiplier">The multiplier for loot in percent, which depends on the traits of the surviving units.</param>
/// <param name="View">The actions that the end screen can start.</param>
public sealed record FinishedBattle(
    IMatchState State, IBattleStatisticQuery Statistics, List<BattleEndHealthDto> Heroes, List<BattleEndHealthDto> Enemies,
    OrderedDictionary<string, List<int>> AbilitiesPerUnit, int LootMultiplier, string? Replay, IStartTutorialManager Tutorials, IBattleEndMainViewActions View,
    bool IsCheat)
{
    /// <summary>Creates the report for the progression, with the data that only the mode knows. The results of the heroes are also stored in <paramref name="battle"/>.</summary>
    public BattleEnd ToEnd(TempBattleData battle, Dictionary<string, int> xp)
    {
        battle.SetHeroesBattleStats(AbilitiesPerUnit, Statistics.GetMainUnitsHealth(), Statistics.GetMainUnitsHealthPct(), Statistics.GetMainUnitsDamageDealt());
        return new(battle, Statistics, Heroes, Enemies, xp, Replay, LootMultiplier, IsCheat);
    }
}
