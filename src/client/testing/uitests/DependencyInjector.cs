using System.Reflection;
using System.Runtime.ExceptionServices;

namespace KalnClient;

/// <summary>Is filled by <see cref="DependencyInjector"/> with the one instance of its type.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InjectAttribute : Attribute;

/// <summary>Finds for those who ask what they share with all others. Tests put something of their own in its place.</summary>
public static class DependencyInjector
{
    /// <summary>The instance that serves a type. While it is being made, <see cref="_placeholder"/> stands there.</summary>
    public static readonly Dictionary<Type, object> components = [];

    private static readonly object _placeholder = new();
    private static readonly Dictionary<Type, List<FieldInfo>> _cachedFields = [];

    public static void Inject(object o) => InjectObject(o);

    public static void InjectObject(object o)
    {
        foreach (var field in GetFields(o.GetType())) field.SetValue(o, Resolve(field.FieldType));
    }

    /// <summary>All that are registered know it from now on. Whoever only asked once, such as a component of a scene, keeps what it has.</summary>
    public static void ReplaceComponent<T>(T component) where T : class => Replace(typeof(T), component);

    /// <summary>What a test has put in goes with it.</summary>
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

    /// <summary>Those of the class itself come before those of its base.</summary>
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
            // Otherwise whoever asks next would hear of a cycle.
            components.Remove(type);
            if (e is TargetInvocationException { InnerException: { } own }) ExceptionDispatchInfo.Throw(own);
            throw;
        }
    }
}
