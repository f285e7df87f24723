namespace Engine.Views;

/// <summary>Edits that can be chained.</summary>
public static class Shape
{
    /// <summary>A new element of the interface, with the parts that it needs to work.</summary>
    public static T New<T>(string name, string style, EngineObject parent) where T : Component
    {
        var made = (T)Elements.Make(typeof(T), name, parent as Transform ?? (parent as SceneObject ?? ((Component)parent).SceneObject).Transform);
        if (style != "") return made.Style(style);
        // Signs keep their shape unless they are stretched; see there.
        if (made is Image) made.SceneObject.Style = "";
        return made;
    }

    /// <summary>Adds a text in the look that the style of its object gives to texts inside.</summary>
    public static T Text<T>(this T c, string text) where T : Component
    {
        var label = Elements.New<TextLabel>("Label", c.Transform);
        (label.Text, label.RaycastTarget) = (text, false);
        Theme.Apply(c, c.SceneObject.Style);
        return c;
    }

    /// <summary>Fills its parent but for a margin on each side: left, lower, right, upper. No layout moves it; a picture without a style gives up its own shape.</summary>
    public static T Stretch<T>(this T c, float left = 0, float low = 0, float right = 0, float high = 0) where T : Component
    {
        var rect = c.RectTransform;
        (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax) = (default, Vector2.One, new(left, low), new(-right, -high));
        if (rect.Parent?.SceneObject.Get<LayoutGroup>() is not null) c.GetOrAddComponent<LayoutElement>().Ignore = true;
        if (c is Image { SceneObject.Style: "" } image) image.KeepAspect = false;
        return c;
    }

    /// <summary>A style of the theme, for the component's whole object.</summary>
    public static T Style<T>(this T c, string name) where T : Component
    {
        Theme.Apply(c, name);
        return c;
    }

    /// <summary>Whether the component's object was given this style last.</summary>
    public static bool HasStyle(this Component c, string name) => c.SceneObject.Style == name;

    /// <summary>Moves it into another place; as the last one there unless told otherwise.</summary>
    public static T Under<T>(this T c, EngineObject parent, int index = -1) where T : Component
    {
        c.Transform.SetParent(parent as Transform ?? (parent as SceneObject ?? ((Component)parent).SceneObject).Transform, false);
        c.Transform.SiblingIndex = index < 0 ? int.MaxValue : index;
        return c;
    }

    /// <summary>In canvas units, also for the layout around it.</summary>
    public static T Size<T>(this T c, float width, float height) where T : Component
    {
        var wish = c.GetOrAddComponent<LayoutElement>();
        (wish.MinWidth, wish.PreferredWidth, wish.MinHeight, wish.PreferredHeight) = (width, width, height, height);
        (wish.FlexibleWidth, wish.FlexibleHeight) = (0, 0);
        c.RectTransform.SetSize(Axis.Horizontal, width);
        c.RectTransform.SetSize(Axis.Vertical, height);
        return c;
    }

    /// <summary>Takes it out of the layout and hangs it on one of nine points of its parent, so far from there.</summary>
    public static T Place<T>(this T c, Align anchor, float x, float y) where T : Component
    {
        c.GetOrAddComponent<LayoutElement>().Ignore = true;
        var rect = c.RectTransform;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new((int)anchor % 3 * 0.5f, 1 - (int)anchor / 3 * 0.5f);
        rect.AnchoredPosition = new(x, y);
        return c;
    }

    /// <summary>Puts the children beside each other inside the component's object.</summary>
    public static T Row<T>(this T c, float spacing, params Component[] children) where T : Component
    {
        var line = Group<HorizontalLayout>(c, children);
        (line.Spacing, line.ChildAlignment) = (spacing, Align.MiddleLeft);
        return c;
    }

    public static T Column<T>(this T c, float spacing, params Component[] children) where T : Component
    {
        var line = Group<VerticalLayout>(c, children);
        (line.Spacing, line.ExpandWidth) = (spacing, true);
        return c;
    }

    /// <summary>Cells of the size of the largest child.</summary>
    public static T Grid<T>(this T c, float spacing, params Component[] children) where T : Component
    {
        var grid = Group<GridLayout>(c, children);
        var cell = new Vector2(1);
        foreach (var child in children)
            cell = Vector2.Max(cell, new(Layout.Preferred(child.RectTransform, Axis.Horizontal), Layout.Preferred(child.RectTransform, Axis.Vertical)));
        (grid.Spacing, grid.CellSize) = (new(spacing), cell);
        return c;
    }

    private static L Group<L>(Component c, Component[] children) where L : LayoutGroup
    {
        if (c.Get<LayoutGroup>() is { } other and not L)
            EngineObject.DestroyNow(other);
        var group = c.GetOrAddComponent<L>();
        foreach (var child in children)
            child.Under(c);
        return group;
    }
}
