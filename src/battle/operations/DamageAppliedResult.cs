/*
 * Carries the outcome of one hit. The constructor stores its arguments unchanged, and the
 * modifiers stay null until they are set separately. The total damage, the first-hit check and the
 * ability check are worked out from the fields at each read, so they follow later changes to them.
 */
namespace KalnBattle;

/// <summary>The damage that one hit has dealt.</summary>
public struct DamageAppliedResult(
    DamageType damageType, DamageProfileType damageProfileType, int hitIndex, bool isFirstDamagingHit, int healthDamage, int armorDamage, int shieldDamage,
    bool didBlock, bool didEvade, bool didCrit, bool didOverkill, bool isForceOverkill, bool isPreventLeftoverHits, List<EntityId>? failedBlockIds,
    DamageSource source, int initialDamage)
{
    public DamageType DamageType = damageType;
    public DamageProfileType DamageProfileType = damageProfileType;
    public int HealthDamage = healthDamage;
    public int ArmorDamage = armorDamage;
    public int ShieldDamage = shieldDamage;
    public bool DidBlock = didBlock;
    public bool DidEvade = didEvade;
    public bool DidCrit = didCrit;
    public bool DidOverkill = didOverkill;
    public bool IsForceOverkill = isForceOverkill;
    public bool IsPreventLeftoverHits = isPreventLeftoverHits;

    /// <summary>The place of the hit in its attack, from 0.</summary>
    public int HitIndex = hitIndex;

    /// <summary>
    /// Given by the creator and not derived from the index, so it can differ from IsFirstHit.
    /// </summary>
    public bool IsFirstDamagingHit = isFirstDamagingHit;
    public List<EntityId>? FailedBlockIds = failedBlockIds;
    public DamageSource Source = source;
    public int InitialDamage = initialDamage;

    /// <inheritdoc cref="DealDamageInfo.Modifiers"/>
    public List<DamageBonus>? Modifiers;

    /// <summary>
    /// Adds the three parts: 5 health, 3 armour and 2 shield make 10.
    /// </summary>
    public readonly int Damage => HealthDamage + ArmorDamage + ShieldDamage;
    public readonly bool IsFirstHit => HitIndex == 0;

    /// <inheritdoc cref="DamageSource.IsFromAnyAbility"/>
    public readonly bool IsFromAbility => Source.IsFromAnyAbility;
}
