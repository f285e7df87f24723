namespace KalnBattle;

// Behaviours that choose, repeat and group others. The results of these others are dropped, unless a comment says otherwise.

public sealed class NoBehaviour : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) => default;
}

public sealed class DoBehaviour(Action<AbilityEntities> behaviour) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        behaviour(entities);
        return default;
    }
}

/// <summary>Runs one of two behaviours and returns its result.</summary>
public sealed class IfBehaviour(IAbilityTrigger abilityTrigger, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) =>
        abilityTrigger.ShouldTrigger(entities, EventTriggerType.Custom) ? ifBehaviour.Execute(entities, processor)
        : elseBehaviour?.Execute(entities, processor) ?? default;
}

/// <summary>
/// Runs a behaviour with a certain chance, or builds one for each entity and runs each with that chance. Results are returned only in the second case. Numbers are drawn even during simulations.
/// </summary>
public sealed class MaybeBehaviour : AbilityBehaviour
{
    private readonly IPseudoRNG _random;
    private readonly DSLFactory _dsl;
    private readonly Func<TargetsSelector, AbilityBehaviour>? _behaviourFactory;
    private readonly ITargetsSelector _entitiesSelector = null!;
    private readonly AbilityBehaviour? _behaviour;
    private readonly IAmountFormula _probability;

    /// <param name="probability">The chance in percent.</param>
    public MaybeBehaviour(IPseudoRNG random, DSLFactory dsl, AbilityBehaviour behaviour, IAmountFormula probability) =>
        (_random, _dsl, _behaviour, _probability) = (random, dsl, behaviour, probability);

    /// <inheritdoc cref="MaybeBehaviour(IPseudoRNG, DSLFactory, AbilityBehaviour, IAmountFormula)"/>
    public MaybeBehaviour(
        IPseudoRNG random, DSLFactory dsl, Func<TargetsSelector, AbilityBehaviour> behaviourFactory, ITargetsSelector entitiesSelector,
        IAmountFormula probability)
    {
        _random = random;
        _dsl = dsl;
        _behaviourFactory = behaviourFactory;
        _entitiesSelector = entitiesSelector;
        _probability = probability;
    }

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var chance = _probability.Calculate(entities);
        var result = new OperationResult();
        if (_behaviourFactory == null)
        {
            if (_behaviour != null && _random.NextBool(chance)) _behaviour.Execute(entities, processor);
            return result;
        }
        foreach (var entity in _entitiesSelector.Select(entities))
            if (_random.NextBool(chance))
                result.Combine(_behaviourFactory(_dsl.Entity(entity)).Execute(entities, processor));
        return result;
    }
}

/// <summary>
/// Runs the same behaviour for each entity, with the entity as the active target, or runs the behaviour that a function builds for each entity. A behaviour that asks to stop does not end the loop.
/// </summary>
public sealed class ForeachBehaviour : AbilityBehaviour
{
    private readonly DSLFactory _dsl;
    private readonly ITargetsSelector _entities;
    private readonly IAbilityBehaviour? _behaviour;
    private readonly Func<TargetsSelector, IAbilityBehaviour>? _function;

    public ForeachBehaviour(DSLFactory dsl, ITargetsSelector entities, Func<TargetsSelector, IAbilityBehaviour> function) =>
        (_dsl, _entities, _function) = (dsl, entities, function);

    public ForeachBehaviour(DSLFactory dsl, ITargetsSelector entities, IAbilityBehaviour behaviour) =>
        (_dsl, _entities, _behaviour) = (dsl, entities, behaviour);

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var entity in _entities.Select(entities))
        {
            if (_function != null) _function(_dsl.Entity(entity)).Execute(entities, processor);
            else _behaviour?.Execute(entities with { ActiveTarget = entity }, processor);
        }
        return default;
    }
}

/// <summary>Repeats a behaviour and returns the sum of the results. A behaviour that asks to stop does not end the loop.</summary>
public sealed class RepeatBehaviour(IAbilityBehaviour behaviour, IAmountFormula repeats) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        for (var left = repeats.Calculate(entities); left > 0; left--) result.Combine(behaviour.Execute(entities, processor));
        return result;
    }
}

/// <summary>Publishes all steps of a behaviour as one group.</summary>
public sealed class GroupBehaviour : AbilityBehaviour
{
    private readonly IAbilityBehaviour? _abilityBehaviour;
    private readonly Action? _behaviour;
    private readonly GroupType _groupType;
    private readonly ITargetsSelector _groupEntity;
    private readonly IStreamDispatcher _events;

    public GroupBehaviour(IAbilityBehaviour abilityBehaviour, ITargetsSelector groupEntity, GroupType groupType, IStreamDispatcher events) =>
        (_abilityBehaviour, _groupEntity, _groupType, _events) = (abilityBehaviour, groupEntity, groupType, events);

    public GroupBehaviour(Action behaviour, ITargetsSelector groupEntity, GroupType groupType, IStreamDispatcher events) =>
        (_behaviour, _groupEntity, _groupType, _events) = (behaviour, groupEntity, groupType, events);

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        _events.StartGroup(_groupType, _groupEntity.SelectFirst(entities)?.Id ?? EntityId.NO_ENTITY, "", null);
        _abilityBehaviour?.Execute(entities, processor);
        _behaviour?.Invoke();
        _events.FinishGroup();
        return default;
    }
}

/// <summary>Runs a behaviour as an atomic group: other abilities react only at its end.</summary>
public sealed class AtomicGroupBehaviour(IAbilityBehaviour abilityBehaviour, GroupType groupType, IOperationProcessor groupProcessor) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var context = entities;
        groupProcessor.CreateAtomicGroup(groupType, () => abilityBehaviour.Execute(context, processor), null, null, null);
        return default;
    }
}
