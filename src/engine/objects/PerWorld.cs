using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>What a static member keeps, once for each world, so that tests can run side by side. Without a world there is one for all.</summary>
internal static class PerWorld<T> where T : class, new()
{
    static readonly ConditionalWeakTable<World, T> all = [];
    static readonly T outside = new();
    [ThreadStatic] static World? world;
    [ThreadStatic] static T? value;

    public static T Current
    {
        get
        {
            if (World.Current is not { } now) return outside;
            if (ReferenceEquals(now, world)) return value!;
            value = all.GetValue(now, static _ => new T());
            world = now;
            return value;
        }
    }
}
