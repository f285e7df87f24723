#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>The views of units. A unit whose add step is still to come is added first, unless pending units are skipped.</summary>
    public sealed class BoardUnits(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public UnitView Get(EntityId entityId, bool skipPendingUnits = false) => default;
        public UnitView Get(IMessage message) => default;
        public UnitView Get(TagKey infoTagKey) => default;
        public MachineView GetMachine(EntityId entityId) => default;
        public AUnitView GetActor(EntityId? entityId, bool skipPendingUnits = false) => default;
        public AUnitView GetActor(IMessage message) => default;
        public IBoardElementView GetActorOrTileFromEntityID(EntityId entityId, bool skipPendingUnits = false) => default;
        public bool HasTrait(IBoardElementView unit, UnitTrait trait) => default;
        public UnitView GetClosestEnemyToUnit(UnitView unit) => default;
        public List<UnitView> GetUnitsFromMessages(List<GroupMessage> groupMessage) => default;
        public List<UnitView> GetUnitsFromDamageMessages(List<GroupMessage> groupMessage) => default;
        public List<UnitHitTarget> GetUnitHitTargetsFromDamageMessages(List<GroupMessage> groupMessage) => default;
    }
}
