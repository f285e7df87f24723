/*
 * Declares the targeting rules as questions about an attacker, a place to attack from and an
 * ability. The caller supplies the candidate tiles or positions, so movement has to be worked out
 * before these methods are asked. Results come as a plain yes or no, as a ValidTargets set or as
 * the rule that is broken.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Answers which targets a unit can attack and from which tiles, and which units can be healed or repaired.</summary>
public interface IAttackQuery
{
    bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit, OrderedSet<IEntity> possibleUnitTiles);
    bool MachineCanAttackAnyUnitWithAnyAbility(IEntity unit);
    /// <summary>
    /// Judges one position only; a unit that may still move needs the question asked for its other
    /// positions too.
    /// </summary>
    bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType);
    /// <summary>
    /// Takes no position, so false does not promise a target from any particular tile.
    /// </summary>
    bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity attacker, ActiveAbilityType abilityType);

    /// <summary>The enumerator has to be stepped to its end; only its last value is complete.</summary>
    IEnumerator<ValidTargets?> GetValidTargetsInSteps(IEntity unit, OrderedSet<UnitPosition> possiblePositions, ActiveAbilityType abilityType);

    /// <summary>
    /// Delivers in one call what the stepped version spreads over several MoveNext calls.
    /// </summary>
    ValidTargets GetValidTargets(IEntity unit, OrderedSet<UnitPosition> possiblePositions, ActiveAbilityType abilityType);
    ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType);
    bool IsValidTarget(IEntity unit, UnitPosition from, IEntity target, ActiveAbilityType abilityType);
    /// <summary>
    /// The tile and the defender may be null, so an implementation has to answer for a missing one
    /// as well.
    /// </summary>
    IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, IEntity? attackerTile, IEntity? defender, ActiveAbilityType abilityType);
    /// <summary>
    /// Takes a list for attackers that stand on several tiles; here the defender is required.
    /// </summary>
    IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, List<IEntity> attackerTiles, IEntity defender, ActiveAbilityType abilityType);
    IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, UnitPosition attackerPosition, IEntity? defender, ActiveAbilityType abilityType);
    IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType abilityType);
    /// <summary>
    /// Null means that no tile was chosen, so check it before moving the unit.
    /// </summary>
    IEntity? GetBestTileToAttackFrom(IEntity unit, OrderedSet<IEntity> possibleUnitTiles, IEntity target, ActiveAbilityType abilityType);
    OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, bool includeNormalAttack);

    /// <param name="footholds">Receives the tiles from which each tile is in range.</param>
    OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, OrderedSet<IEntity> possibleTiles, bool includeNormalAttack, Footholds? footholds = null);

    /// <inheritdoc cref="GetAllTilesInAbilityRange(IEntity, OrderedSet{IEntity}, bool, Footholds?)"/>
    OrderedSet<IEntity> GetAllTilesInNormalAttackRange(IEntity unit, OrderedSet<IEntity> possibleTiles, Footholds? footholds = null);
    OrderedSet<IEntity> GetAllTilesInNormalAttackRange(IEntity unit, UnitPosition position);
    bool EntityCanBeHealed(IEntity entity, HealScope scope, bool removeEffects);
    bool EntityCanBeRepaired(IEntity entity, HealScope scope, bool hasStatsMissing, bool removeEffects);
    bool EntityCanHaveArmorRestored(IEntity entity);
    bool EntityCanBeStolenFrom(IEntity entity);
    bool EntityCanHaveActiveAbilityReset(IEntity entity);
    bool ShouldApplyRangedInMelee(IEntity attacker, List<IEntity> attackerTiles, bool ignoreTrait);
}
