/*
 * Shifts a UI object by the offsets of those rules that hold at the moment, counted from the
 * position it had when it was first looked up. FindTransform records that position; OnEnabled and
 * outside callers run UpdatePosition, which sums the offsets and writes the result. Nothing here
 * watches the other objects.
 */
using Engine;
using KalnCore;

namespace KalnClient;

public enum ConditionalPositionRuleType { IfDisabled = 1, IfEnabled = 2 }

public sealed class ConditionalPositionRule
{
    [Setting] public SceneObject? Object;
    public ConditionalPositionRuleType RuleType;
    public Vector3 Offset;
}

/// <summary>Moves its object aside while other objects are shown, and back when they are gone.</summary>
public sealed class ConditionalPosition : Behaviour
{
    public ConditionalPositionRule[] Rules = [];
    private RectTransform? _transform;
    private Vector3 _initialPosition;

    protected override void OnCreated() => FindTransform();
    protected override void OnEnabled() => UpdatePosition();

    /// <summary>Has to be called when the watched objects have been shown or hidden.</summary>
    public void UpdatePosition()
    {
        var transform = FindTransform();
        var position = _initialPosition;
        foreach (var rule in Rules)
        {
            // A rule without an object is logged and skipped, so the remaining rules still count.
            if (rule.Object == null)
            {
                KalnViewLogger.Log(
                    "ConditionalPosition.Rule.Object is null", LogTopic.UI, LogLevel.Error, StackDict.New("gameObjectPath", PathOf(Transform)));
            }
            else if (rule.RuleType == (rule.Object.ActiveInHierarchy ? ConditionalPositionRuleType.IfEnabled : ConditionalPositionRuleType.IfDisabled))
            {
                // Offsets of matching rules add up: from (10, 0), matches of (0, 20) and (5, 0)
                // lead to (15, 20).
                position += rule.Offset;
            }
        }
        transform.AnchoredPosition = new(position.X, position.Y);
    }

    private static string PathOf(Transform it) => it.Parent is { } parent ? $"{PathOf(parent)}/{it.SceneObject.Name}" : it.SceneObject.Name;

    private RectTransform FindTransform()
    {
        if (_transform != null) return _transform;
        _transform = RectTransform;
        // Read once, before the first move. Read again later, a shifted position would become the
        // start and the offsets would pile up.
        _initialPosition = new(_transform.AnchoredPosition, 0);
        return _transform;
    }
}
