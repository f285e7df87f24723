namespace KalnMeta;

/// <summary>Computes the statistics of heroes and machines of war.</summary>
public interface IStatsFormula
{
    void UpdateConfig(GameConfigDto gameConfig);
    UnitDynamicStats StatsUsingProgressionIndexFor(
        string unitId, bool isMachineOfWar, int unitRank, int progressionIndex, List<int> indicesOfAppliedUpgradesOfCurrentRank, List<IItemModel> items);
    int UnitStatMultiplierForProgressionIndex(int progressionIndex, bool isMachineOfWar);
}
