/*
 * Gathers the unsent progress of several quest owners into one list and labels each change with
 * its owner. Owners are registered through AddQuestEventsInstance, and ClaimQuestChanges then
 * empties them in that order.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>An owner of quests.</summary>
public interface IQuestChangeSource
{
    /// <inheritdoc cref="IQuestEvents.ClaimQuestChanges"/>
    List<QuestChangeDto> ClaimQuestChanges();
}

/// <summary>Collects the progress of all owners of quests.</summary>
public class QuestChangeEvents(IKalnLogger logger) : IQuestEvents
{
    private readonly record struct QuestEventSourceInstance(QuestOwnerType ownerType, IQuestChangeSource questChangeSource);

    private readonly List<QuestEventSourceInstance> _questEventSourceInstances = [];

    public void AddQuestEventsInstance(QuestOwnerType ownerType, IQuestChangeSource questChangeSource)
    {
        // Two sources of one type would send changes under the same label. The second is therefore
        // logged and ignored, and the first stays.
        if (_questEventSourceInstances.Exists(instance => instance.ownerType == ownerType))
        {
            logger.Log($"Already added QuestEvents instance for QuestOwnerType {ownerType}.", LogTopic.Quests, LogLevel.Error);
            return;
        }
        _questEventSourceInstances.Add(new(ownerType, questChangeSource));
    }

    public virtual List<QuestChangeDto> ClaimQuestChanges()
    {
        List<QuestChangeDto> all = [];
        foreach (var (ownerType, source) in _questEventSourceInstances)
        {
            string owner = ownerType.ToString();
            // The label is set on a copy. The source has given up the change by now, so the
            // returned list must not be dropped.
            foreach (QuestChangeDto change in source.ClaimQuestChanges()) all.Add(change with { owner = owner });
        }
        return all;
    }
}
