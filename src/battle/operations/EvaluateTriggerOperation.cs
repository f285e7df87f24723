using KalnCore;

namespace KalnBattle;

/// <summary>
/// Tells an event to every triggered ability and effect of the battle, by priority. Inside an atomic group most of them wait for its end. Their reactions may raise further events, which are handled completely first.
/// </summary>
public sealed class EvaluateTriggerOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(EventTriggerType trigger, in AbilityEntities entities)
    {
        if (State.InAtomicMode) State.AddBattleEvent(new(trigger, entities, onlyNonAtomic: false));
        else ExecuteInternal(trigger, entities, onlyNonAtomic: false);
    }

    /// <summary>Inside an atomic group, abilities that may react there do so at once, and the others wait for its end.</summary>
    public void ExecuteImmediately(EventTriggerType trigger, in AbilityEntities entities)
    {
        if (State.InAtomicMode) State.AddBattleEvent(new(trigger, entities, onlyNonAtomic: true));
        ExecuteInternal(trigger, entities, onlyNonAtomic: false);
    }

    /// <summary>Handles an event that had to wait.</summary>
    public void Execute(BattleEvent battleEvent)
    {
        if (State.InAtomicMode) State.AddBattleEvent(battleEvent);
        else ExecuteInternal(battleEvent.Trigger, battleEvent.Entities, battleEvent.OnlyNonAtomic);
    }

    /// <summary>Runs only the few abilities that take part in simulations, and publishes nothing.</summary>
    public void ExecuteSimulation(EventTriggerType trigger, AbilityEntities entities)
    {
        Complete(ref entities);
        using var abilities = AbilityAndEffectCache.GetSimulatedActiveTriggeredAbilities();
        foreach (var triggered in abilities)
        {
            var (ability, owner) = (triggered.Ability, triggered.Entity);
            if (!MayReact(triggered) || !CanTrigger(triggered.AllowInAtomicMode, onlyNonAtomic: false)) continue;
            var context = entities with { Caster = entities.Caster ?? owner, Owner = owner };
            if (ability.Reacts(context, trigger))
                ability.ExecuteBySimulation(owner.GetAbilityState(triggered.AbilityType) ?? default, context, trigger);
        }
    }

    private void ExecuteInternal(EventTriggerType trigger, AbilityEntities entities, bool onlyNonAtomic)
    {
        Complete(ref entities);
        using var reacting = AbilityAndEffectCache.GetActiveTriggeredAbilitiesAndEffects();
        // All abilities get the same context without copying, because it is large and most of them only read it.
        var context = entities;
        foreach (var triggered in reacting)
        {
            if (!CanTrigger(triggered.AllowInAtomicMode, onlyNonAtomic)) continue;
            switch (triggered)
            {
                case SortedEffect effect:
                    EvaluateEffect(effect, trigger, entities, onlyNonAtomic);
                    break;
                case SortedTriggeredAbility ability when MayReact(ability):
                    context.Caster = entities.Caster ?? ability.Entity;
                    context.Owner = ability.Entity;
                    EvaluateAbility(ability, trigger, context);
                    break;
            }
        }
    }

    private void Complete(ref AbilityEntities entities)
    {
        entities.CasterTiles ??= entities.Caster?.GetTiles(State);
        if (State.GetCurrentPlayer() is { } player) entities.ActivePlayer = player;
        if (entities.CasterTiles is { Count: > 0 } tiles) entities.CasterTile = tiles[0];
    }

    private bool CanTrigger(bool allowInAtomicMode, bool onlyNonAtomic) => allowInAtomicMode ? !onlyNonAtomic : !State.InAtomicMode;

    private bool MayReact(SortedTriggeredAbility triggered) =>
        (triggered.AllowForDeadOwner || !triggered.Entity.IsUnit() || triggered.Entity.IsAlive(State)) &&
        triggered.Entity.CanGetTriggers() && !triggered.Entity.IsTriggersDisabled();

    private void EvaluateAbility(SortedTriggeredAbility triggered, EventTriggerType trigger, in AbilityEntities context)
    {
        var (ability, type, owner) = (triggered.Ability, triggered.AbilityType, triggered.Entity);
        if (!ability.Reacts(context, trigger)) return;

        Events.StartGroup(GroupType.Ability_Power, owner.Id, type.ToCachedString(), ability.GetInitialTarget().SelectFirst(context)?.Id);
        ability.ExecuteBy(owner.GetAbilityState(type) ?? default, context, trigger);
        if (ability.CountsForHasBeenTriggered) owner.GetComponent<TriggeredAbilityComponent>().MarkAsTriggered(type);
        Events.FinishGroup();
    }

    private void EvaluateEffect(SortedEffect triggered, EventTriggerType trigger, in AbilityEntities entities, bool onlyNonAtomic)
    {
        var (action, effect, component) = (triggered.EffectAction, triggered.Effect, triggered.EffectComponent);

        // Most effects handle no events, so they are skipped for speed.
        if (action is not BaseEffect { HandlesEvents: false })
        {
            var ownersContext = entities with { Owner = State.Get(component.OwnerId), Effect = effect };
            foreach (var handler in action.CreateHandleTriggerAbilities(ownersContext, effect, trigger))
                if (CanTrigger(handler.AllowInAtomicMode, onlyNonAtomic) && handler.Reacts(ownersContext, trigger))
                    handler.ExecuteBy(action.GetAbilityState(effect), ownersContext, trigger);
        }

        if (component.AppliedTargetIds.Count == 0 || action is BaseEffect { ReactsForTargets: false }) return;
        using var targetIds = ListPool<EntityId>.GetDisposable(component.AppliedTargetIds);
        foreach (var targetId in targetIds)
        {
            var target = State.Get(targetId);
            var context = entities with { Caster = entities.Caster ?? target, Owner = target, Effect = effect };
            if (!action.WillExecute(effect, context, trigger)) continue;
            Events.StartGroup(
                GroupType.Ability_Power, component.OwnerId, component.EffectType.ToString(), action.TargetExecuteFor().SelectFirst(context)?.Id);
            action.ExecuteFor(action.GetAbilityState(effect), context, effect, trigger);
            Events.FinishGroup();
        }
    }
}

