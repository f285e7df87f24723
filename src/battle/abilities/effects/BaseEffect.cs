using KalnCore;

namespace KalnBattle;

/// <summary>
/// Base of all effects. One object serves all effects of its type in a battle. It keeps no state, which is in the entity of each effect. Most subclasses only
/// override the properties that say when they are active, which targets they have, when they end and what they do; these are read once. The methods with the
/// same purpose are for answers that depend on a single effect.
/// </summary>
public abstract partial class BaseEffect : IEffect
{
    private static readonly List<ITriggeredAbility> _noAbilities = [];

    protected EffectType EffectType;
    protected DSLFactory DSL = null!;
    protected IBattleQuery Query = null!;
    protected IMatchState State = null!;
    protected AbilityConfiguration Config = null!;
    protected IOperationProcessor OperationProcessor = null!;
    protected IStreamDispatcher Events = null!;
    protected IEffectsQuery EffectsQuery = null!;
    protected IKalnLogger Logger = null!;
    private readonly UnitEffectType? _unitEffectType;

    /// <param name="sourceAbility">The ability whose configuration the effect uses.</param>
    /// <param name="unitEffectType">Whether the effect counts as positive or negative for its targets; null for neither.</param>
    protected BaseEffect(
        AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool hasAutomaticActivation = true, UnitAffinity? affinity = null)
    {
        SourceAbility = sourceAbility;
        _unitEffectType = unitEffectType;
        HasAutomaticActivation = hasAutomaticActivation;
        Affinity = affinity;
    }

    protected BaseEffect(UnitTrait sourceTrait, UnitEffectType? unitEffectType = null, bool hasAutomaticActivation = true, UnitAffinity? affinity = null)
        : this((AbilityOrEffect?)null, unitEffectType, hasAutomaticActivation, affinity) => SourceTrait = sourceTrait;

    public void Init(
        EffectType effectType, DSLFactory dsl, IBattleQuery query, IMatchState state, AbilityConfiguration config, IOperationProcessor operationProcessor,
        IStreamDispatcher events, IEffectsQuery effectsQuery, IKalnLogger logger)
    {
        EffectType = effectType;
        DSL = dsl;
        Query = query;
        State = state;
        Config = new LinkedAbilityConfiguration(effectType, config ?? new());
        OperationProcessor = operationProcessor;
        Events = events;
        EffectsQuery = effectsQuery;
        Logger = logger;
    }

    // Properties of the type

    public bool HasAutomaticActivation { get; }
    public AbilityOrEffect? SourceAbility { get; }
    public UnitTrait? SourceTrait { get; }
    protected UnitAffinity? Affinity { get; }
    public virtual int Priority => 0;
    public virtual AbilityAttackType AbilityAttackType => AbilityAttackType.Others;
    public virtual bool KeepOnRevive => true;
    public virtual bool KeepOnChangeOwner => true;
    public virtual KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterUnitRemove;
    public virtual bool AlwaysCreateOneEntityPerEffect => false;
    public virtual bool AllowInAtomicMode => false;
    protected virtual bool CanTargetSteppables => false;

    /// <summary>Whether units with the trait Immune are not affected.</summary>
    protected virtual bool CanBeImmuneTo => false;

    /// <summary>The targets of the effect: its owner, unless overridden.</summary>
    protected virtual TargetsSelector Targets => DSL.Owner;

    /// <summary>When the effect is active. While it is not, it stays but has no targets. The owner is also the caster in this condition.</summary>
    protected virtual AbilityTrigger ActiveWhen => DSL.True;

    /// <summary>The event that removes the effect. The owner in this condition is that of the effect.</summary>
    protected virtual AbilityTrigger EndsWhen => DSL.No;

    protected virtual TargetsSelector CreateTargetSelector(IEntity effect) => BuiltTargets;
    protected virtual AbilityTrigger CreateActiveCondition(IEntity effect) => BuiltActiveWhen;

    /// <summary>The condition for one effect and its owner, used instead of <see cref="ActiveWhen"/>; null when there is none.</summary>
    protected virtual AbilityTrigger? CreateActiveCondition(IEntity effect, IEntity owner) => null;

    /// <summary>A further condition during simulations, for effects that depend on recent events; null for none.</summary>
    protected virtual AbilityTrigger? CreateSimulationActiveCondition(IEntity effect) => null;

    protected virtual AbilityTrigger CreateRemoveEffectTrigger(IEntity effect) => BuiltEndsWhen;

