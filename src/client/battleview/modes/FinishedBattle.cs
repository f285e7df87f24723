using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What a game mode learns about a battle that is over.</summary>
/// <param name="AbilitiesPerUnit">How often each unit used each of its abilities.</param>
/// <param name="LootMultiplier">In percent, by the traits of those who are still alive.</param>
/// <param name="View">Leads on from the end screen.</param>
public sealed record FinishedBattle(
    IMatchState State, IBattleStatisticQuery Statistics, List<BattleEndHealthDto> Heroes, List<BattleEndHealthDto> Enemies,
    OrderedDictionary<string, List<int>> AbilitiesPerUnit, int LootMultiplier, string? Replay, IStartTutorialManager Tutorials, IBattleEndMainViewActions View,
    bool IsCheat)
{
    /// <summary>For the progression, with what only the mode knows. Writes down in <paramref name="battle"/> how each hero fared.</summary>
    public BattleEnd ToEnd(TempBattleData battle, Dictionary<string, int> xp)
    {
        battle.SetHeroesBattleStats(AbilitiesPerUnit, Statistics.GetMainUnitsHealth(), Statistics.GetMainUnitsHealthPct(), Statistics.GetMainUnitsDamageDealt());
        return new(battle, Statistics, Heroes, Enemies, xp, Replay, LootMultiplier, IsCheat);
    }
}
