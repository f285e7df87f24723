using System.Reflection;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Stands for the feature unlocker where one is needed before there is any: it passes every question on. Until then nothing is unlocked.
/// </summary>
public class FeatureUnlockerProxy : Placeholder
{
    private IFeatureUnlocker? _other;

    /// <summary>What the services get.</summary>
    public IFeatureUnlocker Object => (IFeatureUnlocker)(object)this;

    public static FeatureUnlockerProxy New() => (FeatureUnlockerProxy)(object)Create<IFeatureUnlocker, FeatureUnlockerProxy>();

    public void SetProxy(IFeatureUnlocker other) => _other = other;

    protected override object? Invoke(MethodInfo? method, object?[]? arguments) =>
        _other == null ? base.Invoke(method, arguments) : method!.Invoke(_other, BindingFlags.DoNotWrapExceptions, null, arguments, null);
}
