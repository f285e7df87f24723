#nullable disable annotations
using System.Collections;
using System.Reflection;

namespace KalnClient;

/// <summary>Stands in for a service: answers by the names of its operations. What is not answered comes from the real one, or is empty where there is none.</summary>
public class Answers : DispatchProxy
{
    /// <summary>For operations that answer nothing, or do nothing, where the real service would.</summary>
    public static readonly object None = new();

    private Func<string, object[], object> _answer;
    private Func<object> _real;
    private readonly Dictionary<string, object> _kept = [];

    /// <param name="answer">Receives the operation's name and arguments; properties are named "get_" and their name.</param>
    /// <param name="real">Asked for at each question that is not answered.</param>
    public static T Create<T>(Func<string, object[], object> answer = null, Func<T> real = null) where T : class
    {
        var proxy = Create<T, Answers>();
        (((Answers)(object)proxy)._answer, ((Answers)(object)proxy)._real) = (answer, real);
        return proxy;
    }

    protected override object Invoke(MethodInfo method, object[] arguments)
    {
        var answer = _answer?.Invoke(method.Name, arguments);
        if (answer == null && _real != null) return method.Invoke(_real(), BindingFlags.DoNotWrapExceptions, null, arguments, null);
        FillOutValues(method, arguments);
        if (answer == None) return method.ReturnType.IsValueType ? Empty(method.ReturnType) : null;
        return answer ?? Keep(method, arguments) ?? Empty(method.ReturnType);
    }

    /// <summary>What somebody has put into a property is found there.</summary>
    private object Keep(MethodInfo method, object[] arguments)
    {
        if (!method.IsSpecialName) return null;
        if (method.Name.StartsWith("set_", StringComparison.Ordinal) && arguments.Length == 1) _kept[method.Name[4..]] = arguments[0];
        return method.Name.StartsWith("get_", StringComparison.Ordinal) && arguments.Length == 0 ? _kept.GetValueOrDefault(method.Name[4..]) : null;
    }

    private static void FillOutValues(MethodInfo method, object[] arguments)
    {
        var parameters = method.GetParameters();
        for (var i = 0; i < parameters.Length; i++)
            if (parameters[i].ParameterType is { IsByRef: true } type && arguments[i] == null) arguments[i] = Empty(type.GetElementType());
    }

    private static object Empty(Type type) =>
        type == typeof(void) ? null : type == typeof(string) ? "" : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0)
        : type == typeof(Task) ? Task.CompletedTask : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Task<>) ? EmptyTask(type.GetGenericArguments()[0])
        : type.IsValueType || typeof(IEnumerable).IsAssignableFrom(type) && type.GetConstructor([]) != null ? Activator.CreateInstance(type) : null;

    private static object EmptyTask(Type result) => typeof(Task).GetMethod(nameof(Task.FromResult))!.MakeGenericMethod(result).Invoke(null, [Empty(result)]);
}
