using KalnCore;

namespace KalnBattle;

// Conditions about amounts and selections. Both sides are always evaluated in order, because either may draw random numbers.

public sealed class AmountIsEqualOrGreaterAbilityTrigger(IAmountFormula amount, IAmountFormula minAmount) : AbilityTrigger
{
    public AmountIsEqualOrGreaterAbilityTrigger(ITargetsSelector selector, IAmountFormula minAmount) : this(new CountFormula(selector), minAmount) { }

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => amount.Calculate(entities) >= minAmount.Calculate(entities);
}

public sealed class AmountIsGreaterAbilityTrigger(IAmountFormula amount, IAmountFormula minAmount) : AbilityTrigger
{
    public AmountIsGreaterAbilityTrigger(ITargetsSelector selector, IAmountFormula minAmount) : this(new CountFormula(selector), minAmount) { }

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => amount.Calculate(entities) > minAmount.Calculate(entities);
}

public sealed class AmountIsEqualAbilityTrigger(IAmountFormula amount1, IAmountFormula amount2) : AbilityTrigger
{
    public AmountIsEqualAbilityTrigger(ITargetsSelector selector1, IAmountFormula amount2) : this(new CountFormula(selector1), amount2) { }

    public AmountIsEqualAbilityTrigger(ITargetsSelector selector1, ITargetsSelector selector2) : this(
        new CountFormula(selector1), new CountFormula(selector2)) { }

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => amount1.Calculate(entities) == amount2.Calculate(entities);
}

public sealed class AmountIsEvenAbilityTrigger(IAmountFormula amount) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => amount.Calculate(entities).IsEven();
}

/// <summary>Whether the remainder of the division is the result. The remainder has the sign of the number; dividing by 0 leaves the whole number.</summary>
public sealed class ModuloAbilityTrigger(IAmountFormula number, IAmountFormula mod, IAmountFormula result) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        int dividend = number.Calculate(entities), divisor = mod.Calculate(entities);
        int remainder = divisor switch { 0 => dividend, -1 => 0, _ => dividend % divisor };
        return remainder == result.Calculate(entities);
    }
}

public sealed class StatPercentageIsBelowOrEqualAbilityTrigger(ITargetsSelector unit, StatType statType, IAmountFormula percentage) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (unit.SelectUnit(entities) is not { } selected) return false;
        var threshold = Fix64.RoundToHundredths((Fix64)percentage.Calculate(entities) / 100);
        return (Fix64)selected.GetStat(statType, StatPart.Current) / selected.GetStat(statType, StatPart.Maximum) <= threshold;
    }
}

public sealed class YesTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => true;
}

public sealed class NoTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => false;
}

/// <summary>A condition written in code.</summary>
public sealed class IsTrigger(Func<AbilityEntities, bool> condition) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => condition(entities);
}

public sealed class StringAreEqualTrigger(IStringFormula a, IStringFormula b) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        a.Calculate(entities)?.Value == b.Calculate(entities)?.Value;
}

/// <summary>Whether the first entity of one selection is the first of the other.</summary>
public sealed class XIsYAbilityTrigger(ITargetsSelector x, ITargetsSelector y) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        IEntity? first = x.SelectFirst(entities), second = y.SelectFirst(entities);
        return first != null && first.Id == second?.Id;
    }
}

/// <summary>Whether the first entity of y is among those of x.</summary>
public sealed class XContainsYTrigger(ITargetsSelector x, ITargetsSelector y) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (y.SelectFirst(entities) is not { } entity) return false;
        foreach (var other in x.Select(entities))
            if (other?.Id == entity.Id)
                return true;
        return false;
    }
}

/// <summary>Whether both selections have the same size and the second contains all entities of the first. Repeated entities are not counted one by one.</summary>
public sealed class AreEquivalentAbilityTrigger(ITargetsSelector x, ITargetsSelector y) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        var first = x.Select(entities);
        var second = y.Select(entities);
        if (first.Count != second.Count) return false;
        foreach (var entity in first)
            if (!second.Contains(entity))
                return false;
        return true;
    }
}

/// <summary>Whether the condition is met for any of the entities, each as the active target.</summary>
public sealed class XAnyYTrigger(ITargetsSelector entities, AbilityTrigger trigger) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities context, EventTriggerType triggerType)
    {
        foreach (var entity in entities.Select(context))
            if (trigger.ShouldTrigger(new AbilityEntities(context, entity), EventTriggerType.Custom))
                return true;
        return false;
    }
}

public sealed class IsEntityWithIdAbilityTrigger(EntityId entityId, bool isOwner) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        (isOwner ? entities.Owner : entities.Target)?.Id == entityId;
}

/// <summary>True with the given chance, by a random draw. Where random numbers are not allowed, only a chance of 100 percent makes it true.</summary>
public sealed class MaybeTrigger(IMatchState state, IPseudoRNG random, IAmountFormula chance) : ANonDeterministicAbilityTrigger(state, random)
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        int percentage = chance.Calculate(entities);
        return CanUseRandom() ? _random.NextBool(percentage) : percentage > 99;
    }
}
