/*
 * Gives the battle's interface a read-only view of one unit, whoever computes the numbers. Many
 * statistics come as a group: the number, the summed change, the changes by entity and, for some,
 * an override that sets the number outright. The entity ids in those dictionaries can be looked up
 * in Effects, which is how the stat tooltips find the name of whatever caused a change. A
 * registered listener learns only that something changed and reads the properties again.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public interface IVisualUnitDataChangeListener
{
    /// <summary>
    /// Carries neither the unit nor the statistic, so a listener that shows several numbers has to
    /// refresh them all, and one registered with several units can't tell them apart here.
    /// </summary>
    void OnStatsChanged();
}

/// <summary>
/// The data of a unit that the battle's interface shows, on the board or before it gets there. Dictionaries of modifications contain what each entity adds to the statistic; a single modification is their sum.
/// </summary>
public interface IVisualUnitData
{
    /// <summary>The unit's id; 0 when the unit is not on the board.</summary>
    EntityId Id { get; }
    string? FactionId { get; }
    string ShortNameLocalizationKey { get; }
    Sprite? Sprite { get; }
    PlayerId PlayerId { get; }
    bool HideHealthInUnitBar { get; }
    int Damage { get; }
    int DamageModification { get; }
    OrderedDictionary<EntityId, int> DamageModifications { get; }
    /// <summary>
    /// Null when nothing sets the damage. A tooltip row for it also needs a value and an effect id
    /// that is still in Effects.
    /// </summary>
    StatOverrideData? DamageOverride { get; }
    DamageType DamageType { get; }
    int Movement { get; }
    int MovementModification { get; }
    OrderedDictionary<EntityId, int> MovementModifications { get; }
    StatOverrideData? MovementOverride { get; }
    int Range { get; }
    int RangeModification { get; }
    OrderedDictionary<EntityId, int> RangeModifications { get; }
    IReadOnlyList<WeaponProfile> Weapons { get; }
    List<IUnitAbility> Abilities { get; }
    IQMSet<UnitTrait> Traits { get; }
    /// <summary>
    /// Keyed by the effect's entity id. A change whose id is missing here gets no tooltip row, so
    /// the rows can add up to less than the sum: with changes of 2 and -1, and only the first
    /// effect present, the tooltip shows 2 while the sum is 1.
    /// </summary>
    OrderedDictionary<EntityId, UnitEffectState> Effects { get; }
    List<UnitEffectGroup> EffectIcons { get; }
    OrderedDictionary<ViewEffectType, UnitViewEffectState> ViewEffects { get; }
    int InitialHealth { get; }
    int MaximumHealth { get; }
    int Health { get; }
    int MaxHealthModification { get; }
    OrderedDictionary<EntityId, int> MaxHealthModifications { get; }
    bool HasArmor { get; }
    int MaxArmor { get; }
    int MaxArmorModification { get; }
    int Armor { get; }
    DamageType ArmorType { get; }
    bool HasFixedArmor { get; }
    int FixedArmor { get; }
    int FixedArmorModification { get; }
    OrderedDictionary<EntityId, int> FixedArmorModifications { get; }
    bool HasFriendlyShield { get; }
    bool HasEnemyShield { get; }
    EntityId ShieldCreatedByEffect { get; }
    int MaxShield { get; }
    int Shield { get; }
    AbilityType? ShieldSource { get; }
    int PoisonedExtraDmg { get; }
    int MarkedExtraDmg { get; }
    bool CanBlock { get; }
    int BlockChance { get; }
    int BlockChanceModification { get; }
    StatOverrideData? BlockChanceOverride { get; }
    OrderedDictionary<EntityId, int> BlockChanceModifications { get; }
    /// <summary>
    /// Separate chances by effect, not parts of BlockChance; null counts as none when the tooltip
    /// values are built.
    /// </summary>
    OrderedDictionary<EntityId, int>? BlockChanceAdditionalValues { get; }
    int BlockDamage { get; }
    int BlockDamageModification { get; }
    OrderedDictionary<EntityId, int> BlockDamageModifications { get; }
    /// <summary>
    /// Matched to the chances above by effect id. An effect without an entry here falls back to the
    /// default block damage.
    /// </summary>
    OrderedDictionary<EntityId, int>? BlockDamageAdditionalValues { get; }
    bool CanDealCriticalDamage { get; }
    int CriticalChance { get; }
    int CriticalChanceModification { get; }
    OrderedDictionary<EntityId, int> CriticalChanceModifications { get; }
    int CriticalDamage { get; }
    int CriticalDamageModification { get; }
    OrderedDictionary<EntityId, int> CriticalDamageModifications { get; }
    OrderedDictionary<AbilityVarOrConst, int>? ActiveAbilityVariableModifications { get; }
    int ExtraHitsModification { get; }
    OrderedDictionary<EntityId, int> ExtraHitsModifications { get; }
    int ExtraHitsMeleeModification { get; }
    OrderedDictionary<EntityId, int> ExtraHitsMeleeModifications { get; }
    /// <summary>
    /// The sum for one kind of attack. With 1 extra hit for all attacks and 2 for melee, melee
    /// gives 3 and ranged 1.
    /// </summary>
    int GetExtraHitsModification(bool isMelee);

    /// <summary>The additional hits by effect. Those for all attacks also count for melee attacks.</summary>
    OrderedDictionary<EntityId, int> GetExtraHitsModifications(bool isMelee);
    int ExtraPierceMeleeModification { get; }
    OrderedDictionary<EntityId, int> ExtraPierceMeleeModifications { get; }
    int ExtraPierceRangedModification { get; }
    OrderedDictionary<EntityId, int> ExtraPierceRangedModifications { get; }
    int ExtraRange { get; }
    OrderedDictionary<EntityId, int> ExtraRangeModifications { get; }
    IUnitModel UnitModel { get; }
    int Ammo { get; }
    void RegisterStatChangeListener(IVisualUnitDataChangeListener listener);
    /// <summary>
    /// Takes the same listener instance that was registered.
    /// </summary>
    void UnregisterStatChangeListener(IVisualUnitDataChangeListener listener);
}
