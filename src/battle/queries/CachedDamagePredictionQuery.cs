/*
 * Remembers two expensive answers of a wrapped IDamagePredictionQuery: the predictions for an
 * attacker with an optional selected tile, and the targets it can reach from its possible movement
 * tiles. Each has its own dictionary, filled on the first request and emptied by Invalidate. The
 * two differ in ownership: predictions are handed out as the stored object, targets as a new
 * object built from the stored one. The remaining methods, including the other GetAllPredictions
 * overloads, go to the wrapped query without being stored.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Caches the targets that a unit can reach with its movement, and the predictions for them.</summary>
public sealed class CachedDamagePredictionQuery(IDamagePredictionQuery wrappedDamagePredictionQuery) : IDamagePredictionQuery, ICached
{
    private readonly IDamagePredictionQuery _wrappedDamagePredictionQuery = wrappedDamagePredictionQuery;
    /// <summary>
    /// The outer key describes the request; the inner dictionary is the wrapped query's answer,
    /// which callers receive by reference.
    /// </summary>
    private readonly Dictionary<AllPredictionsKey, OrderedDictionary<IEntity, DamagePredictionResult>> _cachedAllPredictions = [];
    /// <summary>
    /// Uses the same key type as the predictions, so a request without a selected tile could have
    /// an equal key in both. Separate dictionaries keep the two kinds of answer apart.
    /// </summary>
    private readonly Dictionary<AllPredictionsKey, ValidTargets> _cachedAllEligibleTargets = [];

    /// <summary>
    /// Both caches depend on where units stand and what they can do, so they are cleared together.
    /// The call is not passed on to the wrapped query: if that is built on a CachedDamagePrediction
    /// or CachedAttackQuery, those must be invalidated too, or the recalculated answers can contain
    /// old results.
    /// </summary>
    public void Invalidate()
    {
        _cachedAllPredictions.Clear();
        _cachedAllEligibleTargets.Clear();
    }

    /// <summary>The cached dictionary itself, which must not be changed.</summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType activeAbilityType)
    {
        // NO_ENTITY takes the place of the id when no tile is selected, so "no selection" has its
        // own entry beside those of the selected tiles. The movement flag is not given here,
        // because this request has none.
        var key = new AllPredictionsKey(attacker.Id, selectedAttackerTile?.Id ?? EntityId.NO_ENTITY, activeAbilityType);
        if (!_cachedAllPredictions.TryGetValue(key, out var predictions))
        {
            predictions = _wrappedDamagePredictionQuery.GetAllPredictions(attacker, selectedAttackerTile, activeAbilityType);
            // The first caller gets the same object that is stored here. A later Add or Remove on
            // it would show up in the answers to all following calls with this key.
            _cachedAllPredictions[key] = predictions;
        }
        return predictions;
    }

    /// <summary>The cached answer as a copy, which the caller may change.</summary>
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity attacker, ActiveAbilityType activeAbilityType, bool ignoreMovementFlag)
    {
        // The tile is always NO_ENTITY, since the answer covers all movement tiles. The flag must
        // be in the key: with and without it the unit may have different tiles to attack from, so
        // the two requests need separate entries.
        var key = new AllPredictionsKey(attacker.Id, EntityId.NO_ENTITY, activeAbilityType, ignoreMovementFlag);
        if (!_cachedAllEligibleTargets.TryGetValue(key, out var targets))
        {
            targets = _wrappedDamagePredictionQuery.GetAllValidTargetsFromAllPossibleMovementTiles(attacker, activeAbilityType, ignoreMovementFlag);
            // Stores the wrapped query's own object. It is never returned directly, not even to
            // the caller that caused the miss.
            _cachedAllEligibleTargets[key] = targets;
        }
        // ValidTargets can be changed through Remove, which DamagePredictionQuery itself uses to
        // tick off targets. Handing out a new object lets a caller do the same without removing
        // the target from the stored answer.
        return new(targets);
    }

    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit) => _wrappedDamagePredictionQuery.CanAttackAnyUnitFromAnyTileWithAnyAbility(unit);
    public bool CanAttackAnyUnitFromTilesWithAnyAbility(IEntity unit, OrderedSet<IEntity> tiles) =>
        _wrappedDamagePredictionQuery.CanAttackAnyUnitFromTilesWithAnyAbility(unit, tiles);
    public bool MachineCanAttackAnyUnitWithAnyAbility(IEntity unit) => _wrappedDamagePredictionQuery.MachineCanAttackAnyUnitWithAnyAbility(unit);
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictionsToAttack(IEntity attacker, IEntity target) =>
        _wrappedDamagePredictionQuery.GetAllPredictionsToAttack(attacker, target);
    /// <summary>
    /// Neither reads nor fills the cache. Running this search to its end therefore does not save
    /// the method above from searching again on its first call.
    /// </summary>
    public IEnumerator<ValidTargets?> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(
        IEntity attacker, ActiveAbilityType activeAbilityType, bool ignoreMovementFlag) =>
        _wrappedDamagePredictionQuery.GetAllValidTargetsFromAllPossibleMovementTilesInSteps(attacker, activeAbilityType, ignoreMovementFlag);
    /// <summary>
    /// Must not share the cache of the shorter overload: the answer also depends on the target and
    /// the suggested tile, and the key holds neither, so requests for different targets would be
    /// mixed up.
    /// </summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType activeAbilityType) =>
        _wrappedDamagePredictionQuery.GetAllPredictions(attacker, target, suggestedAttackerTile, activeAbilityType);
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType activeAbilityType) =>
        _wrappedDamagePredictionQuery.GetAllPredictions(attacker, target, suggestedAttackerTile, selectedAttackerTile, activeAbilityType);
    /// <summary>
    /// Not stored at this level; repeated calls are only saved if the prediction beneath the
    /// wrapped query caches them.
    /// </summary>
    public DamagePredictionResult GetNormalAttackPrediction(IEntity attacker, IEntity target, UnitPosition attackerPosition) =>
        _wrappedDamagePredictionQuery.GetNormalAttackPrediction(attacker, target, attackerPosition);
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, int initialDamage, int hits, bool bypassArmor,
        DamageProfile? damageProfile, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsDamage = null) =>
        _wrappedDamagePredictionQuery.GetAttackPrediction(
            caster, casterPosition, target, abilityOrEffect, initialDamage, hits, bypassArmor, damageProfile, defenderInitialHealth, previousHitsDamage);
    /// <summary>
    /// The functions and actions belong to the caller and may do work of their own, so the request
    /// is passed on each time instead of being answered from a store.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, Func<int> damage, Func<int> hits, bool bypassArmor,
        DamageProfile? damageProfile, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsDamage = null,
        Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        _wrappedDamagePredictionQuery.GetAttackPrediction(
            caster, casterPosition, target, abilityOrEffect, damage, hits, bypassArmor, damageProfile, defenderInitialHealth, previousHitsDamage,
            prePredictionAction, postPredictionAction);
    public DamagePredictionResult GetAttackPrediction(
        AbilityEntities entities, Func<int> damage, Func<int> hits, bool bypassArmor, DamageProfile? damageProfile, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsDamage = null, Action? prePredictionAction = null, Action? postPredictionAction = null, int? max = null) =>
        _wrappedDamagePredictionQuery.GetAttackPrediction(
            entities, damage, hits, bypassArmor, damageProfile, defenderInitialHealth, previousHitsDamage, prePredictionAction, postPredictionAction, max);
    public HealPredictionResult PredictHeal(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope healScope) =>
        _wrappedDamagePredictionQuery.PredictHeal(caster, casterTile, target, amount, healScope);
    public StealPredictionResult PredictStealStat(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null) =>
        _wrappedDamagePredictionQuery.PredictStealStat(target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, amountConversion);
    /// <summary>
    /// Takes the position before the target, as this interface does;
    /// IDamagePrediction.PredictRepair has the two the other way round.
    /// </summary>
    public RepairPredictionResult PredictRepair(IEntity caster, UnitPosition casterPosition, IEntity target, int amount, HealScope healScope) =>
        _wrappedDamagePredictionQuery.PredictRepair(caster, casterPosition, target, amount, healScope);
    public int GetAttackHits(IEntity attacker, IEntity defender, AbilityExecutionContext abilityExecutionContext, int weaponHits) =>
        _wrappedDamagePredictionQuery.GetAttackHits(attacker, defender, abilityExecutionContext, weaponHits);
    public int GetDefaultAttackHits(IEntity attacker, int weaponHits, bool isMelee) =>
        _wrappedDamagePredictionQuery.GetDefaultAttackHits(attacker, weaponHits, isMelee);
    public int GetGroupUnitRemainingMemberCount(int initialHealth, int memberCount, int currentHealth) =>
        _wrappedDamagePredictionQuery.GetGroupUnitRemainingMemberCount(initialHealth, memberCount, currentHealth);
    public int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int memberCount, int aliveMembers) =>
        _wrappedDamagePredictionQuery.GetGroupUnitMaxHealthWithRemainingMembers(initialHealth, memberCount, aliveMembers);
}
