using KalnCore;

namespace KalnBattle;

/// <summary>An ability that is used in a unit's turn. One object serves all units of a battle.</summary>
public interface IActiveAbility
{
    AbilityConfiguration Config { get; }
    void Init(
        ActiveAbilityType abilityType, IMatchState state, IBattleQuery battleQuery, IAttackQuery attackQuery, AbilityConfiguration config, DSLFactory dsl,
        IMovementQuery movementQuery, ITargetingQuery targetingQuery, IEffectsQuery effectsQuery, IOperationProcessor operationProcessor, IKalnLogger logger);
    TargetingOptions TargetingOptions { get; }
    AbilityAttackType AbilityAttackType { get; }
    bool HasValidTargets(IEntity caster, UnitPosition casterPosition);
    ValidTargets GetValidTargets(IEntity caster, UnitPosition casterPosition);
    IBrokenTargetingRule GetInvalidTargetReason(IEntity caster, List<IEntity>? casterTiles, IEntity? targetUnitOrTile);
    IBrokenTargetingRule GetInvalidCasterReason(IEntity caster, IEntity? casterTile);
    OrderedSet<IEntity> GetPossibleTargetTiles(IEntity caster, IEntity? casterTile);

    /// <returns>Null when there are no further tiles.</returns>
    OrderedSet<IEntity>? GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles);

    /// <summary>Whether the ability begins with a charge of the caster, so that no separate move is needed before.</summary>
    bool BeginsWithCharge { get; }

    OrderedSet<IEntity> GetAllObscuredTiles(IEntity caster, IEntity casterTile);
    OrderedSet<IEntity> GetObscuredTileReasons(IEntity caster, IEntity casterTile);
    bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity caster);

    /// <summary>Why the target is invalid for a use that continues an earlier one.</summary>
    IBrokenTargetingRule GetInvalidTargetReasonForContinue(IEntity caster, List<IEntity> casterTiles, IEntity targetUnitOrTile);

    AttackRangeType GetAttackRangeType();
    IEntity? GetActualTarget(IEntity caster, IEntity? target);
    bool CanContinueOnDeadTarget();
    bool CanBeReset();
    bool IsDisabled(IEntity caster);
    bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed);

    /// <summary>The cool-down in turns; null when there is none.</summary>
    int? GetCooldownAfterUse();

    /// <inheritdoc cref="GetCooldownAfterUse"/>
    int? GetInitialCooldown();

    /// <summary>Whether a use of the ability ends the unit's turn.</summary>
    IAbilityTrigger EndsTurn();

    bool ActiveAbilityIsUsed(IEntity caster);
    bool ResetAbilityOnOwnerEndTurn();
    void ExecuteOn(AbilityState abilityState, AbilityEntities entities);
    DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor);

    /// <summary>The numbers for the ability's description; null when it has none.</summary>
    Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities);
}
