namespace KalnBattle;

// Methods for behaviours that use, give and change abilities, that change what units may still do this turn, and that store the persistent data of units.
public partial class DSLFactory
{
    // Using abilities

    public AbilityBehaviour UseActiveAbility(
        ITargetsSelector caster, ITargetsSelector target, IAbilityTypeSelector activeAbilityType, AbilityOrEffect? parentAbility = null,
        AbilityOrEffect? triggerAbilityOrEffect = null, UseActiveAbilityBehaviourOptions options = default) =>
        new UseActiveAbilityBehaviour(caster, target, activeAbilityType, parentAbility, triggerAbilityOrEffect, options);

    public AbilityBehaviour UseActiveAbility(
        ITargetsSelector caster, ITargetsSelector target, ActiveAbilityType activeAbilityType, AbilityOrEffect? parentAbility = null,
        AbilityOrEffect? triggerAbilityOrEffect = null, UseActiveAbilityBehaviourOptions options = default) =>
        UseActiveAbility(caster, target, Direct((AbilityOrEffect)activeAbilityType), parentAbility, triggerAbilityOrEffect, options);

    public AbilityBehaviour UseNormalAttack(
        ITargetsSelector caster, ITargetsSelector target, AbilityOrEffect? parentAbility = null, AbilityOrEffect? triggerAbilityOrEffect = null,
        UseActiveAbilityBehaviourOptions options = default) =>
        UseActiveAbility(caster, target, UnitNormalAttackType(caster), parentAbility, triggerAbilityOrEffect, options);

    /// <summary>Does nothing when the target is out of range.</summary>
    public AbilityBehaviour UseNormalAttackIfAble(
        ITargetsSelector caster, ITargetsSelector target, AbilityOrEffect? parentAbility = null, AbilityOrEffect? triggerAbilityOrEffect = null,
        UseActiveAbilityBehaviourOptions options = default) =>
        UseNormalAttack(caster, target, parentAbility, triggerAbilityOrEffect, options with { InvalidTargetPolicy = InvalidTargetPolicy.Skip });

    public IAbilityTypeSelector UnitNormalAttackType(ITargetsSelector unit) => new UnitNormalAttackAbilitySelector(unit);
    public IAbilityTypeSelector MachinePrimaryAbilityType(ITargetsSelector machine) => new MachinePrimaryAbilityTypeSelector(machine);
    public IAbilityTypeSelector MachineSecondaryAbilityType(ITargetsSelector machine) => new MachineSecondaryAbilityTypeSelector(machine);

    /// <summary>Runs a triggered ability of the entities at once, without waiting for its event.</summary>
    public AbilityBehaviour TriggerAbility(
        ITargetsSelector entity, TriggeredAbilityType triggeredAbilityType, ITargetsSelector? actor = null, ITargetsSelector? caster = null,
        ITargetsSelector? target = null, ITargetsSelector? unitFeetTiles = null, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable,
        bool ignoreUnitHavingAbility = false) =>
        new TriggerAbilityBehaviour(entity, triggeredAbilityType, actor, caster, target, unitFeetTiles, ignoreUnitHavingAbility, selectionType);

