using Engine;

namespace KalnClient;

/// <summary>Finds out which part of an element is visible, and where.</summary>
internal static class SeenParts
{
    private const float Invisible = 0.1f, LineRoom = 0.2f;

    public static bool IsSeen(this Component it)
    {
        var alpha = 1f;
        for (var at = it.Transform; at != null; at = at.Parent)
        {
            if (at.SceneObject.Get<Canvas>() is { Enabled: false }) return false;
            if (at.SceneObject.Get<CanvasGroup>() is { Enabled: true } group) alpha *= group.Alpha;
        }
        return alpha > Invisible && it.GetInParents<Canvas>() != null;
    }

    /// <summary>Visible texts in which a parameter was not replaced by its value.</summary>
    public static IEnumerable<string> UnfilledTexts() =>
        SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled && it.Text.Contains("{[", StringComparison.Ordinal) && it.IsSeen()).Select(it => it.Text);

    /// <summary>The rectangle of the surrounding list that clips the element; null when the element is not clipped.</summary>
    public static Rect? SeenThrough(this Component it)
    {
        Rect? view = null;
        for (var at = it.Transform; at != null; at = at.Parent)
            if (at.SceneObject.Get<RectMask>() is { } mask) view = view is { } inner ? Share(inner, mask.RectTransform.OnScreen()) : mask.RectTransform.OnScreen();
        return view;
    }

    /// <summary>The visible part of a rectangle that belongs to the element.</summary>
    public static Rect Clip(this Component it, Rect place) => it.SeenThrough() is { } view ? Share(place, view) : place;

    public static Rect GlyphsOnScreen(this TextLabel label)
    {
        var (local, screen) = (label.RectTransform.Rect, label.RectTransform.OnScreen());
        if (label.Glyphs.Count == 0 || local.Width <= 0 || local.Height <= 0) return new(screen.Center, default);
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var glyph in label.Glyphs) (min, max) = (Vector2.Min(min, glyph.Min), Vector2.Max(max, glyph.Max));
        // The height of a line includes some room above and below its letters, which is left out.
        var room = label.Glyphs[0] is var first ? new Vector2(0, (first.Max.Y - first.Min.Y) * LineRoom) : default;
        return Rect.MinMax(ToScreen(min + room), ToScreen(max - room));

        Vector2 ToScreen(Vector2 at) => screen.Min + (at - local.Min) / local.Size * screen.Size;
    }

    private static Rect Share(Rect one, Rect other)
    {
        var (min, max) = (Vector2.Max(one.Min, other.Min), Vector2.Min(one.Max, other.Max));
        return Rect.MinMax(min, Vector2.Max(min, max));
    }
}
