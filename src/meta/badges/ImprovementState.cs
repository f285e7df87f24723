namespace KalnMeta;

/// <summary>What a badge shows: how much there is to do, and how urgently.</summary>
/// <param name="amount">The number on the badge.</param>
public readonly record struct ImprovementState(ImprovementLevel Level, int amount)
{
    public static readonly ImprovementState None;

    /// <summary>A green badge, or none for an amount of 0.</summary>
    public static ImprovementState Green(int amount) => amount > 0 ? new(ImprovementLevel.Green, amount) : None;
    public static ImprovementState Green(bool isThere) => Green(isThere ? 1 : 0);

    /// <summary>Joins two badges: the more urgent one counts, and equal ones add their numbers.</summary>
    public ImprovementState Combine(ImprovementState other) => Level == other.Level ? this with { amount = amount + other.amount } : Level > other.Level ? this : other;

    /// <summary>For screens that leave out red badges.</summary>
    public ImprovementState ConvertRedToNone() => Level == ImprovementLevel.Red ? None : this;

    public override string ToString() => $"[{typeof(ImprovementState).FullName}(type: {Level}, amount: {amount})]";
}
