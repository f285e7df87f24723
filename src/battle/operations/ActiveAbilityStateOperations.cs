/*
 * Changes the stored state of active abilities without running them: adding, removing, using up,
 * resetting, cooling down, blocking, paying ammunition and modifying values. The operations hold
 * no state of their own and work on the ability and modification components of the entity they are
 * given. Each changes the component first and publishes a step afterwards, so the step describes
 * the new state. Several return without a step when there is nothing to change, so a caller cannot
 * count on an event for every call.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Gives an entity an ability that it does not have yet.
/// </summary>
public sealed class AddActiveAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity target, ActiveAbilityType activeAbilityType, AbilityState abilityState)
    {
        var abilities = target.GetComponent<ActiveAbilityComponent>();
        // An ability that is already there keeps its level, counters and cool-down; the
        // abilityState passed in is dropped and no step is published.
        if (abilities.Abilities.Contains(activeAbilityType)) return;
        abilities.Add(activeAbilityType, abilityState);
        Events.Action(StepType.ChangeAbility, target.Id, abilities.Abilities[activeAbilityType].GetFullStateUpdateTags());
        // Raised after the ability is stored and published, so that reactions to its
        // initialisation can find it. The target fills all three entity roles.
        Processor.EvaluateAbilities(target, target, target, EventTriggerType.SpecificAbilityInit, activeAbilityType);
    }
}

/// <summary>
/// Takes an ability from an entity. The step depends on the result of Remove, so removing an
/// ability that is not there publishes nothing.
/// </summary>
public sealed class RemoveActiveAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity target, ActiveAbilityType activeAbilityType)
    {
        if (target.GetComponent<ActiveAbilityComponent>().Abilities.Remove(activeAbilityType))
            Events.Action(StepType.ChangeStats, target.Id, new() { { TagKey.UnitStats_RemoveActiveAbility, (int)activeAbilityType } });
    }
}

/// <summary>Marks an ability as used up until it is reset. Regular attacks are never used up.</summary>
public sealed class SetActiveAbilityUsedOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity unit, ActiveAbilityType activeAbilityType)
    {
        if (!unit.IsUnit() || StaticBattleRules.ActiveAbility.IsRegularAttack(activeAbilityType)) return;
        // An ability that is missing or already used up is left alone, so a second call does not
        // raise the count again.
        if (unit.GetComponent<ActiveAbilityComponent>().GetOrNull(activeAbilityType) is not { CanStillBeUsed: true } ability) return;
        // Counts as a use of the ability, but unlike a real use it leaves TotalUsageCount and the
        // cool-down as they are.
        ability.AmountOfTimesUsed++;
        ability.LastTurnUsed = ability.UnresetedLastTurnUsed = State.GetMatchTurn().GetAmountOfTurnsEnded(0);
        // Set directly instead of asking the ability, so one that would allow two uses is closed
        // after this call even if it was never used.
        ability.CanStillBeUsed = false;
        Events.Action(StepType.ChangeAbility, unit.Id, ability.GetFullStateUpdateTags());
    }
}

/// <summary>Lets a unit use its abilities again. Cool-downs continue.</summary>
public sealed class ResetActiveAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity unit)
    {
        // Units that may not be reset are left unchanged, without a step or a log entry.
        if (!AttackQuery.EntityCanHaveActiveAbilityReset(unit)) return;
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            // Regular attacks and abilities that refuse a reset are passed over one by one; the
            // rest of the unit's abilities are still reset.
            if (StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName) || !AbilitiesDatabase.GetActive(ability.AbilityName).CanBeReset()) continue;
            // UnresetedLastTurnUsed and TotalUsageCount are not touched, so the history of uses
            // survives the reset.
            ability.LastTurnUsed = null;
            ability.AmountOfTimesUsed = 0;
            ability.CanStillBeUsed = true;
            Events.Action(StepType.ChangeAbility, unit.Id, new()
            {
                { TagKey.UnitStats_ActiveAbility_Id, (int)ability.AbilityName },
                { TagKey.UnitStats_ActiveAbility_Level, ability.AbilityState.Level.GetValue() },
                { TagKey.UnitStats_ActiveAbility_VariableMultiplierPercentage, ability.AbilityState.VariableMultiplierPercentage },
                { TagKey.UnitStats_ActiveAbility_CanStillBeUsed, 1 },
                { TagKey.UnitStats_ActiveAbility_IsDisabled, ability.IsDisabled ? 1 : 0 },
            });
        }
    }
}

/// <summary>
/// Lengthens the remaining cool-down of one ability by a positive amount or shortens it by a
/// negative one. An ability that the actor does not have is ignored.
/// </summary>
public sealed class ChangeAbilityCooldownOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity actor, ActiveAbilityType activeAbility, int amount)
    {
        if (actor.GetComponent<ActiveAbilityComponent>().GetOrNull(activeAbility) is not { } ability) return;
        // No cool-down counts as 0, and the result is kept from going below 0: 1 turn left with an
        // amount of -3 gives 0, and null with 2 gives 2.
        var cooldown = Math.Max((ability.RemainingCooldownTurns ?? 0) + amount, 0);
        // Without an effective change nothing is published, and null stays null: null with -1
        // gives 0, which equals the old value.
        if (cooldown == (ability.RemainingCooldownTurns ?? 0)) return;
        ability.RemainingCooldownTurns = cooldown;
        Events.Action(StepType.ChangeAbility, actor.Id, new()
        {
            { TagKey.UnitStats_ActiveAbility_Id, (int)activeAbility },
            { TagKey.UnitStats_ActiveAbility_RemainingCooldownTurns, cooldown },
        });
    }
}

/// <summary>Blocks the abilities of a unit or machine for an effect, or ends the block.</summary>
public sealed class UpdateActiveAbilityBlockerOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="effect">The effect that blocks. It must not block the target already.</param>
    public void Execute(IEntity caster, IEntity target, IEntity effect, bool isBlocking, bool includeNormalAttack, bool includeMachinePrimaryAbility)
    {
        // Blockers are stored by effect Id, so several effects can block the same target at once.
        // Ending one removes only its own entry, and an ability stays blocked while another entry
        // still covers it.
        var component = target.GetComponent<ActiveAbilityComponent>();
        if (isBlocking)
            component.Blockers.Add(effect.Id, new(caster.GetCurrentOwnerEntityId(), effect.Id, includeNormalAttack, includeMachinePrimaryAbility));
        else
            component.Blockers.Remove(effect.Id);

        // All abilities are published again, since one blocker may cover some of them and not
        // others.
        foreach (var ability in component.Abilities)
        {
            Events.Action(StepType.ChangeAbility, target.Id, new()
            {
                { TagKey.UnitStats_ActiveAbility_Id, (int)ability.AbilityName },
                { TagKey.UnitStats_ActiveAbility_Blocked, target.IsAbilityBlocked(ability.AbilityName) ? 1 : 0 },
                { TagKey.UnitStats_ActiveAbility_Blocked_ReasonEffectType, (int)(FindHolding(component, target, ability.AbilityName) ?? effect).GetComponent<EffectComponent>().EffectType },
            });
        }
    }

    /// <summary>The latest effect that blocks the ability; null when none does. It may be another one than the effect that has just begun or ended.</summary>
    private IEntity? FindHolding(ActiveAbilityComponent component, IEntity target, ActiveAbilityType ability)
    {
        // A regular attack is held only by blockers that include normal attacks, and a machine's
        // primary ability only by those that include it. With blocker A including normal attacks
        // and a later B that does not, a regular attack that is not a primary ability reports A,
        // while other non-primary abilities report B.
        var (isAttack, isPrimary) = (StaticBattleRules.ActiveAbility.IsRegularAttack(ability), target.IsMachinePrimaryAbilityType(ability));
        var holding = component.Blockers.Values.Where(it => (!isAttack || it.IncludeNormalAttack) && (!isPrimary || it.IncludeMachinePrimaryAbility)).Select(it => it.EffectId);
        // When no blocker matches, the lookup uses NO_ENTITY, and the caller falls back to the
        // effect it was given.
        return State.Get(holding.LastOrDefault(EntityId.NO_ENTITY));
    }
}

/// <summary>Takes ammunition from the player who owns the machine, even while another player controls it.</summary>
public sealed class SpendAmmoOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity machine, int amount)
    {
        // A negative amount would add ammunition in the subtraction below, so it is refused along
        // with zero.
        if (amount <= 0)
        {
            LogError("Trying spend non-positive amount of ammo", StackDict.New("amount", amount));
            return;
        }
        var player = machine.GetOriginalOwnerEntity(State)!.GetComponent<PlayerComponent>();
        // Checked before either counter changes, so a refused payment leaves the player as it was
        // and Ammo does not drop below 0 here.
        if (player.Ammo < amount)
        {
            LogError("Trying spend ammo player doesn't have", StackDict.New("amount", amount, "current", player.Ammo));
            return;
        }
        player.Ammo -= amount;
        player.UsedAmmo += amount;
        // The stock has shrunk, so the machine's abilities with a cost are judged again. With 5 in
        // stock and 3 spent, 2 remain: a cost of 2 is still covered, a cost of 3 is not.
        foreach (var ability in machine.GetComponent<ActiveAbilityComponent>().Abilities)
            if (ability.AmmoCost is { } cost) ability.HasEnoughAmmo = player.Ammo >= cost;
        Events.Action(StepType.SpendAmmo, machine.Id, new() { { TagKey.Player_Id, (int)player.PlayerId }, { TagKey.SpentAmmo, amount } });
    }
}

/// <summary>Raises or lowers a variable or constant of all abilities of a unit.</summary>
public sealed class AddUnitActiveAbilityModificationOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The amount is added to the present modification, so repeated calls add up and a negative
    /// amount lowers it.
    /// </summary>
    public void Execute(IEntity unit, AbilityVarOrConst variable, int amount)
    {
        unit.GetComponent<ActiveAbilityModificationsComponent>().Add(variable, amount);
        Publish(Events, unit, variable);
    }

    /// <summary>
    /// Reads the value back from the unit, so the step carries the resulting modification and not
    /// the amount of the last change. It must therefore be called after the component was changed.
    /// It is static so that the operation below can share it with its own Events.
    /// </summary>
    internal static void Publish(IStreamDispatcher events, IEntity unit, AbilityVarOrConst variable) =>
        events.Action(StepType.UpdateAbilityModification, unit.Id, new()
        {
            { TagKey.Is_Active_Ability, 1 },
            { TagKey.AbilityVarOrConst, variable.Value },
            { TagKey.AbilityVariableAmount, unit.GetAbilityStatModification(variable) },
        });
}

/// <summary>Sets a variable or constant of all abilities of a unit back to the configured value, and may limit how far it can be raised.</summary>
public sealed class InitUnitActiveAbilityModificationOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// A maxAmount of null sets no limit. The step is sent after Init, so it shows the value after
    /// the reset.
    /// </summary>
    public void Execute(IEntity unit, AbilityVarOrConst variable, int? maxAmount)
    {
        unit.GetComponent<ActiveAbilityModificationsComponent>().Init(variable, maxAmount);
        AddUnitActiveAbilityModificationOperation.Publish(Events, unit, variable);
    }
}
