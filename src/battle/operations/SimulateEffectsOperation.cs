/*
 * Runs caller code in a changed battle and then undoes the change. Both Execute overloads take the
 * same path: Start marks the state and, where effects may react, copies each effect that takes
 * part in simulations; a DoAction method makes the change, calls the action and undoes its own
 * change in a finally block; End then refreshes the effects, puts the copies back and returns the
 * state to the mark. End relies on the unit or effect having been put back first. Simulations may
 * be nested, and only the outermost one rewinds the random numbers.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Runs an action as if a unit stood elsewhere or had an effect. Afterwards the battle is restored, including ids and random numbers, even when the action fails.</summary>
public sealed class SimulateEffectsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private readonly RefreshEffectsOperation _refresh = new(services, state, processor);

    public T Execute<T>(IEntity unit, UnitPosition position, Func<T> action)
    {
        // Some callers give a single tile for a unit that covers several; its current position is used then.
        if (position.Tiles is [_] && unit.GetFeetCount() > 1) position = unit.GetUnitPosition(State);
        var isThere = unit.IsAt(position, State);
        // A unit that already stands there and isn't teleporting needs no change, so the action
        // runs directly, with no effects remembered or refreshed.
        var changesNothing = isThere && !RequiresFullSimulation(unit);
        var simulation = Start(refreshEffects: !changesNothing);
        try
        {
            return changesNothing ? action()
                : isThere ? DoActionInSimulatedOnSameTile(unit, action)
                : DoActionInSimulatedTile(unit, position, action);
        }
        finally
        {
            End(simulation);
        }
    }

    /// <param name="bondedEntityId">The entity at the other end of a bond; NO_ENTITY for other effects.</param>
    public T Execute<T>(IEntity? unit, EffectType effectType, Func<T> action, EntityId bondedEntityId)
    {
        // An inactive effect of this type counts as present too. A null unit does not, so effects
        // are remembered although none gets added.
        var changesNothing = unit != null && EffectsQuery.IsEffectTarget(unit, effectType, onlyActive: false);
        var simulation = Start(refreshEffects: !changesNothing);
        try
        {
            return changesNothing ? action() : DoActionWithSimulatedEffect(unit, effectType, action, bondedEntityId);
        }
        finally
        {
            End(simulation);
        }
    }

    private Simulation Start(bool refreshEffects)
    {
        if (State.IsSimulationDisallowed) Logger.Log("Simulation is not allowed", LogTopic.BattleLogic, LogLevel.Warning);
        // The mode is read before it is set below, so it is true only for a simulation started
        // inside another one.
        var simulation = new Simulation(
            State.InSimulationMode, State.Mark(), State.GetPool(EntityPool.PlayingEffects).Count, refreshEffects ? RememberEffects() : null);
        // A nested simulation takes no mark, so its draws are undone only when the outermost one
        // ends.
        if (!simulation.IsWithinAnother) Random.Mark();
        State.InSimulationMode = true;
        return simulation;
    }

    private void End(in Simulation simulation)
    {
        State.InSimulationCleanupPhase = true;
        try
        {
            if (simulation.Effects is { } effects)
            {
                // The refresh lets effects react to the change being undone; PutBack then corrects
                // what still differs from the copies.
                RefreshSimulatedEffects();
                foreach (var effect in effects) effect.PutBack(State, _refresh);
                effects.Dispose();
            }
        }
        finally
        {
            // A nested simulation leaves the mode on for the one around it.
            State.InSimulationMode = simulation.IsWithinAnother;
            State.InSimulationCleanupPhase = false;
            // Entities created during the simulation must leave the cache before the state returns
            // to the mark. With a mark at 100 and a current id of 103, ids 101 to 103 are looked
            // up, and ids without an entity are skipped.
            for (var id = simulation.Mark.CurrentId + 1; id <= State.GetMatch().CurrentId; id++)
                if (State.Get((EntityId)id) is { } added) AbilityAndEffectCache.RemoveEntity(added);
            State.ReturnTo(simulation.Mark);
            if (!simulation.IsWithinAnother) Random.ReturnToMark();
        }
        if (State.GetPool(EntityPool.PlayingEffects).Count != simulation.PlayingEffects)
            LogError("Active effect count got changed during simulation. This is very bad.");
    }

    private T DoActionInSimulatedOnSameTile<T>(IEntity unit, Func<T> action)
    {
        if (unit.IsDead(State)) return action();
        var flags = unit.GetComponent<UnitFlagsComponent>();
        // Add tells whether the flag was missing. A flag the unit already had must survive, so
        // only a new one is removed.
        var isNew = flags.Add(UnitFlag.ArrivedAtFinalTile);
        try
        {
            // Effects are refreshed while the flag is set, so that they can take the arrival into
            // account.
            RefreshSimulatedEffects();
            return action();
        }
        finally
        {
            if (isNew) flags.Remove(UnitFlag.ArrivedAtFinalTile);
        }
    }

    private T DoActionInSimulatedTile<T>(IEntity unit, UnitPosition position, Func<T> action)
    {
        if (!unit.IsUnit() || unit.IsDead(State)) return action();
        var start = unit.GetTiles(State);
        var flags = unit.GetComponent<UnitFlagsComponent>();
        var component = unit.GetComponent<UnitComponent>();
        var charged = component.ChargedEntities;
        // Collected before the move, since the unit will take over the tiles on which these stand.
        var steppables = GetSteppableUnitsByPosition(position);
        // Must be read before SetMovedFlag, so that the finally block removes Teleported only from
        // a unit that didn't have it.
        var wasTeleported = flags.Has(UnitFlag.Teleported);
        var moved = unit.SetMovedFlag(State);
        var arrived = flags.Add(UnitFlag.ArrivedAtFinalTile);
        // The component works on a copy meanwhile, so entities charged in the simulation don't
        // reach the original list, which is put back at the end.
        component.ChargedEntities = [.. charged];
        DisposableList<IEntity>? addedEffects = null;
        try
        {
            Processor.MoveUnit(unit, position, null, new() { IgnoreUnitMovementBlockers = true });
            addedEffects = SimulateMoveUnitTriggers(unit, start, position.Tiles);
            RefreshSimulatedEffects();
            return action();
        }
        finally
        {
            // The order matters: added effects go first, then the unit leaves the simulated tiles,
            // and only then can the steppable units take them again.
            if (addedEffects != null) ResetAddedEffects(addedEffects);
            // The unit is put back without a move, because a move may be refused.
            if (start.Count > 0) Processor.SetUnitPosition(unit, start, resetPreviousTile: true);
            else Processor.RemoveUnitFromTiles(unit, removeTileFromUnit: true);
            ResetSteppableUnits(steppables, unit);
            if (moved)
            {
                flags.Remove(UnitFlag.Moved);
                if (!wasTeleported) flags.Remove(UnitFlag.Teleported);
            }
            if (arrived) flags.Remove(UnitFlag.ArrivedAtFinalTile);
            component.ChargedEntities = charged;
        }
    }

    private T DoActionWithSimulatedEffect<T>(IEntity? unit, EffectType effectType, Func<T> action, EntityId bondedEntityId)
    {
        if (unit == null || unit.IsDead(State)) return action();
        if (!StaticBattleRules.Effect.ShouldRefreshDuringSimulation(effectType))
            LogError("Trying to simulate an effect that doesn't refresh in simulation mode");
        // The unit is passed for both roles. EffectAdded may be null; the action then runs without
        // the effect and nothing is removed.
        var added = Processor.AddEffect(unit, unit, AddEffectBehaviour.GetEffectBuilder(default, bondedEntityId), effectType).EffectAdded;
        try
        {
            return action();
        }
        finally
        {
            if (added != null) Processor.RemoveEffect(added);
        }
    }

    private void RefreshSimulatedEffects()
    {
        var pool = State.GetPool(EntityPool.EffectsToSimulate);
        if (pool.Count == 0) return;
        // The refreshes below go over a copy, because they may change the pool.
        using var effects = ListPool<IEntity>.GetDisposable();
        using var priorities = ListPool<int>.GetDisposable();
        foreach (var effect in pool)
        {
            var priority = EffectsDatabase.GetEffect(effect.GetComponent<EffectComponent>().EffectType).GetPriority();
            // Sorts from high to low priority and keeps the pool's order among equals: priorities
            // 1, 3, 3, 2 become 3, 3, 2, 1, with the first 3 still in front.
            var index = effects.Count;
            while (index > 0 && priorities[index - 1] < priority) index--;
            effects.Insert(index, effect);
            priorities.Insert(index, priority);
        }
        foreach (var effect in effects)
            Processor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.Simulation, effect.Id));
    }

    /// <returns>The effects that abilities added because of the move.</returns>
    private DisposableList<IEntity> SimulateMoveUnitTriggers(IEntity unit, List<IEntity> startingTiles, List<IEntity>? simulatedTiles)
    {
        using var before = ListPool<IEntity>.GetDisposable(State.GetPool(EntityPool.PlayingEffects));
        var entities = new AbilityEntities(actor: unit, caster: unit, target: unit, targetTiles: simulatedTiles, casterTiles: startingTiles);
        Processor.SimulateEvaluateAbilities(EventTriggerType.UnitPositionChanged_1, entities);
        Processor.SimulateEvaluateAbilities(EventTriggerType.UnitPositionChanged_2, entities);
        // Not disposed here: the list goes to the caller, and ResetAddedEffects disposes it.
        var added = ListPool<IEntity>.GetDisposable();
        foreach (var effect in State.GetPool(EntityPool.PlayingEffects))
            if (!before.Contains(effect)) added.Add(effect);
        return added;
    }

    private void ResetAddedEffects(DisposableList<IEntity> effects)
    {
        foreach (var effect in effects) Processor.RemoveEffect(effect);
        effects.Dispose();
    }

    private List<IEntity>? GetSteppableUnitsByPosition(UnitPosition position)
    {
        List<IEntity>? units = null;
        foreach (var tile in position.Tiles ?? [])
            if (tile.GetSteppableUnit(State, out var steppable)) (units ??= []).Add(steppable);
        return units;
    }

    private void ResetSteppableUnits(List<IEntity>? steppables, IEntity moved)
    {
        // Each one is set again on the tiles it still names as its own. The moved unit is skipped,
        // as it is back at its start already.
        foreach (var steppable in steppables ?? [])
            if (!steppable.Equals(moved)) Processor.SetUnitPosition(steppable, steppable.GetTiles(State), resetPreviousTile: false);
    }

    /// <summary>Whether a simulation is needed even at the unit's current position, because teleporting in has effects of its own.</summary>
    private bool RequiresFullSimulation(IEntity unit) => unit.IsTeleporting(State);

    /// <summary>
    /// The list belongs to the simulation, and End disposes it.
    /// </summary>
    private DisposableList<RememberedEffect> RememberEffects()
    {
        var remembered = ListPool<RememberedEffect>.GetDisposable();
        foreach (var effect in State.GetPool(EntityPool.EffectsToSimulate)) remembered.Add(new(effect, State));
        return remembered;
    }

    /// <summary>The state of the battle when a simulation began.</summary>
    /// <param name="Effects">The effects to restore; null when the simulation changes nothing to which effects react.</param>
    private readonly record struct Simulation(bool IsWithinAnother, MatchStateMark Mark, int PlayingEffects, DisposableList<RememberedEffect>? Effects);

    /// <summary>The state of an effect that takes part in simulations. A refresh would not restore it: the effect may have missed changes before, and may choose other targets now.</summary>
    private readonly struct RememberedEffect
    {
        private readonly IEntity _effect;
        private readonly bool _isActive, _hasTurns;
        private readonly int _initialTurns, _remainingTurns, _level, _amount, _applyCounter;
        private readonly EntityId[] _targetIds, _appliedTargetIds;
        /// <summary>
        /// Copies of the effect sets of the units to which the effect applies, one entry per
        /// applied target. An entry without a set needs no restoring.
        /// </summary>
        private readonly (OrderedSet<EntityId> Set, EntityId[] Effects)[] _effectsOfTargets;

        public RememberedEffect(IEntity effect, IMatchState state)
        {
            _effect = effect;
            var component = effect.GetComponent<EffectComponent>();
            (_isActive, _hasTurns, _initialTurns) = (component.IsActive, component.HasTurns, component.InitialTurns);
            (_remainingTurns, _level) = (component.RemainingTurns, component.Level);
            // Both values stay zero without a stat modifier; PutBack makes the same check and
            // doesn't use them then.
            if (effect.TryGetComponent<StatModifierComponent>(out var statModifier)) (_amount, _applyCounter) = (statModifier.Amount, statModifier.ApplyCounter);
            _targetIds = [.. component.TargetIds];
            _appliedTargetIds = [.. component.AppliedTargetIds];
            _effectsOfTargets = new (OrderedSet<EntityId>, EntityId[])[_appliedTargetIds.Length];
            for (var i = 0; i < _appliedTargetIds.Length; i++)
            {
                if (!state.Get(_appliedTargetIds[i])!.TryGetComponent<UnitComponent>(out var unit)) continue;
                var set = unit.PositiveUnitEffects.Contains(effect.Id) ? unit.PositiveUnitEffects
                    : unit.NegativeUnitEffects.Contains(effect.Id) ? unit.NegativeUnitEffects
                    : null;
                // The copy keeps the order, which can change when a refresh takes the effect out
                // and adds it again: [5, 8] may become [8, 5]. A set with one effect has no order
                // to keep.
                if (set is { Count: > 1 }) _effectsOfTargets[i] = (set, [.. set]);
            }
        }

        public void PutBack(IMatchState state, RefreshEffectsOperation refresh)
        {
            var component = _effect.GetComponent<EffectComponent>();
            if (component.Removed) return;
            (component.HasTurns, component.InitialTurns) = (_hasTurns, _initialTurns);
            (component.RemainingTurns, component.Level) = (_remainingTurns, _level);
            // The amount is set before Restore, which may apply the modifier, and the counter
            // after it, because applying may change the counter.
            if (_effect.TryGetComponent<StatModifierComponent>(out var statModifier)) statModifier.Amount = _amount;
            if (component.IsActive != _isActive || !component.TargetIds.SequenceEqual(_targetIds)) refresh.Restore(_effect, _isActive, state.Get([.. _targetIds]));
            if (statModifier != null) statModifier.ApplyCounter = _applyCounter;
            if (!component.AppliedTargetIds.SequenceEqual(_appliedTargetIds))
            {
                component.AppliedTargetIds.Clear();
                component.AppliedTargetIds.AddRange(_appliedTargetIds);
            }
            // This comes after Restore, which may have changed these sets.
            foreach (var (set, effects) in _effectsOfTargets)
            {
                if (set == null || set.SequenceEqual(effects)) continue;
                set.Clear();
                set.AddRange(effects);
            }
        }
    }
}
