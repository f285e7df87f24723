using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers see whether everything that is told arrives.</summary>
public static class KalnTrackingIntegrationTest
{
    /// <summary>Tells one of each with made-up values, and then one of each with as little as can be told.</summary>
    public static void TrackAll(ITracking tracking, InstallAttributionTracking consent)
    {
        Track(tracking, GetSample);
        consent.ATTStatus(status: 1, popup: true);
        TrackAllEmpty(tracking, consent);
    }

    /// <summary>Servers do not get values that are 0 or missing.</summary>
    public static void TrackAllEmpty(ITracking tracking, InstallAttributionTracking consent)
    {
        Track(tracking, static (type, name) => type == typeof(string) || Nullable.GetUnderlyingType(type) != null ? null : type.IsPrimitive || type == typeof(Time<Milliseconds>) ? Activator.CreateInstance(type) : GetSample(type, name));
        consent.ATTStatus(status: 0, popup: false);
    }

    private static void Track(ITracking tracking, Func<Type, string, object?> getValue)
    {
        foreach (var operation in typeof(ITracking).GetMethods()) operation.Invoke(tracking, [.. operation.GetParameters().Select(it => getValue(it.ParameterType, it.Name!))]);
    }

    private static object GetSample(Type type, string name)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return name;
        if (type == typeof(Time<Milliseconds>)) return new Time<Milliseconds>(100);
        if (type.IsEnum) return Enum.GetValues(type).GetValue(0)!;
        return type.IsPrimitive ? Convert.ChangeType(1, type, System.Globalization.CultureInfo.InvariantCulture) : Activator.CreateInstance(type, name)!;
    }
}
