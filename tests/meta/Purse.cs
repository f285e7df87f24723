/*
 * Stands in for the player's resources: the dictionary holds the amounts, and the fake answers
 * from it and writes back to it, so a test can fill it, hand over Fake.Object and read what was
 * spent or gained.
 */
namespace KalnMeta.Tests;

/// <summary>Resources that a test can fill and look into, by the names of the configuration.</summary>
internal sealed class Purse : Dictionary<string, int>
{
    public readonly Fake<IResourceProgression> Fake = Fake<IResourceProgression>.New();

    /// <summary>
    /// A resource that was never put in counts as 0, and an empty list of costs can be paid.
    /// </summary>
    public Purse() => Fake
        .On(nameof(IResourceProgression.GetResourceAmount), arguments => this.GetValueOrDefault(NameOf(arguments).Name))
        .On(nameof(IResourceProgression.HasResourceAmount), arguments => arguments[0] is List<ResourceAmount> all
            ? all.TrueForAll(cost => this.GetValueOrDefault(cost.Id!) >= cost.Amount)
            : this.GetValueOrDefault(NameOf(arguments).Name) >= NameOf(arguments).Amount)
        .On(nameof(IResourceProgression.AddResourceLocally), arguments => Add(NameOf(arguments), 1))
        .On(nameof(IResourceProgression.ReduceResourceLocally), arguments => Add(NameOf(arguments), -1));

    private object? Add((string Name, int Amount) change, int sign)
    {
        // Stops at zero: taking 5 from 3 leaves 0, not -2.
        this[change.Name] = Math.Max(0, this.GetValueOrDefault(change.Name) + sign * change.Amount);
        return null;
    }

    /// <summary>
    /// The operations name a resource in three ways, told apart by the types of their arguments. An
    /// amount that is not given is 0.
    /// </summary>
    private static (string Name, int Amount) NameOf(object?[] arguments) => arguments switch
    {
        [ResourceAmount amount, ..] => (amount.Id!, amount.Amount),
        [ResourceType type, ..] => (type.ToConfigString(), arguments.ElementAtOrDefault(1) as int? ?? 0),
        [_, string id, ..] => (id, arguments.ElementAtOrDefault(2) as int? ?? 0),
        _ => throw new ArgumentException("no resource"),
    };
}
