#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Finds messages of the stream.</summary>
    public sealed class StreamMessages(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public OrderedDictionary<EntityId, List<IMessage>> GetMessagesByEntity(IEnumerable<IMessage> messages) => default;
        public OrderedDictionary<EntityId, List<IMessage>> GetMessagesByEntity(List<GroupMessage> groupMessage) => default;
        public List<StepMessage> GetMessagesByEntity(List<StepMessage> messages, EntityId entityId) => default;
        public OrderedDictionary<EntityId, List<GroupMessage>> GetMessagesByEffectTargetEntity(List<GroupMessage> messages) => default;
        public EntityId? GetTargetIdFromEffectMessage(GroupMessage message) => default;
        public EffectType GetEffectTypeFromMessage(GroupMessage groupMessage) => default;
        public EntityId GetUnitOrTileIdFromMessage(IMessage message) => default;
        public List<GroupMessage> GetEffectMessages(GroupMessage group, EffectType effectType, StepType effectStepType) => default;
        public List<GroupMessage> GetActivateEffectMessages(GroupMessage group, EffectType effectType) => default;
        public List<GroupMessage> GetUnexecutedEffectRefreshMessageBefore(GroupMessage parentMessage, IMessage nextMessage) => default;
        public List<IMessage> GetUnexecutedMessageBefore(GroupMessage parentMessage, IMessage nextMessage, List<IMessage> ignore = null) => default;
        public List<StepMessage> GetUnexecuted(List<StepMessage> stepMessage) => default;
        public List<GroupMessage> GetDamageMessagesFromGroup(GroupMessage attackGroup) => default;
        public (StepMessage DamageStep, List<IMessage> Others) GetDamageStepFromDamageGroup(GroupMessage group, bool pull) => default;
        public List<StepMessage> GetStatChangeMessages(AUnitView caster) => default;
        public List<StepMessage> GetStatChangeMessages(AUnitView caster, TagKey tag) => default;
        public StepMessage GetShieldMessage() => default;
        public List<GroupMessage> GetPassiveAbilityMessagesTargetingCaster(GroupMessage parentMessage) => default;
        public List<GroupMessage> GetPassiveAbilityMessagesWithAddUnitMessages(IMessage message, bool recursive) => default;
        public List<GroupMessage> GetPassiveAbilityMessagesWithMoveUnitMessages(
            IMessage parentMessage, EntityId movedEntity, IMessage beforeMessage) => default;
        public List<GroupMessage> GetMessagesRecursive<TMsg>(TMsg parent, GroupType messageType) where TMsg : class, IMessage => default;
        public (List<GroupMessage> Rebuilt, List<GroupMessage> Extracted) SeparateMessagesFromGroups(
            List<GroupMessage> groupMessages, GroupType groupType) => default;
        public void FilterOutGroupsWhichHaveAddAndRemoveOfSameEffect(List<GroupMessage> sourceGroupMessages) { }
        public (List<IMessage> First, List<IMessage> Second) GetRandomMessages(float firstListPercentageAmount01, List<IMessage> messages) => default;
        public MessagesByDistance GroupByDistanceTo<TMsg>(IEnumerable<TMsg> messages, AUnitView unit) where TMsg : class, IMessage => default;
        public List<TMsg> SortByDistance<TMsg>(
            IEnumerable<TMsg> messages, AUnitView unit, bool useRealDistance = false, Vector3? offset = null) where TMsg : class, IMessage => default;
        public List<IMessage> CombineMessages<T1, T2>(
            List<T1> damageMessages, List<T2> missMessages) where T1 : class, IMessage where T2 : class, IMessage => default;
        public StepMessage CreateEmptyAttackStepMessagesAgainstTile(TileView tile) => default;
        public List<StepMessage> CreateEmptyAttackStepMessagesAgainstTiles(List<TileView> tileView) => default;
        public bool IsAfter(IMessage message, IMessage afterMessage) => default;
        public bool IsBefore(IMessage message, IMessage beforeMessage) => default;
        public bool IsFirstMessageWithSameTypeAndEntityInParentGroup(GroupMessage group) => default;
        public bool IsLastMessageWithSameTypeAndEntityInParentGroup(GroupMessage group) => default;
        public bool IsAbilityMessageTargetingEntity(GroupMessage message, EntityId target) => default;
        /// <summary>True for messages that target parsing may hand out or play at once; steps count too.</summary>
        public bool IsMessageNotExecutedAutomaticallyWhenParsingTargets(IMessage message) => default;
        public bool WasAlreadyExecuted(AMessage message) => default;
        public bool IsValidMessage(string context, IMessage message, GroupType expectedType) => default;
    }
}
