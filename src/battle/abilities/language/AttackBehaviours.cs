/*
 * Units are picked with selectors from the current entities, and the work goes to the operation
 * processor or to nested behaviours. Strikes lie between a StartAttack and a FinishAttack for the
 * same target, and successive strikes on an equal target share one such pair. The single attack
 * and the separate start and finish behaviours build their options with GetAttackOptions and
 * return a default result, whereas the two series pass default options and return the combined
 * results of their strikes. The transfer and steal behaviours open no attack here; they only
 * resolve units and amounts and pass on what the processor returns.
 */
namespace KalnBattle;

// Behaviours that start and finish attacks, and that transfer hits, damage and stats to other units.

/// <summary>Runs a behaviour against each target, as an attack on it.</summary>
public sealed class AttackBehaviour(ITargetsSelector caster, ITargetsSelector target, AbilityBehaviour attackBehaviour, AttackBehaviourOptions? options = null)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The attacker is chosen once for all targets. Without one, nothing is started and no
        // target is selected.
        if (caster.SelectFirst(entities) is not { } attacker) return default;
        // The targets are sorted by id, so that one that is selected several times is attacked once, with several strikes.
        var targets = target.Select(entities).Where(entity => entity != null).OrderBy(entity => entity.Id).ToArray();
        // Built once before the loop, so that the start and the finish of each attack get the same
        // options.
        var attackOptions = GetAttackOptions(entities, options);
        for (var i = 0; i < targets.Length; i++)
        {
            var current = targets[i];
            // Comparing with the neighbours finds the first and last strike on a unit, which works
            // only because equal targets are adjacent. Targets with the ids 5, 3, 3 are sorted to
            // 3, 3, 5, which gives start 3, strike, strike, finish 3, start 5, strike, finish 5.
            if (i == 0 || !current.Equals(targets[i - 1])) processor.StartAttack(attacker, current, attackOptions);
            // The strike sees the chosen attacker and target in place of the caller's. Its result
            // is dropped, so this behaviour reports a default result however much the strikes did.
            attackBehaviour.Execute(entities with { Caster = attacker, Target = current }, processor);
            if (i == targets.Length - 1 || !current.Equals(targets[i + 1])) processor.FinishAttack(attacker, current, attackOptions);
        }
        return default;
    }

    /// <summary>The options of an attack by the given active ability, or else by the current one.</summary>
    public static AttackOptions GetAttackOptions(in AbilityEntities entities, AttackBehaviourOptions? options) => new()
    {
        SourceAbility = options?.SourceAbility.ActiveAbility is { } source && source != ActiveAbilityType.None
            ? source
            : entities.CurrentAbilityOrEffect ?? ActiveAbilityType.None,
        ParentAbility = entities.ParentAbilityOrEffect ?? ActiveAbilityType.None,
    };
}

/// <summary>Starts an attack, which another behaviour must finish.</summary>
public sealed class StartAttackBehaviour(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions? options = null) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Both units are needed; if either is missing, no attack is started.
        if (caster.SelectUnit(entities, UnitSelectionType.Any) is { } attacker && target.SelectUnit(entities, UnitSelectionType.Any) is { } attacked)
            processor.StartAttack(attacker, attacked, AttackBehaviour.GetAttackOptions(entities, options));
        return default;
    }
}

/// <summary>Finishes the attack that <see cref="StartAttackBehaviour"/> started.</summary>
public sealed class FinishAttackBehaviour(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions? options = null) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The units and options are worked out anew, not remembered from the start. The selectors
        // must therefore still yield the same units here for the two calls to match, and if either
        // yields none, nothing is finished.
        if (caster.SelectUnit(entities, UnitSelectionType.Any) is { } attacker && target.SelectUnit(entities, UnitSelectionType.Any) is { } attacked)
            processor.FinishAttack(attacker, attacked, AttackBehaviour.GetAttackOptions(entities, options));
        return default;
    }
}

public readonly record struct AttackInSeries(ITargetsSelector Target, IAbilityBehaviour Behaviour);

