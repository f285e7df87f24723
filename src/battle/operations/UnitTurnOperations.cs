/*
 * Decides when units and machines can act, ends their turns and lets the computer act for them.
 * The state shared by these operations is the set of flags on each actor, chiefly TurnFinished and
 * NoActionAvailable, and a change that players must see is published as a ChangeStats step.
 * Automatic units are driven in a loop that asks the computer for an action and then finishes
 * their turn. Forced actions lift the turn flags for a while and put them back afterwards. Atomic
 * groups hold back triggers until their action is done, then work through the queue.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Updates which units of the current player can still act.</summary>
public sealed class VerifyUnitsTurnFinishedOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>The number of published messages and the player at the end of the last check; null if the check itself changed something.</summary>
    private (int Told, EntityId PlayerId)? _settled;

    /// <param name="again">Whether the check can be skipped if nothing has happened since the last one.</param>
    public void Execute(bool again = false)
    {
        if (!State.IsMatchRunning() || State.GetCurrentPlayer() is not { } player) return;
        // Taken before the check, so that comparing it with the count afterwards shows whether the
        // check published anything.
        var now = (Events.Count, player.Id);
        if (again && _settled == now) return;
        VerifyAll(player);
        // If the count was 40 and marking a unit made it 41, null is stored and the next call
        // checks again. If that one starts and ends at 41, the pair is kept, and a further call
        // with again set returns early until a message is published or the player changes.
        _settled = Events.Count == now.Count ? now : null;
    }

    private void VerifyAll(IEntity player)
    {
        var playerComponent = player.GetComponent<PlayerComponent>();
        using var unitIds = ListPool<EntityId>.GetDisposable(playerComponent.CurrentlyOwnedUnitIds);
        foreach (var unitId in unitIds)
            if (State.Get(unitId) is { } unit)
                VerifyUnitTurnEnded(unit);
        if (State.Get(playerComponent.MachineId) is { } machine) VerifyMachineTurnEnded(machine);
    }

    /// <summary>
    /// Leaves finished and dead units alone. An actor without a HealthComponent is not treated as
    /// dead.
    /// </summary>
    public void VerifyUnitTurnEnded(IEntity unit)
    {
        if (unit.HasFlag(UnitFlag.TurnFinished) || unit.TryGetComponent(out HealthComponent? health) && health.IsDead()) return;
        // The attack prediction runs only when the unit can't move away, so it is enough to test
        // attacks from the main tile where it stands now.
        Mark(unit, MovementQuery.CanMoveAway(unit)
            || Services.DamagePredictionQuery.CanAttackAnyUnitFromTilesWithAnyAbility(unit, new OrderedSet<IEntity>(unit.GetMainTile(State))));
    }

    private void VerifyMachineTurnEnded(IEntity machine)
    {
        // A machine is judged by its attacks alone, with no test for movement.
        if (!machine.HasFlag(UnitFlag.TurnFinished)) Mark(machine, Services.DamagePredictionQuery.MachineCanAttackAnyUnitWithAnyAbility(machine));
    }

    private void Mark(IEntity actor, bool canAct)
    {
        // The flag means the opposite of canAct, so equal values are a mismatch. With canAct true
        // and the flag set, the flag must go; with canAct true and no flag, there is nothing to
        // do. Returning in that case avoids needless calls.
        if (canAct != actor.HasFlag(UnitFlag.NoActionAvailable)) return;
        if (canAct) Processor.MarkUnitAsActionAvailable(actor);
        else Processor.MarkUnitAsNoActionAvailable(actor);
    }
}

public sealed class MarkUnitAsNoActionAvailableOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="reverse">Whether the unit can act again.</param>
    public void Execute(IEntity unit, bool reverse)
    {
        var flags = unit.GetComponent<UnitFlagsComponent>();
        // Add and Remove report whether the set changed, so marking a unit twice publishes one
        // step. The tag is 1 when actions are available again and 0 when none are left.
        if (reverse ? flags.Remove(UnitFlag.NoActionAvailable) : flags.Add(UnitFlag.NoActionAvailable))
            Events.Action(StepType.ChangeStats, unit.Id, new() { { TagKey.UnitStats_ActionsAvailable, reverse ? 1 : 0 } });
    }
}

/// <summary>Ends the turn of one unit or machine.</summary>
public sealed class FinishUnitTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Can be called again for the same unit: the two flags guard the triggers and the step, so
    /// these aren't repeated.
    /// </summary>
    public void Execute(IEntity unit)
    {
        var flags = unit.GetComponent<UnitFlagsComponent>();
        // A unit that has not yet arrived does so now, so abilities that wait for the final tile
        // react before those that wait for the end of the turn.
        if (flags.Add(UnitFlag.ArrivedAtFinalTile)) Processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.ArrivedAtFinalTile, null);
        // The flag is set before the abilities run, so a reaction that finishes this unit again
        // doesn't raise the trigger a second time.
        if (flags.Add(UnitFlag.TurnFinished))
        {
            Processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.UnitFinishedTurn, null);
            Events.Action(StepType.ChangeStats, unit.Id, new() { { TagKey.UnitStats_TurnFinished, 1 } });
        }
        // Machines pass through here too and may have no UnitComponent.
        if (unit.TryGetComponent(out UnitComponent? component)) component.ChargedEntities.Clear();
        Processor.MarkUnitAsNoActionAvailable(unit);
    }
}

public sealed class FinishAllCurrentPlayerUnitTurnsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        if (State.GetCurrentPlayer() is not { } player) return;
        var playerComponent = player.GetComponent<PlayerComponent>();
        using var unitIds = ListPool<EntityId>.GetDisposable(playerComponent.CurrentlyOwnedUnitIds);
        foreach (var unitId in unitIds)
            if (State.Get(unitId) is { } unit)
                Processor.FinishUnitTurn(unit);
        // The machine finishes after the units, so reactions to their finished turns come before
        // its own.
        if (State.Get(playerComponent.MachineId) is { } machine) Processor.FinishUnitTurn(machine);
    }
}

/// <summary>Lets a player's summons and objects take their turns, because they act by themselves.</summary>
public sealed class PlayAutomaticUnitsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Upper limit of computer actions for one unit in one call, which keeps a unit that regains
    /// its action from acting forever.
    /// </summary>
    private const int MaxActions = 5;

    /// <param name="skipAction">Whether the units end their turns without an action.</param>
    public void Execute(IEntity player, bool skipAction)
    {
        using var units = ListPool<IEntity>.GetDisposable();
        // The units are gathered before any of them acts, because an action can change what the
        // player owns. A summon that appears during the loop below is therefore not played in this
        // call.
        foreach (var unitId in player.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds)
            if (State.Get(unitId) is { } unit && unit.IsAlive(State) && !unit.HasFlag(UnitFlag.TurnFinished)
                && (unit.HasTrait(UnitTrait.Summon) || unit.HasTrait(UnitTrait.Object)))
                units.Add(unit);
        var turn = State.GetMatchTurn();
        // Identifies the turn in which this call began. If it is 3 and an action leads to the
        // player's fourth turn, the count becomes 4 and the method returns, so the remaining units
        // aren't finished in a turn that has just begun.
        var turnNumber = turn.GetAmountOfTurnsStartedByPlayer(player.Id);
        foreach (var unit in units)
        {
            for (var i = 0; i < MaxActions && !skipAction; i++)
            {
                if (unit.HasActionLeft()) Processor.ComputerAction(unit, forced: false);
                // A unit's action may have ended the turn, and the player's next turn may even be over already.
                if (!State.IsMatchRunning() || turn.GetAmountOfTurnsStartedByPlayer(player.Id) != turnNumber) return;
            }
            // Reached after the action rounds, or at once when skipAction is set.
            Processor.FinishUnitTurn(unit);
        }
    }
}

/// <summary>Lets the computer act with a unit, even one of a human player.</summary>
public sealed class ComputerActionOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>The units that are in the middle of an additional action. Without this check two units that command each other to attack would never stop.</summary>
    private readonly HashSet<EntityId> _commanded = [];

    private IAiControl AIControl => Services.AIControl;

    /// <param name="forced">Whether the unit acts even if its turn is over.</param>
    public void Execute(IEntity unit, bool forced)
    {
        // The list given to the callback holds this one unit, so free[0] is the unit itself. If it
        // is already being commanded, the callback isn't called.
        if (forced) Command([unit], free => AIControl.ExecuteFor(free[0]));
        else AIControl.ExecuteFor(unit);
    }

    /// <inheritdoc cref="Execute(IEntity, bool)"/>
    public void Execute(List<IEntity> units, bool forced)
    {
        if (forced) Command(units, AIControl.ExecuteFor);
        else AIControl.ExecuteFor(units);
    }

    /// <summary>
    /// Lets units act as if their turn were fresh, then restores the flags they had. Units already
    /// under command are left out, and if none remain, nothing happens.
    /// </summary>
    private void Command(List<IEntity> units, Action<List<IEntity>> act)
    {
        // Add both tests and registers: it returns false for an id already in the set. If A
        // commands B and B commands A in return, A is still registered, so the inner call has no
        // free unit and the chain stops.
        List<IEntity> free = units.FindAll(unit => _commanded.Add(unit.Id));
        if (free.Count == 0) return;
        try
        {
            var removed = free.ConvertAll(RemoveTurnFlags);
            act(free);
            // Both lists have the same order, so each unit gets its own flags back.
            for (var i = 0; i < free.Count; i++) SetUnitTurnsFlags(free[i], removed[i]);
        }
        finally
        {
            // Releases just the ids that this call registered, even after an exception. Units held
            // by an outer command stay registered.
            foreach (var unit in free) _commanded.Remove(unit.Id);
        }
    }

    /// <summary>
    /// Works with the unit's present flags and doesn't register it as commanded.
    /// </summary>
    public void ExecuteMovementFor(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        AIControl.ExecuteMovementFor(unit, overrideRange, overrideTileUtility);

    /// <param name="force">Whether the unit may act even if it has used an ability already.</param>
    public void ExecuteAbilityActionFor(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility, bool force)
    {
        // Without force the flag isn't touched. With force, wasUsed is true only if the flag was
        // there, so it is put back below only for a unit that had it.
        var wasUsed = force && unit.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.ActiveAbilityUsed);
        AIControl.ExecuteAbilityActionFor(unit, abilityType, allowOnlyMove, overrideRange, customUtility);
        if (wasUsed) unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ActiveAbilityUsed);
    }

    /// <inheritdoc cref="ExecuteAbilityActionFor(IEntity, ActiveAbilityType, bool, int?, UtilityDefinition, bool)"/>
    public void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles, bool force)
    {
        var wasUsed = force && unit.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.ActiveAbilityUsed);
        AIControl.ExecuteAbilityActionFor(unit, abilityType, movementTiles);
        if (wasUsed) unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ActiveAbilityUsed);
    }

    private static RemoveTunFlagsResult RemoveTurnFlags(IEntity unit) =>
        unit.GetComponent<UnitFlagsComponent>().RemoveTurnFlags(removeNoActionAvailable: true, removeMoved: true);

    /// <summary>
    /// Only adds flags, so one that the action itself has set remains even if the unit lacked it
    /// before. This bypasses FinishUnitTurnOperation, so regaining TurnFinished doesn't raise the
    /// end-of-turn trigger again.
    /// </summary>
    private static void SetUnitTurnsFlags(IEntity unit, in RemoveTunFlagsResult removed)
    {
        var flags = unit.GetComponent<UnitFlagsComponent>();
        if (removed.Teleported) flags.Add(UnitFlag.Teleported);
        if (removed.NoActionAvailable) flags.Add(UnitFlag.NoActionAvailable);
        if (removed.ActiveAbilityUsed) flags.Add(UnitFlag.ActiveAbilityUsed);
        if (removed.TurnFinished) flags.Add(UnitFlag.TurnFinished);
        if (removed.Moved) flags.Add(UnitFlag.Moved);
        if (removed.ArrivedAtFinalTile) flags.Add(UnitFlag.ArrivedAtFinalTile);
    }
}

/// <summary>Runs several operations as one: abilities and effects react at the end.</summary>
public sealed class AtomicGroupOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(GroupType groupType, Action action, IEntity? actor, IEntity? initialTarget, string? sourceId)
    {
        // A counter instead of a switch lets groups nest: an inner group that ends doesn't cancel
        // the atomic mode of the outer one.
        State.IncreaseAtomicModeCounter();
        try
        {
            Events.StartGroup(groupType, actor?.Id ?? EntityId.NO_ENTITY, sourceId ?? "", initialTarget?.Id ?? EntityId.NO_ENTITY);
            action();
            Events.FinishGroup();
        }
        finally
        {
            // In the finally block so that the counter stays balanced when the action throws. It
            // also comes before the queue is worked through, so the reactions run outside this
            // group.
            State.DecreaseAtomicModeCounter();
        }
        // Repeats until the queue yields nothing more, which includes events that the reactions
        // add to it.
        while (State.TryDequeueBattleEvent(out var battleEvent))
        {
            // Unregistering waits in the same queue as the triggers, so a unit removed within the
            // group can still react to events queued before its removal. Entities that no longer
            // exist are skipped.
            if (battleEvent.Type == BattleEventType.Trigger) Processor.EvaluateAbilities(battleEvent);
            else if (State.Get(battleEvent.EntityId) is { } entity) Processor.UnregisterEntityFromTriggers(entity);
        }
    }
}

/// <summary>Publishes information without changing the battle.</summary>
public sealed class InformOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The step belongs to no entity, so the tags must carry all the information.
    /// </summary>
    public void Execute(OrderedDictionary<TagKey, int> tags) => Events.Action(StepType.Info, EntityId.NO_ENTITY, tags);
}
