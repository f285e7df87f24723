using System.Reflection;
using KalnCore;

/// <summary>
/// Stands in for a service of many operations: it answers those that a test sets up, and the others as every <see cref="Placeholder"/> does, and
/// remembers all calls.
/// </summary>
public class Fake : Placeholder
{
    private readonly Dictionary<string, Func<object?[], object?>> _answers = [];

    public readonly List<(string Operation, object?[] Arguments)> Calls = [];

    /// <summary>Called before every answer.</summary>
    public Action<string, object?[]>? Called { get; set; }

    /// <summary>Answers all forms of the operation.</summary>
    public Func<object?[], object?> this[string operation]
    {
        set
        {
            if (!GetType().GetInterfaces().SelectMany(type => type.GetMethods()).Any(method => method.Name == operation)) throw new ArgumentException($"{GetType().GetInterfaces()[0].Name} has no {operation}");
            _answers[operation] = value;
        }
    }

    public static T Of<T>(out Fake fake) where T : class
    {
        T proxy = Create<T, Fake>();
        fake = (Fake)(object)proxy;
        return proxy;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        Calls.Add((method!.Name, [.. arguments!]));
        Called?.Invoke(method.Name, arguments!);
        return _answers.TryGetValue(method.Name, out var answer) ? answer(arguments!) : base.Invoke(method, arguments);
    }
}

/// <inheritdoc/>
public class Fake<T> : Fake where T : class
{
    public T Object { get; private set; } = null!;

    public static Fake<T> New()
    {
        T proxy = Create<T, Fake<T>>();
        var fake = (Fake<T>)(object)proxy;
        fake.Object = proxy;
        return fake;
    }

    /// <inheritdoc cref="Fake.this"/>
    public Fake<T> On(string operation, Func<object?[], object?> answer)
    {
        this[operation] = answer;
        return this;
    }
}
