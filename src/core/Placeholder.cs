using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace KalnCore;

/// <summary>
/// Stands in for a service that does not exist. Methods do nothing and return null or, where the result must not be null, an empty list or text, 0, false, a finished task or another placeholder. Properties return the value that was last set. All stand-ins derive from this class, so that they return the same for whatever they do not define themselves.
/// </summary>
public class Placeholder : DispatchProxy
{
    private static readonly ConcurrentDictionary<ParameterInfo, NullabilityState> _nullabilities = [];

    private Dictionary<string, object?>? _kept;

    public static T Of<T>() where T : class => Create<T, Placeholder>();

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        ParameterInfo[] parameters = method!.GetParameters();
        for (int i = 0; i < parameters.Length; i++)
        {
            if (parameters[i].ParameterType is { IsByRef: true } type) arguments![i] ??= Neutral(type.GetElementType()!, parameters[i]);
        }
        if (method.IsSpecialName && parameters.Length == 1 && method.Name.StartsWith("set_", StringComparison.Ordinal)) (_kept ??= [])[method.Name[4..]] = arguments![0];
        if (_kept != null && method.IsSpecialName && parameters.Length == 0 && _kept.TryGetValue(method.Name[4..], out object? kept)) return kept;
        return Neutral(method.ReturnType, method.ReturnParameter);
    }

    private static object? Neutral(Type type, ParameterInfo answer)
    {
        if (type == typeof(void)) return null;
        if (type.IsValueType) return Activator.CreateInstance(type);
        NullabilityState nullability = _nullabilities.GetOrAdd(answer, static it => new NullabilityInfoContext().Create(it).ReadState);
        return nullability == NullabilityState.Nullable ? null : Neutral(type, isRequired: nullability == NullabilityState.NotNull);
    }

    /// <param name="isRequired">Whether the result must not be null.</param>
    private static object? Neutral(Type type, bool isRequired)
    {
        if (type.IsValueType) return Activator.CreateInstance(type);
        if (type == typeof(string)) return "";
        if (type.IsArray) return Array.CreateInstance(type.GetElementType()!, 0);
        if (type == typeof(Task)) return Task.CompletedTask;
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Task<>))
        {
            Type result = type.GetGenericArguments()[0];
            return typeof(Task).GetMethod(nameof(Task.FromResult))!.MakeGenericMethod(result).Invoke(null, [Neutral(result, isRequired: false)]);
        }
        if (!type.IsInterface && !type.IsAbstract)
        {
            return (isRequired || typeof(IEnumerable).IsAssignableFrom(type)) && type.GetConstructor([]) != null ? Activator.CreateInstance(type) : null;
        }
        if (!typeof(IEnumerable).IsAssignableFrom(type)) return isRequired && type.IsInterface ? Create(type, typeof(Placeholder)) : null;
        return type.GetGenericArguments() switch
        {
            [var item] when type.IsAssignableFrom(typeof(List<>).MakeGenericType(item)) => Activator.CreateInstance(typeof(List<>).MakeGenericType(item)),
            [var key, var value] when type.IsAssignableFrom(typeof(Dictionary<,>).MakeGenericType(key, value)) =>
                Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(key, value)),
            _ => null,
        };
    }
}