    /// <summary>Runs a triggered ability of the units after all current events have been handled. The ability gets the entities of the event that is being handled now.</summary>
    public AbilityBehaviour TriggerAbilityDelayed(
        ITargetsSelector entity, TriggeredAbilityType triggeredAbilityType, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new TriggerAbilityDelayedBehaviour(_state, entity, triggeredAbilityType, unitSelectionType);

    /// <summary>Raises an event, with the entities of the current one unless others are given.</summary>
    public AbilityBehaviour EvaluateAbilities(
        EventTriggerType triggerType, ITargetsSelector? caster = null, ITargetsSelector? actor = null, ITargetsSelector? target = null,
        bool immediately = false) =>
        new EvaluateAbilitiesBehaviour(triggerType, caster, actor, target, immediately);

    // Units that act as they would for the computer player

    /// <inheritdoc cref="PerformAIActionBehaviour"/>
    public AbilityBehaviour PerformAIAction(ITargetsSelector selector, bool actAsAGroup, bool forced) =>
        new PerformAIActionBehaviour(selector, actAsAGroup, forced);

    public AbilityBehaviour PerformAIAttack(
        ITargetsSelector unit, bool allowOnlyMove = true, IAmountFormula? overrideMovement = null, ITargetsSelector? utilityEntity = null,
        Func<(IEntity Unit, IEntity UtilityEntity), UtilityDefinition?>? customUtility = null) =>
        PerformAIAbility(unit, UnitExtensions.GetNormalAttackType, allowOnlyMove, overrideMovement, utilityEntity, customUtility);

    public AbilityBehaviour PerformAIAttackFromCurrentPosition(ITargetsSelector unit, ITargetsSelector? utilityEntity = null) =>
        PerformAIAttack(unit, allowOnlyMove: false, overrideMovement: Zero, utilityEntity);

    /// <param name="allowOnlyMove">Whether a unit without a target may just move.</param>
    public AbilityBehaviour PerformAIAbility(
        ITargetsSelector unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideMovement, ITargetsSelector? utilityEntity = null,
        Func<(IEntity Unit, IEntity UtilityEntity), UtilityDefinition?>? customUtility = null) =>
        new PerformAIAbilityUnitBehaviour(unit, abilityType, allowOnlyMove, Direct(overrideMovement), utilityEntity, customUtility);

    /// <param name="allowOnlyMove">Whether a unit without a target may just move.</param>
    public AbilityBehaviour PerformAIAbility(
        ITargetsSelector unit, Func<IEntity, ActiveAbilityType> getAbilityType, bool allowOnlyMove = true, IAmountFormula? overrideMovement = null,
        ITargetsSelector? utilityEntity = null, Func<(IEntity Unit, IEntity UtilityEntity), UtilityDefinition?>? customUtility = null) =>
        new PerformAIAbilityUnitBehaviour(unit, getAbilityType, allowOnlyMove, overrideMovement, utilityEntity, customUtility);

    /// <param name="movementTiles">The tiles to which the units may move.</param>
    public AbilityBehaviour PerformAIAbility(ITargetsSelector unit, Func<IEntity, ActiveAbilityType> getAbilityType, ITargetsSelector movementTiles) =>
        new PerformAIAbilityUnitBehaviour(unit, getAbilityType, movementTiles);

    public AbilityBehaviour PerformAIMovement(ITargetsSelector unit, IAmountFormula range, UtilityDefinition? overrideUtility = null) =>
        new PerformAIMovementBehaviour(unit, range, overrideUtility);

    // Giving and taking abilities and traits

    public AbilityBehaviour AddActiveAbility(ITargetsSelector targets, ActiveAbilityType activeAbilityType, AbilityState abilityState) =>
        new AddActiveAbilityBehaviour(targets, activeAbilityType, abilityState);

    public AbilityBehaviour AddTriggeredAbility(ITargetsSelector targets, TriggeredAbilityType triggeredAbilityType, AbilityState abilityState) =>
        new AddTriggeredAbilityBehaviour(targets, triggeredAbilityType, abilityState);

    public AbilityBehaviour RemoveActiveAbility(ITargetsSelector targets, ActiveAbilityType activeAbilityType) =>
        new RemoveActiveAbilityBehaviour(targets, activeAbilityType);

    public AbilityBehaviour RemoveTriggeredAbility(ITargetsSelector targets, TriggeredAbilityType triggeredAbilityType) =>
        new RemoveTriggeredAbilityBehaviour(targets, triggeredAbilityType);

    public AbilityBehaviour AddTrait(ITargetsSelector targets, UnitTrait trait, bool isTemporary) => new AddTraitBehaviour(targets, trait, isTemporary);
    public AbilityBehaviour RemoveTrait(ITargetsSelector targets, UnitTrait trait, bool isTemporary) => new RemoveTraitBehaviour(targets, trait, isTemporary);

    // Flags of units, and what units may still do this turn

    public AbilityBehaviour AddFlag(ITargetsSelector targets, UnitFlag flag) => new AddFlagBehaviour(targets, flag);
    public AbilityBehaviour RemoveFlag(ITargetsSelector targets, UnitFlag flag) => new RemoveFlagBehaviour(targets, flag);

    /// <summary>Lets units that have acted act again this turn.</summary>
    public AbilityBehaviour ResetTurn(ITargetsSelector targets, bool resetMovement = true) => new ResetUnitTurnBehaviour(_events, targets, resetMovement);

    public AbilityBehaviour FinishTurn(ITargetsSelector units) => new FinishUnitTurnBehaviour(units);

    public AbilityBehaviour SetActiveAbilityUsed(ITargetsSelector units, ActiveAbilityType activeAbilityType) =>
        new SetActiveAbilityUsedBehaviour(units, activeAbilityType);

    /// <summary>Lets units use their abilities again.</summary>
    public AbilityBehaviour ResetActiveAbility(ITargetsSelector units) => new ResetActiveAbilityBehaviour(units);

    public AbilityBehaviour ChangeCooldown(ITargetsSelector target, ActiveAbilityType abilityType, IAmountFormula amount) =>
        ChangeCooldown(target, Direct((AbilityOrEffect)abilityType), amount);

    public AbilityBehaviour ChangeCooldown(ITargetsSelector target, IAbilityTypeSelector abilityType, IAmountFormula amount) =>
        new ChangeCooldownBehaviour(target, abilityType, amount);

    /// <summary>Forces an attacker to attack the target. It can only attack its forced targets as long as it has any.</summary>
    public AbilityBehaviour AddForcedAttackTarget(ITargetsSelector attacker, ITargetsSelector target) => new AddForcedAttackTargetBehaviour(attacker, target);

    public AbilityBehaviour RemoveForcedAttackTarget(ITargetsSelector attacker, ITargetsSelector target) =>
        new RemoveForcedAttackTargetBehaviour(attacker, target);

    public AbilityBehaviour RemoveAllForcedAttackTargets(ITargetsSelector attacker) => RemoveForcedAttackTarget(attacker, _allAliveUnits);

    // Persistent data of units. The ability only tells whether the data of active or of triggered abilities is meant.

    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key, IAmountFormula value) =>
        new SetPersistentDataBehavior(abilityType, unit, key, value);

    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAmountFormula value) =>
        new SetPersistentDataBehavior(abilityType, unit, key, value);

    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, string key, IAmountFormula value) =>
        SetPersistentData(abilityType, unit, Get(key), value);

    /// <summary>Stores 1 when the condition is met, else 0.</summary>
    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAbilityTrigger value) =>
        SetPersistentData(abilityType, unit, key, ConditionalAmount(value, One, Zero));

    public AbilityBehaviour AddPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAmountFormula value) =>
        new AddPersistentDataBehavior(abilityType, unit, key, value);

    public AbilityBehaviour AddToPersistentDataList(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key, IAmountFormula value) =>
        new AddToPersistentDataListBehaviour(abilityType, unit, key, value);

    public AbilityBehaviour ClearPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key) =>
        new ClearPersistentDataBehaviour(abilityType, unit, key);

    // The state, which includes the level, of an ability

    /// <summary>The state in which the owner has the ability.</summary>
    public IAbilityStateSelector AbilityState(ITargetsSelector owner, AbilityType abilityType) => new SimpleAbilityStateSelector(owner, abilityType);

    public IAbilityStateSelector AbilityStateFromLevel(IAmountFormula abilityLevel) => new AbilityStateFromLevelSelector(abilityLevel);
    public IAbilityStateSelector Direct(AbilityStateReference reference) => new DirectAbilityStateSelector(reference);
}
