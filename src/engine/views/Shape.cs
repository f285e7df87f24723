namespace Engine.Views;

/// <summary>Edits that can be chained.</summary>
public static class Shape
{
    public static T Style<T>(this T c, string name) where T : Component => throw Missing.Member();
    public static T Under<T>(this T c, EngineObject parent, int index = -1) where T : Component => throw Missing.Member();
    public static T Size<T>(this T c, float width, float height) where T : Component => throw Missing.Member();
    public static T Place<T>(this T c, Align anchor, float x, float y) where T : Component => throw Missing.Member();
    public static T Row<T>(this T c, float spacing, params Component[] children) where T : Component => throw Missing.Member();
    public static T Column<T>(this T c, float spacing, params Component[] children) where T : Component => throw Missing.Member();
    public static T Grid<T>(this T c, float spacing, params Component[] children) where T : Component => throw Missing.Member();
}
