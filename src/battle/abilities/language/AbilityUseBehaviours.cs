/*
 * Turns selections made from the current event into calls that run abilities, mark them as used or
 * change their cooldowns. Each Execute resolves its selectors against the entities it is given,
 * then hands the work to the operation processor, or to the battle state if it has to wait.
 * SetCacheBehaviour is the exception: it only evaluates a selector or formula, so it must run
 * before the behaviours that rely on the cached value.
 */
namespace KalnBattle;

// Behaviours that use and change abilities.

/// <summary>Runs a triggered ability of the entities at once, without waiting for its event.</summary>
/// <param name="ignoreUnitHavingAbility">Whether entities run the ability even if they do not have it.</param>
public sealed class TriggerAbilityBehaviour(
    ITargetsSelector entity, TriggeredAbilityType triggeredAbilityType, ITargetsSelector? actor, ITargetsSelector? caster, ITargetsSelector? target,
    ITargetsSelector? unitFeetTiles, bool ignoreUnitHavingAbility, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // These are resolved once, before the loop, so each owner gets the same ones even if the
        // ability of the first owner changes the battle. The selection type does not apply to the
        // target and the tiles.
        var acting = actor?.SelectActor(entities, selectionType);
        var casting = caster?.SelectActor(entities, selectionType);
        var aimedAt = target?.SelectFirst(entities);
        var feet = unitFeetTiles?.SelectTiles(entities);
        foreach (var owner in entity.SelectUniqueActors(entities, selectionType))
            processor.TriggerAbility(owner, triggeredAbilityType, acting, casting, aimedAt, feet, default, ignoreUnitHavingAbility);
        return default;
    }
}

/// <summary>Runs a triggered ability of the units after all current events have been handled. The ability gets the entities of the event that is being handled now.</summary>
public sealed class TriggerAbilityDelayedBehaviour(
    IMatchState state, ITargetsSelector entity, TriggeredAbilityType triggeredAbilityType,
    UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The entities are references, so the ability sees units as they are when it runs, not as
        // they were when it was queued.
        foreach (var unit in entity.SelectUniqueUnits(entities, unitSelectionType)) state.AddPendingTriggeredAbility(unit, triggeredAbilityType, entities);
        return default;
    }
}

/// <summary>Options for an ability that is used by another one. They are explained in <see cref="ActiveAbilityOptions"/>.</summary>
public struct UseActiveAbilityBehaviourOptions
{
    /// <summary>
    /// The options are passed on unchanged. A default value skips nothing and sets neither a policy
    /// nor data.
    /// </summary>
    public InvalidTargetPolicy? InvalidTargetPolicy;
    public bool SkipEndTurnFlag;
    public bool SkipAbilityFlag;
    public bool SkipAtomicCheck;
    public bool SkipAliveCheck;
    public TempData? TempData;
}

/// <summary>Makes the casters use an ability, one after the other.</summary>
public sealed class UseActiveAbilityBehaviour(
    ITargetsSelector caster, ITargetsSelector target, IAbilityTypeSelector activeAbilityTypeSelector, AbilityOrEffect? parentAbilityOrEffect,
    AbilityOrEffect? triggerAbilityOrEffect, UseActiveAbilityBehaviourOptions options) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Chosen once for all casters: if the first use kills or moves the target, the next caster
        // still aims at the same one.
        var aimedAt = target?.SelectFirst(entities);
        // A copy, because the parameter is read-only and the active target changes with each
        // caster.
        var context = entities;
        // The array fixes the casters before the first use, since an ability may change what the
        // selector would find.
        foreach (var user in caster.Select(entities).ToArray())
        {
            // Lets the ability selector depend on the caster. With casters A and B, a selector
            // that reads the normal attack of the active target gives the attack of A first, then
            // that of B.
            context.ActiveTarget = user;
            // Null skips only this caster. An effect is not skipped but used as None.
            if (activeAbilityTypeSelector.Select(context) is not { } ability) continue;
            // Parent and trigger come from the constructor, not from the current event.
            processor.ActiveAbility(user, aimedAt, ability.ActiveAbility ?? ActiveAbilityType.None, new()
            {
                InvalidTargetPolicy = options.InvalidTargetPolicy,
                SkipEndTurnFlag = options.SkipEndTurnFlag,
                SkipAliveCheck = options.SkipAliveCheck,
                SkipAbilityFlag = options.SkipAbilityFlag,
                SkipAtomicCheck = options.SkipAtomicCheck,
                TempData = options.TempData,
                ParentAbilityOrEffect = parentAbilityOrEffect,
                TriggerAbilityOrEffect = triggerAbilityOrEffect,
            });
        }
        return default;
    }
}

public sealed class SetActiveAbilityUsedBehaviour(ITargetsSelector units, ActiveAbilityType activeAbilityType) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var unit in units.SelectUniqueUnits(entities)) processor.SetActiveAbilityUsed(unit, activeAbilityType);
        return default;
    }
}

/// <summary>Makes a caching selector or amount take its value now.</summary>
public sealed class SetCacheBehaviour : AbilityBehaviour
{
    /// <summary>
    /// Each constructor sets one of the two fields; the other stays null and is passed over in
    /// Execute.
    /// </summary>
    private readonly ITargetsSelector? _selector;
    private readonly IAmountFormula? _formula;

    public SetCacheBehaviour(ITargetsSelector selector) => _selector = selector;
    public SetCacheBehaviour(IAmountFormula formula) => _formula = formula;

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The results are dropped, because only the evaluation itself matters here.
        _selector?.Select(entities);
        _formula?.Calculate(entities);
        return default;
    }
}

public sealed class ChangeCooldownBehaviour(ITargetsSelector target, IAbilityTypeSelector activeAbility, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var actors = target.SelectAllActors(entities);
        // Calculated once, so all actors get the same change.
        int turns = amount.Calculate(entities);
        // An effect has no cooldown to change here: SelectActive gives null for it, and nothing
        // happens.
        if (activeAbility.SelectActive(entities) is not { } ability) return default;
        foreach (var actor in actors) processor.ChangeAbilityCooldown(actor, ability, turns);
        return default;
    }
}
