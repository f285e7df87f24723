using KalnCore;

namespace KalnBattle;

/// <summary>A node of the message tree, which is built from the output stream and then played in the view.</summary>
public interface IMessage
{
    bool IsStep { get; }
    bool IsGroup { get; }

    /// <summary>The node as a step; null for a group.</summary>
    StepMessage? Step { get; }

    /// <summary>The node as a group; null for a step.</summary>
    GroupMessage? Group { get; }

    GroupMessage? Parent { get; }

    /// <summary>The outermost group around the node, which may be the node itself.</summary>
    GroupMessage? RootParent { get; }

    void SetParent(GroupMessage? groupMessage);

    bool WasExecuted { get; }
    EntityId EntityId { get; }

    /// <summary>Stores the current stack trace, which helps to find out why a node was played twice.</summary>
    void AddExecutionStackTrace();

    /// <summary>The texts of all nodes from the root to this one, each after a "/".</summary>
    string GetPath();

    /// <summary>The names of the abilities around this node, the outermost first, joined with "/".</summary>
    string GetAbilityPath();
}

public abstract class AMessage : IMessage
{
    public const LogLevel DOUBLE_EXECUTION_LOG_LEVEL = LogLevel.Warning;
    public const LogLevel EFFECT_OUT_OF_ORDER_EXECUTION_LOG_LEVEL = LogLevel.Warning;

    /// <summary>Enable this only to look for an error, because stack traces take time and memory.</summary>
    public static readonly bool KEEP_EXECUTION_STACK_TRACES = false;

    private List<string>? _executionStackTraces;

    public List<string> ExecutionStackTraces => _executionStackTraces ??= [];

    public GroupMessage? Parent { get; private set; }

    public abstract bool IsStep { get; }
    public abstract bool IsGroup { get; }
    public abstract StepMessage? Step { get; }
    public abstract GroupMessage? Group { get; }
    public abstract bool WasExecuted { get; set; }
    public abstract EntityId EntityId { get; }

    public GroupMessage? RootParent
    {
        get
        {
            IMessage top = this;
            while (top.Parent != null) top = top.Parent;
            return top.Group;
        }
    }

    public void SetParent(GroupMessage? groupMessage) => Parent = groupMessage;

    public void AddExecutionStackTrace()
    {
        if (KEEP_EXECUTION_STACK_TRACES) ExecutionStackTraces.Add(Environment.StackTrace);
    }

    public string GetPath() => $"{Parent?.GetPath()}/{this}";

    public string GetAbilityPath()
    {
        string path = Parent?.GetAbilityPath() ?? "";
        return GetAbilityName() is not { } name ? path : path.Length == 0 ? name : $"{path}/{name}";
    }

    /// <summary>The name of the ability that this node executes; null when it does not execute one.</summary>
    public abstract string? GetAbilityName();
}
