namespace KalnBattle;

public sealed class ChainBehaviourOptions
{
    /// <summary>Whether the chain may return to earlier targets.</summary>
    public bool CanRepeatTarget;

    /// <summary>Whether the chain may choose the same target twice in a row.</summary>
    public bool CanRepeatSameTargetDirectly;

    /// <summary>Whether the next target is selected before the current one is handled. By default it is selected afterwards, so that the outcome can influence the choice.</summary>
    public bool SelectNextTargetBeforeExecutingTheLast;
}

/// <summary>
/// Runs a behaviour on given targets, and then on random further ones, each chosen from candidates that depend on the targets so far. The current target is the active target. The result sums up all runs.
/// </summary>
/// <param name="maxTargets">The number of targets to choose besides the given ones.</param>
/// <param name="targetsSelector">Selects the candidates for the next target from the targets so far.</param>
/// <param name="maxTargetsExtra">An addition to the number of targets that depends on the targets so far.</param>
public class ChainBehaviourBehaviour(
    DSLFactory dsl, IAmountFormula maxTargets, ITargetsSelector preselectedTargetsSelector, Func<TargetsSelector, TargetsSelector> targetsSelector,
    AbilityBehaviour behaviour, ChainBehaviourOptions? options, Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null) : AbilityBehaviour
{
    private readonly ChainBehaviourOptions _options = options ?? new();

    /// <summary>Runs once, before all targets.</summary>
    public AbilityBehaviour? StartChainBehaviour;

    /// <summary>Runs when the chain reaches a target. In this behaviour the reached target is the target of the event, not the active target.</summary>
    public AbilityBehaviour? StartTargetBehaviour;

    public AbilityBehaviour Behaviour = behaviour;

    /// <summary>Runs when the chain leaves a target. In this behaviour the target that is left is the target of the event, not the active target.</summary>
    public AbilityBehaviour? FinishTargetBehaviour;

    /// <summary>Runs once, after all targets.</summary>
    public AbilityBehaviour? FinishChainBehaviour;

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        StartChainBehaviour?.Execute(entities, processor);
        var picked = new List<IEntity>();
        var pickedSelector = dsl.Get(picked);
        var result = new OperationResult();
        IEntity? executed = null, waiting = null;

        var preselected = preselectedTargetsSelector.Select(entities).ToArray();
        foreach (var target in preselected) Assign(target, entities, ref result);
        while (picked.Count - preselected.Length < GetMaximum(entities))
        {
            var candidates = targetsSelector(pickedSelector);
            if (!_options.CanRepeatTarget) candidates -= pickedSelector;
            if (!_options.CanRepeatSameTargetDirectly && picked.Count > 0) candidates -= dsl.Entity(picked[^1]);
            if (dsl.PickRandomly(candidates, dsl.One).SelectFirst(entities) is not { } next) break;
            Assign(next, entities, ref result);
        }
        if (waiting != null) Run(waiting, entities, ref result);
        ExecuteFor(FinishTargetBehaviour, executed, entities);
        FinishChainBehaviour?.Execute(entities, processor);
        return result;

        int GetMaximum(in AbilityEntities context) =>
            maxTargets.Calculate(context) + (maxTargetsExtra?.Invoke(pickedSelector).Calculate(context) ?? 0);

        void Assign(IEntity target, in AbilityEntities context, ref OperationResult total)
        {
            if (waiting != null) Run(waiting, context, ref total);
            picked.Add(target);
            if (_options.SelectNextTargetBeforeExecutingTheLast) waiting = target;
            else Run(target, context, ref total);
        }

        void Run(IEntity target, in AbilityEntities context, ref OperationResult total)
        {
            waiting = null;
            if (target != executed)
            {
                ExecuteFor(FinishTargetBehaviour, executed, context);
                ExecuteFor(StartTargetBehaviour, target, context);
            }
            total.Combine(Behaviour.Execute(context with { ActiveTarget = target, PreviousActiveTarget = executed }, processor));
            executed = target;
        }

        void ExecuteFor(AbilityBehaviour? step, IEntity? target, in AbilityEntities context)
        {
            if (target != null) step?.Execute(context with { Target = target }, processor);
        }
    }
}

/// <summary>A chain of attacks by the owner, with ability damage.</summary>
public sealed class ChainAbilityDamageBehaviour : ChainBehaviourBehaviour
{
    /// <param name="extraBehaviour">A further behaviour that gets the result of each attack.</param>
    public ChainAbilityDamageBehaviour(
        IMatchState state, DSLFactory dsl, IAmountFormula maxTargets, IAmountFormula dmgFormula, ITargetsSelector preselectedTargetsSelector,
        Func<TargetsSelector, TargetsSelector> targetsSelector, AbilityOrEffect abilityOrEffect, AbilityBehaviour? extraBehaviour = null,
        Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null, AbilityDamageBehaviourOptions damageOptions = default,
        ChainBehaviourOptions? chainOptions = null)
        : this(
            dsl, maxTargets, preselectedTargetsSelector, targetsSelector,
            new AbilityDamageBehaviour(state, dsl.Owner, dsl.Units(dsl.ActiveTarget, true), dmgFormula, abilityOrEffect, damageOptions), extraBehaviour,
            maxTargetsExtra, chainOptions) { }

