/*
 * Declares the forecasts of attacks, heals, repairs and stat changes, together with the search for
 * targets over all movement tiles. Callers can ask for a whole set of predictions by tile or by
 * target, or work out a single one from damage and hits that they supply. The parameters resemble
 * those of IBattleQuery, but their order differs in places, so check it when passing a call on.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Predicts attacks on all targets that a unit can reach, from all tiles that it can move to.</summary>
public interface IDamagePredictionQuery
{
    bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit);
    /// <summary>
    /// Uses the given tiles, where the method above works from the attacker alone.
    /// </summary>
    bool CanAttackAnyUnitFromTilesWithAnyAbility(IEntity unit, OrderedSet<IEntity> tiles);
    bool MachineCanAttackAnyUnitWithAnyAbility(IEntity unit);

    /// <summary>The predictions by the attacker's tile.</summary>
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictionsToAttack(IEntity attacker, IEntity target);

    /// <summary>The enumerator has to be stepped to its end; only its last value is complete.</summary>
    IEnumerator<ValidTargets?> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(
        IEntity attacker, ActiveAbilityType activeAbilityType, bool ignoreMovementFlag);

    /// <summary>
    /// ignoreMovementFlag has no default here, so each caller has to decide it.
    /// </summary>
    ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity attacker, ActiveAbilityType activeAbilityType, bool ignoreMovementFlag);

    /// <summary>The predictions by target.</summary>
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType activeAbilityType);

    /// <inheritdoc cref="GetAllPredictions(IEntity, IEntity, ActiveAbilityType)"/>
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType activeAbilityType);

    /// <inheritdoc cref="GetAllPredictions(IEntity, IEntity, ActiveAbilityType)"/>
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType activeAbilityType);

    DamagePredictionResult GetNormalAttackPrediction(IEntity attacker, IEntity target, UnitPosition attackerPosition);
    /// <summary>
    /// The position comes before the target, the other way round than in GetNormalAttackPrediction.
    /// Damage and hits are fixed numbers.
    /// </summary>
    DamagePredictionResult GetAttackPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, int initialDamage, int hits, bool bypassArmor,
        DamageProfile? damageProfile, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsDamage = null);
    /// <summary>
    /// Functions for damage and hits can be run during the prediction, so they can take account of
    /// what prePredictionAction has set up.
    /// </summary>
    DamagePredictionResult GetAttackPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, Func<int> damage, Func<int> hits, bool bypassArmor,
        DamageProfile? damageProfile, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsDamage = null,
        Action? prePredictionAction = null, Action? postPredictionAction = null);
    /// <summary>
    /// max comes last here, while IBattleQuery has it right after defenderInitialHealth; pass it by
    /// name.
    /// </summary>
    DamagePredictionResult GetAttackPrediction(
        AbilityEntities entities, Func<int> damage, Func<int> hits, bool bypassArmor, DamageProfile? damageProfile, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsDamage = null, Action? prePredictionAction = null, Action? postPredictionAction = null, int? max = null);
    HealPredictionResult PredictHeal(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope healScope);
    /// <summary>
    /// One prediction covers the target and all beneficiary groups.
    /// </summary>
    StealPredictionResult PredictStealStat(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null);
    RepairPredictionResult PredictRepair(IEntity caster, UnitPosition casterPosition, IEntity target, int amount, HealScope healScope);
    int GetAttackHits(IEntity attacker, IEntity defender, AbilityExecutionContext abilityExecutionContext, int weaponHits);
    /// <summary>
    /// The caller settles isMelee, as there is no defender to derive it from.
    /// </summary>
    int GetDefaultAttackHits(IEntity attacker, int weaponHits, bool isMelee);
    /// <summary>
    /// Works on bare numbers and not on an entity, so it can serve for a predicted health too. All
    /// three are int; keep their order.
    /// </summary>
    int GetGroupUnitRemainingMemberCount(int initialHealth, int memberCount, int currentHealth);
    /// <summary>
    /// The reverse question: from the members alive to the health they can have at most.
    /// </summary>
    int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int memberCount, int aliveMembers);
}
