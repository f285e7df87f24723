using System.Collections.Concurrent;
using System.Reflection;
using KalnCore;

namespace KalnClient;

/// <summary>Names operations that a stand-in refuses, with spaces between them; a star stands for all without an answer.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RefusesAttribute(string operations) : Attribute
{
    public const string All = "*";

    public string[] Operations { get; } = operations.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}

/// <summary>Names operations that return null, with spaces between them, although the real service always has an answer.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class AnswersNoneAttribute(string operations) : Attribute
{
    public string[] Operations { get; } = operations.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}

/// <summary>
/// Stands in for a service with fixed answers, which a scene can replace. An operation is answered by the method with its name, or else by the field with that name after an underscore: a value, or a delegate with at most as many arguments. All other operations do nothing, or are refused.
/// </summary>
public abstract class TestDouble : Placeholder
{
    private static readonly ConcurrentDictionary<(Type, MethodInfo), Func<TestDouble, object?[], object?>?> _ways = [];

    public static T New<T>(Action<T>? prepare = null) where T : TestDouble
    {
        var it = (T)Create(GetInterface(typeof(T)), typeof(T));
        prepare?.Invoke(it);
        return it;
    }

    /// <summary>Returns the interface that a stand-in implements.</summary>
    internal static Type GetInterface(Type type)
    {
        while (!type.IsGenericType) type = type.BaseType!;
        return type.GenericTypeArguments[0];
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        // The type of the object itself is generated for the interface, so its base type is the stand-in.
        var way = _ways.GetOrAdd((GetType().BaseType!, method!), static key => FindWay(key.Item1, key.Item2));
        return way == null ? base.Invoke(method, arguments) : way(this, arguments!);
    }

    private static Func<TestDouble, object?[], object?>? FindWay(Type type, MethodInfo method)
    {
        var parameters = method.GetParameters();
        var own = type.GetMethods().Where(it => it.Name == method.Name && it.DeclaringType!.IsSubclassOf(typeof(TestDouble)) && Fits(it)).MaxBy(it => it.GetParameters().Length);
        if (own?.IsGenericMethodDefinition == true) own = own.MakeGenericMethod(method.GetGenericArguments());
        if (own != null) return (it, arguments) => Call(own, it, arguments);
        var name = method.IsSpecialName ? method.Name[(method.Name.IndexOf('_') + 1)..] : method.Name;
        var field = FindField(name) ?? (name.StartsWith("Get", StringComparison.Ordinal) ? FindField(name[3..]) : null);
        if (field != null && !typeof(Delegate).IsAssignableFrom(field.FieldType)) return (it, _) => field.GetValue(it);
        // The delegate's own "Invoke" is called and not the method behind it: an extension method has one more argument, and a delegate can have several methods.
        if (field != null && field.FieldType.GetMethod("Invoke") is { } invoke) return (it, arguments) => field.GetValue(it) is { } answer ? Call(invoke, answer, arguments) : it.AnswerNothing(method, arguments);
        if (type.GetCustomAttribute<RefusesAttribute>() is { } refused && !method.IsSpecialName && (refused.Operations.Contains(method.Name) || refused.Operations.Contains(RefusesAttribute.All)))
            return (_, _) => throw new NotImplementedException();
        return type.GetCustomAttribute<AnswersNoneAttribute>()?.Operations.Contains(name) == true ? (_, _) => null : null;

        FieldInfo? FindField(string of) => type.GetField($"_{of}") ?? type.GetField($"_{char.ToLowerInvariant(of[0])}{of[1..]}");
        bool Fits(MethodInfo it) => it.GetParameters() is var taken && taken.Length <= parameters.Length && taken.Zip(parameters).All(pair => pair.First.ParameterType == pair.Second.ParameterType);
    }

    private static object? Call(MethodInfo method, object? target, object?[] arguments)
    {
        var own = arguments[..method.GetParameters().Length];
        var result = method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, own, null);
        // Changed arguments are copied back for operations with "out" or "ref" parameters.
        own.CopyTo(arguments, 0);
        return result;
    }

    private object? AnswerNothing(MethodInfo method, object?[] arguments) => base.Invoke(method, arguments);
}

/// <inheritdoc/>
public abstract class TestDouble<T> : TestDouble where T : class
{
    public T Object => (T)(object)this;
}
