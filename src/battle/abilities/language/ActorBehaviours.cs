/*
 * Changes what units have and may do: abilities, traits, flags, turns and forced targets; it also
 * raises events, publishes information and clears stored data or caches. Behaviours that treat
 * each unit alike derive from UnitsBehaviour, whose Execute selects the units and calls the
 * per-unit Execute of the subclass. Those that need the entities of the event or a second selector
 * derive from AbilityBehaviour directly. Some changes go through the operation processor, while
 * flags and forced targets are written straight to the components of the unit.
 */
namespace KalnBattle;

// Behaviours that give and take abilities, traits and flags of units, and that change what units may still do this turn.

/// <summary>Base of behaviours that do the same for each target.</summary>
public abstract class UnitsBehaviour(ITargetsSelector targets, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) : AbilityBehaviour
{
    /// <summary>
    /// Sealed, so that subclasses cannot bypass the selection. A unit that is selected twice is
    /// handled once.
    /// </summary>
    public sealed override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var unit in targets.SelectUniqueUnits(entities, selectionType)) Execute(unit, processor);
        return default;
    }

    /// <summary>
    /// Gets no event entities, so a behaviour that has to calculate an amount for the event cannot
    /// be built on this base.
    /// </summary>
    protected abstract void Execute(IEntity unit, IOperationProcessor processor);
}

/// <summary>
/// The state is fixed when the behaviour is built, and the same one is passed for each unit.
/// </summary>
public sealed class AddActiveAbilityBehaviour(ITargetsSelector targets, ActiveAbilityType activeAbilityType, AbilityState abilityState)
    : UnitsBehaviour(targets)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.AddActiveAbility(unit, activeAbilityType, abilityState);
}

public sealed class AddTriggeredAbilityBehaviour(ITargetsSelector targets, TriggeredAbilityType triggeredAbilityType, AbilityState abilityState)
    : UnitsBehaviour(targets)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.AddTriggeredAbility(unit, triggeredAbilityType, abilityState);
}

public sealed class RemoveActiveAbilityBehaviour(ITargetsSelector targets, ActiveAbilityType activeAbilityType) : UnitsBehaviour(targets)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.RemoveActiveAbility(unit, activeAbilityType);
}

public sealed class RemoveTriggeredAbilityBehaviour(ITargetsSelector targets, TriggeredAbilityType triggeredAbilityType) : UnitsBehaviour(targets)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.RemoveTriggeredAbility(unit, triggeredAbilityType);
}

/// <summary>Adds a flag to the units, even to dead ones.</summary>
public sealed class AddFlagBehaviour(ITargetsSelector targets, UnitFlag flag) : UnitsBehaviour(targets, UnitSelectionType.OnlyTargetable)
{
    /// <summary>
    /// Written directly to the component, so each selected unit must have a UnitFlagsComponent.
    /// </summary>
    protected override void Execute(IEntity unit, IOperationProcessor processor) => unit.GetComponent<UnitFlagsComponent>().Add(flag);
}

/// <summary>
/// Selects differently from AddFlagBehaviour: a dead unit keeps its flag, while a living one can
/// lose it even if it cannot be targeted.
/// </summary>
public sealed class RemoveFlagBehaviour(ITargetsSelector targets, UnitFlag flag) : UnitsBehaviour(targets, UnitSelectionType.OnlyAlive)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => unit.GetComponent<UnitFlagsComponent>().Remove(flag);
}

public sealed class AddTraitBehaviour(ITargetsSelector targets, UnitTrait trait, bool isTemporary) : UnitsBehaviour(targets)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.AddTrait(unit, trait, isTemporary);
}

public sealed class RemoveTraitBehaviour(ITargetsSelector targets, UnitTrait trait, bool isTemporary) : UnitsBehaviour(targets)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.RemoveTrait(unit, trait, isTemporary);
}

/// <summary>
/// Any filters out neither dead nor untargetable units, so a unit that died during its own action
/// still has its turn finished.
/// </summary>
public sealed class FinishUnitTurnBehaviour(ITargetsSelector units) : UnitsBehaviour(units, UnitSelectionType.Any)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.FinishUnitTurn(unit);
}

/// <summary>Lets units use their abilities again.</summary>
public sealed class ResetActiveAbilityBehaviour(ITargetsSelector units) : UnitsBehaviour(units)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor) => processor.ResetActiveAbility(unit);
}

/// <summary>Lets units that have acted act again this turn.</summary>
/// <param name="resetMovement">Whether the units may also move again.</param>
public sealed class ResetUnitTurnBehaviour(IStreamDispatcher events, ITargetsSelector targets, bool resetMovement)
    : UnitsBehaviour(targets, UnitSelectionType.OnlyAlive)
{
    protected override void Execute(IEntity unit, IOperationProcessor processor)
    {
        // The mark for having no action left is always removed, the mark for having moved only on
        // request. Without resetMovement, a unit that moved and attacked may attack again but not
        // move.
        unit.GetComponent<UnitFlagsComponent>().RemoveTurnFlags(removeNoActionAvailable: true, removeMoved: resetMovement);
        // The flags are changed directly on the component, so this step tells listeners that the
        // turn of the unit is no longer finished.
        events.Action(StepType.ChangeStats, unit.Id, new() { [TagKey.UnitStats_TurnFinished] = 0 });
    }
}

