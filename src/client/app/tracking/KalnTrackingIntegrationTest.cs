using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers see whether everything that is told arrives.</summary>
public static class KalnTrackingIntegrationTest
{
    /// <summary>Tells one of each, with made-up values.</summary>
    public static void TrackAll(ITracking tracking)
    {
        foreach (var operation in typeof(ITracking).GetMethods())
            operation.Invoke(tracking, [.. operation.GetParameters().Select(it => GetSample(it.ParameterType, it.Name!))]);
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
