using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle in a machine's run. Wounds stay: the end of the battle writes them into the lists, which a second try uses again.</summary>
/// <param name="NodeOrBattleIndex">A node where the run has a map, else a battle of the tier.</param>
/// <param name="UncappedAvailableUnits">The same heroes with all their power.</param>
/// <param name="GetHealthAfterRest">Works out anew what is left to the heroes.</param>
/// <param name="LightningVictoryTurns">None when not above 0.</param>
public sealed record MachinesOfWarEventBattleData(
    LiveEventId LiveEventId, int NodeOrBattleIndex, int TierIndex, List<UnitModelWithHealth> AvailableUnits, List<IUnitModel> UncappedAvailableUnits,
    Func<List<UnitModelWithHealth>, Dictionary<string, int>> GetHealthAfterRest, List<UnitModelWithHealth> Enemies, UnitModelWithHealth MachineOfWarEnemy, string BoardId, int SpawnPointsSet,
    Rarity RarityCap, int LightningVictoryTurns)
{
    internal const int LeastUnits = 3, MostUnits = 5;

    /// <summary>What heroes have after the rest that they get at the start, by their ids; none without such a gift.</summary>
    public Dictionary<string, int> RegeneratedUnitsRemainingHealthAfterBattleStart => GetHealthAfterRest(AvailableUnits);
}
