#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Makes actions of messages.</summary>
    public sealed class FlowTools(
        AbilityVisualsUtilsSharedReferences shared, IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
        : AAbilityVisualsUtilsModule(shared)
    {
        private readonly IQueueableStepHandlerFactory _stepHandlerFactory = stepHandlerFactory;
        private readonly IQueueableGroupHandlerFactory _groupHandlerFactory = groupHandlerFactory;

        public IQueueableMessageHandler CreateQueueableMessageHandler(
            IMessage message, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) => default;
        public SequentialAction CreateSequentialAction<TMsg>(
            List<TMsg> messages, EntityId? lookingAtTargetId = null) where TMsg : class, IMessage => default;
        public ParallelAction CreateParallelAction<TMsg>(
            List<TMsg> messages, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) where TMsg : class, IMessage => default;
    }
}
