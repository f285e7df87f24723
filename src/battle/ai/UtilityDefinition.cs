using KalnCore;

namespace KalnBattle.AI;

/// <summary>One term of a <see cref="UtilityBucket"/>: a utility, given by its type or directly, and its weight.</summary>
public sealed class WeightedUtility
{
    public readonly UtilityType UtilityType;

    /// <summary>The utility itself; null when the type names it.</summary>
    public readonly IUtility? Utility;

    public readonly Fix64 Weight;

    public WeightedUtility(UtilityType utilityType, Fix64? weight = null) => (UtilityType, Weight) = (utilityType, weight ?? Fix64.One);
    public WeightedUtility(IUtility utility, Fix64? weight = null) => (Utility, Weight) = (utility, weight ?? Fix64.One);

    public override string ToString() => UtilityType.ToString();
}

/// <summary>One stage of a decision. The weighted sum of the bucket's utilities ranks the cases.</summary>
public sealed class UtilityBucket(WeightedUtility[] utilities, Fix64? minUtilityDifference = null)
{
    public readonly WeightedUtility[] Utilities = utilities;

    /// <summary>Whether later buckets rank only the best cases of this one.</summary>
    public bool RejectAllNoneBestCases;

    /// <summary>The lead that the best case needs to be chosen at once.</summary>
    public readonly Fix64 MinUtilityDifference = minUtilityDifference ?? Fix64.Zero;

    public UtilityBucket(UtilityType utilityType, Fix64? minUtilityDifference = null) : this([new(utilityType)], minUtilityDifference) { }
    public UtilityBucket(IUtility utility, Fix64? minUtilityDifference = null) : this([new(utility)], minUtilityDifference) { }
}

/// <summary>Tells how the computer chooses between cases: by the first bucket, and after a tie by the next one.</summary>
public partial class UtilityDefinition(UtilityBucket[] buckets)
{
    public readonly UtilityBucket[] Buckets = buckets;

    public UtilityDefinition(UtilityType utilityType) : this([new UtilityBucket(utilityType)]) { }
    public UtilityDefinition(IUtility utility) : this([new UtilityBucket(utility)]) { }
}
