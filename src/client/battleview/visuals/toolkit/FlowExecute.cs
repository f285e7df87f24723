#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Plays messages of the stream, and waits for them where the name says so.</summary>
    public sealed class FlowExecute(
        AbilityVisualsUtilsSharedReferences shared, IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
        : AAbilityVisualsUtilsModule(shared)
    {
        private readonly IQueueableStepHandlerFactory _stepHandlerFactory = stepHandlerFactory;
        private readonly IQueueableGroupHandlerFactory _groupHandlerFactory = groupHandlerFactory;

        public void ExecuteMessage(IMessage message, Action onFinished = null, Dictionary<VisualsInputType, object> input = null) { }
        public void ExecuteMessagesInSequence<TMsg>(List<TMsg> messages, Action onFinished = null) where TMsg : class, IMessage { }
        public void ExecuteMessagesInParallel<TMsg>(
            List<TMsg> messages, Action onFinished = null, EntityId? lookAtId = null) where TMsg : class, IMessage { }
        /// <summary>Does nothing without a group: the callback does not come.</summary>
        public void ExecuteMessagesInParallel(GroupMessage group, Action onFinished = null, EntityId? lookAtId = null) { }
        public void ExecuteQueueableMessages(IQueueableAction action, Action onFinished = null) { }
        public IEnumerator DelayedExecuteMessage(
            float delayInSeconds, IMessage message, Action onFinished = null, Dictionary<VisualsInputType, object> input = null) { yield break; }
        public void ExecuteAddUnitMessageIfUnitNotAdded(EntityId entityId) { }
        public void ExecuteAddUnitMessageIfUnitNotAdded<TMsg>(TMsg message) where TMsg : class, IMessage { }
        public void ExecuteAddUnitMessageIfUnitNotAdded<TMsg>(List<TMsg> messages, bool isParallel) where TMsg : class, IMessage { }
        public IEnumerator ExecuteAndWaitForMessagesInSequence<TMsg>(
            List<TMsg> messages, EntityId? lookAtId = null, float minTime = 0) where TMsg : class, IMessage { yield break; }
        public IEnumerator ExecuteAndWaitForMessagesInSequence(GroupMessage message, EntityId? lookAtId = null, float minTime = 0) { yield break; }
        public IEnumerator ExecuteAndWaitForMessagesInParallel<TMsg>(
            List<TMsg> messages, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) where TMsg : class, IMessage { yield break; }
        public IEnumerator ExecuteAndWaitForMessagesInParallel(
            GroupMessage message, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) { yield break; }
        public IEnumerator ExecuteAndWaitForMessages<TMsg>(TMsg message, EntityId? lookAtId = null) where TMsg : class, IMessage { yield break; }
        public IEnumerator ExecuteAndWaitForMessages<TMsg>(
            List<TMsg> messages, EntityId? lookAtId = null) where TMsg : class, IMessage { yield break; }
        public IEnumerator ExecuteAndWaitForQueueableMessages(SequentialAction sequence) { yield break; }
        public IEnumerator ExecuteAndWaitForQueueableMessages(ParallelAction sequence) { yield break; }
        public IEnumerator ExecuteAndWaitForMessagesBefore(
            GroupMessage parentMessage, IMessage nextMessage, List<IMessage> ignore = null) { yield break; }
        public IEnumerator ExecuteAndWaitForMessagesBefore<TMsg>(
            GroupMessage parentMessage, List<TMsg> nextMessages, List<IMessage> ignore = null) where TMsg : class, IMessage { yield break; }
        public bool CheckIfMessagesToExecuteBefore(GroupMessage parentMessage, IMessage nextMessage, List<IMessage> ignore = null) => default;
        public bool CheckIfMessagesToExecuteBefore(
            GroupMessage parentMessage, IMessage nextMessage, out List<IMessage> messagesToExecute, List<IMessage> ignore = null) => (messagesToExecute = []).Count > 0;
        public bool CheckIfMessagesToExecuteBefore<TMsg>(
            GroupMessage parentMessage, List<TMsg> nextMessages, List<IMessage> ignore = null) where TMsg : class, IMessage => default;
        public bool CheckIfMessagesToExecuteBefore<TMsg>(
            GroupMessage parentMessage, List<TMsg> nextMessage, out List<IMessage> messagesToExecute, List<IMessage> ignore = null) where TMsg : class, IMessage => (messagesToExecute = []).Count > 0;
        public void HitTarget(
            GroupMessage target, SceneObject toCreateOnHit = null, bool enqueueFlyout = true,
            CreateObjectPosition createObjectPosition = CreateObjectPosition.TargetBase, float hitEffectScale = 1,
            bool executeAllRemainingHits = false) { }
        public void HitTarget(GroupMessage group, bool queueUpdate, Vector3? attackerPosition, bool fromProjectile) { }
        public void ExecuteSafeAbilityGroupsBeforeCurrentTarget(GroupMessage target) { }
        public IEnumerator ExecuteAndWaitForAttackMessagesFromPassiveAbilities(IMessage groupMessage) { yield break; }
        public IEnumerator ExecuteAndWaitForAttackMessagesFromPassiveAbilities(List<IMessage> groupMessages) { yield break; }
        public IEnumerator ExecuteAndWaitForAttackMessagesFromPassiveAbilities(List<GroupMessage> groupMessages) { yield break; }
        public IEnumerator ExecuteAndWaitForMessagesByEntityId(
            OrderedDictionary<EntityId, List<IMessage>> messages, EntityId entityId) { yield break; }
        public IEnumerator ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(IMessage groupMessage, bool recursive = false) { yield break; }
        public IEnumerator ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities<T>(
            List<T> groupMessages, bool recursive = false) where T : class, IMessage { yield break; }
        public IEnumerator ExecuteAndWaitForMoveUnitMessagesFromPassiveAbilities(
            IMessage parentMessage, EntityId movedEntity, IMessage beforeMessage) { yield break; }
        public IEnumerator ExecuteAndWaitPassiveAbilityRespondingToAddUnitMessage(GroupMessage addUnitMessage) { yield break; }
        public IEnumerator ExecuteAndWaitPassiveAbilityRespondingToAddUnitMessages(List<GroupMessage> addUnitMessages) { yield break; }
        public IEnumerator ExecuteAndWaitPassiveAbilityTargetingCaster(GroupMessage parentGroup) { yield break; }
        public IEnumerator ExecuteAndWaitForEffectRefreshMessagesBefore(GroupMessage parentMessage, IMessage nextMessage) { yield break; }
        public void ExecuteEffectsRespondingToAddUnitMessage(GroupMessage addUnitMessage) { }
        public IEnumerator ExecuteAndWaitAbilityBeforeMessage(
            GroupMessage mainGroupMessage, EntityId target, params IMessage[] before) { yield break; }
        public bool CheckIfAbilitiesToExecuteBeforeMessage(GroupMessage mainGroupMessage, EntityId target, params IMessage[] before) => default;
        public IEnumerator ExecuteAndWaitForAbilityGroupMessages(TriggeredAbilityType abilityType) { yield break; }
        public void ExecuteAbilityGroupMessages(TriggeredAbilityType triggeredAbilityType) { }
        public bool ExecuteAbilityGroupMessages(EffectType effectType) => default;
        public void ExecuteEffectRefreshMessages(EffectType effectType) { }
        public IEnumerator ExecuteNormalAttackWithCustomAnimation(
            GroupMessage useAbilityMessage, ABaseUnitView.AbilityAnimationType animationType) { yield break; }
    }
}
