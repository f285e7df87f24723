#nullable disable annotations // units and tiles may be absent, in questions and in answers
using System.Runtime.CompilerServices;
using KalnCore;

namespace KalnBattle;

// Not built yet: weapons and melee, predictions, targets, healing and auras. Whoever builds one deletes its line.
public partial class BattleQuery
{
    public bool IsMeleeAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity target) => throw Missing();
    public bool IsRangedAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity target) => throw Missing();
    public bool AreUnitsInMelee(IEntity caster, IEntity target) => throw Missing();
    public bool AreUnitsInMelee(List<IEntity> casterTiles, IEntity target) => throw Missing();
    public bool AreUnitsInMelee(UnitPosition casterPosition, UnitPosition targetPosition) => throw Missing();
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity selectedAttackerTile, ActiveAbilityType abilityType) => throw Missing();
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
         IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType abilityType) => throw Missing();
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
         IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType abilityType) => throw Missing();
    public DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, IEntity casterTile) => throw Missing();
    public DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, UnitPosition casterPosition) => throw Missing();
    public DamagePredictionResult GetAttackPrediction(
         IEntity caster, IEntity target, IEntity casterTile, AbilityOrEffect? ability, int amount, bool bypassArmor = false, DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null) => throw Missing();
    public DamagePredictionResult GetAttackPrediction(
         IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int amount, bool bypassArmor = false, DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null) => throw Missing();
    public DamagePredictionResult GetAttackPrediction(
         IEntity caster, IEntity target, IEntity casterTile, AbilityOrEffect? ability, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile, bool bypassArmor = false, DamageProfile damageProfile = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null, Action prePredictionAction = null, Action postPredictionAction = null) => throw Missing();
    public DamagePredictionResult GetAttackPrediction(
         IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile, bool bypassArmor = false, DamageProfile damageProfile = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null, Action prePredictionAction = null, Action postPredictionAction = null) => throw Missing();
    public DamagePredictionResult GetAttackPrediction(
         AbilityEntities entities, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile, bool bypassArmor = false, DamageProfile damageProfile = null, int? defenderInitialHealth = null, int? max = null, DamagePredictionDamage? previousHitsPrediction = null, Action prePredictionAction = null, Action postPredictionAction = null) => throw Missing();
    public DamagePredictionResult GetMultiHitAttackPrediction(
         IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int damage, DamageProfileType? damageProfile, int hits) => throw Missing();
    public HealPredictionResult GetHealPrediction(IEntity caster, IEntity casterTile, IEntity target, int amount, HealScope scope) => throw Missing();
    public RepairPredictionResult GetRepairPrediction(IEntity caster, UnitPosition unitPosition, IEntity target, int amount, HealScope scope) => throw Missing();
    public StealPredictionResult GetStealStatPrediction(
         IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount, Func<int, int> amountConversion = null) => throw Missing();
    public bool UnitCanBeHealed(IEntity unit, HealScope scope) => throw Missing();
    public bool CanBeRepaired(IEntity entity, HealScope scope) => throw Missing();
    public bool CanBeRevived(IEntity entity, HealType healType) => throw Missing();
    public bool CanBeResurrected(IEntity entity, HealType healType) => throw Missing();
    public int GetMaximumReviveHealth(IEntity target) => throw Missing();
    public bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) => throw Missing();
    public IEntity GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) => throw Missing();
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit) => throw Missing();
    public IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(
        IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, IEntity attackerTile, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, List<IEntity> attackerTiles, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity attackerTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType) => throw Missing();
    public bool IsValidTarget(IEntity attacker, UnitPosition attackerPosition, IEntity target, ActiveAbilityType abilityType) => throw Missing();
    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType) => throw Missing();
    public ValidTargets GetValidTargets(IEntity unit, IEntity from, ActiveAbilityType abilityType) => throw Missing();
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity unit, ActiveAbilityType abilityType) => throw Missing();
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType, bool ignoreMovementFlag = false) => throw Missing();
    public IEnumerator<ValidTargets> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(IEntity unit, ActiveAbilityType abilityType) => throw Missing();
    public ZoneOfTerror GetZoneOfTerror(IEntity unit) => throw Missing();
    public ZoneOfTerror GetMachineZoneOfTerror(IEntity machine) => throw Missing();
    public ZoneOfTerror GetZoneOfTerror(EntityId playerId) => throw Missing();
    public bool IsInTeamAuraRange(EffectType effectType, TeamId team, IEntity target) => throw Missing();
    public int GetTeamActiveAuraAmount(EffectType effectType, TeamId team, IEntity target) => throw Missing();
    public int GetUnitMaxRange(string unitId) => throw Missing();
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity> attackerTiles) => throw Missing();
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity> attackerTiles, IEntity target) => throw Missing();
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity> attackerTiles, List<IEntity> targetTiles) => throw Missing();
    public NullableRef<WeaponProfile> FindWeapon(IEntity unit, bool ranged) => throw Missing();
    public NullableRef<WeaponProfile> FindMeleeWeapon(IEntity unit) => throw Missing();
    public NullableRef<WeaponProfile> FindRangedWeapon(IEntity unit) => throw Missing();
    public NullableRef<WeaponProfile> GetBestWeapon(IEntity unit) => throw Missing();
    public int GetAttackHits(IEntity attacker, IEntity target, AbilityOrEffect currentAbility, int attackWeaponHits) => throw Missing();
    public int GetAttackHits(IEntity attacker, IEntity target, AbilityExecutionContext context, int attackWeaponHits) => throw Missing();
    public int GetDefaultAttackHits(IEntity attacker, int attackWeaponHits, bool isMelee) => throw Missing();
    public List<IEntity> GetActiveEffects(EffectType effectType, IEntity target = null) => throw Missing();
    public WeaponProfile GetRangedWeaponProfileFromConfig(string unitId) => throw Missing();
    public bool HasSummonTargetInAttackRangeAndMovementRangFromTile(IEntity parent, string unitId, IEntity tile) => throw Missing();
    public bool HasSummonTargetInAttackRangeAtTile(IEntity parent, string unitId, IEntity tile) => throw Missing();
    public bool IsTargetInAttackRangeForSummon(IEntity parent, string unitId, IEntity tile, IEntity target) => throw Missing();
    public bool IsTileInRangeOfAnyAbility(IEntity unit, IEntity tile) => throw Missing();
    public OngoingAttack GetCurrentAttackOrDefault() => throw Missing();
    public OngoingAttack GetDefaultAttack() => throw Missing();
    public bool ReachedSummonCap(IEntity caster, AbilityType controlEdict) => throw Missing();
    public bool IsUnitImmuneTo(IEntity id, EffectType effectType) => throw Missing();
    public bool IsCharging(IEntity caster, IEntity target) => throw Missing();
    public bool WillBeCharging(IEntity caster, IEntity fromTile, IEntity target) => throw Missing();

    private static NotSupportedException Missing([CallerMemberName] string name = "") => new($"{name} is not built yet");
}
