using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The data of a battle in a run with a machine of war. Heroes stay wounded: the end of the battle changes the health in these lists, which a second attempt uses again.</summary>
/// <param name="NodeOrBattleIndex">The node on the map, or the battle's index in a tier without a map.</param>
/// <param name="UncappedAvailableUnits">The same heroes with their full power instead of the capped one.</param>
/// <param name="GetHealthAfterRest">Computes the heroes' health after the regeneration at the start.</param>
/// <param name="LightningVictoryTurns">The number of turns for a quick victory; 0 for none.</param>
public sealed record MachinesOfWarEventBattleData(
    LiveEventId LiveEventId, int NodeOrBattleIndex, int TierIndex, List<UnitModelWithHealth> AvailableUnits, List<IUnitModel> UncappedAvailableUnits,
    Func<List<UnitModelWithHealth>, Dictionary<string, int>> GetHealthAfterRest, List<UnitModelWithHealth> Enemies, UnitModelWithHealth MachineOfWarEnemy, string BoardId, int SpawnPointsSet,
    Rarity RarityCap, int LightningVictoryTurns)
{
    internal const int LeastUnits = 3, MostUnits = 5;

    /// <summary>The heroes' health by id after the regeneration at the start; null when the run has no such enhancement.</summary>
    public Dictionary<string, int> RegeneratedUnitsRemainingHealthAfterBattleStart => GetHealthAfterRest(AvailableUnits);
}
