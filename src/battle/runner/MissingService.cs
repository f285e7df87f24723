using System.Reflection;

namespace KalnBattle.Missing;

/// <summary>Stands in for a service that is still to be written: it can be handed around, fails when used, and says which one was meant.</summary>
public class MissingService : DispatchProxy
{
    string _name = "";

    public static T Of<T>(string? name = null) where T : class
    {
        var service = Create<T, MissingService>();
        ((MissingService)(object)service)._name = name ?? typeof(T).Name;
        return service;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments) =>
        throw new NotSupportedException($"{_name} does not exist yet: {method?.Name} was asked");
}
