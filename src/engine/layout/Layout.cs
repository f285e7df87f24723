namespace Engine;

public static class Layout
{
    /// <summary>Final sizes on return.</summary>
    public static void RebuildNow(RectTransform r) => throw Missing.Member();
    public static void MarkDirty(RectTransform r) => throw Missing.Member();
    public static float Preferred(RectTransform r, Axis axis) => throw Missing.Member();

    internal static void ActiveChanged(Transform t) { }
    internal static void ChildrenChanged(Transform? parent) { }
}
