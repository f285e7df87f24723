#nullable disable annotations
using System.Collections;
using System.Reflection;

namespace KalnClient;

/// <summary>Stands in for a service: answers by the names of its operations. What is not answered is empty or does nothing.</summary>
public class Answers : DispatchProxy
{
    private Func<string, object[], object> _answer;

    /// <param name="answer">Receives the operation's name and arguments; properties are named "get_" and their name.</param>
    public static T Create<T>(Func<string, object[], object> answer = null) where T : class
    {
        var proxy = Create<T, Answers>();
        ((Answers)(object)proxy)._answer = answer;
        return proxy;
    }

    protected override object Invoke(MethodInfo method, object[] arguments) => _answer?.Invoke(method.Name, arguments) ?? Empty(method.ReturnType);

    private static object Empty(Type type) =>
        type == typeof(void) ? null : type == typeof(string) ? "" : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0)
        : type.IsValueType || typeof(IEnumerable).IsAssignableFrom(type) && type.GetConstructor([]) != null ? Activator.CreateInstance(type) : null;
}
