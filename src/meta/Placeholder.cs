using System.Collections;
using System.Reflection;

namespace KalnMeta;

/// <summary>
/// Stands in for a service that is not there: it does nothing and answers every question with none or, where there must be an answer, with an
/// empty list or text, 0, false or another placeholder.
/// </summary>
public class Placeholder : DispatchProxy
{
    public static T Of<T>() where T : class => Create<T, Placeholder>();

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        ParameterInfo[] parameters = method!.GetParameters();
        for (int i = 0; i < parameters.Length; i++)
        {
            if (parameters[i].ParameterType is { IsByRef: true } type) arguments![i] = Neutral(type.GetElementType()!, parameters[i]);
        }
        return Neutral(method.ReturnType, method.ReturnParameter);
    }

    static object? Neutral(Type type, ParameterInfo answer)
    {
        if (type == typeof(void) || new NullabilityInfoContext().Create(answer).ReadState == NullabilityState.Nullable) return null;
        if (type.IsValueType) return Activator.CreateInstance(type);
        if (type == typeof(string)) return "";
        if (type.IsArray) return Array.CreateInstance(type.GetElementType()!, 0);
        if (!type.IsInterface && !type.IsAbstract) return type.GetConstructor([]) != null ? Activator.CreateInstance(type) : null;
        if (!typeof(IEnumerable).IsAssignableFrom(type)) return type.IsInterface ? Create(type, typeof(Placeholder)) : null;
        return type.GetGenericArguments() switch
        {
            [var item] when type.IsAssignableFrom(typeof(List<>).MakeGenericType(item)) => Activator.CreateInstance(typeof(List<>).MakeGenericType(item)),
            [var key, var value] when type.IsAssignableFrom(typeof(Dictionary<,>).MakeGenericType(key, value)) =>
                Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(key, value)),
            _ => null,
        };
    }
}
