using KalnCore;

namespace KalnBattle;

// Amounts computed from other amounts. Operands are calculated from left to right, each of them every time.

public sealed class SumAmount(IAmountFormula a, IAmountFormula b, IAmountFormula? c, IAmountFormula? d, IAmountFormula? e) : AComplexAmountFormula
{
    public SumAmount(IAmountFormula left, IAmountFormula right) : this(left, right, null, null, null) { }

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        a.Calculate(entities, result) + b.Calculate(entities, result) +
        (c?.Calculate(entities, result) ?? 0) + (d?.Calculate(entities, result) ?? 0) + (e?.Calculate(entities, result) ?? 0);

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) =>
        a.CalculateMin(entities, result) + b.CalculateMin(entities, result) +
        (c?.CalculateMin(entities, result) ?? 0) + (d?.CalculateMin(entities, result) ?? 0) + (e?.CalculateMin(entities, result) ?? 0);

    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) =>
        a.CalculateMax(entities, result) + b.CalculateMax(entities, result) +
        (c?.CalculateMax(entities, result) ?? 0) + (d?.CalculateMax(entities, result) ?? 0) + (e?.CalculateMax(entities, result) ?? 0);
}

public sealed class MultiplyAmount(IAmountFormula left, IAmountFormula right) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        left.Calculate(entities, result) * right.Calculate(entities, result);

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) =>
        left.CalculateMin(entities, result) * right.CalculateMin(entities, result);

    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) =>
        left.CalculateMax(entities, result) * right.CalculateMax(entities, result);
}

/// <summary>The quotient; the greatest number there is when the divisor is 0.</summary>
public sealed class DivideAmount(IAmountFormula left, IAmountFormula right, RoundingRule roundingRule) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        GetAmountRounded((Fix64)left.Calculate(entities, result) / right.Calculate(entities, result), roundingRule);
}

/// <summary>The left amount as a percentage of the right one; the greatest number there is when the right one is 0.</summary>
public sealed class PercentFormula(IAmountFormula left, IAmountFormula right, RoundingRule roundingRule) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        GetAmountRounded((Fix64)left.Calculate(entities, result) / right.Calculate(entities, result) * 100, roundingRule);
}

public sealed class PercentageOf(IAmountFormula amount, IAmountFormula percentage, RoundingRule roundingRule) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        CalculateInternal(amount.Calculate(entities, result), percentage.Calculate(entities, result));

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) =>
        CalculateInternal(amount.CalculateMin(entities, result), percentage.CalculateMin(entities, result));

    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) =>
        CalculateInternal(amount.CalculateMax(entities, result), percentage.CalculateMax(entities, result));

    /// <summary>The result is rounded to hundredths first. Otherwise the inexact fraction could change a whole result.</summary>
    public int CalculateInternal(int finalAmount, int percentage) =>
        GetAmountRounded(Fix64.RoundToHundredths(finalAmount * Fix64.RoundToHundredths((Fix64)percentage / 100)), roundingRule);
}

/// <summary>Takes the percentage of the value several times. It must use single precision and cut each result to a whole number, because battles depend on it: 53 percent of 100 are 52.</summary>
public sealed class MultiplyPercentageRecursively(IAmountFormula value, IAmountFormula percentage, IAmountFormula times) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        CalculateInternal(value.Calculate(entities, result), percentage.Calculate(entities, result), times.Calculate(entities, result));

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) =>
        CalculateInternal(value.CalculateMin(entities, result), percentage.CalculateMin(entities, result), times.CalculateMin(entities, result));

    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) =>
        CalculateInternal(value.CalculateMax(entities, result), percentage.CalculateMax(entities, result), times.CalculateMax(entities, result));

    public int CalculateInternal(int value, int percentage, int times)
    {
        float factor = (float)percentage / 100f;
        for (int i = 0; i < times; i++)
        {
            // Too large values become the greatest integer, since the conversion of .NET saturates.
            int next = (int)(float)(factor * value);
            if (next == value) break;
            value = next;
        }
        return value;
    }
}

