/*
 * Shows hits on targets and plays abilities and effects that react to them. HitTarget with a
 * target creates the hit effects, passes the damage to the overload with the attacker's position
 * and notes the group in the shared TargetsHit, which blocks a second call; that overload doesn't
 * check the note itself. The other methods pick groups from around a message, by type, source and
 * target, and hand them to ExecuteMessage, which doesn't wait, or to ExecuteAndWaitForMessages.
 * The coroutines play nothing until the caller runs them.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    // Hits, and abilities that react to them
    public sealed partial class FlowExecute
    {
        /// <summary>Shows the damage of a target, which happens only once.</summary>
        public void HitTarget(
            GroupMessage target, SceneObject? toCreateOnHit = null, bool enqueueFlyout = true,
            CreateObjectPosition createObjectPosition = CreateObjectPosition.TargetBase, float hitEffectScale = 1, bool executeAllRemainingHits = false)
        {
            var hit = Shared.Context.TargetsHit;
            // Without this check, a second call would create the effects again.
            if (hit.Contains(target)) return;
            // Only the given target gets the hit effect, even if all the remaining hits are shown
            // below.
            if (toCreateOnHit != null)
            {
                var struck = Utils.Board.Units.Get(target);
                hitEffectScale *= BattleFeel.SizeOf(target);
                Utils.Effects.Instantiate.CreateHitEffectForUnit(toCreateOnHit, createObjectPosition, struck, AwayFromCaster(struck), scale: hitEffectScale);
                Utils.Effects.Instantiate.CreateHitEffectForTile(toCreateOnHit, createObjectPosition, Views.GetTileView(target.EntityId), scale: hitEffectScale);
            }
            // CasterPosition is read only with an ability context. Without one the hit has no
            // attacker position.
            var attackerPosition = Shared.AbilityContext == null ? null : CasterPosition;
            // The loop runs over a copy, because the hits play further messages and HitTargets may
            // change meanwhile.
            foreach (var group in executeAllRemainingHits && Shared.AbilityContext is { } visuals ? visuals.HitTargets.ToArray() : [target])
            {
                HitTarget(group, enqueueFlyout, attackerPosition, fromProjectile: false);
                hit.Add(group);
            }
        }

        /// <summary>Returns the direction in which a blow of the caster goes; null without one.</summary>
        private Quaternion? AwayFromCaster(AUnitView? struck)
        {
            if (Shared.AbilityContext == null || struck!.IsNullOrDisposed() || CasterPosition is not { } from) return null;
            var way = struck!.Position - from;
            // The height is removed, so that the direction stays level when caster and target are
            // at different heights.
            way.Y = 0;
            // The limit applies to the squared length, so it means a distance of 0.1. At 0.05 the
            // square is 0.0025 and there is no direction; at 0.3 it is 0.09 and there is one.
            return way.LengthSquared() > 0.01f ? Turn.Towards(way) : null;
        }

        /// <summary>
        /// Applies the damage step to the unit, then plays those of the group's other messages that
        /// wouldn't be executed automatically. With fromProjectile, the ability before the target
        /// is not played here.
        /// </summary>
        public void HitTarget(GroupMessage group, bool queueUpdate, Vector3? attackerPosition, bool fromProjectile)
        {
            var (damageStep, others) = Utils.Stream.Messages.GetDamageStepFromDamageGroup(group, pull: true);
            if (damageStep != null)
            {
                // Without a unit there is nothing to show, but the step still has to count as
                // executed, or it would stay open.
                if (Utils.Board.Units.Get(group.EntityId) is { } unit) unit.GetHit(damageStep, queueUpdate, IsLastHitOnUnit(group), true, attackerPosition);
                else damageStep.SetExecuted();
            }
            foreach (var message in others)
            {
                if (Utils.Stream.Messages.IsMessageNotExecutedAutomaticallyWhenParsingTargets(message)) ExecuteMessage(message);
            }
            if (!fromProjectile) ExecuteSafeAbilityGroupsBeforeCurrentTarget(group);
        }

        /// <summary>Plays the ability that comes directly before the target's message, if it has to be shown before the hit.</summary>
        public void ExecuteSafeAbilityGroupsBeforeCurrentTarget(GroupMessage target) => ExecuteMessage(target?.Parent?.GetGroupMessageRightBeforeMessage(
            target, group => !group.WasExecuted && group.Type == GroupType.Ability_Power
                && StaticAbilityVisualRules.IsAbilityGroupSourceEligibleToBeExecutedBeforeHit(group.Source)));

        // Passive abilities that react. Each of them is played to its end before the next one

        public IEnumerator ExecuteAndWaitForAttackMessagesFromPassiveAbilities(IMessage groupMessage) => PlayEach(groupMessage.Parent?.GetGroupMessages(
            group => group != groupMessage && IsResponseTo(group, groupMessage.EntityId, TriggeredAbilityType.SavageKiller, TriggeredAbilityType.MartialSuperiority)));
        /// <summary>
        /// The reactions to a message are looked up only at its turn, after those to the earlier
        /// ones have ended.
        /// </summary>
        public IEnumerator ExecuteAndWaitForAttackMessagesFromPassiveAbilities(List<IMessage> groupMessages) =>
            ForEach(groupMessages, ExecuteAndWaitForAttackMessagesFromPassiveAbilities);
        public IEnumerator ExecuteAndWaitForAttackMessagesFromPassiveAbilities(List<GroupMessage> groupMessages) =>
            ForEach(groupMessages, ExecuteAndWaitForAttackMessagesFromPassiveAbilities);

        /// <summary>
        /// Plays the reactions to the entity's messages first and then the messages themselves. An
        /// entity without messages ends the coroutine at once.
        /// </summary>
        public IEnumerator ExecuteAndWaitForMessagesByEntityId(OrderedDictionary<EntityId, List<IMessage>> messages, EntityId entityId)
        {
            if (!messages.TryGetValue(entityId, out var ofEntity)) yield break;
            yield return ExecuteAndWaitForAttackMessagesFromPassiveAbilities(ofEntity);
            yield return ExecuteAndWaitForMessages(ofEntity);
        }

        /// <summary>
        /// Without a message the list is null, which PlayEach treats as empty.
        /// </summary>
        public IEnumerator ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(IMessage? groupMessage, bool recursive = false) =>
            PlayEach(groupMessage == null ? null : Utils.Stream.Messages.GetPassiveAbilityMessagesWithAddUnitMessages(groupMessage, recursive));
        public IEnumerator ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities<T>(List<T> groupMessages, bool recursive = false) where T : class, IMessage =>
            ForEach(groupMessages, message => ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(message, recursive));
        public IEnumerator ExecuteAndWaitForMoveUnitMessagesFromPassiveAbilities(IMessage parentMessage, EntityId movedEntity, IMessage beforeMessage) =>
            PlayEach(parentMessage == null ? null : Utils.Stream.Messages.GetPassiveAbilityMessagesWithMoveUnitMessages(parentMessage, movedEntity, beforeMessage));

        /// <summary>
        /// Looks only at the arrival and what follows it in the same parent. The reactions are
        /// collected when this method is called, not when the coroutine first runs.
        /// </summary>
        public IEnumerator ExecuteAndWaitPassiveAbilityRespondingToAddUnitMessage(GroupMessage addUnitMessage) => addUnitMessage.Type != GroupType.AddUnit
            ? PlayEach(null)
            : PlayEach([.. SiblingsFrom(addUnitMessage).Where(group => IsResponseTo(group, addUnitMessage.EntityId, TriggeredAbilityType.SavageKiller))]);
        public IEnumerator ExecuteAndWaitPassiveAbilityRespondingToAddUnitMessages(List<GroupMessage> addUnitMessages) =>
            ForEach(addUnitMessages, ExecuteAndWaitPassiveAbilityRespondingToAddUnitMessage);
        /// <summary>
        /// Groups that were already executed are filtered out at the call, before the sequence
        /// starts.
        /// </summary>
        public IEnumerator ExecuteAndWaitPassiveAbilityTargetingCaster(GroupMessage? parentGroup) =>
            ExecuteAndWaitForMessagesInSequence(Utils.Stream.Messages.GetPassiveAbilityMessagesTargetingCaster(parentGroup!).FindAll(group => !group.WasExecuted));
        /// <summary>
        /// If the next message is a single step, the list is empty and the coroutine ends at once.
        /// </summary>
        public IEnumerator ExecuteAndWaitForEffectRefreshMessagesBefore(GroupMessage parentMessage, IMessage nextMessage) =>
            ExecuteAndWaitForMessagesInParallel(nextMessage is GroupMessage ? Utils.Stream.Messages.GetUnexecutedEffectRefreshMessageBefore(parentMessage, nextMessage) : []);

        /// <summary>Starts effects that copies of units get at their arrival, without waiting for them.</summary>
        public void ExecuteEffectsRespondingToAddUnitMessage(GroupMessage addUnitMessage)
        {
            if (addUnitMessage.Type != GroupType.AddUnit) return;
            // The effect has to be activated on the very unit that arrived; the same effect on
            // another copy doesn't count.
            bool Responds(GroupMessage group) => group.Type == GroupType.Effect_Refresh && group.Source == nameof(EffectType.Clone_Child)
                && group.GetStepMessage(step => step.Type == StepType.ActivateEffect && step.EntityId == addUnitMessage.EntityId) != null;
            foreach (var group in SiblingsFrom(addUnitMessage).ToArray())
            {
                // If only a group inside it matches, the outer group is played as a whole.
                if (!group.WasExecuted && (Responds(group) || group.GetGroupMessage(Responds) != null)) ExecuteMessage(group);
            }
        }

        /// <summary>Plays the abilities against the target that come before the first of the given messages.</summary>
        public IEnumerator ExecuteAndWaitAbilityBeforeMessage(GroupMessage? mainGroupMessage, EntityId target, params IMessage[] before)
        {
            // The abilities are found one by one while the loop runs, so the search goes on after
            // the previous ability has ended.
            foreach (var ability in GetAbilitiesBefore(mainGroupMessage!, target, before))
            {
                // Groups inside others come without a check for execution, and playing the outer
                // group may have executed them already.
                if (!ability.WasExecuted) yield return ExecuteAndWaitForMessages(ability);
            }
        }

        /// <summary>
        /// Plays nothing and stops searching at the first match.
        /// </summary>
        public bool CheckIfAbilitiesToExecuteBeforeMessage(GroupMessage mainGroupMessage, EntityId target, params IMessage[] before) =>
            GetAbilitiesBefore(mainGroupMessage, target, before).Any();

        /// <summary>
        /// Needs an ability context, as do the next methods, which read their messages from it
        /// without a check for null.
        /// </summary>
        public IEnumerator ExecuteAndWaitForAbilityGroupMessages(TriggeredAbilityType abilityType) =>
            ExecuteAndWaitForMessagesInSequence(Shared.AbilityContext.GetGroupMessages(abilityType));
        public void ExecuteAbilityGroupMessages(TriggeredAbilityType triggeredAbilityType) => PlayFromLastImpact(Shared.AbilityContext.GetGroupMessages(triggeredAbilityType));

        /// <returns>Whether there were such messages.</returns>
        public bool ExecuteAbilityGroupMessages(EffectType effectType) => PlayFromLastImpact(Shared.AbilityContext.GetGroupMessages(effectType));
        public void ExecuteEffectRefreshMessages(EffectType effectType) => ExecuteMessagesInParallel(Shared.AbilityContext.GetEffectMessages(effectType));

        /// <summary>
        /// Without a Brem_NormalAttack group inside, nothing is played at all, not even the
        /// ability.
        /// </summary>
        public IEnumerator ExecuteNormalAttackWithCustomAnimation(GroupMessage useAbilityMessage, ABaseUnitView.AbilityAnimationType animationType)
        {
            if (useAbilityMessage?.GetGroupMessage(ActiveAbilityType.Brem_NormalAttack) == null) yield break;
            // The caster is kept, so that the reset reaches the same unit even if Caster returns
            // another one after the wait.
            var caster = Caster;
            caster.OverrideNormalAttackAnimation(animationType);
            try
            {
                yield return ExecuteAndWaitForMessages(useAbilityMessage);
            }
            finally
            {
                // Runs when the attack has ended or the enumerator is disposed, so that later
                // attacks don't keep the changed animation.
                caster.ResetNormalAttackAnimation();
            }
        }

        /// <summary>Whether this is the last hit on the unit, at which it can die.</summary>
        private bool IsLastHitOnUnit(GroupMessage group)
        {
            // Without an ability context no later hits are known, so each hit counts as the last.
            if (Shared.AbilityContext is not { } visuals) return true;
            var at = visuals.HitTargets.IndexOf(group);
            // With hits on A, B and A, the first one gives false, because A comes again, and the
            // other two give true. A group that isn't in the list counts as last too.
            return at < 0 || !visuals.HitTargets.Skip(at + 1).Any(later => later.EntityId == group.EntityId);
        }

        /// <summary>
        /// Starts the groups without waiting, with the place where the last projectile ended as the
        /// start of new ones. The result is false only for an empty list.
        /// </summary>
        private bool PlayFromLastImpact(List<GroupMessage> groups)
        {
            foreach (var group in groups)
                ExecuteMessage(group, input: new() { [VisualsInputType.ProjectileStartPosition] = Shared.Context.LastProjectileTargetPosition });
            return groups.Count > 0;
        }

        /// <summary>
        /// Yields the abilities aimed at the target in the order of the messages, an outer group
        /// before those inside it. The search is lazy, so the state of a message is read only when
        /// its turn comes.
        /// </summary>
        private IEnumerable<GroupMessage> GetAbilitiesBefore(GroupMessage mainGroupMessage, EntityId target, IMessage[] before)
        {
            bool IsAimed(GroupMessage group) => Utils.Stream.Messages.IsAbilityMessageTargetingEntity(group, target);
            foreach (var message in mainGroupMessage.Messages.ToArray())
            {
                // The end is the first of these messages that is reached. If none is reached, the
                // whole group is searched.
                if (before.Contains(message)) yield break;
                // For a group that was executed, the groups inside it are skipped too.
                if (message.WasExecuted || message.Group is not { } group) continue;
                if (IsAimed(group)) yield return group;
                foreach (var inner in group.GetGroupMessages(IsAimed)) yield return inner;
            }
        }

        private IEnumerator PlayEach(List<GroupMessage>? groups) => ForEach(groups, group => ExecuteAndWaitForMessages(group));

        private static IEnumerator ForEach<T>(List<T>? messages, Func<T, IEnumerator> play)
        {
            // The copy keeps the loop intact if playing a message changes the list. Null counts as
            // empty.
            foreach (var message in messages?.ToArray() ?? []) yield return play(message);
        }

        private static bool IsResponseTo(GroupMessage group, EntityId target, params ReadOnlySpan<TriggeredAbilityType> abilities)
        {
            if (group.Type != GroupType.Ability_Power || group.InitialTarget != target) return false;
            foreach (var ability in abilities)
            {
                // The source is text, so it is compared with the name of the enum value.
                if (group.Source == ability.ToString()) return true;
            }
            return false;
        }

        /// <summary>
        /// Starts with the message itself and drops single steps. Without a parent, the result is
        /// empty.
        /// </summary>
        private static IEnumerable<GroupMessage> SiblingsFrom(GroupMessage message) =>
            message.Parent?.Messages.SkipWhile(other => other != message).Select(other => other.Group).OfType<GroupMessage>() ?? [];
    }
}
