#nullable disable annotations // selections may be left out
namespace KalnBattle;

// Words for steps that bring and change units, use abilities, and move damage and stats between units.
public partial class DSLFactory
{
    public AbilityBehaviour Spawn(ITargetsSelector parentSelector, ITargetsSelector tiles, string spawnUnitId, SpawnUnitOptions options) =>
        Spawn(parentSelector, tiles, new DirectStringFormula(spawnUnitId), options);

    public AbilityBehaviour Spawn(ITargetsSelector parentSelector, ITargetsSelector tiles, IStringFormula spawnUnitId, SpawnUnitOptions options) =>
        new SpawnUnitBehaviour(parentSelector, tiles, spawnUnitId, options, _state, _random);

    public AbilityBehaviour SpawnRandom(
        ITargetsSelector parentSelector, ITargetsSelector tiles, List<(IStringFormula UnitId, SpawnUnitOptions Options)> randomUnitOptions) =>
        new SpawnUnitBehaviour(parentSelector, tiles, randomUnitOptions, _state, _random);

    public AbilityBehaviour Transform(
        ITargetsSelector unitSelector, IEnumerable<StatModifier> statModifiers,
        UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable, bool isHiddenModification = false) =>
        new TransformUnitBehaviour(unitSelector, null, statModifiers, selectionType, isHiddenModification);

    public AbilityBehaviour Revive(
        ITargetsSelector caster, ITargetsSelector targets, IAmountFormula hp, HealType healType, AbilityOrEffect? ability, ITargetsSelector targetsTile = null) =>
        new ReviveBehaviour(caster, targets, hp, healType, _state, _battleQuery, targetsTile, ability);

    public AbilityBehaviour RotateUnit(ITargetsSelector unit, IVectorFormula direction) => new RotateUnitBehavior(unit, direction);

    // Attacks as a whole

    public AbilityBehaviour Attack(AbilityBehaviour behaviour, AttackBehaviourOptions options = default) => Attack(Caster, Target, behaviour, options);

    public AbilityBehaviour Attack(ITargetsSelector caster, ITargetsSelector target, AbilityBehaviour behaviour, AttackBehaviourOptions options = default) =>
        new AttackBehaviour(caster, target, behaviour, options);

    public IAbilityBehaviour SortedAttackSeries(
        ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2) =>
        new SortedAttackSeriesBehaviour(caster, target1, attack1, target2, attack2);

    public AbilityBehaviour StartAttack(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions options = default) =>
        new StartAttackBehaviour(caster, target, options);

    public AbilityBehaviour FinishAttack(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions options = default) =>
        new FinishAttackBehaviour(caster, target, options);

    public AbilityBehaviour TransferDamage(
        ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) =>
        new TransferDamageBehaviour(caster, originalTarget, transferTarget, abilityOrEffect);

    public AbilityBehaviour TransferHit(
        ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) =>
        new TransferHitBehaviour(caster, originalTarget, transferTarget, abilityOrEffect);

    /// <param name="conversionFormula">What the beneficiaries gain for what is lost.</param>
    public AbilityBehaviour StealHealth(
        ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, StatAddMode statAddMode, IAmountFormula amount,
        AbilityOrEffect? sourceAbility = null, Func<int, int> conversionFormula = null) =>
        new StealBehaviour(caster, beneficiaryGroups, targets, amount, StatType.Health, StatType.Health, statAddMode, sourceAbility, conversionFormula);

    /// <inheritdoc cref="StealHealth"/>
    public AbilityBehaviour StealArmor(
        ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, IAmountFormula amount,
        AbilityOrEffect? sourceAbility = null, Func<int, int> conversionFormula = null) =>
        new StealBehaviour(caster, beneficiaryGroups, targets, amount, StatType.Armor, StatType.Armor, StatAddMode.Add, sourceAbility, conversionFormula);

    /// <inheritdoc cref="StealHealth"/>
    public AbilityBehaviour StealArmorToShield(
        ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, IAmountFormula amount,
        AbilityOrEffect? sourceAbility = null, Func<int, int> conversionFormula = null) =>
        new StealBehaviour(caster, beneficiaryGroups, targets, amount, StatType.Shield, StatType.Armor, StatAddMode.Add, sourceAbility, conversionFormula);

    // The use of abilities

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

    /// <summary>Does nothing where the target is out of reach.</summary>
    public AbilityBehaviour UseNormalAttackIfAble(
        ITargetsSelector caster, ITargetsSelector target, AbilityOrEffect? parentAbility = null, AbilityOrEffect? triggerAbilityOrEffect = null,
        UseActiveAbilityBehaviourOptions options = default) =>
        UseNormalAttack(caster, target, parentAbility, triggerAbilityOrEffect, options with { InvalidTargetPolicy = InvalidTargetPolicy.Skip });

    public IAbilityTypeSelector UnitNormalAttackType(ITargetsSelector unit) => new UnitNormalAttackAbilitySelector(unit);

    public AbilityBehaviour TriggerAbility(
        ITargetsSelector entity, TriggeredAbilityType triggeredAbilityType, ITargetsSelector actor = null, ITargetsSelector caster = null,
        ITargetsSelector target = null, ITargetsSelector unitFeetTiles = null, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable,
        bool ignoreUnitHavingAbility = false) =>
        new TriggerAbilityBehaviour(entity, triggeredAbilityType, actor, caster, target, unitFeetTiles, ignoreUnitHavingAbility, selectionType);

    public AbilityBehaviour TriggerAbilityDelayed(
        ITargetsSelector entity, TriggeredAbilityType triggeredAbilityType, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new TriggerAbilityDelayedBehaviour(_state, entity, triggeredAbilityType, unitSelectionType);

    public AbilityBehaviour SetActiveAbilityUsed(ITargetsSelector units, ActiveAbilityType activeAbilityType) =>
        new SetActiveAbilityUsedBehaviour(units, activeAbilityType);

    // What units remember

    /// <inheritdoc cref="SetPersistentDataBehavior(AbilityOrEffect, ITargetsSelector, IAmountFormula, IAmountFormula)"/>
    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key, IAmountFormula value) =>
        new SetPersistentDataBehavior(abilityType, unit, key, value);

    /// <inheritdoc cref="SetPersistentDataBehavior(AbilityOrEffect, ITargetsSelector, IAmountFormula, IAmountFormula)"/>
    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAmountFormula value) =>
        new SetPersistentDataBehavior(abilityType, unit, key, value);

    /// <inheritdoc cref="SetPersistentDataBehavior(AbilityOrEffect, ITargetsSelector, IAmountFormula, IAmountFormula)"/>
    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, string key, IAmountFormula value) =>
        SetPersistentData(abilityType, unit, Get(key), value);

    /// <summary>Remembers 1 while the condition holds, else 0.</summary>
    public AbilityBehaviour SetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAbilityTrigger value) =>
        SetPersistentData(abilityType, unit, key, ConditionalAmount(value, One, Zero));

    public AbilityBehaviour SetCache(ITargetsSelector selector) => new SetCacheBehaviour(selector);
    public AbilityBehaviour SetCache(IAmountFormula formula) => new SetCacheBehaviour(formula);
}