    /// <inheritdoc cref="ChainAbilityDamageBehaviour(IMatchState, DSLFactory, IAmountFormula, IAmountFormula, ITargetsSelector, Func{TargetsSelector,
    /// TargetsSelector}, AbilityOrEffect, AbilityBehaviour, Func{TargetsSelector, IAmountFormula}, AbilityDamageBehaviourOptions, ChainBehaviourOptions)"/>
    public ChainAbilityDamageBehaviour(
        IMatchState state, DSLFactory dsl, IAmountFormula maxTargets, IAmountFormula dmgFormula, ITargetsSelector preselectedTargetsSelector,
        Func<TargetsSelector, TargetsSelector> targetsSelector, AbilityOrEffect abilityOrEffect, DamageType damageType,
        AbilityBehaviour? extraBehaviour = null, Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null, ChainBehaviourOptions? chainOptions = null)
        : this(
            dsl, maxTargets, preselectedTargetsSelector, targetsSelector,
            new AbilityDamageBehaviour(state, dsl.Owner, dsl.Units(dsl.ActiveTarget, true), dmgFormula, abilityOrEffect, damageType, default), extraBehaviour,
            maxTargetsExtra, chainOptions) { }

    private ChainAbilityDamageBehaviour(
        DSLFactory dsl, IAmountFormula maxTargets, ITargetsSelector preselectedTargetsSelector, Func<TargetsSelector, TargetsSelector> targetsSelector,
        AbilityDamageBehaviour damage, AbilityBehaviour? extraBehaviour, Func<TargetsSelector, IAmountFormula>? maxTargetsExtra,
        ChainBehaviourOptions? chainOptions)
        : base(dsl, maxTargets, preselectedTargetsSelector, targetsSelector, damage & (extraBehaviour ?? dsl.Nothing()), chainOptions, maxTargetsExtra)
    {
        StartTargetBehaviour = new StartAttackBehaviour(dsl.Caster, dsl.ActiveTarget);
        FinishTargetBehaviour = new FinishAttackBehaviour(dsl.Caster, dsl.ActiveTarget);
    }
}

/// <summary>A chain of attacks by the owner, with attack damage.</summary>
public sealed class ChainAttackDamageBehaviour : ChainBehaviourBehaviour
{
    public ChainAttackDamageBehaviour(
        IMatchState state, DSLFactory dsl, IAmountFormula maxTargets, IAmountFormula dmgFormula, ITargetsSelector preselectedTargetsSelector,
        Func<TargetsSelector, TargetsSelector> targetsSelector, DamageProfileType damageProfileType, IAmountFormula hits, AbilityOrEffect abilityOrEffect,
        Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null, AttackDamageBehaviourOptions damageOptions = default,
        ChainBehaviourOptions? chainOptions = null)
        : base(
            dsl, maxTargets, preselectedTargetsSelector, targetsSelector,
            new AttackDamageBehaviour(
                state, dsl.Owner, dsl.Units(dsl.ActiveTarget, true), dmgFormula, damageProfileType, hits, abilityOrEffect, damageOptions),
            chainOptions, maxTargetsExtra)
    {
        StartTargetBehaviour = new StartAttackBehaviour(dsl.Caster, dsl.ActiveTarget);
        FinishTargetBehaviour = new FinishAttackBehaviour(dsl.Caster, dsl.ActiveTarget);
    }
}

/// <summary>Attacks a target. Hits left over when it dies go to other targets.</summary>
/// <param name="extraHitsAfterTargetIsDead">The number of hits added to those left over.</param>
public sealed class ChainLeftOverHitsAttackDamageBehaviour(
    IMatchState state, ITargetsSelector caster, ITargetsSelector firstTarget, IAmountFormula hits, IAmountFormula damageAmount,
    IDamageProfileSelector damageProfile, AbilityOrEffect abilityOrEffect, ITargetsSelector otherTargets, IAmountFormula? extraHitsAfterTargetIsDead = null)
    : AbilityBehaviour
{
    // Ends a chain whose extra hits would never run out.
    private const int MaxPasses = 100;

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        var left = hits.Calculate(entities);
        if (caster.SelectUnit(entities, UnitSelectionType.Any) is not { } attacker) return result;
        var target = firstTarget.SelectUnit(entities);
        var context = entities;
        for (var pass = 0; pass < MaxPasses && left > 0 && target != null; pass++)
        {
            var damage = new AttackDamageBehaviour(
                state, caster, new EntitySelector(state, target), damageAmount, damageProfile, new DirectAmount(left), abilityOrEffect);
            // A revived target still has leftover hits from its earlier death. Counting these again would double the hits with every pass.
            var earlier = target.GetComponent<UnitComponent>().LeftOverDamage.Count;
            processor.StartAttack(attacker, target, default);
            var dealt = damage.Execute(context, processor);
            processor.FinishAttack(attacker, target, default);
            result.Combine(dealt);
            context.ActiveTarget = target;
            left = GetLeftOverHits(target, context, earlier);
            target = otherTargets.SelectUnit(context);
            // All hits on a unit that returned after an overkill count as left over, so the chain would never end.
            if (target?.GetComponent<UnitFlagsComponent>().Has(UnitFlag.Overkilled) == true) break;
        }
        return result;
    }

    /// <param name="earlier">The number of the target's leftover hits that are too old to count.</param>
    public int GetLeftOverHits(IEntity target, in AbilityEntities entities, int earlier = 0)
    {
        var damage = target.GetComponent<UnitComponent>().LeftOverDamage;
        var left = 0;
        foreach (var hit in damage.Skip(earlier))
            if (hit.WasAlreadyDead && hit.Source.IsFromAbility(abilityOrEffect))
                left++;
        return damage.Count > earlier && extraHitsAfterTargetIsDead != null ? left + extraHitsAfterTargetIsDead.Calculate(entities) : left;
    }
}