/// <summary>Forces an attacker to attack the target. It can only attack its forced targets as long as it has any.</summary>
public sealed class AddForcedAttackTargetBehaviour(ITargetsSelector attacker, ITargetsSelector target) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Only one attacker is handled; without one nothing happens.
        if (attacker.SelectUnit(entities) is not { } forced) return default;
        var targets = forced.GetComponent<AttackComponent>().OnlyTargets;
        // Each id is kept once, so that a single removal lifts the constraint: if unit 7 is forced
        // twice, the list holds one 7, and one Remove(7) clears it.
        foreach (var unit in target.SelectUniqueUnits(entities))
            if (!targets.Contains(unit.Id))
                targets.Add(unit.Id);
        return default;
    }
}

public sealed class RemoveForcedAttackTargetBehaviour(ITargetsSelector attacker, ITargetsSelector target) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (attacker.SelectUnit(entities) is not { } forced) return default;
        var targets = forced.GetComponent<AttackComponent>().OnlyTargets;
        // Dead and untargetable units are included. If the id of a dead target stayed in the list,
        // the attacker would remain bound to a unit that it can no longer attack.
        foreach (var unit in target.SelectUniqueUnits(entities, UnitSelectionType.Any)) targets.Remove(unit.Id);
        return default;
    }
}

/// <summary>Removes the data that <see cref="SetPersistentDataBehavior"/> stored for an actor.</summary>
public sealed class ClearPersistentDataBehaviour(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unit.SelectActor(entities) is not { } actor) return default;
        // The key is calculated from the current entities, so ability and formula must give the
        // same key as when the data was stored. If the actor has no memory for the ability, there
        // is nothing to clear.
        AbilityMemory.Of(actor, abilityType)?.ClearPersistentData(AbilityMemory.KeyFrom(key, entities));
        return default;
    }
}

/// <summary>Raises an event, with the entities of the current one unless others are given.</summary>
/// <param name="immediately">Whether the event is handled at once, even inside an atomic group.</param>
public sealed class EvaluateAbilitiesBehaviour(
    EventTriggerType triggerType, ITargetsSelector? caster, ITargetsSelector? actor, ITargetsSelector? target, bool immediately) : AbilityBehaviour
{
    /// <summary>
    /// Raises the event with the entities of the current one unchanged.
    /// </summary>
    public EvaluateAbilitiesBehaviour(EventTriggerType triggerType, bool immediately) : this(triggerType, null, null, null, immediately) { }

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Works on a copy, so only caster, actor and target can differ; damage, tiles and
        // abilities stay those of the current event.
        var context = entities;
        // A selector that is given but finds no unit sets null and does not keep the old entity.
        // All three read the original entities, so a replaced caster does not influence the choice
        // of actor or target.
        if (caster != null) context.Caster = caster.SelectUnit(entities);
        if (actor != null) context.Actor = actor.SelectUnit(entities);
        if (target != null) context.Target = target.SelectUnit(entities);
        // The previous result is passed on only if the event is not handled immediately.
        if (immediately) processor.EvaluateAbilitiesImmediately(triggerType, context);
        else processor.EvaluateAbilities(triggerType, context, PreviousResult);
        return default;
    }
}

/// <summary>Publishes information without changing the battle.</summary>
public sealed class InformBehaviour : AbilityBehaviour
{
    /// <summary>
    /// One of the two is set, depending on the constructor: formulas that are calculated at each
    /// execution, or fixed numbers.
    /// </summary>
    private readonly OrderedDictionary<TagKey, IAmountFormula>? _info;
    private readonly OrderedDictionary<TagKey, int>? _directInfo;

    public InformBehaviour(OrderedDictionary<TagKey, IAmountFormula> info) => _info = info;
    public InformBehaviour(OrderedDictionary<TagKey, int> info) => _directInfo = info;

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Calculated values go into a new dictionary at each execution, as adding the same keys to
        // a kept one would throw the second time. Fixed numbers are passed as the stored
        // dictionary itself, so a change to it would show in later executions.
        var tags = _directInfo ?? [];
        if (_directInfo == null && _info != null)
            foreach (var (key, amount) in _info)
                tags.Add(key, amount.Calculate(entities));
        processor.Inform(tags);
        return default;
    }
}

/// <summary>Clears the caches of the queries, for behaviours that depend on a very recent change.</summary>
public sealed class InvalidateCachesBehaviour : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Has to stand after the change and before the behaviour that queries it; in another order
        // the query could still answer from the old cache.
        processor.InvalidateCaches();
        return default;
    }
}
