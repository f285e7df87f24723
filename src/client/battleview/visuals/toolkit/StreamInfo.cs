/*
 * Turns the number tags of step messages into ids, units, tiles, flags and weapons. Methods
 * without a message start at GetInfoMessage, which finds the step that describes the running
 * ability or effect. Ids, flags and plain numbers pass through GetInt, and views are then looked
 * up on the board by the id. The damage profile is read separately, because its "missing" value is
 * -1 rather than 0.
 */
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Reads the tags of a step, by default of the one that describes the ability. Missing numbers are 0.</summary>
    public sealed class StreamInfo(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// The ability context wins, and the effect's step is used only without one. With neither,
        /// the result is null, which GetInt turns into 0.
        /// </summary>
        public StepMessage? GetInfoMessage() => Shared.AbilityContext is { } visuals ? GetInfo(visuals.MainGroup) : Shared.EffectContext?.Step;
        /// <summary>
        /// Tells a tag that is set to 0 from one that is missing, which GetInt can't do.
        /// </summary>
        public bool HasTag(IMessage? message, TagKey tag) => message?.Step?.Tags?.ContainsKey(tag) == true;

        public EntityId GetEntityId(StepMessage? info, TagKey tag) => (EntityId)GetInt(info, tag);
        public EntityId GetEntityId(TagKey tag) => GetEntityId(GetInfoMessage(), tag);

        public EntityId GetEntityId(GroupMessage group, TagKey tag)
        {
            // A step whose tag is 0 counts like one without the tag, so the search goes on to the
            // next step.
            foreach (var step in group.GetMessages<StepMessage>(null))
            {
                if (GetInt(step, tag) is not 0 and var id) return (EntityId)id;
            }
            return default;
        }

        public UnitView? GetUnit(StepMessage? message, TagKey tag) => Utils.Board.Units.Get(GetEntityId(message, tag));
        public UnitView? GetUnit(TagKey tag) => GetUnit(GetInfoMessage(), tag);
        /// <summary>
        /// Steps without a matching unit are dropped, so the result can be shorter than the input
        /// and its indexes need not match. Two steps that name the same unit yield it twice.
        /// </summary>
        public List<UnitView> GetUnitList(List<StepMessage> stepMessage, TagKey tag) => [.. stepMessage.Select(step => GetUnit(step, tag)).OfType<UnitView>()];
        public List<UnitView> GetUnitList(GroupMessage group, TagKey tag) => GetUnitList(group.GetStepMessages(StepType.Info), tag);
        public TileView? GetTile(StepMessage? message, TagKey tag) => Utils.Board.Tiles.Get(GetEntityId(message, tag));
        public TileView? GetTile(TagKey tag) => GetTile(GetInfoMessage(), tag);
        public List<TileView> GetTileList(List<StepMessage> stepMessage, TagKey tag) => [.. stepMessage.Select(step => GetTile(step, tag)).OfType<TileView>()];
        public List<TileView> GetTileList(GroupMessage group, TagKey tag) => GetTileList(group.GetStepMessages(StepType.Info), tag);

        public bool GetBoolean(TagKey tag) => GetInt(tag) == 1;
        public int GetInt(StepMessage? message, TagKey tag) => message?.Tags.GetValueOrDefault(tag) ?? 0;
        public int GetInt(TagKey tag) => GetInt(GetInfoMessage(), tag);
        /// <summary>
        /// Picks the step by the tag itself and not by the type Info, so tags on other kinds of
        /// steps are found too.
        /// </summary>
        public int GetInt(GroupMessage parentMessage, TagKey tag) => GetInt(parentMessage?.GetStepMessage(step => step.Tags.ContainsKey(tag)), tag);

        /// <summary>Returns -1 if there is no profile.</summary>
        public int GetDamageProfileFromInfo(StepMessage? info) => info?.Tags.GetValueOrDefault(TagKey.Attack_Weapon_DamageProfile, -1) ?? -1;
        /// <summary>
        /// Takes the first step alone; an empty list gives -1.
        /// </summary>
        public int GetDamageProfileFromInfo(List<StepMessage> infos) => GetDamageProfileFromInfo(infos.FirstOrDefault());
        public int GetDamageProfile() => GetDamageProfileFromInfo(GetInfo(Shared.AbilityContext.MainGroup));
        /// <summary>
        /// Null means that the tag is missing, which differs from a ranged attack (false).
        /// </summary>
        public bool? GetIsMeleeFromInfo(StepMessage? info) => HasTag(info, TagKey.Attack_Weapon_IsMelee) ? GetInt(info, TagKey.Attack_Weapon_IsMelee) == 1 : null;

        /// <summary>Returns the weapon; null for visuals that don't look like a normal attack.</summary>
        public WeaponVisualConfig? GetWeaponForDamageProfile(DamageProfileType damageProfileType, bool? isMelee = null) =>
            Shared.TryGetCustomContext<ANormalAttackLikeAbilityVisualsBase>(out var visuals, logNotFound: true)
                ? visuals!.GetWeaponForDamageProfile(damageProfileType, isMelee) : null;

        public WeaponVisualConfig? GetWeapon(GroupMessage? group) =>
            GetWeaponForDamageProfile((DamageProfileType)GetDamageProfileFromInfo(GetInfo(group)), GetIsMeleeFromInfo(GetInfo(group)));
        public WeaponVisualConfig? GetWeapon() => GetWeapon(Shared.AbilityContext.MainGroup);

        private static StepMessage? GetInfo(GroupMessage? group) => group!.GetStepMessage(StepType.Info);
    }
}
