using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>Calls methods by name, for the events of clips and timelines.</summary>
internal static class Calls
{
    /// <summary>A method that was found, and the type of its parameter, if it has one.</summary>
    private sealed record Known(MethodInvoker Invoker, Type? Parameter);

    private static readonly ConcurrentDictionary<(Type, string), Known[]> _known = new();

    /// <summary>Calls the method on every component of the object that has it. The argument is passed only where the method takes one.</summary>
    public static bool Send(SceneObject target, string method, object? argument)
    {
        var heard = false;
        for (var i = 0; i < target.Components.Count; i++) heard |= Call(target.Components[i], method, argument);
        return heard;
    }

    public static bool Call(object target, string method, object? argument)
    {
        foreach (var m in _known.GetOrAdd((target.GetType(), method), Find))
        {
            object? value = null;
            if (m.Parameter is not null && !TryFit(argument, m.Parameter, out value)) continue;
            try
            {
                if (m.Parameter is null) m.Invoker.Invoke(target);
                else m.Invoker.Invoke(target, value);
            }
            catch (Exception e) { Log.Exception(e is TargetInvocationException { InnerException: { } inner } ? inner : e); }
            return true;
        }
        return false;
    }

    /// <summary>Finds methods by name. Of overloads, the one with a parameter comes first.</summary>
    private static Known[] Find((Type Type, string Method) key)
    {
        List<MethodInfo> found = [];
        for (var t = key.Type; t != null && t != typeof(object); t = t.BaseType)
            foreach (var m in t.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (m.Name == key.Method && !m.IsGenericMethodDefinition && m.GetParameters().Length <= 1
                    && !found.Exists(f => f.GetBaseDefinition() == m.GetBaseDefinition())) found.Add(m);
        return [.. found.OrderByDescending(m => m.GetParameters().Length).Select(m => new Known(MethodInvoker.Create(m), m.GetParameters() is [var p] ? p.ParameterType : null))];
    }

    private static bool TryFit(object? argument, Type type, out object? value)
    {
        value = argument;
        if (argument == null) return !type.IsValueType || Nullable.GetUnderlyingType(type) != null;
        if (type.IsInstanceOfType(argument)) return true;
        if (type.IsEnum && argument is int number) { value = Enum.ToObject(type, number); return true; }
        if (argument is not IConvertible || !type.IsPrimitive || argument is string) return false;
        value = Convert.ChangeType(argument, type, CultureInfo.InvariantCulture);
        return true;
    }
}
