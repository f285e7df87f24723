/*
 * Answers questions about attacks by handing them to a wrapped AttackQuery, and lends its target
 * searches a dictionary in which that query can keep results between calls. HasValidTargets,
 * GetValidTargetsInSteps and both GetValidTargets overloads pass the same dictionary, so what one
 * search stores is there for the next. The remaining questions are forwarded without it. Nothing
 * here notices that a unit or the board has changed: stored targets stay in use until Invalidate
 * is called, so that call has to come after a change and before the next search.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Caches the valid targets of abilities from each position.</summary>
public sealed class CachedAttackQuery(AttackQuery wrappedAttackQuery) : IAttackQuery, ICached
{
    /// <summary>
    /// Held as the concrete class and not as IAttackQuery, because the searches below call methods
    /// that take the dictionary as an argument, and this class implements the interface without
    /// having such methods.
    /// </summary>
    private readonly AttackQuery _wrappedAttackQuery = wrappedAttackQuery;
    /// <summary>
    /// Written by the wrapped query, which receives it as an argument; this class itself only
    /// passes it on and clears it.
    /// </summary>
    private readonly Dictionary<ValidTargetsKey, ValidTargets> _validTargetsCache = [];

    /// <summary>
    /// Empties the existing dictionary instead of replacing it, so a search that was given it
    /// earlier sees the cleared contents too.
    /// </summary>
    public void Invalidate() => _validTargetsCache.Clear();

    /// <summary>
    /// Gets the full set of targets for this one position and checks that it is not empty, so a
    /// position with no targets gives false. It costs as much as a search when nothing is stored
    /// yet.
    /// </summary>
    public bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetRememberedValidTargets(attacker, attackerPosition, abilityType, _validTargetsCache).AllTargets.Count > 0;

    /// <summary>
    /// The enumerator is given the live dictionary, not a snapshot. If Invalidate runs between two
    /// steps, the rest of the search works with a dictionary that has just been emptied.
    /// </summary>
    public IEnumerator<ValidTargets?> GetValidTargetsInSteps(IEntity unit, OrderedSet<UnitPosition> possiblePositions, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetValidTargetsInStepsWithCache(unit, possiblePositions, abilityType, _validTargetsCache);

    public ValidTargets GetValidTargets(IEntity unit, OrderedSet<UnitPosition> possiblePositions, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetValidTargetsWithCache(unit, possiblePositions, abilityType, _validTargetsCache);

    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetValidTargetsWithCache(unit, from, abilityType, _validTargetsCache);

    /// <summary>
    /// Goes to the wrapped query without the dictionary, so clearing or filling the cache has no
    /// influence on what is passed here.
    /// </summary>
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit, OrderedSet<IEntity> possibleUnitTiles) =>
        _wrappedAttackQuery.CanAttackAnyUnitFromAnyTileWithAnyAbility(unit, possibleUnitTiles);
    public bool MachineCanAttackAnyUnitWithAnyAbility(IEntity unit) => _wrappedAttackQuery.MachineCanAttackAnyUnitWithAnyAbility(unit);
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity attacker, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.IsGuaranteedToHaveNoValidTargetsOnBoard(attacker, abilityType);
    public bool IsValidTarget(IEntity unit, UnitPosition from, IEntity target, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.IsValidTarget(unit, from, target, abilityType);
    /// <summary>
    /// The three overloads differ in how the attacker's place is given: a tile that may be null, a
    /// list of tiles, or a position. A bare null as the second argument is ambiguous between the
    /// tile and the list, so give it a type.
    /// </summary>
    public IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, IEntity? attackerTile, IEntity? defender, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetInvalidTargetReason(attacker, attackerTile, defender, abilityType);
    public IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, List<IEntity> attackerTiles, IEntity defender, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetInvalidTargetReason(attacker, attackerTiles, defender, abilityType);
    public IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, UnitPosition attackerPosition, IEntity? defender, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetInvalidTargetReason(attacker, attackerPosition, defender, abilityType);
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetInvalidCasterReason(attacker, attackerTile, abilityType);
    public IEntity? GetBestTileToAttackFrom(IEntity unit, OrderedSet<IEntity> possibleUnitTiles, IEntity target, ActiveAbilityType abilityType) =>
        _wrappedAttackQuery.GetBestTileToAttackFrom(unit, possibleUnitTiles, target, abilityType);
    public OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, bool includeNormalAttack) =>
        _wrappedAttackQuery.GetAllTilesInAbilityRange(unit, includeNormalAttack);
    public OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, OrderedSet<IEntity> possibleTiles, bool includeNormalAttack, Footholds? footholds = null) =>
        _wrappedAttackQuery.GetAllTilesInAbilityRange(unit, possibleTiles, includeNormalAttack, footholds);
    public OrderedSet<IEntity> GetAllTilesInNormalAttackRange(IEntity unit, OrderedSet<IEntity> possibleTiles, Footholds? footholds = null) =>
        _wrappedAttackQuery.GetAllTilesInNormalAttackRange(unit, possibleTiles, footholds);
    public OrderedSet<IEntity> GetAllTilesInNormalAttackRange(IEntity unit, UnitPosition position) =>
        _wrappedAttackQuery.GetAllTilesInNormalAttackRange(unit, position);
    public bool EntityCanBeHealed(IEntity entity, HealScope scope, bool removeEffects) => _wrappedAttackQuery.EntityCanBeHealed(entity, scope, removeEffects);
    public bool EntityCanBeRepaired(IEntity entity, HealScope scope, bool hasStatsMissing, bool removeEffects) =>
        _wrappedAttackQuery.EntityCanBeRepaired(entity, scope, hasStatsMissing, removeEffects);
    public bool EntityCanHaveArmorRestored(IEntity entity) => _wrappedAttackQuery.EntityCanHaveArmorRestored(entity);
    public bool EntityCanBeStolenFrom(IEntity entity) => _wrappedAttackQuery.EntityCanBeStolenFrom(entity);
    public bool EntityCanHaveActiveAbilityReset(IEntity entity) => _wrappedAttackQuery.EntityCanHaveActiveAbilityReset(entity);
    public bool ShouldApplyRangedInMelee(IEntity attacker, List<IEntity> attackerTiles, bool ignoreTrait) =>
        _wrappedAttackQuery.ShouldApplyRangedInMelee(attacker, attackerTiles, ignoreTrait);
}