/// <summary>Runs two attacks, target by target. A unit that is a target of both is attacked once, with both strikes.</summary>
public sealed class SortedAttackSeriesBehaviour(
    ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2) : AbilityBehaviour
{
    private readonly AttackInSeries[] _attacks = [new(target1, attack1), new(target2, attack2)];

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Keeps the units in the order in which they were first selected, not by id. If the first
        // attack selects A and B and the second B and C, A gets strike 1, B strikes 1 and 2, and C
        // strike 2.
        var strikesByTarget = new OrderedDictionary<IEntity, List<IAbilityBehaviour>>();
        foreach (var attack in _attacks)
        {
            // An attack that lacks its selector or behaviour is left out, so the series also works
            // with just one.
            if (attack.Target == null || attack.Behaviour == null) continue;
            foreach (var unit in attack.Target.SelectAllUnits(entities))
            {
                if (!strikesByTarget.TryGetValue(unit, out var strikes)) strikesByTarget.Add(unit, strikes = []);
                strikes.Add(attack.Behaviour);
            }
        }

        var result = new OperationResult();
        var context = entities;
        IEntity? attacker = null, previous = null;
        foreach (var (unit, strikes) in strikesByTarget)
        {
            foreach (var strike in strikes)
            {
                // The caster is selected again before each strike, since earlier strikes may have
                // changed the outcome. Without one, only this strike is skipped, and an attack
                // that is already open stays open until the next target or the end.
                if (caster.SelectUnit(context, UnitSelectionType.Any) is not { } striking) continue;
                if (!unit.Equals(previous))
                {
                    // The previous target's attack is closed before the next one opens, so the
                    // series has at most one open at a time.
                    if (previous != null && attacker != null) processor.FinishAttack(attacker, previous, default);
                    processor.StartAttack(striking, unit, default);
                }
                context.ActiveTarget = unit;
                result.Combine(strike.Execute(context, processor));
                (attacker, previous) = (striking, unit);
            }
        }
        // The loop closes an attack only when another target follows, so the last one is closed
        // here. If no strike ran, both variables are still null and there is nothing to finish.
        if (previous != null && attacker != null) processor.FinishAttack(attacker, previous, default);
        return result;
    }
}

/// <summary>Runs up to three attacks one after the other. The targets of each are selected when it begins. Successive strikes on the same target form one attack.</summary>
public sealed class DynamicAttackSeriesBehaviour(
    ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2,
    ITargetsSelector target3, IAbilityBehaviour attack3) : AbilityBehaviour
{
    private readonly AttackInSeries[] _attacks = [new(target1, attack1), new(target2, attack2), new(target3, attack3)];

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        var context = entities;
        IEntity? attacker = null, attacked = null;
        foreach (var attack in _attacks)
        {
            // Selected with the changed context, so from the second attack on, the selector sees
            // the last struck unit as the active target.
            foreach (var unit in attack.Target.SelectAllUnits(context, UnitSelectionType.Any))
            {
                // Ends only the current attack; the next one in the series still gets its turn.
                if (unit == null || caster.SelectUnit(context, UnitSelectionType.Any) is not { } striking) break;
                // Only neighbouring strikes are merged. If the first attack hits A and B and the
                // second B and A, B gets one attack with two strikes, but A is attacked twice.
                if (!unit.Equals(attacked))
                {
                    if (attacked != null && attacker != null) processor.FinishAttack(attacker, attacked, default);
                    processor.StartAttack(striking, unit, default);
                }
                context.ActiveTarget = unit;
                result.Combine(attack.Behaviour.Execute(context, processor));
                (attacker, attacked) = (striking, unit);
            }
        }
        if (attacked != null && attacker != null) processor.FinishAttack(attacker, attacked, default);
        return result;
    }
}

/// <summary>Makes other units take the damage of the hit in place of the target.</summary>
public sealed class TransferDamageBehaviour(
    ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (originalTarget.SelectUnit(entities, UnitSelectionType.Any) is not { } original) return default;
        // If no caster is selected, the original target stands in for it. Only living units can
        // take over the damage, and the hit index is 0 when the entities carry none.
        return processor.TransferDamage(
            caster.SelectUnit(entities) ?? original, original, transferTarget.SelectAllUnits(entities, UnitSelectionType.OnlyAlive), abilityOrEffect,
            entities.HitIndex ?? 0);
    }
}

/// <summary>Makes other units take the hit in place of the target.</summary>
public sealed class TransferHitBehaviour(
    ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (originalTarget.SelectUnit(entities, UnitSelectionType.Any) is not { } original) return default;
        // The original target again stands in for a missing caster, and only living units are
        // offered as receivers.
        return processor.TransferHit(
            caster.SelectUnit(entities) ?? original, original, transferTarget.SelectAllUnits(entities, UnitSelectionType.OnlyAlive), abilityOrEffect);
    }
}

/// <summary>Takes an amount of a stat from the targets and gives it to others.</summary>
public sealed class StealBehaviour(
    ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, IAmountFormula amount, StatType benefitStatType,
    StatType targetStatType, StatAddMode statAddMode, AbilityOrEffect? sourceAbility, Func<int, int>? conversionFormula) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var robbed = targets.SelectAllUnits(entities);
        if (robbed.Count == 0) return default;
        // Calculated once, so every target is charged the same amount, even a random one. This
        // comes before the caster check, so a random number is drawn even if there turns out to be
        // no caster, but not if there are no targets. The formula gets no result of a previous
        // behaviour.
        var loss = amount.Calculate(entities);
        if (caster.SelectUnit(entities) is not { } thief) return default;
        var groups = new List<List<IEntity>>();
        // All beneficiaries are settled before the first theft, so the thefts can't change who
        // benefits. The groups stay separate, and an empty one keeps its place in the list.
        foreach (var group in beneficiaryGroups) groups.Add([.. group.SelectAllUnits(entities)]);

        var result = new OperationResult();
        foreach (var target in robbed)
            result.Combine(processor.StealStat(thief, target, groups, targetStatType, benefitStatType, statAddMode, loss, sourceAbility, conversionFormula));
        return result;
    }
}
