/*
 * Works out the numbers of an attack: block, evasion and critical hits, the spread of damage, the
 * shares that armour and shield absorb, and the modifiers of both sides. Init has to run first,
 * because it supplies the configuration, the state and the random numbers. The two prediction
 * methods gather bonuses from active effects, stats and positions into DamageModifiers, whose
 * values the methods for base damage and capped modifiers can then apply. Random numbers are drawn
 * only in the ApplyRandom methods, so the other calculations leave the sequence untouched.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public partial class DamageCalculations : BaseCalculations, IDamageCalculations
{
    /// <summary>
    /// The filter for the effects that the attacker's prediction asks. A further kind of bonus
    /// queried there has to be added here too, or a BaseEffect that offers only that kind is left
    /// out.
    /// </summary>
    private const BaseEffect.Hooks AttackBonuses =
        BaseEffect.Hooks.CreateEffectDamageBonusForAttack | BaseEffect.Hooks.CreateEffectCappedDamageBonusForAttack | BaseEffect.Hooks.PiercingBonusForAttack;
    private const BaseEffect.Hooks DefenseBonuses =
        BaseEffect.Hooks.CreateEffectDamageMalusForDefense | BaseEffect.Hooks.CreateEffectCappedDamageMalusForDefense;

    private DamageConfiguration _configuration = null!;
    private IPseudoRNG _random = null!;
    private IMatchState _state = null!;
    private IEffectsQuery _effectsQuery = null!;
    private IMovementQuery _movementQuery = null!;
    /// <summary>
    /// The three shares are percentages turned into fractions once, in Init. The class, elevation,
    /// melee and trench percentages are read from the configuration at each use instead.
    /// </summary>
    private Fix64 _damageSpread;
    private Fix64 _armorShare;
    private Fix64 _knockbackShare;

    public void Init(DamageConfiguration configuration, IPseudoRNG random, IMatchState state, IEffectsQuery effectsQuery, IMovementQuery movementQuery)
    {
        _configuration = configuration;
        _random = random;
        _state = state;
        _effectsQuery = effectsQuery;
        _movementQuery = movementQuery;
        _damageSpread = configuration.DamageSpreadPercentage.Pct();
        _armorShare = configuration.ArmorPercentage.Pct();
        _knockbackShare = configuration.KnockbackPercentage.Pct();
    }

    /// <summary>
    /// Lists the blocks that can still be tried against a hit, strongest first. The list is empty
    /// when a friend hits a shield that an enemy put on the defender.
    /// </summary>
    public List<BlockChanceInfo> CalculateBlockChances(IEntity attacker, IEntity defender, List<EntityId>? failedBlockIds)
    {
        var chances = new List<BlockChanceInfo>();
        if (FriendIsAttackingEnemyShield(attacker, defender)) return chances;
        var isWeak = defender.ColorWeaknessApplies(attacker);
        foreach (var entry in defender.GetMultiValueStat(StatType.BlockChance))
        {
            // Blocks that failed before are left out, so passing on the collected ids keeps them
            // from being tried again.
            if (entry.Value == 0 || failedBlockIds?.Contains(entry.Id) == true) continue;
            // Colour weakness doubles the chance up to 100: 30 becomes 60, and 70 becomes 100.
            var chance = new BlockChanceInfo(entry.Id, isWeak ? Math.Min(100, 2 * entry.Value) : entry.Value, defender.GetBlockDamageForBlockChance(entry));
            // The strongest blocks come first. Equally strong ones keep the order of the stat, which is the same on every machine.
            var index = chances.Count;
            while (index > 0 && chances[index - 1].BlockDamage < chance.BlockDamage) index--;
            // Block damages of 5, 9 and 9 in the stat end up as 9, 9, 5.
            chances.Insert(index, chance);
        }
        return chances;
    }

    public int CalculateEvasionChance(IEntity attacker, IEntity defender) =>
        FriendIsAttackingEnemyShield(attacker, defender) ? 0 : defender.GetStat(StatType.EvasionChance, StatPart.Current);

    /// <summary>
    /// Tries the blocks in list order and stops at the first success, so at most one block reduces
    /// the hit. If a block of 9 fails and the next of 5 succeeds, 20 damage becomes 15 and the id
    /// of the first is reported as failed.
    /// </summary>
    public BlockDamageInfo ApplyRandomBlockDamage(List<BlockChanceInfo> blockChances, int currentDamage)
    {
        var result = new BlockDamageInfo { Damage = currentDamage };
        foreach (var (id, chance, blockDamage) in blockChances)
        {
            // Such an entry takes no random number and doesn't count as a failed block.
            if (blockDamage <= 0 || chance <= 0) continue;
            if (_random.NextBlock(chance))
            {
                result.Damage = ApplyBlockDamage(blockDamage, currentDamage);
                result.DidBlock = true;
                break;
            }
            result.AddFailedBlockId(id);
        }
        return result;
    }

    /// <summary>
    /// A successful evasion is reported through DidBlock, with no damage set. A chance of 0 draws
    /// no random number, which keeps the sequence the same as without the check.
    /// </summary>
    public BlockDamageInfo ApplyRandomEvasion(int evasionChance, int currentDamage, IEntity attacker, IEntity defender) =>
        evasionChance > 0 && _random.NextBlock(evasionChance) ? new() { DidBlock = true } : new() { Damage = currentDamage };

    /// <summary>
    /// As with evasion, the generator is asked only when the chance is above 0.
    /// </summary>
    public CritDamageInfo ApplyRandomCritDamage(int critChance, int critDamage, int currentDamage, IEntity attacker, IEntity defender) =>
        critChance > 0 && _random.NextCritical(critChance) ? new(ApplyCritDamage(critDamage, currentDamage, defender), true) : new(currentDamage, false);

    /// <summary>
    /// Counts on the order from CalculateBlockChances: the first entry is the strongest block. It
    /// is applied without a draw, and a null or empty list blocks nothing.
    /// </summary>
    public int ApplyBlockDamage(List<BlockChanceInfo> blockChances, int currentDamage) =>
        ApplyBlockDamage(blockChances is { Count: > 0 } ? blockChances[0].BlockDamage : 0, currentDamage);

    /// <summary>
    /// Stops at 0, so a block of 20 against 12 damage doesn't turn into healing.
    /// </summary>
    public virtual int ApplyBlockDamage(int blockDamage, int currentDamage) => Math.Max(0, currentDamage - blockDamage);

    /// <summary>
    /// Against an impervious defender a critical hit replaces the damage with all that the unit has
    /// left: 30 health, 10 armour and 5 shield give 45. Against others the critical damage is
    /// added.
    /// </summary>
    public int ApplyCritDamage(int critDamage, int currentDamage, IEntity defender) => defender.HasTrait(UnitTrait.Impervious)
        ? defender.GetStat(StatType.Health, StatPart.Current) + defender.GetStat(StatType.Armor, StatPart.Current) + defender.GetStat(StatType.Shield, StatPart.Current)
        : currentDamage + critDamage;

    /// <summary>
    /// Both stats have to be above 0, since a chance without extra damage would change nothing.
    /// </summary>
    public bool CouldCrit(IEntity attacker) =>
        attacker.GetStat(StatType.CriticalChance, StatPart.Current) > 0 && attacker.GetStat(StatType.CriticalDamage, StatPart.Current) > 0;

    /// <summary>
    /// The spread is rounded before it is used, so whole damage gets limits equally far on both
    /// sides: 10 with 25 percent gives a spread of 3 and a range from 7 to 13.
    /// </summary>
    public virtual Fix64 CalculateDamageSpread(Fix64 damage) => Fix64.RoundAwayFromZero(damage * _damageSpread);
    public Fix64 CalculateMinDamage(Fix64 damage) => Fix64.RoundAwayFromZero(damage - CalculateDamageSpread(damage));
    public Fix64 CalculateMaxDamage(Fix64 damage) => Fix64.RoundAwayFromZero(damage + CalculateDamageSpread(damage));
    /// <summary>
    /// Rounded up, so a share above 0 costs a unit with health at least 1: 25 health at 10 percent
    /// gives 3.
    /// </summary>
    public int CalculateKnockbackDamage(Fix64 initialHealth) => (int)Fix64.Ceiling(initialHealth * _knockbackShare);

    /// <summary>
    /// The armour's share is rounded up and then limited to what is left: 15 damage at 50 percent
    /// gives 8, but only 5 with 5 armour remaining.
    /// </summary>
    public int CalculateDamageBlockedByArmor(int remainingArmor, Fix64 damage) =>
        EnsureArmorDamageNotGreaterRemaining(remainingArmor, Fix64.Ceiling(damage * _armorShare));

    /// <summary>The damage that the shield absorbs. A friend's hit on a shield that an enemy put on the unit never goes beyond the shield, however little of it is left.</summary>
    public int CalculateDamageBlockedByShield(int remainingShield, Fix64 damage, IEntity attacker, IEntity defender) =>
        FriendIsAttackingEnemyShield(attacker, defender) ? (int)damage : Math.Min(remainingShield, (int)damage);

    public int EnsureArmorDamageNotGreaterRemaining(int remainingArmor, Fix64 armorDamage) => Math.Min(remainingArmor, (int)armorDamage);

    /// <summary>
    /// Collects what the attacker's side changes, first from effects in the order they came into
    /// play, then from class, elevation, melee and trench. The trench counts here although it
    /// protects the defender.
    /// </summary>
    public DamageModifiers CalculateAttackerModifiersForPrediction(IMatchState state, AbilityEntities entities)
    {
        var modifiers = DamageModifiers.Empty();
        var (attacker, defender) = (entities.Caster, entities.Target);
        // The attacker's attack stat contains these changes already, so they are only displayed.
        if (attacker.GetStatComponent(StatType.Attack) is { } attack)
            modifiers.DamageBonusesForInfo.AddRange(CalculateModifiersFromStatModifications(attack, negatesDamage: false, state));

        using (var effects = EffectOnTarget.FindActive(state, _effectsQuery, AttackBonuses))
        {
            var asked = entities;
            foreach (var (effect, action, owner) in effects)
            {
                (asked.Owner, asked.Effect) = (owner, effect);
                if (action.DamageBonusForAttack(asked) is { } bonus)
                {
                    // The effect type is stamped on a copy of the bonus, so the effects needn't
                    // fill it in themselves.
                    Add(ref modifiers, bonus with { Effect = effect.GetEffectType() });
                    modifiers.IgnoreArmor += bonus.IgnoreArmor ?? 0;
                    // Ignored armour and piercing add up over the effects, but an override
                    // replaces the earlier one, so the last effect in play wins.
                    if (bonus.Override is { } damage) modifiers.Override = damage;
                }
                if (action.CappedDamageBonusForAttack(asked) is { } capped) Add(ref modifiers, capped with { Effect = effect.GetEffectType() });
                // Piercing has to stay the last query of the loop, because this jump would skip
                // anything placed after it.
                if (action.PiercingBonusForAttack(asked) is not { } piercing) continue;
                modifiers.Piercing += piercing.Amount;
                // A piercing bonus has no DamageBonus of its own, so one is built to display it.
                modifiers.DamageBonusesForInfo.Add(new() { ModifierSourceType = DamageModifierSource.Effect, Piercing = piercing.Amount, Effect = effect.GetEffectType() });
            }
        }

        Add(ref modifiers, CalculateClassBonusModifier(attacker, defender));
        Add(ref modifiers, CalculateElevationBonusModifier(attacker, entities.CasterTile, defender, state));
        Add(ref modifiers, CalculateRangedInMeleeReduction(attacker, entities.CasterTiles, state));
        Add(ref modifiers, CalculateTrenchReduction(attacker, entities.CasterTile, defender, entities.CurrentAbilityOrEffect));
        return modifiers;
    }

    /// <summary>
    /// Collects what the defender's side changes. Unlike the attack stat, changes of the defence
    /// stat are added as real modifiers and not only displayed.
    /// </summary>
    public DamageModifiers CalculateDefenderModifiersForPrediction(IMatchState state, AbilityEntities entities)
    {
        var modifiers = DamageModifiers.Empty();
        if (entities.Target.GetStatComponent(StatType.Defense) is { } defense)
        {
            // The sign is turned because more defence means less damage: a change of +20 becomes
            // -20 percent, a factor of 0.8.
            foreach (var bonus in CalculateModifiersFromStatModifications(defense, negatesDamage: true, state)) Add(ref modifiers, bonus);
        }

        using var effects = EffectOnTarget.FindActive(state, _effectsQuery, DefenseBonuses);
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect) = (owner, effect);
            if (action.DamageMalusForDefense(entities) is { } malus) Add(ref modifiers, malus with { Effect = effect.GetEffectType() });
            if (action.CappedDamageMalusForDefense(entities) is { } capped) Add(ref modifiers, capped with { Effect = effect.GetEffectType() });
        }
        return modifiers;
    }

    /// <summary>Applies the multiplier. A hit with any damage deals at least 1.</summary>
    public Fix64 CalculateBaseDamageWithModifiers(Fix64 baseDamage, Fix64 multiplier)
    {
        var damage = baseDamage * multiplier;
        // 1 damage at a factor of 0.4 is raised to 1, while a factor of 0 or below gives 0.
        return damage <= 0 ? 0 : damage < 1 ? 1 : Fix64.RoundAwayFromZero(damage);
    }

    /// <summary>
    /// Each change is taken from the base damage and not from the running total, so the order
    /// doesn't matter. With base 100, a modifier of 0.5 capped at 20 and one of -0.1 capped at 30
    /// give 100 + 20 - 10 = 110.
    /// </summary>
    public Fix64 CalculateCappedModifiers(DamageModifiers modifiers, Fix64 baseDamage)
    {
        var damage = baseDamage;
        foreach (var (modifier, cap) in modifiers.CappedModifiers) damage += Fix64.Clamp(Fix64.RoundAwayFromZero(baseDamage * modifier), -cap, cap);
        return damage;
    }

    /// <summary>The damage profile after all effects have changed it. Each effect gets the profile that the earlier ones left.</summary>
    public DamageProfileType AdjustDamageProfileType(AbilityEntities entities)
    {
        var profile = entities.DamageProfile ?? DamageProfileType.None;
        using var effects = EffectOnTarget.FindActive(_state, _effectsQuery, BaseEffect.Hooks.CreateOverrideDamageProfile);
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect, entities.DamageProfile) = (owner, effect, profile);
            // An effect that returns null leaves the profile as it is.
            profile = action.GetOverrideDamageProfile(entities, effect) ?? profile;
        }
        return profile;
    }

    public virtual DamageBonus CalculateClassBonusModifier(IEntity attacker, IEntity defender)
    {
        var bonus = new DamageBonus { ModifierSourceType = DamageModifierSource.Class };
        // Without a unit component on both sides the multiplier stays null, which means no bonus.
        if (attacker.GetBaseUnitComponent() is not { } attacking || defender.GetBaseUnitComponent() is not { } defending) return bonus;
        // A shield that an enemy put on the defender hides its class, so no advantage over that
        // class applies.
        var defendingClass = defender.HasEnemyShield() ? UnitClass.NONE : defending.Class;
        if (StaticBattleRules.Class.StrongAgainst(attacking.Class) == defendingClass)
        {
            // The affinity bonus takes the place of the class bonus and isn't added to it.
            // Opposing affinities alone, without the class advantage, give nothing.
            bonus.Multiplier = StaticBattleRules.Affinity.IsOpposing(attacking.Affinity, defending.Affinity)
                ? _configuration.AffinityBonus : _configuration.ClassBonus;
        }
        return bonus;
    }

    public virtual DamageBonus CalculateElevationBonusModifier(IEntity attacker, IEntity? attackerTile, IEntity defender, IMatchState state)
    {
        var bonus = new DamageBonus { ModifierSourceType = DamageModifierSource.Elevation };
        // The defender has to stand strictly lower, and the bonus is the same for one level or
        // three. It is lost when either unit is in a trench.
        if (attackerTile != null && defender.GetMainTile(state) is { } defenderTile && defenderTile.GetTileElevation() < attackerTile.GetTileElevation()
            && !IsInTrench(attacker, state) && !IsInTrench(defender, state))
            bonus.Multiplier = _configuration.ElevationBonus;
        return bonus;
    }

    public DamageBonus CalculateRangedInMeleeReduction(IEntity attacker, List<IEntity>? attackerTiles, IMatchState state)
    {
        var bonus = new DamageBonus { ModifierSourceType = DamageModifierSource.RangedInMelee };
        if (ShouldApplyRangedInMelee(attacker, attackerTiles, state, ignoreTrait: false)) bonus.Multiplier = _configuration.RangedInMeleeReductionPercentage;
        return bonus;
    }

    public DamageBonus CalculateTrenchReduction(IEntity attacker, IEntity? attackerTile, IEntity defender, AbilityOrEffect? attackAbilityOrEffect)
    {
        var bonus = new DamageBonus { ModifierSourceType = DamageModifierSource.Trench };
        // A percentage of 0 skips the check, which may have to search for lines of tiles.
        // Otherwise the percentage keeps its sign: -40 stands for a factor of 0.6.
        if (_configuration.TrenchReductionPercentage != 0 && TrenchProtects(attacker, attackerTile, defender, attackAbilityOrEffect))
            bonus.Multiplier = _configuration.TrenchReductionPercentage;
        return bonus;
    }

    /// <summary>One bonus for each source that modifies the stat; empty when the modifications add up to 0.</summary>
    public List<DamageBonus> CalculateModifiersFromStatModifications(StatComponent stat, bool negatesDamage, IMatchState state)
    {
        var bonuses = new List<DamageBonus>();
        if (stat.CurrentValue == stat.InitialValue) return bonuses;
        foreach (var (source, modification) in stat.Modifications)
        {
            // The source may no longer be in the state. Its change still counts, but then has no
            // sources and no effect type.
            var effect = state.Get(source);
            bonuses.Add(new()
            {
                ModifierSourceType = DamageModifierSource.Effect,
                Sources = effect != null ? [effect] : [],
                Effect = effect?.GetEffectType(),
                Multiplier = negatesDamage ? -modification.Value : modification.Value,
            });
        }
        return bonuses;
    }

    /// <summary>
    /// A null multiplier stays null through the conversion, so a bonus that has no percentage isn't
    /// mistaken for a factor.
    /// </summary>
    private static void Add(ref DamageModifiers modifiers, in DamageBonus bonus) => modifiers.Add(bonus, GetFloatMultiplierFromPercentage(bonus.Multiplier));

    /// <summary>
    /// Trench effects that are inactive count as well.
    /// </summary>
    private static bool IsInTrench(IEntity unit, IMatchState state) => unit.HasEffect(state, EffectType.Trench, onlyActive: false);

    /// <summary>
    /// In this case the hit is aimed at the shield, so callers here rule out blocks and evasion and
    /// let the shield take the whole damage.
    /// </summary>
    private bool FriendIsAttackingEnemyShield(IEntity attacker, IEntity defender) => defender.HasEnemyShield() && attacker.IsFriend(defender, _state);

    /// <summary>
    /// Decides step by step whether the defender's trench helps. It needs a known attacker tile and
    /// a defender in a trench, and some abilities ignore it altogether.
    /// </summary>
    private bool TrenchProtects(IEntity attacker, IEntity? attackerTile, IEntity defender, AbilityOrEffect? attackAbilityOrEffect)
    {
        if (attackAbilityOrEffect?.ActiveAbility is { } ability && StaticBattleRules.Damage.IgnoreTrenchReduction(ability)) return false;
        if (attackerTile == null || !IsInTrench(defender, _state)) return false;
        var defenderTile = defender.GetMainTile(_state);
        // Indirect fire reaches into the trench from a distance, so against it the trench helps
        // only when the tiles are the same or adjacent.
        if (attacker.HasTrait(UnitTrait.IndirectFire) && (defenderTile == null || !LieTogether(attackerTile, defenderTile))) return false;
        if (!attackerTile.IsTrench()) return true;
        // From here on the attacker stands in a trench too, and a direct neighbour has no cover
        // between them.
        if (defenderTile == null || attackerTile.IsNeighbourOf(defenderTile)) return false;
        var (line, otherLine) = _movementQuery.GetTilesOfLinesBetween(attackerTile, defenderTile);
        // Only the first line decides: cover remains if at least one of its tiles is no trench.
        // The check has to come before the lists go back to the pool, where they may be reused.
        var runsThroughTrench = line.TrueForAll(tile => tile.IsTrench());
        line.ReturnToPool();
        otherLine.ReturnToPool();
        return !runsThroughTrench;
    }

    /// <summary>Whether the tiles are the same or next to each other, whatever their elevations.</summary>
    private static bool LieTogether(IEntity tile, IEntity otherTile) =>
        tile.GetCoordinates().ToCubeCoordinate().Distance(otherTile.GetCoordinates().ToCubeCoordinate()) < 2;
}
