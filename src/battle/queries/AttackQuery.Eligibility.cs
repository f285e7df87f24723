/*
 * Answers whether an entity can be healed, repaired, stolen from, or have its armor restored or an
 * ability reset. Healing and repair exclude each other through IsMechanical, and both use the
 * internal helpers for lost health, negative effects and the squad limit. The methods only answer
 * and change nothing.
 */
namespace KalnBattle;

// Whether an entity can be healed, repaired, stolen from, and so on
public partial class AttackQuery
{
    /// <summary>
    /// A unit with full health also qualifies if effects are to be removed and it has a negative
    /// one. The squad limit counts only for the UnitMember scope, where lost members are not
    /// brought back into the calculation.
    /// </summary>
    public bool EntityCanBeHealed(IEntity entity, HealScope scope, bool removeEffects) =>
        !entity.IsMachine()
        && (IsDamagedUnit(entity) || removeEffects && HasNegativeUnitEffect(entity))
        && !entity.HasHealBlockers()
        && !(scope == HealScope.UnitMember && IsAtGroupUnitHealLimit(entity))
        && !entity.HasTrait(UnitTrait.Object)
        && !entity.HasTrait(UnitTrait.NonHealable)
        && !entity.IsMechanical()
        && !entity.HasEnemyShield();

    /// <summary>
    /// With hasStatsMissing false, the need for damage, missing armor or a negative effect is
    /// dropped altogether, and only the blockers and the mechanical trait decide.
    /// </summary>
    public bool EntityCanBeRepaired(IEntity entity, HealScope scope, bool hasStatsMissing, bool removeEffects) =>
        !entity.IsMachine()
        && (!hasStatsMissing || IsDamagedUnit(entity) || HasArmorMissing(entity) || removeEffects && HasNegativeUnitEffect(entity))
        && !entity.HasHealBlockers()
        && entity.IsMechanical()
        && !entity.HasEnemyShield()
        && !(scope == HealScope.UnitMember && IsAtGroupUnitHealLimit(entity));

    public bool EntityCanHaveArmorRestored(IEntity entity) => HasArmorMissing(entity) && !entity.HasEnemyShield();
    public bool EntityCanBeStolenFrom(IEntity entity) => !entity.HasShield();

    /// <summary>
    /// One ability that is used up and can be reset is enough. An entity without active abilities
    /// gives false.
    /// </summary>
    public bool EntityCanHaveActiveAbilityReset(IEntity entity)
    {
        if (entity.HasEnemyShield() || !entity.TryGetComponent(out ActiveAbilityComponent? abilities)) return false;
        foreach (var entry in abilities.Abilities)
        {
            if (!entry.CanStillBeUsed && _abilities.GetActive(entry.AbilityName).CanBeReset()) return true;
        }
        return false;
    }

    public bool ShouldApplyRangedInMelee(IEntity attacker, List<IEntity> attackerTiles, bool ignoreTrait) =>
        DamageCalculations.ShouldApplyRangedInMelee(attacker, attackerTiles, _state, ignoreTrait);

    /// <summary>Whether the unit has lost health. A boss is compared with its initial health.</summary>
    internal bool IsDamagedUnit(IEntity? entity)
    {
        if (!entity.IsUnit()) return false;
        var health = entity.GetComponent<HealthComponent>();
        return entity.IsBoss() ? health.RemainingValue < health.InitialValue : health.IsWounded();
    }

    /// <summary>Whether all living members of a squad have full health.</summary>
    internal bool IsAtGroupUnitHealLimit(IEntity entity)
    {
        // A single unit is never at the limit, so this check does not stop its healing.
        if (!entity.TryGetComponent(out NumberOfMembersComponent? component) || component.InitialValue is var members && members < 2) return false;
        int initial = entity.GetComponent<HealthComponent>().InitialValue, health = entity.GetStat(StatType.Health, StatPart.Current);
        // Current health gives the number of living members, and that number gives the most health
        // they can have together. A squad that has lost members can therefore be at the limit
        // while its total is still below the initial value.
        int alive = DamageCalculations.GetGroupUnitRemainingMemberCount(initial, members, health);
        return health >= DamageCalculations.GetGroupUnitMaxHealthWithRemainingMembers(initial, members, alive);
    }

    internal bool HasArmorMissing(IEntity entity) => entity.GetStat(StatType.Armor, StatPart.Missing) > 0;

    /// <summary>
    /// An entity without a UnitComponent counts as free of negative effects.
    /// </summary>
    internal bool HasNegativeUnitEffect(IEntity entity) =>
        entity.TryGetComponent(out UnitComponent? component) && component.NegativeUnitEffects.Count > 0;
}
