/*
 * Keeps the targets of effects in line with the board. A refresh either waits in a queue held by
 * the state or runs at once, for one effect or for all that are playing. For each effect it
 * decides whether the effect is active, finds the desired targets, compares them with the stored
 * ones and reverts or applies only the difference. Each run pauses automatic updates, so changes
 * caused by applying an effect queue up and are handled after the run. The pause and unpause
 * operations at the end let other code group its changes in the same way.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Updates effects after changes on the board: asks each whether it is active and which targets it has, and applies and reverts it accordingly. Effects without turns left are removed.
/// </summary>
public sealed class RefreshEffectsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Turns a queued event back into options. The queue keeps only trigger and effect id, which is
    /// enough because only automatic refreshes are queued.
    /// </summary>
    public void Execute(EffectRefreshEvent refreshEvent) =>
        Execute(new RefreshEffectOptions(RefreshEffectType.Automatically, refreshEvent.Trigger, refreshEvent.EffectId));

    /// <summary>Refreshes the effects. While updates are paused, all but forced refreshes wait.</summary>
    public void Execute(RefreshEffectOptions options)
    {
        if (options.RefreshType == RefreshEffectType.Automatically && State.IsAutomaticEffectUpdatesPaused)
            State.AddEffectRefreshEvent(new(options.RefreshTrigger, options.EffectId));
        else
            Refresh(options);
    }

    /// <summary>Refreshes the effect even while updates are paused.</summary>
    public void ImmediatelyExecute(EntityId effectId) =>
        Refresh(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.Forced, effectId));

    /// <summary>Sets the effect's state and targets, even if the effect itself would choose others.</summary>
    internal void Restore(IEntity effect, bool isActive, List<IEntity> targets)
    {
        // The flag must be set here, because UpdateEffectTargets changes only the targets. Those
        // that are already stored are not applied again, and stored ones missing from the list are
        // reverted.
        var component = effect.GetComponent<EffectComponent>();
        component.IsActive = isActive;
        UpdateEffectTargets(effect, component, EffectsDatabase.GetEffect(component.EffectType), State.Get(component.OwnerId)!, targets, remove: false);
    }

    private void Refresh(in RefreshEffectOptions options)
    {
        // Applying or reverting an effect can call for further refreshes. The pause queues them,
        // so they don't start in the middle of this loop.
        Processor.PauseAutomaticEffectUpdates();
        try
        {
            if (options.EffectId != EntityId.NO_ENTITY)
            {
                // The effect may be gone by the time a queued refresh runs. Then there is nothing
                // to do.
                if (State.Get(options.EffectId) is { } effect) Refresh(effect, options);
            }
            else
            {
                // Loops over a separate list, because a refresh can remove effects from the pool.
                // One that was removed earlier in the loop is skipped through its Removed flag.
                using var effects = ListPool<IEntity>.GetDisposable(State.GetPool(EntityPool.PlayingEffects));
                foreach (var playing in effects) Refresh(playing, options);
            }
        }
        catch
        {
            State.UnpauseAutomaticEffectUpdates(); // Updates that waited are not run, because the error left the battle in the middle of something.
            throw;
        }
        // Stands outside the try block: if an update that waited fails here, the catch must not
        // end the pause a second time.
        Processor.UnpauseAutomaticEffectUpdates();
    }

    private void Refresh(IEntity effect, in RefreshEffectOptions options)
    {
        var component = effect.GetComponent<EffectComponent>();
        if (component.Removed || State.InSimulationMode && !StaticBattleRules.Effect.ShouldRefreshDuringSimulation(component.EffectType)) return;
        var action = EffectsDatabase.GetEffect(component.EffectType);
        var owner = State.Get(component.OwnerId)!;

        // Checked before the refresh type, so even ForceActivate can't keep an effect that has run
        // out, and effects that don't activate themselves are ended too.
        if (component.ShouldBeRemoved())
        {
            // A simulation only deactivates the effect, because a removal can't be undone.
            Deactivate(effect, component, action, owner, remove: !State.InSimulationMode);
            return;
        }
        if (options.RefreshType == RefreshEffectType.Automatically && !action.ActivatesItself()) return;

        var player = State.GetCurrentPlayer();
        if (!ShouldBeActive(options, effect, component, action, owner, player))
        {
            Deactivate(effect, component, action, owner, remove: false);
            return;
        }
        component.IsActive = true;
        // With a trigger that the effect doesn't follow, its targets stay as they are, even if it
        // was just forced active.
        if (!action.Follows(options.RefreshTrigger)) return;
        using var desired = GetDesiredEffectTargets(action, effect, component.EffectType, owner, player, ignoreCumulative: false);
        UpdateEffectTargets(effect, component, action, owner, desired, remove: false);
    }

    /// <summary>
    /// An automatic refresh asks the effect only if it follows the trigger. Otherwise the present
    /// state stays, so an unrelated change neither starts nor ends it. An effect that is being
    /// removed never comes back this way, but ForceActivate ignores that flag.
    /// </summary>
    private static bool ShouldBeActive(
        in RefreshEffectOptions options, IEntity effect, EffectComponent component, IEffect action, IEntity owner, IEntity? player) =>
        options.RefreshType switch
        {
            RefreshEffectType.ForceActivate => true,
            RefreshEffectType.ForceDeactivate => false,
            RefreshEffectType.Automatically => !component.BeingRemoved &&
                (action.Follows(options.RefreshTrigger) ? action.WantsToBeActive(Context(effect, owner, player), effect) : component.IsActive),
            var refreshType => throw new ArgumentOutOfRangeException(nameof(refreshType), refreshType, null),
        };

    private static AbilityEntities Context(IEntity effect, IEntity? owner, IEntity? player) => new(caster: owner, owner: owner, activePlayer: player, effect: effect);

    /// <param name="ignoreCumulative">Whether targets count that another effect of the type has already, although the type is not cumulative.</param>
    private DisposableList<IEntity> GetDesiredEffectTargets(
        IEffect action, IEntity effect, EffectType effectType, IEntity? owner, IEntity? player, bool ignoreCumulative)
    {
        // Enemy shields block only effects owned by a unit, and never that unit itself.
        var shieldsCount = owner.IsUnit();
        var isShared = ignoreCumulative || StaticBattleRules.Effect.IsCumulative(effectType);
        // The caller owns this pooled list and must dispose it. The list from FindTargets is given
        // back here.
        var desired = ListPool<IEntity>.GetDisposable();
        using var targets = action.FindTargets(Context(effect, owner, player), effect);
        foreach (var target in targets)
        {
            if (shieldsCount && !target.Equals(owner) && target.HasEnemyShield()) continue;
            if (isShared || !IsTakenByAnotherEffect(target, effect, effectType, player)) desired.Add(target);
        }
        return desired;
    }

    /// <summary>Whether another effect of the type affects the target and would keep it.</summary>
    private bool IsTakenByAnotherEffect(IEntity target, IEntity effect, EffectType effectType, IEntity? player)
    {
        // Suppose effects A and B share a type that is not cumulative, and A is on a unit. While A
        // still wants the unit, B can't have it. Once A no longer wants it, B may take it, even
        // before A has been refreshed.
        foreach (var other in EffectsQuery.GetAllEffectsTargetingEntity(target))
        {
            if (other.EffectType != effectType || other.EffectEntity.Equals(effect)) continue;
            // Ignoring the cumulative rule here ends the recursion. Otherwise two effects on the
            // same target could ask about each other without end.
            using var desired = GetDesiredEffectTargets(other.Action, other.EffectEntity, effectType, other.Owner, player, ignoreCumulative: true);
            if (desired.Contains(target)) return true;
        }
        return false;
    }

    /// <summary>
    /// Does nothing to an effect that is already inactive, unless it is to be removed. Such an
    /// effect is taken to have no targets, so only the removal is left to do.
    /// </summary>
    private void Deactivate(IEntity effect, EffectComponent component, IEffect action, IEntity owner, bool remove)
    {
        if (component.IsActive)
        {
            component.IsActive = false;
            UpdateEffectTargets(effect, component, action, owner, [], remove);
        }
        else if (remove)
        {
            GenerateEventGroup(effect, component, action, owner, [], [], hadTargets: false, hasTargets: false, remove);
        }
    }

    /// <summary>
    /// With targets 1, 2, 3 and desired 2, 3, 4, unit 1 is lost and unit 4 gained, while 2 and 3
    /// are left alone. Applying them again would repeat their changes.
    /// </summary>
    private void UpdateEffectTargets(IEntity effect, EffectComponent component, IEffect action, IEntity owner, List<IEntity> desired, bool remove)
    {
        using var lost = ListPool<IEntity>.GetDisposable();
        using var gained = ListPool<IEntity>.GetDisposable();
        foreach (var id in component.TargetIds)
            if (State.Get(id) is { } current && !desired.Contains(current)) lost.Add(current);
        // The check against gained drops duplicates, so a target listed twice is applied once.
        foreach (var target in desired)
            if (!component.TargetIds.Contains(target.Id) && !gained.Contains(target)) gained.Add(target);
        // A removal goes on even without a change of targets, because GenerateEventGroup is what
        // removes the effect.
        if (lost.Count == 0 && gained.Count == 0 && !remove) return;

        // Must be read before the ids change, as it decides which events are sent.
        var hadTargets = component.TargetIds.Count > 0;
        foreach (var target in lost) component.TargetIds.Remove(target.Id);
        foreach (var target in gained) component.AddTargetId(target.Id);
        GenerateEventGroup(effect, component, action, owner, lost, gained, hadTargets, desired.Count > 0, remove);
    }

    /// <summary>
    /// Changes the battle as well as sending events: a simulation skips the events but still
    /// reverts, applies and removes.
    /// </summary>
    private void GenerateEventGroup(
        IEntity effect, EffectComponent component, IEffect action, IEntity owner, List<IEntity> lost, List<IEntity> gained, bool hadTargets, bool hasTargets,
        bool remove)
    {
        var isPublic = !State.InSimulationMode;
        if (isPublic)
        {
            Events.StartGroup(GroupType.Effect_Refresh, effect.Id, component.EffectType.ToString(), null);
            Publish(effect, component, action, owner, lost, gained, hadTargets, hasTargets);
        }
        // TargetIds already holds the new targets at this point. AppliedTargetIds follows one by
        // one, so during the loops it shows how far the work has come.
        foreach (var target in lost)
        {
            action.Revert(owner, target, effect);
            component.AppliedTargetIds.Remove(target.Id);
        }
        foreach (var target in gained)
        {
            action.Apply(owner, target, effect);
            component.AppliedTargetIds.Add(target.Id);
        }
        // Comes after the reverts, which still need the effect, and before the group ends, so that
        // events sent by the removal belong to it.
        if (remove) Processor.RemoveEffect(effect);
        if (isPublic) Events.FinishGroup();
    }

    private void Publish(
        IEntity effect, EffectComponent component, IEffect action, IEntity owner, List<IEntity> lost, List<IEntity> gained, bool hadTargets, bool hasTargets)
    {
        var id = effect.Id.Int();
        // For the events, being active means having targets, whatever IsActive says. Going from 0
        // to 2 targets sends ActivateEffect and two ReceiveEffect, going from 2 to 3 only one
        // ReceiveEffect. DeactivateEffect follows the loss of the last target.
        if (!hadTargets && hasTargets) Events.Action(StepType.ActivateEffect, owner.Id, new() { { TagKey.Effect_Id, id } });
        foreach (var target in lost) Events.Action(StepType.LoseEffect, target.Id, new() { { TagKey.Effect_Id, id } });
        foreach (var target in gained) Events.Action(StepType.ReceiveEffect, target.Id, GetReceiveEffectTags(effect, component, action));
        if (hadTargets && !hasTargets) Events.Action(StepType.DeactivateEffect, owner.Id, new() { { TagKey.Effect_Id, id } });
    }

    private static OrderedDictionary<TagKey, int> GetReceiveEffectTags(IEntity effect, EffectComponent component, IEffect action)
    {
        // Tags for the bond, the sources and the turns are added only where they apply, so a
        // reader must expect them to be absent. Level and id are always there.
        var tags = new OrderedDictionary<TagKey, int>();
        if (effect.TryGetComponent<BondComponent>(out var bond)) tags.Add(TagKey.BondEffect_BondedId, bond.BondedEntityId.Int());
        if (component.SourceUnitId != EntityId.NO_ENTITY) tags.Add(TagKey.Effect_SourceId, component.SourceUnitId.Int());
        if (action.SourceAbility?.ActiveAbility is { } active) tags.Add(TagKey.Effect_SourceActiveAbility, (int)active);
        if (action.SourceAbility?.TriggeredAbility is { } triggered) tags.Add(TagKey.Effect_SourceTriggeredAbility, (int)triggered);
        if (action.SourceTrait is { } trait) tags.Add(TagKey.Effect_SourceTrait, (int)trait);
        if (component.HasTurns) tags.Add(TagKey.Effect_RemainingTurns, component.RemainingTurns);
        tags.Add(TagKey.Effect_CurrentLevel, component.Level);
        tags.Add(TagKey.Effect_Id, effect.Id.Int());
        return tags;
    }
}

/// <summary>Makes effects wait before they react to changes, so that they see only the outcome. Each pause needs its own end.</summary>
public sealed class PauseEffectUpdatesOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute() => State.PauseAutomaticEffectUpdates();
}

/// <summary>Ends a pause. The end of the last one runs the updates that waited.</summary>
public sealed class UnpauseEffectUpdatesOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        // The pause must end first, or Execute would put each refresh back into the queue. The
        // queue is asked anew after each one, because a refresh can add further events.
        State.UnpauseAutomaticEffectUpdates();
        while (State.TryDequeueEffectRefreshEvent(out var refreshEvent)) Processor.RefreshEffects(refreshEvent);
    }
}
