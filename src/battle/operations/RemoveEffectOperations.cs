/*
 * Takes effects out of play singly, per owner or per affected unit. The two bulk operations only
 * pick effects and hand each one to Processor.RemoveEffect. RemoveEffectOperation holds the steps
 * for a single effect and goes through the processor again for its sub-effects. The flags
 * BeingRemoved and Removed on EffectComponent stop a repeated removal, which nested and bulk
 * removals can cause. Because a removal edits the id collections of the owner and the parent, the
 * bulk loops run over copies.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Removes an effect and all effects that are part of it from play. The entity stays, marked as removed.</summary>
public sealed class RemoveEffectOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity effect)
    {
        var component = effect.GetComponent<EffectComponent>();
        // A parent and its sub-effect can both be picked for removal, so a repeated call has to
        // end here before it raises the events again.
        if (component.Removed || component.BeingRemoved) return;
        var owner = State.Get(component.OwnerId)!;
        var entities = new AbilityEntities(target: owner, owner: owner, currentAbilityOrEffect: component.EffectType);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.PreEffectRemoved, entities);

        // Read after the PreEffectRemoved abilities have run, so that a change they make to
        // IsActive counts. An inactive effect skips deactivation.
        var wasActive = component.IsActive;
        component.BeingRemoved = true;
        if (wasActive) Processor.DeactivateEffect(effect);
        effect.GetParentEffect(State)?.GetComponent<EffectComponent>().SubEffects.Remove(effect.Id);
        owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Remove(effect.Id);
        // The copy is needed because each sub-effect takes its own id out of this collection while
        // it is removed. Ids that no longer resolve are skipped.
        foreach (var id in component.SubEffects.ToArray())
            if (State.Get(id) is { } subEffect) Processor.RemoveEffect(subEffect);

        State.RemoveFromPools(effect, EntityPool.PlayingEffects);
        Processor.UnregisterEntityFromTriggers(effect);
        if (StaticBattleRules.Effect.ShouldRefreshDuringSimulation(component.EffectType)) State.RemoveFromPools(effect, EntityPool.EffectsToSimulate);
        component.IsActive = false;
        component.Removed = true;

        // By now the effect is marked as removed and is out of the pools, so abilities that react
        // here see the state without it.
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.EffectRemoved, entities);
        RefreshEffects(RefreshEffectTrigger.EffectsChanged);
        if (EffectsDatabase.GetEffect(component.EffectType) is UntargetableEffect) Processor.EvaluateAbilities(EventTriggerType.UnitBecameTargetable, entities);
    }
}

/// <summary>Removes the effects that an entity owns when it dies, leaves or returns.</summary>
public sealed class RemoveEffectsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity owner, RemoveEffectsOptions options)
    {
        using var effects = ListPool<IEntity>.GetDisposable();
        // The selection is finished before anything is removed, since a removal edits
        // ActiveEffectIds. A null FilterByKillUnitStep selects effects of any step.
        foreach (var id in owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
        {
            var effect = State.Get(id)!;
            var action = EffectsDatabase.GetEffect(effect.GetComponent<EffectComponent>().EffectType);
            if (options.FilterByKillUnitStep is { } step && action.RemoveOnDeathStep != step) continue;
            if (options.FilterByKeepOnRevive && action.KeepOnRevive) continue;
            effects.Add(effect);
        }

        // The pause has to end on both paths. The catch lifts it before rethrowing, otherwise a
        // failed removal would leave automatic updates off.
        Processor.PauseAutomaticEffectUpdates();
        try
        {
            foreach (var effect in effects)
            {
                Processor.DeactivateEffect(effect);
                Processor.RemoveEffect(effect);
            }
            RefreshEffects(RefreshEffectTrigger.EffectsChanged);
        }
        catch
        {
            State.UnpauseAutomaticEffectUpdates();
            throw;
        }
        Processor.UnpauseAutomaticEffectUpdates();
    }
}

/// <summary>Removes the helpful or harmful effects that affect a unit, whoever owns them. Their other targets lose them too.</summary>
public sealed class RemoveUnitEffectsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <returns>The number of effects found, including those that stay because of <paramref name="keep"/>.</returns>
    public OperationResult Execute(IEntity unit, bool includePositive, bool includeNegative, EffectType? keep)
    {
        var component = unit.GetComponent<UnitComponent>();
        var result = new OperationResult();
        if (includeNegative) result.RemovedUnitEffects += Remove(component.NegativeUnitEffects, keep);
        if (includePositive) result.RemovedUnitEffects += Remove(component.PositiveUnitEffects, keep);
        return result;
    }

    private int Remove(OrderedSet<EntityId> effects, EffectType? keep)
    {
        var all = effects.ToArray();
        // If keep is null, the comparison is true for any effect type, so none is spared.
        foreach (var id in all)
            if (State.Get(id) is { } effect && effect.GetComponent<EffectComponent>().EffectType != keep) Processor.RemoveEffect(effect);
        return all.Length;
    }
}
