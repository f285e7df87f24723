using System.Reflection;

namespace Engine.Views;

/// <summary>Reads from the names of fields what their elements are for.</summary>
internal static class Names
{
    private static readonly string[] _endings =
        ["Container", "Group", "Root", "Parent", "Panel", "Area", "Content", "ScrollRect", "Text", "Label", "Image", "Icon", "Button", "Prefab", "Template", "Prototype", "Widget", "Toggle", "Slider", "Dropdown",
            "DropDown", "Input", "TooltipAnchor", "Anchor", "FlyoutSource", "Source"];

    private static readonly string[] _receivers = ["Container", "Group", "Root", "Parent", "Panel", "Area", "Content", "ScrollRect"];

    public static string Of(FieldInfo field) => field.Name.Trim('_');

    /// <summary>A name without endings that tell a kind, such as "Button".</summary>
    public static string Stem(string name)
    {
        for (bool cut = true; cut;)
        {
            cut = false;
            foreach (string ending in _endings)
                if (name.Length > ending.Length && name.EndsWith(ending, StringComparison.Ordinal))
                {
                    name = name[..^ending.Length];
                    cut = true;
                }
        }
        return name;
    }

    public static bool Same(string a, string b) => string.Equals(a.Trim('_'), b.Trim('_'), StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether a name starts with all words of another one. Singular and plural count as the same.</summary>
    public static bool Starts(string name, string with)
    {
        if (with.Length > 1 && with[^1] == 's' && !name.StartsWith(with, StringComparison.OrdinalIgnoreCase))
            with = with[..^1];
        return with.Length > 0 && name.StartsWith(with, StringComparison.OrdinalIgnoreCase)
            && (name.Length == with.Length || !char.IsLower(name[with.Length]) || name.Length == with.Length + 1 && name[^1] == 's');
    }

    /// <summary>The name of one entry of a list: "Rewards" becomes "Reward".</summary>
    public static string One(string many) => many.Length > 2 && many[^1] == 's' && many[^2] != 's' ? many[..^1] : many;

    public static bool IsTemplate(string name) => Ends(name, "Template", "Prefab", "Prototype");
    public static bool IsAnchor(string name) => Ends(name, "Anchor", "Source") || Same(name, "VisibleArea");
    public static bool IsReceiver(string name) => Ends(name, _receivers);
    public static bool IsLayer(string name) => !IsReceiver(name) && Words(name, "Background", "Highlight", "Frame", "Border", "Overlay", "Glow");
    public static bool IsTitle(string name) => Words(name, "Title", "Name", "Header");
    public static bool IsNumber(string name) => Words(name, "Amount", "Counter", "Level", "Cost", "Score", "Power");
    public static bool IsCaption(string name) => Words(name, "Info", "Hint", "Time");

    public static string? SignOf(string name) =>
        Words(name, "Lock") ? "lock" : Words(name, "Check", "Checkmark") ? "check" : Words(name, "Star") ? "star" : Words(name, "Dot") ? "dot" : Words(name, "Arrow") ? "arrow" : null;

    /// <summary>The state in which a group of objects is shown: "Open" for OpenObjects, "EventEnded" for ObjectsToShowWhenEventEnded. None for other names.</summary>
    public static string? StateOf(string name)
    {
        if (name.StartsWith("ObjectsTo", StringComparison.Ordinal) || name.StartsWith("GameObjectsTo", StringComparison.Ordinal))
            return name.IndexOf("When", StringComparison.Ordinal) is >= 0 and var at && at + 4 < name.Length ? name[(at + 4)..] : name;
        foreach (string ending in (string[])["Objects", "State", "Elements"])
            if (name.Length > ending.Length && name.EndsWith(ending, StringComparison.Ordinal))
                return name[..^ending.Length];
        return null;
    }

    /// <summary>The type of the entries of a list or array.</summary>
    public static Type? ItemOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericArguments() is [var item] && type.IsAssignableFrom(typeof(List<>).MakeGenericType(item)) ? item
        : null;

    /// <summary>The object itself or one of its components, whichever a field of this type can hold.</summary>
    public static object? Fit(SceneObject o, Type type) => type == typeof(SceneObject) ? o : o.Components.Find(type.IsInstanceOfType);

    public static SceneObject? Find(Transform under, string name)
    {
        if (Same(under.SceneObject.Name, name))
            return under.SceneObject;
        foreach (var child in under.Children)
            if (Find(child, name) is { } found)
                return found;
        return null;
    }

    private static bool Ends(string name, params string[] endings) => Array.Exists(endings, e => name.EndsWith(e, StringComparison.Ordinal) || Same(name, e));
    private static bool Words(string name, params string[] words) => Array.Exists(words, w => Elements.HasWord(name, w));
}
