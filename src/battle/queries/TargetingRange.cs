namespace KalnBattle;

/// <summary>Calculates the range for the owner of an ability.</summary>
public delegate int GetRange(IEntity owner);

/// <summary>The range of an ability. By default it is the range of the caster's weapons.</summary>
/// <param name="onlyAdjacent">Whether only adjacent targets are in range.</param>
/// <param name="useRangeFromConfig">Whether the range is a constant in the ability's configuration.</param>
/// <param name="overrideRange">Replaces the caster's own range.</param>
/// <param name="overrideRangeFunc">Replaces all other values.</param>
public readonly struct TargetingRange(
    RangedBool onlyAdjacent, bool useRangeFromConfig, bool useWholeBoard, int? overrideRange, GetRange? overrideRangeFunc)
{
    public static readonly TargetingRange NormalAttack = new(RangedBool.IfNotRangedCaster, false, false, null, null);
    public static readonly TargetingRange FromConfig = new(RangedBool.False, true, false, null, null);
    public static readonly TargetingRange AdjacentOnly = new(RangedBool.True, false, false, 1, null);
    public static readonly TargetingRange WholeBoard = new(RangedBool.False, false, true, null, null);
    public static readonly TargetingRange CasterOnly = new(RangedBool.False, false, false, 0, null);

    public RangedBool OnlyAdjacent { get; } = onlyAdjacent;
    public bool UseRangeFromConfig { get; } = useRangeFromConfig;
    public bool UseWholeBoard { get; } = useWholeBoard;
    public int? OverrideRange { get; init; } = overrideRange;
    public GetRange? OverrideRangeFunc { get; } = overrideRangeFunc;

    public static TargetingRange CustomRange(int range) => new(RangedBool.False, false, false, range, null);
    public static TargetingRange CustomRange(GetRange getRange) => new(RangedBool.False, false, false, null, getRange);
}

public static class RangedBoolExtensions
{
    public static bool IsTrue(this RangedBool rangedBool, IEntity unit) => rangedBool switch
    {
        RangedBool.True => true,
        RangedBool.False => false,
        RangedBool.IfRangedCaster => unit.IsRanged(),
        RangedBool.IfNotRangedCaster => !unit.IsRanged(),
        _ => throw new ArgumentOutOfRangeException(nameof(rangedBool), rangedBool, null),
    };
}
