namespace KalnMeta;

/// <summary>The configuration of a map's node, whose class depends on the type of the node.</summary>
public interface IViewMapNodeConfig;

public interface IViewMapNodeState
{
    MachineOfWarMapNodeState MapNodeState { get; }
}

/// <summary>A node of a map in the form that screens show.</summary>
public readonly record struct ViewMapNode(int MapNodeIndex, MapNodeType Type, IViewMapNodeConfig Config, IViewMapNodeState State);
