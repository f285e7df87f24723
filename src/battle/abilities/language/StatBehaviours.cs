/*
 * Turns the targets and amounts of an ability into changes of stats, shields, health and armour,
 * which the operation processor carries out. Each behaviour selects its targets and calculates its
 * amount here; ChangeStatBehaviour then goes through a transform from the DSL factory, the others
 * call the processor directly. Stat changes, heals and repairs calculate the amount anew for each
 * target, with that target set in a copy of the entities, while shields and armour use one amount
 * for all. Heals and repairs also pass the previous behaviour's result to the formula, so
 * SetResult has to come before Execute where a formula needs it.
 */
namespace KalnBattle;

// Behaviours that change stats, shields, health and armour.

/// <summary>Changes a stat of each target, one after the other. The formula of the amount gets the sum of the earlier changes as its result, and the behaviour returns the sum of all.</summary>
/// <param name="modificationEntity">The source of a modification.</param>
public sealed class ChangeStatBehaviour(
    ITargetsSelector targets, Stat stat, ChangeStatMode mode, IAmountFormula amount, ITargetsSelector? modificationEntity, DSLFactory dsl,
    UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable, bool isModifiable = false, bool isHiddenModification = false)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Starts empty, and the previous behaviour's result is not used: the formula sees only
        // what this call has changed so far.
        var result = new OperationResult();
        var modifier = mode == ChangeStatMode.Modify ? modificationEntity?.SelectFirst(entities) : null;
        // Only Modify needs a source. Leaving here without one is what lets GetChange use the
        // modifier's Id without a check.
        if (mode == ChangeStatMode.Modify && modifier == null)
        {
            dsl.LogError($"ChangeStatBehaviour: nothing is behind the modification of {stat}");
            return result;
        }
        var context = entities;
        foreach (var unit in targets.SelectUniqueActors(entities, unitSelectionType))
        {
            context.ActiveTarget = unit;
            // The difference is worked out before the transform runs, because it needs the old
            // stat. If the first target gains 5, the formula for the second sees a total of 5.
            var (change, difference) = GetChange(unit, amount.Calculate(context, result), modifier);
            dsl.Transform(dsl.Entity(unit), [change], unitSelectionType, isHiddenModification).Execute(context, processor);
            result.TotalStatChange += difference;
        }
        return result;
    }

    /// <summary>
    /// Returns the change to apply and what it adds to the total. Except for Modify, the change
    /// carries the new value of the stat, not the step towards it.
    /// </summary>
    private (StatModifier Change, int Difference) GetChange(IEntity unit, int value, IEntity? modifier)
    {
        switch (mode)
        {
            case ChangeStatMode.Set:
                return (new(stat, value, false, null), value - unit.GetStat(stat));
            // Uses only the type of the stat, not its part, and keeps the current value between 0
            // and the maximum. With 80 of 100, an amount of 50 gives 100 and a difference of 20;
            // with 30, an amount of -50 gives 0 and -30.
            case ChangeStatMode.FillUp:
                var current = unit.GetStat(stat.Type, StatPart.Current);
                var filled = Math.Min(Math.Max(value + current, 0), unit.GetStat(stat.Type, StatPart.Maximum));
                return (new(stat.Type, StatPart.Current, filled), filled - current);
            // No upper limit is applied here, so the whole amount counts as the difference.
            case ChangeStatMode.Add:
                return (new(stat, unit.GetStat(stat) + value, false, null), value);
            // Stops at 0 and reports only what was taken: 15 from a stat of 10 leaves 0 and a
            // difference of -10.
            case ChangeStatMode.Remove:
                var old = unit.GetStat(stat);
                var left = Math.Max(old - value, 0);
                return (new(stat, left, false, null), left - old);
            // The amount is passed on as it is, tied to the source, and adds 0 to the total, so
            // later formulas and behaviours do not see it there.
            case ChangeStatMode.Modify:
                return (new(stat, value, isModifiable, modifier!.Id), 0);
            default:
                throw new ArgumentOutOfRangeException(nameof(mode), mode, null);
        }
    }
}

/// <summary>Distributes the units' total of a stat evenly among them.</summary>
public sealed class EqualizeStatBehaviour(ITargetsSelector targets, Stat stat) : AbilityBehaviour
{
    /// <summary>
    /// An empty selection does not reach the processor. The units are copied because the list may
    /// belong to the selector.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) =>
        targets.SelectUniqueUnits(entities) is { Count: > 0 } units ? processor.EqualizeStats([.. units], stat) : default;
}

