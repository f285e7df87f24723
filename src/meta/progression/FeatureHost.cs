using System.Reflection;
using System.Runtime.CompilerServices;

namespace KalnMeta;

/// <summary>What a feature wants to be told, besides what it was made with. Those that it was made with are told before it.</summary>
public sealed class FeatureCalls
{
    /// <summary>All are made. Takes those that it could not be made with, since they need it themselves.</summary>
    public Action? Meet { get; init; }

    /// <summary>All have met, so that everybody can be asked.</summary>
    public Action? Start { get; init; }

    /// <summary>There is a newer configuration.</summary>
    public Action<GameConfigDto>? Config { get; init; }

    /// <summary>Everybody has the newer configuration.</summary>
    public Action? AfterConfig { get; init; }

    /// <summary>What all games have in common has changed.</summary>
    public Action<GlobalConfigDto>? GlobalConfig { get; init; }

    /// <summary>The whole state has come from a server.</summary>
    public Action? Synced { get; init; }

    /// <summary>The player begins anew, and the saved state is empty already.</summary>
    public Action? Reset { get; init; }

    /// <summary>Once a frame.</summary>
    public Action? Frame { get; init; }
}

/// <summary>
/// Has features that need each other. Each is a property that is made when it is first asked for, <c>X => field ??= Make(() => new X(Y, Z))</c>,
/// so that those it needs are there before it, and nobody keeps a list.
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

    /// <summary>All features that can do something, such as add to rewards. To be asked when all are made.</summary>
    protected List<T> Made<T>() => [.. _made.OfType<T>()];

    /// <summary>Many have to hear what happens before anybody asks for them.</summary>
    protected void MakeAll()
    {
        // The same order everywhere, whatever file comes first.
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
