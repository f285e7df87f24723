using System.Reflection;
using KalnCore;

namespace KalnClient;

/// <summary>Stands in for a service: answers by the names of its operations. What is not answered comes from the real one, or is empty where there is none.</summary>
public class Answers : Placeholder
{
    /// <summary>For operations that answer nothing, or do nothing, where the real service would.</summary>
    public static readonly object None = new();

    private Func<string, object[], object?>? _answer;
    private Func<object>? _real;

    /// <param name="answer">Receives the operation's name and arguments; properties are named "get_" and their name.</param>
    /// <param name="real">Asked for at each question that is not answered.</param>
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
