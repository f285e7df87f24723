using System.Reflection;
using System.Runtime.CompilerServices;

namespace KalnMeta;

/// <summary>The calls that a feature wants to get. The features that it was created with are called before it.</summary>
public sealed class FeatureCalls
{
    /// <summary>Called when all features exist. Here a feature gets those that could not be passed to its constructor, as they need it themselves.</summary>
    public Action? Meet { get; init; }

    /// <summary>Called after Meet, when every feature can be used.</summary>
    public Action? Start { get; init; }

    /// <summary>Called with a newer configuration.</summary>
    public Action<GameConfigDto>? Config { get; init; }

    /// <summary>Called when all features have the newer configuration.</summary>
    public Action? AfterConfig { get; init; }

    /// <summary>Called when the global configuration, which all games share, has changed.</summary>
    public Action<GlobalConfigDto>? GlobalConfig { get; init; }

    /// <summary>Called when the whole state has come from a server.</summary>
    public Action? Synced { get; init; }

    /// <summary>Called when the player starts again; the saved state is already empty.</summary>
    public Action? Reset { get; init; }

    /// <summary>Called once a frame.</summary>
    public Action? Frame { get; init; }
}

/// <summary>
/// The base of classes whose features need each other. Each feature is a property that is created when it is first used, <c>X => field ??= Make(() => new X(Y, Z))</c>. So the features that it needs exist before it, and no list has to be kept.
/// </summary>
public abstract class FeatureHost
{
    private readonly List<string> _beingMade = [];
    private readonly List<object> _made = [];
    private readonly List<FeatureCalls> _calls = [];

    /// <exception cref="InvalidOperationException">The feature needs itself.</exception>
    protected T Make<T>(Func<T> make, Func<T, FeatureCalls>? calls = null, [CallerMemberName] string name = "") where T : class
    {
        if (_beingMade.IndexOf(name) is >= 0 and var first)
        {
            throw new InvalidOperationException(
                $"None of these can be made before the other: {string.Join(" needs ", [.. _beingMade[first..], name])}. One has to get the other when they {nameof(FeatureCalls.Meet)}.");
        }
        _beingMade.Add(name);
        T feature = make();
        _beingMade.Remove(name);
        _made.Add(feature);
        if (calls != null) _calls.Add(calls(feature));
        return feature;
    }

    /// <summary>Returns all features of a type, such as those that add to rewards. Has to be called after all are created.</summary>
    protected List<T> Made<T>() => [.. _made.OfType<T>()];

    /// <summary>Creates all features. Many have to receive events before they are first used.</summary>
    protected void MakeAll()
    {
        // The order of names is the same on every machine, unlike that of the files.
        foreach (PropertyInfo feature in GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).OrderBy(it => it.Name, StringComparer.Ordinal))
        {
            feature.GetValue(this, BindingFlags.DoNotWrapExceptions, null, null, null);
        }
    }

    protected void Tell(Func<FeatureCalls, Action?> call)
    {
        foreach (FeatureCalls calls in _calls) call(calls)?.Invoke();
    }
}
