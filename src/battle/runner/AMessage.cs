using KalnCore;

namespace KalnBattle;

/// <summary>A node of the tree into which the output stream is gathered for playing it.</summary>
public interface IMessage
{
    bool IsStep { get; }
    bool IsGroup { get; }

    /// <summary>The node as a step; none for a group.</summary>
    StepMessage? Step { get; }

    /// <summary>The node as a group; none for a step.</summary>
    GroupMessage? Group { get; }

    GroupMessage? Parent { get; }

    /// <summary>The outermost group, which may be the node itself.</summary>
    GroupMessage? RootParent { get; }

    void SetParent(GroupMessage? groupMessage);

    bool WasExecuted { get; }
    EntityId EntityId { get; }

    /// <summary>Notes who has the node played, for whoever looks for the cause of a node that is played twice.</summary>
    void AddExecutionStackTrace();

    /// <summary>The texts of all nodes down to this one, each after a "/".</summary>
    string GetPath();

    /// <summary>The names of the abilities around this node, the outermost first, joined with "/".</summary>
    string GetAbilityPath();
}

public abstract class AMessage : IMessage
{
    public const LogLevel DOUBLE_EXECUTION_LOG_LEVEL = LogLevel.Warning;
    public const LogLevel EFFECT_OUT_OF_ORDER_EXECUTION_LOG_LEVEL = LogLevel.Warning;

    /// <summary>To be switched on here while a fault is looked for: traces take time and memory.</summary>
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

    /// <summary>The name of the ability that this node is an execution of.</summary>
    public abstract string? GetAbilityName();
}
