namespace KalnBattle;

/// <summary>Base of triggered abilities. The condition is built once for all units with the ability, the behaviour anew for each use.</summary>
public abstract class BaseTriggeredAbility : ITriggeredAbility
{
    protected TriggeredAbilityType AbilityType;
    protected DSLFactory DSL = null!;
    protected IMatchState State = null!;
    protected IBattleQuery Query = null!;
    protected IOperationProcessor OperationProcessor = null!;
    protected IEffectsDatabase EffectsDatabase = null!;
    protected IAbilityTrigger? CachedTrigger;

    public AbilityConfiguration Config { get; private set; } = null!;
    public virtual AbilityPriority Priority => AbilityPriority.Normal;
    public virtual bool AllowForDeadOwner => false;
    public virtual bool AllowInAtomicMode => false;
    public virtual bool CountsForHasBeenTriggered => true;

    public void Init(
        TriggeredAbilityType abilityType, DSLFactory dsl, IBattleQuery query, IMatchState state, AbilityConfiguration? config,
        IOperationProcessor operationProcessor, IEffectsDatabase effectsDatabase)
    {
        AbilityType = abilityType;
        DSL = dsl;
        Query = query;
        State = state;
        Config = new LinkedAbilityConfiguration(abilityType, config ?? new());
        OperationProcessor = operationProcessor;
        EffectsDatabase = effectsDatabase;
    }

    public bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        (CachedTrigger ??= CreateTrigger()).ShouldTrigger(entities, triggerType);

    public virtual void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType) =>
        Execute(CreateBehaviour(entities, abilityState, triggerType), entities);

    public void ExecuteBySimulation(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType) =>
        Execute(CreateSimulationBehaviour(abilityState, triggerType), entities);

    public virtual ITargetsSelector GetInitialTarget() => DSL.None();
    public virtual AttackRangeType GetAttackRangeType() => Config.AttackRangeType;
    public virtual EffectForDeploymentData? GetEffectForDeploymentData() => null;
    public virtual Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => null;

    /// <summary>The condition. It is shared by all units, so it must not depend on a single use or unit.</summary>
    protected abstract IAbilityTrigger CreateTrigger();

    /// <summary>The behaviour, for abilities that need the event's data. The others only override the next method.</summary>
    protected virtual IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType) =>
        CreateBehaviour(abilityState, triggerType);

    protected virtual IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();

    /// <summary>The behaviour during simulations, for the few abilities that take part in them.</summary>
    protected virtual IAbilityBehaviour CreateSimulationBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();

    /// <summary>Runs the behaviour, and then publishes that the ability was triggered.</summary>
    protected OperationResult Execute(IAbilityBehaviour behaviour, AbilityEntities entities)
    {
        entities.CurrentAbilityOrEffect = AbilityType;
        var result = behaviour.Execute(entities, OperationProcessor);
        entities.TriggerAbilityOrEffect = AbilityType;
        OperationProcessor.EvaluateAbilities(EventTriggerType.UnitTriggeredAbility, entities);
        return result;
    }

    /// <summary>Selects the state in which the owner has this ability.</summary>
    protected IAbilityStateSelector AbilityStateReference => DSL.AbilityState(DSL.Owner, AbilityType);

    protected IAmountFormula MinMaxDamage(AbilityState abilityState) =>
        DSL.RandomAmount(Value(AbilityVariableType.minDmg, abilityState), Value(AbilityVariableType.maxDmg, abilityState));

    protected IAmountFormula MinMaxDamage2(AbilityState abilityState) =>
        DSL.RandomAmount(Value(AbilityVariableType.minDmg_2, abilityState), Value(AbilityVariableType.maxDmg_2, abilityState));

    protected IAmountFormula MinMaxDamageAverage(AbilityState abilityState) =>
        DSL.Average(Value(AbilityVariableType.minDmg, abilityState), Value(AbilityVariableType.maxDmg, abilityState));

    protected IAmountFormula DmgDamage(AbilityState abilityState) => DSL.Direct(Value(AbilityVariableType.dmg, abilityState));

    protected int GetHits() => Config.GetNumberConstant(AbilityConstantType.nrOfHits);
    protected int GetHits2() => Config.GetNumberConstant(AbilityConstantType.nrOfHits_2);
    protected DamageProfileType? GetDamageProfile() => Config.GetDamageProfile();
    protected DamageProfileType GetDamageProfileOrDefault(DamageProfileType defaultValue) => Config.GetDamageProfile() ?? defaultValue;
    protected DamageProfileType GetDamageProfileOrDefault2(DamageProfileType defaultValue) => Config.GetDamageProfile2() ?? defaultValue;
    protected IEffect GetEffectImplementation(EffectType effectType) => EffectsDatabase.GetEffect(effectType);

    /// <summary>The configured variable at the level of the ability.</summary>
    protected IAmountFormula Variable(AbilityVariableType variable, AbilityState abilityState) => DSL.Direct(Value(variable, abilityState));

    /// <summary>The configured constant.</summary>
    protected IAmountFormula Constant(AbilityConstantType constant) => DSL.Direct(Config.GetNumberConstant(constant));

    /// <summary>Adds an effect to the owner, with this ability as its source.</summary>
    protected AbilityBehaviour AddToOwner(EffectType effectType) => DSL.AddEffect(effectType, AbilityStateReference, DSL.Owner, DSL.Owner);

    /// <summary>The options for units that the ability spawns, with the stats from its configuration.</summary>
    protected SpawnUnitOptions SummonOptions(AbilityState abilityState) => SpawnUnitOptions.WithStatsFromConfig(Config, abilityState);

    /// <summary>For <see cref="SpawnUnitOptions.BehaviourBeforeTriggers"/>: the spawned unit can't be targeted at first.</summary>
    protected AbilityBehaviour MarkAsJustSummoned(EffectType effectType = EffectType.JustSummoned) => DSL.AddEffect(effectType, null, DSL.Target);

    private int Value(AbilityVariableType variable, AbilityState abilityState) => Config.GetVariableForLevel(variable, abilityState);
}
