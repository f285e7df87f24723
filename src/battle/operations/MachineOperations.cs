/*
 * Puts machines of war into play and takes them out again, keeping the links between player,
 * platform and machine in step. Adding sets these links, enters the machine in the AliveMachines
 * pool and then publishes it. Destroying marks the machine dead, lets Processor.RemoveMachine take
 * it out of play and then enters it in the DestroyedMachines pool. The pools double as guards: a
 * machine outside AliveMachines cannot be removed, and one in DestroyedMachines cannot be
 * destroyed again. Adding and removing find the platform by its position, through the same lookup.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Builds a player's machine of war on that player's platform beside the board.</summary>
public sealed class AddMachineOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <returns>Null when the player has no platform or the machine is not configured.</returns>
    public IEntity? Execute(string unitId, EntityId playerEntityId, AddMachineOptions options)
    {
        var player = State.Get(playerEntityId);
        if (player == null) return null;
        var position = BattleQuery.GetPositionMachineForPlayer(player);
        // The platform is looked up before the machine is built, so a failed lookup ends here
        // without asking the match for a new id.
        if (MachinePlatforms.Find(State, position) is not { } platform)
        {
            LogError("AddMachineOperation: No machine position found for player " + player);
            return null;
        }
        var machine = Services.Factory.Build((EntityId)State.GetMatch().NextId(), EntityType.Machine, unitId);
        if (machine == null) return null;

        if (options.IsClone) Processor.AddTrait(machine, UnitTrait.Clone, isTemporary: false);
        // The answer is kept in a local, so that the FinishGroup at the end runs exactly when this
        // StartGroup did.
        var isGrouped = BattleQuery.UseGroupForAddUnit();
        if (isGrouped) Events.StartGroup(GroupType.AddMachine, machine.Id, "", null);

        // RemoveMachineOperation clears the MachineId of the player and of the platform. A further
        // link set here needs its counterpart there.
        player.GetComponent<PlayerComponent>().MachineId = machine.Id;
        machine.GetComponent<OwnerComponent>().PlayerEntityId = playerEntityId;
        machine.GetComponent<MachineComponent>().Position = platform.Position;
        ActorSetup.InitializeAbilitiesStatus(machine, AbilitiesDatabase);
        foreach (var ability in machine.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            // A null cost means that the ability is free and counts as affordable without a look
            // at the player's ammunition. With a cost of 30, HasPlayerEnoughAmmo decides whether
            // the player can pay 30.
            ability.AmmoCost = GetAmmoCost(machine, ability, player);
            ability.HasEnoughAmmo = ability.AmmoCost is not { } cost || BattleQuery.HasPlayerEnoughAmmo(playerEntityId, cost);
        }

        // The machine joins the state, the pool and the triggers before it is published and its
        // abilities are initialised, so whatever reacts to those steps can already find it by its
        // id.
        State.Add(machine);
        platform.MachineId = machine.Id;
        State.AddToPools(machine, EntityPool.AliveMachines);
        if (ActorSetup.ReactsToTriggers(machine)) Processor.RegisterEntityForTriggers(machine);
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Adding machine {0}", machine);

        Events.Action(StepType.AddMachine, machine.Id, new()
        {
            { TagKey.Unit_Owner_Id, playerEntityId.Int() },
            { TagKey.Unit_SpawnSource, (int)SpawnSource.InitialOperations },
            { TagKey.Team_Index, player.GetCurrentTeamId(State).Int() },
            { TagKey.Unit_Parent_Id, EntityId.NO_ENTITY.Int() },
        });
        Events.Action(StepType.ChangeStats, machine.Id, machine.GetFullMachineStateUpdateTags());
        ActorSetup.PublishAbilities(machine, Events);
        Processor.InitializeActorAbilities(machine);
        if (isGrouped) Events.FinishGroup();
        return machine;
    }

    /// <summary>Only the first ability of a machine costs ammunition, and the computer player never pays.</summary>
    private int? GetAmmoCost(IEntity machine, ActiveAbility ability, IEntity player)
    {
        if (ability.AbilityName != machine.GetComponent<ActiveAbilityComponent>().PrimaryMachineAbilityType
            || player.GetComponent<PlayerComponent>().Type == PlayerType.AI) return null;
        // Null and 0 differ: a paying ability without a munitionsCost constant gets 0, which still
        // goes through the ammunition check, while null skips it.
        return AbilitiesDatabase.GetConfig(ability.AbilityName).TryGetNumberConstant(AbilityConstantType.munitionsCost, out var cost) ? cost : 0;
    }
}

/// <summary>Takes a machine out of play. It stays in the match state.</summary>
public sealed class RemoveMachineOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="keepActive">Whether the machine's abilities still react to events.</param>
    public void Execute(IEntity machine, bool removeEffects, bool keepActive)
    {
        if (machine == null)
        {
            LogError("RemoveMachineOperation: Trying to remove a null machine");
            return;
        }
        if (!machine.IsMachine())
        {
            LogError("RemoveMachineOperation: Trying to remove an entity that is not a Machine");
            return;
        }
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Removing machine {0}", machine);
        if (!State.IsInPool(machine, EntityPool.AliveMachines))
        {
            LogError("RemoveUnitOperation: Trying to remove a machine that has already been removed", StackDict.New("entityId", machine.Id));
            return;
        }

        State.RemoveFromPools(machine, EntityPool.AliveMachines);
        if (MachinePlatforms.Find(State, machine.GetComponent<MachineComponent>().Position) is { } platform) platform.MachineId = null;
        // The link is cleared on the original owner, whichever player controls the machine now.
        if (machine.GetOriginalOwnerEntity(State) is { } owner) owner.GetComponent<PlayerComponent>().MachineId = EntityId.NO_ENTITY;
        if (!keepActive) Processor.UnregisterEntityFromTriggers(machine);
        // Unit_IsDying is 1 when the Dead flag is already set, as DestroyMachineOperation does
        // before it removes the machine, and 0 when a living machine is taken away.
        Events.Action(StepType.RemoveMachine, machine.Id, new() { { TagKey.Unit_IsDying, machine.HasFlag(UnitFlag.Dead) ? 1 : 0 } });

        if (!removeEffects) return;
        // The ids are copied first, because removing an effect may change the list while the loop
        // runs. Ids that no longer lead to an entity are skipped.
        foreach (var effectId in machine.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.ToArray())
            if (State.Get(effectId) is { } effect) Processor.RemoveEffect(effect);
    }
}

/// <summary>Kills a machine. Its own abilities can still react to that.</summary>
public sealed class DestroyMachineOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity? killer, IEntity machine)
    {
        if (!machine.IsMachine())
        {
            LogError("DestroyMachineOperation: Trying to destroy entity that is not a Machine: " + machine?.Id);
            return;
        }
        if (State.IsInPool(machine, EntityPool.DestroyedMachines))
        {
            LogError("KillUnitOperation: Trying to kill a unit that has already been killed: " + machine.Id);
            return;
        }
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Destroying machine {0}", machine);

        State.RemoveDeath(machine);
        // The flag must be set before the removal below, which reads it for its event.
        machine.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        var entities = new AbilityEntities(actor: killer, caster: machine, target: machine);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.PreMachineDestroyed, entities);
        RemoveEffects(machine, KillUnitStep.PreUnitRemove);
        // The effects stay because they are removed in stages around this call, each stage with
        // its own KillUnitStep. The triggers stay registered so that the machine's abilities can
        // still answer MachineDestroyed; the last line of the method then unregisters them.
        Processor.RemoveMachine(machine, removeEffects: false, keepActive: true);
        State.AddToPools(machine, EntityPool.DestroyedMachines);
        RemoveEffects(machine, KillUnitStep.AfterUnitRemove);
        RemoveEffects(machine, KillUnitStep.AfterDeathTrigger);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.MachineDestroyed, entities);
        Processor.UnregisterEntityFromTriggers(machine);
    }

    private void RemoveEffects(IEntity machine, KillUnitStep step) => Processor.RemoveEffects(machine, new RemoveEffectsOptions { FilterByKillUnitStep = step });
}

internal static class MachinePlatforms
{
    /// <summary>
    /// Returns the component of the first platform in the pool with this position, or null. Callers
    /// write MachineId straight to the result.
    /// </summary>
    public static MachinePlatformComponent? Find(IMatchState state, MachineOfWarPosition position)
    {
        foreach (var platform in state.GetPool(EntityPool.MachinePlatforms))
            if (platform.GetComponent<MachinePlatformComponent>() is var component && component.Position == position) return component;
        return null;
    }
}
