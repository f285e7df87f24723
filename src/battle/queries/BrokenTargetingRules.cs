using KalnCore;

namespace KalnBattle;

/// <summary>The reason why a target or a caster is invalid. With <see cref="TargetingRule.None"/> it is valid.</summary>
public interface IBrokenTargetingRule
{
    TargetingRule Type { get; }
}

public readonly record struct NoBrokenTargetingRule : IBrokenTargetingRule
{
    /// <summary>The only instance. It is shared, because most checks return it.</summary>
    public static readonly IBrokenTargetingRule Instance = new NoBrokenTargetingRule();

    public TargetingRule Type => TargetingRule.None;
}

public readonly record struct GenericBrokenTargetingRule(TargetingRule Type) : IBrokenTargetingRule;

/// <param name="BlockingTiles">The tiles that hide the target.</param>
public readonly record struct ObscuredTerrainBrokenTargetingRule(OrderedSet<IEntity> BlockingTiles) : IBrokenTargetingRule
{
    public TargetingRule Type => TargetingRule.TargetIsUnobscured;
}

public static class IBrokenTargetingRuleExtensions
{
    public static bool IsValid(this IBrokenTargetingRule rule) => rule.Type.IsValid();
    public static bool IsInvalid(this IBrokenTargetingRule rule) => rule.Type.IsInvalid();

    public static bool IsMoreImportantThan(this IBrokenTargetingRule a, IBrokenTargetingRule b) =>
        a.Type.GetDisplayPriority() < b.Type.GetDisplayPriority();
}
