/*
 * Searches, groups, filters and sorts the messages of a battle stream, which is a tree: a group
 * holds steps and further groups. A message offers itself as a step or as a group, and the methods
 * branch on which of the two is there. Most results are new lists, so callers can change them
 * without touching the stream; FilterOutGroupsWhichHaveAddAndRemoveOfSameEffect instead removes
 * steps from the groups it is given. Several methods skip messages whose WasExecuted is set, so
 * their results depend on how much has been played when they are called.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Finds messages of the stream and keeps their order.</summary>
    public sealed class StreamMessages(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// Compared with the parsed source of an Ability_Power group in
        /// IsMessageNotExecutedAutomaticallyWhenParsingTargets. An ability in this set is played
        /// automatically during the search for targets; one that is missing here is left to the
        /// visuals.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _playedWithTheirTarget =
        [
            TriggeredAbilityType.FireOfAbsolution, TriggeredAbilityType.TwyrraOstelle, TriggeredAbilityType.Lifewards, TriggeredAbilityType.Ignivane,
            TriggeredAbilityType.DrawFire, TriggeredAbilityType.SaviorProtocols, TriggeredAbilityType.JestersPanoply,
            TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage,
        ];

        // By their entities

        public OrderedDictionary<EntityId, List<IMessage>> GetMessagesByEntity(IEnumerable<IMessage> messages) => GroupBy(messages, message => message.EntityId);
        /// <summary>
        /// The cast selects the overload for any sequence. Without it, this method would call
        /// itself without end.
        /// </summary>
        public OrderedDictionary<EntityId, List<IMessage>> GetMessagesByEntity(List<GroupMessage> groupMessage) => GetMessagesByEntity((IEnumerable<IMessage>)groupMessage);
        public List<StepMessage> GetMessagesByEntity(List<StepMessage> messages, EntityId entityId) => messages.FindAll(message => message.EntityId == entityId);
        /// <summary>
        /// Groups without a gain or loss are dropped first, so the key has a value for each group
        /// that is left.
        /// </summary>
        public OrderedDictionary<EntityId, List<IMessage>> GetMessagesByEffectTargetEntity(List<GroupMessage> messages) =>
            GroupBy(messages.Where(message => GetTargetIdFromEffectMessage(message) != null), message => GetTargetIdFromEffectMessage(message.Group!)!.Value);
        /// <summary>
        /// A gain is preferred: if a group holds both a gain and a loss, the entity of the gain is
        /// returned. Null means that the group holds neither.
        /// </summary>
        public EntityId? GetTargetIdFromEffectMessage(GroupMessage message) =>
            (message.GetStepMessage(StepType.ReceiveEffect) ?? message.GetStepMessage(StepType.LoseEffect))?.EntityId;
        /// <summary>
        /// The effect is known by the text in the group's source. A source that names no effect
        /// gives None.
        /// </summary>
        public EffectType GetEffectTypeFromMessage(GroupMessage groupMessage) => EnumExt.TryParse(groupMessage?.Source, out EffectType type) ? type : EffectType.None;
        public EffectType GetEffectTypeFromMessage(IMessage message) => GetEffectTypeFromMessage(message?.Group!);

        /// <summary>Returns the unit or the tile of a message. The entity of an effect's group is the effect itself, so its first step is used.</summary>
        public EntityId GetUnitOrTileIdFromMessage(IMessage message) => message switch
        {
            null => default,
            { Group: { Type: GroupType.Effect_Refresh, Messages: [var first, ..] } } => first.EntityId,
            _ => message.EntityId,
        };

        // By their types

        public List<GroupMessage> GetEffectMessages(GroupMessage group, EffectType effectType, StepType effectStepType) => group.GetGroupMessages(
            GroupType.Effect_Refresh, constraint: effect => GetEffectTypeFromMessage(effect) == effectType && effect.GetStepMessage(effectStepType) != null);
        public List<GroupMessage> GetActivateEffectMessages(GroupMessage group, EffectType effectType) => GetEffectMessages(group, effectType, StepType.ActivateEffect);
        public List<GroupMessage> GetUnexecutedEffectRefreshMessageBefore(GroupMessage parentMessage, IMessage nextMessage) =>
            [.. GetUnexecutedMessageBefore(parentMessage, nextMessage).OfType<GroupMessage>().Where(group => group.Type == GroupType.Effect_Refresh)];
        /// <summary>
        /// Stops before nextMessage, which is itself left out. With A, B (played), C and D in the
        /// group and C as the next message, the result is A. If nextMessage is null or not in this
        /// group, the unplayed messages of the whole group are returned.
        /// </summary>
        public List<IMessage> GetUnexecutedMessageBefore(GroupMessage parentMessage, IMessage? nextMessage, List<IMessage>? ignore = null) =>
            [.. parentMessage.Messages.TakeWhile(message => message != nextMessage).Where(message => !message.WasExecuted && ignore?.Contains(message) != true)];
        public List<StepMessage> GetUnexecuted(List<StepMessage> stepMessage) => stepMessage.FindAll(step => !step.WasExecuted);
        public List<GroupMessage> GetDamageMessagesFromGroup(GroupMessage attackGroup) => attackGroup.GetGroupMessages(GroupType.Damage);

        /// <param name="pull">Whether only messages are returned that have not been played yet.</param>
        public (StepMessage? DamageStep, List<IMessage> Others) GetDamageStepFromDamageGroup(GroupMessage group, bool pull)
        {
            // The list is copied when nothing is pulled, because the damage step is removed from
            // it below and would otherwise vanish from the group itself.
            List<IMessage> others = pull ? group.GetAllRemaining() : [.. group.Messages];
            // Takes the first damage step. Further ones stay among the others, so a group with two
            // hits returns the second there.
            var at = others.FindIndex(message => message.Step?.Type == StepType.UnitDamaged);
            if (at < 0) return (null, others);
            var damage = others[at].Step;
            others.RemoveAt(at);
            return (damage, others);
        }

        public List<StepMessage> GetStatChangeMessages(AUnitView caster) => Shared.AbilityContext.GetStepMessages(StepType.ChangeStats, caster.EntityId);
        public List<StepMessage> GetStatChangeMessages(AUnitView caster, TagKey tag) => GetStatChangeMessages(caster).FindAll(step => step.Tags.ContainsKey(tag));
        public StepMessage? GetShieldMessage() => Shared.AbilityContext.MainGroup.GetStepMessage(
            step => step.Type == StepType.ChangeStats && step.Tags.ContainsKey(TagKey.UnitStats_RemainingShield));
        public List<GroupMessage> GetPassiveAbilityMessagesTargetingCaster(GroupMessage parentMessage) =>
            parentMessage.GetGroupMessages(GroupType.Ability_Power, constraint: group => group.InitialTarget == Caster.EntityId);

        /// <param name="recursive">Whether abilities and the arrivals in them are also searched in deeper levels.</param>
        public List<GroupMessage> GetPassiveAbilityMessagesWithAddUnitMessages(IMessage message, bool recursive)
        {
            // A step has no inner messages, so there is nothing to search.
            if (message.Group is not { } parent) return [];
            // The recursive search also returns the parent if it is an ability itself, which is
            // why the filter below excludes it.
            var abilities = recursive ? GetMessagesRecursive(parent, GroupType.Ability_Power) : parent.GetGroupMessages(GroupType.Ability_Power);
            // If ability A holds ability B and a unit arrives in B, the recursive search returns
            // both A and B. The flat search returns neither for a parent of A, as it sees just A
            // and looks for the arrival directly in it.
            return abilities.FindAll(ability => ability != parent
                && (recursive ? ability.GetGroupMessagesRecursively(GroupType.AddUnit).Count > 0 : ability.GetGroupMessage(GroupType.AddUnit) != null));
        }

        /// <summary>
        /// Keeps abilities that come before beforeMessage and move the entity at some depth.
        /// IsAfter is also false for messages of different groups, so a beforeMessage from
        /// elsewhere, or null, cuts nothing off.
        /// </summary>
        public List<GroupMessage> GetPassiveAbilityMessagesWithMoveUnitMessages(IMessage parentMessage, EntityId movedEntity, IMessage beforeMessage) =>
            parentMessage.Group?.GetGroupMessages(
                GroupType.Ability_Power,
                constraint: ability => !IsAfter(beforeMessage, ability) && ability.GetStepMessagesRecursively(StepType.ChangePosition, movedEntity).Count > 0) ?? [];

        /// <summary>
        /// Returns the steps of the ability's moves that have not been played yet. Moves of other abilities are left out, except steps through a gate on the same way. Such a step would return a unit to the gate if it was played later.
        /// </summary>
        public static List<StepMessage> GetMoves(GroupMessage? ability)
        {
            List<StepMessage> found = [];
            Collect(ability!);
            return found;

            // Goes depth first, so the steps come out in the order of the stream. The starting
            // group is searched whatever its type; the check for other abilities applies to inner
            // groups alone.
            void Collect(GroupMessage at)
            {
                foreach (var message in at.Messages)
                {
                    // A nested ability that is no gate is skipped with all that lies in it, even
                    // moves within its inner groups of other types.
                    if (message.Step is { Type: StepType.ChangePosition, WasExecuted: false } step) found.Add(step);
                    else if (message.Group is { } inner && (inner.Type != GroupType.Ability_Power || IsGate(inner))) Collect(inner);
                }
            }

            // The source is text, so it is compared with the names of the enum's values. Renaming
            // one of these values would change which groups match.
            static bool IsGate(GroupMessage group) => group.Source is nameof(TriggeredAbilityType.TeleportTile) or nameof(TriggeredAbilityType.ShadewalkerAbility);
        }

        /// <summary>Returns the groups of this type, including the message itself. Outer groups come before inner ones.</summary>
        public List<GroupMessage> GetMessagesRecursive<TMsg>(TMsg parent, GroupType messageType) where TMsg : class, IMessage
        {
            // A null parent or a step leaves this list empty.
            List<GroupMessage> found = [];
            if (parent?.Group is { } group) Collect(group);
            return found;

            void Collect(GroupMessage at)
            {
                // Adding the group before its content is searched puts outer groups first. The
                // search continues inside a match, so nested groups of the same type are found as
                // well.
                if (at.Type == messageType) found.Add(at);
                foreach (var message in at.Messages)
                {
                    if (message.Group is { } inner) Collect(inner);
                }
            }
        }

        // Splitting and sorting

        /// <summary>Separates the groups of this type from the others. Groups that are rebuilt keep their other messages.</summary>
        public (List<GroupMessage> Rebuilt, List<GroupMessage> Extracted) SeparateMessagesFromGroups(List<GroupMessage> groupMessages, GroupType groupType)
        {
            List<GroupMessage> rebuilt = [], extracted = [];
            foreach (var group in groupMessages)
            {
                // Each input group gives one rebuilt group in the same place, even if nothing was
                // taken out of it or nothing is left in it.
                var (matching, others) = AbilityVisualsBase.SplitGroupByGroupType(group, groupType);
                extracted.AddRange(AbilityVisualsBase.GetGroups(matching));
                // These are new objects, so comparing them with the groups of the stream does not
                // find them. The source is not handed over either: code that reads the effect or
                // ability from it, such as GetEffectTypeFromMessage, has to use the group from
                // before.
                rebuilt.Add(new(null, group.EntityId, group.Type, null, group.InitialTarget, others));
            }
            return (rebuilt, extracted);
        }

        /// <summary>Removes the steps by which an entity both gains and loses an effect.</summary>
        public void FilterOutGroupsWhichHaveAddAndRemoveOfSameEffect(List<GroupMessage> sourceGroupMessages)
        {
            // Changes are collected over all groups before any is removed, since the gain and the
            // loss may lie in different groups. If entity 5 gains an effect in the first group and
            // loses it in the third, both steps go. If it gains the effect twice and loses it
            // once, all three go.
            OrderedDictionary<(EntityId, EffectType), (List<StepMessage> Gains, List<StepMessage> Losses)> changes = [];
            foreach (var group in sourceGroupMessages)
            {
                foreach (var step in group.GetStepMessages([StepType.ReceiveEffect, StepType.LoseEffect]))
                {
                    // Dead units lose all their effects. These effects existed until then, so they are kept.
                    if (step.Type == StepType.LoseEffect && group.Parent?.GetStepMessages(StepType.RemoveUnit, step.EntityId).Count > 0) continue;
                    // The step names the entity, but the effect comes from the group around it, so
                    // both are needed to tell changes apart.
                    var key = (step.EntityId, GetEffectTypeFromMessage(group));
                    if (!changes.TryGetValue(key, out var known)) changes.Add(key, known = ([], []));
                    (step.Type == StepType.ReceiveEffect ? known.Gains : known.Losses).Add(step);
                }
            }
            foreach (var (_, (gains, losses)) in changes)
            {
                // An effect that was just gained, or just lost, is a real change and stays.
                if (gains.Count == 0 || losses.Count == 0) continue;
                // The steps were stored without their groups, so the group is searched again here.
                // It stays in the list even when its last step is removed.
                foreach (var step in losses.EnumerableWith(gains)) sourceGroupMessages.Find(group => group.Messages.Contains(step))?.Remove(step);
            }
        }

        /// <summary>Divides the messages at random into two lists. All messages of an entity stay together, and at most the given share of the entities remains in the second list.</summary>
        public (List<IMessage> First, List<IMessage> Second) GetRandomMessages(float firstListPercentageAmount01, List<IMessage> messages)
        {
            // Draws entities and not messages, so that an entity with several messages is not
            // split.
            var byEntity = GetMessagesByEntity(messages);
            var (count, left) = (byEntity.Count, byEntity.Keys.ToList());
            List<IMessage> first = [], second = [.. messages];
            // With 4 entities and a share of 0.5, the limit is 2: entities move while 4 and then 3
            // are left, and 2 stay. A share of 0.3 gives 1.2, so 1 stays. A share of 1 moves none,
            // and 0 moves all.
            while (count * firstListPercentageAmount01 < left.Count)
            {
                // The second list has at least one message for each entity that is left, so it is
                // never shorter than the number of those entities.
                var entity = second[Rng.Range(0, left.Count)].EntityId;
                left.Remove(entity);
                // The first list is ordered by the draw, entity by entity, while the second keeps
                // the order of the input.
                first.AddRange(byEntity[entity]);
                second.RemoveAll(message => message.EntityId == entity);
            }
            return (first, second);
        }

        /// <summary>
        /// The distance is counted from the tile of the message to the unit. Messages at the same
        /// distance share a list and keep their order, so visuals can spread outwards ring by ring.
        /// </summary>
        public MessagesByDistance GroupByDistanceTo<TMsg>(IEnumerable<TMsg> messages, AUnitView? unit) where TMsg : class, IMessage
        {
            SortedDictionary<int, List<IMessage>> byDistance = [];
            foreach (var message in messages)
            {
                var distance = Utils.Board.Geometry.GetDistance(Utils.Board.Tiles.Get(message), unit);
                if (!byDistance.TryGetValue(distance, out var known)) byDistance.Add(distance, known = []);
                known.Add(message);
            }
            // The keys are sorted, so the last one is the greatest distance. Last would throw on
            // an empty dictionary, hence the 0.
            return new(byDistance.Count == 0 ? 0 : byDistance.Keys.Last(), byDistance);
        }

        /// <param name="useRealDistance">Whether the distance in the world is used instead of that in tiles.</param>
        /// <param name="offset">The offset from the unit, relative to its direction.</param>
        public List<TMsg> SortByDistance<TMsg>(IEnumerable<TMsg> messages, AUnitView? unit, bool useRealDistance = false, Vector3? offset = null) where TMsg : class, IMessage =>
            [.. messages.OrderBy(message => Utils.Board.Tiles.Get(message) is var tile && useRealDistance
                ? Utils.Board.Geometry.GetRealDistance(unit, tile, offset) : Utils.Board.Geometry.GetDistance(tile, unit))];

        public List<IMessage> CombineMessages<T1, T2>(List<T1> damageMessages, List<T2> missMessages) where T1 : class, IMessage where T2 : class, IMessage =>
            [.. damageMessages, .. missMessages];
        /// <summary>
        /// The tile's id is stored both as the entity and as a tag, so the step can be read either
        /// way. It belongs to no group of the stream.
        /// </summary>
        public StepMessage? CreateEmptyAttackStepMessagesAgainstTile(TileView tile) =>
            tile == null ? null : new(null, tile.EntityId, StepType.Info, new() { [TagKey.Damage_Empty_Target_Tile_Id] = (int)tile.EntityId });
        /// <summary>
        /// Null tiles are removed first, so no step in the result is null.
        /// </summary>
        public List<StepMessage> CreateEmptyAttackStepMessagesAgainstTiles(List<TileView> tileView) =>
            [.. tileView.Where(tile => tile != null).Select(tile => CreateEmptyAttackStepMessagesAgainstTile(tile)!)];

        // Tests

        /// <summary>Whether <paramref name="afterMessage"/> comes after the message in their group, or is the message itself.</summary>
        public bool IsAfter(IMessage message, IMessage afterMessage) => message?.Parent is { } parent && parent == afterMessage?.Parent
            && parent.Messages.First(other => other == message || other == afterMessage) == message;

        /// <summary>Whether <paramref name="beforeMessage"/> comes before the message in their group.</summary>
        public bool IsBefore(IMessage message, IMessage beforeMessage) => message != beforeMessage && IsAfter(beforeMessage, message);
        /// <summary>
        /// A group without a parent has no siblings, so the answer is false. The null check is
        /// needed because for a null group both sides of the comparison are null, which would count
        /// as a match.
        /// </summary>
        public bool IsFirstMessageWithSameTypeAndEntityInParentGroup(GroupMessage? group) => GetSiblingsOfSameKind(group).FirstOrDefault() == group && group != null;
        public bool IsLastMessageWithSameTypeAndEntityInParentGroup(GroupMessage? group) => GetSiblingsOfSameKind(group).LastOrDefault() == group && group != null;

        /// <summary>
        /// Looks at the ability's own target, then at its direct children: their entities, the
        /// targets of inner groups and the tag for the original target. Deeper levels are not
        /// searched.
        /// </summary>
        public bool IsAbilityMessageTargetingEntity(GroupMessage message, EntityId target) => message.Type == GroupType.Ability_Power
            && (message.InitialTarget == target || message.Messages.Any(child => child.EntityId == target || child.Group?.InitialTarget == target
                || child.Step is { } step && step.Tags.TryGetValue(TagKey.Original_Target_Id, out var original) && original == (int)target));

        /// <summary>Whether the message is left for the visuals when targets are searched. Others are played automatically.</summary>
        public bool IsMessageNotExecutedAutomaticallyWhenParsingTargets(IMessage message) => message.Group?.Type switch
        {
            GroupType.Ability_Power => !(EnumExt.TryParse(message.Group.Source, out TriggeredAbilityType ability) && _playedWithTheirTarget.Contains(ability)),
            GroupType.EffectAdditionalHits or GroupType.Effect_Refresh => false,
            _ => true,
        };

        /// <summary>
        /// Only warns and reports; the caller decides whether to skip the message.
        /// </summary>
        public bool WasAlreadyExecuted(AMessage message)
        {
            if (message.WasExecuted)
            {
                KalnViewLogger.Log(
                    "AbilityVisualsUtils: Message has already been executed", LogTopic.BattleVisuals, LogLevel.Warning,
                    StackDict.New("context", Shared.Context?.GetType().Name, "messagePath", message.GetPath()));
            }
            return message.WasExecuted;
        }

        /// <summary>
        /// The context is used just for the log. Null and steps fail like a group of another type.
        /// </summary>
        public bool IsValidMessage(string context, IMessage message, GroupType expectedType)
        {
            if (message?.Group?.Type == expectedType) return true;
            KalnViewLogger.Log(
                "Using invalid message type", LogTopic.BattleVisuals, LogLevel.Warning,
                StackDict.New("expected type", expectedType, "actual message", message, "context", context));
            return false;
        }

        /// <summary>
        /// Siblings are of the same kind if their source and entity are equal; the type of the
        /// group is not compared here.
        /// </summary>
        private static IEnumerable<GroupMessage> GetSiblingsOfSameKind(GroupMessage? group) =>
            group?.Parent?.GetGroupMessages(other => other.Source == group.Source && other.EntityId == group.EntityId) ?? [];

        /// <summary>
        /// Keys are ordered by their first appearance. Messages of the entities 7, 3 and 7 give 7
        /// with the first and third, then 3 with the second. For a new key, keyOf is called twice,
        /// so it must give the same result both times.
        /// </summary>
        private static OrderedDictionary<EntityId, List<IMessage>> GroupBy(IEnumerable<IMessage> messages, Func<IMessage, EntityId> keyOf)
        {
            OrderedDictionary<EntityId, List<IMessage>> byKey = [];
            foreach (var message in messages)
            {
                if (!byKey.TryGetValue(keyOf(message), out var known)) byKey.Add(keyOf(message), known = []);
                known.Add(message);
            }
            return byKey;
        }
    }
}
