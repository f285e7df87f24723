/*
 * Plays messages of the battle, either started with a callback or as coroutines that wait.
 * ExecuteMessage takes a single message to a handler from one of the two factories, while lists go
 * to sequential or parallel actions made by the flow tools. Both ways first play the pending
 * arrival of a unit that a message needs, so that its view exists when the message is shown. While
 * a message from ExecuteMessage plays, it is counted in ActiveVisuals of the ability context. The
 * methods for messages before another one select those not yet executed and play them in sequence.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Plays messages of the stream. Methods with "Wait" in their names wait for the end.</summary>
    public sealed partial class FlowExecute(
        AbilityVisualsUtilsSharedReferences shared, IQueueableStepHandlerFactory? stepHandlerFactory, IQueueableGroupHandlerFactory? groupHandlerFactory)
        : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// The constructor takes null for both factories, but ExecuteMessage can't play steps
        /// without this one or groups without the other.
        /// </summary>
        private readonly IQueueableStepHandlerFactory _stepHandlerFactory = stepHandlerFactory!;
        private readonly IQueueableGroupHandlerFactory _groupHandlerFactory = groupHandlerFactory!;

        /// <summary>
        /// For a null message nothing happens, and the callback is not called either, unlike with
        /// an empty list in ExecuteMessagesInSequence.
        /// </summary>
        public void ExecuteMessage(IMessage? message, Action? onFinished = null, Dictionary<VisualsInputType, object>? input = null)
        {
            if (message == null) return;
            var visuals = Shared.AbilityContext;
            // The root is remembered to tell at the end whether the context still belongs to the
            // same ability.
            var root = visuals?.RootGroup;
            // Counted before the handler starts, so that a handler that ends at once doesn't lower
            // the number first.
            if (visuals != null) visuals.ActiveVisuals++;
            ExecuteAddUnitMessageIfUnitNotAdded(message);
            var handler = message.Group is { } group ? _groupHandlerFactory.CreateHandler(group) : _stepHandlerFactory.CreateHandler(message.Step!.Type);
            handler.Play(message, _ =>
            {
                // The visual may already be used for another ability.
                if (visuals != null && visuals.RootGroup == root) visuals.ActiveVisuals--;
                // The callback runs even if the context has moved on to another ability and the
                // count was left alone.
                onFinished?.Invoke();
            }, input);
        }

        public void ExecuteMessagesInSequence<TMsg>(List<TMsg> messages, Action? onFinished = null) where TMsg : class, IMessage
        {
            // With nothing to play, the callback comes at once, so callers that wait for it can go
            // on.
            if (messages is not { Count: > 0 })
            {
                onFinished?.Invoke();
                return;
            }
            ExecuteAddUnitMessageIfUnitNotAdded(messages, isParallel: false);
            Utils.Flow.Tools.CreateSequentialAction(messages).Start(onFinished);
        }

        public void ExecuteMessagesInParallel<TMsg>(List<TMsg> messages, Action? onFinished = null, EntityId? lookAtId = null) where TMsg : class, IMessage
        {
            ExecuteAddUnitMessageIfUnitNotAdded(messages, isParallel: true);
            // A null list becomes an empty action, which is started as well and gets the callback.
            Utils.Flow.Tools.CreateParallelAction(messages ?? [], lookAtId).Start(onFinished);
        }

        /// <summary>Plays the messages of the group at the same time. Without a group nothing happens, and there is no callback.</summary>
        public void ExecuteMessagesInParallel(GroupMessage group, Action? onFinished = null, EntityId? lookAtId = null)
        {
            if (group != null) ExecuteMessagesInParallel([.. group.Messages], onFinished, lookAtId);
        }

        public void ExecuteQueueableMessages(IQueueableAction action, Action? onFinished = null) => action.Start(onFinished);

        public IEnumerator DelayedExecuteMessage(
            float delayInSeconds, IMessage message, Action? onFinished = null, Dictionary<VisualsInputType, object>? input = null)
        {
            // The message is handed over only after the delay, so a missing unit is also added
            // then, not at the call.
            yield return Utils.Flow.Wait.WaitForSeconds(delayInSeconds);
            ExecuteMessage(message, onFinished, input);
        }

        // These methods add units whose arrival has not been played yet, because a message needs them.

        public void ExecuteAddUnitMessageIfUnitNotAdded(EntityId entityId)
        {
            // Nothing is done if the unit has a view, if no arrival is pending or if the arrival
            // was already executed.
            if (Views.HasUnitView(entityId) || !Views.HasPendingUnitView(entityId) || Views.GetPendingUnitView(entityId) is not { WasExecuted: false } addUnit) return;
            // The arrival is started but not waited for.
            ExecuteMessage(addUnit);
            // The starting health comes in a separate step beside the arrival. It is played right
            // after it, so that the new view doesn't lack its health.
            var health = addUnit.Parent?.GetStepMessage(
                step => step.Type == StepType.ChangeStats && step.EntityId == entityId && step.Tags.ContainsKey(TagKey.UnitStats_InitRemainingHealth));
            if (health is { WasExecuted: false }) ExecuteMessage(health);
            KalnViewLogger.Log(
                "Force added unit view that had not been spawned properly but was being accessed / executed in Visuals: " + addUnit.GetAbilityPath(),
                LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("entityId", entityId, "ability path", addUnit.GetAbilityPath(), "isBattleOver", Views.IsBattleOver()));
        }

        public void ExecuteAddUnitMessageIfUnitNotAdded<TMsg>(TMsg message) where TMsg : class, IMessage
        {
            // Arrivals are left out, because playing a pending one through ExecuteMessage leads
            // back here and would start it again.
            if (message.Step?.Type != StepType.AddUnit && message.Group?.Type != GroupType.AddUnit) ExecuteAddUnitMessageIfUnitNotAdded(message.EntityId);
        }

        /// <param name="isParallel">Whether the messages are played at the same time. If not, earlier messages of the list may add the units of later ones.</param>
        public void ExecuteAddUnitMessageIfUnitNotAdded<TMsg>(List<TMsg> messages, bool isParallel) where TMsg : class, IMessage
        {
            HashSet<EntityId> added = [];
            foreach (var message in messages ?? [])
            {
                if (added.Contains(message.EntityId)) continue;
                ExecuteAddUnitMessageIfUnitNotAdded(message);
                if (isParallel) continue;
                // If the first message brings unit 7 and the second is about unit 7, the second
                // doesn't force the arrival, which comes in its turn. Messages played in parallel
                // can't rely on that, so the set stays empty for them.
                foreach (var arrival in Utils.Stream.Messages.GetMessagesRecursive(message, GroupType.AddUnit)) added.Add(arrival.EntityId);
            }
        }

        /// <param name="minTime">The least duration in seconds.</param>
        public IEnumerator ExecuteAndWaitForMessagesInSequence<TMsg>(List<TMsg> messages, EntityId? lookAtId = null, float minTime = 0) where TMsg : class, IMessage
        {
            // An empty list ends at once, without waiting for the least duration.
            if (messages is not { Count: > 0 }) yield break;
            ExecuteAddUnitMessageIfUnitNotAdded(messages, isParallel: false);
            var start = Clock.Now;
            yield return Utils.Flow.Tools.CreateSequentialAction(messages, lookAtId).StartAsIEnumerator();
            // With a least duration of 2 seconds and 1.5 seconds of playing, 0.5 seconds are
            // waited for; after 2.3 seconds the rest is negative and there is no wait.
            if (minTime - (Clock.Now - start) is > 0 and var rest) yield return Utils.Flow.Wait.WaitForSeconds(rest);
        }

        /// <summary>
        /// The children are copied at the call, so messages added to the group later are not
        /// played.
        /// </summary>
        public IEnumerator ExecuteAndWaitForMessagesInSequence(GroupMessage message, EntityId? lookAtId = null, float minTime = 0) =>
            ExecuteAndWaitForMessagesInSequence(Children(message), lookAtId, minTime);

        public IEnumerator ExecuteAndWaitForMessagesInParallel<TMsg>(
            List<TMsg> messages, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) where TMsg : class, IMessage
        {
            if (messages is not { Count: > 0 }) yield break;
            ExecuteAddUnitMessageIfUnitNotAdded(messages, isParallel: true);
            yield return Utils.Flow.Tools.CreateParallelAction(messages, lookAtId, lookAwayFromId).StartAsIEnumerator();
        }

        public IEnumerator ExecuteAndWaitForMessagesInParallel(GroupMessage message, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) =>
            ExecuteAndWaitForMessagesInParallel(Children(message), lookAtId, lookAwayFromId);

        /// <summary>
        /// A null message becomes an empty list, so the coroutine ends at once.
        /// </summary>
        public IEnumerator ExecuteAndWaitForMessages<TMsg>(TMsg message, EntityId? lookAtId = null) where TMsg : class, IMessage =>
            ExecuteAndWaitForMessagesInSequence<TMsg>(message == null ? [] : [message], lookAtId);
        public IEnumerator ExecuteAndWaitForMessages<TMsg>(List<TMsg> messages, EntityId? lookAtId = null) where TMsg : class, IMessage =>
            ExecuteAndWaitForMessagesInSequence(messages, lookAtId);
        public IEnumerator ExecuteAndWaitForQueueableMessages(SequentialAction sequence) => sequence.StartAsIEnumerator();
        public IEnumerator ExecuteAndWaitForQueueableMessages(ParallelAction sequence) => sequence.StartAsIEnumerator();

        // Messages that come before another one in its group

        /// <summary>Plays the messages and waits for them. Those that were played by other code meanwhile are left out.</summary>
        public IEnumerator ExecuteAndWaitForMessagesBefore(GroupMessage parentMessage, IMessage? nextMessage, List<IMessage>? ignore = null)
        {
            // The list is built when the coroutine first runs, not when the method is called,
            // which is why messages executed in between drop out.
            yield return ExecuteAndWaitForMessagesInSequence(GetMessagesBefore(parentMessage, nextMessage, ignore));
        }

        /// <summary>
        /// Only the first of the next messages sets the limit. If the list is null or empty,
        /// nothing is played.
        /// </summary>
        public IEnumerator ExecuteAndWaitForMessagesBefore<TMsg>(GroupMessage parentMessage, List<TMsg> nextMessages, List<IMessage>? ignore = null) where TMsg : class, IMessage =>
            ExecuteAndWaitForMessagesBefore(parentMessage, nextMessages?.FirstOrDefault(), ignore);
        public bool CheckIfMessagesToExecuteBefore(GroupMessage parentMessage, IMessage? nextMessage, List<IMessage>? ignore = null) =>
            GetMessagesBefore(parentMessage, nextMessage, ignore).Count > 0;
        /// <summary>
        /// Hands out the list that was checked, so that the caller can play just these messages
        /// without a second search.
        /// </summary>
        public bool CheckIfMessagesToExecuteBefore(
            GroupMessage parentMessage, IMessage? nextMessage, out List<IMessage> messagesToExecute, List<IMessage>? ignore = null) =>
            (messagesToExecute = GetMessagesBefore(parentMessage, nextMessage, ignore)).Count > 0;
        public bool CheckIfMessagesToExecuteBefore<TMsg>(GroupMessage parentMessage, List<TMsg> nextMessages, List<IMessage>? ignore = null) where TMsg : class, IMessage =>
            CheckIfMessagesToExecuteBefore(parentMessage, nextMessages?.FirstOrDefault(), ignore);
        public bool CheckIfMessagesToExecuteBefore<TMsg>(
            GroupMessage parentMessage, List<TMsg> nextMessage, out List<IMessage> messagesToExecute, List<IMessage>? ignore = null) where TMsg : class, IMessage =>
            CheckIfMessagesToExecuteBefore(parentMessage, nextMessage?.FirstOrDefault(), out messagesToExecute, ignore);

        /// <summary>
        /// Without a next message there is no limit to search up to, so the result is empty rather
        /// than the whole group.
        /// </summary>
        private List<IMessage> GetMessagesBefore(GroupMessage parentMessage, IMessage? nextMessage, List<IMessage>? ignore) =>
            nextMessage == null ? [] : Utils.Stream.Messages.GetUnexecutedMessageBefore(parentMessage, nextMessage, ignore);

        /// <summary>
        /// Returns a new list, so the group's own one can change while the messages play.
        /// </summary>
        private static List<IMessage> Children(GroupMessage group) => group == null ? [] : [.. group.Messages];
    }
}
