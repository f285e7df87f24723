/*
 * Builds message trees from nested start, action and finish calls. The stack holds the open groups
 * with the innermost on top; new groups and steps attach to that one, and a tree reaches the
 * processor only when its outermost group closes. Each StartGroup needs one later FinishGroup.
 */
namespace KalnBattle;

public interface IMessageProcessor
{
    /// <summary>Receives each outermost group when it is finished, and each step outside any group.</summary>
    void Enqueue(IMessage message);
}

/// <summary>Turns the output stream into trees of messages.</summary>
public class MessageGenerator(IMessageProcessor messageProcessor) : IStreamListener
{
    private readonly IMessageProcessor _messageProcessor = messageProcessor;
    private readonly Stack<GroupMessage> _messageStack = [];
    private int _steps;

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget)
    {
        var parent = GetCurrentGroup();
        var group = new GroupMessage(parent, entityId, groupType, sourceId, initialTarget);
        parent?.Add(group);
        _messageStack.Push(group);
    }

    public void FinishGroup()
    {
        var group = _messageStack.Pop();
        // An empty group is cut from its parent, but an empty outermost group has no parent and is
        // still enqueued.
        if (group.Count() == 0) group.Parent?.Remove(group);
        if (_messageStack.Count == 0) _messageProcessor.Enqueue(group);
    }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        var parent = GetCurrentGroup();
        // Numbers start at 1 and run on across groups.
        var step = new StepMessage(parent, entityId, actionType, tags) { Number = ++_steps };
        if (parent != null) parent.Add(step);
        else _messageProcessor.Enqueue(step);
    }

    public GroupMessage? GetCurrentGroup() => _messageStack.TryPeek(out var group) ? group : null;
}
