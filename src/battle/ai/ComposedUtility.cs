using KalnCore;

namespace KalnBattle.AI;

/// <summary>The sum of several utilities. Special answers such as REJECT are added like any other number, so a rejection only lowers the sum.</summary>
public sealed class ComposedUtility : IUtility
{
    // The neutral utilities are left out, because most of them concern abilities that few battles have. The type is the base class, as calls through it are faster.
    private readonly BaseUtility[] _utilities;

    public ComposedUtility(params IReadOnlyList<IUtility> utilities)
    {
        var flat = new List<IUtility>();
        foreach (var utility in utilities)
        {
            if (utility is ComposedUtility composed) flat.AddRange(composed.Utilities);
            else flat.Add(utility);
        }
        Utilities = flat;
        _utilities = [.. flat.Cast<BaseUtility>().Where(utility => !utility.IsNeutral)];
    }

    /// <summary>The utilities of the sum, none of which is a sum itself.</summary>
    public IReadOnlyList<IUtility> Utilities { get; }

    public void Init(JudgeServices services, UtilityConfig config) =>
        throw new InvalidOperationException("Do not initialize composed utility. Call init on the base utilities!");

    public Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var total = Fix64.Zero;
        foreach (var utility in _utilities) total += utility.EvaluateAttack(utilityAttackCase);
        return total * CalculateAttackModifier(utilityAttackCase)!.Value;
    }

    public Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase)
    {
        var total = Fix64.Zero;
        foreach (var utility in _utilities) total += utility.EvaluateRepair(utilityAttackCase);
        return total * CalculateAttackModifier(utilityAttackCase)!.Value;
    }

    public Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        foreach (var utility in _utilities) total += utility.EvaluateMovement(utilityMovementCase);
        return total;
    }

    public Fix64 EvaluateUnit(IEntity unit)
    {
        var total = Fix64.Zero;
        foreach (var utility in Utilities) total += utility.EvaluateUnit(unit);
        return total;
    }

    public IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit)
    {
        var total = Fix64.Zero;
        foreach (var utility in Utilities)
        {
            using var steps = utility.EvaluateUnitInSteps(unit);
            while (steps.MoveNext()) yield return BaseUtility.YIELD_NULL;
            total += steps.Current;
        }
        yield return total;
    }

    /// <summary>The product of all modifiers; never null.</summary>
    public Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase)
    {
        var product = Fix64.One;
        foreach (var utility in _utilities)
            if (utility.CalculateAttackModifier(utilityAttackCase) is { } modifier) product *= modifier;
        return product;
    }
}
