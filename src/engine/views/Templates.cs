namespace Engine.Views;

/// <summary>Makes the views of component classes when they are first needed and keeps them, since pools of widgets are keyed by them. They are inactive: clone them.</summary>
public static class Templates
{
    /// <summary>The template of a class. After it was destroyed, the next call makes it again.</summary>
    public static T Get<T>(string variant = "") where T : Component => (T)Get(typeof(T), variant);

    public static Component Get(Type component, string variant = "")
    {
        var all = World.Current.Part<State>().Views;
        if (all.TryGetValue((component, variant), out var view) && view != null && !view.SceneObject.Doomed && !view.Doomed)
            return view;
        return all[(component, variant)] = ViewBuilder.Template(component, variant);
    }

    /// <summary>Gives a template away to a caller who needs only one copy. The next caller gets a new one.</summary>
    /// <returns>Whether there was one.</returns>
    public static bool Release<T>(string variant = "") where T : Component
    {
        if (!World.Current.Part<State>().Views.Remove((typeof(T), variant), out var view) || view == null) return false;
        EngineObject.Destroy(view.SceneObject);
        return true;
    }

    /// <summary>The component classes whose views are built from their fields: those with marked elements of the interface.</summary>
    public static IReadOnlyList<Type> Classes =>
        [.. ClientTypes.Of(AppDomain.CurrentDomain.GetAssemblies()).Where(t => typeof(Component).IsAssignableFrom(t) && !t.IsAbstract && !t.IsGenericTypeDefinition && HasElements(t))
            .OrderBy(t => t.Name, StringComparer.Ordinal)];

    private static bool HasElements(Type type)
    {
        foreach (var field in ViewBuilder.MarkedFields(type))
            foreach (var held in (Type[])[field.FieldType, field.FieldType.GetElementType() ?? typeof(object), .. field.FieldType.GetGenericArguments()])
                if (typeof(Graphic).IsAssignableFrom(held) || typeof(Selectable).IsAssignableFrom(held) || typeof(ScrollRect).IsAssignableFrom(held) || held == typeof(RectTransform) || held == typeof(Localize))
                    return true;
        return false;
    }

    /// <summary>Raised for every component whose view was made, inner ones first.</summary>
    public static event Action<Component> Built
    {
        add => World.Current.Part<State>().Built.Add(value);
        remove => World.Current.Part<State>().Built.Remove(value);
    }

    /// <summary>Whether buttons for cheating are shown. Their objects exist in any case.</summary>
    public static bool Cheats
    {
        get => World.Current.Part<State>().Cheats;
        set => World.Current.Part<State>().Cheats = value;
    }

    internal static void Tell(Component built) => World.Current.Part<State>().Built.Send(built);

    private sealed class State
    {
        public readonly Dictionary<(Type, string), Component> Views = [];
        public readonly Signal<Component> Built = new();
        public bool Cheats;
    }
}
