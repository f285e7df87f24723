/*
 * Looks up the views of units by id, message or info tag. The overloads of Get lead to the one
 * with the id, which first has FlowExecute play a pending arrival, so a lookup can change the
 * board. GetActor falls back to machines and GetActorOrTileFromEntityID to tiles when there is no
 * unit.
 */
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Finds the views of units. A unit whose arrival has not been shown yet is added to the board first, unless pending units are skipped.</summary>
    public sealed class BoardUnits(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public UnitView? Get(EntityId entityId, bool skipPendingUnits = false)
        {
            if (entityId == default) return null;
            // This has to come before the lookup, which would otherwise miss a unit that is still
            // pending.
            if (!skipPendingUnits) Utils.Flow.Execute.ExecuteAddUnitMessageIfUnitNotAdded(entityId);
            return Views.GetUnitView(entityId);
        }

        public UnitView? Get(IMessage message) => Get(Utils.Stream.Messages.GetUnitOrTileIdFromMessage(message));
        public UnitView? Get(TagKey infoTagKey) => Get(Utils.Stream.Info.GetEntityId(infoTagKey));
        public MachineView? GetMachine(EntityId entityId) => Views.GetMachineView(entityId);
        public AUnitView? GetActor(EntityId? entityId, bool skipPendingUnits = false) =>
            entityId is { } id ? (AUnitView?)Get(id, skipPendingUnits) ?? GetMachine(id) : null;
        public AUnitView? GetActor(IMessage message) => GetActor(Utils.Stream.Messages.GetUnitOrTileIdFromMessage(message));
        public IBoardElementView? GetActorOrTileFromEntityID(EntityId entityId, bool skipPendingUnits = false) =>
            (IBoardElementView?)Get(entityId, skipPendingUnits) ?? Utils.Board.Tiles.GetTileByEntityId(entityId);

        /// <summary>
        /// Null and elements that aren't units, such as tiles, give false.
        /// </summary>
        public bool HasTrait(IBoardElementView unit, UnitTrait trait) => (unit as AUnitView)?.Traits.Contains(trait) == true;
        public UnitView? GetClosestEnemyToUnit(UnitView unit) => Query.GetNearestEnemy(unit);

        /// <summary>Returns the units of the messages, each of them once.</summary>
        public List<UnitView> GetUnitsFromMessages(List<GroupMessage> groupMessage) => [.. GetUnitsFromDamageMessages(groupMessage).Distinct()];
        /// <summary>
        /// Messages without a unit are dropped, but a unit hit twice is listed twice.
        /// </summary>
        public List<UnitView> GetUnitsFromDamageMessages(List<GroupMessage> groupMessage) => [.. groupMessage.Select(Get).OfType<UnitView>()];
        /// <summary>
        /// Makes one target per damage message, so a unit can have several.
        /// </summary>
        public List<UnitHitTarget> GetUnitHitTargetsFromDamageMessages(List<GroupMessage> groupMessage) =>
            [.. groupMessage.Where(group => group.Type == GroupType.Damage && Get(group) != null).Select(group => new UnitHitTarget(group, Get(group)))];
    }
}