public sealed class MaxAmount(IAmountFormula a, IAmountFormula b) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        Math.Max(a.Calculate(entities, result), b.Calculate(entities, result));
}

public sealed class MinAmount(IAmountFormula a, IAmountFormula b) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        Math.Min(a.Calculate(entities, result), b.Calculate(entities, result));
}

/// <summary>One of two amounts, depending on a condition. Unlike in <see cref="IfAmount"/>, they get the result of the previous behaviour.</summary>
public sealed class ConditionalAmount(IAbilityTrigger abilityTrigger, IAmountFormula formulaTrue, IAmountFormula formulaFalse) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => Choose(entities).Calculate(entities, result);

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) =>
        Choose(entities).CalculateMin(entities, result);

    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) =>
        Choose(entities).CalculateMax(entities, result);

    private IAmountFormula Choose(in AbilityEntities entities) => abilityTrigger.ShouldTrigger(entities, EventTriggerType.Custom) ? formulaTrue : formulaFalse;
}

/// <summary>Keeps the first value, minimum and maximum that it calculates. As part of a behaviour it lasts for one use of the ability, as part of a condition for the whole battle.</summary>
public sealed class CacheAmount(IAmountFormula amount) : AComplexAmountFormula
{
    private int? _lastResult, _lastMinResult, _lastMaxResult;

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        _lastResult ??= amount.Calculate(entities, result);

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) =>
        _lastMinResult ??= amount.CalculateMin(entities, result);

    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) =>
        _lastMaxResult ??= amount.CalculateMax(entities, result);
}

/// <summary>Takes parts from a limited total until nothing is left. As part of a behaviour it lasts for one use of the ability.</summary>
public sealed class LimitedAmount(IAmountFormula limitedAmount, IAmountFormula amountToGiveAway) : ASimpleAmountFormula
{
    private int? _amountLeft;

    public int Remaining() => _amountLeft ?? 0;

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int left = _amountLeft ?? limitedAmount.Calculate(entities, result);
        int given = Math.Min(amountToGiveAway.Calculate(entities, result), left);
        _amountLeft = left - given;
        return given;
    }
}

/// <summary>A random number from min to max, both included, drawn anew each time.</summary>
public sealed class RandomAmount(IAmountFormula min, IAmountFormula max, IPseudoRNG random) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int from = min.Calculate(entities);
        // If the maximum is below the minimum, the result is the minimum, but a number is still drawn.
        return random.Next(from, Math.Max(from, max.Calculate(entities)) + 1);
    }

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) => min.Calculate(entities);
    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) => max.Calculate(entities);
}

/// <summary>A random one of the numbers from min to max that divide the total; 0 when none does.</summary>
public sealed class RandomAmountThatDividesFormula(IAmountFormula min, IAmountFormula max, IAmountFormula total, IPseudoRNG random) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int from = min.Calculate(entities), to = max.Calculate(entities), whole = total.Calculate(entities);
        var divisors = new List<int>();
        for (int i = from; i <= to; i++)
            if (i == 0 ? whole == 0 : i == -1 || whole % i == 0)
                divisors.Add(i);
        return divisors.Count == 0 ? 0 : divisors[random.Next(0, divisors.Count)];
    }

    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) => min.Calculate(entities);
    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) => max.Calculate(entities);
}

/// <summary>The number of selected entities. Repeated ones count each time.</summary>
public sealed class CountFormula(ITargetsSelector selector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => selector.Count(entities);
}

/// <summary>The total damage of the event.</summary>
public sealed class CurrentDamageFormula : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => entities.TotalDamage ?? 0;
}

public sealed class CurrentHitIndexFormula : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => entities.HitIndex ?? 0;
}

public sealed class FirstHitDamageInCurrentAttackFormula : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        entities.IndividualHitDamage is { Count: > 0 } hits ? hits[0] : 0;
}
