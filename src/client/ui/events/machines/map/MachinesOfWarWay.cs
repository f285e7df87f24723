using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A node of a tier: a battle, an enhancement or a chest, with its place on the map and the nodes that lead to it.</summary>
/// <param name="Stars">The greatest number of stars that were ever won there.</param>
/// <param name="Number">The number by which the battle is called.</param>
internal sealed record MachinesOfWarStop(ViewMapNode Node, int Stars, (int Column, int Row) Place, List<int> From, string Number)
{
    public int Index => Node.MapNodeIndex;
    public MachineOfWarMapNodeState State => Node.State.MapNodeState;
    public MachineOfWarBattleConfig? Battle => Node.Config as MachineOfWarBattleConfig;
    public MachineOfWarEnhancementConfig? Gift => Node.Config as MachineOfWarEnhancementConfig;
    public BattleChest? Chest => Node.Config as BattleChest;

    /// <summary>Whether the run can go to the node. Chests are left out, as they open by themselves.</summary>
    public bool IsNext => State == MachineOfWarMapNodeState.Available && Chest == null;
    public bool IsBoss => Battle?.CampaignBattleType == CampaignBattleType.boss;
}

/// <summary>Reads the nodes of a tier and lays them out. A tier without a map becomes a road of battles with chests beside it, whose indices count down from -1.</summary>
internal static class MachinesOfWarWay
{
    private const int FirstRow = -1, LastRow = 11, RoomBeforeLast = 1, MostSteps = 9;

    /// <param name="toCome">A node that has just been done. The result shows the state before that.</param>
    public static List<MachinesOfWarStop> Read(IMachinesOfWarEventProgression progression, int tier, int? toCome = null)
    {
        var map = GetMap(progression, tier);
        var (isRun, places) = (progression.IsRunStarted(tier), Lay(map));
        var current = progression.GetCurrentBattleIndex(tier) ?? 0;
        var chests = progression.IsV2() ? [] : progression.GetBattleChests(tier);
        List<MachinesOfWarStop> stops = [];
        foreach (var node in map)
        {
            var state = !isRun ? MachineOfWarMapNodeState.NotReached : MachineOfWarEventMapNodeStateCalculator.CalculateNodeState(map, node.index, IsDone);
            if (Describe(node, state) is not { } view) continue;
            var stars = node.type == MapNodeType.incursionBattle ? progression.GetBattleProgress(tier, node.index)?.BattleLevelProgress.level?.stars ?? 0 : 0;
            // On a road without forks the battles are numbered, whatever their ids are.
            var number = progression.IsV2() ? ((view.Config as MachineOfWarBattleConfig)?.LevelConfiguration?.battleId ?? "").TrimStart('0') : $"{node.index + 1}";
            stops.Add(new(view, stars, places[node.index], node.unlockedBy?.ConvertAll(it => it.index) ?? [], number));
        }
        return stops;

        bool IsDone(int node) => node != toCome && (progression.IsV2() ? progression.GetNodeState(node) == MachineOfWarMapNodeState.Completed
            : node >= 0 ? node < current : chests.GetValueOrDefault(-1 - node)?.Collected == true && -1 - node < current);

        // Nodes without a configuration are left out.
        ViewMapNode? Describe(MapNodeDto node, MachineOfWarMapNodeState state) => node.type switch
        {
            MapNodeType.incursionBattle when GetBattle(node) is { } battle => new(node.index, node.type, battle, new MachineOfWarBattleState(new(), state)),
            MapNodeType.incursionEnhancement when progression.GetEnhancementConfig(tier, node.index) is { } gift => new(node.index, node.type, gift, new MachineOfWarEnhancementState(state)),
            MapNodeType.chest when (progression.IsV2() ? progression.GetBattleChestV2(tier, node.index)?.BattleChest : chests.GetValueOrDefault(-1 - node.index)) is { } chest =>
                new(node.index, node.type, chest, new MachineOfWarChestState(chest, state)),
            _ => null,
        };

        MachineOfWarBattleConfig? GetBattle(MapNodeDto node) => progression.IsV2() ? progression.GetBattleConfigV2(tier, node.index)
            : new(progression.GetBattleConfig(tier, node.index), node.index == progression.GetAllBattleConfigs(tier).Count - 1 ? CampaignBattleType.boss : CampaignBattleType.normal, node.index);
    }

    private static List<MapNodeDto> GetMap(IMachinesOfWarEventProgression progression, int tier)
    {
        if (progression.IsV2()) return progression.GetVisibleLiveEvent(out _, out var module) ? module.battleConfigForSelectedMowV2?.ElementAtOrDefault(tier)?.mapNodes ?? [] : [];
        var battles = progression.GetAllBattleConfigs(tier);
        return
        [
            .. battles.Select((_, i) => new MapNodeDto { type = MapNodeType.incursionBattle, index = i, unlockedBy = i == 0 ? [] : [new() { index = i - 1 }] }),
            .. progression.GetBattleChests(tier).Keys.Select(battle => new MapNodeDto { type = MapNodeType.chest, index = -1 - battle, unlockedBy = [new() { index = battle }] }),
        ];
    }

    /// <summary>Lays out the nodes from the bottom to the top. Nodes that are reached at the same step stand side by side, and a chest that leads nowhere lies beside its battle.</summary>
    private static Dictionary<int, (int Column, int Row)> Lay(List<MapNodeDto> map)
    {
        Dictionary<int, int> steps = [];
        // The nodes can be listed in any order, so that several passes are needed.
        for (var i = 0; i < map.Count; i++)
            foreach (var node in map) steps[node.index] = node.unlockedBy is { Count: > 0 } locks ? 1 + locks.Max(it => steps.GetValueOrDefault(it.index)) : 0;
        var aside = map.FindAll(node => node.type == MapNodeType.chest && node.unlockedBy is { Count: > 0 } && !map.Exists(other => other.unlockedBy?.Exists(it => it.index == node.index) == true));
        var road = map.Except(aside).ToList();
        var last = road.Select(node => steps[node.index]).DefaultIfEmpty().Max();
        Dictionary<int, (int Column, int Row)> places = [];
        // A road with more steps than rows has to wind.
        var isLong = last > MostSteps && last == road.Count - 1 && road.Count <= CampaignLand.LongRoad.Count;
        foreach (var step in road.GroupBy(node => steps[node.index]).OrderBy(it => it.Key))
        {
            // The boss is large and needs more room.
            var row = step.Key == last && last > 0 ? LastRow : FirstRow + (int)MathF.Round((LastRow - RoomBeforeLast - FirstRow) * step.Key / MathF.Max(1, last));
            // The nodes of a row are ordered by their predecessors, so that roads don't cross.
            List<MapNodeDto> nodes = [.. step.OrderBy(node => node.unlockedBy?.Select(it => places.GetValueOrDefault(it.index).Column).DefaultIfEmpty().Average() ?? 0)];
            for (var i = 0; i < nodes.Count; i++)
                places[nodes[i].index] = isLong
                    ? CampaignLand.LongRoad[step.Key == last ? ^1 : step.Key] : (nodes.Count == 1 ? Wind(step.Key) : (int)MathF.Round((i * 2f / (nodes.Count - 1) - 1) * (nodes.Count == 2 ? 2 : 3)), row);
        }
        foreach (var chest in aside)
        {
            var (column, row) = places.GetValueOrDefault(chest.unlockedBy![0].index);
            places[chest.index] = column == 0 ? (3, row) : (column + 2 * Math.Sign(column), row);
        }
        return places;

        int Wind(int step) => step == last || step == 0 ? 0 : step % 2 == 0 ? -1 : 1;
    }
}
