namespace KalnCore;

/// <summary>Where everything that happens by chance takes its first number from.</summary>
public static class Seeds
{
    [ThreadStatic] private static Random? repeated;

    /// <summary>From here on this thread draws the same as any other that was given this number, so that a whole game can be played again.</summary>
    public static void Repeat(int seed) => repeated = new(seed);

    /// <returns>0 or more.</returns>
    public static int Next() => (repeated ?? Random.Shared).Next();
}
