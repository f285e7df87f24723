using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>Finds out which nodes on the map of a machine's tier are open. Nodes are named by their index in the list.</summary>
public static class MachineOfWarEventMapNodeStateCalculator
{
    /// <param name="nodeCompletedChecker">Tells whether a node is completed. It may be called several times for one node.</param>
    public static MachineOfWarMapNodeState CalculateNodeState(List<MapNodeDto>? mapNodes, int nodeIndex, Func<int, bool> nodeCompletedChecker)
    {
        if (mapNodes?.Find(node => node.index == nodeIndex) is not { } node) return MachineOfWarMapNodeState.Unknown;
        if (nodeCompletedChecker(nodeIndex)) return MachineOfWarMapNodeState.Completed;
        if (node.exclusiveWith?.Exists(other => nodeCompletedChecker(other)) == true) return MachineOfWarMapNodeState.Discarded;
        if (node.unlockedBy is not { Count: > 0 } locks || locks.Exists(unlocking => nodeCompletedChecker(unlocking.index))) return MachineOfWarMapNodeState.Available;

        // The node is closed when the player took the other way at the fork before it.
        List<int>? alternatives = mapNodes.Find(other => other.index == locks[0].index)?.exclusiveWith;
        return alternatives?.Exists(other => !locks.Exists(unlocking => unlocking.index == other) && nodeCompletedChecker(other)) == true
            ? MachineOfWarMapNodeState.Discarded
            : MachineOfWarMapNodeState.NotReached;
    }

    /// <summary>The last battles of the map: one, or several of which the player fights one.</summary>
    public static List<int> GetBattleNodesWithHighestDepthWhichIncludesABattle(List<MapNodeDto> mapNodes)
    {
        List<int> last = GetNodesWithHighestDepth(mapNodes.FindAll(IsBattle));
        last.RemoveAll(index => mapNodes.ElementAtOrDefault(index) is not { } node || !IsBattle(node));
        return last;

        static bool IsBattle(MapNodeDto node) => node.type == MapNodeType.incursionBattle;
    }

    /// <summary>The last nodes of the map: one, or several of which the player takes one.</summary>
    public static List<int> GetNodesWithHighestDepth(List<MapNodeDto> mapNodes) =>
        mapNodes.FindAll(node => node.nodeDepth >= 0).MaxBy(node => node.nodeDepth) is { } deepest ? [deepest.index, .. deepest.exclusiveWith ?? []] : [];
}

public static class MachinesOfWarEventExtensionMethods
{
    public static bool HasSelectedUnit([NotNullWhen(true)] this MachinesOfWarEventModuleData? module) => !string.IsNullOrEmpty(module?.selectedUnitId);
    public static MowEventProgressDto? GetProgressForChosenUnit(this MachinesOfWarEventModuleData? module) => module.GetProgressForUnit(module?.selectedUnitId);
    public static MowEventProgressDto? GetProgressForUnit(this MachinesOfWarEventModuleData? module, string? unitId) =>
        module?.eventProgress?.Find(progress => progress.unitId == unitId);

    /// <summary>The number of battles won in order, up to the first that is not.</summary>
    public static int NumBattlesCompleted(this MowEventTierProgressDto? mowTier) => mowTier?.levels?.TakeWhile(level => level.stars >= 1).Count() ?? 0;
}