    private TargetsSelector BuiltTargets => field ??= Targets;
    private AbilityTrigger BuiltActiveWhen => field ??= ActiveWhen;
    private AbilityTrigger BuiltEndsWhen => field ??= EndsWhen;
    private AbilityTrigger BuiltReactsWhen => field ??= ReactsWhen;

    /// <summary>The changes after which the effect is refreshed; null for all.</summary>
    protected virtual RefreshEffectTrigger[]? GetRefreshTriggers() => null;

    protected static readonly RefreshEffectTrigger[] WhenUnitsMove = [RefreshEffectTrigger.UnitsChanged, RefreshEffectTrigger.UnitPositionChanged];

    protected static readonly RefreshEffectTrigger[] WhenUnitsMoveOrEffectsChange = [.. WhenUnitsMove, RefreshEffectTrigger.EffectsChanged];

    public bool ShouldRefreshForTrigger(RefreshEffectTrigger trigger) =>
        trigger is RefreshEffectTrigger.Forced or RefreshEffectTrigger.Simulation or RefreshEffectTrigger.Custom ||
        GetRefreshTriggers() is not { Length: > 0 } triggers || Array.IndexOf(triggers, trigger) >= 0;

    public bool ShouldBeActive(AbilityEntities entities, IEntity effect)
    {
        var condition = CreateActiveCondition(effect, entities.Owner) ?? CreateActiveCondition(effect);
        var isActive = condition.ShouldTrigger(entities, EventTriggerType.Custom);
        if (!State.InSimulationMode || State.InSimulationCleanupPhase) return isActive;
        var holdsInSimulation = CreateSimulationActiveCondition(effect)?.ShouldTrigger(entities, EventTriggerType.Custom) ?? true;
        return isActive && holdsInSimulation;
    }

    public DisposableList<IEntity> GetTargets(AbilityEntities entities, IEntity effect)
    {
        entities.Effect = effect;
        var targets = ListPool<IEntity>.GetDisposable();
        CreateTargetSelector(effect).Collect(targets, entities);
        if (CanTargetSteppables) return targets;
        for (int i = targets.Count - 1; i >= 0; i--)
            if (IsSteppable(targets[i]))
                targets.RemoveAt(i);
        return targets;
    }

    private bool IsSteppable(IEntity target) => target.HasTrait(UnitTrait.Steppable) && target.IsUnit() && target.IsAlive(State) && target.IsTargetable();

    // Changes of the targets

    public void Apply(IEntity owner, IEntity target, IEntity effect)
    {
        ApplyInternal(owner, target, effect);
        GetUnitEffects(target)?.Add(effect.Id);
    }

    public void Revert(IEntity owner, IEntity target, IEntity effect)
    {
        RevertInternal(owner, target, effect);
        RemoveSubEffects(effect, removeAll: owner.Equals(target), target);
        GetUnitEffects(target)?.Remove(effect.Id);
    }

    public void Update(IEntity owner, IEntity target, IEntity effect) => UpdateInternal(owner, target, effect);
    public void Refresh(IEntity owner, IEntity target, IEntity effect) => RefreshInternal(owner, target, effect);

    protected virtual void ApplyInternal(IEntity owner, IEntity target, IEntity effect) { }
    protected virtual void RevertInternal(IEntity owner, IEntity target, IEntity effect) { }

    /// <inheritdoc cref="IEffect.Update"/>
    protected virtual void UpdateInternal(IEntity owner, IEntity target, IEntity effect) { }

    /// <inheritdoc cref="IEffect.Refresh"/>
    protected virtual void RefreshInternal(IEntity owner, IEntity target, IEntity effect) { }

    private OrderedSet<EntityId>? GetUnitEffects(IEntity target) =>
        _unitEffectType is { } type && target.TryGetComponent<UnitComponent>(out var unit)
            ? type == UnitEffectType.Positive ? unit.PositiveUnitEffects : unit.NegativeUnitEffects
            : null;

    // Reactions to events: one of the effect itself, and one for each of its targets

