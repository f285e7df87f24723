using System.Reflection;

namespace KalnBattle.Tests;

/// <summary>
/// Stands in for an interface. Members without an answer give the default value; add answers by member name, for all overloads at once.
/// </summary>
public class Stub : DispatchProxy
{
    readonly Dictionary<string, Func<object?[], object?>> _answers = [];

    /// <summary>Called before every answer.</summary>
    public Action<string, object?[]>? Called { get; set; }

    public Func<object?[], object?> this[string member]
    {
        set => _answers[member] = value;
    }

    public static T Of<T>(out Stub stub) where T : class
    {
        var proxy = Create<T, Stub>();
        stub = (Stub)(object)proxy;
        return proxy;
    }

    public static T Of<T>() where T : class => Of<T>(out _);

    protected override object? Invoke(MethodInfo? method, object?[]? args)
    {
        Called?.Invoke(method!.Name, args ?? []);
        if (_answers.TryGetValue(method!.Name, out var answer)) return answer(args ?? []);
        var type = method.ReturnType;
        return type.IsValueType && type != typeof(void) ? Activator.CreateInstance(type) : null;
    }
}
