/*
 * Decides whether an attack is melee or ranged, and which weapon a unit uses for it. The range
 * type comes from the ability or from the ability behind an effect, and a normal attack is settled
 * by adjacency alone. The weapon choices for a default attack pick melee or ranged first and then
 * go through FindWeapon, which filters the unit's weapons and selects by predicted damage or by
 * range. Hit counts are passed on to the damage prediction. A weapon result can be empty, so
 * callers must check it before use.
 */
using KalnCore;

namespace KalnBattle;

// Melee and ranged attacks, weapons and hits
public partial class BattleQuery
{
    /// <summary>
    /// Not the exact opposite of IsRangedAttack: for the type None both return false. A range type
    /// that is not listed throws, so a new one must be added to both methods.
    /// </summary>
    public bool IsMeleeAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity? target) => GetAttackRangeType(abilityType) switch
    {
        AttackRangeType.None or AttackRangeType.Ranged => false,
        AttackRangeType.Melee => true,
        AttackRangeType.Normal => AreUnitsInMelee(casterPosition, target),
        var other => throw new NotImplementedException(other.ToString()),
    };

    public bool IsRangedAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity? target) => GetAttackRangeType(abilityType) switch
    {
        AttackRangeType.None or AttackRangeType.Melee => false,
        AttackRangeType.Ranged => true,
        AttackRangeType.Normal => !AreUnitsInMelee(casterPosition, target),
        var other => throw new NotImplementedException(other.ToString()),
    };

    public bool AreUnitsInMelee(IEntity caster, IEntity target) => AreEntitiesAdjacent(caster, target);
    public bool AreUnitsInMelee(List<IEntity>? casterTiles, IEntity? target) => AreEntitiesAdjacent(casterTiles, target);
    /// <summary>
    /// A position without tiles is treated as an empty list.
    /// </summary>
    public bool AreUnitsInMelee(UnitPosition casterPosition, IEntity? target) => AreEntitiesAdjacent(casterPosition.Tiles ?? [], target);

    public bool AreUnitsInMelee(UnitPosition casterPosition, UnitPosition targetPosition) =>
        AreEntitiesAdjacent(casterPosition.Tiles ?? [], targetPosition.Tiles ?? []);

    /// <summary>
    /// The first source that is set decides, in the order active ability, triggered ability,
    /// effect. An effect has no range type of its own and takes that of its source ability.
    /// </summary>
    public AttackRangeType GetAttackRangeType(AbilityOrEffect? abilityOrEffect)
    {
        if (abilityOrEffect is not { } source) return AttackRangeType.None;
        if (source.ActiveAbility is { } active) return GetActiveAbilityImpl(active).GetAttackRangeType();
        if (source.TriggeredAbility is { } triggered) return GetAttackRangeType(triggered);
        return source.Effect is { } effect ? GetAttackRangeType(GetEffectImpl(effect).SourceAbility) : AttackRangeType.None;
    }

    /// <summary>
    /// The default is a new object that is not stored in the match state, so changes made to it do
    /// not become the current attack.
    /// </summary>
    public OngoingAttack GetCurrentAttackOrDefault() => _state.GetCurrentAttack() ?? GetDefaultAttack();
    public OngoingAttack GetDefaultAttack() => new();

    public int GetAttackHits(IEntity attacker, IEntity target, AbilityOrEffect currentAbility, int attackWeaponHits) =>
        GetAttackHits(attacker, target, new AbilityExecutionContext { Current = currentAbility }, attackWeaponHits);

    public int GetAttackHits(IEntity attacker, IEntity target, AbilityExecutionContext context, int attackWeaponHits) =>
        _damagePrediction.GetAttackHits(attacker, target, context, attackWeaponHits);

    public int GetDefaultAttackHits(IEntity attacker, int attackWeaponHits, bool isMelee) =>
        _damagePrediction.GetDefaultAttackHits(attacker, attackWeaponHits, isMelee);

    /// <summary>The range of the unit's farthest weapon: 1 for a melee weapon, 0 for an unknown or unarmed unit.</summary>
    public int GetUnitMaxRange(string unitId)
    {
        int range = 0;
        foreach (var weapon in GetUnitConfig(unitId)?.Weapons ?? []) range = Math.Max(range, weapon.Range ?? 1);
        return range;
    }

    /// <summary>
    /// Reads the configuration, not the unit in battle, and takes the first ranged weapon listed.
    /// </summary>
    public WeaponProfile? GetRangedWeaponProfileFromConfig(string unitId) => GetUnitConfig(unitId)?.Weapons.Find(weapon => weapon.IsRanged);

    /// <summary>The ranged weapon, if there is one and no enemy is so close that the unit must fight in melee; otherwise the melee weapon.</summary>
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity> attackerTiles)
    {
        bool prefersMelee = _attack.ShouldApplyRangedInMelee(attacker, attackerTiles, ignoreTrait: true);
        var weapon = FindWeapon(attacker, ranged: !prefersMelee);
        // Falls back to the other kind, so a unit with only one kind of weapon still gets it. The
        // result is empty only if the attacker is no unit or has no weapon at all.
        return weapon.HasValue() ? weapon : FindWeapon(attacker, ranged: prefersMelee);
    }

    /// <summary>
    /// Here the target's distance matters and there is no fallback: a unit that is not adjacent
    /// needs a ranged weapon that reaches the target, or the result is empty.
    /// </summary>
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity? attacker, List<IEntity>? attackerTiles, IEntity? target) =>
        AreUnitsInMelee(attackerTiles, target)
            ? FindWeapon(attacker, ranged: false, minimumRange: null, attackerTiles, target)
            : FindWeapon(attacker, ranged: true, GetDistance(target, attackerTiles), attackerTiles, target);

    /// <summary>
    /// Looks at adjacency only; whether the chosen ranged weapon reaches the target tiles is not
    /// checked.
    /// </summary>
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity>? attackerTiles, List<IEntity> targetTiles) =>
        FindWeapon(attacker, ranged: !AreEntitiesAdjacent(attackerTiles, targetTiles));

    public NullableRef<WeaponProfile> FindWeapon(IEntity unit, bool ranged) => FindWeapon(unit, ranged, minimumRange: null, position: null, target: null);
    public NullableRef<WeaponProfile> FindMeleeWeapon(IEntity unit) => FindWeapon(unit, ranged: false);
    public NullableRef<WeaponProfile> FindRangedWeapon(IEntity unit) => FindWeapon(unit, ranged: true);

    /// <summary>The weapon with the best hits and armour piercing, regardless of the target.</summary>
    public NullableRef<WeaponProfile> GetBestWeapon(IEntity unit)
    {
        if (!unit.IsUnit()) return NullableRef<WeaponProfile>.Null;
        WeaponProfile? best = null;
        int bestScore = 0;
        foreach (var weapon in unit.GetComponent<WeaponsComponent>().Weapons)
        {
            // A weapon without a known damage profile is scored by its hits alone. With ratios of
            // 20 and 25, three hits score 60 and beat two hits with 50.
            int score = weapon.Hits * (_damageProfiles.TryGetValue(weapon.DamageProfileType, out var profile) ? profile.PiercingDamageRatio : 1);
            // The null check lets the first weapon in even with a score of 0; among equals the
            // earlier one stays.
            if (best == null || score > bestScore) (best, bestScore) = (weapon, score);
        }
        return best;
    }

    /// <summary>
    /// A recorded charge counts only while the two are still adjacent.
    /// </summary>
    public bool IsCharging(IEntity caster, IEntity target) =>
        AreUnitsInMelee(caster, target) && caster.TryGetComponent(out UnitComponent? unit) && unit.ChargedEntities.Contains(target.Id);

    /// <summary>Whether the caster would charge at the target by moving to the tile.</summary>
    public bool WillBeCharging(IEntity caster, IEntity? fromTile, IEntity target)
    {
        var playerId = caster.GetCurrentOwnerEntityId();
        if (!GetAdjacentEnemies(fromTile, playerId).Contains(target)) return false;
        var position = caster.GetUnitPosition(_state);
        // Moving counts as a charge only if the target is not adjacent already. A caster that has
        // no position yet always passes this step.
        return position.IsEmpty() || !GetAdjacentEnemies(position, playerId).Contains(target);
    }

    /// <summary>
    /// Merges the types of all parts of the ability into one, starting from None. A type that
    /// overrides the current one replaces it, and an equal or overridden one is ignored. Two
    /// different types of which neither overrides the other throw.
    /// </summary>
    private AttackRangeType GetAttackRangeType(TriggeredAbilityType abilityType)
    {
        var combined = AttackRangeType.None;
        foreach (var part in GetTriggeredAbilityImpl(abilityType))
        {
            var type = part.GetAttackRangeType();
            if (type == combined || combined.Overrides(type)) continue;
            combined = type.Overrides(combined)
                ? type : throw new InvalidOperationException("Inconsistent AttackRangeType definition for ability " + abilityType);
        }
        return combined;
    }

    /// <param name="minimumRange">The range that the weapon needs. Without it, a weapon counts even when no target is in reach.</param>
    /// <param name="target">The weapon with the highest damage to this target is chosen; without a target, the one with the longest range.</param>
    private NullableRef<WeaponProfile> FindWeapon(IEntity? unit, bool ranged, int? minimumRange, List<IEntity>? position, IEntity? target)
    {
        if (!unit.IsUnit()) return NullableRef<WeaponProfile>.Null;
        int extraRange = unit.GetExtraRange();
        var candidates = ListPool<WeaponProfile>.Get();
        var weapons = unit.GetComponent<WeaponsComponent>().Weapons;
        for (int i = 0; i < weapons.Count; i++)
        {
            var weapon = weapons[i];
            // The negation matters: a comparison with null is false, so a weapon without a range,
            // or a call without a minimum, passes. Turned into >=, it would drop both. With range
            // 2, extra range 1 and minimum 4, 3 < 4 holds and the weapon is left out.
            if (weapon.IsRanged == ranged && !(weapon.Range + extraRange < minimumRange)) candidates.Add(weapon);
        }
        // A single candidate is taken without predicting any damage. The choice must be made
        // before the list goes back to the pool.
        var found = candidates.Count < 2 ? candidates.Count == 0 ? null : candidates[0]
            : target == null ? SelectLongestRange(candidates)
            : SelectBestDamage(unit, position == null ? unit.GetUnitPosition(_state) : new(position), target.GetUnit(_state), candidates);
        candidates.ReturnToPool();
        return found;
    }

    private static WeaponProfile? SelectLongestRange(List<WeaponProfile> weapons)
    {
        WeaponProfile? best = null;
        int bestRange = 0;
        foreach (var weapon in weapons)
        {
            // Among equal ranges the last weapon wins, and equality also lets in a first weapon
            // with range 0. The unit's extra range is the same for all its weapons and can be
            // ignored here.
            if ((weapon.Range ?? 0) >= bestRange) (best, bestRange) = (weapon, weapon.Range ?? 0);
        }
        return best;
    }

    private WeaponProfile? SelectBestDamage(IEntity attacker, UnitPosition position, IEntity? target, List<WeaponProfile> weapons)
    {
        // The target may be a tile on which no unit stands; then there is nothing to predict.
        if (target == null) return null;
        int damage = attacker.GetStat(StatType.Attack, StatPart.Current);
        WeaponProfile? best = null;
        Fix64 bestDamage = 0;
        foreach (var weapon in weapons)
        {
            var predicted = GetMultiHitAttackPrediction(
                attacker, target, position, attacker.GetNormalAttackType(), damage, weapon.DamageProfileType, weapon.Hits).CalculateProbabilisticDamage();
            // The first weapon is accepted even if it is predicted to do no damage; later ones
            // must be strictly better.
            if (best == null || predicted > bestDamage) (best, bestDamage) = (weapon, predicted);
        }
        return best;
    }
}
