using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>What the frame needs to know about a component class, found out once.</summary>
internal sealed class ComponentType
{
    private static readonly ConcurrentDictionary<Type, ComponentType> _all = new();

    public readonly int Order;
    public readonly bool NeedsRect, HearsRect, HearsParent;

    /// <summary>The phases in which components of this class run, one bit each.</summary>
    public readonly int Phases;

    /// <summary>The indexes of the world's lists in which enabled components of this class stand.</summary>
    public readonly int[] Lists;

    private ComponentType(Type type)
    {
        Order = type.GetCustomAttribute<FrameOrderAttribute>()?.Order ?? 0;
        NeedsRect = type.IsDefined(typeof(NeedsRectAttribute));
        HearsRect = Overrides(type, "OnRectChanged") || Overrides(type, nameof(Behaviour.EngineRectChanged));
        HearsParent = Overrides(type, "OnParentChanged") || Overrides(type, nameof(Behaviour.EngineParentChanged));
        if (Overrides(type, "OnFixedStep"))
            Phases |= 1 << (int)Phase.FixedStep;
        if (Overrides(type, "OnFrame"))
            Phases |= 1 << (int)Phase.Frame;
        if (Overrides(type, "OnLateFrame"))
            Phases |= 1 << (int)Phase.LateFrame;
        if (type.GetCustomAttribute<StepInAttribute>() is { } step)
            Phases |= 1 << (int)step.Phase;
        var lists = new List<int>();
        for (var t = type; t != typeof(object) && t != null; t = t.BaseType)
            if (t.IsDefined(typeof(ListedAttribute), false))
                lists.Add(LiveLists.IndexOf(t));
        Lists = [.. lists];
    }

    public static ComponentType Of(Type type) => _all.GetOrAdd(type, static t => new ComponentType(t));

    private static bool Overrides(Type type, string method) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes) is { } m
        && m.DeclaringType != typeof(Behaviour) && m.DeclaringType != typeof(Component);
}
