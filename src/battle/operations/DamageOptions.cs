namespace KalnBattle;

/// <summary>The damage that one hit is about to deal.</summary>
public struct DealDamageInfo
{
    public int Damage;
    public DamageType DamageType;
    public DamageProfileType DamageProfileType;

    /// <summary>Whether the hit is not part of the current attack.</summary>
    public bool IsOutsideAttack;

    /// <summary>The place of the hit in its attack, from 0.</summary>
    public int HitIndex;

    public int? CappedDamage;
    public bool DidCrit;
    public bool ForceBlock;
    public bool PreventBlock;

    /// <summary>Whether damage that is left over after a kill is dropped.</summary>
    public bool PreventLeftoverHits;

    /// <summary>The blocks that failed earlier in the attack.</summary>
    public List<EntityId>? FailedBlockIds;

    public int PreviousHitsDamage;
    public bool ForceOverkill;
    public bool BypassArmor;

    /// <summary>Whether armour is damaged before health.</summary>
    public bool ArmorFirst;

    /// <summary>The defender's health when the hits began.</summary>
    public int? InitialHealth;

    public DamageSource Source;

    /// <summary>The hit's damage before critical damage and all modifiers.</summary>
    public int InitialDamage;

    /// <summary>The bonuses that changed the hit; null for damage that has none.</summary>
    public List<DamageBonus>? Modifiers;
}

/// <summary>How an ability deals damage without a weapon.</summary>
public struct AbilityDamageOptions
{
    public HitDamage Damage;

    /// <summary>The damage type; universal when null.</summary>
    public DamageType? DamageType;

    /// <summary>The damage profile; none when null.</summary>
    public DamageProfileType? DamageProfile;

    /// <summary>The number of hits; 1 when null.</summary>
    public int? Hits;

    /// <inheritdoc cref="DealDamageInfo.ArmorFirst"/>
    public bool ArmorFirst;

    /// <inheritdoc cref="DealDamageInfo.IsOutsideAttack"/>
    public bool IsOutsideAttack;

    public bool ForceOverkill;

    /// <inheritdoc cref="DealDamageInfo.PreventLeftoverHits"/>
    public bool PreventLeftoverHits;

    public List<EntityId>? FailedBlockIds;
    public int PreviousHitsDamage;

    /// <summary>The entity that is credited with a kill in place of the attacker.</summary>
    public EntityId? OverrideKillerId;

    public AbilityOrEffect? TriggeringAbility;
}

/// <summary>How the hits of an attack deal damage.</summary>
public struct AttackDamageOptions(HitDamage damage)
{
    public HitDamage Damage = damage;

    /// <summary>The damage profile; physical when null.</summary>
    public DamageProfileType? DamageProfile;

    /// <summary>The number of the weapon's hits; 1 when null.</summary>
    public int? WeaponHits;

    /// <summary>The highest damage of each hit.</summary>
    public int? Max;

    public bool BypassArmor;

    /// <summary>Whether effects can't change the number of hits.</summary>
    public bool BypassHitModifiers;

    public bool PreventCrit;
    public bool PreventBlock;
    public bool ForceOverkill;
    public bool ForceCrit;

    /// <inheritdoc cref="DealDamageInfo.PreventLeftoverHits"/>
    public bool PreventLeftoverHits;

    /// <inheritdoc cref="DealDamageInfo.IsOutsideAttack"/>
    public bool IsOutsideAttack;

    /// <summary>Whether the damage is spread into a range.</summary>
    public bool UseDamageSpread;

    /// <summary>The blocks that failed earlier in the attack. Set anew before every hit.</summary>
    public List<EntityId>? FailedBlockIds;

    /// <summary>The damage of the earlier hits. Set anew before every hit.</summary>
    public int PreviousHitsDamage;

    /// <inheritdoc cref="AbilityDamageOptions.OverrideKillerId"/>
    public EntityId? OverrideKillerId;

    /// <summary>Whether the hits that effects add are left out.</summary>
    public bool ExcludeAdditionalHits;

    public AbilityOrEffect? TriggeringAbility;

    /// <summary>The effect that added these hits.</summary>
    public EffectType? AdditionalHitSource;
}

/// <summary>The abilities behind an attack. They are given both when it starts and when it ends.</summary>
public struct AttackOptions
{
    public AbilityOrEffect SourceAbility;
    public AbilityOrEffect ParentAbility;
}

public struct DirectBehaviourOptions
{
    public bool ForceOverkill;

    /// <summary>Whether the damage may kill more than one member of a squad.</summary>
    public bool HitsMultipleMembers;

    public int HitIndex;
}
