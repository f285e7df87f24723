namespace Engine.Views;

/// <summary>Changes to elements of the interface, which can be chained.</summary>
public static class Shape
{
    /// <summary>Makes an element of the interface, with the components that it needs to work.</summary>
    public static T New<T>(string name, string style, EngineObject parent) where T : Component
    {
        var made = (T)Elements.Make(typeof(T), name, parent as Transform ?? (parent as SceneObject ?? ((Component)parent).SceneObject).Transform);
        if (style != "") return made.Style(style);
        // Icons keep their proportions unless they are stretched; <see cref="Stretch"/> looks at the style to know.
        if (made is Image) made.SceneObject.Style = "";
        return made;
    }

    /// <summary>Adds a text, in the look that the object's style has for texts inside it.</summary>
    public static T Text<T>(this T c, string text) where T : Component
    {
        var label = Elements.New<TextLabel>("Label", c.Transform);
        (label.Text, label.RaycastTarget) = (text, false);
        Theme.Apply(c, c.SceneObject.Style);
        return c;
    }

    /// <summary>Sets what a field says as long as nothing is written there.</summary>
    public static InputField Hint(this InputField field, string text)
    {
        field.Placeholder.Text = text;
        return field;
    }

    /// <summary>Makes an element fill its parent, with a margin on the left, lower, right and upper side. Layouts leave it alone; a picture without a style gives up its proportions.</summary>
    public static T Stretch<T>(this T c, float left = 0, float low = 0, float right = 0, float high = 0) where T : Component
    {
        var rect = c.RectTransform;
        (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax) = (default, Vector2.One, new(left, low), new(-right, -high));
        if (rect.Parent?.SceneObject.Get<LayoutGroup>() is not null) c.GetOrAddComponent<LayoutElement>().Ignore = true;
        if (c is Image { SceneObject.Style: "" } image) image.KeepAspect = false;
        return c;
    }

    /// <summary>Applies a style of the theme to the component's whole object.</summary>
    public static T Style<T>(this T c, string name) where T : Component
    {
        Theme.Apply(c, name);
        return c;
    }

    /// <summary>Whether this was the last style applied to the component's object.</summary>
    public static bool HasStyle(this Component c, string name) => c.SceneObject.Style == name;

    /// <summary>Moves an element below another object, as the last one there unless an index is given.</summary>
    public static T Under<T>(this T c, EngineObject parent, int index = -1) where T : Component
    {
        c.Transform.SetParent(parent as Transform ?? (parent as SceneObject ?? ((Component)parent).SceneObject).Transform, false);
        c.Transform.SiblingIndex = index < 0 ? int.MaxValue : index;
        return c;
    }

    /// <summary>Sets an element's size in canvas units, also for the layout around it.</summary>
    public static T Size<T>(this T c, float width, float height) where T : Component
    {
        var wish = c.GetOrAddComponent<LayoutElement>();
        (wish.MinWidth, wish.PreferredWidth, wish.MinHeight, wish.PreferredHeight) = (width, width, height, height);
        (wish.FlexibleWidth, wish.FlexibleHeight) = (0, 0);
        c.RectTransform.SetSize(Axis.Horizontal, width);
        c.RectTransform.SetSize(Axis.Vertical, height);
        return c;
    }

    /// <summary>Takes an element out of the layout and fixes it at one of nine points of its parent, at a distance from there.</summary>
    public static T Place<T>(this T c, Align anchor, float x, float y) where T : Component
    {
        c.GetOrAddComponent<LayoutElement>().Ignore = true;
        var rect = c.RectTransform;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new((int)anchor % 3 * 0.5f, 1 - (int)anchor / 3 * 0.5f);
        rect.AnchoredPosition = new(x, y);
        return c;
    }

    /// <summary>Places children side by side inside the component's object.</summary>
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

    /// <summary>Places children in a grid whose cells have the size of the largest one.</summary>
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
