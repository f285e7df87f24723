namespace KalnMeta;

/// <summary>What is configured about a node, by its type.</summary>
public interface IViewMapNodeConfig;

public interface IViewMapNodeState
{
    MachineOfWarMapNodeState MapNodeState { get; }
}

/// <summary>A node of a map, as it is shown.</summary>
public readonly record struct ViewMapNode(int MapNodeIndex, MapNodeType Type, IViewMapNodeConfig Config, IViewMapNodeState State);
