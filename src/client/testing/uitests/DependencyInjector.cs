using System.Reflection;
using System.Runtime.ExceptionServices;

namespace KalnClient;

/// <summary>Marks a field that <see cref="DependencyInjector"/> fills with the shared instance of its type.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InjectAttribute : Attribute;

/// <summary>Provides the shared instances of services. Tests can replace them by their own.</summary>
public static class DependencyInjector
{
    /// <summary>The instance for each type. While it is being made, <see cref="_placeholder"/> takes its place.</summary>
    public static readonly Dictionary<Type, object> components = [];

    private static readonly object _placeholder = new();
    private static readonly Dictionary<Type, List<FieldInfo>> _cachedFields = [];

    public static void Inject(object o) => InjectObject(o);

    public static void InjectObject(object o)
    {
        foreach (var field in GetFields(o.GetType())) field.SetValue(o, Resolve(field.FieldType));
    }

    /// <summary>Replaces an instance, also in all registered objects. Objects that were only filled once, such as components of a scene, keep the previous one.</summary>
    public static void ReplaceComponent<T>(T component) where T : class => Replace(typeof(T), component);

    /// <summary>Removes the instances that a test has added, and restores the previous ones.</summary>
    internal static void Restore(IReadOnlyDictionary<Type, object> before)
    {
        foreach (var type in components.Keys.Except(before.Keys).ToArray()) components.Remove(type);
        foreach (var (type, component) in before) Replace(type, component);
    }

    private static void Replace(Type type, object component)
    {
        components[type] = component;
        foreach (var registered in components.Values)
            foreach (var field in GetFields(registered.GetType()))
                if (field.FieldType == type) field.SetValue(registered, component);
    }

    /// <summary>Returns the fields to fill. Those of the class itself come before those of its base.</summary>
    private static List<FieldInfo> GetFields(Type type)
    {
        if (_cachedFields.TryGetValue(type, out var known)) return known;
        List<FieldInfo> found = [];
        for (var it = type; it != null; it = it.BaseType)
            found.AddRange(it.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly).Where(field => field.IsDefined(typeof(InjectAttribute))));
        return _cachedFields[type] = found;
    }

    private static object Resolve(Type type)
    {
        if (components.TryGetValue(type, out var known)) return known != _placeholder ? known : throw new InvalidOperationException($"Cyclic dependency detected in {type.FullName}");
        components[type] = _placeholder;
        try
        {
            return components[type] = Activator.CreateInstance(type)!;
        }
        catch (Exception e)
        {
            // The placeholder is removed, or the next request would be taken for a cycle.
            components.Remove(type);
            if (e is TargetInvocationException { InnerException: { } own }) ExceptionDispatchInfo.Throw(own);
            throw;
        }
    }
}
