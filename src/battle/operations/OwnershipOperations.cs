/*
 * Moves units between players for a time and takes fleeing units out of the battle. A change of
 * owner is held in two places that must agree: the override in the unit's OwnerComponent and the
 * id lists of the two players. Change writes both and reset clears both, and each then invalidates
 * the caches. In simulation mode they stop there, without refreshing effects or sending events. A
 * flight runs abilities before and after it removes the unit.
 */
namespace KalnBattle;

/// <summary>Gives a unit to the player of another unit, until it is returned.</summary>
public sealed class ChangeUnitOwnerOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity target, IEntity referenceUnit)
    {
        // Overrides can't be stacked: a second one would leave the id in the first controller's
        // list, since a reset clears only the current controller's.
        if (target.IsOwnerOverridden())
        {
            LogError("ChangeUnitOwnerOperation: Trying to set owner of unit whose owner is already overridden: " + target.Id);
            return;
        }
        // Runs before the override, while the unit still has its old owner. A simulation keeps the
        // effects, because their removal can't be undone.
        if (!State.InSimulationMode) RemoveEffects(target);
        // Takes the current owner, not the first: if player 1 holds the reference unit of player 2
        // for a time, the target goes to player 1.
        var controllerId = referenceUnit.GetCurrentOwnerEntityId();
        target.GetComponent<OwnerComponent>().Override(controllerId);
        State.Get(controllerId).GetPlayerComponent()?.TemporarilyOwnedUnitIds.Add(target.Id);
        target.GetOriginalOwnerEntity(State).GetPlayerComponent()?.TemporarilyNotOwnedUnitIds.Add(target.Id);
        Processor.InvalidateCaches();
        if (State.InSimulationMode) return;
        RefreshEffects(RefreshEffectTrigger.UnitsChanged);
        Events.Action(StepType.ChangeUnitOwner, target.Id, new() { { TagKey.Unit_Owner_Id, target.GetCurrentOwnerEntityId().Int() } });
    }

    private void RemoveEffects(IEntity target)
    {
        foreach (var effect in target.GetOwnedEffects(State))
            if (!EffectsDatabase.GetEffect(effect.GetComponent<EffectComponent>().EffectType).KeepOnChangeOwner)
                Processor.RemoveEffect(effect);
    }
}

/// <summary>Gives a unit back to its first owner.</summary>
public sealed class ResetUnitOwnerOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity target)
    {
        if (!target.IsOwnerOverridden())
        {
            LogError("ResetUnitOwnerOperation: Trying to reset owner of unit with no overridden owner: " + target.Id);
            return;
        }
        // Must be read before the reset. Afterwards the current owner is the original one, and the
        // id would stay in the temporary controller's list.
        var controller = target.GetCurrentOwnerEntity(State);
        target.GetComponent<OwnerComponent>().ResetToOriginal();
        controller.GetPlayerComponent()?.TemporarilyOwnedUnitIds.Remove(target.Id);
        target.GetOriginalOwnerEntity(State).GetPlayerComponent()?.TemporarilyNotOwnedUnitIds.Remove(target.Id);
        Processor.InvalidateCaches();
        if (State.InSimulationMode) return;
        RefreshEffects(RefreshEffectTrigger.UnitsChanged);
        Events.Action(StepType.ChangeUnitOwner, target.Id, new() { { TagKey.Unit_Owner_Id, target.GetCurrentOwnerEntityId().Int() } });
    }
}

/// <summary>Removes a unit that runs away from the battle. It counts as defeated.</summary>
public sealed class FleeOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="triggeringUnit">The unit that caused the flight; null when none did.</param>
    /// <param name="defendingUnit">The target of the attack that caused the flight.</param>
    public void Execute(
        IEntity unit, IEntity? triggeringUnit, IEntity? defendingUnit, AbilityOrEffect? triggeringAbilityOrEffect, AbilityOrEffect? attackAbilityOrEffect,
        DamageProfileType? damageProfile)
    {
        Processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.PreUnitFled, triggeringAbilityOrEffect);
        // The abilities evaluated before the flight can kill the unit. It is then dead, not fled,
        // and must not be scored or removed a second time.
        if (unit.IsDead(State)) return;
        if (triggeringUnit.IsActor() && !triggeringUnit.IsSteppable())
            triggeringUnit.GetBaseUnitComponent()!.RegisterDefeatedUnit(BattleQuery.AreUnitsInMelee(unit, triggeringUnit));
        Events.Action(StepType.UnitFled, unit.Id, []);
        if (triggeringUnit != null) RecordFlight(unit, triggeringUnit, defendingUnit, attackAbilityOrEffect, damageProfile);
        Processor.AddScore(new FleeScoreEvent(unit));
        Processor.RemoveUnit(unit, removeEffects: true, keepActive: true);
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Fled);
        Processor.EvaluateAbilities(triggeringUnit, triggeringUnit, unit, EventTriggerType.UnitFled, triggeringAbilityOrEffect);
        Processor.EvaluateAbilities(triggeringUnit, triggeringUnit, unit, EventTriggerType.UnitDefeated, triggeringAbilityOrEffect);
        // Comes last, so that the unit is still registered while the abilities for its flight and
        // its defeat are evaluated.
        Processor.UnregisterEntityFromTriggers(unit);
    }

    private void RecordFlight(
        IEntity unit, IEntity triggeringUnit, IEntity? defendingUnit, AbilityOrEffect? attackAbilityOrEffect, DamageProfileType? damageProfile)
    {
        if (unit.TryGetComponent(out UnitComponent? component))
            component.FleeCircumstances.Add(DefeatCircumstances.Create(triggeringUnit, unit, damageProfile, State));
        if (!triggeringUnit.TryGetBaseUnitComponent(out var triggering)) return;
        triggering.TotalUnitsMadeFlee++;
        // Counted on top of the total: one flight from a ranged attack and one from another cause
        // give a total of 2 and 1 here. Without a defending unit only the total grows.
        if (defendingUnit != null && BattleQuery.IsRangedAttack(attackAbilityOrEffect, triggeringUnit.GetUnitPosition(State), defendingUnit))
            triggering.TotalUnitsMadeFleeByRangedAttacks++;
    }
}
