using KalnCore;

namespace KalnMeta;

/// <summary>
/// Draws random numbers outside battles, such as for rewards. The client sends its seed with an event and the server repeats the draws, so both must make all draws since <see cref="Initialize()"/> in the same order.
/// </summary>
public interface IRandomGenerator
{
    /// <summary>Starts anew from a new seed.</summary>
    void Initialize();
    void Initialize(int seed);
    void SetBreadcrumbLogger(IBreadcrumbLogger breadcrumbLogger);
    void UnsetBreadcrumbLogger();
    int GetSeed();

    /// <summary>Returns a number from <paramref name="min"/> to below <paramref name="max"/>. When both are equal, returns it without a draw.</summary>
    int Next(int min, int max);
}

public sealed class RandomGenerator(IBreadcrumbLogger? breadcrumbLogger = null) : IRandomGenerator
{
    private readonly IntBasedMersenneTwister _twister = new(0);
    private int _seed;
    private IBreadcrumbLogger? _breadcrumbLogger = breadcrumbLogger;

    public void Initialize() => Initialize(Seeds.Next());

    public void Initialize(int seed)
    {
        _twister.Initialize(seed);
        _seed = seed;
    }

    public void SetBreadcrumbLogger(IBreadcrumbLogger breadcrumbLogger) => _breadcrumbLogger = breadcrumbLogger;
    public void UnsetBreadcrumbLogger() => _breadcrumbLogger = null;
    public int GetSeed() => _seed;

    public int Next(int min, int max)
    {
        int result = min == max ? min : _twister.Next(min, max);
        _breadcrumbLogger?.AddBreadcrumb(LogTopic.Loot, "Roll {0}-{1} : {2}", min, max, result);
        return result;
    }
}

/// <summary>Writes every draw to the log, so that the rewards of a player can be explained.</summary>
public sealed class LoggedRandomGenerator(IKalnLogger _logger) : IRandomGenerator
{
    private readonly RandomGenerator _random = new();

    public void Initialize() => _random.Initialize();
    public void Initialize(int seed) => _random.Initialize(seed);
    public void SetBreadcrumbLogger(IBreadcrumbLogger breadcrumbLogger) => _random.SetBreadcrumbLogger(breadcrumbLogger);
    public void UnsetBreadcrumbLogger() => _random.UnsetBreadcrumbLogger();
    public int GetSeed() => _random.GetSeed();

    public int Next(int min, int max)
    {
        int result = _random.Next(min, max);
        _logger.Log($"  Roll {min}-{max} : {result}", LogLevel.Info);
        return result;
    }
}
