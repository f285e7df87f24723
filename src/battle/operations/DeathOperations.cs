/*
 * Takes a unit from lost health to final death, or back to life if an ability steps in.
 * RecordKillOperation only flags the entity as downed and stores the death in the match state;
 * KillUnitOperation later takes that entry off and carries the death out. Between its steps it
 * lets abilities react, and these may kill the same unit again through a nested call, set the flag
 * that PreventDeathOperation controls, or set a pending revive. The order of flags, pools and
 * triggers therefore decides what abilities see and must be kept. ProcessPostDamageEventOperation
 * is a separate, stateless trigger for damage.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Marks a unit or machine without health as downed. It dies when the deaths are processed, unless an ability prevents it.</summary>
public sealed class RecordKillOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Flags and stored death are in place before PendingDeathAdded is evaluated, so the abilities
    /// that react to it already find the entity downed and its death recorded.
    /// </summary>
    public void Execute(IEntity? killer, IEntity killed, AbilityOrEffect? triggeringAbilityOrEffect)
    {
        if (killed.HasFlag(UnitFlag.Dead)) return;
        if (killer != null && killer.TryGetBaseUnitComponent(out var killerComponent))
        {
            killerComponent.TotalUnitsKilled++;
            if (BattleQuery.IsRangedAttack(triggeringAbilityOrEffect, killer.GetUnitPosition(State), killed)) killerComponent.UnitsKilledByRangedAttacks++;
        }
        // Machines pass through here too, but only units get the HasDiedOnce mark.
        if (killed.IsUnit()) killed.GetComponent<HealthComponent>().HasDiedOnce = true;
        killed.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Downed);
        // A missing phase is only logged. The death is still stored and waits until deaths are
        // processed.
        if (State.GetCurrentPhase() == null) LogError("Adding death but there is no phase running. Handling death will be delayed.");
        State.AddDeath(killer, killed, triggeringAbilityOrEffect);
        Processor.EvaluateAbilities(killer, killer, killed, EventTriggerType.PendingDeathAdded, triggeringAbilityOrEffect);
    }
}

/// <summary>Ends a unit's life, unless abilities prevent that or revive it.</summary>
public sealed class KillUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>The units whose death abilities are reacting to now.</summary>
    private readonly HashSet<EntityId> _dying = [];

    /// <summary>
    /// The outcome is one of four: refused without any change, saved by PreventDeath, revived
    /// through PendingRevive, or dead through Die. PostUnitKill is evaluated after a revive and
    /// after a lasting death, but not when the death was prevented or Die reports that the unit
    /// came back.
    /// </summary>
    public void Execute(IEntity? killer, IEntity killed, KillUnitOperationOptions options)
    {
        // A steppable counts as revive-blocked whatever the options say, which also lets
        // CanBeKilled accept it in atomic mode.
        var isReviveBlocked = options.BlockRevive || killed.HasTrait(UnitTrait.Steppable);
        if (!CanBeKilled(killed, isReviveBlocked)) return;
        var isMelee = killer != null && BattleQuery.IsMeleeAttack(options.Ability, killer.GetUnitPosition(State), killed);
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Killing unit {0}", killed);
        State.RemoveDeath(killed);

        var unit = killed.GetComponent<UnitComponent>();
        var flags = killed.GetComponent<UnitFlagsComponent>();
        var health = killed.GetComponent<HealthComponent>();
        // The health is kept before it is zeroed, because the score event needs it. A unit killed
        // directly at 7 health has RemainingValue 0 from here on, while KillScoreEvent receives 7.
        var killedHealth = health.RemainingValue;
        health.RemainingValue = 0;
        unit.KilledByMelee = isMelee;
        if (options.IsDirect) unit.DeathReason = new DamageSource(killer?.Id ?? EntityId.NO_ENTITY, null, options.DeathReason, null);
        if (options.ForceOverkill) flags.Add(UnitFlag.Overkilled);
        if (isReviveBlocked) flags.Add(UnitFlag.PreventRevive);

        // The tiles are read before abilities run, since a reaction may move the unit or take it
        // off the board.
        var tiles = killed.GetTiles(State);
        // Units that explode on death may kill each other again and again, but each explodes only once.
        if (_dying.Add(killed.Id))
        {
            // If A's death kills B and B's death kills A again, the nested call finds A's id in
            // the set, skips this trigger and goes on to finish A's death. The outer call then
            // sees A in the dead pool and stops. The finally block frees the id even after an
            // exception, so a unit that lives on can react to a later death.
            try
            {
                Processor.EvaluateAbilities(killer, killed, killed, tiles, tiles, EventTriggerType.PreUnitDeath, options.Ability, wasCrit: false);
            }
            finally
            {
                _dying.Remove(killed.Id);
            }
        }
        // The abilities that reacted to the death may have killed the unit a second time, and for good.
        if (State.IsInPool(killed, EntityPool.DeadUnits)) return;
        // The flag is read only after PreUnitDeath, so an ability reacting to that trigger can
        // still save the unit. It is cleared at once and thus covers a single death.
        if (flags.Has(UnitFlag.PreventDeath))
        {
            Processor.PreventDeath(killed, enable: false);
            // Inside an atomic group the abilities that save the unit run later; until then it must count as alive.
            if (health.RemainingValue < 1) health.RemainingValue = 1;
            // With these flags nothing could damage the unit any more.
            flags.Remove(UnitFlag.Downed);
            flags.Remove(UnitFlag.Overkilled);
            return;
        }
        // A pending revive bypasses Die altogether: no Dead flag, no score and no entry in the
        // dead pool.
        if (unit.PendingRevive != null) Processor.ReviveUnit(killed);
        else if (!Die(killer, killed, options, isMelee, killedHealth)) return;
        unit.PendingRevive = null;
        Processor.EvaluateAbilities(killer, killer, killed, EventTriggerType.PostUnitKill, options.Ability);
    }

    /// <summary>
    /// The first matching reason is logged and the kill is refused. In atomic mode a kill passes
    /// only if revival is blocked.
    /// </summary>
    private bool CanBeKilled(IEntity killed, bool isReviveBlocked)
    {
        var error = !killed.IsUnit() ? "Trying to kill entity that is not a Unit: "
            : State.IsInPool(killed, EntityPool.DeadUnits) ? "Trying to kill a unit that has already been killed: "
            : State.InAtomicMode && !isReviveBlocked ? "Trying to kill a unit while in Atomic Mode: "
            : null;
        if (error != null) LogError("KillUnitOperation: " + error + killed?.Id);
        return error == null;
    }

    /// <returns>False when an ability brought the unit back at once.</returns>
    private bool Die(IEntity? killer, IEntity killed, in KillUnitOperationOptions options, bool isMelee, int killedHealth)
    {
        var unit = killed.GetComponent<UnitComponent>();
        var flags = killed.GetComponent<UnitFlagsComponent>();
        unit.KilledByMelee = isMelee;
        unit.KilledThisTurn = true;
        // Defeated steppables don't count towards the killer's record.
        if (killer.IsActor() && !killed.HasTrait(UnitTrait.Steppable)) killer.GetBaseUnitComponent()!.RegisterDefeatedUnit(isMelee);
        // Downed gives way to Dead, and from here RecordKillOperation ignores the unit.
        flags.Remove(UnitFlag.Downed);
        flags.Add(UnitFlag.Dead);
        var entities = new AbilityEntities(caster: killed, actor: killer, target: killed, triggerAbilityOrEffect: options.Ability);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.PreUnitDeath_2, entities);
        // Effects go in three steps, before removal, after removal and after the death triggers,
        // so an effect can last until the step it is meant for. This is why RemoveUnit below is
        // told not to remove them.
        RemoveEffects(killed, KillUnitStep.PreUnitRemove);
        // The hero is listed for the player who owned it originally, which may let that player
        // draft a replacement.
        if (killed.HasTrait(UnitTrait.Hero)) killed.GetOriginalPlayer(State)?.GetComponent<DraftingComponent>().AddUnitDeadForDrafting(killed.Id);
        if (options.IsDirect) Events.Action(StepType.DirectlyKillUnit, killed.Id, new() { { TagKey.Unit_WasOverkilled, options.ForceOverkill ? 1 : 0 } });
        // A unit that carries the Resurrected flag gives neither victory points nor score when it
        // dies.
        if (!flags.Has(UnitFlag.Resurrected))
        {
            Processor.ProcessVictoryPointEvent(new UnitKilledVictoryPointEvent(killed, killer));
            Processor.AddScore(new KillScoreEvent(killer, killed, killedHealth));
        }
        Processor.RemoveUnit(killed, removeEffects: false, keepActive: true);
        State.AddToPools(killed, EntityPool.DeadUnits);
        RemoveEffects(killed, KillUnitStep.AfterUnitRemove);
        Processor.EvaluateAbilities(EventTriggerType.UnitDeath, entities);
        Processor.EvaluateAbilities(EventTriggerType.UnitDefeated, entities);
        // Execute set the health to 0, so a value above 0 means that a reaction brought the unit
        // back. It must then keep its trigger registrations and its remaining effects.
        if (killed.GetComponent<HealthComponent>().RemainingValue > 0) return false;
        RemoveEffects(killed, KillUnitStep.AfterDeathTrigger);
        Processor.UnregisterEntityFromTriggers(killed);
        return true;
    }

    private void RemoveEffects(IEntity killed, KillUnitStep step) => Processor.RemoveEffects(killed, new RemoveEffectsOptions { FilterByKillUnitStep = step });
}

/// <summary>Sets or clears the flag that lets a unit survive its next death.</summary>
public sealed class PreventDeathOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The change is published as 1 or 0 even if the flag already had that state.
    /// </summary>
    public void Execute(IEntity unit, bool enable)
    {
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Preventing death for unit {0} {1}", unit, enable);
        var flags = unit.GetComponent<UnitFlagsComponent>();
        if (enable) flags.Add(UnitFlag.PreventDeath);
        else flags.Remove(UnitFlag.PreventDeath);
        Events.Action(StepType.ChangeStats, unit.Id, new() { { TagKey.UnitStats_PreventDeath, enable ? 1 : 0 } });
    }
}

/// <summary>Lets abilities react to damage after all its other consequences.</summary>
public sealed class ProcessPostDamageEventOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The caster fills the first two roles of the evaluation, as nobody else acts here.
    /// </summary>
    public void Execute(AbilityOrEffect? source, IEntity? caster, IEntity? target) =>
        Processor.EvaluateAbilities(caster, caster, target, EventTriggerType.PostDamageTaken, source);
}
