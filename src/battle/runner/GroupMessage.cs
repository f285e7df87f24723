/*
 * Keeps an ordered tree of battle messages, tracks how far it has been played and answers searches
 * over it. Playback reads the child at the cursor with GetNext and advances with MoveToNextMessage
 * or HandleOnChildWasExecuted; when that finishes a group, the news climbs through Parent, so
 * outer cursors move on too. Searches ignore the cursor and return finished and pending messages
 * alike. The direct ones rest on GetMessages, the recursive ones on Collect, and the typed
 * overloads only build a filter for them.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// A group of messages with a common cause. While the group is played, a cursor moves over its children; all children before it are finished. Searches look at
/// the direct children in order. Recursive searches look into the child groups only afterwards, so they find a step of this group before one of an earlier
/// child group.
/// </summary>
public class GroupMessage : AMessage
{
    private readonly List<IMessage> _messages;
    /// <summary>
    /// Index of the child to play next. It equals the number of children once all are finished, so
    /// any change to the list in front of it must shift it as well.
    /// </summary>
    private int _nextMessageIndex;

    /// <summary>Creates a group without adding it to its parent. The given messages get this group as their parent.</summary>
    public GroupMessage(
        GroupMessage? parent, EntityId entityId, GroupType type, string? source, EntityId? initialTarget, List<IMessage>? messages = null)
    {
        SetParent(parent);
        EntityId = entityId;
        Type = type;
        Source = source;
        InitialTarget = initialTarget;
        // The given list is kept, not copied, so the caller should not change it afterwards: the
        // cursor and the parent links would not follow.
        _messages = messages ?? [];
        foreach (var message in _messages) message.SetParent(this);
    }

    public override EntityId EntityId { get; }
    public GroupType Type { get; }

    /// <summary>The name of the cause. When an ability or effect is executed, it is the name of its type.</summary>
    public string? Source { get; }

    public EntityId? InitialTarget { get; }
    public IReadOnlyList<IMessage> Messages => _messages;

    public override bool IsStep => false;
    public override bool IsGroup => true;
    public override StepMessage? Step => null;
    public override GroupMessage Group => this;

    /// <summary>
    /// Derived from the cursor, not from the children, so a group whose children are all executed
    /// still counts as unfinished until the cursor has moved over them. An empty group is executed
    /// at once (0 &gt;= 0).
    /// </summary>
    public override bool WasExecuted
    {
        get => _nextMessageIndex >= _messages.Count;
        set => throw new NotImplementedException("A group is executed when its messages are");
    }

    /// <summary>
    /// Appends at the end and leaves the cursor alone. With two children and the cursor at 2 the
    /// group is finished; after adding a third, 2 &gt;= 3 is false and GetNext returns the new
    /// message.
    /// </summary>
    public void Add(IMessage message)
    {
        message.SetParent(this);
        _messages.Add(message);
    }

    public void Remove(IMessage message)
    {
        int index = _messages.IndexOf(message);
        if (index < 0) return;
        // Keeps the cursor on the same message. In [a, b, c, d] with the cursor at 2 (c), removing
        // a moves c to index 1, so the cursor must become 1 or c would be passed over.
        if (index < _nextMessageIndex) _nextMessageIndex--;
        _messages.RemoveAt(index);
        // If the removed message was the one at the cursor, its successor has taken its place and
        // may already be executed, so the cursor has to move past it.
        HandleOnChildWasExecuted();
    }

    public int Count() => _messages.Count;

    public int RemainingCount() => GetAllRemaining().Count;

    /// <summary>
    /// Children behind the cursor may have been executed out of turn, so each is checked again.
    /// Without a list of exceptions none is left out.
    /// </summary>
    public List<IMessage> GetAllRemaining(ICollection<IMessage>? except = null)
    {
        List<IMessage> remaining = [];
        for (int i = _nextMessageIndex; i < _messages.Count; i++)
        {
            var message = _messages[i];
            if (!message.WasExecuted && except?.Contains(message) != true) remaining.Add(message);
        }
        return remaining;
    }

    public NullableRef<IMessage> GetNext() => WasExecuted ? NullableRef<IMessage>.Null : new(_messages[_nextMessageIndex]);

    /// <summary>
    /// Call it only while there is a next message, because the increment does not check the end.
    /// Finishing the group makes the parent check its own cursor, which can finish that group too,
    /// and so on upwards.
    /// </summary>
    public void MoveToNextMessage()
    {
        _nextMessageIndex++;
        if (WasExecuted) Parent?.HandleOnChildWasExecuted();
    }

    /// <summary>Skips a message without moving the cursor of the parent, even if it was the last one.</summary>
    public void SkipNextMessage() => _nextMessageIndex++;

    /// <summary>
    /// Moves over a whole run of executed children, not just one. If the cursor is at 1 and
    /// children 1 and 2 are executed but 3 is not, it stops at 3. A child executed ahead of its
    /// turn changes nothing until the cursor reaches it.
    /// </summary>
    public void HandleOnChildWasExecuted()
    {
        while (_nextMessageIndex < _messages.Count && _messages[_nextMessageIndex].WasExecuted) MoveToNextMessage();
    }

    public override string? GetAbilityName() => Type == GroupType.Ability_Power ? Source : null;

    /// <summary>Whether no group of this type is around this one; without a type, whether no group at all is.</summary>
    public bool IsRoot(GroupType? ofType = null)
    {
        // The search starts at the parent, so the group's own type plays no part. Without a type
        // the loop does not run and only the direct parent counts.
        var parent = Parent;
        while (parent != null && ofType != null && parent.Type != ofType) parent = parent.Parent;
        return parent == null;
    }

    public GroupMessage? GetGroupMessage(GroupType groupType) => GetGroupMessage(group => group.Type == groupType);
    public GroupMessage? GetGroupMessage(ActiveAbilityType activeAbilityType) => GetGroupMessage(IsExecutionOf(activeAbilityType));
    public GroupMessage? GetGroupMessage(Func<GroupMessage, bool> constraint) => GetMessages(constraint).TryGetFirst();

    public List<GroupMessage> GetGroupMessages(GroupType type, EntityId? entityId = null, Func<GroupMessage, bool>? constraint = null) =>
        GetGroupMessages(Is(type, entityId, constraint));
    public List<GroupMessage> GetGroupMessages(GroupType[] types) => GetGroupMessages(group => types.Contains(group.Type));
    public List<GroupMessage> GetGroupMessages(TriggeredAbilityType triggeredAbilityType) => GetGroupMessages(IsExecutionOf(triggeredAbilityType));
    public List<GroupMessage> GetGroupMessages(ActiveAbilityType activeAbilityType) => GetGroupMessages(IsExecutionOf(activeAbilityType));
    /// <summary>
    /// Copies the matches into a new list, so callers may add or remove children while looping over
    /// the result.
    /// </summary>
    public List<GroupMessage> GetGroupMessages(Func<GroupMessage, bool>? constraint) => [.. GetMessages(constraint)];

    public List<GroupMessage> GetGroupMessagesRecursively(GroupType type, EntityId? entityId = null, Func<GroupMessage, bool>? constraint = null) =>
        GetMessagesRecursively(Is(type, entityId, constraint));
    /// <summary>
    /// The type argument is written out because it cannot be inferred from a lambda with an untyped
    /// parameter.
    /// </summary>
    public List<GroupMessage> GetGroupMessagesRecursively(GroupType[] types) => GetMessagesRecursively<GroupMessage>(group => types.Contains(group.Type));
    public List<GroupMessage> GetGroupMessagesRecursively(TriggeredAbilityType triggeredAbilityType) =>
        GetMessagesRecursively(IsExecutionOf(triggeredAbilityType));
    public List<GroupMessage> GetGroupMessagesRecursively(ActiveAbilityType activeAbilityType) => GetMessagesRecursively(IsExecutionOf(activeAbilityType));
    public List<GroupMessage> GetGroupMessagesRecursively(EffectType effectType) => GetMessagesRecursively(IsExecutionOf(effectType));
    public List<GroupMessage> GetGroupMessagesRecursively(Func<GroupMessage, bool>? constraint) => GetMessagesRecursively(constraint);

    public StepMessage? GetStepMessage(StepType stepType) => GetStepMessage(step => step.Type == stepType);
    public StepMessage? GetStepMessage(Func<StepMessage, bool> constraint) => GetMessages(constraint).TryGetFirst();

    public List<StepMessage> GetStepMessages(StepType type, EntityId? entityId = null, Func<StepMessage, bool>? constraint = null) =>
        GetStepMessages(Is(type, entityId, constraint));
    public List<StepMessage> GetStepMessages(StepType[] types) => GetStepMessages(step => types.Contains(step.Type));
    public List<StepMessage> GetStepMessages(Func<StepMessage, bool>? constraint) => [.. GetMessages(constraint)];

    public List<StepMessage> GetStepMessagesRecursively(StepType type, EntityId? entityId = null, Func<StepMessage, bool>? constraint = null) =>
        GetMessagesRecursively(Is(type, entityId, constraint));
    public List<StepMessage> GetStepMessagesRecursively(StepType[] types) => GetMessagesRecursively<StepMessage>(step => types.Contains(step.Type));
    public List<StepMessage> GetStepMessagesRecursively(Func<StepMessage, bool>? constraint) => GetMessagesRecursively(constraint);

    /// <summary>The child directly before the given one; null when it is no group or does not match.</summary>
    public GroupMessage? GetGroupMessageRightBeforeMessage(IMessage before, Func<GroupMessage, bool>? constraint = null)
    {
        // The index is -1 for a message that is not a direct child and 0 for the first one;
        // neither has a predecessor here, so both give null.
        int index = _messages.IndexOf(before);
        return index > 0 && _messages[index - 1].Group is { } group && constraint?.Invoke(group) != false ? group : null;
    }

    /// <summary>
    /// Evaluated lazily: children are tested while the caller enumerates, and changing the list in
    /// the meantime makes the enumeration throw. T selects the kind of message, and a null
    /// constraint accepts each of that kind.
    /// </summary>
    public IEnumerable<T> GetMessages<T>(Func<T, bool>? constraint) where T : class, IMessage
    {
        foreach (var message in _messages)
        {
            if (message is T wanted && constraint?.Invoke(wanted) != false) yield return wanted;
        }
    }

    public List<T> GetMessagesRecursively<T>(Func<T, bool>? constraint) where T : class, IMessage
    {
        List<T> found = [];
        Collect(found, constraint);
        return found;
    }

    public override string ToString() =>
        $"{Type}_Group(Entity: {EntityId} Source: {Source} InitialTarget: {InitialTarget} Messages: {_messages.Count}, WasExecuted: {WasExecuted})";

    /// <summary>
    /// For [A[B[s1], s2], s3] the steps come out as s3, s2, s1. Child groups are entered even if
    /// they fail the constraint themselves, and the group where the search starts is not tested.
    /// The descent relies on Group being null for messages that are not groups.
    /// </summary>
    private void Collect<T>(List<T> found, Func<T, bool>? constraint) where T : class, IMessage
    {
        found.AddRange(GetMessages(constraint));
        foreach (var message in _messages) message.Group?.Collect(found, constraint);
    }

    /// <summary>
    /// A null entityId matches groups of any entity, and a null constraint adds no condition.
    /// </summary>
    private static Func<GroupMessage, bool> Is(GroupType type, EntityId? entityId, Func<GroupMessage, bool>? constraint) =>
        group => group.Type == type && (entityId == null || group.EntityId == entityId) && constraint?.Invoke(group) != false;

    private static Func<StepMessage, bool> Is(StepType type, EntityId? entityId, Func<StepMessage, bool>? constraint) =>
        step => step.Type == type && (entityId == null || step.EntityId == entityId) && constraint?.Invoke(step) != false;

    /// <summary>
    /// Executions are recognised by name: Source must equal the text of the type exactly. Active
    /// and triggered abilities share one group type, so only that text tells them apart.
    /// </summary>
    private static Func<GroupMessage, bool> IsExecutionOf(ActiveAbilityType type) => Is(GroupType.Ability_Power, type.ToString());
    private static Func<GroupMessage, bool> IsExecutionOf(TriggeredAbilityType type) => Is(GroupType.Ability_Power, type.ToString());
    private static Func<GroupMessage, bool> IsExecutionOf(EffectType type) => Is(GroupType.Effect_Refresh, type.ToString());
    private static Func<GroupMessage, bool> Is(GroupType type, string source) => group => group.Type == type && group.Source == source;
}