    public virtual List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        var abilities = CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
        if (!CreateRemoveEffectTrigger(effect).ShouldTrigger(entities, triggerType)) return abilities ?? _noAbilities;
        var removal = DSL.Triggered(DSL.True, GetRemoveEffectBehaviour(effect));
        return abilities == null ? [removal] : [.. abilities, removal];
    }

    /// <summary>Abilities that run as reactions to the event if their own conditions hold. Their owner is that of the effect.</summary>
    protected virtual List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) => null;

    public bool WillExecute(IEntity effect, AbilityEntities entities, EventTriggerType triggerType) =>
        effect.GetComponent<EffectComponent>().IsActive && CreateTargetTrigger(effect).ShouldTrigger(entities, triggerType);

    public void ExecuteFor(AbilityState abilityState, AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (!WillExecute(effect, entities, triggerType) || TargetExecuteFor().Select(entities).Exists(EntityIsImmuneToEffect)) return;
        new Language.TriggeredAbility(
            null!, CreateTargetTriggerBehaviour(effect, abilityState, entities), Config, DSL, State, Query, OperationProcessor, EffectsQuery)
            .ExecuteBy(abilityState, entities, triggerType);
    }

    public virtual TargetsSelector TargetExecuteFor() => DSL.None();

    /// <summary>The condition under which the effect reacts for one of its targets, which is the owner here. <see cref="CreateTargetTriggerBehaviour"/> is the reaction.</summary>
    protected virtual AbilityTrigger ReactsWhen => DSL.No;

    protected virtual AbilityTrigger CreateTargetTrigger(IEntity effect) => BuiltReactsWhen;

    protected virtual AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) => DSL.Nothing();

    public virtual bool EntityIsImmuneToEffect(IEntity entity) => CanBeImmuneTo && entity.HasTrait(UnitTrait.Immune);
    public UnitEffectType? GetUnitEffectType() => _unitEffectType;

    public Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        GetLocalizationDataInternal(abilityState, entities);

    protected virtual Dictionary<AbilityParam, int>? GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) => null;

    // Helpers for subclasses

    /// <summary>The unit that added the current effect.</summary>
    protected TargetsSelector SourceUnit => DSL.EffectSource(DSL.Effect);

    /// <summary>The entity at the other end of the current bond.</summary>
    protected TargetsSelector BondedEntity => DSL.BondedEntityFromEffect(DSL.Effect);

    /// <summary>The configured variable, at the level of the current effect.</summary>
    protected IAmountFormula Variable(AbilityVariableType variable)
    {
        Config.Needs(variable);
        return new EffectVariable(this, variable);
    }

    /// <summary>The configured constant. It may be missing as long as the formula is not used.</summary>
    protected IAmountFormula Constant(AbilityConstantType constant)
    {
        Config.Needs(constant);
        return new ConfiguredConstant(Config, constant);
    }

    /// <summary>A number from the battle's configuration that holds for all effects of a kind.</summary>
    protected IAmountFormula BattleNumber(EffectConfigType type) => new BattleNumberFormula(this, type);

    /// <summary>Those of the units whose ids are listed in the ability's configuration.</summary>
    protected TargetsSelector ListedUnits(TargetsSelector units) => DSL.UnitsWithIds(units, Config.GetStringArrayConstant(AbilityConstantType.unitIds) ?? []);

    protected TargetsSelector AdjacentFriends => DSL.AdjacentFriends(DSL.Owner, unique: true);

    /// <summary>A list with a single reaction, for <see cref="CreateHandleTriggerAbilitiesInternal"/>.</summary>
    protected List<ITriggeredAbility> React(AbilityTrigger condition, AbilityBehaviour behaviour) => [DSL.Triggered(condition, behaviour)];

    /// <summary>Changes a stat, with the effect as source.</summary>
    protected void ChangeStat(
        IEntity target, IEntity effect, Stat stat, int amount, bool isHidden = false, bool isModifiable = false,
        UnitSelectionType selectionType = UnitSelectionType.Any)
    {
        foreach (var actor in DSL.Entity(target).SelectUniqueActors(selectionType: selectionType))
            OperationProcessor.TransformUnit(actor, [new(stat, amount, isModifiable, effect.Id)], isHidden);
    }

    public AbilityStateReference GetAbilityStateReference(IEntity effect) => effect.GetComponent<EffectComponent>().AbilityState;

    public AbilityState GetAbilityState(IEntity effect)
    {
        if (Query.GetAbilityState(GetAbilityStateReference(effect)) is { } abilityState) return abilityState;
        Logger.Log($"Could not find Effect AbilityState based on AbilityReference for effect {EffectType}", LogTopic.BattleLogic, LogLevel.Error);
        return new(1);
    }

    /// <summary>The unit that added the effect; null when it no longer exists.</summary>
    public IEntity? GetSourceUnit(IEntity effect) => State.Get(effect.GetComponent<EffectComponent>().SourceUnitId);

    public TargetsSelector GetSourceUnitSelector(IEntity effect) => DSL.Get(GetSourceUnit(effect));
    public AbilityBehaviour GetRemoveEffectBehaviour(IEntity effect) => DSL.RemoveEffect(DSL.Entity(effect));

    /// <summary>Adds a separate effect that lasts as long as this one.</summary>
    public void AddEffectWithSameTurns(IEntity effect, IEntity target, EffectBuilder effectBuilder, EffectType effectType) =>
        OperationProcessor.AddEffect(GetSourceUnit(effect), target, effectBuilder, effectType, new() { Turns = GetTurns(effect) });

    /// <summary>Adds an effect as a part of this one. The part is removed together with this effect.</summary>
    public void AddSubEffect(IEntity effect, IEntity target, EffectBuilder effectBuilder, EffectType effectType, int? turns = null)
    {
        if (State.InSimulationMode)
            Logger.Log(
                "Should not add a sub effect during simulation. This will create a new entity and leads to the state not being the same after simulation",
                LogTopic.BattleLogic, LogLevel.Error);
        AddPart(effect, target, effectBuilder, effectType, turns);
    }

    public void AddSubEffect(IEntity effect, IEntity target, EffectType effectType, int? turns = null) =>
        AddPart(effect, target, AddEffectBehaviour.DefaultEffectBuilder(GetAbilityStateReference(effect)), effectType, turns);

    public void AddSubEffectWithSameTurns(IEntity effect, IEntity target, EffectBuilder effectBuilder, EffectType effectType) =>
        AddSubEffect(effect, target, effectBuilder, effectType, GetTurns(effect));

    public void AddSubEffectWithSameTurns(IEntity effect, IEntity target, EffectType effectType) => AddSubEffect(effect, target, effectType, GetTurns(effect));

    /// <param name="removeAll">Whether all parts are removed; otherwise only those that the target owns.</param>
    public void RemoveSubEffects(IEntity effect, bool removeAll, IEntity target)
    {
        var subEffects = effect.GetComponent<EffectComponent>().SubEffects;
        if (subEffects.Count == 0) return;
        foreach (var id in subEffects.ToArray())
            if (State.Get(id) is { } subEffect && (removeAll || subEffect.GetComponent<EffectComponent>().OwnerId == target.Id))
                OperationProcessor.RemoveEffect(subEffect);
    }

    public OperationResult ExecuteBehaviour(AbilityBehaviour behaviour, IEntity owner, IEntity target, IEntity effect) =>
        ExecuteBehaviour(behaviour, new AbilityEntities(owner: owner, target: target, effect: effect));

    public OperationResult ExecuteBehaviour(AbilityBehaviour behaviour, AbilityEntities entities) => behaviour.Execute(entities, OperationProcessor);

    public IAmountFormula GetMinMaxDamage(IEntity effect, bool isPrediction) =>
        GetDamage(effect, isPrediction, AbilityVariableType.minDmg, AbilityVariableType.maxDmg);

    /// <summary>The damage from the second pair of variables.</summary>
    public IAmountFormula GetMinMaxDamage2(IEntity effect, bool isPrediction) =>
        GetDamage(effect, isPrediction, AbilityVariableType.minDmg_2, AbilityVariableType.maxDmg_2);

    private IAmountFormula GetDamage(IEntity effect, bool isPrediction, AbilityVariableType min, AbilityVariableType max)
    {
        var abilityState = GetAbilityState(effect);
        var (from, to) = (Config.GetVariableForLevel(min, abilityState), Config.GetVariableForLevel(max, abilityState));
        return isPrediction ? DSL.Average(from, to) : DSL.RandomAmount(from, to);
    }

    private void AddPart(IEntity effect, IEntity target, EffectBuilder effectBuilder, EffectType effectType, int? turns) =>
        OperationProcessor.AddEffect(GetSourceUnit(effect), target, effectBuilder, effectType, new() { Turns = turns, ParentEffect = effect });

    private static int? GetTurns(IEntity effect) => effect.GetComponent<EffectComponent>() is { HasTurns: true } component ? component.RemainingTurns : null;

    private sealed class ConfiguredConstant(AbilityConfiguration config, AbilityConstantType constant) : ASimpleAmountFormula
    {
        private int? _value;

        public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
            _value ??= config.GetNumberConstant(constant);
    }

    private sealed class BattleNumberFormula(BaseEffect effect, EffectConfigType type) : ASimpleAmountFormula
    {
        public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => effect.Query.GetEffectConfig(type);
    }

    private sealed class EffectVariable(BaseEffect type, AbilityVariableType variable) : ASimpleAmountFormula
    {
        public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
            type.Config.GetVariableForLevel(variable, entities.Effect is { } effect ? type.GetAbilityState(effect) : new(1));
    }
}
