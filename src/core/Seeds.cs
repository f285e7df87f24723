namespace KalnCore;

/// <summary>Where everything that happens by chance takes its first number from.</summary>
public static class Seeds
{
    // Also for what is read and reckoned beside the game on its behalf.
    private static readonly AsyncLocal<Random?> _repeated = new(), _repeatedIds = new();

    /// <summary>From here on whoever calls, and all tasks that they begin, draw the same as any other who gave this number, so that a whole game can be played again.</summary>
    public static void Repeat(int seed) => (_repeated.Value, _repeatedIds.Value) = (new(seed), new(seed));

    /// <summary>The same only while <paramref name="make"/> runs: whoever calls goes on as before.</summary>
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

    /// <summary>For what others draw by: who gives what somebody wishes for, for one.</summary>
    public static Guid NextId()
    {
        if (_repeatedIds.Value is not { } repeated) return Guid.NewGuid();
        Span<byte> id = stackalloc byte[16];
        lock (repeated) repeated.NextBytes(id);
        return new(id);
    }
}
