using System.Collections.Concurrent;

namespace Engine.Views;

/// <summary>Changes the default view of a component class after it was made. Views of base classes run first, and those without a variant before those of the variant.</summary>
public abstract class View<T> : IView where T : Component
{
    public virtual string Variant => "";
    protected abstract void Build(T it, Frame f);

    Type IView.Of => typeof(T);
    void IView.Build(Component it, Frame f) => Build((T)it, f);
}

internal interface IView
{
    Type Of { get; }
    string Variant { get; }
    void Build(Component it, Frame f);
}

/// <summary>All view classes of the program, which are found by their type.</summary>
internal static class ViewClasses
{
    private static readonly ConcurrentDictionary<Type, IView[]> _known = new();
    private static readonly Lock _searching = new();
    private static ILookup<Type, IView> _all = Array.Empty<IView>().ToLookup(v => v.Of);
    private static int _assemblies;

    /// <summary>The views for a component and variant, in the order in which they run.</summary>
    public static IEnumerable<IView> For(Type component, string variant) => Of(component).Where(v => v.Variant == "" || v.Variant == variant);

    private static IView[] Of(Type component)
    {
        lock (_searching)
            if (AppDomain.CurrentDomain.GetAssemblies() is var now && now.Length != _assemblies)
            {
                _assemblies = now.Length;
                _known.Clear();
                _all = ClientTypes.Of(now).Where(t => !t.IsAbstract && typeof(IView).IsAssignableFrom(t)).Select(t => (IView)Activator.CreateInstance(t, true)!).ToLookup(v => v.Of);
            }
        return _known.GetOrAdd(component, static type =>
        {
            var views = new List<IView>();
            for (Type? t = type; t is not null; t = t.BaseType)
                views.InsertRange(0, _all[t].OrderBy(v => v.Variant, StringComparer.Ordinal));
            return [.. views];
        });
    }
}

/// <summary>The types of all assemblies that use the engine.</summary>
internal static class ClientTypes
{
    public static IEnumerable<Type> Of(System.Reflection.Assembly[] assemblies)
    {
        string engine = typeof(ClientTypes).Assembly.GetName().Name!;
        return assemblies.Where(a => !a.IsDynamic && (a == typeof(ClientTypes).Assembly || a.GetReferencedAssemblies().Any(r => r.Name == engine))).SelectMany(a => a.GetTypes());
    }
}
