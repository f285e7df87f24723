using System.Reflection;
using KalnCore;

namespace KalnClient;

/// <summary>Stands in for a service with single answers, by the names of its operations. All other operations are answered by the real service, or are empty without one.</summary>
public class Answers : Placeholder
{
    /// <summary>The answer that means "nothing". It keeps the real service from being asked.</summary>
    public static readonly object None = new();

    private Func<string, object[], object?>? _answer;
    private Func<object>? _real;

    /// <param name="answer">Gets the operation's name and arguments, and returns the answer; null to ask the real service. Properties are named "get_" and their name.</param>
    /// <param name="real">Returns the real service. It is called for each operation without an answer.</param>
    public static T Create<T>(Func<string, object[], object?>? answer = null, Func<T>? real = null) where T : class
    {
        var proxy = Create<T, Answers>();
        (((Answers)(object)proxy)._answer, ((Answers)(object)proxy)._real) = (answer, real);
        return proxy;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        var answer = _answer?.Invoke(method!.Name, arguments!);
        if (answer == null && _real != null) return method!.Invoke(_real(), BindingFlags.DoNotWrapExceptions, null, arguments, null);
        var nothing = base.Invoke(method, arguments);
        return answer == None ? method!.ReturnType.IsValueType ? nothing : null : answer ?? nothing;
    }
}
