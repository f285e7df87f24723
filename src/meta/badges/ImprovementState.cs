namespace KalnMeta;

/// <summary>What a badge shows: how much there is to do, and how urgently.</summary>
/// <param name="amount">The number that it may show.</param>
public readonly record struct ImprovementState(ImprovementLevel Level, int amount)
{
    public static readonly ImprovementState None;

    /// <summary>Something can be done or seen now, unless there is nothing.</summary>
    public static ImprovementState Green(int amount) => amount > 0 ? new(ImprovementLevel.Green, amount) : None;
    public static ImprovementState Green(bool isThere) => Green(isThere ? 1 : 0);

    /// <summary>The higher level counts; equal ones add up.</summary>
    public ImprovementState Combine(ImprovementState other) => Level == other.Level ? this with { amount = amount + other.amount } : Level > other.Level ? this : other;

    /// <summary>For screens that do not show what needs something else first.</summary>
    public ImprovementState ConvertRedToNone() => Level == ImprovementLevel.Red ? None : this;

    public override string ToString() => $"[{typeof(ImprovementState).FullName}(type: {Level}, amount: {amount})]";
}
