namespace KalnCore;

/// <summary>Gives all random generators of the game their seeds.</summary>
public static class Seeds
{
    // These fields are async-local, so that a repeated seed also holds in the tasks that the caller starts.
    private static readonly AsyncLocal<Random?> _repeated = new(), _repeatedIds = new();

    /// <summary>From now on the caller, and all tasks that it starts, get seeds and ids that are always the same for this seed. So a whole game can be played again.</summary>
    public static void Repeat(int seed) => (_repeated.Value, _repeatedIds.Value) = (new(seed), new(seed));

    /// <summary>Repeats the seed only while <paramref name="make"/> runs. Afterwards the caller gets the same kind of seeds as before.</summary>
    public static void Repeat(int seed, Action make) => ExecutionContext.Run(ExecutionContext.Capture()!, _ =>
    {
        Repeat(seed);
        make();
    }, null);

    /// <returns>A seed, which is never negative.</returns>
    public static int Next()
    {
        if (_repeated.Value is not { } repeated) return Random.Shared.Next();
        lock (repeated) return repeated.Next();
    }

    /// <summary>An id for draws that must be repeatable, such as which guild member fulfils a wish.</summary>
    public static Guid NextId()
    {
        if (_repeatedIds.Value is not { } repeated) return Guid.NewGuid();
        Span<byte> id = stackalloc byte[16];
        lock (repeated) repeated.NextBytes(id);
        return new(id);
    }
}
