namespace KalnBattle;

/// <summary>Damage about to be dealt by one hit.</summary>
public struct DealDamageInfo
{
    public int Damage;
    public DamageType DamageType;
    public DamageProfileType DamageProfileType;

    /// <summary>Not part of the attack in progress.</summary>
    public bool IsOutsideAttack;

    /// <summary>The place of the hit in its attack, from 0.</summary>
    public int HitIndex;

    public int? CappedDamage;
    public bool DidCrit;
    public bool ForceBlock;
    public bool PreventBlock;

    /// <summary>Damage left over by a kill is not kept.</summary>
    public bool PreventLeftoverHits;

    /// <summary>Blocks that failed already during the attack.</summary>
    public List<EntityId>? FailedBlockIds;

    public int PreviousHitsDamage;
    public bool ForceOverkill;
    public bool BypassArmor;

    /// <summary>Armour is damaged before health.</summary>
    public bool ArmorFirst;

    /// <summary>The defender's health when the hits began.</summary>
    public int? InitialHealth;

    public DamageSource Source;

    /// <summary>The hit's damage before critical damage and all modifiers.</summary>
    public int InitialDamage;

    /// <summary>What shaped the hit; none where nothing could.</summary>
    public List<DamageBonus>? Modifiers;
}

/// <summary>How an ability deals damage that is not a weapon's.</summary>
public struct AbilityDamageOptions
{
    public HitDamage Damage;

    /// <summary>Universal when absent.</summary>
    public DamageType? DamageType;

    /// <summary>None when absent.</summary>
    public DamageProfileType? DamageProfile;

    /// <summary>1 when absent.</summary>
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

    /// <summary>Who is credited with a kill in place of the attacker.</summary>
    public EntityId? OverrideKillerId;

    public AbilityOrEffect? TriggeringAbility;
}

/// <summary>How the hits of an attack deal damage.</summary>
public struct AttackDamageOptions(HitDamage damage)
{
    public HitDamage Damage = damage;

    /// <summary>Physical when absent.</summary>
    public DamageProfileType? DamageProfile;

    /// <summary>1 when absent.</summary>
    public int? WeaponHits;

    /// <summary>The greatest damage of each hit.</summary>
    public int? Max;

    public bool BypassArmor;

    /// <summary>The number of hits is the weapon's, whatever effects say.</summary>
    public bool BypassHitModifiers;

    public bool PreventCrit;
    public bool PreventBlock;
    public bool ForceOverkill;
    public bool ForceCrit;

    /// <inheritdoc cref="DealDamageInfo.PreventLeftoverHits"/>
    public bool PreventLeftoverHits;

    /// <inheritdoc cref="DealDamageInfo.IsOutsideAttack"/>
    public bool IsOutsideAttack;

    /// <summary>Spreads the damage into a range.</summary>
    public bool UseDamageSpread;

    /// <summary>Blocks that failed already during the attack; set anew before every hit.</summary>
    public List<EntityId>? FailedBlockIds;

    /// <summary>Set anew before every hit.</summary>
    public int PreviousHitsDamage;

    /// <inheritdoc cref="AbilityDamageOptions.OverrideKillerId"/>
    public EntityId? OverrideKillerId;

    /// <summary>The hits that effects add are left out.</summary>
    public bool ExcludeAdditionalHits;

    public AbilityOrEffect? TriggeringAbility;

    /// <summary>The effect that added these hits.</summary>
    public EffectType? AdditionalHitSource;
}

/// <summary>The abilities behind an attack, given when it starts and when it ends.</summary>
public struct AttackOptions
{
    public AbilityOrEffect SourceAbility;
    public AbilityOrEffect ParentAbility;
}

public struct DirectBehaviourOptions
{
    public bool ForceOverkill;

    /// <summary>The damage may kill more than one member of a squad.</summary>
    public bool HitsMultipleMembers;

    public int HitIndex;
}
