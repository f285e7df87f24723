namespace KalnCore;

/// <summary>Where everything that happens by chance takes its first number from.</summary>
public static class Seeds
{
    // A repeated seed also holds for tasks that the game has begun: they read and reckon beside it.
    private static readonly AsyncLocal<Random?> _repeated = new(), _repeatedIds = new();

    /// <summary>From here on the caller, and all tasks that it begins, draw the same numbers and ids as anybody else who gave this seed, so that a whole game can be played again.</summary>
    public static void Repeat(int seed) => (_repeated.Value, _repeatedIds.Value) = (new(seed), new(seed));

    /// <summary>Repeats the seed only while <paramref name="make"/> runs; afterwards the caller draws as before.</summary>
    public static void Repeat(int seed, Action make) => ExecutionContext.Run(ExecutionContext.Capture()!, _ =>
    {
        Repeat(seed);
        make();
    }, null);

    /// <returns>0 or more.</returns>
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