/// <param name="friendly">Whether the shield comes from the unit's own side.</param>
/// <param name="combineAmount">Whether the amount is added to an existing shield instead of replacing it.</param>
public sealed class CreateShieldBehaviour(
    ITargetsSelector targets, IAmountFormula amount, bool friendly, AbilityOrEffect? source = null, bool combineAmount = false) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Calculated once, before any target is known, so the formula cannot depend on the single
        // unit.
        var points = amount.Calculate(entities);
        foreach (var unit in targets.SelectUniqueUnits(entities, UnitSelectionType.OnlyAlive))
            processor.CreateShield(unit, points, friendly, keep: null, createdByEffect: null, source, combineAmount);
        return default;
    }
}

public sealed class HealBehaviourOptions
{
    public HealScope Scope = HealScope.Unit;
    public bool AllowDeadHealer;
    /// <summary>
    /// Takes precedence over HealerIsPlayer. With either of them set, AllowDeadHealer has no
    /// effect.
    /// </summary>
    public bool HealerIsTile;
    public bool HealerIsPlayer;

    /// <summary>Whether negative effects are removed too.</summary>
    public bool RemoveEffects = true;

    public UnitSelectionType UnitsToTarget = UnitSelectionType.OnlyAliveAndTargetable;
}

/// <summary>Heals each target as often as it is selected. The result is the full amount, even if less health was missing.</summary>
public sealed class HealBehaviour(ITargetsSelector healer, ITargetsSelector selector, IAmountFormula amount, HealBehaviourOptions? options) : AbilityBehaviour
{
    private readonly HealBehaviourOptions _options = options ?? new();

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        // Without a healer nobody is healed and the total stays empty.
        if (SelectHealer(entities) is not { } healing) return result;
        var context = entities;
        foreach (var target in selector.SelectAllUnits(entities, _options.UnitsToTarget))
        {
            context.Target = target;
            // The formula gets the previous behaviour's result, not the running total. A unit
            // selected twice with an amount of 30 gets two heals, and the total grows by 60.
            var health = amount.Calculate(context, PreviousResult);
            result.TotalHeal += health;
            processor.HealUnit(healing, target, health, _options.Scope, _options.RemoveEffects);
        }
        return result;
    }

    /// <summary>
    /// A tile needs SelectTile, since the other methods used here would give the unit standing on
    /// it. A player is no unit, so it is taken without the filter for units.
    /// </summary>
    private IEntity? SelectHealer(in AbilityEntities entities) =>
        _options.HealerIsTile ? healer.SelectTile(entities)
        : _options.HealerIsPlayer ? healer.SelectFirst(entities)
        : healer.SelectUnit(entities, _options.AllowDeadHealer ? UnitSelectionType.Any : UnitSelectionType.OnlyAlive);
}

public sealed class RepairBehaviourOptions
{
    public HealScope Scope = HealScope.Unit;
    public bool AllowDeadMechanic;

    /// <summary>Whether negative effects are removed too.</summary>
    public bool RemoveEffects = true;

    /// <summary>
    /// Takes the first selected entity as the mechanic, whatever AllowDeadMechanic says.
    /// </summary>
    public bool HealerIsPlayer;
    public UnitSelectionType UnitsToTarget = UnitSelectionType.OnlyAliveAndTargetable;
}

/// <summary>Repairs each target once. The result is the amount that was really repaired.</summary>
public sealed class RepairBehaviour(
    ITargetsSelector mechanic, ITargetsSelector selector, IAmountFormula amount, AbilityOrEffect source, RepairBehaviourOptions? options) : AbilityBehaviour
{
    private readonly RepairBehaviourOptions _options = options ?? new();

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        var repairing = _options.HealerIsPlayer
            ? mechanic.SelectFirst(entities)
            : mechanic.SelectUnit(entities, _options.AllowDeadMechanic ? UnitSelectionType.Any : UnitSelectionType.OnlyAlive);
        if (repairing == null) return result;
        var context = entities;
        foreach (var target in selector.SelectUniqueUnits(entities, _options.UnitsToTarget))
        {
            context.Target = target;
            // Merges what the processor reports for each target, so the total rests on its outcome
            // and not on the requested amount.
            result.Combine(processor.RepairUnit(
                repairing, target, amount.Calculate(context, PreviousResult), _options.Scope, _options.RemoveEffects, source));
        }
        return result;
    }
}

/// <param name="armorType">The type of armour to restore; null for any.</param>
public sealed class RestoreArmorBehaviour(ITargetsSelector targets, IAmountFormula amount, DamageType? armorType) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var points = amount.Calculate(entities);
        // A unit that is selected twice is restored twice. No separate restorer is selected; the
        // unit itself is passed in both places.
        foreach (var unit in targets.SelectAllUnits(entities)) processor.RestoreUnitArmor(unit, unit, points, armorType);
        return default;
    }
}
