#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Reads the tags of the step that tells about the ability, or of others.</summary>
    public sealed class StreamInfo(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public StepMessage GetInfoMessage() => default;
        public bool HasTag(IMessage message, TagKey tag) => default;
        public EntityId GetEntityId(StepMessage info, TagKey tag) => default;
        public EntityId GetEntityId(TagKey tag) => default;
        public EntityId GetEntityId(GroupMessage group, TagKey tag) => default;
        public UnitView GetUnit(StepMessage message, TagKey tag) => default;
        public UnitView GetUnit(TagKey tag) => default;
        public List<UnitView> GetUnitList(List<StepMessage> stepMessage, TagKey tag) => default;
        public List<UnitView> GetUnitList(GroupMessage group, TagKey tag) => default;
        public TileView GetTile(StepMessage message, TagKey tag) => default;
        public TileView GetTile(TagKey tag) => default;
        public List<TileView> GetTileList(List<StepMessage> stepMessage, TagKey tag) => default;
        public List<TileView> GetTileList(GroupMessage group, TagKey tag) => default;
        public bool GetBoolean(TagKey tag) => default;
        public int GetInt(StepMessage message, TagKey tag) => default;
        public int GetInt(TagKey tag) => default;
        public int GetInt(GroupMessage parentMessage, TagKey tag) => default;
        /// <summary>-1 when it is not told.</summary>
        public int GetDamageProfileFromInfo(StepMessage info) => default;
        public int GetDamageProfileFromInfo(List<StepMessage> infos) => default;
        public int GetDamageProfile() => default;
        public bool? GetIsMeleeFromInfo(StepMessage info) => default;
        public WeaponVisualConfig GetWeaponForDamageProfile(DamageProfileType damageProfileType, bool? isMelee = null) => default;
        public WeaponVisualConfig GetWeapon(GroupMessage group) => default;
        public WeaponVisualConfig GetWeapon() => default;
    }
}
