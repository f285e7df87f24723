using System.Reflection;
using KalnCore;

namespace KalnMeta;

/// <summary>Stands in for the feature unlocker until that exists, and passes every question on to it. Until then nothing is unlocked.</summary>
public class FeatureUnlockerProxy : Placeholder
{
    private IFeatureUnlocker? _other;

    /// <summary>The proxy, in the form that services need.</summary>
    public IFeatureUnlocker Object => (IFeatureUnlocker)(object)this;

    public static FeatureUnlockerProxy New() => (FeatureUnlockerProxy)(object)Create<IFeatureUnlocker, FeatureUnlockerProxy>();

    public void SetProxy(IFeatureUnlocker other) => _other = other;

    protected override object? Invoke(MethodInfo? method, object?[]? arguments) =>
        _other == null ? base.Invoke(method, arguments) : method!.Invoke(_other, BindingFlags.DoNotWrapExceptions, null, arguments, null);
}
