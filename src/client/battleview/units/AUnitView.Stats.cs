#nullable disable annotations
using KalnBattle;
using KalnCore;

namespace KalnClient;

public enum VisualUnitStat { StarPowerIntensity = 0, RapidShotIndex = 1, HeadClaimerActivations = 2 }

// The stats as the stream has told them so far
public abstract partial class AUnitView
{
    public int Damage { get; private set; }
    public int DamageModification { get; private set; }
    public OrderedDictionary<EntityId, int> DamageModifications { get; } = [];
    public StatOverrideData DamageOverride { get; } = new();
    public DamageType DamageType { get; private set; }
    public int Movement { get; private set; }
    public int MovementModification { get; private set; }
    public OrderedDictionary<EntityId, int> MovementModifications { get; } = [];
    public StatOverrideData MovementOverride { get; } = new();
    public int Range { get; private set; }
    public int RangeModification { get; private set; }
    public OrderedDictionary<EntityId, int> RangeModifications { get; } = [];
    public int InitialHealth { get; private set; }
    public int MaximumHealth => InitialHealth + MaxHealthModification;
    public int Health { get; private set; }
    public int MaxHealthModification { get; private set; }
    public OrderedDictionary<EntityId, int> MaxHealthModifications { get; } = [];
    public bool HasArmor => MaxArmor + MaxArmorModification > 0;
    public int MaxArmor { get; private set; }
    public int MaxArmorModification { get; private set; }
    public int Armor { get; private set; }
    public DamageType ArmorType { get; private set; }
    public bool HasFixedArmor { get; private set; }
    public int FixedArmor { get; private set; }
    public int FixedArmorModification { get; private set; }
    public OrderedDictionary<EntityId, int> FixedArmorModifications { get; } = [];
    public bool HasFriendlyShield => MaxShield >= 1 && Shield >= 1 && ShieldIsFriendly;
    public bool HasEnemyShield => MaxShield >= 1 && Shield >= 1 && !ShieldIsFriendly;
    public EntityId ShieldCreatedByEffect { get; private set; }
    public int MaxShield { get; private set; }
    public int Shield { get; private set; }
    public AbilityType? ShieldSource { get; private set; }
    public int PoisonedExtraDmg { get; private set; }
    public int MarkedExtraDmg { get; private set; }
    public bool CanBlock { get; private set; }
    public int BlockChance { get; private set; }
    public int BlockChanceModification { get; private set; }
    public StatOverrideData BlockChanceOverride { get; } = new();
    public OrderedDictionary<EntityId, int> BlockChanceModifications { get; } = [];
    public OrderedDictionary<EntityId, int> BlockChanceAdditionalValues { get; } = [];
    public int BlockDamage { get; private set; }
    public int BlockDamageModification { get; private set; }
    public OrderedDictionary<EntityId, int> BlockDamageModifications { get; } = [];
    public OrderedDictionary<EntityId, int> BlockDamageAdditionalValues { get; } = [];
    public bool CanDealCriticalDamage { get; private set; }
    public int CriticalChance { get; private set; }
    public int CriticalChanceModification { get; private set; }
    public OrderedDictionary<EntityId, int> CriticalChanceModifications { get; } = [];
    public int CriticalDamage { get; private set; }
    public int CriticalDamageModification { get; private set; }
    public OrderedDictionary<EntityId, int> CriticalDamageModifications { get; } = [];
    public OrderedDictionary<AbilityVarOrConst, int> ActiveAbilityVariableModifications { get; } = [];
    public int ExtraHitsModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraHitsModifications { get; } = [];
    public int ExtraHitsMeleeModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraHitsMeleeModifications { get; } = [];
    public int ExtraPierceMeleeModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraPierceMeleeModifications { get; } = [];
    public int ExtraPierceRangedModification { get; private set; }
    public OrderedDictionary<EntityId, int> ExtraPierceRangedModifications { get; } = [];
    public int ExtraRange { get; private set; }
    public int Ammo => 0;

    public OrderedDictionary<EntityId, int> MaxArmorModifications { get; } = [];
    public OrderedDictionary<EntityId, int> ExtraMaxDamageModifications { get; } = [];
    public OrderedDictionary<EntityId, int> ExtraRangeModifications { get; } = [];
    public bool HasShield => MaxShield >= 1 && Shield > 0;
    public bool ShieldIsFriendly { get; private set; }
    public bool IsDeathPrevented { get; private set; }
    public bool ActionsAvailable { get; private set; }
    public bool PlayDeathAnimationOnHit { get; private set; } = true;

    /// <summary>The size of the squad; 1 for a single unit.</summary>
    public int InitialMembers { get; private set; }
    public int AliveMembers { get; private set; }

    public void UpdateStats(OrderedDictionary<TagKey, int> tags) { }
    public void UpdateHealthBar(bool maxHealthHasChanged) { }
    public void UpdateArmorBar(bool maxArmorHasChanged) { }
    public void UpdateFixedArmorHud() { }

    /// <summary>The scale of the whole battle has changed.</summary>
    public void UpdateFixedArmor() { }
    public void InitUi(int numMembers) { }
    public void UpdateCanBlock() { }
    public void UpdateActiveAbilityModification(AbilityVarOrConst type, int amount) { }
    public void RegisterStatChangeListener(IVisualUnitDataChangeListener listener) { }
    public void UnregisterStatChangeListener(IVisualUnitDataChangeListener listener) { }
    public void NotifyStatChangeListeners() { }

    /// <summary>A number that ability visuals keep with the unit.</summary>
    public void SetVisualStat(VisualUnitStat statType, int amount) { }
    public int GetVisualStat(VisualUnitStat statType) => 0;
    public int GetExtraHitsModification(bool isMelee) => ExtraHitsModification + (isMelee ? ExtraHitsMeleeModification : 0);
    public OrderedDictionary<EntityId, int> GetExtraHitsModifications(bool isMelee) => ExtraHitsModifications;
    public virtual bool IsDead() => false;
    public abstract bool IsDowned();
}
