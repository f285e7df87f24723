namespace KalnBattle;

public sealed class ChainBehaviourOptions
{
    /// <summary>The chain may come back to targets.</summary>
    public bool CanRepeatTarget;

    /// <summary>The chain may stay on a target.</summary>
    public bool CanRepeatSameTargetDirectly;

    /// <summary>By default each target is dealt with before the next one is drawn, so that what happened counts for the choice.</summary>
    public bool SelectNextTargetBeforeExecutingTheLast;
}

/// <summary>
/// Runs a step on given targets, and then on more, each drawn from those that the targets so far lead to. The step has its
/// target as the active one; it reports what all runs do together.
/// </summary>
/// <param name="maxTargets">How many to draw.</param>
/// <param name="targetsSelector">What the targets so far lead to.</param>
/// <param name="maxTargetsExtra">How many more, by the targets so far.</param>
public class ChainBehaviourBehaviour(
    DSLFactory dsl, IAmountFormula maxTargets, ITargetsSelector preselectedTargetsSelector, Func<TargetsSelector, TargetsSelector> targetsSelector,
    AbilityBehaviour behaviour, ChainBehaviourOptions? options, Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null) : AbilityBehaviour
{
    private readonly ChainBehaviourOptions _options = options ?? new();

    /// <summary>Runs once, before all others.</summary>
    public AbilityBehaviour? StartChainBehaviour;

    /// <summary>Runs when the chain comes to a target, which is the target then, not the active one.</summary>
    public AbilityBehaviour? StartTargetBehaviour;

    public AbilityBehaviour Behaviour = behaviour;

    /// <summary>Runs when the chain leaves a target, which is the target then, not the active one.</summary>
    public AbilityBehaviour? FinishTargetBehaviour;

    /// <summary>Runs once, after all others.</summary>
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

/// <summary>A chain of attacks, whose damage is not a weapon's. The owner deals it.</summary>
public sealed class ChainAbilityDamageBehaviour : ChainBehaviourBehaviour
{
    /// <param name="extraBehaviour">Learns what each attack did.</param>
    public ChainAbilityDamageBehaviour(
        IMatchState state, DSLFactory dsl, IAmountFormula maxTargets, IAmountFormula dmgFormula, ITargetsSelector preselectedTargetsSelector,
        Func<TargetsSelector, TargetsSelector> targetsSelector, AbilityOrEffect abilityOrEffect, AbilityBehaviour? extraBehaviour = null,
        Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null, AbilityDamageBehaviourOptions damageOptions = default,
        ChainBehaviourOptions? chainOptions = null)
        : this(
            dsl, maxTargets, preselectedTargetsSelector, targetsSelector,
            new AbilityDamageBehaviour(state, dsl.Owner, dsl.Units(dsl.ActiveTarget, true), dmgFormula, abilityOrEffect, damageOptions), extraBehaviour,
            maxTargetsExtra, chainOptions) { }

    /// <inheritdoc cref="ChainAbilityDamageBehaviour(IMatchState, DSLFactory, IAmountFormula, IAmountFormula, ITargetsSelector, Func{TargetsSelector, TargetsSelector}, AbilityOrEffect, AbilityBehaviour, Func{TargetsSelector, IAmountFormula}, AbilityDamageBehaviourOptions, ChainBehaviourOptions)"/>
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

/// <summary>A chain of attacks, whose damage is that of attacks. The owner deals it.</summary>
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

/// <summary>Attacks a target; the hits that are left when it dies go on to others.</summary>
/// <param name="extraHitsAfterTargetIsDead">Added to the hits that are left.</param>
public sealed class ChainLeftOverHitsAttackDamageBehaviour(
    IMatchState state, ITargetsSelector caster, ITargetsSelector firstTarget, IAmountFormula hits, IAmountFormula damageAmount,
    IDamageProfileSelector damageProfile, AbilityOrEffect abilityOrEffect, ITargetsSelector otherTargets, IAmountFormula? extraHitsAfterTargetIsDead = null)
    : AbilityBehaviour
{
    // A chain whose extra hits never run out must end all the same.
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
            // Who died before and came back still has the hits of that time; counted again, they would double with every pass.
            var earlier = target.GetComponent<UnitComponent>().LeftOverDamage.Count;
            processor.StartAttack(attacker, target, default);
            var dealt = damage.Execute(context, processor);
            processor.FinishAttack(attacker, target, default);
            result.Combine(dealt);
            context.ActiveTarget = target;
            left = GetLeftOverHits(target, context, earlier);
            target = otherTargets.SelectUnit(context);
            // All hits on somebody who is back from an overkill are left over: the chain would only feed itself.
            if (target?.GetComponent<UnitFlagsComponent>().Has(UnitFlag.Overkilled) == true) break;
        }
        return result;
    }

    /// <param name="earlier">How many of the target's hits count no more.</param>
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