/// <summary>Runs a triggered ability of an entity at once, without an event and without checking its condition.</summary>
public sealed class TriggerTriggeredAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="ignoreUnitHavingAbility">Whether the ability runs even if the entity does not have it.</param>
    public void Execute(
        IEntity entity, TriggeredAbilityType type, AbilityEntities entities, bool ignoreUnitHavingAbility)
    {
        if (entities.CasterTiles == null && entities.Caster != null)
        {
            entities.CasterTiles = entities.Caster.GetTiles(State);
            if (entities.CasterTiles.Count > 0) entities.CasterTile = entities.CasterTiles[0];
        }
        if (entities.TargetTiles == null && entities.Target != null)
        {
            entities.TargetTiles = entities.Target.GetTiles(State);
            if (entities.TargetTiles.Count > 0) entities.TargetTile = entities.TargetTiles[0];
        }
        entities.ActivePlayer ??= State.GetCurrentPlayer();
        entities.Owner = entity;

        foreach (var ability in AbilitiesDatabase.GetTriggered(type))
        {
            if (!ability.AllowForDeadOwner && entity.IsUnit() && entity.IsDead(State)) continue;
            var abilityState = ignoreUnitHavingAbility ? default(AbilityState) : entity.GetAbilityState(type);
            if (abilityState == null) continue;
            Events.StartGroup(GroupType.Ability_Power, entity.Id, type.ToCachedString(), ability.GetInitialTarget().SelectFirst(entities)?.Id);
            ability.ExecuteBy(abilityState.Value, entities, EventTriggerType.Custom);
            Events.FinishGroup();
        }
    }
}

/// <summary>Lets the abilities of an entity, or an effect, react to events from now on.</summary>
public sealed class RegisterEntityForTriggersOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity entity) => AbilityAndEffectCache.AddEntity(entity);
}

/// <summary>Ends the reactions of an entity to events. Inside an atomic group it still reacts to those that happened there.</summary>
public sealed class UnregisterEntityFromTriggersOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity entity)
    {
        if (State.InAtomicMode) State.AddBattleEvent(new(BattleEventType.Removal, entity.Id));
        else AbilityAndEffectCache.RemoveEntity(entity);
    }
}
