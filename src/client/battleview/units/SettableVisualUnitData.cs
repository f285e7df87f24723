/*
 * Holds a unit's values as plain properties that the creator fills in, so that code written
 * against IVisualUnitData can read them without a battle behind them. Setters store what they are
 * given, with no range check and no effect on other properties. Most modifications are fixed at 0
 * and the overrides at null, so the values that are set already have to be the final ones. Changes
 * aren't announced, so whoever sets a value later must also see to it that its display is
 * refreshed.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The data of a unit that isn't on the board. It changes only when it is set.</summary>
public sealed class SettableVisualUnitData : IVisualUnitData
{
    public EntityId Id { get; set; }
    public string? FactionId { get; set; }
    /// <summary>
    /// The null! only quiets the compiler: this and the other properties marked so are null until
    /// they are set, so fill in those that the reader uses before handing the object over.
    /// </summary>
    public string ShortNameLocalizationKey { get; set; } = null!;
    public Sprite? Sprite { get; set; }
    public PlayerId PlayerId { get; set; }
    public bool HideHealthInUnitBar => false;
    public int Damage { get; set; }
    public int DamageModification => 0;
    /// <summary>
    /// Entries here don't add up to DamageModification, which stays 0 whatever this holds.
    /// </summary>
    public OrderedDictionary<EntityId, int> DamageModifications { get; set; } = null!;
    public StatOverrideData? DamageOverride => null;
    public DamageType DamageType { get; set; }
    public int Movement { get; set; }
    public int MovementModification => 0;
    public OrderedDictionary<EntityId, int> MovementModifications { get; set; } = null!;
    public StatOverrideData? MovementOverride => null;
    public int Range { get; set; }
    public int RangeModification => 0;
    public OrderedDictionary<EntityId, int> RangeModifications { get; set; } = null!;
    public IReadOnlyList<WeaponProfile> Weapons { get; set; } = null!;
    public List<IUnitAbility> Abilities { get; set; } = null!;
    public IQMSet<UnitTrait> Traits { get; set; } = null!;
    public OrderedDictionary<EntityId, UnitEffectState> Effects { get; set; } = null!;
    public List<UnitEffectGroup> EffectIcons { get; set; } = null!;
    /// <summary>
    /// Exists from the start, unlike the collections with a setter, and is filled by adding to it
    /// rather than by replacing it.
    /// </summary>
    public OrderedDictionary<ViewEffectType, UnitViewEffectState> ViewEffects { get; } = [];
    public int InitialHealth { get; set; }
    /// <summary>
    /// Follows InitialHealth, as the modification is 0: an InitialHealth of 30 gives 30. Health
    /// isn't limited by it.
    /// </summary>
    public int MaximumHealth => InitialHealth + MaxHealthModification;
    public int Health { get; set; }
    public int MaxHealthModification => 0;
    public OrderedDictionary<EntityId, int> MaxHealthModifications { get; set; } = null!;
    /// <summary>
    /// Set separately from the amounts: an Armor of 5 leaves this false until it is set too.
    /// </summary>
    public bool HasArmor { get; set; }
    public int MaxArmor { get; set; }
    public int MaxArmorModification => 0;
    public int Armor { get; set; }
    public DamageType ArmorType { get; set; }
    public bool HasFixedArmor { get; set; }
    public int FixedArmor { get; set; }
    public int FixedArmorModification => 0;
    public OrderedDictionary<EntityId, int> FixedArmorModifications { get; set; } = null!;
    public bool HasFriendlyShield => false;
    public bool HasEnemyShield => false;
    /// <summary>
    /// Goes with the two shield flags above, which are false: no effect is named as the creator.
    /// </summary>
    public EntityId ShieldCreatedByEffect => EntityId.NO_ENTITY;
    public int MaxShield { get; set; }
    public int Shield { get; set; }
    public AbilityType? ShieldSource => null;
    public int PoisonedExtraDmg => 0;
    public int MarkedExtraDmg => 0;
    public bool CanBlock { get; set; }
    public int BlockChance { get; set; }
    public int BlockChanceModification => 0;
    public StatOverrideData? BlockChanceOverride => null;
    public OrderedDictionary<EntityId, int> BlockChanceModifications { get; set; } = null!;
    public OrderedDictionary<EntityId, int>? BlockChanceAdditionalValues => null;
    public int BlockDamage { get; set; }
    public int BlockDamageModification => 0;
    public OrderedDictionary<EntityId, int> BlockDamageModifications { get; set; } = null!;
    public OrderedDictionary<EntityId, int>? BlockDamageAdditionalValues => null;
    public bool CanDealCriticalDamage { get; set; }
    public int CriticalChance { get; set; }
    public int CriticalChanceModification => 0;
    public OrderedDictionary<EntityId, int> CriticalChanceModifications { get; set; } = null!;
    public int CriticalDamage { get; set; }
    public int CriticalDamageModification => 0;
    public OrderedDictionary<EntityId, int> CriticalDamageModifications { get; set; } = null!;
    public OrderedDictionary<AbilityVarOrConst, int>? ActiveAbilityVariableModifications => null;
    /// <summary>
    /// Can be set, unlike the melee part below, and is the base of GetExtraHitsModification.
    /// </summary>
    public int ExtraHitsModification { get; set; }
    public OrderedDictionary<EntityId, int> ExtraHitsModifications { get; set; } = null!;
    public int ExtraHitsMeleeModification => 0;
    public OrderedDictionary<EntityId, int> ExtraHitsMeleeModifications { get; set; } = null!;
    public int ExtraPierceMeleeModification => 0;
    public OrderedDictionary<EntityId, int> ExtraPierceMeleeModifications { get; set; } = null!;
    public int ExtraPierceRangedModification => 0;
    public OrderedDictionary<EntityId, int> ExtraPierceRangedModifications { get; set; } = null!;
    public int ExtraRange => 0;
    public OrderedDictionary<EntityId, int> ExtraRangeModifications { get; set; } = null!;
    public IUnitModel UnitModel { get; set; } = null!;
    public int Ammo => 0;
    public UnitAffinity Affinity { get; set; }
    public UnitClass Class { get; set; }
    public UnitClass? ClassBonusTarget { get; set; }
    public int Power { get; set; }
    /// <summary>
    /// Not derived from Shield or MaxShield, so set it along with them.
    /// </summary>
    public bool HasShield { get; set; }

    /// <summary>
    /// The melee part is 0, so a modification of 2 gives 2 for melee and ranged alike.
    /// </summary>
    public int GetExtraHitsModification(bool isMelee) => ExtraHitsModification + (isMelee ? ExtraHitsMeleeModification : 0);
    /// <summary>
    /// Creates a new empty collection for each call, so what a caller adds to it isn't kept.
    /// </summary>
    public OrderedDictionary<EntityId, int> GetExtraHitsModifications(bool isMelee) => [];
    /// <summary>
    /// The listener isn't stored and won't be called by this object.
    /// </summary>
    public void RegisterStatChangeListener(IVisualUnitDataChangeListener listener) { }
    /// <summary>
    /// Nothing was stored, so this may be called without a registration before it.
    /// </summary>
    public void UnregisterStatChangeListener(IVisualUnitDataChangeListener listener) { }
}
