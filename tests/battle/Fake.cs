using System.Reflection;

namespace KalnBattle.Tests;

/// <summary>
/// Stands in for a service of many operations: it answers those that a test sets up, gives the default for the others,
/// and remembers all calls.
/// </summary>
public class Fake<T> : DispatchProxy where T : class
{
    readonly Dictionary<string, Func<object?[], object?>> _answers = [];

    public readonly List<(string Operation, object?[] Arguments)> Calls = [];

    public T Object { get; private set; } = null!;

    public static Fake<T> New()
    {
        var proxy = Create<T, Fake<T>>();
        var fake = (Fake<T>)(object)proxy;
        fake.Object = proxy;
        return fake;
    }

    /// <summary>Answers all forms of the operation.</summary>
    public Fake<T> On(string operation, Func<object?[], object?> answer)
    {
        if (!typeof(T).GetInterfaces().Prepend(typeof(T)).Any(type => type.GetMethods().Any(method => method.Name == operation))) throw new ArgumentException($"{typeof(T).Name} has no {operation}");
        _answers[operation] = answer;
        return this;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        Calls.Add((method!.Name, arguments!));
        if (_answers.TryGetValue(method.Name, out var answer)) return answer(arguments!);
        return method.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null;
    }
}
