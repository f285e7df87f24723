namespace KalnBattle;

/// <summary>
/// Hears everything that happens in a battle as nested groups, which tell the cause, and steps, which tell one change each.
/// </summary>
public interface IStreamListener
{
    void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget);
    void FinishGroup();

    /// <param name="tags">A map of its own for every step, in the publisher's order; listeners may keep it, nobody changes it.</param>
    void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags);
}
