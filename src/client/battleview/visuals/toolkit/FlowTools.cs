/*
 * Turns battle messages into handlers and bundles these into actions that run one after another or
 * together. CreateQueueableMessageHandler picks the factory by the content of the message, and
 * both bundling methods call it for each list entry and tie the handler to its message with
 * AsQueueableMessage. The finished action goes back to the caller, and an empty list gives an
 * action without entries.
 */
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Converts messages to actions.</summary>
    public sealed class FlowTools(
        AbilityVisualsUtilsSharedReferences shared, IQueueableStepHandlerFactory? stepHandlerFactory, IQueueableGroupHandlerFactory? groupHandlerFactory)
        : AAbilityVisualsUtilsModule(shared)
    {
        private readonly IQueueableStepHandlerFactory _stepHandlerFactory = stepHandlerFactory!;
        private readonly IQueueableGroupHandlerFactory _groupHandlerFactory = groupHandlerFactory!;

        /// <param name="lookAtId">The entity to which a new unit turns. Other messages ignore it.</param>
        public IQueueableMessageHandler CreateQueueableMessageHandler(IMessage message, EntityId? lookAtId = null, EntityId? lookAwayFromId = null)
        {
            message.AddExecutionStackTrace();
            // The cases are tried from top to bottom, so a message with a group never reaches the
            // step cases. The last case reads Step without a check, so a message without a group
            // must have a step.
            return message switch
            {
                { Group: { } group } => _groupHandlerFactory.CreateQueueableHandler(group.Type, lookAtId, lookAwayFromId),
                { Step.Type: StepType.AddUnit } => _stepHandlerFactory.CreateAddUnitQueueableHandler(lookAtId, lookAwayFromId),
                _ => _stepHandlerFactory.CreateQueueableHandler(message.Step!.Type),
            };
        }

        public SequentialAction CreateSequentialAction<TMsg>(List<TMsg> messages, EntityId? lookingAtTargetId = null) where TMsg : class, IMessage
        {
            SequentialAction sequence = new();
            // Only the entity to look at is passed on here, so units added in a sequence get no
            // entity to look away from.
            foreach (var message in messages) sequence.Enqueue(CreateQueueableMessageHandler(message, lookingAtTargetId).AsQueueableMessage(message));
            return sequence;
        }

        public ParallelAction CreateParallelAction<TMsg>(List<TMsg> messages, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) where TMsg : class, IMessage
        {
            ParallelAction all = new();
            foreach (var message in messages) all.Add(CreateQueueableMessageHandler(message, lookAtId, lookAwayFromId).AsQueueableMessage(message));
            return all;
        }
    }
}
